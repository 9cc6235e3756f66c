#include "maintenance/troca/titulos/avisos.h"

#include "common/titulos/tipo.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/titulos/comparacao.h"
#include "maintenance/troca/titulos/noticias.h"
#include "maintenance/troca/titulos/versoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// A title as one end has it.
struct TVersao {
    QChar Letra;
    /// It has been open again since the other end heard of it.
    bool Reaberto = false;
    QString Documento, Cliente, Conta, Marca;
    TMoeda Valor, ValorDoCartao, Pago;
    TData Vencimento, Pagamento;

    bool Encerrado() const { return Letra == 'R' || Letra == 'X'; }
    /// What a card keeps may have been taken off at one end only.
    bool TemValorDe(const TVersao& outra) const {
        const auto tem = [&](TMoeda valor) { return valor == Valor || valor == ValorDoCartao || valor == Pago; };
        return tem(outra.Valor) || (outra.ValorDoCartao > 0 && tem(outra.ValorDoCartao));
    }
    QString Texto() const {
        switch (Letra.toLatin1()) {
            case 'X': return "excluído";
            case 'R': return "renegociado";
            case 'D': return "distribuído";
            case 'P':
                return "pago em " + torvic::Texto(Pagamento) + " com " + Formatada(Pago) +
                       (Conta.isEmpty() ? "" : " na conta " + Conta);
            default:
                return (Marca.isEmpty() ? Reaberto ? "de novo em aberto" : "em aberto" : "marcado como " + Marca) +
                       ", com " + Formatada(Valor) + (Vencimento.Vazia() ? "" : " para " + torvic::Texto(Vencimento));
        }
    }
};

/// Of a title that nobody collects or pays any more.
QString MarcaDeDesistencia(const QString& codigo) {
    switch (TipoDoCodigo(codigo)) {
        case TTipoTitulo::Perdido: return "Perdido";
        case TTipoTitulo::NaoPagar: return "Não Pagar";
        default: return {};
    }
}

const QStringList Colunas{"documento",    "cliente",        "clienteconta",  "tipo",     "valorprevisto",
                          "valorcomtaxa", "datavencimento", "datapagamento", "valorreal"};

/// The columns by which `LeVersao` reads it, from a table that has only some of them.
std::vector<TSql> ColunasDaVersao(const QString& tabela, const QStringList& tem) {
    std::vector<TSql> colunas;
    for (const QString& coluna : Colunas)
        colunas.push_back(tem.contains(coluna) ? Identificador(tabela + '.' + coluna) : TSql("null"));
    return colunas;
}

