#include "finance/lancamentos/painel_clonar.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "core/checagens.h"
#include "core/conversao/numeros.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

constexpr int PorDias = 1;

}  // namespace

TPainelClonar::TPainelClonar(TMesaDeContas& mesa) : TPainelDeContas(mesa, " Clonar Lançamento", "PnClonar") {
    painel_->Monta({
        Linha({{"Quantidade de Clones", edQtde_}, {"Acrescer juros a cada lançamento de (%)", edJuros_}, Mola()}),
        {"Texto que deve ser adicionado ao Histórico", edCloneHistorico_},
        Linha({{periodo_, 1}, {"Dias", edDias_}}),
        incrementarEmissao_,
        incrementarDocumento_,
    });
    painel_->Rodape()->Adiciona("&Siga", "siga", [this] { SigaClonarClick(); });
    painel_->Rodape()->AdicionaSaida();
    NomeiaTopicos({{edQtde_, "EdQtde"},
                   {edJuros_, "EdJuros"},
                   {edCloneHistorico_, "EdCloneHistorico"},
                   {edDias_, "EdDias"},
                   {incrementarEmissao_, "IncrementarEmissao"},
                   {incrementarDocumento_, "IncrementarDocumento"}});
    edDias_->AoAlterar += [this] { periodo_->DefineIndice(PorDias); };
    mesa.Liga(TComando::Clonar, [this] { ClonarClick(); });
}

void TPainelClonar::ClonarClick() {
    mesa_.GravaEFicaNoTitulo();
    QWidget* const grade = &mesa_.Grade();
    Exige(!mesa_.RecPag().Vazio(), ", não existem registros para clonar !!!", grade);
    const TTitulo titulo = mesa_.TituloAtual();
    Exige(!titulo.EhDistribuidor() || TemDireito("cprclonardistribuidor"),
          ", você não tem direito a clonar lançamento do tipo DISTRIBUIDOR !!!", grade);
    Exige(!EhClone(titulo),
          ", não é possível fazer clone de um clone, retire a informação do final do documento a partir do (-C) e "
          "volte a fazer a clonagem !!!",
          grade);
    if (titulo.Documento.trimmed().size() > MaiorDocumentoClonavel &&
        !Pergunta({.Texto = ", Documento maior que 18 caracteres, a informação da numeração do clone não "
                            "ficará registrada confirma ?",
                   .ControleFoco = grade})) {
        return;
    }
    Mostra(edQtde_);
}

TSerieDeClones TPainelClonar::Serie() const {
    const auto inteiro = [](TEdit* edit, const QString& rotulo) {
        ValidaInteiro(edit->Texto(), rotulo, edit);
        return static_cast<int>(TextoParaInteiro(edit->Texto()));
    };
    TSerieDeClones serie{
        .Quantidade = inteiro(edQtde_, "O Valor da quantidade a Clonar"),
        .IncrementaEmissao = incrementarEmissao_->Marcado(),
        .IncrementaDocumento = incrementarDocumento_->Marcado(),
        .Numera = ConfigAtiva("financeironumerarclone"),
        .Historico = edCloneHistorico_->Texto(),
    };
    if (!edJuros_->Vazio()) {
        ValidaValor(edJuros_->Texto(), "O Valor do Juros", edJuros_);
        serie.Juros = edJuros_->Valor();
    }
    if (periodo_->Indice() == PorDias) serie.Dias = inteiro(edDias_, "O Quantidade de Dias");
    return serie;
}

void TPainelClonar::SigaClonarClick() {
    const TSerieDeClones serie = Serie();
    for (const TTitulo& clone : ClonesDe(mesa_.TituloAtual(), serie)) {
        Exige(clone.ValorPrevisto > 0, ", Valor Previsto Menor ou Igual a 0 !!! ", edJuros_);
    }
    const TCursorEspera espera;
    DataHoraServidor();
    TTransacaoDeTitulos transacao;
    TravaTitulo(mesa_.TituloAtual());
    ClonaTitulo(mesa_.TituloAtual(), serie);
    transacao.Confirma();
    Fecha();
}

}  // namespace torvic
