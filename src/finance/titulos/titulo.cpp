/*
 * Reads, locks, inserts and changes the rows of `recpag` as `TTitulo` values. Titles as a window
 * showed them go through one of the `Trava` functions, which compare them with the stored rows,
 * and what those return is fit for `AlteraTitulo`. Updates of a single title expect the type code
 * that was read, so one that comes too late changes nothing. Reading and inserting share the
 * column tables below. `Translacao` works on the whole table instead, and the last functions only
 * put a title into words.
 */
#include "finance/titulos/titulo.h"

#include "common/sessao/alcance.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/conta_do_titulo.h"
#include "common/titulos/fatos.h"
#include "common/titulos/transacao.h"
#include "core/estado/variaveis.h"
#include "db/acesso/lotes.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/identidades.h"
#include "finance/titulos/paradeiro.h"
#include "platform/dataset/dataset.h"
#include "platform/sql/blob.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Pairs a column with the member that holds it, so that reading and inserting go through one list
// and cannot disagree.
template <typename T>
struct TColunaDoTitulo {
    QString Nome;
    T TTitulo::*Membro;
};

// A new entry is at once read by `Le` and written by every insert, so the column must exist in
// each row that `Le` is given. Columns that need a conversion or a default are handled by hand in
// `Le` and `ValoresDaInsercao`.
const TColunaDoTitulo<QString> Textos[] = {
    {"empresa", &TTitulo::Empresa},
    {"cliente", &TTitulo::Cliente},
    {"documento", &TTitulo::Documento},
    {"custoprincipal", &TTitulo::CustoPrincipal},
    {"custosecundario", &TTitulo::CustoSecundario},
    {"formapagamento", &TTitulo::FormaPagamento},
    {"clienteconta", &TTitulo::ClienteConta},
    {"numerodocumento", &TTitulo::NumeroDocumento},
    {"tipolancamento", &TTitulo::TipoLancamento},
    {"documentoauxiliar", &TTitulo::DocumentoAuxiliar},
    {"nf", &TTitulo::Nf},
    {"operador", &TTitulo::Operador},
};

const TColunaDoTitulo<TData> Datas[] = {
    {"datadocumento", &TTitulo::DataDocumento},
    {"datavencimento", &TTitulo::DataVencimento},
    {"datapagamento", &TTitulo::DataPagamento},
};

// Serves both a line of a result and a record of a dataset, which are read by column name alike.
template <typename TOrigem>
TTitulo Le(const TOrigem& linha) {
    TTitulo titulo{
        .Recno = linha["recno"].Inteiro(),
        .Id = linha["id_recpag"].Inteiro(),
        .Identidade = linha["id_titulo"].Inteiro(),
        .CodigoLido = linha["tipo"].Texto(),
        .ValorPrevisto = linha["valorprevisto"].Moeda(),
        .ValorReal = linha["valorreal"].Moeda(),
        .Conciliado = Iguais(linha["conciliado"].Texto(), "SIM"),
        .Vinculo = {ParentescoDe(linha["vinculo"].Texto()), linha["id_origem"].Inteiro()},
        .Historico = linha["historico"].Texto(),
        .DiferencaTratada = linha["numeroprotocolo"].Texto() == "D",
        .Atualizado = linha["datahoraatualizado"].DataHora(),
        .ValorComTaxa = linha["valorcomtaxa"].Moeda(),
    };
    // The code stays in `CodigoLido` as well, because the conditions of later updates must match
    // what is stored and not the type that it stands for.
    titulo.Tipo = TipoDoCodigo(titulo.CodigoLido);
    for (const auto& [nome, membro] : Textos) titulo.*membro = linha[nome].Texto();
    for (const auto& [nome, membro] : Datas) titulo.*membro = linha[nome].Data();
    return titulo;
}

std::vector<TTitulo> Le(const TSql& consulta) {
    const TResultado linhas = LeSql(consulta);
    std::vector<TTitulo> titulos;
    titulos.reserve(linhas.Total());
    for (const TLinha& linha : linhas) titulos.push_back(Le(linha));
    return titulos;
}

// The order must be that of `ValoresDaInsercao`: the texts, the dates, the thirteen values listed
// there, and last `situacao` and the time, which are SQL expressions.
TSql ColunasDaInsercao() {
    QStringList nomes;
    for (const auto& coluna : Textos) nomes << coluna.Nome;
    for (const auto& coluna : Datas) nomes << coluna.Nome;
    return Identificadores(nomes) +
           ",id_recpag,tipo,valorprevisto,valorreal,conciliado,historico,valororiginal,datacompetencia,"
           "maquina,id_titulo,id_origem,vinculo,valorcomtaxa,situacao,datahoraatualizado";
}

