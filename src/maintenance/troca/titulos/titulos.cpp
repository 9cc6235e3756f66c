#include "maintenance/troca/titulos/titulos.h"

#include "db/acesso/pesquisa.h"
#include "db/schema/declaracao.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/titulos/avisos.h"
#include "maintenance/troca/titulos/boletos.h"
#include "maintenance/troca/titulos/comparacao.h"
#include "maintenance/troca/titulos/divisoes.h"
#include "maintenance/troca/titulos/gravacao.h"
#include "maintenance/troca/titulos/identidades.h"
#include "maintenance/troca/titulos/nomes.h"
#include "maintenance/troca/titulos/pagamentos.h"

namespace torvic {
namespace {

/// The version of a title that stays keeps the service order that the other end issued for it.
void JuntaOrdens(const TTitulosQueChegam& chegam) {
    for (const char* tabela : {"recpag", "hstconta"}) {
        for (const auto& [quais, fica, sai] :
             {std::tuple(TSql("v.entra"), TSql("o"), TSql("t")), {"not v.entra", "t", "o"}}) {
            GravaSql(
                {"update versoes v straight_join ? o using (recno) straight_join ? t on t.id_titulo=v.id_titulo set "
                 "?.documentoauxiliar=?.documentoauxiliar,?.datahoraatualizado=?.datahoraatualizado+interval 1 second "
                 "where ? and v.raiz=v.id_titulo and v.letra in ('A','P') and v.letraaqui in ('A','P') and "
                 "coalesce(?.documentoauxiliar,'')='' and ?.documentoauxiliar like 'OS%'",
                 chegam.Origem, Identificador(tabela), fica, sai, fica, fica, quais, fica, sai});
        }
    }
}

}  // namespace

TTitulosFundidos FundeTitulos(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                              const std::function<void(qint64, qint64)>& andamento) {
    for (const char* tabela : {"recpag", "hstconta", "hstcobra", "fatotitulo", "bordero", "atendcli", "concluid"})
        TemNaRede(tabela);
    const TTitulosQueChegam chegam(captura, regra, escopo);
    TrazNomesDosTitulos(chegam);

    TTransacaoDeTitulos transacao;
    SegueNomesDaqui(captura);
    for (const QString& tabela : {QString("recpag"), QString("hstconta"), chegam.Tabela})
        AcertaSituacoes(transacao, tabela);
    AnotaBoletosDeAntes(transacao);
    const TTitulosSemIdentidade antigos(transacao, chegam);
    QStringList duvidas = ReconheceTitulos(chegam, antigos);

    TVersoes versoes;
    QStringList avisos = ComparaVersoes(chegam);
    avisos += AvisosDosQueNaoEntram(chegam);
    // From here on titles are looked at together, and what was decided of one alone may change.
    avisos += DecideDivisoes(transacao, chegam, versoes);
    DecideSaldos(chegam, versoes);
    DecideEncargosDoBanco(chegam, versoes);
    avisos += JuntaBoletos(transacao, chegam);
    JuntaOrdens(chegam);
    avisos += AvisosDosQueCedem(chegam);
    duvidas += antigos.Duvidosos();

    if (Existe("versoes", "entra") || !versoes.Caem.empty()) GravaTitulos(transacao, chegam, versoes, andamento);
    antigos.Anota();
    avisos += AvisosDosRepetidos(chegam);
    transacao.Confirma();
    return {avisos, duvidas};
}

}  // namespace torvic
