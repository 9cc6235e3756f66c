// What the program says of all the money at once, against the titles themselves.

#include "app/passeio/livro.h"
#include "base/mes.h"
#include "common/clientes/clientes.h"
#include "common/titulos/bordero.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/valores.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "finance/cobranca/devedores.h"
#include "finance/contas/lista_titulos.h"
#include "finance/dre/demonstrativo.h"
#include "finance/impressos/linhas.h"
#include "finance/impressos/pedidos.h"
#include "platform/texto.h"
#include "registry/clientes/vida_cliente.h"
#include "support/banco.h"
#include "support/robo.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

/// Money that comes in is positive. What was given up, or set aside, counts for nothing.
TMoeda NoDemonstrativo(const TTitulo& titulo) {
    if (titulo.Tipo == Perdido || titulo.Tipo == NaoPagar || titulo.Tipo == Nenhum) return {};
    return FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Receber ? titulo.ValorEfetivo() : -titulo.ValorEfetivo();
}

/// It only tells the full value of a card payment.
bool EhValorTotalDoCartao(const TTitulo& titulo) {
    // A row tied as a fee but in a real account is money, and stays in the sums.
    return titulo.Vinculo.Como == TParentesco::Taxa && titulo.ClienteConta == ContaInexistente;
}

// All that comes before the first brace, so "X7{2" and "X7" are both of the group "X7".
QString Grupo(const TTitulo& titulo) {
    return titulo.DocumentoAuxiliar.section('{', 0, 0);
}

/// Shares keep four decimals.
bool Confere(TMoeda diz, TMoeda esperado) {
    // Three shares of 33.3333 make 99.9999 and still agree with 100. A whole centavo of difference
    // does not.
    return (diz - esperado).Absoluto() < 0.01_rs;
}

// Each public method puts one question to the program and works out the answer again from the
// titles of the book. What differs is added to `Divergencias` and the checking goes on, so one
// wrong row may be told by several of them.
class TConferenteDeTotais {
public:
    explicit TConferenteDeTotais(const TLivro& livro) : livro_(livro) {
        // A link names its title by `Identidade`, while the book and its archive are keyed by
        // `Id`; this index leads from the one to the other. It points into the book, which must
        // stay unchanged for as long as the checker lives.
        for (const auto& [id, titulo] : livro.Titulos) porIdentidade_[titulo.Identidade] = &titulo;
    }

    QStringList Divergencias;

    /// A title's shares, and the settled parts of its difference, are the same money as the title.
    void PartesSomamOTitulo() {
        std::map<const TTitulo*, TMoeda> somas;
        for (const auto& [id, parte] : livro_.Titulos) {
            // A share outside a split has to name the title it was taken from, unless it is a fee.
            // Without that link its money would be in no title's sum.
            if (parte.EhDistribuido() && !parte.NoGrupo("DT") && !RepresentaOutro(parte) &&
                parte.Vinculo.Como != TParentesco::Taxa)
                Divergencias << NomeDe(parte) + " is a share, and names no title";
            if (!RepresentaOutro(parte)) continue;
            const auto titulo = porIdentidade_.find(parte.Vinculo.Origem);
            if (titulo == porIdentidade_.end()) {
                Divergencias << NomeDe(parte) + " stands for a title that is gone";
                continue;
            }
            // The title and its parts must be archived together, or a list of one table would show
            // only some of the money.
            if (livro_.Arquivados.contains(id) != livro_.Arquivados.contains(titulo->second->Id))
                Divergencias << NomeDe(parte) + " is not in the table of its title, " + NomeDe(*titulo->second);
            // Only an apportioned share is held to the account of its title; rows tied in other
            // ways may be in another.
            if (parte.Vinculo.Como == TParentesco::Rateio && parte.ClienteConta != titulo->second->ClienteConta)
                Divergencias << NomeDe(parte) + " is not in the account of its title, " + NomeDe(*titulo->second);
            // Each part has the sign of its own type, so one that pays out lowers the sum of a
            // title that brings in.
            somas[titulo->second] += NoDemonstrativo(parte);
        }
        for (const auto& [titulo, soma] : somas) {
            // The sources of a split already stand for the expected value of its parts.
            TMoeda esperado = NoDemonstrativo(*titulo);
            // Only the difference is left for the rows to explain. With 110 in effect and 100
            // expected, they must add up to 10; for money going out, -110 less -100 leaves -10.
            if (titulo->NoGrupo("DT")) esperado -= esperado < 0 ? -titulo->ValorPrevisto : titulo->ValorPrevisto;
            if (!Confere(soma, esperado)) {
                Divergencias << QString("the rows that stand for %1 add up to %2, and not to %3")
                                    .arg(NomeDe(*titulo), Texto(soma), Texto(esperado));
            }
        }
    }

