#pragma once

#include <QHash>
#include <QSet>
#include <QSize>
#include <QStringList>

#include <optional>
#include <vector>

#include "common/dialogs/f3.h"

/// What the settings form shows, as read from `config/global/resources/`. The syntax is in docs/settings.md.
namespace torvic {

/// The values of one column of another table.
struct TFonteAjuste {
    QString Tabela;
    QString Coluna;
    TSql Condicao;
};

struct TArvoreAjuste {
    /// This workstation's switches rather than the firm's.
    bool Local = false;
    /// Opens with its groups closed, unless something is being searched for.
    bool Recolhida = false;
    TSql Condicao;
};

/// One thing on a page.
struct TPecaAjuste {
    enum class TTipo { Edit, Combo, Memo, Radio, Imagem, Botao, Nota, Arvore, Painel, Grupo, Aba };
    static constexpr int LinhaInteira = 4;

    TTipo Tipo{};
    /// The control's object name, which is also its help topic.
    QString Nome;
    QString Rotulo;
    QString Dica;
    /// Empty for what edits no column.
    QString Tabela;
    QString Coluna;
    /// In quarters of the row. With 0 it stands alone and may take the spare height.
    int Largura = 0;
    int Linhas = 0;
    bool SomenteLeitura = false;
    bool Dinheiro = false;
    /// A number must lie between 0 and this.
    std::optional<int> Maximo;

    QStringList Itens;
    QStringList Valores;
    bool Editavel = false;
    bool Impressoras = false;
    /// What a combo lists after its items; what a typed value must be among; what drops down on entering.
    std::optional<TFonteAjuste> Lista, Confere, Sugere;
    std::optional<TAjudaF3> Consulta;
    /// The object name and the hint of the caption that opens `Consulta`.
    QString Gatilho, DicaDoGatilho;

    TArvoreAjuste Arvore;
    /// The largest picture taken.
    QSize Limite;
    QString Icone;
    /// The hook that makes a panel or gives a control its rule, and what a panel is told.
    QString Gancho, Argumento;
    std::vector<TPecaAjuste> Filhas;
};

struct TPaginaAjuste {
    QString Titulo;
    std::vector<TPecaAjuste> Pecas;
    /// Those that its `table` lines name.
    QSet<QString> Tabelas;
};

/// An entry of the navigation list. Its pages stand side by side, as tabs.
struct TNoAjuste {
    QString Titulo;
    QString Icone;
    QStringList Paginas;
};

struct TCatalogoAjustes {
    std::vector<TNoAjuste> Nos;
    QHash<QString, TPaginaAjuste> Paginas;
    QHash<QString, QStringList> Escolhas;
};

/// Read at the first call. A mistake throws `TErro` with file and line.
const TCatalogoAjustes& CatalogoAjustes();

}  // namespace torvic
