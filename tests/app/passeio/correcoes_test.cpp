// A seeded random walk of ten days at a head office and two branches that correct, note and bill the same titles and
// clients, by clocks that differ by up to an hour. Some evenings a package is forgotten. Whatever either end did
// without correcting anything, who corrected a title or a client last prevails at both, and no note is lost.

#include "app/passeio/filiais.h"
#include "app/passeio/sementes.h"
#include "app/passeio/trocas.h"
#include "common/sessao/filial.h"
#include "common/tabelas/leiaute_txt.h"
#include "common/titulos/carimbo.h"
#include "finance/recibo/recibo.h"
#include "finance/vinculos/ordem_de_servico.h"
#include "maintenance/importacao/importacao.h"
#include "platform/widgets/guarda.h"
#include "registry/clientes/regras_cliente.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

constexpr int Dias = 10, PassosPorDia = 24;
const QStringList Notas{"historico", "custoprincipal", "nf"};

/// What people truly did to a title or a client, as far as one end has heard of it.
struct TFeito {
    /// When a title was last paid or reopened, and when it, or the client, was last corrected; and what it was then.
    TDataHora Pago, Corrigido;
    QString Estado;
    /// When each column was noted last, and what.
    std::map<QString, std::pair<TDataHora, QString>> Anotado;

    void Ouve(const TFeito& outro) {
        for (const auto& [coluna, nota] : outro.Anotado) Anotado[coluna] = std::max(Anotado[coluna], nota);
        if (std::pair(Pago, Corrigido) >= std::pair(outro.Pago, outro.Corrigido)) return;
        Pago = outro.Pago;
        Corrigido = outro.Corrigido;
        Estado = outro.Estado;
    }
};
/// By document or name, which begin with the branch's letter.
using TFeitos = std::map<QString, TFeito>;

class PasseioDasCorrecoes : public TTesteDeFiliais, public testing::WithParamInterface<unsigned> {
protected:
    PasseioDasCorrecoes() : dados_(GetParam()) {
        HojeDoPasseio = {2024, 3, 4};
        Configuracoes.FtpTroca = ftp.Conta();
        Configuracoes.MatrizFtp = Matriz;
        robo.Outras([](QWidget& janela) {
            const bool diferenca = TextoDaJanela(janela).contains("Existe uma diferença");
            Clica(janela, diferenca ? "Não" : BotaoDe(janela, "Sim") ? "Sim" : "OK");
        });
        Sql("insert into ccustop (descricao,tipox) values ('C0','A'),('C1','A'),('C2','A')");
        Bate();
        int clientes = 100;
        for (const QString& filial : Filiais) {
            for (int i = 0; i < 4; ++i) {
                const QString nome = filial.left(1) + QString::number(i);
                Sql(
                    {"insert into cliente (id_cliente,fantasia,nome,cpf,empresa,endereco,numero,bairro,cidade,uf,cep,"
                     "atualizado) values (?,?,?,'111.444.777-35',?,'RUA A','1','BARRA','SALVADOR','BA','40130-000',"
                     "'2024-01-01')",
                     ++clientes, nome, nome, filial});
                for (const char* parcela : {"-0", "-1", "-2"})
                    LancaBoleto({.Empresa = filial, .Cliente = nome, .Documento = nome + parcela});
            }
        }
        Sql("update recpag set datahoraatualizado='2024-01-02' where id_recpag%2");
        AbreFiliais();
        for (const QString& filial : Filiais) {
            adiantados_[filial] = Sorteia(7201) - 3600;
            Vai(filial);
            AnotaAbertura(filial);
        }
    }

