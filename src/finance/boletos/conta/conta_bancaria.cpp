/*
 * Turns rows of `conta` into the accounts that slips are issued from, and decides which account
 * serves a title. A TContaBancaria takes a row and resolves its bank at once, so one that exists
 * has a bank with slips; its other columns are checked when they are asked for. ContasIrmas
 * gathers the rows of one real account, and ProximoLote and TravaComIrmas build on it. Lock with
 * Trava before numbering from these rows, since a row read earlier may have changed.
 */
#include "finance/boletos/conta/conta_bancaria.h"

#include "base/digitos.h"
#include "boleto/banks/bancos.h"
#include "boleto/seletor_banco.h"
#include "common/titulos/conta_do_titulo.h"
#include "core/conversao/textos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// A column without an entry comes back under its own name, so a check on a new column still gives
// a readable message.
QString RotuloDaColuna(const char* coluna) {
    static const QHash<QString, QString> rotulos = {
        {"agencia", "Agência"},
        {"carteira", "Carteira"},
        {"codigocedente", "Cód Cedente"},
        {"codinstrucao1", "Cod. Instrução 1"},
        {"codinstrucao2", "Cod. Instrução 2"},
        {"convenio", "Convênio"},
        {"cpfcnpj", "CPF / CNPJ"},
        {"diasprotesto", "Dias Protesto"},
        {"empresaavalista", "Conta Empresa Avalista"},
        {"especie", "Especie"},
        {"jurosmora", "% Juros Mora"},
        {"layoutcnab", "CNAB"},
        {"modalidadecobrancacedente", "Variação / Modalidade"},
        {"modalidadecobrancaoutros", "Cód carteira/caract Título"},
        {"multa", "% Multa"},
        {"nomebanco", "Nome do Banco"},
        {"nomecedente", "Nome Cedente"},
        {"nossonumero", "Nosso Número"},
        {"numeroconta", "Número da Conta"},
    };
    return rotulos.value(coluna, coluna);
}

/// "001, 004 e 021"
QString NumerosAtendidos() {
    QStringList numeros;
    for (const boleto::TBanco& banco : boleto::Bancos()) numeros << ParaQt(ZerosAEsquerda(banco.Numero, 3));
    // takeLast() needs a list that is not empty, so Bancos() must hold at least one bank.
    const QString ultimo = numeros.takeLast();
    return numeros.join(", ") + " e " + ultimo;
}

// Goes from the bank's name to its code, and from the code to the engine's type. It runs while the
// account is still being built, so it may use only what reads linha_, as Texto and Recusa do.
boleto::TTipoCobranca BancoDa(const TContaBancaria& conta) {
    const QString nome = conta.Texto("nomebanco");
    // Or somebody would make a bank of the cash box, to bill a title that was left in it.
    if (nome.isEmpty())
        conta.Recusa("nomebanco", "não foi preenchido. Se ela não é de um banco, troque a Conta Depósito do título");
    const TResultado banco = LeSql({"select codigo from banco where descricao=? order by recno limit 1", nome});
    const QString codigo = banco.Valor().Texto().trimmed();
    // A bank that was not found and a code that is no number both reach the lookup as 0, which is
    // what toInt() gives for them. The catch then tells the user which of the two it was.
    try {
        return boleto::TipoCobrancaDoNumero(codigo.toInt());
    } catch (const TErro&) {
        const QString problema = banco.Vazio() ? "que não está na tabela de bancos"
                                               : "de código [" + codigo + "], para o qual não há boleto";
        conta.Recusa("nomebanco", "traz o banco [" + nome + "], " + problema +
                                      ". Cadastre o banco com o seu código (F3 em Nome do Banco, Editar) e escolha-o "
                                      "na conta. Códigos atendidos: " +
                                      NumerosAtendidos());
    }
}

/// A side that shows no digit may lack it, or have it at the end of its number.
bool MesmoNumero(const TNumeroComDigito& a, const TNumeroComDigito& b) {
    const auto numero = [](const QString& texto) { return std::string(SemZerosAEsquerda(texto.toStdString())); };
    if (!a.Digito.isEmpty() && !b.Digito.isEmpty() && a.Digito != b.Digito) return false;
    const std::string na = numero(a.Numero), nb = numero(b.Numero);
    // "1234-5" and "12345" are the same: the second shows no digit, and 1234 followed by 5 gives
    // 12345. So are "1234-5" and "1234".
    return na == nb || (a.Digito.isEmpty() && na == nb + b.Digito.toStdString()) ||
           (b.Digito.isEmpty() && nb == na + a.Digito.toStdString());
}

