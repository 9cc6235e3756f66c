#include "platform/report/dados.h"

#include "base/cp1252.h"

namespace torvic {
namespace {

QString TextoDeData(TDataHora momento, const QString& mascara) {
    QString texto;
    bool depoisDaHora = false;
    for (qsizetype i = 0; i < mascara.size();) {
        const char letra = mascara[i].toLower().toLatin1();
        const qsizetype inicio = i;
        while (i < mascara.size() && mascara[i] == mascara[inicio]) ++i;
        const int casas = static_cast<int>(i - inicio);
        const auto escreve = [&](int numero) { texto += QString::number(numero).rightJustified(casas, '0'); };
        switch (letra) {
            case 'd': escreve(momento.Data.Dia()); break;
            case 'm': escreve(depoisDaHora ? momento.Hora.Minuto() : momento.Data.Mes()); break;
            case 'a':
            case 'y': escreve(casas > 2 ? momento.Data.Ano() : momento.Data.Ano() % 100); break;
            case 'h': escreve(momento.Hora.Hora()); break;
            case 'n': escreve(momento.Hora.Minuto()); break;
            case 's': escreve(momento.Hora.Segundo()); break;
            default: texto += mascara.mid(inicio, casas);
        }
        depoisDaHora = depoisDaHora || letra == 'h';
    }
    return texto;
}

}  // namespace

TDado::TDado(TMoeda numero) : valor_(numero), texto_(QString::fromStdString(numero.Brasileiro())) {}

TDado::TDado(TData data) : valor_(TDataHora{data, {}}), texto_(QString::fromStdString(data.Brasileiro())) {}

TDado::TDado(TDataHora momento) : valor_(momento), texto_(QString::fromStdString(momento.Brasileiro())) {}

QString TDado::Texto() const {
    const auto* bytes = std::get_if<QByteArray>(&valor_);
    return bytes ? QString::fromStdString(DeCp1252(bytes->toStdString())) : texto_;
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
    if (EhData() && !texto_.contains(':')) return Momento().Data;
    return {};
}

TDado TDado::Formatado(const QString& mascara) const {
    if (mascara.contains('0') || mascara.contains('#')) {
        const qsizetype ponto = mascara.indexOf('.');
        const int casas = ponto < 0 ? 0 : std::min(4, static_cast<int>(mascara.size() - ponto - 1));
        const TMoeda numero = Numero();
        return {numero, QString::fromStdString(numero.Formatada(casas, mascara.contains(',')))};
    }
    if (const TDataHora momento = Momento(); !momento.Vazia()) return {momento, TextoDeData(momento, mascara)};
    const auto hora =
        mascara.startsWith('h', Qt::CaseInsensitive) ? THora::DeTexto(texto_.toStdString()) : std::nullopt;
    return hora && hora->EmSegundos() >= 0 ? TDado(TextoDeData({{}, *hora}, mascara)) : *this;
}

TDadosMemoria::TDadosMemoria(QStringList colunas, std::vector<TLinha> linhas)
    : colunas_(std::move(colunas)), linhas_(std::move(linhas)) {}

int TDadosMemoria::Coluna(const QString& nome) {
    for (int i = 0; i < colunas_.size(); ++i)
        if (colunas_[i].compare(nome, Qt::CaseInsensitive) == 0) return i;
    return -1;
}

TDado TDadosMemoria::Valor(int coluna) {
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
