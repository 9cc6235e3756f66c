/*
 * Chooses which titles a listing shows and offers them to the reports as a table of named columns.
 * TTitulosAListar yields row positions in the dataset, and TLinhasDaListagem reads those rows on
 * demand through a function for each column. What is known about the other party, such as
 * telephone and address, is loaded beforehand and looked up by company and name. A collection
 * round, the `Romaneio` option, also drops repeated titles, shows the full debt and adds the
 * average delay.
 */
#include "finance/impressos/linhas.h"

#include "common/clientes/telefones.h"
#include "common/sessao/alcance.h"
#include "core/conversao/documentos.h"
#include "db/acesso/comandos.h"
#include "finance/impressos/partes.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/nomes.h"
#include "finance/titulos/repetidos.h"
#include "platform/report/dados_banco.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// What the listing shows of a party beyond the title itself. Where no register has the name, it
// stays blank.
struct TParte {
    QString Telefone, Endereco, Cpf;
    TMoeda AtrasoMedio;
};

/// By company and name, since branches may each have somebody of that name.
using TPartes = QHash<std::pair<QString, QString>, TParte>;

/// In the order in which they are searched.
std::vector<TFichasDasPartes> CadastrosDe(TTipoTitulo tipo, const QSet<QString>& nomes) {
    // The mobile number gets the alias `celular`, the name that it has in the client register, so
    // that one reader serves both.
    const auto pessoal = [&] {
        return TFichasDasPartes("vendedor", "nome", "fonecomercial,foneresidencial,fonecelular celular", nomes);
    };
    if (FamiliaDoTipo(tipo) == TFamiliaTitulo::Comissao) return {pessoal()};
    // All the families but commissions and receipts look among the suppliers.
    if (FamiliaDoTipo(tipo) != TFamiliaTitulo::Receber)
        return {{"fornec", "fantasia", "fonecomercial,foneresidencial", nomes}};
    std::vector<TFichasDasPartes> cadastros{
        {"cliente", "fantasia",
         "fonecomercial,foneresidencial,celular,whatsapp,enderecocob,complementocobranca,"
         "bairrocob,endereco,numero,referencia,bairro,cpf,cgc",
         nomes}};
    // The party of a lost title may be a client or a member of staff. Clients come first and win
    // when both have the name.
    if (tipo == TTipoTitulo::Perdido) cadastros.push_back(pessoal());
    return cadastros;
}

void LePartes(TTipoTitulo tipo, TPartes& partes) {
    // Branches may share a name, and the set has it looked up once for all of them.
    QSet<QString> nomes;
    for (const auto& [empresa, nome] : partes.keys()) nomes << nome;
    const std::vector<TFichasDasPartes> cadastros = CadastrosDe(tipo, nomes);
    for (auto parte = partes.begin(); parte != partes.end(); ++parte) {
        const auto& [empresa, nome] = parte.key();
        // The name alone picks the register. The company matters only afterwards, when De chooses
        // the record within it.
        const auto cadastro =
            std::ranges::find_if(cadastros, [&nome = nome](const auto& fichas) { return fichas.Tem(nome); });
        if (cadastro == cadastros.end()) continue;
        // The registers load different columns. One that was not loaded reads as empty, so
        // suppliers get a telephone but neither address nor CPF.
        const auto texto = [ficha = cadastro->De(nome, empresa)](const QString& campo) {
            return ficha.Tem(campo) ? ficha[campo].Texto() : QString();
        };
        // Whoever goes round to collect must find the door.
        const QString endereco =
            texto("enderecocob").trimmed().isEmpty()
                ? JuntaPreenchidos({texto("endereco"), texto("numero"), texto("referencia"), texto("bairro")}, ", ")
                : JuntaPreenchidos({texto("enderecocob"), texto("complementocobranca"), texto("bairrocob")}, ", ");
        *parte = {TelefonesDe(texto).value(0), endereco, PrimeiroNumero({texto("cpf"), texto("cgc")}), {}};
    }
}

