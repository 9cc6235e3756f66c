/*
 * Keeps the one activity open in the organizer, edited in a one-row dataset beside a read-only one
 * of its follow-ups, and the base of the panels that work on it. Abre reads the stored row into
 * lida_ and fills both datasets; Rele repeats that later but leaves an edit in progress alone.
 * Grava sends the changed columns through the dataset's Gravador, then Alterou rereads the
 * activity and tells the list. Panels on show sit in paineis_ and, like an edit, make the activity
 * Ocupada. The window follows through AoCarregar, AoAlterar and AoMudarOcupacao.
 */
#include "activities/organizador/ficha.h"

#include "activities/dados/cliente.h"
#include "activities/dados/conclusao.h"
#include "activities/dados/equipe.h"
#include "activities/dados/pagamento.h"
#include "common/atividades/cliente_da_atividade.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "core/conversao/datas.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {

TFichaDaAtividade::TFichaDaAtividade(TForm& janela) : Janela(janela) {
    AtendCli["total"].Formato = MascaraMoeda;
    AtendCli.Calcula("tempo", TTipoValor::Texto, [this](const TRegistro& atividade) {
        return DuracaoEntre(atividade["inicio"].DataHora(),
                            Visao.Concluidas ? atividade["retornocliente"].DataHora() : Variaveis.DataHoraHoje);
    });
    AtendCli.AntesDeIncluir += [] { Aborta(); };
    AtendCli.AntesDeEditar += [this] { ExigeVisaoAlteravel(Visao); };
    // The flags belong to one edit and start afresh with it. The proposed contact is worked out
    // from the stored row, so that the id's handler below can tell a registry contact from a typed
    // one.
    AtendCli.DepoisDeEditar += [this] {
        AnotaRetorno = clienteCadastrado_ = ClienteEscolhido = false;
        contatoProposto_ =
            ContatoCadastrado(lida_["cliente"].Texto(), lida_["empresa"].Texto(), lida_["id_cliente"].Inteiro());
    };
    AtendCli["cliente"].AoMudar += [this](const TCampo& cliente) {
        ClienteEscolhido = false;
        clienteCadastrado_ = cliente.Alterado() && ClienteCadastrado(cliente.Texto());
        // The namesake is looked up in the stored company, not in one being typed; Grava corrects
        // the id if the company changed too. Typing the former name back restores the former id.
        TCampo& id = AtendCli["id_cliente"];
        id = cliente.Alterado() ? IdDoClienteChamado(cliente.Texto(), lida_["empresa"].Texto()) : id.ValorAnterior();
    };
    // Another company's client of the same name may be picked, or be the one whom a company typed later is to bill.
    AtendCli["id_cliente"].AoMudar += [this](const TCampo& id) {
        const TCampo& cliente = AtendCli["cliente"];
        TCampo& contato = AtendCli["contato"];
        // A contact other than the last proposal was typed by somebody and stays. With "Ana"
        // proposed, a field still saying "Ana" follows the new client, while one changed to "Rui"
        // is left alone.
        if (contato.Texto() != contatoProposto_) return;
        // Whoever may not see the former client's record gets his contact back with him all the same.
        contatoProposto_ = cliente.Alterado() || id.Alterado()
                               ? ContatoDoCliente(cliente.Texto(), lida_["empresa"].Texto(), id.Inteiro())
                               : contato.ValorAnterior().Texto();
        contato = contatoProposto_;
    };
    AtendCli.AoMudarEstado += [this] { AoMudarOcupacao(); };
    AtendCli.Gravador = [this] {
        GravaAtividade(Chave(), Mudancas(), AnotaRetorno && !AtendCli["retornocliente"].Vazio(),
                       [this](const TLinha& guardada) {
                           AtendCli.ExigeSemConflito(guardada);
                           // A client that was in no registry when typed is free text and is not
                           // looked up. One that was is checked again at saving, since it may have
                           // been renamed or removed meanwhile.
                           if (!clienteCadastrado_) return;
                           const QString cliente = AtendCli["cliente"].Texto();
                           ExigeClienteCadastrado(cliente, "cliente", AtendCli["id_cliente"].Inteiro());
                           ExigeClienteAoAlcance(cliente, "cliente");
                       });
    };

    Andamento.SomenteLeitura = true;
    // In seconds, so that the column sorts.
    TCampo& duracao = Andamento.Calcula("duracao", TTipoValor::Inteiro, [](const TRegistro& linha) {
        const TDataHora inicio = linha["inicio"].DataHora(), fim = linha["fim"].DataHora();
        // No start gives null, which shows as blank. An open row counts up to the present moment,
        // and an end before the start gives 0: 90 seconds from start to end give 90, and -5 gives
        // 0.
        return inicio.Vazia() ? TValor() : TValor(std::max((fim.Vazia() ? Variaveis.DataHoraHoje : fim) - inicio, 0LL));
    });
    duracao.AoExibir = [](const TRegistro& linha) {
        return linha["duracao"].Nulo() ? QString() : DuracaoTexto(linha["duracao"].Inteiro());
    };
}

