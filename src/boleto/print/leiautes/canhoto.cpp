// The two layouts with a stub at the left: the leaf of a payment book and the strip of a roll printer.

#include "boleto/print/leiautes/ficha.h"
#include "boleto/print/leiautes/layouts.h"

namespace torvic::boleto {
namespace {

/// The foot of a stub: payee, payer, the payer's document and the bank's notes, down to `fim`.
void PeDoCanhoto(TQuadro& quadro, TGradeBoleto& grade, double fim, const std::array<QString, 4>& textos, bool forte) {
    const QRectF area = grade.Reserva(fim - grade.Y()).adjusted(0, 0.5, 0, -3);
    const auto estilo = [&](float pontos) { return Memo(forte ? Forte(pontos) : Letra(pontos)); };
    // Without bank notes the names take their room.
    const double notas = textos[3].isEmpty() ? 0 : area.height() * 0.28;
    double y = area.top();
    const auto escreve = [&](const QString& texto, double ate, float pontos) {
        y += quadro.Texto({area.left(), y, area.width(), area.bottom() - ate - y}, texto, estilo(pontos)) + 0.3;
    };
    escreve(textos[0], notas + 3 + (area.height() - notas) * 0.25, 6);
    escreve(textos[1], notas + 3, 6);
    escreve(textos[2], notas, 6);
    escreve(textos[3], 0, PontosDePx(7));
    const auto [recibo, autenticar] = Parte({area.left(), fim - 2.5, area.width(), 2.5}, area.width() / 2);
    quadro.Texto(recibo, "Recibo do Pagador", Forte(5.2F));
    quadro.Texto(autenticar, "Autenticar no Verso", Letra(5.2F, Direita));
}

void FolhaDoCarne(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double Canhoto = 36, InicioDaFicha = 41, Largura = 200, Fileira = 5.8;
    const TEstilo valor = Letra(7.5, Direita), destaque = Forte(7.5, Direita);
    TGradeBoleto grade(quadro, {}, Canhoto);
    quadro.Imagem(grade.Reserva(11.5).adjusted(0, 0.2, 0, -0.5), v.LogoBanco);
    grade.Fileira(Fileira, {{1, "Parcela", v.Parcela, valor}, {1, "Vencimento", v.Vencimento, destaque}});
    grade.Fileira(Fileira, {{1, "Agência / Código Beneficiário", v.AgenciaCodigo, valor}});
    grade.Fileira(Fileira, {{1, "Espécie", "R$", valor}, {2, "Quantidade"}});
    grade.Fileira(Fileira, {{1, "( = ) Valor do Documento", v.ValorSempre, destaque}});
    grade.Pilha(grade.Reserva(15),
                {{1, "( - ) Desconto / Abatimento"}, {1, "( + ) Mora / Multa"}, {1, "( = ) Valor Cobrado"}});
    grade.Fileira(Fileira, {{1, "Número Documento", v.NumeroDocumento, valor}});
    grade.Fileira(Fileira, {{1, "Nosso Número", v.NossoNumero, valor}});
    PeDoCanhoto(quadro, grade, 95,
                {"Beneficiário: " + v.NomeCedente + " - " + v.Cedente.Corrido() + ' ' + v.DocumentoCedente,
                 "Pagador: " + v.NomeSacado, "CPF/CNPJ: " + v.DocumentoSacado, v.Orientacoes},
                false);
    Corte(quadro, {Canhoto + 1.6, 0}, {Canhoto + 1.6, 97});
    Corte(quadro, {0, 97}, {Largura, 97});

    TFicha ficha(v);
    ficha.Largura = Largura - InicioDaFicha;
    ficha.Coluna = 37;
    ficha.RecuoDireito = 1.2;
    ficha.Topo = {11.5, 26.7, PontosDePx(24), Letra(PontosDePx(15), Direita)};
    ficha.Altura = {.Local = 7.5, .Beneficiario = 8, .Fileira = 6.6, .Instrucoes = 21, .Pagador = 14, .Barras = 17.5};
    ficha.RecuoBarras = 1;
    ficha.Pontos = 8;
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
    ficha.Avalista = QStringList{ficha.Avalista.join(' ').trimmed()};
    ficha.Desenha(quadro, {InicioDaFicha, 0});
    Lateral(quadro, v, {InicioDaFicha, 11.5, 0, 63.7});
}

void TiraTermica(TQuadro& quadro, const TValoresBoleto& v) {
    constexpr double Canhoto = 42, InicioDaFicha = 47, Largura = 235.7, Fileira = 5.8;
    const TEstilo valor = Letra(7.5, Direita), destaque = Forte(7.5, Direita);
    TGradeBoleto grade(quadro, {}, Canhoto, true);
    quadro.Imagem(grade.Reserva(11.1).adjusted(0, 0, 0, -0.4), v.LogoBanco);
    grade.Fileira(Fileira, {{1, "Parcela", v.Parcela, valor}, {1, "Vencimento", v.Vencimento, destaque}});
    grade.Fileira(Fileira, {{1, "Ag./Cód. Ben.", v.AgenciaCodigo, valor}});
    grade.Fileira(Fileira, {{1, "Esp.", "R$", valor}, {4, "(=)Valor do Doc.", v.Valor, destaque}});
    grade.Pilha(grade.Reserva(10.2), {{1, "(-)Desc./Abat."}, {1, "(+)Mora/Multa"}, {1, "(=)Valor Cobrado"}});
    grade.Fileira(Fileira, {{1, "Núm. Doc.", v.NumeroDocumento, valor}});
    grade.Fileira(Fileira, {{1, "Nosso Núm.", v.NossoNumero, valor}});
    PeDoCanhoto(quadro, grade, 77,
                {v.LinhaCedente + ' ' + v.Cedente.Corrido(), v.NomeSacado, v.DocumentoSacado, v.Orientacoes}, true);
    Corte(quadro, {Canhoto + 1.6, 0}, {Canhoto + 1.6, 77});

    TFicha ficha(v);
    ficha.Largura = Largura - InicioDaFicha;
    ficha.Coluna = 44;
    ficha.RecuoDireito = 1.2;
    ficha.RotulosFortes = true;
    ficha.Topo = {10.6, 46, PontosDePx(24), Forte(PontosDePx(16), Direita)};
    ficha.Altura = {
        .Local = 6.4, .Beneficiario = 7.2, .Fileira = 6.2, .Instrucoes = 16.5, .Pagador = 10.2, .Barras = 12.2};
    ficha.RecuoBarras = 1;
    ficha.Pontos = 8;
    ficha.AbaixoDoBeneficiario = v.Cedente.Corrido();
    ficha.PontosAbaixo = 7;
    ficha.Cip.reset();
    ficha.Rotulo.Agencia = "Ag./Cód. Ben.";
    ficha.Rotulo.NossoNumero = "Nosso Núm.";
    ficha.Rotulo.Moeda = "Moeda";
    ficha.EstiloInstrucoes = Memo(Forte(PontosDePx(8)), true);
    ficha.Avalista = QStringList{ficha.Avalista.join(' ').trimmed()};
    ficha.Desenha(quadro, {InicioDaFicha, 0});
    Lateral(quadro, v, {InicioDaFicha, 10.6, 0, 52.7});
}

}  // namespace

TModeloImpresso BoletoCarne() {
    return {.Faixas = {{98.4, FolhaDoCarne}}, .Margens = {5, 2, 5, 0}};
}

TModeloImpresso LayoutTermica() {
    return {.Faixas = {{77.8, TiraTermica}}, .Papel = {240, 80}, .Margens = {2, 2, 2, 0}};
}

}  // namespace torvic::boleto
