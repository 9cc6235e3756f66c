/*
 * Runs a form of three tabs with a single button that acts on the current one. The first tab turns
 * its fields into a selection and a completion, shows what they come to with every reservation,
 * and settles after a yes. The second passes a bank's return file and its options to
 * LerRetornoBaixa, whose lines become the report on the third. Checks on the fields come before
 * any reading or writing, so a wrong field stops the work while nothing has changed.
 */
#include "finance/baixa/baixa_multipla.h"

#include <QDir>
#include <QFileDialog>

#include "common/chaves/direitos.h"
#include "common/dialogs/f3.h"
#include "common/tabelas/listas.h"
#include "common/titulos/valores.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/boletos/retorno/retorno.h"
#include "finance/boletos/saidas.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/contas/retroativo.h"
#include "finance/contas/visao.h"
#include "finance/titulos/datas.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/nomes.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

// These are the indexes of the tabs, so the constructor must add them in this order. The button
// and the rights both go by them.
enum TAbaDaBaixa { Multipla, Automatica, Relatorio };

struct TParteDaBaixa {
    const char* Rotulo;
    const char* Tabela;
    const char* Coluna;
};

// What the field for the other party is called, and where its names are looked up. Whatever is
// neither payable nor commission falls to the clients.
TParteDaBaixa ParteDoTipo(TTipoTitulo tipo) {
    switch (FamiliaDoTipo(tipo)) {
        case TFamiliaTitulo::Pagar: return {"Nome Fornecededor", "fornec", "fantasia"};
        case TFamiliaTitulo::Comissao: return {"Nome Vendedor", "vendedor", "nome"};
        default: return {"Nome Cliente", "cliente", "fantasia"};
    }
}

// Both ends of the period are required, since the condition built from them has no open end.
TData Vencimento(TEditData* edit) {
    Exige(!edit->Vazio(), ", a Data do Vencimento não pode Ficar em Branco !!!", edit);
    ValidaData(edit->Texto(), "a data do Vencimento", edit);
    return edit->Data();
}

TData Pagamento(TEditData* edit) {
    // An empty date is a choice and not a mistake: each title is then paid on its own due date, so
    // none of the checks below apply.
    if (edit->Vazio()) return {};
    ValidaData(edit->Texto(), "a data do Pagamento", edit);
    const TData hoje = DataServidor();
    // Today itself passes: on 10/03, a payment of 10/03 is taken and one of 11/03 is not.
    Exige(edit->Data() <= hoje, ", a Data do Pagamento não pode ser maior que a data de Hoje !!!", edit);
    ExigeAno(edit->Data(), hoje, "do Pagamento", edit);
    return edit->Data();
}

void LigaPesquisas(TEdit* centro, TEdit* plano, const QString& natureza) {
    // Those of kind 'A' are offered for either nature. The coalesce keeps the ones whose ativo is
    // null, which a bare "<>" would drop. The lookups below capture this by value, as they run
    // long after this function has returned.
    const TSql daNatureza{"coalesce(ativo,'')<>'N' and tipox in (?,'A')", natureza};
    AoF3(centro, [=] {
        AjudaF3({.Titulo = "Centro de Resultados",
                 .Tabela = "ccustop",
                 .Colunas = {{"descricao"}},
                 .Condicao = daNatureza,
                 .Controle = centro});
    });
    // The centre is read when F3 is pressed and not when the lookup is set up, so the plans
    // offered follow what is typed there at that moment.
    AoF3(plano, [=] {
        AjudaF3({.Titulo = "Plano de Contas",
                 .Tabela = "ccustos",
                 .Colunas = {{"descricao"}},
                 .Condicao = TSql(daNatureza).E(PlanosDoCentro(centro->Texto().trimmed())),
                 .Controle = plano});
    });
}

