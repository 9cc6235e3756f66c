/*
 * Turns the weekly hours of a professional into rows of appointment slots, kept in a table for
 * each weekday. `SomaPeriodo` both checks a period and spreads it into chairs for each time:
 * `ConfereSemana` wants only the checks, while `GeraDia` uses the result. `GeraHorarios` locks the
 * professional's row and calls `GeraDia` for each weekday in one transaction, where free slots are
 * deleted, booked ones are counted and only the difference is inserted.
 */
#include "registry/profissionais/horarios.h"

#include <map>

#include "base/lotes.h"
#include "common/chaves/direitos.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "registry/base/regras.h"
#include "registry/base/semana.h"

namespace torvic {
namespace {

constexpr int MaximoDeCadeiras = 99;
// The user's name is cut to this length before it goes into `quemgerou`.
constexpr int LarguraDeQuemGerou = 20;

/// The chairs at each time of a day.
using TCadeiras = std::map<THora, qint64>;

/// Checks one period of the week and adds its times. `ficha` is a row of `dentista`, stored or being edited.
template <class TFicha>
void SomaPeriodo(TCadeiras& cadeiras, const TFicha& ficha, const TDiaDaSemana& dia, const TPeriodoDoDia& periodo) {
    const QString campo = dia.Prefixo + periodo.Infixo;
    const THora inicio = ficha[campo + "ini"].Hora(), fim = ficha[campo + "fim"].Hora();
    if (inicio == THora() && fim == THora()) return;
    const qint64 intervalo = ficha[campo + "int"].Inteiro(), quantas = ficha[campo + "cad"].Inteiro();
    const QString onde = ", " + dia.Nome + ", " + periodo.Nome + ": ";
    // A period with an end but no start gets this far, so the start is tested on its own.
    ExigeNoCampo(!ficha[campo + "ini"].Nulo(), campo + "ini", onde + "informe o início !!!");
    // An end of 24:00 is accepted, which lets a period run up to midnight. Equal ends are refused.
    ExigeNoCampo(THora() <= inicio && inicio < fim && fim <= THora(24, 0), campo + "fim",
                 onde + "o fim deve ser depois do início, no mesmo dia !!!");
    // The loop below advances by the interval, and with zero it would never finish.
    ExigeNoCampo(intervalo > 0, campo + "int", onde + "informe o intervalo !!!");
    ExigeNoCampo(quantas > 0 && quantas <= MaximoDeCadeiras, campo + "cad",
                 onde + QString("informe de 1 a %1 cadeiras !!!").arg(MaximoDeCadeiras));
    // The end itself gets no slot: 8:00 to 9:15 every 30 minutes gives 8:00, 8:30 and 9:00.
    for (qint64 segundos = inicio.EmSegundos(); segundos < fim.EmSegundos(); segundos += intervalo * 60) {
        // Periods that overlap share their chairs.
        qint64& naHora = cadeiras[THora::DeSegundos(int(segundos))];
        // The larger number wins: 2 chairs in one period and 3 in another at the same time give 3,
        // not 5.
        naHora = std::max(naHora, quantas);
    }
}

// The upper limit is the start of the day after `fim`, so that the slots of the last day count
// whatever their time.
TSql NoPeriodo(const QString& nome, TData inicio, TData fim) {
    return {"dentista=? and data>=? and data<?", nome, inicio, fim + 1};
}

/// Fills the table of one weekday, and returns how many slots it made.
int GeraDia(const TLinha& ficha, const TDiaDaSemana& dia, TData inicio, TData fim) {
    TCadeiras cadeiras;
    for (const TPeriodoDoDia& periodo : PeriodosDoDia) SomaPeriodo(cadeiras, ficha, dia, periodo);

    const QString nome = ficha["nome"].Texto();
    const TSql tabela = Identificador(dia.Tabela);
    // The free slots go first, so that the count that follows finds only the booked ones.
    GravaSql({"delete from ? where ?", tabela, NoPeriodo(nome, inicio, fim).E(HorarioLivre)});
    std::map<TDataHora, int> marcados;
    for (const TLinha& linha : LeSql({"select data from ? where ? for update", tabela, NoPeriodo(nome, inicio, fim)})) {
        ++marcados[linha[0].DataHora()];
    }

    // The values that all new rows share, in the order of the columns after `data` in the insert.
    // The professional's own company comes before the default one.
    const TSql comuns{"?,?,now(),?", nome, Variaveis.UsuarioAtivo.left(LarguraDeQuemGerou),
                      PrimeiroPreenchido({ficha["empresa"].Texto(), Variaveis.EmpresaPadrao})};
    std::vector<TSql> linhas;
    for (TData data = inicio; data <= fim; data = data + 1) {
        // This compares addresses, so `dia` must be the element of `Semana` itself and not a copy.
        if (&DiaDaSemana(data) != &dia) continue;
        for (const auto& [hora, quantas] : cadeiras) {
            const TDataHora momento{data, hora};
            // With 3 chairs and 1 booking, 2 rows are added. With 4 bookings the difference is -1,
            // and the limit of zero adds none.
            linhas.insert(linhas.end(), std::max<qint64>(quantas - marcados[momento], 0), {"(?,?)", momento, comuns});
        }
    }
    for (const std::span<TSql> lote : EmLotes<TSql>(linhas, 2000)) {
        GravaSql({"insert into ? (data,dentista,quemgerou,datahoragerou,empresa) values ?", tabela, lote});
    }
    return int(linhas.size());
}

}  // namespace

// Only a period that was changed is checked, so a row with old, incomplete hours can still be
// saved after another edit. `GeraDia` checks them all when the slots are made.
void ConfereSemana(const TDataset& ficha) {
    for (const TDiaDaSemana& dia : Semana) {
        for (const TPeriodoDoDia& periodo : PeriodosDoDia) {
            const auto mudou = [&](const char* parte) {
                return ficha[dia.Prefixo + periodo.Infixo + parte].Alterado();
            };
            TCadeiras cadeiras;
            if (mudou("ini") || mudou("fim") || mudou("int") || mudou("cad"))
                SomaPeriodo(cadeiras, ficha, dia, periodo);
        }
    }
}

int GeraHorarios(qint64 recno, TData inicio, TData fim) {
    if (!TemDireito("dentistaalterar")) throw TErro("Você não tem direito de gerar horários !!!");
    ConferePeriodo(inicio, fim);
    TTrabalhoLongo trabalho("Gerando horários");
    TTransacao transacao(TcDb->Rede);
    // The lock keeps another workstation from changing the hours while the slots are built from
    // them.
    const TResultado ficha = LeSql({"select * from dentista where recno=? for update", recno});
    if (ficha.Vazio()) throw TErro("O registro não existe mais: foi excluído em outra estação.");
    int gerados = 0;
    for (int feitos = 0; const TDiaDaSemana& dia : Semana) {
        trabalho.Avanca(feitos++, Semana.size());
        gerados += GeraDia(ficha[0], dia, inicio, fim);
    }
    GravaLog("Inclusão", QString("Geração de %1 horários de [%2], de %3 a %4")
                             .arg(QString::number(gerados), ficha[0]["nome"].Texto(), Texto(inicio), Texto(fim)));
    transacao.Confirma();
    return gerados;
}

// With the same day at both ends, the condition covers exactly that day. `recno` settles the order
// of chairs that share a time.
TSelecao HorariosDoDia(const QString& nome, TData dia) {
    return {.Tabela = DiaDaSemana(dia).Tabela, .Condicao = NoPeriodo(nome, dia, dia), .Ordem = "data,recno"};
}

}  // namespace torvic
