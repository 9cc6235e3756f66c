#include "maintenance/troca/procedimentos.h"

#include "common/sessao/filial.h"
#include "common/tabelas/listas.h"
#include "core/arquivos.h"
#include "core/conversao/datas.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/ftp/ftp.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "db/relogio.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "maintenance/contagem/contagem_estoque.h"
#include "maintenance/troca/captura.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/recepcao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char PastaDeEnvio[] = "internet/enviar";
constexpr char PastaDeRecepcao[] = "internet/recebido";
constexpr char MalSucedida[] = "Operação mal Sucedida, tente outra vez.";

TContaFtp Conta() {
    TContaFtp conta = Configuracoes.FtpTroca;
    conta.Pasta = "/";
    return conta;
}

void Marca(const QString& nome) {
    try {
        CriaMarcador(nome, CaminhoPrograma(PastaDeRecepcao));
    } catch (const TErro&) {
        // A folder of the program may have the company's name, and nothing here depends on the marker.
    }
}

/// Asks first when it would hold no row.
bool EmpacotaOuDesiste(const QString& zip, const TEscopo& escopo, const std::vector<TEnvio>& envios,
                       const QString& aviso) {
    return Empacota(zip, escopo, envios, aviso) ||
           Confirma("Não existe Movimento no Arquivo de Vendas, Gostaria de Enviar o Arquivo para a Matriz em Branco?",
                    "Atenção");
}

/// Abandons the exchange when the server cannot be listed.
QStringList PacotesNoServidor() {
    const std::optional<QStringList> nomes = ListaFtpGeral(Conta());
    if (!nomes) Aborta();
    return *nomes;
}

/// What the company's packages were called before it had its present name, unless another one's are called so now.
QStringList PacotesAnteriores(const QString& codigo) {
    const QString empresa = EmpresaNaTroca(codigo);
    const bool daMatriz = Iguais(empresa, EmpresaNaTroca(Configuracoes.MatrizFtp));
    QStringList pacotes;
    for (const QString& anterior : NomesAnteriores(empresa)) {
        // A branch's name is never longer than its code, and another company's may begin with the same letters.
        const QString tido = daMatriz ? CodigoNaTroca(anterior) : anterior;
        if (NomeSimples(tido) && !Existe("empresa", "descricao", tido)) pacotes << NomeDoPacote(tido);
    }
    return pacotes;
}

/// Also under a former name of the company, if the server has a package of that name: it would be an old one, and the
/// other end may know no other name.
void Envia(const QString& zip, const QString& empresa) {
    QStringList zips{zip};
    const QStringList anteriores = PacotesAnteriores(empresa);
    const std::optional<QStringList> noServidor = anteriores.isEmpty() ? QStringList() : ListaFtpGeral(Conta());
    bool enviou = noServidor.has_value();
    for (const QString& anterior : anteriores) {
        if (!enviou || !noServidor->contains(anterior, Qt::CaseInsensitive)) continue;
        zips << PreparaCaminho(PastaDeEnvio, anterior);
        CopiaArquivo(zip, zips.last());
    }
    for (const QString& arquivo : zips) enviou = enviou && EnviaFtpGeral(Conta(), arquivo);
    if (!enviou) return Adverte("Não foi possível enviar, verifique!");
    Mensagem({.Texto = "Arquivo [" + zip.section('/', -1) + "] enviado com Sucesso !!!", .Cor = Cores::Verde});
}

/// The company's package as the server has its name, in whatever case, or else that of a former name. Empty for none.
QString PacoteDe(const QString& codigo, const QStringList& noServidor) {
    const QString nome = NomeDoPacote(codigo);
    auto remoto = std::ranges::find(noServidor, nome);
    for (const QString& tido : QStringList{nome} + PacotesAnteriores(codigo)) {
        if (remoto != noServidor.end()) break;
        remoto = std::ranges::find_if(noServidor, [&](const QString& outro) { return Iguais(outro, tido); });
    }
    return remoto == noServidor.end() ? QString() : *remoto;
}

