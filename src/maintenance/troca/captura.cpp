#include "maintenance/troca/captura.h"

#include <QTemporaryDir>

#include "common/clientes/referencias.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/tipo.h"
#include "core/arquivos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/temporaria.h"
#include "maintenance/backup/catalogo_backup.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/pessoas.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using TZips = QMap<QString, QString>;

/// The tables of that kind, and those where its settled or archived rows lie, if their archives came along.
QStringList TabelasDe(const TRegra& regra, const TZips& zips) {
    QStringList tabelas = regra.Tabelas(), outras;
    for (const QString& tabela : tabelas) outras << HistoricoDe(tabela);
    if (regra.Tabela == "recpag") outras = OutrasCasasDosTitulos;
    for (const QString& outra : outras)
        if (zips.contains(outra)) tabelas << outra;
    return tabelas;
}

/// Cash takes the place of all that is here of its days. Of those before the first one that came, archived there, it
/// says nothing, nor of what was posted after the backup.
void JuntaArquivados(TBancoDeCaptura& captura, TRegra& regra, const TEscopo& escopo) {
    for (const QString& tabela : regra.Tabelas()) {
        const QString historico = HistoricoDe(tabela);
        if (captura.TemLinha(historico))
            Acrescenta(captura.Provisorio(), Identificador(captura.Tabela(tabela)),
                       Identificador(captura.Tabela(historico)), "true");
    }
    if (regra.Tabela != "caixa") return;
    const auto veio = [&](const TSql& qual) {
        return LeSql({"select ? from ? where ?", qual, Identificador(captura.Tabela("caixa")), escopo.DaEmpresa()})
            .Valor();
    };
    if (captura.TemColuna("caixa", "dataemissao")) regra.Entram.E({"dataemissao>=?", veio("min(dataemissao)")});
    if (captura.TemColuna("caixa", "datahoraemissao"))
        regra.Ficam = {"coalesce(datahoraemissao>?,false)", veio("max(datahoraemissao)")};
}

/// A title that was archived, deleted or replaced by an agreement there would stay open here.
void JuntaEncerrados(TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo) {
    const auto comIdentidade = [&](const QString& tabela) { return captura.TemColuna(tabela, "id_titulo"); };
    if (!comIdentidade("recpag") || captura.TemLinha("recpag", "id_titulo is null")) return;
    TBancoProvisorio& provisorio = captura.Provisorio();
    for (const QString& outra : OutrasCasasDosTitulos) {
        if (comIdentidade(outra)) continue;
        const TSql vazia = Identificador(captura.Tabela(outra));
        provisorio.Executa({"create or replace table ? like ?", vazia, Identificador(outra)});
    }
    const TSql recpag = Identificador(captura.Tabela("recpag")), juntos = Identificador(captura.Tabela("juntos"));
    provisorio.Executa({"create table ? like ?", juntos, recpag});
    JuntaTitulos(provisorio, captura.Nome(), juntos, regra.Entram, escopo);
    provisorio.Executa({"drop table ?", recpag});
    provisorio.Executa({"rename table ? to ?", juntos, recpag});
}

/// False when an archive is missing or refused, which is then told.
bool Monta(TBancoDeCaptura& captura, const TRegra& regra, const TZips& zips, TIncorporacao& incorporacao) {
    captura.Esvazia();
    const QStringList tabelas = TabelasDe(regra, zips);
    for (qsizetype i = 0; i < tabelas.size(); ++i) {
        const QString arquivo = tabelas[i] + ".zip";
        incorporacao.Etapa("Descomprimindo " + arquivo);
        try {
            if (!zips.contains(tabelas[i])) throw TArquivoRecusado("não encontrado");
            captura.Monta(zips[tabelas[i]], {tabelas[i]});
        } catch (const TArquivoRecusado& erro) {
            if (const QString nome = regra.Textos.Arquivos.value(i); !nome.isEmpty())
                incorporacao.Relato.Avisa("Não foi possível descompactar o arquivo de " + nome + ". Verifique !!!");
            incorporacao.Falhou(regra, arquivo + ", " + erro.what());
            return false;
        }
    }
    return true;
}

/// The archive has all companies' people. Those who are of this one at neither end keep the names that they have here.
void TiraPessoasDeOutras(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo) {
    if ((regra.Tabela != "cliente" && regra.Tabela != "fornec") || !captura.TemColuna(regra.Tabela, "id_pessoa"))
        return;
    GravaSql(
        {"delete from ? where empresa<>? and id_pessoa not in (select id_pessoa from ? where ? and id_pessoa is not "
         "null)",
         Identificador(captura.Tabela(regra.Tabela)), escopo.Empresa, Identificador(regra.Tabela), escopo.DaEmpresa()});
}

