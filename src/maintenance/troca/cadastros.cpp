#include "maintenance/troca/cadastros.h"

#include "base/lotes.h"
#include "common/atividades/transacao.h"
#include "common/clientes/referencias.h"
#include "common/numeracao/codigos.h"
#include "common/pessoal/pendencias.h"
#include "common/pessoal/ponto.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/bordero.h"
#include "common/titulos/transacao.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/temporaria.h"
#include "db/schema/declaracao.h"
#include "maintenance/troca/acesso.h"
#include "maintenance/troca/clientes.h"
#include "maintenance/troca/fichas.h"
#include "maintenance/troca/funcionarios.h"
#include "maintenance/troca/lacunas.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/pares.h"
#include "maintenance/troca/pessoas.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Each installation numbers these on its own, and contacts and rights are filed under the number. So whoever is here
/// already keeps theirs, and nobody who arrives takes another's.
struct TCadastroNumerado {
    QString Tabela;
    QString Id;
    QString Nome;
};

const TCadastroNumerado CadastrosNumerados[] = {
    {"cliente", "id_cliente", "fantasia"},
    {"fornec", "id_fornecedor", "fantasia"},
    {"vendedor", "id_vendedor", "apelido"},
};

class TFusaoDeCadastro {
public:
    TFusaoDeCadastro(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo, const TTraslado& novos)
        : captura_(captura),
          regra_(regra),
          escopo_(escopo),
          novos_(novos),
          cadastro_(*std::ranges::find(CadastrosNumerados, regra.Tabela, &TCadastroNumerado::Tabela)) {}

    QStringList Funde(const TSql& saem) {
        // Any of these would end a transaction.
        for (const char* tabela :
             {"contador", "vensenblob", "vendedoratividade", "vendedorrotina", "ponto", "atendcli", "agenda"})
            GaranteTabela(tabela);
        if (!captura_.TemColuna(regra_.Tabela, "id_pessoa"))
            GravaSql({"alter table ? add column id_pessoa bigint", Identificador(novos_.Origem)});
        if (!captura_.TemColuna(regra_.Tabela, "dalista") && regra_.Tabela != "cliente")
            GravaSql({"alter table ? add column dalista varchar(255)", Identificador(novos_.Origem)});
        TTransacao transacao(TcDb->Rede);
        transacao.TravaAteOFim(TravaDosTitulos);
        transacao.TravaAteOFim(TravaDasAtividades);
        SegueNomesDaqui(captura_);
        ultimo_ = ProximoId(transacao, regra_.Tabela, cadastro_.Id) - 1;
        regra_.Tabela == "vendedor" ? FundeFuncionarios(saem) : FundePessoas(saem);
        transacao.Confirma();
        return avisos_;
    }

private:
    void FundeFuncionarios(const TSql& saem) {
        const TFuncionariosDaqui funcionarios(captura_, novos_.Origem, regra_.Entram);
        ExigeQuemAdministre(funcionarios, escopo_.Empresa);
        const std::vector<qint64> comOutroHorario = GuardaHorariosAntigos(captura_, novos_.Origem);
        avisos_ += funcionarios.AcertaNomes();
        const TResultado saindo = QuemSai();
        TPares pares(Pares("false", funcionarios.Conhecidos));
        const auto segredos = Numera(pares);
        const auto acesso = MantemAcesso(captura_, novos_, pares.Id(), avisos_);
        CompletaOsDaFilial();
        AvisaDeComoSePaga();
        // Before too: somebody who arrives may bring the id of one who left long ago.
        ApagaDireitosSemDono();
        SubstituiRegistros(novos_, saem);
        ApagaDireitosSemDono();
        const QStringList comOutras =
            LeSql({"select apelido from vendedor where id_vendedor in (?) order by 1", comOutroHorario}).Textos();
        for (const QString& apelido : comOutras) EsqueceDiasPrevistos(apelido);
        if (!comOutras.isEmpty())
            avisos_ << "A lista da Matriz mudou o horário do ponto de " + OsPrimeiros(comOutras, 10) +
                           ". Se o daqui estava certo, peça à Matriz que o corrija.";
        AvisaDeQuemSai(saindo);
    }

