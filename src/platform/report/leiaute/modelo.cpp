/*
 * Reads the lines of a template into a TLayout, using indentation for nesting. Each non-blank line
 * becomes a TLinhaModelo, from which the readers remove the words they understand. Filhas drives
 * the reading: it passes each deeper line to a handler, which may call Filhas again for its own
 * children, all advancing the shared proxima_. Whatever word is left on a line is refused, and Le
 * adds the template's name and line to the faults raised on the way. Checks that need the whole
 * layout come last.
 */
#include "platform/report/leiaute/modelo.h"

#include "platform/report/leiaute/conferencia.h"
#include "platform/report/leiaute/palavras.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Carries only the reason; Le knows the line.
[[noreturn]] void Falha(const QString& motivo) {
    throw Erro(motivo);
}

/// Words with a masked value or a total among them.
bool JuntaNumero(const TNo& texto) {
    using enum TNo::TTipo;
    // Only direct parts count. "Total: [Soma(valor)]" qualifies, while a lone "[Soma(valor)]" is
    // no Juncao and does not.
    const auto numero = [](const TNo& parte) {
        return parte.Tipo == Formato || parte.Tipo == Soma || parte.Tipo == Conta;
    };
    return texto.Tipo == Juncao && std::ranges::any_of(texto.Filhos, numero);
}

/// One line of a template. Each word is taken once; a word that nobody takes is a fault.
class TLinhaModelo {
public:
    TLinhaModelo(const TLinhaDePalavras& linha, int numero) : Numero(numero), Recuo(linha.Recuo) {
        for (const TPalavraModelo& palavra : linha.Palavras) palavras_.append({palavra.Opcao, palavra.Valor});
    }

    // Takes the next word without an option name. It must be the first one left, so plain values
    // have to precede the options, and the order of calls is the order of words in the template.
    QString Texto() {
        if (palavras_.isEmpty() || !palavras_.first().first.isEmpty()) Falha("falta um valor");
        return palavras_.takeFirst().second;
    }

    double Medida() { return Real(Texto()); }
    double Positiva() {
        const double medida = Medida();
        if (medida < 0) Falha("a medida não pode ser negativa");
        return medida;
    }

    // Removes a single occurrence, so a repeated mark is left over and Termina refuses it.
    bool Marca(const QString& nome) { return palavras_.removeOne(std::pair(QString(), nome)); }

    std::optional<QString> Opcao(const QString& nome) {
        for (qsizetype i = 0; i < palavras_.size(); ++i)
            if (palavras_[i].first == nome) return palavras_.takeAt(i).second;
        return std::nullopt;
    }

    float Medida(const QString& opcao, float padrao) {
        const auto texto = Opcao(opcao);
        return texto ? static_cast<float>(Real(*texto)) : padrao;
    }

    QRgb Cor(const QString& opcao, QRgb padrao) {
        const auto texto = Opcao(opcao);
        if (texto && !QColor::isValidColorName(*texto)) Falha("cor inválida \"" + *texto + '"');
        // rgb() gives an opaque colour, so a default of 0 remains distinguishable as no colour by
        // its alpha.
        return texto ? QColor(*texto).rgb() : padrao;
    }

    TExpressao Formula(const QString& opcao) {
        const auto texto = Opcao(opcao);
        return texto ? TExpressao::Formula(*texto) : TExpressao();
    }

    // Must run after every reader has taken its words, as anything still here counts as unknown.
    void Termina() const {
        if (palavras_.isEmpty()) return;
        const auto& [opcao, valor] = palavras_.first();
        Falha("opção desconhecida \"" + (opcao.isEmpty() ? valor : opcao) + '"');
    }

    int Numero;
    int Recuo;

private:
    static double Real(const QString& texto) {
        bool valido = false;
        const double real = texto.toDouble(&valido);
        if (!valido || !(std::abs(real) < 1e4)) Falha("número inválido \"" + texto + '"');
        return real;
    }

    QList<std::pair<QString, QString>> palavras_;
};

class TLeitor {
public:
    TLayout Le(const QStringList& texto, const QString& nome) {
        for (int i = 1; i < texto.size(); ++i) {
            const TLinhaDePalavras linha = SeparaPalavras(texto[i]);
            if (!linha.Palavras.isEmpty()) linhas_.emplace_back(linha, i + 1);
        }
        // Set before reading, because TErroModelo takes the name from the layout.
        layout_.Modelo = nome;
        try {
            // A limit of -1 admits the lines without indentation.
            Filhas(-1, [this](const QString& palavra, TLinhaModelo& linha) { return Raiz(palavra, linha); });
        } catch (const TErro& erro) {
            throw TErroModelo(layout_, atual_, erro.what());
        }
        // Checked at the end because "papel" and "margens" may come in either order; the fault
        // points to the later of the two.
        if (layout_.LarguraUtil() <= 0 || layout_.Papel.height() <= layout_.Margens.top() + layout_.Margens.bottom())
            throw TErroModelo(layout_, linhaDoPapel_, "as margens tomam todo o papel");
        ConfereEstrutura(layout_);
        // Moves the member out, so a reader serves for one template only.
        return std::move(layout_);
    }

private:
    /// Hands `trata` each following line that is indented further than `recuo`; it answers whether it knew the word.
    void Filhas(int recuo, const std::function<bool(const QString&, TLinhaModelo&)>& trata) {
        // Any deeper indentation makes a child, and siblings need not align. The first line at
        // `recuo` or less is left for the enclosing call. Element lines ask for no children, so a
        // line indented beneath one is read as another element of the same band.
        while (proxima_ < linhas_.size() && linhas_[proxima_].Recuo > recuo) {
            // The reference survives the nested calls because linhas_ no longer grows once reading
            // starts.
            TLinhaModelo& linha = linhas_[proxima_++];
            atual_ = linha.Numero;
            const QString palavra = linha.Texto();
            if (!trata(palavra, linha)) Falha('"' + palavra + "\" não cabe aqui");
            // Children have moved atual_ on; a leftover word belongs to this line again.
            atual_ = linha.Numero;
            linha.Termina();
        }
    }

