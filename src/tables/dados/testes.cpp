#include <algorithm>

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/tabelas/referencias.h"
#include "core/conversao/numeros.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"
#include "tables/dados/regras.h"

namespace torvic {
namespace {

using TAchado = std::optional<QString>;

TAchado Se(bool condicao) {
    return condicao ? TAchado(QString()) : std::nullopt;
}

/// The further columns that must equal the row's. An empty one also equals null.
TSql MesmosValores(const std::vector<TParColunas>& pares, const TContextoTabela& contexto) {
    TSql condicao;
    for (const auto& [alheia, propria] : pares) {
        const TValor valor = contexto.Valor(propria);
        const TSql coluna = Identificador(alheia);
        condicao.E(valor.Vazio() ? TSql{"coalesce(?,'')=''", coluna} : TSql{"?=?", coluna, valor});
    }
    return condicao;
}

TAchado Procura(const TTesteRegra& teste, const TValor& valor, const TContextoTabela& contexto) {
    const TLugarTabela lugar = LugarDaTabela(teste.Alvo.Tabela);
    const TResultado linhas =
        ProcuraUso(lugar.Conexao, {lugar.Nome, teste.Alvo.Coluna, MesmosValores(teste.Com, contexto)}, valor,
                   teste.Lendo.isEmpty() ? QStringList{"recno"} : teste.Lendo);
    if (linhas.Vazio()) return {};
    QStringList lidos;
    for (const QString& coluna : teste.Lendo) lidos << linhas.Primeira()[coluna].Texto();
    return lidos.join("  ");
}

/// Only the first row with the value counts, so that one of two old duplicates can still be saved.
bool OutroRegistroTem(const TTesteRegra& teste, const TValor& valor, const TContextoTabela& contexto) {
    const TDataset& dados = *contexto.Linha;
    const TSql condicao = TSql{"?=?", Identificador(teste.Sujeito), valor}.E(MesmosValores(teste.Com, contexto));
    const TValor primeiro =
        LeSql({"select min(recno) from ? where ?", Identificador(dados.Tabela()), condicao}, *dados.Conexao()).Valor();
    return !primeiro.Nulo() && primeiro.Inteiro() != dados.Recno();
}

/// The list of titles in which the value is used.
TAchado LugarDoTitulo(const TTesteRegra& teste, const TValor& valor) {
    static const QHash<QString, QString> lugares{
        {"1", "Contas a Pagar"},    {"2", "Contas a Receber"}, {"3", "Contas Pagas"},  {"4", "Contas Recebidas"},
        {"5", "Comissões a Pagar"}, {"6", "Comissões Pagas"},  {"8", "Fundos perdido"}};
    const TSql tipos = teste.Argumento.isEmpty() ? TSql("tipo<>''") : TSql{"tipo in (?)", teste.Argumento.split(',')};
    const TResultado titulo = ProcuraUso(TcDb->Rede, {teste.Alvo.Tabela, teste.Alvo.Coluna, tipos}, valor, {"tipo"});
    if (titulo.Vazio()) return {};
    return lugares.value(titulo.Valor().Texto(), titulo.Valor().Texto());
}

TAchado PrimeiroContido(const QString& caracteres, const QString& texto) {
    for (const QChar caractere : caracteres) {
        if (texto.contains(caractere)) return QString(caractere);
    }
    return {};
}

TAchado Consulta(const TSql& sql) {
    const TResultado linhas = LeSql(sql);
    return linhas.Vazio() ? TAchado() : linhas.Valor().Texto();
}

bool Compara(const TValor& valor, const QString& operador, double limite) {
    const double numero = valor.EhNumero() ? valor.Real() : TextoParaReal(valor.Texto());
    return operador.contains(numero < limite ? '<' : numero > limite ? '>' : '=');
}

TAchado Testa(const TTesteRegra& teste, const TContextoTabela& contexto) {
    const TValor valor = teste.Sujeito.isEmpty() ? TValor() : contexto.Valor(teste.Sujeito);
    const QString texto = valor.Texto();
    const bool branco = texto.trimmed().isEmpty();
    const auto igualA = [&](const QString& coluna) { return Iguais(texto, contexto.Valor(coluna).Texto()); };
    switch (teste.Tipo) {
        case TTipoTeste::Sempre: return Se(true);
        case TTipoTeste::Branco: return Se(branco);
        case TTipoTeste::Preenchido: return Se(!branco);
        case TTipoTeste::Contem: return PrimeiroContido(teste.Argumento, texto);
        case TTipoTeste::ForaDe: return Se(!teste.Argumento.split(',').contains(texto));
        case TTipoTeste::Entre: return Se(!branco && std::ranges::any_of(teste.Argumento.split(','), igualA));
        case TTipoTeste::Igual: return Se(Iguais(texto, contexto.Texto(teste.Argumento)));
        case TTipoTeste::DentroDe: return Se(!branco && teste.Argumento.contains(texto, Qt::CaseInsensitive));
        case TTipoTeste::Numero: return Se(Compara(valor, teste.Operador, teste.Argumento.toDouble()));
        case TTipoTeste::Repetido: return Se(OutroRegistroTem(teste, valor, contexto));
        case TTipoTeste::Ausente: return Se(!branco && !Procura(teste, valor, contexto));
        case TTipoTeste::Usado: return Procura(teste, valor, contexto);
        case TTipoTeste::EmTitulo: return branco ? TAchado() : LugarDoTitulo(teste, valor);
        case TTipoTeste::Encontra: return Consulta(contexto.Sql(teste.Argumento));
        case TTipoTeste::Mudou:
            return Se(!contexto.Linha->Incluindo() && contexto.Linha->Campo(teste.Sujeito).Alterado());
        case TTipoTeste::Digitado: return Se(contexto.Linha->Campo(teste.Sujeito).Alterado());
        case TTipoTeste::Incluindo: return Se(contexto.Linha->Incluindo());
        case TTipoTeste::Interruptor: return Se(ConfigAtiva(teste.Argumento));
        case TTipoTeste::Direito: return Se(TemDireito(teste.Argumento));
    }
    return {};
}

}  // namespace

std::optional<QString> TestaRegra(const TTesteRegra& teste, const TContextoTabela& contexto) {
    const TAchado achado = Testa(teste, contexto);
    return teste.Negado ? Se(!achado) : achado;
}

bool ValemCondicoes(const TCondicoesRegra& condicoes, const TContextoTabela& contexto) {
    return std::ranges::all_of(condicoes,
                               [&](const TTesteRegra& teste) { return TestaRegra(teste, contexto).has_value(); });
}

}  // namespace torvic
