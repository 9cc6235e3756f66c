#include "app/passeio/filiais.h"

#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/tabelas.h"
#include "platform/widgets/guarda.h"
#include "support/servidor.h"

namespace torvic {
namespace {

QString Diz(const TTitulo& t) {
    const bool origem = EhOrigemDeDivisao(t);
    return QStringList{CodigoDoTipo(origem ? TTipoTitulo::Nenhum : t.Tipo),
                       t.Empresa,
                       t.Cliente,
                       t.Documento,
                       t.NumeroDocumento,
                       Texto(t.DataVencimento),
                       Texto(t.ValorPrevisto),
                       origem ? "split" : Texto(t.ValorReal),
                       Texto(t.DataPagamento),
                       t.CustoPrincipal,
                       t.CustoSecundario,
                       LetraDe(t.Vinculo.Como)}
        .join('|');
}

/// Those that a branch and the head office both know something of.
const std::vector<const TComandoDoPasseio*>& Urna(TTipoTitulo lado) {
    static std::map<TTipoTitulo, std::vector<const TComandoDoPasseio*>> urnas;
    auto& urna = urnas[lado];
    if (!urna.empty()) return urna;
    for (const TComandoDoPasseio& comando : ComandosDoPasseio()) {
        const std::string_view nome = comando.Nome;
        // Registries travel on their own, and rights not at all.
        if (nome.starts_with("rename") || nome == "change rights") continue;
        if (lado == TTipoTitulo::Receber || !comando.SoAReceber) urna.insert(urna.end(), comando.Peso, &comando);
    }
    return urna;
}

}  // namespace

TTesteDeFiliais::TTesteDeFiliais() : TTesteDeCobranca(TEmpresas::SoMatriz) {
    HojeDoPasseio = HojeDoTeste;
    PreparaFirma();
    Sql("insert into empresa (descricao) values ('NORTE')");
    MontaEmpresasVisiveis();
    TcDb->ArqCaptura.Parametros = BancoDeTeste("captura");
    bancos_[Matriz] = TcDb->Rede.Parametros;
}

void TTesteDeFiliais::AbreFiliais() {
    for (const QString& filial : Filiais) {
        bancos_[filial] = BancoDeTeste(filial.toLower());
        for (const QString& tabela : ListaTabelas(TcDb->Rede)) {
            const TSql nova = Identificador(bancos_[filial].Banco + '.' + tabela);
            Sql({"create table ? like ?", nova, Identificador(tabela)});
            Sql({"insert into ? select * from ?", nova, Identificador(tabela)});
        }
        Sql({"update ? set nossonumero=nossonumero+?", Identificador(bancos_[filial].Banco + ".conta"),
             1000 * (1 + Filiais.indexOf(filial))});
    }
}

void TTesteDeFiliais::Entra(const QString& empresa) {
    TcDb->Rede.Parametros = bancos_[empresa];
    TcDb->Rede.Conecta();
    Variaveis.EmpresaPadrao = empresa;
    Variaveis.Empresas.clear();
}

void TTesteDeFiliais::Opera(const QString& onde, const TTurno& turno) {
    Entra(onde);
    diario_ << "at " + onde;
    TOperadora ana(turno.Semente);
    std::swap(ana.Memoria, memorias_[onde]);
    for (int i = 0; i < turno.Passos; ++i) {
        ana.Comeca(++passo_);
        if (onde == Matriz || (turno.ParaOutraEmpresa > 0 && ana.UmaEm(turno.ParaOutraEmpresa)))
            Variaveis.EmpresaPadrao = ana.UmDe(QStringList{Matriz} + Filiais);
        const TTipoTitulo lado = ana.UmaEm(4) ? TTipoTitulo::Pagar : TTipoTitulo::Receber;
        if (std::exchange(ana.Lado, lado) != lado) ana.MudaPara(lado);
        const TComandoDoPasseio& comando = *ana.UmDe(Urna(lado));
        turno.Bate();
        ana.Diario << QString("%1. %2").arg(passo_).arg(comando.Nome);
        const TLivro livro = TLivro::Le();
        TEfeito efeito;
        Protege([&] { comando.Faz(ana, livro, efeito); });
        ana.Arruma();
    }
    diario_ += ana.Diario;
    std::swap(ana.Memoria, memorias_[onde]);
}

TContas TTesteDeFiliais::LeContas(const QString& onde) {
    Entra(onde);
    TContas contas;
    for (const auto& [id, titulo] : TLivro::Le().Titulos) contas[titulo.Identidade] = Diz(titulo);
    return contas;
}

QStringList TTesteDeFiliais::Diferencas(const QString& filial, const TContas& antesLa, const TContas& antesAqui) {
    const TContas la = LeContas(filial), aqui = LeContas(Matriz);
    const auto de = [](const TContas& contas, qint64 id) {
        const auto conta = contas.find(id);
        return conta == contas.end() ? QString() : conta->second;
    };
    std::set<qint64> todos;
    for (const TContas& contas : {la, aqui, antesLa, antesAqui}) {
        for (const auto& [id, conta] : contas) {
            if (conta.section('|', 1, 1) == filial || (la.contains(id) && aqui.contains(id))) todos.insert(id);
        }
    }
    QStringList diferencas;
    for (const qint64 id : todos) {
        // The head office had given it to that branch, while its own one took the payment, which prevails.
        if (!la.contains(id) && !antesLa.contains(id) && de(aqui, id).section('|', 1, 1) != filial) continue;
        if (de(la, id) != de(aqui, id))
            diferencas << QString("%1: %2 has %3, and the head office %4")
                              .arg(QString::number(id), filial, de(la, id), de(aqui, id));
    }
    return diferencas;
}

}  // namespace torvic
