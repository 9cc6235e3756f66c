/*
 * Drives the form of one visit from loading to storing. Inclui and Altera pass through Exibe,
 * which fills the controls and keeps what later steps compare with: lida_ as read back from them,
 * guardada_ as loaded, and a snapshot that reveals unsaved typing. To save, Digitada turns the
 * controls into a TVisita and SigaDadosClick hands it to GravaNova or GravaAlteracao. Their checks
 * and questions come before the write; Encerra then closes the panel and raises AoGravar, and
 * notices about billing come last. idCliente_ and homonimo_ accompany the client field, since one
 * name can fit clients of several companies.
 */
#include "activities/agenda/painel_visita.h"

#include "activities/agenda/documento.h"
#include "activities/agenda/semana.h"
#include "activities/dados/pagamento.h"
#include "activities/organizador/ficha.h"
#include "common/chaves/direitos.h"
#include "common/dialogs/f3.h"
#include "common/pessoal/pessoal.h"
#include "common/sessao/alcance.h"
#include "core/conversao/datas.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "reports/textos.h"

namespace torvic {
namespace {

/// The edit does not show seconds: while it is left as it was, the moment keeps its own.
TDataHora Momento(TEditData* edit, TDataHora lido) {
    const TDataHora digitado = MomentoDigitado(edit);
    // With 14:30:25 stored, the edit shows 14:30; left alone, it equals the stored moment less its
    // 25 seconds, and 14:30:25 is returned. Typing 14:35 returns 14:35. Without this, merely
    // saving would count as a change of time.
    return lido.MaisSegundos(-lido.Hora.Segundo()) == digitado ? lido : digitado;
}

/// Tells a visit from others to the same client before it is stored or cancelled. One that is repeated bills its value
/// again.
QString QuemVaiEQuando(const TVisita& visita) {
    return "\n\n" + visita.Vendedor + ", " + NomeDiaSemana(visita.Inicio.Data) + ", " +
           FormataData("dd/mm/yyyy hh:nn", visita.Inicio) + (visita.Valor > 0 ? ", " + EmMoeda(visita.Valor) : "");
}

/// Why nobody would go, though it can be meant. The day proposed is that of the cell, and an agenda may be open since
/// yesterday.
QString Ressalva(const TVisita& visita, TData hoje) {
    const TData dia = visita.Inicio.Data;
    // A visit that has an end was made, so neither a past day nor an absence matters any more.
    if (dia.Vazia() || !visita.Fim.Vazia()) return {};
    if (dia < hoje) return "\n\nEsse dia já passou.";
    if (!Existe("vendedor", "nome", visita.Vendedor, AusenteEm({"?", dia}))) return {};
    return "\n\n" + visita.Vendedor + " não trabalha nesse dia: tem férias ou ausência no cadastro.";
}

// Called last by both ways of saving, when the visit is stored and the panel closed: it informs,
// and holds nothing back.
void AvisaSeNinguemCobra(const TVisita& visita) {
    if (NinguemCobra(visita))
        Adverte(
            ", esta visita tem valor, mas nenhuma atividade para cobrá-lo. Inclua o título em Contas a Receber !!!");
}

}  // namespace

// The builders lay out and wire the controls; no visit is loaded until Exibe runs. Closing goes
// through SaidaDadosClick, so that unsaved typing is asked about there too.
TPainelDaVisita::TPainelDaVisita(TForm* form)
    : TPainelFlutuante(form, {}), PnAndamento(new TPainelFlutuante(form, "Observação")) {
    setMinimumWidth(820);
    Exclusivo = true;
    AoFechar = [this] { SaidaDadosClick(); };
    MontaCampos();
    MontaBotoes();
    MontaComentario();
    LigaBuscas();
}

void TPainelDaVisita::MontaCampos() {
    // Set once here. HabilitaCampos switches the enabled state, which is separate, so a user
    // without this right still cannot edit the document of an open visit.
    DbDocumento->DefineSomenteLeitura(!TemDireito("agendavisitaalteradoc"));
    DbDataConclusao->setToolTip("Duplo click");
    AoDuploClique(DbDataConclusao, [this] { DbDataConclusaoDblClick(); });
    for (TEdit* assinatura : {marcou_, confirmou_}) assinatura->setFocusPolicy(Qt::NoFocus);
    // GravaNova refers to the start field by the string "DbHoraInicio", so the name given here and
    // the one used there must stay equal.
    const std::pair<QWidget*, const char*> nomes[] = {
        {EdCliente, "EdCliente"},       {EdVendedor, "EdVendedor"},
        {DbHoraInicio, "DbHoraInicio"}, {DbDataConclusao, "DbDataConclusao"},
        {DbDocumento, "DbDocumento"},   {EdObservacao, "EdObservacao"},
        {EdConclusao, "EdConclusao"}};
    for (const auto& [controle, nome] : nomes) controle->setObjectName(nome);

    const auto comLupa = [this](TMemo* memo, const QString& titulo) {
        // The click comes long after this lambda has returned, so the button copies memo and
        // titulo instead of referring to them.
        return Linha({memo, BotaoDeBarra(
                                "Ver", "busca", [=, this] { VeTexto(memo, titulo); }, titulo)});
    };
    QPushButton* associado =
        Botao("Documento Associado", "vinculo", [this] { AbreDocumentoDaVisita(Apara(DbDocumento->Texto())); });
    paginas_ = Abas({
        {"Complemento",
         Coluna({Linha({{"Documento", DbDocumento}, {"Marcou", marcou_}, {"Confirmou", confirmou_}}),
                 Linha({{"Valor", DbValor}, {"Contato da Visita", DbContato}, {"Local", DbLocal}, associado})})},
        {termos_.Observacao, comLupa(EdObservacao, "Observações do agendamento")},
        {termos_.Conclusao, comLupa(EdConclusao, "Conclusão do agendamento")},
        {"Ostrela",
         Coluna({Linha({{"Atividade", DbAtividade, 3}, {"Atendimento", DbAtendimento, 1}}), {"Assunto", DbAssunto}})},
    });
    Monta(
        {Linha({{termos_.DigiteCliente, EdCliente}, {termos_.DigitePotencial, EdClientePotencial}}),
         Linha(
             {{termos_.Funcionario, EdVendedor}, {"Data / Hora Ínicio", DbHoraInicio}, {termos_.Fim, DbDataConclusao}}),
         visitado_, paginas_});
}

// The buttons kept in members are those that other methods need: Exibe enables three of them to
// suit the visit, and Altera puts the focus on saida_.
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
    DadosAndamento->setObjectName("DadosAndamento");
    PnAndamento->setMinimumWidth(480);
    PnAndamento->Exclusivo = true;
    // The question comes first: if the user keeps the comment, SaidaAndamentoClick must not be
    // reached.
    PnAndamento->AoFechar = [this] {
        DescartaComentario();
        SaidaAndamentoClick();
    };
    PnAndamento->Monta({{"Comentários", DadosAndamento}});
    PnAndamento->Rodape()->Adiciona("&Siga", "siga", [this] { SigaAndamentoClick(); });
    PnAndamento->Rodape()->AdicionaSaida();
    // Return in an observation that already has text opens the comment panel, whose text is
    // appended below it. In an empty one it just moves on, as there is nothing yet to comment on.
    AoTeclar(EdObservacao, Qt::Key_Return, [this] {
        if (EdObservacao->Vazio()) return FormDe(this)->ProximoControle();
        // A panel that is already open may hold a comment half typed, so it is cleared on opening
        // alone.
        if (!PnAndamento->Aberto()) DadosAndamento->Limpa();
        PnAndamento->Mostra(DadosAndamento);
    });
}