// Zero amounts, an empty workstation and a missing origin are stored as null. `valororiginal`
// falls back to the expected value, and `datacompetencia` takes the due date.
TSql ValoresDaInsercao(const TTitulo& titulo) {
    std::vector<TValor> valores;
    valores.reserve(std::size(Textos) + std::size(Datas) + 13);
    for (const auto& coluna : Textos) valores.emplace_back(titulo.*coluna.Membro);
    for (const auto& coluna : Datas) valores.emplace_back(titulo.*coluna.Membro);
    valores.insert(valores.end(),
                   {titulo.Id, CodigoDoTipo(titulo.Tipo), titulo.ValorPrevisto,
                    titulo.ValorReal == 0 ? TValor() : titulo.ValorReal, titulo.Conciliado ? "SIM" : "NÃO",
                    ParaBlob(titulo.Historico), titulo.ValorOriginal == 0 ? titulo.ValorPrevisto : titulo.ValorOriginal,
                    titulo.DataVencimento, titulo.Maquina.isEmpty() ? TValor() : titulo.Maquina, titulo.Identidade,
                    titulo.Vinculo.Origem == 0 ? TValor() : titulo.Vinculo.Origem, LetraDe(titulo.Vinculo.Como),
                    titulo.ValorComTaxa == 0 ? TValor() : titulo.ValorComTaxa});
    return {"(?,?,now())", valores, titulo.DataPagamento.Vazia() ? TSql("null") : PagoAgora};
}

TSql Insercao(std::span<TTitulo> lote) {
    std::vector<TSql> linhas;
    linhas.reserve(lote.size());
    for (const TTitulo& titulo : lote) linhas.push_back(ValoresDaInsercao(titulo));
    return {"insert into recpag (?) values ?", ColunasDaInsercao(), linhas};
}

/// Of a title that has left its list. Repeated, the command would be for the one that has the cursor by then.
QString OndeFoiParar(const TTitulo& visto) {
    const TParadeiro paradeiro = ParadeiroDe(visto.Identidade);
    // An empty answer makes `TTituloMudou` advise the user to reload the list, which is right for
    // a title that is still open there.
    const bool aindaNaLista = paradeiro.Situacao == TParadeiro::TSituacao::Aberto && !paradeiro.Arquivado;
    return aindaNaLista ? QString() : "mudou em outra estação: " + paradeiro.Texto();
}

/// Or it would be taken for the payment that the user was entering. Empty without one.
QString PagamentoAlheio(const TTitulo& visto, const TTitulo& atual) {
    // A split also settles its origin. Left empty for that case, the answer lets `TravaTitulos`
    // turn to `OndeFoiParar`, which names the split.
    if (visto.Pago() || !atual.Pago() || atual.EhOrigemDeDivisao()) return {};
    return "já foi pago em outra estação: " + DescricaoDoPagamento(atual);
}

/// Another company may have one of that name. 0 for none.
qint64 ContaDe(const TTitulo& titulo) {
    return LeSql({"select recno from conta where clienteconta=? order by ? limit 1", titulo.ClienteConta,
                  ContasParaAEmpresa({"?", titulo.Empresa})})
        .Valor()
        .Inteiro();
}

}  // namespace

TTitulo TTitulo::De(const TLinha& linha) {
    return Le(linha);
}

TTitulo TTitulo::De(const TRegistro& registro) {
    return Le(registro);
}

bool TTitulo::EhDistribuidor() const {
    return Iguais(TipoLancamento, Lancamento::Distribuidor);
}

bool TTitulo::EhDistribuido() const {
    return Iguais(TipoLancamento, Lancamento::Distribuido);
}

// Compares `CodigoLido` and not `Tipo`: a letter that has since become a digit counts as a change,
// since an update that expects the old code would no longer find the row.
bool TTitulo::MesmaSituacao(const TTitulo& outro) const {
    const auto situacao = [](const TTitulo& t) {
        return std::tie(t.CodigoLido, t.ValorPrevisto, t.ValorReal, t.DataPagamento, t.Conciliado, t.DiferencaTratada,
                        t.TipoLancamento, t.DocumentoAuxiliar);
    };
    return situacao(*this) == situacao(outro);
}

std::vector<qint64> IdentidadesDe(std::span<const TTitulo> titulos) {
    std::vector<qint64> identidades;
    for (const TTitulo& titulo : titulos) identidades.push_back(titulo.Identidade);
    return identidades;
}

