#pragma once

#include <string>
#include <vector>

#include "base/erro.h"

/// Settings and answers of a bank's web service. The engine keeps them for its caller and registers titles by file
/// only.
namespace torvic::boleto {

enum class TAmbiente { taProducao, taHomologacao };
enum class TOperacao { tpInclui, tpAltera, tpBaixa, tpConsulta };

struct TArquivos {
    bool LogRegistro = false;
    std::string PathGravarRegistro;
};

struct TWebService {
    TAmbiente Ambiente = TAmbiente::taHomologacao;
    TOperacao Operacao = TOperacao::tpInclui;
    std::string VersaoDF = "1.2";

    [[noreturn]] void Enviar() const { throw TErro("Método Enviar não implementado no MotorBoleto!"); }
};

struct TConfiguracoes {
    TArquivos Arquivos;
    TWebService WebService;
};

struct TCedenteWS {
    std::string ClientID, ClientSecret, KeyUser, Scope;
    bool IndicadorPix = false;
};

struct TRejeicao {
    std::string Codigo, Mensagem;
};

struct TRetEnvio {
    std::vector<TRejeicao> ListaRejeicao;
};

}  // namespace torvic::boleto
