/*
 * Finds what people typed into a record that gives way to its counterpart from the archives, and
 * words it as notices. The field tables drive it all: each field yields an SQL expression for its
 * comparable value, and TDiferencas turns these into pairs of columns that the queries select and
 * Perdidos reads back by position. Clients are judged by the times of saving at both ends. Records
 * that come from a list are judged by short hashes kept in `dalista`, which MarcasDaLista composes
 * and MudouDesdeALista compares. The queries know the arriving record as `la` and the local one as
 * `aqui`, and must run while both still hold their own values.
 */
#include "maintenance/troca/fichas.h"

#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "maintenance/troca/marcos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// What people fill in, as the registry calls it.
struct TCampo {
    const char* Coluna;
    // Null for `pix` and `dadosbancarios`. That does no harm because Perdidos prints only fields
    // that CamposDosDois took from CamposDaFicha, so payment details never get into a notice.
    const char* Titulo;
    enum TTipo { Texto, RazaoSocial, Documento, Valor, Dias } Tipo = Texto;

    // What a NULL is taken for, so that a field never filled in and one left blank do not count as
    // a difference.
    TSql Nada() const { return Tipo == Valor || Tipo == Dias ? TSql("0") : TSql("''"); }
    /// What was typed there in `ficha`.
    TSql De(const char* ficha) const;
    /// As a person writes it.
    QString Escrito(const TValor& valor) const;
};

// The order is that of the fields in a notice and, after CamposDoPagamento, that of the marks in
// `dalista`. A field put in the middle moves the marks of those behind it, and marks stored before
// would then be compared with the wrong fields. Titles may repeat, as they are only printed;
// columns may not, as they are searched for.
constexpr TCampo CamposDaFicha[] = {{"nome", "Razão Social", TCampo::RazaoSocial},
                                    {"cpf", "CPF", TCampo::Documento},
                                    {"cgc", "CNPJ", TCampo::Documento},
                                    {"inscricaoestadual", "Inscrição Estadual"},
                                    {"inscricaomunicipal", "Inscrição Municipal"},
                                    {"identidade", "Identidade"},
                                    {"nascimento", "Nascimento"},
                                    {"clientedesde", "Cliente Desde"},
                                    {"ativo", "Ativo"},
                                    {"tipocli", "Tipo"},
                                    {"atividade", "Atividade"},
                                    {"setor", "Setor"},
                                    {"tipo", "Função"},
                                    {"admissao", "Admissão"},
                                    {"feriasinicio", "Início das Férias"},
                                    {"feriasfim", "Fim das Férias"},
                                    {"apelido", "Contato"},
                                    {"contato", "Contato"},
                                    {"endereco", "Endereço"},
                                    {"numero", "Número"},
                                    {"referencia", "Complemento"},
                                    {"bairro", "Bairro"},
                                    {"cidade", "Cidade"},
                                    {"uf", "UF"},
                                    {"cep", "CEP"},
                                    {"celular", "Celular"},
                                    {"fonecelular", "Celular"},
                                    {"foneresidencial", "Telefone Residencial"},
                                    {"fonecomercial", "Telefone Comercial"},
                                    {"whatsapp", "WhatsApp"},
                                    {"email", "E-mail"},
                                    {"enderecocob", "Endereço de Cobrança"},
                                    {"complementocobranca", "Complemento de Cobrança"},
                                    {"bairrocob", "Bairro de Cobrança"},
                                    {"cidadecob", "Cidade de Cobrança"},
                                    {"ufcob", "UF de Cobrança"},
                                    {"cepcob", "CEP de Cobrança"},
                                    {"fonecobranca", "Telefone de Cobrança"},
                                    {"celularcob", "Celular de Cobrança"},
                                    {"email1", "E-mail de Cobrança"},
                                    {"vendedor", "Vendedor"},
                                    {"indicacao", "Indicação"},
                                    {"ciente", "Origem de Indicação"},
                                    {"planosaude", "Convênio"},
                                    {"dentista", "Doutor"},
                                    {"codigo", "Código"},
                                    {"formapagamento", "Forma de Pagamento"},
                                    {"ccustop", "Centro de Resultado"},
                                    {"ccustos", "Plano de Contas"},
                                    {"desconto", "Desconto", TCampo::Valor},
                                    {"diaspagar1", "Dias a Pagar (1)", TCampo::Dias},
                                    {"diaspagar2", "Dias a Pagar (2)", TCampo::Dias},
                                    {"diaspagar3", "Dias a Pagar (3)", TCampo::Dias},
                                    {"diaspagar4", "Dias a Pagar (4)", TCampo::Dias},
                                    {"diaspagar5", "Dias a Pagar (5)", TCampo::Dias},
                                    {"diaspagar6", "Dias a Pagar (6)", TCampo::Dias},
                                    {"diaspagar7", "Dias a Pagar (7)", TCampo::Dias},
                                    {"limitecredito", "Limite de Crédito", TCampo::Valor},
                                    {"vencimento", "Melhor Dia", TCampo::Dias},
                                    {"multa", "Multa", TCampo::Valor},
                                    {"juros", "Juros", TCampo::Valor},
                                    {"diasjuros", "Dias de Carência", TCampo::Dias},
                                    {"diasbloqueio", "Atraso Tolerado", TCampo::Dias},
                                    {"precohora", "Hora Técnica", TCampo::Valor},
                                    {"extra1", "Extra 1"},
                                    {"extra2", "Extra 2"},
                                    {"historico", "Observações"},
                                    {"observacao", "Observações"}};

