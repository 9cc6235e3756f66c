/*
 * Guards the commands that act on the marked titles or on the whole list. `ConfereMarcas` first
 * runs `ExigeMarcas`, which saves and drops the marks that no longer hold, and only then compares
 * the marks left with the rows loaded. `ConfereListaInteira` works on the titles left out instead,
 * and loads them if the user agrees.
 */
#include "finance/contas/marcas_da_lista.h"

#include <QSet>

#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/repetidos.h"
#include "platform/quantos.h"

namespace torvic {

QString QuantosEQuanto(std::span<const TTitulo> titulos) {
    TMoeda total;
    // The sum skips what `SemRepetidos` takes out, while the count below covers every title given,
    // so the two need not match.
    for (const TTitulo& titulo : SemRepetidos({titulos.begin(), titulos.end()})) total += titulo.ValorEfetivo();
    return QuantosEQuanto(std::ssize(titulos), total);
}

QString QuantosEQuanto(qint64 titulos, TMoeda total) {
    return Quantos(titulos, "lançamento", "lançamentos") + " ( " + EmMoeda(total) + " )";
}

void ExigeMarcas(TMesaDeContas& mesa) {
    // Counted before the save, because the save itself may settle or rename a marked title.
    const qsizetype marcas = TotalDeMarcas();
    mesa.Grava();
    DesmarcaOsQueMudaram();
    if (TotalDeMarcas() == marcas) return;
    mesa.Recarrega();
    Recusa(QString(", um lançamento marcado foi baixado, excluído ou passou a outro nome, e perdeu a marca. ") +
           (SemMarcas() ? "Não resta nenhum marcado: marque os que deseja antes de repetir a operação !!!"
                        : "Confira e repita a operação !!!"));
}

void ConfereMarcas(TMesaDeContas& mesa) {
    ExigeMarcas(mesa);
    const qsizetype marcas = TotalDeMarcas();
    if (marcas == 0) return;
    QSet<qint64> listados;
    for (const TRegistro& linha : mesa.RecPag()) listados << linha["recno"].Inteiro();
    std::vector<TTitulo> ocultos = TitulosMarcados();
    std::erase_if(ocultos, [&](const TTitulo& titulo) { return listados.contains(titulo.Recno); });
    if (ocultos.empty() || !ConfirmaOuVolta(", o filtro esconde parte do que está marcado: " + QuantosEQuanto(ocultos) +
                                            ". Deseja desmarcar o que não aparece na lista ?")) {
        return;
    }
    for (const TTitulo& titulo : ocultos) DesmarcaTitulo(titulo.Recno);
    mesa.MostraMarcas();
    // With 5 marks and 2 of them hidden, exactly 3 must be left; any other number, or none, stops
    // the command.
    if (TotalDeMarcas() != marcas - std::ssize(ocultos) || SemMarcas()) Aborta();
}

void ConfereListaInteira(TMesaDeContas& mesa) {
    const qint64 fora = mesa.NaoListados();
    if (fora > 0 && ConfirmaOuVolta(QString(", a lista mostra só os primeiros lançamentos e deixa %1 de fora. Deseja "
                                            "incluir também o resto ?")
                                        .arg(fora))) {
        mesa.ListaTodos();
    }
}

}  // namespace torvic
