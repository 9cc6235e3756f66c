/*
 * Holds the rules for a row of parts: its columns, first values, reactions to typing, checks and
 * conversion to a title. DefineCamposDasPartes has to run first on a dataset, because the other
 * functions find the fields by name. PropoeParte then fills a new row, handlers keep the paid
 * value in step with the payment date and the expected value, and ConfereParte judges the current
 * row, which it reads mostly through ParteDe.
 */
#include "finance/distribuicao/partes.h"

#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "finance/contas/dados/conferencia.h"
#include "finance/contas/dados/regras_campos.h"
#include "finance/distribuicao/distribuicao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Clearing the date clears the paid value with it, since ConfereParte refuses one without the
// other. Text that begins with a blank counts as cleared.
TValor DataDePagamentoDigitada(TDataset& partes, const QString& texto) {
    if (texto.isEmpty() || texto.startsWith(' ')) {
        partes["valorreal"].Limpa();
        return {};
    }
    const TData data = DataValida(texto);
    // Only a paid value of zero is filled in. With 150,00 expected and nothing paid, a valid date
    // makes 150,00 paid; a paid value of 120,00 that was there before stays.
    if (!data.Vazia() && partes["valorreal"].Moeda() == 0) partes["valorreal"] = partes["valorprevisto"];
    return data;
}

}  // namespace

// The handlers set below keep a reference to `partes`, so the dataset must stay where it is for as
// long as they can run.
void DefineCamposDasPartes(TDataset& partes, bool comPagamento) {
    using enum TTipoValor;
    // Each field is created whatever `comPagamento` says, which only decides what is visible.
    // PropoeParte, ConfereParte and ParteDe read and write the hidden ones too.
    const struct {
        const char* Nome;
        TTipoValor Tipo;
        int Tamanho = 0;
        bool Visivel = false;
        QString Rotulo;
    } campos[] = {
        {"empresa", Texto, 15, true, "Empresa [ F3 ]"},
        {"cliente", Texto, 60, true, "Cliente"},
        {"documento", Texto, 20},
        {"datadocumento", Data},
        {"datavencimento", Data, 0, comPagamento, "Vencimento"},
        {"valorprevisto", Real, 0, true, Variaveis.MoedaSimbolo + " Previsto"},
        {"datapagamento", Data, 0, comPagamento, "Pagamento"},
        {"valorreal", Real, 0, comPagamento, Variaveis.MoedaSimbolo + " Pago"},
        {"formapagamento", Texto, 30, comPagamento, "Forma Pag [ F3 ]"},
        {"custoprincipal", Texto, 40},
        {"custosecundario", Texto, 40},
        {"historico", Memo},
        {"clienteconta", Texto, 20},
        {"numerodocumento", Texto, 30},
    };
    for (const auto& definicao : campos) {
        TCampo& campo = partes.Acrescenta(definicao.Nome, definicao.Tipo, definicao.Tamanho);
        campo.Visivel = definicao.Visivel;
        campo.Rotulo = definicao.Rotulo;
        if (definicao.Tipo == Real) campo.Formato = MascaraMoeda;
        // Of the text fields, only those with a label are changed as they are typed. Cost centres,
        // account and document keep the letters they are given.
        if (definicao.Tipo == Texto && !definicao.Rotulo.isEmpty()) campo.AoDigitar = MaiusculaSemAspas;
    }
    partes["datapagamento"].AoDigitar = [&partes](const QString& texto) {
        return DataDePagamentoDigitada(partes, texto);
    };
    // Once a part has a paid value or a payment date, the paid value follows the expected one,
    // even over a different amount typed before. With 100,00 expected and 90,00 paid, changing the
    // expected value to 80,00 makes 80,00 paid.
    partes["valorprevisto"].AoMudar += [&partes](TCampo& previsto) {
        if (partes["valorreal"].Moeda() != 0 || !partes["datapagamento"].Vazio()) partes["valorreal"] = previsto;
    };
}

// The secondary cost centre, the cheque number and the history are not proposed from the model.
void PropoeParte(TDataset& partes, const TTitulo& modelo) {
    partes["empresa"] = modelo.Empresa;
    partes["cliente"] = modelo.Cliente;
    partes["documento"] = modelo.Documento;
    partes["datadocumento"] = modelo.DataDocumento;
    partes["datavencimento"] = modelo.DataVencimento;
    partes["valorprevisto"] = modelo.ValorPrevisto;
    partes["formapagamento"] = modelo.FormaPagamento;
    partes["custoprincipal"] = modelo.CustoPrincipal;
    partes["clienteconta"] = modelo.ClienteConta;
    // Without a payment date, the date and the paid value are left as they are, so the row should
    // be a new one.
    if (modelo.DataPagamento.Vazia()) return;
    partes["datapagamento"] = modelo.DataPagamento;
    // Taken from the expected value, because the model's own paid value may be that of the whole
    // title. A model with 40,00 expected and 100,00 paid proposes a part of 40,00 paid.
    partes["valorreal"] = modelo.ValorPrevisto;
}

