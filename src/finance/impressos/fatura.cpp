/*
 * Lays out duplicatas for a printed form and shows them in a viewer. `Campos` ties the parts
 * together: it names the data columns that Duplicatas fills and the boxes that MontaDuplicata
 * places from `configdp`. ImprimeFatura prepares the pages and tells the viewer whether the titles
 * belong to one client.
 */
#include "finance/impressos/fatura.h"

#include "common/clientes/telefones.h"
#include "core/conversao/documentos.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "db/acesso/comandos.h"
#include "finance/impressos/partes.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"
#include "reports/relatorio.h"
#include "reports/visor/visores.h"

namespace torvic {
namespace {

// One value on the form. Its left, top and width come from `configdp`, for "CLI" the columns
// CLILEFT, CLITOP and CLIWIDTH, while its height is fixed here in the same pixels.
struct TCampoDaDuplicata {
    /// Begins the names of its three columns in `configdp`.
    const char* Prefixo;
    // The data column, under which the layout looks the value up again.
    const char* Campo;
    TAlinhamento Alinhamento = TAlinhamento::Esquerda;
    int Altura = 17;
    TAjuste Ajuste = TAjuste::Encolher;
};

constexpr TCampoDaDuplicata Campos[] = {
    {"CLI", "Cliente"},
    {"CPF", "CPFCGC"},
    {"EMT", "Emissao", TAlinhamento::Centro},
    {"END", "Endereco"},
    {"BAI", "Bairro"},
    {"FONE", "FoneFax"},
    {"CEP", "CEP"},
    {"MUN", "Municipio"},
    {"UF", "UF"},
    {"INS", "InscricaoEstadual"},
    {"FTN", "Fatura"},
    {"FTD", "VencimentoFatura", TAlinhamento::Centro},
    {"FTV", "ValorFatura", TAlinhamento::Direita},
    {"DPN", "Duplicata"},
    {"DPV", "ValorDuplicata", TAlinhamento::Direita},
    {"EXT", "Extenso", TAlinhamento::Esquerda, 33, TAjuste::Quebrar},
};

/// In the order of `Campos`.
std::shared_ptr<TDados> Duplicatas(const std::vector<TTitulo>& titulos) {
    // A set, so that a client with several titles is asked for once.
    QSet<QString> nomes;
    for (const TTitulo& titulo : titulos) nomes << titulo.Cliente;
    const TFichasDasPartes clientes("cliente", "fantasia",
                                    "nome,endereco,numero,bairro,cep,cidade,uf,inscricaoestadual,fonecomercial,"
                                    "foneresidencial,celular,whatsapp,cpf,cgc",
                                    nomes);

    QStringList colunas;
    for (const TCampoDaDuplicata& campo : Campos) colunas << campo.Campo;
    const auto dados = DadosEmMemoria(colunas);
    for (const TTitulo& titulo : titulos) {
        const auto de = [cliente = clientes.De(titulo.Cliente, titulo.Empresa)](const QString& campo) {
            return cliente[campo].Texto();
        };
        // Rounded once, so that both amounts and the amount in words say the same.
        const TMoeda devido = titulo.ValorDevido().Arredondada();
        const TDado valor = TDado(devido).Formatado(MascaraMoeda);
        // The values go by position, so a new entry in `Campos` needs its value at the same place
        // here. The invoice number is the document up to "-F": "1234-F2" gives "1234", and a
        // document without it stays whole.
        dados->Adiciona({PrimeiroPreenchido({de("nome"), de("fantasia")}), PrimeiroNumero({de("cgc"), de("cpf")}),
                         titulo.DataDocumento, JuntaPreenchidos({de("endereco"), de("numero")}, ","), de("bairro"),
                         TelefonesDe(de).value(0), de("cep"), de("cidade"), de("uf"), de("inscricaoestadual"),
                         titulo.Documento.section("-F", 0, 0), titulo.DataVencimento, valor, titulo.Documento, valor,
                         ValorPorExtenso(devido)});
    }
    return dados;
}

}  // namespace

TLayout MontaDuplicata(const std::vector<TTitulo>& titulos) {
    constexpr int LarguraDaFaixa = 794, AlturaDaFaixa = 319, AlturaDoRodape = 5;
    const TLinha config = LeSql("select * from configdp limit 1", TcDb->Local).Primeira();

    TFaixa duplicata{.Altura = Px(AlturaDaFaixa)};
    for (const TCampoDaDuplicata& campo : Campos) {
        const auto medida = [&](const char* nome) { return Px(config[QString(campo.Prefixo) + nome].Real()); };
        const QRectF caixa(medida("LEFT"), medida("TOP"), medida("WIDTH"), Px(campo.Altura));
        // A width of zero or less in the table takes the value off the form.
        if (caixa.width() <= 0) continue;
        duplicata.Elementos.push_back({.Caixa = caixa,
                                       .Valor = TExpressao::Campo(campo.Campo),
                                       .Estilo = {.Alinhamento = campo.Alinhamento, .Ajuste = campo.Ajuste}});
        // A low box stretches the band: one at top 310 with height 17 ends at 327, beyond the 319
        // that it starts with.
        duplicata.Altura = std::max(duplicata.Altura, caixa.bottom());
    }

    QSizeF papel(config["papellargura"].Real(), config["papelalt"].Real());
    // One side that is zero or missing is enough to fall back to A4.
    if (papel.isEmpty()) papel = PapelA4;
    // Half of the spare paper width goes to the left of the band, and paper narrower than the band
    // gives 0, not a negative margin. "ImpDup" must read the same in both places, as it joins the
    // band to its data.
    return {.Nome = "Fatura",
            .Papel = papel,
            .Margens = {std::max(0.0, (papel.width() - Px(LarguraDaFaixa)) / 2), 0, 0, Px(AlturaDoRodape)},
            .Detalhes = {{.Dados = "ImpDup", .Linha = {duplicata}}},
            .Dados = {{"ImpDup", Duplicatas(titulos)}}};
}

void ImprimeFatura(const std::vector<TTitulo>& titulos) {
    TDocumento documento = PreparaComProgresso(MontaDuplicata(titulos));
    // Without titles there are no pages, and the viewer is given a blank one.
    if (documento.Paginas.empty()) documento.Paginas.emplace_back();
    const bool deUmSo = TPartesDosTitulos(titulos).SaoUmaSo();
    // The client is passed on only when all the titles are his. The second test keeps an empty
    // list from being read at 0.
    TPreImprime(std::move(documento), {.AssociadoPendente = deUmSo && !titulos.empty() ? titulos[0].Cliente : QString(),
                                       .DeVariosClientes = !deUmSo})
        .Executa();
}

}  // namespace torvic
