/*
 * Draws the compensation slip from settings that a layout may change between construction and
 * drawing. Desenha calls DesenhaCaixas, which goes down a single TGradeBoleto row by row, so the
 * order of the calls is the order on paper, and puts the barcode under the height it returns. Text
 * that may be too long is tried against the space: the title's own instructions lose lines and
 * addresses lose words. An instruction left out is recorded in the title's values, so drawing also
 * reports back to the caller.
 */
#include "boleto/print/leiautes/ficha.h"

#include "platform/report/metrica.h"

namespace torvic::boleto {

// Copies what layouts may change and keeps a reference for the rest, so `valores` must outlive the
// slip. `AbaixoDoBeneficiario` stays empty until a layout sets it.
TFicha::TFicha(const TValoresBoleto& valores)
    : Beneficiario(valores.LinhaCedente),
      Cip(valores.Cip),
      Carteira(valores.Carteira),
      Moeda(valores.Moeda),
      Valor(valores.Valor),
      Pagador{valores.NomeSacado, valores.Sacado.Completo()},
      Avalista{valores.LinhaAvalista, valores.EnderecoAvalista},
      valores_(valores) {}

double TFicha::DesenhaCaixas(TQuadro& quadro, QPointF origem, const QString& textoDoTopo) const {
    const TValoresBoleto& v = valores_;
    const double corpo = Largura - Coluna;
    const TEstilo meio = Letra(Pontos, Centro), numero = Letra(Pontos, Direita), destaque = Forte(Pontos, Direita);
    TGradeBoleto grade(quadro, origem, Largura, RotulosFortes);
    grade.RecuoDireito = RecuoDireito;
    // Reserves the height once for both sides, so the body and the right-hand column cannot drift
    // apart. It answers with the body's area, for rows whose contents are drawn separately.
    const auto fileira = [&](double altura, const std::vector<TCaixa>& caixas, const std::vector<TCaixa>& coluna) {
        const auto [esquerda, direita] = Parte(grade.Reserva(altura), corpo);
        grade.Caixas(esquerda, caixas);
        grade.Pilha(direita, coluna);
        return esquerda;
    };

    grade.Topo(v, Topo, textoDoTopo);
    fileira(Altura.Local, {{1, "Local de Pagamento", v.LocalPagamento, Memo(Letra(Pontos - 1))}},
            {{1, "Vencimento", v.Vencimento, destaque}});
    DesenhaBeneficiario(
        quadro, fileira(Altura.Beneficiario, {{1, "Beneficiário"}}, {{1, Rotulo.Agencia, v.AgenciaCodigo, numero}}));
    fileira(Altura.Fileira,
            {{34.2, "Data do Documento", v.DataDocumento, meio},
             {33.1, Rotulo.NumeroDocumento, v.NumeroDocumento, meio},
             {19, Rotulo.Especie, v.Especie, meio},
             {19.2, "Aceite", v.Aceite, meio},
             {45.5, "Data do Processamento", v.DataProcessamento, meio}},
            {{1, Rotulo.NossoNumero, v.NossoNumero, RotulosFortes ? destaque : numero}});

    // 25 and the 9.2 of the CIP box make 34.2, the width that "Uso do Banco" takes without it. The
    // shares add up to 151 either way, so the other boxes stay where they are.
    std::vector<TCaixa> caixas = {{Cip ? 25 : 34.2, "Uso do Banco", v.UsoBanco, meio},
                                  {16.4, "Carteira", Carteira, meio},
                                  {16.7, Rotulo.Moeda, Moeda, meio},
                                  {38.2, "Quantidade"},
                                  {45.5, "Valor"}};
    if (Cip) caixas.insert(caixas.begin() + 1, {9.2, "CIP", *Cip, meio});
    const QRectF uso = fileira(Altura.Fileira, caixas, {{1, "( = ) Valor do Documento", Valor, destaque}});
    // The boxes before "Valor" take 105.5 of 151, which is 0.7 of the body, so the sign falls just
    // past the border between quantity and amount. It must follow the shares above if they change.
    if (ComVezes) quadro.Texto({uso.left() + corpo * 0.7 + 0.5, uso.top() + 3, 3, 3}, "x", Letra(7));

    caixas.clear();
    for (const char* deducao : Deducoes) caixas.push_back({1, deducao});
    // No boxes are given for the body, because DesenhaInstrucoes has to try several texts there
    // before one stays. The deductions share the height: five in 31.8 get 6.36 each.
    DesenhaInstrucoes(grade, fileira(Altura.Instrucoes, {}, caixas));
    DesenhaPagador(quadro, grade);
    return grade.Y();
}

void TFicha::DesenhaBeneficiario(TQuadro& quadro, const QRectF& area) const {
    // Room for the caption, which is wider in bold.
    const double recuo = RotulosFortes ? 14.5 : 13.2;
    TEstilo abaixo = Memo(Letra(PontosAbaixo));
    abaixo.Meio = true;
    quadro.Texto(area.adjusted(recuo, 0.4, -1, 0), Beneficiario, Letra(Pontos - 1));
    // With nothing beside the caption, the lower text starts 0.8 higher and gains that height.
    quadro.Texto(area.adjusted(recuo, Beneficiario.isEmpty() ? 2.7 : 3.5, -1, -0.1), AbaixoDoBeneficiario, abaixo);
}

/// The lines about fine, interest and protest come last and bind the payer, so it is the title's own that give way.
void TFicha::DesenhaInstrucoes(TGradeBoleto& grade, const QRectF& area) const {
    // A bound on the trials below: a title with 300 lines starts from 20, not from 300.
    constexpr qsizetype MaisDoQueCabe = 20;
    const auto caixa = [&](const QString& texto) { return TCaixa{1, Rotulo.Instrucoes, texto, EstiloInstrucoes}; };
    const QStringList& proprias = valores_.Mensagem;
    qsizetype quantas = std::min(proprias.size(), MaisDoQueCabe);
    // Tries with ever fewer of the title's own lines, down to none. CaixaInteira leaves its
    // drawing in place when it accepts, so the loop ends with the box already drawn. Of 12 lines,
    // if 9 fit, the last 3 are left out.
    while (quantas >= 0 &&
           !grade.CaixaInteira(area, caixa((proprias.first(quantas) + valores_.InstrucoesPadrao).join('\n'))))
        --quantas;
    // Reached at -1, when even the mandatory lines do not fit one under the other. They are run
    // together into one paragraph and drawn whether or not they fit.
    if (quantas < 0) grade.Caixa(area, caixa(valores_.InstrucoesPadrao.join("  ")));
    // Written through a const reference, so the field has to be mutable. -1 counts as incomplete
    // too, but a title with no lines of its own does not.
    if (!proprias.isEmpty() && quantas < proprias.size()) valores_.MensagemIncompleta = true;
}

void TFicha::DesenhaPagador(TQuadro& quadro, TGradeBoleto& grade) const {
    const auto [pagador, coluna] = Parte(grade.Reserva(Altura.Pagador), Largura - Coluna);
    grade.Caixa(pagador, {1, Rotulo.Pagador});
    const TEstilo documento = RotulosFortes ? Forte(Pontos - 1, Direita) : Letra(Pontos, Direita);
    // Half of the column, but at least 6.2 so that the document can be read: 14.3 gives 7.15 to
    // each box, while 10.2 gives 6.2 and leaves 4 for the other.
    const double alturaDocumento = std::max(6.2, coluna.height() / 2);
    grade.Caixa(coluna.adjusted(0, 0, 0, alturaDocumento - coluna.height()),
                {1, Rotulo.Documento, valores_.DocumentoSacado, documento});
    grade.Caixa(coluna.adjusted(0, alturaDocumento, 0, 0), {1, "Código de Baixa"});

    const double larguraDoPagador = pagador.width() - 1;
    const double recuoDoAvalista = RotulosFortes ? 21 : 19.1;
    QStringList avalista = Avalista;
    if (AvalistaEmUmaLinha) {
        // Measured in MenorLetra, so words are dropped only when the line would be too long even
        // in the smallest type.
        const QString endereco = EnderecoQueCabe(valores_.EnderecoAvalista, [&](const QString& parte) {
            return TMetrica::De({.Pontos = MenorLetra}).Largura(QString(valores_.LinhaAvalista + ' ' + parte)) <=
                   larguraDoPagador - recuoDoAvalista;
        });
        avalista = QStringList{valores_.LinhaAvalista + Rotulado(" ", endereco)};
    }
    // Lines stand 3.6 apart, or closer when there are many: four in a box of 14.3 get 13.4 / 4 =
    // 3.35. With no lines the division gives infinity and 3.6 is taken.
    const double passo =
        std::min(3.6, (pagador.height() - 0.9) / static_cast<double>(Pagador.size() + avalista.size()));
    QRectF linha(pagador.left(), pagador.top() + 0.5, larguraDoPagador, passo);
    // Leaves `linha` on the line after the last one written, so the payer has to come first and
    // the guarantor's caption between the two calls.
    const auto escreve = [&](const QStringList& textos, double recuo) {
        for (const QString& texto : textos) {
            quadro.Texto(linha.adjusted(recuo, 0, 0, 0), texto, Letra(Pontos - 1));
            linha.translate(0, passo);
        }
    };
    escreve(Pagador, 14);
    if (Rotulo.Avalista) grade.Rotulo(linha.translated(0, 0.2), Rotulo.Avalista);
    escreve(avalista, recuoDoAvalista);
}

void TFicha::Desenha(TQuadro& quadro, QPointF origem) const {
    // A scanner needs bars of this height, with clear paper at both ends.
    constexpr double CaixaDasBarras = 114.3, AlturaDasBarras = 13, Silencio = 5;
    const double fim = DesenhaCaixas(quadro, origem, valores_.LinhaDigitavel);
    // The bars get 114.3 less 5 at each end, 104.3 in all, and the caption takes what remains at
    // the right. A narrower slip takes width from the caption, not from the bars.
    const auto [barras, resto] = Parte({origem.x(), fim + 1.5, Largura, AlturaDasBarras}, CaixaDasBarras);
    quadro.CodigoBarras(barras.adjusted(Silencio, 0, -Silencio, 0), valores_.CodigoBarras);
    quadro.Texto(resto.adjusted(0, -0.9, 0, 0), Rotulo.Autenticacao,
                 Memo(RotulosFortes ? Forte(6, Direita) : Letra(7, Direita)));
}

// Cuts at spaces from the end and adds "...": "Rua A 10" is tried whole, then as "Rua A..." and
// "Rua...". The answer is empty when none is accepted. `cabe` may run many times, the last time
// possibly on a text it refused.
QString EnderecoQueCabe(const QString& endereco, const std::function<bool(const QString&)>& cabe) {
    if (cabe(endereco)) return endereco;
    // Stopping at 0 avoids an answer of dots alone. It also keeps `fim - 1` from going negative,
    // which lastIndexOf would count from the end of the text.
    for (qsizetype fim = endereco.lastIndexOf(' '); fim > 0; fim = endereco.lastIndexOf(' ', fim - 1))
        if (const QString parte = endereco.left(fim) + "..."; cabe(parte)) return parte;
    return {};
}

// 73 characters still take 9, and 74 take 8.
float PontosDoEndereco(const QString& endereco) {
    return endereco.size() < 74 ? 9 : 8;
}

}  // namespace torvic::boleto
