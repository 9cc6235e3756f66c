/*
 * Turns the lines of a fixed-width text file into typed records for one database table. The
 * constructor checks the layout against the table's real columns and builds campos_; Registros()
 * then walks the lines, and Registro() cuts each into fields, converts them and throws on what
 * cannot be stored. Such an error costs only its own line, which is noted with its reason while
 * the rest goes on. A record holds its values in the order of campos_ and its line number, so it
 * is meaningful only together with the object that made it.
 */
#include "maintenance/importacao/arquivo_txt.h"

#include <QRegularExpression>

#include <cmath>

#include "core/conversao/datas.h"
#include "core/conversao/documentos.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "db/acesso/comandos.h"
#include "platform/hoje.h"
#include "platform/quantia.h"
#include "platform/sql/gravavel.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

/// Files of other systems may write "1500.50", which is not 150050, and spreadsheets "R$ 1.500,50" and, for zero, "-".
std::optional<double> LeNumero(QString texto) {
    static const QRegularExpression enfeite(R"(R\$|[\s\x{a0}%])");
    // Settles the decimal mark before the points are dropped below; without it "1500.50" would
    // lose its point and grow a hundredfold.
    texto = ComVirgula(texto.remove(enfeite));
    if (texto.isEmpty() || texto == "-") return 0;
    // A point after the first comma, as in "1,500.50", leaves the notation in doubt, and the text
    // is refused rather than guessed. In "1.500,50" the points only group thousands and can go.
    if (texto.lastIndexOf('.') > texto.indexOf(',') && texto.contains(',')) return {};
    return RealDoTexto(texto.remove('.'));
}

/// Like "15/03/1980", "15.3.80", "1980-03-15", "15031980" or "19800315". Blanks, zeros and day 0 of old systems are
/// none. Nobody was born in 2080: "80" is of the last century.
std::optional<TData> LeData(const QString& texto) {
    static const QRegularExpression vazia("^([ 0/.-]*|30/12/1899)$"), corrida(R"(^(\d\d)(\d\d)(\d{4})$)"),
        separador("[.-]"), anoCurto(R"(^\d\d?\D\d\d?\D\d\d$)");
    const QString dia = ParteData(Apara(texto));
    // An empty date is a result like others and stands for "none given"; nullopt is kept for text
    // that cannot be understood, which Lido() turns into an error.
    if (vazia.match(dia).hasMatch()) return TData();
    TData data = TData::DeIso(dia.toStdString());
    if (const auto partes = corrida.match(dia); partes.hasMatch()) {
        // The last four digits tell the order. "15031980" ends in 1980 and is read day first;
        // "19800315" ends in 0315, below 1800, so its first four digits are the year.
        const int ano = partes.captured(3).toInt();
        data = ano >= 1800 ? TData(ano, partes.captured(2).toInt(), partes.captured(1).toInt())
                           : TData(dia.left(4).toInt(), dia.mid(4, 2).toInt(), dia.right(2).toInt());
    }
    if (data.Vazia()) data = TData::DeBrasileiro(QString(dia).replace(separador, "/").toStdString());
    // Applies to two-digit years only, and leaves ten years of room for dates to come: 2080
    // becomes 1980, but a date five years ahead stays.
    if (anoCurto.match(dia).hasMatch() && data.Ano() > DiaDeHoje().Ano() + 10)
        data = TData(data.Ano() - 100, data.Mes(), data.Dia());
    return data.Vazia() ? std::nullopt : std::optional(data);
}

QString SemBrancosNoFim(QString texto) {
    while (texto.endsWith(' ')) texto.chop(1);
    return texto;
}

/// The server would store its largest number instead, without a word.
TValor SeCabe(const TValor& numero, const TColunaDoResultado& coluna, const QString& campo) {
    // For a decimal column the limit is set by the digits before the comma: size 10 with 2
    // decimals gives 10 to the 8th, so 99999999 fits and 100000000 does not. A negative number of
    // decimals counts as 0.
    const double limite = coluna.Tipo == TTipoValor::Inteiro
                              ? std::numeric_limits<int>::max()
                              : std::pow(10, coluna.Tamanho - std::max(coluna.Decimais, 0));
    if (std::abs(numero.Real()) < limite) return numero;
    throw Erro("o valor " + numero.Texto() + " não cabe no campo (" + campo + ')');
}

/// A limit of credit or a birthday that is passed over would count as imported.
template <class T>
T Lido(const std::optional<T>& valor, const QString& texto, const QString& campo) {
    if (valor) return *valor;
    throw Erro("não se entende [" + texto.trimmed() + "] no campo (" + campo + ')');
}