/// The way through the fields: a client or else a prospect, the person if there is none yet, and the start.
void TPainelDaVisita::LigaBuscas() {
    // Only a step to the next field is led on; a click elsewhere goes where it points.
    const auto indoPara = [this](const QWidget* campo) { return FormDe(this)->ControleAtivo() == campo; };
    AoSair(EdCliente, [=, this] {
        // Goes first, because it settles idCliente_, which is handed to IdDoVisitado below.
        EscolheHomonimo();
        if (EdCliente->Vazio()) return visitado_->ExibePotencial(EdClientePotencial->Texto());
        visitado_->ExibeCliente(EdCliente->Texto(), IdDoVisitado({.Cliente = Apara(EdCliente->Texto()),
                                                                  .IdCliente = idCliente_,
                                                                  .Vendedor = Apara(EdVendedor->Texto())}));
        // With a client given, the prospect is passed over. The jump goes to the start, whose own
        // entry handler turns back to the person if that field is still empty.
        if (indoPara(EdClientePotencial)) Foco(DbHoraInicio);
    });
    AoSair(EdClientePotencial, [=, this] {
        if (!EdCliente->Vazio()) return;
        visitado_->ExibePotencial(EdClientePotencial->Texto());
        if (indoPara(EdVendedor)) Foco(DbHoraInicio);
    });
    AoEntrar(EdClientePotencial, [this] {
        // A visit has a client or a prospect, not both: with a client filled in, the prospect
        // field sends the focus on to the person.
        if (!EdCliente->Vazio()) FocoEAborta(EdVendedor);
    });
    AoEntrar(EdVendedor, [this] {
        // Sends the user back to the client, so that a person is not chosen before it is known who
        // is visited.
        if (EdCliente->Vazio() && EdClientePotencial->Vazio()) FocoEAborta(EdCliente);
    });
    // Completes the jumps above: client filled and person empty leads from here to EdVendedor;
    // with both filled the focus stays and the first page comes to the front.
    AoEntrar(DbHoraInicio, [this] { EdVendedor->Vazio() ? Foco(EdVendedor) : paginas_->setCurrentIndex(0); });

    ComboF3AoEntrar(EdCliente, {.Tabela = "cliente", .Coluna = "fantasia", .Proximo = EdClientePotencial});
    ComboF3AoEntrar(EdClientePotencial, {.Tabela = "clipot", .Coluna = "fantasia", .Proximo = DbHoraInicio});
    ComboF3AoEntrar(
        EdVendedor,
        {.Tabela = "vendedor", .Coluna = "nome", .Condicao = CondicaoDeAgendavel(), .Proximo = DbHoraInicio});
    ComboF3AoEntrar(
        DbAtividade,
        {.Tabela = "icatividade", .Coluna = "nomeatividade", .Condicao = "visivel<>'N'", .Proximo = DbAssunto});
    ComboF3AoEntrar(DbAssunto, {.Tabela = "assunto", .Coluna = "assunto"});
}

