// A seeded random walk: three people hand each other activities by commands drawn by lot. After each, nothing may be
// lost from sight, archived too soon or left waiting for nobody; and in the end everybody can work off what they have.

#include <random>

#include "activities/agenda/visita.h"
#include "activities/dados/andamentos.h"
#include "activities/dados/conclusao.h"
#include "activities/dados/criacao.h"
#include "activities/dados/filtro.h"
#include "activities/dados/pendencia.h"
#include "app/passeio/sementes.h"
#include "common/sessao/sessao.h"
#include "core/estado/variaveis.h"
#include "platform/sql/condicoes.h"
#include "registry/pessoal/regras_vendedor.h"
#include "support/consultas.h"
#include "support/usuario.h"

namespace torvic {
namespace {

// Draws a person, a command and an activity at each step, runs the command as that person and
// compares the activities before and after it. The fixture keeps the commands in one table, each
// with the condition that its activity must meet. Who is at work lives in the global Variaveis, so
// somebody has to sit down with Senta before anything is done or listed in their name. A refusal
// is noted in the diary and the checks run all the same. The walk lasts at least this many steps,
// and TrabalhaTudo then has to empty the table of open activities.
constexpr int Passos = 400;

/// Somebody at a workstation of their own, where the program remembers the name with which they logged in.
struct TPessoa {
    int Id;
    // The name remembered at the workstation, which may lag behind the database when somebody else
    // does the renaming. Ficha("apelido") reads the present one.
    QString Apelido;
    QString Nome;
    QString Tipo;

    void Senta() const {
        Variaveis.IdUsuario = QString::number(Id);
        Variaveis.UsuarioAtivo = Apelido;
        Variaveis.NomeCompletoUsuario = Nome;
        Variaveis.TipoUsuarioAtivo = Tipo;
    }
    // Looks up by Id, which stays the same through renaming and through the change of person in
    // Sai. Identificador makes the text a column name instead of a value.
    QString Ficha(const char* coluna) const {
        return Valor({"select ? from vendedor where id_vendedor=?", Identificador(coluna), Id});
    }
};

struct TParte {
    QString Dono;
    bool Aberta;
    bool operator==(const TParte&) const = default;
};

// One activity as read after a step, whichever of the two views it was in; Arquivada tells which.
struct TSituacao {
    QString Responsavel;
    bool Arquivada, Concluida, Retornada, Privada;
    TMoeda Total;
    std::vector<TParte> Partes;

    // Compares exactly, and LeSituacoes puts the owners in capitals, so dono must be in capitals
    // too. A part that has ended does not count.
    bool EsperaPor(const QString& dono) const { return std::ranges::count(Partes, TParte{dono, true}) > 0; }
};

using TSituacoes = std::map<QString, TSituacao>;

TSituacoes LeSituacoes() {
    TSituacoes todas;
    // The active view comes first, and its follow-ups are checked before the concluded activities
    // are read. An activity that was archived while a follow-up stayed behind is therefore
    // reported, although its number turns up in the second round.
    for (const TVisaoAtividades& visao : {AtividadesAtivas, AtividadesConcluidas}) {
        for (const TLinha& linha : LeSql({"select * from ?", visao.Atividades()})) {
            const QString numero = linha["numero"].Texto();
            EXPECT_FALSE(todas.contains(numero)) << numero.toStdString() << " is there twice";
            todas[numero] = {.Responsavel = linha["responsavel"].Texto().toUpper(),
                             .Arquivada = visao.Concluidas,
                             .Concluida = !linha["fim"].Data().Vazia(),
                             .Retornada = !linha["retornocliente"].Data().Vazia(),
                             .Privada = linha["privado"].Texto() == "T",
                             .Total = linha["total"].Moeda(),
                             .Partes = {}};
        }
        for (const TLinha& linha : LeSql({"select * from ?", visao.Andamentos()})) {
            const QString numero = linha["numero"].Texto();
            EXPECT_TRUE(todas.contains(numero)) << numero.toStdString() << " is gone, and left a follow-up";
            todas[numero].Partes.push_back({linha["atendente"].Texto().toUpper(), linha["fim"].Data().Vazia()});
        }
    }
    return todas;
}

/// The numbers that the user's list shows.
QStringList Listadas(const TFiltroDeAtividades& filtro = {.Exibir50 = false}) {
    return LeSql(TListaDeAtividades(filtro, AtividadesAtivas).Selecao("numero").Sql()).Textos();
}

/// What the messenger's button opens.
QStringList EsperamPeloUsuario() {
    return Listadas(
        {.Exibir50 = false, .Acompanhamento = Variaveis.UsuarioAtivo, .Situacao = TSituacaoAndamento::NaoConcluido});
}

void EncerraAMinhaParte(const TChaveAtividade& chave) {
    const TResultado partes = LeSql({"select recno from andamat where numero=? and atendente=? and ?", chave.Numero,
                                     Variaveis.UsuarioAtivo, SemData("fim")});
    // Having no open part is no error: the command then does nothing.
    if (partes.Vazio()) return;
    const qint64 parte = partes.Valor().Inteiro();
    MarcaVisto(chave.Visao, parte);
    DefineAlerta(chave, parte, Variaveis.DataHoraHoje);
    EncerraAndamento(chave, parte);
}

// Activity 17 with a total of 100 gets the document 17-F01 over 100. With a total of 0 the select
// finds no row and nothing is inserted.
void Paga(const QString& numero) {
    Sql(
        {"insert into recpag (documento,tipo,valorprevisto) select concat(numero,'-F01'),'2',total from atendcli "
         "where numero=? and total>0",
         numero});
}

class PasseioDeAtividades : public TTesteComUsuario, public testing::WithParamInterface<unsigned> {
protected:
    struct TComando {
        const char* Nome;
        /// Works on an activity that its user sees listed; with an empty condition, on none.
        TSql Onde;
        std::function<void(const TChaveAtividade&)> Faz;
        /// Takes away somebody else's part.
        bool Exclui = false;
    };

