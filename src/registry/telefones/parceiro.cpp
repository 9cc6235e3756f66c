#include "registry/telefones/parceiro.h"

#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "db/acesso/datasets.h"
#include "db/log.h"
#include "registry/base/campos.h"

namespace torvic {

TParceiro::TParceiro(qint64 recno) : TForm(recno ? "Alteração de Parceiro" : "Inclusão de Parceiro", "Parceiro") {
    const TCamposFicha c(ficha_);
    Monta({Linha({c.Texto("Nome", "nome"), c.Data("Nascimento", "nascimento")}),
           Linha({c.Livre("Telefone Comercial", "fonecomercial"), c.Livre("Telefone Residencial", "foneresidencial"),
                  c.Livre("Fax", "fax")}),
           c.Livre("E-mail", "email", 0), c.Texto("Endereço", "endereco", 0),
           c.Localidade("bairro", "cidade", "uf", "cep")});
    Atalho(Qt::CTRL | Qt::Key_S, Rodape()->Adiciona(
                                     "&Gravar", "gravar",
                                     [this] {
                                         Grava();
                                         accept();
                                     },
                                     "Gravar (Ctrl+S)"));
    Rodape()->AdicionaSaida();
    DefineTamanho(640, 310);

    ficha_.AntesDeGravar += [this] {
        ConfereChaveUnica(ficha_, "nome", "Nome", "parceiros");
        ConfereNascimento(ficha_["nascimento"]);
        ConfereEmail(ficha_["email"]);
        ConfereCep(ficha_["cep"]);
    };
    if (!AbrirArquivo(ficha_, TSelecao{.Tabela = "amigos", .Condicao = {"recno=?", recno}})) Aborta();
    Exige(recno == 0 || !ficha_.Vazio(), ", o parceiro foi excluído em outra estação !!!");
    ficha_.Edita();
}

void TParceiro::Grava() {
    const QString operacao = ficha_.Incluindo() ? "Inclusão" : "Alteração";
    try {
        ficha_.Grava();
    } catch (const TErroDeCampo& erro) {
        Recusa(erro.what(), findChild<QWidget*>(erro.Campo.toLower()));
    }
    GravaLog(operacao, operacao + " de parceiro [" + Nome() + "]");
}

void TParceiro::Fechando() {
    EncerraEdicao(ficha_, [this] { Grava(); });
}

}  // namespace torvic