std::vector<TLinha> LinhasDe(const std::vector<TContaBancaria>& contas) {
    std::vector<TLinha> linhas;
    for (const TContaBancaria& conta : contas) linhas.push_back(conta.Linha());
    return linhas;
}

}  // namespace

// Splits at the first "-": "1.234-x" gives "1234" and "X". Without a "-" the digit stays empty,
// which MesmoNumero takes as not shown.
TNumeroComDigito TNumeroComDigito::De(QString texto) {
    texto = texto.remove('.').remove(' ').toUpper();
    return {texto.section('-', 0, 0), texto.section('-', 1)};
}

// Banks are compared by code, as one may stand in `banco` under several names. The result is never
// empty: an account whose bank is not in that table comes back alone.
std::vector<TLinha> ContasIrmas(const TLinha& conta) {
    const auto numero = [](const TLinha& c, const char* coluna) { return TNumeroComDigito::De(c[coluna].Texto()); };
    std::vector<TLinha> contas{conta};
    // MesmoNumero finds two empty numbers equal, so without this line accounts that merely lack a
    // number could be joined.
    if (numero(conta, "numeroconta").Numero.isEmpty()) return contas;
    for (const TLinha& outra : LeSql(
             {"select * from conta where recno<>? and nomebanco in (select outro.descricao from banco outro join banco "
              "meu on meu.codigo=outro.codigo where meu.descricao=?) order by recno",
              conta["recno"], conta["nomebanco"]})) {
        if (MesmoNumero(numero(conta, "agencia"), numero(outra, "agencia")) &&
            MesmoNumero(numero(conta, "numeroconta"), numero(outra, "numeroconta"))) {
            contas.push_back(outra);
        }
    }
    return contas;
}

// With 7 in this row and 12 in a sister, the next number is 13. A sister with another convenio or
// codigocedente keeps a count of its own. Call this with the rows locked, or two workstations may
// get the same number.
qint64 ProximoLote(const TLinha& conta) {
    const auto deOutroCodigo = [&](const TLinha& irma, const char* coluna) {
        const TNumeroComDigito meu = TNumeroComDigito::De(conta[coluna].Texto());
        const TNumeroComDigito dela = TNumeroComDigito::De(irma[coluna].Texto());
        // An empty code on either side does not prove another payee, so such a sister still
        // counts.
        return !meu.Numero.isEmpty() && !dela.Numero.isEmpty() && !MesmoNumero(meu, dela);
    };
    qint64 ultimo = 0;
    for (const TLinha& irma : ContasIrmas(conta)) {
        if (deOutroCodigo(irma, "convenio") || deOutroCodigo(irma, "codigocedente")) continue;
        ultimo = std::max(ultimo, irma["numerolote"].Inteiro());
    }
    return ultimo + 1;
}

// The transaction is a parameter because the locks of "for update" last only as long as it does.
// The row is returned from the locking read, not from `conta`, which may be out of date.
TLinha TravaComIrmas(TTransacao&, const TLinha& conta) {
    std::vector<qint64> recnos;
    for (const TLinha& irma : ContasIrmas(conta)) recnos.push_back(irma["recno"].Inteiro());
    // In one order, so that no two workstations wait for each other.
    for (const TLinha& travada : LeSql({"select * from conta where recno in (?) order by recno for update", recnos}))
        if (travada["recno"] == conta["recno"]) return travada;
    return conta;
}

TContasDoBanco::TContasDoBanco(const std::vector<TLinha>& contas) {
    for (const TLinha& conta : contas) {
        Nomes << conta["clienteconta"].Texto().trimmed();
        Recnos.push_back(conta["recno"].Inteiro());
    }
    // While no other row bears one of these names, the name alone tells where a title lies, and
    // Titulos and Tem can skip the lookup by company.
    temHomonimas_ = Existe("conta", {"clienteconta in (?) and recno not in (?)", Nomes, Recnos});
}

TContasDoBanco::TContasDoBanco(const std::vector<TContaBancaria>& contas) : TContasDoBanco(LinhasDe(contas)) {}

