#include "finance/boletos/nosso_numero.h"

#include <QSet>

#include "base/lotes.h"
#include "common/sessao/alcance.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/conta_do_titulo.h"
#include "common/titulos/fatos.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "db/schema/formas.h"
#include "finance/boletos/donos_de_numeros.h"
#include "finance/boletos/emissor.h"
#include "finance/boletos/numeros_livres.h"
#include "finance/boletos/pagador.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

constexpr std::size_t PorComando = 500;

const QString ApagueONumero = "apague-o do título em aberto para que receba outro";

void ExigeContaDeposito(const std::vector<TTitulo>& titulos) {
    for (const TTitulo& titulo : titulos) {
        if (!titulo.ClienteConta.trimmed().isEmpty()) continue;
        throw Erro(", o título [" + titulo.Documento + "] de [" + titulo.Cliente +
                   "] está sem conta. Preencha a Conta Depósito dele !!!");
    }
}

void ExigeFormasDeBoleto(const std::vector<TTitulo>& titulos) {
    const TResultado proibida =
        LeSql({"select formapagamento,documento,cliente from recpag where recno in (?) and not coalesce((select not "
               "usarboleto<=>'N' and not ativo<=>'N' from formapag where descricao=recpag.formapagamento order by ? "
               "limit 1),0) order by recno limit 1",
               RecnosDe(titulos), FormasParaAEmpresa("recpag.empresa")});
    if (proibida.Vazio()) return;
    // No list has a column for it.
    const TLinha titulo = proibida.Primeira();
    const QString forma = titulo[0].Texto().trimmed(),
                  qual = "título [" + titulo[1].Texto() + "] de [" + titulo[2].Texto() + "]";
    if (forma.isEmpty()) throw Erro(", o " + qual + " está sem Forma de Pagamento. Preencha-a !!!");
    throw Erro(" forma de pagamento " + forma + " não autorizada para geração de boleto !!!\n\nÉ a do " + qual + ".");
}

/// A client who pays by slip owes what a card's operator would have kept, also by one that is out already.
void ExigeValorSemCartao(const std::vector<TTitulo>& titulos) {
    std::vector<qint64> recnos;
    for (const TTitulo& titulo : titulos)
        if (titulo.ValorComTaxa > titulo.ValorPrevisto) recnos.push_back(titulo.Recno);
    const TResultado noCartao =
        LeSql({"select documento,formapagamento from recpag where recno in (?) and ? order by recno limit 1", recnos,
               PagoSemBoleto("recpag")});
    if (noCartao.Vazio()) return;
    const TLinha titulo = noCartao.Primeira();
    throw Erro(", do valor do título [" + titulo[0].Texto() + "] foi abatida a taxa de " + titulo[1].Texto() +
               ". Troque antes a Forma de Pagamento dele, e o programa oferece voltar ao valor inteiro !!!");
}

/// As a return gives it back: without leading zeros. Empty for a title that has none yet.
QString NumeroDe(const TTitulo& titulo) {
    return ParaQt(SemZerosAEsquerda(Aparado(titulo.NumeroDocumento.toStdString())));
}

/// What names a title in a refusal. Nothing tells of one that the user may not see.
TSql NomeDoDono(const QString& tabela) {
    return {"if(?,concat('do documento [',coalesce(documento,''),'] de ',coalesce(cliente,'')),'de outro título')",
            TSql("true").E(Visiveis(tabela))};
}

[[noreturn]] void RecusaNumero(const QString& numero, const QString& dono, const QString& conselho) {
    throw Erro(", o número de boleto " + numero + " já é " + dono + "; " + conselho + " !!!");
}

/// Refuses with the first of the numbers that a title of one of these types holds.
void ExigeSemDono(const TContasDoBanco& numeracao, const QStringList& numeros,
                  std::initializer_list<TTipoTitulo> presentes, const QString& conselho) {
    if (numeros.isEmpty()) return;
    for (const auto& [tabela, daConta] : DonosDeNumeros(numeracao, presentes)) {
        const TResultado dono = LeSql({"select numerodocumento,? from ? where numerodocumento in (?) and ? limit 1",
                                       NomeDoDono(tabela), Identificador(tabela), numeros, daConta});
        if (dono.Vazio()) continue;
        const TLinha linha = dono.Primeira();
        RecusaNumero(linha[0].Texto(), linha[1].Texto(), conselho);
    }
}

