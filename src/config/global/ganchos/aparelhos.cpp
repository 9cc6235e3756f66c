// The scale, the serial barcode reader and the cash desk's beeps.

#include <QApplication>
#include <QDataStream>
#include <QSerialPort>

#include <cmath>
#include <numbers>

#include "config/global/ganchos/ganchos.h"
#include "core/estado/configuracoes.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/processo.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

// One serial setting of the scale: its column, its label, the name of its control and the choices
// of each family. The panel pairs these rows with its combos by position.
struct TParametroSerial {
    const char *Coluna, *Rotulo, *Nome;
    /// Items separated by "|", and the one that is restored. A family without items hides the list.
    struct TFamilia {
        // Both are null for a family that lacks the setting, as Toledo does for the stop bits, and
        // the panel tests for that.
        const char *Itens, *Padrao;
    } Filizola, Toledo;
};

// clang-format off
constexpr TParametroSerial ParametrosDaBalanca[] = {
    {"balancabaudrate", "Velocidade", "ComboBaudrate",
     {"0 - cbr1200|1 - cbr2400|2 - cbr4800|3 - cbr9600|4 - cbr14400|5 - cbr19200|6 - cbr38400|7 - cbr56000|8 - cbr57600",
      "3 - cbr9600"},
     {"0 - 2400|1 - 4800|2 - 9600", "0 - 2400"}},
    {"balancadatabits", "Bits de dados", "ComboDataBits",
     {"0 - da4|1 - da5|2 - da6|3 - da7|4 - da8", "4 - da8"},
     {"0 - 7|1 - 8", "1 - 8"}},
    {"balancaparity", "Paridade", "ComboParidade",
     {"0 - paNone|1 - paOdd|2 - paEven|3 - paMark|4 - paSpace", "0 - paNone"},
     {"0 - Nula|1 - Impar|2 - Par|3 - Espaço", "0 - Nula"}},
    {"balancastopbits", "Bits de parada", "ComboStopBits",
     {"0 - sb10|1 - sb15|2 - sb20", "0 - sb10"},
     {}},
};

// The leading "|" yields an empty first item, so that the model can be left blank.
constexpr char ModelosDeBalanca[] =
    "|C&F P15|Elgin Genérica|Filizola BP15|Filizola BPS15|Filizola Genérica|Filizola MF-C 30|LucasTec Genérica|"
    "Magellan Genérica|Magna Genérica|Toledo|Toledo Genérica|Toledo Prix 3|Toledo Prix 4|Urano Genérica";
// clang-format on

class TPainelBalanca : public QWidget {
public:
    // Builds one combo for each row of `ParametrosDaBalanca`, in the same order, because `Lista`
    // and `Restaura` find a combo's row by counting.
    explicit TPainelBalanca(TDataset& maquina)
        : CbBalanca(new TCombo(maquina, "balanca", {.Itens = QString(ModelosDeBalanca).split('|')})) {
        CbBalanca->setObjectName("CbBalanca");
        TItens parametros;
        for (const TParametroSerial& parametro : ParametrosDaBalanca) {
            combos_.push_back(new TCombo(maquina, parametro.Coluna));
            combos_.back()->setObjectName(parametro.Nome);
            parametros.emplace_back(parametro.Rotulo, combos_.back());
        }
        Encaixa(this, Coluna({Linha({{"Modelo", CbBalanca},
                                     {"Porta", new TEdit(maquina, "portabalanca", {.Largura = 6})},
                                     Botao("&Restaurar Padrão", "refresh", [this] { Restaura(); }),
                                     Mola()}),
                              Colunas(4, parametros)}));
        // Filizola's items go in first, so that the combos have a list even when no family's rule
        // holds. The families that apply then replace it. No defaults are restored here, only when
        // the model changes or the button is pressed.
        Lista(&TParametroSerial::Filizola);
        for (const TFamilia familia : Familias()) Lista(familia);
        // The new family's items are listed before its defaults are set, so that each default is
        // already among the items.
        CbBalanca->AoAlterar += [this] {
            for (const TFamilia familia : Familias()) Lista(familia);
            Restaura();
        };
    }

private:
    using TFamilia = TParametroSerial::TFamilia TParametroSerial::*;

