/*
 * Reads pieces of bank return files that several readers share and stores them in the title, the
 * engine or a payee record. Some functions receive only a slice of the line, and their positions
 * then count from the start of that slice, beginning at 1. The rest read whole records or compare
 * what was read with what was expected.
 */
#include "boleto/banks/comum/leitura.h"

namespace torvic::boleto::cnab {

void GuardaMotivosPreenchidos(TTitulo& titulo, std::string_view codigos) {
    // Codes are two characters wide and packed together. A blank pair is skipped without ending
    // the loop, so reasons after a gap are still stored.
    for (std::size_t i = 0; i < codigos.size(); i += 2) {
        if (!Aparado(codigos.substr(i, 2)).empty()) GuardaMotivo(titulo, codigos.substr(i, 2));
    }
}

void GuardaSacado240(TTitulo& titulo, std::string_view bytes) {
    const TLinha campos{bytes};
    // The title must already have its payer, which is dereferenced without a test.
    TSacado& sacado = *titulo.Sacado;
    sacado.Pessoa = bytes.starts_with('1') ? pFisica : bytes.starts_with('2') ? pJuridica : pOutras;
    // The document is aligned to the right and ends at position 16 for every kind: 11 digits start
    // at 6, 14 at 3, and 15 at 2.
    const int largura = sacado.Pessoa == pFisica ? 11 : sacado.Pessoa == pJuridica ? 14 : 15;
    sacado.CNPJCPF = campos.Texto(17 - largura, largura);
    sacado.NomeSacado = campos.Texto(17, 40);
}

void GuardaErroDoSegmentoW(TTitulo& titulo, std::string_view bytes) {
    const TLinha linha{bytes};
    const TLeiauteBanco& banco = *titulo.MotorBoleto->Banco;
    // The reason is kept twice over, as its raw two characters and as the text found for it under
    // this segment's own occurrence.
    AcrescentaMotivo(
        titulo, linha.Cru(29, 2),
        banco.DescricaoMotivoAlfanumerico(banco.OcorrenciaDoCodigoRetorno(linha.Inteiro(16, 2)), linha.Texto(29, 2)));
}

std::string DocumentoDoDetalhe(TLinha detalhe, bool pessoaFisica) {
    // Both forms end at column 17, so the shorter one starts three columns later.
    return pessoaFisica ? detalhe.Texto(7, 11) : detalhe.Texto(4, 14);
}

TCedenteDoRetorno LeDoisHeaders240(TRetorno& retorno) {
    const TLinha header = retorno.Header(), lote = retorno.PrimeiroDetalhe();
    TMotorBoleto& motor = retorno.Motor;
    motor.DataArquivo = header.Data(144, ddmmaaaa);
    motor.NumeroArquivo = header.Inteiro(158, 6);
    // With zeros in the file the engine keeps the credit date it had.
    if (lote.Inteiro(200, 6) != 0) motor.DataCreditoLanc = lote.Data(200, ddmmaaaa);
    const bool fisica = lote.Inteiro(18, 1) == 1;
    // The kind and document come from the batch header, the rest from the file header. Any kind
    // other than 1 counts as a company.
    return {.TipoInscricao = fisica ? pFisica : pJuridica,
            .CNPJCPF = fisica ? lote.Texto(23, 11) : lote.Texto(20, 14),
            .Nome = header.Texto(73, 30),
            .Agencia = header.Texto(53, 5),
            .AgenciaDigito = "0",
            .Conta = header.Texto(59, 12),
            .ContaDigito = header.Texto(71, 1),
            .CodigoCedente = header.Texto(59, 12) + header.Texto(71, 1)};
}

std::string ArquivoEBanco(const TRetorno& retorno, std::string_view meio) {
    return Junta("\"", retorno.Motor.NomeArqRetorno, "\"", meio, Maiusculas(retorno.Motor.Banco->Nome));
}

void ExigeDoBancoEntreAspas(const TRetorno& retorno, bool condicao) {
    if (!condicao) throw TErro(ArquivoEBanco(retorno, " não é um arquivo de retorno do(a) "));
}

bool MesmoNumero(std::string_view a, std::string_view b) {
    // "00.123-4" equals "1234", and two texts without a digit are equal too.
    return SemZerosAEsquerda(SoDigitos(a)) == SemZerosAEsquerda(SoDigitos(b));
}

}  // namespace torvic::boleto::cnab
