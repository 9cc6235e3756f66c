#include "app/inicio/versao.h"

#include <QFile>

#include "config/global/dados/impressoes.h"
#include "core/estado/variaveis.h"
#include "core/estado/versao.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/schema/carimbo.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "db/schema/vez.h"
#include "maintenance/integridade/form_indexa.h"
#include "platform/sql/blob.h"
#include "platform/texto.h"

namespace torvic {
namespace {

QString VersaoGravada(TConexao& conexao, const QString& tabela, const QString& coluna) {
    if (!ColunaExiste(conexao, tabela, coluna)) return {};
    return LeSql({"select ? from ? limit 1", Identificador(coluna), Identificador(tabela)}, conexao)
        .Valor()
        .Texto()
        .trimmed();
}

/// What a newer program has structured is left alone, or the two would undo each other's work at every start.
bool Vencida(const QString& versao, bool mudou) {
    const auto gravada = VersaoParaNumero(versao);
    const auto atual = VersaoParaNumero(Variaveis.VersaoSistema);
    return gravada < atual || (gravada == atual && mudou);
}

bool MudouEm(TConexao& conexao) {
    return std::ranges::none_of(std::array{ColunaDaEstrutura, ColunaDasAnteriores}, [&](const char* coluna) {
        return VersaoGravada(conexao, "configversao", coluna).contains(EstruturaDeclarada());
    });
}

TEstadoInicial LeEstadoInicial(bool forcada) {
    return {.VersaoLocal = VersaoGravada(TcDb->Local, Variaveis.NomeConfigGrl(), Variaveis.NomeVariavelVersaoConfig),
            .VersaoRede = VersaoGravada(TcDb->Rede, "configversao", Variaveis.NomeVariavelVersaoRede),
            .Estacao = Variaveis.TipoEstacao == TTipoEstacao::Estacao,
            .Forcada = forcada,
            .Marcador = QFile::exists(CaminhoMarcaVersao()),
            .LocalMudou = MudouEm(TcDb->Local),
            .RedeMudou = MudouEm(TcDb->Rede)};
}

/// False, after telling the user, when the network's version table has lost its row.
bool ConfereTabelasDeVersao() {
    if (!ColunaExiste(TcDb->Local, "configversao", Variaveis.NomeVariavelVersaoConfig)) {
        DeclaraTabela("configversao", &TcDb->Local);
    }
    if (!TemLinhas(Variaveis.NomeConfigGrl(), TcDb->Local)) DeclaraTabela("configgrl");
    GaranteTabela("configversao", Variaveis.NomeVariavelVersaoRede);
    if (TemLinhas("configversao")) return true;
    GravaLog("Arquivo corrompido", " arquivo de configuração global corrompido");
    Adverte(
        ", o arquivo de configuração de rede pode estar corrompido tente novamente acessar o sistema mas se essa "
        "mensagem persistir será necessário recriar esse arquivo e depois restaurar backup !!! Tecle (Enter)");
    return false;
}

/// A firm that has chosen no print types gets them all.
void IniciaTiposImpressao() {
    // Tried again at the next start.
    SePuder([] {
        GravaSql({"update configgeral set tipoimpressao=? where coalesce(tipoimpressao,'')=''",
                  ParaBlob(ColunaDeLinhas(TotalImpressao()))});
    });
}

}  // namespace

std::optional<TRotinaIndexa> PassagemDoInicio(const TEstadoInicial& estado) {
    if (estado.VersaoRede.isEmpty() || (!estado.Estacao && Vencida(estado.VersaoRede, estado.RedeMudou)))
        return TRotinaIndexa::Rede;
    if (!estado.Forcada && !Vencida(estado.VersaoLocal, estado.LocalMudou)) return std::nullopt;
    // This program already ran here, and only the workstation's code is new.
    if (!estado.Forcada && estado.Marcador && !estado.LocalMudou && estado.VersaoLocal.isEmpty())
        return TRotinaIndexa::Estrutura;
    return estado.Estacao ? TRotinaIndexa::Local : TRotinaIndexa::Rede;
}

void AvisaServidorAntigo() {
    if (Variaveis.TipoEstacao != TTipoEstacao::Estacao) return;
    const TEstadoInicial estado = LeEstadoInicial(false);
    if (!Vencida(estado.VersaoRede, estado.RedeMudou)) return;
    Adverte("O banco de dados do servidor ainda não foi preparado para este programa, que é a versão " +
            Variaveis.VersaoSistema +
            ".\n\nAtualize primeiro o programa do servidor e abra-o lá uma vez. Até então, gravações e boletos podem "
            "falhar neste computador.");
}

void CheckConfiguracaoInicial(bool forcada) {
    const bool estacao = Variaveis.TipoEstacao == TTipoEstacao::Estacao;
    if (estacao && !ConfereTabelasDeVersao()) return;
    if (!PassagemDoInicio(LeEstadoInicial(forcada))) return;
    // Another workstation may be at the same pass: once it is done, there may be nothing left to do.
    std::optional<TVezDeEstruturar> vez(std::in_place, TcDb->Rede);
    const auto passagem = PassagemDoInicio(LeEstadoInicial(forcada));
    if (!passagem) return;
    // A message about this workstation's own tables may stand unanswered, and must not keep the firm from starting.
    if (passagem == TRotinaIndexa::Local) vez.reset();
    TFormIndexa::IndexaSemPerguntar(*passagem);
    CriaConfiguracao();
    if (estacao) IniciaTiposImpressao();
}

}  // namespace torvic
