#pragma once

#include <QStringList>
#include <vector>

#include "base/data.h"
#include "platform/sql/sql.h"

/// What head office and branches send each other, and what becomes of each table where it arrives.
namespace torvic {

/// The company and the period of one exchange or capture.
struct TEscopo {
    QString Empresa;
    TData Inicio;
    TData Fim;

    TSql DaEmpresa() const { return {"empresa=?", Empresa}; }
    TSql NoPeriodo(const QString& data) const;
    /// The company's rows of the period, by a date column or by one that has the time too.
    TSql DoPeriodo(const QString& data) const { return DaEmpresa().E(NoPeriodo(data)); }
    TSql DaJanela(const QString& momento) const;
    /// From a month before on: no later period has the titles that were written after the day's package had been made,
    /// or that travelled in one which nobody fetched.
    TEscopo ComAtrasados() const { return {Empresa, Inicio.MaisMeses(-1), Fim}; }
    /// The titles that were written since, for whatever reason. There is no last day: one that was written while the
    /// clock was ahead stays ahead of it with every later write.
    TSql Escritos() const;
    /// The clients who got another company since.
    TSql Passaram() const;
    /// "Início=01/03/2024 Fim=15/03/2024"
    QString Periodo() const;
};

/// What ties a sale, an order or an invoice to its items.
inline const QStringList ChaveDoDocumento{"empresa", "numero"};

/// Where archived rows of a table lie; empty for one that is not archived, and for titles, which have several.
QString HistoricoDe(const QString& tabela);

/// Of whichever month.
bool EhTabelaDeLog(const QString& tabela);

/// A table of a package.
struct TEnvio {
    /// Its line in the head office's choice, and what stands for it in the log.
    QString Item;
    QString Rotulo;
    QString Tabela;
    /// The rows that travel; empty means all.
    TSql Vao;
    QString Aviso;
    /// A table of which only the items of those rows travel.
    QString Itens;
    QString AvisoDosItens;
};

/// The head office's choice, in the order shown.
QStringList ItensDaMatriz();
std::vector<TEnvio> EnviosDaMatriz(const TEscopo& escopo, const QStringList& itens);
std::vector<TEnvio> EnviosDaFilial(const TEscopo& escopo);

/// Which rows of this installation give way to those that arrive.
enum class TSaem {
    Nenhum,
    Todos,
    /// Those that meet the same condition.
    OsDoRecorte,
    /// Those with the `Chave` of one that arrives, and their items.
    OsDaChave,
    /// For each title that arrives, its other version, if that is the earlier one. `Entram` then goes for the titles of
    /// the company, and for those that are known here.
    TituloATitulo,
};

enum class TRecontagem { Nenhuma, DosProdutos, Geral };

/// How a kind of data is named to the user and in the log.
struct TTextos {
    QString Rotulo;
    QString Aviso;
    /// The first words of the message for a source with no row; empty for no message.
    QString Vazio;
    /// In place of `Rotulo` and of the run's operation, where a log row has words of its own.
    QString RotuloFinal;
    QString RotuloVazio;
    QString OperacaoInicial;
    QString OperacaoFinal;
    /// A source with no row is not even logged.
    bool Calado = false;
    /// What the capture calls the archives of the table and of its items when it cannot open them.
    QStringList Arquivos;
};

/// A kind of data that arrives.
struct TRegra {
    /// Its line in the capture's choice.
    QString Item;
    QString Tabela;
    QString Itens;
    /// Rows of the source that count for nothing.
    TSql Descarte;
    /// The rows that come in; empty means all.
    TSql Entram;
    /// With no source row that meets this, or else `Entram`, nothing changes.
    TSql Teste;
    TSaem Saem = TSaem::OsDoRecorte;
    /// A column that holds "S" in this installation's own rows, which stay.
    QString Propria;
    /// Further rows of here that stay.
    TSql Ficam = {};
    /// What a row has in common with its other version; for titles, when one side knows no identity.
    QStringList Chave;
    /// The sender has no say over the deletion of other companies' titles.
    bool ExcluiSoOsSeus = false;
    TRecontagem Recontagem = TRecontagem::Nenhuma;
    TTextos Textos;

    /// Out of another installation's backup, and not of a package: it is there to replace what is here.
    bool DeCaptura() const { return !Item.isEmpty(); }
    /// The head office's list, of all that a branch is to have.
    bool ListaDaMatriz() const { return Saem == TSaem::Todos; }
    /// A list that takes the place of the one here, whatever was written there since.
    bool Lista() const { return ListaDaMatriz() || Tabela == "cliente"; }
    QStringList Tabelas() const { return Itens.isEmpty() ? QStringList{Tabela} : QStringList{Tabela, Itens}; }
};

/// Lines of the capture's choice that exclude each other, two by two.
namespace ItemDaCaptura {
inline const QString Estoque = "Cadastro de Estoque";
inline const QString Precos = "Produtos com Alterações Cadastrais";
inline const QString Movimento = "Movimento de Estoque";
inline const QString Entradas = "Movimento de Estoque ( Entrada Interna + Compra )";
}  // namespace ItemDaCaptura

/// Each in the order of merging. The company is the branch, or the one captured.
std::vector<TRegra> RegrasNaFilial(const TEscopo& escopo);
/// What is replaced by date alone is replaced only on the days that the branch sent, to whose period `enviado` is cut.
/// There is a log for each month that is among the tables `trazidas`.
std::vector<TRegra> RegrasNaMatriz(const TEscopo& escopo, const TEscopo& enviado, const QStringList& trazidas);
std::vector<TRegra> RegrasDaCaptura(const TEscopo& escopo);

}  // namespace torvic
