#pragma once

#include <QStringList>
#include <vector>

#include "base/data.h"
#include "platform/sql/sql.h"

/// What a request to archive, or to bring back, means in tables and conditions.
namespace torvic {

enum class TSentido { Enviar, Trazer };

enum class TAssunto { Contas, Movimento, Caixa, Producao, Agenda, Tratamentos, Danfe };

/// The kinds of title, document or chart that can be asked for, as the user reads them.
QStringList TiposDoAssunto(TAssunto assunto);

struct TPedidoDeArquivo {
    TSentido Sentido = TSentido::Enviar;
    TAssunto Assunto = TAssunto::Contas;
    /// Of `TiposDoAssunto`.
    QStringList Tipos;
    /// Documents of any type, listed or not.
    bool TodosOsTipos = false;
    /// Only for sending titles.
    bool ApenasConciliado = false;
    /// Empty for all.
    QString Empresa;
    /// Both days are included.
    TData Inicio;
    TData Fim;
};

/// How lines name their head.
enum class TLigacao { NumeroEEmpresa, NumeroEEmpresaSeTiver, Numero };

struct TItensDoPlano {
    QString Origem;
    QString Destino;
    QString Etapa;
    TLigacao Ligacao = TLigacao::NumeroEEmpresa;
    /// Its `id_produto` is the `recno` of a line of the first table of items.
    bool ApontaProduto = false;
};

/// The rows of one table, and the lines that go with them.
struct TPassoDoPlano {
    QString Origem;
    QString Destino;
    TSql Condicao;
    QString Etapa;
    std::vector<TItensDoPlano> Itens = {};
};

struct TPlano {
    /// For the log.
    TSql Condicao;
    std::vector<TPassoDoPlano> Passos;
};

/// Throws `TErro` when the period lacks a day or is reversed. No type asked for matches no row.
TPlano MontaPlano(const TPedidoDeArquivo& pedido);

}  // namespace torvic
