/*
 * Knows in which columns the names and nicknames of the staff are copied, so that a change can
 * reach them. The lists are plain descriptions; `PropagaApelido` hands the one for nicknames to
 * `PropagaRenome` and then treats the followers' lists. A column missing from a list would keep
 * the old value.
 */
#include "common/pessoal/referencias.h"

#include "db/acesso/comandos.h"
#include "db/schema/renomes.h"

namespace torvic {

// Each call names one column and the tables that have it, separated by spaces. A table may return
// under another column, as `andamat` does for `atendente` and `atendenteorigem`.
std::vector<TReferencia> ReferenciasAoApelido() {
    return EmTabelas("apelido", "visiemp") + EmTabelas("usuario", "usuario ponto correio email") +
           EmTabelas("operador", "recpag hstconta ocorreu ocorreuhst venda movihst maquinarede") +
           EmTabelas("atendente", "atendcli concluid andamat andamhs atendclianexo concluidanexo") +
           EmTabelas("atendenteorigem", "andamat andamhs") + EmTabelas("responsavel", "atendcli concluid icatividade") +
           EmTabelas("inclusaoquem", "icatividade") + EmTabelas("ostrelaresponsavelpadrao", "configquilar") +
           EmTabelas("usuarioorigem", "conversa conversahst lembrete lembretehst") +
           EmTabelas("usuariodestino", "conversa conversahst lembrete lembretehst");
}

// `nome` serves only to find the titles; the other entries hold for anybody. The pieces of the
// long text join into one, so each must end with a space before the next table.
std::vector<TReferencia> ReferenciasAoVendedor(const QString& nome) {
    return TitulosDe(nome, "vendedor", TFamiliaTitulo::Comissao) +
           EmTabelas(
               "vendedor",
               "cliente clipot clistdby clicont revenda agenda caixa caixahst venda vendadet movihst dethst transito "
               "ittrans "
               "os oshst osdet osdethst producao prodhst produtos prodthst matprima matphst posvenda posvendahst") +
           EmTabelas("nome", "vendedorcom") +
           std::vector<TReferencia>{{.Tabela = "mesas",
                                     .Coluna = "garcom",
                                     .Aviso = "Alterando Garçom em Mesas do Turnela. Aguarde um Instante !!!"},
                                    {"mesas", "garcompadrao"}};
}

// Kept out of `ReferenciasAoVendedor`, so a caller that wants the settings too must ask for both.
std::vector<TReferencia> PadroesComVendedor() {
    return {{.Tabela = "configferrolimbado", .Coluna = "vendavendedor", .Empresa = ""},
            {.Tabela = "configferrolimbado", .Coluna = "compravendedor", .Empresa = ""}};
}

void PropagaApelido(const QString& antigo, const QString& novo) {
    PropagaRenome(TcDb->Rede, ReferenciasAoApelido(), {antigo, novo});
    // A separate step, because `acompanhamento` holds several nicknames in one field.
    RenomeiaSeguidor(antigo, novo);
}

void RenomeiaSeguidor(const QString& antigo, const QString& novo) {
    RenomeiaNasListas("icatividade", "acompanhamento", antigo, novo);
}

// `ficha` must have been read with both `id_pessoa` and `apelido`.
void AnotaFuncionarioExcluido(const TLinha& ficha) {
    AnotaRenome(FuncionarioExcluido, ficha["id_pessoa"].Texto(), ficha["apelido"]);
}

}  // namespace torvic
