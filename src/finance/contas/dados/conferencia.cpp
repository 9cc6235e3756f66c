#include "finance/contas/dados/conferencia.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/titulos/conta_do_titulo.h"
#include "common/titulos/fatos.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/formas.h"
#include "finance/boletos/saidas.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/contas/dados/taxa_do_titulo.h"
#include "finance/contas/retroativo.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/datas.h"
#include "finance/titulos/nomes.h"
#include "finance/vinculos/ordem_de_servico.h"
#include "platform/texto.h"

namespace torvic {
namespace {

class TConferenciaDoTitulo {
public:
    TConferenciaDoTitulo(TMesaDeContas& mesa, TData hoje)
        : mesa_(mesa), dados_(mesa.RecPag()), tipoAtual_(mesa.TipoAtual()), hoje_(hoje) {}

    TDecisoes Executa(bool conferirDigitacao) {
        using C = TConferenciaDoTitulo;
        Executa({&C::Anos});
        // Whoever posts its difference was released when the save stopped to ask for that.
        if (conferirDigitacao) Executa({&C::Retroativo});
        const auto devolve = qScopeGuard([this] {
            if (!dados_.EmEdicao()) return;
            for (const auto& [campo, valor] : semPagamento_) Corrige(campo, valor);
        });
        if (conferirDigitacao) {
            SegueAsOutrasEstacoes();
            // First, since the mark pays what the title is worth.
            Executa({&C::TaxaDoCartao});
            PagaPelaMarca();
            Executa({&C::Escolhido,     &C::Identificacao,     &C::TipoSemPartes, &C::Conta,      &C::Forma,
                     &C::PlanoDeContas, &C::CentroDeResultado, &C::Conciliacao,   &C::Vencimento, &C::Valor,
                     &C::Pagamento,     &C::ContaDoPagamento,  &C::Parte,         &C::Empresa,    &C::Homonimo,
                     &C::SemPagamento,  &C::Perdido,           &C::JaLancado,     &C::Apagados,   &C::NumeroPorTexto,
                     &C::Comissao,      &C::PagoNoCartao,      &C::Diferenca});
        }
        Executa({&C::NumeroRepetido, &C::TituloNovo, &C::ValorPelaForma, &C::FimDeSemana, &C::Quitacao});
        Rateio();
        BoletoNoBanco();
        OrdemDeServico();
        RestoDeOutro();
        return decisoes_;
    }

private:
    void Executa(std::initializer_list<void (TConferenciaDoTitulo::*)()> passos) {
        for (const auto passo : passos) {
            t_ = mesa_.TituloAtual();
            (this->*passo)();
        }
    }

    [[noreturn]] static void Recusa(const QString& campo, const QString& texto, const QString& titulo,
                                    const QColor& cor = Cores::Vermelho) {
        TRecusa recusa(texto, campo);
        recusa.Titulo = titulo;
        recusa.Cor = cor;
        throw recusa;
    }

    void ExigePreenchido(const QString& campo, const char* interruptorP, const char* interruptorR,
                         const QString& texto) {
        if (CampoObrigatorio(tipoAtual_, interruptorP, interruptorR))
            ExigeNoCampo(!dados_[campo].Vazio(), campo, texto + PodeDefinirNaConfig);
    }

    /// The user said no, and corrects the title there.
    [[noreturn]] void VoltaA(const QString& campo) const {
        mesa_.Foca(campo);
        Aborta();
    }

    void Corrige(const QString& campo, const TValor& valor) {
        const auto semEventos = dados_.SuspendeEventos();
        dados_[campo] = valor;
        t_ = mesa_.TituloAtual();
    }

    /// Another workstation may have renamed what this edit leaves alone, and nobody is to register the old name again;
    /// or have issued the title's slip or service invoice, whose numbers the checks go by; or have put it off, so that
    /// its former due date needs no working day.
    void SegueAsOutrasEstacoes() {
        if (dados_.Incluindo()) return;
        const QStringList campos{"empresa",        "cliente",         "clienteconta",    "formapagamento",
                                 "custoprincipal", "custosecundario", "numerodocumento", "numeroprotocolo",
                                 "datavencimento", "valorcomtaxa"};
        const TResultado guardados =
            LeSql({"select ? from recpag where recno=?", Identificadores(campos), mesa_.TituloAtual().Recno});
        if (guardados.Vazio()) return;
        for (const QString& nome : campos) {
            const TValor& guardado = guardados.Primeira()[nome];
            if (dados_[nome].Alterado() || dados_[nome].Texto() == guardado.Texto()) continue;
            if (nome == "empresa") {
                AtualizaAlcance();
                // The save refuses a title that went to one that the user may not see, and takes it off the list.
                if (!FiltrarEmpresa(guardado.Texto())) continue;
            }
            Corrige(nome, guardado);
            dados_.DaPorGravado(dados_[nome]);
        }
    }

