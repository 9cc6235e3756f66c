/*
 * Turns a template's text into a tree of nodes and back, with the edits made on the nodes in
 * between. Reading nests lines by their indentation and hands each node the comments gathered
 * before it; writing walks the tree depth first and notes, for each line put out, the path of its
 * node. The setters leave a word alone when its value does not change, so that what nobody edited
 * keeps its spelling. Indentation is not kept: it is written anew from the depth.
 */
#include "reports/editor_modelos/rascunho.h"

namespace torvic {
namespace {

QString Escrita(const TPalavraModelo& palavra) {
    QString valor = palavra.Valor;
    // Backslashes are doubled first; done later, this would also double those put before quotes
    // and line breaks. The text a"b comes out as "a\"b". Escaped line breaks keep a quoted word on
    // one line.
    if (palavra.Citada) valor = '"' + valor.replace('\\', "\\\\").replace('"', "\\\"").replace('\n', "\\n") + '"';
    return palavra.Opcao.isEmpty() ? valor : palavra.Opcao + '=' + valor;
}

class TEscritor {
public:
    void Escreve(const TNoModelo& no, const TCaminhoNo& caminho) {
        // Two spaces for each level below the root's children: a path of one step gives none, one
        // of three steps gives four.
        const QString recuo(2 * std::max<qsizetype>(caminho.size() - 1, 0), ' ');
        QStringList palavras{no.Tipo};
        for (const TPalavraModelo& palavra : no.Palavras) palavras << Escrita(palavra);
        // Nothing may come before the template's first line.
        if (caminho.isEmpty()) Linha(palavras.join(' '), caminho);
        for (const QString& comentario : no.Comentarios) Linha(recuo + comentario, caminho);
        if (!caminho.isEmpty()) Linha(recuo + palavras.join(' '), caminho);
        for (int i = 0; i < std::ssize(no.Filhos); ++i) Escreve(no.Filhos[i], caminho + TCaminhoNo{i});
    }

    QString Texto;
    std::vector<TCaminhoNo> Linhas;

private:
    void Linha(const QString& linha, const TCaminhoNo& caminho) {
        Texto += linha + '\n';
        // Comment lines are noted too, with the path of the node they belong to, so entry n stands
        // for line n + 1 of the text.
        Linhas.push_back(caminho);
    }
};

}  // namespace

bool TNoModelo::EhElemento() const {
    static const QStringList Tipos{"texto", "rico", "traco", "caixa", "imagem", "figura", "barras", "qr"};
    return Tipos.contains(Tipo);
}

bool TNoModelo::EhFaixa() const {
    static const QStringList Tipos{"cabecalho", "titulo", "abertura", "linha", "fecho", "sumario", "rodape"};
    return Tipos.contains(Tipo);
}

void TNoModelo::DefineValor(int posicao, const QString& valor, bool citado) {
    while (Palavras.size() <= posicao) Palavras.append({.Valor = "0"});
    Palavras[posicao] = {.Valor = valor, .Citada = citado};
}

void TNoModelo::DefineMedida(int posicao, double milimetros) {
    // An untouched length keeps the digits that it was written with.
    if (posicao >= Palavras.size() || milimetros != Medida(posicao)) DefineValor(posicao, MedidaDoModelo(milimetros));
}

void TNoModelo::DefineCaixa(const QRectF& caixa) {
    int posicao = 0;
    for (const double medida : {caixa.x(), caixa.y(), caixa.width(), caixa.height()}) DefineMedida(posicao++, medida);
}

QString TNoModelo::Opcao(const QString& nome) const {
    const auto palavra = std::ranges::find(Palavras, nome, &TPalavraModelo::Opcao);
    return palavra == Palavras.end() ? QString() : palavra->Valor;
}

void TNoModelo::DefineOpcao(const QString& nome, const QString& valor) {
    if (valor == Opcao(nome)) return;
    // A changed option loses its place and any duplicates, and goes to the end of the line.
    Palavras.removeIf([&](const TPalavraModelo& palavra) { return palavra.Opcao == nome; });
    // Only ASCII letters, digits, "_", "#" and "." go without quotes: #ff0000 stays bare, while a
    // value with a blank or an accent is quoted.
    static const QRegularExpression Simples(R"(\A[#\w.]+\z)");
    if (!valor.isEmpty()) Palavras.append({.Opcao = nome, .Valor = valor, .Citada = !valor.contains(Simples)});
}

void TNoModelo::DefineMarca(const QString& nome, bool presente) {
    if (!presente) Palavras.removeAll(TPalavraModelo{.Valor = nome});
    if (presente && !TemMarca(nome)) Palavras.append({.Valor = nome});
}

const TNoModelo* TNoModelo::Filho(const QString& tipo) const {
    const auto filho = std::ranges::find(Filhos.rbegin(), Filhos.rend(), tipo, &TNoModelo::Tipo);
    return filho == Filhos.rend() ? nullptr : &*filho;
}

TNoModelo& TNoModelo::Em(const TCaminhoNo& caminho) {
    TNoModelo* no = this;
    // A step that has no such child throws `std::out_of_range`. The const overload calls this too,
    // so it must change nothing.
    for (const int filho : caminho) no = &no->Filhos.at(filho);
    return *no;
}

TNoModelo LeRascunho(const QByteArray& conteudo, const QString& nome) {
    const QStringList linhas = LinhasDoModelo(conteudo, nome);
    TNoModelo raiz{"modelo", {{.Valor = "1"}}};
    // The open nodes with their indents. The root's -1 lies below an indent of 0, so it stays as
    // the last parent.
    std::vector<std::pair<int, TNoModelo*>> abertos{{-1, &raiz}};
    QStringList comentarios;
    for (const QString& texto : linhas.mid(1)) {
        TLinhaDePalavras linha = SeparaPalavras(texto);
        if (!linha.Comentario.isEmpty()) comentarios << linha.Comentario;
        if (linha.Palavras.isEmpty()) continue;
        while (abertos.back().first >= linha.Recuo) abertos.pop_back();
        const QString tipo = Escrita(linha.Palavras.takeFirst());
        auto& irmaos = abertos.back().second->Filhos;
        irmaos.push_back({tipo, linha.Palavras, std::exchange(comentarios, {})});
        // Growing `irmaos` may move its nodes, but earlier siblings have left the stack by then,
        // so no pointer kept here dangles. With indents 0, 2, 2, the third line closes the second
        // and becomes a child of the first.
        abertos.emplace_back(linha.Recuo, &irmaos.back());
    }
    // Comments with no line after them go to the root, whose comments are written right below the
    // first line.
    raiz.Comentarios = comentarios;
    return raiz;
}

QByteArray EscreveRascunho(const TNoModelo& raiz, std::vector<TCaminhoNo>* linhas) {
    TEscritor escritor;
    escritor.Escreve(raiz, {});
    if (linhas) *linhas = std::move(escritor.Linhas);
    return escritor.Texto.toUtf8();
}

QString MedidaDoModelo(double milimetros) {
    // 12.346 gives 12.35. Adding 0.0 turns the negative zero that -0.004 rounds to into a plain 0.
    return QString::number(std::round(milimetros * 100) / 100 + 0.0);
}

}  // namespace torvic
