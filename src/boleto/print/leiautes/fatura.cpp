// The two invoices, which fill a sheet with the title's detail lines: the detailed one and that of services.

#include "boleto/print/leiautes/ficha.h"
#include "boleto/print/leiautes/layouts.h"
#include "platform/texto.h"

namespace torvic::boleto {
namespace {

// The same width as the right-hand column of a standard TFicha, so the receipt's column stands
// above the slip's.
constexpr double Coluna = 50.5;
constexpr double Corpo = LarguraA4 - Coluna;
constexpr TEstilo EstiloDoDetalhamento = Memo(Letra(PontosDePx(9)), true);

/// A box with one line of text and another under it.
void DuasLinhas(TQuadro& quadro, TGradeBoleto& grade, double altura, const char* rotulo, const QString& primeira,
                const QString& segunda, float pontos) {
    // The row is drawn with its caption and no value, because a TCaixa holds a single text. The
    // two texts are then placed at fixed distances from the top, so the second has `altura` - 6.7
    // to itself: 5.8 in a box of 12.5, 10.3 in one of 17.
    const QRectF area = grade.Fileira(altura, {{1, rotulo}});
    quadro.Texto(area.adjusted(1.1, 2.8, -1.1, 0), primeira, Letra(9));
    quadro.Texto(area.adjusted(1.1, 6.6, -1.1, -0.1), segunda, Memo(Letra(pontos)));
}

// Moves the grid down by twice `altura`, which callers count on when they line up the column at
// the right.
void Partes(TQuadro& quadro, TGradeBoleto& grade, const TValoresBoleto& v, double altura) {
    const QString endereco = v.Cedente.DoBeneficiario();
    DuasLinhas(quadro, grade, altura, "Beneficiário", v.LinhaCedente, endereco, PontosDoEndereco(endereco));
    DuasLinhas(quadro, grade, altura, "Pagador", v.SacadoComDocumento(), v.Sacado.ComCep(), 8);
}

void FileiraDoDocumento(TGradeBoleto& grade, const TValoresBoleto& v, double altura) {
    const TEstilo forte = Forte(PontosDePx(9), Centro);
    // Shares that add up to 151. A narrower grid shrinks the five boxes in proportion, as in
    // ReciboDeServicos.
    grade.Fileira(altura, {{28, "Data do Documento", v.DataDocumento, forte},
                           {40, "Número do Documento", v.NumeroDocumento, forte},
                           {20, "Espécie Doc.", v.Especie, forte},
                           {18, "Carteira", v.CarteiraDoTitulo, forte},
                           {45, "Agencia / Codigo Beneficiário", v.AgenciaCodigo, forte}});
}

// Six boxes for Pilha, which gives them equal heights: 39 makes them 6.5 high and 46.8 makes them
// 7.8. Both callers stay under 10, where Caixa centres the value. An empty `desconto` leaves its
// box blank to be filled in by hand.
std::vector<TCaixa> ColunaDoRecibo(const TValoresBoleto& v, const QString& desconto) {
    return {{1, "Vencimento", v.Vencimento, Forte(9, Direita)},
            {1, "Nosso Número", v.NossoNumero, Letra(9, Direita)},
            {1, "Valor do Documento", v.Valor, Forte(9, Direita)},
            {1, "( - ) Desconto / Abatimento", desconto, Letra(9, Direita)},
            {1, "( + ) Mora / Multa / Juros"},
            {1, "( = ) Valor Cobrado"}};
}

// What the two invoices' slips share; each caller changes the rest before it draws. The result
// keeps a reference to `v`, so it must not outlive it.
TFicha FichaDaFatura(const TValoresBoleto& v) {
    TFicha ficha(v);
    ficha.Topo = {.Altura = 12, .Estilo = Letra(PontosDePx(15), Direita)};
    // Lower than the standard 31.8, and shared by the four deductions below at 6.6 each.
    ficha.Altura.Instrucoes = 26.4;
    ficha.Rotulo.Agencia = "Agência / Código Cedente";
    ficha.Rotulo.Moeda = "Espécie";
    ficha.Rotulo.Instrucoes = "Instruções - Texto de responsabilidade do beneficiario.";
    ficha.Deducoes = {"( - ) Desconto / Abatimento", "( + ) Mora / Multa", "( + ) Outros Acrescimos",
                      "( = ) Valor Cobrado"};
    // Three lines in place of the constructor's two. With one line for the guarantor,
    // DesenhaPagador sets the four 3.35 apart.
    ficha.Pagador = {v.NomeSacado, v.Sacado.Rua(), v.Sacado.CepECidade()};
    return ficha;
}

// Ends at 12.6 + 7.2 + 12.5 = 32.3, inside the strip of 34.1 that LayoutFaturaDetal gives it.
void CabecalhoDetalhado(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double X = 51;
    quadro.Imagem({0, 0.5, 47.4, 11.1}, v.LogoEmpresa());
    quadro.Texto({X, 0.4, LarguraA4 - X, 4}, v.LinhaCedente, Forte(PontosDePx(13)));
    quadro.Texto({X, 4.8, LarguraA4 - X, 3.4}, v.Cedente.Rua(), Letra(8));
    quadro.Texto({X, 8.3, LarguraA4 - X, 3.4}, v.Cedente.CepECidade(" - "), Letra(8));
    TGradeBoleto grade(quadro, {0, 12.6}, LarguraA4);
    // The first four shares add up to 151 and the last is the column's own width, so in a row of
    // 201.5 the last box stands exactly over the one for "Código de Baixa".
    grade.Fileira(7.2, {{36, "Data do Documento", v.DataDocumento},
                        {36, "Competência", ParaQt(v.Titulo->Textos->Competencia)},
                        {43, "Valor do Documento", "R$ " + v.ValorSempre, Forte(9, Centro)},
                        {36, "Vencimento", v.Vencimento, Forte(9, Centro)},
                        {Coluna, "Número do Documento", v.NumeroDocumento, Forte(9, Centro)}});
    // The payer's box has no value of its own. Its area is cut back out of the row to hold three
    // lines, indented by 14 to clear the caption.
    const QRectF pagador =
        Parte(grade.Fileira(12.5, {{Corpo, "Pagador"}, {Coluna, "Código de Baixa", v.NossoNumero}}), Corpo).first;
    quadro.Texto(pagador.adjusted(14, 0.8, -1, 0), v.NomeSacado, Forte(9));
    quadro.Texto(pagador.adjusted(14, 4.8, -1, 0), v.Sacado.Rua(), Letra(8));
    quadro.Texto(pagador.adjusted(14, 8.4, -1, 0), v.Sacado.CepECidade(" - "), Letra(8));
}

void Detalhamento(TQuadro& quadro, const TValoresBoleto& v) {
    TGradeBoleto(quadro, {}, LarguraA4).Fileira(95.6, {{1, "Detalhamento do Boleto:"}});
    // Starts under the caption and ends at 95.1, just inside the box of 95.6.
    quadro.Texto({5, 3.8, 191.6, 91.3}, v.Detalhamento(), EstiloDoDetalhamento);
    Lateral(quadro, v, {0, 0, 0, 95.6});
}

// The top spans the sheet, but the rows under it leave the column free, so each has a grid of its
// own. The second starts at 10.6, where the first ends.
void ReciboDetalhado(TQuadro& quadro, const TValoresBoleto& v) {
    TGradeBoleto(quadro, {}, LarguraA4)
        .Topo(v, {.Altura = 10.6, .Estilo = Letra(PontosDePx(15), Direita)}, "Recibo do Pagador");
    TGradeBoleto grade(quadro, {0, 10.6}, Corpo);
    grade.Fileira(7.5, {{1, "Local de Pagamento", v.LocalPagamento, Memo(Letra(8))}});
    Partes(quadro, grade, v, 12.5);
    FileiraDoDocumento(grade, v, 6.5);
    // 39 is the height of the rows at the left, 7.5 + 2 * 12.5 + 6.5. If one of them changes, this
    // must follow, or the column and the body end at different heights.
    grade.Pilha({Corpo, 10.6, Coluna, 39}, ColunaDoRecibo(v, {}));
    grade.Rotulo({Corpo, grade.Y(), Coluna, 3}, "Autenticação Mecânica", Direita);
    Corte(quadro, {0, 53.4}, {LarguraA4, 53.4});
}

void FichaDetalhada(TQuadro& quadro, const TValoresBoleto& v) {
    TFicha ficha = FichaDaFatura(v);
    ficha.AbaixoDoBeneficiario = v.Cedente.Rua() + ' ' + v.Cedente.CepECidade();
    // Empties the value only: the box and its caption are still drawn.
    ficha.Carteira.clear();
    ficha.Avalista = QStringList{v.NomeAvalista};
    ficha.Desenha(quadro);
    // From the end of the top, 12, down the 72.4 of the boxes. A change to a height in
    // FichaDaFatura changes this number too.
    Lateral(quadro, v, {0, 12, 0, 72.4});
}

// A title, a list of reasons to tick at the left and a box to be signed at the right. The last
// tick box ends 36.9 below the top, so the area needs at least that height.
void UsoDosCorreios(TQuadro& quadro, const QRectF& area) {
    static const QStringList Motivos = {"Mudou-se",
                                        "Endereço insuficiente",
                                        "Não existe o nº indicado",
                                        "Desconhecido",
                                        "Recusado",
                                        "Não procurado",
                                        "Ausente",
                                        "Falecido",
                                        "Inf. escrita pelo porteiro / síndico"};
    quadro.Retangulo(area);
    quadro.Texto(area.adjusted(0, 1.2, 0, 0), "Para uso dos Correios", Forte(10, Centro));
    const auto [lista, visto] = Parte(area.adjusted(0, 6.5, 0, 0), 118);
    quadro.Retangulo(lista);
    for (int i = 0; i < Motivos.size(); ++i) {
        // The divisions are between integers and fill the list column by column, five to each.
        // Item 7 gives 7 / 5 = 1 and 7 % 5 = 2, so it stands at 4 + 52 = 56 across and 3 + 12 = 15
        // down. Written as `i * 52 / 5` the columns would slant.
        const QPointF canto = lista.topLeft() + QPointF(4 + i / 5 * 52, 3 + i % 5 * 6);
        quadro.Retangulo({canto, QSizeF(3.4, 3.4)});
        quadro.Texto({canto + QPointF(5, 0), QSizeF(55, 3.6)}, Motivos[i], Letra(9));
    }
    quadro.Retangulo(visto);
    quadro.Texto(visto.adjusted(0, 2.5, 0, 0), "Reintegrado ao Serviço Postal em:", Letra(9, Centro));
    quadro.Texto(visto.adjusted(0, 9, 0, 0), "/     /", Forte(PontosDePx(21), Centro));
    // The line to sign on, 6 above the foot, with its caption starting just under it at 5.2.
    quadro.Linha(visto.bottomLeft() + QPointF(5, -6), visto.bottomRight() + QPointF(-5, -6));
    quadro.Texto(visto.adjusted(0, visto.height() - 5.2, 0, 0), "Responsável / Visto", Letra(8, Centro));
}

// The back of the sheet, with positions measured from the top of its strip. The company's heading
// is printed twice, at 20 and at 101; the payer's address follows the second one, and the sender
// and the post office's box fill the rest down to 273.5, within the strip's 277.5.
void Verso(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double X = 10, Largura = LarguraA4 - 2 * X;
    const auto endereco = [&](double y, const QString& nome, const QString& rua, const TEnderecoImpresso& e) {
        // The items must share one type for the list to be deduced, hence the QString around the
        // sum: where Qt builds strings lazily, `+` gives another type. An empty item still takes
        // its 5, so the lines below keep their places.
        for (const QString& linha : {nome, rua, e.Bairro, QString(e.Cidade + ' ' + e.UF), e.CEP}) {
            quadro.Texto({X + 20, y, Largura - 30, 4.2}, linha, Letra(PontosDePx(13)));
            y += 5;
        }
    };
    for (const double y : {20.0, 101.0}) {
        quadro.Imagem({X, y, 42.6, 11.1}, v.LogoEmpresa());
        quadro.Texto({X + 46, y + 3, Largura - 46, 5}, v.Fantasia, Letra(PontosDePx(16)));
        quadro.Linha({X, y + 13}, {X + Largura, y + 13});
    }
    const TEnderecoImpresso& s = v.Sacado;
    endereco(134, v.NomeSacado, s.Logradouro + "  " + s.Numero + "  " + s.Complemento, s);
    quadro.Retangulo({X, 194, Largura, 36});
    quadro.Texto({X, 195.2, Largura, 4.2}, "Remetente", Forte(10, Centro));
    quadro.Linha({X, 200.5}, {X + Largura, 200.5});
    // Five lines from 203 end at 227.2, inside the frame that closes at 230.
    endereco(203, v.Fantasia + "  " + v.Telefone, v.Cedente.Rua(), v.Cedente);
    UsoDosCorreios(quadro, {X, 233, Largura, 40.5});
}

// Two grids run side by side from the same height, a wide one for the details and one of 58.4 for
// the logo and the amounts. A last row spans both.
void ReciboDeServicos(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double Logo = 58.4, Esquerda = LarguraA4 - Logo, Topo = 12;
    TGradeBoleto(quadro, {}, LarguraA4)
        .Topo(v, {.Altura = Topo, .Estilo = Forte(PontosDePx(16), Direita)}, "Recibo do Pagador");
    TGradeBoleto grade(quadro, {0, Topo}, Esquerda);
    // Two boxes of 17 make 34, the height of the logo's box. The next two rows, 7.8 each, then
    // line up with the first two boxes of the column, as 46.8 / 6 is also 7.8.
    Partes(quadro, grade, v, 17);
    grade.Fileira(7.8, {{1, "Local de Pagamento", v.LocalPagamento, Memo(Letra(8))}});
    FileiraDoDocumento(grade, v, 7.8);
    const QRectF detalhes = grade.Fileira(111, {{1, "Detalhamento do Boleto:"}});
    quadro.Texto({detalhes.topLeft() + QPointF(2.3, 3.8), QSizeF(138.4, 106.6)}, v.Detalhamento(),
                 EstiloDoDetalhamento);

    TGradeBoleto coluna(quadro, {Esquerda, Topo}, Logo);
    quadro.Imagem(coluna.Fileira(34, {{1, "Logo da Empresa"}}).adjusted(1, 3, -1, -0.8), v.LogoEmpresa());
    const TMoeda desconto = v.Titulo->ValorDesconto;
    // A discount of zero is passed as no text, so the box stays blank instead of showing 0,00.
    coluna.Pilha(coluna.Reserva(46.8), ColunaDoRecibo(v, desconto > 0 ? Formatada(desconto) : QString()));
    // An empty box brings the column down to the level of the left grid: 172.6 - 92.8 = 79.8. It
    // has to come after the last row of both.
    coluna.Fileira(grade.Y() - coluna.Y(), {{1, ""}});

    const TEstilo forte = Forte(PontosDePx(9), Centro);
    // Caixas takes its area from here, since `grade` is only as wide as the left part and would
    // reserve too little. It does not move the grid, so a later row would land on top of this one.
    grade.Caixas({0, grade.Y(), LarguraA4, 6.5}, {{28, "Data do Documento", v.DataDocumento, forte},
                                                  {40, "Número do Documento", v.NumeroDocumento, forte},
                                                  {30, "Data do Processamento", v.DataProcessamento, forte},
                                                  {103.5, "Linha Digitável", v.LinhaDigitavel, forte}});
    Corte(quadro, {0, 181.4}, {LarguraA4, 181.4});
}

void FichaDeServicos(TQuadro& quadro, const TValoresBoleto& v) {
    TFicha ficha = FichaDaFatura(v);
    ficha.Altura.Beneficiario = 7.7;
    // The payee's line moves from beside the caption to under it. The empty text left behind makes
    // DesenhaBeneficiario raise the lower line, which this box of 7.7, lower than the standard 9,
    // needs.
    ficha.AbaixoDoBeneficiario = std::exchange(ficha.Beneficiario, {});
    ficha.Cip.reset();
    ficha.Carteira = v.CarteiraDoTitulo;
    // The null caption and the empty list go together: with the caption alone removed, the
    // guarantor's name would follow the payer's with nothing to tell them apart.
    ficha.Rotulo.Avalista = nullptr;
    ficha.Avalista.clear();
    ficha.Rotulo.Autenticacao = "Autenticação - Ficha de Compensação";
    ficha.Desenha(quadro);
    Lateral(quadro, v, {0, 12, 0, 71.1});
}

}  // namespace

// The four strips of the front take 34.1 + 96.3 + 53.7 + 102.7 = 286.8 of the 297 of an A4 sheet,
// so what one of them gains another has to lose. The slip and the back are marked with flags of
// their own.
TModeloImpresso LayoutFaturaDetal() {
    return {{{34.1, CabecalhoDetalhado},
             {96.3, Detalhamento},
             {53.7, ReciboDetalhado},
             {.Altura = 102.7, .Desenha = FichaDetalhada, .NoPe = true},
             {.Altura = 277.5, .Desenha = Verso, .SoNoVerso = true}}};
}

TModeloImpresso LayoutServicos() {
    // 181.5 and 101.6 come to 283.1. The first ends just under the cut that ReciboDeServicos draws
    // at 181.4.
    return {{{181.5, ReciboDeServicos}, {.Altura = 101.6, .Desenha = FichaDeServicos, .NoPe = true}}};
}

}  // namespace torvic::boleto
