#include "maintenance/importacao/importacao.h"

#include <QDir>
#include <QRegularExpression>

#include <cmath>

#include "base/lotes.h"
#include "common/chaves/interruptores.h"
#include "common/clientes/clientes.h"
#include "common/clientes/referencias.h"
#include "common/clientes/taxas.h"
#include "common/numeracao/codigos.h"
#include "common/sessao/alcance.h"
#include "common/tabelas/enderecos.h"
#include "common/tabelas/leiaute_txt.h"
#include "common/titulos/bordero.h"
#include "common/titulos/transacao.h"
#include "core/conversao/datas.h"
#include "core/conversao/documentos.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/hoje.h"
#include "platform/quantia.h"
#include "platform/sql/gravavel.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

constexpr std::size_t LinhasPorComando = 500;

/// Files of other systems may write "1500.50", which is not 150050, and spreadsheets "R$ 1.500,50" and, for zero, "-".
std::optional<double> LeNumero(QString texto) {
    static const QRegularExpression enfeite(R"(R\$|[\s\x{a0}%])");
    texto = ComVirgula(texto.remove(enfeite));
    if (texto.isEmpty() || texto == "-") return 0;
    if (texto.lastIndexOf('.') > texto.indexOf(',') && texto.contains(',')) return {};
    return RealDoTexto(texto.remove('.'));
}

/// Like "15/03/1980", "15.3.80", "1980-03-15", "15031980" or "19800315". Blanks, zeros and day 0 of old systems are
/// none. Nobody was born in 2080: "80" is of the last century.
std::optional<TData> LeData(const QString& texto) {
    static const QRegularExpression vazia("^([ 0/.-]*|30/12/1899)$"), corrida(R"(^(\d\d)(\d\d)(\d{4})$)"),
        separador("[.-]"), anoCurto(R"(^\d\d?\D\d\d?\D\d\d$)");
    const QString dia = ParteData(Apara(texto));
    if (vazia.match(dia).hasMatch()) return TData();
    TData data = TData::DeIso(dia.toStdString());
    if (const auto partes = corrida.match(dia); partes.hasMatch()) {
        const int ano = partes.captured(3).toInt();
        data = ano >= 1800 ? TData(ano, partes.captured(2).toInt(), partes.captured(1).toInt())
                           : TData(dia.left(4).toInt(), dia.mid(4, 2).toInt(), dia.right(2).toInt());
    }
    if (data.Vazia()) data = TData::DeBrasileiro(QString(dia).replace(separador, "/").toStdString());
    if (anoCurto.match(dia).hasMatch() && data.Ano() > DiaDeHoje().Ano() + 10)
        data = TData(data.Ano() - 100, data.Mes(), data.Dia());
    return data.Vazia() ? std::nullopt : std::optional(data);
}

/// Spreadsheets take a CPF or CNPJ for a number, and drop the zeros in front. Lists that have one column for both bring
/// either into one field.
QString ComZeros(const QString& texto) {
    const QString numero = texto.trimmed();
    const bool cpf = numero.size() <= 11;
    if (numero.size() < 8 || numero != Digitos(numero)) return texto;
    const QString inteiro = numero.rightJustified(cpf ? 11 : 14, '0');
    return (cpf ? ValidaCpf(inteiro) : ValidaCnpj(inteiro)) ? inteiro : texto;
}

QString SemBrancosNoFim(QString texto) {
    while (texto.endsWith(' ')) texto.chop(1);
    return texto;
}

/// On a client whose billing address is a copy of the main one.
const TSql CobraNoPrincipal =
    "coalesce(enderecocob,'')<>'' and "
    "enderecocob=concat_ws(', ',nullif(trim(endereco),''),nullif(trim(numero),'')) and "
    "coalesce(complementocobranca,'')=coalesce(referencia,'') and coalesce(bairrocob,'')=coalesce(bairro,'') and "
    "coalesce(cidadecob,'')=coalesce(cidade,'') and coalesce(ufcob,'')=coalesce(uf,'') and "
    "coalesce(cepcob,'')=coalesce(cep,'')";

