// The columns of a TTabela: which are read, in what order, and how each field looks and takes typed text.

#include <QRegularExpression>

#include <algorithm>

#include "common/sessao/alcance.h"
#include "common/tabelas/titulos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/schema/catalogo.h"
#include "db/schema/declaracao.h"
#include "platform/texto.h"
#include "tables/dados/tabela.h"

namespace torvic {
namespace {

/// The table and those that its calculated columns read: this edition's structuring pass leaves some out.
void GaranteTabelas(const TFichaTabela& ficha) {
    static const QRegularExpression citada(R"((?:from|join) (\w+))");
    QStringList tabelas{ficha.Tabela};
    for (const TCalculoFicha& calculo : ficha.Calculos) {
        for (const auto& achada : citada.globalMatch(calculo.Expressao)) tabelas << achada.captured(1);
    }
    tabelas.removeDuplicates();
    for (const QString& tabela : tabelas) {
        if (Catalogo().Procura(tabela)) GaranteTabela(tabela);
    }
}

bool Cita(const std::vector<TListaFicha>& listas, const QString& coluna, const TContextoTabela& contexto) {
    return std::ranges::any_of(listas, [&](const TListaFicha& lista) {
        return Iguais(lista.Coluna, coluna) && ValemCondicoes(lista.Condicoes, contexto);
    });
}

}  // namespace

void TTabela::ListaColunas() {
    using TOrdem = TFichaTabela::TOrdemColunas;
    GaranteTabelas(Ficha);
    QStringList guardadas;
    for (const TColunaDaTabela& coluna : ColunasDaTabela(lugar_.Conexao, lugar_.Nome))
        guardadas << coluna.Nome.toLower();

    QStringList nomes;
    if (Ficha.OrdemColunas != TOrdem::DaTabela) {
        for (const TColunaFicha& coluna : Ficha.Colunas) nomes << coluna.Nome.toLower();
    }
    if (Ficha.OrdemColunas != TOrdem::SoListadas) nomes << guardadas;
    nomes << "recno";
    nomes.removeDuplicates();

    std::vector<TSql> colunas;
    for (const QString& nome : nomes) {
        if (const TCalculoFicha* calculo = Ficha.Calculo(nome)) {
            colunas.push_back({"? as ?", TSql::DeTextoConfiavel(calculo->Expressao), Identificador(nome)});
        } else if (guardadas.contains(nome)) {
            colunas.push_back(Identificador("t." + nome));
        }
    }
    colunas_ = TSql::Junta(colunas, ",");
}

TSelecao TTabela::Selecao() const {
    return {.Tabela = lugar_.Nome,
            .Colunas = colunas_,
            .Juncao = "t",
            .Condicao = contexto_.Sql(Ficha.Condicao).E(Visiveis(lugar_.Nome, "t")).E(recorte_.Condicao),
            .Grupo = TSql::DeTextoConfiavel(Ficha.Grupo),
            .Ordem = recorte_.Ordem,
            .Limite = recorte_.Limite};
}

void TTabela::MontaTabela() {
    for (TCampo* campo : Dados.Campos()) {
        MontaCampo(*campo);
        const bool limpa = std::ranges::any_of(Ficha.Passos, [&](const TPassoRegra& passo) {
            return passo.Limpa && Iguais(passo.Gatilho, campo->Nome());
        });
        // A refused validation puts the earlier value back, which would undo the clearing.
        auto& evento = limpa ? campo->AoMudar : campo->AoValidar;
        evento += [this](TCampo& mudado) { Executa(TMomentoRegra::Mudar, mudado.Nome()); };
        campo->AoMudar += [this](TCampo& mudado) { Recalcula(mudado); };
    }
}

void TTabela::MontaCampo(TCampo& campo) {
    const TColunaFicha* descrita = Ficha.Coluna(campo.Nome());
    const TColunaFicha coluna = descrita ? *descrita : TColunaFicha{};
    campo.Rotulo = coluna.Titulo.isEmpty() ? TituloDaColuna(campo.Nome()) : contexto_.Texto(coluna.Titulo);
    campo.Largura = coluna.Largura;
    campo.Formato = coluna.Formato;
    // Dates are always typed with four-digit years, however they are shown.
    if (campo.Tipo() == TTipoValor::Texto) campo.Mascara = coluna.Mascara;
    campo.Visivel = !coluna.Oculta || Cita(Ficha.Reveladas, campo.Nome(), contexto_);
    campo.SomenteLeitura =
        coluna.SomenteLeitura || Iguais(campo.Nome(), "recno") || Cita(Ficha.Travadas, campo.Nome(), contexto_);

    // What is typed into a calculated column would be stored nowhere.
    const TDigitacao digitacao = Ficha.Calculo(campo.Nome()) ? TDigitacao::UseF3 : coluna.Digitacao;
    if (digitacao == TDigitacao::Livre) return;
    campo.AoDigitar = [this, &campo, digitacao](const QString& texto) {
        return TrataDigitacao(digitacao, campo, texto, Opcoes(campo.Nome()), AoRecusar);
    };
}

/// Works out again, from the row as it is being edited, the calculated columns that read the changed one.
void TTabela::Recalcula(const TCampo& mudado) {
    static const QRegularExpression propria(R"(\bt\.(\w+))");
    for (const TCalculoFicha& calculo : Ficha.Calculos) {
        QStringList lidas;
        for (const auto& achada : propria.globalMatch(calculo.Expressao)) lidas << achada.captured(1).toLower();
        if (!lidas.contains(mudado.Nome().toLower())) continue;
        lidas.removeDuplicates();
        std::vector<TSql> valores;
        for (const QString& nome : lidas) valores.push_back({"? as ?", Dados[nome].Valor(), Identificador(nome)});
        Dados[calculo.Coluna] =
            LeSql({"select ? from (select ?) t", TSql::DeTextoConfiavel(calculo.Expressao), valores}, lugar_.Conexao)
                .Valor();
    }
}

TSql TTabela::OrdemPor(const TCampo& campo) const {
    const TCalculoFicha* calculo = Ficha.Calculo(campo.Nome());
    if (!calculo) return Identificador("t." + campo.Nome());
    if (!calculo->Ordem.isEmpty()) return TSql::DeTextoConfiavel(calculo->Ordem);
    const TCampo* identificador = Dados.AchaCampo("id_" + campo.Nome());
    return identificador ? OrdemPor(*identificador) : TSql();
}

QStringList TTabela::Opcoes(const QString& coluna) const {
    QStringList opcoes;
    for (const TListaFicha& lista : Ficha.Opcoes) {
        if (!Iguais(lista.Coluna, coluna) || !ValemCondicoes(lista.Condicoes, contexto_)) continue;
        for (const QString& item : lista.Itens) opcoes << contexto_.Texto(item).split(';');
    }
    return opcoes;
}

}  // namespace torvic
