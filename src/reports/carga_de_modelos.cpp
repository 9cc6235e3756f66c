/*
 * Turns a report request into a layout: the template's file is looked up, parsed, and joined with
 * the data and the standard variables. CarregaModelo takes the whole path and checks the names
 * last. MontaModelo starts from a text, so a template that is in no file can take the same path.
 */
#include "reports/carga_de_modelos.h"

#include <QFileInfo>

#include "common/servicos/downloads.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "platform/report/leiaute/conferencia.h"
#include "platform/report/leiaute/modelo.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Takes the template that the firm has renewed on its download server. One that this program cannot read changes
/// nothing, and the one replaced stays beside it.
void RenovaModelo(const QString& nome) {
    const QString local = CaminhoPrograma("fastreport/" + nome);
    const auto novo = BaixaSeMudou("/public/base501/fastreport/" + nome, QFileInfo(local).lastModified());
    if (!novo) return;
    try {
        // Parsed only for its exception, which must come before the local file is touched.
        LeModelo(novo->Conteudo, nome);
        if (QFile::exists(local)) GravaArquivo(local + ".anterior", LeArquivo(local));
        GravaArquivo(PreparaCaminho("fastreport/" + nome), novo->Conteudo);
        QFile gravado(local);
        // Stamped with the download's date, because the file's date is what the next call hands to
        // BaixaSeMudou. ReadWrite matters: WriteOnly alone would empty the file just written.
        if (gravado.open(QIODevice::ReadWrite)) gravado.setFileTime(novo->Data, QFileDevice::FileModificationTime);
    } catch (const TErro& erro) {
        Navegacao.GravaLog("Modelo de relatório", "O modelo do servidor não foi usado. " + QString(erro.what()));
    }
}

QString ArquivoDoModelo(const QString& nome) {
    // A name that is a path skips the renewal and makes ProcuraModelo throw on the next line, so
    // it reaches no download.
    if (NomeSimples(nome)) RenovaModelo(nome);
    if (const QString arquivo = ProcuraModelo(nome); !arquivo.isEmpty()) return arquivo;
    const QString local = CaminhoPrograma("fastreport/" + nome);
    if (!DownloadsConfigurados()) throw Erro("O modelo de relatório " + nome + " não foi encontrado em " + local);
    if (!BaixaArquivo("/public/base501/fastreport/" + nome, PreparaCaminho("fastreport/" + nome))) Aborta();
    return local;
}

/// The path of the logo's file, which prints the logo of the settings while there is no such file.
TDado LogoDaFirma() {
    const QString caminho = CaminhoPrograma("bmp/logotipo.bmp");
    return QFile::exists(caminho) ? TDado(caminho) : TDado(Variaveis.LogoEmpresa, caminho);
}

}  // namespace

QString ProcuraModelo(const QString& nome) {
    if (!NomeSimples(nome)) throw Erro("Nome de modelo de relatório inválido: " + nome);
    for (const QString& arquivo : {CaminhoPrograma("fastreport/" + nome), QString(":/reports/modelos/" + nome)})
        if (QFile::exists(arquivo)) return arquivo;
    return {};
}

TLayout CarregaModelo(const TPedidoFast& pedido) {
    TLayout layout = MontaModelo(LeArquivo(ArquivoDoModelo(pedido.Modelo.toLower())), pedido);
    ConfereNomes(layout);
    return layout;
}

TLayout MontaModelo(const QByteArray& conteudo, const TPedidoFast& pedido) {
    TLayout layout = LeModelo(conteudo, pedido.Modelo.toLower());
    // An insert leaves an entry that is already there, while the positional sets below are
    // assigned and replace a named one, say one called Frx01.
    layout.Dados.insert(pedido.DadosNomeados.begin(), pedido.DadosNomeados.end());
    layout.Nome = pedido.Nome.isEmpty() ? pedido.TituloPrincipal : pedido.Nome;
    // Positions count from one in at least two digits: index 0 gives Frx01 and index 9 gives
    // Frx10.
    for (std::size_t i = 0; i < pedido.Dados.size(); ++i)
        layout.Dados[QString("Frx%1").arg(i + 1, 2, 10, QChar('0'))] = pedido.Dados[i];
    layout.Variaveis = {
        {"TituloPrincipal", pedido.TituloPrincipal},  {"TituloSecundario", pedido.TituloSecundario},
        {"TituloTerciario", pedido.TituloTerciario},  {"Operador", Variaveis.UsuarioAtivo},
        {"versaosistema", TVariaveis::VersaoSistema}, {"LogoTipo", pedido.Logo.isNull() ? LogoDaFirma() : pedido.Logo},
        {"DataHora", Variaveis.DataHoraHoje}};
    return layout;
}

}  // namespace torvic
