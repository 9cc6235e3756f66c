#include "finance/boletos/numeros_livres.h"

#include <map>
#include <set>

#include "common/titulos/conta_do_titulo.h"
#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"
#include "finance/boletos/donos_de_numeros.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr qsizetype PorComando = 500;

qint64 UltimoNumero(const TContaBancaria& conta) {
    qint64 ultimo = conta.Numero("nossonumero");
    if (ultimo == 0) {
        // The bank knows what its account's other rows have used.
        for (const TLinha& irma : ContasIrmas(conta.Linha()))
            ultimo = std::max(ultimo, irma["nossonumero"].Texto().toLongLong());
    }
    return ultimo;
}

/// Which of these numbers that account's slips have, or had.
QStringList Usados(const TContasDoBanco& numeracao, const QStringList& numeros) {
    QStringList usados;
    for (const auto& [tabela, daConta] : DonosDeNumeros(numeracao)) {
        const TSql consulta{"select numerodocumento from ? where numerodocumento in (?) and ?", Identificador(tabela),
                            numeros, daConta};
        for (const QString& numero : LeSql(consulta).Textos()) usados << numero.trimmed();
    }
    for (const TFatoDeTitulo& fato : FatosDosBoletos(numeros, numeracao.Recnos, {TFato::Emissao}))
        usados << fato.Numero;
    return usados;
}

/// The first `quantos` numbers after `ultimo` that no title, present, archived or replaced, holds, and that no slip has
/// had.
QStringList Livres(const TContasDoBanco& numeracao, qint64 ultimo, qsizetype quantos, QSet<QString> usados) {
    QStringList livres;
    while (livres.size() < quantos) {
        // For a list of 200, the server reads every title where few of them have a number.
        constexpr qsizetype Poucos = 100;
        const auto quantosAgora = std::clamp<qsizetype>(quantos - livres.size(), Poucos, PorComando);
        QStringList candidatos;
        for (qsizetype i = 0; i < quantosAgora; ++i) candidatos << QString::number(++ultimo);
        for (const QString& numero : Usados(numeracao, candidatos)) usados << numero;
        for (const QString& numero : candidatos) {
            if (livres.size() < quantos && !usados.contains(numero)) livres << numero;
        }
    }
    return livres;
}

/// The account's first number that begins with that year; 0 without one.
qint64 PrimeiroDoAno(const TContasDoBanco& numeracao, int ano, qint64 porAno) {
    const qint64 doAno = ano % 100 * porAno;
    const QString primeiro = QString::number(doAno + 1), ultimo = QString::number(doAno + porAno - 1);
    return LeSql({"select numero from fatotitulo where numero between ? and ? and length(numero)=? and id_conta in (?) "
                  "and fato='E' order by numero limit 1",
                  primeiro, ultimo, primeiro.size(), numeracao.Recnos})
        .Valor()
        .Inteiro();
}

/// The same of a year's numbers, which begin with it. What went out in that year without it is not free either.
QStringList LivresNoAno(const TContasDoBanco& numeracao, int ano, qint64 ultimo, qint64 porAno, qsizetype quantos,
                        const QSet<QString>& usados) {
    const qint64 doAno = ano % 100 * porAno;
    // Another installation may have the range below the account's first.
    if (ultimo / porAno != ano % 100) ultimo = std::max(doAno, PrimeiroDoAno(numeracao, ano, porAno) - 1);
    QStringList livres;
    while (livres.size() < quantos) {
        const QStringList candidatos = Livres(numeracao, ultimo, PorComando, usados);
        ultimo = candidatos.last().toLongLong();
        QStringList semAno;
        for (const QString& numero : candidatos) semAno << QString::number(numero.toLongLong() - doAno);
        const auto doTitulo = [&](const char* tabela) {
            return TSql{"exists (select 1 from ? t where t.id_titulo=f.id_titulo and year(t.datadocumento)=?)",
                        Identificador(tabela), ano};
        };
        const QStringList doMesmoAno =
            LeSql({"select numero from fatotitulo f where numero in (?) and id_conta in (?) and fato='E' and "
                   "(year(data)=? or ? or ? or ?)",
                   semAno, numeracao.Recnos, ano, doTitulo("recpag"), doTitulo("hstconta"), doTitulo("hstcobra")})
                .Textos();
        for (qsizetype i = 0; i < candidatos.size() && livres.size() < quantos; ++i) {
            if (candidatos[i].toLongLong() >= doAno + porAno)
                throw Erro(QString(" acabaram os números de boleto de %1 !!!").arg(ano));
            if (!doMesmoAno.contains(semAno[i])) livres << candidatos[i];
        }
    }
    return livres;
}

}  // namespace

QStringList NumerosLivres(const TContaBancaria& conta, const TContasDoBanco& numeracao, const std::vector<int>& anos,
                          const QSet<QString>& usados) {
    const qint64 ultimo = UltimoNumero(conta);
    const QStringList livres = Livres(numeracao, ultimo, std::ssize(anos), usados);
    const int digitos = conta.Regras().DigitosPorAno;
    if (digitos == 0 || livres.isEmpty()) return livres;
    const qint64 quantosPorAno = QString(digitos, '9').toLongLong() + 1;
    const auto comAno = [&](int ano) { return PrimeiroDoAno(numeracao, ano, quantosPorAno) != 0; };
    // One that is free without its year may have gone out with it, from another row of the account.
    if (livres.last().size() <= digitos && std::ranges::none_of(std::set(anos.begin(), anos.end()), comAno))
        return livres;

    // The account has used them all up, and each year begins anew.
    std::map<int, QStringList> porAno;
    for (const int ano : std::set(anos.begin(), anos.end()))
        porAno[ano] = LivresNoAno(numeracao, ano, ultimo, quantosPorAno, std::ranges::count(anos, ano), usados);
    QStringList numeros;
    for (const int ano : anos) numeros << porAno[ano].takeFirst();
    return numeros;
}

}  // namespace torvic
