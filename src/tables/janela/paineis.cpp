/*
 * Builds the floating panels that ask for something and then act on the open table. The simpler
 * ones are functions whose lambdas keep the pointers to their fields by copy, so they still work
 * after the function has returned. Cloning has a class, because its fields are reset at each
 * opening and shared by the lookup and the final step. Steps written after an Exige or a Recusa
 * count on the handler having ended there when the input was refused.
 */
#include "tables/janela/paineis.h"

#include "common/dialogs/f3.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "platform/quantos.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "reports/impressoras.h"
#include "tables/dados/rotinas.h"
#include "tables/dados/tabela.h"

namespace torvic {

// `tipos` comes by value because it is sorted here without regard to case. It needs at least one
// entry: row 0 is selected so that `siga` has a current item from the start.
TPainelFlutuante* PainelImprimir(TForm* form, QStringList tipos, std::function<void(const QString&)> imprime) {
    auto* painel = new TPainelFlutuante(form, "Imprimir");
    auto* lista = new QListWidget;
    lista->setObjectName("CbTipoListagem");
    tipos.sort(Qt::CaseInsensitive);
    lista->addItems(tipos);
    lista->setCurrentRow(0);
    // Five rows show at a time, so rows of 18 pixels give a height of 90. The measuring must
    // follow addItems, since an empty list has no row to measure.
    lista->setFixedHeight(lista->sizeHintForRow(0) * 5);
    lista->setMinimumWidth(lista->sizeHintForColumn(0) + 2 * Margem);
    painel->Monta({lista});
    // Double click, Enter and the Preview button share this handler and so print the same choice.
    const auto siga = [=] { imprime(lista->currentItem()->text()); };
    AoDuploClique(lista, siga);
    AoTeclar(lista, Qt::Key_Return, siga);
    painel->Rodape()->Adiciona("Impressora", "setup", EscolheImpressoraForm, "Escolher Impressora");
    painel->Rodape()->Adiciona("&Preview", "preview", siga, "Impressão em Tela");
    painel->Rodape()->AdicionaSaida("Sair");
    return painel;
}

// The button's handler keeps `envelopes` by reference, so the dataset must live as long as the
// panel.
TPainelFlutuante* PainelGerarNumeros(TForm* form, TDataset& envelopes) {
    auto* painel = new TPainelFlutuante(form, "Gerar Números");
    auto* numeroInicial = new TEdit({.Tamanho = 10});
    auto* numeroFinal = new TEdit({.Tamanho = 10});
    auto* memoNumeros = new TMemo({.Linhas = 5, .SomenteLeitura = true});
    painel->Monta(
        {Linha({{"Inicial", numeroInicial}, {"Final", numeroFinal}}), {"Números já Existentes", memoNumeros}});
    const auto gera = [=, &envelopes] {
        const qint64 inicial = TextoParaInteiro(numeroInicial->Texto());
        const qint64 final = TextoParaInteiro(numeroFinal->Texto());
        // The range needs two numbers or more: 10 to 20 passes, 5 to 5 stops here. 0 to 10 passes
        // this test and stops at the next one.
        Exige(inicial < final, ", o Número Final tem que ser maior que o Inicial !!!", numeroFinal);
        Exige(inicial > 0, ", o Número Inicial não pode ser igual a zero !!!", numeroInicial);
        {
            // The inner block ends the wait cursor before the message, which waits for the user.
            const TCursorEspera espera;
            memoNumeros->DefineTexto(GeraNumerosDeEnvelope(inicial, final).join('\n'));
            envelopes.Recarrega();
        }
        Mensagem({.Texto = ", Geração de Números concluída com sucesso !!!", .Cor = Cores::Verde});
        painel->Esconde();
    };
    painel->Rodape()->Adiciona("&Siga", "siga", gera, "Executar");
    painel->Rodape()->AdicionaSaida("Sair");
    return painel;
}

TPainelFlutuante* PainelImportarCsv(TForm* form) {
    auto* painel = new TPainelFlutuante(form, "Importar CSV");
    painel->Monta({{"Defina o nome do kit para importar", new TEdit}});
    painel->Rodape()->Adiciona("&Siga", "siga", {}, "executar importação")->setEnabled(false);
    painel->Rodape()->AdicionaSaida("Sair");
    return painel;
}

// F3 in the code field and the button run the same lookup, which fills both code and description.
// `gradeDosItens` is kept as the place to which the refusal of an empty kit leads.
TPainelClonarKit::TPainelClonarKit(TForm* form, TTabela& kits, QWidget* gradeDosItens)
    : TPainelFlutuante(form, "Clonar"),
      kits_(kits),
      gradeDosItens_(gradeDosItens),
      EdClonarEmpresa(EditFixo({})),
      EdClonarCodigo(EditFixo({})),
      EdClonarDescricao(EditFixo({})) {
    const auto pesquisa = [this] { BtClonePesquisaClick(); };
    AoTeclar(EdClonarCodigo, Qt::Key_F3, pesquisa);
    Monta({{"Empresa", EdClonarEmpresa},
           Linha({{"Código do produto que deve clonar todos os itens do kit", EdClonarCodigo},
                  Botao("Procurar", "busca", pesquisa, "Procurar o produto ( F3 )")}),
           {"Descrição do produto", EdClonarDescricao}});
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { BtSigaClonarClick(); }, "Executar");
    Rodape()->AdicionaSaida("Saída");
}

