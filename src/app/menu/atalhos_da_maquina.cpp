/*
 * Builds the workstation's own shortcut buttons from captions in the local database and a list of
 * command lines. They are matched by position: the third button takes hintbotao3, the third
 * command and bmp/botao3.bmp. Positions with nothing set get a button too, which leads to the
 * settings.
 */
#include <QFile>

#include "app/menu/menus.h"
#include "common/servicos/atalhos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/processo.h"

namespace torvic {

std::vector<TItemMenu> AtalhosDaMaquina() {
    // The loop below indexes these columns by position, so their number and order must agree with
    // TotalDeAtalhos.
    const TLinha botoes = LeSql({"select hintbotao1,hintbotao2,hintbotao3,hintbotao4,hintbotao5 from ? limit 1",
                                 Identificador(Variaveis.NomeConfigGrl())},
                                TcDb->Local)
                              .Primeira();
    const QStringList comandos = ProgramasDosAtalhos();
    std::vector<TItemMenu> atalhos;
    for (int i = 0; i < TotalDeAtalhos; ++i) {
        const QString dica = botoes[i].Texto().trimmed();
        const QString comando = comandos[i].trimmed();
        const QString figura = "botao" + QString::number(i + 1);
        atalhos.push_back(
            {.Rotulo = dica.isEmpty() ? "Configure" : dica,
             .Dica = dica.isEmpty() ? "defina na configuração a imagem e o programa a ser executado por esse botão..."
                                    : dica,
             .Icone = QFile::exists(CaminhoPrograma("bmp/" + figura + ".bmp")) ? figura : "foto",
             .Acao = [comando, campo = "hintbotao" + QString::number(i + 1)] {
                 // An unset button opens the configuration at its own caption field. Both strings
                 // are copied into the action, since it runs after this loop has ended.
                 if (comando.isEmpty()) return AbreConfiguracao("PgBotoesdeAtalho", campo);
                 Exige(IniciaLinhaComando(comando), ", não consegui iniciar o programa (" + comando + ") !!!");
             }});
    }
    return atalhos;
}

}  // namespace torvic
