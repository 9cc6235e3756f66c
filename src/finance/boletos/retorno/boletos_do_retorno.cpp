/*
 * Works out for each entry of a bank return which title its slip belongs to, and holds those
 * titles locked. The constructor does all the reading: Le takes the slip numbers in slices,
 * gathers the known facts, locks the titles these name, and then looks for numbers without a full
 * answer, first by the number a title bears now and then by one it had at an exchange. What it
 * finds lies in titulos_ (rows of recpag), guardados_ (ids in the history tables) and peloNumero_
 * (titles that merely bear a number). DonoDe then ranks the candidates from these alone, without a
 * query of its own.
 */
#include "finance/boletos/retorno/boletos_do_retorno.h"

#include "common/sessao/alcance.h"
#include "db/acesso/comandos.h"
#include "db/schema/formas.h"
#include "finance/boletos/donos_de_numeros.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

// The most numbers that go into one in-list: 1200 distinct numbers are read as 500, 500 and 200.
constexpr qsizetype PorConsulta = 500;

}  // namespace

// Needs at least one account, as front() is read unchecked. anteriores_ is built from doBanco_ and
// titulos_, and so has to stay declared after both.
TBoletosDoRetorno::TBoletosDoRetorno(const std::vector<TContaBancaria>& contas,
                                     const std::vector<TOcorrenciaDeRetorno>& ocorrencias, TFatosDoRetorno& fatos)
    : fatos_(fatos),
      doBanco_(contas),
      numeroPorDocumento_(contas.front().Regras().NumeroPorDocumento),
      anteriores_(contas.front(), doBanco_, titulos_, fatos) {
    QStringList numeros;
    for (const TOcorrenciaDeRetorno& ocorrencia : ocorrencias) numeros << ocorrencia.Numero;
    // An entry without a number must not find the titles that have none.
    numeros.removeAll(QString());
    // A number that fell into two slices could be searched twice, and its titles would then stand
    // twice in peloNumero_.
    numeros.removeDuplicates();
    for (qsizetype i = 0; i < numeros.size(); i += PorConsulta) Le(numeros.mid(i, PorConsulta), ocorrencias);

    // DonoDe can only be asked once every slice is read. The list may hold an id twice, and 0
    // where an entry has no owner.
    std::vector<qint64> presentes(guardados_.begin(), guardados_.end());
    for (const auto& [identidade, titulo] : titulos_) presentes.push_back(identidade);
    // An archived one may be known by its number alone.
    for (const TOcorrenciaDeRetorno& ocorrencia : ocorrencias) presentes.push_back(DonoDe(ocorrencia).Identidade);
    for (const char* tabela : {"recpag", "hstconta", "hstcobra"})
        ExigeVisiveis(tabela, {"id_titulo in (?)", presentes});
}

// The return's own account name is enough, whatever the title's company. Under any other name
// doBanco_ has to know the pair of name and company.
bool TBoletosDoRetorno::DaConta(const TTitulo& titulo) const {
    return Iguais(titulo.ClienteConta.trimmed(), nomes_.front()) || doBanco_.Tem(titulo.ClienteConta, titulo.Empresa);
}

