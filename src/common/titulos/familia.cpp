#include "common/titulos/familia.h"

#include <map>
#include <numeric>

#include "base/lotes.h"
#include "common/sessao/alcance.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"
#include "common/titulos/valores.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

/// The number of a split, which its sources continue with "{".
const TSql NumeroDoGrupo = "substring_index(documentoauxiliar,'{',1)";

const QStringList Tabelas{"recpag", "hstconta"};

std::map<qint64, TLinha> TitulosPorIdentidade(const std::vector<qint64>& identidades) {
    std::map<qint64, TLinha> titulos;
    for (const TLinha& titulo : LeSql({"select * from recpag where id_titulo in (?)", identidades}))
        titulos.emplace(titulo["id_titulo"].Inteiro(), titulo);
    return titulos;
}

/// What a row has in common with its title, and takes from it when the title's changes.
class TTrocas {
public:
    TTrocas(const TLinha& antes, const TLinha& depois) : antes_(antes), depois_(depois) {}

    void Segue(const char* coluna) { Segue(coluna, coluna); }
    /// The row's column holds what the title has in another.
    void Segue(const char* coluna, const char* doTitulo) { Troca(coluna, antes_[doTitulo], depois_[doTitulo]); }
    void Troca(const char* coluna, const TValor& antes, const TValor& depois) {
        // Even unchanged, it goes before another that the row's column may equal by chance.
        if ((antes == depois && !valores_.contains(coluna)) || depois.Nulo()) return;
        const TSql atual = valores_.contains(coluna) ? valores_[coluna] : Identificador(coluna);
        valores_[coluna] = {"if(?<=>?,?,?)", Identificador(coluna), antes, depois, atual};
    }

    /// Whatever the row had, as nobody chose it.
    void Iguala(const char* coluna) {
        if (antes_[coluna] != depois_[coluna]) valores_[coluna] = {"?", depois_[coluna]};
    }

    void Grava(const std::vector<qint64>& recnos) const {
        if (valores_.empty() || recnos.empty()) return;
        std::vector<TSql> atribuicoes;
        for (const auto& [coluna, valor] : valores_) atribuicoes.push_back({"?=?", Identificador(coluna), valor});
        GravaSql(
            {"update recpag set ?,? where recno in (?)", TSql::Junta(atribuicoes, ","), MomentoDaAlteracao, recnos});
    }

private:
    const TLinha& antes_;
    const TLinha& depois_;
    std::map<QString, TSql> valores_;
};

TParentesco Parentesco(const TLinha& linha) {
    return ParentescoDe(linha["vinculo"].Texto());
}

TTipoTitulo Tipo(const TLinha& linha) {
    return TipoDoCodigo(linha["tipo"].Texto());
}

TMoeda ValorEfetivo(const TLinha& titulo) {
    const TMoeda pago = titulo["valorreal"].Moeda();
    return pago > 0 ? pago : titulo["valorprevisto"].Moeda();
}

/// What a title is worth beside the rows of its difference. A discount is among the payables of a receivable.
TMoeda ValorSemDiferenca(const TLinha& titulo, const std::vector<TLinha>& partes) {
    TMoeda valor = ValorEfetivo(titulo);
    for (const TLinha& parte : partes) {
        if (Parentesco(parte) != TParentesco::Diferenca) continue;
        const bool aMais = FamiliaDoTipo(Tipo(parte)) == FamiliaDoTipo(Tipo(titulo));
        valor -= aMais ? ValorEfetivo(parte) : -ValorEfetivo(parte);
    }
    return valor;
}

/// How many titles a search for what belongs to them names. Of a few the server looks each up. Of 200 it goes by the
/// average, which says nothing where few titles have parts, and reads the whole table.
constexpr std::size_t PorBusca = 100;

using TPartes = std::map<qint64, std::vector<TLinha>>;

/// By the identity of their title.
TPartes PartesDe(const std::vector<qint64>& identidades) {
    TPartes partes;
    for (const auto lote : EmLotes(std::span(identidades), PorBusca)) {
        for (const TLinha& parte :
             LeSql({"select * from recpag where id_origem in (?) and ? order by recno", lote, VaoJunto}))
            partes[parte["id_origem"].Inteiro()].push_back(parte);
    }
    return partes;
}

TMoeda Soma(const std::vector<TMoeda>& valores) {
    return std::accumulate(valores.begin(), valores.end(), TMoeda());
}

