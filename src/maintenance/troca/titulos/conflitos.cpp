#include "maintenance/troca/titulos/conflitos.h"

#include "common/titulos/tipo.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/titulos/noticias.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const QStringList Colunas{"empresa",        "documento",     "cliente",        "clienteconta",
                          "tipo",           "valorprevisto", "valorcomtaxa",   "valorreal",
                          "datavencimento", "datapagamento", "formapagamento", "datadocumento"};

/// A title as one end has it.
struct TVersao {
    /// As in `versoes`.
    QChar Letra;
    /// Somebody wrote it there since the other end heard of it.
    bool Mudou = false;
    /// It was paid, or is open again, since then.
    bool Baixado = false;
    /// Who owes it is the firm.
    bool Devemos = false;
    QString Empresa, Documento, Cliente, Conta, Forma;
    /// Of a title that nobody collects or pays any more.
    QString Marca;
    TMoeda Valor, ValorDoCartao, Pago;
    /// What was posted of the difference between what was paid and what was due.
    QString Diferenca;
    /// The shares of its apportionment.
    QString Rateio;
    TData Emissao, Vencimento, Pagamento;

    bool Encerrado() const { return Letra == 'R' || Letra == 'X'; }
    bool TemValorDe(const TVersao& outra) const;
    QString Texto() const;
};

/// What a card keeps may have been taken off at one end only.
bool TVersao::TemValorDe(const TVersao& outra) const {
    const auto tem = [&](TMoeda valor) {
        return valor == Valor || valor == ValorDoCartao || (valor == Pago && Diferenca.isEmpty());
    };
    return tem(outra.Valor) || (outra.ValorDoCartao > 0 && tem(outra.ValorDoCartao));
}

QString TVersao::Texto() const {
    switch (Letra.toLatin1()) {
        case 'X': return "excluído";
        case 'R': return "renegociado";
        case 'D': return "distribuído";
        case 'P':
            return "pago em " + torvic::Texto(Pagamento) + " com " + Formatada(Pago) +
                   (Conta.isEmpty() ? "" : " na conta " + Conta) + (Diferenca.isEmpty() ? "" : ", mais " + Diferenca);
        default:
            return (!Marca.isEmpty() ? "marcado como " + Marca
                    : Baixado        ? "de novo em aberto"
                                     : "em aberto") +
                   ", com " + Formatada(Valor) + (Vencimento.Vazia() ? "" : " para " + torvic::Texto(Vencimento));
    }
}

QString MarcaDeDesistencia(const QString& codigo) {
    switch (TipoDoCodigo(codigo)) {
        case TTipoTitulo::Perdido: return "Perdido";
        case TTipoTitulo::NaoPagar: return "Não Pagar";
        default: return {};
    }
}

/// The rows of a table that were posted of the title `v`, or stand for a part of it.
TSql LancadosDele(const TSql& tabela, const TSql& tipo, const TSql& centro) {
    return {
        "(select group_concat(d.vinculo,'\t',?,'\t',valorprevisto,'\t',coalesce(?,'') separator '\n') from ? d where "
        "d.id_origem=v.id_titulo and d.vinculo in ('S','T','R'))",
        tipo, centro, tabela};
}

QString SituacaoDaDiferenca(TTipoTitulo tipo) {
    switch (tipo) {
        case TTipoTitulo::Receber: return " a receber";
        case TTipoTitulo::Recebido: return " recebidos";
        case TTipoTitulo::Pagar: return " a pagar";
        case TTipoTitulo::Pago: return " pagos";
        case TTipoTitulo::Nenhum: return " renegociados";
        default: return " sem cobrança";
    }
}

void LeLancados(TVersao& versao, const QString& lancados) {
    QStringList diferencas, partes;
    for (const QString& linha : lancados.split('\n', Qt::SkipEmptyParts)) {
        const QStringList campos = linha.split('\t');
        const QString valor = Formatada(TMoeda::DeReal(campos[2].toDouble()));
        if (campos[0] == "R")
            partes << valor + " de " + campos[3];
        else
            diferencas << valor + SituacaoDaDiferenca(TipoDoCodigo(campos[1]));
    }
    diferencas.sort();
    partes.sort();
    versao.Diferenca = diferencas.join(" e ");
    versao.Rateio = partes.join(" e ");
}