/// The list of clients shows names only. Whoever leaves the question unanswered means the client of the company of the
/// visit's person, who comes first.
void TPainelDaVisita::EscolheHomonimo() {
    const QString nome = Apara(EdCliente->Texto());
    // The exchange records the new name while comparing it with the old one, so leaving the field
    // again with the same name does not repeat the question.
    if (nome == std::exchange(homonimo_, nome)) return;
    // Going back to the name that was loaded restores its id; for another name, 0 means not
    // settled yet.
    idCliente_ = nome == lida_.Cliente ? lida_.IdCliente : 0;
    // An empty name matches no client, so clearing the field raises no question.
    const TSql chamados{"fantasia=? and fantasia<>''", nome};
    const TSql visiveis = TSql(chamados).E(Visiveis("cliente"));
    // Two rows are enough to know that the name is ambiguous, hence the limit. Clients outside the
    // user's reach are not counted.
    if (LeSql({"select recno from cliente where ? limit 2", visiveis}).Total() < 2) return;
    const qint64 proposto =
        IdDoVisitado({.Cliente = nome, .IdCliente = idCliente_, .Vendedor = Apara(EdVendedor->Texto())});
    // Goes into the question as the proposed company and is read afterwards as the one chosen.
    QString empresa = LeSql({"select empresa from cliente where id_cliente=? limit 1", proposto}).Valor().Texto();
    const TAjudaF3 pergunta{.Titulo = "De qual empresa é o cliente ?",
                            .Tabela = "cliente",
                            .Colunas = {{"fantasia", 35}, {"empresa", 25}, {"nome", 40}},
                            .Largura = 600,
                            .Condicao = chamados,
                            .Empresa = &empresa};
    // Without an answer idCliente_ stays as set above: the loaded id for the loaded name,
    // otherwise 0.
    if (AjudaF3(pergunta).isEmpty()) return;
    // The coalesce lets an empty choice find a client whose company is null. If one company has
    // the name twice, the lowest recno wins.
    const TSql escolhido = TSql(visiveis).E({"coalesce(empresa,'')=?", empresa});
    idCliente_ = LeSql({"select id_cliente from cliente where ? order by recno limit 1", escolhido}).Valor().Inteiro();
}

