/*
 * Prints either a listing of the filtered activities or a document of the open one, as chosen in a
 * list box. The choice travels as the text of the row: SigaImprimirClick compares it first with
 * the listings and then with the name of the service note. Listings need just the filter, so they
 * are settled before any check; the documents need an open activity whose edits are saved and
 * whose record is current. Both documents draw on the same helpers for the client's record and the
 * issuing company.
 */
#include "activities/organizador/paineis/impressao.h"

#include <QFile>
#include <QListWidget>

#include "common/atividades/cliente_da_atividade.h"
#include "common/clientes/telefones.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "core/conversao/valores.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/report/dados_banco.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "reports/empresa.h"
#include "reports/listagens.h"
#include "reports/modelos.h"

namespace torvic {
namespace {

// TemOrdemExterna looks for this file under "fastreport/", and OrdemExterna passes the bare name
// to ImprimeFast.
constexpr char ModeloDaOrdem[] = "varnel.fr3";
// The text is both what the user reads and the key that SigaImprimirClick compares, so the row and
// the test must share this constant.
constexpr char ItemDaNota[] = "Nota de Serviço";
constexpr char ItemDaOrdem[] = "Ordem de serviço externa";

// Escolha is the row's text and also the key, so it has to differ between listings: the first
// match is the one printed.
struct TListagem {
    QString Escolha;
    // When empty, Escolha is printed as the title instead.
    QString Titulo;
    std::vector<TColunaListagem> Colunas;
    // Name of one more field to fetch, handed to the report as MbDetalhada; when empty, no field
    // is added.
    QString Memo;
};

// clang-format off
std::vector<TListagem> Listagens() {
    // The order of this list is the order of the rows on the panel, so the first entry is the one
    // selected at the start.
    const QString dia = "DD/MM/AA";
    const TColunaListagem numero{"Número", "numero", 84};
    const TColunaListagem setor{.Titulo = "Setor", .Campo = "setor", .Largura = 68, .Cresce = true};
    const TColunaListagem cliente{.Titulo = "Cliente", .Campo = "cliente", .Largura = 150, .Cresce = true};
    const TColunaListagem contato{.Titulo = "Contato", .Campo = "contato", .Largura = 90, .Cresce = true};
    const TColunaListagem tipo{.Titulo = "Tipo", .Campo = "resumoproblema", .Largura = 80, .Cresce = true};
    return {
        {"Listagem Sintética", "Registro de Atividades Sintético",
         {numero, {"Responsável", "responsavel", 68}, setor, {"início", "inicio", 52, dia},
          {"Criador", "atendente", 70}, cliente, contato, tipo, {"Prazo", "prazoconclusao", 52, dia}}},
        {"Listagem Sintética com assunto", {},
         {{"Assunto", "assunto", 126}, {"Responsável", "responsavel", 70}, numero, setor,
          {"início", "inicio", 50, dia}, cliente, contato, {"Prazo", "prazoconclusao", 66, dia}},
         "problema"},
        {"Listagem Sintética com Resumo da Atividade", {},
         {numero, {"Responsável", "responsavel", 68}, setor, {"início", "inicio", 54, dia},
          {"Criador", "atendente", 70}, cliente, contato, tipo, {"Prazo", "prazoconclusao", 54, dia}},
         "problema"},
    };
}
// clang-format on

TLayout LayoutDe(const TListagem& listagem, const TListaDeAtividades& lista) {
    // The fields to select are derived from the columns, so a column added to a listing is fetched
    // without further change. The second listing, for example, asks for its eight columns and then
    // for "problema".
    QStringList campos;
    for (const TColunaListagem& coluna : listagem.Colunas) campos << coluna.Campo;
    if (!listagem.Memo.isEmpty()) campos << listagem.Memo;
    // The second and third listings have no title of their own and so print their Escolha. The
    // rows come from the list's own selection, and its filter description is printed as the third
    // title.
    return TGenerico01{.Titulos = {listagem.Titulo.isEmpty() ? listagem.Escolha : listagem.Titulo,
                                   TimbreDasEmpresas({}).Nome, lista.DescricaoFiltro},
                       .Dados = DadosDe(LeSql(lista.Selecao(Identificadores(campos)).Sql())),
                       .Colunas = listagem.Colunas,
                       .MbDetalhada = listagem.Memo,
                       .Pontos = 7}
        .Layout();
}

/// The record of the client whom the activity names, for whoever may read more of it than the name.
TSql FichaDoCliente(const QString& tabela, const TLinha& atividade) {
    // The name is matched together with the activity's company, as another company may have a
    // client of the same name. Where the user may not read the record, no row comes back and the
    // documents go out without its details.
    return FichaChamada(tabela, "fantasia", atividade["cliente"].Texto(), EmpresaDaAtividade(atividade))
        .E(Legiveis(tabela));
}

/// The client signs for the company that will bill them, whichever prints it.
TDadosEmpresa Emitente(const TLinha& atividade) {
    return TimbreDaEmpresa(EmpresaDaAtividade(atividade));
}

/// The firm's file of that name may be in a format that cannot be read.
bool TemOrdemExterna() {
    QFile modelo(CaminhoPrograma(QString("fastreport/") + ModeloDaOrdem));
    // A usable model has "modelo " within the first 16 bytes of its first line. A file that cannot
    // be opened ends the test before anything is read.
    return modelo.open(QIODevice::ReadOnly) && modelo.readLine(16).contains("modelo ");
}

}  // namespace

// The panel keeps references to both arguments, so they have to outlive it.
TImpressaoDeAtividades::TImpressaoDeAtividades(TFichaDaAtividade& ficha, const TListaDeAtividades& lista)
    : TPainelFlutuante(&ficha.Janela, "Impressão"), ficha_(ficha), lista_(lista), CbTipoListagem(new QListWidget) {
    for (const TListagem& listagem : Listagens()) CbTipoListagem->addItem(listagem.Escolha);
    CbTipoListagem->addItem(ItemDaNota);
    // Tested once, when the panel is built. Without a readable model the row is absent, which is
    // what keeps OrdemExterna from being reached.
    if (TemOrdemExterna()) CbTipoListagem->addItem(ItemDaOrdem);
    // SigaImprimirClick reads the current item without testing for null, so a row must be current
    // from the start.
    CbTipoListagem->setCurrentRow(0);
    CbTipoListagem->setObjectName("CbTipoListagem");
    CbTipoListagem->setFixedSize(360, 130);
    Monta({CbTipoListagem});
    AoDuploClique(CbTipoListagem, [this] { SigaImprimirClick(); });
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { SigaImprimirClick(); }, "Executar");
    Rodape()->AdicionaSaida("Saída");
}

