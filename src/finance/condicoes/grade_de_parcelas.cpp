/*
 * Keeps the instalments of a document in an in-memory table shaped like `recpag` and shows them
 * for editing. Recebe fills it with a distributed plan, the user changes or adds rows, and
 * Parcelas reads the result back. Typed values pass through the field rules of LigaRegras and then
 * PagarTmpBeforePost, which recalculates, checks and asks before a row is stored. The flags
 * recebendo_ and realizando_ silence questions while the code itself posts. Distribuidas and
 * proposta_ remember what was distributed or proposed, so that it can be told from what was typed.
 */
#include "finance/condicoes/grade_de_parcelas.h"

#include <QScopedValueRollback>

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/dialogs/f3.h"
#include "common/tabelas/homonimos.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/schema/formas.h"
#include "finance/condicoes/planos.h"
#include "finance/titulos/datas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using P = TParcelaAPagar;

// Le and Escreve both walk these three tables, so a field listed here is read and written alike. A
// member that is not listed comes back from Le with its default and is lost when the row is
// written again. Note that ValorBruto is stored as `valororiginal`.
const std::pair<const char*, QString P::*> Textos[] = {
    {"cliente", &P::Cliente},       {"formapagamento", &P::FormaPagamento}, {"documento", &P::Documento},
    {"conciliado", &P::Conciliado}, {"clienteconta", &P::ClienteConta},     {"numerodocumento", &P::NumeroDocumento},
    {"historico", &P::Historico},   {"custoprincipal", &P::CustoPrincipal}, {"custosecundario", &P::CustoSecundario},
};
const std::pair<const char*, TData P::*> Datas[] = {{"datavencimento", &P::DataVencimento},
                                                    {"datapagamento", &P::DataPagamento}};
const std::pair<const char*, TMoeda P::*> Valores[] = {
    {"valorprevisto", &P::ValorPrevisto}, {"valororiginal", &P::ValorBruto}, {"valorreal", &P::ValorReal}};

TParcelaAPagar Le(const TRegistro& linha) {
    TParcelaAPagar parcela;
    for (const auto& [campo, membro] : Textos) parcela.*membro = linha[campo].Texto();
    for (const auto& [campo, membro] : Datas) parcela.*membro = linha[campo].Data();
    for (const auto& [campo, membro] : Valores) parcela.*membro = linha[campo].Moeda();
    return parcela;
}

// The account column is left out when the request fixes the account, so that it can be neither
// typed nor searched in the grid.
std::vector<TColunaGrade> ColunasDaGrade(bool comConta) {
    const QString valor = "Valor " + Variaveis.MoedaSimbolo;
    std::vector<TColunaGrade> colunas{{"cliente", "Cliente / Fornecedor [ F3 ]", 20},
                                      {"datavencimento", "Vencimento", 10},
                                      {"valorprevisto", valor, 10, MascaraMoeda},
                                      {"datapagamento", "Pagamento", 10},
                                      {"valorreal", valor, 10, MascaraMoeda},
                                      {"formapagamento", "Forma Pagamento [ F3 ]", 14},
                                      {"conciliado", "Conc", 4},
                                      {"clienteconta", "Conta Corrente [ F3 ]", 12},
                                      {"numerodocumento", "Chq / Banco / Agência / Cartão", 14},
                                      {"custoprincipal", "Centro Resultado [F3]", 14},
                                      {"custosecundario", "Plano de Contas [F3]", 18}};
    if (!comConta) std::erase_if(colunas, [](const TColunaGrade& coluna) { return coluna.Campo == "clienteconta"; });
    return colunas;
}

}  // namespace

// Leaves out the centres marked "D" for receivables and those marked "R" for payables. Centres
// with another mark serve both.
TSql CentrosDe(const TDocumentoAPagar& documento) {
    return {"tipox<>?", documento.Recebe ? "D" : "R"};
}

TGradeDeParcelas::TGradeDeParcelas(const TDocumentoAPagar& documento, const TFormasDePagamento& formas,
                                   std::function<TParcelaAPagar()> modelo)
    : documento_(documento),
      formas_(formas),
      modelo_(std::move(modelo)),
      estrutura_(LeSql("select * from recpag limit 0")) {
    // The query behind `estrutura_` brings columns and no rows. It is kept because Esvazia opens
    // the table again from it.
    PagarTmp.AbreEmMemoria(estrutura_);
    LigaRegras();
    Liga(PagarTmp, ColunasDaGrade(!documento.Pedido.ContaFixa));
    setToolTip("Pré-Distribuição");
    AoTeclar(this, [this](const TTecla& tecla) { return tecla == Qt::Key_F3 && Pesquisa(); });
}