/// A field of the layout, with the column that it fills.
struct TFatia {
    TCampoTxt Campo;
    TColunaDoResultado Coluna;
    bool Codigo = false;
    /// Loses its leading blanks and its apostrophes, as in the registries: titles find their party by this text.
    bool Chave = false;
    /// A CPF or CNPJ.
    bool Documento = false;
    /// Of a client or supplier. Other systems write a CEP or telephone that he does not have as zeros.
    bool DePessoa = false;

    /// Without the blanks that pad it.
    QString Texto(const QString& linha) const {
        QString texto = linha.mid(Campo.Inicio - 1, Campo.Comprimento);
        const bool deCodigo = Codigo && !texto.trimmed().isEmpty();
        if (Chave && !deCodigo) return Apara(texto.remove('\''));
        const QString semBrancos = SemBrancosNoFim(texto);
        // Blanks may be cut, but a code without its last digits is another product's.
        return deCodigo && semBrancos.size() <= Coluna.Tamanho ? texto.replace(' ', '0').left(Coluna.Tamanho)
                                                               : semBrancos;
    }

    /// The server would store its largest number instead, without a word.
    TValor SeCabe(const TValor& numero) const {
        const double limite = Coluna.Tipo == TTipoValor::Inteiro
                                  ? std::numeric_limits<int>::max()
                                  : std::pow(10, Coluna.Tamanho - std::max(Coluna.Decimais, 0));
        if (std::abs(numero.Real()) < limite) return numero;
        throw Erro("o valor " + numero.Texto() + " não cabe no campo (" + Campo.Coluna + ')');
    }

    /// A limit of credit or a birthday that is passed over would count as imported.
    template <class T>
    T Lido(const std::optional<T>& valor, const QString& texto) const {
        if (valor) return *valor;
        throw Erro("não se entende [" + texto.trimmed() + "] no campo (" + Campo.Coluna + ')');
    }

    /// Maybe but for the mask of a document or a date.
    bool EmBranco(const QString& linha) const {
        const bool numero = Coluna.Tipo == TTipoValor::Real || Coluna.Tipo == TTipoValor::Inteiro;
        return std::ranges::none_of(Texto(linha), [&](QChar c) {
            return numero ? !c.isSpace() : c.isLetterOrNumber() && !(DePessoa && c == '0');
        });
    }

    TValor Valor(const QString& linha) const {
        const QString texto = Texto(linha);
        switch (Coluna.Tipo) {
            case TTipoValor::Real: return SeCabe(Lido(LeNumero(texto), texto));
            case TTipoValor::Inteiro:
                return texto.trimmed().isEmpty() ? TValor() : SeCabe(Lido(LeContagem(texto), texto));
            case TTipoValor::Data: return Lido(LeData(texto), texto);
            case TTipoValor::Texto:
                if (texto.size() <= Coluna.Tamanho) return Documento ? ComZeros(texto) : texto;
                throw Erro(QString("o campo (%1) aceita só %2 caracteres").arg(Campo.Coluna).arg(Coluna.Tamanho));
            default: return TValor(texto).Como(Coluna.Tipo);
        }
    }
};

/// Many type ISENTO or 111.111.111-11 for "none".
bool SemNumero(const QString& numero) {
    return !TemDigitos(numero) || numero.count(numero.front()) == numero.size();
}

/// Any other is mistyped, or was read from the wrong place of the line.
bool Valido(const QString& numero) {
    if (SemNumero(numero)) return false;
    return numero.size() == 14 ? ValidaCnpj(numero) : Digitos(numero).size() == 11 && ValidaCpf(numero);
}

/// Nothing where one is missing or wrong.
std::optional<bool> MesmoNumero(const QString& um, const QString& outro) {
    if (um == outro && !um.isEmpty()) return true;
    return Valido(um) && Valido(outro) ? std::optional(false) : std::nullopt;
}

