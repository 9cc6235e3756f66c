/*
 * Shows one debt at a time: the client's particulars, the overdue titles, the contact records and
 * the agreements. Mostra is the entry point and sets divida_, from which the titles grid reads its
 * cells on demand, without copies of its own; contacts come from a query instead. The constructor
 * first creates both grids with their calculated fields and handlers, then arranges them. Moving
 * in a grid updates the remembered title or the note under the contacts, so the state follows the
 * cursor without the caller's help.
 */
#include "finance/cobranca/painel_devedor.h"

#include <QBoxLayout>

#include "finance/cobranca/contatos.h"
#include "finance/cobranca/pecas.h"
#include "platform/texto.h"
#include "reports/textos.h"

namespace torvic {
namespace {

// Puts a bold caption on the left and lets `nota` take the remaining width, aligned to the right
// edge.
QWidget* Secao(const QString& titulo, QLabel* nota) {
    QLabel* legenda = Letreiro(titulo, Cores::Solida, 0, true);
    nota->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    return Linha({legenda, {nota, 1}});
}

// An archived record never awaits a return, even if it was left without a conclusion date.
bool AguardaRetorno(const TRegistro& contato) {
    return !contato["arquivado"].Inteiro() && contato["concluido"].DataHora().Vazia();
}

// An open record reads the date in `retornar`, any other the one in `concluido`. So an open one
// due on 5 March 2024 at 14:30 gives "Retornar 05/03/24 14:30", and an archived one without a
// conclusion date gives just "Histórico", its trailing space trimmed.
QString Situacao(const TRegistro& contato) {
    const bool aguarda = AguardaRetorno(contato);
    const char* estado = aguarda ? "Retornar " : contato["arquivado"].Inteiro() ? "Histórico " : "Concluído ";
    const TDataHora quando = contato[aguarda ? "retornar" : "concluido"].DataHora();
    return quando.Vazia() ? QString(estado).trimmed() : estado + FormataData("dd/mm/yy hh:nn", quando);
}

}  // namespace

TPainelDevedor::TPainelDevedor()
    : nome_(LegendaElastica(true, 13)),
      identidade_(LegendaElastica()),
      telefones_(LegendaElastica(true)),
      total_(LegendaElastica(true)),
      autor_(LegendaElastica()) {
    // Both calls must precede the layout below, since they create the grids that it places.
    MontaTitulos();
    MontaContatos();
    DefineCor(nome_, {}, Cores::Solida);
    DefineCor(identidade_, {}, Cores::TextoSuave);
    DefineCor(autor_, {}, Cores::TextoSuave);

    QWidget* ficha = Coluna({nome_, identidade_, telefones_});
    ficha->layout()->setSpacing(2);
    auto* coluna = new QVBoxLayout(this);
    coluna->setContentsMargins({});
    coluna->setSpacing(2);
    coluna->addWidget(Cartao(ficha));
    Paginas = Abas({{"Contatos", Coluna({DbgContatos, {Observacao, 0}, autor_})}, {"Parcelamentos", Acordos}});
    coluna->addWidget(Divisao(Qt::Vertical, {Coluna({Secao("Títulos vencidos", total_), DbgTitulos}), Paginas}), 1);
}

void TPainelDevedor::MontaTitulos() {
    // Ties a column to a member of TTituloVencido. The lambda goes through divida_ at each reading
    // and takes the title at the row's own position, so row i must stand for Titulos[i]; Mostra
    // keeps that by opening as many rows as there are titles.
    const auto campo = [this](const QString& nome, TTipoValor tipo, auto membro) {
        Titulos.Calcula(nome, tipo, [this, membro](const TRegistro& linha) {
            return TValor(divida_->Titulos.at(linha.Linha())->*membro);
        });
    };
    campo("recno", TTipoValor::Inteiro, &TTituloVencido::Recno);
    campo("documento", TTipoValor::Texto, &TTituloVencido::Documento);
    campo("empresa", TTipoValor::Texto, &TTituloVencido::Empresa);
    campo("forma", TTipoValor::Texto, &TTituloVencido::FormaPagamento);
    campo("numero", TTipoValor::Texto, &TTituloVencido::NumeroDocumento);
    campo("vencimento", TTipoValor::Data, &TTituloVencido::Vencimento);
    campo("dias", TTipoValor::Inteiro, &TTituloVencido::Dias);
    campo("valor", TTipoValor::Real, &TTituloVencido::Valor);
    campo("corrigido", TTipoValor::Real, &TTituloVencido::Corrigido);
    // The recno is kept rather than the position, since a reloaded debt may list its titles in
    // another order.
    Titulos.DepoisDeMover += [this] { recnoEscolhido_ = TituloEscolhido()->Recno; };

    // On a small screen the last ones are scrolled out of sight.
    DbgTitulos = GradeDeLeitura(Titulos, {{"documento", "Documento"},
                                          {"vencimento", "Vencimento"},
                                          {"dias", "Dias"},
                                          {"valor", "Valor", 0, MascaraMoeda},
                                          {"corrigido", "Corrigido", 0, MascaraMoeda},
                                          {"numero", "Número"},
                                          {"forma", "Forma", 9},
                                          {"empresa", "Empresa", 9}});
    DbgTitulos->AoPintar = [](const TRegistro& linha, const TCampo& coluna, TCelula& celula) {
        if (coluna.Nome() == "dias") PintaAtraso(celula, linha[coluna].Inteiro());
    };
}

void TPainelDevedor::MontaContatos() {
    // Two tables number them.
    Contatos.Calcula("recno", TTipoValor::Inteiro, [](const TRegistro& contato) {
        // The sign keeps the numbers of the two tables apart: record 57 is 57 while current and
        // -57 once archived, so the two can stand in one grid.
        const qint64 registro = contato["registro"].Inteiro();
        return TValor(contato["arquivado"].Inteiro() ? -registro : registro);
    });
    Contatos.Calcula("situacao", TTipoValor::Texto, Situacao);
    Contatos.DepoisDeMover += [this] { MostraObservacao(); };
    DbgContatos = GradeDeLeitura(Contatos, {{"datahoracontato", "Data", 0, "dd/mm/yy hh:nn"},
                                            {"ocorrencia", "Ocorrência", 22},
                                            {"documento", "Documento"},
                                            {"situacao", "Situação"},
                                            {"contato", "Falou com", 10}});
    DbgContatos->AoPintar = [](const TRegistro& linha, const TCampo& coluna, TCelula& celula) {
        // Grey is set first, and the return colour touches only records that still wait, which
        // archived ones never do.
        if (linha["arquivado"].Inteiro()) celula.Cor = Cores::TextoSuave;
        if (coluna.Nome() == "situacao" && AguardaRetorno(linha)) PintaRetorno(celula, linha["retornar"].DataHora());
    };
    AoTeclar(DbgContatos, Qt::Key_Return, [this] { AmpliaObservacao(); });
    AoDuploClique(DbgContatos, [this] { AmpliaObservacao(); });
    // The keyboard stays with the grid, where Return opens the whole note.
    Observacao->setFocusPolicy(Qt::NoFocus);
    Observacao->setPlaceholderText("Observação do contato");
}

void TPainelDevedor::Mostra(const TDivida* divida) {
    static const TDevedor ninguem;
    static const TDivida nenhuma{.Devedor = &ninguem};
    divida_ = divida ? divida : &nenhuma;

    const auto& titulos = divida_->Titulos;
    // Looks up the previously chosen title before the rows are rebuilt. If its recno is now at
    // index 3 the cursor goes to row 3; if it was settled or belongs to another client, the first
    // row is taken.
    const auto escolhido = std::ranges::find(titulos, recnoEscolhido_, &TTituloVencido::Recno);
    AbreComLinhas(Titulos, static_cast<int>(titulos.size()),
                  escolhido == titulos.end() ? 0 : static_cast<int>(escolhido - titulos.begin()));
    MostraFicha(divida_->Devedor->Ficha);
    total_->setText(JuntaPreenchidos(
        {"Total " + Formatada(divida_->Total.Valor), "Corrigido " + Formatada(divida_->Total.Corrigido)}));

    // Emptied first: should the query fail, another client's records must not stand under this name.
    Contatos.Fecha();
    // Contatos is closed here, so this blanks the previous client's note and author even if the
    // query below throws.
    MostraObservacao();
    Acordos->Mostra(divida_->Devedor->Ficha);
    // Tests the argument, not divida_, which is never null here: for nobody the query is skipped
    // and the contacts stay closed.
    if (divida) Contatos.AbreEmMemoria(ContatosDoCliente(divida->Devedor->Ficha));
}

void TPainelDevedor::MostraFicha(const TFichaDevedor& ficha) {
    // Titles can be grouped under a blank name, so each of the three labels has a text to stand in
    // for missing data.
    nome_->setText(ficha.Fantasia.trimmed().isEmpty() ? "Títulos sem cliente" : ficha.Fantasia);
    const QString identidade = JuntaPreenchidos({ficha.Nome, ficha.CpfCnpj, ficha.Email});
    identidade_->setText(identidade.isEmpty() ? "Sem dados no cadastro de clientes" : identidade);
    telefones_->setText(ficha.Telefones.isEmpty() ? "Sem telefone" : JuntaPreenchidos(ficha.Telefones));
}

const TTituloVencido* TPainelDevedor::TituloEscolhido() const {
    // The cursor's position serves as index into the debt's titles, because the rows were opened
    // in that order. The pointer belongs to the debt given to Mostra and lasts no longer than it.
    return Titulos.Vazio() ? nullptr : divida_->Titulos.at(Titulos.Posicao());
}

qint64 TPainelDevedor::ContatoEscolhido() const {
    // Returns the plain record number, so a current record gives the same value as its calculated
    // `recno`; for an archived one the answer is 0, not the negative number.
    return Contatos.Vazio() || Contatos["arquivado"].Inteiro() ? 0 : Contatos["registro"].Inteiro();
}

void TPainelDevedor::MostraObservacao() {
    Observacao->DefineTexto(Contatos.Vazio() ? QString() : Contatos["observacao"].Texto());
    // Without a record the author's line turns into a hint about the key that adds one.
    autor_->setText(Contatos.Vazio() ? "Insert registra um contato" : "Registrado por " + Contatos["operador"].Texto());
}

void TPainelDevedor::AmpliaObservacao() {
    // The memo has text only while a contact is current, so past this point `ocorrencia` can be
    // read.
    if (Observacao->Vazio()) return;
    VisualizarTexto({.Texto = Observacao->Texto(), .Titulo = Contatos["ocorrencia"].Texto(), .Controle = DbgContatos});
}

}  // namespace torvic
