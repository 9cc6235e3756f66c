#pragma once

#include <QString>

#include <vector>

#include "core/ftp/transferir.h"
#include "platform/system/rede/rede.h"

/// Files from the maker's download server, whose address is in `servicos.ini`.
namespace torvic {

bool DownloadsConfigurados();

/// Fetches `origem` ("/public/...") into the file `destino`, which is replaced only on success. With no server set it
/// is false at once and silent; any other failure is explained to the user.
bool BaixaArquivo(const QString& origem, const QString& destino);

struct TDownload {
    QString Origem;
    QString Destino;
};

/// The same for several files, over one connection. It stops at the first that fails.
bool BaixaVarios(const std::vector<TDownload>& arquivos, TExibicao exibicao = TExibicao::Visivel);

/// What the server has in place of a file that dates from `desde`; nothing when that one is current. It is silent, and
/// asks the server for the same file only now and then.
std::optional<TArquivoRemoto> BaixaSeMudou(const QString& origem, const QDateTime& desde);

/// Uploads a file into a folder of that server. True when it arrived; false and silent with no server. For the other
/// editions.
bool EnviaFtp(const QString& arquivoLocal, const QString& pastaRemota);

/// Extracts the archive's files, by their bare names in lower case, into the folder `destino`. A failure is explained
/// to the user. With `somente`, every file of another name is left out.
bool Descompacta(const QString& zip, const QString& destino, const QString& somente = {});

/// The box in which these failures are explained.
void AvisaFalha(const QString& texto);
/// Tells the user the likely causes of a failed download.
void AvisaFalhaDownload(const QString& arquivo);

/// Fetches the picture packs and report templates that are missing.
void VerificaArquivosApoio();

/// The help that opens when no other is asked for, in the program folder.
inline constexpr char ArquivoDeAjuda[] = "help/help_torvic_operacional.chm";

/// Opens a file of the "help" folder, fetching it first when it is missing. The topic is the name of a control, or
/// empty for the start. False, quietly, when there is no such file.
bool AbreAjuda(const QString& topico = {}, const QString& arquivo = {});

}  // namespace torvic