/// The CNPJ and the CPF of a client or supplier, whichever column each is in: lists that have one column for both bring
/// either into one field.
struct TDocumentos {
    QString Cnpj, Cpf;
    /// One of them, as it was typed.
    QString Texto;
    /// That one is right, as the first is that can be.
    bool Certo = false;

    TDocumentos() = default;
    TDocumentos(const QString& cgc, const QString& cpf) {
        for (const QString& texto : {cgc, cpf}) {
            const QString numero = SemPontuacao(texto);
            if (SemNumero(numero)) continue;
            QString& qual = numero.size() == 14 ? Cnpj : Cpf;
            if (!Valido(qual)) qual = numero;
            if (Certo) continue;
            Texto = texto;
            Certo = Valido(numero);
        }
    }
    bool Tem(const QString& numero) const { return !numero.isEmpty() && (numero == Cnpj || numero == Cpf); }
    /// Whether both are one person's; nothing where they don't tell. A firm is known by its CNPJ, whatever its owner's
    /// CPF.
    std::optional<bool> Mesmos(const TDocumentos& outros) const {
        const auto firma = MesmoNumero(Cnpj, outros.Cnpj);
        return firma ? firma : MesmoNumero(Cpf, outros.Cpf);
    }
};

/// A row that is here already.
struct TExistente {
    qint64 Recno;
    QString Nome, Empresa;
    bool Visivel;
    TDocumentos Documentos;
    /// A line of the file means it.
    bool Tomado = false;
};

struct TRegistroTxt {
    /// Of the file, from 0.
    qsizetype Linha;
    /// Of the layout's columns, in their order.
    std::vector<TValor> Valores;
    TDocumentos Documentos;
    /// The row that the line means; a new one if none.
    const TExistente* Existente = nullptr;
};

/// `Registros` reads the lines, `Reconhece` finds the row that each means, and `Valores` says what is written of it.
/// What any of them refuses is told at once, and keeps the whole file out.
class TImportador {
public:
    TImportador(const TImportacao& importacao, const TLeiauteTxt& leiaute, QStringList linhas)
        : importacao_(importacao), tabela_(Identificador(importacao.Tabela)), linhas_(std::move(linhas)) {
        for (const QString& prefixo : leiaute.Descartar.split(',')) {
            if (!prefixo.trimmed().isEmpty()) descartes_ << prefixo.trimmed();
        }
        ConfereLeiaute(leiaute);
        linhasLidas_ = std::ranges::count_if(linhas_, [](const QString& linha) { return !Apara(linha).isEmpty(); });
    }

    qint64 Executa(const std::function<void(qint64, qint64)>& progresso) {
        agora_ = DataHoraServidor();
        padroes_.assign(importacao_.Padroes.begin(), importacao_.Padroes.end());
        if (DeCliente()) padroes_.emplace_back("limitecredito", LimiteInicialDeCredito());
        TTransacao transacao(TcDb->Rede);
        const bool comRazaoSocial = DeCliente() && fatias_.contains(OutroNome());
        if (comRazaoSocial) transacao.TravaAteOFim(TravaDosTitulos);
        // Its lock also keeps the registry from adding one of these names meanwhile.
        proximoId_ = ProximoId(transacao, importacao_.Tabela, importacao_.ColunaId);
        if (importacao_.Participante) {
            transacao.TravaAteOFim("codigoparticipante");
            proximoParticipante_ = ProximoParticipante();
        }
        std::vector<TRegistroTxt> registros = Registros();
        Reconhece(registros);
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
        ExigeQueContinuemVisiveis(registros);
        GravaSql({"delete from ? where coalesce(?,'')=''", tabela_, Identificador(importacao_.Chave)});
        if (comRazaoSocial) AcompanhaNomesNoBordero();
        transacao.Confirma();
        return linhasLidas_;
    }