/// What `LeVersao` reads, from a table that may lack some of the columns.
std::vector<TSql> ColunasDaVersao(const QString& tabela, const QStringList& tem, const TSql& lancados) {
    std::vector<TSql> colunas{{"? ?", lancados, Identificador(tabela + "lancados")}};
    for (const QString& coluna : Colunas)
        colunas.push_back({"? ?", tem.contains(coluna) ? Identificador(tabela + '.' + coluna) : TSql("null"),
                           Identificador(tabela + coluna)});
    return colunas;
}

TVersao LeVersao(const TLinha& linha, const QString& tabela, QChar letra) {
    const auto campo = [&](const char* coluna) { return linha[tabela + coluna]; };
    const TFamiliaTitulo familia = FamiliaDoTipo(TipoDoCodigo(campo("tipo").Texto()));
    TVersao versao{.Letra = letra,
                   .Devemos = familia == TFamiliaTitulo::Pagar || familia == TFamiliaTitulo::Comissao,
                   .Empresa = campo("empresa").Texto(),
                   .Documento = campo("documento").Texto(),
                   .Cliente = campo("cliente").Texto(),
                   .Conta = campo("clienteconta").Texto(),
                   .Forma = campo("formapagamento").Texto(),
                   .Valor = campo("valorprevisto").Moeda(),
                   .ValorDoCartao = campo("valorcomtaxa").Moeda(),
                   .Pago = campo("valorreal").Moeda(),
                   .Emissao = campo("datadocumento").Data(),
                   .Vencimento = campo("datavencimento").Data(),
                   .Pagamento = campo("datapagamento").Data()};
    LeLancados(versao, campo("lancados").Texto());
    if (letra == 'A') versao.Marca = MarcaDeDesistencia(campo("tipo").Texto());
    return versao;
}

/// What else somebody typed in an open title that gives way. A payment has a form and an account of its own.
QStringList Digitado(const TVersao& cede, const TVersao& fica) {
    QStringList digitado;
    if (cede.Letra != 'A' || (fica.Letra != 'A' && fica.Letra != 'P')) return digitado;
    if (cede.Documento != fica.Documento) digitado << "o documento [" + cede.Documento + ']';
    if (cede.Emissao != fica.Emissao) digitado << "a data " + Texto(cede.Emissao);
    if (fica.Letra == 'P') return digitado;
    if (!Iguais(cede.Forma, fica.Forma)) digitado << "a forma [" + cede.Forma + ']';
    if (!Iguais(cede.Conta, fica.Conta)) digitado << "a conta [" + cede.Conta + ']';
    return digitado;
}

/// Each end paid it before it heard of the other one's payment. A client's is the same one, of which each end was told.
bool PagaDuasVezes(const TVersao& uma, const TVersao& outra) {
    return uma.Devemos && uma.Letra == 'P' && outra.Letra == 'P' && uma.Baixado && outra.Baixado;
}

/// Whether the version that gives way says anything that the other one does not.
bool Perde(const TVersao& cede, const TVersao& fica) {
    if (cede.Encerrado() || cede.Letra == 'D' || fica.Letra == 'X') return true;
    if (!Iguais(cede.Cliente, fica.Cliente) || !Iguais(cede.Empresa, fica.Empresa) || cede.Marca != fica.Marca ||
        cede.Rateio != fica.Rateio || !fica.TemValorDe(cede) || !Digitado(cede, fica).isEmpty())
        return true;
    if (cede.Letra == 'P')
        return fica.Letra != 'P' || PagaDuasVezes(cede, fica) || cede.Pagamento != fica.Pagamento ||
               cede.Pago != fica.Pago || !Iguais(cede.Conta, fica.Conta) || cede.Diferenca != fica.Diferenca;
    return fica.Letra == 'P' ? cede.Baixado : fica.Letra != 'A' || cede.Vencimento != fica.Vencimento;
}