    /// "SIM" chosen on an open title settles it today, at its expected value. The checks see it paid; should one refuse
    /// it, it is as open as before.
    void PagaPelaMarca() {
        t_ = mesa_.TituloAtual();
        if (!t_.Conciliado || t_.ValorReal != 0 || !dados_["conciliado"].Alterado()) return;
        const auto paga = [this](const QString& campo, const TValor& valor) {
            semPagamento_.emplace_back(campo, dados_[campo].Valor());
            Corrige(campo, valor);
            decisoes_.Campos.emplace_back(campo, valor);
        };
        if (t_.DataPagamento.Vazia()) paga("datapagamento", hoje_);
        paga("valorreal", t_.ValorPrevisto);
    }

    void Escolhido() {
        if (!dados_.Incluindo() && !t_.DataPagamento.Vazia() && dados_["datapagamento"].ValorAnterior().Nulo())
            mesa_.ConfirmaBaixa(true);
    }

    void Anos() {
        const std::pair<const char*, const char*> datas[] = {
            {"datadocumento", "emissão"}, {"datavencimento", "vencimento"}, {"datapagamento", "pagamento"}};
        for (const auto& [campo, nome] : datas) {
            const TData data = dados_[campo].Data();
            ExigeNoCampo(data.Vazia() || data.Ano() >= 1950, campo,
                         ", Ano [" + FormataData("yyyy", data) + "] da data de " + nome + " incorreto !!! ");
        }
    }

    int DiasDesdeOPagamento() const { return t_.DataPagamento.Vazia() ? 0 : hoje_ - t_.DataPagamento; }

    void Retroativo() { ExigeDataLiberada(t_.Tipo, t_.DataPagamento, hoje_, DescricaoDoTitulo(t_)); }

    void Identificacao() {
        ExigeNoCampo(!t_.TipoLancamento.isEmpty(), "tipolancamento",
                     ", o tipo de Lançamento não pode ficar em Branco !!!");
        // By another account it would count beside the title that it repeats.
        if (t_.ClienteConta == ContaInexistente ||
            (!dados_.Incluindo() && dados_["clienteconta"].ValorAnterior() == ContaInexistente)) {
            dados_.Cancela();
            Recusa(
                {},
                ", Esse evento foi alterado para Conta Corrente Inexistente por motivo de Distribuição de Pagamento, "
                "não é possível alterar este tipo de lançamento !!! ",
                "Atençao");
        }
        ExigePreenchido("numerodocumento", "numerochequeobrigatoriop", "NumeroChequeObrigatorioR",
                        ", número do Cheque / Cartão / Banco em Branco !!! ");
        ExigePreenchido("historico", "historicoobrigatoriop", "HistoricoObrigatorioR", ", Histórico em Branco !!! ");
    }

    /// A letter meant for the list chooses that kind in the footer's last field, and moving on saves it.
    void TipoSemPartes() {
        const TCampo& tipo = dados_["tipolancamento"];
        if (!t_.EhDistribuidor() || !tipo.Alterado() ||
            ConfirmaEntreCampos(", com o Tipo de Lançamento [" + Lancamento::Distribuidor +
                                "] este lançamento deixa de contar no DRE: contam só os que foram "
                                "lançados no lugar dele. Confirma ?\n\nNão: ele fica com o tipo que tinha.")) {
            return;
        }
        const QString antes = tipo.ValorAnterior().Texto();
        Corrige("tipolancamento", antes.isEmpty() ? Lancamento::Normal : antes);
    }

