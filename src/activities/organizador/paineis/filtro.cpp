/*
 * Holds the search criteria of the organizer in its fields and hands them over as one structure.
 * The panel does not search: its buttons raise `AoFiltrar`, and `Filtro` reads the fields whenever
 * it is called. Opening it refreshes the lists to choose from, `Define` fills the fields from
 * outside, and `SegueApelidos` keeps the names of people current.
 */
#include "activities/organizador/paineis/filtro.h"

#include "activities/dados/equipe.h"
#include "activities/organizador/ficha.h"
#include "activities/organizador/pecas.h"
#include "common/tabelas/listas.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Taking the common base lets edits, combos and dates be cleared in one list.
void Limpa(std::initializer_list<TControleDeDados*> controles) {
    for (TControleDeDados* controle : controles) controle->Limpa();
}

}  // namespace

TFiltroDoOrganizador::TFiltroDoOrganizador(TForm* janela) : TPainelFlutuante(janela, "Filtrar Atividade") {
    MontaCampos();
    AbreTabelaPeloIcone(FtAssunto->lineEdit(), "Click aqui para Editar a Tabela de Assunto",
                        [this] { EditaAssuntos(FtAssunto->Texto()); });
    Rodape()->Adiciona("&Filtrar", "filtro", [this] { AoFiltrar(); });
    Rodape()->Adiciona("&Limpar", "limpar", [this] { LimparCamposClick(); });
    Rodape()->Adiciona("&Anular", "cancelar", [this] {
        // The fields are cleared before the event, so that a subscriber calling `Filtro` already
        // reads them empty.
        LimparCamposClick();
        AoFiltrar();
    });
    Rodape()->AdicionaSaida();
}

void TFiltroDoOrganizador::MontaCampos() {
    FtAcompanhamento->setObjectName("FtAcompanhamento");
    const auto periodo = [](const QString& titulo, const TPeriodo& campos) {
        return Grupo(titulo, {Linha({campos.Inicio, campos.Fim})});
    };
    Monta({Colunas(3, {{"Cliente / Assunto :", FtCliente},
                       {"Contato", FtContato},
                       {"Documento", FtDocumento},
                       {"Prioridade", FtPrioridade},
                       {"Número", FtNumero},
                       {"Criador", FtOperador},
                       {"Avisos", FtAviso},
                       {"Responsável", CbTecnico},
                       {"Atividade :", FtResumoProblema},
                       {"Setor Responsável", FtSetor},
                       {"Empresa:", FtEmpresa},
                       ConformeChave("ostrelaassuntoespecificovisivel", Linha({{"Assunto :", FtAssunto}}))}),
           Linha({periodo("Período da Abertura", abertura_), periodo("Período da Conclusão", conclusao_),
                  periodo("Período do Prazo", prazo_)}),
           Linha({CkAtraso, CkNaoConcluido, CkFiltrar50, Mola()}),
           Linha({{"Acompanhamento", FtAcompanhamento},
                  {"Início alerta :", alerta_.Inicio},
                  {"Fim alerta :", alerta_.Fim}}),
           situacao_});
}

void TFiltroDoOrganizador::FiltroOffClick() {
    // This combo is not editable, so the blank line is the way to choose no priority.
    PreencheCombo(FtPrioridade, {.Tabela = "priori", .Campo = "prioridade", .LinhaEmBranco = true});
    PreencheCombo(FtResumoProblema, {.Tabela = "icatividade", .Campo = "nomeatividade", .PrimeiraMaiuscula = true});
    PreencheCombo(FtAssunto, {"assunto", "assunto"});
    // Any changed nickname raises the event, even if no field held the old one. The fields are
    // renamed before the lists below are replaced.
    if (SegueApelidos()) AoFiltrar();
    const TEquipeDeAtividades equipe(DataServidor());
    for (TCombo* pessoa : {FtOperador, CbTecnico, FtAcompanhamento}) pessoa->DefineItens(equipe.Nomes);
    FtSetor->DefineItens(equipe.Setores);
    Mostra(FtCliente);
}

