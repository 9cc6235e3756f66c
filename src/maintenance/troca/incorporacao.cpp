/*
 * Takes one company's captured data through the merge kind by kind, and turns what goes wrong into
 * entries of `Relato` so that the remaining kinds can go on. `Incorpora` runs `Executa` under
 * `Tenta`: it drops unwanted captured rows, stops if nothing is left for this company, translates
 * names, leaves out what is archived, and only then calls `Funde`. Notices, doubts and labels
 * gather in `Relato`, whose labels also tell `AteCancelar` whether a cancel still finds nothing
 * done.
 */
#include "maintenance/troca/incorporacao.h"

#include "common/estoque/recontagem.h"
#include "common/sessao/filial.h"
#include "core/conversao/datas.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "maintenance/troca/cadastros.h"
#include "maintenance/troca/formas.h"
#include "maintenance/troca/funcionarios.h"
#include "maintenance/troca/fusao.h"
#include "maintenance/troca/pessoas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// A row was archived here when the history has one of its company that agrees in `Coluna`. Cash is archived by the
/// day.
struct TArquivavel {
    const char* Tabela;
    const char* Coluna;
};

// One archived cash row is enough to keep the arriving cash of its whole day out.
constexpr TArquivavel Arquivaveis[] = {
    {"venda", "numero"}, {"os", "numero"}, {"caixa", "dataemissao"}, {"danfe", "numero"}};

QString Duracao(TDataHora inicio) {
    return " ( Duração=" + TempoDecorrido(inicio) + ")";
}

// Returns a reference to one of its arguments, so the result must not outlive them.
const QString& Ou(const QString& proprio, const QString& comum) {
    return proprio.isEmpty() ? comum : proprio;
}

}  // namespace

void TRelato::MostraAvisos() const {
    // Nobody would read the twelfth window in a row.
    constexpr std::size_t UmAUm = 3;
    // Up to three notices get a window each, in their own colour. From the fourth on all share a
    // single yellow one, and their own colours are lost.
    if (Avisos.size() <= UmAUm) {
        for (const TMensagem& aviso : Avisos) Mensagem(aviso);
        return;
    }
    QStringList textos;
    for (const TMensagem& aviso : Avisos) textos << aviso.Texto;
    Mensagem({.Texto = textos.join("\n\n"), .Cor = Cores::Amarelo});
}

QString AvisoDeTabelaAusente(const QString& tabela) {
    return "Esta instalação não tem a tabela [" + tabela + "], que ficou de fora.";
}

// If `contagem` throws, the log keeps the starting entry without the one that has the duration.
void RegistraContagem(const QString& operacao, const TEscopo& escopo, const std::function<void()>& contagem) {
    const TDataHora inicio = TDataHora::DoRelogio();
    const QString detalhe = "Contando Estoque da Empresa=" + escopo.Empresa + ' ' + escopo.Periodo();
    GravaLog(operacao, detalhe);
    contagem();
    GravaLog(operacao, detalhe + Duracao(inicio));
}

// The scope is copied, but the capture is held by reference and must outlive this object.
TIncorporacao::TIncorporacao(const TBancoDeCaptura& captura, const TEscopo& escopo, const QString& operacao)
    : captura_(captura), escopo_(escopo), operacao_(operacao), trabalho_("Dados da empresa " + escopo.Empresa) {}

bool TIncorporacao::TemDestino(const TRegra& regra) {
    // The log table of a rule may not exist yet and is then created with the columns of the
    // current one. `CriaTabelaLog` stands before it in the condition because `create table like`
    // needs that model to exist.
    if (EhTabelaDeLog(regra.Tabela) && CriaTabelaLog() && !TemNaRede(regra.Tabela))
        GravaSql({"create table ? like ?", Identificador(regra.Tabela), Identificador(NomeTabelaLog())});
    // A rule may cover several tables. If one is lacking the whole kind stays out, and the notice
    // names the main table.
    if (std::ranges::all_of(regra.Tabelas(), TemNaRede)) return true;
    Relato.Avisa(AvisoDeTabelaAusente(regra.Tabela));
    return false;
}

