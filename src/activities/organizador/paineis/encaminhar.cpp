#include "activities/organizador/paineis/encaminhar.h"

#include "activities/dados/andamentos.h"
#include "activities/dados/equipe.h"
#include "core/mensagem.h"
#include "db/relogio.h"

namespace torvic {

TEncaminhamentoDeAtividade::TEncaminhamentoDeAtividade(TFichaDaAtividade& ficha)
    : TPainelDaAtividade(ficha, "Encaminhar", [this] { SigaNovoAndamentoClick(); }) {
    setMinimumWidth(700);
    Monta({Linha(
        {{Coluna(
              {{"Responsável", cbResponsavel_}, {"Descreva", memoAndamento_}, {"Novo Prazo :", prazoAcompanhamento_}}),
          3},
         {"Acompanhamento", pgEncaminhar_, 2}})});
    Rodape()->AdicionaAEsquerda(Botao(
        "&Envolvidos", "usuarios", [this] { MarcarAndamentoEnvolvidoClick(); },
        "Marcar apenas os envolvidos na atividade"));
}

void TEncaminhamentoDeAtividade::Abre(bool responsabiliza) {
    ExigeVisaoAlteravel(ficha_.Visao);
    if (!Aberto()) {
        if (!responsabiliza) prazoAcompanhamento_->Limpa();
        memoAndamento_->Limpa();
        const TEquipeDeAtividades equipe(DataServidor());
        cbResponsavel_->DefineItens(equipe.Nomes);
        pgEncaminhar_->Oferece(equipe.Nomes, equipe.Setores);
    }
    cbResponsavel_->Limpa();
    cbResponsavel_->setVisible(responsabiliza);
    Mostra(responsabiliza ? static_cast<QWidget*>(cbResponsavel_) : memoAndamento_);
}

void TEncaminhamentoDeAtividade::MarcarAndamentoEnvolvidoClick() {
    ficha_.Rele();
    pgEncaminhar_->Limpa();
    for (const TRegistro& linha : ficha_.Andamento) {
        const QString dono = linha["atendente"].Texto();
        if (!dono.contains("QUILAR") && !EhOUsuario(dono)) pgEncaminhar_->Nomes->Marca(dono);
    }
}

void TEncaminhamentoDeAtividade::SigaNovoAndamentoClick() {
    const bool responsabiliza = cbResponsavel_->isVisible();
    Exige(!responsabiliza || !cbResponsavel_->Vazio(), ", defina o Responsável !!!", cbResponsavel_);
    Exige(pgEncaminhar_->Exibida()->AlgumMarcado() || (responsabiliza && !pgEncaminhar_->PorSetor()),
          ", defina o Acompanhamento !!!", pgEncaminhar_->Exibida());
    Exige(!memoAndamento_->Vazio(), ", defina o Descrição do Andamento !!!", memoAndamento_);

    EncaminhaAtividade(ficha_.Chave(), {cbResponsavel_->Texto(), pgEncaminhar_->Escolhidos(), memoAndamento_->Texto(),
                                        MomentoDigitado(prazoAcompanhamento_)});
    Conclui(ficha_.Arvore);
}

}  // namespace torvic
