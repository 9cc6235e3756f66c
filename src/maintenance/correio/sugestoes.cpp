/*
 * Collects the mail addresses connected with a client name as display entries, and extracts the
 * address from such an entry again. SugestoesDeEmail() first settles which client is meant, then
 * follows the names in that row to sellers, resellers, contacts and referrer, and turns to
 * prospects and suppliers only when the row offers nothing to start from. Entries keep the order
 * in which they are found. The queries that read addresses are limited by Legiveis() or, for
 * contacts, by the client already chosen.
 */
#include "maintenance/correio/sugestoes.h"

#include "common/clientes/referencias.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "core/conversao/textos.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

class TSugestoes {
public:
    QStringList Itens;

    void Poe(const QString& nome, const char* marca, const TValor& email) {
        const QString endereco = email.Texto().trimmed().toLower();
        if (!endereco.isEmpty()) Itens << nome + " [" + marca + "] < " + endereco + " >";
    }

    /// The address of whoever in `tabela` bears that name, unless two companies have somebody of it. False when nobody
    /// does.
    bool PoeDe(const QString& tabela, const QString& colunaDoNome, const TValor& nome, const char* marca) {
        if (nome.Vazio()) return false;
        // Two rows are enough to know that the name is ambiguous. Rows sharing an address count
        // once, but a missing address counts as a value of its own: one row with and one without
        // give two results, and nothing is offered although true is returned.
        const TSql busca{"select distinct trim(coalesce(email,'')) from ? where ? limit 2", Identificador(tabela),
                         TSql{"?=?", Identificador(colunaDoNome), nome}.E(Legiveis(tabela))};
        const TResultado enderecos = LeSql(busca);
        if (enderecos.Total() == 1) Poe(PrimeiraMaiuscula(nome.Texto()), marca, enderecos.Valor());
        return !enderecos.Vazio();
    }
};

}  // namespace

QStringList SugestoesDeEmail(const QString& clienteFoco, bool cobranca, const QString& destinatario) {
    if (clienteFoco.isEmpty()) return {};
    // A row holding the given recipient has dele = 1 and sorts first; among equals the lowest
    // recno wins.
    const TResultado clientes =
        LeSql({"select email,email1,vendedor,indicacao,id_cliente,? dele from cliente where ? order by dele "
               "desc,recno",
               TSql{"(?<>'' and ? in (trim(email),trim(email1)))", destinatario.trimmed(), destinatario.trimmed()},
               TSql{"fantasia=?", clienteFoco}.E(Legiveis("cliente"))});
    if (clientes.Vazio()) return {};
    const TLinha cliente = clientes.Primeira();
    // Branches may each have a client of that name, and none may read what is sent to the other.
    // The one who is meant may be hidden from the user.
    const bool umSo = LeSql({"select count(*)=1 or (count(?)=count(*) and count(distinct ?)=1) from cliente where "
                             "fantasia=?",
                             NumeroFiscal, NumeroFiscal, clienteFoco})
                          .Valor()
                          .Inteiro();
    // umSo counts every client of the name, readable or not. Two rows with the same fiscal number
    // pass as one client; if one of them lacks the number, count(?) is 1 against 2 rows, and only
    // a match with the recipient can then decide.
    if (!umSo && !cliente["dele"].Inteiro()) return {};
    const QString nome = PrimeiraMaiuscula(clienteFoco);
    TSugestoes sugestoes;
    if (cobranca) sugestoes.Poe(nome, "email de cobrança", cliente["email1"]);

    if (!sugestoes.Itens.isEmpty() || !cliente["email"].Vazio() || !cliente["vendedor"].Vazio()) {
        sugestoes.Poe(nome, "email principal", cliente["email"]);
        sugestoes.PoeDe("vendedor", "nome", cliente["vendedor"], "vendedor cad cliente");
        // The list of sellers offers a reseller by its name; older rows have its trade name.
        if (!sugestoes.PoeDe("revenda", "nome", cliente["vendedor"], "Revenda"))
            sugestoes.PoeDe("revenda", "fantasia", cliente["vendedor"], "Revenda");
        for (const TLinha& contato : LeSql({"select email,contato,setor from contat where ?",
                                            ContatosDoCliente(clienteFoco, cliente["id_cliente"])})) {
            sugestoes.Poe(
                PrimeiraMaiuscula(contato["contato"].Texto()) + " - " + PrimeiraMaiuscula(contato["setor"].Texto()),
                "Contato Cliente", contato["email"]);
        }
        sugestoes.PoeDe("indica", "indicacao", cliente["indicacao"], "Indicador");
        return sugestoes.Itens;
    }

    const TLinha potencial = LeSql({"select email,vendedor,indicacao from clipot where ? limit 1",
                                    TSql{"fantasia=?", clienteFoco}.E(Legiveis("clipot"))})
                                 .Primeira();
    // A prospect without an address is passed over together with its seller and referrer, and the
    // supplier of that name is tried.
    if (potencial["email"].Vazio()) {
        sugestoes.PoeDe("fornec", "fantasia", clienteFoco, "email principal");
    } else {
        sugestoes.Poe(nome, "email principal", potencial["email"]);
        sugestoes.PoeDe("vendedor", "nome", potencial["vendedor"], "vendedor");
        sugestoes.PoeDe("indica", "indicacao", potencial["indicacao"], "Indicador");
    }
    return sugestoes.Itens;
}

QString EnderecoDaSugestao(const QString& sugestao) {
    return sugestao.section('<', -1).section('>', 0, 0).trimmed();
}

}  // namespace torvic
