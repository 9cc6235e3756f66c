// The commands of the walk. Those of the accounts form go through the form, since what it shows and remembers is part
// of what is being tried; the others are called as rules, as another workstation would run them.

#include <QApplication>

#include "app/passeio/operadora.h"
#include "common/chaves/direitos.h"
#include "core/mensagem.h"
#include "finance/acordos/acordo.h"
#include "finance/baixa/baixa_em_lote.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/distribuicao/partes.h"
#include "finance/lancamentos/clones.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "maintenance/arquivamento/historico.h"
#include "platform/widgets/painel.h"
#include "registry/clientes/regras_cliente.h"
#include "support/financeiro/cobranca.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/tabela.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

bool Marcado(const TTitulo& titulo) {
    return TituloMarcado(titulo.Recno);
}

QString UmaParte(TOperadora& ana, const TLivro& livro) {
    return ana.UmDe(ana.Lado == Pagar ? Fornecedores : livro.Clientes.keys());
}

/// Types into the current title and saves it, unless a field refuses.
bool Salva(TOperadora& ana, std::initializer_list<std::pair<const char*, QString>> campos) {
    for (const auto& [campo, texto] : campos) {
        ana.Anota(QString("%1=%2").arg(campo, texto));
        ana.Form().RecPag()[campo].Digita(texto);
    }
    return ana.Recusado || ana.Aperta(TComando::Gravar);
}

/// What was done at another workstation reaches the list only when she asks.
void TalvezAtualiza(TOperadora& ana) {
    if (ana.UmaEm(3)) return ana.Anota("the list is left as it was");
    ana.Aperta(TComando::Refresh);
}

void FiltraPor(TOperadora& ana, const QString& cliente) {
    ana.Anota("filter cliente=" + cliente);
    ana.Aperta(TComando::Filtro);
    Clica(ana.Form(), "Limpar");
    ControleDe<TEdit>(ana.Form(), "ClienteFilter")->DefineTexto(cliente);
    Clica(ana.Form(), "Filtrar");
}

/// On the list as it is or, failing that, on the whole of that view.
std::optional<TTitulo> Procura(TOperadora& ana, TTipoTitulo visao,
                               const std::function<bool(const TTitulo&)>& criterio) {
    if (ana.Listados(criterio).empty()) {
        ana.MudaPara(visao);
        FiltraPor(ana, {});
    }
    return ana.Escolhe(criterio);
}

bool Lanca(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const TTitulo titulo{.Tipo = ana.Lado, .Cliente = UmaParte(ana, livro), .ValorPrevisto = ana.Quantia()};
    efeito.Poe(titulo);
    ana.MudaPara(ana.Lado);
    return ana.Aperta(TComando::Incluir) && Salva(ana, {{"cliente", titulo.Cliente},
                                                        {"documento", QString("NF%1").arg(ana.Diario.size())},
                                                        {"datavencimento", Texto(HojeDoTeste + ana.Sorteia(60) - 30)},
                                                        {"valorprevisto", Texto(titulo.ValorPrevisto)},
                                                        {"custosecundario", ana.UmaEm(6) ? "RATEADO" : ""},
                                                        {"formapagamento", "BOLETO"},
                                                        {"clienteconta", ana.Memoria.ContaDeBoleto}});
}

bool MudaValor(TOperadora& ana, const TLivro&, TEfeito& efeito) {
    auto titulo = ana.Escolhe();
    if (!titulo) return false;
    efeito.Tira(*titulo);
    titulo->ValorPrevisto = ana.Quantia();
    efeito.Poe(*titulo);
    return Salva(ana, {{"valorprevisto", Texto(titulo->ValorPrevisto)}});
}

bool PagaOutroValor(TOperadora& ana, const TLivro&, TEfeito& efeito) {
    const auto titulo = ana.Escolhe();
    if (!titulo) return false;
    const TMoeda valor = ana.Quantia();
    efeito.Paga(*titulo, valor);
    ana.LancaDiferenca = ana.UmaEm(2);
    if (!Salva(ana, {{"valorreal", Texto(valor)}})) return false;

    TPainelFlutuante* painel = ana.Form().PainelAberto();
    if (!painel) return true;
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    if (valor < titulo->ValorPrevisto) efeito.Posicoes[titulo->Cliente].Aberto += titulo->ValorPrevisto - valor;
    ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoTeste + 30);
    ControleDe<TCombo>(*painel, "DfContaCorrente")->DefineTexto("CAIXA");
    Clica(*painel, "Siga");
    return true;
}

