// The commands of the walk. Those of the accounts form go through the form, since what it shows and remembers is part
// of what is being tried; the others are called as rules, as another workstation would run them.

#include <QApplication>
#include <QRegularExpression>

#include "app/passeio/operadora.h"
#include "common/chaves/direitos.h"
#include "common/numeracao/numeracao.h"
#include "common/sessao/carga.h"
#include "common/titulos/valores.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "finance/acordos/acordo.h"
#include "finance/baixa/baixa_em_lote.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/boletos_avulsos.h"
#include "finance/comissao/lancar_comissao.h"
#include "finance/condicoes/lancamento.h"
#include "finance/condicoes/planos.h"
#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/distribuicao/partes.h"
#include "finance/lancamentos/clones.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/taxa_cartao.h"
#include "finance/vinculos/ordem_de_servico.h"
#include "maintenance/arquivamento/historico.h"
#include "maintenance/integridade/indexacao.h"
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

/// A receivable may have no client. In the multiple write-off, that means everybody's.
QString UmaParte(TOperadora& ana, const TLivro& livro) {
    if (ana.Lado == Receber && ana.UmaEm(8)) return {};
    return ana.UmDe(ana.Lado == Pagar ? Fornecedores : livro.Clientes.keys());
}

void Digita(TOperadora& ana, const char* campo, const QString& texto) {
    ana.Anota(QString("%1=%2").arg(campo, texto));
    ana.Form().RecPag()[campo].Digita(texto);
}

/// Goes to another title, which saves this one, and comes back.
bool SalvaSaindo(TOperadora& ana) {
    TDataset& titulos = ana.Form().RecPag();
    const qint64 recno = titulos.Recno();
    const int linha = titulos.Posicao() > 0 ? titulos.Posicao() - 1 : titulos.Posicao() + 1;
    ana.Anota("goes to another title");
    ClicaCelula(&ana.Form().Grade(), linha, "documento");
    if (!ana.Recusado && !ana.Form().PainelAberto()) titulos.Localiza("recno", recno);
    return true;
}

