#include "config/maquina/escolher_maquina.h"

#include <QLabel>
#include <QPushButton>
#include <QToolButton>

#include "common/dialogs/f3.h"
#include "common/sessao/listas.h"
#include "config/maquina/registro_maquinas.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/conexoes.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

TCombo* ComboDe(const QString& caracteres) {
    return new TCombo({.Itens = caracteres.split("", Qt::SkipEmptyParts), .Largura = 6});
}

class TFrmEscolherMaquina : public TForm {
public:
    TFrmEscolherMaquina()
        : TForm(" Definir número da máquina.  [ Atualmente = " + Variaveis.CodigoMaquina + " ]", "FrmEscolherMaquina") {
        MontaBarra();
        MontaGrade();
        Monta({Linha({{"Letra", CbLetra},
                      {"Número", CbNumero},
                      Botao("&Siga", "siga", [this] { BtSigaClick(); }),
                      Mola(),
                      Legenda("Serial deste micro = " + Variaveis.IdentidadeMaquina)}),
               LbMaquina, grade_});
        AoTeclar(CbLetra, Qt::Key_Return, [this] { CbNumero->Vazio() ? Foco(CbNumero) : BtSigaClick(); });
        AoTeclar(CbNumero, Qt::Key_Return, [this] { BtSigaClick(); });
        DefineTamanho(860, 460);
        MontaIndice("maquina");
    }

private:
    void MontaBarra() {
        Barra()->Adiciona("&Salvar", "gravar", [this] { maquinas_.Grava(); });
        Barra()->Adiciona("Cance&Lar", "cancelar", [this] { maquinas_.Cancela(); });
        Barra()->Adiciona("&Excluir", "excluir", [this] { BtExcluirClick(); });
        Barra()->Separa();
        Barra()->Adiciona("Criar tabelas temporárias para máquina em foco", "refresh", [this] { BtRecriarClick(); });
        Barra()->ADireita();
        Barra()->Adiciona("Sair (esc)", "saida", [this] { close(); });
        // Two captions have the letter S: it saves while there is something to save.
        Atalho(Qt::ALT | Qt::Key_S, [this] { maquinas_.EmEdicao() ? maquinas_.Grava() : BtSigaClick(); });
    }

    void MontaGrade() {
        for (const char* campo : {"maquina", "numeroserie", "data", "operador"}) maquinas_[campo].SomenteLeitura = true;
        maquinas_.AntesDeIncluir += Aborta;
        grade_ = new TGrade(maquinas_, {{"maquina", "Máquina"},
                                        {"numeroserie", "Serial", 40},
                                        {"empresa", "Empresa [F3]"},
                                        {"data", "Data", 0, "dd/mm/yy"},
                                        {"operador", "Usuário"}});
        grade_->setToolTip("Duplo click para escolher");
        grade_->AoClicarTitulo = [this](TCampo& campo) { MontaIndice(campo.Nome()); };
        AoDuploClique(grade_, [this] { EscolheDaGrade(); });
        AoF3(grade_, [this] { EscolheEmpresa(); });
    }

    void MontaIndice(const QString& campo) {
        maquinas_.Abre(TcDb->Rede, {.Tabela = "maquinarede", .Ordem = Identificador(campo)});
        grade_->DestacaColuna(campo);
        Conta();
    }

    void Conta() { LbMaquina->setText("Máquinas ativadas = " + QString::number(maquinas_.Total())); }

    QString CodigoEmFoco() const { return maquinas_["maquina"].Texto(); }

    void EscolheDaGrade() {
        if (CodigoEmFoco().isEmpty()) return;
        CbLetra->DefineTexto(CodigoEmFoco().left(1));
        CbNumero->DefineTexto(CodigoEmFoco().mid(1));
        BtSigaClick();
    }

    void EscolheEmpresa() {
        if (maquinas_.Vazio() || !grade_->NaColuna("empresa")) return;
        AjudaF3({.Titulo = "Empresas do Grupo",
                 .Tabela = "empresa",
                 .Colunas = {{"descricao"}},
                 .Campo = &maquinas_["empresa"]});
        maquinas_.Grava();
    }

    void BtSigaClick() {
        Exige(!CbLetra->Vazio(), ", defina primeiro a letra da máquina !!!", CbLetra);
        Exige(!CbNumero->Vazio(), ", defina primeiro o número da máquina !!!", CbNumero);
        const QString codigo = CbLetra->Texto() + CbNumero->Texto();
        const QString motivo = RegistraMaquina(codigo);
        Exige(motivo.isEmpty(), motivo, CbLetra);
        {
            const TCursorEspera espera;
            AdotaMaquina(codigo);
        }
        FechaPronta();
        if (Iguais(codigo, Variaveis.CodigoMaquina)) return;
        Mensagem({.Texto = ", este micro passa a ser a máquina [" + codigo +
                           "] no próximo início. Será necessário reiniciar o sistema !!!",
                  .Cor = Cores::Amarelo});
    }

    void BtExcluirClick() {
        Exige(!maquinas_.Vazio(), ", não existem dados para excluir !!!", grade_);
        if (!PodeExcluirMaquina(maquinas_["operador"].Texto())) {
            Mensagem({.Texto = ", você só tem direito a excluir máquinas com seu nome de usuário. Apenas o "
                               "Supervisor tem esse direito.",
                      .Cor = Cores::Amarelo,
                      .ControleFoco = grade_});
        }
        const QString codigo = CodigoEmFoco();
        if (Confirma(", deseja excluir a máquina [" + codigo +
                     "] ?\n\nPerdem-se as configurações dela, como o horário do backup programado.")) {
            if (CodigoMaquinaValido(codigo)) ApagaTabelasMaquina(codigo);
            maquinas_.Exclui();
            Conta();
        }
        Foco(grade_);
    }

    void BtRecriarClick() {
        // With nothing registered, the code in focus is the one in use.
        const QString codigo = maquinas_.Vazio() ? Variaveis.CodigoMaquina : CodigoEmFoco();
        if (Confirma(", deseja recriar todos os arquivos temporários para a máquina [" + codigo + "] ?") &&
            RecriaTabelasMaquina(codigo)) {
            Mensagem(
                {.Texto = ", todos os arquivos para máquina [" + codigo + "] foram criados !!!", .Cor = Cores::Verde});
        }
        Foco(grade_);
    }

    /// Work tables of the code in use come back empty, and one of them lists the user's companies.
    void Fechando() override {
        // The window closes even with the server away.
        Protege([] {
            MontaNomesTabelasMaquina();
            MontaEmpresasVisiveis();
        });
    }

    TDataset maquinas_;
    TCombo* CbLetra = ComboDe("abcdefghijklmnopqrstuvwxyz");
    TCombo* CbNumero = ComboDe("0123456789");
    QLabel* LbMaquina = Faixa();
    TGrade* grade_;
};

}  // namespace

void EscolherMaquina() {
    GaranteTabela("maquinarede");
    TFrmEscolherMaquina().Executa();
}

}  // namespace torvic
