/*
 * Prints numbered slips of one account, writes their remittance file and warns where a slip and
 * its title no longer agree. ContaDe finds the account from the slips, PorEmpresa groups them by
 * company, TPagadores supplies the payers and a TEmissor fills the engine from which pages or file
 * are made. The state shared between calls is in the facts of titles: GravaRemessa records how
 * each slip went to the bank, and the checks later compare that record with the title of now. In
 * those checks the latest fact of a slip decides, so facts must be read oldest first. ContaDe
 * needs at least one slip, and so does whatever calls it.
 */
#include "finance/boletos/saidas.h"

#include <QRegularExpression>
#include <map>

#include "boleto/banks/bancos.h"
#include "boleto/print/impressao_relatorio.h"
#include "common/titulos/fatos.h"
#include "common/titulos/valores.h"
#include "core/conversao/textos.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "finance/boletos/donos_de_numeros.h"
#include "finance/boletos/emissor.h"
#include "finance/boletos/pagador.h"
#include "finance/boletos/parcelas.h"
#include "platform/maiusculas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Joining and splitting again breaks up texts that hold several lines themselves, and blank ones
// drop out: {"A\nB", "", " C "} gives A, B and C. Callers can therefore pass optional texts
// without testing them.
boleto::TLinhas LinhasDe(const QStringList& textos) {
    boleto::TLinhas linhas;
    for (const QString& linha : textos.join('\n').split('\n')) {
        if (!linha.trimmed().isEmpty()) linhas.push_back(linha.trimmed().toStdString());
    }
    return linhas;
}

// If several rows of `banco` share the description, the one with the lowest recno gives the text.
QString ObservacaoDoBanco(const TContaBancaria& conta) {
    return LeSql({"select instrucao from banco where descricao=? order by recno limit 1", conta.Texto("nomebanco")})
        .Valor()
        .Texto();
}

/// The engine takes accents off last, when a record is already in upper case: "São" would go out as "SaO".
void TiraAcentosDe(boleto::TMotorBoleto& motor) {
    const auto tira = [](std::string& texto) { texto = TiraAcentos(ParaQt(texto)).toStdString(); };
    // `dono` is generic, so anything with these four address fields fits. The name comes apart
    // because it is called Nome, NomeSacado or NomeAvalista.
    const auto tiraDe = [&](std::string& nome, auto& dono) {
        for (std::string* texto : {&nome, &dono.Logradouro, &dono.Complemento, &dono.Bairro, &dono.Cidade})
            tira(*texto);
    };
    tiraDe(motor.Cedente.Nome, motor.Cedente);
    for (boleto::TTitulo& titulo : motor.ListadeBoletos) {
        tira(titulo.NumeroDocumento);
        tiraDe(titulo.Sacado->NomeSacado, *titulo.Sacado);
        tiraDe(titulo.Sacado->SacadoAvalista.NomeAvalista, titulo.Sacado->SacadoAvalista);
        std::ranges::for_each(titulo.Textos->Mensagem, tira);
    }
}

/// A record keeps the start of a long document, and all of ours start alike: "AT-00000123/a0-F02" goes as "123/A0-F02".
void AbreviaDocumentos(boleto::TMotorBoleto& motor) {
    static const QRegularExpression Zeros(R"(\b0+(?=\d))"), Separador("^[-/. ]+");
    // The 400 layout takes 10 characters whatever the bank; otherwise the bank states its own
    // width.
    const int largura = motor.LayoutRemessa == boleto::c400 ? 10 : motor.Banco->TamanhoNumeroDocumento;
    for (boleto::TTitulo& titulo : motor.ListadeBoletos) {
        QString documento = ParaQt(titulo.NumeroDocumento).trimmed();
        // A document that fits goes out untouched, leading zeros included.
        if (documento.size() <= largura) continue;
        // Zeros go first, so that they take no room from the digits that count, then the end is
        // kept, and last a separator that the cut left in front goes. At width 10,
        // "AT-00000012/a0-F02" becomes "AT-12/a0-F02", then "-12/a0-F02", then "12/a0-F02". The
        // zeros of "a0" and "F02" stay, as they follow a letter.
        titulo.NumeroDocumento = documento.remove(Zeros).right(largura).remove(Separador).toStdString();
    }
}

