#include "finance/acordos/acompanhamento.h"

#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/bordero.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "core/conversao/datas.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "finance/acordos/plano.h"
#include "platform/texto.h"
#include "reports/empresa.h"

namespace torvic {
namespace {

/// Those rows of `bordero` whose agreement has an instalment that the user may see. A colleague may have settled the
/// others, and without them the plan would not come to what was agreed.
TSql DeAcordosVisiveis(const TSql& parcelas) {
    const TSql visiveis = Visiveis("bordero");
    if (visiveis.Vazio()) return parcelas;
    const TSql acordo = "coalesce(empresa,''),substring(documento,9)";
    return TSql(parcelas).E({"(?) in (select ? from bordero where ?)", acordo, acordo, TSql(parcelas).E(visiveis)});
}

}  // namespace

TResultado ParcelasDoCliente(const TFichaDevedor& cliente) {
    // Whoever may not see the record has no legal name of it.
    const TLinha ficha = LeSql({"select empresa,nome from cliente where id_cliente=?", cliente.Id}).Primeira();
    TSql dele{"cliente in (?,?)", cliente.Fantasia, ClienteDoBordero(cliente.Fantasia, ficha["nome"].Texto())};
    // Another company's client of that name may have agreements too.
    if (const auto suas = EmpresasDoHomonimo("cliente", "fantasia", cliente.Fantasia, ficha["empresa"].Texto()))
        dele.E(suas("empresa"));
    dele.E(DeEmpresaAtiva());
    AtualizaBordero(dele);
    return LeSql(
        {"select *,if(ocorrencia=?,coalesce(emaberto,valorparcela),null) falta from bordero where ? order by "
         "dataemissao desc,substring(documento,9) desc,empresa,plano",
         Bordero::Pendente, DeAcordosVisiveis(dele)});
}

TSql ParcelasDoAcordo(const QString& empresa, const QString& numero) {
    return {"empresa=? and documento like ?", empresa, "CO-__/__" + numero};
}

TResultado TitulosSubstituidos(const QString& empresa, const QString& numero, const QString& fantasia) {
    TSql doAcordo{"empresa=? and historico like ?", empresa, ComecaCom(HistoricoDoAcordo(numero) + " Data:")};
    // Some older rows do not have the name that the client has now.
    if (const TSql dele{"cliente=?", fantasia}; Existe("hstcobra", TSql(doAcordo).E(dele))) doAcordo.E(dele);
    return LeSql({"select * from hstcobra where ? order by datavencimento,recno", doAcordo.E(Visiveis("hstcobra"))});
}

TResultado SubstituidosPelaParcela(qint64 identidade) {
    // A commission on an instalment bears its document, too.
    const TSql aReceber{"tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Receber)};
    std::vector<TSql> titulos;
    for (const auto& [tabela, quais] :
         {std::pair{"recpag", aReceber}, {"hstconta", aReceber}, {"hstcobra", TSql("true")}}) {
        titulos.push_back({"select id_titulo,empresa,documento,cliente from ? where id_titulo=? and ?",
                           Identificador(tabela), identidade, quais});
    }
    // A second agreement may have taken all that it was split into, and the title is gone.
    titulos.push_back(
        {"select id_titulo,empresa,documento,substring_index(cliente,'/',1) from bordero where id_titulo=?",
         identidade});
    // Only where the agreement was made has it a row of `bordero`, whose document nobody edits.
    const TResultado parcela =
        LeSql({"select coalesce(b.empresa,t.empresa),coalesce(b.documento,f.numero,t.documento),t.cliente from (?) t "
               "left join bordero b using (id_titulo) left join fatotitulo f on f.id_titulo=t.id_titulo and f.fato=? "
               "where b.id_titulo is not null or coalesce(f.numero,t.documento) like 'CO-__/__-%' limit 1",
               TSql::Junta(titulos, " union all "), LetraDe(TFato::Parcela)});
    if (parcela.Vazio()) return {};
    const TLinha p = parcela.Primeira();
    return TitulosSubstituidos(p[0].Texto(), NumeroDoAcordo(p[1].Texto()), p[2].Texto());
}

std::vector<qint64> ParcelasNoLugarDe(qint64 identidade) {
    const TResultado antigo = LeSql({"select empresa,cliente,historico from hstcobra where id_titulo=?", identidade});
    const QString inicio = HistoricoDoAcordo({});
    if (antigo.Vazio() || !antigo.Valor(0, 2).Texto().startsWith(inicio)) return {};
    const QString numero = antigo.Valor(0, 2).Texto().section(" Data:", 0, 0).mid(inicio.size());
    const TSql doAcordo = ParcelasDoAcordo(antigo.Valor(0, 0).Texto(), numero);
    const QString cliente = antigo.Valor(0, 1).Texto();
    const std::vector<qint64> daqui =
        LeSql({"select id_titulo from bordero where ? and id_titulo is not null", doAcordo}).Inteiros();
    if (!daqui.empty() &&
        Existe("bordero", TSql(doAcordo).E({"cliente=? or cliente like ?", cliente, ComecaCom(cliente + '/')})))
        return daqui;
    // It was made at another installation, which may have given it the number of one of here.
    std::vector<qint64> parcelas;
    for (const char* tabela : {"recpag", "hstconta", "hstcobra"}) {
        std::ranges::copy(
            LeSql({"select id_titulo from ? where ? and cliente=?", Identificador(tabela), doAcordo, cliente})
                .Inteiros(),
            std::back_inserter(parcelas));
    }
    // Or all of them were given to somebody else, who then has their rows.
    return parcelas.empty() ? daqui : parcelas;
}

TPedidoFast FolhaDoAcordo(const TFichaDevedor& lida, const QString& empresa, const QString& numero) {
    const TSql parcelas = ParcelasDoAcordo(empresa, numero);
    // He or an instalment may have been corrected since his page was read.
    const TFichaDevedor cliente = FichaAtual(lida);
    AtualizaBordero(parcelas);
    // He signs for no instalment that was deleted since.
    const TResultado plano = LeSql({"select * from bordero where ? and not ocorrencia<=>? order by plano",
                                    DeAcordosVisiveis(parcelas), Bordero::Excluido});
    if (plano.Vazio()) throw Erro("O parcelamento " + numero + " não está mais no borderô.");
    const TLinha acordo = plano.Primeira();
    QStringList clientes = plano.Textos(plano.IndiceDe("cliente"));
    clientes.removeDuplicates();
    // Whoever took over an instalment owes no more than that.
    if (clientes.size() > 1 && !Confirma(", nem todas as parcelas deste parcelamento são de [" + cliente.Fantasia +
                                         "], e a folha traz todas, para ele assinar. Imprime assim mesmo ?"))
        Aborta();
    const TMoeda principal = acordo["valorprincipal"].Moeda();
    // An instalment's value may have been corrected since.
    TMoeda negociado;
    for (const TLinha& parcela : plano) negociado += parcela["valorparcela"].Moeda();
    const TDadosEmpresa firma = CarregaDadosEmpresa(empresa);
    const auto dados =
        LinhaUnica({{"logo", firma.Logo},
                    {"firma", PrimeiroPreenchido({firma.RazaoSocial, firma.Nome})},
                    {"dadosdafirma", JuntaPreenchidos({firma.Remetente, firma.Cnpj}, "\n")},
                    {"numero", numero},
                    {"nome", PrimeiroPreenchido({cliente.Nome, cliente.Fantasia})},
                    {"cpfcnpj", cliente.CpfCnpj},
                    {"moeda", Variaveis.MoedaSimbolo},
                    {"principal", principal},
                    {"diferenca", negociado < principal ? "Desconto" : "Encargos"},
                    {"encargos", negociado - principal},
                    {"negociado", negociado},
                    {"extenso", ValorPorExtenso(negociado)},
                    {"local", JuntaPreenchidos({firma.Cidade, DataPorExtenso(acordo["dataemissao"].Data())}, ", ")}});
    return {.Modelo = "parcelamento.fr3",
            .TituloPrincipal = HistoricoDoAcordo(numero),
            .DadosNomeados = {{"Acordo", dados},
                              {"Antigos", DadosDe(TitulosSubstituidos(empresa, numero, cliente.Fantasia))},
                              {"Plano", DadosDe(plano)}},
            .Saida = {.NomeArquivo = "parcelamento" + numero,
                      .EmailPendente = cliente.Email,
                      .AssociadoPendente = cliente.Fantasia}};
}

}  // namespace torvic
