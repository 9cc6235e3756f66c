// A seeded random walk over the collection desk, while a colleague enters payments, corrections and new titles at
// another workstation: whatever the list does, a hurried hand must reach whom it was meant for.

#include <random>

#include "app/passeio/sementes.h"
#include "common/sessao/listas.h"
#include "core/navegacao.h"
#include "finance/cobranca/cobranca.h"
#include "finance/cobranca/form_contato.h"
#include "finance/titulos/titulo.h"
#include "support/consultas.h"
#include "support/gestos_grade.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

// The clerk works through keys and fields of the open desk, while the colleague writes straight to
// the tables. Checks compare what the desk shows, opens or saves with the name or number noted
// before the keys were pressed.
class PasseioDaMesa : public TTesteComUsuario, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDaMesa() : dados_(GetParam()) {
        Sql("insert into empresa (id_empresa,descricao,ativo) values (2,'FILIAL','S')");
        MontaEmpresasVisiveis();
        // Each name has the shorter ones within it. The sample client has the first one's id.
        Sql("delete from cliente");
        // The client with id n has n letters, so AAA is the third and lies within nine longer
        // names. A search that stops at the first partial match would choose the wrong one.
        Sql("insert into cliente (id_cliente,fantasia) select seq,repeat('A',seq) from seq_1_to_12");
        for (int i = 0; i < 30; ++i) Lanca();
        // Stands in for the opening of a title and only notes its number, which ProcuraTitulo
        // compares. Half the time the title is paid meanwhile, so it may have left the list when
        // she returns.
        Navegacao.AbrirDocumentoVinculado = [this](const TAberturaDocumento& pedido) {
            aberto_ = pedido.Documento.toLongLong();
            if (Sorteia(2)) Paga(aberto_);
        };
        robo_.Tolera("");
        AbreCobranca();
        mesa_ = FormAberto<TCobranca>();
    }
    ~PasseioDaMesa() override { mesa_->close(); }

    // Gives 0 to quantos - 1, so a bare Sorteia(3) as a condition holds two times in three.
    int Sorteia(int quantos) { return static_cast<int>(dados_() % static_cast<unsigned>(quantos)); }
    // May well name a title that is paid already.
    qint64 UmTitulo() { return 1 + Sorteia(Valor("select max(recno) from recpag").toInt()); }

    // Due from 1 to 60 days before the test's day, so each title is overdue from the start.
    void Lanca() {
        const qint64 recno =
            InsereTitulo({.Tipo = TTipoTitulo::Receber,
                          .Empresa = Sorteia(3) ? "MATRIZ" : "FILIAL",
                          .Cliente = Valor({"select fantasia from cliente where id_cliente=?", 1 + Sorteia(12)}),
                          .DataVencimento = HojeDoTeste - 1 - Sorteia(60),
                          .ValorPrevisto = 10 + Sorteia(500)});
        // The number follows from the `recno`, known only after the insert. ProcuraTitulo can so
        // type the number of any title without reading it.
        Sql({"update recpag set numerodocumento=70000+recno where recno=?", recno});
    }
    static void Paga(qint64 recno) { Sql({"update recpag set tipo='4' where recno=?", recno}); }

    // Draws 4 and 5 do nothing, so the colleague rests a third of the time.
    void Colega() {
        const qint64 recno = UmTitulo();
        switch (Sorteia(6)) {
            case 0: return Lanca();
            case 1: return Sql({"update recpag set valorprevisto=? where recno=?", 10 + Sorteia(500), recno});
            case 2: return Sql({"update recpag set empresa='FILIAL' where recno=?", recno});
            case 3: return Paga(recno);
            default: return;
        }
    }

    /// She may type on before the list is read again.
    void Digita(const QString& texto) {
        // The member hides the free function, hence the qualified name. When the events are not
        // run, the next keys meet a list that may still be the old one.
        torvic::Digita(*mesa_, texto);
        if (Sorteia(2)) QCoreApplication::processEvents();
    }
    QString Escolhido() const { return mesa_->Clientes.Vazio() ? QString() : mesa_->Clientes["cliente"].Texto(); }

    /// Opens the title of that number or, when it is no longer on the list, none.
    void ProcuraTitulo() {
        const qint64 recno = UmTitulo();
        diario_ << QString("searches for %1").arg(70000 + recno);
        // Cleared first, so that a number left by an earlier search is not taken for this one. If
        // it stays 0, nothing was opened, which is allowed; opening another title is not.
        aberto_ = 0;
        Tecla(*mesa_, Qt::Key_F3);
        for (const QString& texto : {QString::number(70000 + recno), QString("\n"), QString("\n")}) Digita(texto);
        if (aberto_ != 0) EXPECT_EQ(aberto_, recno);
    }

    /// Notes a contact of a client by his whole name, whatever he owes and the filters leave out.
    void ProcuraCliente() {
        const QString cliente = Valor({"select fantasia from cliente where id_cliente=?", 1 + Sorteia(12)});
        diario_ << "searches for " + cliente;
        // With the cursor already in the search, F3 always comes first. From elsewhere it is left
        // out half the time, and the name typed at once must still find its client.
        if (mesa_->Busca->hasFocus() || Sorteia(2)) Tecla(*mesa_, Qt::Key_F3);
        Digita(cliente.toLower());
        if (Sorteia(2)) Digita("\n");
        EXPECT_EQ(Escolhido(), cliente);
        Contata();
    }

    // The next name is read from the screen before the key. On the last row there is none, and the
    // present choice must stay.
    void Desce() {
        const QStringList antes = TextosDaColuna(mesa_->DbgCobranca, "cliente");
        const QString seguinte = antes.value(mesa_->Clientes.Posicao() + 1, Escolhido());
        diario_ << "goes down to " + seguinte;
        mesa_->Busca->setFocus();
        Tecla(*mesa_, Qt::Key_Down);
        // The list may be read again here and its rows shift, so the check goes by name and not by
        // position.
        QCoreApplication::processEvents();
        // He may have left the list, too.
        if (TextosDaColuna(mesa_->DbgCobranca, "cliente").contains(seguinte)) EXPECT_EQ(Escolhido(), seguinte);
    }

    void Contata() {
        const QString cliente = Escolhido();
        if (cliente.isEmpty()) return;
        diario_ << "notes a contact of " + cliente;
        // The robot must know what to type before Insert opens the form.
        robo_.Janela<TFormContato>([](TFormContato& form) {
            torvic::Digita(form, "maria\ntitulo pago\n");
            Tecla(form, Qt::ALT | Qt::Key_G);
        });
        Tecla(*mesa_, Qt::Key_Insert);
        // The newest contact must bear the name that was chosen before the key, and the choice
        // must survive the events that follow.
        EXPECT_EQ(Valor("select cliente from ocorreu order by recno desc limit 1"), cliente);
        QCoreApplication::processEvents();
        EXPECT_EQ(Escolhido(), cliente);
    }

    // Filters stay set for the steps after it, so searches and moves also run on a shortened or
    // reordered list.
    void Filtra() {
        diario_ << "filters or orders";
        switch (Sorteia(4)) {
            case 0: return Preenche(mesa_->AtrasoMinimo, Sorteia(2) ? "" : "30");
            case 1: return Tecla(*mesa_, Qt::ALT | Qt::Key_H);
            case 2: return mesa_->Empresa->setCurrentIndex(Sorteia(3)), mesa_->Empresa->AoAlterar();
            default: return mesa_->Ordem->setCurrentIndex(Sorteia(4)), mesa_->Ordem->AoAlterar();
        }
    }

    // All draws come from this one generator, so one more draw anywhere changes the rest of the
    // walk for every seed.
    std::mt19937 dados_;
    QStringList diario_;
    TRobo robo_;
    TCobranca* mesa_ = nullptr;
    qint64 aberto_ = 0;
};

// Before each step the colleague acts up to twice. Of eight draws, three go down the list and two
// search for a title; the others come once each. The walk stops at the first failure and prints
// the steps so far with the seed that repeats them.
TEST_P(PasseioDaMesa, AHurriedHandReachesWhomItWasMeantFor) {
    for (int passo = 0; passo < 400; ++passo) {
        for (int i = Sorteia(3); i > 0; --i) Colega();
        switch (Sorteia(8)) {
            case 0: Filtra(); break;
            case 1: Contata(); break;
            case 2:
            case 3:
            case 4: Desce(); break;
            case 5: ProcuraCliente(); break;
            default: ProcuraTitulo();
        }
        ASSERT_FALSE(HasFailure()) << diario_.join('\n').toStdString() << "\nTORVIC_SEMENTES=" << GetParam();
    }
}

INSTANTIATE_TEST_SUITE_P(Sementes, PasseioDaMesa, Sementes());

}  // namespace
}  // namespace torvic
