#include "reports/empresa.h"

#include "common/sessao/alcance.h"
#include "common/sessao/empresa_em_uso.h"
#include "core/conversao/documentos.h"
#include "core/conversao/textos.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The settings name the firm, its address and its city. A firm of several companies may have typed another one's.
bool DescritaNaConfiguracao(const QString& empresa) {
    return Variaveis.EmpresasAtivas <= 1 && Iguais(empresa, Variaveis.EmpresaPadrao);
}

/// The session has the heading of the company in use, which of several is not the firm's.
TDadosEmpresa DadosDaFirma() {
    TDadosEmpresa dados{.Nome = Variaveis.EmpresaNomeCompleto,
                        .Linha2 = Variaveis.EmpresaEndereco2,
                        .Linha3 = Variaveis.EmpresaEndereco1,
                        .Cnpj = Configuracoes.CnpjEmpresa,
                        .Logo = Variaveis.LogoEmpresa,
                        .Cidade = Variaveis.EmpresaCidade};
    if (Variaveis.EmpresasAtivas > 1) {
        const TFirma firma = LeFirma();
        if (!firma.Nome.isEmpty()) {
            dados.Nome = firma.Nome;
            dados.Linha2 = firma.Rua;
            dados.Linha3 = firma.Lugar;
        }
    }
    dados.Remetente = JuntaPreenchidos({dados.Linha2, dados.Linha3}, "\n");
    return dados;
}

/// The session's heading is then that of one of several companies, which speaks for no other.
bool SemNomeDaFirma() {
    return Variaveis.EmpresasAtivas > 1 && LeFirma().Nome.isEmpty();
}

/// Until the settings name the firm, what is of several companies bears the names of all. The address stays that of the
/// one in use, so that whoever gets a letter learns where it comes from.
void NomeiaTodas(TDadosEmpresa& dados) {
    if (!SemNomeDaFirma()) return;
    QStringList nomes = LeSql({"select coalesce(nullif(trim(empresanomecompleto),''),nullif(trim(razaosocial),''),"
                               "nullif(trim(fantasia),''),descricao) from empresa where ? order by recno",
                               TSql("coalesce(ativo,'')<>'N'").E(DeEmpresaVisivel("descricao"))})
                            .Textos();
    nomes.removeDuplicates();
    if (!nomes.isEmpty()) dados.Nome = nomes.join(" / ");
}

/// What the company's record says, whatever name and address its papers bear.
void PoeRegistrados(TDadosEmpresa& dados, const TLinha& ficha) {
    const auto texto = [&](const char* coluna) { return ficha[coluna].Texto(); };
    dados.Cnpj = PrimeiroNumero({texto("cnpj")});
    dados.RazaoSocial = texto("RazaoSocial");
    dados.Fantasia = texto("Fantasia");
    dados.Endereco = texto("Endereco");
    dados.Numero = texto("Numero");
    dados.Complemento = texto("Complemento");
    dados.Bairro = texto("Bairro");
    dados.Cep = texto("Cep");
    dados.Telefone = texto("Telefone");
    dados.InscricaoEstadual = texto("InscricaoEstadual");
    if (const QImage logo = QImage::fromData(ficha["logomarca"].Bytes()); !logo.isNull()) dados.Logo = logo;
}

QString CepETelefone(const TDadosEmpresa& dados) {
    const auto com = [](const QString& rotulo, const QString& valor) {
        return TemDigitos(valor) ? rotulo + valor : "";
    };
    return JuntaPreenchidos({com("Cep:", dados.Cep), com("Tel.:", dados.Telefone)}, " ");
}

/// In two lines: the street, and the city.
QString EnderecoRegistrado(const TDadosEmpresa& dados, const TLinha& ficha) {
    const QString cidade = JuntaPreenchidos({ficha["cidade"].Texto(), ficha["siglaestado"].Texto()}, " - ");
    return JuntaPreenchidos({JuntaPreenchidos({RuaDaEmpresa(ficha), dados.Bairro}, ", "),
                             JuntaPreenchidos({cidade, CepETelefone(dados)}, " ")},
                            "\n");
}

}  // namespace

