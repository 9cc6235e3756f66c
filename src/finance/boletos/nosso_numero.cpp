#include "finance/boletos/nosso_numero.h"

#include <QSet>

#include "base/lotes.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "finance/boletos/emissor.h"
#include "finance/boletos/pagador.h"
#include "platform/sql/blob.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

constexpr std::size_t PorComando = 500;

void ExigeContaDeposito(const std::vector<TTitulo>& titulos) {
    for (const TTitulo& titulo : titulos) {
        if (!titulo.ClienteConta.trimmed().isEmpty()) continue;
        throw Erro(", o título [" + titulo.Documento + "] de [" + titulo.Cliente +
                   "] está sem conta. Preencha a Conta Depósito dele !!!");
    }
}

void ExigeFormasDeBoleto(const std::vector<TTitulo>& titulos) {
    QSet<QString> permitidas;
    for (const TLinha& forma : LeSql("select descricao from formapag where not usarboleto<=>'N' and not ativo<=>'N'")) {
        permitidas << ChaveDoNome(forma[0].Texto());
    }
    for (const TTitulo& titulo : titulos) {
        if (permitidas.contains(ChaveDoNome(titulo.FormaPagamento))) continue;
        throw Erro(" forma de pagamento " + titulo.FormaPagamento + " não autorizada para geração de boleto !!!");
    }
}

/// As a return gives it back: without leading zeros. Empty for a title that has none yet.
QString NumeroDe(const TTitulo& titulo) {
    return ParaQt(SemZerosAEsquerda(Aparado(titulo.NumeroDocumento.toStdString())));
}

/// The tables whose rows hold the account's numbers, each with its condition. `presentes` are the types that count in
/// `recpag`. The slip of a title that an agreement replaced is still with the payer.
std::vector<std::pair<const char*, TSql>> Donos(const QString& conta, std::initializer_list<TTipoTitulo> presentes) {
    return {{"recpag", TituloDaConta(conta, presentes)},
            {"hstconta", TituloDaConta(conta, {Receber, Recebido, Perdido})},
            {"hstcobra", TSql{"clienteconta=?", conta}}};
}

/// The first `quantos` numbers after the account's last that no title, present, archived or replaced, holds.
QStringList NumerosLivres(const TContaBancaria& conta, qsizetype quantos, QSet<QString> usados) {
    const auto donos = Donos(conta.Nome(), {Receber, Recebido, Perdido});
    QStringList livres;
    for (qint64 ultimo = conta.Numero("nossonumero"); livres.size() < quantos;) {
        QStringList candidatos;
        for (std::size_t i = 0; i < PorComando; ++i) candidatos << QString::number(++ultimo);
        for (const auto& [tabela, daConta] : donos) {
            const TSql consulta{"select numerodocumento from ? where numerodocumento in (?) and ?",
                                Identificador(tabela), candidatos, daConta};
            for (const QString& numero : LeSql(consulta).Textos()) usados << numero.trimmed();
        }
        for (const QString& numero : candidatos) {
            if (livres.size() < quantos && !usados.contains(numero)) livres << numero;
        }
    }
    return livres;
}

/// Refuses with the first of the numbers that a title of one of these types holds.
void ExigeSemDono(const QString& conta, const QStringList& numeros, std::initializer_list<TTipoTitulo> presentes,
                  const QString& conselho) {
    if (numeros.isEmpty()) return;
    for (const auto& [tabela, daConta] : Donos(conta, presentes)) {
        const TResultado dono =
            LeSql({"select numerodocumento,documento,cliente from ? where numerodocumento in (?) and ? and not "
                   "historico<=>? limit 1",
                   Identificador(tabela), numeros, daConta, ParaBlob(HistoricoDosJuros)});
        if (dono.Vazio()) continue;
        const TLinha linha = dono.Primeira();
        throw Erro(", o número de boleto " + linha[0].Texto() + " já é do documento [" + linha[1].Texto() + "] de " +
                   linha[2].Texto() + "; " + conselho + " !!!");
    }
}

/// Titles that were typed or copied with a number must not share it: the payment of one would settle the other.
void ExigeNumerosUnicos(const TContaBancaria& conta, const QStringList& numeros) {
    ExigeSemDono(conta.Nome(), numeros, {Recebido, Perdido}, "apague-o do título em aberto para que receba outro");
    const TResultado repetido = LeSql(
        {"select numerodocumento,min(documento),max(documento) from recpag where numerodocumento in (?) and ? group by "
         "numerodocumento having count(*)>1 limit 1",
         numeros, TituloDaConta(conta.Nome(), {Receber})});
    if (repetido.Vazio()) return;
    const TLinha linha = repetido.Primeira();
    throw Erro(", os documentos [" + linha[1].Texto() + "] e [" + linha[2].Texto() +
               "] têm o mesmo número de boleto, " + linha[0].Texto() +
               "; apague o número de um deles para que receba outro !!!");
}

void GravaNumeros(const std::vector<std::pair<qint64, QString>>& novos) {
    for (const auto lote : EmLotes(std::span(novos), PorComando)) {
        std::vector<qint64> recnos;
        QStringList numeros;
        for (const auto& [recno, numero] : lote) {
            recnos.push_back(recno);
            numeros << numero;
        }
        GravaSql(
            {"update recpag set numerodocumento=elt(field(recno,?),?) where recno in (?)", recnos, numeros, recnos});
    }
}

