/*
 * Reads the distinct values of a column, drops blanks and repeats, and puts them into a combo or a
 * checklist. ValoresDaColuna does the reading for both; the fillers differ in how they merge with
 * what the control already holds.
 */
#include "common/tabelas/listas.h"

#include "core/conversao/textos.h"
#include "db/acesso/comandos.h"
#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/marcas.h"

namespace torvic {
namespace {

QStringList SemRepetir(const QStringList& textos) {
    QStringList unicos;
    QSet<QString> vistos;
    for (const QString& texto : textos) {
        // The first spelling wins: "Ana", "ANA" gives "Ana".
        if (vistos.contains(texto.toLower())) continue;
        vistos.insert(texto.toLower());
        unicos << texto;
    }
    return unicos;
}

}  // namespace

QStringList ValoresDaColuna(const TOrigemLista& origem) {
    const TSql campo = Identificador(origem.Campo);
    const TSelecao selecao{.Tabela = origem.Tabela.toLower(),
                           .Colunas = {"distinct ?", campo},
                           .Condicao = origem.Condicao,
                           .Ordem = origem.Decrescente ? campo + " desc" : campo};
    QStringList valores = LeSql(selecao.Sql(), origem.Conexao ? *origem.Conexao : TcDb->Rede).Textos();
    valores.removeIf([](const QString& valor) { return valor.trimmed().isEmpty(); });
    if (origem.PrimeiraMaiuscula) std::ranges::transform(valores, valores.begin(), PrimeiraMaiuscula);
    // The database's distinct goes by the column's collation, so values that differ only in case
    // may still arrive here.
    return SemRepetir(valores);
}

void PreencheCombo(QComboBox* combo, const TOrigemLista& origem) {
    QStringList itens;
    if (origem.LinhaEmBranco) itens << "";
    // The present items are gathered before the combo is cleared, and come before the new ones, so
    // their spelling prevails.
    for (int i = 0; !origem.Limpar && i < combo->count(); ++i) itens << combo->itemText(i);
    itens = SemRepetir(itens + ValoresDaColuna(origem));
    if (auto* nosso = dynamic_cast<TCombo*>(combo)) return nosso->DefineItens(itens);
    // Clearing loses the shown text, so it is taken first. In a combo that cannot be edited it
    // returns only if an item has it.
    const QString texto = combo->currentText();
    combo->clear();
    combo->addItems(itens);
    combo->setCurrentText(texto);
}

void PreencheChecklist(TListaMarcavel* lista, const TOrigemLista& origem, bool marcado) {
    if (origem.Limpar) lista->clear();
    const QStringList presentes = lista->Itens();
    for (const QString& valor : ValoresDaColuna(origem)) {
        // A value already present is not added again, but its mark is set to `marcado` all the
        // same.
        presentes.contains(valor, Qt::CaseInsensitive) ? lista->Marca(valor, marcado) : lista->Adiciona(valor, marcado);
    }
}

}  // namespace torvic
