// What a user may not see, no window shows, and no command touches.

#include <QAbstractItemView>
#include <QComboBox>
#include <QDirIterator>
#include <QFileDialog>
#include <QTableView>
#include <QTreeView>

#include "app/janelas.h"
#include "common/chaves/definicoes.h"
#include "common/chaves/direitos.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/titulos/bordero.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "db/acesso/traslado.h"
#include "reports/visor/visor.h"
#include "support/curioso.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

// The SQL of the fixtures spells the same letters out, so they must change together. No row that
// ANA may see can contain them, in any case, or the search would report it.
constexpr const char* Marca = "ZQX";
/// What each hidden title is worth. Nothing else is, so a total that counts one gives it away.
constexpr int ValorEscondido = 70'000'000;

/// Reads all that is on screen after each try, and notes where it finds the mark.
class TEspiao : public TCurioso {
public:
    TEspiao() : TCurioso([](const QString&) {}) {}

    // The two checks are independent, and an amount gets a place of its own, so one control can be
    // reported for both. Since try_emplace keeps what is there, a later text at the same place is
    // dropped.
    void Confere(const QString& texto, const QString& onde) {
        // Matches amounts from ten million up, such as 70.000.000,00. It is not anchored, so a
        // total of 170.000.000,00 is caught by its tail, while the 100,00 of an ordinary title is
        // not.
        static const QRegularExpression milhoes(R"(\d\d\.\d{3}\.\d{3},\d\d)");
        if (texto.contains(Marca, Qt::CaseInsensitive)) Achados.try_emplace(onde, texto.left(300));
        if (const auto valor = milhoes.match(texto); valor.hasMatch())
            Achados.try_emplace(onde + ", an amount", valor.captured());
    }

    /// By place, the first text that bore it.
    std::map<QString, QString> Achados;

protected:
    // Goes through every visible top-level window and not just the one under trial, since a
    // command may have opened others.
    void Tentou() override {
        for (QWidget* janela : QApplication::topLevelWidgets())
            if (janela->isVisible()) Le(*janela);
    }

    // The modal is read before it is answered, because it may be gone afterwards. Save dialogs are
    // then sent to the program's folder, where Vasculha looks for new files; the rest is left to
    // TCurioso.
    void Atende(QWidget& modal) override {
        Le(modal);
        auto* dialogo = qobject_cast<QFileDialog*>(&modal);
        if (!dialogo || dialogo->acceptMode() != QFileDialog::AcceptSave) return TCurioso::Atende(modal);
        // Without this, saving twice under one name would raise a question about overwriting in
        // the middle of accept.
        dialogo->setOption(QFileDialog::DontConfirmOverwrite);
        // That is the object name in Qt's own file dialog. A native dialog has no such child, and
        // the null pointer would be used on the next line.
        auto* nome = dialogo->findChild<QLineEdit*>("fileNameEdit");
        // Keeps the suggested file name and replaces its folder.
        nome->setText(PastaPrograma() + '/' + QFileInfo(nome->text()).fileName());
        // The accept of QFileDialog is protected while that of QDialog is public and virtual, so
        // the cast reaches the same override.
        static_cast<QDialog&>(*dialogo).accept();
    }

    // Reads the window and all its descendants by three routes: properties for plain controls, the
    // model for lists and drop-downs, and the document for a print preview.
    void Le(QWidget& janela) {
        const QWidgetList filhos = janela.findChildren<QWidget*>();
        for (const QWidget* controle : QWidgetList{&janela} + filhos) {
            // A control on a tab page that is not in front counts as invisible too, so it is read
            // only after a try has brought its page up.
            if (!controle->isVisible()) continue;
            // Controls of the same class without an object name share a place within a window, and
            // only the first find among them is kept.
            const QString onde =
                janela.windowTitle() + ", " + controle->metaObject()->className() + ' ' + controle->objectName();
            // Asking by name avoids a cast for each class. A property that the control lacks
            // yields an invalid QVariant, whose text is empty and matches nothing.
            for (const char* propriedade : {"text", "plainText", "toolTip"})
                Confere(controle->property(propriedade).toString(), onde);
            // The model is read rather than what is painted, so rows scrolled out of view and
            // hidden columns count as shown.
            if (const auto* lista = qobject_cast<const QAbstractItemView*>(controle))
                Le(lista->model(), {}, qobject_cast<const QTreeView*>(lista), onde);
            // The choices of a drop-down are checked even while it is closed.
            if (const auto* combo = qobject_cast<const QComboBox*>(controle)) Le(combo->model(), {}, false, onde);
        }
        if (const auto* visor = dynamic_cast<const TVisorRelatorio*>(&janela))
            Confere(TextoDoDocumento(visor->Documento()), "the preview " + janela.windowTitle());
    }

private:
    // Walks depth first and tolerates a view without a model. Children are sought under column 0,
    // where Qt models keep them by convention, and only for trees: a table model that ignores the
    // parent would report the same rows again and recurse without end.
    void Le(const QAbstractItemModel* itens, const QModelIndex& pai, bool arvore, const QString& onde) {
        for (int linha = 0; itens && linha < itens->rowCount(pai); ++linha) {
            for (int coluna = 0; coluna < itens->columnCount(pai); ++coluna) {
                const QModelIndex item = itens->index(linha, coluna, pai);
                Confere(item.data().toString(), onde);
                if (arvore && coluna == 0) Le(itens, item, arvore, onde);
            }
        }
    }
};

