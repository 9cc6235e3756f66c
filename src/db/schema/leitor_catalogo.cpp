/*
 * Turns the text of the catalogue files into `TTabelaCatalogo` entries. `LinhasDoCatalogo` joins
 * continuations and tags each line with its origin; `LeTabelasDoCatalogo` groups the lines of all
 * files by table and hands each group to a `TLeitorTabela`. Grouping comes first, so that `like`
 * can name an entry that stands further down or in another file. The reader takes the header, then
 * the columns, then indexes and steps, and spells short steps out as SQL with `{table}` left in
 * for the interpreter. Whatever it cannot read ends in `FalhaNoCatalogo`, which throws with the
 * file and line.
 */
#include "db/schema/leitor_catalogo.h"

#include <QRegularExpression>
#include <algorithm>

#include "base/erro.h"

namespace torvic {
namespace {

using TTeste = TCondicaoPasso::TTeste;

/// Cuts the first word off `texto`.
QString TiraPalavra(QString& texto) {
    // "index nome (a, b)" gives "index" and leaves "nome (a, b)". A lone word leaves `texto`
    // empty, which callers test to find missing arguments.
    const QString palavra = texto.section(' ', 0, 0);
    texto = texto.mid(palavra.size()).trimmed();
    return palavra;
}

// Commas and blanks separate alike, and names come out in lower case: "A, b C" gives a, b and c.
QStringList Nomes(QString lista) {
    return lista.replace(',', ' ').toLower().split(' ', Qt::SkipEmptyParts);
}

/// The outermost "(...)" groups of a seed. Empty when anything but blanks and commas stands between them.
QStringList Grupos(const QString& texto) {
    // "(a, b) (1, 'x)')" gives "(a, b)" and "(1, 'x)')": a parenthesis between quotes does not
    // count.
    QStringList grupos;
    int nivel = 0;
    bool entreAspas = false;
    qsizetype inicio = 0;
    for (qsizetype i = 0; i < texto.size(); ++i) {
        const QChar c = texto[i];
        if (entreAspas) {
            // Skips the escaped character, so that `\'` does not end the text. A doubled quote
            // closes and reopens it, which comes to the same.
            if (c == '\\') ++i;
            entreAspas = c != '\'';
        } else if (c == '(') {
            if (nivel++ == 0) inicio = i;
        } else if (nivel == 0) {
            if (c != ' ' && c != ',') return {};
        } else if (c == '\'') {
            entreAspas = true;
        } else if (c == ')' && --nivel == 0) {
            grupos << texto.mid(inicio, i - inicio + 1);
        }
    }
    // An unclosed parenthesis or quote leaves the level above zero, and the whole text is refused
    // instead of losing its last group.
    return nivel == 0 ? grupos : QStringList{};
}

/// What stands between the outermost commas of "(a, b)".
QStringList Valores(const QString& grupo) {
    // Starts with one empty value, so "()" gives a list of one and not an empty list. `Semente`
    // allows for that.
    QStringList valores(1);
    int nivel = 0;
    bool entreAspas = false;
    for (qsizetype i = 1; i + 1 < grupo.size(); ++i) {
        const QChar c = grupo[i];
        if (c == '\'') entreAspas = !entreAspas;
        // Commas inside a call or a quoted text do not separate: "(1, concat('a,b', c))" gives "1"
        // and " concat('a,b', c)".
        if (!entreAspas) nivel += (c == '(') - (c == ')');
        if (c == ',' && nivel == 0 && !entreAspas) {
            valores << QString();
            continue;
        }
        valores.last() += c;
        // Takes the escaped character along unexamined, so that an escaped quote does not flip
        // `entreAspas`. The closing parenthesis, which the loop leaves out, guarantees that there
        // is a next character.
        if (entreAspas && c == '\\') valores.last() += grupo[++i];
    }
    return valores;
}

/// The server would put the connection's UTF-8 in a blob, whose text is read as Windows-1252.
QString ParaBlob(const QString& valor) {
    return "convert(" + valor + " using latin1)";
}

/// Builds one table from its lines.
class TLeitorTabela {
public:
    using TEntradas = QHash<QString, std::vector<TLinhaCatalogo>>;

    explicit TLeitorTabela(const TEntradas& entradas) : entradas_(entradas) {}

