/*
 * Opens the right window for a table name, a catalogue entry or a link to a document. EditarTabela
 * is the common end of the catalogue routes: it picks the variant, settles whether the editor is
 * modal and either waits for it or leaves it open. AbrirTabelaPorNome first turns the name into an
 * action, then checks the user's right and runs it. AbrirDocumentoVinculado chooses by document
 * type between financial titles, a small window for movements and a catalogue editor.
 */
#include "tables/abertura.h"

#include <QApplication>
#include <QWindow>

#include "common/chaves/direitos.h"
#include "common/titulos/tipo.h"
#include "core/conversao/numeros.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "platform/widgets/controles/edit.h"
#include "tables/catalogo/catalogo.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

/// What opens the table of that name; empty for an unknown name.
TAcao AberturaDe(const TAberturaTabela& pedido) {
    const QString nome = pedido.Tabela.toLower();
    // These registries get the default company, while a catalogue table further down gets the one
    // in the request.
    const TAberturaCadastro cadastro{pedido.Posicao, Variaveis.EmpresaPadrao};
    if (nome == "cliente") return [cadastro] { Navegacao.EditarCliente(cadastro); };
    if (nome == "fornec") return [cadastro] { Navegacao.EditarFornecedor(cadastro); };
    if (nome == "clipot") {
        TAberturaCadastro potencial(pedido.Posicao);
        potencial.Modal = true;
        return [potencial] { Navegacao.EditarClientePotencial(potencial); };
    }
    if (nome == "dentista") return Navegacao.EditarDentista;
    const TEntradaTabela* entrada = CatalogoTabelas().EntradaPorNome(nome);
    if (!entrada) return {};
    // Copies the request, so the action does not depend on the caller's object. The entry pointer
    // stays good because the catalogue is a static object. EditarTabela may still overrule Modal
    // by the entry's own mode.
    return [=] {
        EditarTabela({.Metodo = entrada->Metodo,
                      .Modal = true,
                      .Argumento = pedido.Extra,
                      .Posicao = pedido.Posicao,
                      .Empresa = pedido.Empresa});
    };
}

void AvisaDoDocumento(const QString& texto) {
    Mensagem({.Texto = texto, .Titulo = "Atenção  !!!"});
}

void AvisaQueNaoExiste() {
    AvisaDoDocumento(", Registro não encontrado !!!");
}

// Looks among the current titles first and opens the one found with its own type as the only type
// listed. The history table is asked only to choose between the two messages.
void AbreTitulo(qint64 recno, QWidget* chamador) {
    if (const auto titulo = PesquisaCampo({"recpag", {{"recno", recno}}, {"tipo"}})) {
        const TTipoTitulo tipo = TipoDoCodigo(titulo["tipo"].Texto());
        Navegacao.AbrirContas({.Registro = recno, .Tipos = {tipo}, .TipoSelecionado = tipo, .FormChamador = chamador});
    } else if (PesquisaCampo({"hstconta", {{"recno", recno}}, {"recno"}})) {
        AvisaDoDocumento(", este registro está no Arquivo de Histórico e não pode ser Alterado !!!");
    } else {
        AvisaQueNaoExiste();
    }
}

void AbreTitulosDoPerfil(const TAberturaDocumento& pedido) {
    using enum TTipoTitulo;
    // Built once and shared by later calls, so the request's values go into a copy. Tipos is what
    // the list may show and TipoSelecionado where it starts: APagar and ComissoesAPagar list the
    // same two types but start on different ones.
    static const QMap<TPerfilContas, TAberturaContas> perfis{
        {TPerfilContas::APagar, {.Tipos = {Pagar, ComissaoPagar}, .TipoSelecionado = Pagar}},
        {TPerfilContas::Pagas, {.Tipos = {Pago, ComissaoPaga}, .TipoSelecionado = Pago, .PeriodoRealizado = true}},
        {TPerfilContas::ComissoesAPagar, {.Tipos = {Pagar, ComissaoPagar}, .TipoSelecionado = ComissaoPagar}},
        {TPerfilContas::ComissoesPagas,
         {.Tipos = {Pago, ComissaoPaga}, .TipoSelecionado = ComissaoPaga, .PeriodoRealizado = true}},
        {TPerfilContas::Despesas,
         {.Tipos = {Pagar, Pago, ComissaoPaga, ComissaoPagar}, .TipoSelecionado = Pago, .PeriodoRealizado = true}},
        {TPerfilContas::Receitas, {.Tipos = {Receber, Recebido}, .TipoSelecionado = Receber}},
        {TPerfilContas::AReceber, {.Tipos = {Receber}, .TipoSelecionado = Receber}},
        {TPerfilContas::Recebidas, {.Tipos = {Recebido}, .TipoSelecionado = Recebido, .PeriodoRealizado = true}}};
    // Nenhum has no row in the map, so a financial link with neither a record number nor a profile
    // opens nothing.
    if (!perfis.contains(pedido.Perfil)) return;
    TAberturaContas contas = perfis[pedido.Perfil];
    contas.CentroResultado = pedido.Documento;
    contas.DataInicial = pedido.DataInicial;
    contas.DataFinal = pedido.DataFinal;
    contas.Empresas = pedido.Empresas;
    contas.FormChamador = pedido.FormChamador;
    Navegacao.AbrirContas(contas);
}

