/*
 * Runs the indexing routine that the user ticks, or one that the start-up names, and shows its
 * progress in the same window. SigaIndexaClick turns the ticked box into a routine and asks for
 * confirmation, while IndexaSemPerguntar skips both steps. The two paths meet in Indexa, which
 * hands IndexarAgora two callbacks that feed the labels and the gauge, then passes the failed
 * tables to ConfereEstruturacao, whose answer becomes the result.
 */
#include "maintenance/integridade/form_indexa.h"

#include "core/mensagem.h"
#include "platform/widgets/progresso/gauge.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

TFormIndexa::TFormIndexa()
    : TForm("Verificação de Integridade dos arquivos", "FormIndexa"),
      CkRede(new QCheckBox("Indexar arquivos da rede")),
      CkLocal(new QCheckBox("Indexar arquivos Local")),
      CkTmp(new QCheckBox("Indexar arquivos Tmp")),
      CkEstrutura(new QCheckBox("Atualizar Estrutura (exclusivo)")),
      Ga01(new TGauge) {
    auto* logo = Legenda();
    logo->setPixmap(windowIcon().pixmap(96));
    logo->setAlignment(Qt::AlignCenter);
    logo->setMinimumWidth(130);
    DefineFonte(LbEtapa1, true);
    Ga01->Inicia(5);
    Monta({Linha({{logo, 0}, Grupo("Tipo de indexação", {CkRede, CkLocal, CkTmp, CkEstrutura})}),
           Linha({LbEtapa1, Mola(), LbNomeArquivo}), Ga01});
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { SigaIndexaClick(); }, "Executar");
    Rodape()->AdicionaSaida("Sair de IndexarDoc");
    setMinimumWidth(480);

    // CkEstrutura excludes the other three, which may be ticked together. Unticking also fires
    // toggled, but with false, which both handlers ignore, so they cannot set each other off in a
    // loop.
    for (QCheckBox* opcao : {CkRede, CkLocal, CkTmp}) {
        Conecta(opcao, &QCheckBox::toggled, [this](bool marcada) {
            if (marcada) CkEstrutura->setChecked(false);
        });
        Conecta(CkEstrutura, &QCheckBox::toggled, [opcao](bool marcada) {
            if (marcada) opcao->setChecked(false);
        });
    }
}

bool TFormIndexa::IndexaSemPerguntar(TRotinaIndexa rotina) {
    TFormIndexa form;
    // Nobody clicks here: the tick only lets the window show which routine is running.
    form.Opcao(rotina)->setChecked(true);
    form.show();
    return form.Indexa(rotina);
}

void TFormIndexa::SigaIndexaClick() {
    using enum TRotinaIndexa;
    // The first one ticked decides: each covers those after it.
    const std::array rotinas = {Estrutura, Rede, Local, Tmp};
    // With Rede and Tmp both ticked, the search stops at Rede and Tmp does not get a run of its
    // own.
    const auto rotina = std::ranges::find_if(rotinas, [this](auto uma) { return Opcao(uma)->isChecked(); });
    // The lines below dereference rotina, so this check has to stay ahead of them.
    Exige(rotina != rotinas.end(), " é necessário marcar que tipo de indexação deseja fazer !!!", CkRede);
    const bool sim = Pergunta({.Texto = " deseja fazer a verificação de integridade dos arquivos ?",
                               .Titulo = "Responda-me",
                               .Cor = Cores::Amarelo,
                               .Tempo = 20});
    // The order of the tests matters: Indexa runs only after a yes. Estrutura and Tmp leave the
    // window open with no closing message, even on success.
    if (!sim || !Indexa(*rotina) || *rotina == Estrutura || *rotina == Tmp) return;
    Mensagem({.Texto = " todos os arquivo foram indexados !!! ", .Cor = Cores::Verde});
    accept();
}

QCheckBox* TFormIndexa::Opcao(TRotinaIndexa rotina) const {
    switch (rotina) {
        case TRotinaIndexa::Estrutura: return CkEstrutura;
        case TRotinaIndexa::Rede: return CkRede;
        case TRotinaIndexa::Local: return CkLocal;
        case TRotinaIndexa::Tmp: break;
    }
    return CkTmp;
}

bool TFormIndexa::Indexa(TRotinaIndexa rotina) {
    // The inner function ends the life of trabalho before the failures are reported, so the long
    // job is over by the time ConfereEstruturacao runs.
    const QStringList falhas = [&] {
        TTrabalhoLongo trabalho(TMostrador{.Gauge = Ga01, .Texto = LbNomeArquivo});
        const auto etapa = [&](const QString& texto) {
            LbEtapa1->setText(texto);
            trabalho.Etapa({});
        };
        const auto tabela = [&](const QString& nome, int feitas, int total) {
            trabalho.Avanca(feitas, total);
            trabalho.Etapa(nome);
        };
        return IndexarAgora(rotina, {etapa, tabela});
    }();
    LbNomeArquivo->clear();
    // The gauge ends full even when some tables failed.
    Ga01->DefinePosicao(Ga01->maximum());
    return ConfereEstruturacao(falhas);
}

}  // namespace torvic