std::vector<qint64> RecnosDe(std::span<const TTitulo> titulos) {
    std::vector<qint64> recnos;
    for (const TTitulo& titulo : titulos) recnos.push_back(titulo.Recno);
    return recnos;
}

std::vector<TTitulo> LeTitulos(const std::vector<qint64>& recnos) {
    return Le(TSql{"select * from recpag where recno in (?) order by recno", recnos});
}

std::vector<TTitulo> LeTitulos(const TSelecao& selecao) {
    return Le(selecao.Sql());
}

TTituloMudou::TTituloMudou(const TTitulo& visto, const QString& oQueHouve)
    : TErro(
          Erro("O lançamento [" + visto.Documento + "], registro " + QString::number(visto.Recno) + ", " +
               (oQueHouve.isEmpty()
                    ? "foi alterado ou excluído em outra estação. Nada foi gravado: recarregue a lista e veja como ele "
                      "está antes de repetir a operação."
                    : oQueHouve + ". Nada foi gravado."))) {
    // The notice goes out as the error is built, whether or not anyone catches it later, so build
    // one only to throw it.
    TitulosMudaram();
}

// The same name by `ChaveDoNome` is enough. Otherwise the change must be a known renaming and the
// former name must be free in all three registries: from "ACME" to "ACME SA" passes only while no
// client, supplier or salesperson is called "ACME".
bool DaMesmaParte(const TTitulo& visto, const TTitulo& atual) {
    if (ChaveDoNome(visto.Cliente) == ChaveDoNome(atual.Cliente)) return true;
    // Somebody else may have the former name by now, and be the one whom the user means.
    const auto deAlguem = [&](const char* tabela, const char* nome) { return Existe(tabela, nome, visto.Cliente); };
    return PassouASeChamar(visto.Cliente, visto.Atualizado, atual.Cliente) && !deAlguem("cliente", "fantasia") &&
           !deAlguem("fornec", "fantasia") && !deAlguem("vendedor", "nome");
}

bool NaMesmaEmpresa(const TTitulo& visto, const TTitulo& atual) {
    // A name that has left the registry is taken as that of a company renamed since, so the title
    // passes.
    return Iguais(visto.Empresa, atual.Empresa) || !Existe("empresa", "descricao", visto.Empresa);
}

// Equal names need no query. Otherwise both must lead to the same row of `conta`, or the account
// seen must have left the registry, which is taken as a renaming. A title seen without an account
// that now has a registered one fails, as an empty name cannot have been renamed.
bool NaMesmaConta(const TTitulo& visto, const TTitulo& atual) {
    if (visto.Empresa == atual.Empresa && visto.ClienteConta == atual.ClienteConta) return true;
    const qint64 conta = ContaDe(visto);
    return conta == ContaDe(atual) || (conta == 0 && !visto.ClienteConta.isEmpty());
}

std::vector<TTitulo> TravaTitulos(std::span<const TTitulo> vistos) {
    const std::vector<qint64> recnos = RecnosDe(vistos);
    // Sorted by `recno` for two reasons: commands that lock some of the same rows take them in one
    // order and are less likely to block each other for good, and the binary search below needs
    // it.
    const auto atuais = Le(TSql{"select * from recpag where recno in (?) order by recno for update", recnos});

    // Comes before the comparison, whose errors tell what became of a title.
    ExigeVisiveis("recpag", {"recno in (?)", recnos});

    std::vector<TTitulo> travados;
    travados.reserve(vistos.size());
    for (const TTitulo& visto : vistos) {
        // The search stops at the first `recno` that is not smaller, so it must be compared again:
        // with 4 and 9 stored, looking for 7 ends on 9. A title given twice is found twice, which
        // keeps the result in step with `vistos`.
        const auto atual = std::ranges::lower_bound(atuais, visto.Recno, {}, &TTitulo::Recno);
        if (atual == atuais.end() || atual->Recno != visto.Recno) throw TTituloMudou(visto, OndeFoiParar(visto));
        if (!atual->MesmaSituacao(visto) || !DaMesmaParte(visto, *atual)) {
            const QString pagamento = PagamentoAlheio(visto, *atual);
            // A payment entered elsewhere is the most useful thing to report. Failing that, a
            // changed code suggests that the title left its list, and its whereabouts are looked
            // up. Any other change gets the general advice.
            const bool saiu = pagamento.isEmpty() && atual->CodigoLido != visto.CodigoLido;
            throw TTituloMudou(visto, saiu ? OndeFoiParar(visto) : pagamento);
        }
        travados.push_back(*atual);
    }
    return travados;
}

