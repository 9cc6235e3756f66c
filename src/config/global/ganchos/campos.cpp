// The rules of single fields and buttons.

#include <QFileDialog>

#include "common/clientes/taxas.h"
#include "common/sessao/supervisor.h"
#include "common/tabelas/rotulo_tabela.h"
#include "common/titulos/tipo.h"
#include "config/global/ganchos/ganchos.h"
#include "config/maquina/escolher_maquina.h"
#include "core/checagens.h"
#include "core/conversao/numeros.h"
#include "core/mensagem.h"
#include "core/navegacao.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

/// Gives the field its own reading of typed text. After a refusal the edit shows the stored value again.
void LeCom(const TAlvoDaRegra& alvo, std::function<TValor(const QString&)> leitura) {
    // The guard acts when `leitura` throws, and is dismissed once a value was obtained. The
    // control is cast without a check, so this serves only rules that are put on a `TEdit`.
    alvo.Campo->AoDigitar = [edit = static_cast<TEdit*>(alvo.Controle), leitura](const QString& texto) {
        auto seRecusado = qScopeGuard([edit] { edit->Descarta(); });
        TValor valor = leitura(texto);
        seRecusado.dismiss();
        return valor;
    };
}

/// Empty when the user gave up.
QString EscolhePasta(QWidget* dono, const QString& titulo, const QString& atual) {
    // The test for an empty path is needed because `QDir` takes it as the current directory, which
    // exists.
    const bool existe = !atual.isEmpty() && QDir(atual).exists();
    return QFileDialog::getExistingDirectory(dono, titulo, existe ? atual : PastaPrograma());
}

}  // namespace

void regras::Acrescimo(const TAlvoDaRegra& alvo) {
    // The question is put only when the rate was changed, so saving other settings does not bring
    // it up. A "no" aborts the validation.
    alvo.Campo->AoValidar += [](TCampo& taxa) {
        if (taxa.Alterado() && !ConfirmaAcrescimo(taxa.Moeda())) Aborta();
    };
}

void regras::JurosAoDia(const TAlvoDaRegra& alvo) {
    alvo.Campo->AoValidar += [](TCampo& taxa) {
        if (taxa.Alterado() && !ConfirmaJurosAoDia(taxa.Moeda())) Aborta();
    };
}

// A typed counter is stored at once by `DefineAgora` instead of waiting for the page to be saved,
// and the field's own value is then returned to the edit.
void regras::Contador(const TAlvoDaRegra& alvo) {
    LeCom(alvo, [&dados = alvo.Contexto.Dados, &campo = *alvo.Campo](const QString& texto) {
        // Blank text is no change: the counter keeps its value.
        if (texto.trimmed().isEmpty()) return campo.Valor();
        // Thousands dots are dropped, so "1.234" is read as 1234.
        const QString digitos = texto.trimmed().remove('.');
        // A negative number is handed over as empty text, to be judged as no number at all. The
        // dereference below counts on this check having stopped whatever cannot be converted.
        ValidaInteiro(digitos.startsWith('-') ? QString() : digitos, campo.Titulo());
        dados.DefineAgora(campo, *InteiroDoTexto(digitos));
        return campo.Valor();
    });
}

void regras::HorarioDoBackup(const TAlvoDaRegra& alvo) {
    // The hour is what stands before the colon, so "00:30" clears the field just as empty text
    // does.
    alvo.Campo->AoDigitar = [](const QString& texto) -> TValor {
        // Hour 00 is how the settings say "no backup".
        if (texto.section(':', 0, 0).toInt() == 0) return {};
        // A bare hour is completed before it is read: "7" becomes "7:00".
        const auto hora = THora::DeTexto((texto.contains(':') ? texto : texto + ":00").toStdString());
        // At "24:00" it would never be made.
        Exige(hora && hora->Hora() < 24, ", [" + texto + "] não é um horário válido !!!");
        return *hora;
    };
    // Delete switches the backup off after a confirmation, and stores that at once. With the field
    // already empty nothing is asked.
    AoTeclar(alvo.Controle, Qt::Key_Delete, [alvo] {
        if (!alvo.Campo->Vazio() && Confirma(", desliga o backup programado ?"))
            alvo.Contexto.Dados.DefineAgora(*alvo.Campo, {});
    });
}

void regras::TiposDePreco(const TAlvoDaRegra& alvo) {
    LeCom(alvo, [](const QString& texto) {
        // "135" passes and "16" is refused. Empty text passes too, since `all_of` holds for no
        // characters.
        Exige(std::ranges::all_of(texto, [](QChar c) { return c >= '1' && c <= '5'; }),
              ", só pode ser preenchido com os número 1 ou 2 ou 3 ou 4 ou 5 !!!");
        return texto;
    });
}

void regras::TiposDeLancamento(const TAlvoDaRegra& alvo) {
    static_cast<TCombo*>(alvo.Controle)->DefineItens(QStringList{""} + Lancamento::Todos);
}

