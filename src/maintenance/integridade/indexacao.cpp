#include "maintenance/integridade/indexacao.h"

#include "common/chaves/sincronia.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/schema/declaracao.h"
#include "db/schema/reparos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

constexpr auto MarcaVersao = "bri/vezuvad5.txt";

QStringList IndexaRede(const TAndamentoIndexa& andamento) {
    andamento.Etapa("1/6 Arquivos Rede");
    QStringList falhas = EstruturaTabelas(TGrupoTabelas::Rede, andamento.Tabela);
    andamento.Etapa("2/6 Config Rede");
    VerificaCfBlob();
    andamento.Etapa("3/6 Arquivos Maq");
    falhas += EstruturaTabelas(TGrupoTabelas::Maq, andamento.Tabela);
    andamento.Etapa("4/6 Arquivos Locais");
    falhas += EstruturaTabelasLocais(andamento.Tabela);
    andamento.Etapa("5/6 Config Local");
    VerificaCfGrlBlob();
    andamento.Etapa("6/6 Arquivos Tmp");
    return falhas + EstruturaTabelas(TGrupoTabelas::Tmp, andamento.Tabela);
}

QStringList IndexaLocal(const TAndamentoIndexa& andamento) {
    andamento.Etapa("1/5 Arquivos Maq");
    QStringList falhas = EstruturaTabelas(TGrupoTabelas::Maq, andamento.Tabela);
    andamento.Etapa("2/5 Arquivos Locais");
    falhas += EstruturaTabelasLocais(andamento.Tabela);
    andamento.Etapa("3/5 Configuração Local");
    VerificaCfGrlBlob();
    andamento.Etapa("4/5 Cest pelo NCM");
    PreencheCest();
    CorrigeIdCliente();
    andamento.Etapa("5/5 Arquivos Tmp");
    return falhas + EstruturaTabelas(TGrupoTabelas::Tmp, andamento.Tabela);
}

bool Carimba(const QString& tabela, const QString& coluna) {
    return GaranteTabela(tabela, coluna) &&
           GravaSql({"update ? set ?=?", Identificador(tabela), Identificador(coluna), Variaveis.VersaoSistema},
                    ConexaoDaTabela(tabela));
}

/// Returns the table that refused the stamp, if any.
QStringList CarimbaVersao(bool tambemNaRede) {
    if (tambemNaRede && !Carimba("configversao", Variaveis.NomeVariavelVersaoRede)) return {"configversao"};
    if (!Carimba(Variaveis.NomeConfigGrl(), Variaveis.NomeVariavelVersaoConfig)) return {Variaveis.NomeConfigGrl()};
    GravaLinhas(PreparaCaminho(MarcaVersao), {Variaveis.VersaoSistema});
    return {};
}

}  // namespace

QStringList IndexarAgora(TRotinaIndexa rotina, const TAndamentoIndexa& andamento) {
    QStringList falhas;
    switch (rotina) {
        case TRotinaIndexa::Estrutura: falhas = AtualizaEstrutura(andamento.Tabela); break;
        case TRotinaIndexa::Rede: falhas = IndexaRede(andamento); break;
        case TRotinaIndexa::Local: falhas = IndexaLocal(andamento); break;
        case TRotinaIndexa::Tmp:
            andamento.Etapa("Indexando Arquivos Tmp");
            falhas = EstruturaTabelas(TGrupoTabelas::Tmp, andamento.Tabela);
    }
    // The work tables came back empty, and the company pickers read one of them.
    if (!Variaveis.UsuarioAtivo.isEmpty()) MontaEmpresasVisiveis();
    falhas.removeDuplicates();
    return falhas.isEmpty() && rotina != TRotinaIndexa::Tmp ? CarimbaVersao(rotina != TRotinaIndexa::Local) : falhas;
}

QString CaminhoMarcaVersao() {
    return CaminhoPrograma(MarcaVersao);
}

}  // namespace torvic
