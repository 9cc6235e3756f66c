/*
 * Moves slips between memory and the workstation's work table, and holds the rules on which slips
 * may go together and who may register them. GravaBoletos empties and refills the table, a dataset
 * opened with SelecaoDeBoletos reads it, and LeBoletos turns its rows back into TBoleto values.
 * The insert's column list, its twelve placeholders and the names read in LeBoletos must agree, as
 * they are tied together by text alone.
 */
#include "finance/boletos/boletos.h"

#include "base/lotes.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "finance/contas/visao.h"
#include "platform/dataset/dataset.h"
#include "platform/sql/blob.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {

std::vector<TBoleto> LeBoletos(const TDataset& dados) {
    std::vector<TBoleto> boletos;
    for (const TRegistro& linha : dados) {
        boletos.push_back({.Conta = linha["clienteconta"].Texto(),
                           .IdConta = linha["id_conta"].Inteiro(),
                           .Empresa = linha["empresa"].Texto(),
                           .Cliente = linha["cliente"].Texto(),
                           .Documento = linha["documento"].Texto(),
                           .Numero = linha["numerodocumento"].Texto(),
                           .Nf = linha["nf"].Texto(),
                           .Emissao = linha["datadocumento"].Data(),
                           .Vencimento = linha["datavencimento"].Data(),
                           .Valor = linha["valorprevisto"].Moeda(),
                           .Complemento = linha["complemento"].Texto(),
                           .Instrucao = linha["instrucao"].Texto()});
    }
    // Thanks to this check, callers may use the first slip, and its account, for the whole list
    // without testing for an empty one.
    ExigeUmaSoConta(TextosDe(boletos, &TBoleto::Conta));
    return boletos;
}

TSelecao SelecaoDeBoletos() {
    // recno settles the order of slips that share a document, so each reading gives the same
    // sequence.
    return {.Tabela = TabelaDaMaquina("tempboleto"), .Ordem = "documento,recno"};
}

void GravaBoletos(std::span<const TBoleto> boletos) {
    const QString tabela = SelecaoDeBoletos().Tabela;
    // Emptied before the transaction opens, which covers the inserts alone.
    LimpaTabela(tabela);
    // Bounds the size of a single insert: 2500 slips go out as three commands, of 1000, 1000 and
    // 500 rows.
    constexpr std::size_t PorComando = 1000;
    TTransacao transacao(TcDb->Tmp);
    for (const auto lote : EmLotes(boletos, PorComando)) {
        std::vector<TSql> linhas;
        for (const TBoleto& b : lote) {
            linhas.push_back({"(?,?,?,?,?,?,?,?,?,?,?,?)", b.Conta, b.IdConta, b.Empresa, b.Cliente, b.Documento,
                              b.Numero, b.Nf, b.Emissao, b.Vencimento, b.Valor, ParaBlob(b.Complemento),
                              ParaBlob(b.Instrucao)});
        }
        GravaSql({"insert into ? (clienteconta,id_conta,empresa,cliente,documento,numerodocumento,nf,datadocumento,"
                  "datavencimento,valorprevisto,complemento,instrucao) values ?",
                  Identificador(tabela), linhas},
                 TcDb->Tmp);
    }
    // Reached only after every lot went in, so a failure halfway does not commit part of the
    // slips.
    transacao.Confirma();
}

bool PodeRegistrarBoletos() {
    return Concedido(VisaoDoTipo(TTipoTitulo::Receber).Direitos.Alterar);
}

void ExigeDireitoDeRegistrar() {
    if (!PodeRegistrarBoletos())
        throw Erro(", para numerar boletos ou gerar remessa é preciso o direito de alterar contas a receber !!!");
}

void ExigeUmaSoConta(const QStringList& contas) {
    if (contas.isEmpty()) throw Erro(" não foram encontrados registros para gerar boleto !!!");
    // Comparing each name with the first is enough to find a second account. Spaces at the ends do
    // not count: "A", "A " and "B" pass the second item and throw on the third, naming A and B.
    for (const QString& conta : contas) {
        if (Iguais(conta.trimmed(), contas.first().trimmed())) continue;
        throw Erro(" existem contas diferentes para geração de boleto !!!\n\nHá títulos da conta [" + contas.first() +
                   "] e da conta [" + conta + "].");
    }
}

}  // namespace torvic