// Hands everything it reads to fatos_ and returns the ids of the titles to lock, which may repeat.
// Le needs both: the facts to see who issued a number, the ids for TravaDonos.
std::vector<qint64> TBoletosDoRetorno::LeFatos(const QStringList& numeros,
                                               const std::vector<TOcorrenciaDeRetorno>& ocorrencias) {
    std::vector<qint64> donos;
    using enum TFato;
    const auto guarda = [&](const std::vector<TFatoDeTitulo>& fatos) {
        for (const TFatoDeTitulo& fato : fatos) {
            fatos_.Conhece(fato);
            // Facts of other kinds are remembered too, but do not by themselves make their title
            // one to be locked.
            if (fato.Fato == Emissao || fato.Fato == Pagamento || fato.Fato == Lancamento) donos.push_back(fato.Titulo);
        }
    };
    guarda(FatosDosBoletos(numeros, contas_, FatosDeUmBoleto));
    guarda(anteriores_.Fatos(numeros, ocorrencias));
    // Fees and interest that an older workstation or another installation posted have no fact of a slip.
    for (const QString tabela : {"recpag", "hstconta"}) {
        const TSql onde = Identificador(tabela);
        // The subquery looks at the title and not at the number, so a fact 'L' or 'P' under
        // another number also keeps the row out.
        for (const TLinha& linha :
             LeSql({"select id_titulo,clienteconta,numerodocumento,valorprevisto from ? where numerodocumento in (?) "
                    "and ? and vinculo='B' and not exists (select 1 from fatotitulo f where f.id_titulo=?.id_titulo "
                    "and f.fato in ('L','P'))",
                    onde, numeros, doBanco_.Titulos(tabela), onde})) {
            const QString numero = linha[2].Texto().trimmed();
            // Has to come before Conhece, which takes the id from donos.back().
            donos.push_back(linha[0].Inteiro());
            fatos_.Conhece(
                {donos.back(), Lancamento, ContaDeNome(linha[1].Texto()), numero, TData(), linha[3].Moeda()});
        }
    }
    return donos;
}

// Sorts the ids by where their title lies. Of 7, 8 and 9, with 7 in recpag, 8 in hstconta and 9
// nowhere, 7 goes locked into titulos_ and 8 into guardados_; Existe(9) stays false, and DonoDe
// treats that title as gone.
void TBoletosDoRetorno::TravaDonos(std::vector<qint64> donos) {
    if (donos.empty()) return;
    for (const TLinha& linha : LeSql({"select * from recpag where id_titulo in (?) for update", donos}))
        Adota(TTitulo::De(linha));
    // Also drops titles that an earlier slice adopted. The histories are asked only for the rest,
    // and without a lock.
    std::erase_if(donos, [&](qint64 titulo) { return titulos_.contains(titulo); });
    if (donos.empty()) return;
    for (const char* tabela : {"hstconta", "hstcobra"}) {
        const TResultado guardados =
            LeSql({"select id_titulo from ? where id_titulo in (?)", Identificador(tabela), donos});
        for (const qint64 titulo : guardados.Inteiros()) guardados_ << titulo;
    }
}

// The order matters: Existe answers only after TravaDonos has placed the titles, and the search by
// exchange depends on what the search by number found.
void TBoletosDoRetorno::Le(const QStringList& numeros, const std::vector<TOcorrenciaDeRetorno>& ocorrencias) {
    TravaDonos(LeFatos(numeros, ocorrencias));
    const auto emitido = [](const TFatoDeTitulo& fato) { return fato.Fato == TFato::Emissao; };
    QStringList semDono;
    for (const QString& numero : numeros) {
        const std::vector<TFatoDeTitulo>& fatos = fatos_.DoNumero(numero);
        const auto lembrado = [&](qint64 conta) {
            return std::ranges::any_of(fatos, [&](const TFatoDeTitulo& fato) {
                return emitido(fato) && fato.Conta == conta && Existe(fato.Titulo);
            });
        };
        // Each row of the account must have issued the number to a title that still exists. With
        // rows 3 and 5 and a slip of row 3 alone, the number is still searched, since a title of
        // row 5 may bear it.
        if (!std::ranges::all_of(contas_, lembrado)) semDono << numero;
    }
    if (semDono.isEmpty()) return;
    ProcuraPeloNumero(semDono, ocorrencias);
    // Any remembered issue ends the search here, even one whose title is gone or that only one of
    // the rows made.
    semDono.removeIf([&](const QString& numero) {
        return peloNumero_.contains(numero) || std::ranges::any_of(fatos_.DoNumero(numero), emitido);
    });
    if (!semDono.isEmpty()) ProcuraPelaTroca(semDono, ocorrencias);
}

