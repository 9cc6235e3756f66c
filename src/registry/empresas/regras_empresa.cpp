/*
 * Supplies the company registry with its checks, the places that refer to a company, and the steps
 * that follow a save or a deletion. Companies are referred to by name, so a rename has to reach
 * tables, lists inside columns and the workstations' settings. `RegrasDeEmpresa` bundles the
 * functions for the registry; `TitulosQueSomem` stands apart and words a warning before the save.
 */
#include "registry/empresas/regras_empresa.h"

#include "core/estado/variaveis.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/schema/catalogo.h"
#include "platform/quantos.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"
#include "registry/base/conferencias.h"

namespace torvic {
namespace {

bool Desativando(const TDataset& ficha) {
    // Only the edit that turns the flag to "N" counts. A company that is already inactive can be
    // edited without meeting the check again.
    return ficha["ativo"].Alterado() && ficha["ativo"].Texto() == "N";
}

void Confere(TDataset& ficha, TDataHora) {
    ConfereDocumento(ficha["cnpj"], TDocumentoFiscal::Cnpj);
    ConfereCep(ficha["cep"]);
    // Compares the name from before the edit, since the same edit may also rename the company
    // while `EmpresaPadrao` still holds the old name.
    ExigeNoCampo(!Desativando(ficha) || !Iguais(ficha["descricao"].ValorAnterior().Texto(), Variaveis.EmpresaPadrao),
                 "ativo", ", a empresa em uso nesta estação não pode ser desativada !!!");
}

/// Nearly every table names a company. The columns that do are as wide as its key; wider ones name other firms, but for
/// that of the guarantor of an account's slips.
std::vector<TReferencia> Referencias(const QString&) {
    // Written out by hand where the loop below would miss the column or where the refusal has its
    // own wording.
    std::vector<TReferencia> referencias{
        {"recpag", "empresa"},
        {.Tabela = "moviment",
         .Coluna = "empresa",
         .Recusa = ", Impossível Excluir, Empresa utilizada na movimentação de Combustivel no Sando Mira !!!"},
        {"visiemp", "descricao"},
        {"conta", "empresaavalista"}};
    for (const TTabelaCatalogo& tabela : Catalogo().Tabelas()) {
        if (tabela.Local != TLocalTabela::Rede || tabela.PorEstacao || tabela.Rascunho) continue;
        // Both are in the list above already and would otherwise appear twice.
        if (tabela.Nome == "recpag" || tabela.Nome == "moviment") continue;
        for (const TColunaTabela& coluna : tabela.Colunas) {
            // The width is a text in the catalogue, so it is compared with "15" and not with a
            // number.
            if (coluna.Nome.contains("empresa", Qt::CaseInsensitive) && coluna.Tamanho == "15") {
                referencias.push_back({tabela.Nome, coluna.Nome});
            }
        }
    }
    return referencias;
}

// Gives one reference to `coluna` for each network table whose name begins with `configgrl`, so
// that renames and deletions reach the settings of the other workstations.
std::vector<TReferencia> Estacoes(const QString& coluna) {
    std::vector<TReferencia> estacoes;
    for (const QString& tabela : ListaTabelas(TcDb->Rede, "configgrl%")) estacoes.push_back({tabela, coluna});
    return estacoes;
}

/// Whoever sees only some of the companies also sees those that they add.
void MostraAQuemIncluiu(const QString& empresa) {
    const QString& usuario = Variaveis.UsuarioAtivo;
    // A user without rows in `visiemp` sees all companies. A first row would cut them down to the
    // new company alone, so nothing is added for them.
    if (!Existe("visiemp", "apelido", usuario)) return;
    GravaSql({"insert into visiemp (descricao,apelido) values (?,?)", empresa, usuario});
    GravaLog("Direitos", "Usuário [" + usuario + "]: vê também " + empresa + ", que incluiu");
}

// The workstations' settings know no transactions, so they change only once all else is stored. An exchange goes by the
// companies that they name.
void Gravou(const TDataset& ficha, const TLinha& antes) {
    if (ficha.Incluindo()) return MostraAQuemIncluiu(ficha["descricao"].Texto());
    if (!ficha["descricao"].Alterado()) return;
    // Holds copies of both names, and the lambda below captures it by value: that runs after the
    // commit, when `ficha` and `antes` may be gone.
    const TRenome renome{antes["descricao"].Texto(), ficha["descricao"].Texto()};
    // Or everybody's income statement would leave it out.
    for (const char* coluna : {"rdeempresadespesa", "rdeempresareceita"})
        RenomeiaNasListas("vendedor", coluna, renome.Antigo, renome.Novo);
    TTransacao::DepoisDeConfirmar(TcDb->Rede, [renome] {
        for (const char* coluna : {"empresalocal", "matrizftp", "filialftp"}) {
            PropagaRenome(TcDb->Rede, Estacoes(coluna), renome);
            // This workstation's own settings are also kept in the local database, which the line
            // above does not reach.
            PropagaRenome(TcDb->Local, {{Variaveis.NomeConfigGrl(), coluna}}, renome);
        }
    });
}

void Excluiu(const TLinha& antes) {
    const std::vector<TReferencia> estacoes = Estacoes("empresalocal");
    // Looks at this workstation's company in memory first, then at those that the settings tables
    // on the network name.
    if (Iguais(antes["descricao"].Texto(), Variaveis.EmpresaPadrao) ||
        PrimeiraEmUso(TcDb->Rede, estacoes, antes["descricao"])) {
        throw TErro("Impossível excluir. Esta é a empresa em uso numa estação !!!");
    }
    GravaSql({"delete from configfiscal where id_empresa=?", antes["recno"]});
}

}  // namespace

TRegrasCadastro RegrasDeEmpresa() {
    return {.Tabela = "empresa",
            .Chave = "descricao",
            .RotuloChave = "Empresa",
            .ColunaId = "id_empresa",
            .Assunto = "empresa",
            .Confere = Confere,
            .Referencias = Referencias,
            // An activity is billed by the company that its creator's sector names.
            .Padroes = EmTabelas("descricao", "setor") +
                       EmTabelas("setor", "vendedor usuario projeto atendcli concluid revenda"),
            .Gravou = Gravou,
            .Excluiu = Excluiu};
}

// Counts under the name from before the edit, because the titles still carry it. Type 2 is
// receivable, types 1 and 5 payable. With 2 and 1 the text is "2 títulos a receber e 1 a pagar";
// with 0 and 1 it is "1 título a pagar", the noun being left out only after a first part.
QString TitulosQueSomem(const TDataset& ficha) {
    if (ficha.Incluindo() || !Desativando(ficha)) return {};
    const TLinha abertos =
        LeSql({"select coalesce(sum(tipo='2'),0),coalesce(sum(tipo<>'2'),0) from recpag where empresa=? and tipo in "
               "('1','2','5')",
               ficha["descricao"].ValorAnterior()})
            .Primeira();
    const auto titulos = [&](int qual) { return Quantos(abertos[qual].Inteiro(), "título", "títulos"); };
    QStringList quais;
    if (abertos[0].Inteiro() > 0) quais << titulos(0) + " a receber";
    if (abertos[1].Inteiro() > 0) quais << (quais.isEmpty() ? titulos(1) : abertos[1].Texto()) + " a pagar";
    return quais.join(" e ");
}

}  // namespace torvic
