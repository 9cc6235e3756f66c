#include "registry/base/regras.h"

#include "common/atividades/transacao.h"
#include "common/numeracao/codigos.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/transacao.h"
#include "core/conversao/textos.h"
#include "db/acesso/datasets.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char FoiExcluido[] = "O registro não existe mais: foi excluído em outra estação.";

TErro ForaDoAlcance() {
    AlcanceMudou();  // whatever shows it was read before it left the user's sight
    return TErro(
        "O registro passou a outra empresa ou a outro vendedor, e você não tem direito a ver. Nada foi gravado.");
}

TLinha Guardado(const TDataset& ficha) {
    const TSql este{"recno=?", ficha.Recno()};
    const TResultado linhas = LeSql(
        {"select * from ? where ? for update", Identificador(ficha.Tabela()), TSql(este).E(Visiveis(ficha.Tabela()))});
    if (linhas.Vazio() && !ficha.Incluindo()) throw Existe(ficha.Tabela(), este) ? ForaDoAlcance() : TErro(FoiExcluido);
    return linhas.Primeira();
}

bool EmTitulos(const TReferencia& referencia) {
    return referencia.Tabela == "recpag" || referencia.Tabela == "hstconta";
}

/// Where the user finds what names a record, for the tables whose names do not tell.
QString Lugar(const QString& tabela) {
    static const QHash<QString, QString> lugares{{"agenda", "Visitas"},
                                                 {"andamat", "Ostrela"},
                                                 {"atendcli", "Ostrela"},
                                                 {"bordero", "Cobrança > Borderô"},
                                                 {"ccustop", "Centro de Resultado"},
                                                 {"ccustos", "Plano de Contas"},
                                                 {"clipot", "Clientes Potenciais"},
                                                 {"concluid", "Ostrela, entre as atividades concluídas"},
                                                 {"conta", "Conta Corrente"},
                                                 {"formapag", "Forma de Pagamento"},
                                                 {"fornec", "Fornecedores"},
                                                 {"ocorreu", "Cobrança, entre os contatos com clientes"},
                                                 {"ocorreuhst", "Cobrança > Histórico"},
                                                 {"visiemp", "Vendedor, página Acesso, Empresas visíveis"}};
    return lugares.value(tabela, '[' + tabela + ']');
}

/// Who bears a name besides a row of a registry.
enum class THomonimos { Nenhum, DeOutraEmpresa, DaMesmaEmpresa };

THomonimos HomonimosDe(const TLinha& antes, const TDataset& ficha, const QString& chave) {
    const TSql mesmoNome{"?=?", Identificador(chave), antes[chave]};
    if (OutroRegistro(ficha, chave, mesmoNome).Nulo()) return THomonimos::Nenhum;
    const bool deOutra =
        ficha.AchaCampo("empresa") &&
        OutroRegistro(ficha, chave, TSql(mesmoNome).E({"coalesce(empresa,'')=?", antes["empresa"].Texto()})).Nulo();
    return deOutra ? THomonimos::DeOutraEmpresa : THomonimos::DaMesmaEmpresa;
}

/// The name that the row had, and by what the rows that mean another company's are told from its own.
TRenome DoHomonimo(const TLinha& antes, const TRegrasCadastro& regras) {
    const TValor nome = antes[regras.Chave];
    return {.Antigo = nome.Texto(),
            .Empresas = EmpresasDoHomonimo(regras.Tabela, regras.Chave, nome.Texto(), antes["empresa"].Texto()),
            .Id = antes[regras.ColunaId].Inteiro(),
            .OutrosIds = LeSql({"select ? from ? where ?=? and recno<>? and ?>0", Identificador(regras.ColunaId),
                                Identificador(regras.Tabela), Identificador(regras.Chave), nome, antes["recno"],
                                Identificador(regras.ColunaId)})
                             .Inteiros()};
}

/// What keeps the row from being deleted. Nothing when another row of its company has the name, as in old databases:
/// the references stay with that row. One of another company keeps its own.
std::vector<TReferencia> ReferenciasA(const TLinha& antes, const TDataset& ficha, const TRegrasCadastro& regras) {
    const QString nome = antes[regras.Chave].Texto();
    const THomonimos homonimos = HomonimosDe(antes, ficha, regras.Chave);
    if (nome.trimmed().isEmpty() || homonimos == THomonimos::DaMesmaEmpresa) return {};
    std::vector<TReferencia> referencias = regras.Referencias(nome);
    if (homonimos == THomonimos::Nenhum) return referencias;
    const TRenome dele = DoHomonimo(antes, regras);
    std::vector<TReferencia> suas;
    for (TReferencia& referencia : referencias) {
        const TSql linhas = LinhasDoHomonimo(referencia, dele, ColunasDaTabela(TcDb->Rede, referencia.Tabela));
        if (linhas.Vazio()) continue;
        referencia.Condicao.E(linhas);
        suas.push_back(referencia);
    }
    return suas;
}

