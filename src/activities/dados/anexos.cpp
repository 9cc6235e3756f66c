/*
 * Sends, fetches and removes the attachments of an activity, each kept as a zip on the FTP area
 * with a row in the view's attachment table. The drawn name ties the two together: it is stored in
 * `arquivotipo` without an ending, and ".zip" is added to find the file. Sending uploads before it
 * writes the row, and removing deletes the file before the row, so a failed transfer leaves the
 * table as it was. Local copies lie under "ostrela/anexo", apart for what was sent and what was
 * received.
 */
#include "activities/dados/anexos.h"

#include <QDir>
#include <QFileInfo>
#include <QRandomGenerator>
#include <QRegularExpression>

#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/ftp/ftp.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

constexpr char SemTransferencia[] = ", transferência não foi efetivada !!!";

/// Stored names come from other users, and must not lead to another folder.
QString SemCaminho(QString nome) {
    // Separators, control characters and double dots each become "_", so "../a" turns into "__a",
    // while the single dot of "a.pdf" stays.
    static const QRegularExpression perigos(R"([/\\\x00-\x1f]|\.\.)");
    return nome.replace(perigos, "_");
}

QString NaPastaDeAnexos(const QString& pasta, const QString& nome) {
    return PreparaCaminho("ostrela/anexo/" + pasta, nome);
}

/// At most the 20 characters of `arquivotipo`. The ending is drawn, so that two workstations never have to agree.
QString NovoNome(const QString& numero) {
    // "AT", up to 10 digits, a dash and up to 7 characters in base 36 make 2 + 10 + 1 + 7 = 20 at
    // most.
    const quint64 sorteio = QRandomGenerator::global()->generate64();
    return "AT" + Digitos(numero).left(10) + "-" + QString::number(sorteio, 36).right(7);
}

}  // namespace

void ExigeAreaDeAnexos() {
    const TContaFtp& area = Configuracoes.FtpAtividades;
    // Qt holds a null string equal to an empty one, so this one search finds any of the four
    // settings left blank.
    Exige(!QStringList{area.Endereco, area.Pasta, area.Usuario, area.Senha}.contains(QString()),
          ", defina primeiro na configuração de FTP do quilar qual o endereço,pasta,usuário e sena  na web para "
          "armazenar os arquivos !!!");
}

void EnviaAnexo(const TChaveAtividade& chave, const QString& arquivo) {
    // `TAlteracaoDeAtividade` checks this as well, but only after the upload; asked here, a
    // refusal leaves no file on the server.
    ExigeVisaoAlteravel(chave.Visao);
    const QString nome = NovoNome(chave.Numero);
    const QString extensao = SemCaminho(QFileInfo(arquivo).suffix());
    // Inside the zip the file bears the drawn name with its own extension, not the name that the
    // user gave it.
    const QString copia = extensao.isEmpty() ? nome : nome + "." + extensao;
    const QString zip = NaPastaDeAnexos("enviado", nome + ".zip");
    {
        TTrabalhoLongo trabalho("Compactando o anexo");
        AdicionaAoZip(zip, {{arquivo, copia}},
                      {.Progresso = [&](double feito) { trabalho.Avanca(qRound(feito * 100), 100); }});
    }
    // The copy of a zip would take the archive's place.
    if (extensao != "zip") CopiaArquivo(arquivo, NaPastaDeAnexos("enviado", copia));
    Exige(EnviaFtpGeral(Configuracoes.FtpAtividades, zip), SemTransferencia);

    // Begun only now, so that the activity is not locked while the file is compressed and sent.
    TAlteracaoDeAtividade alteracao(chave);
    GravaSql(
        {"insert into ? (atendente,id_atendimento,arquivocaminho,arquivotipo,arquivoatualizado) values (?,?,?,?,?)",
         chave.Visao.Anexos(), Variaveis.UsuarioAtivo, alteracao.Atividade["recno"],
         QString(CaminhoPrograma("ostrela/anexo") + "/"), nome, alteracao.Agora});
    alteracao.Confirma();
}

QString TrazAnexo(const TLinha& atividade, const QString& remetente, const QString& nome) {
    // The sender is part of the folder's name, so attachments of one activity from different
    // people land in different folders.
    const QString pasta = SemCaminho(TiraAcentos(atividade["cliente"].Texto()) + "_" +
                                     RemoveTexto(atividade["numero"].Texto(), "/") + "_" + remetente);
    const QString zip = NaPastaDeAnexos("recebido/" + pasta, SemCaminho(nome) + ".zip");
    // An empty path tells the caller that the file could not be fetched.
    if (!RecebeFtpGeral(Configuracoes.FtpAtividades, zip)) return {};
    // An attachment never changes on the server, but somebody may have worked on the copy that was fetched before.
    ExtraiZip(zip, QFileInfo(zip).path(), [&](const QString& arquivo) {
        const QString local = QFileInfo(zip).dir().filePath(arquivo);
        // An attached zip has the same name as the archive that holds it, and that file exists by
        // now. Without the first test it would be taken for an earlier copy and passed over.
        return local != zip && QFile::exists(local) ? QString() : arquivo;
    });
    return zip;
}

void RemoveAnexo(const TVisaoAtividades& visao, const QString& criador, const TRegistro& anexo) {
    const QString remetente = anexo["atendente"].Texto();
    // Either the sender or `criador` may remove it, and for concluded activities the right checked
    // next is needed too.
    Exige(EhOUsuario(remetente) || EhOUsuario(criador), " só quem pode remover esse arquivo é [" + remetente +
                                                            "] ou [" + criador +
                                                            "] que é o responsável pelo atendimento !!!");
    ExigeVisaoAlteravel(visao);
    // Gone with the activity to the concluded ones, it is no longer there to be removed.
    Exige(Existe(visao.TabelaAnexo, {"recno=?", anexo["recno"]}),
          ", este anexo foi removido, ou a atividade arquivada, em outra máquina !!!");
    const TSql exclusao{"delete from ? where recno=?", visao.Anexos(), anexo["recno"]};
    // The file goes first: if the server refuses, the row is still there and the removal can be
    // tried again.
    Exige(RemoveFtpGeral(Configuracoes.FtpAtividades, SemCaminho(anexo["arquivotipo"].Texto()) + ".zip"),
          SemTransferencia);
    GravaSql(exclusao);
}

}  // namespace torvic
