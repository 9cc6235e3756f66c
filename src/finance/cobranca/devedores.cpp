/*
 * Builds the list of who owes overdue receivables, then searches, orders and totals it in memory.
 * LeDevedores reads the titles and the parties to be listed without one, matches each to a client
 * by name and company, and has Completa work out delays, corrected values and search texts before
 * LeRetornos adds the agreed returns. FiltraDevedores makes debts that point into that list, so it
 * must outlive them; after a new reading, ComoEstao ties the same debts to the new list.
 * MudouDesdeALeitura and FaltaOProcurado go back to the database.
 */
#include "finance/cobranca/devedores.h"

#include <algorithm>
#include <map>

#include "boleto/validation/formatos.h"
#include "common/clientes/taxas.h"
#include "common/sessao/alcance.h"
#include "common/titulos/bordero.h"
#include "common/titulos/valores.h"
#include "core/conversao/documentos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "finance/cobranca/contatos.h"
#include "finance/titulos/titulo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TSql EmCobrancaPeloUsuario() {
    return EmCobranca().E(DeEmpresaAtiva()).E(Visiveis("recpag"));
}

// The columns are read by position in LeDevedores and MudouDesdeALeitura, from 0 for the name to 7
// for the value. A title due on `hoje` itself is not yet overdue, and one with a zero due date is
// left out.
TResultado TitulosVencidos(TData hoje, const TSql& quais = "true") {
    return LeSql(
        {"select cliente,recno,empresa,documento,numerodocumento,formapagamento,datavencimento,? from recpag where ? "
         "and ? and datavencimento>0 and datavencimento<?",
         ValorDevido, quais, EmCobrancaPeloUsuario(), hoje});
}

TResultado ClientesComAcordo() {
    const TSql parcelas{"id_titulo in (select id_titulo from bordero where ocorrencia=?)", Bordero::Pendente};
    // The parts of a split, such as the cheques that the client gave, are owed in its place. Read first, since the
    // server would go through all titles for them.
    const QStringList divididas =
        LeSql({"select distinct substring_index(documentoauxiliar,'{',1) from recpag where documentoauxiliar like "
               "'DT%{%' and ?",
               parcelas})
            .Textos();
    // An instalment is known by its document only where another installation made the agreement.
    std::vector<TSql> clientes;
    // Three ways to know an instalment, queried apart and joined by a union, which also drops
    // repeated pairs. For a split title marked `DT7{1`, the text before the brace, `DT7`, is
    // looked up as the `documentoauxiliar` of its parts. No due date is tested.
    for (const TSql& quais : {TSql("documento like 'CO-__/__-%'"), parcelas, {"documentoauxiliar in (?)", divididas}})
        clientes.push_back({"select cliente,empresa from recpag where ? and ?", quais, EmCobrancaPeloUsuario()});
    return LeSql(TSql::Junta(clientes, " union "));
}

// The second test makes an empty name find nobody, instead of clients registered without one;
// LeDevedores needs that when nothing is searched.
TSql ComONome(const QString& cliente) {
    return {"fantasia=? and fantasia<>''", cliente};
}

/// Mobile numbers are stored as bare digits. Anything else stays as it was typed.
QString TelefoneLegivel(const QString& telefone) {
    // Two digits of area code and eight or nine of the number make 10 or 11. An 0800 number with
    // seven more digits also has 11, but its leading zero keeps it as typed.
    const bool comDdd = (telefone.size() == 10 || telefone.size() == 11) && !telefone.startsWith('0');
    return comDdd && std::ranges::all_of(telefone, [](QChar c) { return c >= '0' && c <= '9'; })
               ? ParaQt(boleto::FormataTelefone(telefone.toStdString()))
               : telefone;
}

/// The columns of a client's card, which are read by position: the desk opens with many thousands of cards.
const TSql ColunasDaFicha =
    "fantasia,id_cliente,nome,email,email1,cgc,cpf,fonecobranca,celularcob,celular,fonecomercial,foneresidencial,"
    "whatsapp";