    /// Archived or not.
    void DivisoesEstaoJuntas() {
        // The set holds at most two answers, archived and not. A group that has both has been torn
        // apart.
        std::map<QString, std::set<bool>> arquivadas;
        for (const auto& [id, titulo] : livro_.Titulos)
            if (titulo.NoGrupo("DT")) arquivadas[Grupo(titulo)].insert(livro_.Arquivados.contains(id));
        for (const auto& [numero, onde] : arquivadas)
            if (onde.size() > 1) Divergencias << "only a part of the split " + numero + " is archived";
    }

    /// What leaves one account comes into another.
    void TransferenciasSaoInteiras() {
        std::map<QString, std::vector<const TTitulo*>> pares;
        for (const auto& [id, titulo] : livro_.Titulos) {
            if (titulo.EhPar()) pares[titulo.DocumentoAuxiliar].push_back(&titulo);
        }
        for (const auto& [numero, par] : pares) {
            const auto valor = [&](int i) { return NoDemonstrativo(*par[i]); };
            // The count comes first, so that a lone row is reported before anything reads the
            // second. Then 50 and -50 are whole, while 50 and -49, or two zeros, are not.
            if (par.size() != 2 || valor(0) == 0 || valor(0) != -valor(1) || !par[0]->Pago() || !par[1]->Pago() ||
                par[0]->ClienteConta.isEmpty() || par[1]->ClienteConta.isEmpty())
                Divergencias << "the transfer " + numero + " is not whole";
        }
    }

    /// Whatever its form of payment charges by now. What stands for a title is a part of the same payment.
    void RecibosDizemOQueFoiPago() {
        // Works the receipt out again from the form of payment and the value in effect, instead of
        // trusting what the row has stored.
        const auto recibo = [](const TTitulo& t) {
            return ValorComTaxaAdministracao(t.FormaPagamento, t.Recno, t.ValorEfetivo());
        };
        std::map<const TTitulo*, TMoeda> dasPartes;
        for (const auto& [id, titulo] : livro_.Titulos) {
            if (livro_.Arquivados.contains(id)) continue;
            if (RepresentaOutro(titulo)) {
                // A part of the other family is a discount, and comes off the receipts: leaving
                // charges aside, 100 with a discount of 10 makes 90.
                const bool desconto = FamiliaDoTipo(titulo.Tipo) != TFamiliaTitulo::Receber;
                dasPartes[porIdentidade_[titulo.Vinculo.Origem]] += desconto ? -recibo(titulo) : recibo(titulo);
            } else if (titulo.Tipo == Recebido && titulo.ValorComTaxa <= 0 &&
                       !EmCustodia(titulo.Identidade, titulo.DataPagamento, titulo.ValorReal)) {
                Compara("the receipt of " + NomeDe(titulo), recibo(titulo), titulo.ValorReal);
            }
        }
        for (const auto& [titulo, soma] : dasPartes) {
            if (titulo && titulo->Tipo == Recebido && !titulo->NoGrupo("DT"))
                Compara("the receipts of the parts of " + NomeDe(*titulo), soma, recibo(*titulo));
        }
    }

