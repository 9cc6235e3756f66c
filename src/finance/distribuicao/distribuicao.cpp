#include "finance/distribuicao/distribuicao.h"

#include "common/numeracao/numeracao.h"
#include "common/titulos/familia.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/marcacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// What follows the number in the link of a source. The second one had been paid before the split.
const QString MarcaDeOrigem = "{M}";
const QString MarcaDeOrigemPaga = "{M}$";

/// Neither lost nor given up, and with no link that the new one would overwrite.
bool EhNormal(const TTitulo& titulo) {
    return Iguais(titulo.TipoLancamento, Lancamento::Normal) && !titulo.EmGrupoManual() && !titulo.NoGrupo("RTA") &&
           TipoAberto(titulo.Tipo) != TTipoTitulo::Perdido && FamiliaDoTipo(titulo.Tipo) != TFamiliaTitulo::Nenhuma;
}

void ExigeSoma(std::span<const TTitulo> partes, TMoeda total) {
    TMoeda soma;
    for (const TTitulo& parte : partes) soma += parte.ValorPrevisto;
    if (partes.empty() || !IguaisEmCentavos(soma, total)) {
        throw Erro("O valor distribuído (" + Formatada(soma) + ") não confere com o valor a distribuir (" +
                   Formatada(total) + ").");
    }
}

QString NovoNumero(const char* serie) {
    const QString numero = ProximoNumero({}, serie, "recpag");
    if (numero.isEmpty()) throw TErro("Não foi possível numerar a operação.");
    return numero;
}

QString NumeroDaDistribuicao(const TTitulo& origem) {
    return origem.DocumentoAuxiliar.section('{', 0, 0).trimmed();
}

TSql OrigensDe(const QString& numero) {
    return {"documentoauxiliar like ?", ComecaCom(numero + "{")};
}

/// All titles of a split leave it with one time stamp. A new title that still shares it with a source was not written
/// since, so the payment that it has was typed in the split itself.
void CarimbaJuntos(std::span<const TTitulo> origens, std::span<const TTitulo> partes) {
    std::vector<qint64> recnos;
    for (const auto titulos : {origens, partes}) {
        for (const TTitulo& titulo : titulos) recnos.push_back(titulo.Recno);
    }
    GravaSql({"update recpag set ? where recno in (?)", CarimboDoTitulo(), recnos});
}

bool IntactaDesdeADistribuicao(const TTitulo& parte) {
    return Existe("recpag", {"recno=? and datahoraatualizado in (select datahoraatualizado from recpag where ?)",
                             parte.Recno, OrigensDe(parte.DocumentoAuxiliar)});
}

void QuitaOrigem(const TTitulo& origem, const QString& numero) {
    const bool paga = origem.ValorReal > 0;
    TSql campos{"tipolancamento=?,tipo=?,conciliado='SIM',documentoauxiliar=?", Lancamento::Distribuido,
                CodigoDoTipo(TipoQuitado(origem.Tipo)), numero + (paga ? MarcaDeOrigemPaga : MarcaDeOrigem)};
    if (!paga) campos += {",valorreal=?,datapagamento=curdate()", origem.ValorPrevisto};
    AlteraTitulo(origem, campos);
}

/// It may have lost its type, when what it was split into was given up.
void DevolveOrigem(const TTitulo& origem, TTipoTitulo tipo) {
    const bool paga = origem.DocumentoAuxiliar.contains('$');
    TSql campos{"tipolancamento=?,conciliado='NÃO',documentoauxiliar=null,tipo=?", Lancamento::Normal,
                CodigoDoTipo(paga ? TipoQuitado(tipo) : TipoAberto(tipo))};
    if (!paga) campos += TSql(",datapagamento=null,valorreal=null");
    AlteraTitulo(origem, campos);
}

void Vincula(TTitulo& parte, const QString& numero, const QString& lancamento, const TTitulo& modelo) {
    parte.Documento = parte.DocumentoAuxiliar = numero;
    parte.TipoLancamento = lancamento;
    parte.Nf = modelo.Nf;
}

/// Paid at its expected value, unless it names another.
void DaPorQuitada(TTitulo& parte, TTipoTitulo familia) {
    parte.Tipo = TipoQuitado(familia);
    parte.Conciliado = true;
    parte.ValorReal = parte.ValorEfetivo();
}

}  // namespace

TMoeda ValorADistribuir(std::span<const TTitulo> titulos) {
    TMoeda total;
    for (const TTitulo& titulo : titulos) total += titulo.ValorEfetivo();
    return total.Arredondada();
}

QString ImpedimentoDaDistribuicao(std::span<const TTitulo> titulos) {
    for (const TTitulo& titulo : titulos) {
        if (titulo.NoGrupo("DT")) return "esse documento já foi distribuído !!!";
        if (!EhNormal(titulo)) return "Só é possível Distribuir lançamentos do tipo Normal !!!";
    }
    return DaMesmaFamilia(titulos) ? "" : "Não é possível Distribuir juntos lançamentos a pagar e a receber !!!";
}

