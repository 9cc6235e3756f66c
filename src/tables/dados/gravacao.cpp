#include "tables/dados/gravacao.h"

#include "common/tabelas/referencias.h"
#include "db/acesso/registro.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TValoresRegistro ValoresDe(const std::vector<TCampo*>& campos, const TFichaTabela& ficha) {
    TValoresRegistro valores;
    for (const TCampo* campo : campos) {
        if (!ficha.Calculo(campo->Nome())) valores.push_back({campo->Nome(), campo->Valor()});
    }
    return valores;
}

/// The change of name that this edit makes, read from the stored row: another workstation may have renamed it since it
/// was shown.
std::optional<TRenome> RenomeDaEdicao(const TFichaTabela& ficha, const TDataset& dados) {
    if (!ficha.Renome || !dados[ficha.Renome->Coluna].Alterado()) return {};
    TConexao& conexao = *dados.Conexao();
    const TSql tabela = Identificador(dados.Tabela());
    const TLinha guardada =
        LeSql({"select * from ? where recno=? for update", tabela, dados.Recno()}, conexao).Primeira();
    const QString& coluna = ficha.Renome->Coluna;
    TRenome renome{guardada[coluna].Texto(), dados[coluna].Texto()};
    if (ficha.Renome->PorEmpresa &&
        !ProcuraUso(conexao, {dados.Tabela(), coluna, {"recno<>?", dados.Recno()}}, renome.Antigo).Vazio()) {
        renome.Empresa = guardada["empresa"].Texto();
    }
    return renome;
}

void Propaga(const TRenomeFicha& cascata, const TRenome& renome, const TContextoTabela& contexto) {
    std::vector<TReferencia> referencias;
    for (const auto& [aviso, alvo, condicao] : cascata.Destinos) {
        referencias.push_back({alvo.Tabela, alvo.Coluna, contexto.Sql(condicao), aviso});
    }
    TConexao& conexao = *contexto.Linha->Conexao();
    // Some tables take a blank name, but carrying one over would wipe the references.
    const bool apagado = renome.Novo.trimmed().isEmpty() && !renome.Antigo.trimmed().isEmpty();
    if (apagado && PrimeiraEmUso(conexao, referencias, renome.Antigo)) {
        throw Erro("[" + renome.Antigo + "] está em uso e não pode ficar em branco.");
    }
    PropagaRenome(conexao, referencias, renome);
}

}  // namespace

void EscreveLinha(const TFichaTabela& ficha, const TContextoTabela& contexto) {
    TDataset& dados = *contexto.Linha;
    if (dados.Incluindo()) {
        dados["recno"] = InsereRegistro(ValoresDe(dados.Campos(), ficha), dados.Tabela(), *dados.Conexao());
        return;
    }
    const std::optional<TRenome> renome = RenomeDaEdicao(ficha, dados);
    if (!AtualizaRegistro(ValoresDe(dados.Alterados(), ficha), dados.Tabela(), dados.Recno(), *dados.Conexao())) {
        throw TErro("O registro não existe mais: foi excluído em outra estação.");
    }
    if (renome) Propaga(*ficha.Renome, *renome, contexto);
}

void ApagaLinha(const TFichaTabela& ficha, TDataset& dados) {
    if (!ficha.ExcluiGrupo) return dados.ExcluiDaTabela();
    GravaSql({"delete from ? where ?<=>?", Identificador(dados.Tabela()), Identificador(ficha.Grupo),
              dados[ficha.Grupo].Valor()},
             *dados.Conexao());
}

}  // namespace torvic