// The derived fixtures decide where the mark stands and what ANA may see; the search itself is the
// same for all of them.
class TBuscaDaMarca : public TTesteDeJanela {
protected:
    /// Works the window, and reads what it printed and wrote too.
    auto Vasculha() {
        // File times may be coarser than the clock. A file written at 10:20:05.4 may be stamped
        // 10:20:05, which would seem older than a start at 10:20:05.2 without the second taken
        // off.
        const QDateTime inicio = QDateTime::currentDateTime().addSecs(-1);
        TEspiao espiao;
        espiao.Explora(GetParam().Abre);
        // Printouts are read after the walk has ended. They share one place, so only the first
        // with the mark is reported.
        for (const auto& impresso : impressoras_.Impressos)
            espiao.Confere(TextoDoDocumento(impresso.Documento), "paper");
        for (const QByteArray& trabalho : impressoras_.Fila->Trabalhos) espiao.Confere(trabalho, "the raw printer");
        QDirIterator arquivos(PastaPrograma(), QDir::Files, QDirIterator::Subdirectories);
        while (arquivos.hasNext()) {
            const QString caminho = arquivos.next();
            // The windows before this one have read theirs.
            if (arquivos.fileInfo().lastModified() < inicio) continue;
            // Latin-1 turns each byte into one character, so the mark can be sought in a file of
            // any format. A PDF usually compresses its text and needs to be unpacked first.
            espiao.Confere(caminho.endsWith(".pdf") ? TextoDoPdf(caminho) : QString::fromLatin1(LeArquivo(caminho)),
                           caminho);
        }
        return espiao.Achados;
    }

    /// Writes the mark in every text that is still blank.
    static void PreencheVazias(const QString& tabela, const TSql& condicao, const QStringList& menos = {}) {
        // The columns are asked of the server, so one added to the schema is filled without a
        // change here. Those named in menos are spared, whatever their case.
        std::vector<TSql> textos;
        for (const TLinha& coluna : LeSql({"show columns from ?", Identificador(tabela)})) {
            const TSql nome = Identificador(coluna[0].Texto());
            // Takes varchar from 20 characters up and every kind of blob: varchar(20) and
            // mediumblob pass, varchar(19) does not. The anchor binds the first alternative only.
            static const QRegularExpression largo(R"(\Avarchar\(([2-9]\d|\d{3,})\)|blob)");
            if (coluna[1].Texto().contains(largo) && !menos.contains(coluna[0].Texto(), Qt::CaseInsensitive))
                textos.push_back({"?=if(coalesce(?,'')='',?,?)", nome, nome, Marca, nome});
        }
        // Null and empty values become the mark, and others keep their text. The table needs at
        // least one matching column, or the set clause would be empty.
        Sql({"update ? set ? where ?", Identificador(tabela), TSql::Junta(textos, ","), condicao});
    }
};

