/*
 * Lists the tables and columns in which clients, suppliers and prospects stand by name, and writes
 * to `renome` what became of them. The lists are built by joining `TReferencia` entries, and their
 * order can matter because rows may be locked in it. Other functions settle whose a row is when a
 * name is shared, by `id_cliente` or by asking who else has the name. The notes in `renome` are
 * kept by name and, where there is one, by `id_pessoa`.
 */
#include "common/clientes/referencias.h"

#include "common/tabelas/homonimos.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "db/schema/renomes.h"

namespace torvic {

std::vector<TReferencia> ReferenciasAoCliente(const QString& nome) {
    // A visit before its activity, the order in which the visits' own commands lock them.
    std::vector<TReferencia> comId = EmTabelas("fantasia", "agenda") + EmTabelas("cliente", "atendcli concluid");
    // Set on these three tables alone, before they are joined to the lists that are left without
    // an id column.
    for (TReferencia& referencia : comId) referencia.Id = "id_cliente";
    return TitulosDe(nome, "cliente", TFamiliaTitulo::Receber) +
           EmTabelas("fantasia", "clientefidelidade posvenda posvendahst") + comId +
           EmTabelas("cliente",
                     "ocorreu ocorreuhst hstcobra bordero clicont preco projeto projetoetapa venda movihst transito "
                     "moviment caixa caixahst os oshst veiculos producao prodhst radiog radioghst fotorad fotoradhst") +
           EmTabelas("paciente", "segunda terca quarta quinta sexta sabado domingo agnhst espera") +
           EmTabelas("matriz", "cliente");
}

std::vector<TReferencia> ReferenciasDosContatos() {
    return {{.Tabela = "contat", .Coluna = "fantasia", .Id = "id_cliente"}};
}

TSql ContatosDoCliente(const TValor& fantasia, const TValor& id) {
    // Take clients 5 and 9 of the same name, and ask for 5. A contact with id 5 is his, one with
    // id 9 is not, and one with no id, or with an id that no client of the name has, counts for
    // both. The `<=>` keeps the test from turning null when `id` is null.
    return {
        "fantasia=? and not exists (select 1 from cliente where cliente.fantasia=contat.fantasia and "
        "cliente.id_cliente=contat.id_cliente and not cliente.id_cliente<=>?)",
        fantasia, id};
}

std::vector<TReferencia> ReferenciasAoFornecedor(const QString& nome) {
    return TitulosDe(nome, "fornec", TFamiliaTitulo::Pagar) + EmTabelas("fornecedor", "estoque cotacao transfere");
}

std::vector<TReferencia> AtividadesDoFornecedor(const QString& nome) {
    // As soon as a client or prospect has the name too, the activities are taken to be theirs and
    // the supplier gets none.
    if (PrimeiraEmUso(TcDb->Rede, EmTabelas("fantasia", "cliente clipot"), nome)) return {};
    return EmTabelas("cliente", "atendcli concluid");
}

std::vector<TReferencia> ReferenciasAoPotencial(const QString& nome) {
    return TitulosDe(nome, "clipot", TFamiliaTitulo::Receber) + EmTabelas("fantasia", "agenda") +
           EmTabelas("cliente", "atendcli concluid caixa caixahst");
}

void AssumeVisitasEAtividades(const QString& fantasia, qint64 idCliente) {
    // Visits come before activities, the same lock order as in `ReferenciasAoCliente`. Rows that
    // already have another `id_cliente` are overwritten, so the name must be this client's alone.
    for (const auto& [tabela, coluna] :
         {std::pair{"agenda", "fantasia"}, {"atendcli", "cliente"}, {"concluid", "cliente"}}) {
        GravaSql(
            {"update ? set id_cliente=? where ?=?", Identificador(tabela), idCliente, Identificador(coluna), fantasia});
    }
}

std::vector<TReferencia> PadroesComCliente() {
    return {{.Tabela = "configferrolimbado", .Coluna = "clientedefaultr", .Empresa = ""},
            {.Tabela = "configgeral", .Coluna = "vendaclientepadrao", .Empresa = ""},
            {.Tabela = "configgeral", .Coluna = "clientepadrao", .Empresa = ""}};
}

std::vector<TReferencia> PadroesComFornecedor() {
    return {{.Tabela = "configferrolimbado", .Coluna = "clientedefaultp", .Empresa = ""}};
}

void AnotaEmpresaDosClientes(const std::vector<qint64>& recnos) {
    // Two passes over the same clients, one noting the name and one the `id_pessoa`. `quem` is
    // both the value stored and the one tested for null, so a client without `id_pessoa` gets the
    // first note alone.
    for (const auto& [campo, quem] : {std::pair(FichaDoCliente, TSql("fantasia")), {EmpresaDaPessoa, "id_pessoa"}}) {
        GravaSql(
            {"insert into renome (campo,antigo,novo,momento) select ?,?,empresa,greatest(now(),"
             "coalesce(atualizado,now())) from cliente where recno in (?) and empresa>'' and ? is not null",
             campo, quem, recnos, quem});
    }
}

void AnotaNomeSemCliente(const QString& fantasia, const TValor& excluido, TDataHora atualizado) {
    // If the record was last saved at 10:05 by a clock running ahead and the server says 10:00,
    // the note gets 10:05 and does not seem older than the record.
    const TDataHora momento = std::max(DataHoraServidor(), atualizado);
    for (const auto& [campo, quem] : {std::pair(FichaDoCliente, TValor(fantasia)), {EmpresaDaPessoa, excluido}}) {
        // For a client who was merely renamed `excluido` is null, so the note by person is skipped
        // and just the old name is given up.
        if (!quem.Nulo()) AnotaRenome(campo, quem, "", momento);
    }
}

void AnotaExclusaoDoFornecedor(const QString& fantasia) {
    AnotaRenome(FichaDoFornecedor, fantasia, "");
}

void AnotaFornecedorExcluido(const TLinha& ficha) {
    AnotaExclusaoDoFornecedor(ficha["fantasia"].Texto());
    // The inner select offers the two values under the column names `cgc` and `cpf`, for
    // `NumeroFiscal` to work on. It reads them from `ficha` and not from the supplier's table, so
    // the row may be gone by now.
    const TValor fiscal =
        LeSql({"select ? from (select ? cgc,? cpf) f", NumeroFiscal, ficha["cgc"], ficha["cpf"]}).Valor();
    if (!ficha["id_pessoa"].Nulo() && !fiscal.Nulo()) AnotaRenome(FornecedorExcluido, ficha["id_pessoa"], fiscal);
}

}  // namespace torvic
