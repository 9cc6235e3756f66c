/*
 * Translates a request into the tables to move, the condition for each and the progress texts.
 * MontaPlano() checks the period and passes the request to TPlanejador, which has one method for
 * each subject. Those methods name the tables as if the rows were being sent to the history; when
 * they are coming back, Plano() swaps source and target at the end. The conditions are not
 * swapped, so where the direction matters the methods look at envia_ while building them.
 */
#include "maintenance/arquivamento/plano.h"

#include "common/sessao/alcance.h"
#include "common/titulos/familia.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TAssunto;

// Nome is both the text shown in the lists and the key that DosTipos() compares with the request,
// so changing one here changes both sides together.
struct TTipo {
    TAssunto Assunto;
    const char* Nome;
    const char* Codigo;
    /// The open titles that come back with the paid ones.
    const char* CodigoAberto = nullptr;
};

// Shared by the table below and DeMovimento(), which looks for this exact text among the types
// requested.
constexpr char OrdemDeServico[] = "Ordem de Serviço";

// A code has meaning only within its subject: "2" is "Compra" in Movimento and "Tratamentos" in
// Tratamentos. The order is the one in which TiposDoAssunto() returns the names.
constexpr TTipo Tipos[] = {
    {Contas, "Contas Pagas", "3", "1"},
    {Contas, "Contas Recebidas", "4", "2"},
    {Contas, "Comissões Pagas", "6", "5"},
    {Movimento, "Compra", "2"},
    {Movimento, "Devolução do Cliente", "7"},
    {Movimento, "Devolução pro Fornecedor", "8"},
    {Movimento, "Entrada Interna", "4"},
    {Movimento, "Expedição", "E"},
    {Movimento, "Frete", "S"},
    {Movimento, "Nota Cancelada", "C"},
    {Movimento, OrdemDeServico, "0"},
    {Movimento, "Pedido de Cliente", "6"},
    {Movimento, "Pedido pro Fornecedor", "9"},
    {Movimento, "Saída Interna", "5"},
    {Movimento, "Transportes", "T"},
    {Movimento, "Venda", "1"},
    {Tratamentos, "Tratamentos", "2"},
    {Tratamentos, "Odontograma", "3"},
    {Tratamentos, "Laudo", "4"},
};

/// In the order of the server's `dayofweek`.
constexpr const char* DiasDaSemana[] = {"domingo", "segunda", "terca", "quarta", "quinta", "sexta", "sabado"};

/// Each plan is written as a sending, and turned round at the end.
class TPlanejador {
public:
    // Only a reference to the request is kept, so the request must outlive the planner;
    // MontaPlano() uses the planner within a single statement.
    explicit TPlanejador(const TPedidoDeArquivo& pedido) : pedido_(pedido) {}

    TPlano Plano() const {
        TPlano plano = ComoEnvio();
        if (envia_) return plano;
        // The items have tables of their own and must turn round with their head, or the lines
        // would travel the opposite way. The step from caixa to caixahst, for instance, becomes
        // one from caixahst to caixa.
        for (TPassoDoPlano& passo : plano.Passos) {
            std::swap(passo.Origem, passo.Destino);
            for (TItensDoPlano& itens : passo.Itens) std::swap(itens.Origem, itens.Destino);
        }
        return plano;
    }

private:
    TPlano ComoEnvio() const {
        switch (pedido_.Assunto) {
            case Contas: return DeContas();
            case Movimento: return DeMovimento();
            case Caixa: return DeCaixa();
            case Producao: return DeProducao();
            case Agenda: return DeAgenda();
            case Tratamentos: return DeTratamentos();
            case Danfe: break;
        }
        return DeDanfe();
    }

