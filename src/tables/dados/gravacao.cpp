#include "tables/dados/gravacao.h"

#include <ranges>

#include "common/sessao/filial.h"
#include "common/tabelas/referencias.h"
#include "core/estado/variaveis.h"
#include "db/acesso/registro.h"
#include "db/schema/por_empresa.h"
#include "db/schema/renomes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TValoresRegistro ValoresDe(const std::vector<TCampo*>& campos, const TFichaTabela& ficha) {
    TValoresRegistro valores;
    for (const TCampo* campo : campos) {
        if (!ficha.Calculo(campo->Nome())) valores.push_back({campo->Nome(), campo->Valor()});
    }
    return valores;
}

/// Whether another row bears the name; in a table kept per company, another row of that company.
bool TemXara(const TFichaTabela& ficha, const TDataset& dados, const QString& nome, const QString& empresa) {
    TSql outra{"recno<>?", dados.Recno()};
    if (ficha.Renome->PorEmpresa) outra.E({"coalesce(empresa,'')=?", empresa});
    return !ProcuraUso(*dados.Conexao(), {dados.Tabela(), ficha.Renome->Coluna, outra}, nome).Vazio();
}

/// The condition on a row that was not closed.
TSql NaoFechada(const TDataset& dados) {
    for (const char* coluna : {"ativa", "ativo"})
        if (dados.AchaCampo(coluna)) return {"coalesce(?,'')<>'N'", Identificador(coluna)};
    return "true";
}

/// Of what bears `nome`, the part that means this row and not another one of that name: the condition on its company,
/// whose column is given. Null when there is no other.
std::function<TSql(const TSql& coluna)> Empresas(const TFichaTabela& ficha, const TDataset& dados, const QString& nome,
                                                 const std::vector<qint64>& exceto = {}) {
    TConexao& conexao = *dados.Conexao();
    TSql dosXaras{"?=?", Identificador(ficha.Renome->Coluna), nome};
    if (!exceto.empty()) dosXaras.E({"recno not in (?)", exceto});
    const TSql xaras{"? where ?", Identificador(dados.Tabela()), dosXaras};
    if (LeSql({"select recno from ? and recno<>? limit 1", xaras, dados.Recno()}, conexao).Vazio()) return {};
    const auto serve = [&](const QString& empresa) {
        const TSql ordem = LinhasParaAEmpresa(dados.Tabela(), NaoFechada(dados), {"?", empresa});
        return LeSql({"select recno from ? order by ? limit 1", xaras, ordem}, conexao).Valor().Inteiro() ==
               dados.Recno();
    };
    const bool serveAsDemais = serve("");
    QStringList excecoes;
    for (const QString& empresa : LeSql({"select distinct trim(coalesce(empresa,'')) from ?", xaras}, conexao).Textos())
        if (serve(empresa) != serveAsDemais) excecoes << empresa;
    return [=](const TSql& coluna) {
        return TSql{"coalesce(coalesce(?,'') in (?),0)<>?", coluna, excecoes, int(serveAsDemais)};
    };
}

/// What `renome` has in its first column where a row that nothing meant got a name that an older one has; `antigo` is
/// its table and `recno`.
const QString Xara = "xara";

QString ComoXara(const TDataset& dados) {
    return dados.Tabela() + ' ' + QString::number(dados.Recno());
}

/// Whether the titles of the row's company come from a branch, where that is what they meant before anybody registered
/// it here. Only forms of payment travel.
bool JaEraDaFilial(const TFichaTabela& ficha, const TDataset& dados, const QString& nome) {
    const QString empresa = dados["empresa"].Texto().trimmed();
    return !Iguais(dados.Tabela(), "formapag") && !Iguais(empresa, Variaveis.EmpresaPadrao) &&
           RecebeuPacotesDe(empresa) && !TemXara(ficha, dados, nome, empresa);
}

void AnotaXara(const TDataset& dados, const QString& nome) {
    AnotaRenome(Xara, ComoXara(dados), nome, {}, *dados.Conexao());
}

/// For what meant this row until others were added under its name, and goes on being its own: each company's until it
/// got one that serves it.
std::vector<TRenome> RenomesDoAnterior(const TFichaTabela& ficha, const TDataset& dados, const TRenome& renome) {
    // Another letter case, or an accent, is the same name.
    if (ChaveDoNome(renome.Antigo) == ChaveDoNome(renome.Novo)) return {};
    const TResultado novas = LeSql(
        {"select x.recno,max(r.momento) from ? x join renome r on r.campo=? and r.antigo=concat(?,' ',x.recno) and "
         "r.novo=? where x.?=? and x.recno>? group by x.recno order by 2",
         Identificador(dados.Tabela()), Xara, dados.Tabela(), renome.Antigo, Identificador(ficha.Renome->Coluna),
         renome.Antigo, dados.Recno()},
        *dados.Conexao());
    std::vector<TRenome> anteriores;
    std::vector<qint64> depois = novas.Inteiros();
    for (const TLinha& nova : novas) {
        TRenome anterior = renome;
        anterior.Ate = nova[1].DataHora();
        anterior.Empresas = Empresas(ficha, dados, renome.Antigo, depois);
        if (!anterior.Empresas) {
            anterior.Empresas = [](const TSql&) { return TSql("true"); };
            anterior.Desde = {};
        }
        anteriores.push_back(anterior);
        depois.erase(depois.begin());
    }
    return anteriores;
}

