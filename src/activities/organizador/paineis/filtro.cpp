#include "activities/organizador/paineis/filtro.h"

#include "activities/organizador/ficha.h"
#include "activities/organizador/pecas.h"
#include "common/tabelas/listas.h"

namespace torvic {
namespace {

void Limpa(std::initializer_list<TControleDeDados*> controles) {
    for (TControleDeDados* controle : controles) controle->Limpa();
}

}  // namespace

TFiltroDoOrganizador::TFiltroDoOrganizador(TForm* janela, const TEquipeDeAtividades& equipe)
    : TPainelFlutuante(janela, "Filtrar Atividade"),
      criador_(NovoCombo(equipe.Nomes)),
      responsavel_(NovoCombo(equipe.Nomes)),
      setor_(NovoCombo(equipe.Setores)),
      acompanhamento_(NovoCombo(equipe.Nomes)) {
    MontaCampos();
    AbreTabelaPeloIcone(assunto_->lineEdit(), "Click aqui para Editar a Tabela de Assunto",
                        [this] { EditaAssuntos(assunto_->Texto()); });
    Rodape()->Adiciona("&Filtrar", "filtro", [this] { AoFiltrar(); });
    Rodape()->Adiciona("&Limpar", "limpar", [this] { LimparCamposClick(); });
    Rodape()->Adiciona("&Anular", "cancelar", [this] {
        LimparCamposClick();
        AoFiltrar();
    });
    Rodape()->AdicionaSaida();
}

void TFiltroDoOrganizador::MontaCampos() {
    const auto periodo = [](const QString& titulo, const TPeriodo& campos) {
        return Grupo(titulo, {Linha({campos.Inicio, campos.Fim})});
    };
    Monta(
        {Colunas(3, {{"Cliente / Assunto :", cliente_},
                     {"Contato", contato_},
                     {"Documento", documento_},
                     {"Prioridade", prioridade_},
                     {"Número", numero_},
                     {"Criador", criador_},
                     {"Avisos", aviso_},
                     {"Responsável", responsavel_},
                     {"Atividade :", atividade_},
                     {"Setor Responsável", setor_},
                     {"Empresa:", empresa_},
                     ConformeChave("ostrelaassuntoespecificovisivel", Linha({{"Assunto :", assunto_}}))}),
         Linha({periodo("Período da Abertura", abertura_), periodo("Período da Conclusão", conclusao_),
                periodo("Período do Prazo", prazo_)}),
         Linha({atraso_, naoConcluido_, filtrar50_, Mola()}),
         Linha(
             {{"Acompanhamento", acompanhamento_}, {"Início alerta :", alerta_.Inicio}, {"Fim alerta :", alerta_.Fim}}),
         situacao_});
}

void TFiltroDoOrganizador::FiltroOffClick() {
    PreencheCombo(prioridade_, {.Tabela = "priori", .Campo = "prioridade", .LinhaEmBranco = true});
    PreencheCombo(atividade_, {.Tabela = "icatividade", .Campo = "nomeatividade", .PrimeiraMaiuscula = true});
    PreencheCombo(assunto_, {"assunto", "assunto"});
    Mostra(cliente_);
}

void TFiltroDoOrganizador::LimparCamposClick() {
    Limpa({responsavel_, aviso_, criador_, assunto_, acompanhamento_, atividade_, cliente_, contato_, numero_,
           documento_, prioridade_, abertura_.Inicio, abertura_.Fim, conclusao_.Inicio, conclusao_.Fim});
    situacao_->DefineIndice(0);
}

void TFiltroDoOrganizador::Define(const TAberturaOrganizador& abertura) {
    LimparCamposClick();
    Limpa({setor_, empresa_, prazo_.Inicio, prazo_.Fim, alerta_.Inicio, alerta_.Fim});
    numero_->DefineTexto(abertura.Numero);
    cliente_->DefineTexto(abertura.Cliente);
    acompanhamento_->DefineTexto(abertura.Acompanhamento);
    const bool daAtividade = abertura.Situacao == TSituacaoAndamento::NaoConcluido && abertura.Acompanhamento.isEmpty();
    if (!daAtividade) situacao_->DefineIndice(static_cast<int>(abertura.Situacao));
    naoConcluido_->Marca(daAtividade);
    atraso_->Marca(false);
    Exibe50();
}

TFiltroDeAtividades TFiltroDoOrganizador::Filtro() const {
    const auto dia = [](TEditData* edit) { return MomentoDigitado(edit).Data; };
    return {.Cliente = cliente_->Texto(),
            .Contato = contato_->Texto(),
            .Documento = documento_->Texto(),
            .Prioridade = prioridade_->Texto(),
            .Numero = numero_->Texto(),
            .Criador = criador_->Texto(),
            .Avisos = aviso_->Texto(),
            .Responsavel = responsavel_->Texto(),
            .Atividade = atividade_->Texto(),
            .Assunto = assunto_->Texto(),
            .InicioAbertura = dia(abertura_.Inicio),
            .FimAbertura = dia(abertura_.Fim),
            .InicioConclusao = dia(conclusao_.Inicio),
            .FimConclusao = dia(conclusao_.Fim),
            .InicioPrazo = dia(prazo_.Inicio),
            .FimPrazo = dia(prazo_.Fim),
            .Setor = setor_->Texto(),
            .Empresa = empresa_->Texto(),
            .Atraso = atraso_->Marcado(),
            .NaoConcluido = naoConcluido_->Marcado(),
            .Exibir50 = filtrar50_->Marcado(),
            .Acompanhamento = acompanhamento_->Texto(),
            .Situacao = static_cast<TSituacaoAndamento>(situacao_->Indice()),
            .InicioAlerta = MomentoDigitado(alerta_.Inicio),
            .FimAlerta = MomentoDigitado(alerta_.Fim)};
}

}  // namespace torvic
