/*
 * Gives the widget tests a complete form on a real database table: a connection, a dataset opened
 * on three people in order of name, and one control of each kind bound to a column. Edits pass
 * from the controls through the dataset to the table, where Gravado reads the stored value back.
 * Messages shown as errors collect in Erros.
 */
#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"
#include "support/robo.h"
#include "support/servidor.h"

namespace torvic {

/// A small registry form over a real table.
struct TCadastro : TForm {
    TCadastro() : TForm("Cadastro") {
        Conexao.Executa(
            "create table pessoa (recno int auto_increment primary key, nome varchar(12), uf varchar(2), limite double,"
            " desde date, ativo varchar(1), obs text, foto blob) charset latin1");
        // Beto's "XX" is not among the states offered, and his empty number and date give the
        // tests null values.
        Conexao.Executa(
            "insert into pessoa (nome, uf, limite, desde, ativo) values ('Ana', 'BA', 1234.5, '2024-03-15', 'S'),"
            " ('Beto', 'XX', null, null, 'N'), ('Caio', 'SP', -7, '2020-01-02', 'S')");
        Dados["recno"].SomenteLeitura = true;
        Dados["obs"].Visivel = Dados["foto"].Visivel = false;
        Dados.Abre(Conexao, TSelecao{.Tabela = "pessoa", .Ordem = "nome"});
        Grade->DefineLista("uf", {"BA", "SE", "SP"});
        Barra()->Adiciona("&Salvar", "gravar", [this] { Dados.Grava(); });
        Monta({Linha({{"Nome", Nome}, {"UF", Uf}, {"Limite", Limite}, {"Desde", Desde}, Ativo}),
               Linha({{"Observação", Obs, 3}, {"Foto", Foto}}), Grade});
        DefineTamanho(720, 420);
        // The handler holds this form's address, so the destructor has to take it back before the
        // members go.
        DefineExibicaoDeErros([this](const QString& erro) { Erros << erro; });
        Ativa(*this);
    }
    ~TCadastro() override { DefineExibicaoDeErros({}); }

    // Asks the table and not the dataset, so an edit that was not saved does not show. Row 1 is
    // Ana.
    TValor Gravado(const QString& coluna, int recno = 1) {
        return Conexao.Valor({"select ? from pessoa where recno=?", Identificador(coluna), recno});
    }

    // The order matters: the connection outlives the dataset, and the dataset must exist before
    // the controls that receive it.
    TConexao Conexao{BancoDeTeste()};
    TDataset Dados;
    TEdit* Nome = new TEdit(Dados, "nome", {.Maiusculas = true});
    TCombo* Uf = new TCombo(Dados, "uf", {.Itens = {"BA", "SE", "SP"}, .Largura = 3});
    TEditNumero* Limite = new TEditNumero(Dados, "limite");
    TEditData* Desde = new TEditData(Dados, "desde");
    TCheck* Ativo = new TCheck("Ativo", Dados, "ativo");
    TMemo* Obs = new TMemo(Dados, "obs");
    TImagem* Foto = new TImagem(Dados, "foto");
    TGrade* Grade = new TGrade(Dados);
    QStringList Erros;
};

}  // namespace torvic
