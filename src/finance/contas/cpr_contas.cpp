#include "finance/contas/cpr_contas.h"

#include <algorithm>
#include <array>

#include "common/chaves/interruptores.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/espera.h"
#include "db/relogio.h"
#include "finance/contas/dados/lote.h"
#include "finance/contas/filtro/painel_filtro.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/contas/pesquisas.h"
#include "finance/contas/rodape_titulo.h"
#include "finance/contas/situacao.h"
#include "finance/titulos/marcacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

std::vector<const TVisao*> VisoesOferecidas(const TAberturaContas& abertura) {
    std::vector<TTipoTitulo> tipos = abertura.Tipos;
    if (tipos.empty() && abertura.TipoSelecionado != TTipoTitulo::Nenhum) {
        for (const TVisao& visao : Visoes()) tipos.push_back(visao.Tipo);
    }
    std::vector<const TVisao*> visoes;
    for (const TTipoTitulo tipo : tipos) {
        if (tipo != TTipoTitulo::Nenhum && Concedido(VisaoDoTipo(tipo).Direitos.Ver))
            visoes.push_back(&VisaoDoTipo(tipo));
    }
    return visoes;
}

const TVisao* VisaoInicial(const TAberturaContas& abertura) {
    const auto visoes = VisoesOferecidas(abertura);
    if (visoes.empty()) throw TErro("Você não tem direito a ver estes lançamentos.");
    const auto pedida = std::ranges::find(visoes, abertura.TipoSelecionado, &TVisao::Tipo);
    return pedida == visoes.end() ? visoes.front() : *pedida;
}

TCombo* CriaListaDeTipos(TBarraBotoes* barra, const TAberturaContas& abertura) {
    TOpcoesCombo opcoes{.Largura = 16};
    for (const TVisao* visao : VisoesOferecidas(abertura)) {
        opcoes.Itens << visao->Entrada;
        opcoes.Valores << CodigoDoTipo(visao->Tipo);
    }
    auto* combo = new TCombo(opcoes);
    combo->setObjectName("CbTipoConta");
    combo->setEnabled(abertura.Registro == 0);
    QWidget* comRotulo = Linha({{"&Tipo", combo}});
    comRotulo->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    barra->Adiciona(comRotulo);
    return combo;
}

}  // namespace

void AbreContas(const TAberturaContas& abertura) {
    if (VisoesOferecidas(abertura).empty()) {
        // Buttons are grey without the right; a link to one title is not.
        if (abertura.Registro != 0) Adverte(", você não tem direito a ver estes lançamentos !!!");
        return;
    }
    if (auto* aberto = FormAberto<TCprContas>(); aberto && !aberto->close()) return;
    TCprContas form(abertura);
    form.setWindowState(Qt::WindowMaximized);
    form.Executa();
}

TCprContas::TCprContas(const TAberturaContas& abertura)
    : TForm("Contas", "CprContas"),
      visao_(VisaoInicial(abertura)),
      arqPr_(*this),
      lista_(arqPr_.RecPag),
      emDia_(
          *this, [this] { Recarrega(); }, [this] { return RecPag().EmEdicao() || arqPr_.Bloqueado; }),
      CbTipoConta(CriaListaDeTipos(Barra(), abertura)),
      botoes_(Barra()),
      CorCpr(Faixa()),
      DbgRecPag(new TGrade),
      PnRodape(new TRodapeTitulo(*this, arqPr_, botoes_.DoRodape)),
      comandos_(*this, arqPr_) {
    DataServidor();
    DesmarcaTitulos();
    Monta({CorCpr, DbgRecPag, {PnRodape, 0}});
    DefineTamanho(1340, 720);
    const auto filtrar = [this] {
        lista_.ColunaOrdem = lista_.ColunaEmUso();
        FiltroSigaClick();
    };
    const auto cancelar = [=, this] {
        PnFiltro->LimpaCampos();
        PnFiltro->CkFirst50->Marca(false);
        filtrar();
    };
    PnFiltro = new TPainelFiltro(this, abertura,
                                 {filtrar, cancelar, [this] { Botao(TComando::Imprimir)->click(); },
                                  [this] {
                                      AplicaFiltroAberto();
                                      ImprimeDireto();
                                  }});
    // Whoever takes Esc for a way to empty a field types the number anew, which would become the title's amount.
    PnFiltro->AoFechar = [this] {
        PnFiltro->Esconde();
        Foca("cliente");
    };
    LigaBotoes();
    LigaDados();
    LigaGrade();
    operacoes_ = CriaOperacoes(*this);
    EditarContasRecPag(*visao_, false);
}

