#include "maintenance/troca/recepcao.h"

#include <QCryptographicHash>
#include <QFileInfo>

#include "core/arquivos.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/declaracao.h"
#include "maintenance/troca/clientes.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/pacote.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Each end may have given a company another name.
void TrazEmpresas(TBancoDeCaptura& captura, const QString& zip, const QStringList& tabelas) {
    const std::optional<TMudancasDeNome> doPacote = MudancasDoPacote(zip);
    const TMudancasDeNome deLa = doPacote.value_or(TMudancasDeNome());
    // Installations that know no identities remember no names either.
    if (doPacote || captura.TemColuna("recpag", "id_titulo")) captura.Mudancas = deLa;
    for (const QString& tabela : tabelas) {
        if (captura.TemColuna(tabela, "empresa"))
            TrazNomes({captura.Tabela(tabela), "empresa", "empresa"}, "select descricao nome from empresa", deLa);
    }
}

/// Whether packages of either direction have that table, as far as this program knows.
bool ExisteNaTroca(const QString& tabela) {
    const auto tem = [&](const TRegra& regra) { return regra.Tabelas().contains(tabela); };
    return std::ranges::any_of(RegrasNaFilial({}), tem) || std::ranges::any_of(RegrasNaMatriz({}, {}, {}), tem);
}

/// Mounts and checks the whole package before anything is merged. Returns the rules of the tables mounted.
std::vector<TRegra> Abre(TBancoDeCaptura& captura, const QString& zip, std::vector<TRegra> regras,
                         TIncorporacao& incorporacao) {
    incorporacao.Etapa("Descompactando Arquivos Recebidos");
    captura.Esvazia();
    const QStringList trazidas = TabelasDoPacote(zip);
    if (trazidas.isEmpty()) throw TArquivoRecusado("o arquivo não tem nenhuma tabela da troca");
    const auto temRegra = [&](const QString& tabela) {
        return std::ranges::any_of(regras, [&](const TRegra& regra) { return regra.Tabelas().contains(tabela); });
    };
    // Both directions carry clients and titles: the other tables tell a package that was meant for the other one. What
    // neither has comes from a newer program, and the rest is as good without it.
    for (const QString& tabela : trazidas) {
        if (temRegra(tabela) || EhTabelaDeLog(tabela)) continue;
        if (ExisteNaTroca(tabela))
            throw TArquivoRecusado("a tabela " + PrefixoDoPacote + tabela + " não faz parte desta troca");
        incorporacao.Relato.Avisa(AvisoDeTabelaAusente(tabela));
    }

    std::erase_if(regras, [&](const TRegra& regra) {
        const bool veio = trazidas.contains(regra.Tabela) || trazidas.contains(regra.Itens);
        return !veio || !incorporacao.TemDestino(regra);
    });
    QStringList tabelas;
    for (const TRegra& regra : regras) tabelas += regra.Tabelas();
    if (!tabelas.isEmpty()) captura.Monta(zip, tabelas, PrefixoDoPacote);
    TrazEmpresas(captura, zip, tabelas);
    if (incorporacao.DeOutraEmpresa(regras))
        throw TArquivoRecusado(
            "o arquivo não tem dados desta empresa: confira, na outra instalação, o que foi marcado");
    return regras;
}

/// A package stays on the server until the next one. Received again, its lists would undo what was corrected here
/// since, so they come in once. The rest may come again, for a longer period.
void IncorporaUmaVez(const std::vector<TRegra>& regras, const QString& zip, const TEscopo& escopo,
                     TIncorporacao& incorporacao, const std::function<void(const TRegra&)>& incorpora) {
    const QString resumo = QCryptographicHash::hash(LeArquivo(zip), QCryptographicHash::Md5).toHex();
    const bool repetido = Existe("empresa", {"descricao=? and pacoterecebido=?", escopo.Empresa, resumo});
    bool ficaram = false;
    for (const TRegra& regra : regras) {
        if (repetido && regra.Lista()) {
            ficaram = true;
        } else {
            incorporacao.AteCancelar(regra, [&] { incorpora(regra); });
        }
    }
    if (ficaram) {
        incorporacao.Relato.Avisa("O arquivo [" + QFileInfo(zip).fileName() +
                                  "] já tinha sido recebido: os cadastros ficaram como estão aqui.");
    } else if (incorporacao.Relato.Falhas.isEmpty()) {
        GravaSql({"update empresa set pacoterecebido=? where descricao=?", resumo, escopo.Empresa});
    }
}

const TRegra Pessoas{.Textos = {.Rotulo = "Clientes"}};

