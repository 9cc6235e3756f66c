/*
 * Keeps one open row per settings table in tabelas_ and writes back just the columns that changed.
 * operator[] opens a table at its first use, reduces it to one row and ties passwords to their
 * servers. Edits then wait in the datasets until Grava stores them together, while DefineAgora
 * stores a single column at once. The machine's row lives on the local connection and also carries
 * the shortcut commands, which LeAtalhos and GravaAtalhos move in and out.
 */
#include "config/global/dados/ajustes.h"

#include "common/servicos/atalhos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/datasets.h"
#include "db/log.h"
#include "db/schema/declaracao.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Ordering by recno decides which row stays: of 3, 5 and 9, the rows 5 and 9 are deleted. A table
// that is still empty after DeclaraTabela becomes read-only.
void AbreLinhaUnica(TDataset& dados, const QString& tabela) {
    const bool local = tabela == "configgrl";
    TConexao& conexao = local ? TcDb->Local : TcDb->Rede;
    const TSelecao selecao{.Tabela = local ? Variaveis.NomeConfigGrl() : tabela, .Ordem = "recno"};
    LeSql(dados, selecao, conexao);
    if (dados.Total() == 1) return;
    if (dados.Vazio()) {
        DeclaraTabela(tabela);
    } else {
        GravaSql({"delete from ? where recno<>?", Identificador(selecao.Tabela), dados.Recno()}, conexao);
    }
    dados.Recarrega();
    dados.SomenteLeitura = dados.Vazio();
}

struct TSenhaDeServidor {
    const char* Tabela;
    const char* Servidor;
    const char* Senha;
};

// PrendeSenhas and SenhasPorDigitar both go by this list, so an account added here is covered by
// both. A table has one line per account.
constexpr TSenhaDeServidor SenhasDeServidores[] = {
    {"configgeral", "servidor", "senha"},
    {"configgrl", "enderecoftp", "senhaftp"},
    {"configquilar", "ftpendereco", "ftpsenha"},
    {"configquilar", "ftpenderecocliente", "ftpsenhacliente"},
    {"configquilar", "ftpenderecofinanceiro", "ftpsenhafinanceiro"},
    {"configquilar", "pop3servidor", "pop3senha"},
    {"configquilar", "smtpservidor", "smtpsenha"},
};

/// A stored password goes to no server but its own, so it is dropped as soon as another is typed.
void PrendeSenhas(const TDataset& dados, const QString& tabela) {
    for (const auto& [dona, servidor, senha] : SenhasDeServidores) {
        if (tabela != dona) continue;
        // With `a` stored, changing the server to `b` empties an untouched password, and going
        // back to `a` restores it. A password typed meanwhile is left alone. The handler keeps a
        // reference to the field, so the dataset must stay where it is; std::map does not move its
        // elements.
        dados[servidor].AoMudar += [&senha = dados[senha]](const TCampo& servidor) {
            if (servidor.Alterado() && !senha.Alterado()) {
                senha = "";
            } else if (!servidor.Alterado() && senha.Vazio()) {
                senha = senha.ValorAnterior();
            }
        };
    }
}

QString CampoDoAtalho(int indice) {
    return "execbotao" + QString::number(indice + 1);
}

// The shortcut columns are left out because GravaAtalhos stores them elsewhere. With no other
// column to write, no update is sent, and that is no error.
void Escreve(const TDataset& dados, const std::vector<TCampo*>& campos) {
    TValoresRegistro valores;
    for (const TCampo* campo : campos) {
        if (!campo->Nome().startsWith("execbotao", Qt::CaseInsensitive))
            valores.push_back({campo->Nome(), campo->Valor()});
    }
    if (!valores.empty() && !AtualizaRegistro(valores, dados.Tabela(), dados.Recno(), *dados.Conexao()))
        throw Erro("As alterações não foram gravadas: não foi possível alterar [" + dados.Tabela() + "].");
}

}  // namespace

TAjustes::TAjustes() {
    for (const char* tabela : {"configgrl", "configgeral", "configferrolimbado", "configgourmet", "configproducao",
                               "configquilar", "configsandomira", "configoficina", "contador"}) {
        (*this)[tabela];
    }
}

TDataset& TAjustes::operator[](const QString& tabela) {
    TDataset& dados = tabelas_[tabela];
    if (!dados.Aberto()) {
        AbreLinhaUnica(dados, tabela);
        PrendeSenhas(dados, tabela);
        if (tabela == "configgrl") LeAtalhos();
    }
    return dados;
}