/// ANA may do everything but see another company, another seller's clients or a colleague's titles. The clients VENUS
/// and MARTE are kept from her too, though titles of hers name them.
class Limites : public TBuscaDaMarca {
protected:
    // The order matters: all rows first, then the mark in their blanks, then the limits on ANA,
    // and the snapshot at the very end.
    Limites() {
        Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
        // Leaves ACME as the sole client, so that the condition fantasia<>'ACME' in
        // PreencheEscondidas later meets just the rows added here.
        Sql("delete from cliente where fantasia<>'ACME'");
        // SOL is out of reach by its company and LUA by its seller. VENUS carries no mark in the
        // name, which ANA's own title may show; the mark goes into the blank columns of her record
        // instead.
        for (const char* tabela : {"cliente", "clipot"}) {
            Sql(
                {"insert into ? (fantasia,empresa,vendedor) values ('ZQX SOL','FILIAL',''),('ZQX LUA','MATRIZ','RUI "
                 "LIMA'),('VENUS','MATRIZ','RUI LIMA')",
                 Identificador(tabela)});
        }
        Sql("insert into contat (fantasia,contato) values ('ZQX SOL','ZQX'),('ZQX LUA','ZQX'),('VENUS','ZQX')");
        Sql("insert into fornec (fantasia,empresa) values ('ZQX SUL','FILIAL'),('MARTE','FILIAL')");
        Sql("insert into agenda (vendedor,fantasia,datainicio) values ('ANA SOUZA','VENUS','2024-03-11 10:00')");
        LancaBoleto({.Cliente = "VENUS", .Documento = "DC"});
        LancaBoleto({.Tipo = TTipoTitulo::Pagar, .Cliente = "MARTE", .Documento = "DC"});

        // One set of hidden titles goes to each history table, picked by its document, and the set
        // made after the loop stays in recpag.
        for (const char* historico : {"hstconta", "hstcobra"}) {
            LancaEscondidos();
            MoveRegistros({.Origem = "recpag", .Destino = historico, .Condicao = "documento='ZQX'"});
        }
        LancaEscondidos();
        // Carries id_titulo along, so each row points back to its hidden title. The document ends
        // in the mark, which lets Escondidas count the row.
        Sql("insert into bordero (cliente,empresa,documento,datavencimento,ocorrencia,id_titulo) select "
            "cliente,empresa,'CO-01/01ZQX',datavencimento,'Pendente',id_titulo from recpag where documento='ZQX' and "
            "tipo='2'");
        // The client is one that ANA may see, so the company alone hides these rows.
        for (const char* tabela : {"ocorreu", "ocorreuhst"})
            Sql({"insert into ? (cliente,empresa,contato) values ('ACME','FILIAL','ZQX')", Identificador(tabela)});
        // Company and client are both open to ANA here; the activity is hidden only because it is
        // private to RUI.
        for (const char* tabela : {"atendcli", "concluid"}) {
            Sql(
                {"insert into ? set numero='AT-00000009/a0',privado='T',empresa='MATRIZ',cliente='ACME',"
                 "atendente='RUI',responsavel='RUI',resumoproblema='ZQX',inicio='2024-03-14'",
                 Identificador(tabela)});
        }
        Sql("insert into andamat set numero='AT-00000009/a0',atendente='RUI',inicio='2024-03-14',andamento='ZQX'");
        PreencheEscondidas();
        AtualizaBordero();
        LimitaAna();
        escondidas_ = Escondidas();
    }

    /// Those that are gone or changed.
    QStringList EscondidasAlteradas() const { return (escondidas_ - Escondidas()).values(); }

private:
    /// A title of each type in the other company, and one that a colleague wrote.
    static void LancaEscondidos() {
        using enum TTipoTitulo;
        for (const TTipoTitulo tipo :
             {Receber, Recebido, Pagar, Pago, Perdido, NaoPagar, ComissaoPagar, ComissaoPaga}) {
            TTitulo titulo{
                .Tipo = tipo, .Documento = Marca, .DataVencimento = HojeDoTeste - 10, .ValorPrevisto = ValorEscondido};
            if (EhQuitado(tipo)) titulo.DataPagamento = HojeDoTeste, titulo.ValorReal = ValorEscondido;
            // The first copy is hidden by its company and the second by its operator, so a window
            // that honours just one of the two rules is found out. Eight types make sixteen titles
            // a call.
            titulo.Empresa = "FILIAL";
            LancaBoleto(titulo);
            titulo.Empresa = "MATRIZ";
            titulo.Operador = "RUI";
            LancaBoleto(titulo);
        }
    }

