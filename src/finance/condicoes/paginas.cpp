/*
 * Builds the four pages of the payment-terms form and reads the party's defaults that they start
 * from. TPadroesDoPagador queries the client's or supplier's record first; CriaPaginasDePagamento
 * then makes the pages, which put those defaults in their edits. Gera on a page reads the edits
 * and hands plain values to a Pagamento function, which decides the rows. The instalment and card
 * pages share TCamposDoPrazo, and the client-account page reads the cheque edit of the cash page,
 * so those two must live together.
 */
#include "finance/condicoes/paginas.h"

#include "common/dialogs/f3.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "db/schema/formas.h"
#include "finance/condicoes/lancamento.h"
#include "finance/titulos/datas.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

QString RotuloDoValor() {
    return "Valor " + Variaveis.MoedaSimbolo;
}

void ListaFormas(TEdit* edit, QWidget* proximo, int linhas = 12) {
    ComboF3AoEntrar(edit, {.Tabela = "formapag", .Coluna = "descricao", .Proximo = proximo, .Linhas = linhas});
}

TEdit* EditDeNome() {
    return new TEdit({.Tamanho = 30, .Maiusculas = true});
}

// The limit is in characters typed, so 3 allows up to 999 and 4 up to 9999. That bound is what
// lets Contagem narrow the value to int.
TEditNumero* EditDeContagem(int algarismos) {
    auto* edit = new TEditNumero({.Casas = 0, .Largura = 4});
    edit->setMaxLength(algarismos);
    return edit;
}

int Contagem(const TEditNumero* edit) {
    return static_cast<int>(edit->Inteiro());
}

/// No date for an empty edit; a wrong one is refused, and one of a far year asked about.
TData DataDe(TEditData* edit, const QString& rotulo) {
    // The text is checked before the date is read, so a malformed one is refused before its year
    // is looked at. Whether an empty date is acceptable is left to the Pagamento functions, which
    // know if it is needed.
    if (!edit->Vazio()) ValidaData(edit->Texto(), "a data " + rotulo, edit);
    ExigeAno(edit->Data(), DataServidor(), rotulo, edit);
    return edit->Data();
}

/// The down payment and the days of the instalments, as the pages of instalments and of cards both ask for them.
struct TCamposDoPrazo {
    // The member initialisers below have already created the edits when this body runs. Object
    // names count from 1, so P with 7 gives P1 to P7. The plans refuse missing days under the
    // names P1 and CartaoP1, so a prefix can't be changed here alone.
    TCamposDoPrazo(const TDocumentoAPagar& documento, const QString& prefixo, int prazos) {
        DataEntrada->DefineData(documento.DataInicial);
        DataContagem->DefineData(documento.DataInicial);
        Entrada->DefineValor(0);
        for (int i = 1; i <= prazos; ++i) {
            Prazos.push_back(EditDeContagem(4));
            Prazos.back()->setObjectName(prefixo + QString::number(i));
        }
    }

    QWidget* GrupoDaEntrada() const {
        return Grupo("Dados do Valor de Entrada", {Linha({{"Data", DataEntrada}, {RotuloDoValor(), Entrada}}),
                                                   {"Forma de pagamento da entrada", FormaEntrada}});
    }

    QWidget* LinhaDosPrazos(const QString& rotuloDaData) const {
        TItens itens{{rotuloDaData, DataContagem}};
        for (int i = 0; i < std::ssize(Prazos); ++i) itens.emplace_back("P" + QString::number(i + 1), Prazos[i]);
        itens.push_back(Mola());
        return Linha(itens);
    }

    // The date is checked even when the value is zero, since an instalment plan with neither down
    // payment nor days uses it as the due date of its single title.
    TEntradaDoPlano LeEntrada() const {
        return {Entrada->Valor(), DataDe(DataEntrada, "do Primeiro Pagamento"), FormaEntrada->Texto()};
    }
    TData LeInicio() const { return DataDe(DataContagem, "Inicial da Contagem"); }
    // Gives one entry for each edit, in order; VencimentosDaLista later skips those that are not
    // above zero.
    std::vector<int> LeDias() const {
        std::vector<int> dias;
        std::ranges::transform(Prazos, std::back_inserter(dias), Contagem);
        return dias;
    }

    TEditData* const DataEntrada = new TEditData;
    TEditNumero* const Entrada = new TEditNumero;
    TEdit* const FormaEntrada = EditDeNome();
    TEditData* const DataContagem = new TEditData;
    std::vector<TEditNumero*> Prazos;
};

