#include "common/servicos/servicos.h"

#include <QFile>

#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {

QString Servico(const QString& chave) {
    const QString caminho = CaminhoPrograma(ArquivoServicos);
    if (!QFile::exists(caminho)) {
        GravaArquivo(caminho, LeArquivo(":/common/servicos/servicos.ini"), TAcessoArquivo::SoDoUsuario);
    }
    return LeIni(caminho, chave);
}

TParametrosConexao BancoDoServico(const QString& secao) {
    const QString endereco = Servico(secao + "/endereco");
    TParametrosConexao banco{
        .Usuario = Servico(secao + "/usuario"), .Senha = Servico(secao + "/senha"), .Banco = Servico(secao + "/banco")};
    (endereco.startsWith('/') ? banco.Socket : banco.Host) = endereco.section(':', 0, 0);
    if (const int porta = endereco.section(':', 1).toInt()) banco.Porta = porta;
    return banco;
}

}  // namespace torvic
