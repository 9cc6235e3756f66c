/*
 * Wraps libzip for adding, listing, testing and extracting. Each function opens its own `TZip`,
 * which turns libzip's errors into `TErroZip` and closes the archive on every way out. Additions
 * are only queued until `Grava` writes them. Extraction passes each entry in pieces from `Le` to a
 * `TGravacao`, under a name reduced by `NomeNoDisco`.
 */
#include "platform/system/arquivos/zip.h"

#include <zip.h>

#include <QDir>
#include <QFile>
#include <QFileInfo>

#include <memory>

#include "platform/system/arquivos/gravacao.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

/// More than any disk holds, and still safe to add to.
constexpr qint64 TetoDeBytes = qint64{1} << 60;

/// libzip speaks English.
QString Motivo(zip_error_t* erro) {
    switch (zip_error_code_zip(erro)) {
        case ZIP_ER_NOZIP: return "não é um arquivo zip";
        case ZIP_ER_NOENT: return "não existe";
        case ZIP_ER_INCONS:
        case ZIP_ER_CRC:
        case ZIP_ER_ZLIB:
        case ZIP_ER_EOF: return "está danificado";
        case ZIP_ER_OPEN:
        case ZIP_ER_READ:
        case ZIP_ER_SEEK: return "não foi possível ler";
        case ZIP_ER_WRITE:
        case ZIP_ER_TMPOPEN:
        case ZIP_ER_RENAME:
        case ZIP_ER_CLOSE: return "não foi possível gravar";
        case ZIP_ER_MEMORY: return "falta memória";
        case ZIP_ER_NOPASSWD:
        case ZIP_ER_WRONGPASSWD: return "está protegido por senha";
        default: return "erro " + QString::number(zip_error_code_zip(erro));
    }
}

/// An open archive. Changes are dropped unless `Grava` is called.
class TZip {
public:
    TZip(const QString& caminho, int modo) : caminho_(caminho) {
        int codigo = 0;
        zip_.reset(zip_open(QFile::encodeName(caminho), modo, &codigo));
        if (zip_) return;
        zip_error_t erro;
        // With no archive open there is no `zip_get_error` to ask, so the reason is built from the
        // bare code. The text is taken before the error is released, and `Falha` comes last
        // because it throws.
        zip_error_init_with_code(&erro, codigo);
        const QString motivo = Motivo(&erro);
        zip_error_fini(&erro);
        Falha(motivo);
    }

    QStringList Nomes() const {
        QStringList nomes;
        // A name's position in this list is also its entry's index for `Bytes` and `Le`; the loops
        // below depend on that, so no entry may be left out here.
        for (zip_int64_t i = 0; i < zip_get_num_entries(zip_.get(), 0); ++i) nomes << zip_get_name(zip_.get(), i, 0);
        return nomes;
    }

    QString Comentario() const { return zip_get_archive_comment(zip_.get(), nullptr, 0); }

    void Comenta(const QByteArray& texto) { Exige(zip_set_archive_comment(zip_.get(), texto, texto.size()) == 0); }

    qint64 Bytes(qsizetype indice) const {
        zip_stat_t entrada;
        Exige(zip_stat_index(zip_.get(), indice, 0, &entrada) == 0);
        // The declared size is unsigned and may exceed qint64. The ceiling keeps the cast positive
        // and lets two such sizes be added: 2^60 + 2^60 is 2^61, still below 2^63.
        return static_cast<qint64>(std::min<zip_uint64_t>(entrada.size, TetoDeBytes));
    }

    void Le(qsizetype indice, const std::function<void(QByteArrayView)>& recebe) const {
        // The owner closes the entry even when `recebe` or `Falha` throws.
        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> entrada(zip_fopen_index(zip_.get(), indice, 0),
                                                                         zip_fclose);
        Exige(entrada != nullptr);
        QByteArray trecho(1 << 18, Qt::Uninitialized);
        qint64 restantes = Bytes(indice);
        // `zip_fread` gives 0 at the end and a negative number on failure. Reading up to that 0
        // matters, because libzip can check the checksum only once the whole entry has gone by.
        while (const zip_int64_t lidos = zip_fread(entrada.get(), trecho.data(), trecho.size())) {
            if (lidos < 0) Falha(Motivo(zip_file_get_error(entrada.get())));
            // The count goes down before the piece is handed over: if an entry declares 10 bytes
            // and 12 arrive, the rest is -2 and `recebe` never sees them.
            if ((restantes -= lidos) < 0) Falha("um arquivo é maior do que declara");
            recebe(QByteArrayView(trecho).first(lidos));
        }
    }

    void Adiciona(const TEntradaZip& entrada, int nivel) {
        const QFileInfo arquivo(entrada.Arquivo);
        if (!arquivo.isFile()) Falha("não encontrei o arquivo " + entrada.Arquivo);
        // libzip reads the file only when the archive is closed, so it must stay in place until
        // `Grava` returns.
        zip_source_t* origem = zip_source_file(zip_.get(), QFile::encodeName(entrada.Arquivo), 0, -1);
        Exige(origem != nullptr);
        const QString nome = entrada.Nome.isEmpty() ? arquivo.fileName() : entrada.Nome;
        const zip_int64_t indice = zip_file_add(zip_.get(), nome.toUtf8(), origem, ZIP_FL_OVERWRITE | ZIP_FL_ENC_UTF_8);
        // A successful `zip_file_add` takes ownership of the source; only after a failure is it
        // still ours to free.
        if (indice < 0) zip_source_free(origem);
        Exige(indice >= 0 && zip_set_file_compression(zip_.get(), indice, ZIP_CM_DEFLATE, nivel) == 0);
    }

