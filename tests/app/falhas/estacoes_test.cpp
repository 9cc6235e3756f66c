/*
 * Runs commands from two workstations on one database at the same time and checks that they end as
 * if they had taken turns. The fixture joins a server and a station; a test sends each its command
 * with Manda, collects the answers with Resposta and reads the tables through the server. One test
 * holds answers and tables against fixed rules, while Corridas compares the tables with those left
 * by the same two commands run in turn. The data is put back before each race, since the one
 * before has changed it.
 */
#include <QDir>
#include <QRegularExpression>

#include "app/falhas/expediente.h"
#include "app/falhas/firma.h"

namespace torvic {
namespace {

using testing::IsEmpty;

/// What the commands answered, which must be what the tables hold.
void ConfereRespostas(const TMicro& servidor, QStringList ditos) {
    // The payments are counted and taken out first, or their repeated word would look like a
    // number given twice below. Each must have left a title of type 4 or a document in hstcobra.
    const qsizetype baixas = ditos.removeAll("baixa");
    const QStringList substituidos = servidor.Le("select documento from hstcobra");
    EXPECT_EQ(servidor.Le("select 1 from recpag where documento like 'T%' and tipo='4'").size() + substituidos.size(),
              baixas);

    const QStringList boletos = servidor.Le("select concat(documento,'=',numerodocumento) from recpag");
    // An answer such as "T1=55" is dropped when title T1 holds the number 55, or when T1 is listed
    // in hstcobra. Any answer that still has "=" is a failure.
    ditos.removeIf(
        [&](const QString& dito) { return boletos.contains(dito) || substituidos.contains(dito.section('=', 0, 0)); });
    EXPECT_THAT(ditos.filter("="), IsEmpty()) << "slips whose number is not their title's";
    // Only single numbers should be left by now, and removeDuplicates returns how many it had to
    // remove.
    EXPECT_EQ(ditos.removeDuplicates(), 0) << "a lot or a document number was given twice";
}

void ConfereTabelas(const TMicro& servidor) {
    // Both question marks take pieces of SQL: the column or expression to group by, and the rows
    // to look at.
    const auto repetidos = [&](const TSql& coluna, const TSql& condicao) {
        return servidor.Le({"select ? c from recpag where ? group by c having count(*)>1", coluna, condicao});
    };
    EXPECT_THAT(repetidos("id_recpag", "true"), IsEmpty());
    EXPECT_THAT(repetidos("documento", "documento like 'DC%' or documento like 'AT%'"), IsEmpty());
    // Comparing the sorted lists finds an entry missing on either side as well as one made twice.
    EXPECT_EQ(servidor.Le("select documento from caixa where documento like 'AT%' order by 1"),
              servidor.Le("select documento from recpag where documento like 'AT%' order by 1"));
    EXPECT_THAT(repetidos("numerodocumento", "formapagamento='BOLETO' and numerodocumento>''"), IsEmpty());
    // With the type joined on, a number may appear once under each type but not twice under the
    // same.
    EXPECT_THAT(repetidos("concat(numerodocumento,tipo)", "formapagamento='DINHEIRO'"), IsEmpty()) << "fees, interest";
    EXPECT_EQ(servidor.Le("select documento from bordero order by 1"),
              servidor.Le("select documento from recpag where documento like 'CO-%' order by 1"));
}

/// The firm's server, and a workstation that reaches it over TCP with the right account and no other.
class DuasEstacoes : public testing::Test {
protected:
    DuasEstacoes() {
        const QString porta = PortaLivre();
        const QString endereco = "127.0.0.1:" + porta;
        servidor.Faz({"instala", "servidor", ':' + porta, "firma", "segredo"});
        servidor.Funda();
        // The firm's server is already running, so each of these must be turned away for its
        // account: root without a password, root with the firm's, and the firm's with a wrong one.
        for (const QStringList& conta : {QStringList{"root", ""}, {"root", "segredo"}, {"firma", "errada"}}) {
            EXPECT_THAT(
                estacao.Tenta(QStringList{"instala", "estacao", endereco} + conta).Palavras.filter("Access denied"),
                testing::SizeIs(1));
        }
        estacao.Faz({"instala", "estacao", endereco, "firma", "segredo"});
        estacao.Reinicia();
        for (TMicro* micro : {&servidor, &estacao}) micro->Faz({"atrasa"});
    }

