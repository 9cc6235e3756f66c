#pragma once

#include "support/esquema.h"

namespace torvic {

inline constexpr int IdDeAna = 3;
inline constexpr char SenhaDeAna[] = "1234";

/// Makes the seeded company "MATRIZ" and logs in the supervisor ANA, who holds every right, at workstation "a0".
/// Switches have their initial states and the settings are loaded. Call it on a freshly structured database.
void EntraComoAna();

/// Grants or denies one right of a user in the database. It takes effect at that user's next login.
void GravaDireito(int idVendedor, const QString& chave, bool concedido);

/// Grants or denies one of ANA's rights, in the database and at once in the running program.
void DefineDireito(const QString& chave, bool concedido);

/// Turns a switch of the firm, or of the workstation, on or off in the same way.
void DefineInterruptor(const QString& nome, bool ligado = true);

/// Each test starts with a structured, seeded database on `HojeDoTeste`, and with ANA logged in.
/// After changing a settings table, call `CarregaConfiguracoes`; after adding a company, `MontaEmpresasVisiveis`.
class TTesteComUsuario : public TTesteComEsquema {
protected:
    TTesteComUsuario() { EntraComoAna(); }
};

}  // namespace torvic
