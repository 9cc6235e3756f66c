#include "common/titulos/fatos.h"

#include "base/lotes.h"
#include "db/acesso/comandos.h"

namespace torvic {
namespace {

constexpr std::size_t PorComando = 1000;

QString LetraDe(TFato fato) {
    return QString(QLatin1Char(static_cast<char>(fato)));
}

}  // namespace

void AnotaFatos(const TTransacaoDeTitulos&, std::span<const TFatoDeTitulo> fatos) {
    for (const auto lote : EmLotes(fatos, PorComando)) {
        std::vector<TSql> linhas;
        for (const TFatoDeTitulo& f : lote)
            linhas.push_back({"(?,?,?,?,?,?)", f.Titulo, LetraDe(f.Fato), f.Conta, f.Numero, f.Data, f.Valor});
        GravaSql({"insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor) values ?", linhas});
    }
}

void AnotaExclusao(const TTransacaoDeTitulos&, std::span<const qint64> titulos) {
    for (const auto lote : EmLotes(titulos, PorComando)) {
        std::vector<TSql> linhas;
        for (const qint64 titulo : lote) linhas.push_back({"(?,?,curdate())", titulo, LetraDe(TFato::Exclusao)});
        GravaSql({"insert into fatotitulo (id_titulo,fato,data) values ?", linhas});
    }
}

std::vector<TFatoDeTitulo> FatosDosBoletos(const QStringList& numeros, const std::vector<qint64>& contas,
                                           std::initializer_list<TFato> quais) {
    QStringList letras;
    for (const TFato fato : quais) letras << LetraDe(fato);
    std::vector<TFatoDeTitulo> fatos;
    if (numeros.isEmpty() || contas.empty()) return fatos;
    for (const TLinha& linha : LeSql(
             {"select recno,id_titulo,fato,id_conta,numero,data,valor from fatotitulo where numero in (?) and id_conta "
              "in (?) and fato in (?) order by recno",
              numeros, contas, letras})) {
        fatos.push_back({.Recno = linha[0].Inteiro(),
                         .Titulo = linha[1].Inteiro(),
                         .Fato = static_cast<TFato>(linha[2].Texto().at(0).toLatin1()),
                         .Conta = linha[3].Inteiro(),
                         .Numero = linha[4].Texto(),
                         .Data = linha[5].Data(),
                         .Valor = linha[6].Moeda()});
    }
    return fatos;
}

}  // namespace torvic
