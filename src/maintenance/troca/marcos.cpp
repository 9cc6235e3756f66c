#include "maintenance/troca/marcos.h"

#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/relogio.h"
#include "db/schema/renomes.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// As `Feito`, for a package with purchases, at the head office.
const QString ComprasFeitas = "comprasfeitas";

constexpr int MesesLembrados = 6;

TDataHora Ultimo(const TMudancasDeNome& mudancas, const QString& campo, const QString& filial = {}) {
    TDataHora ultimo;
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (mudanca.Campo == campo && Iguais(mudanca.Antigo, filial)) ultimo = std::max(ultimo, mudanca.Momento);
    }
    return ultimo;
}

/// In the place of the one before it.
void Renova(const QString& campo, const QString& filial, const TDataHora& momento) {
    if (momento.Vazia()) return;
    GravaSql(
        {"delete from renome where campo=? and antigo in (?)", campo, QStringList{filial} + NomesAnteriores(filial)});
    AnotaRenome(campo, filial, "", momento);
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

/// Where the first package of the last month began: a later one takes the place of one that was not fetched.
TData InicioDosUltimos(const TMudancasDeNome& mudancas, TData hoje) {
    const TData ultimo = DiaDe(Ultimo(mudancas, Feito), hoje);
    if (ultimo.Vazia()) return {};
    TData primeiro = ultimo, anterior;
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (mudanca.Campo != Feito) continue;
        const TData dia = mudanca.Momento.Data;
        dia < ultimo.MaisMeses(-1) ? anterior = std::max(anterior, dia) : primeiro = std::min(primeiro, dia);
    }
    return anterior.Vazia() ? primeiro : anterior;
}

/// The first day of which somebody may lack what the packages `Feito` had, by what came in there.
TData TodosTemAte(TMudancasDeNome mudancas, TData hoje) {
    bool semResposta = false;
    for (TMudancaDeNome& mudanca : mudancas) {
        if (mudanca.Campo != Primeira || !Ultimo(mudancas, Entregue, mudanca.Antigo).Vazia()) continue;
        mudanca.Campo = Entregue;
        semResposta = true;
    }
    const TData entregue = Primeiro(mudancas, Entregue, hoje);
    if (!entregue.Vazia() && !semResposta) return entregue;
    // Somebody has not said which of the packages came in there.
    const TData inicio = InicioDosUltimos(mudancas, hoje);
    return entregue.Vazia() || inicio.Vazia() ? std::max(entregue, inicio) : std::min(entregue, inicio);
}

/// An older branch tells only of packages with titles: then those tell of its purchases, too.
TData ComprasEnviadasAte(TData hoje) {
    const TMudancasDeNome daqui = MudancasDaqui();
    TMudancasDeNome compras;
    for (TMudancaDeNome mudanca : daqui) {
        if (mudanca.Campo == ComprasFeitas) {
            mudanca.Campo = Feito;
        } else if (mudanca.Campo == Compras) {
            mudanca.Campo = Entregue;
        } else if (mudanca.Campo != Primeira &&
                   (mudanca.Campo != Entregue || !Ultimo(daqui, Compras, mudanca.Antigo).Vazia())) {
            continue;
        }
        compras.push_back(mudanca);
    }
    return TodosTemAte(compras, hoje);
}

/// When an older program, which left no marks, last received the head office's package.
TData UltimaTrocaNoLog(TDataHora primeira, TData hoje) {
    for (int meses = 0; meses <= MesesLembrados; ++meses) {
        const QString log = NomeTabelaLog(hoje.MaisMeses(-meses));
        if (!TabelaExiste(TcDb->Rede, log)) continue;
        const TValor dia = LeSql({"select max(data) from ? where operacao='Filial Receber' and data<?",
                                  Identificador(log), primeira.Vazia() ? TDataHora{hoje + 1, {}} : primeira})
                               .Valor();
        if (!dia.Vazio()) return dia.Data();
    }
    return {};
}

/// The first day of which the head office may lack something, while this program has sent it nothing. The branch's
/// cash, orders and sales come in no package; its titles do.
TData AberturaDaFilial(const TMudancasDeNome& mudancas, const QString& filial, TData hoje) {
    if (const TDataHora aberta = Ultimo(mudancas, Aberta, filial); !aberta.Vazia()) return aberta.Data;
    const TDataHora primeira = Ultimo(mudancas, Primeira, filial);
    if (const TData troca = UltimaTrocaNoLog(primeira, hoje); !troca.Vazia()) return troca;
    const TValor dia = LeSql({"select date(min(dia)) from (select dataemissao dia from caixa where empresa=? union all "
                              "select data from os where empresa=? union all select data from venda where empresa=? "
                              "and tipo not in ('2','4','5') union all select datahoraatualizado from recpag where "
                              "empresa=? and ?) d where dia>'2000-01-01'",
                              filial, filial, filial, filial, int{primeira.Vazia()}})
                           .Valor();
    return dia.Vazio() ? primeira.Data : primeira.Vazia() ? dia.Data() : std::min(dia.Data(), primeira.Data);
}

}  // namespace

