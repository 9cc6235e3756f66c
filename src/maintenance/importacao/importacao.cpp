#include "maintenance/importacao/importacao.h"

#include <QDir>

#include "base/lotes.h"
#include "common/clientes/clientes.h"
#include "common/clientes/referencias.h"
#include "common/clientes/taxas.h"
#include "common/numeracao/codigos.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/enderecos.h"
#include "common/titulos/bordero.h"
#include "common/titulos/transacao.h"
#include "core/conversao/documentos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/relogio.h"
#include "maintenance/importacao/cadastrados.h"
#include "platform/quantos.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr std::size_t LinhasPorComando = 500;

/// On a client whose billing address is a copy of the main one.
const TSql CobraNoPrincipal =
    "coalesce(enderecocob,'')<>'' and "
    "enderecocob=concat_ws(', ',nullif(trim(endereco),''),nullif(trim(numero),'')) and "
    "coalesce(complementocobranca,'')=coalesce(referencia,'') and coalesce(bairrocob,'')=coalesce(bairro,'') and "
    "coalesce(cidadecob,'')=coalesce(cidade,'') and coalesce(ufcob,'')=coalesce(uf,'') and "
    "coalesce(cepcob,'')=coalesce(cep,'')";

/// Writes what a file says into its table, all of it or nothing. What `TArquivoTxt` cannot read and what `TCadastrados`
/// finds to be another's is told at once, and keeps the whole file out.
class TImportador {
public:
    TImportador(const TImportacao& importacao, const TLeiauteTxt& leiaute, QStringList linhas)
        : importacao_(importacao),
          tabela_(Identificador(importacao.Tabela)),
          arquivo_(importacao, leiaute, std::move(linhas)) {}

    qint64 Executa(const std::function<void(qint64, qint64)>& progresso) {
        agora_ = DataHoraServidor();
        padroes_.assign(importacao_.Padroes.begin(), importacao_.Padroes.end());
        if (DeCliente()) padroes_.emplace_back("limitecredito", LimiteInicialDeCredito());
        TTransacao transacao(TcDb->Rede);
        const bool comRazaoSocial = DeCliente() && arquivo_.Tem("nome");
        if (comRazaoSocial) transacao.TravaAteOFim(TravaDosTitulos);
        // Its lock also keeps the registry from adding one of these names meanwhile.
        proximoId_ = ProximoId(transacao, importacao_.Tabela, importacao_.ColunaId);
        if (importacao_.Participante) {
            transacao.TravaAteOFim("codigoparticipante");
            proximoParticipante_ = ProximoParticipante();
        }
        std::vector<TRegistroTxt> registros = Registros();
        TCadastrados cadastrados(importacao_);
        cadastrados.Reconhece(registros, recusas_);
        ExigeSemRecusas();
        const std::vector<qint64> comCopia = ComCobrancaNoPrincipal();
        qint64 feitos = 0;
        for (const auto lote : EmLotes(std::span(registros), LinhasPorComando)) {
            Grava(lote);
            AnotaEmpresas(lote);
            feitos += std::ssize(lote);
            if (progresso) progresso(feitos, std::ssize(registros));
        }
        // The slips and letters of whoever moved would go on to the old address.
        GravaSql(
            {"update cliente set enderecocob='',complementocobranca='',bairrocob='',cidadecob='',ufcob='',cepcob='' "
             "where recno in (?) and not (?)",
             comCopia, CobraNoPrincipal});
        ExigeQueContinuemVisiveis(registros, cadastrados.Escondidos());
        GravaSql({"delete from ? where coalesce(?,'')=''", tabela_, Identificador(importacao_.Chave)});
        if (comRazaoSocial) AcompanhaNomesNoBordero();
        transacao.Confirma();
        return arquivo_.Lidas();
    }

    /// Nothing if the file is refused anyway.
    QString TaxasIncomuns() {
        if (!DeCliente() || !(arquivo_.Tem("multa") || arquivo_.Tem("juros"))) return {};
        TAvisosDeLinhas incomuns;
        for (const TRegistroTxt& registro : Registros()) {
            const TMoeda multa = TaxaDe(registro, "multa"), juros = TaxaDe(registro, "juros");
            QStringList taxas;
            if (!EhUsual(multa)) taxas << "a multa é de " + Texto(multa) + '%';
            if (!EhUsual(JurosAoMes(juros)))
                taxas << "os juros são de " + Texto(juros) + "% ao dia, ou " + Texto(JurosAoMes(juros)) + "% ao mês";
            if (!taxas.isEmpty()) incomuns.Anota(registro.Linha, taxas.join(" e "));
        }
        if (incomuns.Total() == 0 || recusas_.Total() > 0) return {};
        return (incomuns.Total() == 1 ? "um cliente tem" : QString::number(incomuns.Total()) + " clientes têm") +
               " multa ou juros altos em " + importacao_.ArquivoCitado + ": " + incomuns.Texto();
    }

private:
    std::vector<TRegistroTxt> Registros() {
        std::vector<TRegistroTxt> registros = arquivo_.Registros(recusas_);
        if (DeCliente()) std::erase_if(registros, [&](const TRegistroTxt& registro) { return RecusaTaxa(registro); });
        return registros;
    }