    void NinguemPagaMenosNoCartao() {
        for (const auto& [id, titulo] : livro_.Titulos) {
            // Zero or less means that the title has no card value. With 100 expected, 103 and 100
            // pass and 98 is reported.
            if (titulo.ValorComTaxa > 0 && titulo.ValorComTaxa < titulo.ValorPrevisto)
                Divergencias << NomeDe(titulo) + " costs its client less by card";
        }
    }

    void DemonstrativoConta() {
        TMoeda esperado;
        for (const auto& [id, titulo] : livro_.Titulos) {
            // Here each title counts whole and once. Left out are the rows that repeat its money:
            // its parts, the source of a split, the full value of a card payment, and a fee that
            // its value is already without.
            if (!RepresentaOutro(titulo) && !EhOrigemDeDivisao(titulo) && !EhValorTotalDoCartao(titulo) &&
                !TaxaJaAbatida(titulo))
                esperado += NoDemonstrativo(titulo);
        }
        Compara("the income statement", CalculaDre(Sempre(), {1999, 1, 1}).Linhas.back().Total(), esperado);
    }

    /// Each has its shares of the others' titles, and not the titles themselves.
    void DemonstrativoDeCadaEmpresa() {
        for (const QString& empresa : Variaveis.EmpresaVisivel) {
            TMoeda esperado;
            for (const auto& [id, titulo] : livro_.Titulos) {
                // The other way round from the whole statement: the title that was shared out is
                // left out and its shares count where they are. Of 100 shared 60 to MATRIZ and 40
                // to FILIAL, each company shows its own part.
                if (titulo.Empresa == empresa && !titulo.EhDistribuidor() && !EhValorTotalDoCartao(titulo) &&
                    !TaxaJaAbatida(titulo))
                    esperado += NoDemonstrativo(titulo);
            }
            TPedidoDre pedido = Sempre();
            pedido.EmpresasReceita = pedido.EmpresasDespesa = {empresa};
            Compara("the income statement of " + empresa, CalculaDre(pedido, {1999, 1, 1}).Linhas.back().Total(),
                    esperado);
        }
    }

    /// What opens from a figure of the income statement is what it adds. Each time another figure.
    void DreAbreOsSeusTitulos() {
        const TDemonstrativo dre = CalculaDre(Sempre(), HojeDoPasseio);
        // One entry for each month that a line has figures in. The pointers lead into `dre`, which
        // therefore has to outlive them.
        std::vector<std::pair<const TLinhaDre*, TData>> celulas;
        for (const TLinhaDre& linha : dre.Linhas)
            for (const TData mes : linha.Composicao.keys()) celulas.emplace_back(&linha, mes);
        if (celulas.empty()) return;
        // The length of the log picks the figure, so a repeated walk asks for the same one: 17
        // entries and 5 figures give the one at index 2. An empty list has to leave before this,
        // as nothing can be divided by zero.
        const auto [linha, mes] = celulas[livro_.Log.size() % celulas.size()];
        const TComposicaoDre valor = linha->Composicao[mes];
        const bool corrente = mes == InicioDoMes(dre.Hoje), receita = linha->Genero == TLinhaDre::TGenero::Receita;
        // Asks the accounts list for the same money by dates. If today is 15 March, what is open
        // in March runs from the 15th to the 31st, and what is paid from the 1st to the 15th, or
        // later if the figure has a later payment. Other months are taken whole.
        const auto confere = [&](const std::optional<TMoeda>& esperado, bool abertos, bool historico) {
            TFiltroContas filtro{.Empresas = Variaveis.EmpresaVisivel,
                                 .Especiais = {Especial::Normal, Especial::Distribuido},
                                 .PrincipalExato = true};
            filtro.Principal = linha->Centro;
            (abertos ? filtro.InicioPrevisto : filtro.InicioRealizado) = Texto(corrente && abertos ? dre.Hoje : mes);
            (abertos ? filtro.FimPrevisto : filtro.FimRealizado) =
                Texto(corrente && !abertos ? std::max(dre.Hoje, valor.UltimoPagamento) : FimDoMes(mes));
            TMoeda soma;
            // Commissions are an expense too, but of another type, so an expense needs two lists
            // to match its figure.
            for (const TTipoTitulo tipo : receita ? std::vector{Receber} : std::vector{Pagar, ComissaoPagar}) {
                soma += TotalDaFaixa(filtro, {.Tipo = abertos ? tipo : TipoQuitado(tipo), .Historico = historico});
            }
            Compara("the list behind" + linha->Rotulo + " of " + MesAno(mes), soma, esperado.value_or(0));
        };
        confere(valor.EmAberto, true, false);
        confere(valor.Quitados, false, false);
        confere(valor.Arquivados, false, true);
    }

