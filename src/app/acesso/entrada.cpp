/*
 * Opens and closes the user's session and prepares the firm's logo. `EntraNoSistema` fills
 * `Variaveis` with the user, brings the rights up to date, loads rights and settings, activates
 * the session and builds the list of companies; `SaiDoSistema` takes the session down again. A
 * scope guard clears the user if the entry fails midway, so a half-finished login does not count
 * as one. The marker links one session to the next: it is set at the end of the entry and removed
 * on leaving, and one left behind reveals a session that did not end properly.
 */
#include "app/acesso/entrada.h"

#include <QScopeGuard>

#include "app/janelas/autoria.h"
#include "app/marca.h"
#include "common/chaves/direitos.h"
#include "common/chaves/sincronia.h"
#include "common/servicos/downloads.h"
#include "common/sessao/carga.h"
#include "common/sessao/listas.h"
#include "common/sessao/sessao.h"
#include "core/avisos.h"
#include "core/estado/marcador.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/se_puder.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "platform/imagem.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/maquina.h"
#include "platform/system/rede/compartilhamento.h"
#include "platform/widgets/guarda.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/visor/email.h"

namespace torvic {
namespace {

void CarregaUsuario(const QString& apelido) {
    const TSql consulta{
        "select id_vendedor,tipousuario,apelido,nome,emailusuario,emailassinatura,setor,sexo "
        "from vendedor where apelido=? order by recno limit 1",
        apelido};
    // After an update the login may come before the pass that adds the columns.
    GaranteTabela("vendedor", "emailassinatura");
    // Must follow `GaranteTabela`, since the query names `emailassinatura` and would fail without
    // that column.
    const TResultado dados = LeSql(consulta);
    // Leaves before any field of `Variaveis` is changed.
    if (dados.Vazio()) Aborta();
    const TLinha usuario = dados.Primeira();
    // Taken from the row and not from what was typed, so the rest of the session uses the stored
    // spelling.
    Variaveis.UsuarioAtivo = usuario["apelido"].Texto();
    Variaveis.IdUsuario = usuario["id_vendedor"].Texto();
    Variaveis.TipoUsuarioAtivo = usuario["tipousuario"].Texto();
    Variaveis.SetorUsuario = usuario["setor"].Texto();
    Variaveis.SexoUsuario = usuario["sexo"].Texto();
    Variaveis.NomeCompletoUsuario = usuario["nome"].Texto();
    Variaveis.EmailAssinaturaUsuario = usuario["emailassinatura"].Texto();
    Variaveis.EmailUsuario = usuario["emailusuario"].Texto();
}

void ConectaPastaDaRede(int id) {
    // The join has no condition between the tables: `configgeral` just supplies the server's
    // address, and the limit keeps a single row. A user with no network login yields none.
    const TResultado conta =
        LeSql({"select v.loginrede,v.senharede,c.enderecoservidorloginrede from vendedor v,configgeral c "
               "where v.id_vendedor=? and v.loginrede<>'' limit 1",
               id});
    if (conta.Vazio()) return;
    const TLinha linha = conta.Primeira();
    const QString senha = linha["senharede"].Texto();
    if (senha.isEmpty()) return;
    MontaCompartilhamento(linha["enderecoservidorloginrede"].Texto(), linha["loginrede"].Texto(), senha);
}

void Etapa(const QString& texto, const TAcao& acao) {
    // Its lifetime is that of the step, so the progress display ends when `acao` returns or
    // throws.
    const TTrabalhoLongo trabalho(texto, TTrabalhoLongo::Inteiro);
    acao();
}

void AtualizaDireitos(int id) {
    // The transfer from the old model comes first, so that the check below judges the rights it
    // has just written.
    if (!Existe("vensenblob", {"id_vendedor=?", id}))
        Etapa("Transferindo direitos modelo antigo", [id] { TransfereDireitoAntigo(id); });
    if (DireitosDesatualizados(id)) Etapa("Verificando Direitos novos", [id] { AtualizaDireitosUsuario(id); });
}

void AvisaDesligamentoAnormal() {
    Aviso({.Texto = "O sistema [" + Variaveis.NomeModulo +
                    "] foi desligado de maneira incorreta por motivo de queda de energia ou travamento do micro, este "
                    "tipo de evento poderá causar danos ao banco de dados e ao sistema operacional do seu micro. Se o "
                    "problema persistir será necessário comprar um No-Break !!!",
           .Tipo = TTipoAviso::OkNovo});
    GravaLog("ERRO",
             "Desligamento Anormal do Sistema por queda de energia ou travamento de micro, se continuar será "
             "necessário instalar um NoBreak para evitar perda de dados.\r\nMicro [" +
                 Variaveis.IdentidadeMaquina + "]\r\nNome [" + NomeDoMicro() + "]");
}

}  // namespace

void EntraNoSistema(const QString& apelido, TEntrada entrada) {
    const TCursorEspera espera;
    // Armed before anything is loaded and dismissed only on the last line, so an exception at any
    // step in between clears the user.
    auto esquece = qScopeGuard([] { Variaveis.LimpaUsuario(); });

    Etapa("Coletando dados do Usuário", [&] {
        CarregaUsuario(apelido);
        // A network folder that cannot be mounted does not stop the login.
        SePuder([] { ConectaPastaDaRede(Variaveis.IdUsuario.toInt()); });
    });
    // Must precede `CarregaDireitos`, or the session would run with the rights as they were before
    // the update.
    AtualizaDireitos(Variaveis.IdUsuario.toInt());
    VerificaArquivosApoio();
    Etapa("Assimilando Direitos do Usuário", [] { CarregaDireitos(Variaveis.IdUsuario.toInt()); });
    Etapa("Fazendo carga de configuração", [] {
        VerificaCfBlob();
        VerificaCfGrlBlob();
        CarregaConfiguracoes();
    });
    // Read before `PoeMarcador` below puts this session's own marker, and kept because it is
    // needed twice: to discard the report left for sending and to warn the user.
    const bool abandonado = MarcadorAbandonado();
    // Another instance may be sending one.
    if (abandonado || !QFile::exists(MarcadorDoModulo())) ApagaRelatorioEnviado();
    if (abandonado) AvisaDesligamentoAnormal();
    Etapa("Fazendo Carga de Usuários Ativos", AtivaSessaoUsuario);
    // The right is tested first, so the table is not queried for users who lack it.
    if (TemDireito("biblia") && TemLinhas("biblia")) DefineProverbios();
    // Only the first password changes this text; an entry with the master password is logged as a
    // normal access with a note added.
    const QString acesso = entrada == TEntrada::PrimeiraSenha ? "Inclusão de Primeira Senha" : "Acesso ao Sistema";
    GravaLog("Senha", acesso + " [" + Variaveis.NomeModulo + "]" +
                          (entrada == TEntrada::SenhaMestra ? " com a Senha Mestra" : ""));

    Etapa("Montando Empresa Local", [] {
        MontaEmpresasVisiveis();
        CriaConfiguracao();
    });
    // Set only once everything above has succeeded, so a failed login is not reported next time as
    // an abnormal shutdown.
    PoeMarcador();
    esquece.dismiss();
}

void SaiDoSistema() {
    // With no user there is no session to close, as after a login that failed and was cleared.
    if (Variaveis.UsuarioAtivo.isEmpty()) return;
    // Runs on each way out, the early return below included, and only after the statements that
    // still need `UsuarioAtivo`.
    const auto esquece = qScopeGuard([] { Variaveis.LimpaUsuario(); });
    DesmontaCompartilhamento();
    // Done before the connection is tested, so that leaving while the server is off does not look
    // like a crash at the next login.
    TiraMarcador();
    // With the firm's server switched off, each statement below would wait and ask in turn.
    if (!Conecta(TcDb->Rede).isEmpty()) return;
    RegistraLogoff();
    // A failure must not keep the user from leaving.
    SePuder([] { GravaSql({"update usuario set dataatividade=null where usuario=?", Variaveis.UsuarioAtivo}); });
    GravaLog("Saída", "Saída do Sistema " + Variaveis.SistemaAtivo);
}

void CarregaLogomarca() {
    QByteArray guardada;
    // The program starts without its logo too.
    SePuder([&] {
        guardada = LeSql("select logomarca from configgeral limit 1").Valor().Bytes();
        // Keeps the flag in step with the logo just read: "N" when none is stored, "S" otherwise.
        GravaSql({"update configgeral set logodefinida=?", guardada.isEmpty() ? "N" : "S"});
    });
    // A failed query also leaves `guardada` empty, so it ends in the same fallback file as a
    // missing logo.
    Variaveis.LogoEmpresa = guardada.isEmpty() ? QImage(CaminhoPrograma("bmp/lg.bmp")) : QImage::fromData(guardada);

    // When neither source gives a readable image, the drawn mark is used for the files below;
    // `Variaveis.LogoEmpresa` itself stays null.
    const QImage logo = SobreBranco(Variaveis.LogoEmpresa.isNull() ? MarcaTorvic(128) : Variaveis.LogoEmpresa);
    // The same picture is written again to each path whenever this runs, in the format that the
    // file's ending tells Qt, so changes made by hand to these files are lost.
    for (const char* arquivo : {"bmp/logotipo.bmp", "bmp/logotipo.jpg", "bmp/logoboleto.bmp", "logoboleto.bmp",
                                "btn/boletologo/logoboleto.bmp"}) {
        logo.save(CaminhoPrograma(arquivo));  // printed forms do without a logo that could not be written
    }
}

}  // namespace torvic
