#include "registry/ponto/batida.h"

#include "common/pessoal/pessoal.h"
#include "common/sessao/senha_do_usuario.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "platform/sql/transacao.h"
#include "platform/system/maquina.h"
#include "platform/texto.h"
#include "registry/base/regras.h"

namespace torvic {
namespace {

constexpr int LarguraDoMicro = 50;

bool NoMesmoMinuto(const TValor& batida, THora hora) {
    return !batida.Nulo() && batida.Hora().EmSegundos() / 60 == hora.EmSegundos() / 60;
}

}  // namespace

TSql DiaEmBranco() {
    QStringList horas{"horaextraprevistainicio", "horaextraprevistafim"};
    for (const QString& batida : Batidas) horas << batida << "correcao" + batida;
    return {"coalesce(?) is null and coalesce(motivo,'')='' and coalesce(ocorrencia,'')=''", Identificadores(horas)};
}

bool MicroBatePonto() {
    QStringList micros;
    for (const QString& linha : Configuracoes.PontoSerial) micros << linha.trimmed();
    micros.removeAll("");
    return micros.isEmpty() || micros.contains(Variaveis.IdentidadeMaquina, Qt::CaseInsensitive);
}

TLinha IdentificaFuncionario(const QString& apelido, const QString& senha) {
    ExigeNoCampo(!apelido.trimmed().isEmpty(), "apelido", "Escolha o funcionário !!!");
    const TResultado pessoa = LeSql(
        {"select recno,apelido,direitosenha,demissao,registrapontoeletronico from vendedor where apelido=? order by "
         "recno",
         apelido});
    ExigeNoCampo(!pessoa.Vazio(), "apelido", "[" + apelido + "] não está cadastrado !!!");
    ExigeNoCampo(ConfereERenovaSenha(senha, pessoa[0]), "senha", apelido + ", sua senha não confere, verifique !!!");
    ExigeNoCampo(pessoa[0]["demissao"].Data().Vazia(), "apelido", "[" + apelido + "] está demitido !!!");
    return pessoa[0];
}

TBatida BatePonto(const QString& apelido, const QString& senha) {
    ExigeNoCampo(MicroBatePonto(), "apelido", "Este micro não está autorizado a registrar o ponto !!!");
    const TLinha pessoa = IdentificaFuncionario(apelido, senha);
    ExigeNoCampo(pessoa["registrapontoeletronico"].Texto() == "S", "apelido",
                 "[" + apelido + "] não registra ponto eletrônico !!!");

    TTransacao transacao(TcDb->Rede);
    transacao.TravaAteOFim("ponto");
    LeRelogio(TcDb->Rede);
    TBatida batida{.Momento = Variaveis.DataHoraHoje, .DoDia = {}};
    const auto [hoje, agora] = batida.Momento;
    MontaArquivoPonto(pessoa["apelido"].Texto(), hoje, hoje);
    const TLinha dia =
        LeSql({"select * from ponto where usuario=? and data=? order by recno for update", apelido, hoje}).Primeira();
    for (const QString& coluna : Batidas) {
        ExigeNoCampo(!NoMesmoMinuto(dia[coluna], agora), "apelido",
                     apelido + ", seu ponto já foi registrado neste minuto !!!");
        batida.DoDia.push_back(dia[coluna]);
    }
    const auto livre = std::ranges::find_if(batida.DoDia, &TValor::Nulo);
    ExigeNoCampo(livre != batida.DoDia.end(), "apelido",
                 apelido + ", os quatro pontos de hoje já foram registrados !!!");
    *livre = agora;
    GravaSql({"update ponto set ?=?,micro=? where recno=?", Identificador(Batidas[livre - batida.DoDia.begin()]), agora,
              NomeDoMicro().left(LarguraDoMicro), dia["recno"]});
    transacao.Confirma();
    return batida;
}

void ExcluiPonto(const QString& apelido) {
    if (Existe("ponto", TSql{"usuario=? and not (?)", apelido, DiaEmBranco()})) {
        throw TErro("Impossível excluir. Registro usado em Ponto Eletrônico !!!");
    }
    GravaSql({"delete from ponto where usuario=? and ?", apelido, DiaEmBranco()});
}

void EsqueceDiasPrevistos(const QString& apelido) {
    GravaSql({"delete from ponto where usuario=? and data>=curdate() and ?", apelido, DiaEmBranco()});
}

}  // namespace torvic
