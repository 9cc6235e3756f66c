// The commands on single titles, and those that move titles and sales to and from the history and other installations.

#include <QDir>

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
#include "maintenance/backup/copia.h"
#include "maintenance/troca/captura.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/recepcao.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The keys of an open title, of one that was apportioned, of the source of a split, and of a transfer's paid side.
constexpr qint64 Aberto = 901, Rateado = 902, Distribuido = 904, Transferido = 906;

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
    CustodiaTitulos(titulos, {.Data = DiaDoExpediente, .Conta = "CAIXA", .Forma = "VALE"});
}

void Comissao() {
    TTitulo comissao = Visto(Aberto);
    comissao.Cliente = "LIA LIMA";
    LancaComissao(comissao, 100, DiaDoExpediente);
}

/// The form's own save, of a title paid in part, with the rest as a new one.
void Paga() {
    TCprContas form({.TipoSelecionado = TTipoTitulo::Receber});
    TDataset& titulos = form.RecPag();
    if (!titulos.Localiza("recno", Aberto) || !form.TituloAtual().MesmaSituacao(Visto(Aberto)))
        throw TErro("the title is not as it was seen");
    titulos.Edita();
    titulos["valorreal"] = 60;
    const auto resto = LancamentoDaDiferenca(TTipoTitulo::Receber, form.TituloAtual(), {TTipoTitulo::Receber});
    form.Grava({.ComRegras = false, .Junto = [&](const TTitulo& pago) { LancaDiferenca(pago.Recno, resto); }});
}

/// The form's own save of one title of a transfer, which the other follows.
void AlteraPar() {
    TCprContas form({.TipoSelecionado = TTipoTitulo::Pago});
    TDataset& titulos = form.RecPag();
    if (!titulos.Localiza("recno", Transferido) || !form.TituloAtual().MesmaSituacao(Visto(Transferido)))
        throw TErro("the title is not as it was seen");
    titulos.Edita();
    titulos["valorreal"] = 70;
    form.Grava({.ComRegras = false});
}

template <TSentido Sentido, TAssunto Assunto>
void Move() {
    Arquiva({.Sentido = Sentido,
             .Assunto = Assunto,
             .Tipos = {"Contas Recebidas", "Venda"},
             .Inicio = DiaDoExpediente,
             .Fim = DiaDoExpediente});
}

/// One sale in the live tables and one in the history, each with two items.
void Vende() {
    TTransacao transacao(TcDb->Rede);
    for (const auto& [vendas, itens] : {std::pair{"venda", "vendadet"}, {"movihst", "dethst"}}) {
        GravaSql({"replace into ? set recno=?,empresa='MATRIZ',numero=?,tipo='1',cliente='MAR',data=?",
                  Identificador(vendas), RegistroDoExpediente, vendas, DiaDoExpediente});
        GravaSql(
            {"replace into ? (recno,empresa,numero,tipo,codigo,qtde,data) select ?+seq,'MATRIZ',?,'1','A',seq,? from "
             "seq_1_to_2",
             Identificador(itens), RegistroDoExpediente, vendas, DiaDoExpediente});
    }
    transacao.Confirma();
}

const TEscopo Escopo{"MATRIZ", DiaDoExpediente, DiaDoExpediente};

/// Lets `copia` see the titles as another installation has them: the open one is paid there, and one is new.
void ComoNaFilial(const std::function<void()>& copia) {
    GravaSql({"update recpag set tipo='4',valorreal=95,datapagamento=datadocumento where recno=?", Aberto});
    GravaSql({"insert into recpag set empresa='MATRIZ',documento='FILIAL',tipo='2',datadocumento=?", DiaDoExpediente});
    copia();
    GravaSql({"update recpag set tipo='2',valorreal=null,datapagamento=null,situacao=null where recno=?", Aberto});
    GravaSql("delete from recpag where documento='FILIAL'");
}

QString Pacote() {
    return CaminhoPrograma("titulos.zip");
}

void EnviaPacote() {
    ComoNaFilial([] { Empacota(Pacote(), Escopo, {{.Tabela = "recpag", .Vao = "true"}}, {}); });
}

void ExigeSemFalhas(const TRelato& relato) {
    if (!relato.Falhas.isEmpty()) throw Erro(relato.Falhas.join(" / "));
}

void RecebePacote() {
    TBancoDeCaptura captura;
    ExigeSemFalhas(IncorporaPacoteDaFilial(captura, Pacote(), Escopo, DiaDoExpediente));
}

void TrazBackup() {
    QDir().mkpath(PastaDaCaptura());
    ComoNaFilial([] { FazBackup({.Tabelas = {"recpag", "cliente", "fornec"}, .Destino = PastaDaCaptura()}); });
}

