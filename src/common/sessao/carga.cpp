/*
 * Copies the settings kept in database tables into the globals `Configuracoes` and `Variaveis`,
 * which hold them for the session. The workstation's own settings come from the local connection
 * and are loaded before the firm's. Loading also writes: it follows renamed companies, corrects
 * values that the program depends on, and copies the instalments to a table of this machine.
 * `RecarregaConfiguracoes` repeats the load in a running session and puts back the company in use,
 * which the load replaces.
 */
#include "common/sessao/carga.h"

#include "common/chaves/interruptores.h"
#include "common/sessao/alcance.h"
#include "common/sessao/empresa_em_uso.h"
#include "common/sessao/filial.h"
#include "common/sessao/leitura.h"
#include "common/sessao/listas.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/se_puder.h"
#include "db/acesso/tabelas.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "db/schema/renomes.h"
#include "db/schema/reparos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// The three accounts share one row, and the suffix picks the columns: "cliente" reads
// "ftpenderecocliente", an empty one reads "ftpendereco".
void CarregaContasFtp() {
    const TLinha contas = PrimeiraLinha("configquilar");
    const auto conta = [&](const QString& sufixo) {
        return TContaFtp{Le(contas, "ftpendereco" + sufixo), Le(contas, "ftppasta" + sufixo),
                         Le(contas, "ftpusuario" + sufixo), Le(contas, "ftpsenha" + sufixo)};
    };
    Configuracoes.FtpAtividades = conta({});
    Configuracoes.FtpCliente = conta("cliente");
    Configuracoes.FtpFinanceiro = conta("financeiro");
}

// Searched by country, which must match exactly and in capitals, and by symbol, to recognise the
// currency inside a name.
constexpr struct {
    const char *Pais, *Simbolo, *Nome, *Plural;
} Moedas[] = {{"BRASIL", "R$", "REAL", "REAIS"}, {"ANGOLA", "Kz", "KWANZA", "KWANZAS"}, {"JAPÃO", "¥", "YEN", "YENS"}};

/// Any other country keeps the currency in use.
void DefinePais(const QString& pais) {
    Variaveis.Pais = pais;
    for (const auto& moeda : Moedas) {
        if (pais != moeda.Pais) continue;
        Variaveis.MoedaSimbolo = moeda.Simbolo;
        Variaveis.MoedaNome = moeda.Nome;
        Variaveis.MoedaNomePlural = moeda.Plural;
    }
}

// `DefinePais` must have run before: the default price names begin with the symbol in use, as in
// "R$ Venda".
void CarregaGerais(const TLinha& geral) {
    TConfiguracoes& c = Configuracoes;
    // Windows and Unix line ends both serve, and blank lines give no entry: "a\r\n\r\nb" becomes
    // two.
    c.PontoSerial = Le(geral, "pontoserial").remove('\r').split('\n', Qt::SkipEmptyParts);
    c.TituloVendedor = Le(geral, "titulovendedor", "Vendedor");
    c.CaixaCfopNfcecab = Le(geral, "caixacfopnfcecab");
    c.TipoClinica = Le(geral, "tipoclinica", "Dentária");
    c.FormatoData = Le(geral, "formatodata", "dd/mm/yyyy");
    c.UnidadeInteira = Le(geral, "unidadeinteira");
    c.AtividadeBloqueio = Le(geral, "atividadebloqueio");
    c.VidaExibirTipoCliente = Le(geral, "vidaexibirtipocliente");
    c.NomeExtra1 = Le(geral, "nomeextra1");
    c.NomeExtra2 = Le(geral, "nomeextra2");
    c.NomeExtra3 = Le(geral, "nomeextra3");
    c.NomePrecoVenda = Le(geral, "nomeprecovenda", Variaveis.MoedaSimbolo + " Venda");
    c.NomePrecoPromocao = Le(geral, "nomeprecopromocao", Variaveis.MoedaSimbolo + " Promoção");
    c.NomePrecoRevenda = Le(geral, "nomeprecorevenda", Variaveis.MoedaSimbolo + " Revenda");
    c.NomePrecoPromocaoRevenda = Le(geral, "nomeprecopromocaorevenda", Variaveis.MoedaSimbolo + " Prom Revenda");
    c.DescontoMaximo =
        MaiorValor(Le(geral, "descontomaximo"), Le(DoUsuario("descontopercentual"), "descontopercentual"));
}

