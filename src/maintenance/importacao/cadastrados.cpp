/*
 * Ties lines of the file to the rows of the table that they mean, by a pointer in the record. A
 * pass by CPF or CNPJ goes first, and one by name or code takes the lines left over; a row once
 * taken is flagged, so that the second pass does not give it to another line. The pointers lead
 * into the vector that the constructor fills, which must neither grow nor die while the records
 * are in use. Conflicts become refusals, on which the importer stops before it writes.
 */
#include "maintenance/importacao/cadastrados.h"

#include "common/chaves/interruptores.h"
#include "common/sessao/alcance.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

bool TCadastrado::MudaDeEmpresa(const TRegistroTxt& registro) const {
    const QString empresa = registro.Empresa.value_or(QString());
    return !empresa.isEmpty() && !Iguais(Empresa.trimmed(), empresa);
}

TCadastrados::TCadastrados(const TImportacao& importacao) : importacao_(importacao) {
    // Hidden rows come too, with the visibility test as a column and not as a filter: a line that
    // means one must be refused, not added as a new row.
    for (const TLinha& linha :
         LeSql({"select ?,empresa,recno,?,? from ? order by recno", Identificador(importacao.Chave),
                TSql("true").E(Visiveis(importacao.Tabela)),
                importacao.Participante ? TSql("cgc,cpf") : TSql("null,null"), Identificador(importacao.Tabela)})) {
        cadastrados_.push_back({linha[2].Inteiro(),
                                linha[0].Texto(),
                                linha[1].Texto(),
                                linha[3].Inteiro() != 0,
                                {linha[4].Texto(), linha[5].Texto()}});
    }
}

void TCadastrados::Reconhece(std::vector<TRegistroTxt>& registros, TAvisosDeLinhas& recusas) {
    if (importacao_.Participante) ReconhecePeloNumero(registros);
    ReconhecePelaChave(registros, recusas);
}

/// Only where the number means one row and one line: a daughter may pay by her father's.
void TCadastrados::ReconhecePeloNumero(std::vector<TRegistroTxt>& registros) {
    // Null where several have it.
    QHash<QString, TCadastrado*> donos;
    for (const auto& [documento, permite] :
         {std::pair{&TDocumentos::Cnpj, "clientepermitecnpjigual"}, {&TDocumentos::Cpf, "clientepermitecpfigual"}}) {
        // Where clients may share this number it cannot tell one from another, so their lines are
        // left to the pass by key.
        if (importacao_.Tabela == "cliente" && ConfigAtiva(permite)) continue;
        for (TCadastrado& cadastrado : cadastrados_) {
            const QString& numero = (cadastrado.Documentos.*documento)();
            // With three rows of one CPF, the first stores its pointer, the second a null, and the
            // third still finds the key and stays null.
            if (!numero.isEmpty()) donos[numero] = donos.contains(numero) ? nullptr : &cadastrado;
        }
    }
    std::map<TCadastrado*, std::vector<TRegistroTxt*>> procurados;
    for (TRegistroTxt& registro : registros) {
        // A missing or shared CNPJ gives null, and then the CPF is tried. A row found by its CPF
        // is still dropped below if both sides have valid CNPJs that differ.
        TCadastrado* dono = donos.value(registro.Documentos.Cnpj());
        if (!dono) dono = donos.value(registro.Documentos.Cpf());
        // Another company may have registered the same person.
        if (dono && dono->Visivel && !dono->MudaDeEmpresa(registro) &&
            dono->Documentos.Mesmos(registro.Documentos).value_or(false))
            procurados[dono].push_back(&registro);
    }
    for (const auto& [dono, linhas] : procurados) {
        // Two lines with the number of one row are both left to the pass by key.
        if (linhas.size() != 1) continue;
        linhas.front()->Cadastrado = dono;
        dono->Tomado = true;
    }
}

void TCadastrados::ReconhecePelaChave(std::vector<TRegistroTxt>& registros, TAvisosDeLinhas& recusas) {
    QHash<QString, std::vector<TCadastrado*>> cadastrados;
    for (TCadastrado& cadastrado : cadastrados_) {
        QString chave = cadastrado.Chave;
        if (importacao_.Participante) chave.remove('\'');  // which older lists left there
        cadastrados[ChaveDoNome(chave)].push_back(&cadastrado);
    }
    QHash<QString, qsizetype> linhas;
    for (TRegistroTxt& registro : registros) {
        if (registro.Cadastrado) continue;
        const QString chave = ChaveDoNome(registro.Chave), empresa = registro.Empresa.value_or(Variaveis.EmpresaPadrao);
        const bool porEmpresa = importacao_.PorEmpresa && registro.Empresa;
        // Code 10 of companies A and B makes two entries, so both lines pass. Without the company
        // it is one entry, and the second line is refused.
        const QString qual = porEmpresa ? chave + '\n' + ChaveDoNome(empresa) : chave;
        if (const auto outra = linhas.constFind(qual); outra != linhas.cend()) {
            recusas.Anota(registro.Linha, "[" + registro.Chave + "] já está na linha " + QString::number(*outra + 1) +
                                              ", com outros dados");
            continue;
        }
        linhas[qual] = registro.Linha;
        // An unknown key gets an empty list here, which leads to a null and so to a new row.
        const std::vector<TCadastrado*>& comAChave = cadastrados[chave];
        TCadastrado* cadastrado = DaEmpresa(comAChave, empresa, porEmpresa);
        // Two clients or suppliers cannot have one name, so it is the one whom another line means.
        if (!cadastrado && importacao_.Participante && !comAChave.empty()) cadastrado = comAChave.front();
        if (!cadastrado) continue;
        if (!cadastrado->Visivel) {
            recusas.Anota(registro.Linha,
                          "[" + registro.Chave +
                              "] é de outra empresa ou de outro vendedor, e você não tem direito a ver o cadastro");
        } else if (cadastrado->Tomado || !cadastrado->Documentos.Mesmos(registro.Documentos).value_or(true)) {
            recusas.Anota(registro.Linha,
                          "[" + registro.Chave + "] não é o do cadastro, que tem o " + cadastrado->Documentos.Texto());
        }
        cadastrado->Tomado = true;
        registro.Cadastrado = cadastrado;
    }
}

/// Of those that no line means yet: that of the company. Else the oldest or, if it is to be `soDela`, one without any.
TCadastrado* TCadastrados::DaEmpresa(const std::vector<TCadastrado*>& comAChave, const QString& empresa,
                                     bool soDela) const {
    // With row 3 of no company and row 7 of B, a line of B gets row 7 and a line of C gets row 3.
    // If row 3 were of A, `soDela` would give C null, and so a new row.
    TCadastrado* outro = nullptr;
    for (TCadastrado* cadastrado : comAChave) {
        if (cadastrado->Tomado) continue;
        const QString dele = cadastrado->Empresa.trimmed();
        if (Iguais(dele, empresa)) return cadastrado;
        if (!outro && (!soDela || dele.isEmpty())) outro = cadastrado;
    }
    return outro;
}

// Hidden since before the import: the importer leaves these out when it looks for rows that its
// own changes hid.
QSet<qint64> TCadastrados::Escondidos() const {
    QSet<qint64> escondidos;
    for (const TCadastrado& cadastrado : cadastrados_)
        if (!cadastrado.Visivel) escondidos << cadastrado.Recno;
    return escondidos;
}

}  // namespace torvic