    /// Clients or suppliers.
    void FundePessoas(TSql saem) {
        const bool deClientes = regra_.Tabela == "cliente";
        JuntaExcluidosLa();
        if (deClientes) {
            // No row tells of a client's folder on the FTP server, so the id of one who leaves is never given again.
            GravaSql({"update contador set maioridcliente=?", ultimo_});
            avisos_ += SegueClientes(captura_, regra_, escopo_, saem);
            TrazFichasDosOutros(saem);
            AvisaDosTrocados(saem);
        } else {
            SegueFornecedores(saem);
        }
        homonimos_ = HomonimosDeOutraEmpresa(saem);
        const TSql candidatos = TSql(saem).E({"not coalesce(recno in (?),0)", homonimos_});
        TPares pares(Pares(candidatos, DeUmaIdentidade(candidatos)));
        if (deClientes && !regra_.DeCaptura()) TLacunas(captura_, novos_).CompletaRegistradosNosDois();
        ComUmaSoIdentidade();
        if (deClientes) MantemOsCorrigidosDepois(saem);
        const auto segredos = Numera(pares);
        if (!deClientes) {
            CompletaOsDaFilial();
            AvisaDeComoSePaga();
        }
        saem.E({"not (?)", AindaDesconhecidos()});
        if (deClientes) LembraExcluidosPelaFilial(saem);
        SubstituiRegistros(novos_, saem);
        if (deClientes) {
            AcompanhaNomesNoBordero();
            AvisaDosHomonimos();
            AvisaDosCodigosRepetidos();
            if (regra_.ListaDaMatriz() && captura_.Mudancas)
                AnotaClientesRecebidos(escopo_.Empresa, *captura_.Mudancas, UltimaFichaDeLa());
        } else {
            AvisaDosFornecedoresHomonimos();
        }
    }

    /// The column with the ids of the other end, if it sends them.
    TSql IdVindo() const {
        return captura_.TemColuna(regra_.Tabela, cadastro_.Id) ? Identificador(cadastro_.Id) : TSql("null");
    }

    TPedidoDePares Pares(const TSql& candidatos, const TSql& conhecidos) const {
        return {.Origem = novos_.Origem,
                .Entram = regra_.Entram,
                .Daqui = {{regra_.Tabela, candidatos}},
                .Chave = {cadastro_.Nome},
                .Desempates = captura_.AsQueTem(regra_.Tabela, {"empresa"}),
                .Conhecidos = conhecidos,
                .Id = cadastro_.Id,
                .IdVindo = IdVindo()};
    }

    /// Gives all who arrive the id that they have here. Keep the result until they are stored: by it they also keep
    /// their passwords.
    std::optional<TTabelaTemporaria> Numera(TPares& pares) {
        pares.AceitaIdsAcimaDe(ultimo_);
        pares.Numera(ultimo_);
        novos_.Trocas[cadastro_.Id] = pares.Id();
        // Sectors and departments name their people by `recno`, and so does a record that is open at a workstation.
        novos_.Identidade = cadastro_.Id;
        return MantemSegredos(captura_, novos_, cadastro_.Id, pares.Id());
    }

    void CompletaOsDaFilial() const {
        if (!regra_.ListaDaMatriz()) return;
        // What the list does not say is of the branch.
        GravaSql({"update ? la set dalista=?", Identificador(novos_.Origem), MarcasDaLista(captura_, regra_.Tabela)});
        TLacunas(captura_, novos_).CompletaOsDaFilial(cadastro_.Id, cadastro_.Nome);
    }

    /// Those of the branch's own staff, of others who log in here, and of whomever else only the branch has, whom the
    /// list dismisses or lacks.
    TResultado QuemSai() const {
        return LeSql(
            {"select id_vendedor,apelido,nome,recno not in (select aqui from mesmos) and (id_pessoa is null or "
             "direitosenha<>''),recno in (select aqui from mesmos) and direitosenha<>'' from vendedor where (empresa=? "
             "or direitosenha<>'' or nome not in "
             "(select coalesce(nome,'') from ?)) and ? and recno not in (select aqui from mesmos join ? la using "
             "(recno) where ?) order by apelido",
             escopo_.Empresa, Identificador(novos_.Origem), SemData("demissao"), Identificador(novos_.Origem),
             SemData("la.demissao")});
    }

