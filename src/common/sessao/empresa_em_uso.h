#pragma once

#include "platform/sql/resultado.h"

/// The company in use, and the name and address that the firm's papers bear.
namespace torvic {

/// What the general settings call the firm until somebody names it there.
inline constexpr char FirmaSemNome[] = "Configure Nome da Sua Empresa";

/// The firm by the general settings. What nobody has typed there yet is blank.
struct TFirma {
    QString Nome, Rua, Lugar;
};
TFirma LeFirma();

/// The street of a company's record, with the number and the room.
QString RuaDaEmpresa(const TLinha& empresa);

/// The company that the session begins in: `daEstacao`, which is the workstation's, else the user's. Whatever is posted
/// in a company that is kept from the user would be lost to them, and in a closed one to everybody.
QString EmpresaEmUso(const QString& daEstacao);

/// Makes it the company in use until the next login, and its name and address the firm's. One that is kept from the
/// user gives way to another.
void UsaEmpresa(const QString& empresa);

/// The name, address and CNPJ that the firm's papers bear. The clock reads them again each minute: another workstation
/// may have changed them.
void CarregaTimbre();

}  // namespace torvic
