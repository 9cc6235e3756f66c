/*
 * Checks that a visible form rereads its titles once after the outermost command, and only if a
 * title transaction was committed.
 */
#include "common/titulos/em_dia.h"

#include "support/gestos.h"
#include "support/usuario.h"

namespace torvic {
namespace {

class TitulosEmDia : public TTesteComUsuario {
protected:
    TitulosEmDia() { form.show(); }

    static void Grava() { TTransacaoDeTitulos().Confirma(); }

    TForm form{"Títulos"};
    int leituras = 0;
    bool editando = false;
    TTitulosEmDia emDia{form, [this] { ++leituras; }, [this] { return editando; }};
};

TEST_F(TitulosEmDia, AreReadOnceWhenTheCommandAndItsDialogsAreOver) {
    Protege([&] {
        Grava();
        Protege(Grava);  // as a button of a dialog that the command opened
        EXPECT_EQ(leituras, 0);
    });
    EXPECT_EQ(leituras, 1);

    // The outer transaction is never confirmed, so the inner confirmation changes nothing and no
    // read is due.
    Protege([] {
        TTransacao externa(TcDb->Rede);
        Grava();  // and is undone with the outer one
    });
    EXPECT_EQ(leituras, 1);

    form.hide();
    Protege(Grava);
    EXPECT_EQ(leituras, 1);
}

TEST_F(TitulosEmDia, AnEditIsNotDisturbedAndTheFormsOwnSaveIsNotReadBack) {
    // AntesDeGravar and DepoisDeGravar must enclose the form's own save, or it would count as a
    // change by others.
    const auto salva = [&] {
        emDia.AntesDeGravar();
        Grava();
        editando = false;
        emDia.DepoisDeGravar();
    };
    Protege(salva);
    EXPECT_EQ(leituras, 0);

    // The read is put off, not dropped.
    editando = true;
    Protege(Grava);
    EXPECT_EQ(leituras, 0);
    Protege(salva);
    EXPECT_EQ(leituras, 1) << "what others changed during the edit";
}

}  // namespace
}  // namespace torvic
