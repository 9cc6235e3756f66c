/*
 * Connects the names used by the settings catalogue to the functions that carry them out, rules
 * for existing controls and builders of whole panels. Each of the two entry points keeps a table
 * made on its first call, finds the function through the same lookup and calls it at once. A new
 * rule or panel needs its declaration in the header and an entry here.
 */
#include "config/global/ganchos/ganchos.h"

#include "platform/texto.h"

namespace torvic {
namespace {

template <class TFuncao>
TFuncao Gancho(const QHash<QString, TFuncao>& ganchos, const QString& nome) {
    // Without this test an unknown name would give a default value, a null function pointer, and
    // the caller would call it.
    if (!ganchos.contains(nome)) throw Erro("A página de configuração pede " + nome + ", que não existe.");
    return ganchos[nome];
}

}  // namespace

void AplicaRegra(const QString& nome, const TAlvoDaRegra& alvo) {
    // The keys are compared exactly, capitals included, and a name that does not match shows
    // itself only when its page is built.
    static const QHash<QString, void (*)(const TAlvoDaRegra&)> ganchos{
        {"Acrescimo", regras::Acrescimo},
        {"ConfigurarCarne", regras::ConfigurarCarne},
        {"Contador", regras::Contador},
        {"EscolheExecutavel", regras::EscolheExecutavel},
        {"HorarioDoBackup", regras::HorarioDoBackup},
        {"ImagemDoBalcao", regras::ImagemDoBalcao},
        {"ImpressaoPadrao", regras::ImpressaoPadrao},
        {"JurosAoDia", regras::JurosAoDia},
        {"LogoDoVerso", regras::LogoDoVerso},
        {"NumeroDaMaquina", regras::NumeroDaMaquina},
        {"PastaDasFotos", regras::PastaDasFotos},
        {"PastaDosContratos", regras::PastaDosContratos},
        {"RotuloDoImposto", regras::RotuloDoImposto},
        {"SoSupervisor", regras::SoSupervisor},
        {"TabelaDaGrade", regras::TabelaDaGrade},
        {"TipoDeOficina", regras::TipoDeOficina},
        {"TiposDeLancamento", regras::TiposDeLancamento},
        {"TiposDePreco", regras::TiposDePreco},
    };
    Gancho(ganchos, nome)(alvo);
}

QWidget* MontaPainel(const QString& nome, TContextoAjustes& contexto, const QString& argumento) {
    static const QHash<QString, QWidget* (*)(TContextoAjustes&, const QString&)> ganchos{
        {"AtividadesComIpiNaBase", paineis::AtividadesComIpiNaBase},
        {"Balanca", paineis::Balanca},
        {"BotaoDeAtalho", paineis::BotaoDeAtalho},
        {"Contrato", paineis::Contrato},
        {"ImportarTxt", paineis::ImportarTxt},
        {"ImpressaoExtra", paineis::ImpressaoExtra},
        {"ImpressoesDaOficina", paineis::ImpressoesDaOficina},
        {"ImpressoesDoMovimento", paineis::ImpressoesDoMovimento},
        {"LogoDaClinica", paineis::LogoDaClinica},
        {"LogoEspecial", paineis::LogoEspecial},
        {"SenhaQuilar", paineis::SenhaQuilar},
        {"Som", paineis::Som},
        {"TesteDoLeitor", paineis::TesteDoLeitor},
    };
    // The argument goes through unchanged, as "pesavel" does to `Som`; panels that need none
    // ignore it.
    return Gancho(ganchos, nome)(contexto, argumento);
}

}  // namespace torvic
