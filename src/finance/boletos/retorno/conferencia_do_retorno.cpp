#include "finance/boletos/retorno/conferencia_do_retorno.h"

#include "boleto/texto.h"
#include "db/acesso/pesquisa.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/boletos/pagador.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// Whether the bank may have another slip under the number of that open title's own. Somebody set the account's last
/// number back, or another program had given it out.
bool PodeSerOutro(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
    return dono.Emitido && dono.Titulo->AReceber() && !ocorrencia.Documento.isEmpty() &&
           ocorrencia.Documento != ocorrencia.Numero;
}

/// Whether that holds for the document and the value which the title has, or its slip had.
template <typename TCondicao>
bool AlgumaVez(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo, TFatosDoRetorno& fatos,
               TCondicao condicao) {
    return condicao(titulo.Documento, titulo.ValorDevido()) ||
           std::ranges::any_of(fatos.De(ocorrencia, TFato::Emissao), [&](const TFatoDeTitulo* f) {
               return f->Titulo == titulo.Identidade && condicao(f->Documento, f->Valor);
           });
}

/// As far as an exchange told of the title's present number. It also tells of a note that was typed there.
bool EmitidoEmOutraInstalacao(qint64 titulo, const QString& numero) {
    return !numero.isEmpty() && numero == Digitos(numero) && !BoletosEmitidos({titulo}).contains(titulo, numero) &&
           Existe("fatotitulo",
                  {"id_titulo=? and fato=? and numero=?", titulo, LetraDe(TFato::BoletoNaTroca), numero}) &&
           SemNumeroDeBoleto({titulo}).empty();
}

}  // namespace

TConferenciaDoRetorno::TConferenciaDoRetorno(const QString& conta, const std::vector<TOcorrenciaDeRetorno>& ocorrencias,
                                             TFatosDoRetorno& fatos, TRelatorioDoRetorno& relatorio)
    : conta_(conta), fatos_(fatos), relatorio_(relatorio) {
    QStringList documentos;
    for (const TOcorrenciaDeRetorno& ocorrencia : ocorrencias) {
        for (const TFatoDeTitulo& fato : fatos.DoNumero(ocorrencia.Numero))
            if (fato.Fato == TFato::Remessa) documentos << PagadorRemetido(fato);
    }
    documentos.removeAll(QString());
    documentos.removeDuplicates();
    if (documentos.isEmpty()) return;
    QStringList comoDigitados = documentos;
    for (const QString& documento : documentos) comoDigitados << CpfOuCnpjFormatado(documento);
    for (const TLinha& cliente :
         LeSql({"select fantasia,cgc,cpf from cliente where cgc in (?) or cpf in (?)", comoDigitados, comoDigitados})) {
        for (const char* coluna : {"cgc", "cpf"}) {
            pagadores_.insert(ParaQt(boleto::SemPontuacao(cliente[coluna].Texto().toStdString())),
                              ChaveDoNome(cliente["fantasia"].Texto()));
        }
    }
}

QString TConferenciaDoRetorno::PorqueIgnora(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono,
                                            bool pago) const {
    if (!ocorrencia.OutroDono.isEmpty()) return ", que é " + ocorrencia.OutroDono;
    if (!dono.Titulo) return {};
    const TTitulo& titulo = *dono.Titulo;
    if ((ocorrencia.DigitoErrado || (ocorrencia.CopiaDifere && dono.Emitido)) && !NomeiaTitulo(ocorrencia, titulo)) {
        return ": o próprio arquivo mostra que um dígito dele está errado. Confira com o banco o documento [" +
               ocorrencia.Documento + ']';
    }
    if (DeOutroAno(ocorrencia, titulo)) {
        return ", de " + QString::number(ocorrencia.Ano) + ": o documento que tem aqui esse número é de " +
               QString::number(titulo.DataDocumento.Ano());
    }
    if (pago && DeOutroBoleto(ocorrencia, dono)) {
        return ", do documento [" + ocorrencia.Documento + "], de " + Formatada(ocorrencia.Valor) +
               ": aqui esse número é do documento [" + titulo.Documento + "], de " + Formatada(titulo.ValorDevido()) +
               ". Confira com o banco de quem ele é";
    }
    return {};
}