std::vector<TCampo*> TAjustes::SenhasPorDigitar() const {
    std::vector<TCampo*> senhas;
    for (const auto& [tabela, servidor, senha] : SenhasDeServidores) {
        const auto aberta = tabelas_.find(tabela);
        if (aberta == tabelas_.end() || !aberta->second.EmEdicao()) continue;
        TCampo &conta = aberta->second[servidor], &campo = aberta->second[senha];
        // A server that was cleared needs no password, and an account whose password was empty all
        // along has nothing to type again.
        if (conta.Alterado() && !conta.Vazio() && campo.Vazio() && campo.Alterado()) senhas.push_back(&campo);
    }
    return senhas;
}

void TAjustes::LeAtalhos() {
    TDataset& maquina = tabelas_["configgrl"];
    if (maquina.Vazio()) return;
    for (int i = 0; const QString& comando : ProgramasDosAtalhos()) {
        TCampo& campo = maquina[CampoDoAtalho(i++)];
        Define(campo, comando);
        // Without this the commands just filled in would count as changes, and the form would ask
        // to save on closing.
        maquina.DaPorGravado(campo);
    }
}

void TAjustes::GravaAtalhos() {
    TDataset& maquina = tabelas_["configgrl"];
    QStringList comandos;
    for (int i = 0; i < TotalDeAtalhos; ++i) comandos << maquina[CampoDoAtalho(i)].Texto().trimmed();
    if (comandos == ProgramasDosAtalhos()) return;
    GravaProgramasDosAtalhos(comandos);
    GravaLog("Alteração Arquivo", "Botões de Atalho\r\n" + comandos.join("\r\n"));
}

void TAjustes::Descarrega() {
    for (auto& [nome, dados] : tabelas_) dados.Descarrega();
}

bool TAjustes::Alterada(const QString& tabela) const {
    const auto aberta = tabelas_.find(tabela);
    return aberta != tabelas_.end() && !aberta->second.Alterados().empty();
}

bool TAjustes::HaAlteracoes() const {
    return SenhaQuilar || std::ranges::any_of(tabelas_, [this](const auto& tabela) {
               return tabela.second.TemDigitacao() || Alterada(tabela.first);
           });
}

void TAjustes::Define(TCampo& campo, const TValor& valor) {
    campo.Dataset().Edita();
    campo = valor;
}

void TAjustes::DefineAgora(TCampo& campo, const TValor& valor) {
    const TValor anterior = campo.Valor();
    Define(campo, valor);
    // Declared before the transaction, so on failure the transaction ends first and the field then
    // gets its old value back.
    auto desfaz = qScopeGuard([&] { campo = anterior; });
    TTransacao transacao(*campo.Dataset().Conexao());
    Escreve(campo.Dataset(), {&campo});
    transacao.Confirma();
    desfaz.dismiss();
    campo.Dataset().DaPorGravado(campo);
    ConfiguracaoAlterada = true;
}

void TAjustes::Grava(const std::function<void()>& completa) {
    ConfiguracaoAlterada = true;
    TDataset& maquina = (*this)["configgrl"];
    {
        TcDb->Local.Retoma();
        TTransacao rede(TcDb->Rede);
        // This comes inside the transaction and before completa(), so that what completa() works
        // out rests on the current rows.
        for (auto& [nome, dados] : tabelas_) {
            // The machine's own row has no other workstation behind it.
            if (&dados != &maquina) dados.PoeEmDia();
        }
        completa();
        for (const auto& [nome, dados] : tabelas_) {
            if (&dados != &maquina) Escreve(dados, dados.Alterados());
        }
        // Last, because that table has no transactions: its failure can still undo the others.
        TTransacao local(TcDb->Local);
        Escreve(maquina, maquina.Alterados());
        GravaAtalhos();
        local.Confirma();
        rede.Confirma();
    }
    // Reached only after both commits, so a failed save keeps the typed password for the next try.
    SenhaQuilar.reset();
    for (auto& [nome, dados] : tabelas_) {
        // The overload that takes a dataset does not look for waiting changes, which are stored by
        // now.
        if (dados.EmEdicao()) Rele(dados);
    }
}

void TAjustes::Rele(const QString& tabela) {
    if (const auto aberta = tabelas_.find(tabela); aberta != tabelas_.end() && !Alterada(tabela)) Rele(aberta->second);
}

void TAjustes::Rele(TDataset& dados) {
    if (dados.Vazio()) return;
    dados.ReleRegistro();
    // The commands do not come from the row itself, so they are filled in again after it is
    // reread.
    if (&dados == &tabelas_["configgrl"]) LeAtalhos();
}

}  // namespace torvic