/// `valores`, which were parts of `antes`, as parts of `depois`. Each sum of the first ones is rounded, not each part,
/// so that many small ones leave no more than a centavo to the last.
void Reparte(std::vector<TMoeda>& valores, TMoeda antes, TMoeda depois, int casas = 2) {
    if (valores.empty() || antes == 0 || antes == depois) return;
    TMoeda soma, repartido;
    for (TMoeda& valor : valores) {
        soma += valor;
        const TMoeda ateAqui =
            &valor == &valores.back() ? soma.Proporcao(depois, antes) : soma.Proporcao(depois, antes, casas);
        valor = ateAqui - repartido;
        repartido = ateAqui;
    }
}

/// What was paid is divided as the expected value is: one centavo, typed by mistake, would not tell how to divide the
/// right payment.
void RepartePartes(const std::vector<TLinha>& partes, const char* coluna, TMoeda antes, TMoeda depois) {
    if (antes == depois) return;
    std::vector<TMoeda> previstos;
    for (const TLinha& parte : partes) previstos.push_back(parte["valorprevisto"].Moeda());
    if (coluna == QLatin1StringView("valorreal")) antes = Soma(previstos);
    std::vector<TMoeda> valores = previstos;
    Reparte(valores, antes, depois);
    // One without a payment would read as owed, and count at its expected value.
    if (depois > 0 && std::ranges::count(valores, TMoeda()) > 0) {
        valores = previstos;
        Reparte(valores, antes, depois, 4);
    }
    for (std::size_t i = 0; i < partes.size(); ++i) {
        if (valores[i] == partes[i][coluna].Moeda()) continue;
        GravaSql({"update recpag set ?=?,? where recno=?", Identificador(coluna), valores[i], MomentoDaAlteracao,
                  partes[i]["recno"].Inteiro()});
    }
}

void GravaTaxa(const TLinha& taxa, QString tipo, TMoeda valor) {
    // Somebody decided that it is not to be paid.
    if (Tipo(taxa) == NaoPagar) tipo = taxa["tipo"].Texto();
    if (taxa["tipo"] == tipo && ValorEfetivo(taxa) == valor) return;
    // It was paid with a difference, whose rows rest on its values.
    if (TemDiferenca(taxa["id_titulo"].Inteiro())) return;
    GravaSql({"update recpag set tipo=?,valorprevisto=?,valorreal=if(valorreal>0,?,valorreal),? where recno=?", tipo,
              valor, valor, MomentoDaAlteracao, taxa["recno"].Inteiro()});
}

/// Its own payment may have been taken back.
TTipoTitulo TipoDaTaxa(const TLinha& taxa) {
    return taxa["valorreal"].Moeda() > 0 ? Pago : Pagar;
}

/// What the operator of its card keeps of a title that stayed whole, such as a down payment.
TMoeda TaxaDoInteiro(const TLinha& titulo) {
    return TaxaRetidaDe(titulo["valorprevisto"].Moeda(), titulo["formapagamento"].Texto(), titulo["empresa"].Texto());
}

void AcompanhaTaxaDoInteiro(const TLinha& antes, const TLinha& depois, const std::vector<TLinha>& partes) {
    const TMoeda valia = antes["valorprevisto"].Moeda(), vale = depois["valorprevisto"].Moeda();
    // The client of a title in custody paid as before.
    const bool outraForma =
        !Iguais(antes["formapagamento"].Texto(), depois["formapagamento"].Texto()) &&
        !EmCustodia(depois["id_titulo"].Inteiro(), depois["datapagamento"].Data(), depois["valorreal"].Moeda());
    const bool perdido = Tipo(depois) == Perdido;
    if (valia <= 0 || (vale == valia && !outraForma && perdido == (Tipo(antes) == Perdido))) return;
    for (const TLinha& parte : partes) {
        // An excess that was paid back is of another kind.
        const bool total = parte["clienteconta"].Texto() == ContaInexistente;
        if (Parentesco(parte) != TParentesco::Taxa || (!total && parte["tipolancamento"] != Lancamento::Distribuido))
            continue;
        const TMoeda valor = ValorEfetivo(parte), proporcional = valor.Proporcao(vale, valia, 2);
        if (total || FamiliaDoTipo(Tipo(parte)) == TFamiliaTitulo::Receber) {
            GravaTaxa(parte, parte["tipo"].Texto(), proporcional);
            continue;
        }
        const TMoeda nova = TaxaDoInteiro(depois);
        const bool retem = !perdido && (nova > 0 || (!outraForma && Tipo(parte) != Nenhum));
        const bool daForma = nova > 0 && (outraForma || IguaisEmCentavos(valor, TaxaDoInteiro(antes)));
        GravaTaxa(parte, CodigoDoTipo(retem ? TipoDaTaxa(parte) : Nenhum), daForma ? nova : proporcional);
    }
}

