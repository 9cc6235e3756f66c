#include "finance/cobranca/contatos.h"

#include "common/chaves/direitos.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/tabelas/homonimos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/traslado.h"
#include "db/relogio.h"
#include "platform/sql/blob.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Those that name no company are everybody's.
TSql DasEmpresas() {
    return TSql("coalesce(empresa,'')=''").Ou(DeEmpresaAtiva());
}

/// The client is still registered, maybe under another name. Only otherwise does a record's name tell whose it is,
/// since two companies may have clients of one name.
TSql TemCliente(const TSql& contato) {
    return {"(?.id_cliente>0 and exists (select 1 from cliente where cliente.id_cliente=?.id_cliente))", contato,
            contato};
}

/// A list may stand open for long, and nobody would find the record under the client's former name, who could then be
/// deleted without it.
TSql NomeAtual(const TFichaDevedor& cliente) {
    return {"coalesce((select fantasia from cliente where id_cliente=? and id_cliente>0 limit 1),?)", cliente.Id,
            cliente.Fantasia};
}

/// The client, also as other companies have registered him.
std::vector<qint64> FichasDe(const TFichaDevedor& cliente) {
    std::vector<qint64> fichas =
        LeSql({"select id_cliente from (select fantasia,? fiscal from cliente where "
               "id_cliente=?) sua join cliente using (fantasia) where id_cliente>0 and ?=fiscal",
               NumeroFiscal, cliente.Id, NumeroFiscal})
            .Inteiros();
    fichas.push_back(cliente.Id);
    return fichas;
}

TSql ContatosDaTabela(const QString& tabela, bool arquivado, const TFichaDevedor& cliente) {
    TSql doCliente{"cliente=? and not ?", cliente.Fantasia, TemCliente("o")};
    if (cliente.Id > 0) doCliente.Ou({"id_cliente in (?)", FichasDe(cliente)});
    return {
        "select o.recno registro,? arquivado,datahoracontato,coalesce(taboco.ocorrencia,o.ocorrencia) ocorrencia,"
        "contato,documento,operador,observacao,datahoraretornar retornar,datahoraconcluido concluido,"
        "if(datahoraretornar>0 and coalesce(datahoraconcluido,0)=0,datahoraretornar,'9999-12-31') prazo from ? o left "
        "join taboco on taboco.recno=o.id_ocorrencia where ?",
        int(arquivado), Identificador(tabela), doCliente.E(DasEmpresas())};
}

void ExigeDireito() {
    if (!PodeRegistrarContatos()) throw Erro("Você não tem direito a registrar contatos de cobrança !!!");
}

}  // namespace

bool PodeRegistrarContatos() {
    return TemDireito("cobrancacontato");
}

qint64 IdDaOcorrencia(const QString& ocorrencia) {
    return LeSql({"select min(recno) from taboco where ocorrencia=? and ocorrencia<>''", ocorrencia}).Valor().Inteiro();
}

qint64 IncluiContato(const TFichaDevedor& cliente, const TContatoCobranca& contato) {
    ExigeDireito();
    AtualizaAlcance();  // nobody would see it under the former name of a company, which an open desk may still have
    const QByteArray observacao = ParaBlob(ComCrLf(contato.Observacao));
    const qint64 incluidos = GravaSql(
        {"insert into ocorreu (empresa,cliente,id_cliente,ocorrencia,id_ocorrencia,operador,id_vendedor,documento,"
         "datahoracontato,contato,observacao,datahoraretornar,datahoraconcluido) "
         "select ?,?,nullif(?,0),ocorrencia,recno,?,?,?,?,?,?,?,? from taboco where recno=?",
         NomeAtualDaEmpresa(contato.Empresa), NomeAtual(cliente), cliente.Id, Variaveis.UsuarioAtivo,
         Variaveis.IdUsuario.toLongLong(), contato.Documento, DataHoraServidor(), contato.Contato, observacao,
         contato.Retornar, contato.Concluido, contato.IdOcorrencia});
    if (incluidos == 0) throw Erro("A ocorrência não está mais cadastrada.");
    return TcDb->Rede.UltimoId();
}

void RegistraConcluidos(const std::vector<TContatado>& clientes, qint64 idOcorrencia, const QString& observacao) {
    AtualizaAlcance();  // as above, since the letters may have been on show for long
    const TValor ocorrencia = LeSql({"select ocorrencia from taboco where recno=?", idOcorrencia}).Valor();
    std::vector<TSql> linhas;
    for (const auto& [cliente, empresa] : clientes) {
        linhas.push_back({"(?,?,nullif(?,0),?,?,?,?,now(),now(),?)", NomeAtualDaEmpresa(empresa), NomeAtual(*cliente),
                          cliente->Id, ocorrencia, idOcorrencia, Variaveis.UsuarioAtivo,
                          Variaveis.IdUsuario.toLongLong(), ParaBlob(observacao)});
    }
    GravaSql(
        {"insert into ocorreuhst (empresa,cliente,id_cliente,ocorrencia,id_ocorrencia,operador,id_vendedor,"
         "datahoracontato,datahoraconcluido,observacao) values ?",
         linhas});
}

bool ConcluiContato(qint64 recno) {
    ExigeDireito();
    const TDataHora agora = DataHoraServidor();

    TTransacao transacao(TcDb->Rede);
    // This also locks the row, so that two workstations cannot both copy it.
    if (!GravaSql({"update ocorreu set datahoraconcluido=if(datahoraconcluido>0,datahoraconcluido,?) where recno=?",
                   agora, recno})) {
        return false;
    }
    MoveRegistros({.Origem = "ocorreu", .Destino = "ocorreuhst", .Condicao = {"recno=?", recno}});
    transacao.Confirma();
    return true;
}

TResultado ContatosDoCliente(const TFichaDevedor& cliente) {
    // The cursor begins on the return that is due first, for Concluir: the next one, just agreed, would be lost.
    return LeSql({"? union all ? order by arquivado,prazo,datahoracontato desc,registro desc",
                  ContatosDaTabela("ocorreu", false, cliente), ContatosDaTabela("ocorreuhst", true, cliente)});
}

TResultado ClientesComContato() {
    return LeSql(
        {"select distinct coalesce(c.fantasia,o.cliente),if(c.recno is null,o.empresa,c.empresa) from (select "
         "distinct id_cliente,cliente,empresa from ocorreu where ?) o left join cliente c on "
         "c.id_cliente=o.id_cliente and o.id_cliente>0",
         DasEmpresas().E(Visiveis("ocorreu"))});
}

TResultado RetornosPendentes() {
    return LeSql(
        {"select if(?,id_cliente,0) id_cliente,cliente,datahoraretornar retornar from ocorreu where "
         "datahoraretornar>0 and coalesce(datahoraconcluido,0)=0 and ? order by retornar desc",
         TemCliente("ocorreu"), DasEmpresas()});
}

}  // namespace torvic
