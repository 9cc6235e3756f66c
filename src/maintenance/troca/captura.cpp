#include "maintenance/troca/captura.h"

#include <QTemporaryDir>

#include "common/clientes/referencias.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/tipo.h"
#include "core/arquivos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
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

/// The same for all archives of one backup. Those of an older installation do not tell.
QString BackupDe(const QString& zip) {
    try {
        return ComentarioDoZip(zip);
    } catch (const TErroZip&) {
        // Which is told where it is to come in.
        return {};
    }
}

/// What still waits of that backup names people as that list does, which goes now.
void GuardaLista(const QString& lista, const TZips& zips) {
    for (const QString& tabela : NomeiamPessoas) {
        try {
            if (QFile::exists(zips.value(tabela)) && BackupDe(zips[tabela]) == BackupDe(zips[lista]))
                AdicionaAoZip(zips[tabela], {{zips[lista], lista + ".zip"}});
        } catch (const TErroZip&) {
            // As above.
        }
    }
}

/// The lists by which what is to come in names people, also those that went into it. One that waits in the folder may
/// be of an earlier backup, or of another branch.
TZips ListasDoBackup(TZips zips, const QStringList& itens, const QString& pasta) {
    QStringList backups;
    for (const TRegra& regra : RegrasDaCaptura({})) {
        const QString zip = zips.value(regra.Tabela);
        if (!itens.contains(regra.Item) || !NomeiamPessoas.contains(regra.Tabela) || zip.isEmpty()) continue;
        backups << BackupDe(zip);
        try {
            ExtraiZip(zip, pasta, [](const QString& nome) {
                return ListasDePessoas.contains(QFileInfo(nome).completeBaseName()) ? nome : QString();
            });
        } catch (const TErroZip&) {
            // As above.
        }
    }
    const TZips guardadas = ArquivosZip(pasta);
    for (const auto& [lista, nome] : ListasDosNomes) {
        for (const QString& zip : {guardadas.value(lista), zips.take(lista)})
            if (!zip.isEmpty() && backups.count(BackupDe(zip)) == backups.size()) zips[lista] = zip;
    }
    return zips;
}

/// Whoever is not here by his identity may still be the one who has his name, as when each end registered him. Then
/// only the name tells. He is another one if he was deleted here, or if the one of here is known there too, or has
/// another CPF or CNPJ, and so is another company's client. If the list comes in now, all of that company will be here.
void ReconhecePelosNomes(const TBancoDeCaptura& captura, const TPessoasDoPacote& pessoas, const TEscopo& escopo,
                         const QStringList& itens) {
    const auto logico = [](bool valor) { return valor ? TSql("true") : TSql("false"); };
    for (const auto& [lista, item] : ListasDePessoas.asKeyValueRange()) {
        if (!captura.TemColuna(lista, "id_pessoa") || !TemFiscal(captura, lista)) continue;
        const TSql la = Identificador(captura.Tabela(lista)), daqui = Identificador(lista);
        const bool deClientes = lista == "cliente";
        const TSql fiscal = deClientes ? Fiscal : FiscalDoFornecedor;
        GravaSql(
            {"update ? p join (select recno,? fiscal from ?) la on la.recno=p.ficha left join (select *,recno "
             "aqui,id_pessoa dele,empresa sua,? fiscaldele from ?) ? on fantasia=p.nome and ? set p.pessoa=null where "
             "p.paga<>? and not (? and p.dona<=>?) and p.pessoa not in (select id_pessoa from ? where id_pessoa is not "
             "null) and if(aqui is null,p.pessoa not in (select cast(antigo as signed) from renome where campo=?),dele "
             "not in (select id_pessoa from ? where id_pessoa is not null) and not (? and p.dona<=>? and not "
             "sua<=>p.dona) and (fiscal<>fiscaldele) is not true)",
             pessoas.Tabela, fiscal, la, fiscal, daqui, daqui, FichasQueChama(lista, "fantasia", {"?", escopo.Empresa}),
             logico(deClientes), logico(itens.contains(item)), escopo.Empresa, daqui, EmpresaDaPessoa, la,
             logico(deClientes), escopo.Empresa});
    }
}

/// Whom the other installation calls by each name. Its lists may come in before the rows that name people, and somebody
/// get another name here.
TPessoasDoPacote PessoasDeLa(TBancoDeCaptura& captura, const TZips& zips, const TEscopo& escopo,
                             const QStringList& itens) {
    for (const auto& [lista, nome] : ListasDosNomes) {
        try {
            if (zips.contains(lista)) captura.Monta(zips[lista], {lista});
        } catch (const TArquivoRecusado&) {
            // Which is told where it is to come in.
        }
    }
    const TPessoasDoPacote pessoas(captura.Provisorio(), [&](const QString& lista) {
        const bool tem = captura.TemColuna(lista, ListasDePessoas.contains(lista) ? "id_pessoa" : "recno");
        return tem ? Identificador(captura.Tabela(lista)) : TSql();
    });
    ReconhecePelosNomes(captura, pessoas, escopo, itens);
    return pessoas;
}

/// The rows of a table that name a supplier rather than a client. What an agreement replaced has type "0", and was
/// mostly a client's.
TSql Pagas(const QString& tabela) {
    return tabela == "recpag" ? TSql{"tipo not in (?,'0')", CodigosDaFamilia(TFamiliaTitulo::Receber)} : TSql("false");
}