/// All cash of the other days on which something was posted in that period comes in. The package has these days whole,
/// unless the branch lost them with a computer: so of those here only the rows of the documents that arrive go.
void JuntaCaixaPostadoDepois(const TBancoDeCaptura& captura, const TEscopo& escopo, TRegra& caixa) {
    if (captura.AsQueTem("caixa", {"dataemissao", "datahoraemissao", "documento"}).size() < 3) return;
    const TSql la = Identificador(captura.Tabela("caixa"));
    const TResultado dias = LeSql({"select distinct dataemissao from ? where ? and not (?)", la,
                                   escopo.DaJanela("datahoraemissao"), escopo.NoPeriodo("dataemissao")});
    if (dias.Vazio()) return;
    std::vector<TValor> datas;
    for (const TLinha& dia : dias) datas.push_back(dia[0]);
    const TSql tarde = escopo.DaEmpresa().E({"dataemissao in (?)", datas});
    // One that was billed anew may have other instalments.
    const TSql documento = "dataemissao,substring_index(coalesce(documento,''),'-F',1)";
    caixa.Entram.Ou(tarde);
    caixa.Ficam = TSql(tarde).E({"(?) not in (select ? from ? where ?)", documento, documento, la, tarde});
}

/// An activity that the branch billed anew has its cash there on the new day only. That of the titles which it deleted
/// for it came with an earlier package, whose days may not come again.
void TiraCaixaDosCobradosDeNovo(const TBancoDeCaptura& captura, const TEscopo& escopo, const TRegra& caixa) {
    if (captura.AsQueTem("caixa", {"dataemissao", "documento", "numerodocumento"}).size() < 3) return;
    const TSql deAtividade = "numerodocumento='PRODUTO' and documento like 'AT-%'";
    const TSql numero = "substring_index(documento,'-F',1)";
    const TSql vieram{"from ? where ?", Identificador(captura.Tabela("caixa")), TSql(deAtividade).E(caixa.Entram)};
    TSql antigos = escopo.DaEmpresa().E(deAtividade).E("coalesce(daqui,'')<>'S'");
    antigos.E({"? in (select ? ?)", numero, numero, vieram});
    antigos.E({"(dataemissao,?) not in (select dataemissao,? ?)", numero, numero, vieram});
    // Each branch has activities of these numbers, and so had a computer that was replaced there.
    const auto comTitulo = [](const TSql& tabela, const TSql& condicao) {
        return TSql{
            "exists (select 1 from fatotitulo o join ? t using (id_titulo) where o.numero=caixa.documento and "
            "o.fato='O' and ?)",
            tabela, condicao};
    };
    antigos.E(comTitulo("fatotitulo", "t.fato='X'"));
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta"), TSql("hstcobra")})
        antigos.E({"not ?", comTitulo(tabela, "t.empresa=caixa.empresa and t.datadocumento=caixa.dataemissao")});
    // Found first, as a delete by it would lock every row that it reads.
    for (const QString& tabela : {QString("caixa"), HistoricoDe("caixa")}) {
        if (!TemNaRede(tabela)) continue;
        const std::vector<qint64> sobras =
            LeSql({"select recno from ? caixa where ?", Identificador(tabela), antigos}).Inteiros();
        if (!sobras.empty()) GravaSql({"delete from ? where recno in (?)", Identificador(tabela), sobras});
    }
}

void AnotaChegada(const TBancoDeCaptura& captura, const QString& filial, const TEscopo& enviado,
                  const TRelato& relato) {
    if (!relato.Falhas.isEmpty() || !captura.Mudancas) return;
    const bool temTitulos = captura.TemColuna("recpag", "documento");
    AnotaPacoteRecebido(filial, *captura.Mudancas, temTitulos ? std::optional(enviado) : std::nullopt);
}

/// Tells of purchases that lack. Remembers until when they came in, also before titles come in without them.
void ConfereCompras(const TBancoDeCaptura& captura, const TEscopo& enviado, TRelato& relato) {
    TDataHora ate = TemComprasAte(enviado.Empresa);
    if (captura.TemColuna("venda", "numero")) {
        if (ate.Vazia() || ate.Data >= enviado.Inicio) {
            if (relato.Falhas.isEmpty()) ate = std::max(ate, ComprasDoPacote(captura.MudancasDeLa(), enviado.Fim));
        } else if (captura.TemLinha("venda", enviado.DaEmpresa().E("tipo in ('2','4','5')"))) {
            // Many firms buy nothing for their branches.
            relato.Avisa("Faltam as compras que a Matriz lançou entre " + Texto(ate.Data) + " e " +
                         Texto(enviado.Inicio) + ". Peça que ela envie de novo o Movimento de Estoque, com Início em " +
                         Texto(ate.Data) + '.');
        }
    }
    AnotaCompras(enviado.Empresa, ate);
}