    // Members are destroyed in reverse order, so the station goes before the server that it is
    // connected to.
    TMicro servidor, estacao;
};

TEST_F(DuasEstacoes, RaceEveryPairOfCommandsWithNothingDoneTwiceAndNoDeadlock) {
    // The backup has to stay last, because the loop below leaves out the last entry for the
    // station.
    const QList<QStringList> ordens{{"numera"}, {"fatura"},    {"rateia"},  {"retorno"}, {"lote"},
                                    {"recibo"}, {"distribui"}, {"parcela"}, {"acordo"},  BackupCurto};
    const auto corrida = [&](const QStringList& daqui, const QStringList& dali) {
        SCOPED_TRACE(daqui[0].toStdString() + " against " + dali[0].toStdString());
        servidor.Faz({"repoe"});
        for (TMicro* micro : {&servidor, &estacao}) QDir(micro->Caminho("banco/remessa")).removeRecursively();
        // Both commands are sent before either answer is awaited, so that they overlap.
        servidor.Manda(daqui);
        estacao.Manda(dali);
        QStringList ditos, recusas;
        for (TMicro* micro : {&servidor, &estacao}) {
            const TRespostaDoOperador resposta = micro->Resposta();
            (resposta.Desfecho == TRespostaDoOperador::Ok ? ditos : recusas) << resposta.Palavras;
        }
        // Whoever comes second may find the titles taken.
        EXPECT_LT(recusas.size(), 2);
        recusas.removeAll("nothing is open");
        // Only a command that races itself may hear this; between two different ones it remains a
        // failure.
        if (daqui == dali) recusas.removeIf([](const QString& r) { return r.contains("já existem pagamentos"); });
        // Filtering must leave the list as it is: every refusal left has to say that another
        // station changed, deleted or paid the row. A deadlock message would fail here.
        EXPECT_EQ(recusas,
                  recusas.filter(QRegularExpression("(foi alterado ou excluído|já foi pago|mudou) em outra estação")));
        ConfereRespostas(servidor, ditos);
        ConfereTabelas(servidor);
    };
    // A round is ninety races, ten commands on the server against nine on the station. Failures
    // are looked at between rounds, so a round that has begun is finished.
    for (int volta = 0; volta < (FormaLonga ? 30 : 1) && !HasFailure(); ++volta) {
        for (const QStringList& daqui : ordens) {
            // The firm's data is backed up on its server alone.
            for (const QStringList& dali : ordens.first(ordens.size() - 1)) corrida(daqui, dali);
        }
    }
}

TEST_F(DuasEstacoes, OnlyOneOfTwoBecomesTheFirstSupervisor) {
    const auto sozinho = [&](const QString& apelido) {
        servidor.Faz({"supervisor"});
        servidor.Faz({"supervisor", apelido});
        return servidor.Le(RetratoDosUsuarios);
    };
    // The two calls may be evaluated in either order, which is harmless, as each begins by sending
    // the bare command again.
    const auto umDosDois = testing::AnyOf(sozinho("TEO"), sozinho("EVA"));
    for (int volta = 0; volta < (FormaLonga ? 30 : 1); ++volta) {
        servidor.Faz({"supervisor"});
        servidor.Manda({"supervisor", "TEO"});
        estacao.Faz({"supervisor", "EVA"});
        // The server's answer must be Ok even when EVA won, so only the tables show who became
        // supervisor.
        EXPECT_EQ(servidor.Resposta().Desfecho, TRespostaDoOperador::Ok);
        EXPECT_THAT(servidor.Le(RetratoDosUsuarios), umDosDois);
    }
}

/// The pairs are dealt among that many tests, which can run side by side.
constexpr int Turmas = 3;

class Corridas : public DuasEstacoes, public testing::WithParamInterface<int> {
protected:
    /// `daqui` runs on the server, and `dali` on `rival`.
    void Corre(const QString& daqui, TMicro& rival, const QString& dali) {
        enum class TVez { Juntos, ServidorAntes, RivalAntes };
        SCOPED_TRACE(qPrintable(daqui + " against " + dali));
        // Whoever would delete what the other has changed meanwhile may be told to look at it first.
        const TMicro* cede = nullptr;
        // Who was told that all went well, and the tables.
        const auto desfecho = [&](TVez vez) {
            servidor.Faz({"prepara", daqui, dali});
            std::pair<TMicro*, QString> ordens[] = {{&servidor, daqui}, {&rival, dali}};
            if (vez == TVez::RivalAntes) std::swap(ordens[0], ordens[1]);
            QStringList aceitos;
            // In a race both commands are sent here and their answers read below. Otherwise this
            // loop sends nothing, and Tenta runs them one after the other.
            for (const auto& [micro, nome] : ordens) {
                if (vez == TVez::Juntos) micro->Manda({"expediente", nome});
            }
            for (const auto& [micro, nome] : ordens) {
                // Once a workstation was told that nothing was deleted, its command is left out of
                // the runs that follow, so the race is compared with what the other command does
                // alone.
                if (micro == cede) continue;
                const auto resposta = vez == TVez::Juntos ? micro->Resposta() : micro->Tenta({"expediente", nome});
                if (resposta.Desfecho == TRespostaDoOperador::Ok) aceitos << nome;
                if (!resposta.Palavras.filter("alterado em outra estação. Nada foi excluído").isEmpty()) cede = micro;
                EXPECT_THAT(resposta.Palavras.filter("Deadlock"), IsEmpty());
            }
            // Sorted, because the order in which the commands were accepted differs between the
            // runs.
            aceitos.sort();
            return aceitos + servidor.Le(RetratoDoExpediente());
        };
        // The race has to come first, as it settles who gives way in the other two. The third run
        // is made only if the race does not match the first order.
        const QStringList juntos = desfecho(TVez::Juntos);
        const QStringList emFila = desfecho(TVez::ServidorAntes);
        if (juntos == emFila) return;
        const QStringList invertidos = desfecho(TVez::RivalAntes);
        EXPECT_TRUE(juntos == invertidos) << Diferencas(juntos, emFila) << "\nor\n" << Diferencas(juntos, invertidos);
    }

