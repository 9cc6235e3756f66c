#pragma once

#include "maintenance/troca/nomes.h"
#include "maintenance/troca/regras.h"

/// Until when each end has the other's data. Both remember it in `renome`, which travels with every package.
namespace torvic {

/// A package of those days is about to be made, with titles, or with purchases for the branches, or with both.
void AnotaPacoteFeito(TData inicio, TData fim, bool temTitulos, bool temCompras);
/// A package came in from the other end of that branch's exchange, which remembers `deLa`. One without titles has no
/// `dias`: it does not say until when that end sent its data.
void AnotaPacoteRecebido(const QString& filial, const TMudancasDeNome& deLa, const std::optional<TEscopo>& dias);

/// Until when whoever remembers `deLa` had that branch's data; nothing when it does not say, or when a clock was ahead.
TDataHora DadosDaFilialAte(const QString& filial, const TMudancasDeNome& deLa);

/// The titles of a package came in, whatever became of its lists.
void AnotaTitulosRecebidos(const QString& filial, const TMudancasDeNome& deLa);
/// Until when whoever remembers `mudancas` had the titles of the other end, which may be later than the rest.
TDataHora TitulosDaFilialAte(const QString& filial, const TMudancasDeNome& mudancas);

/// The head office's list of clients came in at that branch.
void AnotaClientesRecebidos(const QString& filial, const TMudancasDeNome& deLa, TDataHora ultimaFicha);
/// Until when whoever remembers `mudancas` had the clients of the other end: its titles may come without them.
TDataHora ClientesDaFilialAte(const QString& filial, const TMudancasDeNome& mudancas);

/// Until when this branch has the data of the head office, which it may have got in a copy of that one's folder.
TDataHora TemDaMatrizAte(const QString& filial);

/// The same of the purchases that the head office entered, which may come without titles, and titles without them.
TDataHora TemComprasAte(const QString& filial);
void AnotaCompras(const QString& filial, const TDataHora& ate);
/// Until when a package has them that came today, has those days, and was made by whoever remembers `deLa`.
TDataHora ComprasDoPacote(const TMudancasDeNome& deLa, TData fim);

/// Since when what this branch sold may lack at the other end, which remembers `deLa`. While that one has no package of
/// it at all, since the branch opened.
TDataHora FaltaLaDesde(const QString& filial, const TMudancasDeNome& deLa);

/// When that branch was opened in a copy of the head office's folder, if it was. `deLa` are the other installation's.
TDataHora AbertaEmCopia(const QString& filial, const TMudancasDeNome& deLa);
/// The same, until either end has a package of the other one.
TDataHora AbertaSemTroca(const QString& filial, const TMudancasDeNome& deLa);

/// Since when what one end calls an account tells the other one something, where both exchange for that branch:
/// `renomes` are that end's, and `deLa` the other installation's. Nothing until the head office has a package of the
/// branch. One that was opened in a copy of the head office's folder has that one's accounts, but gives those that are
/// its own, such as its till, other names before its first package.
TDataHora ConhecemSeDesde(const QString& filial, const TMudancasDeNome& deLa, const TMudancasDeNome& renomes);

/// False when whoever made the package has not heard of the last one that came from that branch: an installation that
/// was copied from the branch's, or that went back to a backup.
bool ContinuaOAnterior(const QString& filial, const TMudancasDeNome& deLa);

/// Whether a backup took this installation back to before a package that came in at the other end, which remembers
/// `deLa`.
bool VoltouAUmBackup(const QString& filial, const TMudancasDeNome& deLa);

/// The first day of which another end may lack something, or of which something may not have come from that branch, or
/// from any. No day when nobody knows, or when that was too long ago for a branch that still exchanges.
TData EnviadoAte(TData hoje);
/// The same for a package of the head office with those lines of its choice.
TData EnviadoAte(TData hoje, const QStringList& itens);
TData RecebidoAte(TData hoje, const QString& filial = {});

}  // namespace torvic
