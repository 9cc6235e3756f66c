/*
 * Reads the login rows of `usuario` and makes of them the list of colleagues, one entry for each
 * name, and also supplies the photos of the chat. LeColegas() writes before it reads: it clears
 * old heartbeats, so that an empty one can stand for being away.
 */
#include "activities/mensageiro/colegas.h"

#include "activities/dados/atividade.h"
#include "common/sessao/sessao.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {
namespace {

/// `IdFoto22` numbers the login rows by name, after the stock pictures. It is kept up, though nothing here reads it.
void NumeraFotos(const TResultado& logins) {
    // Writes only the rows whose number is off: 6, 8, 8 should be 6, 7, 8, so just the second is
    // updated. The caller's order by `usuario,recno` keeps the numbers steady between calls.
    qint64 posicao = 6;
    for (const TLinha& login : logins) {
        if (login["idfoto22"].Inteiro() != posicao)
            GravaSql({"update usuario set idfoto22=? where recno=?", posicao, login["recno"]});
        ++posicao;
    }
}

// A picture of another size, or bytes that are no picture, give a null `Foto`.
TColega ColegaDe(const TLinha& login) {
    const QImage foto = QImage::fromData(login["foto32x32"].Bytes());
    return {login["usuario"].Texto(), login["dataatividade"].DataHora(), login["sexo"].Texto() == "M",
            foto.size() == QSize(32, 32) ? foto : QImage()};
}

}  // namespace

std::vector<TColega> LeColegas() {
    GravaSql({"update usuario set dataatividade=null where dataatividade<now()-interval ? second", SegundosOcioso});
    const TResultado logins =
        LeSql({"select recno,usuario,dataatividade,sexo,foto32x32,idfoto22 from usuario where not (?) "
               "order by usuario,recno",
               DeQuemSaiu()});
    NumeraFotos(logins);

    std::vector<TColega> colegas;
    for (const TLinha& login : logins) {
        const QString apelido = login["usuario"].Texto();
        if (apelido.trimmed().isEmpty() || EhOUsuario(apelido)) continue;
        // Comparing with the last entry is enough only because the query sorts by name. Of two
        // logins with heartbeats at 10:05 and 10:20, the later replaces the whole entry, photo
        // included.
        if (colegas.empty() || ChaveDoNome(colegas.back().Apelido) != ChaveDoNome(apelido)) {
            colegas.push_back(ColegaDe(login));
        } else if (colegas.back().Batida < login["dataatividade"].DataHora()) {
            colegas.back() = ColegaDe(login);
        }
    }
    // The sort must be stable: those away all have the same empty heartbeat and keep their order
    // by name.
    std::ranges::stable_sort(colegas, std::greater(), &TColega::Batida);
    return colegas;
}

bool EhContaDeServico(const QString& apelido) {
    return apelido.contains("QUILAR", Qt::CaseInsensitive);
}

QImage FotoOuPadrao(const QByteArray& foto, const QString& padrao) {
    const QImage imagem = QImage::fromData(foto);
    return imagem.isNull() ? Icone(padrao).pixmap(64).toImage() : imagem;
}

QImage FotoDoUsuario() {
    return FotoOuPadrao(LeSql({"select foto from vendedor where apelido=?", Variaveis.UsuarioAtivo}).Valor().Bytes(),
                        "rumbel");
}

}  // namespace torvic