/// The titles that bear these numbers, in case that a slip is not remembered or its title was deleted and entered anew.
/// One that is not paid by slip may have its number from anywhere, unless the bank names its document. Where the
/// title's company has an account of that name of its own, another installation may have issued the slip by this one:
/// the bank then names its value, too.
void TBoletosDoRetorno::ProcuraPeloNumero(const QStringList& numeros,
                                          const std::vector<TOcorrenciaDeRetorno>& ocorrencias) {
    // True for a row to leave out. A title that is paid by slip and belongs to the account passes
    // at once; the others need an entry of their number that names their document. One of another
    // company also needs the value: owing 100.00, it passes with an entry of 100.00 and not with
    // one of 99.00.
    const auto alheio = [&](const TLinha& linha, bool deOutra = false) {
        return (deOutra || linha["semboleto"].Inteiro() != 0) &&
               std::ranges::none_of(ocorrencias, [&](const TOcorrenciaDeRetorno& o) {
                   return o.Numero == linha["numerodocumento"].Texto().trimmed() &&
                          o.NomeiaDocumento(linha["documento"].Texto()) &&
                          (!deOutra || IguaisEmCentavos(o.Valor, TTitulo::De(linha).ValorDevido()));
               });
    };
    const TSql comNumero{"numerodocumento in (?)", numeros};
    const auto tabelas = DonosDeNumeros(doBanco_);
    // Asks for the account's name only, so titles of other companies come along; the column
    // deoutra marks them for alheio. The condition is added to a copy, as comNumero serves again
    // for the histories.
    const TSql presentes =
        TSql(comNumero).E(TituloDaConta({"recpag.clienteconta in (?)", doBanco_.Nomes}, {Receber, Recebido, Perdido}));
    std::vector<std::pair<QString, TCandidato>> achados;
    for (const TLinha& linha : LeSql({"select *,? semboleto,not (?) deoutra from recpag where ? for update",
                                      PagoSemBoleto("recpag"), doBanco_.Titulos("recpag"), presentes})) {
        if (alheio(linha, linha["deoutra"].Inteiro() != 0)) continue;
        // Candidates keep a pointer to the title, so it must be the element in titulos_ and not
        // the row's temporary.
        TTitulo& titulo = Adota(TTitulo::De(linha));
        achados.emplace_back(titulo.NumeroDocumento.trimmed(),
                             CandidatoDe(titulo, ContaDeNome(titulo.ClienteConta), false));
    }
    // The first pair is passed over, recpag having had its own query above.
    for (const auto& [tabela, condicao] : std::span(tabelas).subspan(1)) {
        for (const TLinha& linha :
             LeSql({"select id_titulo,numerodocumento,clienteconta,valorprevisto,datapagamento,documento,? semboleto "
                    "from ? where ?",
                    PagoSemBoleto(tabela), Identificador(tabela), TSql(comNumero).E(condicao)})) {
            if (alheio(linha)) continue;
            // An archived title has no TTitulo: its pointer stays null and Aberto false, so it
            // yields to an open one where all before that is equal.
            achados.emplace_back(
                linha[1].Texto().trimmed(),
                TCandidato{.Dono = {.Identidade = linha[0].Inteiro(), .Conta = ContaDeNome(linha[2].Texto())},
                           .Valor = linha[3].Moeda(),
                           .Documento = linha[5].Texto(),
                           .Pagamento = linha[4].Data()});
        }
    }
    if (achados.empty()) return;

    // A title that came from another account brought that account's number. One of an account that was deleted since
    // has it for good.
    std::vector<qint64> identidades;
    for (const auto& [numero, candidato] : achados) identidades.push_back(candidato.Dono.Identidade);
    // Keyed by title and number together: if account 9 still exists and gave title 7 the number
    // 123, title 7 is left out for 123 but may still be found by another number.
    QSet<std::pair<qint64, QString>> deOutraConta;
    for (const TLinha& linha :
         LeSql({"select id_titulo,numero from fatotitulo where id_titulo in (?) and fato='E' and id_conta not in (?) "
                "and id_conta in (select recno from conta)",
                identidades, contas_}))
        deOutraConta << std::pair(linha[0].Inteiro(), linha[1].Texto());
    for (const auto& [numero, candidato] : achados) {
        if (!deOutraConta.contains({candidato.Dono.Identidade, numero})) peloNumero_[numero].push_back(candidato);
    }
}