/// Half filled, it would leave out of the books what the bank kept or the client paid, without a word.
TDestinoDeLancamento Destino(TEdit* centro, TEdit* plano, const QString& qual) {
    // The plan comes first in the destination and the centre second, the reverse of the
    // parameters. Spaces alone count as blank.
    const TDestinoDeLancamento destino{plano->Texto().trimmed(), centro->Texto().trimmed()};
    const bool semCentro = destino.CentroDeResultado.isEmpty(), semPlano = destino.PlanoDeContas.isEmpty();
    // Two blanks pass and give an empty destination. With the centre filled and the plan blank,
    // the message names the plan and points at its edit.
    Exige(semCentro == semPlano,
          ", para lançar " + qual + " faltou " + (semCentro ? "o Centro de Resultado" : "o Plano de Contas") +
              ". Preencha os dois, ou deixe os dois em branco !!!",
          semCentro ? centro : plano);
    return destino;
}

/// What somebody may not have meant, for the question before it.
QStringList Ressalvas(const TSelecaoDeBaixa& selecao, const TComplementoDeBaixa& complemento,
                      const TSomaDaBaixa& soma) {
    const TData hoje = DataServidor();
    // None of these stops the settling. They are added to the question in this order, and with
    // none the question stands alone.
    QStringList ressalvas;
    if (const QStringList homonimos = HomonimosDaBaixa(selecao); !homonimos.isEmpty())
        ressalvas << "São de " + homonimos.join(" e ") + ". Para baixar só os de um deles, escolha também a Empresa.";
    if (Iguais(complemento.TipoLancamento, Lancamento::Distribuidor))
        ressalvas << "Com o Tipo de Lançamento [" + Lancamento::Distribuidor + "] eles deixam de contar no DRE.";
    // The entry of one title offers to.
    if (selecao.Tipo == TTipoTitulo::Receber && TaxaDaForma(complemento.FormaPagamento, selecao.Empresa) > 0)
        ressalvas << "A taxa de [" + complemento.FormaPagamento +
                         "] não é abatida dos que iam ser pagos de outro modo. Para abatê-la, responda Não e troque "
                         "antes a forma deles, um a um, em Contas a Receber.";
    // No listing of an account would have them.
    if (soma.SemConta > 0)
        ressalvas << "Sem " + VisaoDoTipo(selecao.Tipo).RotuloConta() + ": " + QString::number(soma.SemConta) +
                         ". O que for pago assim não entra em nenhuma conta. Para escolher uma, responda Não e "
                         "preencha-a: ela vale para todos.";
    // Counted only while no account is chosen, like the titles without one, so filling in the
    // account silences both.
    if (soma.ContaFechada > 0)
        ressalvas << "Em conta inativa: " + QString::number(soma.ContaFechada) +
                         ". Se o pagamento foi em outra, responda Não e preencha-a.";
    // The account was meant for its own company's, and no list of the other's would have them.
    if (soma.DeOutraEmpresa > 0)
        ressalvas << "São de outra empresa, e passam à conta " + complemento.ClienteConta + ": " +
                         QString::number(soma.DeOutraEmpresa) +
                         ". Para baixar só os da empresa dessa conta, responda Não e escolha a Empresa.";
    // What is paid today would count in the months, and in the account's statements, of long ago.
    if (complemento.Pagamento.Vazia() && soma.Desde < hoje)
        ressalvas << "Sem Data do Pagamento, cada um fica pago no seu vencimento, desde " + Texto(soma.Desde) +
                         ". Para outra data, responda Não e preencha-a.";
    // A mistyped month takes titles that nobody has paid yet out of the open ones. So does a forgotten year: 01/01 to
    // 30/06, typed at the end of December, are next year's.
    if (soma.Ate > hoje)
        ressalvas << "Há títulos que ainda não venceram, " +
                         QString(complemento.Pagamento.Vazia() ? "e ficam pagos no vencimento, até "
                                                               : "com vencimento até ") +
                         Texto(soma.Ate) + ". Confira o período.";
    // The selection is made from the fields alone, so ticks in the list have no say in it. Without
    // this, whoever ticked three titles could settle every one in the period.
    if (!SemMarcas()) ressalvas << "São todos os que atendem aos campos acima, e não os marcados na lista.";
    return ressalvas;
}

}  // namespace

