#pragma once

#include "activities/dados/atividade.h"
#include "core/navegacao.h"

namespace torvic {

/// A blank text and a missing date do not filter. Texts match the beginning of a column, and `Numero` any part.
struct TFiltroDeAtividades {
    QString Cliente, Contato, Documento, Prioridade, Numero, Criador, Avisos, Responsavel, Atividade, Assunto;
    /// Whole days.
    TData InicioAbertura, FimAbertura, InicioConclusao, FimConclusao, InicioPrazo, FimPrazo;
    QString Setor, Empresa;
    bool Atraso = false;
    bool NaoConcluido = false;
    /// Only the 50 opened last.
    bool Exibir50 = true;

    // The follow-ups: whose, in which state, and with an alert when.
    QString Acompanhamento;
    TSituacaoAndamento Situacao = TSituacaoAndamento::Qualquer;
    TDataHora InicioAlerta, FimAlerta;
};

/// The activities of one view that a filter selects and the user may see.
class TListaDeAtividades {
public:
    TListaDeAtividades() = default;
    TListaDeAtividades(const TFiltroDeAtividades& filtro, const TVisaoAtividades& visao);

    /// Newest first.
    TSelecao Selecao(const TSql& colunas) const;
    /// Keeps an active activity that was just changed, even if the filter no longer selects it. A list of somebody's
    /// follow-ups keeps none.
    void Mantem(qint64 recno);
    /// Adds an active activity whatever the filter says.
    void Acrescenta(qint64 recno) { mantidas_.push_back(recno); }

    /// Keeps and adds what `outra` did.
    TListaDeAtividades ComAsMantidasDe(const TListaDeAtividades& outra) const {
        TListaDeAtividades lista = *this;
        lista.mantidas_ = outra.mantidas_;
        return lista;
    }

    /// "[Cliente = ANA][Atrasado]", for a caption.
    QString ResumoFiltro;
    /// " (Cliente=ANA) (Atrasado)", for a listing.
    QString DescricaoFiltro;

private:
    void Soma(const TSql& condicao, const QString& resumo, const QString& descricao = {});
    void FiltraCampos(const TFiltroDeAtividades& filtro);
    void FiltraAndamentos(const TFiltroDeAtividades& filtro);

    TVisaoAtividades visao_ = AtividadesAtivas;
    TSql criterios_;
    qint64 limite_ = 0;
    bool porPessoa_ = false;
    std::vector<qint64> mantidas_;
};

}  // namespace torvic
