// Head office and branch each do something to one title before they hear of each other: every pair of the commands
// below, on a title of its own. After the exchange no money has gone or come twice without a notice that names the
// title, and no notice comes where all is there.

#include "app/passeio/filiais.h"
#include "common/sessao/filial.h"
#include "core/estado/variaveis.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/distribuicao/distribuicao.h"
#include "platform/widgets/controles.h"

namespace torvic {
namespace {

const QString Filial = Filiais.last();
const TData Adiado = HojeDoTeste + 20;

/// What a title and all that came of it say at one end.
struct TDivida {
    TMoeda Total;
    /// Each payment, and who owes or paid.
    QStringList Pagamentos, Nomes;
    /// The numbers with which something is open at the value and of the client of the slips.
    QStringList Boletos;
    QStringList Tudo;
    bool Adiada = false, Perdida = false;
};

class ParesDeComandos : public TTesteDeFiliais {
protected:
    struct TCaso {
        qint64 Titulo;
        QString Documento, Cliente, Outro;
    };
    struct TOperacao {
        const char* Nome;
        void (*Faz)(ParesDeComandos& teste, const TCaso& caso);
    };
    static const std::vector<TOperacao> Operacoes;

    ParesDeComandos() {
        robo.Outras([](QWidget& janela) {
            const bool diferenca = TextoDaJanela(janela).contains("Existe uma diferença");
            Clica(janela, diferenca ? "Não" : BotaoDe(janela, "Sim") ? "Sim" : "OK");
        });
        FixaRelogio(HojeDoTeste + -4);
        std::vector<TTitulo> titulos;
        for (std::size_t i = 0; i < Operacoes.size() * Operacoes.size(); ++i) {
            const QString numero = QString::number(100 + i);
            TCaso caso{0, "T" + numero, "C" + numero, "O" + numero};
            for (const QString& nome : {caso.Cliente, caso.Outro}) {
                Sql(
                    {"insert into cliente (fantasia,nome,cpf,empresa,endereco,numero,bairro,cidade,uf,cep) values "
                     "(?,?,'111.444.777-35',?,'Rua A','1','Barra','Salvador','BA','40130-000')",
                     nome, nome, Filial});
            }
            titulos.push_back(LancaBoleto({.Empresa = Filial, .Cliente = caso.Cliente, .Documento = caso.Documento}));
            caso.Titulo = titulos.back().Identidade;
            casos_.push_back(caso);
        }
        NumeraBoletos(titulos);
        AbreFiliais();
        Vai(Filial);
        AnotaAbertura(Filial);
        for (const int dia : {-2, -1}) {
            FixaRelogio(HojeDoTeste + dia);
            Trocam(Filial);
        }
    }

    /// The one that the case is about.
    static TTitulo Atual(const TCaso& caso) {
        return LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = {"id_titulo=?", caso.Titulo}}).at(0);
    }

    void Digita(const TCaso& caso, const char* campo, const QString& texto) {
        ASSERT_TRUE(form_->RecPag().Localiza("id_titulo", caso.Titulo));
        form_->RecPag()[campo].Digita(texto);
        Clica(form_->Botao(TComando::Gravar));
    }

    void Comanda(const TCaso& caso, TComando comando) {
        ASSERT_TRUE(form_->RecPag().Localiza("id_titulo", caso.Titulo));
        Clica(form_->Botao(comando));
    }

    void Trabalha(const QString& onde, THora hora) {
        Vai(onde);
        FixaRelogio(HojeDoTeste, hora);
        form_ = &Abre();
        for (std::size_t i = 0; i < casos_.size(); ++i) Operacao(i, onde).Faz(*this, casos_[i]);
        Abre().close();
    }
    /// What that end does to the title of the case.
    static const TOperacao& Operacao(std::size_t caso, const QString& onde) {
        return Operacoes[onde == Matriz ? caso / Operacoes.size() : caso % Operacoes.size()];
    }

    std::vector<TDivida> Dividas(const QString& onde) {
        Vai(onde);
        std::map<QString, std::size_t> dono;
        for (std::size_t i = 0; i < casos_.size(); ++i) dono[casos_[i].Cliente] = dono[casos_[i].Outro] = i;
        std::vector<TDivida> dividas(casos_.size());
        for (const TTitulo& t : LeTitulos(TSelecao{.Tabela = "recpag"})) {
            if (!dono.contains(t.Cliente) || t.Representa() || t.EhOrigemDeDivisao()) continue;
            TDivida& divida = dividas[dono[t.Cliente]];
            const QString valor = Texto(t.ValorEfetivo());
            divida.Total += t.ValorEfetivo();
            divida.Nomes << t.Cliente;
            if (t.Pago()) divida.Pagamentos << valor;
            divida.Adiada |= t.DataVencimento == Adiado;
            divida.Perdida |= t.Tipo == TTipoTitulo::Perdido;
            if (!t.Pago() && t.ValorPrevisto == 100 && t.Cliente.startsWith('C')) divida.Boletos << t.NumeroDocumento;
            divida.Tudo << QStringList{t.Cliente, valor, Texto(t.DataPagamento), t.NumeroDocumento}.join(' ');
        }
        for (TDivida& divida : dividas) divida.Tudo.sort();
        return dividas;
    }

    std::vector<TCaso> casos_;
    /// The new slip of a title, at whichever end.
    QMultiMap<QString, QString> novos_;

private:
    TCprContas* form_ = nullptr;
};