TBaixaMultipla::TBaixaMultipla(TTipoTitulo tipo) : TForm("Baixa multipla", "BaixaMultipla"), tipoBaixa_(tipo) {
    const TCursorEspera espera;
    AdicionaAba(Paginas, "Baixa Multipla", PaginaMultipla());
    AdicionaAba(Paginas, "Baixa Automática", PaginaAutomatica());
    AdicionaAba(Paginas, "Relatorio de Baixa", MeBaixaMultipla);
    // A long report has its totals at the end, and Ctrl+End goes there.
    MeBaixaMultipla->setTextInteractionFlags(Qt::TextSelectableByMouse | Qt::TextSelectableByKeyboard);
    MeBaixaMultipla->setLineWrapMode(QPlainTextEdit::WidgetWidth);
    // Whichever list this was opened from, a return settles receivables and its report names them.
    for (const TAbaDaBaixa pagina : {Automatica, Relatorio})
        Paginas->setTabEnabled(pagina, TemDireito("CprVerReceber"));
    Monta({Faixa(VisaoDoTipo(tipo).TituloListagem), Paginas});
    // Hidden, it stays blank, and a blank activity does not narrow the selection.
    MultiAtividade->setVisible(tipo == TTipoTitulo::Receber);
    // What may not be changed of one title may not be changed of many.
    const TDireitosDaVisao& direitos = VisaoDoTipo(tipo).Direitos;
    // Disabled, these two keep the blank and the unticked state in which they start, and so each
    // title keeps its own.
    MultiTipo->setEnabled(Concedido(direitos.TipoLancamento));
    CkBaixaConciliada->setEnabled(Concedido(direitos.Conciliar));

    // The button serves two tabs and looks at the current one when clicked. On the report it would
    // start the automatic settling again, which is why the connection below turns it off there.
    QPushButton* const siga = Rodape()->Adiciona("&Siga", "siga", [this] {
        Paginas->currentIndex() == Multipla ? SigaMultiBaixaClick() : SigaBaixaAutomaticaClick();
    });
    Rodape()->AdicionaSaida();
    Conecta(Paginas, &QTabWidget::currentChanged,
            [=, this] { siga->setEnabled(Paginas->currentIndex() != Relatorio); });
    Atalho(Qt::CTRL | Qt::Key_Delete, [] {});
    SocorroTorvic(this);
    DefineTamanho(700, 460);
    PreencheListas();
}

QWidget* TBaixaMultipla::PaginaMultipla() {
    const TParteDaBaixa parte = ParteDoTipo(tipoBaixa_);
    InicioMultiVencimento->ComecaPeriodoAte(FimMultiVencimento);
    // A name that the list lacks must stay: an emptied edit would settle everybody's titles.
    ComboF3AoEntrar(DbMultiCliente, {.Tabela = parte.Tabela,
                                     .Coluna = parte.Coluna,
                                     .SomenteDaLista = false,
                                     .Proximo = MultiFormaPagamento,
                                     .Linhas = 12});
    // The kind is the last field of the page, so both keys lead from it back to the first instead
    // of out of the fields.
    for (const Qt::Key tecla : {Qt::Key_Return, Qt::Key_Tab}) {
        AoTeclar(MultiTipo, tecla, [this] { Foco(InicioMultiVencimento); });
    }
    // The upper group chooses titles and the lower one changes them. Each has a form of payment:
    // MultiFormaPagamento is compared with the form that a title has, while MultiForma replaces
    // it. The empty Legenda fills a cell of the three columns, so that the kind stands under the
    // form.
    return Coluna({
        Grupo("Caracteristicas dos Eventos a serem Baixados", {Linha({{"Vencimento Começo", InicioMultiVencimento},
                                                                      {"Vencimento Fim", FimMultiVencimento},
                                                                      {"Número do Documento", MultiDocumento}}),
                                                               {parte.Rotulo, DbMultiCliente},
                                                               Linha({{"Forma de Pagamento", MultiFormaPagamento},
                                                                      {"Atividade", MultiAtividade},
                                                                      {"Empresa", MultiEmpresa}})}),
        Grupo("Completar Lançamento com", {Colunas(3, {{"Data do Pagamento", MultiPagamento},
                                                       {VisaoDoTipo(tipoBaixa_).RotuloConta(), MultiConta},
                                                       {"Forma de Pagamento", MultiForma},
                                                       CkBaixaConciliada,
                                                       Legenda(),
                                                       {"Tipo de Lançamento", MultiTipo}})}),
    });
}

