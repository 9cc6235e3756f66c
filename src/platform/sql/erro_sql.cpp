/*
 * Turns an error number and the server's words into one sentence for the user and into a category
 * that code can branch on. The constructor joins two halves, the cause and what became of the
 * work, and keeps the raw number and words for later questions. The category is worked out from
 * the number at each call, while a full disk is recognised apart from the categories, by number or
 * by wording.
 */
#include "platform/sql/erro_sql.h"

#include "platform/sql/disco_cheio.h"

namespace torvic {
namespace {

/// Some failures tell it only in words.
bool SemEspaco(unsigned numero, const QString& retorno) {
    // The match is case-sensitive and in English, so a server that answers in another language is
    // recognised by number alone.
    return numero == 1021 || numero == 1114 || retorno.contains("No space left on device") ||
           retorno.contains("No more room in record file") || retorno.contains("Temp file write failure");
}

// The sentence is left open, without a full stop, because `Consequencia` ends it.
std::string Causa(unsigned numero, const QString& retorno) {
    // Must come before the switch: a full disk has no category, so 1114 would come out as `Outra`
    // and be told as a mere refusal.
    if (SemEspaco(numero, retorno)) return "O disco do servidor de dados está cheio";
    switch (FalhaDoNumero(numero)) {
        case TFalhaSql::Conexao: return "A conexão com o servidor de dados falhou";
        case TFalhaSql::AcessoNegado: return "O servidor de dados negou o acesso";
        case TFalhaSql::SemBanco: return "O banco de dados não existe no servidor";
        case TFalhaSql::SemTabela: return "Falta uma tabela no banco de dados";
        case TFalhaSql::SemColuna: return "Falta um campo em uma tabela do banco de dados";
        case TFalhaSql::Corrompida: return "Uma tabela do banco de dados está danificada";
        case TFalhaSql::JaExiste: return "O que seria criado já existe no banco de dados";
        case TFalhaSql::ChaveDuplicada: return "Já existe um registro com essa chave";
        case TFalhaSql::Bloqueio: return "Outra estação está usando os mesmos dados";
        case TFalhaSql::Outra: break;
    }
    return "O servidor de dados recusou o pedido";
}

// Each text brings its own leading space or punctuation, as it is glued straight to the cause:
// 1062 with `NadaGravado` reads "Já existe um registro com essa chave, por isso esta operação não
// foi gravada."
std::string Consequencia(TDesfechoSql desfecho) {
    switch (desfecho) {
        case TDesfechoSql::SoLeitura: return " e a consulta não foi feita; o que já estava gravado foi mantido.";
        case TDesfechoSql::SemSessao: return ": só foi mantido o que já estava gravado.";
        case TDesfechoSql::Incerto: return " e esta operação pode ter sido gravada ou não: confira antes de repeti-la.";
        case TDesfechoSql::NadaGravado: break;
    }
    return ", por isso esta operação não foi gravada.";
}

}  // namespace

// `Explicacao` cuts at the first line break, so neither half of the sentence may contain one.
TErroSql::TErroSql(unsigned numero, const QString& retorno, QString comando, TDesfechoSql desfecho)
    : TErro(Causa(numero, retorno) + Consequencia(desfecho) + "\nRetorno: " + retorno.toStdString()),
      numero_(numero),
      retorno_(retorno),
      comando_(std::move(comando)) {}

// The text is taken as it is, with no consequence added, and the command stays empty.
TErroSql::TErroSql(unsigned numero, const QString& texto)
    : TErro(texto.toStdString()), numero_(numero), retorno_(texto) {}

TFalhaSql TErroSql::Falha() const {
    return FalhaDoNumero(numero_);
}

// Looks at the server's words, not at `what()`. `Falha` cannot answer this.
bool DiscoCheio(const TErroSql& erro) {
    return SemEspaco(erro.Numero(), erro.Retorno());
}

TFalhaSql FalhaDoNumero(unsigned numero) {
    // A number belongs in one list only, since the first list that has it wins.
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
        if (std::ranges::count(lista, numero) > 0) return falha;
    }
    return TFalhaSql::Outra;
}

}  // namespace torvic
