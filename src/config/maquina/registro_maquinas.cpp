#include "config/maquina/registro_maquinas.h"

#include <QScopeGuard>

#include "common/sessao/supervisor.h"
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
#include "platform/widgets/progresso/trabalho_longo.h"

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
    return qScopeGuard([anterior] { DefineCodigoMaquina(anterior); });
}

void CriaConfiguracaoDaMaquina() {
    const TTrabalhoLongo trabalho("Criando estrutura da configuração...", TTrabalhoLongo::Inteiro);
    GaranteTabela("configgrl");
    GaranteTabela("cfgrlblob");
    GravaSql({"update ? set numerocaixa=?", Identificador(Variaveis.NomeConfigGrl()), Variaveis.CodigoMaquina},
             TcDb->Local);
}

/// A million titles take a while, and whoever saves one meanwhile waits for a lot of them at most.
void CarimbaLinhas(const TSql& tabela) {
    constexpr int PorComando = 10'000;
    const TSql semMaquina = "(maquina is null or maquina='')";
    for (qint64 feitas = 0;;) {
        const qint64 ultima = LeSql({"select coalesce(max(recno),0) from (select recno from ? where recno>? and ? "
                                     "order by recno limit ?) lote",
                                     tabela, feitas, semMaquina, PorComando})
                                  .Valor()
                                  .Inteiro();
        if (ultima == 0) return;
        GravaSql({"update ? set maquina=? where recno>? and recno<=? and ?", tabela, Variaveis.CodigoMaquina, feitas,
                  ultima, semMaquina});
        feitas = ultima;
    }
}

void CarimbaLinhasSemMaquina() {
    TTrabalhoLongo trabalho("Não Interrompa", TTrabalhoLongo::Inteiro);
    for (int feitas = 0; const char* tabela : TabelasComMaquina) {
        trabalho.Avanca(feitas++, std::ssize(TabelasComMaquina));
        if (!ColunaExiste(TcDb->Rede, tabela, "maquina")) continue;
        // A table that refuses is logged, and the others are still stamped.
        SePuder([&] { CarimbaLinhas(Identificador(tabela)); });
    }
}

bool EstruturaMaquina() {
    const QStringList daMaquina = EstruturaTabelas(TGrupoTabelas::Maq);
    return ConfereEstruturacao(daMaquina + EstruturaTabelas(TGrupoTabelas::Tmp));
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
    GravaSql({"insert into maquinarede (data,numeroserie,empresa,maquina,operador) values (curdate(),?,?,?,?)", serial,
              Variaveis.EmpresaPadrao, codigo, Variaveis.UsuarioAtivo});
    transacao.Confirma();
    return {};
}

void AdotaMaquina(const QString& codigo) {
    const auto troca = ComoMaquina(codigo);
    GravaSql("drop table if exists maq", TcDb->Local);
    DeclaraTabela("maq");
    CriaConfiguracaoDaMaquina();
    CriaConfiguracao();
    CarimbaLinhasSemMaquina();
    EstruturaMaquina();
}

bool RecriaTabelasMaquina(const QString& codigo) {
    const auto troca = ComoMaquina(codigo);
    MontaNomesTabelasMaquina();
    CriaConfiguracaoDaMaquina();
    return EstruturaMaquina();
}

bool PodeExcluirMaquina(const QString& operador) {
    const auto normal = [](const QString& nome) { return MaiusculaSemAspas(TiraAcentos(nome)); };
    return UsuarioSupervisor() || normal(operador) == normal(Variaveis.UsuarioAtivo);
}

}  // namespace torvic
