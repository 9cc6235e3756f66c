#include "db/criacao_tabela.h"

#include <mysqld_error.h>

#include <QDeadlineTimer>
#include <QRegularExpression>
#include <QStorageInfo>

#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/segredos.h"
#include "platform/sql/disco_cheio.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

bool TextoCurto(const QString& tipo) {
    return tipo == "varchar" || tipo == "char";
}

bool TextoLongo(const QString& tipo) {
    return tipo.endsWith("text") || tipo.endsWith("blob");
}

/// A declared column, checked and spelled as the server reports it.
struct TColuna {
    QString Nome;
    QString Tipo;
    QString Tamanho;
    bool Exata = false;

    TColuna(const TColunaTabela& declarada, const TDefinicaoTabela& tabela)
        : Nome(declarada.Nome.toLower()),
          Tipo(declarada.Tipo.toLower()),
          Exata(tabela.Exatas.contains(Nome, Qt::CaseInsensitive)) {
        if (Tipo == "integer") Tipo = "int";
        if (Tipo == "boolean") Tipo = "tinyint";
        if (TextoCurto(Tipo) || (Tipo == "double" && declarada.Tamanho.contains(','))) Tamanho = declarada.Tamanho;
        if (Tipo == "char" && Tamanho.isEmpty()) Tamanho = "1";
        if (TextoCurto(Tipo) && Tamanho.toInt() < LarguraDeSegredo && ColunaSecreta(tabela.Nome, Nome)) {
            Tamanho = QString::number(LarguraDeSegredo);
        }
        static const QRegularExpression valido(
            R"(\A((var)?char\(\d+\)|double(\(\d+,\d+\))?|(small|tiny|big)?int|date|datetime|time|text|(long)?blob)\z)");
        if (!valido.match(TipoCompleto()).hasMatch()) {
            throw Erro("Tipo inválido para " + tabela.Nome + '.' + Nome + ": " + TipoCompleto());
        }
    }

    bool Chave() const { return Nome == "recno"; }
    QString TipoCompleto() const { return Tamanho.isEmpty() ? Tipo : Tipo + '(' + Tamanho + ')'; }

    TSql Sql() const {
        const TSql coluna{"? ?", Identificador(Nome), TSql::DeTextoConfiavel(TipoCompleto())};
        return Chave() ? coluna + " not null auto_increment primary key" : coluna;
    }

    /// The texts that a column of numbers or dates holds unchanged. A code's leading zeros would be lost.
    QString FormaEmTexto() const {
        static const QHash<QString, QString> formas = {
            {"tinyint", "^(0|-?[1-9][0-9]?)$"},
            {"smallint", "^(0|-?[1-9][0-9]{0,3})$"},
            {"int", "^(0|-?[1-9][0-9]{0,8})$"},
            {"bigint", "^(0|-?[1-9][0-9]{0,17})$"},
            {"date", "^[0-9]{4}-[0-9]{2}-[0-9]{2}$"},
            {"datetime", "^[0-9]{4}-[0-9]{2}-[0-9]{2}( [0-9]{2}:[0-9]{2}:[0-9]{2})?$"},
            {"time", "^[0-9]{2}:[0-9]{2}(:[0-9]{2})?$"},
        };
        if (Tipo != "double") return formas.value(Tipo);
        const int decimais = Tamanho.isEmpty() ? 6 : Tamanho.section(',', 1).toInt();
        const int inteiros = Tamanho.isEmpty() ? 9 : Tamanho.section(',', 0, 0).toInt() - decimais;
        return QString("^-?[0-9]{1,%1}([.][0-9]{0,%2})?$").arg(std::max(inteiros, 1)).arg(decimais);
    }

    bool Difere(const TColunaDaTabela& existente) const {
        if (Chave()) return false;
        if (Exata) return Tipo.endsWith("int") ? Tipo != existente.Tipo : TipoCompleto() != existente.TipoCompleto;
        if (TextoCurto(Tipo) || TextoCurto(existente.Tipo)) {
            return TextoCurto(Tipo) != TextoCurto(existente.Tipo) || Tamanho.toInt() != existente.Tamanho;
        }
        if (!TextoLongo(Tipo) || !TextoLongo(existente.Tipo) || Tipo == existente.Tipo) return false;
        // Bytes are never turned into text, nor given less room.
        return existente.Tipo == "text" || Tipo == "longblob";
    }
};