// Needs the instalments already loaded by `CarregaFinanceiro`, or it would copy the old ones.
// `p[0]` goes to p1 and so on up to p7.
void GravaParcelasDoBalcao() {
    GaranteTabela("cfbalcao");
    const auto& p = Configuracoes.Parcelas;
    // A copy that every login writes again.
    SePuder([&] {
        GravaSql({"update ? set p1=?,p2=?,p3=?,p4=?,p5=?,p6=?,p7=?", Identificador(TabelaDaMaquina("cfbalcao")), p[0],
                  p[1], p[2], p[3], p[4], p[5], p[6]},
                 TcDb->Local);
    });
}

// The row is created when missing and corrected when it has another type. One that already has
// "OUTRAS", in capitals or not, is left as it is, even if somebody made it inactive.
void GaranteFormaTroca() {
    const auto troca = PesquisaCampo({"formapag", {{"descricao", "TROCA"}}, {"tipopagamento"}});
    if (!troca) {
        GravaSql(
            "insert into formapag (descricao,administracao,tarifa,dias,avistaouparcelado,tipopagamento,ativo,"
            "usarvenda) values ('TROCA',0,0,0,'P','OUTRAS','S','S')");
    } else if (troca["tipopagamento"].Texto().toUpper() != "OUTRAS") {
        GravaSql("update formapag set tipopagamento='OUTRAS',ativo='S',usarvenda='S' where descricao='TROCA'");
    }
}

/// Each workstation keeps its settings to itself, where a rename made on another one does not reach them.
void SegueEmpresasRenomeadas() {
    const TLinha local = PrimeiraLinha(Variaveis.NomeConfigGrl(), TcDb->Local);
    for (const char* coluna : {"empresalocal", "matrizftp", "filialftp"}) {
        const QString antiga = Le(local, coluna);
        // Every computer begins, alone, in a company of this name: it says nothing of the firm that it joined later.
        const bool inicial = Iguais(coluna, "empresalocal") && Iguais(antiga, "Empresa");
        // A name that is still registered needs no following, even if it also appears among the
        // old names.
        if (antiga.isEmpty() || inicial || Existe("empresa", "descricao", antiga)) continue;
        // Follows the chain of renames and takes the latest name that is a registered company.
        // With A renamed to B and B to C, and just C registered, A gives C.
        const TValor atual =
            LeSql({"? select descricao from nomes join empresa on descricao=novo order by momento desc limit 1",
                   ComNomesSeguintes("empresa", antiga)})
                .Valor();
        // With no registered successor the old name stays in the settings.
        if (atual.Vazio()) continue;
        GravaSql({"update ? set ?=?", Identificador(Variaveis.NomeConfigGrl()), Identificador(coluna), atual},
                 TcDb->Local);
    }
}

}  // namespace

// Exchanges the currency symbol in a price name: "R$ Venda" becomes "Kz Venda" for ANGOLA. A
// country outside the table has an empty symbol, which leaves " Venda".
QString NomeNaMoeda(QString nome, const QString& pais) {
    const auto* nova = std::ranges::find_if(Moedas, [&](const auto& moeda) { return pais == moeda.Pais; });
    const QString simbolo = nova == std::end(Moedas) ? "" : nova->Simbolo;
    for (const auto& moeda : Moedas) {
        if (nome.contains(moeda.Simbolo)) return nome.replace(moeda.Simbolo, simbolo);
    }
    // A leading space is what remains of a name whose symbol was taken out, so " Venda" becomes "¥
    // Venda" for JAPÃO. A name with neither symbol nor leading space was chosen freely and stays.
    return nome.startsWith(' ') ? simbolo + nome : nome;
}

void CarregaConfiguracoes() {
    SetConfiguracaoLocal();
    CarregaContasFtp();
    SetConfiguracaoGlobal();
}

void RecarregaConfiguracoes() {
    // Given up half way, it would leave the user in the workstation's company instead of the one in use.
    TConexao::Consuma();
    AtualizaAlcance();  // one may just have been renamed
    // Both are taken before the load, which overwrites them. The workstation's company is compared
    // by its present name, so that a mere rename does not look like a change of company.
    const QString emUso = Variaveis.EmpresaPadrao, daEstacao = NomeAtualDaEmpresa(Configuracoes.EmpresaLocal);
    const QString eraFilial = FilialDaqui();
    CarregaConfiguracoes();
    // Noted just when the load made this computer a branch or a different branch, not at each
    // reload.
    if (const QString filial = FilialDaqui(); !filial.isEmpty() && !Iguais(filial, eraFilial)) AnotaAbertura(filial);
    // If the workstation was given another company, that one takes effect and the company in use
    // before is dropped.
    if (Iguais(daEstacao, Configuracoes.EmpresaLocal)) UsaEmpresa(emUso);
}