    /// Each time under another filter, which may hide a title and show what stands for it.
    void ListasTotalizam() {
        // Each filter comes with the same question in C++, asked of the titles in the book. The
        // two must mean the same, so a new filter needs its own test beside it.
        const std::pair<TFiltroContas, std::function<bool(const TTitulo&)>> filtros[] = {
            {{}, [](const TTitulo&) { return true; }},
            {{.Especiais = {Especial::Normal, Especial::Distribuido}}, std::not_fn(&TTitulo::EhDistribuidor)},
            {{.Empresas = {"FILIAL"}}, [](const TTitulo& t) { return t.Empresa == "FILIAL"; }},
            {{.Cliente = "ACME"}, [](const TTitulo& t) { return t.Cliente.startsWith("ACME"); }},
            {{.MenorValor = "100"},
             [](const TTitulo& t) { return (EhQuitado(t.Tipo) ? t.ValorReal : t.ValorPrevisto) >= 100; }},
        };
        const auto& [filtro, passa] = filtros[livro_.Log.size() % std::size(filtros)];
        for (const bool historico : {false, true}) {
            for (const TTipoTitulo tipo :
                 {Receber, Recebido, Pagar, Pago, ComissaoPagar, ComissaoPaga, Perdido, NaoPagar}) {
                // The open types are not asked of the archive, only the settled ones.
                if (historico && !EhQuitado(tipo)) continue;
                const auto listado = [&](const TTitulo& t) {
                    return t.Tipo == tipo && livro_.Arquivados.contains(t.Id) == historico && passa(t);
                };
                // The splits of which this list shows a title that was shared out. The sources of
                // those are passed over below, or the same money would enter twice.
                std::set<QString> divididos;
                for (const auto& [id, titulo] : livro_.Titulos) {
                    if (listado(titulo) && titulo.EhDistribuidor()) divididos.insert(Grupo(titulo));
                }
                TMoeda soma;
                for (const auto& [id, titulo] : livro_.Titulos) {
                    if (EhValorTotalDoCartao(titulo)) continue;
                    if (!listado(titulo) || (EhOrigemDeDivisao(titulo) && divididos.contains(Grupo(titulo)))) continue;
                    // A part counts only where its title is not listed. If a title of 100 in
                    // MATRIZ has a share of 40 in FILIAL, the filter for FILIAL must total 40, and
                    // no filter must total 100 and not 140.
                    const auto pai = porIdentidade_.find(titulo.Vinculo.Origem);
                    if (RepresentaOutro(titulo) && pai != porIdentidade_.end() && listado(*pai->second)) continue;
                    soma += EhQuitado(tipo) ? titulo.ValorReal : titulo.ValorPrevisto;
                }
                ConfereLista(filtro, {.Tipo = tipo, .Historico = historico}, soma);
            }
        }
    }