/// A payment made within five days of the due date is not late.
void CalculaAtrasoMedio(TPartes& partes) {
    // A title with just enough in it to ask TPartesDosTitulos whose it is. Listed parties and
    // payments both pass through it, so that they meet under one key.
    const auto titulo = [](const QString& empresa, const QString& nome) {
        return TTitulo{.Tipo = TTipoTitulo::Receber, .Empresa = empresa, .Cliente = nome};
    };
    std::vector<TTitulo> listados;
    for (const auto& [empresa, nome] : partes.keys()) listados.push_back(titulo(empresa, nome));
    const TPartesDosTitulos deQuem(listados);
    struct TAtrasos {
        TMoeda Dias;
        qint64 Vezes = 0;
    };
    QHash<QString, TAtrasos> atrasos;
    // The sum and the count cover payments of the last 180 days that came more than five days
    // late, for each company and client, within what the user may see.
    for (const TLinha& pagos :
         LeSql({"select empresa,cliente,sum(datediff(datapagamento,datavencimento)),count(*) from recpag where ? group "
                "by 1,2",
                TSql{"tipo=? and datapagamento>curdate()-interval 180 day and datediff(datapagamento,datavencimento)>5",
                     CodigoDoTipo(TTipoTitulo::Recebido)}
                    .E(Visiveis("recpag"))})) {
        TAtrasos& dele = atrasos[ChaveDoNome(deQuem.Nome(titulo(pagos[0].Texto(), pagos[1].Texto())))];
        // Days and payments are added up apart and divided at the end, so that groups weigh by
        // their size: 12 days in one payment and 60 in four make 72 / 5 = 14.4, not the 13.5
        // between their averages.
        dele.Dias += pagos[2].Moeda();
        dele.Vezes += pagos[3].Inteiro();
    }
    for (auto parte = partes.begin(); parte != partes.end(); ++parte) {
        const TAtrasos dele = atrasos.value(ChaveDoNome(deQuem.Nome(titulo(parte.key().first, parte.key().second))));
        // Without late payments the delay stays at zero, and nothing is divided by a count of
        // zero.
        if (dele.Vezes > 0) parte->AtrasoMedio = dele.Dias / dele.Vezes;
    }
}

// A view of the dataset, not a copy: it keeps positions and reads a value when asked, so the
// dataset must outlive it. Some column functions hold `this`, so the object must stay where it was
// made.
class TLinhasDaListagem : public TDados {
public:
    TLinhasDaListagem(const TTitulosAListar& titulos, TOpcoesDasLinhas opcoes)
        : recPag_(titulos.RecPag), posicoes_(titulos.Posicoes()) {
        // The binary search needs ascending positions, which Repetidas gives because it keeps the
        // order of the table.
        const auto repetida = [repetidas = titulos.Repetidas()](int posicao) {
            return std::ranges::binary_search(repetidas, posicao);
        };
        // The round leaves out repeated titles. The other listings keep them and mark them with 1
        // in the `repetido` column.
        if (opcoes.Romaneio) std::erase_if(posicoes_, repetida);
        Acrescenta("repetido", [repetida](const TRegistro& titulo) { return int(repetida(titulo.Linha())); });
        if (opcoes.Romaneio) {
            // These must be added before the plain columns of the same names, which they hide
            // because Coluna finds the first.
            for (const char* nome : {"valorprevisto", "corrigido"}) DaDivida(nome);
        }
        for (const char* nome :
             {"empresa", "cliente", "documento", "datadocumento", "datavencimento", "valorprevisto", "datapagamento",
              "valorreal", "conciliado", "numerodocumento", "formapagamento", "nf", "historico", "custosecundario",
              "custoprincipal", "tipolancamento", "tipo", "clienteconta", "diasatraso"}) {
            DoTitulo(nome);
        }
        // In whole centavos, so that the total is that of the printed rows and of the collection desk.
        Acrescenta("corrigido", [&campo = recPag_["corrigido"]](const TRegistro& titulo) {
            return titulo[campo].Moeda().Arredondada();
        });
        // The mere access creates a blank entry, and LePartes fills in just the entries that exist
        // by then.
        for (const int posicao : posicoes_) partes_[ParteDe(recPag_.Registro(posicao))];
        LePartes(titulos.Tipo, partes_);
        // This must follow LePartes, which writes whole entries and would set the delay back to
        // zero.
        if (opcoes.Romaneio) CalculaAtrasoMedio(partes_);
        DaParte("telefone", &TParte::Telefone);
        DaParte("endereco", &TParte::Endereco);
        DaParte("cpf", &TParte::Cpf);
        DaParte("ate7", &TParte::AtrasoMedio);
    }

    int Linhas() override { return static_cast<int>(posicoes_.size()); }
    void Posiciona(int linha) override { atual_ = linha; }
    // Column names are kept in lower case, so a report may ask in another case. An unknown name
    // gives -1.
    int Coluna(const QString& nome) override { return static_cast<int>(colunas_.indexOf(nome.toLower())); }
    QStringList Colunas() override { return colunas_; }
    TDado Valor(int coluna) override {
        // Past the last row, or in an empty listing, the value is empty instead of a read beyond
        // the positions.
        return atual_ < Linhas() ? leituras_[coluna](recPag_.Registro(posicoes_[atual_])) : TDado();
    }

private:
    using TLeitura = std::function<TDado(const TRegistro&)>;

