#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// The sample tables of `data/world/`, by their keys in answers, and the settings of `data/server/`.
class World {
public:
    /// In alphabetical order.
    static const std::vector<std::string>& TableNames();
    // What these return is shared by all calls: change a `DeepClone()` of it, not itself.

    /// Refuses the call when there is no such table.
    static const Value& Table(const std::string& name);
    /// Refuses the call when the table has no such row.
    static const Value& RequireRow(const std::string& table, int id);
    /// What the client never sees as a table: a file of `data/server/`, or all files of a folder there,
    /// laid together.
    static const Value& Setting(const std::string& name);

    /// Rises whenever the tables differ from those that this state last saw.
    static int Version(State& state);
};

} // namespace LocalServer
