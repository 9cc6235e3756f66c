/*
 * Answers questions about a client's debt, credit, compulsory fields and payment form, mostly with
 * one query each. Since companies may have clients or payment forms of the same name, several
 * queries take the company to narrow the titles or to order the candidates and use the first. The
 * debt is built up from `TitulosDoCliente` through `DividaDoCliente` to `SaldoDevedorCliente`,
 * whose result then works out the credit left. The table of compulsory fields is shared with the
 * conversion of prospects.
 */
#include "common/clientes/clientes.h"

#include <algorithm>

#include "common/clientes/taxas.h"
#include "common/tabelas/homonimos.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/schema/formas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// An entry without `DoProspecto` is not asked for when a prospect is converted, and flags left out
// are false. The messages of the conversion come in the order of this table.
constexpr TObrigatorio Obrigatorios[] = {
    {.Campo = "endereco", .Interruptor = "ClienteEnderecoObriga", .Rotulo = "Endereço", .DoProspecto = true},
    {.Campo = "bairro", .Interruptor = "ClienteBairroObriga", .Rotulo = "Bairro", .DoProspecto = true},
    {.Campo = "vendedor", .Interruptor = "clientevendedorobriga", .Rotulo = "Vendedor", .DoProspecto = true},
    {.Campo = "cidade", .Interruptor = "clientecidadeobriga", .Rotulo = "Cidade", .DoProspecto = true},
    {.Campo = "estado", .Interruptor = "clienteestadoobriga", .Rotulo = "Estado", .DoProspecto = true},
    {.Campo = "inscricaoestadual",
     .Interruptor = "clienteinscricaoestadualobriga",
     .Rotulo = "Inscrição Estadual",
     .DoProspecto = true,
     .SoComCnpj = true},
    {.Campo = "inscricaomunicipal",
     .Interruptor = "clienteinscricaomunicipalobriga",
     .Rotulo = "Inscrição Municipal",
     .DoProspecto = true,
     .SoComCnpj = true},
    {.Campo = "indicacao", .Interruptor = "clienteindicacaoobriga", .Rotulo = "Indicação", .DoProspecto = true},
    {.Campo = "ciente",
     .Interruptor = "clienteorigemindicacaoobriga",
     .Rotulo = "Origem de Indicação",
     .DoProspecto = true},
    {.Campo = "atividade", .Interruptor = "clienteatividadeobriga", .Rotulo = "Atividade", .DoProspecto = true},
    {.Campo = "codigo", .Interruptor = "clientecodigoobriga", .Rotulo = "Código"},
    {.Campo = "cep", .Interruptor = "clientecepobriga", .Rotulo = "CEP"},
    {.Campo = "pais", .Interruptor = "ClientePaisObriga", .Rotulo = "País"},
    {.Campo = "fonecomercial", .Interruptor = "clientetelefonecomercialobriga", .Rotulo = "Telefone Comercial"},
    {.Campo = "foneresidencial", .Interruptor = "clientetelefoneresidencialobriga", .Rotulo = "Telefone Residencial"},
    {.Campo = "celular", .Interruptor = "clientecelularobriga", .Rotulo = "Celular"},
    {.Campo = "whatsapp", .Interruptor = "clientewhatsappobriga", .Rotulo = "WhatsApp"},
    {.Campo = "email", .Interruptor = "clienteemailobriga", .Rotulo = "E-mail"},
    {.Campo = "formapagamento", .Interruptor = "clienteformapagobriga", .Rotulo = "Forma de Pagamento"},
    {.Campo = "fonecobranca", .Interruptor = "clientetelefonecobrancaobriga", .Rotulo = "Telefone de Cobrança"},
    {.Campo = "celularcob", .Interruptor = "clientecelularcobrancaobriga", .Rotulo = "Celular de Cobrança"},
    {.Campo = "email1", .Interruptor = "clienteemailcobrancalobriga", .Rotulo = "E-mail de Cobrança"},
    {.Campo = "planosaude", .Interruptor = "clienteconvenioobriga", .Rotulo = "Convênio"},
    {.Campo = "dentista", .Interruptor = "clientedoutorobriga", .Rotulo = "Doutor"},
    {.Campo = "precohora", .Interruptor = "clientehoratecnicaobriga", .Rotulo = "Hora Técnica"},
};

}  // namespace

std::optional<TMoeda> TSaldoDevedor::CreditoDisponivel() const {
    // Zero means that no limit was set, which callers must tell apart from a limit that is used
    // up.
    if (LimiteCredito == 0) return std::nullopt;
    // The larger of the two totals counts. With a limit of 1000 and a debt of [150](153), 847 are
    // left. The result is not cut at zero, so a client over the limit gets a negative amount.
    return LimiteCredito - std::max(Total, TotalJuros);
}

QString TSaldoDevedor::Texto() const {
    // The namespace is needed because this method's own name hides the free function.
    return "[" + torvic::Texto(Total) + "](" + torvic::Texto(TotalJuros) + ")";
}