/// A card's fee is a share of what the client pays. The operator keeps none of a payment that it refused, or that was
/// made otherwise.
void AcompanhaTaxa(const TLinha& antes, const TLinha& depois, const std::vector<TLinha>& partes) {
    const TMoeda pagava = antes["valorcomtaxa"].Moeda(), paga = depois["valorcomtaxa"].Moeda();
    if (pagava <= 0) return AcompanhaTaxaDoInteiro(antes, depois, partes);
    const TMoeda retinha = pagava - antes["valorprevisto"].Moeda(), retem = paga - depois["valorprevisto"].Moeda();
    for (const TLinha& parte : partes) {
        if (Parentesco(parte) != TParentesco::Taxa) continue;
        TMoeda valor = ValorEfetivo(parte);
        if (paga > 0 && retem > 0 && IguaisEmCentavos(valor, retinha))
            valor = retem;
        else if (paga > 0 && paga != pagava)
            valor = valor.Proporcao(paga, pagava, 2);
        const bool daFirma = FamiliaDoTipo(Tipo(parte)) != TFamiliaTitulo::Receber;
        const TTipoTitulo devida = Tipo(depois) == Perdido || paga <= 0 ? Nenhum : TipoDaTaxa(parte);
        GravaTaxa(parte, daFirma ? CodigoDoTipo(devida) : parte["tipo"].Texto(), valor);
    }
}

/// The names, dates and accounts that these rows have in common with their title.
void AcompanhaDados(const TLinha& antes, const TLinha& depois, const std::vector<TLinha>& partes) {
    std::vector<qint64> doRateio, devidas, asOutras;
    bool entreEmpresas = false;
    for (const TLinha& parte : partes) {
        const bool ehRateio = Parentesco(parte) == TParentesco::Rateio;
        // A card's fee, or an excess paid back, whose own payment was taken back.
        const bool devida = parte["valorreal"].Moeda() <= 0 && parte["datapagamento"].Data().Vazia();
        (ehRateio ? doRateio : devida ? devidas : asOutras).push_back(parte["recno"].Inteiro());
        entreEmpresas |= ehRateio && !Iguais(parte["empresa"].Texto(), antes["empresa"].Texto());
    }

    TTrocas comuns(antes, depois);
    for (const char* coluna : {"cliente", "formapagamento", "datavencimento"}) comuns.Segue(coluna);
    comuns.Segue("datapagamento", "datavencimento");
    TTrocas dasPartes = comuns;
    for (const char* coluna : {"formapagamento", "clienteconta"}) dasPartes.Iguala(coluna);
    if (!entreEmpresas) dasPartes.Iguala("empresa");
    dasPartes.Grava(doRateio);
    for (const char* coluna :
         {"empresa", "documento", "datadocumento", "custoprincipal", "custosecundario", "clienteconta"})
        comuns.Segue(coluna);
    comuns.Troca("documento", DocumentoDaDiferenca(antes["documento"].Texto()),
                 DocumentoDaDiferenca(depois["documento"].Texto()));
    comuns.Grava(devidas);
    for (const char* coluna : {"datapagamento", "conciliado"}) comuns.Segue(coluna);
    comuns.Grava(asOutras);
}

/// A row that was written with the title's change, such as its difference, has the new data already.
void AcompanhaPartes(const TLinha& antes, const TLinha& depois, const std::vector<TLinha>& partesAntes,
                     const std::vector<TLinha>& partes) {
    std::vector<TLinha> seguem, rateio;
    for (const TLinha& parte : partes) {
        const auto mesma = [&](const TLinha& outra) { return outra["recno"] == parte["recno"]; };
        if (std::ranges::none_of(partesAntes, mesma)) continue;
        seguem.push_back(parte);
        if (Parentesco(parte) == TParentesco::Rateio) rateio.push_back(parte);
    }
    AcompanhaDados(antes, depois, seguem);
    AcompanhaTaxa(antes, depois, partes);
    RepartePartes(rateio, "valorreal", ValorSemDiferenca(antes, partesAntes), ValorSemDiferenca(depois, partes));
    RepartePartes(rateio, "valorprevisto", antes["valorprevisto"].Moeda(), depois["valorprevisto"].Moeda());
}

