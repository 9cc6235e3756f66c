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
    const char* Titulo;
    enum TTipo { Texto, Documento, Valor, Dias } Tipo = Texto;

    bool EhNumero() const { return Tipo == Valor || Tipo == Dias; }
    bool Preenchido(const TValor& valor) const { return EhNumero() ? valor.Moeda() != 0 : !valor.Vazio(); }
    /// As a person writes it.
    QString Escrito(const TValor& valor) const;
};

constexpr TCampo CamposDaFicha[] = {{"nome", "Razão Social"},
                                    {"cpf", "CPF", TCampo::Documento},
                                    {"cgc", "CNPJ", TCampo::Documento},
                                    {"inscricaoestadual", "Inscrição Estadual"},
                                    {"inscricaomunicipal", "Inscrição Municipal"},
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
                                    {"cepcob", "CEP de Cobrança"},
                                    {"fonecobranca", "Telefone de Cobrança"},
                                    {"celularcob", "Celular de Cobrança"},
                                    {"email1", "E-mail de Cobrança"},
                                    {"vendedor", "Vendedor"},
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
                                    {"historico", "Observações"},
                                    {"observacao", "Observações"}};

QString TCampo::Escrito(const TValor& valor) const {
    if (valor.Vazio()) return "em branco";
    if (Tipo != Valor) return valor.Texto();
    // A day's interest has more than two decimals.
    const TMoeda moeda = valor.Moeda();
    return moeda == moeda.Arredondada() ? Formatada(moeda) : torvic::Texto(moeda);
}

/// The fields of that registry that both ends have.
std::vector<TCampo> CamposDosDois(const TBancoDeCaptura& captura, const QString& tabela,
                                  const QStringList& menos = {}) {
    std::vector<TCampo> campos;
    for (const TCampo& campo : CamposDaFicha) {
        const QString coluna = campo.Coluna;
        if (!menos.contains(coluna) && captura.TemColuna(tabela, coluna) && ColunaExiste(TcDb->Rede, tabela, coluna))
            campos.push_back(campo);
    }
    return campos;
}

/// What a colleague is called was settled before. A supplier's record may have become somebody else's, say a new
/// landlord's.
std::vector<TCampo> CamposDaLista(const TBancoDeCaptura& captura, const QString& tabela) {
    return CamposDosDois(captura, tabela, tabela == "fornec" ? QStringList{"apelido"} : QStringList{"nome", "apelido"});
}

/// Each of `Colunas` tells of `la` and `aqui` what gives way, and whether it was something else.
struct TDiferencas {
    std::vector<TCampo> Campos;
    std::vector<TSql> Colunas;

    TDiferencas(const std::vector<TCampo>& campos, const TSql& ficaADeLa);
    /// What gives way in that row, whose second column is the first of `Colunas`; empty where it is nothing.
    QString Perdidos(const TLinha& ficha, bool comBrancos = true) const;
};

TDiferencas::TDiferencas(const std::vector<TCampo>& campos, const TSql& ficaADeLa) : Campos(campos) {
    for (const TCampo& campo : Campos) {
        const TSql la = Identificador(QString("la.") + campo.Coluna),
                   aqui = Identificador(QString("aqui.") + campo.Coluna);
        // Some write a CPF without its dots.
        const auto valor = [&](const TSql& de) {
            return campo.EhNumero()                  ? TSql{"coalesce(?,0)", de}
                   : campo.Tipo == TCampo::Documento ? TSql{"regexp_replace(coalesce(?,''),'[-./ ]','')", de}
                                                     : TSql{"coalesce(?,'')", de};
        };
        Colunas.push_back({"if(?,?,?)", ficaADeLa, aqui, la});
        Colunas.push_back({"?<>?", valor(la), valor(aqui)});
    }
}

QString TDiferencas::Perdidos(const TLinha& ficha, bool comBrancos) const {
    QStringList tinha;
    int coluna = 1;
    for (const TCampo& campo : Campos) {
        const TValor valor = ficha[coluna++];
        if (ficha[coluna++].Inteiro() != 0 && (comBrancos || campo.Preenchido(valor)))
            tinha << QString(campo.Titulo) + ' ' + campo.Escrito(valor);
    }
    return tinha.join(", ");
}

}  // namespace

QStringList AvisoDasFichasCorrigidas(const TBancoDeCaptura& captura, const QString& origem, const QString& filial) {
    const TMudancasDeNome deLa = captura.MudancasDeLa();
    const TDataHora temos = ClientesDaFilialAte(filial, MudancasDaqui()), sabem = ClientesDaFilialAte(filial, deLa),
                    desde = std::max({temos, sabem, AbertaSemTroca(filial, deLa)});
    if (desde.Vazia()) return {};
    const TDiferencas diferencas(CamposDosDois(captura, "cliente"), "la.atualizado>aqui.atualizado");
    QStringList fichas;
    for (const TLinha& par : LeSql({"select aqui.fantasia,? from ? la straight_join cliente aqui force index "
                                    "(id_pessoa) on aqui.id_pessoa=la.id_pessoa where la.atualizado>? and "
                                    "aqui.atualizado>? and la.atualizado<>aqui.atualizado order by 1",
                                    diferencas.Colunas, Identificador(origem), temos.Vazia() ? desde : temos,
                                    sabem.Vazia() ? desde : sabem})) {
        const QString tinha = diferencas.Perdidos(par);
        fichas << '[' + par[0].Texto() + "]" + (tinha.isEmpty() ? "" : ": " + tinha) + '.';
    }
    return EmPaginas(
        "Fichas de clientes corrigidas nas duas instalações, antes de uma saber da outra. De cada uma ficou a que foi "
        "gravada por último. Confira o que a outra tinha:",
        fichas);
}

TSql ResumoDaFicha(const TBancoDeCaptura& captura, const QString& tabela, const QString& ficha) {
    std::vector<TSql> valores;
    const auto junta = [&](const QString& coluna) {
        valores.push_back({"coalesce(?,'')", Identificador(ficha + '.' + coluna)});
    };
    for (const TCampo& campo : CamposDaLista(captura, tabela)) junta(campo.Coluna);
    for (const QString& coluna : captura.AsQueTem(tabela, {"pix", "dadosbancarios", "percentual"})) junta(coluna);
    return {"convert(md5(concat_ws('|',?)) using latin1)", valores};
}

QStringList AvisoDasFichasDaLista(const TBancoDeCaptura& captura, const QString& tabela, const QString& nome,
                                  const TSql& pares) {
    const TDiferencas diferencas(CamposDaLista(captura, tabela), "true");
    QStringList fichas;
    for (const TLinha& par : LeSql({"select aqui.?,? ? and not aqui.dalista<=>? order by 1", Identificador(nome),
                                    diferencas.Colunas, pares, ResumoDaFicha(captura, tabela, "aqui")})) {
        const QString tinha = diferencas.Perdidos(par, false);
        if (!tinha.isEmpty()) fichas << "[" + par[0].Texto() + "]: " + tinha + '.';
    }
    return EmPaginas(
        "A lista da Matriz mudou o que estas fichas tinham aqui. Se algo foi corrigido aqui, peça à Matriz que o "
        "corrija também lá, e corrija-o aqui de novo:",
        fichas);
}

}  // namespace torvic