bool Quita(TOperadora& ana, const TLivro&, TEfeito& efeito) {
    const auto titulo = ana.UmaEm(2) ? ana.Escolhe() : Procura(ana, ana.Lado, std::not_fn(&TTitulo::Pago));
    if (titulo) efeito.Paga(*titulo, titulo->ValorEfetivo());
    return titulo && ana.Aperta(ana.UmaEm(3) ? TComando::Conciliado : TComando::Realizado);
}

bool Estorna(TOperadora& ana, const TLivro&, TEfeito& efeito) {
    const auto titulo = Procura(ana, TipoQuitado(ana.Lado), &TTitulo::Pago);
    if (titulo) efeito.Paga(*titulo, 0);
    return titulo && Salva(ana, {{"datapagamento", ""}});
}

bool Exclui(TOperadora& ana, const TLivro&, TEfeito& efeito) {
    const auto titulo = ana.Escolhe();
    if (titulo) efeito.Tira(*titulo);
    return titulo && ana.Aperta(TComando::Excluir);
}

bool PerdeOuAtiva(TOperadora& ana, const TLivro&, TEfeito&) {
    using enum TComando;
    return ana.Escolhe() && std::ranges::any_of(std::array{Perdido, AtivarPerdido, NaoPagar, AtivarNaoPagar},
                                                [&](TComando comando) { return ana.Aperta(comando); });
}

bool Marca(TOperadora& ana, const TLivro&, TEfeito&) {
    if (!ana.Escolhe()) return false;
    DuploClique(&ana.Form().Grade(), ana.Form().RecPag().Posicao(), "documento");
    return true;
}

/// The marked titles that she sees, after marking one if there is none. She drops the hidden ones when asked.
std::vector<TTitulo> Marcados(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    if (ana.Listados(Marcado).empty()) Marca(ana, livro, efeito);
    return ana.Recusado ? std::vector<TTitulo>() : ana.Listados(Marcado);
}

bool MudaDeVisao(TOperadora& ana, const TLivro&, TEfeito&) {
    const TTipoTitulo deLado = ana.Lado == Pagar ? NaoPagar : Perdido;
    ana.MudaPara(ana.UmaEm(7) ? deLado : ana.UmaEm(2) ? ana.Lado : TipoQuitado(ana.Lado));
    return true;
}

bool Filtra(TOperadora& ana, const TLivro& livro, TEfeito&) {
    FiltraPor(ana, ana.UmaEm(2) ? UmaParte(ana, livro) : QString());
    return true;
}

bool TrocaDeDireitos(TOperadora& ana, const TLivro&, TEfeito&) {
    for (const char* direito : {"CprExcluirRecebido", "CprExcluirConciliado", "CprAlterarRecebido",
                                "CprAlterarConciliado", "CprMudaValorRecebido", "CprExcluirPago", "CprAlterarPago"}) {
        DefineDireito(direito, !ana.PerdeDireitos || !ana.UmaEm(4));
        if (!TemDireito(direito)) ana.Anota(QString("without ") + direito);
    }
    ana.Reabre();
    return true;
}

bool Emite(TOperadora& ana, bool remete) {
    bool emitiu = false;
    ana.MudaPara(Receber);
    ana.NaJanela = [&](QWidget& janela) {
        emitiu = true;
        if (!remete) return;
        Clica(dynamic_cast<TBoletoBancario&>(janela).CkLote);
        Clica(janela, "Siga");
    };
    ana.Aperta(TComando::Boleto);
    for (const auto& [id, titulo] : TLivro::Le().Titulos) {
        if (!emitiu || Fornecedores.contains(titulo.Cliente) || titulo.Pago() || titulo.NumeroDocumento.isEmpty() ||
            titulo.ClienteConta != ana.Memoria.ContaDeBoleto || ana.Memoria.Boletos.contains(titulo.NumeroDocumento)) {
            continue;
        }
        ana.Memoria.Boletos[titulo.NumeroDocumento] = id;
    }
    return emitiu;
}