// Reads these two values and touches no other setting, so it can be called during a session
// without the effects of a full load.
void CarregaBackupProgramado() {
    const TLinha local = PrimeiraLinha(Variaveis.NomeConfigGrl(), TcDb->Local);
    Configuracoes.UltimoBackup = Le(local, "ultimobackup");
    Configuracoes.BackupProgramado = Le(local, "backupprogramado");
}

void SetConfiguracaoLocal() {
    GaranteTabela("configgrl");
    GaranteTabela("cfgrlblob");
    MontaMemoConfigDireito();

    CarregaBackupProgramado();
    // Must come before the row is read below, because it may write new company names into it; a
    // row read earlier would bring the old ones back into memory.
    SegueEmpresasRenomeadas();
    const TLinha local = PrimeiraLinha(Variaveis.NomeConfigGrl(), TcDb->Local);
    TConfiguracoes& c = Configuracoes;
    c.TipoPrecoAplicar = Le(local, "tipoprecoaplicar");
    c.CaixaPapel = Le(local, "caixapapel");
    c.PreContaPapel = Apara(Le(local, "precontapapel"));
    c.Balanca = Le(local, "balanca");
    c.PortaBalanca = static_cast<int>(TextoParaInteiro(Le(local, "portabalanca")));
    c.EmpresaMatriz = Le(local, "matrizftp");
    c.MatrizFtp = CodigoNaTroca(c.EmpresaMatriz);
    c.EmpresaFilial = Le(local, "filialftp");
    c.FilialFtp = CodigoNaTroca(c.EmpresaFilial);
    c.FtpTroca = {
        .Endereco = Le(local, "enderecoftp"), .Usuario = Le(local, "usuarioftp"), .Senha = Le(local, "senhaftp")};
    Variaveis.EdicaoSistema = "Enterprise";
    AtualizaAlcance();
    c.EmpresaLocal = Le(local, "empresalocal");
    // What is in use may differ from the workstation's own company, so the two are kept apart:
    // `EmpresaLocal` is the setting, `EmpresaPadrao` the one for the session.
    Variaveis.EmpresaPadrao = EmpresaEmUso(c.EmpresaLocal);
    Variaveis.EmpresaCedida.clear();
}

void CarregaFinanceiro() {
    const TLinha financeiro = PrimeiraLinha("configferrolimbado");
    TConfiguracoes& c = Configuracoes;
    c.CartaoPrincipal = Le(financeiro, "cartaoprincipal");
    c.CartaoSecundario = Le(financeiro, "cartaosecundario");
    c.ClienteExtra1 = Le(financeiro, "clienteextra1");
    c.ClienteExtra2 = Le(financeiro, "clienteextra2");
    c.VendaContaCliente = Le(financeiro, "vendacontacliente");
    c.AngolaNif = Le(financeiro, "angolanif", "NIF");
    c.MultaAtraso = TextoParaReal(Le(financeiro, "multaatraso"));
    c.JurosMora = TextoParaReal(Le(financeiro, "jurosmora"));
    c.DiasAtrasoBloqueio = static_cast<int>(TextoParaInteiro(Le(financeiro, "diasatrasobloqueio")));
    // The columns count from 1 and the array from 0: the number is raised before it is used, so
    // the first element comes from "parcela1".
    for (int numero = 0; int& dias : c.Parcelas) {
        dias = static_cast<int>(TextoParaInteiro(Le(financeiro, "parcela" + QString::number(++numero))));
    }
}

// The order counts: the country gives the symbol that `CarregaGerais` puts into price names, and
// `CarregaFinanceiro` fills the instalments that `GravaParcelasDoBalcao` copies.
void SetConfiguracaoGlobal() {
    const TLinha geral = PrimeiraLinha("configgeral");
    DefinePais(Le(geral, "pais", "BRASIL"));
    // Anything but "T" or "A", a blank included, becomes "A" in the table itself, so that later
    // readers find one of the two.
    if (const QString metodo = Le(geral, "metodoaproximacao"); metodo != "T" && metodo != "A") {
        GravaSql("update configgeral set metodoaproximacao='A'");
    }
    CarregaTimbre();
    // The districts are filled in just after their table is created; a table that exists is left
    // alone, even when empty.
    if (!TabelaExiste(ConexaoDaTabela("bairro"), "bairro") && DeclaraTabela("bairro")) AtualizaBairros();
    CarregaGerais(geral);
    CarregaFinanceiro();
    GravaParcelasDoBalcao();
    GaranteFormaTroca();
}

}  // namespace torvic