    TMoeda TaxaDe(const TRegistroTxt& registro, const QString& coluna) const {
        return arquivo_.Valor(registro, coluna).Moeda();
    }

    /// The registry refuses these, too.
    bool RecusaTaxa(const TRegistroTxt& registro) {
        const TMoeda multa = TaxaDe(registro, "multa"), juros = TaxaDe(registro, "juros");
        if (multa > MaiorMulta)
            recusas_.Anota(registro.Linha, "a multa é de " + Texto(multa) + '%');
        else if (juros > MaiorJurosAoDia)
            recusas_.Anota(registro.Linha, "os juros são de " + Texto(juros) + "% ao dia");
        return multa > MaiorMulta || juros > MaiorJurosAoDia;
    }

    void ExigeSemRecusas() const {
        if (recusas_.Total() > 0)
            throw Erro("Nada foi importado de " + importacao_.ArquivoCitado + ": " + recusas_.Texto() + " !!!");
    }

    /// The columns that only a new row gets, with the next id if `novo`.
    QMap<QString, TValor> Padroes(bool novo) {
        QMap<QString, TValor> padroes{{importacao_.ColunaId, novo ? proximoId_++ : 0}};
        for (const auto& [coluna, valor] : padroes_) padroes[coluna] = valor;
        if (importacao_.Participante) {
            padroes["codigoparticipante"] = novo ? proximoParticipante_++ : 0;
            padroes["empresa"] = Variaveis.EmpresaPadrao;
            padroes[DeCliente() ? "atualizado" : "inclusao"] = agora_;
        }
        for (const QString& coluna : colunas_) padroes.remove(coluna);
        return padroes;
    }

    /// A row that is here already keeps what the line leaves blank. It keeps its name, by which titles know it, and a
    /// right CPF or CNPJ, unless the line has another right one.
    bool Fica(const TRegistroTxt& registro, const QString& coluna) const {
        if (arquivo_.EmBranco(registro, coluna)) return true;
        if (!importacao_.Participante) return false;
        return coluna == importacao_.Chave ||
               ((coluna == "cgc" || coluna == "cpf") &&
                registro.Cadastrado->Documentos.Prevalecem(SemPontuacao(arquivo_.Valor(registro, coluna).Texto())));
    }

    TSql Valores(const TRegistroTxt& registro) {
        std::vector<TValor> valores = registro.Valores;
        for (std::size_t i = 0; i < valores.size(); ++i) {
            const QString& coluna = colunas_[i];
            const auto padrao = std::ranges::find(padroes_, coluna, &std::pair<QString, TValor>::first);
            if (registro.Cadastrado) {
                if (Fica(registro, coluna)) valores[i] = TValor();  // `Grava` leaves what is there
            } else if (padrao != padroes_.end() && !padrao->second.Nulo() && arquivo_.EmBranco(registro, coluna)) {
                valores[i] = padrao->second;
            }
        }
        for (const TValor& padrao : Padroes(!registro.Cadastrado)) valores.push_back(padrao);
        return {"(?,?)", registro.Cadastrado ? TValor(registro.Cadastrado->Recno) : TValor(), valores};
    }

    void Grava(std::span<const TRegistroTxt> lote) {
        std::vector<TSql> linhas, trocas;
        for (const TRegistroTxt& registro : lote) linhas.push_back(Valores(registro));
        TSql igual;
        // Another street does not keep the old number or CEP. It comes last, for it is compared with the one that is
        // here.
        QStringList colunas = colunas_;
        std::ranges::stable_partition(colunas, [](const QString& nome) { return RuaDe(nome) != nome; });
        for (const QString& nome : colunas) {
            const TSql coluna = Identificador(nome);
            TSql daqui = coluna;
            if (const QString endereco = RuaDe(nome); arquivo_.Tem(endereco)) {
                const TSql rua = Identificador(endereco);
                daqui = {"if(coalesce(?,'') in ('',coalesce(values(?),?)),?,'')", rua, rua, rua, coluna};
            }
            const TSql valor{"coalesce(values(?),?)", coluna, daqui};
            trocas.push_back({"?=?", coluna, valor});
            igual.E({"binary ? <=> binary ?", coluna, valor});
        }
        // An exchange keeps the record that was written last, and a line that says nothing new writes none. It comes
        // first, for it compares with the values that are here.
        if (DeCliente() && !arquivo_.Tem("atualizado"))
            trocas.insert(trocas.begin(),
                          TSql{"atualizado=if(?,atualizado,greatest(now(),coalesce(atualizado+interval 1 "
                               "second,now())))",
                               igual});
        try {
            GravaSql({"insert into ? (recno,?) values ? on duplicate key update ?", tabela_,
                      Identificadores(colunas_ + Padroes(false).keys()), linhas, trocas});
        } catch (const TErroSql& erro) {
            const auto [primeiro, ultimo] = std::ranges::minmax(lote, {}, &TRegistroTxt::Linha);
            throw Erro(QString("Nada foi importado de %1: o servidor falhou entre as linhas %2 e %3.\n%4")
                           .arg(importacao_.ArquivoCitado, QString::number(primeiro.Linha + 1),
                                QString::number(ultimo.Linha + 1), erro.Retorno()));
        }
    }

