/*
 * Builds the HTML bodies of outgoing mail, either around a typed message or from a stored
 * document. `CorpoDeDocumento` reads the head of the document, then joins tables for the header,
 * items, vehicle, remarks, payments and totals, in that order. Each part returns its lines of
 * HTML, and an optional part returns an empty list when it has nothing to show. Cell texts stay
 * plain until `Tabela` converts them, so the other functions must not put markup in them.
 */
#include "maintenance/correio/corpos.h"

#include <QMap>

#include "common/correio/html.h"
#include "common/sessao/alcance.h"
#include "common/titulos/tipo.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char Titulo[] = "Nota Simples";

struct TCelulaHtml {
    /// Plain text.
    QString Texto;
    // The width of the whole table, so a cell given with its text alone fills the row.
    int Largura = 632;
    const char* Alinhamento = "left";
    int Fonte = 2;
};

using TFileira = std::vector<TCelulaHtml>;

QStringList Tabela(const std::vector<TFileira>& fileiras) {
    QStringList linhas = {R"(<table border="1" width="632" cellspacing="0" cellpadding="3">)"};
    for (const TFileira& fileira : fileiras) {
        linhas << "  <tr>";
        for (const TCelulaHtml& celula : fileira) {
            // The text is appended after the `arg` calls. Were it inside the pattern, a "%1" in a
            // description could be taken for a placeholder.
            linhas << QString(R"(    <td width="%1" align="%2"><font size="%3" face="Arial">)")
                              .arg(celula.Largura)
                              .arg(celula.Alinhamento)
                              .arg(celula.Fonte) +
                          ParaHtml(celula.Texto) + "</font></td>";
        }
        linhas << "  </tr>";
    }
    return linhas << "</table>";
}

QString Quantia(const TValor& valor) {
    return Formatada(valor.Moeda());
}

// The head has only the client's short name, so the full name is looked up by it, within the
// clients that `Visiveis` admits. It is printed only when found and different: "Sol" with "Sol
// Ltda" gives two lines, "Sol" with "Sol" just one.
QStringList Cabecalho(const TDocumentoPorEmail& documento, const TLinha& venda) {
    const TLinha empresa =
        LeSql({"select empresanomecompleto,vendamensagem,vendadados from empresa where descricao=?", documento.Empresa})
            .Primeira();
    const QString firma = JuntaPreenchidos({empresa[0].Texto(), empresa[1].Texto(), empresa[2].Texto()}, "\n");
    const QString numero = documento.TextoCabecalho + '\n' + documento.Numero + "\nData:" + venda["data"].Texto();
    const QString fantasia = venda["cliente"].Texto();
    const QString razao =
        LeSql({"select nome from cliente where ?", TSql{"fantasia=?", fantasia}.E(Visiveis("cliente"))})
            .Valor()
            .Texto();
    const QString cliente =
        "Nome:" + fantasia + (razao.isEmpty() || razao == fantasia ? "" : "\nRazão Social : " + razao);
    return Tabela(
        {{{firma, 416, "center", 3}, {numero, 200, "center"}}, {{cliente, 416}, {"ATT:" + documento.Atencao, 200}}});
}

QStringList Itens(const TDocumentoPorEmail& documento, const QString& tabela) {
    const QString& moeda = Variaveis.MoedaSimbolo;
    // Both the heading row and the pattern for the item rows, which take their widths and
    // alignments from it.
    const TFileira titulos = {{"Cód", 65},
                              {"Descrição", 260},
                              {"UN", 28},
                              {"Qtde", 40, "right"},
                              {"Preço" + moeda, 65, "right"},
                              {"%Desc", 45, "right"},
                              {"Pagar " + moeda, 83, "right"}};
    TSelecao itens{.Tabela = tabela,
                   .Condicao = {"empresa=? and numero=?", documento.Empresa, documento.Numero},
                   .Ordem = documento.OrdemDetalhe};
    // Narrows the selection further; company and number continue to apply.
    itens.Condicao.E(documento.CondicaoDetalhe);
    std::vector<TFileira> fileiras = {titulos};
    for (const TLinha& item : LeSql(itens.Sql())) {
        QString descricao = PrimeiroPreenchido({item["detalhada"].Texto(), item["descricao"].Texto()});
        // `Tem` is asked first because the items come from different tables, and the column may
        // not be in the one read. For numbers beginning with "OR", the `lote` is shown as a
        // deadline.
        if (documento.Numero.startsWith("OR") && item.Tem("lote") && !item["lote"].Vazio()) {
            descricao += "( Prazo:" + item["lote"].Texto() + " )";
        }
        // Same order and count as `titulos`, since the texts are matched to the columns by
        // position. A new column has to be added in both places.
        const QStringList textos = {item["codigo"].Texto(),      descricao,
                                    item["unidade"].Texto(),     item["qtde"].Texto(),
                                    Quantia(item["precovenda"]), item["desconto"].Texto(),
                                    Quantia(item["total"])};
        // Copies the headings into a new row, whose texts are then replaced. The reference holds
        // only until the next row is added.
        TFileira& fileira = fileiras.emplace_back(titulos);
        for (qsizetype i = 0; i < textos.size(); ++i) fileira[i].Texto = textos[i];
    }
    return Tabela(fileiras);
}