/// A record keeps the start of an address, and a long street would push the number of the house out of it. That of a
/// billing address stands behind its street.
void EncurtaRuas(boleto::TMotorBoleto& motor, int largura) {
    // Only a last part that begins with a digit counts as the number: "Rua A, 12 fundos" gives "12
    // fundos", while "Rua A, 12, bloco B" does not match and keeps its street whole.
    static const QRegularExpression ComNumero(R"(^(.+),\s*(\d[^,]*)$)");
    constexpr qsizetype Separador = 2;
    for (boleto::TTitulo& titulo : motor.ListadeBoletos) {
        const boleto::TSacado& sacado = *std::as_const(titulo).Sacado;
        QString rua = ParaQt(sacado.Logradouro), numero = ParaQt(sacado.Numero);
        if (const auto partes = ComNumero.match(rua); numero.isEmpty() && partes.hasMatch()) {
            rua = partes.captured(1);
            numero = partes.captured(2);
        }
        // With a width of 40 and the number "1234", the street may have 40 - 2 - 4 = 34
        // characters. The number itself is not cut: one too long for the width makes this
        // negative, and the street is then left empty.
        const qsizetype cabe = largura - Separador - numero.size();
        // A number found inside a street that fits stays where it was, since neither field is
        // written back.
        if (numero.isEmpty() || rua.size() <= cabe) continue;
        titulo.Sacado->Logradouro = rua.left(std::max<qsizetype>(cabe, 0)).trimmed().toStdString();
        titulo.Sacado->Numero = numero.toStdString();
    }
}

// The account's bank must be one of `boleto::Bancos()`. The number is padded to three digits, 1 to
// "001", and this is the form that ComoNoBanco records.
QString NumeroDoBanco(const TContaBancaria& conta) {
    const int numero = std::ranges::find(boleto::Bancos(), conta.Banco(), &boleto::TBanco::Tipo)->Numero;
    return ParaQt(ZerosAEsquerda(numero, 3));
}

/// What tells whether a slip is at the bank: the last of them is its remittance.
constexpr std::initializer_list<TFato> DaRemessa = {TFato::Remessa, TFato::BaixaDoBanco, TFato::Recusa,
                                                    TFato::Pagamento};

/// How that slip of the title is at the bank, if it is.
std::optional<TFatoDeTitulo> RemessaDe(const QString& numero, qint64 titulo) {
    // A slip remitted and then written off, refused or paid yields nothing; one remitted twice
    // yields the later remittance, with the values of that one.
    const std::vector<TFatoDeTitulo> fatos = FatosDoBoleto(numero, titulo, DaRemessa);
    return fatos.empty() || fatos.back().Fato != TFato::Remessa ? std::nullopt : std::optional(fatos.back());
}

/// Of those kinds, of the slips that any row of the account issued.
std::vector<TFatoDeTitulo> FatosDe(const std::vector<TBoleto>& boletos, const TContaBancaria& conta,
                                   std::initializer_list<TFato> quais) {
    return FatosDosBoletos(TextosDe(boletos, &TBoleto::Numero), TContasDoBanco(ContasIrmas(conta.Linha())).Recnos,
                           quais);
}

/// What became last of each slip at the bank: it was remitted or paid, or the bank refused it or wrote it off.
QHash<QString, TFatoDeTitulo> NoBanco(const std::vector<TBoleto>& boletos, const TContaBancaria& conta) {
    // Keyed by number alone, with each fact replacing the one before it, so the result holds only
    // if the facts come oldest first.
    QHash<QString, TFatoDeTitulo> ultimos;
    for (const TFatoDeTitulo& fato : FatosDe(boletos, conta, DaRemessa)) ultimos[fato.Numero] = fato;
    return ultimos;
}

