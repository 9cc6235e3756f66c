/*
 * Carries a title through insert, edit, post and delete by hooks hung on RecPag in the
 * constructor. A hook before each step checks rights or keeps what later steps need: the title as
 * it stood, the company chosen, the decisions of a post. The writer or remover then does the work,
 * and the hook after it passes mudanca_ to AoMudar. Proposed account, history and due date give
 * way to new proposals only under conditions that spare what the user chose. Days late and
 * corrected value are worked out per row, with clients' charges cached.
 */
#include "finance/contas/dados/arq_pr.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/numeracao/numeracao.h"
#include "common/titulos/fatos.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/boletos/saidas.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/contas/dados/recusas.h"
#include "finance/contas/dados/regras_campos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Its number says nothing without its account: it is that of a cheque of the firm's own, or of a client's slip from
/// elsewhere.
bool TemNumeroDaConta(const TTitulo& titulo) {
    const QString numero = titulo.NumeroDocumento.trimmed();
    if (numero.isEmpty()) return false;
    const bool deCheque = !SemNumeroDeBoleto({titulo.Identidade}).empty();
    // The same finding counts in opposite ways. A receivable's number qualifies when it is neither
    // of a cheque nor among the slips issued here; for the other types only a cheque's number
    // does.
    return titulo.Tipo == TTipoTitulo::Receber
               ? !deCheque && !BoletosEmitidos({titulo.Identidade}).contains(titulo.Identidade, numero)
               : deCheque;
}

}  // namespace

// Both lookups run once, so a bank layout added later shows its column only in a new object.
// TCprContas declares its TArqPr before its list, buttons and grid, so the hooks may use those
// through the mesa later, but nothing run during this constructor may.
TArqPr::TArqPr(TMesaDeContas& mesa)
    : mesa_(mesa), rateioCadastrado_(Existe("rateio", TSql())), contaComCnab_(Existe("conta", "layoutcnab<>''")) {
    LePadroes();
    DefineCampos();
    LigaRegrasDosCampos(mesa, RecPag);
    // The list opens on this column. Elsewhere a name is typed to find somebody, and F3 shows what anybody owes.
    ConfirmaTrocaDoNovo(RecPag, "cliente",
                        ", este lançamento é de [%1]. Deseja passá-lo a [%2] ?\n\nPara achar os lançamentos de [%2], "
                        "responda Não e use o Filtro.");
    // Whoever types a title's own client over it means another title.
    RecPag["cliente"].AoDigitar = [this](const QString& texto) {
        const QString cliente = RecPag["cliente"].Texto().trimmed();
        if (!RecPag.Incluindo() && !cliente.isEmpty() && Iguais(cliente, texto.trimmed()))
            Adverte(", este lançamento já é de [" + cliente + "]. Para incluir outro, tecle Insert.");
        return texto;
    };
    // The next title may well be of the same client. This is what is typed first then.
    ConfirmaTrocaDoNovo(RecPag, ConfigAtiva("NumeracaoAutomatica") ? "datavencimento" : "documento");
    RecPag["empresa"].AoMudar += [this](TCampo& empresa) { PropoeConta(empresa.Texto()); };
    for (const char* campo : {"custoprincipal", "custosecundario"})
        RecPag[campo].AoMudar += [this](TCampo&) { PropoeHistorico(); };

    RecPag.AntesDeIncluir += [this] { ComRecusas(mesa_, [this] { AborteInclusao(); }); };
    RecPag.DepoisDeIncluir += [this] { RecPagAfterInsert(); };
    RecPag.AntesDeEditar += [this] { RecPagBeforeEdit(); };
    RecPag.AntesDeGravar += [this] {
        // visto_ is taken when an edit begins, so during an insert it may still hold an earlier
        // title. An empty title is compared instead.
        nomesDigitados_.Anota(mesa_.TituloAtual(), RecPag.Incluindo() ? TTitulo() : visto_);
        // Cleared before the early return, or a post without rules would carry the decisions of
        // the one before it.
        decisoes_ = {};
        if (!postagem_.ComRegras) return;
        ComRecusas(mesa_, [this] {
            const TData hoje = DataServidor();
            // Comes before the rules, since it throws when the proposed date has gone stale, and
            // nobody is then asked about a title that will not be saved yet.
            RenovaVencimento(hoje);
            decisoes_ = RecPagBeforePost(mesa_, hoje, !Bloqueado);
            RenovaVencimento(DataServidor());  // a question of these may have been answered the next morning
        });
    };
    RecPag.Gravador = [this] { GravaTitulo(); };
    RecPag.DepoisDeGravar += [this] {
        const TTitulo titulo = mesa_.TituloAtual();
        // Worked out before AoMudar runs, because that callback may reload the list or move the
        // cursor. A receivable that was unpaid when its edit began and is now paid but not
        // reconciled qualifies; one that was already paid does not.
        const bool pagoAMao = mudanca_.Titulos == 0 && visto_.Tipo == TTipoTitulo::Receber && !visto_.Pago() &&
                              titulo.Pago() && !titulo.Conciliado;
        HouveGravacao = true;
        AoMudar(mudanca_);
        if (!pagoAMao) return;
        if (const QString aviso = AvisoDePagoAMao({&titulo, 1}); !aviso.isEmpty()) Informa(aviso);
    };
    RecPag.AoMudarEstado += [this] {
        // Leaving the edit, by post or by cancel, drops what belonged to that edit alone, so the
        // next one does not inherit its callback or typed names.
        if (RecPag.EmEdicao()) return;
        AoGravarEstaEdicao = {};
        nomesDigitados_ = {};
    };
    RecPag.AntesDeExcluir += [this] { ComRecusas(mesa_, [this] { RecPagBeforeDelete(mesa_); }); };
    RecPag.Excluidor = [this] { ExcluiTitulo(); };
    RecPag.DepoisDeExcluir += [this] { AoMudar(mudanca_); };
    RecPag.Recarregador = [this] {
        // A reload is reported like a save, but marked as uncertain and as touching other titles.
        HouveGravacao = true;
        AoMudar({.Recno = mudanca_.Recno, .Outros = true, .Incerta = true});
    };
}