QWidget* TBaixaMultipla::PaginaAutomatica() {
    AoF3(
        EdArquivoBanco, [this] { ImLocalRetornoBancoClick(); }, "pasta");
    // The fee is an expense of nature "D" and the interest an income of nature "R", so each pair
    // of edits gets a list of its own.
    LigaPesquisas(EdTarifaCentro, EdTarifaPlano, "D");
    LigaPesquisas(EdJurosCentro, EdJurosPlano, "R");
    CkDataCredito->setToolTip("Usar a data de crédito para a baixa, se desmarcar ele usa a data da ocorrência");
    return Coluna({
        Linha({{"Local do Arquivo de retorno do Banco", EdArquivoBanco, 3}, {"Conta", CbBancoConta, 1}}),
        Grupo("Lançamento de Tarifa",
              {Linha({{"Centro de Resultado", EdTarifaCentro}, {"Plano de Contas", EdTarifaPlano}}), CkTarifa}),
        Grupo("Lançamento de Juros",
              {Linha({{"Centro de Resultado", EdJurosCentro}, {"Plano de Contas", EdJurosPlano}})}),
        CkDataCredito,
        CkInterpretarArquivo,
    });
}

// The blank line in the lists of the first tab lets somebody undo a choice, as blank means no
// filter above and no change below. The bank's account has no such line, since the automatic
// settling cannot go without one.
void TBaixaMultipla::PreencheListas() {
    for (TCombo* formas : {MultiFormaPagamento, MultiForma}) {
        PreencheCombo(formas, {.Tabela = "formapag", .Campo = "descricao", .LinhaEmBranco = true});
    }
    PreencheCombo(MultiAtividade, {.Tabela = "atividad", .Campo = "atividade", .LinhaEmBranco = true});
    PreencheCombo(MultiConta,
                  {.Tabela = "conta", .Campo = "clienteconta", .Condicao = "ativa<>'N'", .LinhaEmBranco = true});
    PreencheCombo(CbBancoConta, {.Tabela = "conta", .Campo = "clienteconta", .Condicao = ContasComBoletos()});
    // Only the companies that the user may see are offered. The blank one sorts to the top.
    QStringList empresas = QStringList{""} + Variaveis.EmpresaVisivel;
    empresas.sort();
    MultiEmpresa->DefineItens(empresas);

    // The four columns are in the order of the edits in the loop below, which takes them by
    // position. Changing one order alone would put a centre where a plan belongs.
    const auto padroes = PesquisaCampo({.Tabela = "configferrolimbado",
                                        .Campos = {"baixacentroresultadotarifa", "baixaplanocontatarifa",
                                                   "baixacentroresultadojuros", "baixaplanocontajuros"}});
    int coluna = 0;
    for (TEdit* edit : {EdTarifaCentro, EdTarifaPlano, EdJurosCentro, EdJurosPlano}) {
        edit->DefineTexto(padroes[coluna++].Texto());
    }
}

void TBaixaMultipla::TeclouEsc() {
    // Only the first tab asks before closing. The other two close at once.
    if (Paginas->currentIndex() != Multipla || Confirma(", deseja sair da baixa multipla ?")) close();
}

