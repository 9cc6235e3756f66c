#include "activities/agenda/visita.h"

#include "activities/dados/andamentos.h"
#include "activities/dados/cliente.h"
#include "activities/dados/conclusao.h"
#include "activities/dados/equipe.h"
#include "activities/dados/pendencia.h"
#include "common/atividades/cliente_da_atividade.h"
#include "common/atividades/gera_atividade.h"
#include "common/atividades/transacao.h"
#include "common/chaves/direitos.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "core/conversao/datas.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/sql/blob.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const QString AtividadeDeVisita = "Agendamento de Visita";

bool Preenchido(const QString& texto) {
    return !Apara(texto).isEmpty();
}

TVisita LeOuTrava(qint64 recno, const TSql& trava) {
    const TResultado linhas = LeSql({"select * from agenda where recno=? ?", recno, trava});
    if (linhas.Vazio()) throw Erro(", este agendamento foi excluído em outra máquina !!!");
    const TLinha linha = linhas.Primeira();
    const auto assinatura = [&](const char* quando, const char* quem) {
        const TDataHora momento = linha[quando].DataHora();
        return momento.Vazia() ? QString() : DiaMesHora(momento) + " " + linha[quem].Texto();
    };
    return {.Recno = recno,
            .Cliente = linha["fantasia"].Texto(),
            .IdCliente = linha["id_cliente"].Inteiro(),
            .Vendedor = linha["vendedor"].Texto(),
            .Inicio = linha["datainicio"].DataHora(),
            .Fim = linha["datafim"].DataHora(),
            .Documento = linha["vendagerada"].Texto(),
            .Valor = linha["valor"].Moeda(),
            .Contato = linha["contato"].Texto(),
            .Local = linha["local"].Texto(),
            .Observacao = linha["observacao"].Texto(),
            .Conclusao = linha["conclusao"].Texto(),
            .Atividade = linha["resumoproblema"].Texto(),
            .Assunto = linha["assunto"].Texto(),
            .Atendimento = linha["numeroatendimento"].Texto(),
            .Marcou = assinatura("datahoramarcou", "quemmarcou"),
            .Confirmou = assinatura("datahoraconfirmado", "quemconfirmou")};
}

TVisita TravaVisita(qint64 recno) {
    return LeOuTrava(recno, "for update");
}

/// For a command on a visit that a window showed: one still to come may have been made, and billed, since then.
TVisita TravaVisita(const TVisita& lida) {
    const TVisita visita = TravaVisita(lida.Recno);
    if (lida.Fim.Vazia() && !visita.Fim.Vazia())
        throw Erro(", esta visita foi concluída em outra máquina. Abra-a de novo !!!");
    return visita;
}

/// Who may have another name by now.
bool MesmoCliente(const TVisita& a, const TVisita& b) {
    return a.Cliente == b.Cliente || (a.IdCliente > 0 && a.IdCliente == b.IdCliente);
}

/// For one that means whom the window showed, and when: a colleague may have put the visit off since then, or given it
/// to somebody else.
TVisita TravaAMesma(const TVisita& lida) {
    const TVisita visita = TravaVisita(lida);
    if (visita.Inicio != lida.Inicio || visita.Vendedor != lida.Vendedor || !MesmoCliente(visita, lida))
        throw Erro(", este agendamento foi alterado em outra máquina. Agora é de [" + visita.Cliente + "], com " +
                   visita.Vendedor + ", em " + DataHoraTexto(visita.Inicio) + ". Abra-o de novo !!!");
    return visita;
}

/// One for each column that the user types, always in the same order.
std::vector<TSql> Atribuicoes(const TVisita& visita) {
    const auto blob = [](QString texto) { return ParaBlob(ComCrLf(texto.replace("\r\n", "\n"))); };
    return {{"fantasia=?,id_cliente=?", visita.Cliente, visita.IdCliente},
            {"vendedor=?", visita.Vendedor},
            {"datainicio=?", visita.Inicio},
            {"datafim=?", visita.Fim},
            {"vendagerada=?", visita.Documento},
            {"valor=?", visita.Valor},
            {"contato=?", visita.Contato},
            {"`local`=?", visita.Local},
            {"observacao=?", blob(visita.Observacao)},
            {"conclusao=?", blob(visita.Conclusao)},
            {"resumoproblema=?", visita.Atividade},
            {"assunto=?", visita.Assunto}};
}

