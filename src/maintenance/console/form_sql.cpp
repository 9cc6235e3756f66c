#include "maintenance/console/form_sql.h"

#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/conexoes.h"
#include "db/log.h"
#include "maintenance/console/mascara.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

TFormSql::TFormSql() : TForm(" Comando Sql", "FormSql") {
    if (Variaveis.TipoEstacao != TTipoEstacao::Unico) AdicionaPagina("Rede", TcDb->Rede, Cores::Azul);
    AdicionaPagina("Local", TcDb->Local, Cores::Atencao);
    AdicionaPagina("Tmp", TcDb->Tmp, Cores::Verde);
    Historico->setReadOnly(true);
    Monta({{Pg, 1}, {"Histórico", Historico, 1}});
    Rodape()->Adiciona(
        "&Executar", "sql", [this] { ComandoSqlClick(); }, "Executar Comando Sql (Ctrl + Enter)");
    Atalho(Qt::CTRL | Qt::Key_Return, [this] { ComandoSqlClick(); });
    Rodape()->AdicionaSaida();
    DefineTamanho(760, 480);
    Conecta(Pg, &QTabWidget::currentChanged, [this](int pagina) { Foco(paginas_[pagina]->Memo); });
    Foco(paginas_.front()->Memo);
}

void TFormSql::AdicionaPagina(const QString& nome, const TConexao& modelo, const QColor& cor) {
    TPagina& pagina = *paginas_.emplace_back(std::make_unique<TPagina>());
    pagina.Nome = nome;
    pagina.Conexao.Parametros = modelo.Parametros;
    AoTeclar(pagina.Memo, Qt::Key_Return, [] {});
    Pg->tabBar()->setTabTextColor(AdicionaAba(Pg, nome, pagina.Memo), cor);
}

void TFormSql::ComandoSqlClick() {
    if (!TemDireito("systemsql", true)) return;
    TPagina& pagina = *paginas_[Pg->currentIndex()];
    const QString comando = pagina.Memo->Texto();
    const bool sigiloso = PodeTerSegredo(comando);
    const QString publico = sigiloso ? SemValores(comando) : comando;
    GravaLog("Comando Sql", '[' + pagina.Nome + "] " + publico);
    if (pagina.Memo->Vazio()) return;
    const QString prefixo = '(' + pagina.Nome + ')';
    try {
        const TTrabalhoLongo trabalho("Executando o comando");
        pagina.Conexao.Executa(TSql::DeTextoConfiavel(comando));
    } catch (const TErroSql& erro) {
        const QString retorno = sigiloso ? SemCitacao(erro.Retorno()) : erro.Retorno();
        GravaLog("Comando Sql", retorno);
        Anota(prefixo + retorno + " [ erro ]", Cores::Vermelho);
        Mensagem({.Texto = "(ExecutaSql" + pagina.Nome + "X) " + retorno, .Titulo = "Atenção !!!"});
        return;
    }
    Anota(prefixo + publico + " [ok]", Cores::Azul);
}

void TFormSql::Anota(const QString& linha, const QColor& cor) {
    QTextCharFormat formato;
    formato.setForeground(cor);
    formato.setFontWeight(QFont::Bold);
    Historico->moveCursor(QTextCursor::End);
    QTextCursor fim = Historico->textCursor();
    if (!Historico->document()->isEmpty()) fim.insertBlock();
    fim.insertText(QString(linha).replace('\n', ' '), formato);
    Historico->ensureCursorVisible();
}

}  // namespace torvic