void TBaixaMultipla::SigaMultiBaixaClick() {
    // The members are evaluated in the order written, so a wrong start of the period is reported
    // before a wrong end.
    const TSelecaoDeBaixa selecao{.Tipo = tipoBaixa_,
                                  .Inicio = Vencimento(InicioMultiVencimento),
                                  .Fim = Vencimento(FimMultiVencimento),
                                  .Empresa = MultiEmpresa->Texto(),
                                  .FormaPagamento = MultiFormaPagamento->Texto(),
                                  .Documento = MultiDocumento->Texto(),
                                  .Cliente = DbMultiCliente->Texto(),
                                  .Atividade = MultiAtividade->Texto()};
    const TComplementoDeBaixa complemento{.Pagamento = Pagamento(MultiPagamento),
                                          .Conciliado = CkBaixaConciliada->Marcado(),
                                          .ClienteConta = MultiConta->Texto(),
                                          .TipoLancamento = MultiTipo->Texto(),
                                          .FormaPagamento = MultiForma->Texto()};
    const QString& usuario = Variaveis.UsuarioAtivo;
    // This sum is what the question shows, and it goes along to BaixaTitulos as what was agreed
    // to. If a title is added or paid while the question is open, the settling throws instead of
    // taking other titles than those confirmed.
    const TSomaDaBaixa soma = SomaDaBaixa(selecao, complemento);
    Exige(soma.Titulos > 0, "Nenhum Lançamento atendeu aos seus Parametros " + usuario + ", Tente outra vez !!!");
    const QStringList pergunta{", confirma a Baixa de " + QuantosEQuanto(soma.Titulos, soma.Valor) + " ?"};
    if (!Confirma((pergunta + Ressalvas(selecao, complemento, soma)).join("\n\n"))) return;
    // The earliest day of payment stands for them all: for titles due on 05/03 and 20/03 with no
    // payment date, 05/03 is what must still be open.
    ExigeDataLiberada(
        tipoBaixa_, soma.Desde, DataServidor(),
        "Baixa Multipla de " + QuantosEQuanto(soma.Titulos, soma.Valor) + " Pagamento:" + torvic::Texto(soma.Desde));
    // Looked up while the titles are still open, but shown only once they are settled. Nothing is
    // looked up for a reconciled payment.
    const std::vector<TTitulo> remetidos = complemento.Conciliado ? std::vector<TTitulo>() : RemetidosDaBaixa(selecao);
    const QString aviso = AvisoDePagoAMao(remetidos);
    // The function's scope ends the long work before the messages appear, also when the settling
    // throws.
    const qint64 baixados = [&] {
        const TTrabalhoLongo trabalho("Baixa Multipla");
        return BaixaTitulos(selecao, complemento, soma);
    }();
    Mensagem({.Texto = "Foram Baixados ( " + QString::number(baixados) + " ) Lançamentos, " + usuario + " !!!",
              .Titulo = "Sucesso",
              .Cor = Cores::Verde});
    if (!aviso.isEmpty()) Informa(aviso);
    // Reached only on success. After an exception the form stays open, with its fields as they
    // were.
    accept();
}

void TBaixaMultipla::SigaBaixaAutomaticaClick() {
    Exige(!EdArquivoBanco->Vazio(), " necessário definir o arquivo para leitura !!!", EdArquivoBanco);
    Exige(!CbBancoConta->Vazio(), " necessário definir a conta corrente da baixa automática !!!", CbBancoConta);
    // With the box ticked there is no entry for the fee, so its two edits are not even checked and
    // may be left half filled. The interest has no box: leaving both of its edits blank is how to
    // go without.
    const TDestinoDeLancamento tarifa =
        CkTarifa->Marcado() ? TDestinoDeLancamento() : Destino(EdTarifaCentro, EdTarifaPlano, "a tarifa");
    const TDestinoDeLancamento juros = Destino(EdJurosCentro, EdJurosPlano, "os juros");
    const TCursorEspera espera;
    // Emptied before the reading, so that a failure does not leave the report of an earlier file
    // looking like that of this one.
    MeBaixaMultipla->Limpa();
    // A relative path is taken from the program's folder and not from the current one, which a
    // file dialog may change. An absolute path stays as it is.
    const QStringList relatorio = LerRetornoBaixa({
        .Arquivo = QDir(PastaPrograma()).absoluteFilePath(EdArquivoBanco->Texto().trimmed()),
        .Conta = CbBancoConta->Texto(),
        .Interpretar = CkInterpretarArquivo->Marcado(),
        .DataDeCredito = CkDataCredito->Marcado(),
        .Tarifa = tarifa,
        .Juros = juros,
    });
    MeBaixaMultipla->DefineTexto(relatorio.join('\n'));
    Foco(MeBaixaMultipla);
    // There stand the totals, and what the clerk still has to do.
    MeBaixaMultipla->moveCursor(QTextCursor::End);
}

void TBaixaMultipla::ImLocalRetornoBancoClick() {
    const QString arquivo = QFileDialog::getOpenFileName(this, "Localizar Arquivo de Retorno do Banco",
                                                         CaminhoPrograma("banco"), "Documentos (*.dat *.doc *.txt *)");
    // Cancelling the dialog gives an empty name, and the path already typed stays.
    if (!arquivo.isEmpty()) EdArquivoBanco->DefineTexto(arquivo);
}

}  // namespace torvic
