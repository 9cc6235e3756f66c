#pragma once

#include <QString>

namespace torvic {

/// A lock among processes. The system releases it when its holder dies, so none is ever left behind.
class TTravaDeArquivo {
public:
    enum class TModo { Solta, Partilhada, Exclusiva };

    /// Creates the file when missing, and waits for the lock. Throws `TErro`.
    TTravaDeArquivo(const QString& caminho, TModo modo);
    TTravaDeArquivo(const TTravaDeArquivo&) = delete;
    TTravaDeArquivo& operator=(const TTravaDeArquivo&) = delete;
    ~TTravaDeArquivo();

    /// Makes the lock exclusive if nobody else holds it. Otherwise this object holds none afterwards.
    bool SoMinha() const;

private:
    int descritor_;
};

}  // namespace torvic
