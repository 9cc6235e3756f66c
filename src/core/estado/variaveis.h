#pragma once

#include <QImage>
#include <QSet>
#include <QString>
#include <QStringList>

#include "base/data.h"

namespace torvic {

/// The role of this computer, read from `torvic.ini`.
enum class TTipoEstacao { Unico, Servidor, Estacao };

/// The state of the process: which program this is, where it runs, who uses it and what day it is.
/// Values read from the settings tables are in core/estado/configuracoes.h; paths are in
/// platform/system/arquivos/pasta.h.
struct TVariaveis {
    // The module. These never change during a run.
    static inline const QString NomeModulo = "COBRANCA";
    static inline const QString SistemaAtivo = "Cobrança";
    static inline const QString ChavePrograma = "torvicdesktopcobranca";
    /// This module's column in `configversao` and in the workstation's settings table.
    static inline const QString NomeVariavelVersaoConfig = "VersaoCobranca";
    static inline const QString NomeVariavelVersaoRede = "VersaoCobranca";
    /// Always a.b.c-d. A higher version brings the database to its structure at the next start.
    static const QString VersaoSistema;

    // The days on which the switch, rights and table definitions last changed. Stored rows older than these are synced.
    static inline const QString DataDefinicaoConfigLocal = "27/04/2023";
    static inline const QString DataDefinicaoConfigRede = "27/04/2023";
    static inline const QString DataDefinicaoDireitos = "27/04/2023";
    static inline const QString DataDefinicaoEstrutura = "27/04/2023";

    // This computer.
    TTipoEstacao TipoEstacao = TTipoEstacao::Unico;
    QString IpServidor;
    QString IpMaquina;
    QString MotorTabela = "InnoDB";
    /// A letter and a digit, the suffix of every per-workstation table.
    QString CodigoMaquina = "a0";
    QString IdentidadeMaquina;

    QString NomeConfigGrl() const { return "configgrl" + CodigoMaquina; }
    QString NomeCfGrlBlob() const { return "cfgrlblob" + CodigoMaquina; }

    // The database server's clock at its last reading, so that all workstations agree on the date.
    TData DataHoje;
    TDataHora DataHoraHoje;

    // The logged-in user, from `vendedor`. All empty while nobody is logged in.
    /// The nickname, with which most messages begin.
    QString UsuarioAtivo;
    QString IdUsuario;
    QString TipoUsuarioAtivo;
    QString SetorUsuario;
    QString SexoUsuario;
    QString NomeCompletoUsuario;
    QString EmailAssinaturaUsuario;
    QString EmailUsuario;

    // Rights and switches that are on, by name in lower case.
    QSet<QString> ListaDireitos;
    QSet<QString> ListaConfigRede;
    QSet<QString> ListaConfigLocal;

    // The firm.
    /// The company in use (`empresa.descricao`): the workstation's, else the user's.
    QString EmpresaPadrao;
    /// The one that gave way to it when it was kept from the user or closed.
    QString EmpresaCedida;
    /// The companies that the user may see, and all active ones, for the other editions. Upper case; compare without
    /// case.
    QStringList EmpresaVisivel;
    QStringList EmpresaGrupo;
    /// Those that are kept from the user, closed ones too: ask through `common/sessao/alcance.h`.
    QStringList EmpresaOculta;
    /// The user sees only the companies that were ticked for them, be it all that are registered.
    bool SoEmpresasMarcadas = false;
    /// All of them by `recno`, as they were called when last read.
    std::map<qint64, QString> Empresas;
    /// How many of them are active. Of several, none goes by what the settings say of the firm.
    qint64 EmpresasAtivas = 0;
    /// Upper case, of the companies that others renamed since the program began: the present name by the former one,
    /// which an open window may still have.
    QHash<QString, QString> EmpresasRenomeadas;
    QString EmpresaNomeCompleto = "Nome Completo de sua Empresa";
    QString EmpresaEndereco1 = "Endereço Empresa 1";
    QString EmpresaEndereco2 = "Endereço Empresa 2";
    QString EmpresaCidade = "Salvador";
    QString EmpresaEstado = "BAHIA";
    /// Null while the firm has stored no logo.
    QImage LogoEmpresa;
    QString Pais = "BRASIL";
    QString MoedaSimbolo = "R$";
    QString MoedaNome = "REAL";
    QString MoedaNomePlural = "REAIS";

    /// Empty until the workstation's settings are loaded.
    QString EdicaoSistema;
    /// Tables whose creation failed in this run.
    QStringList ArquivoNaoCriado;

    /// Forgets the logged-in user, with their rights and companies.
    void LimpaUsuario();
};

extern TVariaveis Variaveis;

}  // namespace torvic
