/*
 * Exercises the window in which a client is looked up, his titles and debt are seen, papers are
 * issued and a name is handed back. The steps for a window are given to robo first and run when
 * VidaMostrar opens it, so the checks inside a lambda are made before that call returns with the
 * chosen name, or with an empty string after Escape. Where papers matter, Navegacao.EmiteDocumento
 * is replaced for the length of the test by a function that notes the titles it was asked for. The
 * other tests vary rights, companies and client rows, some of them while the window is open.
 */
#include "registry/clientes/vida_cliente.h"

#include "apoio.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/clientes/regras_cliente.h"
#include "registry/prospectos/regras_prospecto.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {
namespace {

class VidaCliente : public TTesteComUsuario {
protected:
    // Empties cliente first, so a search can find just these three clients and those that a test
    // adds. PADARIA SOL has the titles: A is overdue, B is not yet due, C was received, and D, of
    // type 1, appears in neither list. form already exists when a test begins, which is why tests
    // about rights build another window after changing them.
    VidaCliente() {
        Sql("delete from cliente");
        Sql("insert into cliente "
            "(fantasia,nome,cpf,cgc,fonecomercial,multa,juros,diasbloqueio,endereco,numero,cidade,uf) "
            "values ('PADARIA SOL','PÃES DA BAHIA LTDA','','11.222.333/0001-81','(71) 3333-4444',2,0.1,5,'RUA "
            "CHILE','12',"
            "'SALVADOR','BA')");
        Sql("insert into cliente (fantasia,nome,cpf) values ('SOLANGE','SOLANGE LIMA','529.982.247-25'),('100% "
            "JOSÉ','','')");
        Sql("insert into recpag (empresa,cliente,tipo,documento,datavencimento,valorprevisto) values "
            "('MATRIZ','PADARIA SOL','2','B','2024-03-16',50),('MATRIZ','PADARIA SOL','2','A','2024-03-05',100),"
            "('MATRIZ','PADARIA SOL','4','C','2024-01-05',70),('MATRIZ','PADARIA SOL','1','D','2024-01-05',900)");
    }
    TRobo robo;
    TVidaCliente form;
};

TEST_F(VidaCliente, SearchesAsOneTypes) {
    Sql("insert into cliente (fantasia,nome,whatsapp) values ('POSTO SANTANA','SANT''ANA DIESEL','(71) 98888-7777')");
    // Names that begin with the text come before those that merely contain it, hence SOLANGE ahead
    // of PADARIA SOL. Accents and the order of words do not matter, and numbers match across their
    // punctuation: 7133334 finds (71) 3333-4444, with or without the country code. A percent sign
    // alone finds just the name that has one, and an apostrophe may be typed or left out, so
    // SANT'ANA and SANTANA both lead to the client. Text with a quote in it is searched for as
    // text.
    const std::pair<QString, QStringList> casos[] = {
        {"sol", {"SOLANGE", "PADARIA SOL"}},
        {"jose", {"100% JOSÉ"}},
        {"bahia paes", {"PADARIA SOL"}},
        {"52998224725", {"SOLANGE"}},
        {"222.333", {"PADARIA SOL"}},
        {"7133334", {"PADARIA SOL"}},
        {"+55 71 3333-4444", {"PADARIA SOL"}},
        {"988887777", {"POSTO SANTANA"}},
        {"%", {"100% JOSÉ"}},
        {"%ange", {"SOLANGE"}},
        {"sant'ana diesel", {"POSTO SANTANA"}},
        {"posto sant'ana", {"POSTO SANTANA"}},
        {"5947", {}},
        {"' or 1=1", {}},
    };
    robo.Janela("Vida do Cliente", [&](QWidget&) {
        for (const auto& [texto, nomes] : casos) {
            Preenche(ControleDe(form, "Busca"), texto);
            EXPECT_EQ(Listados(form), nomes) << texto.toStdString();
        }
        // The last search found nobody, so Return has nothing to choose and must leave the window
        // open. Escape then gives up, and the name it was opened with is not returned.
        Tecla(form, Qt::Key_Return);
        EXPECT_TRUE(form.isVisible());
        Tecla(form, Qt::Key_Escape);
    });
    EXPECT_EQ(form.VidaMostrar("SOLANGE"), "");
}

TEST_F(VidaCliente, ANameTypedAtTheTitlesOfOneClientIsThatOfTheNext) {
    // The keyboard is there after each paper, and the next one would be the same client's again.
    robo.Janela("Vida do Cliente", [&](QWidget&) {
        ClicaCelula(ControleDe<TGrade>(form, "abertos"), 0, "documento");
        Digita(form, "solange");
        EXPECT_EQ(Listados(form), QStringList("SOLANGE"));
        robo.Janela("Impressão de Contrato", [](QWidget&) {});
        Tecla(form, Qt::ALT | Qt::Key_T);
        // Typed right after another window was closed, this has to begin a new search. Added to
        // the solange still standing there, it would find nobody.
        Digita(form, "padaria");
        EXPECT_EQ(Listados(form), QStringList("PADARIA SOL"));
        Tecla(form, Qt::Key_Escape);
    });
    form.VidaMostrar("PADARIA SOL");
}

TEST_F(VidaCliente, ABlankMarksATitleUnlessItIsWithinAName) {
    QStringList pedidos;
    const auto emite = [&](TDocumentoDeTitulos, const std::vector<qint64>& recnos) {
        pedidos << Valor({"select group_concat(documento order by documento) from recpag where recno in (?)", recnos});
    };
    const QScopedValueRollback<decltype(Navegacao.EmiteDocumento)> navegacao(Navegacao.EmiteDocumento, emite);
    robo.Janela("Vida do Cliente", [&](QWidget&) {
        // The keyboard is in the search, where the name is selected, or in the list.
        for (const auto tecla : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Space}) Tecla(form, tecla);
        Clica(form, "Fatura");
        // The blank between the two words belongs to the name and marks nothing. The search also
        // starts afresh without the marks made before, so the one blank typed in the list marks A
        // alone, and the second request is A and not A,B.
        Digita(form, "padaria sol");
        ClicaCelula(ControleDe<TGrade>(form, "Lista"), 0, "fantasia");
        Tecla(form, Qt::Key_Space);
        Clica(form, "Fatura");
        Tecla(form, Qt::Key_Escape);
    });
    form.VidaMostrar("PADARIA SOL");
    EXPECT_EQ(pedidos, QStringList({"A,B", "A"}));
}

