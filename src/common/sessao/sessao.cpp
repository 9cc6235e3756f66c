#include "common/sessao/sessao.h"

#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "db/ocupacao.h"
#include "db/relogio.h"
#include "platform/system/maquina.h"

namespace torvic {
namespace {

constexpr char Liberada[] = "qtde=0,micro='',serial='',setor='',sistema='',dataatividade=null,parada='N'";

/// When the user came in.
TDataHora entrada;

/// The user's row; none when they were deleted. Somebody who was registered since then may have been given their id.
TResultado LeFicha() {
    return LeSql(
        {"select apelido,nome,demissao from vendedor where id_vendedor=? and not coalesce(inclusao>?,0) order by recno "
         "limit 1",
         Variaveis.IdUsuario, entrada});
}

/// The user's row of this module, else a released one; 0 when there is neither.
qint64 LinhaDoUsuario() {
    return LeSql({"select recno from usuario where usuario=? and coalesce(sistema,'') in (?,'') "
                  "order by sistema desc,recno limit 1",
                  Variaveis.UsuarioAtivo, Variaveis.NomeModulo})
        .Valor()
        .Inteiro();
}

TSql ColunasDaSessao(TDataHora agora) {
    const TVariaveis& v = Variaveis;
    TSql colunas{
        "sistema=?,qtde=1,parada='N',maquina=?,empresa=?,usuario=?,id_vendedor=?,versao=?,micro=?,serial=?,data=?,"
        "dataatividade=?,logoff=null,setor=?,sexo=?,tipo=?",
        v.NomeModulo,
        v.CodigoMaquina,
        v.EmpresaPadrao,
        v.UsuarioAtivo,
        v.IdUsuario.toLongLong(),
        v.VersaoSistema,
        NomeDoMicro(),
        v.IdentidadeMaquina,
        agora,
        agora,
        v.SetorUsuario,
        v.SexoUsuario,
        v.TipoUsuarioAtivo};
    for (const char* nome : {"foto", "foto48x48", "foto32x32", "foto22x22"}) {
        const TSql foto = Identificador(nome);
        colunas += {",?=(select v.? from vendedor v where v.apelido=? limit 1)", foto, foto, v.UsuarioAtivo};
    }
    return colunas;
}

TSql TomadaDaSessao(TDataHora agora) {
    const qint64 recno = LinhaDoUsuario();
    return recno ? TSql{"update usuario set ? where recno=?", ColunasDaSessao(agora), recno}
                 : TSql{"insert into usuario set ?", ColunasDaSessao(agora)};
}

}  // namespace

TSql DeQuemSaiu() {
    return "exists (select 1 from vendedor v where v.apelido=usuario.usuario and (v.demissao<>0 or "
           "coalesce(v.direitosenha,'')=''))";
}

bool SegueUsuario() {
    TVariaveis& v = Variaveis;
    if (v.UsuarioAtivo.isEmpty() || v.IdUsuario.isEmpty()) return true;
    const TResultado pessoa = LeFicha();
    if (pessoa.Vazio() || pessoa[0]["apelido"].Vazio()) return false;
    v.UsuarioAtivo = pessoa[0]["apelido"].Texto();
    v.NomeCompletoUsuario = pessoa[0]["nome"].Texto();
    return true;
}

void AtivaSessaoUsuario() {
    const TDataHora agora = DataHoraServidor();
    // Tidying other people's rows must not keep this user out.
    SePuder([&] { GravaSql({"delete from usuario where ?", DeQuemSaiu()}); });
    // The row stays, since it may carry a supervisor's block.
    SePuder([&] {
        GravaSql(
            {"update usuario set versao='',? where usuario in "
             "(select apelido from vendedor where ? between feriasinicio and feriasfim)",
             TSql(Liberada), agora.Data});
    });
    SePuder([&] {
        GravaSql({"update usuario set versao='',? where dataatividade<?", TSql(Liberada),
                  agora.MaisSegundos(-SegundosOcioso)});
    });
    // The clock may have been ahead when the user was registered.
    entrada = std::max(
        agora,
        LeSql({"select max(inclusao) from vendedor where id_vendedor=?", Variaveis.IdUsuario}).Valor().DataHora());
    GravaSql(TomadaDaSessao(agora));
    IdentificaSessao();
}

void RenovaSessaoUsuario() {
    const TVariaveis& v = Variaveis;
    if (v.UsuarioAtivo.isEmpty()) return;
    SegueUsuario();
    // The messenger shows nobody who has left, though their program may still be open.
    if (const TResultado ficha = LeFicha(); ficha.Vazio() || !ficha[0]["demissao"].Data().Vazia()) return;
    const TDataHora agora = DataHoraServidor();
    if (GravaSql({"update usuario set dataatividade=?,empresa=?,maquina=? where usuario=? and sistema=?", agora,
                  v.EmpresaPadrao, v.CodigoMaquina, v.UsuarioAtivo, v.NomeModulo}) == 0) {
        GravaSql(TomadaDaSessao(agora));
        IdentificaSessao();
    }
}

void RegistraLogoff() {
    if (Variaveis.UsuarioAtivo.isEmpty()) return;
    // No failure here keeps the user from leaving: an idle row is released by a later login.
    SePuder([] {
        SegueUsuario();
        GravaSql({"update usuario set logoff=?,? where usuario=? and sistema=?", DataServidor(), TSql(Liberada),
                  Variaveis.UsuarioAtivo, Variaveis.NomeModulo});
        // The row that carries a supervisor's block is the one to keep.
        std::vector<qint64> liberadas = LeSql({"select recno from usuario where usuario=? and coalesce(sistema,'')='' "
                                               "and dataatividade is null order by bloqueio<=>'S',recno",
                                               Variaveis.UsuarioAtivo})
                                            .Inteiros();
        if (liberadas.size() < 2) return;
        liberadas.pop_back();
        GravaSql({"delete from usuario where recno in (?)", liberadas});
    });
}

}  // namespace torvic
