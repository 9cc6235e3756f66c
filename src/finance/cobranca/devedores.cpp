#include "finance/cobranca/devedores.h"

#include <algorithm>
#include <map>

#include "boleto/validation/formatos.h"
#include "common/clientes/taxas.h"
#include "common/sessao/alcance.h"
#include "core/conversao/documentos.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "finance/cobranca/contatos.h"
#include "finance/titulos/titulo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TSql EmCobrancaPeloUsuario() {
    return EmCobranca().E(DeEmpresaAtiva()).E(Visiveis("recpag"));
}

TResultado TitulosVencidos(TData hoje) {
    return LeSql(
        {"select cliente,recno,empresa,documento,numerodocumento,formapagamento,datavencimento,valorprevisto "
         "from recpag where ? and datavencimento>0 and datavencimento<?",
         EmCobrancaPeloUsuario(), hoje});
}

TResultado ClientesComAcordo() {
    return LeSql({"select distinct cliente,empresa from recpag where documento like 'CO-__/__-%' and ?",
                  EmCobrancaPeloUsuario()});
}

/// Mobile numbers are stored as bare digits. Anything else stays as it was typed.
QString TelefoneLegivel(const QString& telefone) {
    const bool comDdd = (telefone.size() == 10 || telefone.size() == 11) && !telefone.startsWith('0');
    return comDdd && telefone == SoNumeros(telefone) ? ParaQt(boleto::FormataTelefone(telefone.toStdString()))
                                                     : telefone;
}

TFichaDevedor FichaDe(const TLinha& cliente) {
    TFichaDevedor ficha{.Fantasia = cliente["fantasia"].Texto(),
                        .Id = cliente["id_cliente"].Inteiro(),
                        .Nome = cliente["nome"].Texto(),
                        .Email = cliente[cliente["email1"].Texto().trimmed().isEmpty() ? "email" : "email1"].Texto()};
    // An unfilled mask is stored as its punctuation.
    const auto comDigitos = [&](const QStringList& campos) {
        QStringList textos;
        for (const QString& campo : campos) {
            const QString texto = cliente[campo].Texto().trimmed();
            if (TemDigitos(texto)) textos << texto;
        }
        return textos;
    };
    static const QStringList documentos{"cgc", "cpf"};
    static const QStringList telefones{"fonecobranca", "celularcob", "celular", "fonecomercial", "foneresidencial"};
    ficha.CpfCnpj = comDigitos(documentos).value(0);
    for (const QString& telefone : comDigitos(telefones)) ficha.Telefones << TelefoneLegivel(telefone);
    ficha.Telefones.removeDuplicates();
    return ficha;
}

struct TApuracao {
    TDevedor Devedor;
    TTaxasDoCliente Taxas;
};

/// Read apart from the titles: a join would repeat them for a name that two clients bear. The older client wins. Of one
/// that the user may not see, only the rates count.
void LeFichas(std::map<QString, TApuracao>& porNome) {
    QStringList nomes;
    for (const auto& [chave, apuracao] : porNome) nomes << apuracao.Devedor.Ficha.Fantasia;
    const TSql visivel = TSql("true").E(Visiveis("cliente"));
    for (const TLinha& cliente :
         LeSql({"select "
                "fantasia,multa,juros,diasjuros,id_cliente,nome,cgc,cpf,email,email1,fonecobranca,celularcob,celular,"
                "fonecomercial,foneresidencial,? visivel from cliente where fantasia in (?) and fantasia<>'' order by "
                "recno desc",
                visivel, nomes})) {
        const auto achado = porNome.find(ChaveDoNome(cliente[0].Texto()));
        if (achado == porNome.end()) continue;
        achado->second.Devedor.Ficha =
            cliente["visivel"].Inteiro()
                ? FichaDe(cliente)
                : TFichaDevedor{.Fantasia = cliente[0].Texto(), .Id = cliente["id_cliente"].Inteiro()};
        achado->second.Taxas = TTaxasDoCliente::De(cliente);
    }
}

bool Passa(const TTituloVencido& titulo, const TFiltroDevedores& filtro) {
    return titulo.Dias >= filtro.AtrasoMinimo && (filtro.Empresa.isEmpty() || Iguais(titulo.Empresa, filtro.Empresa));
}

void Ordena(std::vector<TDivida>& dividas, TOrdemDevedores ordem) {
    switch (ordem) {
        case TOrdemDevedores::Nome: break;
        case TOrdemDevedores::MaiorValor:
            std::ranges::stable_sort(dividas, std::greater(), [](const TDivida& d) { return d.Total.Corrigido; });
            break;
        case TOrdemDevedores::MaiorAtraso:
            std::ranges::stable_sort(dividas, std::greater(), [](const TDivida& d) { return d.Total.MaiorAtraso; });
            break;
        case TOrdemDevedores::Retorno:
            std::ranges::stable_sort(dividas, {}, [](const TDivida& d) {
                return std::pair(d.Devedor->Retorno.Vazia(), d.Devedor->Retorno);
            });
            break;
    }
}

}  // namespace

TSql EmCobranca() {
    // The rows of an apportionment repeat their parent's value, whatever type they have come to bear. Old ones whose
    // parent is gone name none.
    return {
        "tipo in (?) and ? and not (coalesce(vinculo,'') in ('R','D') or (id_origem is null and tipolancamento<=>? "
        "and coalesce(documentoauxiliar,'') like 'RT%'))",
        CodigosDoTipo(TTipoTitulo::Receber), SemPagamento, Lancamento::Distribuido};
}

void TTotalVencido::Soma(const TTituloVencido& titulo) {
    ++Titulos;
    MaiorAtraso = std::max(MaiorAtraso, titulo.Dias);
    Valor += titulo.Valor;
    Corrigido += titulo.Corrigido;
}

