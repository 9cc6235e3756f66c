/*
 * Brings tables up to their catalogue declarations in bulk, by two routes. A full pass gathers the
 * group's list from the catalogue, adds the tables that already exist in the same databases, and
 * declares them one by one while it holds the structuring turn. The quick route walks an array of
 * markers and declares a table when its marker finds a column missing. Both go on past a failed
 * table and hand back names; the full pass takes them from the shared list
 * `Variaveis.ArquivoNaoCriado`, which it empties first.
 */
#include "db/schema/passagens.h"

#include <optional>
#include <span>

#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "db/acesso/tabelas.h"
#include "db/conexoes.h"
#include "db/log.h"
#include "db/schema/catalogo.h"
#include "db/schema/declaracao.h"
#include "db/schema/interprete.h"
#include "db/schema/maquina.h"
#include "db/schema/vez.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using TTabelas = std::vector<const TTabelaCatalogo*>;

/// Reports to the caller, or else to a progress window that opens with the first table.
class TRelato {
public:
    TRelato(QString titulo, const TAndamentoEstrutura& andamento) : titulo_(std::move(titulo)), andamento_(andamento) {}

    // An empty function tests false, which leads to the window. It is created here rather than in
    // the constructor, so a run that finds nothing to declare shows no window at all.
    void Tabela(const QString& nome, std::size_t feitas, std::size_t total) {
        if (andamento_) return andamento_(nome, static_cast<int>(feitas), static_cast<int>(total));
        if (!trabalho_) trabalho_.emplace(titulo_, TTrabalhoLongo::Inteiro);
        trabalho_->Avanca(static_cast<qint64>(feitas), static_cast<qint64>(total));
        trabalho_->Etapa(nome);
    }

private:
    QString titulo_;
    // A reference, so the caller's function must outlive this object.
    const TAndamentoEstrutura& andamento_;
    std::optional<TTrabalhoLongo> trabalho_;
};

/// Tables of no pass of this module are made when something first needs them; those that exist follow it as well.
void AcrescentaExistentes(TTabelas& tabelas, TLocalTabela local) {
    const QStringList existentes = ListaTabelas(TcDb->Conexao(local));
    const QSet<QString> nomes(existentes.begin(), existentes.end());
    for (const TTabelaCatalogo& tabela : Catalogo().Tabelas()) {
        // Scratch tables are left out because declaring one drops its rows. The search compares
        // addresses within the catalogue, so a table that the pass already lists is not declared
        // twice.
        if (tabela.Local == local && !tabela.Rascunho && nomes.contains(tabela.NomeGravado()) &&
            std::ranges::find(tabelas, &tabela) == tabelas.end())
            tabelas.push_back(&tabela);
    }
}

// For `Maq` and `Tmp` this is also the key by which the catalogue finds the pass, not just the end
// of the window's title.
const char* Nome(TGrupoTabelas grupo) {
    return grupo == TGrupoTabelas::Rede ? "rede" : grupo == TGrupoTabelas::Maq ? "maq" : "tmp";
}

QStringList Estrutura(TGrupoTabelas grupo, const TTabelas& tabelas, const TAndamentoEstrutura& andamento) {
    // The list is this function's result, so names left from an earlier pass must go first.
    Variaveis.ArquivoNaoCriado.clear();
    // Both turns last until the function returns. When the two connections have the same
    // parameters, the second turn shares the session of the first.
    const TVezDeEstruturar vezLocal(TcDb->Local);
    std::optional<TVezDeEstruturar> vezNaRede;
    if (grupo == TGrupoTabelas::Rede) vezNaRede.emplace(TcDb->Rede);
    TRelato relato(QString("Estruturando tabelas em ") + Nome(grupo), andamento);
    QStringList adiadas;
    for (std::size_t i = 0; i < tabelas.size(); ++i) {
        const TTabelaCatalogo& tabela = *tabelas[i];
        relato.Tabela(tabela.NomeGravado(), i, tabelas.size());
        // Only a failed step earns a second attempt, once the whole list has been through.
        if (ExecutaEntrada(tabela, TcDb->Conexao(tabela.Local)) == TDesfecho::PassoFalhou) adiadas << tabela.Nome;
    }
    // In an old database a repair may need a column that a later table of the pass has only now gained.
    for (const QString& nome : adiadas) DeclaraTabela(nome);
    if (GaranteTabela("cfblob")) Navegacao.SincronizaChavesDaRede();
    GaranteTabela("ibptax", "codigo");
    return Variaveis.ArquivoNaoCriado;
}

