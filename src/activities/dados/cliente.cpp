/*
 * Looks up the contact of a client or prospect by trade name, and checks that a name may still be
 * used for an activity. The contact queries share LeContato and differ in whether the user's
 * reading rights are added to the condition. The two Exige functions ask different questions:
 * whether the name is still registered, and whether the user may see a record of that name.
 */
#include "activities/dados/cliente.h"

#include "common/sessao/alcance.h"
#include "common/tabelas/homonimos.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr std::array Cadastros{"cliente", "clipot", "revenda", "fornec"};

// Several records may share a trade name. A positive `id` narrows the condition to one of them;
// otherwise the order by FichasParaAEmpresa decides which record `limit 1` keeps.
TResultado LeContato(const QString& tabela, TSql dele, const QString& empresa, qint64 id) {
    if (id > 0) dele.E({"id_cliente=?", id});
    return LeSql({"select apelido,fonecomercial from ? where ? order by ? limit 1", Identificador(tabela), dele,
                  FichasParaAEmpresa(empresa)});
}

// CriaAtividade cuts the contact to 40 characters as well, so both cuts must stay equal for a
// stored contact to match this one.
QString ComoNaAtividade(const TLinha& contato) {
    return JuntaPreenchidos({contato["apelido"].Texto(), contato["fonecomercial"].Texto()}, "-").left(40);
}

}  // namespace

TResultado ContatoDe(const QString& tabela, const QString& fantasia, const QString& empresa, qint64 id) {
    return LeContato(tabela, TSql{"fantasia=?", fantasia}.E(Legiveis(tabela)), empresa, id);
}

QString ContatoDoCliente(const QString& fantasia, const QString& empresa, qint64 id) {
    return ComoNaAtividade(ContatoDe("cliente", fantasia, empresa, id).Primeira());
}

QString ContatoCadastrado(const QString& fantasia, const QString& empresa, qint64 id) {
    return ComoNaAtividade(LeContato("cliente", {"fantasia=?", fantasia}, empresa, id).Primeira());
}

bool ClienteCadastrado(const QString& nome) {
    return std::ranges::any_of(Cadastros, [&](const char* tabela) { return Existe(tabela, "fantasia", nome); });
}

void ExigeClienteCadastrado(const QString& nome, const QString& onde, qint64 id) {
    ExigeNoCampo(id > 0 ? Existe("cliente", {"id_cliente=? and fantasia=?", id, nome}) : ClienteCadastrado(nome), onde,
                 ", [" + nome + "] mudou de nome, ou saiu do cadastro, em outra máquina. Escolha de novo !!!");
}

void ExigeClienteAoAlcance(const QString& nome, const QString& onde) {
    const bool visivel = std::ranges::any_of(Cadastros, [&](const char* tabela) { return FichaVisivel(tabela, nome); });
    // One visible record in any registry is enough. A name that no registry has passes too,
    // because it is then a free subject with nothing to hide.
    ExigeNoCampo(visivel || !ClienteCadastrado(nome), onde, AvisoDeOculta(nome));
}

}  // namespace torvic
