#include "finance/titulos/marcacao.h"

#include "common/sessao/marcas.h"
#include "core/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/schema/maquina.h"

namespace torvic {
namespace {

TSql TabelaDeMarcas() {
    return Identificador(TabelaDaMaquina("marca"));
}

}  // namespace

void MarcaTitulo(qint64 recno) {
    if (TituloMarcado(recno)) return;
    // The table first: it is what lets a later run undo the rest.
    GravaSql({"insert into ? (marca) values (?)", TabelaDeMarcas(), QString::number(recno)}, TcDb->Tmp);
    AdicionaMarca(QString::number(recno));
    GravaSql({"update recpag set anexado='Z' where recno=?", recno});
}

void DesmarcaTitulo(qint64 recno) {
    // Unmarking follows work already stored, which a failure here must not make look undone.
    if (!ExecutaSql({"update recpag set anexado='' where recno=?", recno})) return;
    std::ignore = ExecutaSqlTmp({"delete from ? where marca=?", TabelaDeMarcas(), QString::number(recno)});
    RemoveMarca(QString::number(recno));
}

void DesmarcaTitulos() {
    LimpaMarcas();
    const auto recnos = LeSql({"select marca from ?", TabelaDeMarcas()}, TcDb->Tmp).Inteiros();
    if (recnos.empty()) return;
    TTransacaoDeTitulos transacao;
    GravaSql({"update recpag set anexado='' where recno in (?)", recnos});
    transacao.Confirma();
    // Rows left behind are only unmarked once more.
    std::ignore = ExecutaSqlTmp({"delete from ?", TabelaDeMarcas()});
}

bool TituloMarcado(qint64 recno) {
    return IndiceMarca(QString::number(recno)) >= 0;
}

bool SemMarcas() {
    return Marcas().isEmpty();
}

std::vector<TTitulo> TitulosMarcados() {
    std::vector<qint64> recnos;
    for (const QString& marca : Marcas()) recnos.push_back(marca.toLongLong());
    return LeTitulos(recnos);
}

bool DaMesmaFamilia(std::span<const TTitulo> titulos) {
    return std::ranges::all_of(
        titulos, [&](const TTitulo& titulo) { return FamiliaDoTipo(titulo.Tipo) == FamiliaDoTipo(titulos[0].Tipo); });
}

}  // namespace torvic