    /// Nothing if the file is refused anyway.
    QString TaxasIncomuns() {
        if (!DeCliente() || !(fatias_.contains("multa") || fatias_.contains("juros"))) return {};
        QMap<qsizetype, QString> incomuns;
        for (const TRegistroTxt& registro : Registros()) {
            const TMoeda multa = TaxaDe(registro.Valores, "multa"), juros = TaxaDe(registro.Valores, "juros");
            QStringList taxas;
            if (!EhUsual(multa)) taxas << "a multa é de " + torvic::Texto(multa) + '%';
            if (!EhUsual(JurosAoMes(juros)))
                taxas << "os juros são de " + torvic::Texto(juros) + "% ao dia, ou " +
                             torvic::Texto(JurosAoMes(juros)) + "% ao mês";
            if (!taxas.isEmpty()) incomuns[registro.Linha] = taxas.join(" e ");
        }
        if (incomuns.isEmpty() || !recusas_.isEmpty()) return {};
        return (incomuns.size() == 1 ? "um cliente tem" : QString::number(incomuns.size()) + " clientes têm") +
               " multa ou juros altos em " + importacao_.ArquivoCitado + ": " + AsPrimeiras(incomuns);
    }

private:
    void ConfereLeiaute(const TLeiauteTxt& leiaute) {
        const TResultado tabela = LeSql({"select * from ? limit 0", tabela_});
        const QString aDefinicao = "A definição dos campos para importação " + importacao_.DeQue;
        for (const TCampoTxt& campo : leiaute.Campos) {
            const int coluna = tabela.IndiceDe(campo.Coluna);
            // By these other tables know the row.
            const bool identidade = campo.Coluna == "recno" || campo.Coluna == importacao_.ColunaId;
            if (coluna < 0 || identidade || campo.Inicio < 1 || campo.Comprimento < 1) {
                throw Erro(aDefinicao + " tem um campo que não pode ser importado: (" + campo.Coluna + ") !!!");
            }
            fatias_[campo.Coluna] = {campo,
                                     tabela.Colunas()[coluna],
                                     importacao_.Codigos.contains(campo.Coluna),
                                     campo.Coluna == importacao_.Chave || campo.Coluna == OutroNome(),
                                     campo.Coluna == "cpf" || campo.Coluna == "cgc",
                                     importacao_.Participante};
        }
        if (!fatias_.contains(importacao_.Chave)) {
            throw Erro(aDefinicao + " tem que ter o campo (" + importacao_.Chave + ") !!!");
        }
        umSoDocumento_ = importacao_.Participante && fatias_.contains("cgc") && !fatias_.contains("cpf");
        if (umSoDocumento_) fatias_["cpf"] = fatias_["cgc"];
    }

    void LeExistentes() {
        for (const TLinha& linha :
             LeSql({"select ?,empresa,recno,?,? from ? order by recno", Identificador(importacao_.Chave),
                    TSql("true").E(Visiveis(importacao_.Tabela)),
                    importacao_.Participante ? TSql("cgc,cpf") : TSql("null,null"), tabela_})) {
            existentes_.push_back({linha[2].Inteiro(),
                                   linha[0].Texto(),
                                   linha[1].Texto(),
                                   linha[3].Inteiro() != 0,
                                   {linha[4].Texto(), linha[5].Texto()}});
        }
    }

    QString OutroNome() const { return importacao_.Participante ? "nome" : ""; }

    /// The field from which a line's key is read. Who has no trade name goes by the legal one.
    const TFatia& DaChave(const QString& linha) const {
        const auto chave = fatias_.constFind(importacao_.Chave), outra = fatias_.constFind(OutroNome());
        return outra != fatias_.cend() && ChaveDoNome(chave->Texto(linha)).isEmpty() ? *outra : *chave;
    }
    QString ChaveDe(const QString& linha) const { return DaChave(linha).Texto(linha); }

    bool PorEmpresa() const { return importacao_.PorEmpresa && fatias_.contains("empresa"); }