/// Those of open titles that the bank has not any more, or never had, for one of those reasons.
QStringList ForaDoBanco(const std::vector<TBoleto>& boletos, std::initializer_list<TFato> porque) {
    const QHash<QString, TFatoDeTitulo> ultimos = NoBanco(boletos, ContaDe(boletos));
    // Despite the name, this also holds slips whose title was changed or removed, and they are
    // left out of the answer just like the paid ones.
    const QStringList pagos = BoletosAlterados(boletos);
    QStringList fora;
    for (const TBoleto& boleto : boletos) {
        const TFatoDeTitulo ultimo = ultimos.value(boleto.Numero);
        if (std::ranges::find(porque, ultimo.Fato) != porque.end() && !pagos.contains(boleto.Numero))
            fora << "[" + boleto.Documento + "] (" + boleto.Numero + "), em " + FormataData("dd/mm/yyyy", ultimo.Data);
    }
    return fora;
}

/// The bank, the payer's CPF or CNPJ, and the part of the barcode that agency, account, carteira and convênio make.
QString ComoNoBanco(const TContaBancaria& conta, const TPagador& pagador, const boleto::TMotorBoleto& motor,
                    const boleto::TTitulo& titulo) {
    // This text is stored with the remittance and taken apart again at its spaces: bank first,
    // payer second, barcode part from the third on. A change of order or separator would make
    // slips already remitted look different from their titles.
    return NumeroDoBanco(conta) + ' ' + ParaQt(boleto::SemPontuacao(pagador.Sacado.CNPJCPF)) + ' ' +
           ParaQt(motor.Banco->CampoLivreCodigoBarras(titulo));
}

/// What the bank will charge, and whom, whatever becomes of the titles.
void AnotaRemessa(const TTransacao& transacao, const TContaBancaria& conta, const std::vector<TBoleto>& boletos,
                  const QHash<QString, const TPagador*>& pagadores, const boleto::TMotorBoleto& motor) {
    // The title comes from the slip's Emissao fact, the last one if there are several; without one
    // it is recorded as 0.
    QHash<QString, qint64> titulos;
    for (const TFatoDeTitulo& fato : FatosDe(boletos, conta, {TFato::Emissao})) titulos[fato.Numero] = fato.Titulo;
    std::vector<TFatoDeTitulo> remetidos;
    // Slips and engine titles are paired by position, so the engine must hold one title for each
    // slip, in the same order.
    for (std::size_t i = 0; i < boletos.size(); ++i) {
        const TBoleto& boleto = boletos[i];
        // `Data` holds the due date and not the day of the remittance, because MesmaCobranca later
        // compares it with the title's due date.
        remetidos.push_back(
            {.Titulo = titulos.value(boleto.Numero),
             .Fato = TFato::Remessa,
             .Conta = conta.Recno(),
             .Numero = boleto.Numero,
             .Data = boleto.Vencimento,
             .Valor = boleto.Valor,
             .Documento = ComoNoBanco(conta, *pagadores[boleto.Numero], motor, motor.ListadeBoletos[i])});
    }
    AnotaFatos(transacao, remetidos);
}

bool MesmaCobranca(const TFatoDeTitulo& remessa, TData vencimento, TMoeda valor) {
    return remessa.Data == vencimento && IguaisEmCentavos(remessa.Valor, valor);
}

