#pragma once

#include <QString>
#include <optional>

#include "boleto/regras_banco.h"
#include "common/titulos/tipo.h"
#include "platform/sql/resultado.h"
#include "platform/sql/transacao.h"

namespace torvic {

class TContaBancaria;

/// "1234-5", in its two parts. Points and blanks are dropped.
struct TNumeroComDigito {
    QString Numero, Digito;

    static TNumeroComDigito De(QString texto);
};

/// The rows of `conta` that stand for the same account of the bank, that one first. A firm may need several, to print
/// slips and payment books, and no two may give out the same number.
std::vector<TLinha> ContasIrmas(const TLinha& conta);

/// The number of the account's next remittance. The bank refuses one that it has had from the same payee, whichever of
/// these rows it came from.
qint64 ProximoLote(const TLinha& conta);

/// The rows of one account of the bank. Another company may have an account of the same name, and titles name theirs.
class TContasDoBanco {
public:
    explicit TContasDoBanco(const std::vector<TLinha>& contas);
    explicit TContasDoBanco(const std::vector<TContaBancaria>& contas);

    /// The condition of the rows of `tabela` that lie in one of them.
    TSql Titulos(const QString& tabela) const;
    /// Whether a title of that company lies in one of them.
    bool Tem(const QString& clienteConta, const QString& empresa) const;

    QStringList Nomes;
    std::vector<qint64> Recnos;

private:
    bool temHomonimas_;
};

/// The condition of the rows of `conta` that issue slips: for these the user can choose to read a return.
TSql ContasComBoletos();

/// The account that the settings name, for what is of that company. Where it is another one's, a company with bank
/// accounts gets one of them: first those that issue slips, of these `sua`, in which the title lies already, then the
/// oldest. One that has only a cash drawer shares the other one's, and so do the receivables of one that issues no
/// slips, if the other one does. In the place of a cash drawer it gets its own, if it has one. None that was closed is
/// proposed, but for `sua` where the settings name none.
QString ContaProposta(TFamiliaTitulo familia, const QString& padrao, const QString& empresa, const QString& sua = {});

/// The account of a title or part in `conta` that goes over to that company. Only one of another company is left, for
/// `sua`, if that is not empty, or else for the one that `ContaProposta` gives in its place.
QString ContaNaEmpresa(TFamiliaTitulo familia, const QString& conta, const QString& empresa, const QString& sua);

/// Locks that row and its sisters until the transaction ends, and returns the row as it is by then.
TLinha TravaComIrmas(TTransacao& transacao, const TLinha& conta);

/// A row of `conta`, with the bank that it names.
class TContaBancaria {
public:
    /// Throws as `Le` does.
    explicit TContaBancaria(const TLinha& linha);
    /// Throws TErro for an account that does not exist, or whose bank is unknown or has no slips.
    static TContaBancaria Le(const QString& nome);
    /// That of titles with an account of this name, for each of which `ContaDoTitulo` gave one of these rows. Throws
    /// TErro also when they are several.
    static TContaBancaria DosTitulos(const QString& nome, const std::vector<qint64>& recnos);
    /// The account as it is by then, with its row and its sisters locked until the transaction ends. Whoever numbers,
    /// remits or settles locks them.
    static TContaBancaria Trava(TTransacao& transacao, const TContaBancaria& conta);
    /// This account and its sisters.
    std::vector<TContaBancaria> ComIrmas() const;

    TValor operator[](const char* coluna) const { return linha_[coluna]; }
    /// Trimmed.
    QString Texto(const char* coluna) const { return linha_[coluna].Texto().trimmed(); }

    const TLinha& Linha() const { return linha_; }
    qint64 Recno() const { return linha_["recno"].Inteiro(); }
    QString Nome() const { return Texto("clienteconta"); }
    boleto::TTipoCobranca Banco() const { return banco_; }
    /// What that bank asks of it.
    const boleto::TRegrasDoBanco& Regras() const;
    /// None for an account that prints slips but sends no remittances.
    std::optional<boleto::TLayoutRemessa> Cnab() const;
    boleto::TModeloBoleto ModeloDoBoleto() const;

    TNumeroComDigito Agencia() const { return TNumeroComDigito::De(Texto("agencia")); }
    TNumeroComDigito Conta() const { return TNumeroComDigito::De(Texto("numeroconta")); }
    /// Its digit may follow a "-" or stand in a column of its own.
    TNumeroComDigito CodigoCedente() const;

    /// Throws a TErro that names the account, and the column by its caption in the editor.
    [[noreturn]] void Recusa(const char* coluna, const QString& motivo = "não foi preenchido") const;
    /// `Texto`, which may not be empty.
    QString Exigido(const char* coluna) const;
    /// Refuses with the captions of all that are empty. Null stands for no column.
    void ExigeTodos(std::initializer_list<const char*> colunas) const;
    /// A column of digits; 0 when it is empty.
    qint64 Numero(const char* coluna) const;

private:
    TContaBancaria(const TLinha& linha, boleto::TTipoCobranca banco) : linha_(linha), banco_(banco) {}

    TLinha linha_;
    boleto::TTipoCobranca banco_ = boleto::cobNenhum;
};

}  // namespace torvic