    /// Of the lines that are not to be skipped. One that comes twice counts once.
    std::vector<TRegistroTxt> Registros() {
        std::vector<TRegistroTxt> registros;
        QSet<QString> lidas;
        for (qsizetype i = 0; i < linhas_.size(); ++i) {
            TTrabalhoLongo::Respira();
            const QString linha = SemBrancosNoFim(linhas_[i]);
            if (std::ranges::any_of(descartes_, [&](const QString& prefixo) { return linha.startsWith(prefixo); }))
                continue;
            if (Apara(linha).isEmpty() || lidas.contains(linha)) continue;
            lidas << linha;
            try {
                registros.push_back({i, ValoresDa(linhas_[i]), DocumentosDa(linhas_[i])});
            } catch (const TErro& erro) {
                Anota(i, erro.what());
            }
        }
        return registros;
    }

    /// A client or supplier is known by his CPF or CNPJ, whatever he is called here by now. Else a line means the row
    /// of its name or code, unless that is somebody else's.
    void Reconhece(std::vector<TRegistroTxt>& registros) {
        LeExistentes();
        if (importacao_.Participante) ReconhecePeloNumero(registros);
        ReconhecePeloNome(registros);
    }

    /// Only where the number means one row and one line: a daughter may pay by her father's.
    void ReconhecePeloNumero(std::vector<TRegistroTxt>& registros) {
        // Null where several have it.
        QHash<QString, TExistente*> donos;
        for (const auto& [documento, permite] : {std::pair{&TDocumentos::Cnpj, "clientepermitecnpjigual"},
                                                 {&TDocumentos::Cpf, "clientepermitecpfigual"}}) {
            if (DeCliente() && ConfigAtiva(permite)) continue;
            for (TExistente& existente : existentes_) {
                const QString& numero = existente.Documentos.*documento;
                if (!numero.isEmpty()) donos[numero] = donos.contains(numero) ? nullptr : &existente;
            }
        }
        std::map<TExistente*, std::vector<TRegistroTxt*>> procurados;
        for (TRegistroTxt& registro : registros) {
            TExistente* dono = donos.value(registro.Documentos.Cnpj);
            if (!dono) dono = donos.value(registro.Documentos.Cpf);
            // Another company may have registered the same person.
            if (dono && dono->Visivel && !Passa(registro, *dono) &&
                dono->Documentos.Mesmos(registro.Documentos).value_or(false))
                procurados[dono].push_back(&registro);
        }
        for (const auto& [dono, linhas] : procurados) {
            if (linhas.size() != 1) continue;
            linhas.front()->Existente = dono;
            dono->Tomado = true;
        }
    }

    void ReconhecePeloNome(std::vector<TRegistroTxt>& registros) {
        // The oldest first.
        QHash<QString, std::vector<TExistente*>> existentes;
        for (TExistente& existente : existentes_) {
            QString nome = existente.Nome;
            if (importacao_.Participante) nome.remove('\'');  // which older lists left there
            existentes[ChaveDoNome(nome)].push_back(&existente);
        }
        QHash<QString, qsizetype> linhas;
        for (TRegistroTxt& registro : registros) {
            if (registro.Existente) continue;
            const QString nome = ChaveDe(linhas_[registro.Linha]), empresa = EmpresaDa(registro);
            const QString chave = ChaveDoNome(nome) + (PorEmpresa() ? '\n' + ChaveDoNome(empresa) : QString());
            if (const auto outra = linhas.constFind(chave); outra != linhas.cend()) {
                Anota(registro.Linha,
                      "[" + nome + "] já está na linha " + QString::number(*outra + 1) + ", com outros dados");
                continue;
            }
            linhas[chave] = registro.Linha;
            const std::vector<TExistente*>& comONome = existentes[ChaveDoNome(nome)];
            TExistente* existente = DaEmpresa(comONome, empresa);
            // Two clients or suppliers cannot have one name, so it is the one whom another line means.
            if (!existente && importacao_.Participante && !comONome.empty()) existente = comONome.front();
            if (!existente) continue;
            const TDocumentos& documentos = existente->Documentos;
            if (!existente->Visivel) {
                Anota(
                    registro.Linha,
                    "[" + nome + "] é de outra empresa ou de outro vendedor, e você não tem direito a ver o cadastro");
            } else if (existente->Tomado || !documentos.Mesmos(registro.Documentos).value_or(true)) {
                Anota(registro.Linha, "[" + nome + "] não é o do cadastro, que tem o " +
                                          (SemPontuacao(documentos.Texto).size() == 14 ? "CNPJ " : "CPF ") +
                                          documentos.Texto);
            }
            existente->Tomado = true;
            registro.Existente = existente;
        }
    }