void TArqPr::LePadroes() {
    const TLinha linha = LeSql("select * from configferrolimbado limit 1").Primeira();
    const auto le = [&](const QString& coluna) { return linha[coluna].Texto(); };
    for (const auto& [tipo, letra] : {std::pair{TTipoTitulo::Pagar, QString("P")}, {TTipoTitulo::Receber, "R"}}) {
        // The values are positional and must keep the order of the members of TPadroes. The letter
        // completes the column name: for Pagar the first is CustoPrincipalDefaultP, for Receber
        // CustoPrincipalDefaultR.
        padroes_[tipo] = {le("CustoPrincipalDefault" + letra), le("CustoSecundarioDefault" + letra),
                          le("FormaPagamentoDefault" + letra), le("ContaClienteDefault" + letra),
                          le("HistoricoDefault" + letra),      le("ClienteDefault" + letra),
                          le("LancamentoDefault" + letra)};
    }
    // Commissions have their own columns and no default client, so a new one starts with that
    // field blank.
    padroes_[TTipoTitulo::ComissaoPagar] = {le("ComissaoPrincipal"), le("ComissaoSecundario"), le("ComissaoForma"),
                                            le("ComissaoConta"),     le("HistoricoDefaultC"),  {},
                                            le("ComissaoLancamento")};
}

void TArqPr::DefineCampos() {
    const QString moeda = Variaveis.MoedaSimbolo;
    // Both columns go through Atraso, so they agree on which charges apply to the row.
    RecPag.Calcula("DiasAtraso", TTipoValor::Inteiro, [this](const TRegistro& linha) { return Atraso(linha).Dias; });
    RecPag.Calcula("Corrigido", TTipoValor::Real, [this](const TRegistro& linha) { return Atraso(linha).Corrigido; });
    const std::tuple<QString, QString, QString> campos[] = {
        {"empresa", "Empresa [ F3 ]", {}},
        {"documento", "Documento", {}},
        {"loteconta", "Lote Banco [F3]", {}},
        {"numeroprotocolo", "NFSe", {}},
        {"datadocumento", "Emissão", {}},
        {"datavencimento", "Vencimento", {}},
        {"valorprevisto", moeda + " Previsto", MascaraMoeda},
        {"datapagamento", "Pagamento", {}},
        {"valorreal", moeda + " Pago", MascaraMoeda},
        {"conciliado", "Con", {}},
        {"diasatraso", "Dias", {}},
        {"corrigido", "Corrigido", MascaraMoeda},
        {"nf", "NF", {}},
        {"valororiginal", moeda + " Original", MascaraMoeda},
        {"datahoraatualizado", "Atualizado", "dd/mm/yy hh:mm"},
    };
    for (const auto& [nome, rotulo, formato] : campos) {
        RecPag[nome].Rotulo = rotulo;
        RecPag[nome].Formato = formato;
    }
}

