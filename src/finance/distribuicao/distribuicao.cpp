#include "finance/distribuicao/distribuicao.h"

#include <map>
#include <ranges>

#include "common/numeracao/numeracao.h"
#include "common/sessao/alcance.h"
#include "common/titulos/bordero.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/valores.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/nomes.h"
#include "finance/vinculos/ordem_de_servico.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// What follows the number in the link of a source. The second one had been paid before the split.
const QString MarcaDeOrigem = "{M}";
const QString MarcaDeOrigemPaga = "{M}$";

/// Neither lost nor given up, going with no other title, and with no link that the new one would overwrite.
bool EhNormal(const TTitulo& titulo) {
    return Iguais(titulo.TipoLancamento, Lancamento::Normal) && !titulo.Representa() &&
           titulo.Vinculo.Como != TParentesco::Taxa && !titulo.EmGrupoManual() && !titulo.NoGrupo("RTA") &&
           TipoAberto(titulo.Tipo) != TTipoTitulo::Perdido && FamiliaDoTipo(titulo.Tipo) != TFamiliaTitulo::Nenhuma;
}

TMoeda SomaDosPrevistos(std::span<const TTitulo> partes) {
    TMoeda soma;
    for (const TTitulo& parte : partes) soma += parte.ValorPrevisto;
    return soma;
}

void ExigeSoma(std::span<const TTitulo> partes, TMoeda total) {
    const TMoeda soma = SomaDosPrevistos(partes);
    if (partes.empty() || !IguaisEmCentavos(soma, total)) {
        throw Erro("O valor distribuído (" + Formatada(soma) + ") não confere com o valor a distribuir (" +
                   Formatada(total) + ").");
    }
}

/// What the titles of one party come to, and how much of that is paid.
struct TSomaDaParte {
    QString Nome;
    TMoeda Total;
    TMoeda Pago;
};

using TSomasDasPartes = std::map<QString, TSomaDaParte>;

TSomasDasPartes SomasDasPartes(const TPartesDosTitulos& partes, std::span<const TTitulo> titulos,
                               TMoeda (*valor)(const TTitulo&)) {
    TSomasDasPartes somas;
    for (const TTitulo& titulo : titulos) {
        const QString nome = partes.Nome(titulo);
        TSomaDaParte& soma = somas[ChaveDoNome(nome)];
        soma.Nome = nome;
        soma.Total += valor(titulo);
        if (titulo.ValorReal > 0) soma.Pago += valor(titulo);
    }
    return somas;
}

TSomasDasPartes SomasDasOrigens(const TPartesDosTitulos& partes, std::span<const TTitulo> origens) {
    return SomasDasPartes(partes, origens, [](const TTitulo& titulo) { return titulo.ValorEfetivo(); });
}

TSomasDasPartes SomasDasNovas(const TPartesDosTitulos& partes, std::span<const TTitulo> novas) {
    return SomasDasPartes(partes, novas, [](const TTitulo& titulo) { return titulo.ValorPrevisto; });
}

/// Nobody takes over another's debt, and what was paid is not owed again.
void ExigeQueCadaUmFiqueComOSeu(std::span<const TTitulo> origens, std::span<const TTitulo> partes) {
    ExigeNoCampo(std::ranges::none_of(partes, MalPaga), "valorreal", AvisoDaParteMalPaga);
    const TPartesDosTitulos deQuem(origens);
    TSomasDasPartes novas = SomasDasNovas(deQuem, partes);
    for (const auto& [chave, antes] : SomasDasOrigens(deQuem, origens)) {
        const TSomaDaParte depois = novas[chave];
        if (!IguaisEmCentavos(depois.Total, antes.Total)) {
            throw Erro("As linhas de [" + antes.Nome + "] somam " + Formatada(depois.Total) +
                       ", e os lançamentos marcados somam " + Formatada(antes.Total) +
                       ": cada um fica com o que é seu.");
        }
        if (depois.Pago.Centavos() < antes.Pago.Centavos()) {
            throw Erro("Nos lançamentos marcados, " + Formatada(antes.Pago) + " de [" + antes.Nome +
                       "] já foram pagos, e as linhas trazem " + Formatada(depois.Pago) +
                       " com pagamento: o que foi pago continua pago.");
        }
    }
}

/// The rows are typed in whole centavos, and a commission may have fractions of one. Its last part takes them, so that
/// the parts are worth just what they stand for.
void SomaFracao(TTitulo& parte, TMoeda fracao) {
    parte.ValorPrevisto += fracao;
    if (parte.ValorReal > 0) parte.ValorReal += fracao;
}

