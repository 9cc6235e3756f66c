#include "platform/report/leiaute/paginacao.h"

#include <algorithm>
#include <functional>

#include "platform/report/leiaute/conferencia.h"
#include "platform/report/leiaute/faixa.h"

namespace torvic {
namespace {

double Altura(const TFaixas& faixas) {
    double altura = 0;
    for (const TFaixa& faixa : faixas) altura += faixa.Altura;
    return altura;
}

/// Runs through the bands and rows of a layout and fills pages with them.
class TPaginador {
public:
    TPaginador(const TLayout& layout, const TAoProgredir& progresso, std::optional<int> totalPaginas = {})
        : layout_(layout),
          progresso_(progresso),
          contexto_(layout),
          desenhista_(contexto_, layout.LarguraUtil()),
          fundo_(layout.Papel.height() - layout.Margens.bottom() - Altura(layout.Rodape)) {
        contexto_.TotalPaginas = totalPaginas;
    }

    TDocumento Executa() {
        try {
            Pagina();
        } catch (const TErro& erro) {
            if (contexto_.LinhaDoModelo == 0) throw;
            throw TErroModelo(layout_, contexto_.LinhaDoModelo, erro.what());
        }
        return std::move(documento_);
    }

private:
    void Pagina() {
        documento_ = {layout_.Nome, layout_.Papel, {}};
        for (const auto& [nome, dados] : layout_.Dados)
            if (dados && dados->Linhas() > 0) dados->Posiciona(0);
        if (!layout_.Cabecalho.empty()) NovaPagina();
        Imprime(layout_.Titulo);
        for (const TDetalhe& detalhe : layout_.Detalhes) Percorre(detalhe);
        Imprime(layout_.Sumario);
        FechaPagina();
        NumeraPaginas();
    }

    void Percorre(const TDetalhe& detalhe) {
        contexto_.LinhaDoModelo = detalhe.LinhaDoModelo;
        if (detalhe.AoIniciar) detalhe.AoIniciar();
        TDados& dados = contexto_.Dados(detalhe.Dados);
        const int linhaDoMestre = contexto_.Linha;
        contexto_.Abertos.push_back(&dados);
        std::vector<QString> chaves(detalhe.Grupos.size());
        const std::vector<int> linhas = contexto_.LinhasEmOrdem(detalhe);
        const int total = static_cast<int>(linhas.size());
        int anterior = -1;
        int impressas = 0;
        for (int vistas = 0; const int linha : linhas) {
            if (progresso_ && contexto_.Abertos.size() == 1) progresso_(++vistas, total);
            contexto_.LinhaDoModelo = detalhe.LinhaDoModelo;
            dados.Posiciona(linha);
            if (!contexto_.Vale(detalhe.Onde)) continue;
            std::size_t nivel = PrimeiroGrupoNovo(detalhe, chaves);
            if (anterior < 0) {
                nivel = 0;
                Abre(detalhe.Abertura, detalhe.Fecho, detalhe);
            } else if (nivel < chaves.size()) {
                dados.Posiciona(anterior);
                FechaGrupos(detalhe, nivel);
                dados.Posiciona(linha);
            }
            for (; nivel < chaves.size(); ++nivel)
                Abre(detalhe.Grupos[nivel].Abertura, detalhe.Grupos[nivel].Fecho, detalhe);
            anterior = linha;
            contexto_.Linha = ++impressas;
            ImprimeLinha(detalhe, dados);
        }
        if (anterior >= 0) {
            dados.Posiciona(anterior);
            FechaGrupos(detalhe, 0);
            Fecha(detalhe.Fecho);
        }
        contexto_.Abertos.pop_back();
        contexto_.Linha = linhaDoMestre;
    }

    void ImprimeLinha(const TDetalhe& detalhe, const TDados& dados) {
        const TFaixas& linha = detalhe.Linha;
        const double abaixo = ComecoDaSegunda(linha);
        // The row joins the totals once it has its page, so that a page footer adds up only what stands above it.
        if (!linha.empty()) Reserva(linha.front().Altura + abaixo);
        contexto_.Acumula(dados);
        Imprime(linha, abaixo);
        for (const TDetalhe& sub : detalhe.SubDetalhes) Percorre(sub);
    }

    /// What a row says of itself in a second band does not begin the next page.
    double ComecoDaSegunda(const TFaixas& linha) {
        if (linha.size() < 2) return 0;
        contexto_.Imprimindo = &linha;
        for (const TFaixa& faixa : {std::cref(linha[0]), std::cref(linha[1])}) {
            contexto_.LinhaDoModelo = faixa.LinhaDoModelo;
            if (!contexto_.Vale(faixa.Visivel)) return 0;
        }
        return std::min(linha[1].Altura, MenorPedaco);
    }

    /// Stores the current row's keys and answers the outermost group whose key changed.
    std::size_t PrimeiroGrupoNovo(const TDetalhe& detalhe, std::vector<QString>& chaves) {
        std::size_t primeiro = chaves.size();
        for (std::size_t i = chaves.size(); i-- > 0;) {
            contexto_.LinhaDoModelo = detalhe.Grupos[i].LinhaDoModelo;
            const QString chave = contexto_.Valor(detalhe.Grupos[i].Chave).Texto().trimmed().toCaseFolded();
            if (std::exchange(chaves[i], chave) != chave) primeiro = i;
        }
        return primeiro;
    }

    void Abre(const TFaixas& abertura, const TFaixas& fecho, const TDetalhe& detalhe) {
        contexto_.Zera(fecho);
        // Titles are never left alone at the foot of a page.
        if (!abertura.empty()) Reserva(Altura(abertura) + (detalhe.Linha.empty() ? 0 : detalhe.Linha.front().Altura));
        Imprime(abertura);
        aberturas_.push_back(&abertura);
    }