    PasseioDeAtividades() : dados_(GetParam()) {
        Sql("update vendedor set setor='Vendas' where apelido='ANA'");
        Sql("insert into vendedor (id_vendedor,apelido,nome,empresa,setor,direitosenha) values "
            "(11,'BRUNO','BRUNO LIMA','MATRIZ','Vendas','x'),(12,'CARLA','CARLA DIAS','MATRIZ','Cobrança','x')");
        Sql("insert into cliente (fantasia) values ('PADARIA'),('MERCADO')");
        // Must come before ComandosComPessoas: this one assigns the whole table, the other appends
        // to it.
        ComandosNaAtividade();
        ComandosComPessoas();
    }

    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }
    bool UmaEm(int vezes) { return Sorteia(vezes) == 0; }
    template <class TLista>
    auto UmDe(const TLista& lista) {
        // The list must not be empty, as its length is the divisor in Sorteia; callers check first
        // where it may be. The element is returned as a copy, so a temporary list will do.
        return lista[Sorteia(std::ssize(lista))];
    }
    // Takes the nickname from the database, so work is addressed to the present name. Somebody
    // dismissed may be drawn as well.
    QString Quem() { return UmDe(pessoas_).Ficha("apelido"); }
    /// Never one that was in use before.
    QString NomeNovo(const TPessoa& pessoa) { return pessoa.Nome.section(' ', 0, 0) + QString::number(++nomes_); }

