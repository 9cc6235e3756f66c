// TLeiauteBanco: coded values and occurrence tables.

#include <algorithm>

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {
namespace {

/// -1 for one with letters.
std::int64_t NumeroDoCodigo(std::string_view codigo) {
    // Turning the text into a number lets "06" and "6" find the same table row. Callers treat -1
    // as "not a number".
    return TodoDigitos(codigo) ? ComoInteiro(codigo, -1) : -1;
}

}  // namespace

std::string TLeiauteBanco::CodigoEspecieDocumento(const TTitulo& titulo) const {
    // The lookup uses the uppercase form, but in CNAB 400 an unlisted kind is returned as the
    // title has it, so a code already in the bank's own form passes through. CNAB 240 never passes
    // it through: an unlisted kind becomes "99", except "CPR", which has no entry in `Especies240`
    // and is sent as "25".
    const std::string especie = Maiusculas(titulo.EspecieDoc);
    if (Layout() == c400) {
        return Traduz(especie, "DM=01 NP=02 NS=03 CS=04 REC=05 LC=10 ND=11 DS=12 OU=99", titulo.EspecieDoc);
    }
    return Traduz(especie, Especies240, especie == "CPR" ? "25" : "99");
}

std::string TLeiauteBanco::CodigoInscricaoSacado(const TTitulo& titulo) const {
    return CodigoDe(titulo.Sacado->Pessoa, {{pFisica, "01"}, {pJuridica, "02"}}, "99");
}

std::string TLeiauteBanco::CodigoInscricaoAvalista(const TTitulo& titulo) const {
    // One digit here, against the two of `CodigoInscricaoSacado`, so the two results can't be
    // exchanged in a record. Here "0" stands for a guarantor whose kind of person is none of the
    // three listed.
    return CodigoDe(titulo.Sacado->SacadoAvalista.Pessoa, {{pFisica, "1"}, {pJuridica, "2"}, {pOutras, "9"}}, "0");
}

std::string TLeiauteBanco::IndicadorEmissaoBanco(const TTitulo& titulo) const {
    return titulo.BancoEmiteBoleto ? "1" : "2";
}

std::string TLeiauteBanco::InstrucoesProtestoBaixa(const TTitulo& titulo) const {
    // The result is two fields of two digits in one string, so every path has to return four
    // characters. Protest days are tried first, then the code 31 case, then write-off days, and
    // the plain instructions come last.
    const std::string primeira = NumeroDeLargura(titulo.Textos->Instrucao1, 2, "instrução 1");
    if (const int dias = titulo.DiasAteProtesto()) {
        // The days take the place of the second instruction. Five days with a first instruction of
        // "00" give "0605", while a first instruction of "09" is kept and gives "0905".
        return (primeira == "00" ? "06" : primeira) + NumeroDeLargura(dias, 2, "dias de protesto");
    }
    // The test is on the code to be sent, not on the kind, so it depends on the bank's table and
    // on the current layout.
    if (CodigoRemessaDaOcorrencia(titulo.OcorrenciaOriginal.Tipo) == "31") return "9999";
    const std::string segunda = NumeroDeLargura(titulo.Textos->Instrucao2, 2, "instrução 2");
    // Here the second instruction moves to the first field to make room for the days, and the
    // first instruction is left out: "18" with 15 days gives "1815".
    if (const int dias = titulo.DiasAteBaixa()) return segunda + NumeroDeLargura(dias, 2, "dias para baixa");
    return primeira + segunda;
}

std::string TLeiauteBanco::CodigoCaracTitulo(const TTitulo& titulo) const {
    return CodigoDe(titulo.CaracTitulo, {{tcVinculada, "2"}, {tcCaucionada, "3"}, {tcDescontada, "4"}, {tcVendor, "5"}},
                    "1");
}

std::string TLeiauteBanco::CodigoTipoProtesto(const TTitulo& titulo) const {
    return CodigoDe(titulo.TipoProtesto,
                    {{tprProtestarCorridos, "1"},
                     {tprProtestarUteis, "2"},
                     {tprNaoProtestar, "3"},
                     {tprNegativar, "7"},
                     {tprNaoNegativar, "8"}},
                    "0");
}

std::string TLeiauteBanco::CodigoDiasProtesto(const TTitulo& titulo) const {
    return titulo.TipoDiasProtesto == dcCorridos ? "1" : "2";
}
std::string TLeiauteBanco::CodigoAceiteAN(const TTitulo& titulo) const {
    return titulo.Aceite == acAceito ? "A" : "N";
}
std::string TLeiauteBanco::CodigoAceiteSN(const TTitulo& titulo) const {
    return titulo.Aceite == acAceito ? "S" : "N";
}

std::string TLeiauteBanco::CodigoMoraJuros(const TTitulo& titulo) const {
    // A code set on the title wins over everything, even when the title has no interest. Otherwise
    // "3" means none, "2" a monthly rate or value, and "1" covers the remaining kinds.
    if (!titulo.Textos->CodigoMoraJuros.empty()) return titulo.Textos->CodigoMoraJuros;
    if (!titulo.TemJuros()) return "3";
    return titulo.TipoMoraJuros == tmjTaxaMensal || titulo.TipoMoraJuros == tmjValorMensal ? "2" : "1";
}

std::string TLeiauteBanco::CodigoDesconto(const TTitulo& titulo) const {
    if (!titulo.TemDesconto()) return "0";
    return titulo.TipoDesconto == tdPercentualAteData ? "2" : "1";
}

std::string TLeiauteBanco::CodigoMulta(const TTitulo& titulo) const {
    return titulo.TemMulta() ? "2" : "0";
}
std::string TLeiauteBanco::CodigoTipoDesconto(TTipoDesconto tipo) const {
    // The number sent is the enumerator's own value, so reordering or inserting values in
    // `TTipoDesconto` would change what the files say.
    return std::to_string(static_cast<int>(tipo));
}
std::string TLeiauteBanco::CodigoInscricaoCedente() const {
    return Cedente().TipoInscricao == pJuridica ? "2" : "1";
}

std::string TLeiauteBanco::CodigoEmissaoBoleto() const {
    return CodigoDe(Cedente().ResponEmissao, {{tbBancoEmite, "1"}, {tbBancoReemite, "4"}, {tbBancoNaoReemite, "5"}},
                    "2");
}

std::string TLeiauteBanco::CodigoEmissaoCedente() const {
    return Cedente().TipoDocumento == 2 ? "2" : "1";
}
std::string TLeiauteBanco::DescricaoComplementoInstrucao(TCampoAlterado) const {
    return {};
}
std::string TLeiauteBanco::LetraComplementoInstrucao(TCampoAlterado) const {
    return {};
}

std::string TLeiauteBanco::CodigoRemessaDaOcorrencia(TEspecieOcorrencia tipo) const {
    const auto linha = std::ranges::find(codigosRemessa_, tipo, &TCodigoRemessa::Tipo);
    if (linha == codigosRemessa_.end()) return "01";
    // One row holds both codes, and the engine's layout at the time of the call picks the column.
    // The same kind can therefore give different codes before and after a change of layout.
    return ZerosAEsquerda(Layout() == c400 ? linha->Cnab400 : linha->Cnab240, 2);
}

TEspecieOcorrencia TLeiauteBanco::OcorrenciaDoCodigoRemessa(int codigo) const {
    const auto linha = std::ranges::find(codigosRemessa_, codigo, &TCodigoRemessa::Lido);
    // Rows that aren't meant for reading have `Lido` 0. Without the test for 0, a code of 0 would
    // match the first of those rows and return its kind.
    return codigo == 0 || linha == codigosRemessa_.end() ? toRemessaRegistrar : linha->Tipo;
}

template <typename TCondicao>
const TCodigoRetorno* TLeiauteBanco::ProcuraRetorno(TCondicao condicao) const {
    // Looks through the table of the current layout first, so a row there overrides a common one
    // that meets the same condition. The pointer leads into the bank's table itself, not into the
    // spans copied for this loop, so it stays good as long as that table does.
    for (const auto tabela :
         {Layout() == c400 ? codigosRetorno_.Cnab400 : codigosRetorno_.Cnab240, codigosRetorno_.Comuns}) {
        if (const auto linha = std::ranges::find_if(tabela, condicao); linha != tabela.end()) return &*linha;
    }
    return nullptr;
}

TEspecieOcorrencia TLeiauteBanco::OcorrenciaDoCodigoRetorno(int codigo) const {
    // Rows marked `SoDescreve` are skipped, since they only lend a code and text to a kind. The
    // same code can then have another row that decides how it is read.
    const auto* linha = ProcuraRetorno([=](const TCodigoRetorno& l) { return l.Codigo == codigo && !l.SoDescreve; });
    return linha ? linha->Tipo : codigosRetorno_.TipoPadrao;
}

std::string TLeiauteBanco::CodigoRetornoDaOcorrencia(TEspecieOcorrencia tipo) const {
    // Only rows that describe are considered. A kind read from several codes is thus written back
    // as the code of its first described row, not necessarily the one that was read.
    const auto* linha = ProcuraRetorno([=](const TCodigoRetorno& l) { return l.Tipo == tipo && l.Descreve(); });
    return linha ? ZerosAEsquerda(linha->Codigo, 2) : std::string(codigosRetorno_.CodigoPadrao);
}

std::string TLeiauteBanco::DescricaoOcorrencia(TEspecieOcorrencia tipo) const {
    const auto* linha = ProcuraRetorno([=](const TCodigoRetorno& l) { return l.Tipo == tipo && l.Descreve(); });
    const auto padrao = ComoInteiro(codigosRetorno_.CodigoPadrao, -1);
    // A kind without a described row borrows the text of the default code: with "02", the row of
    // code 2. This second search doesn't ask for a description, so the result can still be empty,
    // and `DescricaoOcorrenciaLida` checks for that.
    if (!linha) linha = ProcuraRetorno([=](const TCodigoRetorno& l) { return l.Codigo == padrao; });
    return linha ? std::string(linha->Descricao) : std::string();
}

std::string TLeiauteBanco::DescricaoOcorrenciaLida(TEspecieOcorrencia tipo, std::string_view codigo) const {
    const std::string descricao = DescricaoOcorrencia(tipo);
    const std::string codigoDoTipo = CodigoRetornoDaOcorrencia(tipo);
    // Spots a borrowed text: the kind fell back to the default code, but the file had another.
    // With the default "02", a file code "77" gives "77-Outras ocorrências", while "02" itself
    // keeps its description. The codes are compared as text, so `codigo` must be padded to two
    // digits like the table's result.
    const bool emprestada = codigoDoTipo == codigosRetorno_.CodigoPadrao && codigoDoTipo != codigo;
    return descricao.empty() || emprestada ? Junta(codigo, "-Outras ocorrências") : descricao;
}

bool TLeiauteBanco::EhPagamento(TEspecieOcorrencia tipo) const {
    // Lists the kinds that are payments whatever their code. `Dinheiro` falls back on this method
    // for kinds it doesn't name, so adding a kind here also makes it count as money received
    // there, and a bank's override reaches both.
    switch (tipo) {
        case toRetornoLiquidado:
        case toRetornoLiquidadoAposBaixaOuNaoRegistro:
        case toRetornoLiquidadoEmCartorio:
        case toRetornoLiquidadoOnLine:
        case toRetornoLiquidadoParcialmente:
        case toRetornoLiquidadoPorConta:
        case toRetornoLiquidadoSaldoRestante:
        case toRetornoLiquidadoSemRegistro:
        case toRetornoLiquidacaoDeTituloDescontado:
        case toRetornoBaixaLiquidadoEdital:
        case toRetornoBaixaCreditoCCAtravesSispag: return true;
        default: return false;
    }
}

std::optional<TDinheiro> TLeiauteBanco::DinheiroDoCodigo(std::string_view codigo) const {
    const auto numero = NumeroDoCodigo(codigo);
    // Uses the same condition as `OcorrenciaDoCodigoRetorno`, so the money is taken from the very
    // row that gave the kind. A row that leaves `Dinheiro` unset gives none, and the kind decides.
    const auto* linha = ProcuraRetorno([=](const TCodigoRetorno& l) { return l.Codigo == numero && !l.SoDescreve; });
    return linha ? linha->Dinheiro : std::nullopt;
}

bool TLeiauteBanco::EhPagamento(TEspecieOcorrencia tipo, std::string_view codigo) const {
    // Received money alone isn't enough: the kind must be a payment, or the bank's table must say
    // outright that the code brings money. An unlisted code 77 may count as received in
    // `Dinheiro`, yet it is no payment here. In turn, a settled kind whose row says `Pendente`
    // fails the first test.
    return Dinheiro(tipo, codigo) == TDinheiro::Recebido && (EhPagamento(tipo) || DinheiroDoCodigo(codigo));
}

TDinheiro TLeiauteBanco::Dinheiro(TEspecieOcorrencia tipo, std::string_view codigo) const {
    // The bank's table comes first because it knows the exact code, while several codes can share
    // one kind.
    if (const auto doCodigo = DinheiroDoCodigo(codigo)) return *doCodigo;
    const auto numero = NumeroDoCodigo(codigo);
    switch (tipo) {
        case toRetornoChequePendenteCompensacao:
        case toRetornoTituloPagoEmCheque:
        case toRetornoLiquidacaoEmCondicionalEmCartorioComChequeDoProprioDevedor:
        case toRetornoIntencaoDePagamento:
        case toRetornoCobrancaCreditar:
        case toRetornoTransitoPagoCartorio:
        case toRetornoEmTransito: return TDinheiro::Pendente;
        case toRetornoChequeDevolvido:
        case toRetornoTituloPagamentoCancelado:
        case toRetornoEstornoPagamento:
        case toRetornoEstornoBaixaLiquidacao:
        case toRetornoEstornoLiquidacaoOnLine:
        case toRetornoBaixaOuLiquidacaoEstornada: return TDinheiro::Estornado;
        case toRetornoChequeCompensado:
        case toRetornoBaixaPorTerSidoLiquidado:
        // These kinds bring money but are missing from `EhPagamento(tipo)`, so they count as
        // payments of their own only where the bank's row says that the money was received.
        case toRetornoBaixaCreditoCCAtravesSispagSemTituloCorresp: return TDinheiro::Recebido;
        // A code that the bank's table lacks may bring money, unless the interbank list gives it another meaning.
        case toRetornoOutrasOcorrencias:
        // `toRemessaRegistrar` is here because it is the default kind for a return code without a
        // row, so in this place it means an unknown code rather than a registration.
        case toRemessaRegistrar:
        case toTipoOcorrenciaNenhum:
            // Both codes must be tested before the list below, which lacks them and would call
            // them received. In CNAB 400 they have no special meaning here and fall through to it.
            if (Layout() == c240 && numero == 44) return TDinheiro::Estornado;  // a cheque that was returned
            if (Layout() == c240 && numero == 50) return TDinheiro::Pendente;   // one that has not cleared
            // Codes with letters bring nothing, nor do those in the list. Any other number is
            // taken as money: 10 gives `Nenhum`, 77 gives `Recebido`.
            return numero < 0 || EstaNaLista(codigo, "2-4 9-14 19-30") ? TDinheiro::Nenhum : TDinheiro::Recebido;
        default: return EhPagamento(tipo) ? TDinheiro::Recebido : TDinheiro::Nenhum;
    }
}

bool TLeiauteBanco::RecusaRegistro(TEspecieOcorrencia tipo, std::string_view codigo) {
    // The first four kinds refuse the registration whatever the code. The next three are too
    // general to tell, so the code decides, and as it is compared as text, it must come as "03"
    // and not "3".
    switch (tipo) {
        case toRetornoRegistroRecusado:
        case toRetornoRemessaRejeitada:
        case toRetornoEntradaRejeitaCEPIrregular:
        case toRetornoEntradaRejeitadaCarne: return true;
        // The interbank code, which one bank words for any command and some tables lack.
        case toRetornoComandoRecusado:
        case toRetornoOutrasOcorrencias:
        case toRemessaRegistrar: return codigo == "03";
        default: return false;
    }
}

bool TLeiauteBanco::PodeRepetirOutra(std::string_view codigo) const {
    // Says only that the code may repeat another payment. Finding that other payment in the file
    // is left to the caller.
    return EstaNaLista(codigo, codigosRetorno_.Repetem);
}

std::string TLeiauteBanco::DescricaoMotivoRejeicao(TEspecieOcorrencia, int) const {
    // There is no common wording by default, so a bank that doesn't override this gives an empty
    // text for every numeric reason.
    return {};
}

std::string TLeiauteBanco::DescricaoMotivoAlfanumerico(TEspecieOcorrencia tipo, std::string_view motivo) const {
    // Trimming comes before the test for digits, since padding from a fixed-width field would make
    // a number look like text. "A1 " becomes "A1 - Outros Motivos", and "07 " goes to the bank's
    // wording as 7. A blank field also takes the numeric path.
    motivo = Aparado(motivo);
    if (!motivo.empty() && !TodoDigitos(motivo)) return OutrosMotivos(motivo);
    return DescricaoMotivoRejeicao(tipo, static_cast<int>(ComoInteiro(motivo)));
}

}  // namespace torvic::boleto