/// Titles that were typed or copied with a number must not share it: the payment of one would settle the other.
void ExigeNumerosUnicos(const TContasDoBanco& numeracao, const QStringList& numeros) {
    ExigeSemDono(numeracao, numeros, {Recebido, Perdido}, ApagueONumero);
    const TSql documento{"if(?,concat('[',coalesce(documento,''),']'),'um que você não vê')",
                         TSql("true").E(Visiveis("recpag"))};
    const TResultado repetido =
        LeSql({"select numerodocumento,min(?),max(?) from recpag where numerodocumento in (?) and ? group by "
               "numerodocumento having count(*)>1 limit 1",
               documento, documento, numeros, TituloDaConta(numeracao.Titulos("recpag"), {Receber})});
    if (repetido.Vazio()) return;
    const TLinha linha = repetido.Primeira();
    throw Erro(", os documentos " + linha[1].Texto() + " e " + linha[2].Texto() + " têm o mesmo número de boleto, " +
               linha[0].Texto() + "; apague o número de um deles para que receba outro !!!");
}

/// Those of the numbers under which their title has no slip yet. A second copy is right whatever cheque or card has its
/// number.
QStringList SemBoleto(const std::vector<TTitulo>& titulos, const QStringList& numeros) {
    const QMultiHash<qint64, QString> emitidos = BoletosEmitidos(IdentidadesDe(titulos));
    const QSet<QString> proprios(numeros.begin(), numeros.end());
    QStringList novos;
    for (const TTitulo& titulo : titulos) {
        const QString& numero = titulo.NumeroDocumento;
        if (proprios.contains(numero) && !emitidos.contains(titulo.Identidade, numero)) novos << numero;
    }
    return novos;
}

/// Refuses a number under which another title's slip is out, though that title has another number or account by now. A
/// deleted one may have been entered anew, and then has the slip's document and value.
void ExigeSemBoletoDeOutro(const TTitulo& titulo, const std::vector<TFatoDeTitulo>& boletos) {
    std::vector<qint64> donos;
    for (const TFatoDeTitulo& boleto : boletos) donos.push_back(boleto.Titulo);
    for (const char* tabela : {"recpag", "hstconta", "hstcobra"}) {
        const TResultado dono =
            LeSql({"select ? from ? where id_titulo in (?) limit 1", NomeDoDono(tabela), Identificador(tabela), donos});
        if (!dono.Vazio()) RecusaNumero(titulo.NumeroDocumento, dono.Valor().Texto(), ApagueONumero);
    }
    const QString& documento = boletos.back().Documento;
    const TMoeda valor = boletos.back().Valor;
    if ((documento.isEmpty() || Iguais(documento, titulo.Documento.trimmed())) &&
        (valor == 0 || IguaisEmCentavos(valor, titulo.ValorDevido()))) {
        return;
    }
    // Nobody can tell any more whether the user could see it.
    const QString qual = Visiveis("recpag").Vazio()
                             ? (documento.isEmpty() ? documento : " [" + documento + "]") + ", de " + Formatada(valor)
                             : QString();
    throw Erro(", o número de boleto " + titulo.NumeroDocumento + ", do documento [" + titulo.Documento +
               "], já foi de um título excluído" + qual + ", e esse boleto ainda pode ser pago; " + ApagueONumero +
               " !!!");
}

/// Remembers the slips of these titles that are not known yet. One that was corrected after its first copy may have
/// been remitted as it is now: returns then name its new document and value. Those whose numbers are `proprios` went
/// out from another program or installation, nobody knows when.
void AnotaEmissao(const TTransacaoDeTitulos& transacao, const TContaBancaria& conta, const TContasDoBanco& numeracao,
                  const std::vector<TTitulo>& titulos, const QSet<QString>& proprios, TData hoje) {
    QHash<QString, std::vector<TFatoDeTitulo>> conhecidos;
    const QStringList numeros = TextosDe(titulos, &TTitulo::NumeroDocumento);
    for (qsizetype i = 0; i < numeros.size(); i += PorComando) {
        for (const TFatoDeTitulo& fato :
             FatosDosBoletos(numeros.mid(i, PorComando), numeracao.Recnos, {TFato::Emissao}))
            conhecidos[fato.Numero].push_back(fato);
    }
    std::vector<TFatoDeTitulo> novos;
    for (const TTitulo& titulo : titulos) {
        const std::vector<TFatoDeTitulo> boletos = conhecidos.value(titulo.NumeroDocumento);
        const auto dele = [&](const TFatoDeTitulo& boleto) { return boleto.Titulo == titulo.Identidade; };
        const auto comoEsta = [&](const TFatoDeTitulo& boleto) {
            return dele(boleto) && IguaisEmCentavos(boleto.Valor, titulo.ValorDevido()) &&
                   Iguais(boleto.Documento, titulo.Documento);
        };
        if (std::ranges::any_of(boletos, comoEsta)) continue;
        if (!boletos.empty() && std::ranges::none_of(boletos, dele)) ExigeSemBoletoDeOutro(titulo, boletos);
        novos.push_back({.Titulo = titulo.Identidade,
                         .Fato = TFato::Emissao,
                         .Conta = conta.Recno(),
                         .Numero = titulo.NumeroDocumento,
                         .Data = proprios.contains(titulo.NumeroDocumento) ? TData() : hoje,
                         .Valor = titulo.ValorDevido(),
                         .Documento = titulo.Documento});
    }
    AnotaFatos(transacao, novos);
}

