/*
 * Answers who of the staff is active or away and prepares the rows of their time clock.
 * `DesativadoEm` and `AusenteEm` only build conditions, for callers to put into their own queries.
 * `MontaTabelaVendedores` stores what `VendedoresAtivos` finds, and `MontaArquivoPonto` creates
 * the days and fills them through `HorarioPrevisto`, in one transaction.
 */
#include "common/pessoal/pessoal.h"

#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/comandos.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "platform/sql/condicoes.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

// "entradaprevistaturnoum=..., ..." from the staff member's hours for that weekday; a blank one is midnight.
TSql HorarioPrevisto(const TLinha& pessoa, TData dia) {
    // The order requires `DiaDaSemana` to give 1 for Sunday. Day 2 reads "segentradaturnoum" and
    // writes it to "entradaprevistaturnoum".
    static constexpr const char* Dias[] = {"dom", "seg", "ter", "qua", "qui", "sex", "sab"};
    std::vector<TSql> atribuicoes;
    for (const QString turno : {"turnoum", "turnodois"}) {
        for (const QString marca : {"entrada", "saida"}) {
            atribuicoes.push_back({"?=?", Identificador(marca + "prevista" + turno),
                                   pessoa[Dias[dia.DiaDaSemana() - 1] + marca + turno].Hora()});
        }
    }
    return {"?", atribuicoes};
}

}  // namespace

bool ClinicaMedica() {
    return Iguais(Configuracoes.TipoClinica, "Médica");
}

// Without a last day the comparison is null, which `coalesce` turns into false: the person is not
// switched off.
TSql DesativadoEm(const TSql& dia) {
    return {"coalesce((ostrelainiciodesativar is null or ostrelainiciodesativar<=?) and ?<=ostrelafimdesativar,false)",
            dia, dia};
}

// With no holiday dates the result can be null instead of false. That is enough to reject a row in
// a `where`, but `not` in front would still give null.
TSql AusenteEm(const TSql& dia) {
    return {"(? between feriasinicio and feriasfim or ?)", dia, DesativadoEm(dia)};
}

std::vector<TVendedorAtivo> VendedoresAtivos(const TSql& filtro) {
    std::vector<TVendedorAtivo> vendedores;
    for (const QString tabela : {"revenda", "vendedor"}) {
        const TSql id = Identificador("id_" + tabela);
        // A null `id` fails the comparison too, so such rows are left out along with the unnamed
        // ones.
        const TSql ativos = TSql{"? and ?>0 and nome<>''", SemData("demissao"), id}.E(filtro);
        for (const TLinha& pessoa : LeSql({"select ?,nome from ? where ?", id, Identificador(tabela), ativos}))
            vendedores.push_back({pessoa[0].Inteiro(), pessoa[1].Texto()});
    }
    return vendedores;
}

void MontaTabelaVendedores(const TSql& filtro) {
    std::vector<TSql> linhas;
    for (const auto& [id, nome] : VendedoresAtivos(filtro)) linhas.push_back({"(?,?)", id, PrimeiraMaiuscula(nome)});
    const QString destino = TabelaDaMaquina("ventp");
    // Cleared before the test for an empty list, so that nobody from the last filling remains when
    // no one is active.
    LimpaTabela(destino);
    if (!linhas.empty()) GravaSql({"insert into ? (id,nome) values ?", Identificador(destino), linhas}, TcDb->Tmp);
}

void MontaArquivoPonto(const QString& apelido, TData dataInicial, TData dataFinal, bool comAviso) {
    std::optional<TTrabalhoLongo> trabalho;
    if (comAviso) trabalho.emplace("Montando Arquivo de Ponto Eletrônico", TTrabalhoLongo::Inteiro);
    const TResultado pessoa = LeSql({"select * from vendedor where apelido=?", apelido});
    // An unknown nickname still gets its rows in `ponto`, only without expected times.
    const bool temHorario = !pessoa.Vazio() && pessoa.Primeira()["RegistraPontoEletronico"].Texto() == "S";

    TTransacao transacao(TcDb->Rede);
    // Or two workstations would each find the day missing.
    transacao.TravaAteOFim("ponto");
    // Both ends count. From the 10th to the 8th, the maximum is the 10th and the loop runs once.
    for (TData dia = dataInicial; dia <= std::max(dataInicial, dataFinal); dia = dia + 1) {
        const TSql doDia{"usuario=? and data=?", apelido, dia};
        GravaSql(
            {"insert into ponto (usuario,data) select ?,? from dual where not exists (select 1 from ponto where ?)",
             apelido, dia, doDia});
        if (!temHorario) continue;
        // Times already there are kept, even if the person's hours have changed since; midnight is
        // a value and not null, so it counts as filled.
        GravaSql(
            {"update ponto set ? where ? and ?", HorarioPrevisto(pessoa.Primeira(), dia), doDia, SemHorarioPrevisto});
    }
    transacao.Confirma();
}

}  // namespace torvic