    void ComandosNaAtividade() {
        const auto agora = [] { return Variaveis.DataHoraHoje; };
        // Any part will do, whoever owns it and whether or not it has ended; 0 stands for an
        // activity without parts. The order by recno ties a draw to the same part when a seed is
        // repeated.
        const auto umaParte = [this](const TChaveAtividade& chave) {
            const auto partes = LeSql({"select recno from andamat where numero=? order by recno", chave.Numero});
            return partes.Vazio() ? 0 : UmDe(partes.Inteiros());
        };
        // These conditions go into the query in Escolhe, which sets @eu to the present user
        // beforehand.
        const TSql qualquer = "true", minha = "responsavel=@eu", feita = "fim>0 and solucao<>''";
        // The commands outlive this method, so they must capture its local lambdas by value; a
        // reference would dangle by the time the test runs them.
        comandos_ = {
            {"hand on", qualquer,
             [=, this](auto& chave) {
                 EncaminhaAtividade(chave, {Quem(), UmaEm(2) ? QStringList{Quem()} : QStringList(), "Veja"});
             }},
            {"copy", qualquer,
             [=, this](auto& chave) {
                 EncaminhaAtividade(chave, {{}, {Quem()}, "Acompanhe"});
             }},
            {"comment", qualquer,
             [=, this](auto& chave) { ComentaAndamento(chave, umaParte(chave), UmaEm(5) ? "" : "Então ?"); }},
            {"complement", qualquer, [](auto& chave) { ComplementaAtividade(chave, "Mais isto"); }},
            {"take over", qualquer, [](auto& chave) { CapturaAtividade(chave); }},
            {"end my part", qualquer, [](auto& chave) { EncerraAMinhaParte(chave); }},
            {"conclude", minha,
             [=, this](auto& chave) {
                 // Held in an optional because the choice between a time and std::nullopt below
                 // needs a common type. About half the conclusions thus return to the client at
                 // once, and the others wait for a separate return.
                 const std::optional retorno(agora());
                 ConcluiAtividade(chave, UmaEm(6) ? "" : "Feito", agora(), UmaEm(2) ? retorno : std::nullopt);
             }},
            {"conclude by saving", qualquer,
             [=](auto& chave) {
                 // Concludes by writing the fields, a second way beside ConcluiAtividade, and open
                 // to whoever sees the activity, not just to the one responsible.
                 GravaAtividade(chave, {{"solucao", "Feito"}, {"fim", agora()}});
             }},
            {"return", feita,
             [=](auto& chave) {
                 GravaAtividade(chave, {{"retornocliente", agora()}});
             }},
            {"value", qualquer,
             [=, this](auto& chave) {
                 GravaAtividade(chave, {{"total", UmaEm(3) ? 0 : 500}});
             }},
            {"drop the solution", feita,
             [](auto& chave) {
                 GravaAtividade(chave, {{"solucao", ""}});
             }},
            {"reopen", feita, [](auto& chave) { ReabreAtividade(chave.Numero); }},
            {"pay", "total>0", [](auto& chave) { Paga(chave.Numero); }},
            {"drop the payment", "total>0",
             [](auto& chave) {
                 Sql({"delete from recpag where documento like ?", ComecaCom(chave.Numero)});
             }},
            {"delete a part", qualquer, [=](auto& chave) { ExcluiAndamento(chave, umaParte(chave)); }, true},
            {"delete", qualquer, [=, this](auto& chave) { Exclui(chave); }, true},
        };
    }

    void ComandosComPessoas() {
        // Responsible and copy are drawn separately and may be the same person. About a third of
        // the activities have a total, and with it something to be paid before they may be
        // archived.
        const auto cria = [this](auto&) {
            CriaAtividade({.Cliente = "PADARIA",
                           .ResumoProblema = "Cobrar",
                           .Problema = "Ligar",
                           .Responsavel = Quem(),
                           .Copias = {Quem()},
                           .Total = UmaEm(3) ? 100 : 0,
                           .Privado = UmaEm(3)});
        };
        // The person renamed need not be the one at work, so their own workstation may go on with
        // the old nickname.
        const auto renomeia = [this](auto&) {
            const TPessoa pessoa = UmDe(pessoas_);
            NaFicha(pessoa, [&](TDataset& ficha) {
                ficha["apelido"] = NomeNovo(pessoa);
                ficha.Grava();
            });
        };
        const auto demite = [this](auto&) {
            // Index 1 or 2, so BRUNO or CARLA. ANA is never dismissed, which leaves at least one
            // person able to take a step.
            NaFicha(pessoas_[1 + Sorteia(2)], [](TDataset& ficha) {
                ficha["demissao"] = ficha["demissao"].Vazio() ? TValor(Variaveis.DataHoje) : TValor();
                ficha.Grava();
            });
        };
        const auto marca = [this](auto&) {
            // Visits name the seller by Nome, which renaming leaves alone. Index 0 or 1 keeps
            // CARLA out, as Sai relies on. The start lies 1 to 60 days ahead, on a full hour.
            IncluiVisita({.Cliente = UmaEm(2) ? "PADARIA" : "MERCADO",
                          .Vendedor = pessoas_[Sorteia(2)].Nome,
                          .Inicio = {Variaveis.DataHoje + 1 + Sorteia(60), {Sorteia(24), 0}},
                          .Valor = UmaEm(3) ? 80 : 0,
                          .Observacao = "Vender"});
        };
        const auto remarca = [this](auto&) {
            const auto visitas = LeSql("select recno from agenda where datafim is null order by recno").Inteiros();
            if (visitas.empty()) throw TErro("no visit");
            const TVisita lida = LeVisita(UmDe(visitas));
            // AlteraVisita gets the visit as it was read and as it shall be, so the changes go
            // into a copy and lida stays as it is.
            TVisita visita = lida;
            if (UmaEm(2)) visita.Vendedor = pessoas_[Sorteia(2)].Nome;
            if (UmaEm(2)) visita.Cliente = "MERCADO";
            if (UmaEm(3)) visita.Fim = Variaveis.DataHoraHoje;
            visita.Conclusao = visita.Fim.Vazia() ? "" : "Vendido";
            AlteraVisita(lida, visita);
        };
        const auto desmarca = [this](auto&) {
            const auto visitas = LeSql("select recno from agenda order by recno").Inteiros();
            // The test catches this like any refusal; the command then still counts as not done.
            if (visitas.empty()) throw TErro("no visit");
            CancelaVisita(LeVisita(UmDe(visitas)));
        };
        // Create is there twice and so has 2 chances in 24, to keep up the supply of activities.
        // nuncaFeitos is a set of names and counts it once.
        for (const TComando& comando : std::initializer_list<TComando>{{"create", {}, cria},
                                                                       {"create", {}, cria},
                                                                       {"rename", {}, renomeia},
                                                                       {"dismiss or take back", {}, demite},
                                                                       {"book a visit", {}, marca},
                                                                       {"change a visit", {}, remarca},
                                                                       {"cancel a visit", {}, desmarca},
                                                                       {"leave", {}, [this](auto&) { Sai(); }, true}})
            comandos_.push_back(comando);
    }

