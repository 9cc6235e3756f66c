#include "common/sessao/listas.h"

#include <algorithm>

#include "common/sessao/alcance.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "platform/maiusculas.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

bool EhRevenda() {
    return Variaveis.TipoUsuarioAtivo == "Revenda";
}

/// The active ones. Without rows in `visiemp` a user sees the whole group.
TResultado EmpresasDoUsuario() {
    if (EhRevenda()) {
        return LeSql("select 'Revenda' descricao,min(id_empresa) id_empresa from empresa where descricao='Revenda'");
    }
    const TSql ativa = "trim(coalesce(ativo,'')) in ('','S')";
    if (!Existe("visiemp", "apelido", Variaveis.UsuarioAtivo)) {
        return LeSql({"select descricao,id_empresa from empresa where ? order by descricao",
                      TSql(ativa).E(DeEmpresaVisivel("descricao"))});
    }
    return LeSql(
        {"select v.descricao,e.id_empresa from visiemp v left join empresa e using (descricao) "
         "where v.apelido=? and ? order by v.recno",
         Variaveis.UsuarioAtivo, ativa});
}

}  // namespace

QString NomeDeAcesso(const QString& apelido) {
    const QString capitalizado = PrimeiraMaiuscula(apelido);
    return Iguais(capitalizado, apelido.trimmed()) ? capitalizado : apelido.trimmed();
}

TSql ComSenha() {
    return {"direitosenha<>'' and ?", SemData("demissao")};
}

TSql PodemEntrar(const TSql& dia) {
    return {
        "? and not coalesce((ostrelainiciodesativar is null or ostrelainiciodesativar<=?) and "
        "?<=ostrelafimdesativar,0)",
        ComSenha(), dia, dia};
}

QStringList MontaUsuarios(TData hoje) {
    const TSql supervisor = "tipousuario='SUPERVISOR'";
    TSql podem = PodemEntrar({"?", hoje});
    if (!Existe("vendedor", TSql(podem).E(supervisor))) podem.Ou(ComSenha().E(supervisor));
    QStringList nomes;
    for (const QString& apelido : LeSql({"select apelido from vendedor where ?", podem}).Textos())
        nomes << NomeDeAcesso(apelido);
    std::ranges::sort(nomes, {}, ParaBusca);
    return nomes;
}

void MontaEmpresasVisiveis() {
    AtualizaAlcance();
    OfereceEmpresas();
}

void OfereceEmpresas() {
    const QStringList grupo =
        EhRevenda()
            ? QStringList()
            : LeSql("select descricao from empresa where ativo<>'N' or ativo is null order by descricao").Textos();
    QStringList visiveis;
    std::vector<TSql> linhas;
    for (const TLinha& empresa : EmpresasDoUsuario()) {
        visiveis << EmMaiusculas(empresa["descricao"].Texto());
        linhas.push_back({"(?,?)", empresa["id_empresa"], empresa["descricao"]});
    }
    Variaveis.EmpresaVisivel = visiveis;
    Variaveis.EmpresaGrupo.clear();
    for (const QString& empresa : grupo) Variaveis.EmpresaGrupo << EmMaiusculas(empresa);

    const QString tabela = TabelaDaMaquina("tempempresav");
    LimpaTabela(tabela);
    if (linhas.empty()) return;
    GravaSql({"insert into ? (id_empresa,descricao) values ?", Identificador(tabela), linhas}, TcDb->Tmp);
}

bool FiltrarEmpresa(const QString& empresa) {
    return Variaveis.EmpresaVisivel.contains(empresa, Qt::CaseInsensitive);
}

}  // namespace torvic
