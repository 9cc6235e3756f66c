/*
 * Simulates the custody of cheques or card receipts and, once the user agrees, writes it.
 * `CustodiaClick` gathers the titles into `titulos_` and opens the panel; `SigaCustodiaClick`
 * validates the typed date, rate, account and form and stores them in `simulada_`; `Lista` redraws
 * rows and totals from those two. Printing and running are enabled only while the fields still
 * equal `simulada_`, so both use the figures that were simulated. The grid is for display: the
 * write takes `titulos_` and `simulada_`, not the rows.
 */
#include "finance/distribuicao/painel_custodia.h"

#include "common/tabelas/listas.h"
#include "common/titulos/conta_do_titulo.h"
#include "core/janelas/ajuda.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/contas/dados/recusas.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/contas/retroativo.h"
#include "finance/titulos/datas.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/empresa.h"
#include "reports/listagens.h"

namespace torvic {
namespace {

void DefineCampos(TDataset& linhas) {
    linhas.Acrescenta("documento").Rotulo = "Documento";
    // Hidden in the grid, but filled all the same because the printed listing has a column for it.
    linhas.Acrescenta("numerodocumento").Visivel = false;
    linhas.Acrescenta("datavencimento", TTipoValor::Data).Rotulo = "Data Vencimento";
    linhas.Acrescenta("valorprevisto", TTipoValor::Real).Rotulo = "Valor Previsto";
    linhas.Acrescenta("datapagamento", TTipoValor::Data).Rotulo = "Data Custódia";
    linhas.Acrescenta("valorreal", TTipoValor::Real).Rotulo = "Valor Custódiado - Juros";
    linhas["valorprevisto"].Formato = linhas["valorreal"].Formato = MascaraMoeda;
}

// The keys that would begin an edit. Arrows and other moving keys are not among them, so the user
// can still walk through the rows.
bool Escreve(const TTecla& tecla) {
    return tecla.Escreve() || tecla == Qt::Key_F2 || tecla == Qt::Key_Delete || tecla == Qt::Key_Backspace;
}

}  // namespace

TPainelCustodia::TPainelCustodia(TMesaDeContas& mesa)
    : TPainelDeLinhas(mesa, "Custódia de Cheque / Antecipação de Cartão", "PnCustodia",
                      ", deseja abandonar a custódia ?") {
    DefineCampos(linhas_);
    MontaTela();
    grade_->SomenteLeitura = true;
    // The grid already refuses edits; this handler is there to tell the user why, and returns
    // false so that the other keys still reach the grid.
    AoTeclar(grade_, [](const TTecla& tecla) {
        Exige(!Escreve(tecla), ", os Resigtros de Custódia só podem ser alterados na Origem dos Dados !!!");
        return false;
    });
    // Qt's own signals, since the calendar also changes the date.
    const auto atualiza = [this] { AtualizaBotoes(); };
    for (TEdit* edit : std::initializer_list<TEdit*>{data_, taxa_}) Conecta(edit, &QLineEdit::textChanged, atualiza);
    for (TCombo* combo : {conta_, forma_}) Conecta(combo, &QComboBox::currentTextChanged, atualiza);
    mesa.Liga(TComando::Custodia, [this] { CustodiaClick(); });
}

void TPainelCustodia::MontaTela() {
    // Added before `Monta`, which puts the run and exit buttons after those already on the bar.
    preview_ = barra_->Adiciona(
        "Previe&w", "preview", [this] { PreviewCustodiaClick(); }, "Imprimir");
    QPushButton* siga = Botao(
        "&Siga", "siga", [this] { SigaCustodiaClick(); }, "Simular Custódia");
    Monta({
        Linha({{"Data:", data_}, {"Taxa % juros Mês:", taxa_}, {"Conta:", conta_}, {"Forma:", forma_}, siga}),
        Linha({Mola(), {"Total Bruto:", bruto_}, {"Total Líduido:", liquido_}, {"Valor da Perda:", perda_}}),
        evolucao_,
    });
    NomeiaTopicos({{data_, "DataCustodia"},
                   {taxa_, "TaxaCustodia"},
                   {conta_, "ContaCustodia"},
                   {forma_, "FormaCustodia"},
                   {siga, "SigaCustodia"},
                   {preview_, "PreviewCustodia"}});
    // `Monta` creates the run button with the caption of a distribution, so the caption can be
    // replaced only after it.
    executar_->setText("Custo&diar");
    evolucao_->hide();
    grade_->DefineProporcoes({24, 17, 19, 17, 23});
}

void TPainelCustodia::CustodiaClick() {
    mesa_.GravaEFicaNoTitulo();
    ExigeMarcas(mesa_);
    // Received titles must be marked one by one, since their payment will be replaced. Open ones
    // may go without marks, and then the list is taken from the current row on.
    if (DeRecebidos() && SemMarcas())
        Recusa(", marque com duplo click os recebidos que vão à Custódia !!!" + QString(MarcarPeloTeclado),
               &mesa_.Grade());
    if (SemMarcas()) ConfereListaInteira(mesa_);
    titulos_ = TitulosEscolhidos();
    Exige(!titulos_.empty(), ", não existem lançamentos para a Custódia nesta lista !!!", &mesa_.Grade());
    // This first check knows only the titles. They are checked again in `SigaCustodiaClick`
    // against the typed date, rate, account and form.
    ComRecusas(mesa_, [this] {
        for (const TTitulo& titulo : titulos_) ExigeCustodiavel(titulo, DeRecebidos());
    });
    if (DeRecebidos() && !Confirma(", a Custódia substituirá a data, o valor e a conta do pagamento de " +
                                   QuantosEQuanto(titulos_) + ". Deseja continuar ?")) {
        return;
    }

    // Forgets the simulation of an earlier opening, so that `Lista` shows no net values and the
    // buttons start disabled.
    simulada_.reset();
    // Kept for `RenovaDatas`, which is given the day on which the panel was filled in case it
    // stays open into another.
    hoje_ = DataServidor();
    data_->DefineData(hoje_);
    taxa_->DefineValor(0);
    PreencheCombo(conta_, {.Tabela = "conta", .Campo = "clienteconta"});
    PreencheCombo(forma_, {.Tabela = "formapag", .Campo = "descricao"});
    conta_->Limpa();
    forma_->Limpa();
    Lista();
    MostraLinhas(0);
}

std::vector<TTitulo> TPainelCustodia::TitulosEscolhidos() {
    const TCursorEspera espera;
    const TDataset& recPag = mesa_.RecPag();
    // Must be in ascending order, because it is looked up by binary search below.
    const std::vector<qint64> daLista = mesa_.DaListaInteira();
    std::vector<TTitulo> titulos;
    for (const TRegistro& linha : recPag) {
        const qint64 recno = linha["recno"].Inteiro();
        // One just settled or lost is still listed, but no longer of this view.
        if (TipoDoCodigo(linha["tipo"].Texto()) != mesa_.TipoAtual()) continue;
        // Without marks, rows above the current one are left out: with row 4 of 10 current, rows 4
        // to 10 are candidates, if they also belong to the whole list. With marks, the position
        // does not matter.
        if (SemMarcas() ? linha.Linha() >= recPag.Posicao() && std::ranges::binary_search(daLista, recno)
                        : TituloMarcado(recno)) {
            titulos.push_back(TTitulo::De(linha));
        }
    }
    return titulos;
}

// Runs at opening and again after each simulation, rebuilding the rows from `titulos_` each time.
// Before a simulation the net column stays empty and the date column shows the payment date the
// title already has.
void TPainelCustodia::Lista() {
    const auto congelado = linhas_.CongelaControles();
    linhas_.AbreEmMemoria();
    TMoeda bruto, liquido;
    for (const TTitulo& titulo : titulos_) {
        linhas_.Inclui();
        linhas_["documento"] = titulo.Documento;
        linhas_["numerodocumento"] = titulo.NumeroDocumento;
        linhas_["datavencimento"] = titulo.DataVencimento;
        linhas_["valorprevisto"] = titulo.ValorPrevisto;
        linhas_["datapagamento"] = simulada_ ? simulada_->Data : titulo.DataPagamento;
        if (simulada_) linhas_["valorreal"] = simulada_->ValorDe(titulo);
        bruto += titulo.ValorPrevisto;
        liquido += linhas_["valorreal"].Moeda();
        linhas_.Grava();
    }
    linhas_.Primeiro();
    bruto_->setText(Formatada(bruto));
    liquido_->setText(Formatada(liquido));
    // Both totals are rounded before the subtraction, so that the loss is the difference of the
    // two figures shown: 1.000,00 less 970,00 gives 30,00. Before a simulation it is zero, not the
    // whole gross value.
    perda_->setText(Formatada(simulada_ ? bruto.Arredondada() - liquido.Arredondada() : 0));
    AtualizaBotoes();
}

// A rate that cannot be read counts as zero, which `SigaCustodiaClick` then refuses. This is also
// what `AtualizaBotoes` compares, so it must not throw on half-typed fields.
TCustodia TPainelCustodia::Digitada() const {
    return {.Data = data_->Data(),
            .Taxa = TMoeda::DeBrasileiro(taxa_->Texto().trimmed().toStdString()).value_or(0).Arredondada(),
            .Conta = conta_->Texto(),
            .Forma = forma_->Texto(),
            .SubstituiPagamentos = DeRecebidos()};
}

void TPainelCustodia::SigaCustodiaClick() {
    // Comes before `Digitada`, so that a date changed here is the one that gets simulated.
    RenovaDatas(*painel_, hoje_);
    const TCustodia custodia = Digitada();
    ValidaData(data_->Texto(), "a Data da Custódia", data_);
    ExigeAno(custodia.Data, DataServidor(), "da Custódia", data_);
    // The cheque's due date, perhaps, with which the bank would keep nothing.
    if (!ConfirmaDiaFuturo(custodia.Data, DataServidor())) FocoEAborta(data_);
    Exige(custodia.Taxa >= 0, "Taxa de Juros diária da Custódia não pode ser menor que zero !!!", taxa_);
    Exige(custodia.Taxa != 0, "Taxa de Juros diária da Custódia não pode ser zero !!!", taxa_);
    Exige(!conta_->Vazio(), "Conta da Custódia não pode Ficar em Branco !!!", conta_);
    Exige(!forma_->Vazio(), "Forma de Pagamento da Custódia não pode Ficar em Branco !!!", forma_);
    // Each title has to accept the typed custody before anything is stored; one refusal leaves the
    // earlier simulation as it was.
    RecusandoEm(painel_, [&] {
        for (const TTitulo& titulo : titulos_) ExigeCustodiavel(titulo, custodia);
    });
    simulada_ = custodia;
    Lista();
}

void TPainelCustodia::AtualizaBotoes() {
    // An empty `simulada_` equals nothing, so both buttons are off until the first simulation.
    // After one at rate 2, typing 3 turns them off, and typing 2 again turns them on without a new
    // simulation.
    const bool emDia = simulada_ == Digitada();
    executar_->setEnabled(emDia);
    preview_->setEnabled(emDia);
}

void TPainelCustodia::PreviewCustodiaClick() {
    // `simulada_` is read without a test here and in the run, which relies on the buttons being
    // enabled only when it has a value.
    const TDadosEmpresa empresa = TimbreDaEmpresa(EmpresaDosTitulos(titulos_));
    const TGenerico01 listagem{
        .Titulos = {"Custódia de Cheque / Cartão", empresa.Nome,
                    "Taxa:" + Formatada(simulada_->Taxa) + "%  Conta:" + simulada_->Conta +
                        " Forma Pagamento:" + simulada_->Forma + " Perda:" + perda_->text(),
                    empresa.Logo},
        .Dados = DadosDe(linhas_),
        .Colunas = {{"Documento", "documento", 200, {}, TAlinhamento::Centro},
                    {"Número Cheque", "numerodocumento", 100},
                    {"Data Vencimento", "datavencimento", 110, "dd/mm/yyyy"},
                    {"Valor Previsto", "valorprevisto", 110, MascaraMoeda},
                    {"Data Pagamento", "datapagamento", 110, "dd/mm/yyyy"},
                    {"Valor Real", "valorreal", 110, MascaraMoeda}},
        .Somas = {{"Total:", "valorprevisto"}, {.Campo = "valorreal", .NaLinhaAnterior = true}},
    };
    PreparaRelatorio(listagem.Layout(), {.ControleRetornoRelatorio = grade_});
}

bool TPainelCustodia::ConfirmaExecucao() {
    RenovaDatas(*painel_, hoje_);
    // The simulated date is tested, not the field, because it is the one that will be written.
    ExigeDataLiberada(mesa_.TipoAtual(), simulada_->Data, DataServidor(),
                      "Custódia de " + QuantosEQuanto(titulos_) + " Pagamento:" + Texto(simulada_->Data));
    QStringList pergunta{", confirma a Custódia de " + QuantosEQuanto(titulos_) + ", com " + Variaveis.MoedaSimbolo +
                             " " + liquido_->text() + " líquidos na conta " + simulada_->Conta + " ?",
                         AvisoDeBoletos(titulos_)};
    pergunta.removeAll("");
    // Counts the titles that would move to an account of another company. This is only added to
    // the question; it does not stop the custody.
    const TSql deOutra{"recno in (?) and ?", RecnosDe(titulos_), VaiAContaDeOutra(simulada_->Conta)};
    if (const qint64 quantos = LeSql({"select count(*) from recpag where ?", deOutra}).Valor().Inteiro(); quantos > 0)
        pergunta << "São de outra empresa, e passam a essa conta: " + QString::number(quantos) + ".";
    return Confirma(pergunta.join("\n\n"));
}

QString TPainelCustodia::Executa() {
    evolucao_->show();
    // Hides the gauge also when the custody throws, so that it does not stay on the panel after a
    // refusal.
    const auto esconde = qScopeGuard([this] { evolucao_->hide(); });
    TTrabalhoLongo trabalho(TMostrador{.Gauge = evolucao_});
    // The counter lives inside the lambda and grows by one at each call: with 40 titles the first
    // call reports 1 of 40.
    CustodiaTitulos(titulos_, *simulada_,
                    [&, feitos = 0]() mutable { trabalho.Avanca(++feitos, std::ssize(titulos_)); });
    return "Todos os valores foram custódiados.";
}

}  // namespace torvic
