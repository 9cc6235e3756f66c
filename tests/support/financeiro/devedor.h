#pragma once

#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "finance/cobranca/devedores.h"
#include "platform/report/leiaute/paginacao.h"
#include "reports/visor/visores.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impresso.h"

namespace torvic {

/// PADARIA SOL, with a fine of 2 and a daily interest of 0,1, owes A1 (105,00 corrected) and A2 (206,00), and F1
/// to FILIAL, which ANA does not see.
class TTesteDeDevedor : public TTesteDeCobranca {
protected:
    TTesteDeDevedor() {
        Variaveis.EmpresaVisivel = {"MATRIZ"};
        Sql("insert into cliente (id_cliente,fantasia,nome,empresa,multa,juros,cpf,endereco,numero,cidade,uf,cep) "
            "values (9,'PADARIA SOL','SOL LTDA','MATRIZ',2,0.1,'529.982.247-25','Rua do Forno','7','Salvador','BA',"
            "'40130-000')");
        a1_ = LancaBoleto(
            {.Cliente = "PADARIA SOL", .Documento = "A1", .DataVencimento = {2024, 2, 14}, .NumeroDocumento = "77"});
        a2_ = LancaBoleto(
            {.Cliente = "PADARIA SOL", .Documento = "A2", .DataVencimento = {2024, 3, 5}, .ValorPrevisto = 200});
        LancaBoleto({.Empresa = "FILIAL",
                     .Cliente = "PADARIA SOL",
                     .Documento = "F1",
                     .DataVencimento = {2024, 2, 1},
                     .ValorPrevisto = 500});
    }

    static QStringList Linhas(const TSql& sql) { return TextosDasLinhas(LeSql(sql)); }

    /// The text of that report, which must print without a defect.
    static std::string Impresso(const TPedidoFast& pedido, const QString& nome) {
        const TDocumento documento = Prepara(CarregaModelo(pedido));
        SalvaPng(documento, nome);
        EXPECT_THAT(DefeitosDoDocumento(documento), testing::IsEmpty());
        return TextoDoDocumento(documento).toStdString();
    }

    const TFichaDevedor sol_{.Fantasia = "PADARIA SOL", .Id = 9, .Nome = "SOL LTDA"};
    TTitulo a1_, a2_;
};

}  // namespace torvic
