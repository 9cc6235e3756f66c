/*
 * Builds the window in which clients are registered, and adds to the common registry window what
 * is particular to them. The constructor hands the base class the rules, rights and search, then
 * builds the pages, whose controls are tied to the record by column name. After that the work is
 * done in hooks: one fills in a new row, one follows the record on show, and others question the
 * user before saving or deleting. The last main address copied to the billing one is remembered
 * during an edit, so that saving can tell whether the two were meant to be equal.
 */
#include "registry/clientes/cadastro_cliente.h"

#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "common/clientes/clientes.h"
#include "common/clientes/taxas.h"
#include "common/numeracao/codigos.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"
#include "platform/widgets/leiaute.h"
#include "registry/clientes/documentos.h"
#include "registry/clientes/pagina_contatos.h"
#include "registry/clientes/pagina_documentos.h"
#include "registry/clientes/regras_cliente.h"
#include "reports/contrato.h"

namespace torvic {
namespace {

/// The main address as the fields of the billing one take it.
std::vector<std::pair<QString, QString>> PrincipalParaCobranca(const TDataset& ficha, TValor (TCampo::*qual)() const) {
    // The member passed in chooses the current or the former value of every field, so one mapping
    // yields both the new and the old address, in the same order and ready to be compared.
    const auto le = [&](const QString& campo) { return (ficha[campo].*qual)().Texto().trimmed(); };
    return {{"enderecocob", JuntaPreenchidos({le("endereco"), le("numero")}, ", ")},
            {"complementocobranca", le("referencia")},
            {"bairrocob", le("bairro")},
            {"cidadecob", le("cidade")},
            {"ufcob", le("uf")},
            {"cepcob", le("cep")}};
}

}  // namespace

// The pages are built only after the settings are read again. The Documentos page exists only when
// TemDocumentosDeClientes allows it, so its pointer is tested wherever it is used, while the
// contacts page is always there.
TCadastroCliente::TCadastroCliente()
    : TCadastro({.Titulo = "Clientes",
                 .TituloInclusao = "Inclusão de Clientes",
                 .Nome = "CadastroCliente",
                 .Regras = RegrasDeCliente(),
                 .Direitos = {TemDireito("AeiIncluirCliente"), TemDireito("AeiAlterarCliente"),
                              TemDireito("AeiExcluirCliente")},
                 .Busca = BuscaDeClientes(),
                 .Colunas = {{"fantasia", "Nome Fantasia"}, {"documento", "CPF / CNPJ"}},
                 .DicaBusca = "Nome, CPF, CNPJ ou telefone"}) {
    // What is compulsory may have been changed at another workstation since the login.
    MontaMemoConfigDireito();
    MontaDados();
    MontaCobranca();
    MontaComplemento();
    AdicionaPagina("Contatos", {contatos_ = new TPaginaContatos(Ficha, "contat")});
    if (TemDocumentosDeClientes()) AdicionaPagina("Documentos", {documentos_ = new TPaginaDocumentos(Ficha, Paginas)});
    MontaImpressos();
}

// Whoever lacks the right to see clients gets an empty TFichaGravada and no window, so callers
// must be ready for one.
TFichaGravada TCadastroCliente::EditarCliente(const TAberturaCadastro& abertura) {
    return TemDireito("AeiVerCliente", true) ? Edita<TCadastroCliente>(abertura) : TFichaGravada();
}

// The column names given here are also how other methods find the controls. The one for "codigo"
// must remain a TEdit, because Exibiu casts it without checking.
void TCadastroCliente::MontaDados() {
    const TCamposFicha& c = Campos;
    AdicionaPagina(
        "Dados",
        {Linha({c.Texto("Nome Fantasia", "fantasia"), c.Texto("Razão Social ou Nome Completo", "nome")}),
         Linha({c.Documento("cpf", TDocumentoFiscal::Cpf), c.CnpjComConsulta(),
                c.Texto("Inscrição Estadual", "inscricaoestadual"),
                c.Texto("Inscrição Municipal", "inscricaomunicipal"),
                c.Edit("Código", "codigo", {.Largura = 11, .Maiusculas = true})}),
         Linha({c.Empresa(), c.Lista("Tipo", "tipocli", {"tipocli", "tipo"}, {.Largura = 13}), c.Vendedor(),
                c.Ativo("Ativo")}),
         c.Endereco(),
         Grupo("Contato", {Linha({c.Livre("Telefone Comercial", "fonecomercial"),
                                  c.Livre("Telefone Residencial", "foneresidencial"), c.Livre("Celular", "celular"),
                                  c.Livre("WhatsApp", "whatsapp")}),
                           Linha({c.Livre("E-mail", "email", 3), c.Texto("Apelido ou Contato", "apelido")})})});
}

void TCadastroCliente::MontaCobranca() {
    const TCamposFicha& c = Campos;
    auto* copiar = Botao("Copiar do &principal", "clonar", [this] { CopiaEnderecoClick(); });
    // Tab passes over the button, and a click leaves the focus in the field being typed. That is
    // why CopiaEnderecoClick begins with Descarrega instead of counting on a change of focus.
    copiar->setFocusPolicy(Qt::NoFocus);
    // The percentages are read when the page is built, so the note keeps them for as long as the
    // window lives. The sign after each marker is literal.
    QLabel* nota = Nota(QString("Em branco ou 0 vale o padrão da empresa: multa de %1% e juros de %2% ao dia. "
                                "Um valor negativo isenta o cliente.")
                            .arg(TextoReal(Configuracoes.MultaAtraso), TextoReal(Configuracoes.JurosMora)));
    // In the filter of payment forms a null or blank `ativo` counts as active; only 'N' leaves a
    // form out.
    AdicionaPagina(
        "Cobrança",
        {Grupo("Condições",
               {Linha({c.Lista("Forma de Pagamento", "formapagamento",
                               {"formapag", "descricao", "coalesce(ativo,'')<>'N'"}),
                       c.Numero(
                           "Limite de Crédito", "limitecredito",
                           {.Largura = 14,
                            .Dica = "0 é sem limite. Contam os títulos das formas de pagamento que debitam o limite"}),
                       c.Numero("Melhor Dia", "vencimento", {.Casas = 0, .Largura = 9})}),
                Linha({c.Numero("Multa (%)", "multa"), c.Edit("Juros ao Dia (%)", "juros", {.Largura = 12}),
                       c.Numero("Dias de Carência", "diasjuros", {.Casas = 0}),
                       c.Numero("Atraso Tolerado", "diasbloqueio",
                                {.Casas = 0, .Dica = "Dias de atraso a partir dos quais o crédito pede liberação"})}),
                nota}),
         c.DiasPagar(),
         Grupo(
             "Endereço de cobrança, quando for outro",
             {Linha({c.Texto("Endereço", "enderecocob", 3), c.Texto("Complemento", "complementocobranca", 2), copiar}),
              c.Localidade("bairrocob", "cidadecob", "ufcob", "cepcob"),
              Linha({c.Livre("Telefone de Cobrança", "fonecobranca"), c.Livre("Celular de Cobrança", "celularcob"),
                     c.Livre("E-mail de Cobrança", "email1", 2)})})});
}

void TCadastroCliente::MontaComplemento() {
    const TCamposFicha& c = Campos;
    QWidget* campos =
        Coluna({Linha({c.Texto("Identidade", "identidade"), c.Data("Nascimento", "nascimento"),
                       c.Data("Cliente Desde", "clientedesde")}),
                Linha({c.Sugestoes("Atividade", "atividade", {"atividad", "atividade"}),
                       c.Sugestoes("Indicação", "indicacao", {"indica", "indicacao", "coalesce(ativo,'')<>'N'"}),
                       c.Sugestoes("Origem de Indicação", "ciente", {"ciente", "descricao"})}),
                Linha({c.Lista("Convênio", "planosaude", {"convenio", "planosaude"}),
                       c.Sugestoes("Doutor", "dentista", {"dentista", "nome"}), c.Numero("Hora Técnica", "precohora")}),
                Linha({c.Texto(PrimeiroPreenchido({Configuracoes.ClienteExtra1, "Extra 1"}), "extra1"),
                       c.Texto(PrimeiroPreenchido({Configuracoes.ClienteExtra2, "Extra 2"}), "extra2")})});
    AdicionaPagina("Complemento", {{Linha({campos, c.Imagem("Foto", "foto")}), 0}, c.Memo("Observações", "historico")});
}

void TCadastroCliente::MontaImpressos() {
    // The record number is read at the click, not here, so the contract is for the client then on
    // show. The button is kept because Exibiu enables it record by record.
    contrato_ = AdicionaComando(
        "Con&trato", "bordero", [this] { TTorvicContrato::AtivarContrato(Ficha.Recno()); },
        "Imprimir um contrato para este cliente");
    const bool imprime = TemDireito("aeiimprimircliente");
    PermiteBotao(contrato_, imprime);
    // The printed card has room for one word.
    const QString vendedor = Configuracoes.TituloVendedor.section('/', -1).trimmed();
    // A title such as "Vendedor / Consultor" gives "Consultor", the part after the last slash; one
    // without a slash is used whole.
    AdicionaImpressao(imprime, FichaDeFirma({"Celular", "celular"}, {vendedor, "vendedor", 2}));
    AdicionaEtiquetas(imprime);
}

// The main address is read only after the refresh, or a stale one would be copied. Blank parts are
// written too, so nothing of the former billing address remains, and the copy is remembered only
// once every field has taken its value.
void TCadastroCliente::CopiaEnderecoClick() {
    Ficha.Descarrega();
    Ficha.Edita();
    Ficha.PoeEmDia();  // a colleague may have corrected it since the record was opened
    // With its number, a long street may not fit, and then nothing was copied.
    auto principal = PrincipalParaCobranca(Ficha, &TCampo::Valor);
    for (const auto& [campo, texto] : principal) Ficha[campo] = texto;
    copiado_ = std::move(principal);
}

/// The page of the main address does not show the other, to which the slips and letters would go on.
void TCadastroCliente::OfereceNovoEndereco() {
    // The billing address is compared with what the main one was at the last copy or, without a
    // copy, before this edit. After a copy followed by another correction, the stored value would
    // no longer match the billing fields, and the question would be missed.
    const auto atual = PrincipalParaCobranca(Ficha, &TCampo::Valor);
    const auto antes = copiado_.empty() ? PrincipalParaCobranca(Ficha, &TCampo::ValorAnterior) : copiado_;
    const bool eraOMesmo = std::ranges::all_of(
        antes, [this](const auto& campo) { return Iguais(Ficha[campo.first].Texto().trimmed(), campo.second); });
    // Nothing is asked when the main address did not change, when the billing one already
    // differed, or when it has no street. The last case covers two blank addresses, which would
    // otherwise count as equal.
    if (antes == atual || !eraOMesmo || Ficha["enderecocob"].Vazio()) return;
    if (Confirma(", o endereço de cobrança era o mesmo que o principal, que mudou, e ainda é [" +
                     Ficha["enderecocob"].Texto() + "]. Passa a ser também o novo ?",
                 TResposta::Sim))
        return CopiaEnderecoClick();
    // A refusal is remembered as well, so if a later question stops this save, the next attempt
    // does not ask again about the same address.
    copiado_ = atual;
}

void TCadastroCliente::Incluiu() {
    Ficha["clientedesde"] = Variaveis.DataHoje;
    Ficha["pais"] = Variaveis.Pais;
    Ficha["limitecredito"] = LimiteInicialDeCredito();
    if (!TemDireito("cliveroutrovendedor")) Ficha["vendedor"] = Variaveis.NomeCompletoUsuario;
}

void TCadastroCliente::Exibiu() {
    // The remembered copy belongs to a single edit; kept longer, it would be compared with the
    // address of another client.
    if (!Ficha.EmEdicao()) copiado_.clear();
    // Only a suggestion: a code left blank is taken when the row is saved, so two workstations never share one.
    const bool sugere = Ficha.Incluindo() && ConfigAtiva("SugiraCodigoCliente");
    // The code is shown as a placeholder, so the field itself stays blank unless the user types
    // one. NovoCodigo is called only when there is something to suggest.
    static_cast<TEdit*>(ControleDoCampo("codigo"))->setPlaceholderText(sugere ? NovoCodigo(TTipoCodigo::Cliente) : "");

    // The contract is found by record number, so a row not yet saved cannot have one.
    contrato_->setEnabled(Gravado() && TemDireito("aeiimprimircliente"));
    contatos_->Acompanha();
    if (documentos_) documentos_->Acompanha();
}

// The address comes first because its answer may change fields of the row. The rates are checked
// for outright refusals before the user is asked to confirm unusual ones.
void TCadastroCliente::VaiGravar() {
    OfereceNovoEndereco();
    ConfirmaVendedor();
    RecusandoEm(Paginas, [this] { ConfereTaxas(Ficha); });
    const auto confirma = [this](const QString& taxa, bool (*pergunta)(TMoeda)) {
        // Only a changed rate is questioned, so one accepted earlier does not bring the question
        // back at every save. A no puts the focus on that rate.
        if (Ficha[taxa].Alterado() && !pergunta(Ficha[taxa].Moeda())) FocoEAborta(ControleDoCampo(taxa));
    };
    confirma("multa", ConfirmaAcrescimo);
    confirma("juros", ConfirmaJurosAoDia);
    const TCampo& forma = Ficha["formapagamento"];
    if (forma.Alterado() && !forma.Vazio() && !ValidaFormaPagamento(forma.Texto(), Ficha["empresa"].Texto())) {
        FocoEAborta(ControleDoCampo("formapagamento"));
    }
    // The question needs the alert switched on, the e-mail not compulsory and the field blank;
    // failing one of these, saving goes on without it.
    if (!ConfigAtiva("clientealertaemail") || ConfigAtiva("clienteemailobriga") || !Ficha["email"].Vazio()) return;
    if (!Confirma(", o cliente está sem e-mail. Grava assim mesmo ?")) FocoEAborta(ControleDoCampo("email"));
}

// Without the Documentos page the condition is already true, and the client's files are not
// listed.
void TCadastroCliente::VaiExcluir() {
    // The id may be given again, and would hand the folder to a stranger.
    Exige(!documentos_ || ListaDocumentos(Ficha["id_cliente"].Inteiro()).isEmpty(),
          ", remova antes os arquivos da página Documentos deste cliente !!!");
}

void TCadastroCliente::Fechando() {
    // The contacts page ends its own edit before the base class goes on with the closing.
    contatos_->ConcluiEdicao();
    TCadastro::Fechando();
}

}  // namespace torvic