TVersao LeVersao(const TLinha& linha, qsizetype primeira) {
    const auto campo = [&](qsizetype i) { return linha[primeira + i]; };
    TVersao versao{.Letra = campo(0).Texto().front(),
                   .Reaberto = campo(1).Inteiro() != 0,
                   .Documento = campo(2).Texto(),
                   .Cliente = campo(3).Texto(),
                   .Conta = campo(4).Texto(),
                   .Marca = {},
                   .Valor = campo(6).Moeda(),
                   .ValorDoCartao = campo(7).Moeda(),
                   .Pago = campo(10).Moeda(),
                   .Vencimento = campo(8).Data(),
                   .Pagamento = campo(9).Data()};
    if (versao.Letra == 'A') versao.Marca = MarcaDeDesistencia(campo(5).Texto());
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

/// People may have worked on a title at both ends before one heard of the other. What the version that gives way says
/// shows nowhere any more, and nobody would know that more was paid or owed, or by somebody else.
QStringList AvisosDosMudadosNosDois(const TTitulosQueChegam& chegam) {
    const TNoticias desde = NoticiasDesde(chegam);
    // Older installations do not tell when they last heard of this one.
    const bool sabem = chegam.Captura.Mudancas && !desde.DeLa.Vazia();
    // What is known of a deletion or an agreement is its day. A moment further ahead is from when a clock was wrong.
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
    const auto pagoOuReaberto = [&](const QString& versao, TDataHora sabido) {
        return TSql{"left(?,?)>?", Identificador(versao), LarguraDoMomento, ParaQt(sabido.Iso())};
    };
    // One that the other end deleted or renegotiated comes back, beside what was posted in its place. So do a card's
    // fee or an excess that was deleted alone, unless their title comes in. Of a split that comes back, what was paid
    // tells.
    const TSql volta{
        "if(entra,letra,letraaqui) in ('P',if(unidade is null,'A','P')) and if(entra,letraaqui,letra) in ('R','X') and "
        "not (parte and "
        "exists (select 1 from (select id_titulo,id_origem from recpag union all select id_titulo,id_origem from "
        "hstconta) p join versoes r on r.id_titulo=p.id_origem where p.id_titulo=v.id_titulo and r.entra))"};
    QStringList avisos;
    const auto avisa = [&](const TSql& tabela, const QStringList& tem, const TSql& escrito, const TSql& veioPor) {
        for (const TLinha& t :
             LeSql({"select entra,letra,?,?,letraaqui,?,? from versoes v straight_join ? o using (recno) straight_join "
                    "? t on t.id_titulo=v.id_titulo where raiz=v.id_titulo and versao<>versaoaqui and not (letra in "
                    "('R','X') and letraaqui in ('R','X')) and (letra<>'D' or letraaqui<>'D' or unidade is not null) "
                    "and (? and ? or ?) order by v.recno",
                    pagoOuReaberto("versao", desde.DeLa), ColunasDaVersao("o", chegam.AsQueTem(Colunas)),
                    pagoOuReaberto("versaoaqui", desde.Daqui), ColunasDaVersao("t", tem), chegam.Origem, tabela,
                    mudou("letra", "o.datahoraatualizado", "o.veiopor", desde.DeLa),
                    mudou("letraaqui", escrito, veioPor, desde.Daqui), volta})) {
            const bool entra = t[0].Inteiro() != 0;
            const TVersao la = LeVersao(t, 1), aqui = LeVersao(t, 3 + Colunas.size());
            const TVersao &fica = entra ? la : aqui, &cede = entra ? aqui : la;
            if (!Perde(cede, fica)) continue;
            const TVersao& titulo = fica.Letra == 'X' ? cede : fica;
            const bool outroNome = !cede.Cliente.isEmpty() && !Iguais(cede.Cliente, titulo.Cliente);
            avisos << "O título [" + titulo.Documento + "] de [" + titulo.Cliente +
                          "] foi mudado nas duas instalações, antes de uma saber da outra. Ficou como " +
                          (entra ? "na outra" : "aqui") + ": " + fica.Texto() + ". " +
                          (entra ? "Aqui estava " : "Na outra estava ") + cede.Texto() +
                          (cede.Letra == 'D' && fica.Letra == 'D' ? " de outro modo" : "") +
                          (outroNome ? ", no nome de [" + cede.Cliente + "]" : "") + ": confira" +
                          (cede.Encerrado() ? " também o que foi lançado no lugar dele." : ".");
        }
    };
    for (const TSql& tabela : {TSql("recpag"), TSql("hstconta")})
        avisa(tabela, Colunas, "t.datahoraatualizado", VersaoVeioPor("t", "fatotitulo"));
    avisa("hstcobra", {"documento", "cliente", "valorprevisto", "datavencimento"}, "t.datapagamento", "null");
    avisa(
        "(select id_titulo,max(data) data from fatotitulo where fato='X' and id_titulo in (select id_titulo from "
        "versoes where letraaqui='X') group by id_titulo)",
        {}, "t.data", "null");
    return avisos;
}

/// Somebody may have restored the backup to have them back. If it was the titles alone, the same deletion is still
/// remembered here.
QStringList AvisosDosExcluidosDeNovo(const TTitulosQueChegam& chegam) {
    TSql deNovo{
        "exists (select 1 from ? o join fatotitulo f using (id_titulo) where o.recno=v.recno and f.fato='X' and "
        "f.data=date(o.datahoraatualizado))",
        chegam.Origem};
    if (chegam.Captura.Mudancas && VoltouAUmBackup(chegam.Escopo.Empresa, *chegam.Captura.Mudancas)) deNovo = "true";
    QStringList excluidos;
    for (const char* tabela : {"recpag", "hstconta"}) {
        excluidos += LeSql({"select concat_ws(' de ',t.documento,t.cliente) from versoes v straight_join ? t using "
                            "(id_titulo) where v.entra and v.letra='X' and v.raiz=v.id_titulo and ? order by t.recno",
                            Identificador(QString(tabela)), deNovo})
                         .Textos();
    }
    if (excluidos.isEmpty()) return {};
    return {"Saíram daqui títulos que tinham sido excluídos depois do backup restaurado: " +
            OsPrimeiros(excluidos, 10) + ". Se o backup era para recuperá-los, lance-os de novo."};
}

/// Each end may have made an agreement of a title, or of a part of a split, or deleted there what the other one
/// renegotiated. What an agreement leaves in the place of a title is new at the other end.
QStringList AvisosDosAcordos(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    for (const TLinha& t :
         LeSql({"select distinct r.documento,r.cliente,v.letraaqui<=>'X' from versoes v straight_join ? r using "
                "(recno) where v.letra='R' and (v.letraaqui in ('R','X') or v.letraaqui is null and exists (select 1 "
                "from hstcobra h where h.id_origem=r.id_origem and h.vinculo='S' and h.documento=r.documento and "
                "h.datavencimento=r.datavencimento and h.id_titulo<>r.id_titulo)) and (r.cliente,?) in (select "
                "p.cliente,? from versoes n straight_join ? p using (recno) where n.entra and n.versaoaqui is null and "
                "n.letra in ('A','P') and p.documento like 'CO-%')",
                chegam.Origem, NumeroDoAcordo, NumeroDaParcela, chegam.Origem})) {
        avisos << "O título [" + t[0].Texto() + "] de [" + t[1].Texto() + "] foi " +
                      (t[2].Inteiro() != 0
                           ? "excluído aqui, e parcelado na outra instalação. Ficou o parcelamento: se o título "
                             "foi lançado de novo, exclua o novo."
                           : "parcelado nas duas instalações. Ficaram os dois parcelamentos: combine com a outra "
                             "qual vale, e exclua as parcelas do outro.");
    }
    return avisos;
}

/// Each end may have given a seller his commission on a title before it heard of the other's. By his name the server
/// would read all that he ever had, for each of them.
QStringList AvisosDasComissoes(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    const auto outra = [](const TSql& tabela) {
        return TSql{
            "exists (select 1 from ? t force index (id_origem) where t.id_origem=c.id_origem and t.vinculo='C' and "
            "t.cliente=c.cliente and t.id_titulo<>c.id_titulo)",
            tabela};
    };
    for (const TLinha& c : LeSql({"select distinct c.cliente,c.documento from ? c straight_join versoes v using "
                                  "(recno) where v.entra and v.versaoaqui is null and c.vinculo='C' and (? or ?)",
                                  chegam.Origem, outra("recpag"), outra("hstconta")})) {
        avisos << "[" + c[0].Texto() + "] tem duas comissões sobre [" + c[1].Texto() +
                      "], uma de cada instalação: combine com a outra qual das duas excluir.";
    }
    return avisos;
}

/// Each end may have posted what remained to be paid of a title, before it heard of the other's, and even have made an
/// agreement of it.
QStringList AvisosDosRestos(const TTitulosQueChegam& chegam) {
    QStringList avisos;
    const TSql aReceber{"o.tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Receber)};
    const auto avisa = [&](const TSql& tabela, const TSql& quais) {
        for (const TLinha& resto :
             LeSql({"select distinct s.cliente,s.documento from ? o straight_join versoes v using (recno) "
                    "straight_join ? s on s.id_origem=o.id_origem and s.vinculo='S' where v.entra and v.versaoaqui is "
                    "null and o.vinculo='S' and ? and s.id_titulo not in (select id_titulo from versoes)",
                    chegam.Origem, tabela, quais})) {
            avisos << "O que faltava pagar de [" + resto[0].Texto() + "] foi lançado em cada instalação, como [" +
                          resto[1].Texto() + "]: combine com a outra qual dos dois excluir.";
        }
    };
    avisa("recpag", TSql(aReceber).Ou("v.letra='R'").E({"s.tipo in (?)", CodigosDaFamilia(TFamiliaTitulo::Receber)}));
    avisa("hstcobra", aReceber);
    return avisos;
}

}  // namespace

/// People at a branch may work for another company without noticing: one that was opened in a copy of the head office's
/// folder does so until somebody chooses its own.
QStringList AvisosDosQueNaoEntram(const TTitulosQueChegam& chegam) {
    if (!chegam.Regra.ExcluiSoOsSeus) return {};
    const QStringList novos =
        LeSql({"select if(o.documento>'',o.documento,o.cliente) from versoes v join ? o using (recno) where not "
               "v.nossa and v.versaoaqui is null and v.raiz=v.id_titulo and v.id_titulo>0 and v.letra in ('A','P') "
               "and o.datahoraatualizado>=coalesce(?,0) order by v.recno",
               chegam.Origem, chegam.SabemosAte.Data})
            .Textos();
    if (novos.isEmpty()) return {};
    return {"A filial [" + chegam.Escopo.Empresa + "] lançou títulos para outras empresas, e eles não entraram aqui: " +
            OsPrimeiros(novos, 10) + ". Se são da filial, troque lá a empresa deles e envie de novo."};
}

QStringList AvisosDosQueCedem(const TTitulosQueChegam& chegam) {
    return AvisosDosMudadosNosDois(chegam) + AvisosDosAcordos(chegam) + AvisosDosExcluidosDeNovo(chegam);
}

QStringList AvisosDosRepetidos(const TTitulosQueChegam& chegam) {
    return AvisosDasComissoes(chegam) + AvisosDosRestos(chegam);
}

}  // namespace torvic
