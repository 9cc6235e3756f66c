/*
 * Checks the changed settings before a save and fills in derived values during it. ConfereAjustes
 * must run first: it refuses a bad value under the name of the control at fault. GravaAjustes then
 * hands TAjustes::Grava a function that completes the changed tables within the same transaction,
 * and turns to the scale's file once that save has succeeded.
 */
#include "config/global/dados/gravacao.h"

#include "common/sessao/carga.h"
#include "core/arquivos.h"
#include "core/conversao/numeros.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/segredo.h"
#include "platform/texto.h"

namespace torvic {
namespace {

struct TTextoDaColuna {
    const char* Coluna;
    const char* Texto;
};

constexpr const char* Precos[] = {"nomeprecovenda", "nomeprecorevenda", "nomeprecopromocao",
                                  "nomeprecopromocaorevenda"};

constexpr TTextoDaColuna Titulos[] = {
    {"titulovenda", "Nota de Venda"},
    {"titulocompra", "Nota de Compra"},
    {"tituloorcamento", "Orçamento"},
    {"tituloentinterna", "Entrada Interna"},
    {"titulosaiinterna", "Saída Interna"},
    {"titulopedido", "Pedido de Cliente"},
    {"titulodevcliente", "Devolução do Cliente"},
    {"titulodevfornecedor", "Devolução pro Fornecedor"},
};

// Returns an empty text when the code will do or none is given. The tests go from the item's
// existence to its service code, type and iss, and the first that fails gives the message. A
// service with an iss of 0 passes the others and is refused by the last.
QString FalhaDoServico(const QString& codigo) {
    if (codigo.isEmpty()) return {};
    const TResultado itens = Localiza({"estoque", {{"codigo", codigo}}, {"tipoproduto", "iss", "codigoservico"}});
    if (itens.Vazio()) return ", [" + codigo + "] código de serviço não encontrado no cadastro de estoque !!!";
    const TLinha item = itens.Primeira();
    const auto como = [&](const char* coluna) { return "[" + codigo + "] está como [" + item[coluna].Texto() + "]"; };
    if (item["codigoservico"].Texto().trimmed().isEmpty()) {
        return ", o cód Serviço de " + como("codigoservico") +
               " mas deve ser preenchido no cadastro de estoque resolva isso !!!";
    }
    if (item["tipoproduto"].Texto().trimmed() != "Serviço")
        return ", o tipo de " + como("tipoproduto") + " mas deve ser do tipo [Serviço] corrija isso !!!";
    return item["iss"].Real() > 0 ? QString() : ", o valor so Iss de " + como("iss") + "  corrija isso !!!";
}

QString FalhaDoVendedor(const QString& nome) {
    if (nome.isEmpty()) return {};
    const TResultado achados = Localiza({"vendedor", {{"nome", nome}}, {"tipo"}});
    if (achados.Vazio()) return ", [" + nome + "] não existe na tabela de vendedor !!!";
    if (Iguais(achados.Valor().Texto().trimmed(), "VENDEDOR")) return {};
    return ", [" + nome + "] a função na empresa no cadastro de vendedor deve ser [VENDEDOR] !!!";
}

void CompletaGerais(TDataset& geral) {
    // The price names are redone just when the country changed, and an emptied country leaves them
    // as they are.
    if (const TCampo& pais = geral["pais"]; !pais.Vazio() && pais.Alterado()) {
        for (const char* coluna : Precos) geral[coluna] = NomeNaMoeda(geral[coluna].Texto(), pais.Texto());
    }
    for (const auto& [coluna, padrao] : Titulos) {
        if (geral[coluna].Vazio()) geral[coluna] = padrao;
    }
}

void CompletaMaquina(TDataset& maquina) {
    // The table number is tidied only while no seller is set: `7` becomes `007`, and `0` empties
    // the column.
    if (!maquina["caixavendedor"].Vazio() || maquina["mesapadrao"].Vazio()) return;
    const qint64 mesa = TextoParaInteiro(maquina["mesapadrao"].Texto());
    maquina["mesapadrao"] = mesa == 0 ? QString() : ZerosEsquerda(mesa, 3);
}

/// That model's driver reads its port from this file.
void GravaArquivoDaBalanca(const TDataset& maquina) {
    if (maquina["balanca"].Texto() != "Filizola BPS15") return;
    // The port number stands right after 05, so port 1 gives 051096000000.000.000.0000000.
    GravaTexto(CaminhoPrograma("Sclpars0.sys"),
               "05" + QString::number(maquina["portabalanca"].Inteiro()) + "096000000.000.000.0000000");
}

}  // namespace

void ConfereAjustes(TAjustes& ajustes) {
    // The column's name in lower case is what LePeca names a field's control by default, so the
    // form can find it.
    for (const TCampo* senha : ajustes.SenhasPorDigitar())
        ExigeNoCampo(false, senha->Nome().toLower(), ", o servidor mudou: digite de novo a senha da conta !!!");
    // A table without changes is not checked, so an old value in it does not stop the save of
    // another.
    if (ajustes.Alterada("configferrolimbado")) {
        const QString falha = FalhaDoServico(ajustes["configferrolimbado"]["cprnfeservicocodigoservico"].Texto());
        ExigeNoCampo(falha.isEmpty(), "DbCprCodigoNotaServico", falha);
    }
    if (ajustes.Alterada("configgrl")) {
        TCampo& vendedor = ajustes["configgrl"]["caixavendedor"];
        const QString falha = FalhaDoVendedor(vendedor.Texto());
        // A seller that fails is cleared in the stored row at once, and the save is then refused
        // with the message made before.
        if (!falha.isEmpty()) ajustes.DefineAgora(vendedor, "");
        ExigeNoCampo(falha.isEmpty(), "DbVendedor", falha);
        const QString mesa = ajustes["configgrl"]["mesapadrao"].Texto();
        ExigeNoCampo(mesa.isEmpty() || InteiroDoTexto(mesa), "mesapadrao", ", [" + mesa + "] não é um número !!!");
    }
}

void GravaAjustes(TAjustes& ajustes) {
    TDataset& maquina = ajustes["configgrl"];
    // An unset optional means that nothing was typed, and the column stays. An empty text was
    // typed on purpose and empties the column.
    if (const auto& senha = ajustes.SenhaQuilar)
        TAjustes::Define(maquina["quilarsenha"], senha->isEmpty() ? QString() : CodificaSenha(*senha));
    ajustes.Grava([&] {
        if (ajustes.Alterada("configgrl")) CompletaMaquina(maquina);
        if (ajustes.Alterada("configgeral")) CompletaGerais(ajustes["configgeral"]);
        // Alterada is false for a table that is not open, so a save does not open configpet just
        // to complete it.
        if (ajustes.Alterada("configpet")) {
            TCampo& vacinas = ajustes["configpet"]["qtdevacinaanual"];
            // 0 or a negative number becomes 1.
            vacinas = std::max<qint64>(1, vacinas.Inteiro());
        }
    });
    GravaArquivoDaBalanca(maquina);
}

}  // namespace torvic
