#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "boleto/especie_ocorrencia.h"

/// The rows of a bank's code tables.
namespace torvic::boleto {

/// The interbank kinds of document of CNAB 240, for `Traduz`.
constexpr std::string_view Especies240 =
    "CH=01 DM=02 DMI=03 DS=04 DSI=05 DR=06 LC=07 NCC=08 NCE=09 NCI=10 NCR=11 NP=12 NPR=13 TM=14 TS=15 NS=16 RC=17 "
    "FAT=18 ND=19 AP=20 ME=21 PC=22 NF=23 DD=24";

/// An instruction and its code in each layout. A kind without a row is sent as 01.
struct TCodigoRemessa {
    TEspecieOcorrencia Tipo;
    int Cnab400;
    int Cnab240;
    int Lido = 0;  ///< the code that `OcorrenciaDoCodigoRemessa` turns into this kind; 0 for none
};

/// A return code. The first row with a code gives that code's kind; the first row with a kind and a description gives
/// that kind's code and description. So a row without a description is only read.
struct TCodigoRetorno {
    int Codigo;
    TEspecieOcorrencia Tipo;
    std::string_view Descricao = {};
    /// The row gives the kind a code and a text, but reading that code does not give the kind.
    bool SoDescreve = false;
    /// Where the code says something else of the money than its kind does.
    std::optional<TDinheiro> Dinheiro = {};

    constexpr bool Descreve() const { return SoDescreve || !Descricao.empty(); }
};
constexpr bool SoDescreve = true;

/// The table of the current layout is searched before the common one.
struct TCodigosRetorno {
    std::span<const TCodigoRetorno> Comuns, Cnab400, Cnab240;
    TEspecieOcorrencia TipoPadrao = toRetornoOutrasOcorrencias;  ///< of a code without a row
    std::string_view CodigoPadrao = "02";                        ///< of a kind without a row
    /// Codes of payments that may only tell again of one which has another code too: a notice ahead of it, or the
    /// write-off that follows.
    std::string_view Repetem = {};
};

/// A reason that comes with an occurrence: `{"7", "07-Agência inválida"}`. `Codigos` is a list such as "2 6 9-12 A1".
/// A last row without a text lists the codes that the bank uses and whose wording only its manual has.
struct TMotivo {
    std::string_view Codigos;
    std::string_view Texto = {};
};
using TMotivos = std::span<const TMotivo>;
/// The text of a row whose codes mean what they do in the list that most banks share.
constexpr std::string_view DaListaComum = "=";

/// "07 - Outros Motivos"
std::string OutrosMotivos(std::string_view codigo);
std::string OutrosMotivos(int codigo);

/// The text of the first row that lists `codigo`, else `padrao`.
std::string DescreveMotivo(TMotivos tabela, std::string_view codigo, std::string_view padrao);
std::string DescreveMotivo(TMotivos tabela, int codigo, std::string_view padrao);
/// With `OutrosMotivos` for a code without a row.
std::string DescreveMotivo(TMotivos tabela, int codigo);

}  // namespace torvic::boleto
