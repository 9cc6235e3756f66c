#include <algorithm>

#include "common/chaves/interruptores.h"
#include "common/clientes/clientes.h"
#include "core/mensagem.h"
#include "core/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/pesquisa.h"
#include "db/log.h"
#include "platform/dataset/dataset.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

constexpr char TextosCopiados[] =
    "fantasia nome atividade extra1 extra2 ciente empresa apelido tipocli planosaude indicacao historico identidade "
    "cpf aniversario cgc inscricaoestadual celular facebook twitter whatsapp endereco numero bairro codigo cidade uf "
    "estado cep foneresidencial fonecomercial fax email emailconfirmadoquem email1 email1confirmadoquem vendedor "
    "inscricaomunicipal";
constexpr const char* DatasCopiadas[] = {"nascimento", "emailconfirmadoquando", "email1confirmadoquando"};

// Placeholders such as "isento" and 000.000.000-00 are no document.
bool TemDocumento(const TRegistro& prospecto, const QString& campo) {
    return std::ranges::any_of(prospecto[campo].Texto(), [](QChar c) { return c >= '1' && c <= '9'; });
}

QStringList Pendencias(const TRegistro& prospecto) {
    QStringList pendencias;
    const auto exige = [&](const QString& rotulo) { pendencias << AvisoDeObrigatorio(rotulo); };
    if (!TemDocumento(prospecto, "cpf") && !TemDocumento(prospecto, "cgc")) {
        if (ConfigAtiva("ClienteCpfObriga")) exige("CPF");
        if (ConfigAtiva("ClienteCnpjObriga")) exige("CNPJ");
    }
    if (prospecto["empresa"].Vazio()) pendencias << ", empresa não pode ficar em branco !!!";
    for (const TObrigatorio& item : ObrigatoriosDoCliente()) {
        if (!item.DoProspecto || (item.SoComCnpj && prospecto["cgc"].Vazio())) continue;
        if (ConfigAtiva(item.Interruptor) && prospecto[item.Campo].Vazio()) exige(item.Rotulo);
    }
    return pendencias;
}

QStringList Repetido(const TRegistro& prospecto) {
    QStringList campos{"fantasia"};
    if (TemDocumento(prospecto, "cpf") && !ConfigAtiva("clientepermitecpfigual")) campos << "cpf";
    if (TemDocumento(prospecto, "cgc") && !ConfigAtiva("clientepermitecnpjigual")) campos << "cgc";
    for (const QString& campo : campos) {
        const QString valor = prospecto[campo].Texto();
        if (Existe("cliente", campo, valor)) {
            return {", [" + valor + "] já cadastrado em cliente !!!"};
        }
    }
    return {};
}

bool IncluiCliente(const TRegistro& prospecto) {
    // The lock of `ProximoId`.
    const TTrava trava(TcDb->Rede, "id_cliente");
    TSql insercao{"insert into cliente set id_cliente=?,ativo='S',clientedesde=?",
                  UltimoRegistro("cliente", "id_cliente") + 1, Variaveis.DataHoje};
    for (const QString& campo : QString(TextosCopiados).split(' ')) {
        insercao += {",?=?", Identificador(campo), prospecto[campo].Nulo() ? TValor("") : prospecto[campo]};
    }
    for (const char* campo : DatasCopiadas) insercao += {",?=?", Identificador(campo), prospecto[campo]};
    return ExecutaSql(insercao, TcDb->Rede, {.Mostra = false});
}

}  // namespace

bool ConverteClientePotencial(const TRegistro& prospecto) {
    QStringList recusas = Pendencias(prospecto);
    if (recusas.isEmpty()) recusas = Repetido(prospecto);
    for (const QString& recusa : recusas) Adverte(recusa);
    if (!recusas.isEmpty() || !IncluiCliente(prospecto)) return false;
    GravaLog("Cenversão",
             "Conversão de Cliente Potencial [" + prospecto["fantasia"].Texto() + "] em Cliente Definitivo.");
    return true;
}

}  // namespace torvic