    bool Raiz(const QString& palavra, TLinhaModelo& linha) {
        // Kept for the margin check in Le, which has no current line to blame.
        if (palavra == "papel" || palavra == "margens") linhaDoPapel_ = linha.Numero;
        if (palavra == "papel")
            layout_.Papel = {linha.Positiva(), linha.Positiva()};
        else if (palavra == "margens")
            layout_.Margens = {linha.Positiva(), linha.Positiva(), linha.Positiva(), linha.Positiva()};
        else if (palavra == "fonte")
            fonte_ = Fonte(static_cast<float>(linha.Medida()), linha, {});
        else if (palavra == "detalhe")
            layout_.Detalhes.push_back(Detalhe(linha));
        else
            return Faixa(palavra, linha,
                         {{"cabecalho", &layout_.Cabecalho},
                          {"titulo", &layout_.Titulo},
                          {"sumario", &layout_.Sumario},
                          {"rodape", &layout_.Rodape}});
        return true;
    }

    TDetalhe Detalhe(TLinhaModelo& mae) {
        // Initialisers run in order, so the data's name is taken before the options.
        TDetalhe detalhe{.Dados = mae.Texto(), .Onde = mae.Formula("onde"), .LinhaDoModelo = mae.Numero};
        if (const auto ordem = mae.Opcao("ordem")) detalhe.Ordem = TExpressao::Ordem(*ordem);
        // A sub-detail comes back through Detalhe and is read complete, with its own children,
        // before it joins its parent.
        Filhas(mae.Recuo, [&](const QString& palavra, TLinhaModelo& linha) {
            if (palavra == "detalhe")
                detalhe.SubDetalhes.push_back(Detalhe(linha));
            else if (palavra == "grupo")
                detalhe.Grupos.push_back(Grupo(linha));
            else
                return Faixa(palavra, linha,
                             {{"abertura", &detalhe.Abertura}, {"linha", &detalhe.Linha}, {"fecho", &detalhe.Fecho}});
            return true;
        });
        return detalhe;
    }

    // A group accepts only its opening and closing bands; any other word makes the handler answer
    // false, and Filhas reports it.
    TGrupo Grupo(TLinhaModelo& mae) {
        TGrupo grupo{.Chave = TExpressao::Formula(mae.Texto()), .LinhaDoModelo = mae.Numero};
        Filhas(mae.Recuo, [&](const QString& palavra, TLinhaModelo& linha) {
            return Faixa(palavra, linha, {{"abertura", &grupo.Abertura}, {"fecho", &grupo.Fecho}});
        });
        return grupo;
    }

    // `lugares` maps each band word allowed at this point to the list that receives it. An
    // unlisted word returns false before anything is taken from the line.
    bool Faixa(const QString& tipo, TLinhaModelo& mae, const QHash<QString, TFaixas*>& lugares) {
        if (!lugares.contains(tipo)) return false;
        TFaixa faixa{.Altura = mae.Positiva(),
                     .Visivel = mae.Formula("se"),
                     .FundoAlternado = mae.Cor("zebra", 0),
                     .Divisivel = mae.Marca("divisivel"),
                     .NovaPaginaAntes = mae.Marca("pagina_antes"),
                     .NovaPaginaDepois = mae.Marca("pagina_depois"),
                     .NoPe = mae.Marca("no_pe"),
                     .Repete = mae.Marca("repete"),
                     .LinhaDoModelo = mae.Numero};
        Filhas(mae.Recuo, [&](const QString& palavra, TLinhaModelo& linha) {
            using enum TElemento::TTipo;
            // "imagem" and "figura" give the same type: the first takes a formula, the second the
            // picture itself.
            static const QHash<QString, TElemento::TTipo> Tipos = {
                {"texto", Texto},   {"rico", TextoRico}, {"traco", Linha}, {"caixa", Caixa},
                {"imagem", Imagem}, {"barras", Barras},  {"qr", Qr},       {"figura", Imagem}};
            if (Tipos.contains(palavra))
                faixa.Elementos.push_back(Elemento(Tipos[palavra], palavra == "figura", linha));
            return Tipos.contains(palavra);
        });
        // Repeated words add bands to the same list, in the order of the template.
        lugares[tipo]->push_back(std::move(faixa));
        return true;
    }

