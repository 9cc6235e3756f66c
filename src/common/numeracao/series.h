#pragma once

#include <QStringList>
#include <optional>

namespace torvic {

/// How a number is written.
enum class TFormaNumero {
    ComSufixo,  ///< VN-00000123/a1
    Colada,     ///< PV0000000045
    SoHifen,    ///< -00000057
    SoDigitos,  ///< 000123
};

/// Where a number is looked for before it is issued.
enum class TBuscaNumero {
    Nenhuma,
    EmpresaENumero,
    Numero,
    DocumentoAuxiliar,
    Atividade,
    OrdemDeServico,
    Nfe,
    Nfce,
    Cte,
    Mdfe,
    Contrato,
};

/// The rules of one document series.
struct TSerie {
    QString Codigo;  ///< As it is written in the number.
    QString Coluna;  ///< The counter, in `contador` or in `empresa`.
    TFormaNumero Forma;
    int Digitos;
    qint64 Limite;  ///< Above it the counter starts again at 1; 0 when it never does.
    TBuscaNumero Busca;

    qint64 Seguinte(qint64 contador) const { return Limite > 0 && contador >= Limite ? 1 : contador + 1; }
    QString Texto(qint64 contador, const QString& sufixo) const;
};

/// The series that a code and its document table select, for the counters of `contador` or those of a company.
std::optional<TSerie> EscolheSerie(const QString& codigo, const QString& tabela, bool porEmpresa);

/// The counters of all series, in `empresa` or in `contador`.
QStringList ColunasDosContadores(bool porEmpresa);

}  // namespace torvic
