#pragma once

#include "common/sessao/listas.h"
#include "support/consultas.h"

namespace torvic {

/// FILIAL, whose client, supplier, account and cards bear the names of MATRIZ's and are older, so that whatever
/// forgets the company takes hers.
inline void CriaFilial() {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    Sql("insert into cliente (fantasia,nome,empresa,cgc,endereco,foneresidencial,multa,juros) values "
        "('ACME','ACME DA FILIAL','FILIAL','12.345.678/0001-95','Rua da Filial','9999-9999',20,1)");
    Sql("insert into fornec (fantasia,nome,empresa,cgc) values "
        "('FORNEC','FORNEC DA FILIAL','FILIAL','12.345.678/0001-95')");
    Sql("insert into conta (ativa,clienteconta,empresa,tipo) values ('S','CAIXA','FILIAL','C')");
    Sql("insert into formapag (ativo,descricao,empresa,administracao,dias) select 'S',descricao,'FILIAL',20,90 from "
        "formapag where administracao>0");
    MontaEmpresasVisiveis();
}

}  // namespace torvic
