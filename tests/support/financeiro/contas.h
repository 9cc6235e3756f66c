#pragma once

#include "common/sessao/carga.h"
#include "db/conexoes.h"
#include "finance/contas/cpr_contas.h"
#include "support/banco.h"
#include "support/consultas.h"
#include "support/fechamento.h"
#include "support/financeiro/filial.h"
#include "support/gestos_grade.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {

/// What a test's books are of.
enum class TEmpresas { SoMatriz, ComFilial };

/// ANA at the accounts of MATRIZ and FILIAL, each with a client ACME, a supplier FORNEC and an account CAIXA of its
/// own, and with a fine of 2 and a daily interest of 0,033.
class TTesteDeContas : public TTesteComUsuario {
protected:
    explicit TTesteDeContas(TEmpresas empresas = TEmpresas::ComFilial) {
        if (empresas == TEmpresas::ComFilial) CriaFilial();
        Sql("insert into cliente (fantasia,nome,empresa) values ('ACME','ACME COMERCIO LTDA','MATRIZ')");
        Sql("insert into fornec (fantasia,empresa) values ('FORNEC','MATRIZ')");
        Sql("update configferrolimbado set multaatraso=2,jurosmora=0.033");
        CarregaConfiguracoes();
        DefineInterruptor("financeirorecarrega50", false);
        DefineInterruptor("confirmaexclusao", false);
    }
    ~TTesteDeContas() override {
        if (form_) FechaSemGravar(*form_);
    }

    /// Stores the title and returns it as stored. What is left out makes it a receivable of 100,00, due today.
    static TTitulo Lanca(TTitulo titulo = {}) {
        if (titulo.Tipo == TTipoTitulo::Nenhum) titulo.Tipo = TTipoTitulo::Receber;
        if (titulo.Empresa.isEmpty()) titulo.Empresa = "MATRIZ";
        if (titulo.Cliente.isEmpty())
            titulo.Cliente = FamiliaDoTipo(titulo.Tipo) == TFamiliaTitulo::Pagar ? "FORNEC" : "ACME";
        if (titulo.DataDocumento.Vazia()) titulo.DataDocumento = HojeDoTeste;
        if (titulo.DataVencimento.Vazia()) titulo.DataVencimento = HojeDoTeste;
        if (titulo.ValorPrevisto == 0) titulo.ValorPrevisto = 100;
        if (titulo.ClienteConta.isEmpty()) titulo.ClienteConta = "CAIXA";
        return Guardado(InsereTitulo(titulo));
    }
    static TTitulo Guardado(qint64 recno) { return LeTitulos({recno}).at(0); }

    /// Shows the accounts form on that type, with every type on offer.
    TCprContas& Abre(TTipoTitulo tipo = TTipoTitulo::Receber) { return Abre({.TipoSelecionado = tipo}); }
    TCprContas& Abre(const TAberturaContas& abertura) {
        if (form_) FechaSemGravar(*form_);
        form_.reset();
        form_ = std::make_unique<TCprContas>(abertura);
        Ativa(*form_);
        return *form_;
    }

    TRobo robo;

private:
    std::unique_ptr<TCprContas> form_;
};

}  // namespace torvic