TCprContas::~TCprContas() {
    // Controls outlive the members, and must not reach them while they go.
    DbgRecPag->Desliga();
    DbgRecPag->AoPintar = {};
}

void TCprContas::resizeEvent(QResizeEvent* evento) {
    constexpr int Baixa = 540;
    TForm::resizeEvent(evento);
    PnRodape->MostraSoLeitura(height() >= Baixa);
}

void TCprContas::Liga(TComando comando, TAcao acao) {
    using enum TComando;
    constexpr std::array semTitulos{Filtro, Calculadora, Saida};
    constexpr std::array daLista{Incluir, Refresh, Agrupar, Imprimir, Historico, Ativo};
    // What is typed in the open filter says which titles are meant, and not the one that was chosen before it. Nobody
    // has seen yet to which one it leads.
    if (acao && !std::ranges::count(semTitulos, comando)) {
        acao = [this, acao = std::move(acao), sobreTitulo = !std::ranges::count(daLista, comando)] {
            if (AplicaFiltroAberto() && sobreTitulo)
                Recusa(", o filtro foi aplicado antes do comando. Confira os lançamentos, e dê o comando de novo !!!");
            acao();
        };
    }
    botoes_.Liga(comando, std::move(acao));
}

void TCprContas::LigaBotoes() {
    CbTipoConta->AoAlterar += [this] { CbTipoContaChange(); };
    Liga(TComando::Saida, [this] { close(); });
    Liga(TComando::Refresh, [this] { Recarrega(); });
    Liga(TComando::Agrupar, [this] { Carrega([this] { lista_.Agrupa(); }); });
    Liga(TComando::Ativo, [this] { EditarContasRecPag(*visao_, false); });
    Liga(TComando::Filtro, [this] {
        // One payment is typed after the other, each in the title to which the filter leads.
        const int coluna = DbgRecPag->ColunaAtual();
        RecPag().ConcluiEdicao();
        DbgRecPag->SelecionaColuna(coluna);
        PnFiltro->Abre();
    });
    Liga(TComando::Historico, [this] {
        RecPag().ConcluiEdicao();
        lista_.ColunaOrdem.clear();
        EditarContasRecPag(*visao_, true);
    });
}

void TCprContas::LigaDados() {
    const auto avisa = [this] {
        Status()->DefineTexto(AvisoDoTitulo(RecPag().Atual(), TipoAtual(), Variaveis.DataHoje));
    };
    RecPag().DepoisDeMover += avisa;
    RecPag().DepoisDeIncluir += [this] {
        Status()->DefineEstado("Inclusão");
        empresaDaParte_.clear();
        escolhido_ = 0;  // should this one be given up, what follows was still meant for it
    };
    RecPag().DepoisDeEditar += [this] {
        Status()->DefineEstado("Alteração");
        PnFiltro->Esconde();
    };
    RecPag().DepoisDeCancelar += [this] {
        Status()->DefineEstado({});
        emDia_.Agenda();
    };
    RecPag()["cliente"].AoMudar += [this](TCampo& cliente) {
        if (cliente.Vazio()) return;
        const QString trazida = std::exchange(empresaDaParte_, {});
        if (!trazida.isEmpty() && RecPag().Incluindo() && RecPag()["empresa"].Texto() == trazida)
            OfereceEmpresaDaParte(RecPag(), visao_->Partes());
    };
    RecPag()["loteconta"].AoMudar += [this](TCampo&) { RecPagLotecontaChange(); };
    arqPr_.AoReler += [=, this] {
        // A title settled elsewhere stays in sight.
        emDia_.DepoisDeGravar();
        lista_.Totaliza();
        MostraTitulo();
        avisa();
    };
    arqPr_.AntesDeMudar += [this](qint64 recno) {
        emDia_.AntesDeGravar();
        lista_.AntesDeMudar(recno);
    };
    arqPr_.AoMudar += [=, this](TArqPr::TMudanca mudanca) {
        // The list follows a title saved here without being loaded again, unless the workstation wants it to be.
        emDia_.DepoisDeGravar();
        const bool automatico = ConfigLocal("financeirorefreshautomatico");
        if (mudanca.Titulos >= 0 && !mudanca.Incerta) Status()->DefineEstado("Gravado");
        if (mudanca.Titulos >= 0 && !automatico) lista_.Mantem(mudanca.Recno);
        if (!automatico && !mudanca.Outros) lista_.DepoisDeMudar(mudanca.Recno);
        if (mudanca.Titulos > 0) escolhido_ = mudanca.Recno;
        automatico || mudanca.Outros ? Recarrega() : MostraTitulo();
        avisa();
    };
}

