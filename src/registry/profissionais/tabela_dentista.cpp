/*
 * Builds the register of professionals on `TCadastro`, with pages for the personal data, the
 * working week and the slots of one day, and a command that makes the slots of a period. The first
 * two pages edit `Ficha`, while the third reads the slots into `horarios_` through
 * `ListaHorarios`, called when the day changes, when a row is shown and after slots are made.
 * `GeraHorarios` reads the week from the database and not from the fields, so the command is
 * enabled only for a saved row.
 */
#include "registry/profissionais/tabela_dentista.h"

#include "common/chaves/direitos.h"
#include "common/pessoal/pessoal.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/conexoes.h"
#include "platform/quantos.h"
#include "platform/texto.h"
#include "platform/widgets/grade.h"
#include "registry/base/semana.h"
#include "registry/profissionais/horarios.h"
#include "registry/profissionais/regras_dentista.h"

namespace torvic {
namespace {

// Used for the grid, the search hint and the label of the field, so that the three agree.
QString Conselho() {
    return ClinicaMedica() ? "CRM" : "CRO";
}

/// Asks for the period of the slots.
class TPeriodoDosHorarios : public TForm {
public:
    // Proposes one month from today. The dates are public because `GerarClick` reads them after
    // the dialog closes.
    explicit TPeriodoDosHorarios(const QString& nome) : TForm("Gerar horários") {
        Inicio->DefineData(Variaveis.DataHoje);
        Fim->DefineData(Variaveis.DataHoje.MaisMeses(1));
        Monta({Faixa(nome), Linha({{"De", Inicio}, {"Até", Fim}, Mola()}),
               Nota("Os horários livres do período são refeitos. Os que têm paciente ficam.")});
        Rodape()->Adiciona("&Gerar", "siga", [this] {
            // The period is checked while the dialog is still open, so that wrong dates can be
            // corrected in place.
            RecusandoEm(this, [this] { ConferePeriodo(Inicio->Data(), Fim->Data()); });
            accept();
        });
        Rodape()->AdicionaSaida();
    }

