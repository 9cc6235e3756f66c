#include "maintenance/troca/clientes.h"

#include <QSet>

#include "common/atividades/transacao.h"
#include "common/clientes/referencias.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/transacao.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/reparos.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/pessoas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The names that clients gave up since that moment. Whoever has one of them now may be somebody else.
QStringList DeixadosDesde(TDataHora momento, const TMudancasDeNome& mudancas) {
    QStringList deixados;
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (mudanca.Campo == FichaDoCliente && mudanca.Novo.isEmpty() && mudanca.Momento > momento && !momento.Vazia())
            deixados << mudanca.Antigo;
    }
    return deixados;
}

/// A client whom either end gave to another company is that one's at both: here those whom only their names tell. Each
/// company's list replaces only its own clients, so he would stay under both companies, or under none.
void AcompanhaEmpresas(const TBancoDeCaptura& captura) {
    if (!TemFiscal(captura, "cliente") || !captura.TemColuna("cliente", "atualizado")) return;
    std::map<QString, TMudancaDeNome> ultimas;
    for (const TMudancasDeNome& mudancas : {MudancasDaqui(), captura.MudancasDeLa()}) {
        for (const TMudancaDeNome& mudanca : mudancas) {
            if (mudanca.Campo != FichaDoCliente) continue;
            TMudancaDeNome& ultima = ultimas[ChaveDoNome(mudanca.Antigo)];
            if (ultima.Momento <= mudanca.Momento) ultima = mudanca;
        }
    }
    QSet<QString> empresas;
    for (const QString& empresa : LeSql("select descricao from empresa where descricao<>''").Textos())
        empresas << ChaveDoNome(empresa);
    std::erase_if(ultimas, [&](const auto& item) { return !empresas.contains(ChaveDoNome(item.second.Novo)); });
    if (ultimas.empty()) return;
    QStringList nomes;
    for (const auto& [chave, ultima] : ultimas) nomes << ultima.Antigo;

    const QString tabelas[] = {"cliente", captura.Tabela("cliente")};
    // Of the others their identity told already. Whoever knows identities lists those who passed, too.
    const bool comIdentidade = captura.TemColuna("cliente", "id_pessoa");
    const auto deNomeSo = [&](const QString& tabela) {
        if (!comIdentidade) return TSql("true");
        return TSql("coalesce(id_pessoa,0)<=0")
            .E(SemParEm(captura, "cliente", Identificador(tabelas[tabela == tabelas[0]])));
    };
    struct TFicha {
        TValor Fiscal;
        TDataHora Atualizado;
    };
    const auto fichas = [&](const QString& tabela) {
        QHash<QString, std::vector<TFicha>> achadas;
        for (const TLinha& ficha : LeSql({"select fantasia,?,atualizado from ? where ?", NumeroFiscal,
                                          Identificador(tabela), deNomeSo(tabela).E({"fantasia in (?)", nomes})}))
            achadas[ChaveDoNome(ficha[0].Texto())].push_back({ficha[1], ficha[2].DataHora()});
        return achadas;
    };
    const auto daqui = fichas(tabelas[0]), deLa = fichas(tabelas[1]);
    QMap<QString, QStringList> passam;
    for (const auto& [chave, ultima] : ultimas) {
        // Two of one name are two people, or each company's own, as is one who was registered there since.
        const auto aqui = daqui.value(chave), la = deLa.value(chave);
        if (aqui.size() > 1 || la.size() > 1 || (comIdentidade && (aqui.empty() || la.empty()))) continue;
        if (!aqui.empty() && !la.empty() && (aqui[0].Fiscal != la[0].Fiscal || la[0].Atualizado > ultima.Momento))
            continue;
        passam[ultima.Novo] << ultima.Antigo;
    }
    for (const auto& [empresa, deles] : passam.asKeyValueRange()) {
        for (const QString& tabela : tabelas) {
            GravaSql({"update ? set empresa=? where ?", Identificador(tabela), empresa,
                      deNomeSo(tabela).E({"fantasia in (?) and not (empresa<=>?)", deles, empresa})});
        }
    }
}

