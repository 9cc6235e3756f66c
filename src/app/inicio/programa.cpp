#include "app/inicio/programa.h"

#include <QApplication>

#include "app/inicio/abertura.h"
#include "app/inicio/pastas.h"
#include "app/inicio/pedido_saida.h"
#include "app/inicio/saida.h"
#include "app/inicio/versao.h"
#include "app/marca.h"
#include "app/navegacao.h"
#include "config/configuracao_mysql.h"
#include "core/telas.h"
#include "core/variaveis.h"
#include "db/encerramento.h"
#include "db/schema/maquina.h"
#include "platform/system/maquina.h"
#include "platform/system/pasta.h"
#include "platform/texto.h"
#include "reports/impressoras.h"

namespace torvic {

TOpcoesInicio LeOpcoes(const QStringList& argumentos) {
    TOpcoesInicio opcoes;
    for (int i = 0; i < argumentos.size(); ++i) {
        if (argumentos[i] == "--pasta") {
            opcoes.Pasta = argumentos.value(++i);
            if (opcoes.Pasta.isEmpty()) throw Erro("A opção --pasta precisa do caminho da pasta do programa.");
        } else if (argumentos[i] == "--rede") {
            opcoes.ConfigurarRede = true;
        } else {
            opcoes.Parametros << argumentos[i];
        }
    }
    return opcoes;
}

std::unique_ptr<TMenuPrincipal> AbrePrograma(const QStringList& parametros,
                                             const std::function<void(const TEtapa&)>& ligaBanco) {
    const QString versao = Variaveis.VersaoSistema;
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
    IniciaEsquema();

    abertura.Etapa({});
    menu->Apresenta();
    abertura.close();
    CheckConfiguracaoInicial(!parametros.isEmpty());
    if (parametros.value(0) == "BUSCA") return nullptr;
    menu->EntradaSenha();
    return menu;
}

int ExecutaPrograma(const QStringList& argumentos) {
    QApplication::setApplicationName("torvic");
    QApplication::setQuitOnLastWindowClosed(false);
    QApplication::setWindowIcon(QPixmap::fromImage(MarcaTorvic(128)));
    PreparaInterface();
    CarregaImpressoras();
    const TPedidoSaida pedido;

    const bool terminou = Protege([&] {
        const TOpcoesInicio opcoes = LeOpcoes(argumentos);
        DefinePastaPrograma(opcoes.Pasta.isEmpty() ? PastaPrograma() : opcoes.Pasta);
        const auto menu =
            AbrePrograma(opcoes.Parametros, [&](const TEtapa& etapa) { LigaBanco(opcoes.ConfigurarRede, etapa); });
        if (!menu) return;
        Conecta(menu.get(), &QDialog::finished, [] { QApplication::exit(); });
        if (!pedido.Chegou()) QApplication::exec();
        if (menu->isVisible()) RotinaSaida(TSaida::SemPerguntas);
    });
    LiberaBanco();
    return terminou ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace torvic
