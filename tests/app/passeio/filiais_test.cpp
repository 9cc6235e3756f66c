// A seeded random walk over a head office and two branches. At each the clerk works for a while, with the commands of
// the other walk, and packages come and go between them: crossing, repeated and late. Then the books tell the same.

#include "app/passeio/filiais.h"
#include "app/passeio/sementes.h"
#include "maintenance/troca/pacote.h"

namespace torvic {
namespace {

constexpr int Trocas = 12, PassosPorTurno = 8;

class PasseioDasFiliais : public TPasseioDeFiliais {
protected:
    PasseioDasFiliais() : dados_(GetParam()) {
        AbreFiliais();
        Entra(Matriz);
        for (int i = 0; i < 10; ++i) {
            LancaBoleto({.Empresa = Filiais[i % 2],
                         .Cliente = i % 3 == 0 ? "BETA" : "ACME",
                         .Documento = QString("A%1").arg(i),
                         .ValorPrevisto = 100 + i});
        }
    }

    /// She works there, now and then for another company.
    void Trabalha(const QString& onde) {
        const auto bate = [this] { FixaRelogio(HojeDoTeste, {11, passo_ / 60 % 60, passo_ % 60}); };
        Confere(Opera(onde, {GetParam(), PassosPorTurno, 3, bate}) + TotaisQueDivergem(TLivro::Le()),
                "at work at " + onde);
    }

    TPacote Envia(const QString& de, const QString& para) {
        Entra(de);
        TPacote pacote{de, para, CaminhoPrograma(QString("%1.zip").arg(pacotes_.size())), memorias_[de].Ouvidos};
        pacote.Boletos.insert(memorias_[de].Emitidos.begin(), memorias_[de].Emitidos.end());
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
        Incorpora(pacote, HojeDoTeste);
        const TLivro livro = TLivro::Le();
        OuveDosBoletos(pacote.Para);
        const QString& filial = pacote.Para == Matriz ? pacote.De : pacote.Para;
        for (const TChaveDeBoleto& boleto : pacote.Boletos) {
            const TTitulo* const titulo = livro.Titulo(bancos_.Boletos.at(boleto).Identidade);
            if (titulo && titulo->Empresa == filial) memorias_[pacote.Para].Ouvidos.insert(boleto);
        }
        Confere(TotaisQueDivergem(livro), "after the package");
    }

    void NadaMudaCom(const TPacote& pacote, const QString& qual) {
        Entra(pacote.Para);
        const QStringList antes = TLivro::Le().Conteudo;
        Recebe(pacote);
        QStringList mudou;
        for (const QString& linha : TLivro::Le().Conteudo) {
            // One more number of a slip that a title once had does no harm.
            if (!antes.contains(linha) && !linha.contains("|T|0|")) mudou << linha;
        }
        if (!mudou.isEmpty()) mudou.prepend(qual + " package changed something:");
        Confere(mudou, "again");
    }

    /// What one end alone wrote of a title since the last exchange stays, and so does its slip, whatever else the other
    /// one wrote of it. Of two slips that the client could pay, `avisos` name the one to be written off.
    QStringList Perdidas(const QString& filial, const TContas& antesLa, const TContas& antesAqui,
                         const QString& avisos) {
        const TContas ficaramLa = LeContas(filial), ficaramAqui = LeContas(Matriz);
        const auto [trocadasLa, trocadasAqui] = std::exchange(trocadas_[filial], {ficaramLa, ficaramAqui});
        TContas todas = trocadasAqui;
        for (const TContas& contas : {antesLa, antesAqui}) todas.insert(contas.begin(), contas.end());
        QStringList perdidas;
        for (const auto& [id, conta] : todas) {
            const TConta antes = trocadasAqui.De(id), la = antesLa.De(id), aqui = antesAqui.De(id),
                         ficou = ficaramAqui.De(id);
            const auto alguma = [&](const auto& condicao) {
                return condicao(antes) || condicao(la) || condicao(aqui) || condicao(ficou);
            };
            if (alguma([&](const TConta& c) { return c.EmGrupo || (c.Existe() && c.Empresa != filial); })) continue;

            const auto perdeu = [&](QString TConta::*parte, bool mudouLa, bool mudouAqui) {
                return mudouLa != mudouAqui && ficou.*parte != (mudouLa ? la : aqui).*parte;
            };
            bool perdida =
                perdeu(&TConta::Resto, la.Gravada != trocadasLa.De(id).Gravada, aqui.Gravada != antes.Gravada);
            if (!alguma([](const TConta& c) { return !c.Existe(); })) {
                const bool novoLa = la.Boleto != antes.Boleto, novoAqui = aqui.Boleto != antes.Boleto;
                const QString cede = (ficou.Boleto == la.Boleto ? aqui : la).Numero();
                perdida |=
                    perdeu(&TConta::Boleto, novoLa, novoAqui) || (novoLa && novoAqui && la.EmAberto && aqui.EmAberto &&
                                                                  cede != ficou.Numero() && !avisos.contains(cede));
            }
            if (perdida && !VoltaAFilial(filial, id, antesAqui, ficaramAqui))
                perdidas << QString("%1 was %2, then %3 at %4 and %5 at the head office, and is %6")
                                .arg(QString::number(id), antes.Texto(), la.Texto(), filial, aqui.Texto(),
                                     ficou.Texto());
        }
        return perdidas;
    }