/// A client who arrives under a new name is the one with his CPF or CNPJ, if there is just one at each end, or else the
/// one whom the sender remembers to have renamed. What is filed here under the old name follows him, and so does his
/// record, which may be the later one.
QStringList SegueOsRenomeados(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                              const TSql& saem) {
    if (!TemFiscal(captura, "cliente")) return {};
    const TSql origem = Identificador(captura.Tabela("cliente"));
    // Another company's client may have either name.
    const auto soNuma = [](const TSql& condicao, const TSql& outra) {
        const TSql naOutra{"select fantasia,coalesce(empresa,'') from ? where fantasia<>''", outra};
        return TSql("fantasia<>''").E(condicao).E({"(fantasia,coalesce(empresa,'')) not in (?)", naOutra});
    };
    const TMudancasDeNome mudancas = captura.MudancasDeLa();
    // He may have made room there for another one of his name.
    const QStringList deram =
        QStringList{""} + DeixadosDesde(DadosDaFilialAte(escopo.Empresa, MudancasDaqui()), mudancas);
    const TSql chegaSo = soNuma(regra.Entram, "cliente").E(SemParEm(captura, "cliente", "cliente"));
    const TSql sai = TSql("fantasia<>''")
                         .E(saem)
                         .E(TSql{"fantasia in (?)", deram}.Ou(soNuma({}, origem)))
                         .E(SemParEm(captura, "cliente", origem));
    if (!Existe("cliente", sai) || !captura.TemLinha("cliente", chegaSo)) return {};

    const auto unicos = [&](const TSql& tabela, const TSql& condicao) {
        return TSql{
            "select ? fiscal,min(recno) recno from ? where ? group by empresa,fiscal having "
            "fiscal is not null and count(*)=1",
            NumeroFiscal, tabela, condicao};
    };
    const TMudancasDeNome deLa = MudancasDe("cliente", mudancas);
    const auto segue = [&](const TLinha& par) {
        const QString novo = par[0].Texto();
        RenomeiaCliente({par[3].Inteiro(), par[4].Inteiro(), par[1].Texto(), par[2]}, novo, ChamadoDesde(novo, deLa));
    };
    QStringList avisos;
    // Each end registered one. A school has the father's CPF in each child's record.
    const TSql registrados =
        captura.TemColuna("cliente", "id_pessoa") ? TSql("la.id_pessoa>0 and aqui.id_pessoa>0") : TSql("false");
    for (const TLinha& par : LeSql({"select la.fantasia,aqui.fantasia,aqui.empresa,aqui.recno,aqui.id_cliente,? from "
                                    "(?) a join (?) b using (fiscal) join (select * from ? where ?) la on "
                                    "la.recno=a.recno join (select * from cliente where ?) aqui on "
                                    "aqui.recno=b.recno where la.empresa<=>aqui.empresa",
                                    registrados, unicos(origem, TSql("fantasia<>''").E(regra.Entram)),
                                    unicos("cliente", TSql("fantasia<>''").E(saem)), origem, chegaSo, sai})) {
        segue(par);
        if (par[5].Inteiro())
            avisos << "[" + par[1].Texto() + "] tem aqui o CPF ou CNPJ que [" + par[0].Texto() +
                          "] tem na outra instalação. Ficou um só cliente, [" + par[0].Texto() +
                          "]: se são dois, cadastre [" + par[1].Texto() +
                          "] de novo e passe para ele os títulos que são dele.";
    }

    QStringList deixados;
    for (const TMudancaDeNome& mudanca : deLa) deixados << mudanca.Antigo;
    if (deixados.isEmpty()) return avisos;
    for (const TLinha& aqui :
         LeSql({"select recno,fantasia from cliente where ?", TSql(sai).E({"fantasia in (?)", deixados})})) {
        const QStringList atuais = NomesAtuais(aqui[1].Texto(), deLa);
        for (const TLinha& par :
             LeSql({"select la.fantasia,aqui.fantasia,aqui.empresa,aqui.recno,aqui.id_cliente from (select "
                    "*,? fiscal from ? where ?) la join (select *,? fiscal from cliente where recno=?) aqui on "
                    "la.empresa<=>aqui.empresa where (la.fiscal is null or aqui.fiscal is null) "
                    "order by field(la.fantasia,?) limit 1",
                    NumeroFiscal, origem, TSql(chegaSo).E({"fantasia in (?)", atuais}), NumeroFiscal, aqui[0], atuais}))
            segue(par);
    }
    return avisos;
}

/// Who does not say that it gave the present name up has not heard of it.
TSql LaNaoSabeDoNome(const TBancoDeCaptura& captura) {
    if (!captura.Mudancas) return "false";
    QStringList deixados{""};
    for (const TMudancaDeNome& mudanca : *captura.Mudancas)
        if (mudanca.Campo == FichaDoCliente && mudanca.Novo.isEmpty()) deixados << mudanca.Antigo;
    return {"aqui.fantasia not in (?)", deixados};
}

/// Gives a client who arrives, and the documents that arrive with him, the name that he has here. The pair is his recno
/// there, his name there and the one here.
void MantemNome(const TBancoDeCaptura& captura, const QString& filial, const TLinha& par) {
    GravaSql({"update ? set fantasia=? where recno=?", Identificador(captura.Tabela("cliente")), par[2], par[0]});
    std::vector<TReferencia> documentos = EmTabelas("cliente", "venda os caixa");
    if (captura.TemColuna("recpag", "id_titulo"))
        documentos.push_back(TitulosDe(par[1].Texto(), "cliente", TFamiliaTitulo::Receber).front());
    for (const TReferencia& documento : documentos) {
        if (!captura.TemColuna(documento.Tabela, documento.Coluna)) continue;
        GravaSql({"update ? set cliente=? where ?", Identificador(captura.Tabela(documento.Tabela)), par[2],
                  TSql{"cliente=? and empresa=?", par[1], filial}.E(documento.Condicao)});
    }
}

}  // namespace

