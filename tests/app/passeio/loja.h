#pragma once

#include <QMap>
#include <functional>
#include <random>

#include "base/data.h"
#include "maintenance/arquivamento/plano.h"

namespace torvic {

/// The stock, the sales and the cash of two branches, as they and the head office enter them by day, and what all of it
/// must come to.
class TLoja {
public:
    static inline const QStringList Produtos{"P1", "P2", "P3"};

    /// Each step is followed by `passou`, which moves the clock and notes what was done.
    TLoja(std::mt19937& dados, QStringList filiais, std::function<void(const QString&)> passou)
        : dados_(dados), filiais_(std::move(filiais)), passou_(std::move(passou)) {}

    /// Gives each branch its products, at the installation that was entered last.
    void Cadastra();
    /// Some steps at that one, which is `onde`.
    void Trabalha(const QString& onde, int passos);
    /// A branch archives all until yesterday, of which the head office may lack the evening.
    void Arquiva(bool naMatriz);
    /// Brings all of it back.
    void Ativa();

    /// Fails where the branch and the head office differ, or either has lost or doubled something. `entra` goes to an
    /// installation.
    void Confere(const QString& filial, const std::function<void(const QString&)>& entra);

private:
    int Sorteia(int limite) { return static_cast<int>(dados_() % limite); }
    void Move(TSentido sentido, TData ate);
    void Documento(const QString& empresa, const QString& tipo, const QString& codigo, int qtde);
    /// Money that is given back is posted on the day on which it had come in.
    void Caixa(const QString& empresa, const QString& documento, int atraso = 0);
    void CancelaVenda(const QString& filial);
    void ContaCaixa(const QString& filial);

    std::mt19937& dados_;
    const QStringList filiais_;
    const std::function<void(const QString&)> passou_;
    int documentos_ = 0;
    std::map<std::pair<QString, QString>, int> saldos_;
    QMap<QString, QStringList> caixa_;
};

}  // namespace torvic
