#pragma once

#include <QHash>
#include <QImage>
#include <QString>

#include "boleto/motor_boleto.h"

namespace torvic::boleto {

/// The label with its value, or nothing for no value.
QString Rotulado(const QString& rotulo, const QString& valor);

/// The texts that are not blank, each after its separator except the first.
QString Emenda(std::initializer_list<std::pair<QString, QString>> partes);

/// An address, and the ways in which the layouts join it.
struct TEnderecoImpresso {
    QString Logradouro, Numero, Complemento, Bairro, Cidade, UF, CEP;

    /// "RUA A 100 SALA 2"
    QString Rua() const;
    /// "RUA A 100 SALA 2 - CENTRO, SALVADOR / BA - 40000-000"
    QString Completo() const;
    /// "RUA A 100 SALA 2 CENTRO SALVADOR BA 40000-000"
    QString Corrido() const;
    /// "CEP: 40000-000, CENTRO, SALVADOR BA"
    QString CepECidade(const QString& antesDaUf = " ") const;
    /// The two together: "RUA A 100 SALA 2  CEP: 40000-000, CENTRO, SALVADOR BA"
    QString ComCep() const;
    /// "RUA A 100 SALA 2  CEP: 40000-000,  CENTRO, SALVADOR BA"
    QString DoBeneficiario() const;
};

/// What the slips print, as text: the payee's part once for a run, the rest for one title at a time.
struct TValoresBoleto {
    TValoresBoleto(const TMotorBoleto& motor, QString softwareHouse);

    /// Throws when the title cannot have a barcode.
    void Preenche(const TTitulo& titulo);
    void DefineParcela(int numero, int total);

    const TMotorBoleto& Motor;
    QString SoftwareHouse;
    QImage LogoBanco;
    QString NomeBanco, CodigoBanco, Orientacoes;
    /// Only Bradesco has the box.
    std::optional<QString> Cip;
    QString NomeCedente, DocumentoCedente, LinhaCedente, Fantasia, Telefone;
    TEnderecoImpresso Cedente;

    const TTitulo* Titulo = nullptr;
    QString CodigoBarras, LinhaDigitavel, LocalPagamento, AgenciaCodigo, NossoNumero;
    QString Vencimento, DataDocumento, DataProcessamento, NumeroDocumento, Especie, Aceite;
    QString UsoBanco, Carteira, CarteiraDoTitulo, Moeda, Parcela;
    /// The title's own lines, and those that follow from its terms.
    QStringList Mensagem, InstrucoesPadrao;
    /// Set by a slip that had no room for all of `Mensagem`.
    mutable bool MensagemIncompleta = false;
    /// `Valor` is empty for no amount; `ValorSempre` then reads "0,00".
    QString Valor, ValorSempre;
    QString NomeSacado, DocumentoSacado;
    TEnderecoImpresso Sacado;
    /// All three are empty when there is no guarantor.
    QString NomeAvalista, LinhaAvalista, EnderecoAvalista;

    /// The payer's name and "CPF: " or "CNPJ: " with the document, by the kind of person.
    QString SacadoComDocumento() const;
    /// The name, the street with the district, and the postal code with the city.
    QStringList PagadorEmTresLinhas() const;
    QString Detalhamento() const;
    /// Null when the title names no picture that exists.
    QImage LogoEmpresa() const;

private:
    /// Each file is read once and shared by all pages.
    mutable QHash<QString, QImage> logos_;
};

}  // namespace torvic::boleto