// Fixes the target company as that of the kit current at this moment; the grid may move later
// without changing it. Clearing the product keeps an earlier target from being used for another
// kit.
void TPainelClonarKit::Abre() {
    EdClonarEmpresa->DefineTexto(kits_.Dados["empresa"].Texto());
    EdClonarCodigo->Limpa();
    EdClonarDescricao->Limpa();
    Mostra(EdClonarCodigo);
}

// Compares with the kit that is current at the time of the call, hence the two calls: at the
// choice and again just before copying. Only the code counts, so the same code under another
// company is refused too.
void TPainelClonarKit::ExigeOutroProduto(const QString& codigo) const {
    Exige(!Iguais(codigo, kits_.Dados["codigoproduto"].Texto()),
          ", não é possivel clonar um produto para ele mesmo !!!", EdClonarCodigo);
}

void TPainelClonarKit::BtClonePesquisaClick() {
    // The same condition limits the lookup and the search for the description, so a product with
    // that code in another company cannot lend its name.
    const TSql daEmpresa{"empresa=?", EdClonarEmpresa->Texto()};
    const QString codigo =
        AjudaF3({.Titulo = "Relação de Produtos e Serviços",
                 .Tabela = "estoque",
                 .Colunas = {{"codigo", 20}, {"descricao", 60}, {"tipoproduto", 20}},
                 .Condicao = TSql("tipoproduto in ('Matéria Prima','Serviço','Produto')").E(daEmpresa)});
    if (codigo.isEmpty()) return;
    // Tested before the fields are filled, so a refused product leaves the earlier choice in
    // place.
    ExigeOutroProduto(codigo);
    EdClonarCodigo->DefineTexto(codigo);
    EdClonarDescricao->DefineTexto(PesquisaCampo("estoque", "codigo", codigo, "descricao", daEmpresa));
}

void TPainelClonarKit::BtSigaClonarClick() {
    TDataset& kit = kits_.Dados;
    // Pending edits of the items and of the kit are concluded before anything is read, so that the
    // query below and the copy work on what the user sees.
    kits_.Detalhe->Dados.ConcluiEdicao();
    kit.ConcluiEdicao();
    const TKit origem{kit["empresa"].Texto(), kit["codigoproduto"].Texto()};
    const TKit destino{EdClonarEmpresa->Texto(), EdClonarCodigo->Texto()};
    const QString nome = "[ " + kit["descricaovirtual"].Texto() + " ]";
    // Rows with an empty `codigo` do not count: a kit that has only such rows is refused as having
    // no items. The panel is hidden first because the refusal leads to the grid outside it.
    if (!Existe("kitprima", {"empresa=? and codigoproduto=? and codigo<>''", origem.Empresa, origem.Produto})) {
        Esconde();
        Recusa(", não existem itens relacionado a " + nome + " para clonar !!!", gradeDosItens_);
    }
    Exige(!destino.Produto.isEmpty(), ", defina primeiro o produto destino !!!", EdClonarCodigo);
    // The grid may have moved since the product was chosen.
    ExigeOutroProduto(destino.Produto);
    // An empty company is shown as "Todas". Answering no leaves the panel open with the product
    // still chosen, as it is hidden only afterwards.
    if (!Confirma(", deseja clonar " + nome + " para [ " + PrimeiroPreenchido({destino.Empresa, "Todas"}) + " ] ?")) {
        return;
    }
    Esconde();
    const qint64 itens = ClonaKit(origem, destino);
    // The reload comes after the copy so that the grid reads the rows anew.
    kit.Recarrega();
    Mensagem({.Texto = ", clonagem para o produto realizada com sucesso!!!\n" +
                       Quantos(itens, "item copiado.", "itens copiados."),
              .Cor = Cores::Verde});
}

}  // namespace torvic
