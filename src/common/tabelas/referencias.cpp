/*
 * Carries a changed name into the columns that refer to it, and finds out which columns those are
 * and whether a name is in use. PropagaRenome drives the work: it notes the rename, sends each
 * TReferencia through Renomeia and confirms one transaction for all. Where namesakes exist, the
 * rows are narrowed by id, company, date of writing and issuing account before the update.
 * TitulosDe prepares the references to titles, whose owner depends on their type and origin, and
 * AtualizaNomes replays noted renames on rows that still bear an old name.
 */
#include "common/tabelas/referencias.h"

#include <algorithm>

#include "common/sessao/filial.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/transacao.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/espera.h"
#include "db/schema/formas.h"
#include "db/schema/renomes.h"
#include "platform/sql/blob.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Both names are in use from now on, and the rows of no company serve either.
void CopiaComuns(TConexao& conexao, const TReferencia& referencia, const std::vector<TColunaDaTabela>& colunas,
                 const TRenome& renome, const TSql& comum) {
    const TSql tabela = Identificador(referencia.Tabela), coluna = Identificador(referencia.Coluna);
    // Without a key column the constant 1 stands for it, so one row under the new name is enough
    // to stop the copying.
    const TSql chave = referencia.Comuns->isEmpty() ? TSql("1") : Identificador(*referencia.Comuns);
    std::vector<TSql> nomes, valores;
    for (const TColunaDaTabela& c : colunas) {
        // The copy must get a number of its own.
        if (c.AutoIncremento) continue;
        nomes.push_back(Identificador(c.Nome));
        valores.push_back(Iguais(c.Nome, referencia.Coluna) ? TSql{"?", renome.Novo} : nomes.back());
    }
    // Only keys that the new name lacks are copied: if the old name has 10 and 20 and the new one
    // has 20, only 10 is added. The coalesce matters, since a single null in the list would keep
    // "not in" from ever being true.
    GravaSql({"insert into ? (?) select ? from ? where ?=? and ? and ? not in (select coalesce(?,'') from ? where ?=? "
              "and ?) order by recno",
              tabela, TSql::Junta(nomes, ","), TSql::Junta(valores, ","), tabela, coluna, renome.Antigo, comum,
              TSql{"coalesce(?,'')", chave}, chave, tabela, coluna, renome.Novo, comum},
             conexao);
}

auto Busca(const std::vector<TColunaDaTabela>& colunas, const QString& nome) {
    return std::ranges::find_if(colunas, [&](const TColunaDaTabela& coluna) { return Iguais(coluna.Nome, nome); });
}

/// Whether the rows tell by an id whom they name.
bool TemId(const TReferencia& referencia, const TRenome& renome, const std::vector<TColunaDaTabela>& colunas) {
    return renome.Id > 0 && !referencia.Id.isEmpty() && Busca(colunas, referencia.Id) != colunas.end();
}

/// Whether the account that is renamed issued the slip of a title in that table; null where none of its name did.
TSql EmitidoPelaConta(const QString& tabela, const TRenome& renome) {
    const TSql titulo = Identificador(tabela);
    const TSql xaras{"select recno from conta where recno=? or clienteconta=?", renome.Conta, renome.Antigo};
    // The maximum is 1 when this account issued the slip, 0 when only namesakes did, and null when
    // no such fact exists. Renomeia relies on the null to fall back on its other conditions.
    return {
        "(select max(f.id_conta=?) from fatotitulo f where f.id_titulo=?.id_titulo and f.fato='E' and "
        "f.numero=?.numerodocumento and f.id_conta in (?))",
        renome.Conta, titulo, titulo, xaras};
}

/// For the end of the SET list that gives the rows a new name. The titles of a client who was renamed go to the other
/// installations, and so does the record of one whose city or the like was, but neither as written now: what was
/// corrected there in the meantime must not be lost. Any other name is translated where it arrives.
TSql MomentoDoRenome(const TReferencia& referencia, const std::vector<TColunaDaTabela>& colunas) {
    const auto em = [&](const char* tabela) { return Iguais(referencia.Tabela, tabela); };
    if (Iguais(referencia.Coluna, "cliente") && (em("recpag") || em("hstconta"))) return "," + MomentoDeRotina;
    // Later than the record that both ends have, and earlier than any that was corrected since.
    if (em("cliente") && Busca(colunas, "atualizado") != colunas.end())
        return ",atualizado=atualizado+interval 1 second";
    return {};
}