// Sector, company, the deadline and alert periods and the check boxes are left as they are;
// `Define` sets those itself.
void TFiltroDoOrganizador::LimparCamposClick() {
    Limpa({CbTecnico, FtAviso, FtOperador, FtAssunto, FtAcompanhamento, FtResumoProblema, FtCliente, FtContato,
           FtNumero, FtDocumento, FtPrioridade, abertura_.Inicio, abertura_.Fim, conclusao_.Inicio, conclusao_.Fim});
    situacao_->DefineIndice(0);
}

void TFiltroDoOrganizador::Define(const TAberturaOrganizador& abertura) {
    LimparCamposClick();
    Limpa({FtSetor, FtEmpresa, prazo_.Inicio, prazo_.Fim, alerta_.Inicio, alerta_.Fim});
    FtNumero->DefineTexto(abertura.Numero);
    FtCliente->DefineTexto(abertura.Cliente);
    FtDocumento->DefineTexto(abertura.Documento);
    FtAcompanhamento->DefineTexto(abertura.Acompanhamento);
    const bool daAtividade = abertura.Situacao == TSituacaoAndamento::NaoConcluido && abertura.Acompanhamento.isEmpty();
    // The enum value is used directly as the radio's index, and `Filtro` converts it back, so the
    // items and the enum must keep the same order.
    if (!daAtividade) situacao_->DefineIndice(static_cast<int>(abertura.Situacao));
    CkNaoConcluido->Marca(daAtividade);
    CkAtraso->Marca(false);
    // Has to come after `FtAcompanhamento` is filled, since `Exibe50` looks at it: with a person
    // there and `Concluidas` false, the box is unticked.
    Exibe50(abertura.Concluidas);
}

bool TFiltroDoOrganizador::SegueApelidos() {
    bool mudou = false;
    // Somebody whose nickname was blanked is not returned, so the last one known stays in
    // `apelidos_`.
    for (const TLinha& pessoa : LeSql("select recno,apelido from vendedor where apelido<>''")) {
        const QString novo = pessoa["apelido"].Texto();
        // Stores the new nickname and yields the previous one in a single step. The first time a
        // `recno` appears the map creates an empty entry, so the first call only takes notes. If
        // `recno` 7 had "A" and now has "B", fields showing "A" change to "B" and the result is
        // true.
        const QString antigo = std::exchange(apelidos_[pessoa["recno"].Inteiro()], novo);
        if (antigo.isEmpty() || antigo == novo) continue;
        mudou = true;
        for (TCombo* campo : {FtOperador, CbTecnico, FtAcompanhamento}) {
            if (Iguais(campo->Texto(), antigo)) campo->DefineTexto(novo);
        }
    }
    return mudou;
}

TFiltroDeAtividades TFiltroDoOrganizador::Filtro() const {
    // Only the day matters for the opening, conclusion and deadline periods, so the time is
    // dropped; the alert period keeps its full moment.
    const auto dia = [](TEditData* edit) { return MomentoDigitado(edit).Data; };
    return {.Cliente = FtCliente->Texto(),
            .Contato = FtContato->Texto(),
            .Documento = FtDocumento->Texto(),
            .Prioridade = FtPrioridade->Texto(),
            .Numero = FtNumero->Texto(),
            .Criador = FtOperador->Texto(),
            .Avisos = FtAviso->Texto(),
            .Responsavel = CbTecnico->Texto(),
            .Atividade = FtResumoProblema->Texto(),
            .Assunto = FtAssunto->Texto(),
            .InicioAbertura = dia(abertura_.Inicio),
            .FimAbertura = dia(abertura_.Fim),
            .InicioConclusao = dia(conclusao_.Inicio),
            .FimConclusao = dia(conclusao_.Fim),
            .InicioPrazo = dia(prazo_.Inicio),
            .FimPrazo = dia(prazo_.Fim),
            .Setor = FtSetor->Texto(),
            .Empresa = FtEmpresa->Texto(),
            .Atraso = CkAtraso->Marcado(),
            .NaoConcluido = CkNaoConcluido->Marcado(),
            .Exibir50 = CkFiltrar50->Marcado(),
            .Acompanhamento = FtAcompanhamento->Texto(),
            .Situacao = static_cast<TSituacaoAndamento>(situacao_->Indice()),
            .InicioAlerta = MomentoDigitado(alerta_.Inicio),
            .FimAlerta = MomentoDigitado(alerta_.Fim)};
}

}  // namespace torvic
