/*
 * Sets up what all windows share at start-up, and finds open forms by name, address or title to
 * raise or close them. The searches by name and by address go through `Ativa`, which looks in the
 * list of open forms and applies the state asked for; `AcharForm` walks the titles itself and
 * passes each match on to `AtivaForm` or closes it. The rest picks widths and pictures, and leaves
 * a control as it was when a picture cannot be loaded.
 */
#include "core/janelas/telas.h"

#include <QFile>
#include <QRandomGenerator>
#include <clocale>

#include "core/conversao/textos.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/processo.h"

namespace torvic {
namespace {

bool Ativa(const std::function<bool(const TForm*)>& procurado, Qt::WindowState estado, bool mostrar) {
    const auto forms = FormsAbertos();
    const auto achado = std::ranges::find_if(forms, procurado);
    if (achado == forms.end()) return false;
    // Without `mostrar` this is a mere test and touches no window.
    if (!mostrar) return true;
    if (estado != Qt::WindowNoState) (*achado)->setWindowState(estado);
    // A form that is to be minimised is not brought forward as well.
    if (estado != Qt::WindowMinimized) (*achado)->TrazParaFrente();
    return true;
}

QPixmap FiguraDoPrograma(const QString& semExtensao) {
    for (const char* extensao : {".bmp", ".jpg", ".png"}) {
        // The first extension that loads wins, so a .bmp hides a .jpg of the same name.
        if (const QPixmap figura(CaminhoPrograma(semExtensao + extensao)); !figura.isNull()) return figura;
    }
    return {};
}

}  // namespace

void PreparaInterface() {
    // Qt has adopted the user's locale, under which C libraries would write "1234,5" into spreadsheets.
    std::setlocale(LC_NUMERIC, "C");
    AplicaEstilo();
    // At Qt's 0.4 s, whoever looks for each letter of DINHEIRO on a list chooses REDESHOP by its R.
    QApplication::setKeyboardInputInterval(1200);
    DefineExibicaoDeErros([](const QString& texto) { Mensagem({.Texto = texto, .Titulo = "Erro"}); });
    InstalaAjuda();
    TForm::AoTeclarCinza = [](const QString& comando) {
        // Grey, these have nothing left to do, and what is typed next is meant for where the cursor is.
        static const QStringList feitos{"Alterar", "Gravar", "Salvar", "Cancelar", "Desfazer", "Refazer"};
        // The listed commands pass in silence. For others `Exige` shows the text, whose leading
        // comma lets `ComUsuario` put the user's name before it, and abandons the event.
        Exige(feitos.contains(comando), ", [" + comando +
                                            "] não está disponível agora. Talvez falte gravar o que mudou, escolher um "
                                            "registro ou ter o direito !!!");
    };
}

bool AtivaFormPorNome(const QString& nome, Qt::WindowState estado, bool mostrar) {
    const auto chave = [](const QString& texto) { return MinusculaSemAspas(TiraAcentos(texto)); };
    return Ativa([&](const TForm* form) { return chave(form->objectName()) == chave(nome); }, estado, mostrar);
}

bool AtivaForm(const QWidget* form, Qt::WindowState estado, bool mostrar) {
    // Only the address is compared, so a form already deleted is never read through this pointer.
    return Ativa([form](const TForm* aberto) { return aberto == form; }, estado, mostrar);
}

bool AcharForm(const TBuscaForm& busca) {
    bool achou = false;
    for (TForm* form : FormsAbertos()) {
        const QString titulo = form->windowTitle();
        if (titulo.trimmed().isEmpty()) continue;
        // The search for a part minds capitals, the exact one does not.
        if (busca.Exato ? MinusculaSemAspas(titulo) != MinusculaSemAspas(busca.Texto) : !titulo.contains(busca.Texto)) {
            continue;
        }
        achou = true;
        busca.Fechar ? form->close() : AtivaForm(form, busca.Estado);
    }
    return achou;
}

bool ExisteFormTitulo(const QString& titulo) {
    return std::ranges::any_of(FormsAbertos(), [&](const TForm* form) { return form->windowTitle() == titulo; });
}

int LarguraMenu(int larguraDaTela) {
    // Must come before the wider range below, which would give 1536 a width of 135 instead of 110.
    // What no range takes falls to the last line: 1280 gives 130, but 1366 and 1700 give 110.
    if (larguraDaTela >= 1536 && larguraDaTela < 1550) return 110;
    if (larguraDaTela >= 1920) return 145;
    if (larguraDaTela == 1024) return 100;
    if (larguraDaTela >= 1440 && larguraDaTela <= 1600) return 135;
    return larguraDaTela <= 1280 ? 130 : 110;
}

void FundoAleatorio(QLabel* imagem) {
    // `bounded(40)` draws 0 to 39 and 0 counts as 1; a 7 is padded to "g007.jpg".
    const int numero = std::max(1, QRandomGenerator::global()->bounded(40));
    const QPixmap figura(CaminhoPrograma(QString("bmp/g%1.jpg").arg(numero, 3, 10, QChar('0'))));
    if (figura.isNull()) return;
    imagem->setPixmap(figura);
    imagem->setScaledContents(true);
}

void CarregaImagensBotao(QAbstractButton* botao, const QString& caminho) {
    const QPixmap normal = FiguraDoPrograma(caminho + "1");
    if (normal.isNull()) return;
    QIcon icone(normal);
    // QIcon ignores a null pixmap, so without a second picture the normal one serves under the
    // mouse too.
    icone.addPixmap(FiguraDoPrograma(caminho + "2"), QIcon::Active);
    botao->setIcon(icone);
}

void TocaMidia(const QString& caminho) {
    AbreArquivoNoDesktop(caminho);
}

}  // namespace torvic