void SomaFracoes(std::vector<TTitulo>& partes, std::span<const TTitulo> origens) {
    const TPartesDosTitulos deQuem(origens);
    TSomasDasPartes antes = SomasDasOrigens(deQuem, origens), novas = SomasDasNovas(deQuem, partes);
    for (TTitulo& parte : partes | std::views::reverse) {
        const QString chave = ChaveDoNome(deQuem.Nome(parte));
        SomaFracao(parte, antes[chave].Total - std::exchange(novas[chave].Total, antes[chave].Total));
    }
}

/// What the client pays for a part by the card whose fee was taken off the sources; 0 for any other.
TMoeda ValorNoCartao(const TTitulo& parte, std::span<const TTitulo> origens) {
    TMoeda semTaxa, comTaxa;
    for (const TTitulo& origem : origens) {
        if (!Iguais(origem.Cliente, parte.Cliente) || !Iguais(origem.FormaPagamento, parte.FormaPagamento)) continue;
        semTaxa += origem.ValorPrevisto;
        comTaxa += origem.ValorDevido();
    }
    return comTaxa > semTaxa ? parte.ValorPrevisto.Proporcao(comTaxa, semTaxa, 2) : TMoeda();
}

QString NovoNumero(const char* serie) {
    const QString numero = ProximoNumero({}, serie, "recpag");
    if (numero.isEmpty()) throw TErro("Não foi possível numerar a operação.");
    return numero;
}

QString NumeroDaDistribuicao(const TTitulo& origem) {
    return origem.DocumentoAuxiliar.section('{', 0, 0).trimmed();
}

TSql OrigensDe(const QString& numero) {
    return {"documentoauxiliar like ?", ComecaCom(numero + "{")};
}

/// All titles of a split leave it with one time stamp, by which older workstations know a payment typed in the split.
void CarimbaJuntos(std::span<const TTitulo> origens, std::span<const TTitulo> partes) {
    std::vector<qint64> recnos;
    for (const auto titulos : {origens, partes}) {
        for (const TTitulo& titulo : titulos) recnos.push_back(titulo.Recno);
    }
    const TValor momento =
        LeSql({"select greatest(now(),max(datahoraatualizado)) from recpag where recno in (?)", recnos}).Valor();
    GravaSql({"update recpag set datahoraatualizado=? where recno in (?)", momento, recnos});
}

/// Their payments and links as they are now, for the undo.
void AnotaSituacao(const TTransacaoDeTitulos& transacao, std::span<const TTitulo> titulos) {
    std::vector<TFatoDeTitulo> fatos;
    for (const TTitulo& titulo : titulos) {
        fatos.push_back({.Titulo = titulo.Identidade,
                         .Fato = TFato::Distribuicao,
                         .Numero = titulo.DocumentoAuxiliar,
                         .Data = titulo.DataPagamento,
                         .Valor = titulo.ValorReal});
    }
    AnotaFatos(transacao, fatos);
}

void QuitaOrigem(const TTitulo& origem, const QString& numero) {
    const bool paga = origem.ValorReal > 0;
    TSql campos{"tipolancamento=?,tipo=?,conciliado='SIM',documentoauxiliar=?", Lancamento::Distribuido,
                CodigoDoTipo(TipoQuitado(origem.Tipo)), numero + (paga ? MarcaDeOrigemPaga : MarcaDeOrigem)};
    if (!paga) campos += {",valorreal=?,datapagamento=curdate()", origem.ValorPrevisto};
    AlteraTitulo(origem, campos);
}

/// A commission on the new titles cannot go back to several sources, and a seller would get others on them.
bool TemComissaoDeVarias(const QString& numero, const std::vector<TTitulo>& partes) {
    const TSql delas{"id_origem in (?) and vinculo='C'", IdentidadesDe(partes)};
    return LeSql({"select count(*) from recpag where ?", OrigensDe(numero)}).Valor().Inteiro() > 1 &&
           (Existe("recpag", delas) || Existe("hstconta", delas));
}

/// What an agreement took of a split is not given back with the rest. Its document may have been corrected before, or
/// be that of another installation's split.
bool EntrouEmParcelamento(const QString& numero) {
    return Existe("hstcobra", TSql{"id_titulo in (select id_titulo from fatotitulo where numero=? and fato=?)", numero,
                                   LetraDe(TFato::Distribuicao)}
                                  .Ou({"documento=? and cliente in (select cliente from recpag where ?)", numero,
                                       OrigensDe(numero)}));
}