/// For whom the slip went to the bank, unless the title is still theirs: it may have passed to somebody else in an
/// earlier edit, and come back in this one.
QString DeOutroPagador(const TFatoDeTitulo& remessa, const TTitulo& titulo, bool outroCliente) {
    // Compares the CPF or CNPJ that was remitted with that of the title's present client. If
    // either is unknown, only the caller's word in `outroCliente` is left to go by. The text
    // begins with a space and ends with a comma to fit into the sentence of AvisoDoBoletoNoBanco.
    const QString remetido = PagadorRemetido(remessa);
    const TPagadores pagadores({titulo.Cliente});
    const TPagador* atual = pagadores.Procura(titulo.Cliente, titulo.Empresa);
    if (remetido.isEmpty() || !atual) return outroCliente ? " em nome de outro cliente," : "";
    if (boleto::SemPontuacao(atual->Sacado.CNPJCPF) == remetido.toStdString()) return {};
    return " em nome de " + CpfOuCnpjFormatado(remetido) + ",";
}

/// The slips of the titles that the bank still charges, whatever number each title has by now. A title's last one comes
/// first.
QList<TBoletoComConta> AindaNoBanco(std::span<const TTitulo> titulos) {
    QStringList contas = TextosDe(titulos, &TTitulo::ClienteConta);
    contas.removeDuplicates();
    // The account narrows the search only when all the titles share one.
    const QMultiHash<qint64, TBoletoComConta> boletos =
        BoletosComConta(IdentidadesDe(titulos), contas.size() == 1 ? contas.first() : QString());
    QStringList daRemessa;
    for (const TFato fato : DaRemessa) daRemessa << LetraDe(fato);
    // The key needs the title as well as the number, so that facts of the same number under
    // another title do not decide here. Reading by recno lets the latest fact overwrite the
    // earlier ones.
    QHash<std::pair<qint64, QString>, QString> ultimos;
    for (const TLinha& fato : LeSql({"select id_titulo,numero,fato from fatotitulo where id_titulo in (?) and fato in "
                                     "(?) order by recno",
                                     IdentidadesDe(titulos), daRemessa}))
        ultimos[{fato[0].Inteiro(), fato[1].Texto()}] = fato[2].Texto();
    QList<TBoletoComConta> noBanco;
    for (const TTitulo& titulo : titulos) {
        // QMultiHash returns the values of a key from the last inserted to the first.
        // AvisoDoBoletoNoBanco relies on that order when it takes the first.
        for (const TBoletoComConta& boleto : boletos.values(titulo.Identidade))
            if (ultimos.value({titulo.Identidade, boleto.Numero}) == LetraDe(TFato::Remessa)) noBanco << boleto;
    }
    return noBanco;
}

/// It stands in the place of a slip's, and is none of the title's slips: that of a cheque, say.
bool TemNumeroDeFora(const TTitulo& titulo) {
    // Leading zeros are trimmed before the search, so "000101" is recognised as slip 101. A title
    // without a number has none from outside.
    const QString numero = titulo.NumeroDocumento.trimmed();
    return !numero.isEmpty() &&
           !Existe("fatotitulo", {"id_titulo=? and fato in (?,?) and numero=trim(leading '0' from ?)",
                                  titulo.Identidade, LetraDe(TFato::Emissao), LetraDe(TFato::Remessa), numero});
}

// The company is the slip's own, else the account's, else the default one. Keys are in upper case,
// so "Acme" and "ACME" form one group. Groups come in the order of their names and only within a
// group does the order of the slips survive, so what is gathered group by group cannot be matched
// to `boletos` by position.
std::map<QString, std::vector<TBoleto>> PorEmpresa(const TContaBancaria& conta, const std::vector<TBoleto>& boletos) {
    std::map<QString, std::vector<TBoleto>> grupos;
    for (const TBoleto& boleto : boletos) {
        const QString empresa = PrimeiroPreenchido({boleto.Empresa, conta.Texto("empresa"), Variaveis.EmpresaPadrao});
        grupos[EmMaiusculas(empresa)].push_back(boleto);
    }
    return grupos;
}

}  // namespace

// The name comes from the first slip and the rows from all of them. An empty list throws
// std::out_of_range at `at(0)`.
TContaBancaria ContaDe(const std::vector<TBoleto>& boletos) {
    std::vector<qint64> recnos;
    for (const TBoleto& boleto : boletos) recnos.push_back(boleto.IdConta);
    return TContaBancaria::DosTitulos(boletos.at(0).Conta, recnos);
}

