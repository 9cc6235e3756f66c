/*
 * Reads the rules of a table into a flat list of steps. LeRegras takes the moment and trigger from
 * the block's header, and LePassos turns each following line into one step or several, which are
 * appended in the order of the text. LeTeste serves both the test of a "refuse" line and the
 * conditions after "if". The functions move along the same TPalavras, so the order of their calls
 * is the grammar of the line.
 */
#include "tables/catalogo/leitura.h"

namespace torvic {
namespace {

/// Reads the tests that are about no column. False, with nothing taken, when another comes next.
bool LeTesteSemSujeito(TPalavras& linha, TTesteRegra& teste) {
    using enum TTipoTeste;
    const auto tipo = linha.Aceita<TTipoTeste>({{"inserting", Incluindo}, {"switch", Interruptor}, {"right", Direito}});
    if (!tipo) return false;
    teste.Tipo = *tipo;
    // "inserting" stands alone, while "switch" and "right" are followed by the word that says
    // which one is meant.
    if (*tipo != Incluindo) teste.Argumento = linha.Palavra();
    return true;
}

// Takes an optional "not", one test and then the optional "with" and "reading", in that order. It
// leaves Sujeito to the caller: LeCondicoes sets it beforehand, LePassos afterwards for each
// column.
void LeTeste(TPalavras& linha, TTesteRegra& teste) {
    using enum TTipoTeste;
    teste.Negado = linha.Aceita("not");
    if (const auto simples = linha.Aceita<TTipoTeste>({{"always", Sempre},
                                                       {"blank", Branco},
                                                       {"filled", Preenchido},
                                                       {"changed", Mudou},
                                                       {"typed", Digitado},
                                                       {"repeated", Repetido}})) {
        teste.Tipo = *simples;
    } else if (const auto comTexto = linha.Aceita<TTipoTeste>({{"holds", Contem},
                                                               {"outside", ForaDe},
                                                               {"is", Igual},
                                                               {"within", DentroDe},
                                                               {"finds", Encontra}})) {
        teste.Tipo = *comTexto;
        teste.Argumento = linha.Texto();
    } else if (const auto comAlvo = linha.Aceita<TTipoTeste>({{"missing", Ausente}, {"used", Usado}})) {
        teste.Tipo = *comAlvo;
        teste.Alvo = LeColunaAlheia(linha);
    } else if (linha.Aceita("apostrophe")) {
        // Gives the same test as "holds" followed by a text with one apostrophe.
        teste.Tipo = Contem;
        teste.Argumento = "'";
    } else if (linha.Aceita("among")) {
        teste.Tipo = Entre;
        teste.Argumento = linha.Palavra();
    } else if (linha.Aceita("titled")) {
        teste.Tipo = EmTitulo;
        // The line names only the column, since the table is fixed here.
        teste.Alvo = {"recpag", linha.Palavra()};
        if (linha.Aceita("types")) teste.Argumento = linha.Palavra();
    } else {
        // What is none of the words above has to be a comparison: "<= 10" gives the operator "<="
        // and the argument "10", kept as text like the other arguments.
        teste.Tipo = Numero;
        teste.Operador = linha.Escolha<const char*>({{"<", "<"}, {"<=", "<="}, {"=", "="}, {">", ">"}});
        teste.Argumento = QString::number(linha.Numero());
    }
    if (linha.Aceita("with")) teste.Com = LePares(linha);
    if (linha.Aceita("reading")) teste.Lendo = linha.Lista();
}

/// Reads the words after a refusal's message. False when the selection is to stay where it is.
bool LeForma(TPalavras& linha, TPassoRegra& passo) {
    bool seleciona = true;
    // The words may come in any order. "if" is only looked at, not taken, because LeCondicoes has
    // to find it. The words without an argument set the flag whose address stands beside them.
    while (!linha.Acabou() && !linha.Vem("if")) {
        if (linha.Aceita("here")) {
            seleciona = false;
        } else if (linha.Aceita("select")) {
            passo.Onde = linha.Palavra();
            // Without this LePassos would write the refused column over the place just read.
            seleciona = false;
        } else if (linha.Aceita("title")) {
            passo.Forma.Titulo = linha.Texto();
        } else {
            *linha.Escolha<bool*>({{"warn", &passo.Forma.SoAviso},
                                   {"yellow", &passo.Forma.Amarelo},
                                   {"detail", &passo.Forma.NoDetalhe},
                                   {"clear", &passo.Limpa}}) = true;
        }
    }
    return seleciona;
}

void LeValor(TPalavras& linha, TPassoRegra& passo) {
    using enum TAcaoRegra;
    // A text straight after the columns is itself the value; otherwise a word must name the
    // action.
    passo.Acao = linha.VemTexto() ? Texto
                                  : linha.Escolha<TAcaoRegra>({{"query", Consulta},
                                                               {"next", Proximo},
                                                               {"free", Livre},
                                                               {"capitalised", Capitaliza},
                                                               {"upper", Maiusculas},
                                                               {"trimmed", Apara},
                                                               {"integer", Inteiro},
                                                               {"digits", Digitos},
                                                               {"zeros", Zeros}});
    if (passo.Acao == Texto || passo.Acao == Consulta) passo.Texto = linha.Texto();
    // The count travels in Texto: "zeros 5" leaves "5" there. The actions not named in these two
    // tests take nothing more from the line.
    if (passo.Acao == Zeros) passo.Texto = QString::number(linha.Numero());
}

/// One step for each column that the line names.
std::vector<TPassoRegra> LePassos(TPalavras& linha) {
    // Holds what the steps of this line have in common; the loop at the end copies it for each
    // column.
    TPassoRegra modelo;
    // One null column, so that "hook", "run" and "log", which name none, still give one step.
    QStringList colunas{QString()};
    bool seleciona = false;
    // A refusal leaves Acao at its default. The test comes before the message, and the words on
    // its form after it.
    if (linha.Aceita("refuse")) {
        colunas = linha.Lista();
        LeTeste(linha, modelo.Teste);
        modelo.Texto = linha.Texto();
        seleciona = LeForma(linha, modelo);
    } else if (linha.Aceita("set")) {
        colunas = linha.Lista();
        LeValor(linha, modelo);
    } else if (linha.Aceita("keep")) {
        modelo.Acao = TAcaoRegra::Lembra;
        modelo.Nome = linha.Palavra();
        // Here the variable comes first and then a single column, not a list.
        colunas = QStringList{linha.Palavra()};
    } else if (linha.Aceita("hook")) {
        modelo.Acao = TAcaoRegra::Gancho;
        modelo.Nome = linha.Palavra();
    } else {
        modelo.Acao = linha.Escolha<TAcaoRegra>({{"run", TAcaoRegra::Executa}, {"log", TAcaoRegra::Registra}});
        // "log" has two texts, the first going to Nome, while "run" has just the one.
        if (modelo.Acao == TAcaoRegra::Registra) modelo.Nome = linha.Texto();
        modelo.Texto = linha.Texto();
    }
    // Conditions end every kind of line, so they are read once here, and whatever is left after
    // them is an error.
    modelo.Condicoes = LeCondicoes(linha);
    linha.ExigeFim();

    std::vector<TPassoRegra> passos;
    for (const QString& coluna : colunas) {
        TPassoRegra& passo = passos.emplace_back(modelo);
        // The column is both what the step acts on and what its test looks at: refusing two
        // columns when blank gives two steps that differ only in this and, unless the line says
        // otherwise, in Onde.
        passo.Coluna = passo.Teste.Sujeito = coluna;
        if (seleciona) passo.Onde = coluna;
    }
    return passos;
}

}  // namespace

// "a=b" gives the pair a and b. A name without "=" is paired with itself, because both sections
// then return the whole of it.
std::vector<TParColunas> LePares(TPalavras& linha) {
    std::vector<TParColunas> pares;
    for (const QString& par : linha.Lista()) pares.push_back({par.section('=', 0, 0), par.section('=', -1)});
    return pares;
}

// Each condition has its own "if"; a line without any gives an empty list.
TCondicoesRegra LeCondicoes(TPalavras& linha) {
    TCondicoesRegra condicoes;
    while (linha.Aceita("if")) {
        TTesteRegra& teste = condicoes.emplace_back();
        // This "not" belongs to the tests without a column, as in "if not inserting". With a
        // column it follows the name, as in "if codigo not blank".
        teste.Negado = linha.Aceita("not");
        if (LeTesteSemSujeito(linha, teste)) continue;
        // LeTeste sets Negado afresh, so a "not" accepted here would be lost without notice.
        if (teste.Negado) linha.Falha("not vem depois da coluna");
        teste.Sujeito = linha.Palavra();
        LeTeste(linha, teste);
    }
    return condicoes;
}

// Adds to the steps already in `passos`, so several blocks can build up one list.
void LeRegras(TBlocoFicha bloco, std::vector<TPassoRegra>& passos) {
    using enum TMomentoRegra;
    const TMomentoRegra momento = bloco[0].Escolha<TMomentoRegra>({{"open", Abrir},
                                                                   {"insert", Incluir},
                                                                   {"edit", Editar},
                                                                   {"change", Mudar},
                                                                   {"click", Clique},
                                                                   {"doubleclick", DuploClique},
                                                                   {"lookup", Consultar},
                                                                   {"save", Gravar},
                                                                   {"write", Escrever},
                                                                   {"saved", Gravado},
                                                                   {"confirm", Confirmar},
                                                                   {"delete", Excluir},
                                                                   {"deleted", Excluido},
                                                                   {"import", Importar},
                                                                   {"print", Imprimir}});
    // These four moments need one more word in the header, saying what sets them off; the others
    // leave the trigger null.
    const bool temGatilho = momento == Mudar || momento == Clique || momento == DuploClique || momento == Consultar;
    const QString gatilho = temGatilho ? bloco[0].Palavra() : QString();
    for (TPalavras& linha : bloco.subspan(1)) {
        for (TPassoRegra& passo : LePassos(linha)) {
            passo.Momento = momento;
            passo.Gatilho = gatilho;
            passos.push_back(std::move(passo));
        }
    }
}

}  // namespace torvic
