#include "activities/dados/conclusao.h"

#include "activities/dados/pagamento.h"
#include "common/chaves/direitos.h"
#include "common/sessao/supervisor.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/acesso/traslado.h"
#include "platform/sql/blob.h"
#include "platform/sql/condicoes.h"

namespace torvic {
namespace {

/// `TiraCaracteres` on the server.
TSql Limpo(const QString& coluna) {
    TSql texto = Identificador(coluna);
    for (const QChar proibido : QString("'%;\"\\`")) texto = {"replace(?,?,'')", texto, QString(proibido)};
    return texto;
}

void ArquivarAtendimento(const TAlteracaoDeAtividade& alteracao) {
    const TSql peloNumero{"numero=?", alteracao.Chave.Numero};
    if (Existe("andamat", TSql(peloNumero).E(SemData("fim")))) return;

    alteracao.AlteraAtividade({"?,retornocliente=?", alteracao.Preenche("fim"), alteracao.Agora});
    const TValor recno = alteracao.Atividade["recno"];
    const TTrasladados arquivada = MoveRegistros({.Origem = "atendcli",
                                                  .Destino = "concluid",
                                                  .Condicao = {"recno=?", recno},
                                                  .Trocas = {{"problema", Limpo("problema")},
                                                             {"solucao", Limpo("solucao")},
                                                             {"prazoconclusao", "date(prazoconclusao)"}}});
    MoveRegistros({"andamat", "andamhs", peloNumero, {{"andamento", Limpo("andamento")}}});
    MoveRegistros(
        {"atendclianexo", "concluidanexo", {"id_atendimento=?", recno}, {{"id_atendimento", {"?", arquivada.Recno}}}});
}

/// Checks the steps that the command took against the row as it now stands, archives it when due, and commits.
void Finaliza(TAlteracaoDeAtividade& alteracao) {
    const QString& numero = alteracao.Chave.Numero;
    const TLinha atividade = TravaAtividade(numero, alteracao.Chave.Visao);
    const auto recebeu = [&](const char* coluna) {
        return !atividade[coluna].Data().Vazia() && atividade[coluna] != alteracao.Atividade[coluna];
    };
    const QString solucao = atividade["solucao"].Texto();
    if (recebeu("fim")) ExigeProntaParaConcluir(numero, solucao, atividade["total"].Moeda());
    if (recebeu("retornocliente")) ExigeProntaParaRetornar(solucao, atividade["fim"].DataHora());

    if (alteracao.Chave.Visao.Concluidas) return alteracao.Confirma();
    if (!atividade["retornocliente"].Data().Vazia()) {
        ArquivarAtendimento(alteracao);
    } else if (!Existe("andamat", "numero", numero)) {
        alteracao.Inclui({.Atendente = atividade["atendente"].Texto(),
                          .Texto = "<- Criação -> \r",
                          .Lido = alteracao.Agora,
                          .Fim = alteracao.Agora});
    }
    alteracao.Confirma();
}

}  // namespace

void ExigeProntaParaConcluir(const QString& numero, const QString& solucao, TMoeda total) {
    ExigeNoCampo(!TextoLivre(solucao).isEmpty(), "solucao",
                 "Não é possível concluir uma Atividade sem a descrição da Solução  !!!");
    ExigeNoCampo(total <= 0 || TemTitulos(numero), "total",
                 "é necessário lançar o Pagamento antes de concluir a Atividade  !!!");
}

void ExigeProntaParaRetornar(const QString& solucao, TDataHora fim) {
    ExigeNoCampo(!TextoLivre(solucao).isEmpty(), "solucao",
                 "O Campo de Solução deve ser Preenchido antes da Baixa da Atividade !!!");
    ExigeNoCampo(!fim.Vazia(), "fim", "Não é possível Retornar ao cliente sem ter concluído a Atividade !!!");
}

bool PodeDarRetorno(const TLinha& atividade) {
    return UsuarioSupervisor() || CriadorOuResponsavel(atividade);
}

void GravaAtividade(const TChaveAtividade& chave, const std::vector<TCampoValor>& mudancas, bool anotaRetorno) {
    TAlteracaoDeAtividade alteracao(chave);
    std::vector<TSql> atribuicoes;
    for (const auto& [campo, valor] : mudancas) {
        const bool livre = campo.toLower() == "solucao";
        atribuicoes.push_back({"?=?", Identificador(campo), livre ? ParaBlob(TextoLivre(valor.Texto())) : valor});
    }
    if (anotaRetorno)
        atribuicoes.push_back(Acrescimo("problema", "[ Retorno Cliente = " + Variaveis.UsuarioAtivo + "]"));
    if (!atribuicoes.empty()) alteracao.AlteraAtividade(TSql::Junta(atribuicoes, ","));
    Finaliza(alteracao);
}

void ConcluiAtividade(const TChaveAtividade& chave, qint64 andamento, const QString& solucao, TDataHora fim,
                      std::optional<TDataHora> retorno) {
    TAlteracaoDeAtividade alteracao(chave);
    const QString responsavel = alteracao.Atividade["responsavel"].Texto();
    alteracao.Impoe(EhOUsuario(responsavel), ", o Responsável por essa atividade agora é [" + responsavel + "] !!!");
    alteracao.Encerra({"recno=?", alteracao.Andamento(andamento)["recno"]});
    alteracao.AlteraAtividade({"solucao=?,fim=coalesce(?,fim)", ParaBlob(TextoLivre(solucao)), fim});
    if (retorno) alteracao.AlteraAtividade({"retornocliente=?", *retorno});
    Finaliza(alteracao);
}

void EncerraAndamento(const TChaveAtividade& chave, qint64 andamento) {
    TAlteracaoDeAtividade alteracao(chave);
    // A comment that came meanwhile has to be acknowledged first.
    alteracao.Impoe(!alteracao.Andamento(andamento)["ciente"].Data().Vazia(), RecusaSemCiente);
    alteracao.AlteraAndamentos(alteracao.Preenche("fim"), {"recno=?", andamento});
    Finaliza(alteracao);
}

void ReabreAtividade(const QString& numero) {
    TAlteracaoDeAtividade alteracao({numero});
    alteracao.AlteraAtividade("fim=null");
    alteracao.Confirma();
}

void ExcluiAtividade(const TChaveAtividade& chave) {
    if (!TemDireito("ostrelaexcluir", true)) Aborta();
    TAlteracaoDeAtividade alteracao(chave);
    alteracao.Impoe(!Existe(chave.Visao.TabelaAndamento, "numero", chave.Numero), RecusaPorAndamentos);
    GravaSql({"delete from ? where id_atendimento=?", chave.Visao.Anexos(), alteracao.Atividade["recno"]});
    GravaSql({"delete from ? where recno=?", chave.Visao.Atividades(), alteracao.Atividade["recno"]});
    alteracao.Confirma();
}

}  // namespace torvic