// The rows are wide, and there may be a million.
TEST_F(VidaCliente, TheSearchReadsNothingButItsIndex) {
    for (const TBusca& busca : {BuscaDeClientes(), BuscaDeProspectos()}) {
        for (const TLinha& passo : TcDb->Rede.Consulta({"explain ?", busca.Sql("7133334444", 100)})) {
            // Using index in the plan means that the server answers from the index alone and never
            // fetches the row. A column added to the search but not to the index would lose this.
            // Steps on other tables are passed over.
            if (passo["table"] == busca.Tabela)
                EXPECT_TRUE(passo["extra"].Texto().contains("Using index")) << qPrintable(busca.Tabela);
        }
    }
}

TEST_F(VidaCliente, ShowsTheWhatsAppNumberOfWhoeverHasNoMobile) {
    // An empty phone mask is stored as brackets, blanks and a hyphen. It has no digits, so it must
    // count as no mobile, or it would hide the other number.
    Sql("update cliente set celular='(  )     -    ',whatsapp='71988887777' where fantasia='SOLANGE'");
    robo.Janela("Vida do Cliente", [&](QWidget&) {
        EXPECT_TRUE(TextoDaJanela(form).contains("71988887777"));
        Tecla(form, Qt::Key_Escape);
    });
    form.VidaMostrar("SOLANGE");
}