    void Conta() {
        if (!t_.ClienteConta.isEmpty()) {
            return ExigeNoCampo(
                Existe("conta", "clienteconta", t_.ClienteConta), "clienteconta",
                ", Conta Corrente não Cadastrada !!! você pode definir em [Utilitários + Config] se esse campo "
                "deve continuar sendo obrigatório, ou dar um click na pasta ao lado do título da conta e "
                "acessar a tabela e fazer sua inclusão.");
        }
        ExigeNoCampo(t_.DataPagamento.Vazia(), "clienteconta",
                     ", Conta Corrente de um evento concluído não pode ficar em Branco !!!");
        const bool aPagar = tipoAtual_ == TTipoTitulo::Pagar || tipoAtual_ == TTipoTitulo::ComissaoPagar;
        const bool obrigatoria = (aPagar && ConfigAtiva("contaobrigatoriop")) ||
                                 (tipoAtual_ == TTipoTitulo::Receber && ConfigAtiva("ContaObrigatorioR"));
        ExigeNoCampo(!obrigatoria, "clienteconta", ", Conta Corrente em Branco !!! " + PodeDefinirNaConfig);
    }

    /// The title may be from before the firm changed its bank.
    void ContaDoPagamento() {
        const bool paga = !t_.DataPagamento.Vazia() && dados_["datapagamento"].ValorAnterior().Nulo();
        if (!paga || !EmContaFechada(t_.ClienteConta, t_.Empresa) ||
            ConfirmaEntreCampos(", a conta [" + t_.ClienteConta +
                                "] está inativa. O pagamento foi nela ?\n\nNão: troque a conta e salve de novo."))
            return;
        VoltaA("clienteconta");
    }

    void Forma() {
        ExigePreenchido("formapagamento", "formaobrigatoriop", "FormaObrigatorioR",
                        ", Forma de Pagamento em Branco !!! ");
        const auto cadastrada = [this] { return Existe("formapag", "descricao", t_.FormaPagamento); };
        if (t_.FormaPagamento.isEmpty() || cadastrada()) return;
        if (TemDireito("CprIncluirFPagamento")) {
            if (!Confirma(" Forma Pagamento (" + t_.FormaPagamento + ") não Encontrada. Deseja cadastrar ?")) return;
            Navegacao.AbrirTabelaPorNome({.Tabela = "FormaPag", .Direito = "formapagamentover"});
        }
        ExigeNoCampo(cadastrada(), "formapagamento", ", Forma de Pagamento não Cadastrada !!! " + PodeDefinirNaConfig);
    }

    bool DoContexto(const QString& tabela, const QString& descricao) const {
        return tipoAtual_ == TTipoTitulo::NaoPagar ||
               Existe(tabela, "descricao", descricao, mesa_.Visao().DaNatureza());
    }

    [[noreturn]] void DeOutroContexto(const QString& campo, const QString& inicio) const {
        Recusa(campo,
               inicio + " ( " + dados_[campo].Texto() +
                   " ) esta cadastrado, porém para outro Contexto, isto significa que ele já está definido como "
                   "(Crédito) e você está digitando (Débitos) ou ao Contrário.",
               "Leia com Atenção...");
    }

    void PlanoDeContas() {
        if (t_.EhPar()) return;
        const QString campo = "custosecundario";
        ExigePreenchido(campo, "secundarioobrigap", "SecundarioObrigaR", ", Plano de Contas em Branco !!! ");
        if (t_.CustoSecundario.isEmpty()) return;
        ExigeNoCampo(Existe("ccustos", "descricao", t_.CustoSecundario), campo,
                     ", Plano de Contas não Cadastrado !!! " + PodeDefinirNaConfig);
        if (!DoContexto("ccustos", t_.CustoSecundario)) DeOutroContexto(campo, ", Plano de Contas");
        ExigeNoCampo(Existe("ccustos", "descricao", t_.CustoSecundario, PlanosDoCentro(t_.CustoPrincipal)), campo,
                     ". Centro de Resultado x Plano de Contas não Cadastrado !!! ");
    }

    void CentroDeResultado() {
        if (t_.EhPar()) return;
        const QString campo = "custoprincipal";
        ExigePreenchido(campo, "principalobrigap", "PrincipalObrigaR", ". Centro de Resultado em Branco !!! ");
        if (t_.CustoPrincipal.isEmpty()) return;
        if (!Existe("ccustop", "descricao", t_.CustoPrincipal)) {
            Recusa(campo,
                   ". Centro de Resultado ( " + t_.CustoPrincipal +
                       " ) não Encontrado, você pode definir na configuração se este campo deve ser obrigatório.",
                   "Atenção", Cores::Amarelo);
        }
        if (!DoContexto("ccustop", t_.CustoPrincipal)) DeOutroContexto(campo, ". Centro de Resultado");
    }

