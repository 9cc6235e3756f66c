#include "maintenance/troca/captura.h"

#include <QTemporaryDir>

#include "common/titulos/tipo.h"
#include "core/arquivos.h"
#include "db/acesso/comandos.h"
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

const QStringList ListasDePessoas{"cliente", "fornec"};

/// What still waits names people as that list does, which goes now.
void GuardaLista(const QString& lista, const TZips& zips) {
    for (const QString& tabela : NomeiamPessoas) {
        try {
            if (QFile::exists(zips.value(tabela))) AdicionaAoZip(zips[tabela], {{zips[lista], lista + ".zip"}});
        } catch (const TErroZip&) {
            // Which is told where it is to come in.
        }
    }
}

/// Takes the lists that are not in the folder any more out of what waits.
TZips ComAsGuardadas(TZips zips, const QString& pasta) {
    for (const QString& tabela : NomeiamPessoas) {
        if (!zips.contains(tabela)) continue;
        try {
            ExtraiZip(zips[tabela], pasta, [&](const QString& nome) {
                const QString lista = QFileInfo(nome).completeBaseName();
                return ListasDePessoas.contains(lista) && !zips.contains(lista) ? nome : QString();
            });
        } catch (const TErroZip&) {
            // As above.
        }
    }
    zips.insert(ArquivosZip(pasta));
    return zips;
}

/// Whom the other installation calls by each name. Its lists may come in before the rows that name people, and somebody
/// get another name here. Without one of them a client could be taken for a supplier.
std::optional<TPessoasDoPacote> PessoasDeLa(TBancoDeCaptura& captura, const TZips& zips) {
    for (const QString lista : {"cliente", "fornec", "vendedor", "revenda", "indica"}) {
        try {
            if (zips.contains(lista)) captura.Monta(zips[lista], {lista});
        } catch (const TArquivoRecusado&) {
            // Which is told where it is to come in.
        }
    }
    if (!captura.TemColuna("cliente", "id_pessoa") || !captura.TemColuna("fornec", "id_pessoa")) return {};
    return std::optional<TPessoasDoPacote>(std::in_place, captura.Provisorio(), [&](const QString& lista) {
        return captura.TemColuna(lista, "recno") ? Identificador(captura.Tabela(lista)) : TSql();
    });
}

void IdentificaPessoas(TBancoDeCaptura& captura, const QString& tabela, const TPessoasDoPacote& pessoas) {
    const TSql nomeiam = Identificador(captura.Tabela(tabela));
    if (!captura.TemColuna(tabela, "id_pessoa"))
        captura.Provisorio().Executa({"alter table ? add column id_pessoa bigint", nomeiam});
    // What an agreement replaced has type "0", and was mostly a client's.
    const TSql paga =
        tabela == "recpag" ? TSql{"tipo not in (?,'0')", CodigosDaFamilia(TFamiliaTitulo::Receber)} : TSql("false");
    captura.Provisorio().Executa({"update ? set id_pessoa=?", nomeiam, pessoas.Identidade(paga)});
}

/// The titles of a client of that company who is not here would be asked of whoever has his name. One of this company
/// whom the other installation does not know may be the same, as after an earlier capture.
void ExigeClientesConhecidos(const TBancoDeCaptura& captura, const TEscopo& escopo, const TPessoasDoPacote& pessoas) {
    const TSql daqui = "select fantasia from cliente where fantasia<>''", deLa = pessoas.ClientesDe(escopo.Empresa);
    const QStringList nomes =
        LeSql({"select distinct cliente from ? t where ? and tipo in (?) and id_pessoa in (?) and id_pessoa not in "
               "(select id_pessoa from cliente where id_pessoa is not null) and cliente in (?) and cliente not in (? "
               "and ? and coalesce(id_pessoa,0) not in (?)) and not exists (select 1 from recpag r where "
               "r.id_titulo=t.id_titulo and r.cliente=t.cliente) limit 10",
               Identificador(captura.Tabela("recpag")), escopo.DaEmpresa(), CodigosDaFamilia(TFamiliaTitulo::Receber),
               deLa, daqui, daqui, escopo.DaEmpresa(), deLa})
            .Textos();
    if (nomes.isEmpty()) return;
    throw Erro("os clientes [" + nomes.join("], [") +
               "] dessa empresa não estão aqui, e os títulos deles ficariam com outros que têm esses nomes. Capture "
               "antes Cliente");
}

void Captura(TBancoDeCaptura& captura, TRegra& regra, const TZips& zips, const TEscopo& escopo,
             const std::optional<TPessoasDoPacote>& pessoas, TIncorporacao& incorporacao) {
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
    if (pessoas && NomeiamPessoas.contains(regra.Tabela)) IdentificaPessoas(captura, regra.Tabela, *pessoas);
    if (pessoas && regra.Tabela == "recpag" &&
        !incorporacao.Tenta(regra, [&] { ExigeClientesConhecidos(captura, escopo, *pessoas); }))
        return;
    if (!incorporacao.Reconhece(regra, false) || !incorporacao.Incorpora(regra)) return;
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
    const TZips zips = ArquivosZip(PastaDaCaptura());
    const QTemporaryDir guardadas;
    TBancoDeCaptura captura;
    TIncorporacao incorporacao(captura, escopo, "Capturar HD");
    const std::optional<TPessoasDoPacote> pessoas = PessoasDeLa(captura, ComAsGuardadas(zips, guardadas.path()));
    for (TRegra& regra : RegrasDaCaptura(escopo)) {
        if (!itens.contains(regra.Item) || !incorporacao.TemDestino(regra)) continue;
        incorporacao.AteCancelar(regra, [&] { Captura(captura, regra, zips, escopo, pessoas, incorporacao); });
    }
    return incorporacao.Relato;
}

}  // namespace torvic