void IdentificaPessoas(TBancoDeCaptura& captura, const QString& tabela, const TPessoasDoPacote& pessoas) {
    const TSql nomeiam = Identificador(captura.Tabela(tabela));
    if (!captura.TemColuna(tabela, "id_pessoa"))
        captura.Provisorio().Executa({"alter table ? add column id_pessoa bigint", nomeiam});
    // The list of sellers may not have come along.
    const TSql comissoes =
        tabela == "recpag" ? TSql{"tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Comissao)} : TSql("false");
    captura.Provisorio().Executa(
        {"update ? set id_pessoa=? where not ?", nomeiam, pessoas.Identidade(Pagas(tabela)), comissoes});
}

/// By now all rows have the names that their people have here. Whoever is not here must not have another one's. Without
/// their list, nobody can tell one from another company's of that name.
void ExigePessoasConhecidas(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                            const TPessoasDoPacote& pessoas, const TZips& listas) {
    TSql novas = escopo.DaEmpresa().E(regra.Entram);
    if (regra.Tabela == "recpag") novas.E({"tipo not in (?)", CodigosDaFamilia(TFamiliaTitulo::Comissao)});
    // What is here already under that name stays as it is.
    if (captura.TemColuna(regra.Tabela, "id_titulo"))
        novas.E("not exists (select 1 from recpag r where r.id_titulo=n.id_titulo and r.cliente=n.cliente)");
    for (const auto& [lista, item] : ListasDePessoas.asKeyValueRange()) {
        const int paga = lista == "fornec";
        const bool veio = listas.contains(lista);
        const TSql outro = veio ? TSql{"?<>t.id_pessoa and t.id_pessoa in (select pessoa from ? where paga=?)",
                                       Identificador(lista + ".id_pessoa"), pessoas.Tabela, paga}
                                : TSql{"? not in ('',t.empresa)", Identificador(lista + ".empresa")};
        const QStringList nomes =
            LeSql({"select distinct t.cliente from (select cliente,empresa,id_pessoa from ? n where ?) t join ? on "
                   "fantasia=t.cliente and ? where ? limit 10",
                   Identificador(captura.Tabela(regra.Tabela)), TSql(novas).E({"(?)=?", Pagas(regra.Tabela), paga}),
                   Identificador(lista), FichasQueChama(lista, "fantasia", "t.empresa"), outro})
                .Textos();
        if (nomes.isEmpty()) continue;
        const QString quem = "[" + nomes.join("], [") + "]";
        if (!veio)
            throw Erro("aqui, " + quem +
                       " são de outra empresa, e podem não ser os da outra instalação. Copie também " + lista +
                       ".zip, do mesmo backup");
        throw Erro(quem + " da outra instalação não são os que têm esses nomes aqui. Capture antes " + item +
                   " ou, se não bastar, dê outro nome aos daqui");
    }
}

void AvisaDosNaoCadastrados(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                            TRelato& relato) {
    const QStringList cobrados = CodigosDaFamilia(TFamiliaTitulo::Receber) + CodigosDaFamilia(TFamiliaTitulo::Pagar);
    const TSql abertos =
        escopo.DaEmpresa().E(regra.Entram).E({"tipo in (?) and coalesce(datapagamento,0)=0", cobrados});
    const QStringList nomes = LeSql({"select distinct cliente from ? where ? and cliente<>'' and cliente not in "
                                     "(select nome from (?) p where nome<>'') limit 10",
                                     Identificador(captura.Tabela(regra.Tabela)), abertos, NomesDasPartes()})
                                  .Textos();
    if (nomes.isEmpty()) return;
    relato.Avisa("Vieram títulos de [" + nomes.join("], [") +
                 "], que não estão cadastrados aqui. Capture também Cliente e Fornecedor, ou cadastre-os: se outra "
                 "pessoa vier a ter um desses nomes, esses títulos serão dela.");
}

void Captura(TBancoDeCaptura& captura, TRegra& regra, const TZips& zips, const TZips& listas, const TEscopo& escopo,
             const TPessoasDoPacote& pessoas, TIncorporacao& incorporacao) {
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
    const bool nomeia = NomeiamPessoas.contains(regra.Tabela);
    if (nomeia) IdentificaPessoas(captura, regra.Tabela, pessoas);
    if (!incorporacao.Reconhece(regra, false)) return;
    if (nomeia && !incorporacao.Tenta(regra, [&] { ExigePessoasConhecidas(captura, regra, escopo, pessoas, listas); }))
        return;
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
    }
    if (itens.contains(Movimento) && itens.removeOne(Entradas)) {
        itens.removeOne(Movimento);
        motivos << "Não é possível ter marcado dois tipos de captura de Movimento escolha apenas (1) !!!";
    }
    motivos.removeDuplicates();
    return motivos;
}

TRelato CapturaEmpresa(const TEscopo& escopo, const QStringList& itens) {
    const QTemporaryDir guardadas;
    const TZips zips = ArquivosZip(PastaDaCaptura()), listas = ListasDoBackup(zips, itens, guardadas.path());
    TBancoDeCaptura captura;
    TIncorporacao incorporacao(captura, escopo, "Capturar HD");
    const TPessoasDoPacote pessoas = PessoasDeLa(captura, listas, escopo, itens);
    for (TRegra& regra : RegrasDaCaptura(escopo)) {
        if (!itens.contains(regra.Item) || !incorporacao.TemDestino(regra)) continue;
        incorporacao.AteCancelar(regra, [&] { Captura(captura, regra, zips, listas, escopo, pessoas, incorporacao); });
    }
    return incorporacao.Relato;
}

}  // namespace torvic