bool TIncorporacao::DeOutraEmpresa(const std::vector<TRegra>& regras) const {
    const auto temLinhas = [&](const TRegra& regra) {
        // A branch that has nothing of its own yet may have corrected those of the head office, or of another branch.
        TSql desconhecidas;
        // Clients that have a pair here, or that belong to the head office, are no sign of a
        // foreign package. Only the others count, and a null company is one of those.
        if (!regra.DeCaptura() && regra.Tabela == "cliente" && captura_.TemColuna(regra.Tabela, "empresa"))
            desconhecidas = TSql{"coalesce(empresa,'')<>?", EmpresaNaTroca(Configuracoes.MatrizFtp)}.E(
                SemParEm(captura_, regra.Tabela, "cliente"));
        return captura_.TemLinha(regra.Tabela, desconhecidas);
    };
    const auto temNossas = [&](const TRegra& regra) {
        // Where the rule sets no condition or the table has no `empresa`, the rows cannot show
        // whose they are, so any row counts as ours. One such table with rows is enough for the
        // answer to be false.
        const bool porEmpresa = !regra.Entram.Vazio() && captura_.TemColuna(regra.Tabela, "empresa");
        return captura_.TemLinha(regra.Tabela, porEmpresa ? DestaEmpresa(regra) : TSql());
    };
    return std::ranges::any_of(regras, temLinhas) && std::ranges::none_of(regras, temNossas);
}

TSql TIncorporacao::DestaEmpresa(const TRegra& regra) const {
    TSql nossas = escopo_.DaEmpresa();
    // A title filed under another company still counts as meant for this one if its `id_titulo` is
    // known from the open titles, the history or a fact 'X'. Judged by company alone, a package
    // that holds nothing else would pass for empty.
    if (regra.Saem == TSaem::TituloATitulo && captura_.TemColuna(regra.Tabela, "id_titulo"))
        nossas.Ou(
            "id_titulo in (select id_titulo from recpag union all select id_titulo from hstconta union all select "
            "id_titulo from fatotitulo where fato='X')");
    // Whoever went from it to another one since.
    if (regra.Tabela == "cliente" && captura_.TemColuna(regra.Tabela, "id_pessoa"))
        nossas.Ou({"id_pessoa in (select id_pessoa from cliente where ?)", escopo_.DaEmpresa()});
    return nossas;
}

// A kind that completes returns from inside the `try`, so `Falhou` is reached only by the one that
// was cancelled and by those after it, whose `incorpora` is no longer called.
void TIncorporacao::AteCancelar(const TRegra& regra, const std::function<void()>& incorpora) {
    if (!Relato.Cancelado) {
        try {
            return incorpora();
        } catch (const TAborto&) {
            // With nothing in yet there is no partial result to report, so the cancel goes on to
            // the caller.
            if (Relato.Incorporados.isEmpty()) throw;
            Relato.Cancelado = true;
            // Kept in a member and not in a local, so that it lasts as long as this object and not
            // just to the end of this block.
            cancelada_.emplace();
        }
    }
    Falhou(regra, "a operação foi cancelada");
}

bool TIncorporacao::Reconhece(const TRegra& regra, bool naFilial) {
    return Tenta(regra, [&] { Avisa(ReconhecePessoas(captura_, escopo_.Empresa, naFilial)); });
}

bool TIncorporacao::Incorpora(const TRegra& regra) {
    return Tenta(regra, [&] { Executa(regra); });
}

