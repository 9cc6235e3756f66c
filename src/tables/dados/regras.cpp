/*
 * Carries out one step of a table's rules on the current row. `ExecutaPasso` tests the step's
 * conditions and then chooses by its action: refusals go to `Confere`, a few actions run at once,
 * and the rest reach `Preenche`, which stores in the step's column what `NovoValor` works out.
 * What must be told to the user goes through the caller's `avisa`.
 */
#include "tables/dados/regras.h"

#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "platform/texto.h"
#include "tables/dados/rotinas.h"

namespace torvic {
namespace {

/// The highest code plus one. Some tables keep their codes as text, in which "9" would come after "10".
qint64 CodigoSeguinte(const TCampo& campo) {
    const TDataset& dados = campo.Dataset();
    const TSql sql{"select max(cast(? as signed)) from ?", Identificador(campo.Nome()), Identificador(dados.Tabela())};
    // With "9" and "10" stored, the cast finds 10 and gives 11; as text the highest would be "9",
    // and 10 would be proposed again.
    return LeSql(sql, *dados.Conexao()).Valor().Inteiro() + 1;
}

/// The code proposed at the insert, unless another workstation took it meanwhile.
TValor CodigoLivre(const TCampo& campo) {
    // This step runs again under the table's lock, when `TTabela` writes the row, so a code found
    // free then stays free until the commit.
    const TDataset& dados = campo.Dataset();
    const TSql comOCodigo{"?=?", Identificador(campo.Nome()), campo.Valor()};
    const bool livre =
        !campo.Vazio() && LeSql(SelecaoDeExistencia(dados.Tabela(), comOCodigo), *dados.Conexao()).Vazio();
    return livre ? campo.Valor() : TValor(CodigoSeguinte(campo));
}

/// Any other text would be stored as 0.
qint64 NumeroDigitado(const TCampo& campo, const TAvisaRecusa& avisa) {
    if (const auto numero = InteiroDoTexto(campo.Texto())) return *numero;
    avisa({", [" + campo.Texto() + "] não é um número inteiro !!!", campo.Nome()}, {});
    Aborta();
}

TValor NovoValor(const TPassoRegra& passo, const TCampo& campo, const TContextoTabela& contexto,
                 const TAvisaRecusa& avisa) {
    const QString texto = campo.Texto();
    // The step's `Texto` changes its role with the action: a query for `Consulta`, a width for
    // `Zeros`, the value itself in the default case.
    switch (passo.Acao) {
        case TAcaoRegra::Consulta: return LeSql(contexto.Sql(passo.Texto)).Valor();
        case TAcaoRegra::Proximo: return CodigoSeguinte(campo);
        case TAcaoRegra::Livre: return CodigoLivre(campo);
        case TAcaoRegra::Capitaliza: return PrimeiraMaiuscula(texto);
        case TAcaoRegra::Maiusculas: return MaiusculaSemAspas(texto);
        case TAcaoRegra::Apara: return Apara(texto);
        case TAcaoRegra::Inteiro: return NumeroDigitado(campo, avisa);
        case TAcaoRegra::Digitos: return SoNumeros(texto);
        case TAcaoRegra::Zeros: return ZerosEsquerda(NumeroDigitado(campo, avisa), passo.Texto.toInt());
        default: return contexto.Texto(passo.Texto);
    }
}

void Preenche(const TPassoRegra& passo, const TContextoTabela& contexto, const TAvisaRecusa& avisa) {
    TCampo& campo = contexto.Linha->Campo(passo.Coluna);
    const TValor valor = NovoValor(passo, campo, contexto, avisa).Como(campo.Tipo());
    // An equal value must not put the row into edit, which would fire the edit events for nothing.
    if (valor.Texto() == campo.Texto()) return;
    contexto.Linha->Edita();
    campo = valor;
}

void Confere(const TPassoRegra& passo, const TContextoTabela& contexto, const TAvisaRecusa& avisa) {
    const auto achado = TestaRegra(passo.Teste, contexto);
    if (!achado) return;
    // Composed before the column is cleared, so that the message can still quote the refused
    // value.
    const QString texto = contexto.Texto(passo.Texto, *achado);
    if (passo.Limpa) contexto.Linha->Campo(passo.Coluna).Limpa();
    // When `TTabela` repeats a check inside its transaction, its `avisa` throws the refusal, and
    // `Aborta` is not reached.
    avisa({texto, passo.Onde}, passo.Forma);
    if (!passo.Forma.SoAviso) Aborta();
}

}  // namespace

void ExecutaPasso(const TPassoRegra& passo, const TContextoTabela& contexto, const TAvisaRecusa& avisa) {
    if (!ValemCondicoes(passo.Condicoes, contexto)) return;
    switch (passo.Acao) {
        case TAcaoRegra::Recusa: return Confere(passo, contexto, avisa);
        case TAcaoRegra::Lembra: return LembraValor(passo.Nome, contexto.Valor(passo.Coluna).Texto());
        // On the row's own connection, so a step of the `Escrever` moment belongs to the
        // transaction that is writing the row.
        case TAcaoRegra::Executa: GravaSql(contexto.Sql(passo.Texto), *contexto.Linha->Conexao()); return;
        case TAcaoRegra::Registra: return GravaLog(passo.Nome, contexto.Texto(passo.Texto));
        case TAcaoRegra::Gancho: return ExecutaGanchoDeTabela(passo.Nome, *contexto.Linha);
        default: return Preenche(passo, contexto, avisa);
    }
}

}  // namespace torvic