/// A column declared twice counts as first declared.
std::vector<TColuna> ColunasDe(const TDefinicaoTabela& tabela) {
    std::vector<TColuna> colunas;
    for (const TColunaTabela& declarada : tabela.Colunas) {
        TColuna coluna(declarada, tabela);
        if (std::ranges::count(colunas, coluna.Nome, &TColuna::Nome) == 0) colunas.push_back(std::move(coluna));
    }
    return colunas;
}

TSql IndiceSql(const TIndiceTabela& indice) {
    if (Iguais(indice.Nome, "primary")) return {"primary key (?)", Identificadores(indice.Colunas)};
    return {"index ? (?)", Identificador(indice.Nome), Identificadores(indice.Colunas)};
}

/// For an "alter table": the index is made, in the place of one that has fewer columns.
TSql FazIndice(const TIndiceTabela& indice) {
    if (Iguais(indice.Nome, "primary")) return {"add ?", IndiceSql(indice)};
    return {"drop index if exists ?, add ?", Identificador(indice.Nome), IndiceSql(indice)};
}

/// Whether the table lacks the index, or has it as it was before its last columns were declared.
bool FaltaIndice(const QMap<QString, QStringList>& existentes, const TIndiceTabela& indice) {
    const QStringList colunas = existentes.value(indice.Nome.toLower());
    return colunas.size() < indice.Colunas.size() &&
           std::equal(colunas.begin(), colunas.end(), indice.Colunas.begin(), Iguais);
}

void ExigeForaDeTransacao(const QString& tabela) {
    // The server would commit the transaction.
    if (TTransacao::AlgumaAberta()) throw Erro("O arquivo " + tabela + " não pode ser alterado durante uma gravação.");
}

/// One run of a declaration on one connection.
class TDeclarador {
public:
    TDeclarador(TConexao& conexao, const TDefinicaoTabela& tabela, const std::function<void(const TMensagem&)>& avisa)
        : conexao_(conexao),
          tabela_(tabela),
          avisa_(avisa ? avisa : Mensagem),
          nome_(tabela.Nome.toLower()),
          colunas_(ColunasDe(tabela)) {}

    TDeclaracao Executa() {
        for (int tentativa = 1; GaranteConexao(conexao_, "CriaArquivoSql=1"); ++tentativa) {
            try {
                resultado_ = {};
                const std::vector<TColunaDaTabela> existentes = ColunasDaTabela(conexao_, nome_);
                existentes.empty() ? Cria() : Altera(existentes);
                return resultado_;
            } catch (const TErroSql& erro) {
                // Another workstation got there first, or the link dropped: what is left to do is worked out again.
                const bool refaz = erro.Falha() == TFalhaSql::JaExiste || erro.Falha() == TFalhaSql::Conexao;
                if (refaz && tentativa < 3) continue;
                DiscoCheio(erro)    ? RelataDiscoCheio(erro)
                : resultado_.Criada ? RelataCriacao(erro)
                                    : RelataAlteracao(erro);
                break;
            }
        }
        if (!Variaveis.ArquivoNaoCriado.contains(nome_)) Variaveis.ArquivoNaoCriado << nome_;
        return {.Ok = false};
    }

private:
    void Cria() {
        resultado_.Criada = true;
        std::vector<TSql> itens;
        for (const TColuna& coluna : colunas_) itens.push_back(coluna.Sql());
        const TSql motor = Identificador(tabela_.MyIsam ? "MyISAM" : Variaveis.MotorTabela);
        const auto comando = [&](const std::vector<TSql>& lista) {
            return TSql{"create table ? (?) engine=? default charset=latin1 collate=latin1_swedish_ci",
                        Identificador(nome_), lista, motor};
        };
        Envia(comando, itens, IndiceSql, tabela_.Indices);
    }

