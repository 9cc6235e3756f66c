#pragma once

#include <map>

#include "common/tabelas/listas.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"
#include "registry/base/conferencias.h"

namespace torvic {

/// The property of a field that Enter passes over.
inline constexpr char PassaNoEnter[] = "passanoenter";

/// Makes the captioned controls of a registry's row. Each is named after its field, which is how a refusal finds it.
class TCamposFicha {
public:
    explicit TCamposFicha(TDataset& ficha) : ficha_(ficha) {}

    /// In upper case; `peso` is its share of the row.
    TItem Texto(const QString& rotulo, const QString& campo, int peso = 1) const;
    /// As it is typed.
    TItem Livre(const QString& rotulo, const QString& campo, int peso = 1) const;
    TItem Edit(const QString& rotulo, const QString& campo, const TOpcoesEdit& opcoes) const;
    TItem Numero(const QString& rotulo, const QString& campo, const TOpcoesNumero& opcoes = {}) const;
    TItem Data(const QString& rotulo, const QString& campo) const;
    /// Takes its dots and dashes as soon as it is left.
    TItem Documento(const QString& campo, TDocumentoFiscal tipo) const;
    TItem Marca(const QString& rotulo, const QString& campo) const;
    /// It stands among the fields to fill in, and is right as it is: Enter goes on, or the address typed next would be
    /// lost there.
    TItem Ativo(const QString& rotulo) const;
    TItem Memo(const QString& rotulo, const QString& campo) const;

    TItem Combo(const QString& rotulo, const QString& campo, const TOpcoesCombo& opcoes) const;
    /// One of the values of another table, which are read whenever the combo is entered. F3 drops the list; F4, or
    /// a click on the caption, opens the table's editor.
    TItem Lista(const QString& rotulo, const QString& campo, TOrigemLista origem, TOpcoesCombo opcoes = {}) const;
    /// The same, but it takes other values too.
    TItem Sugestoes(const QString& rotulo, const QString& campo, const TOrigemLista& origem) const;

    TItem Empresa() const;
    /// The active resellers and staff.
    TItem Vendedor() const;
    /// The CNPJ, with the button that looks it up.
    TItem CnpjComConsulta() const;
    TItem Uf(const QString& campo) const;
    /// District, city, state and postcode, in that order.
    QWidget* Localidade(const QString& bairro, const QString& cidade, const QString& uf, const QString& cep) const;
    /// The main address of a client or supplier.
    QWidget* Endereco() const;
    /// The days to each of the seven instalments.
    QWidget* DiasPagar() const;
    /// A picture with the buttons that choose and remove it.
    TItem Imagem(const QString& titulo, const QString& campo) const;

    /// What was chosen in this edit from another table takes the name that its row has now: another workstation may
    /// have renamed it. Throws TRecusa when it is gone from a list that takes no other values.
    void SegueEscolhas() const;

private:
    struct TEscolha {
        TOrigemLista Origem;
        TValor Recno;
        bool Livre;
    };

    template <class T, class... TArgs>
    T* Cria(const QString& campo, const TArgs&... args) const {
        auto* controle = new T(ficha_, campo, args...);
        controle->setObjectName(campo);
        return controle;
    }

    TDataset& ficha_;
    const std::shared_ptr<std::map<TCampo*, TEscolha>> escolhas_ = std::make_shared<std::map<TCampo*, TEscolha>>();
};

}  // namespace torvic
