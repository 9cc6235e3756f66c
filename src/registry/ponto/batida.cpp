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
/// How far a punch counts as being from a shift that nobody expects.
constexpr int SemPrevisao = 3 * 60;
/// How long such a shift may well last: guards who work twelve hours every other day have no hours by weekday.
constexpr int TurnoSemPrevisao = 10 * 60;
/// Somebody last seen this long ago, who had begun that long ago, went home without punching, and begins another day.
constexpr int Descanso = 13 * 60 + 30, DiaDeTrabalho = 18 * 60;
/// Whoever comes in later than this after the end of their own shift works another one, such as a colleague's night.
constexpr int Atraso = 60;
/// How soon after the last punch another one can only repeat it, and how soon one is back from a meal.
constexpr int Repeticao = 10, Refeicao = 2 * 60;
/// How early somebody whose shift begins at midnight may come.
constexpr int Antecedencia = 3 * 60;
/// How far a punch may be from the correction that was entered before it.
constexpr int Correcao = 60;

int Minuto(THora hora) {
    return hora.EmSegundos() / 60;
}

/// The first time of day `minuto` from `desde` on.
int AposOuEm(int desde, int minuto) {
    return minuto + (std::max(desde - minuto, 0) + Dia - 1) / Dia * Dia;
}

/// A row of `ponto`, whose shifts may run past midnight. Moments are minutes from the midnight with which the row's
/// date begins.
class TDiaDePonto {
public:
    explicit TDiaDePonto(const TLinha& dia) : Linha(dia) {
        for (int turno = 0, depois = 0; turno < 4; turno += 2) {
            const TValor entrada = Prevista(turno), saida = Prevista(turno + 1);
            // A shift that the member does not work is stored as midnight to midnight.
            if (entrada.Nulo() || saida.Nulo() || entrada.Hora() == saida.Hora()) continue;
            previstos_[turno] = AposOuEm(depois, Minuto(entrada.Hora()));
            previstos_[turno + 1] = depois = AposOuEm(*previstos_[turno], Minuto(saida.Hora()));
        }
        // As in the sheet, a correction stands in for its punch, and what comes next follows it.
        for (const QString& coluna : Batidas) {
            const TValor batida = PrimeiroNaoNulo(dia["correcao" + coluna], dia[coluna]);
            if (batida.Nulo()) break;
            momentos_.push_back(momentos_.empty() ? Primeiro(Minuto(batida.Hora()))
                                                  : AposOuEm(momentos_.back(), Minuto(batida.Hora())));
        }
    }

    /// The position in `Batidas` of the next punch; 4 when there is none left.
    int Proxima() const { return static_cast<int>(momentos_.size()); }
    bool Vazio() const { return momentos_.empty(); }
    bool Cheio() const { return Proxima() == Batidas.size(); }
    /// The next punch ends a shift.
    bool EmTurno() const { return Proxima() % 2 == 1; }
    std::optional<int> ProximaPrevista() const {
        if (Cheio()) return {};
        return previstos_[Proxima() == 1 && SoVeioAoSegundo() ? 3 : Proxima()];
    }
    /// The day's last shift is not over yet, or has just ended, or one has just punched.
    bool AindaNoHorario(int momento) const {
        // A fifth punch is no entry, though the overtime was long.
        const int depois = Cheio() ? SemPrevisao : Atraso, logo = Cheio() ? Repeticao : Refeicao;
        return (Fim() && momento <= *Fim() + depois) || (!Vazio() && momento <= momentos_.back() + logo);
    }
    /// The day expects no more punches, but one comes back from a break, or punches twice.
    bool PodeVoltar(int momento) const { return !EmTurno() && !ProximaPrevista() && AindaNoHorario(momento); }
    bool TemBatidaEm(int momento) const {
        const auto posicao = std::ranges::find(momentos_, momento) - momentos_.begin();
        return posicao < Proxima() && !Linha[Batidas[posicao]].Nulo();
    }

    /// How far the moment is from the next punch. Whoever is at work will leave: an exit may come late. One that is
    /// near the end of a shift not begun tells that the entry was forgotten, and must not begin the next.
    int Distancia(int momento) const {
        if (EmTurno()) {
            const auto saida = ProximaPrevista();
            const bool esperada = saida && momentos_.back() - *saida <= Atraso;
            if (!esperada && FoiEmbora(momento)) return Dia;
            // A shift that nobody expects may be as short as it likes.
            const int distancia = esperada ? std::min(std::abs(momento - *saida), std::abs(momento - *Fim())) / 2
                                           : std::max(0, momento - momentos_.back() - TurnoSemPrevisao) / 2;
            // One goes to a meal long before the end, or did not punch it, and has the next day off.
            return AindaNoHorario(momento) ? std::min(distancia, SemPrevisao) : distancia;
        }
        if (!ProximaPrevista()) return SemPrevisao;
        return std::min(std::abs(momento - *ProximaPrevista()), 2 * std::abs(momento - *previstos_[Proxima() + 1]));
    }

    /// The position of the punch that a correction has forestalled and that comes only now, nearer to it than `limite`.
    std::optional<int> Corrigida(int momento, int limite) const {
        for (int i = 0; i < Proxima(); ++i) {
            const int distancia = std::abs(momento - momentos_[i]);
            if (previstos_[i] && Linha[Batidas[i]].Nulo() && distancia <= Correcao && distancia < limite) return i;
        }
        return {};
    }