/// The condition of the rows that were last written since `renome.Desde` and before `renome.Ate`. Nothing where the
/// second is asked for and the table does not tell.
std::optional<TSql> EscritasNoPeriodo(const TRenome& renome, const std::vector<TColunaDaTabela>& colunas) {
    TSql escritas;
    bool datadas = false;
    for (const char* nome : {"datahoraatualizado", "atualizado"}) {
        if (Busca(colunas, nome) == colunas.end()) continue;
        datadas = true;
        const TSql gravada = Identificador(nome);
        // A row without a date passes the lower limit but fails the upper one. With limits of
        // 10:00 and 12:00, a row of 10:00 is in and one of 12:00 is out. Where a table has both
        // date columns, both must agree.
        if (!renome.Desde.Vazia()) escritas.E({"coalesce(?>=?,true)", gravada, renome.Desde});
        if (!renome.Ate.Vazia()) escritas.E({"coalesce(?<?,false)", gravada, renome.Ate});
    }
    return datadas || renome.Ate.Vazia() ? std::optional(escritas) : std::nullopt;
}

/// A title's shares may be other companies', and are in its account, by its form and of its party all the same.
void SeguemOTitulo(TConexao& conexao, const TReferencia& referencia, const std::vector<TColunaDaTabela>& colunas,
                   const TRenome& renome) {
    static const QStringList doTitulo{"cliente", "clienteconta", "formapagamento"};
    if (!doTitulo.contains(referencia.Coluna, Qt::CaseInsensitive) || Busca(colunas, "id_origem") == colunas.end())
        return;
    const TSql tabela = Identificador(referencia.Tabela), cota = Identificador("cota." + referencia.Coluna),
               titulo = Identificador("titulo." + referencia.Coluna);
    const QStringList nomes{renome.Antigo, renome.Novo};
    // Runs after the titles were updated, because each share copies the name its title has by
    // then. It works both ways: a share goes back to the old name if its title kept it. Shares or
    // titles under any third name are left alone.
    GravaSql(
        {"update ? cota straight_join ? titulo on titulo.id_titulo=cota.id_origem set ?=? where cota.vinculo='R' and ? "
         "in (?) and ? in (?) and ?<>?",
         tabela, tabela, cota, titulo, cota, nomes, titulo, nomes, cota, titulo},
        conexao);
}

void Renomeia(TConexao& conexao, TReferencia referencia, const TRenome& renome) {
    const std::vector<TColunaDaTabela> colunas = ColunasDaTabela(conexao, referencia.Tabela);
    const auto destino = Busca(colunas, referencia.Coluna);
    if (destino == colunas.end()) return;
    const TSql dele = renome.Empresas ? LinhasDoHomonimo(referencia, renome, colunas) : TSql();
    // An empty condition means that nothing tells the namesakes' rows apart. Going on would rename
    // those of the others too.
    if (renome.Empresas && dele.Vazio() && !referencia.Comuns) return;
    // The server would cut the name silently, and the rows would refer to nothing.
    if (destino->Tamanho > 0 && renome.Novo.size() > destino->Tamanho) {
        // A name that does not fit matters only where the old one is in use. With room for 10
        // characters, one of 11 raises the error if a row has the old name, and otherwise the
        // column is passed over.
        if (ProcuraUso(conexao, referencia, renome.Antigo, {referencia.Coluna}).Vazio()) return;
        throw Erro(QString("só cabem %1 caracteres").arg(destino->Tamanho));
    }
    const TSql coluna = Identificador(referencia.Coluna);
    if (renome.Empresas && referencia.Comuns) {
        const bool temEmpresa = Busca(colunas, referencia.Empresa) != colunas.end();
        const TSql comum = temEmpresa ? TSql{"coalesce(?,'')=''", Identificador(referencia.Empresa)} : TSql("true");
        CopiaComuns(conexao, referencia, colunas, renome, comum);
        // Rows without a company still serve the namesake who keeps the old name. They were copied
        // under the new name, so the update must not touch the originals. In a table without a
        // company column this excludes every row.
        referencia.Condicao.E({"not ?", comum});
    }
    const std::optional<TSql> escritas = EscritasNoPeriodo(renome, colunas);
    if (!escritas) return;
    TSql suas = TSql(dele).E(*escritas);
    // Who issued the slip outweighs company and date, which decide only for titles without such a
    // fact.
    if (renome.Empresas && renome.Conta > 0 && Busca(colunas, "id_titulo") != colunas.end())
        suas = {"coalesce(?,?)", EmitidoPelaConta(referencia.Tabela, renome), suas};
    referencia.Condicao.E(suas);
    const TSql momento = renome.DeFora ? TSql() : MomentoDoRenome(referencia, colunas);
    const TSql id = TemId(referencia, renome, colunas) ? TSql{",?=?", Identificador(referencia.Id), renome.Id} : TSql();
    // The three placeholders after the equals sign are the new name, the id and the stamp. The
    // last two bring their own comma, so they can be empty.
    GravaSql({"update ? set ?=??? where ?", Identificador(referencia.Tabela), coluna, renome.Novo, id, momento,
              TSql{"?=?", coluna, renome.Antigo}.E(referencia.Condicao)},
             conexao);
    if (renome.Empresas) SeguemOTitulo(conexao, referencia, colunas, renome);
}