// Follows the order of ColunasDaFicha, so both must change together: PrimeiroTelefone is 7, for
// `fonecobranca`, four more telephones follow up to 11, and WhatsApp is 12.
enum { Fantasia, Id, Nome, Email, EmailDeCobranca, Cgc, Cpf, PrimeiroTelefone, WhatsApp = PrimeiroTelefone + 5 };

TFichaDevedor FichaDe(const TLinha& cliente) {
    TFichaDevedor ficha{.Fantasia = cliente[Fantasia].Texto(),
                        .Id = cliente[Id].Inteiro(),
                        .Nome = cliente[Nome].Texto(),
                        .Email = cliente[EmailDeCobranca].Texto()};
    if (ficha.Email.trimmed().isEmpty()) ficha.Email = cliente[Email].Texto();
    // An unfilled mask is stored as its punctuation.
    const auto comDigitos = [&](int primeira, int ultima) {
        QStringList textos;
        for (int coluna = primeira; coluna <= ultima; ++coluna) {
            const QString texto = cliente[coluna].Texto().trimmed();
            if (TemDigitos(texto)) textos << texto;
        }
        return textos;
    };
    ficha.CpfCnpj = PrimeiroNumero({cliente[Cgc].Texto(), cliente[Cpf].Texto()});
    QStringList telefones = comDigitos(PrimeiroTelefone, WhatsApp - 1);
    // It is mostly one of those.
    if (telefones.isEmpty()) telefones = comDigitos(WhatsApp, WhatsApp);
    for (const QString& telefone : telefones) ficha.Telefones << TelefoneLegivel(telefone);
    // Done after formatting, so that a number stored as bare digits in one column and punctuated
    // alike in another counts once. The first occurrence stays.
    ficha.Telefones.removeDuplicates();
    return ficha;
}

struct TCliente {
    QString Empresa;
    TFichaDevedor Ficha;
    TTaxasDoCliente Taxas;
};

/// The clients of some names. They are read apart from the titles, which a join would repeat for a name that two
/// clients bear.
class TClientes {
public:
    // The order by `recno` puts the older of two namesakes first in their list, and Procura falls
    // back on that one. Whether the user may see a client is read as a column and not set as a
    // condition, since the titles of a hidden client still need his rates.
    explicit TClientes(const QStringList& nomes) {
        const TSql visivel = TSql("true").E(Visiveis("cliente"));
        for (const TLinha& cliente :
             LeSql({"select ?,empresa,multa,juros,diasjuros,? visivel from cliente where fantasia in (?) and "
                    "fantasia<>'' order by recno",
                    ColunasDaFicha, visivel, nomes})) {
            // Of one that the user may not see, only the rates count.
            TFichaDevedor ficha = cliente["visivel"].Inteiro() ? FichaDe(cliente)
                                                               : TFichaDevedor{.Fantasia = cliente[Fantasia].Texto(),
                                                                               .Id = cliente[Id].Inteiro()};
            const QString empresa = cliente["empresa"].Texto();
            std::vector<TCliente>& comONome = porNome_[ChaveDoNome(ficha.Fantasia)];
            // With two clients of one name, in companies 1 and 2 in that order, the first card
            // keeps an empty `Empresa` and the second gets 2.
            if (!comONome.empty()) ficha.Empresa = empresa;
            comONome.push_back({empresa, std::move(ficha), TTaxasDoCliente::De(cliente)});
        }
    }

    /// Branches may each have a client of one name: a title is owed by that of its own company, else by the older one.
    /// Null for a name that is no client's.
    const TCliente* Procura(const QString& chave, const QString& empresa) const {
        const auto achados = porNome_.constFind(chave);
        if (achados == porNome_.constEnd()) return nullptr;
        const auto daqui =
            std::ranges::find_if(*achados, [&](const TCliente& cliente) { return Iguais(cliente.Empresa, empresa); });
        return daqui == achados->end() ? &achados->front() : &*daqui;
    }

private:
    // Keyed by ChaveDoNome. Nothing is added after the constructor, so the pointers that Procura
    // hands out hold as long as the object lives.
    QHash<QString, std::vector<TCliente>> porNome_;
};