    /// What a filter asks of a payment, the money itself must answer, whatever else it asks for. Each time two such
    /// questions, of which the walk has more pairs than anybody would write down.
    void CadaPagamentoRespondePorSi() {
        using F = TFiltroContas;
        const QString hoje = Texto(HojeDoPasseio);
        // Each question is put twice, once as a field of the filter and once as SQL written by
        // hand, so that the filter is not checked against its own translation.
        const std::pair<std::function<void(F&)>, TSql> perguntas[] = {
            {[](F& f) { f.Conta = "CAIXA"; }, "clienteconta like 'CAIXA%'"},
            {[](F& f) { f.Formas = {"BOLETO"}; }, "formapagamento='BOLETO'"},
            {[](F& f) { f.Operador = "ANA"; }, "operador like 'ANA%'"},
            {[](F& f) { f.Especiais << Especial::ConciliadoSim; }, "conciliado='SIM'"},
            {[](F& f) { f.Especiais << Especial::ChequePreenchido; }, "numerodocumento<>''"},
            {[&](F& f) { f.FimPrevisto = hoje; }, {"datavencimento<=?", HojeDoPasseio}},
            {[&](F& f) { f.InicioRealizado = hoje; }, {"datapagamento>=?", HojeDoPasseio}},
            {[&](F& f) { f.FimEmissao = hoje; }, {"datadocumento<=?", HojeDoPasseio}},
        };
        const F filtros[] = {{}, {.Empresas = {"FILIAL"}}, {.Cliente = "ACME"}, {.Documento = "NF"}};
        const std::size_t vez = livro_.Log.size();
        const auto& [umaPoe, uma] = perguntas[vez % std::size(perguntas)];
        // The remainder picks the first question and the quotient the second, so in time all pairs
        // come up: 19 gives the fourth and the third of the eight. A pair may be one question
        // asked twice, as with 9.
        const auto& [outraPoe, outra] = perguntas[vez / std::size(perguntas) % std::size(perguntas)];
        // Five shares no factor with the eight questions, so a pair meets other base filters when
        // it comes again. The empty one has two turns in five.
        const F& base = filtros[vez % 5 % std::size(filtros)];
        F filtro = base;
        umaPoe(filtro);
        outraPoe(filtro);
        // What names no form is found by that of the rows that repeat it.
        const auto semForma = [](const auto& item) {
            return item.second.Pago() && item.second.EhDistribuidor() && item.second.FormaPagamento.isEmpty();
        };
        // The SQL reads only the form on the title itself, so the two could not agree. This round
        // is left out.
        if (!filtro.Formas.isEmpty() && std::ranges::any_of(livro_.Titulos, semForma)) return;
        for (const bool historico : {false, true}) {
            for (const TTipoTitulo tipo : {Recebido, Pago, ComissaoPaga}) {
                const TAlvoDoFiltro alvo{.Tipo = tipo, .Historico = historico};
                // Made from the base filter alone, so the two questions do not decide which rows
                // repeat others. They only narrow what is left, as plain conditions on each
                // payment.
                const TSql titulos = CompoeFiltro(base, alvo, Variaveis.DataHoje).Condicao,
                           tabela = Identificador(alvo.Tabela());
                const TMoeda dinheiro = LeSql({"select sum(valorreal) from ? where (?) and not ? and ? and ?", tabela,
                                               titulos, Repetido(alvo.Tabela(), titulos), uma, outra})
                                            .Valor()
                                            .Moeda();
                ConfereLista(filtro, alvo, dinheiro);
            }
        }
    }

