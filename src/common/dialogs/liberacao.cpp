/*
 * Asks for an entitled user's authorisation before an operation goes ahead. SolicitaLiberacao
 * first collects the nicknames that may release it; with none it warns and refuses, and where the
 * logged-in user is one of them it may grant the request at once. Otherwise TSenhaLiberacao takes
 * a user and a password, and Confere tests them before the window is accepted. The releaser's
 * discount limit is tested after the window has closed, so a right password can still end in a
 * refusal.
 */
#include "common/dialogs/liberacao.h"

#include <QRandomGenerator>

#include "common/chaves/direitos.h"
#include "common/dialogs/formula.h"
#include "common/dialogs/teclado.h"
#include "common/sessao/senha_do_usuario.h"
#include "common/tabelas/listas.h"
#include "core/conversao/numeros.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "platform/texto.h"
#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/controles/memo.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

bool DeSupervisor(const TLiberacao& pedido) {
    return Iguais(pedido.Chave, "supervisor");
}

bool ComNota(const TLiberacao& pedido) {
    // A supervisor request ignores Nota, so it cannot be turned into a mere acknowledgement.
    return !DeSupervisor(pedido) && !pedido.Nota.isEmpty();
}

QString TituloCompleto(const TLiberacao& pedido) {
    return (pedido.Titulo + (DeSupervisor(pedido) ? " [ SUPERVISOR ]" : "")).trimmed();
}

QStringList Liberadores(const TLiberacao& pedido) {
    if (ComNota(pedido)) return {Variaveis.UsuarioAtivo};
    TSql condicao = "demissao<'1867-10-01' or demissao is null";
    condicao.E(DeSupervisor(pedido) ? TSql("tipousuario='SUPERVISOR'") : ComDireito(pedido.Chave));
    return ValoresDaColuna({.Tabela = "vendedor", .Campo = "apelido", .Condicao = condicao});
}

/// The largest discount that the user may release; 0 for no limit.
TMoeda LimiteDe(const QString& apelido) {
    return Localiza({"vendedor", {{"apelido", apelido}}, {"descontopercentual"}}).Valor().Moeda();
}

bool Cobre(TMoeda limite, TMoeda desconto) {
    // A limit of 0 or less covers everything: 0 covers 7, while 5 does not.
    return limite <= 0 || limite >= desconto;
}

/// Five digits, none of them 0.
QString Sorteia() {
    // The upper bound 10 is exclusive, so a draw adds one digit from 1 to 9 and the text ends at
    // exactly five. Without zeros, a formula such as "A/B" cannot divide by zero.
    QString numero;
    while (numero.size() < 5) numero += QString::number(QRandomGenerator::system()->bounded(1, 10));
    return numero;
}

class TSenhaLiberacao : public TForm {
public:
    TSenhaLiberacao(const TLiberacao& pedido, const QStringList& liberadores)
        : TForm(TituloCompleto(pedido), "SenhaLiberacao"), pedido_(pedido) {
        for (const QString& apelido : liberadores) Usuario->addItem(apelido.toUpper(), apelido);
        // Index -1 leaves nobody chosen, so the releaser has to pick a name; with a note the sole
        // entry, the logged-in user, is preset.
        Usuario->setCurrentIndex(ComNota(pedido) ? 0 : -1);
        PnNumeroRandomico->setObjectName("PnNumeroRandomico");
        PnNumeroRandomico->setAlignment(Qt::AlignCenter);
        PnNumeroRandomico->setToolTip("Número para quem libera por fórmula");
        Memo->setObjectName("MemoLiberacao");
        if (ComNota(pedido)) {
            Memo->DefineTexto(pedido.Nota);
            Memo->DefineSomenteLeitura(true);
            Memo->setFocusPolicy(Qt::NoFocus);
            DefineCor(Memo, pedido.CorNota, Cores::Branco);
        }
        if (!pedido.PedirMotivo) Memo->hide();
        Monta({Linha({{"Usuário", Usuario, 3}, {"Senha", senha_, 2}, {PnNumeroRandomico, 0}}),
               ComNota(pedido) ? TItem(Memo) : TItem("Motivo da Liberação", Memo)});
        Rodape()->Adiciona(
            "&Siga", "siga", [this] { Confere(); }, "Executar função");
        Rodape()->AdicionaSaida("Saída ( Esc )");
        DefineTamanho(505, !pedido.PedirMotivo ? 0 : ComNota(pedido) ? 300 : 220);

        AoTeclar(Usuario, [this](const TTecla& tecla) {
            if (!tecla.Texto.isEmpty() && tecla.Texto[0].isLetterOrNumber() &&
                !(tecla.Modificadores & Qt::AltModifier)) {
                // The popup opens later, and by then the window may have closed or the focus
                // moved, hence both tests here.
                Depois(this, [this] {
                    if (!isVisible() || ControleAtivo() != Usuario) return;
                    Usuario->showPopup();
                });
            }
            return false;
        });
        Usuario->AoEscolher += [this] { Foco(senha_); };
        // Enter passes through the reason when there is one to type; from a hidden memo or a
        // read-only note it goes straight to Confere.
        LigaEnter(senha_, [this] { Memo->isVisible() && !Memo->isReadOnly() ? Foco(Memo) : Confere(); });
        LigaEnter(Memo, [this] { Confere(); });
    }

