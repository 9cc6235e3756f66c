/*
 * Holds the values that a report prints and the rows kept in memory. A value pairs its content
 * with the text shown for it, so it can be calculated with, printed or put in a typed cell; when
 * the content is not of the kind asked for, the text is read instead. Rows are read through a
 * current row, which `Posiciona` sets before `Campo` or `Valor` is called.
 */
#include "platform/report/dados.h"

#include "base/cp1252.h"
#include "platform/texto.h"

namespace torvic {

TDado::TDado(TMoeda numero) : valor_(numero), texto_(ParaQt(numero.Brasileiro())) {}

TDado::TDado(TData data) : valor_(TDataHora{data, {}}), texto_(ParaQt(data.Brasileiro())) {}

TDado::TDado(TDataHora momento) : valor_(momento), texto_(ParaQt(momento.Brasileiro())) {}

QString TDado::Texto() const {
    // Bytes are decoded at each call, and `texto_` is not used for them.
    const auto* bytes = std::get_if<QByteArray>(&valor_);
    return bytes ? ParaQt(DeCp1252(bytes->toStdString())) : texto_;
}

TMoeda TDado::Numero() const {
    if (EhNumero()) return std::get<TMoeda>(valor_);
    return TMoeda::DeBrasileiro(texto_.trimmed().toStdString()).value_or(TMoeda());
}

TDataHora TDado::Momento() const {
    return EhData() ? std::get<TDataHora>(valor_) : TDataHora::DeBrasileiro(texto_.trimmed().toStdString());
}

bool TDado::Verdadeiro() const {
    if (const auto* imagem = std::get_if<QImage>(&valor_)) return !imagem->isNull();
    if (const auto* bytes = std::get_if<QByteArray>(&valor_)) return !bytes->isEmpty();
    return EhNumero() ? Numero() != TMoeda() : !texto_.trimmed().isEmpty();
}

TValorCelula TDado::Celula() const {
    if (EhNumero()) return Numero().Real();
    // A text with ":" shows a time, which a cell with only the date would lose.
    if (EhData() && !texto_.contains(':')) return Momento().Data;
    return {};
}

TDado TDado::Formatado(const QString& mascara) const {
    // Number masks are tried first. A text that is no number is formatted as zero.
    if (mascara.contains('0') || mascara.contains('#')) return {Numero(), FormataNumero(mascara, Numero())};
    // Masks may write the year with "a": "DD/MM/AA" becomes "dd/mm/yy".
    const QString padrao = mascara.toLower().replace('a', 'y');
    if (const TDataHora momento = Momento(); !momento.Vazia()) return {momento, FormataData(padrao, momento)};
    // Reached only when there is no date. The colons in the mask tell how many parts to keep:
    // "hh:mm" has one, so hours and minutes remain.
    const auto hora = padrao.startsWith('h') ? THora::DeTexto(texto_.toStdString()) : std::nullopt;
    // Cut from the text, since a duration may be negative or pass 24 hours.
    return hora ? TDado(torvic::Texto(*hora).section(':', 0, padrao.count(':'))) : *this;
}

TDado TDados::Campo(const QString& nome) {
    const int coluna = Coluna(nome);
    if (coluna < 0) throw Erro("Campo \"" + nome + "\" não encontrado nos dados do relatório");
    return Valor(coluna);
}

TDadosMemoria::TDadosMemoria(QStringList colunas, std::vector<TLinha> linhas)
    : colunas_(std::move(colunas)), linhas_(std::move(linhas)) {}

int TDadosMemoria::Coluna(const QString& nome) {
    // Of two columns with the same name, the first is found.
    for (int i = 0; i < colunas_.size(); ++i)
        if (Iguais(colunas_[i], nome)) return i;
    return -1;
}

TDado TDadosMemoria::Valor(int coluna) {
    // A row may be shorter than the list of columns, and its missing values are empty. `coluna`
    // must not be negative; `Campo` turns the -1 of an unknown name into an error before it gets
    // here.
    return atual_ < Linhas() && coluna < std::ssize(linhas_[atual_]) ? linhas_[atual_][coluna] : TDado();
}

std::shared_ptr<TDadosMemoria> DadosEmMemoria(QStringList colunas, std::vector<TDadosMemoria::TLinha> linhas) {
    return std::make_shared<TDadosMemoria>(std::move(colunas), std::move(linhas));
}

std::shared_ptr<TDadosMemoria> LinhaUnica(const std::vector<std::pair<QString, TDado>>& valores) {
    QStringList colunas;
    TDadosMemoria::TLinha linha;
    for (const auto& [nome, valor] : valores) {
        colunas.append(nome);
        linha.push_back(valor);
    }
    return DadosEmMemoria(colunas, {linha});
}

}  // namespace torvic