    TPlano DeContas() const {
        TSql pagamento = NoPeriodo("datapagamento");
        // Open titles have no payment date, so the period alone would never match them. On the way
        // back they are taken whatever the period, within the types, company and visibility asked
        // for.
        if (!envia_) pagamento.Ou("datapagamento is null");
        if (envia_ && pedido_.ApenasConciliado) pagamento.E("conciliado='SIM'");
        // The table the rows are read from. The helpers below need its real name, and the swap in
        // Plano() comes too late for them.
        const QString deOnde = envia_ ? "recpag" : "hstconta";
        TPlano plano =
            DeUmaTabela("recpag", "hstconta", DosTipos().E(pagamento).E(Visiveis(deOnde)),
                        Etapa("Enviando Lançamento de Contas para Histórico", "Ativando Lançamento de Contas"));
        // Only the step gets the wider condition; plano.Condicao keeps the plain one, which goes
        // to the log.
        plano.Passos[0].Condicao = ComFamilia(deOnde, plano.Condicao);
        return plano;
    }

    TPlano DeCaixa() const {
        return DeUmaTabela("caixa", "caixahst", NoPeriodo("dataemissao"),
                           Etapa("Enviando Movimento de Caixa para Histórico", "Ativando Movimento de Caixa"));
    }

    TPlano DeMovimento() const {
        const bool todos = pedido_.TodosOsTipos;
        const bool ordens = pedido_.Tipos.contains(OrdemDeServico);
        const TSql noPeriodo = NoPeriodo("data").E(DaEmpresa());
        const auto etapa = [this](const QString& oQue) {
            return (envia_ ? "Enviando " + oQue + " para Histórico" : "Ativando " + oQue) + " - Não Interrompa !!!";
        };
        // With all types asked for there is no filter on tipo at all, so documents whose code is
        // not in the table above move as well.
        TPlano plano{(todos ? TSql() : DosTipos()).E(noPeriodo), {}};
        if (todos || ordens) {
            // In this table "C" is a cancelled quotation, not a cancelled invoice.
            plano.Passos.push_back({"os",
                                    "oshst",
                                    (todos ? TSql() : TSql("tipo='0'")).E(noPeriodo),
                                    etapa(OrdemDeServico),
                                    {{"osdet", "osdethst", etapa("Produtos")}}});
        }
        // The bool counts as 0 or 1. With only service orders ticked, 1 > 1 is false and the venda
        // step is left out; with "Venda" ticked too, 2 > 1 adds it.
        if (todos || pedido_.Tipos.size() > ordens) {
            plano.Passos.push_back({"venda",
                                    "movihst",
                                    plano.Condicao,
                                    etapa("Venda"),
                                    {{"vendadet", "dethst", etapa("Produtos da venda")}}});
        }
        return plano;
    }

    TPlano DeProducao() const {
        const auto etapa = [this](const QString& parte) {
            return Etapa("Arquivando Ordem de Produção - " + parte, "Ativamento Ordem de Produção - " + parte);
        };
        TPlano plano = DeUmaTabela("producao", "prodhst", TSql("tipo='Z'").E(NoPeriodo("data")), etapa("1/3"));
        // The order matters: matprima and processo point at lines of produtos, and MoveItens() can
        // translate those pointers only after produtos has moved. These two also accept lines that
        // have no company, by number alone.
        plano.Passos[0].Itens = {{"produtos", "prodthst", etapa("2/3")},
                                 {"matprima", "matphst", etapa("3/3"), TLigacao::NumeroEEmpresaSeTiver, true},
                                 {"processo", "prochst", etapa("3/3"), TLigacao::NumeroEEmpresaSeTiver, true}};
        return plano;
    }

    TPlano DeAgenda() const {
        TPlano plano{NoPeriodo("data"), {}};
        // The live side has one table for each weekday and the history has a single one. Coming
        // back, dayofweek picks the table: a Monday gives 2 and goes to segunda. On sending, each
        // table already holds its own day and needs no such test.
        for (int dia = 1; const char* tabela : DiasDaSemana) {
            plano.Passos.push_back(
                {tabela, "agnhst", envia_ ? plano.Condicao : TSql{"dayofweek(data)=?", dia}.E(plano.Condicao),
                 Etapa(QString("Arquivando Agenda - ") + tabela, QString("Ativando Agenda - %1/7").arg(dia))});
            ++dia;
        }
        // Moves Sunday from the first place to the last, so sending runs from Monday to Sunday.
        // Bringing back keeps the original order, which matches the 1/7 to 7/7 in its progress
        // texts.
        if (envia_) std::ranges::rotate(plano.Passos, plano.Passos.begin() + 1);
        return plano;
    }

