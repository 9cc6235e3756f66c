// How the editor is put together from its entry: button bar, grid, side pages and size.

#include <QScreen>

#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "platform/formatado/documento.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/controles/editor_formatado.h"
#include "reports/impressoras.h"
#include "tables/impressao/preview_word.h"
#include "tables/janela/ajuste_preco.h"
#include "tables/janela/paginas_imagem.h"
#include "tables/janela/paineis.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

/// The share of its row that an edit of the complementary page takes, in pixels.
int LarguraNaPagina(const TCampo& campo) {
    const int pelaColuna = campo.Tipo() == TTipoValor::Texto ? std::min<int>(campo.Tamanho() * 6, 240) : 0;
    return std::max({campo.Largura, pelaColuna, 80});
}

}  // namespace

QToolButton* TTabelasAdmin::Comando(TComandoTabela comando, const QString& nome, const QString& rotulo,
                                    const QString& icone, const QString& dica, TAcao acao) {
    QToolButton* botao = Barra()->Adiciona(rotulo, icone, acao, dica);
    botao->setObjectName(nome);
    botao->setEnabled(Entrada.Permite(comando));
    SocorroTorvic(botao);
    return botao;
}

void TTabelasAdmin::MontaBarra() {
    using enum TComandoTabela;
    Comando(Incluir, "BtIncluir", "Incluir", "incluir", "Incluir ítem ( insert )", [this] { Grid1->Incluir(); });
    Comando(Alterar, "BtEditar", "Alterar", "alterar", "Editar ou alterar dados", [this] { Grid1->Alterar(); });
    Comando(Salvar, "BtGravar", "&Salvar", "gravar", "Salvar Registro ( Alt + S )", [this] { GravarClick(); });
    Comando(Cancelar, "BtCancelar", "Cance&La", "cancelar", "Cancelar última alteração ( Alt + L )",
            [this] { Grid1->Cancelar(); });
    Comando(Excluir, "BtExcluir", "&Excluir", "excluir", "Excluir dados ( Alt + E )", [this] { ExcluirClick(); });
    Barra()->Separa();
    const auto filtra = [this] {
        if (!PnFiltrar || !BtFiltro->isEnabled()) return Adverte(", esta tabela não tem filtro !!!");
        if (!PnFiltrar->Aberto()) PnFiltrar->Mostra();
    };
    BtFiltro = Comando(Filtrar, "BtFiltro", "&Filtro", "filtro", "Filtrar", filtra);
    // Not through the button: where it is grey, the name typed next would replace that of the chosen row.
    for (const Qt::Modifier com : {Qt::CTRL, Qt::ALT}) Atalho(com | Qt::Key_F, filtra);
    Barra()->Adiciona("&Refresh", "refresh", [this] { RefreshClick(); });
    Comando(Imprimir, "BtImprimir", "&Preview", "preview", "Preview de Impressão ( Alt + P )",
            [this] { ImprimirClick(); });
    Comando(Clonar, "BtClonar", "Clonar", "clonar", "Clonar registro", [this] { BtClonarClick(); });

    const auto seOferecido = [this](TComandoTabela comando, const QString& nome, const QString& rotulo,
                                    const QString& icone, const QString& dica, const TAcao& acao) {
        if (Entrada.Oferece(comando)) Comando(comando, nome, rotulo, icone, dica, acao);
    };
    seOferecido(LimparImagem, "BtLimpar", "Limpar", "limpar", "Limpar conteúdo de imagem",
                [this] { LimpaImagem(Tabela, Tabela.Ficha.Imagem->Pagina.Coluna); });
    seOferecido(Organizador, "BtOstrelaOrganizer", "&ostrela", "ostrela", "Acesso a Ocorrências do Ostrela",
                [this] { BtOstrelAClick(); });
    seOferecido(Desbloquear, "BtDesbloqueio", "Desbloqueio", "desbloqueio", {}, [this] { BloqueiaUsuario(false); });
    seOferecido(Bloquear, "BtBloqueio", "Bloqueio", "bloqueio", "Bloquear acesso de usuários",
                [this] { BloqueiaUsuario(true); });
    seOferecido(Validar, "BtValidar", "Validar", "ok", "Validar erros detectados pelo sistema",
                [this] { BtValidarClick(); });
    if (Entrada.Oferece(ImportarKit)) {
        Comando(ImportarKit, "BtImportar", "Importar", "importar", "Importar CSV para Kit de produtos",
                [painel = PainelImportarCsv(this)] { painel->Mostra(); });
    }
    if (Entrada.Oferece(GerarNumeros)) {
        Comando(GerarNumeros, "BtGeraNumero", "Gerar Números", "lista", "Cria Númeração em função da Faixa Informada",
                [painel = PainelGerarNumeros(this, Tabela.Dados)] { painel->Mostra(); });
    }
    Barra()->ADireita();
    Barra()->Adiciona(
        "Saída", "saida", [this] { close(); }, "Saída ( esc )");
}

