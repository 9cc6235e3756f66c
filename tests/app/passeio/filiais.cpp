/*
 * Runs a head office and its branches within one test, each on a database of its own, and compares
 * what they say of the same titles. Entering an end points the one shared connection at its
 * database, so whatever reads or writes next does so there. Clerks work at an end in turns and
 * leave their memory behind for the next turn, while the banks are common to all ends. Packages
 * carry the titles across, and afterwards snapshots of both ends, taken before and after, tell
 * real differences from those that the next exchange settles.
 */
#include "app/passeio/filiais.h"

#include "app/passeio/sementes.h"
#include "common/sessao/listas.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/tabelas.h"
#include "db/relogio.h"
#include "finance/acordos/acordo.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/recepcao.h"
#include "platform/widgets/guarda.h"
#include "support/servidor.h"

namespace torvic {
namespace {

// Two ends agree on a title when Resto and Boleto match; the other fields only help to judge a
// difference. For the source of a split, the type and the amount paid give way to fixed values, so
// that these two cannot make the ends differ.
TConta ContaDe(const TTitulo& t, const QString& lote) {
    const bool origem = EhOrigemDeDivisao(t);
    const QStringList resto{CodigoDoTipo(origem ? TTipoTitulo::Nenhum : t.Tipo),
                            t.Empresa,
                            t.Cliente,
                            t.Documento,
                            Texto(t.DataVencimento),
                            Texto(t.ValorPrevisto),
                            origem ? "split" : Texto(t.ValorReal),
                            Texto(t.DataPagamento),
                            t.CustoPrincipal,
                            t.CustoSecundario,
                            LetraDe(t.Vinculo.Como)};
    return {.Empresa = t.Empresa,
            .Boleto = t.NumeroDocumento + '|' + lote,
            .Resto = resto.join('|'),
            .EmGrupo = t.Vinculo.Como != TParentesco::Nenhum || t.NoGrupo("DT"),
            .EmAberto = t.Tipo == TTipoTitulo::Receber && !t.Pago(),
            .VaiCom = t.Representa() || t.Vinculo.Como == TParentesco::Taxa ? t.Vinculo.Origem : 0,
            .Gravada = t.Atualizado};
}

/// Those that a branch and the head office both know something of.
const std::vector<const TComandoDoPasseio*>& Urna(TTipoTitulo lado) {
    // Filled at the first call for each side and kept for the whole run. It holds pointers, so the
    // commands must stay where they are in memory.
    static std::map<TTipoTitulo, std::vector<const TComandoDoPasseio*>> urnas;
    auto& urna = urnas[lado];
    if (!urna.empty()) return urna;
    for (const TComandoDoPasseio& comando : ComandosDoPasseio()) {
        const QString nome = comando.Nome;
        // Registries travel on their own, and rights, settings and the rules of shares not at all. A typed number may
        // be that of another end's slip.
        if (nome.startsWith("rename") || nome == "change rights" || nome == "change the shares" ||
            nome == "change the number" || nome == "change a setting" || nome == "change the card's fee" ||
            nome.endsWith("transfer"))
            continue;
        if (lado == TTipoTitulo::Pagar && comando.SoAReceber) continue;
        // A command is drawn as often as it is repeated here: one of weight 3 goes in 3 times, or
        // 12 times if it deals with slips.
        const bool deBoleto = nome.endsWith("slip") || nome == "remit" || nome.contains("return");
        urna.insert(urna.end(), comando.Peso * (deBoleto ? 4 : 1), &comando);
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
    // Entra looks the connection up here, also when the destructor returns to the head office, so
    // it must be kept before any branch is entered.
    servidores_[Matriz] = TcDb->Rede.Parametros;
}

// Must run while connected to the head office, as the unqualified table names are read from there.
// Until then the branches have no connection that Entra could use.
void TTesteDeFiliais::AbreFiliais() {
    for (const QString& filial : Filiais) {
        servidores_[filial] = BancoDeTeste(filial.toLower());
        for (const QString& tabela : ListaTabelas(TcDb->Rede)) {
            const TSql nova = Identificador(servidores_[filial].Banco + '.' + tabela);
            Sql({"create table ? like ?", nova, Identificador(tabela)});
            Sql({"insert into ? select * from ?", nova, Identificador(tabela)});
        }
        // FILIAL counts on from 1000 above the head office's number and NORTE from 2000 above it,
        // so slips issued at different ends do not share a number until one end has issued about a
        // thousand.
        Sql({"update ? set nossonumero=nossonumero+?", Identificador(servidores_[filial].Banco + ".conta"),
             1000 * (1 + Filiais.indexOf(filial))});
    }
}

void TTesteDeFiliais::Vai(const QString& onde) {
    Entra(onde);
    Configuracoes.MatrizFtp = Matriz;
    Configuracoes.FilialFtp = onde;
}

QStringList TTesteDeFiliais::Trocam(const QString& filial) {
    QStringList avisos;
    const TData hoje = DataServidor();
    const TEscopo dias{filial, HojeDoTeste + -5, hoje};
    // The branch goes first, so that the head office's package is made when the branch's news is
    // already in. Each package is made while connected to its sender and taken in after moving to
    // the receiver; the period names the branch in both directions.
    for (const QString& de : {filial, Matriz}) {
        Vai(de);
        const QString zip = CaminhoPrograma(de + ".zip");
        Empacota(zip, {de, dias.Inicio, dias.Fim},
                 de == Matriz ? EnviosDaMatriz(dias, {"Movimento Financeiro"}) : EnviosDaFilial(dias), {});
        Vai(de == Matriz ? filial : Matriz);
        TBancoDeCaptura captura;
        const TRelato relato = de == Matriz ? IncorporaPacoteDaMatriz(captura, zip, dias)
                                            : IncorporaPacoteDaFilial(captura, zip, dias, hoje);
        EXPECT_EQ(relato.Falhas, QStringList());
        for (const TMensagem& aviso : relato.Avisos) avisos << aviso.Texto;
    }
    return avisos;
}

void TTesteDeFiliais::ParcelaTudo(const QString& cliente, const QString& empresa) {
    const TData hoje = DataServidor();
    TAcordo acordo{.Cliente = {.Fantasia = cliente}, .Empresa = empresa};
    acordo.Titulos = TitulosNegociaveis(cliente, empresa, hoje);
    // The debt is negotiated at its principal, and the plan divides that amount, so titles, amount
    // and plan are filled in this order.
    acordo.Negociado = acordo.Principal();
    acordo.Classificacao = {"BOLETO", "COBRANCA"};
    acordo.Plano = GeraPlano({acordo.Negociado, 0, hoje, 2, hoje + 10});
    LancaAcordo(acordo, hoje);
}

// The end must have its connection in servidores_ already, since an unknown name would silently
// add an empty one. The companies are cleared so that no choice made at the last end lives on
// here.
void TTesteDeFiliais::Entra(const QString& empresa) {
    TcDb->Rede.Parametros = servidores_[empresa];
    TcDb->Rede.Conecta();
    Variaveis.EmpresaPadrao = empresa;
    Variaveis.Empresas.clear();
}

QStringList TTesteDeFiliais::Opera(const QString& onde, const TTurno& turno) {
    Entra(onde);
    diario_ << "at " + onde;
    TOperadora ana(turno.Semente);
    // The clerk borrows the memory of this end and the common banks until the swaps at the bottom
    // give them back. A return in between would lose both.
    std::swap(ana.Memoria, memorias_[onde]);
    std::swap(ana.Bancos, bancos_);
    TLivro livro = TLivro::Le();
    QStringList violacoes;
    for (int i = 0; i < turno.Passos && violacoes.isEmpty(); ++i) {
        // A step that is not chosen still uses up its number, so the others keep theirs when only
        // some are run.
        ana.Comeca(++passo_);
        if (!EhPassoEscolhido(passo_)) continue;
        // The head office draws a company at every step. A branch that has drawn another one keeps
        // it for the following steps, until a new draw or the next Entra.
        if (onde == Matriz || (turno.ParaOutraEmpresa > 0 && ana.UmaEm(turno.ParaOutraEmpresa)))
            Variaveis.EmpresaPadrao = ana.UmDe(QStringList{Matriz} + Filiais);
        const TTipoTitulo lado = ana.UmaEm(4) ? TTipoTitulo::Pagar : TTipoTitulo::Receber;
        if (std::exchange(ana.Lado, lado) != lado) ana.MudaPara(lado);
        const TComandoDoPasseio& comando = *ana.UmDe(Urna(lado));
        turno.Bate();
        ana.Diario << QString("%1. %2").arg(passo_).arg(comando.Nome);
        TEfeito efeito;
        bool feito = false;
        Protege([&] { feito = comando.Faz(ana, livro, efeito); });
        ana.Arruma();
        // A refused command counts as not done. Violacoes then gets no effect to expect.
        feito = feito && !ana.Recusado;
        // The ledger just read becomes the starting point of the next step, so each command
        // answers only for its own changes.
        const TLivro antes = std::exchange(livro, TLivro::Le());
        ana.Memoria.EsqueceExcluidos(livro);
        violacoes = ana.Queixas + Violacoes(antes, livro, feito ? &efeito : nullptr);
    }
    diario_ += ana.Diario;
    std::swap(ana.Memoria, memorias_[onde]);
    std::swap(ana.Bancos, bancos_);
    return violacoes;
}

// Reads whichever end is connected, so onde must have been entered before. A slip whose title has
// since taken another number is not heard of.
void TTesteDeFiliais::OuveDosBoletos(const QString& onde) {
    const TLivro livro = TLivro::Le();
    for (const auto& [boleto, emitido] : bancos_.Boletos) {
        const TTitulo* const titulo = livro.Titulo(emitido.Identidade);
        if (titulo && titulo->NumeroDocumento == boleto.second) memorias_[onde].Ouvidos.insert(boleto);
    }
}

TContas TTesteDeFiliais::LeContas(const QString& onde) {
    Entra(onde);
    QMap<qint64, QString> lotes;
    // A title may be in either table, so the lots of both are gathered by identity first. One
    // without a lot gets an empty text after the bar.
    for (const char* tabela : {"recpag", "hstconta"}) {
        for (const TLinha& linha : LeSql({"select id_titulo,loteconta from ?", Identificador(tabela)}))
            lotes[linha[0].Inteiro()] = linha[1].Texto();
    }
    TContas contas;
    for (const auto& [id, titulo] : TLivro::Le().Titulos)
        contas[titulo.Identidade] = ContaDe(titulo, lotes[titulo.Identidade]);
    return contas;
}

QStringList TTesteDeFiliais::Diferencas(const QString& filial, const TContas& antesLa, const TContas& antesAqui) {
    const TContas la = LeContas(filial), aqui = LeContas(Matriz);
    std::set<qint64> todos;
    // The earlier snapshots bring in titles that have since vanished or changed company. One that
    // is gone at both ends compares as equal.
    for (const TContas& contas : {la, aqui, antesLa, antesAqui}) {
        for (const auto& [id, conta] : contas) {
            if (conta.Empresa == filial || (la.contains(id) && aqui.contains(id))) todos.insert(id);
        }
    }
    QStringList diferencas;
    for (const qint64 id : todos) {
        // The head office had given it to that branch, while its own one took the payment, which prevails.
        if (!la.contains(id) && !antesLa.contains(id) && aqui.De(id).Empresa != filial) continue;
        // VoltaAFilial is asked only about titles that differ, and may leave the connection at the
        // branch. Whoever calls this must enter an end again before reading on.
        if (la.De(id) != aqui.De(id) && !VoltaAFilial(filial, id, antesAqui, aqui))
            diferencas << QString("%1: %2 has %3, and the head office %4")
                              .arg(QString::number(id), filial, la.De(id).Texto(), aqui.De(id).Texto());
    }
    return diferencas;
}

bool TTesteDeFiliais::VoltaAFilial(const QString& filial, qint64 titulo, const TContas& antesAqui,
                                   const TContas& aqui) {
    // Follows the title it goes with up to one that goes by itself. If that one is no longer here,
    // its empty account belongs to no branch and the answer is no.
    if (const qint64 dono = aqui.De(titulo).VaiCom) return VoltaAFilial(filial, dono, antesAqui, aqui);
    // The exchange has just stamped it to go there. The next one brings it.
    if (aqui.De(titulo).Empresa != filial || aqui.De(titulo).Gravada == antesAqui.De(titulo).Gravada) return false;
    Entra(filial);
    return Existe("fatotitulo", {"id_titulo=? and fato='X' and documento>'' and documento<>?", titulo, filial});
}

// Does not enter the receiving end itself; the caller must be there.
void TPasseioDeFiliais::Incorpora(const TPacote& pacote, TData hoje) {
    diario_ << pacote.Para + " receives from " + pacote.De;
    TEscopo escopo = Sempre;
    escopo.Empresa = pacote.Para == Matriz ? pacote.De : pacote.Para;
    const QString recebido = pacote.Zip + ".recebido";
    // The reception works on a copy, which leaves the package as it was sent for another
    // reception.
    CopiaArquivo(pacote.Zip, recebido);
    TBancoDeCaptura captura;
    TRelato relato;
    try {
        relato = pacote.Para == Matriz ? IncorporaPacoteDaFilial(captura, recebido, escopo, hoje)
                                       : IncorporaPacoteDaMatriz(captura, recebido, escopo);
    } catch (const TArquivoRecusado& erro) {
        // Nothing in it was for that branch.
        diario_ << QString("      ") + erro.what();
    }
    for (const TMensagem& aviso : relato.Avisos) diario_ << "      " + aviso.Texto;
    Confere(relato.Falhas, "the package");
}

// FAIL leaves only this method, so a walk has to look at HasFailure() before it goes on. An
// earlier failed expectation brings out the diary even without violations.
void TPasseioDeFiliais::Confere(const QStringList& violacoes, const QString& quando) {
    if (violacoes.isEmpty() && !HasFailure()) return;
    FAIL() << diario_.join('\n').toStdString() << "\n\nTORVIC_SEMENTES=" << GetParam() << ", " << quando.toStdString()
           << ":\n"
           << violacoes.join('\n').toStdString();
}

}  // namespace torvic
