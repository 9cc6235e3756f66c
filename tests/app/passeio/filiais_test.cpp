// A seeded random walk over a head office and two branches. At each the clerk works for a while, with the commands of
// the other walk, and packages come and go between them: crossing, repeated and late. Then the books tell the same.

#include "app/passeio/filiais.h"
#include "app/passeio/sementes.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/recepcao.h"

namespace torvic {
namespace {

constexpr int Trocas = 12, PassosPorTurno = 8;
const TEscopo Sempre{.Inicio = {2000, 1, 1}, .Fim = {2040, 12, 31}};

struct TPacote {
    QString De, Para, Zip;
};

class PasseioDasFiliais : public TTesteDeFiliais, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDasFiliais() : dados_(GetParam()) { AbreFiliais(); }

    /// She works there, now and then for another company.
    void Trabalha(const QString& onde) {
        Opera(onde, {GetParam(), PassosPorTurno, 3, [this] {
                         FixaRelogio(HojeDoTeste, {11, passo_ / 60 % 60, passo_ % 60});
                     }});
        Confere(TotaisQueDivergem(TLivro::Le()), "after work at " + onde);
    }

    TPacote Envia(const QString& de, const QString& para) {
        Entra(de);
        const TPacote pacote{de, para, CaminhoPrograma(QString("%1.zip").arg(pacotes_.size()))};
        TEscopo escopo = Sempre;
        escopo.Empresa = de;
        std::vector<TEnvio> envios =
            de == Matriz ? EnviosDaMatriz(escopo, {"Movimento Financeiro"}) : EnviosDaFilial(escopo);
        std::erase_if(envios, [](const TEnvio& envio) { return envio.Tabela != "recpag"; });
        Empacota(pacote.Zip, escopo, envios, {});
        pacotes_.push_back(pacote);
        return pacote;
    }

    void Recebe(const TPacote& pacote) {
        Entra(pacote.Para);
        diario_ << pacote.Para + " receives from " + pacote.De;
        TEscopo escopo = Sempre;
        escopo.Empresa = pacote.Para == Matriz ? pacote.De : pacote.Para;
        const QString recebido = pacote.Zip + ".recebido";
        CopiaArquivo(pacote.Zip, recebido);
        TBancoDeCaptura captura;
        TRelato relato;
        try {
            relato = pacote.Para == Matriz ? IncorporaPacoteDaFilial(captura, recebido, escopo, HojeDoTeste)
                                           : IncorporaPacoteDaMatriz(captura, recebido, escopo);
        } catch (const TArquivoRecusado& erro) {
            // Nothing in it was for that branch.
            diario_ << QString("      ") + erro.what();
        }
        for (const TMensagem& aviso : relato.Avisos) diario_ << "      " + aviso.Texto;
        Confere(relato.Falhas, "the package");
        Confere(TotaisQueDivergem(TLivro::Le()), "after the package");
    }

    void NadaMudaCom(const TPacote& pacote, const QString& qual) {
        Entra(pacote.Para);
        const QStringList antes = TLivro::Le().Conteudo;
        Recebe(pacote);
        QStringList mudou;
        for (const QString& linha : TLivro::Le().Conteudo) {
            if (!antes.contains(linha)) mudou << linha;
        }
        if (!mudou.isEmpty()) mudou.prepend(qual + " package changed something:");
        Confere(mudou, "again");
    }

    void Confere(const QStringList& violacoes, const QString& quando) {
        if (violacoes.isEmpty() && !HasFailure()) return;
        FAIL() << diario_.join('\n').toStdString() << "\n\nTORVIC_SEMENTES=" << GetParam() << ", "
               << quando.toStdString() << ":\n"
               << violacoes.join('\n').toStdString();
    }

    /// Of a title's slip number, what one end changed since the last exchange stays, whatever the other one corrected.
    QStringList BoletosPerdidos(const QString& filial, const TContas& antesLa, const TContas& antesAqui) {
        const TContas agora = LeContas(Matriz);
        QStringList perdidos;
        for (const auto& [id, conta] : agora) {
            const auto numero = [&](const TContas& contas) { return contas.at(id).section('|', 4, 4); };
            const TContas* todas[] = {&agora, &antesLa, &antesAqui, &trocadas_[filial]};
            if (std::ranges::any_of(todas, [&](const TContas* contas) {
                    const auto achada = contas->find(id);
                    return achada == contas->end() || achada->second.contains("|split|");
                }))
                continue;
            const QString trocado = numero(trocadas_[filial]), la = numero(antesLa), aqui = numero(antesAqui);
            if (numero(agora) != (la == trocado ? aqui : la) &&
                (la == trocado || aqui == trocado || numero(agora) != aqui))
                perdidos << QString("%1: the slip was [%2], then [%3] at %4 and [%5] at the head office, and is [%6]")
                                .arg(QString::number(id), trocado, la, filial, aqui, numero(agora));
        }
        trocadas_[filial] = agora;
        return perdidos;
    }

    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }

    std::vector<TPacote> pacotes_;

private:
    std::mt19937 dados_;
    /// What the head office had after the last exchange with that branch.
    std::map<QString, TContas> trocadas_;
};

TEST_P(PasseioDasFiliais, HeadOfficeAndBranchesKeepOneBook) {
    for (int troca = 0; troca < Trocas && !HasFailure(); ++troca) {
        const QString filial = Filiais[Sorteia(2)];
        for (const QString& onde : {Matriz, filial}) {
            if (Sorteia(4) > 0 && !HasFailure()) Trabalha(onde);
        }
        if (HasFailure()) return;
        const TContas antesLa = LeContas(filial), antesAqui = LeContas(Matriz);
        const bool cruzam = Sorteia(3) == 0, daMatriz = Sorteia(2) == 0;
        const auto um = [&](bool primeiro) { return primeiro == daMatriz ? Matriz : filial; };
        const TPacote ida = Envia(um(true), um(false));
        if (!cruzam) Recebe(ida);
        const TPacote volta = Envia(um(false), um(true));
        if (cruzam) Recebe(ida);
        Recebe(volta);
        Confere(Diferencas(filial, antesLa, antesAqui) + BoletosPerdidos(filial, antesLa, antesAqui),
                "after an exchange with " + filial);
        if (HasFailure()) return;
        for (const TPacote& pacote : {ida, volta}) NadaMudaCom(pacote, "the same");
        if (!HasFailure()) NadaMudaCom(pacotes_[Sorteia(std::ssize(pacotes_))], "a late");
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, PasseioDasFiliais, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