    void Conciliacao() {
        ExigeNoCampo(t_.ValorReal != 0 || t_.DataPagamento.Vazia(), "valorreal",
                     ", Data Pagamento sem Valor Pago !!! ");
        Corrige("conciliado", t_.Conciliado && t_.ValorReal != 0 ? "SIM" : "NÃO");
    }

    void Vencimento() {
        if (t_.DataDocumento.Vazia()) Corrige("datadocumento", hoje_);
        const bool digitado = dados_["datavencimento"].Alterado();
        const bool antigo = digitado && !t_.Pago() && VenceuHaMeses(t_.DataVencimento, hoje_);
        const bool certo = antigo ? mesa_.EntramAntigos || ConfirmaVencimento(t_.DataVencimento, hoje_)
                                  : ConfirmaAno(t_.DataVencimento, hoje_, "de vencimento", digitado);
        if (digitado) mesa_.EntramAntigos = antigo && certo;
        if (!certo) Corrige("datavencimento", {});
        ExigeNoCampo(!t_.DataVencimento.Vazia(), "datavencimento", ", Data Vencimento em Branco !!! ");
        // The due date, typed one column too early, leaves the title due on the day that was proposed. And 10/04, typed
        // in January for last April, is next April's, as is then the due date: nobody would ask for that old debt.
        constexpr int DiasAdiantada = 31;
        const TData ultima = std::max(hoje_, std::min(t_.DataVencimento, hoje_ + DiasAdiantada));
        if (!dados_["datadocumento"].Alterado() || t_.DataDocumento <= ultima ||
            ConfirmaEntreCampos(", a emissão é de " + Texto(t_.DataDocumento) +
                                ", que ainda não chegou, e o vencimento ficou em " + Texto(t_.DataVencimento) +
                                ". Confirma ?")) {
            return;
        }
        VoltaA("datadocumento");
    }

    void Valor() {
        ExigePreenchido("documento", "documentoobrigatoriop", "DocumentoObrigatorioR", ", Documento em Branco !!! ");
        ExigeNoCampo(t_.ValorPrevisto > 0, "valorprevisto", ", Valor Previsto Menor ou Igual a 0 !!! ");
    }

    void Pagamento() {
        if (t_.Conciliado && t_.DataPagamento.Vazia()) Corrige("datapagamento", hoje_);
        // Emptied for a No, that of a reconciled title would become today's at the next save.
        if (!ConfirmaAno(t_.DataPagamento, hoje_, "do Pagamento", dados_["datapagamento"].Alterado()) ||
            !ConfirmaDiaFuturo(t_.DataPagamento, hoje_)) {
            VoltaA("datapagamento");
        }
        ExigeNoCampo(t_.ValorReal == 0 || !t_.DataPagamento.Vazia(), "datapagamento",
                     ", Valor Pago sem Data Pagamento !!! ");
        ExigeNoCampo(t_.ValorReal >= 0, "valorreal", ", Valores Negativos não são Permitidos !!! ");
    }

    void Parte() {
        if (!t_.EhPar()) ConfereParte(mesa_);
    }

    void Empresa() {
        // Another workstation may have renamed or closed it since it was typed.
        const bool cadastrada =
            FiltrarEmpresa(t_.Empresa) && Existe("empresa", "descricao", t_.Empresa, "coalesce(ativo,'')<>'N'");
        ExigeNoCampo(cadastrada, "empresa", ", nome da empresa não cadastrado na tabela de grupo de empresas !!! ");
    }

    /// By its new company, the title's name may mean somebody else.
    void Homonimo() {
        const TCampo& empresa = dados_["empresa"];
        if (dados_.Incluindo() || !empresa.Alterado() || dados_["cliente"].Alterado()) return;
        TTitulo antes = t_;
        antes.Empresa = empresa.ValorAnterior().Texto();
        if (TPartesDosTitulos(std::array{antes, t_}).SaoUmaSo() ||
            ConfirmaEntreCampos(", este lançamento é de [" + t_.Cliente + "], de [" + antes.Empresa + "]. Em [" +
                                t_.Empresa +
                                "], quem tem esse nome é outro, e o lançamento passa a ser dele. Confirma ?"))
            return;
        VoltaA("empresa");
    }