/// Or a seller would get another on the title of which he had one in parts.
void DevolveComissoes(const std::vector<qint64>& partes, qint64 origem) {
    for (const char* tabela : {"recpag", "hstconta"}) {
        GravaSql({"update ? set id_origem=?,? where id_origem in (?) and vinculo='C'", Identificador(tabela), origem,
                  MomentoDaAlteracao, partes});
    }
}

void Vincula(TTitulo& parte, const QString& numero, const QString& lancamento, const TTitulo& modelo) {
    parte.Documento = parte.DocumentoAuxiliar = numero;
    parte.TipoLancamento = lancamento;
    parte.Nf = modelo.Nf;
}

/// Paid at its expected value, unless it names another.
void DaPorQuitada(TTitulo& parte, TTipoTitulo familia) {
    parte.Tipo = TipoQuitado(familia);
    parte.Conciliado = true;
    parte.ValorReal = parte.ValorEfetivo();
}

}  // namespace

TMoeda ValorADistribuir(std::span<const TTitulo> titulos) {
    TMoeda total;
    for (const TTitulo& titulo : titulos) total += titulo.ValorEfetivo();
    return total.Arredondada();
}

void ExigeDistribuiveis(std::span<const TTitulo> titulos) {
    for (const TTitulo& titulo : titulos) {
        ExigeNoCampo(!titulo.NoGrupo("DT"), {}, "esse documento já foi distribuído !!!");
        ExigeNoCampo(EhNormal(titulo), {}, "Só é possível Distribuir lançamentos do tipo Normal !!!");
        // The client still owes the bank all of it, and a part that bounces would ask for less.
        ExigeNoCampo(!titulo.Pago() || !EmCustodia(titulo.Identidade, titulo.DataPagamento, titulo.ValorReal), {},
                     "o documento [" + titulo.Documento + "] está em custódia, retire antes o pagamento !!!");
    }
    ExigeNoCampo(DaMesmaFamilia(titulos), {}, "Não é possível Distribuir juntos lançamentos a pagar e a receber !!!");
}

TTitulo ProximaParte(std::span<const TTitulo> origens, std::span<const TTitulo> partes) {
    const TPartesDosTitulos deQuem(origens);
    const auto daMesma = [&](const TTitulo& a, const TTitulo& b) { return Iguais(deQuem.Nome(a), deQuem.Nome(b)); };
    // Each payment, which has a day and an account of its own, and what each party owes each company.
    std::vector<TTitulo> restos;
    for (const TTitulo& origem : origens) {
        const auto junto = std::ranges::find_if(restos, [&](const TTitulo& resto) {
            return !resto.Pago() && !origem.Pago() && daMesma(resto, origem) && Iguais(resto.Empresa, origem.Empresa);
        });
        if (junto != restos.end()) {
            junto->ValorPrevisto += origem.ValorPrevisto;
        } else {
            restos.push_back(origem);
            restos.back().ValorPrevisto = origem.ValorEfetivo();
        }
    }
    for (const TTitulo& parte : partes) {
        TMoeda valor = parte.ValorPrevisto;
        // What it was proposed for, unless it was given to another company.
        for (const bool deOutra : {false, true}) {
            for (TTitulo& resto : restos) {
                if (!daMesma(resto, parte) || Iguais(resto.Empresa, parte.Empresa) == deOutra ||
                    (resto.Pago() && !parte.Pago()))
                    continue;
                const TMoeda dele = std::min(valor, resto.ValorPrevisto);
                resto.ValorPrevisto -= dele;
                valor -= dele;
            }
        }
    }
    const auto proxima =
        std::ranges::find_if(restos, [](const TTitulo& resto) { return resto.ValorPrevisto.Centavos() > 0; });
    return proxima == restos.end() ? restos.back() : *proxima;
}

