/*
 * Turns rows of `ponto` into worked, expected and balance minutes, and runs a member's sheet for a
 * period: opening, correcting, totalling and printing. The helpers read a row's columns as pairs
 * of entry and exit, and `HorasDoDia` weighs the corrected pairs against the expected ones as of a
 * given moment. `TFolha::Abre` comes first: it fills `Dias` and keeps the nickname, period and
 * moment. The constructor ties calculated text columns and the saving by `GravaDia` to `Dias`,
 * from which `Totais` and `Impressa` then read.
 */
#include "registry/ponto/folha.h"

#include "common/chaves/direitos.h"
#include "common/pessoal/pessoal.h"
#include "core/conversao/textos.h"
#include "db/acesso/datasets.h"
#include "db/acesso/pesquisa.h"
#include "platform/report/dados_banco.h"
#include "platform/sql/transacao.h"
#include "registry/base/regras.h"
#include "registry/base/semana.h"
#include "registry/ponto/batida.h"
#include "reports/empresa.h"
#include "reports/listagens.h"

namespace torvic {
namespace {

constexpr int MinutosDoDia = 24 * 60;

// An entry and its exit, either of which may be null. `Inicio` is for a filled entry; the other
// methods check for null themselves.
struct TTurno {
    TValor Entrada, Saida;