/// The changes of name that this edit makes, read from the stored row: another workstation may have renamed it since it
/// was shown. While another row of that company bears the old name, the references stay with that one, but for what was
/// written before it was added.
std::vector<TRenome> RenomesDaEdicao(const TFichaTabela& ficha, const TDataset& dados) {
    if (!ficha.Renome || !dados[ficha.Renome->Coluna].Alterado()) return {};
    TConexao& conexao = *dados.Conexao();
    const TSql tabela = Identificador(dados.Tabela());
    const TLinha guardada =
        LeSql({"select * from ? where recno=? for update", tabela, dados.Recno()}, conexao).Primeira();
    const QString& coluna = ficha.Renome->Coluna;
    TRenome renome{guardada[coluna].Texto(), dados[coluna].Texto()};
    const QString empresa = ficha.Renome->PorEmpresa ? guardada["empresa"].Texto().trimmed() : QString();
    if (Iguais(dados.Tabela(), "conta")) renome.Conta = dados.Recno();
    const bool temXara = TemXara(ficha, dados, renome.Antigo, empresa);
    if (!ficha.Renome->PorEmpresa) return temXara ? std::vector<TRenome>() : std::vector{renome};
    renome.Desde = LeSql({"select max(momento) from renome where campo=? and antigo=? and novo=?", Xara,
                          ComoXara(dados), renome.Antigo},
                         conexao)
                       .Valor()
                       .DataHora();
    if (temXara) return RenomesDoAnterior(ficha, dados, renome);
    renome.Empresas = Empresas(ficha, dados, renome.Antigo);
    if (!renome.Empresas) renome.Desde = {};
    std::vector<TRenome> renomes{renome};
    // What already has the new name could not be told from these.
    if (renome.Empresas && !Empresas(ficha, dados, renome.Novo))
        std::ranges::move(RenomesDoAnterior(ficha, dados, renome), std::back_inserter(renomes));
    return renomes;
}

std::vector<TReferencia> ReferenciasAoNome(const TFichaTabela& ficha, const TContextoTabela& contexto,
                                           const QString& nome) {
    std::vector<TReferencia> referencias;
    for (const TDestinoRenome& destino : ficha.Renome->Destinos) {
        referencias.push_back({.Tabela = destino.Alvo.Tabela,
                               .Coluna = destino.Alvo.Coluna,
                               .Condicao = contexto.Sql(destino.Condicao),
                               .Aviso = destino.Aviso,
                               .Empresa = destino.Empresa,
                               .Comuns = destino.Comuns});
    }
    return ficha.Renome->Comissoes ? TitulosDoIndicador(nome) + referencias : referencias;
}

/// Whether others bear the new name, and this row or one of them would get what means the other.
bool Misturaria(const TFichaTabela& ficha, const TRenome& renome, const TDataset& dados,
                const std::vector<TReferencia>& referencias) {
    if (!ficha.Renome->PorEmpresa) return false;
    const auto empresas = Empresas(ficha, dados, renome.Novo);
    if (!empresas) return false;
    TConexao& conexao = *dados.Conexao();
    const auto usado = [&](TReferencia referencia, const TSql& condicao, const QString& nome) {
        referencia.Condicao.E(condicao);
        return !ProcuraUso(conexao, referencia, nome).Vazio();
    };
    return std::ranges::any_of(referencias, [&](const TReferencia& referencia) {
        if (!ColunaExiste(conexao, referencia.Tabela, referencia.Empresa)) return false;
        const TSql empresa = Identificador(referencia.Empresa), desta = empresas(empresa);
        const TSql suas = renome.Empresas ? renome.Empresas(empresa) : TSql();
        // Another letter case, or an accent, is the same name.
        const TSql comOutroNome{"?<>?", Identificador(referencia.Coluna), renome.Antigo};
        return usado(referencia, TSql{"not ?", desta}.E(suas), renome.Antigo) ||
               usado(referencia, TSql(desta).E(comOutroNome), renome.Novo);
    });
}