/// Types into the current title and saves it, unless a field refuses. So does a reload of the list.
bool Salva(TOperadora& ana, std::initializer_list<std::pair<const char*, QString>> campos) {
    for (const auto& [campo, texto] : campos) Digita(ana, campo, texto);
    if (ana.Recusado) return true;
    if (const TDataset& titulos = ana.Form().RecPag(); ana.UmaEm(3) && !titulos.Incluindo() && titulos.Total() > 1)
        return SalvaSaindo(ana);
    return ana.Aperta(ana.UmaEm(4) ? TComando::Refresh : TComando::Gravar);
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

/// An account into which a receivable may be paid; mostly one that numbers slips.
QString UmaConta(TOperadora& ana) {
    return ana.UmaEm(6) ? "CAIXA" : ana.UmDe(ana.Memoria.Contas).Nome;
}

/// "VISA" keeps a fee, which the program offers to take off the value of the titles that it pays.
QString UmaForma(TOperadora& ana) {
    if (ana.UmaEm(8)) return {};
    return ana.Memoria.NomeAtual(ana.UmaEm(6) ? "VISA" : "BOLETO");
}

/// What she then answered shows in the book: the value is `cheio`, or that less the fee.
void AceitaATaxa(TOperadora& ana, const TTitulo& titulo, TMoeda cheio, TEfeito& efeito) {
    efeito.Poe(titulo);
    if (titulo.ValorPrevisto != cheio &&
        titulo.ValorPrevisto != cheio - TaxaRetidaDe(cheio, titulo.FormaPagamento, titulo.Empresa))
        ana.Queixas << NomeDe(titulo) + " is worth neither its value nor that less the card's fee";
}

bool Lanca(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const TTitulo titulo{.Cliente = UmaParte(ana, livro), .ValorPrevisto = ana.Quantia()};
    ana.MudaPara(ana.Lado);
    const bool feito = ana.Aperta(TComando::Incluir) &&
                       Salva(ana, {{"cliente", titulo.Cliente},
                                   {"documento", QString("NF%1").arg(ana.Diario.size())},
                                   {"datavencimento", Texto(HojeDoPasseio + ana.Sorteia(60) - 30)},
                                   {"valorprevisto", Texto(titulo.ValorPrevisto)},
                                   {"custosecundario", ana.UmaEm(6) ? ana.Memoria.NomeAtual("RATEADO") : ""},
                                   {"formapagamento", UmaForma(ana)},
                                   {"clienteconta", UmaConta(ana)}});
    if (!feito || ana.Recusado) return false;
    // She sees it as it was stored.
    AceitaATaxa(ana, ana.Form().TituloAtual(), titulo.ValorPrevisto, efeito);
    return true;
}

/// What an activity's payment terms post for a card: the title without the fee, and the fee beside it.
bool VendeNoCartao(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const TMoeda cheio = ana.Quantia(), taxa = cheio.Percentual(3, 2);
    TTitulo titulo{.Tipo = Receber,
                   .Empresa = "MATRIZ",
                   .Cliente = ana.UmDe(livro.Clientes.keys()),
                   .Documento = QString("VN%1-F01").arg(ana.Diario.size()),
                   .DataDocumento = HojeDoPasseio,
                   .DataVencimento = HojeDoPasseio + ana.Sorteia(60) - 30,
                   .ValorPrevisto = cheio - taxa,
                   .FormaPagamento = ana.Memoria.NomeAtual("VISA"),
                   .ClienteConta = UmaConta(ana),
                   .ValorComTaxa = cheio};
    efeito.Poe(titulo);
    ana.EmOutraEstacao([&] {
        TTransacaoDeTitulos transacao;
        InsereTitulos({&titulo, 1});
        LancaTaxaCartao({.Titulo = titulo.Identidade,
                         .Documento = titulo.Documento,
                         .Empresa = titulo.Empresa,
                         .Cliente = titulo.Cliente,
                         .FormaPagamento = titulo.FormaPagamento,
                         .Hoje = HojeDoPasseio,
                         .Vencimento = titulo.DataVencimento,
                         .ClienteConta = titulo.ClienteConta,
                         .ValorTaxa = taxa,
                         .ValorTotal = cheio,
                         .SoTaxa = true});
        transacao.Confirma();
    });
    TalvezAtualiza(ana);
    return true;
}

/// An activity's value, in instalments: what its client owes for them, or has paid in cash, is that value.
bool CobraAtividade(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const QString numero = QString("AT-%1/a0").arg(ana.Diario.size(), 8, 10, QChar('0')),
                  cliente = ana.UmDe(livro.Clientes.keys());
    const TMoeda total = ana.Quantia();
    GravaSql({"insert into atendcli set numero=?,cliente=?,empresa='MATRIZ',total=?", numero, cliente, total});
    const QString forma = ana.Memoria.NomeAtual(ana.UmDe(QStringList{"VISA", "BOLETO", "DINHEIRO", "CHEQUE"}));
    ana.Anota(cliente + " " + Texto(total) + " by " + forma);
    ana.EmOutraEstacao([&] {
        const TDocumentoAPagar documento({.Tabela = "atendcli",
                                          .Numero = numero,
                                          .ClienteFornecedor = cliente,
                                          .EmpresaPadrao = "MATRIZ",
                                          .Vendedor = "ROSA",
                                          .Maquina = "a0",
                                          .Emissao = HojeDoPasseio,
                                          .Recebimento = true,
                                          .ContaCorrente = "CAIXA",
                                          .Paginas = {TCondicao::APrazo},
                                          .SemEntrada = true},
                                         HojeDoPasseio);
        const TFormasDePagamento formas = LeFormasDePagamento("MATRIZ");
        TParcelasAPagar parcelas = PagamentoPreDatado({.Numero = numero,
                                                       .Total = total,
                                                       .Hoje = HojeDoPasseio,
                                                       .Modelo = {.Cliente = cliente,
                                                                  .ClienteConta = UmaConta(ana),
                                                                  .CustoPrincipal = ana.Memoria.NomeAtual("RECEITAS")}},
                                                      {.Forma = forma,
                                                       .DataContagem = HojeDoPasseio + (ana.UmaEm(3) ? -10 : 0),
                                                       .Parcelas = 1 + ana.Sorteia(4),
                                                       .Frequencia = 10});
        for (TParcelaAPagar& parcela : parcelas) {
            if (ana.UmaEm(6)) parcela.FormaPagamento = ana.Memoria.NomeAtual("VISA");
            parcela = ConfereParcela(parcela, formas, HojeDoPasseio);
        }
        LancaCondicoes(documento, {.Emissao = HojeDoPasseio, .Parcelas = parcelas}, HojeDoPasseio);
    });
    TMoeda devido;
    for (const auto& [id, titulo] : TLivro::Le().Titulos) {
        if (livro.Titulos.contains(id) || !titulo.Documento.startsWith(numero)) continue;
        efeito.Poe(titulo);
        if (titulo.Vinculo.Como != TParentesco::Taxa) devido += titulo.ValorDevido();
    }
    if (devido != total) ana.Queixas << cliente + " owes " + Texto(devido) + " of " + Texto(total);
    TalvezAtualiza(ana);
    return true;
}

/// A client who does not pay by that card owes its fee too, and another company's card has its own.
bool MudaNoCartao(TOperadora& ana, const TLivro& livro, TEfeito& efeito, const char* campo, const QString& texto) {
    const auto escolhido = ana.Escolhe();
    if (!escolhido || !Salva(ana, {{campo, texto}}) || ana.Recusado) return false;
    const TTitulo antes = livro.Titulos.at(escolhido->Id), depois = TLivro::Le().Titulos.at(escolhido->Id);
    efeito.Tira(antes);
    if (antes.ValorPrevisto == depois.ValorPrevisto)
        efeito.Poe(depois);
    else
        AceitaATaxa(ana, depois, antes.ValorDevido(), efeito);
    return true;
}

bool MudaForma(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    return MudaNoCartao(ana, livro, efeito, "formapagamento", UmaForma(ana));
}

/// Ties a title to a service order. Another may be tied to the same one.
bool Fatura(TOperadora& ana, const TLivro&, TEfeito&) {
    const auto titulo = ana.Escolhe([](const TTitulo& t) { return t.DocumentoAuxiliar.isEmpty() && !t.Representa(); });
    if (!titulo) return false;
    ana.EmOutraEstacao([&] {
        GravaSql({"update recpag set documentoauxiliar=? where recno=? and coalesce(documentoauxiliar,'')=''",
                  "OS-0000000" + QString::number(ana.Sorteia(3)), titulo->Recno});
    });
    TalvezAtualiza(ana);
    return true;
}

/// Issues one for the title, which may be of a group.
bool EmiteOrdemDeServico(TOperadora& ana, const TLivro&, TEfeito&) {
    const auto titulo = ana.Escolhe([](const TTitulo& t) {
        return !t.Representa() && t.Vinculo.Como != TParentesco::Taxa && !t.EhOrigemDeDivisao() &&
               OrdemDoTitulo(t).isEmpty();
    });
    if (!titulo) return false;
    ana.EmOutraEstacao([&] {
        const QString ordem = GeraOrdemDeServico(*titulo, {.Codigo = "S1"});
        if (OrdemDoTitulo(LeTitulos({titulo->Recno}).at(0)) != ordem) ana.Queixas << "its order is not found";
    });
    TalvezAtualiza(ana);
    return true;
}

bool MudaValor(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto escolhido = ana.Escolhe();
    if (!escolhido) return false;
    TTitulo titulo = livro.ComAParteAtual(*escolhido);
    efeito.Tira(titulo);
    titulo.ValorPrevisto = ana.Quantia();
    if (!Salva(ana, {{"valorprevisto", Texto(titulo.ValorPrevisto)}}) || ana.Recusado) return false;
    // She may have said that a card's client pays that.
    const TTitulo salvo = LeTitulos({titulo.Recno}).at(0);
    if (salvo.ValorComTaxa == titulo.ValorPrevisto) titulo.ValorPrevisto = salvo.ValorPrevisto;
    efeito.Poe(titulo);
    return true;
}

/// Such a row goes with its title whoever has it.
bool EhTaxaDeCartao(const TTitulo& titulo) {
    return titulo.Vinculo.Como == TParentesco::Taxa &&
           (titulo.EhDistribuido() || titulo.ClienteConta == ContaInexistente);
}

bool MudaParte(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto escolhido = ana.Escolhe(std::not_fn(EhTaxaDeCartao));
    if (!escolhido) return false;
    const QString parte =
        FamiliaDoTipo(ana.Form().TipoAtual()) == TFamiliaTitulo::Comissao ? ana.UmDe(Vendedores) : UmaParte(ana, livro);
    // The name that she sees already is no change, whoever has the title by now.
    if (parte != escolhido->Cliente) {
        TTitulo titulo = livro.ComAParteAtual(*escolhido);
        efeito.Tira(titulo);
        titulo.Cliente = parte;
        // Given to another party, an excess paid back is a title of its own.
        if (titulo.Vinculo.Como == TParentesco::Taxa) titulo.Vinculo.Como = TParentesco::Saldo;
        efeito.Poe(titulo);
    }
    return Salva(ana, {{"cliente", parte}});
}

/// Works the panel that asks where the difference goes, if a save opened it, and gives the type that she chose.
TTipoTitulo LancaADiferenca(TOperadora& ana) {
    TPainelFlutuante* painel = ana.Form().PainelAberto();
    if (!painel) return Nenhum;
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    const TTipoTitulo tipo = ana.UmDe(TiposDaDiferenca(ana.Form().TipoAtual(), ana.Form().TituloAtual()));
    ana.Anota("difference to " + CodigoDoTipo(tipo));
    ControleDe<TRadio>(*painel)->DefineTexto(CodigoDoTipo(tipo));
    ControleDe<TRadio>(*painel)->AoAlterar();
    if (!EhQuitado(tipo)) ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoPasseio + 30);
    ControleDe<TCombo>(*painel, "DfContaCorrente")->DefineTexto("CAIXA");
    Clica(*painel, "Siga");
    return tipo;
}

bool PagaOutroValor(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto escolhido = ana.Escolhe();
    if (!escolhido) return false;
    const TTitulo titulo = livro.ComAParteAtual(*escolhido);
    const TMoeda valor = ana.Quantia();
    efeito.Paga(titulo, valor);
    ana.LancaDiferenca = ana.UmaEm(2);
    if (!Salva(ana, {{"valorreal", Texto(valor)}})) return false;

    const TTipoTitulo tipo = LancaADiferenca(ana);
    if (tipo != Nenhum && !EhQuitado(tipo))
        efeito.Poe(
            {.Tipo = tipo, .Cliente = titulo.Cliente, .ValorPrevisto = (valor - titulo.ValorPrevisto).Absoluto()});
    return true;
}

bool Quita(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto titulo = ana.UmaEm(2) ? ana.Escolhe() : Procura(ana, ana.Lado, std::not_fn(&TTitulo::Pago));
    if (!titulo) return false;
    efeito.Paga(livro.ComAParteAtual(*titulo), titulo->ValorEfetivo());
    if (titulo->Pago() || ana.UmaEm(2)) return ana.Aperta(ana.UmaEm(3) ? TComando::Conciliado : TComando::Realizado);
    const char* const coluna = ana.UmaEm(2) ? "datapagamento" : "conciliado";
    ana.Anota(QString("by a double click on ") + coluna);
    DuploClique(&ana.Form().Grade(), ana.Form().RecPag().Posicao(), coluna);
    return Salva(ana, {});
}