void TCprContas::LigaGrade() {
    DbgRecPag->setObjectName("DbgRecPag");
    SocorroTorvic(DbgRecPag);
    ConfirmaEscNaInclusao(DbgRecPag, [this] {
        RecPag().Cancela();
        Foca("cliente");
    });
    // A payment that is not saved yet, or was refused for want of an account, stands in its row, and whoever leaves by
    // Esc takes it for saved. Whoever typed it in the wrong title strikes Esc until the edit is over, which says No to
    // that: the title then counts as nobody's choice, and is asked about on the way to the right one.
    AoTeclar(DbgRecPag, [this](const TTecla& tecla) {
        const TCampo& pagamento = RecPag()["datapagamento"];
        if (tecla != Qt::Key_Escape || focusWidget() != DbgRecPag || !RecPag().EmEdicao() || RecPag().Incluindo() ||
            !pagamento.Alterado() || pagamento.Nulo() || ConfirmaDescarte(RecPag()))
            return false;
        escolhido_ = 0;
        return true;
    });
    DbgRecPag->AoClicarTitulo = [this](TCampo& campo) { DbgRecPagTitleClick(campo); };
    // Whoever chooses or changes a title beside the open filter means that one, and no longer what is typed there.
    DbgRecPag->AoEscolherLinha = [this] {
        escolhido_ = RecPag().Recno();
        PnFiltro->Esconde();
    };
    // Whoever walks along the row means this title. One Enter too many, from the client on whom the program left the
    // cursor, does not tell.
    AoTeclar(DbgRecPag, [this](const TTecla& tecla) {
        const auto passos = {Qt::Key_Left, Qt::Key_Right, Qt::Key_Tab, Qt::Key_Backtab};
        const bool anda = std::ranges::count(passos, tecla.Codigo) > 0 ||
                          (tecla == Qt::Key_Return && !DbgRecPag->NaColuna("cliente"));
        if (anda && !RecPag().EmEdicao()) escolhido_ = RecPag().Recno();
        return false;
    });
    DbgRecPag->AoConcluirLinha = [this] { Foca("custoprincipal"); };
    DbgRecPag->AoPintar = [this](const TRegistro& titulo, const TCampo& campo, TCelula& celula) {
        const bool marcado =
            !campo.SomenteLeitura && !consulta_ && !SemMarcas() && TituloMarcado(titulo["recno"].Inteiro());
        PintaTitulo(titulo, TipoAtual(), Variaveis.DataHoje, marcado, celula);
        if (consulta_) celula.Fundo = Cores::SomenteLeitura;
    };
}

void TCprContas::CbTipoContaChange() {
    const TVisao& nova = VisaoDoTipo(TipoDoCodigo(CbTipoConta->Texto()));
    // The list must go on naming the view in use when the title being edited is refused.
    CbTipoConta->DefineTexto(CodigoDoTipo(TipoAtual()));
    RecPag().ConcluiEdicao();
    if (!ConfigAtiva("financeiromanterfiltro") && std::ranges::count(nova.MantemFiltroDe, TipoAtual()) == 0) {
        PnFiltro->LimpaCampos();
    }
    EditarContasRecPag(nova, consulta_ && nova.TemHistorico() && nova.Oferece(TComando::Historico));
    if (CbTipoConta->Digitando()) Foco(CbTipoConta);
}

