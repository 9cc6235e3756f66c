/*
 * Prints one of four contracts for a client. The dialog keeps only the client's recno, trade name
 * and company; on "Siga" it reads the client again, fetches the clauses of the chosen model and,
 * for the last model, finds the sale that was typed. These go in a TContrato to PedidoDeContrato,
 * which queries the remaining data and builds the request that ImprimeFast runs. The templates
 * name their data by position, so the order in which the sets are added is part of the contract
 * between code and template.
 */
#include "reports/contrato.h"

#include "common/chaves/direitos.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/documentos.h"
#include "core/conversao/datas.h"
#include "core/conversao/documentos.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "reports/empresa.h"
#include "reports/impressoras.h"

namespace torvic {
namespace {

// Indexed by the model's number less one, so the order here must follow the numbering of the
// settings.
constexpr const char* Modelos[] = {"contratocab1-20012023.fr3", "contrato2-20012023.fr3", "contrato3-17012017.fr3",
                                   "contrato4-17022017.fr3"};
constexpr int ModeloDeVenda = 4;

/// Those of the companies that the user may see, to the client of that name whom `empresa` registered.
TSql VendasAo(const QString& cliente, const QString& empresa) {
    TSql vendas = TSql{"cliente=?", cliente}.E(DeEmpresaVisivel());
    // An empty answer adds no condition, and the sales then depend on the name and the visible
    // companies alone.
    if (const auto suas = EmpresasDoHomonimo("cliente", "fantasia", cliente, empresa)) vendas.E(suas("empresa"));
    return vendas;
}

/// For an "order by": each company numbers its own sales, and of two with one number that of the company in use is
/// meant.
TSql DaEmpresaEmUso() {
    // True sorts above false, so "desc" brings the company in use to the front and keeps the
    // others as a fallback.
    return {"empresa=? desc", Variaveis.EmpresaPadrao};
}

/// Its items, its titles and its company.
TDbFrp DadosDaVenda(const TContrato& contrato) {
    // Without a sale the condition is a plain false. The queries still run and return their
    // columns without rows, so the template finds each set in its place.
    const TSql daEmpresa = contrato.Venda.isEmpty() ? TSql("false") : TSql{"empresa=?", contrato.EmpresaDaVenda};
    return {DadosDe(LeSql({"select * from vendadet where ? and numero=? order by recno", daEmpresa, contrato.Venda})),
            // What remained of a title that was paid in part is in that title's value.
            DadosDe(LeSql({"select * from recpag where coalesce(vinculo,'')<>'S' and ? order by datavencimento",
                           TSql{"? and ? and cliente=?", daEmpresa, CobradosPor(contrato.Venda), contrato.Cliente}.E(
                               Visiveis("recpag"))})),
            DadosDe(LeSql({"select * from empresa where descricao=?", contrato.EmpresaDaVenda}))};
}

}  // namespace

TPedidoFast PedidoDeContrato(const TContrato& contrato, TData hoje) {
    // Several clients may bear the name. The first row settles the company, the document label and
    // the e-mail below, so the "order by" decides who is meant.
    TResultado cliente =
        LeSql({"select * from cliente where ? order by ?", TSql{"fantasia=?", contrato.Cliente}.E(Legiveis("cliente")),
               FichasParaAEmpresa(contrato.EmpresaDoCliente)});
    // No mask left unfilled is printed, nor does it hide the next number.
    for (const char* numero : {"cgc", "cpf", "cep", "fonecomercial", "foneresidencial", "celular", "whatsapp"})
        cliente.FiltraColuna(cliente.IndiceDe(numero),
                             [](const TValor& valor) -> TValor { return PrimeiroNumero({valor.Texto()}); });
    // The clauses become Frx01 and the client Frx02. For a sale, the items, titles and company
    // follow as Frx03, Frx04 and Frx05; for the other models Frx03 is the letterhead.
    TDbFrp dados{contrato.Clausulas, DadosDe(cliente)};
    const QString empresa =
        contrato.Modelo == ModeloDeVenda ? contrato.EmpresaDaVenda : cliente.Primeira()["empresa"].Texto();
    const TDadosEmpresa contratada = TimbreDaEmpresa(empresa);
    if (contrato.Modelo == ModeloDeVenda) {
        std::ranges::move(DadosDaVenda(contrato), std::back_inserter(dados));
    } else {
        dados.push_back(contratada.ParaModelo());
    }
    // Model 1 takes entry 0 and model 4 entry 3; a number outside 1 to 4 would read beyond the
    // array.
    return {.Modelo = Modelos[contrato.Modelo - 1],
            .TituloPrincipal = contratada.Nome,
            .TituloSecundario = contratada.Cidade + ", " + DataPorExtenso(hoje),
            .TituloTerciario = cliente.Primeira()["cgc"].Vazio() ? "CPF" : "CGC",
            .Nome = "Contrato " + contrato.Cliente,
            .Dados = dados,
            .Saida = {.EmailPendente = cliente.Primeira()["email"].Texto().trimmed(),
                      .AssociadoPendente = contrato.Cliente}};
}

TLinha UltimaVendaDoCliente(const QString& cliente, const QString& empresa) {
    // The number comes first and the company in use only breaks a tie: with sale 7 there and sale
    // 9 in another visible company, 9 is taken.
    return LeSql({"select empresa,numero from venda where ? order by numero desc,? limit 1", VendasAo(cliente, empresa),
                  DaEmpresaEmUso()})
        .Primeira();
}

void TTorvicContrato::AtivarContrato(qint64 recno) {
    if (!TemDireito("AeiImprimirCliente", true)) return;
    // The window is a temporary and lives until Executa returns.
    TTorvicContrato(recno).Executa();
}

TTorvicContrato::TTorvicContrato(qint64 recno)
    : TForm("Impressão de Contrato", "TorvicContrato"),
      CbTipoListagem(new QListWidget),
      DocumentoNumero(new TEdit({.Maiusculas = true, .Dica = "Último documento"})),
      recno_(recno) {
    // Comes before the controls, because the note below shows `fantasia_`.
    LeCliente();
    const TLinha nomes =
        LeSql("select contrato1nome,contrato2nome,contrato3nome,contrato4nome from configferrolimbado limit 1")
            .Primeira();
    // Column i of the query names model i + 1, so the select must list the names in the order of
    // `Modelos`. Column 0 gives " 1 - " and then contrato1nome.
    for (int i = 0; i < std::ssize(Modelos); ++i) {
        CbTipoListagem->addItem(QString(" %1 - ").arg(i + 1) +
                                PrimeiroPreenchido({nomes[i].Texto(), " configure nome"}));
    }
    // Set before the signal is connected, so nothing is looked up yet. Row 0 is not the sale
    // model, which agrees with the document field starting hidden.
    CbTipoListagem->setCurrentRow(0);
    CbTipoListagem->setMaximumHeight(130);
    Monta({Faixa("Escolha o Contrato"), Nota(fantasia_), CbTipoListagem, {"Documento ", DocumentoNumero}});
    DocumentoNumero->hide();
    DefineTamanho(380, 290);

    const auto siga = [this] { BtSigaClick(); };
    Rodape()->Adiciona("Se&tup", "setup", EscolheImpressoraForm, "Escolher Impressora");
    Rodape()->Adiciona("&Siga", "siga", siga, "Executar");
    Rodape()->AdicionaSaida();
    AoTeclar(DocumentoNumero, Qt::Key_Return, siga);
    // For a sale, Return leads first to the document, and only a second Return there prints.
    AoTeclar(CbTipoListagem, Qt::Key_Return, [=, this] { Modelo() == ModeloDeVenda ? Foco(DocumentoNumero) : siga(); });
    connect(CbTipoListagem, &QListWidget::currentRowChanged, this,
            [this] { Protege([this] { CbTipoListagemClick(); }); });
}

// Reads by recno, which stays the same when the client is renamed. The check comes before the
// assignments, so a row that is gone does not blank the two members.
void TTorvicContrato::LeCliente() {
    const TResultado cliente = LeSql({"select fantasia,empresa from cliente where recno=?", recno_});
    Exige(!cliente.Vazio(), ", Registro não encontrado !!!");
    fantasia_ = cliente.Valor().Texto();
    empresa_ = cliente.Primeira()["empresa"].Texto();
}

// Row 0 is model 1, and row 3 is ModeloDeVenda.
int TTorvicContrato::Modelo() const {
    return CbTipoListagem->currentRow() + 1;
}

void TTorvicContrato::CbTipoListagemClick() {
    DocumentoNumero->setVisible(Modelo() == ModeloDeVenda);
    // Only a proposal that the user may overwrite. Coming back to this row replaces whatever was
    // typed with the latest sale.
    if (Modelo() == ModeloDeVenda)
        DocumentoNumero->DefineTexto(UltimaVendaDoCliente(fantasia_, empresa_)["numero"].Texto());
}

void TTorvicContrato::BtSigaClick() {
    // The client may have been renamed elsewhere since the window opened.
    LeCliente();
    const QString numero = QString::number(Modelo());
    // The number selects the columns: model 2 reads modelocontrato2 and logocontrato2. They go in
    // through Identificadores because SQL takes a bound value only where a value may stand, not as
    // a column name.
    const TResultado modelo = LeSql({"select ?,contrato1tipocabecalho from configferrolimbado limit 1",
                                     Identificadores({"modelocontrato" + numero, "logocontrato" + numero})});
    TContrato contrato{Modelo(), DadosDe(modelo), fantasia_, empresa_};
    if (Modelo() == ModeloDeVenda) {
        EscolheVenda(contrato);
    } else {
        // Valor is the first column, the clauses. A sale contract goes through EscolheVenda
        // instead and is not held to this check.
        Exige(!modelo.Valor().Vazio(),
              ", defina primeiro as cláusulas do contrato modelo " + numero + " na configuração !!!", CbTipoListagem);
    }
    TPedidoFast pedido = PedidoDeContrato(contrato, DataServidor());
    pedido.ControleFoco = CbTipoListagem;
    ImprimeFast(pedido);
}

void TTorvicContrato::EscolheVenda(TContrato& contrato) {
    const QString numero = DocumentoNumero->Texto().trimmed();
    Exige(!numero.isEmpty(), ", necessário preencher campo documento !!!", DocumentoNumero);
    // The conditions are those that proposed the number, so a typed number of another client's
    // sale finds nothing. If two companies used the number, the "order by" prefers the one in use.
    const TResultado venda = LeSql({"select empresa,numero from venda where numero=? and ? order by ? limit 1", numero,
                                    VendasAo(fantasia_, empresa_), DaEmpresaEmUso()});
    if (venda.Vazio()) {
        Mensagem({.Texto = ", documento não encontrado em movimentação de estoque  !!!", .Registrar = true});
        FocoEAborta(DocumentoNumero);
    }
    // Company and number both come from the row found, since a number alone does not identify a
    // sale.
    contrato.EmpresaDaVenda = venda.Primeira()["empresa"].Texto();
    contrato.Venda = venda.Primeira()["numero"].Texto();
    DocumentoNumero->DefineTexto(contrato.Venda);
}

}  // namespace torvic
