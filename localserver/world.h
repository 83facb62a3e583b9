#pragma once

#include "localserver/state.h"

namespace LocalServer {

/// The sample tables of `data/world/`, by their keys in answers.
class World {
public:
    /// In alphabetical order.
    static const std::vector<std::string>& TableNames();
    /// A copy of the caller's own. Refuses the call when there is no such table.
    static Value Table(const std::string& name);
    /// Refuses the call when the table has no such row.
    static Value Row(const std::string& table, int id);
    /// A file of `data/server/`, which the client never sees as a table.
    static Value Setting(const std::string& name);

    /// Rises whenever the tables differ from those that this state last saw.
    static int Version(State& state);
};

} // namespace LocalServer
