/*
 * Keeps what this branch decides about its own staff when a list from the head office replaces
 * theirs. Two functions act on the old rows beforehand: one deals with past days whose hours would
 * change, the other refuses a list that would leave nobody to administer the users. The other two
 * copy local values into temporary tables and put into `novos.Trocas` the SQL expressions that
 * choose, column by column, between the local and the incoming value. Those expressions read the
 * copies, so the caller must hold the returned tables until they have been run.
 */
#include "maintenance/troca/acesso.h"

#include "common/chaves/direitos.h"
#include "common/pessoal/ponto.h"
#include "common/pessoal/referencias.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/relogio.h"
#include "db/segredos.h"
#include "platform/sql/condicoes.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const TSql Administra = ComDireito("utilitariodireitos");

// The first sealed value found decides for the whole table: the answer is whether it opens here.
// With no sealed value at all the answer is no.
bool TrazANossaChave(const TTraslado& novos, const QStringList& colunas) {
    for (const QString& coluna : colunas) {
        const TResultado selados =
            TcDb->Rede.Consulta({"select ? from ? where ? like '$selo%' limit 1", Identificador(coluna),
                                 Identificador(novos.Origem), Identificador(coluna)});
        if (!selados.Vazio()) return AbreSegredo(selados.Valor().Texto()).has_value();
    }
    return false;
}

/// The columns with the hours of the staff's days.
QStringList HorarioDoPonto(const TBancoDeCaptura& captura) {
    QStringList horario;
    for (const TColunaDaTabela& coluna : ColunasDaTabela(TcDb->Rede, "vendedor"))
        if (coluna.Nome.contains("turno", Qt::CaseInsensitive)) horario << coluna.Nome.toLower();
    return captura.AsQueTem("vendedor", horario);
}

}  // namespace

// Has to run while `vendedor` still holds the old hours, as it compares them with the incoming
// ones. Returns the ids of those whose hours or punching will change. Someone whose incoming hours
// are all blank is passed over, because MantemAcesso keeps the local ones.
std::vector<qint64> GuardaHorariosAntigos(const TBancoDeCaptura& captura, const QString& origem) {
    const QStringList horario = HorarioDoPonto(captura);
    if (horario.isEmpty() || captura.AsQueTem("vendedor", {"registrapontoeletronico"}).isEmpty()) return {};
    std::vector<TSql> horas;
    // As `MantemAcesso` leaves it.
    const TSql registra = "coalesce(nullif(la.registrapontoeletronico,''),aqui.registrapontoeletronico)";
    // The comparison is null-safe: null against null is no change, and null against a value is
    // one. A plain `<>` would give null and miss the latter.
    TSql mudou{"not ?<=>aqui.registrapontoeletronico", registra};
    for (const QString& coluna : horario) {
        horas.push_back(Identificador("la." + coluna));
        mudou.Ou({"not ?<=>?", horas.back(), Identificador("aqui." + coluna)});
    }
    std::vector<qint64> mudam;
    for (const TLinha& quem :
         LeSql({"select aqui.id_vendedor,aqui.apelido,coalesce(aqui.registrapontoeletronico,'')<>'S' from mesmos join "
                "? la using (recno) join vendedor aqui on aqui.recno=mesmos.aqui where "
                "?='S' and concat_ws('',?)<>'' and (?)",
                Identificador(origem), registra, horas, mudou})) {
        mudam.push_back(quem[0].Inteiro());
        MontaDiasPassados(quem[1].Texto(), quem[2].Inteiro() != 0, DataServidor());
    }
    return mudam;
}

