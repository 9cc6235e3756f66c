/*
 * Checks the fields of a registry row and derives some of them from others. The document,
 * postcode, e-mail and mobile checks begin with Digitado, which ends them early for a field that
 * is unchanged or left blank; what passes is written back in its stored form. Refusals go through
 * ExigeNoCampo with the field's name. ConfereDocumentoUnico belongs after ConfereDocumento, since
 * it searches for the field as it stands and for its bare form.
 */
#include "registry/base/conferencias.h"

#include "boleto/texto.h"
#include "boleto/validation/validador.h"
#include "common/chaves/direitos.h"
#include "common/sessao/alcance.h"
#include "core/conversao/documentos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// "529 982 247-25" is how many write it.
QString SemBrancos(QString documento) {
    return documento.removeIf([](QChar c) { return c.isSpace(); });
}

// Spaces, dots, dashes and slashes do not count: "529.982.247-25" and "529 982 247-25" are both
// tested as 52998224725. A CNPJ must have the right form before its check digits are looked at.
bool Valido(TDocumentoFiscal tipo, const QString& texto) {
    const bool cpf = tipo == TDocumentoFiscal::Cpf;
    const QString numero = SemBrancos(texto).remove('.').remove('-').remove('/');
    if (!cpf) return boleto::TemFormaDeCNPJ(numero.toStdString()) && ValidaCnpj(numero);
    // A letter is still in `numero` and is refused here: "5299822472x" has 11 characters but loses
    // one in Digitos.
    if (numero.size() != 11 || numero != Digitos(numero)) return false;
    // Zeros stand for none. The check digits of 111.111.111-11 are right, but it is nobody's, and no bank takes it.
    return numero.count('0') == 11 || boleto::ErroValidacaoDocumento(boleto::docCPF, numero.toStdString()).empty();
}

/// Trims a changed field, and tells whether anything is left to check.
bool Digitado(TCampo& campo) {
    // The trimmed text is stored even when nothing remains, so a field of mere spaces becomes
    // empty and is not refused.
    if (!campo.Alterado()) return false;
    campo = campo.Texto().trimmed();
    return !campo.Vazio();
}

}  // namespace

bool TemDocumento(const TCampo& campo) {
    return !Digitos(campo.Texto()).remove('0').isEmpty();
}

QString DocumentoFormatado(TDocumentoFiscal tipo, const QString& texto) {
    return Valido(tipo, texto) ? ParaQt(boleto::FormataCPFouCNPJ(SemBrancos(texto).toStdString())) : texto;
}

void ConfereDocumento(TCampo& campo, TDocumentoFiscal tipo) {
    if (!Digitado(campo)) return;
    const QString rotulo = tipo == TDocumentoFiscal::Cpf ? "CPF" : "CNPJ";
    ExigeNoCampo(Valido(tipo, campo.Texto()), campo.Nome(),
                 ", " + rotulo + " [" + campo.Texto() + "] inválido. Verifique !!!");
    campo = DocumentoFormatado(tipo, campo.Texto());
}

void ConfereCpfECnpj(TDataset& ficha) {
    ConfereDocumento(ficha["cpf"], TDocumentoFiscal::Cpf);
    ConfereDocumento(ficha["cgc"], TDocumentoFiscal::Cnpj);
}

void ConfereDocumentoUnico(TCampo& campo, const QString& chave, const QString& assunto) {
    const QString digitos = SemPontuacao(campo.Texto());
    // Blank and zero documents may repeat. Comparing without punctuation lets a change of form
    // through without a query: "529.982.247-25" retyped as "52998224725" is the same document.
    if (!TemDocumento(campo) || digitos == SemPontuacao(campo.ValorAnterior().Texto())) return;
    const TValor dono =
        OutroRegistro(campo.Dataset(), chave, {"? in (?,?)", Identificador(campo.Nome()), campo.Valor(), digitos});
    ExigeNoCampo(dono.Nulo(), campo.Nome(),
                 ", [" + campo.Texto() + "] já cadastrado em " + assunto + " [" + dono.Texto() + "] !!!");
}

void ConfereCep(TCampo& campo) {
    if (!Digitado(campo)) return;
    const QString digitos = Digitos(campo.Texto());
    ExigeNoCampo(digitos.size() == 8, campo.Nome(), ", o CEP precisa ter 8 dígitos. Verifique !!!");
    campo = ParaQt(boleto::FormataCEP(digitos.toStdString()));
}

void ConfereEmail(TCampo& campo) {
    if (!Digitado(campo)) return;
    campo = campo.Texto().toLower();
    // Empty parts are skipped, so a closing ";" is accepted. Addresses are trimmed for the check
    // alone; blanks around a ";" stay in the field.
    for (const QString& endereco : campo.Texto().split(';', Qt::SkipEmptyParts)) {
        ExigeNoCampo(boleto::ErroValidacaoDocumento(boleto::docEmail, endereco.trimmed().toStdString()).empty(),
                     campo.Nome(), ", e-mail [" + endereco.trimmed() + "] inválido. Verifique !!!");
    }
}