/// A payment is booked, whole, on the title that its slip was issued for, if that is still open; and on no other.
void LeRetorno(TOperadora& ana, const std::vector<boleto::TPagamentoDeTeste>& pagamentos, const TLivro& livro,
               TEfeito& efeito) {
    for (const auto& pagamento : pagamentos) {
        const QString numero = ParaQt(pagamento.NossoNumero);
        ana.Anota("slip " + numero + " paid with " + Texto(pagamento.Pago()));
        const auto achado = livro.Titulos.find(ana.Memoria.Boletos[numero]);
        if (achado == livro.Titulos.end()) continue;
        const TTitulo& titulo = achado->second;
        if (titulo.Tipo == Receber && !titulo.Pago() && titulo.ClienteConta == ana.Memoria.ContaDeBoleto) {
            efeito.Paga(titulo, pagamento.Pago());
        }
    }
    std::string bytes = MontaRetorno(ContaDeTeste(boleto::cobBradesco), boleto::c400, pagamentos);
    if (ana.UmaEm(10)) bytes.resize(bytes.size() - 500);
    TPedidoDeRetorno pedido = PedidoCompleto(bytes, ana.Memoria.ContaDeBoleto);
    if (ana.UmaEm(3)) pedido.Juros = pedido.Tarifa = {};
    LerRetornoBaixa(pedido);
    TalvezAtualiza(ana);
}

bool Retorno(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    QStringList numeros = ana.Memoria.Boletos.keys();
    for (const auto& retorno : ana.Memoria.Retornos) {
        for (const auto& pagamento : retorno) numeros.removeOne(ParaQt(pagamento.NossoNumero));
    }
    if (numeros.isEmpty()) return false;
    auto& pagamentos = ana.Memoria.Retornos.emplace_back();
    do {
        const QString numero = numeros.takeAt(ana.Sorteia(numeros.size()));
        const auto titulo = livro.Titulos.find(ana.Memoria.Boletos[numero]);
        const bool outroValor = ana.UmaEm(4) || titulo == livro.Titulos.end();
        pagamentos.push_back({.NossoNumero = numero.toStdString(),
                              .Valor = outroValor ? ana.Quantia() : titulo->second.ValorPrevisto.Arredondada(),
                              .Juros = ana.Sorteia(3),
                              .Desconto = ana.UmaEm(4) ? 0.5_rs : 0_rs,
                              .Tarifa = ana.Sorteia(2),
                              .Pagamento = HojeDoTeste});
    } while (!numeros.isEmpty() && ana.UmaEm(2));
    LeRetorno(ana, pagamentos, livro, efeito);
    return true;
}

bool RetornoRepetido(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    if (ana.Memoria.Retornos.empty()) return false;
    LeRetorno(ana, ana.UmDe(ana.Memoria.Retornos), livro, efeito);
    return true;
}

bool Recibo(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const std::vector<TTitulo> marcados = Marcados(ana, livro, efeito);
    ana.NaJanela = [&](QWidget& janela) {
        auto& recibo = dynamic_cast<TReciboNovo&>(janela);
        TMoeda acrescimos = recibo.RcMulta->Valor() + recibo.RcJuros->Valor();
        for (const TTitulo& titulo : marcados) {
            if (titulo.Pago() || titulo.Tipo == Recebido || ana.Lado == Pagar) continue;
            efeito.Paga(titulo, titulo.ValorPrevisto + std::exchange(acrescimos, 0));
        }
        recibo.CkBaixaAutomatica->Marca(ana.Lado == Receber);
        Clica(recibo, "Imprimir");
    };
    return !marcados.empty() && ana.Aperta(TComando::Recibo);
}

