/*
 * Gives table rules a way into other parts of the program, and does some jobs on envelopes, users
 * and kits. `ExecutaGanchoDeTabela` turns a hook's name into a call, passing the row to the
 * routines that read it. The envelope and kit jobs open a transaction on `TcDb->Rede` and confirm
 * it only after their last write, so an exception on the way leaves the tables as they were.
 */
#include "tables/dados/rotinas.h"

#include <QRegularExpression>
#include <QSet>

#include "common/servicos/downloads.h"
#include "common/sessao/carga.h"
#include "common/sessao/supervisor.h"
#include "common/titulos/bordero.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "platform/dataset/dataset.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "tables/dialogos/estoque_cadastro.h"

namespace torvic {
namespace {

void BaixaLink(TDataset& linha) {
    const QString link = linha["link"].Texto().trimmed();
    // A link without a usable name throws here, before the settings are checked or a path is
    // prepared.
    const QString nome = NomeDoDownload(link);
    Exige(DownloadsConfigurados(), ", informe em servicos.ini o endereço do servidor de downloads !!!");
    if (!BaixaArquivo(link, PreparaCaminho("download/" + nome))) return;
    Mensagem({.Texto = " download do arquivo " + nome + " efetivado na pasta " + CaminhoPrograma("download"),
              .Titulo = "Informativo",
              .Cor = Cores::Verde});
}

/// No pump controller is driven by this edition, so the answer changes nothing.
void OferecePrecoAoBico(TDataset& linha) {
    // A blank model in the local settings means that no question is asked.
    const TSql modelo{"select ConcentradorModelo from ?", Identificador(Variaveis.NomeConfigGrl())};
    if (LeSql(modelo, TcDb->Local).Valor().Texto().trimmed().isEmpty()) return;
    Confirma(", enviar o valor R$ " + FormataNumero("#,##0.000", linha["preco"].Moeda()) + " para o bico " +
             linha["nome"].Texto() + "?");
}

}  // namespace

void ExecutaGanchoDeTabela(const QString& nome, TDataset& linha) {
    if (nome == "AtualizaBordero") return AtualizaBordero();
    if (nome == "RecarregaConfiguracoes") return RecarregaConfiguracoes();
    if (nome == "BaixaLink") return BaixaLink(linha);
    if (nome == "OferecePrecoAoBico") return OferecePrecoAoBico(linha);
    // The dialog's result is dropped: a hook returns nothing to its rule.
    if (nome == "AbreEstoque") return void(TEstoqueCadastro(linha["id_registro"].Inteiro()).Executa());
    throw Erro("O catálogo de tabelas não tem o gancho " + nome);
}

QString NomeDoDownload(const QString& link) {
    // Both kinds of slash separate, so "a/b\nota.pdf" gives "nota.pdf". The cut to 100 characters
    // comes before the test, which thus sees the name as it will be used.
    const QString nome = link.section(QRegularExpression(R"([/\\])"), -1).left(100).trimmed();
    if (!NomeSimples(nome)) throw Erro("O link [" + link + "] não indica um arquivo.");
    return nome;
}

QStringList GeraNumerosDeEnvelope(qint64 inicial, qint64 final) {
    constexpr std::size_t LinhasPorComando = 1000;
    TTransacao transacao(TcDb->Rede);
    // Locked before the numbers are read, so that none can appear between the reading and the
    // inserts.
    transacao.TravaAteOFim("envelope");
    const QStringList numeros = LeSql("select numero from envelope").Textos();
    const QSet<QString> guardados(numeros.begin(), numeros.end());
    QStringList existentes;
    std::vector<TSql> novos;
    for (qint64 n = inicial; n <= final; ++n) {
        const QString numero = QString::number(n);
        if (guardados.contains(numero)) {
            existentes << numero;
        } else {
            novos.push_back({"(?,'N')", numero});
        }
        // Outside the `else`, so the last batch goes out even when `final` itself already exists.
        // With none stored, 1 to 2500 makes inserts of 1000, 1000 and 500 rows.
        if (novos.size() == LinhasPorComando || (n == final && !novos.empty())) {
            GravaSql({"insert into envelope (numero,usado) values ?", std::exchange(novos, {})});
        }
    }
    transacao.Confirma();
    // Logged after the commit, so a failed generation leaves no entry.
    GravaLog("Númeração de Envelope", QString("Geração de Numeração de %1 até %2").arg(inicial).arg(final));
    return existentes;
}

void DefineBloqueio(const TRegistro& usuario, bool bloqueado) {
    // Only blocking is refused for oneself; lifting a block passes.
    Exige(!bloqueado || !EhOUsuario(usuario["usuario"].Texto()), ", você não pode se bloquear !!!");
    GravaSql({"update usuario set bloqueio=? where recno=?", bloqueado ? "S" : " ", usuario["recno"]});
}

qint64 ClonaKit(const TKit& origem, const TKit& destino) {
    // Must precede the delete, which would otherwise wipe the very items to be copied.
    if (Iguais(origem.Empresa, destino.Empresa) && Iguais(origem.Produto, destino.Produto)) {
        throw TErro("Não é possível clonar um produto para ele mesmo.");
    }
    TTransacao transacao(TcDb->Rede);
    GravaSql({"delete from kitprima where empresa=? and codigoproduto=?", destino.Empresa, destino.Produto});
    const qint64 itens =
        GravaSql({"insert into kitprima (empresa,codigoproduto,codigo,qtde,empresabaixa,precocusto) "
                  "select ?,?,codigo,qtde,empresabaixa,precocusto from kitprima "
                  "where empresa=? and codigoproduto=? and codigo<>'' order by recno",
                  destino.Empresa, destino.Produto, origem.Empresa, origem.Produto});
    // Thrown before the commit, so the delete above is undone and the destination keeps its former
    // items.
    if (itens == 0) throw Erro("O kit [" + origem.Produto + "] não tem mais itens: nada foi clonado.");
    transacao.Confirma();
    return itens;
}

}  // namespace torvic
