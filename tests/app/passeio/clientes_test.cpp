// A seeded random walk over the clients of a head office and two branches. Each is marked in a column that nobody
// edits, and so are his titles.

#include "app/passeio/filiais.h"
#include "app/passeio/sementes.h"
#include "common/clientes/referencias.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/bordero.h"
#include "common/titulos/carimbo.h"
#include "finance/acordos/acompanhamento.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/pessoas.h"
#include "platform/widgets/guarda.h"
#include "registry/base/regras.h"
#include "registry/clientes/regras_cliente.h"

namespace torvic {
namespace {

/// By mark.
using TFichas = QMap<QString, QString>;

// Plays a random history of a head office and its branches and checks after every exchange that
// both ends still agree. Trabalha runs random steps at one end, Envia packs what that end has, and
// Recebe takes it in at the other; ConfereTudo and Perdidas then compare the two. The mark in md5
// tells who a client is at every end, whatever his name has become, and historico carries the same
// mark on his titles. What is read or written depends on the end last given to Entra, so the
// methods that need an end enter it first. All choices come from the one generator, so a seed
// repeats its walk.
class PasseioDosClientes : public TPasseioDeFiliais {
protected:
    PasseioDosClientes() : dados_(GetParam()) {
        Sql("delete from cliente");
        // From before there were identities.
        for (const QString& empresa : QStringList{Matriz} + Filiais) {
            for (int i = 0; i < 2; ++i) {
                // The counter rises before the name is read, so the six clients are P1 BIA to P6
                // GIL, two for each company, and ADA is left to later steps.
                const QString marca = QString("P%1").arg(++pessoas_), nome = Nomes[pessoas_];
                Sql(
                    {"insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa,cpf,md5,atualizado) values "
                     "(?,null,?,?,?,?,?,'2024-02-01')",
                     pessoas_, nome, nome, empresa, Cpf(pessoas_), marca});
            }
        }
        IdentificaPessoas();
        AbreFiliais();
    }

    // Each call moves the fixed clock on by a minute: with passo_ at 5 it is 9:05. Changes made at
    // different ends thus never share a moment, and it is clear which is the later one.
    void Bate() {
        const TDataHora agora = TDataHora{{2024, 3, 4}, {9, 0}}.MaisSegundos(60 * ++passo_);
        FixaRelogio(agora.Data, agora.Hora);
    }

    // With only twenty names, namesakes are frequent, and the steps have to cope with them.
    QString Nome() { return Nomes[Sorteia(Nomes.size())]; }

    void Trabalha(const QString& onde) {
        Entra(onde);
        for (int i = 0; i < 5; ++i) {
            Bate();
            // The head office works on the clients of any of the three companies, a branch only on
            // its own.
            const QString empresa = onde == Matriz ? (QStringList{Matriz} + Filiais)[Sorteia(3)] : onde;
            Protege([&] { Passo(onde, empresa); });
        }
    }

