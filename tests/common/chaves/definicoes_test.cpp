/*
 * Checks how definition lines are cut into fields, which lines are refused, and whether the three
 * built-in lists keep to their limits. LeDefinicoes returns the entries it could read, while the
 * TDefinicoes constructor throws at the first line that breaks a rule. The marker kind decides
 * where the on or off state is taken from.
 */
#include "common/chaves/definicoes.h"

#include <gmock/gmock.h>

#include "base/erro.h"

namespace torvic {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

QString Campos(const TDefinicao& d) {
    return QStringList{d.Principal, d.Secundario, d.Terciario, d.Quaternario, d.Nome, d.Mobile, d.Ligada ? "T" : "F"}
        .join(';');
}

TEST(Definicoes, LinesAreCutAtTheirDelimiters) {
    const struct {
        TMarcador Marcador;
        const char *Linha, *Campos;
    } casos[] = {
        {TMarcador::Interruptor, "[A]<B>(C d){chave}/T\\", "A;B;C d;;chave;;T"},
        {TMarcador::Interruptor, "[A]<B>(C)|D!{chave}/F\\  &VM\r", "A;B;C;D;chave;VM;F"},
        {TMarcador::Direito, "[A]<B>(C){chave}", "A;B;C;;chave;;F"},
        {TMarcador::Direito, "[A]<B>(C){Chave}#T   &GM", "A;B;C;;Chave;GM;T"},
        {TMarcador::Gravado, "[A]<B>(C){chave}/F\\ [T]", "A;B;C;;chave;;T"},
        {TMarcador::Gravado, "[A]>B<(C{chave}/T\\", "A;;;;chave;;F"},
    };
    for (const auto& caso : casos) {
        const auto lidas = LeDefinicoes(QString("  \n") + caso.Linha + "\n", caso.Marcador);
        // Stops here because lidas[0] below needs an entry; the blank line put in front must not
        // yield one.
        ASSERT_EQ(lidas.size(), 1u) << caso.Linha;
        EXPECT_EQ(Campos(lidas[0]).toStdString(), caso.Campos);
    }
}

TEST(Definicoes, ABrokenLineNamesFileAndLine) {
    for (const QString linha : {"[A]<B>(C)/F\\", "[A](C){x}/F\\", "[A]<B>(C){UM}/F\\", "[A]<B>(e/ou){x}/T\\"})
        EXPECT_THAT([&] { TDefinicoes("[A]<B>(C){um}/F\\\n\n" + linha, TMarcador::Interruptor, "x.txt"); },
                    ThrowsMessage<TErro>(HasSubstr("x.txt:3:")));
}

// Users tell leaves apart by their text alone, and a label that its column cuts would be rewritten at every sync.
TEST(Definicoes, ShippedLabelsAreDistinctAndFitTheirColumns) {
    for (const TDefinicoes* definicoes : {&SenhaBase(), &ConfigBase(), &ConfigBaseLocal()}) {
        // Started anew for each list, so the same path may occur in two lists.
        QSet<QStringList> caminhos;
        for (const TDefinicao& d : definicoes->Todas()) {
            const QStringList caminho{d.Principal, d.Secundario, d.Terciario, d.Quaternario};
            EXPECT_FALSE(caminhos.contains(caminho)) << d.Linha.toStdString();
            EXPECT_TRUE(d.Linha.size() <= 250 && d.Nome.size() <= 80 && d.Rotulo().size() <= 170)
                << d.Linha.toStdString();
            caminhos << caminho;
        }
    }
}

}  // namespace
}  // namespace torvic