std::vector<TTitulo> SemTaxaDeCartao(std::span<const TTitulo> origens, std::vector<TTitulo> partes) {
    const TPartesDosTitulos deQuem(origens);
    // By party, so that the cents of its parts add up: what they come to with and without the fee.
    std::map<QString, std::pair<TMoeda, TMoeda>> somas;
    for (TTitulo& parte : partes) {
        const QString chave = ChaveDoNome(deQuem.Nome(parte));
        TMoeda semTaxa, comTaxa;
        const bool todosNoCartao = std::ranges::all_of(origens, [&](const TTitulo& origem) {
            if (ChaveDoNome(deQuem.Nome(origem)) != chave) return true;
            semTaxa += origem.ValorPrevisto;
            comTaxa += origem.ValorComTaxa;
            return !origem.Pago() && origem.ValorComTaxa > origem.ValorPrevisto &&
                   !Iguais(origem.FormaPagamento, parte.FormaPagamento);
        });
        if (!todosNoCartao || semTaxa <= 0 || TaxaDaForma(parte.FormaPagamento, parte.Empresa) > 0) continue;
        auto& [liquido, devido] = somas[chave];
        liquido += parte.ValorPrevisto;
        const TMoeda ateAqui = liquido.Proporcao(comTaxa, semTaxa, 2);
        parte.ValorPrevisto = ateAqui - std::exchange(devido, ateAqui);
        if (parte.ValorReal > 0) parte.ValorReal = parte.ValorPrevisto;
    }
    return partes;
}

QString DistribuiValores(std::span<const TTitulo> origens, const TTitulo& modelo, std::vector<TTitulo> partes) {
    TTransacaoDeTitulos transacao;
    const std::vector<TTitulo> travadas = TravaComoVistos(origens);
    ExigeNomesEscolhidos(transacao, partes, origens);
    ExigeSoma(partes, ValorADistribuir(travadas));
    ExigeQueCadaUmFiqueComOSeu(travadas, partes);
    SomaFracoes(partes, travadas);
    const QString numero = NovoNumero("DT");
    for (const TTitulo& origem : travadas) QuitaOrigem(origem, numero);
    partes = SemTaxaDeCartao(travadas, std::move(partes));
    for (TTitulo& parte : partes) {
        Vincula(parte, numero, Lancamento::Distribuidor, modelo);
        parte.Tipo = parte.ValorReal > 0 ? TipoQuitado(modelo.Tipo) : TipoAberto(modelo.Tipo);
        parte.ValorComTaxa = ValorNoCartao(parte, travadas);
    }
    InsereTitulos(partes);
    AnotaSituacao(transacao, travadas);
    AnotaSituacao(transacao, partes);
    // Without the fee they are worth more than the sources, which stand for them.
    TAcompanhamento(transacao, IdentidadesDe(partes)).Conclui();
    CarimbaJuntos(travadas, partes);
    transacao.Confirma();
    return numero;
}

bool EhOrigemDeDistribuicao(const TTitulo& titulo) {
    // With no number before the mark, the undo would take every title that has no link.
    return titulo.EhDistribuido() && titulo.DocumentoAuxiliar.trimmed().indexOf(MarcaDeOrigem) > 0;
}

std::vector<TTitulo> PartesDaDistribuicao(const TTitulo& origem) {
    return LeTitulos(TSelecao{
        .Tabela = "recpag", .Condicao = {"documentoauxiliar=?", NumeroDaDistribuicao(origem)}, .Ordem = "recno"});
}

TMoeda PagoSoNaDistribuicao(const TTitulo& origem) {
    TMoeda pago;
    for (const TTitulo& parte : PartesDaDistribuicao(origem)) pago += parte.ValorReal;
    return pago - LeSql({"select sum(valorreal) from recpag where documentoauxiliar=?",
                         NumeroDaDistribuicao(origem) + MarcaDeOrigemPaga})
                      .Valor()
                      .Moeda();
}

