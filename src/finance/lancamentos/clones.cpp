#include "finance/lancamentos/clones.h"

#include "common/titulos/conta_do_titulo.h"
#include "core/conversao/numeros.h"
#include "db/acesso/pesquisa.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/distribuicao/custodia.h"

namespace torvic {
namespace {

const QString MarcaDeClone = "-C";

/// The digits of the text plus one, without leading zeros. A card or cheque number may be longer than any integer.
QString NumeroSeguinte(QString numero) {
    static const QRegularExpression sobras("^[^1-9]+|[^0-9]");
    numero.remove(sobras);
    qsizetype casa = numero.size() - 1;
    for (; casa >= 0 && numero[casa] == '9'; --casa) numero[casa] = '0';
    if (casa < 0) return "1" + numero;
    numero[casa] = QChar(numero[casa].unicode() + 1);
    return numero;
}

TData Adianta(TData data, int periodos, const TSerieDeClones& serie) {
    if (data.Vazia()) return data;
    return serie.Dias ? data + periodos * *serie.Dias : data.MaisMeses(periodos);
}

QString HistoricoDoClone(const TTitulo& titulo, int ordem, const TSerieDeClones& serie) {
    QStringList partes{titulo.Historico};
    if (serie.Numera) partes << ZerosEsquerda(ordem, 3) + "/" + ZerosEsquerda(serie.Quantidade, 3);
    partes << serie.Historico;
    partes.removeAll("");
    return partes.join("\r\n");
}

/// Its kind speaks of other rows, which a clone lacks. With that kind the clone would be missing from the income
/// statement, or from the collection desk.
bool EmGrupo(const TTitulo& titulo) {
    return !titulo.DocumentoAuxiliar.isEmpty() ||
           (titulo.EhDistribuidor() && titulo.ValorEfetivo() != titulo.ValorPrevisto) || titulo.Representa() ||
           titulo.Vinculo.Como == TParentesco::Taxa;
}

/// Money that a client gets back stays his in a clone, though he is no supplier.
TVinculo VinculoDoClone(const TTitulo& titulo) {
    const bool vemDeOutro = titulo.Vinculo.Como != TParentesco::Nenhum || titulo.NoGrupo("DT");
    const bool aPagar = FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Pagar || titulo.Tipo == TTipoTitulo::NaoPagar;
    return vemDeOutro && aPagar ? TVinculo{TParentesco::Copia, titulo.Identidade} : TVinculo();
}

bool ContaNumeraBoletos(const QString& conta) {
    return Existe("conta", {"clienteconta=? and nossonumero>0", conta});
}

}  // namespace

bool EhClone(const TTitulo& titulo) {
    return titulo.Documento.contains(MarcaDeClone);
}

std::vector<TTitulo> ClonesDe(const TTitulo& titulo, const TSerieDeClones& serie) {
    constexpr int TamanhoDoDocumento = 20;
    TTitulo clone = titulo;
    clone.Tipo = TipoAberto(titulo.Tipo);
    clone.DataPagamento = {};
    clone.ValorReal = {};
    clone.Conciliado = false;
    clone.DocumentoAuxiliar.clear();
    clone.Operador.clear();
    if (EmGrupo(titulo)) clone.TipoLancamento = Lancamento::Normal;
    clone.NovoVinculo = VinculoDoClone(titulo);

    std::vector<TTitulo> clones;
    for (int i = 1; i <= serie.Quantidade; ++i) {
        clone.Documento = (titulo.Documento.trimmed() + MarcaDeClone + ZerosEsquerda(i, 2)).left(TamanhoDoDocumento);
        clone.DataVencimento = Adianta(titulo.DataVencimento, i, serie);
        if (serie.IncrementaEmissao) clone.DataDocumento = Adianta(titulo.DataDocumento, i, serie);
        if (serie.Juros)
            clone.ValorPrevisto = clone.ValorPrevisto.Percentual(100 + *serie.Juros, 2, TArredondamento::Corte);
        if (titulo.ValorComTaxa > 0 && titulo.ValorPrevisto > 0)
            clone.ValorComTaxa = titulo.ValorComTaxa.Proporcao(clone.ValorPrevisto, titulo.ValorPrevisto, 2);
        if (serie.IncrementaDocumento) clone.NumeroDocumento = NumeroSeguinte(clone.NumeroDocumento);
        clone.Historico = HistoricoDoClone(titulo, i, serie);
        clones.push_back(clone);
    }
    return clones;
}

TData UltimoCloneRepetido(const std::vector<TTitulo>& clones) {
    if (clones.empty()) return {};
    std::vector<TSql> chaves;
    for (const TTitulo& clone : clones) chaves.push_back({"(?,?)", clone.Documento, clone.DataVencimento});
    return LeSql({"select max(datavencimento) from recpag where cliente=? and empresa=? and "
                  "(documento,datavencimento) in (?)",
                  clones.front().Cliente, clones.front().Empresa, chaves})
        .Valor()
        .Data();
}

void ClonaTitulo(const TTitulo& visto, TSerieDeClones serie) {
    TTransacaoDeTitulos transacao;
    // The client pays the next one as he paid this, not as the bank did.
    TTitulo titulo = ComoAntesDaCustodia(TravaComoVistos({&visto, 1}).front());
    const bool boletos =
        FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Receber && ContaNumeraBoletos(titulo.ClienteConta);
    const bool temBoleto = boletos && serie.IncrementaDocumento && SemNumeroDeBoleto({titulo.Identidade}).empty();
    // With a number they would pass for titles whose slips are out, which a closed account still prints.
    if (temBoleto && EmContaFechada(titulo.ClienteConta, titulo.Empresa)) serie.IncrementaDocumento = false;
    if (boletos && !serie.IncrementaDocumento) titulo.NumeroDocumento.clear();
    std::vector<TTitulo> clones = ClonesDe(titulo, serie);
    if (temBoleto && serie.IncrementaDocumento)
        ReservaNumeros(transacao, titulo, TextosDe(clones, &TTitulo::NumeroDocumento));
    InsereTitulos(clones);
    transacao.Confirma();
}

}  // namespace torvic