bool BaixaEmLote(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const TData inicio = HojeDoTeste + ana.Sorteia(60) - 40;
    const TSelecaoDeBaixa selecao{
        .Tipo = ana.Lado, .Inicio = inicio, .Fim = inicio + 20, .Cliente = UmaParte(ana, livro)};
    for (const auto& [id, titulo] : livro.Titulos) {
        if (titulo.Tipo == ana.Lado && !titulo.Pago() && titulo.Cliente == selecao.Cliente &&
            titulo.DataVencimento >= selecao.Inicio && titulo.DataVencimento <= selecao.Fim) {
            efeito.Paga(titulo, titulo.ValorPrevisto);
        }
    }
    const qint64 baixados = BaixaTitulos(selecao, {.Pagamento = HojeDoTeste, .TipoLancamento = Lancamento::Normal});
    TalvezAtualiza(ana);
    return baixados > 0;
}

/// Presses the button and, if its panel opens, runs it with two rows, which it returns.
std::vector<TTitulo> DivideEmDois(TOperadora& ana, TComando comando, bool pagaUma) {
    TPainelFlutuante* painel = ana.Aperta(comando) ? ana.Form().PainelAberto() : nullptr;
    if (!painel) return {};
    TDataset& linhas = *ControleDe<TGrade>(*painel)->Dataset();
    linhas["valorprevisto"].Digita(Formatada(linhas["valorprevisto"].Moeda() / 3));
    if (pagaUma) linhas["datapagamento"].Digita(Texto(HojeDoTeste));
    Clica(*painel, "Incluir");
    if (!ana.Recusado) Clica(*painel, "Salvar");
    std::vector<TTitulo> partes;
    for (const TRegistro& linha : linhas) partes.push_back(ParteDe(linha));
    if (!ana.Recusado) Clica(*painel, "Siga Distribuir (Alt +D)");
    return partes;
}

bool EhNormal(const TTitulo& titulo) {
    return titulo.TipoLancamento == Lancamento::Normal;
}

bool Distribui(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    if (SemMarcas() && ana.UmaEm(2) && Procura(ana, ana.Lado, EhNormal))
        DuploClique(&ana.Form().Grade(), ana.Form().RecPag().Posicao(), "documento");
    const std::vector<TTitulo> origens = Marcados(ana, livro, efeito);
    const auto sobOCursor = [qualquer = ana.UmaEm(3)](const TTitulo& t) {
        return qualquer ? !EhOrigemDeDistribuicao(t) : EhNormal(t);
    };
    if (origens.empty() || !ana.Escolhe(sobOCursor)) return false;
    const std::vector<TTitulo> partes = DivideEmDois(ana, TComando::Distribuir, ana.UmaEm(4));
    if (partes.empty()) return false;

    for (const TTitulo& origem : origens) efeito.Tira(origem);
    for (TTitulo parte : partes) {
        parte.Tipo = ana.Lado;
        if (std::ranges::count(origens, parte.Cliente, &TTitulo::Cliente) == 0) parte.Cliente = origens[0].Cliente;
        efeito.Poe(parte);
    }
    for (const auto& [id, titulo] : TLivro::Le().Titulos) {
        if (!livro.Titulos.contains(id) && titulo.Pago()) ana.Memoria.NascidosPagos[id] = titulo;
    }
    return true;
}

bool DesfazUmaDistribuicao(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto origem = Procura(ana, TipoQuitado(ana.Lado), EhOrigemDeDistribuicao);
    if (!origem) return false;
    const QString numero = origem->DocumentoAuxiliar.section('{', 0, 0);
    for (auto [id, titulo] : livro.Titulos) {
        if (titulo.DocumentoAuxiliar.section('{', 0, 0) != numero) continue;
        // The only payments that it speaks of are those that the sources had, and those typed in the split.
        const auto nascido = ana.Memoria.NascidosPagos.find(id);
        const bool daDistribuicao = nascido != ana.Memoria.NascidosPagos.end() && nascido->second.MesmaSituacao(titulo);
        if (daDistribuicao) efeito.PagamentosProprios.insert(id);
        if (!daDistribuicao && !titulo.DocumentoAuxiliar.endsWith('$'))
            titulo.ValorReal = {}, titulo.DataPagamento = {};
        titulo.TipoLancamento = Lancamento::Normal;
        efeito.Poe(titulo, titulo.DocumentoAuxiliar == numero ? -1 : 1);
    }
    return ana.Aperta(TComando::Distribuir);
}