/// Empty when it did not come.
QString Baixa(const QString& codigo, const QStringList& noServidor) {
    const QString remoto = PacoteDe(codigo, noServidor);
    if (remoto.isEmpty()) return {};
    const QString zip = PreparaCaminho(PastaDeRecepcao, remoto);
    ApagaArquivo(zip);
    return RecebeFtpGeral(Conta(), zip) ? zip : QString();
}

/// The clerk decides on the package of a copy, or of a branch that went back to a backup: what only the other one had
/// of those days would be lost.
bool ReceberAssimMesmo(const QString& filial, const QString& zip) try {
    const std::optional<TMudancasDeNome> deLa = MudancasDoPacote(zip);
    return !deLa || ContinuaOAnterior(filial, *deLa) ||
           Confirma("O arquivo da Filial [ " + filial +
                    " ] não continua o último que veio dela: ou há duas cópias da filial em uso, ou ela voltou a um "
                    "backup. O caixa e as vendas que só a outra tem podem se perder. Antes, envie os arquivos daqui "
                    "para a filial, com o Movimento Financeiro; ela os recebe e envia de novo. Receber assim mesmo ?");
} catch (const TErroZip&) {
    // The merge names what is wrong with it.
    return true;
}

/// Tells what went wrong, which the result's `Falhas` then shows.
TRelato RecebeDaFilial(TBancoDeCaptura& captura, TEscopo escopo, const QStringList& noServidor) {
    const QString arquivo = "Arquivo da Filial [ " + escopo.Empresa + " ] ";
    // Capitalising drops quotes, and a name that lost one would no longer find its rows.
    if (const QString nome = PrimeiraMaiuscula(escopo.Empresa).trimmed(); Iguais(nome, escopo.Empresa))
        escopo.Empresa = nome;
    const auto recusa = [&](const QString& motivo) {
        Adverte(arquivo + motivo);
        return TRelato{.Falhas = {motivo}};
    };
    if (!NomeSimples(escopo.Empresa)) return recusa("não encontrado.\nEsse nome não serve como nome de arquivo.");
    // Its clients and cash would go back to what they were when it sent the package.
    if (const QString codigo = Configuracoes.FilialFtp.trimmed();
        Iguais(escopo.Empresa, codigo) || Iguais(escopo.Empresa, EmpresaNaTroca(codigo)))
        return recusa("é o desta instalação, que não recebe dados de si mesma.");
    const QString zip = Baixa(escopo.Empresa, noServidor);
    if (zip.isEmpty()) return recusa("não encontrado.");
    try {
        if (!ReceberAssimMesmo(escopo.Empresa, zip)) return {.Falhas = {"não continua o último"}};
        const TData hoje = DataServidor();
        // Until the first one came in, nothing tells what to ask for, and it has all days since the branch opened.
        if (RecebidoAte(hoje, escopo.Empresa).Vazia())
            escopo.Inicio = std::min(escopo.Inicio, PeriodoDoPacote(zip).value_or(escopo).Inicio);
        const TRelato relato = IncorporaPacoteDaFilial(captura, zip, escopo, hoje);
        relato.MostraAvisos();
        if (!relato.Falhas.isEmpty()) Adverte(arquivo + "não foi todo incorporado:\n" + relato.Falhas.join('\n'));
        return relato;
    } catch (const TArquivoRecusado& erro) {
        return recusa("corrompido, será necessário ou a filial reenviar ou receber de novo o arquivo.\n" +
                      QString(erro.what()));
    }
}

}  // namespace

void LimpaPastasDaTroca() {
    for (const char* pasta : {PastaDeEnvio, PastaDeRecepcao}) ApagaArquivosMascara(CaminhoPrograma(pasta) + "/*");
}