void TGradeDeParcelas::LigaRegras() {
    // Read-only bars typing, not assignment by code: Pesquisa and Escreve still fill these fields.
    PagarTmp["custoprincipal"].SomenteLeitura = PagarTmp["custosecundario"].SomenteLeitura = true;
    PagarTmp["numerodocumento"].SomenteLeitura = documento_.Recebe && !TemDireito("movimentoPagAlteraDocumento");
    // Gives back the value already there, so typing has no effect and the name is chosen with F3.
    PagarTmp["cliente"].AoDigitar = [this](const QString&) { return PagarTmp["cliente"].Valor(); };
    PagarTmp["formapagamento"].AoDigitar =
        PagarTmp["conciliado"].AoDigitar = [](const QString& texto) { return MaiusculaSemAspas(texto).trimmed(); };
    // Clearing the field is accepted. Any other text brings the warning and puts the present
    // account back.
    PagarTmp["clienteconta"].AoDigitar = [this](const QString& texto) -> TValor {
        if (texto.isEmpty()) return {};
        Mensagem({.Texto = ", use a tecla F3 para escolher !!!.", .Cor = Cores::Amarelo});
        return PagarTmp["clienteconta"].Valor();
    };
    // The field already holds the new form here, so the account is worked out with the one it had
    // before.
    PagarTmp["formapagamento"].AoMudar += [this](TCampo& forma) {
        TCampo& conta = PagarTmp["clienteconta"];
        conta = ContaSemAForma(conta.Texto(), forma.ValorAnterior().Texto(), modelo_(), formas_);
    };
    // Keeps date and paid value together. Clearing the date clears the value; giving a date to a
    // row of 250.00 with nothing paid fills in 250.00, but 100.00 already typed as paid stays.
    PagarTmp["datapagamento"].AoMudar += [this](TCampo& data) {
        TCampo& pago = PagarTmp["valorreal"];
        if (data.Data().Vazia()) {
            pago.Limpa();
        } else if (pago.Moeda() == 0) {
            pago = PagarTmp["valorprevisto"];
        }
    };
    PagarTmp["datavencimento"].AoDigitar = [this](const QString& texto) {
        TCampo &vencimento = PagarTmp["datavencimento"], &pagamento = PagarTmp["datapagamento"];
        const TValor data = vencimento.Interpreta(texto);
        // An emptied field falls back on its former date. Suppose today is the 10th and both dates
        // are the 20th: typing the 25th as due date moves both. A payment dated the 5th is past
        // and stays.
        const TData antes = (vencimento.Vazio() ? vencimento.ValorAnterior() : vencimento.Valor()).Data();
        // One that is given as paid ahead is so on its due date.
        if (!data.Vazio() && pagamento.Data() > Variaveis.DataHoje && pagamento.Data() == antes) pagamento = data;
        return data;
    };
    // Runs before the new value reaches the field, so `previsto` still holds the old one. On a row
    // with a payment date, 100.00 expected and 100.00 paid both become 120.00 when that is typed;
    // 60.00 paid stays 60.00.
    PagarTmp["valorprevisto"].AoDigitar = [this](const QString& texto) {
        TCampo &previsto = PagarTmp["valorprevisto"], &pago = PagarTmp["valorreal"];
        const TValor valor = previsto.Interpreta(texto);
        // Unless a part was typed as paid.
        if (!PagarTmp["datapagamento"].Vazio() && IguaisEmCentavos(pago.Moeda(), previsto.Moeda())) pago = valor;
        return valor;
    };

    // Taken before the insertion, because afterwards the current row is the new, blank one.
    // PagarTmpAfterInsert continues the numbering from it.
    PagarTmp.AntesDeIncluir += [this] { ultimoDocumento_ = PagarTmp["documento"].Texto(); };
    PagarTmp.DepoisDeIncluir += [this] {
        if (!recebendo_) PagarTmpAfterInsert();
    };
    PagarTmp.AntesDeGravar += [this] { PagarTmpBeforePost(); };
    PagarTmp.DepoisDeGravar += [this] {
        AoMudarLinhas();
        OfereceDiaUtil();
    };
    PagarTmp.DepoisDeExcluir += [this] { AoMudarLinhas(); };
}

TParcelasAPagar TGradeDeParcelas::Parcelas() const {
    TParcelasAPagar parcelas;
    for (const TRegistro& linha : PagarTmp) parcelas.push_back(Le(linha));
    return parcelas;
}