    /// Each payment of a slip has one fee and one interest, however many ends read the return.
    QStringList EncargosRepetidos() {
        std::map<qint64, int> pagamentos, tarifas, juros;
        for (const TRetornoDoBanco& retorno : bancos_.Retornos) {
            for (const auto& pagamento : retorno.Pagamentos)
                ++pagamentos[bancos_.Boletos.at({retorno.Banco, ParaQt(pagamento.NossoNumero)}).Identidade];
        }
        Entra(Matriz);
        for (const auto& [id, titulo] : TLivro::Le().Titulos) {
            if (titulo.Vinculo.Como == TParentesco::Banco)
                ++(FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Receber ? juros : tarifas)[titulo.Vinculo.Origem];
        }
        QStringList repetidos;
        for (const auto& [titulo, quantos] : pagamentos) {
            // Further payments may be rows of their own, beside their interest.
            if (tarifas[titulo] > quantos || juros[titulo] > 2 * quantos - 1)
                repetidos << QString("%1 has %2 fees and %3 interests of %4 payments")
                                 .arg(titulo)
                                 .arg(tarifas[titulo])
                                 .arg(juros[titulo])
                                 .arg(quantos);
        }
        return repetidos;
    }

    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }

    std::vector<TPacote> pacotes_;

private:
    std::mt19937 dados_;
    /// What each branch and the head office had after their last exchange.
    std::map<QString, std::pair<TContas, TContas>> trocadas_;
};

TEST_P(PasseioDasFiliais, HeadOfficeAndBranchesKeepOneBook) {
    for (int troca = 0; troca < Trocas && !HasFailure(); ++troca) {
        const QString filial = Filiais[Sorteia(2)];
        for (const QString& onde : {Matriz, filial}) {
            if (Sorteia(4) > 0 && !HasFailure()) Trabalha(onde);
        }
        if (HasFailure()) return;
        const TContas antesLa = LeContas(filial), antesAqui = LeContas(Matriz);
        const qsizetype inicio = diario_.size();
        const bool cruzam = Sorteia(3) == 0, daMatriz = Sorteia(2) == 0;
        const auto um = [&](bool primeiro) { return primeiro == daMatriz ? Matriz : filial; };
        const TPacote ida = Envia(um(true), um(false));
        if (!cruzam) Recebe(ida);
        const TPacote volta = Envia(um(false), um(true));
        if (cruzam) Recebe(ida);
        Recebe(volta);
        Confere(Diferencas(filial, antesLa, antesAqui) +
                    Perdidas(filial, antesLa, antesAqui, diario_.mid(inicio).join(' ')) + EncargosRepetidos(),
                "after an exchange with " + filial);
        if (HasFailure()) return;
        for (const TPacote& pacote : {ida, volta}) NadaMudaCom(pacote, "the same");
        if (!HasFailure()) NadaMudaCom(pacotes_[Sorteia(std::ssize(pacotes_))], "a late");
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, PasseioDasFiliais, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
