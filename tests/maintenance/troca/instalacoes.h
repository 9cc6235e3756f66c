/*
 * Lets one test play several installations, a head office and its branches, by swapping the global
 * connections, program folder and company names. Entra makes the swap, and builds a branch's
 * database the first time that branch is named. Linhas and Retrato then read from whichever
 * installation was entered last, so a test has to enter the right one before each query or
 * exchange.
 */
#pragma once

#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/log.h"
#include "maintenance/backup/apoio.h"
#include "maintenance/troca/regras.h"
#include "platform/system/arquivos/pasta.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/servidor.h"
#include "support/usuario.h"

namespace torvic {

inline TEscopo Marco(const QString& empresa) {
    return {empresa, {2024, 3, 1}, {2024, 3, 15}};
}

/// Each row as "a|b".
inline QStringList Linhas(const TSql& sql) {
    return TextosDasLinhas(TcDb->Rede.Consulta(sql));
}

MATCHER_P(Tem, trecho, "") {
    return arg.contains(trecho);
}

/// The head office "MATRIZ", where the test begins, and as many branches as it enters.
class TTesteComInstalacoes : public TTesteComUsuario {
protected:
    // The capture gets a database of its own. The tables of the head office are emptied because
    // its database is not made anew here, and vendedor keeps its rows.
    TTesteComInstalacoes() {
        TcDb->ArqCaptura.Parametros = BancoDeTeste("captura");
        Configuracoes.MatrizFtp = "MATRIZ";
        for (const QString& tabela : Tabelas) {
            if (tabela != "vendedor") Sql({"delete from ?", Identificador(tabela)});
        }
        Entra("MATRIZ");
    }
    ~TTesteComInstalacoes() override { DefinePastaPrograma(pastaOriginal_); }

    /// Each has its own program folder and database. That of a branch begins with the tables of the exchange, empty.
    void Entra(const QString& empresa) {
        // Has to be asked before the next line, which adds the key.
        const bool nova = !bancos_.contains(empresa);
        if (nova) bancos_[empresa] = BancoDeTeste(empresa.toLower());
        TcDb->Rede.Parametros = TcDb->Local.Parametros = bancos_[empresa];
        DefinePastaPrograma(pastas_.filePath(empresa));
        Configuracoes.FilialFtp = Variaveis.EmpresaPadrao = empresa;
        Variaveis.Empresas.clear();
        if (!nova) return;
        // "create table like" copies columns and keys but no rows. The source carries the head
        // office's database name because the connection already points to the branch.
        for (const QString& tabela :
             Tabelas + QStringList{"hstconta", "hstcobra", "fatotitulo", "renome", "bordero", "empresa", "visiemp",
                                   "conta", "vensenblob", "icatividade", NomeTabelaLog()})
            Sql({"create table ? like ?", Identificador(tabela),
                 Identificador(bancos_["MATRIZ"].Banco + '.' + tabela)});
        Sql({"insert into empresa (descricao) values (?)", empresa});
    }

    /// Changes with any row of the tables that an exchange writes to.
    static QStringList Retrato() { return Linhas({"checksum table ?", Identificadores(Tabelas)}); }

    static QStringList BancosDeTrabalho() {
        return BancosProvisorios() + Linhas({"show databases like ?", TcDb->ArqCaptura.Parametros.Banco});
    }

    static inline const QStringList Tabelas{"cliente", "estoque", "formapag", "grupo",     "subgrupo", "vendedor",
                                            "fornec",  "recpag",  "venda",    "vendadet",  "os",       "osdet",
                                            "caixa",   "danfe",   "apurado",  "apuradodet"};
    TRobo robo;

private:
    // Read before the constructor's body changes the folder, so that the destructor can put it
    // back.
    const QString pastaOriginal_ = PastaPrograma();
    const QTemporaryDir pastas_;
    // MATRIZ is there from the start, so entering it creates no tables.
    QMap<QString, TParametrosConexao> bancos_{{"MATRIZ", TcDb->Rede.Parametros}};
};

}  // namespace torvic
