#include "maintenance/troca/nomes.h"

#include <QSet>
#include <QTemporaryDir>

#include "common/clientes/referencias.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/declaracao.h"
#include "db/schema/identidades.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/zip.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Half a million clients may have passed to another company.
constexpr qint64 MaiorArquivo = 1 << 26;

bool Registro(const TMudancaDeNome& mudanca) {
    return mudanca.Antigo == mudanca.Novo;
}

bool Deixou(const TMudancaDeNome& mudanca, const QString& nome) {
    return !Registro(mudanca) && MesmoNome(mudanca.Antigo, nome);
}

/// A name that something had from that moment on; no moment is from before anybody remembers.
struct TNomeTido {
    QString Nome;
    TDataHora Desde;
};

/// What is called `nome` today was called so, and by these names before: the last one first. `completas` are the
/// changes that tell of all that was registered.
std::vector<TNomeTido> NomesTidos(QString nome, const TMudancasDeNome& mudancas, bool completas = false) {
    std::vector<TNomeTido> tidos;
    for (auto mudanca = mudancas.rbegin(); mudanca != mudancas.rend(); ++mudanca) {
        const bool recebeu = MesmoNome(mudanca->Novo, nome);
        // Where nothing has got the name since, it was another company's namesake that gave it up.
        if (!recebeu && (completas || !Deixou(*mudanca, nome))) continue;
        tidos.push_back({nome, mudanca->Momento});
        // Whoever has a name that was given up is something newer.
        if (!recebeu || Registro(*mudanca)) return tidos;
        nome = mudanca->Antigo;
    }
    tidos.push_back({nome, {}});
    // What got a name back has had it since it first did.
    for (TNomeTido& tido : tidos)
        tido.Desde = std::ranges::find_if(tidos.rbegin(), tidos.rend(), [&](const TNomeTido& antes) {
                         return MesmoNome(antes.Nome, tido.Nome);
                     })->Desde;
    return tidos;
}

/// When something last gave that name up, and did not get it back; no moment when nothing did.
TDataHora DeixadoEm(const QString& nome, const TMudancasDeNome& mudancas, std::optional<TDataHora> ate = {}) {
    TDataHora deixado, antes;
    QString chamado;
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (ate && mudanca.Momento > *ate) continue;
        if (Deixou(mudanca, nome)) {
            antes = std::exchange(deixado, mudanca.Momento);
            chamado = mudanca.Novo;
        } else if (!chamado.isEmpty() && Deixou(mudanca, chamado)) {
            chamado = mudanca.Novo;
            if (MesmoNome(chamado, nome)) deixado = antes;
        }
    }
    return deixado;
}

/// The names of those whom one end registered after somebody at the other end had given theirs up.
QStringList Xaras(const TMudancasDeNome& registradas, const TMudancasDeNome& mudancas) {
    QStringList xaras;
    for (const TMudancaDeNome& quem : registradas) {
        const TDataHora deixado = DeixadoEm(quem.Novo, mudancas);
        if (!deixado.Vazia() && deixado < quem.Momento) xaras << quem.Novo;
    }
    return xaras;
}

class TTraducao {
public:
    TMudancasDeNome Aqui;
    TMudancasDeNome La;
    /// Of things that both ends name alike, all that the other one remembers: it tells what is there today.
    TMudancasDeNome TodasLa;
    bool UmSo = false;
    QSet<QString> Registrados;
    /// What those are called here whom an identity tells, by what they are called there.
    QHash<QString, QString> Pessoas;
    /// Names of somebody here whom the other end does not know.
    QSet<QString> DeOutras;
    /// Those of the staff there, whether they are here or not.
    QSet<QString> DaEquipeDeLa;