/// How, and how much, somebody is paid.
constexpr TCampo CamposDoPagamento[] = {{"pix"}, {"dadosbancarios"}, {"percentual", "", TCampo::Valor}};

TSql TCampo::De(const char* ficha) const {
    // Without the coalesce a NULL would make the comparisons NULL, and a single one would turn the
    // whole concat of MarcasDaLista into NULL.
    const TSql valor{"coalesce(?,?)", Identificador(QString("%1.%2").arg(ficha, Coluna)), Nada()};
    // Some write a CPF without its dots.
    if (Tipo == Documento) return {"regexp_replace(?,'[-./ ]','')", valor};
    // The registry fills the full name in with the short one, which changes by itself.
    if (Tipo == RazaoSocial) return {"if(?=?,'',?)", valor, Identificador(QString(ficha) + ".fantasia"), valor};
    return valor;
}

// Gets the value as stored, not as De compares it, so a CPF keeps its dots in the notice.
QString TCampo::Escrito(const TValor& valor) const {
    if (valor.Vazio()) return "em branco";
    if (Tipo != Valor) return valor.Texto();
    // A day's interest has more than two decimals.
    const TMoeda moeda = valor.Moeda();
    // An amount of 1.50 equals its rounded self and is formatted as money; 0.0333 does not, and
    // would lose digits that way. The namespace is needed because plain Texto is the enumerator
    // here.
    return moeda == moeda.Arredondada() ? Formatada(moeda) : torvic::Texto(moeda);
}

/// The fields of that registry that both ends have.
std::vector<TCampo> CamposDosDois(const TBancoDeCaptura& captura, const QString& tabela,
                                  const QStringList& menos = {}) {
    std::vector<TCampo> campos;
    for (const TCampo& campo : CamposDaFicha) {
        const QString coluna = campo.Coluna;
        // A column missing at either end would make the query fail, since TDiferencas names it for
        // both `la` and `aqui`.
        if (!menos.contains(coluna) && captura.TemColuna(tabela, coluna) && ColunaExiste(TcDb->Rede, tabela, coluna))
            campos.push_back(campo);
    }
    return campos;
}

/// What a colleague is called was settled before. A supplier's record may have become somebody else's, say a new
/// landlord's.
QStringList JaAcertados(const QString& tabela) {
    return tabela == "fornec" ? QStringList{"apelido"} : QStringList{"nome", "apelido"};
}

