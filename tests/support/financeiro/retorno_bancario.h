/*
 * Builds the bytes of a bank's return file, in CNAB 400 or 240, from a list of payments. For each
 * payment the test engine issues the title again, so that its number comes from the engine's own
 * bank rules. Common columns are filled on blank lines first, and the bank's entry in the table
 * then overwrites or blanks what it has elsewhere, so that order must be kept. Headers go in once
 * and trailers at the end. Numbering and totals are a separate pass over the finished bytes.
 */
#pragma once

#include <string>
#include <vector>

#include "base/cp1252.h"
#include "boleto/cnab/datas.h"
#include "support/financeiro/contas_bancarias.h"

// Plays the bank: makes the return file that reports payments of titles. Header only, like the accounts.
//
//     const std::string bytes = MontaRetorno(ContaDeTeste(cobItau), c400, {{.NossoNumero = "12", .Valor = 150}});

namespace torvic::boleto {

struct TPagamentoDeTeste {
    std::string NossoNumero;  ///< as it was issued
    TMoeda Valor = 150;       ///< of the title
    TMoeda Juros, Desconto, Tarifa;
    std::string NumeroDocumento = "DOC1", SeuNumero;
    TData Vencimento{2027, 1, 15}, Pagamento{2027, 1, 14}, Credito{2027, 1, 18};
    std::string Ocorrencia;  ///< the bank's code for a plain payment when empty
    /// The document's date, which one bank has in the number, and that bank's generation byte.
    TData Emissao{2026, 12, 26};
    std::string Geracao = "2";

    // The fee is left out because it is charged apart: 150 with interest of 3, a discount of 1 and
    // a fee of 2 gives 152.
    TMoeda Pago() const { return Valor + Juros - Desconto; }
};

// One line of fixed width. The writers overwrite in place and return the line, so calls can be
// chained, and where two of them touch the same column the later one wins.
struct TLinhaDeRetorno {
    std::string Bytes;

    /// Columns count from 1.
    TLinhaDeRetorno& Poe(int posicao, std::string_view texto) {
        // Converted before it is measured, so that one character takes one column: "São" is four
        // bytes in UTF-8 but three in CP1252.
        const std::string bytes = ParaCp1252(texto);
        // As many bytes go out as come in, so the line keeps its length while the text ends within
        // it; text running past the end would lengthen the line. Empty text changes nothing. A
        // position beyond the line makes replace throw.
        Bytes.replace(posicao - 1, bytes.size(), bytes);
        return *this;
    }
    /// Its digits, zero-filled.
    TLinhaDeRetorno& Numero(int posicao, int largura, std::string_view numero) {
        return Poe(posicao, NumeroDeLargura(SoDigitos(numero), largura, "do retorno"));
    }
    // Needed where a bank leaves blank, or uses otherwise, columns that the common filling has
    // already written.
    TLinhaDeRetorno& Apaga(int posicao, int largura) { return Poe(posicao, std::string(largura, ' ')); }
    TLinhaDeRetorno& Valor(int posicao, int largura, TMoeda valor) {
        // Amounts go in as centavos without a separator: 150 in 13 columns is 0000000015000.
        return Poe(posicao, ZerosAEsquerda(valor.Centavos(), largura));
    }
    TLinhaDeRetorno& Data(int posicao, TMascara mascara, TData data) {
        // The mask sets the width: ddmmaa takes six columns, ddmmaaaa and aaaammdd take eight.
        return Poe(posicao, FormataData(data, mascara));
    }
};

/// One payment and the headers above it, with what most banks put in the same columns already in place.
struct TRetornoEmMontagem {
    // The references borrow from the engine and the payment, so this object must not outlive the
    // turn of the loop that made it. The lines are its own copies.
    const TCedente& Cedente;
    const TTitulo& Titulo;  ///< as the engine issued it
    const TLeiauteBanco& Banco;
    const TPagamentoDeTeste& Pagamento;
    TLinhaDeRetorno Header, HeaderLote;
    TLinhaDeRetorno Detalhe, SegmentoU;  ///< in CNAB 240 the detail is segment T

