#include "activities/organizador/paineis/destinatarios.h"

#include "activities/dados/equipe.h"
#include "core/estado/variaveis.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

TDestinatariosDaAtividade::TDestinatariosDaAtividade(TRodape* rodape)
    : Nomes(new TListaMarcavel), Setores(new TListaMarcavel) {
    addTab(Nomes, "Por Nome");
    addTab(Setores, "Por Setor");
    const auto marcaTodos = [this] {
        Exibida()->MarcaTodos();
        if (!PorSetor()) Nomes->Marca(Variaveis.UsuarioAtivo, false);
    };
    rodape->AdicionaAEsquerda(Botao("&Todos", "marcar", marcaTodos, "Marcar Todos os Funcionários"));
    rodape->AdicionaAEsquerda(Botao(
        "&Nenhum", "limpar", [this] { Exibida()->MarcaTodos(false); }, "Desmarcar todos"));
}

void TDestinatariosDaAtividade::Oferece(const QStringList& nomes, const QStringList& setores) {
    Nomes->DefineItens(nomes);
    Setores->DefineItens(setores);
    Limpa();
}

void TDestinatariosDaAtividade::Limpa() {
    Nomes->MarcaTodos(false);
    Setores->MarcaTodos(false);
    setCurrentIndex(0);
}

QStringList TDestinatariosDaAtividade::Escolhidos() const {
    if (!PorSetor() || !Setores->AlgumMarcado()) return Nomes->Marcados();
    const QStringList dosSetores = TEquipeDeAtividades::DosSetores(Setores->Marcados());
    QStringList nomes = Nomes->Itens();
    nomes.removeIf([&](const QString& nome) { return !dosSetores.contains(nome, Qt::CaseInsensitive); });
    return nomes;
}

}  // namespace torvic
