#include "activities/organizador/paineis/inclusao.h"

#include "activities/dados/atividade.h"
#include "activities/dados/criacao.h"
#include "activities/organizador/pecas.h"
#include "common/chaves/interruptores.h"
#include "common/dialogs/f3.h"
#include "common/tabelas/listas.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

bool Cadastrado(const QString& fantasia) {
    return std::ranges::any_of(std::array{"cliente", "clipot", "revenda", "fornec"},
                               [&](const char* tabela) { return Existe(tabela, "fantasia", fantasia); });
}

QWidget* Opcional(const QString& interruptor, const TItens& itens) {
    return ConformeChave(interruptor, Linha(itens));
}

}  // namespace

TInclusaoDeAtividade::TInclusaoDeAtividade(TForm* janela, const TEquipeDeAtividades& equipe)
    : TPainelFlutuante(janela, "Inclusão de Atividade"),
      responsavel_(new TCombo({.Itens = equipe.NomesComOUsuario()})),
      copias_(new TDestinatariosDaAtividade(equipe.NomesComOUsuario(), equipe.Setores, Rodape())) {
    MontaCampos();
    Rodape()->Adiciona("&Siga", "siga", [this] { SigaInclusaoClick(); });
    // Taking the focus would run the checks of the party, which refuse to let go of an empty one.
    Rodape()->AdicionaSaida()->setFocusPolicy(Qt::NoFocus);
    LigaPesquisas();
    LigaEnter();

    AoSair(cliente_, [this] { IncluirClienteExit(); });
    responsavel_->AoAlterar += [this] { IncluirResponsavelChange(); };
    for (TEdit* edit : {problema_, assunto_})
        Conecta(edit, &QLineEdit::textChanged, [this] { IncluirProblemaChange(); });
}

void TInclusaoDeAtividade::MontaCampos() {
    setMinimumWidth(760);
    cliente_->setObjectName("IncluirCliente");
    const auto editaPrioridades = [this] {
        EditaPrioridades(prioridade_);
        CarregaPrioridades();
    };
    QPushButton* tabela = Botao({}, "pasta", editaPrioridades, "Tabela de Prioridade");
    tabela->setFocusPolicy(Qt::NoFocus);
    Monta({Linha({{"Cliente", cliente_}, privado_}),
           Linha({{"Atividade:", problema_, 1},
                  {Opcional("ostrelaassuntoespecificovisivel", {{"Assunto :", assunto_}}), 1}}),
           {"Descrição da Atividade", descricao_},
           Linha({{Coluna({Opcional("ostrelarelacionadovisivel", {{"Documento :", EditFixo({})}}),
                           Linha({{Opcional("ostrelavalorvisivel", {{"Valor :", valor_}}), 0},
                                  {Opcional("ostrelaprazovisivel", {{"Prazo :", prazo_}}), 0},
                                  Mola()}),
                           Opcional("ostrelaprioridadevisivel", {{"Prioridade :", prioridade_}, tabela}),
                           Opcional("ostrelacontatovisivel", {{"Contato :", contato_}}),
                           {"Responsável :", responsavel_},
                           Mola()}),
                   1},
                  {"Cópia", copias_, 1}})});
}

void TInclusaoDeAtividade::LigaPesquisas() {
    AoF3(cliente_, [this] { EscolheNaFicha(false); });
    AoTeclar(cliente_, Qt::Key_F4, [this] { EscolheNaFicha(true); });
    const auto pesquisa = [this](Qt::Key tecla, const QString& titulo, const QString& tabela, const QString& nome,
                                 const TSql& condicao) {
        const TAjudaF3 pedido{.Titulo = titulo,
                              .Tabela = tabela,
                              .Colunas = {{"fantasia", 45}, {"estado", 15}, {nome, 40}},
                              .Largura = 500,
                              .Condicao = condicao,
                              .Controle = cliente_};
        AoTeclar(cliente_, tecla, [pedido] { AjudaF3(pedido); });
    };
    pesquisa(Qt::Key_F5, "Relação de Revendedor", "revenda", "razaosocial", SemData("demissao"));
    pesquisa(Qt::Key_F6, "Relação de Fornecedores", "fornec", "nome", {});

    ComboF3AoEntrar(problema_, [this] {
        return TComboF3{.Tabela = "icatividade",
                        .Coluna = "nomeatividade",
                        .Condicao = "visivel is null or visivel<>'N'",
                        .SomenteDaLista = false,
                        .Proximo = assunto_->isVisible() ? static_cast<QWidget*>(assunto_) : descricao_};
    });
    ComboF3AoEntrar(assunto_,
                    {.Tabela = "assunto", .Coluna = "assunto", .SomenteDaLista = false, .Proximo = descricao_});
    AbreTabelaPeloIcone(assunto_, "Click aqui para Editar a Tabela de Assunto",
                        [this] { EditaAssuntos(assunto_->Texto()); });
}

/// The controls stand in the order that Enter follows; it only has to pass the check box and the tab bar by.
void TInclusaoDeAtividade::LigaEnter() {
    AoTeclar(cliente_, Qt::Key_Return, [this] { Foco(problema_); });
    AoTeclar(responsavel_, Qt::Key_Return, [this] { Foco(copias_->Nomes); });
}

void TInclusaoDeAtividade::CarregaPrioridades() {
    PreencheCombo(prioridade_, {"priori", "prioridade"});
}

