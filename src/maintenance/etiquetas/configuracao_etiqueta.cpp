/*
 * Edits the label measures kept in one row of the local configuration table, and prints a sample
 * sheet with them. The Medidas table drives everything: the constructor makes a column and a field
 * from each entry, and Grava() checks each value against its limits before the row is written.
 * Saving, test printing and closing all go through Grava(), so the limits hold on every path.
 */
#include "maintenance/etiquetas/configuracao_etiqueta.h"

#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "db/acesso/datasets.h"
#include "platform/widgets/controles.h"
#include "reports/etiquetas.h"

namespace torvic {
namespace {

constexpr char DireitoDeAlterar[] = "configuraretiqueta";

struct TMedida {
    const char* Coluna;
    const char* Rotulo;
    int Minimo = 0;
    int Maximo = 5000;
    int Casas = 0;
};

// The order here is that of the fields on the form. A new entry needs a column of that name in the
// configuration table, because the names go straight into the select.
constexpr TMedida Medidas[] = {
    {"etqcoluna", "Qtde de Colunas por página:", 1, MaximoDeEtiquetasPorFileira},
    {"etqaltura", "Altura da Etiqueta:", 1},
    {"etqcomprimento", "Comprimento da Etiqueta:", 1},
    {"etqdistlat", "Distância entre as Etiquetas:"},
    {"etqdistalt", "Distância Entre as linhas:"},
    {"etqtopo", "Margem Superior Primeira Etiqueta:"},
    {"etqmargem", "Margem Esquerda:"},
    {.Coluna = "etqalturapapel", .Rotulo = "Altura da Página em (mm):", .Casas = 1},
    {.Coluna = "etqlargurapapel", .Rotulo = "Largura da Página em (mm):", .Casas = 1},
};

}  // namespace

void TConfiguracaoEtiqueta::ConfigurarEtiqueta() {
    TConfiguracaoEtiqueta().Executa();
}

TConfiguracaoEtiqueta::TConfiguracaoEtiqueta() : TForm("Configuração de Etiqueta", "ConfiguracaoEtiqueta") {
    // The same right governs the dataset and the save button, so a user without it sees the
    // measures but cannot change them.
    ConfigMaq.SomenteLeitura = !TemDireito(DireitoDeAlterar);
    QStringList colunas = {"recno"};
    TItens campos;
    for (const TMedida& medida : Medidas) {
        colunas << medida.Coluna;
        auto* edit = new TEditNumero(ConfigMaq, medida.Coluna, {.Casas = medida.Casas});
        // Grava() finds the field by this name to point the user at a value out of range.
        edit->setObjectName(medida.Coluna);
        campos.emplace_back(medida.Rotulo, edit);
    }
    Monta({Colunas(3, campos),
           Nota("As medidas da etiqueta são em pontos de tela: 96 por polegada, ou 38 por centímetro.\n"
                "Com a altura da página em 0 vale o papel da impressora.")});
    Rodape()->Adiciona("&Teste de Impressão", "preview", [this] { ImprimirMalaDiretaClick(); });
    EstadoBotao(Rodape()->Adiciona(
                    "&Gravar", "gravar", [this] { Grava(), accept(); }, "Gravar Configuração"),
                DireitoDeAlterar);
    Rodape()->AdicionaSaida();
    const TSelecao selecao{.Tabela = Variaveis.NomeConfigGrl(), .Colunas = Identificadores(colunas), .Limite = 1};
    LeSql(ConfigMaq, selecao, TcDb->Local);
}

void TConfiguracaoEtiqueta::Fechando() {
    EncerraEdicao(ConfigMaq, [this] { Grava(); });
}

void TConfiguracaoEtiqueta::Grava() {
    ConfigMaq.Descarrega();
    // Runs before anything is written. A label height of 0 is refused with "informe de 1 a 5000",
    // while a top margin of 0 passes.
    for (const TMedida& medida : Medidas) {
        const double valor = ConfigMaq[medida.Coluna].Real();
        Exige(valor >= medida.Minimo && valor <= medida.Maximo,
              QString("%1 informe de %2 a %3 !!!").arg(medida.Rotulo).arg(medida.Minimo).arg(medida.Maximo),
              findChild<QWidget*>(medida.Coluna));
    }
    ConfigMaq.Grava();
}

void TConfiguracaoEtiqueta::ImprimirMalaDiretaClick() {
    constexpr int Fileiras = 4;
    // ImprimeEtiquetas() is given the texts but no measures, so the edited values are saved first.
    // A test print therefore keeps the changes even if the form is then left without saving.
    Grava();
    QStringList etiquetas;
    // With 3 columns this makes 12 labels. The number restarts in each row, so on paper it tells
    // the column.
    for (int fileira = 0; fileira < Fileiras; ++fileira) {
        for (int i = 1; i <= ConfigMaq["etqcoluna"].Inteiro(); ++i) {
            etiquetas
                << QString::number(i) +
                       " - Nome Cliente\nRua do Cliente\nBairro do Cliente\nCidade + Estado do Cliente\nCEP do Cliente";
        }
    }
    ImprimeEtiquetas(etiquetas);
}

}  // namespace torvic