bool Estorna(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto escolhido = Procura(ana, TipoQuitado(ana.Lado), &TTitulo::Pago);
    if (!escolhido || !Salva(ana, {{"datapagamento", ""}})) return false;
    TTitulo titulo = livro.ComAParteAtual(*escolhido);
    efeito.Paga(titulo, 0);
    if (ana.Recusado || titulo.ValorComTaxa <= 0) return true;
    // It may have got another form than its card while it was paid, and is then owed whole if she says so.
    const TMoeda previsto = LeTitulos({titulo.Recno}).at(0).ValorPrevisto;
    titulo.ValorReal = {};
    titulo.DataPagamento = {};
    if (previsto != titulo.ValorComTaxa) return true;
    efeito.Tira(titulo);
    titulo.ValorPrevisto = previsto;
    efeito.Poe(titulo);
    return true;
}

bool Exclui(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto titulo = ana.Escolhe();
    if (titulo) efeito.Tira(livro.ComAParteAtual(*titulo));
    return titulo && ana.Aperta(TComando::Excluir);
}

/// Corrects a column that says nothing of who owes how much.
bool Corrige(TOperadora& ana, const char* campo, const QString& texto) {
    return ana.Escolhe() && Salva(ana, {{campo, texto}});
}

/// Into a title, perhaps a new one, which is not saved yet.
bool DigitaColunas(TOperadora& ana, const TLivro& livro) {
    if (ana.UmaEm(2)) {
        ana.MudaPara(ana.Lado);
        if (!ana.Aperta(TComando::Incluir)) return false;
        Digita(ana, "cliente", UmaParte(ana, livro));
        Digita(ana, "valorprevisto", Texto(ana.Quantia()));
        Digita(ana, "formapagamento", UmaForma(ana));
        Digita(ana, "clienteconta", UmaConta(ana));
    } else if (!ana.Escolhe(std::not_fn(EhTaxaDeCartao))) {
        return false;
    }
    for (int i = 2 + ana.Sorteia(3); i > 0 && !ana.Recusado; --i) {
        const std::pair<const char*, QString> colunas[] = {
            {"valorprevisto", Texto(ana.Quantia())},
            {"valorreal", ana.UmaEm(4) ? "" : Texto(ana.Quantia())},
            {"datapagamento", ana.UmaEm(3) ? "" : Texto(HojeDoPasseio - ana.Sorteia(20))},
            {"datavencimento", Texto(HojeDoPasseio + ana.Sorteia(60) - 30)},
            {"conciliado", ana.UmaEm(2) ? "SIM" : "NÃO"},
            {"formapagamento", ana.UmaEm(2) ? "REDESHOP" : UmaForma(ana)},
            {"custosecundario", ana.Memoria.NomeAtual(ana.UmaEm(2) ? "RATEADO" : "JUROS")},
            {"empresa", ana.UmaEm(2) ? "MATRIZ" : "FILIAL"},
            {"cliente", UmaParte(ana, livro)}};
        const auto& [campo, texto] = colunas[ana.Sorteia(std::size(colunas))];
        Digita(ana, campo, texto);
    }
    return !ana.Recusado;
}

bool DigitaEDesiste(TOperadora& ana, const TLivro& livro, TEfeito&) {
    if (!DigitaColunas(ana, livro) || !ana.Aperta(TComando::Cancelar)) return false;
    if (TLivro::Le().Conteudo != livro.Conteudo) ana.Queixas << "what was typed and cancelled changed the tables";
    return true;
}

/// Nobody else's money changes, and what remains to be paid is what the title's values leave.
bool DigitaVarios(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    if (!DigitaColunas(ana, livro)) return false;
    ana.LancaDiferenca = ana.UmaEm(2);
    if (!Salva(ana, {})) return false;
    LancaADiferenca(ana);
    if (ana.Recusado) return false;

    const TLivro depois = TLivro::Le();
    const TTitulo seu = depois.Titulos.at(ana.Form().TituloAtual().Id);
    if (const auto antes = livro.Titulos.find(seu.Id); antes != livro.Titulos.end()) efeito.Tira(antes->second);
    efeito.Poe(seu);
    for (const auto& [id, titulo] : depois.Titulos) {
        // The id of a share that the save deleted may be given again.
        const auto antes = livro.Titulos.find(id);
        if (id == seu.Id || (antes != livro.Titulos.end() && antes->second.Identidade == titulo.Identidade)) continue;
        efeito.Poe(titulo);
        // What was paid too much by card is the client's whole, with what the operator kept of it.
        const bool doTitulo = seu.ValorComTaxa <= 0 || (titulo.Tipo == Receber && seu.ValorReal < seu.ValorPrevisto);
        if (titulo.Vinculo == TVinculo{TParentesco::Saldo, seu.Identidade} && doTitulo &&
            titulo.ValorPrevisto != (seu.ValorReal - seu.ValorPrevisto).Absoluto())
            ana.Queixas << NomeDe(titulo) + " is not what remains of " + NomeDe(seu);
    }
    return true;
}

bool MudaDocumento(TOperadora& ana, const TLivro&, TEfeito&) {
    return Corrige(ana, "documento", ana.UmaEm(4) ? "NF1" : QString("NF%1").arg(ana.Diario.size()));
}

bool MudaConta(TOperadora& ana, const TLivro&, TEfeito&) {
    return Corrige(ana, "clienteconta", UmaConta(ana));
}

/// A cheque may bear the number of a slip.
bool MudaNumero(TOperadora& ana, const TLivro&, TEfeito&) {
    return Corrige(ana, "numerodocumento", ana.UmaEm(4) ? "" : QString::number(101 + ana.Sorteia(12)));
}

/// Of a service invoice. Erased, it says no more that a difference was dealt with.
bool MudaProtocolo(TOperadora& ana, const TLivro&, TEfeito&) {
    return Corrige(ana, "numeroprotocolo", ana.UmaEm(2) ? "" : "123");
}

bool MudaVencimento(TOperadora& ana, const TLivro&, TEfeito&) {
    return Corrige(ana, "datavencimento", Texto(HojeDoPasseio + ana.Sorteia(60) - 30));
}

bool MudaPagamento(TOperadora& ana, const TLivro&, TEfeito&) {
    return Procura(ana, TipoQuitado(ana.Lado), &TTitulo::Pago) &&
           Salva(ana, {{"datapagamento", Texto(HojeDoPasseio - ana.Sorteia(40))}});
}

bool MudaCentro(TOperadora& ana, const TLivro&, TEfeito&) {
    return ana.UmaEm(2) ? Corrige(ana, "custosecundario", ana.Memoria.NomeAtual(ana.UmaEm(2) ? "RATEADO" : "JUROS"))
                        : Corrige(ana, "custoprincipal", ana.Memoria.NomeAtual(ana.UmaEm(2) ? "RECEITAS" : "OBRAS"));
}

/// Most titles are of that kind already. Those that are not have a place in a group.
bool MudaTipoDeLancamento(TOperadora& ana, const TLivro&, TEfeito&) {
    return Corrige(ana, "tipolancamento", Lancamento::Normal);
}

bool MudaEmpresa(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    return MudaNoCartao(ana, livro, efeito, "empresa", ana.UmaEm(2) ? "MATRIZ" : "FILIAL");
}

