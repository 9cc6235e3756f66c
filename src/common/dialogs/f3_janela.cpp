/*
 * Runs the lookup window behind `AjudaF3`: reads rows of a table, narrows them as the user types,
 * and hands back the value of the chosen row or the typed text. `Selecao` builds the query;
 * `Lista` and `Procura` vary it and load it through `Abre`, which keeps it in `aberta_`. Enter and
 * the buttons lead to `Escolhe`, which stores `escolha_` and closes the window. `Rele` and
 * `SegueAlcance` repeat `aberta_` after an edit or a change in the user's limits, and look for the
 * current row again. The target is written by `AjudaF3`, once the window has closed.
 */
#include "common/dialogs/f3_janela.h"

#include "common/chaves/direitos.h"
#include "common/dialogs/apoio.h"
#include "common/dialogs/teclado.h"
#include "common/tabelas/homonimos.h"
#include "common/tabelas/titulos.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/comandos.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// `Abre` compares the rows read with this limit to tell a list that was cut from a whole one.
constexpr int LinhasPorBusca = 50;

/// Columns are read under names of our own, since the caller's may be qualified or repeated.
QString Apelido(int coluna) {
    return "f3coluna" + QString::number(coluna);
}

// A qualified name loses its table first: "clientes.nome" is looked up as "nome", and without a
// title of its own becomes "Nome".
QString Titulo(const TColunaF3& coluna) {
    const QString nome = coluna.Nome.section('.', -1);
    return PrimeiroPreenchido({TituloDaColuna(nome), nome.left(1).toUpper() + nome.mid(1)});
}

// Settles what the rest of the window takes for granted: at least one column, the first of them
// visible, a return column, a connection and the table in lower case. Unnamed columns go before
// anything is numbered, so later indexes count only those that are left.
TAjudaF3 Completo(TAjudaF3 pedido) {
    std::erase_if(pedido.Colunas, [](const TColunaF3& coluna) { return coluna.Nome.isEmpty(); });
    if (pedido.Colunas.empty()) throw TErro("A pesquisa não tem colunas.");
    if (pedido.Colunas[0].Largura <= 0) pedido.Colunas[0].Largura = 100;
    if (pedido.Retorno.isEmpty()) pedido.Retorno = pedido.Colunas[0].Nome;
    if (!pedido.Conexao) pedido.Conexao = &TcDb->Rede;
    pedido.Tabela = pedido.Tabela.toLower();
    return pedido;
}

}  // namespace

// The boxes must exist before the first list is read, and the current value can be sought only in
// a list that opened.
TF3AjudaSql::TF3AjudaSql(TAjudaF3 pedido) : TForm(pedido.Titulo, "F3AjudaSql"), pedido_(Completo(std::move(pedido))) {
    MontaTelaSql();
    Lista(0);
    if (Aberta()) VaiAoAtual();
}

/// Enter keeps what the field has, also where it is a record number or after "Editar".
void TF3AjudaSql::VaiAoAtual() {
    if (const QString atual = ValorAtual(); !atual.isEmpty())
        Query.Localiza([&](const TRegistro& linha) { return Iguais(linha["f3retorno"].Texto(), atual); });
    // Comes after the row was sought, since for a record number the text is the name in the
    // current row.
    caixas_[0]->DefineTexto(TextoInicial());
}

