/*
 * Turns the text of a reference into the records it points to. `DocumentosVinculados` wraps the
 * text in a `TReferencia`, tests its prefixes in a fixed order and searches the matching table by
 * bracketed key or by document number. A `recno` of 0 means not found throughout, and such a
 * result adds nothing to the list. The tests run in two independent stages, so one reference can
 * yield documents from both.
 */
#include "activities/vinculos/referencia.h"

#include <span>

#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// `Rotulo` stays null for the codes in `Sindicato`, which share one fixed label and use the
// table's name as their type.
struct TCodigo {
    const char* Codigo;
    const char* Tabela;
    const char* Rotulo = nullptr;
};

constexpr TCodigo Modulos[] = {{"PRJ=", "projeto", "Projeto"},   {"FIN=", "recpag", "Financeiro"},
                               {"COB=", "recpag", "Financeiro"}, {"CTR=", "clicont", "Contrato Torvic"},
                               {"ATA=", "ata", "Ata"},           {"PRO=", "procedimento", "Procedimento"}};

constexpr TCodigo Sindicato[] = {{"LIC=", "sindicatolicitacao"},   {"PRC=", "sindicatoprocesso"},
                                 {"JUR=", "sindicatojuridico"},    {"SDC=", "sindicatodocumento"},
                                 {"COM=", "sindicatocomunicacao"}, {"DPS=", "sindicatodespesa"}};

class TReferencia {
public:
    // The invoice is cut off here, once, so each test and search below sees the text without it.
    TReferencia(const QString& texto, const QString& empresa) : texto_(ReferenciaSemFatura(texto)), empresa_(empresa) {}

    // Case matters here, unlike in `Codigo` and `DeVenda`: "os-" is not taken for "OS-".
    bool Tem(const char* prefixo) const { return texto_.contains(prefixo); }

    /// The first of those codes that it holds, or null.
    const TCodigo* Codigo(std::span<const TCodigo> codigos) const {
        // The order of the array decides, not the position in the text. The pointer returned leads
        // into that constant array, so it stays valid.
        const auto achado = std::ranges::find_if(
            codigos, [&](const TCodigo& codigo) { return texto_.contains(codigo.Codigo, Qt::CaseInsensitive); });
        return achado == codigos.end() ? nullptr : &*achado;
    }

    bool DeVenda() const {
        static const QStringList prefixos{"VN-", "PP-", "CP-", "DF-", "VC-", "DV-", "FR-",
                                          "TR-", "CC-", "PF-", "EI-", "PE-", "PD-", "SI-"};
        const QString texto = texto_.toUpper();
        // A prefix may also stand after four leading characters: in "001-VN-000010" the three
        // characters from position 4 are "VN-".
        return texto.startsWith("PV") || prefixos.contains(texto.left(3)) || prefixos.contains(texto.mid(4, 3));
    }

    // Each gives the row's `recno`, or 0.
    qint64 PelaChave(const char* tabela) const {
        // For "FIN=[1234]" this takes "1234]" after the bracket, cuts it at "]" and keeps 1234.
        // Without a bracket or digits the key is empty and no query is made.
        const QString chave = Digitos(texto_.section('[', 1).left(20).section(']', 0, 0));
        return chave.isEmpty() ? 0 : Procura(tabela, {"recno=?", chave.toLongLong()});
    }

    qint64 NaEmpresa(const char* tabela) const {
        return empresa_.isEmpty() ? 0 : Procura(tabela, {"empresa=? and numero=?", empresa_, texto_});
    }

    /// In a table of numbered documents.
    qint64 Documento(const char* tabela) const {
        // The given company's own document wins. Failing that, a bracket means a search by key,
        // and a plain number is looked for in every company.
        if (const qint64 recno = NaEmpresa(tabela)) return recno;
        return Tem("[") ? PelaChave(tabela) : Procura(tabela, {"numero=?", texto_});
    }

private:
    static qint64 Procura(const char* tabela, const TSql& condicao) {
        // `min` yields a row even when nothing matches, with a null that the callers rely on
        // reading as 0. When several rows share a number, the lowest `recno` is taken.
        return LeSql({"select min(recno) from ? where ?", Identificador(tabela), condicao}).Valor().Inteiro();
    }

    const QString texto_;
    const QString empresa_;
};

}  // namespace

QString ReferenciaSemFatura(const QString& referencia) {
    // "OS-000010/26-F1" becomes "OS-000010/26". Text with a bracket is only trimmed, so a "-F"
    // inside it survives.
    return (referencia.contains('[') ? referencia : referencia.section("-F", 0, 0)).trimmed();
}

std::vector<TDocumentoVinculado> DocumentosVinculados(const QString& texto, const QString& empresa) {
    const TReferencia referencia(texto, empresa);
    std::vector<TDocumentoVinculado> documentos;
    // One record found adds an entry for each label, all with the same `recno`; the label serves
    // as the type too.
    const auto achou = [&](qint64 recno, const QStringList& rotulos) {
        if (recno == 0) return;
        for (const QString& rotulo : rotulos) documentos.push_back({rotulo, rotulo, recno});
    };

    // The first match ends this chain, so the sale prefixes are tried only when no order prefix
    // and no module code was found.
    if (referencia.Tem("OP-")) {
        achou(referencia.Documento("producao"), {"Produção"});
    } else if (referencia.Tem("OR-")) {
        // Production is searched only within the given company here, while `os` also falls back to
        // the key or to any company.
        achou(referencia.NaEmpresa("producao"), {"Produção"});
        achou(referencia.Documento("os"), {"Orçamento", "Oficina"});
    } else if (const TCodigo* modulo = referencia.Codigo(Modulos)) {
        achou(referencia.PelaChave(modulo->Tabela), {modulo->Rotulo});
    } else if (referencia.DeVenda()) {
        achou(referencia.Documento("venda"), {"Movimento"});
    }

    // Runs whatever the chain above found. "OS-" is tried only when none of the `Sindicato` codes
    // is present.
    if (const TCodigo* registro = referencia.Codigo(Sindicato)) {
        if (const qint64 recno = referencia.PelaChave(registro->Tabela))
            documentos.push_back({"Sindicato", registro->Tabela, recno});
    } else if (referencia.Tem("OS-")) {
        achou(referencia.Documento("os"), {"Ordem de Serviço", "Oficina"});
    }
    return documentos;
}

}  // namespace torvic