/// The same columns as people read them.
QStringList Descricoes(const TVisita& visita) {
    return {"Cliente: " + visita.Cliente,
            "Funcionário: " + visita.Vendedor,
            "Início: " + DataHoraTexto(visita.Inicio),
            "Fim: " + DataHoraTexto(visita.Fim),
            "Documento: " + visita.Documento,
            "Valor: " + Formatada(visita.Valor),
            "Contato: " + visita.Contato,
            "Local: " + visita.Local,
            "Observação: " + visita.Observacao,
            "Conclusão: " + visita.Conclusao,
            "Atividade: " + visita.Atividade,
            "Assunto: " + visita.Assunto};
}

/// Without a name or a start the visit would show nowhere.
void ConfereMarcacao(const TVisita& visita, TDataHora inicioGravado, TData hoje) {
    ExigeNoCampo(Preenchido(visita.Cliente), "EdCliente", ", Nome do Cliente não pode ficar em Branco !!!");
    ExigeNoCampo(Preenchido(visita.Vendedor), "EdVendedor", ", Nome do Funcionário não pode ficar em Branco !!!");
    ExigeNoCampo(!visita.Inicio.Vazia(), "DbHoraInicio", ", Data / Hora Ínicio não pode ficar em Branco !!!");
    ExigeNoCampo(visita.Inicio.Data.Ano() <= hoje.Ano() + 2, "DbHoraInicio",
                 ", O ano da visita não pode ser pra mais de 1 ano !!!");
    // "0501 0915" is the 5th of January of the year 915, and "05/01 14", typed for an hour, of 2014.
    ExigeNoCampo(visita.Inicio == inicioGravado || visita.Inicio.Data.Ano() >= hoje.Ano() - 2, "DbHoraInicio",
                 ", confira o ano da visita !!!");
}

/// An open week may still show somebody who has left, or a former name, under which the visit would reach nobody.
void ConfereVendedor(const QString& nome) {
    const TSql trabalha = SemData("demissao");
    ExigeNoCampo(Existe("vendedor", "nome", nome, trabalha) || Existe("revenda", "fantasia", nome, trabalha),
                 "EdVendedor", ", [" + nome + "] não está mais na equipe, ou mudou de nome. Escolha de novo !!!");
}

/// What is done to the visit reaches the activity that it names, which a wrong digit may turn into somebody else's.
void ConfereDocumento(const QString& documento) {
    for (const char* tabela : {"atendcli", "concluid"}) {
        ExigeNoCampo(!Existe(tabela, {"numero=? and not ?", documento, CondicaoDePrivacidade(tabela)}), "DbDocumento",
                     ", [" + documento + "] é uma atividade privada, da qual você não participa. Confira o número !!!");
    }
}

/// The day to which a visit is put off, the hour at which it is to end, or a start on which to come back would make the
/// next one concluded: nobody would be told of it, nor could it be altered.
void ConfereFim(const TVisita& visita, TDataHora inicioGravado, TDataHora agora) {
    ExigeNoCampo(visita.Fim <= agora, "DbDataConclusao",
                 ", esta visita ainda não terminou: deixe o fim em branco até que ela seja feita. O dia e a hora para "
                 "que ela está marcada mudam em Data / Hora Ínicio !!!");
    // A start that nobody typed has seconds.
    ExigeNoCampo(visita.Fim.Vazia() || visita.Inicio == inicioGravado || visita.Inicio - visita.Fim < 60,
                 "DbHoraInicio",
                 ", o fim da visita é anterior ao início." + (inicioGravado.Vazia() ? "" : GraveAntes(inicioGravado)));
}

/// Any save takes it, that of an alteration too.
void DireitoIncluir() {
    ExigeNoCampo(TemDireito("agendavisitaincluir"), "DataInicial", " você não tem direito a inluir Agendamento !!!");
}

/// Refuses when a visit other than `propria` has that person and that start.
void VerificaExisteAgendamento(const TVisita& visita, qint64 propria = 0) {
    // A start that nobody typed has seconds, which no window shows.
    const TDataHora minuto = visita.Inicio.MaisSegundos(-visita.Inicio.Hora.Segundo());
    ExigeNoCampo(!Existe("agenda", {"vendedor=? and datainicio>=? and datainicio<? and recno<>?", visita.Vendedor,
                                    minuto, minuto.MaisSegundos(60), propria}),
                 "DbDocumento",
                 ", já existe visita para [" + visita.Vendedor + "] no dia e horário [" + DataHoraTexto(visita.Inicio) +
                     "] não é possível Duplicar !!!");
}

