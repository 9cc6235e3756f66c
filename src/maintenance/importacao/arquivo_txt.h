#pragma once

#include <QMap>

#include "common/tabelas/leiaute_txt.h"
#include "maintenance/importacao/documentos.h"
#include "maintenance/importacao/importacoes.h"
#include "platform/sql/resultado.h"

namespace torvic {

struct TCadastrado;

/// What the fields of a line say.
struct TRegistroTxt {
    /// Of the file, from 0.
    qsizetype Linha = 0;
    /// Of the layout's columns, in their order.
    std::vector<TValor> Valores;
    /// The name or code by which the table knows the row.
    QString Chave;
    /// None if the layout does not have this column.
    std::optional<QString> Empresa;
    TDocumentos Documentos;
    /// The row that the line means; a new one if none.
    const TCadastrado* Cadastrado = nullptr;
};

/// What is to be told of lines of the file, of all of them at once.
class TAvisosDeLinhas {
public:
    void Anota(qsizetype linha, const QString& texto) { avisos_[linha] = texto; }
    qsizetype Total() const { return avisos_.size(); }
    /// The first of them, and how many more there are.
    QString Texto() const;

private:
    QMap<qsizetype, QString> avisos_;
};

/// A text file whose fields have fixed places in each line, as the layout tells them for the columns of a table.
class TArquivoTxt {
public:
    /// Throws TErro for a layout that does not fit the table.
    TArquivoTxt(const TImportacao& importacao, const TLeiauteTxt& leiaute, QStringList linhas);

    /// How many lines are not blank, discarded ones included.
    qint64 Lidas() const;
    QStringList Colunas() const { return campos_.keys(); }
    bool Tem(const QString& coluna) const { return campos_.contains(coluna); }

    /// Of the lines that are not to be skipped. One that comes twice counts once, and one that does not fit its row is
    /// left out, and said why among the `recusas`.
    std::vector<TRegistroTxt> Registros(TAvisosDeLinhas& recusas) const;
    /// Null for a column that the layout does not have.
    TValor Valor(const TRegistroTxt& registro, const QString& coluna) const;
    /// Maybe but for the mask of a document or a date.
    bool EmBranco(const TRegistroTxt& registro, const QString& coluna) const;

private:
    /// A field of the layout, with the column that it fills.
    struct TCampo {
        TCampoTxt Campo;
        TColunaDoResultado Coluna;
        bool Codigo = false;
        /// Loses its leading blanks and its apostrophes, as in the registries: titles find their party by this text.
        bool Chave = false;
        /// A CPF or CNPJ.
        bool Documento = false;
        /// Of a client or supplier. Other systems write a CEP or telephone that he does not have as zeros.
        bool DePessoa = false;

        QString Texto(const QString& linha) const;
        TValor Valor(const QString& linha) const;
        bool EmBranco(const QString& linha) const;
    };

    QString OutroNome() const { return importacao_.Participante ? "nome" : ""; }
    const TCampo& DaChave(const QString& linha) const;
    TRegistroTxt Registro(qsizetype linha) const;

    const TImportacao& importacao_;
    const QStringList linhas_;
    QStringList descartes_;
    /// By column.
    QMap<QString, TCampo> campos_;
    /// The layout has a field for the CNPJ alone: lists that have one column for both bring a CPF there too.
    bool umSoDocumento_ = false;
};

}  // namespace torvic
