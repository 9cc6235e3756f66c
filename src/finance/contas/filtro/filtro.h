#pragma once

#include <span>

#include "common/titulos/tipo.h"
#include "platform/sql/sql.h"

namespace torvic {

/// The entries of the filter's list of special kinds. `SemAnexo` is on it for the other editions, and narrows nothing
/// here.
namespace Especial {
inline const QString Normal = "Normal", Distribuidor = "Distribuidor", Distribuido = "Distribuído",
                     SemAnexo = "Sem anexo", SemLote = "Sem Lote", ComLote = "Com Lote",
                     ConciliadoSim = "Conciliado SIM", ConciliadoNao = "Conciliado NÃO",
                     ChequeEmBranco = "Cheque em Branco", ChequePreenchido = "Cheque Preenchido",
                     PagoMenor = "Pago < Recebido";
}  // namespace Especial

/// What the filter panel holds. Dates and amounts are Brazilian text, and empty when not given.
struct TFiltroContas {
    QStringList Empresas, Formas, Contas, Especiais;
    QString InicioAtualizado, FimAtualizado, InicioPrevisto, FimPrevisto, InicioRealizado, FimRealizado, InicioEmissao,
        FimEmissao;
    QString Operador, Principal, Secundario, Lote, Cliente, Cheque, Conta, Historico, Documento, MenorValor, MaiorValor,
        Atividade, Registro, NotaFiscal, Indicacao, VendedorVenda, VendedorCliente, DocAuxiliar, OperadorVenda;
    bool ChequeBranco = false;
    /// `Cliente` must also begin the client's legal name.
    bool PorRazao = false;
    /// `Principal` is a whole name, and a blank one stands for the titles without a centre. Of its titles, those that
    /// the income statement adds.
    bool PrincipalExato = false;
    bool Primeiros50 = false;
    bool Decrescente = false;

    bool operator==(const TFiltroContas&) const = default;
};

/// What a filter is applied to.
struct TAlvoDoFiltro {
    TTipoTitulo Tipo;
    bool Historico = false;
    /// Of the title under the cursor: its prefix tells which movements the sale's operator is looked for in.
    QString DocumentoAtual;

    QString Tabela() const { return Historico ? "hstconta" : "recpag"; }
};

struct TFiltroComposto {
    /// The type, the user's reach and the filter together, with every column qualified.
    TSql Condicao;
    /// More than the three check lists narrows the titles.
    bool Ativo = false;
    QString Descricao;
    /// The legal name of the first client found, under `PorRazao`.
    QString RazaoSocial;
};

TFiltroComposto CompoeFiltro(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo, TData hoje);

class TComposicao;

/// One input of the filter: its control on the panel and its condition.
struct TEntradaDoFiltro {
    enum TGenero { Texto, Maiusculas, Lista, Data, DataHora, Valor };
    enum TUso { Igual, Prefixo, Trecho };

    QString TFiltroContas::*Membro = nullptr;
    const char* Nome = nullptr;
    const char* Rotulo = nullptr;
    TGenero Genero = Texto;
    /// "T." stands for the table of titles, "P." too where it asks how they were paid, and "?" for the input.
    const char* Condicao = nullptr;
    TUso Uso = Igual;
    /// Precedes the input in the description.
    const char* Item = nullptr;
    /// Names a date in the message that refuses it.
    const char* NomeNaRecusa = nullptr;
    /// Composes what no single comparison can. A row may be this alone, with no input.
    void (*Gancho)(TComposicao&) = nullptr;
};

/// In the order of the description.
std::span<const TEntradaDoFiltro> EntradasDoFiltro();

}  // namespace torvic