void TTabelasAdmin::MontaGrade() {
    Grid1->setObjectName("Grid1");
    Grid1->SomenteLeitura = !Entrada.Permite(TComandoTabela::DigitarNaGrade);
    Grid1->DestacaCampo(Entrada.ColunaDestaque);
    Grid1->AoClicarTitulo = [this](TCampo& campo) { Grid1TitleClick(campo); };
    Grid1->AoClicarCelula = [this](TCampo& campo) { Tabela.Executa(TMomentoRegra::Clique, campo.Nome()); };
    const auto doDuploClique = [](const TPassoRegra& passo) { return passo.Momento == TMomentoRegra::DuploClique; };
    if (Tabela.Ficha.Fixa) {
        AoDuploClique(Grid1, [this] { Grid1->Consultar(); });
    } else if (std::ranges::any_of(Tabela.Ficha.Passos, doDuploClique)) {
        AoDuploClique(Grid1, [this] {
            if (!Tabela.Dados.Vazio()) Tabela.Executa(TMomentoRegra::DuploClique, Grid1->CampoAtual()->Nome());
        });
    }
}

QTabWidget* TTabelasAdmin::MontaPaginas() {
    const TFichaTabela& ficha = Tabela.Ficha;
    std::vector<TAba> paginas;
    if (!ficha.Complemento.empty()) paginas.push_back({"Dados Complementares", MontaPaginaComplementar()});
    if (Tabela.Detalhe) paginas.push_back({ficha.TituloDetalhe, MontaPaginaDetalhe()});
    int ativa = 0;
    for (const TPaginaFicha& memo : Entrada.Memos) {
        if (!Tabela.Dados.AchaCampo(memo.Coluna)) continue;
        if (memo.Ativa) ativa = static_cast<int>(paginas.size());
        paginas.push_back(PaginaDeMemo(memo, *Grid1));
    }
    if (ficha.Imagem) paginas.push_back({ficha.Imagem->Pagina.Titulo, PaginaDeImagem(Tabela)});
    if (Entrada.FastFood) {
        const bool podeTrocar = Entrada.Permite(TComandoTabela::TrocarFigura);
        paginas.push_back({Entrada.FastFood->Titulo, PaginaFastFood(Tabela, Entrada.FastFood->Objeto, podeTrocar)});
        paginas.push_back({"Imagem Tablet", PaginaTablet(Tabela)});
    }
    if (paginas.empty()) return nullptr;
    QTabWidget* abas = Abas(paginas);
    abas->setCurrentIndex(ativa);
    return abas;
}

