#include "common/sessao/alcance.h"

#include "common/chaves/direitos.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/mudanca.h"
#include "common/titulos/vinculo.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/maiusculas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TSql Coluna(const QString& tabela, const char* coluna) {
    return Identificador(tabela + '.' + coluna);
}

/// An exchange also brings clients of companies that are not registered here, which nobody can have ticked. A branch
/// may have registered only its own.
TSql SoDaEmpresa(const QString& nome) {
    if (!Variaveis.SoEmpresasMarcadas) return {};
    QStringList visiveis{""};
    for (const auto& [recno, empresa] : Variaveis.Empresas)
        if (!EmpresaOculta(empresa)) visiveis << empresa;
    return {"coalesce(?,'') in (?)", Coluna(nome, "empresa"), visiveis};
}

/// Whoever wrote a title last answers for it, and for the shares that the program made of it and signed itself.
TSql DoOperador(const QString& tabela, const QString& nome) {
    if (TemDireito("cprverusuariologado")) return {};
    // Sought title by title: a list of all of the user's would be read for each statement.
    return {"if(?=?,(select dono.operador from ? dono where dono.id_titulo=? limit 1),?)<=>?",
            Coluna(nome, "operador"),
            OperadorAutomatico,
            Identificador(tabela),
            Coluna(nome, "id_origem"),
            Coluna(nome, "operador"),
            Variaveis.UsuarioAtivo};
}

TSql DeTitulo(const QString& nome) {
    return SoDaEmpresa(nome).E(DoOperador("recpag", nome));
}

TSql DeArquivado(const QString& nome) {
    return SoDaEmpresa(nome).E(DoOperador("hstconta", nome));
}

/// An agreement's rows bear no user, but the titles that it made do. A row that somebody typed has neither.
TSql DeAcordo(const QString& nome) {
    TSql daPessoa;
    for (const char* tabela : {"recpag", "hstconta"}) {
        const TSql doOperador = DoOperador(tabela, tabela);
        if (doOperador.Vazio()) break;
        daPessoa.Ou({"exists (select 1 from ? where ?=? and ?)", Identificador(tabela), Coluna(tabela, "id_titulo"),
                     Coluna(nome, "id_titulo"), doOperador});
    }
    if (!daPessoa.Vazio()) {
        daPessoa.Ou(
            {"(? is null and coalesce(?,'') not like 'CO-%')", Coluna(nome, "id_titulo"), Coluna(nome, "documento")});
    }
    return SoDaEmpresa(nome).E(daPessoa);
}

TSql DoVendedor(const QString& nome) {
    if (TemDireito("cliveroutrovendedor")) return {};
    return {"coalesce(?,'') in ('',?)", Coluna(nome, "vendedor"), Variaveis.NomeCompletoUsuario};
}

TSql DeCliente(const QString& nome) {
    return SoDaEmpresa(nome).E(DoVendedor(nome));
}

/// What was said to another seller's client is seen by whoever wrote it down. A client of that name in another company
/// does not hide what was said to one whom the user sees.
TSql DeCobranca(const QString& nome) {
    const TSql doVendedor = DoVendedor("cliente");
    if (doVendedor.Vazio()) return SoDaEmpresa(nome);
    return SoDaEmpresa(nome).E(
        {"(?<=>? or not exists (select 1 from cliente where cliente.fantasia=? and not ?) or exists (select 1 from "
         "cliente where cliente.id_cliente=? and ?))",
         Coluna(nome, "operador"), Variaveis.UsuarioAtivo, Coluna(nome, "cliente"), doVendedor,
         Coluna(nome, "id_cliente"), doVendedor});
}

TSql DeContato(const QString& nome) {
    const TSql doCliente = DeCliente("cliente");
    if (doCliente.Vazio()) return {};
    return {
        "(exists (select 1 from cliente where cliente.fantasia=? and ?) and not exists (select 1 from cliente where "
        "cliente.fantasia=? and cliente.id_cliente=? and not (?)))",
        Coluna(nome, "fantasia"),
        doCliente,
        Coluna(nome, "fantasia"),
        Coluna(nome, "id_cliente"),
        doCliente};
}