    /// The digits of the number as the slip has it.
    std::string NumeroImpresso() const { return SoDigitos(Banco.CampoNossoNumeroImpresso(Titulo)); }
};

// The bank and the layout together pick the row. Completa is a plain function pointer, so the
// lambdas in the table cannot capture and get what they need through their argument.
struct TFormatoDeRetorno {
    TTipoCobranca Banco;
    TLayoutRemessa Layout;
    std::string_view CodigoDePagamento;
    /// Puts the payee and the title's number where this bank has them, and moves whatever else it has elsewhere.
    void (*Completa)(TRetornoEmMontagem&);
};

// clang-format off
inline const TFormatoDeRetorno FormatosDeRetorno[] = {
    {cobBancoDoBrasil, c400, "06", [](TRetornoEmMontagem& r) {
        const std::string numero = SoDigitos(Primeiros(r.Banco.CampoNossoNumeroImpresso(r.Titulo), 17));
        r.Header.Numero(27, 4, r.Cedente.Agencia).Poe(31, r.Cedente.AgenciaDigito).Numero(32, 8, r.Cedente.Conta)
            .Poe(40, r.Cedente.ContaDigito);
        // The credit date goes to column 176 here, so the copy that the common filling left at 296
        // is blanked.
        r.Detalhe.Poe(107, r.Titulo.Carteira).Data(176, ddmmaa, r.Pagamento.Credito).Apaga(296, 6);
        // A convênio of seven digits, as in the test account, changes the record: its first byte
        // becomes 7 and the title's number starts one column later, at 64 instead of 63. The
        // leading space moves SeuNumero from column 38 to 39 and covers its old first letter.
        if (r.Cedente.Convenio.size() == 7) {
            r.Header.Poe(41, "000000").Poe(150, r.Cedente.Convenio);
            r.Detalhe.Poe(1, "7").Poe(38, " " + r.Pagamento.SeuNumero).Poe(64, numero).Poe(87, "01");
        } else {
            r.Header.Numero(41, 6, r.Cedente.Convenio);
            r.Detalhe.Poe(63, numero).Poe(81, "01");
        }
    }},
    {cobBancoDoBrasil, c240, "06", [](TRetornoEmMontagem& r) {
        std::string numero = r.Banco.CampoNossoNumeroImpresso(r.Titulo);
        // Only the hyphen is removed, so a check digit that is a letter would stay, unlike with
        // SoDigitos.
        std::erase(numero, '-');
        r.Header.Numero(33, 9, r.Cedente.Convenio);
        r.Detalhe.Poe(38, numero).Poe(58, "7");
    }},
    {cobCaixaEconomica, c400, "21", [](TRetornoEmMontagem& r) {
        r.Header.Numero(27, 4, r.Cedente.Agencia).Poe(31, r.Cedente.CodigoCedente);
        // SeuNumero moves from column 38 to 32, so the field is blanked before it is written
        // again. The credit date at 294 carries two spaces, which makes eight columns and covers
        // the end of the common one at 296 to 301.
        r.Detalhe.Poe(32, std::string(25, ' ')).Poe(32, r.Pagamento.SeuNumero).Poe(57, "14" + r.Titulo.NossoNumero)
            .Poe(294, FormataData(r.Pagamento.Credito, ddmmaa) + "  ");
    }},
    {cobCaixaEconomica, c240, "06", [](TRetornoEmMontagem& r) {
        // The length of the payee's code decides both its width in the header and the mark at
        // column 164. The six digits of the test account take six columns and "040".
        const bool codigoDe7 = r.Cedente.CodigoCedente.size() == 7;
        r.Header.Numero(59, codigoDe7 ? 7 : 6, r.Cedente.CodigoCedente).Poe(164, codigoDe7 ? "107" : "040");
        r.Detalhe.Poe(40, "14" + r.Titulo.NossoNumero).Poe(97, "000").Poe(214, "0301");
    }},
    {cobItau, c400, "06", [](TRetornoEmMontagem& r) {
        // The parts are joined without padding, so they must already have their full widths:
        // "0057", "00", "12345" and "8" fill columns 27 to 38.
        r.Header.Poe(27, r.Cedente.Agencia + "00" + r.Cedente.Conta + r.Cedente.ContaDigito);
        r.Detalhe.Poe(63, r.Titulo.NossoNumero).Poe(83, r.Titulo.Carteira).Poe(174, "01");
    }},
    {cobItau, c240, "06", [](TRetornoEmMontagem& r) {
        r.Detalhe.Poe(38, r.Titulo.Carteira + r.Titulo.NossoNumero + r.Banco.CalculoDigitoNossoNumero(r.Titulo));
    }},
    {cobBradesco, c400, "06", [](TRetornoEmMontagem& r) {
        r.Header.Numero(27, 20, r.Cedente.CodigoCedente);
        // These fields touch one another: carteira in 22 to 24, agency in 25 to 29, account in 30
        // to 36 and its digit in 37. A change of one width would overwrite the next.
        r.Detalhe.Numero(22, 3, r.Titulo.Carteira).Numero(25, 5, r.Cedente.Agencia).Numero(30, 7, r.Cedente.Conta)
            .Poe(37, r.Cedente.ContaDigito).Poe(71, r.Titulo.NossoNumero + r.Banco.CalculoDigitoNossoNumero(r.Titulo));
    }},
    {cobBradesco, c240, "06", [](TRetornoEmMontagem& r) {
        r.Detalhe.Numero(38, 3, r.Titulo.Carteira).Numero(41, 16, r.Titulo.NossoNumero)
            .Poe(57, r.Banco.CalculoDigitoNossoNumero(r.Titulo));
    }},
    {cobSantander, c400, "06", [](TRetornoEmMontagem& r) {
        // The account is split over the line. Of "130001234" the first eight digits go to column
        // 22 and the last, 4, to column 384, followed by the account's check digit.
        const std::string_view conta = Ultimos(r.Cedente.Conta, 9);
        r.Header.Numero(109, 9, r.Cedente.CodigoCedente);
        r.Detalhe.Poe(18, r.Cedente.Agencia).Poe(22, Primeiros(conta, 8)).Numero(63, 8, r.NumeroImpresso()).Poe(108, "5")
            .Poe(174, "01").Poe(384, Ultimos(conta, 1)).Poe(385, r.Cedente.ContaDigito);
    }},
    {cobSantander, c240, "06", [](TRetornoEmMontagem& r) {
        const TPagamentoDeTeste& p = r.Pagamento;
        // Columns 33 to 72 are blanked first, because the agency and account start elsewhere here
        // and remains of the common ones would show between them.
        r.Header.Poe(17, r.Cedente.TipoInscricao == pFisica ? "10" : "20").Apaga(33, 40)
            .Poe(33, r.Cedente.Agencia + r.Cedente.AgenciaDigito).Numero(38, 9, r.Cedente.Conta)
            .Poe(47, r.Cedente.ContaDigito).Numero(53, 9, r.Cedente.CodigoCedente);
        // Blanks column 18 to the end, so only the record's opening and the occurrence code
        // survive from the common filling. The value goes to column 78 instead of 82, an offset
        // that ComNumeracao must know to add up the titles.
        r.Detalhe.Apaga(18, 223).Poe(41, r.NumeroImpresso()).Poe(54, "1").Poe(55, Primeiros(p.NumeroDocumento, 15))
            .Data(70, ddmmaaaa, p.Vencimento).Valor(78, 15, p.Valor).Poe(101, p.SeuNumero).Valor(194, 15, p.Tarifa);
    }},
    {cobSicred, c400, "06", [](TRetornoEmMontagem& r) {
        // The blanks from 47 to 76 remove the payee's name. The date with the year first has eight
        // digits and so covers the six-digit one at the same column.
        r.Header.Numero(27, 5, r.Cedente.CodigoCedente).Numero(32, 14, r.Cedente.CNPJCPF).Apaga(47, 30)
            .Data(95, aaaammdd, r.Pagamento.Pagamento);
        // Columns 2 to 62 are cleared of the payee's number and SeuNumero before the bank's own
        // marks go in, and the credit date moves from 296 to 329.
        r.Detalhe.Apaga(2, 61).Poe(14, "A").Poe(48, r.NumeroImpresso()).Apaga(296, 6).Poe(319, "00")
            .Data(329, aaaammdd, r.Pagamento.Credito);
    }},
    {cobSicred, c240, "06", [](TRetornoEmMontagem& r) {
        r.Header.Numero(33, 5, r.Cedente.CodigoCedente);
        r.Detalhe.Poe(38, r.NumeroImpresso());
    }},
    {cobBancoob, c400, "06", [](TRetornoEmMontagem& r) {
        r.Detalhe.Poe(18, r.Cedente.Agencia + r.Cedente.AgenciaDigito).Numero(23, 8, r.Cedente.Conta)
            .Poe(31, r.Cedente.ContaDigito).Numero(63, 12, r.NumeroImpresso()).Data(176, ddmmaa, r.Pagamento.Credito)
            .Apaga(296, 6);
    }},
    {cobBancoob, c240, "06", [](TRetornoEmMontagem& r) { r.Detalhe.Numero(38, 10, r.NumeroImpresso()); }},
    {cobBanrisul, c400, "06", [](TRetornoEmMontagem& r) {
        r.Header.Poe(27, r.Cedente.Agencia + r.Cedente.CodigoCedente);
        r.Detalhe.Poe(63, r.NumeroImpresso());
    }},
    {cobBanrisul, c240, "06", [](TRetornoEmMontagem& r) {
        // The convênio belongs to the batch header here, 13 digits wide, which the one in the test
        // account fills exactly.
        r.HeaderLote.Numero(34, 13, r.Cedente.Convenio);
        r.Detalhe.Poe(38, r.NumeroImpresso());
    }},
    {cobBancoSafra, c400, "06", [](TRetornoEmMontagem& r) {
        r.Header.Numero(27, 14, r.Cedente.CodigoCedente);
        r.Detalhe.Poe(18, r.Cedente.Agencia + r.Cedente.Conta + r.Cedente.ContaDigito).Poe(63, r.NumeroImpresso())
            .Poe(108, r.Titulo.Carteira);
    }},
    {cobBancoSafra, c240, "06", [](TRetornoEmMontagem& r) { r.Detalhe.Poe(38, r.NumeroImpresso()); }},
    {cobBanestes, c400, "06", [](TRetornoEmMontagem& r) {
        r.Header.Poe(27, r.Cedente.Conta);
        r.Detalhe.Poe(63, r.NumeroImpresso()).Apaga(296, 6);
    }},
    {cobBanestes, c240, "06", [](TRetornoEmMontagem& r) { r.Detalhe.Poe(38, r.NumeroImpresso()); }},
    {cobHSBC, c400, "06", [](TRetornoEmMontagem& r) {
        // The check digit at 43 follows an account of five digits at 38 directly; a longer account
        // would be partly overwritten.
        r.Header.Poe(28, r.Cedente.Agencia).Poe(38, r.Cedente.Conta).Numero(43, 2, r.Cedente.ContaDigito)
            .Numero(109, 11, r.Cedente.CodigoCedente);
        r.Detalhe.Poe(2, r.Cedente.TipoInscricao == pFisica ? "11" : "14").Poe(108, "1").Apaga(296, 6);
        // A number of 13 digits selects the other kind of collection, named in the header over the
        // common "COBRANCA" at column 12. Its number and credit date have columns of their own;
        // otherwise the number goes to 127 and the detail has no credit date.
        if (r.Titulo.NossoNumero.size() == 13) {
            r.Header.Poe(12, "COBRANCA CNR");
            r.Detalhe.Poe(63, r.Titulo.NossoNumero).Data(83, ddmmaa, r.Pagamento.Credito);
        } else {
            r.Detalhe.Poe(127, r.NumeroImpresso());
        }
    }},
    {cobHSBC, c240, "06", [](TRetornoEmMontagem& r) { r.Detalhe.Poe(38, r.NumeroImpresso()); }},
    {cobBancoDoNordeste, c400, "06", [](TRetornoEmMontagem& r) {
        r.Header.Poe(27, r.Cedente.Agencia + "00" + r.Cedente.Conta + r.Cedente.ContaDigito);
        r.Detalhe.Poe(63, r.NumeroImpresso()).Poe(108, "4");
    }},
    {cobBancoDoNordeste, c240, "06", [](TRetornoEmMontagem& r) { r.Detalhe.Poe(46, r.NumeroImpresso()); }},
    {cobBancoMercantil, c400, "06", [](TRetornoEmMontagem& r) {
        r.Header.Numero(27, 20, r.Cedente.CodigoCedente);
        r.Detalhe.Poe(26, r.Cedente.Agencia + r.Cedente.Conta + r.Cedente.ContaDigito)
            .Poe(63, r.Cedente.Agencia + r.NumeroImpresso());
    }},
    {cobBancoMercantil, c240, "06", [](TRetornoEmMontagem& r) { r.Detalhe.Poe(42, r.NumeroImpresso()); }},
    {cobBRB, c400, "06", [](TRetornoEmMontagem& r) {
        const TPagamentoDeTeste& p = r.Pagamento;
        r.Header.Data(95, ddmmaaaa, p.Pagamento);
        // Blanking 111 to 400 drops the common dates and amounts but keeps the occurrence code at
        // 109 and 110. They are then written again in this bank's columns, with the full year.
        r.Detalhe.Apaga(38, 25).Apaga(111, 290).Poe(71, r.NumeroImpresso()).Poe(93, Primeiros(p.SeuNumero, 13))
            .Data(111, ddmmaaaa, p.Pagamento).Poe(129, Primeiros(p.NumeroDocumento, 12)).Data(149, ddmmaaaa, p.Vencimento)
            .Valor(157, 13, p.Valor).Valor(180, 13, p.Tarifa).Valor(206, 13, p.Juros).Valor(245, 13, p.Desconto)
            .Valor(258, 13, p.Pago());
    }},
    {cobBRB, c240, "06", [](TRetornoEmMontagem& r) { r.Detalhe.Poe(46, r.NumeroImpresso()); }},
};

// Fills what most banks share and must run before Completa. Only the header gets its line number
// here; the details are numbered by ComNumeracao.
inline void PreencheRetorno400(TRetornoEmMontagem& r, std::string_view ocorrencia) {
    const TPagamentoDeTeste& p = r.Pagamento;
    r.Header.Poe(1, "02RETORNO01COBRANCA").Poe(47, Primeiros(r.Cedente.Nome, 30))
        .Poe(77, ZerosAEsquerda(r.Banco.Numero, 3)).Data(95, ddmmaa, p.Pagamento).Poe(395, "000001");
    r.Detalhe.Poe(1, r.Cedente.TipoInscricao == pFisica ? "101" : "102").Numero(4, 14, r.Cedente.CNPJCPF)
        .Poe(38, p.SeuNumero).Poe(109, ocorrencia).Data(111, ddmmaa, p.Pagamento).Poe(117, Primeiros(p.NumeroDocumento, 10))
        .Data(147, ddmmaa, p.Vencimento).Valor(153, 13, p.Valor).Valor(176, 13, p.Tarifa).Valor(241, 13, p.Desconto)
        .Valor(254, 13, p.Pago()).Valor(267, 13, p.Juros).Data(296, ddmmaa, p.Credito);
}

inline void PreencheRetorno240(TRetornoEmMontagem& r, std::string_view ocorrencia) {
    const TPagamentoDeTeste& p = r.Pagamento;
    const TCedente& c = r.Cedente;
    const std::string banco = ZerosAEsquerda(r.Banco.Numero, 3), inscricao = c.TipoInscricao == pFisica ? "1" : "2";
    // In each 240 line the first eight columns are the bank, the batch and the record type:
    // "00000" is batch 0000 and type 0, "00013" is batch 0001 and type 3. ComNumeracao reads the
    // type from column 8.
    r.Header.Poe(1, banco + "00000").Poe(18, inscricao).Numero(19, 14, c.CNPJCPF).Poe(33, c.Convenio)
        .Numero(53, 5, c.Agencia).Poe(58, Primeiros(c.AgenciaDigito, 1)).Numero(59, 12, c.Conta).Poe(71, c.ContaDigito)
        .Poe(73, Primeiros(c.Nome, 30)).Poe(143, "2").Data(144, ddmmaaaa, p.Pagamento).Poe(158, "000001");
    r.HeaderLote.Poe(1, banco + "00011T01").Poe(18, inscricao).Numero(19, 15, c.CNPJCPF).Numero(54, 5, c.Agencia)
        .Numero(60, 12, c.Conta).Poe(72, c.ContaDigito).Poe(74, Primeiros(c.Nome, 30))
        .Data(192, ddmmaaaa, p.Pagamento).Data(200, ddmmaaaa, p.Credito);
    r.Detalhe.Poe(1, banco + "00013").Poe(14, "T").Poe(16, ocorrencia).Poe(58, "1").Poe(59, Primeiros(p.NumeroDocumento, 15))
        .Data(74, ddmmaaaa, p.Vencimento).Valor(82, 15, p.Valor).Poe(106, p.SeuNumero).Valor(199, 15, p.Tarifa);
    // The amount paid and the amount credited are equal, since the fee stands only in segment T
    // and is not taken off.
    r.SegmentoU.Poe(1, banco + "00013").Poe(14, "U").Poe(16, ocorrencia).Valor(18, 15, p.Juros).Valor(33, 15, p.Desconto)
        .Valor(78, 15, p.Pago()).Valor(93, 15, p.Pago()).Data(138, ddmmaaaa, p.Pagamento).Data(146, ddmmaaaa, p.Credito);
}
// clang-format on

/// The bytes of the file, which needs at least one payment. Credits are gross: the fee is charged apart.
inline std::string MontaRetorno(const TContaDeTeste& conta, TLayoutRemessa layout,
                                const std::vector<TPagamentoDeTeste>& pagamentos) {
    const auto* formato = std::ranges::find_if(
        FormatosDeRetorno, [&](const TFormatoDeRetorno& f) { return f.Banco == conta.Banco && f.Layout == layout; });
    if (formato == std::end(FormatosDeRetorno)) throw TErro("this bank sends no returns in this layout");

    TMotorDeTeste motor(conta, layout);
    // Blank line of the exact width of the layout; copies of it start each record, so nothing
    // carries over from one payment to the next.
    const TLinhaDeRetorno vazia{std::string(layout == c400 ? 400 : 240, ' ')};
    std::string bytes;
    const auto acrescenta = [&](const TLinhaDeRetorno& linha) { bytes.append(linha.Bytes).append("\r\n"); };
    for (const TPagamentoDeTeste& pagamento : pagamentos) {
        // Keeps only the current title in the engine. Earlier ones can go because their lines are
        // already in the bytes.
        motor.ListadeBoletos.clear();
        TTitulo& titulo = motor.Emite(pagamento.NossoNumero, pagamento.Valor);
        // Must follow Emite, which stamps the engine's own date, and precede the filling, because
        // a bank may build the number from this date and the generation byte.
        titulo.DataDocumento = pagamento.Emissao;
        titulo.Textos->CodigoGeracao = pagamento.Geracao;
        TRetornoEmMontagem r{motor.Cedente, titulo, *motor.Banco, pagamento, vazia, vazia, vazia, vazia};
        (layout == c400 ? PreencheRetorno400 : PreencheRetorno240)(
            r, pagamento.Ocorrencia.empty() ? formato->CodigoDePagamento : pagamento.Ocorrencia);
        formato->Completa(r);
        // Only the first payment leaves headers, so the dates in them are its dates even when
        // later payments have others.
        if (bytes.empty()) {
            acrescenta(r.Header);
            if (layout == c240) acrescenta(r.HeaderLote);
        }
        acrescenta(r.Detalhe);
        if (layout == c240) acrescenta(r.SegmentoU);
    }
    const std::string banco = ZerosAEsquerda(motor.Banco->Numero, 3);
    if (layout == c240) acrescenta(TLinhaDeRetorno(vazia).Poe(1, banco + "00015"));
    acrescenta(TLinhaDeRetorno(vazia).Poe(1, layout == c400 ? "9" : banco + "99999"));
    return bytes;
}

/// Such a file with its lines numbered, counted and added up, as banks send it.
inline std::string ComNumeracao(std::string bytes) {
    // The length of the first line with its CRLF, 402 or 242, serves as the step, so the lines
    // must be of equal length and end in a line feed.
    const std::size_t passo = bytes.find('\n') + 1;
    const bool cnab400 = passo > 400;
    int doLote = 0, titulos = 0;
    std::int64_t total = 0;
    for (std::size_t inicio = 0, linha = 1; inicio < bytes.size(); inicio += passo, ++linha) {
        const auto poe = [&](int posicao, int largura, std::size_t numero) {
            // Replaces as many bytes as it writes, so that the offsets of the following lines stay
            // right.
            bytes.replace(inicio + posicao - 1, largura, ZerosAEsquerda(numero, largura));
        };
        const char tipo = bytes[inicio + 7];
        if (cnab400) {
            poe(395, 6, linha);
        } else if (tipo == '3') {
            poe(9, 5, ++doLote);
            // Segments T and U both take a number within the batch, but only T counts as a title
            // and carries its value.
            if (bytes[inicio + 13] != 'T') continue;
            ++titulos;
            // Sums centavos from column 78 for bank 033 and from column 82 for the others,
            // matching where the builders put the value.
            total += ComoInteiro(bytes.substr(inicio + (bytes.starts_with("033") ? 77 : 81), 15));
        } else if (tipo == '5') {
            // The two added are the batch header and this trailer. Two payments of 150 make four
            // segments, so 6 records, 2 titles and a total of 30000.
            poe(18, 6, doLote + 2);
            poe(24, 6, titulos);
            poe(30, 17, total);
        } else if (tipo == '9') {
            // One batch, and as many records as lines, this one included: 8 for two payments.
            poe(18, 6, 1);
            poe(24, 6, linha);
        }
    }
    return bytes;
}

}  // namespace torvic::boleto
