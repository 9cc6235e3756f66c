// A seeded random walk over a head office and two branches. At each the clerk works for a while, with the commands of
// the other walk, and packages come and go between them: crossing, repeated and late. Then the books tell the same.

#include "app/passeio/operadora.h"
#include "app/passeio/sementes.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/tabelas.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/recepcao.h"
#include "platform/widgets/guarda.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impressoras_de_teste.h"
#include "support/servidor.h"

namespace torvic {
namespace {

constexpr int Trocas = 12, PassosPorTurno = 8;
const QString Matriz = "MATRIZ";
const TEscopo Sempre{.Inicio = {2000, 1, 1}, .Fim = {2040, 12, 31}};

struct TPacote {
    QString De, Para, Zip;
};

/// By identity, what a title says at any end. What is left of a split's sources is worked out at each.
using TContas = std::map<qint64, QString>;

QString Diz(const TTitulo& t) {
    const bool origem = EhOrigemDeDivisao(t);
    return QStringList{CodigoDoTipo(origem ? TTipoTitulo::Nenhum : t.Tipo),
                       t.Empresa,
                       t.Cliente,
                       t.Documento,
                       Texto(t.DataVencimento),
                       Texto(t.ValorPrevisto),
                       origem ? "split" : Texto(t.ValorReal),
                       Texto(t.DataPagamento),
                       t.CustoPrincipal,
                       t.CustoSecundario,
                       LetraDe(t.Vinculo.Como)}
        .join('|');
}

class PasseioDasFiliais : public TTesteDeCobranca, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDasFiliais() : TTesteDeCobranca(TEmpresas::SoMatriz) {
        PreparaFirma();
        Sql("insert into empresa (descricao) values ('NORTE')");
        MontaEmpresasVisiveis();
        TcDb->ArqCaptura.Parametros = BancoDeTeste("captura");
        bancos_[Matriz] = TcDb->Rede.Parametros;
        for (const QString& filial : Filiais) {
            bancos_[filial] = BancoDeTeste(filial.toLower());
            for (const QString& tabela : ListaTabelas(TcDb->Rede)) {
                const TSql nova = Identificador(bancos_[filial].Banco + '.' + tabela);
                Sql({"create table ? like ?", nova, Identificador(tabela)});
                Sql({"insert into ? select * from ?", nova, Identificador(tabela)});
            }
            // Each has accounts of its own at the bank.
            Sql({"update ? set nossonumero=nossonumero+?", Identificador(bancos_[filial].Banco + ".conta"),
                 1000 * (1 + Filiais.indexOf(filial))});
        }
        dados_.seed(GetParam());
    }
    ~PasseioDasFiliais() override { Entra(Matriz); }

    void Entra(const QString& empresa) {
        TcDb->Rede.Parametros = bancos_[empresa];
        TcDb->Rede.Conecta();
        Variaveis.EmpresaPadrao = empresa;
        Variaveis.Empresas.clear();
    }

    /// She works there, now and then for another company.
    void Trabalha(const QString& onde) {
        Entra(onde);
        diario_ << "at " + onde;
        TOperadora ana(GetParam());
        std::swap(ana.Memoria, memorias_[onde]);
        for (int i = 0; i < PassosPorTurno; ++i) {
            ana.Comeca(++passo_);
            if (onde == Matriz || ana.UmaEm(3)) Variaveis.EmpresaPadrao = ana.UmDe(QStringList{Matriz} + Filiais);
            const TTipoTitulo lado = ana.UmaEm(4) ? TTipoTitulo::Pagar : TTipoTitulo::Receber;
            if (std::exchange(ana.Lado, lado) != lado) ana.MudaPara(lado);
            const TComandoDoPasseio& comando = *ana.UmDe(Urna(lado));
            FixaRelogio(HojeDoTeste, {11, passo_ / 60 % 60, passo_ % 60});
            ana.Diario << QString("%1. %2").arg(passo_).arg(comando.Nome);
            const TLivro livro = TLivro::Le();
            TEfeito efeito;
            Protege([&] { comando.Faz(ana, livro, efeito); });
            ana.Arruma();
        }
        diario_ += ana.Diario;
        std::swap(ana.Memoria, memorias_[onde]);
        Confere(TotaisQueDivergem(TLivro::Le()), "after work at " + onde);
    }

