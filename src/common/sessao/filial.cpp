#include "common/sessao/filial.h"

#include "core/estado/configuracoes.h"
#include "db/acesso/pesquisa.h"
#include "db/schema/renomes.h"
#include "platform/texto.h"

namespace torvic {

QString CodigoNaTroca(const QString& empresa) {
    return empresa.left(8);
}

QString EmpresaNaTroca(const QString& codigo) {
    const bool daMatriz = Iguais(codigo.trimmed(), Configuracoes.MatrizFtp.trimmed());
    return daMatriz && !Configuracoes.EmpresaMatriz.isEmpty() ? Configuracoes.EmpresaMatriz : codigo;
}

bool EhAMatriz() {
    const TConfiguracoes& c = Configuracoes;
    return Iguais(c.FilialFtp.trimmed(), c.MatrizFtp.trimmed()) &&
           Iguais(c.EmpresaFilial.trimmed(), c.EmpresaMatriz.trimmed());
}

QString FilialDaqui() {
    return Configuracoes.MatrizFtp.trimmed().isEmpty() || EhAMatriz() ? QString() : Configuracoes.FilialFtp.trimmed();
}

bool TrocaTitulos() {
    return !Configuracoes.MatrizFtp.isEmpty() ||
           Existe("renome", {"campo in (?)", QStringList{Aberta, Primeira, Feito}});
}

bool RecebeuPacotesDe(const QString& filial) {
    return Existe("renome", "antigo", filial, {"campo=?", Primeira});
}

void AnotaAbertura(const QString& filial) {
    if (Existe("renome", "antigo", filial, {"campo in (?)", QStringList{Aberta, Primeira}})) return;
    if (!Existe("recpag", {"empresa<>?", filial})) return;
    AnotaRenome(Aberta, filial, "");
    // All of them came in the copy.
    GravaSql("update formapag set contadamatriz=coalesce(clienteconta,'')");
}

}  // namespace torvic
