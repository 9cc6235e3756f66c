#include "maintenance/backup/ressalvas.h"

#include <QDir>

#include "common/sessao/filial.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "maintenance/backup/catalogo_backup.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TAcessos LeAcessos() {
    TAcessos acessos;
    SePuder([&] {
        for (const TLinha& acesso :
             LeSql({"select apelido,direitosenha from vendedor where ? union all select apelido,tipousuario from "
                    "vendedor where ? union all select apelido,vensenblob.nome from vendedor join vensenblob using "
                    "(id_vendedor) where status='T' and ? union all select apelido,concat('empresa ',e.recno) from "
                    "(select apelido from vendedor where ?) v join empresa e where not exists (select 1 from visiemp "
                    "where apelido=v.apelido) or exists (select 1 from visiemp where apelido=v.apelido and "
                    "descricao=e.descricao)",
                    ComSenha(), ComSenha(), ComSenha(), ComSenha()}))
            acessos.emplace(acesso[0].Texto(), acesso[1].Texto());
    });
    return acessos;
}

/// Whoever was dismissed or lost a right since the backup has the access of that day again, and whoever has chosen a
/// new password needs the former one.
QString RessalvaDosAcessos(const TAcessos& antes) {
    QStringList voltaram;
    for (const auto& acesso : LeAcessos()) {
        if (!antes.contains(acesso)) voltaram << acesso.first;
    }
    voltaram.removeDuplicates();
    if (voltaram.isEmpty()) return {};
    return "\n\nVoltam a valer a senha e os direitos que tinham no backup: " + OsPrimeiros(voltaram, 12) +
           ". Quem já saiu da empresa tem de ser demitido de novo no cadastro.";
}

/// Of the accounts that issue slips, those whose last number is known here.
std::vector<qint64> ContasNumeradas() {
    std::vector<qint64> contas;
    SePuder([&] { contas = LeSql("select recno from conta where coalesce(nossonumero,0)>0").Inteiros(); });
    return contas;
}

/// On a new computer nothing tells which slips went out after the backup, and the next ones would have their numbers.
QString RessalvaDosBoletos(const std::vector<qint64>& antes) {
    QStringList novas;
    SePuder([&] {
        novas =
            LeSql({"select clienteconta from conta where coalesce(nossonumero,0)>0 and not coalesce(recno in (?),0)",
                   antes})
                .Textos();
    });
    if (novas.isEmpty()) return {};
    return "\n\nSe saíram boletos depois do backup, ponha no cadastro destas contas, antes de emitir outros, o último "
           "Nosso Número e o último Número do Lote que foram ao banco: " +
           OsPrimeiros(novas, 12) + '.';
}

/// Whoever enters the lost titles anew would have them twice once the other end has sent them.
QString RessalvaDaTroca(const QStringList& restauradas) {
    bool troca = false;
    SePuder([&] { troca = restauradas.contains("recpag") && TrocaTitulos(); });
    if (!troca) return {};
    return "\n\nEsta empresa troca títulos com outra instalação. Os que já tinham ido para lá voltam na próxima troca: "
           "digitados de novo, ficariam em dobro. Antes de lançar qualquer coisa, siga na Ajuda "
           "\"Depois de restaurar um backup\".";
}

}  // namespace

QString RessalvaDaEstacao() {
    if (Variaveis.TipoEstacao != TTipoEstacao::Estacao) return {};
    return "\n\nSó entraram as configurações desta estação. Os dados da empresa ficam no servidor, onde se fazem o "
           "backup e a restauração deles.";
}

QString RessalvaDoAntigo(const QString& pasta, qsizetype tabelas) {
    const auto diaDe = [](const QString& nome) { return DeQt(QDate::fromString(nome, "yyyyMMdd")); };
    const QFileInfo escolhida(pasta);
    const TData dia = diaDe(escolhida.fileName());
    if (dia.Vazia()) return {};
    const QDir dias = escolhida.dir();
    for (const QString& nome : dias.entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name | QDir::Reversed)) {
        // That of a few tables is no newer one of the firm.
        if (diaDe(nome) <= dia || ArquivosZip(dias.filePath(nome)).size() < tabelas) continue;
        return "\n\nEste backup é de " + Texto(dia) + ", e há um mais novo, de " + Texto(diaDe(nome)) + " !!!";
    }
    return {};
}

TAntesDaRestauracao::TAntesDaRestauracao() : acessos_(LeAcessos()), contas_(ContasNumeradas()) {}

QString TAntesDaRestauracao::Ressalvas(const QStringList& restauradas) const {
    return RessalvaDaTroca(restauradas) + RessalvaDosBoletos(contas_) + RessalvaDosAcessos(acessos_);
}

}  // namespace torvic