QString Linha(const TVersao& la, const TVersao& aqui, bool entra) {
    const TVersao &fica = entra ? la : aqui, &cede = entra ? aqui : la;
    // Of a deletion nothing else is known.
    const TVersao& titulo = fica.Letra == 'X' ? cede : fica;
    const bool outroNome = !cede.Cliente.isEmpty() && !Iguais(cede.Cliente, titulo.Cliente);
    const QStringList digitado = Digitado(cede, fica);
    const bool outraEmpresa = !cede.Empresa.isEmpty() && !Iguais(cede.Empresa, titulo.Empresa);
    return "[" + titulo.Documento + "] de [" + titulo.Cliente + "] ficou como " + (entra ? "na outra" : "aqui") + ": " +
           fica.Texto() + ". " + (entra ? "Aqui" : "Na outra") + " estava " + cede.Texto() +
           (cede.Letra == 'D' && fica.Letra == 'D' ? " de outro modo" : "") +
           (outroNome ? ", no nome de [" + cede.Cliente + "]" : "") +
           (outraEmpresa ? ", na empresa [" + cede.Empresa + "]" : "") +
           (digitado.isEmpty() ? "" : ", com " + digitado.join(", ")) +
           (cede.Encerrado() || cede.Rateio == fica.Rateio
                ? ""
                : ", " + (cede.Rateio.isEmpty() ? "sem rateio" : "rateado em " + cede.Rateio)) +
           (cede.Encerrado() ? ": veja também o que foi lançado no lugar dele." : ".") +
           (PagaDuasVezes(cede, fica) ? " As duas pagaram esta conta: se o dinheiro saiu duas vezes, peça-o de volta."
                                      : "");
}

class TConflitos {
public:
    explicit TConflitos(const TTitulosQueChegam& chegam)
        : chegam_(chegam),
          desde_(NoticiasDesde(chegam)),
          sabem_(chegam.Captura.Mudancas && !desde_.DeLa.Vazia()),
          voltou_(sabem_ && VoltouAUmBackup(chegam.Escopo.Empresa, *chegam.Captura.Mudancas)) {}

    /// Compares the titles of `tabela`, a home of theirs here, with what arrives. `escrito` is when they were written,
    /// and `veioPor` the exchange by which.
    void Compara(const TSql& tabela, const QStringList& tem, const TSql& escrito, const TSql& veioPor);
    /// Of two splits of one title only one stays, and the parts of the other one are no pairs.
    void JuntaPartesPagas(const TVersoes& versoes);

    QStringList Linhas;

private:
    /// Whether somebody wrote the version since the other end heard of it, which was at `sabido`.
    TSql Mudou(const QString& letra, const TSql& escrito, const TSql& veioPor, TDataHora sabido) const;
    /// Whether a version that gives way is to be named. `daDivisao`: it is tied to a split on which the ends do not
    /// agree. `comOTitulo`: it was posted with a title that comes in.
    bool EhConflito(const TVersao& cede, const TVersao& fica, bool daDivisao, bool comOTitulo) const;

    const TTitulosQueChegam& chegam_;
    const TNoticias desde_;
    /// Older installations do not tell when they last heard of this one.
    const bool sabem_;
    /// What had come in from here before a backup was restored is news there again.
    const bool voltou_;
};

TSql TConflitos::Mudou(const QString& letra, const TSql& escrito, const TSql& veioPor, TDataHora sabido) const {
    if (!sabem_) return "false";
    // Of a deletion or an agreement the day is known. A moment further ahead is from when a clock was wrong.
    return {"coalesce(if(? in ('R','X'),?>=date(?),?>?+? and not ?<=>?) and ?<now()+interval 1 day,false)",
            Identificador(letra),
            escrito,
            sabido,
            escrito,
            sabido,
            SemCorrecao,
            voltou_ ? TSql("null") : veioPor,
            chegam_.Escopo.Empresa,
            escrito};
}

bool TConflitos::EhConflito(const TVersao& cede, const TVersao& fica, bool daDivisao, bool comOTitulo) const {
    // A title comes back that one end deleted or renegotiated, beside what was posted in its place. So does a card's
    // fee or an excess that was deleted alone. Of a split that comes back, what was paid tells.
    if (cede.Encerrado() && (cede.Mudou || !sabem_) && !comOTitulo)
        return fica.Letra == 'P' || (fica.Letra == 'A' && !daDivisao) || fica.Mudou;
    // One end has the say over a split, and so over what the other one alone changed.
    return cede.Mudou && (fica.Mudou || (daDivisao && (cede.Letra == 'A' || cede.Letra == 'P'))) && Perde(cede, fica);
}