    /// Entered among the paid ones, it would be owed, and be paid once more.
    void SemPagamento() {
        if (!dados_.Incluindo() || !EhQuitado(tipoAtual_) || !t_.DataPagamento.Vazia() ||
            ConfirmaEntreCampos(QString(", falta o Pagamento deste lançamento. Sem ele, vai para ") +
                                VisaoDoTipo(TipoAberto(tipoAtual_)).TituloListagem + ". Confirma ?")) {
            return;
        }
        VoltaA("datapagamento");
    }

    /// A paper typed while the lost ones are on show is mostly a new debt, and nobody would ask for it.
    void Perdido() {
        if (!dados_.Incluindo() || tipoAtual_ != TTipoTitulo::Perdido || t_.Pago() ||
            ConfirmaOuVolta(", este lançamento já está perdido ?\n\nSim: ele fica em Contas não Recebidas, e não é "
                            "cobrado.\nNão: ele vai para Contas a Receber. Para ter boleto, precisa da Forma de "
                            "Pagamento e da Conta Depósito.",
                            TResposta::Nao)) {
            return;
        }
        decisoes_.Campos.emplace_back("tipo", CodigoDoTipo(TTipoTitulo::Receber));
    }

    /// A paper may be typed twice, and only its number would tell.
    void JaLancado() {
        if (!dados_.Incluindo() || t_.Pago() || t_.Cliente.isEmpty()) return;
        const bool semNumero = t_.Documento.trimmed().isEmpty() || ConfigAtiva("NumeracaoAutomatica");
        if (!Existe("recpag", "cliente", t_.Cliente,
                    {"empresa=? and tipo in (?) and datavencimento=? and round(valorprevisto,2)=? and "
                     "coalesce(nf,'')=? and (? or coalesce(documento,'')='')",
                     t_.Empresa, CodigosDoTipo(t_.Tipo), t_.DataVencimento, t_.ValorPrevisto.Arredondada(), t_.Nf,
                     semNumero ? 1 : 0}) ||
            ConfirmaEntreCampos(", [" + t_.Cliente + "] já tem um lançamento em aberto de " +
                                EmMoeda(t_.ValorPrevisto) + " com vencimento em " + Texto(t_.DataVencimento) +
                                ". Deseja incluir outro ?")) {
            return;
        }
        VoltaA("cliente");
    }

    /// One stray Delete empties a cell, and moving on saves it.
    void Apagados() {
        if (dados_.Incluindo()) return;
        const std::pair<const char*, const char*> perguntas[] = {
            {"cliente", ", este lançamento deixa de ser de [%1]. Confirma ?"},
            {"documento", ", este lançamento fica sem o documento [%1]. Confirma ?"},
            {"datapagamento", ", o pagamento de %1 é desfeito, e este lançamento volta a ficar em aberto. Confirma ?"}};
        for (const auto& [campo, pergunta] : perguntas) {
            const QString antes = dados_[campo].ValorAnterior().Texto().trimmed();
            if (antes.isEmpty() || !dados_[campo].Vazio()) continue;
            const QString ficam = campo == QLatin1StringView("datapagamento") ? OQueFica(t_) : QString();
            if (ConfirmaEntreCampos(
                    QString(pergunta).arg(antes) +
                    (ficam.isEmpty() ? "" : "\n\nO que foi lançado com ele não é desfeito:\n" + ficam + ".")))
                continue;
            VoltaA(campo);
        }
    }

    /// Enter leaves the history for the number. The note's second line would take the place of that of a slip which is
    /// out, and the client would get one more.
    void NumeroPorTexto() {
        const QString antes = dados_["numerodocumento"].ValorAnterior().Texto().trimmed();
        const bool temLetra = std::ranges::any_of(t_.NumeroDocumento, [](QChar c) { return c.isLetter(); });
        if (dados_.Incluindo() || antes.isEmpty() || antes != Digitos(antes) || !temLetra) return;
        if (!ConfirmaEntreCampos(", o número [" + antes + "] deste lançamento dá lugar a [" + t_.NumeroDocumento +
                                 "]. Confirma ?\n\nNão: ele fica com o número que tinha."))
            Corrige("numerodocumento", antes);
    }

