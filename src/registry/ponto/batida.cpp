#include "registry/ponto/batida.h"

#include "common/atividades/transacao.h"
#include "common/pessoal/pessoal.h"
#include "common/sessao/senha_do_usuario.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "platform/system/maquina.h"
#include "platform/texto.h"
#include "registry/base/regras.h"

namespace torvic {
namespace {

constexpr int LarguraDoMicro = 50;

constexpr int Dia = 24 * 60;
/// How long after the last entry one may well leave, and after the first one of a shift that nobody expects: guards who
/// work twelve hours every other day have no hours by weekday.
constexpr int Turno = 8 * 60, TurnoInesperado = 12 * 60 + 30;
/// Nobody without hours works for longer without a break: a lone punch before that was an exit, and its entry
/// forgotten.
constexpr int MaiorTurno = 17 * 60;
/// Whoever comes in later than this after their hours works another shift, such as a colleague's night.
constexpr int Atraso = 2 * 60;
/// Whoever comes later than this after a day's time begins another day.
constexpr int Folga = 5 * 60 + 30;
/// A third punch from so long before the end of the hours to so long after it may well be an exit: one was forgotten.
constexpr int SaidaCedo = 60, SaidaTarde = 3 * 60;
/// Whoever has no hours and was away for longer before a third punch forgot one, and it may well be the exit. Then they
/// left within `TurnoAposPausa`, or have rested and begin another day.
constexpr int PausaLonga = 4 * 60, TurnoAposPausa = 10 * 60;
/// How far a punch may be from the correction that was entered before it. One is back from lunch later than that.
constexpr int Correcao = 30;

int Minuto(THora hora) {
    return hora.EmSegundos() / 60;
}

/// The first moment from `desde` on at which the clock shows that time.
int Apos(int desde, THora hora) {
    return desde + ((Minuto(hora) - desde) % Dia + Dia) % Dia;
}

/// A row of `ponto`. Its time runs from the first to the last of its expected hours and its punches, maybe past
/// midnight, and goes on while somebody is at work. Moments are minutes from the midnight with which its date begins.
class TDiaDePonto {
public:
    explicit TDiaDePonto(const TLinha& dia) : Linha(dia) {
        for (int turno = 0; turno < 4; turno += 2) {
            const TValor entrada = Prevista(turno), saida = Prevista(turno + 1);
            // A shift that the member does not work is stored as midnight to midnight.
            if (entrada.Nulo() || saida.Nulo() || entrada.Hora() == saida.Hora()) continue;
            const int inicio = Apos(fim_, entrada.Hora());
            inicio_ = std::min(inicio_, inicio);
            fim_ = Apos(inicio, saida.Hora());
            temHorario_ = true;
        }
        // As in the sheet, a correction stands in for its punch, and what comes next follows it.
        for (const QString& coluna : Batidas) {
            const TValor correcao = dia["correcao" + coluna];
            const TValor batida = correcao.Nulo() ? dia[coluna] : correcao;
            if (batida.Nulo()) break;
            momentos_.push_back(momentos_.empty() ? Primeiro(Minuto(batida.Hora()))
                                                  : Apos(momentos_.back(), batida.Hora()));
        }
        if (momentos_.empty()) return;
        const bool trabalhando = momentos_.size() % 2 == 1;
        const bool inesperado = !temHorario_ || Distancia(momentos_.front()) > Atraso;
        const int aposFim = momentos_.back() - fim_;
        const bool talvezSaida = momentos_.size() > 1 && !inesperado && aposFim >= -SaidaCedo && aposFim <= SaidaTarde;
        const bool esqueceu = !temHorario_ && momentos_.size() == 3 && momentos_[2] - momentos_[1] > PausaLonga;
        inicio_ = std::min(inicio_, momentos_.front());
        // Nobody who went home begins the next day within `Turno`, and whoever stayed has left by then.
        const int resto = esqueceu ? TurnoAposPausa - Folga : talvezSaida ? Turno - Folga : Turno;
        fim_ = std::max(fim_, momentos_.back() + (trabalhando ? resto : 0));
        if (trabalhando && inesperado && !esqueceu) fim_ = std::max(fim_, momentos_.front() + TurnoInesperado);
    }

    /// Whether its last punch is of that minute. An earlier one cannot be of now, though the day's hours may say so.
    bool AcabaDeBater(int momento) const {
        for (int i = static_cast<int>(momentos_.size()); i-- > 0;)
            if (!Linha[Batidas[i]].Nulo()) return momentos_[i] == momento;
        return false;
    }
    /// How far the moment is from the day's time, but never farther than `Folga` on the day's own date. Without hours a
    /// day has no time before its first punch, nor after its fourth: the rest of a night goes on in the next row.
    int Distancia(int momento) const {
        const bool soSaida = momentos_.size() == 1 && momento > momentos_.front() + MaiorTurno;
        const bool semTempo = !temHorario_ && (momentos_.empty() || soSaida || std::ssize(momentos_) == Batidas.size());
        const int distancia = semTempo ? Dia : std::max({0, inicio_ - momento, momento - fim_});
        return momento >= 0 && momento < Dia ? std::min(distancia, Folga) : distancia;
    }
    /// Where in `Batidas` a punch of that moment goes: where a correction has forestalled it, or next. 4 when the day
    /// is full.
    int Posicao(int momento) const {
        for (int i = 0; i < std::ssize(momentos_); ++i) {
            if (Linha[Batidas[i]].Nulo() && std::abs(momento - momentos_[i]) <= Correcao) return i;
        }
        return static_cast<int>(momentos_.size());
    }

