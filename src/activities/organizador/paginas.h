#pragma once

#include <QTabWidget>

#include "activities/organizador/ficha.h"

namespace torvic {

/// The pages with the fields of the open activity (paginas.cpp), and the rules of those fields (regras_campos.cpp).
class TPaginasDaAtividade : public QTabWidget {
public:
    enum TPagina { Atividade, Descricao, Acompanhamento, Solucao, Prazos, Anexos };

    explicit TPaginasDaAtividade(TFichaDaAtividade& ficha);

    /// The description and the text of the current follow-up.
    TMemo* const RicAndamento = new TMemo({.SomenteLeitura = true});
    /// A double click on the description.
    TEvento<> AoComplementar;

    /// Turns to the page on which an activity opens.
    void MostraPaginaInicial() { setCurrentIndex(direitaAtividade_ ? Atividade : Descricao); }
    /// Refuses unless the user may return the activity, concluded at `fim`, to the client by a double click.
    void ExigeRetornoPossivel(TDataHora fim);
    bool SolucaoVisivel() const { return isTabVisible(Solucao); }

private:
    TEdit* Edit(const char* nome, const QString& campo, const TOpcoesEdit& opcoes = {});
    TEdit* Cinza(const char* nome, const QString& campo);
    QWidget* Documento(const char* nome);
    TMemo* Problema(const char* nome);
    QWidget* MontaAtividade();
    QWidget* MontaPrazos();
    void MontaAndamentoRich();

    void LigaRegras();
    void ExigeCriador(TCampo& campo);
    void ValidaNome(TCampo& campo);
    void ValidaRetorno(TCampo& campo);
    TValor DigitouFim(const QString& texto);
    [[noreturn]] void RecusaValor(TCampo& campo, const TValor& volta, const QString& texto, QWidget* foco = nullptr);

    void DbConcluidoDblClick();
    void DbRetornoClienteDblClick();
    void CalendarioDoPrazo();
    void LancaModulo();

    TFichaDaAtividade& ficha_;
    TDataset& dados_;
    const bool direitaAtividade_;
    std::vector<TEdit*> edits_;
    TEdit *prioridade_, *prazo_, *concluido_;
    TMemo* DbSolucao;
};

}  // namespace torvic
