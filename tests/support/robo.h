#pragma once

#include <gtest/gtest.h>

#include <QWidget>

#include <deque>
#include <functional>
#include <typeinfo>

#include "support/gestos.h"

namespace torvic {

/// Answers modal windows as they open, in the order in which they were announced. A modal window that nobody announced
/// fails the test and is closed, robot or no robot; so does an announced one that never came.
///
///     TRobo robo;
///     robo.Sim("confirma a baixa").Ok("2 títulos baixados");
///     Clica(form, "Siga");
class TRobo {
public:
    TRobo();
    ~TRobo();
    TRobo(const TRobo&) = delete;
    TRobo& operator=(const TRobo&) = delete;

    /// A window whose title or text holds `trecho`, answered with that button.
    TRobo& Ok(const QString& trecho = {}) { return Responde(trecho, "OK"); }
    /// One window that holds all of these.
    TRobo& OkComTodos(const QStringList& trechos);
    TRobo& Sim(const QString& trecho = {}) { return Responde(trecho, "Sim"); }
    TRobo& Nao(const QString& trecho = {}) { return Responde(trecho, "Não"); }
    TRobo& Responde(const QString& trecho, const QString& botao);

    /// A window that `acao` works; whatever it leaves open is then closed. Windows that open meanwhile are announced
    /// after this one.
    TRobo& Janela(const QString& trecho, std::function<void(QWidget&)> acao);

    template <class T>
    TRobo& Janela(std::function<void(T&)> acao) {
        esperadas_.push_back({typeid(T).name(), [](QWidget& janela) { return dynamic_cast<T*>(&janela) != nullptr; },
                              [acao](QWidget& janela) { acao(dynamic_cast<T&>(janela)); }});
        return *this;
    }

    /// Picks that file or folder in a file dialog.
    TRobo& Arquivo(const QString& caminho);

    /// Presses OK on any number of messages holding `trecho`, whenever they come.
    TRobo& Tolera(const QString& trecho);

    /// Hands `acao` every window that is neither announced nor tolerated.
    void Outras(std::function<void(QWidget&)> acao) { outras_ = std::move(acao); }

    /// Answers nothing: the test's keys do.
    void Descansa() { descansa_ = true; }

    /// The title and text of each window answered so far.
    const QStringList& Vistas() const { return vistas_; }
    bool Terminou() const { return esperadas_.empty(); }

    /// Starts watching the application. The test environment calls it.
    static void Instala();

private:
    class TVigia;

    struct TEsperada {
        QString Descricao;
        std::function<bool(QWidget&)> Confere;
        std::function<void(QWidget&)> Acao;
    };

    bool Atende(QWidget& janela);

    std::deque<TEsperada> esperadas_;
    QStringList toleradas_;
    std::function<void(QWidget&)> outras_;
    bool descansa_ = false;
    QStringList vistas_;
    TRobo* anterior_;
};

}  // namespace torvic
