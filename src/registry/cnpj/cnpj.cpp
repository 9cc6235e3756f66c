/*
 * Turns a web service's JSON answer about a firm into texts keyed by column, and merges them into
 * a client's row. A caller looks up first, then asks for the conflicts, then copies; the last two
 * work from the same list of changes, so the question put to the user matches what is written.
 * `usados` goes from one lookup to the next and tells copied texts from typed ones.
 */
#include "registry/cnpj/cnpj.h"

#include <QJsonDocument>
#include <QJsonObject>

#include "common/servicos/servicos.h"
#include "core/conversao/documentos.h"
#include "core/conversao/textos.h"
#include "platform/system/rede/http.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "registry/base/conferencias.h"

namespace torvic {
namespace {

struct TDadoCnpj {
    const char* Coluna;
    /// The key of `[cnpj]` that names its member of the answer.
    const char* Chave;
    const char* Rotulo;
    bool DoEndereco = false;
};

// The order here is also that of the captions in a conflict question. `cgc` has no key because the
// lookup fills it from the number asked for, not from the answer.
constexpr TDadoCnpj Copiados[] = {
    {"cgc", nullptr, "CNPJ"},
    {"nome", "razaosocial", "Razão Social"},
    {"fantasia", "fantasia", "Nome Fantasia"},
    {"endereco", "logradouro", "Endereço", true},
    {"numero", "numero", "Número", true},
    {"referencia", "complemento", "Complemento", true},
    {"bairro", "bairro", "Bairro", true},
    {"cidade", "cidade", "Cidade", true},
    {"uf", "uf", "UF", true},
    {"cep", "cep", "CEP", true},
    {"fonecomercial", "telefone", "Telefone Comercial"},
    {"email", "email", "E-mail"},
};

QString Endereco(const QString& chave, const QString& cnpj) {
    return Servico("cnpj/" + chave).trimmed().replace("{cnpj}", SemPontuacao(cnpj));
}

/// One line that the database can hold. Empty for a member that is missing, or neither text nor number.
QString Membro(QJsonValue valor, const QString& chave) {
    // A dotted setting walks down nested objects: `a.b` reads member b of member a. A missing step
    // ends in an empty text.
    for (const QString& nome : Servico("cnpj/" + chave).trimmed().split('.')) valor = std::as_const(valor)[nome];
    // Going through an integer keeps all the digits: 1310100 printed as a floating number would be
    // 1.3101e+06.
    QString texto = (valor.isDouble() ? QString::number(valor.toInteger()) : valor.toString()).left(200).simplified();
    // Composing first joins a letter and its separate accent into one character; otherwise the
    // loop below could drop the accent.
    texto = texto.normalized(QString::NormalizationForm_C).removeIf([](QChar letra) { return !letra.isPrint(); });
    while (ForaDoCp1252(texto) >= 0) texto.remove(ForaDoCp1252(texto), 1);
    return texto;
}

TDadosCnpj Interpreta(const QByteArray& resposta) {
    const QJsonObject firma = QJsonDocument::fromJson(resposta).object();
    TDadosCnpj dados{{"situacao", Membro(firma, "situacao")}};
    for (const TDadoCnpj& dado : Copiados) {
        if (dado.Chave) dados[dado.Coluna] = Membro(firma, dado.Chave).toUpper();
    }
    // An answer that is not JSON parses to an empty object, so it ends here too.
    if (dados["nome"].isEmpty()) throw TErro("a resposta não traz a razão social");
    dados["fantasia"] = MaiusculaSemAspas(dados["fantasia"]);
    dados["email"] = dados["email"].toLower();
    // As a number it has lost its leading zero.
    if (TemDigitos(dados["cep"])) dados["cep"] = Digitos(dados["cep"]).rightJustified(8, '0').insert(5, '-');
    return dados;
}

struct TTroca {
    const TDadoCnpj* Dado;
    QString Texto;
    bool Preenchido;
};

std::vector<TTroca> Trocas(const TDataset& ficha, const TDadosCnpj& dados, const TDadosCnpj& usados) {
    std::vector<TTroca> trocas;
    for (const TDadoCnpj& dado : Copiados) {
        const TCampo& campo = ficha[dado.Coluna];
        // Both sides are compared as cut to the column, or a long text already stored would count
        // as a change on every lookup.
        const auto cabe = [&](const QString& texto) { return texto.left(campo.Tamanho()).trimmed(); };
        const QString texto = cabe(dados[dado.Coluna]);
        const QString atual = campo.Texto().trimmed();
        // Nobody typed it.
        const bool deOutraFirma = usados["cgc"] != dados["cgc"] && Iguais(cabe(usados[dado.Coluna]), atual);
        // Another street does not keep the old number or complement.
        const bool apaga = dado.DoEndereco && !dados["endereco"].isEmpty() &&
                           !Iguais(dados["endereco"], ficha["endereco"].Texto().trimmed());
        // An empty text normally changes nothing. But with RUA A, 10 stored and an answer of RUA B
        // without a number, the 10 is cleared, and is a conflict if it was typed.
        if ((texto.isEmpty() && !apaga && !deOutraFirma) || Iguais(texto, atual)) continue;
        if (&campo == &ficha["fantasia"] && !ficha.Incluindo()) continue;
        trocas.push_back({&dado, texto, !atual.isEmpty() && !deOutraFirma});
    }
    return trocas;
}

}  // namespace

QString ServicoDeCnpj(const QString& cnpj) {
    return Endereco("endereco", cnpj);
}

QString PaginaDeCnpj(const QString& cnpj) {
    return Endereco("pagina", cnpj);
}

TDadosCnpj ConsultaCnpj(const QString& cnpj, int limiteSegundos) {
    const QString digitos = SemPontuacao(cnpj);
    if (digitos.size() != 14 || digitos == QString(14, '0') || !ValidaCnpj(digitos)) {
        throw Erro(", CNPJ [" + cnpj + "] inválido. Verifique !!!");
    }
    try {
        const TTrabalhoLongo trabalho("Consultando o CNPJ");
        TDadosCnpj dados = Interpreta(LeDaWeb(ServicoDeCnpj(digitos), limiteSegundos, TTrabalhoLongo::Respira));
        dados["cgc"] = DocumentoFormatado(TDocumentoFiscal::Cnpj, digitos);
        return dados;
    } catch (const TErro& erro) {
        throw Erro(QString(", não foi possível consultar o CNPJ: %1 !!!").arg(erro.what()));
    }
}

QStringList CamposEmConflito(const TDataset& ficha, const TDadosCnpj& dados, const TDadosCnpj& usados) {
    QStringList rotulos;
    for (const TTroca& troca : Trocas(ficha, dados, usados)) {
        if (troca.Preenchido) rotulos << troca.Dado->Rotulo;
    }
    return rotulos;
}

void UsaDadosDoCnpj(TDataset& ficha, const TDadosCnpj& dados, TDadosCnpj& usados, bool substitui) {
    const std::vector<TTroca> trocas = Trocas(ficha, dados, usados);
    const bool outroEndereco =
        std::ranges::any_of(trocas, [](const TTroca& troca) { return troca.Preenchido && troca.Dado->DoEndereco; });
    for (const auto& [dado, texto, preenchido] : trocas) {
        // If the stored city differs and the district is empty, the district stays empty too, so
        // that no address mixes two sources.
        if (!substitui && (preenchido || (dado->DoEndereco && outroEndereco))) continue;
        ficha.Edita();
        ficha[dado->Coluna] = usados[dado->Coluna] = texto;
    }
    // From now on a lookup of this same CNPJ treats the copied texts as filled fields, and a
    // change to them is a conflict.
    usados["cgc"] = dados["cgc"];
}

}  // namespace torvic