/// The sources of a split are what the income statement counts, so they add up to the parts that are still owed or were
/// paid. One that nothing is left of gets the type that no list shows, and its value waits for the part to be
/// recovered. Their time stamps stay, since they tell what was written in the split itself.
void AcompanhaDistribuicao(const QString& numero) {
    const TSql asOrigens{"documentoauxiliar like ?", ComecaCom(numero + "{")};
    if (Existe("hstconta", TSql(asOrigens).Ou({"documentoauxiliar=?", numero}))) return;
    const TResultado partes = LeSql({"select * from recpag where documentoauxiliar=?", numero});
    TPartes diferencas = PartesDe(partes.Inteiros(partes.IndiceDe("id_titulo")));
    TMoeda resta;
    TTipoTitulo quitado = Nenhum;
    for (const TLinha& parte : partes) {
        if (Tipo(parte) == Perdido || Tipo(parte) == NaoPagar) continue;
        resta += ValorSemDiferenca(parte, diferencas[parte["id_titulo"].Inteiro()]);
        quitado = TipoQuitado(Tipo(parte));
    }

    std::vector<TLinha> abertas, pagas;
    std::vector<TMoeda> dasAbertas, dasPagas;
    for (const TLinha& origem : LeSql({"select *,coalesce(?,valorreal) pagoantes from recpag where ? order by recno",
                                       AntesDaDistribuicao("valor"), asOrigens})) {
        const bool paga = origem["documentoauxiliar"].Texto().endsWith('$');
        (paga ? pagas : abertas).push_back(origem);
        (paga ? dasPagas : dasAbertas).push_back(origem[paga ? "pagoantes" : "valorprevisto"].Moeda());
    }
    const TMoeda jaPago = Soma(dasPagas), aberto = Soma(dasAbertas);
    if (IguaisEmCentavos(resta, jaPago + aberto)) resta = jaPago + aberto;
    // What had been paid before the split is the last to go.
    const TMoeda dosPagos = aberto > 0 ? std::min(jaPago, resta) : resta;
    Reparte(dasPagas, jaPago, dosPagos);
    Reparte(dasAbertas, aberto, resta - dosPagos);

    const auto grava = [&](const std::vector<TLinha>& origens, const std::vector<TMoeda>& valores) {
        for (std::size_t i = 0; i < origens.size(); ++i) {
            const bool volta = valores[i] > 0 && Tipo(origens[i]) == Nenhum;
            const QString tipo = valores[i] <= 0 ? CodigoDoTipo(Nenhum)
                                 : volta         ? CodigoDoTipo(quitado)
                                                 : origens[i]["tipo"].Texto();
            const TMoeda valor = valores[i] > 0 ? valores[i] : origens[i]["valorreal"].Moeda();
            if (origens[i]["tipo"] == tipo && origens[i]["valorreal"].Moeda() == valor) continue;
            GravaSql(
                {"update recpag set tipo=?,valorreal=? where recno=?", tipo, valor, origens[i]["recno"].Inteiro()});
        }
    };
    grava(abertas, dasAbertas);
    grava(pagas, dasPagas);
}

QStringList DistribuicoesDe(const std::vector<qint64>& identidades) {
    return LeSql({"select distinct documentoauxiliar from recpag where id_titulo in (?) and documentoauxiliar like "
                  "'DT%' and documentoauxiliar not like '%{%'",
                  identidades})
        .Textos();
}

/// The titles that those rows go with. Another installation takes both when the title was written last here.
std::vector<qint64> TitulosDasPartes(const std::vector<qint64>& identidades) {
    return LeSql({"select distinct id_origem from recpag where id_titulo in (?) and ?", identidades, VaoJunto})
        .Inteiros();
}

/// Money to be given back stays in the accounts when its title is archived.
void Carimba(const std::vector<qint64>& identidades, const TSql& momento) {
    if (identidades.empty()) return;
    for (const QString& tabela : Tabelas)
        GravaSql({"update ? set ? where id_titulo in (?)", Identificador(tabela), momento, identidades});
}