    // One draw of 0 to 13 picks the step: 0 to 2 add, 3 and 4 rename, 5 and 6 edit, 7 deletes, 8
    // passes to another company, 9 and 10 bill, 11 edits a title, 12 and 13 join two records. A
    // step that finds nothing to work on returns without a line in the diary.
    void Passo(const QString& onde, const QString& empresa) {
        const auto anota = [&](const QString& texto) { diario_ << onde + ": " + texto; };
        const int qual = Sorteia(14);
        TDataset ficha;
        if (qual < 3) {
            // The false condition opens the table without rows, since this dataset only inserts.
            ficha.Abre(TcDb->Rede, TSelecao{.Tabela = "cliente", .Condicao = "false"});
            AplicaRegras(ficha, RegrasDeCliente());
            ficha.Inclui();
            const QString nome = Nome(), marca = QString("P%1").arg(++pessoas_);
            ficha["fantasia"] = nome;
            ficha["nome"] = nome;
            ficha["empresa"] = empresa;
            ficha["md5"] = marca;
            ficha["cpf"] = Cpf(pessoas_);
            try {
                ficha.Grava();
                anota("add " + nome + " " + marca + " of " + empresa);
            } catch (const TErro& erro) {
                // A refused client was never stored, so his number is given back: if P7 is
                // refused, the next one to be added is P7 again.
                --pessoas_;
                ficha.Cancela();
            }
            return;
        }
        // Any company may bill him.
        const bool cobra = qual >= 9 && qual < 11;
        const TSql daEmpresa = cobra ? TSql("true") : TSql{"empresa=?", empresa};
        // The order by recno makes the same draw pick the same row whenever the seed is run.
        const auto recnos = LeSql({"select recno from cliente where ? order by recno", daEmpresa}).Inteiros();
        // Sorteia divides by its limit, so an empty list must not reach it.
        if (recnos.empty()) return;
        const qint64 recno = recnos[Sorteia(std::ssize(recnos))];
        ficha.Abre(TcDb->Rede, TSelecao{.Tabela = "cliente", .Condicao = {"recno=?", recno}});
        AplicaRegras(ficha, RegrasDeCliente());
        // Read before anything is edited, because a rename changes the field while the diary and
        // the title queries still need the old values.
        const QString marca = ficha["md5"].Texto(), nome = ficha["fantasia"].Texto();
        const QString quem = nome + " " + marca + " of " + ficha["empresa"].Texto();
        // The mark is noted only after the deletion went through. If the rules refuse it, the
        // client has to stay, and Recebe goes on complaining if he vanishes.
        const auto exclui = [&] {
            ficha.Exclui();
            (onde == Matriz ? excluidos_ : excluidosNasFiliais_) << marca;
        };
        try {
            if (qual < 5) {
                ficha.Edita();
                const QString novo = Nome();
                ficha["fantasia"] = novo;
                ficha.Grava();
                anota("rename " + quem + " to " + novo);
            } else if (qual < 7) {
                ficha.Edita();
                // The step's number makes the text unique, so a later comparison shows which edit
                // survived.
                ficha["referencia"] = QString("E%1").arg(passo_);
                ficha.Grava();
                anota("edit " + quem + QString(" E%1").arg(passo_));
            } else if (qual == 7) {
                exclui();
                anota("delete " + quem);
            } else if (qual == 8) {
                const QString outra = (QStringList{Matriz} + Filiais)[Sorteia(3)];
                // Somebody else may get his name in the company of his titles.
                if (outra == empresa || cobrados_.contains(marca)) return;
                ficha.Edita();
                ficha["empresa"] = outra;
                ficha.Grava();
                anota("pass " + quem + " to " + outra);
            } else if (cobra) {
                // A title names its client by name and company. If that name leads to a namesake's
                // record instead of the one drawn, the title would be of somebody else, so nothing
                // is billed.
                const TSql chamado = FichaChamada("cliente", "fantasia", nome, empresa);
                if (!Existe("cliente", TSql{"recno=?", recno}.E(chamado))) return;
                // The title keeps the client's mark in its history, which is how the later steps
                // and ConfereTudo find whose it is.
                const TTitulo t = Lanca(
                    {.Empresa = empresa, .Cliente = nome, .Documento = QString("D%1").arg(passo_), .Historico = marca});
                // It is an agreement's instalment.
                Sql({"insert into bordero (id_titulo,empresa,cliente,documento,ocorrencia) values (?,?,?,?,?)",
                     t.Identidade, empresa, ClienteDoBordero(nome, ficha["nome"].Texto()), t.Documento,
                     Bordero::Pendente});
                cobrados_ << marca;
                anota("bill " + quem + " " + t.Documento + " for " + empresa);
            } else if (qual > 11) {
                // Two records of one person become one.
                const TResultado outros =
                    LeSql({"select fantasia,md5 from cliente where ? and recno<>? order by recno", daEmpresa, recno});
                if (outros.Vazio()) return;
                const int i = Sorteia(outros.Total());
                const QString fica = outros.Valor(i, 0).Texto(), marcaQueFica = outros.Valor(i, 1).Texto();
                // The titles will name the survivor by his name alone. If a third record bears it
                // too, they could point to the wrong person, so the step is dropped.
                if (Existe("cliente", {"fantasia=? and md5<>?", fica, marcaQueFica})) return;
                TTransacaoDeTitulos transacao;
                // Name and mark change together; with only one of them changed, ConfereTudo would
                // find a title that names one client and is of another.
                GravaSql({"update recpag set cliente=?,historico=?,? where historico=?", fica, marcaQueFica,
                          MomentoDaAlteracao, marca});
                // Looks for the survivor's mark, since the update above has already replaced the
                // old one. It also takes in the titles that he had before.
                AcompanhaParcelas(transacao, {"select id_titulo from recpag where historico=?", marcaQueFica});
                transacao.Confirma();
                anota("join " + quem + " to " + fica + " " + marcaQueFica);
                cobrados_ << marcaQueFica;
                // The deletion comes after the titles were moved and confirmed, so none is left
                // naming a record that is gone.
                exclui();
                anota("and delete " + quem);
            } else {
                const auto titulos = LeSql({"select id_titulo from recpag where historico=?", marca}).Inteiros();
                if (titulos.empty()) return;
                // The step's number serves as the new value, so that each such edit differs from
                // the one before.
                GravaSql(
                    {"update recpag set valorprevisto=?,? where id_titulo=?", passo_, MomentoDaAlteracao, titulos[0]});
                anota("edit title of " + quem);
            }
        } catch (const TErro& erro) {
            if (ficha.EmEdicao()) ficha.Cancela();
        }
    }

