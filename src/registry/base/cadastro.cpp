#include "registry/base/cadastro.h"

#include <QKeyEvent>
#include <QMouseEvent>

#include "common/chaves/direitos.h"
#include "common/tabelas/homonimos.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/janelas/mensageiro.h"
#include "core/mensagem.h"
#include "core/recusa.h"
#include "db/acesso/datasets.h"
#include "db/acesso/tabelas.h"
#include "platform/texto.h"
#include "registry/base/conferencias.h"

namespace torvic {

TCadastro::TCadastro(TDefinicaoCadastro definicao)
    : TForm(definicao.Titulo, definicao.Nome),
      Paginas(Abas()),
      definicao_(std::move(definicao)),
      lista_(new TListaBusca(definicao_.Busca, definicao_.Colunas, definicao_.DicaBusca)),
      cabecalho_(Faixa()) {
    TRegrasCadastro regras = definicao_.Regras;
    regras.Confere = [this, confere = regras.Confere](TDataset& ficha, TDataHora agora) {
        Campos.SegueEscolhas();
        confere(ficha, agora);
    };
    AplicaRegras(Ficha, regras);
    Ficha.AutoEdita = definicao_.Direitos.Alterar;
    Ficha.AntesDeEditar += [this] { Exige(definicao_.Direitos.Alterar, ", você não tem direito de alterar !!!"); };
    Ficha.AoMudarEstado += [this] { AtualizaEstado(); };
    Ficha.DepoisDeAbrir += [this] { AtualizaEstado(); };
    Ficha.Recarregador = [this] {
        Mudou();
        lista_->Atualiza();
    };
    lista_->AoMudar = [this] { AbreFicha(); };
    lista_->AoEscolher = [this] {
        Paginas->setCurrentIndex(0);
        RecomecaPaginas();
        FocaChave();
    };

    MontaBarra();
    Paginas->setTabBarAutoHide(true);
    DefineFonte(cabecalho_, true, 12);
    cabecalho_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    const int pesoDaLista = definicao_.Colunas.size() > 2 ? 3 : 2;
    Monta({Divisao(Qt::Horizontal, {{lista_, pesoDaLista}, {Coluna({cabecalho_, Paginas}), 4}})});
    Status()->DefineTexto(
        "Ctrl+F busca   ·   Ctrl+N inclui   ·   Ctrl+S grava   ·   Ctrl+Tab muda de página   ·   "
        "F3 abre a lista, F4 a tabela   ·   Esc cancela ou sai");
    DefineTamanho(1240, 680);
}

QToolButton* TCadastro::AdicionaComando(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica) {
    const auto executa = [this, acao = std::move(acao)] {
        lista_->Seleciona();
        acao();
    };
    QToolButton* botao = BotaoDeBarra(rotulo, icone, executa, dica);
    comandos_->layout()->addWidget(botao);
    return botao;
}

void TCadastro::MontaBarra() {
    incluir_ = Barra()->Adiciona(
        "&Incluir", "incluir", [this] { Inclui({}); }, "Incluir um registro (Ctrl+N)");
    alterar_ = Barra()->Adiciona("&Alterar", "alterar", [this] {
        Ficha.Edita();
        QWidget* pagina = Paginas->currentWidget();
        QWidget* campo = VizinhoNoFoco(pagina, nullptr, true);
        Foco(campo ? campo : pagina);  // which says that the contacts wait
    });
    gravar_ = Barra()->Adiciona(
        "&Gravar", "gravar", [this] { GravarClick(); }, "Gravar o registro (Ctrl+S)");
    cancelar_ = Barra()->Adiciona(
        "&Cancelar", "cancelar", [this] { CancelarClick(); }, "Desfazer o que não foi gravado");
    Barra()->Separa();
    excluir_ = Barra()->Adiciona("&Excluir", "excluir", [this] { ExcluirClick(); });
    comandos_ = Linha({});
    comandos_->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    Barra()->Adiciona(comandos_);
    Barra()->ADireita();
    Barra()->Adiciona("&Saída", "saida", [this] { close(); });

    PermiteBotao(incluir_, definicao_.Direitos.Incluir);
    PermiteBotao(alterar_, definicao_.Direitos.Alterar);
    PermiteBotao(excluir_, definicao_.Direitos.Excluir);
    for (const auto tecla : {Qt::CTRL | Qt::Key_N, Qt::ALT | Qt::Key_I}) Atalho(tecla, [this] { TeclouIncluir(); });
    Atalho(Qt::CTRL | Qt::Key_S, gravar_);
    Atalho(Qt::CTRL | Qt::Key_F, [this] {
        ExigeConcluida();
        lista_->Foca();
    });
    // The pages turn from anywhere, and the focus goes with them.
    for (const auto& [tecla, passo] :
         {std::pair{Qt::CTRL | Qt::Key_Tab, 1}, {Qt::CTRL | Qt::SHIFT | Qt::Key_Backtab, -1}}) {
        Atalho(tecla, [this, passo] {
            Ficha.Descarrega();
            Paginas->setCurrentIndex((Paginas->currentIndex() + passo + Paginas->count()) % Paginas->count());
        });
    }
}

QWidget* TCadastro::AdicionaPagina(const QString& titulo, const TItens& itens) {
    return Paginas->widget(AdicionaAba(Paginas, titulo, Coluna(itens)));
}

void TCadastro::AdicionaImpressao(bool permitida, TFichaImpressa ficha) {
    const auto imprime = [this, ficha = std::move(ficha)] {
        ExigeConcluida();
        ImprimeFichas(definicao_.Titulo, *lista_, ficha);
    };
    PermiteBotao(AdicionaComando("Imprimir", "imprimir", imprime, "Imprimir todos os que a busca seleciona"),
                 permitida);
}

void TCadastro::AdicionaEtiquetas(bool permitidas) {
    const auto imprime = [this] {
        ExigeConcluida();
        ImprimeMalaDireta(*lista_);
    };
    PermiteBotao(AdicionaComando("Etiquetas", "email", imprime, "Mala direta para todos os que a busca seleciona"),
                 permitidas);
    PermiteBotao(AdicionaComando("Configurar", "config", Navegacao.ConfigurarEtiqueta, "As medidas das etiquetas"),
                 permitidas);
}

QWidget* TCadastro::ControleDoCampo(const QString& campo) const {
    return Paginas->findChild<QWidget*>(campo.toLower());
}

void TCadastro::Posiciona(const TAberturaCadastro& abertura) {
    const TRegrasCadastro& regras = definicao_.Regras;
    const QString nome = abertura.Nome.trimmed();
    if (nome.isEmpty()) return lista_->Procura({});

    const TSql comONome{"? in (?,?)", Identificador(regras.Chave), nome, MaiusculaSemAspas(nome)};
    // Another company may have one of that name too.
    const bool daEmpresa = !abertura.Empresa.isEmpty() && ColunaExiste(TcDb->Rede, regras.Tabela, "empresa");
    const qint64 recno = LeSql({"select recno from ? where ? order by ? limit 1", Identificador(regras.Tabela),
                                comONome, daEmpresa ? FichasParaAEmpresa(abertura.Empresa) : TSql("recno desc")})
                             .Valor()
                             .Inteiro();
    if (recno > 0) {
        posicionada_ = recno;
        lista_->VaiPara(recno, nome);
        return Exige(lista_->Recno() == recno, ", você não tem direito de ver [" + nome + "] !!!");
    }

    Exige(definicao_.Direitos.Incluir, ", [" + nome + "] não está cadastrado, e você não tem direito de incluir !!!");
    lista_->Procura({});
    Inclui(abertura);
    setWindowTitle(definicao_.TituloInclusao);
    soInclusao_ = true;
}

void TCadastro::Mostrou() {
    RecolheMensageiro(*this);
    Ficha.EmEdicao() ? FocaChave() : lista_->Foca();
}

void TCadastro::AbreFicha() {
    const qint64 anterior = Ficha.Recno();
    try {
        // The list may be older than a change at another workstation.
        const QString& tabela = definicao_.Regras.Tabela;
        LeSql(Ficha, TSelecao{.Tabela = tabela, .Condicao = TSql{"recno=?", lista_->Recno()}.E(Visiveis(tabela))});
    } catch (...) {
        // The previous record must not be read, changed or deleted as if it were the one chosen.
        Paginas->hide();
        cabecalho_->setText("Não foi possível ler este registro");
        for (QWidget* botao : {incluir_, alterar_, excluir_}) botao->setEnabled(false);
        throw;
    }
    Paginas->show();
    if (Ficha.Recno() != anterior && !Paginas->isAncestorOf(focusWidget())) RecomecaPaginas();
}

/// A page returns to the field that had its focus. Whoever types the next record alike would fill in others there, and
/// make a colleague a supervisor by a password with an S.
void TCadastro::RecomecaPaginas() {
    for (int i = 0; i < Paginas->count(); ++i)
        if (QWidget* campo = Paginas->widget(i)->focusWidget()) campo->clearFocus();
}

void TCadastro::AtualizaEstado() {
    if (!Ficha.Aberto()) return;
    const bool editando = Ficha.EmEdicao();
    const TDireitosCadastro& direitos = definicao_.Direitos;
    incluir_->setEnabled(direitos.Incluir && !editando);
    alterar_->setEnabled(direitos.Alterar && Gravado());
    excluir_->setEnabled(direitos.Excluir && Gravado());
    gravar_->setEnabled(editando);
    cancelar_->setEnabled(editando);
    Paginas->setEnabled(!Ficha.Vazio());
    lista_->setEnabled(!editando);

    Status()->DefineEstado(Ficha.Incluindo() ? "Inclusão" : editando ? "Alteração" : "");
    cabecalho_->setText(Ficha.Incluindo() ? "Inclusão de " + definicao_.Regras.Assunto
                        : Ficha.Vazio()   ? " "
                                          : Ficha[definicao_.Regras.Chave].ValorAnterior().Texto());
    Exibiu();
}

void TCadastro::FocaChave() {
    Foco(ControleDoCampo(definicao_.Regras.Chave));
}

void TCadastro::Inclui(const TAberturaCadastro& abertura) {
    const auto preenche = [&] {
        TCampo& chave = Ficha[definicao_.Regras.Chave];
        chave = MaiusculaSemAspas(abertura.Nome).left(chave.Tamanho());
        if (TCampo* empresa = Ficha.AchaCampo("empresa")) {
            *empresa = PrimeiroPreenchido({abertura.Empresa, Variaveis.EmpresaPadrao});
        }
        if (TCampo* ativo = Ficha.AchaCampo("ativo")) *ativo = "S";
        Incluiu();
    };
    // As a handler, so that the defaults do not count as something typed.
    const TInscricao padroes = Ficha.DepoisDeIncluir.Inscreve(preenche);
    Ficha.Inclui();
    RecomecaPaginas();
    FocaChave();
}

void TCadastro::Grava() {
    Ficha.Descarrega();
    Ficha.PoeEmDia();  // the questions are about the record as a colleague may have left it
    RecusandoEm(Paginas, [this] { Campos.SegueEscolhas(); });
    VaiGravar();
    ConfirmaRenome();
    const bool nova = Ficha.Incluindo();
    RecusandoEm(Paginas, [this] {
        const TCursorEspera espera;
        Ficha.Grava();
    });
    if (nova) posicionada_ = Ficha.Recno();
    if (Ficha.Recno() == posicionada_) gravada_ = {posicionada_, Ficha[definicao_.Regras.Chave].Texto()};
    Mudou();
}

/// Whoever wants another client may type over the one on show, who would lose his record, and his debts to a stranger.
void TCadastro::ConfirmaRenome() {
    const TRegrasCadastro& regras = definicao_.Regras;
    const auto nome = NomeQueMuda(Ficha, regras);
    // The company that a new firm finds here is there to be renamed.
    if (!nome || (!nome->EmTitulos && !Ficha.AchaCampo("empresa"))) return;
    if (!Confirma(", [" + nome->Antigo + "] passa a se chamar [" + Ficha[regras.Chave].Texto().trimmed() + "]" +
                  (nome->EmTitulos ? ", também nos seus títulos" : "") +
                  ". Confirma ?\n\nPara cadastrar outro, responda Não e use Cancelar e Incluir."))
        FocoEAborta(ControleDoCampo(regras.Chave));
    // It was left blank, and took the other.
    TCampo* completo = regras.Chave == "fantasia" ? Ficha.AchaCampo("nome") : nullptr;
    if (completo && !completo->Alterado() && Iguais(completo->Texto(), nome->Antigo) &&
        Confirma(", o nome completo ainda é [" + completo->Texto() + "]. Corrige-o também ?", TResposta::Sim))
        *completo = MaiusculaSemAspas(Ficha[regras.Chave].Texto()).simplified();
}

void TCadastro::ConfirmaVendedor() {
    if (PassaAOutroVendedor(Ficha) && !Confirma(", [" + Ficha[definicao_.Regras.Chave].Texto() + "] passa a [" +
                                                Ficha["vendedor"].Texto() + "], e você deixa de vê-lo. Confirma ?"))
        FocoEAborta(ControleDoCampo("vendedor"));
}

void TCadastro::GravarClick() {
    Grava();
    lista_->VaiPara(Ficha.Recno(), Ficha[definicao_.Regras.Chave].Texto());
    Status()->DefineEstado("Gravado");
    Terminou();
}

void TCadastro::CancelarClick() {
    Ficha.Cancela();
    Terminou();
}

void TCadastro::Terminou() {
    soInclusao_ ? accept() : lista_->Foca();
}

void TCadastro::ExcluirClick() {
    Ficha.ReleRegistro();  // a colleague may have made it somebody else's
    if (!Confirma(", confirma a exclusão de [" + Ficha[definicao_.Regras.Chave].Texto() + "] ?")) return;
    VaiExcluir();
    try {
        const TCursorEspera espera;
        Ficha.Exclui();
    } catch (const TErro& erro) {
        Recusa(erro.what());
    }
    Mudou();
    lista_->Atualiza();
    lista_->Foca();
}

void TCadastro::Fechando() {
    EncerraEdicao(Ficha, [this] { Grava(); });
}

void TCadastro::TeclouEsc() {
    if (!Ficha.EmEdicao()) return TForm::TeclouEsc();
    if (ConfirmaDescarte(Ficha)) CancelarClick();
}

/// During an edit the list and Incluir are closed. Told nothing, whoever goes on to somebody else types the name into
/// the record on show. What is printed is what was saved.
void TCadastro::ExigeConcluida() const {
    Exige(!Ficha.EmEdicao(), ", grave ou cancele antes o que mudou neste registro !!!");
}

/// Left unheard, the new name would be typed over the one on show.
void TCadastro::TeclouIncluir() {
    Exige(definicao_.Direitos.Incluir, ", você não tem direito de incluir !!!");
    ExigeConcluida();
    incluir_->click();
}

void TCadastro::keyPressEvent(QKeyEvent* evento) {
    // As in the lists, though a list on a page keeps it.
    if (TeclaDe(*evento) == Qt::Key_Insert) return void(Protege([this] { TeclouIncluir(); }));
    const bool enter = EhEnter(*evento);
    // The contacts wait for the record to be saved. Enter would go on to its name, and the next word take its place.
    const bool digita = enter || TeclaDe(*evento).Escreve();
    if (digita && Ficha.EmEdicao() && ControleAtivo() == Paginas->currentWidget())
        return void(Protege([this] { ExigeConcluida(); }));
    bool tratada = enter;
    if (tratada) Protege([&] { tratada = ViraPagina(); });
    const QWidget* anterior = ControleAtivo();
    if (!tratada) TForm::keyPressEvent(evento);
    const QWidget* atual = ControleAtivo();
    if (enter && atual && atual != anterior && atual->property(PassaNoEnter).toBool()) ProximoControle();
}

/// A closed list leaves its clicks to the form. The next client's telephones were typed into the record on show.
void TCadastro::mousePressEvent(QMouseEvent* evento) {
    if (lista_->rect().contains(lista_->mapFrom(this, evento->position().toPoint())))
        Protege([this] { ExigeConcluida(); });
}

/// Enter on the last field of a page goes on to the next page.
bool TCadastro::ViraPagina() {
    const QWidget* pagina = Paginas->currentWidget();
    QWidget* atual = ControleAtivo();
    if (!pagina->isAncestorOf(atual) || qobject_cast<QPushButton*>(atual)) return false;
    if (VizinhoNoFoco(pagina, atual, true) != VizinhoNoFoco(pagina, nullptr, true)) return false;
    Paginas->setCurrentIndex((Paginas->currentIndex() + 1) % Paginas->count());
    Foco(VizinhoNoFoco(Paginas->currentWidget(), nullptr, true));
    return true;
}

}  // namespace torvic