TEST_F(VidaCliente, OffersOnlyNamesToWhoMayNotSeeClients) {
    DefineDireito("aeivercliente", false);
    DefineInterruptor("vidasenhacredito");
    TVidaCliente nomes;
    robo.Janela("Vida do Cliente", [&](QWidget&) {
        Preenche(ControleDe(nomes, "Busca"), "52998224725");
        EXPECT_EQ(Listados(nomes), QStringList());
        Preenche(ControleDe(nomes, "Busca"), "padaria");
        EXPECT_EQ(ControleDe<TGrade>(nomes)->Colunas().size(), 1);
        EXPECT_THAT(TextoDaJanela(nomes).toStdString(), testing::Not(testing::ContainsRegex("BAHIA|3333|150")));
        Tecla(nomes, Qt::Key_Return);
    });
    EXPECT_EQ(nomes.VidaMostrar(""), "PADARIA SOL");
}

TEST_F(VidaCliente, ShowsNoTitleToWhoMayNotSeeTheAccounts) {
    Sql("update cliente set limitecredito=1000");
    DefineDireito("cprverreceber", false);
    TVidaCliente semAbertos;
    DefineDireito("cprverrecebido", false);
    TVidaCliente semTitulos;
    for (const auto& [vida, paginas] : {std::pair{&semAbertos, 3}, {&semTitulos, 2}}) {
        robo.Janela("Vida do Cliente", [&](QWidget&) {
            EXPECT_EQ(ControleDe<QTabWidget>(*vida)->count(), paginas);
            // The whole limit is shown although 150 is owed, since 850 would let the debt be
            // worked out. The debts themselves show a hyphen rather than zero, which would read as
            // owing nothing.
            EXPECT_EQ(TextoDoControle(ControleDe(*vida, "disponivel")), "1.000,00");
            for (const char* divida : {"aberto", "vencido", "corrigido"})
                EXPECT_EQ(TextoDoControle(ControleDe(*vida, divida)), "-");
            Tecla(*vida, Qt::Key_Return);
        });
        EXPECT_EQ(vida->VidaMostrar("PADARIA SOL"), "PADARIA SOL");
    }
}

TEST_F(VidaCliente, IssuesDocumentsForItsOwnMarksOnTheirOwnPrinter) {
    const TImpressorasDeTeste impressoras;
    Sql("update configgrla0 set vidaimpressoracarne='JATO DE TINTA',vidaimpressorafatura='SUMIDA'");
    DefineDireito("vidagerarboleto", false);
    QStringList pedidos;
    bool baixa = false;
    const auto emite = [&](TDocumentoDeTitulos, const std::vector<qint64>& recnos) {
        // Does what a receipt does to a title, turning it into a received one while the window
        // still holds its mark.
        if (baixa) Sql({"update recpag set tipo='4' where recno in (?)", recnos});
        pedidos << Valor({"select group_concat(documento order by documento) from recpag where recno in (?)", recnos}) +
                       '|' + GuardaImpressoraAtual().trimmed();
    };
    const QScopedValueRollback<decltype(Navegacao.EmiteDocumento)> navegacao(Navegacao.EmiteDocumento, emite);
    TVidaCliente vida;
    robo.Janela("Vida do Cliente", [&](QWidget&) {
        auto* abertos = ControleDe<TGrade>(vida, "abertos");
        EXPECT_FALSE(BotaoDe(vida, "Boleto")->isEnabled());
        // Of the title that she came from.
        Clica(vida, "Fatura");
        // The window was opened on B, the second row, so the keys go up to mark A and down to mark
        // B. Before that, with no marks, Fatura took the title under the cursor.
        for (const auto tecla : {Qt::Key_Up, Qt::Key_Space, Qt::Key_Down, Qt::Key_Space}) Tecla(vida, tecla);
        SalvaPng(vida, "vida_marcas");
        Clica(vida, "Carnê");
        // Another client's desk has no marks, and they do not come back.
        for (const char* busca : {"solange", "padaria"}) Preenche(ControleDe(vida, "Busca"), busca);
        ClicaCelula(abertos, 1, "situacao");
        Clica(vida, "Recibo");
        EXPECT_EQ(abertos->Dataset()->Posicao(), 1);
        // The slip wanted an address.
        robo.Janela<TCadastroCliente>([](TCadastroCliente&) {});
        Clica(vida, "Cadastro");
        EXPECT_EQ(abertos->Dataset()->Posicao(), 1);
        // Settled by its receipt, of which she wants another copy. The cursor went on from its mark.
        ClicaCelula(abertos, 0, "situacao");
        // Marks A and leaves the cursor on B. The first receipt settles A, so the open sum falls
        // from 150 to 50 and A leaves the list; still, the second copy and the one after Cadastro
        // have to be for A and not for B under the cursor. These are the three A entries in a row
        // below.
        for (const auto tecla : {Qt::Key_Space, Qt::Key_Down}) Tecla(vida, tecla);
        baixa = true;
        for (int via = 0; via < 2; ++via) Clica(vida, "Recibo");
        EXPECT_EQ(ControleDe<QLabel>(vida, "aberto")->text(), "50,00");
        robo.Janela<TCadastroCliente>([](TCadastroCliente&) {});
        Clica(vida, "Cadastro");
        Clica(vida, "Recibo");
    });
    const auto abre = [](TVidaCliente& pagina, const char* documento) {
        pagina.VidaMostrar("PADARIA SOL",
                           Valor({"select recno from recpag where documento=?", documento}).toLongLong());
    };
    abre(vida, "B");
    // It was paid before she came.
    TVidaCliente depois;
    robo.Janela("Vida do Cliente", [&](QWidget&) { Clica(depois, "Recibo"); });
    abre(depois, "C");
    EXPECT_EQ(pedidos,
              QStringList({"B|Laser", "A,B|Jato de Tinta", "B|Laser", "A|Laser", "A|Laser", "A|Laser", "C|Laser"}));
    EXPECT_EQ(Valor("select count(*) from recpag where anexado='Z'"), "0");
}