/// Receipts call a CPF in the column of the CNPJ by that name, and its record could not be corrected there.
void SeparaDocumento(TValor& cgc, TValor& cpf) {
    constexpr qsizetype ComPontos = 14;
    const QString numero = cgc.Texto().trimmed();
    // "111.222.333-44" has 11 digits in 14 characters and moves to cpf. Whatever does not fit that
    // pattern stays in cgc, and cpf becomes null.
    const bool deCpf = SemPontuacao(numero).size() == 11 && numero.size() <= ComPontos;
    cgc = deCpf ? QString() : numero;
    cpf = deCpf ? TValor(numero) : TValor();
}

}  // namespace

QString TAvisosDeLinhas::Texto() const {
    // Twelve notices give ten lines of text and "e há mais 2 assim". Lines are kept from 0 and
    // shown from 1.
    constexpr qsizetype Citadas = 10;
    QStringList textos;
    for (const auto& [linha, texto] : avisos_.asKeyValueRange())
        textos << "na linha " + QString::number(linha + 1) + ' ' + texto;
    QString texto = (textos.size() > 1 ? "\n" : "") + textos.mid(0, Citadas).join(",\n");
    if (textos.size() > Citadas) texto += QString(",\ne há mais %1 assim").arg(textos.size() - Citadas);
    return texto;
}

/// Without the blanks that pad it.
QString TArquivoTxt::TCampo::Texto(const QString& linha) const {
    // Layout positions count from 1, those of the string from 0. A line that ends early yields a
    // shorter or empty text, not an error.
    QString texto = linha.mid(Campo.Inicio - 1, Campo.Comprimento);
    // Blanks in a filled code stand for zeros: in a column of 6, "1234" padded with four blanks
    // becomes "123400". A code too long even without its final blanks is returned whole, so that
    // Valor() refuses it instead of cutting it.
    const bool deCodigo = Codigo && !texto.trimmed().isEmpty();
    if (Chave && !deCodigo) return Apara(texto.remove('\''));
    const QString semBrancos = SemBrancosNoFim(texto);
    // Blanks may be cut, but a code without its last digits is another product's.
    return deCodigo && semBrancos.size() <= Coluna.Tamanho ? texto.replace(' ', '0').left(Coluna.Tamanho) : semBrancos;
}

TValor TArquivoTxt::TCampo::Valor(const QString& linha) const {
    const QString texto = Texto(linha);
    switch (Coluna.Tipo) {
        case TTipoValor::Real: return SeCabe(Lido(LeNumero(texto), texto, Campo.Coluna), Coluna, Campo.Coluna);
        case TTipoValor::Inteiro:
            // A blank integer is stored as null, whereas a blank real number is read by LeNumero()
            // as 0.
            return texto.trimmed().isEmpty()
                       ? TValor()
                       : SeCabe(Lido(LeContagem(texto), texto, Campo.Coluna), Coluna, Campo.Coluna);
        case TTipoValor::Data: return Lido(LeData(texto), texto, Campo.Coluna);
        case TTipoValor::Texto:
            if (texto.size() <= Coluna.Tamanho) return Documento ? ComZeros(texto) : texto;
            throw Erro(QString("o campo (%1) aceita só %2 caracteres").arg(Campo.Coluna).arg(Coluna.Tamanho));
        default: return TValor(texto).Como(Coluna.Tipo);
    }
}

bool TArquivoTxt::TCampo::EmBranco(const QString& linha) const {
    const bool numero = Coluna.Tipo == TTipoValor::Real || Coluna.Tipo == TTipoValor::Inteiro;
    // A number is blank only when nothing is written, so "0" counts as filled. Other fields need a
    // letter or digit, and for participants a zero does not count: "000.000.000-00" is blank.
    return std::ranges::none_of(
        Texto(linha), [&](QChar c) { return numero ? !c.isSpace() : c.isLetterOrNumber() && !(DePessoa && c == '0'); });
}

TArquivoTxt::TArquivoTxt(const TImportacao& importacao, const TLeiauteTxt& leiaute, QStringList linhas)
    : importacao_(importacao), linhas_(std::move(linhas)) {
    for (const QString& prefixo : leiaute.Descartar.split(','))
        if (!prefixo.trimmed().isEmpty()) descartes_ << prefixo.trimmed();
    // Fetches no rows; only the names, types and sizes of the columns are wanted.
    const TResultado tabela = LeSql({"select * from ? limit 0", Identificador(importacao.Tabela)});
    const QString aDefinicao = "A definição dos campos para importação " + importacao.DeQue;
    for (const TCampoTxt& campo : leiaute.Campos) {
        const int coluna = tabela.IndiceDe(campo.Coluna);
        // By these other tables know the row.
        const bool identidade = campo.Coluna == "recno" || campo.Coluna == importacao.ColunaId;
        if (coluna < 0 || identidade || campo.Inicio < 1 || campo.Comprimento < 1) {
            throw Erro(aDefinicao + " tem um campo que não pode ser importado: (" + campo.Coluna + ") !!!");
        }
        // A column that the layout names twice keeps its last position.
        campos_[campo.Coluna] = {campo,
                                 tabela.Colunas()[coluna],
                                 importacao.Codigos.contains(campo.Coluna),
                                 campo.Coluna == importacao.Chave || campo.Coluna == OutroNome(),
                                 campo.Coluna == "cpf" || campo.Coluna == "cgc",
                                 importacao.Participante};
    }
    if (!Tem(importacao.Chave)) throw Erro(aDefinicao + " tem que ter o campo (" + importacao.Chave + ") !!!");
    umSoDocumento_ = importacao.Participante && Tem("cgc") && !Tem("cpf");
    // Gives cpf a place of its own in every record, read from the same characters as cgc;
    // Registro() later decides which of the two keeps the number.
    if (umSoDocumento_) campos_["cpf"] = campos_["cgc"];
}