/// Who works on the visit: its person or whoever stands in for them, and for a reseller the one who books.
QString ResponsavelPela(const TVisita& visita) {
    return QuemRecebe(
        PrimeiroPreenchido({LeSql({"select apelido from vendedor where nome=?", visita.Vendedor}).Valor().Texto(),
                            Variaveis.UsuarioAtivo}));
}

/// Hands the activity over with the visit. The kind "S" of the follow-up tells it from one that somebody handed on in
/// the organizer, which is work of its own by then.
void PassaComAVisita(const TAlteracaoDeAtividade& alteracao, const TVisita& visita) {
    const QString responsavel = ResponsavelPela(visita);
    PassaResponsabilidade(alteracao, {.Responsavel = responsavel, .Texto = TextoLivre(visita.Observacao)});
    alteracao.AlteraAndamentos({"tipo=if(atendente=?,'S',nullif(tipo,'S'))", responsavel});
}

/// Makes the follow-ups of the visit's activity news again for their owners.
void AvisaEnvolvidos(const TAlteracaoDeAtividade& alteracao, const QString& noticia) {
    alteracao.AlteraAndamentos({"inicio=?,lido=null,fim=null,?", alteracao.Agora,
                                Acrescimo("andamento", "<- " + noticia + " por " + Variaveis.UsuarioAtivo + " ->")},
                               "atendente not like 'QUILAR%'");
}

/// The company of the visit's person, in which the visit's activity is billed.
QString EmpresaDaVisita(const TVisita& visita) {
    const TResultado funcionario = LeSql({"select empresa from vendedor where nome=?", visita.Vendedor});
    return PrimeiroPreenchido(
        {(funcionario.Vazio() ? LeSql({"select empresa from revenda where fantasia=?", visita.Vendedor}) : funcionario)
             .Valor()
             .Texto(),
         Variaveis.EmpresaPadrao});
}

/// A visit that was cancelled left the activity open, which would be billed beside that of the same visit booked again.
void RetomaAtividade(const QString& numero, const TVisita& visita) {
    TAlteracaoDeAtividade alteracao({numero});
    // Without a discount that was granted on the cancelled visit's payment.
    alteracao.AlteraAtividade({"contato=?,objeto=?,id_cliente=?,total=?,empresa=?", visita.Contato, visita.Documento,
                               visita.IdCliente, visita.Valor, EmpresaDaVisita(visita)});
    LevaPrazo(alteracao, visita.Inicio);
    LevaTexto(alteracao, "problema", {}, TextoLivre(visita.Observacao));
    AvisaEnvolvidos(alteracao, "Visita Remarcada");
    // The former visit was somebody else's, or its person was away then, or is now.
    if (!Iguais(ResponsavelPela(visita), alteracao.Atividade["responsavel"].Texto()))
        PassaComAVisita(alteracao, visita);
    alteracao.Confirma();
}

/// Returns the number; empty when another visit of the person has the activity for that client, day and value.
QString CriaAtividadeDaVisita(const TVisita& visita) {
    // The person's own or, if it would be billed, whosever the former visit was.
    const TSql mesma{
        "resumoproblema=? and cliente=? and coalesce(id_cliente,0) in (0,?) and "
        "(responsavel=(select max(apelido) from vendedor where nome=?) or total>0 and exists (select 1 from andamat "
        "where andamat.numero=atendcli.numero and tipo='S' and andamat.atendente=responsavel)) and "
        "round(total+coalesce(descontototal,0),4)=? and coalesce(solucao,'')='' and ? and ?",
        AtividadeDeVisita,
        visita.Cliente,
        visita.IdCliente,
        visita.Vendedor,
        visita.Valor,
        SemData("fim"),
        CondicaoDePrivacidade("atendcli")};
    // The visits of older versions do not all name their activity.
    const TResultado iguais =
        LeSql({"select numero,(select max(vendedor=? and prazoconclusao<=>?) from agenda where atendcli.numero in "
               "(vendagerada,numeroatendimento) or fantasia=atendcli.cliente and datainicio=prazoconclusao) serve "
               "from atendcli where ? order by serve,recno",
               visita.Vendedor, visita.Inicio.Data, mesma});
    for (const TLinha& igual : iguais) {
        // Another visit has it.
        if (!igual["serve"].Nulo()) {
            if (igual["serve"].Inteiro()) return {};
            continue;
        }
        const QString numero = igual["numero"].Texto();
        // The cancellation deleted one of its titles, and the rest would pass for all of them.
        if (TemTitulos(numero)) continue;
        RetomaAtividade(numero, visita);
        return numero;
    }
    const QString& usuario = Variaveis.UsuarioAtivo;
    const QString sua = LeSql({"select empresa from vendedor where apelido=?", usuario}).Valor().Texto();
    return GeraAtividade({
        .Numero = NovoNumeroDeAtividade(PrimeiroPreenchido({sua, Variaveis.EmpresaPadrao})),
        .Atividade = AtividadeDeVisita,
        .Sistema = "TORVIC",
        .Versao = "9.99.999",
        .NomeCliente = visita.Cliente,
        .IdCliente = visita.IdCliente,
        .Contato = visita.Contato,
        .Problema = TextoLivre(visita.Observacao),
        .Objeto = visita.Documento,
        .Prazo = visita.Inicio,
        .Atendente = usuario,
        .Responsavel = ResponsavelPela(visita),
        .Empresa = EmpresaDaVisita(visita),
        .Total = visita.Valor,
    });
}