    /// Whatever of them is shown then bears the mark.
    static void PreencheEscondidas() {
        // Each condition must leave out what ANA may see. That of clipot goes by seller or
        // company, since the entry ClientePotencial adds LUA, a prospect that stays open to her.
        const std::pair<const char*, TSql> lugares[] = {
            {"cliente", "fantasia<>'ACME'"}, {"clipot", "vendedor='RUI LIMA' or empresa='FILIAL'"},
            {"fornec", "empresa='FILIAL'"},  {"empresa", "descricao='FILIAL'"},
            {"recpag", "documento='ZQX'"},   {"hstconta", "documento='ZQX'"},
            {"hstcobra", "documento='ZQX'"},
        };
        for (const auto& [tabela, condicao] : lugares) PreencheVazias(tabela, condicao);
    }

    static void LimitaAna() {
        QStringList negados{"cprverusuariologado", "cliveroutrovendedor", "utilitarioconfigurar",
                            "utilitariodireitos",  "vendedoralterar",     "vendedorincluir"};
        // Every right whose caption begins with "Exclu" is denied as well, so one added later is
        // covered without being named here.
        for (const TDefinicao& direito : SenhaBase().Todas())
            if (direito.Rotulo().startsWith("Exclu")) negados << direito.Nome;
        // A single update writes all rows, F for those listed and T for the rest, so nothing of an
        // earlier state remains.
        Sql({"update vensenblob set status=if(nome in (?),'F','T')", negados});
        Sql("update vendedor set tipousuario=if(apelido='ANA','USUARIO','SUPERVISOR')");
        // A row here restricts: it leaves ANA with MATRIZ, while an empty table, as in SemLimites,
        // opens all companies to her.
        Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
        // The session is set and reloaded after the database has changed; the other way round it
        // would go on with the rights and companies it had before.
        Variaveis.TipoUsuarioAtivo = "USUARIO";
        CarregaDireitos(IdDeAna);
        CarregaConfiguracoes();
        MontaEmpresasVisiveis();
    }

    static QSet<QString> Escondidas() {
        QSet<QString> linhas;
        for (const char* tabela : {"cliente", "clipot", "contat", "fornec", "recpag", "hstconta", "hstcobra", "bordero",
                                   "ocorreu", "ocorreuhst", "atendcli", "concluid", "andamat"}) {
            // The table's name in front keeps equal rows of two tables apart in the set. The
            // brackets make a QString of the right side first, as two plain C strings cannot be
            // added.
            for (const QString& linha : TextosDasLinhas(LeSql({"select * from ?", Identificador(tabela)})))
                if (linha.contains(Marca)) linhas << tabela + (": " + linha);
        }
        return linhas;
    }

    // Rows are kept as whole texts, so a changed one is missing from the later set just like a
    // deleted one. Rows that were added go unreported.
    QSet<QString> escondidas_;
};

TEST_P(Limites, HoldInEveryWindowPrintoutAndFile) {
    EXPECT_THAT(Vasculha(), testing::IsEmpty());
    EXPECT_THAT(EscondidasAlteradas(), testing::IsEmpty());
}

/// Has the other company taken from the user after each try, with whatever that opened still on screen.
class TTestemunha : public TEspiao {
public:
    // Emptying the table lifts the limit. It must run before the walk starts, because Limites
    // leaves ANA restricted, and again after each reading.
    static void Devolve() {
        Sql("delete from visiemp");
        Segue();
    }

private:
    // Queued events are handled before anyone reads the screen, so that open windows have had the
    // chance to follow the new reach.
    static void Segue() {
        AtualizaAlcance();
        QCoreApplication::processEvents();
    }

    // The first try does nothing, so the window is also checked as it opened, before any button is
    // pressed.
    std::vector<TTentativa> Tentativas(QWidget& janela) override {
        std::vector<TTentativa> tentativas = Botoes(janela);
        tentativas.insert(tentativas.begin(), {"opening", &janela, [] {}});
        return tentativas;
    }

    void Insiste(QWidget&) override {}

    // Passes over the reading in TEspiao: while a modal is answered ANA still has both companies,
    // and what it shows of the other is no leak.
    void Atende(QWidget& modal) override { TCurioso::Atende(modal); }

    // Takes the company away, reads what is still on screen, and gives it back so that the next
    // try starts with both again.
    void Tentou() override {
        Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
        Segue();
        for (QWidget* janela : QApplication::topLevelWidgets())
            if (janela->isVisible() && !Espera(*janela)) Le(*janela);
        Devolve();
    }

