// One tab of the four contract models.

#include "reports/contrato.h"
#include "common/dialogs/f3.h"
#include "config/global/ganchos/ganchos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "platform/report/dados_banco.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/controles/editor_formatado.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

/// It shows the model as it stands on the screen, saved or not.
void PreviewContrato(TDataset& modelos, const QString& numero, TEdit* cliente, QWidget* clausulas) {
    modelos.Descarrega();
    // The checks go from the customer to the clauses, each naming the control at fault, and the
    // first that fails ends the preview before a sale is looked up.
    Exige(!cliente->Vazio(),
          ", defina o nome do cliente pra fazer o teste de impressão do contrato modelo " + numero + " !!!", cliente);
    Exige(Existe("cliente", {"fantasia=?", cliente->Texto()}), ", Conteúdo Inexistente [" + cliente->Texto() + "] !!!",
          cliente);
    Exige(!modelos["modelocontrato" + numero].Vazio(),
          ", defina primeiro as cláusulas do contrato modelo " + numero + " !!!", clausulas);

    // The customer's company is the default one, while the sale's company and number are taken
    // from the sale that was found.
    const TLinha venda = UltimaVendaDoCliente(cliente->Texto(), Variaveis.EmpresaPadrao);
    TPedidoFast pedido = PedidoDeContrato({.Modelo = numero.toInt(),
                                           .Clausulas = DadosDe(modelos),
                                           .Cliente = cliente->Texto(),
                                           .EmpresaDoCliente = Variaveis.EmpresaPadrao,
                                           .EmpresaDaVenda = venda["empresa"].Texto(),
                                           .Venda = venda["numero"].Texto()},
                                          DataServidor());
    // Only model 1 has a choice of header. Whatever is not "1", a blank included, replaces the
    // template chosen by `PedidoDeContrato`, so this must come after that call.
    if (numero == "1" && modelos["contrato1tipocabecalho"].Texto() != "1") pedido.Modelo = "contratocab2-17012017.fr3";
    pedido.ControleFoco = cliente;
    ImprimeFast(pedido);
}

/// The tabs of the first three models bear the names that these were given.
void NomeiaAbas(QWidget* painel, const TDataset& modelos) {
    // Climbs from the panel to the tab widget that holds it. The loop has no other end, so the
    // panel must already be inside a `QTabWidget`.
    QWidget* pai = painel;
    while (!qobject_cast<QTabWidget*>(pai)) pai = pai->parentWidget();
    // Tab 0 is taken to be model 1, tab 1 model 2 and tab 2 model 3, so these must stay the first
    // tabs, in that order.
    for (int i = 0; i < 3; ++i) {
        // Qt reads a single "&" in a tab's text as the mark of a shortcut key, so "A & B" is given
        // as "A && B".
        const QString nome = modelos[QString("contrato%1nome").arg(i + 1)].Texto().replace('&', "&&");
        // A model without a name leaves its tab's text as it was.
        if (!nome.isEmpty()) static_cast<QTabWidget*>(pai)->setTabText(i, "Contrato " + nome);
    }
}

}  // namespace

// `numero` completes the names of the columns and controls: "2" binds "contrato2nome",
// "logocontrato2" and "modelocontrato2".
QWidget* paineis::Contrato(TContextoAjustes& contexto, const QString& numero) {
    TDataset& modelos = contexto.Dados["configferrolimbado"];
    auto* nome = new TEdit(modelos, "contrato" + numero + "nome");
    auto* foto = new TImagem(modelos, "logocontrato" + numero);
    auto* clausulas = new TEditorFormatado(modelos, "modelocontrato" + numero);
    auto* cliente = new TEdit;
    nome->setObjectName("NomeContrato" + numero);
    foto->setObjectName("FotoContrato" + numero);
    clausulas->setObjectName("QrContrato" + numero);
    cliente->setObjectName("EdClienteContrato" + numero);
    ComboF3AoEntrar(cliente, {.Tabela = "cliente", .Coluna = "fantasia", .Proximo = nome});
    // While the panel is being built it has no tab widget above it, so the naming waits until the
    // edit is shown.
    AoMostrar(nome, [nome, &modelos] { NomeiaAbas(nome, modelos); });

    TItens topo{{"Nome do Contrato", nome}};
    // The header column exists for model 1 alone, in step with the test in `PreviewContrato`.
    if (numero == "1") {
        auto* cabecalho = new TCombo(modelos, "contrato1tipocabecalho", {.Itens = {"", "1", "2"}, .Largura = 12});
        NomeiaTopicos({{cabecalho, "ContratoTipoCabecalho"}});
        topo.emplace_back("Tipo Cabeçalho", cabecalho);
    }
    topo.push_back(Mola());
    foto->setFixedHeight(72);
    foto->setMinimumWidth(180);
    foto->setMaximumWidth(420);
    QLabel* instrucao =
        Nota("Click na imagem a esquerda e defina a figura em formato JPG para compor o topo do contrato Modelo " +
             numero + ". as Dimensões ( 20 x 2 cm ).");
    instrucao->setWordWrap(true);
    // `modelos` is captured by reference on purpose: under a plain `=` the lambda would try to
    // copy the dataset itself, and not see what is typed later. The controls are pointers, so
    // copying them is enough.
    const auto preview = [=, &modelos] { PreviewContrato(modelos, numero, cliente, clausulas); };
    // An empty image clears the field; like any other change on the page, it is made through the
    // bound control.
    QWidget* remover = Botao("Remover imagem", "limpar", [foto] { foto->DefineImagem({}); });
    return Coluna({Linha(topo),
                   {Linha({foto, Coluna({instrucao, BotaoDaImagem(foto, {756, 743}), Fila({remover})})}), 0},
                   BarraDeFormatacao(clausulas),
                   {"CLÁUSULA", clausulas, 1},
                   Linha({Botao("Fonte", "fonte", [=] { clausulas->EscolheFonte(); }),
                          Mola(),
                          {"Cliente para teste", cliente},
                          Botao("Preview", "preview", preview, "Previsualizar o Contrato")})});
}

}  // namespace torvic
