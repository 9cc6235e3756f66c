/*
 * Colours the cells of a table's grid by the state of their row. PintaCelula picks the rule by the
 * table's `pintor`. TGradeTabela calls it after setting the alignment and the read-only
 * background, so a background set here wins.
 */
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"
#include "tables/janela/grade_tabela.h"

namespace torvic {
namespace {

void DrawConta(const TRegistro& linha, TCelula& celula) {
    if (linha["ativa"].Texto() != "N") return;
    celula.Fundo = Cores::Vermelho;
    celula.Cor = Cores::Branco;
}

void DrawModulo(const TRegistro& linha, TCelula& celula) {
    static const QHash<QString, QColor> tecnologias{
        {"Dazeziv", Cores::VerdeClaro}, {"Brisal", Cores::Agua}, {"Torvic", Cores::Marcada}};
    // The first match decides: inactive goes before hidden, and hidden before the technology. A
    // technology not listed gives an invalid QColor, which also replaces the background set
    // earlier.
    celula.Fundo = linha["ativo"].Texto() == "N"     ? Cores::VermelhoClaro
                   : linha["visivel"].Texto() == "N" ? Cores::SomenteLeitura
                                                     : tecnologias.value(linha["tech"].Texto());
}

// A balance column follows its own sign, with zero as green. The other columns turn green when
// `saldo` is not negative and otherwise keep their colour: with `saldorealizado` at -5 and `saldo`
// at 20, the first is red and the description green.
void DrawSaldo(const TRegistro& linha, const TCampo& campo, TCelula& celula) {
    static const QStringList saldos{"saldofuturocomlimite", "saldorealcomlimite", "saldorealizado", "saldo",
                                    "saldonaoconciliado"};
    if (saldos.contains(campo.Nome(), Qt::CaseInsensitive)) {
        celula.Cor = linha[campo].Real() < 0 ? Cores::Vermelho : Cores::Verde;
    } else if (linha["saldo"].Real() >= 0) {
        celula.Cor = Cores::Verde;
    }
}

}  // namespace

void PintaCelula(TPintorTabela pintor, const TRegistro& linha, const TCampo& campo, TCelula& celula) {
    switch (pintor) {
        case TPintorTabela::DrawBasico: break;
        case TPintorTabela::DrawConta: return DrawConta(linha, celula);
        case TPintorTabela::DrawModulo: return DrawModulo(linha, celula);
        case TPintorTabela::DrawSaldo: return DrawSaldo(linha, campo, celula);
        case TPintorTabela::DrawSysInt:
            celula.Cor = linha["datahorasolucao"].Vazio() ? Cores::Vermelho : Cores::Verde;
            break;
        case TPintorTabela::DrawPerfilBbancoStr:
            if (linha["dazeziv"].Texto() == "S") celula.Cor = Cores::Vermelho;
            break;
        case TPintorTabela::DrawSindicato:
            // The icon marks cells that hold something, so an empty one stays bare.
            if (Iguais(campo.Nome(), "imagemostrela") && !celula.Texto.isEmpty()) celula.Figura = Icone("ostrela");
            break;
    }
}

}  // namespace torvic
