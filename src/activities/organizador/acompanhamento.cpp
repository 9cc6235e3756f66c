/*
 * Shows an activity's follow-ups in a read-only grid and turns clicks on its cells and buttons
 * into changes. Aciona rereads the activity, checks the current row and lets the column decide
 * which panel opens. The rows live in the ficha, which the panels share, so after a write the
 * handlers tell the ficha to refresh instead of editing the grid. Entering the grid or moving to a
 * row can also stamp it as seen, through Ve.
 */
#include "activities/organizador/acompanhamento.h"

#include "activities/dados/andamentos.h"
#include "core/recusa.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {
namespace {

constexpr char Momento[] = "dd/mm hh:mm";
// Pinta and LegendaDosIcones share these two names, so that the legend matches the rows.
constexpr char IconeDoCriador[] = "autor";
constexpr char IconeDoResponsavel[] = "usuario";

}  // namespace

// Both ficha_ and andamento_ are references, so the ficha must outlive this widget.
TAcompanhamentoDaAtividade::TAcompanhamentoDaAtividade(TFichaDaAtividade& ficha, TPaginasDaAtividade& paginas)
    : ficha_(ficha),
      andamento_(ficha.Andamento),
      DbgAcompanhamento(new TGrade(andamento_, {{"atendente", "Responsável", 18},
                                                {"inicio", "Ínicio", 10, Momento},
                                                {"lido", "Visto", 10, Momento},
                                                {"ciente", "Ciente", 10, Momento},
                                                {"fim", "Conclusão", 10, Momento},
                                                {"alerta", "Alerta", 10, Momento},
                                                {"prazo", "Prazo", 10, Momento},
                                                {"duracao", "Tempo", 14}})),
      PnAndamento(new TComentarioDeAtividade(ficha)),
      PnNovoAndamento(new TEncaminhamentoDeAtividade(ficha)),
      PnPrimeiroLembrete(new TLembreteDeAtividade(ficha)),
      PnConclusao(new TConclusaoDeAtividade(ficha, paginas)) {
    ficha_.Grade = DbgAcompanhamento;
    DbgAcompanhamento->setObjectName("DbgAcompanhamento");
    DbgAcompanhamento->SomenteLeitura = true;
    DbgAcompanhamento->AoPintar = [this](auto&&... partes) { Pinta(partes...); };
    DbgAcompanhamento->AoClicarTitulo = [this](TCampo& campo) { Ordena(campo.Nome()); };
    AoDuploClique(DbgAcompanhamento, [this] { Aciona(); });
    AoTeclar(DbgAcompanhamento, Qt::Key_Space, [this] { Aciona(); });
    // The page is switched before Ve stamps the row, so that the follow-up is on view when it
    // counts as seen.
    AoEntrar(DbgAcompanhamento, [this, &paginas] {
        paginas.setCurrentIndex(TPaginasDaAtividade::Acompanhamento);
        Ve();
    });
    AoDuploClique(paginas.RicAndamento, [this] { PnAndamento->Comenta(DbgAcompanhamento->NaColuna("prazo")); });
    paginas.AoComplementar += [this] { PnAndamento->Complementa(); };

    excluir_ = Botao(
        "Excluir", "excluir", [this] { BtExcluirClick(); }, "Excluir Acompanhamento");
    // The same panel serves this button and Acompanhamento; the flag tells forwarding from a plain
    // follow-up.
    responsabilizar_ = Botao(
        "Responsa&bilizar", "paradireita", [this] { PnNovoAndamento->Abre(true); },
        "Encaminha o Atendimento para outro Responsável");
    reabrir_ = Botao(
        "Reabrir", "refresh", [this] { BtReabrirClick(); }, "Reabrir a Atividade Concluída");
    QWidget* botoes = Linha(
        {Botao(
             "&Acompanhamento", "incluir", [this] { PnNovoAndamento->Abre(false); }, "Novo Acompanhamento"),
         responsabilizar_,
         Botao(
             "&Capturar", "download", [this] { BtCapturarClick(); }, "Capturar a Responsabilidade do Atendimento"),
         excluir_, reabrir_, Mola()});
    Encaixa(this, Coluna({DbgAcompanhamento, botoes}));

    // The buttons depend on both the activity and the current row, so they are worked out again on
    // a load as well as on a move.
    ficha_.AoCarregar += [this] { AtualizaBotoes(); };
    andamento_.DepoisDeMover += [this] {
        AtualizaBotoes();
        // The stamp reloads the rows, which must not happen under the move.
        Depois(this, [this] { Ve(); });
    };
}

