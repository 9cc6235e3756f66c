/*
 * Builds the zip by which one installation sends its tables to another, and reads the period and
 * table names back from such a zip. `Empacota` first has the live database give the rows what
 * identifies them, then takes a snapshot, and from there on cuts the package's tables out of that
 * copy. Each table becomes a MyISAM table whose name starts with `PrefixoDoPacote`, and its files
 * go into the zip as they are. Titles take a longer way through `JuntaTitulos`, which gathers
 * open, settled, closed and deleted ones into one table. The snapshot's database is shared by the
 * steps, and their order matters, since a table that goes whole loses its former name there.
 */
#include "maintenance/troca/pacote.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QTemporaryDir>

#include "common/titulos/anotacoes.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "core/arquivos.h"
#include "core/conversao/textos.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/catalogo.h"
#include "db/schema/declaracao.h"
#include "db/schema/formas.h"
#include "maintenance/myisam/instantaneo.h"
#include "maintenance/troca/funcionarios.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/nomes.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/titulos/anotacoes.h"
#include "maintenance/troca/titulos/boletos.h"
#include "maintenance/troca/titulos/familias.h"
#include "maintenance/troca/titulos/fatos.h"
#include "maintenance/troca/titulos/noticias.h"
#include "maintenance/troca/titulos/sem_identidade.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

/// The highest levels take several times as long for a few percent.
constexpr int NivelDeCompressao = 6;

/// Archived rows go as the others do: the other end would lose those that it has of these days, or never get them.
void JuntaArquivados(TBancoProvisorio& provisorio, const TEnvio& envio) {
    const TSql arquivados = provisorio.Tabela(HistoricoDe(envio.Tabela)), chave = Identificadores(ChaveDoDocumento);
    // The archived rows are added to the snapshot's copy of the current table, so that `Recorta`
    // later finds both kinds in one place. The archive in the live database is left as it was.
    Acrescenta(provisorio, provisorio.Tabela(envio.Tabela), arquivados, envio.Vao);
    if (envio.Itens.isEmpty()) return;
    // The archived items are found by the keys of the archived documents that match, since `Vao`
    // is a condition on the documents and not on their items.
    Acrescenta(provisorio, provisorio.Tabela(envio.Itens), provisorio.Tabela(HistoricoDe(envio.Itens)),
               {"(?) in (select ? from ? where ?)", chave, chave, arquivados, envio.Vao});
}

/// Makes the package's table out of the snapshot's, and gives its files. The rows that go are copied, since those
/// deleted from a table would still be in its data file.
QList<TEntradaZip> Recorta(TBancoProvisorio& provisorio, const QString& tabela, const TSql& vao, const TEscopo& escopo,
                           const TPessoasDoPacote& pessoas) {
    const QString nome = PrefixoDoPacote + tabela;
    const TSql inteira = provisorio.Tabela(tabela);
    const TSql recortada = provisorio.Tabela(nome);
    // With no condition the whole table goes, so a rename does without the copy. From then on the
    // snapshot has no table of the former name, and the columns that the other branch adds are not
    // there.
    if (vao.Vazio()) {
        provisorio.Executa({"rename table ? to ?", inteira, recortada});
    } else {
        // `like` keeps the order of the columns and the indexes, which the `insert ... select *`
        // below relies on, as it matches columns by position.
        provisorio.Executa({"create table ? like ?", recortada, inteira});
        // The other end checks each row in every index, which takes much longer where keys are packed.
        provisorio.Executa({"alter table ? pack_keys=0", recortada});
        // Here `vao` chooses families of titles rather than single rows, and closed and deleted
        // titles join them from other tables, so a plain copy would not do.
        if (tabela == "recpag") {
            JuntaTitulos(provisorio, provisorio.Nome(), recortada, vao, escopo.ComAtrasados(), &pessoas);
        } else {
            TSql colunas = "*";
            if (NomeiamPessoas.contains(tabela)) {
                // The new column becomes the last one, which is why the identity comes after `*`
                // in the select. Another column added in between would shift the values.
                provisorio.Executa({"alter table ? add column id_pessoa bigint", recortada});
                colunas = {"*,?", pessoas.Identidade()};
            }
            provisorio.Executa(
                {"insert into ? select ? from ? where ? order by recno", recortada, colunas, inteira, vao});
        }
    }
    // The zip reads the files from the disk much later, so the server has to write out and close
    // the table first. Rows inserted after this could be missing from the package.
    provisorio.Executa({"flush tables ?", recortada});
    QList<TEntradaZip> arquivos;
    for (const QString& extensao : ExtensoesMyIsam)
        arquivos.append({provisorio.Pasta() + '/' + nome + extensao, nome + extensao.toLower()});
    return arquivos;
}

