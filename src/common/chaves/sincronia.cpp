/*
 * Ties each stored set of keys to the definitions it must follow, and decides when to seed it and
 * when to sync it. The switch tables go through one routine that seeds an empty table from the old
 * settings text, then syncs if rows are due. Rights are handled per user, with a `TTabelaChaves`
 * built afresh for each call. `TransfereDireitoAntigo` leaves undated rows, which
 * `DireitosDesatualizados` then reports as due.
 */
#include "common/chaves/sincronia.h"

#include "common/chaves/tabela_chaves.h"
#include "core/conversao/datas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TTabelaChaves Direitos(int idVendedor) {
    return {TcDb->Rede, "vensenblob", SenhaBase(), TextoParaData(TVariaveis::DataDefinicaoDireitos), idVendedor};
}

std::vector<TDefinicao> TodosOsDireitos(bool concedidos) {
    // Works on a copy, so the status written here does not reach the shared definitions.
    std::vector<TDefinicao> direitos = SenhaBase().Todas();
    for (TDefinicao& direito : direitos) direito.Ligada = concedidos;
    return direitos;
}

/// A supervisor who may give herself any right.
bool PodeTudo(int idVendedor) {
    // The inner join reads rows alone. A supervisor whose right still stands in the old text of
    // `vendedor.direitos` does not pass until it has been turned into rows.
    return !LeSql({"select 1 from vendedor v join vensenblob d using (id_vendedor) where v.id_vendedor=? and "
                   "v.tipousuario='SUPERVISOR' and d.nome='utilitariodireitos' and d.status='T' limit 1",
                   idVendedor})
                .Vazio();
}

/// Whether the stored rights, in either form, let somebody give rights.
bool AlguemAdministra() {
    // The name and status tests stand in the join condition, so a seller without such a row still
    // comes through with a null `recno` and can qualify by the old text.
    return !LeSql(
                "select 1 from vendedor v left join vensenblob d on d.id_vendedor=v.id_vendedor and "
                "d.nome='utilitariodireitos' and d.status='T' where d.recno is not null or v.direitos like "
                "'%{utilitariodireitos}%' limit 1")
                .Vazio();
}

// On a new database the switches are declared before the settings table.
QString TextoAntigo(TConexao& conexao, const QString& tabela, const QString& coluna) {
    if (!ColunaExiste(conexao, tabela, coluna)) return {};
    return LeSql({"select ? from ? limit 1", Identificador(coluna), Identificador(tabela)}, conexao).Valor().Texto();
}

void AtualizaInterruptores(const TTabelaChaves& chaves, const QString& tabelaAntiga, const QString& colunaAntiga) {
    if (chaves.Vazia()) {
        const QString antigo = TextoAntigo(chaves.Conexao, tabelaAntiga, colunaAntiga);
        // Seeded undated, so the `Pendente` below finds the table due and `Sincroniza` adds the
        // keys that the old text lacked.
        chaves.Semeia(antigo.isEmpty() ? chaves.Definicoes.Todas() : LeDefinicoes(antigo, TMarcador::Gravado), false);
    }
    // Done before the due check and apart from it, since a table that is up to date skips
    // `Sincroniza` and would keep the former label.
    GravaSql({"update ? set principal='Turnela' where principal='Gourmet'", Identificador(chaves.Tabela)},
             chaves.Conexao);
    if (chaves.Pendente()) chaves.Sincroniza();
}

}  // namespace

void AtualizaCfBlob() {
    AtualizaInterruptores({TcDb->Rede, "cfblob", ConfigBase(), TextoParaData(TVariaveis::DataDefinicaoConfigRede)},
                          "configgeral", "configuracao");
}

void AtualizaCfGrlBlob() {
    AtualizaInterruptores({.Conexao = TcDb->Local,
                           .Tabela = Variaveis.NomeCfGrlBlob(),
                           .Definicoes = ConfigBaseLocal(),
                           .DataDefinicao = TextoParaData(TVariaveis::DataDefinicaoConfigLocal),
                           .SegueMobile = false},
                          Variaveis.NomeConfigGrl(), "configuracaolocal");
}

void VerificaCfBlob() {
    // Has to come first, as the sync begins by reading `cfblob`.
    GaranteTabela("cfblob");
    AtualizaCfBlob();
    GaranteTabela("ibptax", "codigo");
}

void VerificaCfGrlBlob() {
    CriaConfiguracao();
    AtualizaCfGrlBlob();
}

bool DireitosDesatualizados(int idVendedor) {
    return Direitos(idVendedor).Pendente();
}

void AtualizaDireitosUsuario(int idVendedor) {
    // As on a new installation. Anybody else has to be given them.
    if (PodeTudo(idVendedor)) Direitos(idVendedor).Semeia(TodosOsDireitos(true), false);
    // Seeding must precede this. `Sincroniza` would insert the missing rights with their default
    // status, and `Semeia` would then find nothing left to grant.
    Direitos(idVendedor).Sincroniza();
}

void AtivaPrimeiroAcesso(const QString& apelido, bool concedidos) {
    const TValor id = LeSql({"select id_vendedor from vendedor where apelido=?", apelido}).Valor();
    if (id.Nulo()) throw Erro("Usuário [" + apelido + "] não encontrado.");
    // The added rows are dated at once, so they do not make the user due.
    Direitos(static_cast<int>(id.Inteiro())).Semeia(TodosOsDireitos(concedidos), true);
}

void TransfereDireitoAntigo(int idVendedor) {
    const TResultado pessoa = LeSql({"select direitos,tipousuario from vendedor where id_vendedor=?", idVendedor});
    const QString antigos = pessoa.Valor().Texto();
    // An older hand's database may hold nobody's rights. The first supervisor to come then has to give them, as on a
    // new installation.
    const bool primeiro = antigos.trimmed().isEmpty() && !pessoa.Vazio() &&
                          Iguais(pessoa.Primeira()["tipousuario"].Texto(), "SUPERVISOR") && !AlguemAdministra();
    Direitos(idVendedor).Semeia(primeiro ? TodosOsDireitos(true) : LeDefinicoes(antigos, TMarcador::Gravado), false);
}

}  // namespace torvic
