/*
 * Hands the lower layers the functions that they call without including the headers of the windows
 * behind them. A caller goes through a member of `Navegacao`, as the scheduled backup does with
 * `BackupGenerico`, and lands in the registry, finance, activity or maintenance code named here.
 * Where the signatures agree the function is stored as it is; elsewhere a small lambda or one of
 * the two helpers adapts arguments and result. The table is filled by a single assignment, which
 * has to happen before the first call through it.
 */
#include "app/navegacao.h"

#include "activities/agenda/agenda_visita.h"
#include "activities/estatistica/velocidade.h"
#include "activities/organizador/organizador.h"
#include "activities/vinculos/acesso_modulo.h"
#include "app/guia/guia.h"
#include "common/chaves/sincronia.h"
#include "common/dialogs/calendario.h"
#include "common/servicos/downloads.h"
#include "common/servicos/internet.h"
#include "core/navegacao.h"
#include "db/log.h"
#include "db/periodicas.h"
#include "db/schema/declaracao.h"
#include "finance/boletos/boletos_avulsos.h"
#include "finance/carne/define_carne.h"
#include "finance/comissao/comissao.h"
#include "finance/condicoes/pagamento_venda.h"
#include "finance/contas/cpr_contas.h"
#include "finance/vinculos/documentos_avulsos.h"
#include "maintenance/backup/backup_arq.h"
#include "maintenance/correio/email_enviar.h"
#include "maintenance/etiquetas/configuracao_etiqueta.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/clientes/vida_cliente.h"
#include "registry/empresas/escolher_empresa.h"
#include "registry/fornecedores/cadastro_fornecedor.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "registry/profissionais/tabela_dentista.h"
#include "registry/prospectos/cliente_potencial.h"
#include "registry/telefones/agenda.h"
#include "tables/abertura.h"

namespace torvic {
namespace {

// Takes a temporary, so that each choice gets a window object of its own, which lives until the
// call ends. The callers decide the company and the right through the constructor they use;
// `titulo` stays 0 for those that have none to pass.
TClienteEscolhido EscolheCliente(TVidaCliente&& vida, const QString& cliente, qint64 titulo = 0) {
    const QString fantasia = vida.VidaMostrar(cliente, titulo);
    // The company is asked of the same object, and only after `VidaMostrar` has returned a name.
    // With an empty name the result is a default `TClienteEscolhido`, so callers can tell that
    // nothing was chosen.
    return fantasia.isEmpty() ? TClienteEscolhido() : TClienteEscolhido{fantasia, vida.EmpresaDoEscolhido()};
}

/// Opens that registry, and returns the name that was saved there.
template <auto Edita>
QString NomeGravado(const TAberturaCadastro& abertura) {
    // The editing function is a template argument, so each registry gets a plain function of its
    // own that fits the hook. Just the name is passed on; whatever else the registry returns is
    // dropped here. `EditarDentista` is stored without this adapter.
    return Edita(abertura).Nome;
}

}  // namespace

// Assigning the table replaces it whole: a hook set earlier by other code would be lost, and one
// not named below goes back to its default.
void PreencheNavegacao() {
    InstalaCalendario();
    // Designated initializers must follow the order in which the members are declared, so a new
    // hook goes here at the same place as in the struct. The lambdas capture nothing and make
    // their windows at the time of the call. Mind the sense of `SemInternet`: it is the negation
    // of `InternetAtiva`, true when there is no connection.
    Navegacao = {
        .GravaLog = [](const QString& operacao, const QString& detalhe) { GravaLog(operacao, detalhe); },
        .DeclaraTabelaAusente = DeclaraTabelaAusente,
        .SincronizaChavesDaRede = AtualizaCfBlob,
        .SincronizaChavesDaMaquina = AtualizaCfGrlBlob,
        .ParaTimers = ParaTimers,
        .AbreAjuda =
            [](const QString& topico, const QString& arquivo) {
                // This calls the free function, not the hook of the same name. When it reports
                // that it opened nothing, the guide is shown at the same topic, and `arquivo`
                // plays no further part.
                if (!AbreAjuda(topico, arquivo)) MostraGuia(topico);
            },
        .SemInternet = [] { return !InternetAtiva(); },

        .AbrirTabelaPorNome = AbrirTabelaPorNome,
        .EditarTabela = EditarTabela,
        .AbrirDocumentoVinculado = AbrirDocumentoVinculado,

        .EditarCliente = NomeGravado<TCadastroCliente::EditarCliente>,
        .EditarFornecedor = NomeGravado<TCadastroFornecedor::EditarFornecedor>,
        .EditarClientePotencial = NomeGravado<TClientePotencial::EditarCliente>,
        .EditarFuncionario = NomeGravado<TCadastroVendedor::EditarFuncionario>,
        .EditarDentista = TTabelaDentista::EditarDentista,
        .VidaMostrar = [](const QString& cliente, const QString& empresa,
                          qint64 titulo) { return EscolheCliente(TVidaCliente(empresa), cliente, titulo); },
        .EscolheClienteDaAtividade =
            [](const QString& cliente, const QString& empresa) {
                // The right "Liberar cliente na consulta feita pelas atividades".
                return EscolheCliente(TVidaCliente(empresa, "ebfffxjdtqrnxqexszn"), cliente);
            },
        .EscolheClientePotencial =
            [](const QString& nome) { return TVidaCliente(TTipoVida::Potenciais).VidaMostrar(nome); },
        .EscolheEmpresa = [](const QString& proposta) { return TFrmEscolherEmpresa().AtivarEmpresa(proposta); },
        .AgendaDeTelefones = TAgenda::Abre,

        .AbrirContas = AbreContas,
        .EmiteDocumento = EmiteDocumento,
        .ImprimeBoletos = ImprimeBoletosAvulsos,
        .LancaPagamentoDeAtividade = LancaPagamentoDeAtividade,
        .TemOutraComissao = TemOutraComissao,
        .AbreDefinicaoCarne = AbreDefinicaoCarne,

        .AbreOrganizador = TOstrelaOrganizerGestaoAtividade::MostraTela,
        .AgendaExecutar = TAgendaVisita::AgendaExecutar,
        .EstatisticaDeAtividades = [] { AbreUnico<TTcVelocidade>(); },
        .VerificarModulos = VerificarModulos,

        .CriarEmailUnico = TFormEmailEnviar::CriarEmailUnico,
        .CriarEmail = TFormEmailEnviar::CriarEmail,
        .ConfigurarEtiqueta = TConfiguracaoEtiqueta::ConfigurarEtiqueta,
        .BackupGenerico = TBackupArq::BackupGenerico,
    };
}

}  // namespace torvic
