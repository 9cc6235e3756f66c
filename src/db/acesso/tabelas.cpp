#include "db/acesso/tabelas.h"

#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/reacoes.h"
#include "db/schema/catalogo.h"
#include "db/schema/declaracao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

struct TSonda {
    enum class TAchado { Linha, Vazia, SemTabela, SemCampo, SemConexao, Falha };
    TAchado Achado;
    QString Erro = {};
};
using enum TSonda::TAchado;

/// Reads at most one row. What is missing is an answer, not a failure, inside a transaction too.
TSonda Sonda(TConexao& conexao, const char* marca, const QString& tabela, const TSql& colunas) {
    const TSql sql{"select ? from ? limit 1", colunas, Identificador(tabela)};
    for (int tentativa = 1; GaranteConexao(conexao, marca); ++tentativa) {
        try {
            return {conexao.Consulta(sql).Vazio() ? Vazia : Linha};
        } catch (const TErroSql& erro) {
            if (erro.Falha() == TFalhaSql::SemTabela) return {SemTabela};
            if (erro.Falha() == TFalhaSql::SemColuna) return {SemCampo};
            RelancaEmTransacao();
            if (erro.Falha() != TFalhaSql::Conexao || tentativa == 9) return {Falha, TextoDaFalha({}, erro)};
        }
    }
    return {SemConexao};
}

}  // namespace

bool ExisteArquivoMySql(TConexao& conexao, const QString& tabela) {
    return Sonda(conexao, "ExisteArquivoMySql", tabela, "1").Achado != SemTabela;
}

bool ExisteFieldMySql(TConexao& conexao, const QString& tabela, const QString& campo) {
    const TSonda sonda = Sonda(conexao, "ExisteFieldMySql", tabela, Identificador(campo));
    if (sonda.Achado == Falha) Mensagem({.Texto = "existe field retorno " + sonda.Erro});
    return sonda.Achado == Linha || sonda.Achado == Vazia || sonda.Achado == Falha;
}

TEstadoCampo TestaTabelaCampo(TConexao& conexao, const QString& tabela, const QString& campo) {
    switch (Sonda(conexao, "B", tabela, Identificador(campo)).Achado) {
        case Linha:
        case Vazia: return TEstadoCampo::Presente;
        case SemTabela: return TEstadoCampo::SemTabela;
        default: return TEstadoCampo::SemCampo;
    }
}

bool CampoTipoMySql(TConexao& conexao, const QString& tabela, const QString& campo, const QString& tipo) {
    const TSql sql{
        "select 1 from information_schema.columns where table_schema=database() and table_name=? "
        "and column_name=? and column_type like ?",
        tabela.toLower(), campo, ComecaCom(tipo.toLower())};
    return !TentaAbrirArquivo(sql, conexao).Vazio();
}

bool TabelaVazia(const QString& tabela, TConexao& conexao) {
    return Sonda(conexao, "ExisteFieldMySql", tabela, "1").Achado == Vazia;
}

bool CampoExiste(const QString& tabela, TConexao& conexao, const QString& campo) {
    return Sonda(conexao, "Abrir arquivo ma 1", tabela, Identificador(campo)).Achado == Vazia;
}

void LimpaTabela(const QString& tabela, TConexao& conexao) {
    const TSql sql{"delete from ?", Identificador(tabela)};
    if (ExisteArquivoMySql(conexao, tabela)) {
        GravaSql(sql, conexao);
    } else if (Catalogo().Procura(tabela) && &ConexaoDaTabela(tabela) != &conexao) {
        LimpaTabela(tabela, ConexaoDaTabela(tabela));
    } else {
        // Only to have it created: its default rows stay.
        TentaAbrirArquivo({"select 1 from ? limit 0", Identificador(tabela)}, conexao);
    }
}

TSql ListaCamposTabela(const QString& tabela, TRecnoNaLista recno, TConexao& conexao) {
    Reconecta(conexao);
    const TResultado modelo = conexao.Consulta({"select * from ? limit 0", Identificador(tabela)});
    std::vector<TSql> campos;
    for (const TColunaDoResultado& coluna : modelo.Colunas()) {
        if (!Iguais(coluna.Nome, "recno") || recno == TRecnoNaLista::Incluido) {
            campos.push_back(Identificador(coluna.Nome.toLower()));
        } else if (recno == TRecnoNaLista::Nulo) {
            campos.emplace_back("null");
        }
    }
    return TSql::Junta(campos, ",");
}

}  // namespace torvic
