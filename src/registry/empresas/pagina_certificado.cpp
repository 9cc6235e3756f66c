/*
 * Shows the digital certificate stored for one company and replaces it with one read from a file.
 * `DefineEmpresa` chooses the company and ends in `Exibe`, which reads the stored certificate
 * again and fills the fixed fields. `EscolherClick` only puts a path in its field; `GuardarClick`
 * reads that file with the typed password, stores the result under `empresa_` and shows it through
 * `Exibe`.
 */
#include "registry/empresas/pagina_certificado.h"

#include <QFileDialog>

#include "core/recusa.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "platform/widgets/form.h"
#include "registry/empresas/certificado_empresa.h"

namespace torvic {
namespace {

// Goes by the server's clock, so a wrong date on the workstation changes nothing. A certificate
// that ends at this very moment still counts as valid.
bool Vencido(const TCertificado& certificado) {
    return certificado.ValidoAte < DataHoraServidor();
}

}  // namespace

TPaginaCertificado::TPaginaCertificado()
    : caminho_(ComNome("caminho", new TEdit)),
      senha_(ComNome("senha", new TEdit({.Largura = 20, .Senha = true}))),
      titular_(EditFixo({})),
      serial_(EditFixo({})),
      validade_(EditFixo({})),
      origem_(EditFixo({})),
      situacao_(Letreiro({}, Cores::Texto, 0, true)) {
    AoF3(
        caminho_, [this] { EscolherClick(); }, "pasta");
    QPushButton* guardar = Botao("Guardar certi&ficado", "gravar", [this] { GuardarClick(); });
    Encaixa(this,
            Coluna({Grupo("Novo certificado",
                          {Linha({{"Arquivo (.pfx ou .p12)", caminho_}, {"Senha", senha_}, guardar}),
                           Nota("O arquivo fica no banco de dados, com a senha cifrada. O programa não assina nem "
                                "envia nada com ele.")}),
                    Grupo("Certificado guardado", {situacao_,
                                                   {"Titular", titular_, 0},
                                                   Linha({{"Número de Série", serial_}, {"Validade", validade_}}),
                                                   {"Arquivo de Origem", origem_, 0}})}));
}

void TPaginaCertificado::DefineEmpresa(qint64 empresa) {
    // The field starts at -1, so the first call gets through even with 0 and disables the page. A
    // repeated call for the same company stops here and keeps a path or password that is half
    // typed.
    if (std::exchange(empresa_, empresa) == empresa) return;
    setEnabled(empresa > 0);
    caminho_->Limpa();
    senha_->Limpa();
    Exibe();
}

void TPaginaCertificado::EscolherClick() {
    const QString caminho = QFileDialog::getOpenFileName(this, "Escolher o certificado digital", {},
                                                         "Certificados (*.pfx *.p12 *.PFX *.P12);;Todos (*)");
    if (caminho.isEmpty()) return;
    caminho_->DefineTexto(caminho);
    Foco(senha_);
}

void TPaginaCertificado::GuardarClick() {
    const TArquivoDeCertificado arquivo =
        RecusandoEm(this, [this] { return LeArquivoDeCertificado(caminho_->Texto(), senha_->Texto()); });
    // There is no return in this branch: after the warning an expired certificate is stored too,
    // and `Exibe` then calls it expired.
    if (Vencido(arquivo.Certificado)) {
        Adverte(", este certificado venceu em " + Texto(arquivo.Certificado.ValidoAte.Data) + " !!!");
    }
    GravaCertificado(empresa_, arquivo);
    caminho_->Limpa();
    senha_->Limpa();
    Exibe();
}

void TPaginaCertificado::Exibe() {
    // Everything is emptied first, because the early returns below would otherwise leave the
    // previous company's data on show.
    for (TEdit* edit : {titular_, serial_, validade_, origem_}) edit->Limpa();
    situacao_->setText("Nenhum certificado.");
    DefineCor(situacao_, {}, Cores::TextoSuave);
    const TCertificadoGuardado guardado = empresa_ > 0 ? CertificadoDaEmpresa(empresa_) : TCertificadoGuardado();
    if (!guardado.Existe) return;
    serial_->DefineTexto(guardado.Serial);
    origem_->DefineTexto(guardado.Caminho);
    const std::optional<TCertificado>& aberto = guardado.Aberto;
    // Without `aberto` the password did not open the certificate, so only the serial number and
    // the file of origin are known; that case shares the colour of an expired one.
    const bool valido = aberto && !Vencido(*aberto);
    DefineCor(situacao_, {}, valido ? Cores::Verde : Cores::Urgencia);
    if (!aberto) return situacao_->setText("A senha guardada não abre o certificado nesta estação.");
    situacao_->setText(valido ? "Certificado guardado." : "Certificado vencido.");
    titular_->DefineTexto(aberto->Titular);
    validade_->DefineTexto(Texto(aberto->ValidoDe.Data) + " a " + Texto(aberto->ValidoAte.Data));
}

}  // namespace torvic
