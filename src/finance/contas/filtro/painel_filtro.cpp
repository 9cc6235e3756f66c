/*
 * Builds the controls of the filter panel from the table of EntradasDoFiltro and reads them back
 * as a TFiltroContas. CriaEntradas pairs each row that has a field with a control, and the other
 * methods find the control by that field. Controls must exist before they are drawn, filled or
 * fixed, and the constructor keeps that order. An opener may tie the panel to a record, a centre
 * or a period through Fixa. The state this leaves decides which closed companies stay listed, what
 * LimpaCampos spares and whether Le asks for the exact centre.
 */
#include "finance/contas/filtro/painel_filtro.h"

#include "common/chaves/interruptores.h"
#include "common/dialogs/calendario.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/tabelas/listas.h"
#include "core/checagens.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "platform/quantia.h"
#include "platform/texto.h"
#include "platform/widgets/controles/marca_todos.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

using F = TFiltroContas;
using TGenero = TEntradaDoFiltro::TGenero;

// The kind fixes the class of the control, and other methods count on it in a static_cast:
// Principal must stay a Lista to be a TCombo, and Cliente and Registro must stay texts. Check
// those casts before changing the kind of a row.
QWidget* CriaControle(TGenero genero) {
    switch (genero) {
        case TGenero::Lista: return new TCombo;
        case TGenero::Data: return new TEditData;
        case TGenero::DataHora: return new TEditData(TFormatoData::DataHora);
        case TGenero::Valor: return new TEditNumero;
        default: return new TEdit({.Maiusculas = genero == TGenero::Maiusculas});
    }
}

// A blank date passes, as it sets no limit.
void ExigeData(TEditData* edit, TGenero genero, const QString& nome) {
    if (edit->Vazio() || edit->Valida()) return;
    (genero == TGenero::Data ? ValidaData : ValidaDataHora)(edit->Texto(), nome, edit);
    // LeEntrada reads the date right after this call, so an invalid one must not get past here,
    // whatever the validator above has done.
    FocoEAborta(edit);
}

QString LeEntrada(const TEntradaDoFiltro& entrada, QWidget* controle) {
    const QString texto = TextoDoControle(controle);
    // A hidden control counts as blank, so what was left in it does not filter unseen. isHidden
    // tells of the control's own hiding, so the inputs are still read when only the panel around
    // them is closed.
    if (texto.trimmed().isEmpty() || controle->isHidden()) return {};
    if (auto* data = dynamic_cast<TEditData*>(controle)) {
        ExigeData(data, entrada.Genero, entrada.NomeNaRecusa);
        // Goes out as text again, which ValorDe turns back into a date when the condition is
        // composed.
        return entrada.Genero == TGenero::Data ? Texto(data->Data())
                                               : FormataData("dd/mm/yyyy hh:nn", data->DataHora());
    }
    if (entrada.Genero != TGenero::Valor) return texto;
    const auto valor = LeQuantia(texto);
    Exige(valor.has_value(),
          TextoDeValorIncorreto(entrada.Membro == &F::MenorValor ? ", o menor Valor" : ", o maior Valor"), controle);
    // The amount is rewritten in one form, and PorValor uses that text both for the limit and for
    // the description.
    return ParaQt(valor->Brasileiro());
}

/// What the filter names stays on offer after it has left its table, or the filter would change unasked.
QStringList ComOsEscolhidos(QStringList itens, const QStringList& escolhidos) {
    // Chosen names that the table lacks end up last: A and B on offer, with B and C chosen, give
    // A, B, C.
    itens += escolhidos;
    itens.removeDuplicates();
    return itens;
}

}  // namespace

