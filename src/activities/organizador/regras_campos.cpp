/*
 * Attaches the editing rules to the activity's fields and handles conclusion, return to the client
 * and deadline. LigaRegras hooks them at three points: AoDigitar turns typed text into a value,
 * AoValidar judges a changed value, and AoMudar acts once it is in place. Refusals that must undo
 * a value go through RecusaValor, which restores the field and then ends the event. The double
 * clicks check first, and then put the record in edit mode and set the server's time.
 */
#include "activities/dados/conclusao.h"
#include "activities/dados/pendencia.h"
#include "activities/organizador/paginas.h"
#include "common/chaves/direitos.h"
#include "common/dialogs/calendario.h"
#include "common/sessao/supervisor.h"
#include "core/recusa.h"
#include "db/relogio.h"

namespace torvic {
namespace {

/// No date for a blank, or for what is no date, which is said.
TValor LeMomento(const QString& texto) {
    // Both a blank and an invalid text give an empty date, so the untrimmed difference between
    // them is what decides on the warning.
    const TDataHora momento = TDataHora::DeBrasileiro(texto.toStdString());
    if (momento.Vazia() && !texto.trimmed().isEmpty()) Adverte("Data Invalida !!!");
    return momento;
}

}  // namespace

void TPaginasDaAtividade::LigaRegras() {
    const auto regra = [this](const char* nome, std::function<void(TCampo&)> confere) {
        // Before anything follows the new value, as the client's id does.
        dados_[nome].AoValidar += [confere](TCampo& campo) {
            if (campo.Alterado()) confere(campo);
        };
    };
    for (const char* doCriador : {"cliente", "id_cliente", "contato", "prioridade", "total", "empresa"}) {
        // These fields belong to whoever created the activity, with supervisors admitted as well.
        regra(doCriador, [this](TCampo& campo) { ExigeCriador(campo); });
    }
    // Once it has changed: a refused validation puts the earlier value back, which would undo the emptying.
    dados_["prioridade"].AoMudar += [this](TCampo& campo) {
        // Refusing empties the field, which is itself a change; the test for an empty value keeps
        // that second change from being refused again.
        if (campo.Alterado() && !campo.Vazio() && !Existe("priori", "prioridade", campo.Texto()))
            RecusaValor(campo, {}, "Tipo de Prioridade não Cadastrado !!!", prioridade_);
    };
    regra("resumoproblema", [this](TCampo& campo) { ValidaNome(campo); });
    regra("retornocliente", [this](TCampo& campo) { ValidaRetorno(campo); });
    dados_["retornocliente"].AoDigitar = LeMomento;
    dados_["fim"].AoDigitar = [this](const QString& texto) { return DigitouFim(texto); };

    // Typing takes the right; the calendar, which belongs to the creator, does not.
    dados_["prazoconclusao"].AoDigitar = [this](const QString& texto) -> TValor {
        TCampo& prazo = dados_["prazoconclusao"];
        // The right is tested before the text is read, so without it even clearing the deadline is
        // refused. RecusaValor does not return, so the lines below run only for those who have the
        // right.
        if (!TemDireito("ostrelaalterarprazo"))
            RecusaValor(prazo, prazo.Valor(), ", você não tem direito a alterar este campo !!!");
        const TDataHora momento = TDataHora::DeBrasileiro(texto.toStdString());
        if (momento.Vazia() && !texto.trimmed().isEmpty()) RecusaValor(prazo, prazo.Valor(), "Data Invalida !!!");
        return momento;
    };
}

void TPaginasDaAtividade::RecusaValor(TCampo& campo, const TValor& volta, const QString& texto, QWidget* foco) {
    // The order matters: the value goes back first, then the edits drop their typed text, and only
    // then can Mudancas() tell whether anything else is pending. Other changes, if any, keep the
    // record in edit mode.
    campo = volta;
    for (TEdit* edit : edits_) edit->Descarta();
    // An edit that holds nothing would only keep the tree locked.
    if (ficha_.Mudancas().empty()) dados_.Cancela();
    Recusa(texto, foco);
}

void TPaginasDaAtividade::ExigeCriador(TCampo& campo) {
    if (EhOUsuario(ficha_.Criador()) || UsuarioSupervisor()) return;
    RecusaValor(campo, campo.ValorAnterior(),
                ", esse campo só pode ser alterado por [" + ficha_.Criador() + "] ou por um Supervisor !!!");
}

void TPaginasDaAtividade::ValidaNome(TCampo& campo) {
    if (ficha_.Visao.Concluidas && CriadorOuResponsavel(ficha_.Lida()))
        RecusaValor(campo, campo.ValorAnterior(), ", registros concluídos não podem ser alterados !!!");
    if (!TemDireito("ostrelaalteraratividade")) {
        RecusaValor(campo, campo.ValorAnterior(),
                    ", esse campo só pode ser alterado pelo Criador, Responsável ou com direitos especiais !!!");
    }
    // A missing profile is just pointed out; the new value stays.
    if (!Existe("clicont", "cliente", dados_["cliente"].Texto(), "perfil<>''"))
        Adverte("Cliente não tem Perfil, Informe a Gerente !!!");
}

void TPaginasDaAtividade::ValidaRetorno(TCampo& campo) {
    // Removing the date of return asks for no right here.
    if (campo.Vazio()) return;
    if (!PodeDarRetorno(ficha_.Lida())) {
        RecusaValor(campo, campo.ValorAnterior(),
                    "A Baixa da Atividade só pode ser feita pelo Criador ou Responsável da pendência ou pelo "
                    "SUPERVISOR !!!");
    }
    try {
        // The rules for a return live in a function that knows nothing of the fields, so its
        // refusal is caught and raised again through RecusaValor, which also restores the earlier
        // value and finds the control to point at.
        ExigeProntaParaRetornar(ficha_.Numero(), DbSolucao->Texto(), dados_["total"].Moeda(), dados_["fim"].DataHora());
    } catch (const TRecusa& recusa) {
        RecusaValor(campo, campo.ValorAnterior(), recusa.what(), Aponta(this, recusa));
    }
}

TValor TPaginasDaAtividade::DigitouFim(const QString& texto) {
    TCampo& fim = dados_["fim"];
    // The user may empty this date but not type one; it is set by the double click.
    if (ficha_.Visao.Concluidas || !texto.trimmed().isEmpty()) RecusaValor(fim, fim.Valor(), RecusaDeCampoCinza);
    // Nothing was concluded in the stored record, so there is nothing to reopen: a date that was
    // set but not yet saved is simply emptied.
    if (fim.ValorAnterior().Data().Vazia()) return {};

    // With other changes it is saved, or cancelled, together.
    if (!ficha_.Mudancas().empty()) return {};
    // Reopening writes at once. The edit is then cancelled, so the emptied date is not left
    // pending, and Aborta ends the event before a typed value could be put into the cancelled
    // record.
    ReabreAtividade(ficha_.Numero());
    dados_.Cancela();
    ficha_.Alterou();
    ficha_.AvisaDaReabertura();
    Aborta();
}

void TPaginasDaAtividade::DbConcluidoDblClick() {
    // Text still waiting in the edits goes to the record first, so that the test below sees the
    // current date. An activity already concluded is left alone.
    dados_.Descarrega();
    if (!dados_["fim"].Data().Vazia()) return;
    ExigeVisaoAlteravel(ficha_.Visao);
    RecusandoEm(this,
                [this] { ExigeProntaParaConcluir(ficha_.Numero(), DbSolucao->Texto(), dados_["total"].Moeda()); });
    dados_.Edita();
    dados_["fim"] = DataHoraServidor();
}

// The right is checked before the state, so a user without it is not told to conclude the activity
// first.
void TPaginasDaAtividade::ExigeRetornoPossivel(TDataHora fim) {
    Exige(PodeDarRetorno(ficha_.Lida()),
          ", só é possível dar Retorno ao Cliente o Responsável, Criador ou Supervisor !!!", ficha_.Grade);
    Exige(!fim.Vazia(), ", Não é possível dar Retorno ao Cliente sem Concluir Primeiro !!!", concluido_);
}

void TPaginasDaAtividade::DbRetornoClienteDblClick() {
    if (!SolucaoVisivel()) return;
    dados_.Descarrega();
    ExigeRetornoPossivel(dados_["fim"].DataHora());
    dados_.Edita();
    dados_["retornocliente"] = DataHoraServidor();
    // Set after the assignment, so a refusal by the field's own rule leaves it untouched.
    ficha_.AnotaRetorno = true;
}

void TPaginasDaAtividade::CalendarioDoPrazo() {
    // Stricter than ExigeCriador: being a supervisor is not enough here.
    Exige(EhOUsuario(ficha_.Criador()), " só quem pode alterar o prazo é o criador [" + ficha_.Criador() + "] !!!",
          ficha_.Grade);
    ExigeVisaoAlteravel(ficha_.Visao);
    AbreCalendario(dados_["prazoconclusao"], prazo_);
}

}  // namespace torvic
