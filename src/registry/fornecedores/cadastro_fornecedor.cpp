/*
 * Builds the supplier registry: its search, its pages of fields and its printed sheet and labels.
 * Checks and follow-up steps come from `RegrasDeFornecedor`, while loading and saving are left to
 * the base class. `EditarFornecedor` is the way in and tests the right before any form exists;
 * `Incluiu` fills in the defaults of a new record.
 */
#include "registry/fornecedores/cadastro_fornecedor.h"

#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "registry/fornecedores/regras_fornecedor.h"

namespace torvic {

// The list shows one document for each supplier: the `cgc` when it is filled in, otherwise the
// `cpf`. The search by number goes through both, and through the two telephones.
TCadastroFornecedor::TCadastroFornecedor()
    : TCadastro(
          {.Titulo = "Fornecedores",
           .TituloInclusao = "Inclusão de Fornecedor",
           .Nome = "CadastroFornecedor",
           .Regras = RegrasDeFornecedor(),
           .Direitos = {TemDireito("AeiIncluirFornec"), TemDireito("AeiAlterarFornec"), TemDireito("AeiExcluirFornec")},
           .Busca = {.Tabela = "fornec",
                     .Chave = "fantasia",
                     .Colunas = "if(cgc<>'',cgc,cpf) documento,ativo='N' inativo",
                     .Nomes = {"nome"},
                     .Numeros = {"cpf", "cgc", "fonecomercial", "foneresidencial"}},
           .Colunas = {{"fantasia", "Nome Fantasia"}, {"documento", "CPF / CNPJ"}},
           .DicaBusca = "Nome, CPF, CNPJ ou telefone"}) {
    const TCamposFicha& c = Campos;
    AdicionaPagina(
        "Dados",
        {Linha({c.Texto("Nome Fantasia", "fantasia"), c.Texto("Razão Social ou Nome Completo", "nome")}),
         Linha({c.Documento("cgc", TDocumentoFiscal::Cnpj), c.Documento("cpf", TDocumentoFiscal::Cpf),
                c.Texto("Inscrição Estadual", "inscricaoestadual"),
                c.Texto("Inscrição Municipal", "inscricaomunicipal")}),
         Linha({c.Empresa(), c.Lista("Tipo", "tipocli", {"tipocli", "tipo"}, {.Largura = 13}),
                c.Sugestoes("Atividade", "atividade", {"atividad", "atividade"}), c.Ativo("Ativo")}),
         c.Endereco(),
         Grupo("Contato", {Linha({c.Texto("Contato", "contato"), c.Livre("Telefone Comercial", "fonecomercial"),
                                  c.Livre("Outro Telefone", "foneresidencial")}),
                           c.Livre("E-mail", "email", 0)})});
    AdicionaPagina("Pagamento", {Linha({c.Lista("Centro de Resultado", "ccustop", {"ccustop", "descricao"}),
                                        c.Lista("Plano de Contas", "ccustos", {"ccustos", "descricao"}),
                                        c.Numero("Desconto (%)", "desconto")}),
                                 Linha({c.Livre("Dados Bancários", "dadosbancarios"), c.Livre("Chave Pix", "pix")}),
                                 c.DiasPagar(), c.Memo("Observações", "historico")});

    // One right governs both the printed sheet and the labels.
    const bool imprime = TemDireito("aeiimprimirfornec");
    AdicionaImpressao(imprime, FichaDeFirma({"Contato", "contato"}, {"Atividade", "atividade", 2}));
    AdicionaEtiquetas(imprime);
}

// Without the right the caller gets a default `TFichaGravada`, so it must be ready for a result
// that names no supplier.
TFichaGravada TCadastroFornecedor::EditarFornecedor(const TAberturaCadastro& abertura) {
    return TemDireito("FornecedorVer", true) ? Edita<TCadastroFornecedor>(abertura) : TFichaGravada();
}

// These are only starting values, set before the user types. The inclusion time is another matter:
// `Confere` in the rules sets it when the record is saved.
void TCadastroFornecedor::Incluiu() {
    Ficha["clientedesde"] = Variaveis.DataHoje;
    Ficha["pais"] = Variaveis.Pais;
}

}  // namespace torvic