    /// None when what has that name there has none here.
    std::optional<QString> Daqui(const QString& nome) const {
        if (const auto pessoa = Pessoas.find(ChaveDoNome(nome)); pessoa != Pessoas.end()) return *pessoa;
        for (const auto& [tido, desde] : NomesTidos(nome, La, UmSo)) {
            if (EhDeOutraPessoa(tido)) continue;
            if (Tem(tido) && (!UmSo || (EhOMesmo(tido, desde) && !EhDeOutro(tido, desde)))) return tido;
            if (DeixadoEm(tido, Aqui).Vazia() || (UmSo && !DeixadoEm(tido, La, desde).Vazia())) continue;
            const QString atual = NomeAtual(tido, desde, Aqui);
            // What has that name here is the one that has it there, and this is another one.
            if (Tem(atual) && !MesmoNome(atual, nome) && TemHoje(atual, TodasLa)) return nome;
            // Nobody there has that name: somebody here has given it up, and the other end has not heard of it.
            const bool soDaqui = !DaEquipeDeLa.contains(ChaveDoNome(nome)) && DeixadoEm(nome, La).Vazia();
            if (Tem(atual) && (soDaqui || !EhDeOutraPessoa(atual))) return atual;
        }
        // Both of those that the other end tells apart are here.
        const QString outro = NomeAtual(nome, {}, La);
        if (UmSo && Tem(nome) && Tem(outro) && !MesmoNome(outro, nome)) return nome;
        return {};
    }

    bool Tem(const QString& nome) const { return Registrados.contains(ChaveDoNome(nome)); }

private:
    /// Whom an identity tells has another name there than the one that is sought.
    bool EhDeOutraPessoa(const QString& nome) const {
        return DeOutras.contains(ChaveDoNome(nome)) ||
               std::ranges::any_of(Pessoas, [&](const QString& daqui) { return MesmoNome(daqui, nome); });
    }

    /// Whether what had that name there from that moment on is what has it here. Where only one end gave the name up
    /// before, what has it at the other is the newer thing if it came later too.
    bool EhOMesmo(const QString& nome, TDataHora desde) const {
        const TDataHora deixadoLa = DeixadoEm(nome, La, desde), deixadoAqui = DeixadoEm(nome, Aqui);
        if (deixadoLa.Vazia() == deixadoAqui.Vazia()) return true;
        return deixadoLa.Vazia() ? desde >= deixadoAqui : NomesTidos(nome, Aqui).front().Desde >= deixadoLa;
    }

    /// Something there got the name later, and is what has it here.
    bool EhDeOutro(const QString& nome, TDataHora desde) const {
        const TDataHora depois = NomesTidos(nome, La, UmSo).front().Desde;
        return depois > desde && TemHoje(nome, La) && EhOMesmo(nome, depois);
    }

    /// Whether something has the name today, as far as the changes tell.
    static bool TemHoje(const QString& nome, const TMudancasDeNome& mudancas) {
        const auto ultima = std::find_if(mudancas.rbegin(), mudancas.rend(), [&](const TMudancaDeNome& mudanca) {
            return MesmoNome(mudanca.Novo, nome) || Deixou(mudanca, nome);
        });
        return ultima != mudancas.rend() && MesmoNome(ultima->Novo, nome);
    }
};

/// None where a change names no company beside what it changed.
QString* EmpresaDe(TMudancaDeNome& mudanca) {
    if (QStringList{Chegou, Titulos, Clientes, Entregue, Compras, Primeira, Aberta}.contains(mudanca.Campo))
        return &mudanca.Antigo;
    const bool passou = mudanca.Campo == FichaDoCliente || mudanca.Campo == EmpresaDaPessoa;
    return passou && !mudanca.Novo.isEmpty() ? &mudanca.Novo : nullptr;
}

}  // namespace

bool MesmoNome(const QString& a, const QString& b) {
    return ChaveDoNome(a) == ChaveDoNome(b);
}

TMudancasDeNome MudancasDe(const QString& campo, TMudancasDeNome mudancas) {
    std::erase_if(mudancas, [&](const TMudancaDeNome& mudanca) { return !Iguais(mudanca.Campo, campo); });
    return mudancas;
}

