#include "platform/widgets/controles.h"

#include <QClipboard>
#include <QDrag>
#include <QGuiApplication>
#include <QInputMethodEvent>
#include <QMenu>
#include <QRandomGenerator>
#include <QTabWidget>
#include <QTemporaryDir>
#include <QTest>
#include <QTextEdit>
#include <QTimer>

#include "platform/hoje.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles/escolha_imagem.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/grade/marca.h"
#include "support/gestos_grade.h"
#include "support/robo.h"
#include "support/servidor.h"

namespace torvic {
namespace {

/// A small registry form over a real table.
struct TCadastro : TForm {
    TCadastro() : TForm("Cadastro") {
        Conexao.Executa(
            "create table pessoa (recno int auto_increment primary key, nome varchar(12), uf varchar(2), limite double,"
            " desde date, ativo varchar(1), obs text, foto blob) charset latin1");
        Conexao.Executa(
            "insert into pessoa (nome, uf, limite, desde, ativo) values ('Ana', 'BA', 1234.5, '2024-03-15', 'S'),"
            " ('Beto', 'XX', null, null, 'N'), ('Caio', 'SP', -7, '2020-01-02', 'S')");
        Dados["recno"].SomenteLeitura = true;
        Dados["obs"].Visivel = Dados["foto"].Visivel = false;
        Dados.Abre(Conexao, TSelecao{.Tabela = "pessoa", .Ordem = "nome"});
        Grade->DefineLista("uf", {"BA", "SE", "SP"});
        Barra()->Adiciona("&Salvar", "gravar", [this] { Dados.Grava(); });
        Monta({Linha({{"Nome", Nome}, {"UF", Uf}, {"Limite", Limite}, {"Desde", Desde}, Ativo}),
               Linha({{"Observação", Obs, 3}, {"Foto", Foto}}), Grade});
        DefineTamanho(720, 420);
        DefineExibicaoDeErros([this](const QString& erro) { Erros << erro; });
        Ativa(*this);
    }
    ~TCadastro() override { DefineExibicaoDeErros({}); }

    TValor Gravado(const QString& coluna, int recno = 1) {
        return Conexao.Valor({"select ? from pessoa where recno=?", Identificador(coluna), recno});
    }