void TInclusaoDeAtividade::IncluirClick() {
    if (Aberto()) return raise();
    clienteObrigatorio_ = ConfigAtiva("ostrelaclienteobrigatorio");
    RotuloDe(cliente_)->setText(clienteObrigatorio_
                                    ? "[F3] Cliente ou Cliente Potencial, [F4] Fornecedor, [F5] Revenda"
                                    : "Atividade ou [F3-Cliente] [F4-Cliente Potencial] [F5-Revenda] [F6-Fornecedor]");
    CarregaPrioridades();
    for (TControleDeDados* controle : std::initializer_list<TControleDeDados*>{
             cliente_, contato_, problema_, descricao_, prazo_, prioridade_, responsavel_})
        controle->Limpa();
    valor_->DefineValor(0);
    privado_->Marca(false);
    copias_->Limpa();
    conferido_.clear();
    Mostra(cliente_);
}

void TInclusaoDeAtividade::EscolheNaFicha(bool potencial) {
    const auto& ficha = potencial ? Navegacao.EscolheClientePotencial : Navegacao.EscolheClienteDaAtividade;
    const QString nome = ficha ? ficha(cliente_->Texto()) : QString();
    if (nome.isEmpty()) return;
    const TLinha dados =
        Localiza({potencial ? "clipot" : "cliente", {{"fantasia", nome}}, {"apelido", "fonecomercial"}}).Primeira();
    cliente_->DefineTexto(nome);
    contato_->DefineTexto((potencial ? "" : dados["fonecomercial"].Texto() + "-") + dados["apelido"].Texto());
}

void TInclusaoDeAtividade::IncluirClienteExit() {
    const QString nome = cliente_->Texto().trimmed();
    Exige(!nome.isEmpty(), ", nome do cliente não pode ficar em branco !!!", cliente_);
    Exige(!clienteObrigatorio_ || Cadastrado(nome),
          ", esse nome [" + nome +
              "] não foi encontrado em cliente, cliente potencial, fornecedor e revenda, você pode definir na "
              "configuração global rede se deve ser obrigatório preencher esse campo exclusivamente com  clientes "
              "cadastrados !!!",
          cliente_);

    const TResultado cliente = Localiza({"cliente", {{"fantasia", nome}}, {"apelido", "fonecomercial", "historico"}});
    // A contact typed since the same party was checked stays.
    if (!cliente.Vazio() && nome != conferido_)
        contato_->DefineTexto(cliente[0]["apelido"].Texto() + "-" + cliente[0]["fonecomercial"].Texto());
    if (const QString aviso = cliente[0]["historico"].Texto().trimmed(); !aviso.isEmpty()) {
        if (!Confirma(", " + aviso + ", Tecle em (SIM) para estar Ciente !!!", "Aviso Importante, Responda !!!"))
            FocoEAborta(cliente_);
        GravaLog("Aviso", aviso);
    }
    if (Existe("atendcli", "cliente", nome, CondicaoDePrivacidade("atendcli")) &&
        !Confirma(", já existe atendimento aberta para este cliente gostaria de criar mesmo assim ?")) {
        cliente_->Limpa();
        FocoEAborta(cliente_);
    }
    conferido_ = nome;
}

void TInclusaoDeAtividade::IncluirResponsavelChange() {
    Exige(
        responsavel_->Vazio() || !SetorDe(responsavel_->Texto()).isEmpty(),
        ", o setor do responsável está vazio no arquivo de senhas e direitos do usuário, não será possível definir [" +
            responsavel_->Texto() + "] como Responsável !!!",
        responsavel_);
}

void TInclusaoDeAtividade::IncluirProblemaChange() {
    const qint64 dias =
        LeSql({"select prazo from icatividade where nomeatividade=?", problema_->Texto()}).Valor().Inteiro();
    if (dias > 0) {
        prazo_->DefineDataHora(DataHoraServidor().MaisSegundos(dias * 86400));
    } else {
        prazo_->Limpa();
    }
    prazo_->setEnabled(dias <= 0);
}

void TInclusaoDeAtividade::SigaInclusaoClick() {
    if (conferido_.isEmpty() || cliente_->Texto().trimmed() != conferido_) IncluirClienteExit();
    const auto obrigatorio = [](auto* controle, const QString& nome) {
        Exige(!controle->isVisible() || !controle->Vazio(), ", " + nome + " não pode ficar em branco !!!", controle);
    };
    obrigatorio(contato_, "Nome do Contato");
    obrigatorio(prioridade_, "Prioridade");
    obrigatorio(assunto_, "Assunto");
    obrigatorio(problema_, "Atividade");
    if (prazo_->isVisible()) ValidaDataHora(prazo_->Texto(), "a data do Prazo", prazo_);
    obrigatorio(descricao_, "Descrição da Atividade");
    obrigatorio(responsavel_, "Responsável");
    IncluirResponsavelChange();

    CriaAtividade({.Cliente = conferido_,
                   .Contato = contato_->Texto(),
                   .ResumoProblema = problema_->Texto(),
                   .Assunto = assunto_->Texto(),
                   .Prioridade = prioridade_->Texto(),
                   .Problema = descricao_->Texto(),
                   .Responsavel = responsavel_->Texto(),
                   .Copias = copias_->Escolhidos(),
                   .Prazo = prazo_->DataHora(),
                   .Total = valor_->Valor(),
                   .Privado = privado_->Marcado()});
    Esconde();
    AoIncluir();
}

}  // namespace torvic
