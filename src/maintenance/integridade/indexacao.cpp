/*
 * Brings the tables up to the program's structure, group by group, and records the version once
 * nothing has failed. IndexarAgora takes the turns on the databases, picks the pass for the
 * routine and gathers the names of failed tables. Only an empty list lets it go on to Carimba,
 * whose own refusal comes back as one more failed table. The turns are held until it returns, so
 * the stamps are written under them too.
 */
#include "maintenance/integridade/indexacao.h"

#include "common/chaves/sincronia.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/schema/carimbo.h"
#include "db/schema/declaracao.h"
#include "db/schema/reparos.h"
#include "db/schema/vez.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

// Both the writer in Carimba and CaminhoMarcaVersao build their path from this, so that the two
// keep naming the same file.
constexpr auto MarcaVersao = "bri/vezuvad5.txt";

// A table that fails does not stop the pass: its name joins falhas and the next group still runs.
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
    {
        // A Local run holds just the local turn, yet these repairs need the network one. The block
        // gives it back before the Tmp tables are done.
        const TVezDeEstruturar vezNaRede(TcDb->Rede);
        PreencheCest();
        CorrigeIdCliente();
    }
    andamento.Etapa("5/5 Arquivos Tmp");
    return falhas + EstruturaTabelas(TGrupoTabelas::Tmp, andamento.Tabela);
}

// The update has no condition, so every row of the table gets the version. It is skipped when the
// table or column cannot be ensured.
bool Carimba(const QString& tabela, const QString& coluna) {
    return GaranteTabela(tabela, coluna) &&
           GravaSql({"update ? set ?=?", Identificador(tabela), Identificador(coluna), Variaveis.VersaoSistema},
                    ConexaoDaTabela(tabela));
}

/// Only the complete passes follow every declaration. After one by an older program there is no stamp, so that the
/// newer one goes over its work.
bool CarimbaEstrutura(TConexao& conexao) {
    const TSql atual = Identificador(ColunaDaEstrutura);
    const TSql anteriores = Identificador(ColunaDasAnteriores);
    const QString nova = EstruturaDeclarada();
    // True when this program's declaration is already among the earlier ones, which means that
    // another has followed it since.
    const TSql superada{"coalesce(?,'') like ?", anteriores, '%' + nova + '%'};
    // MySQL assigns from left to right, so the list must be set while the current stamp still
    // holds its old value. With current A, earlier B and new C, the row becomes current C, earlier
    // "A B". If the program of A runs again, it finds A in the list, leaves the list alone and
    // empties the current stamp. The inner nullif keeps the new declaration out of the list, or
    // the second test would see it there and blank the stamp. The cut at 255 drops the oldest.
    return DeclaraTabela("configversao", &conexao) &&
           GravaSql({"update configversao set ?=if(?,?,left(concat_ws(' ',nullif(nullif(?,''),?),?),255)),?=if(?,'',?)",
                     anteriores, superada, anteriores, atual, nova, anteriores, atual, superada, nova},
                    conexao);
}

/// Returns the table that refused the stamp, if any.
QStringList Carimba(TRotinaIndexa rotina) {
    const bool tambemNaRede = rotina != TRotinaIndexa::Local;
    const bool completa = rotina == TRotinaIndexa::Rede;
    // On the server's computer both are one database, which the workstation's tables alone do not bring up to date.
    const bool daEstacao = !tambemNaRede && Variaveis.TipoEstacao == TTipoEstacao::Estacao;
    // Rede stamps the structure in both databases, Local only in the local one and only on an
    // Estacao, and Estrutura in neither.
    if (completa && !CarimbaEstrutura(TcDb->Rede)) return {"configversao"};
    if ((completa || daEstacao) && !CarimbaEstrutura(TcDb->Local)) return {"configversao"};
    if (tambemNaRede && !Carimba("configversao", Variaveis.NomeVariavelVersaoRede)) return {"configversao"};
    if (!Carimba(Variaveis.NomeConfigGrl(), Variaveis.NomeVariavelVersaoConfig)) return {Variaveis.NomeConfigGrl()};
    // Written last, so the file names this version only after the database stamps went through.
    GravaLinhas(PreparaCaminho(MarcaVersao), {Variaveis.VersaoSistema});
    return {};
}

}  // namespace

QStringList IndexarAgora(TRotinaIndexa rotina, const TAndamentoIndexa& andamento) {
    // The local turn comes before the network one, as it also does for IndexaLocal. Keep that
    // order: two runs that take them in opposite orders could wait for each other.
    const TVezDeEstruturar vezLocal(TcDb->Local);
    // An optional, so that a turn taken inside the condition lasts until the function returns.
    std::optional<TVezDeEstruturar> vezNaRede;
    if (rotina == TRotinaIndexa::Rede || rotina == TRotinaIndexa::Estrutura) vezNaRede.emplace(TcDb->Rede);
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
    // Several passes add to the list, and a table that failed in two of them should be named once.
    falhas.removeDuplicates();
    return falhas.isEmpty() && rotina != TRotinaIndexa::Tmp ? Carimba(rotina) : falhas;
}

QString CaminhoMarcaVersao() {
    return CaminhoPrograma(MarcaVersao);
}

}  // namespace torvic