/// Those of which archived rows go, too.
std::vector<TEnvio> ComArquivados(const std::vector<TEnvio>& envios) {
    std::vector<TEnvio> arquivados;
    std::ranges::copy_if(envios, std::back_inserter(arquivados), [](const TEnvio& envio) {
        // A table without an archive has an empty name here, and that test has to come first,
        // before the name is looked up. An archive without a matching row is left out, which
        // spares the snapshot a copy of it.
        const QString historico = HistoricoDe(envio.Tabela);
        return !historico.isEmpty() && TemNaRede(historico) && Existe(historico, envio.Vao);
    });
    return arquivados;
}

/// What the titles have to say of themselves before they go.
void PreparaTitulos() {
    for (const QString& tabela : OutrasCasasDosTitulos) GaranteTabela(tabela);
    // The tables have to be there before the transaction writes to them. If a step throws,
    // `Confirma` is not reached.
    TTransacaoDeTitulos transacao;
    for (const char* tabela : {"recpag", "hstconta"}) AcertaSituacoes(transacao, tabela);
    AnotaBoletosDeAntes(transacao);
    AnotaBoletosNovos(transacao);
    transacao.Confirma();
}

/// Gives all that go what tells them at the other end, and remembers that they went. Adds the tables by which the
/// package is made from theirs.
void Prepara(QStringList& tabelas, const TEscopo& escopo) {
    const bool temTitulos = tabelas.contains("recpag");
    GaranteTabela("renome");
    // The tables added here are copied into the snapshot but get no files of their own in the zip:
    // `NomesQueVao` reads `renome` there, and `JuntaTitulos` the facts and the archives.
    tabelas << "renome";
    IdentificaPessoas();
    // Staff get their identity at the end where `FilialDaqui()` is empty. A branch does not give
    // one itself, but reports whom it registered through `RegistradasAqui`.
    if (FilialDaqui().isEmpty() && TemNaRede("vendedor")) IdentificaFuncionarios();
    if (TemNaRede("formapag")) IdentificaFormas();
    if (temTitulos) {
        tabelas += OutrasCasasDosTitulos;
        PreparaTitulos();
    }
    AnotaPacoteFeito(escopo.Inicio, escopo.Fim, temTitulos, tabelas.contains("venda") && FilialDaqui().isEmpty());
}

/// Remembers what the other end hears of those that go.
void AnotaTitulosEnviados(const TSql& enviados) {
    TTransacaoDeTitulos transacao;
    AnotaBoletos(transacao, enviados);
    TTitulosSemIdentidade::AnotaEnviados(transacao, enviados);
    transacao.Confirma();
}