void TCprContas::EditarContasRecPag(const TVisao& visao, bool consulta) {
    PnFiltro->Le();  // a wrong date stops the change before any of it is made
    if (&visao != visao_ || consulta != consulta_) DesmarcaTitulos();
    DbgRecPag->Desliga();
    RecPag().Fecha();
    visao_ = &visao;
    consulta_ = consulta;
    RecPag().SomenteLeitura = consulta;
    CbTipoConta->DefineTexto(CodigoDoTipo(visao.Tipo));
    botoes_.AplicaVisao(visao, consulta);
    PnRodape->AplicaVisao();
    PnFiltro->MostraImpressao(visao.Oferece(TComando::Imprimir));
    PnFiltro->MostraAtividade(TipoAberto(visao.Tipo) == TTipoTitulo::Receber);
    DefineCor(CorCpr, visao.Cor, Cores::LetraSobre(visao.Cor));
    Status()->DefineEstado({});

    DbgRecPag->Liga(RecPag(), arqPr_.AplicaVisao());
    DbgRecPag->DefineLista("conciliado", {"SIM", "NÃO"});
    DbgRecPag->DefineCorTitulos(visao.Cor);
    FiltroSigaClick();
    // The filter was a link, which leads to the title of whoever the collection desk's search found, or was meant for
    // the list that was left.
    escolhido_ = 0;
    Foca("cliente");
}

void TCprContas::FiltroSigaClick() {
    const TFiltroContas filtro = PnFiltro->Le();
    const TAlvoDoFiltro alvo{TipoAtual(), consulta_ && visao_->TemHistorico(), TituloAtual().Documento};
    RecPag().ConcluiEdicao();
    PnFiltro->Esconde();
    bool certo = false;
    escolhido_ = 0;  // should the wait for the other one be given up, what follows was still meant for it
    Carrega([&] {
        certo = lista_.Filtra(filtro, alvo);
        escolhido_ = certo ? RecPag().Recno() : 0;
    });
    Foca(certo ? "" : "cliente");  // a date typed on, where the last payment was, would settle this one
}

void TCprContas::Recarrega() {
    // Some may have been added or renamed on another workstation, or taken from the user.
    if (PnFiltro->MudaramEmpresas() || !std::ranges::all_of(lista_.Filtro().Empresas, FiltrarEmpresa))
        lista_.DefineEmpresas(PnFiltro->Empresas());
    Carrega([this] { lista_.Recarrega(); });
}

void TCprContas::AtualizaParaImprimir() {
    Carrega([this] { lista_.Recarrega(true); });
}

void TCprContas::ListaTodos() {
    Carrega([this] { lista_.Completa(); });
}

void TCprContas::Carrega(const TAcao& carga) {
    // A new title has no number before, and what is being typed would go to the one that has the cursor afterwards.
    RecPag().ConcluiEdicao();
    const qint64 aMao = RecPag().Recno();
    if (NinguemEscolheu()) escolhido_ = 0;  // the one chosen before was left
    const TCursorEspera espera;
    const QString antes = Status()->Texto();
    auto desiste = qScopeGuard([&] { Status()->DefineTexto(antes); });
    Status()->DefineTexto("Capturando Dados...");
    Status()->repaint();
    {
        const auto congelado = RecPag().CongelaControles();
        carga();
        emDia_.Leu();
        arqPr_.ReiniciaEncargos(lista_.Composto().Ativo);
    }
    desiste.dismiss();
    DbgRecPag->DestacaColuna(lista_.ColunaEmUso());
    botoes_.ImagemFiltro(lista_.Composto().Ativo, lista_.Composto().Descricao);
    MostraTitulo();
    // Whoever corrects a payment types it anew, and the title that took the place of hers would be settled.
    if (RecPag().Recno() != aMao && NinguemEscolheu() && !PainelAberto()) Foca("cliente");
}

void TCprContas::MostraTitulo() {
    setWindowTitle(lista_.TituloFormulario());
    MostraMarcas();
}

void TCprContas::MostraMarcas() {
    const std::vector<TTitulo> marcados = TitulosMarcados();
    const QString modo = consulta_           ? "   ·   Só para consulta: o botão Ativo volta"
                         : lista_.Agrupada() ? "   ·   Marcados no topo"
                                             : "";
    CorCpr->setText(windowTitle() + modo +
                    (marcados.empty() ? QString() : "   ·   Marcados: " + QuantosEQuanto(marcados)));
    DbgRecPag->viewport()->update();
}

QString TCprContas::RazaoSocialFiltro() const {
    return lista_.Filtro().Cliente.isEmpty() ? QString() : lista_.Composto().RazaoSocial;
}

bool TCprContas::NinguemEscolheu() {
    return !RecPag().Incluindo() && RecPag().Recno() != escolhido_;
}