    TPlano DeTratamentos() const {
        const auto etapa = [this](const QString& parte) {
            return Etapa("Arquivando Tratamento - " + parte, "Artivamento Tratamento - " + parte);
        };
        TSql condicao = DosTipos().E(NoPeriodo("data"));
        // On sending, the completion date must also fall in the period. A treatment without one
        // fails the comparison and stays in the live table.
        if (envia_) condicao.E(NoPeriodo("conclusao"));
        TPlano plano = DeUmaTabela("radiog", "radioghst", condicao, etapa("1/2"));
        plano.Passos[0].Itens = {{"radiogdt", "radiogdthst", etapa("2/2"), TLigacao::Numero},
                                 {"fotorad", "fotoradhst", etapa("2/2"), TLigacao::Numero}};
        return plano;
    }

    /// Consumer invoices, by the model in their access key. They are never brought back.
    TPlano DeDanfe() const {
        // A plan without steps moves nothing.
        if (!envia_) return {};
        // MySQL's substring counts from 1, so this reads the 21st and 22nd characters of the key.
        return DeUmaTabela("danfe", "danfehst", TSql("substring(danfe,21,2)='65'").E(NoPeriodo("datahora")),
                           "Enviando Danfe para Histórico - Não Interrompa !!!");
    }

    TPlano DeUmaTabela(const QString& ativa, const QString& historico, TSql condicao, const QString& etapa) const {
        // The company filter is added here, so callers pass their condition without it.
        condicao.E(DaEmpresa());
        return {condicao, {{ativa, historico, condicao, etapa}}};
    }

    QString Etapa(const QString& aoEnviar, const QString& aoTrazer) const {
        return (envia_ ? aoEnviar : aoTrazer) + " ( Não Interrompa !!! )";
    }

    /// Whole days, whether or not the column has a time.
    TSql NoPeriodo(const char* nome) const {
        const TSql coluna = Identificador(nome);
        // The upper limit is the last second of the final day: with Fim on 31 March, a row of that
        // day at 18:40 is included. Comparing with the bare date would stop at midnight for a
        // column that has a time.
        return {"?>=? and ?<=?", coluna, pedido_.Inicio, coluna, TDataHora{pedido_.Fim, {23, 59, 59}}};
    }

    TSql DaEmpresa() const {
        // An empty company does not lift the filter: the condition from DeEmpresaVisivel() applies
        // instead.
        return pedido_.Empresa.isEmpty() ? DeEmpresaVisivel() : TSql{"empresa=?", pedido_.Empresa};
    }

    TSql DosTipos() const {
        QStringList codigos;
        for (const TTipo& tipo : Tipos) {
            if (tipo.Assunto != pedido_.Assunto || !pedido_.Tipos.contains(tipo.Nome)) continue;
            codigos << tipo.Codigo;
            // "Contas Pagas" gives the code 3 when sending, and 3 and 1 when bringing back.
            if (tipo.CodigoAberto && !envia_) codigos << tipo.CodigoAberto;
        }
        return {"tipo in (?)", codigos};
    }

    const TPedidoDeArquivo& pedido_;
    // Initialised from pedido_, which must therefore stay declared above it.
    const bool envia_ = pedido_.Sentido == TSentido::Enviar;
};

}  // namespace

QStringList TiposDoAssunto(TAssunto assunto) {
    QStringList nomes;
    for (const TTipo& tipo : Tipos)
        if (tipo.Assunto == assunto) nomes << tipo.Nome;
    return nomes;
}

TPlano MontaPlano(const TPedidoDeArquivo& pedido) {
    // Equal dates are accepted and mean one whole day.
    if (pedido.Inicio == TData() || pedido.Fim < pedido.Inicio) throw Erro("O período está incorreto.");
    return TPlanejador(pedido).Plano();
}

}  // namespace torvic