// Cash payment: one row for the whole total, settled at once. The edits are public because the
// client-account page borrows ChequeBanco.
class TPgaVista : public TPaginaDePagamento {
public:
    explicit TPgaVista(const TContextoDasPaginas& contexto) {
        // Kept in the base class, where code that knows only a TPaginaDePagamento can reach it.
        // Gera takes the amount from base.Total, so what is shown here has no effect on the row.
        CopiaDoTotal = ValorExibido();
        Encaixa(this, Linha({{"Forma de Pagamento", CbForma},
                             {"No. Cheque / Nome Banco", ChequeBanco},
                             {RotuloDoValor(), CopiaDoTotal}}));
        NomeiaTopicos({{CbForma, "CbForma"}, {ChequeBanco, "ChequeBanco"}});
        CbForma->DefineTexto(contexto.Padroes.Forma);
        ListaFormas(CbForma, ChequeBanco);
    }

    TParcelasAPagar Gera(const TBaseDoPlano& base) const override {
        return PagamentoAVista(base, CbForma->Texto(), ChequeBanco->Texto());
    }

    TEdit* const CbForma = EditDeNome();
    TEdit* const ChequeBanco = EditDeNome();
};

// Instalments, either from up to seven day counts or from a series of equal steps;
// PagamentoPreDatado takes the series when both are filled in.
class TPgPreDatado : public TPaginaDePagamento {
public:
    explicit TPgPreDatado(const TContextoDasPaginas& contexto) : campos_(contexto.Documento, "P", 7) {
        QWidget* entrada = campos_.GrupoDaEntrada();
        QWidget* prazos = campos_.LinhaDosPrazos("Data inicial contagem");
        QWidget* serie = Linha({{"% Juros nas Parcelas", juros_},
                                {"Frequência", frequencia_},
                                {"Qtde parcelas", parcelas_},
                                incrementarMes_,
                                {"Forma de pag parcelas", forma_}});
        Encaixa(this, Linha({{entrada, 0}, {Grupo("Vencimento das Parcelas", {prazos, serie}), 1}}));
        NomeiaTopicos({{campos_.DataEntrada, "DataEntrada"},
                       {campos_.Entrada, "Entrada"},
                       {campos_.FormaEntrada, "CbFormaEntrada"},
                       {campos_.DataContagem, "DataContagem"},
                       {juros_, "juros"},
                       {frequencia_, "EdFrequencia"},
                       {parcelas_, "EdQtdeParcelas"},
                       {incrementarMes_, "IncrementarMes"},
                       {forma_, "CbFormaParcela"}});
        frequencia_->setToolTip("Dias entre as parcelas");
        juros_->setToolTip("Ao mês, de hoje até cada vencimento");

        // DiasPagar is empty if no record was found and otherwise has seven entries, as many as
        // the edits made above. More entries than edits would run past the end of Prazos.
        const std::vector<int>& dias = contexto.Padroes.DiasPagar;
        for (int i = 0; i < std::ssize(dias); ++i) {
            if (dias[i] > 0) campos_.Prazos[i]->DefineValor(dias[i]);
        }
        forma_->DefineTexto(contexto.Padroes.Forma);
        // TCamposDoPrazo has set the value to 0, so with the group disabled LeEntrada reports no
        // down payment.
        entrada->setDisabled(contexto.Documento.Pedido.SemEntrada);
        ListaFormas(campos_.FormaEntrada, campos_.DataContagem, 8);
        ListaFormas(forma_, contexto.Seguinte, 8);
        // Only the display changes: Gera still reads the frequency, but VencimentosDaSerie ignores
        // it while the box is ticked.
        Conecta(incrementarMes_, &QCheckBox::toggled, [this] { frequencia_->setHidden(incrementarMes_->Marcado()); });
    }

