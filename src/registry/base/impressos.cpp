/*
 * Prints what a TListaBusca selects, as cards of captioned fields or as address labels.
 * ImprimeFichas walks a card's description once, placing captions and values and gathering the
 * columns, then reads the rows through LeTodos with those same columns, so a field added to the
 * description is also fetched. FichaDeFirma supplies such a description.
 */
#include "registry/base/impressos.h"

#include "core/conversao/textos.h"
#include "registry/base/endereco.h"
#include "registry/base/lista_busca.h"
#include "reports/empresa.h"
#include "reports/etiquetas.h"
#include "reports/listagens.h"

namespace torvic {
namespace {

// In pixels.
constexpr int LarguraDoLugar = 187;
constexpr int LarguraDoRotulo = 62;
constexpr int AlturaDaLinha = 13;
constexpr int Folga = 4;

QString Etiqueta(const TLinha& firma) {
    const auto texto = [&](const char* campo) { return firma[campo].Texto().simplified(); };
    const QString nome = PrimeiroPreenchido({texto("nome"), texto("fantasia")});
    return JuntaPreenchidos(QStringList{nome} + PartesDoEndereco(texto), "\n");
}

}  // namespace

// The lines fill the four quarters of the page provided that `estreito` takes one and `largo` two;
// wider ones would run past it.
TFichaImpressa FichaDeFirma(const TCampoImpresso& estreito, const TCampoImpresso& largo) {
    return {{{"Fantasia", "fantasia", 2}, {"Nome", "nome", 2}},
            {{"CNPJ", "cgc"}, {"CPF", "cpf"}, {"Insc. Est.", "inscricaoestadual"}, {"Empresa", "empresa"}},
            {{"Endereço", "endereco", 2}, {"Número", "numero"}, {"CEP", "cep"}},
            {{"Complem.", "referencia", 2}, {"Bairro", "bairro", 2}},
            {{"Cidade", "cidade", 2}, {"UF", "uf", 2}},
            {{"Telefone", "fonecomercial"}, {"Outro", "foneresidencial"}, estreito, {"Ativo", "ativo"}},
            {{"E-mail", "email", 2}, largo}};
}

void ImprimeFichas(const QString& titulo, const TListaBusca& lista, const TFichaImpressa& ficha) {
    TImpGenerico03 listagem;
    QStringList colunas;
    int y = Folga;
    for (const auto& linha : ficha) {
        int x = 0;
        for (const auto& [rotulo, campo, lugares] : linha) {
            const int largura = lugares * LarguraDoLugar;
            // A field of two quarters at x = 0 has 374 pixels: its value starts at 62 and gets 374
            // - 62 - 4 = 308.
            listagem.Pares.push_back(
                {rotulo + ":", {x, y}, campo, {x + LarguraDoRotulo, y}, largura - LarguraDoRotulo - Folga});
            colunas << campo;
            x += largura;
        }
        y += AlturaDaLinha;
    }
    // Seven lines leave y at 4 + 7 * 13 = 95, which makes the band 99 high.
    listagem.AlturaBanda = y + Folga;
    const TResultado fichas = lista.LeTodos(Identificadores(colunas));
    QStringList empresas;
    // A card without `empresa` did not fetch that column, so its rows give an empty name instead.
    for (const TLinha& linha : fichas) empresas << (linha.Tem("empresa") ? linha["empresa"].Texto() : QString());
    const TDadosEmpresa timbre = TimbreDasEmpresas(empresas);
    listagem.Titulos = {titulo, timbre.Nome, DescricaoDaBusca(lista), timbre.Logo};
    listagem.Dados = DadosDe(fichas);
    Imprime(listagem.Layout());
}

void ImprimeMalaDireta(const TListaBusca& lista) {
    QStringList etiquetas;
    // These are the columns that Etiqueta and PartesDoEndereco read; one added there has to be
    // added here.
    for (const TLinha& firma : lista.LeTodos("fantasia,nome,endereco,numero,referencia,bairro,cidade,uf,cep")) {
        etiquetas << Etiqueta(firma);
    }
    etiquetas.isEmpty() ? AvisaSemRegistros() : ImprimeEtiquetas(etiquetas);
}

QString DescricaoDaBusca(const TListaBusca& lista) {
    return lista.Texto().isEmpty() ? QString() : "Busca: " + lista.Texto();
}

}  // namespace torvic
