#pragma once

#include "tables/catalogo/ficha.h"

namespace torvic {

/// What a user may do in the editor, with the letter that stands for it in the catalogue.
enum class TComandoTabela : char {
    Incluir = 'I',
    Alterar = 'A',
    Excluir = 'E',
    Imprimir = 'P',
    Filtrar = 'F',
    Clonar = 'C',
    Organizador = 'O',
    LimparImagem = 'X',
    Validar = 'V',
    Bloquear = 'B',
    Desbloquear = 'D',
    GerarNumeros = 'N',
    ImportarKit = 'K',
    AjustarPrecos = 'R',
    TrocarFigura = 'T',
    IncluirDetalhe = 'i',
    AlterarDetalhe = 'a',
    ExcluirDetalhe = 'e',
    ImportarDetalhe = 'm',
    // Allowed unless denied.
    Salvar = 'S',
    Cancelar = 'L',
    DigitarNaGrade = 'G',
};

struct TPermissaoTabela {
    TComandoTabela Comando;
    /// Any one of these rights will do. Empty when none is asked for.
    QStringList Chaves;
    bool SoSupervisor = false;
};

/// The pages on which a restaurant gives a row one of the fast-food pictures, and a picture for the tablet.
struct TPaginasFastFood {
    QString Titulo;
    /// What a question calls the row: "produto".
    QString Objeto;
};

/// One way into the editor: a table with a caption, a selection, rights and side pages.
struct TEntradaTabela {
    enum class TModo { DoChamador, Modal, NaoModal };
    enum class TMaximizada { Nunca, SeNaoModal, Sempre };

    /// "EditarConta".
    QString Metodo;
    /// Among the entries of one method, the argument that chooses this one; empty for any other.
    QString Variante;
    /// Empty for an entry that opens nothing.
    QString Ficha;
    QString Titulo;
    /// What `AbrirTabelaPorNome` and `AbrirDocumentoVinculado` know it by.
    QStringList Nomes;
    QString Documento;

    QString Condicao;
    QString Ordem;
    int Limite = 0;
    /// The order of filtered rows until a title is clicked; empty for the first column.
    QString Reordem;
    /// The filter field that receives the caller's argument.
    QString PerguntaDoArgumento;

    std::vector<TPermissaoTabela> Permissoes;
    /// Letters.
    QString Negados;

    TModo Modo = TModo::DoChamador;
    TMaximizada Maximizada = TMaximizada::Nunca;
    bool PaginasADireita = false;
    /// The side pages' share of the window, in per cent; 0 leaves it to their contents.
    int TamanhoPaginas = 0;
    std::vector<TPaginaFicha> Memos;
    std::optional<TPaginasFastFood> FastFood;
    /// The place, among the table's fields, of the one whose title starts highlighted.
    int ColunaDestaque = 0;
    QStringList Listagens;

    /// Whether the entry has that command at all, and whether the logged-in user may use it.
    bool Oferece(TComandoTabela comando) const;
    bool Permite(TComandoTabela comando) const;
};

}  // namespace torvic