// Gives one entry for each slip, repeating a payer who has several, in the order of the groups and
// not of `boletos`.
std::vector<TPagador> PagadoresDe(const std::vector<TBoleto>& boletos) {
    const TPagadores pagadores(TextosDe(boletos, &TBoleto::Cliente));
    std::vector<TPagador> todos;
    todos.reserve(boletos.size());
    for (const auto& [empresa, grupo] : PorEmpresa(ContaDe(boletos), boletos))
        for (const TBoleto& boleto : grupo) todos.push_back(pagadores.De(boleto.Cliente, empresa));
    return todos;
}

// One engine and one printer serve all the companies in turn; each group becomes a document of its
// own, and these are then joined.
TDocumento PaginasDosBoletos(const std::vector<TBoleto>& boletos, const QString& instrucoes, QStringList* incompletos) {
    const TDataHora agora = DataHoraServidor();
    const TContaBancaria conta = ContaDe(boletos);
    const TPagadores pagadores(TextosDe(boletos, &TBoleto::Cliente));
    TEmissor emissor(conta, agora);
    boleto::TImpressaoBoletoRelatorio impressao;
    impressao.SetMotorBoleto(&emissor.Motor);
    impressao.LayOut = conta.ModeloDoBoleto();
    const QString observacao = ObservacaoDoBanco(conta);
    const auto parcelas = ParcelasImpressas(boletos);

    TDocumento documento;
    for (const auto& [empresa, grupo] : PorEmpresa(conta, boletos)) {
        // Without clearing both lists, the slips of the previous company would be printed again
        // under this one. They are filled together, so that each slip has its parcel at the same
        // position.
        emissor.Motor.ListadeBoletos.clear();
        impressao.Parcelas.clear();
        emissor.DefineEmpresa(empresa);
        for (const TBoleto& boleto : grupo) {
            const QString nota = boleto.Nf.trimmed().isEmpty() ? "" : "Nota fiscal " + boleto.Nf;
            // The lines go out in this order: the bank's, the slip's, the caller's and the
            // invoice. Those left blank vanish in LinhasDe.
            emissor.Adiciona(boleto, pagadores.De(boleto.Cliente, empresa).Sacado).Textos->Mensagem =
                LinhasDe({observacao, boleto.Instrucao, instrucoes, nota});
            impressao.Parcelas.push_back(parcelas[boleto.Numero]);
        }
        TDocumento parte = impressao.MontaPaginas(incompletos);
        // The earlier pages are moved in front of the new ones, which keeps the companies in
        // order. Whatever else the document carries comes from the last part.
        parte.Paginas.insert(parte.Paginas.begin(), std::make_move_iterator(documento.Paginas.begin()),
                             std::make_move_iterator(documento.Paginas.end()));
        documento = std::move(parte);
    }
    // Set after the loop because each round replaces the whole document.
    documento.Titulo = "Boletos " + conta.Nome();
    return documento;
}

// The query fetches only unpaid receivables of the account, so a settled title is simply not found
// and its slip counts as changed. The account is that of the first slip, hence the early return
// for an empty list.
QStringList BoletosAlterados(const std::vector<TBoleto>& boletos) {
    if (boletos.empty()) return {};
    const TResultado titulos =
        LeSql({"select numerodocumento,cliente,datavencimento,?,empresa from recpag where numerodocumento in (?) and ? "
               "and ?",
               ValorDevido, TextosDe(boletos, &TBoleto::Numero),
               TituloDaConta({"clienteconta=?", boletos.at(0).Conta}, {TTipoTitulo::Receber}), SemPagamento});
    // Several open titles may bear the same number; one that agrees in everything is enough. For
    // slip 101 of 100,00, titles of 120,00 and 100,00 leave it unchanged, and 120,00 alone marks
    // it.
    QMultiHash<QString, TLinha> abertos;
    for (const TLinha& titulo : titulos) abertos.insert(titulo[0].Texto(), titulo);
    QStringList alterados;
    for (const TBoleto& boleto : boletos) {
        const auto igual = [&](const TLinha& titulo) {
            return Iguais(titulo[1].Texto(), boleto.Cliente) && titulo[2].Data() == boleto.Vencimento &&
                   IguaisEmCentavos(titulo[3].Moeda(), boleto.Valor) && Iguais(titulo[4].Texto(), boleto.Empresa);
        };
        if (!std::ranges::any_of(abertos.values(boleto.Numero), igual)) alterados << boleto.Numero;
    }
    return alterados;
}