/// A panel may stand open for long. The client whom it shows may be called otherwise by now, and another company's
/// still have the name.
void TPainelDaVisita::SegueCliente(TVisita& visita) const {
    // The id belongs to the name in homonimo_. For a prospect, or a name that has not been through
    // EscolheHomonimo, it says nothing, and the name stays as typed.
    if (idCliente_ <= 0 || visita.Cliente != homonimo_) return;
    const QString atual = LeSql({"select fantasia from cliente where id_cliente=?", idCliente_}).Valor().Texto();
    // If the client's row is gone or its name is blank, the typed name is kept.
    visita.Cliente = PrimeiroPreenchido({atual, visita.Cliente});
}

// No Recno is given, and that is what marks the visit as an inclusion in Exibe and in the saving
// methods.
void TPainelDaVisita::Inclui(const QString& vendedor, TDataHora inicio) {
    Exibe({.Vendedor = vendedor, .Inicio = inicio});
    Mostra(EdCliente);
}

void TPainelDaVisita::Altera(qint64 recno) {
    Exibe(LeVisita(recno));
    // The fields of a concluded visit are disabled and cannot take the focus, so it goes to the
    // exit button. The cast gives both branches one type.
    Mostra(lida_.Fim.Vazia() ? static_cast<QWidget*>(DbDataConclusao) : saida_);
}

void TPainelDaVisita::Exibe(const TVisita& visita) {
    const qint64 id = IdDoVisitado(visita);
    // The answer decides which of the two name fields is filled; the other one is emptied, so
    // nothing remains of the visit shown before.
    const bool ehCliente = visitado_->ExibeCliente(visita.Cliente, id);
    if (!ehCliente) visitado_->ExibePotencial(visita.Cliente);
    const std::pair<TControleDeDados*, QString> textos[] = {
        {EdCliente, ehCliente ? visita.Cliente : QString()},
        {EdClientePotencial, ehCliente ? QString() : visita.Cliente},
        {EdVendedor, visita.Vendedor},
        {DbDocumento, visita.Documento},
        {marcou_, visita.Marcou},
        {confirmou_, visita.Confirmou},
        {DbContato, visita.Contato},
        {DbLocal, visita.Local},
        {EdObservacao, visita.Observacao},
        {EdConclusao, visita.Conclusao},
        {DbAtividade, visita.Atividade},
        {DbAssunto, visita.Assunto},
        {DbAtendimento, visita.Atendimento},
    };
    for (const auto& [controle, texto] : textos) controle->DefineTexto(texto);
    // Qt renders a tooltip that looks like markup as rich text, so the name is escaped.
    for (TEdit* assinatura : {marcou_, confirmou_}) assinatura->setToolTip(assinatura->Texto().toHtmlEscaped());
    DbHoraInicio->DefineDataHora(visita.Inicio);
    DefineFim(visita.Fim);
    DbValor->DefineValor(visita.Valor);

    const bool alteracao = visita.Recno != 0;
    Titulo()->setText(alteracao ? termos_.Alteracao : termos_.Inclusao);
    paginas_->setCurrentIndex(0);
    // Confirming and copying need a stored visit to start from.
    confirmado_->setEnabled(alteracao);
    incluirNovo_->setEnabled(alteracao);
    EstadoBotao(excluir_, "agendavisitaexcluir");
    // Must follow EstadoBotao, which sets the button by the user's right and could enable it for a
    // visit that does not exist yet.
    if (!alteracao) excluir_->setEnabled(false);
    HabilitaCampos(visita.Fim.Vazia());

    idCliente_ = id;
    // Recorded as already settled, so that passing through the client field without changing it
    // asks nothing.
    homonimo_ = Apara(EdCliente->Texto());
    // Taken back from the controls, so that what they round or capitalise does not count as a change.
    lida_ = guardada_ = visita;
    // Digitada takes Recno and Atendimento from lida_ and the seconds of the start from
    // lida_.Inicio, so lida_ has to hold the visit before this call. guardada_ keeps the loaded
    // values.
    lida_ = Digitada();
    // Taken last, when the controls have their final contents; otherwise the filling itself would
    // look like typing.
    retrato_.Tira(this);
}

