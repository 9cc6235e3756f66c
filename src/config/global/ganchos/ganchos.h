#pragma once

#include <QSize>

#include "config/global/paginas/contexto.h"

/// What the catalogue cannot say by itself: the rule of a field or button, and the panels made in code.
namespace torvic {

class TImagem;

struct TAlvoDaRegra {
    TContextoAjustes& Contexto;
    QWidget* Controle;
    /// Null for a button.
    TCampo* Campo;
};

/// Both throw `TErro` for a name that they do not know.
void AplicaRegra(const QString& nome, const TAlvoDaRegra& alvo);
QWidget* MontaPainel(const QString& nome, TContextoAjustes& contexto, const QString& argumento);

/// Makes a click on the bound picture choose another, and returns a button that does the same.
QWidget* BotaoDaImagem(TImagem* imagem, QSize limite);

namespace regras {

void Acrescimo(const TAlvoDaRegra& alvo);
void ConfigurarCarne(const TAlvoDaRegra& alvo);
void Contador(const TAlvoDaRegra& alvo);
void EscolheExecutavel(const TAlvoDaRegra& alvo);
void HorarioDoBackup(const TAlvoDaRegra& alvo);
void ImagemDoBalcao(const TAlvoDaRegra& alvo);
void ImpressaoPadrao(const TAlvoDaRegra& alvo);
void JurosAoDia(const TAlvoDaRegra& alvo);
void LogoDoVerso(const TAlvoDaRegra& alvo);
void NumeroDaMaquina(const TAlvoDaRegra& alvo);
void PastaDasFotos(const TAlvoDaRegra& alvo);
void PastaDosContratos(const TAlvoDaRegra& alvo);
void RotuloDoImposto(const TAlvoDaRegra& alvo);
/// Everybody else only reads the field.
void SoSupervisor(const TAlvoDaRegra& alvo);
void TabelaDaGrade(const TAlvoDaRegra& alvo);
void TipoDeOficina(const TAlvoDaRegra& alvo);
void TiposDeLancamento(const TAlvoDaRegra& alvo);
void TiposDePreco(const TAlvoDaRegra& alvo);

}  // namespace regras

namespace paineis {

QWidget* AtividadesComIpiNaBase(TContextoAjustes& contexto, const QString&);
QWidget* Balanca(TContextoAjustes& contexto, const QString&);
QWidget* BotaoDeAtalho(TContextoAjustes&, const QString& numero);
QWidget* Contrato(TContextoAjustes& contexto, const QString& numero);
QWidget* ImportarTxt(TContextoAjustes& contexto, const QString&);
QWidget* ImpressaoExtra(TContextoAjustes& contexto, const QString&);
QWidget* ImpressoesDaOficina(TContextoAjustes& contexto, const QString&);
QWidget* ImpressoesDoMovimento(TContextoAjustes& contexto, const QString&);
QWidget* LogoDaClinica(TContextoAjustes&, const QString&);
QWidget* LogoEspecial(TContextoAjustes&, const QString&);
QWidget* SenhaQuilar(TContextoAjustes& contexto, const QString&);
/// `produto` is "pesavel" or "naopesavel".
QWidget* Som(TContextoAjustes& contexto, const QString& produto);
QWidget* TesteDoLeitor(TContextoAjustes& contexto, const QString&);

}  // namespace paineis
}  // namespace torvic