TDataHora ChamadoDesde(const QString& nome, const TMudancasDeNome& mudancas) {
    TDataHora desde;
    for (const TMudancaDeNome& mudanca : mudancas)
        if (MesmoNome(mudanca.Novo, nome)) desde = mudanca.Momento;
    return desde;
}

QString NomeAtual(QString nome, TDataHora desde, const TMudancasDeNome& mudancas) {
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (mudanca.Momento >= desde && Deixou(mudanca, nome)) nome = mudanca.Novo;
    }
    return nome;
}

QStringList NomesAtuais(const QString& nome, const TMudancasDeNome& mudancas) {
    QStringList nomes;
    for (const TMudancaDeNome& mudanca : mudancas) {
        if (Deixou(mudanca, nome)) nomes << NomeAtual(mudanca.Novo, mudanca.Momento, mudancas);
    }
    nomes.removeDuplicates();
    return nomes;
}

/// Every installation begins with a company called "Empresa", which is another one in each.
TMudancasDeNome MudancasDaqui(TConexao& conexao, const QString& tabela) {
    TMudancasDeNome mudancas;
    for (const TLinha& linha : LeSql({"select campo,antigo,novo,momento from ? where (campo<>'cliente' or "
                                      "campo='cliente' and antigo<>novo) and not "
                                      "(campo='empresa' and antigo='Empresa') order by momento,recno",
                                      Identificador(tabela)},
                                     conexao)) {
        TMudancaDeNome mudanca{linha[0].Texto(), linha[1].Texto(), linha[2].Texto(), linha[3].DataHora()};
        // Other capitals are no other name.
        if (Registro(mudanca) || !MesmoNome(mudanca.Antigo, mudanca.Novo)) mudancas.push_back(mudanca);
    }
    const TMudancasDeNome empresas = MudancasDe("empresa", mudancas);
    for (TMudancaDeNome& mudanca : mudancas) {
        if (QString* empresa = EmpresaDe(mudanca)) *empresa = NomeAtual(*empresa, mudanca.Momento, empresas);
    }
    return mudancas;
}

TMudancasDeNome RegistradasAqui() {
    TMudancasDeNome registradas;
    for (const TLinha& quem :
         LeSql("select nome,inclusao from vendedor where id_pessoa is null and nome<>'' and inclusao is not null"))
        registradas.push_back({RegistradaLa, quem[0].Texto(), quem[0].Texto(), quem[1].DataHora()});
    return registradas;
}

QStringList NomesAnteriores(const QString& empresa) {
    QStringList nomes;
    for (const TNomeTido& tido : NomesTidos(empresa, MudancasDe("empresa", MudancasDaqui()))) {
        if (!Existe("empresa", "descricao", tido.Nome)) nomes << tido.Nome;
    }
    return nomes;
}

QByteArray TextoDasMudancas(const TMudancasDeNome& mudancas) {
    QStringList linhas;
    for (const TMudancaDeNome& m : mudancas)
        linhas << QStringList{m.Campo, m.Antigo, m.Novo, ParaQt(m.Momento.Iso())}.join('\t');
    return linhas.join('\n').toUtf8();
}

std::optional<TMudancasDeNome> MudancasDoPacote(const QString& zip) {
    const auto soOsNomes = [](const QString& nome) { return Iguais(nome, ArquivoDosNomes) ? ArquivoDosNomes : ""; };
    const QTemporaryDir pasta;
    if (BytesAExtrair(zip, soOsNomes) > MaiorArquivo || ExtraiZip(zip, pasta.path(), soOsNomes).isEmpty()) return {};
    TMudancasDeNome mudancas;
    for (const QString& linha : QString::fromUtf8(LeArquivo(pasta.filePath(ArquivoDosNomes))).split('\n')) {
        const QStringList partes = linha.split('\t');
        if (partes.size() == 4)
            mudancas.push_back({partes[0], partes[1], partes[2], TDataHora::DeIso(partes[3].toStdString())});
    }
    TTraducao traducao{.Aqui = MudancasDe("empresa", MudancasDaqui()), .La = MudancasDe("empresa", mudancas)};
    for (const QString& nome : LeSql("select descricao from empresa").Textos())
        traducao.Registrados << ChaveDoNome(nome);
    for (TMudancaDeNome& mudanca : mudancas) {
        if (QString* empresa = EmpresaDe(mudanca)) *empresa = traducao.Daqui(*empresa).value_or(*empresa);
    }
    return mudancas;
}

