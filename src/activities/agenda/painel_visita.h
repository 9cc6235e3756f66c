#pragma once

#include "activities/agenda/dados_cliente.h"
#include "activities/agenda/termos.h"
#include "activities/agenda/visita.h"
#include "core/janelas/alteracoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// Books, alters, confirms, concludes and cancels one visit.
class TPainelDaVisita : public TPainelFlutuante {
public:
    explicit TPainelDaVisita(TForm* form);

    void Inclui(const QString& vendedor, TDataHora inicio);
    void Altera(qint64 recno);
    /// Closes it, after asking about what was typed and not saved.
    void SaidaDadosClick();

    /// After each command that wrote, with the panel closed.
    TEvento<> AoGravar;

private:
    void MontaCampos();
    void MontaBotoes();
    void MontaComentario();
    void LigaBuscas();
    void EscolheHomonimo();
    void SegueCliente(TVisita& visita) const;

    void Exibe(const TVisita& visita);
    void DefineFim(TDataHora fim);
    void HabilitaCampos(bool habilitados);
    TVisita Digitada() const;
    void Encerra();

    void ConcluiSeTerminou();
    void SigaDadosClick(bool incluirNovo);
    void PerguntaAntes(const QString& acao, const TVisita& visita, const QString& ressalva);
    void GravaNova(TVisita visita);
    void GravaAlteracao(TVisita visita);
    void BtConfirmadoClick();
    void BtExcluirClick();
    void DbDataConclusaoDblClick();
    void SigaAndamentoClick();
    void DescartaComentario();
    void SaidaAndamentoClick();
    void VeTexto(TMemo* memo, const QString& titulo);

    const TTermosDaAgenda termos_ = TermosDaAgenda();
    /// As it was opened; without a `Recno` in an inclusion.
    TVisita lida_;
    /// As it was stored then, before the controls shaped it, or when the user last heard of another change.
    TVisita guardada_;
    /// Whose client the visit is to, where several companies have one of that name, and the name that this was settled
    /// for.
    qint64 idCliente_ = 0;
    QString homonimo_;
    /// What was last put into the end field, with its seconds.
    TDataHora fim_;
    TRetrato retrato_;

    TEdit* const EdCliente = new TEdit({.Tamanho = 60, .Maiusculas = true});
    TEdit* const EdClientePotencial = new TEdit({.Tamanho = 60, .Maiusculas = true});
    TEdit* const EdVendedor = new TEdit({.Tamanho = 40});
    TEditData* const DbHoraInicio = new TEditData(TFormatoData::DataHora);
    TEditData* const DbDataConclusao = new TEditData(TFormatoData::DataHora);
    TDadosDoVisitado* const visitado_ = new TDadosDoVisitado;
    TEdit* const DbDocumento = new TEdit({.Largura = 17, .Tamanho = 15, .Maiusculas = true});
    TEdit* const marcou_ = EditFixo({});
    TEdit* const confirmou_ = EditFixo({});
    TEditNumero* const DbValor = new TEditNumero({.Largura = 17});
    TEdit* const DbContato = new TEdit({.Tamanho = 20});
    TEdit* const DbLocal = new TEdit({.Tamanho = 20});
    TMemo* const EdObservacao = new TMemo({.Linhas = 5});
    TMemo* const EdConclusao = new TMemo({.Linhas = 5});
    TEdit* const DbAtividade = new TEdit({.Tamanho = 100});
    TEdit* const DbAssunto = new TEdit({.Tamanho = 100});
    TEdit* const DbAtendimento = EditFixo({});
    QTabWidget* paginas_ = nullptr;
    QPushButton *confirmado_ = nullptr, *incluirNovo_ = nullptr, *excluir_ = nullptr, *saida_ = nullptr;

    TPainelFlutuante* const PnAndamento;
    TMemo* const DadosAndamento = new TMemo({.Linhas = 6});
};

}  // namespace torvic
