#include "common/titulos/bordero.h"

#include "common/titulos/tipo.h"
#include "db/acesso/comandos.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The payment date of the row's title in that table: a zero date while it is open, and null when it is not there.
TSql PagamentoEm(const QString& tabela, const TSql& condicao) {
    return {
        "(select min(coalesce(t.datapagamento,'0000-00-00')) from ? t where t.documento=b.documento and "
        "t.empresa=b.empresa and ?)",
        Identificador(tabela), condicao};
}

}  // namespace

QString ClienteDoBordero(const QString& fantasia, const QString& nome) {
    constexpr int Largura = 90;
    const QString razao = nome.trimmed();
    return razao.isEmpty() || Iguais(razao, fantasia) ? fantasia : (fantasia + '/' + razao).left(Largura);
}

void AtualizaBordero(const TSql& condicao) {
    // A commission bears the document of its title.
    const TSql aReceber{"t.tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Receber)};
    const TResultado linhas = LeSql({"select recno,ocorrencia,datapagamento,coalesce(?,?,?,'') from bordero b where ?",
                                     PagamentoEm("recpag", aReceber), PagamentoEm("hstconta", aReceber),
                                     PagamentoEm("hstcobra", "true"), TSql("documento<>''").E(condicao)});

    std::map<TData, std::vector<qint64>> porPagamento;
    for (const TLinha& linha : linhas) {
        const QString achado = linha[3].Texto();
        const TData pagamento = TData::DeIso(achado.toStdString());
        const QString& ocorrencia = pagamento.Vazia() ? Bordero::Pendente : Bordero::Liquidado;
        if (!achado.isEmpty() && (linha[1].Texto() != ocorrencia || linha[2].Data() != pagamento))
            porPagamento[pagamento].push_back(linha[0].Inteiro());
    }
    if (porPagamento.empty()) return;
    TTransacao transacao(TcDb->Rede);
    for (const auto& [pagamento, recnos] : porPagamento) {
        GravaSql({"update bordero set ocorrencia=?,datapagamento=? where recno in (?)",
                  pagamento.Vazia() ? Bordero::Pendente : Bordero::Liquidado, pagamento, recnos});
    }
    transacao.Confirma();
}

}  // namespace torvic