void TConflitos::Compara(const TSql& tabela, const QStringList& tem, const TSql& escrito, const TSql& veioPor) {
    const auto baixado = [](const char* versao, TDataHora sabido) {
        return TSql{"left(?,?)>?", Identificador(QString(versao)), LarguraDoMomento, ParaQt(sabido.Iso())};
    };
    const TSql daqui{"concat_ws('\n',?,?,?)", LancadosDele("recpag", "tipo", "custoprincipal"),
                     LancadosDele("hstconta", "tipo", "custoprincipal"), LancadosDele("hstcobra", "0", "''")};
    const TSql mudouLa = Mudou("letra", "o.datahoraatualizado", "o.veiopor", desde_.DeLa),
               mudouAqui = Mudou("letraaqui", escrito, veioPor, desde_.Daqui);
    for (const TLinha& t :
         LeSql({"select entra,letra,letraaqui,? mudoula,? mudouaqui,? baixadola,? baixadoaqui,unidade is not null "
                "dadivisao,parte and exists (select 1 from versoes r where r.id_titulo=t.id_origem and r.entra) "
                "comotitulo,?,? from versoes v straight_join ? o using (recno) straight_join ? t on "
                "t.id_titulo=v.id_titulo where raiz=v.id_titulo and versao<>versaoaqui and not (letra in ('R','X') and "
                "letraaqui in ('R','X')) and (if(letra='D' and letraaqui='D',false,letra in ('R','X') or letraaqui in "
                "('R','X') or ? and ?) or unidade is not null) order by v.recno",
                mudouLa, mudouAqui, baixado("versao", desde_.DeLa), baixado("versaoaqui", desde_.Daqui),
                ColunasDaVersao("o", chegam_.AsQueTem(Colunas), LancadosDele(chegam_.Origem, "tipo", "custoprincipal")),
                ColunasDaVersao("t", tem, daqui), chegam_.Origem, tabela, mudouLa, mudouAqui})) {
        const auto sim = [&](const char* coluna) { return t[coluna].Inteiro() != 0; };
        TVersao la = LeVersao(t, "o", t["letra"].Texto().front()),
                aqui = LeVersao(t, "t", t["letraaqui"].Texto().front());
        la.Mudou = sim("mudoula");
        la.Baixado = sim("baixadola");
        aqui.Mudou = sim("mudouaqui");
        aqui.Baixado = sim("baixadoaqui");
        const bool entra = sim("entra");
        if (EhConflito(entra ? aqui : la, entra ? la : aqui, sim("dadivisao"), sim("comotitulo")))
            Linhas << Linha(la, aqui, entra);
    }
}

void TConflitos::JuntaPartesPagas(const TVersoes& versoes) {
    const TVersao excluida{.Letra = 'X'};
    const auto junta = [&](const TSql& tabela, const QStringList& tem, const TSql& quais, bool entra) {
        for (const TLinha& t : LeSql({"select ? from ? t where datapagamento>0 and documentoauxiliar like 'DT%' and "
                                      "documentoauxiliar not like '%{%' and ? order by recno",
                                      ColunasDaVersao("t", tem, "''"), tabela, quais})) {
            const TVersao paga = LeVersao(t, "t", 'P');
            Linhas << (entra ? Linha(excluida, paga, true) : Linha(paga, excluida, false));
        }
    };
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")})
        junta(tabela, Colunas, {"id_titulo in (?)", versoes.Caem}, true);
    junta(chegam_.Origem, chegam_.AsQueTem(Colunas),
          "recno in (select recno from versoes where not entra and versaoaqui is null and unidade is not null)", false);
}

}  // namespace

QStringList AvisosDosConflitos(const TTitulosQueChegam& chegam, const TVersoes& versoes) {
    TConflitos conflitos(chegam);
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")})
        conflitos.Compara(tabela, Colunas, "t.datahoraatualizado", VersaoVeioPor("t", "fatotitulo"));
    conflitos.Compara("hstcobra", {"empresa", "documento", "cliente", "valorprevisto", "datavencimento"},
                      "t.datapagamento", "null");
    conflitos.Compara(
        "(select id_titulo,null id_origem,max(data) data from fatotitulo where fato='X' and id_titulo in (select "
        "id_titulo from versoes where letraaqui='X') group by id_titulo)",
        {}, "t.data", "null");
    conflitos.JuntaPartesPagas(versoes);
    return EmPaginas(
        "Títulos mudados nas duas instalações, antes de uma saber da outra. Confira se algo do que não ficou ainda "
        "vale:",
        conflitos.Linhas);
}

}  // namespace torvic