    int Inicio() const { return Entrada.Hora().EmSegundos() / 60; }
    /// One that ends before it starts runs past midnight.
    int Minutos() const {
        if (Entrada.Nulo() || Saida.Nulo()) return 0;
        // Seconds are dropped from each end before subtracting. 22:00 to 02:00 gives (120 - 1320 +
        // 1440) % 1440 = 240, while equal times give 0 and never a whole day.
        return (Saida.Hora().EmSegundos() / 60 - Inicio() + MinutosDoDia) % MinutosDoDia;
    }
    // Such a shift counts no minutes, so it is counted apart for the warning.
    bool Incompleto() const { return Entrada.Nulo() != Saida.Nulo(); }
    QString Texto() const {
        const auto hora = [](const TValor& valor) { return valor.Nulo() ? "__:__" : valor.Texto().left(5); };
        return Entrada.Nulo() && Saida.Nulo() ? QString() : hora(Entrada) + "-" + hora(Saida);
    }
};

using TTurnos = std::array<TTurno, 2>;

// Relies on `Batidas` being ordered as entry, exit, entry, exit.
TTurnos TurnosDe(const std::function<TValor(const QString& batida)>& le) {
    return {{{le(Batidas[0]), le(Batidas[1])}, {le(Batidas[2]), le(Batidas[3])}}};
}

TTurnos Previstos(const TRegistro& dia) {
    // The name is taken by value because `replace` changes it in place, and `Batidas` must stay as
    // it is.
    TTurnos turnos = TurnosDe([&](QString batida) { return dia[batida.replace("turno", "previstaturno")]; });
    // A shift that the member does not work is stored as midnight to midnight.
    for (TTurno& turno : turnos) {
        // Zero minutes also covers a shift with only one end filled, so what remains here is
        // either whole or blank.
        if (turno.Minutos() == 0) turno = {};
    }
    return turnos;
}

TTurnos Marcados(const TRegistro& dia, const QString& prefixo = {}) {
    return TurnosDe([&](const QString& batida) { return dia[prefixo + batida]; });
}

// The choice is made punch by punch. A null correction leaves the punch standing, so a correction
// can replace a punch but not erase it.
TTurnos Corrigidos(const TRegistro& dia) {
    return TurnosDe([&](const QString& batida) {
        const TValor correcao = dia["correcao" + batida];
        return correcao.Nulo() ? dia[batida] : correcao;
    });
}

TTurno Extra(const TRegistro& dia) {
    return {dia["horaextraprevistainicio"], dia["horaextraprevistafim"]};
}

/// Either may run past midnight, or begin after it.
int MinutosEmComum(const TTurno& a, const TTurno& b) {
    int minutos = 0;
    // The second shift is tried a day earlier, on the same day and a day later. With 22:00-02:00
    // and 00:00-01:00, only the last try meets: from 1440 to min(1560, 1500), 60 minutes. A shift
    // without minutes adds nothing, as its end is its own start.
    for (const int inicio : {b.Inicio() - MinutosDoDia, b.Inicio(), b.Inicio() + MinutosDoDia}) {
        const int fim = std::min(a.Inicio() + a.Minutos(), inicio + b.Minutos());
        minutos += std::max(0, fim - std::max(a.Inicio(), inicio));
    }
    return minutos;
}

QString TextoDosTurnos(const TTurnos& turnos) {
    const QString primeiro = turnos[0].Texto(), segundo = turnos[1].Texto();
    // A blank first shift is spelled out with placeholders, or the second one would be read as the
    // first.
    return segundo.isEmpty() ? primeiro : PrimeiroPreenchido({primeiro, "__:__-__:__"}) + " " + segundo;
}

/// From the first punch to the last, each of which comes after the one before.
int Duracao(const TTurnos& turnos) {
    // Holds the previous punch as `Saida`, so breaks count as well as work. 08:00, 12:00, 13:00,
    // 17:00 add 0 + 240 + 60 + 240 = 540. A time that goes back wraps round the clock: 08:00,
    // 12:00, 11:00 add 240 + 1380 = 1620, more than a day, which `GravaDia` refuses.
    TTurno intervalo;
    int minutos = 0;
    for (const TTurno& turno : turnos) {
        for (const TValor& batida : {turno.Entrada, turno.Saida}) {
            if (batida.Nulo()) continue;
            intervalo = {intervalo.Saida, batida};
            minutos += intervalo.Minutos();
        }
    }
    return minutos;
}

bool PodeSerAlterado(const QString& campo) {
    return campo.startsWith("correcao") || campo.startsWith("horaextra") || campo == "motivo" || campo == "ocorrencia";
}

}  // namespace

THorasDoPonto HorasDoDia(const TRegistro& dia, TDataHora agora, TData cadastro) {
    THorasDoPonto horas;
    // A day still to come has neither hours nor debt.
    if (dia["data"].Data() > agora.Data) return horas;
    int extras = 0;
    const TTurnos trabalhados = Corrigidos(dia);
    for (const TTurno& turno : trabalhados) {
        horas.Trabalhadas += turno.Minutos();
        extras += MinutosEmComum(turno, Extra(dia));
        horas.Incompletos += turno.Incompleto();
    }
    // Days from before the member was registered owe nothing unless something was punched or
    // corrected on them.
    if (dia["data"].Data() < cadastro && horas.Trabalhadas + horas.Incompletos == 0) return horas;
    const TTurnos previstos = Previstos(dia);
    // At most one expected shift: a break then splits the work into two pairs that both belong to
    // it, so pairs cannot be matched to shifts by index.
    const bool inteiro = previstos[0].Minutos() == 0 || previstos[1].Minutos() == 0;
    for (int i = 0, fim = 0; i < 2; ++i) {
        const int minutos = previstos[i].Minutos();
        // A second shift that starts before the first one ends belongs to the next date. After
        // 22:00-02:00, which ends at 1560, 03:00-06:00 ends at 180 + 1440 + 180 = 1800.
        fim = previstos[i].Inicio() + (previstos[i].Inicio() < fim ? MinutosDoDia : 0) + minutos;
        const bool acabou = TDataHora{dia["data"].Data(), {}}.MaisSegundos(60LL * fim) <= agora;
        // With two shifts, one is owed in full once it is over or its own pair is complete. At
        // 14:00, with 08:00-12:00 worked and only the entry at 13:00, just the first 240 minutes
        // are owed. An unfinished single shift owes no more than was worked, so leaving for lunch
        // shows no debt.
        if (acabou || (!inteiro && trabalhados[i].Minutos() > 0)) {
            horas.Previstas += minutos;
        } else if (inteiro) {
            // Whoever went to lunch will be back.
            horas.Previstas += std::min(minutos, horas.Trabalhadas);
        }
    }
    horas.Saldo = horas.Trabalhadas - horas.Previstas;
    // A reason excuses the shortfall, and the balance is at least the overtime worked within its
    // planned time: -60 becomes 0, or 30 if 30 such minutes were worked.
    if (!dia["motivo"].Texto().trimmed().isEmpty()) horas.Saldo = std::max(horas.Saldo, extras);
    return horas;
}

// Takes no negative minutes, as the remainder would carry its own sign; `TextoDeSaldo` passes the
// absolute value. 545 gives 9:05.
QString TextoDeMinutos(int minutos) {
    return QString("%1:%2").arg(minutos / 60).arg(minutos % 60, 2, 10, QChar('0'));
}

QString TextoDeSaldo(int minutos) {
    return (minutos > 0 ? "+" : minutos < 0 ? "-" : "") + TextoDeMinutos(std::abs(minutos));
}

bool AdministraPonto() {
    return TemDireito("VendedorAlterar");
}

TFolha::TFolha() {
    using TDia = const TRegistro&;
    const std::pair<const char*, std::function<QString(TDia)>> textos[] = {
        {"dia", [](TDia dia) { return FormataData("dd/mm/yy ddd", dia["data"].Data()); }},
        {"previsto", [](TDia dia) { return TextoDosTurnos(Previstos(dia)); }},
        {"batidas", [](TDia dia) { return TextoDosTurnos(Marcados(dia)); }},
        {"correcoes", [](TDia dia) { return TextoDosTurnos(Marcados(dia, "correcao")); }},
        {"extra", [](TDia dia) { return Extra(dia).Texto(); }},
        {"previstas", [this](TDia dia) { return TextoDeMinutos(HorasDe(dia).Previstas); }},
        {"trabalhadas", [this](TDia dia) { return TextoDeMinutos(HorasDe(dia).Trabalhadas); }},
        {"saldo", [this](TDia dia) { return TextoDeSaldo(HorasDe(dia).Saldo); }},
        {"aviso", [this](TDia dia) { return QString(HorasDe(dia).Incompletos > 0 ? "Incompleto" : ""); }},
    };
    for (const auto& [nome, texto] : textos) Dias.Calcula(nome, TTipoValor::Texto, texto);
    // `GravaDia` asks for the same right again before it writes.
    Dias.SomenteLeitura = !AdministraPonto();
    Dias.Gravador = [this] { GravaDia(); };
    // A correction takes the place of a punch: none that came since may be hidden by it.
    Dias.AntesDeEditar += [this] { Dias.ReleRegistro(); };
}

void TFolha::Abre(const QString& apelido, TData inicio, TData fim, TDataHora agora) {
    ExigeNoCampo(!apelido.trimmed().isEmpty(), "apelido", ", escolha o funcionário !!!");
    ConferePeriodo(inicio, fim);
    agora_ = agora;
    // No hours are owed before the admission or after the dismissal.
    const TResultado fichas = LeSql(
        {"select coalesce(nullif(admissao,0),date(inclusao)) admissao,demissao,inclusao from vendedor where apelido=?",
         apelido});
    ExigeNoCampo(!fichas.Vazio(), "apelido",
                 ", [" + apelido + "] saiu do cadastro, ou mudou de apelido. Abra a folha de novo !!!");
    const TLinha pessoa = fichas.Primeira();
    cadastro_ = pessoa["inclusao"].Data();
    const TData admissao = pessoa["admissao"].Data(), demissao = pessoa["demissao"].Data();
    // The period is cut to the time of employment. If nothing is left, `de` is after `ate` and no
    // days are prepared.
    const TData de = admissao.Vazia() ? inicio : std::max(inicio, admissao);
    const TData ate = demissao.Vazia() ? fim : std::min(fim, demissao);
    if (de <= ate) MontaArquivoPonto(apelido, de, ate, true);
    // One row for each date, the earliest, should a date have several.
    const TSql dias{"select min(recno) from ponto where usuario=? and data between ? and ? group by data", apelido,
                    inicio, fim};
    // Outside the employment a day is listed only if something is recorded on it, so that no punch
    // disappears from the sheet.
    const TSql condicao{"recno in (?) and (data between ? and ? or not (?))", dias, de, ate, DiaEmBranco()};
    Dias.Abre(TcDb->Rede, TSelecao{.Tabela = "ponto", .Condicao = condicao, .Ordem = "data"});
    apelido_ = apelido;
    inicio_ = inicio;
    fim_ = fim;
}

void TFolha::GravaDia() {
    const std::vector<TCampo*> alterados = Dias.Alterados();
    if (alterados.empty()) return;
    TCampo& autor = Dias["usuarioocorrencia"];
    for (const TCampo* campo : alterados) {
        // The author's field is let through because it is filled in below, and may still count as
        // altered when a failed save is tried again.
        ExigeNoCampo(AdministraPonto() && (PodeSerAlterado(campo->Nome()) || campo == &autor), campo->Nome(),
                     ", você não tem direito de alterar !!!");
        if (campo->Tipo() == TTipoValor::Hora) ConfereHora(*campo);
    }
    const auto correcao = std::ranges::find_if(
        alterados, [](const TCampo* campo) { return campo->Nome().startsWith("correcao") && !campo->Nulo(); });
    // The arguments are evaluated even when the condition holds, hence the second test of `end()`
    // before the name is read.
    ExigeNoCampo(correcao == alterados.end() || Duracao(Corrigidos(Dias.Atual())) < MinutosDoDia,
                 correcao == alterados.end() ? QString() : (*correcao)->Nome(),
                 ", com esta correção o dia passa de 24 horas. Confira as horas !!!");
    const TTurno extra = Extra(Dias.Atual());
    // The refusal points at the end that is empty. Both empty is fine.
    ExigeNoCampo(!extra.Incompleto(), extra.Entrada.Nulo() ? "horaextraprevistainicio" : "horaextraprevistafim",
                 ", informe o início e o fim da hora extra !!!");
    const TCampo& motivo = Dias["motivo"];
    // Checked only when altered, so a reason since removed from `pontooco` does not block other
    // changes to the day.
    ExigeNoCampo(!motivo.Alterado() || motivo.Vazio() || Existe("pontooco", "descricao", motivo.Texto()), "motivo",
                 ", o motivo [" + motivo.Texto() + "] não está cadastrado !!!");

    // Matches the row only while the punches behind the altered corrections are as the sheet shows
    // them. `<=>` also holds between two nulls, the usual case of a forgotten punch.
    TSql comoNaFolha{"recno=?", Dias.Recno()};
    for (const TCampo* campo : alterados) {
        // It would hide a punch that came while it was being typed.
        if (const QString batida = campo->Nome().section("correcao", 1); !batida.isEmpty())
            comoNaFolha.E({"?<=>?", Identificador(batida), Dias[batida].Valor()});
    }
    TTransacao transacao(TcDb->Rede);
    // The lock lasts until the transaction ends. `BatePonto` reads its rows for update too, so no
    // punch can slip in between this check and the write.
    if (LeSql({"select 1 from ponto where ? for update", comoNaFolha}).Vazio()) {
        throw TErro("O horário do funcionário mudou. Cancele e monte a folha de novo.");
    }
    autor = Variaveis.UsuarioAtivo.left(autor.Tamanho());
    if (!AtualizaRegistro(Dias, "ponto", Dias.Recno())) throw TErro("Não foi possível gravar a alteração.");
    transacao.Confirma();
}

QString TFolha::Totais() const {
    THorasDoPonto total;
    for (const TRegistro& dia : Dias) {
        const THorasDoPonto horas = HorasDe(dia);
        total.Previstas += horas.Previstas;
        total.Trabalhadas += horas.Trabalhadas;
        // Summed day by day, not taken from the two totals: a day of 480 expected and 420 worked
        // with a reason adds 0, not -60.
        total.Saldo += horas.Saldo;
        total.Incompletos += horas.Incompletos;
    }
    return JuntaPreenchidos({"Previstas " + TextoDeMinutos(total.Previstas),
                             "Trabalhadas " + TextoDeMinutos(total.Trabalhadas), "Saldo " + TextoDeSaldo(total.Saldo),
                             total.Incompletos > 0 ? QString("Turnos incompletos: %1").arg(total.Incompletos) : ""});
}

TLayout TFolha::Impressa() const {
    const TLinha pessoa = LeSql({"select nome,empresa from vendedor where apelido=?", apelido_}).Primeira();
    const QString nome = pessoa["nome"].Texto();
    // The member signs it for their own employer, whichever company prints it.
    const TDadosEmpresa empregador = TimbreDaEmpresa(pessoa["empresa"].Texto());
    return TGenerico01{
        .Titulos = {"Folha de Ponto", empregador.Nome,
                    JuntaPreenchidos({nome + " (" + apelido_ + ")", Texto(inicio_) + " a " + Texto(fim_)}),
                    empregador.Logo},
        .Dados = DadosDe(Dias),
        .Colunas = {{"Dia", "dia", 76},
                    {"Horário Previsto", "previsto", 138},
                    {"Batidas", "batidas", 138},
                    {"Correções", "correcoes", 138},
                    {"Hora Extra", "extra", 72},
                    {"Previstas", "previstas", 58, {}, TAlinhamento::Direita},
                    {"Trabalhadas", "trabalhadas", 76, {}, TAlinhamento::Direita},
                    {"Saldo", "saldo", 46, {}, TAlinhamento::Direita},
                    {"Aviso", "aviso", 66},
                    {.Titulo = "Motivo", .Campo = "motivo", .Largura = 90, .Cresce = true},
                    {.Titulo = "Ocorrência", .Campo = "ocorrencia", .Largura = 140, .Cresce = true}},
        .QrMemo1 = {Totais(), "", "", "", QString(60, '_'), "Assinatura de " + nome},
        .Paisagem = true}
        .Layout();
}

}  // namespace torvic
