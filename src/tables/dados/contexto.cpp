/*
 * Gives values to the names in the catalogue's texts, and makes texts and statements out of them.
 * Substitui finds each "{name}" and asks a callback what to put there: Texto puts the value
 * itself, while Sql puts a "?" and collects the value beside it. Ordinary names go through Valor,
 * which tries the caller's arguments, then the program's variables, then the columns of a row.
 * What LembraValor stores is shared by all contexts and lasts until the program ends.
 */
#include "tables/dados/contexto.h"

#include <QRegularExpression>

#include "common/chaves/interruptores.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "db/schema/catalogo.h"
#include "db/schema/por_empresa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

QHash<QString, QString> lembrados;

/// This workstation's own card networks, separated by ";".
QString RedesDeCartao() {
    // Blanks after a separator go, and so does one separator at the end: "a; b;" becomes "A;B".
    const TSql sql{"select redescartoestef from ?", Identificador(Variaveis.NomeConfigGrl())};
    QString redes =
        LeSql(sql, TcDb->Local).Valor().Texto().toUpper().trimmed().replace(QRegularExpression(";\\s+"), ";");
    if (redes.endsWith(';')) redes.chop(1);
    return redes;
}

/// The kinds of stock item that a kit may hold, separated by ","; none means all.
QString TiposDoKit() {
    QStringList tipos;
    if (ConfigAtiva("kitexibirservico")) tipos << "Serviço";
    if (ConfigAtiva("kitexibirproduto")) tipos << "produto";
    if (ConfigAtiva("kitexibirmatprima")) tipos << "matéria prima";
    if (ConfigAtiva("kitexibirlocacao")) tipos << "locação";
    return tipos.join(',');
}

QString Variavel(const QString& nome) {
    // The table is built once but holds addresses, so each call reads the variable's present
    // value.
    static const QHash<QString, const QString*> guardadas{{"Usuario", &Variaveis.UsuarioAtivo},
                                                          {"IdUsuario", &Variaveis.IdUsuario},
                                                          {"Modulo", &TVariaveis::NomeModulo},
                                                          {"Moeda", &Variaveis.MoedaSimbolo},
                                                          {"NomeExtra1", &Configuracoes.NomeExtra1},
                                                          {"NomeExtra2", &Configuracoes.NomeExtra2},
                                                          {"NomeExtra3", &Configuracoes.NomeExtra3},
                                                          {"Preco1", &Configuracoes.NomePrecoVenda},
                                                          {"Preco2", &Configuracoes.NomePrecoPromocao},
                                                          {"Preco3", &Configuracoes.NomePrecoRevenda},
                                                          {"Preco4", &Configuracoes.NomePrecoPromocaoRevenda}};
    if (const QString* valor = guardadas.value(nome)) return *valor;
    if (nome == "Hoje") return Texto(DataServidor());
    if (nome == "Agora") return Texto(DataHoraServidor());
    if (nome == "Linha") return "\r\n";
    if (nome == "RedesCartao") return RedesDeCartao();
    if (nome == "TiposDoKit") return TiposDoKit();
    // One that nobody has set yet reads as empty instead of failing as an unknown name does.
    if (nome.startsWith("Ultim")) return lembrados.value(nome);
    throw Erro("O catálogo de tabelas não tem a variável " + nome);
}

/// `modelo` with what `troca` gives for the name in each pair of braces.
template <class TTroca>
QString Substitui(const QString& modelo, TTroca troca) {
    // Braces around anything else, such as a blank or nothing at all, stay in the text as they
    // are.
    static const QRegularExpression marcador(R"(\{([\w$.?]+)\})");
    QString texto;
    qsizetype fim = 0;
    for (const QRegularExpressionMatch& achado : marcador.globalMatch(modelo)) {
        // Positions refer to `modelo`, so braces inside a replaced value are not replaced in turn.
        texto += modelo.mid(fim, achado.capturedStart() - fim) + troca(achado.captured(1));
        fim = achado.capturedEnd();
    }
    return texto + modelo.mid(fim);
}