bool Rateia(TOperadora& ana, const TLivro&, TEfeito&) {
    const auto titulo = ana.UmaEm(2) ? Procura(ana, ana.Lado, EhNormal) : ana.Escolhe(std::not_fn(EhPaiDeRateio));
    return titulo && !DivideEmDois(ana, TComando::Rateio, false).empty();
}

bool DesfazUmRateio(TOperadora& ana, const TLivro&, TEfeito&) {
    return Procura(ana, ana.UmaEm(3) ? TipoQuitado(ana.Lado) : ana.Lado, EhPaiDeRateio) && ana.Aperta(TComando::Rateio);
}

bool Clona(TOperadora& ana, const TLivro&, TEfeito& efeito) {
    const auto titulo = ana.Escolhe([](const TTitulo& t) { return t.Documento.size() <= MaiorDocumentoClonavel; });
    TPainelFlutuante* painel = titulo && ana.Aperta(TComando::Clonar) ? ana.Form().PainelAberto() : nullptr;
    if (!painel) return false;
    const int quantos = 1 + ana.Sorteia(2);
    efeito.Posicoes[titulo->Cliente].Aberto += titulo->ValorPrevisto * quantos;
    Preenche(ControleDe(*painel, "EdQtde"), QString::number(quantos));
    ControleDe<TCheck>(*painel, "IncrementarDocumento")->Marca(ana.UmaEm(3));
    Clica(*painel, "Siga");
    return true;
}

bool Custodia(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    std::vector<TTitulo> titulos = ana.UmaEm(3) ? ana.Listados(Marcado) : Marcados(ana, livro, efeito);
    if (SemMarcas() && ana.Form().RecPag().Ultimo()) titulos = {ana.Form().TituloAtual()};
    TPainelFlutuante* painel = !ana.Recusado && ana.Aperta(TComando::Custodia) ? ana.Form().PainelAberto() : nullptr;
    if (!painel) return false;
    for (const TTitulo& titulo : titulos) {
        if (titulo.Tipo == ana.Form().TipoAtual()) efeito.Paga(titulo, TCustodia{HojeDoTeste, 3}.ValorDe(titulo));
    }
    Preenche(ControleDe(*painel, "TaxaCustodia"), "3");
    ControleDe<TCombo>(*painel, "ContaCustodia")->DefineTexto(ana.Memoria.ContaDeBoleto);
    ControleDe<TCombo>(*painel, "FormaCustodia")->DefineTexto("BOLETO");
    Clica(*painel, "Simular Custódia");
    if (!ana.Recusado) Clica(*painel, "Siga Distribuir (Alt +D)");
    return true;
}

/// Now and then to a name that another row has.
QString Renomeia(TOperadora& ana, TDataset& dados, const QString& campo, const QString& antigo, const QString& tomado) {
    const QString novo = ana.UmaEm(4) ? tomado : antigo.left(4).trimmed() + QString::number(ana.Diario.size());
    ana.Anota(antigo + " to " + novo);
    dados.Localiza(campo, antigo);
    dados[campo].Digita(novo);
    dados.Grava();
    ana.Reabre();
    return novo;
}

bool Parcela(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    TAcordo acordo{.Cliente = {.Fantasia = ana.UmDe(livro.Clientes.keys())}, .Empresa = "MATRIZ"};
    acordo.Titulos = TitulosNegociaveis(acordo.Cliente.Fantasia, acordo.Empresa, HojeDoTeste);
    std::erase_if(acordo.Titulos, [&](const TTituloNegociavel&) { return !ana.UmaEm(3); });
    acordo.Negociado = std::max(acordo.Corrigido(), acordo.Principal());
    acordo.ComEntrada = ana.UmaEm(2);
    acordo.FormaDaEntrada = "DINHEIRO";
    acordo.Classificacao = {"BOLETO", ana.Memoria.ContaDeBoleto};
    const TMoeda entrada = acordo.ComEntrada ? acordo.Negociado.Percentual(20, 2) : 0;
    acordo.Plano = GeraPlano({acordo.Negociado, entrada, HojeDoTeste, 1 + ana.Sorteia(3), HojeDoTeste + 10});
    for (const TTituloNegociavel& antigo : acordo.Titulos) efeito.Tira(antigo.Titulo);
    efeito.Posicoes[acordo.Cliente.Fantasia].Aberto += acordo.Negociado - entrada;
    efeito.Posicoes[acordo.Cliente.Fantasia].Pago += entrada;
    LancaAcordo(acordo);
    TalvezAtualiza(ana);
    return true;
}