/// What got another name here. With titles or clients also what each of the staff is called, and each supplier who had
/// another name before; with these or forms of payment, what each form is called.
TMudancasDeNome NomesQueVao(TBancoProvisorio& provisorio, const QStringList& tabelas) {
    // The changes come from the snapshot's `renome`, so they fit the rows that travel. Suppliers
    // and staff below are read from the live tables.
    TMudancasDeNome nomes = MudancasDaqui(provisorio.Conexao(), provisorio.Nome() + ".renome");
    const bool pessoas = tabelas.contains("recpag") || tabelas.contains("cliente");
    if (!pessoas && !tabelas.contains("formapag"))
        std::erase_if(nomes, [](const TMudancaDeNome& nome) { return nome.Campo == IdentidadeDaForma; });
    if (!pessoas) return nomes;
    // A row of `renome` with both names alike only says that something was registered, so
    // `antigo<>novo` leaves the suppliers who really got another name.
    for (const TLinha& quem : LeSql("select id_pessoa,fantasia from fornec where id_pessoa is not null and fantasia in "
                                    "(select novo from renome where campo='cliente' and antigo<>novo)"))
        nomes.push_back({DoFornecedor, quem[0].Texto(), quem[1].Texto(), {}});
    for (const TLinha& quem : LeSql("select id_pessoa,apelido,nome from vendedor where id_pessoa is not null")) {
        // `Antigo` has the identity here, not a name, and the moment stays empty. Someone with
        // `id_pessoa` 7 gives two entries under 7, one with `apelido` for the operators' column
        // and one with `nome` for the clients' column.
        nomes.push_back({DaPessoa + "operador", quem[0].Texto(), quem[1].Texto(), {}});
        nomes.push_back({DaPessoa + "cliente", quem[0].Texto(), quem[2].Texto(), {}});
    }
    std::ranges::copy(RegistradasAqui(), std::back_inserter(nomes));
    return nomes;
}

}  // namespace

// Copies rows between tables whose columns differ, by matching the names in lower case. A column
// that the source lacks keeps its default, and an entry in `valores` wins over a source column of
// the same name. The keys of `valores` must be lower-case columns of `destino`.
void Acrescenta(TBancoProvisorio& provisorio, const TSql& destino, const TSql& origem, const TSql& vao,
                QMap<QString, TSql> valores) {
    const auto colunas = [&](const TSql& tabela) {
        // No row is read; the empty result is there for the names of its columns.
        const TResultado vazia = provisorio.Executa({"select * from ? limit 0", tabela});
        QStringList nomes;
        for (const TColunaDoResultado& coluna : vazia.Colunas()) nomes << coluna.Nome.toLower();
        return nomes;
    };
    const QStringList daOrigem = colunas(origem);
    for (const QString& coluna : colunas(destino)) {
        // `recno` is not taken over, as a number from the source could clash with one that the
        // destination already has.
        if (coluna != "recno" && daOrigem.contains(coluna) && !valores.contains(coluna))
            valores[coluna] = Identificador(coluna);
    }
    // `keys()` and the iterators go through the map in the same order, so each value stands under
    // its own column.
    provisorio.Executa({"insert into ? (?) select ? from ? where ? order by recno", destino,
                        Identificadores(valores.keys()), std::vector<TSql>(valores.begin(), valores.end()), origem,
                        vao});
}

