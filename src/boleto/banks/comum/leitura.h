#pragma once

#include "boleto/cnab/retorno.h"

/// Rules that the return readers of several banks have in common.
namespace torvic::boleto::cnab {

template <std::string TTitulo::*Campo>
void GuardaAparado(TTitulo& titulo, std::string_view bytes) {
    titulo.*Campo = TLinha{bytes}.Texto(1, static_cast<int>(bytes.size()));
}

/// For a number that comes back longer than it was issued: its digits, zero-filled to `Largura`.
template <std::size_t Largura>
void GuardaNossoNumeroDe(TTitulo& titulo, std::string_view numero) {
    titulo.NossoNumero = ZerosAEsquerda(SemZerosAEsquerda(DigitosLegiveis(numero, "Nosso número")), Largura);
}

/// `GuardaMotivos` for the banks to which "00" is a reason too.
void GuardaMotivosPreenchidos(TTitulo& titulo, std::string_view codigos);

/// Columns 133 to 188 of segment T: the payer's kind, document and name.
void GuardaSacado240(TTitulo& titulo, std::string_view bytes);

/// Segment W has an occurrence of its own, which only chooses the table of its reason.
void GuardaErroDoSegmentoW(TTitulo& titulo, std::string_view bytes);
inline constexpr TColuna SegmentoW240[] = {Le(1, 240, GuardaErroDoSegmentoW)};

/// The payee's document in a CNAB 400 detail.
std::string DocumentoDoDetalhe(TLinha detalhe, bool pessoaFisica);

/// Takes the dates and the file's number from the two headers of CNAB 240, and gives the payee that they name. Its
/// code is the account with its digit.
TCedenteDoRetorno LeDoisHeaders240(TRetorno& retorno);

/// The file's name in quotes, `meio`, and the bank's name in capitals.
std::string ArquivoEBanco(const TRetorno& retorno, std::string_view meio);
/// `TRetorno::ExigeDoBanco` in those words.
void ExigeDoBancoEntreAspas(const TRetorno& retorno, bool condicao);

/// Whether two numbers are the same, whatever their punctuation and leading zeros.
bool MesmoNumero(std::string_view a, std::string_view b);

}  // namespace torvic::boleto::cnab
