/*
 * Builds print requests for titles: a listing, one client's invoice and a cross table by party,
 * along with the output options and the data of a financial list. Each request gathers its rows,
 * refuses what cannot be printed and hands back data sets with a template name; the printing
 * happens elsewhere. `PartesListadas` settles who the parties of a selection are, and the cross
 * table, the output options and the list's data all depend on its answer. No state is kept between
 * calls.
 */
#include "finance/impressos/pedidos.h"

#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/familia.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "finance/contas/visao.h"
#include "finance/titulos/nomes.h"
#include "finance/titulos/repetidos.h"
#include "platform/texto.h"
#include "reports/empresa.h"
#include "reports/fichas.h"
#include "reports/relatorio.h"

namespace torvic {
namespace {

std::shared_ptr<TDados> Moeda() {
    return LinhaUnica({{"moeda", Variaveis.MoedaSimbolo}});
}

// One row with the sums `tvalorprevisto`, `tvalorreal` and `tcorrigido`. Rows marked `repetido`
// are skipped: with 100, 100 (repeated) and 50, the sum is 150.
std::shared_ptr<TDados> Totais(TDados& linhas) {
    std::vector<std::pair<QString, TDado>> totais;
    for (const QString campo : {"valorprevisto", "valorreal", "corrigido"}) {
        const int coluna = linhas.Coluna(campo), repetido = linhas.Coluna("repetido");
        TMoeda total;
        // Runs backwards so that the set, which the report reads afterwards, is left on its first
        // row.
        for (int i = linhas.Linhas() - 1; i >= 0; --i) {
            linhas.Posiciona(i);
            if (linhas.Valor(repetido).Numero() == 0) total += linhas.Valor(coluna).Numero();
        }
        totais.emplace_back("t" + campo, total);
    }
    return LinhaUnica(totais);
}

/// The template, and the beginning of its title.
std::pair<QString, QString> ModeloDe(TListagem listagem, TTipoTitulo tipo) {
    switch (listagem) {
        case TListagem::Sintetica: return {"cprcontassintetica.fr3", "Listagem Sintética de "};
        case TListagem::SinteticaSemQuebrar:
            return {"cprcontassinteticaquebra.fr3", "Listagem Sintética sem quebrar texto de "};
        case TListagem::ComHistorico:
            return {tipo == TTipoTitulo::ComissaoPaga ? "cprcontassinteticahistoricopagas.fr3"
                                                      : "cprcontassinteticahistorico.fr3",
                    "Listagem Sintética com Histórico de "};
        case TListagem::BoletosEmitidos: return {"cprcontasboletosemitidos.fr3", "Listagem de Boletos Emitidos de "};
        case TListagem::Analitica: return {"cprcontasanalitica.fr3", "Listagem Analítica de "};
        // The roster leaves the switch here and meets the exception below.
        case TListagem::Romaneio: break;
    }
    throw TErro("Esta listagem não tem modelo.");
}

/// Somebody who has titles in a listing.
struct TParteListada {
    /// "ACME" or, where the listing has others of the name, "ACME, de FILIAL".
    QString Titulo;
    // The bare name as the titles have it. Two entries may share it, and then `Empresas` tells
    // them apart.
    QString Cliente;
    /// Those of the titles that mean this one.
    QStringList Empresas;
};

/// Those of the totals' sheet.
constexpr int Colunas = 13;

/// Stops at the first one too many.
std::vector<TParteListada> PartesListadas(const TSql& titulos, TTipoTitulo tipo) {
    // The distinct pairs of client and company are read first, because `TPartesDosTitulos` needs
    // all of them to tell whether one name stands for several parties. Nulls become empty text, as
    // the sums in `TotalPorParte` also treat them.
    std::vector<TTitulo> nomes;
    for (const TLinha& nome :
         LeSql({"select coalesce(cliente,''),coalesce(empresa,'') from ? group by 1,2 order by 1,2", titulos}))
        nomes.push_back({.Tipo = tipo, .Empresa = nome[1].Texto(), .Cliente = nome[0].Texto()});
    const TPartesDosTitulos deQuem(nomes);
    std::vector<TParteListada> partes;
    for (const TTitulo& nome : nomes) {
        // Leaves with 14 entries at most, enough for a caller to see that 13 was exceeded. The
        // list is then incomplete, in its parties and in their `Empresas`.
        if (std::ssize(partes) > Colunas) break;
        const QString titulo = deQuem.Nome(nome);
        // Pairs with the same title are one party, whose companies pile up in one entry. The same
        // ACME in A and B gives one entry with both; two different ones give two entries.
        const auto parte = std::ranges::find_if(partes, [&](const auto& p) { return Iguais(p.Titulo, titulo); });
        if (parte == partes.end()) {
            partes.push_back({titulo, nome.Cliente, {nome.Empresa}});
        } else {
            parte->Empresas << nome.Empresa;
        }
    }
    for (TParteListada& parte : partes) {
        // The count includes the party itself, so 1 means that nobody else in the list has the
        // name, and the company can be dropped from the title. It compares `Cliente`, which this
        // loop leaves alone, so the order of the entries does not matter.
        if (std::ranges::count_if(partes, [&](const auto& p) { return Iguais(p.Cliente, parte.Cliente); }) == 1)
            parte.Titulo = parte.Cliente;
    }
    return partes;
}

}  // namespace

TPedidoFast MontarCprFast(TListagem listagem, const TTitulosAListar& titulos) {
    const auto linhas = LinhasDaListagem(titulos);
    Exige(linhas->Linhas() > 0, "Não foi encontrado registro para gerar fatura !!!");
    // Throws for the roster, so a caller must not bring that listing here.
    const auto [modelo, titulo] = ModeloDe(listagem, titulos.Tipo);
    const TDadosEmpresa empresa = TimbreDaEmpresa(titulos.Empresa());
    // `Totais` walks the same set that goes out as the first of `Dados`, and leaves it on row 0.
    return {.Modelo = modelo,
            .TituloPrincipal = empresa.Nome,
            .TituloSecundario = titulo + VisaoDoTipo(titulos.Tipo).TituloListagem,
            .TituloTerciario = titulos.TituloTerciario(),
            .Nome = titulo + VisaoDoTipo(titulos.Tipo).TituloListagem,
            .Dados = {linhas, Moeda(), empresa.ParaModelo(), Totais(*linhas)},
            .DadosNomeados = {{"Visao", LinhaUnica({{"parte", RotuloDaParte(titulos.Tipo)},
                                                    {"quitada", int(EhQuitado(titulos.Tipo))},
                                                    {"corrige", int(titulos.Tipo == TTipoTitulo::Receber)}})}},
            .Saida = {.AssociadoPendente = titulos.Cliente()}};
}

TPedidoFast GerarFaturaCompleta(const std::vector<TTitulo>& marcados, QWidget* foco) {
    // Must come before `front()`, which an empty vector does not have.
    Exige(!marcados.empty(), ", selecione primeiro os lançamentos a serem impressos !!!", foco);
    const TTitulo& primeiro = marcados.front();
    const auto linhas =
        DadosEmMemoria({"empresa", "nf", "documento", "datavencimento", "valorprevisto", "valorextenso", "recno"});
    Exige(TPartesDosTitulos(marcados).SaoUmaSo(),
          ", foram selecionados clientes diferentes para emissão da fatura, resolva isso !!!", foco);
    TMoeda total;
    // A title marked more than once would otherwise be charged twice.
    const std::vector<TTitulo> titulos = SemRepetidos(marcados);
    for (const TTitulo& titulo : titulos) {
        // Rounded before it is written and added, so that the total in words is the sum of the
        // values on the lines.
        const TMoeda valor = titulo.ValorDevido().Arredondada();
        // The last value is the line's position, 1, 2, 3, and not a database record: the row count
        // is taken before the row goes in.
        linhas->Adiciona({titulo.Empresa, titulo.Nf, titulo.Documento, titulo.DataVencimento, valor,
                          ValorPorExtenso(valor), linhas->Linhas() + 1});
        total += valor;
    }
    // The party is looked up by the first title, which serves for all since they were found to be
    // of one party. A `cgc` or `cpf` without a letter or a digit from 1 to 9, such as
    // "000.000.000-00", comes out empty.
    const TResultado cliente =
        LeSql({"select fantasia,nome,endereco,numero,referencia,bairro,cidade,uf,cep,estado,inscricaoestadual,"
               "if(cgc regexp '[1-9a-z]',cgc,'') cgc,if(cpf regexp '[1-9a-z]',cpf,'') cpf from cliente where ?",
               FichaChamada("cliente", "fantasia", primeiro.Cliente, primeiro.Empresa).E(Visiveis("cliente"))});
    const TDadosEmpresa empresa = TimbreDaEmpresa(EmpresaDosTitulos(titulos));
    return {
        .Modelo = "faturacliente-17012017.fr3",
        .TituloPrincipal = empresa.Nome,
        .Nome = "Fatura " + primeiro.Cliente,
        .Dados = {linhas, DadosDe(cliente), Moeda(), empresa.ParaModelo()},
        .DadosNomeados = {{"Fatura", LinhaUnica({{"sacado", primeiro.Cliente}, {"extenso", ValorPorExtenso(total)}})}},
        .Saida = {.AssociadoPendente = primeiro.Cliente}};
}

TPedidoFast TotalPorParte(const TSelecao& lista, TTipoTitulo tipo, const QString& descricaoFiltro) {
    // A fragment that fits after "from", used both to find the parties and to sum. The parentheses
    // keep an "or" in the list's condition from escaping the "and not", which leaves repeated rows
    // out of the sums.
    const TSql titulos{"? where (?) and not ?", Identificador(lista.Tabela), lista.Condicao,
                       Repetido(lista.Tabela, lista.Condicao)};
    const std::vector<TParteListada> partes = PartesListadas(titulos, tipo);
    Exige(std::ssize(partes) <= Colunas, ", relatório excede 13 colunas máximo previstas para este relatório!");
    // From here on there is at least one party, which `partes[0].Empresas[0]` needs.
    if (partes.empty()) {
        AvisaSemRegistros();
        Aborta();
    }

    const TSql valor = Identificador(EhQuitado(tipo) ? "valorreal" : "valorprevisto");
    QStringList empresas;
    for (const TParteListada& parte : partes) empresas << parte.Empresas;
    const TDadosEmpresa empresa = TimbreDasEmpresas(empresas);
    std::vector<std::pair<QString, TDado>> nomes{{"empresa", partes[0].Empresas[0]}};
    std::vector<TSql> somas;
    // Names and sums run from `cliente1` to `cliente13` whatever the number of parties. With three
    // parties, `cliente4` onwards have an empty heading.
    for (int i = 0; i < Colunas; ++i) {
        const QString coluna = "cliente" + QString::number(i + 1);
        const TParteListada parte = i < std::ssize(partes) ? partes[i] : TParteListada();
        nomes.emplace_back(coluna, parte.Titulo);
        // The companies separate two clients of the same name. A month without titles of the party
        // gives null, not zero.
        somas.push_back({"sum(if(coalesce(cliente,'')=? and coalesce(empresa,'') in (?),?,null)) ?", parte.Cliente,
                         parte.Empresas, valor, Identificador(coluna)});
    }
    // Titles due on 5 and 20 March make one row, dated the 5th. The table's name in "group by"
    // makes it use the column and not the minimum that bears the same alias.
    const TResultado meses =
        LeSql({"select min(datavencimento) datavencimento,?,sum(?) total from ? "
               "group by extract(year_month from ?.datavencimento) order by 1",
               TSql::Junta(somas, ","), valor, titulos, Identificador(lista.Tabela)});
    const QString titulo = QString("Totalizador financeiro (%1)").arg(VisaoDoTipo(tipo).Entrada);
    return {.Modelo = "totalclifor-16012017.fr3",
            .TituloPrincipal = empresa.Nome,
            .TituloSecundario = descricaoFiltro,
            .TituloTerciario = titulo,
            .Logo = empresa.Logo,
            .Nome = titulo,
            .Dados = {LinhaUnica(nomes), DadosDe(meses)}};
}

TSaidaRelatorio SaidaDaLista(const TSelecao& lista, TTipoTitulo tipo) {
    if (FamiliaDoTipo(tipo) != TFamiliaTitulo::Receber) return {};
    // Repeated rows stay in, unlike in `TotalPorParte`, since nothing is summed here.
    const std::vector<TParteListada> partes =
        PartesListadas({"? where ?", Identificador(lista.Tabela), TSql("true").E(lista.Condicao)}, tipo);
    // An empty list names no client and is not of several either. The early stop of
    // `PartesListadas` does no harm, as the question is just one or more.
    return {.AssociadoPendente = partes.size() == 1 ? partes[0].Cliente : QString(),
            .DeVariosClientes = partes.size() > 1};
}

TDbFrp DadosDoFinanceiro(TSelecao lista, TTipoTitulo tipo, const TTitulo& atual) {
    QString cliente = atual.Cliente, empresa = atual.Empresa;
    // A title that a correction took out of the list is still on the screen.
    const TSql corrigido{"recno=? and tipo in (?) and not coalesce((?),0)", atual.Recno, CodigosDoTipo(tipo),
                         TSql("true").E(lista.Condicao)};
    // True when the title still exists with a type of this view but fails the list's condition.
    // The `coalesce` makes a null condition count as a failure; without it, "not null" would be
    // null and the title would not be found.
    if (Existe(lista.Tabela, corrigido)) {
        const std::vector<TParteListada> partes =
            PartesListadas({"? where ?", Identificador(lista.Tabela), TSql("true").E(lista.Condicao)}, tipo);
        // With several parties left, or none, the names of `atual` stay.
        if (partes.size() == 1) {
            cliente = partes[0].Cliente;
            empresa = partes[0].Empresas[0];
        }
    }
    // Here repeated rows are kept and marked, not filtered out. `lista` is a copy, so the caller's
    // columns do not change.
    lista.Colunas = {"*,? repetido", Repetido(lista.Tabela, lista.Condicao)};
    return TitulosComFichas(DadosDe(LeSql(lista.Sql())), cliente, empresa);
}

}  // namespace torvic
