#include "finance/boletos/boletos_avulsos.h"

#include "common/sessao/alcance.h"
#include "common/titulos/conta_do_titulo.h"
#include "common/titulos/valores.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/schema/formas.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/emissao.h"
#include "finance/boletos/pagador.h"

namespace torvic {
namespace {

/// Those that have or may get a slip. One to be paid otherwise, such as a down payment by card, gets one only when
/// there is no other, and one that was paid so has none. The rows of a difference copy their title's number.
std::vector<qint64> ComBoleto(const QString& tabela, const std::vector<qint64>& recnos) {
    const TSql semBoleto = PagoSemBoleto(tabela);
    TSql condicao{"numerodocumento<>'' and not ?", semBoleto};
    if (tabela == "recpag")
        condicao.Ou({"concat(tipo) in (?) and ?", CodigosDoTipo(TTipoTitulo::Receber), SemPagamento});
    std::vector<qint64> porBoleto, outros;
    for (const TLinha& titulo :
         LeSql({"select recno,? from ? where recno in (?) and coalesce(vinculo,'') in ('','S') and ?", semBoleto,
                Identificador(tabela), recnos, condicao}))
        (titulo[1].Inteiro() == 0 ? porBoleto : outros).push_back(titulo[0].Inteiro());
    return porBoleto.empty() ? outros : porBoleto;
}

/// Slips of two accounts are not printed together, and the firm may have changed banks since the first ones were paid.
/// The new account may have the name of the old one.
std::vector<qint64> SemPagosEmOutraConta(const std::vector<qint64>& recnos) {
    const TSql abertos{"concat(tipo) in (?) and ?", CodigosDoTipo(TTipoTitulo::Receber), SemPagamento};
    const std::vector<qint64> contas =
        LeSql({"select distinct ? from recpag where recno in (?) and ?", ContaDoTitulo("recpag"), recnos, abertos})
            .Inteiros();
    if (contas.empty()) return recnos;
    const TSql comEles{"? in (?) or ?", ContaDoTitulo("recpag"), contas, abertos};
    return LeSql({"select recno from recpag where recno in (?) and (?)", recnos, comEles}).Inteiros();
}

/// No return file could settle a slip that has no number. One that was typed, or that another account gave, may be
/// another's slip, and a second copy may bear less than its client owes.
void NumeraOsAbertos(const TSql& quais) {
    const TSql abertos{
        "? and concat(tipo) in (?) and ? and exists (select 1 from cliente where fantasia=recpag.cliente)", quais,
        CodigosDoTipo(TTipoTitulo::Receber), SemPagamento};
    const std::vector<TTitulo> titulos = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = abertos, .Ordem = "recno"});
    if (!titulos.empty()) NumeraEAvisa(titulos);
}

}  // namespace

void ImprimeBoletosAvulsos(const QString& tabela, const std::vector<qint64>& titulos) {
    std::vector<qint64> recnos = ComBoleto(tabela, titulos);
    if (tabela == "recpag") recnos = SemPagosEmOutraConta(recnos);
    const TSql visiveis = TSql{"recno in (?)", recnos}.E(Visiveis(tabela));
    // Before any of them gets a number.
    ExigeUmaSoConta(LeSql({"select clienteconta from ? where ?", Identificador(tabela), visiveis}).Textos());
    if (tabela == "recpag") NumeraOsAbertos(visiveis);
    std::vector<TBoleto> boletos;
    const TResultado linhas =
        LeSql({"select cliente,clienteconta,documento,numerodocumento,nf,datadocumento,datavencimento,? devido,"
               "empresa,? id_conta from ? where ? order by recno",
               ValorDevido, ContaDoTitulo(tabela), Identificador(tabela), visiveis});
    const TPagadores pagadores(linhas.Textos());
    for (const TLinha& titulo : linhas) {
        const QString nome = titulo["cliente"].Texto();
        const TPagador* pagador = pagadores.Procura(nome, titulo["empresa"].Texto());
        if (!pagador) {
            Adverte(AvisoDeAusente(nome));
            continue;
        }
        boletos.push_back({.Conta = titulo["clienteconta"].Texto(),
                           .IdConta = titulo["id_conta"].Inteiro(),
                           .Empresa = titulo["empresa"].Texto(),
                           .Cliente = nome,
                           .Documento = titulo["documento"].Texto(),
                           .Numero = titulo["numerodocumento"].Texto(),
                           .Nf = titulo["nf"].Texto(),
                           .Emissao = titulo["datadocumento"].Data(),
                           .Vencimento = titulo["datavencimento"].Data(),
                           .Valor = titulo["devido"].Moeda(),
                           .Complemento = pagador->Descricao});
    }
    ExigeUmaSoConta(TextosDe(boletos, &TBoleto::Conta));
    GravaBoletos(boletos);

    TBoletoBancario form;
    form.CkLote->hide();
    form.Executa();
}

}  // namespace torvic