/// What she goes on seeing is then out of date.
bool MudaEmOutraEstacao(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    bool mudou = false;
    ana.ComOutroForm([&] {
        mudou = ana.UmDe(std::array{MudaValor, MudaParte, MudaForma, DigitaVarios, MudaVencimento, MudaConta, Quita,
                                    Estorna, Exclui})(ana, livro, efeito);
    });
    return mudou;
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
    const std::array deLado =
        ana.Lado == Pagar ? std::array{NaoPagar, ComissaoPagar, ComissaoPaga} : std::array{Perdido, Perdido, Perdido};
    ana.MudaPara(ana.UmaEm(5) ? ana.UmDe(deLado) : ana.UmaEm(2) ? ana.Lado : TipoQuitado(ana.Lado));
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

/// Not the interest that a return posted, which has the number of its title's slip. If somebody reopens it, and deletes
/// that number, the window gives it another one, but the program remits no such slip, and the other end of an exchange
/// does not know it. Nobody bills interest that was paid already; a clone of it can have a slip.
bool TemBoletoProprio(const TTitulo& titulo) {
    return titulo.Vinculo.Como != TParentesco::Banco;
}

/// What the window that `abre` opens has numbered, and sends to the bank if asked to.
bool EmiteNaJanela(TOperadora& ana, bool remete, const TAcao& abre) {
    std::vector<TBoleto> boletos;
    ana.NaJanela = [&](QWidget& janela) {
        boletos = BoletosGravados();
        if (!remete) return;
        Clica(dynamic_cast<TBoletoBancario&>(janela).CkLote);
        Clica(janela, "Siga");
    };
    abre();
    // The window numbers them as it opens. What it asks afterwards is whether to print them.
    if (!boletos.empty()) ana.Recusado = false;
    const TLivro livro = TLivro::Le();
    for (const TBoleto& boleto : boletos) {
        const auto titulo = std::ranges::find_if(livro.Titulos, [&](const auto& item) {
            const TTitulo& t = item.second;
            return t.Tipo == Receber && !t.Pago() && t.ClienteConta == boleto.Conta &&
                   t.NumeroDocumento == boleto.Numero && t.Documento == boleto.Documento &&
                   t.Cliente == boleto.Cliente && t.ValorPrevisto == boleto.Valor;
        });
        if (titulo == livro.Titulos.end()) continue;  // the second copy of one that was paid
        if (!TemBoletoProprio(titulo->second)) continue;
        const TChaveDeBoleto chave{ana.Memoria.ContaDe(boleto.Conta)->Banco, boleto.Numero};
        const auto [dono, novo] = ana.Bancos.Boletos.emplace(chave, titulo->second);
        (novo ? ana.Memoria.Emitidos : ana.Memoria.Ouvidos).insert(chave);
        if (!novo && dono->second.Identidade != titulo->second.Identidade)
            ana.Queixas << "slip " + boleto.Numero + " of " + boleto.Conta + " was issued before, for another title";
    }
    return !boletos.empty();
}

bool Emite(TOperadora& ana, bool remete) {
    ana.MudaPara(Receber);
    const auto comBoleto = [&](const TTitulo& t) {
        return t.FormaPagamento == ana.Memoria.NomeAtual("BOLETO") && ana.Memoria.ContaDe(t.ClienteConta);
    };
    // A long list is seldom all of one account.
    if (SemMarcas() && !ana.UmaEm(4) && Procura(ana, Receber, comBoleto))
        DuploClique(&ana.Form().Grade(), ana.Form().RecPag().Posicao(), "documento");
    return !ana.Recusado && EmiteNaJanela(ana, remete, [&] { ana.Aperta(TComando::Boleto); });
}

/// Of one client's titles, paid or not, as from the activity that they bill.
bool ImprimeOutraVia(TOperadora& ana, const TLivro& livro, TEfeito&) {
    const auto titulo = ana.Escolhe([&](const TTitulo& t) { return ana.Memoria.ContaDe(t.ClienteConta); });
    if (!titulo) return false;
    std::vector<qint64> recnos;
    for (const auto& [id, outro] : livro.Titulos) {
        const bool outraConta = outro.ClienteConta != titulo->ClienteConta && !ana.UmaEm(12);
        if (!livro.Arquivados.contains(id) && outro.Cliente == titulo->Cliente && !outraConta &&
            !outro.FormaPagamento.isEmpty())
            recnos.push_back(outro.Recno);
    }
    return EmiteNaJanela(ana, false, [&] { ana.EmOutraEstacao([&] { ImprimeBoletosAvulsos("recpag", recnos); }); });
}

/// The client may still pay the former one.
bool TrocaBoleto(TOperadora& ana, const TLivro&, TEfeito&) {
    const auto titulo =
        Procura(ana, Receber, [](const TTitulo& t) { return !t.NumeroDocumento.isEmpty() && TemBoletoProprio(t); });
    // That of a paid one may have to wait until its difference is posted.
    if (!titulo || !Salva(ana, {{"numerodocumento", ""}}) || ana.Recusado || ana.Form().PainelAberto()) return false;
    if (ana.UmaEm(4)) return true;
    if (SemMarcas() && ana.Form().RecPag().Localiza("recno", titulo->Recno))
        DuploClique(&ana.Form().Grade(), ana.Form().RecPag().Posicao(), "documento");
    Emite(ana, ana.UmaEm(2));
    ana.Recusado = false;  // the number is deleted in any case
    return true;
}

/// Whether this installation must know whose that slip is. Of another one's it has only the number and the document.
bool Conhece(const TOperadora& ana, const TChaveDeBoleto& boleto, const TTitulo& titulo) {
    if (ana.Memoria.Emitidos.contains(boleto)) return true;
    const TTitulo& emitido = ana.Bancos.Boletos.at(boleto);
    return ana.Memoria.Ouvidos.contains(boleto) && titulo.ClienteConta == emitido.ClienteConta &&
           titulo.FormaPagamento == emitido.FormaPagamento && !titulo.Documento.isEmpty() &&
           titulo.Documento == emitido.Documento;
}

/// The others say that the bank has the slip, or refused it or wrote it off.
bool EhPagamento(const boleto::TPagamentoDeTeste& linha) {
    return linha.Ocorrencia.empty();
}

/// A payment is booked, whole, on the title that its slip was issued for, if that is still open; and on no other. A
/// file that was cut short is refused.
void LeRetorno(TOperadora& ana, const TRetornoDoBanco& retorno, bool cortado, const TLivro& livro, TEfeito& efeito) {
    std::string bytes = MontaRetorno(ContaDeTeste(retorno.Banco), boleto::c400, retorno.Pagamentos);
    if (cortado) bytes.resize(bytes.size() - 500);
    std::vector<TContaDeBoleto> contas = ana.Memoria.Contas;
    std::erase_if(contas, [&](const TContaDeBoleto& conta) { return conta.Banco != retorno.Banco; });
    TPedidoDeRetorno pedido = PedidoCompleto(bytes, ana.UmDe(contas).Nome);
    ana.Anota("read into " + pedido.Conta);
    if (ana.UmaEm(3)) pedido.Juros = pedido.Tarifa = {};
    TLivro lido;
    ana.EmOutraEstacao([&] {
        ana.Anota(LerRetornoBaixa(pedido).join('\n'));
        lido = TLivro::Le();
        LerRetornoBaixa(pedido);
        if (TLivro::Le().Conteudo != lido.Conteudo) ana.Queixas << "the same return, read once more, changed something";
    });

    std::set<qint64> pagos;
    for (const auto& pagamento : retorno.Pagamentos) {
        if (!EhPagamento(pagamento)) continue;
        const TChaveDeBoleto boleto{retorno.Banco, ParaQt(pagamento.NossoNumero)};
        const TTitulo* const titulo = livro.Titulo(ana.Bancos.Boletos.at(boleto).Identidade);
        // It may have two slips, as one whose number was changed.
        if (!titulo || titulo->Tipo != Receber || titulo->Pago() || pagos.contains(titulo->Id)) continue;
        if (!Conhece(ana, boleto, *titulo) &&
            !Existe("fatotitulo", {"id_titulo=? and numero=? and fato='P'", titulo->Identidade, boleto.second}))
            continue;
        pagos.insert(titulo->Id);
        // Interest that an earlier reading of this slip's payment posted in a row of its own is there still, and is
        // paid again if it was reopened. Where each end of an exchange issued a slip for the title, each payment brings
        // its own.
        const auto juros = std::ranges::find_if(livro.Titulos, [&](const auto& item) {
            const TTitulo& t = item.second;
            return t.Vinculo == TVinculo{TParentesco::Banco, titulo->Identidade} && TipoAberto(t.Tipo) == Receber &&
                   (t.NumeroDocumento == boleto.second ||
                    Existe("fatotitulo", {"id_titulo=? and numero=? and fato='L'", t.Identidade, boleto.second}));
        });
        const bool comJuros = juros != livro.Titulos.end();
        if (comJuros && !juros->second.Pago()) efeito.Paga(juros->second, pagamento.Juros);
        efeito.Paga(*titulo, pagamento.Pago() - (comJuros ? pagamento.Juros : 0));
    }
}

/// As the bank has it.
std::string DocumentoDoBoleto(const QString& numero, const TTitulo& titulo) {
    static const QRegularExpression Zeros(R"(\b0+(?=\d))");
    QString documento = titulo.Documento.isEmpty() ? numero : titulo.Documento;
    return documento.remove(Zeros).right(10).toStdString();
}

bool Retorno(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    std::vector<TChaveDeBoleto> boletos;
    const boleto::TTipoCobranca banco = ana.UmDe(ana.Memoria.Contas).Banco;
    for (const auto& [chave, id] : ana.Bancos.Boletos) {
        if (chave.first == banco) boletos.push_back(chave);
    }
    for (const TRetornoDoBanco& retorno : ana.Bancos.Retornos) {
        for (const auto& pagamento : retorno.Pagamentos)
            if (EhPagamento(pagamento))
                std::erase(boletos, TChaveDeBoleto{retorno.Banco, ParaQt(pagamento.NossoNumero)});
    }
    if (boletos.empty()) return false;
    TRetornoDoBanco& retorno = ana.Bancos.Retornos.emplace_back(banco);
    do {
        const auto boleto = boletos.begin() + ana.Sorteia(std::ssize(boletos));
        const TTitulo& emitido = ana.Bancos.Boletos[*boleto];
        const TTitulo* const titulo = livro.Titulo(emitido.Identidade);
        retorno.Pagamentos.push_back(
            {.NossoNumero = boleto->second.toStdString(),
             .Valor = ana.UmaEm(4) ? ana.Quantia() : (titulo ? *titulo : emitido).ValorPrevisto.Arredondada(),
             .Juros = ana.Sorteia(3),
             .Desconto = ana.UmaEm(4) ? 0.5_rs : 0_rs,
             .Tarifa = ana.Sorteia(2),
             .NumeroDocumento = DocumentoDoBoleto(boleto->second, emitido),
             .Pagamento = HojeDoPasseio,
             .Ocorrencia = ana.UmaEm(3) ? ana.UmDe(std::array{"02", "03", "09"}) : ""});
        boletos.erase(boleto);
    } while (!boletos.empty() && ana.UmaEm(2));
    LeRetorno(ana, retorno, ana.UmaEm(10), livro, efeito);
    TalvezAtualiza(ana);
    return true;
}

bool RetornosRepetidos(TOperadora& ana, const TLivro&, TEfeito& efeito) {
    std::vector<TRetornoDoBanco> retornos = ana.Bancos.Retornos;
    // What a slip with several payments brings depends on what became of the others.
    std::erase_if(retornos, [&](const TRetornoDoBanco& retorno) {
        return std::ranges::any_of(retorno.Pagamentos, [&](const auto& pagamento) {
            const TChaveDeBoleto boleto{retorno.Banco, ParaQt(pagamento.NossoNumero)};
            return ana.Bancos.Devolvidos.contains(boleto) || ana.Bancos.PagosDeNovo.contains(boleto);
        });
    });
    // A title that was reopened may have been paid by two slips.
    for (const TRetornoDoBanco& retorno : retornos) LeRetorno(ana, retorno, false, TLivro::Le(), efeito);
    TalvezAtualiza(ana);
    return !retornos.empty();
}

TMoeda RecebidoDeClientes(const TLivro& livro) {
    TEfeito soma;
    for (const auto& [id, titulo] : livro.Titulos) soma.Poe(titulo);
    TMoeda total;
    for (const QString& nome : livro.Clientes.keys() + QStringList("")) total += soma.Posicoes[nome].Pago;
    return total;
}

/// A return with that entry alone, read into an account of its bank. Returns its report.
QString LeLancamentoDoBanco(TOperadora& ana, boleto::TTipoCobranca banco, const boleto::TPagamentoDeTeste& lancamento) {
    std::vector<TContaDeBoleto> contas = ana.Memoria.Contas;
    std::erase_if(contas, [&](const TContaDeBoleto& conta) { return conta.Banco != banco; });
    const TPedidoDeRetorno pedido =
        PedidoCompleto(MontaRetorno(ContaDeTeste(banco), boleto::c400, {lancamento}), ana.UmDe(contas).Nome);
    QString relatorio;
    ana.EmOutraEstacao([&] { relatorio = LerRetornoBaixa(pedido).join('\n'); });
    ana.Anota(Texto(lancamento.Pago()) + " of slip " + ParaQt(lancamento.NossoNumero) + "\n" + relatorio);
    return relatorio;
}

/// The payments that returns brought, except those of `fora`.
std::vector<std::pair<boleto::TTipoCobranca, boleto::TPagamentoDeTeste>> PagamentosLidos(
    const TOperadora& ana, const std::set<TChaveDeBoleto>& fora = {}) {
    std::vector<std::pair<boleto::TTipoCobranca, boleto::TPagamentoDeTeste>> pagos;
    for (const TRetornoDoBanco& retorno : ana.Bancos.Retornos) {
        for (const auto& pagamento : retorno.Pagamentos)
            if (EhPagamento(pagamento) && !fora.contains({retorno.Banco, ParaQt(pagamento.NossoNumero)}))
                pagos.emplace_back(retorno.Banco, pagamento);
    }
    return pagos;
}

/// What such an entry does is judged by the sum of the payments, against what the report says.
void AceitaDoBanco(const TLivro& antes, const TLivro& depois, TEfeito& efeito) {
    efeito.PeloBanco = true;
    for (const auto& [id, titulo] : antes.Titulos) efeito.Tira(titulo);
    for (const auto& [id, titulo] : depois.Titulos) efeito.Poe(titulo);
}

/// The bank takes a payment back. The book has that much less, or the report tells her to see to it.
bool BancoDevolve(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    auto pagos = PagamentosLidos(ana, ana.Bancos.Devolvidos);
    // One that found no open title is in no book, and her report said so.
    std::erase_if(pagos, [&](const auto& item) {
        const auto& [banco, pagamento] = item;
        const QString numero = ParaQt(pagamento.NossoNumero);
        return banco != boleto::cobBradesco ||
               !Existe("fatotitulo", {"id_titulo=? and numero=? and valor=? and fato in ('P','H')",
                                      ana.Bancos.Boletos.at({banco, numero}).Identidade, numero, pagamento.Pago()});
    });
    if (pagos.empty()) return false;
    const auto [banco, pagamento] = ana.UmDe(pagos);
    ana.Bancos.Devolvidos.emplace(banco, ParaQt(pagamento.NossoNumero));
    boleto::TPagamentoDeTeste estorno = pagamento;
    estorno.Ocorrencia = "22";
    estorno.Tarifa = 0;
    estorno.Pagamento = estorno.Credito = HojeDoPasseio;
    const QString relatorio = LeLancamentoDoBanco(ana, banco, estorno);
    const TLivro depois = TLivro::Le();
    const bool desfez =
        relatorio.contains("A baixa foi desfeita") || relatorio.contains("continua baixado pelo outro pagamento");
    const TMoeda saiu = RecebidoDeClientes(livro) - RecebidoDeClientes(depois);
    if (desfez ? saiu != estorno.Pago() : saiu != 0 && saiu != estorno.Juros)
        ana.Queixas << "the book has " + Texto(saiu) + " less, of " + Texto(estorno.Pago());
    if (desfez) {
        LeLancamentoDoBanco(ana, banco, pagamento);
        if (RecebidoDeClientes(TLivro::Le()) != RecebidoDeClientes(depois))
            ana.Queixas << "the payment that the bank took back came in again";
    }
    AceitaDoBanco(livro, TLivro::Le(), efeito);
    TalvezAtualiza(ana);
    return true;
}

/// Somebody pays a slip that was paid before. All that the bank credits is in the book, or the report says that it is
/// not.
bool PagaDeNovo(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto pagos = PagamentosLidos(ana);
    if (pagos.empty()) return false;
    auto [banco, outro] = ana.UmDe(pagos);
    ana.Bancos.PagosDeNovo.emplace(banco, ParaQt(outro.NossoNumero));
    outro.Juros = outro.Desconto = outro.Tarifa = 0;
    outro.Pagamento = outro.Credito = HojeDoPasseio;
    outro.Valor = ana.UmaEm(2) ? ana.Quantia() : outro.Valor + 0.01_rs * ana.Sorteia(3);
    const bool baixou = !LeLancamentoDoBanco(ana, banco, outro).contains("Pagamentos que não baixaram título");
    const TLivro depois = TLivro::Le();
    const TMoeda entrou = RecebidoDeClientes(depois) - RecebidoDeClientes(livro);
    if (entrou != (baixou ? outro.Pago() : TMoeda()))
        ana.Queixas << "the book has " + Texto(entrou) + " more, of " + Texto(outro.Pago());
    LeLancamentoDoBanco(ana, banco, outro);
    if (TLivro::Le().Conteudo != depois.Conteudo) ana.Queixas << "the same payment, read once more, changed something";
    AceitaDoBanco(livro, depois, efeito);
    TalvezAtualiza(ana);
    return true;
}

/// A seller has one commission on a title.
bool Comissiona(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const auto titulo = ana.Escolhe();
    if (!titulo) return false;
    const QString vendedor = ana.UmDe(Vendedores);
    ana.NaJanela = [&](QWidget& janela) {
        auto& form = dynamic_cast<TFrmCprLancarComissao&>(janela);
        form.CbVendedor->DefineTexto(vendedor);
        Preenche(form.Percentual, "10");
        if (ana.UmaEm(2)) form.DtPagamento->Limpa();
        Clica(form, "Siga");
        if (form.isVisible()) form.close();
    };
    if (!ana.Aperta(TComando::Comissao) || ana.Recusado) return false;
    for (const auto& [id, comissao] : TLivro::Le().Titulos) {
        if (livro.Titulos.contains(id) || comissao.Cliente != vendedor) continue;
        efeito.Poe(comissao);
        for (const auto& [outra, origem] : ana.Memoria.Comissoes) {
            if (origem == titulo->Id && livro.Titulos.at(outra).Cliente == vendedor)
                ana.Queixas << vendedor + " has two commissions on " + NomeDe(*titulo);
        }
        ana.Memoria.Comissoes[id] = titulo->Id;
    }
    return true;
}

bool Recibo(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const std::vector<TTitulo> marcados = Marcados(ana, livro, efeito);
    ana.NaJanela = [&](QWidget& janela) {
        auto& recibo = dynamic_cast<TReciboNovo&>(janela);
        TMoeda acrescimos;
        bool comTaxa = false;
        for (const TTitulo& marcado : marcados) {
            const TTitulo titulo = livro.ComAParteAtual(marcado);
            if (titulo.Pago() || titulo.Tipo == Recebido || ana.Lado == Pagar) continue;
            const auto [multa, juros] =
                AcrescimosDoAtraso(titulo.ValorPrevisto, titulo.DataVencimento, HojeDoPasseio, TEncargos::DaFirma());
            efeito.Paga(titulo, titulo.ValorPrevisto + multa + juros);
            acrescimos += multa + juros;
            comTaxa |= titulo.ValorComTaxa > 0;
        }
        // A card's operator keeps its part of them too.
        if (ana.Lado == Receber && !comTaxa && acrescimos != recibo.RcMulta->Valor() + recibo.RcJuros->Valor())
            ana.Queixas << "the receipt asks for more than it books, or for less";
        recibo.CkBaixaAutomatica->Marca(ana.Lado == Receber);
        Clica(recibo, "Imprimir");
    };
    return !marcados.empty() && ana.Aperta(TComando::Recibo);
}

/// Who pays otherwise than by the card whose fee was taken off pays the whole.
TMoeda ValorNaForma(const TTitulo& titulo, const QString& forma) {
    if (forma.isEmpty() || titulo.ValorComTaxa <= 0 || Iguais(titulo.FormaPagamento, forma) || titulo.EmGrupoManual())
        return titulo.ValorPrevisto;
    const TMoeda taxa = titulo.ValorComTaxa.Percentual(TaxaDaForma(forma, titulo.Empresa), 2);
    return (titulo.ValorComTaxa - taxa).Arredondada();
}

bool BaixaEmLote(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    const TData inicio = HojeDoPasseio + ana.Sorteia(60) - 40;
    const TSelecaoDeBaixa selecao{
        .Tipo = ana.Lado, .Inicio = inicio, .Fim = inicio + 20, .Cliente = UmaParte(ana, livro)};
    const TComplementoDeBaixa complemento{.Pagamento = ana.UmaEm(3) ? TData() : HojeDoPasseio,
                                          .Conciliado = ana.UmaEm(3),
                                          .ClienteConta = ana.UmaEm(3) ? UmaConta(ana) : QString(),
                                          .TipoLancamento = ana.UmaEm(2) ? Lancamento::Normal : QString(),
                                          .FormaPagamento = ana.UmaEm(2) ? UmaForma(ana) : QString()};
    ana.Anota("paid by " + complemento.FormaPagamento);
    for (const auto& [id, titulo] : livro.Titulos) {
        if (titulo.Tipo == ana.Lado && !titulo.Pago() &&
            (selecao.Cliente.isEmpty() || titulo.Cliente == selecao.Cliente) &&
            titulo.DataVencimento >= selecao.Inicio && titulo.DataVencimento <= selecao.Fim) {
            efeito.Paga(titulo, ValorNaForma(titulo, complemento.FormaPagamento));
        }
    }
    qint64 baixados = 0;
    ana.EmOutraEstacao([&] { baixados = BaixaTitulos(selecao, complemento); });
    TalvezAtualiza(ana);
    return baixados > 0;
}

/// Presses the button and, if its panel opens, runs it with two rows, which it returns.
std::vector<TTitulo> DivideEmDois(TOperadora& ana, TComando comando, bool pagaUma) {
    TPainelFlutuante* painel = ana.Aperta(comando) ? ana.Form().PainelAberto() : nullptr;
    if (!painel) return {};
    TDataset& linhas = *ControleDe<TGrade>(*painel)->Dataset();
    linhas["valorprevisto"].Digita(Formatada(linhas["valorprevisto"].Moeda() / 3));
    if (pagaUma) linhas["datapagamento"].Digita(Texto(HojeDoPasseio));
    Clica(*painel, "Incluir");
    if (!ana.Recusado) Clica(*painel, "Salvar");
    // Each party and each payment has rows of its own.
    QAbstractButton* const siga = BotaoDe(*painel, "Siga Distribuir (Alt +D)");
    for (int i = 0; i < 50 && !ana.Recusado && !siga->isEnabled(); ++i) {
        Clica(*painel, "Incluir");
        if (!ana.Recusado) Clica(*painel, "Salvar");
    }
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

    for (const TTitulo& origem : origens) {
        // The panel reads them anew.
        efeito.Tira(livro.ComAParteAtual(origem));
        if (origem.Pago()) ana.Memoria.PagosNaDivisao[origem.Id] = origem;
    }
    for (TTitulo parte : partes) {
        parte.Tipo = ana.Lado;
        efeito.Poe(parte);
    }
    for (const auto& [id, titulo] : TLivro::Le().Titulos) {
        if (!livro.Titulos.contains(id) && titulo.Pago()) ana.Memoria.PagosNaDivisao[id] = titulo;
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
        const auto nascido = ana.Memoria.PagosNaDivisao.find(id);
        const bool daDistribuicao =
            nascido != ana.Memoria.PagosNaDivisao.end() && nascido->second.MesmaSituacao(titulo);
        if (daDistribuicao) efeito.PagamentosProprios.insert(id);
        if (titulo.DocumentoAuxiliar.endsWith('$'))
            titulo.ValorReal = nascido->second.ValorReal;  // whatever was deleted of it meanwhile
        else if (!daDistribuicao)
            titulo.ValorReal = {}, titulo.DataPagamento = {};
        titulo.TipoLancamento = Lancamento::Normal;
        if (titulo.Tipo == Nenhum) titulo.Tipo = ana.Lado;  // its part was given up, and it is owed again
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
    efeito.Poe({.Tipo = TipoAberto(titulo->Tipo),
                .Cliente = titulo->Cliente,
                .ValorPrevisto = titulo->ValorPrevisto * quantos});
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
        if (titulo.Tipo == ana.Form().TipoAtual())
            efeito.Paga(livro.ComAParteAtual(titulo), TCustodia{HojeDoPasseio, 3}.ValorDe(titulo));
    }
    Preenche(ControleDe(*painel, "TaxaCustodia"), "3");
    ControleDe<TCombo>(*painel, "ContaCustodia")->DefineTexto(UmaConta(ana));
    ControleDe<TCombo>(*painel, "FormaCustodia")->DefineTexto(ana.Memoria.NomeAtual("BOLETO"));
    Clica(*painel, "Simular Custódia");
    if (!ana.Recusado) Clica(*painel, "Siga Distribuir (Alt +D)");
    return true;
}

/// Now and then to a name that another row has.
QString Renomeia(TOperadora& ana, TDataset& dados, const QString& campo, const QString& antigo, const QString& tomado) {
    const QString novo = ana.UmaEm(4) ? tomado : antigo.left(4).trimmed() + QString::number(ana.Diario.size());
    ana.Anota(antigo + " to " + novo);
    ana.EmOutraEstacao([&] {
        // The till and a company's slip account may share a name: hers is the one that numbers slips.
        dados.Localiza([&](const TRegistro& linha) {
            return Iguais(linha[campo].Texto(), antigo) &&
                   (campo != "clienteconta" || linha["nossonumero"].Inteiro() > 0);
        });
        dados[campo].Digita(novo);
        dados.Grava();
    });
    if (!ana.UmaEm(3)) ana.Reabre();
    return novo;
}

bool Parcela(TOperadora& ana, const TLivro& livro, TEfeito& efeito) {
    std::vector<TTitulo> devidos;
    for (const auto& [id, titulo] : livro.Titulos) {
        if (titulo.AReceber() && livro.Clientes.contains(titulo.Cliente)) devidos.push_back(titulo);
    }
    if (devidos.empty()) return false;
    const TTitulo devido = ana.UmDe(devidos);
    TAcordo acordo{.Cliente = {.Fantasia = devido.Cliente}, .Empresa = devido.Empresa};
    acordo.Titulos = TitulosNegociaveis(acordo.Cliente.Fantasia, acordo.Empresa, HojeDoPasseio);
    std::erase_if(acordo.Titulos, [&](const TTituloNegociavel&) { return ana.UmaEm(2); });
    acordo.Negociado = std::max(acordo.Corrigido(), acordo.Principal());
    acordo.ComEntrada = ana.UmaEm(2);
    acordo.FormaDaEntrada = ana.Memoria.NomeAtual("VISA");
    acordo.Classificacao = {ana.Memoria.NomeAtual("BOLETO"), UmaConta(ana)};
    const TMoeda entrada = acordo.ComEntrada ? acordo.Negociado.Percentual(20, 2) : 0;
    acordo.Plano = GeraPlano({acordo.Negociado, entrada, HojeDoPasseio, 1 + ana.Sorteia(3), HojeDoPasseio + 10});
    for (const TTituloNegociavel& antigo : acordo.Titulos) efeito.Tira(antigo.Titulo);
    efeito.Posicoes[acordo.Cliente.Fantasia].Aberto += acordo.Negociado - entrada;
    efeito.Posicoes[acordo.Cliente.Fantasia].Pago +=
        entrada - TaxaRetidaDe(entrada, acordo.FormaDaEntrada, acordo.Empresa);
    ana.EmOutraEstacao([&] { LancaAcordo(acordo, HojeDoPasseio); });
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

/// Of that table, as its editor does it.
QString RenomeiaNaTabela(TOperadora& ana, const char* tabela, const QString& campo, const QString& antigo,
                         const QString& tomado) {
    TTabela dados(CatalogoTabelas().Ficha(tabela));
    dados.AoRecusar = [](const TRecusa& recusa, const TFormaRecusa&) { Adverte(recusa.what()); };
    dados.Abre({});
    return Renomeia(ana, dados.Dados, campo, antigo, tomado);
}

bool RenomeiaConta(TOperadora& ana, const TLivro& livro, TEfeito&) {
    // An account that no title names may take the name of another.
    if (livro.Titulos.empty()) return false;
    QString& nome = ana.Memoria.Contas[ana.Sorteia(std::ssize(ana.Memoria.Contas))].Nome;
    nome = RenomeiaNaTabela(ana, "conta", "clienteconta", nome, "CAIXA");
    return true;
}

/// Not those under which the returns post what they find.
bool RenomeiaClassificacao(TOperadora& ana, const TLivro&, TEfeito&) {
    const struct {
        const char* Tabela;
        const char* Nome;
        const char* Tomado;
    } nomes[] = {{"formapag", "VISA", "DINHEIRO"},
                 {"formapag", "BOLETO", "DINHEIRO"},
                 {"ccustos", "RATEADO", "JUROS"},
                 {"ccustop", "OBRAS", "RECEITAS"}};
    const auto& [tabela, nome, tomado] = nomes[ana.Sorteia(std::ssize(nomes))];
    ana.Memoria.Nomes[nome] = RenomeiaNaTabela(ana, tabela, "descricao", ana.Memoria.NomeAtual(nome), tomado);
    return true;
}

/// Nobody's money changes, whichever table holds the titles.
template <TSentido Sentido>
bool MudaDeTabela(TOperadora& ana, const TLivro&, TEfeito&) {
    TArquivados movidos;
    ana.EmOutraEstacao([&] {
        QStringList tipos{"Contas Recebidas", "Contas Pagas", "Comissões Pagas"};
        if (ana.UmaEm(2)) tipos = {ana.UmDe(tipos)};
        ana.Anota(tipos.join(", "));
        movidos = Arquiva({.Sentido = Sentido,
                           .Tipos = tipos,
                           .ApenasConciliado = ana.UmaEm(3),
                           .Inicio = HojeDoPasseio - ana.Sorteia(60),
                           .Fim = HojeDoPasseio + ana.Sorteia(60)});
    });
    TalvezAtualiza(ana);
    return movidos.Registros > 0;
}

/// Those of a chart entry, among the companies. Titles keep their shares until somebody saves them.
bool MudaRateio(TOperadora& ana, const TLivro&, TEfeito&) {
    const QString plano = ana.Memoria.NomeAtual("RATEADO"), empresa = ana.UmaEm(2) ? "" : "FILIAL";
    GravaSql({"delete from rateio where secundario=? and coalesce(empresarateio,'')=?", plano, empresa});
    for (int resta = 100, cota = 0; resta > 0 && !ana.UmaEm(4); resta -= cota) {
        cota = 1 + ana.Sorteia(resta);
        ana.Anota(QString("%1% of those of [%2]").arg(cota).arg(empresa));
        GravaSql({"insert into rateio (secundario,empresarateio,empresa,percentual) values (?,?,?,?)", plano, empresa,
                  ana.UmDe(Variaveis.EmpresaVisivel), cota});
    }
    return true;
}

/// A firm that has worked without one of its settings turns it on, or goes back.
bool MudaConfiguracao(TOperadora& ana, const TLivro&, TEfeito&) {
    if (ana.UmaEm(2)) {
        const QString interruptor = ana.UmDe(QStringList{
            "baixausarvalorprevisto", "contacorrenteviculada", "financeirohistoricoincremental",
            "financeiromanterfiltro", "financeironumerarclone", "mudadiautil", "numeracaomultiempresa",
            "obrigatoriolancardiferenca", "recebermensagemexisteboleto", "vidaclientebaixacartaovalorcheio"});
        const bool liga = ana.UmaEm(2);
        ana.Anota(interruptor + (liga ? " on" : " off"));
        DefineInterruptor(interruptor, liga);
    } else {
        const std::pair<const char*, QString> colunas[] = {
            {"contaclientedefaultr", UmaConta(ana)},
            {"custosecundariodefaultr", ana.Memoria.NomeAtual("RATEADO")},
            {"historicodefaultr", "SECUNDARIO"},
            {"cartaoprincipal", ana.Memoria.NomeAtual("OBRAS")},
            {"multaatraso", "5"},
            {"jurosmora", "0.1"}};
        const auto& [coluna, texto] = colunas[ana.Sorteia(std::size(colunas))];
        const TValor valor = ana.UmaEm(2) ? TValor(texto) : TValor();
        ana.Anota(QString("%1=%2").arg(coluna, valor.Texto()));
        GravaSql({"update configferrolimbado set ?=?", Identificador(coluna), valor});
        CarregaFinanceiro();
    }
    ana.Reabre();
    return true;
}

/// As the support asks for now and then.
bool VerificaIntegridade(TOperadora& ana, const TLivro& livro, TEfeito&) {
    const TRotinaIndexa rotina = ana.UmaEm(2) ? TRotinaIndexa::Rede : TRotinaIndexa::Local;
    QStringList falhas;
    ana.EmOutraEstacao([&] { falhas = IndexarAgora(rotina, {.Etapa = [](const QString&) {}}); });
    if (!falhas.isEmpty()) ana.Queixas << "tables failed: " + falhas.join(",");
    const TLivro depois = TLivro::Le();
    for (const QString& linha : depois.Conteudo)
        if (!livro.Conteudo.contains(linha)) ana.Queixas << "the check wrote " + linha;
    for (const QString& linha : livro.Conteudo)
        if (!depois.Conteudo.contains(linha)) ana.Queixas << "the check took away " + linha;
    return true;
}

/// What the card keeps from now on.
bool MudaTaxaDoCartao(TOperadora& ana, const TLivro&, TEfeito&) {
    const int taxa = 1 + ana.Sorteia(5);
    ana.Anota(QString::number(taxa) + "%");
    GravaSql({"update formapag set administracao=? where descricao=?", taxa, ana.Memoria.NomeAtual("VISA")});
    return true;
}

/// Money goes from one account to another, as other modules enter it.
bool Transfere(TOperadora& ana, const TLivro&, TEfeito&) {
    const TTitulo saida{.Tipo = Pago,
                        .Empresa = "MATRIZ",
                        .DataDocumento = HojeDoPasseio,
                        .DataVencimento = HojeDoPasseio,
                        .ValorPrevisto = ana.Quantia(),
                        .DataPagamento = HojeDoPasseio,
                        .Conciliado = ana.UmaEm(4),
                        .ClienteConta = "CAIXA",
                        .DocumentoAuxiliar = ProximoNumero({}, "DOC", "recpag")};
    std::vector<TTitulo> par{saida, saida};
    par[1].Tipo = Recebido;
    par[1].ClienteConta = ana.UmDe(ana.Memoria.Contas).Nome;
    for (TTitulo& metade : par) metade.ValorReal = metade.ValorPrevisto;
    ana.EmOutraEstacao([&] { InsereTitulos(par); });
    TalvezAtualiza(ana);
    return true;
}

bool CorrigeTransferencia(TOperadora& ana, const TLivro&, TEfeito&) {
    if (!Procura(ana, TipoQuitado(ana.Lado), &TTitulo::EhPar)) return false;
    const std::pair<const char*, QString> colunas[] = {{"valorreal", Texto(ana.Quantia())},
                                                       {"valorreal", ""},
                                                       {"valorprevisto", Texto(ana.Quantia())},
                                                       {"datapagamento", ""},
                                                       {"clienteconta", "CAIXA"},
                                                       {"clienteconta", ""},
                                                       {"conciliado", "SIM"},
                                                       {"conciliado", "NÃO"},
                                                       {"empresa", "FILIAL"}};
    const auto& [coluna, texto] = colunas[ana.Sorteia(std::size(colunas))];
    return Salva(ana, {{coluna, texto}});
}

constexpr bool SoAReceber = true, DosDoisLados = false;

constexpr TComandoDoPasseio Comandos[] = {
    {"enter", 10, Lanca},
    {"type several columns", 5, DigitaVarios},
    {"type and cancel", 3, DigitaEDesiste},
    {"sell by card", 3, VendeNoCartao, SoAReceber},
    {"bill an activity", 8, CobraAtividade, SoAReceber},
    {"change the value", 3, MudaValor},
    {"change the party", 3, MudaParte},
    {"change the document", 2, MudaDocumento},
    {"change the account", 2, MudaConta},
    {"change the number", 2, MudaNumero},
    {"change the protocol", 2, MudaProtocolo, SoAReceber},
    {"change the due date", 2, MudaVencimento},
    {"change the payment date", 2, MudaPagamento, DosDoisLados, "settle"},
    {"change the payment form", 2, MudaForma},
    {"change the centre", 2, MudaCentro},
    {"change the kind", 2, MudaTipoDeLancamento},
    {"change the company", 2, MudaEmpresa},
    {"change a title elsewhere", 4, MudaEmOutraEstacao},
    {"pay another value", 4, PagaOutroValor},
    {"settle", 3, Quita},
    {"take the payment back", 3, Estorna, DosDoisLados, "settle"},
    {"delete", 4, Exclui},
    {"give up or recover", 2, PerdeOuAtiva},
    {"mark", 8, Marca},
    {"change view", 5, MudaDeVisao},
    {"filter", 3, Filtra},
    {"group", 2, [](TOperadora& ana, const TLivro&, TEfeito&) { return ana.Aperta(TComando::Agrupar); }},
    {"change rights", 4, TrocaDeDireitos},
    {"slip", 4, [](TOperadora& ana, const TLivro&, TEfeito&) { return Emite(ana, false); }, SoAReceber},
    {"remit", 2, [](TOperadora& ana, const TLivro&, TEfeito&) { return Emite(ana, true); }, SoAReceber},
    {"print slips again", 2, ImprimeOutraVia, SoAReceber},
    {"another slip", 2, TrocaBoleto, SoAReceber, "slip"},
    {"return", 5, Retorno, SoAReceber, "slip"},
    {"the bank takes back", 4, BancoDevolve, SoAReceber, "return"},
    {"pay a slip again", 5, PagaDeNovo, SoAReceber, "return"},
    {"every return again", 2, RetornosRepetidos, SoAReceber, "return"},
    {"commission", 3, Comissiona, SoAReceber},
    {"invoice", 2, Fatura, SoAReceber},
    {"order", 2, EmiteOrdemDeServico, SoAReceber},
    {"receipt", 3, Recibo},
    {"write off", 2, BaixaEmLote},
    {"split", 5, Distribui},
    {"undo a split", 3, DesfazUmaDistribuicao, DosDoisLados, "split"},
    {"apportion", 3, Rateia},
    {"undo an apportionment", 2, DesfazUmRateio, DosDoisLados, "apportion"},
    {"clone", 3, Clona},
    {"custody", 3, Custodia, SoAReceber},
    {"agree", 5, Parcela, SoAReceber},
    {"archive", 2, MudaDeTabela<TSentido::Enviar>, DosDoisLados, "settle"},
    {"bring back", 3, MudaDeTabela<TSentido::Trazer>, DosDoisLados, "archive"},
    {"change the shares", 2, MudaRateio},
    {"change a setting", 4, MudaConfiguracao},
    {"check the integrity", 2, VerificaIntegridade},
    {"change the card's fee", 1, MudaTaxaDoCartao},
    {"transfer", 2, Transfere},
    {"correct a transfer", 3, CorrigeTransferencia, DosDoisLados, "transfer"},
    {"rename a client", 1, RenomeiaCliente, SoAReceber},
    {"rename the account", 1, RenomeiaConta, SoAReceber},
    {"rename a form, a centre or a chart entry", 2, RenomeiaClassificacao},
};

}  // namespace

std::span<const TComandoDoPasseio> ComandosDoPasseio() {
    return Comandos;
}

}  // namespace torvic