// Field and member change together. If the edit alone were set to 16:20:45, Digitada would compare
// it with an older fim_ and lose the 45 seconds.
void TPainelDaVisita::DefineFim(TDataHora fim) {
    fim_ = fim;
    DbDataConclusao->DefineDataHora(fim);
}

void TPainelDaVisita::HabilitaCampos(bool habilitados) {
    // The list type is spelled out because the controls are of different classes and no common
    // type could be deduced.
    for (QWidget* campo : std::initializer_list<QWidget*>{EdCliente, EdClientePotencial, EdVendedor, DbHoraInicio,
                                                          DbDataConclusao, DbDocumento, DbValor, DbContato, DbLocal,
                                                          EdObservacao, EdConclusao, DbAtividade, DbAssunto})
        campo->setEnabled(habilitados);
}

TVisita TPainelDaVisita::Digitada() const {
    return {.Recno = lida_.Recno,
            .Cliente = Apara(PrimeiroPreenchido({EdCliente->Texto(), EdClientePotencial->Texto()})),
            .IdCliente = idCliente_,
            .Vendedor = Apara(EdVendedor->Texto()),
            .Inicio = Momento(DbHoraInicio, lida_.Inicio),
            .Fim = Momento(DbDataConclusao, fim_),
            .Documento = Apara(DbDocumento->Texto()),
            .Valor = DbValor->Valor(),
            .Contato = DbContato->Texto(),
            .Local = DbLocal->Texto(),
            .Observacao = EdObservacao->Texto(),
            .Conclusao = EdConclusao->Texto(),
            .Atividade = DbAtividade->Texto(),
            .Assunto = DbAssunto->Texto(),
            .Atendimento = lida_.Atendimento};
}

void TPainelDaVisita::DescartaComentario() {
    // Text in a hidden comment panel does not count: SigaAndamentoClick leaves it there after
    // appending it, and the next opening clears it. Callers carry on once this returns, so a
    // refusal can stop them only by an exception.
    if (PnAndamento->Aberto() && !DadosAndamento->Vazio()) ExigeDescarte();
}

void TPainelDaVisita::SaidaDadosClick() {
    DescartaComentario();
    // Saving from here takes the same way as the button, with its checks and questions.
    if (Aberto() && retrato_.Mudou()) PerguntaSeGrava([this] { SigaDadosClick(false); });
    PnAndamento->Esconde();
    Esconde();
}

void TPainelDaVisita::Encerra() {
    PnAndamento->Esconde();
    Esconde();
    AoGravar();
}

