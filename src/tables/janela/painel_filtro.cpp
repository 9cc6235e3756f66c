/*
 * Turns the questions of a table's filter into fields, and the fields' contents back into the
 * answers from which MontaFiltro makes the filter. campos_ ties each question's name to its
 * widget, and the methods find their controls there, so names must not repeat. Check boxes and
 * radio buttons are read by their state, the other fields by their text. Leaving a text field may
 * fill the lists that depend on it. Handlers refer to the questions in place, so the table and its
 * Ficha must outlive the panel.
 */
#include "tables/janela/painel_filtro.h"

#include <QRadioButton>

#include "common/dialogs/f3.h"
#include "common/tabelas/referencias.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/widgets/controles.h"
#include "tables/janela/grade_tabela.h"

namespace torvic {

// Ficha.Filtro must be set, since the title already reads it.
TPainelFiltroTabela::TPainelFiltroTabela(TForm* form, TTabela& tabela, TAcao filtrar, TAcao cancelar)
    : TPainelFlutuante(form, "Filtrar - " + tabela.Contexto().Texto(tabela.Ficha.Filtro->Aba)),
      tabela_(tabela),
      filtro_(*tabela.Ficha.Filtro) {
    TItens itens;
    TEditData* desde = nullptr;
    for (const TPerguntaFiltro& pergunta : filtro_.Perguntas) {
        QWidget* campo = campos_[pergunta.Nome] = CriaCampo(pergunta);
        // An end date is tied to a start date only when it comes directly after it. Desde, Ate
        // makes a period; with a text question in between, `desde` is null again and the two stay
        // independent. The casts count on CriaCampo having made a TEditData for both kinds.
        if (pergunta.Tipo == TTipoPergunta::Ate && desde) desde->ComecaPeriodoAte(static_cast<TEditData*>(campo));
        desde = pergunta.Tipo == TTipoPergunta::Desde ? static_cast<TEditData*>(campo) : nullptr;
        campo->setObjectName(pergunta.Nome);
        // Check boxes and radio buttons carry their own text, so they get no separate label.
        itens.push_back(qobject_cast<QAbstractButton*>(campo) ? TItem(campo) : TItem(pergunta.Rotulo, campo));
        // Clicking a label acts on its field: it opens the calendar for a date and empties a list.
        // Calendario is tested while the panel is built, so it must be set before then.
        if (auto* data = dynamic_cast<TEditData*>(campo); data && TEditData::Calendario) {
            AoClicar(RotuloDe(data), [data] { TEditData::Calendario(*data); });
        } else if (auto* lista = dynamic_cast<TCombo*>(campo)) {
            AoClicar(RotuloDe(lista), [lista] {
                lista->Limpa();
                lista->DefineItens({});
            });
        }
    }
    // Up to four fields stand in one column; from five on they are spread over three.
    Monta({Colunas(itens.size() > 4 ? 3 : 1, itens)});
    Rodape()->Adiciona("Filtrar", "filtro", std::move(filtrar), "Executar");
    Rodape()->Adiciona("Cancelar", "cancelar", std::move(cancelar), "Cancelar filtro");
    Rodape()->AdicionaSaida("Sair");
}

// The order of the tests decides the field: a date question gets a date field even if it also has
// a Lista. Padrao "S" means ticked for the first two kinds.
QWidget* TPainelFiltroTabela::CriaCampo(const TPerguntaFiltro& pergunta) {
    const bool marcado = pergunta.Padrao == "S";
    if (pergunta.Tipo == TTipoPergunta::Marca) return new TCheck(pergunta.Rotulo, marcado);
    if (pergunta.Tipo == TTipoPergunta::Opcao) {
        auto* opcao = new QRadioButton(pergunta.Rotulo);
        opcao->setChecked(marcado);
        return opcao;
    }
    if (pergunta.EhData()) return new TEditData(pergunta.ComHora ? TFormatoData::DataHora : TFormatoData::Data);
    // The list starts empty, and AoSairDe fills it when the field named in ListaDe is left.
    if (!pergunta.Lista.isEmpty()) return new TCombo;
    return CriaEdit(pergunta);
}

// Alvo may name several columns separated by commas, and only the first is looked up:
// "codigo,descricao" enables the field if `codigo` exists. `pergunta` is captured by reference, so
// callers must pass the element of filtro_.Perguntas and not a copy.
QWidget* TPainelFiltroTabela::CriaEdit(const TPerguntaFiltro& pergunta) {
    auto* edit = new TEdit({.Maiusculas = !filtro_.MantemCaixa});
    edit->DefineTexto(pergunta.Padrao);
    // A field whose column the table lacks cannot filter.
    edit->setEnabled(pergunta.Tipo == TTipoPergunta::Texto ||
                     tabela_.Dados.AchaCampo(pergunta.Alvo.section(',', 0, 0)));
    AoSair(edit, [this, &pergunta] { AoSairDe(pergunta); });
    if (const TBuscaFicha* busca = tabela_.BuscaDe(pergunta.Nome)) {
        AoF3(edit, [this, edit, busca] {
            TAjudaF3 pedido = PedidoDeBusca(*busca, tabela_.Contexto());
            // The result goes to this field, whereas the grid gives the same request a dataset
            // column.
            pedido.Controle = edit;
            AjudaF3(pedido);
        });
    }
    if (!pergunta.Sugestoes.Tabela.isEmpty()) {
        ComboF3AoEntrar(edit, TComboF3{.Tabela = pergunta.Sugestoes.Tabela, .Coluna = pergunta.Sugestoes.Coluna});
    }
    if (filtro_.Exclusivo) {
        Conecta(edit, &QLineEdit::textChanged, [this, edit] {
            // Emptying the other fields makes them report a change as well. Without this test they
            // would in turn wipe the field being typed in.
            if (edit->Vazio()) return;
            for (QWidget* outro : std::as_const(campos_)) {
                if (outro != edit) DefineTextoDoControle(outro, {});
            }
        });
    }
    return edit;
}

/// Fills the lists that depend on the field, and refuses a name that must be known and is not.
void TPainelFiltroTabela::AoSairDe(const TPerguntaFiltro& pergunta) {
    const QString texto = Resposta(pergunta);
    for (const TPerguntaFiltro& dependente : filtro_.Perguntas) {
        if (dependente.ListaDe != pergunta.Nome) continue;
        const QStringList itens =
            texto.isEmpty() ? QStringList() : LeSql(tabela_.Contexto().Sql(dependente.Lista, texto)).Textos();
        auto* lista = static_cast<TCombo*>(campos_[dependente.Nome]);
        // The blank entry lets the user choose none, yet the first real item is shown: A and B
        // give a list of blank, A, B with A selected. Without items, value(0) is empty and so is
        // the field.
        lista->DefineItens(QStringList{""} + itens);
        lista->DefineTexto(itens.value(0));
    }
    if (texto.isEmpty() || pergunta.Conhecido.Tabela.isEmpty()) return;
    if (ProcuraUso(TcDb->Rede, {pergunta.Conhecido.Tabela, pergunta.Conhecido.Coluna}, texto).Vazio()) {
        // The field is emptied before the refusal, which ends the method.
        Preenche(pergunta.Nome, {});
        Recusa(pergunta.Desconhecido, campos_[pergunta.Nome]);
    }
}

// An unticked button answers with empty text, just as a blank field does, so MontaFiltro cannot
// tell them apart.
QString TPainelFiltroTabela::Resposta(const TPerguntaFiltro& pergunta) const {
    const QWidget* campo = campos_[pergunta.Nome];
    if (const auto* marca = qobject_cast<const QAbstractButton*>(campo)) return marca->isChecked() ? "S" : "";
    return TextoDoControle(campo);
}

TFiltroMontado TPainelFiltroTabela::Filtro() const {
    TRespostasFiltro respostas;
    for (const TPerguntaFiltro& pergunta : filtro_.Perguntas) {
        QString texto = Resposta(pergunta);
        // A date field left blank may still hold its separators. Two leading characters that make
        // no number, or 00, count as no answer; "05/03/2024" gives 5 and goes on to validation.
        if (pergunta.EhData() && texto.left(2).toInt() == 0) texto.clear();
        if (pergunta.EhData() && !texto.isEmpty()) {
            const QString rotulo = pergunta.Chamada.isEmpty() ? pergunta.Rotulo : pergunta.Chamada;
            (pergunta.ComHora ? ValidaDataHora : ValidaData)(texto, rotulo, campos_[pergunta.Nome]);
        }
        // Each question gets an entry, even a blank one.
        respostas[pergunta.Nome] = texto.trimmed();
    }
    return MontaFiltro(filtro_, respostas);
}

void TPainelFiltroTabela::Preenche(const QString& pergunta, const QString& texto) {
    // For an unknown name value() gives null and adds nothing to campos_, unlike the index
    // operator.
    DefineTextoDoControle(campos_.value(pergunta), texto);
}

// Texts go back to their Padrao, which need not be empty; check boxes and radio buttons stay as
// the user left them.
void TPainelFiltroTabela::Limpa() {
    for (const TPerguntaFiltro& pergunta : filtro_.Perguntas) {
        if (!qobject_cast<QAbstractButton*>(campos_[pergunta.Nome])) Preenche(pergunta.Nome, pergunta.Padrao);
    }
}

}  // namespace torvic
