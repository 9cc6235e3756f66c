#include "config/maquina/registro_maquinas.h"

#include <QScopeGuard>

#include "common/sessao/supervisor.h"
#include "core/avisos.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"
#include "db/acesso/tabelas.h"
#include "db/schema/declaracao.h"
#include "db/schema/maquina.h"
#include "db/schema/passagens.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr const char* TabelasComMaquina[] = {"transito",     "hstconta",
                                             "movihst",      "oshst",
                                             "bens",         "bensdet",
                                             "dethst",       "produtos",
                                             "matphst",      "prochst",
                                             "email",        "concluid",
                                             "andamhs",      "atendcli",
                                             "producao",     "prodhst",
                                             "lembrete",     "lembretehst",
                                             "posvenda",     "cozinha",
                                             "radiog",       "radioghst",
                                             "fotorad",      "fotoradhst",
                                             "radiogdt",     "radiogdthst",
                                             "prodthst",     "moviment",
                                             "movdet",       "sindicatoprocesso",
                                             "ulmioreceita", "grademovimento",
                                             "vendadet",     "osdet",
                                             "os",           "recpag",
                                             "andamat",      "sindicatodocumento",
                                             "venda",        "danfe",
                                             "serie",        "seriecp",
                                             "serievn",      "ittrans",
                                             "matprima",     "processo",
                                             "osdethst"};

/// The process works as workstation `codigo` while the result lives.
[[nodiscard]] auto ComoMaquina(const QString& codigo) {
    const QString anterior = Variaveis.CodigoMaquina;
    if (!DefineCodigoMaquina(codigo)) throw Erro("Máquina [" + codigo + "] inválida.");
    return qScopeGuard([anterior] {
        DefineCodigoMaquina(anterior);
        MostraAlerta({});
    });
}

void CriaConfiguracaoDaMaquina() {
    MostraAlerta("Criando estrutura da configuração...");
    GaranteTabela("configgrl");
    GaranteTabela("cfgrlblob");
    GravaSql({"update ? set numerocaixa=?", Identificador(Variaveis.NomeConfigGrl()), Variaveis.CodigoMaquina},
             TcDb->Local);
}

void CarimbaLinhasSemMaquina() {
    for (int feitas = 0; const char* tabela : TabelasComMaquina) {
        MostraAlerta(
            QString("Não Interrompa - %1/%2").arg(ZerosEsquerda(feitas++, 2)).arg(std::size(TabelasComMaquina)));
        if (!ColunaExiste(TcDb->Rede, tabela, "maquina")) continue;
        // A table that refuses is logged, and the others are still stamped.
        SePuder([&] {
            GravaSql({"update ? set maquina=? where maquina is null or maquina=''", Identificador(tabela),
                      Variaveis.CodigoMaquina});
        });
    }
}

bool EstruturaMaquina() {
    const auto andamento = [](const QString& titulo) {
        MostraAlerta(titulo + " [" + Variaveis.CodigoMaquina + "]");
        return [](const QString&, int, int) {};
    };
    QStringList falhas = EstruturaTabelas(TGrupoTabelas::Maq, andamento("Criando arquivos da máquina local"));
    falhas += EstruturaTabelas(TGrupoTabelas::Tmp, andamento("Criando arquivos temporários"));
    MostraAlerta({});
    return ConfereEstruturacao(falhas);
}

}  // namespace

QString RegistraMaquina(const QString& codigo) {
    const QString serial = Variaveis.IdentidadeMaquina;
    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim("maquinarede");
    if (const TResultado dono = LeSql({"select numeroserie from maquinarede where maquina=?", codigo}); !dono.Vazio()) {
        const QString outro = dono.Valor().Texto();
        if (outro == serial) return ", [" + codigo + "] já está definida para seu uso !!!";
        return ", essa máquina [" + codigo + "] já está sendo utilizada pelo serial [" + outro +
               "] impossível reutilizar !!!";
    }
    if (const TResultado atual = LeSql({"select maquina from maquinarede where numeroserie=?", serial});
        !atual.Vazio()) {
        return ", o serial desse micro já está utilizando a máquina [" + atual.Valor().Texto() +
               "] se quer trocar será necessário excluir primeiro para utilizar outra máquina !!!";
    }
    GravaSql({"insert into maquinarede (data,numeroserie,empresa,maquina,operador) values (?,?,?,?,?)",
              Variaveis.DataHoje, serial, Variaveis.EmpresaPadrao, codigo, Variaveis.UsuarioAtivo});
    transacao.Confirma();
    return {};
}

void AdotaMaquina(const QString& codigo) {
    const auto troca = ComoMaquina(codigo);
    GravaSql("drop table if exists maq", TcDb->Local);
    DeclaraTabela("maq");
    CriaConfiguracaoDaMaquina();
    MostraAlerta("Aguarde um instante - 01/49");
    CriaConfiguracao();
    CarimbaLinhasSemMaquina();
    EstruturaMaquina();
}

bool RecriaTabelasMaquina(const QString& codigo) {
    const auto troca = ComoMaquina(codigo);
    MostraAlerta("Definindo nome dos arquivos...");
    MontaNomesTabelasMaquina();
    CriaConfiguracaoDaMaquina();
    return EstruturaMaquina();
}

bool PodeExcluirMaquina(const QString& operador) {
    const auto normal = [](const QString& nome) { return MaiusculaSemAspas(TiraAcentos(nome)); };
    return UsuarioSupervisor() || normal(operador) == normal(Variaveis.UsuarioAtivo);
}

}  // namespace torvic