/// The activity that is done once the visit is: the one that its document names, if any.
QString AtividadeConcluidaCom(const TVisita& visita) {
    return EhNumeroDeAtividade(visita.Documento) ? visita.Documento : AtividadeDa(visita);
}

/// Locks the activity that the visit's document names. False when it names none that is active, or one that is private
/// to others.
bool TravaAtividadeDa(const TVisita& visita) {
    if (!visita.Documento.contains("AT-")) return false;
    // The whole row, as in `TravaAtividade`: served by the index alone, it would take the two locks in another order.
    const TResultado atividade = LeSql({"select * from atendcli where numero=? for update", visita.Documento});
    return !atividade.Vazio() && PodeVer(atividade.Primeira());
}

bool OutroCliente(const TVisita& antes, const TVisita& visita) {
    return visita.Cliente != antes.Cliente || visita.IdCliente != antes.IdCliente;
}

/// Only what changed in the visit is carried over, since the activity has a life of its own: complements, a
/// solution, a discount. False when the visit was concluded but the activity must wait for its payment.
bool AtualizaAtividade(const TVisita& antes, const TVisita& visita) {
    if (!TravaAtividadeDa(visita)) {
        // One that is archived already can still be billed, and to whom the visit was made.
        std::vector<TSql> mudancas;
        if (visita.Valor != antes.Valor) mudancas.push_back({"total=?,descontototal=0", visita.Valor});
        if (OutroCliente(antes, visita))
            mudancas.push_back({"cliente=?,id_cliente=?", visita.Cliente, visita.IdCliente});
        if (!mudancas.empty() && EhNumeroDeAtividade(visita.Documento))
            GravaSql({"update concluid set ? where numero=? and ?", TSql::Junta(mudancas, ","), visita.Documento,
                      CondicaoDePrivacidade("concluid")});
        return true;
    }
    TAlteracaoDeAtividade alteracao({visita.Documento});
    const auto altera = [&](const TSql& atribuicoes) { alteracao.AlteraAtividade(atribuicoes); };
    const QString anterior = TextoLivre(antes.Observacao), observacao = TextoLivre(visita.Observacao);
    const QString concluida = TextoLivre(antes.Conclusao), solucao = TextoLivre(visita.Conclusao);
    const bool concluiu = antes.Fim.Vazia() && !visita.Fim.Vazia();
    if (observacao != anterior) LevaTexto(alteracao, "problema", anterior, observacao);
    if (OutroCliente(antes, visita)) altera({"cliente=?,id_cliente=?", visita.Cliente, visita.IdCliente});
    if (visita.Contato != antes.Contato) altera({"contato=?", visita.Contato});
    if (visita.Valor != antes.Valor) altera({"total=?", visita.Valor});
    if (visita.Inicio != antes.Inicio) LevaPrazo(alteracao, visita.Inicio);
    if (concluiu || solucao != concluida) LevaTexto(alteracao, "solucao", concluida, solucao);
    AvisaEnvolvidos(alteracao, concluiu ? "Visita Concluída" : "Alteração feita");
    if (visita.Vendedor != antes.Vendedor) {
        // Unless somebody gave it another one.
        if (Iguais(alteracao.Atividade["empresa"].Texto(), EmpresaDaVisita(antes)))
            altera({"empresa=?", EmpresaDaVisita(visita)});
        PassaComAVisita(alteracao, visita);
    }
    const TLinha atual = TravaAtividade(visita.Documento);
    const bool falta = concluiu && FaltaPagamento(visita.Documento, atual["total"].Moeda());
    if (concluiu && !falta) altera({"fim=?,retornocliente=?", alteracao.Agora, alteracao.Agora});
    // On the list of somebody without a login, nobody would see that it is still to be billed.
    if (falta && !TemAcesso(atual["responsavel"].Texto()))
        PassaResponsabilidade(alteracao, {.Responsavel = Variaveis.UsuarioAtivo, .Texto = "Lançar o Pagamento"});
    alteracao.Confirma();
    return !falta;
}

