/*
 * Holds the checks and file names shared by the outputs of slips, and leaves the drawing to a
 * derived class. The `Grava` methods set the filter, the name and the single title for the length
 * of one call, then reach the virtual `ImprimeTitulos` or `ImprimeTitulosEmStream`, which read
 * those settings. Scoped rollbacks put the settings back even when the output throws. The versions
 * of the two virtual methods here only verify that there is something to print.
 */
#include "boleto/print/impressao_boleto.h"

#include <QDir>
#include <QFileInfo>
#include <QScopedValueRollback>

#include "core/conversao/numeros.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic::boleto {
namespace {

// A dot counts only after the last slash, so "/a.b/boleto" stays whole. With neither dot nor slash
// both searches give -1, and the path is returned as it is.
QString SemExtensao(const QString& caminho) {
    const qsizetype ponto = caminho.lastIndexOf('.');
    return ponto > caminho.lastIndexOf('/') ? caminho.left(ponto) : caminho;
}

}  // namespace

QString TImpressaoBoleto::DirLogo() const {
    if (!dirLogo_.isEmpty()) return dirLogo_;
    // Tried first because some file systems tell "Logos" from "logos".
    const QString comMaiuscula = PastaPrograma() + "/Logos";
    return QFileInfo(comMaiuscula).isDir() ? comMaiuscula : CaminhoPrograma("logos");
}

void TImpressaoBoleto::SetDirLogo(const QString& pasta) {
    dirLogo_ = pasta.trimmed();
    while (dirLogo_.endsWith('/') || dirLogo_.endsWith('\\')) dirLogo_.chop(1);
}

QString TImpressaoBoleto::NomeArquivo() const {
    // A name that ends in a slash is only a folder, and gets the default file name. `filePath`
    // then leaves an absolute path alone and puts a relative one under the program folder.
    const bool semNome = nomeArquivo_.isEmpty() || nomeArquivo_.endsWith('/');
    return QDir(PastaPrograma()).filePath(semNome ? nomeArquivo_ + "boleto" : nomeArquivo_);
}

void TImpressaoBoleto::TrocaExtensao(const QString& extensao) {
    // Starts from the whole path, so an empty or relative name is stored as an absolute one from
    // here on.
    nomeArquivo_ = SemExtensao(NomeArquivo()) + extensao;
}

QString TImpressaoBoleto::NomeArquivoPDFIndividual(const QString& base, int indice) const {
    QString digitos = ParaQt(Titulo(indice).NumeroDocumento);
    // Keeps only the digits, as a document number may have characters that a file name cannot:
    // "12/345-A" with the base "/x/boleto.pdf" gives "/x/boleto_12345.pdf".
    digitos.removeIf([](QChar letra) { return letra < '0' || letra > '9'; });
    return (base.isEmpty() ? PastaPrograma() + '/' : SemExtensao(base) + '_') + digitos + ".pdf";
}

QString TImpressaoBoleto::ArquivoLogo() const {
    return DirLogo() + '/' + ZerosEsquerda(Motor().Banco->Numero, 3) + ".bmp";
}

void TImpressaoBoleto::CarregarLogo(QImage& logo, int numeroBanco) const {
    if (OnObterLogo)
        OnObterLogo(logo, numeroBanco);
    else if (QFileInfo::exists(ArquivoLogo()))
        logo.load(ArquivoLogo());
}

QString TImpressaoBoleto::TituloRelatorio() const {
    const TCedente& cedente = Motor().Cedente;
    return ParaQt(Junta("Boleto - ", Motor().Banco->Nome, " Ag:", cedente.Agencia, "-", cedente.AgenciaDigito,
                        " Conta:", cedente.Conta, "-", cedente.ContaDigito));
}

const TMotorBoleto& TImpressaoBoleto::Motor() const {
    if (!MotorBoleto()) throw TErro("Componente não está associado a MotorBoleto");
    return *MotorBoleto();
}

void TImpressaoBoleto::ExigeTitulos() const {
    if (Motor().ListadeBoletos.empty()) throw TErro("Lista de Boletos está vazia");
}

const TTitulo& TImpressaoBoleto::Titulo(int indice) const {
    ExigeTitulos();
    if (indice < 0 || indice >= std::ssize(Motor().ListadeBoletos))
        throw Erro(QString("A Lista de Boletos não tem o título de índice %1").arg(indice));
    return Motor().ListadeBoletos[indice];
}

void TImpressaoBoleto::ImprimeTitulos() {
    ExigeTitulos();
}

void TImpressaoBoleto::ImprimeTitulosEmStream(QIODevice* stream) {
    // Without an engine this test is passed over, so that `ExigeTitulos` reports the missing
    // engine first.
    if (MotorBoleto() && !stream) throw TErro("Stream não pode ser nulo");
    ExigeTitulos();
}

void TImpressaoBoleto::ComFiltro(TFiltroImpressaoBoleto filtro, const std::function<void()>& saida) {
    const QScopedValueRollback comFiltro(Filtro, filtro);
    const QScopedValueRollback semPreview(MostrarPreview, false);
    const QScopedValueRollback semSetup(MostrarSetup, false);
    saida();
}

void TImpressaoBoleto::Grava(TFiltroImpressaoBoleto filtro, const QString& extensao) {
    TrocaExtensao(extensao);
    const QScopedValueRollback semImpressora(PrinterName, QString());
    ComFiltro(filtro, [this] { ImprimeTitulos(); });
}

void TImpressaoBoleto::GravaPDF() {
    // Comes before any change of name, so that an empty list leaves `NomeArquivo` as it was.
    ExigeTitulos();
    // The name of a single title lasts for this call only: "slips.html" may write "slips_12.pdf"
    // and is then "slips.html" again. In the other branch `commit` makes the new extension the
    // value to go back to, so it stays.
    QScopedValueRollback nome(nomeArquivo_);
    if (indiceTituloUnico_ >= 0 && CalcularNomeArquivoPDFIndividual) {
        nomeArquivo_ = NomeArquivoPDFIndividual(NomeArquivo(), indiceTituloUnico_);
    } else {
        TrocaExtensao(".pdf");
        nome.commit();
    }
    Grava(fiPDF, ".pdf");
}

void TImpressaoBoleto::GravaHTML() {
    Grava(fiHTML, ".html");
}

void TImpressaoBoleto::GravaJPG() {
    Grava(fiJPG, ".jpg");
}

void TImpressaoBoleto::GravaPDFEmStream(QIODevice* stream) {
    ComFiltro(fiPDF, [&] { ImprimeTitulosEmStream(stream); });
}

void TImpressaoBoleto::GravaPDFDoTitulo(int indice) {
    // Read by the output through `IndiceTituloUnico` while the call lasts, and set back
    // afterwards.
    const QScopedValueRollback soEste(indiceTituloUnico_, indice);
    GravaPDF();
}

void TImpressaoBoleto::GravaPDFDoTituloEmStream(int indice, QIODevice* stream) {
    const QScopedValueRollback soEste(indiceTituloUnico_, indice);
    GravaPDFEmStream(stream);
}

}  // namespace torvic::boleto