/// What each title has come to on that day, and by what the client is found.
void Completa(TDevedor& devedor, const TTaxasDoCliente& taxas, TData hoje) {
    for (TTituloVencido& titulo : devedor.Titulos) {
        titulo.Dias = hoje - titulo.Vencimento;
        // Reckoned on the value as read, before the next line rounds it, so that the rounding does
        // not enter the correction.
        titulo.Corrigido = taxas.Corrigido(titulo.Valor, titulo.Dias).Arredondada();
        titulo.Valor = titulo.Valor.Arredondada();
    }
    std::ranges::sort(devedor.Titulos, {}, [](const auto& t) { return std::pair(t.Vencimento, t.Recno); });
    const TFichaDevedor& ficha = devedor.Ficha;
    // An imported list has it without its punctuation.
    const QString documento = ParaQt(boleto::FormataCPFouCNPJ(ficha.CpfCnpj.toStdString()));
    // `Fantasia` has to come first: FiltraDevedores takes a text at the start of `Nomes` for the
    // start of that name.
    devedor.Nomes = NomeParaBusca(ficha.Fantasia + " " + ficha.Nome);
    devedor.Documento = NomeParaBusca(documento + " " + SemPontuacao(ficha.CpfCnpj));
}

/// A bare number shorter than the root of a CNPJ is a title's. With that title paid, it would find somebody else, and
/// his would be settled.
bool PodeSerDocumento(const QString& palavra) {
    // So 1234567 is not looked up among the documents, while 12345678 is, and so is a shorter word
    // that has a letter.
    return palavra.size() >= 8 || !std::ranges::all_of(palavra, [](QChar c) { return c.isDigit(); });
}

bool Passa(const TTituloVencido& titulo, const TFiltroDevedores& filtro) {
    return titulo.Dias >= filtro.AtrasoMinimo && (filtro.Empresa.isEmpty() || Iguais(titulo.Empresa, filtro.Empresa));
}

void Ordena(std::vector<TDivida>& dividas, TOrdemDevedores ordem) {
    switch (ordem) {
        // The list already comes by name from LeDevedores, and the stable sorts below leave equal
        // debts in that order.
        case TOrdemDevedores::Nome: break;
        case TOrdemDevedores::MaiorValor:
            std::ranges::stable_sort(dividas, std::greater(), [](const TDivida& d) { return d.Total.Corrigido; });
            break;
        case TOrdemDevedores::MaiorAtraso:
            std::ranges::stable_sort(dividas, std::greater(), [](const TDivida& d) { return d.Total.MaiorAtraso; });
            break;
        case TOrdemDevedores::Retorno:
            // False sorts before true, so whoever has a return comes ahead, the earliest first,
            // and those with none go to the end.
            std::ranges::stable_sort(dividas, {}, [](const TDivida& d) {
                return std::pair(d.Devedor->Retorno.Vazia(), d.Devedor->Retorno);
            });
            break;
    }
}

}  // namespace

// The null-safe comparison and each `coalesce` keep the inner condition from becoming null: `not`
// of null is null again, and a title with a null `vinculo` would then drop out of the results.
TSql EmCobranca() {
    // The rows of an apportionment repeat their parent's value, whatever type they have come to bear. Old ones whose
    // parent is gone name none.
    return {
        "tipo in (?) and ? and not (coalesce(vinculo,'') in ('R','D') or (id_origem is null and tipolancamento<=>? "
        "and coalesce(documentoauxiliar,'') like 'RT%'))",
        CodigosDoTipo(TTipoTitulo::Receber), SemPagamento, Lancamento::Distribuido};
}

bool TTituloVencido::TemNumero(const QString& numero) const {
    return Iguais(Documento, numero) || Iguais(NumeroDocumento, numero);
}

void TTotalVencido::Soma(const TTituloVencido& titulo) {
    ++Titulos;
    MaiorAtraso = std::max(MaiorAtraso, titulo.Dias);
    Valor += titulo.Valor;
    Corrigido += titulo.Corrigido;
}