/// `proprios` are the numbers that some of the titles have already.
void Numera(const TContaBancaria& conta, std::vector<TTitulo>& titulos, const QStringList& proprios) {
    const qsizetype faltam = std::ssize(titulos) - proprios.size();
    const QStringList livres = NumerosLivres(conta, faltam, {proprios.begin(), proprios.end()});

    std::vector<std::pair<qint64, QString>> novos;
    auto livre = livres.begin();
    for (TTitulo& titulo : titulos) {
        const QString numero = NumeroDe(titulo).isEmpty() ? *livre++ : NumeroDe(titulo);
        if (numero != titulo.NumeroDocumento) novos.emplace_back(titulo.Recno, numero);
        titulo.NumeroDocumento = numero;
    }
    if (!novos.empty()) ExigeDireitoDeRegistrar();
    GravaNumeros(novos);
    if (faltam > 0) GravaSql({"update conta set nossonumero=? where recno=?", livres.last(), conta.Recno()});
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
    GravaSql({"update recpag set datadocumento=? where recno in (?)", hoje, recnos});
}

TBoleto BoletoDe(const TTitulo& titulo, const TPagador& pagador) {
    return {.Conta = titulo.ClienteConta,
            .Cliente = titulo.Cliente,
            .Documento = titulo.Documento,
            .Numero = titulo.NumeroDocumento,
            .Nf = titulo.Nf,
            .Emissao = titulo.DataDocumento,
            .Vencimento = titulo.DataVencimento,
            .Valor = titulo.ValorPrevisto,
            .Complemento = pagador.Descricao};
}

}  // namespace

void ReservaNumeros(const TTransacaoDeTitulos&, const QString& conta, const QStringList& numeros) {
    const QString conselho = "nesta conta, deixe que o botão Boleto numere os títulos";
    ExigeSemDono(conta, numeros, {Receber, Recebido, Perdido}, conselho);
    const TLinha linha =
        LeSql({"select recno,nossonumero from conta where clienteconta=? and nossonumero>0 order by recno for update",
               conta})
            .Primeira();
    const qint64 ultimo = linha["nossonumero"].Texto().toLongLong(), primeiro = numeros.value(0).toLongLong();
    if (primeiro > 0 && primeiro <= ultimo) {
        throw Erro(", o número de boleto " + numeros.first() + " já foi usado; " + conselho + " !!!");
    }
    if (primeiro == ultimo + 1)
        GravaSql({"update conta set nossonumero=? where recno=?", numeros.last(), linha["recno"]});
}

TSql TituloDaConta(const QString& conta, std::initializer_list<TTipoTitulo> tipos) {
    QStringList codigos;
    for (const TTipoTitulo tipo : tipos) codigos += CodigosDoTipo(tipo);
    // A split's sources are "DISTRIBUIDO" too, with "{M}" in their link. Old rows have no link, only their document.
    const TSql copia{
        "tipolancamento<=>? and concat(tipo) in (?) and if(documentoauxiliar<>'',locate('{M}',documentoauxiliar)=0,"
        "left(documento,3)<=>'RT-' or right(documento,2)<=>'-D')",
        Lancamento::Distribuido, CodigosDoTipo(Recebido)};
    // The concat keeps the server on the index of the numbers, and off that of the types.
    return {"clienteconta=? and concat(tipo) in (?) and not (?)", conta, codigos, copia};
}

std::vector<TBoleto> NumeraBoletos(std::vector<TTitulo> titulos) {
    std::erase_if(titulos, [](const TTitulo& t) { return t.Tipo != Receber || t.Pago(); });
    const QStringList contas = TextosDe(titulos, &TTitulo::ClienteConta);
    ExigeContaDeposito(titulos);
    ExigeUmaSoConta(contas);
    ExigeFormasDeBoleto(titulos);
    const TDataHora agora = DataHoraServidor();

    TTransacaoDeTitulos transacao;
    const TContaBancaria conta = TContaBancaria::Trava(transacao, contas.first());
    TEmissor emissor(conta, agora);
    // Another workstation may have numbered or moved them since they were read.
    titulos = TravaTitulos(titulos);
    ExigeUmaSoConta(TextosDe(titulos, &TTitulo::ClienteConta) << contas.first());
    const TPagadores pagadores(TextosDe(titulos, &TTitulo::Cliente));
    QStringList proprios;
    for (const TTitulo& titulo : titulos) {
        if (!NumeroDe(titulo).isEmpty()) proprios << NumeroDe(titulo);
    }
    Numera(conta, titulos, proprios);
    DataOsSemEmissao(titulos, agora.Data);

    std::vector<TBoleto> boletos;
    for (const TTitulo& titulo : titulos) {
        const TPagador& pagador = pagadores.De(titulo.Cliente);
        boletos.push_back(BoletoDe(titulo, pagador));
        emissor.Adiciona(boletos.back(), pagador.Sacado);
        emissor.Motor.ListadeBoletos.clear();
    }
    ExigeNumerosUnicos(conta, proprios);
    transacao.Confirma();
    return boletos;
}

}  // namespace torvic
