/*
 * Shows the window in which one call or visit is recorded. The outcome chosen decides whether the
 * moment entered is that of a return or of the conclusion, and a new moment is proposed whenever
 * it changes. Saving checks the entries before IncluiContato writes them, and a snapshot of the
 * fields tells whether closing has to ask first.
 */
#include "finance/cobranca/form_contato.h"

#include "common/dialogs/f3.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "finance/acordos/acordo.h"
#include "finance/cobranca/contatos.h"
#include "finance/titulos/datas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Leaves room, in a blob of 64 KB, for every character to be a line break.
constexpr int MaiorObservacao = 32000;

// Starts from tomorrow, so a Friday normally gives Monday at 9:00, or a later day if that one is
// not a working day.
TDataHora ProximaManhaUtil(TData hoje) {
    TData dia = hoje + 1;
    while (!dia.DiaUtil()) dia = dia + 1;
    return {dia, {9, 0}};
}

}  // namespace

TFormContato::TFormContato(const TDivida& divida, int titulo)
    : TForm("Registro de contato", "CobrancaContato"), cliente_(divida.Devedor->Ficha) {
    QStringList itens;
    for (const TTituloVencido* vencido : divida.Titulos) {
        titulos_.push_back(*vencido);
        itens << vencido->Documento + "  ·  " + Texto(vencido->Vencimento) + "  ·  " + Formatada(vencido->Corrigido);
    }
    // One more entry, with no document, stands for the item added next, so that each index of the
    // combo has its entry here. It takes the company of the initial title, or what CredoraDe gives
    // when there are no titles.
    titulos_.push_back({.Empresa = titulos_.empty() ? CredoraDe(cliente_) : titulos_.at(titulo).Empresa});
    Titulo->DefineItens(itens << "Nenhum em especial");
    Titulo->setCurrentIndex(std::max(titulo, 0));

    Monta({Faixa(cliente_.Fantasia),
           {"Título", Titulo},
           Linha({{"Falou com", Contato, 2}, {"Ocorrência [F3]", Ocorrencia, 3}}),
           {"Observação", Observacao},
           Linha({{Desfecho, 1}, {"Data e hora", Momento, 0}})});
    Rodape()->Adiciona(
        "&Gravar", "gravar", [this] { BtGravarClick(); }, "Gravar o contato (Alt + G)");
    Rodape()->Adiciona(
        "Cancelar", "cancelar", [this] { close(); }, "Sair sem gravar (Esc)");
    setMinimumWidth(600);

    ComboF3AoEntrar(Ocorrencia, {.Tabela = "taboco", .Coluna = "ocorrencia", .Proximo = Observacao});
    Desfecho->AoAlterar += [this] { PropoeMomento(); };
    PropoeMomento();
    // Taken after the proposed moment is filled in, or an untouched form would count as changed.
    retrato_.Tira(this);
}

void TFormContato::Mostrou() {
    Foco(Contato);
}

void TFormContato::Fechando() {
    if (retrato_.Mudou() && !Confirma(", abandona o contato sem gravar ?")) Aborta();
}

// Also runs on a change of outcome, so a moment already typed is replaced.
void TFormContato::PropoeMomento() {
    const TDataHora agora = DataHoraServidor();
    Momento->DefineDataHora(Retorna() ? ProximaManhaUtil(agora.Data) : agora);
}

void TFormContato::BtGravarClick() {
    const qint64 ocorrencia = IdDaOcorrencia(Ocorrencia->Texto());
    Exige(ocorrencia > 0, ", escolha uma ocorrência da tabela !!!", Ocorrencia);
    Exige(Observacao->Texto().size() <= MaiorObservacao, ", a observação é longa demais !!!", Observacao);
    Exige(Momento->Valida(), ", data e hora incorretas !!!", Momento);
    const TData hoje = DataServidor();
    Exige(!Retorna() || Momento->Data() >= hoje, ", a data do retorno já passou !!!", Momento);
    Exige(Retorna() || Momento->Data() <= hoje, ", a data da conclusão ainda não chegou !!!", Momento);
    if (Retorna()) ExigeAno(Momento->Data(), hoje, "do retorno", Momento);

    const TTituloVencido& titulo = titulos_.at(Titulo->currentIndex());
    TContatoCobranca contato{.Empresa = titulo.Empresa,
                             .Documento = titulo.Documento,
                             .Contato = Contato->Texto().trimmed(),
                             .IdOcorrencia = ocorrencia,
                             .Observacao = Observacao->Texto().trimmed()};
    (Retorna() ? contato.Retornar : contato.Concluido) = Momento->DataHora();
    IncluiContato(cliente_, contato);
    // Renewed because the fields now equal what was written, and closing must not ask about them.
    retrato_.Tira(this);
    accept();
}

}  // namespace torvic
