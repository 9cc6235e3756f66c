#include "maintenance/troca/fusao.h"

#include <QSet>

#include "base/lotes.h"
#include "common/atividades/transacao.h"
#include "common/chaves/direitos.h"
#include "common/clientes/referencias.h"
#include "common/estoque/saldos.h"
#include "common/numeracao/codigos.h"
#include "common/tabelas/enderecos.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/bordero.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/transacao.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/traslado.h"
#include "db/schema/declaracao.h"
#include "db/schema/reparos.h"
#include "db/segredos.h"
#include "maintenance/troca/funcionarios.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/pares.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/titulos.h"
#include "platform/sql/condicoes.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Each installation numbers these on its own, and contacts and rights are filed under the number. So whoever is here
/// already keeps theirs, and nobody who arrives takes another's.
struct TCadastroNumerado {
    QString Tabela;
    QString Id;
    QString Nome;
    /// Rows filed under the id that must not wait for a later owner of it.
    QString Dependentes = {};
};

const TCadastroNumerado CadastrosNumerados[] = {
    {"cliente", "id_cliente", "fantasia"},
    {"fornec", "id_fornecedor", "fantasia"},
    {"vendedor", "id_vendedor", "apelido", "vensenblob"},
};

const TSql Administra = ComDireito("utilitariodireitos");

/// The titles' column that names a form of payment.
const QString Forma = "formapagamento";

/// The names that clients gave up since that moment. Whoever has one of them now may be somebody else.
QStringList DeixadosDesde(TDataHora momento, const TMudancasDeNome& mudancas) {
    QStringList deixados;
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (mudanca.Campo == FichaDoCliente && mudanca.Novo.isEmpty() && mudanca.Momento > momento && !momento.Vazia())
            deixados << mudanca.Antigo;
    }
    return deixados;
}

class TFusao {
public:
    TFundidos Fundidos;

    TFusao(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
           const std::function<void(qint64, qint64)>& andamento)
        : captura_(captura),
          regra_(regra),
          escopo_(escopo),
          novos_{.Origem = captura.Tabela(regra.Tabela),
                 .Destino = regra.Tabela,
                 .Condicao = regra.Entram,
                 .Andamento = andamento} {}

    void Registros(const TSql& saem) {
        const auto* cadastro = std::ranges::find(CadastrosNumerados, regra_.Tabela, &TCadastroNumerado::Tabela);
        if (cadastro != std::end(CadastrosNumerados)) return Cadastro(*cadastro, saem);
        if (regra_.Tabela == "formapag") return FormasDePagamento(saem);
        if (regra_.Tabela == "estoque" && regra_.Saem == TSaem::Todos) return EstoqueDaFilial(saem);
        SubstituiRegistros(novos_, saem);
    }

    /// People work here for that company too, and what they did stays in the log. So nothing goes, and only what is not
    /// here yet comes in.
    void Log() {
        const TSql linha = "md5(concat_ws('|',data,usuario,operacao,detalhe))";
        const TTabelaTemporaria daqui("logdaqui", {"(key (linha)) engine=MyISAM select ? linha from ? where ?", linha,
                                                   Identificador(regra_.Tabela), regra_.Entram});
        novos_.Condicao.E({"? not in (select linha from logdaqui)", linha});
        SubstituiRegistros(novos_, "false");
    }

    void Recorte() {
        if (EhTabelaDeLog(regra_.Tabela)) return Log();
        if (regra_.Propria.isEmpty() || !ColunaExiste(TcDb->Rede, regra_.Tabela, regra_.Propria))
            return Registros(regra_.Entram);
        const TSql propria = Identificador(regra_.Propria);
        novos_.Trocas[regra_.Propria] = "'N'";
        // A branch that was opened in a copy of this folder also sends what had been posted here.
        if (captura_.AsQueTem(regra_.Tabela, {"documento", "datahoraemissao"}).size() == 2) {
            novos_.Condicao.E(
                {"((documento,datahoraemissao) in (select documento,datahoraemissao from ? where ?)) is "
                 "not true",
                 Identificador(regra_.Tabela), TSql(regra_.Entram).E({"?='S'", propria})});
        }
        TSql saem = TSql(regra_.Entram).E({"coalesce(?,'')<>'S'", propria});
        if (!regra_.Ficam.Vazio()) saem.E({"not (?)", regra_.Ficam});
        Registros(saem);
    }

    void Documentos() {
        ExigeChaveInteira();
        const TSql chave = Identificadores(regra_.Chave);
        TTransacao transacao(TcDb->Rede);
        if (regra_.Tabela == "os") transacao.TravaAteOFim(TravaDosTitulos);
        const TTabelaTemporaria chaves("chaves", {"(key (?)) engine=MyISAM select distinct ? from ? where ?", chave,
                                                  chave, Identificador(novos_.Origem), regra_.Entram});
        if (regra_.Tabela == "os") RenumeraOrdensDaqui();
        const QString itens = captura_.Tabela(regra_.Itens);
        if (regra_.Recontagem == TRecontagem::DosProdutos) {
            Fundidos.Produtos =
                LeSql({"select codigo from ? where ? union select codigo from ? where ?", Identificador(itens),
                       DasChaves(itens), Identificador(regra_.Itens), DasChaves(regra_.Itens)})
                    .Textos();
        }
        SubstituiRegistros(novos_, DasChaves(regra_.Tabela));
        if (!regra_.Itens.isEmpty()) {
            SubstituiRegistros(
                {.Origem = itens, .Destino = regra_.Itens, .Condicao = DasChaves(itens), .Andamento = novos_.Andamento},
                DasChaves(regra_.Itens));
        }
        transacao.Confirma();
    }

    void Titulos() {
        ExigeChaveInteira();
        const TTitulosFundidos titulos = FundeTitulos(captura_, regra_, escopo_, novos_.Andamento);
        Fundidos.Avisos = titulos.Avisos;
        Fundidos.Duvidas = titulos.Duvidas;
    }

    void SegueClientes(const TSql& saem) {
        IdentificaClientesDasAtividades();
        AcompanhaEmpresas();
        SegueOsRenomeados(saem);
    }

private:
    /// The balances that arrive lack what was sold here since the last package that the head office had received.
    void EstoqueDaFilial(const TSql& saem) {
        TTransacao transacao(TcDb->Rede);
        SubstituiRegistros(novos_, saem);
        const TDataHora desde = FaltaLaDesde(escopo_.Empresa, captura_.Mudancas.value_or(TMudancasDeNome()));
        if (!desde.Vazia()) SomaVendasDesde(escopo_.Empresa, desde);
        transacao.Confirma();
    }

