/*
 * Lets the master password be set, replaced or turned off in one small window. The buttons to save
 * and to turn off both end in Define, which stores the value, empties the two edits and then tells
 * the user. Closing the window with a new password still typed offers to save it through the same
 * Grava.
 */
#include "registry/pessoal/form_senha_mestra.h"

#include <QLabel>

#include "common/sessao/senha_do_usuario.h"
#include "common/sessao/senha_mestra.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

class TFormSenhaMestra : public TForm {
public:
    TFormSenhaMestra() : TForm("Senha Mestra", "SenhaMestra") {
        const bool ligada = SenhaMestraLigada();
        Monta({Faixa(ligada ? "A senha mestra está ligada" : "A senha mestra está desligada"),
               Nota("Ela abre a conta de qualquer usuário, em todos os computadores da empresa."),
               Linha({{"Senha Nova", nova_, 1}, {"Repita a Senha", repetida_, 1}})});
        Rodape()->Adiciona("&Gravar", "gravar", [this] {
            // Grava leaves by an exception when Exige refuses, so accept is not reached and the
            // window stays open for the correction.
            Grava();
            accept();
        });
        Rodape()
            ->Adiciona("&Desligar", "bloqueio",
                       [this] {
                           Define({}, ", a senha mestra foi desligada.");
                           accept();
                       })
            ->setEnabled(ligada);
        Rodape()->AdicionaSaida();
    }

protected:
    void Fechando() override {
        // Define has emptied the edit by the time a save closes the window, so a password already
        // stored is not asked about again.
        if (!nova_->Vazio()) PerguntaSeGrava([this] { Grava(); });
    }

private:
    static TEdit* EditSenha() { return new TEdit({.Tamanho = 40, .Maiusculas = true, .Senha = true}); }

    void Grava() {
        Exige(!nova_->Vazio(), ", senha nova não pode ficar em branco !!!", nova_);
        Exige(nova_->Texto() == repetida_->Texto(), ", a senha nova está diferente do valor repetido !!!", nova_);
        Exige(!TemEspacoNasPontas(nova_->Texto()), AvisoDeEspacoNaSenha, nova_);
        Define(nova_->Texto(), ", a senha mestra foi alterada.");
    }

    void Define(const QString& senha, const QString& aviso) {
        DefineSenhaMestra(senha);
        for (TEdit* edit : {nova_, repetida_}) edit->DefineTexto({});
        Informa(aviso);
    }

    TEdit* const nova_ = EditSenha();
    TEdit* const repetida_ = EditSenha();
};

}  // namespace

void EditarSenhaMestra() {
    TFormSenhaMestra().Executa();
}

}  // namespace torvic