    /// Whatever else a filter asks for, each payment is in one month. Each time another filter.
    void MesesSomamOTodo() {
        const TFiltroContas filtros[] = {{},
                                         {.Empresas = {"FILIAL"}},
                                         {.Formas = {"BOLETO"}},
                                         {.Especiais = {Especial::ConciliadoSim}},
                                         {.Documento = "NF"},
                                         {.MenorValor = "100"}};
        for (const TTipoTitulo tipo : {Recebido, Pago, ComissaoPaga}) {
            // A fresh copy for each type, since the loop below writes dates into it. The whole is
            // asked for before that, while no month limits it.
            TFiltroContas filtro = filtros[livro_.Log.size() % std::size(filtros)];
            const TMoeda todo = TotalDaFaixa(filtro, {tipo});
            // Taken from all titles of the type, whether or not they pass the filter. A month
            // where none passes should just add nothing.
            std::set<TData> meses;
            for (const auto& [id, titulo] : livro_.Titulos)
                if (titulo.Tipo == tipo) meses.insert(InicioDoMes(titulo.DataPagamento));
            TMoeda soma;
            for (const TData mes : meses) {
                filtro.InicioRealizado = Texto(mes);
                filtro.FimRealizado = Texto(FimDoMes(mes));
                soma += TotalDaFaixa(filtro, {tipo});
            }
            // The banner shows whole centavos.
            if ((soma - todo).Absoluto() > 0.01_rs * std::ssize(meses))
                Compara("the months of " + CodigoDoTipo(tipo) + " in" +
                            CompoeFiltro(filtro, {tipo}, Variaveis.DataHoje).Descricao,
                        soma, todo);
        }
    }

    void PaginaDeCadaClienteConfere() {
        TVidaCliente pagina;
        auto& lista = *ControleDe<TListaBusca>(pagina);
        for (const QString& nome : livro_.Clientes.keys()) {
            TMoeda aberto, pago, listado;
            for (const auto& [id, titulo] : livro_.Titulos) {
                if (titulo.Cliente != nome || livro_.Arquivados.contains(id)) continue;
                // What was given up is still owed on this page, though it counts for nothing in
                // the income statement.
                if (titulo.Tipo == Receber || titulo.Tipo == Perdido) aberto += titulo.ValorDevido();
                if (titulo.Tipo == Recebido && !RepresentaOutro(titulo) && !EhOrigemDeDivisao(titulo) &&
                    !EhValorTotalDoCartao(titulo))
                    pago += titulo.ValorReal;
            }
            // One page serves all the clients, so the search has to come before its grid and its
            // label are read.
            lista.Procura(nome);
            for (const TRegistro& linha : *ControleDe<TGrade>(pagina, "recebidos")->Dataset())
                listado += linha["valorreal"].Moeda();
            Compara("the page of " + nome + ", of what he paid,", listado, pago);
            const QString emAberto = ControleDe<QLabel>(pagina, "aberto")->text();
            if (emAberto != Formatada(aberto))
                Divergencias << "the page of " + nome + " has " + emAberto + " open, and not " + Formatada(aberto);
        }
    }

    void CreditoContaOQueSeDeve() {
        for (const QString& nome : livro_.Clientes.keys()) {
            TMoeda aberto;
            // Takes the expected value, not what is due by now as on the client's page, and leaves
            // out neither archived rows nor those of other companies, though the credit is asked
            // for under MATRIZ.
            for (const auto& [id, titulo] : livro_.Titulos)
                if (titulo.Cliente == nome && (titulo.Tipo == Receber || titulo.Tipo == Perdido))
                    aberto += titulo.ValorPrevisto;
            Compara("the credit of " + nome, SaldoDevedorCliente(nome, "MATRIZ", HojeDoPasseio).Total, aberto);
        }
    }

    void MesaDeCobrancaCobraOVencido() {
        QMap<QString, TMoeda> esperados;
        for (const auto& [id, titulo] : livro_.Titulos) {
            // A title that falls due today is not overdue yet, and one that stands for another is
            // left to that other.
            if (titulo.Tipo == Receber && !titulo.Pago() && !RepresentaOutro(titulo) &&
                titulo.DataVencimento < HojeDoPasseio) {
                // Rounded title by title, as the order matters: two of 10.004 make 20.00 this way,
                // and 20.01 if rounded after adding.
                esperados[titulo.Cliente] += titulo.ValorDevido().Arredondada();
            }
        }
        const std::vector<TDevedor> devedores = LeDevedores(HojeDoPasseio);
        for (const TDivida& divida : FiltraDevedores(devedores, {})) {
            const QString& nome = divida.Devedor->Ficha.Fantasia;
            // Taking the value out leaves in the map those whom the desk forgot. One whom the desk
            // charges without cause finds zero there, and is reported.
            Compara("the desk, of " + nome, divida.Total.Valor, esperados.take(nome));
        }
        // Overdue clients whom the desk did not name, so it is held to have said zero.
        for (const auto& [nome, valor] : esperados.asKeyValueRange()) Compara("the desk, of " + nome, {}, valor);
    }

