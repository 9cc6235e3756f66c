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
        daFilial_ = DaFilial();
        Sql("insert into cliente (fantasia,nome,empresa) values ('ACME','ACME COMERCIO LTDA','MATRIZ')");
        Sql("insert into fornec (fantasia,empresa) values ('FORNEC','MATRIZ')");
        Sql("update configferrolimbado set multaatraso=2,jurosmora=0.033");
        CarregaConfiguracoes();
        DefineInterruptor("financeirorecarrega50", false);
        DefineInterruptor("confirmaexclusao", false);
    }
    ~TTesteDeContas() override {
        if (form_) FechaSemGravar(*form_);
        ConfereFilial();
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

    /// The titles that the test entered, without those of FILIAL that were there before,
    static TSelecao DoTeste(const TSql& condicao = "true") {
        return {.Tabela = "recpag", .Condicao = TSql{"recno>0"}.E(condicao), .Ordem = "recno"};
    }
    /// of which alone these read.
    static QString Valor(const TSql& sql) { return torvic::Valor(SoDoTeste(sql)); }
    static QStringList ColunasDosTitulos(const TSql& colunas, const TSql& condicao = "true") {
        return TextosDasLinhas(
            TcDb->Rede.Consulta(SoDoTeste({"select ? from recpag where ? order by recno", colunas, condicao})));
    }

    /// Changes data as the test wants them, FILIAL's too.
    static void Sql(const TSql& sql) {
        ConfereFilial();
        torvic::Sql(sql);
        if (!daFilial_.isEmpty()) daFilial_ = DaFilial();
    }

    /// The rows that a rename follows when MATRIZ's party or account gets another name.
    static TSql DaMatriz(const TSql& empresa) { return {"?='MATRIZ'", empresa}; }

    /// For a test whose lists show FILIAL too, with no titles but those that it enters.
    static void MostraFilial() {
        Sql("delete from recpag where recno<0");
        MontaEmpresasVisiveis();
    }

    /// Shows the accounts form on that type, with every type on offer.
    TCprContas& Abre(TTipoTitulo tipo = TTipoTitulo::Receber) { return Abre({.TipoSelecionado = tipo}); }
    TCprContas& Abre(const TAberturaContas& abertura) {
        if (form_) FechaSemGravar(*form_);
        form_.reset();
        form_ = std::make_unique<TCprContas>(abertura);
        Ativa(*form_);
        return *form_;
    }

    /// The same for whoever pays the first title, and so goes to it. The program asks about one that it chose itself.
    TCprContas& AbreNoPrimeiro(TTipoTitulo tipo = TTipoTitulo::Receber) {
        TCprContas& form = Abre(tipo);
        ClicaCelula(&form.Grade(), 0, "cliente");
        return form;
    }

    /// Goes to that title, as whoever pays it does.
    static void Escolhe(TCprContas& form, const QString& campo, const TValor& valor) {
        ASSERT_TRUE(form.RecPag().Localiza(campo, valor));
        ClicaCelula(&form.Grade(), form.RecPag().Posicao(), "cliente");
    }

    TRobo robo;

private:
    static QStringList DaFilial() { return TextosDasLinhas(TcDb->Rede.Consulta("select * from recpag where recno<0")); }
    /// No command on other titles changes those of FILIAL.
    static void ConfereFilial() {
        if (!daFilial_.isEmpty()) EXPECT_EQ(DaFilial(), daFilial_);
    }

    static TSql SoDoTeste(const TSql& sql) { return {"with recpag as (?) ?", DoTeste().Sql(), sql}; }

    std::unique_ptr<TCprContas> form_;
    inline static QStringList daFilial_;
};

}  // namespace torvic
