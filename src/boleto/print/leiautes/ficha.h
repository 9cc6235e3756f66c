#pragma once

#include "boleto/print/leiautes/grade.h"

namespace torvic::boleto {

/// The one drawing of the compensation slip. It starts as the standard one; each layout changes what it does its own
/// way, then draws it.
struct TFicha {
    explicit TFicha(const TValoresBoleto& valores);

    /// The boxes, and the barcode under them.
    void Desenha(TQuadro& quadro, QPointF origem = {}) const;
    /// The boxes alone, as a payer's receipt repeats them. Answers where they end.
    double DesenhaCaixas(TQuadro& quadro, QPointF origem, const QString& textoDoTopo) const;

    double Largura = 201.5;
    /// Of the right-hand column.
    double Coluna = 50.5;
    double RecuoDireito = 4.1;
    TTopo Topo{.Estilo = Letra(PontosDePx(17), Direita)};

    struct {
        double Local = 7.7, Beneficiario = 9, Fileira = 7.5, Instrucoes = 31.8, Pagador = 14.3;
    } Altura;
    float Pontos = PontosDePx(12);
    TEstilo EstiloInstrucoes = Memo(Letra(PontosDePx(11)), true);
    bool RotulosFortes = false;

    struct {
        const char* Agencia = "Agência / Código Beneficiário";
        const char* NumeroDocumento = "Número do Documento";
        const char* Especie = "Espécie Doc.";
        const char* NossoNumero = "Nosso Número";
        const char* Moeda = "Espécie Moeda";
        const char* Instrucoes = "Instruções (Texto de responsabilidade do beneficiário.)";
        const char* Pagador = "Pagador";
        const char* Documento = "CPF / CNPJ";
        /// Null for a slip with no line for the guarantor.
        const char* Avalista = "Beneficiário Final:";
        const char* Autenticacao = "Autenticação Mecânica - Ficha de Compensação";
    } Rotulo;
    std::vector<const char*> Deducoes = {"( - ) Desconto / Abatimento", "( - ) Outras Deducoes",
                                         "( + ) Mora / Multa / Juros", "( + ) Outros Acrescimos",
                                         "( = ) Valor Cobrado"};
    /// The sign between quantity and amount.
    bool ComVezes = false;

    // The values that layouts print differently.
    /// On the caption's line, and under it.
    QString Beneficiario, AbaixoDoBeneficiario;
    float PontosAbaixo = 8;
    std::optional<QString> Cip;
    QString Carteira, Moeda, Valor;
    QStringList Pagador, Avalista;
    /// The guarantor's address follows the name and document on their line, as far as it fits.
    bool AvalistaEmUmaLinha = false;

private:
    void DesenhaBeneficiario(TQuadro& quadro, const QRectF& area) const;
    void DesenhaInstrucoes(TGradeBoleto& grade, const QRectF& area) const;
    void DesenhaPagador(TQuadro& quadro, TGradeBoleto& grade) const;

    const TValoresBoleto& valores_;
};

/// The smallest type in which a name or a notice is still read.
inline constexpr float MenorLetra = 4.5F;

/// `endereco`, less as many of its last words as it takes for `cabe` to accept it.
QString EnderecoQueCabe(const QString& endereco, const std::function<bool(const QString&)>& cabe);

/// Of a payee's address: a long one takes the smaller.
float PontosDoEndereco(const QString& endereco);

}  // namespace torvic::boleto