void ExigeQuemAdministre(const TFuncionariosDaqui&, const QString& empresa) {
    // Those who stay sort first, so the first value of the first row tells whether at least one
    // administrator remains. An empty result means that nobody administers now, and the list takes
    // nothing away.
    const TResultado administradores =
        LeSql({"select recno in (select aqui from mesmos) fica,id_pessoa is null and coalesce(empresa,'') in ('',?),"
               "apelido from vendedor where direitosenha<>'' and ? and ? order by fica desc",
               empresa, SemData("demissao"), Administra});
    if (administradores.Vazio() || administradores.Valor().Inteiro()) return;
    // Whoever was in the list before and was deleted there would come back as somebody else. The head office's own
    // people, who came in a copy of its folder, are needed in their company there.
    QStringList aindaNaoLa;
    for (const TLinha& quem : administradores)
        if (quem[1].Inteiro()) aindaNaoLa << quem[2].Texto();
    throw Erro("ninguém mais administraria os usuários daqui. " +
               (aindaNaoLa.isEmpty()
                    ? "Dê aqui o direito de cadastrar usuários e alterar direitos, e uma senha, a outro usuário, que "
                      "esteja com o mesmo "
                      "apelido na Matriz, na empresa " +
                          empresa
                    : "Na Matriz, cadastre na empresa " + empresa + " um destes: " + aindaNaoLa.join(", ")));
}

// `quemChega` is the SQL for the id that an incoming person has here; whoever has that id in
// `acessodaqui` counts as already known, the others as newcomers. If nobody here has a password or
// administers, the function returns before changing any expression, and the list comes in as the
// caller prepared it.
std::unique_ptr<TTabelaTemporaria> MantemAcesso(const TBancoDeCaptura& captura, TTraslado& novos, const TSql& quemChega,
                                                QStringList& avisos) {
    // Whoever was registered after a login is not the one who logged in.
    const QStringList daSenha =
        captura.AsQueTem("vendedor", {"direitosenha", "tipousuario", "descontopercentual", "algoritimo", "inclusao"});
    const QStringList daPresenca =
        captura.AsQueTem("vendedor", {"demissao", "ostrelainiciodesativar", "ostrelafimdesativar"});
    const QStringList horario = HorarioDoPonto(captura);
    const QStringList doPonto = horario + captura.AsQueTem("vendedor", {"registrapontoeletronico"});
    auto acesso = std::make_unique<TTabelaTemporaria>(
        "acessodaqui",
        TSql{"(key (id)) engine=MyISAM select id_vendedor id,? administra,direitosenha<>'' entra,direitos,? "
             "from vendedor",
             Administra, Identificadores(daSenha + daPresenca + doPonto)});
    // The first people of a new branch.
    if (!Existe("acessodaqui", "entra or administra")) return acesso;

    // Existence is asked apart from the value, so that a local null is kept as null. With a
    // coalesce, someone with no discount here would receive the one that comes in the list.
    const auto mantem = [&](const QString& coluna, const TSql& quem, const TSql& senao) {
        const TSql daqui{"from acessodaqui d where d.id=? and ?", quemChega, quem};
        novos.Trocas[coluna] = {"if(exists (select 1 ?),(select d.? ? limit 1),?)", daqui, Identificador(coluna), daqui,
                                senao};
    };
    const auto vindo = [&](const QString& coluna) { return Identificador(novos.Origem + '.' + coluna); };
    // Where either end knows no identity of hers, her nickname tells.
    const TSql pessoa = captura.TemColuna("vendedor", "id_pessoa") ? vindo("id_pessoa") : TSql("null");
    // `antigo` holds the person's id and `novo` the nickname. With "57" in `antigo`, an incoming
    // person 57 matches under any nickname; if `antigo` is empty or the incoming id is null or 0,
    // only the nickname is compared.
    const TSql excluida{
        "exists (select 1 from renome r where r.campo=? and if(r.antigo='' or coalesce(?,0)=0,r.novo=?,"
        "cast(r.antigo as signed)=?))",
        FuncionarioExcluido, pessoa, vindo("apelido"), pessoa};
    for (const QString& coluna : daSenha) {
        // Starts from the expression the caller may have set for this column and wraps it, since
        // `mantem` overwrites the entry.
        TSql deLa = novos.Trocas.value(coluna, vindo(coluna));
        if (coluna == "direitosenha") deLa = {"if(?,'',?)", excluida, deLa};
        mantem(coluna, "true", coluna == "tipousuario" ? TSql{"if(?='SUPERVISOR','USUARIO',?)", deLa, deLa} : deLa);
    }
    // A time away ends, and another one may follow. It may also grow longer.
    const TSql fora{
        "d.ostrelafimdesativar>=curdate() and coalesce(?<d.ostrelafimdesativar or "
        "?>greatest(curdate(),d.ostrelainiciodesativar),true)",
        vindo("ostrelafimdesativar"), vindo("ostrelainiciodesativar")};
    // Administrators keep their local dates, even blank ones, so a list can neither dismiss them
    // nor send them away. Others with a password keep a local dismissal, or a leave that the list
    // would shorten or postpone. On the 10th, with a local leave from the 5th to the 20th, an
    // incoming end on the 15th or a start on the 22nd is ignored, while the 5th to the 25th is
    // accepted.
    for (const QString& coluna : daPresenca) {
        mantem(coluna, TSql{"(d.administra or d.entra and ?)", coluna == "demissao" ? ComData("d.demissao") : fora},
               vindo(coluna));
    }
    // Newcomers get no rights from the list; they must be given here.
    if (captura.TemColuna("vendedor", "direitos")) mantem("direitos", "true", "null");
    // Only people here know these hours, as a rule, and who punches in. The head office leaves all of that blank.
    std::vector<TSql> horas;
    for (const QString& coluna : horario) horas.push_back(vindo(coluna));
    // The hours are taken as a set: a single one filled in at the head office brings them all,
    // blanks included. The punching flag also stays local when only it comes blank, a rule that
    // GuardaHorariosAntigos repeats and that must change in both places.
    for (const QString& coluna : doPonto) {
        const TSql emBranco = coluna == "registrapontoeletronico" ? TSql{"coalesce(?,'')=''", vindo(coluna)} : "false";
        mantem(coluna, {"(concat_ws('',?)='' or ?)", horas, emBranco}, vindo(coluna));
    }

    const auto novatos = [&](const TSql& condicao) {
        return LeSql({"select distinct apelido from ? where ? and ? not in (select id from acessodaqui)",
                      Identificador(novos.Origem), TSql(novos.Condicao).E(condicao), quemChega})
            .Textos()
            .join(", ");
    };
    if (const QString voltam = novatos(TSql(excluida).E(SemData("demissao"))); !voltam.isEmpty())
        avisos << "Foram excluídos aqui, e voltaram com a lista da Matriz, sem senha: " + voltam +
                      ". Se trabalham aqui, dê-lhes a senha. Senão, peça à Matriz que informe lá a demissão.";
    // Without the column in the capture, the condition is simply false, so the query stays valid
    // and names nobody.
    const QString rebaixados =
        novatos(daSenha.contains("tipousuario") ? TSql("tipousuario='SUPERVISOR'") : TSql("false"));
    if (!rebaixados.isEmpty())
        avisos << "Nenhum pacote faz supervisores. Vieram como usuários comuns: " + rebaixados +
                      ". Quem altera direitos aqui pode mudar isso em Funcionários.";
    return acesso;
}