    // Access fields and rules are in place before the row is opened. The record is then in
    // editing, and acao itself has to call Grava or Exclui, since nothing here does so after it.
    static void NaFicha(const TPessoa& pessoa, const std::function<void(TDataset&)>& acao) {
        TDataset ficha;
        AcrescentaCamposDeAcesso(ficha);
        AplicaRegras(ficha, RegrasDeVendedor());
        ficha.Abre(TcDb->Rede, {.Tabela = "vendedor", .Condicao = {"id_vendedor=?", pessoa.Id}});
        ficha.Edita();
        acao(ficha);
    }

    void Exclui(const TChaveAtividade& chave) {
        // The responsible's is the last that may go.
        const TSql partes{
            "select f.recno from andamat f join atendcli a using (numero) where numero=? "
            "order by f.atendente=a.responsavel,f.fim is null,f.recno",
            chave.Numero};
        // One time in three the parts go singly before the activity; otherwise ExcluiAtividade
        // meets them all. False sorts before true: with BRUNO responsible, ANA's ended part goes
        // first, then CARLA's open one, then BRUNO's.
        if (UmaEm(3)) {
            for (const qint64 parte : LeSql(partes).Inteiros()) ExcluiAndamento(chave, parte);
        }
        ExcluiAtividade(chave);
    }

    /// CARLA, who is in no visit, leaves for good, and somebody else takes her seat.
    void Sai() {
        const TPessoa& carla = pessoas_[2];
        const QString apelido = carla.Ficha("apelido");
        const auto exclui = [&] { NaFicha(carla, [](TDataset& ficha) { ficha.Exclui(); }); };
        try {
            exclui();
        } catch (const TErro&) {
            // The nickname in apelido is fresh from the database, so the user's has to be brought
            // up to date before the two are compared. CARLA cannot take over from herself, so her
            // own attempt ends with the refusal, as does one in three of the others'.
            SegueUsuario();
            if (UmaEm(3) || EhOUsuario(apelido)) throw;
            // The way out that the refusal names.
            for (const QString& numero : LeSql({"select numero from atendcli where responsavel=?", apelido}).Textos()) {
                ReabreAtividade(numero);
                CapturaAtividade({numero});
            }
            const TSql partes{"select numero,recno from andamat where atendente=? and ?", apelido, SemData("fim")};
            for (const TLinha& parte : LeSql(partes))
                ExcluiAndamento({parte["numero"].Texto()}, parte["recno"].Inteiro());
            exclui();
        }
        sairam_ << apelido;
        // As the next list does with what waited only for her.
        ArquivaDeQuemSaiu();
        // The newcomer gets the same id, so that pessoas_[2] goes on finding its row, but a
        // nickname that was not in use before.
        Sql(
            {"insert into vendedor (id_vendedor,apelido,nome,empresa,setor,direitosenha) values "
             "(?,?,?,'MATRIZ','Vendas','x')",
             carla.Id, NomeNovo(carla), carla.Nome});
    }

