/*
 * Turns marked titles into a receipt and stores what issuing it changes. MontaRecibo refuses
 * unsuitable selections, finds the party's name and document, and gives each title a base value;
 * TRecibo then works out principal, charges and wording from those items. EfetivaRecibo later
 * takes the same receipt, locks its titles and writes the cheque number and the settlements in one
 * transaction. Printed charges are reckoned on the base value, stored ones on the expected value,
 * and ValorDaBaixa reconciles the two.
 */
#include "finance/recibo/recibo.h"

#include "common/clientes/telefones.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/familia.h"
#include "common/titulos/valores.h"
#include "core/conversao/documentos.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/schema/formas.h"
#include "finance/contas/visao.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/nomes.h"
#include "finance/titulos/repetidos.h"
#include "platform/texto.h"
#include "reports/empresa.h"

namespace torvic {
namespace {

/// Together they are what the collection desk asks for, which rounds only their sum.
TAcrescimos AcrescimosDe(TMoeda valor, int dias, const TEncargos& taxas) {
    // Negative rates count as zero. The interest is the rounded total less the rounded fine, so
    // both parts always add up to that total. For 10.20 with a 2% fine and 0.1% a day over 10
    // days, the fine is 0.20 and the total 0.31, which leaves 0.11 of interest; rounded by itself,
    // the interest would be 0.10 and a centavo would be lost.
    const TMoeda multa = std::max(taxas.Multa, TMoeda()), juros = std::max(taxas.Juros, TMoeda()) * dias;
    const TMoeda soMulta = valor.Percentual(multa, 2);
    return {soMulta, valor.Percentual(multa + juros, 2) - soMulta};
}

bool EhDeCliente(const TTitulo& titulo) {
    return FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Receber;
}

/// None when the user may not see it. Branches may each have somebody of that name.
TResultadoPesquisa Cadastro(const QString& tabela, const QString& chave, const TTitulo& titulo,
                            const QStringList& campos) {
    return TResultadoPesquisa(
        Localiza({.Tabela = tabela,
                  .Chaves = {{chave, titulo.Cliente}},
                  .Campos = campos,
                  .Condicao = FichaChamada(tabela, chave, titulo.Cliente, titulo.Empresa).E(Visiveis(tabela))}));
}

/// Empty for a number that was not filled in.
QString Identificado(const char* rotulo, const TValor& documento) {
    const QString numero = PrimeiroNumero({documento.Texto()});
    return numero.isEmpty() ? numero : rotulo + numero;
}

// The CPF wins when both are filled in; with neither, the result is empty.
QString CpfOuCnpj(const TResultadoPesquisa& parte) {
    return PrimeiroPreenchido({Identificado("CPF:", parte["cpf"]), Identificado("CNPJ:", parte["cgc"])});
}

// A client that exists but is hidden from the user gives a blank document, not the false message
// that it is not registered. Recusa must not return, as no value follows it.
QString DocumentoDoCliente(const TTitulo& titulo) {
    if (const auto cliente = Cadastro("cliente", "fantasia", titulo, {"cpf", "cgc"})) return CpfOuCnpj(cliente);
    if (Existe("cliente", "fantasia", titulo.Cliente)) return {};  // hidden
    Recusa(", Cliente [" + titulo.Cliente +
           "] não Cadastrado, use F3 para Pesquisar Clientes. É necessário que o Cliente Esteja Cadastrado para "
           "emissão do Recibo.");
}

/// Its receipt is void should the cheque bounce.
QString ChequeDe(const TTitulo& titulo) {
    const QString& numero = titulo.NumeroDocumento;
    const QString forma = ParaBusca(titulo.FormaPagamento);
    const auto pagoCom = [&](const char* meio) { return forma.contains(meio); };
    // Tested before the word "cheque", so a form that names both a slip and a cheque gives none.
    // The number is looked up without its leading zeros: "000123" is sought as "123".
    if (pagoCom("boleto") || pagoCom("pix") ||
        Existe("fatotitulo",
               {"id_titulo=? and fato='E' and numero=trim(leading '0' from ?)", titulo.Identidade, numero}))
        return {};
    // Whatever fee it has.
    if (pagoCom("cheque")) return numero;
    // For the remaining forms the number passes for a cheque's unless the payment is by card, or a
    // client's title sits in an account that has a nossonumero above zero.
    const bool outroNumero =
        EhDeCartao(titulo.FormaPagamento, titulo.Empresa) ||
        (EhDeCliente(titulo) && Existe("conta", {"clienteconta=? and nossonumero>0", titulo.ClienteConta}));
    return outroNumero ? QString() : numero;
}

// The order decides when a name is registered twice: a visible supplier is used before a member of
// staff, even if its document turns out blank.
QString DocumentoDoFavorecido(const TTitulo& titulo) {
    const QString& nome = titulo.Cliente;
    if (const auto fornecedor = Cadastro("fornec", "fantasia", titulo, {"cpf", "cgc"})) return CpfOuCnpj(fornecedor);
    if (const auto funcionario = Cadastro("vendedor", "nome", titulo, {"cpf"}))
        return Identificado("CPF:", funcionario[0]);
    // A client gets back what was paid too much, perhaps in parts.
    if (titulo.Vinculo.Origem != 0 || titulo.NoGrupo("DT")) {
        if (const auto cliente = Cadastro("cliente", "fantasia", titulo, {"cpf", "cgc"})) return CpfOuCnpj(cliente);
    }
    if (Existe("fornec", "fantasia", nome)) return {};
    Recusa(", Fornecedor / Funcionário [" + nome +
           "] não Cadastrado, use tecla de atalho para Pesquisar. É necessário que esteja cadastrado para emissão do "
           "Recibo.");
}

QString NomeDaParte(std::span<const TTitulo> titulos, const QString& razaoSocial) {
    // One firm may be registered under several names.
    const auto daFirma = [&](const TTitulo& titulo) {
        const auto cliente = Cadastro("cliente", "fantasia", titulo, {"nome"});
        return cliente && Iguais(cliente[0].Texto().trimmed(), razaoSocial.trimmed());
    };
    // If even one title is of another firm, or of a client the user may not see, this falls
    // through to the stricter test that all belong to one party.
    if (!razaoSocial.isEmpty() && EhDeCliente(titulos.back()) && std::ranges::all_of(titulos, daFirma))
        return razaoSocial;
    Exige(TPartesDosTitulos(titulos).SaoUmaSo(),
          ", os eventos marcados são de pessoas diferentes, emita um recibo para cada uma !!!");
    return titulos.back().Cliente;
}

/// The source of a split, and the shares of an apportionment, read as paid while others are owed in their place.
void ExigeQueNadaSeDevaPor(const TTitulo& titulo) {
    // With that mark, it had been paid before the split.
    const bool dividido = titulo.EhOrigemDeDivisao() && !titulo.DocumentoAuxiliar.endsWith('$');
    if (!dividido && titulo.Vinculo.Como != TParentesco::Rateio) return;
    // The other parts of a split are found by the text before the first "{" of the auxiliary
    // document, a share's debt by the identity of the title it came from.
    TSql emSeuLugar = dividido ? TSql{"documentoauxiliar=?", titulo.DocumentoAuxiliar.section('{', 0, 0)}
                               : TSql{"id_titulo=?", titulo.Vinculo.Origem};
    // Visibility chooses the wording and does not filter the rows: a debt the user may not see
    // still blocks the receipt, but its document is not revealed. One row is enough to refuse.
    const TResultado devidos =
        LeSql({"select if(?,concat('[',coalesce(documento,''),']'),'um lançamento que você não vê') from recpag where "
               "? limit 1",
               TSql("true").E(Visiveis("recpag")), emSeuLugar.E(SemPagamento)});
    Exige(devidos.Vazio(), ", o documento [" + titulo.Documento +
                               "] ainda não foi pago: o que se deve por ele está em " + devidos.Valor().Texto() +
                               " !!!");
}

TMoeda ValorDaBaixa(const TRecibo& recibo, const TTitulo& titulo, const TQuitacao& quitacao) {
    TAcrescimos acrescimos =
        AcrescimosDoAtraso(titulo.ValorPrevisto, titulo.DataVencimento, recibo.Hoje, quitacao.Taxas);
    if (!recibo.VariosTitulos()) {
        // An amount that is not what the rates give was put there by the user.
        const TAcrescimos pelasTaxas = recibo.Acrescimos(quitacao.Taxas);
        // Compared with the receipt's own figures, which rest on the base value. With an expected
        // value of 100.00, a base of 110.00 and a 2% fine, an untouched 2.20 stores 2.00, while a
        // typed 5.00 is stored as it is. Fine and interest are judged separately.
        for (const auto parcela : {&TAcrescimos::Multa, &TAcrescimos::Juros}) {
            if (quitacao.Acrescimos.*parcela != pelasTaxas.*parcela) acrescimos.*parcela = quitacao.Acrescimos.*parcela;
        }
    }
    const TMoeda valor = titulo.ValorPrevisto + acrescimos.Multa + acrescimos.Juros;
    if (valor <= 0) throw Erro("O valor da baixa de [" + titulo.Documento + "] deve ser maior que zero.");
    return valor;
}

/// What the money was for: the history or, without one that all titles share, the documents.
QString Referencia(const TRecibo& recibo) {
    // Trimmed and freed of carriage returns, so that histories differing only in line endings
    // count as the same.
    const QString historico = recibo.Ultimo().Historico.trimmed().remove('\r');
    const bool deTodos = std::ranges::all_of(recibo.Itens, [&](const TItemDoRecibo& item) {
        return item.Titulo.Historico.trimmed().remove('\r') == historico;
    });
    QStringList documentos;
    for (const TItemDoRecibo& item : recibo.Itens) documentos << item.Titulo.Documento.trimmed();
    documentos.removeAll("");
    documentos.removeDuplicates();
    if (!historico.isEmpty() && (deTodos || documentos.isEmpty())) return " referente a " + historico;
    if (documentos.isEmpty()) return {};
    // Taken off to go after the "e": 10, 11 and 12 give "10, 11 e 12". Blanks and duplicates are
    // already gone, so several titles of one document use the singular.
    const QString ultimo = documentos.takeLast();
    return documentos.isEmpty() ? " referente ao documento " + ultimo
                                : " referente aos documentos " + documentos.join(", ") + " e " + ultimo;
}

}  // namespace

TAcrescimos AcrescimosDoAtraso(TMoeda valor, TData vencimento, TData hoje, const TEncargos& taxas) {
    // The empty date is tested first, so it never reaches the subtraction; the days passed on are
    // at least 1.
    return vencimento.Vazia() || vencimento >= hoje ? TAcrescimos() : AcrescimosDe(valor, hoje - vencimento, taxas);
}

bool TRecibo::AceitaCheque() const {
    const TTitulo& titulo = Ultimo();
    if (!titulo.DataPagamento.Vazia()) return false;
    if (VariosTitulos()) return true;
    if (titulo.Tipo == TTipoTitulo::Nenhum) return false;
    const TDireitosDaVisao& direitos = VisaoDoTipo(titulo.Tipo).Direitos;
    return Concedido(direitos.Alterar) && Liberado(direitos.Numero);
}

TMoeda TRecibo::Principal() const {
    TMoeda soma;
    for (const TItemDoRecibo& item : Itens) soma += item.Base;
    // Rounded once, after adding: bases of 10.004 and 10.004 make 20.01, not 20.00.
    return soma.Arredondada();
}

TAcrescimos TRecibo::Acrescimos(const TEncargos& taxas) const {
    TAcrescimos soma;
    for (const auto& [titulo, base] : Itens) {
        if (titulo.ValorReal > 0) continue;
        const auto [multa, juros] = AcrescimosDoAtraso(base, titulo.DataVencimento, Hoje, taxas);
        soma.Multa += multa;
        soma.Juros += juros;
    }
    return soma;
}

TAcrescimos TRecibo::AcrescimosDigitados(const TEncargos& taxas) const {
    const TData vencimento = Ultimo().DataVencimento;
    // Five days late counts 5; due tomorrow gives -1, which is raised to 1, as is a missing due
    // date.
    return AcrescimosDe(Itens.back().Base, vencimento.Vazia() ? 1 : std::max(Hoje - vencimento, 1), taxas);
}

QString TRecibo::Declaracao(TMoeda total) const {
    const QString inicio =
        ParaCliente ? "Recebemos de " + Nome : "Eu, " + Nome + ", Recebi de " + TimbreDaEmpresa(Empresa).Nome;
    return inicio + " a importância de " + EmMoeda(total) + " (" + ValorPorExtenso(total) + ")" + Referencia(*this) +
           ".";
}

TRecibo MontaRecibo(std::span<const TTitulo> titulos, TData hoje, const QString& razaoSocial) {
    Exige(!titulos.empty(),
          ", você tem que dar duplo click sobre o Evento que quer emitir Recibo !!!, só é possível emitir um recibo "
          "por vez !!!" +
              QString(MarcarPeloTeclado));
    const TTitulo& ultimo = titulos.back();
    const bool paraCliente = EhDeCliente(ultimo);
    // Counts the titles on the opposite side from the last one, so a single one is enough to
    // refuse.
    Exige(std::ranges::count(titulos, !paraCliente, EhDeCliente) == 0,
          ", os eventos marcados misturam recebimentos e pagamentos, emita um recibo para cada tipo !!!");

    const std::vector<TTitulo> proprios = SemRepetidos({titulos.begin(), titulos.end()});
    // The members are initialised in this order, so a mix of parties is refused before anyone's
    // registration is looked up.
    TRecibo recibo{.Empresa = EmpresaDosTitulos(proprios),
                   .ParaCliente = paraCliente,
                   .Nome = NomeDaParte(titulos, razaoSocial),
                   .Documento = paraCliente ? DocumentoDoCliente(ultimo) : DocumentoDoFavorecido(ultimo),
                   .Hoje = hoje,
                   .Cheque = ChequeDe(ultimo)};
    for (const TTitulo& titulo : proprios) {
        ExigeQueNadaSeDevaPor(titulo);
        recibo.Itens.push_back(
            {titulo, ValorComTaxaAdministracao(titulo.FormaPagamento, titulo.Recno, titulo.ValorEfetivo())});
    }
    // Keeps Itens from ever being empty, which Ultimo() and the other uses of back() rely on.
    Exige(!recibo.Itens.empty(), ", o valor total da transação do cartão só repete outro lançamento de [" +
                                     ultimo.Documento + "], escolha o próprio título !!!");
    return recibo;
}

QStringList DadosDoCliente(const TRecibo& recibo, bool telefoneJuntoAoNome) {
    // Any field read through the lambdas below has to be named here.
    const auto cliente =
        Cadastro("cliente", "fantasia", recibo.Ultimo(),
                 {"nome", "endereco", "numero", "referencia", "bairro", "enderecocob", "complementocobranca",
                  "bairrocob", "foneresidencial", "fonecomercial", "celular", "whatsapp"});
    const auto texto = [&](const char* campo) { return cliente[QString(campo)].Texto(); };
    const auto tem = [&](const char* campo) { return !texto(campo).isEmpty(); };
    const auto telefone = [&](const char* campo) { return PrimeiroNumero({texto(campo)}); };

    QStringList linhas{""};
    if (tem("endereco")) {
        linhas << "Endereço:" + JuntaPreenchidos({texto("endereco"), texto("numero"), texto("referencia")}, ", ")
               << "Bairro:" + texto("bairro");
    }
    if (tem("enderecocob")) {
        // The flag matters only here: without a billing address, the commercial phone appears just
        // in its own line further down.
        linhas << "Nome :" + texto("nome") + (telefoneJuntoAoNome ? " Tel.:" + telefone("fonecomercial") : QString())
               << "Endereço:" + JuntaPreenchidos({texto("enderecocob"), texto("complementocobranca")}, ", ") +
                      " Bairro:" + texto("bairrocob");
    }
    for (const auto& [rotulo, numero] : {std::pair{"Tel. Res:", telefone("foneresidencial")},
                                         {"Tel. Com:", telefone("fonecomercial")},
                                         {"Celular:", CelularDe(texto)}}) {
        if (!numero.isEmpty()) linhas << rotulo + numero;
    }
    return linhas;
}

TData EfetivaRecibo(const TRecibo& recibo, const TQuitacao& quitacao) {
    std::vector<TTitulo> titulos;
    for (const TItemDoRecibo& item : recibo.Itens) titulos.push_back(item.Titulo);
    // For a single open title this is still empty, and stays so unless the loop settles it.
    TData pagamento = recibo.VariosTitulos() ? recibo.Hoje : recibo.Ultimo().DataPagamento;

    TTransacaoDeTitulos transacao;
    // The titles are locked inside the transaction and before any write, so what is changed below
    // is what the receipt was built from.
    const TAcompanhamento familia(transacao, IdentidadesDe(TravaComoVistos(titulos)));
    if (!recibo.VariosTitulos() && recibo.AceitaCheque() && quitacao.Cheque != recibo.Cheque) {
        AlteraTitulo(recibo.Ultimo(), {"numerodocumento=?", quitacao.Cheque});
    }
    for (const TTitulo& titulo : titulos) {
        // Titles already paid or of other codes are passed over without an error, so a receipt may
        // mix settled and open ones.
        if (!quitacao.Baixar || titulo.Pago() || !QStringList{"2", "B", "8"}.contains(titulo.CodigoLido)) continue;
        if (!BaixaTitulo(titulo, recibo.Hoje, ValorDaBaixa(recibo, titulo, quitacao))) throw TTituloMudou(titulo);
        GravaLog("Baixa Pagamento",
                 "Baixa via Recibo, Registro=" + QString::number(titulo.Recno) + " Cliente=" + titulo.Cliente);
        pagamento = recibo.Hoje;
    }
    familia.Conclui();
    // A trial run does all the checks and writes above and then simply does not confirm them, so
    // it meets the same refusals as the real one.
    if (!quitacao.SoConfere) transacao.Confirma();
    return pagamento;
}

}  // namespace torvic