TSql TContasDoBanco::Titulos(const QString& tabela) const {
    const TSql nome = Identificador(tabela + ".clienteconta");
    TSql titulos{"? in (?)", nome, Nomes};
    if (temHomonimas_) {
        // Finds the account that each title's name and company lead to. If rows 3 and 9 share a
        // name and Recnos holds only 3, a title that leads to 9 drops out.
        titulos.E({"(select conta.recno from conta where conta.clienteconta=? order by ? limit 1) in (?)", nome,
                   ContasParaAEmpresa(Identificador(tabela + ".empresa")), Recnos});
    }
    return titulos;
}

// Answers for one title what Titulos answers in SQL. Both must choose among namesakes by the same
// order, or they would disagree about a title.
bool TContasDoBanco::Tem(const QString& clienteConta, const QString& empresa) const {
    if (!Nomes.contains(clienteConta.trimmed(), Qt::CaseInsensitive)) return false;
    if (!temHomonimas_) return true;
    const TResultado sua = LeSql({"select recno from conta where clienteconta=? order by ? limit 1", clienteConta,
                                  ContasParaAEmpresa({"?", empresa})});
    return std::ranges::find(Recnos, sua.Valor().Inteiro()) != Recnos.end();
}

TSql ContasComBoletos() {
    return "nossonumero>0 and ativa<>'N'";
}

QString ContaProposta(TFamiliaTitulo familia, const QString& padrao, const QString& empresa, const QString& sua) {
    if (padrao.isEmpty()) return sua;
    const TSql dona = DonaDaConta({"?", empresa});
    // An account of no company serves every company, and a null `ativa` counts as open.
    const TSql aberta = "coalesce(ativa,'')<>'N'", serve{"? in ('',?) and ?", dona, empresa, aberta};
    const auto padraoE = [&](const TSql& condicao) { return Existe("conta", "clienteconta", padrao, condicao); };
    // A name that is not registered is not closed, so it can still be returned below.
    const bool cadastrado = padraoE("true"), fechada = cadastrado && !padraoE(aberta);
    if (!fechada && (empresa.isEmpty() || Iguais(padrao, sua) || padraoE(serve))) return padrao;
    const TSql comBoletos{"coalesce(nomecedente,'')<>'' and ?", aberta};
    const TSql deBanco = "concat_ws('',nomecedente,nomebanco,numeroconta)<>''";
    const bool emiteBoletos = familia == TFamiliaTitulo::Receber && padraoE(comBoletos);
    const bool caixa = cadastrado && !padraoE(deBanco);
    // The replacement must match `padrao`: for receivables it issues slips if that one does, for a
    // cash drawer any account will do, and otherwise it needs some bank data.
    const TSql parecida = emiteBoletos ? comBoletos : caixa ? TSql("true") : deBanco;
    // The first sort key compares "has bank data", 1 or 0, with `caixa`. For a drawer, other
    // drawers (0<>1) come before bank accounts (1<>1); otherwise bank accounts (1<>0) come first.
    // `sua` is excused from the tests of tipo and ativavendas, but not from `serve`.
    const TResultado dela =
        LeSql({"select clienteconta from conta where ? and ? and "
               "(clienteconta=? or (?=? and coalesce(tipo,'')<>'I' and coalesce(ativavendas,'')<>'N')) "
               "order by (?)<>? desc,coalesce(nomecedente,'')<>'' desc,clienteconta=? desc,recno limit 1",
               serve, parecida, sua, dona, empresa, deBanco, caixa ? 1 : 0, sua});
    // With nothing found `padrao` stands, unless it is closed; then the result is empty.
    return PrimeiroPreenchido({dela.Valor().Texto(), fechada ? QString() : padrao});
}

QString ContaNaEmpresa(TFamiliaTitulo familia, const QString& conta, const QString& empresa, const QString& sua) {
    const TSql daEmpresa{"? in ('',?)", DonaDaConta({"?", empresa}), empresa};
    // An unregistered name stays, and so does a closed account of this company: `ativa` is not
    // asked here.
    const bool fica = !Existe("conta", "clienteconta", conta) || Existe("conta", "clienteconta", conta, daEmpresa);
    return fica ? conta : PrimeiroPreenchido({sua, ContaProposta(familia, conta, empresa), conta});
}

// linha_ must stay declared before banco_, because BancoDa reads the row through *this.
TContaBancaria::TContaBancaria(const TLinha& linha) : linha_(linha), banco_(BancoDa(*this)) {}

TContaBancaria TContaBancaria::Le(const QString& nome) {
    const TResultado contas =
        LeSql({"select * from conta where clienteconta=? order by ? limit 1", nome, ContasParaAEmpresa("''")});
    if (contas.Vazio()) throw Erro("Conta [" + nome + "] não encontrada no cadastro de contas !!!");
    return TContaBancaria(contas[0]);
}

