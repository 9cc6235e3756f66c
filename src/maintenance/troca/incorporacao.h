#pragma once

#include "core/mensagem.h"
#include "maintenance/troca/banco_captura.h"
#include "maintenance/troca/regras.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

/// What a merge has to tell once the work is over.
struct TRelato {
    /// The labels of the kinds that came in.
    QStringList Incorporados;
    /// "[Clientes]: reason", for each kind that failed.
    QStringList Falhas;
    /// `Falhas` then names what was left out.
    bool Cancelado = false;
    std::vector<TMensagem> Avisos;
    /// Titles that may be here twice now. No run that has some is told to be a success.
    QStringList Duvidas;
    /// The stock of the whole firm is to be recounted.
    bool ContarEstoque = false;

    void Avisa(const QString& texto, const QColor& cor = Cores::Amarelo) {
        Avisos.push_back({.Texto = texto, .Cor = cor});
    }
    /// `Duvidas` apart.
    void MostraAvisos() const;
};

/// The notice for a table that the firm's database lacks.
QString AvisoDeTabelaAusente(const QString& tabela);

/// Logs the start and the end of a stock recount.
void RegistraContagem(const QString& operacao, const TEscopo& escopo, const std::function<void()>& contagem);

/// The merge of one company's data, kind by kind. It is long work for as long as the object lives.
class TIncorporacao {
public:
    /// Each kind is logged under `operacao`, if there is one.
    TIncorporacao(const TBancoDeCaptura& captura, const TEscopo& escopo, const QString& operacao = {});

    void Etapa(const QString& texto) { trabalho_.Etapa(texto); }

    /// False, with a notice, when this installation has no table for that kind.
    bool TemDestino(const TRegra& regra);
    /// Whether the mounted tables of those kinds have rows, yet none that is meant for this company.
    bool DeOutraEmpresa(const std::vector<TRegra>& regras) const;

    /// Runs `incorpora`, which brings that kind in, until a cancel: then this one and the later ones are named as
    /// failed. When nothing has come in yet, the cancel throws.
    void AteCancelar(const TRegra& regra, const std::function<void()>& incorpora);
    /// Has the mounted tables name people as they are called here. Nothing of `regra` may come in after a failure,
    /// while nobody can tell whose it is.
    bool Reconhece(const TRegra& regra, bool naFilial);
    /// Merges the mounted tables of that kind, whole or not at all. False when it failed; only a lost server and a
    /// cancel throw.
    bool Incorpora(const TRegra& regra);
    /// Does something else for that kind, of which a failure is named in the same way.
    bool Tenta(const TRegra& regra, const std::function<void()>& acao);
    /// Logs and tells that the source has nothing of that kind.
    void SemLinhas(const TRegra& regra);
    void Falhou(const TRegra& regra, const QString& motivo);
    /// Tells and logs what a merge had to say.
    void Avisa(const QStringList& avisos);

    TRelato Relato;

private:
    /// The rows that only this company can be meant to receive.
    TSql DestaEmpresa(const TRegra& regra) const;
    void Executa(const TRegra& regra);
    void TrazNomesDaqui(const TRegra& regra);
    TRegra SemOsArquivados(TRegra regra);
    void Registra(const QString& operacao, const QString& detalhe) const;
    QString Detalhe(const QString& rotulo) const;

    const TBancoDeCaptura& captura_;
    const TEscopo escopo_;
    const QString operacao_;
    TTrabalhoLongo trabalho_;
    std::optional<TTrabalhoLongo::TSemCancelar> cancelada_;
};

}  // namespace torvic
