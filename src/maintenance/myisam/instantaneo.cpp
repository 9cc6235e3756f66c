#include "maintenance/myisam/instantaneo.h"

#include <QDeadlineTimer>
#include <QRegularExpression>
#include <QThread>

#include "common/titulos/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using namespace std::chrono_literals;

struct TGemea {
    QString Nome;
    bool OrigemMyIsam = false;
    qint64 ProximaChave = 0;
    /// Its share of the work: the size of the table, plus what even an empty one costs.
    double Peso = 0;
    bool Falhou = false;
};

class TCopiador {
public:
    TCopiador(TBancoProvisorio& provisorio, const TAndamentoTabela& andamento)
        : provisorio_(provisorio), conexao_(provisorio.Conexao()), andamento_(andamento) {}

    TInstantaneo Copia(const QStringList& tabelas) {
        constexpr double PesoDeUmaTabela = 100'000;
        for (const QString& tabela : tabelas) {
            const TValor bytes =
                conexao_.Valor({"select data_length from information_schema.tables "
                                "where table_schema=database() and table_name=?",
                                tabela});
            gemeas_.push_back({.Nome = tabela, .Peso = PesoDeUmaTabela + bytes.Real()});
            pesoTotal_ += gemeas_.back().Peso;
        }
        ParaCada(0.0, 0.1, &TCopiador::Cria);
        if (Trava()) {
            ParaCada(0.1, 0.5, &TCopiador::Preenche);
            conexao_.Executa("unlock tables");
        }
        ParaCada(0.5, 1.0, &TCopiador::Fecha);
        return resultado_;
    }

private:
    void ParaCada(double inicio, double fim, void (TCopiador::*passo)(TGemea&)) {
        double feito = 0;
        for (TGemea& gemea : gemeas_) {
            if (gemea.Falhou) continue;
            andamento_(gemea.Nome, inicio + (fim - inicio) * feito / pesoTotal_);
            feito += gemea.Peso;
            try {
                (this->*passo)(gemea);
            } catch (const TErroSql& erro) {
                if (erro.Falha() == TFalhaSql::Conexao) throw;
                Recusa(gemea, erro.Retorno());
            }
        }
    }

    void Recusa(TGemea& gemea, const QString& motivo) {
        gemea.Falhou = true;
        resultado_.Falhas.push_back({gemea.Nome, motivo});
    }

    QString Definicao(const QString& tabela) {
        return conexao_.Consulta({"show create table ?", Identificador(tabela)})[0][1].Texto();
    }

    static QRegularExpressionMatch Opcoes(const QString& definicao) {
        static const QRegularExpression opcoes(R"(\n\) ENGINE=(?<motor>\w+)( AUTO_INCREMENT=(?<chave>\d+))?)");
        return opcoes.match(definicao);
    }

    /// From the server's own text of the table: "create table like" would give the twin the same engine.
    void Cria(TGemea& gemea) {
        QString definicao = Definicao(gemea.Nome);
        const QRegularExpressionMatch opcoes = Opcoes(definicao);
        if (!opcoes.hasMatch()) return Recusa(gemea, "não é uma tabela");
        gemea.OrigemMyIsam = Iguais(opcoes.captured("motor"), "MyISAM");
        gemea.ProximaChave = opcoes.captured("chave").toLongLong();
        definicao.replace(opcoes.capturedStart("motor"), opcoes.capturedLength("motor"), "MyISAM");
        const TSql corpo = TSql::DeTextoConfiavel(definicao.mid(definicao.indexOf('(')));
        provisorio_.Executa({"create table ? ?", provisorio_.Tabela(gemea.Nome), corpo});
        // The indexes are built once the others are free to write again.
        provisorio_.Executa({"alter table ? disable keys", provisorio_.Tabela(gemea.Nome)});
    }

    /// False when there is nothing to lock.
    bool Trava() {
        std::vector<TSql> travas;
        for (const TGemea& gemea : gemeas_) {
            if (!gemea.Falhou)
                travas.push_back({"? read, ? write", Identificador(gemea.Nome), provisorio_.Tabela(gemea.Nome)});
        }
        if (travas.empty()) return false;
        // To wait for one table while holding others can make the server undo somebody's transaction as a deadlock.
        // So the commands on titles are waited out, a quiet instant is sought, and the lock only queues when none
        // comes.
        const TTrava semTitulos(conexao_, TravaDosTitulos);
        const QDeadlineTimer semFila(3s);
        const QDeadlineTimer desistencia(30s);
        for (;;) {
            try {
                provisorio_.Executa({"lock tables ? wait ?", travas, semFila.hasExpired() ? 2 : 0});
                return true;
            } catch (const TErroSql& erro) {
                if (erro.Falha() != TFalhaSql::Bloqueio) throw;
            }
            if (desistencia.hasExpired()) throw Erro("Outra estação está gravando há muito tempo. Tente novamente.");
            QThread::msleep(5);
        }
    }

    void Preenche(TGemea& gemea) {
        const TSql real = Identificador(gemea.Nome);
        const TSql copia = provisorio_.Tabela(gemea.Nome);
        // Set before the rows go in, because it rebuilds the table.
        const qint64 proximaChave = Opcoes(Definicao(gemea.Nome)).captured("chave").toLongLong();
        if (proximaChave != gemea.ProximaChave)
            provisorio_.Executa({"alter table ? auto_increment=?, disable keys", copia, proximaChave});
        provisorio_.Executa({"insert into ? select * from ?", copia, real});

        // A MyISAM table knows how many rows it has, and when damaged may give fewer without complaint.
        const auto linhas = [this](const TSql& tabela) { return conexao_.Valor({"select count(*) from ?", tabela}); };
        if (gemea.OrigemMyIsam && linhas(real) != linhas(copia)) Recusa(gemea, "a tabela está danificada");
    }

    void Fecha(TGemea& gemea) {
        provisorio_.Executa({"alter table ? enable keys", provisorio_.Tabela(gemea.Nome)});
        provisorio_.Executa({"flush tables ?", provisorio_.Tabela(gemea.Nome)});
        TTabelaCopiada copiada{.Nome = gemea.Nome};
        for (const QString& extensao : ExtensoesMyIsam) {
            const QString nome = gemea.Nome + extensao;
            copiada.Arquivos.append({provisorio_.Pasta() + '/' + nome, nome.toLower()});
        }
        resultado_.Copiadas.push_back(std::move(copiada));
    }

    TBancoProvisorio& provisorio_;
    TConexao& conexao_;
    const TAndamentoTabela& andamento_;
    std::vector<TGemea> gemeas_;
    double pesoTotal_ = 0;
    TInstantaneo resultado_;
};

}  // namespace

TInstantaneo TiraInstantaneo(TBancoProvisorio& provisorio, const QStringList& tabelas,
                             const TAndamentoTabela& andamento) {
    return TCopiador(provisorio, andamento).Copia(tabelas);
}

}  // namespace torvic
