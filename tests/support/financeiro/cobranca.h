#pragma once

#include <gmock/gmock.h>

#include <QDir>

#include "db/acesso/datasets.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/boletos/retorno/retorno.h"
#include "finance/boletos/saidas.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/retorno_bancario.h"
#include "support/financeiro/titulos_gravados.h"

namespace torvic {

/// "COBRANCA" is the Bradesco account of `ContaDeTeste`, in CNAB 400, with last number 100 and last lot 7.
inline void CriaContaDeCobranca() {
    TcDb->Rede.Executa(
        "insert into conta (ativa,clienteconta,empresa,nomebanco,agencia,numeroconta,carteira,codigocedente,"
        "nomecedente,cpfcnpj,tipoinscricao,layoutcnab,nossonumero,numerolote) values ('S','COBRANCA','MATRIZ',"
        "'BRADESCO','1234-5','12345-6','9','4567','Torvic Comércio Ltda','11.222.333/0001-81','J','400','100',7)");
    // Where `PedidoCompleto` posts fees and interest.
    TcDb->Rede.Executa("insert into ccustop (descricao,tipox) values ('BANCOS','A'),('RECEITAS','A')");
    TcDb->Rede.Executa("insert into ccustos (descricao,tipox) values ('TARIFAS','A'),('JUROS','A')");
}

/// What the slip form would show.
inline std::vector<TBoleto> BoletosGravados() {
    TDataset dados;
    LeSql(dados, SelecaoDeBoletos(), TcDb->Tmp);
    return LeBoletos(dados);
}

/// Writes a return into the program folder and gives its path.
inline QString ArquivoDeRetorno(const std::string& bytes) {
    const QString caminho = PreparaCaminho("banco/cb.ret");
    GravaArquivo(caminho, QByteArray::fromStdString(bytes));
    return caminho;
}

/// A request with all four posting fields filled.
inline TPedidoDeRetorno PedidoCompleto(const std::string& bytes, const QString& conta = "COBRANCA") {
    return {.Arquivo = ArquivoDeRetorno(bytes),
            .Conta = conta,
            .Tarifa = {"TARIFAS", "BANCOS"},
            .Juros = {"JUROS", "RECEITAS"}};
}

/// The accounts, with that account, a client that slips can name and no remittance written yet.
class TTesteDeCobranca : public TTesteDeContas {
protected:
    explicit TTesteDeCobranca(TEmpresas empresas = TEmpresas::ComFilial) : TTesteDeContas(empresas) {
        CriaContaDeCobranca();
        Sql("update cliente set nome='ACME COMÉRCIO LTDA',cgc='11444777000161',endereco='Rua das Flores',numero='10',"
            "bairro='Centro',cidade='São Paulo',uf='SP',cep='01310-100' where fantasia='ACME' and empresa='MATRIZ'");
        Sql("update empresa set endereco='Av. Sete',numero='70',bairro='Barra',cidade='Salvador',siglaestado='BA',"
            "cep='40130-000'");
        QDir(PastaDeRemessas()).removeRecursively();
    }

    /// As `Lanca`, to be paid by slip into "COBRANCA" on 15/04/2024.
    static TTitulo LancaBoleto(TTitulo titulo = {}) {
        if (titulo.ClienteConta.isEmpty()) titulo.ClienteConta = "COBRANCA";
        if (titulo.FormaPagamento.isEmpty()) titulo.FormaPagamento = "BOLETO";
        if (titulo.DataVencimento.Vazia()) titulo.DataVencimento = {2024, 4, 15};
        return Lanca(titulo);
    }

    /// The text of the TErro that `acao` throws.
    static QString RecusaDe(const std::function<void()>& acao) {
        try {
            acao();
        } catch (const TErro& erro) {
            return ParaQt(erro.what());
        }
        return "(nothing was refused)";
    }
};

}  // namespace torvic

/// Whether a QString holds that piece.
#define EXPECT_TRECHO(texto, trecho) EXPECT_THAT((texto).toStdString(), testing::HasSubstr(trecho))