/// The row that a title `t` means by the name in that column: the stored ones tell or, with `editada`, what they will
/// be once this edit is saved.
TSql LinhaDoTitulo(const TDataset& linha, const QString& coluna, bool editada) {
    // With `editada`, the row being edited shows its new value and the other rows their stored
    // one, so the subquery sees the table as if the edit were already saved.
    const auto valor = [&](const char* campo) {
        const TSql guardado = Identificador(campo);
        return editada ? TSql{"if(recno=?,?,?)", linha.Recno(), linha[campo].Valor(), guardado} : guardado;
    };
    // The active flag is called "ativa" in the subquery whichever name the table uses. "t.empresa"
    // belongs to the statement around it, which must therefore have a table under the alias t.
    return {"(select c.recno from (select recno,? empresa,? ativa from ? where ?=?) c order by ? limit 1)",
            valor("empresa"),
            valor(linha.AchaCampo("ativa") ? "ativa" : "ativo"),
            Identificador(linha.Tabela()),
            Identificador(coluna),
            linha[coluna].Texto(),
            LinhasParaAEmpresa("c", "coalesce(c.ativa,'')<>'N'", "t.empresa")};
}

}  // namespace

TLugarTabela LugarDaTabela(const QString& nome) {
    const TTabelaCatalogo* tabela = Catalogo().Procura(nome);
    // A table that the catalogue does not know keeps the name given and is looked for on the
    // network connection.
    if (!tabela) return {nome, TcDb->Rede};
    return {tabela->NomeGravado(), TcDb->Conexao(tabela->Local)};
}

TValor TContextoTabela::Valor(const QString& nome) const {
    // "$Argumento" and "$Janela" must match whole; the other two are beginnings, so "$VinculoId"
    // and "$Filtro.Ativo" match as well.
    static const QRegularExpression doChamador(R"(^\$(Argumento$|Janela$|Vinculo|Filtro\.))");
    // Has to come before Variavel, which throws for these names. One that the caller did not give
    // reads as empty.
    if (nome.contains(doChamador)) return Argumentos.value(nome.mid(1));
    if (nome == "$Carregamento") return Iguais(Argumentos["VinculoCarga"], "C") ? "carregamento" : "descarregamento";
    if (nome.startsWith('$')) return Variavel(nome.mid(1));
    const TDataset* dados = nome.startsWith("main.") ? Principal : Linha;
    if (!dados) throw Erro("Não há registro de onde ler " + nome);
    // Takes what follows the last dot, so "main.descricao" and "descricao" both look for the
    // column "descricao", each in its own row.
    const TCampo& campo = dados->Campo(nome.section('.', -1));
    return campo.Tipo() == TTipoValor::Texto ? TValor(campo.Texto()) : campo.Valor();
}

// "?" is answered here, since Valor would take it for a column.
QString TContextoTabela::Texto(const QString& modelo, const QString& achado) const {
    return Substitui(modelo, [&](const QString& nome) { return nome == "?" ? achado : Valor(nome).Texto(); });
}

TSql TContextoTabela::Sql(const QString& modelo, const QString& achado) const {
    // Filled in the order in which the marks are met, which is what pairs each value with its "?".
    std::vector<TSql> valores;
    const QString texto = Substitui(modelo, [&](const QString& nome) {
        // "grid", "meant." and "saved." read Linha directly, so a context without a row cannot
        // serve them.
        if (nome == "grid")
            valores.push_back({"(?)", Linha->Selecao().Sql()});
        else if (nome == "companies")
            valores.push_back({"(?)", Variaveis.EmpresaVisivel + QStringList{""}});
        else if (nome.startsWith("meant.") || nome.startsWith("saved."))
            valores.push_back(LinhaDoTitulo(*Linha, nome.section('.', 1), nome.startsWith("saved.")));
        else
            valores.push_back({"?", nome == "?" ? TValor(achado) : Valor(nome)});
        return QString("?");
    });
    return TSql::DeTextoConfiavel(texto, valores);
}

// The name goes without "$", and has to begin with "Ultim" for Variavel to find it again.
void LembraValor(const QString& variavel, const QString& valor) {
    lembrados[variavel] = valor;
}

}  // namespace torvic