    // Makes a number with valid check digits, different for each n. For n = 1 the base is
    // 100007919; the weighted sum 102 gives 1020 % 11 = 8, and with that digit added 145 gives
    // 1450 % 11 = 9, so the result is 100.007.919-89.
    static QString Cpf(int n) {
        QString d = QString("%1").arg(100000000 + n * 7919, 9, 10, QChar('0'));
        for (int k = 0; k < 2; ++k) {
            // The weights run down to 2, from 10 for the first check digit and from 11 for the
            // second, as the text has grown by one.
            int soma = 0, peso = d.size() + 1;
            for (const QChar c : d) soma += c.digitValue() * peso--;
            const int r = soma * 10 % 11;
            d += QString::number(r == 10 ? 0 : r);
        }
        return d.left(3) + '.' + d.mid(3, 3) + '.' + d.mid(6, 3) + '-' + d.right(2);
    }

    // Packs at the sender and only returns the package, so the test can let another one be packed
    // before this one is received.
    TPacote Envia(const QString& de, const QString& para) {
        Entra(de);
        Bate();
        // Numbered by the packages made so far, so no file overwrites an earlier one.
        const TPacote pacote{de, para, CaminhoPrograma(QString("%1.zip").arg(pacotes_.size()))};
        TEscopo escopo = Sempre;
        escopo.Fim = {2024, 3, 31};
        escopo.Empresa = de;
        std::vector<TEnvio> envios =
            de == Matriz ? EnviosDaMatriz(escopo, {"Movimento Financeiro", "Cliente"}) : EnviosDaFilial(escopo);
        // Only titles and clients travel; the rows of bordero stay at the end that made them.
        std::erase_if(envios,
                      [](const TEnvio& envio) { return envio.Tabela != "recpag" && envio.Tabela != "cliente"; });
        Empacota(pacote.Zip, escopo, envios, {});
        pacotes_.push_back(pacote);
        diario_ << de + " sends to " + para;
        return pacote;
    }

    void Recebe(const TPacote& pacote) {
        // Fichas also enters the receiving end, which is where Incorpora is then run.
        const QStringList antes = Fichas(pacote.Para).keys();
        Bate();
        Incorpora(pacote, HojeDoTeste + 10);
        const auto depois = Fichas(pacote.Para);
        QStringList sumidos;
        for (const QString& marca : antes) {
            // A deletion at any end excuses a missing client, as it may arrive through a third
            // one.
            if (!depois.contains(marca) && !excluidos_.contains(marca) && !excluidosNasFiliais_.contains(marca))
                sumidos << marca + " is gone, though nobody deleted him";
        }
        Confere(sumidos, "the package");
    }

    // Gives each mark its record as text, such as "BIA of X E5;". Two records with one mark are
    // strung together, so a client who was doubled differs from one who was not. The end stays
    // entered afterwards.
    TFichas Fichas(const QString& onde) {
        Entra(onde);
        TFichas fichas;
        for (const TLinha& l : LeSql("select md5,fantasia,empresa,coalesce(referencia,'') from cliente order by recno"))
            fichas[l[0].Texto()] += l[1].Texto() + " of " + l[2].Texto() + ' ' + l[3].Texto() + ';';
        return fichas;
    }

