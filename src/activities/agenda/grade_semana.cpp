/*
 * Shows a week with one row per person and time and a column per day. The rows themselves are in
 * `linhas_`; the dataset stores just an index into them, and texts, colours and LinhaAtual() are
 * looked up through it. The two therefore have to change together: Exibe empties the dataset,
 * replaces the rows and lets MontaPrincipal fill it again. Sorting rearranges the indices and
 * leaves `linhas_` as it is.
 */
#include "activities/agenda/grade_semana.h"

#include "activities/agenda/termos.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {
namespace {

// The position in this list is the day counted from Monday, the same number that indexes `Dias`.
// Both lists must keep that order.
const QStringList CamposDosDias{"CliSeg", "CliTer", "CliQua", "CliQui", "CliSex", "CliSab", "CliDom"};
const QStringList NomesDosDias{"Seg ", "Ter ", "Qua ", "Qui ", "Sex ", "Sáb ", "Dom "};

int DiaDoCampo(const TCampo* campo) {
    // indexOf gives -1 for the columns of person and time, which callers take as no day.
    return campo ? static_cast<int>(CamposDosDias.indexOf(campo->Nome())) : -1;
}

}  // namespace

TGradeDaSemana::TGradeDaSemana() {
    agendaTmp_.Acrescenta("indice", TTipoValor::Inteiro).Visivel = false;
    // The function is captured by copy because the dataset calls it long after the constructor has
    // returned.
    const auto coluna = [this](const QString& campo, const QString& titulo,
                               std::function<QString(const TLinhaDaSemana&)> texto) {
        agendaTmp_
            .Calcula(campo, TTipoValor::Texto,
                     [this, texto](const TRegistro& linha) { return texto(linhas_.at(linha["indice"].Inteiro())); })
            .Rotulo = titulo;
    };
    coluna("vendedor", TermosDaAgenda().ColunaVendedor, &TLinhaDaSemana::Vendedor);
    coluna("hora", "Hora", [](const TLinhaDaSemana& linha) {
        return linha.Inicio.Vazia() ? QString() : FormataData("hh:nn", linha.Inicio);
    });
    for (int dia = 0; dia < DiasDaSemana; ++dia)
        coluna(CamposDosDias[dia], NomesDosDias[dia], [dia](const auto& linha) { return linha.Dias[dia].Cliente; });
    // Whose row it is at which time, since a visit booked above moves it.
    agendaTmp_
        .Calcula("recno", TTipoValor::Inteiro,
                 [this](const TRegistro& registro) {
                     // The index would not do: when a visit is booked above, row 4 becomes row 5,
                     // while person and time stay the same.
                     const TLinhaDaSemana& linha = linhas_.at(registro["indice"].Inteiro());
                     return TValor(qint64(qHashMulti(0, linha.Vendedor, linha.Inicio.Hora.EmSegundos())));
                 })
        .Visivel = false;
    agendaTmp_.AbreEmMemoria();

    Liga(agendaTmp_);
    setObjectName("DbgAgenda");
    SomenteLeitura = true;
    // One share for each visible column: 17 for the person, 6 for the time and seven times 11 for
    // the days, 100 in all.
    DefineProporcoes({17, 6, 11, 11, 11, 11, 11, 11, 11});
    DestacaColuna(ordem_);
    AoPintar = std::bind_front(&TGradeDaSemana::DbgAgendaDrawColumnCell, this);
    AoClicarTitulo = [this](TCampo& campo) {
        ordem_ = campo.Nome();
        MontaPrincipal();
    };
}

void TGradeDaSemana::Exibe(TData dia, std::vector<TLinhaDaSemana> linhas) {
    // Copied before the rows are replaced, so that its person and time can be sought among the new
    // ones.
    const TLinhaDaSemana anterior = LinhaAtual() ? *LinhaAtual() : TLinhaDaSemana();
    segunda_ = SegundaDaSemana(dia);
    // Wednesday, 15 May 2024 is two days after its Monday and selects CliQua. Sunday the 12th
    // comes one day before the Monday shown, and the -1 is raised to 0.
    const bool mesmoDia = dia == std::exchange(dia_, dia);
    // A Sunday shows the week after it.
    const QString coluna = mesmoDia && CampoAtual() ? CampoAtual()->Nome() : CamposDosDias[std::max(dia - segunda_, 0)];
    // The rows on show point into `linhas_`.
    agendaTmp_.AbreEmMemoria();
    linhas_ = std::move(linhas);
    for (int i = 0; i < DiasDaSemana; ++i) agendaTmp_[CamposDosDias[i]].Rotulo = NomesDosDias[i] + Texto(segunda_ + i);
    MontaPrincipal();
    const auto localiza = [&](bool naHora) {
        return agendaTmp_.Localiza([&](const TRegistro& registro) {
            const TLinhaDaSemana& linha = linhas_[registro["indice"].Inteiro()];
            return linha.Vendedor == anterior.Vendedor && (!naHora || linha.Inicio.Hora == anterior.Inicio.Hora);
        });
    };
    // The free week of whoever just got a visit has the visit's hour now.
    if (!localiza(true)) localiza(false);
    SelecionaColuna(coluna);
}

void TGradeDaSemana::MontaPrincipal() {
    const auto congelada = agendaTmp_.CongelaControles();
    agendaTmp_.AbreEmMemoria();
    for (std::size_t indice = 0; indice < linhas_.size(); ++indice) {
        agendaTmp_.Inclui();
        agendaTmp_["indice"] = indice;
        agendaTmp_.Grava();
    }
    // The order by person is the one in which the rows were handed over, so it needs no sorting.
    if (ordem_ != "vendedor") agendaTmp_.Ordena(ordem_);
    agendaTmp_.Primeiro();
    DestacaColuna(ordem_);
}

int TGradeDaSemana::DiaAtual() const {
    return DiaDoCampo(CampoAtual());
}

// The pointer goes into `linhas_` and must not be kept across a call of Exibe.
const TLinhaDaSemana* TGradeDaSemana::LinhaAtual() const {
    return agendaTmp_.Vazio() ? nullptr : &linhas_.at(agendaTmp_["indice"].Inteiro());
}

int TGradeDaSemana::TotalDeVisitas() const {
    int total = 0;
    // Days without a visit have a Recno of 0. A row with visits on two days has five of them, and
    // 7 - 5 adds 2.
    for (const TLinhaDaSemana& linha : linhas_)
        total += DiasDaSemana - static_cast<int>(std::ranges::count(linha.Dias, 0, &TVisitaDaSemana::Recno));
    return total;
}

void TGradeDaSemana::DbgAgendaDrawColumnCell(const TRegistro& linha, const TCampo& campo, TCelula& celula) const {
    if (campo.Nome() == "vendedor") celula.Fundo = Cores::SomenteLeitura;
    const int dia = DiaDoCampo(&campo);
    if (dia < 0) return;
    const TVisitaDaSemana& visita = linhas_.at(linha["indice"].Inteiro()).Dias[dia];
    // Concluded comes first, so a visit that is also confirmed gets the colour of a concluded one.
    // The confirmed colour also requires a client's name in the cell.
    if (visita.Concluida) {
        celula.Fundo = CorDeConcluida;
        celula.Cor = Cores::Preto;
    } else if (visita.Confirmada && !visita.Cliente.isEmpty()) {
        celula.Fundo = CorDeConfirmada;
        celula.Cor = Cores::Branco;
    }
}

}  // namespace torvic
