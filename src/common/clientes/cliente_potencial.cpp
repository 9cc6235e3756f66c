/*
 * Turns a prospect into a client in two stages. The blank fields are checked first on the record
 * the window holds; if nothing is missing, `Converte` locks, looks for an existing client, reads
 * the stored row again and copies that one. Contacts, visits and activities then pass to the new
 * id before the prospect is deleted. A refusal travels as text, and an empty text means success.
 */
#include <algorithm>

#include "common/atividades/transacao.h"
#include "common/chaves/interruptores.h"
#include "common/clientes/clientes.h"
#include "common/clientes/referencias.h"
#include "common/numeracao/codigos.h"
#include "common/sessao/alcance.h"
#include "core/conversao/documentos.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"
#include "db/log.h"
#include "platform/dataset/dataset.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// The list is split at single spaces and each name serves as a column of both tables. A line must
// therefore end in a space before the next one, or two names would run together. A null in these
// columns is stored as an empty text.
constexpr char TextosCopiados[] =
    "fantasia nome atividade extra1 extra2 ciente empresa apelido tipocli planosaude indicacao historico identidade "
    "cpf aniversario cgc inscricaoestadual celular facebook twitter whatsapp endereco numero bairro codigo cidade uf "
    "estado cep foneresidencial fonecomercial fax email emailconfirmadoquem email1 email1confirmadoquem vendedor "
    "inscricaomunicipal referencia pais";
// Copied as they are, so a null stays null instead of becoming an empty text that is no date or
// id.
constexpr const char* OutrosCopiados[] = {"id_pais", "nascimento", "emailconfirmadoquando", "email1confirmadoquando"};

// Placeholders such as "isento" and 000.000.000-00 are no document.
bool TemDocumento(const TRegistro& prospecto, const QString& campo) {
    return std::ranges::any_of(prospecto[campo].Texto(), [](QChar c) { return c >= '1' && c <= '9'; });
}

QStringList Pendencias(const TRegistro& prospecto) {
    QStringList pendencias;
    const auto exige = [&](const QString& rotulo) { pendencias << AvisoDeObrigatorio(rotulo); };
    // One document is enough: a prospect with a CNPJ is not asked for a CPF, whatever the switches
    // say. With neither, both may be demanded.
    if (!TemDocumento(prospecto, "cpf") && !TemDocumento(prospecto, "cgc")) {
        if (ConfigAtiva("ClienteCpfObriga")) exige("CPF");
        if (ConfigAtiva("ClienteCnpjObriga")) exige("CNPJ");
    }
    if (prospecto["empresa"].Vazio()) pendencias << ", empresa não pode ficar em branco !!!";
    for (const TObrigatorio& item : ObrigatoriosDoCliente()) {
        // Fields asked of full clients alone are passed over, and the state and city registrations
        // count only when the CNPJ field is filled.
        if (!item.DoProspecto || (item.SoComCnpj && prospecto["cgc"].Vazio())) continue;
        if (ConfigAtiva(item.Interruptor) && prospecto[item.Campo].Vazio()) exige(item.Rotulo);
    }
    return pendencias;
}

/// The refusal of a prospect who is a client already; empty when there is none.
QString Repetido(const TRegistro& prospecto) {
    const auto aviso = [&](const char* campo) {
        return ", [" + prospecto[campo].Texto() + "] já cadastrado em cliente !!!";
    };
    if (Existe("cliente", "fantasia", prospecto["fantasia"].Texto())) return aviso("fantasia");
    // The filter of the accounts finds a client by it.
    if (!prospecto["codigo"].Vazio() && Existe("cliente", "codigo", prospecto["codigo"].Texto()))
        return aviso("codigo");
    // Each document has its own switch that allows repetition, so a shared CPF may pass while a
    // shared CNPJ is refused.
    for (const auto& [campo, permite] :
         {std::pair{"cpf", "clientepermitecpfigual"}, {"cgc", "clientepermitecnpjigual"}}) {
        // Punctuation is taken off the stored value too, so 123.456.789-09 in one record meets
        // 12345678909 in the other.
        const TSql mesmosDigitos{"replace(replace(replace(?,'.',''),'-',''),'/','')=?", Identificador(campo),
                                 SemPontuacao(prospecto[campo].Texto())};
        // `TemDocumento` keeps blank and placeholder values out of the search, where they would
        // match any client who has the same filler.
        if (TemDocumento(prospecto, campo) && !ConfigAtiva(permite) && Existe("cliente", mesmosDigitos))
            return aviso(campo);
    }
    return {};
}