TPainelFiltro::TPainelFiltro(TForm* form, const TAberturaContas& abertura, const TAcoes& acoes)
    : TPainelFlutuante(form, "Filtrar Eventos"),
      CbTipoEspecial(
          new TListaMarcavel({Especial::Normal, Especial::Distribuidor, Especial::Distribuido, Especial::SemAnexo,
                              Especial::SemLote, Especial::ComLote, Especial::ConciliadoSim, Especial::ConciliadoNao,
                              Especial::ChequeEmBranco, Especial::ChequePreenchido, Especial::PagoMenor})),
      CkFirst50(new TCheck("Mostrar 50 Registro", ConfigLocal("financeirorecarrega50"))),
      CbEmpresa(new TListaMarcavel(Variaveis.EmpresaVisivel, true)),
      CbFormaPag(new TListaMarcavel),
      CbContaBancaria(new TListaMarcavel),
      CkChequeBranco(new TCheck("Número do cheque em branco")),
      CkRazao(new TCheck("Cliente Razão Social")),
      CkSentido(new TCheck("Ordem Decrescente")),
      FtCodigoCliente(new TEdit) {
    Exclusivo = true;
    CriaEntradas();
    Desenha();
    PreencheListas();
    // Normal and Distribuido alone leave out the titles that were split. Fixa, further down, adds
    // Distribuidor unless the panel was opened for a centre or a period.
    CbTipoEspecial->Marca(Especial::Normal);
    CbTipoEspecial->Marca(Especial::Distribuido);
    Fixa(abertura);

    // The code is no entry of the table and filters only through the name that it brings. Text set
    // by the program does not raise textEdited, so bringing the name does not clear the code by
    // the connection below.
    AoSair(FtCodigoCliente, [this] { TrazCliente(); });
    // Left behind, it would take the place of the name that is typed now.
    Conecta(static_cast<TEdit*>(Controle(&F::Cliente)), &QLineEdit::textEdited, [this] { FtCodigoCliente->Limpa(); });
    Rodape()->Adiciona("&Filtrar", "siga", acoes.Filtrar);
    Rodape()->Adiciona(
        "&Limpar", "limpar", [this] { LimpaCampos(); }, "Limpar os campos");
    Rodape()->Adiciona("&Cancelar", "cancelar", acoes.Cancelar, "Cancelar o filtro");
    BtPreview = Rodape()->Adiciona("Previe&w", "preview", acoes.Preview, "Visualiza Impressão (Alt + W)");
    BtImprime = Rodape()->Adiciona("&Imprimir", "imprimir", acoes.Imprimir, "Enviar para Impressora (Alt + I)");
    Rodape()->AdicionaSaida();
}

void TPainelFiltro::CriaEntradas() {
    for (const TEntradaDoFiltro& entrada : EntradasDoFiltro()) {
        // A row that is only a hook has nothing to show.
        if (!entrada.Membro) continue;
        QWidget* controle = CriaControle(entrada.Genero);
        controle->setObjectName(entrada.Nome);
        entradas_.emplace_back(&entrada, controle);
        if (auto* data = dynamic_cast<TEditData*>(controle)) {
            // On leaving the field the message says just "a Data"; LeEntrada checks again with the
            // input's own name. The row is captured by reference, which holds because the table is
            // static.
            AoSair(data, [data, &entrada] { ExigeData(data, entrada.Genero, "a Data"); });
        }
    }
    const auto data = [this](TMembro membro) { return static_cast<TEditData*>(Controle(membro)); };
    // The periods are tied after the loop, since each needs both of its controls.
    ContaDiasInteiros(data(&F::InicioAtualizado), data(&F::FimAtualizado), TDias::Passados);
    data(&F::InicioPrevisto)->ComecaPeriodoAte(data(&F::FimPrevisto));
    data(&F::InicioRealizado)->ComecaPeriodoAte(data(&F::FimRealizado), TDias::Passados);
    data(&F::InicioEmissao)->ComecaPeriodoAte(data(&F::FimEmissao), TDias::Passados);
}

// The result of the search is used without a test, so the field must belong to a row of the table.
// For any other the iterator would be the end, which must not be read.
QWidget* TPainelFiltro::Controle(TMembro membro) const {
    return std::ranges::find(entradas_, membro, [](const auto& par) { return par.first->Membro; })->second;
}

TItem TPainelFiltro::Item(TMembro membro) const {
    return {std::ranges::find(EntradasDoFiltro(), membro, &TEntradaDoFiltro::Membro)->Rotulo, Controle(membro)};
}

void TPainelFiltro::Desenha() {
    const auto faixa = [this](const QString& titulo, TMembro inicio, TMembro fim) {
        return Grupo(titulo, {Linha({Item(inicio), Item(fim)})});
    };
    // A new row in the table gets its control from CriaEntradas, but a place on the panel only
    // once it is named here.
    Monta({
        Colunas(6, {Item(&F::Documento),
                    {"Código do Cliente", FtCodigoCliente},
                    Item(&F::Cliente),
                    Item(&F::Cheque),
                    Item(&F::NotaFiscal),
                    Item(&F::Historico),
                    Item(&F::Principal),
                    Item(&F::Secundario),
                    Item(&F::Conta),
                    Item(&F::Lote),
                    Item(&F::DocAuxiliar),
                    Item(&F::Registro),
                    Item(&F::Operador),
                    Item(&F::OperadorVenda),
                    Item(&F::VendedorVenda),
                    Item(&F::VendedorCliente),
                    Item(&F::Indicacao),
                    Item(&F::Atividade)}),
        Colunas(3, {faixa("Vencimento", &F::InicioPrevisto, &F::FimPrevisto),
                    faixa("Pagamento", &F::InicioRealizado, &F::FimRealizado),
                    faixa("Emissão", &F::InicioEmissao, &F::FimEmissao),
                    faixa("Faixa de " + Variaveis.MoedaSimbolo, &F::MenorValor, &F::MaiorValor),
                    faixa("Atualizado", &F::InicioAtualizado, &F::FimAtualizado),
                    Coluna({CkRazao, CkChequeBranco, CkFirst50, CkSentido})}),
        Colunas(4, {ComMarcaTodos("Empresa", CbEmpresa),
                    ComMarcaTodos("Forma de Pagamento", CbFormaPag),
                    ComMarcaTodos("Conta bancária", CbContaBancaria),
                    {"Tipo Especial", CbTipoEspecial}}),
    });
    for (QWidget* lista : {CbEmpresa, CbFormaPag, CbContaBancaria, CbTipoEspecial}) lista->setFixedHeight(130);
}