/// This edition keeps no stock, so the window only says which document it is.
class TDocumentoDeEstoque : public TForm {
public:
    TDocumentoDeEstoque(const QString& tipo, qint64 recno, const QString& numero) : TForm(tipo, "EstoqueSaida") {
        Monta({Linha({{"Registro", EditFixo(QString::number(recno))}, {"Número", EditFixo(numero)}})});
        Rodape()->Adiciona("Saída", "saida", [this] { close(); });
    }
};

void AbreMovimento(const QString& tabela, const TAberturaDocumento& pedido) {
    const qint64 recno = TextoParaInteiro(pedido.Documento);
    const auto movimento = PesquisaCampo({tabela, {{"recno", recno}}, {"numero"}});
    if (!movimento) return AvisaQueNaoExiste();
    // The window is a temporary, so Executa has to last until it is closed; merely showing it
    // would destroy it at the end of this statement.
    TDocumentoDeEstoque(pedido.Tipo, recno, movimento["numero"].Texto()).Executa();
}

/// Otherwise a click on the maximised menu would hide a small editor, with its unsaved row, behind it.
void MantemAcimaDaJanelaAtiva(QWidget& editor) {
    const QWidget* ativa = QApplication::activeWindow();
    if (!ativa || editor.isMaximized()) return;
    // The window manager is told the owner of dialogs only.
    editor.setWindowFlag(Qt::Dialog);
    editor.winId();  // makes the native window
    // windowHandle is null until winId has made the native window. All this has to happen before
    // the editor is shown, since changing window flags hides a visible widget.
    editor.windowHandle()->setTransientParent(ativa->windowHandle());
}

}  // namespace

void EditarTabela(const TAberturaEntrada& pedido) {
    const TCatalogoTabelas& catalogo = CatalogoTabelas();
    // Entrada throws for an unknown method, whereas a missing variant, or one without a table,
    // ends quietly at the next line.
    const TEntradaTabela* variante = catalogo.Variante(catalogo.Entrada(pedido.Metodo).Metodo, pedido.Argumento);
    if (!variante || variante->Ficha.isEmpty()) return;
    const TEntradaTabela& entrada = *variante;
    TAberturaEntrada abertura = pedido;
    // The entry's mode beats the request: only DoChamador keeps the Modal that was asked for.
    if (entrada.Modo != TEntradaTabela::TModo::DoChamador)
        abertura.Modal = entrada.Modo == TEntradaTabela::TModo::Modal;
    std::unique_ptr<TTabelasAdmin> editor;
    {
        // The inner block ends the wait cursor before the editor runs; otherwise it would last as
        // long as a modal window.
        const TCursorEspera espera;
        editor = std::make_unique<TTabelasAdmin>(entrada, abertura);
    }
    if (abertura.Modal) return void(editor->Executa());
    MantemAcimaDaJanelaAtiva(*editor);
    // Ownership is released because the window outlives this function; left in the unique_ptr, the
    // editor would be deleted on return. A modal one is finished by then and is deleted that way.
    editor.release()->Mostra();
}

void AbrirTabelaPorNome(const TAberturaTabela& pedido) {
    // The control may be destroyed while the editor is open; the QPointer then turns null and the
    // focus is left alone.
    const QPointer<QWidget> controle = pedido.Controle;
    const TAcao abre = AberturaDe(pedido);
    // An unknown name gives an empty action, so it brings no message about rights, and the focus
    // still goes back to the control.
    if (abre && !pedido.Direito.isEmpty() && !TemDireito(pedido.Direito)) {
        Mensagem({.Texto = ", você não tem direito a ver essa tabela, fale com seu SUPERVISOR !!!",
                  .ControleFoco = controle});
        return;
    }
    if (abre) abre();
    if (controle) Foco(controle);
}

void AbrirDocumentoVinculado(const TAberturaDocumento& pedido) {
    // First, so that it does not cover a window that is not waited for.
    if (pedido.FormChamador) pedido.FormChamador->setWindowState(Qt::WindowMaximized);
    const qint64 recno = TextoParaInteiro(pedido.Documento);
    if (pedido.Tipo == "Financeiro") {
        // With a profile, Documento names a result centre and not a title. Testing both keeps
        // centre 12 from being opened as title 12.
        const bool umTitulo = recno != 0 && pedido.Perfil == TPerfilContas::Nenhum;
        umTitulo ? AbreTitulo(recno, pedido.FormChamador) : AbreTitulosDoPerfil(pedido);
    } else if (pedido.Tipo == "Movimento") {
        AbreMovimento("venda", pedido);
    } else if (pedido.Tipo == "Orçamento" || pedido.Tipo == "Ordem de Serviço") {
        AbreMovimento("os", pedido);
    } else if (const TEntradaTabela* entrada = CatalogoTabelas().EntradaDoDocumento(pedido.Tipo)) {
        // A number of 0 stands for no record, so it gets the message rather than an editor without
        // a target.
        recno != 0 ? EditarTabela({.Metodo = entrada->Metodo, .Modal = true, .Registro = recno}) : AvisaQueNaoExiste();
    }
}

}  // namespace torvic