// The plate must belong to this client; a plate registered under another one gives no table at
// all.
QStringList Veiculo(const TDocumentoPorEmail& documento) {
    if (documento.Placa.isEmpty()) return {};
    const TResultado veiculos =
        LeSql({"select * from veiculos where placa=? and cliente=?", documento.Placa, documento.Cliente});
    if (veiculos.Vazio()) return {};
    const TLinha rotulos = LeSql("select * from configoficina limit 1").Primeira();
    // The captions are set by the user in `configoficina`: for "placa" the caption comes from the
    // column `nomelabelplaca` and the value from `placa` of the vehicle.
    const auto linha = [&](const QString& campo) {
        return TiraAcentos(rotulos["nomelabel" + campo].Texto()) + " : " + veiculos.Primeira()[campo].Texto();
    };
    QStringList dados;
    for (const char* campo : {"placa", "marca", "ano", "modelo", "cor", "chassi"}) dados << linha(campo);
    return Tabela({{{dados.join('\n'), 416}, {linha("descricao"), 200}}});
}

QString Pagamento(const TLinha& titulo) {
    const QString moeda = "  " + Variaveis.MoedaSimbolo + ':';
    const QString forma = titulo["formapagamento"].Texto();
    const QString previsto = titulo["documento"].Texto() + "  Venc:" + titulo["datavencimento"].Texto() + moeda +
                             Quantia(titulo["valorprevisto"]);
    const QString numero = titulo["numerodocumento"].Texto();
    // A paid value of zero means that the title is still open, so only the expected value and due
    // date are shown.
    if (titulo["valorreal"].Moeda() == TMoeda())
        return "Pag a Vencer  :" + previsto + "  " + forma + "  Doc.:" + numero;
    // What a card leaves after its fee is not the client's business.
    const QString pago = Quantia(titulo[forma.contains("CARTÃO") ? "valorprevisto" : "valorreal"]);
    // With 100 expected and 97 received, a card payment shows 100 as paid and any other form shows
    // 97.
    return "Pag Efetivado :" + previsto + "  Pago:" + titulo["datapagamento"].Texto() + moeda + pago + "  " + forma +
           "  Doc:" + numero;
}

// The titles are found by the beginning of `documento`, so those that carry something after the
// number come too. `coalesce` matters here: a null compared with `not in` yields null, and
// ordinary titles with a blank `vinculo` or `tipo` would vanish from the list.
QStringList Pagamentos(const TDocumentoPorEmail& documento) {
    QStringList linhas;
    // What a seller or a card's operator gets is none of the reader's business, and a share repeats its title.
    const TSql doDocumento{
        "empresa=? and documento like ? and coalesce(vinculo,'') not in ('R','D','T','C') and coalesce(tipo,'') not in "
        "(?)",
        documento.Empresa, ComecaCom(documento.Numero), CodigosDaFamilia(TFamiliaTitulo::Comissao)};
    for (const TLinha& titulo :
         LeSql({"select * from recpag where ? order by recno", TSql(doDocumento).E(Visiveis("recpag"))})) {
        linhas << Pagamento(titulo);
    }
    if (linhas.isEmpty()) return {};
    return Tabela({{{"Pagamento:"}}, {{.Texto = linhas.join('\n'), .Fonte = 1}}});
}

// The stored total already has the discount taken off, so the gross value is found by adding it
// back: a total of 90 with a discount of 10 prints 100, 10 and 90. Labels and values are two cells
// of three lines each and must keep the same order.
QStringList Totais(const TLinha& venda) {
    const TMoeda total = venda["total"].Moeda();
    const TMoeda desconto = venda["descontototal"].Moeda();
    return Tabela(
        {{{"Vendedor........:" + venda["vendedor"].Texto(), 350},
          {"Total da Nota..........:\nOutros Descontos...:\nTotal a Pagar..........:", 170},
          {Formatada(total + desconto) + '\n' + Formatada(desconto) + '\n' + Formatada(total), 96, "right"}}});
}

}  // namespace

QStringList CorpoDireto(const QString& mensagem) {
    return PaginaHtml(Titulo, {R"(<table border="1" width="632">)", "  <tr>", "    <td>",
                               R"(      <font size="2" face="Arial"><b>--</b>)" + ParaHtml(mensagem) + "</font>",
                               "    </td>", "</tr></table>"});
}

QStringList CorpoDeDocumento(const TDocumentoPorEmail& documento) {
    // Heads on the left, their items on the right. The name of the table goes into the query as an
    // identifier, so a name outside this list is not queried and ends as a document not found.
    static const QMap<QString, QString> TabelaDeItens = {
        {"producao", "produtos"}, {"venda", "vendadet"}, {"movihst", "dethst"}, {"os", "osdet"}, {"oshst", "osdethst"}};
    // The keys are in lower case, so "Venda" is accepted too.
    const QString tabela = documento.Tabela.toLower();
    const TResultado vendas = TabelaDeItens.contains(tabela)
                                  ? LeSql({"select * from ? where empresa=? and numero=?", Identificador(tabela),
                                           documento.Empresa, documento.Numero})
                                  : TResultado();
    if (vendas.Vazio()) throw Erro("O documento " + documento.Numero + " não foi encontrado.");
    const TLinha venda = vendas.Primeira();
    // The lookup cannot miss here: a table without an entry has already ended in the error above.
    QStringList partes = Cabecalho(documento, venda) + Itens(documento, TabelaDeItens[tabela]) + Veiculo(documento);
    if (!venda["observacao"].Vazio()) partes << Tabela({{{"Observação:" + venda["observacao"].Texto()}}});
    return PaginaHtml(Titulo, partes << Pagamentos(documento) << Totais(venda));
}

}  // namespace torvic