void ExigeDesfazivel(const TTitulo& origem) {
    ExigeVisiveis("recpag", {"documentoauxiliar=?", NumeroDaDistribuicao(origem)});
    const QString inicio = ", não é possível desfazer a distribuição pois ";
    const std::vector<TTitulo> partes = PartesDaDistribuicao(origem);
    // The undo gives back a payment from before the split, which may have been taken back on a part, as of a cheque
    // that bounced.
    const bool devolvePagamento =
        Existe("recpag", "documentoauxiliar", NumeroDaDistribuicao(origem) + MarcaDeOrigemPaga);
    for (const TTitulo& parte : partes) {
        const auto pagaNela = [&] {
            return PagoNaDistribuicao(parte.Identidade, parte.DataPagamento, parte.ValorReal);
        };
        const QString ordem = OrdemDoTitulo(parte);
        ExigeNoCampo(ordem.isEmpty(), {},
                     inicio + "o lançamento [" + parte.Documento + "], de " + Formatada(parte.ValorEfetivo()) +
                         ", já tem a ordem de serviço [" + ordem + "] !!!");
        if (!parte.Conciliado && ((!parte.Pago() && !devolvePagamento) || pagaNela())) continue;
        throw TRecusa(inicio + "o lançamento [" + parte.Documento + "], registro " + QString::number(parte.Recno) +
                          ", de " + Formatada(parte.ValorEfetivo()) +
                          (parte.Conciliado ? ", está conciliado !!!" : ", foi pago ou alterado depois dela !!!"),
                      {});
    }
    const QString numero = NumeroDaDistribuicao(origem);
    ExigeNoCampo(!TemComissaoDeVarias(numero, partes), {},
                 inicio + "há comissão lançada sobre [" + numero + "]: exclua-a antes, e lance-a depois de novo !!!");
    ExigeNoCampo(!EntrouEmParcelamento(numero), {}, inicio + "parte dela entrou em um parcelamento !!!");
    ExigeNoCampo(!Existe("hstconta", OrigensDe(numero).Ou({"documentoauxiliar=?", numero})), {},
                 inicio + "há lançamentos de [" + numero + "] no histórico !!!");
}

void DesfazDistribuicao(const TTitulo& origem) {
    TTransacaoDeTitulos transacao;
    if (!EhOrigemDeDistribuicao(TravaTitulo(origem))) throw TTituloMudou(origem);
    const QString numero = NumeroDaDistribuicao(origem);
    ExigeDesfazivel(origem);
    const std::vector<TTitulo> partes = PartesDaDistribuicao(origem);
    for (const TTitulo& parte : partes) GravaLog("Exclusão de Financeiro", ResumoDoTitulo(parte));
    AnotaExclusao(transacao, IdentidadesDe(partes));
    GravaSql({"delete from recpag where documentoauxiliar=?", numero});
    const std::vector<TTitulo> origens =
        TravaTitulos(LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = OrigensDe(numero)}));
    if (origens.size() == 1) DevolveComissoes(IdentidadesDe(partes), origens.front().Identidade);
    for (const TTitulo& titulo : origens)
        AlteraTitulo(titulo, ComoAntesDaDivisao(titulo.Tipo == TTipoTitulo::Nenhum ? origem.Tipo : titulo.Tipo,
                                                titulo.DocumentoAuxiliar.contains('$')));
    transacao.Confirma();
}

TTitulo TiraDaDistribuicao(const TTransacaoDeTitulos& transacao, const TTitulo& travado) {
    const std::vector<TTitulo> origens =
        LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = OrigensDe(travado.DocumentoAuxiliar), .Ordem = "recno"});
    TTitulo titulo = travado;
    titulo.TipoLancamento = Lancamento::Normal;
    titulo.DocumentoAuxiliar = OrdemDoTitulo(travado);
    // Or a seller would get a second commission, and the service be invoiced again.
    std::vector<TFatoDeTitulo> divididos;
    for (const TTitulo& origem : origens) {
        if (!Iguais(origem.Cliente, travado.Cliente)) continue;
        if (divididos.empty()) titulo.NovoVinculo = {TParentesco::Saldo, origem.Identidade};
        if (titulo.DocumentoAuxiliar.isEmpty()) titulo.DocumentoAuxiliar = OrdemDoTitulo(origem);
        divididos.push_back({.Fato = TFato::Dividido, .Numero = QString::number(origem.Identidade)});
    }
    InsereTitulos({&titulo, 1});
    GravaSql({"update fatotitulo set id_titulo=? where id_titulo=?", titulo.Identidade, travado.Identidade});
    // The exchange goes by them to tell whether the other end has heard of the slip of the part that goes.
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento,data) select "
         "?,fato,id_conta,numero,documento,data from fatotitulo where id_titulo=? and fato=?",
         travado.Identidade, titulo.Identidade, LetraDe(TFato::BoletoNaTroca)});
    for (TFatoDeTitulo& dividido : divididos) dividido.Titulo = titulo.Identidade;
    AnotaFatos(transacao, divididos);
    // Or an activity whose titles these were would be billed again.
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento) select distinct ?,fato,id_conta,numero,"
         "documento from fatotitulo where id_titulo in (?) and fato in (?,?)",
         titulo.Identidade, DivididosAntes(titulo.Identidade), LetraDe(TFato::Cobranca), LetraDe(TFato::DeFora)});
    // Those billed before that was noted tell it only by their document, which goes with them.
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero) select distinct ?,?,0,substring_index(documento,'-F',"
         "1) from recpag o where id_titulo in (?) and documento like 'AT-%-F%' and not exists (select 1 from "
         "fatotitulo f where f.id_titulo=o.id_titulo and f.fato in (?,?))",
         titulo.Identidade, LetraDe(TFato::Cobranca), DivididosAntes(titulo.Identidade), LetraDe(TFato::Cobranca),
         LetraDe(TFato::DeFora)});
    for (const char* tabela : {"recpag", "hstconta"}) {
        GravaSql({"update ? set id_origem=?,? where id_origem=? and not ?", Identificador(tabela), titulo.Identidade,
                  MomentoDaAlteracao, travado.Identidade, VaoJunto});
    }
    // The sources go with the last part. One may be what remained of another title,
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,numero) select s.id_titulo,?,s.id_origem from recpag s where "
         "s.id_titulo in (?) and ?",
         LetraDe(TFato::Dividido), DivididosAntes(titulo.Identidade), Restante});
    // or the instalment of another agreement.
    ExcluiFamilia(transacao, {travado.Identidade});
    GravaSql(
        {"update bordero set ocorrencia=?,datapagamento=null where id_titulo in (?) and id_titulo not in "
         "(select id_titulo from recpag where id_titulo in (?))",
         Bordero::Renegociado, IdentidadesDe(origens), IdentidadesDe(origens)});
    return titulo;
}