bool TConferenciaDoRetorno::NomeiaTitulo(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const {
    return AlgumaVez(ocorrencia, titulo, fatos_,
                     [&](const QString& documento, TMoeda) { return ocorrencia.NomeiaDocumento(documento); });
}

bool TConferenciaDoRetorno::DeOutroAno(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const {
    return ocorrencia.Ano != 0 && !titulo.DataDocumento.Vazia() && ocorrencia.Ano != titulo.DataDocumento.Ano() &&
           !NomeiaTitulo(ocorrencia, titulo);
}

/// Neither the document nor the value is the slip's.
bool TConferenciaDoRetorno::DeOutroBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) const {
    return PodeSerOutro(ocorrencia, dono) && ocorrencia.Valor > 0 &&
           fatos_.PagamentosDe(ocorrencia, *dono.Titulo).empty() &&
           !AlgumaVez(ocorrencia, *dono.Titulo, fatos_, [&](const QString& documento, TMoeda valor) {
               return ocorrencia.NomeiaDocumento(documento) || IguaisEmCentavos(valor, ocorrencia.Valor);
           });
}

/// Another document of the same value may have been typed on the bank's site, but many clients owe the same.
void TConferenciaDoRetorno::ComparaDocumento(const TOcorrenciaDeRetorno& ocorrencia, const TDonoDoBoleto& dono) {
    if (!dono.Titulo || !PodeSerOutro(ocorrencia, dono)) return;
    const TTitulo& titulo = *dono.Titulo;
    if (NomeiaTitulo(ocorrencia, titulo)) {
        devolveDocumentos_ = true;
    } else {
        outroDocumento_ << " " + ocorrencia.Numero + ": [" + ocorrencia.Documento + "] no banco, [" + titulo.Documento +
                               "] aqui, de " + titulo.Cliente;
    }
}

void TConferenciaDoRetorno::Conclui() {
    if (!devolveDocumentos_) return;
    for (const QString& boleto : outroDocumento_) relatorio_.Destaca(TAtencao::OutroDocumento, boleto);
}

void TConferenciaDoRetorno::ComparaBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) {
    const QString pago = " [" + titulo.Documento + "] de " + titulo.Cliente + ": pago o " + ocorrencia.Numero;
    if (const QString outro = OutroPagador(ocorrencia, titulo); !outro.isEmpty()) {
        relatorio_.Destaca(TAtencao::OutroPagador, pago + ", em nome de " + outro);
    } else if (const QString novo = BoletoNovo(ocorrencia, titulo); !novo.isEmpty()) {
        relatorio_.Destaca(TAtencao::BoletoAntigo, pago + ", falta a baixa do " + novo);
    }
}

/// The CPF or CNPJ of another client than the title's, in whose name alone the bank has the slip; else empty. The title
/// was billed to the wrong client, who may have paid what another owes.
QString TConferenciaDoRetorno::OutroPagador(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const {
    QString outro;
    for (const TFatoDeTitulo* fato : fatos_.De(ocorrencia, TFato::Remessa)) {
        const QStringList donos = pagadores_.values(PagadorRemetido(*fato));
        // Nobody has a number that was corrected since.
        if (donos.isEmpty() || donos.contains(ChaveDoNome(titulo.Cliente))) return {};
        outro = CpfOuCnpjFormatado(PagadorRemetido(*fato));
    }
    return outro;
}

/// The slip that took the place of the one that was paid, and is still out; else empty.
QString TConferenciaDoRetorno::BoletoNovo(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const {
    const QString atual = titulo.NumeroDocumento.trimmed();
    if (atual == ocorrencia.Numero) return {};
    if (EmitidoEmOutraInstalacao(titulo.Identidade, atual)) return atual;
    const TBoletoComConta ultimo = BoletosComConta({titulo.Identidade}, conta_).value(titulo.Identidade);
    return ultimo.Numero == ocorrencia.Numero ? QString() : ultimo.Texto;
}

}  // namespace torvic
