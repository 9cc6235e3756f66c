/*
 * Describes the phone book's pages as data. Each `TLista` names a table, its key, an optional
 * second name and its phone fields, and `Pagina` turns it into a search and a set of columns.
 * Names and phones go into both, so what is searched is also shown; the e-mail is only shown.
 */
#include "registry/telefones/paginas.h"

#include "registry/clientes/regras_cliente.h"

namespace torvic {
namespace {

// A list without `Inativo` keeps the SQL constant `false`, so none of its rows is marked inactive.
struct TLista {
    QString Titulo;
    QString Tabela;
    QString Chave;
    /// Another name, shown and searched; none when its field is empty.
    TColunaGrade OutroNome;
    std::vector<TColunaGrade> Fones;
    TSql Inativo = "false";
};

TPaginaDeTelefones Pagina(const TLista& lista) {
    constexpr int LarguraDoFone = 13;
    constexpr int LarguraDoEmail = 17;
    TPaginaDeTelefones pagina{lista.Titulo, {.Tabela = lista.Tabela, .Chave = lista.Chave}, {{lista.Chave, "Nome"}}};
    TBusca& busca = pagina.Busca;
    if (!lista.OutroNome.Campo.isEmpty()) {
        busca.Nomes << lista.OutroNome.Campo;
        pagina.Colunas.push_back(lista.OutroNome);
    }
    // The names share what the phones and the e-mail leave. Clients have four phones: 100 - 17 - 4
    // * 13 = 31, and 31 / 2 gives each of the two names 15, the odd point being dropped. Partners
    // have three phones and one name, which takes all 44.
    const auto paraOsNomes = 100 - LarguraDoEmail - LarguraDoFone * std::ssize(lista.Fones);
    for (TColunaGrade& nome : pagina.Colunas) nome.Largura = static_cast<int>(paraOsNomes / std::ssize(pagina.Colunas));
    for (const TColunaGrade& fone : lista.Fones) {
        busca.Numeros << fone.Campo;
        pagina.Colunas.push_back({fone.Campo, fone.Titulo, LarguraDoFone});
    }
    pagina.Colunas.push_back({"email", "E-mail", LarguraDoEmail});

    // The e-mail is not in the search indexes: read apart, it costs only the rows found.
    const TSql tabela = Identificador(lista.Tabela);
    // The subquery reads the same table again, so the alias `linha` is needed to tell its row from
    // the outer one; `recno` ties the two together.
    busca.Colunas = {"?,(select email from ? linha where linha.recno=?.recno) email,? inativo",
                     Identificadores(busca.Nomes + busca.Numeros), tabela, tabela, lista.Inativo};
    return pagina;
}

}  // namespace

// The order here is that of the tabs. Partners must stay last, because `TAgenda::NosParceiros`
// recognises their page by its position and allows editing there.
std::vector<TPaginaDeTelefones> PaginasDeTelefones() {
    const TColunaGrade razao{"nome", "Razão Social"}, comercial{"fonecomercial", "Comercial"},
        residencial{"foneresidencial", "Residencial"}, celular{"celular", "Celular"}, whatsapp{"whatsapp", "WhatsApp"},
        telefone{"telefone", "Telefone"};
    const TSql inativo = "ativo='N'";
    return {
        Pagina({"Clientes", "cliente", "fantasia", razao, {comercial, residencial, celular, whatsapp}, inativo}),
        Pagina({"Contatos", "contat", "contato", {"fantasia", "Cliente"}, {telefone}}),
        Pagina({"Clientes Potenciais", "clipot", "fantasia", razao, {comercial, residencial, celular, whatsapp}}),
        Pagina({"Fornecedores", "fornec", "fantasia", razao, {comercial, {"foneresidencial", "Outro"}}, inativo}),
        Pagina({"Funcionários",
                "vendedor",
                "nome",
                {"apelido", "Apelido"},
                {comercial, residencial, {"fonecelular", "Celular"}},
                "demissao>0"}),
        Pagina({"Indicadores", "indica", "indicacao", {}, {telefone, celular}, inativo}),
        Pagina({"Parceiros", "amigos", "nome", {}, {comercial, residencial, {"fax", "Fax"}}}),
    };
}

}  // namespace torvic
