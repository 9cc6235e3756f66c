/*
 * Brings the rows of one captured kind into the firm's tables. The rule's `Saem` picks the route,
 * and each route settles two conditions: which rows here leave, and which captured rows enter. The
 * second lives in `novos_`, which the routes narrow in place before they hand it to
 * `SubstituiRegistros`, so one object serves one rule and one call. What the caller has to know on
 * return gathers in `Fundidos`. Service orders are the delicate case, since titles point at their
 * numbers and have to follow when one changes.
 */
#include "maintenance/troca/fusao.h"

#include "common/estoque/saldos.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/fatos.h"
#include "common/titulos/transacao.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/temporaria.h"
#include "db/acesso/traslado.h"
#include "maintenance/troca/cadastros.h"
#include "maintenance/troca/formas.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/titulos/titulos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Holds `captura` and `escopo` by reference, so both must outlive it. The rule is copied.
class TFusao {
public:
    TFundidos Fundidos;

    TFusao(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
           const std::function<void(qint64, qint64)>& andamento)
        : captura_(captura),
          regra_(regra),
          escopo_(escopo),
          novos_{.Origem = captura.Tabela(regra.Tabela),
                 .Destino = regra.Tabela,
                 .Condicao = regra.Entram,
                 .Andamento = andamento} {}

    // `saem` is a condition on the firm's own table: "false" lets no row go, and the empty one
    // sets no limit. Registers and forms of payment have merges of their own, which get the same
    // condition.
    void Registros(const TSql& saem) {
        if (EhCadastroNumerado(regra_.Tabela)) {
            Fundidos.Avisos += FundeCadastro(captura_, regra_, escopo_, novos_, saem);
            return;
        }
        if (regra_.Tabela == "formapag") {
            Fundidos.Avisos += FundeFormas(captura_, novos_, saem);
            return;
        }
        if (regra_.Tabela == "estoque" && regra_.ListaDaMatriz()) return EstoqueDaFilial(saem);
        SubstituiRegistros(novos_, saem);
    }

    /// People work here for that company too, and what they did stays in the log. So nothing goes, and only what is not
    /// here yet comes in.
    void Log() {
        // `concat_ws` skips nulls and its separator is never null, so the hash is never null
        // either. A single null among the hashes would make the `not in` below null for every line
        // that is not here yet, and none of those would come in.
        const TSql linha = "md5(concat_ws('|',data,usuario,operacao,detalhe))";
        // Hashes only the lines that `Entram` selects here, with a key on them for the lookup. The
        // condition below refers to this table by name, so it has to exist until
        // `SubstituiRegistros` has run.
        const TTabelaTemporaria daqui("logdaqui", {"(key (linha)) engine=MyISAM select ? linha from ? where ?", linha,
                                                   Identificador(regra_.Tabela), regra_.Entram});
        novos_.Condicao.E({"? not in (select linha from logdaqui)", linha});
        SubstituiRegistros(novos_, "false");
    }

    // Without a `Propria` column that exists here, whatever lies within `Entram` leaves and the
    // captured rows take its place. With one, the rows marked 'S' were posted here and stay.
    void Recorte() {
        if (EhTabelaDeLog(regra_.Tabela)) return Log();
        if (regra_.Propria.isEmpty() || !ColunaExiste(TcDb->Rede, regra_.Tabela, regra_.Propria))
            return Registros(regra_.Entram);
        const TSql propria = Identificador(regra_.Propria);
        // What arrives is stored as 'N', whatever it says there. A row that came in with 'S' would
        // count as posted here, and the next package could not replace it.
        novos_.Trocas[regra_.Propria] = "'N'";
        // A branch that was opened in a copy of this folder also sends what had been posted here.
        if (captura_.AsQueTem(regra_.Tabela, {"documento", "datahoraemissao"}).size() == 2) {
            // A null in either column can make the comparison null. `is not true` lets such a row
            // in, where a plain `not` would drop it. Only rows here that are marked 'S' and lie
            // within `Entram` are compared.
            novos_.Condicao.E(
                {"((documento,datahoraemissao) in (select documento,datahoraemissao from ? where ?)) is "
                 "not true",
                 Identificador(regra_.Tabela), TSql(regra_.Entram).E({"?='S'", propria})});
        }
        // `coalesce` makes a null mark count as not own, so that row leaves. Without it the
        // comparison would be null and the row would stay next to the one that replaces it.
        TSql saem = TSql(regra_.Entram).E({"coalesce(?,'')<>'S'", propria});
        if (!regra_.Ficam.Vazio()) saem.E({"not (?)", regra_.Ficam});
        Registros(saem);
    }

