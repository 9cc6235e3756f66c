// TMotorBoleto: remittance and return files.

#include <filesystem>
#include <fstream>
#include <sstream>

#include "boleto/cnab/numeracao.h"
#include "boleto/cnab/remessa.h"
#include "boleto/cnab/retorno.h"

namespace torvic::boleto {
namespace {

namespace fs = std::filesystem;

std::string_view NomeDoLayout(TLayoutRemessa layout) {
    return layout == c400 ? "CNAB400" : "CNAB240";
}

// The bank's rule looks at which files exist, so asking again after the file was written can give
// another name. Callers therefore ask once and keep the result.
std::string CaminhoDaRemessa(const TMotorBoleto& motor) {
    if (motor.NomeArqRemessa.empty()) return motor.Banco->NomeArquivoRemessa();
    return motor.DirArqRemessa + "/" + motor.NomeArqRemessa;
}

void GravaInteiro(const std::string& caminho, std::string_view bytes) {
    // Written beside the target and renamed at the end, so that `caminho` holds either its former
    // content or the complete new one, never a part.
    const std::string provisorio = caminho + ".tmp";
    std::ofstream arquivo(provisorio, std::ios::binary);
    arquivo << bytes;
    // Closed before the test because the last buffered bytes are written only here: a full disk
    // may show in the stream's state no earlier than this.
    arquivo.close();
    std::error_code erro;
    if (arquivo) fs::rename(provisorio, caminho, erro);
    if (arquivo && !erro) return;
    // The overload with an error code does not throw, so a failed removal cannot take the place of
    // the message below.
    fs::remove(provisorio, erro);
    throw TErro("Não foi possível gravar o arquivo:\r\n" + caminho);
}

std::string TudoDe(std::istream& entrada) {
    std::ostringstream bytes;
    // An empty source sets the fail bit of `bytes`, which does no harm: the result is then an
    // empty string, and `LerRetorno` reports it as an empty file.
    bytes << entrada.rdbuf();
    return std::move(bytes).str();
}

/// Without the empty lines and the end-of-file mark that some banks put after the trailer.
std::vector<std::string_view> LinhasDe(std::string_view bytes) {
    // The views point into `bytes`, so that buffer must outlive this list and whatever is built
    // from it.
    std::vector<std::string_view> linhas;
    linhas.reserve(bytes.size() / 240);
    // When nothing but these characters is left, the search gives `npos`, and adding 1 wraps it to
    // 0: the result is empty, as it should be.
    bytes = bytes.substr(0, bytes.find_last_not_of("\r\n\x1A") + 1);
    while (!bytes.empty()) {
        std::string_view linha = bytes.substr(0, bytes.find('\n'));
        // Removes the line and its line feed. The minimum covers a last line without one: for "AB"
        // it removes 2 characters and not 3, which would run past the end.
        bytes.remove_prefix(std::min(bytes.size(), linha.size() + 1));
        if (linha.ends_with('\r')) linha.remove_suffix(1);
        linhas.push_back(linha);
    }
    while (!linhas.empty() && Aparado(linhas.back()).empty()) linhas.pop_back();
    return linhas;
}

// The width of the header alone picks the layout, so a header of 239 characters is refused. The
// header must then declare itself a return, since a remittance has the same width.
TLayoutRemessa LayoutDoRetorno(std::string_view header, std::string_view nome) {
    if (header.size() != 240 && header.size() != 400) {
        throw TErro(Junta(nome, "\r\nNão é um arquivo de  Retorno de cobrança CNAB240 ou CNAB400"));
    }
    const TLayoutRemessa layout = header.size() == 240 ? c240 : c400;
    if (layout == c240 ? Trecho(header, 143, 1) != "2" : !header.starts_with("02RETORNO")) {
        throw TErro(Junta(nome, "\r\nNão é um arquivo de Retorno de cobrança com layout ", NomeDoLayout(layout)));
    }
    return layout;
}

/// A byte lost or added moves every amount after it. Some banks trim the blanks that end a CNAB 240 record, so there
/// a short line is damaged only if it still ends in one.
void ConfereLarguras(const std::vector<std::string_view>& linhas, TLayoutRemessa layout) {
    const std::size_t largura = layout == c400 ? 400 : 240;
    // Starts after the header, which `LayoutDoRetorno` has measured, and stops before the trailer.
    // `LinhasDe` keeps blank lines between records, so `i + 1` in the message is the line's number
    // in the file.
    for (std::size_t i = 1; i + 1 < linhas.size(); ++i) {
        const std::string_view linha = linhas[i];
        const bool aparada = layout == c240 && linha.size() < largura && !linha.ends_with(' ');
        if (linha.size() == largura || aparada || Aparado(linha).empty()) continue;
        throw TErro(Junta("Linha ", std::to_string(i + 1), " do retorno: tem ", std::to_string(linha.size()),
                          " posições em vez de ", std::to_string(largura), "; o arquivo está danificado"));
    }
}

// Bank numbers are compared as three digits, so bank 1 matches "001". The number of the
// correspondent bank is accepted too. Any other code is refused, or changes the engine's bank when
// `LeCedenteRetorno` is set.
void ConfereBanco(TMotorBoleto& motor, std::string_view codigo) {
    if (codigo == ZerosAEsquerda(motor.Banco->Numero, 3)) return;
    if (codigo == ZerosAEsquerda(motor.Banco->NumeroCorrespondente, 3)) return;
    if (!motor.LeCedenteRetorno) throw TErro("Arquivo de retorno de banco diferente do Cedente");
    motor.Banco.SetTipoCobranca(TipoCobrancaDoNumero(static_cast<int>(ComoInteiro(codigo))));
}

}  // namespace

// The name is "cb", day and month, and a counter of two digits: the first file of 9 March is
// cb090301.rem. The first gap is taken, so with 01 and 03 present the result is 02. Nothing is
// created here, so the name stays free until the caller writes the file.
std::string TLeiauteBanco::NomeArquivoRemessa() const {
    const std::string raiz = motor_.DirArqRemessa + "/cb" + FormataData(motor_.Agora.Data, ddmmaa).substr(0, 4);
    for (int contador = 1; contador <= 99; ++contador) {
        std::string caminho = raiz + ZerosAEsquerda(contador, 2) + ".rem";
        // An error while looking counts as "does not exist"; the write that follows then reports
        // the problem.
        if (std::error_code erro; !fs::exists(caminho, erro)) return caminho;
    }
    throw TErro("Número máximo de 99 arquivos de remessa alcançado");
}

std::string TMotorBoleto::TextoRemessa(int numeroArquivo) const {
    if (ListadeBoletos.empty()) throw TErro("Lista de Boletos está vazia");
    VerificaCedente();
    if (!Banco->EscreveLayout(LayoutRemessa)) {
        throw TErro(Junta("Remessa ", NomeDoLayout(LayoutRemessa), " não disponível para o banco ", Banco->Nome));
    }
    return TRemessa::Monta(*this, numeroArquivo);
}

std::string TMotorBoleto::MontaRemessa(int numeroArquivo, std::ostream& saida) const {
    const std::string bytes = TextoRemessa(numeroArquivo);
    std::string caminho = CaminhoDaRemessa(*this);
    if (!(saida << bytes)) throw TErro("Não foi possível gravar o arquivo:\r\n" + caminho);
    return caminho;
}

std::string TMotorBoleto::GravaArquivoRemessa(int numeroArquivo) const {
    // Built before the disk is touched, so that a refused remittance leaves neither a folder nor a
    // file behind.
    const std::string bytes = TextoRemessa(numeroArquivo);
    std::error_code erro;
    fs::create_directories(DirArqRemessa, erro);
    // The result of the creation is not tested by itself: what matters is that the folder is there
    // now. An empty `DirArqRemessa` fails here as well.
    if (!fs::is_directory(DirArqRemessa, erro)) throw TErro("Diretório inválido:\r\n" + DirArqRemessa);
    std::string caminho = CaminhoDaRemessa(*this);
    GravaInteiro(caminho, bytes);
    return caminho;
}

void TMotorBoleto::LerArquivoRetorno(std::istream* entrada) {
    ListadeBoletos.clear();
    if (entrada) {
        // A stream that was read to its end may still carry the fail bit, and `seekg` would then
        // do nothing.
        entrada->clear();
        entrada->seekg(0);
        // The temporary string lives until `LerRetorno` returns, which the views into it depend
        // on.
        return LerRetorno(TudoDe(*entrada));
    }
    if (NomeArqRetorno.empty()) throw TErro("NomeArqRetorno deve ser informado.");
    std::error_code erro;
    // The name is tried as it stands first, and only then inside `DirArqRetorno`.
    const std::string caminho = fs::is_regular_file(NomeArqRetorno, erro)
                                    ? NomeArqRetorno
                                    : (fs::path(DirArqRetorno) / NomeArqRetorno).string();
    if (!fs::is_regular_file(caminho, erro)) throw TErro("Arquivo não encontrado:\r\n" + caminho);
    std::ifstream arquivo(caminho, std::ios::binary);
    if (!arquivo) throw TErro("Não foi possível ler o arquivo:\r\n" + caminho);
    LerRetorno(TudoDe(arquivo), caminho);
}

void TMotorBoleto::LerRetorno(std::string_view bytes, std::string_view nome) try {
    ListadeBoletos.clear();
    std::vector<std::string_view> linhas = LinhasDe(bytes);
    if (linhas.empty()) {
        throw TErro(Junta("O Arquivo de Retorno:\r\n", nome, "\r\nestá vazio.\r\n Não há dados para processar"));
    }
    LayoutRemessa = LayoutDoRetorno(linhas.front(), nome);
    const bool cnab400 = LayoutRemessa == c400;
    // Must come before the question about the layout below, because it may change `Banco`, and the
    // answer has to be that of the bank in the file.
    ConfereBanco(*this, Trecho(linhas.front(), cnab400 ? 77 : 1, 3));
    if (!Banco->LeLayout(LayoutRemessa)) {
        throw TErro(Junta("Retorno ", NomeDoLayout(LayoutRemessa), " não disponível para o banco ", Banco->Nome));
    }
    // A file that was cut would lose its last payments without a sign.
    if (linhas.size() < 2 || Trecho(linhas.back(), cnab400 ? 1 : 8, 1) != "9") {
        throw TErro(Junta(nome, "\r\nArquivo de retorno incompleto: falta o registro final (trailer)"));
    }
    // Runs once the trailer is known to be there, since the check leaves out the last line on the
    // assumption that it is the trailer.
    ConfereLarguras(linhas, LayoutRemessa);
    LinhasNumeradas = cnab::ConfereNumeracao(linhas, LayoutRemessa);
    TRetorno retorno(*this, std::move(linhas));
    cnab400 ? Banco->LerRetornoCnab400(retorno) : Banco->LerRetornoCnab240(retorno);
} catch (...) {
    // Only the list is undone. `LayoutRemessa`, and a bank taken from the file, keep their new
    // values after a failure.
    ListadeBoletos.clear();
    throw;
}

}  // namespace torvic::boleto