bool RenomeiaCliente(TOperadora& ana, const TLivro& livro, TEfeito&) {
    TDataset ficha;
    ficha.Abre(TcDb->Rede, TSelecao{.Tabela = "cliente"});
    AplicaRegras(ficha, RegrasDeCliente());
    Renomeia(ana, ficha, "fantasia", ana.UmDe(livro.Clientes.keys()), livro.Clientes.firstKey());
    return true;
}

bool RenomeiaConta(TOperadora& ana, const TLivro& livro, TEfeito&) {
    // An account that no title names may take the name of another.
    if (livro.Titulos.empty()) return false;
    TTabela contas(CatalogoTabelas().Ficha("conta"));
    contas.AoRecusar = [](const TRecusa& recusa, const TFormaRecusa&) { Adverte(recusa.what()); };
    contas.Abre({});
    ana.Memoria.ContaDeBoleto = Renomeia(ana, contas.Dados, "clienteconta", ana.Memoria.ContaDeBoleto, "CAIXA");
    return true;
}

/// Nobody's money changes, whichever table holds the titles.
template <TSentido Sentido>
bool MudaDeTabela(TOperadora& ana, const TLivro&, TEfeito&) {
    const TArquivados movidos = Arquiva({.Sentido = Sentido,
                                         .Tipos = {"Contas Recebidas", "Contas Pagas"},
                                         .ApenasConciliado = ana.UmaEm(3),
                                         .Inicio = HojeDoTeste - ana.Sorteia(60),
                                         .Fim = HojeDoTeste + ana.Sorteia(60)});
    TalvezAtualiza(ana);
    return movidos.Registros > 0;
}

constexpr bool SoAReceber = true, DosDoisLados = false;

constexpr TComandoDoPasseio Comandos[] = {
    {"enter", 10, Lanca},
    {"change the value", 3, MudaValor},
    {"pay another value", 3, PagaOutroValor},
    {"settle", 3, Quita},
    {"take the payment back", 3, Estorna, DosDoisLados, "settle"},
    {"delete", 4, Exclui},
    {"give up or recover", 2, PerdeOuAtiva},
    {"mark", 8, Marca},
    {"change view", 5, MudaDeVisao},
    {"filter", 3, Filtra},
    {"change rights", 4, TrocaDeDireitos},
    {"slip", 4, [](TOperadora& ana, const TLivro&, TEfeito&) { return Emite(ana, false); }, SoAReceber},
    {"remit", 2, [](TOperadora& ana, const TLivro&, TEfeito&) { return Emite(ana, true); }, SoAReceber},
    {"return", 5, Retorno, SoAReceber, "slip"},
    {"return again", 3, RetornoRepetido, SoAReceber, "return"},
    {"receipt", 3, Recibo},
    {"write off", 2, BaixaEmLote},
    {"split", 5, Distribui},
    {"undo a split", 3, DesfazUmaDistribuicao, DosDoisLados, "split"},
    {"apportion", 3, Rateia},
    {"undo an apportionment", 2, DesfazUmRateio, DosDoisLados, "apportion"},
    {"clone", 3, Clona},
    {"custody", 3, Custodia, SoAReceber},
    {"agree", 2, Parcela, SoAReceber},
    {"archive", 2, MudaDeTabela<TSentido::Enviar>, DosDoisLados, "settle"},
    {"bring back", 3, MudaDeTabela<TSentido::Trazer>, DosDoisLados, "archive"},
    {"rename a client", 1, RenomeiaCliente, SoAReceber},
    {"rename the account", 1, RenomeiaConta, SoAReceber},
};

}  // namespace

std::span<const TComandoDoPasseio> ComandosDoPasseio() {
    return Comandos;
}

}  // namespace torvic