// The row must already be in insertion or editing. Events are suspended because the fields are set
// one by one: otherwise setting the form could change the account, and setting the payment date
// could touch the paid value. A zero amount is written as an empty field.
void TGradeDeParcelas::Escreve(const TParcelaAPagar& parcela) {
    const auto semEventos = PagarTmp.SuspendeEventos();
    for (const auto& [campo, membro] : Textos) PagarTmp[campo] = parcela.*membro;
    for (const auto& [campo, membro] : Datas) PagarTmp[campo] = parcela.*membro;
    for (const auto& [campo, membro] : Valores) PagarTmp[campo] = parcela.*membro == 0 ? TValor() : parcela.*membro;
}

void TGradeDeParcelas::Esvazia() {
    PagarTmp.AbreEmMemoria(estrutura_);
    Distribuidas.clear();
    AoMudarLinhas();
}

// An edit still open with changes counts as typed. One without changes is cancelled, so that a
// blank new row is not compared. An empty table gives false, whatever Distribuidas holds.
bool TGradeDeParcelas::TemDigitadas() {
    if (TemAlteracoes(PagarTmp)) return true;
    PagarTmp.Cancela();
    return !PagarTmp.Vazio() && Parcelas() != Distribuidas;
}

void TGradeDeParcelas::Recebe(const TParcelasAPagar& parcelas, TMoeda juros) {
    // Until it is dismissed, this empties the grid when a post throws, so that half a plan does
    // not stay there to be taken for a whole one.
    auto desfaz = qScopeGuard([this] { Protege([this] { Esvazia(); }); });
    {
        // Keeps the insertion handler from putting a proposal in each row and numbering it, and
        // PagarTmpBeforePost from asking about values that nobody typed. The braces end this
        // before the interest is added.
        const QScopedValueRollback recebendo(recebendo_, true);
        for (const TParcelaAPagar& parcela : parcelas) {
            PagarTmp.Inclui();
            Escreve(parcela);
            PagarTmp.Grava();
        }
    }
    // Only now, since a due date may have been moved off a weekend.
    for (int i = 0; juros > 0 && PagarTmp.VaiPara(i); ++i) {
        // With events on, PagarTmpBeforePost would take the interest for a typed value and raise
        // the gross value in proportion.
        const auto semEventos = PagarTmp.SuspendeEventos();
        PagarTmp.Edita();
        PagarTmp["valorprevisto"] = ValorComJuros(Le(PagarTmp.Atual()), juros, Variaveis.DataHoje);
        PagarTmp.Grava();
    }
    desfaz.dismiss();
    // Read back from the table, not copied from `parcelas`, because checks, moved due dates and
    // interest may have changed the rows. TemDigitadas would otherwise report them as typed.
    Distribuidas = Parcelas();
    PagarTmp.Primeiro();
    AoMudarLinhas();
}

// Acts on the current row. The flag skips the questions on the payment date, the paid difference
// and cash, while the checks of PagarTmpBeforePost still run.
void TGradeDeParcelas::Realiza(TMoeda desconto) {
    const QScopedValueRollback realizando(realizando_, true);
    TParcelaAPagar parcela = Le(PagarTmp.Atual());
    parcela.Realiza(desconto);
    PagarTmp.Edita();
    Escreve(parcela);
    PagarTmp.Grava();
}

// Carries a change of the form's terms into the rows, comparing what was proposed before with what
// would be proposed now. When a plan was distributed both sides are equal, so there is no
// difference to carry.
void TGradeDeParcelas::SegueTermos() {
    const TParcelaAPagar agora = ParcelaAvulsa(modelo_());
    // The rows of a plan stay as they were distributed, and those beside them with them.
    const TParcelaAPagar antes = Distribuidas.empty() ? proposta_ : agora;
    const int atual = PagarTmp.Posicao();
    for (int i = 0; PagarTmp.VaiPara(i); ++i) {
        const TParcelaAPagar parcela = Le(PagarTmp.Atual());
        TParcelaAPagar nova = ComOsTermos(parcela, antes, agora);
        if (nova == parcela) continue;
        // Does by hand what the form's change handler does, as the events are suspended when the
        // row is written.
        if (nova.FormaPagamento != parcela.FormaPagamento)
            nova.ClienteConta = ContaSemAForma(nova.ClienteConta, parcela.FormaPagamento, agora, formas_);
        // PagarTmpBeforePost will not run for this post, so the check is made here. It comes
        // before Edita, so a refusal does not leave the row in editing.
        nova = Conferida(nova);
        const auto semEventos = PagarTmp.SuspendeEventos();
        PagarTmp.Edita();
        Guarda(nova);
        PagarTmp.Grava();
    }
    PagarTmp.VaiPara(atual);
    // Last, so that if a row is refused the next call still compares with the old proposal.
    proposta_ = agora;
}