/// `dalista` has a mark of each of these, in this order.
std::vector<TCampo> CamposMarcados(const QString& tabela) {
    // The payment fields come first, so where the table has all three, `pix` is mark 0,
    // `dadosbancarios` 1 and `percentual` 2.
    std::vector<TCampo> campos(std::begin(CamposDoPagamento), std::end(CamposDoPagamento));
    campos.insert(campos.end(), std::begin(CamposDaFicha), std::end(CamposDaFicha));
    // Only the columns of this end decide which fields have a mark. What the archive lacks must
    // not shift the positions; MarcasDaLista fills its place instead.
    std::erase_if(campos, [fora = JaAcertados(tabela), &tabela](const TCampo& campo) {
        return fora.contains(campo.Coluna) || !ColunaExiste(TcDb->Rede, tabela, campo.Coluna);
    });
    return campos;
}

// In characters of the hash. Marks already stored were cut to this length, so another one would
// misread them.
constexpr int TamanhoDaMarca = 4;

// Hashes the comparable value, so retyping a CPF without dots leaves its mark as it was. The mark
// can tell that a value changed, but not what it was.
TSql Marca(const TCampo& campo, const char* ficha) {
    return {"convert(left(md5(?),?) using latin1)", campo.De(ficha), TamanhoDaMarca};
}

/// Each of `Colunas` tells of `la` and `aqui` what gives way, and whether that is to be told.
struct TDiferencas {
    std::vector<TCampo> Campos;
    // Two for each field, in the order of Campos: the value that gives way, then whether to tell
    // it. Perdidos relies on this.
    std::vector<TSql> Colunas;

    /// Of a list of `daLista` only what has been typed here since the last one.
    TDiferencas(const std::vector<TCampo>& campos, const TSql& ficaADeLa, const QString& daLista = {});
    /// What gives way in that row, whose second column is the first of `Colunas`; empty where it is nothing.
    QString Perdidos(const TLinha& ficha) const;
};

TDiferencas::TDiferencas(const std::vector<TCampo>& campos, const TSql& ficaADeLa, const QString& daLista)
    : Campos(campos) {
    for (const TCampo& campo : Campos) {
        // Where the arriving record stays, the local value is lost, and otherwise the arriving
        // one.
        Colunas.push_back({"if(?,?,?)", ficaADeLa, Identificador(QString("aqui.") + campo.Coluna),
                           Identificador(QString("la.") + campo.Coluna)});
        TSql diferem{"?<>?", campo.De("la"), campo.De("aqui")};
        if (!daLista.isEmpty()) {
            // NULL where the record has no `dalista` yet.
            TSql mudou = MudouDesdeALista(daLista, campo.Coluna);
            const TSql preenchido{"?<>?", campo.De("aqui"), campo.Nada()};
            // A key or account that was typed here stays, and may not be that of whoever has the record now.
            if (campo.Tipo == TCampo::Documento || campo.Tipo == TCampo::RazaoSocial)
                mudou.Ou(
                    MudouDesdeALista(daLista, "pix").Ou(MudouDesdeALista(daLista, "dadosbancarios")).E(preenchido));
            // Say the last list brought A and the new one brings C. If A is still here, its mark
            // matches and nothing is told; if B was typed here, it is told. With no marks to go
            // by, the coalesce falls back on whether the field is filled in at all.
            diferem.E({"coalesce(?,?)", mudou, preenchido});
        }
        Colunas.push_back(diferem);
    }
}

QString TDiferencas::Perdidos(const TLinha& ficha) const {
    QStringList tinha;
    // Column 0 is the name of the record. Both columns of a pair are read even if nothing is told,
    // or the next field would get the wrong ones.
    int coluna = 1;
    for (const TCampo& campo : Campos) {
        const TValor valor = ficha[coluna++];
        if (ficha[coluna++].Inteiro() != 0) tinha << QString(campo.Titulo) + ' ' + campo.Escrito(valor);
    }
    return tinha.join(", ");
}

}  // namespace

