#pragma once

#include "maintenance/troca/instalacoes.h"
#include "maintenance/troca/procedimentos.h"
#include "support/servidor_ftp.h"

namespace torvic {

inline constexpr char SemVendas[] = "Não existe Movimento no Arquivo de Vendas";
inline constexpr char SucessoNaFilial[] = "Sucesso na Recepção dos Arquivos Vindo da Matriz";
inline constexpr char SucessoNaMatriz[] = "Captura Internet concluída com Sucesso";

/// Exchanges packages between them, over an FTP server.
class Troca : public TTesteComInstalacoes {
protected:
    Troca() {
        Configuracoes.FtpTroca = ftp.Conta();
        robo.Tolera("danfe da empresa [");
        robo.Tolera("] enviado com Sucesso");
        robo.Tolera("já tinha sido recebido");
    }

    void EnviaDaMatriz(const QStringList& itens) {
        Entra("MATRIZ");
        MatrizEnviarFilial(Marco("MATRIZ"), itens);
    }

    void RecebeNoNorte(const QString& mensagem = SucessoNaFilial) {
        Entra("NORTE");
        robo.Ok(mensagem);
        FilialReceberMatriz(Marco("NORTE"));
        EXPECT_TRUE(robo.Terminou());
    }

    /// The next package comes in as one that was made anew.
    static void EsqueceOPacote() { Sql("update empresa set pacoterecebido=null"); }

    /// From the branch that was last entered.
    void EnviaDaFilial() { FilialEnviarMatriz(Marco(Configuracoes.FilialFtp)); }

    bool RecebeNaMatriz(const QStringList& filiais, const QString& mensagem = SucessoNaMatriz) {
        Entra("MATRIZ");
        robo.Ok(mensagem);
        return MatrizReceberFilial(Marco("MATRIZ"), filiais);
    }

    /// The package of the branch "NORTE" goes up to the head office, and the latter's down to it.
    void Sobe() {
        Entra("NORTE");
        EnviaDaFilial();
        RecebeNaMatriz({"NORTE"});
    }
    void Desce(const QStringList& itens) {
        EnviaDaMatriz(itens);
        RecebeNoNorte();
    }
    /// Both, at six in the evening of a day of March 2024.
    void Noite(int dia, const QStringList& itens = {"Cliente", "Movimento Financeiro"}) {
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
        Sobe();
        Desce(itens);
    }

    /// For the next case of a test, which then begins at the head office. `tabelas` is separated by spaces.
    void EsvaziaOsDois(const QString& tabelas) {
        for (const char* onde : {"NORTE", "MATRIZ"}) {
            Entra(onde);
            for (const QString& tabela : tabelas.split(' ')) Sql({"delete from ?", Identificador(tabela)});
        }
    }

    /// No package of either end is empty.
    void LancaNosDois() {
        for (const auto& [id, onde] : {std::pair(1, "NORTE"), std::pair(2, "MATRIZ")}) {
            Entra(onde);
            Sql(
                {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
                 "(?,'NORTE','2',?,curdate(),now())",
                 id, QString(onde)});
        }
    }

    /// Works on a table of a package, if that has it.
    static void NaTabela(TArquivos& arquivos, const QString& nome,
                         const std::function<void(TBancoProvisorio&, const TSql&)>& acao) {
        if (!arquivos.contains(nome + ".frm")) return;
        TBancoProvisorio provisorio(TcDb->Rede.Parametros);
        const auto arquivo = [&](const QString& extensao) { return provisorio.Pasta() + '/' + nome + extensao; };
        for (const QString& extensao : ExtensoesMyIsam)
            GravaArquivo(arquivo(extensao), arquivos[nome + extensao.toLower()]);
        const TSql tabela = provisorio.Tabela(nome);
        acao(provisorio, tabela);
        provisorio.Executa({"flush tables ?", tabela});
        for (const QString& extensao : ExtensoesMyIsam)
            arquivos[nome + extensao.toLower()] = LeArquivo(arquivo(extensao));
    }

    /// The package becomes what an installation would send that knows no identities.
    void TiraAsIdentidades(const QString& pacote) {
        ReescreveZip(ftp.Caminho(pacote), [](TArquivos& arquivos) {
            for (const QString nome : {"ftprecpag", "ftpcliente", "ftpfornec", "ftpvendedor"}) {
                NaTabela(arquivos, nome, [&](TBancoProvisorio& provisorio, const TSql& tabela) {
                    if (nome == "ftprecpag") {
                        provisorio.Executa({"delete from ? where tipo='0'", tabela});
                        provisorio.Executa(
                            {"alter table ? drop id_titulo, drop id_origem, drop vinculo, drop situacao, drop "
                             "custodia, drop atividade, drop defora, drop versaoboleto, drop boletos, drop anotacoes, "
                             "drop fatos",
                             tabela});
                    }
                    provisorio.Executa({"alter table ? drop id_pessoa", tabela});
                });
            }
        });
    }

    static QStringList Recebidos() { return QDir(CaminhoPrograma("internet/recebido")).entryList({"*.zip"}); }

    TServidorFtp ftp;
};

}  // namespace torvic
