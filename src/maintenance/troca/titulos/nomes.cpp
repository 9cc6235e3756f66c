#include "maintenance/troca/titulos/nomes.h"

#include <QSet>

#include "common/clientes/referencias.h"
#include "common/tabelas/homonimos.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/tipo.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/declaracao.h"
#include "maintenance/troca/formas.h"
#include "maintenance/troca/funcionarios.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/titulos/contas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The sender's new names of parties, without those of whoever was called there like one of the branch's own clients.
/// Both ends know these by an identity: he is somebody else.
TMudancasDeNome SemOsDaFilial(const TMudancasDeNome& deLa, const TEscopo& escopo) {
    QSet<QString> daFilial;
    for (const QString& nome : LeSql({"select fantasia from cliente where ?", escopo.DaEmpresa()}).Textos())
        daFilial << ChaveDoNome(nome);
    TMudancasDeNome mudancas = MudancasDe("cliente", deLa);
    std::erase_if(mudancas, [&](const TMudancaDeNome& m) { return daFilial.contains(ChaveDoNome(m.Antigo)); });
    return mudancas;
}

/// The former names of parties that both ends remember alike, and whose owners did not get them back there. The
/// sender's titles have the new ones: whoever is called so there by now is somebody else, such as a prospect.
QStringList DeixadosNosDois(const TMudancasDeNome& deLa) {
    QHash<QString, QString> daqui;
    for (const TMudancaDeNome& mudanca : MudancasDe("cliente", MudancasDaqui()))
        daqui[ChaveDoNome(mudanca.Antigo)] = ChaveDoNome(mudanca.Novo);
    QStringList deixados;
    const TMudancasDeNome la = MudancasDe("cliente", deLa);
    for (const TMudancaDeNome& mudanca : la) {
        if (daqui.value(ChaveDoNome(mudanca.Antigo)) == ChaveDoNome(mudanca.Novo) &&
            !MesmoNome(NomeAtual(mudanca.Antigo, mudanca.Momento, la), mudanca.Antigo))
            deixados << mudanca.Antigo;
    }
    return deixados;
}

/// Without the list of clients nobody gets another name here, so a title may mean another one of its client's name.
void ExigeClientesConhecidos(const TTitulosQueChegam& chegam) {
    const QStringList nomes =
        LeSql({"select distinct t.cliente from (select * from ? where ?) t join cliente on ? where t.tipo in (?) and "
               "t.id_pessoa>0 and cliente.id_pessoa<>t.id_pessoa and not exists (select 1 from recpag r where "
               "r.id_titulo=t.id_titulo and r.cliente=t.cliente) limit 10",
               chegam.Origem, chegam.Escopo.DaEmpresa(), SeuCliente("t"), CodigosDaFamilia(TFamiliaTitulo::Receber)})
            .Textos();
    if (nomes.isEmpty()) return;
    throw Erro("a outra instalação tem títulos de um cliente com o nome de outro daqui ([" + nomes.join("], [") +
               "]), e o arquivo não diz se é o mesmo. Peça a ela que envie de novo, com Cliente e Movimento "
               "Financeiro marcados");
}

/// Somebody whom the sender's own list has is no former client of here.
void TrazNomesDasPartes(const TTitulosQueChegam& chegam, const TMudancasDeNome& deLa) {
    const bool comLista = chegam.Captura.TemColuna("cliente", "fantasia"),
               comPessoas = !chegam.AsQueTem({"id_pessoa"}).isEmpty(),
               comMudancas = chegam.Captura.Mudancas.has_value();
    const TSql partes = NomesDasPartes(), listados = Identificador(chegam.Captura.Tabela("cliente"));
    const QStringList deixados = DeixadosNosDois(deLa);
    if (comMudancas) {
        // Whom neither a list nor an identity tells is known by what either end called him before.
        TSql quais = comPessoas ? TSql("coalesce(id_pessoa,0)<=0") : TSql("true");
        // Sellers have their names of here by now.
        if (!MudancasDe(DaPessoa + "cliente", deLa).empty() || !MudancasDe(RegistradaLa, deLa).empty())
            quais.E({"tipo not in (?)", CodigosDaFamilia(TFamiliaTitulo::Comissao)});
        if (comPessoas) {
            // Staff, referrers and resellers, who have no identity here, may be clients too. Of a client are only those
            // payables that came from a receivable. A supplier of that name keeps his bills.
            const QStringList recebimentos = CodigosDaFamilia(TFamiliaTitulo::Receber);
            const TSql pagos{
                "tipo not in (?) and coalesce(id_origem,0) not in (select id_titulo from ? where tipo in (?))",
                recebimentos, Identificador(chegam.Tabela), recebimentos};
            const TSql semFornecedor = "cliente not in (select fantasia from fornec where fantasia<>'')";
            TrazNomes({chegam.Tabela, "cliente", "cliente", TSql(quais).E(pagos).E(semFornecedor)},
                      NomesDasPartes({"cliente", "fornec"}), deLa);
        }
        if (comLista) quais.E({"cliente not in (select fantasia from ? where fantasia<>'')", listados});
        if (!deixados.isEmpty()) quais.E({"cliente not in (?)", deixados});
        TrazNomes({chegam.Tabela, "cliente", "cliente", quais}, partes, SemOsDaFilial(deLa, chegam.Escopo));
    }
    if (comLista || !comPessoas) {
        // Whoever is known by an identity has his name by now. One whose identity nobody has here is somebody else than
        // who was once called so here, unless that one is of this company too. A client may have had a supplier's name.
        TSql quais{"t.tipo not in (?)", CodigosDaFamilia(TFamiliaTitulo::Comissao)};
        if (comPessoas) {
            const TSql daEmpresa = chegam.Escopo.DaEmpresa();
            quais.E(
                {"(coalesce(t.id_pessoa,0)<=0 or if(t.tipo in (?),n.antigo in (select antigo from renome where "
                 "campo=?) "
                 "and n.novo in (select fantasia from fornec where ?),n.novo in (select fantasia from cliente where "
                 "?)))",
                 CodigosDaFamilia(TFamiliaTitulo::Pagar), FichaDoFornecedor, daEmpresa, daEmpresa});
        }
        if (!deixados.isEmpty()) quais.E({"n.antigo not in (?)", deixados});
        const TSql todos = comLista ? TSql{"? union all select fantasia nome from ?", partes, listados} : partes;
        AtualizaNomes(chegam.Tabela, "cliente", todos, quais);
    } else if (comMudancas) {
        ExigeClientesConhecidos(chegam);
    }
}