    void Altera(const std::vector<TColunaDaTabela>& existentes) {
        if (MudaDeTexto(existentes)) ConverteTextos();
        std::vector<TSql> itens;
        for (const TColuna& coluna : colunas_) {
            const auto existente = std::ranges::find_if(
                existentes, [&](const TColunaDaTabela& outra) { return Iguais(outra.Nome, coluna.Nome); });
            if (existente == existentes.end()) {
                itens.push_back({"add ?", coluna.Sql()});
                resultado_.ColunasNovas << coluna.Nome;
            } else if (coluna.Difere(*existente) && !Cortaria(coluna, *existente)) {
                itens.push_back({"modify ?", coluna.Sql()});
            }
        }
        const auto comando = [&](const std::vector<TSql>& lista) {
            return TSql{"alter table ? ?", Identificador(nome_), lista};
        };
        const std::vector<TIndiceTabela> indices = IndicesAusentes();
        if (PerdeOMyIsam()) {
            try {
                std::vector<TSql> tudo = itens;
                tudo.push_back({"engine=?", Identificador(Variaveis.MotorTabela)});
                return Envia(comando, tudo, FazIndice, indices);
            } catch (const TErroSql& erro) {
                // What passes is tried again by the next start.
                if (erro.Falha() == TFalhaSql::Conexao || erro.Falha() == TFalhaSql::Bloqueio || DiscoCheio(erro))
                    throw;
                ExigeEspacoParaMyIsam();
                // As with rows that are too wide for it. The table serves as it is.
                GravaLog("Erro Estrutura", nome_ + " continua em MyISAM: " + erro.Retorno());
            }
        }
        Envia(comando, itens, FazIndice, indices);
    }

    /// Money must not be left half changed by a command that fails.
    bool PerdeOMyIsam() const {
        if (tabela_.MyIsam || tabela_.DeTrabalho || Iguais(Variaveis.MotorTabela, "MyISAM")) return false;
        return !conexao_
                    .Consulta({"select 1 from information_schema.tables where table_schema=database() and table_name=? "
                               "and engine='MyISAM'",
                               nome_})
                    .Vazio();
    }

    /// MyISAM never fails for lack of room for the altered copy: it waits for some, without a word.
    void ExigeEspacoParaMyIsam() const {
        if (!conexao_.Parametros.Host.isEmpty()) return;  // that disk is out of sight
        const TResultado tabela =
            conexao_.Consulta({"select @@datadir, 2*(data_length+index_length) from information_schema.tables where "
                               "table_schema=database() and table_name=?",
                               nome_});
        if (tabela.Vazio() || QStorageInfo(tabela[0][0].Texto()).bytesAvailable() >= tabela[0][1].Inteiro()) return;
        throw TErroSql(ER_DISK_FULL, "Não há espaço livre no disco para alterar a tabela " + nome_ + '.');
    }

    /// A table from a server with other defaults: its texts cannot be compared with those of the program's own tables.
    /// One that holds what latin1 does not know stays as it is.
    bool MudaDeTexto(const std::vector<TColunaDaTabela>& existentes) const {
        const QString ordem = conexao_
                                  .Valor({"select table_collation from information_schema.tables where "
                                          "table_schema=database() and table_name=?",
                                          nome_})
                                  .Texto();
        if (ordem == "latin1_swedish_ci") return false;
        if (ordem.startsWith("latin1_")) return true;
        TSql perda;
        for (const TColunaDaTabela& coluna : existentes) {
            if (!TextoCurto(coluna.Tipo) && !coluna.Tipo.endsWith("text")) continue;
            const TSql texto = Identificador(coluna.Nome);
            perda.Ou({"binary convert(? using utf8mb4)<>binary convert(convert(? using latin1) using utf8mb4)", texto,
                      texto});
        }
        return perda.Vazio() || !conexao_.Existe(nome_, perda);
    }

    void ConverteTextos() {
        try {
            conexao_.Executa(
                {"alter table ? convert to character set latin1 collate latin1_swedish_ci", Identificador(nome_)});
        } catch (const TErroSql& erro) {
            if (erro.Falha() == TFalhaSql::Conexao || erro.Falha() == TFalhaSql::Bloqueio || DiscoCheio(erro)) throw;
            // As with names of a unique index that now count as equal. The table serves as it is.
            GravaLog("Erro Estrutura", nome_ + " continua com os seus caracteres: " + erro.Retorno());
        }
    }

    /// Whether some stored value does not fit the declared type: it is too long, or a text that is no such number or
    /// date.
    bool Cortaria(const TColuna& coluna, const TColunaDaTabela& existente) const {
        if (TextoCurto(existente.Tipo) && !TextoCurto(coluna.Tipo) && !TextoLongo(coluna.Tipo)) {
            return conexao_.Existe(nome_, {"?<>'' and ? not regexp ?", Identificador(coluna.Nome),
                                           Identificador(coluna.Nome), coluna.FormaEmTexto()});
        }
        const qint64 largura = coluna.Tamanho.toLongLong();
        if (!TextoCurto(coluna.Tipo) || (TextoCurto(existente.Tipo) && existente.Tamanho <= largura)) return false;
        return conexao_.Existe(nome_, {"char_length(?)>?", Identificador(coluna.Nome), largura});
    }

