#pragma once

#include <QString>
#include <QStringList>

#include <optional>
#include <vector>

/// What the catalogue says about one table, as plain data. The files are described in docs/tables.md.
namespace torvic {

/// "cliente.fantasia".
struct TColunaAlheia {
    QString Tabela;
    QString Coluna;
};

/// A column of another table that must equal a column of the row.
struct TParColunas {
    QString Alheia;
    QString Propria;
};

enum class TTipoTeste {
    Sempre,
    Branco,
    Preenchido,
    Contem,
    ForaDe,
    Entre,
    Igual,
    DentroDe,
    Numero,
    Repetido,
    Ausente,
    Usado,
    EmTitulo,
    Encontra,
    Mudou,
    Digitado,
    Incluindo,
    Interruptor,
    Direito,
};

struct TTesteRegra {
    TTipoTeste Tipo = TTipoTeste::Sempre;
    bool Negado = false;
    /// A column, or "$" and a variable. Empty for the tests that need none.
    QString Sujeito;
    QString Argumento;
    /// For `Numero`: "<", "<=", "=" or ">".
    QString Operador;
    TColunaAlheia Alvo;
    std::vector<TParColunas> Com;
    /// The columns of the row found that make up "{?}".
    QStringList Lendo;
};

/// All must hold.
using TCondicoesRegra = std::vector<TTesteRegra>;

enum class TMomentoRegra {
    Abrir,
    Incluir,
    Editar,
    Mudar,
    Clique,
    DuploClique,
    Consultar,
    Gravar,
    /// Inside the transaction that wrote the row.
    Escrever,
    Gravado,
    /// Before the user is asked whether to delete.
    Confirmar,
    Excluir,
    /// Inside the transaction that deleted the row.
    Excluido,
    Importar,
    Imprimir,
};

enum class TAcaoRegra {
    Recusa,
    // These give the column a value.
    Texto,
    Consulta,
    Proximo,
    Livre,
    Capitaliza,
    Maiusculas,
    Apara,
    Inteiro,
    Digitos,
    Zeros,
    // These leave the row alone.
    Lembra,
    Executa,
    Registra,
    Gancho,
};

/// How a refusal is put to the user.
struct TFormaRecusa {
    QString Titulo = "Atenção";
    /// The message is shown and the work goes on.
    bool SoAviso = false;
    bool Amarelo = false;
    /// The focus goes to the detail grid.
    bool NoDetalhe = false;
};

struct TPassoRegra {
    TMomentoRegra Momento = TMomentoRegra::Gravar;
    /// The column whose change, click or lookup runs the step; "*" is any.
    QString Gatilho;
    TAcaoRegra Acao = TAcaoRegra::Recusa;
    QString Coluna;
    /// The message, value, statement or log detail.
    QString Texto;
    /// The variable to keep, the operation to log or the hook to call.
    QString Nome;
    TTesteRegra Teste;
    TFormaRecusa Forma;
    /// The column that a refusal selects; empty leaves the selection where it is.
    QString Onde;
    /// A refusal empties the column first.
    bool Limpa = false;
    TCondicoesRegra Condicoes;
};

/// What becomes of a typed text.
enum class TDigitacao {
    Livre,
    Maiusculas,
    PriMaiuscula,
    FirstUpper,
    SemApostrofo,
    ForcaDecimal,
    DataValida,
    DataHoraValida,
    UseF3,
    ExigePickup,
    BrancoNao,
    ReadOnly,
    BombanomeSetText,
};

struct TColunaFicha {
    QString Nome;
    QString Titulo;
    /// In characters; on the complementary page, in pixels. 0 is the natural width.
    int Largura = 0;
    bool Oculta = false;
    bool SomenteLeitura = false;
    /// None leaves it to the kind of the field.
    Qt::Alignment Alinhamento;
    QString Formato;
    QString Mascara;
    TDigitacao Digitacao = TDigitacao::Livre;
};

/// A column that the server works out for each row of the table, which it calls `t`.
struct TCalculoFicha {
    QString Coluna;
    QString Expressao;
    /// What a click on its title orders by; empty when it cannot be sorted by itself.
    QString Ordem;
};

/// Texts that apply to a column, or the column's name alone, under conditions.
struct TListaFicha {
    QString Coluna;
    QStringList Itens;
    TCondicoesRegra Condicoes;
};

struct TDestinoRenome {
    QString Aviso;
    TColunaAlheia Alvo;
    QString Condicao;
    /// As in `TReferencia`.
    QString Empresa = "empresa";
    std::optional<QString> Comuns{};
};

/// The columns of other tables that hold this table's name, and follow it when it changes.
struct TRenomeFicha {
    QString Coluna;
    bool PorEmpresa = false;
    /// It names a referrer, whose commissions are titles under that name.
    bool Comissoes = false;
    std::vector<TDestinoRenome> Destinos;
};

struct TBuscaFicha {
    /// The columns or filter fields on which F3 opens it; "*" is any.
    QStringList Colunas;
    QString Titulo;
    int Largura = 0;
    QString Tabela;
    std::vector<std::pair<QString, int>> Exibidas;
    QString Retorno;
    /// Empty for the column itself.
    QString Destino;
    QString Condicao;
    QString Editor;
    QString DireitoEditor;
    /// After a choice the grid moves to the next column.
    bool Avanca = false;
    TCondicoesRegra Condicoes;
};

enum class TTipoPergunta { Prefixo, Contem, Igual, Texto, Dia, Desde, Ate, Marca, Opcao, Desativada };

/// One field of a filter.
struct TPerguntaFiltro {
    QString Nome;
    QString Rotulo;
    TTipoPergunta Tipo = TTipoPergunta::Prefixo;
    /// The columns to compare, or the whole condition.
    QString Alvo;
    /// The condition of a box that is not ticked.
    QString Senao;
    QString Padrao;
    /// Counts only while that other field is empty.
    QString Exceto;
    QString Ordem;
    /// What a message calls a wrong date.
    QString Chamada;
    QString Descricao;
    /// A variable that the listings may read, and the value that it takes when the field is filled in.
    QString Variavel;
    QString ValorDaVariavel;
    bool ComHora = false;
    TColunaAlheia Sugestoes;
    /// The text must be there, or else `Desconhecido` is said.
    TColunaAlheia Conhecido;
    QString Desconhecido;
    /// A list, filled by that statement from the text of the field `ListaDe`.
    QString Lista;
    QString ListaDe;