    /// It is a share of what the title was worth then, and nobody works it out anew.
    void Comissao() {
        const TMoeda antes = dados_["valorprevisto"].ValorAnterior().Moeda();
        if (dados_.Incluindo() || IguaisEmCentavos(antes, t_.ValorPrevisto)) return;
        const QString comissoes = OQueFica(t_, {TParentesco::Comissao});
        if (comissoes.isEmpty() ||
            ConfirmaEntreCampos(", o valor previsto passa de " + EmMoeda(antes) + " a " + EmMoeda(t_.ValorPrevisto) +
                                ", e a comissão lançada sobre ele fica como está:\n" + comissoes +
                                ".\n\nConfirma o novo valor ?"))
            return;
        VoltaA("valorprevisto");
    }

    /// What is typed from the card's receipt would stand there as an excess, or count with the fee.
    void PagoNoCartao() {
        if (const TTaxaDoTitulo taxa(mesa_); taxa.PagoComTaxa()) Corrige("valorreal", taxa.Valor());
    }

    void Diferenca() {
        const QString protocolo = dados_["numeroprotocolo"].Texto();
        if (t_.ValorReal == 0 || IguaisEmCentavos(t_.ValorReal, t_.ValorPrevisto)) {
            if (t_.DiferencaTratada) decisoes_.Campos.emplace_back("numeroprotocolo", "");
            return;
        }
        // What a split's source lacks was given up, or deleted, with one of its parts.
        if (t_.EhPar() || t_.EhOrigemDeDivisao()) return;
        // Declined, or an invoice's protocol, which cannot make way for the "D": ask again only when a value changes.
        if (!protocolo.isEmpty() && !dados_["valorreal"].Alterado() && !dados_["valorprevisto"].Alterado()) return;
        if (ValoresPresos(t_) || NadaFalta()) return;
        if (EhCreditoDoBanco()) {
            decisoes_.CreditoDoBanco = true;
            return;
        }

        const TMoeda diferenca = (t_.ValorReal.Arredondada() - t_.ValorPrevisto.Arredondada()).Absoluto();
        const QString moeda = Variaveis.MoedaSimbolo;
        // Esc must not be an answer that gives a debt up.
        if (ConfigAtiva("ObrigatorioLancarDiferenca") ||
            ConfirmaOuVolta(", Existe uma diferença de ( " + Formatada(diferenca) + " ) entre o valor ( " + moeda +
                            " previsto ) e ( " + moeda + " pago ). Deseja lançar esta diferença para outra conta ?" +
                            DestinosDaDiferenca(diferenca))) {
            mesa_.Diferenca(diferenca);
            Aborta();
        }
        if (protocolo.isEmpty()) decisoes_.Campos.emplace_back("numeroprotocolo", "D");
    }

    /// The list shows what the firm gets, and the paper what the client pays. The fee would come on top of that.
    void TaxaDoCartao() {
        for (const auto& [campo, valor] : TTaxaDoTitulo(mesa_).ComOQueOClientePaga()) Corrige(campo, valor);
    }

    /// The bank keeps its interest of a title in custody, and who pays otherwise than by card pays the whole of it.
    bool NadaFalta() const {
        if (IguaisEmCentavos(t_.ValorReal, TTaxaDoTitulo(mesa_).Valor())) return true;
        return !dados_["valorreal"].Alterado() && !dados_["valorprevisto"].Alterado() &&
               EmCustodia(t_.Identidade, dados_["datapagamento"].ValorAnterior().Data(), t_.ValorReal);
    }

    /// A bank seldom credits to the centavo what was simulated, and its client owes none of what it keeps.
    bool EhCreditoDoBanco() const {
        return dados_["valorreal"].Alterado() &&
               EmCustodia(t_.Identidade, dados_["datapagamento"].ValorAnterior().Data(),
                          dados_["valorreal"].ValorAnterior().Moeda()) &&
               ConfirmaOuVolta(", este lançamento está em custódia. Os " + EmMoeda(t_.ValorReal) +
                               " são o que o banco creditou ?\n\nSim: ele continua em custódia, e o cliente não fica "
                               "devendo a diferença.\nNão: foi o cliente quem pagou.");
    }