bool TIncorporacao::Tenta(const TRegra& regra, const std::function<void()>& acao) {
    try {
        acao();
        return true;
    } catch (const TErroSql& erro) {
        // A lost connection is not the fault of one kind. The next ones would fail on it too, so
        // it goes up instead of being listed.
        if (erro.Falha() == TFalhaSql::Conexao) throw;
        Falhou(regra, erro.Retorno());
    } catch (const TErro& erro) {
        Falhou(regra, erro.what());
    }
    return false;
}

void TIncorporacao::SemLinhas(const TRegra& regra) {
    const TTextos& textos = regra.Textos;
    // `Calado` silences only this log entry; the notice depends on `Vazio` alone. The empty
    // operation makes `Registra` fall back on `operacao_`.
    if (!textos.Calado) Registra({}, "Arquivo Origem Vazio, " + Detalhe(Ou(textos.RotuloVazio, textos.Rotulo)));
    // `Vazio` has to end with an open bracket, which the text after the company closes.
    if (!textos.Vazio.isEmpty()) Relato.Avisa(textos.Vazio + escopo_.Empresa + "] está vazio !!!");
}

// Logs even when the object was given no operation, unlike `Registra`.
void TIncorporacao::Falhou(const TRegra& regra, const QString& motivo) {
    Relato.Falhas << '[' + regra.Textos.Rotulo + "]: " + motivo;
    GravaLog("Executa Sql Captura", Detalhe(regra.Textos.Rotulo) + "\r\n" + motivo);
}

// Nothing is caught here: an error leaves for `Tenta`, and the label gets into `Incorporados` only
// once `Funde` has returned.
void TIncorporacao::Executa(const TRegra& regra) {
    const TDataHora inicio = TDataHora::DoRelogio();
    const TTextos& textos = regra.Textos;
    // Deletes from the captured copy, not from the firm's table. It comes before the test below,
    // so that a table with nothing but discarded rows counts as empty.
    if (!regra.Descarte.Vazio() && captura_.TemLinha(regra.Tabela))
        GravaSql({"delete from ? where ?", Identificador(regra.Tabela), regra.Descarte}, TcDb->ArqCaptura);
    // A branch's clients may all have passed to another company, and it says whom it deleted. Of titles that it posted
    // for others alone the head office is told.
    const bool lembraClientes =
        regra.Tabela == "cliente" && captura_.Mudancas && captura_.TemColuna(regra.Tabela, "id_pessoa");
    // The first case that applies wins. An empty condition means that any row will do, titles are
    // judged by `DestaEmpresa`, and the rest by the rule's `Teste` or, if it has none, by the rows
    // that would enter.
    const TSql teste = lembraClientes || regra.ExcluiSoOsSeus ? TSql()
                       : regra.Saem == TSaem::TituloATitulo   ? DestaEmpresa(regra)
                       : regra.Teste.Vazio()                  ? regra.Entram
                                                              : regra.Teste;
    // Returning here matters for more than the notice: `Funde` could take rows away here with none
    // to replace them, so a source without rows must not reach it.
    if (!captura_.TemLinha(regra.Tabela, teste)) return SemLinhas(regra);

    trabalho_.Etapa(textos.Aviso);
    Registra(textos.OperacaoInicial, Detalhe(textos.Rotulo));
    // Works on the mounted tables, so it has to come before `Funde` copies their rows.
    if (!regra.DeCaptura()) TrazNomesDaqui(regra);
    const TFundidos fundidos = Funde(captura_, SemOsArquivados(regra), escopo_, trabalho_.Andamento());
    Avisa(fundidos.Avisos);
    GravaLog("Aviso da Troca", fundidos.Duvidas);
    Relato.Duvidas += fundidos.Duvidas;
    Relato.Incorporados << textos.Rotulo;
    Registra(textos.OperacaoFinal, Detalhe(Ou(textos.RotuloFinal, textos.Rotulo)) + Duracao(inicio));
    if (regra.Recontagem != TRecontagem::DosProdutos) return;
    trabalho_.Etapa("Contando Estoque de [" + escopo_.Empresa + "]");
    // Comes after the merge, so that the count sees the new items. The codes include products
    // whose items have just gone, which could no longer be found in the tables.
    RegistraContagem(operacao_, escopo_, [&] { RecontaProdutos(fundidos.Produtos, escopo_.Empresa); });
}

