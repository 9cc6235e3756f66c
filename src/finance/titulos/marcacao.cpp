#include "finance/titulos/marcacao.h"

#include <map>

#include "common/sessao/alcance.h"
#include "common/sessao/marcas.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "db/schema/maquina.h"

namespace torvic {
namespace {

/// The marked titles as they were when marked, by `recno`.
std::map<qint64, TTitulo> aoMarcar;

TSql TabelaDeMarcas() {
    return Identificador(TabelaDaMaquina("marca"));
}

bool ComoAoMarcar(const TTitulo& titulo) {
    const TTitulo& antes = aoMarcar[titulo.Recno];
    return titulo.Tipo == antes.Tipo && titulo.Pago() == antes.Pago() && DaMesmaParte(antes, titulo);
}

}  // namespace

void MarcaTitulo(qint64 recno) {
    if (TituloMarcado(recno)) return;
    for (const TTitulo& titulo : LeTitulos({recno})) aoMarcar[recno] = titulo;
    // The table first: it is what lets a later run undo the rest.
    GravaSql({"insert into ? (marca) values (?)", TabelaDeMarcas(), QString::number(recno)}, TcDb->Tmp);
    AdicionaMarca(QString::number(recno));
    GravaSql({"update recpag set anexado='Z' where recno=?", recno});
}

void AcompanhaMarca(const TTitulo& editado) {
    if (!TituloMarcado(editado.Recno)) return;
    aoMarcar[editado.Recno].Cliente = editado.Cliente;
    if (!ComoAoMarcar(editado)) DesmarcaTitulo(editado.Recno);
}

void DesmarcaTitulo(qint64 recno) {
    // Unmarking follows work already stored, which a failure here must not make look undone.
    SePuder([recno] {
        GravaSql({"update recpag set anexado='' where recno=?", recno});
        RemoveMarca(QString::number(recno));
        GravaSql({"delete from ? where marca=?", TabelaDeMarcas(), QString::number(recno)}, TcDb->Tmp);
    });
}

void DesmarcaTitulos() {
    const auto recnos = LeSql({"select marca from ?", TabelaDeMarcas()}, TcDb->Tmp).Inteiros();
    if (!recnos.empty()) {
        TTransacaoDeTitulos transacao;
        GravaSql({"update recpag set anexado='' where recno in (?)", recnos});
        transacao.Confirma();
    }
    // Not before: whoever gives up that wait still sees them counted, and without any a command takes the whole list.
    LimpaMarcas();
    aoMarcar.clear();
    // Rows left behind are only unmarked once more.
    SePuder([] { GravaSql({"delete from ?", TabelaDeMarcas()}, TcDb->Tmp); });
}

void DesmarcaOsQueMudaram() {
    QStringList mudaram = Marcas();
    for (const TTitulo& titulo : TitulosMarcados()) mudaram.removeOne(QString::number(titulo.Recno));
    for (const QString& marca : mudaram) DesmarcaTitulo(marca.toLongLong());
}

bool TituloMarcado(qint64 recno) {
    return IndiceMarca(QString::number(recno)) >= 0;
}

bool SemMarcas() {
    return Marcas().isEmpty();
}

qsizetype TotalDeMarcas() {
    return Marcas().size();
}

TSql MarcadosAqui() {
    if (SemMarcas()) return "false";
    std::vector<qint64> recnos;
    for (const QString& marca : Marcas()) recnos.push_back(marca.toLongLong());
    return {"recno in (?)", recnos};
}

std::vector<TTitulo> TitulosMarcados() {
    if (SemMarcas()) return {};
    std::vector<TTitulo> titulos =
        LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = MarcadosAqui().E(Visiveis("recpag")), .Ordem = "recno"});
    std::erase_if(titulos, [](const TTitulo& titulo) { return !ComoAoMarcar(titulo); });
    return titulos;
}

bool DaMesmaFamilia(std::span<const TTitulo> titulos) {
    return std::ranges::all_of(
        titulos, [&](const TTitulo& titulo) { return FamiliaDoTipo(titulo.Tipo) == FamiliaDoTipo(titulos[0].Tipo); });
}

}  // namespace torvic
