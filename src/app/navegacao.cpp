#include "app/navegacao.h"

#include "activities/agenda/agenda_visita.h"
#include "activities/estatistica/velocidade.h"
#include "activities/organizador/organizador.h"
#include "activities/vinculos/acesso_modulo.h"
#include "common/chaves/sincronia.h"
#include "common/dialogs/calendario.h"
#include "common/servicos/downloads.h"
#include "common/servicos/internet.h"
#include "core/navegacao.h"
#include "db/log.h"
#include "db/periodicas.h"
#include "finance/boletos/boletos_avulsos.h"
#include "finance/carne/define_carne.h"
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

void PreencheNavegacao() {
    InstalaCalendario();
    LigaSincroniaDeChaves();

    Navegacao.GravaLog = [](const QString& operacao, const QString& detalhe) { GravaLog(operacao, detalhe); };
    Navegacao.ParaTimers = ParaTimers;
    Navegacao.AbreAjuda = [](const QString&, const QString& arquivo) { AbreAjuda(arquivo); };
    Navegacao.InternetAtiva = [] { return InternetAtiva(); };

    Navegacao.AbrirTabelaPorNome = AbrirTabelaPorNome;
    Navegacao.EditarTabela = EditarTabela;
    Navegacao.AbrirDocumentoVinculado = AbrirDocumentoVinculado;

    Navegacao.EditarCliente = TCadastroCliente::EditarCliente;
    Navegacao.EditarFornecedor = TCadastroFornecedor::EditarFornecedor;
    Navegacao.EditarClientePotencial = TClientePotencial::EditarCliente;
    Navegacao.EditarFuncionario = TCadastroVendedor::EditarFuncionario;
    Navegacao.EditarDentista = TTabelaDentista::EditarDentista;
    Navegacao.VidaMostrar = [](const QString& cliente, const QString& empresa) {
        return TVidaCliente(empresa).VidaMostrar(cliente);
    };
    Navegacao.EscolheClienteDaAtividade = [](const QString& cliente) {
        // No right has this name, so the release is always asked for.
        return TVidaCliente({}, "ebfffxjdtqrnxqexszn").VidaMostrar(cliente);
    };
    Navegacao.EscolheClientePotencial = [](const QString& nome) {
        return TVidaCliente(TTipoVida::Potenciais).VidaMostrar(nome);
    };
    Navegacao.EscolheEmpresa = [](const QString& proposta) { return TFrmEscolherEmpresa().AtivarEmpresa(proposta); };
    Navegacao.AgendaDeTelefones = TAgenda::Abre;

    Navegacao.AbrirContas = AbreContas;
    Navegacao.EmiteDocumento = EmiteDocumento;
    Navegacao.ImprimeBoletos = ImprimeBoletosAvulsos;
    Navegacao.LancaPagamentoDeAtividade = LancaPagamentoDeAtividade;
    Navegacao.AbreDefinicaoCarne = AbreDefinicaoCarne;

    Navegacao.AbreOrganizador = TOstrelaOrganizerGestaoAtividade::MostraTela;
    Navegacao.AgendaExecutar = TAgendaVisita::AgendaExecutar;
    Navegacao.EstatisticaDeAtividades = [] { AbreUnico<TTcVelocidade>(); };
    Navegacao.VerificarModulos = VerificarModulos;

    Navegacao.CriarEmailUnico = TFormEmailEnviar::CriarEmailUnico;
    Navegacao.CriarEmail = TFormEmailEnviar::CriarEmail;
    Navegacao.ConfigurarEtiqueta = TConfiguracaoEtiqueta::ConfigurarEtiqueta;
    Navegacao.BackupGenerico = TBackupArq::BackupGenerico;
}

}  // namespace torvic
