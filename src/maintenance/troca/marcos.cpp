#include "maintenance/troca/marcos.h"

#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The first column of `renome` for a package that was made here.
const QString Feito = "feito";

constexpr int MesesLembrados = 6;

TDataHora Ultimo(const TMudancasDeNome& mudancas, const QString& campo, const QString& filial = {}) {
    TDataHora ultimo;
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (mudanca.Campo == campo && Iguais(mudanca.Antigo, filial)) ultimo = std::max(ultimo, mudanca.Momento);
    }
    return ultimo;
}

void Anota(const QString& campo, const QString& filial, const TValor& momento) {
    GravaSql({"insert into renome (campo,antigo,novo,momento) values (?,?,'',?)", campo, filial, momento});
}

/// One that is still to come was noted while a clock was wrong: then nobody knows since when data lacks.
TData DiaDe(TDataHora marco, TData hoje) {
    return marco.Data > hoje ? hoje.MaisMeses(-1) : marco.Data;
}

/// The earliest day, of the branches that still exchange.
TData Primeiro(const TMudancasDeNome& mudancas, const QString& campo, TData hoje) {
    TData primeiro;
    const TData limite = hoje.MaisMeses(-MesesLembrados);
    for (const TMudancaDeNome& mudanca : mudancas) {
        const TData dia = DiaDe(mudanca.Momento, hoje);
        if (mudanca.Campo != campo || dia < limite) continue;
        if (!mudanca.Antigo.isEmpty() && !Existe("empresa", "descricao", mudanca.Antigo)) continue;
        if (primeiro.Vazia() || dia < primeiro) primeiro = dia;
    }
    return primeiro;
}

}  // namespace

void AnotaPacoteFeito(TData inicio, TData fim) {
    GravaSql(
        {"update renome set momento=now()-interval 1 month where campo in (?,?) and momento>now()", Feito, Entregue});
    // Each package begins where the one before it ended, but the first where somebody chose.
    if (Ultimo(MudancasDaqui(), Feito).Vazia()) Anota(Feito, {}, TDataHora{inicio, {}});
    Anota(Feito, {}, std::min(DataHoraServidor(), TDataHora{fim, {23, 59, 59}}));
}

void AnotaPacoteRecebido(const QString& filial, const TMudancasDeNome& deLa, bool comTitulos) {
    const TDataHora feito = Ultimo(deLa, Feito);
    const TMudancasDeNome daqui = MudancasDaqui();
    const TDataHora anterior = Ultimo(daqui, Chegou, filial);
    if (feito < anterior && anterior.Data <= DataServidor()) return;
    TDataHora entregue = Ultimo(deLa, Chegou, filial);
    const auto anota = [&](const QString& campo, const TDataHora& momento) {
        if (momento.Vazia()) return;
        GravaSql({"delete from renome where campo=? and antigo in (?)", campo,
                  QStringList{filial} + NomesAnteriores(filial)});
        Anota(campo, filial, momento);
    };
    TTransacao transacao(TcDb->Rede);
    // A new branch may work for some days before the other end takes a package of it, which has all of them.
    if (Ultimo(daqui, Feito).Vazia()) {
        const TDataHora agora = DataHoraServidor();
        Anota(Feito, {}, agora);
        if (entregue.Vazia()) entregue = agora;
    }
    if (Ultimo(daqui, Primeira, filial).Vazia()) Anota(Primeira, filial, DataHoraServidor());
    if (comTitulos) anota(Chegou, feito);
    anota(Entregue, entregue);
    transacao.Confirma();
}

TDataHora DadosDaFilialAte(const QString& filial, const TMudancasDeNome& deLa) {
    const TDataHora ate = Ultimo(deLa, Chegou, filial);
    return ate.Data > DataServidor() ? TDataHora() : ate;
}

TDataHora FaltaLaDesde(const QString& filial, const TMudancasDeNome& deLa) {
    if (Ultimo(deLa, Chegou, filial).Vazia()) return Ultimo(MudancasDaqui(), Primeira, filial);
    return DadosDaFilialAte(filial, deLa);
}

bool ContinuaOAnterior(const QString& filial, const TMudancasDeNome& deLa) {
    const TDataHora anterior = Ultimo(MudancasDaqui(), Chegou, filial);
    return anterior.Vazia() || Ultimo(deLa, Feito) <= anterior ||
           std::ranges::any_of(deLa, [&](const TMudancaDeNome& mudanca) {
               return mudanca.Momento == anterior &&
                      (mudanca.Campo == Feito || (mudanca.Campo == Entregue && Iguais(mudanca.Antigo, filial)));
           });
}

TData EnviadoAte(TData hoje) {
    TMudancasDeNome mudancas = MudancasDaqui();
    const auto feitoAqui = [&](const TMudancaDeNome& entregue) {
        return std::ranges::any_of(mudancas, [&](const TMudancaDeNome& mudanca) {
            return mudanca.Campo == Feito && mudanca.Momento == entregue.Momento;
        });
    };
    for (TMudancaDeNome& mudanca : mudancas) {
        // Of the days until a package that a backup took back from here, only the other end still has all.
        if (mudanca.Campo == Entregue && !feitoAqui(mudanca))
            mudanca.Momento.Data = std::min(mudanca.Momento.Data + 1, hoje);
    }
    if (const TData entregue = Primeiro(mudancas, Entregue, hoje); !entregue.Vazia()) return entregue;
    const TData ultimo = DiaDe(Ultimo(mudancas, Feito), hoje);
    if (ultimo.Vazia()) return {};
    // Nobody has said which of the packages came in. A later one takes the place of one that was not fetched. So those
    // of the last month go again, from where the first of them began.
    TData primeiro = ultimo, anterior;
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (mudanca.Campo != Feito) continue;
        const TData dia = mudanca.Momento.Data;
        dia < ultimo.MaisMeses(-1) ? anterior = std::max(anterior, dia) : primeiro = std::min(primeiro, dia);
    }
    return anterior.Vazia() ? primeiro : anterior;
}

TData RecebidoAte(TData hoje, const QString& filial) {
    const TMudancasDeNome mudancas = MudancasDaqui();
    return filial.isEmpty() ? Primeiro(mudancas, Chegou, hoje) : DiaDe(Ultimo(mudancas, Chegou, filial), hoje);
}

}  // namespace torvic
