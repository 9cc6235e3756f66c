/*
 * Lists the files attached to an activity and lets the user send, fetch and remove them. Carrega
 * copies the rows into memory, so it has to run again after a change; sending and removing do so
 * themselves. The ficha supplies the activity and the view whose table is read.
 */
#include "activities/organizador/anexos.h"

#include <QFileDialog>

#include "activities/dados/anexos.h"
#include "core/mensagem.h"
#include "db/acesso/datasets.h"
#include "platform/system/processo.h"

namespace torvic {

TAnexosDaAtividade::TAnexosDaAtividade(TFichaDaAtividade& ficha)
    : ficha_(ficha),
      DbgAtendAnexo(new TGrade(
          anexos_, {{"atendente", "Usuário"}, {"arquivoatualizado", "Atualizado"}, {"arquivotipo", "Nome"}})) {
    DbgAtendAnexo->setObjectName("DbgAtendAnexo");
    DbgAtendAnexo->SomenteLeitura = DbgAtendAnexo->LinhaInteira = true;
    Encaixa(
        this,
        Coluna(
            {DbgAtendAnexo,
             Linha({Botao(
                        "Enviar", "upload", [this] { BtAtendAnexoEnviarClick(); }, "Enviar arquivo para area brisal"),
                    Botao(
                        "Trazer", "download", [this] { BtAtendAnexoTrazerClick(); }, "Trazer arquivos das brisal"),
                    Botao(
                        "Remover", "excluir", [this] { BtAtendAnexoExcluirClick(); }, "Apagar arquivo das brisal"),
                    Mola()})}));
}

void TAnexosDaAtividade::Carrega() {
    // The order by recno is what makes Ultimo, after a sending, land on the row with the highest
    // number.
    LeEmMemoria(anexos_, {"select * from ? where id_atendimento=? order by recno", ficha_.Visao.Anexos(),
                          ficha_.Lida()["recno"]});
}

void TAnexosDaAtividade::BtAtendAnexoEnviarClick() {
    ExigeAreaDeAnexos();
    ExigeVisaoAlteravel(ficha_.Visao);
    // The key is taken before the file dialog, so the file goes to the activity that was open at
    // the click.
    const TChaveAtividade chave = ficha_.Chave();
    const QString arquivo = QFileDialog::getOpenFileName(this, "Informe o arquivo anexo que deseja enviar para brisal");
    if (arquivo.isEmpty()) return;
    EnviaAnexo(chave, arquivo);
    Carrega();
    anexos_.Ultimo();
}

void TAnexosDaAtividade::BtAtendAnexoTrazerClick() {
    ExigeAreaDeAnexos();
    if (anexos_["arquivotipo"].Vazio()) return;
    const QString zip = TrazAnexo(ficha_.Lida(), anexos_["atendente"].Texto(), anexos_["arquivotipo"].Texto());
    if (zip.isEmpty()) return;
    // The dialog starts at the fetched file, from which the user picks what to open.
    const QString arquivo = QFileDialog::getOpenFileName(this, "Acessar arquivo baixado", zip);
    // Cancelling gives an empty name, which passes without a message; only a file that fails to
    // open is refused.
    Exige(arquivo.isEmpty() || AbreArquivoNoDesktop(arquivo),
          ", não há programa instalado que abra o arquivo " + arquivo);
}

void TAnexosDaAtividade::BtAtendAnexoExcluirClick() {
    // Checked first, since the question and the removal both need a current row.
    Exige(!anexos_.Vazio(), " arquivo vazio !!!", DbgAtendAnexo);
    ExigeAreaDeAnexos();
    if (!Confirma(", remove o anexo [" + anexos_["arquivotipo"].Texto() + "] ?")) return;
    RemoveAnexo(ficha_.Visao, ficha_.Criador(), anexos_.Atual());
    Carrega();
}

}  // namespace torvic