void ExigeInalterados(const std::vector<TBoleto>& boletos, const QStringList& exceto) {
    const QStringList alterados = BoletosAlterados(boletos);
    // Goes through the slips and not the numbers, as the message also names the client. It stops
    // at the first one found.
    for (const TBoleto& boleto : boletos) {
        if (!alterados.contains(boleto.Numero) || exceto.contains(boleto.Numero)) continue;
        throw Erro(", nada foi emitido: o título do boleto " + boleto.Numero + ", de " + boleto.Cliente +
                   ", foi baixado, alterado ou excluído. Saia e clique de novo em Boleto !!!");
    }
}

// An account without CNAB has nothing registered this way, so none of its slips is listed.
QStringList VencidosAntesDoRegistro(const std::vector<TBoleto>& boletos, bool naRemessa) {
    const TContaBancaria conta = ContaDe(boletos);
    if (!conta.Cnab()) return {};
    QHash<QString, TData> numerados;
    if (!naRemessa) {
        // The first Emissao of a number counts; issuing it again does not move its day.
        for (const TFatoDeTitulo& fato : FatosDe(boletos, conta, {TFato::Emissao}))
            if (!numerados.contains(fato.Numero)) numerados[fato.Numero] = fato.Data;
    }
    const TData hoje = DataServidor();
    QStringList vencidos;
    for (const TBoleto& boleto : boletos) {
        const TData registro = naRemessa ? hoje : numerados.value(boleto.Numero);
        // A document of 10/05 numbered on 12/05 must not fall due before 12/05: 11/05 is listed,
        // 12/05 is not. A slip with no recorded Emissao is passed over here, unless a remittance
        // is being made, which goes by today.
        if (!registro.Vazia() && boleto.Vencimento < std::max(boleto.Emissao, registro))
            vencidos << "[" + boleto.Documento + "] de " + boleto.Cliente;
    }
    return vencidos;
}

// Builds for each slip the text that ComoNoBanco would record now and sets it against the recorded
// one. Slips whose last fact is not a remittance, or whose title is no longer open as printed, are
// skipped.
QStringList RemetidosDeOutroModo(const std::vector<TBoleto>& boletos) {
    const TContaBancaria conta = ContaDe(boletos);
    const QHash<QString, TFatoDeTitulo> noBanco = NoBanco(boletos, conta);
    if (noBanco.isEmpty()) return {};
    const TPagadores pagadores(TextosDe(boletos, &TBoleto::Cliente));
    // An activity's slips are printed together, those of its paid titles too.
    const QStringList pagos = BoletosAlterados(boletos);
    TEmissor emissor(conta, DataHoraServidor());
    QStringList diferentes;
    for (const auto& [empresa, grupo] : PorEmpresa(conta, boletos)) {
        for (const TBoleto& boleto : grupo) {
            const TFatoDeTitulo fato = noBanco.value(boleto.Numero);
            if (fato.Fato != TFato::Remessa || pagos.contains(boleto.Numero)) continue;
            const TPagador& pagador = pagadores.De(boleto.Cliente, empresa);
            // The slip is added to the engine only to work out its barcode part; nothing is
            // printed or written from this engine.
            const QString atual = ComoNoBanco(conta, pagador, emissor.Motor, emissor.Adiciona(boleto, pagador.Sacado));
            // Only the start has to agree, so a record that holds just bank and payer, without the
            // barcode part, is no difference by itself. Value and due date are compared apart,
            // since the text does not contain them.
            if (atual.startsWith(fato.Documento) && MesmaCobranca(fato, boleto.Vencimento, boleto.Valor)) continue;
            diferentes << "[" + boleto.Documento + "] (" + boleto.Numero + "), ao banco " +
                              fato.Documento.section(' ', 0, 0) + ", de " + Formatada(fato.Valor) + " para " +
                              FormataData("dd/mm/yyyy", fato.Data) + ", em nome de " +
                              CpfOuCnpjFormatado(PagadorRemetido(fato)) +
                              (atual.endsWith(fato.Documento.section(' ', 2)) ? "" : ", com outro código de barras");
        }
    }
    return diferentes;
}