std::vector<TColunaGrade> TArqPr::AplicaVisao() {
    const TVisao& visao = mesa_.Visao();
    const TTipoTitulo tipo = visao.Tipo;
    RecPag["cliente"].Rotulo = visao.RotuloParte();
    // Each flag is assigned either way, not just switched on, so changing to another type also
    // unlocks what the previous view had locked.
    RecPag["nf"].SomenteLeitura = !Concedido(visao.Direitos.NotaFiscal);
    RecPag["numeroprotocolo"].SomenteLeitura = !Concedido(visao.Direitos.Protocolo);
    const bool receber = tipo == TTipoTitulo::Receber;
    RecPag["cliente"].SomenteLeitura = receber && !TemDireito("cpraltclireceber");
    RecPag["datavencimento"].SomenteLeitura = receber && !TemDireito("cpraltdatavencimento");
    RecPag["datadocumento"].SomenteLeitura = receber && !TemDireito("cpraltemireceber");
    RecPag["documento"].SomenteLeitura = receber && !TemDireito("cpraltdocreceber");

    // This is wider than `receber`: it also holds for a type whose open type is Receber, such as a
    // settled one, while the field rights above are asked for Receber itself alone.
    const bool deCliente = TipoAberto(tipo) == TTipoTitulo::Receber, comPagamento = tipo != TTipoTitulo::NaoPagar;
    const std::pair<const char*, bool> colunas[] = {
        {"empresa", true},
        {"cliente", true},
        {"documento", true},
        {"loteconta", deCliente && contaComCnab_},
        {"numeroprotocolo", deCliente && ConfigAtiva("contavisivelprotocolonfse")},
        {"datadocumento", true},
        {"datavencimento", true},
        {"valorprevisto", true},
        {"datapagamento", comPagamento},
        {"valorreal", comPagamento},
        {"conciliado", comPagamento},
        {"diasatraso", !EhQuitado(tipo)},
        {"corrigido", !EhQuitado(tipo) && visao.Partes() == TFamiliaTitulo::Receber},
        {"nf", true},
    };
    // The order of the table above is the order of the columns in the grid.
    std::vector<TColunaGrade> visiveis;
    for (const auto& [campo, visivel] : colunas) {
        if (visivel) visiveis.push_back({campo});
    }
    return visiveis;
}

void TArqPr::ReiniciaEncargos(bool filtroAtivo) {
    filtroAtivo_ = filtroAtivo;
    // Charges loaded under the previous filter are dropped, so the next row painted under a filter
    // queries them again.
    encargos_.Esquece();
}

TAtraso TArqPr::Atraso(const TRegistro& linha) {
    const TMoeda valor = linha["valorprevisto"].Moeda();
    const TData vencimento = linha["datavencimento"].Data();
    // With no filter the firm's own charges serve all rows and no query is needed. Under a filter
    // the client's charges are used, with the firm's passed along.
    if (!filtroAtivo_) return AtrasoPelaFirma(valor, vencimento, Variaveis.DataHoje, TEncargos::DaFirma());

    const QString cliente = linha["cliente"].Texto();
    if (!encargos_.Tem(cliente)) {
        // Rows are worked out as they are painted, so one query serves the screens around this one.
        constexpr int Vizinhas = 200;
        QStringList clientes;
        // The window is cut at both ends of the list. Row 500 of 1000 loads the clients of rows
        // 300 to 699; row 50 of 120 loads those of rows 0 to 119.
        for (int i = std::max(0, linha.Linha() - Vizinhas); i < std::min(RecPag.Total(), linha.Linha() + Vizinhas);
             ++i) {
            clientes << RecPag.Registro(i)["cliente"].Texto();
        }
        encargos_.Carrega(clientes);
    }
    return AtrasoPeloCliente(valor, vencimento, Variaveis.DataHoje, encargos_.De(cliente, linha["empresa"].Texto()),
                             TEncargos::DaFirma());
}

void TArqPr::Inclui() {
    // The open edit is finished before the guard is lifted, so its own hooks still run under the
    // normal checks. The rollback restores the guard even when the insert is refused.
    RecPag.ConcluiEdicao();
    const QScopedValueRollback semGuarda(semGuarda_, true);
    RecPag.Inclui();
}

