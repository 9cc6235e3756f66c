// How the agreement's window is laid out.

#include "common/dialogs/f3.h"
#include "core/estado/variaveis.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/acordos/form_acordo.h"
#include "finance/cobranca/pecas.h"
#include "finance/titulos/nomes.h"
#include "finance/vinculos/documentos_avulsos.h"
#include "platform/texto.h"
#include "platform/widgets/grade/marca.h"

namespace torvic {

// The dataset holds no values of its own: each column is looked up in `abertos_` by row number, so
// opening it takes only a number of rows. Rows and `abertos_` must keep the same order, which
// `AlternaMarca` relies on too.
void TFormAcordo::MontaTitulos() {
    const auto campo = [this](const QString& nome, TTipoValor tipo, auto valor) {
        Titulos.Calcula(nome, tipo,
                        [this, valor](const TRegistro& linha) { return TValor(valor(abertos_.at(linha.Linha()))); });
    };
    using T = const TTituloNegociavel&;
    campo("documento", TTipoValor::Texto, [](T t) { return t.Titulo.Documento; });
    campo("vencimento", TTipoValor::Data, [](T t) { return t.Titulo.DataVencimento; });
    campo("dias", TTipoValor::Inteiro, [](T t) { return t.Dias; });
    campo("valor", TTipoValor::Real, [](T t) { return t.Valor; });
    campo("corrigido", TTipoValor::Real, [](T t) { return t.Corrigido; });
    campo("numero", TTipoValor::Texto, [](T t) { return t.Titulo.NumeroDocumento; });
    DbgTitulos = GradeDeLeitura(Titulos, {{"documento", "Documento"},
                                          {"vencimento", "Vencimento"},
                                          {"dias", "Dias"},
                                          {"valor", "Valor", 10, MascaraMoeda},
                                          {"corrigido", "Corrigido", 10, MascaraMoeda},
                                          {"numero", "Boleto", 8}});
    DbgTitulos->setObjectName("titulos");
    DbgTitulos->LinhaInteira = true;
    // The check box is drawn from `marcados_` at painting time. A change of marks therefore needs
    // only a repaint, not a new opening of the dataset.
    DbgTitulos->AoPintar = [this](const TRegistro& linha, const TCampo& coluna, TCelula& celula) {
        const TTituloNegociavel& titulo = abertos_.at(linha.Linha());
        if (coluna.Nome() == "documento") celula.Figura = CaixaDeMarca(marcados_.contains(titulo.Titulo.Recno));
        if (coluna.Nome() == "dias") PintaAtraso(celula, titulo.Dias);
        if (!titulo.PodeEntrar()) celula.Cor = Cores::TextoSuave;
    };
    AoMarcar(DbgTitulos, [this] { AlternaMarca(); });
    AoTeclar(DbgTitulos, Qt::Key_Return, [this] { Foco(Negociado); });
}

void TFormAcordo::MontaPlano() {
    // Until the agreement is posted there is no number, and the first of four rows shows
    // "CO-01/04". Afterwards it shows "CO-01/04-00000001".
    Plano.Calcula("documento", TTipoValor::Texto, [this](const TRegistro& linha) {
        return DocumentoDaParcela(lancado_ ? lancado_->Numero : QString(), linha.Linha(), Plano.Total());
    });
    // While `RefazPlano` fills the grid there may be more rows than `acordo_.Plano` has, as that
    // is read only afterwards. Such a row shows a blank.
    Plano.Calcula("semencargos", TTipoValor::Real, [this](const TRegistro& linha) {
        return linha.Linha() < std::ssize(acordo_.Plano) ? TValor(acordo_.Plano[linha.Linha()].ValorSemEncargos)
                                                         : TValor();
    });
    for (TCampo* campo :
         {&Plano.Acrescenta("vencimento", TTipoValor::Data), &Plano.Acrescenta("valor", TTipoValor::Real),
          &Plano.Acrescenta("cheque", TTipoValor::Texto, 10), &Plano.Acrescenta("banco", TTipoValor::Texto, 20)}) {
        // A typed cell is only read back. Working the plan out from the terms here would be a
        // detour over the clerk's own values. `RefazPlano` suspends these events while it fills
        // the same columns.
        campo->AoMudar += [this](TCampo&) {
            mexeu_ = true;
            LePlano();
        };
    }
    // By then the typed values have already gone into `acordo_` and `digitado_`. Reading again
    // puts the restored row in their place.
    Plano.DepoisDeCancelar += [this] { LePlano(); };
    // Those that can be typed stand side by side: Enter stops at the others too, where what is typed next is lost.
    DbgPlano = new TGrade(Plano, {{"documento", "Documento", 17},
                                  {"semencargos", "Sem encargos", 10, MascaraMoeda},
                                  {"vencimento", "Vencimento"},
                                  {"valor", "Valor", 10, MascaraMoeda},
                                  {"cheque", "Cheque", 8},
                                  {"banco", "Banco", 10}});
    DbgPlano->setObjectName("plano");
    // Enter goes on with the next instalment where this one was begun: the client's cheques are typed one after
    // another. In the last one it goes back to the document, where one cheque too many is lost: it must neither press
    // Confirmar nor take another one's place.
    Plano.DepoisDeEditar += [this] { inicioDaLinha_ = DbgPlano->ColunaAtual(); };
    DbgPlano->AoConcluirLinha = [this] {
        Plano.ConcluiEdicao();
        // Positions count from zero: of four rows the last is 3, and 3 + 1 equals the total. In
        // the rows before it, a line begun in "cheque" leads to "cheque" of the next one.
        if (Plano.Posicao() + 1 == Plano.Total()) return DbgPlano->SelecionaColuna(0);
        Plano.VaiPara(Plano.Posicao() + 1);
        DbgPlano->SelecionaColuna(inicioDaLinha_);
    };
}

void TFormAcordo::MontaControles() {
    faixa_->setText(acordo_.Cliente.Fantasia + "   ·   " + acordo_.Empresa);
    DefineFonte(diferenca_, true);
    // The label also shows refusals, which can be long. With its width ignored, the layout does
    // not widen the window for them.
    diferenca_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    // Two digits allow up to 99 instalments, to which a down payment adds one more row.
    Parcelas->setMaxLength(2);
    Dias->setMaxLength(3);
    // Kept as one widget so that `MostraLancado` can disable all the fields at once. The two grids
    // stay outside and can still be scrolled then: the plan becomes read-only, and `AlternaMarca`
    // ignores the marks.
    campos_ = Coluna({Linha({{Variaveis.MoedaSimbolo + " Principal", Principal},
                             {Variaveis.MoedaSimbolo + " Negociado", Negociado},
                             {Variaveis.MoedaSimbolo + " Entrada", Entrada},
                             {"Data da entrada", DataEntrada},
                             {"Forma da entrada", FormaDaEntrada, 1}}),
                      Linha({{"Parcelas", Parcelas},
                             {"1º vencimento", PrimeiroVencimento},
                             {"Intervalo", Intervalo},
                             {"Dias", Dias},
                             {"Forma de Pagamento", Forma, 1},
                             {"Conta Depósito", Conta, 1}}),
                      Linha({{"Centro de Resultado", Centro, 1}, {"Plano de Contas", PlanoDeContas, 1}})});
    Monta({faixa_,
           {"Títulos em aberto (Espaço ou duplo clique marca e desmarca)", DbgTitulos, 1},
           {campos_, 0},
           {"Plano (datas, valores, cheque e banco podem ser alterados)", DbgPlano, 1},
           diferenca_});

    // These are the terms that `LeProposta` reads. The form of the down payment and the
    // classification do not shape the plan, so they are missing here and `ConfirmarClick` picks
    // them up.
    for (TControleDeDados* termo : std::initializer_list<TControleDeDados*>{Negociado, Entrada, DataEntrada, Parcelas,
                                                                            PrimeiroVencimento, Intervalo, Dias}) {
        termo->AoAlterar += [this] {
            mexeu_ = true;
            RefazPlano();
        };
    }

    folha_ = Botao(
        "&Imprimir", "imprimir",
        [this] { ImprimeFast(FolhaDoAcordo(acordo_.Cliente, acordo_.Empresa, lancado_->Numero)); },
        "A folha do parcelamento, para assinar");
    boletos_ = Botao("&Boletos", "boleto",
                     [this] { EmiteDocumento(TDocumentoDeTitulos::Boleto, ParcelasComBoleto(*lancado_)); });
    carne_ = Botao(
        "Ca&rnê", "bordero", [this] { EmiteDocumento(TDocumentoDeTitulos::Carne, NovosEmAberto()); },
        "O carnê pré-impresso");
    // The handlers of the three buttons use `lancado_` without asking whether it is set. They must
    // stay disabled until `MostraLancado`, which runs after the posting.
    for (QPushButton* documento : {folha_, boletos_, carne_}) {
        documento->setEnabled(false);
        Rodape()->AdicionaAEsquerda(documento);
    }
    confirmar_ = Rodape()->Adiciona(
        "&Confirmar", "siga", [this] { ConfirmarClick(); }, "Lançar o parcelamento (Alt + C)");
    Rodape()->AdicionaSaida();
    DefineTamanho(880, 680);
}

void TFormAcordo::LigaListas() {
    // Offers the entries of the agreement's company and those filed under none, whether null or
    // blank. `proximo` is the control that follows in the order of typing.
    const auto lista = [this](const QString& tabela, const QString& coluna, TSql condicao, QWidget* proximo) {
        condicao.E({"coalesce(empresa,'') in (?,'')", acordo_.Empresa});
        return TComboF3{.Tabela = tabela, .Coluna = coluna, .Condicao = condicao, .Distinto = true, .Proximo = proximo};
    };
    // Only an explicit 'N' makes an entry inactive: one that was never filled in is still offered.
    const TSql ativa = "coalesce(ativo,'')<>'N'", deReceita = TSql(ativa).E("tipox in ('R','A')");
    ComboF3AoEntrar(FormaDaEntrada, lista("formapag", "descricao", ativa, Parcelas));
    ComboF3AoEntrar(Forma, lista("formapag", "descricao", ativa, Conta));
    ComboF3AoEntrar(Conta, lista("conta", "clienteconta", "coalesce(ativa,'')<>'N'", Centro));
    ComboF3AoEntrar(Centro, lista("ccustop", "descricao", deReceita, PlanoDeContas));
    // Built on entering the field and not once for all, because the choice depends on what
    // `Centro` holds at that moment.
    ComboF3AoEntrar(PlanoDeContas, [=, this] {
        return lista("ccustos", "descricao", TSql(deReceita).E(PlanosDoCentro(Centro->Texto())), DbgPlano);
    });
    // Whoever has been to one of these fields has seen what it holds, and new marks no longer change it.
    for (TEdit* edit : {Forma, Conta, Centro, PlanoDeContas}) AoSair(edit, [this] { classificacaoProposta_ = false; });
}

}  // namespace torvic
