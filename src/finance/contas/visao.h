#pragma once

#include <QColor>
#include <span>

#include "common/titulos/tipo.h"
#include "platform/sql/sql.h"

namespace torvic {

/// The buttons of the accounts form.
enum class TComando {
    Incluir,
    Alterar,
    Excluir,
    Gravar,
    Cancelar,
    Filtro,
    Refresh,
    Agrupar,
    Imprimir,
    Historico,
    Ativo,
    Saida,
    Boleto,
    Recibo,
    BaixaMultipla,
    Clonar,
    Rateio,
    Distribuir,
    Custodia,
    Comissao,
    NfeServico,
    Perdido,
    AtivarPerdido,
    NaoPagar,
    AtivarNaoPagar,
    Realizado,
    Conciliado,
    Calculadora,
    Vinculado,
    Ostrela,
    EnviarDocumento,
    VerDocumento,
};

/// The rights of one type view. A null key is a right that nobody has there.
struct TDireitosDaVisao {
    const char* Ver = nullptr;
    const char* Incluir = nullptr;
    const char* Alterar = nullptr;
    const char* Excluir = nullptr;
    const char* Imprimir = nullptr;
    const char* Conciliar = nullptr;
    const char* Ratear = nullptr;
    const char* Distribuir = nullptr;
    const char* Comissao = nullptr;
    const char* TipoLancamento = nullptr;
    const char* NotaFiscal = nullptr;
    const char* Protocolo = nullptr;

    // For these, a null key means that no right is needed.
    const char* ValorPrevisto = nullptr;
    const char* ValorPago = nullptr;
    const char* Numero = nullptr;
    const char* Retroativo = nullptr;
};

/// What the accounts form is like while it lists one type of title.
struct TVisao {
    TTipoTitulo Tipo;
    /// Its entry in the type list.
    const char* Entrada;
    const char* TituloListagem;
    /// "D", "R" or "A": the result centres and chart accounts on offer.
    const char* NaturezaConta;
    /// Of the title strip and the grid's titles; the footer takes a tint of it.
    QColor Cor;
    /// Coming from one of these types, the filter's fields are kept.
    std::vector<TTipoTitulo> MantemFiltroDe;
    /// Name the title in a release.
    const char* RotuloRetroativo;
    const char* RotuloExclusao;
    TDireitosDaVisao Direitos;

    /// Whose names the party column holds; titles not to be paid count as receivables.
    TFamiliaTitulo Partes() const;
    QString RotuloParte() const;
    QString RotuloConta() const;
    /// Its titles may have been moved to `hstconta`.
    bool TemHistorico() const { return EhQuitado(Tipo); }
    /// The condition on `ccustop` and `ccustos`, whose rows are defined for debits, for credits or for both.
    TSql DaNatureza() const { return {"tipox in (?,'A')", NaturezaConta}; }
    /// Whether the view shows that button to the logged-in user, outside the history.
    bool Oferece(TComando comando) const;
};

/// In the order of the type list.
std::span<const TVisao> Visoes();
/// Throws for `Nenhum`.
const TVisao& VisaoDoTipo(TTipoTitulo tipo);

/// `TemDireito`, with false for a null key.
bool Concedido(const char* chave);
/// `TemDireito`, with true for a null key.
bool Liberado(const char* chave);

}  // namespace torvic
