#include "common/sessao/listas.h"

#include <algorithm>

#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/schema/maquina.h"
#include "platform/maiusculas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Without rows in `visiemp` a user sees the whole group.
QStringList EmpresasDoUsuario() {
    const QStringList grupo =
        LeSql("select descricao from empresa where ativo<>'N' or ativo is null order by descricao").Textos();
    for (const QString& empresa : grupo) Variaveis.EmpresaGrupo << EmMaiusculas(empresa);
    const TResultado proprias = LeSql({"select descricao from visiemp where apelido=?", Variaveis.UsuarioAtivo});
    return proprias.Vazio() ? grupo : proprias.Textos();
}

}  // namespace

QString NomeDeAcesso(const QString& apelido) {
    const QString capitalizado = PrimeiraMaiuscula(apelido);
    return Iguais(capitalizado, apelido.trimmed()) ? capitalizado : apelido.trimmed();
}

QStringList MontaUsuarios() {
    QStringList nomes;
    for (const TLinha& usuario :
         TentaAbrirArquivo("select apelido,ostrelainiciodesativar,ostrelafimdesativar from vendedor "
                           "where (demissao is null or demissao=0) and direitosenha<>''")) {
        const bool ausente = usuario[1].Data() <= Variaveis.DataHoje && Variaveis.DataHoje <= usuario[2].Data();
        if (!ausente) nomes << NomeDeAcesso(usuario[0].Texto());
    }
    std::ranges::sort(nomes, {}, ParaBusca);
    return nomes;
}

void MontaEmpresasVisiveis() {
    Variaveis.EmpresaVisivel.clear();
    Variaveis.EmpresaGrupo.clear();
    const QString tabela = TabelaDaMaquina("tempempresav");
    LimpaTabela(tabela);

    const bool revenda = Variaveis.TipoUsuarioAtivo == "Revenda";
    for (const QString& nome : revenda ? QStringList{"Revenda"} : EmpresasDoUsuario()) {
        const TLinha empresa = LeSql({"select ativo,id_empresa from empresa where descricao=?", nome}).Primeira();
        const QString ativo = Apara(empresa["ativo"].Texto());
        if (!revenda && !ativo.isEmpty() && ativo != "S") continue;
        Variaveis.EmpresaVisivel << EmMaiusculas(nome);
        GravaSql(
            {"insert into ? (id_empresa,descricao) values (?,?)", Identificador(tabela), empresa["id_empresa"], nome},
            TcDb->Tmp);
    }
}

bool FiltrarEmpresa(const QString& empresa) {
    return Variaveis.EmpresaVisivel.contains(empresa, Qt::CaseInsensitive);
}

}  // namespace torvic
