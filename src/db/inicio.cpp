/*
 * Runs the start of the database as one straight sequence: the settings are read, this computer's
 * server is prepared, the parameters of the `TcDb` connections are filled in, and connections are
 * tried one after another. `ErroAoConectar` turns a refused connection into text, and its callers
 * show that text and then leave, so later steps can count on the earlier ones. `CarregaSenha` also
 * fills `Variaveis`, whose `IpServidor` later tells `TestaConexaoRede` whether there is a remote
 * server to try. `Tmp` and `ArqCaptura` get their parameters here but are not opened.
 */
#include "db/inicio.h"

#include <QDir>

#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/conexoes.h"
#include "db/encerramento.h"
#include "db/instalacao/servidor_local.h"
#include "db/relogio.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

/// Empty when the connection opened.
QString ErroAoConectar(TConexao& conexao) {
    // Only `TErroSql` becomes text; any other exception passes through to the caller of
    // `RotinaMySql`.
    try {
        conexao.Conecta();
        return {};
    } catch (const TErroSql& erro) {
        return erro.Retorno();
    }
}

void IniciaServicoMySql(const TInstalacao& instalacao, const TJanelasDoInicio& janelas) {
    QString motivo;
    // A first failure is not reported: the server gets a second try, and `motivo` ends up with the
    // message of the last one.
    for (int tentativa = 1; tentativa <= 2; ++tentativa) {
        try {
            return PreparaServidorLocal(instalacao);
        } catch (const TErro& erro) {
            motivo = erro.what();
        }
    }
    if (!janelas.AtivacaoMySql) throw TErro(motivo.toStdString());
    janelas.AtivacaoMySql(motivo);
    Aborta();
}

void CarregaSenha(const TInstalacao& instalacao) {
    // A lone computer (`Unico`) counts as `Servidor` in `Variaveis`; what sets a workstation apart
    // later is a filled `IpServidor`.
    const bool estacao = instalacao.Localizacao.Tipo == TTipoEstacao::Estacao;
    Variaveis.TipoEstacao = estacao ? TTipoEstacao::Estacao : TTipoEstacao::Servidor;
    Variaveis.IpServidor = estacao ? instalacao.Localizacao.Endereco : QString();

    // `TestaConexaoRede` and `AtivaSqlClient` connect with these, so they must be set first. With
    // the firm's database `torvic`, the work database is `torvictmp`.
    TcDb->Rede.Parametros = ParametrosDaRede(instalacao, instalacao.Banco);
    TcDb->RedeTmp.Parametros = ParametrosDaRede(instalacao, instalacao.BancoTmp());
    TcDb->Local.Parametros = ParametrosLocais(instalacao, instalacao.Banco);
    TcDb->Tmp.Parametros = ParametrosLocais(instalacao, instalacao.BancoTmp());
    TcDb->ArqCaptura.Parametros = ParametrosLocais(instalacao, BancoDeCaptura);
    if (!estacao) return;
    if (const QString erro = ErroAoConectar(TcDb->Rede); !erro.isEmpty()) {
        // The advice continues the numbering of `MostraErroDeRede`, whose own steps end at 4
        // without a line break.
        MostraErroDeRede("02K", Variaveis.IpServidor, erro,
                         "\n 5 - Se o endereço, a porta, o login ou a senha mudou, abra o programa com: torvic --rede");
        FecharModulo();
    }
}

/// The firm's database has opened; its work database must, too.
void TestaConexaoRede(const TJanelasDoInicio& janelas) {
    if (Variaveis.IpServidor.isEmpty()) return;
    const QString erro = ErroAoConectar(TcDb->RedeTmp);
    if (erro.isEmpty()) return;
    Mensagem({.Texto = ", " + erro, .Titulo = "Atenção (02H) !!!"});
    const QString passos =
        "Não consigo Acessar o Servidor de Endereço IP = [%1], para resolver este problema execute os seguintes "
        "passos:\n\n"
        " 1 - Verifique se o Servidor ativo\n"
        " 2 - Se estiver tente se logar outra vez na rede\n"
        " 3 - Verifique se o Programa já foi ativado no Servidor\n"
        " 4 - Verifique se FireWall bloqueando o acesso ao IP do servidor de dados \n"
        " 5 - Verifique o Service Pack do Windows XP \n"
        " 6 - Confirme se o IP do Servidor está Correto [%1]\n\n"
        " Este é um problema da sua rede local, se você quiser voltar a usar o sistema Local  será necessário excluir "
        "redefinir os parâmetros de Configuração. Vou abrir a Tela de Configuração se  você não sabe executar tal "
        "operação click em (não) caso você seja administrador do Sistema click em (Sim)";
    const bool sim = Pergunta({.Texto = passos.arg(Variaveis.IpServidor),
                               .Titulo = "Erro de Acesso a Rede (01) !!!",
                               .Cor = Cores::Amarelo,
                               .Larga = true});
    // Either answer ends this start: `instalacao` was read before the question, so a changed
    // location counts only when the files are read again.
    if (sim && janelas.ConfigMySql) janelas.ConfigMySql();
    Aborta();
}

void AtivaSqlClient() {
    const QString erro = ErroAoConectar(TcDb->Local);
    if (erro.isEmpty()) return;
    Mensagem({.Texto = "MySql Retornou :" + erro + '\n' + ServidorLocal().FimDoLog(5), .Titulo = "Atenção (A1) !!!"});
    Aborta();
}

void AtivaBancoSql(const TInstalacao& instalacao, const TJanelasDoInicio& janelas) {
    const auto etapa = [&](const QString& nome) {
        if (janelas.Etapa) janelas.Etapa(" Torvic Software Company - " + nome + ' ' + Variaveis.VersaoSistema);
    };
    etapa("Senha");
    Variaveis.MotorTabela = LerMotorTabela();
    CarregaSenha(instalacao);
    TestaConexaoRede(janelas);
    AtivaSqlClient();
    if (VersaoServidor().isEmpty()) Aborta();
    etapa("Impressora");
    QDir::setCurrent(PastaPrograma());
}

}  // namespace

void RotinaMySql(const TJanelasDoInicio& janelas) {
    // The empty value is written as "LOCAL IP", so a new folder begins as a lone computer.
    if (!ExisteLocalizacao()) GravaLocalizacao({});
    const TInstalacao instalacao = LerInstalacao();
    // Runs on a workstation too, since `AtivaSqlClient` needs the local connection there as well.
    IniciaServicoMySql(instalacao, janelas);
    AtivaBancoSql(instalacao, janelas);
}

void MostraErroDeRede(const QString& codigo, const QString& endereco, const QString& erro, const QString& conselho) {
    const QString passos =
        "Não consigo Acessar o Servidor de Endereço IP = [%1]\n[com a menssagem %2],\n"
        " para resolver este problema execute os seguintes passos:\n\n"
        " 1 - Verifique se o Servidor está ativo\n"
        " 2 - Se estiver tente se logar outra vez na rede\n"
        " 3 - Confirme se o IP do Servidor está Correto [%1]\n\n"
        " 4 - Você deve Instalar e executar o Sistema Primeiro no Servidor.";
    // Both values go in with one `arg` call, so a "%1" inside the server's error text stays as it
    // is; `conselho` is joined afterwards and is not searched for placeholders.
    Mensagem({.Texto = passos.arg(endereco, erro) + conselho,
              .Titulo = "Erro de Acesso a Rede (" + codigo + ")!!!",
              .Cor = Cores::Amarelo,
              .Largura = 600});
}

}  // namespace torvic