void TF3AjudaSql::MontaTelaSql() {
    TItens caixas;
    std::vector<TColunaGrade> colunas;
    std::vector<int> proporcoes;
    int soma = 0;
    for (int i = 0; const TColunaF3& coluna : pedido_.Colunas) {
        // A hidden column keeps its place with a null, so that `caixas_` and `Colunas` share one
        // index. The first is never null, as `Completo` gave it a width.
        caixas_.push_back(coluna.Largura > 0 ? CriaCaixa(i) : nullptr);
        if (caixas_.back()) {
            caixas.emplace_back(caixas_.back(), coluna.Largura);
            colunas.push_back({Apelido(i), Titulo(coluna)});
            proporcoes.push_back(coluna.Largura);
            soma += coluna.Largura;
        }
        ++i;
    }
    // Brings the widths to per cent of the visible ones, rounding down: 80 and 40 add up to 120
    // and become 66 and 33. The sum cannot be 0, because the first column is visible.
    for (int& proporcao : proporcoes) proporcao = proporcao * 100 / soma;
    DbgF3->Liga(Query, colunas);
    DbgF3->DefineProporcoes(proporcoes);
    DbgF3->LinhaInteira = true;
    DbgF3->setObjectName("DbgF3");
    DbgF3->AoClicarCelula = [this](TCampo&) { caixas_[0]->DefineTexto(Query["f3retorno"].Texto()); };
    if (pedido_.DuploCliqueEscolhe) AoDuploClique(DbgF3, [this] { Escolhe(); });
    SocorroTorvic(DbgF3);
    Monta({Linha(caixas), DbgF3, contagem_});

    const bool podeEditar = !pedido_.TabelaEditor.isEmpty() && TemDireito(pedido_.DireitoEditor);
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { Segue(); }, "Transfere o mais parecido em foco (Alt + S ou Enter)");
    BtAceitar = Rodape()->Adiciona(
        "&Aceite", "teclado", [this] { Aceita(); }, "Aceitar o que foi digitado (Alt + A)");
    BtAceitar->setCheckable(true);
    BtEditar = Rodape()->Adiciona(
        "&Editar", "alterar", [this] { Edita(); },
        podeEditar ? "Acesso a Tabela [" + pedido_.TabelaEditor + "]" : "Acesso a Tabela");
    BtEditar->setEnabled(podeEditar);
    Rodape()->AdicionaSaida("Abortar e Sair (Esc)");
    // A click on a button must leave the focus where it was: `CaixaIntacta` asks whether it is
    // still in the first box.
    for (auto* botao : Rodape()->findChildren<QPushButton*>()) botao->setFocusPolicy(Qt::NoFocus);
    // A requested width of 400 gives 560 pixels; one of 300 would give 435 and is raised to 440.
    DefineTamanho(std::max(pedido_.Largura * 5 / 4 + 60, 440), 480);
}

TEdit* TF3AjudaSql::CriaCaixa(int coluna) {
    auto* caixa = new TEdit;
    caixa->setObjectName(coluna == 0 ? "EditF2" : "EditF2Aux" + QString::number(coluna));
    caixa->setPlaceholderText(Titulo(pedido_.Colunas[coluna]));
    caixa->AoAlterar += [this, coluna] { Procura(coluna); };
    AoEntrar(caixa, [this, coluna] { Lista(coluna); });
    AoTeclar(caixa, Qt::Key_Down, [this] { Foco(DbgF3); });
    AoTeclar(caixa, Qt::Key_Return, [this, coluna] { TeclouEnter(coluna); });
    if (coluna != 0) return caixa;
    caixa->addAction(Icone("busca"), QLineEdit::LeadingPosition);
    AoClicar(caixa, [this, caixa] {
        if (Teclado({.Controle = caixa})) Procura(0);
    });
    return caixa;
}

// With a control, only the field bound to it counts. When it has none this is null, and `AjudaF3`
// writes the text into the control itself.
TCampo* TF3AjudaSql::CampoAlvo() const {
    return pedido_.Controle ? CampoDoControle(pedido_.Controle) : pedido_.Campo;
}

QString TF3AjudaSql::ValorAtual() const {
    if (pedido_.Campo) return pedido_.Campo->Texto();
    return pedido_.Controle ? TextoDoControle(pedido_.Controle) : pedido_.Texto;
}

QString TF3AjudaSql::TextoInicial() const {
    const QString texto = ValorAtual();
    // A name may be a number too.
    if (!pedido_.Campo || Iguais(pedido_.Retorno, pedido_.Colunas[0].Nome)) return texto;
    // A record number is nothing to search by, and 0 is none.
    if (texto == "0") return {};
    return TextoParaInteiro(texto) > 0 ? Query[Apelido(0)].Texto() : texto;
}

