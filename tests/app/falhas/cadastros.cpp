// The saves, renames and deletions of the registries and the reference tables, and the rights.

#include "app/falhas/expediente.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"
#include "registry/clientes/regras_cliente.h"
#include "registry/fornecedores/regras_fornecedor.h"
#include "registry/pessoal/acesso.h"
#include "registry/pessoal/regras_vendedor.h"
#include "registry/profissionais/regras_dentista.h"
#include "registry/prospectos/regras_prospecto.h"
#include "support/usuario.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/tabela.h"

namespace torvic {
namespace {

using TComando = std::function<void()>;
using TRegras = TRegrasCadastro (*)();

constexpr qint64 Registro = RegistroDoExpediente;

// The access fields and the rules are in place before the dataset opens, and so before a command
// writes through it. Contrata and Cadastra pass 0, as they need no existing row and go on to
// Inclui.
void Abre(TDataset& ficha, const TRegrasCadastro& regras, qint64 recno) {
    if (regras.Tabela == "vendedor") AcrescentaCamposDeAcesso(ficha);
    AplicaRegras(ficha, regras);
    ficha.Abre(TcDb->Rede, {.Tabela = regras.Tabela, .Condicao = {"recno=?", recno}});
}

// Builds the command without running it. The names are captured by value, because the command
// outlives this call in a static list, and each run opens a dataset of its own.
TComando Renomeia(TRegras regras, const QString& campo, const QString& nome) {
    return [=] {
        TDataset ficha;
        Abre(ficha, regras(), Registro);
        // A missing row throws, so that a rename which found nothing to change does not pass for
        // one that was done.
        if (ficha.Vazio()) throw Erro(regras().Tabela + " no longer has the row");
        ficha[campo].Digita(nome);
        ficha.Grava();
    };
}

// The deletions of the client and the supplier take the row after Registro, so they do not remove
// the one that the rename works on. The prospect, the professional and the member of staff are
// renamed and deleted on the same row, where a rename that comes after the deletion throws.
TComando Exclui(TRegras regras, qint64 recno = Registro) {
    return [=] {
        TDataset ficha;
        Abre(ficha, regras(), recno);
        if (ficha.Vazio()) throw Erro(regras().Tabela + " no longer has the row");
        ficha.Exclui();
    };
}

void Contrata() {
    TDataset ficha;
    Abre(ficha, RegrasDeVendedor(), 0);
    ficha.Inclui();
    ficha["nome"] = "TEO TELES";
    ficha["apelido"] = "TEO";
    ficha["empresa"] = "MATRIZ";
    ficha["visiveis"] = "MATRIZ";
    // The pattern listed with this command looks for an insert that carries '2', so the second
    // line has to stay.
    ficha["responsabilidades"] = "1\n2";
    ficha.Grava();
}

void Cadastra() {
    TDataset ficha;
    Abre(ficha, RegrasDeCliente(), 0);
    ficha.Inclui();
    ficha["fantasia"] = "NOVO";
    ficha["empresa"] = "MATRIZ";
    // This is the name of the member of staff whom RepoeCadastros inserts and other commands
    // rename or delete, which is why this command also carries the subject l.
    ficha["vendedor"] = "LIA LIMA";
    ficha.Grava();
}

// The table is built anew at each run. What it refuses is shown through Adverte with the text of
// the refusal. Unlike Renomeia and Exclui, this ends quietly when the condition finds no row.
TComando NaTabela(const QString& nome, const TSql& condicao, const std::function<void(TDataset&)>& acao) {
    return [=] {
        TTabela tabela(CatalogoTabelas().Ficha(nome));
        tabela.AoRecusar = [](const TRecusa& recusa, const TFormaRecusa&) { Adverte(recusa.what()); };
        tabela.Abre({.Condicao = condicao});
        // To delete what another workstation just has is no failure.
        if (!tabela.Dados.Vazio()) acao(tabela.Dados);
    };
}

// Works on the rows that RepoeCadastros puts at Registro in conta and formapag.
TComando RenomeiaNaTabela(const QString& tabela, const QString& campo, const QString& nome) {
    return NaTabela(tabela, {"recno=?", Registro}, [=](TDataset& dados) {
        dados[campo].Digita(nome);
        dados.Grava();
    });
}

}  // namespace

// The list is built at the first call and shared from then on. The letters decide which commands
// are raced often: those of "cadastra" (cl) and "renomeia vendedor" (l) meet in l, while "renomeia
// conta" (k) and "renomeia forma" (w) have none in common. A command that begins to touch another
// subject's rows needs that letter too.
const std::vector<TComandoDoExpediente>& ComandosDosCadastros() {
    // The subjects: the client's name (m), the supplier (u), the prospect (p), the professional (e), the member of
    // staff (l), her nickname as an operator (o) and her rights (i), the account (k), the payment form (w) and the
    // price table (g).
    // clang-format off
    static const std::vector<TComandoDoExpediente> comandos = {
        {"renomeia", Renomeia(RegrasDeCliente, "fantasia", "CEU"), "^update `contat`", "mashf", false},
        {"descadastra", Exclui(RegrasDeCliente, Registro + 1), "^delete from contat", "c", false},
        {"cadastra", Cadastra, "^commit", "cl"},
        {"renomeia fornecedor", Renomeia(RegrasDeFornecedor, "fantasia", "ACO"), "^update `configferrolimbado`", "u"},
        {"exclui fornecedor", Exclui(RegrasDeFornecedor, Registro + 1), "^delete from `fornecavaliacao`", "u"},
        {"renomeia prospecto", Renomeia(RegrasDeProspecto, "fantasia", "LUAR"), "^update `concluid`", "p"},
        {"exclui prospecto", Exclui(RegrasDeProspecto), "^delete from clipotcontato", "p", true,
         [] { GravaSql("delete from recpag where cliente='LUA'"); }},
        {"renomeia profissional", Renomeia(RegrasDeDentista, "nome", "RUI REIS"), "^commit", "e", false},
        {"exclui profissional", Exclui(RegrasDeDentista), "^delete from `sexta`", "e"},
        {"contrata", Contrata, "^insert into vendedoratividade.*'2'", "i"},
        {"renomeia vendedor", Renomeia(RegrasDeVendedor, "nome", "LIA LOPES"), "^commit", "l", false},
        {"apelida", Renomeia(RegrasDeVendedor, "apelido", "LILI"), "^update `lembretehst`", "od", false},
        {"exclui vendedor", Exclui(RegrasDeVendedor), "^delete from visiemp", "lio"},
        {"direitos", [] { CopiaDireitos(IdDeAna, Registro); }, "^update vensenblob", "i"},
        {"concede", [] { AlteraTodosOsDireitos(Registro, true); }, "^update vensenblob set status", "i"},
        {"renomeia conta", RenomeiaNaTabela("conta", "clienteconta", "RESERVA"), "^update `hstconta`", "k", false},
        {"renomeia forma", RenomeiaNaTabela("formapag", "descricao", "TIQUETE"), "^update `hstconta`", "w", false},
        {"exclui precos", NaTabela("estoquepreco", "tabelacodigo=1", [](TDataset& dados) { dados.Exclui(); }),
         "^commit", "g"},
    };
    // clang-format on
    return comandos;
}

// Puts back the rows that the commands above rename, delete or add, so that each run starts from
// the same names. The titles in recpag and the rows in segunda and sexta are inserted without a
// deletion here, so they pile up unless the caller has cleared those tables.
void RepoeCadastros() {
    // Emptied first, because the inserts below give fixed numbers, such as Registro and Registro +
    // 1 in fornec.
    for (const char* tabela : {"visiemp", "vendedoratividade", "fornec", "forneccontato"})
        GravaSql({"delete from ?", Identificador(tabela)});
    // The order matters: the staff other than ANA go before LIA, RUI and EVA are inserted, which
    // also removes the TEO that Contrata adds. The accounts and payment forms need no deletion, as
    // replace overwrites the row with the same key and so undoes a rename.
    for (const TSql& sql : std::initializer_list<TSql>{
             "delete from vendedor where apelido<>'ANA'",
             {"insert into vendedor set recno=?,id_vendedor=?,apelido='LIA',nome='LIA LIMA',empresa='MATRIZ'", Registro,
              Registro},
             "insert into vendedor (apelido,nome,empresa) values ('RUI','RUI','MATRIZ'),('EVA','EVA','MATRIZ')",
             {"delete from vensenblob where id_vendedor>=?", Registro},
             {"insert into vensenblob set id_vendedor=?,nome='drever',status='T'", Registro},
             "insert into visiemp set apelido='LIA',descricao='MATRIZ'",
             {"insert into fornec (recno,id_fornecedor,empresa,fantasia) values "
              "(?,1,'MATRIZ','FERRO'),(?,2,'MATRIZ','COBRE')",
              Registro, Registro + 1},
             "insert into forneccontato (registro) values (1),(2)",
             "update estoque set fornecedor='FERRO'",
             "insert into recpag (id_recpag,tipo,cliente) values (890,'1','FERRO'),(891,'2','LUA')",
             {"insert into segunda set dentista='RUI',data=?", DiaDoExpediente + 7},
             {"insert into sexta set dentista='RUI',data=?", DiaDoExpediente + 11},
             {"replace into conta set recno=?,clienteconta='POUPANCA',empresa='MATRIZ',tipo='C',ativa='S'", Registro},
             {"replace into formapag set recno=?,descricao='VALE',empresa='MATRIZ'", Registro}})
        GravaSql(sql);
}

}  // namespace torvic