    /// Those that a branch and the head office both know something of.
    static const std::vector<const TComandoDoPasseio*>& Urna(TTipoTitulo lado) {
        static std::map<TTipoTitulo, std::vector<const TComandoDoPasseio*>> urnas;
        auto& urna = urnas[lado];
        if (!urna.empty()) return urna;
        for (const TComandoDoPasseio& comando : ComandosDoPasseio()) {
            const std::string_view nome = comando.Nome;
            // Registries travel on their own, and rights not at all.
            if (nome.starts_with("rename") || nome == "change rights") continue;
            if (lado == TTipoTitulo::Receber || !comando.SoAReceber) urna.insert(urna.end(), comando.Peso, &comando);
        }
        return urna;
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

    TContas Le(const QString& onde) {
        Entra(onde);
        TContas contas;
        for (const auto& [id, titulo] : TLivro::Le().Titulos) contas[titulo.Identidade] = Diz(titulo);
        return contas;
    }

    /// Both tell the same of the branch's titles, and of those of other companies that both have.
    void Concordam(const QString& filial, const TContas& antesLa, const TContas& antesAqui) {
        const TContas la = Le(filial), aqui = Le(Matriz);
        const auto de = [](const TContas& contas, qint64 id) {
            const auto conta = contas.find(id);
            return conta == contas.end() ? QString() : conta->second;
        };
        QStringList diferencas;
        std::set<qint64> todos;
        for (const TContas& contas : {la, aqui, antesLa, antesAqui}) {
            for (const auto& [id, conta] : contas) {
                if (conta.section('|', 1, 1) == filial || (la.contains(id) && aqui.contains(id))) todos.insert(id);
            }
        }
        for (const qint64 id : todos) {
            if (de(la, id) != de(aqui, id))
                diferencas << QString("%1: %2 has %3, and the head office %4")
                                  .arg(QString::number(id), filial, de(la, id), de(aqui, id));
        }
        Confere(diferencas, "after an exchange with " + filial);
    }

    void Confere(const QStringList& violacoes, const QString& quando) {
        if (violacoes.isEmpty() && !HasFailure()) return;
        FAIL() << diario_.join('\n').toStdString() << "\n\nTORVIC_SEMENTES=" << GetParam() << ", "
               << quando.toStdString() << ":\n"
               << violacoes.join('\n').toStdString();
    }

    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }

    static inline const QStringList Filiais{"FILIAL", "NORTE"};
    TImpressorasDeTeste impressoras;
    std::vector<TPacote> pacotes_;
    QStringList diario_;

private:
    std::mt19937 dados_;
    std::map<QString, TParametrosConexao> bancos_;
    std::map<QString, TMemoria> memorias_;
    int passo_ = 0;
};

TEST_P(PasseioDasFiliais, HeadOfficeAndBranchesKeepOneBook) {
    for (int troca = 0; troca < Trocas && !HasFailure(); ++troca) {
        const QString filial = Filiais[Sorteia(2)];
        for (const QString& onde : {Matriz, filial}) {
            if (Sorteia(4) > 0 && !HasFailure()) Trabalha(onde);
        }
        if (HasFailure()) return;
        const TContas antesLa = Le(filial), antesAqui = Le(Matriz);
        const bool cruzam = Sorteia(3) == 0, daMatriz = Sorteia(2) == 0;
        const auto um = [&](bool primeiro) { return primeiro == daMatriz ? Matriz : filial; };
        const TPacote ida = Envia(um(true), um(false));
        if (!cruzam) Recebe(ida);
        const TPacote volta = Envia(um(false), um(true));
        if (cruzam) Recebe(ida);
        Recebe(volta);
        Concordam(filial, antesLa, antesAqui);
        if (HasFailure()) return;
        for (const TPacote& pacote : {ida, volta}) NadaMudaCom(pacote, "the same");
        if (!HasFailure()) NadaMudaCom(pacotes_[Sorteia(std::ssize(pacotes_))], "a late");
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, PasseioDasFiliais, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