/// By which item each comes in.
const QMap<QString, QString> ListasDePessoas{{"cliente", "Cliente"}, {"fornec", "Fornecedor"}};

/// What still waits of that backup names people as that list does, which goes now.
void GuardaLista(const QString& lista, const TZips& zips) {
    for (const QString& tabela : NomeiamPessoas) {
        try {
            if (QFile::exists(zips.value(tabela)) && ComentarioDoZip(zips[tabela]) == ComentarioDoZip(zips[lista]))
                AdicionaAoZip(zips[tabela], {{zips[lista], lista + ".zip"}});
        } catch (const TErroZip&) {
            // Which is told where it is to come in.
        }
    }
}

/// The lists by which that table's archive names people: those of the same backup, which lie beside it, or in it if
/// they came in before. Throws where those of clients or suppliers lack, as nothing else tells whose its rows are.
TZips ListasDe(const QString& tabela, const TZips& zips, const QString& pasta) {
    const QString backup = ComentarioDoZip(zips[tabela]);
    ExtraiZip(zips[tabela], pasta, [](const QString& nome) { return nome.endsWith(".zip") ? nome : QString(); });
    TZips listas = ArquivosZip(pasta);
    QStringList faltam;
    for (const auto& [lista, nome] : ListasDosNomes) {
        if (listas.contains(lista)) continue;
        if (zips.contains(lista) && ComentarioDoZip(zips[lista]) == backup) {
            listas[lista] = zips[lista];
        } else if (ListasDePessoas.contains(lista)) {
            faltam << QString(lista) + ".zip";
        }
    }
    if (faltam.isEmpty()) return listas;
    throw Erro("Copie também " + faltam.join(" e ") + ", do mesmo backup de " + tabela +
               ".zip: sem isso não será possível capturar !!!");
}

/// Whoever is not here by his identity may still be the one who has his name, as when each end registered him, or who
/// had it last. Then only the name tells, and at either end means whom a title of this company would name so. He is
/// another one if the one of here is known there too, or has another CPF or CNPJ, and so is another company's client.
/// Those of this company have one identity from then on: either end may give his name to somebody else.
void ReconhecePelosNomes(const TBancoDeCaptura& captura, const QString& pessoas, const TEscopo& escopo) {
    const auto chamada = [&](const QString& tabela) {
        return FichasQueChama(tabela, "fantasia", {"?", escopo.Empresa});
    };
    for (const QString& lista : ListasDePessoas.keys()) {
        const TSql la = Identificador(captura.Tabela(lista)), daqui = Identificador(lista);
        const int deClientes = lista == "cliente";
        const TSql fiscal = !TemFiscal(captura, lista) ? "null" : deClientes ? NumeroFiscal : FiscalDoFornecedor;
        AtualizaNomes(pessoas, "aqui", {"select fantasia nome from ?", daqui},
                      {"t.paga<>? and n.novo not in (select fantasia from ? where fantasia<>'') and t.pessoa not in "
                       "(select cast(antigo as signed) from renome where campo=?)",
                       deClientes, la, EmpresaDaPessoa},
                      "cliente");
        const TTabelaTemporaria mesmos(
            "mesmos",
            {"(key (pessoa)) engine=MyISAM select min(p.pessoa) pessoa,fichadele,dele,sua<=>? and p.dona<=>? and "
             "p.pessoa<>-p.ficha umaso from ? p join (select recno,? fiscal from ? where ?) la on la.recno=p.ficha "
             "join (select *,recno fichadele,id_pessoa dele,empresa sua,? fiscaldele from ?) ? on fantasia=p.aqui and "
             "? where "
             "p.paga<>? and p.pessoa not in (select id_pessoa from ? where id_pessoa is not null) and dele not in "
             "(select id_pessoa from ?) and not (? and p.dona<=>? and not sua<=>p.dona) and (fiscal<>fiscaldele) is "
             "not true group by fichadele",
             escopo.Empresa, escopo.Empresa, Identificador(pessoas), fiscal, la, chamada(captura.Tabela(lista)), fiscal,
             daqui, daqui, chamada(lista), deClientes, daqui, la, deClientes, escopo.Empresa});
        GravaSql({"update mesmos join ? on recno=fichadele set id_pessoa=pessoa where umaso", daqui});
        GravaSql({"update mesmos join ? p using (pessoa) set p.pessoa=dele where p.paga<>? and not umaso",
                  Identificador(pessoas), deClientes});
    }
}

