/*
 * Lists the active user's activities in a read-only grid and opens the PDF procedure of the
 * selected one. The constructor loads the joined rows into an in-memory dataset, which the grid,
 * the summary memo and the footer totals then share, so the load has to come before they are
 * built. A double click or Return on the grid checks that a procedure exists, then downloads,
 * unpacks and opens it. The second form is a bare window that reads no data.
 */
#include "activities/responsabilidades/responsabilidades.h"

#include <QFileInfo>

#include "activities/mensageiro/colegas.h"
#include "activities/mensageiro/pecas.h"
#include "common/servicos/downloads.h"
#include "core/arquivos.h"
#include "core/avisos/pecas.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/processo.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/textos.h"

namespace torvic {
namespace {

constexpr char Orientacao[] =
    "Aqui estão suas atividades com os procedimentos definidos pra cada uma delas, esteja atento(a) para ver clikando "
    "no icone ao lado da atividade pra ver como proceder.";

// The grid's icon, the footer's count and the check before opening all use this one test, so they
// cannot disagree. A link made of blanks counts as none.
bool TemProcedimento(const TRegistro& atividade) {
    return !atividade["linkbrisapdf"].Texto().trimmed().isEmpty();
}

/// Fetched anew each time, since the firm may have revised it.
void AbreProcedimento(qint64 idAtividade) {
    // The file name comes from the activity's id, not from the text of `linkbrisapdf`. Activity 42
    // gives `pdf42.zip`, fetched from `/public/procedimentos/pdf/`, which must hold `pdf42.pdf`.
    const QString nome = "pdf" + QString::number(idAtividade);
    const QString pasta = "procedimentos/pdf/";
    const QString zip = PreparaCaminho(pasta + nome + ".zip");
    const QString pdf = CaminhoPrograma(pasta + nome + ".pdf");
    // Removes the earlier archive first, so that no outdated copy stays under this name when the
    // download does not happen.
    ApagaArquivo(zip);
    // With no download area set, the download fails without a word.
    if (!DownloadsConfigurados()) return AvisaFalhaDownload(nome + ".zip");
    // A failed download or unpacking ends the function here, so a PDF left by an earlier opening
    // is not shown as if it were the current one.
    if (!BaixaArquivo("/public/" + pasta + nome + ".zip", zip)) return;
    if (!Descompacta(zip, QFileInfo(zip).path(), nome + ".pdf")) return;
    Exige(AbreArquivoNoDesktop(pdf), ", não foi possível abrir o arquivo " + pdf);
}

}  // namespace

TFrmTcAtividade::TFrmTcAtividade()
    : TForm(" Atividades com procedimentos de " + Variaveis.UsuarioAtivo, "FrmTcAtividade") {
    // Lives until the constructor returns, so it spans both the query and the building of the
    // window.
    const TTrabalhoLongo trabalho("Montando atividades", TTrabalhoLongo::Inteiro);
    // The inner join drops assignments whose activity has no row in `icatividade`, so they are
    // neither shown nor counted.
    vendedorAtividade_.AbreEmMemoria(
        LeSql({"select id_atividade,linkbrisapdf,nomeatividade,descricaoatividade from vendedoratividade v "
               "join icatividade i on v.id_atividade=i.recno where v.id_vendedor=? order by nomeatividade",
               Variaveis.IdUsuario}));
    vendedorAtividade_.SomenteLeitura = true;

    QLabel* nome = Letreiro(PrimeiraMaiuscula(Variaveis.UsuarioAtivo), Cores::Texto, 0, true);
    nome->setAlignment(Qt::AlignCenter);
    QLabel* orientacao = Letreiro(Orientacao, Cores::Texto, 11);
    orientacao->setWordWrap(true);
    // Bound to the same dataset as the grid, so it follows the current row with no code of its
    // own.
    auto* resumo = new TMemo(vendedorAtividade_, "descricaoatividade", {.SomenteLeitura = true});
    Monta({{Linha({{Coluna({{Retrato(FotoDoUsuario(), {110, 90}), 0}, nome}), 0}, {orientacao, 1}}), 0},
           {Divisao(Qt::Horizontal, {{MontaGrade(), 3}, {ComFaixa("Resumo", resumo), 2}}), 1}});
    // The totals are worked out once, here, from the rows loaded above; they do not follow later
    // changes.
    Rodape()->AdicionaAEsquerda(Legenda(Totais()));
    Rodape()->Adiciona("&Ampliar", "oculos", [this] { BtMemoRegraAmpliarClick(); });
    Rodape()->AdicionaSaida();
    DefineTamanho(860, 520);
    Centraliza(this);
}

QWidget* TFrmTcAtividade::MontaGrade() {
    DbgAtividade->setObjectName("DbgAtividade");
    DbgAtividade->Liga(vendedorAtividade_, {{"linkbrisapdf", "PDF brisal"}, {"nomeatividade", "Nome Atividade"}});
    DbgAtividade->DefineProporcoes({20, 80});
    DbgAtividade->SomenteLeitura = true;
    DbgAtividade->LinhaInteira = true;
    // The two icons are captured by value, so they are made once and not at each painting of a
    // cell. Only the link column is changed: its text is removed and the icon alone tells whether
    // there is a procedure.
    DbgAtividade->AoPintar = [com = Icone("pdf"), sem = Tingido(Icone("nao"), Cores::Borda)](
                                 const TRegistro& linha, const TCampo& campo, TCelula& celula) {
        if (!Iguais(campo.Nome(), "linkbrisapdf")) return;
        celula.Texto.clear();
        celula.Figura = TemProcedimento(linha) ? com : sem;
    };
    AoDuploClique(DbgAtividade, [this] { DbgAtividadeDblClick(); });
    AoTeclar(DbgAtividade, Qt::Key_Return, [this] { DbgAtividadeDblClick(); });
    return DbgAtividade;
}

QString TFrmTcAtividade::Totais() const {
    const int total = vendedorAtividade_.Total();
    int comProcedimento = 0;
    // Each test adds 1 or 0. With 8 activities of which 6 have a procedure, the percentage below
    // is 100.0 * 6 / 8 = 75; with no activities the condition gives 0 and avoids dividing by zero.
    for (const TRegistro& atividade : vendedorAtividade_) comProcedimento += TemProcedimento(atividade);
    return QString(" Qtde =%1 com Procedimento =%2 Concluído = %3 %")
        .arg(total)
        .arg(comProcedimento)
        .arg(FormataReal(MascaraMoeda, total ? 100.0 * comProcedimento / total : 0));
}

void TFrmTcAtividade::DbgAtividadeDblClick() {
    // An empty list has no current row to read, yet the double click and Return can still arrive
    // here.
    if (vendedorAtividade_.Vazio()) return;
    const TRegistro atividade = vendedorAtividade_.Atual();
    Exige(TemProcedimento(atividade),
          " não existe Procedimento para [" + atividade["nomeatividade"].Texto() + "] cobre o gestor de qualidade !!!",
          DbgAtividade);
    AbreProcedimento(atividade["id_atividade"].Inteiro());
}

void TFrmTcAtividade::BtMemoRegraAmpliarClick() {
    if (vendedorAtividade_.Vazio()) return;
    // Shows the same text as the memo beside the grid, in a viewer titled with the activity's
    // name.
    VisualizarTexto({.Texto = vendedorAtividade_["descricaoatividade"].Texto(),
                     .Titulo = "Resumo de " + vendedorAtividade_["nomeatividade"].Texto(),
                     .Controle = DbgAtividade});
}

TOstrelaOrganizerGestaoResumoPessoal::TOstrelaOrganizerGestaoResumoPessoal()
    : TForm("Resumo pessoal estatistico das atividades", "OstrelaOrganizerGestaoResumoPessoal") {
    setWindowFlag(Qt::WindowStaysOnTopHint);
    Rodape()->AdicionaSaida();
    DefineTamanho(460, 240);
    Centraliza(this);
}

}  // namespace torvic
