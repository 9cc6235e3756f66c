/*
 * Checks that the names a title carries still exist in their tables, and tells apart parties who
 * share a name. `Cadastros` links each field to where its values are registered, and
 * `ExigeNomeCadastrado` throws when a name is found in none of them. `ExigeNomesEscolhidos` and
 * `TNomesVistos` narrow that check to names newly chosen or once seen to exist.
 * `TPartesDosTitulos` reads the namesakes once, in its constructor, and `Nome` then answers from
 * memory.
 */
#include "finance/titulos/nomes.h"

#include "common/tabelas/homonimos.h"
#include "core/conversao/documentos.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Ties a field of `TTitulo`, given as a pointer to member, to one table and column where its
// values are registered.
struct TCadastroDoNome {
    TNomeDoTitulo Nome;
    const char* Tabela;
    const char* Coluna;
};

// A field may have several rows, and being found in one of them is enough: `Cliente` has five. The
// tables named in `CadastroDaParte` must stay here, as it uses the result of its search without
// testing it.
constexpr TCadastroDoNome Cadastros[] = {
    {&TTitulo::Empresa, "empresa", "descricao"},        {&TTitulo::Cliente, "cliente", "fantasia"},
    {&TTitulo::Cliente, "fornec", "fantasia"},          {&TTitulo::Cliente, "vendedor", "nome"},
    {&TTitulo::Cliente, "revenda", "fantasia"},         {&TTitulo::Cliente, "indica", "indicacao"},
    {&TTitulo::ClienteConta, "conta", "clienteconta"},  {&TTitulo::FormaPagamento, "formapag", "descricao"},
    {&TTitulo::CustoPrincipal, "ccustop", "descricao"}, {&TTitulo::CustoSecundario, "ccustos", "descricao"},
};

/// Of the people who mostly have titles of that family.
const TCadastroDoNome& CadastroDaParte(TFamiliaTitulo familia) {
    // A `string_view` makes the search compare the letters of the table's name and not the
    // addresses of two literals.
    const std::string_view tabela = familia == TFamiliaTitulo::Pagar      ? "fornec"
                                    : familia == TFamiliaTitulo::Comissao ? "vendedor"
                                                                          : "cliente";
    return *std::ranges::find(Cadastros, tabela, &TCadastroDoNome::Tabela);
}

}  // namespace

// The transaction is demanded but not used, so that nobody calls this without having one. An empty
// name passes, as the field was left blank.
void ExigeNomeCadastrado(const TTransacaoDeTitulos&, TNomeDoTitulo qual, const QString& nome) {
    const auto consta = [&](const TCadastroDoNome& c) { return c.Nome == qual && Existe(c.Tabela, c.Coluna, nome); };
    if (nome.isEmpty() || std::ranges::any_of(Cadastros, consta)) return;
    throw Erro(", [" + nome +
               "] não consta no cadastro: foi digitado de outro modo, ou alterado ou excluído em outra estação. Nada "
               "foi gravado: informe o nome atual, ou abra a janela de novo.");
}

void ExigeNomesEscolhidos(const TTransacaoDeTitulos& transacao, std::span<const TTitulo> novos,
                          std::span<const TTitulo> origens) {
    for (const TNomeDoTitulo qual :
         {&TTitulo::ClienteConta, &TTitulo::FormaPagamento, &TTitulo::CustoPrincipal, &TTitulo::CustoSecundario}) {
        for (const TTitulo& novo : novos) {
            // A name that some title of `origens` already has was inherited, not chosen, and
            // passes even if it has since left its table.
            if (std::ranges::count(origens, novo.*qual, qual) == 0) ExigeNomeCadastrado(transacao, qual, novo.*qual);
        }
    }
}

TSql PlanosDoCentro(const QString& centro) {
    if (centro.trimmed().isEmpty()) return {};
    const TSql doCentro{"select secundario from prisec where principal=?", centro};
    // A centre with no plans linked to it in `prisec` accepts every plan, and one with links
    // accepts only those. A blank centre sets no condition at all.
    return {"not exists (?) or descricao in (?)", doCentro, doCentro};
}