/// The titles under that name that came from a receivable, such as money to give back, its parts or what remains of it,
/// are its client's, whatever their type.
TSql DeRecebimentos(const QString& nome) {
    const QStringList recebimentos = CodigosDaFamilia(TFamiliaTitulo::Receber);
    // Each pair in `linhagem` joins a title with itself or with one it descends from. The titles
    // under the name start the list, and `achados` then picks those with a receivable among their
    // ancestors.
    std::vector<TSql> linhagem, achados;
    for (const char* tabela : {"recpag", "hstconta"})
        linhagem.push_back({"select id_titulo,id_titulo from ? where cliente=? and tipo not in (?)",
                            Identificador(tabela), nome, recebimentos});
    for (const char* tabela : {"recpag", "hstconta"}) {
        const TSql onde = Identificador(tabela);
        linhagem.push_back(
            {"select l.id_titulo,t.id_origem from linhagem l join ? t on t.id_titulo=l.origem where t.vinculo<>'C'",
             onde});
        // A second way back, for titles linked by text and not by id: one with document "DT12"
        // leads to those of the same client with "DT12{M}" or "DT12{M}$".
        linhagem.push_back(
            {"select l.id_titulo,o.id_titulo from linhagem l join ? t on t.id_titulo=l.origem join (select '{M}' marca "
             "union all select '{M}$') m join ? o on o.documentoauxiliar=concat(t.documentoauxiliar,marca) where "
             "t.documentoauxiliar like 'DT%' and concat(o.cliente)=t.cliente",
             onde, onde});
        achados.push_back({"select l.id_titulo from linhagem l join ? t on t.id_titulo=l.origem where t.tipo in (?)",
                           onde, recebimentos});
    }
    achados.push_back(
        "select l.id_titulo from linhagem l join fatotitulo f on f.id_titulo=l.origem where f.fato='X' "
        "and f.valor=1");
    // Plain "union" drops pairs already found, so titles that refer to each other in a circle
    // cannot keep the recursion going.
    const TSql uniao = " union ";
    const TResultado deles = LeSql({"with recursive linhagem (id_titulo,origem) as (?) ?", TSql::Junta(linhagem, uniao),
                                    TSql::Junta(achados, uniao)});
    // The ids are read now and put in as a fixed list, so a later update does not search the
    // tables it is changing. A null id_titulo gives 0 and not null, so that TitulosDe can negate
    // the condition without losing those rows.
    return {"coalesce(id_titulo in (?),0)", deles.Inteiros()};
}

/// Those whose names receivables, or payables, may bear.
std::vector<TReferencia> Cadastros(TFamiliaTitulo familia) {
    const auto outros = EmTabelas("fantasia", "revenda") + EmTabelas("nome", "vendedor");
    if (familia == TFamiliaTitulo::Receber) return EmTabelas("fantasia", "cliente clipot") + outros;
    return EmTabelas("fantasia", "fornec") + EmTabelas("indicacao", "indica") + outros;
}

