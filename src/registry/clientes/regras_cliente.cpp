#include "registry/clientes/regras_cliente.h"

#include "common/chaves/interruptores.h"
#include "common/clientes/referencias.h"
#include "common/clientes/taxas.h"
#include "common/numeracao/codigos.h"
#include "common/tabelas/homonimos.h"
#include "common/titulos/bordero.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"
#include "registry/base/conferencias.h"

namespace torvic {
namespace {

void ConfereObrigatorios(const TDataset& ficha) {
    const bool empresa = TemDocumento(ficha["cgc"]);
    if (!empresa && !TemDocumento(ficha["cpf"])) {
        ExigeNoCampo(!ConfigAtiva("ClienteCpfObriga"), "cpf", AvisoDeObrigatorio("CPF"));
        ExigeNoCampo(!ConfigAtiva("ClienteCnpjObriga"), "cgc", AvisoDeObrigatorio("CNPJ"));
    }
    if (empresa && ConfigAtiva("clienterazaosocialobriga")) {
        const QString razao = ficha["nome"].Texto().trimmed();
        ExigeNoCampo(!razao.isEmpty(), "nome", AvisoDeObrigatorio("Razão Social"));
        ExigeNoCampo(!Iguais(razao, ficha["fantasia"].Texto()), "nome",
                     ", a Razão Social de uma empresa deve ser diferente do Nome Fantasia !!!");
    }
    for (const TObrigatorio& item : ObrigatoriosDoCliente()) {
        if ((item.SoComCnpj && !empresa) || !ConfigAtiva(item.Interruptor)) continue;
        const TCampo& campo = ficha[item.Campo];
        const bool preenchido = campo.EhNumero() ? campo.Moeda() != 0 : !campo.Texto().trimmed().isEmpty();
        // The state is chosen by its letters.
        ExigeNoCampo(preenchido, campo.Nome() == "estado" ? "uf" : campo.Nome(), AvisoDeObrigatorio(item.Rotulo));
    }
}

void ConfereUnico(const TCampo& campo) {
    if (!campo.Alterado() || campo.Vazio()) return;
    const TValor dono = OutroRegistro(campo.Dataset(), "fantasia", {"?=?", Identificador(campo.Nome()), campo.Valor()});
    ExigeNoCampo(dono.Nulo(), campo.Nome(),
                 ", [" + campo.Texto() + "] já cadastrado em cliente [" + dono.Texto() + "] !!!");
}

/// A billing street takes the place of the whole address on slips and remittances.
void ConfereEnderecoDeCobranca(const TDataset& ficha) {
    const auto vazio = [&](const char* campo) { return ficha[campo].Texto().trimmed().isEmpty(); };
    if (vazio("enderecocob")) return;
    for (const auto& [campo, rotulo] :
         {std::pair{"cidadecob", "da cidade"}, {"ufcob", "da UF"}, {"cepcob", "do CEP"}}) {
        ExigeNoCampo(!vazio(campo) || !(ficha["enderecocob"].Alterado() || ficha[campo].Alterado()), campo,
                     QString(", o endereço de cobrança precisa %1 !!!").arg(rotulo));
    }
}

/// The titles, visits and activities of both would bear one name, and the client's next one would take them all along.
void ConfereNomeDePotencial(const TDataset& ficha) {
    const QString nome = ficha["fantasia"].Texto();
    if (ficha.Incluindo() || !ficha["fantasia"].Alterado() || !Existe("clipot", "fantasia", nome)) return;
    // They are the titles of the client who has it, such as another company's.
    if (Existe("cliente", "fantasia", nome)) return;
    ExigeNoCampo(!PrimeiraEmUso(TcDb->Rede, ReferenciasAoPotencial(nome), nome), "fantasia",
                 ", [" + nome +
                     "] é um cliente potencial com títulos, visitas ou atividades, que passariam a este cliente. Use "
                     "outro nome ou, se os dois são a mesma pessoa, exclua antes o cliente potencial !!!");
}

void Confere(TDataset& ficha, TDataHora agora) {
    // What is filled in below corrects nothing.
    const bool corrigida = !ficha.Alterados().empty();
    ConfereNomeDePotencial(ficha);
    ConfereCpfECnpj(ficha);
    ConfereEmpresa(ficha);
    ConfereVendedor(ficha);
    ConfereVinculo(ficha["planosaude"], ficha["id_convenio"], "convenio", "planosaude", "recno");
    for (const char* campo : {"cep", "cepcob"}) ConfereCep(ficha[campo]);
    for (const char* campo : {"email", "email1"}) ConfereEmail(ficha[campo]);
    for (const char* campo : {"celular", "celularcob"}) ConfereCelular(ficha[campo]);
    ConfereTaxas(ficha);
    ConfereFaixa(ficha["diasjuros"], "a carência", 0, 9999);
    ConfereFaixa(ficha["diasbloqueio"], "o atraso tolerado", 0, 9999);
    ConfereFaixa(ficha["vencimento"], "o melhor dia", 0, 31);
    ConfereFaixa(ficha["limitecredito"], "o limite de crédito", 0, 99'999'999);
    ConfereDiasPagar(ficha);
    ConfereNascimento(ficha["nascimento"], agora.Data);
    CompletaEndereco(ficha);
    ConfereEnderecoDeCobranca(ficha);

    if (ficha.Incluindo() && ficha["codigo"].Vazio() && ConfigAtiva("SugiraCodigoCliente")) {
        ficha["codigo"] = NovoCodigo(TTipoCodigo::Cliente);
    }
    ConfereObrigatorios(ficha);
    ConfereUnico(ficha["codigo"]);
    if (!ConfigAtiva("clientepermitecpfigual")) ConfereDocumentoUnico(ficha["cpf"], "fantasia", "cliente");
    if (!ConfigAtiva("clientepermitecnpjigual")) ConfereDocumentoUnico(ficha["cgc"], "fantasia", "cliente");
    if (!ConfigAtiva("clienteemailigual")) ConfereUnico(ficha["email"]);

    CompletaPessoa(ficha);
    // An exchange keeps the record that was corrected last. That is this one, though it may have come from an
    // installation whose clock is ahead, as in another time zone.
    if (corrigida) ficha["atualizado"] = std::max(agora, ficha["atualizado"].DataHora().MaisSegundos(1));
}

QString NomeNoBordero(const TLinha& cliente) {
    return ClienteDoBordero(cliente["fantasia"].Texto(), cliente["nome"].Texto());
}

/// Where the client's agreements are. Another company may have registered the same person, and has its own. The oldest
/// record has those of the companies that have none; another client of his company who is named in the same way keeps
/// them all.
std::vector<TReferencia> AcordosDo(const TLinha& cliente) {
    const TResultado outros =
        LeSql({"select coalesce(empresa,''),recno<? from cliente where recno<>? and fantasia=? "
               "and nome<=>?",
               cliente["recno"], cliente["recno"], cliente["fantasia"], cliente["nome"]});
    const QStringList outras = outros.Textos();
    const QString sua = cliente["empresa"].Texto();
    if (outras.contains(sua, Qt::CaseInsensitive)) return {};
    TSql seus;
    if (!outras.isEmpty()) {
        const bool restante = sua.isEmpty() || std::ranges::count(outros.Inteiros(1), 1) == 0;
        seus = restante ? TSql{"coalesce(empresa,'') not in (?)", outras} : TSql{"empresa=?", sua};
    }
    return EmTabelas("cliente", "bordero", seus);
}

// Contacts belong to the client: they follow its name and go with it.
void Gravou(const TDataset& ficha, const TLinha& antes) {
    const QString antigo = antes["fantasia"].Texto();
    const QString novo = ficha["fantasia"].Texto();
    if (ficha.Incluindo()) return AssumeVisitasEAtividades(novo, ficha["id_cliente"].Inteiro());
    if (ficha["empresa"].Alterado()) AnotaEmpresaDosClientes({ficha.Recno()});
    if (ficha["fantasia"].Alterado()) {
        auto contatos = ReferenciasDosContatos();
        if (DeixouONome(ficha["fantasia"], antigo)) {
            AnotaNomeSemCliente(antigo, {}, ficha["atualizado"].DataHora());
        } else {
            for (TReferencia& referencia : contatos) referencia.Condicao = {"id_cliente=?", antes["id_cliente"]};
        }
        PropagaRenome(TcDb->Rede, contatos, {.Antigo = antigo, .Novo = novo, .Id = antes["id_cliente"].Inteiro()});
    }
    if (ficha["fantasia"].Alterado() || ficha["nome"].Alterado()) {
        // A colleague may have stored the other name while this save waited for theirs.
        const TLinha agora = LeSql({"select fantasia,nome from cliente where recno=?", ficha.Recno()}).Primeira();
        PropagaRenome(TcDb->Rede, AcordosDo(antes), {NomeNoBordero(antes), NomeNoBordero(agora)});
    }
}

void Excluiu(const TLinha& antes) {
    if (!ProcuraUso(TcDb->Rede, {"otica", "cliente"}, antes["recno"]).Vazio()) {
        throw TErro("Impossível excluir. Registro usado em Ótica - registro de mediçoes de óculos !!!");
    }
    ExigeSemUso(AcordosDo(antes), NomeNoBordero(antes));
    // The id may be given again, and would hand these rows to a stranger.
    ExigeSemUso(EmTabelas("id_cliente", "petanimal"), antes["id_cliente"]);
    GravaSql(
        {"delete from contat where fantasia=? and (id_cliente=? or not exists (select 1 from cliente where "
         "fantasia=?))",
         antes["fantasia"], antes["id_cliente"], antes["fantasia"]});
    AnotaNomeSemCliente(antes["fantasia"].Texto(), antes["id_pessoa"], antes["atualizado"].DataHora());
}

}  // namespace

void ConfereTaxas(const TDataset& ficha) {
    // A negative rate exempts the client.
    if (ficha["multa"].Moeda() > 0) ConfereFaixa(ficha["multa"], "a multa", 0, MaiorMulta);
    if (ficha["juros"].Moeda() > 0) ConfereFaixa(ficha["juros"], "a taxa de juros ao dia", 0, MaiorJurosAoDia);
}

TRegrasCadastro RegrasDeCliente() {
    return {.Tabela = "cliente",
            .Chave = "fantasia",
            .RotuloChave = "Nome Fantasia",
            .ColunaId = "id_cliente",
            .Assunto = "cliente",
            .Confere = Confere,
            .Referencias = ReferenciasAoCliente,
            .Padroes = PadroesComCliente(),
            .Gravou = Gravou,
            .Excluiu = Excluiu};
}

TBusca BuscaDeClientes() {
    return {.Tabela = "cliente",
            .Chave = "fantasia",
            .Colunas = "if(cgc<>'',cgc,cpf) documento,ativo='N' inativo",
            .Nomes = {"nome"},
            .Numeros = {"cpf", "cgc", "celular", "fonecomercial", "foneresidencial", "whatsapp"}};
}

QString AvisoDeBloqueio(const QString& cliente, const QString& empresa, TData hoje) {
    qint64 tolerado = LeSql({"select diasbloqueio from cliente where fantasia=? order by ? limit 1", cliente,
                             FichasParaAEmpresa(empresa)})
                          .Valor()
                          .Inteiro();
    if (tolerado <= 0) tolerado = Configuracoes.DiasAtrasoBloqueio;
    const TData maisAntigo = LeSql({"select min(datavencimento) from recpag where ? and datavencimento>0",
                                    DividaDoCliente(cliente, empresa)})
                                 .Valor()
                                 .Data();
    const int atraso = maisAntigo.Vazia() ? 0 : hoje - maisAntigo;
    if (tolerado > 0 && atraso > tolerado) return QString("Título vencido há %1 dias").arg(atraso);
    return SaldoDevedorCliente(cliente, empresa, hoje).CreditoDisponivel().value_or(0) < 0
               ? "Limite de crédito excedido"
               : "";
}

}  // namespace torvic
