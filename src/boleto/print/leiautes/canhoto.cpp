// The two layouts with a stub at the left: the leaf of a payment book and the strip of a roll printer.

#include "boleto/print/leiautes/ficha.h"
#include "boleto/print/leiautes/layouts.h"

namespace torvic::boleto {
namespace {

/// The texts at the foot of a stub. The payee's address stands between two others, and is the only one ever cut.
struct TPeDoCanhoto {
    QString AntesDoEndereco, DepoisDoEndereco, Pagador, Documento;
    bool Negrito = false;
};

/// Payee, payer, the payer's document and the bank's notices, down to `fim`.
void PeDoCanhoto(TQuadro& quadro, TGradeBoleto& grade, double fim, const TValoresBoleto& v, const TPeDoCanhoto& pe) {
    // Sizes go down from 6 in steps of 0.25, which a float holds exactly, so the comparison with
    // MenorLetra below is met at 4.5. A step such as 0.1 could jump over it.
    constexpr float Passo = 0.25F, Minima = 3;
    // Takes what the grid has left above `fim`, then keeps 2.5 free at the foot for the two
    // captions drawn last.
    const QRectF area = grade.Reserva(fim - grade.Y()).adjusted(0, 0.5, 0, -2.5);
    TQuadro textos;
    float pontos = 6;
    // Lays the four texts out in `textos` at the current `pontos`, each as tall as it needs, and
    // tells whether the last one ends inside the area. The notices have a ceiling of their own,
    // PontosDePx(7), and shrink with the rest only below it.
    const auto cabe = [&](const QString& endereco) {
        const std::pair<QString, float> partes[] = {
            {pe.AntesDoEndereco + Rotulado(" ", endereco) + Rotulado(" ", pe.DepoisDoEndereco), pontos},
            {pe.Pagador, pontos},
            {pe.Documento, pontos},
            {v.Orientacoes, std::min(pontos, PontosDePx(7))}};
        // A trial that failed must leave nothing behind, or its texts would be printed together
        // with those of the next one.
        textos = {};
        double y = area.top();
        for (const auto& [texto, tamanho] : partes) {
            y += 0.3 + textos.Texto({area.left(), y, area.width(), 0}, texto,
                                    {.Fonte = {.Pontos = tamanho, .Negrito = pe.Negrito}, .Ajuste = TAjuste::Crescer});
        }
        return y <= area.bottom();
    };
    QString endereco = v.Cedente.Corrido();
    // The type shrinks from 6 to 4.5 with the address whole. At 4.5 the address loses words; if no
    // part of it fits it becomes empty, and the type goes on down to 3, where the result is taken
    // as it is. `cabe` has to stay first in the condition: it runs again after each change, so
    // `textos` ends up with the address and size finally chosen.
    while (!cabe(endereco) && pontos > Minima) {
        if (pontos == MenorLetra && !endereco.isEmpty())
            endereco = EnderecoQueCabe(endereco, cabe);
        else
            pontos -= Passo;
    }
    quadro.Junta(std::move(textos));
    const auto [recibo, autenticar] = Parte({area.left(), fim - 2.5, area.width(), 2.5}, area.width() / 2);
    quadro.Texto(recibo, "Recibo do Pagador", Forte(5.2F));
    quadro.Texto(autenticar, "Autenticar no Verso", Letra(5.2F, Direita));
}

// The stub takes 0 to 36, the cut runs at 37.6 and the slip starts at 41. The stub's rows end at
// 59.8, which leaves PeDoCanhoto 33.7 down to 93.5. A taller row here takes its height from that
// foot, whose type may then shrink.
void FolhaDoCarne(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double Canhoto = 36, InicioDaFicha = 41, Largura = 200, Fileira = 5.8;
    const TEstilo valor = Letra(7.5, Direita), destaque = Forte(7.5, Direita);
    TGradeBoleto grade(quadro, {}, Canhoto);
    MarcaDoBanco(quadro, grade.Reserva(11.5).adjusted(0, 0.2, 0, -0.5), v);
    grade.Fileira(Fileira, {{1, "Parcela", v.Parcela, valor}, {1, "Vencimento", v.Vencimento, destaque}});
    grade.Fileira(Fileira, {{1, "Agência / Código Beneficiário", v.AgenciaCodigo, valor}});
    grade.Fileira(Fileira, {{1, "Espécie", "R$", valor}, {2, "Quantidade"}});
    grade.Fileira(Fileira, {{1, "( = ) Valor do Documento", v.ValorSempre, destaque}});
    grade.Pilha(grade.Reserva(13.5),
                {{1, "( - ) Desconto / Abatimento"}, {1, "( + ) Mora / Multa"}, {1, "( = ) Valor Cobrado"}});
    grade.Fileira(Fileira, {{1, "Número Documento", v.NumeroDocumento, valor}});
    grade.Fileira(Fileira, {{1, "Nosso Número", v.NossoNumero, valor}});
    PeDoCanhoto(quadro, grade, 93.5, v,
                {"Beneficiário: " + v.NomeCedente + " -", v.DocumentoCedente, "Pagador: " + v.NomeSacado,
                 Rotulado("CPF/CNPJ: ", v.DocumentoSacado)});
    Corte(quadro, {Canhoto + 1.6, 0}, {Canhoto + 1.6, 94.8});
    Corte(quadro, {0, 94.8}, {Largura, 94.8});

    TFicha ficha(v);
    ficha.Largura = Largura - InicioDaFicha;
    ficha.Coluna = 37;
    ficha.RecuoDireito = 1.2;
    ficha.Topo = {11.5, 26.7, PontosDePx(24), Letra(PontosDePx(15), Direita)};
    // With the top of 11.5 the boxes end at 76.7. The barcode then runs from 78.2 to 91.2, above
    // the cut at 94.8.
    ficha.Altura = {.Local = 7.5, .Beneficiario = 8, .Fileira = 6.6, .Instrucoes = 22.5, .Pagador = 14};
    ficha.Pontos = 8;
    // The reverse of the standard slip: the address goes beside the caption and the payee's own
    // line under it.
    ficha.Beneficiario = v.Cedente.Corrido();
    ficha.AbaixoDoBeneficiario = v.LinhaCedente;
    ficha.Moeda = "R$";
    ficha.ComVezes = true;
    ficha.Valor = v.ValorSempre;
    ficha.Rotulo.Agencia = "Agência / Código Beneficiario";
    ficha.Rotulo.Moeda = "Espécie";
    ficha.Rotulo.Documento = "CPF / CNPJ do Sacado";
    ficha.Rotulo.Autenticacao = "Autenticação Mecânica\nFicha de Compensação";
    ficha.EstiloInstrucoes = Memo(Letra(PontosDePx(9)));
    ficha.Deducoes = {"( - ) Desconto / Abatimento", "( + ) Mora / Multa", "( = ) Valor Cobrado"};
    ficha.Pagador = v.PagadorEmTresLinhas();
    // DesenhaPagador then builds the guarantor's line from the title's values and does not read
    // `ficha.Avalista`.
    ficha.AvalistaEmUmaLinha = true;
    ficha.Desenha(quadro, {InicioDaFicha, 0});
    // 65.2 is the height of the boxes below the top, 76.7 - 11.5, and has to change with
    // `ficha.Altura`. The text stands to the left of 41, between the cut and the slip.
    Lateral(quadro, v, {InicioDaFicha, 11.5, 0, 65.2});
}

// Built like the payment book's leaf, on a wider and lower strip. The stub's rows end at 48.3, so
// its foot has 27.7 down to 76.
void TiraTermica(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double Canhoto = 42, InicioDaFicha = 47, Largura = 235.7, Fileira = 5.8;
    const TEstilo valor = Letra(7.5, Direita), destaque = Forte(7.5, Direita);
    TGradeBoleto grade(quadro, {}, Canhoto, true);
    MarcaDoBanco(quadro, grade.Reserva(9.1).adjusted(0, 0, 0, -0.4), v);
    grade.Fileira(Fileira, {{1, "Parcela", v.Parcela, valor}, {1, "Vencimento", v.Vencimento, destaque}});
    grade.Fileira(Fileira, {{1, "Ag./Cód. Ben.", v.AgenciaCodigo, valor}});
    // The first numbers are shares of the row, not widths: 1 and 4 of 42 give 8.4 and 33.6.
    grade.Fileira(Fileira, {{1, "Esp.", "R$", valor}, {4, "(=)Valor do Doc.", v.Valor, destaque}});
    grade.Pilha(grade.Reserva(10.2), {{1, "(-)Desc./Abat."}, {1, "(+)Mora/Multa"}, {1, "(=)Valor Cobrado"}});
    grade.Fileira(Fileira, {{1, "Núm. Doc.", v.NumeroDocumento, valor}});
    grade.Fileira(Fileira, {{1, "Nosso Núm.", v.NossoNumero, valor}});
    PeDoCanhoto(quadro, grade, 76, v, {v.LinhaCedente, {}, v.NomeSacado, v.DocumentoSacado, true});
    Corte(quadro, {Canhoto + 1.6, 0}, {Canhoto + 1.6, 77});

    TFicha ficha(v);
    ficha.Largura = Largura - InicioDaFicha;
    ficha.Coluna = 44;
    ficha.RecuoDireito = 1.2;
    ficha.RotulosFortes = true;
    ficha.Topo = {8.8, 46, PontosDePx(24), Forte(PontosDePx(16), Direita)};
    // The five kinds of row come to 52.7, counting `Fileira` twice. That is the height given to
    // Lateral below; the barcode ends at 76.
    ficha.Altura = {.Local = 6.4, .Beneficiario = 7.2, .Fileira = 6.2, .Instrucoes = 16.5, .Pagador = 10.2};
    ficha.Pontos = 8;
    ficha.AbaixoDoBeneficiario = v.Cedente.Corrido();
    ficha.PontosAbaixo = 7;
    ficha.Cip.reset();
    ficha.Rotulo.Agencia = "Ag./Cód. Ben.";
    ficha.Rotulo.NossoNumero = "Nosso Núm.";
    ficha.Rotulo.Moeda = "Moeda";
    ficha.EstiloInstrucoes = Memo(Forte(PontosDePx(8)), true);
    ficha.AvalistaEmUmaLinha = true;
    ficha.Desenha(quadro, {InicioDaFicha, 0});
    Lateral(quadro, v, {InicioDaFicha, 8.8, 0, 52.7});
}

}  // namespace

/// The third leaf ends well above the strip at the foot of the sheet that printers cannot reach.
TModeloImpresso BoletoCarne() {
    return {.Faixas = {{95.5, FolhaDoCarne}}, .Margens = {5, 4, 5, 0}};
}

// The strip of 77.8 and a margin of 2 take 79.8 of the paper's 80, so TiraTermica has almost no
// room to grow downwards.
TModeloImpresso LayoutTermica() {
    return {.Faixas = {{77.8, TiraTermica}}, .Papel = {240, 80}, .Margens = {2, 2, 2, 0}};
}

}  // namespace torvic::boleto