void TIncorporacao::Avisa(const QStringList& avisos) {
    // The next exchange tells none of this again, and somebody may close the message unread.
    GravaLog("Aviso da Troca", avisos);
    for (const QString& aviso : avisos) Relato.Avisa(aviso);
}

/// Each end may have given a seller, a form of payment, a referrer or the like another name. Titles bring all of theirs
/// by themselves.
void TIncorporacao::TrazNomesDaqui(const TRegra& regra) {
    const TMudancasDeNome deLa = captura_.MudancasDeLa();
    for (const QString& tabela : regra.Tabelas()) {
        if (captura_.TemColuna(tabela, "vendedor") && TemNaRede("vendedor")) {
            // Has to come before the translation. A seller who is not here, but whose name belongs
            // to somebody here, would otherwise pass for that person.
            Avisa(NomeiaQuemFaltaNaLista(captura_.Tabela(tabela), "vendedor", "true", deLa));
            TrazNomesDaColuna(captura_.Tabela(tabela), "vendedor", deLa);
        }
        // These columns are translated only in the numbered registers; other tables that have them
        // are left as they came.
        for (const char* coluna : {"ccustop", "ccustos", "indicacao", "atividade", "setor"})
            if (EhCadastroNumerado(tabela) && captura_.TemColuna(tabela, coluna))
                TrazNomesDaColuna(captura_.Tabela(tabela), coluna, deLa);
        if (tabela == "cliente" && captura_.TemColuna(tabela, "formapagamento"))
            Avisa(TrazFormas(captura_.Tabela(tabela), "formapagamento", deLa));
    }
}

/// They would stand in both tables, and count twice.
TRegra TIncorporacao::SemOsArquivados(TRegra regra) {
    for (const auto& [tabela, nome] : Arquivaveis) {
        const QString historico = HistoricoDe(tabela);
        // Without a history table here nothing can have been archived, so the rule stays as it is.
        if (regra.Tabela != tabela || !TemNaRede(historico)) continue;
        const TSql coluna = Identificador(nome);
        // If sale 100 is in this company's history and 100 and 101 arrive, only 101 comes in.
        const TSql arquivado{"? in (select ? from ? where ?)", coluna, coluna, Identificador(historico),
                             escopo_.DaEmpresa()};
        // Asks whether an arriving row that would have come in is archived. If not, the rule goes
        // on unchanged and nobody is told anything.
        if (!captura_.TemLinha(tabela, TSql(regra.Entram).E(arquivado))) continue;
        // For a row with a null in that column the `in` gives null, and `is not true` still lets
        // it in. The rule was passed by value, so the caller's own keeps its condition.
        regra.Entram.E({"(?) is not true", arquivado});
        // Invoices are never brought back.
        Relato.Avisa("[" + regra.Textos.Rotulo + "] da empresa [" + escopo_.Empresa +
                     "]: o que já está no histórico ficou de fora." +
                     (tabela == QLatin1StringView("danfe")
                          ? ""
                          : " Para recebê-lo, traga-o antes em Utilitários > Ativar e receba de novo os mesmos dias."));
    }
    return regra;
}

// Without an `operacao_` nothing is logged, not even under an operation that the rule names
// itself. With one, the rule's own name goes first.
void TIncorporacao::Registra(const QString& operacao, const QString& detalhe) const {
    if (!operacao_.isEmpty()) GravaLog(Ou(operacao, operacao_), detalhe);
}

QString TIncorporacao::Detalhe(const QString& rotulo) const {
    return "Captura da Empresa=" + escopo_.Empresa + ' ' + escopo_.Periodo() + " Arquivo [" + rotulo + "]";
}

}  // namespace torvic
