#pragma once

#include <QHash>
#include <QString>
#include <QStringList>
#include <vector>

namespace torvic {

/// One right or switch, written as a line: `[principal]<secundario>(terciario)|quaternario!{nome}`, then the initial
/// state (`/T\` or `/F\` for a switch, optionally `#T` or `#F` for a right) and optionally `&mobile`.
struct TDefinicao {
    QString Linha;
    QString Principal, Secundario, Terciario;
    QString Quaternario;  ///< Empty when the third level is the leaf.
    QString Nome;
    QString Mobile;
    bool Ligada = false;  ///< The state of a row that a sync adds.

    /// The text of the leaf: the deepest level that is filled.
    const QString& Rotulo() const { return Quaternario.isEmpty() ? Terciario : Quaternario; }
};

/// How a line states its status.
enum class TMarcador {
    Interruptor,  ///< "/T\"
    Direito,      ///< "#T"
    Gravado,      ///< "[T]" anywhere: the form in which earlier versions stored the user's choices
};

/// Cuts every line that is not blank. A field whose delimiters are missing or out of order is empty.
std::vector<TDefinicao> LeDefinicoes(const QString& texto, TMarcador marcador);

/// The definitions of one kind that this build carries.
class TDefinicoes {
public:
    /// Throws `TErro`, naming `origem` and the line, when a line lacks its key or a level, or repeats a key.
    TDefinicoes(const QString& texto, TMarcador marcador, const QString& origem);

    const std::vector<TDefinicao>& Todas() const { return todas_; }

    /// The definition of a key in any letter case, or null.
    const TDefinicao* Busca(const QString& nome) const;

private:
    std::vector<TDefinicao> todas_;
    QHash<QString, size_t> posicoes_;
};

/// A key without a line can never be on. Testing one is a mistake of the program, which this reports as a warning that
/// begins with `AvisoChaveIndefinida`.
void ConfereChave(const TDefinicoes& definicoes, const QString& nome);
inline constexpr char AvisoChaveIndefinida[] = "no line in common/chaves/resources defines the key";

const TDefinicoes& SenhaBase();        ///< User rights.
const TDefinicoes& ConfigBase();       ///< Switches of the firm.
const TDefinicoes& ConfigBaseLocal();  ///< Switches of a workstation.

}  // namespace torvic