/// What nobody has here got its present name there only after titles had come with the former one.
void SegueNomesCorrigidosLa(const TTitulosQueChegam& chegam, const QString& coluna, const char* cadastro,
                            const char* nome, const TMudancasDeNome& deLa) {
    if (!TemNaRede(cadastro)) return;
    const TMudancasDeNome la = MudancasDe(coluna, deLa), aqui = MudancasDe(coluna, MudancasDaqui());
    for (const TMudancaDeNome& mudanca : la) {
        const QString novo = NomeAtual(mudanca.Novo, mudanca.Momento, la);
        if (std::max(mudanca.Momento, ChamadoDesde(novo, aqui)) <= chegam.SabemosAte ||
            ChamadoDesde(mudanca.Antigo, la) > mudanca.Momento || Existe(cadastro, nome, mudanca.Antigo) ||
            !Existe(cadastro, nome, novo))
            continue;
        for (const char* tabela : {"recpag", "hstconta"})
            GravaSql({"update ? set ?=? where ?=? and ?", Identificador(QString(tabela)), Identificador(coluna), novo,
                      Identificador(coluna), mudanca.Antigo, chegam.Escopo.DaEmpresa()});
    }
}

/// A centre that the other end has noted since may be the new one of that name.
TSql SemNotaNova(const TTitulosQueChegam& chegam, const QString& coluna) {
    const QString nota = "," + coluna + "=";
    return {
        "(locate(?,concat(',',coalesce(o.anotacoes,'')))=0 or "
        "left(substring_index(concat(',',o.anotacoes),?,-1),19)<=?)",
        nota, nota, ParaQt(chegam.SabemosAte.Iso())};
}

}  // namespace

QStringList TrazNomesDosTitulos(const TTitulosQueChegam& chegam, TMudancasDeNome& ditas) {
    const TMudancasDeNome deLa = chegam.Captura.MudancasDeLa();
    // A deletion has the title's company there.
    TrazNomes({chegam.Tabela, "documento", "empresa", "situacao like 'X%'"}, "select descricao nome from empresa",
              deLa);
    for (const auto& [coluna, cadastro, nome] : {std::tuple("clienteconta", "conta", "clienteconta"),
                                                 {"custoprincipal", "ccustop", "descricao"},
                                                 {"custosecundario", "ccustos", "descricao"}})
        SegueNomesCorrigidosLa(chegam, coluna, cadastro, nome, deLa);
    QStringList avisos;
    if (chegam.Captura.Mudancas && !chegam.AsQueTem({"anotacoes"}).isEmpty()) {
        for (const auto& [coluna, cadastro] :
             {std::pair("custoprincipal", "ccustop"), {"custosecundario", "ccustos"}}) {
            // One that nobody registered here may have been mistyped there, and corrected since.
            if (!chegam.AsQueTem({coluna}).isEmpty() && TemNaRede(cadastro))
                MantemNomesDosTitulos(chegam.Tabela, coluna, deLa,
                                      SemNotaNova(chegam, coluna)
                                          .E({"t.? in (select descricao from ?)", Identificador(QString(coluna)),
                                              Identificador(QString(cadastro))}));
        }
    }
    // By the operator those who see only their own titles know them.
    for (const QString& coluna : chegam.AsQueTem({"custoprincipal", "custosecundario", "operador"}))
        TrazNomesDaColuna(chegam.Tabela, coluna, deLa);
    if (TemNaRede("vendedor")) {
        const TSql comissoes{"tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Comissao)};
        avisos += NomeiaQuemFaltaNaLista(chegam.Tabela, "cliente", comissoes, deLa);
        TrazNomes({chegam.Tabela, "cliente", "cliente", comissoes}, NomesDosFuncionarios, deLa);
    }
    if (!chegam.AsQueTem({"clienteconta"}).isEmpty()) avisos += TrazNomesDasContas(chegam, ditas);
    TrazNomesDasPartes(chegam, deLa);
    // Last, since it remembers what it tells: until here somebody may first have to say what is meant.
    if (!chegam.AsQueTem({"formapagamento"}).isEmpty())
        avisos += TrazFormas(chegam.Tabela, "formapagamento", deLa, chegam.SabemAte);
    return avisos;
}

}  // namespace torvic