TTitulo TravaTitulo(const TTitulo& visto) {
    // There is a first element, as `TravaTitulos` returns one row for each title given or throws.
    return TravaTitulos({&visto, 1}).front();
}

std::vector<TTitulo> TravaComoMostrados(std::span<const TTitulo> vistos) {
    // Locked first, so that what is compared can no longer change before the caller writes.
    std::vector<TTitulo> travados = TravaTitulos(vistos);
    for (std::size_t i = 0; i < vistos.size(); ++i) {
        const TTitulo &visto = vistos[i], &atual = travados[i];
        // The account comes last because it may take queries, which the plain comparisons can
        // spare.
        if (atual.Documento != visto.Documento || atual.DataVencimento != visto.DataVencimento ||
            !NaMesmaConta(visto, atual))
            throw TTituloMudou(visto);
    }
    return travados;
}

TTitulo TravaComoMostrado(const TTitulo& visto) {
    return TravaComoMostrados({&visto, 1}).front();
}

std::vector<TTitulo> TravaComoVistos(std::span<const TTitulo> vistos) {
    // Compared to the letter, unlike in `DaMesmaParte`: a party that was merely renamed passes
    // `TravaTitulos` but is refused here, since the old name would be copied into the new titles.
    const auto aproveitado = [](const TTitulo& t) {
        return std::tie(t.Empresa, t.Cliente, t.Documento, t.NumeroDocumento, t.DataVencimento, t.ClienteConta,
                        t.FormaPagamento, t.CustoPrincipal, t.CustoSecundario);
    };
    std::vector<TTitulo> travados = TravaTitulos(vistos);
    for (std::size_t i = 0; i < vistos.size(); ++i)
        if (aproveitado(travados[i]) != aproveitado(vistos[i])) throw TTituloMudou(vistos[i]);
    return travados;
}

void InsereTitulos(std::span<TTitulo> titulos) {
    // An empty span has no `front` or `back` for the query below, and needs no transaction.
    if (titulos.empty()) return;
    TTransacaoDeTitulos transacao;
    // The ids are handed out in sequence from here, which the reading back of `recno` depends on.
    // The titles are changed in memory before anything is written, so after a failure they may
    // bear ids that no row has.
    qint64 id = ProximoIdTitulo(transacao);
    for (TTitulo& titulo : titulos) {
        titulo.Id = id++;
        // Must be read before the new identity replaces the old one. The title of the new link
        // comes first; without one, a copy inherits from the title that it was made from.
        const qint64 anterior = titulo.NovoVinculo.Origem != 0 ? titulo.NovoVinculo.Origem : titulo.Identidade;
        titulo.Identidade = NovaIdentidade();
        HerdaDeFora(transacao, titulo.Identidade, titulo.Documento, anterior);
        // Replaces the link that a copy brought along from its source.
        titulo.Vinculo = titulo.NovoVinculo;
        titulo.CodigoLido = CodigoDoTipo(titulo.Tipo);
        if (titulo.Operador.isEmpty()) titulo.Operador = Variaveis.UsuarioAtivo;
    }
    constexpr std::size_t PorComando = 500;
    GravaEmLotes(titulos, PorComando, Insercao);
    // Sorted by id, the rows come in the order of `titulos`, so row i belongs to title i.
    const TResultado inseridos = LeSql({"select recno from recpag where id_recpag between ? and ? order by id_recpag",
                                        titulos.front().Id, titulos.back().Id});
    for (int i = 0; i < std::ssize(titulos); ++i) titulos[i].Recno = inseridos.Valor(i, 0).Inteiro();
    transacao.Confirma();
}

// Taken by value because the insert fills in its fields; the caller's own title keeps its old
// identity and `recno`.
qint64 InsereTitulo(TTitulo titulo) {
    InsereTitulos({&titulo, 1});
    return titulo.Recno;
}

TSql CarimboDoTitulo() {
    return {"operador=?,?", Variaveis.UsuarioAtivo, MomentoDaAlteracao};
}

// `atribuicoes` must not be empty, or the SET list would start with a comma. No row is changed
// when the type code is another by now, and that ends in the error.
void AlteraTitulo(const TTitulo& travado, const TSql& atribuicoes) {
    if (GravaSql({"update recpag set ?,? where recno=? and tipo=?", atribuicoes, CarimboDoTitulo(), travado.Recno,
                  travado.CodigoLido}) != 1) {
        throw TTituloMudou(travado);
    }
}

