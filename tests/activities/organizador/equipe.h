/*
 * Gives the activity tests a common team and the means to act as one of its members. The
 * constructor adds three colleagues to the user set up by the base class and fixes the counter, so
 * that numbers are predictable; the helpers switch users, build a sample activity and read tables
 * back as text.
 */
#pragma once

#include "activities/dados/criacao.h"
#include "core/estado/variaveis.h"
#include "support/consultas.h"
#include "support/usuario.h"

namespace torvic {

/// ANA, the supervisor, has three colleagues with a login.
class TTesteDeAtividades : public TTesteComUsuario {
protected:
    TTesteDeAtividades() {
        Sql("update vendedor set setor='Diretoria' where apelido='ANA'");
        Sql("insert into vendedor (id_vendedor,apelido,nome,setor,direitosenha) values "
            "(11,'BRUNO','BRUNO LIMA','Financeiro','x'),(12,'CARLA','CARLA DIAS','Financeiro','x'),"
            "(13,'MARIANA','MARIANA REIS','Vendas','x')");
        Sql("update contador set quilar=122");
    }

    /// An ordinary user takes the keyboard, with ANA's rights.
    static void PassaPara(const QString& apelido) {
        // Name, id and type change together, because code under test may go by any of them.
        Variaveis.UsuarioAtivo = apelido;
        Variaveis.IdUsuario = Valor({"select id_vendedor from vendedor where apelido=?", apelido});
        Variaveis.TipoUsuarioAtivo = "USUARIO";
    }

    static TNovaAtividade ParaBruno() {
        return {.Cliente = "PADARIA CENTRAL",
                .ResumoProblema = "Cobrar",
                .Problema = "Ligar para o cliente",
                .Responsavel = "BRUNO",
                .Copias = {"CARLA"}};
    }

    static QStringList Linhas(const TSql& sql) { return TextosDasLinhas(TcDb->Rede.Consulta(sql)); }

    /// Each follow-up as "BRUNO lc-": seen, aware, not ended.
    static QStringList Situacoes(const QString& tabela = "andamat") {
        // The order is that of insertion, so the creator's row comes first. The table's name goes
        // in as an identifier, not as text.
        return Linhas(
            {"select concat(atendente,' ',if(lido>0,'l','-'),if(ciente>0,'c','-'),if(fim>0,'f','-')) from ? "
             "order by recno",
             Identificador(tabela)});
    }

    // The number of the first activity created, since the counter starts at 122.
    const QString numero_ = "AT-00000123/a0";
};

}  // namespace torvic