void TArqPr::AborteInclusao() {
    // Besides the right to insert, the request must come through Inclui or find the list empty. An
    // insert that the dataset starts by itself among existing titles is aborted.
    if (!Concedido(mesa_.Visao().Direitos.Incluir) || !(semGuarda_ || RecPag.Vazio())) Aborta();
    // The company is settled before the new record exists, so giving up here leaves nothing to
    // undo.
    empresaEscolhida_ = Navegacao.EscolheEmpresa(Variaveis.EmpresaPadrao);
    if (!empresaEscolhida_.isEmpty()) return;
    TRecusa recusa(", é necessário definir a empresa antes de efetivar a solicitação !!!", {});
    recusa.Titulo = "Atenção...";
    throw recusa;
}

void TArqPr::RecPagAfterInsert() {
    // Otherwise filling the company and cost fields would set off PropoeConta and PropoeHistorico
    // on a half-filled title.
    const auto semEventos = RecPag.SuspendeEventos();
    LePadroes();  // a name that they propose may have been changed since the form opened
    const TPadroes& padroes = padroes_[TipoAberto(mesa_.TipoAtual())];
    RecPag["empresa"] = empresaEscolhida_;
    if (ConfigAtiva("NumeracaoAutomatica")) RecPag["documento"] = ProximoNumero(empresaEscolhida_, "DC", "recpag");
    // proposta_ remembers the date offered, so that RenovaVencimento can tell it from one typed by
    // the user.
    RecPag["datadocumento"] = RecPag["datavencimento"] = proposta_ = DataServidor();
    RecPag["tipo"] = CodigoDoTipo(mesa_.TipoAtual());
    RecPag["conciliado"] = "NÃO";
    RecPag["tipolancamento"] = PrimeiroPreenchido({padroes.Lancamento, Lancamento::Normal});
    RecPag["custoprincipal"] = padroes.Principal;
    RecPag["custosecundario"] = padroes.Secundario;
    RecPag["formapagamento"] = padroes.Forma;
    RecPag["clienteconta"] = ContaDaEmpresa(empresaEscolhida_);
    RecPag["cliente"] = padroes.Cliente;
    // Must follow the cost fields, as the default history may be a copy of one of them.
    historicoProposto_ = HistoricoPadrao();
    RecPag["historico"] = *historicoProposto_;
}

QString TArqPr::ContaDaEmpresa(const QString& empresa) const {
    const auto padroes = padroes_.find(TipoAberto(mesa_.TipoAtual()));
    return padroes == padroes_.end() ? QString()
                                     : ContaProposta(FamiliaDoTipo(mesa_.TipoAtual()), padroes->second.Conta, empresa);
}

void TArqPr::PropoeConta(const QString& empresa) {
    // What was paid is in the account that took it, a cheque is drawn on its own, and of a slip from elsewhere a return
    // finds the title only by that.
    if (mesa_.TituloAtual().Pago() || (!RecPag.Incluindo() && TemNumeroDaConta(visto_))) return;
    // An insert gets the default account for the company. In an edit, going from company A to B
    // offers none of its own, and going back to A offers the account the title had.
    const QString sua = RecPag.Incluindo()                ? ContaDaEmpresa(empresa)
                        : Iguais(empresa, visto_.Empresa) ? visto_.ClienteConta
                                                          : QString();
    const auto semEventos = RecPag.SuspendeEventos();
    TCampo& conta = RecPag["clienteconta"];
    conta = ContaNaEmpresa(FamiliaDoTipo(mesa_.TipoAtual()), conta.Texto(), empresa, sua);
}

void TArqPr::PropoeHistorico() {
    // An empty proposal equals no text, so nothing is replaced then. If the proposal was RENT,
    // taken from the main cost, and that cost becomes POWER, the history follows; had the user
    // made it RENT MAY, it would stay.
    if (historicoProposto_ != RecPag["historico"].Texto()) return;
    historicoProposto_ = HistoricoPadrao();
    RecPag["historico"] = *historicoProposto_;
}