    // Replaces whole documents by key: whichever key arrives takes the place of the same one here,
    // with its items, and documents whose key does not arrive are left alone. The key check comes
    // first, before anything is written.
    void Documentos() {
        ExigeChaveInteira();
        const TSql chave = Identificadores(regra_.Chave);
        TTransacao transacao(TcDb->Rede);
        // Renumbering writes to titles and their facts, so the lock on titles is taken before the
        // first of them is read and kept until this transaction ends.
        if (regra_.Tabela == "os") transacao.TravaAteOFim(TravaDosTitulos);
        // `DasChaves` refers to this table by name, so it has to be filled before any condition
        // built there runs. `Entram` has been applied here, which is why items are later chosen by
        // key alone.
        const TTabelaTemporaria chaves("chaves", {"(key (?)) engine=MyISAM select distinct ? from ? where ?", chave,
                                                  chave, Identificador(novos_.Origem), regra_.Entram});
        // Has to come before the replacement. By then an order of this end with an arriving number
        // would match `chaves` and leave, though it backs another title.
        if (regra_.Tabela == "os") RenumeraOrdensDaqui();
        const QString itens = captura_.Tabela(regra_.Itens);
        if (regra_.Recontagem == TRecontagem::DosProdutos) {
            // Read before the replacement, which takes the old items away. If a document here has
            // product A and the arriving one has B, both need a recount: A because its item goes,
            // B because its item comes.
            Fundidos.Produtos =
                LeSql({"select codigo from ? where ? union select codigo from ? where ?", Identificador(itens),
                       DasChaves(itens), Identificador(regra_.Itens), DasChaves(regra_.Itens)})
                    .Textos();
        }
        SubstituiRegistros(novos_, DasChaves(regra_.Tabela));
        if (!regra_.Itens.isEmpty()) {
            // Items are chosen on both sides by the keys of the arriving documents. An arriving
            // document without items thus still clears those that it had here.
            SubstituiRegistros(
                {.Origem = itens, .Destino = regra_.Itens, .Condicao = DasChaves(itens), .Andamento = novos_.Andamento},
                DasChaves(regra_.Itens));
        }
        transacao.Confirma();
    }

    void Titulos() {
        ExigeChaveInteira();
        const TTitulosFundidos titulos = FundeTitulos(captura_, regra_, escopo_, novos_.Andamento);
        Fundidos.Avisos = titulos.Avisos;
        Fundidos.Duvidas = titulos.Duvidas;
    }

private:
    /// The balances that arrive lack what was sold here since the last package that the head office had received.
    void EstoqueDaFilial(const TSql& saem) {
        // One transaction for both steps, so that nobody reads the balances that arrived without
        // the later sales. The sales come second, since the replacement would overwrite an
        // adjustment made before it. An empty moment means that there is nothing to adjust.
        TTransacao transacao(TcDb->Rede);
        SubstituiRegistros(novos_, saem);
        const TDataHora desde = FaltaLaDesde(escopo_.Empresa, captura_.MudancasDeLa());
        if (!desde.Vazia()) SomaVendasDesde(escopo_.Empresa, desde);
        transacao.Confirma();
    }