    /// What one end alone corrected of a client since the last exchange, though nobody did so at the other.
    QStringList Perdidas(const QString& filial, const TFichas& antesLa, const TFichas& antesAqui) {
        const TFichas ficaram = Fichas(Matriz);
        // Takes out the state after the previous exchange and puts the present one in its place.
        // Before the first exchange there is none, so every client is skipped below and only the
        // starting point is stored.
        const auto [trocadasLa, trocadasAqui] = std::exchange(trocadas_[filial], {Fichas(filial), ficaram});
        QStringList perdidas;
        for (const QString& marca : ficaram.keys()) {
            const QString antes = trocadasAqui.value(marca), la = antesLa.value(marca), aqui = antesAqui.value(marca),
                          ficou = ficaram.value(marca);
            // Judges only the branch's own clients on whom both ends agreed last time and whom
            // both still had before this exchange.
            if (!antes.contains(" of " + filial) || trocadasLa.value(marca) != antes || la.isEmpty() || aqui.isEmpty())
                continue;
            // He came back as another branch had him, which bills him.
            if (excluidos_.contains(marca)) continue;
            // Of two corrected records, the later one stays as a whole.
            if ((la == antes) == (aqui == antes)) continue;
            // His name, which may have got a number since, and all else.
            for (const int parte : {0, 1}) {
                const auto mudou = [&](const QString& ficha) {
                    return ficha.section(" of ", parte, parte) != antes.section(" of ", parte, parte);
                };
                // Compares part by part: in "BIA of X E5;" part 0 is BIA and part 1 is the company
                // with the reference. A part that was changed but reads as it did before the
                // change was lost.
                if ((mudou(la) || mudou(aqui)) && !mudou(ficou))
                    perdidas << QString("%1 was %2, then %3 at %4 and %5 at the head office, and is %6")
                                    .arg(marca, antes, la, filial, aqui, ficou);
            }
        }
        return perdidas;
    }

    /// Every title names its own client, and both ends have the same people.
    void ConfereTudo(const QString& filial) {
        QStringList erros;
        const auto la = Fichas(filial), aqui = Fichas(Matriz);
        // Marks known at both ends come up twice here, hence the removal of duplicates at the end.
        for (const QString& marca : la.keys() + aqui.keys()) {
            const QString uma = la.value(marca), outra = aqui.value(marca);
            const bool daFilial = (uma + outra).contains(" of " + filial);
            // Another company's client may be called otherwise where he is of no concern. If the head office deleted
            // him, he comes back as his own branch has him: a correction that only this one heard of stays here alone.
            const auto confere = [&](const QString& fichas) {
                if (daFilial) return fichas;
                const QString semNome = fichas.section(" of ", 1);
                return excluidos_.contains(marca) ? semNome.section(' ', 0, 0) : semNome;
            };
            // The branch's own clients must match even if one end lacks them. Those of other
            // companies are compared only where both ends have them.
            if (confere(uma) != confere(outra) && (daFilial || (!uma.isEmpty() && !outra.isEmpty())))
                erros << marca + ": " + filial + " has " + la.value(marca) + ", head office " + aqui.value(marca);
        }
        for (const QString& marca : la.keys()) {
            if (!aqui.contains(marca) && !excluidos_.contains(marca) && !excluidosNasFiliais_.contains(marca))
                erros << marca + ": the head office does not know " + la.value(marca);
        }
        for (const QString& onde : {filial, Matriz}) {
            Entra(onde);
            // The join finds the client whom the title's name means at this end. The null-safe
            // comparison also reports a title whose name finds nobody.
            for (const TLinha& l :
                 LeSql({"select t.documento,t.cliente,t.historico,m.md5 from recpag t left join cliente m on m.recno="
                        "(select recno from cliente where ? limit 1) where t.empresa=? and not m.md5<=>t.historico",
                        SeuCliente("t"), filial}))
                erros << onde + ": title " + l[0].Texto() + " names " + l[1].Texto() + ", is of " + l[2].Texto() +
                             " and means " + l[3].Texto();
            erros += ParcelasEmOutraPagina(onde, filial);
        }
        erros.removeDuplicates();
        Confere(erros, "after an exchange with " + filial);
    }

    /// The agreements made here whose instalments are not on the page of whoever owes them.
    static QStringList ParcelasEmOutraPagina(const QString& onde, const QString& filial) {
        QStringList devidas, mostradas;
        for (const TLinha& l : LeSql({"select b.documento,m.md5 from bordero b join recpag t using (id_titulo) join "
                                      "cliente m on m.recno=(select recno from cliente where ? limit 1) where "
                                      "t.empresa=?",
                                      SeuCliente("t"), filial}))
            devidas << l[1].Texto() + " owes " + l[0].Texto() + " at " + onde;
        for (const TLinha& l : LeSql("select fantasia,id_cliente,nome,md5 from cliente")) {
            for (const TLinha& parcela :
                 ParcelasDoCliente({.Fantasia = l[0].Texto(), .Id = l[1].Inteiro(), .Nome = l[2].Texto()}))
                if (parcela["empresa"] == filial)
                    mostradas << l[3].Texto() + " owes " + parcela["documento"].Texto() + " at " + onde;
        }
        QStringList erros;
        for (const QString& devida : devidas)
            if (!mostradas.removeOne(devida)) erros << devida + ", which is not on his page";
        for (const QString& mostrada : mostradas) erros << "only the page says that " + mostrada;
        return erros;
    }