// The privacy condition is part of the query, so an activity hidden from this user reads just like
// one that does not exist.
TSelecao TFichaDaAtividade::Selecao(const QString& numero) const {
    return {.Tabela = Visao.TabelaAtividade,
            .Condicao = TSql{"numero=?", numero}.E(CondicaoDePrivacidade(Visao.TabelaAtividade)),
            .Limite = 1};
}

bool TFichaDaAtividade::Abre(const QString& numero) {
    Fecha();
    const TResultado linhas = LeSql(Selecao(numero).Sql());
    if (linhas.Vazio()) return false;
    // Has to be set before MontaAndamento, which takes the number for its query from lida_.
    lida_ = linhas.Primeira();
    AtendCli.AbreEmMemoria(linhas);
    MontaAndamento();
    AoCarregar();
    return true;
}

// Leaves lida_ as it was, so Numero() still names the activity just closed; Grava needs that for
// its notices when the save archives the activity.
void TFichaDaAtividade::Fecha() {
    if (!Aberta()) return;
    // Goes through a copy, because hiding a panel takes it out of paineis_ during the loop.
    for (TPainelFlutuante* painel : QSet(paineis_)) painel->Esconde();
    AtendCli.Fecha();
    Andamento.Fecha();
    AoCarregar();
    AoMudarOcupacao();
}

void TFichaDaAtividade::MontaAndamento() {
    const auto semEventos = Andamento.SuspendeEventos();
    Andamento.AbreEmMemoria(LeSql({"select * from ? where numero=? order by recno", Visao.Andamentos(), Numero()}));
    Andamento.Ordena(ordem_);
    // A creator who is also the responsible has an ended row and an open one.
    const auto propria = [](const TRegistro& linha) { return EhOUsuario(linha["atendente"].Texto()); };
    // The cursor goes first to the user's own row without an end, then to another of their own,
    // and failing both to the top row. This follows Ordena, so that "first" means first in the
    // order shown.
    if (Andamento.Localiza([&](const TRegistro& linha) { return propria(linha) && linha["fim"].Data().Vazia(); }))
        return;
    if (!Andamento.Localiza(propria)) Andamento.Primeiro();
}

void TFichaDaAtividade::ReleAndamentos() {
    const std::vector<qint64> recnos = Andamento.Recnos();
    const TValor atual = Andamento["recno"].Valor();
    {
        const auto semEventos = Andamento.SuspendeEventos();
        // MySQL's field() gives the position in the list, or 0 when absent. With 7, 3, 5 on show
        // and 9 new, the first key puts 9 last and the second keeps 7, 3, 5; several new ones
        // follow by recno.
        Andamento.AbreEmMemoria(LeSql({"select * from ? where numero=? order by field(recno,?)=0,field(recno,?),recno",
                                       Visao.Andamentos(), Numero(), recnos, recnos}));
        Andamento.Localiza("recno", atual);
    }
    AoCarregar();
}

// Call it with an activity open: lida_ outlives Fecha, so the last one closed would be opened
// again.
void TFichaDaAtividade::Rele() {
    const TResultado linhas = LeSql(Selecao(Numero()).Sql());
    if (linhas.Vazio()) {
        // What is being typed stays to be copied; its command will tell that the activity is gone.
        if (!Ocupada()) Fecha();
        return;
    }
    lida_ = linhas.Primeira();
    // During an edit lida_ and the follow-ups are renewed but the edited row is not, or what was
    // typed would be lost.
    if (!AtendCli.EmEdicao()) AtendCli.AbreEmMemoria(linhas);
    ReleAndamentos();
}

// While something is being typed, Rele leaves a vanished activity open, so this check passes and
// the command itself has to refuse.
void TFichaDaAtividade::ExigeEmDia() {
    const QString numero = Numero();
    Rele();
    Exige(Aberta(), ", a atividade [" + numero + "] não está mais nesta lista !!!", Arvore);
}

void TFichaDaAtividade::Alterou() {
    const qint64 recno = lida_["recno"].Inteiro();
    // Comes before the event, so that whoever redraws the list finds the activity either up to
    // date or closed.
    Rele();
    AoAlterar(recno);
}

std::vector<TCampoValor> TFichaDaAtividade::Mudancas() const {
    std::vector<TCampoValor> mudancas;
    for (const TCampo* campo : AtendCli.Campos()) {
        if (!campo->EhCalculado() && campo->Alterado()) mudancas.push_back({campo->Nome(), campo->Valor()});
    }
    return mudancas;
}

