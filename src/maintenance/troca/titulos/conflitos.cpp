#include "maintenance/troca/titulos/conflitos.h"

#include "common/titulos/tipo.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/titulos/noticias.h"
#include "platform/texto.h"

namespace torvic {
namespace {

const QStringList Colunas{"documento",    "cliente",   "clienteconta",   "tipo",         "valorprevisto",
                          "valorcomtaxa", "valorreal", "datavencimento", "datapagamento"};

/// A title as one end has it.
struct TVersao {
    /// As in `versoes`.
    QChar Letra;
    /// It was paid, and is open again since the other end heard of it.
    bool Reaberto = false;
    QString Documento, Cliente, Conta;
    /// Of a title that nobody collects or pays any more.
    QString Marca;
    TMoeda Valor, ValorDoCartao, Pago;
    TData Vencimento, Pagamento;

    bool Encerrado() const { return Letra == 'R' || Letra == 'X'; }
    /// What a card keeps may have been taken off at one end only.
    bool TemValorDe(const TVersao& outra) const {
        const auto tem = [&](TMoeda valor) { return valor == Valor || valor == ValorDoCartao || valor == Pago; };
        return tem(outra.Valor) || (outra.ValorDoCartao > 0 && tem(outra.ValorDoCartao));
    }
    QString Texto() const;
};

QString TVersao::Texto() const {
    switch (Letra.toLatin1()) {
        case 'X': return "excluído";
        case 'R': return "renegociado";
        case 'D': return "distribuído";
        case 'P':
            return "pago em " + torvic::Texto(Pagamento) + " com " + Formatada(Pago) +
                   (Conta.isEmpty() ? "" : " na conta " + Conta);
        default:
            return (!Marca.isEmpty() ? "marcado como " + Marca
                    : Reaberto       ? "de novo em aberto"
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

/// What `LeVersao` reads, from a table that may lack some of the columns.
std::vector<TSql> ColunasDaVersao(const QString& tabela, const QStringList& tem) {
    std::vector<TSql> colunas;
    for (const QString& coluna : Colunas)
        colunas.push_back({"? ?", tem.contains(coluna) ? Identificador(tabela + '.' + coluna) : TSql("null"),
                           Identificador(tabela + coluna)});
    return colunas;
}

TVersao LeVersao(const TLinha& linha, const QString& tabela, int letra) {
    const auto campo = [&](const char* coluna) { return linha[tabela + coluna]; };
    TVersao versao{.Letra = linha[letra].Texto().front(),
                   .Reaberto = linha[letra + 1].Inteiro() != 0,
                   .Documento = campo("documento").Texto(),
                   .Cliente = campo("cliente").Texto(),
                   .Conta = campo("clienteconta").Texto(),
                   .Valor = campo("valorprevisto").Moeda(),
                   .ValorDoCartao = campo("valorcomtaxa").Moeda(),
                   .Pago = campo("valorreal").Moeda(),
                   .Vencimento = campo("datavencimento").Data(),
                   .Pagamento = campo("datapagamento").Data()};
    if (versao.Letra == 'A') versao.Marca = MarcaDeDesistencia(campo("tipo").Texto());
    return versao;
}

/// Whether the version that gives way says anything that the other one does not. A payment that each end was told of is
/// the same one.
bool Perde(const TVersao& cede, const TVersao& fica) {
    if (cede.Encerrado() || cede.Letra == 'D' || fica.Letra == 'X') return true;
    if (!Iguais(cede.Cliente, fica.Cliente) || cede.Marca != fica.Marca || !fica.TemValorDe(cede)) return true;
    if (cede.Letra == 'P')
        return fica.Letra != 'P' || cede.Pagamento != fica.Pagamento || cede.Pago != fica.Pago ||
               !Iguais(cede.Conta, fica.Conta);
    return fica.Letra == 'P' ? cede.Reaberto : fica.Letra != 'A' || cede.Vencimento != fica.Vencimento;
}

QString Linha(const TVersao& la, const TVersao& aqui, bool entra) {
    const TVersao &fica = entra ? la : aqui, &cede = entra ? aqui : la;
    // Of a deletion nothing else is known.
    const TVersao& titulo = fica.Letra == 'X' ? cede : fica;
    const bool outroNome = !cede.Cliente.isEmpty() && !Iguais(cede.Cliente, titulo.Cliente);
    return "[" + titulo.Documento + "] de [" + titulo.Cliente + "] ficou como " + (entra ? "na outra" : "aqui") + ": " +
           fica.Texto() + ". " + (entra ? "Aqui" : "Na outra") + " estava " + cede.Texto() +
           (cede.Letra == 'D' && fica.Letra == 'D' ? " de outro modo" : "") +
           (outroNome ? ", no nome de [" + cede.Cliente + "]" : "") +
           (cede.Encerrado() ? ": veja também o que foi lançado no lugar dele." : ".");
}

/// One window for each title would tire whoever has to read them, and the log takes no text of any length.
QStringList Paginas(const QStringList& linhas) {
    constexpr qsizetype PorPagina = 50;
    QStringList paginas;
    for (qsizetype i = 0; i < linhas.size(); i += PorPagina) {
        paginas
            << "Títulos mudados nas duas instalações, antes de uma saber da outra. Confira se algo do que não ficou "
               "ainda vale:\n\n" +
                   linhas.mid(i, PorPagina).join("\n\n");
    }
    return paginas;
}

}  // namespace

QStringList AvisosDosConflitos(const TTitulosQueChegam& chegam, const TVersoes& versoes) {
    const TNoticias desde = NoticiasDesde(chegam);
    // Older installations do not tell when they last heard of this one.
    const bool sabem = chegam.Captura.Mudancas && !desde.DeLa.Vazia();
    // Of a deletion or an agreement the day is known. A moment further ahead is from when a clock was wrong.
    const auto mudou = [&](const QString& letra, const TSql& escrito, const TSql& veioPor, TDataHora sabido) {
        if (!sabem) return TSql("false");
        return TSql{"if(? in ('R','X'),?>=date(?),?>?+? and not ?<=>?) and ?<now()+interval 1 day",
                    Identificador(letra),
                    escrito,
                    sabido,
                    escrito,
                    sabido,
                    SemCorrecao,
                    veioPor,
                    chegam.Escopo.Empresa,
                    escrito};
    };
    const auto reaberto = [](const QString& versao, TDataHora sabido) {
        return TSql{"left(?,?)>?", Identificador(versao), LarguraDoMomento, ParaQt(sabido.Iso())};
    };
    const TSql daDivisao = "unidade is not null and if(entra,letraaqui,letra) in ('A','P')";
    QStringList linhas;
    const auto junta = [&](const TSql& tabela, const QStringList& tem, const TSql& escrito, const TSql& veioPor) {
        // Where the ends do not agree on a split, one of them has the say also over what the other one alone changed.
        // A title comes back that one end deleted or renegotiated, beside what was posted in its place. So does a
        // card's fee or an excess that was deleted alone, unless its title comes in. Of a split that comes back, what
        // was paid tells.
        for (const TLinha& t :
             LeSql({"select entra,letra,?,letraaqui,?,?,? from versoes v straight_join ? o using (recno) straight_join "
                    "? t on t.id_titulo=v.id_titulo where raiz=v.id_titulo and versao<>versaoaqui and not (letra in "
                    "('R','X') and letraaqui in ('R','X')) and (letra<>'D' or letraaqui<>'D' or unidade is not null) "
                    "and ((? or entra and ?) and (? or not entra and ?) or if(entra,letraaqui,letra) in ('R','X') and "
                    "if(entra,letra,letraaqui) in ('P',if("
                    "unidade is null,'A','P')) and not (parte and exists (select 1 from versoes r where "
                    "r.id_titulo=t.id_origem and r.entra))) order by v.recno",
                    reaberto("versao", desde.DeLa), reaberto("versaoaqui", desde.Daqui),
                    ColunasDaVersao("o", chegam.AsQueTem(Colunas)), ColunasDaVersao("t", tem), chegam.Origem, tabela,
                    mudou("letra", "o.datahoraatualizado", "o.veiopor", desde.DeLa), daDivisao,
                    mudou("letraaqui", escrito, veioPor, desde.Daqui), daDivisao})) {
            const bool entra = t[0].Inteiro() != 0;
            const TVersao la = LeVersao(t, "o", 1), aqui = LeVersao(t, "t", 3);
            if (entra ? Perde(aqui, la) : Perde(la, aqui)) linhas << Linha(la, aqui, entra);
        }
    };
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")})
        junta(tabela, Colunas, "t.datahoraatualizado", VersaoVeioPor("t", "fatotitulo"));
    junta("hstcobra", {"documento", "cliente", "valorprevisto", "datavencimento"}, "t.datapagamento", "null");
    junta(
        "(select id_titulo,null id_origem,max(data) data from fatotitulo where fato='X' and id_titulo in (select "
        "id_titulo from versoes where letraaqui='X') group by id_titulo)",
        {}, "t.data", "null");
    // Of two splits of one title only one stays, and the parts of the other one are no pairs.
    const auto juntaPagas = [&](const TSql& tabela, const QStringList& tem, const TSql& quais, bool entra) {
        for (const TLinha& t :
             LeSql({"select 'P',0,? from ? t where datapagamento>0 and documentoauxiliar like 'DT%' and "
                    "documentoauxiliar not like '%{%' and ? order by recno",
                    ColunasDaVersao("t", tem), tabela, quais})) {
            const TVersao paga = LeVersao(t, "t", 0), excluida{.Letra = 'X'};
            linhas << (entra ? Linha(excluida, paga, true) : Linha(paga, excluida, false));
        }
    };
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")})
        juntaPagas(tabela, Colunas, {"id_titulo in (?)", versoes.Caem}, true);
    juntaPagas(chegam.Origem, chegam.AsQueTem(Colunas),
               "recno in (select recno from versoes where not entra and versaoaqui is null and unidade is not null)",
               false);
    return Paginas(linhas);
}

}  // namespace torvic