/// Whoever writes how it went may well forget the end, without which the visit still waits to be made and billed.
void TPainelDaVisita::ConcluiSeTerminou() {
    const TVisita visita = Digitada();
    // Nothing to ask when there is already an end, or when the conclusion is empty or the same as
    // when loaded.
    if (!visita.Fim.Vazia() || EdConclusao->Vazio() || visita.Conclusao == lida_.Conclusao) return;
    // Put off, since nobody was there.
    if (visita.Inicio != lida_.Inicio && visita.Inicio > DataHoraServidor()) return;
    if (Confirma(", a conclusão foi escrita, mas o fim está em branco. Conclui agora o Agendamento de [" +
                 visita.Cliente + "] ?"))
        DbDataConclusaoDblClick();
}

void TPainelDaVisita::SigaDadosClick(bool incluirNovo) {
    DescartaComentario();
    if (incluirNovo || lida_.Recno == 0) return GravaNova(Digitada());
    ConcluiSeTerminou();
    // Read again, because ConcluiSeTerminou may just have filled in the end.
    GravaAlteracao(Digitada());
}

// A refusal puts the focus on the start and aborts, so the write that follows in the caller is not
// reached.
void TPainelDaVisita::PerguntaAntes(const QString& acao, const TVisita& visita, const QString& ressalva) {
    if (!Confirma(", deseja " + acao + " Agendamento de [" + visita.Cliente + "] ?" + QuemVaiEQuando(visita) +
                  ressalva))
        FocoEAborta(DbHoraInicio);
}

void TPainelDaVisita::GravaNova(TVisita visita) {
    SegueCliente(visita);
    RecusandoEm(window(), [&] {
        // A start after the end also means still to be made: copying a visit concluded on the 10th
        // to a start on the 20th leaves the old end behind it.
        const bool porFazer = visita.Fim.Vazia() || visita.Inicio > visita.Fim;
        // A copy takes the typed conclusion along. If the new visit is still to be made and that
        // text was changed, it belongs to the open visit, which has to be saved first.
        ExigeNoCampo(lida_.Recno == 0 || !porFazer || visita.Conclusao == lida_.Conclusao, "DbHoraInicio",
                     ", a conclusão que você escreveu é da visita que está aberta." + GraveAntes(lida_.Inicio));
        // One reading of the server's clock serves both the check and the caveat, so they cannot
        // disagree around midnight.
        const TDataHora agora = DataHoraServidor();
        ConfereNovaVisita(visita, agora);
        PerguntaAntes("incluir Novo", visita, Ressalva(visita, agora.Data));
        visita.Documento = IncluiVisita(visita);
    });
    // Digitada brought these from the open visit when it was copied. The warning below concerns
    // the new one, which has neither.
    visita.Recno = 0;
    visita.Atendimento.clear();
    Encerra();
    AvisaSeNinguemCobra(visita);
}

void TPainelDaVisita::GravaAlteracao(TVisita visita) {
    const TVisita antes = lida_;
    // An unchanged client is left alone. Otherwise a renaming made elsewhere would turn the edit
    // of another field into a change of client, with its notice below.
    if (visita.Cliente != antes.Cliente) SegueCliente(visita);
    bool faltaPagamento = false;
    RecusandoEm(window(), [&] {
        // Moving a visit from 10:00 to 11:00 on the same day with the same person asks nothing;
        // another day or person asks when there is a caveat.
        if (visita.Inicio.Data != antes.Inicio.Data || visita.Vendedor != antes.Vendedor) {
            const QString ressalva = Ressalva(visita, DataServidor());
            if (!ressalva.isEmpty()) PerguntaAntes("alterar o", visita, ressalva);
        }
        try {
            faltaPagamento = !AlteraVisita(antes, visita, guardada_);
        } catch (const TConflitoDeVisita& conflito) {
            // The user hears of the other change through the rethrown exception. Keeping that
            // version lets the next attempt be compared with what they now know.
            guardada_ = conflito.Guardada;
            throw;
        }
    });
    Encerra();
    if (faltaPagamento)
        Informa(", a visita foi concluída, mas é necessário lançar o Pagamento antes de concluir a Atividade !!!");
    if (const QString atividade = AtividadeDa(visita); EhNumeroDeAtividade(atividade)) {
        if (visita.Valor != antes.Valor) AvisaDoNovoValor(atividade, visita.Valor);
        // Catches a switch between clients of the same name. Both ids must be known: 12 to 40
        // counts, 0 to 40 does not.
        const bool outroHomonimo = antes.IdCliente > 0 && visita.IdCliente > 0 && visita.IdCliente != antes.IdCliente;
        if (visita.Cliente != antes.Cliente || outroHomonimo) AvisaDoNovoCliente(atividade, antes.Cliente);
    }
    AvisaSeNinguemCobra(visita);
}

