#include "maintenance/troca/fusao.h"

#include "common/numeracao/codigos.h"
#include "common/titulos/transacao.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/traslado.h"
#include "db/segredos.h"
#include "maintenance/troca/grupos.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/pares.h"
#include "platform/sql/condicoes.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Each installation numbers these on its own, and contacts and rights are filed under the number. So whoever is here
/// already keeps theirs, and nobody who arrives takes another's.
struct TCadastroNumerado {
    QString Tabela;
    QString Id;
    QString Nome;
    /// Rows filed under the id that must not wait for a later owner of it.
    QString Dependentes = {};
};

const TCadastroNumerado CadastrosNumerados[] = {
    {"cliente", "id_cliente", "fantasia"},
    {"fornec", "id_fornecedor", "fantasia"},
    {"vendedor", "id_vendedor", "apelido", "vensenblob"},
};

class TFusao {
public:
    TFusao(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
           const std::function<void(qint64, qint64)>& andamento)
        : captura_(captura),
          regra_(regra),
          escopo_(escopo),
          novos_{.Origem = captura.Tabela(regra.Tabela),
                 .Destino = regra.Tabela,
                 .Condicao = regra.Entram,
                 .Andamento = andamento} {}

    void Registros(const TSql& saem) {
        if (regra_.Tabela == "vendedor") ExigeQuemAdministre();
        const auto* cadastro = std::ranges::find(CadastrosNumerados, regra_.Tabela, &TCadastroNumerado::Tabela);
        if (cadastro != std::end(CadastrosNumerados)) return Cadastro(*cadastro, saem);
        SubstituiRegistros(novos_, saem);
    }

    QStringList Documentos() {
        ExigeChaveInteira();
        const TSql chave = Identificadores(regra_.Chave);
        TTransacao transacao(TcDb->Rede);
        const TTabelaTemporaria chaves("chaves", {"(key (?)) engine=MyISAM select distinct ? from ? where ?", chave,
                                                  chave, Identificador(novos_.Origem), regra_.Entram});
        const QString itens = captura_.Tabela(regra_.Itens);
        QStringList produtos;
        if (regra_.Recontagem == TRecontagem::DosProdutos) {
            produtos = LeSql({"select codigo from ? where ? union select codigo from ? where ?", Identificador(itens),
                              DasChaves(itens), Identificador(regra_.Itens), DasChaves(regra_.Itens)})
                           .Textos();
        }
        SubstituiRegistros(novos_, DasChaves(regra_.Tabela));
        if (!regra_.Itens.isEmpty()) {
            SubstituiRegistros(
                {.Origem = itens, .Destino = regra_.Itens, .Condicao = DasChaves(itens), .Andamento = novos_.Andamento},
                DasChaves(regra_.Itens));
        }
        transacao.Confirma();
        return produtos;
    }

    void Titulos() {
        ExigeChaveInteira();
        std::vector<TCandidatos> daqui{{"recpag", escopo_.DaEmpresa(), regra_.Prevalece}};
        // An archived title would otherwise come back, and its money count twice.
        if (TemNaRede("hstconta")) daqui.push_back({"hstconta", escopo_.DaEmpresa(), "true"});
        // A mark belongs to whoever was working at the other installation.
        if (captura_.TemColuna("recpag", "anexado")) novos_.Trocas["anexado"] = "if(anexado='Z','',anexado)";
        // Instalments and the rows of a split may share the whole key.
        const QStringList desempates = DaOrigem({"datavencimento", "valorprevisto"});
        const TSql entram = SemOsParcelados();

        TTransacaoDeTitulos transacao;
        TPares pares({novos_.Origem, entram, daqui, regra_.Chave, desempates, "id_recpag"});
        pares.Numera(ProximoIdTitulo(transacao) - 1);
        std::optional<TGrupos> grupos;
        if (captura_.TemColuna("recpag", "documentoauxiliar")) {
            grupos.emplace(novos_.Origem, entram, pares, daqui);
            novos_.Trocas["documentoauxiliar"] = grupos->Referencia();
        }
        novos_.Condicao = pares.Entram();
        novos_.Trocas["id_recpag"] = pares.Id();
        SubstituiRegistros(novos_, pares.Saem());
        transacao.Confirma();
    }

private:
    void Cadastro(const TCadastroNumerado& cadastro, const TSql& saem) {
        const bool temDependentes = !cadastro.Dependentes.isEmpty() && TemNaRede(cadastro.Dependentes);
        // No row tells of a client's folder on the FTP server, so the id of one who leaves is never given again.
        const bool guardaMaiorId = regra_.Tabela == "cliente" && TemNaRede("contador");
        TTransacao transacao(TcDb->Rede);
        const qint64 ultimo = ProximoId(transacao, regra_.Tabela, cadastro.Id) - 1;
        if (guardaMaiorId) GravaSql({"update contador set maioridcliente=?", ultimo});
        TPares pares({novos_.Origem,
                      regra_.Entram,
                      {{regra_.Tabela, saem}},
                      {cadastro.Nome},
                      DaOrigem({"empresa"}),
                      cadastro.Id});
        if (captura_.TemColuna(regra_.Tabela, cadastro.Id)) pares.AceitaIdsAcimaDe(ultimo);
        pares.Numera(ultimo);
        novos_.Trocas[cadastro.Id] = pares.Id();
        const auto segredos = MantemSegredos(cadastro.Nome);
        SubstituiRegistros(novos_, saem);
        if (temDependentes) {
            const TSql id = Identificador(cadastro.Id);
            GravaSql({"delete from ? where ?>0 and ? not in (select ? from ? where ?>0)",
                      Identificador(cadastro.Dependentes), id, id, id, Identificador(regra_.Tabela), id});
        }
        transacao.Confirma();
    }