void regras::TipoDeOficina(const TAlvoDaRegra& alvo) {
    // The choice is stored as soon as it is made, without waiting for the page to be saved.
    alvo.Campo->AoDigitar = [alvo](const QString& tipo) {
        alvo.Contexto.Dados.DefineAgora(*alvo.Campo, tipo);
        return tipo;
    };
    // The pictures are matched to the radio's items by position, so this list must keep the order
    // of the catalogue's options and have no more names than there are options.
    for (int i = 0; const char* figura : {"carro", "impressora", "micro", "celular", "fax", "moto", "refrigera"}) {
        QAbstractButton* botao = static_cast<TRadio*>(alvo.Controle)->Item(i++);
        botao->setIcon(QPixmap(CaminhoPrograma(QString("bmp/%1.bmp").arg(figura))));
        botao->setIconSize({32, 32});
    }
}

void regras::RotuloDoImposto(const TAlvoDaRegra& alvo) {
    // The label bears the text that the field holds, or the field's title while it is empty. It is
    // set again after each save, so that a new name shows without reopening the page.
    const auto carregaLabelImposto = [rotulo = RotuloDe(alvo.Controle), campo = alvo.Campo] {
        rotulo->setText(campo->Vazio() ? campo->Titulo() : campo->Texto());
    };
    AoMostrar(alvo.Controle, carregaLabelImposto);
    alvo.Contexto.DepoisDeSalvar += carregaLabelImposto;
}

void regras::SoSupervisor(const TAlvoDaRegra& alvo) {
    // Decided once, when the rule is applied; a later change of user does not alter a page already
    // built.
    if (UsuarioSupervisor()) return;
    dynamic_cast<TControleDeDados&>(*alvo.Controle).DefineSomenteLeitura(true);
    alvo.Controle->setToolTip("Só um supervisor altera a conta de e-mail da firma");
}

void regras::TabelaDaGrade(const TAlvoDaRegra& alvo) {
    // The last character of the column picks the table: a name that ends in "2" opens
    // "gradedesc2", under the right "gradedesc2ver".
    const auto abre = [edit = alvo.Controle, tabela = "gradedesc" + alvo.Campo->Nome().right(1)] {
        Navegacao.AbrirTabelaPorNome({.Tabela = tabela, .Direito = tabela + "ver", .Controle = edit});
    };
    LigaRotulo(alvo.Controle, abre);
    AoF3(alvo.Controle, abre, "tabela");
}

void regras::NumeroDaMaquina(const TAlvoDaRegra& alvo) {
    // `Descarrega` comes before the dialog and `Rele` after it, so that the page shows "configgrl"
    // as it stands once the dialog is closed.
    const auto abre = [&dados = alvo.Contexto.Dados] {
        dados.Descarrega();
        EscolherMaquina();
        dados.Rele("configgrl");
    };
    LigaRotulo(alvo.Controle, abre)->setObjectName("LbNumeroMaquina");
    AoF3(alvo.Controle, abre, "micro");
}

void regras::ConfigurarCarne(const TAlvoDaRegra& alvo) {
    AoClicar(alvo.Controle, Navegacao.AbreDefinicaoCarne);
}

void regras::PastaDasFotos(const TAlvoDaRegra& alvo) {
    AoClicar(alvo.Controle, [alvo] {
        // The rule belongs to a button, so the field is looked up by name at each click.
        TCampo& campo = alvo.Contexto.Dados["configpet"]["caminhofotoexame"];
        const QString pasta =
            EscolhePasta(alvo.Controle, "Informe a pasta onde serão armazenadas as fotos", campo.Texto());
        // Giving up leaves the folder as it was. `Define` changes the field, without the
        // `DefineAgora` that the contracts' folder goes through.
        if (!pasta.isEmpty()) TAjustes::Define(campo, pasta);
    });
}

void regras::PastaDosContratos(const TAlvoDaRegra& alvo) {
    AoClicar(alvo.Controle, [alvo] {
        TCampo& campo = alvo.Contexto.Dados["configpomero"]["pastaarquivoservidor"];
        const QString pasta =
            EscolhePasta(alvo.Controle, "Informe a pasta onde serão armazenadas os contratos", campo.Texto());
        if (!pasta.isEmpty()) alvo.Contexto.Dados.DefineAgora(campo, pasta);
    });
}

QWidget* paineis::SenhaQuilar(TContextoAjustes& contexto, const QString&) {
    auto* senha = new TEdit({.Tamanho = 20, .Senha = true});
    senha->setObjectName("SenhaQuilar");
    // The edit is bound to no column: what is typed goes to `SenhaQuilar` of the settings.
    senha->AoAlterar += [senha, &contexto] { contexto.Dados.SenhaQuilar = senha->Texto(); };
    // Runs at the start and after each save. The stored password is not put on the screen; the
    // placeholder tells whether there is one.
    const auto limpa = [senha, &contexto] {
        senha->Limpa();
        senha->setPlaceholderText(contexto.Dados["configgrl"]["quilarsenha"].Vazio() ? "" : "já definida");
    };
    limpa();
    contexto.DepoisDeSalvar += limpa;
    return TItem("Senha", senha).Controle;
}

}  // namespace torvic
