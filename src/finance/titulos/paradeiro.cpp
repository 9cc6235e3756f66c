/*
 * Looks up what became of a title by its `id_titulo` and puts the answer into words. The search
 * goes from the live table to the history, then to the agreements in `hstcobra`, and last to the
 * recorded deletions. The first hit decides, so a row that still exists outweighs any record of
 * its deletion.
 */
#include "finance/titulos/paradeiro.h"

#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {

// Only the rows found in a table can have `Arquivado` set, so the answers for an agreement and a
// deletion do without the suffix. A settled title without an account yields "foi quitado em
// 15/03/2024", with nothing after the date.
QString TParadeiro::Texto() const {
    const QString noHistorico = Arquivado ? ", e está no histórico" : "";
    switch (Situacao) {
        case TSituacao::Aberto: return "está em aberto" + noHistorico;
        case TSituacao::Quitado:
            return "foi quitado em " + torvic::Texto(Pagamento) + (Conta.isEmpty() ? Conta : " na conta " + Conta) +
                   noHistorico;
        case TSituacao::Distribuido: return "foi distribuído em [" + Grupo + "]" + noHistorico;
        case TSituacao::Perdido: return "foi enviado para fundos perdidos" + noHistorico;
        case TSituacao::Renegociado: return "foi renegociado: " + Grupo;
        case TSituacao::Excluido: return "foi excluído";
        case TSituacao::Desconhecido: break;
    }
    return "não foi encontrado";
}

TParadeiro ParadeiroDe(qint64 identidade) {
    using enum TParadeiro::TSituacao;
    for (const QString tabela : {"recpag", "hstconta"}) {
        const TResultado achados = LeSql({"select * from ? where id_titulo=?", Identificador(tabela), identidade});
        if (achados.Vazio()) continue;
        const TLinha titulo = achados.Primeira();
        const QString grupo = titulo["documentoauxiliar"].Texto();
        TParadeiro paradeiro{.Situacao = Aberto,
                             .Arquivado = tabela == "hstconta",
                             .Pagamento = titulo["datapagamento"].Data(),
                             .Conta = titulo["clienteconta"].Texto(),
                             .Documento = titulo["documento"].Texto(),
                             .Grupo = grupo.section('{', 0, 0)};
        // Tested before the payment, because a split settles its origin too and would otherwise
        // read as a plain payment. The brace is required: "DT-7{M}" gives a split with the group
        // "DT-7", while a bare "DT-7" goes on to the tests below.
        if (grupo.startsWith("DT") && grupo.contains('{')) {
            paradeiro.Situacao = Distribuido;
        } else if (!paradeiro.Pagamento.Vazia()) {
            paradeiro.Situacao = Quitado;
        } else if (TipoDoCodigo(titulo["tipo"].Texto()) == TTipoTitulo::Perdido) {
            paradeiro.Situacao = Perdido;
        }
        return paradeiro;
    }
    // With the last part of a split, an agreement takes the titles that were split.
    const TResultado renegociados =
        LeSql({"select documento,historico from hstcobra where id_titulo=? union all select h.documento,h.historico "
               "from fatotitulo f join hstcobra h using (id_titulo) where f.numero=? and f.fato=?",
               identidade, QString::number(identidade), LetraDe(TFato::Dividido)});
    if (!renegociados.Vazio()) {
        // `Grupo` takes the agreement's `historico` here, which `Texto` shows after "foi
        // renegociado: ".
        return {.Situacao = Renegociado,
                .Documento = renegociados.Valor(0, 0).Texto(),
                .Grupo = renegociados.Valor(0, 1).Texto()};
    }
    return {.Situacao = Existe("fatotitulo", {"id_titulo=? and fato=?", identidade, LetraDe(TFato::Exclusao)})
                            ? Excluido
                            : Desconhecido};
}

}  // namespace torvic
