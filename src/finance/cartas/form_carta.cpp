/*
 * Shows the text of a collection letter for editing, prints the letters for one client or for the
 * whole list, and offers to record them as sent. `textos_` holds the texts as edited and
 * `gravados_` as last read or stored; printing uses the former, so a text can be used without
 * being stored. Choosing the recipients proposes a notice, and choosing a notice shows its text.
 * Printing reads the debts anew, builds the letters, shows them, and records them only after the
 * user confirms.
 */
#include "finance/cartas/form_carta.h"

#include "common/chaves/direitos.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "finance/cobranca/contatos.h"
#include "finance/cobranca/devedores.h"
#include "platform/quantos.h"

namespace torvic {

TFormCarta::TFormCarta(std::span<const TDivida> dividas, const TDivida& escolhida)
    : TForm("Carta de cobrança", "CartaCobranca"),
      Destino(new TRadio(
          "Para", {.Itens = {"O cliente escolhido", QString("Todos os clientes da lista (%1)").arg(dividas.size())},
                   .Colunas = 2})),
      dividas_(dividas),
      escolhida_(escolhida),
      gravados_(LeTextosDeCarta()),
      textos_(gravados_) {
    // Without this right the text is read-only and cannot be stored, but the letters can still be
    // printed.
    const bool configura = TemDireito("utilitarioconfigurar");
    TextoCarta->DefineSomenteLeitura(!configura);
    Monta({Faixa(escolhida.Devedor->Ficha.Fantasia), Linha({{Destino, 2}, {"Texto", Aviso, 1}}), TextoCarta, nota_});
    QPushButton* gravar = Botao("&Gravar textos", "gravar", [this] { GravarClick(); });
    gravar->setEnabled(configura);
    Rodape()->AdicionaAEsquerda(gravar);
    Rodape()->Adiciona(
        "&Imprimir", "imprimir", [this] { ImprimirClick(); }, "Ver as cartas e imprimir (Alt + I)");
    Rodape()->AdicionaSaida();
    DefineTamanho(720, 440);

    Destino->AoAlterar += [this] { PropoeAviso(); };
    Aviso->AoAlterar += [this] { MostraTexto(); };
    // Each change goes to `textos_` at once, so switching between notices loses nothing. The flag
    // remembers whether the last change was made with the single client chosen, for the question
    // that ImprimirClick asks.
    TextoCarta->AoAlterar += [this] {
        textos_[Aviso->currentIndex()] = TextoCarta->Texto();
        escritoParaUm_ = Destino->Indice() == 0;
        nota_->clear();
    };
    PropoeAviso();
}

void TFormCarta::Fechando() {
    if (textos_ == gravados_) return;
    // It may have been written to this client alone, and what concerns him would go to all others.
    if (ConfirmaOuVolta(", grava o texto alterado também para as próximas cartas, de todos os clientes ?",
                        TResposta::Nao))
        GravarClick();
}

// For the whole list the first text is proposed, whatever notices each client has had.
void TFormCarta::PropoeAviso() {
    Aviso->setCurrentIndex(Destino->Indice() == 0 ? ProximoAviso(*escolhida_.Devedor) : 0);
    MostraTexto();
}

void TFormCarta::MostraTexto() {
    const int indice = Aviso->currentIndex();
    TextoCarta->DefineTexto(TextoDaCarta(textos_, indice));
    nota_->setText(indice > 0 && textos_[indice].trimmed().isEmpty() ? "Este texto está em branco: vale o do 1º aviso."
                                                                     : "");
}

// GravaTextoDeCarta brings `gravados_` up to date text by text. If one of them throws, those
// before it are already stored, and pressing again goes on with the ones that still differ.
void TFormCarta::GravarClick() {
    for (int i = 0; i < TextosDeCarta; ++i) {
        if (textos_[i] != gravados_[i]) GravaTextoDeCarta(i, textos_[i], gravados_[i]);
    }
    nota_->setText("Textos gravados.");
}

void TFormCarta::ImprimirClick() {
    // Read once, so that the notice recorded at the end is that of the text printed.
    const int indice = Aviso->currentIndex();
    const QString texto = TextoDaCarta(textos_, indice);
    // It may tell what concerns that client alone, and is still there when the letters of the others follow.
    if (Destino->Indice() != 0 && escritoParaUm_ && texto != TextoDaCarta(gravados_, indice) &&
        !Confirma(", o texto que você escreveu com [" + escolhida_.Devedor->Ficha.Fantasia +
                  "] escolhido vai nas cartas de todos os clientes da lista. Imprime assim mesmo ?\n\nPara voltar ao "
                  "texto gravado, responda Não, saia sem gravar e abra a carta outra vez."))
        FocoEAborta(TextoCarta);
    if (texto.contains("(XX)") && !Confirma(", o texto ainda traz o telefone de exemplo (XX). Imprime assim mesmo ?"))
        FocoEAborta(TextoCarta);

    // What was paid since the list was read is not demanded.
    const TData hoje = DataServidor();
    const std::vector<TDevedor> devedores = LeDevedores(hoje);
    // Must live until RegistraCartas is done, since `cartas` points into it.
    const std::vector<TDivida> atuais =
        ComoEstao(Destino->Indice() == 0 ? std::span(&escolhida_, 1) : dividas_, devedores);
    const TCartas cartas = MontaCartas(atuais, texto, hoje);
    if (!cartas.SemEndereco.isEmpty())
        Adverte(", ficam sem carta, por falta do endereço no cadastro ou do direito a vê-lo: " +
                cartas.SemEndereco.join(", ") + " !!!");
    if (cartas.Destinatarios.empty()) {
        // When a missing address is the reason for having no letters, the warning above has
        // already said so. The error is for a list in which nobody owes anything any more.
        Exige(!cartas.SemEndereco.isEmpty(), ", não há saldo vencido para cobrar !!!");
        return;
    }
    // If printing does not go through, nothing is recorded. Without the right to record contacts
    // the letters are printed all the same, and the window stays open.
    if (!ImprimeFast(cartas.Pedido) || !PodeRegistrarContatos()) return;
    if (!Confirma(", registra o envio de " + Quantos(std::ssize(cartas.Destinatarios), "carta", "cartas") +
                  " no histórico de cobrança ?"))
        return;
    RegistraCartas(cartas, indice);
    accept();
}

}  // namespace torvic