void Propaga(const TFichaTabela& ficha, const TRenome& renome, const TContextoTabela& contexto) {
    const std::vector<TReferencia> referencias = ReferenciasAoNome(ficha, contexto, renome.Antigo);
    const TDataset& dados = *contexto.Linha;
    TConexao& conexao = *dados.Conexao();
    const auto emUso = [&] {
        return !renome.Antigo.trimmed().isEmpty() && PrimeiraEmUso(conexao, referencias, renome.Antigo);
    };
    // Some tables take a blank name, but carrying one over would wipe the references.
    if (renome.Novo.trimmed().isEmpty() && emUso()) {
        throw Erro("[" + renome.Antigo + "] está em uso e não pode ficar em branco.");
    }
    // The references of the two rows could never be told apart again.
    const bool temXara =
        TemXara(ficha, dados, renome.Novo, ficha.Renome->PorEmpresa ? dados["empresa"].Texto() : QString());
    if ((temXara && emUso()) || Misturaria(ficha, renome, dados, referencias)) {
        throw Erro("[" + renome.Antigo + "] está em uso e não pode passar a se chamar [" + renome.Novo +
                   "], que já é o nome de outro registro.");
    }
    PropagaRenome(conexao, referencias, renome);
    if (temXara && ficha.Renome->PorEmpresa) AnotaXara(dados, renome.Novo);
    // The newer one has the name to itself from now on, and is not what had it until now.
    if (!renome.Ate.Vazia() && renome.Desde.Vazia()) AnotaNomeNovo(conexao, referencias, renome.Antigo);
}

}  // namespace

void EscreveLinha(const TFichaTabela& ficha, const TContextoTabela& contexto) {
    TDataset& dados = *contexto.Linha;
    // New titles would go on taking it from there, and no list would offer what they have.
    const auto desativa = [&](const char* coluna) {
        const TCampo* campo = dados.AchaCampo(coluna);
        return campo && campo->Alterado() && campo->Texto() == "N";
    };
    if (ficha.Renome && !dados.Incluindo() && (desativa("ativo") || desativa("ativa")))
        ExigeForaDasConfiguracoes(ficha, dados, "desativar");
    if (dados.Incluindo()) {
        dados["recno"] = InsereRegistro(ValoresDe(dados.Campos(), ficha), dados.Tabela(), *dados.Conexao());
        if (ficha.Renome) {
            const QString nome = dados[ficha.Renome->Coluna].Texto();
            AnotaNomeNovo(*dados.Conexao(), ReferenciasAoNome(ficha, contexto, nome), nome);
            if (ficha.Renome->PorEmpresa && Empresas(ficha, dados, nome) && !JaEraDaFilial(ficha, dados, nome))
                AnotaXara(dados, nome);
        }
        return;
    }
    dados.ExigeSemConflito();
    std::vector<TRenome> renomes = RenomesDaEdicao(ficha, dados);
    if (!AtualizaRegistro(ValoresDe(dados.Alterados(), ficha), dados.Tabela(), dados.Recno(), *dados.Conexao())) {
        throw TErro("O registro não existe mais: foi excluído em outra estação.");
    }
    if (renomes.empty()) return;
    Propaga(ficha, renomes.front(), contexto);
    for (TRenome& outro : renomes | std::views::drop(1)) {
        outro.Anotado = true;
        PropagaRenome(*dados.Conexao(), ReferenciasAoNome(ficha, contexto, outro.Antigo), outro);
    }
}

void ExigeForaDasConfiguracoes(const TFichaTabela& ficha, const TDataset& dados, const QString& acao) {
    TConexao& conexao = *dados.Conexao();
    const QString& coluna = ficha.Renome->Coluna;
    const QString nome = dados[coluna].ValorAnterior().Texto();
    if (nome.trimmed().isEmpty() ||
        !ProcuraUso(conexao, {dados.Tabela(), coluna, TSql{"recno<>?", dados.Recno()}.E(NaoFechada(dados))}, nome)
             .Vazio())
        return;
    for (const TDestinoRenome& destino : ficha.Renome->Destinos) {
        const TColunaAlheia& alvo = destino.Alvo;
        if (alvo.Tabela.startsWith("config") && !ProcuraUso(conexao, {alvo.Tabela, alvo.Coluna}, nome).Vazio())
            throw Erro(", impossível " + acao + ". [" + nome +
                       "] está em Utilitários > Configuração: escolha outro lá antes !!!");
    }
}

void ApagaLinha(const TFichaTabela& ficha, TDataset& dados) {
    if (!ficha.ExcluiGrupo) return dados.ExcluiDaTabela();
    GravaSql({"delete from ? where ?<=>?", Identificador(dados.Tabela()), Identificador(ficha.Grupo),
              dados[ficha.Grupo].Valor()},
             *dados.Conexao());
}

}  // namespace torvic
