/*
 * Reads the lines of a CNAB return into titles of the engine. The constructor looks for the
 * payee's batch in CNAB 240; `LeDetalhes` or `LeSegmentos` then walks the lines between header and
 * trailer, adds titles and fills the last one through tables of columns. Rows are applied in
 * order, and some rules use what earlier rows stored: the number needs the carteira, and the
 * reasons need the occurrence. What cannot be read throws instead of being guessed, and `LeLinha`
 * adds the line to the message.
 */
#include "boleto/cnab/retorno.h"

#include <algorithm>
#include <utility>

#include "base/cp1252.h"
#include "boleto/cnab/numeracao.h"

namespace torvic::boleto {
namespace {

/// As the setters store a number, but whole when it is too long for them.
std::string NumeroLido(std::string_view texto, std::size_t largura) {
    // With a width of 5, "000123" is stored as "00123". A text with anything but digits is kept as
    // it came, blanks included.
    const std::string_view significativo = SemZerosAEsquerda(Aparado(texto));
    return TodoDigitos(significativo) ? ZerosAEsquerda(significativo, largura) : std::string(texto);
}

// True for an empty view too, so columns past the end of a short line count as blank.
bool EmBranco(std::string_view bytes) {
    return bytes.find_first_not_of(' ') == bytes.npos;
}

const TLeiauteBanco& BancoDe(const TTitulo& titulo) {
    return *titulo.MotorBoleto->Banco;
}

}  // namespace

namespace cnab {

std::string TLinha::Texto(int posicao, int largura) const {
    return DeCp1252(Aparado(Cru(posicao, largura)));
}

// The first destination set in a row decides how its bytes are read. A row with no other
// destination must have `Guarda`, which is called without a test.
void LeColunas(TColunas colunas, TLinha linha, TTitulo& titulo) {
    for (const TColuna& coluna : colunas) {
        const std::string_view bytes = linha.Cru(coluna.Posicao, coluna.Largura);
        if (coluna.Texto) {
            titulo.*coluna.Texto = DeCp1252(bytes);
        } else if (coluna.Informe) {
            (*titulo.Informe).*coluna.Informe = DeCp1252(CodigoLegivel(bytes, "Código"));
        } else if (coluna.Valor) {
            // The first digits of an amount would pass for a smaller one.
            if (std::ssize(bytes) < coluna.Largura && TodoDigitos(bytes)) {
                // For example, 0000000012345 cut after ten digits would read as 12 centavos
                // instead of 12345.
                throw TErro("Valor incompleto na posição " + ZerosAEsquerda(coluna.Posicao, 3));
            }
            // A mix of digits and blanks is refused as well, since a digit may have been lost.
            if (!TodoDigitos(bytes) && !EmBranco(bytes)) {
                throw TErro("Valor ilegível na posição " + ZerosAEsquerda(coluna.Posicao, 3));
            }
            titulo.*coluna.Valor = TMoeda::DeCentavos(ComoInteiro(bytes));
        } else if (coluna.Data) {
            titulo.*coluna.Data = DataLegivel(bytes, coluna.Mascara);
        } else {
            coluna.Guarda(titulo, bytes);
        }
    }
}

std::string_view DigitosLegiveis(std::string_view numero, std::string_view campo) {
    // For a text of blanks `find_first_not_of` gives npos, and the minimum then removes the whole
    // view. Blanks after the number stay and make it illegible: "123 " throws.
    numero.remove_prefix(std::min(numero.find_first_not_of(' '), numero.size()));
    if (!numero.empty() && !TodoDigitos(numero)) throw TErro(Junta(campo, " ilegível: ", DeCp1252(numero)));
    return numero;
}

TData DataLegivel(std::string_view data, TMascara mascara) {
    // Only a mix or a foreign character is refused here; six digits that form no real day go on to
    // `LeData`.
    if (!TodoDigitos(data) && !EmBranco(data)) throw TErro(Junta("Data ilegível: ", DeCp1252(data)));
    return LeData(data, mascara);
}

std::string_view CodigoLegivel(std::string_view codigo, std::string_view campo) {
    const auto legivel = [](char c) { return c == ' ' || c == '-' || EhLetraOuDigito(c); };
    if (!std::ranges::all_of(codigo, legivel)) throw TErro(Junta(campo, " ilegível: ", DeCp1252(codigo)));
    return codigo;
}

void GuardaOcorrencia(TTitulo& titulo, std::string_view codigo) {
    CodigoLegivel(codigo, "Código da ocorrência");
    // "0 " may have been any code from 00 to 09.
    if (codigo.ends_with(' ') && !EmBranco(codigo)) throw TErro(Junta("Código da ocorrência incompleto: ", codigo));
    TOcorrencia& ocorrencia = titulo.OcorrenciaOriginal;
    // A code with letters reaches the bank as 0, while `CodigoLido` keeps what the file had. A
    // code " 6" is kept as "06".
    ocorrencia.Tipo = BancoDe(titulo).OcorrenciaDoCodigoRetorno(static_cast<int>(ComoInteiro(codigo)));
    ocorrencia.CodigoLido = DeCp1252(ZerosAEsquerda(Aparado(codigo), 2));
}

void GuardaCarteira(TTitulo& titulo, std::string_view carteira) {
    titulo.Carteira = NumeroLido(CodigoLegivel(carteira, "Carteira"), BancoDe(titulo).TamanhoCarteira);
}

void GuardaNossoNumero(TTitulo& titulo, std::string_view numero) {
    const std::string_view digitos = DigitosLegiveis(numero, "Nosso número");
    // The length is asked for with the carteira already in the title, so a table must read the
    // carteira first where the length depends on it.
    titulo.NossoNumero = ZerosAEsquerda(digitos, BancoDe(titulo).CalculoTamanhoNossoNumero(titulo.Carteira, digitos));
}

void ExigeDigito(std::string_view lido, std::string_view certo, std::string_view numero) {
    const auto vazio = [](std::string_view texto) { return SemZerosAEsquerda(Aparado(texto)).empty(); };
    // The comparison is of text, so the columns read must be as wide as the computed digits: "05"
    // does not match "5".
    if (vazio(lido) || vazio(numero) || lido == certo) return;
    throw TErro(Junta("Nosso número ", numero, " com dígito ", DeCp1252(lido), " em vez de ", certo));
}

void ConfereDigitoNossoNumero(TTitulo& titulo, std::string_view digito) {
    ExigeDigito(digito, BancoDe(titulo).CalculoDigitoNossoNumero(titulo), titulo.NossoNumero);
}

void GuardaDigitoLido(TTitulo& titulo, std::string_view digito) {
    // Blank or empty columns leave the title's digit untouched. Only the first byte is kept, so
    // the row should be one column wide.
    if (!Aparado(digito).empty()) titulo.DigitoLido = digito[0];
}

void GuardaBancoCobrador(TTitulo& titulo, std::string_view banco) {
    titulo.Liquidacao.Banco = static_cast<int>(ComoInteiro(banco, -1));
}

void GuardaAgenciaCobradora(TTitulo& titulo, std::string_view agencia) {
    titulo.Liquidacao.Agencia = DeCp1252(agencia);
}

void GuardaNomeSacado(TTitulo& titulo, std::string_view nome) {
    titulo.Sacado->NomeSacado = DeCp1252(nome);
}

// The two lists run in parallel: a code and its description share an index, so both must grow
// together.
void AcrescentaMotivo(TTitulo& titulo, std::string_view codigo, std::string descricao) {
    titulo.Informe->MotivoRejeicaoComando.push_back(DeCp1252(codigo));
    titulo.Informe->DescricaoMotivoRejeicaoComando.push_back(std::move(descricao));
}

bool MotivoVazio(std::string_view codigo) {
    return SemZerosAEsquerda(Aparado(codigo)).empty();
}

void GuardaMotivo(TTitulo& titulo, std::string_view codigo) {
    AcrescentaMotivo(titulo, codigo,
                     BancoDe(titulo).DescricaoMotivoAlfanumerico(titulo.OcorrenciaOriginal.Tipo, DeCp1252(codigo)));
}

void GuardaMotivos(TTitulo& titulo, std::string_view codigos) {
    // Codes are taken in pairs of columns: "0316  00" gives 03 and 16, and the blank and zero
    // pairs are skipped.
    for (std::size_t i = 0; i < codigos.size(); i += 2) {
        if (!MotivoVazio(codigos.substr(i, 2))) GuardaMotivo(titulo, codigos.substr(i, 2));
    }
}

void GuardaRespostaAoProtesto(TTitulo& titulo, std::string_view letra) {
    AcrescentaMotivo(titulo, letra, letra == "A" ? "A - Aceito" : "D - Desprezado");
}

}  // namespace cnab

TRetorno::TRetorno(TMotorBoleto& motor, std::vector<std::string_view> linhas)
    : Motor(motor), linhas_(std::move(linhas)) {
    // Cleared first, so that the document of an earlier return does not remain when no batch
    // matches.
    Motor.DocumentoDoLote.clear();
    if (Motor.LayoutRemessa != c240) return;
    // The numbers are tried in order, each against the whole file, and the first one found in a
    // batch header wins. `numeroDoCedente_` is set before the search because `LoteDoCedente` reads
    // it. It is a view, so the engine's strings must stay unchanged while this reader is in use.
    for (const std::string& numero : Motor.NumerosDoCedente) {
        numeroDoCedente_ = numero;
        const auto meu = std::ranges::find_if(
            linhas_, [&](std::string_view linha) { return Trecho(linha, 8, 1) == "1" && LoteDoCedente(linha); });
        if (meu == linhas_.end()) continue;
        primeiroDetalhe_ = meu - linhas_.begin();
        Motor.DocumentoDoLote = PrimeiroDetalhe().Texto(19, 15);
        return;
    }
    // An empty number is found in any header, so no batch counts as another payee's.
    numeroDoCedente_ = {};
}

/// Convênio, agency and account are in one place, but banks divide it differently.
bool TRetorno::LoteDoCedente(std::string_view header) const {
    return Trecho(header, 34, 40).find(numeroDoCedente_) != header.npos;
}

void TRetorno::ExigeDoBanco(bool condicao) const {
    if (!condicao) throw TErro(Motor.NomeArqRetorno + "não é um arquivo de retorno do " + Motor.Banco->Nome);
}

void TRetorno::VerificaCedenteRetorno(const cnab::TContaDoRetorno& lida) const {
    // With `LeCedenteRetorno` the engine accepts the file's payee, so there is nothing to compare.
    if (Motor.LeCedenteRetorno) return;
    const TCedente& cedente = Motor.Cedente;
    if (!lida.CNPJCPF.empty() && !MesmoDocumento(lida.CNPJCPF, cedente.CNPJCPF)) {
        throw TErro(Junta("CNPJ\\CPF: ", lida.CNPJCPF, " do arquivo não corresponde aos dados do Cedente!"));
    }
    // Without an account the agency is not compared either.
    if (lida.Conta.empty()) return;
    // A payee's code is compared as a number, so leading zeros do not matter. An account is first
    // filled to the width in the file: 1234 becomes 0001234 and matches that. A longer account of
    // the payee needs only to end in the digits read.
    const bool mesmaConta = lida.ContaEhCodigoCedente
                                ? ComoInteiro(lida.Conta) == ComoInteiro(SoDigitos(cedente.CodigoCedente))
                                : ZerosAEsquerda(SoDigitos(cedente.Conta), lida.Conta.size()).ends_with(lida.Conta);
    if (!mesmaConta || ComoInteiro(lida.Agencia) != ComoInteiro(SoDigitos(cedente.Agencia))) {
        throw TErro(Junta("Agencia: ", lida.Agencia, " \\ Conta: ", lida.Conta,
                          " do arquivo não correspondem aos dados do Cedente!"));
    }
}

void TRetorno::AssumeCedente(const cnab::TCedenteDoRetorno& lido) {
    TCedente& cedente = Motor.Cedente;
    cedente.TipoInscricao = lido.TipoInscricao.value_or(cedente.TipoInscricao);
    // A document that is refused stops here, before the agency, the account and the texts below
    // are changed.
    if (lido.CNPJCPF) cedente.SetCNPJCPF(*lido.CNPJCPF);
    if (lido.Agencia) cedente.Agencia = NumeroLido(*lido.Agencia, Motor.Banco->TamanhoAgencia);
    if (lido.Conta) cedente.Conta = NumeroLido(*lido.Conta, Motor.Banco->TamanhoConta);
    cedente.Nome = lido.Nome.value_or(cedente.Nome);
    cedente.AgenciaDigito = lido.AgenciaDigito.value_or(cedente.AgenciaDigito);
    cedente.ContaDigito = lido.ContaDigito.value_or(cedente.ContaDigito);
    cedente.CodigoCedente = lido.CodigoCedente.value_or(cedente.CodigoCedente);
    cedente.Convenio = lido.Convenio.value_or(cedente.Convenio);
}

cnab::TColuna TRetorno::DigitoDoRetorno() const {
    const int posicao = Motor.Banco->PosicaoDigitoRetorno();
    // Position 0 means that the layout has no such column. The row then gets width 0 at a valid
    // column, reads nothing, and `GuardaDigitoLido` leaves the title alone.
    return cnab::Le(std::max(posicao, 1), posicao > 0 ? 1 : 0, cnab::GuardaDigitoLido);
}

cnab::TColuna TRetorno::NossoNumeroDoRetorno() const {
    const TLeiauteBanco& banco = *Motor.Banco;
    // The two widths are equal by default, since `TamanhoNossoNumeroRetorno` returns
    // `TamanhoMaximoNossoNum`.
    const int largura = Motor.LerNossoNumeroCompleto ? banco.TamanhoMaximoNossoNum : banco.TamanhoNossoNumeroRetorno();
    return cnab::Le(banco.PosicaoNossoNumeroRetorno(), largura, cnab::GuardaNossoNumero);
}

void TRetorno::LeDetalhes(std::string_view tipos, std::initializer_list<cnab::TColunas> tabelas) {
    // Skips the header and the trailer. Written as `i + 1 <` because `size() - 1` would wrap
    // around on an empty list.
    for (std::size_t i = 1; i + 1 < linhas_.size(); ++i) {
        if (Aparado(linhas_[i]).empty()) continue;
        if (!TodoDigitos(linhas_[i].substr(0, 1))) cnab::RecusaLinha(i, "tipo do registro ilegível");
        // A legible type that was not asked for is passed over; an illegible one is refused above,
        // as it might hide a title.
        if (tipos.find(linhas_[i].front()) == tipos.npos) continue;
        Motor.AdicionaTitulo();
        for (const cnab::TColunas colunas : tabelas) LeLinha(i, colunas);
        CompartilhaInforme();
    }
}

void TRetorno::LeSegmentos(std::initializer_list<cnab::TLeituraDeSegmento> tabelas) {
    // `esperaU` is true from a segment T until its U or W; `loteAlheio` holds from one batch
    // header to the next; `primeiroDoLote` is the index of the current batch's first title.
    bool esperaU = false, loteAlheio = false;
    std::size_t primeiroDoLote = 0;
    for (std::size_t i = 1; i + 1 < linhas_.size(); ++i) {
        if (Aparado(linhas_[i]).empty()) continue;
        if (!TodoDigitos(Trecho(linhas_[i], 8, 1))) cnab::RecusaLinha(i, "tipo do registro ilegível");
        if (linhas_[i][7] == '1') loteAlheio = !LoteDoCedente(linhas_[i]);
        // The exchange hands over the start of this batch and sets that of the next: with batches
        // of 3 and 2 titles, the checks start at 0 and then at 3.
        if (linhas_[i][7] == '5') ConfereTotalDoLote(i, std::exchange(primeiroDoLote, Motor.ListadeBoletos.size()));
        if (linhas_[i][7] != '3') continue;
        const std::string_view letras = Trecho(linhas_[i], 14, 1);
        if (letras.empty() || !EhLetraOuDigito(letras[0])) cnab::RecusaLinha(i, "segmento ilegível");
        const char letra = letras[0];
        // A second U would give the title the amount of the next one, whose T was lost.
        if (letra == 'U' && !std::exchange(esperaU, false)) cnab::RecusaLinha(i, "falta o segmento T deste pagamento");
        if (letra == 'W') esperaU = false;  // an error of the entry, in place of its amounts
        if (letra == 'T') {
            // The previous title never got its U. That is checked before `AdicionaTitulo`, while
            // it is still the last in the list.
            if (esperaU) ExigeValorPago(i);
            TTitulo& titulo = Motor.AdicionaTitulo();
            if (loteAlheio) titulo.Informe->LoteAlheio = true;
            esperaU = true;
        }
        // A segment ahead of the first T has no title to fill, and `back()` needs one.
        if (Motor.ListadeBoletos.empty()) continue;
        for (const auto& tabela : tabelas) {
            if (tabela.Letra == letra) LeLinha(i, tabela.Colunas);
        }
        CompartilhaInforme();
    }
    // The last title has no T after it to trigger the check, so it is made here and reported at
    // the trailer.
    if (esperaU) ExigeValorPago(linhas_.size() - 1);
}

/// The amount paid is in segment U, so a payment without one has lost it.
void TRetorno::ExigeValorPago(std::size_t indice) const {
    // Relies on the occurrence, so the table of segment T must have read it. Other occurrences may
    // come without a U.
    if (!Motor.ListadeBoletos.back().OcorrenciaOriginal.EhPagamento()) return;
    cnab::RecusaLinha(indice, "falta o segmento U do pagamento anterior");
}

/// By the interbank rule a lot's trailer counts its titles and adds up their values, by kind of collection. Some banks
/// leave that blank or tell of the whole portfolio, which the count shows, and some may add up what was paid.
void TRetorno::ConfereTotalDoLote(std::size_t indice, std::size_t primeiroTitulo) const {
    std::size_t contados = 0;
    TMoeda total;
    // Each kind takes 23 columns, six for the count and 17 for the value: 24 to 29 and 30 to 46,
    // then the next from 47.
    for (const int posicao : {24, 47, 70, 93}) {
        contados += ComoInteiro(Trecho(linhas_[indice], posicao, 6));
        total += TMoeda::DeCentavos(ComoInteiro(Trecho(linhas_[indice], posicao + 6, 17)));
    }
    // The total is compared only when it is not zero and the count is that of the titles read from
    // this batch.
    if (total == 0 || contados != Motor.ListadeBoletos.size() - primeiroTitulo) return;
    // One of the three amounts must add up over the whole batch. Titles of 100,00 and 200,00 match
    // a total of 300,00 even if 305,00 was paid.
    for (const auto valor : {&TTitulo::ValorDocumento, &TTitulo::ValorPago, &TTitulo::ValorRecebido}) {
        TMoeda soma;
        for (std::size_t i = primeiroTitulo; i < Motor.ListadeBoletos.size(); ++i)
            soma += Motor.ListadeBoletos[i].*valor;
        if (soma == total) return;
    }
    cnab::RecusaLinha(indice, "o total do lote não é a soma dos títulos");
}

// Fills the last title in the list, so one must have been added. The index counts from 0 and the
// message from 1.
void TRetorno::LeLinha(std::size_t indice, cnab::TColunas colunas) try {
    cnab::LeColunas(colunas, {linhas_[indice]}, Motor.ListadeBoletos.back());
} catch (const TErro& erro) {
    throw TErro("Linha " + std::to_string(indice + 1) + " do retorno: " + erro.what());
}

void TRetorno::CompartilhaInforme() {
    TCompartilhado<TInformeDoBanco>& informe = Motor.ListadeBoletos.back().Informe;
    // `insert` returns the equal entry already in the set, or the new one, so titles with equal
    // data end up with the same handle. `informe` refers to the title's own member, which this
    // replaces.
    informe = *informes_.insert(informe).first;
}

int TLeiauteBanco::PosicaoNossoNumeroRetorno() const {
    return Layout() == c240 ? 46 : 71;
}
int TLeiauteBanco::TamanhoNossoNumeroRetorno() const {
    return TamanhoMaximoNossoNum;
}
int TLeiauteBanco::PosicaoDigitoRetorno() const {
    // 0 stands for no digit column, which `DigitoDoRetorno` turns into a row that reads nothing.
    return 0;
}
int TLeiauteBanco::PosicaoCarteiraRetorno() const {
    return Layout() == c240 ? 39 : 22;
}

}  // namespace torvic::boleto
