#pragma once

#include "finance/distribuicao/painel_de_linhas.h"
#include "platform/widgets/controles.h"

namespace torvic {

/// Where the user types the parts into which an amount is divided. It can be run once they add up.
class TPainelDePartes : public TPainelDeLinhas {
protected:
    /// What tells a split from an apportionment.
    struct TProcedimento {
        const char* Titulo;
        const char* Nome;
        const char* Abandono;
        /// The parts have dates, payment, account and cheque number of their own.
        bool ComPagamento;

        TComando Comando;
        const char* Dica;
        /// On a title that passes `Desfazivel`, the command offers the undo to those who hold the right.
        bool (*Desfazivel)(const TTitulo&);
        bool (*TemDireitoDeDesfazer)();
        const char* DicaDeDesfazer;
        const char* PerguntaDeDesfazer;
        void (*Desfaz)(const TTitulo&);
    };

    TPainelDePartes(TMesaDeContas& mesa, const TProcedimento& procedimento);

    /// Checks the titles and calls `Abre`.
    virtual void Inicia() = 0;
    /// New rows are proposed from `Proposta`.
    void Abre(const TTitulo& modelo, TMoeda total);
    const TTitulo& Modelo() const { return modelo_; }
    std::vector<TTitulo> Partes() const;
    /// What the next row begins as: the model, with the amount that is left.
    virtual TTitulo Proposta() const;
    /// The titles whose amount is being divided.
    virtual std::span<const TTitulo> Origens() const { return {&modelo_, 1}; }

private:
    void MontaTela();
    void LigaLinhas();
    void LigaTeclas();
    void Pesquisa(Qt::Key tecla);
    void LigaListas();

    bool OfereceDesfazer() const;
    void Comando();

    /// The account of that company's title among those that are divided. Empty without one.
    QString ContaDaOrigem(const QString& empresa) const;
    void IncluiLinha();
    void ExcluiLinha();
    void ConcluiLinha();
    void ConfereLinha();
    void CalculaRestanteDistribuir();

    const TProcedimento procedimento_;
    TTitulo modelo_;
    TMoeda total_;
    /// By the rows saved.
    TMoeda distribuido_;
    /// A refusal moves the focus, and leaving the last field that way does not finish the row.
    bool conferindo_ = false;

    TEdit* const principal_ = new TEdit(linhas_, "custoprincipal");
    TEdit* const secundario_ = new TEdit(linhas_, "custosecundario");
    TCombo* const conta_ = new TCombo(linhas_, "clienteconta", {.Largura = 20});
    TMemo* const historico_ = new TMemo(linhas_, "historico", {.Linhas = 2});
    TEdit* const NCheque = new TEdit(linhas_, "numerodocumento", {.Largura = 30});
    QLabel* const LbDistribuir = Total("LBDistribuir");
    QLabel* const LbDistribuido = Total("LBDistribuido");
    QLabel* const LbRestante = Total("LBRestante");
    TBarraStatus* const status_ = new TBarraStatus;
};

}  // namespace torvic
