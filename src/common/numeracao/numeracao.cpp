/*
 * Issues document numbers from counters, one column for each series, kept in `contador` or, with
 * numbering by company, in the company's row of `empresa`. A TPedido settles the table, company
 * and series of one request. ProximoNumero advances the counter one statement at a time,
 * ProximosNumeros takes several numbers under a row lock, and EspiaProximoNumero leaves the
 * counter alone. Before a number is issued, Usado looks for it in the tables that its series
 * names, and a number in use is skipped.
 */
#include "common/numeracao/numeracao.h"

#include "common/chaves/interruptores.h"
#include "common/numeracao/series.h"
#include "common/titulos/fatos.h"
#include "core/conversao/datas.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/se_puder.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// A whole round of the shortest series that restarts.
constexpr int MaximoDeTentativas = 100'000;

/// Its titles would count as the payment of whichever activity took the number, and its visit would conclude or cancel
/// that one. Those of another installation's activity would be taken for them by people.
bool DeAtividadeExcluida(const QString& numero) {
    const TSql titulos = TSql{"documento like ?", ComecaCom(numero)}.Ou(DoDocumento(numero));
    return Existe("agenda", "vendagerada", numero) ||
           std::ranges::any_of(std::array{"recpag", "hstconta", "hstcobra"},
                               [&](const char* tabela) { return Existe(tabela, titulos); });
}

bool MultiEmpresa() {
    return ConfigAtiva("numeracaomultiempresa");
}

/// One request for a number.
class TPedido {
public:
    // Without a company the request falls back to the shared counter, even when numbering by
    // company is on. Members are initialised in the order of their declaration, so `porEmpresa_`
    // must stay declared before `serie_`, which uses it.
    TPedido(const QString& empresa, const QString& codigo, const QString& tabela)
        : empresa_(empresa),
          tabela_(tabela.toLower()),
          porEmpresa_(MultiEmpresa() && !empresa.isEmpty()),
          serie_(EscolheSerie(codigo, tabela, porEmpresa_)) {}

    // Must be true before a number is asked for: the other methods use `serie_` without testing
    // it.
    bool Possivel() const { return serie_ && RetomaConexao(TcDb->Rede, "ProximoNumero"); }

    // Does not test whether the next number is in use, so the one issued later may be higher.
    QString Espia() const {
        const TResultado atual = LeSql({"select ? from ? ?", Identificador(serie_->Coluna), Contadores(), Linha()});
        return atual.Vazio() ? SemContador() : serie_->Texto(serie_->Seguinte(atual.Valor().Inteiro()), Sufixo());
    }

    // Each try moves the stored counter, even when its number is in use: from 41, with 42 taken,
    // the second try issues 43 and the counter stays at 43.
    QString Emite() const {
        const QString sufixo = Sufixo();
        for (int tentativa = 0; tentativa < MaximoDeTentativas; ++tentativa) {
            if (!Avanca()) return SemContador();
            // The server keeps this value for each connection, so another workstation advancing
            // the same counter does not disturb it. It must be read before another statement can
            // replace it.
            const qint64 contador = TcDb->Rede.UltimoId();
            const QString numero = serie_->Texto(contador, sufixo);
            if (Usado(numero)) continue;
            Registra(contador);
            return numero;
        }
        return SemNumeroLivre();
    }