void CapturaBackup() {
    ExigeSemFalhas(CapturaEmpresa(Escopo, {"Movimento Financeiro"}));
}

}  // namespace

const std::vector<TComandoDoExpediente>& ComandosDaTroca() {
    static const std::vector<TComandoDoExpediente> comandos = {
        {"funde", RecebePacote, "^delete from `recpag`", "f", false, EnviaPacote},
        {"captura empresa", CapturaBackup, "^delete from `recpag`", "f", true, TrazBackup},
    };
    return comandos;
}

const std::vector<TComandoDoExpediente>& ComandosDoFinanceiro() {
    using enum TAssunto;
    using enum TSentido;
    // The subjects: the open title (t) and its settlement (f), the apportioned one (r), the split (d), the transfer
    // (x), the history of titles (h), the sales (s), and the names of the registries' table.
    // clang-format off
    static const std::vector<TComandoDoExpediente> comandos = {
        {"repete", [] { ClonaTitulo(Visto(Aberto), {.Quantidade = 2}); }, "^insert into recpag", "m"},
        {"rateia", Rateia, "^update recpag", "tk"},
        {"desfaz rateio", [] { DesfazRateio(Visto(Rateado)); }, "^delete from `recpag`", "r"},
        {"desfaz distribuicao", [] { DesfazDistribuicao(Visto(Distribuido)); }, "^update recpag", "d"},
        {"custodia", Custodia, "^insert into fatotitulo", "trofw"},
        {"exclui", [] { ExcluiComDependentes(Visto(Rateado)); }, "^insert into fatotitulo", "r"},
        {"ordem", [] { GeraOrdemDeServico(Visto(Aberto), {.Codigo = "A"}); }, "^update recpag", "t"},
        {"comissao", Comissao, "^commit", "lk"},
        {"contato", [] { if (!ConcluiContato(RegistroDoExpediente)) throw TErro("not a current contact"); }, "^delete from `ocorreu`", "m"},
        {"paga", Paga, "^insert into recpag", "tm", false},
        {"par", AlteraPar, "^update recpag set valorprevisto", "x", false},
        {"exclui par", [] { ExcluiComDependentes(Visto(Transferido)); }, "^insert into fatotitulo", "x"},
        {"historico", Move<Enviar, Contas>, "^delete from `recpag`", "dhx", false},
        {"traz titulos", Move<Trazer, Contas>, "^delete from `hstconta`", "h", false},
        {"arquiva vendas", Move<Enviar, Movimento>, "^delete from `vendadet`", "s", false, Vende},
        {"traz vendas", Move<Trazer, Movimento>, "^delete from `dethst`", "s", false, Vende},
    };
    // clang-format on
    return comandos;
}

void RepoeFinanceiro() {
    for (const char* tabela : {"vistos", "hstconta", "fatotitulo", "renome", "os", "osdet", "ocorreu", "venda",
                               "vendadet", "movihst", "dethst", "saldohst"})
        GravaSql({"delete from ?", Identificador(tabela)});
    for (const TSql& sql : std::initializer_list<TSql>{
             "delete from recpag where not cliente<=>'ACME'",
             {"insert into ocorreu set recno=?,cliente='MAR'", RegistroDoExpediente},
             "insert into vistos (recno,tipo,valorreal,tipolancamento,documentoauxiliar) values "
             "(901,'2',null,'NORMAL',''),(902,'2',null,'DISTRIBUIDOR','RT-9'),(903,'4',100,'DISTRIBUIDO','RT-9'),"
             "(904,'4',100,'DISTRIBUIDO','DT-9{M}'),(905,'2',null,'DISTRIBUIDOR','DT-9'),"
             "(906,'3',100,'NORMAL','DOC-9'),(907,'4',100,'NORMAL','DOC-9'),(908,'4',100,'NORMAL','')",
             {"update vistos set id_recpag=recno,documento=recno,empresa='MATRIZ',cliente='MAR',operador='LIA',"
              "clienteconta='POUPANCA',formapagamento='VALE',custoprincipal='A',custosecundario='A',"
              "valorprevisto=100,datadocumento=?,datavencimento=datadocumento,"
              "datapagamento=if(valorreal,datadocumento,null)",
              DiaDoExpediente},
             "insert into recpag select * from vistos where recno<908",
             "insert into hstconta (id_recpag,documento,tipo,empresa,cliente,valorreal,datapagamento) "
             "select id_recpag,documento,tipo,empresa,cliente,valorreal,datapagamento from vistos where recno=908"})
        GravaSql(sql);
}

}  // namespace torvic
