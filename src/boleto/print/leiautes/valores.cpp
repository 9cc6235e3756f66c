/*
 * Turns the engine, its bank and one title at a time into the texts that the slip sections draw.
 * The constructor fills the bank's and payee's part once, and `Preenche` then replaces the title's
 * part for each title. The object keeps a reference to the engine and a pointer to the title, so
 * both must outlive its use. `SacadoComDocumento`, `Detalhamento` and `LogoEmpresa` read through
 * that pointer and need `Preenche` first. The address forms all rest on `Emenda`, which leaves out
 * blank parts with their separators.
 */
#include "boleto/print/leiautes/valores.h"

#include "boleto/banks/bancos.h"
#include "boleto/validation/formatos.h"
#include "core/conversao/numeros.h"
#include "platform/texto.h"

namespace torvic::boleto {
namespace {

QStringList Textos(const TLinhas& linhas) {
    QStringList textos;
    for (const std::string& linha : linhas) textos.append(ParaQt(linha));
    return textos;
}

QString Prefixo(TPessoa pessoa) {
    return ParaQt(CodigoDe(pessoa, {{pFisica, "CPF: "}, {pJuridica, "CNPJ: "}}, "DOC.: "));
}

// The number comes separately because the payee keeps it in `NumeroRes` and the others in
// `Numero`. The values are matched by position, so their order must stay that of the fields in
// `TEnderecoImpresso`.
template <class TDono>
TEnderecoImpresso EnderecoDe(const TDono& dono, const std::string& numero) {
    return {ParaQt(dono.Logradouro), ParaQt(numero),  ParaQt(dono.Complemento), ParaQt(dono.Bairro),
            ParaQt(dono.Cidade),     ParaQt(dono.UF), ParaQt(dono.CEP)};
}

}  // namespace

QString Rotulado(const QString& rotulo, const QString& valor) {
    // Trimming serves the test only; a value that is kept retains its own spaces.
    return valor.trimmed().isEmpty() ? QString() : rotulo + valor;
}

QString Emenda(std::initializer_list<std::pair<QString, QString>> partes) {
    QString texto;
    // A separator counts only once something has been written. With a blank street, {", ",
    // "SALVADOR"} and {" / ", "BA"} give "SALVADOR / BA".
    for (const auto& [separador, parte] : partes) texto += Rotulado(texto.isEmpty() ? QString() : separador, parte);
    return texto;
}

QString TEnderecoImpresso::Rua() const {
    return Emenda({{"", Logradouro}, {" ", Numero}, {" ", Complemento}});
}

QString TEnderecoImpresso::Completo() const {
    return Emenda({{"", Rua()}, {" - ", Bairro}, {", ", Cidade}, {" / ", UF}, {" - ", CEP}});
}

QString TEnderecoImpresso::Corrido() const {
    return Emenda({{"", Rua()}, {" ", Bairro}, {" ", Cidade}, {" ", UF}, {" ", CEP}});
}

QString TEnderecoImpresso::CepECidade(const QString& antesDaUf) const {
    return Emenda({{"", Rotulado("CEP: ", CEP)}, {", ", Bairro}, {", ", Cidade}, {antesDaUf, UF}});
}

QString TEnderecoImpresso::ComCep() const {
    return Emenda({{"", Rua()}, {"  ", CepECidade()}});
}

QString TEnderecoImpresso::DoBeneficiario() const {
    return Emenda({{"", Rua()}, {"  ", Rotulado("CEP: ", CEP)}, {",  ", Bairro}, {", ", Cidade}, {" ", UF}});
}

TValoresBoleto::TValoresBoleto(const TMotorBoleto& motor, QString softwareHouse)
    : Motor(motor), SoftwareHouse(std::move(softwareHouse)) {
    const TLeiauteBanco& banco = *motor.Banco;
    // A check digit above 9 prints as X: bank 85 with digit 10 gives "085-X".
    CodigoBanco = ZerosEsquerda(banco.Numero, 3) + '-' + (banco.Digito > 9 ? "X" : QString::number(banco.Digito));
    Orientacoes = Textos(banco.OrientacoesBanco).join('\n');
    NomeBanco = ParaQt(banco.Nome);
    // At a bank with this rule a blank CIP still has a value, which is not the same as having
    // none.
    if (RegrasDoBanco(motor.Banco.TipoCobranca()).ImprimeCip) Cip = ParaQt(motor.Banco.CIP);

    const TCedente& cedente = motor.Cedente;
    NomeCedente = ParaQt(cedente.Nome);
    DocumentoCedente = Rotulado(Prefixo(cedente.TipoInscricao), ParaQt(cedente.CNPJCPF));
    LinhaCedente = NomeCedente + Rotulado(" - ", DocumentoCedente);
    Fantasia = ParaQt(cedente.FantasiaCedente);
    Telefone = ParaQt(cedente.Telefone);
    Cedente = EnderecoDe(cedente, cedente.NumeroRes);
}

void TValoresBoleto::Preenche(const TTitulo& titulo) {
    const TLeiauteBanco& banco = *Motor.Banco;
    Titulo = &titulo;
    // The digitable line is made from this same barcode, so the two cannot disagree. If this
    // throws, `Titulo` already points to the new title while the texts are still those of the one
    // before.
    const std::string barras = banco.MontaCodigoBarras(titulo);
    CodigoBarras = ParaQt(barras);
    LinhaDigitavel = ParaQt(banco.MontaLinhaDigitavel(barras));
    LocalPagamento = ParaQt(titulo.Textos->LocalPagamento);
    AgenciaCodigo = ParaQt(banco.CampoAgenciaCodigoCedente(titulo));
    NossoNumero = ParaQt(banco.CampoNossoNumeroImpresso(titulo));
    Vencimento = Texto(titulo.Vencimento);
    DataDocumento = Texto(titulo.DataDocumento);
    // A title without a processing date takes the engine's current one.
    DataProcessamento = Texto((titulo.DataProcessamento.Vazia() ? Motor.Agora : titulo.DataProcessamento).Data);
    NumeroDocumento = ParaQt(titulo.NumeroDocumento);
    Especie = ParaQt(titulo.EspecieDoc);
    Aceite = ParaQt(banco.CodigoAceiteSN(titulo));
    UsoBanco = ParaQt(titulo.Textos->UsoBanco);
    Carteira = ParaQt(banco.CampoCarteiraImpresso(titulo));
    CarteiraDoTitulo = ParaQt(titulo.Carteira);
    Moeda = ParaQt(titulo.Textos->EspecieMoeda).trimmed();
    if (Moeda.isEmpty()) Moeda = "R$";
    DefineParcela(titulo.Parcela, titulo.TotalParcelas);
    ValorSempre = Formatada(titulo.ValorDocumento);
    // Zero and negative amounts leave it empty.
    Valor = titulo.ValorDocumento > 0 ? ValorSempre : QString();

    TLinhas instrucoes;
    Motor.AdicionaMensagensPadrao(titulo, instrucoes);
    InstrucoesPadrao = Textos(instrucoes);
    Mensagem = Textos(titulo.Textos->Mensagem);
    // A slip may have set this for the previous title, and the object is reused.
    MensagemIncompleta = false;

    NomeSacado = ParaQt(titulo.Sacado->NomeSacado);
    DocumentoSacado = ParaQt(FormataCPFouCNPJ(titulo.Sacado->CNPJCPF));
    Sacado = EnderecoDe(*titulo.Sacado, titulo.Sacado->Numero);

    const TSacadoAvalista& avalista = titulo.Sacado->SacadoAvalista;
    // Clears what an earlier guarantor left. When there is a name, the address line is replaced
    // below. The early return means that anything added after it is skipped for titles without a
    // guarantor.
    NomeAvalista = LinhaAvalista = EnderecoAvalista = ParaQt(avalista.NomeAvalista);
    if (NomeAvalista.isEmpty()) return;
    LinhaAvalista += Rotulado(" - " + Prefixo(avalista.Pessoa) + ' ', ParaQt(FormataCPFouCNPJ(avalista.CNPJCPF)));
    EnderecoAvalista = EnderecoDe(avalista, avalista.Numero).Completo();
}

void TValoresBoleto::DefineParcela(int numero, int total) {
    Parcela = ZerosEsquerda(numero, 3) + " / " + ZerosEsquerda(total, 3);
}

QString TValoresBoleto::SacadoComDocumento() const {
    // Goes by the kind of person and not by the document's length; whoever is not `pJuridica` gets
    // "CPF: ".
    return NomeSacado + Rotulado(Titulo->Sacado->Pessoa == pJuridica ? "  CNPJ: " : "  CPF: ", DocumentoSacado);
}

QStringList TValoresBoleto::PagadorEmTresLinhas() const {
    // Always three entries, even where parts are blank, so each line keeps its place.
    return {NomeSacado, Sacado.Rua() + ' ' + Sacado.Bairro, Sacado.CEP + ' ' + Sacado.Cidade + ' ' + Sacado.UF};
}

QString TValoresBoleto::Detalhamento() const {
    return Textos(Titulo->Textos->Detalhamento).join('\n');
}

QImage TValoresBoleto::LogoEmpresa() const {
    const QString arquivo = ParaQt(Titulo->Textos->ArquivoLogoEmpresa);
    // A file that cannot be read is stored too, as a null image, and is not tried again. An empty
    // name is never stored, so the lookup below answers a null image for it.
    if (!arquivo.isEmpty() && !logos_.contains(arquivo)) logos_.insert(arquivo, QImage(arquivo));
    return logos_.value(arquivo);
}

}  // namespace torvic::boleto