QWidget* TTabelasAdmin::MontaPaginaComplementar() {
    // Shorter rows are not stretched to the edge.
    constexpr int LarguraDaLinha = 900;
    TItens linhas;
    std::vector<TEdit*> todos;
    for (const QStringList& colunas : Tabela.Ficha.Complemento) {
        TItens edits;
        int ocupada = 0;
        for (const QString& coluna : colunas) {
            const TCampo* campo = Tabela.Dados.AchaCampo(coluna);
            if (!campo) continue;
            auto* edit = new TEdit(Tabela.Dados, coluna);
            todos.push_back(edit);
            edits.emplace_back(campo->Titulo(), edit, LarguraNaPagina(*campo));
            ocupada += edits.back().Peso;
        }
        if (ocupada < LarguraDaLinha) edits.push_back(Mola(LarguraDaLinha - ocupada));
        linhas.push_back(Linha(edits));
    }
    // Enter goes through the whole record: the grid's columns, then these, and back to the grid.
    if (!todos.empty()) {
        Grid1->AoConcluirLinha = [primeiro = todos.front()] { Foco(primeiro); };
        AoTeclar(todos.back(), Qt::Key_Return, [this] {
            GravarClick();
            Foco(Grid1);
            Grid1->SelecionaColuna(0);
        });
    }
    return Coluna(linhas);
}

TAba TTabelasAdmin::PaginaDeMemo(const TPaginaFicha& pagina, TGradeTabela& grade) {
    TDataset& dados = *grade.Dataset();
    const QString titulo = pagina.Titulo.isEmpty() ? dados[pagina.Coluna].Titulo() : pagina.Titulo;
    if (pagina.Formatada) return {titulo, PaginaFormatada(pagina.Coluna)};
    auto* memo = new TMemo(dados, pagina.Coluna);
    memo->setObjectName(pagina.Coluna);
    return {titulo, memo};
}

QWidget* TTabelasAdmin::PaginaFormatada(const QString& coluna) {
    auto* editor = new TEditorFormatado(Tabela.Dados, coluna);
    editor->setObjectName(coluna);
    AoEntrar(editor, [this] { GravarClick(); });
    if (TCampo& campo = Tabela.Dados[coluna]; campo.Visivel) {
        campo.AoExibir = [coluna](const TRegistro& linha) { return TextoSemFormatacao(linha[coluna].Texto()); };
    }

    const auto previsualiza = [editor] { TPreviewGenWord(editor->Texto()).Executa(); };
    const bool aDireita = Entrada.PaginasADireita;
    QToolButton* zoom = BotaoDeBarra(
        "Área", aDireita ? "paraesquerda" : "paracima", [this] { BtWordZoomClick(); },
        aDireita ? "expandir" : "aumentar para cima");
    botoesDeZoom_.push_back(zoom);
    TItens barra{BarraDeFormatacao(editor)};
    for (QToolButton* botao : {BotaoDeBarra("Impressora", "setup", EscolheImpressoraForm, "Escolher Impressora"),
                               BotaoDeBarra("Imprimir", "imprimir", previsualiza, "Imprimir agora"),
                               BotaoDeBarra("Ver página", "preview", previsualiza, "Previsualizar impressão"), zoom}) {
        botao->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        botao->setIconSize({16, 16});
        barra.push_back(botao);
    }
    return Coluna({Fila(barra), editor});
}

