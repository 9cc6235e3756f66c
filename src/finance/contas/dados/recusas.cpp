#include "finance/contas/dados/recusas.h"

#include "core/mensagem.h"
#include "core/variaveis.h"
#include "db/comandos.h"

namespace torvic {

void Para(TMesaDeContas& mesa, const QString& campo, const QString& texto, const QString& titulo, const QColor& cor) {
    Mensagem({.Texto = Variaveis.UsuarioAtivo + texto, .Titulo = titulo, .Cor = cor});
    mesa.Foca(campo);
    Aborta();
}

bool Pergunta(const QString& texto, const QString& titulo) {
    return Mensagem({.Texto = Variaveis.UsuarioAtivo + texto,
                     .Titulo = titulo,
                     .Tipo = TTipoMensagem::Pergunta,
                     .Cor = Cores::Amarelo}) == TResposta::Sim;
}

bool Existe(const QString& tabela, const QString& coluna, const QString& valor, const TSql& condicao) {
    const TSql filtro = TSql{"?=?", Identificador(coluna), valor}.E(condicao);
    return !AbrirArquivo(TSelecao{.Tabela = tabela, .Colunas = "1", .Condicao = filtro, .Limite = 1}.Sql()).Vazio();
}

}  // namespace torvic
