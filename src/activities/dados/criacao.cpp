/*
 * Opens an activity in one transaction: it settles the defaults, checks the people and the client,
 * takes a number, and writes the activity followed by its follow-ups. The same server time goes
 * into all the rows. The creator's follow-up is written as finished, while those of the
 * responsible and the copies stay unread and open, which is what makes the activity wait for them.
 */
#include "activities/dados/criacao.h"

#include "activities/dados/atividade.h"
#include "activities/dados/cliente.h"
#include "activities/dados/equipe.h"
#include "common/atividades/cliente_da_atividade.h"
#include "common/atividades/gera_atividade.h"
#include "common/atividades/transacao.h"
#include "common/chaves/interruptores.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "platform/sql/blob.h"
#include "platform/texto.h"

namespace torvic {

QString CriaAtividade(const TNovaAtividade& atividade) {
    TTransacaoDeAtividades transacao;
    const TDataHora agora = DataHoraServidor();
    const QString& criador = Variaveis.UsuarioAtivo;
    // The first filled value wins: the company given, then the creator's sector, then the default
    // company.
    const QString empresa = PrimeiroPreenchido({atividade.Empresa, SetorDe(criador), Variaveis.EmpresaPadrao});
    const QString observacao = "\r\n" + TextoLivre(atividade.Observacao);
    // Unless the switch is on, the responsible and the copies get no deadline in their rows. The
    // activity and the creator's row have it either way.
    const TDataHora prazoDosOutros = ConfigAtiva("ostrelareplicarprazo") ? atividade.Prazo : TDataHora();

    // All refusals come before the number is taken. The registry check applies to a name that was
    // chosen from a registry, but the reach check applies to typed names too.
    ExigeNaEquipe(QStringList{atividade.Responsavel} + atividade.Copias);
    if (atividade.ClienteCadastrado) ExigeClienteCadastrado(atividade.Cliente, "IncluirCliente", atividade.IdCliente);
    ExigeClienteAoAlcance(atividade.Cliente, "IncluirCliente");
    const QString numero = NovoNumeroDeAtividade();
    // `setor` is the responsible's sector, whereas `empresa` may come from the creator's.
    // `previsaoconclusao` starts as the opening time, not as the deadline.
    GravaSql(
        {"insert into atendcli (numero,setor,empresa,privado,atendente,cliente,id_cliente,contato,assunto,prioridade,"
         "responsavel,resumoproblema,problema,inicio,prazoconclusao,previsaoconclusao,total,cobradoquilar,"
         "sistema,perfil,versao,situacao,objeto) values (?,?,?,?,?,?,?,?,?,?,?,?,?,?,?,?,?,1,'','','','','')",
         numero, SetorDe(atividade.Responsavel), empresa, atividade.Privado ? "T" : "F", criador, atividade.Cliente,
         atividade.IdCliente > 0 ? atividade.IdCliente : IdDoClienteChamado(atividade.Cliente, empresa),
         atividade.Contato.left(40), atividade.Assunto, atividade.Prioridade, atividade.Responsavel,
         atividade.ResumoProblema, ParaBlob(TextoLivre(atividade.Problema)), agora, atividade.Prazo, agora,
         atividade.Total});

    // Started, read, acknowledged and ended at the same moment, so the creator has nothing to do
    // about it.
    InsereAndamento({numero, criador, "<- Criador -> " + observacao, agora, agora, agora, agora, atividade.Prazo});
    const auto entrega = [&](const QString& apelido, const QString& carimbo) {
        InsereAndamento({.Numero = numero,
                         .Atendente = apelido,
                         .Texto = carimbo + observacao,
                         .Inicio = agora,
                         .Prazo = prazoDosOutros});
    };
    entrega(atividade.Responsavel, "<- Responsável Atenção -> ");
    for (const QString& apelido : atividade.Copias) {
        // The responsible already has a row, and a second open one would ask them twice. A creator
        // who is also the responsible still gets both rows.
        if (!Iguais(apelido, atividade.Responsavel)) entrega(apelido, "<- Acompanhe -> ");
    }
    transacao.Confirma();
    return numero;
}

}  // namespace torvic
