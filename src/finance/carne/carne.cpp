/*
 * Reads, checks and stores the layout of the pre-printed payment book, and turns titles into slips
 * and slips into a printable document. A layout is one flat array of places, seven to a slip, and
 * the same field number leads to the caption, the database column and the place on the paper.
 * FolhasDoCarne builds the slips from the titles; Paginas then pairs their values with the places
 * in that same order, and Imprime shows the result. Reordering the fields in one of these spots
 * without the others would print values in the wrong boxes.
 */
#include "finance/carne/carne.h"

#include "base/lotes.h"
#include "db/acesso/comandos.h"
#include "db/schema/declaracao.h"
#include "finance/boletos/pagador.h"
#include "platform/report/dados.h"
#include "platform/report/quadro.h"
#include "platform/texto.h"
#include "reports/visor/visores.h"

namespace torvic {
namespace {

struct TCampoDoCarne {
    const char* Coluna;
    const char* Nome;
};

constexpr TCampoDoCarne CamposDaFolha[TConfigCarne::CamposPorFolha] = {
    {"cli", "Cliente"},   {"End", "Endereço"}, {"Emi", "Emissão"}, {"Ven", "Vencimento"},
    {"Doc", "Documento"}, {"Tot", "Total"},    {"Val", "Valor"}};

// Ties a column suffix to the member that it fills, so that Le and Grava cover the same measures.
// One added here needs its columns in the table too.
constexpr std::pair<const char*, int TLugarNoCarne::*> Medidas[] = {
    {"Left", &TLugarNoCarne::Left}, {"Top", &TLugarNoCarne::Top}, {"Width", &TLugarNoCarne::Width}};

/// No printer takes more, and the designer draws the whole page.
constexpr int MaiorPapel = 2000;

// Field 9 is 9 % 7 = 2, `Emi`, on slip 9 / 7 + 1 = 2, so its left edge is in the column
// `Emi2Left`.
QString ColunaDe(int campo, const char* medida) {
    constexpr int PorFolha = TConfigCarne::CamposPorFolha;
    return CamposDaFolha[campo % PorFolha].Coluna + QString::number(campo / PorFolha + 1) + medida;
}

}  // namespace

QString TConfigCarne::NomeDoCampo(int campo) {
    return QString("%1 %2").arg(CamposDaFolha[campo % CamposPorFolha].Nome).arg(campo / CamposPorFolha + 1);
}

TConfigCarne TConfigCarne::Le() {
    const auto le = [] { return LeSql("select * from configcarne order by recno limit 1", TcDb->Local); };
    TResultado linhas = le();
    // Declaring the table seeds it when it is empty.
    if (linhas.Vazio() && DeclaraTabela("configcarne")) linhas = le();
    const TLinha linha = linhas.Primeira();
    TConfigCarne config{static_cast<int>(linha["PapelLargura"].Inteiro()), linha["PapelAlt"].Moeda(), {}};
    for (int campo = 0; campo < Campos; ++campo)
        for (const auto& [medida, membro] : Medidas)
            config.Lugares[campo].*membro = static_cast<int>(linha[ColunaDe(campo, medida)].Inteiro());
    return config;
}

// The update has no condition, as the layout is a single row. When it touches none, this throws,
// so that a lost row does not pass for a stored layout.
void TConfigCarne::Grava() const {
    TSql valores{"PapelLargura=?,PapelAlt=?,Atualizado=now()", PapelLargura, PapelAlt};
    for (int campo = 0; campo < Campos; ++campo)
        for (const auto& [medida, membro] : Medidas)
            valores += {",?=?", Identificador(ColunaDe(campo, medida)), Lugares[campo].*membro};
    if (GravaSql({"update configcarne set ?", valores}, TcDb->Local) == 0)
        throw Erro("O formato do carnê não está mais nesta máquina: feche e abra a janela de novo.");
}

bool TConfigCarne::PapelValido() const {
    return PapelLargura > 0 && PapelAlt > 0 && PapelLargura <= MaiorPapel && PapelAlt <= MaiorPapel;
}

// The width is tested on its own because QRect::contains swaps the edges of a rectangle of
// negative width, which could then pass as inside. On paper 210 mm wide, which is 794 pixels, a
// field with Left 700 fits up to a width of 94.
int TConfigCarne::CampoForaDaPagina() const {
    const auto fora = std::ranges::find_if(Lugares, [this](const TLugarNoCarne& lugar) {
        return lugar.Width <= 0 || !QRect({}, PapelEmPixels()).contains(lugar.Caixa());
    });
    return fora == Lugares.end() ? -1 : static_cast<int>(fora - Lugares.begin());
}

// The sort is stable, so titles due on the same day keep the order in which they came.
std::vector<TFolhaDeCarne> FolhasDoCarne(std::vector<TTitulo> titulos) {
    std::ranges::stable_sort(titulos, {}, &TTitulo::DataVencimento);
    QStringList nomes;
    for (const TTitulo& titulo : titulos) nomes << titulo.Cliente;
    const TPagadores pagadores(nomes);
    std::vector<TFolhaDeCarne> folhas;
    for (const TTitulo& titulo : titulos) {
        // Without a payer on record the slip keeps the client name of the title, and its address
        // stays blank.
        const TPagador* pagador = pagadores.Procura(titulo.Cliente, titulo.Empresa);
        const boleto::TSacado cliente = pagador ? pagador->Sacado : boleto::TSacado();
        folhas.push_back(
            {pagador ? ParaQt(cliente.NomeSacado) : titulo.Cliente,
             JuntaPreenchidos({ParaQt(cliente.Logradouro), ParaQt(cliente.Numero), ParaQt(cliente.Complemento),
                               ParaQt(cliente.Bairro), ParaQt(cliente.Cidade)},
                              ", "),
             titulo.DataDocumento, titulo.DataVencimento, titulo.Documento, titulo.ValorDevido().Arredondada()});
    }
    return folhas;
}

TDocumento TEstoqueMovimentoCarne::Paginas() const {
    if (!Config.PapelValido()) throw Erro("O papel do carnê não tem medidas válidas: veja Configurar Carnê.");
    TMoeda total;
    // Summed before the paging, over the slips of all pages: six slips of 100 print 600 on each of
    // the six.
    for (const TFolhaDeCarne& folha : Folhas) total += folha.Valor;

    TDocumento documento{.Titulo = "Carnê", .Papel = Config.Papel()};
    for (const auto pagina : EmLotes(std::span(Folhas), TConfigCarne::Folhas)) {
        TQuadro quadro;
        // Starts again at the first place on each page and advances once for each value, so a slip
        // must give exactly seven. With six slips the second page holds two, and uses 14 of the 28
        // places.
        const TLugarNoCarne* lugar = Config.Lugares.data();
        for (const TFolhaDeCarne& folha : pagina) {
            const TDado valores[] = {folha.Cliente,
                                     folha.Endereco,
                                     folha.Emissao,
                                     folha.Vencimento,
                                     folha.Documento,
                                     TDado(total).Formatado(MascaraMoeda),
                                     TDado(folha.Valor).Formatado(MascaraMoeda)};
            for (const TDado& valor : valores) {
                const QRect caixa = (lugar++)->Caixa();
                // On one line a long address would be too small to read.
                const bool endereco = &valor == &valores[1];
                quadro.Texto({Px(caixa.x()), Px(caixa.y()), Px(caixa.width()), Px(caixa.height())}, valor.Texto(),
                             {.Fonte = {.Pontos = 10},
                              .Ajuste = endereco ? TAjuste::Quebrar : TAjuste::Encolher,
                              .Meio = endereco},
                             valor.Celula());
            }
        }
        documento.Paginas.push_back({std::move(quadro.Operacoes)});
    }
    return documento;
}

void TEstoqueMovimentoCarne::Imprime() const {
    TPreImprime(Paginas()).Executa();
}

}  // namespace torvic
