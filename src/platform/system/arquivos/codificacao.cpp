#include "platform/system/arquivos/codificacao.h"

#include <QStringDecoder>

#include <algorithm>

#include "base/cp1252.h"

namespace torvic {

QString TextoDosBytes(const QByteArray& bytes) {
    if (const auto marcada = QStringConverter::encodingForData(bytes)) return QStringDecoder(*marcada).decode(bytes);
    QStringDecoder utf8(QStringConverter::Utf8, QStringConverter::Flag::Stateless);
    const QString texto = utf8.decode(bytes);
    // "CAFÉ…" in Windows-1252 is UTF-8 as well, but of a letter that nobody here writes.
    const auto nossa = [](QChar letra) { return letra.unicode() >= 0x80 && ByteCp1252(letra.unicode()); };
    if (!utf8.hasError() && std::ranges::any_of(texto, nossa)) return texto;
    return QString::fromStdString(DeCp1252(bytes.toStdString()));
}

}  // namespace torvic