    /// Of those that no line means yet: that of the company. Else the oldest or, of products, one without any.
    TExistente* DaEmpresa(const std::vector<TExistente*>& existentes, const QString& empresa) const {
        TExistente* outro = nullptr;
        for (TExistente* existente : existentes) {
            if (existente->Tomado) continue;
            const QString dele = existente->Empresa.trimmed();
            if (Iguais(dele, empresa)) return existente;
            if (!outro && (!PorEmpresa() || dele.isEmpty())) outro = existente;
        }
        return outro;
    }

    QString EmpresaDa(const TRegistroTxt& registro) const {
        return fatias_.contains("empresa") ? TextoDe(registro, "empresa").trimmed() : Variaveis.EmpresaPadrao;
    }

    /// To another company.
    bool Passa(const TRegistroTxt& registro, const TExistente& existente) const {
        const QString empresa = TextoDe(registro, "empresa").trimmed();
        return !empresa.isEmpty() && !Iguais(existente.Empresa.trimmed(), empresa);
    }

    TDocumentos DocumentosDa(const QString& linha) const {
        return {ComZeros(fatias_.value("cgc").Texto(linha)), ComZeros(fatias_.value("cpf").Texto(linha))};
    }

    /// Empty for a column that the layout does not have.
    QString TextoDe(const TRegistroTxt& registro, const QString& coluna) const {
        return fatias_.contains(coluna) ? registro.Valores[Posicao(coluna)].Texto() : QString();
    }

    /// Of a column, in `TRegistroTxt::Valores`.
    std::size_t Posicao(const QString& coluna) const {
        return std::distance(fatias_.cbegin(), fatias_.constFind(coluna));
    }

    /// Goes on, to tell of all such lines at once.
    void Anota(qsizetype linha, const QString& motivo) { recusas_[linha] = motivo; }

    void ExigeSemRecusas() const {
        if (recusas_.isEmpty()) return;
        throw Erro("Nada foi importado de " + importacao_.ArquivoCitado + ": " + AsPrimeiras(recusas_) + " !!!");
    }

    /// Of what is to be told of lines, and how many more there are.
    static QString AsPrimeiras(const QMap<qsizetype, QString>& linhas) {
        constexpr qsizetype Citadas = 10;
        QStringList textos;
        for (const auto& [linha, texto] : linhas.asKeyValueRange())
            textos << "na linha " + QString::number(linha + 1) + ' ' + texto;
        QString texto = (textos.size() > 1 ? "\n" : "") + textos.mid(0, Citadas).join(",\n");
        if (textos.size() > Citadas) texto += QString(",\ne há mais %1 assim").arg(textos.size() - Citadas);
        return texto;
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
        for (const TFatia& fatia : fatias_) padroes.remove(fatia.Campo.Coluna);
        return padroes;
    }

    /// What the fields of a line say.
    std::vector<TValor> ValoresDa(const QString& linha) const {
        if (ChaveDoNome(ChaveDe(linha)).isEmpty()) throw Erro("o campo (" + importacao_.Chave + ") está em branco");
        if (const QString caractere = CaractereNaoGravavel(linha.toStdString()); !caractere.isEmpty())
            throw Erro("o caractere [" + caractere + "] não pode ser gravado");
        std::vector<TValor> valores;
        for (const TFatia& fatia : fatias_)
            valores.push_back((fatia.Campo.Coluna == importacao_.Chave ? DaChave(linha) : fatia).Valor(linha));
        if (umSoDocumento_) SeparaDocumento(valores[Posicao("cgc")], valores[Posicao("cpf")]);
        if (DeCliente()) ConfereTaxas(valores);
        return valores;
    }