TContaBancaria TContaBancaria::DosTitulos(const QString& nome, const std::vector<qint64>& recnos) {
    const TResultado contas = LeSql({"select * from conta where recno in (?)", recnos});
    // When none of the recnos leads to a row, the name decides, and Le throws if that is unknown
    // too.
    if (contas.Vazio()) return Le(nome);
    if (contas.Total() == 1) return TContaBancaria(contas[0]);
    throw Erro(" há duas contas [" + nome + "], de [" + contas[0]["empresa"].Texto() + "] e de [" +
               contas[1]["empresa"].Texto() +
               "], e estes títulos são das duas. Os que já têm boleto ficam na conta que o emitiu. Gere os boletos de "
               "uma por vez !!!");
}

// Builds the account anew from the locked row, so a bank changed in the meantime is looked up, and
// refused if it has no slips.
TContaBancaria TContaBancaria::Trava(TTransacao& transacao, const TContaBancaria& conta) {
    return TContaBancaria(TravaComIrmas(transacao, conta.Linha()));
}

std::vector<TContaBancaria> TContaBancaria::ComIrmas() const {
    std::vector<TContaBancaria> contas;
    // Sisters share the bank's code, so banco_ is passed on instead of being looked up for each.
    for (const TLinha& linha : ContasIrmas(linha_)) contas.push_back({linha, banco_});
    return contas;
}

const boleto::TRegrasDoBanco& TContaBancaria::Regras() const {
    return boleto::RegrasDoBanco(banco_);
}

std::optional<boleto::TLayoutRemessa> TContaBancaria::Cnab() const {
    const QString layout = Texto("layoutcnab");
    if (layout.isEmpty()) return {};
    // Refused, so that a typing mistake does not pass for an account without remittances.
    if (layout != "400" && layout != "240") Recusa("layoutcnab", "deve ser 400 ou 240");
    return layout == "400" ? boleto::c400 : boleto::c240;
}

boleto::TModeloBoleto TContaBancaria::ModeloDoBoleto() const {
    using enum boleto::TModeloBoleto;
    for (const auto& [nome, modelo] :
         {std::pair{"lCarne", lCarne}, {"lFatura", lFatura}, {"lPadraoEntrega", lPadraoEntrega}}) {
        if (Iguais(Texto("layoutboleto"), nome)) return modelo;
    }
    // An empty or unknown layout is not refused, but gets the standard one.
    return lPadrao;
}

TNumeroComDigito TContaBancaria::CodigoCedente() const {
    TNumeroComDigito codigo = TNumeroComDigito::De(Texto("codigocedente"));
    if (codigo.Digito.isEmpty()) codigo.Digito = Texto("digitocodigocedente");
    return codigo;
}

void TContaBancaria::Recusa(const char* coluna, const QString& motivo) const {
    throw Erro("Conta [" + Nome() + "]: o campo \"" + RotuloDaColuna(coluna) + "\" " + motivo + " !!!");
}

QString TContaBancaria::Exigido(const char* coluna) const {
    if (Texto(coluna).isEmpty()) Recusa(coluna);
    return Texto(coluna);
}

void TContaBancaria::ExigeTodos(std::initializer_list<const char*> colunas) const {
    QStringList vazios;
    // A null entry lets the caller keep a column that is needed only in some cases inside the
    // list.
    for (const char* coluna : colunas)
        if (coluna && Texto(coluna).isEmpty()) vazios << "\"" + RotuloDaColuna(coluna) + "\"";
    if (vazios.isEmpty()) return;
    throw Erro("Conta [" + Nome() + "]: " +
               (vazios.size() == 1 ? "o campo " + vazios[0] + " não foi preenchido"
                                   : "os campos " + vazios.join(", ") + " não foram preenchidos") +
               " !!!");
}

qint64 TContaBancaria::Numero(const char* coluna) const {
    const std::string texto = Texto(coluna).toStdString();
    if (texto.empty()) return 0;
    // Seventeen digits stay below the limit of qint64, about 9.2 x 10^18, so the value cannot
    // overflow. Zeros in front do not count towards them.
    if (!TodoDigitos(texto) || SemZerosAEsquerda(texto).size() > 17) Recusa(coluna, "deve ter só dígitos, até 17");
    return *LeInteiro(texto);
}

}  // namespace torvic
