#include "maintenance/backup/copia.h"

#include <QDir>
#include <QStorageInfo>
#include <QUuid>
#include <cstdio>

#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "maintenance/backup/catalogo_backup.h"
#include "maintenance/myisam/instantaneo.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

constexpr auto NomeDaPastaParcial = "/.backup-parcial";
constexpr QFile::Permissions SoDoUsuario = QFile::ReadOwner | QFile::WriteOwner;

/// Others may write in a backup's folder, and a link that they leave there must not lead the backup anywhere else.
/// So a link is removed, and what it points to stays.
bool ApagaParcial(const QString& destino) {
    const QString parcial = destino + NomeDaPastaParcial;
    return QFileInfo(parcial).isSymLink() ? QFile::remove(parcial) : QDir(parcial).removeRecursively();
}

/// Moves into the folder the archives of a finished backup that still wait in it. False when one stays.
bool InstalaProntos(const QString& destino) {
    const QDir prontos(destino + PastaDosProntos);
    if (QFileInfo(prontos.path()).isSymLink()) return QFile::remove(prontos.path());
    for (const QString& nome : prontos.entryList(QDir::Files)) {
        std::rename(QFile::encodeName(prontos.filePath(nome)), QFile::encodeName(destino + '/' + nome));
    }
    return !prontos.exists() || QDir().rmdir(prontos.path());
}

/// Archives on their way into a folder. They wait in a hidden one inside it, which no restore reads.
class TPublicacao {
public:
    explicit TPublicacao(const QString& destino) : destino_(destino), parcial_(destino + NomeDaPastaParcial) {
        // A run that was killed, perhaps with another destination, left word of where it was writing.
        if (QFile::exists(lembrete_)) {
            const QString anterior = LeArquivo(lembrete_);
            ApagaParcial(anterior);
            InstalaProntos(anterior);
        }
        GravaArquivo(lembrete_, destino.toUtf8());
        ApagaParcial(destino);
        if (!QDir().mkdir(parcial_, SoDoUsuario | QFile::ExeOwner))
            throw Erro("Não foi possível gravar na pasta " + destino + '.');
    }

    ~TPublicacao() {
        if (ApagaParcial(destino_)) QFile::remove(lembrete_);
    }

    void Compacta(const TTabelaCopiada& tabela, const std::function<void(double)>& progresso) {
        const QString nome = '/' + tabela.Nome + ".zip";
        try {
            AdicionaAoZip(parcial_ + nome, tabela.Arquivos,
                          {.Nivel = 1, .Progresso = progresso, .Comentario = identidade_});
            // A stick that keeps no permissions still takes a backup.
            QFile::setPermissions(parcial_ + nome, SoDoUsuario);
            ForcaGravacao(parcial_ + nome);
            TestaZip(parcial_ + nome);
        } catch (const TErro&) {
            // A stick that was pulled out has no room either, but that is not what went wrong.
            const QStorageInfo disco(destino_);
            if (!disco.isValid() || disco.bytesAvailable() >= Bytes(tabela)) throw;
            throw Erro("Não há espaço livre suficiente em " + destino_ + '.');
        }
    }

    void Publica() {
        // This one rename is the instant in which the new backup takes the place of the old.
        if (!InstalaProntos(destino_) || !QDir().rename(parcial_, destino_ + PastaDosProntos))
            throw Erro("Não foi possível substituir os arquivos da pasta " + destino_ + '.');
        ForcaGravacao(destino_ + PastaDosProntos);
        if (!InstalaProntos(destino_))
            throw Erro("Alguns arquivos do backup não puderam sair de " + destino_ + PastaDosProntos + '.');
        // A stick may be pulled out as soon as the backup is said to be done.
        ForcaGravacao(destino_);
    }

    static qint64 Bytes(const TTabelaCopiada& tabela) {
        qint64 bytes = 0;
        for (const TEntradaZip& entrada : tabela.Arquivos) bytes += QFileInfo(entrada.Arquivo).size();
        return bytes;
    }

private:
    const QString destino_;
    const QString parcial_;
    /// Tells which archives were made together, wherever they are copied.
    const QString identidade_ = QUuid::createUuid().toString(QUuid::Id128);
    const QString lembrete_ = PreparaCaminho("tmp/copia/destino.txt");
};

/// Returns the tables that are fit to be copied. Only MyISAM can be repaired; InnoDB checks every page as it is read.
QStringList Repara(TBancoProvisorio& provisorio, const TPedidoBackup& pedido, std::vector<TFalhaDeTabela>& falhas) {
    QStringList tabelas = pedido.Tabelas;
    for (const QString& tabela : pedido.Tabelas) {
        if (!QFile::exists(provisorio.PastaReal() + '/' + tabela + ".MYD")) continue;
        pedido.Reparando(tabela, 0);
        try {
            const TTrabalhoLongo::TSemCancelar inteiro;
            const std::optional<TReparo> reparo = ReparaSeDanificada(provisorio, tabela);
            if (!reparo) continue;
            pedido.Reparou(*reparo);
            // The archive about to be replaced may be the only place that still has the lost rows.
            const QString zip = '/' + tabela + ".zip";
            if (QFile::exists(pedido.Destino + zip)) CopiaArquivo(pedido.Destino + zip, reparo->Pasta + zip);
        } catch (const TErro& erro) {
            falhas.push_back({tabela, erro.what()});
            tabelas.removeAll(tabela);
        }
    }
    return tabelas;
}

}  // namespace

std::vector<TFalhaDeTabela> FazBackup(const TPedidoBackup& pedido) {
    const TTrava sozinho(TcDb->Local, TravaDoBackup, 0);
    TBancoProvisorio provisorio(TcDb->Local.Parametros);
    TPublicacao publicacao(pedido.Destino);
    std::vector<TFalhaDeTabela> falhas;
    const QStringList tabelas = pedido.Reparar ? Repara(provisorio, pedido, falhas) : pedido.Tabelas;

    constexpr double ParteDaCopia = 0.7;
    const TInstantaneo instantaneo = TiraInstantaneo(provisorio, tabelas, [&](const QString& tabela, double feito) {
        pedido.Copiando(tabela, ParteDaCopia * feito);
    });
    falhas.insert(falhas.end(), instantaneo.Falhas.begin(), instantaneo.Falhas.end());

    double total = 0;
    double compactados = 0;
    for (const TTabelaCopiada& tabela : instantaneo.Copiadas) total += TPublicacao::Bytes(tabela);
    for (const TTabelaCopiada& tabela : instantaneo.Copiadas) {
        const double bytes = TPublicacao::Bytes(tabela);
        publicacao.Compacta(tabela, [&](double feito) {
            pedido.Copiando(tabela.Nome, ParteDaCopia + (1 - ParteDaCopia) * (compactados + feito * bytes) / total);
        });
        compactados += bytes;
    }
    publicacao.Publica();
    return falhas;
}

void CarimbaBackup(TDataHora momento) {
    // The backup is good without its stamp, whose lack only brings the reminder sooner.
    SePuder([&] {
        GravaSql({"update ? set ultimobackup=?", Identificador(Variaveis.NomeConfigGrl()), momento}, TcDb->Local);
    });
    Configuracoes.UltimoBackup = Texto(momento);
}

}  // namespace torvic
