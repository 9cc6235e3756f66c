/*
 * Turns a finished statement into what leaves the form: its description, the data of a chart, a
 * print request and the request that opens the titles behind a cell. The functions keep no state
 * and read the statement without changing it. TitulosDaCelula is the one that talks to the user:
 * it settles whether open or settled titles are meant, checks the right for that choice, and then
 * sets the profile and the dates.
 */
#include "finance/dre/saidas.h"

#include "base/mes.h"
#include "common/chaves/direitos.h"
#include "core/conversao/datas.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "platform/texto.h"
#include "reports/empresa.h"

namespace torvic {
namespace {

// True for the list of open titles, false for the settled ones. The tests ask whether an amount is
// present, not whether it is zero. The user is asked only when both kinds are there, and a yes
// means the settled ones.
bool MostraOsAbertos(const TComposicaoDre& valor, bool mesFuturo) {
    // With nothing settled or archived, a cell without open titles goes by its month: on
    // 15/05/2024 an empty cell of June opens the open list, an empty one of March the settled
    // list.
    if (!valor.Quitados && !valor.Arquivados) return valor.EmAberto || mesFuturo;
    if (!valor.EmAberto) return false;
    return !ConfirmaOuVolta(", este valor soma " + EmMoeda(valor.Quitados.value_or(0) + valor.Arquivados.value_or(0)) +
                            " já quitados e " + EmMoeda(*valor.EmAberto) +
                            " em aberto.\nQuer ver os quitados ? Com Não, abrem-se os em aberto.");
}

}  // namespace

QString DescricaoDoDre(const TPedidoDre& pedido) {
    const auto lado = [](const QString& nome, const QStringList& empresas) {
        // A side without companies gives an empty text, which leaves no stray separator in the
        // description.
        return empresas.isEmpty() ? QString() : "empresas " + nome + "(" + empresas.join(',') + ")";
    };
    return JuntaPreenchidos({"período de " + Texto(pedido.Inicio) + " até " + Texto(pedido.Fim),
                             lado("despesa", pedido.EmpresasDespesa), lado("receita", pedido.EmpresasReceita)},
                            " | ");
}

TDadosGrafico GerarGraficoDre(const TDemonstrativo& dre, const TLinhaDre& linha) {
    const int meses = static_cast<int>(dre.Meses.size());
    // The total is divided by all the months, also those without a value: 300 in the first of
    // three months gives an average of 100. No months would mean a division by zero.
    const TMoeda media = meses == 0 ? TMoeda() : linha.Total() / meses;
    TSerieGrafico valores{"Total Geral = " + Formatada(linha.Total())};
    for (const auto& valor : linha.Valores) valores.Valores.push_back(TValor(valor.value_or(0)).Real());
    QStringList rotulos;
    for (const TData mes : dre.Meses) rotulos << NomeMes(mes).left(3) + '/' + QString::number(mes.Ano());
    // The second series repeats the average once for each month, so that it draws as a level line
    // as long as the first.
    return {.Tipo = TTipoGrafico::Linhas,
            .Titulo = "Progressão de " + linha.Rotulo.trimmed() + "\nperíodo de:" + Texto(dre.Pedido.Inicio) + " até " +
                      Texto(dre.Pedido.Fim) + "\nmédia mensal = " + Formatada(media),
            .Rotulos = rotulos,
            .Series = {valores, {"Média = " + Formatada(media), std::vector(meses, TValor(media).Real()), true}}};
}

TPedidoFast ImpressaoDoDre(const TDemonstrativo& dre, QWidget* foco) {
    constexpr int MaximoDeMeses = 12;
    // The column names below are fixed at twelve months, so a longer period has nowhere to go.
    Exige(std::ssize(dre.Meses) <= MaximoDeMeses,
          "Para a geração de impressão, a quantidade máxima de colunas deve ser menor ou igual a 12 !!!", foco);
    QStringList colunas{"indice"};
    for (int i = 1; i <= MaximoDeMeses; ++i) colunas << "ref" + QString::number(i);
    colunas << "total";

    // The total follows the last month, whichever column that is.
    TDadosMemoria::TLinha titulos{"Ano/Mês"};
    for (const TData mes : dre.Meses) titulos.emplace_back(MesAno(mes));
    // With three months, the label and the months take `indice` to `ref3` and the total lands in
    // `ref4`. With twelve it lands in `total`. The headings and the figures are laid out alike, so
    // they stay in line.
    titulos.emplace_back("Total");
    const auto linhas = DadosEmMemoria(colunas);
    for (const TLinhaDre& linha : dre.Linhas) {
        TDadosMemoria::TLinha celulas{linha.Rotulo.trimmed()};
        // A month without a value prints as zero, whereas the grid leaves it unset.
        for (const auto& valor : linha.Valores) celulas.push_back(TDado(valor.value_or(0)).Formatado(MascaraMoeda));
        celulas.push_back(TDado(linha.Total()).Formatado(MascaraMoeda));
        linhas->Adiciona(std::move(celulas));
    }
    const TDadosEmpresa empresa = TimbreDasEmpresas(dre.Pedido.EmpresasReceita + dre.Pedido.EmpresasDespesa);
    return {.Modelo = "dre11102017.fr3",
            .TituloPrincipal = empresa.Nome,
            .TituloSecundario = DescricaoDoDre(dre.Pedido),
            .TituloTerciario = TituloDoDre,
            .Logo = empresa.Logo,
            .Nome = TituloDoDre,
            .Dados = {DadosEmMemoria(colunas, {titulos}), linhas},
            .ControleFoco = foco};
}

TAberturaDocumento TitulosDaCelula(const TDemonstrativo& dre, const TLinhaDre& linha, TData mes) {
    struct TAcesso {
        TPerfilContas Perfil;
        const char* Direito;
        const char* Nome;
    };
    // Indexed by two truth values: first expense or receipt, then settled or open. An open receipt
    // is Acessos[1][1]. The order of the entries must follow that.
    constexpr TAcesso Acessos[2][2] = {
        {{TPerfilContas::Pagas, "CprVerPago", "pago"}, {TPerfilContas::APagar, "CprVerPagar", "a pagar"}},
        {{TPerfilContas::Recebidas, "CprVerRecebido", "recebido"},
         {TPerfilContas::AReceber, "CprVerReceber", "a rebeber"}}};
    const bool receita = linha.Genero == TLinhaDre::TGenero::Receita;
    // A month missing from the composition gives one without amounts, which MostraOsAbertos can
    // handle.
    const TComposicaoDre valor = linha.Composicao.value(mes);
    const bool abertos = MostraOsAbertos(valor, mes > dre.Hoje);
    const TAcesso& acesso = Acessos[receita][abertos];
    // The right depends on the list chosen, so it can be checked only after the question.
    Exige(TemDireito(acesso.Direito), QString(", você não tem direito a ver  financeiro %1 !!!").arg(acesso.Nome));
    if (!abertos && valor.Arquivados) {
        Informa(", " + EmMoeda(*valor.Arquivados) +
                " deste valor estão arquivados. Para vê-los, use o botão Histórico da lista.");
    }
    // In the current month, the figure has what was paid until that day and what falls due from it on.
    const bool corrente = mes == InicioDoMes(dre.Hoje);
    // On 15/05/2024, May's open titles are listed from 15/05 to 31/05, and its settled ones from
    // 01/05 to 15/05, or to the last payment if that is later. Other months run from first to last
    // day. The commission profiles apply when the composition says so for the chosen kind; unset
    // counts as no.
    return {.Tipo = "Financeiro",
            .Documento = linha.Centro,
            .Perfil = !valor.SoComissoes[abertos].value_or(false) ? acesso.Perfil
                      : abertos                                   ? TPerfilContas::ComissoesAPagar
                                                                  : TPerfilContas::ComissoesPagas,
            .DataInicial = corrente && abertos ? dre.Hoje : mes,
            .DataFinal = corrente && !abertos ? std::max(dre.Hoje, valor.UltimoPagamento) : FimDoMes(mes),
            .Empresas = receita ? dre.Pedido.EmpresasReceita : dre.Pedido.EmpresasDespesa};
}

}  // namespace torvic