    // The writing happens inside `zip_close`, which calls back into `progresso`. An exception must
    // not cross libzip's C code, so it is stored, the cancel callback then answers 1, and it is
    // thrown again once `zip_close` has returned.
    void Grava(const std::function<void(double)>& progresso) {
        struct TAndamento {
            const std::function<void(double)>& Avisa;
            /// What the callback threw, kept until libzip has returned.
            std::exception_ptr Excecao;
        } andamento{progresso, {}};
        const auto avisa = [](zip_t*, double feito, void* alvo) {
            auto& estado = *static_cast<TAndamento*>(alvo);
            try {
                if (!estado.Excecao) estado.Avisa(feito);
            } catch (...) {
                estado.Excecao = std::current_exception();
            }
        };
        const auto desiste = [](zip_t*, void* alvo) { return static_cast<TAndamento*>(alvo)->Excecao ? 1 : 0; };
        if (progresso) {
            // 0.01 asks for a notice at about every hundredth of the work.
            zip_register_progress_callback_with_state(zip_.get(), 0.01, avisa, nullptr, &andamento);
            zip_register_cancel_callback_with_state(zip_.get(), desiste, nullptr, &andamento);
        }
        const bool gravou = zip_close(zip_.get()) == 0;
        // A successful `zip_close` has already freed the archive, so the owner must let go of it.
        // After a failure it is still open and the destructor discards it.
        if (gravou) std::ignore = zip_.release();
        // Comes before `Exige` so that the caller gets its own exception and not libzip's report
        // of a cancelled operation.
        if (andamento.Excecao) std::rethrow_exception(andamento.Excecao);
        Exige(gravou);
    }

private:
    void Exige(bool condicao) const {
        if (!condicao) Falha(Motivo(zip_get_error(zip_.get())));
    }

    [[noreturn]] void Falha(const QString& motivo) const {
        throw TErroZip(("Erro no arquivo compactado " + caminho_ + ": " + motivo).toStdString());
    }

    QString caminho_;
    std::unique_ptr<zip_t, decltype(&zip_discard)> zip_{nullptr, zip_discard};
};

/// Empty for an entry that is not to be extracted.
QString NomeNoDisco(QString entrada, const std::function<QString(const QString&)>& nomeLocal) {
    // "a\b/c.txt" gives "c.txt". A folder entry such as "fotos/" gives an empty name and is
    // skipped.
    QString nome = entrada.replace('\\', '/').section('/', -1);
    if (nomeLocal && NomeSimples(nome)) nome = nomeLocal(nome);
    // The name is tested again because `nomeLocal` may have returned one with a separator.
    return NomeSimples(nome) ? nome : QString();
}

}  // namespace

void AdicionaAoZip(const QString& zip, const QList<TEntradaZip>& entradas, const TOpcoesZip& opcoes) {
    TZip arquivo(zip, ZIP_CREATE);
    // If any entry fails, the exception leaves before `Grava` and the queued additions are
    // discarded.
    for (const TEntradaZip& entrada : entradas) arquivo.Adiciona(entrada, opcoes.Nivel);
    if (!opcoes.Comentario.isEmpty()) arquivo.Comenta(opcoes.Comentario.toUtf8());
    arquivo.Grava(opcoes.Progresso);
}

QStringList ListaZip(const QString& zip) {
    return TZip(zip, ZIP_RDONLY).Nomes();
}

QString ComentarioDoZip(const QString& zip) {
    return TZip(zip, ZIP_RDONLY).Comentario();
}

void TestaZip(const QString& zip) {
    const TZip arquivo(zip, ZIP_RDONLY);
    const qsizetype entradas = arquivo.Nomes().size();
    // The data is thrown away; reading each entry to its end is the test.
    for (qsizetype i = 0; i < entradas; ++i) arquivo.Le(i, [](QByteArrayView) {});
}

qint64 BytesAExtrair(const QString& zip, const std::function<QString(const QString&)>& nomeLocal) {
    const TZip arquivo(zip, ZIP_RDONLY);
    const QStringList nomes = arquivo.Nomes();
    qint64 bytes = 0;
    for (qsizetype i = 0; i < nomes.size(); ++i) {
        // Uses the same name filter as `ExtraiZip`, so skipped entries take no room. The sum is
        // capped at each step and cannot overflow.
        if (!NomeNoDisco(nomes[i], nomeLocal).isEmpty()) bytes = std::min(bytes + arquivo.Bytes(i), TetoDeBytes);
    }
    return bytes;
}

QStringList ExtraiZip(const QString& zip, const QString& destino,
                      const std::function<QString(const QString&)>& nomeLocal) {
    const TZip arquivo(zip, ZIP_RDONLY);
    QDir().mkpath(destino);
    const QStringList nomes = arquivo.Nomes();
    QStringList gravados;
    for (qsizetype i = 0; i < nomes.size(); ++i) {
        const QString nome = NomeNoDisco(nomes[i], nomeLocal);
        if (nome.isEmpty()) continue;
        // Each entry has its own write, so a damaged one leaves the old file of that name
        // untouched; files concluded before it stay.
        TGravacao gravacao(QDir(destino).filePath(nome));
        arquivo.Le(i, [&](QByteArrayView trecho) { gravacao.Escreve(trecho); });
        gravacao.Conclui();
        gravados << nome;
    }
    return gravados;
}

}  // namespace torvic
