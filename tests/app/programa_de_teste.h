#pragma once

#include <gmock/gmock.h>

#include <QAbstractButton>
#include <QDir>
#include <QListWidget>

#include "app/inicio/programa.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/schema/carimbo.h"
#include "platform/system/arquivos/pasta.h"
#include "support/esquema.h"
#include "support/fechamento.h"
#include "support/gestos.h"
#include "support/robo.h"

namespace torvic {

/// The whole program inside the test process, in an empty program folder and on a structured database of the test
/// server. It is started by the routine that the executable uses, and worked by keys and clicks.
///
///     AbreComoAna();
///     Aciona("Tabelas", "Cliente");
class TTesteDoPrograma : public TTesteComEsquema {
protected:
    TTesteDoPrograma() {
        QDir(PastaPrograma()).removeRecursively();
        DefinePastaPrograma(PastaPrograma());
        // As after the first start, so that no pass runs.
        GravaSql({"update configversao set versaocobranca=?,estruturacobranca=?", Variaveis.VersaoSistema,
                  EstruturaDeclarada()});
        GravaSql({"update configgrla0 set versaocobranca=?", Variaveis.VersaoSistema});
    }

    ~TTesteDoPrograma() override {
        for (TForm* form : FormsAbertos()) {
            if (form != menu_.get()) FechaSemGravar(*form);
        }
        menu_.reset();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    TMenuPrincipal& Menu() { return *menu_; }

    /// Up to the login. A program still open is dropped first, as by a crash.
    void Abre(const QStringList& parametros = {}) {
        menu_.reset();
        Variaveis.LimpaUsuario();
        menu_ = AbrePrograma(parametros, [](const TEtapa&) {});
    }

    void Entra(const QString& usuario, const QString& senha) {
        const bool primeira = ControleDe(Menu(), "Repita a senha")->isVisible();
        Preenche(ControleDe(Menu(), "E-mail principal da empresa"), "a@b.com\n");
        Preenche(ControleDe(Menu(), "Usuário"), usuario + "\n");
        Preenche(ControleDe(Menu(), "Senha"), senha + "\n");
        if (primeira) Digita(Menu(), senha + "\n");
    }

    /// The first access: ANA, password 123, becomes the supervisor and stands at the billing menu.
    void AbreComoAna() {
        TRobo robo;
        robo.Ok("primeiro acesso");
        Abre();
        Entra("ANA", "123");
    }

    void TrocaUsuario() { Clica(Menu(), "Trocar de Usuário"); }

    QListWidget& Modulos() { return *ControleDe<QListWidget>(Menu(), "MenuErp"); }

    /// Chooses an entry of the module list.
    void Escolhe(const QString& modulo) {
        Modulos().setCurrentItem(Modulos().findItems(modulo, Qt::MatchExactly).value(0));
    }

    void Aciona(const QString& modulo, const QString& botao) {
        Escolhe(modulo);
        Clica(Menu(), botao);
    }

private:
    std::unique_ptr<TMenuPrincipal> menu_;
};

}  // namespace torvic
