#pragma once

#include <QImage>
#include <QStringList>

#include "base/data.h"
#include "base/moeda.h"
#include "platform/report/documento.h"

namespace torvic {

/// One value of a report: what it is, and the Brazilian text that prints for it.
class TDado {
public:
    using TConteudo = std::variant<std::monostate, TMoeda, TDataHora, QByteArray, QImage>;

    TDado() = default;
    TDado(QString texto) : texto_(std::move(texto)) {}
    TDado(const char* texto) : texto_(texto) {}
    TDado(TMoeda numero);
    TDado(int numero) : TDado(TMoeda(numero)) {}
    TDado(TData data);
    TDado(TDataHora momento);
    TDado(QImage imagem) : valor_(std::move(imagem)) {}
    /// A value with a text of the caller's making.
    TDado(TConteudo valor, QString texto) : valor_(std::move(valor)), texto_(std::move(texto)) {}

    /// For bytes, their reading as Windows-1252.
    QString Texto() const;
    const TConteudo& Valor() const { return valor_; }
    bool EhNumero() const { return std::holds_alternative<TMoeda>(valor_); }
    bool EhData() const { return std::holds_alternative<TDataHora>(valor_); }
    /// A text is read as Brazilian; what is no number gives 0, and what is no date gives no date.
    TMoeda Numero() const;
    TDataHora Momento() const;
    /// Neither zero nor blank.
    bool Verdadeiro() const;
    TValorCelula Celula() const;

    /// Through a number mask ("#,##0.00", "0.000", "0") or a date mask in any letter case ("dd/mm/yyyy", "DD/MM/AA",
    /// "dd/mm/yy hh:mm", "hh:mm"). An empty date stays empty; an empty number reads as zero.
    TDado Formatado(const QString& mascara) const;

private:
    TConteudo valor_;
    QString texto_;
};

/// Rows that a report reads. Those of the database are in dados_banco.h.
class TDados {
public:
    virtual ~TDados() = default;

    virtual int Linhas() = 0;
    /// Makes that row, from 0, the current one.
    virtual void Posiciona(int linha) = 0;
    /// In any letter case; -1 when there is no such column.
    virtual int Coluna(const QString& nome) = 0;
    /// The names of the columns; none when they are not known beforehand.
    virtual QStringList Colunas() { return {}; }
    /// Of the current row; empty when there is none.
    virtual TDado Valor(int coluna) = 0;

    /// Of the current row, by name. Throws `TErro` when there is no such column.
    TDado Campo(const QString& nome);
};

class TDadosMemoria : public TDados {
public:
    using TLinha = std::vector<TDado>;

    explicit TDadosMemoria(QStringList colunas, std::vector<TLinha> linhas = {});

    /// Values left out at the end are empty.
    void Adiciona(TLinha linha) { linhas_.push_back(std::move(linha)); }
    int Atual() const { return atual_; }

    int Linhas() override { return static_cast<int>(linhas_.size()); }
    void Posiciona(int linha) override { atual_ = linha; }
    int Coluna(const QString& nome) override;
    QStringList Colunas() override { return colunas_; }
    TDado Valor(int coluna) override;

private:
    QStringList colunas_;
    std::vector<TLinha> linhas_;
    int atual_ = 0;
};

std::shared_ptr<TDadosMemoria> DadosEmMemoria(QStringList colunas, std::vector<TDadosMemoria::TLinha> linhas = {});

/// A single row of named values, as a receipt or a letter needs.
std::shared_ptr<TDadosMemoria> LinhaUnica(const std::vector<std::pair<QString, TDado>>& valores);

}  // namespace torvic
