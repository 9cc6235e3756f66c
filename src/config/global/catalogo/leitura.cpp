/*
 * Builds the catalogue of settings pages from text files in the program's Qt resources, once, at
 * the first call of CatalogoAjustes(). TLeitor makes three passes: the index lines that declare
 * trees, sources, lookups and choice lists, then the page files, whose options name those
 * declarations, and last the index's `node` lines, which name the pages. A page is read as nested
 * blocks: LePecas walks them recursively, and LePeca turns a block's first line into a piece. The
 * reader itself holds the page being filled and the `each` turns in force.
 */
#include "common/tabelas/titulos.h"
#include "config/global/catalogo/catalogo.h"
#include "core/estado/variaveis.h"
#include "platform/palavras.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

using enum TPecaAjuste::TTipo;

std::vector<TPalavras> LinhasDe(const QString& arquivo) {
    return TPalavras::LeArquivo(arquivo, LeArquivo(":/config/global/" + arquivo));
}

// Gives an empty TSql when no `where` follows. The texts after it are joined with nothing between
// them, so a condition split over several must carry its own blanks.
TSql LeCondicao(TPalavras& linha) {
    return linha.Aceita("where") ? TSql::DeTextoConfiavel(linha.Textos().join("")) : TSql();
}

// Looks a name up among the declarations read so far, so a declaration must be read before its
// use. On a const QHash the lookup returns a copy and adds no entry.
template <class T>
T Declarado(const QHash<QString, T>& declarados, const QString& nome, const TPalavras& linha) {
    if (!declarados.contains(nome)) linha.Falha(nome + " não foi declarado");
    return declarados[nome];
}

TAjudaF3 LeConsulta(TPalavras& linha) {
    TAjudaF3 consulta;
    consulta.Tabela = linha.Palavra();
    consulta.Retorno = linha.Palavra();
    consulta.Titulo = linha.Texto();
    consulta.Largura = linha.AceitaLargura().value_or(consulta.Largura);
    for (const QString& coluna : linha.Lista()) {
        // `nome=30` gives the column nome the number 30. Without `=` the second section is empty
        // and toInt() makes it 0.
        consulta.Colunas.push_back({coluna.section('=', 0, 0), coluna.section('=', 1).toInt()});
        if (TituloDaColuna(consulta.Colunas.back().Nome).isEmpty()) linha.Falha(coluna + " não tem título nas buscas");
    }
    consulta.Condicao = LeCondicao(linha);
    if (linha.Aceita("editor")) {
        consulta.TabelaEditor = consulta.Tabela;
        consulta.DireitoEditor = linha.Palavra();
    }
    return consulta;
}

class TLeitor {
public:
    TCatalogoAjustes Le() {
        std::vector<TPalavras> indice = LinhasDe("indice.txt");
        for (TPalavras& linha : indice) {
            // Vem only looks at the word, so a `node` line is still whole for the last loop, when
            // the pages it names exist.
            if (!linha.Vem("node")) LeDeclaracao(linha);
        }
        for (const char* arquivo : {"firma.txt", "micro.txt", "comercio.txt", "ramos.txt"}) {
            std::vector<TPalavras> linhas = LinhasDe(arquivo);
            for (const TBlocoDeLinhas bloco : BlocosDeLinhas(linhas)) LePagina(bloco);
        }
        for (TPalavras& linha : indice) {
            if (linha.Aceita("node")) LeNo(linha);
        }
        return std::move(catalogo_);
    }

private:
    void LeDeclaracao(TPalavras& linha) {
        if (linha.Aceita("switches")) {
            TArvoreAjuste& arvore = arvores_[linha.Palavra()];
            // Values in braces are evaluated from left to right, so the words must stand in this
            // order: `local`, `collapsed`, `where`. As arguments of a function they could be read
            // in another order.
            arvore = {linha.Aceita("local"), linha.Aceita("collapsed"), LeCondicao(linha)};
        } else if (linha.Aceita("source")) {
            TFonteAjuste& fonte = fontes_[linha.Palavra()];
            fonte = {linha.Palavra(), linha.Palavra(), LeCondicao(linha)};
        } else if (linha.Aceita("lookup")) {
            TAjudaF3& consulta = consultas_[linha.Palavra()];
            consulta = LeConsulta(linha);
        } else if (linha.Aceita("choices")) {
            QStringList& escolhas = catalogo_.Escolhas[linha.Palavra()];
            escolhas = linha.Textos();
        }
        // No branch takes an unknown keyword, so its words are still there and this call catches
        // them.
        linha.ExigeFim();
    }

