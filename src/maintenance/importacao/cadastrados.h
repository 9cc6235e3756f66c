#pragma once

#include "maintenance/importacao/arquivo_txt.h"

namespace torvic {

/// A row that the table has already.
struct TCadastrado {
    qint64 Recno;
    QString Chave, Empresa;
    /// To the user.
    bool Visivel;
    TDocumentos Documentos;
    /// A line of the file means it.
    bool Tomado = false;

    /// Whether the line says that it is of another company.
    bool MudaDeEmpresa(const TRegistroTxt& registro) const;
};

/// Finds which rows of the table the lines of a file mean.
class TCadastrados {
public:
    explicit TCadastrados(const TImportacao& importacao);

    /// A client or supplier is known by his CPF or CNPJ, whatever he is called here by now. Else a line means the row
    /// of its name or code, unless that is somebody else's, which is a refusal.
    void Reconhece(std::vector<TRegistroTxt>& registros, TAvisosDeLinhas& recusas);
    /// By `recno`.
    QSet<qint64> Escondidos() const;

private:
    void ReconhecePeloNumero(std::vector<TRegistroTxt>& registros);
    void ReconhecePelaChave(std::vector<TRegistroTxt>& registros, TAvisosDeLinhas& recusas);
    TCadastrado* DaEmpresa(const std::vector<TCadastrado*>& comAChave, const QString& empresa, bool soDela) const;

    const TImportacao& importacao_;
    /// The oldest first.
    std::vector<TCadastrado> cadastrados_;
};

}  // namespace torvic
