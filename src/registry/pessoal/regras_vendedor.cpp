/*
 * Holds the rules by which a staff row is checked, saved and deleted, and hands them to the
 * general registry through RegrasDeVendedor. Confere works on the row before it is written: it
 * tests rights and values and fills derived fields such as the coded password and the thumbnails.
 * Gravou and Excluiu follow the write, carrying a new nickname, the ticked lists or a deletion
 * into the tables that name the person by nickname or id. They may throw after having written, so
 * they need a transaction around them that is undone on an error.
 */
#include "registry/pessoal/regras_vendedor.h"

#include "common/dialogs/formula.h"
#include "common/pessoal/pendencias.h"
#include "common/pessoal/referencias.h"
#include "common/sessao/senha_do_usuario.h"
#include "core/estado/variaveis.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"
#include "db/log.h"
#include "platform/imagem.h"
#include "platform/sql/blob.h"
#include "platform/sql/condicoes.h"
#include "platform/sql/transacao.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"
#include "registry/base/conferencias.h"
#include "registry/pessoal/acesso.h"
#include "registry/pessoal/jornada.h"
#include "registry/ponto/batida.h"

namespace torvic {
namespace {

bool EhOProprio(const TValor& idVendedor) {
    // A row that has no id yet is nobody's own, so a new member is not taken for the person logged
    // in.
    return !idVendedor.Nulo() && idVendedor.Texto() == Variaveis.IdUsuario;
}

void ConfereSenhaNova(TDataset& ficha) {
    const QString senha = ficha["senhanova"].Texto();
    ExigeNoCampo(senha == ficha["senharepetida"].Texto(), "senhanova",
                 ", a senha nova está diferente do valor repetido !!!");
    // Two blank fields leave the password as it is.
    if (senha.isEmpty()) return;
    ExigeNoCampo(!TemEspacoNasPontas(senha), "senhanova", AvisoDeEspacoNaSenha);
    // Those who administer users need not know the member's present password; the others prove
    // theirs against the stored code, before the last line replaces it.
    ExigeNoCampo(
        AdministraUsuarios() || SenhaDoUsuarioConfere(ficha["senhaatual"].Texto(), ficha["direitosenha"].Texto()),
        "senhaatual", ", sua senha não confere, verifique !!!");
    ficha["direitosenha"] = CodificaSenha(senha);
}

void ConfereFormula(const TCampo& formula) {
    if (!formula.Alterado() || formula.Texto().trimmed().isEmpty()) return;
    // The formula is tried on a fixed sample and its result dropped, as what counts is whether it
    // can be evaluated.
    ExigeNoCampo(FormulaDeLiberacao(formula.Texto(), "97531").ErrorCode == TErroFormula::Nenhum, formula.Nome(),
                 ", a fórmula de liberação está incorreta. Use as letras de A a E, como em A+B*C !!!");
}

/// The messenger shows these, and takes only square ones: the middle of the photo.
void FazMiniaturas(TDataset& ficha) {
    const QImage inteira = QImage::fromData(ficha["foto"].Bytes());
    const int menor = std::min(inteira.width(), inteira.height());
    // A photo of 640 by 480 gives a side of 480 and is cut from x 80, y 0. An empty or unreadable
    // one stays null, and the loop then clears the three thumbnails.
    const QImage foto = inteira.copy((inteira.width() - menor) / 2, (inteira.height() - menor) / 2, menor, menor);
    for (const int lado : {48, 32, 22}) {
        ficha[QString("foto%1x%1").arg(lado)] =
            foto.isNull() ? TValor()
                          : ComoJpeg(foto.scaled(lado, lado, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    }
}

void Confere(TDataset& ficha, TDataHora agora) {
    // This loop must come before ConfereSenhaNova, which writes direitosenha: that field is
    // restricted, and a member who changes their own password would be refused if it were already
    // altered here.
    for (const TCampo* campo : ficha.Campos()) {
        // The field visiveis is added by AcrescentaCamposDeAcesso, and having a value at all
        // counts as a change, the test that Gravou uses as well.
        const bool mudou = campo->Nome() == "visiveis" ? !campo->Nulo() : campo->Alterado();
        ExigeNoCampo(!mudou || PodeAlterarCampo(ficha, campo->Nome()), campo->Nome(),
                     ", você não tem direito de alterar o acesso dos usuários !!!");
    }
    ConfereChaveUnica(ficha, "apelido", "Apelido", "funcionário");
    ConfereEmpresa(ficha);
    ConfereVinculo(ficha["setor"], ficha["id_setor"], "setor", "descricao", "recno");
    ConfereDocumento(ficha["cpf"], TDocumentoFiscal::Cpf);
    ConfereNascimento(ficha["aniversario"], agora.Data);
    // The time sheet counts no absence before it, and 98 typed for 1998 is 2098.
    const TCampo& admissao = ficha["admissao"];
    ExigeNoCampo(!admissao.Alterado() || admissao.Data().Ano() <= agora.Data.Ano() + 1, "admissao",
                 ", confira a admissão [" + admissao.Texto() + "]. Digite o ano com quatro dígitos !!!");
    ConfereCep(ficha["cep"]);
    for (const char* campo : {"email", "emailassinatura"}) ConfereEmail(ficha[campo]);
    ConfereCelular(ficha["fonecelular"]);
    ConfereFaixa(ficha["percentual"], "a comissão", 0, 100);
    ConfereFaixa(ficha["descontopercentual"], "o desconto", 0, 100);
    const TData demissao = ficha["demissao"].Data();
    ExigeNoCampo(!ficha["demissao"].Alterado() || demissao.Vazia() || admissao.Data() <= demissao, "demissao",
                 ", a demissão não pode ser anterior à admissão !!!");
    ConfereJornada(ficha);
    ConfereFormula(ficha["algoritimo"]);
    ConfereSenhaNova(ficha);
    if (ficha["foto"].Alterado()) FazMiniaturas(ficha);
    if (ficha.Incluindo()) {
        ficha["inclusao"] = agora;
    } else if (MudouHorario(ficha)) {
        const TCampo& registra = ficha["registrapontoeletronico"];
        // Nothing has been renamed yet, so the former nickname is passed; Gravou does the renaming
        // afterwards and deals with the planned days under the new one.
        MontaDiasPassados(ficha["apelido"].ValorAnterior().Texto(), registra.Alterado() && registra.Texto() == "S",
                          agora.Data);
    }
}

/// An id may be given again, and nobody must inherit rights with it.
void ApagaDoId(const TValor& idVendedor) {
    for (const char* tabela : {"vensenblob", "usuario", "vendedoratividade", "vendedorrotina"}) {
        GravaSql({"delete from ? where id_vendedor=?", Identificador(tabela), idVendedor});
    }
}

void ExigeComoFoiLida(const TCampo& lida, const QStringList& guardada, const QString& qual) {
    // Null means there is nothing to compare. Otherwise both sides are ordered lines: a list read
    // as A and B no longer equals the stored one once a colleague has added C.
    if (lida.Nulo() || lida.Texto() == guardada.join('\n')) return;
    throw Erro(", " + qual +
               " deste funcionário mudaram em outra estação. Nada foi gravado: cancele e marque de novo !!!");
}

void GravaVisiveis(const QString& apelido, const QStringList& empresas) {
    // The rows are replaced as a whole, and a missing company is noticed after the deletion, which
    // a rollback has to bring back.
    GravaSql({"delete from visiemp where apelido=?", apelido});
    for (const QString& empresa : empresas) {
        // Whoever sees only a company that is not there sees nothing.
        if (!Existe("empresa", "descricao", empresa))
            throw Erro(", a empresa [" + empresa +
                       "] foi alterada em outra estação. Nada foi gravado: cancele e marque de novo !!!");
        GravaSql({"insert into visiemp (descricao,apelido) values (?,?)", empresa, apelido});
    }
}

void GravaResponsabilidades(const TValor& idVendedor, const QStringList& atividades) {
    GravaSql({"delete from vendedoratividade where id_vendedor=?", idVendedor});
    for (const QString& atividade : atividades) {
        GravaSql({"insert into vendedoratividade (id_vendedor,id_atividade) values (?,?)", idVendedor, atividade});
    }
}

void Gravou(const TDataset& ficha, const TLinha& antes) {
    // As stored: a colleague may have changed it while this save waited for theirs.
    const QString apelido = LeSql({"select apelido from vendedor where recno=?", ficha.Recno()}).Valor().Texto();
    if (ficha.Incluindo()) ApagaDoId(ficha["id_vendedor"].Valor());
    const QString antigo = antes["apelido"].Texto();
    // From here on the tables are addressed by the new nickname, so the renaming has to come
    // first.
    if (DeixouONome(ficha["apelido"], antigo)) PropagaApelido(antigo, apelido);
    if (MudouHorario(ficha)) EsqueceDiasPrevistos(apelido);
    LembraApagados(ficha, antes);
    if (!ficha["visiveis"].Nulo()) {
        ExigeComoFoiLida(ficha["visiveislidas"], EmpresasVisiveisDe(apelido), "as empresas visíveis");
        // An empty text gives no companies, which lifts the limit and lets the user see them all.
        const QStringList empresas = ficha["visiveis"].Texto().split('\n', Qt::SkipEmptyParts);
        GravaVisiveis(apelido, empresas);
        GravaLog("Direitos",
                 "Usuário [" + apelido + "]: vê " + (empresas.isEmpty() ? "todas as empresas" : empresas.join(", ")));
    }
    if (const TCampo& atividades = ficha["responsabilidades"]; !atividades.Nulo()) {
        const TValor id = ficha["id_vendedor"].Valor();
        ExigeComoFoiLida(ficha["responsabilidadeslidas"], ResponsabilidadesDe(id), "as responsabilidades");
        GravaResponsabilidades(id, atividades.Texto().split('\n', Qt::SkipEmptyParts));
    }
    ExigeQueResteAcesso(antes);

    if (!EhOProprio(antes["id_vendedor"])) return;
    // The session takes the new names after the commit, so a save that is undone leaves it as it
    // was. The values are copied into the lambda because the row may have moved on by then.
    TTransacao::DepoisDeConfirmar(TcDb->Rede,
                                  [apelido, nome = ficha["nome"].Texto(), novo = ficha["apelido"].Alterado()] {
                                      if (novo) Variaveis.UsuarioAtivo = apelido;
                                      Variaveis.NomeCompletoUsuario = nome;
                                  });
}

/// Or the messenger would go on showing them, and whoever takes the nickname later would get their work.
void EsqueceApelido(const QString& apelido) {
    GravaSql({"delete from visiemp where apelido=?", apelido});
    GravaSql({"delete from usuario where usuario=?", apelido});
    // Messages that they never read are filed.
    MoveRegistros({.Origem = "conversa", .Destino = "conversahst", .Condicao = {"usuariodestino=?", apelido}});
    GravaSql({"update icatividade set responsavel='' where responsavel=?", apelido});
    GravaSql({"update configquilar set ostrelaresponsavelpadrao='' where ostrelaresponsavelpadrao=?", apelido});
    RenomeiaSeguidor(apelido, {});
    // A part that is open shows its owner the activity, even a private one.
    for (const char* marca : {"lido", "ciente", "fim"})
        GravaSql({"update andamat set ?=now() where atendente=? and ?", Identificador(marca), apelido, SemData(marca)});
}

void Excluiu(const TLinha& antes) {
    ExigeQueResteAcesso(antes);
    if (EhOProprio(antes["id_vendedor"])) throw TErro("Impossível excluir o usuário que está usando o sistema !!!");
    // PodeAlterarCampo draws a similar line, where a password on the member reserves nickname and
    // dismissal to those who administer users.
    if (!antes["direitosenha"].Vazio() && !AdministraUsuarios()) {
        throw TErro("Impossível excluir. Só quem altera direitos pode excluir um usuário com senha !!!");
    }
    // Sectors and departments name their people by `recno`.
    ExigeSemUso(EmTabelas("id_responsavel", "setor departamento") + EmTabelas("id_substituto", "setor departamento"),
                antes["recno"]);
    ExigeSemUso(EmTabelas("id_vendedor", "ocorreu ocorreuhst"), antes["id_vendedor"]);
    ApagaDoId(antes["id_vendedor"]);
    const QString apelido = antes["apelido"].Texto();
    AnotaFuncionarioExcluido(antes);
    // The deleted row must already be gone from vendedor here, or it would find itself. If someone
    // else still bears the nickname, what is kept under it stays with them.
    if (apelido.trimmed().isEmpty() || Existe("vendedor", "apelido", apelido)) return;
    // Whoever is deleted can no longer be asked, and what waits for them would wait for ever.
    const QString trabalho = TrabalhoAberto(apelido, !antes["demissao"].Data().Vazia());
    if (!trabalho.isEmpty()) throw Erro("Impossível excluir. " + trabalho);
    ExcluiPonto(apelido);
    EsqueceApelido(apelido);
}

}  // namespace

TRegrasCadastro RegrasDeVendedor() {
    return {.Tabela = "vendedor",
            .Chave = "nome",
            .RotuloChave = "Nome",
            .ColunaId = "id_vendedor",
            .Assunto = "funcionário",
            .Confere = Confere,
            .Referencias = ReferenciasAoVendedor,
            .Padroes = PadroesComVendedor(),
            .OutraChave = "apelido",
            .Gravou = Gravou,
            .Excluiu = Excluiu};
}

// True when a new nickname, borne by no one in vendedor, still stands in private work or as
// operador in recpag or hstconta, which its new owner would thereby take over. Call it before the
// save: afterwards the nickname would be found in vendedor and the answer would be false.
bool HerdaApelido(const TDataset& ficha) {
    const TCampo& apelido = ficha["apelido"];
    if (!apelido.Alterado() || apelido.Vazio() || Existe("vendedor", "apelido", apelido.Texto())) return false;
    const auto algum = [](const char* tabela, const char* outra, const TSql& dele) {
        return Existe(tabela, dele) || Existe(outra, dele);
    };
    return algum("atendcli", "concluid", {"privado='T' and ? in (atendente,responsavel)", apelido.Valor()}) ||
           algum("recpag", "hstconta", {"operador=?", apelido.Valor()});
}

// Confere and Gravou look these fields up by name, so they have to be on the row before either
// runs.
void AcrescentaCamposDeAcesso(TDataset& ficha) {
    for (const char* campo : {"senhaatual", "senhanova", "senharepetida", "visiveis", "visiveislidas",
                              "responsabilidades", "responsabilidadeslidas"})
        ficha.Acrescenta(campo);
}

// The order matters: ExigeComoFoiLida compares the lines as one text, and the same companies in
// another order would look like a change.
QStringList EmpresasVisiveisDe(const QString& apelido) {
    return LeSql({"select descricao from visiemp where apelido=? order by descricao,recno", apelido}).Textos();
}

QStringList ResponsabilidadesDe(const TValor& idVendedor) {
    return LeSql({"select id_atividade from vendedoratividade where id_vendedor=? order by id_atividade", idVendedor})
        .Textos();
}

// Decides by role first, then by whose row it is, then by whether the member has access, and last
// by the list of restricted fields. A field named in none of these is free, so a new sensitive
// column must be entered in one of the lists.
bool PodeAlterarCampo(const TDataset& ficha, const QString& campo) {
    static const QStringList pessoais{"senhaatual", "senhanova",       "senharepetida", "emailusuario",
                                      "emailsenha", "emailassinatura", "loginrede",     "senharede"};
    static const QStringList restritos{"tipousuario", "direitosenha", "descontopercentual", "algoritimo", "visiveis"};
    if (AdministraUsuarios()) return true;
    if (pessoais.contains(campo, Qt::CaseInsensitive)) return EhOProprio(ficha["id_vendedor"].Valor());
    // The nickname is the login, and the dismissal decides whether its owner may enter or release anything.
    const bool temAcesso =
        !ficha["direitosenha"].ValorAnterior().Vazio() || !ficha["algoritimo"].ValorAnterior().Vazio();
    // The previous values decide, so emptying the password or the formula in the same edit does
    // not open these fields.
    if (Iguais(campo, "apelido") || Iguais(campo, "demissao")) return !temAcesso;
    // Nobody logs in during an absence.
    if (Iguais(campo, "ostrelainiciodesativar") || Iguais(campo, "ostrelafimdesativar"))
        return !temAcesso || !EhAdministrador(ficha["id_vendedor"].Valor());
    return !restritos.contains(campo, Qt::CaseInsensitive);
}

}  // namespace torvic
