#include "finance/distribuicao/paineis.h"

#include "common/chaves/direitos.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/titulos/marcacao.h"

namespace torvic {

TPainelDistribuicao::TPainelDistribuicao(TMesaDeContas& mesa)
    : TPainelDePartes(mesa, {.Titulo = " Distribuir Valores Financeiros",
                             .Nome = "PnDistribuir",
                             .Abandono = " deseja abandonar a distribuição de valores ?",
                             .ComPagamento = true,
                             .Comando = TComando::Distribuir,
                             .Dica = "Distribuir valores (Alt + U)",
                             .Desfazivel = EhOrigemDeDistribuicao,
                             .TemDireitoDeDesfazer = [] { return TemDireito("cprdesfazerdistribuir"); },
                             .DicaDeDesfazer = "Desfazer distribuir valores (Alt + U)",
                             .PerguntaDeDesfazer = ", Deseja desfazer distribuição ?",
                             .Desfaz = DesfazDistribuicao}) {}

void TPainelDistribuicao::Inicia() {
    mesa_.GravaEFicaNoTitulo();
    origens_ = TitulosMarcados();
    if (origens_.empty() || mesa_.RecPag().Vazio()) {
        RecusaSeHouver("selecione os eventos a serem distribuidos com duplo click !!!");
    }
    std::vector<TTitulo> envolvidos = origens_;
    envolvidos.insert(envolvidos.begin(), mesa_.TituloAtual());
    RecusaSeHouver(ImpedimentoDaDistribuicao(envolvidos));
    Abre(envolvidos.front(), ValorADistribuir(origens_));
}

QString TPainelDistribuicao::Executa() {
    return "Todos os Valores Foram Distribuidos. Número " + DistribuiValores(origens_, Modelo(), Partes());
}

TPainelRateio::TPainelRateio(TMesaDeContas& mesa)
    : TPainelDePartes(mesa, {.Titulo = " Ratiar por Centro de Resultado",
                             .Nome = "PnRateio",
                             .Abandono = " deseja abandonar o rateio ?",
                             .ComPagamento = false,
                             .Comando = TComando::Rateio,
                             .Dica = "Rateio",
                             .Desfazivel = EhPaiDeRateio,
                             .TemDireitoDeDesfazer = [] { return TemDireito("cprdesfazerrateio"); },
                             .DicaDeDesfazer = "Desfazer Rateio",
                             .PerguntaDeDesfazer = ", Deseja desfazer rateio ?",
                             .Desfaz = DesfazRateio}) {}

void TPainelRateio::Inicia() {
    mesa_.GravaEFicaNoTitulo();
    const TTitulo pai = mesa_.TituloAtual();
    RecusaSeHouver(ImpedimentoDoRateio(pai));
    Abre(pai, ValorADistribuir({&pai, 1}));
}

QString TPainelRateio::Executa() {
    return "Todos os valores foram ratiados. Número " + RateiaTitulo(Modelo(), Partes());
}

}  // namespace torvic