TEST_F(VidaCliente, ShowsTheDebtAndReturnsTheChoice) {
    Sql("insert into empresa (descricao) values ('OCULTA')");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    Sql("insert into recpag (empresa,cliente,tipo,valorprevisto) values ('OCULTA','PADARIA SOL','2',7000)");
    // They repeat the money of other titles, paid or not.
    Sql("insert into recpag (empresa,cliente,tipo,valorreal,vinculo,documentoauxiliar) values "
        "('MATRIZ','PADARIA SOL','4',50,'R',''),('MATRIZ','PADARIA SOL','4',50,'D',null),"
        "('MATRIZ','PADARIA SOL','4',50,null,'DT-1{M}')");
    Sql("insert into recpag (empresa,cliente,tipo,valorreal,vinculo,clienteconta) values "
        "('MATRIZ','PADARIA SOL','4',100,'T','XXX-XXX-XXX-XXX')");
    // It was to be paid by card, whose fee was taken off its value.
    Sql("update recpag set valorprevisto=97,valorcomtaxa=100 where documento='A'");
    // The session keeps its own list of visible companies, so it has to be built again after the
    // rows above. Until then the 7000 of OCULTA could be counted in.
    MontaEmpresasVisiveis();
    robo.Janela("Vida do Cliente", [&](QWidget&) {
        Digita(form, "sol");
        Tecla(form, Qt::Key_Down);
        const auto* abertos = ControleDe<TGrade>(form, "abertos");
        EXPECT_EQ(TextosDaColuna(abertos, "situacao"), QStringList({"Vencido há 10 dias", "A vencer"}));
        EXPECT_EQ(TextosDaColuna(ControleDe<TGrade>(form, "recebidos"), "documento"), QStringList{"C"});
        EXPECT_EQ(TextoDoControle(ControleDe(form, "aberto")), "150,00");
        EXPECT_EQ(TextoDoControle(ControleDe(form, "vencido")), "100,00");
        // A counts with its full 100, not the 97 left after the card fee. It is 10 days late: 2
        // percent fine gives 2 and 0.1 percent a day gives 1, so 103, and B adds 50.
        EXPECT_EQ(TextoDoControle(ControleDe(form, "corrigido")), "153,00");
        for (int pagina = 0; pagina < 4; ++pagina) {
            SalvaPng(form, "vida_cliente" + QString::number(pagina));
            Tecla(form, Qt::CTRL | Qt::Key_Tab);
        }
        Tecla(form, Qt::Key_Return);
    });
    EXPECT_EQ(form.VidaMostrar("100% JOSÉ"), "PADARIA SOL");
}