    TElemento Elemento(TElemento::TTipo tipo, bool embutida, TLinhaModelo& linha) const {
        using enum TElemento::TTipo;
        // The four measures are left, top, width and height: 10 5 40 6 spans 10 to 50 across and 5
        // to 11 down. Negative ones are accepted, so a line may also rise towards the right.
        TElemento elemento{.Tipo = tipo,
                           .Caixa = {linha.Medida(), linha.Medida(), linha.Medida(), linha.Medida()},
                           .LinhaDoModelo = linha.Numero};
        const bool texto = tipo == Texto || tipo == TextoRico;
        if (texto) {
            elemento.Valor = TExpressao::Texto(linha.Texto());
            elemento.Estilo = Estilo(linha);
            // Cut, "Total 1.234,56" would read as another amount.
            if (elemento.Estilo.Ajuste == TAjuste::Cortar && JuntaNumero(elemento.Valor.Raiz()))
                elemento.Estilo.Ajuste = TAjuste::Encolher;
        } else if (embutida) {
            // The picture is embedded as base64 and decoded while reading, so a bad one is
            // reported with its line.
            const QImage figura = QImage::fromData(QByteArray::fromBase64(linha.Texto().toLatin1()));
            if (figura.isNull()) Falha("figura inválida");
            elemento.Valor = TExpressao::Constante(figura);
        } else if (tipo != Linha && tipo != Caixa) {
            // These take a whole formula instead of text with brackets, so a fixed value needs
            // quotes.
            elemento.Valor = TExpressao::Formula(linha.Texto());
        }
        // For texts "cor" paints the letters, and a frame around them keeps the default line
        // colour; for the others it paints the line.
        QRgb& cor = texto ? elemento.Estilo.Fonte.Cor : elemento.Traco.Cor;
        cor = linha.Cor("cor", cor);
        elemento.Traco.Espessura = linha.Medida("espessura", elemento.Traco.Espessura);
        if (linha.Marca("tracejado")) elemento.Traco.Estilo = Qt::DashLine;
        // Comes second, so it wins when both marks are given.
        if (linha.Marca("pontilhado")) elemento.Traco.Estilo = Qt::DotLine;
        elemento.Fundo = linha.Cor("fundo", 0);
        elemento.Moldura = linha.Marca("moldura");
        elemento.Estica = linha.Marca("estica");
        elemento.Visivel = linha.Formula("se");
        return elemento;
    }

    static TFonte Fonte(float pontos, TLinhaModelo& linha, TFamilia padrao) {
        if (pontos < 1 || pontos > 500) Falha("o tamanho da fonte deve ficar entre 1 e 500");
        const auto familia = linha.Opcao("familia");
        return {.Pontos = pontos, .Familia = familia ? TFamilia(*familia) : padrao};
    }

    TEstilo Estilo(TLinhaModelo& linha) const {
        // Taken once and kept, since a second Marca would no longer find it. A fixed font does not
        // inherit the template's family, only one named on its own line.
        const bool fixa = linha.Marca("fixa");
        TEstilo estilo{
            .Fonte = Fonte(linha.Medida("tamanho", fonte_.Pontos), linha, fixa ? TFamilia() : fonte_.Familia),
            .Meio = linha.Marca("meio"),
            .Girado = linha.Marca("girado")};
        estilo.Fonte.Negrito = linha.Marca("negrito");
        estilo.Fonte.Italico = linha.Marca("italico");
        estilo.Fonte.Sublinhado = linha.Marca("sublinhado");
        estilo.Fonte.Fixa = fixa;
        if (linha.Marca("centro")) estilo.Alinhamento = TAlinhamento::Centro;
        if (linha.Marca("direita")) estilo.Alinhamento = TAlinhamento::Direita;
        // The last match wins: "cresce" beats "quebra", which beats "encolhe".
        if (linha.Marca("encolhe")) estilo.Ajuste = TAjuste::Encolher;
        if (linha.Marca("quebra")) estilo.Ajuste = TAjuste::Quebrar;
        if (linha.Marca("cresce")) estilo.Ajuste = TAjuste::Crescer;
        return estilo;
    }

    // Filled completely before the first call to Filhas.
    std::vector<TLinhaModelo> linhas_;
    // Next line to read. Nested calls share it, and it only moves forward.
    std::size_t proxima_ = 0;
    int atual_ = 0;
    int linhaDoPapel_ = 1;
    // Default for the texts below a "fonte" line; those read earlier keep what was in force then.
    TFonte fonte_{.Pontos = 9};
    TLayout layout_;
};

}  // namespace

// Uses a fresh reader for each template, since its position and layout are spent after one
// reading.
TLayout LeModelo(const QByteArray& conteudo, const QString& nome) {
    return TLeitor().Le(LinhasDoModelo(conteudo, nome), nome);
}

}  // namespace torvic