/// Whom the other installation calls by each name in that table.
TPessoasDoPacote PessoasDeLa(TBancoDeCaptura& captura, const QString& tabela, const TZips& zips,
                             const TEscopo& escopo) {
    const QTemporaryDir guardadas;
    const TZips listas = ListasDe(tabela, zips, guardadas.path());
    captura.Esvazia();
    for (const auto& [lista, zip] : listas.asKeyValueRange()) {
        captura.Monta(zip, {lista});
        if (!ListasDePessoas.contains(lista)) continue;
        // An older installation knows no identities. Nobody here has one of these, nor gets it.
        const TSql la = Identificador(captura.Tabela(lista));
        if (!captura.TemColuna(lista, "id_pessoa"))
            captura.Provisorio().Executa({"alter table ? add column id_pessoa bigint", la});
        captura.Provisorio().Executa({"update ? set id_pessoa=-recno where id_pessoa is null", la});
    }
    const TPessoasDoPacote pessoas(captura.Provisorio(), [&](const QString& lista) {
        return listas.contains(lista) ? Identificador(captura.Tabela(lista)) : TSql();
    });
    IdentificaPessoas();
    ReconhecePelosNomes(captura, captura.Provisorio().Nome() + ".pessoas", escopo);
    return pessoas;
}

/// The rows of a table that name a supplier rather than a client. What an agreement replaced has type "0", and was
/// mostly a client's.
TSql Pagas(const QString& tabela) {
    return tabela == "recpag" ? TSql{"tipo not in (?,'0')", CodigosDaFamilia(TFamiliaTitulo::Receber)} : TSql("false");
}

void IdentificaPartes(TBancoDeCaptura& captura, const QString& tabela, const TPessoasDoPacote& pessoas) {
    const TSql nomeiam = Identificador(captura.Tabela(tabela));
    if (!captura.TemColuna(tabela, "id_pessoa"))
        captura.Provisorio().Executa({"alter table ? add column id_pessoa bigint", nomeiam});
    // The list of sellers may not have come along.
    const TSql comissoes =
        tabela == "recpag" ? TSql{"tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Comissao)} : TSql("false");
    captura.Provisorio().Executa(
        {"update ? set id_pessoa=? where not ?", nomeiam,
         pessoas.Identidade(Pagas(tabela), tabela == "recpag" ? DeFornecedores() : TSql("false")), comissoes});
}

/// By now all rows have the names that their people have here. Whoever is not here must not have another one's.
void ExigePessoasConhecidas(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                            const TPessoasDoPacote& pessoas) {
    TSql novas = escopo.DaEmpresa().E(regra.Entram);
    if (regra.Tabela == "recpag") novas.E({"tipo not in (?)", CodigosDaFamilia(TFamiliaTitulo::Comissao)});
    // What is here already under that name stays as it is.
    if (captura.TemColuna(regra.Tabela, "id_titulo"))
        novas.E("not exists (select 1 from recpag r where r.id_titulo=n.id_titulo and r.cliente=n.cliente)");
    for (const auto& [lista, item] : ListasDePessoas.asKeyValueRange()) {
        const int paga = lista == "fornec";
        const QStringList nomes =
            LeSql({"select distinct t.cliente from (select cliente,empresa,id_pessoa from ? n where ?) t join ? on "
                   "fantasia=t.cliente and ? where ?<>t.id_pessoa and t.id_pessoa in (select pessoa from ? where "
                   "paga=?) limit 10",
                   Identificador(captura.Tabela(regra.Tabela)), TSql(novas).E({"(?)=?", Pagas(regra.Tabela), paga}),
                   Identificador(lista), FichasQueChama(lista, "fantasia", "t.empresa"),
                   Identificador(lista + ".id_pessoa"), pessoas.Tabela, paga})
                .Textos();
        if (nomes.isEmpty()) continue;
        throw Erro("[" + nomes.join("], [") +
                   "] da outra instalação não são os que têm esses nomes aqui. Capture antes " + item +
                   " ou, se não bastar, dê outro nome aos daqui");
    }
}

void AvisaDosNaoCadastrados(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                            TRelato& relato) {
    const QStringList cobrados = CodigosDaFamilia(TFamiliaTitulo::Receber) + CodigosDaFamilia(TFamiliaTitulo::Pagar);
    const TSql abertos =
        escopo.DaEmpresa().E(regra.Entram).E({"tipo in (?) and coalesce(datapagamento,0)=0", cobrados});
    // One by one, since the server looks up no index of a union.
    const QStringList nomes =
        LeSql({"select distinct cliente from ? where ? and cliente<>'' and if(id_pessoa is null,cliente not in (select "
               "nome from (?) p where nome<>''),id_pessoa not in (select id_pessoa from cliente where id_pessoa is not "
               "null) and id_pessoa not in (select id_pessoa from fornec where id_pessoa is not null)) limit 10",
               Identificador(captura.Tabela(regra.Tabela)), abertos, NomesDasPartes()})
            .Textos();
    if (nomes.isEmpty()) return;
    relato.Avisa("Vieram títulos de [" + nomes.join("], [") +
                 "], que não estão cadastrados aqui. Capture também Cliente e Fornecedor, ou cadastre-os: se outra "
                 "pessoa vier a ter um desses nomes, esses títulos serão dela.");
}

void Captura(TBancoDeCaptura& captura, TRegra& regra, const TZips& zips, const TEscopo& escopo,
             TIncorporacao& incorporacao) {
    std::optional<TPessoasDoPacote> pessoas;
    const bool nomeia = NomeiamPessoas.contains(regra.Tabela) && zips.contains(regra.Tabela);
    if (nomeia &&
        !incorporacao.Tenta(regra, [&] { pessoas.emplace(PessoasDeLa(captura, regra.Tabela, zips, escopo)); }))
        return;
    if (!Monta(captura, regra, zips, incorporacao)) return;
    const QStringList tabelas = TabelasDe(regra, zips);
    if (regra.Tabela != "recpag") {
        JuntaArquivados(captura, regra, escopo);
    } else if (tabelas.size() > 1) {
        JuntaEncerrados(captura, regra, escopo);
    }
    if (incorporacao.DeOutraEmpresa({regra})) {
        // Most likely the wrong company was chosen, so even a kind that may well be empty is named.
        if (regra.Textos.Vazio.isEmpty()) regra.Textos.Vazio = "Arquivo " + regra.Textos.Rotulo + " da empresa [";
        return incorporacao.SemLinhas(regra);
    }
    TiraPessoasDeOutras(captura, regra, escopo);
    if (nomeia) IdentificaPartes(captura, regra.Tabela, *pessoas);
    if (!incorporacao.Reconhece(regra, false)) return;
    if (nomeia && !incorporacao.Tenta(regra, [&] { ExigePessoasConhecidas(captura, regra, escopo, *pessoas); })) return;
    if (!incorporacao.Incorpora(regra)) return;
    if (regra.Tabela == "recpag") AvisaDosNaoCadastrados(captura, regra, escopo, incorporacao.Relato);
    incorporacao.Relato.ContarEstoque |= regra.Recontagem == TRecontagem::Geral;
    if (ListasDePessoas.contains(regra.Tabela)) GuardaLista(regra.Tabela, zips);
    for (const QString& tabela : tabelas) ApagaArquivo(zips[tabela]);
}

}  // namespace