void TCprContas::ConfirmaBaixa(bool digitada) {
    // The wheel may have taken the list elsewhere. The columns may be.
    QRect linha = DbgRecPag->visualRect(DbgRecPag->CelulaAtual());
    linha.moveLeft(0);
    if (!NinguemEscolheu() && (digitada || DbgRecPag->viewport()->rect().intersects(linha))) return;
    const TTitulo titulo = TituloAtual();
    const QString pergunta = ", " + QualEscolhido(titulo) + ". Confirma a baixa ?";
    if (!(digitada ? ConfirmaEntreCampos(pergunta) : Confirma(pergunta))) {
        // Left in this title, the payment would be asked about again on the way to the right one.
        if (digitada) RecPag().Cancela();
        Aborta();
    }
    escolhido_ = titulo.Recno;
}

bool TCprContas::AplicaFiltroAberto() {
    if (!PnFiltro->Aberto()) return false;
    const bool mudou = PnFiltro->Le() != lista_.Filtro();
    mudou ? FiltroSigaClick() : PnFiltro->Fecha();
    return mudou;
}

void TCprContas::DbgRecPagTitleClick(const TCampo& campo) {
    if (RecPag().EmEdicao() &&
        !Confirma(", Atenção. você click no barra de títulos [" + campo.Nome() +
                  "] para ordenar por este campo porém " + " você está no modo de [" + Status()->Estado() +
                  "] de itens, se o sistema ordenar pelo título que clickou os dados alterados serão perdidos,  " +
                  " confirma operação ?")) {
        FocoEAborta(DbgRecPag);
    }
    if (RecPag().EmEdicao()) Botao(TComando::Cancelar)->click();
    lista_.ColunaOrdem = campo.EhCalculado() ? "datavencimento" : campo.Nome();
    Recarrega();
}

void TCprContas::RecPagLotecontaChange() {
    const QString lote = RecPag()["loteconta"].Texto();
    if (!lista_.Filtro().Especiais.contains(Especial::SemLote)) return;
    // One that is posted while the question stands was in no remittance. One that a save took out of the filter is
    // still on show, and went with the others.
    const TSql titulos{"recno in (?)", LeSql({"select recno from recpag where (?) or recno in (?)", Lista().Condicao,
                                              lista_.DaListaInteira()})
                                           .Inteiros()};
    const TSql remetidos = ComBoletoRemetido();
    if (!ConfirmaEntreCampos(" deseja alterar todos os lotes em todos os registros filtrados para [" + lote + "]?" +
                             ResumoParaOLote(titulos))) {
        return;
    }
    DefineLoteDosTitulos(TSql(titulos).E(remetidos), lote);
    PnFiltro->CbTipoEspecial->Marca(Especial::SemLote, false);
    // The cell is still handing over its text.
    Depois(this, [this] {
        if (RecPag().Alterados().size() <= 1) RecPag().Cancela();
        FiltroSigaClick();
    });
}

void TCprContas::Foca(const QString& campo) {
    if (QWidget* controle = ControleDoCampo(PnRodape, campo)) return Foco(controle);
    Foco(DbgRecPag);
    DbgRecPag->SelecionaColuna(campo);
}

void TCprContas::BloqueiaTitulos(bool bloqueia) {
    arqPr_.Bloqueado = bloqueia;
    // The filter must not load other titles under a panel, nor save the one that is waiting for it.
    bloqueia ? PnFiltro->Esconde() : arqPr_.CancelaEdicaoIndevida();
    SemEventosDeFoco([&] {
        for (QWidget* parte : std::initializer_list<QWidget*>{Barra(), DbgRecPag, PnRodape}) {
            parte->setEnabled(!bloqueia);
        }
    });
    emDia_.Atualiza();
}

bool TCprContas::Teclou(const TTecla& tecla) {
    if (PainelAberto() == PnFiltro && tecla == (Qt::ALT | Qt::Key_P)) {
        if (Botao(TComando::Imprimir)->isVisible()) Botao(TComando::Imprimir)->click();
        return true;
    }
    if (PainelAberto()) return false;
    // The Ctrl keys as in the registries: left unheard, what is typed next would replace the chosen title's data, and
    // Esc would undo what was to be saved.
    const std::pair<QKeyCombination, TComando> semLetra[] = {
        {Qt::Key_Insert, TComando::Incluir},      {Qt::CTRL | Qt::Key_N, TComando::Incluir},
        {Qt::CTRL | Qt::Key_F, TComando::Filtro}, {Qt::CTRL | Qt::Key_S, TComando::Gravar},
        {Qt::ALT | Qt::Key_O, TComando::Boleto},  {Qt::ALT | Qt::Key_K, TComando::Ostrela}};
    for (const auto& [combinacao, comando] : semLetra) {
        if (tecla != combinacao) continue;
        if (Botao(comando)->isVisible()) {
            Botao(comando)->click();
        } else if (comando == TComando::Incluir) {
            Recusa(", você não pode incluir lançamentos aqui !!!");
        }
        return true;
    }
    return tecla.Controle == DbgRecPag && TeclouNaGrade(tecla);
}