std::vector<TDevedor> LeDevedores(TData hoje) {
    std::map<QString, TApuracao> porNome;
    for (const TLinha& linha : TitulosVencidos(hoje)) {
        const QString nome = linha[0].Texto();
        TDevedor& devedor = porNome[ChaveDoNome(nome)].Devedor;
        if (devedor.Titulos.empty()) devedor.Ficha.Fantasia = nome;
        devedor.Titulos.push_back({.Recno = linha[1].Inteiro(),
                                   .Empresa = linha[2].Texto(),
                                   .Documento = linha[3].Texto(),
                                   .NumeroDocumento = linha[4].Texto(),
                                   .FormaPagamento = linha[5].Texto(),
                                   .Vencimento = linha[6].Data(),
                                   .Valor = linha[7].Moeda()});
    }
    for (const QString& nome : ClientesComContato()) {
        porNome.try_emplace(ChaveDoNome(nome), TApuracao{.Devedor = {.Ficha = {.Fantasia = nome}}});
    }
    for (const TLinha& acordo : ClientesComAcordo()) {
        TDevedor& devedor = porNome[ChaveDoNome(acordo[0].Texto())].Devedor;
        if (devedor.Titulos.empty()) devedor.Ficha.Fantasia = acordo[0].Texto();
        devedor.EmpresaDoAcordo = acordo[1].Texto();
    }
    LeFichas(porNome);

    std::vector<TDevedor> devedores;
    devedores.reserve(porNome.size());
    for (auto& [chave, apuracao] : porNome) {
        TDevedor& devedor = devedores.emplace_back(std::move(apuracao.Devedor));
        for (TTituloVencido& titulo : devedor.Titulos) {
            titulo.Dias = hoje - titulo.Vencimento;
            titulo.Corrigido = apuracao.Taxas.Corrigido(titulo.Valor, titulo.Dias).Arredondada();
            titulo.Valor = titulo.Valor.Arredondada();
        }
        std::ranges::sort(devedor.Titulos, {}, [](const auto& t) { return std::pair(t.Vencimento, t.Recno); });
        const TFichaDevedor& ficha = devedor.Ficha;
        devedor.Busca =
            QStringList{chave, ParaBusca(ficha.Nome), ParaBusca(ficha.CpfCnpj), ParaBusca(SemPontuacao(ficha.CpfCnpj))}
                .join(' ');
    }
    LeRetornos(devedores);
    return devedores;
}

void LeRetornos(std::vector<TDevedor>& devedores) {
    QHash<qint64, TDataHora> porId;
    QHash<QString, TDataHora> porNome;
    // The latest come first, so the earliest stays.
    for (const TLinha& retorno : RetornosPendentes()) {
        if (const qint64 id = retorno["id_cliente"].Inteiro()) porId[id] = retorno["retornar"].DataHora();
        porNome[ChaveDoNome(retorno["cliente"].Texto())] = retorno["retornar"].DataHora();
    }
    for (TDevedor& devedor : devedores) {
        const TDataHora doId = porId.value(devedor.Ficha.Id);
        const TDataHora doNome = porNome.value(ChaveDoNome(devedor.Ficha.Fantasia));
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
    return Titulos.empty() || std::ranges::any_of(Titulos, deOutra) ? QString() : Titulos[0]->Empresa;
}

std::vector<TDivida> FiltraDevedores(const std::vector<TDevedor>& devedores, const TFiltroDevedores& filtro) {
    const QString numero = filtro.Texto.trimmed();
    const QStringList palavras = ParaBusca(numero).split(' ', Qt::SkipEmptyParts);
    const auto temONumero = [&](const TTituloVencido& titulo) {
        return Iguais(titulo.Documento, numero) || Iguais(titulo.NumeroDocumento, numero);
    };

    const bool procuraPessoas =
        (!numero.isEmpty() || !filtro.RetornoAte.Vazia()) && filtro.Empresa.isEmpty() && filtro.AtrasoMinimo <= 0;

    std::vector<TDivida> dividas;
    for (const TDevedor& devedor : devedores) {
        if (!filtro.RetornoAte.Vazia() && (devedor.Retorno.Vazia() || devedor.Retorno.Data > filtro.RetornoAte))
            continue;
        if (!std::ranges::all_of(palavras, [&](const QString& palavra) { return devedor.Busca.contains(palavra); }) &&
            std::ranges::none_of(devedor.Titulos, temONumero)) {
            continue;
        }
        TDivida divida{.Devedor = &devedor};
        for (const TTituloVencido& titulo : devedor.Titulos) {
            if (!Passa(titulo, filtro)) continue;
            divida.Titulos.push_back(&titulo);
            divida.Total.Soma(titulo);
        }
        if (!divida.Titulos.empty() || procuraPessoas) dividas.push_back(std::move(divida));
    }
    Ordena(dividas, filtro.Ordem);
    return dividas;
}

std::vector<TDivida> ComoEstao(std::span<const TDivida> dividas, const std::vector<TDevedor>& devedores) {
    QHash<QString, const TDevedor*> porNome;
    for (const TDevedor& devedor : devedores) porNome[ChaveDoNome(devedor.Ficha.Fantasia)] = &devedor;
    std::vector<TDivida> atuais;
    for (const TDivida& divida : dividas) {
        const TDevedor* devedor = porNome.value(ChaveDoNome(divida.Devedor->Ficha.Fantasia));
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

TTotalVencido TotalDasDividas(const std::vector<TDivida>& dividas) {
    TTotalVencido total;
    for (const TDivida& divida : dividas) {
        for (const TTituloVencido* titulo : divida.Titulos) total.Soma(*titulo);
    }
    return total;
}

}  // namespace torvic
