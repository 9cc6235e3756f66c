#include "reports/editor_modelos/editor_modelo.h"

#include "platform/report/leiaute/conferencia.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/report/pintura.h"
#include "platform/widgets/controles/vinculo.h"
#include "reports/apoio.h"
#include "reports/editor_modelos/edicao.h"
#include "reports/editor_modelos/prancheta.h"
#include "reports/modelos.h"
#include "reports/visor/visores.h"

namespace torvic {
namespace {

class EditorDeModelos : public TTesteDeRelatorio {
protected:
    ~EditorDeModelos() override { QDir(CaminhoPrograma("fastreport")).removeRecursively(); }

    static void EscolheCampo(TEditorModelo& editor, const QString& campo) {
        auto* campos = ControleDe<QTreeWidget>(editor, "Campos (duplo clique inclui)");
        Foco(campos);
        campos->setCurrentItem(campos->findItems(campo, Qt::MatchRecursive).first());
        Tecla(editor, Qt::Key_Return);
    }

    static void Arrasta(TEditorModelo& editor, QPoint de, QPoint ate) {
        QWidget* area = editor.Prancheta->viewport();
        QTest::mousePress(area, Qt::LeftButton, {}, de);
        QMouseEvent movimento(QEvent::MouseMove, ate, area->mapToGlobal(ate), Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(area, &movimento);
        QTest::mouseRelease(area, Qt::LeftButton, {}, ate);
    }

    TNoModelo Gravado() const { return LeRascunho(LeArquivo(CaminhoPrograma("fastreport/novo.fr3")), {}); }

    TPedidoFast pedido_{.Modelo = "Novo.fr3", .Dados = {DadosEmMemoria({"cliente", "valor"}, {{"PADARIA SOL", 10}})}};
};

TEST_F(EditorDeModelos, AFieldAndAPictureStayWhereTheyWerePutAfterAMoveIsUndone) {
    QImage figura(60, 30, QImage::Format_RGB32);
    figura.fill(Qt::red);
    ASSERT_TRUE(figura.save(PreparaCaminho("tmp/figura.png")));
    robo_.Janela<TEditorModelo>([](TEditorModelo& editor) {
        EscolheCampo(editor, "cliente");
        const TCaminhoNo campo = editor.Selecao();
        Clica(editor, "Figura");
        const QRect lugar = editor.Prancheta->LugarDe(campo);
        const QPoint dezMilimetros(lugar.width() / 4, 0);
        Arrasta(editor, lugar.center(), lugar.center() + dezMilimetros);
        EXPECT_EQ(TextoDoControle(ControleDe(editor, "Esquerda (mm)")), "10");
        Tecla(editor, Qt::CTRL | Qt::Key_Z);
        Clica(editor, "Sem dados");
        Tecla(editor, Qt::CTRL | Qt::Key_S);
    });
    robo_.Arquivo(CaminhoPrograma("tmp/figura.png")).Janela<TPreImprimeFast>([](auto&) {});
    TPedidoFast desenho = pedido_;
    desenho.TituloPrincipal = "DESIGNREPORT";
    EXPECT_TRUE(ImprimeFast(desenho));

    const TDocumento documento = Prepara(CarregaModelo(pedido_));
    EXPECT_THAT(Lido(documento), HasSubstr("PADARIA SOL"));
    for (const TOperacao& operacao : documento.Paginas.at(0).Operacoes) {
        const auto* texto = std::get_if<TOpTexto>(&operacao);
        if (texto && texto->Texto == "PADARIA SOL") EXPECT_EQ(texto->Caixa.topLeft(), QPointF(10, 22));
    }
    EXPECT_EQ(ImagemDaPagina(documento, 1, MmPorPolegada).pixelColor(10 + 42 + 15, 22 + 7), QColor(Qt::red));
}

TEST_F(EditorDeModelos, KeysMouseAndPropertiesChangeTheTemplate) {
    TEditorModelo editor(pedido_);
    Ativa(editor);
    EscolheCampo(editor, "valor");
    for (const QKeyCombination tecla :
         {QKeyCombination(Qt::Key_Right), Qt::CTRL | Qt::Key_Down, Qt::SHIFT | Qt::Key_Left})
        QTest::keyClick(editor.windowHandle(), tecla.key(), tecla.keyboardModifiers());
    Preenche(ControleDe(editor, "Texto"), "R$ \"[valor|0.00]\"");
    Clica(editor, "Negrito");
    Preenche(ControleDe(editor, "Tamanho da letra (0 = padrão)"), "10,5");
    Clica(editor, "Salvar");
    EXPECT_THAT(EscreveRascunho(Gravado()).toStdString(),
                HasSubstr("  linha 6\n    texto 1 0.1 39 5 \"R$ \\\"[valor|0.00]\\\"\" negrito tamanho=10.5\n"));

    // Into the footer, whose handle then cannot make it lower than what it holds.
    const TCaminhoNo rodape = FaixasEmOrdem(Gravado()).back();
    const QRect lugar = editor.Prancheta->LugarDe(editor.Selecao());
    Arrasta(editor, lugar.center(), lugar.center() + QPoint(0, lugar.height() * 7 / 5));
    EXPECT_EQ(PaiDe(editor.Selecao()), rodape);
    const QRect faixa = editor.Prancheta->LugarDe(rodape);
    Arrasta(editor, faixa.center(), faixa.center());
    Arrasta(editor, {faixa.center().x(), faixa.bottom()}, {faixa.center().x(), 0});
    Clica(editor, "Salvar");
    EXPECT_EQ(Gravado().Em(rodape).Medida(0), Gravado().Em(rodape).Filhos.back().Caixa().bottom());

    Foco(editor.Prancheta);
    Tecla(editor, Qt::Key_Delete);
    robo_.Sim("gravar as alterações");
    editor.close();
    EXPECT_EQ(Gravado().Filho("rodape"), nullptr);
}

TEST_F(EditorDeModelos, ABrokenTemplateIsNeverSavedAndAFailedSaveKeepsTheWork) {
    TEditorModelo editor(pedido_);
    Ativa(editor);
    EscolheCampo(editor, "valor");
    Clica(editor, "Salvar");
    const TNoModelo bom = Gravado();
    for (const char* texto : {"[valor", "[nada]"}) {
        Preenche(ControleDe(editor, "Texto"), texto);
        robo_.Ok("novo.fr3, linha 9");
        Clica(editor, "Salvar");
        EXPECT_EQ(Gravado(), bom);
    }

    Preenche(ControleDe(editor, "Texto"), "[cliente]");
    QDir(CaminhoPrograma("fastreport")).removeRecursively();
    ASSERT_TRUE(QDir().mkpath(CaminhoPrograma("fastreport/novo.fr3")));
    robo_.Sim("gravar as alterações").Ok("novo.fr3");
    editor.close();
    EXPECT_TRUE(editor.isVisible());
    robo_.Nao("gravar as alterações");
    editor.close();

    robo_.Ok("inválido");
    EXPECT_FALSE(ImprimeFast({.Modelo = "../fora.fr3", .TituloPrincipal = "DESIGNREPORT"}));
}

TEST_F(EditorDeModelos, BandsGoWhereTheyFitAndAreListedAsTheyPrint) {
    TNoModelo raiz = ModeloNovo("Frx01");
    EXPECT_THROW(IncluiFaixa(raiz, {}, "grupo", "Frx01"), TErro);
    const TCaminhoNo linha = FaixasEmOrdem(raiz)[1];
    const TCaminhoNo grupo = IncluiFaixa(raiz, linha, "grupo", "Frx01");
    IncluiFaixa(raiz, linha, "fecho", "Frx01");
    IncluiFaixa(raiz, PaiDe(linha), "detalhe", "Frx02");
    IncluiFaixa(raiz, grupo, "sumario", "Frx01");
    QStringList ordem;
    for (const TCaminhoNo& faixa : FaixasEmOrdem(raiz)) ordem << raiz.Em(PaiDe(faixa)).Tipo + ' ' + raiz.Em(faixa).Tipo;
    EXPECT_THAT(ordem, ElementsAre("modelo cabecalho", "grupo abertura", "detalhe linha", "detalhe linha",
                                   "grupo fecho", "detalhe fecho", "modelo sumario", "modelo rodape"));
    EXPECT_NO_THROW(MontaModelo(EscreveRascunho(raiz), pedido_));
}

TEST_F(EditorDeModelos, EveryShippedTemplateGivesTheSamePagesOnceWrittenAndReadBack) {
    const QFileInfoList modelos = QDir(":/reports/modelos").entryInfoList();
    ASSERT_FALSE(modelos.isEmpty());
    for (const QFileInfo& modelo : modelos) {
        SCOPED_TRACE(modelo.fileName().toStdString());
        const TPedidoFast pedido{.Modelo = modelo.fileName()};
        const auto paginas = [&](const QString& arquivo) {
            TLayout layout = MontaModelo(LeArquivo(arquivo), pedido);
            UsaDadosDeExemplo(layout);
            const TDocumento documento = Prepara(layout);
            QList<QImage> imagens;
            for (int i = 1; i <= documento.TotalPaginas(); ++i) imagens << ImagemDaPagina(documento, i, 72);
            return imagens;
        };
        TEditorModelo editor(pedido);
        Clica(editor, "Salvar");
        SalvaPng(editor, "editor_" + modelo.baseName());
        EXPECT_EQ(paginas(CaminhoPrograma("fastreport/" + modelo.fileName())), paginas(modelo.filePath()));
    }
}

}  // namespace
}  // namespace torvic
