/*
 * Turns what the filter panel holds into one SQL condition on the table of titles, together with a
 * text that describes it. CompoeFiltro has Compoe go through the type, the check lists and the
 * rows of Entradas, in that order, and each step adds to a shared TComposicao. Conditions on the
 * title and on how it was paid are gathered apart, then joined with the payment ones in front. For
 * settled types the filter may be composed a second time under the alias "o", to leave out rows
 * that repeat money paid in another way.
 */
#include "finance/contas/filtro/filtro.h"

#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "finance/dre/demonstrativo.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {

// Carries one composition from step to step. It holds the filter and the target by reference, so
// both must outlive it. Descriptions are appended, so the order of the calls is the order of the
// text.
class TComposicao {
public:
    const TFiltroContas& Filtro;
    const TAlvoDoFiltro& Alvo;
    const TData Hoje;
    /// What the statement calls the table of titles.
    const QString Titulos;
    TFiltroComposto Composto{};
    /// The conditions with "P.", which `Composto` lacks until the others are there.
    std::vector<TSql> DoPagamento{};

    // One "P." anywhere in the model sends the whole condition to DoPagamento, even beside a "T.".
    // Both prefixes then become the same table name: over recpag, "P.conciliado" reads
    // "recpag.conciliado". The model is taken as SQL just as it stands, so typed text must come in
    // through `valores`.
    void Restringe(const QString& modelo, const std::vector<TSql>& valores = {}) {
        QString condicao = modelo;
        for (const char* tabela : {"T.", "P."}) condicao.replace(tabela, Titulos + ".");
        condicao.replace("SEUCLIENTE", SeuCliente(Titulos).Texto());
        const TSql sql = TSql::DeTextoConfiavel(condicao, valores);
        if (modelo.contains("P."))
            DoPagamento.push_back(sql);
        else
            Composto.Condicao.E(sql);
    }
    // Makes each value a parameter of its own and marks the filter active, which Restringe alone
    // does not. A QStringList is still one value and fills a single "?", as in "in (?)".
    template <typename... T>
    void Filtra(const QString& modelo, const T&... valores) {
        Restringe(modelo, {TSql{"?", valores}...});
        Composto.Ativo = true;
    }
    void Descreve(const QString& item) { Composto.Descricao += " (" + item + ")"; }
    bool Marcado(const QString& especial) const { return Filtro.Especiais.contains(especial); }
};