/// The titles that had these numbers at an exchange, and have another slip by now: the other installation issued the
/// former one. It may have done so by another account, so the bank has to name the document too, and the value where
/// the title is of another account by now.
void TBoletosDoRetorno::ProcuraPelaTroca(const QStringList& numeros,
                                         const std::vector<TOcorrenciaDeRetorno>& ocorrencias) {
    // One title may have had several of these numbers, and each is judged on its own.
    QMultiHash<qint64, QString> anteriores;
    for (const TLinha& trocado : LeSql({"select distinct id_titulo,numero from fatotitulo where numero in (?) and "
                                        "fato=?",
                                        numeros, LetraDe(TFato::BoletoNaTroca)}))
        anteriores.insert(trocado[0].Inteiro(), trocado[1].Texto());
    if (anteriores.isEmpty()) return;
    // The account is no condition here, only a column, because the title may have moved to another
    // one since.
    for (const TLinha& linha :
         LeSql({"select *,? daconta from recpag where id_titulo in (?) and ? for update", doBanco_.Titulos("recpag"),
                std::vector<qint64>(anteriores.keyBegin(), anteriores.keyEnd()),
                TituloDaConta("true", {Receber, Recebido, Perdido})})) {
        const TTitulo titulo = TTitulo::De(linha);
        const bool daConta = linha["daconta"].Inteiro() != 0;
        for (const QString& numero : anteriores.values(titulo.Identidade)) {
            // The other account's own slip of that number.
            if (!daConta && numero == titulo.NumeroDocumento.trimmed()) continue;
            if (std::ranges::none_of(ocorrencias, [&](const TOcorrenciaDeRetorno& o) {
                    return o.Numero == numero && o.NomeiaDocumento(titulo.Documento) &&
                           (daConta || IguaisEmCentavos(o.Valor, titulo.ValorDevido()));
                }))
                continue;
            // Only a title that an entry matched is adopted, though the query has locked every row
            // it returned.
            peloNumero_[numero].push_back(CandidatoDe(Adota(titulo), ContaDeNome(titulo.ClienteConta), false));
        }
    }
}

// nomes_ and contas_ run in parallel. With names A and B for rows 3 and 5, "B " gives 5, and an
// unknown name gives 3, the return's own row.
qint64 TBoletosDoRetorno::ContaDeNome(const QString& clienteConta) const {
    for (qsizetype i = 0; i < nomes_.size(); ++i)
        if (Iguais(nomes_[i], clienteConta.trimmed())) return contas_[i];
    return contas_.front();
}

// Stores the address of titulo, so callers must pass an element of titulos_. A payment date counts
// only once reconciled; else it stays empty and cannot match the entry's dates in Ordem.
TBoletosDoRetorno::TCandidato TBoletosDoRetorno::CandidatoDe(TTitulo& titulo, qint64 conta, bool emitido) const {
    return {.Dono = {titulo.Identidade, &titulo, conta, emitido},
            .Valor = titulo.ValorDevido(),
            .Documento = titulo.Documento,
            .Pagamento = titulo.Conciliado ? titulo.DataPagamento : TData(),
            .Aberto = titulo.AReceber()};
}

bool TBoletosDoRetorno::NomeiaOutroDaqui(const TOcorrenciaDeRetorno& ocorrencia, qint64 titulo) const {
    const auto achados = peloNumero_.find(ocorrencia.Numero);
    return achados != peloNumero_.end() && std::ranges::any_of(achados->second, [&](const TCandidato& c) {
               // Some banks' entries merely repeat the number as the document. That counts as
               // naming the title if the bank's rules say so or the title has no document.
               const bool peloNumero = numeroPorDocumento_ || c.Documento.trimmed().isEmpty();
               const bool nomeado =
                   (peloNumero && ocorrencia.Documento == ocorrencia.Numero) || ocorrencia.NomeiaDocumento(c.Documento);
               return nomeado && c.Dono.Identidade != titulo && IguaisEmCentavos(c.Valor, ocorrencia.Valor) &&
                      ocorrencia.PodeSerDaConta(c.Dono.Conta);
           });
}

