#include "finance/boletos/retorno/contas_anteriores.h"

#include "boleto/texto.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// A title without a document goes to the bank under its slip's number, which another account's slip may have too: the
/// value tells them apart.
bool TemONumeroPorDocumento(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& emissao) {
    return ocorrencia.Documento == ocorrencia.Numero && IguaisEmCentavos(emissao.Valor, ocorrencia.Valor);
}

}  // namespace

TContasAnteriores::TContasAnteriores(const TContaBancaria& conta, const TContasDoBanco& doBanco,
                                     const std::unordered_map<qint64, TTitulo>& titulos, TFatosDoRetorno& fatos)
    : doBanco_(doBanco), titulos_(titulos), fatos_(fatos), numeroPorDocumento_(conta.Regras().NumeroPorDocumento) {
    for (const TLinha& outra : LeSql({"select recno,cpfcnpj,? and clienteconta<>? from conta where recno not in (?)",
                                      ContasComBoletos(), conta.Nome(), doBanco.Recnos})) {
        if (!boleto::MesmoDocumento(outra[1].Texto().toStdString(), conta.Texto("cpfcnpj").toStdString())) continue;
        contas_.push_back(outra[0].Inteiro());
        if (outra[2].Inteiro() != 0) leRetornos_ << contas_.back();
    }
}

std::vector<TFatoDeTitulo> TContasAnteriores::Fatos(const QStringList& numeros,
                                                    const std::vector<TOcorrenciaDeRetorno>& ocorrencias) {
    std::vector<qint64> contas = contas_;
    for (const qint64 excluida : LeSql({"select distinct id_conta from fatotitulo where numero in (?) and id_conta not "
                                        "in (select recno from conta)",
                                        numeros})
                                     .Inteiros())
        contas.push_back(excluida);
    std::vector<TFatoDeTitulo> fatos = FatosDosBoletos(numeros, contas, FatosDeUmBoleto);
    if (fatos.empty()) return {};

    std::vector<qint64> titulos;
    for (const TFatoDeTitulo& fato : fatos) titulos.push_back(fato.Titulo);
    for (const char* tabela : {"hstcobra", "hstconta", "recpag"}) {
        for (const TLinha& titulo :
             LeSql({"select id_titulo,documento,clienteconta,empresa from ? where id_titulo in (?)",
                    Identificador(tabela), titulos}))
            deOutras_.insert(titulo[0].Inteiro(),
                             {titulo[1].Texto(), doBanco_.Tem(titulo[2].Texto(), titulo[3].Texto())});
    }
    QMultiHash<QString, const TOcorrenciaDeRetorno*> porNumero;
    for (const TOcorrenciaDeRetorno& ocorrencia : ocorrencias) porNumero.insert(ocorrencia.Numero, &ocorrencia);
    QSet<std::pair<QString, qint64>> reconhecidos;
    for (const TFatoDeTitulo& fato : fatos) {
        const auto entradas = porNumero.values(fato.Numero);
        if (std::ranges::any_of(entradas, [&](const TOcorrenciaDeRetorno* o) {
                return FalaDoBoleto(*o, fato) || DeveSerDoExcluido(*o, fato);
            }))
            reconhecidos << std::pair(fato.Numero, fato.Conta);
    }
    std::erase_if(fatos, [&](const TFatoDeTitulo& f) { return !reconhecidos.contains({f.Numero, f.Conta}); });
    return fatos;
}

/// Whether the entry has the document of the slip's title, as it is or as it was when the slip went out.
bool TContasAnteriores::NomeiaTitulo(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& emissao) const {
    const auto achado = titulos_.find(emissao.Titulo);
    const bool daqui = achado != titulos_.end();
    const QString documento = daqui ? achado->second.Documento : deOutras_.value(emissao.Titulo).Documento;
    if (ocorrencia.NomeiaDocumento(emissao.Documento) || ocorrencia.NomeiaDocumento(documento)) return true;
    const bool semDocumento = emissao.Documento.isEmpty() && documento.trimmed().isEmpty();
    return semDocumento && (daqui || deOutras_.contains(emissao.Titulo)) && TemONumeroPorDocumento(ocorrencia, emissao);
}

