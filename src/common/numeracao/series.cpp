/*
 * Holds the fixed rules of the document series and finds the ones that apply to a code and its
 * document table. `EscolheSerie` asks `Escolhe` for a row, which looks at special tables and
 * leaves the rest to `PeloCodigo`, then copies the row into a `TSerie` and adjusts it for the set
 * of counters in use. The caller moves the counter with `Seguinte` and writes it with `Texto`. The
 * rows are constants, so the pointers passed between these functions stay valid and nothing here
 * keeps state.
 */
#include "common/numeracao/series.h"

#include <algorithm>

#include "core/conversao/numeros.h"

namespace torvic {
namespace {

using enum TBuscaNumero;
using enum TFormaNumero;

struct TFormato {
    TFormaNumero Forma;
    // Width that `Texto` fills with zeros; it does not limit the counter, which is the task of
    // `Limite`.
    int Digitos;
    qint64 Limite;
};

// In the formats with a limit, it is the largest number that fits the width: after 99'999'999
// `Seguinte` gives 1, so the text never grows longer.
constexpr TFormato Padrao{ComSufixo, 8, 99'999'999};
constexpr TFormato Curto{ComSufixo, 5, 99'999};
constexpr TFormato Longo{Colada, 10, 9'999'999'999};
constexpr TFormato Acordo{SoHifen, 8, 99'999'999};
// Six digits with no limit: after 999'999 comes 1'000'000, and the counter does not start again.
constexpr TFormato Fiscal{SoDigitos, 6, 0};

// A row with only three texts gets `Padrao` and a search by `EmpresaENumero`. The two column names
// differ because the counter may be in `contador` or in `empresa`.
struct TLinhaSerie {
    const char* Codigo;
    const char* NoContador;
    const char* NaEmpresa;
    TFormato Formato = Padrao;
    TBuscaNumero Busca = EmpresaENumero;
};

// The search stops at the first row with the code, so a second row with the same code would never
// be reached. Codes match in exact letter case.
constexpr TLinhaSerie Series[] = {
    {"VN", "venda", "numerovenda"},
    {"VC", "vendaconsignada", "numerovendaconsignada"},
    {"CV", "vendacancelada", "numerovendacancelada"},
    {"DV", "devolucaocliente", "numerodevolucaocliente"},
    {"RS", "reserva", "numeroreserva"},
    {"RC", "reservacancelada", "numeroreservacancelada"},
    {"PP", "prepedido", "numeroprepedido"},
    {"PD", "pedido", "numeropedido"},
    {"PF", "pedidofornecedor", "numeropedidofornecedor"},
    {"DF", "devolucaofornecedor", "numerodevolucaofornecedor"},
    {"CP", "compra", "numerocompra"},
    {"CC", "compraconsignada", "numerocompraconsignada"},
    {"CD", "devolucaoconsignacao", "numerodevolucaoconsignacao"},
    {"EI", "entradainterna", "numeroentradainterna"},
    {"SI", "saidainterna", "numerosaidainterna"},
    {"GE", "gradeentrada", "numerogradeentrada"},
    {"GS", "gradesaida", "numerogradesaida"},
    {"PE", "perda", "numeroperda"},
    {"FR", "frete", "numerofrete"},
    {"TR", "transporte", "numerotransporte"},
    {"EX", "expedicao", "numeroexpedicao"},
    {"OP", "producao", "numeroproducao"},
    {"US", "consumo", "numeroconsumo"},
    {"BE", "bens", "numerobens"},
    {"LO", "locacao", "numerolocacao"},
    {"TE", "teste", "numeroteste"},
    {"SP", "seletor", "numeroseletor", Padrao, Numero},
    {"PR", "projeto", "numeroprojeto", Padrao, Numero},
    {"OL", "ostrela", "numeroostrela"},
    {"RT", "rateio", "numerorateio", Padrao, DocumentoAuxiliar},
    {"DT", "distribuir", "numerodistribuir", Padrao, DocumentoAuxiliar},
    {"OS", "os", "numeroordemservico", Padrao, OrdemDeServico},
    {"OR", "orcamento", "numeroorcamento", Padrao, OrdemDeServico},
    {"OC", "orcamentocancelado", "numeroorcamentocancelado"},
    {"AT", "atendimento", "numeroatendimento", Padrao, Atividade},
    {"DC", "numdocumento", "numeronumdocumento", Padrao, Nenhuma},
    {"RTA", "rateioautomatico", "numerorateioautomatico", Curto, Nenhuma},
    {"DOC", "doc", "numerodoc", Curto, DocumentoAuxiliar},
    {"PV", "prevenda", "numeroprevenda", Longo},
    {"DAV", "dav", "numerodav", Longo},
    {"CO", "cobranca", "numerocobranca", Acordo, Nenhuma},
    {"NFE", "numnotafiscaleletronica", "numnotafiscaleletronica", Fiscal, Nfe},
    {"NFCE", "numnotafiscalconsumidoreletronica", "numnotafiscalconsumidoreletronica", Fiscal, Nfce},
    {"NFES", "numnotafiscaleletronicaservico", "numnotafiscaleletronicaservico", Fiscal},
    {"NFP", "numnotafiscal", "numnotafiscal", Fiscal},
    {"NFS", "numnotafiscalservico", "numnotafiscalservico", Fiscal},
    {"RPS", "rps", "numerorps", Fiscal},
    {"MDFE", "nummdfe", "nummdfe", Fiscal, Mdfe},
    {"CTE", "numcte", "numcte", Fiscal, Cte},
};

// Codes that count apart for one document table.
constexpr TLinhaSerie OrcamentoDeProducao{"OR", "producaoorcamento", "numeroproducaoorcamento", Padrao, OrdemDeServico};
// Takes the default search, by `EmpresaENumero`, as the "OC" row of `Series` does; the "OR" row
// above needs `OrdemDeServico`.
constexpr TLinhaSerie CanceladoDeProducao{"OC", "producaoorcamentocancelado", "numeroproducaoorcamentocancelado"};
constexpr TLinhaSerie AtividadeDoOrganizador{"AT", "quilar", "numeroquilar", Padrao, Atividade};

// Series that their document table selects.
constexpr TLinhaSerie Pesquisa{"PESQ", "pesquisa", "numeropesquisa", Padrao, Nenhuma};
// `Escolhe` gives this row only for the counters of `contador`. With zero digits the number gets
// no fixed width.
constexpr TLinhaSerie ContratoJuridico{"", "contratopomero", "", {SoDigitos, 0, 0}, Contrato};

// The pairs of code and table go first, because "OR", "OC" and "AT" also stand in `Series` and
// would be found there with the ordinary counter. An unknown code gives null.
const TLinhaSerie* PeloCodigo(const QString& codigo, const QString& tabela) {
    if (codigo == "OR" && tabela == "Producao") return &OrcamentoDeProducao;
    if (codigo == "OC" && tabela == "Producao") return &CanceladoDeProducao;
    if (codigo == "AT" && tabela.toLower() == "concluid") return &AtividadeDoOrganizador;
    const auto linha = std::ranges::find_if(Series, [&](const TLinhaSerie& serie) { return codigo == serie.Codigo; });
    return linha == std::end(Series) ? nullptr : linha;
}

// For `pesquisa` the counters of `contador` ignore the code, while those of a company use
// `Pesquisa` only when the code is unknown: "VN" gives `Pesquisa` in the first case and the "VN"
// row in the second. Null comes back when neither table nor code selects a row.
const TLinhaSerie* Escolhe(const QString& codigo, const QString& tabela, bool porEmpresa) {
    const TLinhaSerie* peloCodigo = PeloCodigo(codigo, tabela);
    if (tabela == "pesquisa" && !(porEmpresa && peloCodigo)) return &Pesquisa;
    if (tabela == "pomcontrato" && !porEmpresa) return &ContratoJuridico;
    return peloCodigo;
}

}  // namespace

// `sufixo` matters only to `ComSufixo`. `SoHifen` and `SoDigitos` leave the code out, so number 12
// of "NFE" and of "NFCE" are both 000012, and the text alone does not tell the series.
QString TSerie::Texto(qint64 contador, const QString& sufixo) const {
    const QString digitos = ZerosEsquerda(contador, Digitos);
    switch (Forma) {
        case ComSufixo: return Codigo + "-" + digitos + "/" + sufixo;
        case Colada: return Codigo + digitos;
        case SoHifen: return "-" + digitos;
        case SoDigitos: break;
    }
    return digitos;
}

std::optional<TSerie> EscolheSerie(const QString& codigo, const QString& tabela, bool porEmpresa) {
    const TLinhaSerie* linha = Escolhe(codigo, tabela, porEmpresa);
    if (!linha) return std::nullopt;
    // The code comes from the row and not from the caller, so a number of `Pesquisa` starts with
    // "PESQ" whatever code was asked for. Documents in `pesquisa` are not searched for used
    // numbers, even when the row names a search.
    TSerie serie{.Codigo = linha->Codigo,
                 .Coluna = porEmpresa ? linha->NaEmpresa : linha->NoContador,
                 .Forma = linha->Formato.Forma,
                 .Digitos = linha->Formato.Digitos,
                 .Limite = linha->Formato.Limite,
                 .Busca = tabela.toLower() == "pesquisa" ? Nenhuma : linha->Busca};

    // The few differences between the two sets of counters.
    if (!porEmpresa && (serie.Codigo == "MDFE" || serie.Codigo == "CTE")) serie.Digitos = 8;
    // "DC" never starts again in a company's counters but does in `contador`; `Pesquisa` is the
    // other way round. The row is compared by address, so `Escolhe` must return the constant
    // itself and not a copy.
    if (porEmpresa ? serie.Codigo == "DC" : linha == &Pesquisa) serie.Limite = 0;
    return serie;
}

// Rows outside `Series` are listed by hand; a new one must be added here too, or its counter will
// be missing from the result.
QStringList ColunasDosContadores(bool porEmpresa) {
    QStringList colunas;
    const auto junta = [&](const TLinhaSerie& serie) { colunas << (porEmpresa ? serie.NaEmpresa : serie.NoContador); };
    std::ranges::for_each(Series, junta);
    for (const TLinhaSerie& serie :
         {OrcamentoDeProducao, CanceladoDeProducao, AtividadeDoOrganizador, Pesquisa, ContratoJuridico})
        junta(serie);
    // Drops the entries of rows that have no counter in the chosen set, since the result is a list
    // of column names.
    colunas.removeAll("");
    return colunas;
}

}  // namespace torvic