/// The family of shared tables that the running module adds to the basic one, if any.
QString FamiliaDoModulo() {
    static const QHash<QString, QString> familias = {
        {"SINDICATO", "Sindicato"},
        {"DAVEZODIVU", "Pet"},
        {"SANDOMIRA", "Sando Mira"},
        {"GOURMET", "Turnela"},
        {"DENTALTORVIC", "Clínica"},
        {"PRODUCAO", "Produção"},
        {"TORVIC BRISAL ENTERPRISE", "Enterprise"},
    };
    // A module that is not listed gives an empty string, and the caller then asks for the pass
    // "rede " with nothing after the space.
    return familias.value(Variaveis.NomeModulo);
}

/// A table is due for declaration while it lacks this column.
struct TMarcador {
    // The catalogue's name; `DeclaraPendentes` turns it into the stored one.
    const char* Tabela;
    /// Null stands for any of its declared columns.
    const char* Coluna = nullptr;
    /// Runs ahead of the declaration.
    const char* Antes = nullptr;
    // Runs once the declaration has succeeded; if it fails, the table counts as failed.
    const char* Depois = nullptr;
    /// The column counts as missing unless its type begins with this.
    const char* Tipo = "";
};

// No pass lists the two settings tables of the workstation, so this is where they gain their new columns.
constexpr TMarcador MarcadoresLocais[] = {
    {"usuario", "logoff"}, {"cfblob", "recno"}, {"configgrl"}, {"cfgrlblob"}, {"ibptax", "codigo"},
};

// Entries are taken in order, and a table may have several, one for each column it gained over
// time. The first `cliente` entry also tests the type: a text `id_darodirido` is dropped and
// declared anew as a number. A new entry reaches a database already upgraded only when the
// structure date advances too, since `AtualizaEstrutura` stops early otherwise.
constexpr TMarcador MarcadoresDaEstrutura[] = {
    {"empresa", "regimesimplesnormal"},
    {"grademovimento", "recno"},
    {"configgrl", "modelodocfiscalcx"},
    {"cotacao", "recno"},
    {"producao", "servpis"},
    {"prodhst", "servpis"},
    {"venda", "servpis"},
    {"movihst", "servpis"},
    {"os", "servpis"},
    {"oshst", "servpis"},
    {"vendadet", "vISSQN"},
    {"osdet", "vISSQN"},
    {"danfecte", "dataemissreferenciada"},
    {"venda", "recno"},
    {"maquinarede", "empresa"},
    {"ajuste", "SaldoRecalculado"},
    {"temppagar", "empresa"},
    {"configgrl", "EnviarCaixaPapel"},
    {"nfeconhecimento", "export_nre"},
    {"empresa", "crt"},
    {"usuario", "logoff"},
    {"revenda", "pix"},
    {"vendedor", "pix"},
    {"fornec", "pix"},
    {.Tabela = "cliente",
     .Coluna = "id_darodirido",
     .Antes = "alter table if exists cliente drop if exists de_darodirido, drop if exists id_darodirido, "
              "drop if exists ativo_darodirido",
     .Tipo = "int"},
    {"ifood_pedidos", "recno"},
    {"empresa", "ifood_user"},
    {"danfemdfe", "numero"},
    // No declaration has this column, so `estoque` is declared at every upgrade.
    {"estoque", "descricao_darodirido"},
    {"cliente", "id_darodirido"},
    {"dethst", "Qtde_vc_sd"},
    {"vendadet", "Qtde_vc_sd"},
    {"detespecificoveicnovos", "recno"},
    {.Tabela = "randomico", .Coluna = "datahora", .Depois = "delete from randomico"},
    {"empresa", "cfop_padrao_darodirido"},
};

// Compares the marker with the columns the database really has. The default `Tipo` is empty, and
// every type begins with that, so then the name alone decides.
bool Pendente(const TMarcador& marcador, const QString& nome) {
    const auto existentes = ColunasDaTabela(ConexaoDaTabela(nome), nome);
    const auto falta = [&](const QString& procurada) {
        return std::ranges::none_of(existentes, [&](const TColunaDaTabela& coluna) {
            return Iguais(coluna.Nome, procurada) && coluna.Tipo.startsWith(marcador.Tipo);
        });
    };
    if (marcador.Coluna) return falta(marcador.Coluna);
    // Without a marker column, a single declared column that is missing makes the table due. The
    // table must be in the catalogue, as the result of `Procura` is used directly.
    return std::ranges::any_of(Catalogo().Procura(nome)->Colunas, falta, &TColunaTabela::Nome);
}