std::vector<TDevedor> LeDevedores(TData hoje, const TFichaDevedor& emAtendimento, const QString& procurado) {
    const TResultado titulos = TitulosVencidos(hoje);
    // Each gives the name first and the company second, as the loop below reads them by position.
    // The test `id_cliente>0` is for when nobody is being attended: the empty card has an Id of 0.
    const TResultado semTitulos[] = {
        ClientesComAcordo(), ClientesComContato(),
        LeSql(
            {"select fantasia,empresa from cliente where ?",
             TSql{"id_cliente=? and id_cliente>0", emAtendimento.Id}.Ou(ComONome(procurado)).E(Visiveis("cliente"))})};
    QStringList nomes;
    for (const TLinha& linha : titulos) nomes << linha[0].Texto();
    for (const TResultado& clientes : semTitulos) nomes << clientes.Textos();
    nomes.removeDuplicates();
    // The keys of the map below point into this object, so it has to live as long as they do.
    // Clients of one name lie side by side by `recno`, and comparing their addresses puts the
    // older one first.
    const TClientes clientes(nomes);

    // By name; of those who share one, the older client comes first.
    std::map<std::pair<QString, const TCliente*>, TDevedor> apurados;
    // Finds the entry or creates it. A name that no client bears has a null client, so its titles
    // in two companies fall under one entry, whose card has nothing but the name.
    const auto devedorDe = [&](const QString& nome, const QString& empresa) -> TDevedor& {
        const QString chave = ChaveDoNome(nome);
        const TCliente* cliente = clientes.Procura(chave, empresa);
        const auto [achado, novo] = apurados.try_emplace({chave, cliente});
        if (novo) achado->second.Ficha = cliente ? cliente->Ficha : TFichaDevedor{.Fantasia = nome};
        return achado->second;
    };
    for (const TLinha& linha : titulos) {
        devedorDe(linha[0].Texto(), linha[2].Texto())
            .Titulos.push_back({.Recno = linha[1].Inteiro(),
                                .Empresa = linha[2].Texto(),
                                .Documento = linha[3].Texto(),
                                .NumeroDocumento = linha[4].Texto(),
                                .FormaPagamento = linha[5].Texto(),
                                .Vencimento = linha[6].Data(),
                                .Valor = linha[7].Moeda()});
    }
    for (const TResultado& quais : semTitulos) {
        for (const TLinha& cliente : quais) devedorDe(cliente[0].Texto(), cliente[1].Texto());
    }

    std::vector<TDevedor> devedores;
    devedores.reserve(apurados.size());
    for (auto& [chave, apurado] : apurados) {
        Completa(devedores.emplace_back(std::move(apurado)), chave.second ? chave.second->Taxas : TTaxasDoCliente(),
                 hoje);
    }
    // Comes last, because the returns are matched by the Id and `Fantasia` of the finished cards.
    LeRetornos(devedores);
    return devedores;
}

TFichaDevedor FichaAtual(const TFichaDevedor& ficha) {
    const TResultado cliente =
        LeSql({"select ? from cliente where ?", ColunasDaFicha, TSql{"id_cliente=?", ficha.Id}.E(Visiveis("cliente"))});
    if (ficha.Id == 0 || cliente.Vazio()) return ficha;
    TFichaDevedor atual = FichaDe(cliente.Primeira());
    atual.Empresa = ficha.Empresa;
    return atual;
}

// Returns with an Id and those with only a name are held apart, and a client may have both. One
// found by name goes to all parties of that name.
void LeRetornos(std::vector<TDevedor>& devedores) {
    QHash<qint64, TDataHora> porId;
    QHash<QString, TDataHora> porNome;
    // The latest come first, so the earliest stays.
    for (const TLinha& retorno : RetornosPendentes()) {
        const qint64 id = retorno["id_cliente"].Inteiro();
        (id > 0 ? porId[id] : porNome[ChaveDoNome(retorno["cliente"].Texto())]) = retorno["retornar"].DataHora();
    }
    for (TDevedor& devedor : devedores) {
        const TDataHora doId = porId.value(devedor.Ficha.Id);
        const TDataHora doNome = porNome.value(ChaveDoNome(devedor.Ficha.Fantasia));
        // If one is missing, the greater is the one that exists, as an empty one counts as less.
        // With both, say the 10th by Id and the 8th by name, the 8th is kept.
        devedor.Retorno = doId.Vazia() || doNome.Vazia() ? std::max(doId, doNome) : std::min(doId, doNome);
    }
}