    // Columns are read in a pass of their own, so that an index or a step may name a column
    // declared below it. The table is moved out at the end, so a reader serves for one table.
    TTabelaCatalogo Le(const std::vector<TLinhaCatalogo>& linhas) {
        origem_ = tabela_.Origem = linhas.front().Origem;
        LeCabecalho(linhas.front().Texto);
        // The tables all get `recno` as their first column. An entry that declares it too is
        // refused as having a repeated column.
        tabela_.Colunas.push_back({"recno", "int", {}});
        LeColunasDe(linhas, 0);
        for (const TLinhaCatalogo& linha : linhas) {
            origem_ = linha.Origem;
            // Restores the origin, which reading a `like` may have left in another entry. What
            // `like` brings is columns; the other table's indexes and steps stay behind.
            if (!linha.NaMargem && !SaoColunas(linha.Texto) && !linha.Texto.startsWith("like ")) LeLinha(linha.Texto);
        }
        return std::move(tabela_);
    }

private:
    // The branch reset `(?|` gives the alternatives the same group numbers: type first, then size.
    // "double(12,2)" yields "double" and "12,2"; "int" yields "int" and, through the empty group,
    // no size.
    static const QString& PadraoTipo() {
        static const QString padrao =
            R"((?|((?:var)?char)\((\d+)\)|(double)\((\d+,\d+)\)|)"
            R"((integer|int|smallint|tinyint|bigint|boolean|double|datetime|date|time|text|longblob|blob)()))";
        return padrao;
    }

    // Looks at the first column alone; `LeColunas` checks the rest. The lookahead keeps keywords
    // from passing for column names: "index date" would otherwise be a column `index` of type
    // date.
    static bool SaoColunas(const QString& texto) {
        static const QRegularExpression inicio("^(?!(?:index|exact|identity|like|declare) )\\w+ " + PadraoTipo() +
                                               "(,|$)");
        return inicio.match(texto).hasMatch();
    }

    void Exige(bool condicao, const QString& motivo) const {
        if (!condicao) FalhaNoCatalogo(origem_, motivo);
    }

    // Compares exactly. Declared names are stored in lower case, so `nome` must come in lower case
    // too.
    bool TemColuna(const QString& nome) const {
        return std::ranges::find(tabela_.Colunas, nome, &TColunaTabela::Nome) != tabela_.Colunas.end();
    }

    QString Coluna(const QString& nome) const {
        Exige(TemColuna(nome.toLower()), "a tabela não declara a coluna " + nome);
        return nome.toLower();
    }

    bool EhBlob(const QString& nome) const {
        return std::ranges::any_of(tabela_.Colunas, [&](const auto& coluna) {
            return coluna.Nome.toLower() == nome && coluna.Tipo.endsWith("blob");
        });
    }

    // `Coluna` is called for its check: an undeclared name stops the reading here, before it can
    // reach an SQL statement.
    QStringList Colunas(const QString& lista) const {
        const QStringList nomes = Nomes(lista);
        for (const QString& nome : nomes) Coluna(nome);
        return nomes;
    }

    void LeCabecalho(const QString& texto) {
        static const QRegularExpression padrao(R"(^table +(\w+) +at +(\w+) +by +(\w+)(.*)$)");
        static const QHash<QString, TLocalTabela> locais = {{"rede", TLocalTabela::Rede},
                                                            {"local", TLocalTabela::Local},
                                                            {"tmp", TLocalTabela::Tmp},
                                                            {"redetmp", TLocalTabela::RedeTmp}};
        const auto partes = padrao.match(texto);
        Exige(partes.hasMatch() && locais.contains(partes.captured(2)), "esperado: table NOME at LOCAL by METODO");
        tabela_.Nome = partes.captured(1).toLower();
        tabela_.Local = locais[partes.captured(2)];
        tabela_.Metodo = partes.captured(3);
        // Known options are taken out one at a time, and anything left is an error. That catches
        // misspellings and also an option given twice.
        QStringList opcoes = Nomes(partes.captured(4));
        tabela_.PorEstacao = opcoes.removeOne("per-station");
        tabela_.Rascunho = opcoes.removeOne("scratch");
        tabela_.MyIsam = opcoes.removeOne("myisam");
        Exige(opcoes.isEmpty(), "opção desconhecida: " + opcoes.join(' '));
    }

    // Adds columns in the order of the lines, so those of a `like` land where it stands. Inside
    // the other entry, `origem_` points at its lines, and so do the errors.
    void LeColunasDe(const std::vector<TLinhaCatalogo>& linhas, int profundidade) {
        constexpr int ProfundidadeMaxima = 8;
        for (const TLinhaCatalogo& linha : linhas) {
            origem_ = linha.Origem;
            if (SaoColunas(linha.Texto)) {
                LeColunas(linha.Texto);
            } else if (linha.Texto.startsWith("like ")) {
                const auto outra = entradas_.find(linha.Texto.section(' ', 1).toLower());
                // The limit ends entries that refer to each other in a circle. The depth starts at
                // 0, so a chain of eight `like` lines passes and a ninth fails.
                Exige(outra != entradas_.end() && profundidade < ProfundidadeMaxima, "tabela desconhecida ou circular");
                LeColunasDe(*outra, profundidade + 1);
            }
        }
    }