void TImpressaoDeAtividades::SigaImprimirClick() {
    // The panel closes before the checks, so after a refusal the user has to open it again.
    Esconde();
    const QString escolha = CbTipoListagem->currentItem()->text();
    for (const TListagem& listagem : Listagens()) {
        // Returning here lets a listing be printed with no activity open and without saving
        // anything.
        if (listagem.Escolha == escolha)
            return PreparaRelatorio(LayoutDe(listagem, lista_), {.ControleRetornoRelatorio = ficha_.Arvore});
    }
    // Whatever is left is one of the two documents, and both read the open activity.
    Exige(ficha_.Aberta(), " você precisa entrar no Atendimento que quer imprimir !!!", ficha_.Arvore);
    // The client signs what is stored, and a colleague may have changed its value.
    ficha_.GravaPendente();
    // It has to follow the saving and precede the printing: the documents read the record as it
    // stands after this check.
    ficha_.ExigeEmDia();
    // Whatever is not the note is taken for the external order, so a further document row would
    // need its own branch here.
    escolha == ItemDaNota ? NotaDeServico() : OrdemExterna();
}

void TImpressaoDeAtividades::NotaDeServico() {
    const TDataset& atividade = ficha_.AtendCli;
    const TDadosEmpresa empresa = Emitente(ficha_.Lida());
    // The activity's own data fills the note first. Contact, address and telephone are added below
    // if a client record is found, and otherwise keep their defaults.
    TTcNotaServico nota{.Imagem = empresa.Logo,
                        .EmpresaVenda = empresa.Nome,
                        .QrNumero = ficha_.Numero(),
                        .QrCriador = ficha_.Criador(),
                        .QrResponsavel = ficha_.Responsavel(),
                        .QrDataVisita = atividade["prazoconclusao"].Texto(),
                        .QrFantasia = atividade["cliente"].Texto(),
                        .QrProblema = atividade["problema"].Texto(),
                        .QrSolucao = atividade["solucao"].Texto(),
                        .QrValor = EmMoeda(atividade["total"].Moeda())};
    // A name missing from "cliente" is assumed to be in "clipot" without a second check; if it is
    // in neither, the query below just returns nothing.
    const QString tabela = Existe("cliente", "fantasia", nota.QrFantasia) ? "cliente" : "clipot";
    const TResultado ficha =
        LeSql({"select apelido,endereco,numero,bairro,referencia,fonecomercial,foneresidencial,celular,whatsapp from ? "
               "where ?",
               Identificador(tabela), FichaDoCliente(tabela, ficha_.Lida())});
    if (!ficha.Vazio()) {
        const auto campo = [&](const char* coluna) { return ficha[0][coluna].Texto(); };
        nota.QrContato = campo("apelido");
        // With "Rua A", "10", "Centro" and "Perto da praça" the street becomes "Rua A, 10" and the
        // address "Rua A, 10 Centro, Perto da praça".
        const QString rua = JuntaPreenchidos({campo("endereco"), campo("numero")}, ", ");
        nota.QrEndereco = JuntaPreenchidos({rua + " " + campo("bairro"), campo("referencia")}, ", ");
        // The telephones are read through the same lambda, so each column that TelefonesDe asks
        // for must be in the select above.
        nota.QrTelefone = TelefonesDe(campo).join(' ');
    }
    PreparaRelatorio(nota.Layout(), {.ControleRetornoRelatorio = ficha_.Arvore, .AssociadoPendente = nota.QrFantasia});
}