/// False when no title names it. Titles are also sought by what their client's record names, and the sector of whoever
/// opens an activity may tell which company bills it.
bool AnotaNosTitulos(TConexao& conexao, const std::vector<TReferencia>& referencias, const TRenome& renome) {
    static const QStringList nasFichas{"cliente.indicacao", "cliente.atividade", "vendedor.setor"};
    QStringList dosTitulos, dasFichas;
    for (const TReferencia& referencia : referencias) {
        // Only `recpag` counts as a sign that titles are concerned. References to the client's or
        // staff's records are noted too, but do not change the result.
        if (Iguais(referencia.Tabela, "recpag")) dosTitulos << referencia.Coluna.toLower();
        if (nasFichas.contains(referencia.Tabela + '.' + referencia.Coluna, Qt::CaseInsensitive))
            dasFichas << referencia.Coluna.toLower();
    }
    dosTitulos.removeDuplicates();
    for (const QString& coluna : dosTitulos + dasFichas)
        AnotaRenome(coluna, renome.Antigo, renome.Novo, renome.Momento, conexao);
    if (dosTitulos.contains("formapagamento"))
        RenomeiaIdentidades(renome.Antigo, renome.Novo, bool{renome.Empresas}, conexao);
    return !dosTitulos.isEmpty();
}

}  // namespace

// All or nothing. A failure in one reference does not stop the others from being tried, so that
// the message can list them all, but then the exception leaves the transaction unconfirmed.
void PropagaRenome(TConexao& conexao, const std::vector<TReferencia>& referencias, const TRenome& renome) {
    // The comparison is exact, so a change of letter case alone is still carried out.
    if (renome.Antigo.trimmed().isEmpty() || renome.Antigo == renome.Novo) return;
    TEsperaPeloServidor trabalho("Trocando [" + renome.Antigo + "] por [" + renome.Novo + "]", TTrabalhoLongo::Inteiro);
    TTransacao transacao(conexao);
    // With `Anotado` set, the rename is neither noted again nor announced at the end.
    const bool nosTitulos = !renome.Anotado && AnotaNosTitulos(conexao, referencias, renome);
    QStringList falhas;
    for (const TReferencia& referencia : referencias) {
        if (!referencia.Aviso.isEmpty()) trabalho.Etapa(referencia.Aviso);
        try {
            Renomeia(conexao, referencia, renome);
        } catch (const TErro& erro) {
            falhas << referencia.Tabela + '.' + referencia.Coluna + ": " + QString::fromUtf8(erro.what());
        }
    }
    if (!falhas.isEmpty()) {
        throw Erro("Nada foi gravado, pois não foi possível trocar [" + renome.Antigo + "] por [" + renome.Novo +
                   "] em:\n" + falhas.join('\n'));
    }
    if (nosTitulos) AnunciaTitulos(conexao);
    transacao.Confirma();
}

TSql LinhasDoHomonimo(const TReferencia& referencia, const TRenome& renome,
                      const std::vector<TColunaDaTabela>& colunas) {
    // Rows of a table without a company count as belonging to this installation's company, so the
    // test is made on a fixed value and takes all of them or none.
    if (referencia.Empresa.isEmpty()) {
        const QString daqui = EmpresaNaTroca(Configuracoes.FilialFtp);
        return renome.Empresas({"?", daqui.isEmpty() ? Variaveis.EmpresaPadrao : daqui});
    }
    const bool temEmpresa = Busca(colunas, referencia.Empresa) != colunas.end();
    const TSql daEmpresa = temEmpresa ? renome.Empresas(Identificador(referencia.Empresa)) : TSql();
    if (!TemId(referencia, renome, colunas)) return daEmpresa;
    const TSql id = Identificador(referencia.Id);
    // The id goes before the company. With Id 7 and OutrosIds holding 9, a row with 7 is taken
    // whatever its company, one with 9 is left out, and one with 0 or null is judged by its
    // company.
    const TSql semId = TSql{"not coalesce(? in (?),0)", id, renome.OutrosIds}.E(daEmpresa);
    return TSql{"coalesce(?,0)=?", id, renome.Id}.Ou(temEmpresa ? semId : TSql());
}

void RenomeiaNasListas(const QString& tabela, const QString& coluna, const QString& antigo, const QString& novo) {
    if (antigo.isEmpty()) return;
    const TSql onde = Identificador(tabela), lista = Identificador(coluna);
    for (const TLinha& linha : LeSql({"select recno,? from ? where ?<>''", lista, onde, lista})) {
        QStringList nomes = linha[1].Texto().split('\n');
        bool estava = false;
        for (QString& nome : nomes) {
            // Trimming also removes the "\r" that splitting at "\n" leaves, without which no line
            // but the last would match.
            nome = nome.trimmed();
            if (!Iguais(nome, antigo)) continue;
            nome = novo;
            estava = true;
        }
        if (!estava) continue;
        // Blank lines go only from lists that are rewritten anyway: "Ana", "", "Bia" with Bia
        // renamed to Bea is stored as "Ana", "Bea".
        nomes.removeAll("");
        GravaSql({"update ? set ?=? where recno=?", onde, lista, ParaBlob(nomes.join("\r\n")), linha[0]});
    }
}