std::shared_ptr<TDados> TDadosEmpresa::ParaModelo() const {
    return LinhaUnica({{"logomarca", Logo},
                       {"empresanomecompleto", Nome},
                       {"vendamensagem", Remetente.section('\n', 0, 0)},
                       {"vendadados", Remetente.section('\n', 1)},
                       {"empresa", Nome}});
}

TDadosEmpresa CarregaDadosEmpresa(const QString& empresa) {
    TDadosEmpresa dados = DadosDaFirma();
    const QString daFirma = dados.Remetente;
    const TResultado consulta = LeSql(
        {"select cnpj,RazaoSocial,Endereco,Numero,Complemento,Bairro,Telefone,Cep,InscricaoEstadual,Fantasia,"
         "EmpresaNomeCompleto,VendaMensagem,VendaDados,logomarca,cidade,siglaestado from empresa where descricao=? "
         "limit 1",
         empresa});
    if (consulta.Vazio()) {
        NomeiaTodas(dados);
        return dados;
    }
    const TLinha ficha = consulta.Primeira();
    const bool descrita = DescritaNaConfiguracao(empresa);
    PoeRegistrados(dados, ficha);
    if (!descrita) dados.Cidade = PrimeiroPreenchido({ficha["cidade"].Texto(), dados.Cidade});

    const QString endereco = EnderecoRegistrado(dados, ficha);
    // Without a legal name, a branch is neither the firm that the settings name nor the company in use.
    const bool daOutra = !Iguais(empresa, Variaveis.EmpresaPadrao) && SemNomeDaFirma();
    const QString registrada =
        PrimeiroPreenchido({dados.RazaoSocial, descrita ? QString() : dados.Fantasia, daOutra ? empresa : QString()});
    if (!ficha["EmpresaNomeCompleto"].Texto().trimmed().isEmpty()) {
        dados.Nome = ficha["EmpresaNomeCompleto"].Texto();
        dados.Linha2 = ficha["VendaMensagem"].Texto();
        dados.Linha3 = ficha["VendaDados"].Texto();
        // Who gets a letter must learn where it comes from, though only the name was typed for the headings.
        dados.Remetente = PrimeiroPreenchido({JuntaPreenchidos({dados.Linha2, dados.Linha3}, "\n"), endereco});
    } else if (!registrada.isEmpty()) {
        dados.Nome = registrada;
        dados.Linha2 = RuaDaEmpresa(ficha);
        dados.Linha3 = JuntaPreenchidos({dados.Bairro, CepETelefone(dados)}, " ");
        dados.Remetente = endereco;
    }
    // Its record may hold no more than a name.
    if (descrita) {
        dados.Cnpj = PrimeiroNumero({dados.Cnpj, Configuracoes.CnpjEmpresa});
        dados.Remetente = PrimeiroPreenchido({dados.Remetente, daFirma});
    }
    return dados;
}

TDadosEmpresa TimbreDaEmpresa(const QString& empresa) {
    TDadosEmpresa dados = CarregaDadosEmpresa(empresa);
    if (DescritaNaConfiguracao(empresa)) {
        dados.Nome = Variaveis.EmpresaNomeCompleto;
        dados.Linha2 = Variaveis.EmpresaEndereco2;
        dados.Linha3 = Variaveis.EmpresaEndereco1;
        dados.Remetente = JuntaPreenchidos({dados.Linha2, dados.Linha3}, "\n");
    }
    return dados;
}

TDadosEmpresa TimbreDasEmpresas(const QStringList& empresas) {
    const auto aPrimeira = [&](const QString& empresa) { return Iguais(empresa, empresas[0]); };
    return TimbreDaEmpresa(std::ranges::all_of(empresas, aPrimeira) ? empresas.value(0) : QString());
}

}  // namespace torvic