    /// Inside a transaction, where giving up throws.
    QStringList Emite(qsizetype quantos) const {
        const QString sufixo = Sufixo();
        const TSql coluna = Identificador(serie_->Coluna);
        // `for update` holds the counter's row until the transaction ends, so nobody else can
        // advance it between this read and the update below.
        const TResultado atual = LeSql({"select ? from ? ? for update", coluna, Contadores(), Linha()});
        if (atual.Vazio()) SemContador();
        qint64 contador = std::max<qint64>(atual.Valor().Inteiro(), 0);
        QStringList numeros;
        // From 10, with 12 in use, a request for three gives 11, 13 and 14, and 14 is stored.
        // `usados` counts the numbers in use over the whole request, not for each number.
        for (int usados = 0; numeros.size() < quantos;) {
            contador = serie_->Seguinte(contador);
            if (const QString numero = serie_->Texto(contador, sufixo); !Usado(numero)) {
                numeros << numero;
            } else if (++usados == MaximoDeTentativas) {
                SemNumeroLivre();
            }
        }
        GravaSql({"update ? set ?=? ?", Contadores(), coluna, contador, Linha()});
        Registra(contador);
        return numeros;
    }

private:
    void Registra(qint64 contador) const {
        // Logs only the requests that used the shared counter although numbering by company is on.
        if (!MultiEmpresa() || porEmpresa_) return;
        GravaLog("Contador Multi Empresa", QString("Tipo=%1  Valor=%2").arg(serie_->Codigo).arg(contador));
    }

    QString SemNumeroLivre() const { return Desiste("não há número livre na série " + serie_->Codigo + " !!!"); }

    TSql Contadores() const { return Identificador(porEmpresa_ ? "empresa" : "contador"); }

    // The order and the limit make the reading and the update reach the same single row, even if
    // two companies have the same `descricao`.
    TSql Linha() const {
        return (porEmpresa_ ? TSql{"where descricao=?", empresa_} : TSql()) + " order by recno limit 1";
    }

    // One statement reads, advances and stores, and hands the new value back as the insert id.
    bool Avanca() const {
        const TSql coluna = Identificador(serie_->Coluna);
        // A null or negative counter counts as zero, so the first number is 1.
        TSql seguinte{"greatest(coalesce(?,0),0)+1", coluna};
        // With a limit of 999, 998 is followed by 999 and 999 by 1.
        if (serie_->Limite > 0) seguinte = {"if(?>=?,1,?)", coluna, serie_->Limite, seguinte};
        return GravaSql({"update ? set ?=last_insert_id(?) ?", Contadores(), coluna, seguinte, Linha()}) > 0;
    }

    static QString Sufixo() {
        if (!Variaveis.CodigoMaquina.isEmpty()) return Variaveis.CodigoMaquina;
        // `<=>` also compares nulls, so a null year is filled in and an equal one is not written
        // again.
        const QString ano = AnoCurto(DataServidor());
        // The stored year is only a note: the number does not depend on it.
        SePuder([&] { GravaSql({"update contador set anoatual=? where not anoatual<=>?", ano, ano}); });
        return ano;
    }

    // A missing company may be stored as empty or as null, and both must match.
    TSql DaEmpresa() const {
        return empresa_.isEmpty() ? TSql("empresa='' or empresa is null") : TSql{"empresa=?", empresa_};
    }

    // Characters 21 and 22 of an invoice's access key are its model.
    bool NotaUsada(const QString& numero, const char* modelo, const char* tipo) const {
        // A row without an access key cannot show its model, so its type and number alone decide.
        TSql condicao{"(danfe is null or substring(danfe,21,2)=?) and tiponfcnfe=? and notafiscal=?", modelo, tipo,
                      QString("00" + numero)};
        return Existe("danfe", MultiEmpresa() ? condicao.E(DaEmpresa()) : condicao);
    }

    /// A split or an agreement took the order's number from its title, which may be gone. Another company's title
    /// leaves the number free.
    bool AnotadoEmTitulo(const QString& numero) const {
        const auto empresaEm = [](const char* tabela) {
            return TSql{"(select t.empresa from ? t where t.id_titulo=fatotitulo.id_titulo limit 1)",
                        Identificador(tabela)};
        };
        // `coalesce` takes the company from the first of the three tables that still has the
        // title. When none has it, `empresa_` is compared with itself and the number counts as
        // used.
        return Existe("fatotitulo",
                      {"numero in (?,?) and fato in (?,?) and coalesce(?,?,?,?)=?", numero, numero.left(11),
                       LetraDe(TFato::Distribuicao), LetraDe(TFato::OrdemDeServico), empresaEm("recpag"),
                       empresaEm("hstconta"), empresaEm("hstcobra"), empresa_, empresa_});
    }

