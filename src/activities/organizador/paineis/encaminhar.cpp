#include "activities/organizador/paineis/encaminhar.h"

#include "activities/dados/andamentos.h"
#include "core/mensagem.h"

namespace torvic {

TEncaminhamentoDeAtividade::TEncaminhamentoDeAtividade(TFichaDaAtividade& ficha, const TEquipeDeAtividades& equipe)
    : TPainelDaAtividade(ficha, "Encaminhar", [this] { SigaNovoAndamentoClick(); }),
      responsavel_(new TCombo({.Itens = equipe.Nomes})),
      destinatarios_(new TDestinatariosDaAtividade(equipe.Nomes, equipe.Setores, Rodape())) {
    setMinimumWidth(700);
    Monta({Linha({{Coluna({{"Responsável", responsavel_}, {"Descreva", texto_}, {"Novo Prazo :", prazo_}}), 3},
                  {"Acompanhamento", destinatarios_, 2}})});
    Rodape()->AdicionaAEsquerda(Botao(
        "&Envolvidos", "usuarios", [this] { MarcarAndamentoEnvolvidoClick(); },
        "Marcar apenas os envolvidos na atividade"));
}

void TEncaminhamentoDeAtividade::Abre(bool responsabiliza) {
    ExigeVisaoAlteravel(ficha_.Visao);
    if (!Aberto()) {
        if (!responsabiliza) prazo_->Limpa();
        texto_->Limpa();
        destinatarios_->Limpa();
    }
    responsavel_->Limpa();
    responsavel_->setVisible(responsabiliza);
    Mostra(responsabiliza ? static_cast<QWidget*>(responsavel_) : texto_);
}

void TEncaminhamentoDeAtividade::MarcarAndamentoEnvolvidoClick() {
    ficha_.Rele();
    destinatarios_->Limpa();
    for (const TRegistro& linha : ficha_.Andamento) {
        const QString dono = linha["atendente"].Texto();
        if (!dono.contains("QUILAR") && !EhOUsuario(dono)) destinatarios_->Nomes->Marca(dono);
    }
}

void TEncaminhamentoDeAtividade::SigaNovoAndamentoClick() {
    const bool responsabiliza = responsavel_->isVisible();
    Exige(!responsabiliza || !responsavel_->Vazio(), ", defina o Responsável !!!", responsavel_);
    Exige(destinatarios_->Exibida()->AlgumMarcado() || (responsabiliza && !destinatarios_->PorSetor()),
          ", defina o Acompanhamento !!!", destinatarios_->Exibida());
    Exige(!texto_->Vazio(), ", defina o Descrição do Andamento !!!", texto_);

    EncaminhaAtividade(ficha_.Chave(),
                       {responsavel_->Texto(), destinatarios_->Escolhidos(), texto_->Texto(), MomentoDigitado(prazo_)});
    Conclui(ficha_.Arvore);
}

}  // namespace torvic
