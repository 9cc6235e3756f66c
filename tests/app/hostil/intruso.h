#pragma once

#include "support/curioso.h"

namespace torvic {

/// A piece of a path, quotes, a backslash, wildcards, a placeholder, markup, letters beyond ASCII and a line break,
/// between two marks by which it is found again.
inline const QString TextoDoIntruso = "../../ZQ'\"\\%1_<B>&É€[X]\nQZ";

/// Fails where `texto` holds both marks and, between them, anything but what was typed. Case and blanks do not count,
/// and it may have lost the quotes, the backslash and the percent sign, which names and descriptions drop.
void ConfereTexto(const QString& texto, const QString& onde);

/// Pastes that text, with a tail too long for any column, into every field of a window and of whatever opens from it,
/// and confirms. A field that is refused gets back what it held, so that the others are stored.
class TIntruso : public TCurioso {
public:
    TIntruso();

    /// The fields of that window or panel alone.
    void Invade(QWidget& area);

    /// The text of each window that it has had to answer.
    QStringList Mensagens;

protected:
    std::vector<TTentativa> Tentativas(QWidget& janela) override;
    void Insiste(QWidget& area) override;
    void Atende(QWidget& modal) override;
};

}  // namespace torvic
