/*
 * Builds the labelled controls for the fields of one record, singly or in ready groups such as an
 * address. A list made by `Lista` is filled from its table, may open that table for editing, and
 * notes in `escolhas_` which row stood behind the name that the field took. `SegueEscolhas` uses
 * these notes to follow a row that was renamed meanwhile, so it has to run before the record is
 * saved. The handlers hold on to the dataset, which must outlive the controls.
 */
#include "registry/base/campos.h"

#include <QCompleter>

#include "common/imagens/foto.h"
#include "common/pessoal/pessoal.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/rotulo_tabela.h"
#include "core/estado/configuracoes.h"
#include "core/navegacao.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"
#include "platform/widgets/controles/lista_em_dia.h"
#include "platform/widgets/form.h"
#include "registry/cnpj/consulta_cnpj.h"

namespace torvic {
namespace {

/// How the table behind a list is opened for editing. Most have no menu entry, and are reached only from here.
struct TEditorDaLista {
    // What the navigation is asked to open, which need not be the table of the list: `ccustop`
    // leads to `centroresultados`.
    const char* Nome;
    const char* Direito = "";
};

// The key is the table that the list reads. One that is absent here, as `empresa` is, gives a list
// without F4.
const QHash<QString, TEditorDaLista> Editores{
    {"atividad", {"atividad"}},
    {"bairro", {"bairro"}},
    {"ccustop", {"centroresultados", "cprvercprincipal"}},
    {"ccustos", {"ccustos", "cprvercsecundario"}},
    {"cidade", {"cidade", "cidadever"}},
    {"ciente", {"origemindicacao", "origemindicacaover"}},
    {"convenio", {"planosaude"}},
    {"dentista", {"dentista"}},
    {"espdente", {"espdente"}},
    {"estado", {"estado", "estadover"}},
    {"formapag", {"formapag", "formapagamentover"}},
    {"funcao", {"funcao"}},
    {"indica", {"indicacao"}},
    {"pais", {"pais"}},
    {"profissao", {"profissao"}},
    {"setor", {"setor", "ostrelaorganizersetorver"}},
    {"situacao", {"situacao"}},
    {"tipocli", {"tipocli"}},
    {"vendedorgruposalario", {"vendedorgruposalario"}},
};

/// Offers the rest of a word, not further ones: where the list has only SANTOS DUMONT, SANTOS is another city.
class TRestoDaPalavra : public QCompleter {
public:
    explicit TRestoDaPalavra(QComboBox* combo) : QCompleter(combo->model(), combo) {
        setCompletionMode(InlineCompletion);
        setCaseSensitivity(Qt::CaseInsensitive);
    }