TSql AEmpresa(const QString& nome) {
    return DeEmpresaVisivel(nome + ".descricao");
}

constexpr struct {
    const char* Tabela;
    TSql (*Condicao)(const QString& nome);
    /// What reading more than the name takes.
    const char* Direito = nullptr;
} Limitadas[] = {
    {"recpag", DeTitulo},
    {"hstconta", DeArquivado},
    {"bordero", DeAcordo},
    {"hstcobra", SoDaEmpresa},
    {"cliente", DeCliente, "aeivercliente"},
    {"clipot", DeCliente, "clientepotencialver"},
    {"contat", DeContato, "aeivercliente"},
    {"fornec", SoDaEmpresa},
    {"ocorreu", DeCobranca},
    {"ocorreuhst", DeCobranca},
    {"empresa", AEmpresa},
};

}  // namespace

TSql Visiveis(const QString& tabela, const QString& nome) {
    // Nothing limits the work that the program does with nobody logged in.
    if (Variaveis.UsuarioAtivo.isEmpty()) return {};
    for (const auto& limitada : Limitadas) {
        if (Iguais(tabela, limitada.Tabela)) return limitada.Condicao(nome);
    }
    return {};
}

TSql Legiveis(const QString& tabela, const QString& nome) {
    for (const auto& limitada : Limitadas) {
        if (limitada.Direito && Iguais(tabela, limitada.Tabela) && !TemDireito(limitada.Direito)) return "false";
    }
    return Visiveis(tabela, nome);
}

QString NomeAtualDaEmpresa(const QString& nome) {
    const QHash<QString, QString>& renomeadas = Variaveis.EmpresasRenomeadas;
    QString atual = EmMaiusculas(nome);
    for (auto nova = renomeadas.constFind(atual); nova != renomeadas.cend(); nova = renomeadas.constFind(atual))
        atual = *nova;
    return atual;
}

TSql DeEmpresaVisivel(const QString& coluna) {
    if (Variaveis.EmpresaOculta.isEmpty()) return {};
    return {"coalesce(?,'') not in (?)", Identificador(coluna), Variaveis.EmpresaOculta};
}

TSql DeEmpresaAtiva(const QString& coluna) {
    return {"? in (?)", Identificador(coluna), Variaveis.EmpresaVisivel};
}

bool EmpresaOculta(const QString& empresa) {
    return Variaveis.EmpresaOculta.contains(empresa, Qt::CaseInsensitive);
}

bool FichaVisivel(const QString& tabela, const QString& fantasia) {
    return Existe(tabela, TSql{"fantasia=?", fantasia}.E(Visiveis(tabela)));
}

bool FichaVisivel(const QString& tabela, const QString& fantasia, const QString& empresa) {
    const TSql visiveis = Visiveis(tabela);
    return visiveis.Vazio() ? Existe(tabela, "fantasia", fantasia)
                            : Existe(tabela, FichaChamada(tabela, "fantasia", fantasia, empresa).E(visiveis));
}

bool FichaOculta(const QString& tabela, const QString& fantasia, const QString& empresa) {
    return !Visiveis(tabela).Vazio() && Existe(tabela, "fantasia", fantasia) &&
           !(empresa.isEmpty() ? FichaVisivel(tabela, fantasia) : FichaVisivel(tabela, fantasia, empresa));
}

QString AvisoDeOculta(const QString& fantasia) {
    return ", [" + fantasia + "] é de outra empresa ou de outro vendedor, e você não tem direito a ver o cadastro !!!";
}

TTituloOculto::TTituloOculto()
    : TErro(
          "Entre os lançamentos há algum de outra empresa ou de outro usuário, que você não tem direito a ver. Nada "
          "foi gravado.") {
    TitulosMudaram();  // a window that shows one was opened before a colleague took it over
}

void ExigeVisiveis(const QString& tabela, const TSql& condicao) {
    const TSql visiveis = Visiveis(tabela);
    if (!visiveis.Vazio() && Existe(tabela, {"(?) and not (?)", condicao, visiveis})) throw TTituloOculto();
}

}  // namespace torvic