    // Interest is checked here but is not passed to the plan; the caller gets the rate through
    // Juros. The braced fields are evaluated in the order written, so a wrong down-payment date is
    // refused before a wrong start date.
    TParcelasAPagar Gera(const TBaseDoPlano& base) const override {
        ExigeJuros(juros_->Valor(), juros_);
        return PagamentoPreDatado(base, {.Entrada = campos_.LeEntrada(),
                                         .Forma = forma_->Texto(),
                                         .DataContagem = campos_.LeInicio(),
                                         .Parcelas = Contagem(parcelas_),
                                         .Frequencia = Contagem(frequencia_),
                                         .IncrementarMes = incrementarMes_->Marcado(),
                                         .Dias = campos_.LeDias()});
    }
    TMoeda Juros() const override { return juros_->Valor(); }
    QString Forma() const override { return forma_->Texto(); }

private:
    const TCamposDoPrazo campos_;
    TEditNumero* const juros_ = new TEditNumero({.Largura = 8});
    TEditNumero* const frequencia_ = EditDeContagem(3);
    TEditNumero* const parcelas_ = EditDeContagem(3);
    TCheck* const incrementarMes_ = new TCheck("Incrementar Mês");
    TEdit* const forma_ = EditDeNome();
};

// Card payment. Either the down payment covers the total and its form names the card, or the
// listed days share the rest on the card in nome_.
class TPgCartaoPre : public TPaginaDePagamento {
public:
    explicit TPgCartaoPre(const TContextoDasPaginas& contexto)
        : formas_(contexto.Formas), campos_(contexto.Documento, "CartaoP", 6) {
        QWidget* entrada = campos_.GrupoDaEntrada();
        QWidget* cartao = Linha({{"Nome do Cartão", nome_}, {"No. Cartão / Validade", numero_}});
        QWidget* prazos = campos_.LinhaDosPrazos("Data Inicial da Contagem");
        Encaixa(this, Linha({{entrada, 0}, {Grupo("Parcelas no Cartão", {cartao, prazos}), 1}}));
        NomeiaTopicos({{campos_.DataEntrada, "DataEntradaCartao"},
                       {campos_.Entrada, "ValorEntradaCartao"},
                       {campos_.FormaEntrada, "CartaoPreEntrada"},
                       {nome_, "NomeCartaoPre"},
                       {numero_, "NumeroCartaoPre"},
                       {campos_.DataContagem, "DataContagemCartao"}});
        ListaFormas(campos_.FormaEntrada, nome_);
        ListaFormas(nome_, numero_);
    }

    TParcelasAPagar Gera(const TBaseDoPlano& base) const override {
        return PagamentoCartaoPre(base,
                                  {.Entrada = campos_.LeEntrada(),
                                   .Cartao = nome_->Texto(),
                                   .NumeroCartao = numero_->Texto(),
                                   .DataContagem = campos_.LeInicio(),
                                   .Dias = campos_.LeDias()},
                                  formas_);
    }

private:
    // Held by reference, so the context's table must outlive the page: Gera looks up the card's
    // fee in it at each call.
    const TFormasDePagamento& formas_;
    const TCamposDoPrazo campos_;
    TEdit* const nome_ = EditDeNome();
    TEdit* const numero_ = EditDeNome();
};

class TPgContaCliente : public TPaginaDePagamento {
public:
    TPgContaCliente(const TContextoDasPaginas& contexto, const TEdit* chequeBanco)
        : cliente_(contexto.Documento.Pedido.ClienteFornecedor),
          empresa_(contexto.Documento.EmpresaDosTitulos()),
          limite_(contexto.Padroes.LimiteCredito),
          mostraCredito_(contexto.Padroes.MostraCredito),
          chequeBanco_(chequeBanco) {
        TEdit* fantasia = EditFixo(cliente_);
        TEdit* dia = EditFixo(contexto.Padroes.MelhorDia);
        // Click focus keeps these two out of the tab order.
        for (TEdit* fixo : {fantasia, dia}) fixo->setFocusPolicy(Qt::ClickFocus);
        TEditNumero* credito = ValorExibido();
        if (mostraCredito_) credito->DefineValor(limite_);
        Encaixa(this, Linha({{"Cliente", fantasia, 2},
                             {"Saldo", saldo_},
                             {"Limite de Crédito", credito},
                             {"Dia do mês para Pagamento", dia, 0},
                             {"Forma de Pagamento", forma_}}));
        NomeiaTopicos({{fantasia, "CCFantasia"},
                       {saldo_, "CCSaldo"},
                       {credito, "CCCredito"},
                       {dia, "CCDia"},
                       {forma_, "CbFormaCc"}});
        ListaFormas(forma_, contexto.Seguinte);
    }

    TParcelasAPagar Gera(const TBaseDoPlano& base) const override {
        return PagamentoContaCliente(base, forma_->Texto(), chequeBanco_->Texto());
    }