QWidget* TTabelasAdmin::MontaPaginaDetalhe() {
    using enum TComandoTabela;
    TTabela& detalhe = *Tabela.Detalhe;
    detalhe.PodeIncluir = Entrada.Permite(IncluirDetalhe);
    detalhe.PodeAlterar = Entrada.Permite(AlterarDetalhe);
    detalhe.PodeExcluir = Entrada.Permite(ExcluirDetalhe);
    detalhe.AoMudarSituacao += [this](const QString& situacao) {
        if (!Tabela.Dados.EmEdicao()) Status()->DefineEstado(situacao);
    };

    DbgQuery = new TGradeTabela(detalhe);
    DbgQuery->setObjectName("DbgQuery");
    DbgQuery->DestacaCampo(0);
    if (detalhe.Ficha.Ordenavel) DbgQuery->AoClicarTitulo = [this](TCampo& campo) { DbgQueryTitleClick(campo); };
    DbgQuery->AoConcluirLinha = [this] {
        Tabela.Detalhe->Dados.Grava();
        DbgQuery->Incluir();
    };
    Grid1->GradeDoDetalhe = DbgQuery;
    AoEntrar(DbgQuery, [this] { Tabela.Dados.Grava(); });
    AoDuploClique(DbgQuery, [this] { DbgQuery->Consultar(); });

    TItens partes{DbgQuery};
    for (const TPaginaFicha& pagina : detalhe.Ficha.Memos) {
        const TAba memo = PaginaDeMemo(pagina, *DbgQuery);
        partes.emplace_back(memo.Titulo, memo.Conteudo, 1);
        detalhe.Dados.DepoisDeIncluir +=
            [controle = memo.Conteudo] { Depois(controle, [controle] { Foco(controle); }); };
    }

    TItens botoes;
    const auto botao = [&](const QString& nome, const QString& rotulo, const QString& icone, const QString& dica,
                           bool permitido, TAcao acao) {
        QToolButton* novo = BotaoDeBarra(rotulo, icone, std::move(acao), dica);
        novo->setObjectName(nome);
        novo->setEnabled(permitido);
        botoes.push_back(novo);
    };
    botao("BtIncluirAux", "Incluir", "incluir", "Incluir Item", detalhe.PodeIncluir, [this] { DbgQuery->Incluir(); });
    botao("BtAlterarAux", "Alterar", "alterar", {}, detalhe.PodeAlterar, [this] { DbgQuery->Alterar(); });
    botao("BtSalvarAux", "Salvar", "gravar", "Salvar Registro", detalhe.PodeIncluir || detalhe.PodeAlterar,
          [&detalhe] { detalhe.Dados.Grava(); });
    botao("BtCancelarAux", "Cancelar", "cancelar", {}, true, [this] { DbgQuery->Cancelar(); });
    botao("BtExcluirAux", "Excluir", "excluir", "Excluir Item", detalhe.PodeExcluir, [this] { BtExcluirAuxClick(); });
    if (Entrada.Oferece(ImportarDetalhe)) {
        botao("BtImportarAux", "Importar", "importar", "Importar cadastro de estoque", Entrada.Permite(ImportarDetalhe),
              [this] { BtImportarAuxClick(); });
    }
    if (Entrada.Oferece(AjustarPrecos)) {
        auto* ajuste = new TAjustePreco(Tabela, Grid1, DbgQuery);
        ajuste->setEnabled(Entrada.Permite(AjustarPrecos));
        botoes.emplace_back(ajuste, 0);
    }
    partes.push_back(Fila(botoes));
    return Coluna(partes);
}

void TTabelasAdmin::Dimensiona() {
    const QSize tela = screen()->availableSize();
    const int parte = ParteDasPaginas();
    // A table of one column still has the whole button bar and its caption.
    int largura = std::max(Grid1->LarguraNatural() + 2 * Margem, 640);
    if (divisao_ && Entrada.PaginasADireita) largura = largura * 100 / (100 - parte);
    DefineTamanho(std::min(largura, tela.width() - 30), tela.height() * (divisao_ ? 75 : 60) / 100);
    if (!divisao_) return;
    if (Entrada.TamanhoPaginas == 0 && Entrada.Memos.empty() && !Tabela.Ficha.Complemento.empty()) {
        // The complementary page keeps the height of its rows, and the grid takes the rest.
        divisao_->setStretchFactor(0, 1);
        divisao_->setStretchFactor(1, 0);
        divisao_->setSizes({1, 1});
    } else {
        Reparte(parte);
    }
}

void TTabelasAdmin::Reparte(int parte) {
    // Sizes beyond the window's are read as proportions.
    divisao_->setSizes({(100 - parte) * 100, parte * 100});
}

}  // namespace torvic