void AnotaNomeNovo(TConexao& conexao, const std::vector<TReferencia>& referencias, const QString& nome) {
    // The name is noted as a rename to itself. PropagaRenome would return at once for equal names,
    // hence the direct call.
    if (!nome.trimmed().isEmpty()) AnotaNosTitulos(conexao, referencias, {nome, nome});
}

void AnotaApagados(const TValor& idPessoa, const QStringList& colunas) {
    // Nobody else has heard yet of whoever has no identity.
    if (idPessoa.Nulo()) return;
    // The arguments stand differently from those in AnotaNosTitulos: the marker takes the column's
    // place, the id that of the old name, and the column that of the new one.
    for (const QString& coluna : colunas) AnotaRenome(ValorApagado, idPessoa, coluna);
}

bool PassouASeChamar(const QString& antigo, TDataHora desde, const QString& atual) {
    return !LeSql({"? select 1 from nomes where novo=? limit 1", ComNomesSeguintes("cliente", antigo, desde), atual})
                .Vazio();
}

void AtualizaNomes(const QString& tabela, const QString& coluna, const TSql& registrados, const TSql& quais,
                   const QString& nosTitulos) {
    const TSql onde = Identificador(coluna);
    // Follows chains of renames forward in time: with A to B at 10:00, B to C at 11:00 and only C
    // registered, rows with A or B get C. A chain does not start from a name that is registered
    // now, since it may have a new bearer. Only registered names are accepted as results, and the
    // latest wins. The test `nome>''` also keeps out nulls, which would make "not in" reject
    // everything.
    GravaSql(
        {"update (with recursive deles as (select * from renome where coalesce(campo,'cliente')=?),registrados as (?),"
         "nomes as (select antigo,novo,momento from deles where antigo not in (select nome from registrados where "
         "nome>'') union select n.antigo,r.novo,r.momento from nomes n join deles r on r.antigo=n.novo and "
         "r.momento>=n.momento) select antigo,novo,row_number() over (partition by antigo order by momento desc) ordem "
         "from nomes where novo in (select nome from registrados)) n straight_join ? t on t.?=n.antigo set t.?=n.novo "
         "where n.ordem=1 and ?",
         nosTitulos.isEmpty() ? coluna : nosTitulos, registrados, Identificador(tabela), onde, onde, quais});
}

TResultado ProcuraUso(TConexao& conexao, const TReferencia& referencia, const TValor& nome, const QStringList& lendo) {
    conexao.Retoma();
    try {
        // Not through LeSql: a missing table is an answer here, neither to be created nor logged.
        return conexao.Consulta({"select ? from ? where ? limit 1", Identificadores(lendo),
                                 Identificador(referencia.Tabela),
                                 TSql{"?=?", Identificador(referencia.Coluna), nome}.E(referencia.Condicao)});
    } catch (const TErroSql& erro) {
        // A missing column is forgiven only if it is the reference's own. One missing from `lendo`
        // or from the condition is an error and is thrown on.
        const bool semOnde =
            erro.Falha() == TFalhaSql::SemTabela ||
            (erro.Falha() == TFalhaSql::SemColuna && !ColunaExiste(conexao, referencia.Tabela, referencia.Coluna));
        if (!semOnde) throw;
        return {};
    }
}

// The order of the list decides which is returned, and null means none. The pointer leads into the
// caller's list and is valid only as long as that list.
const TReferencia* PrimeiraEmUso(TConexao& conexao, const std::vector<TReferencia>& referencias, const TValor& nome) {
    const auto achada = std::ranges::find_if(referencias, [&](const TReferencia& referencia) {
        return !ProcuraUso(conexao, referencia, nome, {referencia.Coluna}).Vazio();
    });
    return achada == referencias.end() ? nullptr : &*achada;
}