void ConfereParte(const TDataset& partes, TTipoTitulo visao, std::span<const TTitulo> origens) {
    const TTitulo parte = ParteDe(partes.Atual());
    // Blanks alone count as empty. The value is read from the dataset and not from `parte`, which
    // has no document.
    const auto falta = [&](const char* campo, const char* interruptorP, const char* interruptorR) {
        return partes[campo].Texto().trimmed().isEmpty() && CampoObrigatorio(visao, interruptorP, interruptorR);
    };
    const bool deCliente = FamiliaDoTipo(visao) == TFamiliaTitulo::Receber;
    // The titles being divided are compared first, so the registry is searched only for a party
    // that none of them has.
    const bool conhecida =
        std::ranges::any_of(origens, [&](const TTitulo& t) { return Iguais(t.Cliente, parte.Cliente); }) ||
        ParteCadastrada(FamiliaDoTipo(visao), parte);
    const QString emBranco = " em Branco você pode definir na Configuração se este campo deve ser Obrigatório !!!";
    // The order is the order in which errors are reported. A party that is in the table though not
    // `conhecida` gets its own notice, ahead of the general one for a party not found, and is
    // refused even where the configuration does not demand a registered party. Rules that test
    // `Visivel` skip fields that the user cannot see to correct.
    const struct {
        bool Errado;
        QString Texto, Campo;
    } regras[] = {
        {!conhecida && Existe(deCliente ? "cliente" : "fornec", "fantasia", parte.Cliente),
         AvisoDeOculta(parte.Cliente), "cliente"},
        {!conhecida && CampoObrigatorio(visao, "clienteobrigatoriop", "ClienteObrigatorioR"),
         (deCliente ? " Cliente ( " : " Fornecedor ( ") + parte.Cliente + " ) não Encontrado !!!", "cliente"},
        {parte.ValorReal == 0 && !parte.DataPagamento.Vazia(), " Valor Realizado em Branco !!!", "valorreal"},
        {parte.ValorPrevisto == 0, " Valor Previsto zerado !!!", "valorprevisto"},
        {parte.ValorPrevisto < 0, " Valor Previsto não pode ser negativo !!!", "valorprevisto"},
        {parte.ValorReal < 0, ", Valores Negativos não são Permitidos !!! ", "valorreal"},
        {partes["datavencimento"].Visivel && parte.DataVencimento.Vazia(), ", Data Vencimento em Branco !!! ",
         "datavencimento"},
        {parte.ValorReal != 0 && parte.DataPagamento.Vazia(), ", Valor Pago sem Data Pagamento !!! ", "datapagamento"},
        {MalPaga(parte), AvisoDaParteMalPaga, "valorreal"},
        {partes["datapagamento"].Visivel && parte.ValorReal != 0 && parte.ClienteConta.trimmed().isEmpty(),
         ", Conta Corrente de um evento concluído não pode ficar em Branco !!!", "clienteconta"},
        // Any other would take that part of the money out of the user's lists.
        {!FiltrarEmpresa(parte.Empresa), ", nome da empresa não cadastrado na tabela de grupo de empresas !!! ",
         "empresa"},
        {falta("custoprincipal", "principalobrigap", "PrincipalObrigaR"), " Centro de Resultado" + emBranco,
         "custoprincipal"},
        {falta("custosecundario", "secundarioobrigap", "SecundarioObrigaR"), " Plano de Contas" + emBranco,
         "custosecundario"},
        {falta("documento", "documentoobrigatoriop", "DocumentoObrigatorioR"), ", Documento em Branco !!!",
         "documento"},
        {falta("datadocumento", "datadocumentoobrigatoriop", "DataDocumentoObrigatorioR"),
         ", Data do Documento em Branco !!!", "datadocumento"},
        {partes["formapagamento"].Visivel && !Existe("formapag", "descricao", parte.FormaPagamento),
         ", Forma de Pagamento não Cadastrada !!!", "formapagamento"},
    };
    // All conditions, with their searches, were worked out when the table was built; this loop
    // only picks the first that failed and names its field.
    for (const auto& [errado, texto, campo] : regras) ExigeNoCampo(!errado, campo, texto);
}

// `Tipo` and `Documento` are not set here and keep their defaults. The company goes through
// MaiusculaSemAspas again, so that it has the same form whether it was typed or proposed. The
// initialisers must follow the order in which TTitulo declares its members.
TTitulo ParteDe(const TRegistro& linha) {
    return {
        .Empresa = MaiusculaSemAspas(linha["empresa"].Texto()),
        .Cliente = linha["cliente"].Texto(),
        .DataDocumento = linha["datadocumento"].Data(),
        .DataVencimento = linha["datavencimento"].Data(),
        .ValorPrevisto = linha["valorprevisto"].Moeda(),
        .DataPagamento = linha["datapagamento"].Data(),
        .ValorReal = linha["valorreal"].Moeda(),
        .CustoPrincipal = linha["custoprincipal"].Texto(),
        .CustoSecundario = linha["custosecundario"].Texto(),
        .FormaPagamento = linha["formapagamento"].Texto(),
        .ClienteConta = linha["clienteconta"].Texto(),
        .NumeroDocumento = linha["numerodocumento"].Texto(),
        .Historico = linha["historico"].Texto(),
    };
}

}  // namespace torvic