/// A visit may be booked for work that has an activity already, with a client, a value and a responsible of its own. Of
/// the visit, that one takes only what was noted and done. A sale or an order leaves all of it to the visit's activity.
bool AtualizaAtividades(const TVisita& antes, const TVisita& visita) {
    const QString propria = AtividadeDa(visita);
    TVisita marcada = antes, remarcada = visita, feita = visita;
    marcada.Documento = remarcada.Documento = propria;
    if (Iguais(AtividadeConcluidaCom(visita), propria)) return AtualizaAtividade(marcada, remarcada);
    remarcada.Fim = antes.Fim;
    remarcada.Conclusao = antes.Conclusao;
    if (Atribuicoes(remarcada) != Atribuicoes(marcada)) AtualizaAtividade(marcada, remarcada);
    feita.Cliente = antes.Cliente;
    feita.IdCliente = antes.IdCliente;
    feita.Vendedor = antes.Vendedor;
    feita.Contato = antes.Contato;
    feita.Inicio = antes.Inicio;
    feita.Valor = antes.Valor;
    return AtualizaAtividade(antes, feita);
}

bool OutraVisitaTemODocumento(const TVisita& visita) {
    return Existe("agenda", {"vendagerada=? and recno<>?", visita.Documento, visita.Recno});
}

/// The work was done, though nobody told the agenda.
bool AtividadeConcluida(const QString& numero) {
    return Existe("concluid", "numero", numero) || Existe("atendcli", "numero", numero, ComData("fim"));
}

/// What is still owed for the activity: its first open receivable or, when that was split, the parts that took its
/// place. A clone of one has its number, but bills another month.
std::vector<qint64> AReceberDa(const QString& atividade) {
    const TSql daAtividade = DoDocumento(atividade);
    const TResultado titulos =
        LeSql({"select id_titulo,substring_index(documentoauxiliar,'{',1) grupo,tipo=? aberto from recpag "
               "where ? and coalesce(documento,'') not like '%-C%' and (tipo=? or documentoauxiliar like 'DT%{M}') "
               "order by aberto desc,recno limit 1",
               CodigoDoTipo(TTipoTitulo::Receber), daAtividade, CodigoDoTipo(TTipoTitulo::Receber)});
    if (titulos.Vazio()) return {};
    const TLinha titulo = titulos.Primeira();
    if (titulo["aberto"].Inteiro()) return {titulo["id_titulo"].Inteiro()};

    const QString grupo = titulo["grupo"].Texto();
    const TSql partes{"select id_titulo from recpag where documentoauxiliar=?", grupo};
    const auto todas = LeSql(partes).Inteiros();
    const auto abertas = LeSql({"? and tipo=?", partes, CodigoDoTipo(TTipoTitulo::Receber)}).Inteiros();
    if (abertas.empty()) return {};
    if (abertas.size() == todas.size() &&
        !Existe("recpag", {"documentoauxiliar like ? and not ?", ComecaCom(grupo + "{"), daAtividade}))
        return abertas;
    throw Erro(", o título desta visita foi distribuído em [" + grupo +
               "] com outros, ou já foi pago em parte: desfaça antes a distribuição, no Contas a Receber !!!");
}

}  // namespace

TConflitoDeVisita::TConflitoDeVisita(TVisita guardada, const QString& outros)
    : TErro(Erro(", este agendamento foi alterado em outra máquina:\n\n" + outros +
                 "\n\nNada foi gravado: confira, e grave de novo para que fique o que você digitou !!!")),
      Guardada(std::move(guardada)) {}