QString TFiltroDevedores::Descricao() const {
    QStringList partes;
    if (!Texto.trimmed().isEmpty()) partes << "Busca: " + Texto.trimmed();
    if (!Empresa.isEmpty()) partes << "Empresa: " + Empresa;
    if (AtrasoMinimo > 0) partes << QString("Atraso de %1 dias ou mais").arg(AtrasoMinimo);
    if (!RetornoAte.Vazia()) partes << "Retorno até " + torvic::Texto(RetornoAte);
    return partes.join("; ");
}

QString TDivida::Credora() const {
    const auto deOutra = [&](const TTituloVencido* titulo) { return !Iguais(titulo->Empresa, Titulos[0]->Empresa); };
    // Emptiness is tested first, since the first title is what the others are compared with.
    // Titles of companies 1 and 1 give 1; of 1 and 2, nothing.
    return Titulos.empty() || std::ranges::any_of(Titulos, deOutra) ? QString() : Titulos[0]->Empresa;
}

std::vector<TDivida> FiltraDevedores(const std::vector<TDevedor>& devedores, const TFiltroDevedores& filtro) {
    const QString numero = filtro.Texto.trimmed();
    const QString nome = NomeParaBusca(numero);
    const QStringList palavras = nome.split(' ', Qt::SkipEmptyParts);
    const auto temONome = [&](const TDevedor& devedor) {
        return !nome.isEmpty() && devedor.Nomes.startsWith(nome) && NomeParaBusca(devedor.Ficha.Fantasia) == nome;
    };
    // The title must pass the filter too, or somebody would be listed for one that is not shown.
    const auto temONumero = [&](const TTituloVencido& titulo) {
        return titulo.TemNumero(numero) && Passa(titulo, filtro);
    };

    const bool procuraPessoas =
        (!numero.isEmpty() || !filtro.RetornoAte.Vazia()) && filtro.Empresa.isEmpty() && filtro.AtrasoMinimo <= 0;
    const auto passa = [&](const TDevedor& devedor) {
        if (!filtro.RetornoAte.Vazia() && (devedor.Retorno.Vazia() || devedor.Retorno.Data > filtro.RetornoAte))
            return false;
        const auto tem = [&](const QString& palavra) {
            return devedor.Nomes.contains(palavra) ||
                   (PodeSerDocumento(palavra) && devedor.Documento.contains(palavra));
        };
        // Without a text there are no words, and `all_of` over none is true, so the text then
        // excludes nobody.
        return std::ranges::all_of(palavras, tem) || std::ranges::any_of(devedor.Titulos, temONumero);
    };

    std::vector<TDivida> dividas;
    for (const TDevedor& devedor : devedores) {
        // These skip the text, the return date and the test for titles further down; their titles
        // still go through Passa.
        const bool emQualquerCaso =
            temONome(devedor) || (filtro.EmAtendimento && devedor.Ficha.MesmaPessoa(*filtro.EmAtendimento));
        if (!emQualquerCaso && !passa(devedor)) continue;
        TDivida divida{.Devedor = &devedor};
        for (const TTituloVencido& titulo : devedor.Titulos) {
            if (!Passa(titulo, filtro)) continue;
            divida.Titulos.push_back(&titulo);
            divida.Total.Soma(titulo);
        }
        if (!divida.Titulos.empty() || procuraPessoas || emQualquerCaso) dividas.push_back(std::move(divida));
    }
    Ordena(dividas, filtro.Ordem);
    // With no text the chosen order stands. With one, three stable partitions follow, each
    // outweighing those before it and keeping the order within its two groups.
    if (numero.isEmpty()) return dividas;
    // Of two branches' clients of one name, the one who owes is meant.
    std::ranges::stable_partition(dividas, [](const TDivida& d) { return !d.Titulos.empty(); });
    // The text may also be within other clients' names or documents, and whoever types on would open their titles.
    std::ranges::stable_partition(dividas, [&](const TDivida& d) { return d.Devedor->Nomes.startsWith(nome); });
    // Being last, it weighs most. Say the text is SOL, and of GIRASSOL, SOL and SOLAR only SOL
    // owes nothing. The first partition gives GIRASSOL, SOLAR, SOL; the second SOLAR, SOL,
    // GIRASSOL; and this one puts SOL in front.
    std::ranges::stable_partition(dividas, [&](const TDivida& d) {
        return temONome(*d.Devedor) || std::ranges::any_of(d.Devedor->Titulos, temONumero);
    });
    return dividas;
}

