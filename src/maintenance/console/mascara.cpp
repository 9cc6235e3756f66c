#include "maintenance/console/mascara.h"

#include <QRegularExpression>

#include "db/acesso/comandos.h"
#include "db/segredos.h"

namespace torvic {
namespace {

constexpr auto SemCaixa = QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption;

}  // namespace

bool PodeTerSegredo(const QString& comando) {
    static const QRegularExpression suspeito(R"(\b(identified|password)\b|\binto\s+[\w.`]+\s+values?\b)", SemCaixa);
    static const QRegularExpression palavra(R"(\w+)");
    if (comando.contains(suspeito)) return true;
    const QString tabela = TabelaDoSql(TSql::DeTextoConfiavel(comando));
    for (const QRegularExpressionMatch& achado : palavra.globalMatch(comando)) {
        if (ColunaOculta(tabela, achado.captured())) return true;
    }
    return false;
}

QString SemValores(QString comando) {
    // A quote that was left open hides all that follows it.
    static const QRegularExpression entreAspas(R"((['"])(?:\\.|\1\1|(?!\1).)*+\1?)", SemCaixa);
    static const QRegularExpression semAspas(R"((senha\w*`?\s*=\s*)\w+)", SemCaixa);
    return comando.replace(entreAspas, QString("'%1'").arg(SegredoOculto))
        .replace(semAspas, QString("\\1") + SegredoOculto);
}

QString SemCitacao(QString erro) {
    static const QRegularExpression citacao("'.*'", SemCaixa);
    return erro.replace(citacao, QString("'%1'").arg(SegredoOculto));
}

}  // namespace torvic
