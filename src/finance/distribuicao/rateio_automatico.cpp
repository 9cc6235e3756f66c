#include "finance/distribuicao/rateio_automatico.h"

#include "common/numeracao/numeracao.h"
#include "common/titulos/familia.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "db/acesso/pesquisa.h"
#include "finance/lancamentos/diferenca.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The series starts again after 99999, and a reference still in use would take over another title's rows.
QString NovaReferencia() {
    constexpr int NumerosDaSerie = 100000;
    for (int i = 0; i < NumerosDaSerie; ++i) {
        const QString numero = ProximoNumero({}, "RTA", "recpag");
        if (!Existe("recpag", {"documentoauxiliar=?", numero})) return numero;
    }
    throw TErro("Todos os números de rateio automático desta estação estão em uso.");
}

TResultado RegrasDe(const TTitulo& titulo) {
    if (titulo.CustoSecundario.isEmpty() || TipoAberto(titulo.Tipo) == TTipoTitulo::Perdido ||
        FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Nenhuma) {
        return {};
    }
    const auto daEmpresa = [&](const QString& empresa) {
        return LeSql({"select * from rateio where secundario=? and coalesce(empresarateio,'')=? order by recno",
                      titulo.CustoSecundario, empresa});
    };
    // Those of any company would divide its titles a second time.
    const TResultado proprias = daEmpresa(titulo.Empresa);
    return proprias.Vazio() ? daEmpresa("") : proprias;
}

struct TCota {
    QString Empresa, CustoPrincipal, CustoSecundario;
    TMoeda Percentual;
};

/// What the rules leave of 100 %. Those of old installations and of imports were never checked.
TMoeda Resto(const TResultado& regras) {
    TMoeda resta = 100;
    for (const TLinha& regra : regras) resta -= regra["percentual"].Moeda();
    // Three thirds are 99,99 %.
    return resta.Absoluto() <= TMoeda(regras.Total()).Percentual(1) ? TMoeda() : resta;
}

/// The whole title, since the income statement counts its shares alone. What the rules leave over stays where the title
/// is. Those that share out more than there is would count money that nobody paid, and do nothing.
std::vector<TCota> CotasDe(const TTitulo& titulo, const TResultado& regras) {
    const TMoeda resta = Resto(regras);
    if (regras.Vazio() || resta < 0) return {};
    std::vector<TCota> cotas;
    TMoeda soma;
    for (const TLinha& regra : regras) {
        cotas.push_back({regra["empresa"].Texto(), regra["principalratiar"].Texto(), regra["secundarioratiar"].Texto(),
                         regra["percentual"].Moeda()});
        soma += cotas.back().Percentual;
    }
    if (resta == 0) {
        cotas.back().Percentual += 100 - soma;
    } else {
        cotas.push_back({titulo.Empresa, titulo.CustoPrincipal, titulo.CustoSecundario, resta});
    }
    return cotas;
}

TTitulo Parte(const TTitulo& titulo, const TCota& cota, TData hoje) {
    TTitulo parte{
        .Tipo = TipoQuitado(titulo.Tipo),
        .Empresa = cota.Empresa,
        .Cliente = titulo.Cliente,
        .DataDocumento = hoje,
        .DataVencimento = titulo.DataVencimento,
        .ValorPrevisto = titulo.ValorPrevisto.Percentual(cota.Percentual),
        .DataPagamento = titulo.DataVencimento,
        .ValorReal = titulo.ValorReal.Percentual(cota.Percentual),
        .Conciliado = true,
        .CustoPrincipal = cota.CustoPrincipal,
        .CustoSecundario = cota.CustoSecundario,
        .FormaPagamento = titulo.FormaPagamento,
        .ClienteConta = titulo.ClienteConta,
        .NumeroDocumento = titulo.NumeroDocumento,
        .TipoLancamento = Lancamento::Distribuido,
        .Historico = titulo.Historico,
        .Operador = OperadorAutomatico,
    };
    if (parte.ValorReal == 0) parte.ValorReal = parte.ValorPrevisto;
    return parte;
}

bool TemPartes(const TTitulo& titulo) {
    return Existe("recpag", {"id_origem=? and vinculo='R'", titulo.Identidade});
}

/// Rows written before groups had a reference are known by their document.
void ApagaPartesAntigas(const TTitulo& titulo) {
    GravaSql({"delete from recpag where (documento=? or documento like ?) and tipolancamento=? and id_origem is null",
              "RT-" + SoNumeros(titulo.Documento), ComecaCom("RT-" + ZerosEsquerda(titulo.Recno, 13)),
              Lancamento::Distribuido});
}

/// A link that the title had before, to a service order, stays. False when it was not apportioned that way.
bool DesfazRateioAutomatico(const TTitulo& travado) {
    if (travado.EhDistribuido() || travado.EmGrupoManual()) return false;
    const bool referenciaPropria = travado.NoGrupo("RTA");
    if (ApagaPartes(travado.Identidade) == 0 && !referenciaPropria) return false;
    AlteraTitulo(travado, {"tipolancamento=?,documentoauxiliar=?", Lancamento::Normal,
                           referenciaPropria ? QString("") : travado.DocumentoAuxiliar});
    return true;
}

}  // namespace

QString AvisoDasRegras(const TTitulo& titulo) {
    const TMoeda resta = Resto(RegrasDe(titulo));
    if (resta >= 0) return {};
    return ", as regras de rateio do Plano de Contas [" + titulo.CustoSecundario + "] somam " + Formatada(100 - resta) +
           "%, e por isso não são usadas: este lançamento não será repartido. Peça a quem fez as regras, em outro "
           "módulo, que as corrija.";
}

bool RatAutomatico(qint64 recno, TData hoje) {
    TTransacaoDeTitulos transacao;
    const TTitulo titulo = TTitulo::De(LeSql({"select * from recpag where recno=? for update", recno}).Primeira());
    const bool comDiferenca = DivididoPorDiferenca(titulo.Identidade);
    if (titulo.EhDistribuido() || titulo.EmGrupoManual() || (comDiferenca && !TemPartes(titulo))) return false;

    const QString referencia = PrimeiroPreenchido({titulo.DocumentoAuxiliar, NovaReferencia()});
    const std::vector<TCota> cotas = CotasDe(titulo, RegrasDe(titulo));
    const bool desfeito = DesfazRateioAutomatico(titulo);
    if (!cotas.empty()) {
        ApagaPartesAntigas(titulo);
        std::vector<TTitulo> partes;
        for (const TCota& cota : cotas) {
            TTitulo& parte = partes.emplace_back(Parte(titulo, cota, hoje));
            parte.DocumentoAuxiliar = referencia;
            parte.NovoVinculo = {TParentesco::Rateio, titulo.Identidade};
            // The rows of the difference stand for the rest.
            if (comDiferenca) parte.ValorReal = parte.ValorPrevisto;
            parte.Documento =
                referencia + "-" + ZerosEsquerda(std::ssize(partes), 3) + "/" + ZerosEsquerda(std::ssize(cotas), 3);
        }
        InsereTitulos(partes);
        AlteraTitulo(titulo, {"tipolancamento=?,documentoauxiliar=?", Lancamento::Distribuidor, referencia});
    } else if (comDiferenca && RepoeParteOriginal(titulo)) {
        AlteraTitulo(titulo, {"tipolancamento=?", Lancamento::Distribuidor});
    }
    transacao.Confirma();
    return desfeito || !cotas.empty();
}

}  // namespace torvic