std::vector<TDivida>::iterator PoeAntesDe(std::vector<TDivida>& dividas, std::vector<TDivida>::iterator qual,
                                          std::span<const TDivida> seguintes) {
    auto lugar = dividas.end();
    for (const TDivida& seguinte : seguintes) {
        lugar = std::ranges::find_if(
            dividas, [&](const TDivida& d) { return d.Devedor->Ficha.MesmaPessoa(seguinte.Devedor->Ficha); });
        if (lugar != dividas.end()) break;
    }
    // With four debts numbered 0 to 3, moving 3 before 1 gives 0, 3, 1, 2, and the result points
    // at position 1.
    if (lugar <= qual) {
        std::rotate(lugar, qual, qual + 1);
        return lugar;
    }
    // The place shifts back by one once the debt leaves its old position: moving 0 before 3 gives
    // 1, 2, 0, 3, with the debt at position 2.
    std::rotate(qual, qual + 1, lugar);
    return lugar - 1;
}

bool MudouDesdeALeitura(const TDivida& divida, TData hoje) {
    std::vector<qint64> recnos;
    for (const TTituloVencido* titulo : divida.Titulos) recnos.push_back(titulo->Recno);
    if (recnos.empty()) return false;
    const TResultado atuais = TitulosVencidos(hoje, {"recno in (?)", recnos});
    TMoeda valor;
    // Rounded one by one as in Completa: two titles of 10.004 make 20.00 that way, but 20.01 if
    // only the sum were rounded, and the debt would seem changed.
    for (const TLinha& titulo : atuais) valor += titulo[7].Moeda().Arredondada();
    return atuais.Total() != divida.Total.Titulos || valor != divida.Total.Valor;
}

bool FaltaOProcurado(const std::vector<TDivida>& dividas, const QString& nome) {
    // He would be the first.
    if (!dividas.empty() && NomeParaBusca(dividas[0].Devedor->Ficha.Fantasia) == NomeParaBusca(nome)) return false;
    return Existe("cliente", ComONome(nome).E(Visiveis("cliente")));
}

std::vector<TDivida> ComoEstao(std::span<const TDivida> dividas, const std::vector<TDevedor>& devedores) {
    // The client's name may have been corrected meanwhile.
    const auto chaveDe = [](const TDevedor& devedor) {
        // The same rule as in MesmaPessoa: client 12 gives an empty text and `12`, and whoever is
        // not registered gives the key of his name and his company.
        const TFichaDevedor& ficha = devedor.Ficha;
        return ficha.Id > 0 ? std::pair(QString(), QString::number(ficha.Id))
                            : std::pair(ChaveDoNome(ficha.Fantasia), ficha.Empresa);
    };
    QHash<std::pair<QString, QString>, const TDevedor*> porChave;
    for (const TDevedor& devedor : devedores) porChave[chaveDe(devedor)] = &devedor;
    std::vector<TDivida> atuais;
    for (const TDivida& divida : dividas) {
        const TDevedor* devedor = porChave.value(chaveDe(*divida.Devedor));
        // Whoever is absent from the new list drops out; one who is there stays, even when none of
        // his titles is left.
        if (!devedor) continue;
        TDivida& atual = atuais.emplace_back(TDivida{.Devedor = devedor});
        for (const TTituloVencido& titulo : devedor->Titulos) {
            if (std::ranges::none_of(divida.Titulos, [&](const auto* visto) { return visto->Recno == titulo.Recno; }))
                continue;
            atual.Titulos.push_back(&titulo);
            atual.Total.Soma(titulo);
        }
    }
    return atuais;
}

// Goes back to the titles, so that Soma can take the greatest delay among them. No debts give
// zeros.
TTotalVencido TotalDasDividas(const std::vector<TDivida>& dividas) {
    TTotalVencido total;
    for (const TDivida& divida : dividas) {
        for (const TTituloVencido* titulo : divida.Titulos) total.Soma(*titulo);
    }
    return total;
}

}  // namespace torvic