const std::vector<ParesDeComandos::TOperacao> ParesDeComandos::Operacoes{
    {"nothing", [](ParesDeComandos&, const TCaso&) {}},
    {"another value", [](ParesDeComandos& t, const TCaso& caso) { t.Digita(caso, "valorprevisto", "150"); }},
    {"another client", [](ParesDeComandos& t, const TCaso& caso) { t.Digita(caso, "cliente", caso.Outro); }},
    {"another due date",
     [](ParesDeComandos& t, const TCaso& caso) { t.Digita(caso, "datavencimento", Texto(Adiado)); }},
    {"pay", [](ParesDeComandos& t, const TCaso& caso) { t.Digita(caso, "datapagamento", Texto(HojeDoTeste)); }},
    {"pay a part", [](ParesDeComandos& t, const TCaso& caso) { t.Digita(caso, "valorreal", "60"); }},
    {"pay and undo",
     [](ParesDeComandos& t, const TCaso& caso) {
         t.Digita(caso, "datapagamento", Texto(HojeDoTeste));
         t.Digita(caso, "datapagamento", "");
     }},
    {"give up", [](ParesDeComandos& t, const TCaso& caso) { t.Comanda(caso, TComando::Perdido); }},
    {"delete and post anew",
     [](ParesDeComandos&, const TCaso& caso) {
         const TTitulo titulo = Atual(caso);
         ExcluiComDependentes(titulo);
         LancaBoleto({.Empresa = Filial, .Cliente = caso.Cliente, .Documento = caso.Documento});
     }},
    {"split",
     [](ParesDeComandos&, const TCaso& caso) {
         const TTitulo titulo = Atual(caso);
         TTitulo parte = titulo;
         parte.ValorPrevisto = 50;
         parte.NumeroDocumento.clear();
         DistribuiValores({&titulo, 1}, titulo, {parte, parte});
     }},
    {"agree", [](ParesDeComandos&, const TCaso& caso) { ParcelaTudo(caso.Cliente, Filial); }},
    {"another slip",
     [](ParesDeComandos& t, const TCaso& caso) {
         t.Digita(caso, "numerodocumento", "");
         NumeraBoletos({Atual(caso)});
         t.novos_.insert(caso.Documento, Atual(caso).NumeroDocumento);
     }},
};

TEST_F(ParesDeComandos, NoMoneyGoesOrComesTwiceWithoutANotice) {
    Trabalha(Matriz, {10, 0});
    Trabalha(Filial, {14, 0});
    const std::vector<TDivida> daMatriz = Dividas(Matriz), daFilial = Dividas(Filial);
    FixaRelogio(HojeDoTeste, {18, 0});
    const QStringList avisos = Trocam(Filial);
    const std::vector<TDivida> ficaram = Dividas(Matriz), ficaramLa = Dividas(Filial);
    for (std::size_t i = 0; i < casos_.size(); ++i) {
        const TCaso& caso = casos_[i];
        const QString um = Operacao(i, Matriz).Nome, outro = Operacao(i, Filial).Nome;
        SCOPED_TRACE(QString("%1: %2, and at the branch %3").arg(caso.Documento, um, outro).toStdString());
        const TDivida &aqui = daMatriz[i], &la = daFilial[i], &ficou = ficaram[i];
        EXPECT_EQ(ficou.Tudo, ficaramLa[i].Tudo);
        const int deNovo = QStringList{um, outro}.count("delete and post anew");
        // Nothing tells two new titles from two debts.
        if (deNovo == 2) continue;

        const QStringList seus = avisos.filter('[' + caso.Documento + ']');
        bool perdeu = ficou.Total > std::max(aqui.Total, la.Total);
        for (const TDivida* antes : {&aqui, &la}) {
            for (const QString& pagamento : antes->Pagamentos) perdeu |= !ficou.Pagamentos.contains(pagamento);
            // Whoever deletes a title has no use for its corrections.
            if (deNovo > 0) continue;
            perdeu |= antes->Total == 150 && ficou.Total != 150;
            perdeu |= antes->Nomes.contains(caso.Outro) && !ficou.Nomes.contains(caso.Outro);
            perdeu |= antes->Perdida && !ficou.Perdida;
            // One that is paid, or due in parts, has no use for its due date.
            perdeu |= antes->Adiada && !ficou.Adiada && ficou.Pagamentos.isEmpty() && ficou.Tudo.size() == 1;
        }
        for (const QString& boleto : novos_.values(caso.Documento)) {
            if (!ficou.Boletos.contains(boleto)) EXPECT_FALSE(seus.filter(boleto).isEmpty()) << "slip";
        }
        if (perdeu) EXPECT_NE(seus, QStringList());
        // Where each end did something else, one of the two is gone, and nobody but people can tell whether it matters.
        const bool sabido = um == "nothing" || outro == "nothing" || (um == outro && um.startsWith("pay"));
        if (sabido) EXPECT_EQ(seus, QStringList());
    }

    FixaRelogio(HojeDoTeste, {19, 0});
    EXPECT_EQ(Trocam(Filial).filter(QRegularExpression("O título \\[|Títulos mudados")), QStringList());
    const std::vector<TDivida> depois = Dividas(Matriz);
    for (std::size_t i = 0; i < casos_.size(); ++i) EXPECT_EQ(depois[i].Tudo, ficaram[i].Tudo);
}

}  // namespace
}  // namespace torvic
