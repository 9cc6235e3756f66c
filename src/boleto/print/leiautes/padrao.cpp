// The standard slip with its optional sections, and the slip with the receipt on top.

#include "boleto/banks/bancos.h"
#include "boleto/print/leiautes/ficha.h"
#include "boleto/print/leiautes/layouts.h"
#include "platform/maiusculas.h"
#include "platform/texto.h"

namespace torvic::boleto {
namespace {

constexpr char MotivoDeNaoEntrega[] = "Motivo de nao entrega. (Para uso da empresa entregadora)";

// Gives `ReciboDoPagador` and `FichaDeCompensacao` the same starting point: the payee's address
// and telephone under the name. Each caller gets its own object, so what the receipt changes never
// reaches the slip below it.
TFicha FichaPadrao(const TValoresBoleto& v) {
    const TEnderecoImpresso& e = v.Cedente;
    TFicha ficha(v);
    // A blank part takes its separator with it, and `Rotulado` does the same for "Fone: ". Street,
    // number, city and state alone give "RUA A,100, SALVADOR/BA".
    ficha.AbaixoDoBeneficiario = Emenda({{"", e.Logradouro},
                                         {",", e.Numero},
                                         {" ", e.Complemento},
                                         {" ", e.Bairro},
                                         {", ", e.Cidade},
                                         {"/", e.UF},
                                         {" ", e.CEP},
                                         {" ", Rotulado("Fone: ", v.Telefone)}});
    return ficha;
}

// The cheque note, the bank's guidance and the authentication caption hang from the y that
// `DesenhaCaixas` returns, so a change to a box height moves them. The cut at 107 is fixed and
// does not follow, and `LayoutBoleto` reserves 107.7 for the whole section. Change the three
// together.
void ReciboDoPagador(TQuadro& quadro, const TValoresBoleto& v) {
    TFicha ficha = FichaPadrao(v);
    ficha.Topo = {.Altura = 11};
    ficha.Altura.Instrucoes = 34.3;
    // Clears the optional, so the receipt carries no CIP even at a bank whose slip does.
    ficha.Cip.reset();
    ficha.Rotulo.NumeroDocumento = "Numero do Documento";
    ficha.Rotulo.Especie = "Especie Doc.";
    ficha.Rotulo.Moeda = "Especie";
    ficha.Rotulo.Pagador = "Pagador:";
    const double y = ficha.DesenhaCaixas(quadro, {}, "Recibo do Pagador") + 0.8;

    quadro.Texto({0.8, y, 58, 12},
                 "Recebimento através do cheque número\n                              do banco.\n"
                 "Esta quitação só terá validade após o \npagamento do cheque pelo banco sacado.",
                 Memo(Letra(6)));
    // The rule stands between the note, which ends at 58.8, and the guidance, which starts at 61.
    // Without guidance there is nothing to divide.
    if (!v.Orientacoes.isEmpty()) quadro.Linha({60, y}, {60, y + 12});
    quadro.Texto({61, y, 100, 12.5}, v.Orientacoes, Memo(Letra(6, Centro)));
    quadro.Texto({162, y, LarguraA4 - 162, 3}, "Autenticação Mecânica", Letra(7, Direita));
    Corte(quadro, {0, 107}, {LarguraA4, 107});
}

void FichaDeCompensacao(TQuadro& quadro, const TValoresBoleto& v) {
    FichaPadrao(v).Desenha(quadro);
    // The strip starts at 13.5, the default height of `TTopo`, so that the name runs beside the
    // boxes and not beside the logo. A different heading height needs a different start here.
    Lateral(quadro, v, {0, 13.5, 0, 77.8});
}

/// The receiver's statement, date and signature.
void Recebimento(TQuadro& quadro, TGradeBoleto& grade, const QRectF& area,
                 const char* recebemos = "Recebemos o Titulo ", const char* conforme = "com as características acima") {
    const auto [frase, assinatura] = Parte(area, 35);
    quadro.Retangulo(frase);
    // The first line ends at the middle of the box and the second starts there, which centres the
    // pair at any height. In a box 9 high they take 1.7 to 4.5 and 4.5 to 7.3.
    const QRectF linha(frase.left() + 0.8, frase.center().y() - 2.8, frase.width() - 1.6, 2.8);
    quadro.Texto(linha, recebemos, Letra(6.5));
    quadro.Texto(linha.translated(0, 2.8), conforme, Forte(6.5));
    // These widths are shares, not millimetres: of the 85 left from an area of 120, the date gets
    // about 23.6 and the signature 61.4.
    grade.Caixas(assinatura, {{1, "Data"}, {2.6, "Assinatura"}});
}

// The widths add up to 120, the width of the grid in both callers, so here they are true
// millimetres. The last column of 36 also lines up with the amount in the row that each caller
// draws next.
void FileirasDasPartes(TGradeBoleto& grade, const TValoresBoleto& v, double altura) {
    grade.Fileira(altura, {{84, "Beneficiário", v.LinhaCedente, Memo(Letra(8))},
                           {36, "Agencia / Codigo Beneficiário", v.AgenciaCodigo, Letra(8, Centro)}});
    grade.Fileira(
        altura, {{84, "Pagador", v.NomeSacado, Memo(Forte(8))}, {36, "Nosso Número", v.NossoNumero, Letra(8, Centro)}});
}

// Two grids run side by side from y 11 and must end level: 8 + 8 + 7 + 9 on the left and 23 + 9 on
// the right, both 32. The last row then crosses the whole sheet from 43 to 50, above the cut at
// 52.8. A height changed on one side has to be made up on the other.
void ComprovanteDeEntrega(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double Esquerda = 120;
    const TEstilo forte = Forte(8, Centro);
    TGradeBoleto(quadro, {}, LarguraA4).Topo(v, {.Altura = 11}, "Comprovante de Entrega");
    TGradeBoleto grade(quadro, {0, 11}, Esquerda);
    FileirasDasPartes(grade, v, 8);
    grade.Fileira(7, {{30, "Vencimento", v.Vencimento, forte},
                      {38, "Número do Documento", v.NumeroDocumento, forte},
                      {16, "Espécie", "R$", forte},
                      {36, "Valor do Documento", v.ValorSempre, forte}});
    Recebimento(quadro, grade, grade.Reserva(9));

    TGradeBoleto direita(quadro, {Esquerda, 11}, LarguraA4 - Esquerda);
    MotivosDeNaoEntrega(quadro, direita.Reserva(23), MotivoDeNaoEntrega, 3);
    direita.Fileira(9, {{1, "Data"}, {2.6, "Assinatura"}});
    // `Caixas` with its own area, because `grade` is only 120 wide and a `Fileira` would stop
    // there. `Y()` is right only after the four rows on the left have been taken.
    grade.Caixas({0, grade.Y(), LarguraA4, 7}, {{165, "Local de Pagamento", v.LocalPagamento, Forte(8)},
                                                {36.5, "Data do Processamento", v.DataProcessamento, forte}});
    Corte(quadro, {0, 52.8}, {LarguraA4, 52.8});
}

// Both sides fill 40 below the heading: 9 + 9 + 22 on the left, 18 + 22 in the column on the
// right. Inside the left 22, the rows of 6.5, 6.5 and 9 use up the same height as the delivery
// reasons beside them.
void ComprovanteDeEntregaNoTopo(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double Coluna = 50.5;
    const TEstilo forte = Forte(8, Centro);
    const TEnderecoImpresso& e = v.Cedente;
    const QString endereco = Emenda({{"", e.Logradouro},
                                     {" ", e.Numero},
                                     {" - ", Emenda({{"", e.Complemento}, {" ", e.Bairro}})},
                                     {", ", e.Cidade},
                                     {" / ", e.UF},
                                     {" - ", e.CEP}});
    // Punctuation is left out of the count, so a formatted CPF counts 11 and a CNPJ 14, on either
    // side of the 12 tested below. Letters count as well as digits. With no document, `Rotulado`
    // drops the label whichever was chosen.
    const auto digitos = std::ranges::count_if(v.DocumentoSacado, [](QChar c) { return c.isLetterOrNumber(); });

    TGradeBoleto(quadro, {}, LarguraA4).Topo(v, {.Altura = 11}, v.LinhaDigitavel);
    // Drawn apart, because the digitable line already has the heading's only text.
    quadro.Texto({100, 1.8, LarguraA4 - 100, 3.5}, "Comprovante de Entrega", Letra(PontosDePx(11), Direita));
    TGradeBoleto grade(quadro, {0, 11}, LarguraA4 - Coluna);
    grade.Fileira(9, {{1, "Beneficiário", v.LinhaCedente + '\n' + endereco, Memo(Letra(7.5))}});
    grade.Fileira(9, {{1, "Pagador",
                       v.NomeSacado + Rotulado(digitos < 12 ? " - CPF: " : " - CNPJ: ", v.DocumentoSacado) + '\n' +
                           v.Sacado.Completo(),
                       Memo(Letra(7.5))}});
    const auto [dados, motivos] = Parte(grade.Reserva(22), 88);
    TGradeBoleto esquerda(quadro, dados.topLeft(), dados.width());
    esquerda.Fileira(6.5, {{35, "Data do Documento", v.DataDocumento, forte},
                           {39, "Número do Documento", v.NumeroDocumento, forte},
                           {14, "Espécie", "R$", forte}});
    esquerda.Fileira(6.5, {{35, "Data do Processamento", v.DataProcessamento, forte},
                           {53, "Agencia / Codigo Beneficiário", v.AgenciaCodigo, forte}});
    Recebimento(quadro, esquerda, esquerda.Reserva(9));
    MotivosDeNaoEntrega(quadro, motivos, MotivoDeNaoEntrega, 2);

    TGradeBoleto coluna(quadro, {LarguraA4 - Coluna, 11}, Coluna);
    // `Pilha` divides the height equally: three boxes of 6 here, four of 5.5 in the next stack.
    coluna.Pilha(coluna.Reserva(18), {{1, "Vencimento", v.Vencimento, Forte(8, Direita)},
                                      {1, "Nosso Número", v.NossoNumero, Letra(8, Direita)},
                                      {1, "Valor do Documento", v.ValorSempre, Forte(8, Direita)}});
    coluna.Pilha(coluna.Reserva(22), {{1, "( - ) Desconto / Abatimento"},
                                      {1, "( + ) Mora / Multa / Juros"},
                                      {1, "( + ) Outros Acrescimos"},
                                      {1, "( = ) Valor Cobrado"}});
    Corte(quadro, {0, 53}, {LarguraA4, 53});
}

void Pix(TQuadro& quadro, const TValoresBoleto& v) {
    quadro.Retangulo({0, 0, LarguraA4, 51});
    quadro.Texto({2, 2, 150, 4.2}, EmMaiusculas(v.NomeCedente), Forte(PontosDePx(13)));
    quadro.Texto({154, 2, LarguraA4 - 156, 4.2}, ParaQt(v.Motor.Cedente.CNPJCPF), Forte(PontosDePx(13), Direita));
    quadro.Texto({2, 6.8, LarguraA4 - 4, 3.6}, v.Cedente.DoBeneficiario(), Letra(8));
    quadro.Linha({0, 12}, {LarguraA4, 12});
    // Without content, or with blanks only, both the code and the invitation to pay are left out.
    // The frame, the payee and the amount are still drawn.
    if (const QString conteudo = ParaQt(v.Titulo->Textos->QrCode.Conteudo).trimmed(); !conteudo.isEmpty()) {
        quadro.QrCode({(LarguraA4 - 27.8) / 2, 15, 27.8, 27.8}, conteudo);
        quadro.Texto({0, 44.6, LarguraA4, 4}, "Pague esta cobrança com PIX", Forte(9, Centro));
    }
    quadro.Texto({140, 24, LarguraA4 - 144, 3.6}, "Valor do Documento", Letra(8, Direita));
    quadro.Texto({140, 28, LarguraA4 - 144, 6}, "R$ " + v.ValorSempre, Forte(PontosDePx(19), Direita));
}

void ReciboNoTopo(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double Esquerda = 120;
    const TEstilo forte = Forte(8, Centro);
    const TTopo topo{
        .Altura = 10, .LarguraLogo = 42.3, .PontosCodigo = PontosDePx(29), .Estilo = Letra(PontosDePx(15), Direita)};
    TGradeBoleto(quadro, {}, LarguraA4).Topo(v, topo, v.LinhaDigitavel);
    quadro.Texto({100, 1.2, LarguraA4 - 100, 3.3}, "Recibo do pagador", Forte(8, Direita));
    TGradeBoleto grade(quadro, {0, 10}, Esquerda);
    FileirasDasPartes(grade, v, 7.6);
    grade.Fileira(6.8, {{20, "Vencimento", v.Vencimento, forte},
                        {21, "Para uso do banco"},
                        {31, "Número do Documento", v.NumeroDocumento, forte},
                        {12, "Espécie", v.Especie, forte},
                        {36, "Valor do Documento", v.ValorSempre, forte}});
    Recebimento(quadro, grade, grade.Reserva(8), "Recebemos o Título / Ausente", "com as caracteristícas acima");
    TGradeBoleto direita(quadro, {Esquerda, 10}, LarguraA4 - Esquerda);
    MotivosDeNaoEntrega(quadro, direita.Reserva(15.2), "Motivo de não entrega. (Para uso da empresa entregadora)", 3);
    direita.Fileira(14.8, {{1, "", v.Orientacoes, Memo(Letra(6, Centro))}});
    Corte(quadro, {0, 42}, {LarguraA4, 42});

    TFicha ficha(v);
    ficha.Topo = topo;
    ficha.Altura = {.Local = 7.7, .Beneficiario = 8.3, .Fileira = 7, .Instrucoes = 22, .Pagador = 14.3};
    ficha.AbaixoDoBeneficiario = v.Cedente.Corrido();
    // The size is worked out from the address, so the address has to be set first.
    ficha.PontosAbaixo = PontosDoEndereco(ficha.AbaixoDoBeneficiario);
    ficha.Carteira = v.CarteiraDoTitulo;
    // Only for banks whose rules ask for it, and only when the account has a modality. Going
    // through a number drops leading zeros: carteira "17" with modality "019" prints "17/19".
    if (const QString modalidade = ParaQt(v.Motor.Cedente.Modalidade).trimmed();
        RegrasDoBanco(v.Motor.Banco.TipoCobranca()).ImprimeModalidade && !modalidade.isEmpty())
        ficha.Carteira += '/' + QString::number(modalidade.toInt());
    // A title without an amount shows "0,00" here, where `Valor` would be empty.
    ficha.Valor = v.ValorSempre;
    ficha.Rotulo.Moeda = "Espécie";
    ficha.Rotulo.Instrucoes =
        "Instruções (Todas as informações deste bloqueto são de exclusiva responsabilidade do beneficiário.)";
    ficha.EstiloInstrucoes = Memo(Letra(PontosDePx(9)));
    ficha.Deducoes = {"( - ) Desconto / Abatimento", "( + ) Juros / Multa", "( = ) Valor Cobrado"};
    ficha.Pagador = v.PagadorEmTresLinhas();
    ficha.Avalista = QStringList{v.NomeAvalista};
    ficha.Desenha(quadro, {0, 43});
    // Tied to the figures above: 53 is the slip's origin of 43 plus the heading's 10, and 66.3 is
    // 7.7 + 8.3 + 7 + 7 + 22 + 14.3.
    Lateral(quadro, v, {0, 53, 0, 66.3});
    Corte(quadro, {0, 135.6}, {LarguraA4, 135.6});
}

}  // namespace

// At most one optional section goes in front of the receipt and the slip. The tallest set takes
// 54.2 + 107.7 + 112.4 = 274.3, which fits the 287 that the default margins leave on A4.
TModeloImpresso LayoutBoleto(TModeloBoleto modelo) {
    TModeloImpresso impresso;
    if (modelo == lPadraoEntrega2) impresso.Faixas.push_back({53.7, ComprovanteDeEntregaNoTopo});
    if (modelo == lPadraoPIX) impresso.Faixas.push_back({54.2, Pix});
    if (modelo == lPadraoEntrega) impresso.Faixas.push_back({53.7, ComprovanteDeEntrega});
    impresso.Faixas.push_back({107.7, ReciboDoPagador});
    impresso.Faixas.push_back({112.4, FichaDeCompensacao});
    return impresso;
}

TModeloImpresso BoletoReciboTopo() {
    return {{{136.3, ReciboNoTopo}}};
}

// A model without a case of its own falls through to the standard slip and raises no error, so a
// new layout needs its line here.
TModeloImpresso ModeloImpresso(TModeloBoleto modelo) {
    switch (modelo) {
        case lCarne: return BoletoCarne();
        case lReciboTopo: return BoletoReciboTopo();
        case lFaturaDetal: return LayoutFaturaDetal();
        case lTermica80mm: return LayoutTermica();
        case lPrestaServicos: return LayoutServicos();
        default: return LayoutBoleto(modelo);
    }
}

}  // namespace torvic::boleto
