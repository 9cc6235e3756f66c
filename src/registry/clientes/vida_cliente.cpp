/*
 * Finds a client or a prospect, shows what is known of him and returns the name that was chosen.
 * VidaMostrar starts the search and runs the window; each change in `lista_` leads to
 * ExibeCliente, which reads `cliente_` and from it the contacts and the titles or activities.
 * Choosing reads the client again and may ask for a credit release before the window closes.
 * Without the right to see the registry only the list of names is built, so the other controls do
 * not exist in that mode.
 */
#include "registry/clientes/vida_cliente.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/clientes/referencias.h"
#include "common/clientes/taxas.h"
#include "common/clientes/telefones.h"
#include "common/dialogs/liberacao.h"
#include "common/sessao/alcance.h"
#include "common/titulos/familia.h"
#include "common/titulos/valores.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/datasets.h"
#include "platform/texto.h"
#include "registry/base/consulta.h"
#include "registry/base/endereco.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/clientes/pagina_contatos.h"
#include "registry/clientes/regras_cliente.h"
#include "registry/prospectos/cliente_potencial.h"
#include "registry/prospectos/colunas.h"
#include "registry/prospectos/regras_prospecto.h"
#include "reports/contrato.h"

namespace torvic {
namespace {

QString Identificacao(const TDataset& cliente) {
    const auto texto = [&](const char* campo) { return cliente[campo].Texto().trimmed(); };
    // A row with a `situacao` field shows it. The others go by `ativo`, where "N" gives INATIVO
    // and another value gives nothing.
    const QString situacao = cliente.AchaCampo("situacao") ? texto("situacao") : texto("ativo") == "N" ? "INATIVO" : "";

    // Blank lines are kept: a client with nothing but a telephone still gives three lines, the
    // first two empty.
    const QStringList linhas{JuntaPreenchidos({texto("nome"), texto("cgc"), texto("cpf"), texto("tipocli"), situacao}),
                             JuntaPreenchidos(PartesDoEndereco(texto)),
                             JuntaPreenchidos(TelefonesDe(texto) << texto("email"))};
    return linhas.join('\n');
}

QLabel* Quantia(const QString& nome) {
    QLabel* quantia = Legenda();
    quantia->setObjectName(nome);
    quantia->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    quantia->setFrameShape(QFrame::StyledPanel);
    quantia->setMargin(Espaco);
    DefineFonte(quantia, true, 14);
    return quantia;
}

// The colour is set on each call, so an amount that was in alert for one client goes back to
// normal for the next.
void Exibe(QLabel* quantia, const QString& texto, bool alerta = false) {
    quantia->setText(texto);
    DefineCor(quantia, Cores::Branco, alerta ? Cores::Urgencia : Cores::Texto);
}

}  // namespace

// Members are initialized in the order of their declaration, so `potenciais_` has to be declared
// before `soNomes_`, which reads it.
TVidaCliente::TVidaCliente(QString empresa, QString nomeLiberacao, TTipoVida tipo)
    : TForm(tipo == TTipoVida::Potenciais ? "Vida do Cliente Potencial" : "Vida do Cliente", "VidaCliente"),
      empresa_(std::move(empresa)),
      nomeLiberacao_(std::move(nomeLiberacao)),
      potenciais_(tipo == TTipoVida::Potenciais),
      soNomes_(!TemDireito(potenciais_ ? "clientepotencialver" : "AeiVerCliente")),
      veAbertos_(TemDireito("CprVerReceber")),
      veRecebidos_(TemDireito("CprVerRecebido")) {
    // The controls are built before AoMudar is set, because ExibeCliente writes to them.
    soNomes_ ? MontaNomes() : MontaTudo();
    lista_->AoMudar = [this] { ExibeCliente(); };
    lista_->AoEscolher = [this] { EscolherClick(); };
    escolher_ = Rodape()->Adiciona(
        "Esc&olher", "siga", [this] { EscolherClick(); }, "Levar este cliente (Enter)");
    Rodape()->Adiciona("&Saída", "saida", [this] { reject(); });
    Atalho(Qt::CTRL | Qt::Key_F, [this] { lista_->Foca(); });
    soNomes_ ? DefineTamanho(560, 560) : DefineTamanho(1240, 660);
}

void TVidaCliente::MontaNomes() {
    TBusca busca = potenciais_ ? BuscaDeProspectos() : BuscaDeClientes();
    // The usual search for clients brings the CPF or CNPJ and also matches numbers. Both are taken
    // out, or a user limited to names could find whose CPF it is by typing it. The `inativo`
    // column stays, as a constant.
    busca.Colunas = "false inativo";
    busca.Numeros.clear();
    if (!potenciais_) busca.Empresa = empresa_;
    lista_ = new TListaBusca(busca, {{"fantasia", "Nome Fantasia"}}, "Nome");
    Monta({lista_});
}

void TVidaCliente::MontaTudo() {
    TBusca busca = potenciais_ ? BuscaDeProspectos() : BuscaDeClientes();
    if (!potenciais_) busca.Empresa = empresa_;
    lista_ =
        new TListaBusca(busca,
                        {{"fantasia", "Nome Fantasia"},
                         potenciais_ ? TColunaGrade{"situacao", "Situação"} : TColunaGrade{"documento", "CPF / CNPJ"}},
                        "Nome, CPF, CNPJ ou telefone");
    Monta({Divisao(Qt::Horizontal, {{lista_, 1}, {Coluna({MontaResumo(), MontaPaginas()}), 2}})});

    cadastro_ = Botao(
        "&Cadastro", "cliente", [this] { CadastroClick(); },
        "Abrir o cadastro deste cliente, ou incluir o nome que não foi encontrado");
    Rodape()->AdicionaAEsquerda(cadastro_);
    // Has to come after the pages: MontaAbertos creates the grid that the document buttons work
    // on, and sets the painter that they wrap.
    if (!potenciais_) MontaDocumentos();
}

void TVidaCliente::MontaDocumentos() {
    // Without the right to see open titles this stays empty, so code outside that condition must
    // test it first, as VidaMostrar and Teclou do.
    if (veAbertos_) documentos_.emplace(gradeAbertos_, Rodape(), [this] { ExibeCliente(); });
    contrato_ = Botao("Con&trato", "bordero", [this] {
        lista_->Foca();  // the next name typed takes the place of the last one
        NaImpressoraDaVida("vidaimpressoracontrato", [this] { TTorvicContrato::AtivarContrato(cliente_.Recno()); });
    });
    Rodape()->AdicionaAEsquerda(contrato_);
}

QWidget* TVidaCliente::MontaResumo() {
    cabecalho_ = Faixa();
    DefineFonte(cabecalho_, true, 12);
    // The width of the text is ignored, so a long name does not widen the window.
    cabecalho_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    identificacao_ = LegendaElastica();
    identificacao_->setContentsMargins(2, 2, 2, 2);
    TItens resumo{cabecalho_, identificacao_};
    if (!potenciais_) resumo.push_back({MontaDivida(), 0});
    return Coluna(resumo);
}

QWidget* TVidaCliente::MontaDivida() {
    bloqueio_ = Faixa();
    DefineCor(bloqueio_, Cores::VermelhoClaro, Cores::Urgencia);
    return Coluna({Colunas(4, {{"Em aberto", aberto_ = Quantia("aberto")},
                               {"Vencido", vencido_ = Quantia("vencido")},
                               {"Com multa e juros", corrigido_ = Quantia("corrigido")},
                               {"Crédito disponível", disponivel_ = Quantia("disponivel")}}),
                   bloqueio_});
}

QWidget* TVidaCliente::MontaAbertos() {
    gradeAbertos_ = GradeDeConsulta(abertos_, "abertos",
                                    {{"documento", "Documento"},
                                     {"datavencimento", "Vencimento", 10},
                                     {"valorprevisto", "Valor", 11, MascaraMoeda},
                                     {"situacao", "Situação", 18},
                                     {"formapagamento", "Forma de Pagamento", 16},
                                     {"empresa", "Empresa", 10}});
    // Tipos 4 and 8 are told first, whatever the dates. For the rest, a title due three days ago
    // has an `atraso` of 3 and reads "Vencido há 3 dias", while one due today has 0 and still
    // reads "A vencer".
    abertos_.Calcula("situacao", TTipoValor::Texto, [](const TRegistro& titulo) {
        const qint64 atraso = titulo["atraso"].Inteiro();
        return titulo["tipo"] == "4"   ? "Recebido"
               : titulo["tipo"] == "8" ? "Perdido"
               : atraso > 1            ? QString("Vencido há %1 dias").arg(atraso)
               : atraso == 1           ? "Venceu ontem"
                                       : "A vencer";
    });
    gradeAbertos_->AoPintar = [](const TRegistro& titulo, const TCampo&, TCelula& celula) {
        // A received title is not coloured even if it was due long ago, since the query gives it
        // an `atraso` of 0.
        if (titulo["atraso"].Inteiro() > 0) celula.Cor = Cores::Urgencia;
    };
    return gradeAbertos_;
}

QWidget* TVidaCliente::MontaRecebidos() {
    return GradeDeConsulta(recebidos_, "recebidos",
                           {{"documento", "Documento"},
                            {"datavencimento", "Vencimento", 10},
                            {"valorprevisto", "Valor", 11, MascaraMoeda},
                            {"datapagamento", "Pagamento", 10},
                            {"valorreal", "Valor Pago", 11, MascaraMoeda},
                            {"empresa", "Empresa", 10}});
}

QWidget* TVidaCliente::MontaPaginas() {
    // The memo of remarks below works on this dataset, so without this flag typing there would
    // change the client's record.
    cliente_.SomenteLeitura = true;
    QTabWidget* paginas = Abas({});
    if (potenciais_) {
        AdicionaAba(paginas, "Atividades", GradeDeConsulta(atividades_, "atividades", ColunasDeAtividades()));
    } else {
        if (veAbertos_) AdicionaAba(paginas, "Em aberto", MontaAbertos());
        if (veRecebidos_) AdicionaAba(paginas, "Últimos recebidos", MontaRecebidos());
    }
    AdicionaAba(paginas, "Contatos", GradeDeConsulta(contatos_, "contatos", ColunasDeContatos()));
    AdicionaAba(paginas, "Observações", new TMemo(cliente_, "historico"));
    // Goes round: with three pages, the last one has index 2, and (2 + 1) % 3 leads back to 0.
    Atalho(Qt::CTRL | Qt::Key_Tab,
           [paginas] { paginas->setCurrentIndex((paginas->currentIndex() + 1) % paginas->count()); });
    return paginas;
}

QString TVidaCliente::VidaMostrar(const QString& cliente, qint64 titulo) {
    // Comes before the search, because the reading that follows keeps this title in the list and
    // goes to it.
    if (documentos_) documentos_->DefineAMao(titulo);
    if (FichaOculta(potenciais_ ? "clipot" : "cliente", cliente.trimmed(), empresa_)) {
        Adverte(AvisoDeOculta(cliente.trimmed()));
        // Enter would take one whose name begins alike for the client of a title.
        lista_->Espera(cliente.trimmed());
    } else {
        // A name that is known comes first among those that begin like it, and of two who bear it the company's own.
        lista_->Procura(cliente.trimmed());
    }
    lista_->Foca();
    // The name is the one that EscolherClick has just read again. An empty result tells the caller
    // that nobody was chosen.
    return Executa() ? cliente_["fantasia"].Texto() : QString();
}

// Returns true for a key that it has dealt with: a blank in the list, which marks a title, or text
// typed elsewhere, which goes to the search.
bool TVidaCliente::Teclou(const TTecla& tecla) {
    const bool naLista = lista_->isAncestorOf(tecla.Controle);
    if (tecla.Texto == " ") {
        // No name begins with a blank: sought, it would bring another client, whose papers the next ones would be.
        if (!documentos_ || !naLista || !lista_->Comeca()) return false;
        documentos_->Marca();
        return true;
    }
    // All but the search only shows the client, so what is typed there is the next one's name.
    if (!tecla.Escreve() || naLista) return false;
    lista_->Digita(tecla.Texto);
    return true;
}

void TVidaCliente::ExibeCliente() {
    const QString tabela = potenciais_ ? "clipot" : "cliente";
    // The visibility rule is applied again to the row itself, so one that this user may not see
    // comes out empty.
    const TSql escolhido = TSql{"recno=?", lista_->Recno()}.E(Visiveis(tabela));
    if (soNomes_) {
        // These two fields are enough for the choice: the name to return, and the company by which
        // Bloqueio finds the debt.
        LeSql(cliente_, TSelecao{.Tabela = tabela, .Colunas = "fantasia,empresa", .Condicao = escolhido});
        return escolher_->setEnabled(!cliente_.Vazio());
    }
    // Closed first, so that after a failure nothing of the previous client stays on show.
    for (TDataset* dados : {&cliente_, &abertos_, &recebidos_, &contatos_, &atividades_}) dados->Fecha();
    // On the closed datasets this pass shows "Nenhum cliente encontrado" and dashes for the
    // amounts, which remain if a reading below fails.
    ExibeCabecalho();
    if (!potenciais_) ExibeDivida();
    LeSql(cliente_, TSelecao{.Tabela = tabela, .Condicao = escolhido});
    ExibeCabecalho();

    const TValor nome = cliente_["fantasia"].Valor();
    // A prospect's contacts are tied by name alone, while a client's are sought with his id as
    // well.
    LeSql(contatos_, TSelecao{.Tabela = potenciais_ ? "clipotcontato" : "contat",
                              .Condicao = potenciais_ ? TSql{"fantasia=?", nome}
                                                      : ContatosDoCliente(nome, cliente_["id_cliente"].Valor()),
                              .Ordem = "contato"});
    potenciais_ ? LeSql(atividades_, AtividadesDe(nome)) : ExibeTitulos();
}

void TVidaCliente::ExibeCabecalho() {
    const QString nome = cliente_["fantasia"].Texto();
    cabecalho_->setText(PrimeiroPreenchido({nome, "Nenhum cliente encontrado"}));
    identificacao_->setText(Identificacao(cliente_));
    escolher_->setEnabled(!cliente_.Vazio());
    // With no client found, the typed text is enough, as CadastroClick can register it as a new
    // name.
    cadastro_->setEnabled(!cliente_.Vazio() || !lista_->Texto().isEmpty());

    // MontaDocumentos creates `contrato_` for clients only, so it is null for prospects.
    if (potenciais_) return;
    contrato_->setEnabled(!cliente_.Vazio() && TemDireito("aeiimprimircliente"));
}

void TVidaCliente::ExibeTitulos() {
    const QString cliente = cliente_["fantasia"].Texto(), empresa = cliente_["empresa"].Texto();
    if (veAbertos_) {
        // One that was just settled stays, or its receipt, or another copy, would be of the next title's.
        const TSql aMao = TitulosDoCliente(cliente, empresa).E({"recno=?", documentos_->AMao()});
        // A tipo 4 title can only be here as the one at hand, and its value of 0 keeps it out of
        // the sums in ExibeDivida. The visibility condition is added last, so it binds that title
        // as well as the debts.
        LeSql(abertos_,
              TSql{"select recno,documento,datavencimento,if(tipo='4',0,?) valorprevisto,formapagamento,"
                   "empresa,tipo,if(tipo='4',0,datediff(?,datavencimento)) atraso from recpag where ? "
                   "order by datavencimento,recno",
                   ValorDevido, Variaveis.DataHoje, DividaDoCliente(cliente, empresa).Ou(aMao).E(Visiveis("recpag"))});
        // Must follow the reading, since it compares the marks with the rows now in the grid.
        documentos_->ListaMudou();
    }
    if (veRecebidos_) {
        // Only the 500 latest payments are brought, and `recno` settles the order of those made on
        // one day.
        LeSql(recebidos_, TSql{"select documento,datavencimento,valorprevisto,datapagamento,valorreal,empresa from "
                               "recpag where ? and tipo='4' and not ? order by datapagamento desc,recno desc limit 500",
                               TitulosDoCliente(cliente, empresa).E(Visiveis("recpag")), RepeteOutro});
    }
    // Comes after the open titles are read, because the totals are summed from them.
    ExibeDivida();
}

// Serves both the warning on show and the check on choosing, so the two apply the same rule. It
// asks the database and not the grid, so it works for a user who may not see the titles.
QString TVidaCliente::Bloqueio() const {
    return AvisoDeBloqueio(cliente_["fantasia"].Texto(), cliente_["empresa"].Texto(), Variaveis.DataHoje);
}

void TVidaCliente::ExibeDivida() {
    // While `abertos_` is closed, the name counts as empty and the amounts become dashes, so no
    // total of unread titles shows as zero. Without the right to see them that dataset never
    // opens, and the client alone decides.
    const QString nome = abertos_.Aberto() || !veAbertos_ ? cliente_["fantasia"].Texto() : QString();
    const QString motivo = nome.isEmpty() ? QString() : Bloqueio();
    bloqueio_->setText(motivo);
    bloqueio_->setVisible(!motivo.isEmpty());
    if (nome.isEmpty()) {
        for (QLabel* quantia : {aberto_, vencido_, corrigido_, disponivel_}) Exibe(quantia, "-");
        return;
    }
    const std::optional<TMoeda> credito =
        SaldoDevedorCliente(nome, cliente_["empresa"].Texto(), Variaveis.DataHoje).CreditoDisponivel();
    // No value means no limit, which is not the same as 0: it reads "Sem limite", without alert. A
    // credit of -50 is shown in alert.
    Exibe(disponivel_, credito ? Formatada(*credito) : "Sem limite", credito.value_or(0) < 0);
    // The other three amounts keep the dash from the pass that ExibeCliente made with no client
    // read.
    if (!veAbertos_) return;

    const TTaxasDoCliente taxas{cliente_["multa"].Moeda(), cliente_["juros"].Moeda(), cliente_["diasjuros"].Inteiro()};
    TMoeda aberto, vencido, corrigido;
    // With 100.00 five days late and 50.00 not yet due, `aberto` becomes 150.00 and `vencido`
    // 100.00. `corrigido` goes through both titles, each rounded before it is added.
    for (const TRegistro& titulo : abertos_) {
        aberto += titulo["valorprevisto"].Moeda();
        if (titulo["atraso"].Inteiro() > 0) vencido += titulo["valorprevisto"].Moeda();
        // In whole centavos, as the desk and the letter ask for it.
        corrigido += taxas.Corrigido(titulo["valorprevisto"].Moeda(), static_cast<int>(titulo["atraso"].Inteiro()))
                         .Arredondada();
    }
    Exibe(aberto_, Formatada(aberto));
    Exibe(vencido_, Formatada(vencido), vencido > 0);
    Exibe(corrigido_, Formatada(corrigido));
}

void TVidaCliente::EscolherClick() {
    cliente_.ReleRegistro();  // a colleague may have renamed him
    const QString nome = cliente_["fantasia"].Texto();
    // The block is worked out anew and not taken from the label, since the debt may have changed
    // while the window was open. Prospects are not checked, nor are clients when the switch is
    // off.
    const QString motivo = !potenciais_ && ConfigAtiva("vidasenhacredito") ? Bloqueio() : QString();
    // The release is asked only when there is a reason, and a refusal leaves the window open for
    // another choice.
    if (motivo.isEmpty() ||
        SolicitaLiberacao(
            {.Titulo = "Liberação de Crédito", .Chave = nomeLiberacao_, .TextoLog = nome + ": " + motivo})) {
        accept();
    }
}

void TVidaCliente::CadastroClick() {
    // Both are static functions of the same type, so a change to the parameters or the result of
    // one has to be made in the other too.
    const auto edita = potenciais_ ? TClientePotencial::EditarCliente : TCadastroCliente::EditarCliente;
    cliente_.ReleRegistro();  // by the name that he had before a colleague corrected it, he would be registered anew
    // With nobody found, the registry opens on the typed text and the company of this window;
    // otherwise on the client's name and his own company.
    const TFichaGravada gravada = cliente_.Vazio() ? edita({lista_->Texto(), empresa_})
                                                   : edita({cliente_["fantasia"].Texto(), cliente_["empresa"].Texto()});
    // Whoever adds or renames a client while choosing means that one.
    gravada.Recno ? lista_->VaiPara(gravada.Recno, gravada.Nome) : lista_->Atualiza();
    lista_->Foca();
}

}  // namespace torvic