    void LeColunas(const QString& texto) {
        // `\G` ties each match to `posicao`, so that unreadable text is reported and not skipped.
        // In "nome char(30), valor double(12,2)" the first match ends after the comma and blank,
        // and the second begins at "valor". A comma at the end of the line is accepted.
        static const QRegularExpression padrao("\\G(\\w+) " + PadraoTipo() + "(?:, *|$)");
        for (qsizetype posicao = 0; posicao < texto.size();) {
            const auto coluna = padrao.match(texto, posicao);
            if (!coluna.hasMatch()) FalhaNoCatalogo(origem_, "coluna inválida: " + texto.mid(posicao, 40));
            const QString nome = coluna.captured(1).toLower();
            if (TemColuna(nome)) FalhaNoCatalogo(origem_, "coluna repetida: " + nome);
            tabela_.Colunas.push_back({nome, coluna.captured(2), coluna.captured(3)});
            posicao = coluna.capturedEnd();
        }
    }

    void LeLinha(const QString& texto) {
        QString resto = texto;
        const QString palavra = TiraPalavra(resto);
        if (palavra == "index") {
            const QString nome = TiraPalavra(resto);
            // Without a list, the index is named after its column: "index codigo" covers `codigo`,
            // while "index nome (a, b)" covers `a` and `b`.
            Exige(resto.isEmpty() || Grupos(resto).size() == 1, "esperado: index NOME (COLUNAS)");
            tabela_.Indices.push_back({nome, Colunas(resto.isEmpty() ? nome : resto.mid(1, resto.size() - 2))});
        } else if (palavra == "exact") {
            tabela_.Exatas += Colunas(resto);
        } else {
            TPassoTabela passo;
            passo.Origem = origem_;
            passo.AntesDeCriar = palavra == "before";
            // `before` is a mere prefix and stays cut off. Any other first word is part of the
            // step, so the whole line is taken again.
            if (!passo.AntesDeCriar) resto = texto;
            // Conditions may follow one another, as in "if empty: if has a: sql ...", and all must
            // hold. Each ends at its first colon; colons further on stay in the action.
            while (resto.startsWith("if ")) {
                LeCondicao(resto.section(':', 0, 0).mid(3), passo);
                resto = resto.section(':', 1).trimmed();
            }
            LeAcao(resto, passo);
            tabela_.Passos.push_back(std::move(passo));
        }
    }

    void LeCondicao(QString texto, TPassoTabela& passo) const {
        static const QHash<QString, TTeste> testes = {{"empty", TTeste::Vazia}, {"filled", TTeste::Preenchida},
                                                      {"has", TTeste::Tem},     {"lacks", TTeste::Falta},
                                                      {"text", TTeste::Texto},  {"gained", TTeste::Ganhou}};
        const QString palavra = TiraPalavra(texto);
        Exige(testes.contains(palavra), "condição desconhecida: " + palavra);
        const TTeste teste = testes[palavra];
        const bool deLinhas = teste == TTeste::Vazia || teste == TTeste::Preenchida;
        // `empty` and `filled` take no argument, and the other tests need at least one.
        Exige(deLinhas == texto.isEmpty(), "argumentos errados na condição " + palavra);
        if (deLinhas) passo.Condicoes.push_back({teste, {}, {}});
        // One condition for each name, so "lacks a, b" holds when both are missing. "cliente.b"
        // asks about another table, while a plain "b" leaves `Tabela` empty, which means this one.
        // Names are not checked against the declared columns, so a step can ask about a column
        // that the entry no longer has.
        for (const QString& nome : Nomes(texto))
            passo.Condicoes.push_back({teste, nome.section('.', -2, -2), nome.section('.', -1)});
    }

    void LeAcao(QString texto, TPassoTabela& passo) const {
        const QString palavra = TiraPalavra(texto);
        Exige(!texto.isEmpty(), "passo incompleto: " + palavra);
        if (palavra == "sql") {
            passo.Texto = texto;
        } else if (palavra == "declare" || palavra == "hook") {
            passo.Acao = palavra == "hook" ? TPassoTabela::TAcao::Gancho : TPassoTabela::TAcao::Declara;
            passo.Texto = texto;
        } else if (palavra == "seed") {
            // Seeds carry this condition without being told, so that they fill a table that had no
            // rows as the phase began and leave others alone.
            passo.Condicoes.push_back({TTeste::Vazia, {}, {}});
            passo.Texto = "insert into {table} " + Semente(texto);
        } else if (palavra == "identity") {
            // Rows without a number get their own `recno`; those that have one keep it, so the
            // step can be repeated.
            passo.Texto = QString("update {table} set `%1`=recno where `%1` is null or `%1`=0").arg(Coluna(texto));
        } else if (palavra == "default" || palavra == "fill") {
            const QString nome = Coluna(TiraPalavra(texto));
            const QString coluna = '`' + nome + '`';
            Exige(!texto.isEmpty(), "falta o valor");
            if (EhBlob(nome)) texto = ParaBlob(texto);
            // `fill` replaces nulls, and `default` replaces empty texts as well: "default ativo
            // 'S'" becomes "update {table} set `ativo`='S' where `ativo` is null or `ativo`=''".
            passo.Texto = "update {table} set " + coluna + '=' + texto + " where " + coluna + " is null";
            if (palavra == "default") passo.Texto += " or " + coluna + "=''";
        } else {
            FalhaNoCatalogo(origem_, "linha não reconhecida: " + palavra + ' ' + texto.left(40));
        }
    }

