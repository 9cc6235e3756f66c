#pragma once

#include "db/conexoes.h"
#include "db/schema/identidades.h"
#include "finance/titulos/titulo.h"
#include "support/consultas.h"

namespace torvic {

/// Inserts the title and returns it as stored.
inline TTitulo Gravado(const TTitulo& titulo) {
    return LeTitulos({InsereTitulo(titulo)}).front();
}

/// Those columns of the titles, joined by "|", one title a line in the order of insertion.
inline QStringList ColunasDosTitulos(const TSql& colunas, const TSql& condicao = "true") {
    return TextosDasLinhas(TcDb->Rede.Consulta({"select ? from recpag where ? order by recno", colunas, condicao}));
}

/// Ties the stored titles by their texts, as rows that an older workstation wrote.
inline void VinculaPelosTextos() {
    TcDb->Rede.Executa("update recpag set id_titulo=null,id_origem=null,vinculo=null where recno>0");
    VinculaTitulos();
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