void MantemNomesCorrigidosDepois(const TBancoDeCaptura& captura, const QString& filial) {
    if (captura.AsQueTem("cliente", {"cpf", "cgc", "atualizado"}).size() < 3) return;
    const TSql la = Identificador(captura.Tabela("cliente"));
    // Another company's client may still have that name, and so may one who was registered since the other end heard
    // from here.
    const TMudancasDeNome mudancas = MudancasDaqui();
    const QStringList deram =
        QStringList{""} + DeixadosDesde(DadosDaFilialAte(filial, captura.MudancasDeLa()), mudancas);
    const TSql renomeados{
        "fantasia in (select antigo from renome where coalesce(campo,'cliente')='cliente') and empresa=? and (fantasia "
        "in (?) or fantasia not in (select fantasia from cliente where fantasia<>'' and empresa=?)) and ?",
        filial, deram, filial, SemParEm(captura, "cliente", "cliente")};
    if (!captura.TemLinha("cliente", renomeados)) return;
    const auto unicos = [](const TSql& tabela) {
        return TSql{
            "select ? fiscal,empresa,min(recno) recno,min(fantasia) fantasia,min(atualizado) atualizado from ? where "
            "fantasia<>'' group by fiscal,empresa having fiscal is not null and count(*)=1",
            NumeroFiscal, tabela};
    };
    const TSql semSaber = LaNaoSabeDoNome(captura);
    const TSql umSoLa{"fantasia in (select fantasia from ? where empresa=? group by fantasia having count(*)=1)", la,
                      filial};
    const TSql aindaNaoLa{"aqui.fantasia not in (select fantasia from ? where fantasia<>'' and empresa=?)", la, filial};
    for (const TLinha& par : LeSql(
             {"select la.recno,la.fantasia,aqui.fantasia from (?) la join (?) aqui on aqui.fiscal=la.fiscal and "
              "aqui.empresa=la.empresa and (aqui.atualizado>la.atualizado or ?) where la.recno in (select recno from ? "
              "where ?) and la.? and ?",
              unicos(la), unicos("cliente"), semSaber, la, renomeados, umSoLa, aindaNaoLa})) {
        if (PassouASeChamar(par[1].Texto(), {}, par[2].Texto())) MantemNome(captura, filial, par);
    }
    // Of those without a CPF or CNPJ at either end only the names tell.
    const TMudancasDeNome daqui = MudancasDe("cliente", mudancas);
    for (const TLinha& ficha : LeSql({"select recno,fantasia from ? where ?", la, TSql(renomeados).E(umSoLa)})) {
        const QStringList atuais = NomesAtuais(ficha[1].Texto(), daqui);
        for (const TLinha& par :
             LeSql({"select la.recno,la.fantasia,aqui.fantasia from (select *,? fiscal from ? where recno=?) la join "
                    "(select *,? fiscal from cliente where fantasia in (?)) aqui using (empresa) where "
                    "(la.fiscal is null or aqui.fiscal is null) and (aqui.atualizado>la.atualizado or ?) and ? "
                    "order by field(aqui.fantasia,?) limit 1",
                    NumeroFiscal, la, ficha[0], NumeroFiscal, atuais, semSaber, aindaNaoLa, atuais}))
            MantemNome(captura, filial, par);
    }
}

QStringList SegueClientes(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                          const TSql& saem) {
    IdentificaClientesDasAtividades();
    AcompanhaEmpresas(captura);
    return SegueOsRenomeados(captura, regra, escopo, saem);
}

QStringList SegueQuemDeuLugar(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo) {
    const QStringList deram = DeixadosDesde(DadosDaFilialAte(escopo.Empresa, MudancasDaqui()), captura.MudancasDeLa());
    if (deram.isEmpty() || !captura.TemLinha("cliente", TSql(regra.Entram).E({"fantasia in (?)", deram}))) return {};
    try {
        TTransacao transacao(TcDb->Rede);
        transacao.TravaAteOFim(TravaDosTitulos);
        transacao.TravaAteOFim(TravaDasAtividades);
        const QStringList avisos = SegueClientes(captura, regra, escopo, regra.Entram);
        transacao.Confirma();
        return avisos;
    } catch (const TErro&) {
        // The merge of the clients meets the same failure, and tells it.
        return {};
    }
}

}  // namespace torvic
