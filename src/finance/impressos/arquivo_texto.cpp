/*
 * Exports the listed titles as lines of values ended by ";", into a file whose name depends on the
 * view. CamposExportados settles the columns once, and GeraArquivoTexto then reads them for the
 * positions that the listing selects.
 */
#include "finance/impressos/arquivo_texto.h"

#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

// A type without a case of its own goes to pagar.txt.
QString ArquivoTexto(TTipoTitulo tipo) {
    switch (tipo) {
        case TTipoTitulo::Receber: return "receber.txt";
        case TTipoTitulo::Pago: return "pagas.txt";
        case TTipoTitulo::Recebido: return "recebido.txt";
        case TTipoTitulo::ComissaoPaga: return "comissaopaga.txt";
        case TTipoTitulo::Perdido: return "perdido.txt";
        default: return "pagar.txt";
    }
}

/// The fixed columns, null where the table lacks one, and then its others.
std::vector<const TCampo*> CamposExportados(const TDataset& titulos) {
    const QString fixos =
        "recno empresa tipo custoprincipal custosecundario formapagamento documento datadocumento cliente "
        "datavencimento valorprevisto datapagamento valorreal clienteconta numerodocumento tipolancamento conciliado "
        "anexado datahoraatualizado operador valororiginal datacompetencia documentoauxiliar";
    std::vector<const TCampo*> campos;
    // A missing field keeps its place as a null, so that the columns after it do not move.
    for (const QString& nome : fixos.split(' ')) campos.push_back(titulos.AchaCampo(nome));
    for (const TCampo* campo : titulos.Campos()) {
        const bool blob = campo->Tipo() == TTipoValor::Blob || campo->Tipo() == TTipoValor::Memo;
        // Long texts, binary data and calculated fields stay out of the added columns.
        if (!blob && !campo->EhCalculado() && !fixos.contains(campo->Nome(), Qt::CaseInsensitive))
            campos.push_back(campo);
    }
    return campos;
}

}  // namespace

QString GeraArquivoTexto(const TTitulosAListar& titulos) {
    TTrabalhoLongo trabalho("Gerando o arquivo");
    const std::vector<const TCampo*> campos = CamposExportados(titulos.RecPag);
    QStringList linhas;
    for (const int posicao : titulos.Posicoes()) {
        // Progress is measured by the row's place in the whole table, so it may jump where rows
        // are not listed.
        trabalho.Avanca(posicao, titulos.RecPag.Total());
        const TRegistro titulo = titulos.RecPag.Registro(posicao);
        // A null field adds an empty value, and the last value has its ";" too, so all the lines
        // have the same number of separators.
        QString linha;
        // One typed in a document would push all that follows into the next column.
        for (const TCampo* campo : campos)
            linha += (campo ? titulo[*campo].Texto() : QString()).replace(';', ',') + ';';
        linhas << linha;
    }
    const QString nome = ArquivoTexto(titulos.Tipo);
    // The file is written under "txt/", but the caller gets the bare name.
    GravaLinhas(PreparaCaminho("txt/" + nome), linhas);
    return nome;
}

}  // namespace torvic