// The user's limits are left out here and added by `Abre` at each read, so that a selection kept
// in `aberta_` does not carry old ones. The record number is read only with an editor table, for
// `Edita` and `Rele`.
TSelecao TF3AjudaSql::Selecao(int coluna) const {
    std::vector<TSql> colunas{{"? f3retorno", Identificador(pedido_.Retorno)}};
    for (int i = 0; i < std::ssize(pedido_.Colunas); ++i) {
        colunas.push_back({"? ?", Identificador(pedido_.Colunas[i].Nome), Identificador(Apelido(i))});
    }
    if (pedido_.Empresa) colunas.push_back("empresa f3empresa");
    if (!pedido_.TabelaEditor.isEmpty()) colunas.push_back(Identificador(pedido_.Tabela + ".recno"));
    TSql ordem = Identificador(pedido_.Colunas[coluna].Nome);
    if (pedido_.Empresa) ordem += {",?", FichasParaAEmpresa(*pedido_.Empresa)};
    return {.Tabela = pedido_.Tabela,
            .Colunas = TSql::Junta(colunas, ","),
            .Juncao = pedido_.Juncao,
            .Condicao = pedido_.Condicao,
            .Grupo = pedido_.Grupo,
            .Ordem = ordem,
            .Limite = LinhasPorBusca};
}

/// The user's limits may change while the window is open.
TSelecao TF3AjudaSql::Visivel(TSelecao selecao) const {
    selecao.Condicao.E(Visiveis(pedido_.Tabela));
    return selecao;
}

// Entering a box after a search lists the table whole again, since the search made the SQL differ.
// The column is compared as well: under a fixed `Ordem`, the second and third columns give the
// same SQL, yet the highlight must move.
void TF3AjudaSql::Lista(int coluna) {
    TSelecao selecao = Selecao(coluna);
    if (!pedido_.Ordem.Vazio()) selecao.Ordem = pedido_.Ordem;
    if (coluna > 0) selecao.Limite = 0;
    if (!Aberta() || coluna != colunaAberta_ || selecao.Sql() != aberta_.Sql()) Abre(selecao, coluna);
}

// Starts from the request's own condition and not from `aberta_`, so a search in one box replaces
// that of another instead of adding to it.
void TF3AjudaSql::Procura(int coluna) {
    const TSql campo = Identificador(pedido_.Colunas[coluna].Nome);
    const QString padrao = PadraoDeBusca(*caixas_[coluna]);
    const auto abre = [&](const TSql& busca) {
        TSelecao selecao = Selecao(coluna);
        selecao.Condicao.E(busca);
        Abre(selecao, coluna);
    };
    if (caixas_[coluna]->Vazio()) return abre({});
    abre(NomeComo(campo, padrao));
    // The tables keep the apostrophe of a name. To seek it so takes longer.
    if (Query.Vazio()) abre(NomeSemApostrofoComo(campo, padrao));
}

void TF3AjudaSql::Abre(const TSelecao& selecao, int coluna) {
    const TResultado linhas = LeSql(Visivel(selecao).Sql(), *pedido_.Conexao);
    // Kept only after the read, so that one that throws leaves the selection, the column and the
    // rows in agreement.
    aberta_ = selecao;
    colunaAberta_ = coluna;
    Query.AbreEmMemoria(linhas);
    DbgF3->DestacaColuna(Apelido(coluna));
    // With a limit of 50, 50 rows are announced as the first ones and 49 as a plain count. A limit
    // of 0 means none, and such a list is never called cut.
    const bool cortada = selecao.Limite > 0 && Query.Total() == selecao.Limite;
    contagem_->setText(
        QString(cortada ? "Primeiros %1 registros: digite para achar os demais" : "%1 Registro(s)").arg(Query.Total()));
}

void TF3AjudaSql::Mostrou() {
    caixas_[0]->selectAll();
    if (!Query.Vazio()) return;
    Depois(this, [this] {
        Mensagem({.Texto = "Não existem Itens neste arquivo para selecionar, é necessário que primeiro você cadastre "
                           "os dados nele.",
                  .Cor = Cores::Amarelo,
                  .ControleFoco = caixas_[0]});
    });
}

bool TF3AjudaSql::Teclou(const TTecla& tecla) {
    if (tecla == (Qt::CTRL | Qt::Key_A) || tecla == (Qt::CTRL | Qt::Key_S)) {
        if (tecla.Codigo == Qt::Key_A) Aceita();
        close();
    } else if (tecla.Controle == DbgF3 && tecla == Qt::Key_Up && Query.Posicao() <= 0) {
        Foco(caixas_[0]);
    } else if (tecla.Controle == DbgF3 && tecla == Qt::Key_Return) {
        TeclouEnter(-1);
    } else if (tecla.Controle == DbgF3 && tecla.Escreve()) {
        // Typing starts a search here too, or the Enter that follows would take whichever row was current.
        Foco(caixas_[0]);
        // Entering the box has already listed the table again; the letter then replaces the old
        // text and does not join it.
        caixas_[0]->selectAll();
        caixas_[0]->insert(tecla.Texto);
    } else {
        return false;
    }
    return true;
}

