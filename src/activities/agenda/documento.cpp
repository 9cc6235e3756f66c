/*
 * Opens the record behind a visit's document number, going by the letters in it: AT leads to the
 * organizer, OR and OS to the table os, and the rest to venda.
 */
#include "activities/agenda/documento.h"

#include "common/numeracao/codigos.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/pesquisa.h"

namespace torvic {

void AbreDocumentoDaVisita(const QString& documento) {
    if (documento.isEmpty()) return;
    // The activity of a visit that was made is concluded, and soon archived.
    if (documento.contains("AT"))
        return Navegacao.AbreOrganizador({.Numero = documento, .Concluidas = Existe("concluid", "numero", documento)});

    ExigeNumeroCaixa();
    const bool orcamento = documento.contains("OR");
    const bool deServico = orcamento || documento.contains("OS");
    // The document is opened by its recno, so the number is looked up first, and a missing one is
    // reported before Valor() is read.
    const TResultado movimento =
        LeSql({"select recno from ? where numero=?", Identificador(deServico ? "os" : "venda"), documento});
    Exige(!movimento.Vazio(), ", não foi encontrado Movimento com o número [" + documento + "]");
    const QString tipo = orcamento ? "Orçamento" : deServico ? "Ordem de Serviço" : "Movimento";
    Navegacao.AbrirDocumentoVinculado({.Tipo = tipo, .Documento = movimento.Valor().Texto()});
}

}  // namespace torvic