    /// The number of an activity that the user sees and that meets the condition; empty when there is none.
    QString Escolhe(const TSql& condicao) {
        Sql({"set @eu=?", Variaveis.UsuarioAtivo});
        const QStringList numeros =
            LeSql({"select numero from atendcli where numero in (?) and ? order by numero", Listadas(), condicao})
                .Textos();
        // Empty makes the test skip the step.
        return numeros.isEmpty() ? QString() : UmDe(numeros);
    }

    /// Those who can still work, by their present nickname.
    static QStringList Ativos() {
        return LeSql({"select apelido from vendedor where ?", SemData("demissao")}).Textos();
    }

    void ConfereNomes() const {
        const TSql nomes =
            "select atendente from andamat union select atendente from atendcli union select responsavel from atendcli";
        // A nickname given up by renaming is not accepted: once BRUNO has become BRUNO4, a row
        // that still says BRUNO fails. Those who were deleted may still be named.
        const QStringList conhecidos = LeSql("select apelido from vendedor").Textos() + sairam_;
        for (const QString& nome : LeSql(nomes).Textos())
            EXPECT_TRUE(conhecidos.contains(nome, Qt::CaseInsensitive)) << "nobody is called " << nome.toStdString();
    }

    static void Confere(const TSituacoes& antes, const TSituacoes& depois, const QString& autor, bool excluindo) {
        const QStringList ativos = Ativos();
        for (const auto& [numero, antiga] : antes)
            EXPECT_TRUE(excluindo || depois.contains(numero)) << numero.toStdString() << " is lost";
        for (const auto& [numero, a] : depois) {
            SCOPED_TRACE(numero.toStdString());
            if (a.Arquivada) {
                // Only the step that archives an activity is judged; afterwards it is merely
                // required not to vanish.
                if (!antes.contains(numero) || antes.at(numero).Arquivada) continue;
                EXPECT_TRUE(a.Concluida && a.Retornada && !FaltaPagamento(numero, a.Total))
                    << "archived before its time";
                for (const QString& pessoa : ativos) {
                    // Looks at the parts as they were before the step. The author may archive over
                    // their own open part, and a deletion over anybody's, but otherwise an active
                    // person's open part must hold the activity back.
                    EXPECT_FALSE(!excluindo && pessoa != autor && antes.at(numero).EsperaPor(pessoa))
                        << "archived over " << pessoa.toStdString();
                }
                continue;
            }
            if (a.Partes.empty()) continue;  // about to be deleted
            // Until it is concluded, the one responsible must have an open part; somebody else's
            // is not enough.
            EXPECT_TRUE(a.Concluida || a.EsperaPor(a.Responsavel)) << "waits for nobody";
            EXPECT_TRUE(!a.Retornada || a.Concluida);
            // Returned and with no part open, nobody would come back to it. This is asked whatever
            // is still to be paid.
            EXPECT_TRUE(!a.Retornada || std::ranges::any_of(a.Partes, &TParte::Aberta)) << "should be archived";
        }
    }

    /// Everybody's list, at their own workstation, holds what waits for them and nothing else.
    void ConfereListas(const TSituacoes& situacoes) const {
        for (const TPessoa& pessoa : pessoas_) {
            if (!pessoa.Ficha("demissao").isEmpty()) continue;
            pessoa.Senta();
            // Senta puts back the remembered nickname; the comparisons below need the present one
            // in UsuarioAtivo.
            SegueUsuario();
            const QStringList lista = EsperamPeloUsuario(), todas = Listadas();
            for (const auto& [numero, a] : situacoes) {
                if (a.Arquivada) continue;
                SCOPED_TRACE(numero.toStdString() + " " + Variaveis.UsuarioAtivo.toStdString());
                EXPECT_EQ(lista.contains(numero), a.EsperaPor(Variaveis.UsuarioAtivo));
                // A private activity may be missing from the general list, but not from the list
                // of somebody for whom it waits.
                EXPECT_TRUE(a.Privada || todas.contains(numero));
            }
        }
    }

