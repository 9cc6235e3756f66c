/*
 * Holds the database rules for prospects, the rows of `clipot`: validation before saving, what a
 * rename or deletion does to rows elsewhere, the searches, and the contact, stand-by and activity
 * commands. Other tables refer to a prospect by its name, which a client or another prospect may
 * also bear, so the rename and deletion rules first find out who else uses it. The commands take a
 * `recno` and go through `Este`, which limits them to rows that the user may still see.
 */
#include "registry/prospectos/regras_prospecto.h"

#include "common/atividades/gera_atividade.h"
#include "common/atividades/privacidade.h"
#include "common/atividades/transacao.h"
#include "common/chaves/interruptores.h"
#include "common/clientes/referencias.h"
#include "common/sessao/alcance.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"
#include "db/relogio.h"
#include "platform/sql/transacao.h"
#include "registry/base/conferencias.h"
#include "registry/clientes/regras_cliente.h"

namespace torvic {
namespace {

// Validates the row and completes its address and personal data. The e-mail is mandatory only
// while `ClipotemailObriga` is on, and a repeated CPF or CNPJ is refused unless the matching
// switch permits it. The creation time is stamped on insertion alone, so later edits keep it.
void Confere(TDataset& ficha, TDataHora agora) {
    ConfereCpfECnpj(ficha);
    ConfereEmpresa(ficha);
    ConfereVendedor(ficha);
    ConfereCep(ficha["cep"]);
    for (const char* campo : {"email", "email1"}) ConfereEmail(ficha[campo]);
    ExigeNoCampo(!ficha["email"].Vazio() || !ConfigAtiva("ClipotemailObriga"), "email", AvisoDeObrigatorio("E-mail"));
    ConfereCelular(ficha["celular"]);
    ConfereNascimento(ficha["nascimento"], agora.Data);
    ConfereFaixa(ficha["concorrentevalor"], "o valor do concorrente", 0, 99'999'999);
    CompletaEndereco(ficha);
    for (const auto& [campo, permite] :
         {std::pair{"cpf", "clientepermitecpfigual"}, {"cgc", "clientepermitecnpjigual"}}) {
        if (!ConfigAtiva(permite)) ConfereDocumentoUnico(ficha[campo], "fantasia", "cliente potencial");
    }

    CompletaPessoa(ficha);
    if (ficha.Incluindo()) ficha["inclusao"] = agora;
}

// Carries a rename to the rows that hold the old name. The prospect's own contacts follow in every
// rename; the shared references follow only when no client bears the old name. Renaming A to B
// while client A exists thus moves the contacts and leaves client A's titles, visits and
// activities alone.
void Gravou(const TDataset& ficha, const TLinha& antes) {
    const QString antigo = antes["fantasia"].Texto();
    if (ficha.Incluindo() || !DeixouONome(ficha["fantasia"], antigo)) return;
    std::vector<TReferencia> referencias = EmTabelas("fantasia", "clipotcontato");
    // Visits, activities and the titles that bill them name clients and prospects alike, and stay with the client.
    if (!Existe("cliente", "fantasia", antigo)) {
        const std::vector<TReferencia> dele = ReferenciasAoPotencial(antigo);
        // Another name would not take them back from that client.
        const QString novo = ficha["fantasia"].Texto();
        // With no client called A, renaming A to B is refused if B is a client and at least one
        // shared reference to A is in use. Without such references the rename may go on, as
        // nothing would be mixed with that client's records.
        ExigeNoCampo(!Existe("cliente", "fantasia", novo) || !PrimeiraEmUso(TcDb->Rede, dele, antigo), "fantasia",
                     ", [" + novo + "] já é cliente, e ficaria com os títulos, as visitas e as atividades de [" +
                         antigo + "]. Use outro nome !!!");
        referencias = referencias + dele;
    }
    PropagaRenome(TcDb->Rede, referencias, {antigo, ficha["fantasia"].Texto()});
}

/// None when it passed to another company or seller since it was listed.
TSql Este(qint64 recno) {
    return TSql{"recno=?", recno}.E(Visiveis("clipot"));
}

[[noreturn]] void NaoExisteMais() {
    throw TErro("O cliente potencial não existe mais: foi convertido ou excluído em outra estação.");
}

// Refuses the deletion while the name still has amounts to collect, then removes the contacts left
// without an owner. It counts on the deleted row being already out of `clipot`: otherwise the name
// would still be found there, and neither the check nor the cleanup would take effect.
void Excluiu(const TLinha& antes) {
    const QString nome = antes["fantasia"].Texto();
    // Whoever was or will be billed is needed to collect. A client or another prospect of that name keeps the titles.
    if (!Existe("cliente", "fantasia", nome) && !Existe("clipot", "fantasia", nome)) {
        // Open activities hold the prospect back only when their total is above zero; unbilled
        // ones do not.
        std::vector<TReferencia> cobradas = EmTabelas("cliente", "atendcli", "total>0");
        cobradas.front().Recusa = "Impossível excluir. [" + nome + "] tem atividades a cobrar !!!";
        ExigeSemUso(TitulosDe(nome, "clipot", TFamiliaTitulo::Receber) + cobradas, nome);
    }
    // Contacts are tied to the name and not to a row, so they stay while another prospect still
    // bears it.
    GravaSql({"delete from clipotcontato where fantasia=? and not exists (select 1 from clipot where fantasia=?)",
              antes["fantasia"], antes["fantasia"]});
}

}  // namespace

TRegrasCadastro RegrasDeProspecto() {
    return {.Tabela = "clipot",
            .Chave = "fantasia",
            .RotuloChave = "Nome Fantasia",
            .ColunaId = "id_cliente",
            .Assunto = "cliente potencial",
            .Confere = Confere,
            // Having been visited does not keep a prospect from being given up.
            .Referencias = [](const QString&) { return std::vector<TReferencia>(); },
            .Gravou = Gravou,
            .Excluiu = Excluiu};
}

// Starts from the clients' search and swaps the table and the columns. The constant `false` fills
// the `inativo` column, so no prospect is listed as inactive.
TBusca BuscaDeProspectos() {
    TBusca busca = BuscaDeClientes();
    busca.Tabela = "clipot";
    busca.Colunas = "vendedor,situacao,contato,false inativo";
    return busca;
}

TSql VisitasDe(const TValor& nome) {
    return {
        "select datainicio,vendedor,tipo,situacao,contato,assunto from agenda where fantasia=? "
        "order by datainicio desc",
        nome};
}

TSql AtividadesDe(const TValor& nome) {
    const auto de = [&](const QString& tabela) {
        // The privacy condition is built for each table in turn, since open and concluded
        // activities are filtered separately before they are joined.
        return TSql{"select numero,inicio,resumoproblema,responsavel,prazoconclusao,fim from ? where cliente=? and ?",
                    Identificador(tabela), nome, CondicaoDePrivacidade(tabela)};
    };
    // The order applies to the joined result, so open and concluded activities come interleaved by
    // their start.
    return {"? union all ? order by inicio desc", de("atendcli"), de("concluid")};
}

void CarimbaContato(qint64 recno) {
    if (GravaSql({"update clipot set contato=? where ?", DataHoraServidor(), Este(recno)}) == 0) NaoExisteMais();
}

void PoeEmEspera(qint64 recno) {
    TTransacao transacao(TcDb->Rede);
    // The lock holds the row until the commit, so the name and company read here are still those
    // of the row copied below.
    const TLinha prospecto = LeSql({"select fantasia,empresa from clipot where recno=? for update", recno}).Primeira();
    const TTraslado copia{
        .Origem = "clipot", .Destino = "clistdby", .Condicao = Este(recno), .Trocas = {{"observacao", "historico"}}};
    // `<=>` also matches null with null. With a plain `=`, a prospect without a company would
    // never find its earlier copy, and each call would add another.
    const TSql anterior{"fantasia<=>? and empresa<=>?", prospecto["fantasia"], prospecto["empresa"]};
    if (SubstituiRegistros(copia, anterior).Linhas == 0) NaoExisteMais();
    transacao.Confirma();
}

QString Prospecta(qint64 recno, const TProspeccao& prospeccao) {
    TTransacaoDeAtividades transacao;
    // Stamping comes first because it throws when the row is gone or out of the user's reach,
    // before an activity number is asked for and before `Primeira` relies on finding a row.
    CarimbaContato(recno);
    const TLinha prospecto = LeSql({"select fantasia,apelido,empresa from clipot where recno=?", recno}).Primeira();
    const QString empresa = prospecto["empresa"].Texto();
    const QString numero = GeraAtividade({.Numero = NovoNumeroDeAtividade(empresa),
                                          .Atividade = prospeccao.Atividade,
                                          .NomeCliente = prospecto["fantasia"].Texto(),
                                          .Contato = prospecto["apelido"].Texto(),
                                          .Problema = prospeccao.Texto,
                                          .Prazo = prospeccao.Prazo,
                                          .Empresa = empresa});
    transacao.Confirma();
    return numero;
}

}  // namespace torvic
