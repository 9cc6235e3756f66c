#include "reports/contrato.h"

#include "common/sessao/alcance.h"
#include "common/sessao/carga.h"
#include "common/sessao/empresa_em_uso.h"
#include "common/sessao/listas.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/widgets/controles.h"
#include "reports/visor/visores.h"
#include "support/consultas.h"
#include "support/impressao/impresso.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

class Contrato : public TTesteComUsuario {
protected:
    Contrato() {
        Sql("insert into cliente (recno,fantasia,nome,empresa,cgc,cpf,endereco,numero,referencia,cidade,uf) values "
            "(70,'LOJA','LOJA BOA LTDA','MATRIZ','11.222.333/0001-81','','RUA A','1','SALA 2','ILHÉUS','BA'),"
            "(71,'JOSÉ','JOSÉ SILVA','MATRIZ','../-','529.982.247-25','RUA B','2','','ILHÉUS','BA')");
        Sql("update configferrolimbado set contrato1nome='',contrato2nome='ANEXO 1 - A',contrato1tipocabecalho='2',"
            "modelocontrato1='Primeiro',modelocontrato2='<html><b>Segundo</b></html>',modelocontrato3='',"
            "modelocontrato4='Quarto'");
    }

    static void Confere(const TDocumento& documento, const QString& nome, const QStringList& trechos) {
        const QString texto = TextoDoDocumento(documento).simplified();
        for (const QString& trecho : trechos)
            EXPECT_TRUE(texto.contains(trecho)) << qPrintable(trecho + " in " + texto);
        EXPECT_EQ(DefeitosDoDocumento(documento), QStringList());
        SalvaPng(documento, nome);
    }

    static void Imprime(TTorvicContrato& form, int modelo, const QStringList& trechos) {
        TRobo robo;
        robo.Janela<TPreImprimeFast>(
            [=](TPreImprimeFast& visor) { Confere(visor.Documento(), "contrato" + QString::number(modelo), trechos); });
        form.CbTipoListagem->setCurrentRow(modelo - 1);
        Clica(form, "Siga");
    }

    static void Recusado(TTorvicContrato& form, const QString& motivo) {
        TRobo robo;
        robo.Ok(motivo);
        Clica(form, "Siga");
    }

    TRobo robo;
};

TEST_F(Contrato, TheRowChosenPrintsItsModelWhateverItIsCalled) {
    robo.Janela<TTorvicContrato>([](TTorvicContrato& form) {
        EXPECT_EQ(form.CbTipoListagem->item(0)->text(), " 1 -  configure nome");
        Imprime(form, 1, {"JOSÉ SILVA, CPF 529.982.247-25", "Primeiro", "15 de Março de 2024"});
        Sql("update cliente set fantasia='RENOMEADO' where recno=71");
        Imprime(form, 2, {"Segundo", "529.982.247-25"});
        form.CbTipoListagem->setCurrentRow(2);
        Recusado(form, "defina primeiro as cláusulas do contrato modelo 3");
        Sql("update configferrolimbado set modelocontrato3='Terceiro'");
        Imprime(form, 3, {"Terceiro"});
        form.CbTipoListagem->setCurrentRow(3);
        Recusado(form, "necessário preencher campo documento");
    });
    TTorvicContrato::AtivarContrato(71);

    Sql("update cliente set email='loja@x.com' where recno=70");
    TPedidoFast pedido =
        PedidoDeContrato({1, DadosDe(TcDb->Rede.Consulta("select * from configferrolimbado")), "LOJA"}, HojeDoTeste);
    EXPECT_EQ(pedido.Saida.AssociadoPendente + ' ' + pedido.Saida.EmailPendente, "LOJA loja@x.com");
    pedido.Modelo = "contratocab2-17012017.fr3";
    Confere(Prepara(CarregaModelo(pedido)), "contratocab2", {"CNPJ 11.222.333/0001-81", "Primeiro"});

    DefineDireito("AeiImprimirCliente", false);
    robo.Ok("direito");
    TTorvicContrato::AtivarContrato(71);
}

TEST_F(Contrato, PrintsNoMaskThatWasLeftUnfilled) {
    Sql("update cliente set cpf='   .   .   -  ',cep='     -   ',fonecomercial='(  )     -    ',"
        "foneresidencial='(71) 3333-4444',endereco='' where recno=71");
    Sql("update configferrolimbado set contrato1tipocabecalho='1'");
    const auto contrato = [](const QString& cliente) {
        return TextoDoDocumento(Prepara(CarregaModelo(PedidoDeContrato(
            {1, DadosDe(TcDb->Rede.Consulta("select * from configferrolimbado")), cliente}, HojeDoTeste))));
    };
    EXPECT_TRUE(contrato("JOSÉ").contains("(71) 3333-4444")) << "the other telephone";
    Sql("update cliente set foneresidencial='(  )     -    ' where recno=71");
    EXPECT_FALSE(contrato("JOSÉ").contains("( ")) << contrato("JOSÉ").toStdString();
    EXPECT_FALSE(contrato("JOSÉ").contains(" .")) << contrato("JOSÉ").toStdString();
    Sql("update cliente set celular='71988887777' where recno=71");
    EXPECT_TRUE(contrato("JOSÉ").contains("71988887777")) << "he has no other";
    Sql("update cliente set celular='(  )     -    ',whatsapp='71966665555' where recno=71");
    EXPECT_TRUE(contrato("JOSÉ").contains("71966665555")) << "nor a mobile";
}