TSql TitulosDoCliente(const QString& cliente, const QString& empresa) {
    const auto dele = EmpresasDoHomonimo("cliente", "fantasia", cliente, empresa);
    // The company is added to the condition just when `EmpresasDoHomonimo` gives a filter;
    // otherwise the name alone decides.
    return TSql{"cliente=?", cliente}.E(dele ? dele("empresa") : TSql());
}

TSql DividaDoCliente(const QString& cliente, const QString& empresa) {
    return TitulosDoCliente(cliente, empresa).E("tipo in ('2','8')");
}

TSaldoDevedor SaldoDevedorCliente(const QString& cliente, const QString& empresa, TData hoje) {
    // Where several companies have a client of this name, the ordering puts the record that suits
    // `empresa` first, and its limit and rates apply to the whole balance.
    const TLinha ficha =
        LeSql({"select limitecredito,diasjuros,multa,juros from cliente where fantasia=? order by ? limit 1", cliente,
               FichasParaAEmpresa(empresa)})
            .Primeira();
    const TTaxasDoCliente taxas = TTaxasDoCliente::De(ficha);
    TSaldoDevedor saldo{.LimiteCredito = ficha["limitecredito"].Moeda()};

    TSql titulos{"select datavencimento,valorprevisto from recpag where ?", DividaDoCliente(cliente, empresa)};
    // Without a limit the payment form does not matter and the whole debt is added up. With one, a
    // title whose form is not found is left out too, as the subquery then gives null and not 'S'.
    if (saldo.LimiteCredito > 0) {
        titulos +=
            {" and (select debitarlimitecreditocliente from formapag where descricao=recpag.formapagamento order "
             "by ? limit 1)='S'",
             FormasParaAEmpresa("recpag.empresa")};
    }
    for (const TLinha& titulo : LeSql(titulos)) {
        const TData vencimento = titulo[0].Data();
        const TMoeda valor = titulo[1].Moeda();
        // A title without a due date counts as zero days late. One due in 5 days gives -5, so
        // `Corrigido` has to accept negative delays.
        const int atraso = vencimento.Vazia() ? 0 : hoje - vencimento;
        saldo.Total += valor;
        // Both sums run over the same titles: amounts of 100 and 50 that `Corrigido` turns into
        // 100 and 53 end as 150 and 153.
        saldo.TotalJuros += taxas.Corrigido(valor, atraso);
    }
    return saldo;
}

TValor LimiteInicialDeCredito() {
    // The rounding comes before the test for zero, so a setting of 0.004 also ends as null.
    // `IncluiCliente` stores the result as it comes.
    return LeSql("select nullif(round(limiteinicialcliente,2),0) from configferrolimbado limit 1").Valor();
}

TMoeda SaldoFidelidade(const QString& cliente) {
    // Rows used up or overdrawn are left out, so they cannot lessen the others: a bonus of 100
    // with 40 used gives 60, and one of 50 with 70 used adds 0, not -20.
    return SomaSql("clientefidelidade", "valorbonus-valorutilizado",
                   {"fantasia=? and valorutilizado<valorbonus", cliente.trimmed()});
}

TFormaPreco FormaPrecoCliente(const QString& cliente) {
    const TResultado ficha = LeSql({"select formapagamento,preco from cliente where fantasia=?", cliente});
    if (ficha.Vazio()) return {};
    return {ficha.Valor(0, 0).Texto(), ficha.Valor(0, 1).Texto()};
}

std::span<const TObrigatorio> ObrigatoriosDoCliente() {
    // The span points at a constant array that lives as long as the program, so callers may keep
    // it.
    return Obrigatorios;
}

QString AvisoDeObrigatorio(const QString& rotulo) {
    return ", " + rotulo +
           " não pode ficar em Branco, você pode definir na configuração se este campo deve ser Obrigatório !!!";
}

bool ValidaFormaPagamento(const QString& descricao, const QString& empresa) {
    const TResultado forma = LeSql({"select ativo,usarvenda from formapag where descricao=? order by ?", descricao,
                                    FormasParaAEmpresa({"?", empresa})});
    // Returns false so that each check below can explain and refuse in one statement. The first
    // failing check ends the validation, and the user sees one message.
    const auto recusa = [&](const QString& motivo) {
        Mensagem({.Texto = " Forma de pagamento [ " + descricao + " ] " + motivo + ". Verifique !!!",
                  .Titulo = "Atenção !!!"});
        return false;
    };
    if (forma.Vazio()) return recusa("não encontrada");
    // The comparison goes by text order: a blank flag sorts before "N" and is refused like it,
    // while "S" comes after and passes. The sales flag below is read the same way.
    if (forma.Primeira()["ativo"].Texto() <= "N") return recusa("definida como inativa");
    if (forma.Primeira()["usarvenda"].Texto() <= "N") return recusa("definida como não pode ser usado pra venda");
    return true;
}

}  // namespace torvic
