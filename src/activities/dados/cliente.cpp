#include "activities/dados/cliente.h"

#include "core/recusa.h"
#include "db/acesso/pesquisa.h"

namespace torvic {

bool ClienteCadastrado(const QString& nome) {
    return std::ranges::any_of(std::array{"cliente", "clipot", "revenda", "fornec"},
                               [&](const char* tabela) { return Existe(tabela, "fantasia", nome); });
}

void ExigeClienteCadastrado(const QString& nome, const QString& onde) {
    ExigeNoCampo(ClienteCadastrado(nome), onde,
                 ", [" + nome + "] mudou de nome, ou saiu do cadastro, em outra máquina. Escolha de novo !!!");
}

}  // namespace torvic