void TImpressaoDeAtividades::OrdemExterna() {
    // Whole rows are fetched, in the order of recno, so the model can use any column of these
    // tables.
    const auto linhas = [](const TSql& tabela, const TSql& condicao) {
        return DadosDe(LeSql({"select * from ? where ? order by recno", tabela, condicao}));
    };
    // One condition serves the activity and its follow-ups, since both tables carry the number.
    // The tables themselves come from the view in which the activity is open.
    const TSql peloNumero{"numero=?", ficha_.Numero()};
    const TDadosEmpresa empresa = Emitente(ficha_.Lida());
    // Each data set goes to the model under a fixed name. The client is sought in "cliente" alone
    // here, unlike in the note.
    ImprimeFast({.Modelo = ModeloDaOrdem,
                 .TituloPrincipal = empresa.Nome,
                 .TituloSecundario = empresa.Linha2,
                 .TituloTerciario = empresa.Linha3,
                 .Nome = "Atividade " + ficha_.Numero(),
                 .DadosNomeados = {{"frxDBCliente", linhas("cliente", FichaDoCliente("cliente", ficha_.Lida()))},
                                   {"frxDBDatendcli", linhas(ficha_.Visao.Atividades(), peloNumero)},
                                   {"frxDBDandamat", linhas(ficha_.Visao.Andamentos(), peloNumero)}},
                 .ControleFoco = ficha_.Arvore,
                 .Saida = {.AssociadoPendente = ficha_.AtendCli["cliente"].Texto()}});
}

}  // namespace torvic