    bool Usado(const QString& numero) const {
        using enum TBuscaNumero;
        const TSql peloNumero{"numero=?", numero};
        switch (serie_->Busca) {
            // Leads to the final `return false`: numbers of such a series are issued without a
            // search.
            case Nenhuma: break;
            case EmpresaENumero: return Existe(tabela_, DaEmpresa().E(peloNumero));
            case Numero: return Existe(tabela_, peloNumero);
            case DocumentoAuxiliar: {
                // A group that came from another installation may be in the history, and this counter behind it.
                const TSql peloGrupo{"documentoauxiliar=?", numero};
                return Existe(tabela_, peloGrupo) || (tabela_ == "recpag" && Existe("hstconta", peloGrupo));
            }
            case Atividade:
                return Existe(tabela_, peloNumero) || (tabela_ == "concluid" && Existe("atendcli", peloNumero)) ||
                       DeAtividadeExcluida(numero);
            case OrdemDeServico: {
                // The order of a title that came from another installation stayed there.
                const auto usadoEm = [&](const char* tabela, const TSql& coluna) {
                    return Existe(tabela, DaEmpresa().E({"? in (?,?)", coluna, numero, numero.left(11)}));
                };
                return usadoEm("os", "numero") || usadoEm("oshst", "numero") ||
                       usadoEm("recpag", "documentoauxiliar") || usadoEm("hstconta", "documentoauxiliar") ||
                       AnotadoEmTitulo(numero);
            }
            case Nfe: return NotaUsada(numero, "55", "NFE");
            case Nfce: return NotaUsada(numero, "65", "NFC");
            case Cte: return Existe("danfecte", DaEmpresa().E({"nf=?", numero}));
            case Mdfe: return Existe("danfemdfe", DaEmpresa().E({"nf=?", numero}));
            case Contrato: return Existe("pomcontrato", {"contratonumero=?", numero});
        }
        return false;
    }

    QString SemContador() const {
        return Desiste(porEmpresa_ ? "a empresa [" + empresa_ + "] não foi encontrada para numerar o documento !!!"
                                   : "o contador de documentos está vazio, execute a verificação de integridade !!!");
    }

    // Throws inside a transaction, so that the caller cannot go on and confirm it without a
    // number. Outside one it warns and returns an empty text, which callers must take as no
    // number.
    static QString Desiste(const QString& motivo) {
        if (TTransacao::AlgumaAberta()) throw Erro(", " + motivo);
        Adverte(", " + motivo);
        return {};
    }

    QString empresa_;
    QString tabela_;
    bool porEmpresa_;
    std::optional<TSerie> serie_;
};

}  // namespace

QString ProximoNumero(const QString& empresa, const QString& serie, const QString& tabela) {
    const TPedido pedido(empresa, serie, tabela);
    return pedido.Possivel() ? pedido.Emite() : QString();
}

QStringList ProximosNumeros(const QString& empresa, const QString& serie, const QString& tabela, qsizetype quantos) {
    const TPedido pedido(empresa, serie, tabela);
    // Must be open before Emite runs: it keeps the lock on the counter's row and makes Desiste
    // throw instead of warn. A failure therefore never returns a short list.
    TTransacao transacao(TcDb->Rede);
    if (!pedido.Possivel()) throw Erro("Não foi possível numerar os documentos da série " + serie + ".");
    const QStringList numeros = pedido.Emite(quantos);
    transacao.Confirma();
    return numeros;
}

QString EspiaProximoNumero(const QString& empresa, const QString& serie, const QString& tabela) {
    const TPedido pedido(empresa, serie, tabela);
    return pedido.Possivel() ? pedido.Espia() : QString();
}

}  // namespace torvic