    TMoeda TaxaDe(const std::vector<TValor>& valores, const QString& coluna) const {
        return fatias_.contains(coluna) ? valores[Posicao(coluna)].Moeda() : TMoeda();
    }

    /// The registry refuses these, too.
    void ConfereTaxas(const std::vector<TValor>& valores) const {
        const TMoeda multa = TaxaDe(valores, "multa"), juros = TaxaDe(valores, "juros");
        if (multa > MaiorMulta) throw Erro("a multa é de " + torvic::Texto(multa) + '%');
        if (juros > MaiorJurosAoDia) throw Erro("os juros são de " + torvic::Texto(juros) + "% ao dia");
    }

    /// Receipts call a CPF in the column of the CNPJ by that name, and its record could not be corrected there.
    static void SeparaDocumento(TValor& cgc, TValor& cpf) {
        constexpr qsizetype ComPontos = 14;
        const QString numero = cgc.Texto().trimmed();
        const bool deCpf = SemPontuacao(numero).size() == 11 && numero.size() <= ComPontos;
        cgc = deCpf ? QString() : numero;
        cpf = deCpf ? TValor(numero) : TValor();
    }

    /// A row that is here already keeps what the line leaves blank. It keeps its name, by which titles know it, and a
    /// right CPF or CNPJ, unless the line has another right one.
    bool Fica(const TRegistroTxt& registro, const TFatia& fatia, const QString& coluna) const {
        if (fatia.EmBranco(linhas_[registro.Linha])) return true;
        if (!importacao_.Participante) return false;
        const TDocumentos& daqui = registro.Existente->Documentos;
        const QString numero = SemPontuacao(TextoDe(registro, coluna));
        return coluna == importacao_.Chave ||
               (fatia.Documento && daqui.Certo && (daqui.Tem(numero) || !Valido(numero)));
    }

    TSql Valores(const TRegistroTxt& registro) {
        std::vector<TValor> valores = registro.Valores;
        for (const auto& [coluna, fatia] : fatias_.asKeyValueRange()) {
            TValor& valor = valores[Posicao(coluna)];
            const auto padrao = std::ranges::find(padroes_, coluna, &std::pair<QString, TValor>::first);
            if (registro.Existente) {
                if (Fica(registro, fatia, coluna)) valor = TValor();  // `Grava` leaves what is there
            } else if (padrao != padroes_.end() && !padrao->second.Nulo() && fatia.EmBranco(linhas_[registro.Linha])) {
                valor = padrao->second;
            }
        }
        for (const TValor& padrao : Padroes(!registro.Existente)) valores.push_back(padrao);
        return {"(?,?)", registro.Existente ? TValor(registro.Existente->Recno) : TValor(), valores};
    }