    /// Passwords and release formulas sealed with another installation's key could not be read here, so whoever is here
    /// already keeps theirs. The result holds them until the rows are written.
    std::optional<TTabelaTemporaria> MantemSegredos(const QString& nome) {
        const QStringList colunas = DaOrigem(ColunasSecretas(regra_.Tabela));
        if (colunas.isEmpty() || TrazANossaChave(colunas)) return {};
        for (const QString& coluna : colunas) {
            const TSql daqui = Identificador(coluna);
            const TSql deLa = Identificador(novos_.Origem + '.' + coluna);
            novos_.Trocas[coluna] = {
                "if(coalesce(?,'')='' or ? like '$selo%',(select s.? from segredosdaqui s where s.chave=? limit 1),?)",
                deLa,
                deLa,
                daqui,
                Identificador(novos_.Origem + '.' + nome),
                deLa};
        }
        return std::optional<TTabelaTemporaria>(std::in_place, "segredosdaqui",
                                                TSql{"(key (chave)) select ? chave,? from ?", Identificador(nome),
                                                     Identificadores(colunas), Identificador(regra_.Tabela)});
    }

    bool TrazANossaChave(const QStringList& colunas) const {
        for (const QString& coluna : colunas) {
            const TResultado selados =
                TcDb->Rede.Consulta({"select ? from ? where ? like '$selo%' limit 1", Identificador(coluna),
                                     Identificador(novos_.Origem), Identificador(coluna)});
            if (!selados.Vazio()) return AbreSegredo(selados.Valor().Texto()).has_value();
        }
        return false;
    }

    /// A title that an agreement replaced here is still open at the other installation, and would be owed again beside
    /// its instalments. One that was paid there does come in.
    TSql SemOsParcelados() const {
        if (!TemNaRede("hstcobra")) return regra_.Entram;
        TSql iguais;
        for (const QString& coluna : DaOrigem({"empresa", "documento", "cliente", "datadocumento", "datavencimento"}))
            iguais.E({"h.? <=> ?.?", Identificador(coluna), Identificador(novos_.Origem), Identificador(coluna)});
        return TSql(regra_.Entram)
            .E(ComData("datapagamento").Ou({"not exists (select 1 from hstcobra h where ?)", iguais}));
    }

    /// Rights do not travel. With no administrator left nobody could give them, and with no password left the next
    /// person at the login would become the supervisor.
    void ExigeQuemAdministre() const {
        if (!TemNaRede("vensenblob")) return;
        const QStringList administradores =
            LeSql(
                "select apelido from vendedor where direitosenha<>'' and id_vendedor in "
                "(select id_vendedor from vensenblob where nome='utilitariodireitos' and status='T')")
                .Textos();
        const TSql continua = TSql{"direitosenha<>'' and apelido in (?)", administradores}.E(regra_.Entram);
        if (administradores.isEmpty() || captura_.TemLinha("vendedor", continua)) return;
        throw Erro("ninguém mais administraria os usuários daqui. Na Matriz, cadastre na empresa " + escopo_.Empresa +
                   ", com senha, um destes: " + administradores.join(", "));
    }

    /// Those of the columns that the source has.
    QStringList DaOrigem(QStringList colunas) const {
        colunas.removeIf([&](const QString& coluna) { return !captura_.TemColuna(regra_.Tabela, coluna); });
        return colunas;
    }

    /// A row stored with its key cut would not be found again, and would come once more with every package.
    void ExigeChaveInteira() const {
        for (const QString& coluna : ColunasCortadas(novos_)) {
            if (regra_.Chave.contains(coluna))
                throw Erro("o campo [" + coluna + "] traz um valor maior do que esta instalação comporta");
        }
    }

    /// The rows of `tabela` whose key is among those that arrive.
    TSql DasChaves(const QString& tabela) const {
        TSql iguais;
        for (const QString& coluna : regra_.Chave)
            iguais.E({"chaves.? <=> ?.?", Identificador(coluna), Identificador(tabela), Identificador(coluna)});
        return escopo_.DaEmpresa().E({"exists (select 1 from chaves where ?)", iguais});
    }

    const TBancoDeCaptura& captura_;
    const TRegra& regra_;
    const TEscopo& escopo_;
    TTraslado novos_;
};

}  // namespace

QStringList Funde(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                  const std::function<void(qint64, qint64)>& andamento) {
    TFusao fusao(captura, regra, escopo, andamento);
    switch (regra.Saem) {
        case TSaem::Nenhum: fusao.Registros("false"); break;
        case TSaem::Todos: fusao.Registros({}); break;
        case TSaem::OsDoRecorte: fusao.Registros(regra.Entram); break;
        case TSaem::OsDaChave: return fusao.Documentos();
        case TSaem::TituloATitulo: fusao.Titulos(); break;
    }
    return {};
}

}  // namespace torvic
