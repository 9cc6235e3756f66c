#pragma once

#include <QImage>
#include <QString>
#include <vector>

#include "base/data.h"

/// Who can be talked to: everybody who has a login row in `usuario`.
namespace torvic {

struct TColega {
    QString Apelido;
    /// The latest heartbeat of any of their logins; none when they are away.
    TDataHora Batida;
    bool Homem = false;
    /// 32 by 32 pixels, or null.
    QImage Foto;

    bool OnLine() const { return !Batida.Data.Vazia(); }
};

/// One entry per other user, the latest heartbeat first and then by name. Stale heartbeats are cleared beforehand.
std::vector<TColega> LeColegas();

/// Whether the nickname is that of a program rather than of a person.
bool EhContaDeServico(const QString& apelido);

/// The photo in a row of `vendedor`, or else the icon `padrao`.
QImage FotoOuPadrao(const QByteArray& foto, const QString& padrao);
/// The same for the logged-in user.
QImage FotoDoUsuario();

}  // namespace torvic