    void BorderoDizOQueSeDeve() {
        for (const TLinha& parcela : LeSql("select id_titulo,ocorrencia,documento,valorparcela,cliente from bordero")) {
            const auto titulo = porIdentidade_.find(parcela[0].Inteiro());
            if (titulo == porIdentidade_.end()) continue;
            const QString ocorrencia = parcela[1].Texto(), cliente = titulo->second->Cliente;
            // The name may be followed by a slash and more: "ACME/2" is on the page of ACME.
            if (!cliente.isEmpty() && parcela[4].Texto().section('/', 0, 0) != cliente)
                Divergencias << "the instalment " + parcela[2].Texto() + " is not on the page of " + cliente;
            // It must agree both ways: a debt that reads as settled is wrong, and so is a settled
            // one that reads as pending or lost.
            if (Deve(*titulo->second) != (ocorrencia == Bordero::Pendente || ocorrencia == Bordero::Perdido))
                Divergencias << "the instalment " + parcela[2].Texto() + " reads " + ocorrencia;
            if (!EhOrigemDeDivisao(*titulo->second))
                Compara("the instalment " + parcela[2].Texto(), parcela[3].Moeda(),
                        titulo->second->ValorDevido().Arredondada());
        }
    }

private:
    // A period wide enough to hold the dates of the walk, and all visible companies for income and
    // expense alike, so that nothing is left out by the request itself.
    static TPedidoDre Sempre() {
        return {.Inicio = {2000, 1, 1},
                .Fim = {2040, 12, 31},
                .EmpresasReceita = Variaveis.EmpresaVisivel,
                .EmpresasDespesa = Variaveis.EmpresaVisivel};
    }

    /// Any of it, in the title itself or in what took its place.
    bool Deve(const TTitulo& titulo) const {
        const bool dividido = EhOrigemDeDivisao(titulo) && !titulo.DocumentoAuxiliar.endsWith('$');
        if (!titulo.Pago()) return true;
        // Follows the money through the rows that took its place, and theirs in turn, so the links
        // must not form a circle. If 60 of 100 was paid and 40 became a balance, the title is owed
        // until that balance is paid. After a split, the rows under the group's number are asked
        // instead.
        return std::ranges::any_of(livro_.Titulos, [&](const auto& item) {
            const TTitulo& outro = item.second;
            const bool resto = outro.Vinculo == TVinculo{TParentesco::Saldo, titulo.Identidade} &&
                               titulo.ValorReal <= titulo.ValorPrevisto &&
                               FamiliaDoTipo(outro.Tipo) == TFamiliaTitulo::Receber;
            return (dividido ? outro.DocumentoAuxiliar == Grupo(titulo) : resto) && Deve(outro);
        });
    }

    /// The fee of a card, which the title's own value is already without.
    bool TaxaJaAbatida(const TTitulo& taxa) const {
        if (taxa.Vinculo.Como != TParentesco::Taxa || !taxa.EhDistribuido()) return false;
        const auto titulo = porIdentidade_.find(taxa.Vinculo.Origem);
        // A card value above zero tells that the title is kept net of the fee. Counting the fee
        // again would take it off twice.
        return titulo == porIdentidade_.end() || titulo->second->ValorComTaxa > 0;
    }