TEST_F(VidaCliente, OpensOnTheClientOfTheTitlesCompany) {
    Sql("update cliente set empresa='MATRIZ'");
    Sql("insert into cliente (empresa,fantasia) values ('FILIAL','PADARIA SOL')");
    Sql("insert into recpag (empresa,cliente,tipo,documento,datavencimento,valorprevisto) values "
        "('FILIAL','PADARIA SOL','2','F','2024-03-16',7)");
    // Two clients share one name, and the company given to the window decides which is meant.
    // Searching again by name must not switch to the other one, so the sum is checked twice.
    for (const auto& [empresa, aberto] : {std::pair{"FILIAL", "7,00"}, {"MATRIZ", "150,00"}}) {
        TVidaCliente vida(empresa);
        robo.Janela("Vida do Cliente", [&](QWidget&) {
            EXPECT_EQ(TextoDoControle(ControleDe(vida, "aberto")), aberto);
            Preenche(ControleDe(vida, "Busca"), "padaria");
            EXPECT_EQ(TextoDoControle(ControleDe(vida, "aberto")), aberto);
            Tecla(vida, Qt::Key_Escape);
        });
        vida.VidaMostrar("PADARIA SOL");
    }
}

TEST_F(VidaCliente, SaysThatOneHiddenFromTheUserIsNotTheOneOnShow) {
    Sql("insert into empresa (descricao) values ('OCULTA')");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    Sql("insert into cliente (fantasia,empresa) values ('SOL','OCULTA')");
    MontaEmpresasVisiveis();
    robo.Ok("[SOL] é de outra empresa ou de outro vendedor").Janela("Vida do Cliente", [&](QWidget&) {
        // Return straight after the message must choose nobody, since the client asked for is not
        // on the list. Had it taken the first one there, the result would not be PADARIA SOL.
        Digita(form, "\n");
        Digita(form, "SOL");
        EXPECT_EQ(Listados(form), QStringList({"SOLANGE", "PADARIA SOL"}));
        Tecla(form, Qt::Key_Down);
        Digita(form, "\n");
    });
    EXPECT_EQ(form.VidaMostrar("SOL"), "PADARIA SOL");

    // Nor is his namesake in another company, whose titles the next papers would be for.
    Sql("insert into cliente (fantasia,empresa) values ('SOLANGE','OCULTA')");
    TVidaCliente vida("OCULTA");
    robo.Ok("[SOLANGE] é de outra empresa").Janela("Vida do Cliente", [&](QWidget&) {
        EXPECT_EQ(Listados(vida), QStringList());
    });
    vida.VidaMostrar("SOLANGE");
}