    void LeNo(TPalavras& linha) {
        TNoAjuste no{.Titulo = linha.Texto()};
        do {
            no.Paginas << linha.Palavra();
            Declarado(catalogo_.Paginas, no.Paginas.last(), linha);
        } while (!linha.Aceita("icon"));
        no.Icone = linha.Palavra();
        linha.ExigeFim();
        catalogo_.Nos.push_back(std::move(no));
    }

    void LePagina(TBlocoDeLinhas bloco) {
        TPalavras& linha = bloco.front();
        if (!linha.Aceita("page")) linha.Inesperada();
        // Inserting into a QHash may move its entries, so this pointer holds just until the next
        // page is added. LePecas adds none.
        pagina_ = &catalogo_.Paginas[linha.Palavra()];
        pagina_->Titulo = linha.Texto();
        linha.ExigeFim();
        LePecas(bloco.subspan(1), {}, pagina_->Pecas);
    }

    /// A `table` line holds to the end of its block.
    void LePecas(TBlocoDeLinhas linhas, QString tabela, std::vector<TPecaAjuste>& pecas) {
        for (const TBlocoDeLinhas bloco : BlocosDeLinhas(linhas)) {
            // A copy, since the lines under `each` are read many times.
            TPalavras linha = bloco.front();
            if (linha.Aceita("table")) {
                pagina_->Tabelas << (tabela = linha.Palavra());
            } else if (linha.Aceita("each")) {
                for (const QString& vez : linha.Palavras()) {
                    vezes_ << vez;
                    // `tabela` is passed by value: a `table` line inside the turn changes it there
                    // and not for the lines after the block.
                    LePecas(bloco.subspan(1), tabela, pecas);
                    vezes_.removeLast();
                }
            } else {
                TPecaAjuste peca = LePeca(linha, tabela);
                LePecas(bloco.subspan(1), tabela, peca.Filhas);
                // `only` keeps the piece just when its text equals the module's name. The children
                // have been read by then, so errors in them show up whichever module runs, and
                // their tables join the page's even when the piece is dropped.
                if (!linha.Aceita("only") || linha.Texto() == TVariaveis::NomeModulo) pecas.push_back(std::move(peca));
            }
            linha.ExigeFim();
        }
    }

    TPecaAjuste LePeca(TPalavras& linha, const QString& tabela) const {
        TPecaAjuste peca;
        // clang-format off
        peca.Tipo = linha.Escolha<TPecaAjuste::TTipo>({
            {"edit", Edit}, {"combo", Combo}, {"memo", Memo}, {"radio", Radio}, {"picture", Imagem}, {"button", Botao},
            {"note", Nota}, {"tree", Arvore}, {"panel", Painel}, {"group", Grupo}, {"tab", Aba}});
        // clang-format on
        switch (peca.Tipo) {
            case Edit:
            case Combo:
            case Radio: peca.Largura = 1; [[fallthrough]];
            case Memo:
            case Imagem:
                if (tabela.isEmpty()) linha.Falha("falta a tabela");
                peca.Tabela = tabela;
                // The control's name starts out as the column's, in lower case. The option `as`
                // can change it later without touching the column.
                peca.Nome = peca.Coluna = Palavra(linha).toLower();
                peca.Rotulo = Texto(linha);
                break;
            case Botao:
                peca.Largura = 1;
                peca.Rotulo = Texto(linha);
                peca.Icone = linha.Palavra();
                break;
            case Arvore:
                peca.Nome = linha.Palavra();
                peca.Arvore = Declarado(arvores_, peca.Nome, linha);
                break;
            case Painel:
                peca.Gancho = linha.Palavra();
                if (linha.Vem("#")) peca.Argumento = Palavra(linha);
                break;
            case Nota: peca.Rotulo = linha.Textos().join(""); break;
            case Grupo:
            case Aba: peca.Rotulo = Texto(linha); break;
        }
        while (!linha.Acabou() && !linha.Vem("only")) LeOpcao(linha, peca);
        return peca;
    }