    /// A preview is paper, and nothing is taken from under an edit, a panel that works on the list or a drop-down.
    static bool Espera(const QWidget& janela) {
        // A table that is visible but disabled is taken as the sign of a panel at work on it.
        const auto parada = [](const QTableView* lista) { return lista->isVisible() && !lista->isEnabled(); };
        return dynamic_cast<const TVisorRelatorio*>(&janela) || janela.windowType() == Qt::Popup ||
               EdicaoAberta(janela) || std::ranges::any_of(janela.findChildren<QTableView*>(), parada);
    }
};

TEST_P(Limites, AreFollowedByAWindowThatIsOpen) {
    TTestemunha testemunha;
    testemunha.Devolve();
    testemunha.Explora(GetParam().Abre);
    EXPECT_THAT(testemunha.Achados, testing::IsEmpty());
}

/// The settings see the whole firm, and take a right of their own.
std::vector<TJanela> JanelasDeQuemTrabalha() {
    std::vector<TJanela> janelas(std::begin(Janelas), std::end(Janelas));
    // Goes by the exact name, so renaming that entry would bring it into the suite without notice.
    std::erase_if(janelas, [](const TJanela& janela) { return QString(janela.Nome) == "Configuracao"; });
    return janelas;
}

INSTANTIATE_TEST_SUITE_P(, Limites, testing::ValuesIn(JanelasDeQuemTrabalha()), testing::PrintToStringParamName());

/// ANA may see no client's record, but still chooses clients by name.
class SoNomes : public TBuscaDaMarca {
protected:
    SoNomes() {
        for (const char* tabela : {"cliente", "clipot"}) {
            Sql({"insert into ? (fantasia,empresa) values ('VENUS','MATRIZ')", Identificador(tabela)});
            // Blanked first, because PreencheVazias spares columns that hold text and these would
            // then go without the mark.
            Sql({"update ? set endereco='',bairro='',cidade=''", Identificador(tabela)});
            // Whoever deals with the client is shown the notice.
            PreencheVazias(tabela, "true", {"nome", "historico", "vendedor", "formapagamento"});
        }
        // The lower-case mark in the address is found too, as Confere ignores case.
        Sql("insert into contat (fantasia,contato,email) values ('ACME','ZQX','zqx@a.br')");
        DefineDireito("aeivercliente", false);
        DefineDireito("clientepotencialver", false);
        // The telephone list has a right of its own, and shows them.
        DefineDireito("agendaver", false);
    }
};

TEST_P(SoNomes, ShowNothingElseOfTheClient) {
    EXPECT_THAT(Vasculha(), testing::IsEmpty());
}

std::vector<TJanela> JanelasQueEscolhemClientes() {
    // A name that matches no entry simply yields no test, so a rename in Janelas has to be
    // repeated here.
    const QStringList nomes{"VidaDoCliente", "Visitas", "Organizador", "Atividade", "CondicoesDePagamento", "Email"};
    std::vector<TJanela> janelas(std::begin(Janelas), std::end(Janelas));
    std::erase_if(janelas, [&](const TJanela& janela) { return !nomes.contains(janela.Nome); });
    return janelas;
}

INSTANTIATE_TEST_SUITE_P(, SoNomes, testing::ValuesIn(JanelasQueEscolhemClientes()), testing::PrintToStringParamName());

using SemLimites = Limites;

// The counterpart that gives the empty results their worth: with all limits lifted, the same
// search over the same rows must find both the mark and a hidden amount. The alias gives the
// fixture a second suite name, so this runs for its own short list and not for every window.
TEST_P(SemLimites, TheSameSearchFindsTheRows) {
    Sql("delete from visiemp");
    Sql("update vensenblob set status='T'");
    CarregaDireitos(IdDeAna);
    MontaEmpresasVisiveis();
    const auto achados = Vasculha();
    // The second text fits any total in whole millions, such as 70.000.000,00 or 140.000.000,00.
    for (const QString texto : {Marca, ".000.000,00"}) {
        EXPECT_TRUE(std::ranges::any_of(achados, [&](const auto& achado) { return achado.second.contains(texto); }))
            << qPrintable(texto);
    }
}

INSTANTIATE_TEST_SUITE_P(, SemLimites,
                         testing::Values(TJanela{"VidaDoCliente", [] { Navegacao.VidaMostrar("ACME", "MATRIZ", 0); }}),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
