#include "finance/boletos/boletos_avulsos.h"

#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/nosso_numero.h"

namespace torvic {
namespace {

QString TextoDoPagador(const TLinha& cliente) {
    const auto campo = [&](const QString& coluna) { return cliente[coluna].Texto(); };
    QString quem = campo("nome");
    if (const QString cgc = campo("cgc"); cgc.isEmpty()) {
        quem += "   CPF:" + campo("cpf");
    } else {
        if (quem != campo("fantasia")) quem += " (" + campo("fantasia").left(10) + ") ";
        // A number stored with its punctuation needs no more.
        quem += "  CNPJ:" + (cgc.contains('.') ? cgc : cgc.left(2) + "." + cgc.mid(2, 3) + "." + cgc.mid(5, 11));
    }
    const QString qual = campo("enderecocob").isEmpty() ? "" : "cob";
    return quem + "\r\n" + campo("endereco" + qual) + " " + campo("bairro" + qual) + "\r\n" + campo("cidade" + qual) +
           " - " + campo("uf" + qual) + " - Cep:" + campo("cep" + qual);
}

/// No return file could settle a slip that has no number.
void NumeraOsAbertos(const std::vector<qint64>& recnos) {
    const TSql semNumero{
        "recno in (?) and tipo=? and ? and trim(coalesce(numerodocumento,''))='' and exists "
        "(select 1 from cliente where fantasia=recpag.cliente)",
        recnos, CodigoDoTipo(TTipoTitulo::Receber), SemPagamento};
    const std::vector<TTitulo> titulos =
        LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = semNumero, .Ordem = "recno"});
    if (!titulos.empty()) NumeraBoletos(titulos);
}

}  // namespace

void ImprimeBoletosAvulsos(const QString& tabela, const std::vector<qint64>& recnos) {
    if (tabela == "recpag") NumeraOsAbertos(recnos);
    std::vector<TBoleto> boletos;
    for (const TLinha& titulo :
         LeSql({"select * from ? where recno in (?) order by recno", Identificador(tabela), recnos})) {
        const QString nome = titulo["cliente"].Texto();
        const TResultado cliente = LeSql({"select * from cliente where fantasia=? order by recno limit 1", nome});
        if (cliente.Vazio()) {
            Adverte(", Cliente [" + nome + "] não encontrado no arquivo de clientes !!!");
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
                           .Complemento = TextoDoPagador(cliente.Primeira())});
    }
    ExigeUmaSoConta(TextosDe(boletos, &TBoleto::Conta));
    GravaBoletos(boletos);

    TBoletoBancario form;
    form.CkLote->hide();
    form.Executa();
}

}  // namespace torvic
