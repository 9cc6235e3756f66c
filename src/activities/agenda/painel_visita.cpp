#include "activities/agenda/painel_visita.h"

#include "activities/agenda/documento.h"
#include "activities/agenda/semana.h"
#include "activities/dados/pagamento.h"
#include "activities/organizador/ficha.h"
#include "common/chaves/direitos.h"
#include "common/dialogs/f3.h"
#include "core/conversao/textos.h"
#include "core/recusa.h"
#include "db/relogio.h"
#include "reports/textos.h"

namespace torvic {
namespace {

/// The edit does not show seconds: while it is left as it was, the moment keeps its own.
TDataHora Momento(TEditData* edit, TDataHora lido) {
    const TDataHora digitado = MomentoDigitado(edit);
    return lido.MaisSegundos(-lido.Hora.Segundo()) == digitado ? lido : digitado;
}

}  // namespace

TPainelDaVisita::TPainelDaVisita(TForm* form)
    : TPainelFlutuante(form, {}), pnAndamento_(new TPainelFlutuante(form, "Observação")) {
    setMinimumWidth(820);
    Exclusivo = true;
    AoFechar = [this] { SaidaDadosClick(); };
    MontaCampos();
    MontaBotoes();
    MontaComentario();
    LigaBuscas();
}

void TPainelDaVisita::MontaCampos() {
    dbDocumento_->DefineSomenteLeitura(!TemDireito("agendavisitaalteradoc"));
    dbDataConclusao_->setToolTip("Duplo click");
    AoDuploClique(dbDataConclusao_, [this] { DbDataConclusaoDblClick(); });
    for (TEdit* assinatura : {marcou_, confirmou_}) assinatura->setFocusPolicy(Qt::NoFocus);
    const std::pair<QWidget*, const char*> nomes[] = {{edCliente_, "EdCliente"},       {edVendedor_, "EdVendedor"},
                                                      {dbHoraInicio_, "DbHoraInicio"}, {dbDocumento_, "DbDocumento"},
                                                      {edObservacao_, "EdObservacao"}, {edConclusao_, "EdConclusao"}};
    for (const auto& [controle, nome] : nomes) controle->setObjectName(nome);

    const auto comLupa = [this](TMemo* memo, const QString& titulo) {
        return Linha({memo, BotaoDeBarra(
                                "Ver", "busca", [=, this] { VeTexto(memo, titulo); }, titulo)});
    };
    QPushButton* associado =
        Botao("Documento Associado", "vinculo", [this] { AbreDocumentoDaVisita(Apara(dbDocumento_->Texto())); });
    paginas_ = Abas({
        {"Complemento",
         Coluna({Linha({{"Documento", dbDocumento_}, {"Marcou", marcou_}, {"Confirmou", confirmou_}}),
                 Linha({{"Valor", dbValor_}, {"Contato da Visita", dbContato_}, {"Local", dbLocal_}, associado})})},
        {termos_.Observacao, comLupa(edObservacao_, "Observações do agendamento")},
        {termos_.Conclusao, comLupa(edConclusao_, "Conclusão do agendamento")},
        {"Ostrela", Coluna({Linha({{"Atividade", dbAtividade_, 3}, {"Atendimento", dbAtendimento_, 1}}),
                            {"Assunto", dbAssunto_}})},
    });
    Monta({Linha({{termos_.DigiteCliente, edCliente_}, {termos_.DigitePotencial, edClientePotencial_}}),
           Linha({{termos_.Funcionario, edVendedor_},
                  {"Data / Hora Ínicio", dbHoraInicio_},
                  {termos_.Fim, dbDataConclusao_}}),
           visitado_, paginas_});
}

void TPainelDaVisita::MontaBotoes() {
    excluir_ = Botao("E&xcluir", "excluir", [this] { BtExcluirClick(); });
    Rodape()->AdicionaAEsquerda(excluir_);
    confirmado_ = Rodape()->Adiciona(
        "&Confirmado", "ok", [this] { BtConfirmadoClick(); }, "Confirmar agendamento");
    incluirNovo_ = Rodape()->Adiciona(
        "Incluir &Novo", "incluir", [this] { SigaDadosClick(true); }, "Incluir Novo Horário");
    Rodape()->Adiciona(
        "&Gravar", "gravar", [this] { SigaDadosClick(false); }, "Salvar Registro");
    saida_ = Rodape()->AdicionaSaida("Saída");
}

void TPainelDaVisita::MontaComentario() {
    comentario_->setObjectName("DadosAndamento");
    pnAndamento_->setMinimumWidth(480);
    pnAndamento_->Exclusivo = true;
    pnAndamento_->AoFechar = [this] {
        DescartaComentario();
        SaidaAndamentoClick();
    };
    pnAndamento_->Monta({{"Comentários", comentario_}});
    pnAndamento_->Rodape()->Adiciona("&Siga", "siga", [this] { SigaAndamentoClick(); });
    pnAndamento_->Rodape()->AdicionaSaida();
    AoTeclar(edObservacao_, Qt::Key_Return, [this] {
        if (edObservacao_->Vazio()) return FormDe(this)->ProximoControle();
        if (!pnAndamento_->Aberto()) comentario_->Limpa();
        pnAndamento_->Mostra(comentario_);
    });
}

/// The way through the fields: a client or else a prospect, the person if there is none yet, and the start.
void TPainelDaVisita::LigaBuscas() {
    // Only a step to the next field is led on; a click elsewhere goes where it points.
    const auto indoPara = [this](const QWidget* campo) { return FormDe(this)->ControleAtivo() == campo; };
    AoSair(edCliente_, [=, this] {
        if (edCliente_->Vazio()) return visitado_->ExibePotencial(edClientePotencial_->Texto());
        visitado_->ExibeCliente(edCliente_->Texto());
        if (indoPara(edClientePotencial_)) Foco(dbHoraInicio_);
    });
    AoSair(edClientePotencial_, [=, this] {
        if (!edCliente_->Vazio()) return;
        visitado_->ExibePotencial(edClientePotencial_->Texto());
        if (indoPara(edVendedor_)) Foco(dbHoraInicio_);
    });
    AoEntrar(edClientePotencial_, [this] {
        if (!edCliente_->Vazio()) FocoEAborta(edVendedor_);
    });
    AoEntrar(edVendedor_, [this] {
        if (edCliente_->Vazio() && edClientePotencial_->Vazio()) FocoEAborta(edCliente_);
    });
    AoEntrar(dbHoraInicio_, [this] { edVendedor_->Vazio() ? Foco(edVendedor_) : paginas_->setCurrentIndex(0); });

    ComboF3AoEntrar(edCliente_, {.Tabela = "cliente", .Coluna = "fantasia", .Proximo = edClientePotencial_});
    ComboF3AoEntrar(edClientePotencial_, {.Tabela = "clipot", .Coluna = "fantasia", .Proximo = dbHoraInicio_});
    ComboF3AoEntrar(
        edVendedor_,
        {.Tabela = "vendedor", .Coluna = "nome", .Condicao = CondicaoDeAgendavel(), .Proximo = dbHoraInicio_});
    ComboF3AoEntrar(
        dbAtividade_,
        {.Tabela = "icatividade", .Coluna = "nomeatividade", .Condicao = "visivel<>'N'", .Proximo = dbAssunto_});
    ComboF3AoEntrar(dbAssunto_, {.Tabela = "assunto", .Coluna = "assunto"});
}

void TPainelDaVisita::Inclui(const QString& vendedor, TDataHora inicio) {
    Exibe({.Vendedor = vendedor, .Inicio = inicio});
    Mostra(edCliente_);
}

void TPainelDaVisita::Altera(qint64 recno) {
    Exibe(LeVisita(recno));
    Mostra(lida_.Fim.Vazia() ? static_cast<QWidget*>(dbDataConclusao_) : saida_);
}

void TPainelDaVisita::Exibe(const TVisita& visita) {
    const bool ehCliente = visitado_->ExibeCliente(visita.Cliente);
    if (!ehCliente) visitado_->ExibePotencial(visita.Cliente);
    const std::pair<TControleDeDados*, QString> textos[] = {
        {edCliente_, ehCliente ? visita.Cliente : QString()},
        {edClientePotencial_, ehCliente ? QString() : visita.Cliente},
        {edVendedor_, visita.Vendedor},
        {dbDocumento_, visita.Documento},
        {marcou_, visita.Marcou},
        {confirmou_, visita.Confirmou},
        {dbContato_, visita.Contato},
        {dbLocal_, visita.Local},
        {edObservacao_, visita.Observacao},
        {edConclusao_, visita.Conclusao},
        {dbAtividade_, visita.Atividade},
        {dbAssunto_, visita.Assunto},
        {dbAtendimento_, visita.Atendimento},
    };
    for (const auto& [controle, texto] : textos) controle->DefineTexto(texto);
    for (TEdit* assinatura : {marcou_, confirmou_}) assinatura->setToolTip(assinatura->Texto().toHtmlEscaped());
    dbHoraInicio_->DefineDataHora(visita.Inicio);
    DefineFim(visita.Fim);
    dbValor_->DefineValor(visita.Valor);

    const bool alteracao = visita.Recno != 0;
    Titulo()->setText(alteracao ? termos_.Alteracao : termos_.Inclusao);
    paginas_->setCurrentIndex(0);
    confirmado_->setEnabled(alteracao);
    incluirNovo_->setEnabled(alteracao);
    EstadoBotao(excluir_, "agendavisitaexcluir");
    if (!alteracao) excluir_->setEnabled(false);
    HabilitaCampos(visita.Fim.Vazia());

    // Taken back from the controls, so that what they round or capitalise does not count as a change.
    lida_ = guardada_ = visita;
    lida_ = Digitada();
    retrato_.Tira(this);
}

void TPainelDaVisita::DefineFim(TDataHora fim) {
    fim_ = fim;
    dbDataConclusao_->DefineDataHora(fim);
}

void TPainelDaVisita::HabilitaCampos(bool habilitados) {
    for (QWidget* campo : std::initializer_list<QWidget*>{
             edCliente_, edClientePotencial_, edVendedor_, dbHoraInicio_, dbDataConclusao_, dbDocumento_, dbValor_,
             dbContato_, dbLocal_, edObservacao_, edConclusao_, dbAtividade_, dbAssunto_})
        campo->setEnabled(habilitados);
}

TVisita TPainelDaVisita::Digitada() const {
    return {.Recno = lida_.Recno,
            .Cliente = Apara(PrimeiroPreenchido({edCliente_->Texto(), edClientePotencial_->Texto()})),
            .Vendedor = Apara(edVendedor_->Texto()),
            .Inicio = Momento(dbHoraInicio_, lida_.Inicio),
            .Fim = Momento(dbDataConclusao_, fim_),
            .Documento = Apara(dbDocumento_->Texto()),
            .Valor = dbValor_->Valor(),
            .Contato = dbContato_->Texto(),
            .Local = dbLocal_->Texto(),
            .Observacao = edObservacao_->Texto(),
            .Conclusao = edConclusao_->Texto(),
            .Atividade = dbAtividade_->Texto(),
            .Assunto = dbAssunto_->Texto()};
}

void TPainelDaVisita::DescartaComentario() {
    if (pnAndamento_->Aberto() && !comentario_->Vazio()) ExigeDescarte();
}

void TPainelDaVisita::SaidaDadosClick() {
    DescartaComentario();
    if (Aberto() && retrato_.Mudou()) PerguntaSeGrava([this] { SigaDadosClick(false); });
    pnAndamento_->Esconde();
    Esconde();
}

void TPainelDaVisita::Encerra() {
    pnAndamento_->Esconde();
    Esconde();
    AoGravar();
}

void TPainelDaVisita::SigaDadosClick(bool incluirNovo) {
    DescartaComentario();
    const bool altera = !incluirNovo && lida_.Recno != 0;
    bool faltaPagamento = false;
    const TVisita visita = Digitada();
    RecusandoEm(window(), [&] {
        if (altera) {
            try {
                faltaPagamento = !AlteraVisita(lida_, visita, guardada_);
            } catch (const TConflitoDeVisita& conflito) {
                guardada_ = conflito.Guardada;
                throw;
            }
            return;
        }
        ConfereNovaVisita(visita);
        if (!Confirma(", deseja incluir Novo Agendamento de [" + visita.Cliente + "] ?")) FocoEAborta(dbHoraInicio_);
        IncluiVisita(visita);
    });
    const bool comAtividade = altera && EhNumeroDeAtividade(visita.Documento);
    const TVisita antes = lida_;
    Encerra();
    if (faltaPagamento)
        Informa(", a visita foi concluída, mas é necessário lançar o Pagamento antes de concluir a Atividade !!!");
    if (comAtividade && visita.Valor != antes.Valor) AvisaDoNovoValor(visita.Documento, visita.Valor);
    if (comAtividade && visita.Cliente != antes.Cliente) AvisaDoNovoCliente(visita.Documento, antes.Cliente);
    if (NinguemCobra(visita))
        Adverte(
            ", esta visita tem valor, mas nenhuma atividade para cobrá-lo. Inclua o título em Contas a Receber !!!");
}

void TPainelDaVisita::BtConfirmadoClick() {
    RecusandoEm(window(), [this] {
        DireitoAlterar();
        if (retrato_.Mudou()) ExigeDescarte();
        ConfirmaVisita(lida_.Recno);
    });
    Encerra();
}

void TPainelDaVisita::BtExcluirClick() {
    if (!Confirma(", tem certeza que deseja cancelar o Agendamento de [" + lida_.Cliente + "] ?")) return;
    const bool comTitulo = CancelaVisita(lida_);
    Encerra();
    Informa(QString(", Exclusão de Agendamento realizado com sucesso") +
            (comTitulo ? " inclusive Financeiro associado." : "."));
}

void TPainelDaVisita::DbDataConclusaoDblClick() {
    if (!dbDataConclusao_->isEnabled()) return;
    if (lida_.Recno != 0) RecusandoEm(window(), DireitoAlterar);
    DefineFim(DataHoraServidor());
}

void TPainelDaVisita::SigaAndamentoClick() {
    if (lida_.Recno != 0) RecusandoEm(window(), DireitoAlterar);
    if (!comentario_->Vazio()) edObservacao_->DefineTexto(edObservacao_->Texto() + "\n" + comentario_->Texto());
    SaidaAndamentoClick();
}

void TPainelDaVisita::SaidaAndamentoClick() {
    pnAndamento_->Esconde();
    Foco(dbHoraInicio_);
}

/// The viewer saves into a row of its own, from which the memo takes the text.
void TPainelDaVisita::VeTexto(TMemo* memo, const QString& titulo) {
    TDataset copia;
    TCampo& texto = copia.Acrescenta("texto", TTipoValor::Memo);
    copia.AbreEmMemoria();
    copia.DepoisDeGravar += [&] { memo->DefineTexto(texto.Texto()); };
    VisualizarTexto(
        {.Texto = memo->Texto(), .Titulo = titulo, .Dataset = memo->isEnabled() ? &copia : nullptr, .Campo = "texto"});
}

}  // namespace torvic
