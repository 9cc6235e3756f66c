/*
 * Carries out a merge as one fixed sequence. Names are brought over and situations aligned before
 * titles are recognised; then the work table `versoes` is filled by comparing both sides and
 * revised by the steps that look at several titles together. Writing comes last, inside
 * `transacao`, and the notices and doubts gathered along the way are returned to the caller. The
 * order matters because a step relies on what earlier ones left in the tables.
 */
#include "maintenance/troca/titulos/titulos.h"

#include "db/acesso/pesquisa.h"
#include "db/schema/declaracao.h"
#include "db/schema/renomes.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/titulos/anotacoes.h"
#include "maintenance/troca/titulos/avisos.h"
#include "maintenance/troca/titulos/boletos.h"
#include "maintenance/troca/titulos/comparacao.h"
#include "maintenance/troca/titulos/divisoes.h"
#include "maintenance/troca/titulos/fatos.h"
#include "maintenance/troca/titulos/gravacao.h"
#include "maintenance/troca/titulos/identidades.h"
#include "maintenance/troca/titulos/nomes.h"
#include "maintenance/troca/titulos/pagamentos.h"

namespace torvic {

TTitulosFundidos FundeTitulos(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                              const std::function<void(qint64, qint64)>& andamento) {
    // Stays ahead of `transacao`: in MySQL a statement that creates or alters a table commits
    // whatever transaction is open.
    for (const char* tabela : {"recpag", "hstconta", "hstcobra", "fatotitulo", "bordero", "atendcli", "concluid"})
        GaranteTabela(tabela);
    const TTitulosQueChegam chegam(captura, regra, escopo);
    TMudancasDeNome ditas;
    QStringList avisos = TrazNomesDosTitulos(chegam, ditas);

    TTransacaoDeTitulos transacao;
    for (const TMudancaDeNome& dita : ditas) AnotaRenome(dita.Campo, dita.Antigo, dita.Novo);
    SegueNomesDaqui(captura);
    for (const QString& tabela : {QString("recpag"), QString("hstconta"), chegam.Tabela})
        AcertaSituacoes(transacao, tabela);
    AnotaBoletosDeAntes(transacao);
    const TTitulosSemIdentidade antigos(transacao, chegam);
    QStringList duvidas = ReconheceTitulos(chegam, antigos);

    // Creates the work table, which later steps such as the `Existe` test below reach by name and
    // not through this object. It must therefore come before them and live until the end.
    TVersoes versoes;
    avisos += ComparaVersoes(chegam);
    avisos += AvisosDosQueNaoEntram(chegam);
    // From here on titles are looked at together, and what was decided of one alone may change.
    DecideDivisoes(transacao, chegam, versoes);
    DecideSaldos(chegam, versoes);
    DecideEncargosDoBanco(chegam, versoes);
    avisos += JuntaBoletos(transacao, chegam);
    avisos += AvisosDosBoletosQueCaem(versoes.Caem);
    JuntaAnotacoes(chegam);
    avisos += AvisosDosQueCedem(chegam, versoes);
    duvidas += antigos.Duvidosos();

    GuardaFatos(transacao, chegam);
    // With no version entering and no title falling there is nothing to write, and `andamento` is
    // not passed on at all.
    if (Existe("versoes", "entra") || !versoes.Caem.empty()) GravaTitulos(transacao, chegam, versoes, andamento);
    antigos.Anota();
    avisos += AvisosDosRepetidos(chegam);
    if (captura.Mudancas) AnotaTitulosRecebidos(escopo.Empresa, *captura.Mudancas);
    // An exception in a step above leaves the function before this point, so nothing is confirmed
    // halfway.
    transacao.Confirma();
    return {avisos, duvidas};
}

}  // namespace torvic