// Fills `juntos`, an empty table with the columns of `recpag`, in stages. The updates reach the
// rows that are in it at that point, so moving one across an `Acrescenta` changes which titles it
// concerns. `pessoas` may be null, and then `id_pessoa` stays null.
void JuntaTitulos(TBancoProvisorio& provisorio, const QString& banco, const TSql& juntos, const TSql& vao,
                  const TEscopo& encerrados, const TPessoasDoPacote* pessoas) {
    const auto tabela = [&](const char* nome) { return Identificador(banco + '.' + nome); };
    const auto comOsSeus = [&](const char* nome) { return TFamilias::TParte{banco + '.' + nome, vao}; };
    // `vao` reaches the queries below through this object alone, by way of the condition
    // `TFamilias::Tem`. It must therefore be made before the first use of that condition, though
    // the variable is not named again.
    const TFamilias familias({comOsSeus("recpag"), comOsSeus("hstconta")}, provisorio.Conexao());
    provisorio.Executa(
        {"alter table ? add column custodia varchar(1), add column id_pessoa bigint, add column atividade varchar(30), "
         "add column defora varchar(1), add column versaoboleto int, add column boletos varchar(250), add column "
         "nobanco varchar(120), add column veiopor varchar(50), add column anotacoes varchar(300), add column "
         "contadesde varchar(19), add column ordem "
         "varchar(30)",
         juntos});
    const TSql deQuem =
        pessoas
            ? pessoas->Identidade(TSql{"tipo not in (?)", CodigosDaFamilia(TFamiliaTitulo::Receber)}, DeFornecedores())
            : TSql("null");
    provisorio.Executa({"alter table ? add column fatos text", juntos});
    for (const char* nome : {"recpag", "hstconta"})
        Acrescenta(provisorio, juntos, tabela(nome), TFamilias::Tem, {{"id_pessoa", deQuem}});
    // The mark holds while the payment is still the one that the fact tells of: with another date
    // or value, or none, nothing matches. `straight_join` has the server go through the package's
    // titles and look up the facts of each, not the other way round.
    provisorio.Executa(
        {"update ? t straight_join ? f on f.id_titulo=t.id_titulo and f.fato='C' and "
         "f.data=t.datapagamento and f.valor=t.valorreal set t.custodia='S'",
         juntos, tabela("fatotitulo")});
    const TSql conhecidos = BoletosConhecidos(tabela("fatotitulo"));
    provisorio.Executa({"update ? t set versaoboleto=?,nobanco=?,veiopor=?,anotacoes=?,boletos=?", juntos,
                        VersaoDoBoleto(tabela("fatotitulo")), BoletoNoBanco(tabela("fatotitulo")),
                        VersaoVeioPor("t", tabela("fatotitulo")), MomentosDasAnotacoes(tabela("fatotitulo")),
                        conhecidos});
    provisorio.Executa(
        {"update ? t straight_join ? f on f.id_titulo=t.id_titulo and f.fato=? and f.documento=? set "
         "t.contadesde=f.numero",
         juntos, tabela("fatotitulo"), LetraDe(TFato::Anotacao), ColunaDaConta});
    // Besides the families chosen, this takes titles closed within the period. The first letter of
    // `situacao` becomes R and the rest stays, so "AB" arrives as "RB" and null as "R".
    Acrescenta(provisorio, juntos, tabela("hstcobra"), TSql(TFamilias::Tem).Ou(encerrados.NoPeriodo("datapagamento")),
               {{"tipo", "'0'"},
                {"id_pessoa", pessoas ? pessoas->Identidade() : TSql("null")},
                {"situacao", "concat('R',coalesce(substring(situacao,2),''))"},
                {"datahoraatualizado", "datapagamento"}});
    // Another branch that gets the title did not bill the activity.
    const TSql daEmpresa{"if(f.documento<>t.empresa and f.documento in (?),'','S')",
                         LeSql("select descricao from empresa").Textos()};
    // These two columns and `ordem` are for installations that do not know `fatos`.
    for (const auto& [fato, deFora] : {std::pair(TFato::Cobranca, TSql("''")), {TFato::DeFora, daEmpresa}}) {
        provisorio.Executa(
            {"update ? t straight_join ? f on f.id_titulo=t.id_titulo and f.fato=? and f.numero like 'AT-%' set "
             "t.atividade=f.numero,t.defora=?",
             juntos, tabela("fatotitulo"), LetraDe(fato), deFora});
    }
    provisorio.Executa(
        {"update ? t straight_join ? f on f.id_titulo=t.id_titulo and f.fato=? and f.numero like 'OS%' set "
         "t.ordem=f.numero",
         juntos, tabela("fatotitulo"), LetraDe(TFato::Distribuicao)});
    // One that a restore of the titles alone brought back is deleted no more.
    TSql excluidos = TSql("fato='X'")
                         .E(encerrados.NoPeriodo("data"))
                         .E({"id_titulo not in (select coalesce(id_titulo,0) from ?)", juntos});
    // `juntos` has just the titles that go, so the whole tables are asked too whether the title
    // still exists. The condition names `fatotitulo` itself, which works as `Acrescenta` gives its
    // source no alias.
    for (const char* nome : {"recpag", "hstconta"})
        excluidos.E({"not exists (select 1 from ? t where t.id_titulo=fatotitulo.id_titulo)", tabela(nome)});
    // What remained of a deleted title names it still.
    Acrescenta(provisorio, juntos, tabela("fatotitulo"), excluidos,
               {{"tipo", "'0'"},
                {"situacao", "concat('X',coalesce(substring(numero,2),''))"},
                {"datahoraatualizado", "data"}});
    // This waits until the closed and deleted titles are in the table, so that their facts go as
    // well.
    provisorio.Executa({"update ? t set fatos=?", juntos, FatosQueVao(tabela("fatotitulo"), daEmpresa)});
    // Also of those that left the books here: the other end may have issued one meanwhile.
    provisorio.Executa({"update ? t set boletos=? where boletos is null", juntos, conhecidos});
}

