#pragma once

#include "platform/widgets/form.h"

namespace torvic {

/// The fiscal data of the stock item that a system message is about. This edition keeps no stock, so they are only
/// shown.
class TEstoqueCadastro : public TForm {
public:
    explicit TEstoqueCadastro(qint64 recno);
};

}  // namespace torvic