namespace {

using F = TFiltroContas;
using enum TEntradaDoFiltro::TGenero;
using enum TEntradaDoFiltro::TUso;

// Sets Ativo by hand, since the condition goes through Restringe. For an open type other than
// these three the titles are narrowed without a word in the description.
void PorParte(TComposicao& c) {
    const QString nome = c.Filtro.Cliente;
    if (nome.trimmed().isEmpty()) return;
    // Another comparison than with the column itself would not use its index.
    c.Restringe("?", {NomeComo(Identificador(c.Titulos + ".cliente"), ComecaCom(nome))});
    c.Composto.Ativo = true;
    const TTipoTitulo aberto = TipoAberto(c.Alvo.Tipo);
    if (aberto == TTipoTitulo::Pagar) c.Descreve("Fornecedor=" + nome);
    if (aberto == TTipoTitulo::Receber) c.Descreve("Cliente=" + nome);
    if (aberto == TTipoTitulo::ComissaoPagar) c.Descreve("Vendedor=" + nome);
}

// Runs right after the row of Principal, whose prefix condition still applies: for "VENDAS" that
// one also lets "VENDAS SUL" through, and the equality here takes it out again. A blank name skips
// that row, and the coalesce then counts both null and '' as no centre.
void PorCentroExato(TComposicao& c) {
    if (!c.Filtro.PrincipalExato) return;
    c.Filtra("coalesce(T.custoprincipal,'')=? and not ?", c.Filtro.Principal, ForaDasCelulas(c.Titulos, c.Hoje));
    if (c.Filtro.Principal.isEmpty()) c.Descreve("Sem C.Resultado");
}

// These conditions bear "P.", so they go to DoPagamento and SemOPagoDeOutroModo can test them
// again on the title that was split.
void PorSituacao(TComposicao& c) {
    const bool sim = c.Marcado(Especial::ConciliadoSim), nao = c.Marcado(Especial::ConciliadoNao);
    // Both marks together ask for as much as neither, so only one alone narrows. The coalesce
    // makes a null count as not reconciled, where a bare <> would drop it.
    if (sim != nao) c.Filtra(sim ? "coalesce(P.conciliado,'')='SIM'" : "coalesce(P.conciliado,'')<>'SIM'");
    if (sim) c.Descreve("Conc=SIM");
    if (nao) c.Descreve("Conc=NÃO");

    const bool preenchido = c.Marcado(Especial::ChequePreenchido);
    if (preenchido) c.Filtra("coalesce(P.numerodocumento,'')<>''");
    // Within the list of special kinds, ChequePreenchido prevails over ChequeEmBranco when both
    // are marked.
    if (c.Filtro.ChequeBranco || (c.Marcado(Especial::ChequeEmBranco) && !preenchido)) {
        c.Filtra("coalesce(P.numerodocumento,'')=''");
    }
    if (c.Marcado(Especial::SemLote)) c.Filtra("coalesce(P.loteconta,'')=''");
    if (c.Marcado(Especial::ComLote)) c.Filtra("coalesce(P.loteconta,'')<>''");
    // With 100 expected, a payment of 80 matches and one of 0 does not, as nothing has been paid
    // yet.
    if (c.Marcado(Especial::PagoMenor)) c.Filtra("P.valorreal<P.valorprevisto and P.valorreal>0");
}

void PorLancamento(TComposicao& c) {
    const std::tuple<QString, QString, QString> tipos[] = {
        {Especial::Normal, Lancamento::Normal, "Tipo=Normal"},
        {Especial::Distribuido, Lancamento::Distribuido, "Tipo=Distribuido"},
        {Especial::Distribuidor, Lancamento::Distribuidor, "Tipo=Distribuidor"},
    };
    QStringList lancamentos;
    for (const auto& [especial, lancamento, item] : tipos) {
        if (!c.Marcado(especial)) continue;
        lancamentos << lancamento;
        c.Descreve(item);
    }
    // A title that came from elsewhere may say nothing, and is then an ordinary one.
    if (lancamentos.contains(Lancamento::Normal)) lancamentos << "";
    // No mark means no condition. Normal and Distribuido together give those two and '', and the
    // coalesce lets a null match the ''.
    if (!lancamentos.isEmpty()) c.Filtra("coalesce(T.tipolancamento,'') in (?)", lancamentos);
}

// Does the work of the two limit rows above it in Entradas, which have no condition of their own.
// Settled types are compared by the paid amount, the others by the expected one.
void PorValor(TComposicao& c) {
    // Of a title that was lost, or is not to be paid, nothing was paid.
    const bool previsto = !EhQuitado(c.Alvo.Tipo);
    QStringList itens;
    for (const auto& [texto, sinal] : {std::pair{c.Filtro.MenorValor, ">="}, std::pair{c.Filtro.MaiorValor, "<="}}) {
        const TMoeda limite = TValor(texto).Moeda();
        // A limit of zero or less sets no bound, so "0,00" as the greatest value does not ask for
        // titles without an amount.
        if (limite <= 0) continue;
        c.Filtra(QString(previsto ? "T.valorprevisto" : "T.valorreal") + sinal + "?", limite);
        itens << (previsto ? "Previsto " : "Real ") + Variaveis.MoedaSimbolo + " " + sinal + texto;
    }
    if (!itens.isEmpty()) c.Descreve(itens.join(" "));
}

void PorVendedorDaVenda(TComposicao& c) {
    const QString nome = c.Filtro.VendedorVenda;
    if (nome.trimmed().isEmpty()) return;
    // The sale is found by the first 14 characters of the document, whatever follows them. A sale
    // that names no company fits a title of any. In the history the seller must match as a whole
    // name, elsewhere its beginning is enough.
    c.Filtra(
        "exists (select 1 from venda where venda.cliente=T.cliente and venda.numero=substring(T.documento,1,14) "
        "and coalesce(venda.empresa,'') in ('',T.empresa) and " +
            QString(c.Alvo.Historico ? "venda.vendedor=?)" : "venda.vendedor like ?)"),
        c.Alvo.Historico ? nome : ComecaCom(nome));
    c.Descreve("Vendedor=" + nome);
}

// Reads the database while composing, and does so again if SemOPagoDeOutroModo composes the filter
// for "o".
void PorRazaoSocial(TComposicao& c) {
    if (!c.Filtro.PorRazao) return;
    const TSql comONome = NomeComo("cliente.nome", ComecaCom(c.Filtro.Cliente));
    // E changes the object it is called on, so a copy takes the user's reach and comONome stays as
    // it was for the condition below.
    const TResultado primeiro =
        LeSql({"select nome from cliente where ? order by nome limit 1", TSql(comONome).E(Visiveis("cliente"))});
    // With no client found, RazaoSocial stays empty and nothing is added here. What PorParte asked
    // of the name still holds.
    if (primeiro.Vazio()) return;
    c.Composto.RazaoSocial = primeiro.Valor().Texto();
    c.Filtra("exists (select 1 from cliente where SEUCLIENTE and ?)", comONome);
}

void PorOperadorDaVenda(TComposicao& c) {
    const QString nome = c.Filtro.OperadorVenda;
    if (nome.trimmed().isEmpty()) return;
    QString movimentos = c.Alvo.Historico ? "movihst" : "venda";
    // The document under the cursor chooses one table for the whole filter, not each title's own
    // document. With "OS-" there, the operator is looked for in os, or in oshst for the history;
    // without either prefix, in the sales.
    if (c.Alvo.DocumentoAtual.startsWith("OS-")) movimentos = c.Alvo.Historico ? "oshst" : "os";
    if (c.Alvo.DocumentoAtual.startsWith("PD-")) movimentos = c.Alvo.Historico ? "prodhst" : "producao";
    c.Filtra(
        "exists (select 1 from ? m where m.numero=substring(T.documento,1,14) and m.empresa=T.empresa "
        "and m.operador=?)",
        Identificador(movimentos), nome);
    c.Descreve("Operador venda=" + nome);
}

// clang-format off
constexpr TEntradaDoFiltro Entradas[] = {
    {&F::InicioAtualizado, "InicioAtualizado", "Início", DataHora, "P.datahoraatualizado>=?", Igual, "Atualizado>=",
     "a data Início Atualizado"},
    {&F::FimAtualizado, "FimAtualizado", "Fim", DataHora, "P.datahoraatualizado<=?", Igual, "Atualizado<=",
     "a data Fim Atualizado"},
    {&F::Operador, "EdOperador", "Usuário", Maiusculas, "nullif(P.operador,'') like ?", Prefixo, "Operador="},
    {&F::Principal, "EdPrincipal", "Centro de Resultado", Lista, "T.custoprincipal like ?", Prefixo, "C.Resultado="},
    {.Gancho = PorCentroExato},
    {&F::Lote, "LoteFilter", "Lote", Texto, "T.loteconta like ?", Prefixo, "Lote="},
    {&F::Secundario, "EdSecundario", "Plano de Contas", Lista, "T.custosecundario like ?", Prefixo, "P.Contas="},
    {.Membro = &F::Cliente, .Nome = "ClienteFilter", .Rotulo = "Cliente / Fornecedor", .Genero = Maiusculas,
     .Gancho = PorParte},
    {&F::Cheque, "ChequeFilter", "Chq / Crt / Bol / Banco", Maiusculas, "T.numerodocumento like ?", Prefixo, "Ch/Ct/Bc="},
    {&F::Conta, "EdConta", "Conta Corrente", Lista, "nullif(P.clienteconta,'') like ?", Prefixo, "Conta="},
    {&F::InicioPrevisto, "InicioPrevisto", "Início", Data, "P.datavencimento>=?", Igual, "Venc>=",
     "a data Início Vencimento"},
    {&F::FimPrevisto, "FimPrevisto", "Fim", Data, "P.datavencimento<=?", Igual, "Venc<=", "a data Fim Vencimento"},
    {&F::InicioRealizado, "InicioRealizado", "Início", Data, "P.datapagamento>=?", Igual, "Pag>=",
     "a data Início Pagamento"},
    {&F::FimRealizado, "FimRealizado", "Fim", Data, "P.datapagamento<=?", Igual, "Pag<=", "a data Fim Pagamento"},
    // The history is a blob, which would be compared byte by byte.
    {&F::Historico, "HistoricoFilter", "Histórico", Texto, "convert(T.historico using latin1) like ?", Trecho,
     "Histórico="},
    {.Gancho = PorSituacao},
    {.Gancho = PorLancamento},
    {&F::Documento, "DocumentoFilter", "Documento", Texto, "T.documento like ?", Trecho, "Doc="},
    {&F::MenorValor, "FtMenorValor", "Maior que", Valor},
    {&F::MaiorValor, "FtMaiorValor", "Menor que", Valor},
    {.Gancho = PorValor},
    {&F::InicioEmissao, "InicioEmissao", "Início", Data, "P.datadocumento>=?", Igual, "Emissão>=",
     "a data Início da Emissão"},
    {&F::FimEmissao, "FimEmissao", "Fim", Data, "P.datadocumento<=?", Igual, "Emissão<=", "a data Fim da Emissão"},
    {&F::Atividade, "EdAtividadeFiltro", "Atividade", Lista,
     "exists (select 1 from cliente where SEUCLIENTE and cliente.atividade=?)", Igual, "Atividade="},
    {&F::Registro, "RegistroFilter", "Registro", Texto, "T.recno=?", Igual, "Registro="},
    {&F::NotaFiscal, "NotaFiscalFilter", "Nota Fiscal", Texto, "T.nf=?", Igual, "NF="},
    {&F::Indicacao, "EdIndicacaoFiltro", "Indicação", Texto,
     "exists (select 1 from cliente where SEUCLIENTE and cliente.indicacao=?)", Igual, "Indicacao="},
    {.Membro = &F::VendedorVenda, .Nome = "EdVendedorFiltro", .Rotulo = "Vendedor da Venda", .Genero = Lista,
     .Gancho = PorVendedorDaVenda},
    {&F::VendedorCliente, "EdVendedorCliente", "Vendedor do Cliente", Lista,
     "exists (select 1 from cliente where SEUCLIENTE and cliente.vendedor like ?)", Prefixo, "Vendedor="},
    {&F::DocAuxiliar, "DocAuxiliarFiltro", "Doc Relacional", Texto, "T.documentoauxiliar like ?", Prefixo, "Doc Aux="},
    {.Gancho = PorRazaoSocial},
    {.Membro = &F::OperadorVenda, .Nome = "FtOperadorVenda", .Rotulo = "Operador da Venda", .Genero = Maiusculas,
     .Gancho = PorOperadorDaVenda},
};
// clang-format on

TValor ValorDe(const TEntradaDoFiltro& entrada, const QString& texto) {
    // Dates become typed values, so that they are not compared as Brazilian text. Of the texts
    // only a Trecho is trimmed here; the other uses pass on the spaces that were typed.
    if (entrada.Genero == Data) return TValor(texto).Data();
    if (entrada.Genero == DataHora) return TValor(texto).DataHora();
    return entrada.Uso == Prefixo ? ComecaCom(texto) : entrada.Uso == Trecho ? Contem(texto.trimmed()) : texto;
}

// Must run before the rows of Entradas, as it may assign Descricao instead of adding to it. It
// goes through Restringe so that these lists leave Ativo alone.
void PorListas(TComposicao& c) {
    const auto porLista = [&](const char* condicao, const QStringList& marcados, const QString& sigla) {
        // An empty list does not narrow. The description keeps three letters of each name, so
        // "Dinheiro" under "Fp" gives "(Fp=Din)".
        if (!marcados.isEmpty()) c.Restringe(condicao, {TSql{"?", marcados}});
        for (const QString& nome : marcados) c.Composto.Descricao += "(" + sigla + "=" + nome.left(3) + ")";
    };
    if (c.Filtro.Empresas.isEmpty()) {
        c.Composto.Descricao = "Todo o Arquivo";
        // Nobody who sees some of the companies means all of them.
        if (!DeEmpresaVisivel().Vazio()) c.Restringe("false");
    }
    porLista("T.empresa in (?)", c.Filtro.Empresas, "Emp");
    // The nullif turns a blank form into null instead of a mismatch, and SemOPagoDeOutroModo
    // relies on that difference. The same goes for the account below.
    porLista("nullif(P.formapagamento,'') in (?)", c.Filtro.Formas, "Fp");
    porLista("nullif(P.clienteconta,'') in (?)", c.Filtro.Contas, "Cc");
}

// Leaves the payment conditions apart in DoPagamento, so that the caller can either join them or
// negate them.
TComposicao Compoe(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo, TData hoje, const QString& titulos) {
    TComposicao c{filtro, alvo, hoje, titulos};
    c.Restringe("T.tipo in (?)", {TSql{"?", CodigosDoTipo(alvo.Tipo)}});
    PorListas(c);
    for (const TEntradaDoFiltro& entrada : Entradas) {
        // A hook runs even when its input is blank, so it must test its own field.
        if (entrada.Gancho) entrada.Gancho(c);
        // Membro is read from here on, so a row with a condition must have one.
        if (!entrada.Condicao) continue;
        const QString& texto = filtro.*entrada.Membro;
        if (texto.trimmed().isEmpty()) continue;
        c.Filtra(entrada.Condicao, ValorDe(entrada, texto));
        if (entrada.Item) c.Descreve(entrada.Item + texto);
    }
    return c;
}

/// Some rows repeat money that was paid otherwise than the filter asks for, and would count under both: the titles that
/// were split, when a part was paid so, and the shares of a title that was. Where the filter leaves out what they
/// repeat anyway, as another company's or by its document, they stand for it.
void SemOPagoDeOutroModo(TComposicao& c) {
    // With these marks PorLancamento already leaves out the titles that were split.
    const bool semOsDivididos =
        (c.Marcado(Especial::Normal) || c.Marcado(Especial::Distribuido)) && !c.Marcado(Especial::Distribuidor);
    if (c.DoPagamento.empty() || semOsDivididos || !EhQuitado(c.Alvo.Tipo)) return;
    const QString tabela = c.Alvo.Tabela();
    // The row "o" must meet the title's conditions and fail those of payment, which are multiplied
    // rather than joined by "and". In MySQL 0 * null is null, while 0 and null is 0. So an "o"
    // with another form but no account yields null, and does not count as paid otherwise.
    const TComposicao original = Compoe(c.Filtro, c.Alvo, c.Hoje, "o");
    // What names no account, form or user is paid in no other, whatever its day: the product is then null.
    const TSql deOutro{"exists (select 1 from ? o where ? and o.tipolancamento=? and not ((?)) and ",
                       Identificador(tabela), TSql(original.Composto.Condicao).E(Visiveis(tabela, "o")),
                       Lancamento::Distribuidor, TSql::Junta(original.DoPagamento, ")*(")};
    // deOutro leaves its "exists" open, and each branch closes it with its own link. A title with
    // 'DT7{2' looks for an "o" whose documentoauxiliar is 'DT7'. Without either link the case is
    // null, the coalesce makes it 0 and the title stays. The model must hold no "P.", since
    // DoPagamento has already been joined by then and the condition would be lost.
    c.Restringe(
        "not coalesce(case when T.documentoauxiliar like 'DT%{%' then "
        "? o.documentoauxiliar=substring_index(T.documentoauxiliar,'{',1)) "
        "when T.vinculo in ('R','D') then ? o.id_titulo=T.id_origem) end,0)",
        {deOutro, deOutro});
}

}  // namespace

// The table lives as long as the program, so the panel can keep pointers to its rows.
std::span<const TEntradaDoFiltro> EntradasDoFiltro() {
    return Entradas;
}

TFiltroComposto CompoeFiltro(const TFiltroContas& filtro, const TAlvoDoFiltro& alvo, TData hoje) {
    TComposicao c = Compoe(filtro, alvo, hoje, alvo.Tabela());
    // First, as those on the title may read other tables.
    TSql condicao;
    for (const TSql& doPagamento : c.DoPagamento) condicao.E(doPagamento);
    c.Composto.Condicao = condicao.E(c.Composto.Condicao);
    // Comes after the join, so its condition ends up last. It still reads DoPagamento, to see
    // whether the filter asks about payment at all.
    SemOPagoDeOutroModo(c);
    return c.Composto;
}

}  // namespace torvic