QString PastaDaCaptura() {
    return CaminhoPrograma("internet/local");
}

QStringList ItensDaCaptura() {
    QStringList itens;
    for (const TRegra& regra : RegrasDaCaptura({})) itens << regra.Item;
    std::ranges::sort(itens, {}, ParaBusca);
    return itens;
}

QStringList ConfereEscolha(QStringList& itens, TData inicio) {
    using namespace ItemDaCaptura;
    QStringList motivos;
    if (itens.contains(Estoque) && itens.removeOne(Precos)) {
        motivos << "Não tem sentido capturar [Cadastro de Estoque] e [Produtos com Alteração] pois o segunda já está "
                   "contido no Primeiro !!!";
    }
    const TZips zips = ArquivosZip(PastaDaCaptura());
    for (const TRegra& regra : RegrasDaCaptura({.Inicio = inicio})) {
        for (const QString& tabela : regra.Tabelas()) {
            if (zips.contains(tabela) || !itens.removeOne(regra.Item)) continue;
            motivos << "Não foi encontrado o Arquivo [" + PastaDaCaptura() + '/' + tabela +
                           ".zip não será possível capturar !!!";
        }
        if (!itens.contains(regra.Item) || !NomeiamPessoas.contains(regra.Tabela)) continue;
        try {
            ListasDe(regra.Tabela, zips, QTemporaryDir().path());
        } catch (const TErro& erro) {
            itens.removeOne(regra.Item);
            motivos << erro.what();
        }
    }
    if (itens.contains(Movimento) && itens.removeOne(Entradas)) {
        itens.removeOne(Movimento);
        motivos << "Não é possível ter marcado dois tipos de captura de Movimento escolha apenas (1) !!!";
    }
    motivos.removeDuplicates();
    return motivos;
}

TRelato CapturaEmpresa(const TEscopo& escopo, const QStringList& itens) {
    const TZips zips = ArquivosZip(PastaDaCaptura());
    TBancoDeCaptura captura;
    TIncorporacao incorporacao(captura, escopo, "Capturar HD");
    for (TRegra& regra : RegrasDaCaptura(escopo)) {
        if (!itens.contains(regra.Item) || !incorporacao.TemDestino(regra)) continue;
        incorporacao.AteCancelar(regra, [&] { Captura(captura, regra, zips, escopo, incorporacao); });
    }
    return incorporacao.Relato;
}

}  // namespace torvic