    // Gives 0 to limite - 1, and limite must be above zero. The remainder of the raw number is the
    // same with every standard library, which the standard distributions do not promise.
    int Sorteia(qsizetype limite) { return static_cast<int>(dados_() % limite); }

    static inline const QStringList Nomes{"ADA", "BIA", "CLO", "DIVA", "ELI", "FLA", "GIL", "HUGO", "IVO", "JANE",
                                          "KAI", "LEO", "MEL", "NINA", "OTO", "PIA", "RUI", "SOL",  "TOM", "URI"};
    std::vector<TPacote> pacotes_;
    /// Those who have titles at either end.
    QStringList cobrados_;
    /// Those whom the head office deleted, and those whom a branch did.
    QStringList excluidos_;
    QStringList excluidosNasFiliais_;
    int pessoas_ = 0;

private:
    // One more draw, or one less, changes everything that follows in the walk of every seed.
    std::mt19937 dados_;
    /// What each branch and the head office had after their last exchange.
    std::map<QString, std::pair<TFichas, TFichas>> trocadas_;
};

TEST_P(PasseioDosClientes, HeadOfficeAndBranchesKnowTheSamePeople) {
    for (int troca = 0; troca < 8 && !HasFailure(); ++troca) {
        const QString filial = Filiais[Sorteia(2)];
        for (const QString& onde : {Matriz, filial}) {
            // Three times in four an end works before the exchange, so sometimes only one of them
            // has news.
            if (Sorteia(4) > 0 && !HasFailure()) Trabalha(onde);
        }
        if (HasFailure()) return;
        // Taken after the work and before any package, as Perdidas needs what each end had typed
        // by itself.
        const TFichas antesLa = Fichas(filial), antesAqui = Fichas(Matriz);
        const bool cruzam = Sorteia(3) == 0, daMatriz = Sorteia(2) == 0;
        // Gives the sender of the first package for true and of the second for false: if the
        // branch begins, um(true) is the branch.
        const auto um = [&](bool primeiro) { return primeiro == daMatriz ? Matriz : filial; };
        const TPacote ida = Envia(um(true), um(false));
        // Without a crossing the second package is made by an end that already knows the first.
        // With one, both are packed before either is read.
        if (!cruzam) Recebe(ida);
        const TPacote volta = Envia(um(false), um(true));
        if (cruzam) Recebe(ida);
        Recebe(volta);
        // Whoever sent before hearing the other has to send again: the head office if it began,
        // and both ends after a crossing.
        if (daMatriz || cruzam) Recebe(Envia(Matriz, filial));
        if (cruzam) Recebe(Envia(filial, Matriz));
        if (!HasFailure()) ConfereTudo(filial);
        if (!HasFailure()) Confere(Perdidas(filial, antesLa, antesAqui), "after an exchange with " + filial);
    }
    // Once everybody has heard of everything, nothing goes on changing.
    TFichas antes;
    for (int vez = 0; vez < 4 && !HasFailure(); ++vez) {
        for (const QString& filial : Filiais) {
            Recebe(Envia(filial, Matriz));
            Recebe(Envia(Matriz, filial));
        }
        TFichas depois;
        for (const QString& onde : QStringList{Matriz} + Filiais) {
            const TFichas fichas = Fichas(onde);
            for (const QString& marca : fichas.keys()) depois[marca] += onde + ": " + fichas[marca] + ' ';
        }
        QStringList mudaram;
        for (const QString& marca : antes.keys() + depois.keys()) {
            // The first two rounds may still carry news between the branches through the head
            // office. From the third on, each must leave all ends as the one before did.
            if (vez > 1 && antes.value(marca) != depois.value(marca))
                mudaram << marca + " was " + antes.value(marca) + "and is " + depois.value(marca);
        }
        mudaram.removeDuplicates();
        Confere(mudaram, "after exchanges without any work");
        antes = depois;
    }
}

// Each seed becomes a test of its own with the seed in its name, so one failing walk can be run
// alone.
INSTANTIATE_TEST_SUITE_P(Semente, PasseioDosClientes, Sementes(), testing::PrintToStringParamName());

}  // namespace
}  // namespace torvic