// Changes the entry in place, and leaves it as it was if no former slip fits or another title here
// fits better. DonoDe takes Contas.front() for the entry's account, so this tells only in calls
// made afterwards.
void TBoletosDoRetorno::ReconheceContaAlterada(TOcorrenciaDeRetorno& ocorrencia) {
    const TFatoDeTitulo* const boleto = anteriores_.Boleto(ocorrencia);
    if (!boleto || NomeiaOutroDaqui(ocorrencia, boleto->Titulo)) return;
    ocorrencia.Contas = {boleto->Conta};
    ocorrencia.OutroDono.clear();
    ocorrencia.DeOutraConta = false;
}

/// Before others: the title whose document the bank names, the one that this very payment settled before, one of the
/// slip's value, a slip that is remembered, the account's own, an open title, the oldest.
auto TBoletosDoRetorno::TCandidato::Ordem(const TOcorrenciaDeRetorno& ocorrencia) const {
    // Without the test for an empty date, a title without payment would match an entry that has no
    // credit date.
    const bool pagoPorEla = !Pagamento.Vazia() && (Pagamento == ocorrencia.Data || Pagamento == ocorrencia.Credito);
    // Compared from left to right with false before true, hence the negations: a title whose
    // document is named beats one that only has the right value. The return type is deduced, so
    // this body must stand above its use in DonoDe.
    return std::tuple(!ocorrencia.NomeiaDocumento(Documento), !pagoPorEla, !IguaisEmCentavos(Valor, ocorrencia.Valor),
                      !Dono.Emitido, Dono.Conta != ocorrencia.Contas.front(), !Aberto,
                      Dono.Titulo ? Dono.Titulo->Recno : 0);
}

/// The account's own slip of that number leaves all others out, though its title may have been deleted and entered
/// anew.
TDonoDoBoleto TBoletosDoRetorno::DonoDe(const TOcorrenciaDeRetorno& ocorrencia) {
    // Ordem and daConta read Contas.front(), so an entry without accounts must end here, with
    // identity 0.
    if (ocorrencia.Contas.empty()) return {};
    std::vector<TCandidato> candidatos;
    // The remembered slip whose title is neither in titulos_ nor in guardados_: the first one
    // found, unless the account's own turns up.
    TDonoDoBoleto sumido;
    QStringList documentosSumidos;
    const auto daConta = [&](const TDonoDoBoleto& dono) { return dono.Conta == ocorrencia.Contas.front(); };
    bool propria = false, propriaSumida = false;
    TMoeda doBoleto = ocorrencia.Valor;
    for (const TFatoDeTitulo* fato : fatos_.De(ocorrencia, TFato::Emissao)) {
        const TDonoDoBoleto dono{fato->Titulo, Titulo(fato->Titulo), fato->Conta, true};
        if (!dono.Titulo && !guardados_.contains(fato->Titulo)) {
            propriaSumida = propriaSumida || daConta(dono);
            // An entry may come without a value; the vanished slip's then stands in when bearers
            // are compared below.
            if (doBoleto == 0) doBoleto = fato->Valor;
            if (sumido.Identidade == 0 || daConta(dono)) sumido = dono;
            documentosSumidos << fato->Documento;
            continue;
        }
        propria = propria || daConta(dono);
        // An archived title is judged by the value and document that its slip had, as its row is
        // not loaded.
        candidatos.push_back(dono.Titulo
                                 ? CandidatoDe(*dono.Titulo, fato->Conta, true)
                                 : TCandidato{.Dono = dono, .Valor = fato->Valor, .Documento = fato->Documento});
    }
    if (const auto achados = peloNumero_.find(ocorrencia.Numero); !propria && achados != peloNumero_.end()) {
        std::ranges::copy_if(achados->second, std::back_inserter(candidatos),
                             [&](const TCandidato& c) { return ocorrencia.PodeSerDaConta(c.Dono.Conta); });
    }
    // Say the account is 3, its own slip's title 9 is gone, and account 5 gave the number to title
    // 7. Then 7 drops out; a title of account 3 that bears the number and passes the next test
    // wins, else 9 is returned with a null Titulo.
    if (propria || propriaSumida) std::erase_if(candidatos, [&](const TCandidato& c) { return !daConta(c.Dono); });
    // The number of a title that is gone may have been typed for anything. Entered anew, it has the slip's value, and
    // its document if that is known.
    if (sumido.Identidade != 0) {
        // Remembered slips stay in any case. A mere bearer needs the value and a fitting document,
        // where an unknown document of the vanished slip fits all: for a slip of 80.00, a bearer
        // of 80.00 stays and one of 75.00 goes.
        std::erase_if(candidatos, [&](const TCandidato& c) {
            const bool doDocumento = ocorrencia.NomeiaDocumento(c.Documento) ||
                                     std::ranges::any_of(documentosSumidos, [&](const QString& d) {
                                         return d.isEmpty() || Iguais(d, c.Documento.trimmed());
                                     });
            return !c.Dono.Emitido && !(doDocumento && IguaisEmCentavos(c.Valor, doBoleto));
        });
    }
    // Still empty, with identity 0, if no slip of that number had vanished.
    if (candidatos.empty()) return sumido;
    return std::ranges::min_element(candidatos, {}, [&](const TCandidato& c) { return c.Ordem(ocorrencia); })->Dono;
}