void TGradeDeParcelas::PagarTmpAfterInsert() {
    QStringList emUso;
    for (const TRegistro& linha : PagarTmp) emUso << linha["documento"].Texto();
    // proposta_ is kept without the document number, which belongs to this row alone and is no
    // part of the terms.
    TParcelaAPagar parcela = proposta_ = ParcelaAvulsa(modelo_());
    parcela.Documento = ProximoDocumento(documento_.Pedido.Numero, ultimoDocumento_, emUso);
    Escreve(parcela);
}

void TGradeDeParcelas::PagarTmpBeforePost() {
    TParcelaAPagar parcela = Le(PagarTmp.Atual());
    const TCampo& previsto = PagarTmp["valorprevisto"];
    // Only a row that had a positive net value and has a gross one can be recalculated; a new row
    // goes straight to the check.
    if (const TMoeda antes = previsto.ValorAnterior().Moeda(); antes > 0 && parcela.ValorBruto > 0) {
        // A net value that was typed over takes its gross value along.
        if (!PagarTmp["formapagamento"].Alterado()) {
            // If the net value goes from 95.00 to 190.00, a gross value of 100.00 becomes 200.00.
            // An untouched net value leaves it as it is.
            parcela.ValorBruto = parcela.ValorBruto.Proporcao(parcela.ValorPrevisto, antes, 2);
        } else {
            // Whoever is sent a slip pays all that was typed for him.
            TFormaDePagamento forma = formas_.value(ChaveDoNome(parcela.FormaPagamento));
            // `forma` is a copy, so dropping the fee affects this calculation and not the shared
            // list.
            if (!EhDeCartao(parcela.FormaPagamento, documento_.EmpresaDosTitulos())) forma.Administracao = 0;
            parcela = ComATaxaDe(forma, parcela, previsto.Alterado());
        }
    }
    // The order matters: an invalid row is refused before any question, and Guarda comes last
    // because ConfirmaDinheiro may reopen the instalment.
    parcela = Conferida(parcela);
    if (!recebendo_) ConfirmaDigitados(parcela);
    if (!recebendo_ && !realizando_) ConfirmaDinheiro(parcela);
    Guarda(parcela);
}

TParcelaAPagar TGradeDeParcelas::Conferida(const TParcelaAPagar& parcela) const {
    return RecusandoEm(window(), [&] { return ConfereParcela(parcela, formas_, Variaveis.DataHoje); });
}

void TGradeDeParcelas::Guarda(const TParcelaAPagar& parcela) {
    Escreve(parcela);
    NomesVistos.Anota({.CustoPrincipal = parcela.CustoPrincipal,
                       .CustoSecundario = parcela.CustoSecundario,
                       .FormaPagamento = parcela.FormaPagamento,
                       .ClienteConta = parcela.ClienteConta});
}

// Only the former values of these three fields are filled in. The question appears just when
// PagamentoIncerto finds doubt, and a No reopens the instalment before it is stored.
void TGradeDeParcelas::ConfirmaDinheiro(TParcelaAPagar& parcela) const {
    const TParcelaAPagar antes{.DataVencimento = PagarTmp["datavencimento"].ValorAnterior().Data(),
                               .DataPagamento = PagarTmp["datapagamento"].ValorAnterior().Data(),
                               .FormaPagamento = PagarTmp["formapagamento"].ValorAnterior().Texto()};
    if (!PagamentoIncerto(antes, parcela, Variaveis.DataHoje) ||
        ConfirmaEntreCampos(", esta parcela era em dinheiro e está com o Pagamento de " + Texto(parcela.DataPagamento) +
                            ". Ela já foi paga ?\n\nNão: ela fica em aberto."))
        return;
    parcela.Reabre();
}