qint64 Apaga(const std::vector<qint64>& identidades, const TSql& quais) {
    qint64 apagados = 0;
    for (const auto lote : EmLotes(std::span(identidades), PorBusca)) {
        const TSql suas{"id_origem in (?) and ?", lote, quais};
        for (const QString& tabela : Tabelas) {
            const auto partes = LeSql({"select id_titulo from ? where ?", Identificador(tabela), suas}).Inteiros();
            if (partes.empty()) continue;
            apagados += GravaSql({"delete from ? where ?", Identificador(tabela), suas});
            // A discount may have been apportioned in its turn.
            apagados += Apaga(partes, VaoJunto);
        }
    }
    return apagados;
}

}  // namespace

QString DocumentoDaDiferenca(const QString& documento) {
    constexpr int TamanhoSemSufixo = 18;
    return documento.left(TamanhoSemSufixo).trimmed() + "-D";
}

TSql Repetido(const QString& tabela, const TSql& condicao) {
    const TSql pais{"? where (?) and tipolancamento=?", Identificador(tabela), condicao, Lancamento::Distribuidor};
    return {
        "coalesce(case when vinculo in ('R','D') then id_origem in (select id_titulo from ?) when vinculo='T' then "
        "clienteconta=? when tipolancamento=? and documentoauxiliar like 'DT%' then ? in (select documentoauxiliar "
        "from ? and documentoauxiliar like 'DT%') end,0)",
        pais,
        ContaInexistente,
        Lancamento::Distribuido,
        NumeroDoGrupo,
        pais};
}

bool TemDiferenca(qint64 identidade) {
    const TSql daDiferenca{"id_origem=? and vinculo in ('D','S')", identidade};
    return Existe("recpag", daDiferenca) || Existe("hstconta", daDiferenca) || Existe("hstcobra", daDiferenca);
}

bool DivididoPorDiferenca(qint64 identidade) {
    return Existe("recpag", {"id_origem=? and vinculo='D'", identidade});
}

TAcompanhamento::TAcompanhamento(const TTransacaoDeTitulos& transacao, const std::vector<qint64>& identidades)
    : distribuicoes_(DistribuicoesDe(identidades)), titulosDasPartes_(TitulosDasPartes(identidades)) {
    const TPartes partes = PartesDe(identidades);
    if (partes.empty()) return;
    for (const auto& [identidade, titulo] : TitulosPorIdentidade(identidades)) {
        if (const auto suas = partes.find(identidade); suas != partes.end())
            familias_.push_back({identidade, titulo, suas->second});
    }
    std::vector<qint64> divididas;
    for (const auto& [identidade, suas] : partes) {
        for (const TLinha& parte : suas) {
            if (parte["tipolancamento"] == Lancamento::Distribuidor) divididas.push_back(parte["id_titulo"].Inteiro());
        }
    }
    if (!divididas.empty()) dasPartes_ = std::make_unique<TAcompanhamento>(transacao, divididas);
}

bool TAcompanhamento::Conclui(const TSql& momento) const {
    Carimba(titulosDasPartes_, momento);
    if (familias_.empty() && distribuicoes_.isEmpty()) return false;
    std::vector<qint64> identidades;
    for (const TFamilia& familia : familias_) identidades.push_back(familia.Identidade);
    const std::map<qint64, TLinha> titulos = TitulosPorIdentidade(identidades);
    // Read again, since the write may have posted the difference, or replaced the shares.
    TPartes partes = PartesDe(identidades);

    for (const auto& [identidade, antes, partesAntes] : familias_) {
        if (const auto achado = titulos.find(identidade); achado != titulos.end())
            AcompanhaPartes(antes, achado->second, partesAntes, partes[identidade]);
    }
    if (dasPartes_) dasPartes_->Conclui(momento);
    for (const QString& numero : distribuicoes_) AcompanhaDistribuicao(numero);
    return true;
}