    void AnotaEmpresas(std::span<const TRegistroTxt> lote) const {
        std::vector<qint64> passaram;
        for (const TRegistroTxt& registro : lote)
            if (registro.Cadastrado && registro.Cadastrado->MudaDeEmpresa(registro))
                passaram.push_back(registro.Cadastrado->Recno);
        if (DeCliente() && !passaram.empty()) AnotaEmpresaDosClientes(passaram);
    }

    bool DeCliente() const { return importacao_.Tabela == "cliente"; }

    /// None if the file tells the billing address too.
    std::vector<qint64> ComCobrancaNoPrincipal() const {
        if (!DeCliente() || !arquivo_.Tem("endereco") || arquivo_.Tem("enderecocob")) return {};
        return LeSql({"select recno from cliente where ?", CobraNoPrincipal}).Inteiros();
    }

    /// Whoever imports would lose sight of the others, and could not import the file again.
    void ExigeQueContinuemVisiveis(std::span<const TRegistroTxt> registros, const QSet<qint64>& jaEscondidos) {
        const TSql visiveis = Visiveis(importacao_.Tabela);
        if (visiveis.Vazio()) return;
        for (const TLinha& escondido :
             LeSql({"select recno,? from ? where not (?)", Identificador(importacao_.Chave), tabela_, visiveis})) {
            const qint64 recno = escondido[0].Inteiro();
            const QString nome = escondido[1].Texto();
            if (jaEscondidos.contains(recno)) continue;
            for (const TRegistroTxt& registro : registros) {
                if (registro.Cadastrado ? registro.Cadastrado->Recno == recno : Iguais(registro.Chave, nome))
                    recusas_.Anota(registro.Linha,
                                   "[" + nome +
                                       "] ficaria em outra empresa ou com outro vendedor, e você não tem "
                                       "direito a ver o cadastro");
            }
        }
        ExigeSemRecusas();
    }

    const TImportacao& importacao_;
    const TSql tabela_;
    const TArquivoTxt arquivo_;
    const QStringList colunas_ = arquivo_.Colunas();
    TAvisosDeLinhas recusas_;
    TDataHora agora_;
    qint64 proximoId_ = 0;
    qint64 proximoParticipante_ = 0;
    /// What a new row gets in these columns when the file says nothing. One that is here already keeps what it has.
    std::vector<std::pair<QString, TValor>> padroes_;
};

TImportador ImportadorDe(const TImportacao& importacao) {
    const TLeiauteTxt leiaute = LeLeiauteTxt(importacao.Nome.toLower());
    if (leiaute.Campos.empty()) {
        throw Erro("Não existe definição dos campos para importação " + importacao.DeQue +
                   ", defina isso em Configuração Global !!!");
    }
    // The filter ignores the letter case, and files of other systems come in any.
    const QFileInfo esperado(PreparaCaminho("txt/" + importacao.Nome + ".txt"));
    const QFileInfoList arquivos = esperado.dir().entryInfoList({esperado.fileName()}, QDir::Files, QDir::Time);
    if (arquivos.isEmpty()) {
        throw Erro("Não foi encontrado o arquivo " + importacao.ArquivoCitado + " na pasta " + CaminhoPrograma("txt") +
                   " impossível fazer importação !!!");
    }
    return {importacao, leiaute, LeLinhas(arquivos.first().filePath())};
}

}  // namespace

QString TaxasIncomuns(const TImportacao& importacao) {
    return ImportadorDe(importacao).TaxasIncomuns();
}

qint64 ImportaTxt(const TImportacao& importacao, const std::function<void(qint64, qint64)>& progresso) {
    const qint64 linhas = ImportadorDe(importacao).Executa(progresso);
    GravaLog("Importação", Quantos(linhas, "linha", "linhas") + " de " + importacao.ArquivoCitado);
    return linhas;
}

}  // namespace torvic