void TPainelDaVisita::BtConfirmadoClick() {
    RecusandoEm(window(), [this] {
        DireitoAlterar();
        // Confirming works on the stored visit and saves nothing that was typed, so the user must
        // agree to lose it.
        if (retrato_.Mudou()) ExigeDescarte();
        ConfirmaVisita(guardada_);
    });
    Encerra();
}

void TPainelDaVisita::BtExcluirClick() {
    // Names the visit as stored, not as typed, because the stored one is cancelled.
    if (!Confirma(", tem certeza que deseja cancelar o Agendamento de [" + guardada_.Cliente + "] ?" +
                  QuemVaiEQuando(guardada_)))
        return;
    const std::optional<QStringList> boletos = CancelaVisita(guardada_);
    // Read before Encerra, since a handler of AoGravar may load another visit into this panel.
    const QString documento = AtividadeDa(lida_);
    const bool porFazer = lida_.Fim.Vazia();
    Encerra();
    // Without a value in boletos the message ends at the success; an empty list adds the financial
    // entries; a filled one also names its numbers, joined by commas.
    Informa(QString(", Exclusão de Agendamento realizado com sucesso") +
            (boletos ? " inclusive Financeiro associado." : ".") +
            (boletos && !boletos->isEmpty() ? "\n\nEle tinha o boleto número " + boletos->join(", ") +
                                                  ", que o cliente ainda pode pagar: peça a baixa ao banco."
                                            : ""));
    if (porFazer && EhNumeroDeAtividade(documento)) AvisaDosOutrosTitulos(documento);
}

void TPainelDaVisita::DbDataConclusaoDblClick() {
    // A double click can still arrive while the fields are locked for a concluded visit, whose end
    // must not be replaced.
    if (!DbDataConclusao->isEnabled()) return;
    // A visit not stored yet needs no right to alter.
    if (lida_.Recno != 0) RecusandoEm(window(), DireitoAlterar);
    DefineFim(DataHoraServidor());
}

void TPainelDaVisita::SigaAndamentoClick() {
    if (lida_.Recno != 0) RecusandoEm(window(), DireitoAlterar);
    // The observation is extended on a new line, not replaced; an empty comment just closes the
    // panel.
    if (!DadosAndamento->Vazio()) EdObservacao->DefineTexto(EdObservacao->Texto() + "\n" + DadosAndamento->Texto());
    SaidaAndamentoClick();
}

// Closes without asking. The question about a typed comment is put by AoFechar before it calls
// this.
void TPainelDaVisita::SaidaAndamentoClick() {
    PnAndamento->Esconde();
    Foco(DbHoraInicio);
}

/// The viewer saves into a row of its own, from which the memo takes the text.
void TPainelDaVisita::VeTexto(TMemo* memo, const QString& titulo) {
    TDataset copia;
    TCampo& texto = copia.Acrescenta("texto", TTipoValor::Memo);
    copia.AbreEmMemoria();
    // The handler refers to locals of this method, so the viewer must be done with copia when
    // VisualizarTexto returns.
    copia.DepoisDeGravar += [&] { memo->DefineTexto(texto.Texto()); };
    // A disabled memo passes no dataset, so its text can be read but has no row to be saved into.
    VisualizarTexto(
        {.Texto = memo->Texto(), .Titulo = titulo, .Dataset = memo->isEnabled() ? &copia : nullptr, .Campo = "texto"});
}

}  // namespace torvic
