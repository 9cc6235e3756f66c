#include "finance/titulos/nomes.h"

#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

struct TCadastroDoNome {
    TNomeDoTitulo Nome;
    const char* Tabela;
    const char* Coluna;
};

constexpr TCadastroDoNome Cadastros[] = {
    {&TTitulo::Empresa, "empresa", "descricao"},        {&TTitulo::Cliente, "cliente", "fantasia"},
    {&TTitulo::Cliente, "fornec", "fantasia"},          {&TTitulo::Cliente, "vendedor", "nome"},
    {&TTitulo::Cliente, "revenda", "fantasia"},         {&TTitulo::Cliente, "indica", "indicacao"},
    {&TTitulo::ClienteConta, "conta", "clienteconta"},  {&TTitulo::FormaPagamento, "formapag", "descricao"},
    {&TTitulo::CustoPrincipal, "ccustop", "descricao"}, {&TTitulo::CustoSecundario, "ccustos", "descricao"},
};

}  // namespace

void ExigeNomeCadastrado(const TTransacaoDeTitulos&, TNomeDoTitulo qual, const QString& nome) {
    const auto consta = [&](const TCadastroDoNome& c) { return c.Nome == qual && Existe(c.Tabela, c.Coluna, nome); };
    if (nome.isEmpty() || std::ranges::any_of(Cadastros, consta)) return;
    throw Erro(", [" + nome +
               "] não consta mais no cadastro: foi alterado ou excluído em outra estação. Nada foi gravado: "
               "informe o nome atual, ou abra a janela de novo.");
}

void ExigeNomesEscolhidos(const TTransacaoDeTitulos& transacao, std::span<const TTitulo> novos,
                          std::span<const TTitulo> origens) {
    for (const TNomeDoTitulo qual :
         {&TTitulo::ClienteConta, &TTitulo::FormaPagamento, &TTitulo::CustoPrincipal, &TTitulo::CustoSecundario}) {
        for (const TTitulo& novo : novos) {
            if (std::ranges::count(origens, novo.*qual, qual) == 0) ExigeNomeCadastrado(transacao, qual, novo.*qual);
        }
    }
}

void TNomesVistos::Anota(const TTitulo& titulo, const TTitulo& anterior) {
    for (const auto& [qual, tabela, coluna] : Cadastros) {
        const std::pair nome{qual, titulo.*qual};
        if (nome.second == anterior.*qual || std::ranges::count(nomes_, nome) > 0) continue;
        if (Existe(tabela, coluna, nome.second)) nomes_.push_back(nome);
    }
}

void TNomesVistos::Exige(const TTransacaoDeTitulos& transacao, std::span<const TTitulo> titulos) const {
    for (const auto& [qual, nome] : nomes_) {
        if (std::ranges::count(titulos, nome, qual) > 0) ExigeNomeCadastrado(transacao, qual, nome);
    }
}

}  // namespace torvic