    /// Everybody does what waits for them, and ANA returns to the client what was only concluded.
    void TrabalhaTudo() const {
        const auto agora = [] { return Variaveis.DataHoraHoje; };
        Sql("update vendedor set demissao=null");
        pessoas_[0].Senta();
        for (const QString& numero : LeSql("select numero from atendcli").Textos()) {
            Paga(numero);
            // Paga writes to the table directly, so the activity is saved once more, with no field
            // changed, after its payment is there.
            GravaAtividade({numero}, {});
        }
        // A part that opens for somebody whose turn is over is reached in the next round.
        for (int volta = 0; volta < 3; ++volta) {
            for (const TPessoa& pessoa : pessoas_) {
                pessoa.Senta();
                SegueUsuario();
                for (const QString& numero : EsperamPeloUsuario()) {
                    // The one responsible concludes and returns in one go; everybody else just
                    // ends their own part.
                    const bool responde =
                        EhOUsuario(Valor({"select responsavel from atendcli where numero=?", numero}));
                    responde ? ConcluiAtividade({numero}, "Feito", agora(), agora()) : EncerraAMinhaParte({numero});
                }
            }
        }
        // The rounds leave CARLA at the workstation.
        pessoas_[0].Senta();
        for (const QString& numero : LeSql({"select numero from atendcli where ?", SemData("retornocliente")}).Textos())
            GravaAtividade({numero}, {{"retornocliente", agora()}});
    }

    std::vector<TComando> comandos_;
    // The ids must match the rows that the constructor writes, and the order matters: index 0 is
    // never dismissed and finishes the work, 0 and 1 make visits, and 2 is the one who leaves.
    std::vector<TPessoa> pessoas_{{3, "ANA", "ANA SOUZA", "SUPERVISOR"},
                                  {11, "BRUNO", "BRUNO LIMA", "USUARIO"},
                                  {12, "CARLA", "CARLA DIAS", "USUARIO"}};

private:
    std::mt19937 dados_;
    /// The nicknames of those who were deleted.
    QStringList sairam_;
    int nomes_ = 0;
};

TEST_P(PasseioDeAtividades, WhatPeopleHandEachOtherArrivesAndGetsDone) {
    TSituacoes situacoes;
    QStringList diario;
    QSet<QString> nuncaFeitos;
    for (const TComando& comando : comandos_) nuncaFeitos << comando.Nome;
    // Goes on beyond Passos until each command has gone through at least once. Skipped steps count
    // too, so fewer commands are run than there are steps.
    for (int passo = 1; passo <= Passos || !nuncaFeitos.isEmpty(); ++passo) {
        // Each step has its own second: step 125 is at 11:02:05.
        FixaRelogio(HojeDoTeste, {11, passo / 60, passo % 60});
        TPessoa& autor = pessoas_[Sorteia(std::ssize(pessoas_))];
        if (!autor.Ficha("demissao").isEmpty()) continue;
        autor.Senta();
        const TComando comando = UmDe(comandos_);
        const QString numero = comando.Onde.Vazio() ? QString() : Escolhe(comando.Onde);
        if (numero.isEmpty() && !comando.Onde.Vazio()) continue;
        diario << QString("%1. %2: %3 %4").arg(passo).arg(autor.Apelido, comando.Nome, numero);
        try {
            comando.Faz({numero});
            // Reached only when the command did not throw.
            nuncaFeitos.remove(comando.Nome);
        } catch (const TErro& erro) {
            diario << QString("      ") + erro.what();
        }
        // Must be taken over here, as ConfereListas seats the others and leaves their names in
        // Variaveis.
        autor.Apelido = Variaveis.UsuarioAtivo;

        // The new reading is complete before it replaces the old one, which becomes antes; at the
        // first step that is empty.
        const TSituacoes antes = std::exchange(situacoes, LeSituacoes());
        Confere(antes, situacoes, autor.Apelido, comando.Exclui);
        ConfereNomes();
        ConfereListas(situacoes);
        if (passo == 4 * Passos)
            ADD_FAILURE() << "never goes through: " << nuncaFeitos.values().join(", ").toStdString();
        // The checks above only record their failures; this ends the walk at the first step that
        // has one, with the diary up to it and the seed to repeat it.
        ASSERT_FALSE(HasFailure()) << diario.join('\n').toStdString() << "\nTORVIC_SEMENTES=" << GetParam();
    }
    TrabalhaTudo();
    EXPECT_EQ(LeSql("select numero from atendcli").Textos(), QStringList())
        << diario.join('\n').toStdString() << "\nTORVIC_SEMENTES=" << GetParam();
}

INSTANTIATE_TEST_SUITE_P(Semente, PasseioDeAtividades, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