    /// Whoever dismissed them was told of what waited for them at the head office alone.
    void AvisaDeQuemSai(const TResultado& saindo) {
        for (const TLinha& quem : saindo) {
            // Whoever administers the users stays. The head office takes her for gone.
            if (Existe("vendedor", TSql{"id_vendedor=?", quem[0]}.E(SemData("demissao")))) {
                avisos_
                    << "[" + quem[1].Texto() +
                           "] tem demissão na Matriz, mas altera direitos aqui, e por isso continua a entrar. Se essa "
                           "pessoa saiu, informe a demissão também aqui, em Funcionários.";
                continue;
            }
            // The head office may not have heard of her, have her in another company, or have registered her anew.
            if (quem[3].Inteiro() != 0 && Existe("vendedor", "nome", quem[2].Texto()))
                avisos_ << "[" + quem[1].Texto() +
                               "] foi cadastrada de novo na Matriz, e por isso ficou sem acesso aqui. Se é a mesma "
                               "pessoa, dê-lhe a senha e os direitos.";
            else if (quem[3].Inteiro() != 0)
                avisos_ << "[" + quem[1].Texto() + "] saiu com a lista da Matriz, que não a tem na empresa [" +
                               escopo_.Empresa +
                               "]. Se essa pessoa trabalha aqui, peça à Matriz que a cadastre nessa empresa e envie de "
                               "novo Vendedor. Dê-lhe então a senha e os direitos aqui.";
            // The branch may have taken him back.
            else if (quem[4].Inteiro() != 0)
                avisos_ << "[" + quem[1].Texto() +
                               "] tem demissão na Matriz, e não entra mais aqui. Se essa pessoa trabalha aqui, peça à "
                               "Matriz que tire a demissão e envie de novo Vendedor. Tire-a depois também aqui, em "
                               "Funcionários.";
            const QString trabalho = JuntaPreenchidos(
                {TrabalhoAberto(quem[1].Texto(), true), VisitasMarcadas(quem[2].Texto(), true)}, "\n\n");
            if (!trabalho.isEmpty()) avisos_ << "[" + quem[1].Texto() + "] saiu, pela lista da Matriz. " + trabalho;
        }
    }

    /// Beside its own clients a branch lists those who passed to another company, whom it bills, and whose record was
    /// written lately. Theirs may be the later ones. Whoever was deleted here comes back with his titles.
    void TrazFichasDosOutros(TSql& saem) {
        if (regra_.ListaDaMatriz() || regra_.DeCaptura() || !captura_.TemColuna("cliente", "atualizado")) return;
        std::vector<qint64> vindos, daqui;
        for (const TLinha& par : LeSql({"select la.recno,aqui.recno from (select recno,? trazido,id_pessoa,atualizado "
                                        "from ? where (?) is not true) "
                                        "la left join cliente aqui force index (id_pessoa) using (id_pessoa) where "
                                        "if(aqui.recno is null,trazido,la.atualizado>coalesce(aqui.atualizado,0))",
                                        TrazidosDeOutras(captura_), Identificador(novos_.Origem), regra_.Entram})) {
            vindos.push_back(par[0].Inteiro());
            if (!par[1].Nulo()) daqui.push_back(par[1].Inteiro());
        }
        if (vindos.empty()) return;
        regra_.Entram.Ou({"recno in (?)", vindos});
        novos_.Condicao = regra_.Entram;
        saem.Ou({"recno in (?)", daqui});
    }