QWidget* TAcompanhamentoDaAtividade::LegendaDosIcones() {
    return Linha({Figura(IconeDoResponsavel, 16), Nota("Responsável"), Figura(IconeDoCriador, 16), Nota("Criador")});
}

// The ficha does the sorting; the grid only highlights the column.
void TAcompanhamentoDaAtividade::Ordena(const QString& campo) {
    ficha_.OrdenaAndamentos(campo);
    DbgAcompanhamento->DestacaColuna(campo);
}

bool TAcompanhamentoDaAtividade::DoUsuario() const {
    return !andamento_.Vazio() && EhOUsuario(andamento_["atendente"].Texto());
}

void TAcompanhamentoDaAtividade::Ve() {
    // The test of "lido" also ends the chain: the stamp reloads the rows, which may call Ve again,
    // and it then finds the row already seen. Nothing is stamped while the forwarding panel is
    // open.
    if (!DoUsuario() || !andamento_["lido"].Data().Vazia() || PnNovoAndamento->Aberto()) return;
    MarcaVisto(ficha_.Visao, andamento_["recno"].Inteiro());
    ficha_.ReleAndamentos();
}

void TAcompanhamentoDaAtividade::AtualizaBotoes() {
    if (!ficha_.Aberta()) return;
    const TDataHora fim = andamento_["fim"].DataHora();
    excluir_->setEnabled(!andamento_.Vazio() && PodeExcluirAndamento(ficha_.Lida(), fim));
    // The responsible can always forward; the creator only while the current follow-up has no end.
    responsabilizar_->setEnabled(EhOUsuario(ficha_.Responsavel()) || (EhOUsuario(ficha_.Criador()) && fim.Vazia()));
    // Reopening is offered for a finished activity, unless the view is that of the concluded ones.
    reabrir_->setVisible(!ficha_.Visao.Concluidas && !ficha_.Lida()["fim"].Data().Vazia());
}

void TAcompanhamentoDaAtividade::Pinta(const TRegistro& linha, const TCampo& campo, TCelula& celula) const {
    using namespace Cores;
    const auto cores = [&](const QColor& texto, const QColor& fundo) {
        celula.Cor = texto;
        celula.Fundo = fundo;
    };
    const QString pessoa = linha["atendente"].Texto();
    const bool visto = !linha["lido"].Data().Vazia(), encerrado = !linha["fim"].Data().Vazia();
    const bool propria = EhOUsuario(pessoa), criador = pessoa == ficha_.Criador();

    if (!Iguais(campo.Nome(), "atendente")) {
        // In the columns other than the person's, the user's own unseen row stands out in yellow.
        // Otherwise the text is green when ended, black when seen and red when unseen.
        if (propria && !visto) return cores(Preto, Amarelo);
        cores(encerrado ? Verde : visto ? Preto : Vermelho, Branco);
    } else if (pessoa == ficha_.Responsavel() && !(criador && encerrado)) {
        // Being responsible outranks being creator, except in an ended row of someone who is both,
        // which falls to the creator's colours.
        cores(Branco, Vinho);
        celula.Figura = Icone(IconeDoResponsavel);
    } else if (criador) {
        cores(Preto, Branco);
        celula.Figura = Icone(IconeDoCriador);
    } else if (propria || Iguais(pessoa, Destacado)) {
        cores(Branco, Marinho);
    } else {
        // Other people's names show the state in the background: ended first, then seen, then
        // unseen.
        cores(Branco, encerrado ? Verde : visto ? Cores::Atencao : Vinho);
    }
}

// The record number is kept across the reread and compared afterwards. If row 12 was chosen and
// the cursor now stands on 15, the result is false and the callers give up.
bool TAcompanhamentoDaAtividade::ReleOEscolhido() {
    const TValor escolhido = andamento_["recno"].Valor();
    ficha_.ExigeEmDia();
    return andamento_["recno"].Valor() == escolhido;
}

