#include "finance/contas/lista_titulos.h"

#include "common/chaves/interruptores.h"
#include "common/sessao/alcance.h"
#include "common/titulos/familia.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "db/acesso/datasets.h"
#include "db/acesso/pesquisa.h"
#include "finance/contas/visao.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr int MaximoDosPrimeiros = 50;

}  // namespace

bool TListaTitulos::Filtra(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo) {
    composto_ = CompoeFiltro(filtro, alvo, Variaveis.DataHoje);
    filtro_ = filtro;
    alvo_ = alvo;
    gravados_.clear();
    aMao_ = 0;
    Totaliza();
    agrupada_ = false;
    Abre(Selecao());
    return VaiAoDigitado();
}

/// Another title may have that within a longer name or number, and stand above it: a payment would be entered there.
bool TListaTitulos::VaiAoDigitado() {
    const QString cliente = filtro_.Cliente.trimmed();
    const auto dele = [&](const TRegistro& titulo) {
        return ChaveDoNome(titulo["cliente"].Texto()) == ChaveDoNome(cliente);
    };
    const auto qualquer = [](const TRegistro&) { return true; };
    // A date, or the type alone, tells of no title but the only one.
    bool certo = cliente.isEmpty()       ? dados_.Total() == 1
                 : dados_.Localiza(dele) ? SaoDeUmSo(dele)
                                         : !Existe("recpag", "cliente", cliente) && SaoDeUmSo(qualquer);
    const std::pair<const char*, const QString&> numeros[] = {
        {"documento", filtro_.Documento}, {"numerodocumento", filtro_.Cheque}, {"nf", filtro_.NotaFiscal}};
    for (const auto& [campo, numero] : numeros) {
        if (!numero.trimmed().isEmpty()) certo = VaiAoNumero(campo, numero.trimmed());
    }
    return certo;
}

bool TListaTitulos::VaiAoNumero(const QString& campo, const QString& numero) {
    // 12 is that of DC-00000012/a0, and not of NF120. Two suppliers may have a 12. Of one client's instalments, the
    // first is the one to be paid, in any order of the list.
    for (const char* modelo : {"^%1$", "(^|\\D)0*%1($|\\D)"}) {
        const QRegularExpression inteiro(QString(modelo).arg(QRegularExpression::escape(numero)),
                                         QRegularExpression::CaseInsensitiveOption);
        const auto tem = [&](const TRegistro& titulo) { return titulo[campo].Texto().contains(inteiro); };
        if (!dados_.Localiza(tem)) continue;
        TRegistro primeiro = dados_.Atual();
        for (const TRegistro& titulo : dados_) {
            if (tem(titulo) && titulo["datavencimento"].Data() < primeiro["datavencimento"].Data()) primeiro = titulo;
        }
        dados_.VaiPara(primeiro.Linha());
        return SaoDeUmSo(tem);
    }
    return false;
}

bool TListaTitulos::SaoDeUmSo(const std::function<bool(const TRegistro&)>& criterio) const {
    std::vector<TTitulo> titulos;
    for (const TRegistro& linha : dados_) {
        if (!criterio(linha)) continue;
        const QString empresa = linha["empresa"].Texto(), cliente = linha["cliente"].Texto();
        if (!titulos.empty() && !Iguais(cliente, titulos.front().Cliente)) return false;
        // One of each company tells. Whoever buys at the counter has very many.
        if (std::ranges::count(titulos, empresa, &TTitulo::Empresa) == 0)
            titulos.push_back({.Tipo = alvo_.Tipo, .Empresa = empresa, .Cliente = cliente});
    }
    return TPartesDosTitulos(titulos).SaoUmaSo();
}

void TListaTitulos::DefineEmpresas(const QStringList& empresas) {
    filtro_.Empresas = empresas;
    composto_ = CompoeFiltro(filtro_, alvo_, Variaveis.DataHoje);
}

void TListaTitulos::Abre(const TSelecao& selecao) {
    LeSql(dados_, selecao);
}

void TListaTitulos::Recarrega(bool naMesmaOrdem) {
    dados_.ConcluiEdicao();
    Totaliza();
    agrupada_ &= naMesmaOrdem;
    // What is done next is for that title, also once a window, a colleague or the bank has settled it.
    aMao_ = dados_.Recno();
    dados_.Aberto() ? dados_.Recarrega(ComGravados()) : Abre(Selecao());
}

void TListaTitulos::Agrupa() {
    dados_.ConcluiEdicao();
    ColunaOrdem = "datavencimento";
    // With nothing marked it is a constant, which alone would name a column by its place.
    ordemAgrupada_ = {"? is true desc,datavencimento,recno", MarcadosAqui()};
    Totaliza();
    agrupada_ = true;
    Abre(ComGravados());
}

void TListaTitulos::Completa() {
    filtro_.Primeiros50 = false;
    Recarrega();
}

qint64 TListaTitulos::NaoCarregados() const {
    if (!SoOsPrimeiros()) return 0;
    const std::vector<qint64> fora = ForaDoFiltro();
    const qint64 doFiltro =
        std::ranges::count_if(dados_.Recnos(), [&](qint64 recno) { return !std::ranges::binary_search(fora, recno); });
    return std::max<qint64>(totalEventos_ - doFiltro, 0);
}

std::vector<qint64> TListaTitulos::Mantidos() const {
    std::vector<qint64> mantidos = gravados_;
    mantidos.push_back(aMao_);
    return mantidos;
}

std::vector<qint64> TListaTitulos::ForaDoFiltro() const {
    return LeSql({"select recno from ? where recno in (?) and not coalesce((?),0) order by recno",
                  Identificador(alvo_.Tabela()), Mantidos(), Condicao()})
        .Inteiros();
}