    /// People here issue service orders for that company's titles too, and each end numbers its own. One that backs
    /// another title than the order of that number that arrives makes room for it.
    void RenumeraOrdensDaqui() {
        if (!captura_.TemColuna("os", "placa")) return;
        const auto doTitulo = [](const TSql& tabela) {
            return TSql{
                "exists (select 1 from ? t where t.documentoauxiliar=o.numero and t.empresa=o.empresa and "
                "t.documento=o.placa)",
                tabela};
        };
        for (const TLinha& ordem :
             LeSql({"select o.recno,o.numero,o.placa from os o join (select numero,placa from ? where ?) c on "
                    "c.numero=o.numero where o.empresa=? and o.placa<>'' and not c.placa<=>o.placa and (? or ?)",
                    Identificador(novos_.Origem), regra_.Entram, escopo_.Empresa, doTitulo("recpag"),
                    doTitulo("hstconta")})) {
            const QString antigo = ordem[1].Texto(), titulo = ordem[2].Texto();
            QString novo;
            for (int i = 0; novo.isEmpty() || Existe("os", {"numero=? and empresa=?", novo, escopo_.Empresa}); ++i)
                novo = antigo.section('/', 0, 0) + "/z" + QString::number(i);
            GravaSql({"update os set numero=? where recno=?", novo, ordem[0]});
            GravaSql({"update osdet set numero=? where numero=? and empresa=?", novo, antigo, escopo_.Empresa});
            for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")}) {
                GravaSql({"update ? set documentoauxiliar=?,? where documentoauxiliar=? and empresa=? and documento=?",
                          tabela, novo, MomentoDaAlteracao, antigo, escopo_.Empresa, titulo});
            }
            Fundidos.Avisos << "A ordem de serviço [" + antigo + "] que esta instalação fez para o título [" + titulo +
                                   "] passou a [" + novo + "]: a de [" + escopo_.Empresa +
                                   "] com esse número é de outro título.";
        }
    }

    /// No form goes that titles have, as the table's own window would refuse to delete it. An account that is not
    /// registered here leaves a form with the one that it has.
    void FormasDePagamento(const TSql& saem) {
        const TSql origem = Identificador(novos_.Origem);
        if (captura_.TemColuna("formapag", "clienteconta")) {
            novos_.Trocas["clienteconta"] = {
                "if(?.clienteconta in (select clienteconta from conta),?.clienteconta,(select f.clienteconta from "
                "formapag f where f.descricao=?.descricao order by f.recno limit 1))",
                origem, origem, origem};
        }
        TTransacao transacao(TcDb->Rede);
        transacao.TravaAteOFim(TravaDosTitulos);
        transacao.TravaAteOFim(TravaDasAtividades);
        SegueFormas();
        CompletaFormasDaFilial();
        SubstituiRegistros(novos_, TSql(saem).E({"(descricao in (select descricao from ?) or not exists (select 1 from "
                                                 "(select formapagamento from recpag union select formapagamento from "
                                                 "hstconta) t where t.formapagamento=formapag.descricao))",
                                                 origem}));
        transacao.Confirma();
    }

    void Cadastro(const TCadastroNumerado& cadastro, TSql saem) {
        const bool temDependentes = !cadastro.Dependentes.isEmpty() && TemNaRede(cadastro.Dependentes);
        // No row tells of a client's folder on the FTP server, so the id of one who leaves is never given again.
        const bool guardaMaiorId = regra_.Tabela == "cliente" && TemNaRede("contador");
        const bool deUsuarios = regra_.Tabela == "vendedor" && TemNaRede("vensenblob");
        if (!captura_.TemColuna(regra_.Tabela, "id_pessoa")) {
            // A transaction would end here.
            GravaSql({"alter table ? add column id_pessoa bigint", Identificador(novos_.Origem)});
        }
        TTransacao transacao(TcDb->Rede);
        transacao.TravaAteOFim(TravaDosTitulos);
        transacao.TravaAteOFim(TravaDasAtividades);
        const qint64 ultimo = ProximoId(transacao, regra_.Tabela, cadastro.Id) - 1;
        if (guardaMaiorId) GravaSql({"update contador set maioridcliente=?", ultimo});
        if (!deUsuarios) JuntaExcluidosLa();
        if (regra_.Tabela == "cliente") {
            SegueClientes(saem);
            TrazFichasDosQuePassaram(saem);
            AvisaDosTrocados(saem);
        }
        if (regra_.Tabela == "fornec") SegueFornecedores(saem);
        std::optional<TFuncionariosDaqui> funcionarios;
        if (deUsuarios) {
            funcionarios.emplace(novos_.Origem, regra_.Entram);
            ExigeQuemAdministre();
            Fundidos.Avisos += funcionarios->AcertaNomes();
        }
        if (!deUsuarios) homonimos_ = HomonimosDeOutraEmpresa(saem);
        const TSql vindo = captura_.TemColuna(regra_.Tabela, cadastro.Id) ? Identificador(cadastro.Id) : TSql("null");
        const TSql candidatos = deUsuarios ? TSql("false") : TSql(saem).E({"not coalesce(recno in (?),0)", homonimos_});
        TPares pares(
            {.Origem = novos_.Origem,
             .Entram = regra_.Entram,
             .Daqui = {{regra_.Tabela, candidatos}},
             .Chave = {cadastro.Nome},
             .Desempates = DaOrigem({"empresa"}),
             .Conhecidos = deUsuarios ? funcionarios->Conhecidos : DeUmaIdentidade(cadastro, vindo, candidatos),
             .Id = cadastro.Id,
             .IdVindo = vindo});
        if (regra_.Tabela == "cliente") CompletaRegistradosNosDois();
        if (!deUsuarios) ComUmaSoIdentidade(cadastro);
        if (regra_.Tabela == "cliente") MantemOsCorrigidosDepois(saem);
        pares.AceitaIdsAcimaDe(ultimo);
        pares.Numera(ultimo);
        novos_.Trocas[cadastro.Id] = pares.Id();
        const auto segredos = MantemSegredos(cadastro.Id, pares.Id());
        const auto acesso = deUsuarios ? MantemAcesso(pares.Id()) : nullptr;
        if (regra_.Tabela != "cliente" && regra_.Saem == TSaem::Todos) CompletaOsDaFilial(cadastro);
        // Sectors and departments name their people by `recno`, and so does a record that is open at a workstation.
        novos_.Identidade = cadastro.Id;
        const auto apagaSemDono = [&] {
            const TSql id = Identificador(cadastro.Id);
            GravaSql({"delete from ? where ?>0 and ? not in (select ? from ? where ?>0)",
                      Identificador(cadastro.Dependentes), id, id, id, Identificador(regra_.Tabela), id});
        };
        // Before too: somebody who arrives may bring the id of one who left long ago.
        if (temDependentes) apagaSemDono();
        SubstituiRegistros(novos_, deUsuarios ? saem : TSql(saem).E({"not (?)", AindaDesconhecidos()}));
        if (temDependentes) apagaSemDono();
        if (regra_.Tabela == "cliente") {
            AcompanhaNomesNoBordero();
            AvisaDosHomonimos();
        }
        transacao.Confirma();
    }

    /// A client whom either end gave to another company is that one's at both: here those whom only their names tell.
    /// Each company's list replaces only its own clients, so he would stay under both companies, or under none.
    void AcompanhaEmpresas() {
        if (!TemFiscal() || !captura_.TemColuna("cliente", "atualizado")) return;
        std::map<QString, TMudancaDeNome> ultimas;
        for (const TMudancasDeNome& mudancas : {MudancasDaqui(), captura_.Mudancas.value_or(TMudancasDeNome())}) {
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

        const QString tabelas[] = {"cliente", novos_.Origem};
        // Of the others their identity told already. Whoever knows identities lists those who passed, too.
        const bool comIdentidade = captura_.TemColuna("cliente", "id_pessoa");
        const auto deNomeSo = [&](const QString& tabela) {
            if (!comIdentidade) return TSql("true");
            return TSql("coalesce(id_pessoa,0)<=0")
                .E(SemParEm(captura_, "cliente", Identificador(tabelas[tabela == tabelas[0]])));
        };
        struct TFicha {
            TValor Fiscal;
            TDataHora Atualizado;
        };
        const auto fichas = [&](const QString& tabela) {
            QHash<QString, std::vector<TFicha>> achadas;
            for (const TLinha& ficha : LeSql({"select fantasia,?,atualizado from ? where ?", Fiscal,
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

    /// The list of a branch lacks whoever passed to another company, but his record may be the later one.
    void TrazFichasDosQuePassaram(TSql& saem) {
        if (regra_.Saem == TSaem::Todos || !regra_.Item.isEmpty() || !captura_.TemColuna("cliente", "atualizado"))
            return;
        std::vector<qint64> vindos, daqui;
        for (const TLinha& par :
             LeSql({"select la.recno,aqui.recno from (select recno,id_pessoa,atualizado from ? where (?) is not true) "
                    "la straight_join cliente aqui force index (id_pessoa) using (id_pessoa) where "
                    "la.atualizado>coalesce(aqui.atualizado,0)",
                    Identificador(novos_.Origem), regra_.Entram})) {
            vindos.push_back(par[0].Inteiro());
            daqui.push_back(par[1].Inteiro());
        }
        if (vindos.empty()) return;
        regra_.Entram.Ou({"recno in (?)", vindos});
        novos_.Condicao = regra_.Entram;
        saem.Ou({"recno in (?)", daqui});
    }

    /// A client who arrives under a new name is the one with his CPF or CNPJ, if there is just one at each end, or else
    /// the one whom the sender remembers to have renamed. What is filed here under the old name follows him, and so
    /// does his record, which may be the later one.
    void SegueOsRenomeados(const TSql& saem) {
        if (!TemFiscal()) return;
        const TSql origem = Identificador(novos_.Origem);
        // Another company's client may have either name.
        const auto soNuma = [](const TSql& condicao, const TSql& outra) {
            const TSql naOutra{"select fantasia,coalesce(empresa,'') from ? where fantasia<>''", outra};
            return TSql("fantasia<>''").E(condicao).E({"(fantasia,coalesce(empresa,'')) not in (?)", naOutra});
        };
        const TMudancasDeNome mudancas = captura_.Mudancas.value_or(TMudancasDeNome());
        // He may have made room there for another one of his name.
        const QStringList deram =
            QStringList{""} + DeixadosDesde(DadosDaFilialAte(escopo_.Empresa, MudancasDaqui()), mudancas);
        const TSql chegaSo = soNuma(regra_.Entram, "cliente").E(SemParEm(captura_, "cliente", "cliente"));
        const TSql sai = TSql("fantasia<>''")
                             .E(saem)
                             .E(TSql{"fantasia in (?)", deram}.Ou(soNuma({}, origem)))
                             .E(SemParEm(captura_, "cliente", origem));
        if (!Existe("cliente", sai) || !Existe(novos_.Origem, chegaSo)) return;

        const auto unicos = [&](const TSql& tabela, const TSql& condicao) {
            return TSql{
                "select ? fiscal,min(recno) recno from ? where ? group by empresa,fiscal having "
                "fiscal regexp '[1-9]' and count(*)=1",
                Fiscal, tabela, condicao};
        };
        const TMudancasDeNome deLa = MudancasDe("cliente", mudancas);
        const auto segue = [&](const TLinha& par) {
            const QString novo = par[0].Texto();
            RenomeiaCliente({par[3].Inteiro(), par[4].Inteiro(), par[1].Texto(), par[2]}, novo,
                            ChamadoDesde(novo, deLa));
        };
        for (const TLinha& par : LeSql({"select la.fantasia,aqui.fantasia,aqui.empresa,aqui.recno,aqui.id_cliente from "
                                        "(?) a join (?) b using (fiscal) join (select * from ? where ?) la on "
                                        "la.recno=a.recno join (select * from cliente where ?) aqui on "
                                        "aqui.recno=b.recno where la.empresa<=>aqui.empresa",
                                        unicos(origem, TSql("fantasia<>''").E(regra_.Entram)),
                                        unicos("cliente", TSql("fantasia<>''").E(saem)), origem, chegaSo, sai}))
            segue(par);

        QStringList deixados;
        for (const TMudancaDeNome& mudanca : deLa) deixados << mudanca.Antigo;
        if (deixados.isEmpty()) return;
        for (const TLinha& aqui :
             LeSql({"select recno,fantasia from cliente where ?", TSql(sai).E({"fantasia in (?)", deixados})})) {
            const QStringList atuais = NomesAtuais(aqui[1].Texto(), deLa);
            for (const TLinha& par :
                 LeSql({"select la.fantasia,aqui.fantasia,aqui.empresa,aqui.recno,aqui.id_cliente from (select "
                        "*,? fiscal from ? where ?) la join (select *,? fiscal from cliente where recno=?) aqui on "
                        "la.empresa<=>aqui.empresa where not (la.fiscal regexp '[1-9]' and aqui.fiscal regexp '[1-9]') "
                        "order by field(la.fantasia,?) limit 1",
                        Fiscal, origem, TSql(chegaSo).E({"fantasia in (?)", atuais}), Fiscal, aqui[0], atuais}))
                segue(par);
        }
    }

    /// So does what is filed under the former name of a supplier, if no other company has one of either name.
    void SegueFornecedores(const TSql& saem) {
        const TMudancasDeNome deLa = MudancasDe("cliente", captura_.Mudancas.value_or(TMudancasDeNome()));
        QStringList deixados;
        for (const TMudancaDeNome& mudanca : deLa) deixados << mudanca.Antigo;
        if (deixados.isEmpty()) return;
        const TSql vindos{"select fantasia from ? where ?", Identificador(novos_.Origem),
                          TSql("fantasia<>''").E(regra_.Entram)};
        for (const TLinha& aqui : LeSql(
                 {"select recno,fantasia,empresa from fornec where ?",
                  TSql(saem).E({"fantasia in (?) and fantasia not in (?) and fantasia in (select fantasia from fornec "
                                "group by fantasia having count(*)=1)",
                                deixados, vindos})})) {
            const QString antigo = aqui[1].Texto(), novo = NomeAtual(antigo, {}, deLa);
            if (Existe("fornec", "fantasia", novo) ||
                LeSql({"? and fantasia=? and empresa<=>?", vindos, novo, aqui[2]}).Vazio())
                continue;
            PropagaRenome(TcDb->Rede, ReferenciasAoFornecedor(antigo),
                          {.Antigo = antigo, .Novo = novo, .DeFora = true, .Momento = ChamadoDesde(novo, deLa)});
            GravaSql({"update fornec set fantasia=? where recno=?", novo, aqui[0]});
        }
    }

    /// In a package these have their present names by now, which a capture may bring back.
    TSql DeUmaIdentidade(const TCadastroNumerado& cadastro, const TSql& vindo, const TSql& candidatos) const {
        if (!regra_.Item.isEmpty()) return {};
        const TSql id = Identificador(cadastro.Id);
        const TSql deLa{"select recno,id_pessoa,? vindo from ? where ?", vindo, Identificador(novos_.Origem),
                        TSql("true").E(regra_.Entram)};
        const TSql daqui{"select ? id,id_pessoa from ? force index (id_pessoa) where ?", id,
                         Identificador(cadastro.Tabela), TSql{"?>0", id}.E(candidatos)};
        return {"select recno,vindo,id from (?) la straight_join (?) aqui using (id_pessoa)", deLa, daqui};
    }

    /// Those whom each end knew by another identity have the head office's from now on. The list of an installation
    /// that knows none leaves them theirs.
    void ComUmaSoIdentidade(const TCadastroNumerado& cadastro) const {
        // By its own estimate the server may read the whole table for each row, which takes hours with 100,000 clients.
        const TSql peloNome = Identificador(cadastro.Tabela == "cliente" ? "clientefantasia" : "cliente");
        const auto toma = [&](const TSql& um, const TSql& outro) {
            GravaSql(
                {"update (?) p join ? la using (recno) straight_join ? aqui force index (?) on "
                 "aqui.fantasia=la.fantasia and aqui.?=p.id set ?.id_pessoa=?.id_pessoa where p.id>0 and "
                 "?.id_pessoa<>0 and not la.id_pessoa<=>aqui.id_pessoa",
                 TPares::GemeosAchados, Identificador(novos_.Origem), Identificador(cadastro.Tabela), peloNome,
                 Identificador(cadastro.Id), um, outro, outro});
        };
        if (regra_.Saem == TSaem::Todos) toma("aqui", "la");
        toma("la", "aqui");
    }

    /// Whose values the other end deleted, by column, as far as this end has not heard of it yet: what is here when the
    /// next list comes was filled in since. `quem` is the column that tells whose row arrives.
    std::map<QString, QStringList> ApagadosAgora(const QString& quem) const {
        QSet<QByteArray> sabidas;
        for (const TMudancaDeNome& mudanca : MudancasDaqui()) sabidas << TextoDasMudancas({mudanca});
        QSet<QString> vindos;
        for (const QString& nome :
             LeSql({"select ? from ?", Identificador(quem), Identificador(novos_.Origem)}).Textos())
            vindos << ChaveDoNome(nome);
        const TMudancasDeNome deLa = captura_.Mudancas.value_or(TMudancasDeNome()), formas = MudancasDe(Forma, deLa);
        std::map<QString, QStringList> apagados;
        for (const TMudancaDeNome& mudanca : deLa) {
            const auto& [campo, deQuem, coluna, momento] = mudanca;
            if (campo != ValorApagado || sabidas.contains(TextoDasMudancas({mudanca}))) continue;
            // Only forms of payment go by a name, which may have changed since.
            const QString atual = NomeAtual(deQuem, momento, formas);
            if (!vindos.contains(ChaveDoNome(atual))) continue;
            apagados[coluna] << atual;
            GravaSql(
                {"insert into renome (campo,antigo,novo,momento) values (?,?,?,?)", campo, deQuem, coluna, momento});
        }
        return apagados;
    }

    /// For an update that joins `la`, which arrive, and `aqui`: the columns that `um` leaves blank get what `outro`
    /// has, unless the value is among `apagados`. Those with a rule of their own follow that one.
    std::vector<TSql> Completadas(const TSql& um, const TSql& outro, const QStringList& menos,
                                  const std::map<QString, QStringList>& apagados = {}) const {
        QStringList colunas;
        for (const TColunaDaTabela& coluna : ColunasDaTabela(TcDb->Rede, regra_.Tabela))
            colunas << coluna.Nome.toLower();
        std::vector<TSql> completadas;
        for (const QString& nome : DaOrigem(colunas)) {
            if (menos.contains(nome) || novos_.Trocas.contains(nome)) continue;
            const TSql coluna = Identificador(nome);
            TSql vazia{"coalesce(?.?,'')=''", um, coluna};
            // The registries of clients and suppliers fill it in.
            if (nome == "nome" && regra_.Tabela != "vendedor")
                vazia = {"coalesce(?.nome,'') in ('',?.fantasia) and ?.nome<>''", um, um, outro};
            if (const QString rua = RuaDe(nome); captura_.TemColuna(regra_.Tabela, rua)) {
                const TSql sua{"coalesce(?.?,'')", um, Identificador(rua)};
                const TSql outra{"coalesce(?.?,'')", outro, Identificador(rua)};
                vazia.E({"? in ('',?) or ?=''", sua, outra, outra});
            }
            if (apagados.contains(nome)) {
                std::vector<qint64> deles;
                for (const QString& pessoa : apagados.at(nome)) deles.push_back(pessoa.toLongLong());
                vazia.E({"?.id_pessoa not in (?)", um, deles});
            }
            completadas.push_back({"?.?=if(?,?.?,?.?)", um, coluna, vazia, outro, coluna, um, coluna});
        }
        return completadas;
    }

    /// The head office registers a branch's staff, and its own suppliers to pay them, often with no more than a name.
    void CompletaOsDaFilial(const TCadastroNumerado& cadastro) const {
        const std::vector<TSql> completadas =
            Completadas("la", "aqui", {"recno", "id_pessoa", cadastro.Id, cadastro.Nome, "empresa", "demissao"},
                        ApagadosAgora("id_pessoa"));
        if (completadas.empty()) return;
        // Suppliers have no index by their id.
        const TSql mesmo =
            regra_.Tabela == "fornec" ? TSql("force index (cliente) on aqui.fantasia=la.fantasia and") : TSql("on");
        // An older program may have narrower columns.
        GravaSql(
            {"update ignore (?) p join ? la using (recno) straight_join ? aqui ? aqui.?=p.id set ? where p.id>0 "
             "and la.empresa=?",
             TPares::Gemeos, Identificador(novos_.Origem), Identificador(regra_.Tabela), mesmo,
             Identificador(cadastro.Id), TSql::Junta(completadas, ","), escopo_.Empresa});
    }

    /// Whoever receives a title without the list of clients has to register its client, often with no more than his
    /// name. When the two records meet, the one that stays lacks nothing that the other one has.
    void CompletaRegistradosNosDois() const {
        if (!regra_.Item.isEmpty()) return;
        const QStringList proprias{"recno",   "id_cliente",  "id_pessoa",       "fantasia",
                                   "empresa", "id_vendedor", "vendedorarquivo", "atualizado"};
        for (const auto& [um, outro] : {std::pair(TSql("la"), TSql("aqui")), {TSql("aqui"), TSql("la")}}) {
            const std::vector<TSql> completadas = Completadas(um, outro, proprias);
            if (completadas.empty()) return;
            GravaSql(
                {"update ignore (?) p join ? la using (recno) straight_join cliente aqui force index "
                 "(clientefantasia) on aqui.fantasia=la.fantasia and aqui.id_cliente=p.id set ? where p.id>0 and "
                 "la.id_pessoa>0 and aqui.id_pessoa>0 and la.id_pessoa<>aqui.id_pessoa",
                 TPares::GemeosAchados, Identificador(novos_.Origem), TSql::Junta(completadas, ",")});
        }
    }

    /// What the head office calls by another name now is the same form here, with the titles, clients and settings that
    /// name it, unless it was registered here since.
    void SegueFormas() const {
        const TMudancasDeNome deLa = MudancasDe(Forma, captura_.Mudancas.value_or(TMudancasDeNome()));
        if (deLa.empty()) return;
        const TMudancasDeNome daqui = MudancasDe(Forma, MudancasDaqui());
        const TSql origem = Identificador(novos_.Origem);
        for (const TLinha& aqui :
             LeSql({"select min(recno),descricao,coalesce(max(empresa),'') from formapag where descricao<>'' and "
                    "descricao not in (select coalesce(descricao,'') from ?) group by descricao having count(*)=1",
                    origem})) {
            const QString antigo = aqui[1].Texto(), novo = NomeAtual(antigo, ChamadoDesde(antigo, daqui), deLa);
            if (LeSql({"select 1 from ? where descricao=? and coalesce(empresa,'')=? limit 1", origem, novo, aqui[2]})
                    .Vazio())
                continue;
            PropagaRenome(TcDb->Rede, ReferenciasAForma(),
                          {.Antigo = antigo, .Novo = novo, .DeFora = true, .Momento = ChamadoDesde(novo, deLa)});
            if (!Existe("formapag", "descricao", novo))
                GravaSql({"update formapag set descricao=? where recno=?", novo, aqui[0]});
        }
    }

    /// It also registers a branch's own form, by its name alone, to correct a title that has it. The table then stores
    /// zeros.
    void CompletaFormasDaFilial() const {
        const QStringList taxas{"administracao", "tarifa", "dias"};
        if (DaOrigem(taxas).size() < taxas.size()) return;
        std::vector<TSql> colunas =
            Completadas("la", "aqui", taxas + QStringList{"recno", "id_formapag", "descricao", "empresa"});
        TSql semTaxa{"la.descricao not in (?)", QStringList{""} + ApagadosAgora("descricao")["taxa"]}, comTaxa;
        for (const QString& nome : taxas) {
            const TSql taxa = Identificador(nome);
            colunas.push_back({"la.?=aqui.?", taxa, taxa});
            semTaxa.E({"coalesce(la.?,0)=0", taxa});
            comTaxa.Ou({"aqui.?<>0", taxa});
        }
        GravaSql(
            {"update ignore ? la join formapag aqui on aqui.recno=(select f.recno from formapag f where "
             "f.descricao=la.descricao order by coalesce(f.empresa,'')=coalesce(la.empresa,'') desc,f.recno limit "
             "1) set ? where ?",
             Identificador(novos_.Origem), TSql::Junta(colunas, ","), semTaxa.E(comTaxa)});
    }

    /// A client stays as he is here when his record was written later than the one that arrives: the other end may not
    /// have heard of it, or have gone back to a backup. A capture is there to replace what is here.
    void MantemOsCorrigidosDepois(TSql& saem) {
        if (!regra_.Item.isEmpty() || !captura_.TemColuna("cliente", "atualizado")) return;
        std::vector<qint64> vindos, daqui;
        for (const TLinha& par :
             LeSql({"select la.recno,aqui.recno from (?) p join ? la using (recno) straight_join cliente aqui on "
                    "aqui.id_cliente=p.id and aqui.fantasia=la.fantasia and aqui.empresa<=>la.empresa where p.id>0 and "
                    "aqui.atualizado>la.atualizado",
                    TPares::Gemeos, Identificador(novos_.Origem)})) {
            vindos.push_back(par[0].Inteiro());
            daqui.push_back(par[1].Inteiro());
        }
        if (vindos.empty()) return;
        novos_.Condicao.E({"recno not in (?)", vindos});
        saem.E({"recno not in (?)", daqui});
    }

    bool TemFiscal() const {
        return std::ranges::all_of(std::array{"cpf", "cgc"}, [&](const char* coluna) {
            return captura_.TemColuna(regra_.Tabela, coluna) && ColunaExiste(TcDb->Rede, regra_.Tabela, coluna);
        });
    }

    /// Each end may have registered somebody else under one name. Only one of them stays, and gets the slips of both.
    void AvisaDosTrocados(const TSql& saem) {
        if (!TemFiscal()) return;
        const auto fichas = [](const TSql& tabela, const TSql& condicao) {
            return TSql{"select fantasia,empresa,? fiscal from ? where ?", Fiscal, tabela,
                        TSql("fantasia<>''").E(condicao)};
        };
        for (const TLinha& par : LeSql(
                 {"select distinct la.fantasia,aqui.fiscal,la.fiscal from (?) la join (?) aqui on "
                  "aqui.fantasia=la.fantasia and aqui.empresa<=>la.empresa where la.fiscal<>aqui.fiscal and la.fiscal "
                  "regexp '[1-9]' and aqui.fiscal regexp '[1-9]' limit 10",
                  fichas(Identificador(novos_.Origem), regra_.Entram), fichas("cliente", saem)})) {
            Fundidos.Avisos << "[" + par[0].Texto() + "] tinha aqui o CPF ou CNPJ " + par[1].Texto() + ", e veio com " +
                                   par[2].Texto() +
                                   ". Ficou a ficha gravada por último: se são duas pessoas, cadastre a outra com "
                                   "outro nome e passe "
                                   "para ela os títulos que são dela.";
        }
    }

    /// Those of here who are not in the list that arrives, though another company's client, or supplier, of their name
    /// is. One who was given to that company counts as being in it.
    std::vector<qint64> HomonimosDeOutraEmpresa(const TSql& saem) const {
        if (!TemFiscal()) return {};
        QStringList passaram{""};
        const bool lembram = regra_.Tabela == "cliente" && captura_.Mudancas;
        if (lembram) {
            for (const TMudancasDeNome& mudancas : {MudancasDaqui(), *captura_.Mudancas}) {
                for (const TMudancaDeNome& mudanca : mudancas)
                    if (mudanca.Campo == FichaDoCliente && !mudanca.Novo.isEmpty()) passaram << mudanca.Antigo;
            }
        }
        const auto fichas = [](const TSql& tabela, const TSql& condicao) {
            return TSql{"select recno,fantasia,empresa,id_pessoa,? fiscal from ? where ?", Fiscal, tabela,
                        TSql("fantasia<>'' and empresa<>''").E(condicao)};
        };
        const TSql origem = Identificador(novos_.Origem);
        const TSql soAqui = TSql(saem).E(SemParEm(captura_, regra_.Tabela, origem));
        return LeSql({"select aqui.recno from (?) aqui join (?) la using (fantasia) group by aqui.recno having "
                      "min(la.empresa<>aqui.empresa and (la.fiscal regexp '[1-9]' and aqui.fiscal regexp '[1-9]' and "
                      "la.fiscal<>aqui.fiscal or aqui.id_pessoa>0 and la.id_pessoa>0 or ? and aqui.fantasia not in "
                      "(?)))",
                      fichas(Identificador(regra_.Tabela), soAqui), fichas(origem, regra_.Entram),
                      lembram ? TSql("true") : TSql("false"), passaram})
            .Inteiros();
    }

    /// Those whom the list that arrives lacks, maybe because the other end had not heard of them when it was made:
    /// those who have titles, activities or visits here, those whom nobody deleted there, as far as it says, and at a
    /// branch all of its own clients and suppliers.
    TSql AindaDesconhecidos() const {
        TSql ficam{"fantasia<>'' and (fantasia not in (select fantasia from ? where ?) or coalesce(recno in (?),0))",
                   Identificador(novos_.Origem), TSql("fantasia<>''").E(regra_.Entram), homonimos_};
        TSql desconhecidos =
            "fantasia in (select cliente from recpag where cliente>'' union all select cliente from hstconta where "
            "cliente>'')";
        if (regra_.Saem == TSaem::Todos) desconhecidos.Ou(escopo_.DaEmpresa());
        if (regra_.Tabela == "cliente") {
            for (const QString tabela : {"agenda", "atendcli", "concluid"}) {
                if (ColunaExiste(TcDb->Rede, tabela, "id_cliente"))
                    desconhecidos.Ou(
                        {"id_cliente in (select id_cliente from ? where id_cliente>0)", Identificador(tabela)});
            }
        }
        if (excluidosLa_) {
            desconhecidos.Ou({"not exists (select 1 from excluidosla e where e.nome=? and e.momento>=coalesce(?,0))",
                              Identificador(regra_.Tabela + ".fantasia"),
                              Identificador(regra_.Tabela == "cliente" ? "cliente.atualizado" : "fornec.inclusao")});
        }
        return ficam.E(desconhecidos);
    }

    /// The clients, or suppliers, whom the other end deleted, if it says so.
    void JuntaExcluidosLa() {
        if (!captura_.Mudancas) return;
        excluidosLa_.emplace("excluidosla", "(nome varchar(60), momento datetime, key (nome)) engine=MyISAM");
        std::vector<TSql> excluidos;
        const QString& ficha = regra_.Tabela == "cliente" ? FichaDoCliente : FichaDoFornecedor;
        for (const TMudancaDeNome& mudanca : *captura_.Mudancas) {
            if (mudanca.Campo == ficha && mudanca.Novo.isEmpty())
                excluidos.push_back({"(?,?)", mudanca.Antigo, mudanca.Momento});
        }
        for (const std::span<TSql> lote : EmLotes<TSql>(excluidos, 2000))
            GravaSql({"insert into excluidosla values ?", lote});
    }

    /// Whoever can write to the FTP folder can write a package. So those who have a password here, or may give rights,
    /// keep their access as it is, whoever left here does not return, and nobody becomes a supervisor or brings rights
    /// in the column where older versions kept them. The result holds the access until the rows are written.
    std::unique_ptr<TTabelaTemporaria> MantemAcesso(const TSql& quemChega) {
        // Whoever was registered after a login is not the one who logged in.
        const QStringList daSenha =
            DaOrigem({"direitosenha", "tipousuario", "descontopercentual", "algoritimo", "inclusao"});
        const QStringList daPresenca = DaOrigem({"demissao", "ostrelainiciodesativar", "ostrelafimdesativar"});
        QStringList horario;
        for (const TColunaDaTabela& coluna : ColunasDaTabela(TcDb->Rede, "vendedor"))
            if (coluna.Nome.contains("turno", Qt::CaseInsensitive)) horario << coluna.Nome.toLower();
        horario = DaOrigem(horario);
        const QStringList doPonto = horario + DaOrigem({"registrapontoeletronico"});
        auto acesso = std::make_unique<TTabelaTemporaria>(
            "acessodaqui", TSql{"(key (id)) engine=MyISAM select id_vendedor id,? administra,direitos,? from vendedor "
                                "where direitosenha<>'' or ?",
                                Administra, Identificadores(daSenha + daPresenca + doPonto), Administra});
        // The first people of a new branch.
        if (!Existe("acessodaqui", {})) return acesso;

        const auto mantem = [&](const QString& coluna, const TSql& quem, const TSql& senao) {
            const TSql daqui{"from acessodaqui d where d.id=? and ?", quemChega, quem};
            novos_.Trocas[coluna] = {"if(exists (select 1 ?),(select d.? ? limit 1),?)", daqui, Identificador(coluna),
                                     daqui, senao};
        };
        for (const QString& coluna : daSenha) {
            const TSql deLa = novos_.Trocas.value(coluna, Identificador(novos_.Origem + '.' + coluna));
            mantem(coluna, "true", coluna == "tipousuario" ? TSql{"if(?='SUPERVISOR','USUARIO',?)", deLa, deLa} : deLa);
        }
        const auto vindo = [&](const QString& coluna) { return Identificador(novos_.Origem + '.' + coluna); };
        // A time away ends, and another one may follow. It may also grow longer.
        const TSql fora{
            "d.ostrelafimdesativar>=curdate() and coalesce(?<d.ostrelafimdesativar or "
            "?>greatest(curdate(),d.ostrelainiciodesativar),true)",
            vindo("ostrelafimdesativar"), vindo("ostrelainiciodesativar")};
        for (const QString& coluna : daPresenca) {
            mantem(coluna, TSql{"(d.administra or ?)", coluna == "demissao" ? ComData("d.demissao") : fora},
                   vindo(coluna));
        }
        if (captura_.TemColuna("vendedor", "direitos")) mantem("direitos", "true", "null");
        // Only people here know these hours, as a rule, and the head office leaves them all blank.
        std::vector<TSql> horas;
        for (const QString& coluna : horario) horas.push_back(vindo(coluna));
        for (const QString& coluna : doPonto) mantem(coluna, {"concat_ws('',?)=''", horas}, vindo(coluna));

        const QStringList rebaixados =
            LeSql({"select distinct apelido from ? where ? and ? not in (select id from acessodaqui)",
                   Identificador(novos_.Origem),
                   TSql(regra_.Entram).E(daSenha.contains("tipousuario") ? TSql("tipousuario='SUPERVISOR'") : "false"),
                   quemChega})
                .Textos();
        if (!rebaixados.isEmpty()) {
            Fundidos.Avisos << "Nenhum pacote faz supervisores. Vieram como usuários comuns: " + rebaixados.join(", ") +
                                   ". Quem altera direitos aqui pode mudar isso em Funcionários.";
        }
        return acesso;
    }

    /// The registry refuses two clients of one name, but each installation has a registry of its own.
    void AvisaDosHomonimos() {
        TSql diferem;
        for (const QString coluna : {"nome", "cpf", "cgc"}) {
            if (ColunaExiste(TcDb->Rede, "cliente", coluna))
                diferem.Ou({"coalesce(a.?,'')<>coalesce(b.?,'')", Identificador(coluna), Identificador(coluna)});
        }
        for (const TLinha& par : LeSql({"select a.fantasia,min(b.empresa) from cliente a join cliente b on "
                                        "b.fantasia=a.fantasia and b.empresa<>a.empresa and ? where a.empresa=? and "
                                        "a.fantasia<>'' group by a.fantasia limit 10",
                                        diferem, escopo_.Empresa})) {
            Fundidos.Avisos << "[" + par[0].Texto() + "] é o nome de um cliente de [" + escopo_.Empresa +
                                   "] e de outro de [" + par[1].Texto() +
                                   "]. Ficaram os dois: dê outro nome a um deles.";
        }
    }

    /// Passwords and release formulas sealed with another installation's key could not be read here, so whoever is here
    /// already keeps theirs. The result holds them until the rows are written.
    std::optional<TTabelaTemporaria> MantemSegredos(const QString& id, const TSql& quemChega) {
        const QStringList colunas = DaOrigem(ColunasSecretas(regra_.Tabela));
        if (colunas.isEmpty() || TrazANossaChave(colunas)) return {};
        for (const QString& coluna : colunas) {
            const TSql daqui = Identificador(coluna);
            const TSql deLa = Identificador(novos_.Origem + '.' + coluna);
            novos_.Trocas[coluna] = {
                "if(coalesce(?,'')='' or ? like '$selo%',(select s.? from segredosdaqui s where s.id=? limit 1),?)",
                deLa,
                deLa,
                daqui,
                quemChega,
                deLa};
        }
        return std::optional<TTabelaTemporaria>(std::in_place, "segredosdaqui",
                                                TSql{"(key (id)) select ? id,? from ?", Identificador(id),
                                                     Identificadores(colunas), Identificador(regra_.Tabela)});
    }

    bool TrazANossaChave(const QStringList& colunas) const {
        for (const QString& coluna : colunas) {
            const TResultado selados =
                TcDb->Rede.Consulta({"select ? from ? where ? like '$selo%' limit 1", Identificador(coluna),
                                     Identificador(novos_.Origem), Identificador(coluna)});
            if (!selados.Vazio()) return AbreSegredo(selados.Valor().Texto()).has_value();
        }
        return false;
    }

    /// Rights do not travel. With no administrator left nobody could give them, and with no password left the next
    /// person at the login would become the supervisor.
    void ExigeQuemAdministre() const {
        const TResultado administradores =
            LeSql({"select recno in (select aqui from mesmos) fica,id_pessoa is null,apelido from vendedor where "
                   "direitosenha<>'' and ? and ? order by fica desc",
                   SemData("demissao"), Administra});
        if (administradores.Vazio() || administradores.Valor().Inteiro()) return;
        // Whoever was in the list before and was deleted there would come back as somebody else.
        QStringList aindaNaoLa;
        for (const TLinha& quem : administradores)
            if (quem[1].Inteiro()) aindaNaoLa << quem[2].Texto();
        throw Erro("ninguém mais administraria os usuários daqui. " +
                   (aindaNaoLa.isEmpty() ? "Dê esse direito aqui, e uma senha, a outro usuário, que esteja com o mesmo "
                                           "apelido na Matriz, na empresa " +
                                               escopo_.Empresa
                                         : "Na Matriz, cadastre na empresa " + escopo_.Empresa +
                                               " um destes: " + aindaNaoLa.join(", ")));
    }

    /// Those of the columns that the source has.
    QStringList DaOrigem(const QStringList& colunas) const { return captura_.AsQueTem(regra_.Tabela, colunas); }

    /// A row stored with its key cut would not be found again, and would come once more with every package.
    void ExigeChaveInteira() const {
        for (const QString& coluna : ColunasCortadas(novos_)) {
            if (regra_.Chave.contains(coluna))
                throw Erro("o campo [" + coluna + "] traz um valor maior do que esta instalação comporta");
        }
    }

    /// The rows of `tabela` whose key is among those that arrive.
    TSql DasChaves(const QString& tabela) const {
        TSql iguais;
        for (const QString& coluna : regra_.Chave)
            iguais.E({"chaves.? <=> ?.?", Identificador(coluna), Identificador(tabela), Identificador(coluna)});
        return escopo_.DaEmpresa().E({"exists (select 1 from chaves where ?)", iguais});
    }

    const TBancoDeCaptura& captura_;
    TRegra regra_;
    const TEscopo& escopo_;
    TTraslado novos_;
    std::optional<TTabelaTemporaria> excluidosLa_;
    std::vector<qint64> homonimos_;
};

}  // namespace

void MantemNomesCorrigidosDepois(const TBancoDeCaptura& captura, const QString& filial) {
    if (captura.AsQueTem("cliente", {"cpf", "cgc", "atualizado"}).size() < 3) return;
    const TSql la = Identificador(captura.Tabela("cliente"));
    // Another company's client may still have that name, and so may one who was registered since the other end heard
    // from here.
    const QStringList deram =
        QStringList{""} +
        DeixadosDesde(DadosDaFilialAte(filial, captura.Mudancas.value_or(TMudancasDeNome())), MudancasDaqui());
    const TSql renomeados{
        "fantasia in (select antigo from renome where coalesce(campo,'cliente')='cliente') and empresa=? and (fantasia "
        "in (?) or fantasia not in (select fantasia from cliente where fantasia<>'' and empresa=?)) and ?",
        filial, deram, filial, SemParEm(captura, "cliente", "cliente")};
    if (!TemNaRede("renome") || !captura.TemLinha("cliente", renomeados)) return;
    const auto unicos = [](const TSql& tabela) {
        return TSql{
            "select ? fiscal,empresa,min(recno) recno,min(fantasia) fantasia,min(atualizado) atualizado from ? where "
            "fantasia<>'' group by fiscal,empresa having fiscal regexp '[1-9]' and count(*)=1",
            Fiscal, tabela};
    };
    // Who does not say that it gave the present name up has not heard of it.
    TSql semSaber = "false";
    if (captura.Mudancas) {
        QStringList deixados{""};
        for (const TMudancaDeNome& mudanca : *captura.Mudancas)
            if (mudanca.Campo == FichaDoCliente && mudanca.Novo.isEmpty()) deixados << mudanca.Antigo;
        semSaber = {"aqui.fantasia not in (?)", deixados};
    }
    const auto mantem = [&](const TLinha& par) {
        GravaSql({"update ? set fantasia=? where recno=?", la, par[2], par[0]});
        std::vector<TReferencia> documentos = EmTabelas("cliente", "venda os caixa");
        if (captura.TemColuna("recpag", "id_titulo"))
            documentos.push_back(TitulosDe(par[1].Texto(), "cliente", TFamiliaTitulo::Receber).front());
        for (const TReferencia& documento : documentos) {
            if (!captura.TemColuna(documento.Tabela, documento.Coluna)) continue;
            GravaSql({"update ? set cliente=? where ?", Identificador(captura.Tabela(documento.Tabela)), par[2],
                      TSql{"cliente=? and empresa=?", par[1], filial}.E(documento.Condicao)});
        }
    };
    const TSql umSoLa{"fantasia in (select fantasia from ? where empresa=? group by fantasia having count(*)=1)", la,
                      filial};
    const TSql aindaNaoLa{"aqui.fantasia not in (select fantasia from ? where fantasia<>'' and empresa=?)", la, filial};
    for (const TLinha& par : LeSql(
             {"select la.recno,la.fantasia,aqui.fantasia from (?) la join (?) aqui on aqui.fiscal=la.fiscal and "
              "aqui.empresa=la.empresa and (aqui.atualizado>la.atualizado or ?) where la.recno in (select recno from ? "
              "where ?) and la.? and ?",
              unicos(la), unicos("cliente"), semSaber, la, renomeados, umSoLa, aindaNaoLa})) {
        if (PassouASeChamar(par[1].Texto(), {}, par[2].Texto())) mantem(par);
    }
    // Of those without a CPF or CNPJ at either end only the names tell.
    const TMudancasDeNome daqui = MudancasDe("cliente", MudancasDaqui());
    for (const TLinha& ficha : LeSql({"select recno,fantasia from ? where ?", la, TSql(renomeados).E(umSoLa)})) {
        const QStringList atuais = NomesAtuais(ficha[1].Texto(), daqui);
        for (const TLinha& par :
             LeSql({"select la.recno,la.fantasia,aqui.fantasia from (select *,? fiscal from ? where recno=?) la join "
                    "(select *,? fiscal from cliente where fantasia in (?)) aqui using (empresa) where not (la.fiscal "
                    "regexp '[1-9]' and aqui.fiscal regexp '[1-9]') and (aqui.atualizado>la.atualizado or ?) and ? "
                    "order by field(aqui.fantasia,?) limit 1",
                    Fiscal, la, ficha[0], Fiscal, atuais, semSaber, aindaNaoLa, atuais}))
            mantem(par);
    }
}

void SegueQuemDeuLugar(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo) {
    const QStringList deram =
        DeixadosDesde(DadosDaFilialAte(escopo.Empresa, MudancasDaqui()), captura.Mudancas.value_or(TMudancasDeNome()));
    if (deram.isEmpty() || !captura.TemLinha("cliente", TSql(regra.Entram).E({"fantasia in (?)", deram}))) return;
    try {
        TTransacao transacao(TcDb->Rede);
        transacao.TravaAteOFim(TravaDosTitulos);
        transacao.TravaAteOFim(TravaDasAtividades);
        TFusao(captura, regra, escopo, {}).SegueClientes(regra.Entram);
        transacao.Confirma();
    } catch (const TErro&) {
        // The merge of the clients meets the same failure, and tells it.
    }
}

TFundidos Funde(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                const std::function<void(qint64, qint64)>& andamento) {
    TFusao fusao(captura, regra, escopo, andamento);
    switch (regra.Saem) {
        case TSaem::Nenhum: fusao.Registros("false"); break;
        case TSaem::Todos: fusao.Registros({}); break;
        case TSaem::OsDoRecorte: fusao.Recorte(); break;
        case TSaem::OsDaChave: fusao.Documentos(); break;
        case TSaem::TituloATitulo: fusao.Titulos(); break;
    }
    return fusao.Fundidos;
}

}  // namespace torvic