// Asks only about fields changed in this edit, and stops at the first No, whose column is then
// selected for correction. With 100.00 expected and 60.00 paid, for instance, the user must accept
// that the remaining 40.00 will not be charged.
void TGradeDeParcelas::ConfirmaDigitados(const TParcelaAPagar& parcela) {
    const TData hoje = Variaveis.DataHoje;
    const bool comDiferenca = parcela.Paga() && !IguaisEmCentavos(parcela.ValorReal, parcela.ValorPrevisto) &&
                              (PagarTmp["valorreal"].Alterado() || PagarTmp["valorprevisto"].Alterado());
    const char* errado = nullptr;
    if (PagarTmp["datavencimento"].Alterado() && !ConfirmaVencimento(parcela.DataVencimento, hoje)) {
        errado = "datavencimento";
    } else if (!realizando_ && PagarTmp["datapagamento"].Alterado() &&
               !ConfirmaPagamento(parcela.DataPagamento, hoje)) {
        errado = "datapagamento";
    } else if (!realizando_ && comDiferenca &&
               !ConfirmaEntreCampos(
                   ", da parcela de " + EmMoeda(parcela.ValorPrevisto) + " foram pagos " + EmMoeda(parcela.ValorReal) +
                   (parcela.ValorReal > parcela.ValorPrevisto
                        ? ". Confirma ?"
                        : ", e a diferença não será mais cobrada. Confirma ?\n\nPara cobrar o que falta, responda "
                          "Não, ponha no valor da parcela o que foi pago e inclua outra com o resto."))) {
        errado = "valorreal";
    }
    if (!errado) return;
    SelecionaColuna(errado);
    FocoEAborta(this);
}

void TGradeDeParcelas::OfereceDiaUtil() {
    const TData vencimento = PagarTmp["datavencimento"].Data();
    if (vencimento.DiaUtil() || !ConfigAtiva("mudadiautil")) return;
    const bool domingo = vencimento.DiaDaSemana() == 1;
    if (!Confirma(
            QString(", A data de Vencimento ficou definidade para um %1. Gostaria que eu mudasse para a Segunda ?, "
                    "você pode definir na configuração Global se não quer mais que faça esse tipo de Pergunta !!!")
                .arg(domingo ? "Domingo" : "Sábado"))) {
        return;
    }
    const auto semEventos = PagarTmp.SuspendeEventos();
    PagarTmp.Edita();
    // Day 1 of the week is Sunday, which needs one day to reach Monday; Saturday needs two.
    PagarTmp["datavencimento"] = vencimento + (domingo ? 1 : 2);
    PagarTmp.Grava();
}

bool TGradeDeParcelas::Pesquisa() {
    const TSql empresa{"?", documento_.EmpresaDosTitulos()};
    const TAjudaF3 clientes{.Titulo = "Relação de Clientes",
                            .Tabela = "cliente",
                            .Colunas = {{"fantasia"}},
                            .Condicao = FichasQueChama("cliente", "fantasia", empresa),
                            .TabelaEditor = "cliente",
                            .DireitoEditor = "aeivercliente"};
    const TAjudaF3 fornecedores{.Titulo = "Relação de Fornecedores",
                                .Tabela = "fornec",
                                .Colunas = {{"fantasia"}},
                                .Condicao = FichasQueChama("fornec", "fantasia", empresa)};
    const TSql centros = CentrosDe(documento_);
    // Pairs a column with its lookup. The first pair whose column is the current one is used, so
    // another searchable column needs only an entry here.
    std::pair<const char*, TAjudaF3> pesquisas[] = {
        {"cliente", documento_.Recebe ? clientes : fornecedores},
        {"formapagamento", {.Titulo = "Formas de Pagamento", .Tabela = "formapag", .Colunas = {{"descricao"}}}},
        {"custoprincipal",
         {.Titulo = "Centro de Resultados", .Tabela = "ccustop", .Colunas = {{"descricao"}}, .Condicao = centros}},
        {"custosecundario",
         {.Titulo = "Plano de Contas", .Tabela = "ccustos", .Colunas = {{"descricao"}}, .Condicao = centros}},
        {"clienteconta",
         {.Titulo = "Conta Corrente", .Tabela = "conta", .Colunas = {{"clienteconta"}}, .Condicao = ContasDeVenda}},
    };
    for (auto& [campo, pesquisa] : pesquisas) {
        if (!NaColuna(campo)) continue;
        // Enter then keeps what is there. The lookup does not write to a field that takes no typing.
        TCampo& alvo = PagarTmp[campo];
        alvo.SomenteLeitura ? void(pesquisa.Texto = alvo.Texto()) : void(pesquisa.Campo = &alvo);
        // The row enters editing only after a choice, so leaving the lookup without one changes
        // nothing. In both cases the cursor moves on to the next column.
        if (const QString escolha = AjudaF3(pesquisa); !escolha.isEmpty()) {
            PagarTmp.Edita();
            PagarTmp[campo] = escolha;
        }
        SelecionaColuna(ColunaAtual() + 1);
        return true;
    }
    // The current column has no lookup, so F3 is not reported as handled.
    return false;
}

}  // namespace torvic
