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
    enum TTipo { Texto, Valor, Dias } Tipo = Texto;

    /// As a person writes it.
    QString Escrito(const TValor& valor) const;
};

constexpr TCampo Campos[] = {{"nome", "Razão Social"},
                             {"cpf", "CPF"},
                             {"cgc", "CNPJ"},
                             {"inscricaoestadual", "Inscrição Estadual"},
                             {"ativo", "Ativo"},
                             {"tipocli", "Tipo"},
                             {"apelido", "Contato"},
                             {"endereco", "Endereço"},
                             {"numero", "Número"},
                             {"referencia", "Complemento"},
                             {"bairro", "Bairro"},
                             {"cidade", "Cidade"},
                             {"cep", "CEP"},
                             {"celular", "Celular"},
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
                             {"limitecredito", "Limite de Crédito", TCampo::Valor},
                             {"vencimento", "Melhor Dia", TCampo::Dias},
                             {"multa", "Multa", TCampo::Valor},
                             {"juros", "Juros", TCampo::Valor},
                             {"diasjuros", "Dias de Carência", TCampo::Dias},
                             {"diasbloqueio", "Atraso Tolerado", TCampo::Dias},
                             {"historico", "Observações"}};

QString TCampo::Escrito(const TValor& valor) const {
    if (valor.Vazio()) return "em branco";
    if (Tipo != Valor) return valor.Texto();
    // A day's interest has more than two decimals.
    const TMoeda moeda = valor.Moeda();
    return moeda == moeda.Arredondada() ? Formatada(moeda) : torvic::Texto(moeda);
}

}  // namespace

QStringList AvisoDasFichasCorrigidas(const TBancoDeCaptura& captura, const QString& origem, const QString& filial) {
    const TMudancasDeNome deLa = captura.MudancasDeLa();
    const TDataHora temos = ClientesDaFilialAte(filial, MudancasDaqui()), sabem = ClientesDaFilialAte(filial, deLa),
                    desde = std::max({temos, sabem, AbertaSemTroca(filial, deLa)});
    if (desde.Vazia()) return {};
    std::vector<TCampo> campos;
    std::vector<TSql> colunas;
    for (const TCampo& campo : Campos) {
        const QString coluna = campo.Coluna;
        if (!captura.TemColuna("cliente", coluna) || !ColunaExiste(TcDb->Rede, "cliente", coluna)) continue;
        campos.push_back(campo);
        const TSql la = Identificador("la." + coluna), aqui = Identificador("aqui." + coluna),
                   nada = campo.Tipo == TCampo::Texto ? TSql("''") : TSql("0");
        colunas.push_back({"if(la.atualizado>aqui.atualizado,?,?)", aqui, la});
        colunas.push_back({"coalesce(?,?)<>coalesce(?,?)", la, nada, aqui, nada});
    }
    QStringList fichas;
    for (const TLinha& par :
         LeSql({"select aqui.fantasia,? from ? la straight_join cliente aqui force index "
                "(id_pessoa) on aqui.id_pessoa=la.id_pessoa where la.atualizado>? and "
                "aqui.atualizado>? and la.atualizado<>aqui.atualizado order by 1",
                colunas, Identificador(origem), temos.Vazia() ? desde : temos, sabem.Vazia() ? desde : sabem})) {
        QStringList tinha;
        for (int i = 0; i < std::ssize(campos); ++i) {
            if (const bool difere = par[2 + 2 * i].Inteiro() != 0; difere)
                tinha << QString(campos[i].Titulo) + ' ' + campos[i].Escrito(par[1 + 2 * i]);
        }
        fichas << '[' + par[0].Texto() + "]" + (tinha.isEmpty() ? "" : ": " + tinha.join(", ")) + '.';
    }
    if (fichas.isEmpty()) return {};
    return {
        "Fichas de clientes corrigidas nas duas instalações, antes de uma saber da outra. De cada uma ficou a que foi "
        "gravada por último. Confira o que a outra tinha:\n\n" +
        fichas.join("\n\n")};
}

}  // namespace torvic
