/*
 * Takes a firm through its first steps by working the program's own windows, for test classes that
 * derive from it. A click that opens a modal window comes back only when that window has closed,
 * so robo is told what to do there before the click that opens it. Results gathered inside such a
 * handler are ready once the click returns.
 */
#pragma once

#include "app/programa_de_teste.h"
#include "db/relogio.h"
#include "finance/baixa/baixa_multipla.h"
#include "finance/cobranca/cobranca.h"
#include "finance/contas/cpr_contas.h"
#include "maintenance/backup/backup_arq.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/texto.h"
#include "registry/empresas/tabela_empresa.h"
#include "support/financeiro/retorno_bancario.h"
#include "support/gestos_grade.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {

/// The steps of docs/guia.md that every firm takes: the company AURORA, its account at Itaú, a return, a backup.
class TTesteDaFirma : public TTesteDoPrograma {
protected:
    void CadastraEmpresa() {
        robo.Janela<TTabelaEmpresa>([](TTabelaEmpresa& form) {
            Clica(form, "Alterar");
            // Each line goes to one field, and an empty line passes over a field without filling
            // it, as between 950 and Centro below.
            Preenche(ControleDe(form, "descricao"), "Aurora\nPapelaria Aurora\nAurora Papéis Ltda\n11222333000181\n");
            Preenche(ControleDe(form, "endereco"), "Rua Barão de Jaguara\n950\n\nCentro\nCampinas\nSP\n13015001\n");
            Clica(form, "Gravar");
        });
        Aciona("Tabelas", "empresa");
    }

    /// Accounts are reached through the look-up of the payment forms.
    void CadastraConta() {
        Aciona("Tabelas", "Forma Pagam");
        TTabelasAdmin& formas = *FormAberto<TTabelasAdmin>();
        robo.Janela("Conta Corrente", [&](QWidget& busca) {
            Clica(busca, "Editar");
            for (TForm* form : FormsAbertos()) {
                // The accounts open in the same class of window as the payment forms, so the right
                // one is the TTabelasAdmin that is not formas.
                if (form != &formas && dynamic_cast<TTabelasAdmin*>(form)) DigitaConta(*form);
            }
            // Closes the look-up without a choice, which lets the double click below return.
            Tecla(busca, Qt::Key_Escape);
        });
        DuploClique(formas.Grid1, 1, "clienteconta");
        Clica(formas, "Saída");
    }

    void DigitaConta(TForm& contas) {
        Clica(contas, "Incluir");
        Digita(contas, "\nItaú\n");
        robo.Janela("Relação de Bancos", [](QWidget& busca) { Digita(busca, "itau\n"); });
        Tecla(contas, Qt::Key_F3);
        Digita(contas, "\n12345-8\n0057\n");
        // The cast needs a TTabelasAdmin; CadastraConta makes sure of that with a dynamic_cast
        // before it calls.
        PreencheCelula(static_cast<TTabelasAdmin&>(contas).Grid1, "layoutcnab", "400\n");
        Preenche(ControleDe(contas, "Nome Cedente"), "Aurora Papéis Ltda");
        Preenche(ControleDe(contas, "Carteira"), "109");
        Preenche(ControleDe(contas, "CPF / CNPJ"), "11222333000181");
        Clica(contas, "Salvar");
        Clica(contas, "Saída");
    }

    // Runs the work inside the open window and then closes both windows, the inner one first. The
    // work must leave contas open, since its exit button is pressed afterwards.
    void EmContasAReceber(const std::function<void(TCprContas&)>& trabalho) {
        Aciona("Cobrança", "Cobrança");
        TCobranca& mesa = *FormAberto<TCobranca>();
        robo.Janela<TCprContas>([&](TCprContas& contas) {
            trabalho(contas);
            Clica(contas, "Saída");
        });
        Clica(mesa, "Contas a Receber");
        Clica(mesa, "Saída");
    }

    /// The bank reports one slip. Returns what the window then says.
    std::string LeRetorno(TCprContas& contas, const boleto::TPagamentoDeTeste& pago) {
        const QString arquivo = PreparaCaminho("banco/cn140324.ret");
        GravaArquivo(arquivo,
                     QByteArray::fromStdString(MontaRetorno(ContaDeTeste(boleto::cobItau), boleto::c400, {pago})));
        QString relato;
        robo.Janela<TBaixaMultipla>([&](TBaixaMultipla& form) {
            Foco(form.EdArquivoBanco);
            robo.Arquivo(arquivo);
            Tecla(form, Qt::Key_F3);
            Digita(form, "\nI");
            Clica(form, "Siga");
            // Read while the window is still open; relato outlives it and is returned after the
            // click below.
            relato = TextoDaJanela(form);
        });
        Clica(contas, "Baixa");
        return relato.toStdString();
    }

    void FazBackup() {
        // The answer to the closing message is lined up here too, before the menu starts anything.
        robo.Janela<TBackupArq>([](TBackupArq& form) { Clica(form, "Siga"); }).Ok("backup foi concluído");
        Aciona("Utilitários", "Backup");
    }

    /// From today's backup.
    void Restaura() {
        // A restore ends the process, and stopping the timers is its first step towards that.
        Navegacao.ParaTimers = Aborta;
        robo.Janela<TBackupArq>([&](TBackupArq& form) {
            // The folder is named after the server's date, such as 20240320, so FazBackup must
            // have run on the same day by that clock.
            robo.Arquivo(CaminhoPrograma("backup/" + FormataData("yyyymmdd", DataServidor())));
            Clica(form, "Procurar...");
            Clica(form, "Marcar Tudo");
            // Both confirmations are prepared before the click that makes them appear.
            robo.Sim("operação Considerada Perigosa").Sim("Para Realizar a Restauração");
            Clica(form, "Siga");
        });
        Aciona("Utilitários", "Restaurar");
    }

    TRobo robo;
};

}  // namespace torvic
