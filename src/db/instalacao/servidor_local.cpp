#include "db/instalacao/servidor_local.h"

#include <netinet/in.h>
#include <unistd.h>

#include <QFile>
#include <QStorageInfo>
#include <QUuid>
#include <cerrno>
#include <optional>

#include "db/instalacao/conta.h"
#include "db/instalacao/marca.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/trava_arquivo.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using enum TTravaDeArquivo::TModo;

/// Held while the server is installed, started or stopped.
TTravaDeArquivo VezDeMexer() {
    return {PreparaCaminho("mysql/partida.lock"), Exclusiva};
}

/// Shared by every running instance.
constexpr char ArquivoDeUso[] = "mysql/uso.lock";
std::optional<TTravaDeArquivo> uso;

void InstalaMySql(TServidorPrivado& servidor) {
    if (!servidor.Instalado()) {
        const TTrabalhoLongo trabalho("Instalando o servidor de dados", TTrabalhoLongo::Inteiro);
        servidor.Instala();
    }
    const QString marca = CaminhoPrograma("mysqlon.ini");
    if (!QFile::exists(marca)) GravaLinhas(marca, {"instalado " + Texto(Variaveis.DataHoraHoje)});
}

bool PortaOcupada(int porta) {
    const int soquete = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int reusa = 1;
    setsockopt(soquete, SOL_SOCKET, SO_REUSEADDR, &reusa, sizeof reusa);
    sockaddr_in endereco{};
    endereco.sin_family = AF_INET;
    endereco.sin_port = htons(static_cast<std::uint16_t>(porta));
    const bool ocupada =
        bind(soquete, reinterpret_cast<const sockaddr*>(&endereco), sizeof endereco) != 0 && errno == EADDRINUSE;
    close(soquete);
    return ocupada;
}

/// The server makes its temporary files, of 12 MB, before it answers. The first time it also makes its log, of 256 MB,
/// which has this name until it is whole.
qint64 EspacoParaSubir(const TServidorPrivado& servidor) {
    return QFile::exists(servidor.PastaDeDados() + "/ib_logfile101") ? 272 << 20 : 16 << 20;
}

void ExigeEspaco(qint64 bytes) {
    if (QStorageInfo(PastaPrograma()).bytesAvailable() >= bytes) return;
    throw Erro("O disco está cheio, e o servidor de dados não pode trabalhar. Os dados continuam na pasta " +
               PastaPrograma() + ". Libere espaço e abra o programa outra vez.");
}

void Sobe(TServidorPrivado& servidor, int porta) {
    try {
        servidor.Inicia();
    } catch (const TErro& erro) {
        if (porta != 0 && PortaOcupada(porta)) {
            // At a start the menu is out of reach.
            throw Erro(QString("Outro programa deste computador já usa a porta %1. Encerre-o, ou escolha outra porta "
                               "para as estações em Utilitários > Rede, tela que também se abre com: torvic --rede")
                           .arg(porta));
        }
        ExigeEspaco(EspacoParaSubir(servidor));
        const QString motivo = erro.what();
        if (!motivo.contains("corrupt")) throw;
        // The backups are here, and the window that restores them is out of reach.
        throw Erro("Os dados deste computador estão danificados. Para voltar ao último backup, mude o nome da pasta " +
                   CaminhoPrograma("mysql") +
                   ", abra o programa, crie um usuário provisório e restaure tudo em Utilitários > Restaurar. Guarde a "
                   "pasta antiga: um técnico talvez recupere dela o que o backup não tem.\n\n" +
                   motivo);
    }
}

/// `my.ini` is written only when the port has to change, so that tuning made by hand lasts.
void Inicia(TServidorPrivado& servidor, int porta) {
    const QStringList linhas = LeLinhas(servidor.ArquivoDeConfiguracao());
    const bool fechada = linhas.contains("skip-networking");
    const bool confere = porta == 0 ? fechada : !fechada && linhas.contains("port=" + QString::number(porta));
    if (!confere) servidor.Configura(porta);
    servidor.AmpliaLog();
    Sobe(servidor, porta);
}

void AtualizaDados(TServidorPrivado& servidor) {
    if (!servidor.DadosDesatualizados()) return;
    const TTrabalhoLongo trabalho("Atualizando os dados para a nova versão do servidor", TTrabalhoLongo::Inteiro);
    servidor.AtualizaDados();
}

int PortaEmUso(const TServidorPrivado& servidor) {
    return static_cast<int>(TConexao(servidor.Parametros()).Valor("select if(@@skip_networking, 0, @@port)").Inteiro());
}

void CriaBancosEConta(const TServidorPrivado& servidor, const TInstalacao& instalacao) {
    TConexao root(servidor.Parametros());
    for (const QString& banco : {instalacao.Banco, instalacao.BancoTmp()}) {
        root.Executa(
            {"create database if not exists ? charset latin1 collate latin1_swedish_ci", Identificador(banco)});
    }
    if (!instalacao.TemContaPropria()) return;
    // Without room to write the account the server would wait for some, without a word or a way out.
    ExigeEspaco(1 << 20);
    ConcedeConta(root, instalacao);
    MarcaBanco(root, instalacao.Banco);
}

/// Takes from the server the account of `saindo`, unless `ficando` has the same one.
void RetiraContaDe(const TInstalacao& saindo, const TInstalacao& ficando) {
    if (!saindo.TemContaPropria() || (ficando.TemContaPropria() && ficando.Conta.Usuario == saindo.Conta.Usuario)) {
        return;
    }
    TConexao root(ServidorLocal().Parametros());
    RetiraConta(root, saindo.Conta.Usuario);
}