    /// What is filed under the former name of a supplier follows him, if no other company has one of either name.
    void SegueFornecedores(const TSql& saem) {
        const TMudancasDeNome mudancas = captura_.MudancasDeLa(), deLa = MudancasDe("cliente", mudancas);
        // The new names of clients and staff are among these, too.
        QStringList deixados;
        for (const TMudancaDeNome& mudanca : MudancasDe(FichaDoFornecedor, mudancas)) deixados << mudanca.Antigo;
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
            RenomeiaFornecedor({.Recno = aqui[0].Inteiro(), .Nome = antigo, .Empresa = aqui[2]}, novo,
                               ChamadoDesde(novo, deLa));
        }
    }

    /// In a package these have their present names by now, which a capture may bring back.
    TSql DeUmaIdentidade(const TSql& candidatos) const {
        if (regra_.DeCaptura()) return {};
        const TSql id = Identificador(cadastro_.Id);
        TSql entram = TSql("true").E(regra_.Entram);
        // The head office may have had a branch's own supplier under another company until now.
        if (cadastro_.Tabela == "fornec")
            entram.E(
                {"not exists (select 1 from fornec f force index (cliente) where f.fantasia=la.fantasia and "
                 "f.empresa=la.empresa and "
                 "f.id_pessoa<>la.id_pessoa)"});
        const TSql deLa{"select recno,id_pessoa,? vindo from ? la where ?", IdVindo(), Identificador(novos_.Origem),
                        entram};
        const TSql daqui{"select ? id,id_pessoa from ? force index (id_pessoa) where ?", id,
                         Identificador(cadastro_.Tabela), TSql{"?>0", id}.E(candidatos)};
        return {"select recno,vindo,id from (?) la straight_join (?) aqui using (id_pessoa)", deLa, daqui};
    }

    /// Those whom each end knew by another identity have the head office's from now on, or that of a captured list:
    /// what else is captured names them by it. The list of an installation that knows none leaves them theirs.
    void ComUmaSoIdentidade() const {
        // By its own estimate the server may read the whole table for each row, which takes hours with 100,000 clients.
        const TSql peloNome = Identificador(cadastro_.Tabela == "cliente" ? "clientefantasia" : "cliente");
        const auto toma = [&](const TSql& um, const TSql& outro) {
            GravaSql(
                {"update (?) p join ? la using (recno) straight_join ? aqui force index (?) on "
                 "aqui.fantasia=la.fantasia and aqui.?=p.id set ?.id_pessoa=?.id_pessoa where p.id>0 and "
                 "?.id_pessoa<>0 and not la.id_pessoa<=>aqui.id_pessoa",
                 TPares::GemeosAchados, Identificador(novos_.Origem), Identificador(cadastro_.Tabela), peloNome,
                 Identificador(cadastro_.Id), um, outro, outro});
        };
        if (regra_.ListaDaMatriz() || regra_.DeCaptura()) toma("aqui", "la");
        toma("la", "aqui");
    }

    /// The list may have come without titles, of whose packages alone the other end notes when it made them.
    TDataHora UltimaFichaDeLa() const {
        if (!captura_.TemColuna("cliente", "atualizado")) return {};
        return LeSql({"select max(atualizado) from ? where atualizado<=now()", Identificador(novos_.Origem)})
            .Valor()
            .DataHora();
    }

    /// How, and how much, a branch pays somebody. Whoever told it the new one may not have told the head office.
    void AvisaDeComoSePaga() {
        if (!regra_.ListaDaMatriz()) return;
        // Suppliers have no index by their number, and both ends call each of them by one name by now.
        const TSql peloNome =
            regra_.Tabela == "fornec" ? TSql("force index (cliente) on aqui.fantasia=la.fantasia and") : TSql("on");
        const TSql pares{"from (?) p join ? la using (recno) straight_join ? aqui ? aqui.?=p.id where p.id>0",
                         TPares::Gemeos,
                         Identificador(novos_.Origem),
                         Identificador(regra_.Tabela),
                         peloNome,
                         Identificador(cadastro_.Id)};
        for (const auto& [coluna, titulo] : {std::pair("pix", "A chave Pix"),
                                             {"dadosbancarios", "A conta para depósito"},
                                             {"percentual", "A comissão"}}) {
            if (!captura_.TemColuna(regra_.Tabela, coluna) || !ColunaExiste(TcDb->Rede, regra_.Tabela, coluna))
                continue;
            const TSql la = Identificador(QString("la.") + coluna), aqui = Identificador(QString("aqui.") + coluna);
            // A wrong key may have been cleared.
            for (const TLinha& quem :
                 LeSql({"select aqui.?,?,? ? and (?<>'' or ?) and coalesce(?,'')<>coalesce(?,'') order by 1",
                        Identificador(cadastro_.Nome), aqui, la, pares, aqui, MudouDesdeALista(regra_.Tabela, coluna),
                        aqui, la})) {
                avisos_ << QString(titulo) + " de [" + quem[0].Texto() + "] aqui " +
                               (quem[1].Vazio() ? "estava em branco" : "era " + quem[1].Texto()) +
                               ", e na lista da Matriz " +
                               (quem[2].Vazio() ? "está em branco" : "é " + quem[2].Texto()) +
                               ". Ficou a da Matriz: confira qual vale antes de pagar, e corrija-a lá se for o caso.";
            }
        }
        avisos_ += AvisoDasFichasDaLista(captura_, regra_.Tabela, cadastro_.Nome, pares);
    }

    /// A client stays as he is here when his record was written later than the one that arrives: the other end may not
    /// have heard of it, or have gone back to a backup. A capture is there to replace what is here.
    void MantemOsCorrigidosDepois(TSql& saem) {
        if (regra_.DeCaptura() || !captura_.TemColuna("cliente", "atualizado")) return;
        avisos_ += AvisoDasFichasCorrigidas(captura_, novos_.Origem, escopo_.Empresa);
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

    /// Each end may have registered somebody else under one name. Only one of them stays, and gets the slips of both.
    void AvisaDosTrocados(const TSql& saem) {
        if (!TemFiscal(captura_, regra_.Tabela)) return;
        const auto fichas = [](const TSql& tabela, const TSql& condicao) {
            return TSql{"select fantasia,empresa,? fiscal from ? where ?", NumeroFiscal, tabela,
                        TSql("fantasia<>''").E(condicao)};
        };
        for (const TLinha& par :
             LeSql({"select distinct la.fantasia,aqui.fiscal,la.fiscal from (?) la join (?) aqui on "
                    "aqui.fantasia=la.fantasia and aqui.empresa<=>la.empresa where "
                    "la.fiscal<>aqui.fiscal limit 10",
                    fichas(Identificador(novos_.Origem), regra_.Entram), fichas("cliente", saem)})) {
            avisos_ << "[" + par[0].Texto() + "] tinha aqui o CPF ou CNPJ " + par[1].Texto() + ", e veio com " +
                           par[2].Texto() +
                           ". Ficou a ficha gravada por último: se são duas pessoas, cadastre a outra com "
                           "outro nome e passe "
                           "para ela os títulos que são dela.";
        }
    }

    /// Those of here who are not in the list that arrives, though another company's client, or supplier, of their name
    /// is. One who was given to that company counts as being in it.
    std::vector<qint64> HomonimosDeOutraEmpresa(const TSql& saem) const {
        if (!TemFiscal(captura_, regra_.Tabela)) return {};
        QStringList passaram{""};
        const bool deClientes = regra_.Tabela == "cliente";
        if (deClientes && captura_.Mudancas) {
            for (const TMudancasDeNome& mudancas : {MudancasDaqui(), *captura_.Mudancas}) {
                for (const TMudancaDeNome& mudanca : mudancas)
                    if (mudanca.Campo == FichaDoCliente && !mudanca.Novo.isEmpty()) passaram << mudanca.Antigo;
            }
        }
        const auto fichas = [](const TSql& tabela, const TSql& condicao) {
            return TSql{"select recno,fantasia,empresa,id_pessoa,? fiscal from ? where ?", NumeroFiscal, tabela,
                        TSql("fantasia<>'' and empresa<>''").E(condicao)};
        };
        const TSql origem = Identificador(novos_.Origem);
        const TSql soAqui = TSql(saem).E(SemParEm(captura_, regra_.Tabela, origem));
        return LeSql({"select aqui.recno from (?) aqui join (?) la using (fantasia) group by aqui.recno having "
                      "min(la.empresa<>aqui.empresa and ((la.fiscal<>aqui.fiscal) is true or "
                      "aqui.id_pessoa>0 and la.id_pessoa>0 or ? and aqui.fantasia not in (?)))",
                      fichas(Identificador(regra_.Tabela), soAqui), fichas(origem, regra_.Entram),
                      int{!deClientes || captura_.Mudancas}, passaram})
            .Inteiros();
    }

    /// Those whom the list that arrives lacks, maybe because the other end had not heard of them when it was made:
    /// those who have titles, activities or visits here, those whom nobody deleted there, as far as it says, and at a
    /// branch all of its own clients and suppliers. The list also lacks whoever became that company's client here.
    TSql AindaDesconhecidos() const {
        TSql ficam{"fantasia<>'' and (fantasia not in (select fantasia from ? where ?) or coalesce(recno in (?),0))",
                   Identificador(novos_.Origem), TSql("fantasia<>''").E(regra_.Entram), homonimos_};
        TSql desconhecidos =
            "fantasia in (select cliente from recpag where cliente>'' union all select cliente from hstconta where "
            "cliente>'')";
        if (regra_.ListaDaMatriz()) desconhecidos.Ou(escopo_.DaEmpresa());
        if (regra_.Tabela == "cliente") {
            for (const QString tabela : {"agenda", "atendcli", "concluid"}) {
                if (ColunaExiste(TcDb->Rede, tabela, "id_cliente"))
                    desconhecidos.Ou(
                        {"id_cliente in (select id_cliente from ? where id_cliente>0)", Identificador(tabela)});
            }
        }
        if (excluidosLa_) {
            desconhecidos.Ou({"not exists (select 1 from excluidosla e where e.quem=? and e.momento>=coalesce(?,0))",
                              Identificador(regra_.Tabela == "cliente" ? "cliente.id_pessoa" : "fornec.fantasia"),
                              Identificador(regra_.Tabela == "cliente" ? "cliente.atualizado" : "fornec.inclusao")});
        }
        return ficam.E(desconhecidos);
    }

    /// The suppliers, by their names, or the clients, by their identities, whom the other end deleted, if it says so.
    /// Each end may have registered a client under one name, and then one of them have deleted its own record.
    void JuntaExcluidosLa() {
        if (!captura_.Mudancas) return;
        const bool deClientes = regra_.Tabela == "cliente";
        excluidosLa_.emplace("excluidosla", TSql{"(quem ?, momento datetime, key (quem)) engine=MyISAM",
                                                 deClientes ? TSql("bigint") : TSql("varchar(60)")});
        std::vector<TSql> excluidos;
        const QString& campo = deClientes ? EmpresaDaPessoa : FichaDoFornecedor;
        for (const TMudancaDeNome& mudanca : *captura_.Mudancas) {
            if (mudanca.Campo == campo && mudanca.Novo.isEmpty())
                excluidos.push_back({"(?,?)", mudanca.Antigo, mudanca.Momento});
        }
        for (const std::span<TSql> lote : EmLotes<TSql>(excluidos, 2000))
            GravaSql({"insert into excluidosla values ?", lote});
    }

    /// The other branches hear of those from here alone. The moment stays that of the deletion: one of them may have
    /// corrected somebody since.
    void LembraExcluidosPelaFilial(const TSql& saem) const {
        if (regra_.ListaDaMatriz() || !excluidosLa_) return;
        const TSql origem = Identificador(novos_.Origem);
        const std::vector<qint64> excluidos =
            LeSql({"select recno from cliente where ?",
                   TSql(saem)
                       .E({"fantasia<>'' and fantasia not in (select fantasia from ? where fantasia<>'')", origem})
                       .E(SemParEm(captura_, regra_.Tabela, origem))})
                .Inteiros();
        if (excluidos.empty()) return;
        for (const auto& [campo, quem] : {std::pair(FichaDoCliente, TSql("fantasia")), {EmpresaDaPessoa, "id_pessoa"}})
            GravaSql(
                {"insert into renome (campo,antigo,novo,momento) select ?,?,'',max(e.momento) from cliente join "
                 "excluidosla e on e.quem=id_pessoa where recno in (?) group by recno",
                 campo, quem, excluidos});
    }

    /// They would wait for a later owner of the id.
    static void ApagaDireitosSemDono() {
        for (const char* tabela : {"vensenblob", "vendedoratividade", "vendedorrotina"})
            GravaSql(
                {"delete from ? where id_vendedor>0 and id_vendedor not in (select id_vendedor from vendedor where "
                 "id_vendedor>0)",
                 Identificador(QString(tabela))});
    }

    /// The registry refuses two clients of one name, but each installation has a registry of its own.
    void AvisaDosHomonimos() {
        TSql diferem;
        for (const QString coluna : {"nome", "cpf", "cgc"}) {
            if (ColunaExiste(TcDb->Rede, "cliente", coluna))
                diferem.Ou({"coalesce(a.?,'')<>coalesce(b.?,'')", Identificador(coluna), Identificador(coluna)});
        }
        for (const auto& [nome, empresa] : Homonimos("cliente", diferem))
            avisos_ << "[" + nome + "] é o nome de um cliente de [" + escopo_.Empresa + "] e de outro de [" + empresa +
                           "]. Ficaram os dois: dê outro nome a um deles.";
    }

    /// Each end gives its next code to whom it registers. All of a branch's new clients come to the head office.
    void AvisaDosCodigosRepetidos() {
        if (regra_.ListaDaMatriz() || !captura_.TemColuna("cliente", "codigo")) return;
        const TSql novos =
            TSql{"codigo<>'' and recno not in (select recno from (?) g)", TPares::Gemeos}.E(regra_.Entram);
        for (const TLinha& par : LeSql({"select la.fantasia,codigo,aqui.fantasia from (select * from ? where ?) la "
                                        "join cliente aqui using (codigo) where aqui.fantasia<>la.fantasia limit 10",
                                        Identificador(novos_.Origem), novos}))
            avisos_ << "[" + par[0].Texto() + "] veio com o código " + par[1].Texto() + ", que aqui é de [" +
                           par[2].Texto() + "]. Dê outro código a um deles.";
    }

    /// The head office pays a branch's bills too, and sees its own supplier's key there if it has not registered the
    /// branch's one. Else it tells them apart, but would not hear of another name. Mostly both registered one company.
    void AvisaDosFornecedoresHomonimos() {
        const TSql fichas{
            "(select recno,fantasia,empresa,coalesce(pix,'') pix,? fiscal,coalesce(id_pessoa in (select id_pessoa from "
            "?),0) la from fornec)",
            FiscalDoFornecedor, Identificador(novos_.Origem)};
        const TSql outro = "not a.la and coalesce(a.fiscal<>b.fiscal,a.pix<>'' and b.pix<>'' and a.pix<>b.pix)";
        for (const auto& [nome, empresa] : Homonimos(fichas, outro))
            avisos_ << "[" + nome + "] é o nome de um fornecedor de [" + escopo_.Empresa + "] e de outro de [" +
                           empresa + "]. Dê outro nome ao de [" + escopo_.Empresa +
                           "], ou a matriz pode pagar a um o que é do outro.";
        if (regra_.ListaDaMatriz() && captura_.Mudancas) DaIdentidadeAosDaFilial(fichas, outro);
    }

    /// Those whom the clerk is asked to give another name. By an identity from before there were any, the head office
    /// would take him for whoever has his former name there.
    void DaIdentidadeAosDaFilial(const TSql& fichas, const TSql& outro) const {
        const std::vector<qint64> proprios =
            LeSql({"select a.recno from ? a join ? b on b.fantasia=a.fantasia and b.empresa<>a.empresa and (?) where "
                   "a.empresa=? and a.fantasia<>''",
                   fichas, fichas, outro, escopo_.Empresa})
                .Inteiros();
        GravaSql({"update fornec set id_pessoa=-id_pessoa where id_pessoa<0 and recno in (?)", proprios});
    }

    /// The name that somebody of this company shares with somebody else, and that one's company.
    std::vector<std::pair<QString, QString>> Homonimos(const TSql& fichas, const TSql& diferem) const {
        std::vector<std::pair<QString, QString>> homonimos;
        for (const TLinha& par : LeSql({"select a.fantasia,min(b.empresa) from ? a join ? b on "
                                        "b.fantasia=a.fantasia and b.empresa<>a.empresa and (?) where a.empresa=? and "
                                        "a.fantasia<>'' group by a.fantasia limit 10",
                                        fichas, fichas, diferem, escopo_.Empresa}))
            homonimos.emplace_back(par[0].Texto(), par[1].Texto());
        return homonimos;
    }

    const TBancoDeCaptura& captura_;
    TRegra regra_;
    const TEscopo& escopo_;
    TTraslado novos_;
    const TCadastroNumerado& cadastro_;
    /// The highest id here, before anybody arrives.
    qint64 ultimo_ = 0;
    std::optional<TTabelaTemporaria> excluidosLa_;
    std::vector<qint64> homonimos_;
    QStringList avisos_;
};

}  // namespace

bool EhCadastroNumerado(const QString& tabela) {
    return std::ranges::find(CadastrosNumerados, tabela, &TCadastroNumerado::Tabela) != std::end(CadastrosNumerados);
}

QStringList FundeCadastro(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                          const TTraslado& novos, const TSql& saem) {
    return TFusaoDeCadastro(captura, regra, escopo, novos).Funde(saem);
}

}  // namespace torvic
