/*
 * Builds the report layouts of overdue titles, either for many clients or as a statement for one.
 * Both public functions describe only their headings and leading columns; ComValores flattens the
 * debts into an in-memory table with one row per title, then appends the date and money columns
 * and the totals that both reports share. The table holds more fields than either report shows,
 * and each column picks its field by name.
 */
#include "finance/cobranca/listagem.h"

#include "platform/texto.h"
#include "reports/empresa.h"
#include "reports/listagens.h"

namespace torvic {
namespace {

/// Completes a listing whose first columns name the title.
TLayout ComValores(TGenerico01 listagem, const std::vector<TDivida>& dividas) {
    // Adiciona below matches its values to these names by position, so both lists must keep the
    // same order and length.
    const auto dados = DadosEmMemoria(
        {"cliente", "telefone", "empresa", "documento", "forma", "vencimento", "dias", "valor", "corrigido"});
    QHash<QString, int> comONome;
    // Debts are counted per name key: two debts under one key give 2, which marks both as
    // namesakes.
    for (const TDivida& divida : dividas) ++comONome[ChaveDoNome(divida.Devedor->Ficha.Fantasia)];
    for (const TDivida& divida : dividas) {
        const TFichaDevedor& ficha = divida.Devedor->Ficha;
        for (const TTituloVencido* titulo : divida.Titulos) {
            // Whoever goes round with it must know whose door is meant.
            const bool homonimo = comONome[ChaveDoNome(ficha.Fantasia)] > 1 && !titulo->Empresa.isEmpty();
            // Two clients called Bar Azul print as "Bar Azul, de Norte" and "Bar Azul, de Sul"; a
            // sole one stays "Bar Azul".
            dados->Adiciona({ficha.Fantasia + (homonimo ? ", de " + titulo->Empresa : QString()),
                             ficha.Telefones.value(0), titulo->Empresa, titulo->Documento, titulo->FormaPagamento,
                             titulo->Vencimento, titulo->Dias, titulo->Valor, titulo->Corrigido});
        }
    }
    listagem.Dados = dados;
    listagem.Colunas.insert(listagem.Colunas.end(), {{"Vencimento", "vencimento", 72, "dd/mm/yyyy"},
                                                     {"Dias", "dias", 38, "0", TAlinhamento::Direita},
                                                     {"Valor", "valor", 84, MascaraMoeda},
                                                     {"Corrigido", "corrigido", 84, MascaraMoeda}});
    // The second sum has no caption of its own because it shares the line of the first.
    listagem.Somas = {{"Total", "valor"}, {.Campo = "corrigido", .NaLinhaAnterior = true}};
    return listagem.Layout();
}

}  // namespace

TLayout ListagemDeDevedores(const std::vector<TDivida>& dividas, TData hoje, const QString& filtro) {
    return ComValores({.Titulos = {"Relação de clientes em débito", "Valores corrigidos até " + Texto(hoje), filtro},
                       .Colunas = {{.Titulo = "Cliente", .Campo = "cliente", .Largura = 244, .Cresce = true},
                                   {.Titulo = "Telefone", .Campo = "telefone", .Largura = 106, .Cresce = true},
                                   {.Titulo = "Documento", .Campo = "documento", .Largura = 120, .Cresce = true}}},
                      dividas);
}

TLayout ExtratoDoDevedor(const TDivida& divida, TData hoje, const QString& filtro) {
    const TDadosEmpresa credor = CarregaDadosEmpresa(divida.Credora());
    QStringList timbre = QStringList{credor.Nome} + credor.Remetente.split('\n')
                         << (credor.Cnpj.isEmpty() ? QString() : "CNPJ: " + credor.Cnpj);
    // Drops blank sender lines, and the empty entry left by a creditor without a CNPJ.
    timbre.removeIf([](const QString& linha) { return linha.trimmed().isEmpty(); });
    // With a single debt in the list no name can count twice, so the company is never added to it.
    return ComValores(
        {.Titulos = {"Títulos vencidos em " + Texto(hoje), divida.Devedor->Ficha.Fantasia, filtro, credor.Logo, timbre},
         .Colunas = {{"Documento", "documento", 170},
                     {"Empresa", "empresa", 120},
                     {"Forma de pagamento", "forma", 180}}},
        {divida});
}

}  // namespace torvic