/// Whether the entry has the document and the value of the title that was given that slip, or is the payment that a
/// return of this account brought it.
bool TContasAnteriores::FalaDoBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& fato) const {
    // That account gets its own money, when the file is read for it.
    if (ocorrencia.DeOutraConta && leRetornos_.contains(fato.Conta)) return false;
    const bool veio = deOutras_.value(fato.Titulo).Veio;
    if (fato.Fato == TFato::Emissao) {
        // Sicredi gives the number back in the document's place. That the title was moved here tells enough.
        const bool semDocumento = numeroPorDocumento_ && veio && ocorrencia.Documento == ocorrencia.Numero;
        return IguaisEmCentavos(fato.Valor, ocorrencia.Valor) && (semDocumento || NomeiaTitulo(ocorrencia, fato));
    }
    // This very payment was read before. The title's document may have been corrected since.
    return (fato.Fato == TFato::Pagamento || fato.Fato == TFato::Devolvido) && veio &&
           !ocorrencia.Documento.isEmpty() && ocorrencia.EhPagamentoDe(fato.Data, fato.Valor);
}

/// Whether the entry, which has a document that none of this account's slips of that number was issued for, must be
/// another account's slip of that value. Its title was deleted by a version that did not keep slips' documents.
bool TContasAnteriores::DeveSerDoExcluido(const TOcorrenciaDeRetorno& ocorrencia, const TFatoDeTitulo& emissao) const {
    // Sicredi gives the number back in the document's place.
    if (emissao.Fato != TFato::Emissao || !emissao.Documento.isEmpty() || deOutras_.contains(emissao.Titulo) ||
        !ocorrencia.OutroDono.isEmpty() || ocorrencia.Documento.isEmpty() ||
        ocorrencia.Documento == ocorrencia.Numero || !IguaisEmCentavos(emissao.Valor, ocorrencia.Valor)) {
        return false;
    }
    const std::vector<TFatoDeTitulo*> proprios = fatos_.De(ocorrencia, TFato::Emissao);
    return !proprios.empty() && std::ranges::none_of(proprios, [&](const TFatoDeTitulo* f) {
        return f->Conta == emissao.Conta || f->Documento.isEmpty() || NomeiaTitulo(ocorrencia, *f);
    });
}

const TFatoDeTitulo* TContasAnteriores::Boleto(const TOcorrenciaDeRetorno& ocorrencia) const {
    const std::vector<TFatoDeTitulo>& fatos = fatos_.DoNumero(ocorrencia.Numero);
    const std::vector<TFatoDeTitulo*> proprios = fatos_.De(ocorrencia, TFato::Emissao);
    // The document of the other account's title may be a number too.
    const bool numeroEhDocumento = !numeroPorDocumento_ && std::ranges::any_of(fatos, [&](const TFatoDeTitulo& f) {
        return ocorrencia.NomeiaDocumento(f.Documento) && FalaDoBoleto(ocorrencia, f);
    });
    if (std::ranges::any_of(proprios, [&](const TFatoDeTitulo* f) {
            return NomeiaTitulo(ocorrencia, *f) || (!numeroEhDocumento && TemONumeroPorDocumento(ocorrencia, *f));
        })) {
        return nullptr;
    }
    auto fato = std::ranges::find_if(fatos, [&](const TFatoDeTitulo& f) { return FalaDoBoleto(ocorrencia, f); });
    if (fato == fatos.end())
        fato = std::ranges::find_if(fatos, [&](const TFatoDeTitulo& f) { return DeveSerDoExcluido(ocorrencia, f); });
    return fato == fatos.end() ? nullptr : &*fato;
}

}  // namespace torvic