qint64 TArquivoTxt::Lidas() const {
    // Counts discarded and repeated lines too, so the total may exceed the records plus the
    // refusals.
    return std::ranges::count_if(linhas_, [](const QString& linha) { return !Apara(linha).isEmpty(); });
}

std::vector<TRegistroTxt> TArquivoTxt::Registros(TAvisosDeLinhas& recusas) const {
    std::vector<TRegistroTxt> registros;
    QSet<QString> lidas;
    for (qsizetype i = 0; i < linhas_.size(); ++i) {
        TTrabalhoLongo::Respira();
        const QString linha = SemBrancosNoFim(linhas_[i]);
        if (std::ranges::any_of(descartes_, [&](const QString& prefixo) { return linha.startsWith(prefixo); }))
            continue;
        // A line identical to an earlier one, apart from blanks at its end, is taken once and
        // without a notice.
        if (Apara(linha).isEmpty() || lidas.contains(linha)) continue;
        lidas << linha;
        try {
            // Passes the index, not the shortened copy: a code at the end of the line needs its
            // final blanks, which become zeros.
            registros.push_back(Registro(i));
        } catch (const TErro& erro) {
            recusas.Anota(i, erro.what());
        }
    }
    return registros;
}

/// The field from which a line's key is read. Who has no trade name goes by the legal one.
const TArquivoTxt::TCampo& TArquivoTxt::DaChave(const QString& linha) const {
    const auto chave = campos_.constFind(importacao_.Chave), outra = campos_.constFind(OutroNome());
    // The constructor has made sure that the key column exists, so only the other name needs a
    // test.
    return outra != campos_.cend() && ChaveDoNome(chave->Texto(linha)).isEmpty() ? *outra : *chave;
}

TRegistroTxt TArquivoTxt::Registro(qsizetype numero) const {
    const QString& linha = linhas_[numero];
    const TCampo& daChave = DaChave(linha);
    TRegistroTxt registro{.Linha = numero, .Chave = daChave.Texto(linha)};
    if (ChaveDoNome(registro.Chave).isEmpty()) throw Erro("o campo (" + importacao_.Chave + ") está em branco");
    // The whole line is tested, including stretches that belong to no field.
    if (const QString caractere = CaractereNaoGravavel(linha.toStdString()); !caractere.isEmpty())
        throw Erro("o caractere [" + caractere + "] não pode ser gravado");
    registro.Valores.reserve(campos_.size());
    // Values are pushed in the order of campos_, and the lambda below and Valor() find them again
    // by the distance from its beginning. Skipping a field here would shift all that follow.
    for (const TCampo& campo : campos_)
        registro.Valores.push_back((campo.Campo.Coluna == importacao_.Chave ? daChave : campo).Valor(linha));
    const auto valor = [&](const QString& coluna) -> TValor& {
        return registro.Valores[std::distance(campos_.cbegin(), campos_.constFind(coluna))];
    };
    if (umSoDocumento_) SeparaDocumento(valor("cgc"), valor("cpf"));
    if (Tem("empresa")) registro.Empresa = valor("empresa").Texto().trimmed();
    // Taken from the line, not from the separated values: when one column serves both, the same
    // number stands in both places.
    registro.Documentos = {ComZeros(campos_.value("cgc").Texto(linha)), ComZeros(campos_.value("cpf").Texto(linha))};
    return registro;
}

TValor TArquivoTxt::Valor(const TRegistroTxt& registro, const QString& coluna) const {
    const auto campo = campos_.constFind(coluna);
    // A column outside the layout gives an empty value, so callers may ask for optional ones.
    return campo == campos_.cend() ? TValor() : registro.Valores[std::distance(campos_.cbegin(), campo)];
}

bool TArquivoTxt::EmBranco(const TRegistroTxt& registro, const QString& coluna) const {
    // Looks at the text because the value no longer tells a blank number from a written 0. The
    // column must be in the layout: the search result is used without a test.
    return campos_.constFind(coluna)->EmBranco(linhas_[registro.Linha]);
}

}  // namespace torvic