TVisita LeVisita(qint64 recno) {
    return LeOuTrava(recno, {});
}

qint64 IdDoVisitado(const TVisita& visita) {
    const TSql guardado{"id_cliente=? and id_cliente>0 and fantasia=?", visita.IdCliente, visita.Cliente};
    return Existe("cliente", guardado) ? visita.IdCliente : IdDoClienteChamado(visita.Cliente, EmpresaDaVisita(visita));
}

QString AtividadeDa(const TVisita& visita) {
    return EhNumeroDeAtividade(visita.Atendimento) ? visita.Atendimento : visita.Documento;
}

bool NinguemCobra(const TVisita& visita) {
    if (visita.Fim.Vazia() || visita.Valor <= 0) return false;
    // A sale or an order bills it.
    if (!visita.Documento.isEmpty() && !EhNumeroDeAtividade(visita.Documento)) return false;
    const QString documento = AtividadeDa(visita);
    if (documento.isEmpty()) return true;
    const TSql comValor = visita.Recno == 0 ? TSql("total>0") : TSql("true");
    return !Existe("atendcli", "numero", documento, comValor) && !Existe("concluid", "numero", documento, comValor) &&
           !TemTitulos(documento);
}

void DireitoAlterar() {
    ExigeNoCampo(TemDireito("agendavisitaalterar"), "DbHoraInicio", " você não tem direito a alterar agendamento !!!");
}

QString GraveAntes(TDataHora inicio) {
    return " Grave-a antes com o início que ela tinha, " + FormataData("dd/mm/yyyy hh:nn", inicio) +
           ", e inclua depois a próxima !!!";
}

void ConfereNovaVisita(const TVisita& visita, TDataHora agora) {
    DireitoIncluir();
    ConfereMarcacao(visita, {}, agora.Data);
    ExigeClienteCadastrado(visita.Cliente, "EdCliente");
    // A repetition stays with the client whom the team already visits.
    if (!Existe("agenda", {"recno=? and fantasia=?", visita.Recno, visita.Cliente}))
        ExigeClienteAoAlcance(visita.Cliente, "EdCliente");
    ConfereVendedor(visita.Vendedor);
    VerificaExisteAgendamento(visita);
    ExigeNoCampo(Preenchido(visita.Observacao), "EdObservacao",
                 ", não é possível gerar Agendamento sem descrever a Observação !!!");
    if (visita.Fim.Vazia()) return;
    ConfereFim(visita, {}, agora);
    ExigeNoCampo(
        Preenchido(visita.Conclusao) || !Existe("icatividade", "nomeatividade", AtividadeDeVisita, "ativo='S'"),
        "EdConclusao", ", não é possível concluir um atendimento sem descrever a Conclusão !!!");
}

QString IncluiVisita(TVisita visita) {
    TTransacaoDeAtividades transacao;
    const TDataHora agora = DataHoraServidor();
    ConfereNovaVisita(visita, agora);
    // A repetition gets an activity of its own, or concluding or cancelling it would reach the first visit's, though a
    // colleague has cancelled that one meanwhile, or noted what was sold there.
    if (visita.Recno > 0 && EhNumeroDeAtividade(visita.Documento) &&
        (Iguais(visita.Documento, visita.Atendimento) ||
         !Existe("agenda", {"recno=? and not vendagerada<=>?", visita.Recno, visita.Documento})))
        visita.Documento.clear();
    ConfereDocumento(visita.Documento);
    visita.IdCliente = IdDoVisitado(visita);
    TSql marcacao;
    if (visita.Fim.Vazia()) {
        const QString numero = CriaAtividadeDaVisita(visita);
        visita.Documento = PrimeiroPreenchido({visita.Documento, numero});
        marcacao = {",quemmarcou=?,datahoramarcou=?,numeroatendimento=?", Variaveis.UsuarioAtivo, agora, numero};
    }
    GravaSql({"insert into agenda set ?", TSql::Junta(Atribuicoes(visita), ",") + marcacao});
    transacao.Confirma();
    return visita.Documento;
}

