/*
 * Opens an activity in one transaction. The transaction is begun first, then come the responsible,
 * the number, one `atendcli` row and its `andamat` rows, and `Confirma` last. Staff are looked up
 * by `LePessoa`, and `QuemAssume` puts somebody else in the place of a person who can take no
 * work. `QuemRecebe` offers that same choice to callers that write nothing here.
 */
#include "common/atividades/gera_atividade.h"

#include "common/atividades/cliente_da_atividade.h"
#include "common/atividades/transacao.h"
#include "common/numeracao/numeracao.h"
#include "common/pessoal/pessoal.h"
#include "common/sessao/listas.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "platform/maiusculas.h"
#include "platform/sql/blob.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// What handing out work needs to know of a person: `Setor` goes by name into `atendcli`, `IdSetor`
// by number into `andamat`.
struct TPessoa {
    QString Apelido;
    QString Setor;
    qint64 IdSetor = 0;
    // Also set when the name has no row in `vendedor`, so an unknown or empty name is replaced
    // like somebody who left.
    bool Inativa = false;
};

/// Nothing that waits for somebody without a login would ever be seen.
TPessoa LePessoa(const QString& apelido, TData hoje, bool exigeAcesso = true) {
    const TResultado fichas = LeSql({"select setor,demissao,? desativada,direitosenha from vendedor where apelido=?",
                                     DesativadoEm({"?", hoje}), apelido});
    const TLinha ficha = fichas.Primeira();
    const QString setor = PrimeiroPreenchido({ficha["setor"].Texto(), "Indefinido"});
    return {apelido, setor, LeSql({"select recno from setor where descricao=?", setor}).Valor().Inteiro(),
            fichas.Vazio() || ficha["desativada"].Inteiro() || !ficha["demissao"].Data().Vazia() ||
                (exigeAcesso && ficha["direitosenha"].Vazio())};
}

// Falls back to the creator while the setting is blank, so the result is empty only when both are.
QString ResponsavelPadrao(const QString& criador) {
    return PrimeiroPreenchido({LeSql("select ostrelaresponsavelpadrao from configquilar").Valor().Texto(), criador});
}

/// That person or, while they can take no work, whoever does in their place.
TPessoa QuemAssume(TPessoa pessoa, const QString& criador, TData hoje) {
    // At most two replacements are tried, and both need a login even where the first person did
    // not. The creator is the last resort and is returned even when inactive, so the work still
    // bears a name.
    if (pessoa.Inativa) pessoa = LePessoa(NomeDeAcesso(ResponsavelPadrao(criador)), hoje);
    if (pessoa.Inativa) pessoa = LePessoa(criador, hoje);
    return pessoa;
}

}  // namespace

QString NovoNumeroDeAtividade(const QString& empresa) {
    const QString numero = ProximoNumero(empresa, "AT", "concluid");
    if (numero.isEmpty()) Aborta();
    return numero;
}

// Passes false for `exigeAcesso`, so a person without a login keeps the work that is meant for
// them by name.
QString QuemRecebe(const QString& apelido) {
    const TData hoje = DataHoraServidor().Data;
    return QuemAssume(LePessoa(apelido, hoje, false), Variaveis.UsuarioAtivo, hoje).Apelido;
}

QString GeraAtividade(const TAtividadeGerada& pedido) {
    // Must precede the reads below: the lock keeps the names found in the catalogue and the staff
    // valid until the commit, and `UsuarioAtivo` is read only after `SegueUsuario` has run.
    TTransacaoDeAtividades transacao;
    const TDataHora agora = DataHoraServidor();
    const QString nome = Apara(pedido.Atividade);
    const QString criador = PrimeiroPreenchido({pedido.Atendente, Variaveis.UsuarioAtivo});
    const QString padrao = EmMaiusculas(ResponsavelPadrao(criador));

    const auto tipo = PesquisaCampo(
        {.Tabela = "icatividade", .Campos = {"responsavel", "acompanhamento"}, .Condicao = {"nomeatividade=?", nome}});
    // `tipo` stays empty after this insert, so the responsible below comes from `padrao`, the same
    // name that was just stored for the next activity of this kind.
    if (!tipo && Apara(pedido.Responsavel).isEmpty()) {
        GravaSql({"insert into icatividade (nomeatividade,responsavel) values (?,?)", nome, padrao});
    }
    // A visit, whose person the caller names, is followed in the agenda, too.
    const TPessoa responsavel =
        QuemAssume(LePessoa(PrimeiroPreenchido({pedido.Responsavel, tipo["responsavel"].Texto(), padrao}), agora.Data,
                            Apara(pedido.Responsavel).isEmpty()),
                   criador, agora.Data);

    const QString numero = pedido.Numero.isEmpty() ? NovoNumeroDeAtividade() : pedido.Numero;
    const QString empresa = PrimeiroPreenchido({pedido.Empresa, Variaveis.EmpresaPadrao});
    const QString cliente = Apara(pedido.NomeCliente);
    // Values go by position: 18 columns, 17 parameters and the literal 1 for `cobradoquilar`. A
    // new column needs its value at the same place.
    GravaSql(
        {"insert into atendcli (empresa,setor,numero,inicio,atendente,resumoproblema,prioridade,sistema,versao,"
         "cliente,id_cliente,contato,problema,responsavel,objeto,prazoconclusao,cobradoquilar,total) "
         "values (?,?,?,?,?,?,?,?,?,?,?,?,?,?,?,?,1,?)",
         empresa, responsavel.Setor, numero, agora, criador, nome, pedido.Prioridade, Apara(pedido.Sistema),
         Apara(pedido.Versao), cliente, pedido.IdCliente > 0 ? pedido.IdCliente : IdDoClienteChamado(cliente, empresa),
         Apara(pedido.Contato), ParaBlob(Apara(pedido.Problema)), responsavel.Apelido, Apara(pedido.Objeto),
         pedido.Prazo, pedido.Total});

    // Writes one person's part. `atendenteorigem` is the logged-in user, who may differ from the
    // `criador` stored in `atendcli`.
    const auto entrega = [&](const char* papel, const TPessoa& pessoa, const QString& carimbo) {
        GravaSql(
            {"insert into andamat (tipo,setor,id_setor,numero,atendenteorigem,atendente,inicio,prazo,andamento) "
             "values (?,?,?,?,?,?,?,?,?)",
             papel, pessoa.IdSetor, pessoa.IdSetor, numero, Variaveis.UsuarioAtivo, pessoa.Apelido, agora, pedido.Prazo,
             ParaBlob(carimbo + "\r\n" + nome)});
    };
    entrega("R", responsavel, "<- Resolva ->");
    entrega("S", responsavel, "<- Resolva ->");
    // Seeded with the responsible and the empty key, so neither they nor a blank line gets a
    // follower's row. With ANA responsible and the lines ANA, blank, RUI, RUI, only RUI is served,
    // once.
    QSet<QString> atendidos{ChaveDoNome(responsavel.Apelido), QString()};
    for (const QString& linha : tipo["acompanhamento"].Texto().split('\n')) {
        if (atendidos.contains(ChaveDoNome(linha))) continue;
        atendidos << ChaveDoNome(linha);
        const TPessoa seguidor = LePessoa(Apara(linha), agora.Data);
        // An inactive follower is left out, not replaced: the work itself already has its
        // responsible.
        if (!seguidor.Inativa) entrega("A", seguidor, "<- Acompanhe ->");
    }
    transacao.Confirma();
    return numero;
}

}  // namespace torvic
