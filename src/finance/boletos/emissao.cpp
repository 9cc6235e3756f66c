#include "finance/boletos/emissao.h"

#include "common/titulos/fatos.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/schema/formas.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/titulos/marcacao.h"
#include "platform/texto.h"
#include "platform/widgets/guarda.h"

namespace torvic {
namespace {

/// The former slips of titles that have just got another: `antes` are those that they had. Empty without any.
QString AvisoDosAnteriores(const std::vector<TTitulo>& titulos, const QMultiHash<qint64, TBoletoComConta>& antes) {
    const QMultiHash<qint64, TBoletoComConta> agora = BoletosComConta(IdentidadesDe(titulos), {});
    QStringList anteriores;
    for (const TTitulo& titulo : titulos) {
        const QStringList numeros = TextosDe(antes.values(titulo.Identidade), &TBoletoComConta::Texto);
        if (!numeros.isEmpty() && agora.count(titulo.Identidade) > numeros.size())
            anteriores << titulo.Documento + " (" + numeros.join(", ") + ")";
    }
    if (anteriores.isEmpty()) return {};
    return ", estes títulos já tinham outro boleto: " + OsPrimeiros(anteriores, 10) +
           ". Se ele foi ao banco, peça a baixa dele: o cliente ainda pode pagar os dois, ou ser protestado pelo "
           "antigo !!!";
}

/// The client may have given cheques for some. A slip would bear the cheque's number, and he could pay twice. For an
/// agreement's instalment, a part of a split or a title that had a slip from here, no other number is typed, whatever
/// its form of payment. A number under which the title's own slip is out is that slip's.
void ConfirmaTitulosComCheque(const std::vector<TTitulo>& titulos) {
    const QStringList comCheque =
        LeSql({"select concat(documento,' (',numerodocumento,')') from recpag t where id_titulo in (?) and tipo in (?) "
               "and trim(numerodocumento)<>'' and (? or documentoauxiliar like 'DT%' or "
               "exists (select 1 from bordero b where b.id_titulo=t.id_titulo) or "
               "exists (select 1 from fatotitulo f where f.id_titulo=t.id_titulo and f.fato=?)) "
               "and not exists (select 1 from fatotitulo f where f.id_titulo=t.id_titulo and f.fato in (?,?) and "
               "f.numero=trim(leading '0' from trim(numerodocumento))) order by recno",
               IdentidadesDe(titulos), CodigosDoTipo(TTipoTitulo::Receber), PagoSemBoleto("t"), LetraDe(TFato::Emissao),
               LetraDe(TFato::Emissao), LetraDe(TFato::Remessa)})
            .Textos();
    if (comCheque.isEmpty()) return;
    if (!Confirma(", há número de cheque ou cartão em " + OsPrimeiros(comCheque, 10) +
                  ". Quem já pagou assim pagaria duas vezes. Emitir boleto assim mesmo ?"))
        Aborta();
}

}  // namespace

std::vector<TBoleto> NumeraEAvisa(const std::vector<TTitulo>& titulos) {
    ConfirmaTitulosComCheque(titulos);
    std::vector<TBoleto> boletos;
    QString aviso;
    {
        const TCursorEspera espera;
        const QMultiHash<qint64, TBoletoComConta> antes =
            BoletosComConta(IdentidadesDe(titulos), TextosDe(titulos, &TTitulo::ClienteConta).value(0));
        boletos = NumeraBoletos(titulos);
        aviso = AvisoDosAnteriores(titulos, antes);
    }
    if (aviso.isEmpty()) return boletos;
    Informa(aviso);
    // Whoever calls the bank first finds them as a colleague has left them by then.
    const TCursorEspera espera;
    return NumeraBoletos(titulos);
}

void BoletoEmitir(const TSelecao& lista) {
    BoletoEmitir(SemMarcas() ? LeTitulos(lista) : TitulosMarcados());
}

void BoletoEmitir(const std::vector<TTitulo>& titulos) {
    try {
        GravaBoletos(NumeraEAvisa(titulos));
    } catch (const TErroSql&) {
        throw;
    } catch (const TErro& recusa) {
        return Adverte(ParaQt(recusa.what()));
    }
    TBoletoBancario().Executa();
}

TComandoBoleto::TComandoBoleto(TMesaDeContas& mesa) : mesa_(mesa) {
    mesa.Liga(TComando::Boleto, [this] { BtBoletoClick(); });
}

void TComandoBoleto::BtBoletoClick() {
    ConfereMarcas(mesa_);
    if (SemMarcas()) ConfereListaInteira(mesa_);
    TSelecao lista = mesa_.Lista();
    lista.Condicao = {"recno in (?)", mesa_.DaListaInteira()};
    lista.Limite = 0;
    BoletoEmitir(lista);
    mesa_.Foca();
}

}  // namespace torvic