    void Vai(const QString& onde) {
        Entra(onde);
        Configuracoes.FilialFtp = onde_ = onde;
        Bate();
    }
    void Bate() {
        const TDataHora agora = TDataHora{HojeDoPasseio, {8, 0}}.MaisSegundos(60 * ++minuto_ + adiantados_[onde_]);
        FixaRelogio(agora.Data, agora.Hora);
    }
    /// Whoever changes something does so after what they found, whatever the clock of the end that wrote it.
    static TDataHora Depois(const TDataHora& antes) {
        return std::max(DataHoraServidor(), antes.Vazia() ? antes : antes.MaisSegundos(1));
    }
    void Anota(const QString& texto) { diario_ << Texto(DataHoraServidor()) + " " + onde_ + ": " + texto; }
    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }
    /// A client of the branch, or of either one at the head office.
    QString UmCliente() {
        return (onde_ == Matriz ? Filiais[Sorteia(2)] : onde_).left(1) + QString::number(Sorteia(4));
    }

    /// What somebody types in the accounts. The first column tells what kind of change it is.
    std::vector<std::pair<QString, QString>> Digitados(const TTitulo& titulo) {
        const QString numero = QString::number(passo_);
        switch (Sorteia(titulo.Pago() ? 6 : 8)) {
            case 0: return {};
            case 1: return {{"historico", "H" + numero}};
            case 2: return {{"custoprincipal", "C" + QString::number(Sorteia(3))}};
            case 3: return {{"nf", titulo.Nf.isEmpty() ? numero : ""}};
            case 4:
                if (titulo.Pago()) return {{"conciliado", titulo.Conciliado ? "NÃO" : "SIM"}};
                return {{"datapagamento", Texto(HojeDoPasseio)}};
            case 5:
                if (titulo.Pago()) return {{"datapagamento", ""}, {"valorreal", ""}};
                return {{"datavencimento", Texto(HojeDoPasseio + 20 + passo_ % 50)}};
            default: return {{"valorprevisto", QString::number(100 + passo_)}};
        }
    }

    void Titulo() {
        const QString documento = UmCliente() + "-" + QString::number(Sorteia(3));
        const TTitulo titulo = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = {"documento=?", documento}}).at(0);
        // These correct nothing either.
        const std::pair<const char*, std::function<void()>> comandos[] = {
            {" slip", [&] { NumeraBoletos({titulo}); }},
            {" order", [&] { GeraOrdemDeServico(titulo, {.Codigo = "S1"}); }},
            {" receipt", [&] {
                 EfetivaRecibo(MontaRecibo({&titulo, 1}, HojeDoPasseio), {});
             }}};
        const int comando = Sorteia(12);
        if (comando == 2 || (comando == 0 && !titulo.Pago()) || (comando == 1 && OrdemDoTitulo(titulo).isEmpty())) {
            Anota(documento + comandos[comando].first);
            return comandos[comando].second();
        }

        const auto digitados = Digitados(titulo);
        TCprContas& form = Abre(titulo.Pago() ? TTipoTitulo::Recebido : TTipoTitulo::Receber);
        ASSERT_TRUE(form.RecPag().Localiza("id_titulo", titulo.Identidade));
        const QString antes = Estados().at(documento);
        const QString coluna = digitados.empty() ? "as it was" : digitados[0].first;
        // What it says already is no note.
        const bool anota = Notas.contains(coluna) && form.RecPag()[coluna].Texto() != digitados[0].second;
        form.RecPag().Edita();
        for (const auto& [coluna, texto] : digitados) form.RecPag()[coluna].Digita(texto);
        Clica(form.Botao(TComando::Gravar));
        Abre().close();
        Anota(documento + " " + coluna + (digitados.empty() ? "" : " " + digitados[0].second));
        TFeito& feito = sabem_[onde_][documento];
        if (anota) feito.Anotado[coluna] = {Depois(feito.Anotado[coluna].first), digitados[0].second};
        const QString estado = Estados().at(documento);
        if (estado == antes) return;
        if (coluna == "datapagamento") feito.Pago = Depois(feito.Pago);
        feito.Corrigido = Depois(feito.Corrigido);
        feito.Estado = estado;
    }

    /// In the registry, or by a text file with all clients.
    void Cliente() {
        const QString nome = UmCliente(), rua = Sorteia(2) == 0 ? QString("RUA %1").arg(passo_) : QString();
        const bool importa = Sorteia(2) == 0;
        TDataset ficha;
        ficha.Abre(TcDb->Rede, TSelecao{.Tabela = "cliente", .Condicao = "fantasia regexp '^[FN][0-9]$'"});
        AplicaRegras(ficha, RegrasDeCliente());
        QString linhas;
        for (const TLinha& l : LeSql("select fantasia,endereco from cliente where fantasia regexp '^[FN][0-9]$'"))
            linhas += l[0].Texto() + (l[0].Texto() == nome && !rua.isEmpty() ? rua : l[1].Texto()) + '\n';
        Anota(nome + (importa ? " imported " : " saved ") + rua);
        if (importa) {
            GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 2}, {"endereco", 3, 20}}});
            GravaArquivo(PreparaCaminho("txt/cliente.txt"), linhas.toLatin1());
            ImportaTxt(Importacoes()[1]);
        } else {
            ASSERT_TRUE(ficha.Localiza("fantasia", nome));
            ficha.Edita();
            if (!rua.isEmpty()) ficha["endereco"] = rua;
            ficha.Grava();
        }
        if (!rua.isEmpty())
            sabem_[onde_][nome] = {.Corrigido = Depois(sabem_[onde_][nome].Corrigido), .Estado = Estados().at(nome)};
    }

    /// Of each title and client here, but for notes.
    static std::map<QString, QString> Estados() {
        std::map<QString, QString> estados;
        for (const TLinha& l : LeSql("select documento,concat_ws('|',valorprevisto,datavencimento,ifnull(datapagamento,"
                                     "''),ifnull(valorreal,0)) from recpag union all select fantasia,endereco from "
                                     "cliente where fantasia regexp '^[FN][0-9]$'"))
            estados[l[0].Texto()] = l[1].Texto();
        return estados;
    }

    void Envia(const QString& onde, const std::function<void()>& passo) {
        Vai(onde);
        Anota("sends");
        passo();
        pacotes_[onde] = sabem_[onde];
    }
    void Recebe(const QString& onde, const QStringList& filiais, const std::function<void()>& passo) {
        Vai(onde);
        Anota("receives");
        passo();
        for (const QString& filial : filiais) {
            for (const auto& [chave, feito] : pacotes_[onde == Matriz ? filial : Matriz])
                if (chave.startsWith(filial.left(1))) sabem_[onde][chave].Ouve(feito);
        }
    }

    void Trocam(bool todos) {
        const auto lembra = [&] { return todos || Sorteia(4) > 0; };
        const bool matrizAntes = Sorteia(2) == 0;
        for (const bool daMatriz : {matrizAntes, !matrizAntes}) {
            if (daMatriz && lembra()) Envia(Matriz, [] { MatrizEnvia({"Cliente", "Movimento Financeiro"}); });
            for (const QString& filial : Filiais) {
                if (!lembra()) continue;
                daMatriz ? Recebe(filial, {filial}, FilialRecebe) : Envia(filial, FilialEnvia);
            }
            if (!daMatriz && lembra()) Recebe(Matriz, Filiais, [] { MatrizRecebe(Filiais); });
        }
        if (todos) Confere();
    }

    void Confere() {
        QStringList erros;
        for (const QString& filial : Filiais) {
            for (const QString& onde : {Matriz, filial}) {
                Vai(onde);
                const auto estados = Estados();
                for (const auto& [chave, feito] : sabem_[Matriz]) {
                    if (!chave.startsWith(filial.left(1))) continue;
                    if (!feito.Estado.isEmpty() && estados.at(chave) != feito.Estado)
                        erros << onde + ": " + chave + " is " + estados.at(chave) + ", not " + feito.Estado;
                    for (const auto& [coluna, nota] : feito.Anotado) {
                        const QString tem =
                            LeSql({"select ? from recpag where documento=?", Identificador(coluna), chave})
                                .Valor()
                                .Texto();
                        if (tem != nota.second)
                            erros << onde + ": " + coluna + " of " + chave + " is " + tem + ", not " + nota.second;
                    }
                }
            }
        }
        if (erros.isEmpty() && !HasFailure()) return;
        FAIL() << diario_.join('\n').toStdString() << "\n\nTORVIC_SEMENTES=" << GetParam() << ":\n"
               << erros.join('\n').toStdString();
    }

    TServidorFtp ftp;
    int minuto_ = 0;
    /// The seconds by which each end's clock is ahead.
    std::map<QString, int> adiantados_;

private:
    std::mt19937 dados_;
    QString onde_ = Matriz;
    /// What each end has heard of, and what its last package tells.
    std::map<QString, TFeitos> sabem_, pacotes_;
};

TEST_P(PasseioDasCorrecoes, WhoCorrectedLastPrevailsAndNoNoteIsLost) {
    for (int dia = 1; dia <= Dias && !HasFailure(); ++dia) {
        for (int i = 0; i < PassosPorDia && !HasFailure(); ++i) {
            Vai((QStringList{Matriz, Matriz} + Filiais)[Sorteia(4)]);
            ++passo_;
            Sorteia(4) == 0 ? Cliente() : Titulo();
        }
        if (!HasFailure()) Trocam(dia == 1 || dia == Dias || Sorteia(2) == 0);
        // People may go on working that day.
        const int passam = std::array{0, 1, 1, 1, 7, 30}[Sorteia(6)];
        HojeDoPasseio = HojeDoPasseio + passam;
        if (passam > 0) minuto_ = 0;
    }
}

INSTANTIATE_TEST_SUITE_P(Semente, PasseioDasCorrecoes, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