/// Takes the number off the titles that brought it from another account, whose slip it stays. Here it may have been
/// given to anybody. An account that was deleted may have been entered anew as this one, unless the slip went to
/// another bank. Of one that another installation issued, nothing but that bank is known.
void LargaNumerosDeOutraConta(const TContasDoBanco& numeracao, int banco, std::vector<TTitulo>& titulos) {
    std::vector<qint64> numerados;
    for (const TTitulo& titulo : titulos)
        if (!NumeroDe(titulo).isEmpty()) numerados.push_back(titulo.Identidade);
    QSet<qint64> deOutra;
    for (const auto lote : EmLotes(std::span(numerados), PorComando)) {
        for (const qint64 titulo :
             LeSql({"select t.id_titulo from recpag t left join fatotitulo f on f.id_titulo=t.id_titulo and "
                    "f.fato='E' and f.numero=t.numerodocumento left join conta c on c.recno=f.id_conta left join "
                    "fatotitulo g on g.id_titulo=t.id_titulo and g.fato=? and g.numero=t.numerodocumento where "
                    "t.id_titulo in (?) group by t.id_titulo having coalesce(sum(f.id_conta in (?)),0)=0 and "
                    "(count(c.recno)>0 or sum(g.documento+0=?)=0)",
                    LetraDe(TFato::Remessa), lote, numeracao.Recnos, banco})
                 .Inteiros())
            deOutra << titulo;
    }
    for (TTitulo& titulo : titulos)
        if (deOutra.contains(titulo.Identidade)) titulo.NumeroDocumento.clear();
}

void GravaNumeros(const std::vector<std::pair<qint64, QString>>& novos) {
    for (const auto lote : EmLotes(std::span(novos), PorComando)) {
        std::vector<qint64> recnos;
        QStringList numeros;
        for (const auto& [recno, numero] : lote) {
            recnos.push_back(recno);
            numeros << numero;
        }
        GravaSql({"update recpag set numerodocumento=elt(field(recno,?),?),? where recno in (?)", recnos, numeros,
                  MomentoDoBoleto(), recnos});
    }
}

/// A title that gets another slip may still have the lot in which its former one was remitted. With that lot nobody
/// would remit the new one, which could then not be paid. Another installation may have issued the former one.
void TiraDoLoteAnterior(const std::vector<qint64>& comNovoBoleto) {
    for (const auto alguns : EmLotes(std::span(comNovoBoleto), PorComando)) {
        GravaSql(
            {"update recpag set loteconta=null where recno in (?) and loteconta is not null and exists (select 1 from "
             "fatotitulo f where f.id_titulo=recpag.id_titulo and (f.fato=? or f.fato=? and f.numero>''))",
             alguns, LetraDe(TFato::Emissao), LetraDe(TFato::BoletoNaTroca)});
    }
}