qint64 ExcluiFamilia(const TTransacaoDeTitulos& transacao, const std::vector<qint64>& identidades) {
    ExigeVisiveis("recpag", {"id_titulo in (?)", identidades});
    const QStringList distribuicoes = DistribuicoesDe(identidades);
    AnotaExclusao(transacao, identidades);
    Carimba(TitulosDasPartes(identidades), MomentoDaAlteracao);
    qint64 excluidos = Apaga(identidades, VaoJunto);
    excluidos += GravaSql({"delete from recpag where id_titulo in (?)", identidades});
    for (const QString& numero : distribuicoes) {
        if (Existe("recpag", {"documentoauxiliar=?", numero}) || Existe("hstconta", {"documentoauxiliar=?", numero})) {
            AcompanhaDistribuicao(numero);
            continue;
        }
        const auto origens =
            LeSql({"select id_titulo from recpag where documentoauxiliar like ?", ComecaCom(numero + "{")}).Inteiros();
        if (!origens.empty()) excluidos += ExcluiFamilia(transacao, origens);
    }
    return excluidos;
}

TSql ComoAntesDaDivisao(TTipoTitulo familia, bool paga) {
    // Without its link, a service order would be issued for it again.
    const TSql campos{"tipolancamento=?,conciliado='NÃO',documentoauxiliar=nullif(?,''),tipo=?", Lancamento::Normal,
                      AntesDaDistribuicao("numero"), CodigoDoTipo(paga ? TipoQuitado(familia) : TipoAberto(familia))};
    // It may have lost some of what had been paid, when what it was split into was given up or deleted.
    return paga ? campos + TSql{",valorreal=coalesce(?,valorreal)", AntesDaDistribuicao("valor")}
                : campos + ",datapagamento=null,valorreal=null,situacao=" + SituacaoDevolvida;
}

void DevolveOrigens(const TTransacaoDeTitulos&, const std::vector<qint64>& identidades) {
    std::map<std::pair<TTipoTitulo, bool>, std::vector<qint64>> iguais;
    // One that nothing is left of has no type.
    for (const TLinha& origem :
         LeSql({"select id_titulo,documentoauxiliar like '%$',coalesce(nullif(tipo,'0'),(select min(p.tipo) from "
                "recpag p where p.documentoauxiliar=substring_index(o.documentoauxiliar,'{',1))) from recpag o where "
                "id_titulo in (?)",
                identidades})) {
        const TFamiliaTitulo familia = FamiliaDoTipo(TipoDoCodigo(origem[2].Texto()));
        const TTipoTitulo tipo = familia == TFamiliaTitulo::Receber    ? Receber
                                 : familia == TFamiliaTitulo::Comissao ? ComissaoPagar
                                                                       : Pagar;
        iguais[{tipo, origem[1].Inteiro() != 0}].push_back(origem[0].Inteiro());
    }
    for (const auto& [estado, titulos] : iguais) {
        GravaSql({"update recpag set ?,? where id_titulo in (?)", ComoAntesDaDivisao(estado.first, estado.second),
                  MomentoDaAlteracao, titulos});
    }
}

bool PartesValemOPrevisto(qint64 identidade) {
    const TSql suas{"id_origem=? and vinculo='R'", identidade};
    if (!Existe("recpag", suas)) return false;
    GravaSql({"update recpag set valorreal=valorprevisto,? where ?", MomentoDaAlteracao, suas});
    return true;
}

qint64 ApagaPartes(qint64 identidade) {
    return Apaga({identidade}, "vinculo='R'");
}

qint64 ApagaDependentes(qint64 identidade) {
    return Apaga({identidade}, VaoJunto);
}

TSql ComFamilia(const QString& tabela, const TSql& condicao) {
    const TSql daTabela = Identificador(tabela);
    const TSql inteiro{
        "if(documentoauxiliar like 'DT%',? not in (select ? from ? where documentoauxiliar like 'DT%' and not "
        "coalesce((?),0)),(?))",
        NumeroDoGrupo,
        NumeroDoGrupo,
        daTabela,
        condicao,
        condicao};
    // Money of its own that is owed again, such as an excess still to be paid back, is asked for itself.
    const TSql segue{"vinculo in ('R','D') or (vinculo='T' and tipo in ('3','4','6'))"};
    // A discount, or an excess paid back, may have been apportioned in its turn, but never a share.
    constexpr int Geracoes = 2;
    TSql vai = inteiro;
    for (int i = 0; i < Geracoes; ++i) {
        vai = {"if((?) and id_origem in (select id_titulo from ?),id_origem in (select id_titulo from ? where ?),?)",
               segue,
               daTabela,
               daTabela,
               vai,
               inteiro};
    }
    return vai;
}

}  // namespace torvic
