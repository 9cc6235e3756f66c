#pragma once

#include <gmock/gmock.h>

#include "core/janelas/telas.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "reports/listagens.h"
#include "support/impressao/impresso.h"
#include "support/impressao/impressoras_de_teste.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class TTesteDeRelatorio : public TTesteComUsuario {
protected:
    TTesteDeRelatorio() { PreparaInterface(); }
    ~TTesteDeRelatorio() override {
        while (!FormsAbertos().empty()) delete FormsAbertos().front();
    }

    TImpressorasDeTeste impressoras_;
    TRobo robo_;
};

/// That many titles of 1.234,50, with their sum.
inline TGenerico01 ListagemDeTitulos(int linhas) {
    const auto dados = DadosEmMemoria({"cliente", "vencimento", "valor"});
    for (int i = 1; i <= linhas; ++i) dados->Adiciona({QString("CLIENTE %1").arg(i), TData(2024, 3, 5), "1234,5"});
    return {.Titulos = {"Contas a Receber", "Comércio São João Ltda", "Todo o Arquivo"},
            .Dados = dados,
            .Colunas = {{"Cliente", "cliente", 400},
                        {"Sem campo", ""},
                        {"Vencimento", "vencimento", 90, "DD/MM/AA"},
                        {"Valor", "valor", 110, "#,##0.00"}},
            .Somas = {{"Total Previsto:", "valor"}}};
}

inline std::string Lido(const TDocumento& documento, int pagina = 0) {
    return TextoDoDocumento(documento, pagina).toStdString();
}

}  // namespace torvic