QString DistribuiValores(std::span<const TTitulo> origens, const TTitulo& modelo, std::vector<TTitulo> partes) {
    TTransacaoDeTitulos transacao;
    const std::vector<TTitulo> travadas = TravaTitulos(origens);
    ExigeOsMesmosNomes(transacao, modelo);
    ExigeSoma(partes, ValorADistribuir(travadas));
    const QString numero = NovoNumero("DT");
    for (const TTitulo& origem : travadas) QuitaOrigem(origem, numero);
    for (TTitulo& parte : partes) {
        Vincula(parte, numero, Lancamento::Distribuidor, modelo);
        parte.Tipo = parte.ValorReal > 0 ? TipoQuitado(modelo.Tipo) : TipoAberto(modelo.Tipo);
        if (FamiliaDoTipo(modelo.Tipo) == TFamiliaTitulo::Comissao) DaPorQuitada(parte, modelo.Tipo);
    }
    InsereTitulos(partes);
    CarimbaJuntos(travadas, partes);
    transacao.Confirma();
    return numero;
}

bool EhOrigemDeDistribuicao(const TTitulo& titulo) {
    // With no number before the mark, the undo would take every title that has no link.
    return titulo.EhDistribuido() && titulo.DocumentoAuxiliar.trimmed().indexOf(MarcaDeOrigem) > 0;
}

std::vector<TTitulo> PartesDaDistribuicao(const TTitulo& origem) {
    return LeTitulos(TSelecao{
        .Tabela = "recpag", .Condicao = {"documentoauxiliar=?", NumeroDaDistribuicao(origem)}, .Ordem = "recno"});
}

QString ImpedimentoDeDesfazer(const TTitulo& origem) {
    const QString inicio = ", não é possível desfazer a distribuição pois ";
    for (const TTitulo& parte : PartesDaDistribuicao(origem)) {
        if (!parte.Conciliado && (!parte.Pago() || IntactaDesdeADistribuicao(parte))) continue;
        return inicio + "o lançamento [" + parte.Documento + "], registro " + QString::number(parte.Recno) + ", de " +
               Formatada(parte.ValorEfetivo()) +
               (parte.Conciliado ? ", está conciliado !!!" : ", foi pago ou alterado depois dela !!!");
    }
    const QString numero = NumeroDaDistribuicao(origem);
    if (!Existe("hstconta", OrigensDe(numero).Ou({"documentoauxiliar=?", numero}))) return {};
    return inicio + "há lançamentos de [" + numero + "] no histórico !!!";
}

void DesfazDistribuicao(const TTitulo& origem) {
    TTransacaoDeTitulos transacao;
    if (!EhOrigemDeDistribuicao(TravaTitulo(origem))) throw TTituloMudou(origem);
    if (const QString motivo = ImpedimentoDeDesfazer(origem); !motivo.isEmpty()) throw Erro(motivo);
    const QString numero = NumeroDaDistribuicao(origem);
    for (const TTitulo& parte : PartesDaDistribuicao(origem)) GravaLog("Exclusão de Financeiro", ResumoDoTitulo(parte));
    GravaSql({"delete from recpag where documentoauxiliar=?", numero});
    const TSelecao origens{.Tabela = "recpag", .Condicao = OrigensDe(numero)};
    for (const TTitulo& titulo : TravaTitulos(LeTitulos(origens)))
        DevolveOrigem(titulo, titulo.Tipo == TTipoTitulo::Nenhum ? origem.Tipo : titulo.Tipo);
    transacao.Confirma();
}

QString ImpedimentoDoRateio(const TTitulo& titulo) {
    return EhNormal(titulo) ? "" : "Só é possível ratiar lançamentos do tipo Normal !!!";
}

QString RateiaTitulo(const TTitulo& pai, std::vector<TTitulo> partes) {
    TTransacaoDeTitulos transacao;
    const TTitulo travado = TravaTitulo(pai);
    ExigeOsMesmosNomes(transacao, pai);
    ExigeSoma(partes, travado.ValorEfetivo());
    const QString numero = NovoNumero("RT");
    for (TTitulo& parte : partes) {
        Vincula(parte, numero, Lancamento::Distribuido, travado);
        DaPorQuitada(parte, travado.Tipo);
        parte.NovoVinculo = {TParentesco::Rateio, travado.Identidade};
        parte.DataPagamento = parte.DataVencimento;
        parte.NumeroDocumento = "Ref:[" + travado.Documento + "]";
    }
    for (int i = 0; i < std::ssize(partes); ++i) {
        try {
            InsereTitulo(partes[i]);
        } catch (const TErroSql& erro) {
            throw Erro(QString("não foi possível incluir o lançamento [%1] operação será abortada, Verifique !!!\n%2")
                           .arg(i + 1)
                           .arg(erro.Retorno()));
        }
    }
    AlteraTitulo(travado, {"tipolancamento=?,documentoauxiliar=?", Lancamento::Distribuidor, numero});
    transacao.Confirma();
    return numero;
}

bool EhPaiDeRateio(const TTitulo& titulo) {
    return titulo.EhDistribuidor() && titulo.NoGrupo("RT");
}

void DesfazRateio(const TTitulo& pai) {
    TTransacaoDeTitulos transacao;
    const TTitulo travado = TravaTitulo(pai);
    if (!EhPaiDeRateio(travado)) throw TTituloMudou(pai);
    const bool dividido = travado.EmGrupoManual() && RepoeParteOriginal(travado);
    AlteraTitulo(travado,
                 {"tipolancamento=?,documentoauxiliar=''", dividido ? Lancamento::Distribuidor : Lancamento::Normal});
    ApagaPartes(travado.Identidade);
    transacao.Confirma();
}

}  // namespace torvic