std::vector<std::pair<QString, QString>> TrazNomes(const TTabelaQueChega& tabela, const TSql& registrados,
                                                   const TMudancasDeNome& deLa, bool umSo) {
    TTraducao traducao{.Aqui = tabela.Daqui ? *tabela.Daqui : MudancasDe(tabela.Campo, MudancasDaqui()),
                       .La = MudancasDe(tabela.Campo, deLa),
                       .TodasLa = MudancasDe(tabela.Campo, tabela.DeLa),
                       .UmSo = umSo};
    const TMudancasDeNome pessoasLa = MudancasDe(DaPessoa + tabela.Campo, deLa);
    if (pessoasLa.empty() && std::ranges::all_of(traducao.Aqui, Registro) && std::ranges::all_of(traducao.La, Registro))
        return {};
    const TResultado daqui = LeSql(registrados);
    QHash<QString, QString> pessoas;
    for (const TLinha& registrado : daqui) {
        traducao.Registrados << ChaveDoNome(registrado[0].Texto());
        if (daqui.Colunas().size() > 1) pessoas[registrado[1].Texto()] = registrado[0].Texto();
    }
    for (const TMudancaDeNome& la : pessoasLa) {
        traducao.DaEquipeDeLa << ChaveDoNome(la.Novo);
        if (const QString nome = pessoas.value(la.Antigo); !nome.isEmpty())
            traducao.Pessoas[ChaveDoNome(la.Novo)] = nome;
    }
    for (const TMudancaDeNome& la : MudancasDe(RegistradaLa, deLa)) traducao.DaEquipeDeLa << ChaveDoNome(la.Novo);
    if (const bool deVendedores = tabela.Campo == "cliente" && daqui.Colunas().size() > 1; deVendedores) {
        for (const QString& xara : Xaras(MudancasDe(RegistradaLa, deLa), traducao.Aqui))
            traducao.Pessoas[ChaveDoNome(xara)] = xara;
        for (const QString& xara : Xaras(RegistradasAqui(), traducao.La)) traducao.DeOutras << ChaveDoNome(xara);
    }

    const TSql onde = Identificador(tabela.Nome), coluna = Identificador(tabela.Coluna);
    std::vector<std::pair<QString, QString>> outros;
    std::vector<TSql> trocas;
    QStringList trocados;
    for (const QString& nome :
         LeSql({"select distinct ? from ? where ?", coluna, onde, TSql{"?>''", coluna}.E(tabela.Quais)}).Textos()) {
        const std::optional<QString> daqui = traducao.Daqui(nome);
        if (!daqui) {
            if (umSo && traducao.Tem(nome)) outros.push_back({nome, NomeAtual(nome, {}, traducao.La)});
        } else if (!MesmoNome(*daqui, nome)) {
            trocas.push_back({"when ? then ?", nome, *daqui});
            trocados << nome;
        }
    }
    if (!trocados.isEmpty()) {
        GravaSql({"update ? set ?=case ? ? end where ?", onde, coluna, coluna, TSql::Junta(trocas, " "),
                  TSql{"? in (?)", coluna, trocados}.E(tabela.Quais)});
    }
    return outros;
}

