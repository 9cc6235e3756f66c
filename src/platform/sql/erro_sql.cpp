#include "platform/sql/erro_sql.h"

namespace torvic {

TErroSql::TErroSql(unsigned numero, const QString& mensagem, QString comando)
    : TErro(mensagem.toStdString()), numero_(numero), comando_(std::move(comando)) {}

TFalhaSql TErroSql::Falha() const {
    static const std::pair<TFalhaSql, std::vector<unsigned>> numeros[] = {
        {TFalhaSql::Conexao, {1053, 1927, 2002, 2003, 2005, 2006, 2013}},
        {TFalhaSql::AcessoNegado, {1044, 1045, 1130, 1698}},
        {TFalhaSql::SemBanco, {1049}},
        {TFalhaSql::SemTabela, {1017, 1051, 1091, 1146, 1932}},
        {TFalhaSql::SemColuna, {1054}},
        {TFalhaSql::Corrompida, {144, 145, 1194, 1195}},
        {TFalhaSql::JaExiste, {1007, 1050, 1060, 1061}},
        {TFalhaSql::ChaveDuplicada, {1062}},
        {TFalhaSql::Bloqueio, {1205, 1213}},
    };
    for (const auto& [falha, lista] : numeros) {
        if (std::ranges::count(lista, numero_) > 0) return falha;
    }
    return TFalhaSql::Outra;
}

}  // namespace torvic
