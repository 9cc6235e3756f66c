/*
 * Holds the checks of a supplier's record and the steps that keep other tables in line with its
 * name. `Confere` runs on the record before it is stored and may also complete it. `Gravou` and
 * `Excluiu` get the earlier row in `antes`, since they need the old name, company and id.
 */
#include "registry/fornecedores/regras_fornecedor.h"

#include "common/clientes/referencias.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "registry/base/conferencias.h"

namespace torvic {
namespace {

void Confere(TDataset& ficha, TDataHora agora) {
    ConfereCpfECnpj(ficha);
    ConfereEmpresa(ficha);
    ConfereCep(ficha["cep"]);
    ConfereEmail(ficha["email"]);
    ConfereFaixa(ficha["desconto"], "o desconto", 0, 100);
    ConfereDiasPagar(ficha);
    CompletaEndereco(ficha);
    // A name of nothing but spaces counts as empty and takes the trade name, so `nome` is filled
    // whenever `fantasia` is.
    if (ficha["nome"].Texto().trimmed().isEmpty()) ficha["nome"] = ficha["fantasia"];
    if (ficha.Incluindo()) ficha["inclusao"] = agora;
}

void Gravou(const TDataset& ficha, const TLinha& antes) {
    // Stands before the return, so it also runs for new records and for edits that keep the name.
    LembraApagados(ficha, antes);
    const QString antigo = antes["fantasia"].Texto();
    if (ficha.Incluindo() || !ficha["fantasia"].Alterado()) return;
    TRenome renome{antigo, ficha["fantasia"].Texto()};
    if (DeixouONome(ficha["fantasia"], antigo)) {
        AnotaExclusaoDoFornecedor(antigo);
    } else {
        // `<=>` also matches null with null, so suppliers without a company are compared like the
        // rest. If one with the old name remains in the same company, the activities stay with
        // that one and nothing is renamed.
        const TValor empresa = antes["empresa"];
        if (Existe("fornec", "fantasia", antigo, {"empresa<=>?", empresa})) return;
        // Another company's supplier of that name keeps the others.
        renome.Empresas = [empresa](const TSql& coluna) { return TSql{"?<=>?", coluna, empresa}; };
    }
    PropagaRenome(TcDb->Rede, AtividadesDoFornecedor(antigo), renome);
}

// The id may be given again, and the next supplier must not inherit these.
void Excluiu(const TLinha& antes) {
    for (const char* tabela : {"forneccontato", "fornecavaliacao"}) {
        // The table name goes in through `Identificador`, because a plain parameter would become a
        // quoted text and not a name.
        GravaSql({"delete from ? where registro=?", Identificador(tabela), antes["id_fornecedor"]});
    }
    AnotaFornecedorExcluido(antes);
}

}  // namespace

TRegrasCadastro RegrasDeFornecedor() {
    return {.Tabela = "fornec",
            .Chave = "fantasia",
            .RotuloChave = "Nome Fantasia",
            .ColunaId = "id_fornecedor",
            .Assunto = "fornecedor",
            .Confere = Confere,
            .Referencias = ReferenciasAoFornecedor,
            .Padroes = PadroesComFornecedor(),
            .Gravou = Gravou,
            .Excluiu = Excluiu};
}

}  // namespace torvic