    /// Of two columns of one name, the first is read.
    void Acrescenta(const QString& nome, TLeitura leitura) {
        colunas_ << nome;
        leituras_.push_back(std::move(leitura));
    }
    void DoTitulo(const QString& nome) {
        Acrescenta(nome, [&campo = recPag_[nome]](const TRegistro& titulo) { return DadoDe(titulo[campo]); });
    }
    /// The collector asks for all that the client owes, also of a title whose card did not pay.
    void DaDivida(const QString& nome) {
        Acrescenta(nome, [&campo = recPag_[nome], &previsto = recPag_["valorprevisto"],
                          &comTaxa = recPag_["valorcomtaxa"]](const TRegistro& titulo) {
            // The amount grows by the ratio of the debt to the expected value. With 95 expected,
            // 100 with the fee and 114 corrected, the debt is 114 * 100 / 95 = 120.
            const TMoeda valor = titulo[campo].Moeda(), liquido = titulo[previsto].Moeda();
            const TMoeda devido = std::max(titulo[comTaxa].Moeda(), liquido);
            // An expected value of zero cannot divide, so the amount then stays as it is. A fee
            // column below the expected value changes nothing, owing to the maximum above.
            return (liquido > 0 ? valor.Proporcao(devido, liquido) : valor).Arredondada();
        });
    }
    // The pair must have the order of the key of TPartes, company and then name.
    TPartes::key_type ParteDe(const TRegistro& titulo) const {
        return {titulo[empresa_].Texto(), titulo[cliente_].Texto()};
    }
    template <class T>
    void DaParte(const QString& nome, T TParte::*membro) {
        Acrescenta(nome, [=, this](const TRegistro& titulo) { return partes_[ParteDe(titulo)].*membro; });
    }

    // Members are set in the order of declaration, and the two fields below read this one, so it
    // must stay above them.
    const TDataset& recPag_;
    const TCampo& empresa_ = recPag_["empresa"];
    const TCampo& cliente_ = recPag_["cliente"];
    std::vector<int> posicoes_;
    TPartes partes_;
    QStringList colunas_;
    std::vector<TLeitura> leituras_;
    int atual_ = 0;
};

}  // namespace

// Walks the table once, so the positions come out ascending. The binary searches here and in the
// listing count on that order.
std::vector<int> TTitulosAListar::Posicoes() const {
    const TCampo &tipo = RecPag["tipo"], &recno = RecPag["recno"];
    std::vector<int> posicoes;
    for (const TRegistro& titulo : RecPag) {
        if (TipoDoCodigo(titulo[tipo].Texto()) != Tipo) continue;
        const qint64 registro = titulo[recno].Inteiro();
        // With only the selected wanted, the marks alone decide, even for a title outside the
        // filter. Otherwise the filter decides, and `ForaDoFiltro` must be sorted for the search.
        if (ApenasSelecionados ? TituloMarcado(registro) : !std::ranges::binary_search(ForaDoFiltro, registro))
            posicoes.push_back(titulo.Linha());
    }
    return posicoes;
}

// Gives the positions of titles that repeat another listed one, in the order of Posicoes. Normal
// entries are taken out first, so they neither count as repeated nor make another one so.
std::vector<int> TTitulosAListar::Repetidas() const {
    const TCampo& lancamento = RecPag["tipolancamento"];
    std::vector<int> posicoes = Posicoes();
    std::erase_if(posicoes,
                  [&](int posicao) { return RecPag.Registro(posicao)[lancamento].Texto() == Lancamento::Normal; });
    TRepetidos repetidos;
    // All the candidates are shown to `repetidos` before the first is judged.
    for (const int posicao : posicoes) repetidos.Ve(TTitulo::De(RecPag.Registro(posicao)));
    std::erase_if(posicoes, [&](int posicao) { return !repetidos.Repete(TTitulo::De(RecPag.Registro(posicao))); });
    return posicoes;
}

QString TTitulosAListar::TituloTerciario() const {
    QString titulo = DescricaoFiltro;
    if (ApenasSelecionados) titulo += " (apenas selecionados)";
    // The count is of the titles listed, after type and filter. A selection is not described as
    // cut, since the user picked it.
    if (Cortada && !ApenasSelecionados) titulo += QString(" (só os %1 primeiros)").arg(Posicoes().size());
    if (!Repetidas().empty()) titulo += " (rateios somados uma só vez)";
    return titulo;
}

// Only a listing of receipts can have a client in common; for the others the answer is empty.
QString TTitulosAListar::Cliente() const {
    return FamiliaDoTipo(Tipo) == TFamiliaTitulo::Receber ? DeTodos("cliente") : QString();
}

QString TTitulosAListar::DeTodos(const char* coluna) const {
    const TCampo& campo = RecPag[coluna];
    const std::vector<int> posicoes = Posicoes();
    const auto de = [&](int posicao) { return RecPag.Registro(posicao)[campo].Texto(); };
    const QString primeiro = posicoes.empty() ? QString() : de(posicoes[0]);
    // Gives the value that all the listed titles share, as the first one spells it. Differing
    // values give an empty text, and so does a listing without titles.
    return std::ranges::all_of(posicoes, [&](int p) { return Iguais(de(p), primeiro); }) ? primeiro : QString();
}

// The result refers to `titulos.RecPag`, so that dataset must stay alive as long as the report
// reads from it.
std::shared_ptr<TDados> LinhasDaListagem(const TTitulosAListar& titulos, TOpcoesDasLinhas opcoes) {
    return std::make_shared<TLinhasDaListagem>(titulos, opcoes);
}

}  // namespace torvic