    bool EhData() const {
        return Tipo == TTipoPergunta::Dia || Tipo == TTipoPergunta::Desde || Tipo == TTipoPergunta::Ate;
    }
};

struct TFiltroFicha {
    QString Aba;
    /// Precedes the row count in the window's caption.
    QString Titulo;
    QString Ordem;
    bool MantemCaixa = false;
    /// Typing in one field clears the others.
    bool Exclusivo = false;
    /// With nothing filled in, the rows stay as they are.
    bool Obrigatorio = false;
    std::vector<TPerguntaFiltro> Perguntas;
};

/// A side page on one column.
struct TPaginaFicha {
    QString Coluna;
    /// Empty for the column's caption.
    QString Titulo;
    /// The column holds text with fonts, styles and pictures.
    bool Formatada = false;
    /// The page on show when the editor opens.
    bool Ativa = false;
};

struct TImagemFicha {
    TPaginaFicha Pagina;
    /// The column holds the path of a file rather than the picture.
    bool EmArquivo = false;
    /// The most pixels that a side may have or, when `Exata`, must have.
    int Lado = 400;
    bool Exata = false;
};

struct TColunaImpressa {
    /// A field or a formula. Empty when there is a `Texto`.
    QString Campo;
    /// With formulas in brackets; only where several rows share a line.
    QString Texto;
    /// Empty for the field's caption.
    QString Titulo;
    /// In screen pixels.
    int Largura = 0;
    Qt::Alignment Alinhamento;
    bool Moeda = false;
    /// 0 for the listing's font size.
    int Pontos = 0;
};

struct TTextoCondicional {
    QString Texto;
    TCondicoesRegra Condicoes;
};

/// One way of printing a table.
struct TListagemFicha {
    enum class TForma { Retrato, Paisagem, Modelo, PapelTimbrado };

    /// The kinds of listing that print it. The empty one is that of an entry which offers no choice.
    QStringList Tipos;
    TForma Forma = TForma::Retrato;
    QString Modelo;
    /// What is printed in place of the grid's rows. A template may have several.
    QStringList Consultas;
    /// Said when a template has no rows.
    QString SemLinhas;
    /// How many rows stand side by side on a line.
    int PorLinha = 1;
    int Pontos = 8;
    /// The grid stays on its row, instead of going to the first.
    bool Permanece = false;

    // Of each, the first whose conditions hold replaces the usual text. A footer is a statement that gives the text.
    std::vector<TTextoCondicional> Titulos, Subtitulos, Notas, Rodapes;

    std::vector<TColunaImpressa> Colunas;
    /// The field printed under each row.
    std::optional<TPaginaFicha> Memo;
    QString Imagem;
    QStringList Somas;
    /// A closing line, with formulas in brackets.
    QString Total;
};

enum class TPintorTabela {
    DrawBasico,
    DrawConta,
    DrawSaldo,
    DrawModulo,
    DrawSysInt,
    DrawPerfilBbancoStr,
    DrawSindicato
};

struct TFichaTabela {
    enum class TOrdemColunas { DaTabela, ListadasPrimeiro, SoListadas };

    QString Nome;
    /// The table in the database.
    QString Tabela;
    QString Condicao;
    QString Ordem;
    /// A click on a title sorts it when it is a detail.
    bool Ordenavel = false;
    /// The grid shows one row for each value of these columns.
    QString Grupo;
    bool ExcluiGrupo = false;

    TOrdemColunas OrdemColunas = TOrdemColunas::DaTabela;
    std::vector<TColunaFicha> Colunas;
    std::vector<TCalculoFicha> Calculos;
    std::vector<TListaFicha> Opcoes;
    std::vector<TListaFicha> Reveladas;
    std::vector<TListaFicha> Travadas;
    TPintorTabela Pintor = TPintorTabela::DrawBasico;
    /// A table of fixed fields: a double click is F3, and cancelling its filter keeps the order chosen.
    bool Fixa = false;

    /// The rows of the complementary page.
    std::vector<QStringList> Complemento;
    std::vector<TPaginaFicha> Memos;
    std::optional<TImagemFicha> Imagem;
    /// The record of the detail grid, and the caption of its page.
    QString Detalhe;
    QString TituloDetalhe;

    std::vector<TPassoRegra> Passos;
    std::optional<TRenomeFicha> Renome;
    std::vector<TBuscaFicha> Buscas;
    std::optional<TFiltroFicha> Filtro;
    std::vector<TListagemFicha> Listagens;
    /// The key by which an activity of the organizer names the row.
    QString Vinculo;

    // By name in any case; null when there is none.
    const TColunaFicha* Coluna(const QString& nome) const;
    const TCalculoFicha* Calculo(const QString& nome) const;
    /// Null when that kind prints nothing.
    const TListagemFicha* Listagem(const QString& tipo) const;
};

}  // namespace torvic