void ExigeConfiguracaoDaTroca() {
    const TContaFtp& conta = Configuracoes.FtpTroca;
    const QStringList codigos{Configuracoes.FilialFtp, Configuracoes.MatrizFtp};
    if ((codigos + QStringList{conta.Endereco, conta.Usuario, conta.Senha}).contains(QString())) {
        Mensagem({.Texto = "É necessário Configurar os Dados referentes a Conexão com a Internet, Endereço FTP, "
                           "Usuário FTP, Senha FTP, Empresa Local e Empresa Matriz. Verifique.",
                  .Titulo = "Falta de Configuração"});
        Aborta();
    }
    for (const QString& codigo : codigos) NomeDoPacote(codigo);
    if (EhAMatriz()) return;
    const QString filial = Configuracoes.FilialFtp.trimmed();
    Exige(!Iguais(filial, Configuracoes.MatrizFtp.trimmed()),
          ", a Matriz e a Filial de Configuração > FTP Antena começam com as mesmas 8 letras, e os arquivos de uma "
          "tomariam o lugar dos da outra. Dê à filial outro nome, de até 8 letras, em Tabelas > empresa daqui e da "
          "Matriz.");
    // By its name a branch knows which rows are its own, and would lose those clients to the head office's list.
    Exige(Existe("empresa", {"descricao=?", filial}),
          ", a Filial de Configuração > FTP Antena, [" + filial +
              "], não é uma das empresas cadastradas. O nome deve ter até 8 letras, e ser o mesmo em Tabelas > empresa "
              "daqui e da Matriz.");
}

QStringList FiliaisVisiveis() {
    const QStringList empresas =
        ValoresDaColuna({.Tabela = TabelaDaMaquina("tempempresav"), .Campo = "descricao", .Conexao = &TcDb->Tmp});
    QStringList filiais = empresas;
    filiais.removeIf(
        [matriz = EmpresaNaTroca(Configuracoes.MatrizFtp)](const QString& empresa) { return Iguais(empresa, matriz); });
    return filiais.isEmpty() ? empresas.mid(0, 1) : filiais;
}

void MatrizEnviarFilial(const TEscopo& escopo, const QStringList& itens) {
    const std::vector<TEnvio> envios = EnviosDaMatriz(escopo, itens);
    QString rotulos;
    for (const TEnvio& envio : envios) {
        if (TemNaRede(envio.Tabela)) {
            rotulos += envio.Rotulo;
        } else {
            Mensagem({.Texto = AvisoDeTabelaAusente(envio.Tabela), .Cor = Cores::Amarelo});
        }
    }
    if (rotulos.isEmpty()) return;
    const QString zip = PreparaCaminho(PastaDeEnvio, NomeDoPacote(escopo.Empresa));
    if (!EmpacotaOuDesiste(zip, escopo, envios, "Criando Arquivos que serão Enviados para Filiais")) return;
    GravaLog("Matriz Enviar", "Enviando " + escopo.Periodo() + " Arquivos FTP " + rotulos);
    Envia(zip, escopo.Empresa);
}

void FilialEnviarMatriz(const TEscopo& escopo) {
    const QString zip = PreparaCaminho(PastaDeEnvio, NomeDoPacote(escopo.Empresa));
    if (!EmpacotaOuDesiste(zip, escopo, EnviosDaFilial(escopo), "Criando Arquivos que serão Enviados para Matriz"))
        return;
    Envia(zip, escopo.Empresa);
}

void FilialReceberMatriz(const TEscopo& escopo) {
    const QString& matriz = Configuracoes.MatrizFtp;
    // It would lose the stock and the staff of every branch, and whatever was entered since it sent the package.
    if (Iguais(escopo.Empresa, matriz))
        return Adverte(", esta instalação é a Matriz: só uma filial recebe dados dela !!!");
    const auto falha = [&](const QString& motivo) {
        Adverte(MalSucedida + ("\nArquivo [" + NomeDoPacote(matriz) + "]: ") + motivo);
    };
    TRelato relato;
    try {
        TBancoDeCaptura captura;
        Marca(matriz);
        const QString zip = Baixa(matriz, PacotesNoServidor());
        if (zip.isEmpty()) return falha("não foi recebido.");
        relato = IncorporaPacoteDaMatriz(captura, zip, escopo);
    } catch (const TArquivoRecusado& erro) {
        return falha(erro.what());
    }

    QString rotulos;
    for (const QString& rotulo : relato.Incorporados) rotulos += '[' + rotulo + ']';
    GravaLog("Filial Receber", "Filial Recebido FTP " + escopo.Periodo() + " Arquivos=" + rotulos);
    relato.MostraAvisos();
    if (!relato.Falhas.isEmpty())
        return falha("não foi todo incorporado.\n" + (relato.Falhas + relato.Duvidas).join('\n'));
    if (!relato.Duvidas.isEmpty())
        return Adverte("Os dados da Matriz entraram, mas há títulos a conferir:\n" + relato.Duvidas.join('\n'));
    Mensagem({.Texto = "Sucesso na Recepção dos Arquivos Vindo da Matriz !!!", .Cor = Cores::Verde});
    Marca("Sucesso");
}