/// `proprios` are the numbers that some of the titles have already.
void Numera(const TContaBancaria& conta, const TContasDoBanco& numeracao, std::vector<TTitulo>& titulos,
            const QStringList& proprios) {
    std::vector<int> anos;
    for (const TTitulo& titulo : titulos)
        if (NumeroDe(titulo).isEmpty()) anos.push_back(titulo.DataDocumento.Ano());
    if (!anos.empty() && Iguais(conta.Texto("ativa"), "N")) {
        throw Erro(
            ", a conta [" + conta.Nome() +
            "] está inativa e só emite segundas vias. Troque a Conta Depósito dos títulos, ou ative a conta !!!");
    }
    const QStringList livres = NumerosLivres(conta, numeracao, anos, {proprios.begin(), proprios.end()});

    std::vector<std::pair<qint64, QString>> novos;
    std::vector<qint64> comNovoBoleto;
    qint64 ultimo = 0;
    auto livre = livres.begin();
    for (TTitulo& titulo : titulos) {
        if (NumeroDe(titulo).isEmpty()) comNovoBoleto.push_back(titulo.Recno);
        const QString numero = NumeroDe(titulo).isEmpty() ? *livre++ : NumeroDe(titulo);
        if (numero != titulo.NumeroDocumento) novos.emplace_back(titulo.Recno, numero);
        titulo.NumeroDocumento = numero;
    }
    if (!novos.empty()) ExigeDireitoDeRegistrar();
    GravaNumeros(novos);
    TiraDoLoteAnterior(comNovoBoleto);
    for (const QString& numero : livres) ultimo = std::max(ultimo, numero.toLongLong());
    if (ultimo > conta.Numero("nossonumero"))
        GravaSql({"update conta set nossonumero=? where recno=?", ultimo, conta.Recno()});
}

/// Banks ask for the document's date, and one has its year in the barcode: once used, it has to stay.
void DataOsSemEmissao(std::vector<TTitulo>& titulos, TData hoje) {
    std::vector<qint64> recnos;
    for (TTitulo& titulo : titulos) {
        if (!titulo.DataDocumento.Vazia()) continue;
        titulo.DataDocumento = hoje;
        recnos.push_back(titulo.Recno);
    }
    if (recnos.empty()) return;
    ExigeDireitoDeRegistrar();
    GravaSql({"update recpag set datadocumento=?,? where recno in (?)", hoje, MomentoDaAlteracao, recnos});
}

TContaBancaria ContaQueEmite(const std::vector<TTitulo>& titulos) {
    const QString& nome = titulos.front().ClienteConta;
    std::vector<qint64> contas = LeSql({"select recno from conta where clienteconta=?", nome}).Inteiros();
    if (contas.size() > 1) {
        contas = LeSql({"select distinct ? from recpag where id_titulo in (?)", ContaDoTitulo("recpag"),
                        IdentidadesDe(titulos)})
                     .Inteiros();
    }
    return TContaBancaria::DosTitulos(nome, contas);
}

TBoleto BoletoDe(const TTitulo& titulo, const TContaBancaria& conta, const TPagador& pagador) {
    return {.Conta = titulo.ClienteConta,
            .IdConta = conta.Recno(),
            .Empresa = titulo.Empresa,
            .Cliente = titulo.Cliente,
            .Documento = titulo.Documento,
            .Numero = titulo.NumeroDocumento,
            .Nf = titulo.Nf,
            .Emissao = titulo.DataDocumento,
            .Vencimento = titulo.DataVencimento,
            .Valor = titulo.ValorDevido(),
            .Complemento = pagador.Descricao};
}

}  // namespace

void ReservaNumeros(TTransacaoDeTitulos& transacao, const TTitulo& modelo, const QStringList& numeros) {
    const QString conselho = "nesta conta, deixe que o botão Boleto numere os títulos";
    const TLinha linha =
        TravaComIrmas(transacao, LeSql({"select * from conta where clienteconta=? and nossonumero>0 order by ? limit 1",
                                        modelo.ClienteConta, ContasParaAEmpresa({"?", modelo.Empresa})})
                                     .Primeira());
    const TContasDoBanco numeracao(ContasIrmas(linha));
    ExigeSemDono(numeracao, numeros, {Receber, Recebido, Perdido}, conselho);
    if (const auto fatos = FatosDosBoletos(numeros, numeracao.Recnos, {TFato::Emissao}); !fatos.empty())
        throw Erro(", o número de boleto " + fatos.front().Numero + " já foi usado; " + conselho + " !!!");
    const qint64 ultimo = linha["nossonumero"].Texto().toLongLong(), primeiro = numeros.value(0).toLongLong();
    if (primeiro > 0 && primeiro <= ultimo) {
        throw Erro(", o número de boleto " + numeros.first() + " já foi usado; " + conselho + " !!!");
    }
    // Further on than the account has got, the slip is a branch's, which goes on from there.
    if (primeiro > ultimo + 1 && Existe("fatotitulo", {"id_titulo=? and fato=? and numero=?", modelo.Identidade,
                                                       LetraDe(TFato::BoletoNaTroca), modelo.NumeroDocumento})) {
        throw Erro(", o número de boleto " + numeros.first() + " é da filial; " + conselho + " !!!");
    }
    if (primeiro == ultimo + 1)
        GravaSql({"update conta set nossonumero=? where recno=?", numeros.last(), linha["recno"]});
}