void TArqPr::RenovaVencimento(TData hoje) {
    const TTitulo titulo = mesa_.TituloAtual();
    // Only a new, unpaid title whose due date is still the one proposed goes on. One proposed on
    // the 10th and saved on the 11th moves to the 11th; one the user set to the 20th is left
    // alone.
    if (!RecPag.Incluindo() || titulo.Pago() || proposta_ == hoje || titulo.DataVencimento != proposta_) return;
    // The new date is remembered before the throw, so the refusal comes once and saving again on
    // the same day passes.
    const QString antes = Texto(std::exchange(proposta_, hoje));
    const auto semEventos = RecPag.SuspendeEventos();
    RecPag["datavencimento"] = hoje;
    // The issue date moves along only if it equalled the due date. `titulo` was read before the
    // change, so it still holds both old values.
    if (titulo.DataDocumento == titulo.DataVencimento) RecPag["datadocumento"] = hoje;
    throw TRecusa(", o vencimento proposto era de " + antes + " e passou a ser hoje: confira e grave de novo !!!",
                  "datavencimento");
}

QString TArqPr::HistoricoPadrao() const {
    const auto padroes = padroes_.find(TipoAberto(mesa_.TipoAtual()));
    const QString texto = padroes == padroes_.end() ? QString() : padroes->second.Historico;
    // These two words name the cost field to copy from; other text is used as it is.
    if (texto == "PRINCIPAL") return RecPag["custoprincipal"].Texto();
    return texto == "SECUNDARIO" ? RecPag["custosecundario"].Texto() : texto;
}

void TArqPr::EditaSemRegras() {
    // Skips the checks and the question in RecPagBeforeEdit, but that still takes its snapshot of
    // the title.
    const QScopedValueRollback semGuarda(semGuarda_, true);
    RecPag.Edita();
}

void TArqPr::CancelaEdicaoIndevida() {
    // An insert is left alone. An edit that the user could not have begun is cancelled along with
    // its pending changes.
    if (RecPag.Estado() != TEstadoDataset::Editando) return;
    try {
        ExigeEditavel();
    } catch (const TRecusa&) {
        RecPag.Cancela();
    }
}

void TArqPr::ExigeEditavel() const {
    // The checks read the title as it was when the edit began, not the fields as they are now, so
    // visto_ must be filled first. The first one that fails gives the message.
    const bool distribuido = visto_.EhDistribuido();
    ExigeNoCampo(!distribuido || !visto_.NumeroDocumento.contains("Ref:"), {},
                 " não é possível alterar um lançamento (Distribuído), será necessário desfazer o rateio !!!");
    // Those of an invoiced title bear the link to its order.
    ExigeNoCampo(!distribuido || (!visto_.NoGrupo("RTA") && visto_.Vinculo.Como != TParentesco::Rateio), {},
                 " esse lançamento foi feito por um rateio automático e só pode ser alterado pelo ditribuidor que o "
                 "originou !!!");
    ExigeNoCampo(!visto_.Conciliado || TemDireito("CprAlterarConciliado"), {},
                 " você não tem direito a alterar lançamentos conciliados !!!");
    ExigeNoCampo(Concedido(mesa_.Visao().Direitos.Alterar), {},
                 " você não tem direito a alterar este arquivo, operação Abortada !!!");
}

void TArqPr::RecPagBeforeEdit() {
    // Taken before the guard is looked at, since posting and the proposals need it even in an edit
    // without rules.
    visto_ = mesa_.TituloAtual();
    historicoProposto_.reset();
    // While the history still equals the default, it goes on following the cost fields during the
    // edit. With the incremental setting on, no proposal is kept and the history stays as it is.
    if (const QString padrao = HistoricoPadrao(); !padrao.isEmpty() && !ConfigAtiva("financeirohistoricoincremental"))
        historicoProposto_ = padrao;
    if (semGuarda_) return;
    // The focus stays where the user began to type.
    RecusandoEm(&mesa_.Janela(), [this] { ExigeEditavel(); });
    if (visto_.Conciliado &&
        !Confirma(" você tem certeza de que quer alterar um lançamento conciliado !!!", "Responda !!! ")) {
        Aborta();
    }
}

void TArqPr::Grava(const TPostagem& postagem) {
    // The options hold for this post alone and are restored even if it throws. The hooks read them
    // from postagem_, as the dataset's own Grava takes none.
    const QScopedValueRollback emUso(postagem_, postagem);
    RecPag.Grava();
}

void TArqPr::GravaEFicaNoTitulo() {
    RecPag.Descarrega();
    if (!RecPag.EmEdicao()) return;
    RecPag.Grava();
    // The title is already saved when this fails. The refusal stops the caller from going on with
    // another title that the cursor landed on.
    Exige(RecPag.Recno() == mudanca_.Recno, "Atenção. O registro saiu da faixa de edição favor fazer novo filtro !!!",
          &mesa_.Grade());
}

}  // namespace torvic