    /// What becomes of the amount with each answer.
    QString DestinosDaDiferenca(TMoeda diferenca) const {
        const QString valor = EmMoeda(diferenca);
        if (t_.ValorReal > t_.ValorPrevisto)
            return "\n\nSim: você indica onde lançar os " + valor + " a mais.\nNão: eles ficam neste lançamento.";
        const QString aberto = FamiliaDoTipo(t_.Tipo) == TFamiliaTitulo::Receber ? "a receber" : "a pagar";
        return "\n\nSim: você indica onde lançar os " + valor + " que faltam, por exemplo ainda " + aberto +
               ".\nNão: o lançamento fica quitado, e os " + valor + " deixam de ser devidos.";
    }

    void NumeroRepetido() {
        if (TipoAberto(t_.Tipo) != TTipoTitulo::Receber || t_.NumeroDocumento.isEmpty() ||
            !ConfigAtiva("recebermensagemexisteboleto")) {
            return;
        }
        const QString outro = LeSql({"select min(recno) from recpag where numerodocumento=? and "
                                     "coalesce(clienteconta,'')=? and recno<>?",
                                     t_.NumeroDocumento, t_.ClienteConta, t_.Recno})
                                  .Valor()
                                  .Texto();
        if (outro.isEmpty()) return;
        if (!Confirma(", Chq / Crt / Bol / Banco / Agência já existe no registro [" + outro + "] deseja duplicar ?"))
            VoltaA("numerodocumento");
        decisoes_.Logs.emplace_back(
            "Duplicação Autorizada",
            "Número de Documento:" + t_.NumeroDocumento +
                ", foi autorizado pelo operador duplicação com o documento registro número:" + outro);
    }

    void TituloNovo() {
        if (!dados_.Incluindo()) return;
        decisoes_.Campos.emplace_back("valororiginal", t_.ValorPrevisto);
        decisoes_.Campos.emplace_back("datacompetencia", t_.DataVencimento);
    }

    void ValorPelaForma() { std::ranges::move(TTaxaDoTitulo(mesa_).Correcoes(), std::back_inserter(decisoes_.Campos)); }

    void FimDeSemana() {
        if (t_.DataVencimento.Vazia() || t_.DataVencimento.DiaUtil() || !ConfigAtiva("mudadiautil")) return;
        const bool domingo = t_.DataVencimento.DiaDaSemana() == 1;
        if (Confirma(", A data de Vencimento ficou definida para um " + QString(domingo ? "Domingo. " : "Sábado. ") +
                     "Gostaria que eu mudasse para a Segunda ? Se não quiser que volte a perguntar defina na "
                     "Configuração !!!")) {
            decisoes_.Campos.emplace_back("datavencimento", t_.DataVencimento + (domingo ? 1 : 2));
        }
    }

    void Quitacao() {
        if (t_.ValorReal > 0 && t_.CodigoLido == CodigoDoTipo(t_.Tipo)) {
            decisoes_.Campos.emplace_back("tipo", CodigoDoTipo(TipoQuitado(t_.Tipo)));
        } else if (t_.ValorReal == 0 && t_.DataPagamento.Vazia() && EhQuitado(t_.Tipo)) {
            // Owed again from now on, for the banner and the other workstations, not only once the form closes.
            decisoes_.Campos.emplace_back("tipo", CodigoDoTipo(TipoAberto(t_.Tipo)));
        }
        if (DiasDesdeOPagamento() <= 10) return;
        decisoes_.Logs.emplace_back(
            "Retroativo", "Documento=" + t_.Documento + " Histórico " + t_.Historico + " Data atual:" + Texto(hoje_) +
                              " Pagamento:" + Texto(t_.DataPagamento) + " Valor:" + Formatada(t_.ValorPrevisto) +
                              " Conta:" + t_.ClienteConta);
    }

    /// Said once, not at each save of a title that stays whole.
    void Rateio() const {
        const bool muda = dados_.Incluindo() || dados_["custosecundario"].Alterado() || dados_["empresa"].Alterado();
        if ((!muda && !t_.EhDistribuidor()) || t_.EhDistribuido() || t_.EmGrupoManual()) return;
        if (const QString aviso = AvisoDasRegras(t_); !aviso.isEmpty()) Adverte(aviso);
    }