QString AvisoDeBoletos(std::span<const TTitulo> titulos) {
    std::vector<qint64> identidades;
    for (const TTitulo& titulo : titulos)
        if (titulo.AReceber()) identidades.push_back(titulo.Identidade);
    QStringList contas = TextosDe(titulos, &TTitulo::ClienteConta);
    contas.removeDuplicates();
    const QMultiHash<qint64, TBoletoComConta> emitidos =
        BoletosComConta(identidades, contas.size() == 1 ? contas.first() : QString());
    const QMultiHash<qint64, QString> todos = BoletosEmitidos(identidades);
    const std::vector<qint64> semBoleto = SemNumeroDeBoleto(identidades);
    QStringList boletos;
    for (const TTitulo& titulo : titulos) {
        if (titulo.Tipo != Receber || titulo.Pago()) continue;
        QStringList numeros = TextosDe(emitidos.values(titulo.Identidade), &TBoletoComConta::Texto);
        // A number that was typed may be that of a slip from elsewhere.
        const QString numero = titulo.NumeroDocumento.trimmed();
        if (numeros.isEmpty() && !todos.contains(titulo.Identidade, numero) &&
            std::ranges::find(semBoleto, titulo.Identidade) == semBoleto.end()) {
            numeros << numero;
        }
        numeros.removeAll(QString());
        if (!numeros.isEmpty()) boletos << titulo.Documento + " (" + numeros.join(", ") + ")";
    }
    if (boletos.isEmpty()) return {};
    return "Têm número de boleto: " + OsPrimeiros(boletos, 10) +
           ". O cliente ainda pode pagar esses boletos, e o retorno não dará baixa: peça a baixa deles ao banco.";
}

std::vector<qint64> SemNumeroDeBoleto(const std::vector<qint64>& titulos) {
    return LeSql({"select id_titulo from recpag where id_titulo in (?) and ?", titulos, PagoSemBoleto("recpag")})
        .Inteiros();
}

std::vector<TBoleto> NumeraBoletos(std::vector<TTitulo> titulos) {
    std::erase_if(titulos, [](const TTitulo& t) { return t.Tipo != Receber || t.Pago(); });
    const QStringList contas = TextosDe(titulos, &TTitulo::ClienteConta);
    ExigeContaDeposito(titulos);
    ExigeUmaSoConta(contas);
    ExigeFormasDeBoleto(titulos);
    ExigeValorSemCartao(titulos);
    const TDataHora agora = DataHoraServidor();

    TTransacaoDeTitulos transacao;
    const TContaBancaria conta = TContaBancaria::Trava(transacao, ContaQueEmite(titulos));
    TEmissor emissor(conta, agora);
    // Another workstation may have numbered or moved them since they were read.
    titulos = TravaTitulos(titulos);
    ExigeUmaSoConta(TextosDe(titulos, &TTitulo::ClienteConta) << contas.first());
    if (ContaQueEmite(titulos).Recno() != conta.Recno()) throw TTituloMudou(titulos.front());
    const TContasDoBanco numeracao(ContasIrmas(conta.Linha()));
    LargaNumerosDeOutraConta(numeracao, emissor.Motor.Banco->Numero, titulos);
    const TPagadores pagadores(TextosDe(titulos, &TTitulo::Cliente));
    QStringList proprios;
    for (const TTitulo& titulo : titulos) {
        if (!NumeroDe(titulo).isEmpty()) proprios << NumeroDe(titulo);
    }
    DataOsSemEmissao(titulos, agora.Data);
    Numera(conta, numeracao, titulos, proprios);

    std::vector<TBoleto> boletos;
    boletos.reserve(titulos.size());
    for (const TTitulo& titulo : titulos) {
        const TPagador& pagador = pagadores.De(titulo.Cliente, titulo.Empresa);
        boletos.push_back(BoletoDe(titulo, conta, pagador));
        emissor.Adiciona(boletos.back(), pagador.Sacado);
        emissor.Motor.ListadeBoletos.clear();
    }
    ExigeNumerosUnicos(numeracao, SemBoleto(titulos, proprios));
    AnotaEmissao(transacao, conta, numeracao, titulos, {proprios.begin(), proprios.end()}, agora.Data);
    transacao.Confirma();
    return boletos;
}

}  // namespace torvic