/// The change of name that this edit makes. None while another row of the company bears the old one: the references
/// stay with that row. One of another company keeps its own.
std::optional<TRenome> RenomeDaEdicao(const TDataset& ficha, const TLinha& antes, const TRegrasCadastro& regras) {
    const QString& chave = regras.Chave;
    const TValor antigo = antes[chave];
    if (!ficha[chave].Alterado() || antigo.Texto().trimmed().isEmpty()) return {};
    const THomonimos homonimos = HomonimosDe(antes, ficha, chave);
    if (homonimos == THomonimos::DaMesmaEmpresa) return {};
    TRenome renome{.Antigo = antigo.Texto(), .Id = antes[regras.ColunaId].Inteiro()};
    if (homonimos == THomonimos::DeOutraEmpresa) renome = DoHomonimo(antes, regras);
    renome.Novo = ficha[chave].Texto();
    return renome;
}

/// Rows without an id mean the one of their company, else the oldest. Whoever passes to another company would leave
/// those of the former to the oldest, and take his of the new one.
void ConfereMudancaDeEmpresa(const TDataset& ficha, const TLinha& antes, const TRegrasCadastro& regras) {
    const TCampo* empresa = ficha.AchaCampo("empresa");
    const TValor nome = antes[regras.Chave];
    if (ficha.Incluindo() || !empresa || !empresa->Alterado() || ficha[regras.Chave].Alterado() ||
        HomonimosDe(antes, ficha, regras.Chave) != THomonimos::DeOutraEmpresa ||
        OutroRegistro(ficha, "empresa", {"?=? and recno<?", Identificador(regras.Chave), nome, ficha.Recno()}).Nulo())
        return;
    std::vector<TReferencia> mudariam;
    for (TReferencia& referencia : regras.Referencias(nome.Texto())) {
        if (!referencia.Id.isEmpty() || !ColunaExiste(TcDb->Rede, referencia.Tabela, referencia.Empresa)) continue;
        referencia.Condicao.E({"? in (?,?)", Identificador(referencia.Empresa), antes["empresa"], empresa->Valor()});
        mudariam.push_back(referencia);
    }
    ExigeNoCampo(!PrimeiraEmUso(TcDb->Rede, mudariam, nome), "empresa",
                 ", há outro [" + nome.Texto() + "] em " + regras.Assunto +
                     ", e os títulos de um passariam ao outro. Dê antes outro nome a um deles !!!");
}

void Grava(TDataset& ficha, const TRegrasCadastro& regras) {
    TTransacao transacao(TcDb->Rede);
    // A new name is carried over to the titles.
    const auto mudou = [&](const QString& campo) { return !campo.isEmpty() && ficha[campo].Alterado(); };
    if (!ficha.Incluindo() && (mudou(regras.Chave) || mudou(regras.OutraChave)))
        transacao.TravaAteOFim(TravaDosTitulos);
    // And to activities and other registries, where this record may also name one that is being renamed.
    transacao.TravaAteOFim(TravaDasAtividades);
    transacao.TravaAteOFim(regras.ColunaId);
    const TLinha antes = Guardado(ficha);
    ConfereChaveUnica(ficha, regras.Chave, regras.RotuloChave, regras.Assunto);
    ConfereMudancaDeEmpresa(ficha, antes, regras);
    regras.Confere(ficha, DataHoraServidor());

    const QString nome = ficha[regras.Chave].Texto();
    if (ficha.Incluindo()) {
        ficha[regras.ColunaId] = ProximoId(transacao, regras.Tabela, regras.ColunaId);
        if (TCampo* participante = ficha.AchaCampo("codigoparticipante")) {
            transacao.TravaAteOFim("codigoparticipante");
            *participante = ProximoParticipante();
        }
        ficha.GravaNaTabela();
        GravaLog("Inclusão", "Inclusão de " + regras.Assunto + " [" + nome + "]");
    } else {
        // While the row still has its old name, by which the rows that are its own are known.
        const auto renome = RenomeDaEdicao(ficha, antes, regras);
        if (!AtualizaRegistro(ficha, regras.Tabela, ficha.Recno())) throw TErro("Não foi possível gravar a alteração.");
        if (renome) PropagaRenome(TcDb->Rede, regras.Referencias(renome->Antigo) + regras.Padroes, *renome);
    }
    if (regras.Gravou) regras.Gravou(ficha, antes);
    transacao.Confirma();
}

void Exclui(TDataset& ficha, const TRegrasCadastro& regras) {
    // Or a title or an activity could take the name after it was found unused.
    TTransacaoDeTitulos transacao;
    transacao.TravaAteOFim(TravaDasAtividades);
    transacao.TravaAteOFim(regras.ColunaId);
    const TLinha antes = Guardado(ficha);
    const QString nome = antes[regras.Chave].Texto();
    ExigeSemUso(ReferenciasA(antes, ficha, regras), nome);
    ficha.ExcluiDaTabela();
    if (regras.Excluiu) regras.Excluiu(antes);
    GravaLog("Exclusão", "Exclusão de " + regras.Assunto + " [" + nome + "]");
    transacao.Confirma();
}

}  // namespace