std::optional<TTabelaTemporaria> MantemSegredos(const TBancoDeCaptura& captura, TTraslado& novos, const QString& id,
                                                const TSql& quemChega) {
    const QStringList colunas = captura.AsQueTem(novos.Destino, ColunasSecretas(novos.Destino));
    if (colunas.isEmpty() || TrazANossaChave(novos, colunas)) return {};
    // A blank value, or one sealed with a key that does not open here, gives way to the local one;
    // a plain incoming value is taken. A row with no counterpart here gets null instead of a seal
    // that nobody here could open.
    for (const QString& coluna : colunas) {
        const TSql daqui = Identificador(coluna);
        const TSql deLa = Identificador(novos.Origem + '.' + coluna);
        novos.Trocas[coluna] = {
            "if(coalesce(?,'')='' or ? like '$selo%',(select s.? from segredosdaqui s where s.id=? limit 1),?)",
            deLa,
            deLa,
            daqui,
            quemChega,
            deLa};
    }
    // Copied from the destination itself, so this must happen before the new rows go in.
    return std::optional<TTabelaTemporaria>(std::in_place, "segredosdaqui",
                                            TSql{"(key (id)) select ? id,? from ?", Identificador(id),
                                                 Identificadores(colunas), Identificador(novos.Destino)});
}

}  // namespace torvic
