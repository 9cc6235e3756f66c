#include "common/pessoal/referencias.h"

namespace torvic {

std::vector<TReferencia> ReferenciasAoVendedor(const QString& nome) {
    return TitulosDe(nome, "vendedor", TFamiliaTitulo::Comissao) +
           EmTabelas(
               "vendedor",
               "cliente clipot clistdby clicont revenda agenda caixa caixahst venda vendadet movihst dethst transito "
               "ittrans "
               "os oshst osdet osdethst producao prodhst produtos prodthst matprima matphst posvenda posvendahst") +
           EmTabelas("nome", "vendedorcom") +
           std::vector<TReferencia>{{.Tabela = "mesas",
                                     .Coluna = "garcom",
                                     .Aviso = "Alterando Garçom em Mesas do Turnela. Aguarde um Instante !!!"},
                                    {"mesas", "garcompadrao"}};
}

}  // namespace torvic
