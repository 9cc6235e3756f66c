/*
 * Gives the register its rules for `dentista`: the checks on a row, the tables that refer to it by
 * name and the cleaning up after a deletion. Slots are split by their state: a booked one counts
 * as a reference to the professional, while free ones are listed under `Padroes` and deleted once
 * no row has the name.
 */
#include "registry/profissionais/regras_dentista.h"

#include "common/pessoal/pessoal.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"
#include "registry/base/conferencias.h"
#include "registry/base/semana.h"
#include "registry/profissionais/horarios.h"

namespace torvic {
namespace {

// Builds one reference for each weekday's table, all under the same condition.
std::vector<TReferencia> Horarios(const TSql& condicao) {
    std::vector<TReferencia> referencias;
    for (const TDiaDaSemana& dia : Semana) referencias.push_back({dia.Tabela, "dentista", condicao});
    return referencias;
}

void Confere(TDataset& ficha, TDataHora agora) {
    ConfereEmpresa(ficha);
    ConfereDocumento(ficha["cpf"], TDocumentoFiscal::Cpf);
    ConfereNascimento(ficha["nascimento"], agora.Data);
    for (const char* campo : {"residencialcep", "comercialcep"}) ConfereCep(ficha[campo]);
    ConfereEmail(ficha["email"]);
    ConfereFaixa(ficha["comissao"], "a comissão", 0, 100);
    ConfereSemana(ficha);
}

// The name is not used, since the tables to look in are the same for every professional.
std::vector<TReferencia> Referencias(const QString&) {
    return Horarios(HorarioMarcado) +
           EmTabelas("dentista", "cliente agnhst espera radiog radioghst radiogdt radiogdthst") +
           EmTabelas("dentistaresponsavel", "radiog radioghst") + EmTabelas("dentistaoutro", "radiog radioghst") +
           EmTabelas("dentistaconvidado", "radiogdt radiogdthst");
}

void Excluiu(const TLinha& antes) {
    const QString nome = antes["nome"].Texto();
    // Slots are tied to the name and not to the record number, so another row with the same name
    // still needs them.
    if (Existe("dentista", "nome", nome)) return;
    for (const TDiaDaSemana& dia : Semana) {
        GravaSql({"delete from ? where dentista=? and ?", Identificador(dia.Tabela), nome, TSql(HorarioLivre)});
    }
}

}  // namespace

TRegrasCadastro RegrasDeDentista() {
    return {.Tabela = "dentista",
            .Chave = "nome",
            .RotuloChave = "Nome",
            .ColunaId = "id_dentista",
            .Assunto = ClinicaMedica() ? "médico" : "dentista",
            .Confere = Confere,
            .Referencias = Referencias,
            .Padroes = Horarios(HorarioLivre),
            .Excluiu = Excluiu};
}

}  // namespace torvic
