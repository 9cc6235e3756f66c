/*
 * Shows the contact data of a visit's client or prospect in read-only fields. ExibeCliente and
 * ExibePotencial pick the table and the condition, Exibe stores both, and Le reads at most one row
 * into the dataset behind the fields. Because table and condition are kept, `alcance_` can have
 * the same person read again later. What the user may read is added at each reading and is not
 * part of the stored condition.
 */
#include "activities/agenda/dados_cliente.h"

#include "activities/agenda/termos.h"
#include "common/clientes/telefones.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "db/acesso/datasets.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

TDadosDoVisitado::TDadosDoVisitado() {
    const TTermosDaAgenda termos = TermosDaAgenda();
    // Worked out from the home number and the mobile, and shown by the field of the same name
    // below.
    clienteDisplay_.Calcula("fonesparticulares", TTipoValor::Texto, [](const TRegistro& cliente) -> TValor {
        const auto texto = [&](const char* campo) { return cliente[campo].Texto(); };
        return JuntaPreenchidos({PrimeiroNumero({texto("foneresidencial")}), CelularDe(texto)}, " / ");
    });
    const auto dado = [this](const QString& rotulo, const char* campo, int peso = 2) {
        auto* edit = new TEdit(clienteDisplay_, campo, {.SomenteLeitura = true});
        // Tab passes over these fields, but a click still reaches them, so that their text can be
        // selected and copied.
        edit->setFocusPolicy(Qt::ClickFocus);
        return TItem(rotulo, edit, peso);
    };
    Encaixa(this, Grupo(termos.DadosDoCliente,
                        {Linha({dado("Contato", "apelido"), dado("Telefone Comercial", "fonecomercial"),
                                dado("Fone Residencial / Celular", "fonesparticulares"), dado("Fax", "fax"),
                                dado("E-mail", "email", 3)}),
                         Linha({dado("Endereço", "endereco", 4), dado("Número", "numero", 1), dado("Bairro", "bairro"),
                                dado("Cidade", "cidade"), dado("Estado", "estado"), dado("Referência", "referencia")}),
                         Linha({dado("Ramo de Atividade", "atividade"), dado("Tipo Cliente", "tipocli"),
                                dado(termos.Identidade, "identidade"),
                                dado(PrimeiroPreenchido({Configuracoes.ClienteExtra1, "Extra 1"}), "extra1"),
                                dado(PrimeiroPreenchido({Configuracoes.ClienteExtra2, "Extra 2"}), "extra2"),
                                dado("Código", "codigo", 1)})}));
}

bool TDadosDoVisitado::ExibeCliente(const QString& nome, qint64 id) {
    TSql condicao{"fantasia=?", nome};
    // While that one is hidden from the user, nobody else of the name takes their place.
    if (id > 0) condicao.E({"id_cliente=?", id});
    return Exibe("cliente", condicao);
}

void TDadosDoVisitado::ExibePotencial(const QString& nome) {
    Exibe("clipot", {"fantasia=?", nome});
}

bool TDadosDoVisitado::Exibe(const QString& tabela, const TSql& condicao) {
    tabela_ = tabela;
    // An empty name must find nobody, not the rows that have an empty name themselves. The user's
    // restriction is left out here because Existe has to find hidden rows too.
    condicao_ = TSql("fantasia<>''").E(condicao);
    Le();
    // One that the user may not see is nobody else all the same.
    return !clienteDisplay_.Vazio() || Existe(tabela, condicao_);
}

void TDadosDoVisitado::Le() {
    // `alcance_` may ask for a reading before anybody was shown.
    if (tabela_.isEmpty()) return;
    // The restriction goes into a copy, as E changes the object it is called on and the member
    // would otherwise grow with every reading.
    LeEmMemoria(clienteDisplay_, {"select * from ? where ? order by fantasia limit 1", Identificador(tabela_),
                                  TSql(condicao_).E(Legiveis(tabela_))});
}

}  // namespace torvic
