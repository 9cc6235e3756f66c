// The life cycle of a row.

#include "tables/dados/tabela.h"

#include <QScopedValueRollback>

#include "common/atividades/transacao.h"
#include "common/titulos/transacao.h"
#include "db/acesso/datasets.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"
#include "platform/widgets/guarda.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/gravacao.h"

namespace torvic {

TTabela::TTabela(const TFichaTabela& ficha, QHash<QString, QString> argumentos, TTabela* principal)
    : Ficha(ficha),
      principal_(principal),
      contexto_{&Dados, principal ? &principal->Dados : nullptr, std::move(argumentos)},
      lugar_(LugarDaTabela(ficha.Tabela)),
      recorte_{.Ordem = TSql::DeTextoConfiavel(ficha.Ordem)} {
    ListaColunas();
    // The layout depends on the kinds of the fields, which only a result tells.
    Dados.Abre(lugar_.Conexao, TSelecao{.Tabela = lugar_.Nome, .Colunas = colunas_, .Juncao = "t", .Condicao = "0"});
    MontaTabela();
    LigaEventos();
    if (!ficha.Detalhe.isEmpty()) {
        Detalhe = std::make_unique<TTabela>(CatalogoTabelas().Ficha(ficha.Detalhe), contexto_.Argumentos, this);
    }
}

void TTabela::LigaEventos() {
    Dados.AntesDeIncluir += [this] { AntesIncluir(); };
    Dados.DepoisDeIncluir += [this] { Inserir(); };
    Dados.AntesDeEditar += [this] { AntesEditar(); };
    Dados.DepoisDeEditar += [this] { AoMudarSituacao("Alteração"); };
    Dados.DepoisDeCancelar += [this] { AoMudarSituacao({}); };
    Dados.AntesDeGravar += [this] { AntesGravar(); };
    Dados.DepoisDeGravar += [this] { Gravado(); };
    Dados.AntesDeExcluir += [this] { AntesExcluir(); };
    Dados.DepoisDeExcluir += [this] { Recarrega(); };
    Dados.AntesDeMover += [this] { ConcluiDetalhe(); };
    Dados.DepoisDeMover += [this] { Scroll(); };
    Dados.Recarregador = [this] { Recarrega(); };
    Dados.Gravador = [this] {
        const TCursorEspera espera;
        TTransacao transacao(lugar_.Conexao);
        // A new name may be carried over to the titles and the activities.
        if (Ficha.Renome && !Dados.Incluindo() && Dados[Ficha.Renome->Coluna].Alterado()) {
            transacao.TravaAteOFim(TravaDosTitulos);
            transacao.TravaAteOFim(TravaDasAtividades);
        }
        transacao.TravaAteOFim(lugar_.Nome);
        ConfereRepetidos();
        EscreveLinha(Ficha, contexto_);
        Executa(TMomentoRegra::Escrever);
        transacao.Confirma();
    };
    Dados.Excluidor = [this] {
        TTransacao transacao(lugar_.Conexao);
        if (Ficha.Renome) {
            transacao.TravaAteOFim(TravaDosTitulos);
            transacao.TravaAteOFim(TravaDasAtividades);
            ConfereUsos();
            ExigeForaDasConfiguracoes(Ficha, Dados, "excluir");
        }
        ApagaLinha(Ficha, Dados);
        Executa(TMomentoRegra::Excluido);
        transacao.Confirma();
    };
}

void TTabela::Abre(const TRecorteTabela& recorte) {
    recorte_ = recorte;
    Executa(TMomentoRegra::Abrir);
    LeSql(Dados, Selecao(), lugar_.Conexao);
}

void TTabela::Reabre(const TRecorteTabela& recorte) {
    recorte_ = recorte;
    Dados.Recarrega(Selecao());
}

void TTabela::AlteraSemConferir(const std::function<bool()>& altera) {
    Dados.Grava();
    if (Dados.Vazio()) {
        AoRecusar({", arquivo vazio !!!", {}}, {});
        Aborta();
    }
    Dados.Edita();
    const auto desiste = qScopeGuard([this] { Protege([this] { Dados.Cancela(); }); });
    if (!altera()) return;
    const QScopedValueRollback semConferir(conferindo_, false);
    Dados.Grava();
}

void TTabela::Executa(TMomentoRegra momento, const QString& coluna) {
    for (const TPassoRegra& passo : Ficha.Passos) {
        const bool daColuna = momento == TMomentoRegra::Clique ? coluna.contains(passo.Gatilho, Qt::CaseInsensitive)
                                                               : passo.Gatilho == "*" || Iguais(coluna, passo.Gatilho);
        if (passo.Momento != momento || !daColuna) continue;
        if (passo.Coluna.isEmpty() || Dados.AchaCampo(passo.Coluna)) ExecutaPasso(passo, contexto_, AoRecusar);
    }
}

const TBuscaFicha* TTabela::BuscaDe(const QString& coluna) {
    Executa(TMomentoRegra::Consultar, coluna);
    for (const TBuscaFicha& busca : Ficha.Buscas) {
        const bool daColuna = busca.Colunas.contains("*") || busca.Colunas.contains(coluna, Qt::CaseInsensitive);
        if (daColuna && ValemCondicoes(busca.Condicoes, contexto_)) return &busca;
    }
    return nullptr;
}

void TTabela::AntesIncluir() {
    if (!PodeIncluir) Aborta();
    ConcluiDetalhe();
    if (!principal_) return;
    // A detail row is never added under a main row that is not stored, nor under a name that it had when it was read.
    principal_->Dados.Grava();
    if (!principal_->Dados.Vazio()) principal_->Dados.ReleRegistro();
}

void TTabela::Inserir() {
    const auto semValidacoes = Dados.SuspendeEventos();
    Executa(TMomentoRegra::Incluir);
}

void TTabela::AntesEditar() {
    if (!PodeAlterar) {
        AoRecusar({principal_ ? "você não tem direito a alterar essa tabela !!!"
                              : " você não tem direito a alterar este arquivo, operação abortada !!!",
                   {}},
                  {});
        Aborta();
    }
    ConcluiDetalhe();
    const auto nome = [this] { return Ficha.Renome ? Dados[Ficha.Renome->Coluna].ValorAnterior().Texto() : QString(); };
    const QString mostrado = nome();
    // The checks must see the row as it is now: a name that it refers to may have changed since it was read.
    Dados.ReleRegistro();
    // A colleague may have typed another over one that nobody used.
    if (!Iguais(nome(), mostrado))
        throw Erro("[" + mostrado + "] passou a se chamar [" + nome() +
                   "] em outra estação. Nada foi alterado: se é este o registro, repita.");
    Executa(TMomentoRegra::Editar);
}

void TTabela::AntesGravar() {
    if (principal_ && principal_->Dados.Vazio()) {
        Dados.Cancela();
        const char* motivo =
            principal_->Ficha.Fixa ? ", preencha primeiro a tabela principal !!!" : ", tabela principal esta vazia !!!";
        principal_->AoRecusar({motivo, {}}, {});
        Aborta();
    }
    if (!conferindo_) return;
    // What a rule tidies is written too, and would be what it was before a colleague changed it.
    if (!Dados.Incluindo()) Dados.PoeEmDia();
    Executa(TMomentoRegra::Gravar);
}

/// Another workstation may have given a row that name or code after the checks, which may show messages and so run
/// before the transaction.
void TTabela::ConfereRepetidos() {
    if (!conferindo_) return;
    for (const TPassoRegra& passo : Ficha.Passos) {
        const bool unico = passo.Acao == TAcaoRegra::Livre ||
                           (passo.Acao == TAcaoRegra::Recusa && passo.Teste.Tipo == TTipoTeste::Repetido);
        if (passo.Momento != TMomentoRegra::Gravar || !unico || passo.Forma.SoAviso || !Dados.AchaCampo(passo.Coluna))
            continue;
        Reconfere(passo);
    }
}

/// And may have posted a title, or an activity, that names the row.
void TTabela::ConfereUsos() {
    for (const TPassoRegra& passo : Ficha.Passos) {
        const bool recusa = passo.Acao == TAcaoRegra::Recusa && !passo.Forma.SoAviso;
        if (passo.Momento == TMomentoRegra::Excluir && recusa && Dados.AchaCampo(passo.Coluna)) Reconfere(passo);
    }
}

void TTabela::Reconfere(const TPassoRegra& passo) {
    ExecutaPasso(passo, contexto_, [](const TRecusa& recusa, const TFormaRecusa&) { throw recusa; });
}

void TTabela::Gravado() {
    Executa(TMomentoRegra::Gravado);
    Recarrega();
    AoMudarSituacao("Gravado");
}

void TTabela::AntesExcluir() {
    if (!PodeExcluir) Aborta();
    const auto guardados = [this] {
        QStringList textos;
        for (const TCampo* campo : Dados.Campos())
            if (!campo->EhCalculado()) textos << campo->ValorAnterior().Texto();
        return textos;
    };
    const QStringList mostrados = guardados();
    // The guards look for the stored name, neither for one that is being typed nor for one that the row had when it was
    // read.
    Dados.ReleRegistro();
    // A colleague may have typed another account over one that nobody used.
    if (guardados() != mostrados)
        throw Erro("O registro foi alterado em outra estação. Nada foi excluído: veja como ele está antes de repetir.");
    const TCursorEspera espera;
    Executa(TMomentoRegra::Excluir);
}

void TTabela::Scroll() {
    if (Detalhe) {
        const bool mesmaLinha = Detalhe->Selecao().Condicao == Detalhe->Dados.Selecao().Condicao;
        mesmaLinha ? Detalhe->Reabre(Detalhe->recorte_) : Detalhe->Abre(Detalhe->recorte_);
    }
    AoMudarSituacao(Dados.Incluindo() ? "Inclusão" : "");
}

void TTabela::Recarrega() {
    Dados.Recarrega();
    // A row that stands for a group sums up its detail.
    if (principal_ && !principal_->Ficha.Grupo.isEmpty()) principal_->Dados.Recarrega();
}

void TTabela::ConcluiDetalhe() {
    if (Detalhe) Detalhe->Dados.ConcluiEdicao();
}

}  // namespace torvic
