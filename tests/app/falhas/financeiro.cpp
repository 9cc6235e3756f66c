// The commands on single titles, and the renames that reach them.

#include "app/falhas/expediente.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "finance/cobranca/contatos.h"
#include "finance/comissao/comissao.h"
#include "finance/contas/cpr_contas.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/lancamentos/clones.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/vinculos/ordem_de_servico.h"
#include "maintenance/arquivamento/historico.h"
#include "registry/clientes/regras_cliente.h"
#include "registry/pessoal/regras_vendedor.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/tabela.h"

namespace torvic {
namespace {

/// The keys of an open title, of one that was apportioned, and of the source of a split.
constexpr qint64 Aberto = 901, Rateado = 902, Distribuido = 904;

/// As a list loaded before either command shows it.
TTitulo Visto(qint64 recno) {
    return LeTitulos({.Tabela = "vistos", .Condicao = {"recno=?", recno}}).at(0);
}

void Rateia() {
    TTitulo metade = Visto(Aberto);
    metade.ValorPrevisto = 50;
    RateiaTitulo(Visto(Aberto), {metade, metade});
}

void Custodia() {
    const TTitulo titulos[] = {Visto(Aberto), Visto(Rateado)};
    CustodiaTitulos(titulos, {.Data = DiaDoExpediente, .Conta = "CAIXA", .Forma = "CHEQUE"});
}

void Comissao() {
    TTitulo comissao = Visto(Aberto);
    comissao.Cliente = "LIA LIMA";
    if (LancaComissao(comissao, 100)) Aborta();
}

/// The form's own save, of a title paid in part, with the rest as a new one.
void Paga() {
    TCprContas form({.TipoSelecionado = TTipoTitulo::Receber});
    TDataset& titulos = form.RecPag();
    if (!titulos.Localiza("recno", Aberto) || !form.TituloAtual().MesmaSituacao(Visto(Aberto))) Aborta();
    titulos.Edita();
    titulos["valorreal"] = 60;
    const auto resto = LancamentoDaDiferenca(TTipoTitulo::Receber, form.TituloAtual(), {TTipoTitulo::Receber});
    form.Grava({.ComRegras = false, .Junto = [&](const TTitulo& pago) { LancaDiferenca(pago.Recno, resto); }});
}

void Renomeia(const TRegrasCadastro& regras, const QString& campo, const QString& nome) {
    TDataset ficha;
    if (regras.Tabela == "vendedor") AcrescentaCamposDeAcesso(ficha);
    AplicaRegras(ficha, regras);
    ficha.Abre(TcDb->Rede, {.Tabela = regras.Tabela, .Condicao = {"recno=?", RegistroDoExpediente}});
    ficha[campo].Digita(nome);
    ficha.Grava();
}

void RenomeiaConta() {
    TTabela contas(CatalogoTabelas().Ficha("conta"));
    contas.AoRecusar = [](const TRecusaRegra& recusa) { Adverte(recusa.Texto); };
    contas.Abre({.Condicao = {"recno=?", RegistroDoExpediente}});
    contas.Dados["clienteconta"].Digita("RESERVA");
    contas.Dados.Grava();
}

}  // namespace

const std::vector<TComandoDoExpediente>& ComandosDoFinanceiro() {
    // The subjects: the open title (t), the apportioned one (r), the split (d), and the names of the client (m), of
    // the account (k) and of the operator (o).
    // clang-format off
    static const std::vector<TComandoDoExpediente> comandos = {
        {"repete", [] { ClonaTitulo(Visto(Aberto), {.Quantidade = 2}); }, "^insert into recpag", "m"},
        {"rateia", Rateia, "^update recpag", "tk"},
        {"desfaz rateio", [] { DesfazRateio(Visto(Rateado)); }, "^delete from recpag", "r"},
        {"desfaz distribuicao", [] { DesfazDistribuicao(Visto(Distribuido)); }, "^update recpag", "d"},
        {"custodia", Custodia, "^update recpag.*recno=902", "tro"},
        {"exclui", [] { ExcluiComDependentes(Visto(Rateado)); }, "^delete from recpag where (?!recno)", "r"},
        {"ordem", [] { GeraOrdemDeServico(Visto(Aberto), {.Codigo = "A"}); }, "^update recpag", "t"},
        {"comissao", Comissao, "^commit"},
        {"contato", [] { if (!ConcluiContato(RegistroDoExpediente)) Aborta(); }, "^delete from `ocorreu`", "m"},
        {"paga", Paga, "^insert into recpag", "tm", false},
        {"historico",
         [] { Arquiva({.Tipos = {"Contas Recebidas"}, .Inicio = DiaDoExpediente, .Fim = DiaDoExpediente}); },
         "^delete from `recpag`", "d", false},
        {"renomeia", [] { Renomeia(RegrasDeCliente(), "fantasia", "CEU"); }, "^update `contat`", "ma", false},
        {"apelida", [] { Renomeia(RegrasDeVendedor(), "apelido", "LILI"); }, "^update `lembretehst`", "od", false},
        {"renomeia conta", RenomeiaConta, "^update `hstconta`", "k", false},
    };
    // clang-format on
    return comandos;
}

void RepoeFinanceiro() {
    GravaSql("create table if not exists vistos like recpag");
    TTransacao transacao(TcDb->Rede);
    for (const char* tabela : {"vistos", "hstconta", "os", "osdet", "ocorreu"})
        GravaSql({"delete from ?", Identificador(tabela)});
    for (const TSql& sql : std::initializer_list<TSql>{
             "delete from recpag where not cliente<=>'ACME'",
             {"delete from conta where recno=?", RegistroDoExpediente},
             {"insert into conta set recno=?,clienteconta='POUPANCA',empresa='MATRIZ',tipo='C',ativa='S'",
              RegistroDoExpediente},
             {"insert into ocorreu set recno=?,cliente='MAR'", RegistroDoExpediente},
             "insert into vistos (recno,tipo,valorreal,tipolancamento,documentoauxiliar) values "
             "(901,'2',null,'NORMAL',''),(902,'2',null,'DISTRIBUIDOR','RT-9'),(903,'4',100,'DISTRIBUIDO','RT-9'),"
             "(904,'4',100,'DISTRIBUIDO','DT-9{M}'),(905,'2',null,'DISTRIBUIDOR','DT-9')",
             {"update vistos set id_recpag=recno,documento=recno,empresa='MATRIZ',cliente='MAR',operador='LIA',"
              "clienteconta='POUPANCA',formapagamento='CHEQUE',custoprincipal='A',custosecundario='A',"
              "valorprevisto=100,datadocumento=?,datavencimento=datadocumento,"
              "datapagamento=if(valorreal,datadocumento,null)",
              DiaDoExpediente},
             "insert into recpag select * from vistos"})
        GravaSql(sql);
    transacao.Confirma();
}

}  // namespace torvic
