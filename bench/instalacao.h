#pragma once

#include <QTemporaryDir>

#include "common/chaves/sincronia.h"
#include "core/navegacao.h"
#include "db/conexoes.h"
#include "db/schema/declaracao.h"
#include "db/schema/identidades.h"
#include "db/schema/maquina.h"
#include "db/schema/passagens.h"
#include "limpeza.h"
#include "platform/sql/servidor_privado.h"

namespace torvic {

/// A server as an installation has it: on disk, and durable.
class TInstalacaoDeMedida {
public:
    TInstalacaoDeMedida() {
        servidor_.Instala();
        servidor_.Configura();
        servidor_.Inicia();
        Navegacao.DeclaraTabelaAusente = DeclaraTabelaAusente;
        Navegacao.SincronizaChavesDaRede = AtualizaCfBlob;
        Navegacao.SincronizaChavesDaMaquina = AtualizaCfGrlBlob;
    }
    ~TInstalacaoDeMedida() { servidor_.Para(); }

    void Esvazia() {
        TcDb->Desconecta();
        TConexao raiz(servidor_.Parametros());
        raiz.Executa("create or replace database dados");
        raiz.Executa("create or replace database dadostmp");
        TcDb->Rede.Parametros = TcDb->Local.Parametros = servidor_.Parametros("dados");
        TcDb->RedeTmp.Parametros = TcDb->Tmp.Parametros = servidor_.Parametros("dadostmp");
        IniciaEsquema();
    }

private:
    QTemporaryDir pasta_;
    TServidorPrivado servidor_{pasta_.path()};
};

inline void EsvaziaBancos() {
    static TInstalacaoDeMedida instalacao;
    instalacao.Esvazia();
}

inline void PassagemCompleta() {
    for (const TGrupoTabelas grupo : {TGrupoTabelas::Rede, TGrupoTabelas::Maq, TGrupoTabelas::Tmp}) {
        if (!EstruturaTabelas(grupo, [](const QString&, int, int) {}).isEmpty()) throw TErro("the pass failed");
    }
}

/// A million titles of 20,000 clients, one in twenty of them open. Made once, unless asked for `deNovo`.
inline void PreparaTitulos(bool deNovo = false) {
    static bool prontos = false;
    if (std::exchange(prontos, true) && !deNovo) return;
    EsvaziaBancos();
    PassagemCompleta();
    TcDb->Rede.Executa(
        "insert into cliente (id_cliente, fantasia, nome, empresa) "
        "select seq + 100, concat('CLIENTE ', seq), concat('CLIENTE ', seq, ' LTDA'), 'MATRIZ' from seq_0_to_20010");
    TcDb->Rede.Executa(
        "insert into recpag (id_recpag, empresa, tipo, cliente, documento, numerodocumento, documentoauxiliar, "
        "clienteconta, tipolancamento, conciliado, datadocumento, datavencimento, valorprevisto, valororiginal, "
        "datapagamento, valorreal) "
        "select seq, 'MATRIZ', if(seq % 20, '4', '2'), concat('CLIENTE ', seq % 20011), concat('D', seq), seq, "
        "concat('A', seq div 2), 'CAIXA', 'NORMAL', 'NÃO', dia, dia, 100, 100, if(seq % 20, dia, null), "
        "if(seq % 20, 100, null) "
        "from (select seq, '2015-01-01' + interval seq div 300 day dia from seq_1_to_1000000) dias");
    // As the upgrade does; the first command to write a title would otherwise pay for it.
    VinculaTitulos();
    TcDb->Rede.Consulta("analyze table recpag");
    AguardaLimpeza();
}

}  // namespace torvic