/// Whether the connection leads to this computer's own server, which then sees the lock that it takes.
bool ChegaAqui(TConexao& conexao) {
    const TServidorPrivado servidor = ServidorLocal();
    if (!servidor.Responde()) return false;
    const QString trava = QUuid::createUuid().toString(QUuid::WithoutBraces);
    conexao.Consulta({"select get_lock(?,0)", trava});
    return !TConexao(servidor.Parametros()).Valor({"select is_used_lock(?)", trava}).Nulo();
}

/// A wrong address must not cost the workstations of a running server their connection, nor must the server's own: as a
/// workstation of itself it would leave the network.
void ExigeOutroServidor(const TInstalacao& estacao) {
    TConexao conexao(ParametrosDaRede(estacao, estacao.Banco));
    conexao.Conecta();
    if (!ChegaAqui(conexao)) return;
    throw Erro("[" + estacao.Localizacao.Endereco +
               "] é este mesmo micro, que guarda os dados. Responda Sim em \"Este micro será o Servidor ?\".");
}

void Aplica(const TInstalacao& nova, bool contaNova) {
    if (!nova.GuardaOsDados()) ExigeOutroServidor(nova);
    PreparaServidorLocal(nova);
    TConexao(ParametrosLocais(nova, nova.Banco)).Conecta();
    // Workstations need a copy of the key, which is made by its first use.
    if (nova.PortaAberta() != 0) SelaSegredo(nova.Conta.Senha);
    if (contaNova) GravaSenha(nova.Conta);
    GravaLocalizacao(nova.Localizacao);
}

}  // namespace

TServidorPrivado ServidorLocal() {
    return TServidorPrivado(PastaPrograma());
}

void PreparaServidorLocal(const TInstalacao& instalacao) {
    const int porta = instalacao.PortaAberta();
    const TTravaDeArquivo vez = VezDeMexer();
    if (!uso) uso.emplace(PreparaCaminho(ArquivoDeUso), Partilhada);
    TServidorPrivado servidor = ServidorLocal();
    InstalaMySql(servidor);
    Inicia(servidor, porta);
    AtualizaDados(servidor);
    if (PortaEmUso(servidor) != porta) {
        if (!servidor.Para()) throw Erro("O servidor de dados não parou.\n" + servidor.FimDoLog());
        Sobe(servidor, porta);
    }
    CriaBancosEConta(servidor, instalacao);
}

void ReanimaServidorLocal() {
    const TServidorPrivado servidor = ServidorLocal();
    // One that hangs is not dead: whoever waits for it must be able to give up.
    if (!uso || !servidor.Instalado() || servidor.EmExecucao() || servidor.Responde()) return;
    try {
        PreparaServidorLocal(LerInstalacao());
    } catch (const TErro&) {
        // The caller is about to report the connection that it could not open.
    }
}

bool OutraCopiaAberta() {
    const TTravaDeArquivo vez = VezDeMexer();
    const bool emUso = uso.has_value();
    uso.reset();
    const bool sozinha = TTravaDeArquivo(PreparaCaminho(ArquivoDeUso), Solta).SoMinha();
    if (emUso) uso.emplace(PreparaCaminho(ArquivoDeUso), Partilhada);
    return !sozinha;
}

void SoltaServidorLocal() noexcept {
    if (!uso) return;
    try {
        const TTravaDeArquivo vez = VezDeMexer();
        const bool ultimo = uso->SoMinha();
        uso.reset();
        if (ultimo && LerIP().Tipo != TTipoEstacao::Servidor) ServidorLocal().Para();
    } catch (const TErro&) {
        // A server left running is taken over by the next start.
        uso.reset();
    }
}

TParametrosConexao ParametrosLocais(const TInstalacao& instalacao, const QString& banco) {
    TParametrosConexao parametros = ServidorLocal().Parametros(banco);
    if (instalacao.TemContaPropria()) {
        parametros.Usuario = ContaDoPrograma(instalacao.Conta.Usuario);
        parametros.Senha = instalacao.Conta.Senha;
    }
    return parametros;
}

TParametrosConexao ParametrosDaRede(const TInstalacao& instalacao, const QString& banco) {
    if (instalacao.GuardaOsDados()) return ParametrosLocais(instalacao, banco);
    const QString host = instalacao.Localizacao.Host();
    // The client library would take "localhost", or no name at all, for a socket.
    return {.Host = host.isEmpty() || Iguais(host, "localhost") ? "127.0.0.1" : host,
            .Porta = instalacao.Localizacao.Porta(),
            .Usuario = instalacao.Conta.Usuario,
            .Senha = instalacao.Conta.Senha,
            .Banco = banco};
}

void MudaInstalacao(const TInstalacao& nova, bool contaNova) {
    const TInstalacao antiga = LerInstalacao();
    try {
        Aplica(nova, contaNova);
    } catch (const TErro&) {
        try {
            if (uso) PreparaServidorLocal(antiga);
            if (uso) RetiraContaDe(nova, antiga);
            if (LerSenha() != antiga.Conta) GravaSenha(antiga.Conta);
        } catch (const TErro&) {
            // The first failure is the one to report; the next start follows the files again.
        }
        throw;
    }
    RetiraContaDe(antiga, nova);
}

}  // namespace torvic