    /// Those whose rules hold now; the last one wins.
    std::vector<TFamilia> Familias() const {
        std::vector<TFamilia> familias;
        if (CbBalanca->Texto() == "Filizola BP15" || Configuracoes.Balanca == "Filizola MF-C 30")
            familias.push_back(&TParametroSerial::Filizola);
        // This matches "Toledo" as well as "Toledo Prix 3". When neither test holds the result is
        // empty, and the loops over it leave both items and values as they were.
        if (CbBalanca->Texto().contains("Toledo")) familias.push_back(&TParametroSerial::Toledo);
        return familias;
    }

    // Walks the combos and the table in step. The index advances before the `continue`, so a
    // hidden combo does not shift the rows of those after it.
    void Lista(TFamilia familia) {
        for (int i = 0; TCombo * combo : combos_) {
            const char* texto = (ParametrosDaBalanca[i++].*familia).Itens;
            combo->setVisible(texto);
            if (!texto || !combo->Campo()) continue;
            const QStringList itens = QStringList{""} + QString(texto).split('|');
            // "4 - paSpace" is one letter longer than its column.
            QStringList valores = itens;
            // Only the stored values are cut, and the items on show stay whole: with a column of
            // ten characters, "4 - paSpace" is shown and "4 - paSpac" is stored.
            for (QString& valor : valores) valor.truncate(combo->Campo()->Tamanho());
            combo->DefineItens(itens, valores);
        }
    }

    void Restaura() {
        for (const TFamilia familia : Familias()) {
            for (int i = 0; TCombo * combo : combos_) {
                // A null default is skipped, so after a change to a Toledo model the hidden stop
                // bits keep their value.
                if (const char* padrao = (ParametrosDaBalanca[i++].*familia).Padrao) combo->DefineTexto(padrao);
            }
        }
    }

    TCombo* CbBalanca;
    // In the order of `ParametrosDaBalanca`; adding or moving a row there needs no change here,
    // but the combos must not be reordered alone.
    std::vector<TCombo*> combos_;
};

/// "com1" is the first serial port; any other name is that of a device.
QString NomeDaPorta(const QString& porta) {
    // "COM3" gives 3 and so "ttyS2". For "com0", or when no number follows "com", the result is 0
    // or less and the name is used as typed.
    const int numero = porta.startsWith("com", Qt::CaseInsensitive) ? porta.mid(3).toInt() : 0;
    return numero > 0 ? "ttyS" + QString::number(numero - 1) : porta;
}

// Closes the port first, so that the test can be repeated with other settings. A setting that is
// blank or outside the accepted values is not applied, and the port keeps the one it had.
void AbreLeitor(QSerialPort& porta, const TDataset& maquina) {
    porta.close();
    porta.setPortName(NomeDaPorta(maquina["leitorporta"].Texto().trimmed()));
    if (const int taxa = maquina["leitorbaudrate"].Texto().toInt(); QList{1200, 2400, 4800, 9600}.contains(taxa))
        porta.setBaudRate(taxa);
    // The enumerators of `DataBits` have the numbers 5 to 8 as their values, so the cast is valid
    // within this range.
    if (const int bits = maquina["leitordatabits"].Texto().toInt(); bits >= 5 && bits <= 8)
        porta.setDataBits(static_cast<QSerialPort::DataBits>(bits));
    // Linux has one setting for one and a half and for two.
    if (const QString parada = maquina["leitorstopbits"].Texto(); !parada.isEmpty())
        porta.setStopBits(parada == "1" ? QSerialPort::OneStop : QSerialPort::TwoStop);
    Exige(porta.open(QIODevice::ReadOnly),
          ", não foi possível abrir a porta [" + maquina["leitorporta"].Texto() + "] do leitor !!!");
}