    // With SANTOS DUMONT in the list, SANT leaves "OS DUMONT" over, and the whole name is offered.
    // SANTOS leaves " DUMONT", which starts with a space, so the typed text itself comes back and
    // nothing is added to it. After SANTOS and a space, the whole name is offered again.
    QString pathFromIndex(const QModelIndex& item) const override {
        const QString nome = QCompleter::pathFromIndex(item), digitado = completionPrefix();
        return nome.mid(digitado.size()).startsWith(' ') ? digitado : nome;
    }
};

}  // namespace

TItem TCamposFicha::Texto(const QString& rotulo, const QString& campo, int peso) const {
    return {rotulo, Cria<TEdit>(campo, TOpcoesEdit{.Maiusculas = true}), peso};
}

TItem TCamposFicha::Livre(const QString& rotulo, const QString& campo, int peso) const {
    return {rotulo, Cria<TEdit>(campo), peso};
}

TItem TCamposFicha::Edit(const QString& rotulo, const QString& campo, const TOpcoesEdit& opcoes) const {
    ficha_[campo].Rotulo = rotulo;
    return {rotulo, Cria<TEdit>(campo, opcoes)};
}

TItem TCamposFicha::Numero(const QString& rotulo, const QString& campo, const TOpcoesNumero& opcoes) const {
    ficha_[campo].Rotulo = rotulo;
    return {rotulo, Cria<TEditNumero>(campo, opcoes)};
}

TItem TCamposFicha::Data(const QString& rotulo, const QString& campo) const {
    ficha_[campo].Rotulo = rotulo;
    return {rotulo, Cria<TEditData>(campo)};
}

TItem TCamposFicha::Documento(const QString& campo, TDocumentoFiscal tipo) const {
    // The handler holds only a copy of `tipo`, and so does not depend on this object.
    ficha_[campo].AoDigitar = [tipo](const QString& texto) { return DocumentoFormatado(tipo, texto); };
    const bool cpf = tipo == TDocumentoFiscal::Cpf;
    // The widths count the punctuation: 11 digits and 3 signs for a CPF, 14 characters and 4 signs
    // for a CNPJ.
    return Edit(cpf ? "CPF" : "CNPJ", campo, {.Largura = cpf ? 14 : 18});
}

TItem TCamposFicha::Marca(const QString& rotulo, const QString& campo) const {
    auto* marca = new TCheck(rotulo, ficha_, campo);
    // `TCadastro::ControleDoCampo` finds a control by this name, and searches in lower case, so
    // `campo` must be in lower case too.
    marca->setObjectName(campo);
    return marca;
}

TItem TCamposFicha::Ativo(const QString& rotulo) const {
    const TItem marca = Marca(rotulo, "ativo");
    // `TCadastro::keyPressEvent` reads this: an Enter that brings the focus here takes it on to
    // the next control.
    marca.Controle->setProperty(PassaNoEnter, true);
    return marca;
}

TItem TCamposFicha::Memo(const QString& rotulo, const QString& campo) const {
    return {rotulo, Cria<TMemo>(campo)};
}

TItem TCamposFicha::Combo(const QString& rotulo, const QString& campo, const TOpcoesCombo& opcoes) const {
    return {rotulo, Cria<TCombo>(campo, opcoes)};
}

// An editable list also accepts names that its table lacks, and a closed one does not. That
// difference decides the completer, the blank line, and what `SegueEscolhas` does once the chosen
// row is gone.
TItem TCamposFicha::Lista(const QString& rotulo, const QString& campo, TOrigemLista origem, TOpcoesCombo opcoes) const {
    auto* combo = Cria<TCombo>(campo, opcoes);
    if (opcoes.Editavel) combo->setCompleter(new TRestoDaPalavra(combo));
    // Nobody can clear a closed list by typing, so it gets a blank line. This has to be set before
    // the handlers below copy `origem`.
    origem.LinhaEmBranco = !opcoes.Editavel;
    LeAoUsar(combo, [combo, origem] { PreencheCombo(combo, origem); });
    // Notes the row by its `recno`, which stays the same when the name changes. Of several rows
    // with one name the lowest counts; with no such row `min` gives null, and `SegueEscolhas`
    // leaves the field alone.
    ficha_[campo].AoMudar += [escolhas = escolhas_, origem, livre = opcoes.Editavel](TCampo& mudado) {
        const TValor recno = LeSql({"select min(recno) from ? where ?=?", Identificador(origem.Tabela),
                                    Identificador(origem.Campo), mudado.Valor()})
                                 .Valor();
        (*escolhas)[&mudado] = {origem, recno, livre};
    };
    const TItem item{rotulo, combo};
    if (!Editores.contains(origem.Tabela)) return item;

    // Copies this object rather than its address, so that the handler may outlive it; the copy
    // writes to the same `escolhas_`. The table opens at the name on show, and the list is filled
    // anew afterwards, as its rows may have changed.
    const auto edita = [*this, combo, origem] {
        const TEditorDaLista editor = Editores[origem.Tabela];
        const TCampo* empresa = ficha_.AchaCampo("empresa");
        Navegacao.AbrirTabelaPorNome({.Tabela = editor.Nome,
                                      .Direito = editor.Direito,
                                      .Posicao = combo->Texto(),
                                      .Empresa = empresa ? empresa->Texto() : QString(),
                                      .Controle = combo});
        PreencheCombo(combo, origem);
        // A name changed in the table has reached the stored row, but not what was chosen since.
        ficha_.EmEdicao() ? SegueEscolhas() : ficha_.Recarrega();
    };
    LigaRotuloATabela(combo, rotulo + " (F4)", edita);
    AoTeclar(combo, Qt::Key_F4, edita);
    return item;
}

// Say that row 7 was chosen as CENTRO, and a colleague renames it CENTRO VELHO before the record
// is saved. No row is called CENTRO any more, so row 7 is read again and the field becomes CENTRO
// VELHO. Had row 7 been deleted, a closed list would refuse at the field, and an editable one
// would keep CENTRO as typed text.
void TCamposFicha::SegueEscolhas() const {
    for (const auto& [campo, escolha] : *escolhas_) {
        const auto& [origem, recno, livre] = escolha;
        // Passed over are a field not altered in this edit, an empty one, a name that had no row
        // when it was entered, and a name that the table still has, even if another row bears it
        // now. The query comes last, so that the cheap tests spare it.
        if (!campo->Alterado() || campo->Vazio() || recno.Nulo() || Existe(origem.Tabela, origem.Campo, campo->Texto()))
            continue;
        const TValor atual =
            LeSql({"select ? from ? where recno=?", Identificador(origem.Campo), Identificador(origem.Tabela), recno})
                .Valor();
        ExigeNoCampo(livre || !atual.Vazio(), campo->Nome(),
                     ", [" + campo->Texto() + "] foi excluído da tabela. Escolha outro !!!");
        if (!atual.Vazio()) *campo = atual;
    }
}

TItem TCamposFicha::Sugestoes(const QString& rotulo, const QString& campo, const TOrigemLista& origem) const {
    return Lista(rotulo, campo, origem, {.Editavel = true, .Maiusculas = true});
}

TItem TCamposFicha::Empresa() const {
    // Without `coalesce`, a company whose `ativo` is null would fail the comparison and drop out
    // of the list.
    return Lista("Empresa", "empresa",
                 {"empresa", "descricao", TSql("coalesce(ativo,'')<>'N'").E(DeEmpresaVisivel("descricao"))},
                 {.Largura = 15});
}

// Made without `Lista`, so the choice is not noted in `escolhas_`, and `SegueEscolhas` does not
// follow a seller who is renamed during the edit.
TItem TCamposFicha::Vendedor() const {
    auto* combo = Cria<TCombo>("vendedor", TOpcoesCombo{});
    LeAoUsar(combo, [combo] {
        // The empty name lets the field be cleared. Sellers who share a name appear once, since
        // the list holds names only.
        QStringList nomes{""};
        for (const TVendedorAtivo& vendedor : VendedoresAtivos()) nomes << vendedor.Nome;
        nomes.removeDuplicates();
        std::ranges::sort(nomes, {}, ParaBusca);
        combo->DefineItens(nomes);
    });
    return {Configuracoes.TituloVendedor, combo};
}

TItem TCamposFicha::CnpjComConsulta() const {
    const TItem cnpj = Documento("cgc", TDocumentoFiscal::Cnpj);
    // Shared by the button and the state handler. It lasts through repeated queries in one edit,
    // and is emptied when the edit ends, so that nothing passes to the next record.
    const auto usados = std::make_shared<TDadosCnpj>();
    ficha_.AoMudarEstado += [&ficha = ficha_, usados] {
        if (!ficha.EmEdicao()) usados->clear();
    };
    QPushButton* botao = Botao(
        "Consultar", "busca",
        [&ficha = ficha_, usados] {
            // What was just typed has to reach the record before the query reads it.
            ficha.Descarrega();
            TConsultaCnpj(ficha, *usados).Executa();
        },
        "Consultar o CNPJ (F3)");
    botao->setFocusPolicy(Qt::NoFocus);
    botao->setEnabled(TConsultaCnpj::Disponivel());
    // F3 goes through the button, since `click` does nothing on a disabled one: where the query is
    // not available, the key is dead too. `findChild` looks only beneath `Controle`, so the edit
    // must lie inside it.
    AoTeclar(cnpj.Controle->findChild<TEdit*>(), Qt::Key_F3, [botao] { botao->click(); });
    return {Linha({cnpj, botao}), 0};
}

TItem TCamposFicha::Uf(const QString& campo) const {
    return Lista("UF", campo, {"estado", "codigo"}, {.Largura = 3});
}

// The field names are parameters, so that a record may hold more than one address. District and
// city may be new names, but the state must be one of the list.
QWidget* TCamposFicha::Localidade(const QString& bairro, const QString& cidade, const QString& uf,
                                  const QString& cep) const {
    return Linha({Sugestoes("Bairro", bairro, {"bairro", "bairro"}), Sugestoes("Cidade", cidade, {"cidade", "cidade"}),
                  Uf(uf), Edit("CEP", cep, {.Largura = 10})});
}

QWidget* TCamposFicha::Endereco() const {
    return Grupo(
        "Endereço",
        {Linha({Texto("Endereço", "endereco", 3), Edit("Número", "numero", {.Largura = 7, .Maiusculas = true}),
                Texto("Complemento", "referencia", 2), Lista("País", "pais", {"pais", "pais"}, {.Largura = 10})}),
         Localidade("bairro", "cidade", "uf", "cep")});
}

QWidget* TCamposFicha::DiasPagar() const {
    TItens prazos;
    // The record needs all seven fields, `diaspagar1` to `diaspagar7`: for 3 the label is "3ª
    // parcela" and the field `diaspagar3`.
    for (int i = 1; i <= 7; ++i) {
        const QString numero = QString::number(i);
        prazos.push_back(Numero(numero + "ª parcela", "diaspagar" + numero, {.Casas = 0, .Largura = 8}));
    }
    return Grupo("Prazos de pagamento, em dias", {Linha(prazos)});
}

TItem TCamposFicha::Imagem(const QString& titulo, const QString& campo) const {
    auto* imagem = Cria<TImagem>(campo);
    imagem->setMinimumHeight(150);
    auto* escolher = Botao("Escol&her", "foto", [imagem] {
        TFrmTcFoto::SalvarFotoBanco({.Largura = 1200, .Altura = 1200, .Imagem = imagem, .Gravar = false});
    });
    auto* remover = Botao("Remo&ver", "limpar", [imagem] {
        // With no picture there is nothing to remove, and the control is left untouched.
        if (!imagem->Vazio()) imagem->DefineImagem({});
    });
    // Enter walks through the fields, and would press a button that it met.
    for (QPushButton* botao : {escolher, remover}) botao->setFocusPolicy(Qt::NoFocus);
    return {Grupo(titulo, {imagem, Linha({escolher, remover})}), 0};
}

}  // namespace torvic