    TConexao Conexao{BancoDeTeste()};
    TDataset Dados;
    TEdit* Nome = new TEdit(Dados, "nome", {.Maiusculas = true});
    TCombo* Uf = new TCombo(Dados, "uf", {.Itens = {"BA", "SE", "SP"}, .Largura = 3});
    TEditNumero* Limite = new TEditNumero(Dados, "limite");
    TEditData* Desde = new TEditData(Dados, "desde");
    TCheck* Ativo = new TCheck("Ativo", Dados, "ativo");
    TMemo* Obs = new TMemo(Dados, "obs");
    TImagem* Foto = new TImagem(Dados, "foto");
    TGrade* Grade = new TGrade(Dados);
    QStringList Erros;
};

TEST(Controles, FollowTheRowWithoutEditingIt) {
    TCadastro form;
    SalvaPng(form, "controles");
    EXPECT_EQ(form.Nome->Texto(), "Ana");
    EXPECT_EQ(form.Limite->Texto(), "1.234,50");
    EXPECT_EQ(form.Desde->Data(), TData(2024, 3, 15));
    EXPECT_TRUE(form.Ativo->Marcado());
    Digita(form, "\n\n\n\n\n");
    EXPECT_FALSE(form.Dados.EmEdicao());

    form.Dados.Proximo();
    EXPECT_EQ(form.Uf->Texto(), "XX");
    EXPECT_TRUE(form.Limite->Vazio() && form.Desde->Vazio() && !form.Ativo->Marcado());
    form.Dados.Fecha();
    EXPECT_TRUE(form.Nome->Vazio() && form.Nome->isReadOnly());
}

TEST(Controles, StoreWhatWasTypedEvenInTheControlThatStillHasTheFocus) {
    TCadastro form;
    Preenche(form.Nome, "josé 漢da silva neto\n");
    Digita(form, "se\n10x.56\n1/2/25\n ");
    Preenche(form.Obs, "um\ndois");
    Clica(form, "Salvar");
    EXPECT_EQ(form.Conexao.Valor("select concat_ws('|',nome,uf,limite,desde,ativo,obs) from pessoa").Texto(),
              "JOSÉ DA SILV|SE|10.56|2025-02-01|N|um\r\ndois");
}

TEST(Controles, ARefusedTextKeepsTheFocusUntilEscTakesItBack) {
    TCadastro form;
    Preenche(form.Desde, "31022024\t");
    Clica(form, "Salvar");
    EXPECT_EQ(form.Erros, QStringList(2, "[31/02/2024] não é uma data válida para [Desde]."));
    EXPECT_EQ(form.ControleAtivo(), form.Desde);
    EXPECT_EQ(form.Gravado("desde").Data(), TData(2024, 3, 15));
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(form.Desde->Texto(), "15/03/2024");
    EXPECT_TRUE(form.isVisible());
}

/// Of the menu that the right button opens.
void EscolheNoMenu(QWidget* controle, const char* atalho) {
    QTest::mousePress(controle, Qt::RightButton, {}, {5, 5});
    QContextMenuEvent pedido(QContextMenuEvent::Mouse, {5, 5}, controle->mapToGlobal(QPoint(5, 5)));
    QCoreApplication::sendEvent(controle, &pedido);
    auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    for (QAction* acao : menu->actions()) {
        if (acao->text().endsWith(atalho)) acao->trigger();
    }
    menu->close();
    QTest::mouseRelease(controle, Qt::RightButton, {}, {5, 5});
}

TEST(Controles, CtrlZTakesBackAllThatWasTypedAndNothingStoredBefore) {
    TCadastro form;
    for (const char* antes : {"Ana", "JOSE"}) {
        Preenche(form.Nome, "rui 12");
        Tecla(form, Qt::CTRL | Qt::Key_Z);
        EXPECT_EQ(form.Nome->Texto(), antes);
        Preenche(form.Nome, "JOSE");
        Clica(form, "Salvar");
    }
    Preenche(form.Nome, "RUI 12");
    Clica(form, "Salvar");
    Tecla(form, Qt::CTRL | Qt::Key_Z);
    EXPECT_EQ(form.Nome->Texto(), "RUI 12");
    Preenche(form.Obs, "um");
    Clica(form, "Salvar");
    Digita(form, " dois");
    Tecla(form, Qt::CTRL | Qt::Key_Z);
    EXPECT_EQ(form.Obs->Texto(), "um");
}

TEST(Controles, WhatWasTakenBackIsTypedOver) {
    TCadastro form;
    TForm outro("Endereço");
    auto* lista = new TCombo(form.Dados, "nome", {.Itens = {"Ana", "Beto"}, .Editavel = true});
    outro.Monta({lista});
    for (const QKeyCombination volta : {QKeyCombination(Qt::Key_Escape), Qt::CTRL | Qt::Key_Z}) {
        Preenche(lista, "rui");
        Tecla(outro, volta);
        Digita(outro, "caio\n");
        EXPECT_EQ(form.Dados["nome"].Texto(), "caio");
        form.Dados.Cancela();
    }
}

TEST(Controles, CtrlZLeavesNoPartOfADateToBeCompleted) {
    TCadastro form;
    for (const char* antes : {"15/03/2024", ""}) {
        for (const char* dia : {"30122026", "30/12/26", "3012"}) {
            PreencheCelula(form.Grade, "desde", dia);
            Tecla(form, Qt::CTRL | Qt::Key_Z);
            Digita(form, "\n");
            EXPECT_EQ(form.Desde->Texto(), antes) << dia;
        }
        form.Dados.Proximo();
    }
    TForm filtro("Filtro");
    auto* solto = new TEditData;
    filtro.Monta({solto, new TEdit});
    for (TEditData* data : {solto, form.Desde}) {
        const QString antes = data->Texto();
        Preenche(data, "30122026");
        EscolheNoMenu(data, "Ctrl+Z");
        EXPECT_EQ(data->Texto(), antes);
    }
    Preenche(solto, "31122026\n");
    Foco(solto);
    Tecla(filtro, Qt::Key_Home);
    Digita(filtro, "05012027");
    Tecla(filtro, Qt::CTRL | Qt::Key_Z);
    EXPECT_EQ(solto->Texto(), "31/12/2026");
    Digita(filtro, "6/1/27");
    EXPECT_EQ(solto->Data(), TData(2027, 1, 6));
}

/// An "s" in the column of the reconciled titles settles the whole title as soon as the row is left.
TEST(Controles, WhatWasTypedInACellAndTakenBackDoesNotReachTheRow) {
    TCadastro form;
    const TAcao gestos[] = {[&] { Tecla(form, Qt::Key_Escape); }, [&] { Tecla(form, Qt::CTRL | Qt::Key_Z); },
                            [&] { form.Dados.Cancela(); },
                            [&] {
                                form.Dados.Descarrega();  // as F3 does, to look it up
                                Tecla(form, Qt::Key_Escape);
                            }};
    for (const TAcao& desfaz : gestos) {
        for (const auto& [coluna, texto] :
             {std::pair{"uf", "s"}, {"uf", "sp"}, {"nome", "rui 12"}, {"limite", "7,5"}}) {
            const TValor antes = form.Gravado(coluna);
            PreencheCelula(form.Grade, coluna, texto);
            desfaz();
            Tecla(form, Qt::Key_Down);
            EXPECT_EQ(form.Gravado(coluna), antes) << texto;
            Tecla(form, Qt::Key_Up);
        }
    }
}

TEST(Controles, EscTakesBackWhatWasChosenInTheListOfACell) {
    TCadastro form;
    const auto escolhe = [&](int nome) {
        ClicaCelula(form.Grade, 0, "uf");
        Tecla(form, Qt::Key_F2);
        auto* lista = ControleDe<TCombo>(*form.Grade);
        lista->showPopup();
        const QRect item = lista->view()->visualRect(lista->model()->index(nome, 0));
        QTest::mouseClick(lista->view()->viewport(), Qt::LeftButton, {}, item.center());
    };
    for (const bool outroCampo : {false, true}) {
        if (outroCampo) PreencheCelula(form.Grade, "nome", "RUI\n");
        escolhe(2);
        EXPECT_EQ(form.Dados["uf"].Texto(), "SP");
        Tecla(form, Qt::Key_Escape);
        EXPECT_EQ(form.Dados["uf"].Texto(), "BA");
        EXPECT_EQ(form.Dados.EmEdicao(), outroCampo);
    }
    // But not that the user herself has gone back to what is stored.
    PreencheCelula(form.Grade, "uf", "SP\n");
    escolhe(0);
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(form.Dados["uf"].Texto(), "BA");
}

TEST(Controles, ARefusedEditLeavesThemAsTheyWere) {
    TCadastro form;
    form.Dados.AntesDeEditar += [] { Aborta(); };
    Preenche(form.Nome, "x");
    Clica(form.Ativo);
    PreencheCelula(form.Grade, "nome", "x");
    EXPECT_EQ(form.Nome->Texto(), "Ana");
    EXPECT_TRUE(form.Ativo->Marcado());
    EXPECT_FALSE(form.Dados.EmEdicao());
}

TEST(Controles, APictureIsScaledDownUntilItsColumnHoldsIt) {
    TCadastro form;
    QImage ruido(900, 600, QImage::Format_RGB32);
    QRandomGenerator(1).fillRange(reinterpret_cast<quint32*>(ruido.bits()), 900 * 600);
    form.Foto->DefineImagem(ruido);
    form.Dados.Proximo();
    EXPECT_TRUE(form.Foto->Vazio());
    EXPECT_FALSE(QImage::fromData(form.Gravado("foto").Bytes()).isNull());
    form.Dados.Primeiro();
    form.Foto->Limpa();
    form.Dados.Grava();
    EXPECT_TRUE(form.Gravado("foto").Nulo());
}

TEST(Controles, APictureOfFewColoursIsScaledWithoutSpeckles) {
    QImage logo(900, 600, QImage::Format_Indexed8);
    logo.setColorTable({qRgb(254, 254, 254), qRgb(247, 249, 251), qRgb(0, 0, 0)});
    logo.fill(0);
    const QTemporaryDir pasta;
    logo.save(pasta.filePath("logo.png"));
    const QImage menor = LeImagem(pasta.filePath("logo.png")).scaledToWidth(760, Qt::SmoothTransformation);
    int claro = 255;
    for (int y = 0; y < menor.height(); ++y) {
        for (int x = 0; x < menor.width(); ++x) claro = std::min(claro, qRed(menor.pixel(x, y)));
    }
    EXPECT_GE(claro, 253);
}

TEST(Controles, UnboundOnesTidyWhatWasTyped) {
    TForm form("Filtro");
    auto* data = new TEditData;
    auto* momento = new TEditData(TFormatoData::DataHora);
    auto* valor = new TEditNumero;
    auto* cep = new TEdit({.Mascara = "99999-999;1;_"});
    auto* lista = new TListaMarcavel({"Normal", "Com Lote"});
    form.Monta({data, momento, valor, cep, lista});
    EXPECT_TRUE(data->Vazio() && cep->Vazio() && !data->Valida());
    Digita(form, "150324\n29/02/2024\n1500.5\n41000123\n ");
    EXPECT_EQ(data->Texto(), "15/03/2024");
    EXPECT_EQ(momento->Texto(), "29/02/2024 00:00");
    EXPECT_EQ(valor->Texto(), "1.500,50");
    EXPECT_EQ(valor->Valor(), 1500.5_rs);
    EXPECT_EQ(cep->Texto(), "41000-123");
    EXPECT_EQ(lista->Marcados(), QStringList{"Normal"});
    for (const auto& [digitado, lido] : {std::pair{"1.500,25", 1500.25_rs}, {"1.234.567,8", 1234567.8_rs}}) {
        Preenche(valor, digitado);
        EXPECT_EQ(valor->Valor(), lido);
    }
    Preenche(data, "31042024\n");
    EXPECT_FALSE(data->Vazio() || data->Valida());
    // Without a year it is the day nearest to today, across a new year too. A plan worked out of it follows.
    TData seguido;
    data->AoAlterar += [&] { seguido = data->Data(); };
    for (const int dias : {-100, 100}) {
        const TData perto = TDataHora::DoRelogio().Data + dias;
        Preenche(data, ParaQt(perto.Brasileiro()).left(5).remove('/') + "\n");
        EXPECT_EQ(data->Data(), perto);
        EXPECT_EQ(seguido, perto);
    }
}

TEST(Controles, APeriodTypedWithoutYearsDoesNotEndBeforeItBegins) {
    const QScopedValueRollback hoje(
        DiaDeHoje, +[] { return TData(2026, 12, 29); });
    TForm form("Filtro");
    auto* inicio = new TEditData;
    auto* fim = new TEditData;
    inicio->ComecaPeriodoAte(fim);
    form.Monta({inicio, fim, new TEdit});
    struct TCaso {
        const char *Digitado, *Inicio, *Fim;
    };
    for (const auto& [digitado, primeiro, ultimo] : std::initializer_list<TCaso>{
             {"1/1\n31/12", "01/01/2026", "31/12/2026"},
             {"1/1\n31/12\n", "01/01/2026", "31/12/2026"},
             {"1/1\n31/1\n", "01/01/2027", "31/01/2027"},
             {"1/12\n30/11/2024\n", "01/12/2023", "30/11/2024"},
             {"1/1/2027\n31/12\n", "01/01/2027", "31/12/2026"},
         }) {
        inicio->Limpa();
        fim->Limpa();
        Foco(inicio);
        Digita(form, digitado);
        EXPECT_EQ(inicio->Texto() + ' ' + fim->Texto(), QString(primeiro) + ' ' + ultimo) << digitado;
        EXPECT_EQ(inicio->text(), primeiro) << digitado;
    }
    // The end that was there is corrected.
    inicio->DefineTexto("01/12/2026");
    Preenche(inicio, "1/1\n");
    EXPECT_EQ(inicio->text(), "01/01/2026");
    Preenche(fim, "31/1/2027\n");
    EXPECT_EQ(inicio->text(), "01/01/2027");
}

TEST(Controles, APeriodOfDaysThatAreOverMayEndWithItsMonthOrYear) {
    static TData dia;
    const QScopedValueRollback hoje(
        DiaDeHoje, +[] { return dia; });
    TForm form("Filtro");
    auto* inicio = new TEditData;
    auto* fim = new TEditData;
    inicio->ComecaPeriodoAte(fim, TDias::Passados);
    form.Monta({inicio, fim, new TEdit});
    struct TCaso {
        TData Hoje;
        const char *Digitado, *Periodo;
    };
    for (const auto& [data, digitado, periodo] : std::initializer_list<TCaso>{
             {{2026, 12, 31}, "1/1\n30/6\n", "01/01/2026 30/06/2026"},
             {{2026, 12, 31}, "1/1\n31/12\n", "01/01/2026 31/12/2026"},
             {{2026, 12, 31}, "1/1\n31/1\n", "01/01/2026 31/01/2026"},
             {{2026, 12, 31}, "\n30/6\n", " 30/06/2026"},
             {{2027, 1, 2}, "1/1\n30/6\n", "01/01/2026 30/06/2026"},
             {{2027, 1, 2}, "1/1\n31/12\n", "01/01/2026 31/12/2026"},
             {{2027, 1, 2}, "1/7\n31/7\n", "01/07/2026 31/07/2026"},
             {{2027, 1, 2}, "1/1\n31/1\n", "01/01/2027 31/01/2027"},
             {{2026, 10, 15}, "1/10\n31/10\n", "01/10/2026 31/10/2026"},
             {{2026, 10, 15}, "1/1\n31/12\n", "01/01/2026 31/12/2026"},
             {{2026, 10, 15}, "\n31/10\n", " 31/10/2026"},
             {{2026, 10, 15}, "1/1/2024\n31/10\n", "01/01/2024 31/10/2026"},
             {{2026, 10, 15}, "1/11\n30/11\n", "01/11/2025 30/11/2025"},
         }) {
        dia = data;
        inicio->Limpa();
        fim->Limpa();
        Foco(inicio);
        Digita(form, digitado);
        EXPECT_EQ(inicio->Texto() + ' ' + fim->Texto(), periodo) << data.Brasileiro() << ' ' << digitado;
    }
}

TEST(Controles, ACommandReadsADateTypedWithoutItsYearAndNotYetLeft) {
    TForm form("Baixa");
    auto* dia = new TEditData;
    TData lido;
    form.Monta({dia, Botao("&Siga", "siga", [&] { lido = dia->Data(); })});
    form.show();
    dia->setFocus();
    const TData hoje = TDataHora::DoRelogio().Data;
    Digita(form, ParaQt(hoje.Brasileiro()).left(5));
    Tecla(form, Qt::ALT | Qt::Key_S);
    EXPECT_EQ(lido, hoje);
    EXPECT_TRUE(dia->hasFocus());
}

void Cola(QWidget* controle, const QString& texto) {
    QGuiApplication::clipboard()->setText(texto);
    Preenche(controle, "");
    Tecla(*controle->window(), Qt::CTRL | Qt::Key_V);
}

TEST(Controles, AnAmountMeansTheSameTypedOrPastedAndADoubtfulOneIsRefused) {
    const std::pair<const char*, std::optional<TMoeda>> casos[] = {
        {"1.500", 1500_rs},     {"1.500,00", 1500_rs}, {"1.500.00", 1500_rs},     {"R$ 1.500,00", 1500_rs},
        {"1500.50", 1500.5_rs}, {"-.5", -0.5_rs},      {"1.234.567", 1234567_rs}, {"1,500", {}},
        {"1,500.00", {}},       {"0.033", {}}};
    TCadastro form;
    for (const auto& [texto, valor] : casos) {
        for (const auto entra : {Preenche, Cola}) {
            form.Erros.clear();
            entra(form.Limite, texto);
            Tecla(form, Qt::Key_Return);
            EXPECT_EQ(form.Dados["limite"].Moeda(), valor.value_or(1234.5_rs)) << texto;
            EXPECT_EQ(form.Erros.filter("Limite está Incorreto").size(), !valor) << texto;
            if (!valor) EXPECT_TRUE(form.ControleAtivo() == form.Limite && form.Limite->Texto() == texto) << texto;
            form.Dados.Cancela();
        }
    }
    form.Dados["limite"].Formato = "0.000";
    for (const auto entra : {Preenche, Cola}) {
        entra(form.Limite, "0.033");
        Tecla(form, Qt::Key_Return);
        EXPECT_EQ(form.Dados["limite"].Moeda(), 0.033_rs);
    }
}

TEST(Controles, AWholeNumberRefusesAFractionInsteadOfLosingItsComma) {
    TCadastro form;
    form.Conexao.Executa("alter table pessoa add dias smallint");
    form.Dados.Abre(form.Conexao, TSelecao{.Tabela = "pessoa", .Ordem = "nome"});
    auto* solto = new TEditNumero({.Casas = 0});
    auto* ligado = new TEditNumero(form.Dados, "dias", {.Casas = 0});
    TForm dias("Dias");
    dias.Monta({solto, ligado});
    const std::pair<const char*, std::optional<int>> casos[] = {{"1.500", 1500}, {"1.500,00", 1500}, {"30,0", 30},
                                                                {"2,5", {}},     {"2.5", {}},        {"2,", {}}};
    for (const auto& [texto, valor] : casos) {
        for (TEditNumero* edit : {solto, ligado}) {
            form.Erros.clear();
            Preenche(edit, texto);
            Tecla(dias, Qt::Key_Return);
            EXPECT_EQ(form.Erros.filter("não é um número inteiro").size(), !valor) << texto;
            if (valor) EXPECT_EQ(edit->Inteiro(), *valor) << texto;
            if (!valor) EXPECT_EQ(edit->selectedText(), edit->Texto());
            solto->Limpa();
            form.Dados.Cancela();
        }
    }
}

int LugarDoCursor(QLineEdit& edit, int cursor) {
    int x = 0;
    while (edit.cursorPositionAt({x, 8}) < cursor) ++x;
    return x;
}

void ColaPeloMenu(QWidget* controle, const QString& texto) {
    QGuiApplication::clipboard()->setText(texto);
    controle->clearFocus();
    EscolheNoMenu(controle, "Ctrl+V");
}

TEST(Controles, ADateTakesAnyMarkBetweenItsNumbersAndNoLetter) {
    TForm form("Filtro");
    auto* data = new TEditData;
    auto* momento = new TEditData(TFormatoData::DataHora);
    auto* hora = new TEditData(TFormatoData::Hora);
    form.Monta({data, momento, hora});
    for (const auto entra : {Preenche, Cola, ColaPeloMenu}) {
        for (const char* texto : {"1.11.26", "1-11-2026", "01,11,2026", "1 11 26", "1/11/2026", "011126"}) {
            entra(data, texto);
            Tecla(form, Qt::Key_Return);
            EXPECT_EQ(data->Data(), TData(2026, 11, 1)) << texto;
        }
        entra(momento, "1.11.2026 8.30");
        EXPECT_EQ(momento->DataHora().Iso(), "2026-11-01 08:30:00");
        entra(hora, "1.30");
        EXPECT_EQ(hora->Texto(), "1:30");
        entra(hora, "17");
        EXPECT_EQ(hora->Texto(), "17:00");
    }
    Cola(data, "2012-01-05 10:00:00");
    EXPECT_EQ(data->Data(), TData(2012, 1, 5));
    data->selectAll();
    Digita(form, "x ");
    EXPECT_EQ(data->Data(), TData(2012, 1, 5));
    data->DefineTexto("28/12/2026");
    data->home(false);
    Digita(form, "10/1/2027");
    EXPECT_EQ(data->Data(), TData(2027, 1, 10));
}

TEST(Controles, TheAmountOnWhichAWindowOpensIsTypedOver) {
    TForm form("Recibo");
    auto* valor = new TEditNumero;
    valor->DefineValor({});
    form.Monta({valor});
    valor->setFocus();
    Digita(form, "5");
    EXPECT_EQ(valor->Valor(), 5);
}

TEST(Controles, AFirstClickIsToTypeOverAnAmountOrADateAndASecondToCorrectIt) {
    TForm form("Visita");
    auto* nome = new TEdit;
    auto* valor = new TEditNumero;
    auto* dia = new TEditData;
    form.Monta({nome, valor, dia});
    valor->DefineValor({});
    dia->DefineTexto("28/12/2026");
    nome->setFocus();
    // An amount stands at the right, and most of its field is before it.
    const auto clica = [](QWidget* controle) { QTest::mouseClick(controle, Qt::LeftButton, {}, {12, 8}); };
    clica(valor);
    Digita(form, "150");
    EXPECT_EQ(valor->Valor(), 150);
    clica(valor);
    Digita(form, "2");
    EXPECT_EQ(valor->Valor(), 2150);
    clica(dia);
    Digita(form, "5/1/27\n");
    EXPECT_EQ(dia->Data(), TData(2027, 1, 5));

    valor->DefineValor({});
    ColaPeloMenu(valor, "150");
    EXPECT_EQ(valor->Valor(), 150);
    ColaPeloMenu(dia, "8/1/2027");
    EXPECT_EQ(dia->Data(), TData(2027, 1, 8));

    // It is the first one, too, where a key or the window had brought the focus.
    valor->DefineValor({});
    Foco(nome);
    Tecla(form, Qt::Key_Tab);
    clica(valor);
    Digita(form, "15\n");
    EXPECT_EQ(valor->Valor(), 15);
    QTest::mouseClick(dia, Qt::LeftButton, {}, {LugarDoCursor(*dia, 10), 8});
    Digita(form, "9/1/2027\n");
    EXPECT_EQ(dia->Data(), TData(2027, 1, 9));

    // A word of "08/01/2027" is only its day.
    for (const int x : {12, 40, 60}) {
        QTest::mouseClick(dia, Qt::LeftButton, {}, {x, 8});
        QTest::mouseDClick(dia, Qt::LeftButton, {}, {x, 8});
        QTest::mouseRelease(dia, Qt::LeftButton, {}, {x, 8});
        Digita(form, "5/2/27\n");
        EXPECT_EQ(dia->Data(), TData(2027, 2, 5));
        dia->DefineTexto("08/01/2027");
    }
}

TEST(Controles, AClickOnAFullFieldOfAFewLettersLetsThemBeTypedOver) {
    TForm form("Conta");
    auto* dias = new TEdit({.Tamanho = 2});
    auto* cep = new TEdit({.Tamanho = 9});
    form.Monta({dias, cep});
    dias->DefineTexto("05");
    cep->DefineTexto("01310-100");
    form.show();
    for (const char* digitado : {"10", "15"}) {
        QTest::mouseClick(dias, Qt::LeftButton);
        Digita(form, digitado);
        EXPECT_EQ(dias->Texto(), digitado);
    }
    QTest::mouseClick(cep, Qt::LeftButton);
    EXPECT_FALSE(cep->hasSelectedText());
}

TEST(Controles, TheHourOfAMomentIsTypedWithoutItsDay) {
    TForm form("Visita");
    auto* nome = new TEdit;
    auto* inicio = new TEditData(TFormatoData::DataHora);
    form.Monta({nome, inicio});
    form.show();
    for (const bool peloTeclado : {false, true}) {
        for (const auto& [texto, hora] :
             {std::pair("1430", "14:30:00"), std::pair("9:30", "09:30:00"), std::pair("14", "14:00:00")}) {
            inicio->DefineTexto("28/12/2026 03:10");
            Foco(nome);
            if (peloTeclado) Tecla(form, Qt::Key_Tab);
            QTest::mouseClick(inicio, Qt::LeftButton, {}, {LugarDoCursor(*inicio, 13), 8});
            Digita(form, texto);
            EXPECT_EQ(inicio->DataHora().Iso(), std::string("2026-12-28 ") + hora) << texto << peloTeclado;
        }
    }
    for (const char* texto : {"5/1/2027 14:30", "05/01/2027 14:30", "5/1/27 14:30"}) {
        for (const bool colado : {false, true}) {
            inicio->DefineTexto("28/12/2026 03:10");
            Foco(nome);
            QTest::mouseClick(inicio, Qt::LeftButton, {}, {LugarDoCursor(*inicio, 13), 8});
            QGuiApplication::clipboard()->setText(texto);
            colado ? Tecla(form, Qt::CTRL | Qt::Key_V) : Digita(form, texto);
            EXPECT_EQ(inicio->DataHora().Iso(), "2027-01-05 14:30:00") << texto << colado;
        }
    }
    inicio->DefineTexto("28/12/2026 03:10");
    for (const auto& [texto, hora] : {std::pair("10:10", "10:10:00"), std::pair("9:05", "09:05:00")}) {
        Foco(nome);
        Tecla(form, Qt::Key_Tab);
        Digita(form, texto);
        EXPECT_EQ(inicio->DataHora().Iso(), std::string("2026-12-28 ") + hora) << texto;
    }
    const QScopedValueRollback hoje(
        DiaDeHoje, +[] { return TData(2027, 1, 4); });
    const TData amanha = DiaDeHoje() + 1;
    const QString dia = QString("%1/%2").arg(amanha.Dia()).arg(amanha.Mes());
    for (const bool colado : {false, true}) {
        Foco(nome);
        Tecla(form, Qt::Key_Tab);
        QGuiApplication::clipboard()->setText(dia + " 9:15");
        colado ? Tecla(form, Qt::CTRL | Qt::Key_V) : Digita(form, dia + " 9:15");
        EXPECT_EQ(inicio->DataHora().Iso(), amanha.Iso() + " 09:15:00") << colado;
    }
    Foco(nome);
    Tecla(form, Qt::Key_Tab);
    Digita(form, QString::asprintf("%02d%02d 0915", amanha.Dia(), amanha.Mes()));
    EXPECT_EQ(inicio->DataHora().Iso(), amanha.Iso() + " 09:15:00");
    const QString doisDigitos = QString::asprintf("%02d/%02d", amanha.Dia(), amanha.Mes());
    const std::pair<QString, std::string> semDoisPontos[] = {{dia + " 1530", amanha.Iso() + " 15:30:00"},
                                                             {dia + " 830", amanha.Iso() + " 08:30:00"},
                                                             {dia + " 9", amanha.Iso() + " 09:00:00"},
                                                             {doisDigitos + " 14", amanha.Iso() + " 14:00:00"},
                                                             {doisDigitos + " 14h", amanha.Iso() + " 14:00:00"},
                                                             {"05/01/2027 9", "2027-01-05 09:00:00"},
                                                             {"05/01/27 14", "2027-01-05 14:00:00"},
                                                             {doisDigitos, amanha.Iso() + " 14:00:00"},
                                                             {"05/01/14", "2014-01-05 14:00:00"},
                                                             {"05 01 2027", "2027-01-05 14:00:00"},
                                                             {doisDigitos + " 0:00", amanha.Iso() + " 00:00:00"}};
    for (const auto& [texto, momento] : semDoisPontos) {
        Foco(nome);
        Tecla(form, Qt::Key_Tab);
        Digita(form, texto);
        EXPECT_EQ(inicio->DataHora().Iso(), momento) << texto.toStdString();
    }
}

TEST(Controles, ANameWithABlankIsTypedWholeOnAListAndEnterMovesOn) {
    TForm form("Custódia");
    auto* conta = new TCombo({.Itens = {"BRADESCO 1", "BRADESCO 2", "CAIXA"}});
    auto* forma = new TCombo({.Itens = {"BOLETO", "CHEQUE"}});
    form.Monta({conta, forma});
    form.show();
    Foco(conta);
    Digita(form, "BRADESCO 2\nCHEQUE");
    EXPECT_EQ(conta->Texto(), "BRADESCO 2");
    EXPECT_EQ(forma->Texto(), "CHEQUE");
    for (const auto& [digitado, escolhe] : {std::pair("OTAVIO G", "Otávio Garçom"),
                                            {"iris", "Íris"},
                                            {"otavio", "Otávio"},
                                            {"'", "Otávio"},
                                            {"ot'avio g", "Otávio Garçom"}}) {
        auto* vendedor = new TCombo({.Itens = {"Otávio", "Otávio Garçom", "Íris"}});
        vendedor->setCurrentIndex(0);
        TForm comissao("Comissão");
        comissao.Monta({vendedor});
        comissao.show();
        Foco(vendedor);
        Digita(comissao, digitado);
        EXPECT_EQ(vendedor->Texto(), escolhe) << digitado;
    }

    auto* empresas = new TListaMarcavel({"LOJA CENTRO", "LOJA SUL"});
    TForm acesso("Acesso");
    acesso.Monta({empresas});
    acesso.show();
    Foco(empresas);
    Digita(acesso, "LOJA SUL");
    EXPECT_EQ(empresas->Marcados(), QStringList());

    QTest::qWait(QApplication::keyboardInputInterval() + 50);
    Tecla(acesso, Qt::Key_Space);
    EXPECT_EQ(empresas->Marcados(), QStringList("LOJA SUL"));
    acesso.close();
    for (const Qt::Key tecla : {Qt::Key_Space, Qt::Key_F3}) {
        Foco(conta);
        Tecla(form, tecla);
        ASSERT_TRUE(QApplication::activePopupWidget());
        QApplication::activePopupWidget()->close();
    }
}

TEST(Controles, AClickBesideAnOpenListTakesTheNameTypedThereAndReachesTheFieldUnderIt) {
    TForm form("Recebimento");
    auto* forma = new TCombo({.Itens = {"BOLETO", "CHEQUE"}});
    auto* historico = new TEdit;
    form.Monta({Linha({forma, historico})});
    Ativa(form);
    for (const QString digitado : {"", "c"}) {
        Foco(forma);
        forma->showPopup();
        QWidget* lista = QApplication::activePopupWidget();
        ASSERT_TRUE(lista);
        QTest::keyClicks(forma->view(), digitado);
        QTest::mouseClick(lista, Qt::LeftButton, {}, lista->mapFromGlobal(historico->mapToGlobal(QPoint(9, 9))));
        Digita(form, "chuva");
        EXPECT_EQ(forma->Texto(), digitado.isEmpty() ? "" : "CHEQUE");
        EXPECT_EQ(historico->Texto(), "chuva");
        historico->clear();
    }
}

TEST(Controles, WhatIsTypedOnTheOpenListOfAFieldStandsInItAndMarksTheNameThatItBegins) {
    TForm form("Cliente");
    auto* cidade = new TCombo({.Itens = {"SALVADOR", "SANTOS DUMONT"}, .Editavel = true, .Maiusculas = true});
    form.Monta({cidade});
    Ativa(form);
    Foco(cidade);
    const auto digita = [&](const QString& nome) {
        cidade->showPopup();
        for (const QChar letra : nome) {
            QTest::keyClick(cidade->view(), Qt::Key_Shift);  // capitals come with it
            if (letra.unicode() < 128) {
                QTest::keyClick(cidade->view(), letra.toLatin1());
                continue;
            }
            ASSERT_TRUE(cidade->view()->testAttribute(Qt::WA_InputMethodEnabled));
            QInputMethodEvent composta;
            composta.setCommitString(letra);
            QCoreApplication::sendEvent(cidade->view(), &composta);
        }
    };
    for (const auto& [digitado, fica] : {std::pair{"sal", "SALVADOR"},
                                         {"SERRA", "SERRA"},
                                         {"SANT", "SANTOS DUMONT"},
                                         {"São Paulo", "SÃO PAULO"},
                                         {"Águas", "ÁGUAS"}}) {
        digita(digitado);
        QTest::keyClick(cidade->view(), Qt::Key_Return);
        EXPECT_FALSE(QApplication::activePopupWidget());
        EXPECT_EQ(cidade->Texto(), fica);
    }
    digita("sala");
    QTest::keyClick(cidade->view(), Qt::Key_Backspace);
    QTest::keyClick(cidade->view(), Qt::Key_Down);
    QTest::keyClick(cidade->view(), Qt::Key_Return);
    EXPECT_EQ(cidade->Texto(), "SANTOS DUMONT");
    Digita(form, "Recife");
    EXPECT_EQ(cidade->Texto(), "RECIFE");
    digita("s");
    QTest::keyClick(cidade->view(), Qt::Key_Escape);
    EXPECT_EQ(cidade->Texto(), "RECIFE");
}

TEST(Controles, AQuickClickBesideAnOpenListPressesTheButtonUnderIt) {
    TForm form("Recebimento");
    auto* forma = new TCombo({.Itens = {"BOLETO", "CHEQUE"}});
    auto* salva = new QPushButton("Salvar");
    int cliques = 0;
    QObject::connect(salva, &QPushButton::clicked, [&] { ++cliques; });
    form.Monta({Linha({forma, salva})});
    Ativa(form);
    forma->showPopup();
    // The list gets the button's release before the click is handed on.
    QWidget* lista = QApplication::activePopupWidget();
    QTest::mouseClick(lista, Qt::LeftButton, {}, lista->mapFromGlobal(salva->mapToGlobal(QPoint(9, 9))));
    QCoreApplication::processEvents();
    EXPECT_EQ(cliques, 1);
}

TEST(Controles, TabAndCommandsTakeTheNameTypedOnAnOpenListAndGoOn) {
    for (const bool editavel : {false, true}) {
        TForm form("Recebimento");
        auto* conta = new TCombo({.Itens = {"BRADESCO", "CAIXA"}});
        auto* forma = new TCombo({.Itens = {"BOLETO", "CHEQUE"}, .Editavel = editavel});
        form.Monta({Linha({forma, conta})});
        Ativa(form);
        for (const QString digitado : {"", "c"}) {
            Foco(forma);
            forma->showPopup();
            ASSERT_TRUE(QApplication::activePopupWidget());
            for (const QChar letra : digitado) QTest::keyPress(forma->view(), letra.toLatin1());
            QTest::keyClick(forma->view(), Qt::Key_Tab);
            EXPECT_FALSE(QApplication::activePopupWidget());
            EXPECT_EQ(form.focusWidget(), conta);
            Digita(form, "b");
            EXPECT_EQ(forma->Texto(), digitado.isEmpty() ? "" : "CHEQUE");
            EXPECT_EQ(conta->Texto(), "BRADESCO");
        }
        QString gravado;
        for (const QKeyCombination comando : {QKeyCombination(Qt::Key_Insert), Qt::CTRL | Qt::Key_S}) {
            forma->DefineTexto("CHEQUE");
            form.Atalho(comando, [&] { gravado = forma->Texto(); });
            Foco(forma);
            forma->showPopup();
            QTest::keyPress(forma->view(), Qt::Key_Up);
            QTest::keyClick(forma->view(), comando.key(), comando.keyboardModifiers());
            EXPECT_FALSE(QApplication::activePopupWidget());
            EXPECT_EQ(std::exchange(gravado, ""), "BOLETO");
        }

        // The mouse has only passed over the other name, as when somebody looks.
        forma->showPopup();
        for (const int nome : {0, 1}) {
            const QModelIndex item = forma->model()->index(nome, 0);
            QTest::mouseMove(forma->view()->viewport(), forma->view()->visualRect(item).center());
        }
        ASSERT_EQ(forma->view()->currentIndex().row(), 1);
        QTest::keyPress(forma->view(), Qt::Key_Control);
        QTest::keyClick(forma->view(), Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(gravado, "BOLETO");
    }
}

TEST(Controles, AFieldWhoseListIsReadOnEnteringItIsTypedOver) {
    TForm form("Cliente");
    auto* cidade = new TCombo({.Itens = {"RECIFE"}, .Editavel = true});
    form.Monta({Linha({new TEdit, cidade})});
    cidade->DefineTexto("RECIFE");
    AoEntrar(cidade, [=] { cidade->DefineItens({"RECIFE", "SALVADOR"}); });
    Ativa(form);
    Digita(form, "\nSANTOS");
    EXPECT_EQ(cidade->Texto(), "SANTOS");
}

TEST(Controles, AListThatWasOnlyLookedAtChangesNothing) {
    for (const bool editavel : {false, true}) {
        for (const auto sai : {Qt::Key_Tab, Qt::Key_Return}) {
            TForm form("Cliente");
            auto* cidade = new TCombo({.Itens = {"RECIFE", "SALVADOR"}, .Editavel = editavel});
            form.Monta({Linha({cidade, new TEdit})});
            Ativa(form);
            Foco(cidade);
            if (editavel) Digita(form, "SANTOS");
            cidade->showPopup();
            QTest::keyRelease(cidade->view(), Qt::Key_F3);
            QTest::keyClick(cidade->view(), sai);
            EXPECT_FALSE(QApplication::activePopupWidget());
            EXPECT_EQ(cidade->Texto(), editavel ? "SANTOS" : "");
        }
    }
}

TEST(Controles, ANameChosenInAnotherWindowIsTypedOver) {
    TForm form("Inclusão");
    auto* nome = new TEdit;
    form.Monta({{"Nome", nome}});
    Ativa(form);
    Digita(form, "x");
    {
        TForm lista("Relação");
        Ativa(lista);
        nome->DefineTexto("HELENA");
    }
    Digita(form, "LUA");
    EXPECT_EQ(nome->Texto(), "LUA");
}

TEST(Controles, ARefusedNameIsTypedOver) {
    TForm form("Acesso");
    auto* usuario = new TCombo({.Editavel = true});
    form.Monta({{"Usuário", usuario}});
    Ativa(form);
    Digita(form, "BX");
    {
        TForm mensagem("Atenção");
        Ativa(mensagem);
        Foco(usuario);
    }
    Ativa(form);
    Digita(form, "BIA");
    EXPECT_EQ(usuario->Texto(), "BIA");
}

TEST(Controles, ANameWhoseChoiceBringsAMessageIsTypedOver) {
    TForm form("Cliente");
    auto* cidade = new TCombo({.Itens = {"RECIFE", "SALVADOR"}, .Editavel = true});
    form.Monta({cidade});
    bool avisou = false;
    cidade->AoAlterar += [&] {
        if (std::exchange(avisou, true)) return;
        TForm mensagem("Atenção");
        Ativa(mensagem);
    };
    Ativa(form);
    Foco(cidade);
    cidade->showPopup();
    QTest::keyClick(cidade->view(), Qt::Key_Down);
    QTest::keyClick(cidade->view(), Qt::Key_Return);
    ASSERT_EQ(cidade->Texto(), "RECIFE");
    Ativa(form);
    Digita(form, "OLINDA");
    EXPECT_EQ(cidade->Texto(), "OLINDA");
}

TEST(Controles, APasteKeepsWhatTheFieldCanTake) {
    TCadastro form;
    for (const auto& [colado, fica] :
         {std::pair{"Ana😀 Lú", "ANA LÚ"}, {"e\u0301xito", "ÉXITO"}, {" 982.247-2500 \n", "982.247-2500"}}) {
        Cola(form.Nome, colado);
        EXPECT_EQ(form.Nome->Texto(), fica);
    }
    Tecla(form, Qt::Key_Home);
    Digita(form, "7");
    EXPECT_EQ(form.Nome->Texto(), "982.247-2500");
    Preenche(form.Nome, "e\u0301xito");
    EXPECT_EQ(form.Nome->Texto(), "ÉXITO");
    for (const char* duvidoso : {"12 x 50", "150\t3", "100\nR$ 200\n"}) {
        form.Erros.clear();
        Cola(form.Limite, duvidoso);
        Tecla(form, Qt::Key_Return);
        EXPECT_EQ(form.Erros.size(), 1) << duvidoso;
    }
}

TEST(Controles, ADateTypedInTheColumnOfAmountsIsRefused) {
    TCadastro form;
    PreencheCelula(form.Grade, "limite", "15/01/27\n");
    EXPECT_EQ(form.Erros.size(), 1);
    Digita(form, "/1.500,00\n");
    EXPECT_EQ(form.Dados["limite"].Moeda(), 1500_rs);
}

TEST(Controles, AnEditableListTakesWhatItsColumnHoldsOrAWholeItem) {
    TCadastro form;
    auto* uf = new TCombo(form.Dados, "uf", {.Itens = {"Sergipe"}, .Valores = {"SE"}, .Editavel = true});
    form.Corpo()->addWidget(uf);
    uf->show();
    for (const auto& [digitado, gravado] : {std::pair{"MGXYZ", "MG"}, {"Sergipe", "SE"}}) {
        Preenche(uf, digitado);
        Clica(form, "Salvar");
        EXPECT_EQ(form.Gravado("uf").Texto(), gravado);
    }
    EXPECT_EQ(form.Erros, QStringList());
}

/// The list has names in small letters, too, and shows them in capitals.
TEST(Controles, PassingThroughAnEditableListBeginsNoEdit) {
    TCadastro form;
    auto* nome = new TCombo(form.Dados, "nome", {.Itens = {"Ana"}, .Editavel = true, .Maiusculas = true});
    form.Corpo()->addWidget(nome);
    nome->show();
    Foco(nome);
    ASSERT_EQ(form.ControleAtivo(), nome);
    Digita(form, "\n");
    EXPECT_FALSE(form.Dados.EmEdicao());
}

TEST(Controles, ALongNameIsReadFromItsStart) {
    TForm form("Filtro");
    auto* lista = new TCombo({.Editavel = true});
    auto* edit = new TEdit;
    auto* outro = new TEdit;
    form.Monta({lista, edit, outro});
    Ativa(form);
    Foco(outro);
    const QString nome = "MANUTENÇÃO DE MÁQUINAS E EQUIPAMENTOS";
    lista->DefineTexto(nome);
    EXPECT_EQ(lista->lineEdit()->cursorPosition(), 0);
    Preenche(lista, nome);
    Preenche(edit, nome);
    Foco(outro);
    EXPECT_EQ(lista->lineEdit()->cursorPosition(), 0);
    EXPECT_EQ(edit->cursorPosition(), 0);
}

TEST(Controles, TheNextFieldsTextChangesNoChoiceThatWasJustMadeInTheOpenList) {
    TForm form("Título");
    auto* lista = new TCombo({.Itens = {"BOLETO", "CARTÃO", "DINHEIRO"}});
    auto* seguinte = new TEdit;
    form.Monta({lista, seguinte});
    Ativa(form);
    lista->DefineTexto("BOLETO");
    lista->showPopup();
    const QRect cartao = lista->view()->visualRect(lista->model()->index(1, 0));
    QTest::mouseClick(lista->view()->viewport(), Qt::LeftButton, {}, cartao.center());
    ASSERT_EQ(lista->Texto(), "CARTÃO");
    Digita(form, "dona ana");
    // Its first letters come together behind the answer to a question that the choice brought.
    QInputMethodEvent juntas;
    juntas.setCommitString("di");
    QCoreApplication::sendEvent(lista, &juntas);
    EXPECT_EQ(lista->Texto(), "CARTÃO");
    Digita(form, "\n");
    EXPECT_EQ(form.ControleAtivo(), seguinte);
    Foco(lista);
    Digita(form, "d");
    EXPECT_EQ(lista->Texto(), "DINHEIRO");
}

TEST(Controles, WhatWasMeantForAnotherFieldLeavesAClosedListAsItIs) {
    TForm form("Cliente");
    auto* pais = new TCombo({.Itens = {"ANGOLA", "BRASIL", "JAPÃO", "UK"}});
    form.Monta({pais});
    Ativa(form);
    for (const auto& [digitado, fica] : {std::pair("AMARALINA", "BRASIL"),
                                         {"jardim sul", "BRASIL"},
                                         {"japuiba velha", "BRASIL"},
                                         {"japoa", "JAPÃO"},
                                         {"uk40000", "UK"},
                                         {"a", "ANGOLA"},
                                         {"j", "JAPÃO"},
                                         {"an", "ANGOLA"}}) {
        pais->DefineTexto("BRASIL");
        Digita(form, digitado);
        EXPECT_EQ(pais->Texto(), fica) << digitado;
        QTest::qWait(QApplication::keyboardInputInterval() + 50);
    }
    pais->DefineTexto("BRASIL");
    quint64 momento = 1;
    for (const QChar letra : QString("AMARALINA")) {
        QKeyEvent tecla(QEvent::KeyPress, letra.unicode(), Qt::NoModifier, letra);
        tecla.setTimestamp(momento += 600);
        QCoreApplication::sendEvent(pais, &tecla);
    }
    EXPECT_EQ(pais->Texto(), "BRASIL") << "typed with one finger";
    pais->DefineTexto("ANGOLA");
    for (const auto seta : {Qt::Key_Down, Qt::Key_Up, Qt::Key_PageDown, Qt::Key_End}) {
        Tecla(form, seta);
        ASSERT_TRUE(QApplication::activePopupWidget());
        QTest::keyClick(pais->view(), Qt::Key_Escape);
        EXPECT_EQ(pais->Texto(), "ANGOLA");
    }
}

/// It may be a password, which would show in the list's field.
TEST(Controles, WhatFollowsANameChosenInAnOpenListIsForTheNextField) {
    for (const auto& [editavel, porSeta] : {std::pair(false, true), {false, false}, {true, true}, {true, false}}) {
        TForm form("Ponto");
        auto* nome = new TCombo({.Itens = {"ANA", "BRUNO"}, .Editavel = editavel});
        auto* senha = new TEdit;
        form.Monta({Linha({nome, senha, new TEdit})});
        Ativa(form);
        for (const auto sai : {Qt::Key_Return, Qt::Key_Tab}) {
            for (const auto& [setas, escolhido] : {std::pair(0, ""), {2, "BRUNO"}}) {
                nome->Limpa();
                senha->Limpa();
                Foco(nome);
                porSeta ? Tecla(form, Qt::Key_Down) : nome->showPopup();
                for (int i = 0; i < setas; ++i) QTest::keyClick(nome->view(), Qt::Key_Down);
                QTest::keyClick(nome->view(), sai);
                Digita(form, "abc");
                EXPECT_EQ(nome->Texto(), escolhido);
                EXPECT_EQ(senha->Texto(), "abc");
            }
        }
    }
}

TEST(Controles, ABackspaceTakesAWrongLetterBackFromTheNameThatAListIsSearchedFor) {
    for (const bool aberta : {false, true}) {
        for (const auto& [errado, certo, escolhe] : {std::tuple("v", "boleto", "BOLETO"), {"bow", "leto", "BOLETO"}}) {
            TForm form("Recebimento");
            auto* forma = new TCombo({.Itens = {"BOLETO", "DINHEIRO", "LETRA", "VALE"}});
            form.Monta({forma});
            Ativa(form);
            forma->DefineTexto("DINHEIRO");
            if (aberta) forma->showPopup();
            QWidget* lista = aberta ? forma->view() : static_cast<QWidget*>(forma);
            QTest::keyClicks(lista, errado);
            QTest::keyClick(lista, Qt::Key_Backspace);
            QTest::keyClicks(lista, certo);
            if (aberta) QTest::keyClick(lista, Qt::Key_Return);
            EXPECT_EQ(forma->Texto(), escolhe) << errado << (aberta ? ", open" : ", closed");
        }
    }
}

/// Whoever wants another name first strikes out the one there.
TEST(Controles, ANameTypedAfterDeleteOrBackspaceOnAClosedListIsChosen) {
    for (const auto& [tecla, texto] : {std::pair(Qt::Key_Delete, "\x7f"), {Qt::Key_Backspace, "\b"}}) {
        for (const QStringList& itens : {QStringList{"BOLETO", "DINHEIRO"}, {"", "BOLETO", "DINHEIRO"}}) {
            TForm form("Recebimento");
            auto* forma = new TCombo({.Itens = itens});
            form.Monta({forma});
            Ativa(form);
            forma->showPopup();
            QTest::keyClicks(forma->view(), "d");
            QTest::keyClick(forma->view(), Qt::Key_Return);
            ASSERT_EQ(forma->Texto(), "DINHEIRO");
            QTest::sendKeyEvent(QTest::Click, forma, tecla, QString(texto), {});  // its text as on X11
            Digita(form, "boleto");
            EXPECT_EQ(forma->Texto(), "BOLETO") << tecla << ' ' << itens.size();
        }
    }
}

TEST(Controles, AListOpenedOnANameThatItsFieldHasCompletedMarksThatName) {
    TForm form("Cliente");
    auto* cidade = new TCombo({.Itens = {"OLINDA", "RECIFE", "SALVADOR"}, .Editavel = true, .Maiusculas = true});
    form.Monta({Linha({cidade, new TEdit})});
    cidade->DefineTexto("OLINDA");
    Ativa(form);
    cidade->lineEdit()->selectAll();
    Digita(form, "sal");
    Tecla(form, Qt::Key_Down);
    QTest::keyClick(cidade->view(), Qt::Key_Return);
    EXPECT_EQ(cidade->Texto(), "SALVADOR");
}

/// Choosing the kind of account by its first letter reads the accounts, which take the focus for a moment.
TEST(Controles, AWordGoesOnWhereItsFirstLetterMovedTheFocusAndGaveItBack) {
    TForm form("Contas");
    auto* tipo = new TCombo({.Itens = {"Pagar", "Receber", "Recebido"}});
    auto* titulos = new TEdit;
    tipo->AoAlterar += [=] {
        Foco(titulos);
        if (tipo->Digitando()) Foco(tipo);
    };
    form.Monta({Linha({tipo, titulos})});
    Ativa(form);
    Foco(tipo);
    Digita(form, "recebi");
    EXPECT_EQ(tipo->Texto(), "Recebido");
}

TEST(Controles, AChoiceThatGoesToAFieldOfItsOwnStaysThere) {
    for (const auto sai : {Qt::Key_Return, Qt::Key_Tab}) {
        TForm form("Contas");
        auto* tipo = new TCombo({.Itens = {"Receber", "Recebido"}});
        auto* titulos = new TEdit;
        tipo->AoAlterar += [=] { Foco(titulos); };
        form.Monta({Linha({tipo, titulos, new TEdit})});
        Ativa(form);
        Foco(tipo);
        Tecla(form, Qt::Key_Down);
        QTest::keyClick(tipo->view(), Qt::Key_Down);
        QTest::keyClick(tipo->view(), sai);
        EXPECT_EQ(form.focusWidget(), titulos);

        QString gravado;
        form.Atalho(Qt::CTRL | Qt::Key_S, [&] { gravado = tipo->Texto(); });
        Foco(tipo);
        Tecla(form, Qt::Key_Down);
        QTest::keyClick(tipo->view(), Qt::Key_Down);
        QTest::keyClick(tipo->view(), Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(gravado, "Recebido");
    }
}

TEST(Controles, CtrlTabTurnsThePageFromAListToo) {
    TForm form("Filtro");
    auto* lista = new TCombo({.Itens = {"A", "B"}});
    auto* paginas = new QTabWidget;
    paginas->addTab(lista, "1");
    paginas->addTab(new TEdit, "2");
    form.Monta({paginas});
    QKeyEvent tecla(QEvent::KeyPress, Qt::Key_Tab, Qt::ControlModifier, "\t");  // its text as on X11
    QCoreApplication::sendEvent(lista, &tecla);
    EXPECT_EQ(paginas->currentIndex(), 1);
}

TEST(Controles, AMemoComposesAnAccentThatFollowsItsLetter) {
    TMemo memo;
    Ativa(memo);
    Digita(memo, "xe\u0301\u0301");
    EXPECT_EQ(memo.Texto(), "xé");
}

TEST(Controles, TheMouseSelectsInATextAndCarriesNothingOff) {
    TMemo memo;
    QTextEdit aviso;
    for (QAbstractScrollArea* texto : std::initializer_list<QAbstractScrollArea*>{&memo, &aviso}) {
        texto->setProperty("plainText", "Pago em dinheiro");
        Ativa(*texto);
        QMetaObject::invokeMethod(texto, "selectAll");
        QTimer::singleShot(500, texto, [] { QDrag::cancel(); });
        QWidget* area = texto->viewport();
        QTest::mousePress(area, Qt::LeftButton, {}, {30, 10});
        QTest::mouseMove(area, {60, 10});
        QTest::mouseRelease(area, Qt::LeftButton, {}, {60, 10});
        const QTextCursor cursor = texto == &memo ? memo.textCursor() : aviso.textCursor();
        EXPECT_GT(cursor.selectionStart(), 0);
        EXPECT_GT(cursor.selectionEnd(), cursor.selectionStart());
        EXPECT_LT(cursor.selectionEnd(), 16);
    }
}

TEST(Controles, AMemoGoesOnWhereItWasWhenItsEndIsTrimmed) {
    TForm form("Setor");
    auto* memo = new TMemo;
    form.Monta({memo});
    Ativa(form);
    Digita(form, "Vende\n");
    memo->DefineTexto("Vende");
    Digita(form, " e cobra");
    EXPECT_EQ(memo->Texto(), "Vende e cobra");
    memo->DefineTexto("Outro");
    Digita(form, "x");
    EXPECT_EQ(memo->Texto(), "xOutro");
}

TEST(Controles, AMemoTreatsComposedLettersLikeTypedOnes) {
    TMemo memo({.Maiusculas = true});
    for (const char* letra : {"ã", "ẽ"}) {
        QInputMethodEvent composta;
        composta.setCommitString(letra);
        QCoreApplication::sendEvent(&memo, &composta);
    }
    EXPECT_EQ(memo.Texto(), "Ã");
}

TEST(Grade, PostsOnLeavingTheRowAndAfterTheLastColumn) {
    TCadastro form;
    PreencheCelula(form.Grade, "nome", "Alice\nse\n9.5");
    SalvaPng(form, "grade_edicao");
    EXPECT_EQ(form.Gravado("nome").Texto(), "Ana");
    Tecla(form, Qt::Key_Down);
    EXPECT_EQ(form.Dados.Posicao(), 1);
    EXPECT_EQ(form.Gravado("nome").Texto(), "Alice");
    EXPECT_EQ(form.Gravado("uf").Texto(), "SE");
    EXPECT_EQ(form.Gravado("limite").Moeda(), 9.5_rs);

    PreencheCelula(form.Grade, "desde", "010225\nS\n");
    EXPECT_EQ(form.Gravado("desde", 2).Data(), TData(2025, 2, 1));
    EXPECT_TRUE(form.Grade->NaColuna("recno"));
    Digita(form, "9");
    EXPECT_FALSE(form.Dados.EmEdicao());
    EXPECT_EQ(form.Erros, QStringList());
}

TEST(Grade, ARefusalKeepsTheCellOrTheRowAndEscUndoesEachInTurn) {
    TCadastro form;
    form.Dados.AntesDeGravar += [] { Aborta(); };
    PreencheCelula(form.Grade, "nome", "Alice\n");
    PreencheCelula(form.Grade, "desde", "99\n");
    ClicaCelula(form.Grade, 2, "nome");
    EXPECT_EQ(form.Erros.size(), 2);
    EXPECT_TRUE(form.Grade->NaColuna("desde"));
    Tecla(form, Qt::Key_Escape);
    ClicaCelula(form.Grade, 2, "nome");
    EXPECT_EQ(form.Dados.Posicao(), 0);
    EXPECT_EQ(form.Nome->Texto(), "Alice");
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(form.Nome->Texto(), "Ana");
    Tecla(form, Qt::Key_Escape);
    EXPECT_FALSE(form.isVisible());
}

TEST(Grade, AnArrowLeavesTheRowFromACellWithAListToo) {
    TCadastro form;
    for (const char* uf : {"sp", "ba", "se"}) {
        PreencheCelula(form.Grade, "uf", uf);
        Tecla(form, Qt::Key_Down);
    }
    EXPECT_EQ(TextosDaColuna(form.Grade, "uf"), QStringList({"SP", "BA", "SE"}));
}

TEST(Grade, InsertsByKeyboardAndDropsARowLeftBlank) {
    TCadastro form;
    form.Grade->IncluiPeloTeclado = true;
    Foco(form.Grade);
    Tecla(form, Qt::Key_Insert);
    PreencheCelula(form.Grade, "nome", "Duda");
    Tecla(form, Qt::Key_Down);
    EXPECT_TRUE(form.Dados.Incluindo());
    Tecla(form, Qt::Key_Up);
    EXPECT_EQ(TextosDaColuna(form.Grade, "nome"), QStringList({"Ana", "Beto", "Caio", "Duda"}));
    EXPECT_EQ(form.Gravado("nome", 4).Texto(), "Duda");
}

TEST(Grade, APasteWithoutTextLeavesTheCellOrTheFieldAsItIs) {
    TCadastro form;
    QGuiApplication::clipboard()->setText("\n");
    Foco(form.Nome);
    form.Nome->selectAll();
    Tecla(form, Qt::CTRL | Qt::Key_V);
    ClicaCelula(form.Grade, 0, "nome");
    Tecla(form, Qt::CTRL | Qt::Key_V);
    EXPECT_FALSE(form.Dados.EmEdicao());
    QGuiApplication::clipboard()->setText("Rui\n");
    Tecla(form, Qt::CTRL | Qt::Key_V);
    Tecla(form, Qt::Key_Down);
    EXPECT_EQ(form.Gravado("nome").Texto(), "Rui");
}

TEST(Grade, ALookupThatWritesTheFieldReplacesTheOpenCell) {
    TCadastro form;
    AoF3(form.Grade, [&] { *form.Grade->CampoAtual() = "Escolhido"; });
    PreencheCelula(form.Grade, "nome", "Esc");
    Tecla(form, Qt::Key_F3);
    Clica(form, "Salvar");
    EXPECT_EQ(form.Gravado("nome").Texto(), "Escolhido");
}

TEST(Grade, ADoubleClickMeansTheCellThatItsFirstPressChose) {
    TCadastro form;
    QStringList nomes;
    AoDuploClique(form.Grade, [&] { nomes << form.Dados["nome"].Texto(); });
    TGrade* grade = form.Grade;
    QWidget* area = grade->viewport();
    const int altura = grade->height();
    grade->setFixedHeight(grade->horizontalHeader()->height() + grade->rowHeight(0) * 3 / 2);
    QCoreApplication::processEvents();
    DuploClique(area, {20, grade->rowViewportPosition(1) + 2});
    EXPECT_EQ(nomes, QStringList("Beto")) << "cut by the lower edge, it moves up at the first press";
    grade->setFixedHeight(altura);
    QCoreApplication::processEvents();

    DuploClique(area, area->rect().bottomLeft() + QPoint(20, -2));
    // The first press of this one closed a message that stood over the list.
    QTest::mouseDClick(area, Qt::LeftButton, {}, QPoint(20, 5));
    // And here the first one is refused, so another row stays the selected one.
    form.Dados.AntesDeGravar += [] { Aborta(); };
    PreencheCelula(form.Grade, "nome", "Bia\n");
    DuploClique(form.Grade, 2, "nome");
    EXPECT_EQ(nomes, QStringList("Beto"));
}

TEST(Grade, AClickActsOnItsRowThoughTheNextOneHasComeAlready) {
    for (const bool naCaixa : {false, true}) {
        TCadastro form;
        Ativa(form);
        QStringList nomes;
        const auto anota = [&] { nomes << form.Dados["nome"].Texto(); };
        naCaixa ? AoMarcar(form.Grade, anota) : AoDuploClique(form.Grade, anota);
        QWidget* area = form.Grade->viewport();
        for (const int linha : {1, 2}) {
            const QPointF ponto(5, form.Grade->rowViewportPosition(linha) + 5);
            for (const QEvent::Type tipo : {QEvent::MouseButtonPress, QEvent::MouseButtonDblClick}) {
                QMouseEvent clique(tipo, ponto, area->mapToGlobal(ponto), Qt::LeftButton, Qt::LeftButton, {});
                QCoreApplication::sendEvent(area, &clique);
            }
        }
        QCoreApplication::processEvents();
        EXPECT_EQ(nomes, QStringList({"Beto", "Caio"})) << naCaixa;
    }
}

TEST(Grade, AClickIsForTheRowThatWasOnTheScreen) {
    TCadastro form;
    QWidget* area = form.Grade->viewport();
    const auto clica = [&](int linha, qint64 haQuantoTempo) {
        const QPointF ponto(5, form.Grade->rowViewportPosition(0) + linha * form.Grade->rowHeight(0) + 5);
        QMouseEvent clique(QEvent::MouseButtonPress, ponto, area->mapToGlobal(ponto), Qt::LeftButton, Qt::LeftButton,
                           {});
        clique.setTimestamp(QDeadlineTimer::current().deadline() - haQuantoTempo);
        QCoreApplication::sendEvent(area, &clique);
        return form.Dados["nome"].Texto();
    };
    ASSERT_TRUE(EsperaAte([&] { return clica(0, 0) == "Ana"; }));
    QTest::qWait(600);
    form.Dados.Exclui();
    EXPECT_EQ(clica(2, 0), "Caio") << "not painted yet";
    form.Dados.Primeiro();
    area->repaint();
    EXPECT_EQ(clica(2, 40), "Caio") << "clicked before";
    form.Dados.Primeiro();
    EXPECT_EQ(clica(2, 0), "Caio") << "too soon after for whoever saw it move";
    form.Dados.Primeiro();
    form.Dados.Exclui();
    area->repaint();
    EXPECT_EQ(form.Erros, QStringList());
    clica(1, 200);
    EXPECT_EQ(form.Erros, QStringList("O registro escolhido saiu da lista. Escolha outro.")) << "two moved since";
    QTest::qWait(400);
    EXPECT_EQ(clica(0, 0), "Caio");
    EXPECT_EQ(form.Erros.size(), 1);
    form.Conexao.Executa("insert into pessoa (nome) values ('Davi'),('Eva')");
    form.Dados.Abre(form.Conexao, TSelecao{.Tabela = "pessoa", .Condicao = "recno>3"});
    EXPECT_EQ(clica(1, 0), "Eva") << "another list";
}

TEST(Grade, AClickIsForItsRowAlsoAtTheEndOfAListWhoseFirstRowIsCut) {
    TCadastro form;
    TGrade* grade = form.Grade;
    grade->setFixedHeight(grade->horizontalHeader()->height() + grade->rowHeight(0) * 5 / 2);
    QCoreApplication::processEvents();
    form.Dados.Ultimo();
    grade->viewport()->repaint();
    ASSERT_LT(grade->rowViewportPosition(grade->rowAt(0)), 0);
    for (const auto& [linha, nome] : {std::pair(1, "Beto"), {2, "Caio"}, {1, "Beto"}}) {
        for (const int y : {1, grade->rowHeight(linha) - 2}) {
            QTest::mouseClick(grade->viewport(), Qt::LeftButton, {}, {5, grade->rowViewportPosition(linha) + y});
            EXPECT_EQ(form.Dados["nome"].Texto(), nome) << y;
        }
    }
}

TEST(Grade, SortsByTitleAndPaintsRowsWithoutMovingTheCursor) {
    TCadastro form;
    form.Grade->OrdenaPeloTitulo();
    form.Grade->AoPintar = [](const TRegistro& linha, const TCampo&, TCelula& celula) {
        if (linha["limite"].Moeda() < 0) celula.Cor = Cores::Vermelho;
    };
    ClicaTitulo(form.Grade, "nome");
    ClicaTitulo(form.Grade, "nome");
    EXPECT_EQ(TextosDaColuna(form.Grade, "nome"), QStringList({"Caio", "Beto", "Ana"}));
    EXPECT_EQ(form.Grade->Celula(0, "nome").Cor, Cores::Vermelho);
    EXPECT_EQ(form.Grade->Celula(0, "recno").Fundo, Cores::SomenteLeitura);
    EXPECT_EQ(form.Nome->Texto(), "Ana");
    SalvaPng(form, "grade");
}

TEST(Grade, AnAmountIsNeverCutNotEvenWhenTypedOrFarDownTheList) {
    TCadastro form;
    const auto cabe = [&] {
        const QModelIndex celula = form.Grade->model()->index(form.Dados.Posicao(), form.Grade->ColunaAtual());
        const int largura = form.Grade->fontMetrics().horizontalAdvance(celula.data().toString());
        return EsperaAte([&] { return form.Grade->columnWidth(celula.column()) >= largura + 10; });
    };
    PreencheCelula(form.Grade, "limite", "1234567890,12\n");
    form.Grade->SelecionaColuna("limite");
    EXPECT_TRUE(cabe());

    form.Conexao.Executa("insert into pessoa (nome) select 'Davi' from seq_1_to_100");
    form.Conexao.Executa("insert into pessoa (nome, limite) values ('Zeca', 987654321012345)");
    form.Dados.Recarrega();
    form.Dados.Ultimo();
    EXPECT_TRUE(cabe());
}

TEST(Grade, TypingOnBringsBackTheCellThatTheWheelTookOutOfSight) {
    TCadastro form;
    form.Conexao.Executa("insert into pessoa (nome) select 'Davi' from seq_1_to_100");
    form.Dados.Recarrega();
    form.Dados.Primeiro();
    form.Grade->SelecionaColuna("nome");
    Foco(form.Grade);
    Digita(form, "Al");
    form.Grade->scrollToBottom();
    EXPECT_LT(form.Grade->visualRect(form.Grade->CelulaAtual()).bottom(), 0);
    Digita(form, "ice");
    EXPECT_GE(form.Grade->visualRect(form.Grade->CelulaAtual()).top(), 0);
}

TEST(Grade, ANameGivesUpRoomForTheScrollBarButADocumentIsReadWhole) {
    TConexao conexao(BancoDeTeste());
    conexao.Executa(
        "create table titulo (recno int auto_increment primary key, documento varchar(20), cliente varchar(60)) "
        "charset latin1");
    conexao.Executa("insert into titulo (documento,cliente) select 'DC-1',repeat('ACME ',12) from seq_1_to_80");
    conexao.Executa("insert into titulo (documento,cliente) values ('AT-00001011/a0-F02','ACME')");
    TDataset titulos;
    titulos.Abre(conexao, TSelecao{.Tabela = "titulo", .Ordem = "recno"});
    TForm form("Títulos");
    auto* grade = new TGrade(titulos, {{"documento"}, {"cliente"}});
    form.Monta({grade});
    Ativa(form);
    titulos.Ultimo();
    const int documento = grade->fontMetrics().horizontalAdvance("AT-00001011/a0-F02") + 10;
    EXPECT_TRUE(EsperaAte([&] { return grade->columnWidth(0) >= documento; }));

    const int nome = grade->columnWidth(1);
    form.resize(form.width() + grade->LarguraNatural() - grade->width() - 20, form.height());
    EXPECT_TRUE(EsperaAte([&] { return grade->columnWidth(1) < nome; }));
    EXPECT_GE(grade->columnWidth(0), documento);
    EXPECT_TRUE(EsperaAte([&] { return !grade->horizontalScrollBar()->isVisible(); }));

    grade->AoPintar = [](const TRegistro&, const TCampo& coluna, TCelula& celula) {
        if (coluna.Nome() == "documento") celula.Figura = Icone("saida");
    };
    grade->viewport()->update();
    EXPECT_TRUE(EsperaAte([&] { return grade->columnWidth(0) >= documento + grade->rowHeight(0); }));
}

TEST(Grade, APictureOnADarkCellIsAsLightAsTheText) {
    TCadastro form;
    form.Grade->AoPintar = [](const TRegistro&, const TCampo&, TCelula& celula) {
        celula = {.Fundo = Cores::Vinho, .Cor = Cores::Branco, .Figura = Icone("usuario")};
    };
    const QRect celula = form.Grade->visualRect(form.Grade->model()->index(1, 1));
    const QImage pintada = form.Grade->viewport()->grab(celula).toImage();
    int claros = 0;
    for (int x = 0; x < pintada.width(); ++x)
        for (int y = 0; y < pintada.height(); ++y) claros += qGray(pintada.pixel(x, y)) > 200;
    EXPECT_GT(claros, 10);
}

}  // namespace
}  // namespace torvic