    std::vector<TIndiceTabela> IndicesAusentes() const {
        std::vector<TIndiceTabela> indices = tabela_.Indices;
        if (indices.empty()) return {};
        const auto existentes = IndicesDaTabela(conexao_, nome_);
        std::erase_if(indices, [&](const TIndiceTabela& indice) { return !FaltaIndice(existentes, indice); });
        return indices;
    }

    /// Columns and indexes go in one statement; when that fails they go apart, so that a bad index costs only itself.
    void Envia(const std::function<TSql(const std::vector<TSql>&)>& comando, const std::vector<TSql>& colunas,
               TSql (*indiceSql)(const TIndiceTabela&), const std::vector<TIndiceTabela>& indices) {
        if (!indices.empty()) {
            std::vector<TSql> tudo = colunas;
            for (const TIndiceTabela& indice : indices) tudo.push_back(indiceSql(indice));
            try {
                conexao_.Executa(comando(tudo));
                return;
            } catch (const TErroSql& erro) {
                if (erro.Falha() == TFalhaSql::Conexao) throw;
            }
        }
        if (!colunas.empty()) conexao_.Executa(comando(colunas));
        for (const TIndiceTabela& indice : indices) Indexa(conexao_, nome_, indice);
    }

    /// Every table of a pass finds the disk full, and the user needs to hear of it once.
    void RelataDiscoCheio(const TErroSql& erro) const {
        static QDeadlineTimer calado(0);
        RegistraFalhaSql(erro, conexao_);
        if (calado.hasExpired()) {
            // A workstation's own tables are on its own disk.
            const QString disco = conexao_.Parametros.Host.isEmpty() ? "deste computador" : "do servidor de dados";
            avisa_({.Texto = "O disco " + disco + " está cheio, e a tabela " + nome_ +
                             " não foi preparada. Libere espaço e abra o programa outra vez."});
        }
        calado.setRemainingTime(60'000);
    }

    void RelataCriacao(const TErroSql& erro) const {
        const TParametrosConexao& onde = conexao_.Parametros;
        const bool comChave = !colunas_.empty() && colunas_.front().Chave();
        const QString inicio = comChave ? "1 - Não foi possível criar " : "2. Não foi Possível Criar ";
        avisa_({.Texto = inicio + (onde.Host.isEmpty() ? PastaPrograma() : onde.Host) + "/mysql/data/" + onde.Banco +
                         '/' + nome_ + " \n" + erro.Retorno() + "\n. Verifique.",
                .Tempo = 5});
    }

    void RelataAlteracao(const TErroSql& erro) const {
        const QString falha = " - Não foi Possível Alterar a Estrutura do arquivo " + nome_ + " \n" + erro.Retorno();
        if (resultado_.ColunasNovas.contains("recno")) {
            avisa_({.Texto = "1" + falha + "\nVerifique.", .Registrar = true});
            avisa_({.Texto = "1 -" + erro.Comando() + '\n', .Registrar = true});
        } else {
            avisa_({.Texto = "2" + falha + "\n comando Sql:" + erro.Comando() + "\n Verifique.", .Registrar = true});
        }
    }

    TConexao& conexao_;
    const TDefinicaoTabela& tabela_;
    const std::function<void(const TMensagem&)> avisa_;
    const QString nome_;
    const std::vector<TColuna> colunas_;
    TDeclaracao resultado_;
};

}  // namespace

TDeclaracao CriaArquivoSql(TConexao& conexao, const TDefinicaoTabela& tabela,
                           const std::function<void(const TMensagem&)>& avisa) {
    ExigeForaDeTransacao(tabela.Nome);
    return TDeclarador(conexao, tabela, avisa).Executa();
}

TDeclaracao CriaArquivoSql(TLocalTabela local, const TDefinicaoTabela& tabela) {
    return CriaArquivoSql(TcDb->Conexao(local), tabela);
}

void Indexa(TConexao& conexao, const QString& tabela, const TIndiceTabela& indice) {
    ExigeForaDeTransacao(tabela);
    if (!RetomaConexao(conexao, "Indexa")) return;
    try {
        if (!FaltaIndice(IndicesDaTabela(conexao, tabela), indice)) return;
        conexao.Executa({"alter table ? ?", Identificador(tabela), FazIndice(indice)});
    } catch (const TErroSql&) {
        // The table works without it, only slower.
    }
}

}  // namespace torvic
