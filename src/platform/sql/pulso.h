#pragma once

#include <thread>

namespace torvic {

class TConexao;

/// Keeps the connection's transaction alive while its thread is busy with something that may take seconds, such as a
/// file on a network disk. The connection must not be used meanwhile.
class TPulso {
public:
    explicit TPulso(TConexao& conexao);

private:
    std::jthread thread_;
};

}  // namespace torvic
