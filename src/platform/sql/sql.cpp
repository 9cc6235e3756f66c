/*
 * Assembles statements as UTF-8 bytes from templates, values and smaller pieces, and keeps beside
 * them the ranges that hold secrets. Text is copied up to a marker and the value is written in its
 * place; only the template is searched, so a "?" inside a value stays plain text. Pieces join
 * through operator+=, which shifts the ranges along with the text, so that Texto and SemSegredos
 * can mask them later. Names pass a character check instead of being escaped as values.
 */
#include "platform/sql/sql.h"

#include <QRegularExpression>
#include <charconv>
#include <cmath>
#include <ostream>

#include "platform/texto.h"

namespace torvic {
namespace {

/// Sound because every connection speaks utf8mb4 with backslash escapes on, which TConexao sees to.
void PoeEntreAspas(std::string& sql, const QByteArray& utf8) {
    sql += '\'';
    for (const char c : utf8) {
        if (c == '\0') {
            sql += "\\0";
            continue;
        }
        // Doubling keeps the character inside the literal: O'B becomes 'O''B'. Bytes of multi-byte
        // UTF-8 characters are all above 127, so none is mistaken for a quote or backslash.
        if (c == '\'' || c == '\\') sql += c;
        sql += c;
    }
    sql += '\'';
}

QString SemCuringas(QString texto) {
    // The backslash goes first, or those added for "%" and "_" would be doubled too: 10%_a becomes
    // 10\%\_a.
    return texto.replace('\\', "\\\\").replace('%', "\\%").replace('_', "\\_");
}

}  // namespace

TSql TSql::DeTextoConfiavel(const QString& texto, const std::vector<TSql>& valores) {
    const std::string modelo = texto.toStdString();
    std::string_view resto = modelo;
    TSql sql;
    for (const TSql& valor : valores) {
        // Surplus values are dropped; markers left without a value stay in the text as "?".
        if (ProximoMarcador(resto) == resto.size()) break;
        sql.CopiaAteMarcador(resto);
        sql += valor;
    }
    sql.texto_ += resto;
    return sql;
}

TSql TSql::Junta(const std::vector<TSql>& pedacos, const TSql& separador) {
    TSql sql;
    for (const TSql& pedaco : pedacos) {
        if (!sql.Vazio() && !pedaco.Vazio()) sql += separador;
        sql += pedaco;
    }
    return sql;
}

TSql& TSql::operator+=(const TSql& outro) {
    // The ranges are shifted by the old length, so this must come before the text grows. The fixed
    // total lets a statement be appended to itself.
    for (std::size_t i = 0, total = outro.segredos_.size(); i < total; ++i) {
        segredos_.push_back({texto_.size() + outro.segredos_[i].Inicio, outro.segredos_[i].Tamanho});
    }
    texto_ += outro.texto_;
    return *this;
}

TSql& TSql::E(const TSql& condicao) {
    if (condicao.Vazio()) return *this;
    // The brackets keep an "or" on either side together: a=1 or b=2, joined with c=3, gives (a=1
    // or b=2) and (c=3).
    return *this = Vazio() ? condicao : TSql{"(?) and (?)", *this, condicao};
}

TSql& TSql::Ou(const TSql& condicao) {
    if (condicao.Vazio()) return *this;
    return *this = Vazio() ? condicao : TSql{"((?) or (?))", *this, condicao};
}

QString TSql::Texto() const {
    std::string texto = texto_;
    // Goes from last to first, because "***" may differ in length from the secret and would shift
    // the ranges after it.
    for (auto trecho = segredos_.rbegin(); trecho != segredos_.rend(); ++trecho) {
        texto.replace(trecho->Inicio, trecho->Tamanho, "***");
    }
    return ParaQt(texto);
}

QString TSql::SemSegredos(QString mensagem) const {
    if (segredos_.empty()) return mensagem;
    // A syntax error quotes the statement from some point on, cut anywhere, so the whole quotation goes.
    if (const auto citacao = mensagem.indexOf(" near '"); citacao >= 0) mensagem = mensagem.left(citacao) + " near ***";
    for (const auto& [inicio, tamanho] : segredos_) {
        // Searches for the escaped form, as it stands in the statement. An empty secret is
        // skipped, since replacing an empty string would put *** between all characters.
        if (tamanho > 0) mensagem.replace(ParaQt(std::string_view(texto_).substr(inicio, tamanho)), "***");
    }
    return mensagem;
}

void TSql::CopiaAteMarcador(std::string_view& resto) {
    const std::size_t marcador = ProximoMarcador(resto);
    texto_ += resto.substr(0, marcador);
    // Needs a marker in `resto`; callers make sure of it beforehand.
    resto.remove_prefix(marcador + 1);
}

void TSql::PoeValor(const TValor& valor) {
    struct {
        std::string& sql;
        void operator()(std::monostate) { sql += "null"; }
        void operator()(qint64 numero) { sql += std::to_string(numero); }
        void operator()(double numero) {
            if (!std::isfinite(numero)) throw TErro("Número inválido.");
            char texto[32];
            sql.append(texto, std::to_chars(texto, texto + sizeof texto, numero).ptr);
        }
        void operator()(TMoeda moeda) { sql += moeda.Decimal(); }
        void operator()(const QString& texto) { PoeEntreAspas(sql, texto.toUtf8()); }
        void operator()(const QByteArray& bytes) {
            sql += "x'";
            sql += bytes.toHex().constData();
            sql += '\'';
        }
        void operator()(TData data) { sql += '\'' + data.Iso() + '\''; }
        void operator()(THora hora) { sql += '\'' + hora.Texto() + '\''; }
        void operator()(TDataHora momento) { sql += '\'' + momento.Iso() + '\''; }
    } escreve{texto_};
    std::visit(escreve, valor.Conteudo());
}

void TSql::PoeSegredo(const TSegredo& segredo) {
    const std::size_t aspa = texto_.size();
    PoeEntreAspas(texto_, segredo.Valor.toUtf8());
    // Leaves both quotes outside the range: after 6 bytes, ab'c is written as 'ab''c', which gives
    // start 7 and length 5.
    segredos_.push_back({aspa + 1, texto_.size() - aspa - 2});
}

bool EhIdentificador(const QString& nome) {
    int tamanho = 0;
    for (const QChar c : nome) {
        // The limit of 64 starts anew for each part. A leading, doubled or trailing "." leaves an
        // empty part and is refused.
        if (c == '.' && tamanho > 0) {
            tamanho = 0;
        } else if (!(c.isLetterOrNumber() || c == '_' || c == '$') || ++tamanho > 64) {
            return false;
        }
    }
    return tamanho > 0;
}

TSql Identificador(const QString& nome) {
    if (!EhIdentificador(nome)) throw Erro("[" + nome + "] não é um nome válido de tabela ou de campo.");
    return TSql::DeTextoConfiavel('`' + QString(nome).replace('.', "`.`") + '`');
}

TSql Identificadores(const QStringList& nomes) {
    std::vector<TSql> lista;
    for (const QString& nome : nomes) lista.push_back(Identificador(nome));
    return TSql::Junta(lista, ",");
}

QString ComecaCom(const QString& texto) {
    return SemCuringas(texto) + '%';
}

QString Contem(const QString& texto) {
    return '%' + SemCuringas(texto) + '%';
}

TSql TSelecao::Sql() const {
    const TSql tabela = Identificador(Tabela);
    // The table qualifies the "*", so a join adds no columns of its own unless `Colunas` asks for
    // them.
    TSql sql{"select ? from ?", Colunas.Vazio() ? tabela + ".*" : Colunas, tabela};
    if (!Juncao.Vazio()) sql += {" ?", Juncao};
    if (!Condicao.Vazio()) sql += {" where ?", Condicao};
    if (!Grupo.Vazio()) sql += {" group by ?", Grupo};
    if (!Ordem.Vazio()) sql += {" order by ?", Ordem};
    if (Limite > 0) sql += {" limit ?", Limite};
    return sql;
}

std::ostream& operator<<(std::ostream& saida, const TSql& sql) {
    return saida << sql.Texto().toStdString();
}

QString TabelaDoSql(const TSql& sql) {
    const QString texto = sql.Texto().toLower();
    // The order of the words decides, not their place in the text: "insert into a select * from b"
    // gives "b".
    for (const QString palavra : {"from", "into", "update"}) {
        const auto achado = QRegularExpression("\\b" + palavra + R"(\s+([\w$.`]+))").match(texto);
        if (achado.hasMatch()) return achado.captured(1).remove('`');
    }
    return {};
}

}  // namespace torvic