void ExigeRateavel(const TTitulo& titulo) {
    ExigeNoCampo(EhNormal(titulo), {}, "Só é possível ratiar lançamentos do tipo Normal !!!");
}

QString RateiaTitulo(const TTitulo& pai, std::vector<TTitulo> partes) {
    TTransacaoDeTitulos transacao;
    const TTitulo travado = TravaComoVistos({&pai, 1}).front();
    ExigeNomesEscolhidos(transacao, partes, {&pai, 1});
    ExigeSoma(partes, travado.ValorEfetivo());
    SomaFracao(partes.back(), travado.ValorEfetivo() - SomaDosPrevistos(partes));
    const QString numero = NovoNumero("RT");
    for (TTitulo& parte : partes) {
        Vincula(parte, numero, Lancamento::Distribuido, travado);
        DaPorQuitada(parte, travado.Tipo);
        parte.NovoVinculo = {TParentesco::Rateio, travado.Identidade};
        parte.DataPagamento = parte.DataVencimento;
        parte.NumeroDocumento = "Ref:[" + travado.Documento + "]";
    }
    for (int i = 0; i < std::ssize(partes); ++i) {
        try {
            InsereTitulo(partes[i]);
        } catch (const TErroSql& erro) {
            throw Erro(QString("não foi possível incluir o lançamento [%1] operação será abortada, Verifique !!!\n%2")
                           .arg(i + 1)
                           .arg(erro.Retorno()));
        }
    }
    AlteraTitulo(travado, {"tipolancamento=?,documentoauxiliar=?", Lancamento::Distribuidor, numero});
    AnotaSituacao(transacao, {&travado, 1});
    transacao.Confirma();
    return numero;
}

bool EhPaiDeRateio(const TTitulo& titulo) {
    if (!titulo.EhDistribuidor()) return false;
    // An invoiced title keeps the link to its order.
    return titulo.NoGrupo("RT") ||
           (titulo.NoGrupo("OS") && Existe("recpag", {"id_origem=? and vinculo='R'", titulo.Identidade}));
}

void DesfazRateio(const TTitulo& pai) {
    TTransacaoDeTitulos transacao;
    const TTitulo travado = TravaTitulo(pai);
    if (!EhPaiDeRateio(travado)) throw TTituloMudou(pai);
    // Who may not see them all could not make them again.
    ExigeVisiveis("recpag", {"id_origem=? and vinculo='R'", travado.Identidade});
    const bool dividido = RepoeParteOriginal(travado);
    AlteraTitulo(
        travado,
        {"tipolancamento=?,documentoauxiliar=?", dividido ? Lancamento::Distribuidor : Lancamento::Normal,
         travado.NoGrupo("OS") ? TSql("documentoauxiliar") : TSql{"coalesce(?,'')", AntesDaDistribuicao("numero")}});
    ApagaPartes(travado.Identidade);
    transacao.Confirma();
}

}  // namespace torvic