// Gives the file name for a company's code, or throws rather than change a code that will not do.
// The trimmed name is checked as well as the code, as the two may differ.
QString NomeDoPacote(const QString& codigo) {
    const QString nome = PrimeiraMaiuscula(codigo).trimmed();
    if (!NomeSimples(codigo) || !NomeSimples(nome))
        throw Erro("O nome da empresa [" + codigo + "] não serve como nome de arquivo. Verifique.");
    return nome + ".zip";
}

// Writes the package and tells whether it has any row outside the log tables. With false the zip
// is there all the same, and the caller decides what to do with it. Throws when a table cannot be
// copied.
bool Empacota(const QString& zip, const TEscopo& escopo, std::vector<TEnvio> envios, const QString& aviso) {
    // This comes first, so that no earlier package is left under this name if a later step throws.
    ApagaArquivo(zip);
    std::erase_if(envios, [](const TEnvio& envio) { return !TemNaRede(envio.Tabela); });
    QStringList tabelas;
    const auto copia = [&](const QString& tabela, const QString& itens) {
        tabelas << tabela;
        if (!itens.isEmpty() && TemNaRede(itens)) tabelas << itens;
    };
    for (const TEnvio& envio : envios) copia(envio.Tabela, envio.Itens);
    // Counted before the archives and the helper tables join the list, since those are not cut and
    // would keep the second third of the progress from filling up.
    const qsizetype etapas = tabelas.size();
    const std::vector<TEnvio> arquivados = ComArquivados(envios);
    for (const TEnvio& envio : arquivados) copia(HistoricoDe(envio.Tabela), HistoricoDe(envio.Itens));
    // Has to come before the snapshot: identities and notes written to the live tables afterwards
    // would not be in the package.
    Prepara(tabelas, escopo);

    TTrabalhoLongo trabalho(aviso);
    // The work has three thirds of 100 each: snapshot, cutting and compressing. Half of the second
    // one gives (1 + 0.5) * 100 = 150 of 300.
    const auto avanca = [&](int terco, double feito) { trabalho.Avanca(qRound((terco + feito) * 100), 300); };
    TBancoProvisorio provisorio(TcDb->Rede.Parametros);
    const std::vector<TFalhaDeTabela> falhas =
        TiraInstantaneo(provisorio, tabelas, [&](const QString&, double feito) { avanca(0, feito); }).Falhas;
    // One failed table stops the whole package, since the other end could not tell rows that were
    // not copied from rows that are gone.
    if (!falhas.empty())
        throw Erro("Não foi possível fazer a cópia do arquivo (" + falhas[0].Tabela + "): " + falhas[0].Motivo);

    for (const TEnvio& envio : arquivados) JuntaArquivados(provisorio, envio);

    // Made while the snapshot's tables still have their own names, since `Recorta` renames those
    // that go whole.
    const TPessoasDoPacote pessoas(provisorio);
    QList<TEntradaZip> arquivos;
    bool temLinhas = false;
    const auto inclui = [&](const QString& tabela, const TSql& vao, const QString& etapa) {
        if (!etapa.isEmpty()) trabalho.Etapa(etapa);
        // Each table adds one file per extension, so the files divided by the extensions are the
        // tables done. The 1.0 keeps the division from dropping the fraction.
        avanca(1, 1.0 * arquivos.size() / ExtensoesMyIsam.size() / etapas);
        arquivos += Recorta(provisorio, tabela, vao, escopo, pessoas);
        temLinhas |=
            !EhTabelaDeLog(tabela) &&
            !provisorio.Executa({"select 1 from ? limit 1", provisorio.Tabela(PrefixoDoPacote + tabela)}).Vazio();
    };
    const TSql chave = Identificadores(ChaveDoDocumento);
    for (const TEnvio& envio : envios) {
        inclui(envio.Tabela, envio.Vao, envio.Aviso);
        if (envio.Itens.isEmpty()) continue;
        // The items follow the documents already cut, archived ones included, so the documents
        // must be cut first and no item goes without its document.
        const TSql documentos = provisorio.Tabela(PrefixoDoPacote + envio.Tabela);
        inclui(envio.Itens, {"(?) in (select ? from ?)", chave, chave, documentos}, envio.AvisoDosItens);
    }

    // Reads the finished table, which also has the closed and deleted titles. The notes go to the
    // live database after the snapshot, so this package does not have them itself.
    if (tabelas.contains("recpag")) AnotaTitulosEnviados(provisorio.Tabela(PrefixoDoPacote + "recpag"));

    // Declared out here because the folder is deleted with this object, and the zip reads the
    // names from it further down.
    const QTemporaryDir pasta;
    const TMudancasDeNome mudancas = NomesQueVao(provisorio, tabelas);
    // A list of clients or suppliers goes by what is not in it too.
    if (!mudancas.empty() || tabelas.contains("cliente") || tabelas.contains("fornec")) {
        arquivos.append({pasta.filePath(ArquivoDosNomes)});
        GravaArquivo(arquivos.last().Arquivo, TextoDasMudancas(mudancas));
    }

    trabalho.Etapa("Comprimindo Arquivos");
    // The period goes into the zip's comment, from where `PeriodoDoPacote` reads it. A change to
    // the text of one has to be made in the other.
    AdicionaAoZip(zip, arquivos,
                  {.Nivel = NivelDeCompressao,
                   .Progresso = [&](double feito) { avanca(2, feito); },
                   .Comentario = escopo.Periodo()});
    return temLinhas;
}

