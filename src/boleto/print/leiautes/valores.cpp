#include "boleto/print/leiautes/valores.h"

#include "boleto/validation/formatos.h"
#include "core/conversao/numeros.h"
#include "platform/texto.h"

namespace torvic::boleto {
namespace {

QString Unidas(const TLinhas& linhas) {
    QStringList textos;
    for (const std::string& linha : linhas) textos.append(ParaQt(linha));
    return textos.join('\n');
}

QString Prefixo(TPessoa pessoa) {
    return ParaQt(CodigoDe(pessoa, {{pFisica, "CPF: "}, {pJuridica, "CNPJ: "}}, "DOC.: "));
}

template <class TDono>
TEnderecoImpresso EnderecoDe(const TDono& dono, const std::string& numero) {
    return {ParaQt(dono.Logradouro), ParaQt(numero),  ParaQt(dono.Complemento), ParaQt(dono.Bairro),
            ParaQt(dono.Cidade),     ParaQt(dono.UF), ParaQt(dono.CEP)};
}

}  // namespace

QString TEnderecoImpresso::Rua() const {
    return Logradouro + ' ' + Numero + (Complemento.isEmpty() ? QString() : ' ' + Complemento);
}

QString TEnderecoImpresso::Completo() const {
    return Rua() + " - " + Bairro + ", " + Cidade + " / " + UF + " - " + CEP;
}

QString TEnderecoImpresso::Corrido() const {
    return Rua() + ' ' + Bairro + ' ' + Cidade + ' ' + UF + ' ' + CEP;
}

QString TEnderecoImpresso::CepECidade(const QString& antesDaUf) const {
    return "CEP: " + CEP + ", " + Bairro + ", " + Cidade + antesDaUf + UF;
}

QString TEnderecoImpresso::ComCep() const {
    return Rua() + "  " + CepECidade();
}

TValoresBoleto::TValoresBoleto(const TMotorBoleto& motor, QString softwareHouse)
    : Motor(motor), SoftwareHouse(std::move(softwareHouse)) {
    const TLeiauteBanco& banco = *motor.Banco;
    CodigoBanco = ZerosEsquerda(banco.Numero, 3) + '-' + (banco.Digito > 9 ? "X" : QString::number(banco.Digito));
    Orientacoes = Unidas(banco.OrientacoesBanco);
    if (motor.Banco.TipoCobranca() == cobBradesco) Cip = ParaQt(motor.Banco.CIP);

    const TCedente& cedente = motor.Cedente;
    NomeCedente = ParaQt(cedente.Nome);
    DocumentoCedente = Prefixo(cedente.TipoInscricao) + ParaQt(cedente.CNPJCPF);
    LinhaCedente = NomeCedente + " - " + DocumentoCedente;
    Fantasia = ParaQt(cedente.FantasiaCedente);
    Telefone = ParaQt(cedente.Telefone);
    Cedente = EnderecoDe(cedente, cedente.NumeroRes);
}

void TValoresBoleto::Preenche(const TTitulo& titulo) {
    const TLeiauteBanco& banco = *Motor.Banco;
    Titulo = &titulo;
    const std::string barras = banco.MontaCodigoBarras(titulo);
    CodigoBarras = ParaQt(barras);
    LinhaDigitavel = ParaQt(banco.MontaLinhaDigitavel(barras));
    LocalPagamento = ParaQt(titulo.LocalPagamento);
    AgenciaCodigo = ParaQt(banco.CampoAgenciaCodigoCedente(titulo));
    NossoNumero = ParaQt(banco.CampoNossoNumeroImpresso(titulo));
    Vencimento = Texto(titulo.Vencimento);
    DataDocumento = Texto(titulo.DataDocumento);
    DataProcessamento = Texto((titulo.DataProcessamento.Vazia() ? Motor.Agora : titulo.DataProcessamento).Data);
    NumeroDocumento = ParaQt(titulo.NumeroDocumento);
    Especie = ParaQt(titulo.EspecieDoc);
    Aceite = ParaQt(banco.CodigoAceiteSN(titulo));
    UsoBanco = ParaQt(titulo.UsoBanco);
    Carteira = ParaQt(banco.CampoCarteiraImpresso(titulo));
    CarteiraDoTitulo = ParaQt(titulo.Carteira);
    Moeda = ParaQt(titulo.EspecieMoeda).trimmed();
    if (Moeda.isEmpty()) Moeda = "R$";
    Parcela = ZerosEsquerda(titulo.Parcela, 3) + " / " + ZerosEsquerda(titulo.TotalParcelas, 3);
    ValorSempre = Formatada(titulo.ValorDocumento);
    Valor = titulo.ValorDocumento > 0 ? ValorSempre : QString();

    TLinhas instrucoes = titulo.Mensagem;
    Motor.AdicionaMensagensPadrao(titulo, instrucoes);
    Instrucoes = Unidas(instrucoes);

    NomeSacado = ParaQt(titulo.Sacado.NomeSacado);
    DocumentoSacado = ParaQt(FormataCPFouCNPJ(titulo.Sacado.CNPJCPF));
    Sacado = EnderecoDe(titulo.Sacado, titulo.Sacado.Numero);

    const TSacadoAvalista& avalista = titulo.Sacado.SacadoAvalista;
    NomeAvalista = LinhaAvalista = EnderecoAvalista = ParaQt(avalista.NomeAvalista);
    if (NomeAvalista.isEmpty()) return;
    LinhaAvalista += " - " + Prefixo(avalista.Pessoa) + ' ' + ParaQt(FormataCPFouCNPJ(avalista.CNPJCPF));
    EnderecoAvalista = EnderecoDe(avalista, avalista.Numero).Completo();
}

QString TValoresBoleto::SacadoComDocumento() const {
    return NomeSacado + "  " + (Titulo->Sacado.Pessoa == pJuridica ? "CNPJ: " : "CPF: ") + DocumentoSacado;
}

QStringList TValoresBoleto::PagadorEmTresLinhas() const {
    return {NomeSacado, Sacado.Rua() + ' ' + Sacado.Bairro, Sacado.CEP + ' ' + Sacado.Cidade + ' ' + Sacado.UF};
}

QString TValoresBoleto::Detalhamento() const {
    return Unidas(Titulo->Detalhamento);
}

QImage TValoresBoleto::LogoEmpresa() const {
    const QString arquivo = ParaQt(Titulo->ArquivoLogoEmpresa);
    if (!arquivo.isEmpty() && !logos_.contains(arquivo)) logos_.insert(arquivo, QImage(arquivo));
    return logos_.value(arquivo);
}

}  // namespace torvic::boleto