void AnotaPacoteFeito(TData inicio, TData fim, bool temTitulos, bool temCompras) {
    if (!temTitulos && !temCompras) return;
    GravaSql({"update renome set momento=now()-interval 1 month where campo in (?) and momento>now()",
              QStringList{Feito, Entregue, ComprasFeitas, Compras}});
    for (const auto& [campo, tem] : {std::pair(Feito, temTitulos), std::pair(ComprasFeitas, temCompras)}) {
        if (!tem) continue;
        // Each package begins where the one before it ended, but the first where somebody chose.
        if (Ultimo(MudancasDaqui(), campo).Vazia()) AnotaRenome(campo, "", "", TDataHora{inicio, {}});
        AnotaRenome(campo, "", "", std::min(DataHoraServidor(), TDataHora{fim, {23, 59, 59}}));
    }
}

void AnotaPacoteRecebido(const QString& filial, const TMudancasDeNome& deLa, const std::optional<TEscopo>& dias) {
    const TDataHora feito = Ultimo(deLa, Feito);
    const TMudancasDeNome daqui = MudancasDaqui();
    const TDataHora anterior = Ultimo(daqui, Chegou, filial);
    if (feito < anterior && anterior.Data <= DataServidor()) return;
    TTransacao transacao(TcDb->Rede);
    if (Ultimo(daqui, Primeira, filial).Vazia()) {
        // What the head office did since then is not in the branch's copy of its folder.
        const TDataHora abertaLa = Ultimo(deLa, Aberta, filial);
        AnotaRenome(Primeira, filial, "", abertaLa);
    }
    // One of a month long past, or of today alone, may have taken the place of one that was not fetched.
    const bool lembra = std::ranges::any_of(
        deLa, [&](const TMudancaDeNome& mudanca) { return mudanca.Campo == Feito && mudanca.Momento == anterior; });
    const TData ate = anterior.Vazia() ? Ultimo(daqui, Aberta, filial).Data : lembra ? anterior.Data : TData();
    if (dias && dias->Fim >= feito.Data && (ate.Vazia() || dias->Inicio <= ate)) Renova(Chegou, filial, feito);
    Renova(Entregue, filial, Ultimo(deLa, Chegou, filial));
    // A branch knows better what came in there.
    if (FilialDaqui().isEmpty()) Renova(Compras, filial, Ultimo(deLa, Compras, filial));
    transacao.Confirma();
}

TDataHora DadosDaFilialAte(const QString& filial, const TMudancasDeNome& deLa) {
    const TDataHora ate = Ultimo(deLa, Chegou, filial);
    return ate.Data > DataServidor() ? TDataHora() : ate;
}

void AnotaTitulosRecebidos(const QString& filial, const TMudancasDeNome& deLa) {
    const TDataHora feito = Ultimo(deLa, Feito), anterior = TitulosDaFilialAte(filial, MudancasDaqui());
    // Each package has what was written since a month before it.
    if (!anterior.Vazia() && feito > anterior && feito.Data.MaisMeses(-1) <= anterior.Data)
        Renova(Titulos, filial, feito);
}

TDataHora TitulosDaFilialAte(const QString& filial, const TMudancasDeNome& mudancas) {
    const TDataHora ate = Ultimo(mudancas, Titulos, filial);
    return std::max(DadosDaFilialAte(filial, mudancas), ate.Data > DataServidor() ? TDataHora() : ate);
}

void AnotaClientesRecebidos(const QString& filial, const TMudancasDeNome& deLa, TDataHora ultimaFicha) {
    Renova(Clientes, filial, std::max({Ultimo(deLa, Feito), Ultimo(MudancasDaqui(), Clientes, filial), ultimaFicha}));
}

TDataHora ClientesDaFilialAte(const QString& filial, const TMudancasDeNome& mudancas) {
    const TDataHora ate = Ultimo(mudancas, Clientes, filial);
    return ate.Vazia() || ate.Data > DataServidor() ? DadosDaFilialAte(filial, mudancas) : ate;
}

TDataHora TemDaMatrizAte(const QString& filial) {
    const TMudancasDeNome daqui = MudancasDaqui();
    const TDataHora chegou = DadosDaFilialAte(filial, daqui);
    return chegou.Vazia() ? Ultimo(daqui, Aberta, filial) : chegou;
}

TDataHora TemComprasAte(const QString& filial) {
    const TMudancasDeNome daqui = MudancasDaqui();
    const TDataHora ate = Ultimo(daqui, Compras, filial);
    // An older program did not tell them from the titles.
    if (ate.Vazia() || ate.Data > DataServidor()) return TemDaMatrizAte(filial);
    return std::max(ate, Ultimo(daqui, Aberta, filial));
}

void AnotaCompras(const QString& filial, const TDataHora& ate) {
    if (ate != Ultimo(MudancasDaqui(), Compras, filial)) Renova(Compras, filial, ate);
}

TDataHora ComprasDoPacote(const TMudancasDeNome& deLa, TData fim) {
    const TDataHora ate{std::min(fim, DataServidor()), {}}, feitas = Ultimo(deLa, ComprasFeitas);
    return feitas.Vazia() ? ate : std::min(ate, feitas);
}

