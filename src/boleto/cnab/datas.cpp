#include "boleto/cnab/datas.h"

#include "boleto/texto.h"

namespace torvic::boleto {

std::string FormataData(TData data, TMascara mascara) {
    if (data.Vazia()) return std::string(LarguraDe(mascara), '0');
    const int dia = data.Dia(), mes = data.Mes(), ano = data.Ano();
    const int numero = mascara == ddmmaa     ? dia * 10000 + mes * 100 + ano % 100
                       : mascara == ddmmaaaa ? dia * 1000000 + mes * 10000 + ano
                                             : ano * 10000 + mes * 100 + dia;
    return ZerosAEsquerda(numero, LarguraDe(mascara));
}

TData LeData(std::string_view texto, TMascara mascara) {
    if (std::ssize(texto) != LarguraDe(mascara) || !TodoDigitos(texto)) return {};
    const int n = static_cast<int>(ComoInteiro(texto));
    if (mascara == ddmmaa) return {2000 + n % 100, n / 100 % 100, n / 10000};
    if (mascara == ddmmaaaa) return {n % 10000, n / 10000 % 100, n / 1000000};
    return {n / 10000, n / 100 % 100, n % 100};
}

}  // namespace torvic::boleto