void TNomesVistos::Anota(const TTitulo& titulo, const TTitulo& anterior) {
    for (const auto& [qual, tabela, coluna] : Cadastros) {
        const std::pair nome{qual, titulo.*qual};
        // Names that the edit did not change are passed over, and so are those already noted,
        // which also spares the remaining tables of `Cliente` once one has matched.
        if (nome.second == anterior.*qual || std::ranges::count(nomes_, nome) > 0) continue;
        // A name that is in no table is not noted, so `Exige` will not refuse it later for being
        // absent.
        if (Existe(tabela, coluna, nome.second)) nomes_.push_back(nome);
    }
}

void TNomesVistos::Exige(const TTransacaoDeTitulos& transacao, std::span<const TTitulo> titulos) const {
    for (const auto& [qual, nome] : nomes_) {
        // Names that no title carries any more are skipped. One that is carried existed when it
        // was noted, so a failure means that it was changed or deleted since.
        if (std::ranges::count(titulos, nome, qual) > 0) ExigeNomeCadastrado(transacao, qual, nome);
    }
}

QString EmpresaDosTitulos(std::span<const TTitulo> titulos) {
    const auto deOutra = [&](const TTitulo& titulo) { return !Iguais(titulo.Empresa, titulos[0].Empresa); };
    // The test for an empty list comes first, since the comparison reads the first title. Titles
    // of different companies give an empty text.
    return titulos.empty() || std::ranges::any_of(titulos, deOutra) ? QString() : titulos[0].Empresa;
}

TPartesDosTitulos::TPartesDosTitulos(std::span<const TTitulo> titulos) {
    // The first title decides the table for the whole list, so the titles are expected to be of
    // one family. An empty list falls back on `cliente`.
    const TCadastroDoNome& cadastro =
        CadastroDaParte(titulos.empty() ? TFamiliaTitulo::Nenhuma : FamiliaDoTipo(titulos.front().Tipo));
    QStringList nomes;
    for (const TTitulo& titulo : titulos) nomes << titulo.Cliente;
    nomes.removeDuplicates();
    const TSql documento = cadastro.Tabela == std::string_view("vendedor") ? TSql("cpf") : NumeroFiscal;
    QHash<QString, QStringList> documentos;
    // The order by `recno` puts the oldest record first under each name, which `Nome` relies on
    // when it falls back on the first company.
    for (const TLinha& ficha : LeSql({"select ?,trim(coalesce(empresa,'')),? from ? where ? in (?) order by recno",
                                      Identificador(cadastro.Coluna), documento, Identificador(cadastro.Tabela),
                                      Identificador(cadastro.Coluna), nomes})) {
        const QString nome = ChaveDoNome(ficha[0].Texto());
        empresas_[nome] << ficha[1].Texto();
        documentos[nome] << SemPontuacao(PrimeiroNumero({ficha[2].Texto()}));
    }
    // Records that all bear the same number are one person registered in several companies, so the
    // name needs no company beside it. If the first number is empty or another differs, they stay
    // apart.
    for (const auto& [nome, seus] : documentos.asKeyValueRange())
        if (!seus[0].isEmpty() && seus.count(seus[0]) == seus.size()) empresas_.remove(nome);
    // Comes after the removals above, because `Nome` reads `empresas_`. With no titles it is true
    // and `front()` is never reached.
    umaSo_ = std::ranges::all_of(
        titulos, [&](const TTitulo& t) { return ChaveDoNome(Nome(t)) == ChaveDoNome(Nome(titulos.front())); });
}

QString TPartesDosTitulos::Nome(const TTitulo& titulo) const {
    const QStringList empresas = empresas_.value(ChaveDoNome(titulo.Cliente));
    // One whose company has nobody of the name means the oldest.
    const QString dele = titulo.Empresa.trimmed();
    // With namesakes in Norte and Sul, the older in Norte, a title of Sul reads ", de Sul" after
    // the name, and one of Leste reads ", de Norte".
    const QString empresa = empresas.contains(dele, Qt::CaseInsensitive) ? dele : empresas.value(0);
    // Without namesakes in another company the name stands alone; that is also the outcome when
    // the list is empty.
    const bool unica = std::ranges::all_of(empresas, [&](const QString& outra) { return Iguais(outra, empresa); });
    return titulo.Cliente.trimmed() + (unica || empresa.isEmpty() ? QString() : ", de " + empresa);
}

}  // namespace torvic