    // "(a, b) (1, 'x') (2, 'y')" becomes "(a, b) values (1, 'x'), (2, 'y')". The `set` form passes
    // unchanged, without the checks and the blob conversion.
    QString Semente(const QString& texto) const {
        if (texto.startsWith("set ")) return texto;
        QStringList grupos = Grupos(texto);
        Exige(grupos.size() > 1, "esperado: seed (COLUNAS) (VALORES) ...");
        const QString colunas = grupos.takeFirst();
        const QStringList nomes = Colunas(colunas.mid(1, colunas.size() - 2));
        for (QString& grupo : grupos) {
            QStringList valores = Valores(grupo);
            // With "()" for columns there is nothing to count against, since "()" as a row still
            // yields one empty value.
            Exige(nomes.isEmpty() || valores.size() == nomes.size(), "um valor para cada coluna: " + grupo.left(40));
            for (qsizetype i = 0; i < nomes.size(); ++i)
                if (EhBlob(nomes[i])) valores[i] = ParaBlob(valores[i]);
            grupo = '(' + valores.join(',') + ')';
        }
        return colunas + " values " + grupos.join(", ");
    }

    // Belongs to `LeTabelasDoCatalogo` and must outlive the reader; `like` looks other entries up
    // in it.
    const TEntradas& entradas_;
    TTabelaCatalogo tabela_;
    QString origem_;
};

}  // namespace

void FalhaNoCatalogo(const QString& origem, const QString& motivo) {
    throw TErro(("Catálogo de tabelas, " + origem + ": " + motivo).toStdString());
}

// Leading blanks decide what a line is: none begins an entry, one or two belong to it, and three
// or more continue the line before. A tab is not a blank here. Skipped lines are counted too, so
// that "file:line" matches the file.
std::vector<TLinhaCatalogo> LinhasDoCatalogo(const TArquivoCatalogo& arquivo) {
    std::vector<TLinhaCatalogo> linhas;
    int numero = 0;
    for (const QString& linha : arquivo.Texto.split('\n')) {
        ++numero;
        const QString texto = linha.trimmed();
        if (texto.isEmpty() || texto.startsWith('#')) continue;
        const QString origem = arquivo.Nome + ':' + QString::number(numero);
        const bool naMargem = !linha.startsWith(' ');
        // Guarantees that a continuation has a line to join, and that no file adds to the last
        // entry of the file before it.
        if (linhas.empty() && !naMargem) FalhaNoCatalogo(origem, "linha fora de qualquer entrada");
        if (linha.startsWith("   "))
            linhas.back().Texto += ' ' + texto;
        else
            linhas.push_back({texto, naMargem, origem});
    }
    return linhas;
}

std::vector<TTabelaCatalogo> LeTabelasDoCatalogo(const std::vector<TArquivoCatalogo>& arquivos) {
    TLeitorTabela::TEntradas entradas;
    QStringList ordem;
    for (const TArquivoCatalogo& arquivo : arquivos) {
        for (TLinhaCatalogo& linha : LinhasDoCatalogo(arquivo)) {
            if (linha.NaMargem) {
                // Skips repeated blanks, as the pattern in `LeCabecalho` does, so that both find
                // the same name.
                ordem << linha.Texto.section(' ', 1, 1, QString::SectionSkipEmpty).toLower();
                if (entradas.contains(ordem.last())) FalhaNoCatalogo(linha.Origem, "tabela repetida: " + ordem.last());
            }
            entradas[ordem.last()].push_back(std::move(linha));
        }
    }
    std::vector<TTabelaCatalogo> tabelas;
    // The hash keeps no order, so `ordem` gives the tables back as the files list them.
    for (const QString& nome : ordem) tabelas.push_back(TLeitorTabela(entradas).Le(entradas.value(nome)));
    return tabelas;
}

}  // namespace torvic
