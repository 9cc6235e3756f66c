#pragma once

/// Every input control. Each works on its own, or bound to a field of a dataset:
///
///     TEdit* Nome = new TEdit(Dados, "nome", {.Maiusculas = true});
///     TEditData* Inicio = new TEditData;

#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/controles/imagem.h"
#include "platform/widgets/controles/marcas.h"
#include "platform/widgets/controles/memo.h"