/// The head office looks no further back than half a year for a branch that was closed, while others exchange. Of one
/// that has sent nothing yet it does not know what it has.
void AvisaDoQueFalta(const TBancoDeCaptura& captura, const TEscopo& enviado, TRelato& relato) {
    const TData ate = TemDaMatrizAte(enviado.Empresa).Data;
    if (ate.Vazia() || !captura.Mudancas || !captura.TemColuna("recpag", "documento") ||
        enviado.ComAtrasados().Inicio <= ate)
        return;
    relato.Duvidas << "Faltam os que a Matriz alterou entre " + Texto(ate) + " e " +
                          Texto(enviado.ComAtrasados().Inicio) +
                          ": podem estar pagos lá e em aberto aqui. Peça que ela envie de novo, com Início em " +
                          Texto(ate) + '.';
}

}  // namespace

TRelato IncorporaPacoteDaMatriz(TBancoDeCaptura& captura, const QString& zip, const TEscopo& escopo) {
    TIncorporacao incorporacao(captura, escopo);
    const std::vector<TRegra> regras = Abre(captura, zip, RegrasNaFilial(escopo), incorporacao);
    if (!incorporacao.Reconhece(Pessoas, true)) return incorporacao.Relato;
    MantemNomesCorrigidosDepois(captura, escopo.Empresa);
    IncorporaUmaVez(regras, zip, escopo, incorporacao, [&](const TRegra& regra) { incorporacao.Incorpora(regra); });
    TEscopo enviado = PeriodoDoPacote(zip).value_or(escopo);
    enviado.Empresa = escopo.Empresa;
    ConfereCompras(captura, enviado, incorporacao.Relato);
    AvisaDoQueFalta(captura, enviado, incorporacao.Relato);
    AnotaChegada(captura, escopo.Empresa, enviado, incorporacao.Relato);
    return incorporacao.Relato;
}

TRelato IncorporaPacoteDaFilial(TBancoDeCaptura& captura, const QString& zip, const TEscopo& escopo, TData hoje) {
    TIncorporacao incorporacao(captura, escopo, "Capturar Internet");
    const TEscopo enviado = PeriodoDoPacote(zip).value_or(escopo);
    const TEscopo pedido{escopo.Empresa, std::max(escopo.Inicio, enviado.Inicio), std::min(escopo.Fim, enviado.Fim)};
    std::vector<TRegra> regras = RegrasNaMatriz(escopo, pedido, TabelasDoPacote(zip));
    Abre(captura, zip, regras, incorporacao);
    JuntaCaixaPostadoDepois(captura, pedido, *std::ranges::find(regras, "caixa", &TRegra::Tabela));
    if (!incorporacao.Reconhece(Pessoas, false)) return incorporacao.Relato;
    MantemNomesCorrigidosDepois(captura, escopo.Empresa);
    // Else the days that were not asked for are still to come.
    const TData temosAte = RecebidoAte(hoje, escopo.Empresa);
    const bool inteiro =
        escopo.Inicio <= std::max(enviado.Inicio, temosAte) && escopo.Fim >= std::min(enviado.Fim, hoje);
    // The period that is proposed begins with the branch that is furthest behind, and ends today, though a package is
    // often fetched on the morning after.
    if (!inteiro || enviado.Inicio > std::max(escopo.Inicio, temosAte) ||
        enviado.Fim < std::min(escopo.Fim, hoje - 1)) {
        incorporacao.Relato.Avisa("Arquivo da Filial [ " + escopo.Empresa + " ] foi enviado com " + enviado.Periodo() +
                                  ". Só entrou o movimento dos dias que estão nesse período e no que você pediu.");
    }
    IncorporaUmaVez(regras, zip, escopo, incorporacao, [&](const TRegra& regra) {
        if (regra.Tabela == "recpag")
            incorporacao.Avisa(
                SegueQuemDeuLugar(captura, *std::ranges::find(regras, "cliente", &TRegra::Tabela), escopo));
        // The invoices of older installations do not say whose they are.
        if (regra.Tabela == "danfe" && !captura.TemColuna("danfe", "empresa")) {
            incorporacao.Relato.Avisa("Arquivo [ ftpdanfe ] da empresa [" + escopo.Empresa +
                                          "] não encontrado na pasta [ " + captura.Nome() + " ] !!!",
                                      Cores::Vermelho);
        } else {
            incorporacao.Incorpora(regra);
        }
    });
    if (incorporacao.Relato.Falhas.isEmpty()) {
        const TRegra& caixa = *std::ranges::find(regras, "caixa", &TRegra::Tabela);
        incorporacao.Tenta(caixa, [&] { TiraCaixaDosCobradosDeNovo(captura, escopo, caixa); });
    }
    if (inteiro) AnotaChegada(captura, escopo.Empresa, enviado, incorporacao.Relato);
    if (incorporacao.Relato.Falhas.isEmpty()) ApagaArquivo(zip);
    return incorporacao.Relato;
}

}  // namespace torvic