    // The balance is queried whenever the page becomes active, not when it is built, so it takes
    // in what changed in between.
    void Entrou() override {
        if (!mostraCredito_) return;
        const TMoeda saldo = SaldoDaContaCliente(cliente_, empresa_);
        // A limit of 0 or less counts as no limit. With a limit of 500, a balance of 500 stays
        // green and 500.01 turns red.
        const bool estourou = limite_ > 0 && saldo > limite_;
        saldo_->DefineValor(saldo);
        DefineCor(saldo_, estourou ? Cores::Vermelho : Cores::VerdeClaro, estourou ? Cores::Branco : Cores::Preto);
    }

private:
    const QString cliente_, empresa_;
    const TMoeda limite_;
    const bool mostraCredito_;
    // Belongs to the cash page: this one has no cheque edit of its own, and Gera reads what was
    // typed there.
    const TEdit* const chequeBanco_;
    TEditNumero* const saldo_ = ValorExibido();
    TEdit* const forma_ = EditDeNome();
};

}  // namespace

// Starts from the order's own default form, which stays if no record is found. An empty Legiveis
// filter restricts nothing, so credit may be shown at once; otherwise the client found must pass
// that filter further down.
TPadroesDoPagador::TPadroesDoPagador(const TDocumentoAPagar& documento)
    : Forma(documento.Pedido.FormaPadrao), MostraCredito(Legiveis("cliente").Vazio()) {
    QStringList dias;
    for (int i = 1; i <= 7; ++i) dias << "diaspagar" + QString::number(i);
    const QStringList doCliente{"recno", "formapagamento", "historico", "vencimento", "limitecredito"};
    // A name may have several records; the order for the company decides which comes first, and
    // only that one is used. Suppliers are asked only for the day columns, so nothing else can be
    // read from their row.
    const TResultado achados = Localiza({.Tabela = documento.Recebe ? "cliente" : "fornec",
                                         .Chaves = {{"fantasia", documento.Pedido.ClienteFornecedor}},
                                         .Campos = documento.Recebe ? dias + doCliente : dias,
                                         .Ordem = FichasParaAEmpresa(documento.EmpresaDosTitulos())});
    if (achados.Vazio()) return;
    const TLinha pagador = achados.Primeira();
    for (const QString& dia : dias) DiasPagar.push_back(static_cast<int>(pagador[dia].Inteiro()));
    if (!documento.Recebe) return;
    // Titles by one that was closed get no slips, nor do those by one that only another installation has.
    const TValor emUso = LeSql({"select not ativo<=>'N' from formapag where descricao=? order by ? limit 1",
                                pagador["formapagamento"], FormasParaAEmpresa({"?", documento.EmpresaDosTitulos()})})
                             .Valor();
    if (!pagador["formapagamento"].Vazio() && emUso.Inteiro()) Forma = pagador["formapagamento"].Texto();
    // The user may see only another company's client of that name.
    const TSql este{"recno=?", pagador["recno"]};
    if (!MostraCredito) MostraCredito = Existe("cliente", TSql(este).E(Legiveis("cliente")));
    // The history has a filter of its own, so it may be filled in while the credit stays hidden,
    // or the reverse.
    if (Existe("cliente", TSql(este).E(Visiveis("cliente")))) Historico = pagador["historico"].Texto();
    MelhorDia = pagador["vencimento"].Texto();
    // Filled in even if MostraCredito is false, so whoever displays it must test that flag first,
    // as TPgContaCliente does.
    LimiteCredito = pagador["limitecredito"].Moeda();
}

std::vector<TPaginaComTitulo> CriaPaginasDePagamento(const TContextoDasPaginas& contexto) {
    // Made first because the client-account page needs its ChequeBanco. The pages have no parent
    // yet, so the caller must place them or delete them.
    auto* aVista = new TPgaVista(contexto);
    return {{"F2 - A Vista", aVista},
            {"F3 - A Prazo", new TPgPreDatado(contexto)},
            {"F4 - Cartão a Vista / Pré-Datado", new TPgCartaoPre(contexto)},
            {"F5 - Conta Cliente", new TPgContaCliente(contexto, aVista->ChequeBanco)}};
}

TEditNumero* ValorExibido() {
    auto* edit = new TEditNumero({.Largura = 14, .SomenteLeitura = true});
    edit->setFocusPolicy(Qt::ClickFocus);
    return edit;
}

}  // namespace torvic
