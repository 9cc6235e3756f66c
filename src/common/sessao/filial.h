#pragma once

#include <QString>

namespace torvic {

/// By what the exchange names that company's packages.
QString CodigoNaTroca(const QString& empresa);
/// The company with that code, which may have a longer name if it is the head office.
QString EmpresaNaTroca(const QString& codigo);

/// Whether this installation is the head office, by Configuração > FTP Antena.
bool EhAMatriz();
/// The company whose branch this installation is, by Configuração > FTP Antena. Empty at the head office, and while the
/// exchange is not configured.
QString FilialDaqui();
/// Whether the firm has titles in common with another installation. Only the computer on which the exchange runs has it
/// in its settings, and the others know by what `renome` remembers.
bool TrocaTitulos();

/// What `renome` has in its first column for the moment when a branch began to work apart from the head office, of
/// whose folder it has a copy. The branch is in the second one.
inline const QString Aberta = "aberta";
/// What it has there for the first package that came in.
inline const QString Primeira = "primeira";
/// And for a package that was made here.
inline const QString Feito = "feito";

/// Whether packages of that branch came in here.
bool RecebeuPacotesDe(const QString& filial);

/// To be called when this installation has become that branch. One that has no other company's titles was no copy: the
/// head office has heard of nothing there.
void AnotaAbertura(const QString& filial);

}  // namespace torvic
