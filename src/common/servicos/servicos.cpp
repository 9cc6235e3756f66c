/*
 * Reads the settings file of the program folder, creates it from the model built into the program,
 * and merges an older file into today's model. `BancoDoServico` reads through `Servico`, so it too
 * can be what first creates the file. `AtualizaServicos` works on whole lines with `TIni`, which
 * keeps comments and order that reading key by key would lose.
 */
#include "common/servicos/servicos.h"

#include <QFile>

#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

constexpr char Modelo[] = ":/common/servicos/servicos.ini";

/// A file of settings, with its lines as they stand.
struct TIni {
    QStringList Linhas;
    /// The section of each line.
    QStringList Secoes;

    // Both lists have the same length and share their index. A header belongs to the section that
    // it opens, written with its brackets in lower case, as in "[downloads]"; lines before the
    // first header have an empty section.
    explicit TIni(const QByteArray& texto) : Linhas(QString::fromUtf8(texto).remove('\r').split('\n')) {
        QString secao;
        for (const QString& linha : Linhas) {
            if (linha.trimmed().startsWith('[')) secao = linha.trimmed().toLower();
            Secoes << secao;
        }
    }

    // Empty for comments and for lines without "=". "Usuario = ana" gives "usuario".
    static QString Chave(const QString& linha) {
        const bool valor = linha.contains('=') && !linha.trimmed().startsWith(';');
        return valor ? linha.section('=', 0, 0).trimmed().toLower() : QString();
    }

    /// -1 when it has none.
    int Procura(const QString& secao, const QString& chave) const {
        for (int i = 0; i < Linhas.size(); ++i) {
            if (Secoes[i] == secao && Chave(Linhas[i]) == chave) return i;
        }
        return -1;
    }
};

// The model sets the order and the explanations. Where the old file has the same key in the same
// section, its line is taken whole. Keys unknown to the model follow at the end of their section,
// and sections unknown to it come last, without their old comments.
QByteArray ComOsValoresDe(const TIni& antigo, const TIni& modelo) {
    QStringList linhas;
    QStringList secoes = modelo.Secoes + antigo.Secoes;
    secoes.removeDuplicates();
    for (const QString& secao : secoes) {
        // The place after the section's last line with text. Old keys go in there, ahead of the
        // blank lines that separate it from the next section.
        qsizetype fim = linhas.size();
        for (int i = 0; i < modelo.Linhas.size(); ++i) {
            if (modelo.Secoes[i] != secao) continue;
            const QString chave = TIni::Chave(modelo.Linhas[i]);
            const int antiga = chave.isEmpty() ? -1 : antigo.Procura(secao, chave);
            // A file without a master password has none to give.
            const QString nova = chave == "senhamestra" ? "senhamestra=" : modelo.Linhas[i];
            linhas << (antiga < 0 ? nova : antigo.Linhas[antiga]);
            if (!linhas.last().trimmed().isEmpty()) fim = linhas.size();
        }
        const bool nossa = modelo.Secoes.contains(secao);
        if (!nossa) linhas.insert(fim++, secao);
        for (int i = 0; i < antigo.Linhas.size(); ++i) {
            const QString chave = TIni::Chave(antigo.Linhas[i]);
            if (antigo.Secoes[i] == secao && !chave.isEmpty() && modelo.Procura(secao, chave) < 0)
                linhas.insert(fim++, antigo.Linhas[i]);
        }
    }
    return linhas.join('\n').toUtf8();
}

}  // namespace

QString Servico(const QString& chave) {
    const QString caminho = CaminhoPrograma(ArquivoServicos);
    // The file holds passwords, hence the access for its user alone.
    if (!QFile::exists(caminho)) GravaArquivo(caminho, LeArquivo(Modelo), TAcessoArquivo::SoDoUsuario);
    return LeIni(caminho, chave);
}

QString ServicoDeFabrica(const QString& chave) {
    return LeIni(Modelo, chave);
}

void AtualizaServicos() {
    const QString caminho = CaminhoPrograma(ArquivoServicos);
    // A missing file needs no merging: `Servico` writes it from the model when first asked.
    if (!QFile::exists(caminho)) return;
    const QByteArray texto = LeArquivo(caminho);
    const TIni antigo(texto);
    const TIni modelo(LeArquivo(Modelo));
    // Just lines without a key are compared, since values differ from one installation to another.
    // A new key thus reaches an old file together with a new comment or header.
    const bool atual = std::ranges::all_of(modelo.Linhas, [&](const QString& linha) {
        return !TIni::Chave(linha).isEmpty() || antigo.Linhas.contains(linha);
    });
    if (atual) return;
    // The copy is written first, from the bytes as read, so that the old values are on disk before
    // the file is replaced.
    GravaArquivo(caminho + ".anterior", texto, TAcessoArquivo::SoDoUsuario);
    GravaArquivo(caminho, ComOsValoresDe(antigo, modelo), TAcessoArquivo::SoDoUsuario);
}

// "servidor:3307" gives that host and port 3307. Without a port the number is 0 and the default of
// `TParametrosConexao` stays.
TParametrosConexao BancoDoServico(const QString& secao) {
    const QString endereco = Servico(secao + "/endereco");
    TParametrosConexao banco{
        .Usuario = Servico(secao + "/usuario"), .Senha = Servico(secao + "/senha"), .Banco = Servico(secao + "/banco")};
    (endereco.startsWith('/') ? banco.Socket : banco.Host) = endereco.section(':', 0, 0);
    if (const int porta = endereco.section(':', 1).toInt()) banco.Porta = porta;
    return banco;
}

}  // namespace torvic
