#pragma once

#include "db/conexoes.h"
#include "finance/titulos/titulo.h"

namespace torvic {

/// Inserts the title and returns it as stored.
inline TTitulo Gravado(const TTitulo& titulo) {
    return LeTitulos({InsereTitulo(titulo)}).front();
}

/// Those columns of the titles, joined by "|", one title a line in the order of insertion.
inline QStringList ColunasDosTitulos(const TSql& colunas, const TSql& condicao = "true") {
    const TResultado linhas = TcDb->Rede.Consulta({"select ? from recpag where ? order by recno", colunas, condicao});
    QStringList textos;
    for (const TLinha& linha : linhas) {
        QStringList valores;
        for (int i = 0; i < std::ssize(linhas.Colunas()); ++i) valores << linha[i].Texto();
        textos << valores.join('|');
    }
    return textos;
}

/// While it lives, the server refuses to insert a title of that expected value.
class TInsercaoRecusada {
public:
    explicit TInsercaoRecusada(TMoeda valor) {
        TcDb->Rede.Executa({"alter table recpag add constraint recusa check (valorprevisto<>?)", valor});
    }
    ~TInsercaoRecusada() { TcDb->Rede.Executa("alter table recpag drop constraint recusa"); }
};

}  // namespace torvic