    void Grava(std::span<const TRegistroTxt> lote) {
        std::vector<TSql> linhas, trocas;
        for (const TRegistroTxt& registro : lote) linhas.push_back(Valores(registro));
        // Another street does not keep the old number or CEP. It comes last, for it is compared with the one that is
        // here.
        QStringList colunas = fatias_.keys();
        std::ranges::stable_partition(colunas, [](const QString& nome) { return RuaDe(nome) != nome; });
        for (const QString& nome : colunas) {
            const TSql coluna = Identificador(nome);
            TSql daqui = coluna;
            if (const QString endereco = RuaDe(nome); fatias_.contains(endereco)) {
                const TSql rua = Identificador(endereco);
                daqui = {"if(coalesce(?,'') in ('',coalesce(values(?),?)),?,'')", rua, rua, rua, coluna};
            }
            trocas.push_back({"?=coalesce(values(?),?)", coluna, coluna, daqui});
        }
        // An exchange keeps the record that was written last.
        if (DeCliente() && !fatias_.contains("atualizado")) trocas.push_back({"atualizado=?", agora_});
        try {
            GravaSql({"insert into ? (recno,?) values ? on duplicate key update ?", tabela_,
                      Identificadores(fatias_.keys() + Padroes(false).keys()), linhas, trocas});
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
            if (registro.Existente && Passa(registro, *registro.Existente))
                passaram.push_back(registro.Existente->Recno);
        if (DeCliente() && !passaram.empty()) AnotaEmpresaDosClientes(passaram);
    }

    bool DeCliente() const { return importacao_.Tabela == "cliente"; }

    /// None if the file tells the billing address too.
    std::vector<qint64> ComCobrancaNoPrincipal() const {
        if (!DeCliente() || !fatias_.contains("endereco") || fatias_.contains("enderecocob")) return {};
        return LeSql({"select recno from cliente where ?", CobraNoPrincipal}).Inteiros();
    }

    /// Whoever imports would lose sight of the others, and could not import the file again.
    void ExigeQueContinuemVisiveis(std::span<const TRegistroTxt> registros) {
        const TSql visiveis = Visiveis(importacao_.Tabela);
        if (visiveis.Vazio()) return;
        QSet<qint64> jaEscondidos;
        for (const TExistente& existente : existentes_)
            if (!existente.Visivel) jaEscondidos << existente.Recno;
        for (const TLinha& escondido :
             LeSql({"select recno,? from ? where not (?)", Identificador(importacao_.Chave), tabela_, visiveis})) {
            const qint64 recno = escondido[0].Inteiro();
            const QString nome = escondido[1].Texto();
            if (jaEscondidos.contains(recno)) continue;
            for (const TRegistroTxt& registro : registros) {
                if (registro.Existente ? registro.Existente->Recno == recno
                                       : Iguais(ChaveDe(linhas_[registro.Linha]), nome))
                    Anota(registro.Linha, "[" + nome +
                                              "] ficaria em outra empresa ou com outro vendedor, e você não tem "
                                              "direito a ver o cadastro");
            }
        }
        ExigeSemRecusas();
    }

    const TImportacao& importacao_;
    const TSql tabela_;
    const QStringList linhas_;
    QStringList descartes_;
    /// What keeps lines out, by line.
    QMap<qsizetype, QString> recusas_;
    /// By column.
    QMap<QString, TFatia> fatias_;
    /// The layout has a field for the CNPJ alone: lists that have one column for both bring a CPF there too.
    bool umSoDocumento_ = false;
    std::vector<TExistente> existentes_;
    TDataHora agora_;
    qint64 linhasLidas_ = 0;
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

const std::vector<TImportacao>& Importacoes() {
    static const std::vector<TImportacao> todas = {
        {"Estoque",
         "estoque",
         "codigo",
         "id_est",
         {{"tipoproduto", "Produto"}, {"unidade", "UND"}, {"ativo", "S"}},
         {"codigo", "codigofornecedor"},
         "do estoque",
         "[Estoque.txt]",
         false,
         true},
        {"Cliente",
         "cliente",
         "fantasia",
         "id_cliente",
         {{"tipocli", "BOM"}, {"ativo", "S"}},
         {},
         "de cliente",
         "[Cliente.txt]",
         true},
        {"Fornecedor",
         "fornec",
         "fantasia",
         "id_fornecedor",
         {{"tipocli", "BOM"}, {"ativo", "S"}},
         {},
         "de fornecedor",
         "[fornecedor.txt]",
         true},
    };
    return todas;
}

QString TaxasIncomuns(const TImportacao& importacao) {
    return ImportadorDe(importacao).TaxasIncomuns();
}

qint64 ImportaTxt(const TImportacao& importacao, const std::function<void(qint64, qint64)>& progresso) {
    const qint64 linhas = ImportadorDe(importacao).Executa(progresso);
    GravaLog("Importação", QString("%1 linha(s) de %2").arg(linhas).arg(importacao.ArquivoCitado));
    return linhas;
}

}  // namespace torvic