QStringList AvisoDasFichasCorrigidas(const TBancoDeCaptura& captura, const QString& origem, const QString& filial) {
    const TMudancasDeNome deLa = captura.MudancasDeLa();
    // The query holds `temos` against the arriving record's time and `sabem` against the local
    // one's. An empty one gives way to `desde`, the latest of the three; if that is empty too,
    // there is no moment to count from.
    const TDataHora temos = ClientesDaFilialAte(filial, MudancasDaqui()), sabem = ClientesDaFilialAte(filial, deLa),
                    desde = std::max({temos, sabem, AbertaSemTroca(filial, deLa)});
    if (desde.Vazia()) return {};
    const TDiferencas diferencas(CamposDosDois(captura, "cliente"), "la.atualizado>aqui.atualizado");
    QStringList fichas;
    // With `temos` on the 10th and `sabem` on the 5th, a record saved there on the 12th and here
    // on the 8th was changed at both ends, and the local values are told. Saved there on the 9th,
    // it is left out. Equal times count as the same version. The straight_join reads the arriving
    // table first and looks each person up here by index.
    for (const TLinha& par : LeSql({"select aqui.fantasia,? from ? la straight_join cliente aqui force index "
                                    "(id_pessoa) on aqui.id_pessoa=la.id_pessoa where la.atualizado>? and "
                                    "aqui.atualizado>? and la.atualizado<>aqui.atualizado order by 1",
                                    diferencas.Colunas, Identificador(origem), temos.Vazia() ? desde : temos,
                                    sabem.Vazia() ? desde : sabem})) {
        const QString tinha = diferencas.Perdidos(par);
        if (!tinha.isEmpty()) fichas << "[" + par[0].Texto() + "]: " + tinha + '.';
    }
    return EmPaginas(
        "Fichas de clientes corrigidas nas duas instalações, antes de uma saber da outra. De cada uma ficou a que foi "
        "gravada por último. Confira o que a outra tinha:",
        fichas);
}

// An SQL expression over `la`, with one mark for each field of CamposMarcados. A column that the
// archive lacks gets dashes, which no hexadecimal hash contains, so that field always counts as
// changed.
TSql MarcasDaLista(const TBancoDeCaptura& captura, const QString& tabela) {
    std::vector<TSql> marcas;
    for (const TCampo& campo : CamposMarcados(tabela))
        marcas.push_back(captura.TemColuna(tabela, campo.Coluna) ? Marca(campo, "la")
                                                                 : TSql{"?", QString(TamanhoDaMarca, '-')});
    return {"concat(?)", marcas};
}

// An SQL condition over `aqui`. `coluna` must be one of CamposMarcados for that table, since the
// result of the search is used as it is.
TSql MudouDesdeALista(const QString& tabela, const QString& coluna) {
    const std::vector<TCampo> campos = CamposMarcados(tabela);
    const auto campo = std::ranges::find(campos, coluna, [](const TCampo& c) { return QString(c.Coluna); });
    // substr counts from 1, so the field at index 2 has its mark at 2 * 4 + 1 = 9, up to character
    // 12.
    return {"substr(aqui.dalista,?,?)<>?", (campo - campos.begin()) * TamanhoDaMarca + 1, TamanhoDaMarca,
            Marca(*campo, "aqui")};
}

// `pares` is the rest of the query from its `from` on, without an order, and has to name the two
// records `la` and `aqui`.
QStringList AvisoDasFichasDaLista(const TBancoDeCaptura& captura, const QString& tabela, const QString& nome,
                                  const TSql& pares) {
    // Leaving out the same JaAcertados as CamposMarcados does is what lets MudouDesdeALista find
    // each of these fields. The condition is "true" because the list's value replaces the local
    // one, whichever is later.
    const TDiferencas diferencas(CamposDosDois(captura, tabela, JaAcertados(tabela)), "true", tabela);
    QStringList fichas;
    for (const TLinha& par : LeSql({"select aqui.?,? ? order by 1", Identificador(nome), diferencas.Colunas, pares})) {
        const QString tinha = diferencas.Perdidos(par);
        if (!tinha.isEmpty()) fichas << "[" + par[0].Texto() + "]: " + tinha + '.';
    }
    return EmPaginas(
        "A lista da Matriz mudou o que estas fichas tinham aqui. Se algo foi corrigido aqui, peça à Matriz que o "
        "corrija também lá, e corrija-o aqui de novo:",
        fichas);
}

}  // namespace torvic
