/*
 * Gives the registry tests short ways to open a form on a record, fill its fields by name and read
 * back rows, lists and the focused control as plain text that can be compared in one line.
 */
#pragma once

#include "common/sessao/listas.h"
#include "db/conexoes.h"
#include "platform/widgets/controles.h"
#include "registry/base/cadastro.h"
#include "support/consultas.h"
#include "support/gestos_grade.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {

/// "a|b;c|d"
inline QString Linhas(const TSql& sql) {
    return TextosDasLinhas(TcDb->Rede.Consulta(sql)).join(';');
}

inline void CriaFilial() {
    Sql("insert into empresa (id_empresa,descricao,ativo) values (2,'FILIAL','S')");
    // Has to follow the insert, so that the new company is taken into account.
    MontaEmpresasVisiveis();
}

/// A registry on the screen, standing on `nome`.
template <class T>
struct TAberto : T {
    explicit TAberto(const QString& nome = {}) {
        // Goes to the record first, so the form is already standing on it when it is shown.
        this->Posiciona(nome);
        Ativa(*this);
    }
};

using TDigitados = std::vector<std::pair<QString, QString>>;

inline void PreencheCampos(QWidget& form, const TDigitados& campos) {
    for (const auto& [campo, texto] : campos) Preenche(ControleDe(form, campo), texto);
}

inline QStringList Listados(QWidget& form, const QString& coluna = "fantasia") {
    return TextosDaColuna(ControleDe<TGrade>(form, "Lista"), coluna);
}

inline QString Focado(TForm& form) {
    return form.ControleAtivo()->objectName();
}

}  // namespace torvic