bool TF3AjudaSql::CaixaIntacta() const {
    const TEdit& caixa = *caixas_[0];
    return ControleAtivo() == &caixa && !caixa.isModified() && !caixa.Vazio();
}

void TF3AjudaSql::Segue() {
    // An untouched name is searched first, as Enter in the box does. Otherwise the current row is
    // taken, or the typed text while "Aceite" is down.
    CaixaIntacta() && !BtAceitar->isChecked() ? TeclouEnter(0) : Escolhe();
}

// A `coluna` of -1 comes from the grid and takes the current row without a search. From a box, the
// search runs again so that the rows match its text. When nothing is found, an empty box leaves
// the window open and a filled one is refused.
void TF3AjudaSql::TeclouEnter(int coluna) {
    if (coluna >= 0) Procura(coluna);
    if (Query.Vazio()) {
        if (coluna >= 0 && !caixas_[coluna]->Vazio()) RecusaAusente(coluna);
        return;
    }
    if (coluna == 0) RecusaParecido();
    // Left down, "Aceite" would make `Escolhe` take the typed text instead of the row found.
    BtAceitar->setChecked(false);
    Escolhe();
}

void TF3AjudaSql::RecusaParecido() {
    const QString nome = caixas_[0]->Texto();
    // All that are listed begin with the name.
    if (nome.isEmpty() || caixas_[0]->isModified() || Query[Apelido(0)].Texto().size() <= nome.size()) return;
    caixas_[0]->selectAll();
    if (FichaOculta(pedido_.Tabela, nome)) Recusa(AvisoDeOculta(nome), caixas_[0]);
    const TCampo* campo = CampoAlvo();
    if (campo ? !campo->Alterado() && campo->Texto() == nome : pedido_.Texto == nome) RecusaAusente(0);
}

/// Whoever looks at her paper types on, and without a message the search would take a name of the next title.
void TF3AjudaSql::RecusaAusente(int coluna) {
    TEdit* caixa = caixas_[coluna];
    caixa->selectAll();  // to be typed over
    Recusa(", [" + caixa->Texto() + "] não está nesta lista. Escolha nela outro nome, ou digite o começo dele !!!",
           caixa);
}

// A read-only field still takes a value while its row is being inserted. The current row must stay
// put after this, as `EmpresaDaEscolha` reads the company from it later.
void TF3AjudaSql::Escolhe() {
    const bool digitado = BtAceitar->isChecked();
    if (!digitado && Query.Vazio()) return;
    const TCampo* campo = CampoAlvo();
    if (campo && campo->SomenteLeitura && !campo->Dataset().Incluindo()) {
        Recusa(" o campo [" + campo->Titulo() +
                   "] está definido pra não permitir alteração, sua solicitação não será efetivada.",
               DbgF3);
    }
    escolha_ = digitado ? TValor(caixas_[0]->Texto()) : Query["f3retorno"].Valor();
    accept();
}

void TF3AjudaSql::Aceita() {
    // Clicking again does not release the button, as this presses it anew; an Enter that finds a
    // row does.
    BtAceitar->setChecked(true);
    if (BtEditar->isEnabled()) Edita();
}

