#pragma once

#include "reports/visor/visor.h"

namespace torvic {

/// Shows a formatted text as it will print, and prints all of it.
class TPreviewGenWord : public TVisorRelatorio {
public:
    explicit TPreviewGenWord(const QString& texto);

protected:
    /// All pages, without asking.
    void Imprime() override;
};

}  // namespace torvic
