#pragma once

#include <tuple>

#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "support/consultas.h"

namespace torvic {

/// FILIAL, whose client, supplier, account, cards and titles bear the names of MATRIZ's and are older, so that whatever
/// forgets the company takes hers. Windows offer MATRIZ alone, until `MontaEmpresasVisiveis`.
inline void CriaFilial() {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    Sql("insert into cliente (fantasia,nome,empresa,cgc,endereco,foneresidencial,multa,juros) values "
        "('ACME','ACME DA FILIAL','FILIAL','12.345.678/0001-95','Rua da Filial','9999-9999',20,1)");
    Sql("insert into fornec (fantasia,nome,empresa,cgc) values "
        "('FORNEC','FORNEC DA FILIAL','FILIAL','12.345.678/0001-95')");
    Sql("insert into conta (ativa,clienteconta,empresa,tipo) values ('S','CAIXA','FILIAL','C')");
    Sql("insert into formapag (ativo,descricao,empresa,administracao,dias) select 'S',descricao,'FILIAL',20,90 from "
        "formapag where administracao>0");
    // Each kind of title, numbered below those that the tests enter.
    for (const auto& [numero, tipo, parte] :
         {std::tuple{1, "1", "FORNEC"}, {2, "2", "ACME"}, {3, "3", "FORNEC"}, {4, "4", "ACME"}}) {
        Sql(
            {"insert into recpag set recno=-?,id_titulo=7000+?,tipo=?,cliente=?,empresa='FILIAL',documento='NF1',"
             "datadocumento='2024-01-10',datavencimento='2024-03-10',valorprevisto=7000,clienteconta='CAIXA',"
             "operador='ANA',tipolancamento='NORMAL',conciliado='NÃO'",
             numero, numero, tipo, parte});
    }
    Sql("update recpag set datapagamento=datavencimento,valorreal=valorprevisto,"
        "situacao=concat('P',datavencimento,' 00:00:00') where tipo in ('3','4')");
    MontaEmpresasVisiveis();
    Variaveis.EmpresaVisivel = {"MATRIZ"};
}

}  // namespace torvic