// The check and the write are one statement. When two workstations settle the same title, the
// second finds it paid, changes no row and gets false; it is for the caller to report that.
bool BaixaTitulo(const TTitulo& titulo, TData pagamento, TMoeda valor, const TSql& extras) {
    const TSql baixa{"tipo=?,datapagamento=?,valorreal=?", CodigoDoTipo(TipoQuitado(titulo.Tipo)), pagamento, valor};
    return GravaSql({"update recpag set ? where recno=? and tipo=? and ?",
                     TSql::Junta({baixa, extras, CarimboDoTitulo()}, ","), titulo.Recno, titulo.CodigoLido,
                     SemPagamento}) == 1;
}

// Takes the steps in order within one transaction, each giving a new code to the rows whose old
// code and payment call for it. A "1" with both a date and a value becomes "3", and a "C" without
// a date becomes "1".
void Translacao() {
    VinculaTitulos();
    // Ranges of the index (tipo, datapagamento, valorreal) answer each condition, however many titles are paid.
    const TSql semData = "(datapagamento is null or datapagamento=0)";
    // In SQL `and` binds before `or`: a payment date, or a paid value without a date.
    const TSql pago = "(datapagamento>0 or valorreal>0 and " + semData + ")";
    const TSql semValor = "(valorreal is null or valorreal=0)";
    const struct {
        const char* Novo;
        QStringList Atuais;
        TSql Condicao;
        // For a condition on the value alone, which the index can only answer once the day is
        // known too.
        bool PorDia = false;
    } passos[] = {
        {"3", {"1", "A"}, pago}, {"1", {"3", "C"}, semData}, {"1", {"3", "C"}, semValor, true}, {"1", {"K"}, "true"},
        {"4", {"2", "B"}, pago}, {"2", {"4", "D"}, semData}, {"2", {"4", "D"}, semValor, true}, {"3", {"Z"}, "true"},
        {"6", {"5", "X"}, pago}, {"5", {"6", "Y"}, semData}, {"5", {"6", "Y"}, semValor, true}, {"4", {"8"}, pago},
    };
    TTransacao transacao(TcDb->Rede);
    for (const auto& [novo, atuais, condicao, porDia] : passos) {
        const TSql alvo{"tipo in (?) and ?", atuais, condicao};
        // Lists the days in use for these codes and joins the table to each, so that type, day and
        // value are all given to the index. Rows with a null date drop out of the join, but the
        // step before has already dealt with them.
        const TSql cadaDia{
            "(select distinct tipo t,datapagamento d from recpag where tipo in (?)) dias join recpag on "
            "tipo=t and datapagamento=d",
            atuais};
        const auto recnos = LeSql({"select recno from ? where ?", porDia ? cadaDia : TSql("recpag"), alvo}).Inteiros();
        if (recnos.empty()) continue;
        // Only now, so that a list with nothing to mend opens without waiting for another workstation.
        transacao.TravaAteOFim(TravaDosTitulos);
        // The condition is repeated because the rows were chosen before the lock was held, and
        // another workstation may have changed them in between.
        GravaSql({"update recpag set tipo=?,? where recno in (?) and ?", novo, MomentoDaAlteracao, recnos, alvo});
    }
    transacao.Confirma();
}

QString ResumoDoTitulo(const TTitulo& titulo) {
    QStringList linhas{"Cli/For=" + titulo.Cliente, "Documento=" + titulo.Documento,
                       "Vencimento=" + Texto(titulo.DataVencimento),
                       "Valor Previsto=" + Formatada(titulo.ValorPrevisto)};
    // The payment lines depend on the value: a title with only a payment date is logged without
    // them.
    if (titulo.ValorReal > 0) {
        linhas << "Pagamento=" + Texto(titulo.DataPagamento) << "Valor Real=" + Formatada(titulo.ValorReal);
    }
    return (linhas << "Histórico " + titulo.Historico).join("\r\n");
}

QString DescricaoDoTitulo(const TTitulo& titulo) {
    return titulo.Cliente + "  Documento=" + titulo.Documento + " Vencimento=" + Texto(titulo.DataVencimento) +
           " Valor Previsto=" + Formatada(titulo.ValorPrevisto) + " Histórico " + titulo.Historico;
}

QString QualEscolhido(const TTitulo& titulo) {
    return "o lançamento escolhido é o de [" + titulo.Cliente + "], documento [" + titulo.Documento + "], de " +
           Formatada(titulo.ValorPrevisto) + ", vencimento " + Texto(titulo.DataVencimento);
}

// The name comes from `operador`, which both `BaixaTitulo` and `AlteraTitulo` stamp.
QString DescricaoDoPagamento(const TTitulo& titulo) {
    return Formatada(titulo.ValorReal) + " em " + Texto(titulo.DataPagamento) + ", por " + titulo.Operador;
}

}  // namespace torvic