// Runs in the constructor and at each opening, so it must keep what the user has already chosen.
void TPainelFiltro::PreencheListas() {
    const auto preenche = [this](TMembro membro, const QStringList& itens) {
        auto* combo = static_cast<TCombo*>(Controle(membro));
        // The blank item in front lets the user choose none, and the combo's present text is kept
        // among the items.
        combo->DefineItens(ComOsEscolhidos(QStringList{""} + itens, {combo->Texto()}));
    };
    const auto preencheLista = [](TListaMarcavel* lista, const QStringList& itens) {
        // The marks are read before the items are replaced and put back afterwards.
        const QStringList marcados = lista->Marcados();
        lista->DefineItens(ComOsEscolhidos(itens, marcados));
        for (const QString& item : marcados) lista->Marca(item);
    };
    // Called for its effect of renewing the list of companies; the marks it returns are not needed
    // here.
    Empresas();
    const QStringList contas = ValoresDaColuna({"conta", "clienteconta", "coalesce(ativa,'')<>'N'"});
    QStringList vendedores = ValoresDaColuna({"revenda", "nome", "demissao is null and direitosenha is not null"}) +
                             ValoresDaColuna({"vendedor", "nome", "demissao='' or demissao is null"});
    // A seller found in both tables is offered once.
    vendedores.removeDuplicates();

    preencheLista(CbFormaPag, ValoresDaColuna({"formapag", "descricao", "coalesce(ativo,'')<>'N'"}));
    preencheLista(CbContaBancaria, contas);
    preenche(&F::Conta, contas);
    preenche(&F::VendedorVenda, vendedores);
    preenche(&F::VendedorCliente, vendedores);
    preenche(&F::Atividade, ValoresDaColuna({"atividad", "atividade"}));
    preenche(&F::Principal, ValoresDaColuna({"ccustop", "descricao"}));
    preenche(&F::Secundario, ValoresDaColuna({"ccustos", "descricao"}));
}

QStringList TPainelFiltro::Empresas() {
    // The closed companies that Fixa let in are added each time, or this renewal would drop them
    // from the list.
    CbEmpresa->TrocaItens(Variaveis.EmpresaVisivel + fechadas_, NomeAtualDaEmpresa);
    return CbEmpresa->Marcados();
}

// Compares without renewing anything. The order counts too, so the list must be built here just as
// in Empresas.
bool TPainelFiltro::MudaramEmpresas() const {
    return CbEmpresa->Itens() != Variaveis.EmpresaVisivel + fechadas_;
}

void TPainelFiltro::Fixa(const TAberturaContas& abertura) {
    centroFixo_ = abertura.CentroResultado;
    // A record, a centre or either date is enough to fix the panel.
    fixo_ = abertura.Registro != 0 || !centroFixo_.isEmpty() || !abertura.DataInicial.Vazia() ||
            !abertura.DataFinal.Vazia();
    // A centre "X" without a record makes this true; record 57 makes it false, even with a centre.
    // A period alone also counts, and its blank centre then stands for the titles without one. Le
    // asks for the exact centre only while the field still holds the opener's.
    deUmCentro_ = fixo_ && abertura.Registro == 0;
    if (!deUmCentro_) CbTipoEspecial->Marca(Especial::Distribuidor);
    if (!fixo_) return;
    // An opener that names no companies leaves the marks as they are.
    if (!abertura.Empresas.isEmpty()) CbEmpresa->MarcaTodos(false);
    // The opener's figure may have titles of companies that are no longer at work.
    for (const QString& empresa : abertura.Empresas) {
        if (FiltrarEmpresa(empresa) || EmpresaOculta(empresa)) continue;
        // Remembered so that Empresas and MudaramEmpresas go on counting it as part of the list.
        fechadas_ << empresa;
        CbEmpresa->Adiciona(empresa);
    }
    for (const QString& empresa : abertura.Empresas) CbEmpresa->Marca(empresa);
    const bool realizado = abertura.PeriodoRealizado;
    // Titles may bear a centre that its table no longer has.
    auto* centros = static_cast<TCombo*>(Controle(&F::Principal));
    // The centre is put among the items before it is set as the text just below.
    if (centros->findText(centroFixo_) < 0) centros->addItem(centroFixo_);
    DefineTextoDoControle(centros, centroFixo_);
    // The opener's period goes to the payment dates or to the due dates, never to both.
    DefineTextoDoControle(Controle(realizado ? &F::InicioRealizado : &F::InicioPrevisto), Texto(abertura.DataInicial));
    DefineTextoDoControle(Controle(realizado ? &F::FimRealizado : &F::FimPrevisto), Texto(abertura.DataFinal));
    auto* registro = static_cast<TEdit*>(Controle(&F::Registro));
    // Locked in any fixed panel, even when no record was given.
    registro->DefineSomenteLeitura(true);
    if (abertura.Registro != 0) registro->DefineTexto(QString::number(abertura.Registro));
}