TEST_F(VidaCliente, TheClientAddedOrRenamedWhileChoosingIsTheOneMeant) {
    // Each pass opens Clientes from within the first window, once to add a client and once to
    // rename SOLANGE, the first found for sol. Back in the first window, Return has to give the
    // new name, though the search typed there was sol.
    for (const auto& [tecla, nome] : {std::pair{Qt::CTRL | Qt::Key_N, "ZULMIRA"}, {Qt::ALT | Qt::Key_A, "BENTO"}}) {
        TVidaCliente vida("MATRIZ");
        robo.Janela("Vida do Cliente",
                    [&](QWidget&) {
                        Digita(vida, "sol");
                        Clica(vida, "Cadastro");
                        Tecla(vida, Qt::Key_Return);
                    })
            .Janela("Clientes", [&](QWidget& clientes) {
                Tecla(clientes, tecla);
                Preenche(ControleDe(clientes, "fantasia"), nome);
                Preenche(ControleDe(clientes, "empresa"), "MATRIZ");
                if (QString(nome) == "BENTO") robo.Sim("passa a se chamar [BENTO]");
                Tecla(clientes, Qt::CTRL | Qt::Key_S);
                Tecla(clientes, Qt::Key_Escape);
            });
        EXPECT_EQ(vida.VidaMostrar({}), nome);
    }

    // Somebody else's telephone says nothing about the choice.
    robo.Janela("Vida do Cliente",
                [&](QWidget&) {
                    Digita(form, "padaria");
                    Sql("update cliente set fantasia='PADARIA SUL' where fantasia='PADARIA SOL'");
                    Clica(form, "Cadastro");
                    // The second change of name comes after Clientes was closed, just before
                    // Return. The window has to give the name that the client has by then, not the
                    // one last read.
                    Sql("update cliente set fantasia='PADARIA MAR' where fantasia='PADARIA SUL'");
                    Tecla(form, Qt::Key_Return);
                })
        .Janela("Clientes", [&](QWidget& clientes) {
            Preenche(ControleDe(clientes, "Busca"), "zulmira");
            Preenche(ControleDe(clientes, "celular"), "71 99999-0000");
            Tecla(clientes, Qt::CTRL | Qt::Key_S);
            Tecla(clientes, Qt::Key_Escape);
        });
    EXPECT_EQ(form.VidaMostrar({}), "PADARIA MAR") << "renamed on another workstation";
    EXPECT_EQ(Valor("select celular from cliente where fantasia='ZULMIRA'"), "71999990000");
}

TEST_F(VidaCliente, AClientInArrearsNeedsAReleaseWhenTheSwitchAsks) {
    DefineInterruptor("vidasenhacredito");
    Sql("update vendedor set tipousuario='USUARIO'");
    // The type of user is kept in the session as well as in the table, so both are changed; ANA
    // would otherwise still pass as a supervisor.
    Variaveis.TipoUsuarioAtivo = "USUARIO";
    robo.Janela("Vida do Cliente",
                [&](QWidget&) {
                    // Asks for the release, whose window has no steps here and so grants nothing,
                    // and the client is not chosen. SOLANGE has no titles and goes through without
                    // being asked about.
                    Tecla(form, Qt::Key_Return);
                    EXPECT_TRUE(form.isVisible());
                    Preenche(ControleDe(form, "Busca"), "solange\n");
                })
        .Janela("Liberação de Crédito", [](QWidget&) {});
    EXPECT_EQ(form.VidaMostrar("PADARIA SOL"), "SOLANGE");
}

TEST_F(VidaCliente, IsNotInArrearsWithinTheDaysThatItsOwnCompanyTolerates) {
    const TData vencimento(2024, 3, 5);
    EXPECT_EQ(AvisoDeBloqueio("PADARIA SOL", "MATRIZ", vencimento + 5), "");
    EXPECT_EQ(AvisoDeBloqueio("PADARIA SOL", "MATRIZ", vencimento + 6), "Título vencido há 6 dias");
    // Now the name belongs to two clients: the old one, moved to FILIAL, tolerates 5 days, and the
    // new one in MATRIZ tolerates 8. Eight days late is within the second limit alone, so an empty
    // answer proves that the title's company was used.
    Sql("update cliente set empresa='FILIAL'");
    Sql("insert into cliente (fantasia,empresa,diasbloqueio) values ('PADARIA SOL','MATRIZ',8)");
    EXPECT_EQ(AvisoDeBloqueio("PADARIA SOL", "MATRIZ", vencimento + 8), "");
}

TEST_F(VidaCliente, TheListGoesOnPastItsFirstBatch) {
    // seq_1_to_450 is a table that MariaDB makes up on the fly, one row for each number. The names
    // C001 to C450 sort before SOLANGE, so she is last of 453 and can be reached by paging only if
    // the list keeps loading.
    Sql("insert into cliente (fantasia) select concat('C',lpad(seq,3,'0')) from seq_1_to_450");
    robo.Janela("Vida do Cliente", [&](QWidget&) {
        for (int i = 0; i < 40; ++i) Tecla(form, Qt::Key_PageDown);
        Tecla(form, Qt::Key_Return);
    });
    EXPECT_EQ(form.VidaMostrar({}), "SOLANGE");
}

}  // namespace
}  // namespace torvic
