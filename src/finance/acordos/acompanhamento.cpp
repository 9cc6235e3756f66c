#include "finance/acordos/acompanhamento.h"

#include "common/sessao/alcance.h"
#include "common/titulos/bordero.h"
#include "core/conversao/datas.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "finance/acordos/acordo.h"
#include "platform/texto.h"
#include "reports/empresa.h"

namespace torvic {

TResultado ParcelasDoCliente(const TFichaDevedor& cliente) {
    TSql dele{"cliente in (?,?)", cliente.Fantasia, ClienteDoBordero(cliente.Fantasia, cliente.Nome)};
    dele.E(DeEmpresaAtiva());
    AtualizaBordero(dele);
    return LeSql({"select * from bordero where ? order by dataemissao desc,substring(documento,9) desc,empresa,plano",
                  dele.E(Visiveis("bordero"))});
}

TResultado TitulosSubstituidos(const QString& empresa, const QString& numero) {
    const TSql doAcordo{"empresa=? and historico like ?", empresa, ComecaCom(HistoricoDoAcordo(numero) + " Data:")};
    return LeSql(
        {"select * from hstcobra where ? order by datavencimento,recno", TSql(doAcordo).E(Visiveis("hstcobra"))});
}

TResultado SubstituidosPelaParcela(qint64 identidade) {
    const TResultado parcela = LeSql({"select empresa,documento from bordero where id_titulo=?", identidade});
    if (parcela.Vazio()) return {};
    return TitulosSubstituidos(parcela.Valor(0, 0).Texto(), NumeroDoAcordo(parcela.Valor(0, 1).Texto()));
}

qint64 TituloDaParcela(qint64 identidade) {
    return LeSql({"select min(recno) from recpag where id_titulo=?", identidade}).Valor().Inteiro();
}

TPedidoFast FolhaDoAcordo(const TFichaDevedor& cliente, const QString& empresa, const QString& numero) {
    const TResultado plano =
        LeSql({"select * from bordero where ? order by plano",
               TSql{"empresa=? and documento like ?", empresa, "CO-__/__" + numero}.E(Visiveis("bordero"))});
    if (plano.Vazio()) throw Erro("O parcelamento " + numero + " não está mais no borderô.");
    const TLinha acordo = plano.Primeira();
    const TMoeda principal = acordo["valorprincipal"].Moeda(), negociado = acordo["valornegociado"].Moeda();
    const TDadosEmpresa firma = CarregaDadosEmpresa(empresa);
    const auto dados =
        LinhaUnica({{"logo", firma.Logo},
                    {"firma", PrimeiroPreenchido({firma.RazaoSocial, firma.Nome})},
                    {"dadosdafirma", JuntaPreenchidos({firma.Linha2, firma.Linha3, firma.Cnpj}, "\n")},
                    {"numero", numero},
                    {"nome", PrimeiroPreenchido({cliente.Nome, cliente.Fantasia})},
                    {"cpfcnpj", cliente.CpfCnpj},
                    {"principal", principal},
                    {"encargos", negociado - principal},
                    {"negociado", negociado},
                    {"extenso", ValorPorExtenso(negociado)},
                    {"local", JuntaPreenchidos({firma.Cidade, DataPorExtenso(acordo["dataemissao"].Data())}, ", ")}});
    return {.Modelo = "parcelamento.fr3",
            .TituloPrincipal = HistoricoDoAcordo(numero),
            .DadosNomeados = {{"Acordo", dados},
                              {"Antigos", DadosDe(TitulosSubstituidos(empresa, numero))},
                              {"Plano", DadosDe(plano)}},
            .Saida = {.NomeArquivo = "parcelamento" + numero,
                      .EmailPendente = cliente.Email,
                      .AssociadoPendente = cliente.Fantasia}};
}

}  // namespace torvic
