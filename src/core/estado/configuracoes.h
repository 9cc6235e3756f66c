#pragma once

#include <QString>
#include <QStringList>

#include <array>

#include "platform/system/rede/conta_ftp.h"

namespace torvic {

/// What the settings tables held at the last login, so that windows need not ask the database each time.
/// Filled by `CarregaConfiguracoes`. Switches are not here: they are read by name.
struct TConfiguracoes {
    // This workstation: `configgrl` + code.
    /// The company that its users work in, or empty for that of each.
    QString EmpresaLocal;
    /// "dd/mm/yyyy hh:nn:ss", or empty when no backup was ever taken.
    QString UltimoBackup;
    /// "hh:nn", or empty when no backup is scheduled.
    QString BackupProgramado;
    QString TipoPrecoAplicar;
    QString CaixaPapel;
    QString PreContaPapel;
    QString Balanca;
    int PortaBalanca = 0;
    /// The companies of the exchange: their codes, which are the first letters of their names.
    QString MatrizFtp;
    QString FilialFtp;
    /// Their whole names.
    QString EmpresaMatriz;
    QString EmpresaFilial;
    /// The account of the exchange between head office and branches. It has no folder of its own.
    TContaFtp FtpTroca;

    // Where documents are kept: `configquilar`.
    TContaFtp FtpAtividades;
    TContaFtp FtpCliente;
    TContaFtp FtpFinanceiro;

    // The firm: `configgeral`.
    QString TituloVendedor = "Vendedor";
    QString TipoClinica = "Dentária";
    QString FormatoData = "dd/mm/yyyy";
    QString CnpjEmpresa;
    QString CaixaCfopNfcecab;
    QString UnidadeInteira;
    QString AtividadeBloqueio;
    QString VidaExibirTipoCliente;
    QString NomeExtra1;
    QString NomeExtra2;
    QString NomeExtra3;
    QString NomePrecoVenda = "R$ Venda";
    QString NomePrecoPromocao = "R$ Promoção";
    QString NomePrecoRevenda = "R$ Revenda";
    QString NomePrecoPromocaoRevenda = "R$ Prom Revenda";
    /// Percent: the larger of the firm's limit and the user's.
    double DescontoMaximo = 0;
    QStringList PontoSerial;

    // Finance: `configferrolimbado`, read again each minute.
    QString CartaoPrincipal;
    QString CartaoSecundario;
    QString ClienteExtra1;
    QString ClienteExtra2;
    QString VendaContaCliente;
    /// Days to each of the seven default instalments.
    std::array<int, 7> Parcelas{};
    QString AngolaNif = "NIF";
    /// Percent: the fine, charged once, and the interest.
    double MultaAtraso = 0;
    double JurosMora = 0;
    int DiasAtrasoBloqueio = 0;
};

extern TConfiguracoes Configuracoes;

/// Letters of the stock movement types that add to the stock, take from it, or leave it alone.
inline constexpr QLatin1StringView TiposEntrada{"247BFZ"};
inline constexpr QLatin1StringView TiposSaida{"01568AHLPU"};
inline constexpr QLatin1StringView TiposNeutros{"39CDEGISNMRTXVYKJW"};

}  // namespace torvic