std::vector<TReferencia> EmTabelas(const QString& coluna, const QString& tabelas, const TSql& condicao) {
    std::vector<TReferencia> referencias;
    for (const QString& tabela : tabelas.split(' ')) referencias.push_back({tabela, coluna, condicao});
    return referencias;
}

std::vector<TReferencia> ReferenciasAForma() {
    const QString forma = "FormaPagamento", aviso = "Alterando Forma de Pagamento em ";
    std::vector<TReferencia> referencias{
        {.Tabela = "recpag", .Coluna = forma, .Aviso = aviso + "Lançamento de Contas [ 1 / 4 ]"},
        {.Tabela = "hstconta", .Coluna = forma, .Aviso = aviso + "Histórico de Lançamento de Contas [ 2 / 4 ]"},
        {.Tabela = "hstcobra", .Coluna = forma},
        {.Tabela = "cliente", .Coluna = forma, .Aviso = aviso + "Clientes [ 3 / 4 ]"}};
    // The settings hold default payment forms by name, so they must follow a rename as well.
    for (const char* padrao : {"FormaPagamentoDefaultP", "FormaPagamentoDefaultR", "ComissaoForma",
                               "BoletoFormaPagamento", "VendaFormaPagamento", "CompraFormaPagamento"})
        referencias.push_back({"configferrolimbado", padrao});
    return referencias;
}

std::vector<TReferencia> TitulosDe(const QString& nome, const QString& tabela, TFamiliaTitulo familia) {
    using enum TFamiliaTitulo;
    // A prospect leaves his to the client of his name.
    const auto eOutro = [&](const TReferencia& cadastro) {
        return cadastro.Tabela != tabela && !(tabela == "cliente" && cadastro.Tabela == "clipot");
    };
    const auto tambemDe = [&](std::vector<TReferencia> cadastros) {
        std::erase_if(cadastros, std::not_fn(eOutro));
        return PrimeiraEmUso(TcDb->Rede, cadastros, nome) != nullptr;
    };
    // A title not to be paid has no family, but it is a payable, under its digit or its old letters.
    const QStringList aPagar = CodigosDaFamilia(Pagar) + QStringList{CodigoDoTipo(TTipoTitulo::NaoPagar), "K", "Z"};
    // Without a rival of that name in any other registry, all the titles are taken. For
    // receivables, payables are still left out unless they came from a receivable.
    if (!tambemDe(Cadastros(Receber) + Cadastros(Pagar))) {
        // The bills may be those of a branch's supplier, whom the head office need not have registered.
        const TSql deles =
            familia == Receber ? TSql{"coalesce(tipo,'') not in (?)", aPagar}.Ou(DeRecebimentos(nome)) : TSql();
        return EmTabelas("cliente", "recpag hstconta", deles);
    }

    const auto soDele = [&](TFamiliaTitulo outra) {
        const std::vector<TReferencia> cadastros = Cadastros(outra);
        // True when this registry is among those of the family and no other one there has the
        // name. For a client who shares it with a supplier, it holds for Receber but not for
        // Pagar, which does not include clients.
        return !std::ranges::all_of(cadastros, eOutro) && !tambemDe(cadastros);
    };
    const bool recebe = familia == Receber || soDele(Receber), paga = familia == Pagar || soDele(Pagar);
    QStringList codigos = CodigosDaFamilia(familia);
    if (recebe) codigos += CodigosDaFamilia(Receber);
    if (paga) codigos += aPagar;
    TSql deles{"tipo in (?)", codigos};
    // The type alone misleads where money is given back: such a title has a payable's type but
    // belongs to the client. So the receiving side adds these and the paying side, in the next
    // line, leaves them out. If both sides are this person's, nothing needs to be divided.
    if (recebe && !paga) deles.Ou(DeRecebimentos(nome));
    if (paga && !recebe) deles.E({"not ?", DeRecebimentos(nome)});
    return EmTabelas("cliente", "recpag hstconta", deles);
}

std::vector<TReferencia> TitulosDoIndicador(const QString& nome) {
    // When a reseller or a member of staff bears the name too, no titles are claimed for the
    // indicator. The returned pointer is only tested, as the list it leads into is temporary.
    if (PrimeiraEmUso(TcDb->Rede, EmTabelas("fantasia", "revenda") + EmTabelas("nome", "vendedor"), nome)) return {};
    return TitulosDe(nome, "indica", TFamiliaTitulo::Comissao);
}

}  // namespace torvic
