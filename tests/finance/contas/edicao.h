#pragma once

#include "support/financeiro/contas.h"

namespace torvic {

/// What is typed in the accounts form, and what its commands do with it.
class Edicao : public TTesteDeContas {
protected:
    static void Digita(TCprContas& form, const QString& campo, const QString& texto) {
        PreencheCelula(&form.Grade(), campo, texto + "\n");
    }
    static TTitulo Paga(TTitulo titulo = {}) {
        if (titulo.Tipo == TTipoTitulo::Nenhum) titulo.Tipo = TTipoTitulo::Recebido;
        titulo.DataPagamento = HojeDoTeste;
        titulo.ValorReal = 100;
        return Lanca(titulo);
    }
};

}  // namespace torvic
