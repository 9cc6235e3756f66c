/*
 * Lists the lessons of one module from a remote database and opens the chosen one's address in the
 * web browser. The constructor fills the module list, ties its changes to a new query and runs the
 * first query itself, so the window opens with its lessons loaded. Grid, address and description
 * share one dataset, and the address to play is read from that same dataset.
 */
#include "app/janelas/video_aulas.h"

#include <QLabel>
#include <QPushButton>

#include "common/servicos/internet.h"
#include "common/servicos/servicos.h"
#include "core/avisos.h"
#include "core/mensagem.h"
#include "platform/system/processo.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

class TFrmMestre : public TForm {
public:
    TFrmMestre() : TForm(" Você está conectado ao servidor brisal da Torvic na Google", "FrmMestre") {
        // Lower-casing before the distinct makes "Estoque" and "estoque" a single entry.
        const QStringList modulos = net_.Consulta("select distinct lower(modulo) from videoaula order by 1").Textos();
        videoAula_.SomenteLeitura = true;
        CbModulo = new TCombo({.Itens = modulos, .Largura = 40});
        grade_ = new TGrade(videoAula_, {{"datahora", "Data hora atualizado", 0, "dd/mm/yyyy hh:mm"},
                                         {"titulo", "Título da vídeo aula"}});
        grade_->SomenteLeitura = grade_->LinhaInteira = true;
        grade_->DefineProporcoes({22, 78});
        grade_->AoClicarTitulo = [this](TCampo& campo) { Abre(campo.Nome(), Identificador(campo.Nome())); };
        auto* descricao = new TMemo(videoAula_, "resumo", {.Linhas = 4});
        descricao->setToolTip("Descrição do conteúdo da vidéo aula");
        descricao->setFocusPolicy(Qt::ClickFocus);

        Monta({Linha({{"Escolha um Módulo para assistir as aulas", CbModulo}}), LbAulas, grade_,
               Linha({{"Local", new TEdit(videoAula_, "localweb")},
                      Botao(
                          "Tocar", "play", [this] { BtPlayClick(); }, "Click para ver o video")}),
               descricao});
        Rodape()->Adiciona(
            "Sair (esc)", "saida", [this] { close(); }, "Sair");
        DefineTamanho(820, 560);

        CbModulo->AoAlterar += [this] { CbModuloChange(); };
        // With an empty list value(0) gives an empty string, where an index would be out of range.
        CbModulo->DefineTexto(modulos.value(0));
        CbModuloChange();
    }

private:
    // A newly chosen module starts with its latest lessons, whatever heading was clicked before.
    void CbModuloChange() { Abre("datahora", "datahora desc"); }

    // The module is read from the combo at each query, so ordering by another column stays within
    // the module on show.
    void Abre(const QString& coluna, const TSql& ordem) {
        videoAula_.Abre(net_, {.Tabela = "videoaula", .Condicao = {"modulo=?", CbModulo->Texto()}, .Ordem = ordem});
        grade_->DestacaColuna(coluna);
        LbAulas->setText("Vídeo aula = " + QString::number(videoAula_.Total()));
    }

    void BtPlayClick() {
        const QString endereco = videoAula_["localweb"].Texto().trimmed();
        if (endereco.isEmpty()) return;
        Exige(AbreEnderecoWeb(endereco), ", não consegui abrir o endereço [" + endereco + "] !!!");
        MostraAlerta("Um momento enquanto conecto com YouTube...", 5);
    }

    // Declared before the dataset that reads through it, so it is built first and destroyed last.
    TConexao net_{BancoDoServico("videoaula")};
    TDataset videoAula_;
    TCombo* CbModulo;
    TGrade* grade_;
    QLabel* LbAulas = Faixa("Vídeo aula");
};

}  // namespace

void MostraVideoAulas() {
    // Tested before the form exists, because its constructor already queries the lesson database.
    Exige(!Servico("videoaula/endereco").isEmpty() && InternetAtiva(),
          ", não é possível acessar as vídeo aulas pois seu dispositivo não está conectado a internet !!!");
    TFrmMestre().Executa();
}

}  // namespace torvic
