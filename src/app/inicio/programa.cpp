/*
 * Takes the program from its command line to its exit code. RespondeNoTerminal deals with help,
 * version and wrong options without a window, while ExecutaPrograma prepares the interface, has
 * AbrePrograma connect, structure the data and open the login, and then runs the event loop. The
 * options are parsed in both, by the same LeOpcoes. The database is released last, when the menu
 * is already gone.
 */
#include "app/inicio/programa.h"

#include <QApplication>
#include <cstdio>

#include "app/inicio/abertura.h"
#include "app/inicio/pastas.h"
#include "app/inicio/pedido_saida.h"
#include "app/inicio/saida.h"
#include "app/inicio/versao.h"
#include "app/marca.h"
#include "app/navegacao.h"
#include "common/servicos/atalhos.h"
#include "common/servicos/servicos.h"
#include "common/sessao/senha_mestra.h"
#include "config/configuracao_mysql.h"
#include "core/estado/variaveis.h"
#include "core/janelas/telas.h"
#include "db/conexoes.h"
#include "db/encerramento.h"
#include "db/schema/maquina.h"
#include "db/schema/vez.h"
#include "maintenance/backup/tabelas_iniciais.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/maquina.h"
#include "platform/texto.h"
#include "reports/impressoras.h"

namespace torvic {
namespace {

constexpr char Uso[] = R"(Uso: torvic [OPÇÃO]... [BUSCA]

  --pasta DIR  guarda os arquivos e os dados em DIR, e não em ~/.local/share/torvic
  --rede       pergunta onde estão os dados antes de conectar
  --help       mostra esta ajuda
  --version    mostra a versão
  BUSCA        confere a estrutura de todas as tabelas e sai
)";

}  // namespace

TOpcoesInicio LeOpcoes(const QStringList& argumentos) {
    TOpcoesInicio opcoes;
    for (int i = 0; i < argumentos.size(); ++i) {
        if (argumentos[i] == "--pasta") {
            // Past the end of the list value() gives an empty text, so a missing folder and an
            // empty one meet the same error.
            opcoes.Pasta = argumentos.value(++i);
            if (opcoes.Pasta.isEmpty()) throw Erro("A opção --pasta precisa do caminho da pasta do programa.");
        } else if (argumentos[i] == "--rede") {
            opcoes.ConfigurarRede = true;
        } else if (argumentos[i] == "--help") {
            opcoes.Ajuda = true;
        } else if (argumentos[i] == "--version") {
            opcoes.Versao = true;
        } else if (argumentos[i].startsWith("--")) {
            throw Erro("A opção " + argumentos[i] + " não existe.");
        } else {
            // Arguments without two leading hyphens land here, a single-hyphen one such as "-x"
            // included.
            opcoes.Parametros << argumentos[i];
        }
    }
    return opcoes;
}

std::optional<int> RespondeNoTerminal(const QStringList& argumentos) {
    constexpr int ErroDeUso = 2;
    try {
        const TOpcoesInicio opcoes = LeOpcoes(argumentos);
        // An empty result tells the caller to start the program. Asking for both version and help
        // prints both.
        if (!opcoes.Ajuda && !opcoes.Versao) return {};
        if (opcoes.Versao) std::printf("Torvic Cobrança %s\n", qUtf8Printable(TVariaveis::VersaoSistema));
        if (opcoes.Ajuda) std::fputs(Uso, stdout);
        return EXIT_SUCCESS;
    } catch (const TErro& erro) {
        std::fprintf(stderr, "%s\n%s", erro.what(), Uso);
        return ErroDeUso;
    }
}

std::unique_ptr<TMenuPrincipal> AbrePrograma(const QStringList& parametros,
                                             const std::function<void(const TEtapa&)>& ligaBanco) {
    const QString versao = Variaveis.VersaoSistema;
    // Five of the seven steps are taken in this function, which leaves two for ligaBanco.
    TMarketing abertura(7);
    abertura.Etapa(" Torvic Dazeziv Cobrança - Versão " + versao + " [Menu]");
    auto menu = std::make_unique<TMenuPrincipal>();

    abertura.Etapa(" Torvic Dazeziv Cobrança - Versão " + versao + " [Master]");
    PreencheNavegacao();
    CriarSubPasta();
    Variaveis.IdentidadeMaquina = IdentidadeDoMicro();

    abertura.Etapa(" Torvic Software Company - Conexões " + versao);
    ligaBanco([&](const QString& titulo) { abertura.Etapa(titulo); });

    abertura.Etapa(" Torvic Cobrança - Versão " + versao + " [Arquivos]");
    {
        // The turn is held while tables may be created or changed, and given back at the end of
        // the block. The warning and the login come after it, so a user who is slow to answer them
        // holds up nobody.
        const TVezDeEstruturar vez(TcDb->Local);
        IniciaEsquema();

        abertura.Etapa({});
        menu->Apresenta();
        abertura.close();
        if (Variaveis.TipoEstacao != TTipoEstacao::Estacao) InstalaTabelasIniciais();
        CheckConfiguracaoInicial(!parametros.isEmpty());
        // Any parameter has already forced the full pass in the line above, so "BUSCA" has nothing
        // left to do but leave.
        if (parametros.value(0) == "BUSCA") return nullptr;
        AtualizaServicos();
        IniciaSenhaMestra();
        IniciaAtalhos();
    }
    AvisaServidorAntigo();
    menu->EntradaSenha();
    return menu;
}

int ExecutaPrograma(const QStringList& argumentos) {
    QApplication::setApplicationName("torvic");
    // The splash and other windows close while the program must go on. The end comes from the
    // menu's finished signal, connected below.
    QApplication::setQuitOnLastWindowClosed(false);
    QApplication::setWindowIcon(QPixmap::fromImage(MarcaTorvic(128)));
    PreparaInterface();
    CarregaImpressoras();
    const TPedidoSaida pedido;

    const bool terminou = Protege([&] {
        const TOpcoesInicio opcoes = LeOpcoes(argumentos);
        // The folder must be set before AbrePrograma, which creates subfolders under it.
        DefinePastaPrograma(opcoes.Pasta.isEmpty() ? PastaPrograma() : opcoes.Pasta);
        const auto menu =
            AbrePrograma(opcoes.Parametros, [&](const TEtapa& etapa) { LigaBanco(opcoes.ConfigurarRede, etapa); });
        if (!menu) return;
        Conecta(menu.get(), &QDialog::finished, [] { QApplication::exit(); });
        // A request to quit that came during the start found no event loop to end. Entering one
        // now would lose it.
        if (!SaidaPedida) QApplication::exec();
        // Closing the menu hides it, so one still visible means that the loop was ended by a
        // signal or the desktop, with nobody to question.
        if (menu->isVisible()) RotinaSaida(TSaida::SemPerguntas);
    });
    LiberaBanco();
    return terminou ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace torvic