void ConfereCelular(TCampo& campo) {
    if (!Digitado(campo)) return;
    constexpr qsizetype MaisLongo = 15;
    const QString numero = Digitos(campo.Texto());
    // Two would become one that nobody can call.
    ExigeNoCampo(numero.size() <= MaisLongo, campo.Nome(),
                 ", no celular só cabe um número. Digite o outro em outro telefone !!!");
    campo = numero;
}

void ConfereFaixa(const TCampo& campo, const QString& rotulo, TMoeda minimo, TMoeda maximo) {
    ExigeNoCampo(!campo.Alterado() || (minimo <= campo.Moeda() && campo.Moeda() <= maximo), campo.Nome(),
                 ", " + rotulo + " deve ficar entre " + Formatada(minimo, 0) + " e " + Formatada(maximo, 0) + " !!!");
}

void ConfereNascimento(const TCampo& campo, TData hoje) {
    ExigeNoCampo(!campo.Alterado() || campo.Data() <= hoje, campo.Nome(),
                 ", o nascimento [" + campo.Texto() + "] é depois de hoje. Digite o ano com quatro dígitos !!!");
}

void ConfereDiasPagar(const TDataset& ficha) {
    for (int i = 1; i <= 7; ++i) ConfereFaixa(ficha["diaspagar" + QString::number(i)], "o prazo", 0, 9999);
}

void ConfereEmpresa(const TDataset& ficha) {
    const TCampo& empresa = ficha["empresa"];
    // A blank company is refused even in an untouched field. The lookup is for a changed one, so a
    // row whose company Visiveis leaves out still passes.
    ExigeNoCampo(!empresa.Vazio(), "empresa", ", empresa não pode ficar em branco !!!");
    ExigeNoCampo(!empresa.Alterado() || Existe("empresa", TSql{"descricao=?", empresa.Valor()}.E(Visiveis("empresa"))),
                 "empresa", ", empresa [" + empresa.Texto() + "] não encontrada !!!");
}

void CompletaEndereco(TDataset& ficha) {
    TCampo& uf = ficha["uf"];
    TCampo& estado = ficha["estado"];
    // Runs for a changed `uf`, or when just one of the pair is filled; that one is then looked up.
    // The query takes code or name, so "BAHIA" typed in `uf` becomes "BA", with "BAHIA" in
    // `estado`.
    if (uf.Alterado() || uf.Vazio() != estado.Vazio()) {
        const TValor pedido = uf.Alterado() || estado.Vazio() ? uf.Valor() : estado.Valor();
        const TResultado achado = LeSql({"select codigo,descricao from estado where ? in (codigo,descricao)", pedido});
        if (!achado.Vazio()) uf = achado.Valor(0, 0);
        // When a changed `uf` matches nothing, `estado` is overwritten too, so the old state's
        // name does not stay beside the new code.
        if (uf.Alterado() || !achado.Vazio()) estado = achado.Valor(0, 1);
    }
    if (ficha["pais"].Alterado()) {
        ficha["id_pais"] = LeSql({"select id_pais from pais where pais=?", ficha["pais"].Valor()}).Valor();
    }
}

void CompletaPessoa(TDataset& ficha) {
    if (ficha["nome"].Texto().trimmed().isEmpty()) ficha["nome"] = ficha["fantasia"];
    if (ficha["nascimento"].Alterado()) ficha["aniversario"] = ficha["nascimento"].Texto().left(5);
}

void ConfereVendedor(TDataset& ficha) {
    const TCampo& nome = ficha["vendedor"];
    // A reseller who is not on the staff has no id to store, so the old one is cleared and
    // ConfereVinculo, which would refuse the name, is skipped. A name in both tables counts as
    // staff.
    if (nome.Alterado() && !Existe("vendedor", "nome", nome.Texto()) && Existe("revenda", "nome", nome.Texto())) {
        return ficha["id_vendedor"].Limpa();
    }
    ConfereVinculo(nome, ficha["id_vendedor"], "vendedor", "nome", "id_vendedor");
}

bool PassaAOutroVendedor(const TDataset& ficha) {
    const TCampo& vendedor = ficha["vendedor"];
    return vendedor.Alterado() && !vendedor.Vazio() && !Iguais(vendedor.Texto(), Variaveis.NomeCompletoUsuario) &&
           !TemDireito("cliveroutrovendedor");
}

void ConfereVinculo(const TCampo& nome, TCampo& id, const QString& tabela, const QString& coluna,
                    const QString& colunaId) {
    if (!nome.Alterado()) return;
    const TResultado achado = LeSql({"select ? from ? where ?=? limit 1", Identificador(colunaId),
                                     Identificador(tabela), Identificador(coluna), nome.Valor()});
    // The refusal comes before `id` is touched, so a refused name leaves the old id in place. A
    // blank name is accepted and empties it.
    ExigeNoCampo(nome.Vazio() || !achado.Vazio(), nome.Nome(), ", [" + nome.Texto() + "] não encontrado !!!");
    id = nome.Vazio() ? TValor() : achado.Valor();
}

}  // namespace torvic
