// Which window Qt gives a key to that comes while another one opens, only a real display shows.

#include <gtest/gtest.h>

#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QTimer>

#include <thread>

#include "app/descuido/dedos.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

TEST(Adiantadas, ANameThatIsTypedAheadOfItsListIsSoughtWhole) {
    struct TContas : TForm {
        TContas() : TForm("Contas") {
            Monta({new QLineEdit, Procura});
            AoClicar(Procura, [this] {
                QTest::qSleep(60);
                TForm lista("Clientes");
                auto* busca = new QLineEdit;
                lista.Monta({busca});
                lista.Atalho(Qt::Key_Return, [&] { lista.close(); });
                QTimer::singleShot(2000, &lista, [&] { lista.close(); });  // should its Enter be lost
                lista.Executa();
                Procurados << busca->text();
            });
        }
        QPushButton* Procura = new QPushButton("Procura");
        QStringList Procurados;
    } contas;
    contas.Atalho(Qt::Key_F3, contas.Procura);
    contas.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&contas));

    // All at once, after a pause, and while the list opens.
    for (const int ritmo : {0, 5, 20}) {
        std::thread mao([ritmo] {
            TDedos dedos;
            for (const char* tecla : {"F3", "p", "o", "s", "t", "o", "a", "u", "r", "o", "r", "a", "Return"}) {
                dedos.Tecla(tecla);
                QTest::qSleep(ritmo);
            }
        });
        if (ritmo == 0) mao.join();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !contas.Procurados.empty(); }));
        if (mao.joinable()) mao.join();
        EXPECT_EQ(std::exchange(contas.Procurados, {}), QStringList("postoaurora")) << ritmo;
    }

    // The pause begins while the button is down.
    TDedos dedos;
    dedos.Move(contas.Procura->mapToGlobal(contas.Procura->rect().center()));
    QTest::qWait(1000);
    dedos.Botao(1, true);
    ASSERT_TRUE(QTest::qWaitFor([&] { return contas.Procura->isDown(); }));
    dedos.Botao(1, false);
    for (const char* tecla : {"s", "o", "l", "Return"}) dedos.Tecla(tecla);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !contas.Procurados.empty(); }));
    EXPECT_EQ(contas.Procurados, QStringList("sol"));
}

}  // namespace
}  // namespace torvic