    void Fecha(const TFaixas& fecho) {
        Imprime(fecho);
        aberturas_.pop_back();
    }

    void FechaGrupos(const TDetalhe& detalhe, std::size_t ate) {
        for (std::size_t i = detalhe.Grupos.size(); i-- > ate;) Fecha(detalhe.Grupos[i].Fecho);
    }

    bool Cabe(double altura) const { return y_ + altura <= fundo_ + FolgaDaPagina; }
    bool PaginaUsada() const { return y_ > topo_; }

    /// Makes sure of a page with that much room, or of a fresh one.
    void Reserva(double altura) {
        if (contexto_.Pagina == 0 || saltar_ || (PaginaUsada() && !Cabe(altura))) NovaPagina();
    }

    /// `abaixo` is the room that the first band wants to see left below it.
    void Imprime(const TFaixas& faixas, double abaixo = 0) {
        for (const TFaixa& faixa : faixas) {
            // Even where that one is not printed: the next needs room for itself alone.
            const double sobra = std::exchange(abaixo, 0);
            std::optional<TFaixaDesenhada> desenho = desenhista_.Desenha(faixas, faixa);
            if (!desenho) continue;
            saltar_ = saltar_ || (faixa.NovaPaginaAntes && PaginaUsada());
            if (contexto_.Pagina == 0) NovaPagina();
            const bool divide = faixa.Divisivel || desenho->Altura > fundo_ - topo_ + FolgaDaPagina;
            Reserva((divide ? std::min(desenho->Altura, MenorPedaco) : desenho->Altura) + sobra);
            while (!Cabe(desenho->Altura)) PoePedaco(faixa, *desenho);
            if (faixa.NoPe) y_ = std::max(y_, fundo_ - desenho->Altura);
            Poe(std::move(*desenho));
            saltar_ = faixa.NovaPaginaDepois;
        }
    }

    /// Fills the page with the top of the band and leaves the rest in `desenho`, at the start of a new page.
    void PoePedaco(const TFaixa& faixa, TFaixaDesenhada& desenho) {
        contexto_.LinhaDoModelo = faixa.LinhaDoModelo;
        double corte = fundo_ - y_;
        TQuadro resto = desenho.Quadro.Divide(corte, !PaginaUsada());
        if (fundo_ - topo_ < MenorPedaco || (corte <= 0 && !PaginaUsada())) throw TErro(SemLugar);
        Poe({std::exchange(desenho.Quadro, std::move(resto)), corte});
        desenho.Altura -= corte;
        NovaPagina();
    }

    void Poe(TFaixaDesenhada&& desenho) {
        pagina_.Junta(std::move(desenho.Quadro), {layout_.Margens.left(), y_});
        y_ += desenho.Altura;
    }

    void PoeSemQuebrar(const TFaixas& faixas, bool soRepetidas = false) {
        for (const TFaixa& faixa : faixas) {
            if (soRepetidas && !faixa.Repete) continue;
            if (auto desenho = desenhista_.Desenha(faixas, faixa)) Poe(std::move(*desenho));
        }
        contexto_.Imprimindo = nullptr;
    }

    void NovaPagina() {
        FechaPagina();
        ++contexto_.Pagina;
        saltar_ = false;
        y_ = layout_.Margens.top();
        PoeSemQuebrar(layout_.Cabecalho);
        for (const TFaixas* abertura : aberturas_) PoeSemQuebrar(*abertura, true);
        inicioCorpo_ = pagina_.Operacoes.size();
        topo_ = y_;
    }

    void FechaPagina() {
        if (contexto_.Pagina == 0) return;
        std::vector<TOperacao>& operacoes = pagina_.Operacoes;
        const std::size_t fimCorpo = operacoes.size();
        y_ = fundo_;
        PoeSemQuebrar(layout_.Rodape);
        // Copied out at its exact size; the working list keeps its room for the next page.
        documento_.Paginas.push_back({{std::move_iterator(operacoes.begin()), std::move_iterator(operacoes.end())},
                                      inicioCorpo_,
                                      operacoes.size() - fimCorpo});
        operacoes.clear();
    }

    void NumeraPaginas() {
        const QString total = QString::number(documento_.TotalPaginas());
        for (TPagina& pagina : documento_.Paginas)
            for (TOperacao& op : pagina.Operacoes)
                if (auto* texto = std::get_if<TOpTexto>(&op)) texto->Texto.replace(TContexto::MarcaTotalPaginas, total);
    }

    const TLayout& layout_;
    const TAoProgredir& progresso_;
    TContexto contexto_;
    TDesenhista desenhista_;
    TDocumento documento_;
    TQuadro pagina_;
    /// The opening bands of the details and groups in course, some of which repeat on each page.
    std::vector<const TFaixas*> aberturas_;
    std::size_t inicioCorpo_ = 0;
    const double fundo_;
    double topo_ = 0;
    double y_ = 0;
    bool saltar_ = false;
};

}  // namespace

TDocumento Prepara(const TLayout& layout, const TAoProgredir& progresso) {
    const std::optional<int> linha = CalculaComTotalDePaginas(layout);
    if (!linha) return TPaginador(layout, progresso).Executa();
    // What prints may depend on the number of pages, so the report is laid out until that number holds.
    constexpr int Tentativas = 5;
    for (int total = 1, tentativa = 0; tentativa < Tentativas; ++tentativa) {
        TDocumento documento = TPaginador(layout, progresso, total).Executa();
        if (std::exchange(total, documento.TotalPaginas()) == documento.TotalPaginas()) return documento;
    }
    throw TErroModelo(layout, *linha, "O que depende de PaginasTotal muda o próprio número de páginas");
}

}  // namespace torvic