void TF3AjudaSql::Edita() {
    // The list need not reach the name that the field has.
    if (CaixaIntacta() && !Iguais(Query[Apelido(0)].Texto(), caixas_[0]->Texto())) {
        Procura(0);
        if (Query.Vazio()) Lista(0);
    }
    TAberturaTabela abertura{.Tabela = pedido_.TabelaEditor,
                             .Direito = pedido_.DireitoEditor,
                             .Posicao = Query[Apelido(0)].Texto(),
                             .Empresa = pedido_.Empresa ? Query["f3empresa"].Texto() : QString(),
                             .Controle = DbgF3};
    if (pedido_.Tabela.contains("senhagr")) {
        abertura.Tabela = pedido_.Tabela;
        abertura.Posicao = Query["recno"].Texto();
    } else if (Iguais(pedido_.TabelaEditor, "fornec")) {
        abertura.Posicao = caixas_[0]->Texto();
    }
    // Taken before the editor opens, to tell its windows from those already there, and a new row
    // from the old ones.
    const std::vector<TForm*> abertos = FormsAbertos();
    ultimo_ = Ultimo()["recno"].Inteiro();
    Navegacao.AbrirTabelaPorNome(abertura);
    Rele();
    // Some editors are not waited for; what was added in one shows once it is closed.
    for (TForm* form : FormsAbertos()) {
        if (std::ranges::find(abertos, form) != abertos.end()) continue;
        connect(form, &QDialog::finished, this, [this] { Protege([this] { Rele(); }); });
    }
}

// Newest means the highest record number. It passes through the same join, condition and limits as
// the list, so a row that could not be chosen is not returned.
TLinha TF3AjudaSql::Ultimo(const TSql& condicao) const {
    TSelecao selecao = Selecao(0);
    selecao.Condicao.E(condicao);
    selecao.Ordem = {"? desc", Identificador(pedido_.Tabela + ".recno")};
    selecao.Limite = 1;
    return LeSql(Visivel(selecao).Sql(), *pedido_.Conexao).Primeira();
}

void TF3AjudaSql::Rele() {
    const qint64 atual = Query.Vazio() ? 0 : Query["recno"].Inteiro();
    const QString nome = atual ? Query[Apelido(0)].Texto() : QString();
    TLinha linha = Ultimo();
    const qint64 ultimo = linha["recno"].Inteiro();
    // If the highest number was 120 and is now 121, row 121 was added. Storing the new one at once
    // keeps a second call, when an editor closes, from counting that row again. A lower number,
    // after a deletion, is no addition.
    const bool incluido = std::exchange(ultimo_, ultimo) < ultimo;
    // Whoever adds a row while choosing means that one, and whoever corrects a name still means its row.
    if (!incluido) linha = Ultimo({"?=?", Identificador(pedido_.Tabela + ".recno"), atual});
    Abre(aberta_, colunaAberta_);
    const qint64 escolhida = linha["recno"].Inteiro();
    if (escolhida == 0) {
        if (atual == 0) return;
        // It was deleted or closed there, and Enter would take the first of the others.
        Foco(caixas_[0]);
        VaiAoAtual();
        return Mostrou();
    }
    const bool listada = Query.Localiza("recno", escolhida);
    const QString novo = linha[Apelido(0)].Texto();
    // Nothing that the user sees has changed, so what is in the box stays.
    if (listada && !incluido && novo == nome) return;
    // Enter seeks what the box says.
    caixas_[0]->DefineTexto(novo);
    caixas_[0]->selectAll();
    if (listada) return;
    // It lies beyond the rows that are listed.
    Procura(0);
    Query.Localiza("recno", escolhida);
}

void TF3AjudaSql::SegueAlcance() {
    // Two companies may have one of that name.
    const auto chave = [this](const TRegistro& linha) {
        return linha["f3retorno"].Texto() + '|' + (pedido_.Empresa ? linha["f3empresa"].Texto() : QString());
    };
    // Read before `Abre` replaces the rows. The record number would not do as a key, since it is
    // selected only when there is an editor table.
    const QString atual = chave(Query.Atual());
    Abre(aberta_, colunaAberta_);
    Query.Localiza([&](const TRegistro& linha) { return chave(linha) == atual; });
}

QString AjudaF3(const TAjudaF3& pedido) {
    TF3AjudaSql janela(pedido);
    if (!janela.Aberta() || !janela.Executa()) return {};
    // Set before the value is written, so that it is already there when the field's rules run. A
    // typed text leaves it empty.
    if (pedido.Empresa) *pedido.Empresa = janela.EmpresaDaEscolha();
    // Written with the window gone, so that the field's own rules may refuse it and move the focus.
    if (TCampo* campo = janela.CampoAlvo()) {
        AtribuiEscolha(*campo, janela.Escolha());
    } else if (pedido.Controle) {
        DefineTextoDoControle(pedido.Controle, janela.Escolha().Texto());
    }
    return janela.Escolha().Texto();
}

}  // namespace torvic
