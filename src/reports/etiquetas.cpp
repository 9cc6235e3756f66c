/*
 * Lays label texts out on a sheet whose measures come from a settings table in the local database.
 * The texts are dealt into rows of an in-memory table, one column for each label across, and
 * `TMalaDireta` makes the layout from that table and the measures. Label measures are in pixels,
 * those of the paper in millimetres.
 */
#include "reports/etiquetas.h"

#include "db/acesso/comandos.h"
#include "reports/listagens.h"

namespace torvic {
namespace {

std::shared_ptr<TDados> EmFileiras(const QStringList& etiquetas, int colunas) {
    QStringList nomes;
    for (int i = 1; i <= colunas; ++i) nomes << "ETIQUETA" + QString::number(i);
    const auto fileiras = DadosEmMemoria(nomes);
    for (qsizetype i = 0; i < etiquetas.size(); i += colunas) {
        // Seven labels in three columns make three rows, the last with a single text.
        const QStringList fileira = etiquetas.mid(i, colunas);
        fileiras->Adiciona({fileira.begin(), fileira.end()});
    }
    return fileiras;
}

/// The width at which a label that hangs over the sheet's edge wraps its text, as the default measures need. One that
/// is mostly outside is meant for wider paper than was stated.
int DentroDoPapel(int inicio, int largura, double papelMm) {
    constexpr double A4 = 210, Beira = 4, PixelsPorMm = 96 / 25.4;
    // Without a stated width, 206 mm of A4 make 778 pixels. A label of 300 that starts at 620 has
    // 158 left, more than half, and narrows to 158; one that starts at 700 has 78 and keeps its
    // 300.
    const int cabe = static_cast<int>(((papelMm > 0 ? papelMm : A4) - Beira) * PixelsPorMm) - inicio;
    return cabe > largura / 2 ? std::min(cabe, largura) : largura;
}

}  // namespace

void ImprimeEtiquetas(const QStringList& etiquetas) {
    const TLinha folha = LeSql({"select etqcoluna,etqaltura,etqcomprimento,etqdistlat,etqdistalt,etqtopo,etqmargem,"
                                "etqalturapapel,etqlargurapapel from ? limit 1",
                                Identificador(Variaveis.NomeConfigGrl())},
                               TcDb->Local)
                             .Primeira();
    const auto medida = [&](const char* coluna) { return static_cast<int>(folha[coluna].Inteiro()); };
    if (medida("etqaltura") <= 0 || medida("etqcomprimento") <= 0) {
        throw TErro("Defina a altura e o comprimento da etiqueta em Configuração de Etiqueta.");
    }
    // At least one, since `EmFileiras` advances by this number and would never end with 0; at most
    // as many as the label table has columns.
    const int colunas = std::clamp(medida("etqcoluna"), 1, MaximoDeEtiquetasPorFileira);
    std::vector larguras(colunas, medida("etqcomprimento"));
    // With a margin of 10, three labels of 300 and gaps of 5, the last starts at 10 + 2 * 305 =
    // 620.
    const int inicioDaUltima = medida("etqmargem") + (colunas - 1) * (larguras[0] + medida("etqdistlat"));
    larguras.back() = DentroDoPapel(inicioDaUltima, larguras.back(), folha["etqlargurapapel"].Real());
    const TMalaDireta malaDireta{.Etiqueta = EmFileiras(etiquetas, colunas),
                                 .Larguras = larguras,
                                 .MargemEsquerda = medida("etqmargem"),
                                 .EntreColunas = medida("etqdistlat"),
                                 .MargemSuperior = medida("etqtopo"),
                                 .EtiquetaBanda = medida("etqaltura"),
                                 .EntreLinhas = medida("etqdistalt")};
    Imprime(malaDireta.Layout(), {.Papel = {folha["etqlargurapapel"].Real(), folha["etqalturapapel"].Real()}});
}

}  // namespace torvic