void IncluiCliente(const TLinha& prospecto, qint64 id) {
    // The `set` form of the insert lets the loops below append further pairs. Among sellers of the
    // same name the lowest id is taken; a blank seller name finds none and leaves `id_vendedor`
    // null.
    TSql insercao{
        "insert into cliente set id_cliente=?,ativo='S',clientedesde=curdate(),atualizado=now(),"
        "id_vendedor=(select min(id_vendedor) from vendedor where nome=? and nome<>''),"
        "limitecredito=?",
        id, prospecto["vendedor"], LimiteInicialDeCredito()};
    for (const QString& campo : QString(TextosCopiados).split(' ')) {
        insercao += {",?=?", Identificador(campo), prospecto[campo].Nulo() ? TValor("") : prospecto[campo]};
    }
    for (const char* campo : OutrosCopiados) insercao += {",?=?", Identificador(campo), prospecto[campo]};
    GravaSql(insercao);
}

/// Returns the refusal, if any.
QString Converte(const TRegistro& prospecto) {
    const QString nome = prospecto["fantasia"].Texto();
    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim(TravaDasAtividades);
    // Its lock keeps other workstations from saving a client or a prospect meanwhile.
    const qint64 id = ProximoId(transacao, "cliente", "id_cliente");
    // Checked once the locks are held, so that no other workstation can save the same name between
    // this test and the insert. Returning here skips `Confirma`, and nothing has been written yet.
    if (const QString recusa = Repetido(prospecto); !recusa.isEmpty()) return recusa;
    // The name is part of the condition, so a prospect renamed elsewhere is not found and is
    // refused, instead of being converted under a name the user did not see.
    const TSql este{"recno=? and fantasia=?", prospecto["recno"], nome};
    // The window may still show the former name of the seller or the company.
    const TResultado guardado = LeSql({"select * from clipot where ? for update", TSql(este).E(Visiveis("clipot"))});
    if (guardado.Vazio()) {
        return ", [" + nome + "] foi alterado ou excluído em outra estação !!!";
    }
    // The stored row is copied, not the window's record, which may be out of date.
    IncluiCliente(guardado.Primeira(), id);
    MoveRegistros({.Origem = "clipotcontato",
                   .Destino = "contat",
                   .Condicao = {"fantasia=?", nome},
                   .Trocas = {{"id_cliente", {"?", id}}}});
    // Relies on `Repetido` having refused a name that a client already has, since it claims rows
    // by name alone.
    AssumeVisitasEAtividades(nome, id);
    GravaSql({"delete from clipot where recno=?", prospecto["recno"]});
    GravaLog("Cenversão", "Conversão de Cliente Potencial [" + nome + "] em Cliente Definitivo.");
    transacao.Confirma();
    return {};
}

}  // namespace

bool ConverteClientePotencial(const TRegistro& prospecto) {
    QStringList recusas = Pendencias(prospecto);
    if (recusas.isEmpty()) recusas << Converte(prospecto);
    // Success leaves one empty text in the list. Without this line it would be shown as a message
    // and the result would be false.
    recusas.removeAll(QString());
    for (const QString& recusa : recusas) Adverte(recusa);
    return recusas.isEmpty();
}

}  // namespace torvic