// Looks at remembered slips alone, not at peloNumero_, and compares what the title owes now rather
// than the value its slip had. Archived titles drop out, as Titulo gives null for them.
TDonoDoBoleto TBoletosDoRetorno::OutroEmAberto(const TOcorrenciaDeRetorno& ocorrencia) {
    for (const TFatoDeTitulo* fato : fatos_.De(ocorrencia, TFato::Emissao)) {
        TTitulo* const titulo = Titulo(fato->Titulo);
        if (titulo && titulo->AReceber() && IguaisEmCentavos(titulo->ValorDevido(), ocorrencia.Valor))
            return {fato->Titulo, titulo, fato->Conta, true};
    }
    return {};
}

// The pointer stays good while further titles are adopted, since an unordered_map does not move
// its elements, but not after Larga of that title.
TTitulo* TBoletosDoRetorno::Titulo(qint64 identidade) {
    const auto achado = titulos_.find(identidade);
    return achado == titulos_.end() ? nullptr : &achado->second;
}

// emplace keeps an element that is already there, so a second reading of the row neither
// overwrites changes made in memory nor breaks pointers to it.
TTitulo& TBoletosDoRetorno::Adota(const TTitulo& travado) {
    return titulos_.emplace(travado.Identidade, travado).first->second;
}

bool TBoletosDoRetorno::PagoPeloBoleto(const TOcorrenciaDeRetorno& ocorrencia, const TTitulo& titulo) const {
    if (titulo.Tipo != Recebido || !titulo.Conciliado || titulo.EhDistribuido() || !DaConta(titulo)) return false;
    TMoeda peloBoleto;
    for (const TFatoDeTitulo* fato : fatos_.PagamentosDe(ocorrencia, titulo)) peloBoleto += fato->Valor;
    // Payments of 60.00 and 40.00 cover a ValorReal of 100.00; 60.00 alone does not. The sum must
    // be above zero, or a title of value zero would pass without any payment.
    return peloBoleto > 0 && titulo.ValorReal <= peloBoleto;
}

TParadeiro ParadeiroDe(qint64 identidade, const TTitulo* titulo) {
    // The row settles the matter only for a received title that was not divided; the rest is left
    // to the overload that takes the id alone.
    if (!titulo || titulo->Tipo != Recebido || titulo->EhOrigemDeDivisao()) return ParadeiroDe(identidade);
    return {.Situacao = TParadeiro::TSituacao::Quitado,
            .Pagamento = titulo->DataPagamento,
            .Conta = titulo->ClienteConta,
            .Documento = titulo->Documento};
}

}  // namespace torvic