TEST_F(Contrato, TheContractOfASaleListsItsItemsAndTitles) {
    Sql("insert into venda (empresa,cliente,numero) values ('MATRIZ','LOJA','V1'),('MATRIZ','LOJA','V2'),"
        "('MATRIZ','JOSÉ','V3')");
    Sql("insert into vendadet (empresa,numero,codigo,descricao,qtde,precovenda,total) values "
        "('MATRIZ','V2','7','MESA',2,150,300),('MATRIZ','V1','8','OUTRA',1,1,1)");
    Sql("insert into recpag (empresa,tipo,cliente,documento,datavencimento,valorprevisto) values "
        "('MATRIZ','2','LOJA','V2-F02','2024-05-01',200),('MATRIZ','2','LOJA','V2-F01','2024-04-01',100), "
        "('FILIAL','2','LOJA','V2-F03','2024-06-01',900)");
    // What remained of the first one, which is part of its value.
    Sql("insert into recpag (empresa,tipo,cliente,documento,datavencimento,valorprevisto,vinculo) values "
        "('MATRIZ','2','LOJA','V2-F01-D','2024-04-01',40,'S')");
    robo.Janela<TTorvicContrato>([](TTorvicContrato& form) {
        Imprime(form, 4,
                {"Quarto", "11.222.333/0001-81", "RUA A, 1, SALA 2", "7 | MESA | 2 | 150,00 | 300,00 Total 300,00",
                 "V2-F01 | 01/04/2024 | 100,00 V2-F02 | 01/05/2024 | 200,00 Total 300,00"});
        SalvaPng(form, "contrato_dialogo");
        Preenche(form.DocumentoNumero, "V3");
        Recusado(form, "documento não encontrado");
    });
    TTorvicContrato::AtivarContrato(70);
}

TEST_F(Contrato, TheContractOfASaleIsItsCompanysAndKeptFromWhoeverMayNotSeeThatCompany) {
    Sql("insert into empresa (descricao,razaosocial) values ('FILIAL','FILIAL LTDA')");
    Sql("insert into venda (empresa,cliente,numero) values ('MATRIZ','LOJA','V1'),('FILIAL','LOJA','V2')");
    robo.Janela<TTorvicContrato>([](TTorvicContrato& form) { Imprime(form, 4, {"Contratada FILIAL LTDA"}); });
    TTorvicContrato::AtivarContrato(70);

    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    AtualizaAlcance();
    robo.Janela<TTorvicContrato>([](TTorvicContrato& form) {
        form.CbTipoListagem->setCurrentRow(3);
        EXPECT_EQ(form.DocumentoNumero->Texto(), "V1");
        Preenche(form.DocumentoNumero, "V2");
        Recusado(form, "documento não encontrado");
    });
    TTorvicContrato::AtivarContrato(70);
}

TEST_F(Contrato, ASaleIsTheClientsOwnWhereCompaniesShareItsNumberAndTheClientsName) {
    Sql("insert into empresa (descricao,razaosocial) values ('FILIAL','FILIAL LTDA')");
    Sql("update empresa set razaosocial='MATRIZ LTDA' where descricao='MATRIZ'");
    Sql("insert into cliente (recno,fantasia,nome,empresa) values (72,'LOJA','LOJA DO NORTE SA','FILIAL')");
    Sql("insert into venda (empresa,cliente,numero) values ('FILIAL','LOJA','V1'),('FILIAL','LOJA','V2'),"
        "('MATRIZ','LOJA','V1'),('FILIAL','JOSÉ','V3'),('MATRIZ','JOSÉ','V3')");
    Sql("insert into vendadet (empresa,numero,codigo,descricao,qtde,precovenda,total) values "
        "('FILIAL','V1','7','CADEIRA',1,90,90),('MATRIZ','V1','8','MESA',1,80,80),('FILIAL','V2','9','SOFÁ',1,70,70)");
    robo.Janela<TTorvicContrato>([](TTorvicContrato& form) {
        Imprime(form, 4, {"LOJA BOA LTDA", "8 | MESA"});
        Preenche(form.DocumentoNumero, "V2");
        Recusado(form, "documento não encontrado");
    });
    TTorvicContrato::AtivarContrato(70);
    robo.Janela<TTorvicContrato>([](TTorvicContrato& form) {
        Imprime(form, 4, {"Contratada FILIAL LTDA", "LOJA DO NORTE SA", "9 | SOFÁ"});
        Preenche(form.DocumentoNumero, "V1");
        Imprime(form, 4, {"Contratada FILIAL LTDA", "7 | CADEIRA"});
    });
    TTorvicContrato::AtivarContrato(72);

    for (const QString empresa : {"FILIAL", "MATRIZ"}) {
        UsaEmpresa(empresa);
        robo.Janela<TTorvicContrato>([=](TTorvicContrato& form) {
            Imprime(form, 4, {"Contratada " + empresa + " LTDA Contratante | CPF JOSÉ SILVA"});
        });
        TTorvicContrato::AtivarContrato(71);
    }
}

TEST_F(Contrato, NamesTheCompanyOfTheClientThoughTheSettingsNameAnotherAndNoneHasALogo) {
    Sql("update configgeral set empresa='CASA SETE',enderecoempresa2='RUA DA CASA'");
    Sql("insert into empresa (descricao,razaosocial) values ('FILIAL','FILIAL LTDA')");
    Sql("update cliente set empresa='FILIAL' where recno=71");
    CarregaConfiguracoes();
    robo.Janela<TTorvicContrato>([](TTorvicContrato& form) {
        Imprime(form, 1, {"instrumento, FILIAL LTDA, doravante CONTRATADA"});
        Imprime(form, 2, {"Contratada FILIAL LTDA"});
    });
    TTorvicContrato::AtivarContrato(71);
}

}  // namespace
}  // namespace torvic