bool TCprContas::TeclouNaGrade(const TTecla& tecla) {
    TCampo* campo = DbgRecPag->CampoAtual();
    if (!campo || consulta_ || (tecla.Modificadores & (Qt::ControlModifier | Qt::AltModifier))) return false;
    const bool pesquisa = tecla.Codigo >= Qt::Key_F3 && tecla.Codigo <= Qt::Key_F6;
    if (campo->SomenteLeitura && (pesquisa || (!tecla.Texto.isEmpty() && tecla.Texto[0].isPrint()))) {
        Recusa(" os Campos em Cinza não podem ser Alterados !!!");
    }
    return pesquisa && (PesquisaNaColuna(tecla.Codigo) || tecla.Codigo == Qt::Key_F3);
}

/// A name typed over that of a stored title is only what to look for. Whether the title passes to somebody is asked
/// once he is chosen, and without a choice it stays whose it was.
std::optional<bool> TCprContas::PesquisaParteDigitada(TCampo& parte, int tecla) {
    TDataset& titulos = RecPag();
    const auto pesquisa = [&] { return PesquisaParte(titulos, visao_->Partes(), tecla, [this] { Recarrega(); }); };
    if (!titulos.EmEdicao() || titulos.Incluindo()) {
        const QString trazida = std::exchange(empresaDaParte_, {}), antes = titulos["empresa"].Texto();
        titulos.Descarrega();
        const std::optional<bool> escolheu = pesquisa();
        const QString agora = titulos["empresa"].Texto();
        empresaDaParte_ = agora == antes ? trazida : agora;
        return escolheu;
    }
    const TValor antes = parte.Valor();
    const bool modificado = titulos.Modificado();
    {
        const auto semPerguntas = titulos.SuspendeEventos();
        titulos.Descarrega();
    }
    const bool digitada = parte.Valor() != antes;
    const auto devolve = [&] {
        if (!digitada || !titulos.EmEdicao()) return;
        if (!modificado) return titulos.Cancela();
        const auto semPerguntas = titulos.SuspendeEventos();
        parte = antes;
    };
    try {
        const std::optional<bool> escolheu = pesquisa();
        if (escolheu != true) devolve();
        return escolheu;
    } catch (...) {
        devolve();
        throw;
    }
}

bool TCprContas::PesquisaNaColuna(int tecla) {
    TCampo* campo = DbgRecPag->CampoAtual();
    if (!campo || campo->SomenteLeitura) return false;
    std::optional<bool> escolheu;
    if (DbgRecPag->NaColuna("cliente")) {
        escolheu = PesquisaParteDigitada(*campo, tecla);
    } else if (tecla == Qt::Key_F3 && DbgRecPag->NaColuna("empresa")) {
        escolheu = PesquisaEmpresa(*campo);
    } else if (tecla == Qt::Key_F3 && DbgRecPag->NaColuna("loteconta")) {
        escolheu = PesquisaLote(*campo);
    }
    if (escolheu == true && RecPag().Incluindo()) DbgRecPag->DeixaEscolhida();
    return escolheu.has_value();
}

void TCprContas::TeclouEsc() {
    if (PainelAberto() || !RecPag().EmEdicao()) return TForm::TeclouEsc();
    Foca();
}

void TCprContas::Fechando() {
    // An operation's panel holds work of its own, and a title that waits for it cannot be saved from here.
    if (arqPr_.Bloqueado) {
        ExigeDescarte();
        RecPag().Cancela();
    }
    EncerraEdicao(RecPag());
    // The form closes whatever becomes of these.
    Protege(DesmarcaTitulos);
    if (!std::exchange(arqPr_.HouveGravacao, false)) return;
    Protege([] {
        const TEsperaPeloServidor espera("Transferindo financeiro", TTrabalhoLongo::Inteiro);
        Translacao();
    });
}

}  // namespace torvic