    TCombo* const Usuario = new TCombo;
    TMemo* const Memo = new TMemo;

private:
    /// Confirming the on-screen keyboard counts as Enter.
    void LigaEnter(QWidget* controle, const TAcao& acao) {
        AoTeclar(controle, Qt::Key_Return, acao);
        AoClicar(controle, [controle, acao] {
            // A read-only note must not open the keyboard. Teclado returns false when it was
            // cancelled or is switched off, and the click then confirms nothing.
            if (!controle->property("readOnly").toBool() && Teclado({.Controle = controle})) acao();
        });
    }

    void Confere() {
        Exige(!pedido_.PedirMotivo || !Memo->Vazio(), ", tem que preencher o motivo !!!.", Memo);
        Exige(!Usuario->Vazio(), ", usuário não pode ficar em branco !!! por favor verifique.", Usuario);
        Exige(!senha_->Vazio(), ", senha não pode ficar em Branco !!! por favor verifique.", senha_);
        const TResultado achados = Localiza(
            {"vendedor", {{"apelido", Usuario->Texto()}}, {"recno", "algoritimo", "direitosenha", "tipousuario"}});
        // Exactly one row is accepted: an unknown nickname and a duplicated one are both refused.
        Exige(achados.Total() == 1, ", Usuário Incorreto !!! por favor verifique.", Usuario);

        const TLinha usuario = achados.Primeira();
        const QString incorreta = ", senha incorreta !!! por favor verifique.";
        const QString senha = senha_->Texto();
        if (const QString formula = usuario["algoritimo"].Texto().trimmed(); !formula.isEmpty()) {
            // The password is the formula's result for the number on screen: with 27341, "A*B+E"
            // is 2*7+1, so the user types 15.
            const TValorFormula valor = FormulaDeLiberacao(formula, PnNumeroRandomico->text());
            // A failed formula has Value 0, so without the test of its error a typed 0 could
            // match.
            const bool inteiro = valor.ErrorCode == TErroFormula::Nenhum && InteiroDoTexto(valor.ValueText());
            Exige(inteiro && senha.trimmed() == valor.ValueText(), incorreta, senha_);
        } else {
            // Not the list of names, where the password typed again would choose somebody else.
            Exige(ConfereERenovaSenha(senha, usuario), incorreta, senha_);
            Exige(!DeSupervisor(pedido_) || Iguais(usuario["tipousuario"].Texto().trimmed(), "SUPERVISOR"),
                  ", este usuário não é supervisor, apenas este poderá liberar a função !!! por favor verifique.",
                  Usuario);
        }
        accept();
    }

    // A reference to the caller's request, which has to outlive the window.
    const TLiberacao& pedido_;
    TEdit* const senha_ = new TEdit({.Maiusculas = true, .Senha = true});
    // Drawn once per window, so further attempts face the same number.
    QLabel* const PnNumeroRandomico = Faixa(Sorteia());
};

}  // namespace

bool SolicitaLiberacao(const TLiberacao& pedido) {
    const QStringList liberadores = Liberadores(pedido);
    if (liberadores.isEmpty()) {
        Adverte(", nenhum usuário tem direito a liberar [" + pedido.Titulo + "] fale com o supervisor !!!");
        return false;
    }
    const QString logado = Variaveis.UsuarioAtivo;
    // No window opens when the logged-in user is entitled, no reason is asked and the limit is
    // enough. For a discount of 10 and a limit of 5 it does open, so that somebody else can
    // release it.
    if (!pedido.PedirMotivo && liberadores.contains(logado, Qt::CaseInsensitive) &&
        (pedido.Desconto <= 0 || Cobre(LimiteDe(logado), pedido.Desconto))) {
        GravaLog(TituloCompleto(pedido), pedido.TextoLog + "\r\nUsuário Logado:" + logado);
        if (pedido.Liberador) *pedido.Liberador = logado;
        return true;
    }

    TSenhaLiberacao janela(pedido, liberadores);
    const bool liberado = janela.Executa();
    // Comes before the result is tested, so Motivo can receive text even when the function returns
    // false. With a note, the memo's text is the note.
    if (pedido.Motivo && !janela.Memo->Vazio()) *pedido.Motivo = janela.Memo->Texto();
    if (!liberado) {
        GravaLog("Desconto Liberação",
                 "Foi feita Tentativa com Senha Errada de Liberação de desconto para:" + pedido.TextoLog);
        return false;
    }
    const QString liberador = janela.Usuario->Texto();
    // Without a discount no limit is read, and the empty amount lets Cobre pass.
    const TMoeda limite = pedido.Desconto > 0 ? LimiteDe(liberador) : TMoeda();
    if (!Cobre(limite, pedido.Desconto)) {
        GravaLog("Desconto Liberação",
                 "Foi feita Tentativa Liberação de desconto para:" + pedido.TextoLog +
                     ", valor de desconto no usuário insuficiente",
                 liberador);
        Adverte(", Valor do desconto da senha do liberador insuficiente !!!");
        return false;
    }
    if (pedido.Liberador) *pedido.Liberador = liberador;
    const QString detalhe = pedido.TextoLog + (pedido.PedirMotivo ? "\r\nJustificativa:" + janela.Memo->Texto() : "");
    // A limit above 0 means that a discount was asked of a limited user; the releaser then goes to
    // the log as a separate argument and the text names the logged-in user.
    if (limite > 0) {
        GravaLog(TituloCompleto(pedido), detalhe + "\r\nUsuário Logado:" + logado, liberador);
    } else {
        GravaLog(TituloCompleto(pedido), detalhe + "\r\nLiberador:" + liberador);
    }
    return true;
}

}  // namespace torvic
