#pragma once

#include <memory>

namespace torvic {

class TConexao;

/// The turn to structure a database and to give it its first rows and settings. Only one copy of the program has it at
/// a time; the others wait, and say so. Whoever waits may give up, which throws `TAborto`. A copy that has the turn
/// takes it again at no cost. It is lost within seconds by one that dies or loses its cable.
class TVezDeEstruturar {
public:
    /// For the database of `conexao` and the work tables beside it.
    explicit TVezDeEstruturar(const TConexao& conexao);

private:
    struct TSessao;

    std::shared_ptr<TSessao> sessao_;
};

}  // namespace torvic