    const TLinha Linha;

private:
    TValor Prevista(int batida) const { return Linha[QString(Batidas[batida]).replace("turno", "previstaturno")]; }
    /// The first punch may come before the midnight with which the date begins, or after the next one.
    int Primeiro(int minuto) const {
        return std::ranges::min({minuto, minuto - Dia, minuto + Dia}, {}, [&](int m) { return Distancia(m); });
    }

    bool temHorario_ = false;
    int inicio_ = Dia, fim_ = 0;
    std::vector<int> momentos_;
};

/// A dismissal that is still to come lets the member punch until its day.
void ExigeEmpregado(const TLinha& pessoa, TData dia) {
    const TData demissao = pessoa["demissao"].Data();
    ExigeNoCampo(demissao.Vazia() || dia <= demissao, "apelido",
                 "[" + pessoa["apelido"].Texto() + "] está demitido !!!");
}

}  // namespace

bool MicroBatePonto() {
    QStringList micros;
    for (const QString& linha : Configuracoes.PontoSerial) micros << linha.trimmed();
    micros.removeAll("");
    return micros.isEmpty() || micros.contains(Variaveis.IdentidadeMaquina, Qt::CaseInsensitive);
}

TLinha IdentificaFuncionario(const QString& apelido, const QString& senha, TData hoje) {
    ExigeNoCampo(!apelido.trimmed().isEmpty(), "apelido", "Escolha o funcionário !!!");
    const TResultado pessoa = LeSql(
        {"select recno,apelido,direitosenha,demissao,registrapontoeletronico from vendedor where apelido=? order by "
         "recno",
         apelido});
    ExigeNoCampo(!pessoa.Vazio(), "apelido", "[" + apelido + "] não está cadastrado !!!");
    ExigeNoCampo(ConfereERenovaSenha(senha, pessoa[0]), "senha", apelido + ", sua senha não confere, verifique !!!");
    // The last shift may end on the day after.
    ExigeEmpregado(pessoa[0], hoje - 1);
    return pessoa[0];
}

TBatida BatePonto(const QString& apelido, const QString& senha) {
    ExigeNoCampo(MicroBatePonto(), "apelido", "Este micro não está autorizado a registrar o ponto !!!");
    const TLinha pessoa = IdentificaFuncionario(apelido, senha, DataServidor());
    ExigeNoCampo(
        pessoa["registrapontoeletronico"].Texto() == "S", "apelido",
        "[" + apelido + "] não registra ponto eletrônico !!! Ligue-o no cadastro do funcionário, página Horário.");

    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim(TravaDasAtividades);
    transacao.TravaAteOFim("ponto");
    ExigeNoCampo(Existe("vendedor", "apelido", apelido), "apelido",
                 "[" + apelido + "] acaba de mudar de apelido em outra máquina. Escolha de novo !!!");
    LeRelogio(TcDb->Rede);
    TBatida batida{.Momento = Variaveis.DataHoraHoje, .DoDia = {}};
    const auto [hoje, agora] = batida.Momento;
    MontaArquivoPonto(pessoa["apelido"].Texto(), hoje - 1, hoje + 1);
    const auto le = [&](int dia) {
        return TDiaDePonto(
            LeSql({"select * from ponto where usuario=? and data=? order by recno for update", apelido, hoje + dia})
                .Primeira());
    };
    const TDiaDePonto dias[] = {le(-1), le(0), le(1)};
    const auto momentoNo = [&](int dia) { return Minuto(agora) + (1 - dia) * Dia; };
    for (int i = 0; i < 3; ++i) {
        ExigeNoCampo(!dias[i].AcabaDeBater(momentoNo(i)), "apelido",
                     apelido + ", seu ponto já foi registrado neste minuto !!!");
    }
    // The day whose time is nearest, and of two such days the earlier one.
    const int escolhido = std::ranges::min({0, 1, 2}, {}, [&](int dia) { return dias[dia].Distancia(momentoNo(dia)); });
    const TDiaDePonto& dia = dias[escolhido];
    const int posicao = dia.Posicao(momentoNo(escolhido));
    ExigeEmpregado(pessoa, dia.Linha["data"].Data());
    ExigeNoCampo(posicao < Batidas.size(), "apelido", apelido + ", os quatro pontos de hoje já foram registrados !!!");
    for (const QString& coluna : Batidas) batida.DoDia.push_back(dia.Linha[coluna]);
    batida.DoDia[posicao] = agora;
    GravaSql({"update ponto set ?=?,micro=? where recno=?", Identificador(Batidas[posicao]), agora,
              NomeDoMicro().left(LarguraDoMicro), dia.Linha["recno"]});
    transacao.Confirma();
    return batida;
}

void ExcluiPonto(const QString& apelido) {
    if (Existe("ponto", TSql{"usuario=? and not (?)", apelido, DiaEmBranco()})) {
        throw TErro("Impossível excluir. Registro usado em Ponto Eletrônico !!!");
    }
    GravaSql({"delete from ponto where usuario=? and ?", apelido, DiaEmBranco()});
}

}  // namespace torvic
