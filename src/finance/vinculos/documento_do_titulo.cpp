#include "finance/vinculos/documento_do_titulo.h"

#include <QFile>

#include "common/servicos/downloads.h"
#include "common/sessao/filial.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/carimbo.h"
#include "core/arquivos.h"
#include "core/estado/configuracoes.h"
#include "core/ftp/ftp.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const QString PastaDosDocumentos = "brisa/finpdf";

/// Where that file goes, with no earlier one left there to be taken for it.
QString CaminhoLivre(const QString& arquivo) {
    const QString caminho = PreparaCaminho(PastaDosDocumentos + "/" + arquivo);
    ApagaArquivo(caminho);
    return caminho;
}

/// By the title's id, which one that has none is given. Head office and branches number their titles on their own, and
/// may keep the documents in one folder: there the name is made of what is the same at each.
QString NomeDoDocumento(const TTitulo& titulo) {
    TTransacaoDeTitulos transacao;
    const TTitulo travado = TravaTitulo(titulo);
    qint64 id = travado.Id;
    if (id == 0) {
        id = ProximoIdTitulo(transacao);
        GravaSql({"update recpag set id_recpag=? where recno=?", id, titulo.Recno});
    }
    transacao.Confirma();
    const bool troca = travado.Identidade != 0 && TrocaTitulos();
    return "doc_id" + (troca ? QString::number(std::abs(travado.Identidade), 36) : QString::number(id));
}

}  // namespace

void ExigeFtpFinanceiro() {
    const TContaFtp& conta = Configuracoes.FtpFinanceiro;
    Exige(!QStringList{conta.Endereco, conta.Pasta, conta.Usuario, conta.Senha}.contains(QString()),
          ", defina primeiro na configuração de FTP do financeiro qual o endereço, pasta, usuário e senha na web para "
          "armazenar os arquivos !!!");
}

bool EnviaDocumentoDoTitulo(const TTitulo& titulo, const QString& pdf) {
    const QString nome = NomeDoDocumento(titulo);
    const QString copia = PreparaCaminho(PastaDosDocumentos + "/" + nome + ".pdf");
    const QString zip = CaminhoLivre(nome + ".zip");
    CopiaArquivo(pdf, copia);
    Compacta(copia, zip);
    if (!EnviaFtpGeral(Configuracoes.FtpFinanceiro, zip)) return false;
    TTransacaoDeTitulos transacao;
    if (GravaSql({"update recpag set docftp=?,? where recno=?", nome, MomentoDoBoleto(), titulo.Recno}) != 1) {
        throw TTituloMudou(titulo);
    }
    LembraAnotacoes(transacao, titulo.Identidade, {"docftp"});
    transacao.Confirma();
    return true;
}

QString RecebeDocumentoDoTitulo(const QString& nome) {
    if (!NomeSimples(nome)) throw Erro("O nome do documento [" + nome + "] é inválido.");
    const QString zip = CaminhoLivre(nome + ".zip");
    if (!RecebeFtpGeral(Configuracoes.FtpFinanceiro, zip)) return {};
    const QString pdf = CaminhoLivre(nome + ".pdf");
    if (!Descompacta(zip, CaminhoPrograma(PastaDosDocumentos), nome + ".pdf")) return {};
    if (!QFile::exists(pdf)) throw Erro("O arquivo " + nome + ".zip não contém o documento " + nome + ".pdf.");
    return pdf;
}

}  // namespace torvic
