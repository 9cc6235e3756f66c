/*
 * Builds the tabs that show and edit the open activity. Each edit or memo is tied by column name
 * to the sheet's dataset, and extra behaviour (double click, F3, icons) is attached while the
 * widget is created. The constructor assembles the tabs first and only then connects the field
 * rules and the sheet's events. From then on, loading an activity or moving to another follow-up
 * rebuilds the combined text on the third page.
 */
#include "activities/organizador/paginas.h"

#include "activities/organizador/pecas.h"
#include "common/atividades/cliente_da_atividade.h"
#include "common/chaves/interruptores.h"
#include "common/dialogs/calendario.h"
#include "common/dialogs/f3.h"
#include "core/mensagem.h"
#include "core/navegacao.h"

namespace torvic {

TPaginasDaAtividade::TPaginasDaAtividade(TFichaDaAtividade& ficha)
    : ficha_(ficha), dados_(ficha.AtendCli), direitaAtividade_(ConfigAtiva("ostreladireitaatividade")) {
    setObjectName("PgEsquerdo");
    SelecionaAoVirar(this);
    RicAndamento->setObjectName("RicAndamento");
    DbSolucao = new TMemo(dados_, "solucao");
    DbSolucao->setObjectName("DbSolucao");

    // The tabs must be added in the order of `TPagina`, because its values serve as tab indexes:
    // `Solucao` is 3, the fourth tab added, and that is the one hidden by the switch below.
    AdicionaAba(this, "&1 Atividade", MontaAtividade());
    AdicionaAba(this, "&2 Descrição da Atividade", Coluna({Problema("DBMemo1"), Documento("DbDocumento1")}));
    AdicionaAba(this, "&3 Acompanhamento", RicAndamento);
    AdicionaAba(this, "&4 Solução", DbSolucao);
    AdicionaAba(this, "&5 Prazos e Tempos", MontaPrazos());
    setTabVisible(Solucao, ConfigAtiva("ostrelasolucaovisivel"));

    // `prioridade_`, `prazo_` and `concluido_` hold no value until `MontaAtividade` and
    // `MontaPrazos` have run, so whatever uses them has to come after the tabs.
    LigaRegras();
    // The text joins the activity's row with the current follow-up, so it goes stale when either
    // changes; hence the two subscriptions.
    ficha_.AoCarregar += [this] { MontaAndamentoRich(); };
    ficha_.Andamento.DepoisDeMover += [this] { MontaAndamentoRich(); };
}

// The double click is chosen by column, not by widget name, so two edits on the same column act
// alike: both `DbDocumento` and `DbDocumento1` show "objeto" and run `DbRetornoClienteDblClick`. A
// column in neither list, such as "assunto", gets no handler here.
TEdit* TPaginasDaAtividade::Edit(const char* nome, const QString& campo, const TOpcoesEdit& opcoes) {
    auto* edit = new TEdit(dados_, campo, opcoes);
    edit->setObjectName(nome);
    edits_.push_back(edit);
    static const QStringList deRetorno{"contato",     "cobradoquilar", "objeto",         "prioridade",
                                       "total",       "atendente",     "prazoconclusao", "empresa",
                                       "responsavel", "alerta",        "retornocliente"};
    if (deRetorno.contains(campo)) AoDuploClique(edit, [this] { DbRetornoClienteDblClick(); });
    if (campo == "fim" || campo == "resumoproblema") AoDuploClique(edit, [this] { DbConcluidoDblClick(); });
    return edit;
}

// Going through `Edit` keeps a read-only field in `edits_` and gives it the double click of its
// column; "atendente", for example, is grey and still reacts.
TEdit* TPaginasDaAtividade::Cinza(const char* nome, const QString& campo) {
    TEdit* edit = Edit(nome, campo, {.SomenteLeitura = true});
    AvisaCampoCinza(edit);
    return edit;
}

// Called once for each of the first two pages. F3 opens the linked document instead of a list to
// choose from, so it makes sense on a read-only edit.
QWidget* TPaginasDaAtividade::Documento(const char* nome) {
    TEdit* edit = Cinza(nome, "objeto");
    AoF3(
        edit, [this] { LancaModulo(); }, "vinculo");
    return Linha({{"Documento", edit}});
}

// The memo cannot be typed in; a change starts with the double click, which only raises
// `AoComplementar` and leaves the rest to its subscribers.
TMemo* TPaginasDaAtividade::Problema(const char* nome) {
    auto* memo = new TMemo(dados_, "problema", {.SomenteLeitura = true});
    memo->setObjectName(nome);
    memo->setToolTip("Duplo click para Alterar");
    AoDuploClique(memo, [this] { AoComplementar(); });
    return memo;
}

QWidget* TPaginasDaAtividade::MontaAtividade() {
    TEdit* cliente = Edit("DbResumoProblema", "cliente");
    TEdit* assunto = Edit("DbAssunto", "assunto");
    TEdit* nome = Edit("DbNomeAtividade", "resumoproblema");
    TMemo* problema = Problema("DbProblema");
    prioridade_ = Edit("DbPrioridade", "prioridade");

    AoF3(cliente, [=, this] {
        // The choice yields a name together with its company, and the id below is looked up by
        // both.
        const auto [fantasia, empresa] =
            Navegacao.EscolheClienteDaAtividade(cliente->Texto(), EmpresaDaAtividade(ficha_.Lida()));
        // Without a choice the text, the client id and the `ClienteEscolhido` flag all stay as
        // they were.
        if (fantasia.isEmpty()) return;
        cliente->DefineTexto(fantasia);
        // It may be another company's client of the same name.
        dados_["id_cliente"] = IdDoClienteChamado(fantasia, empresa);
        ficha_.ClienteEscolhido = true;
    });
    AoF3(assunto, [assunto] {
        AjudaF3({.Titulo = "Relação de Assunto", .Tabela = "assunto", .Colunas = {{"assunto"}}, .Controle = assunto});
    });
    AoF3(nome, [nome, cliente] {
        // The test for null is needed because in SQL `null<>'N'` is not true: without it, types
        // whose `visivel` was never filled would vanish from the list.
        AjudaF3({.Titulo = "Relação de Atividades",
                 .Tabela = "icatividade",
                 .Colunas = {{"nomeatividade"}},
                 .Condicao = "visivel is null or visivel<>'N'",
                 .Controle = nome});
        Foco(cliente);
    });
    AoF3(
        prioridade_, [this] { ComboF3({.Tabela = "priori", .Coluna = "prioridade", .Controle = prioridade_}); },
        "parabaixo");
    AoTeclar(cliente, Qt::Key_Return, [problema] { Foco(problema); });
    AbreTabelaPeloIcone(nome, DicaDosTipos, [nome] { EditaTiposDeAtividade(nome->Texto()); });
    AbreTabelaPeloIcone(assunto, "Click aqui para Editar a Tabela de Assunto", [] { EditaAssuntos(); });

    QWidget* contato = Linha({{"Contato / N.Venda", Edit("DbContato", "contato")},
                              {"Avisos", Edit("DbAvisos", "cobradoquilar", {.Largura = 5}), 0}});
    // The edits given to `ConformeChave` are created before it is called, so they are bound and
    // listed in `edits_` whatever the switch says.
    return Coluna({Linha({{"Cliente Fantasia [F3]", cliente, 1}, {ConformeChave("ostrelacontatovisivel", contato), 1}}),
                   Linha({{"Atividade", nome, 1},
                          {ConformeChave("ostrelaassuntoespecificovisivel", Linha({{"Assunto", assunto}})), 1}}),
                   Linha({{Documento("DbDocumento"), 1},
                          {ConformeChave("ostrelaprioridadevisivel", Linha({{"Prioridade [F3]", prioridade_}})), 1}}),
                   {"Descrição da Atividade", problema, 1}});
}

QWidget* TPaginasDaAtividade::MontaPrazos() {
    TEdit* valor = Edit("DbValor", "total");
    prazo_ = Edit("DbPrazo", "prazoconclusao");
    TerminaComODia(prazo_);
    concluido_ = Edit("DbConcluido", "fim", {.Dica = "Duplo click conclui; apague a data para reabrir"});
    TEdit* perfil = Edit("DbPerfil", "perfil");
    AoF3(
        prazo_, [this] { CalendarioDoPrazo(); }, "data");
    AbreTabelaPeloIcone(perfil, "Tabela de Perfil", [] { Navegacao.EditarTabela({"EditarPerfilBase"}); });

    QWidget* retorno =
        Colunas(4, {{"Concluído", concluido_}, {"Retorno ao Cliente", Edit("DbRetornoCliente", "retornocliente")}});
    // The switch for the solution rules two places: this row with the conclusion and return dates,
    // and the solution tab in the constructor.
    return Coluna({Colunas(4, {{"Número", Cinza("DbNumero", "numero")},
                               {"Criador", Cinza("DbCriador", "atendente")},
                               {"Responsável", Cinza("DbResponsavel", "responsavel")},
                               {"Setor", Edit("DbSetor", "empresa")},
                               {"Início", Cinza("DbInicio", "inicio")},
                               {"Duração", Cinza("DbTempo", "tempo")},
                               {"Prazo", prazo_},
                               {"Hora Alertar", Edit("DbAlertar", "alerta")},
                               {"Perfil", perfil},
                               ConformeChave("ostrelavalorvisivel", Linha({{"R$ Valor", valor}}))}),
                   ConformeChave("ostrelasolucaovisivel", retorno), Mola()});
}

void TPaginasDaAtividade::MontaAndamentoRich() {
    // With no open activity there is no row to read, so the text is emptied.
    if (!ficha_.Aberta()) return RicAndamento->Limpa();
    RicAndamento->DefineTexto("  Descrição da Atividade  \n" + ficha_.Lida()["problema"].Texto() +
                              "\n------------------------------------\n" + ficha_.Andamento["andamento"].Texto());
}

void TPaginasDaAtividade::LancaModulo() {
    // Trimmed so that a column holding only blanks counts as no document and is refused.
    const QString objeto = ficha_.Lida()["objeto"].Texto().trimmed();
    Exige(!objeto.isEmpty(), " não existem documentos associados a esta atividade !!!");
    Navegacao.VerificarModulos(objeto, {}, &ficha_.Janela);
}

}  // namespace torvic