bool MatrizReceberFilial(const TEscopo& escopo, const QStringList& filiais) {
    LimpaTabela("empresaftp", TcDb->Local);
    for (const QString& filial : filiais)
        GravaSql({"insert into empresaftp (descricao) values (?)", filial}, TcDb->Local);
    if (filiais.isEmpty()) {
        Adverte("Você não definiu a Empresa que vai receber os Dados Verifique.");
        return false;
    }
    const TDataHora inicio = TDataHora::DoRelogio();
    TBancoDeCaptura captura;
    Marca(Variaveis.ChavePrograma);
    const QStringList noServidor = PacotesNoServidor();

    // The head office's own companies are on the list too, and no package of theirs ever comes.
    QStringList semInstalacao;
    for (const QString& filial : filiais) {
        if (NomeSimples(filial) && PacoteDe(filial, noServidor).isEmpty() &&
            RecebidoAte(DataServidor(), filial).Vazia())
            semInstalacao << filial;
    }
    if (semInstalacao.size() == filiais.size()) semInstalacao.clear();

    bool mudou = false, cancelado = false;
    QStringList falharam, duvidas;
    for (const TLinha& filial : LeSql("select recno,descricao from empresaftp order by descricao", TcDb->Local)) {
        const QString codigo = filial["descricao"].Texto();
        TRelato relato;
        try {
            if (!cancelado && !semInstalacao.contains(codigo))
                relato = RecebeDaFilial(captura, {codigo, escopo.Inicio, escopo.Fim}, noServidor);
            cancelado |= relato.Cancelado;
        } catch (const TAborto&) {
            if (!mudou) throw;
            cancelado = true;
        }
        mudou |= !relato.Incorporados.isEmpty();
        if (cancelado || !relato.Falhas.isEmpty()) falharam << codigo;
        duvidas += relato.Duvidas;
        GravaSql({"delete from empresaftp where recno=?", filial["recno"]}, TcDb->Local);
    }
    if (!semInstalacao.isEmpty()) {
        Mensagem({.Texto = "Não há arquivo de [ " + semInstalacao.join(", ") +
                           " ]. Uma empresa que não tem outra instalação não precisa ser marcada.",
                  .Cor = Cores::Amarelo});
    }
    if (!duvidas.isEmpty()) Adverte("Há títulos a conferir:\n" + duvidas.join('\n'));
    if (falharam.isEmpty() && duvidas.isEmpty()) {
        Mensagem({.Texto = "Captura Internet concluída com Sucesso Duracao = " + TempoDecorrido(inicio) + " !!!",
                  .Cor = Cores::Verde});
    } else if (!falharam.isEmpty()) {
        Adverte("Captura Internet concluída com falha nas filiais [ " + falharam.join(", ") + " ] !!!");
    }
    return mudou;
}

void CapturarWinchester(const TEscopo& escopo, const QStringList& itens) {
    const TDataHora inicio = TDataHora::DoRelogio();
    const TRelato relato = CapturaEmpresa(escopo, itens);
    relato.MostraAvisos();
    if (relato.ContarEstoque)
        RegistraContagem("Capturar HD", escopo, [] { TFrmContagemEstoque::MostraContagem(TTipoContagem::Curta); });
    if (!relato.Duvidas.isEmpty()) Adverte("Há títulos a conferir:\n" + relato.Duvidas.join('\n'));
    if (relato.Falhas.isEmpty() && relato.Duvidas.isEmpty()) {
        Mensagem({.Texto = "Captura concluída com Sucesso Duracao = " + TempoDecorrido(inicio) + " !!!",
                  .Cor = Cores::Amarelo});
    } else if (!relato.Falhas.isEmpty()) {
        Adverte("Não foi possível capturar:\n" + relato.Falhas.join('\n') +
                "\nExistem erros reportados no Log, filtrar operação (Executa Sql Captura). Verifique !!!");
    }
}

}  // namespace torvic
