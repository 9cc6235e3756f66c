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

void Limpa(std::initializer_list<TControleDeDados*> controles) {
    for (TControleDeDados* controle : controles) controle->Limpa();
}

}  // namespace

TFiltroDoOrganizador::TFiltroDoOrganizador(TForm* janela) : TPainelFlutuante(janela, "Filtrar Atividade") {
    MontaCampos();
    AbreTabelaPeloIcone(ftAssunto_->lineEdit(), "Click aqui para Editar a Tabela de Assunto",
                        [this] { EditaAssuntos(ftAssunto_->Texto()); });
    Rodape()->Adiciona("&Filtrar", "filtro", [this] { AoFiltrar(); });
    Rodape()->Adiciona("&Limpar", "limpar", [this] { LimparCamposClick(); });
    Rodape()->Adiciona("&Anular", "cancelar", [this] {
        LimparCamposClick();
        AoFiltrar();
    });
    Rodape()->AdicionaSaida();
}

void TFiltroDoOrganizador::MontaCampos() {
    ftAcompanhamento_->setObjectName("FtAcompanhamento");
    const auto periodo = [](const QString& titulo, const TPeriodo& campos) {
        return Grupo(titulo, {Linha({campos.Inicio, campos.Fim})});
    };
    Monta({Colunas(3, {{"Cliente / Assunto :", ftCliente_},
                       {"Contato", ftContato_},
                       {"Documento", ftDocumento_},
                       {"Prioridade", ftPrioridade_},
                       {"Número", ftNumero_},
                       {"Criador", ftOperador_},
                       {"Avisos", ftAviso_},
                       {"Responsável", cbTecnico_},
                       {"Atividade :", ftResumoProblema_},
                       {"Setor Responsável", ftSetor_},
                       {"Empresa:", ftEmpresa_},
                       ConformeChave("ostrelaassuntoespecificovisivel", Linha({{"Assunto :", ftAssunto_}}))}),
           Linha({periodo("Período da Abertura", abertura_), periodo("Período da Conclusão", conclusao_),
                  periodo("Período do Prazo", prazo_)}),
           Linha({ckAtraso_, ckNaoConcluido_, ckFiltrar50_, Mola()}),
           Linha({{"Acompanhamento", ftAcompanhamento_},
                  {"Início alerta :", alerta_.Inicio},
                  {"Fim alerta :", alerta_.Fim}}),
           situacao_});
}

void TFiltroDoOrganizador::FiltroOffClick() {
    PreencheCombo(ftPrioridade_, {.Tabela = "priori", .Campo = "prioridade", .LinhaEmBranco = true});
    PreencheCombo(ftResumoProblema_, {.Tabela = "icatividade", .Campo = "nomeatividade", .PrimeiraMaiuscula = true});
    PreencheCombo(ftAssunto_, {"assunto", "assunto"});
    if (SegueApelidos()) AoFiltrar();
    const TEquipeDeAtividades equipe(DataServidor());
    for (TCombo* pessoa : {ftOperador_, cbTecnico_, ftAcompanhamento_}) pessoa->DefineItens(equipe.Nomes);
    ftSetor_->DefineItens(equipe.Setores);
    Mostra(ftCliente_);
}

void TFiltroDoOrganizador::LimparCamposClick() {
    Limpa({cbTecnico_, ftAviso_, ftOperador_, ftAssunto_, ftAcompanhamento_, ftResumoProblema_, ftCliente_, ftContato_,
           ftNumero_, ftDocumento_, ftPrioridade_, abertura_.Inicio, abertura_.Fim, conclusao_.Inicio, conclusao_.Fim});
    situacao_->DefineIndice(0);
}

void TFiltroDoOrganizador::Define(const TAberturaOrganizador& abertura) {
    LimparCamposClick();
    Limpa({ftSetor_, ftEmpresa_, prazo_.Inicio, prazo_.Fim, alerta_.Inicio, alerta_.Fim});
    ftNumero_->DefineTexto(abertura.Numero);
    ftCliente_->DefineTexto(abertura.Cliente);
    ftDocumento_->DefineTexto(abertura.Documento);
    ftAcompanhamento_->DefineTexto(abertura.Acompanhamento);
    const bool daAtividade = abertura.Situacao == TSituacaoAndamento::NaoConcluido && abertura.Acompanhamento.isEmpty();
    if (!daAtividade) situacao_->DefineIndice(static_cast<int>(abertura.Situacao));
    ckNaoConcluido_->Marca(daAtividade);
    ckAtraso_->Marca(false);
    Exibe50(abertura.Concluidas);
}

bool TFiltroDoOrganizador::SegueApelidos() {
    bool mudou = false;
    for (const TLinha& pessoa : LeSql("select recno,apelido from vendedor where apelido<>''")) {
        const QString novo = pessoa["apelido"].Texto();
        const QString antigo = std::exchange(apelidos_[pessoa["recno"].Inteiro()], novo);
        if (antigo.isEmpty() || antigo == novo) continue;
        mudou = true;
        for (TCombo* campo : {ftOperador_, cbTecnico_, ftAcompanhamento_}) {
            if (Iguais(campo->Texto(), antigo)) campo->DefineTexto(novo);
        }
    }
    return mudou;
}

TFiltroDeAtividades TFiltroDoOrganizador::Filtro() const {
    const auto dia = [](TEditData* edit) { return MomentoDigitado(edit).Data; };
    return {.Cliente = ftCliente_->Texto(),
            .Contato = ftContato_->Texto(),
            .Documento = ftDocumento_->Texto(),
            .Prioridade = ftPrioridade_->Texto(),
            .Numero = ftNumero_->Texto(),
            .Criador = ftOperador_->Texto(),
            .Avisos = ftAviso_->Texto(),
            .Responsavel = cbTecnico_->Texto(),
            .Atividade = ftResumoProblema_->Texto(),
            .Assunto = ftAssunto_->Texto(),
            .InicioAbertura = dia(abertura_.Inicio),
            .FimAbertura = dia(abertura_.Fim),
            .InicioConclusao = dia(conclusao_.Inicio),
            .FimConclusao = dia(conclusao_.Fim),
            .InicioPrazo = dia(prazo_.Inicio),
            .FimPrazo = dia(prazo_.Fim),
            .Setor = ftSetor_->Texto(),
            .Empresa = ftEmpresa_->Texto(),
            .Atraso = ckAtraso_->Marcado(),
            .NaoConcluido = ckNaoConcluido_->Marcado(),
            .Exibir50 = ckFiltrar50_->Marcado(),
            .Acompanhamento = ftAcompanhamento_->Texto(),
            .Situacao = static_cast<TSituacaoAndamento>(situacao_->Indice()),
            .InicioAlerta = MomentoDigitado(alerta_.Inicio),
            .FimAlerta = MomentoDigitado(alerta_.Fim)};
}

}  // namespace torvic