    TEditData* const Inicio = ComNome("inicio", new TEditData);
    TEditData* const Fim = ComNome("fim", new TEditData);
};

}  // namespace

TTabelaDentista::TTabelaDentista()
    : TCadastro(
          {.Titulo = ClinicaMedica() ? "Médicos" : "Dentistas",
           .Nome = "TabelaDentista",
           .Regras = RegrasDeDentista(),
           .Direitos = {TemDireito("dentistaincluir"), TemDireito("dentistaalterar"), TemDireito("dentistaexcluir")},
           .Busca = {.Tabela = "dentista",
                     .Chave = "nome",
                     .Colunas = "cro,demissao>0 inativo",
                     .Nomes = {"especialidade"},
                     .Numeros = {"cro", "cpf", "residencialtelefone", "comercialtelefone"}},
           .Colunas = {{"nome", "Nome"}, {"cro", Conselho()}},
           .DicaBusca = "Nome, especialidade, " + Conselho() + ", CPF ou telefone"}) {
    gerar_ = AdicionaComando(
        "Gerar &horários", "agenda", [this] { GerarClick(); }, "Criar os horários de um período a partir da semana");
    PermiteBotao(gerar_, TemDireito("dentistaalterar"));
    // `ListaHorarios` uses `dia_` and `resumo_`, which are null until `MontaHorarios` has run, so
    // no row may be shown before these calls.
    MontaDados();
    MontaSemana();
    MontaHorarios();
}

void TTabelaDentista::EditarDentista() {
    if (TemDireito("dentistaver", true)) Edita<TTabelaDentista>({});
}

void TTabelaDentista::MontaDados() {
    const TCamposFicha& c = Campos;
    // Both addresses share this layout, and `tipo` is the start of the column names: "residencial"
    // gives `residencialcep`, "comercial" gives `comercialcep`. A new address column must
    // therefore exist under both.
    const auto endereco = [&](const QString& titulo, const QString& tipo) {
        return Grupo(titulo, {Linha({c.Texto("Endereço", tipo + "endereco", 2), c.Livre("Telefone", tipo + "telefone"),
                                     c.Livre("Fax", tipo + "fax")}),
                              c.Localidade(tipo + "bairro", tipo + "cidade", tipo + "uf", tipo + "cep")});
    };
    AdicionaPagina("Dados",
                   {Linha({c.Texto("Nome", "nome", 2), c.Edit(Conselho(), "cro", {.Largura = 13, .Maiusculas = true}),
                           c.Lista("Especialidade", "especialidade", {"espdente", "descricao"}), c.Empresa()}),
                    Linha({c.Documento("cpf", TDocumentoFiscal::Cpf), c.Texto("Identidade", "identidade"),
                           c.Data("Nascimento", "nascimento"), c.Data("Demissão", "demissao"),
                           c.Numero("Comissão (%)", "comissao")}),
                    Linha({c.Livre("E-mail", "email", 2), c.Texto("E-mail confirmado por", "emailconfirmadoquem"),
                           c.Edit("Confirmado em", "emailconfirmadoquando", {.Largura = 16})}),
                    endereco("Residência", "residencial"), endereco("Consultório", "comercial")});
}

void TTabelaDentista::MontaSemana() {
    // These three helpers each make a control bound to the column they are given, and name it
    // after that column.
    const auto hora = [this](const QString& campo) { return ComNome(campo, new TEdit(Ficha, campo, {.Largura = 5})); };
    const auto intervalo = [this](const QString& campo) {
        const QStringList minutos{"", "15", "30", "45", "60", "75", "90", "105", "130", "145", "160", "175", "190"};
        return ComNome(campo, new TCombo(Ficha, campo, {.Itens = minutos, .Largura = 3}));
    };
    const auto cadeiras = [this](const QString& campo) {
        return ComNome(campo, new TEditNumero(Ficha, campo, {.Casas = 0, .Largura = 3}));
    };
    std::vector<TTurnoDaSemana> turnos;
    // The names must match those that `SomaPeriodo` reads. For the morning "man" and "ini" make
    // "manini", which there follows the prefix of the day. A period added to `PeriodosDoDia` shows
    // up here by itself, but needs its columns in `dentista`.
    for (const auto& [infixo, nome] : PeriodosDoDia) {
        turnos.push_back({nome,
                          {{infixo + "ini", "Início", hora},
                           {infixo + "fim", "Fim", hora},
                           {infixo + "int", "Intervalo", intervalo},
                           {infixo + "cad", "Cadeiras", cadeiras}}});
    }
    AdicionaPagina("Semana",
                   {QuadroDaSemana(Ficha, turnos),
                    Nota("O intervalo entre as consultas é em minutos. Depois de mudar a semana, grave e gere "
                         "os horários de novo.")});
}

void TTabelaDentista::MontaHorarios() {
    dia_ = ComNome("dia", new TEditData);
    // The day is set before the signal is connected, because `ListaHorarios` would write to
    // `resumo_`, which is still null here.
    dia_->DefineData(Variaveis.DataHoje);
    Conecta(dia_, &QLineEdit::textChanged, [this] { ListaHorarios(); });
    // The page only shows the slots; they are made by `GerarClick`.
    horarios_.SomenteLeitura = true;
    auto* grade = ComNome("horarios", new TGrade(horarios_, {{"data", "Hora", 0, "hh:nn"},
                                                             {"paciente", "Paciente", 30},
                                                             {"motivo", "Motivo"},
                                                             {"telefone", "Telefone"},
                                                             {"quemgerou", "Quem Gerou"},
                                                             {"datahoragerou", "Gerado em", 0, "dd/mm/yy hh:nn"}}));
    grade->SomenteLeitura = grade->LinhaInteira = true;
    resumo_ = Legenda();
    AdicionaPagina("Horários", {Linha({{"Dia", dia_}, resumo_, Mola()}), grade});
}

void TTabelaDentista::GerarClick() {
    TPeriodoDosHorarios periodo(Ficha["nome"].Texto());
    if (!periodo.Executa()) return;
    const TData inicio = periodo.Inicio->Data();
    // The row is identified by its record number, and the name given to the dialog is only for
    // display.
    const int gerados = RecusandoEm(Paginas, [&] { return GeraHorarios(Ficha.Recno(), inicio, periodo.Fim->Data()); });
    dia_->DefineData(inicio);
    // `textChanged` is not sent when the day was already on display, so the new slots would not
    // appear without this call.
    ListaHorarios();
    Foco(dia_);
    Informa(", " + Quantos(gerados, "horário gerado", "horários gerados") + " !!!");
}

void TTabelaDentista::ListaHorarios() {
    // The list is emptied before the tests below, so that leaving early does not keep another
    // professional's slots on the screen.
    horarios_.Fecha();
    resumo_->clear();
    const TData dia = dia_->Data();
    // A row that is still being inserted has no slots yet.
    if (dia.Vazia() || Ficha.Vazio() || Ficha.Incluindo()) return;
    // Slots are stored under the saved name, so a name that is being changed in the field would
    // find none.
    horarios_.Abre(TcDb->Rede, HorariosDoDia(Ficha["nome"].ValorAnterior().Texto(), dia));
    resumo_->setText(DiaDaSemana(dia).Nome + ": " + Quantos(horarios_.Total(), "horário", "horários"));
}

// The command follows both the state of the row and the user's right. While a row is being edited
// the list is left as it is, since it depends on the stored name.
void TTabelaDentista::Exibiu() {
    gerar_->setEnabled(Gravado() && TemDireito("dentistaalterar"));
    if (Ficha.Estado() != TEstadoDataset::Editando) ListaHorarios();
}

}  // namespace torvic