QString AvisoDoBoletoNoBanco(const TTitulo& titulo, bool outroCliente) {
    // When the title's number is not one of its slips, a cheque's for instance, the latest slip
    // that the bank still charges is checked in its place.
    const QString numero = titulo.NumeroDocumento.trimmed(),
                  boleto = TemNumeroDeFora(titulo) ? AindaNoBanco({&titulo, 1}).value(0).Numero : numero;
    const std::optional<TFatoDeTitulo> remessa = RemessaDe(boleto, titulo.Identidade);
    if (!remessa) return {};
    const QString deOutro = DeOutroPagador(*remessa, titulo, outroCliente);
    // Payer, value and due date must all agree for silence; another payer alone is enough for a
    // warning.
    if (deOutro.isEmpty() && MesmaCobranca(*remessa, titulo.DataVencimento, titulo.ValorDevido())) return {};
    return ", o boleto " + boleto + " deste título foi remetido" + deOutro + " com o valor de " +
           EmMoeda(remessa->Valor) + " e o vencimento em " + Texto(remessa->Data) + ". " + ComoMudarNoBanco;
}

QString AvisoDeOutroMeio(std::span<const TTitulo> titulos) {
    const QStringList noBanco = TextosDe(AindaNoBanco(titulos), &TBoletoComConta::Texto);
    if (noBanco.isEmpty()) return {};
    return ", foi ao banco o boleto " + OsPrimeiros(noBanco, 10) +
           ". Se o cliente agora paga de outro modo, peça ao banco a baixa do boleto: ele ainda pode ser pago, ou ir a "
           "protesto.";
}

// Replacing one slip number of the title by another of its own gives no warning, even if the bank
// still charges the earlier one.
QString AvisoDeOutroNumero(const TTitulo& titulo) {
    return TemNumeroDeFora(titulo) ? AvisoDeOutroMeio({&titulo, 1}) : QString();
}

QString AvisoDePagoAMao(std::span<const TTitulo> titulos) {
    // The second test looks at the whole table: a single payment recorded for any title switches
    // the warning on for all.
    const QStringList noBanco = TextosDe(AindaNoBanco(titulos), &TBoletoComConta::Texto);
    // Whoever reads no returns enters the payment of every slip by hand.
    if (noBanco.isEmpty() || !Existe("fatotitulo", {"fato=?", LetraDe(TFato::Pagamento)})) return {};
    return ", foi ao banco o boleto " + OsPrimeiros(noBanco, 10) +
           ". Se não é por ele que o cliente pagou, peça a baixa dele ao banco: o cliente ainda pode pagá-lo, ou ser "
           "protestado.";
}

QStringList BaixadosPeloBanco(const std::vector<TBoleto>& boletos) {
    // The payment of an open title's slip was taken back by hand, and the bank takes no other.
    return ForaDoBanco(boletos, {TFato::BaixaDoBanco, TFato::Pagamento});
}