/// A sine wave, as a WAV file of 16 bits.
QByteArray Tom(qint64 hertz, qint64 milissegundos) {
    constexpr quint32 Taxa = 44100;
    // 500 milliseconds give 44100 * 500 / 1000 = 22050 samples.
    const auto amostras = static_cast<quint32>(Taxa * milissegundos / 1000);
    QByteArray wav;
    QDataStream saida(&wav, QIODevice::WriteOnly);
    // WAV numbers are little-endian, whereas `QDataStream` writes big-endian unless told
    // otherwise.
    saida.setByteOrder(QDataStream::LittleEndian);
    saida.writeRawData("RIFF", 4);
    // This size leaves out the first 8 of the 44 header bytes, hence 36, plus 2 bytes a sample:
    // 44136 for 22050 samples.
    saida << 36 + 2 * amostras;
    saida.writeRawData("WAVEfmt ", 8);
    // The stream writes as many bytes as each type has, so the casts fix the layout: a block of 16
    // bytes, PCM, one channel, the rate, 88200 bytes a second, 2 bytes a sample and 16 bits.
    saida << quint32(16) << quint16(1) << quint16(1) << Taxa << 2 * Taxa << quint16(2) << quint16(16);
    saida.writeRawData("data", 4);
    saida << 2 * amostras;
    // The peak of 12000 stays well inside the 16-bit range, so the cast cannot overflow.
    for (quint32 i = 0; i < amostras; ++i)
        saida << static_cast<qint16>(12000 * std::sin(2 * std::numbers::pi * double(hertz * i) / Taxa));
    return wav;
}

// The duration is held between 0 and 10 seconds, which bounds the file at 882044 bytes. The same
// file is rewritten for each beep, and each further way of sounding it is tried only when the one
// before could not be started.
void Apita(qint64 hertz, qint64 milissegundos) {
    const QString arquivo = PreparaCaminho("tmp/beep.wav");
    GravaArquivo(arquivo, Tom(hertz, std::clamp<qint64>(milissegundos, 0, 10000)));
    if (!IniciaPrograma("paplay", {arquivo}) && !IniciaPrograma("aplay", {"-q", arquivo})) QApplication::beep();
}

}  // namespace

QWidget* paineis::Balanca(TContextoAjustes& contexto, const QString&) {
    return new TPainelBalanca(contexto.Dados["configgrl"]);
}

QWidget* paineis::TesteDoLeitor(TContextoAjustes& contexto, const QString&) {
    auto* resultado = new TEdit;
    resultado->setObjectName("CxCfEdResultadoTesteLeitor");
    // The port stays open for as long as the form.
    auto* porta = new QSerialPort(resultado);
    Conecta(static_cast<QIODevice*>(porta), &QIODevice::readyRead, [=] {
        // One scan may arrive in several pieces, so each piece is joined to the text already there
        // before `Digitos` goes over the whole, padding included.
        resultado->DefineTexto(Digitos(resultado->Texto() + QString::fromLatin1(porta->readAll())).leftJustified(50));
    });
    const auto testa = [=, &dados = contexto.Dados] {
        TDataset& maquina = dados["configgrl"];
        maquina.Descarrega();
        // Just the changed fields whose names begin with "leitor" are stored at once; other
        // pending changes of the machine are not touched by the test.
        for (TCampo* campo : maquina.Campos()) {
            if (campo->Nome().startsWith("leitor", Qt::CaseInsensitive) && campo->Alterado())
                dados.DefineAgora(*campo, campo->Valor());
        }
        // A refusal in here ends the test, so the text that says the port is open appears only
        // after it was opened.
        AbreLeitor(*porta, maquina);
        resultado->setPlaceholderText("Porta aberta: passe um código de barras no leitor");
    };
    return Linha({Botao("Testar Leitor", "play", testa), {"Resultado do teste", resultado}});
}

// `produto` is part of the column names: "pesavel" gives "beepprodutopesavelfrequencia" and
// "beepprodutopesavelduracao".
QWidget* paineis::Som(TContextoAjustes& contexto, const QString& produto) {
    TDataset& maquina = contexto.Dados["configgrl"];
    const bool pesavel = produto == "pesavel";
    auto* frequencia = new TEdit(maquina, "beepproduto" + produto + "frequencia");
    auto* duracao = new TEdit(maquina, "beepproduto" + produto + "duracao");
    NomeiaTopicos({{duracao, pesavel ? "DbPesavel" : "DbNaoPesavel"}});
    const auto testa = [=, &maquina] {
        maquina.Descarrega();
        // The values come from the fields and not from the stored settings, so a sound can be
        // tried before saving.
        Apita(frequencia->Campo()->Inteiro(), duracao->Campo()->Inteiro());
    };
    return Grupo(pesavel ? "Produto pesável" : "Produto não pesável",
                 {Linha({{"Frequência (faixa 300 a 8000 Hz)", frequencia},
                         {"Duração (1000 = 1 segundo)", duracao},
                         Botao("Testar som", "play", testa)})});
}

}  // namespace torvic