    // Takes one option per call. LePeca calls it until the line ends or `only` comes, so the
    // options may stand in any order.
    void LeOpcao(TPalavras& linha, TPecaAjuste& peca) const {
        if (const auto largura = linha.AceitaLargura()) {
            peca.Largura = *largura;
        } else if (linha.Aceita("as")) {
            peca.Nome = Palavra(linha);
        } else if (linha.Aceita("hint")) {
            peca.Dica = Texto(linha);
        } else if (linha.Aceita("lines")) {
            peca.Linhas = linha.Numero();
        } else if (linha.Aceita("readonly")) {
            peca.SomenteLeitura = true;
        } else if (linha.Aceita("money")) {
            peca.Dinheiro = true;
        } else if (linha.Aceita("max")) {
            peca.Maximo = linha.Numero();
        } else if (linha.Aceita("items")) {
            peca.Itens = linha.Textos();
        } else if (linha.Aceita("choices")) {
            peca.Itens = Declarado(catalogo_.Escolhas, linha.Palavra(), linha);
        } else if (linha.Aceita("values")) {
            peca.Valores = linha.Textos();
        } else if (linha.Aceita("editable")) {
            peca.Editavel = true;
        } else if (linha.Aceita("printers")) {
            peca.Impressoras = true;
        } else if (const auto uso = linha.Aceita<std::optional<TFonteAjuste>*>(
                       {{"list", &peca.Lista}, {"check", &peca.Confere}, {"suggest", &peca.Sugere}})) {
            **uso = Declarado(fontes_, linha.Palavra(), linha);
        } else if (linha.Aceita("find")) {
            peca.Consulta = Declarado(consultas_, linha.Palavra(), linha);
            peca.Gatilho = linha.Palavra();
            if (linha.VemTexto()) peca.DicaDoGatilho = linha.Texto();
        } else if (linha.Aceita("limit")) {
            // Braces fix the order here too: the first number on the line becomes the first
            // member.
            peca.Limite = {linha.Numero(), linha.Numero()};
        } else if (linha.Aceita("rule")) {
            peca.Gancho = linha.Palavra();
        } else {
            linha.Inesperada();
        }
    }

    // For the turn `venda=Nota_de_venda` this puts `venda` in place of the mark, where Texto puts
    // `Nota de venda`. A turn without `=` serves for both.
    QString Palavra(TPalavras& linha) const {
        return DaVez(linha.Palavra(), [](const QString& vez) { return vez.section('=', 0, 0); });
    }

    QString Texto(TPalavras& linha) const {
        return DaVez(linha.Texto(), [](const QString& vez) { return vez.section('=', -1).replace('_', ' '); });
    }

    /// "#" stands for the turn of the outermost `each`, "##" for that of the next.
    QString DaVez(QString texto, QString (*forma)(const QString&)) const {
        // The deepest level goes first, or the search for "#" would also take the halves of "##".
        // With the turns a and b, "x##y#" becomes "xby#" and then "xbya".
        for (qsizetype nivel = vezes_.size(); nivel > 0; --nivel)
            texto.replace(QString(nivel, '#'), forma(vezes_[nivel - 1]));
        return texto;
    }

    TCatalogoAjustes catalogo_;
    QHash<QString, TArvoreAjuste> arvores_;
    QHash<QString, TFonteAjuste> fontes_;
    QHash<QString, TAjudaF3> consultas_;
    TPaginaAjuste* pagina_ = nullptr;
    QStringList vezes_;
};

}  // namespace

// If reading throws, the static stays unbuilt and the next call reads the files again.
const TCatalogoAjustes& CatalogoAjustes() {
    static const TCatalogoAjustes catalogo = TLeitor().Le();
    return catalogo;
}

}  // namespace torvic