QStringList RecusadosPeloBanco(const std::vector<TBoleto>& boletos) {
    // A slip remitted again after a refusal is no longer listed, as its last fact is then the new
    // remittance.
    return ForaDoBanco(boletos, {TFato::Recusa});
}

// The payers are checked before the transaction begins, and the titles only once the account is
// locked. Then the lot is taken, the facts are noted and the file is handed over last.
TRemessaGravada GravaRemessa(const std::vector<TBoleto>& boletos, const QString& instrucoes) {
    ExigeDireitoDeRegistrar();
    const TDataHora agora = DataHoraServidor();
    const TPagadores pagadores(TextosDe(boletos, &TBoleto::Cliente));
    // Holds pointers into `pagadores`, which must therefore live until AnotaRemessa has used them.
    QHash<QString, const TPagador*> porNumero;
    std::vector<TPagador> todos;
    for (const auto& [empresa, grupo] : PorEmpresa(ContaDe(boletos), boletos)) {
        for (const TBoleto& boleto : grupo) {
            porNumero[boleto.Numero] = &pagadores.De(boleto.Cliente, empresa);
            todos.push_back(*porNumero[boleto.Numero]);
        }
    }
    if (const QString clientes = CadastrosIncompletos(todos); !clientes.isEmpty())
        throw Erro(", a remessa não foi gravada. Complete o cadastro destes clientes:\n\n" + clientes);

    TRemessaPendente pendente;
    const TContaBancaria conta = TContaBancaria::Trava(pendente.Transacao(), ContaDe(boletos));
    conta.Exigido("layoutcnab");
    // While the account was awaited, a colleague's reading of a return may have settled some.
    ExigeInalterados(boletos);
    TEmissor emissor(conta, agora);
    // A file has one issuing company, that of the first slip. Grouping this single slip serves
    // only to apply the same fallbacks as PorEmpresa.
    emissor.DefineEmpresa(PorEmpresa(conta, {boletos.front()}).begin()->first);
    // Added in the order of `boletos`, not by company, because AnotaRemessa pairs both lists by
    // position.
    for (const TBoleto& boleto : boletos) {
        emissor.Adiciona(boleto, porNumero[boleto.Numero]->Sacado).Textos->Mensagem =
            LinhasDe({boleto.Instrucao, instrucoes});
    }
    // Accents go first: an accented letter takes more than one byte in the engine's UTF-8 text,
    // while the two steps after this count characters.
    TiraAcentosDe(emissor.Motor);
    AbreviaDocumentos(emissor.Motor);
    EncurtaRuas(emissor.Motor, conta.Regras().Do(emissor.Motor.LayoutRemessa).LarguraDoEndereco);

    // Taken from the row read under the lock, so two remittances of the account made at once
    // cannot get the same lot.
    const qint64 lote = ProximoLote(conta.Linha());
    GravaSql({"update conta set numerolote=? where recno=?", lote, conta.Recno()});
    AnotaRemessa(pendente.Transacao(), conta, boletos, porNumero, emissor.Motor);
    SeparaRemessasAntigas(agora.Data);
    // The folder is given to the engine before it is asked for the file name, and the name is
    // needed for the log entry and for Confirma.
    emissor.Motor.DirArqRemessa = PastaDeRemessas().toStdString();
    const QString arquivo = ParaQt(emissor.Motor.Banco->NomeArquivoRemessa());
    GravaLog("Remessa Bancária",
             QString("Conta=%1 Lote=%2 Títulos=%3 Arquivo=%4")
                 .arg(conta.Nome(), QString::number(lote), QString::number(boletos.size()), arquivo));
    // The text is built before Confirma is entered, so a failure in the engine comes before
    // anything is confirmed.
    pendente.Confirma(arquivo, QByteArray::fromStdString(emissor.Motor.TextoRemessa(static_cast<int>(lote))));
    return {arquivo, conta.Texto("nomebanco"), lote, pendente.Recuperadas()};
}

}  // namespace torvic