    /// People here issue service orders for that company's titles too, and each end numbers its own. One that backs
    /// another title than the order of that number that arrives makes room for it.
    void RenumeraOrdensDaqui() {
        // Without `placa` the arriving orders do not say which title they back, so nothing can be
        // compared.
        if (!captura_.TemColuna("os", "placa")) return;
        // `placa` holds the document of the title, as the search below shows. If order 12 here
        // backs title 500 and the arriving 12 backs 700, the one here is renumbered; if both back
        // 500, it is simply replaced. An order here with no `placa` is passed over, while `<=>`
        // makes a null one on the arriving side count as different.
        for (const TLinha& ordem :
             LeSql({"select o.recno,o.numero,o.placa from os o join (select numero,placa from ? where ?) c on "
                    "c.numero=o.numero where o.empresa=? and o.placa<>'' and not c.placa<=>o.placa",
                    Identificador(novos_.Origem), regra_.Entram, escopo_.Empresa})) {
            const QString antigo = ordem[1].Texto(), titulo = ordem[2].Texto();
            const TSql doTitulo{"empresa=? and documento=?", escopo_.Empresa, titulo};
            const std::vector<qint64> ligados =
                LeSql({"select id_titulo from recpag where ? and documentoauxiliar=? union select id_titulo from "
                       "hstconta where ? and documentoauxiliar=?",
                       doTitulo, antigo, doTitulo, antigo})
                    .Inteiros();
            // A split or an agreement took the link, and left the number in a fact.
            const std::vector<qint64> anotados =
                LeSql({"select recno from fatotitulo where numero=? and fato in (?,?) and id_titulo in (select "
                       "id_titulo from recpag where ? union all select id_titulo from hstconta where ? union all "
                       "select id_titulo from hstcobra where ?)",
                       antigo, LetraDe(TFato::Distribuicao), LetraDe(TFato::OrdemDeServico), doTitulo, doTitulo,
                       doTitulo})
                    .Inteiros();
            // An order that no title and no fact refers to keeps its number, and is left to the
            // replacement in `Documentos` like any other row.
            if (ligados.empty() && anotados.empty()) continue;
            QString novo;
            // Takes the first free number of the company: "12" becomes "12/z0", or "12/z1" if that
            // is taken. Only the part before the slash is kept, so "12/z0" becomes "12/z1" and
            // suffixes do not pile up.
            for (int i = 0; novo.isEmpty() || Existe("os", {"numero=? and empresa=?", novo, escopo_.Empresa}); ++i)
                novo = antigo.section('/', 0, 0) + "/z" + QString::number(i);
            GravaSql({"update os set numero=? where recno=?", novo, ordem[0]});
            // The items know their order only by number and company, so they have to change along
            // with it.
            GravaSql({"update osdet set numero=? where numero=? and empresa=?", novo, antigo, escopo_.Empresa});
            TTransacaoDeTitulos transacao;
            for (const char* tabela : {"recpag", "hstconta"})
                GravaSql({"update ? set documentoauxiliar=?,? where id_titulo in (?)", Identificador(tabela), novo,
                          MomentoDoBoleto(), ligados});
            for (const qint64 ligado : ligados) LembraAnotacoes(transacao, ligado, {OrdemDaNota});
            // These facts hold the number where the title no longer does, so they must follow as
            // well, or they would point at the order that arrives.
            GravaSql({"update fatotitulo set numero=? where recno in (?)", novo, anotados});
            transacao.Confirma();
            Fundidos.Avisos << "A ordem de serviço [" + antigo + "] que esta instalação fez para o título [" + titulo +
                                   "] passou a [" + novo + "]: a de [" + escopo_.Empresa +
                                   "] com esse número é de outro título.";
        }
    }

    /// A row stored with its key cut would not be found again, and would come once more with every package.
    void ExigeChaveInteira() const {
        // Only a cut in a key column stops the merge. Both callers ask before they write anything.
        for (const QString& coluna : ColunasCortadas(novos_)) {
            if (regra_.Chave.contains(coluna))
                throw Erro("o campo [" + coluna + "] traz um valor maior do que esta instalação comporta");
        }
    }

    /// The rows of `tabela` whose key is among those that arrive.
    TSql DasChaves(const QString& tabela) const {
        // `<=>` also matches null with null, so a document with a null key part still finds its
        // counterpart. As the table name is a parameter, the same condition serves the captured
        // tables and the firm's own.
        TSql iguais;
        for (const QString& coluna : regra_.Chave)
            iguais.E({"chaves.? <=> ?.?", Identificador(coluna), Identificador(tabela), Identificador(coluna)});
        return escopo_.DaEmpresa().E({"exists (select 1 from chaves where ?)", iguais});
    }

    const TBancoDeCaptura& captura_;
    TRegra regra_;
    const TEscopo& escopo_;
    TTraslado novos_;
};

}  // namespace

TFundidos Funde(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                const std::function<void(qint64, qint64)>& andamento) {
    TFusao fusao(captura, regra, escopo, andamento);
    switch (regra.Saem) {
        case TSaem::Nenhum: fusao.Registros("false"); break;
        case TSaem::Todos: fusao.Registros({}); break;
        case TSaem::OsDoRecorte: fusao.Recorte(); break;
        case TSaem::OsDaChave: fusao.Documentos(); break;
        case TSaem::TituloATitulo: fusao.Titulos(); break;
    }
    return fusao.Fundidos;
}

}  // namespace torvic