void MantemNomesDosTitulos(const QString& tabela, const QString& coluna, const TMudancasDeNome& deLa,
                           const TSql& quais) {
    const TMudancasDeNome aqui = MudancasDe(coluna, MudancasDaqui()), la = MudancasDe(coluna, deLa);
    if (std::ranges::all_of(aqui, Registro) && std::ranges::all_of(la, Registro)) return;
    const TSql campo = Identificador(coluna);
    for (const char* daqui : {"recpag", "hstconta"}) {
        const TSql ambos{"? o straight_join ? t using (id_titulo)", Identificador(tabela), Identificador(daqui)};
        const TSql diferem = TSql{"o.?<>t.? and o.?>'' and t.?>''", campo, campo, campo, campo}.E(quais);
        for (const TLinha& nomes : LeSql({"select distinct o.?,t.? from ? where ?", campo, campo, ambos, diferem})) {
            const QString nomeLa = nomes[0].Texto(), nomeAqui = nomes[1].Texto();
            const bool mesmo = std::ranges::any_of(NomesTidos(nomeLa, la), [&](const TNomeTido& tido) {
                const QStringList nomesAqui = NomesAtuais(tido.Nome, aqui) + QStringList{tido.Nome};
                return std::ranges::any_of(nomesAqui, [&](const QString& nome) { return MesmoNome(nome, nomeAqui); });
            });
            if (mesmo)
                GravaSql({"update ? set o.?=t.? where o.?=? and t.?=? and ?", ambos, campo, campo, campo, nomeLa, campo,
                          nomeAqui, quais});
        }
    }
}

QString NomeComNumero(const QString& nome, int largura, const std::function<bool(const QString& livre)>& ocupado) {
    for (int i = 2;; ++i) {
        const QString fim = ' ' + QString::number(i), livre = nome.left(largura - fim.size()).trimmed() + fim;
        if (!ocupado(livre)) return livre;
    }
}

void TrocaNomes(std::vector<TNomeNovo> trocas, const std::function<void(const QString&, const QString&)>& propaga) {
    while (!trocas.empty()) {
        const auto livre = std::ranges::find_if(trocas, [&](const TNomeNovo& troca) {
            return std::ranges::none_of(trocas, [&](const TNomeNovo& outra) {
                return &outra != &troca && MesmoNome(outra.Antigo, troca.Novo);
            });
        });
        if (livre != trocas.end()) {
            propaga(livre->Antigo, livre->Novo);
            trocas.erase(livre);
        } else {
            const QString provisorio = QString::number(NovaIdentidade() % 1'000'000'000);
            propaga(trocas.front().Antigo, provisorio);
            trocas.front().Antigo = provisorio;
            // It may wait for two others that change theirs with each other.
            std::ranges::rotate(trocas, trocas.begin() + 1);
        }
    }
}

void TrazNomesDaColuna(const QString& tabela, const QString& coluna, const TMudancasDeNome& deLa) {
    struct TCadastro {
        QString Tabela;
        TSql Registrados;
        /// The titles' column with the same names.
        QString Campo;
    };
    static const TCadastro centros{"ccustop", "select descricao nome from ccustop", "custoprincipal"},
        planos{"ccustos", "select descricao nome from ccustos", "custosecundario"};
    static const QMap<QString, TCadastro> cadastros{
        {"custoprincipal", centros},
        {"ccustop", centros},
        {"custosecundario", planos},
        {"ccustos", planos},
        {"indicacao", {"indica", "select indicacao nome from indica", "indicacao"}},
        {"atividade", {"atividad", "select atividade nome from atividad", "atividade"}},
        {"setor", {"setor", "select descricao nome from setor", "setor"}},
        {"operador", {"vendedor", "select apelido,id_pessoa from vendedor", "operador"}},
        // Titles name sellers as their clients.
        {"vendedor", {"vendedor", NomesDosFuncionarios, "cliente"}}};
    const TCadastro cadastro = cadastros.value(coluna);
    if (TemNaRede(cadastro.Tabela)) TrazNomes({tabela, coluna, cadastro.Campo}, cadastro.Registrados, deLa);
}

}  // namespace torvic
