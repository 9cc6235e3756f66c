#include "maintenance/troca/titulos/identidades.h"

#include "common/titulos/familia.h"
#include "db/acesso/pesquisa.h"
#include "maintenance/troca/pares.h"

namespace torvic {
namespace {

/// Adds pairs of the titles `quais` that arrive and those `daqui` to `identidades`.
void Pareia(const TTitulosQueChegam& chegam, const TSql& quais, const TSql& daqui, const QStringList& tabelas,
            const QStringList& chave) {
    // Two that both have an identity for life are two titles.
    for (const auto& [idVindo, idDaqui] : {std::pair(TSql("id_titulo<0"), TSql()), {"id_titulo>0", "id_titulo<0"}}) {
        TSql novos = TSql(idVindo).E(quais).E(chegam.Regra.Entram).E(chegam.Escopo.DaEmpresa());
        novos.E("id_titulo not in (select chega from identidades)");
        for (const TSql& tabela : {TSql("recpag"), TSql("hstconta"), TSql("hstcobra")})
            novos.E({"not exists (select 1 from ? daqui where daqui.id_titulo=?.id_titulo)", tabela, chegam.Origem});
        if (!Existe(chegam.Tabela, novos)) continue;
        std::vector<TCandidatos> candidatos;
        for (const QString& tabela : tabelas) {
            const TSql semGemeo{
                "id_titulo not in (select aqui from identidades) and not exists (select 1 from ? la where "
                "la.id_titulo=?.id_titulo)",
                chegam.Origem, Identificador(tabela)};
            candidatos.push_back({tabela, chegam.Escopo.DaEmpresa().E(daqui).E(idDaqui).E(semGemeo)});
        }
        if (std::ranges::none_of(candidatos, [](const TCandidatos& c) { return Existe(c.Tabela, c.Condicao); }))
            continue;
        const TPares pares({.Origem = chegam.Tabela,
                            .Entram = novos,
                            .Daqui = candidatos,
                            .Chave = chave,
                            .Desempates = chegam.AsQueTem({"datavencimento", "valorprevisto"}),
                            .Id = "id_titulo",
                            .IdVindo = "id_titulo"});
        GravaSql({"insert ignore into identidades (chega,aqui) select vindo,id from (?) p", TPares::Gemeos});
    }
}

}  // namespace

QStringList ReconheceTitulos(const TTitulosQueChegam& chegam, const TTitulosSemIdentidade& antigos) {
    const TTabelaTemporaria identidades(
        "identidades", "(chega bigint primary key, aqui bigint, de bigint, para bigint, key (aqui)) engine=MyISAM");
    const QStringList vivos{"recpag", "hstconta"};
    antigos.Reconhece();
    Pareia(chegam, TituloProprio, TituloProprio, vivos, chegam.Regra.Chave);
    // An agreement leaves a text of its own in the history of the titles that it replaces.
    Pareia(chegam, TituloProprio, TituloProprio, vivos + QStringList{"hstcobra"},
           {"documento", "cliente", "datadocumento", "datavencimento"});
    // Shares that came without their title.
    if (chegam.SemIdentidades) Pareia(chegam, "tipolancamento='DISTRIBUIDO'", VaoJunto, vivos, chegam.Regra.Chave);
    antigos.ReconheceExcluidos();

    const QStringList repetidos = antigos.TiraRepetidos();
    if (!Existe("identidades", "true")) return repetidos;

    // An identity for life stays. Of two others the one that arrives does, so that the sender finds its title here
    // under that name from now on, whatever it corrects; but one made for this package is nobody's.
    GravaSql({"update identidades set para=if(chega<0 and (aqui>0 or ?),aqui,chega),de=if(para=chega,aqui,chega)",
              chegam.SemIdentidades ? TSql("true") : TSql("false")});
    const std::pair<QString, QStringList> colunas[] = {{chegam.Tabela, {"id_titulo", "id_origem"}},
                                                       {"recpag", {"id_titulo", "id_origem"}},
                                                       {"hstconta", {"id_titulo", "id_origem"}},
                                                       {"hstcobra", {"id_titulo", "id_origem"}},
                                                       {"fatotitulo", {"id_titulo"}},
                                                       {"bordero", {"id_titulo"}}};
    for (const auto& [tabela, daTabela] : colunas) {
        for (const QString& coluna : daTabela) {
            GravaSql({"update identidades i straight_join ? t on t.?=i.de set t.?=i.para", Identificador(tabela),
                      Identificador(coluna), Identificador(coluna)});
        }
    }
    antigos.DataPagamentos();
    return repetidos;
}

}  // namespace torvic