    /// It goes on charging what was remitted to it, with a fine from the former due date on, or protests the client.
    void BoletoNoBanco() const {
        TTitulo antes = t_, agora = t_;
        antes.DataVencimento = dados_["datavencimento"].ValorAnterior().Data();
        antes.ValorPrevisto = dados_["valorprevisto"].ValorAnterior().Moeda();
        antes.ValorComTaxa = dados_["valorcomtaxa"].ValorAnterior().Moeda();
        // The answers to the questions of this save change it too.
        for (const auto& [campo, valor] : decisoes_.Campos) {
            if (campo == "datavencimento") agora.DataVencimento = valor.Data();
            if (campo == "valorprevisto") agora.ValorPrevisto = valor.Moeda();
            if (campo == "valorcomtaxa") agora.ValorComTaxa = valor.Moeda();
            if (campo == "tipo") agora.Tipo = TipoDoCodigo(valor.Texto());
        }
        if (dados_.Incluindo() || !agora.AReceber()) return;
        const bool outroCliente = dados_["cliente"].Alterado(),
                   // While it was paid, nobody was told what changed.
            reaberto = !dados_["datapagamento"].ValorAnterior().Nulo();
        QString aviso;
        if (DeixaOBoleto())
            aviso = AvisoDeOutroMeio({&agora, 1});
        else if (outroCliente || reaberto || agora.DataVencimento != antes.DataVencimento ||
                 agora.ValorDevido() != antes.ValorDevido())
            aviso = AvisoDoBoletoNoBanco(agora, outroCliente);
        if (aviso.isEmpty() && dados_["numerodocumento"].Alterado()) aviso = AvisoDeOutroNumero(agora);
        if (!aviso.isEmpty()) Informa(aviso);
    }

    /// The client has brought cheques, or pays by card. Slips go out for other forms than that of slips, too.
    bool DeixaOBoleto() const {
        return dados_["formapagamento"].Alterado() && DispensaBoleto(t_.FormaPagamento, t_.Empresa);
    }

    /// The invoice is made from that, and would bill what the title was corrected from.
    void OrdemDeServico() const {
        const bool muda =
            dados_["empresa"].Alterado() || dados_["cliente"].Alterado() || dados_["valorprevisto"].Alterado();
        const QString ordem = dados_.Incluindo() || !muda ? QString() : OrdemDoTitulo(t_);
        if (ordem.isEmpty()) return;
        Informa(", a ordem de serviço [" + ordem +
                "] deste título continua com a empresa, o cliente e o valor de antes. Corrija-a no módulo das ordens "
                "de serviço, antes da nota fiscal.");
    }

    /// What was missing of its payment is a title of its own, and would go on being asked of the wrong client, or by
    /// the wrong company. That one's books would also keep the commission on it, and its slip's interest.
    void RestoDeOutro() const {
        const TSql resto{"vinculo='S' and ?", torvic::SemPagamento};
        for (const bool deEmpresa : {false, true}) {
            const TCampo& campo = dados_[deEmpresa ? "empresa" : "cliente"];
            const QString antes = campo.ValorAnterior().Texto();
            const TSql quais = deEmpresa ? TSql(resto).Ou("vinculo in ('B','C')") : resto;
            if (dados_.Incluindo() || !campo.Alterado() ||
                !Existe("recpag", campo.Nome(), antes,
                        TSql{"id_origem=?", t_.Identidade}.E(quais).E(Visiveis("recpag"))))
                continue;
            const QString ficam = deEmpresa ? OQueFica(t_) : OQueFica(t_, {TParentesco::Saldo});
            if (ficam.isEmpty()) continue;
            Informa(", o que foi lançado a partir deste lançamento continua em nome de [" + antes + "]:\n" + ficam +
                    ".\n\nSe também é de [" + campo.Texto() + "], corrija-o ali.");
        }
    }

    TMesaDeContas& mesa_;
    TDataset& dados_;
    const TTipoTitulo tipoAtual_;
    const TData hoje_;
    /// The title as it stands at this step.
    TTitulo t_;
    TDecisoes decisoes_;
    /// What `PagaPelaMarca` filled in, as it was.
    std::vector<std::pair<QString, TValor>> semPagamento_;
};

}  // namespace

TDecisoes RecPagBeforePost(TMesaDeContas& mesa, TData hoje, bool conferirDigitacao) {
    return TConferenciaDoTitulo(mesa, hoje).Executa(conferirDigitacao);
}

}  // namespace torvic
