/*
 * Shows a dialog of facts about the session, the machine and the server, with two choices that
 * take effect at once: the company in use and the price type. The read-only fields are filled
 * while the dialog is built, and the two lists are prepared after they are laid out. The price
 * type outlives the dialog in a variable of this unit, which starts from the configured rule.
 */
#include "app/janelas/info_sistema.h"

#include <QPushButton>

#include "common/sessao/empresa_em_uso.h"
#include "common/tabelas/listas.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/tabelas.h"
#include "db/relogio.h"
#include "db/schema/maquina.h"
#include "platform/system/maquina.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

/// Chosen at the first opening, and kept for the rest of the run.
std::optional<int> tipoPrecoAtual;

// A long text shows its beginning, as the cursor goes to 0. Tab passes these fields by, though a
// click can still enter them to select and copy.
TItem Dado(const QString& rotulo, const QString& texto, int peso = 1) {
    TEdit* edit = EditFixo(texto);
    edit->setCursorPosition(0);
    edit->setFocusPolicy(Qt::ClickFocus);
    return {rotulo, edit, peso};
}

class TGeralInfoSistema : public TForm {
public:
    TGeralInfoSistema() : TForm("Informações do sistema", "GeralInfoSistema") {
        const QString servidor = Variaveis.IpServidor.trimmed();
        TItens rede{Dado("Versão do MySQL", RemoveTexto(VersaoServidor(TcDb->Local), "-beta"), 2),
                    Dado("IP deste micro", IpDoMicro())};
        if (!servidor.isEmpty()) rede.push_back(Dado("IP do servidor", servidor));
        Monta({Linha({Dado("Usuário", Variaveis.UsuarioAtivo, 2),
                      Dado("Data e hora do servidor", Texto(DataHoraServidor()))}),
               Linha({Dado("Serial deste micro", Variaveis.IdentidadeMaquina, 8), Dado("Cx", Variaveis.CodigoMaquina),
                      Dado("Versão do sistema", Variaveis.VersaoSistema, 3)}),
               Linha(rede),
               Grupo("Em uso", {Linha({{"Empresa", CbEmpresa}, {"&Usar " + Variaveis.MoedaSimbolo, CbTipoPreco}})})});
        Rodape()->AdicionaSaida("Saída");
        setMinimumWidth(600);
        PreparaEmpresa();
        PreparaTipoPreco();
        // Or the next key of whoever only reads here would put another company in use.
        findChild<TEdit*>()->setFocus();
    }

private:
    void PreparaEmpresa() {
        CbEmpresa->DefineItens(
            ValoresDaColuna({.Tabela = TabelaDaMaquina("tempempresav"), .Campo = "descricao", .Conexao = &TcDb->Tmp}));
        // The company in use is set before the handler is attached, so that merely opening the
        // dialog does not switch companies.
        CbEmpresa->DefineTexto(Variaveis.EmpresaPadrao);
        CbEmpresa->AoAlterar += [this] { UsaEmpresa(CbEmpresa->Texto()); };
    }

    void PreparaTipoPreco() {
        if (!tipoPrecoAtual) tipoPrecoAtual = TipoPrecoDaRegra(Configuracoes.TipoPrecoAplicar);
        CbTipoPreco->setCurrentIndex(*tipoPrecoAtual);
        CbTipoPreco->setEnabled(tipoPrecoAtual == 0);
        Atalho(Qt::ALT | Qt::Key_U, [this] { Foco(CbTipoPreco); });
        CbTipoPreco->AoAlterar += [this] {
            // Once the sale has items, the old type goes back into the list before the refusal, so
            // that the list and tipoPrecoAtual still agree.
            if (TemLinhas(TabelaDaMaquina("itbalcao"), TcDb->Local)) {
                CbTipoPreco->setCurrentIndex(*tipoPrecoAtual);
                Recusa(", não é possível alterar o tipo de preço uma vez já iniciada a venda de produtos !!!",
                       CbTipoPreco);
            }
            tipoPrecoAtual = CbTipoPreco->currentIndex();
        };
    }

    TCombo* CbEmpresa = new TCombo;
    TCombo* CbTipoPreco = new TCombo({.Itens = {"Todos", Configuracoes.NomePrecoVenda, Configuracoes.NomePrecoPromocao,
                                                Configuracoes.NomePrecoRevenda, Configuracoes.NomePrecoPromocaoRevenda},
                                      .Dica = "Tipo de Preço a Utilizar"});
};

}  // namespace

void MostrarInfo() {
    TGeralInfoSistema().Executa();
}

int TipoPrecoDaRegra(const QString& regra) {
    // The rule's digits run one ahead of the types: "2" gives 1 and "5" gives 4. With several
    // digits the lowest wins wherever it stands, so "53" gives 2. An empty rule, or one with none
    // of 2 to 5, gives 0.
    for (int tipo = 1; tipo <= 4; ++tipo) {
        if (regra.contains(QString::number(tipo + 1))) return tipo;
    }
    return 0;
}

}  // namespace torvic