    /// On the screen and on paper.
    void ConfereLista(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo, TMoeda soma) {
        TDataset dados;
        TListaTitulos lista(dados);
        lista.Filtra(filtro, alvo);
        const QString faixa = lista.TituloFormulario(), tipo = CodigoDoTipo(alvo.Tipo);
        // A sum of zero may be shown as an amount or as the words for an empty list, and either is
        // right. Any other sum must stand in the banner to the centavo.
        if (!faixa.contains("( " + EmMoeda(soma) + " )") && !(soma == 0 && faixa.contains("Nenhum Evento")))
            Divergencias << "the banner of" + lista.Composto().Descricao + " says " + faixa + ", and not " +
                                EmMoeda(soma);
        Compara("the printed listing of " + tipo, SomaImpressa(dados, alvo.Tipo), soma);
        if (soma > 0) Compara("the totals by party of " + tipo, TotalDasPartes(lista, alvo.Tipo), soma);
    }

    static TMoeda TotalDaFaixa(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo) {
        TDataset dados;
        TListaTitulos lista(dados);
        lista.Filtra(filtro, alvo);
        // Reads the amount back from the banner, so what is tested is what the user sees: "( R$
        // 1.234,50 )" gives 1.234,50.
        return TValor(lista.TituloFormulario().section("R$ ", 1).section(" )", 0, 0)).Moeda();
    }

    /// What the accounts form prints of its list, those rows left out that enter no total.
    static TMoeda SomaImpressa(TDataset& lista, TTipoTitulo tipo) {
        // The listing is handed these two calculated columns as zeros. Neither enters the sum
        // below.
        for (const char* calculado : {"diasatraso", "corrigido"})
            lista.Calcula(calculado, TTipoValor::Real, [](const TRegistro&) { return TMoeda(); });
        const auto linhas = LinhasDaListagem({.RecPag = lista, .Tipo = tipo});
        const int valor = linhas->Coluna(EhQuitado(tipo) ? "valorreal" : "valorprevisto");
        const int repetido = linhas->Coluna("repetido");
        TMoeda soma;
        for (int i = 0; i < linhas->Linhas(); ++i) {
            linhas->Posiciona(i);
            if (linhas->Valor(repetido).Numero() == 0) soma += linhas->Valor(valor).Numero();
        }
        return soma;
    }

    static TMoeda TotalDasPartes(const TListaTitulos& lista, TTipoTitulo tipo) {
        // Works on the selection of a list that has already been filtered. The rows with the
        // totals are in the last dataset of the request, which `pedido` has to keep alive while
        // they are read.
        const TPedidoFast pedido = TotalPorParte(lista.Selecao(), tipo, {});
        TDados& meses = *pedido.Dados.back();
        TMoeda soma;
        for (int i = 0; i < meses.Linhas(); ++i) {
            meses.Posiciona(i);
            soma += meses.Valor(meses.Coluna("total")).Numero();
        }
        return soma;
    }

    void Compara(const QString& quem, TMoeda diz, TMoeda esperado) {
        if (!Confere(diz, esperado))
            Divergencias << QString("%1 says %2, and not %3").arg(quem, Texto(diz), Texto(esperado));
    }

    const TLivro& livro_;
    std::map<qint64, const TTitulo*> porIdentidade_;
};

}  // namespace

// An empty answer means that all agrees. The walk calls this after each step with a newly read
// book, so the checks that choose by the length of its log move on to another case as the log
// changes.
QStringList TotaisQueDivergem(const TLivro& livro) {
    TConferenteDeTotais conferente(livro);
    conferente.PartesSomamOTitulo();
    conferente.DivisoesEstaoJuntas();
    conferente.TransferenciasSaoInteiras();
    conferente.RecibosDizemOQueFoiPago();
    conferente.NinguemPagaMenosNoCartao();
    conferente.DemonstrativoConta();
    conferente.DemonstrativoDeCadaEmpresa();
    conferente.DreAbreOsSeusTitulos();
    conferente.ListasTotalizam();
    conferente.CadaPagamentoRespondePorSi();
    conferente.MesesSomamOTodo();
    conferente.PaginaDeCadaClienteConfere();
    conferente.MesaDeCobrancaCobraOVencido();
    conferente.CreditoContaOQueSeDeve();
    conferente.BorderoDizOQueSeDeve();
    return conferente.Divergencias;
}

}  // namespace torvic