bool AlteraVisita(const TVisita& lida, TVisita visita, const TVisita& guardada) {
    DireitoIncluir();
    DireitoAlterar();
    TTransacaoDeAtividades transacao;
    const TDataHora agora = DataHoraServidor();
    ConfereMarcacao(visita, lida.Inicio, agora.Data);
    if (visita.Vendedor != lida.Vendedor) ConfereVendedor(visita.Vendedor);
    if (visita.Documento != lida.Documento) ConfereDocumento(visita.Documento);
    if (visita.Fim != lida.Fim) ConfereFim(visita, lida.Inicio, agora);
    ExigeNoCampo(visita.Fim.Vazia() || Preenchido(visita.Conclusao), "EdConclusao",
                 ", não é possível concluir um agendamento sem descrever a Conclusão !!!");

    if (visita.Cliente != lida.Cliente) {
        ExigeClienteCadastrado(visita.Cliente, "EdCliente");
        ExigeClienteAoAlcance(visita.Cliente, "EdCliente");
        visita.IdCliente = IdDoVisitado(visita);
    }
    const TVisita antes = TravaVisita(lida);
    TVisita vista = lida;
    // Whoever concludes a visit means the day on which they saw it, not the one to which it was put off since.
    if (visita.Fim != lida.Fim) vista.Inicio = {};
    const std::vector<TSql> lidas = Atribuicoes(vista), digitadas = Atribuicoes(visita),
                            conhecidas = Atribuicoes(guardada), atuais = Atribuicoes(antes);
    std::vector<TSql> mudancas;
    QStringList outros;
    for (std::size_t i = 0; i < digitadas.size(); ++i) {
        if (digitadas[i] == lidas[i]) continue;
        mudancas.push_back(digitadas[i]);
        if (atuais[i] != conhecidas[i] && atuais[i] != digitadas[i]) outros << Descricoes(antes)[i];
    }
    if (mudancas.empty()) return true;
    // What was typed is about the client on show.
    if (!MesmoCliente(antes, guardada) && visita.Cliente == lida.Cliente) outros.prepend(Descricoes(antes).front());
    if (!outros.isEmpty()) throw TConflitoDeVisita(antes, outros.join('\n'));
    GravaSql({"update agenda set ? where recno=?", TSql::Junta(mudancas, ","), lida.Recno});
    const TVisita depois = TravaVisita(lida.Recno);
    // Somebody else may have changed the person, and this user the time.
    if (depois.Vendedor != antes.Vendedor || depois.Inicio != antes.Inicio)
        VerificaExisteAgendamento(depois, lida.Recno);
    const bool acompanhou = AtualizaAtividades(antes, depois);
    transacao.Confirma();
    return acompanhou;
}

void ConfirmaVisita(const TVisita& lida) {
    DireitoAlterar();
    TTransacaoDeAtividades transacao;
    const TDataHora agora = DataHoraServidor();
    TVisita visita = TravaAMesma(lida);
    visita.Documento = AtividadeConcluidaCom(visita);
    GravaSql({"update agenda set quemconfirmou=?,datahoraconfirmado=? where recno=?", Variaveis.UsuarioAtivo, agora,
              lida.Recno});
    if (TravaAtividadeDa(visita)) {
        TAlteracaoDeAtividade alteracao({visita.Documento});
        AvisaEnvolvidos(alteracao, "Confirmada Visita");
        alteracao.Confirma();
    }
    transacao.Confirma();
}

std::optional<QStringList> CancelaVisita(const TVisita& lida) {
    if (!TemDireito("agendavisitaexcluir", true)) Aborta();
    TTransacaoDeTitulos transacao;
    transacao.TravaAteOFim(TravaDasAtividades);
    const TVisita visita = TravaAMesma(lida);
    const bool propria = visita.Documento.startsWith("AT-") && EhNumeroDeAtividade(visita.Documento) &&
                         Iguais(AtividadeDa(visita), visita.Documento) && !OutraVisitaTemODocumento(visita);
    // What a visit that was made has earned stays owed.
    const bool feita = !visita.Fim.Vazia() || AtividadeConcluida(visita.Documento);
    const std::vector<qint64> titulos = propria && !feita ? AReceberDa(visita.Documento) : std::vector<qint64>();
    const QStringList boletos = BoletosEmitidos(titulos).values();
    const bool comTitulo = !titulos.empty() && ExcluiFamilia(transacao, titulos) > 0;
    GravaSql({"delete from agenda where recno=?", visita.Recno});
    GravaLog("Agenda Visita Exclusão", "Exclusão do Agendamento para Cliente " + visita.Cliente +
                                           (comTitulo ? " inclusive Financeiro associado." : ""));
    transacao.Confirma();
    return comTitulo ? std::optional(boletos) : std::nullopt;
}

}  // namespace torvic
