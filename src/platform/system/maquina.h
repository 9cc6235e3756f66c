#pragma once

#include <QString>

namespace torvic {

QString NomeDoMicro();

/// The first IPv4 address that is not the loopback; empty when there is none.
QString IpDoMicro();

/// Tells this installation from every other in the workstation registry; at most 50 characters. It is the same at every
/// start. Two program folders on one computer are two workstations.
QString IdentidadeDoMicro();

}  // namespace torvic
