#include "activities/dados/alteracao.h"

#include "activities/dados/estado.h"
#include "common/chaves/direitos.h"
#include "common/sessao/sessao.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const TChaveAtividade& Alteravel(const TChaveAtividade& chave) {
    SegueUsuario();
    ExigeVisaoAlteravel(chave.Visao);
    return chave;
}

}  // namespace

bool CriadorOuResponsavel(const TLinha& atividade) {
    return EhOUsuario(atividade["atendente"].Texto()) || EhOUsuario(atividade["responsavel"].Texto());
}

void ExigeVisaoAlteravel(const TVisaoAtividades& visao) {
    Exige(!visao.Concluidas || TemDireito("ostrelaalterarconcluido"),
          " Atendimentos Concluídos não podem ser alterados !!!");
}

TAlteracaoDeAtividade::TAlteracaoDeAtividade(const TChaveAtividade& chave)
    : Chave(Alteravel(chave)),
      Agora(DataHoraServidor()),
      transacao_(TcDb->Rede),
      Atividade(TravaAtividade(chave.Numero, chave.Visao)) {
    if (Atividade["privado"].Texto() != "T") return;
    // Their part in it may have ended while a window still showed it.
    const QString tabela = chave.Visao.TabelaAtividade;
    Impoe(Existe(tabela, TSql{"recno=?", Atividade["recno"]}.E(CondicaoDePrivacidade(tabela))),
          ", a atividade [" + chave.Numero + "] é privada, e você não participa mais dela !!!");
}

void TAlteracaoDeAtividade::Confirma() {
    AssentaAtividade(*this);
    transacao_.Confirma();
}

void TAlteracaoDeAtividade::Impoe(bool condicao, const QString& texto) {
    if (!condicao) throw Erro(texto);
}

void TAlteracaoDeAtividade::AlteraAtividade(const TSql& atribuicoes) const {
    GravaSql({"update ? set ? where recno=?", Chave.Visao.Atividades(), atribuicoes, Atividade["recno"]});
}

qint64 TAlteracaoDeAtividade::AlteraAndamentos(const TSql& atribuicoes, const TSql& condicao) const {
    return GravaSql(
        {"update ? set ? where numero=? and ?", Chave.Visao.Andamentos(), atribuicoes, Chave.Numero, condicao});
}

TLinha TAlteracaoDeAtividade::Andamento(qint64 recno) const {
    const TResultado linhas =
        LeSql({"select * from ? where numero=? and recno=?", Chave.Visao.Andamentos(), Chave.Numero, recno});
    Impoe(!linhas.Vazio(), ", este acompanhamento foi excluído em outra máquina !!!");
    return linhas.Primeira();
}

bool TAlteracaoDeAtividade::EsperaPor(const TLinha& andamento) const {
    const QString responsavel = Atividade["responsavel"].Texto();
    if (Chave.Visao.Concluidas || !Atividade["fim"].Data().Vazia() ||
        !Iguais(andamento["atendente"].Texto(), responsavel))
        return false;
    return !Existe(
        "andamat",
        TSql{"numero=? and atendente=? and recno<>?", Chave.Numero, responsavel, andamento["recno"]}.E(SemData("fim")));
}

qint64 TAlteracaoDeAtividade::AndamentoDe(const QString& apelido) const {
    return LeSql({"select recno from ? where numero=? and atendente=? order by fim,recno limit 1",
                  Chave.Visao.Andamentos(), Chave.Numero, apelido})
        .Valor()
        .Inteiro();
}

void TAlteracaoDeAtividade::Inclui(TNovoAndamento andamento) const {
    andamento.Numero = Chave.Numero;
    andamento.Inicio = Agora;
    InsereAndamento(andamento, Chave.Visao);
}

bool TAlteracaoDeAtividade::Entrega(const QString& apelido, const QString& entrada, TDataHora prazo) const {
    const TDataHora ciente = EhOUsuario(apelido) ? Agora : TDataHora();
    const qint64 recno = AndamentoDe(apelido);
    if (recno == 0) {
        Inclui({.Atendente = apelido, .Texto = entrada, .Lido = ciente, .Ciente = ciente, .Prazo = prazo});
        return false;
    }
    AlteraAndamentos({"lido=?,ciente=?,fim=null,?,prazo=coalesce(?,prazo),?", ciente, ciente, Preenche("inicio"), prazo,
                      Acrescimo("andamento", " --------------------------------------------\r\n" + entrada)},
                     {"recno=?", recno});
    return true;
}

TSql TAlteracaoDeAtividade::Preenche(const QString& coluna) const {
    return {"?=if(?,?,?)", Identificador(coluna), SemData(coluna), Agora, Identificador(coluna)};
}

void TAlteracaoDeAtividade::Encerra(const TSql& condicao) const {
    AlteraAndamentos({"?,?,?", Preenche("lido"), Preenche("ciente"), Preenche("fim")}, condicao);
}

}  // namespace torvic
