#include "finance/boletos/boletos_avulsos.h"

#include "common/sessao/alcance.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/boletos/pagador.h"

namespace torvic {
namespace {

/// No return file could settle a slip that has no number. One that was typed, or that another account gave, may be
/// another's slip.
void NumeraOsAbertos(const std::vector<qint64>& recnos) {
    const TSql semNumero{
        "recno in (?) and concat(tipo) in (?) and ? and not exists (select 1 from fatotitulo f join conta c on "
        "c.recno=f.id_conta "
        "where f.id_titulo=recpag.id_titulo and f.fato='E' and f.numero=numerodocumento and "
        "c.clienteconta=recpag.clienteconta) and exists (select 1 from cliente where "
        "fantasia=recpag.cliente)",
        recnos, CodigosDoTipo(TTipoTitulo::Receber), SemPagamento};
    const std::vector<TTitulo> titulos =
        LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = semNumero, .Ordem = "recno"});
    if (!titulos.empty()) NumeraBoletos(titulos);
}

}  // namespace

void ImprimeBoletosAvulsos(const QString& tabela, const std::vector<qint64>& recnos) {
    if (tabela == "recpag") NumeraOsAbertos(recnos);
    std::vector<TBoleto> boletos;
    const TResultado titulos =
        LeSql({"select cliente,clienteconta,documento,numerodocumento,nf,datadocumento,datavencimento,valorprevisto,"
               "empresa from ? where ? order by recno",
               Identificador(tabela), TSql{"recno in (?)", recnos}.E(Visiveis(tabela))});
    const TPagadores pagadores(titulos.Textos());
    for (const TLinha& titulo : titulos) {
        const QString nome = titulo["cliente"].Texto();
        const TPagador* pagador = pagadores.Procura(nome, titulo["empresa"].Texto());
        if (!pagador) {
            Adverte(AvisoDeAusente(nome));
            continue;
        }
        boletos.push_back({.Conta = titulo["clienteconta"].Texto(),
                           .Cliente = nome,
                           .Documento = titulo["documento"].Texto(),
                           .Numero = titulo["numerodocumento"].Texto(),
                           .Nf = titulo["nf"].Texto(),
                           .Emissao = titulo["datadocumento"].Data(),
                           .Vencimento = titulo["datavencimento"].Data(),
                           .Valor = titulo["valorprevisto"].Moeda(),
                           .Complemento = pagador->Descricao});
    }
    ExigeUmaSoConta(TextosDe(boletos, &TBoleto::Conta));
    GravaBoletos(boletos);

    TBoletoBancario form;
    form.CkLote->hide();
    form.Executa();
}

}  // namespace torvic
