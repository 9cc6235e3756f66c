#include "tables/janela/paineis.h"

#include "core/conversao/numeros.h"
#include "core/mensagem.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"
#include "tables/dados/rotinas.h"

namespace torvic {

TPainelFlutuante* PainelGerarNumeros(TForm* form, TDataset& envelopes) {
    auto* painel = new TPainelFlutuante(form, "Gerar Números");
    auto* numeroInicial = new TEdit({.Tamanho = 10});
    auto* numeroFinal = new TEdit({.Tamanho = 10});
    auto* memoNumeros = new TMemo({.Linhas = 5, .SomenteLeitura = true});
    painel->Monta(
        {Linha({{"Inicial", numeroInicial}, {"Final", numeroFinal}}), {"Números já Existentes", memoNumeros}});
    const auto gera = [=, &envelopes] {
        const qint64 inicial = TextoParaInteiro(numeroInicial->Texto());
        const qint64 final = TextoParaInteiro(numeroFinal->Texto());
        Exige(inicial < final, ", o Número Final tem que ser maior que o Inicial !!!", numeroFinal);
        Exige(inicial > 0, ", o Número Inicial não pode ser igual a zero !!!", numeroInicial);
        {
            const TCursorEspera espera;
            memoNumeros->DefineTexto(GeraNumerosDeEnvelope(inicial, final).join('\n'));
            envelopes.Recarrega();
        }
        Mensagem({.Texto = ComUsuario(", Geração de Números concluída com sucesso !!!"), .Cor = Cores::Verde});
        painel->Esconde();
    };
    painel->Rodape()->Adiciona("&Siga", "siga", gera, "Executar");
    painel->Rodape()->AdicionaSaida("Sair");
    return painel;
}

TPainelFlutuante* PainelImportarCsv(TForm* form) {
    auto* painel = new TPainelFlutuante(form, "Importar CSV");
    painel->Monta({{"Defina o nome do kit para importar", new TEdit}});
    painel->Rodape()->Adiciona("&Siga", "siga", {}, "executar importação")->setEnabled(false);
    painel->Rodape()->AdicionaSaida("Sair");
    return painel;
}

}  // namespace torvic
