#include "common/sessao/listas.h"

#include <algorithm>

#include "common/pessoal/pessoal.h"
#include "common/sessao/alcance.h"
#include "common/sessao/empresa_em_uso.h"
#include "common/sessao/filial.h"
#include "common/sessao/sessao.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/se_puder.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "platform/maiusculas.h"
#include "platform/sql/condicoes.h"
#include "platform/sql/transacao.h"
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

/// When the user's limits have just been read.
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
    // Whoever has a name now is meant by it, also a new company that got another one's former name.
    for (const QString& nome : nomes) Variaveis.EmpresasRenomeadas.remove(EmMaiusculas(nome));
    return !antes.empty() && (antes != agora || outrasAtivas);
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
    return {"? and not ?", ComSenha(), DesativadoEm(dia)};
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

void MontaEmpresasVisiveis() {
    AtualizaAlcance();
    OfereceEmpresas();
}

bool FiltrarEmpresa(const QString& empresa) {
    return Variaveis.EmpresaVisivel.contains(empresa, Qt::CaseInsensitive);
}

}  // namespace torvic