void AplicaRegras(TDataset& ficha, const TRegrasCadastro& regras) {
    // A registry may stand open for hours, and what goes by a name must go by the one that the record has now.
    ficha.AntesDeGravar += [&ficha, tabela = regras.Tabela, chave = regras.Chave] {
        if (ficha.Incluindo()) return;
        NomeAtual(tabela, chave, ficha.Recno());
        ficha.PoeEmDia();
    };
    ficha.Gravador = [&ficha, regras] { Grava(ficha, regras); };
    ficha.Excluidor = [&ficha, regras] { Exclui(ficha, regras); };
}

TValor NomeAtual(const QString& tabela, const QString& chave, qint64 recno) {
    const TResultado nome = LeSql({"select ?,? from ? where recno=?", Identificador(chave),
                                   TSql("true").E(Visiveis(tabela)), Identificador(tabela), recno});
    if (nome.Vazio()) throw TErro(FoiExcluido);
    if (!nome.Valor(0, 1).Inteiro()) throw ForaDoAlcance();
    return nome.Valor();
}

std::optional<TNomeQueMuda> NomeQueMuda(const TDataset& ficha, const TRegrasCadastro& regras) {
    const TCampo& nome = ficha[regras.Chave];
    // A blank one is refused, and other letter case is the same name.
    if (ficha.Incluindo() || nome.Texto().trimmed().isEmpty() || Iguais(nome.ValorAnterior().Texto(), nome.Texto()))
        return {};
    const TResultado guardado = LeSql({"select * from ? where recno=?", Identificador(regras.Tabela), ficha.Recno()});
    const QString antigo = guardado.Primeira()[regras.Chave].Texto();
    if (antigo.trimmed().isEmpty()) return {};
    std::vector<TReferencia> titulos = ReferenciasA(guardado.Primeira(), ficha, regras);
    std::erase_if(titulos, [](const TReferencia& referencia) { return !EmTitulos(referencia); });
    return TNomeQueMuda{antigo, PrimeiraEmUso(TcDb->Rede, titulos, antigo) != nullptr};
}

TValor OutroRegistro(const TDataset& ficha, const QString& rotulo, const TSql& condicao) {
    return LeSql({"select if(?,coalesce(?,''),'de outra empresa ou de outro vendedor') from ? where recno<>? and (?) "
                  "limit 1",
                  TSql("true").E(Visiveis(ficha.Tabela())), Identificador(rotulo), Identificador(ficha.Tabela()),
                  ficha.Recno(), condicao})
        .Valor();
}

void LembraApagados(const TDataset& ficha, const TLinha& antes) {
    if (ficha.Incluindo()) return;
    QStringList colunas;
    for (const TCampo* campo : ficha.Alterados())
        if (campo->Vazio()) colunas << campo->Nome().toLower();
    AnotaApagados(antes["id_pessoa"], colunas);
}

bool DeixouONome(const TCampo& campo, const QString& antigo) {
    return campo.Alterado() &&
           OutroRegistro(campo.Dataset(), campo.Nome(), {"?=?", Identificador(campo.Nome()), antigo}).Nulo();
}

void ExigeSemUso(const std::vector<TReferencia>& referencias, const TValor& valor) {
    const TReferencia* uso = PrimeiraEmUso(TcDb->Rede, referencias, valor);
    if (!uso) return;
    if (!uso->Recusa.isEmpty()) throw Erro(uso->Recusa);
    throw Erro("Impossível excluir. Registro usado em " +
               (EmTitulos(*uso) ? "Contas a Pagar e Receber" : Lugar(uso->Tabela)) + " !!!");
}

void ConfereChaveUnica(TDataset& ficha, const QString& campo, const QString& rotulo, const QString& assunto) {
    TCampo& chave = ficha[campo];
    if (chave.Alterado()) chave = MaiusculaSemAspas(chave.Texto()).simplified();
    ExigeNoCampo(!chave.Vazio(), campo, ", " + rotulo + " não pode ficar em branco !!!");
    ExigeNoCampo(!chave.Alterado() || OutroRegistro(ficha, campo, {"?=?", Identificador(campo), chave.Valor()}).Nulo(),
                 campo, ", [" + chave.Texto() + "] já cadastrado em " + assunto + " !!!");
    // Each company may have somebody of that name, but one company cannot tell two of them apart.
    const TCampo* empresa = ficha.AchaCampo("empresa");
    if (!empresa || !empresa->Alterado() || empresa->Vazio()) return;
    const TSql la{"?=? and empresa=?", Identificador(campo), chave.Valor(), empresa->Valor()};
    ExigeNoCampo(OutroRegistro(ficha, campo, la).Nulo(), "empresa",
                 ", a empresa " + empresa->Texto() + " já tem [" + chave.Texto() + "] em " + assunto +
                     ". Dê antes outro nome a um deles !!!");
}

}  // namespace torvic
