/*
 * Chooses the lookup that suits the selected column of the grid and the key pressed, runs it on
 * the current field, and moves the selection one column on. A column or key without a branch of
 * its own leaves the grid as it was.
 */
#include "finance/distribuicao/pesquisas_das_partes.h"

#include "common/dialogs/f3.h"
#include "db/conexoes.h"
#include "db/schema/maquina.h"
#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

// Without a value there is no lookup: only F3 on the receivable side has one.
std::optional<TAjudaF3> PesquisaDaParte(TFamiliaTitulo partes, Qt::Key tecla) {
    if (partes == TFamiliaTitulo::Receber && tecla == Qt::Key_F3) {
        return TAjudaF3{.Titulo = "Relação de Clientes",
                        .Tabela = "cliente",
                        .Colunas = {{"fantasia", 70}, {"empresa", 30}},
                        .TabelaEditor = "cliente",
                        .DireitoEditor = "aeivercliente"};
    }
    return {};
}

}  // namespace

void PesquisaNaParte(TGrade& grade, TFamiliaTitulo partes, Qt::Key tecla) {
    std::optional<TAjudaF3> pesquisa;
    if (grade.NaColuna("cliente")) {
        pesquisa = PesquisaDaParte(partes, tecla);
    } else if (tecla == Qt::Key_F3 && grade.NaColuna("formapagamento")) {
        pesquisa = {.Titulo = "Formas de Pagamento", .Tabela = "formapag", .Colunas = {{"descricao"}}, .Largura = 250};
    } else if (tecla == Qt::Key_F3 && grade.NaColuna("empresa")) {
        pesquisa = {.Titulo = "Empresas do Grupo",
                    .Tabela = TabelaDaMaquina("tempempresav"),
                    .Colunas = {{"descricao"}},
                    .Largura = 250,
                    .Conexao = &TcDb->Tmp};
    } else {
        return;
    }
    // Noted before the lookup runs, so that the next column is counted from where the key was
    // pressed.
    const int coluna = grade.ColunaAtual();
    if (pesquisa) {
        pesquisa->Campo = grade.CampoAtual();
        AjudaF3(*pesquisa);
    }
    // Reached in the party column even when no lookup was found, so the selection moves on there
    // for any key passed in.
    grade.SelecionaColuna(coluna + 1);
    Foco(&grade);
}

}  // namespace torvic