    const TLinha Linha;

private:
    /// Whoever missed the first shift leaves at the end of the second, maybe after midnight.
    bool SoVeioAoSegundo() const {
        const auto distancia = [&](int turno) { return std::abs(momentos_[0] - *previstos_[turno]); };
        return previstos_[2] && (!previstos_[0] || distancia(2) < distancia(0));
    }
    /// One of the punches was forgotten.
    bool FoiEmbora(int momento) const {
        return momento - momentos_.back() > Descanso && momento - momentos_.front() > DiaDeTrabalho;
    }
    std::optional<int> Fim() const { return previstos_[3] ? previstos_[3] : previstos_[1]; }
    static TValor PrimeiroNaoNulo(const TValor& a, const TValor& b) { return a.Nulo() ? b : a; }
    TValor Prevista(int batida) const { return Linha[QString(Batidas[batida]).replace("turno", "previstaturno")]; }
    /// The first punch may come just before the row's date, or after it.
    int Primeiro(int minuto) const {
        if (!previstos_[0]) return minuto;
        const auto distancia = [&](int momento) { return std::abs(momento - *previstos_[0]); };
        if (distancia(minuto - Dia) <= Antecedencia) return minuto - Dia;
        return std::ranges::min({minuto, minuto + Dia}, {}, distancia);
    }

    std::array<std::optional<int>, 4> previstos_;
    std::vector<int> momentos_;
};

/// The day, counted from today, to whose shifts a punch at that minute of today belongs: the member's own hours decide.
int DiaDaBatida(const TDiaDePonto& ontem, const TDiaDePonto& hoje, const TDiaDePonto& amanha, int minuto) {
    const int distancia = hoje.Cheio() ? 2 * Dia : hoje.Distancia(minuto);
    const bool podeSerDeOntem =
        hoje.Vazio() && (ontem.EmTurno() || ontem.ProximaPrevista() || ontem.PodeVoltar(minuto + Dia));
    if (podeSerDeOntem && ontem.Distancia(minuto + Dia) <= distancia) return -1;
    const bool podeSerDeAmanha = amanha.Vazio() && amanha.ProximaPrevista();
    const int falta = podeSerDeAmanha ? amanha.Distancia(minuto - Dia) : Dia;
    return falta <= Antecedencia && falta < distancia ? 1 : 0;
}

/// A dismissal that is still to come lets the member punch until its day.
void ExigeEmpregado(const TLinha& pessoa, TData dia) {
    const TData demissao = pessoa["demissao"].Data();
    ExigeNoCampo(demissao.Vazia() || dia <= demissao, "apelido",
                 "[" + pessoa["apelido"].Texto() + "] está demitido !!!");
}

}  // namespace

TSql DiaEmBranco() {
    QStringList horas{"horaextraprevistainicio", "horaextraprevistafim"};
    for (const QString& batida : Batidas) horas << batida << "correcao" + batida;
    return {"coalesce(?) is null and coalesce(motivo,'')='' and coalesce(ocorrencia,'')=''", Identificadores(horas)};
}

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
    ExigeNoCampo(pessoa["registrapontoeletronico"].Texto() == "S", "apelido",
                 "[" + apelido + "] não registra ponto eletrônico !!!");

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
    for (int i = 0; i < 3; ++i) {
        ExigeNoCampo(!dias[i].TemBatidaEm(Minuto(agora) + (1 - i) * Dia), "apelido",
                     apelido + ", seu ponto já foi registrado neste minuto !!!");
    }
    const auto momentoNo = [&](int dia) { return Minuto(agora) + (1 - dia) * Dia; };
    int escolhido = 1 + DiaDaBatida(dias[0], dias[1], dias[2], Minuto(agora));
    int posicao = dias[escolhido].Proxima();
    const int distancia = dias[escolhido].Cheio() ? Dia : dias[escolhido].Distancia(momentoNo(escolhido));
    for (int i = 0; i < 3; ++i) {
        if (const auto corrigida = dias[i].Corrigida(momentoNo(i), distancia)) {
            escolhido = i;
            posicao = *corrigida;
        }
    }
    const TDiaDePonto& dia = dias[escolhido];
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

void MontaDiasPassados(const QString& apelido, bool comeca, TData hoje) {
    const TData ontem = hoje - 1, limite = ontem - 366;
    const TSql passados{"usuario=? and data between ? and ?", apelido, limite, ontem};
    // Whoever has never punched has no days yet.
    const TSql desde{
        "select min(dia) from (select min(data) dia from ponto where ? union all "
        "select greatest(date(inclusao),?) from vendedor where apelido=? and registrapontoeletronico='S') dias",
        passados, limite, apelido};
    const TData primeiro = comeca ? limite : LeSql(desde).Valor().Data();
    if (!primeiro.Vazia() && primeiro <= ontem) MontaArquivoPonto(apelido, primeiro, ontem);
    if (!comeca) return;
    GravaSql(
        {"update ponto set entradaprevistaturnoum=0,saidaprevistaturnoum=0,entradaprevistaturnodois=0,"
         "saidaprevistaturnodois=0 where ? and coalesce(entradaprevistaturnoum,saidaprevistaturnoum,"
         "entradaprevistaturnodois,saidaprevistaturnodois) is null",
         passados});
}

void EsqueceDiasPrevistos(const QString& apelido) {
    GravaSql({"delete from ponto where usuario=? and data>=curdate() and ?", apelido, DiaEmBranco()});
    QStringList horas;
    for (const QString& batida : Batidas) horas << batida << "correcao" + batida;
    GravaSql(
        {"update ponto set entradaprevistaturnoum=null,saidaprevistaturnoum=null,entradaprevistaturnodois=null,"
         "saidaprevistaturnodois=null where usuario=? and data>=curdate() and coalesce(?) is null",
         apelido, Identificadores(horas)});
}

}  // namespace torvic