    static std::string Diferencas(QStringList obtidas, const QStringList& esperadas) {
        QStringList faltam;
        for (const QString& linha : esperadas) {
            // One line is taken out for each expected one, so repeats count: [a, a] against [a, b]
            // has [a] and lacks [b].
            if (!obtidas.removeOne(linha)) faltam << linha;
        }
        return QString("has [" + obtidas.join(", ") + "] and lacks [" + faltam.join(", ") + "]").toStdString();
    }
};

/// The short form races each command with itself and with those that work on its rows; the long one does so ten
/// times, and every other pair once. With TORVIC_COMANDOS it races every pair of those that it names a hundred times.
TEST_P(Corridas, CommandsEndAsIfOneHadWaitedForTheOther) {
    const auto comandos = TodosOsComandos();
    const QString nomeados = qEnvironmentVariable("TORVIC_COMANDOS");
    const auto nomeado = [&](const TComandoDoExpediente& comando) {
        // An empty pattern matches every name. A pattern may also match part of one, so "cadastra"
        // picks "descadastra" too.
        return comando.Nome.contains(QRegularExpression(nomeados));
    };
    const int voltas = !FormaLonga ? 1 : nomeados.isEmpty() ? 10 : 100;
    // Those of the exchange come first. Each refuses to wait for another of them, so it meets only itself there.
    const auto fimDaTroca = comandos.begin() + std::ssize(ComandosDaTroca());
    for (int volta = 0; volta < voltas && !HasFailure(); ++volta) {
        int par = 0;
        for (auto um = comandos.begin(); um != comandos.end(); ++um) {
            // Starting at um gives each pair once, including a command with itself.
            for (auto outro = um; outro != comandos.end(); ++outro) {
                const auto comum = [&](QChar assunto) { return outro->Assuntos.contains(assunto); };
                const bool alheios = nomeados.isEmpty() && um != outro && std::ranges::none_of(um->Assuntos, comum);
                // The counter comes last in the condition, so it moves only for pairs that are to
                // be raced. Every instance counts alike and takes each third one: the first has 0,
                // 3, 6 and so on.
                if (!nomeado(*um) || !nomeado(*outro) || (alheios && (!FormaLonga || volta > 0)) ||
                    par++ % Turmas != GetParam())
                    continue;
                // As um never comes after outro, an outro from the exchange means that um is from
                // it too. Two different ones are then passed over, and the same one races a second
                // instance made from the server.
                if (outro >= fimDaTroca) {
                    Corre(um->Nome, estacao, outro->Nome);
                } else if (um == outro) {
                    TMicro segunda = servidor.OutraInstancia();
                    segunda.Reinicia();
                    segunda.Faz({"atrasa"});
                    Corre(um->Nome, segunda, um->Nome);
                }
            }
        }
    }
}

// Gives 0, 1 and 2, so each counted pair belongs to exactly one instance.
INSTANTIATE_TEST_SUITE_P(, Corridas, testing::Range(0, Turmas));

}  // namespace
}  // namespace torvic