// Gives nothing when the comment has another form, which is no error. A zip that cannot be read
// throws `TArquivoRecusado`, and the `try` around the whole body covers the reading of the comment
// too.
std::optional<TEscopo> PeriodoDoPacote(const QString& zip) try {
    static const QRegularExpression periodo(R"(\AInício=(\d\d)/(\d\d)/(\d{4}) Fim=(\d\d)/(\d\d)/(\d{4})\z)");
    const QRegularExpressionMatch partes = periodo.match(ComentarioDoZip(zip));
    if (!partes.hasMatch()) return {};
    // `dia` is the number of the group with the day; month and year are the next two. So `data(1)`
    // takes groups 3, 2 and 1, and `data(4)` takes 6, 5 and 4.
    const auto data = [&](int dia) {
        return TData{partes.captured(dia + 2).toInt(), partes.captured(dia + 1).toInt(), partes.captured(dia).toInt()};
    };
    return TEscopo{.Inicio = data(1), .Fim = data(4)};
} catch (const TErroZip& erro) {
    throw TArquivoRecusado(erro.what());
}

QStringList TabelasDoPacote(const QString& zip) {
    QStringList tabelas;
    try {
        for (const QString& entrada : ListaZip(zip)) {
            // Compared in lower case, so the prefix is found however the entry is written, and the
            // names of the tables come out in lower case.
            const QFileInfo arquivo(entrada.toLower());
            if (arquivo.fileName().startsWith(PrefixoDoPacote))
                tabelas << arquivo.completeBaseName().mid(PrefixoDoPacote.size());
        }
    } catch (const TErroZip& erro) {
        throw TArquivoRecusado(erro.what());
    }
    // A table has an entry for each of its files, which would otherwise name it several times.
    tabelas.removeDuplicates();
    return tabelas;
}

}  // namespace torvic