void TAcompanhamentoDaAtividade::Aciona() {
    if (andamento_.Vazio() || !ReleOEscolhido()) return;
    const auto igualAoInicio = [this](const char* coluna) {
        return andamento_[coluna].DataHora() == andamento_["inicio"].DataHora();
    };
    // The row written at creation is known by its times: created at 10:00 with "lido", "ciente"
    // and "fim" also at 10:00, it is locked. An end at 10:05 would leave it open to change.
    const bool daCriacao = Iguais(andamento_["atendente"].Texto(), ficha_.Criador()) &&
                           std::ranges::all_of(std::array{"lido", "ciente", "fim"}, igualAoInicio);
    Exige(!daCriacao, " não é possível alterar um lançamento original da criação da Atividade !!!", DbgAcompanhamento);

    const QString coluna = DbgAcompanhamento->CampoAtual()->Nome().toLower();
    const bool ciente = !andamento_["ciente"].Data().Vazia();
    if (coluna == "fim" && !ciente) {
        // The cursor moves to "ciente" before the refusal, so in the user's own row the next space
        // bar opens the acknowledgement that was missing.
        DbgAcompanhamento->SelecionaColuna("ciente");
        Recusa(RecusaSemCiente, DbgAcompanhamento);
    }
    // Alert, acknowledgement and end belong to the person of the row; anybody else who acts on
    // them gets the comment panel.
    const bool doDono = coluna == "alerta" || coluna == "ciente" || coluna == "fim";
    if (coluna == "atendente" || coluna == "prazo" || (doDono && !DoUsuario())) {
        PnAndamento->Comenta(coluna == "prazo");
    } else if (coluna == "fim") {
        Conclui();
    } else if (coluna == "alerta" || (coluna == "ciente" && !ciente)) {
        // One panel serves both, and the flag tells them apart. In the user's own row a filled
        // "ciente" does nothing, as do "inicio", "lido" and "duracao" in any row.
        PnPrimeiroLembrete->Abre(coluna == "ciente");
    }
}

void TAcompanhamentoDaAtividade::Conclui() {
    // Pending edits are written first, so that the conclusion does not overtake them.
    ficha_.GravaPendente();
    // The responsible concludes the activity in its panel, while anyone else ends only this
    // follow-up.
    if (EhOUsuario(ficha_.Responsavel())) return PnConclusao->Abre();
    EncerraAndamento(ficha_.Chave(), andamento_["recno"].Inteiro());
    ficha_.Alterou();
}

void TAcompanhamentoDaAtividade::BtCapturarClick() {
    // The reread comes before the check, so that ExigeCapturavel judges current data and the user
    // is asked only if capture is possible.
    ficha_.ExigeEmDia();
    RecusandoEm(window(), [this] { ExigeCapturavel(ficha_.Lida()); });
    if (!Confirma(", Deseja Ficar Responsável por esta atividade [" + ficha_.Numero() + "] ?")) return;
    CapturaAtividade(ficha_.Chave());
    ficha_.Alterou();
}

void TAcompanhamentoDaAtividade::BtReabrirClick() {
    // An edit stays as it is: saved first, a return to the client would archive the activity.
    ficha_.ExigeEmDia();
    if (!Confirma(", Deseja Reabrir a atividade [" + ficha_.Numero() + "] ?")) return;
    ReabreAtividade(ficha_.Numero());
    ficha_.Alterou();
    ficha_.AvisaDaReabertura();
}

void TAcompanhamentoDaAtividade::BtExcluirClick() {
    // Its owner may have written in it since.
    if (!ReleOEscolhido()) return;
    // Taken before the question, so that the row deleted is the one the user was asked about.
    const qint64 recno = andamento_["recno"].Inteiro();
    if (!Confirma(", Deseja Excluir este o acompanhamento de [" + andamento_["atendente"].Texto() +
                  "] Acompanhamento ?"))
        return;
    ExcluiAndamento(ficha_.Chave(), recno);
    ficha_.Rele();
}

}  // namespace torvic