TDataHora FaltaLaDesde(const QString& filial, const TMudancasDeNome& deLa) {
    if (!Ultimo(deLa, Chegou, filial).Vazia()) return DadosDaFilialAte(filial, deLa);
    const TMudancasDeNome daqui = MudancasDaqui();
    const TDataHora aberta = Ultimo(daqui, Aberta, filial);
    return aberta.Vazia() ? Ultimo(daqui, Primeira, filial) : aberta;
}

TDataHora AbertaEmCopia(const QString& filial, const TMudancasDeNome& deLa) {
    return Ultimo(FilialDaqui().isEmpty() ? deLa : MudancasDaqui(), Aberta, filial);
}

TDataHora AbertaSemTroca(const QString& filial, const TMudancasDeNome& deLa) {
    const bool trocou = !std::max(Ultimo(MudancasDaqui(), Chegou, filial), Ultimo(deLa, Chegou, filial)).Vazia();
    return trocou ? TDataHora() : AbertaEmCopia(filial, deLa);
}

TDataHora ConhecemSeDesde(const QString& filial, const TMudancasDeNome& deLa, const TMudancasDeNome& renomes) {
    const TDataHora aberta = AbertaEmCopia(filial, deLa);
    if (aberta.Vazia()) return Ultimo(FilialDaqui().isEmpty() ? MudancasDaqui() : deLa, Primeira, filial);
    if (Ultimo(renomes, Aberta, filial).Vazia()) return aberta;
    // The very first one also left a mark of the day on which its period begins.
    const auto primeiro = std::ranges::find_if(renomes, [&](const TMudancaDeNome& mudanca) {
        return mudanca.Campo == Feito && mudanca.Momento > aberta && mudanca.Momento.Hora != THora();
    });
    return primeiro == renomes.end() ? TDataHora() : primeiro->Momento;
}

bool ContinuaOAnterior(const QString& filial, const TMudancasDeNome& deLa) {
    const TDataHora anterior = Ultimo(MudancasDaqui(), Chegou, filial);
    return anterior.Vazia() || Ultimo(deLa, Feito) <= anterior ||
           std::ranges::any_of(deLa, [&](const TMudancaDeNome& mudanca) {
               return mudanca.Momento == anterior &&
                      (mudanca.Campo == Feito || (mudanca.Campo == Entregue && Iguais(mudanca.Antigo, filial)));
           });
}

bool VoltouAUmBackup(const QString& filial, const TMudancasDeNome& deLa) {
    const TDataHora chegou = DadosDaFilialAte(filial, deLa);
    return !chegou.Vazia() && std::ranges::none_of(MudancasDaqui(), [&](const TMudancaDeNome& mudanca) {
        return mudanca.Campo == Feito && mudanca.Momento == chegou;
    });
}

TData EnviadoAte(TData hoje) {
    TMudancasDeNome mudancas = MudancasDaqui();
    if (const QString filial = FilialDaqui(); !filial.isEmpty()) {
        // Restored to a backup from before its first package, it has no day of that any more.
        if (Ultimo(mudancas, Feito).Vazia() && Ultimo(mudancas, Entregue, filial).Vazia())
            return std::min(AberturaDaFilial(mudancas, filial, hoje), hoje);
        // Its copy of the head office's folder tells what the other branches got, too.
        std::erase_if(mudancas, [&](const TMudancaDeNome& mudanca) {
            return (mudanca.Campo == Entregue || mudanca.Campo == Primeira) && !Iguais(mudanca.Antigo, filial);
        });
    }
    for (TMudancaDeNome& mudanca : mudancas) {
        // Of the days until a package that a backup took back from here, only the other end still has all.
        if (mudanca.Campo == Entregue && std::ranges::none_of(mudancas, [&](const TMudancaDeNome& outra) {
                return outra.Campo == Feito && outra.Momento == mudanca.Momento;
            }))
            mudanca.Momento.Data = std::min(mudanca.Momento.Data + 1, hoje);
    }
    const TData titulos = TodosTemAte(mudancas, hoje);
    return titulos.Vazia() && FilialDaqui().isEmpty() ? ComprasEnviadasAte(hoje) : titulos;
}

TData EnviadoAte(TData hoje, const QStringList& itens) {
    const TData titulos = EnviadoAte(hoje);
    const TData compras = itens.contains("Movimento de Estoque") ? ComprasEnviadasAte(hoje) : TData();
    return titulos.Vazia() || compras.Vazia() ? std::max(titulos, compras) : std::min(titulos, compras);
}

TData RecebidoAte(TData hoje, const QString& filial) {
    const TMudancasDeNome mudancas = MudancasDaqui();
    if (filial.isEmpty()) return Primeiro(mudancas, Chegou, hoje);
    const TData dia = DiaDe(Ultimo(mudancas, Chegou, filial), hoje);
    return dia < hoje.MaisMeses(-MesesLembrados) ? TData() : dia;
}

}  // namespace torvic