void TFichaDaAtividade::Grava() {
    AtendCli.Edita();
    AtendCli.Descarrega();
    // What changed is noted before saving, because Alterou reads the row again and the former
    // values are gone by the time the notices go out.
    const bool outroValor = AtendCli["total"].Alterado();
    const TMoeda valor = AtendCli["total"].Moeda();
    TCampo& id = AtendCli["id_cliente"];
    TCampo& empresa = AtendCli["empresa"];
    if (empresa.Alterado()) {
        AtualizaAlcance();  // one that a colleague renamed since it was typed would leave the billing to the one in use
        const QString atual = NomeAtualDaEmpresa(empresa.Texto());
        if (!Iguais(atual, empresa.Texto())) empresa = atual;
    }
    // Another company may have been typed after the client, and is to bill its own client of that name.
    if (empresa.Alterado() && !ClienteEscolhido) {
        const qint64 dela = IdDoClienteChamado(AtendCli["cliente"].Texto(), empresa.Texto());
        // With the client's name unchanged, the id moves only to a namesake in a registered
        // company: stored 12 becomes 40 if dela is 40, and stays 12 if dela is 0. With a new name
        // too, dela is taken even when it finds nobody, as the id from the former company no
        // longer applies.
        if (AtendCli["cliente"].Alterado() || (dela > 0 && Existe("empresa", "descricao", empresa.Texto()))) id = dela;
    }
    // Going from id 12 to 40 is another client even under the same name; going from 0 to 40 just
    // fills in a missing id and is not announced.
    const bool outroCliente = AtendCli["cliente"].Alterado() || (id.Alterado() && id.ValorAnterior().Inteiro() > 0);
    const QString cliente = AtendCli["cliente"].ValorAnterior().Texto();
    const bool reabre = AtendCli["fim"].Alterado() && AtendCli["fim"].Vazio();
    RecusandoEm(&Janela, [this] { AtendCli.Grava(); });
    Alterou();
    if (reabre) AvisaDaReabertura();
    if (outroValor) AvisaDoNovoValor(Numero(), valor);
    if (outroCliente) AvisaDoNovoCliente(Numero(), cliente);
}

void TFichaDaAtividade::AvisaDaReabertura() const {
    if (!Aberta() || Responsavel().isEmpty() || TemAcesso(Responsavel())) return;
    Adverte(", a atividade foi reaberta, mas o Responsável [" + Responsavel() +
            "] não entra mais no sistema. Clique em Responsabilizar ou em Capturar !!!");
}

void TFichaDaAtividade::GravaPendente() {
    if (AtendCli.EmEdicao()) Grava();
    if (!Aberta()) FocoEAborta(Arvore);
}

void TFichaDaAtividade::OrdenaAndamentos(const QString& campo) {
    // Kept even with nothing open, as MontaAndamento applies it to the next activity.
    ordem_ = campo;
    if (Aberta()) Andamento.Ordena(ordem_);
}

TPainelDaAtividade::TPainelDaAtividade(TFichaDaAtividade& ficha, const QString& titulo, TAcao siga)
    : TPainelFlutuante(&ficha.Janela, titulo), ficha_(ficha) {
    Rodape()->Adiciona("&Siga", "siga", std::move(siga), "Executar");
    Rodape()->AdicionaSaida("Saída");
    // The question about discarding belongs to closing by hand; Conclui and the ficha's Fecha call
    // Esconde directly and do not ask it.
    AoFechar = [this] {
        if (retrato_.Mudou()) ExigeDescarte();
        Esconde();
        Foco(ficha_.Grade);
    };
}

void TPainelDaAtividade::setVisible(bool visivel) {
    // Taken just before the panel appears and not again while it is open, or text already typed
    // would pass for unchanged.
    if (visivel && !Aberto()) retrato_.Tira(this);
    TPainelFlutuante::setVisible(visivel);
    // The casts give both branches the same type, since insert returns an iterator and remove a
    // bool.
    visivel ? void(ficha_.paineis_.insert(this)) : void(ficha_.paineis_.remove(this));
    ficha_.AoMudarOcupacao();
}

void TPainelDaAtividade::Conclui(QWidget* foco) {
    // Hidden first, so that this panel no longer makes the activity Ocupada; otherwise Rele would
    // keep open an activity that the command had removed from the view.
    Esconde();
    ficha_.Alterou();
    Foco(ficha_.Aberta() ? foco : ficha_.Arvore);
}

void TPainelDaAtividade::AvisaSeArquivada() const {
    if (!ficha_.Visao.Concluidas) return;
    Adverte(
        ", o texto ficou anotado, mas a atividade já está arquivada, e ninguém é avisado dele. Para pedir algo a "
        "alguém, "
        "inclua uma nova atividade !!!");
}

TDataHora MomentoDigitado(TEditData* edit) {
    Exige(edit->Vazio() || edit->Valida(), "Data Invalida !!!", edit);
    return edit->DataHora();
}

void AvisaCampoCinza(QWidget* controle) {
    AoTeclar(controle, [](const TTecla& tecla) {
        if (tecla.Escreve()) Recusa(RecusaDeCampoCinza);
        return false;
    });
}

}  // namespace torvic
