/*
 * Offers recipients in two tickable lists, by name and by sector, and turns the ticks into a list
 * of names. The footer buttons act on the list on show, and so does the choice of what
 * `Escolhidos` returns.
 */
#include "activities/organizador/paineis/destinatarios.h"

#include "activities/dados/equipe.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"

namespace torvic {

TDestinatariosDaAtividade::TDestinatariosDaAtividade(TRodape* rodape)
    : Nomes(new TListaMarcavel), Setores(new TListaMarcavel) {
    addTab(Nomes, "Por Nome");
    addTab(Setores, "Por Setor");
    const auto marcaTodos = [this] {
        Exibida()->MarcaTodos();
        // Ticking all the names leaves the user out.
        if (!PorSetor()) Nomes->Marca(Variaveis.UsuarioAtivo, false);
    };
    rodape->AdicionaAEsquerda(Botao("&Todos", "marcar", marcaTodos, "Marcar Todos os Funcionários"));
    rodape->AdicionaAEsquerda(Botao(
        "&Nenhum", "limpar", [this] { Exibida()->MarcaTodos(false); }, "Desmarcar todos"));
}

void TDestinatariosDaAtividade::Oferece(const QStringList& nomes, const QStringList& setores) {
    for (const auto& [lista, itens] : {std::pair(Nomes, nomes), std::pair(Setores, setores)}) {
        if (lista->Itens() == itens) continue;
        // The marks are noted before the items are replaced, then set again by text.
        const QStringList marcados = lista->Marcados();
        lista->DefineItens(itens);
        for (const QString& texto : marcados) lista->Marca(texto);
    }
}

void TDestinatariosDaAtividade::Limpa() {
    Nomes->MarcaTodos(false);
    Setores->MarcaTodos(false);
    setCurrentIndex(0);
}

QStringList TDestinatariosDaAtividade::Escolhidos() const {
    const QStringList setores = Setores->Marcados();
    // With the sectors on show but none ticked, the ticked names still count.
    if (!PorSetor() || setores.isEmpty()) return Nomes->Marcados();
    const auto pessoasDe = [this](const QStringList& quais) {
        const QStringList dosSetores = TEquipeDeAtividades::DosSetores(quais);
        QStringList nomes = Nomes->Itens();
        // Filtering the listed names keeps their order and spelling, and gives somebody found in
        // two sectors only once.
        nomes.removeIf([&](const QString& nome) { return !dosSetores.contains(nome, Qt::CaseInsensitive); });
        return nomes;
    };
    // Or it would look as if they had been told.
    QStringList ausentes = setores;
    // Each sector is tested alone: if A has people and B has none, the two together would not be
    // empty and B would go unnoticed.
    ausentes.removeIf([&](const QString& setor) { return !pessoasDe({setor}).isEmpty(); });
    Exige(ausentes.isEmpty(),
          ", ninguém do setor [" + ausentes.join("], [") + "] está recebendo atividades hoje. Desmarque-o !!!",
          Setores);
    return pessoasDe(setores);
}

}  // namespace torvic