std::vector<qint64> TListaTitulos::DaListaInteira() const {
    // The filter's names and dates only find titles, and one just entered or put off is meant too. Its lists say which
    // ones the bank gets: not that of whoever will now pay otherwise. One whose form or account was left blank, of
    // which they say nothing, is meant too, and the command tells what it lacks.
    const TFiltroContas listas{.Empresas = filtro_.Empresas,
                               .Formas = filtro_.Formas,
                               .Contas = filtro_.Contas,
                               .Especiais = filtro_.Especiais,
                               .Conta = filtro_.Conta,
                               .ChequeBranco = filtro_.ChequeBranco};
    const TSql escolhidos{"coalesce((?),1)", CompoeFiltro(listas, alvo_, Variaveis.DataHoje).Condicao};
    return LeSql({"select recno from ? where recno in (?) and ? order by recno", Identificador(alvo_.Tabela()),
                  dados_.Recnos(), TSql(escolhidos).E(Visiveis(alvo_.Tabela()))})
        .Inteiros();
}

TSql TListaTitulos::Condicao() const {
    return TSql(composto_.Condicao).E(Visiveis(alvo_.Tabela()));
}

TSql TListaTitulos::ColunaDoValor() const {
    return Identificador(EhQuitado(alvo_.Tipo) ? "valorreal" : "valorprevisto");
}

TListaTitulos::TTotais TListaTitulos::Soma(const TSql& condicao) const {
    const TLinha totais = LeSql({"select count(*),sum(?),max(tipolancamento=?),max(tipolancamento=? or ?) from ? where "
                                 "(?) and ?",
                                 ColunaDoValor(), Lancamento::Distribuidor, Lancamento::Distribuido, VaoJunto,
                                 Identificador(alvo_.Tabela()), Condicao(), condicao})
                              .Primeira();
    return {totais[0].Inteiro(), totais[1].Moeda(), totais[2].Inteiro() != 0, totais[3].Inteiro() != 0};
}

void TListaTitulos::Totaliza() {
    const TTotais todos = Soma("true");
    totalEventos_ = todos.Eventos;
    somaEventos_ = todos.Soma;
    if (todos.ComDistribuidor && todos.ComDistribuido) somaEventos_ -= Soma(Repetido(alvo_.Tabela(), Condicao())).Soma;
}

void TListaTitulos::AntesDeMudar(qint64 recno) {
    anterior_ = recno == 0 ? TTotais() : Soma({"recno=?", recno});
}

void TListaTitulos::DepoisDeMudar(qint64 recno) {
    const TTotais atual = Soma({"recno=?", recno});
    // Whether a share counts depends on the other titles of the list.
    for (const TTotais& titulo : {anterior_, atual}) {
        if (titulo.ComDistribuidor || titulo.ComDistribuido) return Totaliza();
    }
    totalEventos_ += atual.Eventos - anterior_.Eventos;
    somaEventos_ += atual.Soma - anterior_.Soma;
}

QString TListaTitulos::ColunaEmUso() const {
    if (!ColunaOrdem.isEmpty()) return ColunaOrdem;
    return alvo_.Tipo != TipoQuitado(alvo_.Tipo) && alvo_.Tipo != TTipoTitulo::Perdido ? "datavencimento"
                                                                                       : "datadocumento";
}

TSelecao TListaTitulos::Selecao() const {
    const TSql sentido = filtro_.Decrescente ? TSql("desc") : TSql("asc");
    const QString tabela = alvo_.Tabela();
    return {.Tabela = tabela,
            .Condicao = Condicao(),
            .Ordem = agrupada_ ? ordemAgrupada_
                               : TSql{"? ?,? ?", Identificador(tabela + "." + ColunaEmUso()), sentido,
                                      Identificador(tabela + ".recno"), sentido},
            .Limite = SoOsPrimeiros() ? MaximoDosPrimeiros : 0};
}

TSelecao TListaTitulos::ComGravados() const {
    TSelecao selecao = Selecao();
    std::vector<qint64> mantidos;
    if (selecao.Limite == 0) {
        mantidos = ForaDoFiltro();
    } else {
        // They take nobody's place among the first ones, and one that was put off may no longer be among these.
        TSelecao primeiros = selecao;
        primeiros.Colunas = "recno";
        selecao.Condicao = {"recno in (?)", LeSql(primeiros.Sql()).Inteiros()};
        selecao.Limite = 0;
        mantidos = Mantidos();
    }
    // Without any, the filter alone finds its titles faster.
    if (!mantidos.empty()) {
        const QStringList tipos = ConfigLocal("financeirorefreshautomatico")
                                      ? CodigosDoTipo(alvo_.Tipo)
                                      : CodigosDaFamilia(FamiliaDoTipo(alvo_.Tipo));
        const TSql quais = TSql{"tipo in (?)", tipos}.E(Visiveis(alvo_.Tabela()));
        selecao.Condicao.Ou(TSql{"recno in (?)", mantidos}.E(quais));
    }
    return selecao;
}

QString TListaTitulos::TituloFormulario() const {
    QString titulo = QString(alvo_.Historico ? "Histórico de " : "") + VisaoDoTipo(alvo_.Tipo).TituloListagem + " => ";
    titulo += totalEventos_ == 0 ? " Nenhum Evento" : QString::number(totalEventos_) + " Eventos";
    if (totalEventos_ > 0) titulo += " ( " + EmMoeda(somaEventos_) + " )";
    return NaoCarregados() > 0 ? titulo + "(Exibido 50 registros use filtro)" : titulo;
}

}  // namespace torvic