// Null counts as success, so the caller can chain the optional statements around the declaration.
// Only SQL errors are recorded and turned into false; any other exception ends the run.
bool ExecutaAvulso(const QString& tabela, const char* sql) {
    try {
        if (sql) ConexaoDaTabela(tabela).Executa(TSql::DeTextoConfiavel(sql));
        return true;
    } catch (const TErroSql& erro) {
        RegistraFalhaDeEstrutura(tabela, erro);
        return false;
    }
}

QStringList DeclaraPendentes(std::span<const TMarcador> marcadores, TRelato relato) {
    QStringList falhas;
    for (std::size_t i = 0; i < marcadores.size(); ++i) {
        const TMarcador& marcador = marcadores[i];
        const QString nome = Catalogo().Procura(marcador.Tabela)->NomeGravado();
        // A table that failed is not tried again for its later markers. The columns are read
        // afresh for each marker, so one declaration can settle several of them.
        if (falhas.contains(nome) || !Pendente(marcador, nome)) continue;
        // The position counts skipped markers too: if the first five are in order, the first
        // report says 5 done.
        relato.Tabela(nome, i, marcadores.size());
        // The order matters: the first failure skips what remains for this table, so `Depois`
        // never runs on a table that was not declared.
        if (!ExecutaAvulso(nome, marcador.Antes) || !DeclaraTabela(nome) || !ExecutaAvulso(nome, marcador.Depois))
            falhas << nome;
    }
    return falhas;
}

}  // namespace

QStringList EstruturaTabelas(TGrupoTabelas grupo, const TAndamentoEstrutura& andamento) {
    if (grupo != TGrupoTabelas::Rede) {
        const bool daMaquina = grupo == TGrupoTabelas::Maq;
        TTabelas tabelas = Catalogo().Passagem(Nome(grupo));
        AcrescentaExistentes(tabelas, daMaquina ? TLocalTabela::Local : TLocalTabela::Tmp);
        // Work tables live beside both databases, so this pass looks in the shared one's as well.
        if (!daMaquina) AcrescentaExistentes(tabelas, TLocalTabela::RedeTmp);
        return Estrutura(grupo, tabelas, andamento);
    }
    // The basic tables come first, then the module's family, and last the existing tables that
    // neither names.
    TTabelas tabelas = Catalogo().Passagem("rede Básico");
    std::ranges::copy(Catalogo().Passagem("rede " + FamiliaDoModulo()), std::back_inserter(tabelas));
    AcrescentaExistentes(tabelas, TLocalTabela::Rede);
    const QStringList falhas = Estrutura(grupo, tabelas, andamento);
    MontaNomesTabelasMaquina();
    return falhas;
}

QStringList EstruturaTabelasLocais(const TAndamentoEstrutura& andamento) {
    return DeclaraPendentes(MarcadoresLocais, {"Estruturando Tabelas Locais " + Variaveis.CodigoMaquina, andamento});
}

QStringList AtualizaEstrutura(const TAndamentoEstrutura& andamento) {
    // The date of the last upgrade is kept in this column, so without it there is no way to tell
    // whether the upgrade is due.
    if (!GaranteTabela("configquilar", "datapontobatido")) return {"configquilar"};
    const TData estrutura = TValor(Variaveis.DataDefinicaoEstrutura).Data();
    // A stored date equal to the structure date ends the work here; one from the day before, or
    // none, lets it go on.
    if (!TcDb->Rede.Consulta({"select 1 from configquilar where datapontobatido>=?", estrutura}).Vazio()) return {};
    const QStringList falhas = DeclaraPendentes(MarcadoresDaEstrutura, {"Estruturando arquivos", andamento});
    // After any failure the date stays old, so the next call tries again and passes over the
    // tables already in order.
    if (falhas.isEmpty()) TcDb->Rede.Executa({"update configquilar set datapontobatido=?", estrutura});
    return falhas;
}

bool ConfereEstruturacao(const QStringList& falhas) {
    if (falhas.isEmpty()) return true;
    constexpr int MaximoDeNomes = 20;
    // With 23 failures the message has 20 names and an ellipsis; with exactly 20 there is no
    // ellipsis.
    const QString nomes = falhas.mid(0, MaximoDeNomes).join(", ") + (falhas.size() > MaximoDeNomes ? ", ..." : "");
    Adverte("Não foi possível estruturar as tabelas: " + nomes + ".\nA operação não foi concluída; repita-a.");
    return false;
}

}  // namespace torvic
