#include "common/sessao/alcance.h"

#include "common/chaves/direitos.h"
#include "common/sessao/carga.h"
#include "common/sessao/filial.h"
#include "common/sessao/listas.h"
#include "common/sessao/sessao.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/mudanca.h"
#include "common/titulos/vinculo.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/se_puder.h"
#include "db/schema/maquina.h"
#include "platform/maiusculas.h"
#include "platform/sql/transacao.h"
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

/// Changes the companies that windows offer. They may offer a former name for a while, but no work stops for it.
void AjustaOferecidas(const TSql& comando) {
    SePuder([&] { GravaSql(comando, TcDb->Tmp); });
}

/// Another workstation has renamed a company that this session holds by its name.
void TrocaEmpresa(const QString& antiga, const QString& nova) {
    for (QString* emUso : {&Variaveis.EmpresaPadrao, &Variaveis.EmpresaCedida}) {
        if (Iguais(*emUso, antiga)) *emUso = nova;
    }
    TConfiguracoes& c = Configuracoes;
    for (const auto& [empresa, codigo] :
         {std::pair(&c.EmpresaMatriz, &c.MatrizFtp), {&c.EmpresaFilial, &c.FilialFtp}}) {
        if (!Iguais(*empresa, antiga)) continue;
        *empresa = nova;
        *codigo = CodigoNaTroca(nova);
    }
    for (QStringList* lista : {&Variaveis.EmpresaVisivel, &Variaveis.EmpresaGrupo}) {
        for (QString& empresa : *lista) {
            if (Iguais(empresa, antiga)) empresa = EmMaiusculas(nova);
        }
    }
    AjustaOferecidas(
        {"update ? set descricao=? where descricao=?", Identificador(TabelaDaMaquina("tempempresav")), nova, antiga});
    Variaveis.EmpresasRenomeadas[EmMaiusculas(antiga)] = EmMaiusculas(nova);
    Variaveis.EmpresasRenomeadas.remove(EmMaiusculas(nova));
}

/// The company in use gives way when it is kept from the user or closed, and returns when they can work in it again.
void CedeOuRetomaEmpresa() {
    const QString emUso = Variaveis.EmpresaPadrao, cedida = Variaveis.EmpresaCedida;
    if (!cedida.isEmpty() && FiltrarEmpresa(cedida)) return UsaEmpresa(cedida);
    if (emUso.isEmpty() || FiltrarEmpresa(emUso)) return;
    UsaEmpresa(emUso);
    Variaveis.EmpresaCedida = PrimeiroPreenchido({cedida, emUso});
}

/// The limits have changed since the session last followed them.
bool porSeguir = false;
/// Only the firm's companies have.
bool porOferecer = false;

void SegueAlcance() {
    if (!porSeguir && !porOferecer) return;
    const bool mudouLimite = porSeguir;
    SePuder([] {
        OfereceEmpresas();
        porOferecer = false;
    });
    // Whoever goes over to another branch works there at once, and new clients do not go to a closed company.
    SePuder([] {
        CedeOuRetomaEmpresa();
        porSeguir = false;
    });
    if (mudouLimite) AlcanceMudou();
}

/// Returns whether any was added, renamed, closed, reopened or deleted since the last reading.
bool SegueEmpresas(const TResultado& cadastro) {
    std::map<qint64, QString> agora;
    qint64 ativas = 0;
    for (const TLinha& empresa : cadastro) {
        agora[empresa["recno"].Inteiro()] = empresa["descricao"].Texto();
        ativas += empresa["ativa"].Inteiro();
    }
    const bool outrasAtivas = std::exchange(Variaveis.EmpresasAtivas, ativas) != ativas;
    const QStringList nomes = cadastro.Textos(1);
    const std::map<qint64, QString> antes = std::exchange(Variaveis.Empresas, agora);
    for (const auto& [recno, antiga] : antes) {
        // A name that is still there is no former one, whatever became of its row.
        if (agora.contains(recno) && !nomes.contains(antiga, Qt::CaseInsensitive)) TrocaEmpresa(antiga, agora[recno]);
    }
    return !antes.empty() && (antes != agora || outrasAtivas);
}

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

bool FichaOculta(const QString& tabela, const QString& fantasia) {
    return !Visiveis(tabela).Vazio() && Existe(tabela, "fantasia", fantasia) && !FichaVisivel(tabela, fantasia);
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

void AtualizaAlcance() {
    // Under a former nickname no limit would be found, and every company shown.
    const bool existe = SegueUsuario();
    // Inactive companies count too: closing a branch does not show its clients to everybody.
    const TSql visiveis =
        Variaveis.TipoUsuarioAtivo == "Revenda"
            ? TSql("select 'Revenda'")
            : TSql{"select descricao from visiemp where apelido=? and descricao<>''", Variaveis.UsuarioAtivo};
    const TResultado empresas =
        LeSql({"select recno,descricao,exists (?) marcadas,descricao in (?) visivel,coalesce(ativo,'')<>'N' ativa from "
               "empresa",
               visiveis, visiveis});
    const bool mudouCadastro = SegueEmpresas(empresas);
    const bool soMarcadas = empresas.Primeira()["marcadas"].Inteiro();
    QStringList ocultas;
    for (const TLinha& empresa : empresas) {
        if (soMarcadas && !empresa["visivel"].Inteiro()) ocultas << empresa["descricao"].Texto();
    }
    // The limits of somebody deleted went with them, but their program may still be open.
    if (!existe && !soMarcadas) return;
    const bool mudouLimite = std::exchange(Variaveis.SoEmpresasMarcadas, soMarcadas) != soMarcadas;
    if (std::exchange(Variaveis.EmpresaOculta, ocultas) != ocultas || mudouLimite || (soMarcadas && mudouCadastro)) {
        Variaveis.EmpresaVisivel.removeIf(EmpresaOculta);
        porSeguir = true;
    }
    porOferecer |= mudouCadastro;
    // A command that is writing goes on in the company that it began in. If it is undone, the next reading does this.
    if (porSeguir || porOferecer) TTransacao::DepoisDeConfirmar(TcDb->Rede, SegueAlcance);
}

}  // namespace torvic