// Looks only among the clients that the user may see. Le takes a name that is still blank after
// this as a code that no client has.
void TPainelFiltro::TrazCliente() {
    if (FtCodigoCliente->Vazio()) return;
    const TResultado cliente =
        Localiza({"cliente", {{"codigo", FtCodigoCliente->Texto()}}, {"fantasia"}, Visiveis("cliente")});
    DefineTextoDoControle(Controle(&F::Cliente), cliente.Valor().Texto());
}

void TPainelFiltro::Abre() {
    // Tables may have changed since the last opening, so the lists are renewed before they are
    // seen.
    PreencheListas();
    Mostra(Controle(&F::Documento));
}

void TPainelFiltro::MostraAtividade(bool mostra) {
    // Hiding also takes the activity out of the filter, as LeEntrada reads a hidden control as
    // blank. Its text remains, and counts again once it is shown.
    Controle(&F::Atividade)->setVisible(mostra);
}

void TPainelFiltro::MostraImpressao(bool mostra) {
    for (QWidget* botao : {BtPreview, BtImprime}) botao->setVisible(mostra);
}

TFiltroContas TPainelFiltro::Le() {
    TrazCliente();  // a shortcut leaves the focus in the code being typed
    // Whoever left the panel by Esc could not see what is wrong.
    Exige(!Aberto() || FtCodigoCliente->Vazio() || !TextoDoControle(Controle(&F::Cliente)).isEmpty(),
          ", nenhum cliente tem o código [" + FtCodigoCliente->Texto() + "] !!!", FtCodigoCliente);
    // Empresas renews its list before it gives the marks, so the filter does not rest on an
    // outdated one.
    TFiltroContas filtro{
        .Empresas = Empresas(),
        .Formas = CbFormaPag->Marcados(),
        .Contas = CbContaBancaria->Marcados(),
        .Especiais = CbTipoEspecial->Marcados(),
        .ChequeBranco = CkChequeBranco->Marcado(),
        .PorRazao = CkRazao->Marcado(),
        .Primeiros50 = CkFirst50->Marcado(),
        .Decrescente = CkSentido->Marcado(),
    };
    // Each text goes to its field through the member pointer of its row, so a new row is read
    // without a change here.
    for (const auto& [entrada, controle] : entradas_) filtro.*entrada->Membro = LeEntrada(*entrada, controle);
    // The titles behind a figure must be no others than those that it adds.
    filtro.PrincipalExato = deUmCentro_ && Iguais(filtro.Principal, centroFixo_);
    return filtro;
}

// Clears the entries, but leaves the check boxes and the lists of forms, accounts and special
// kinds as they are.
void TPainelFiltro::LimpaCampos() {
    std::vector<TMembro> mantidos{&F::InicioEmissao, &F::FimEmissao};
    if (fixo_) {
        // What the opener fixed must survive, and so the companies are not touched in this case
        // either.
        mantidos.insert(mantidos.end(),
                        {&F::Registro, &F::InicioPrevisto, &F::FimPrevisto, &F::InicioRealizado, &F::FimRealizado});
    } else {
        CbEmpresa->MarcaTodos();
    }
    for (const auto& [entrada, controle] : entradas_) {
        if (std::ranges::count(mantidos, entrada->Membro) == 0) DefineTextoDoControle(controle, {});
    }
    // Must follow the loop, which has just blanked the centre. Without an opener's centre this
    // leaves it blank.
    DefineTextoDoControle(Controle(&F::Principal), centroFixo_);
    // Not among the entries, so the loop misses it. If it stayed, the next Le would bring the
    // client's name back.
    FtCodigoCliente->Limpa();
}

}  // namespace torvic
