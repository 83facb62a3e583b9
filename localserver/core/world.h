#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// The sample tables of `data/world/`, by their keys in answers, and the settings of `data/server/`.
class World {
public:
    /// In alphabetical order.
    static const std::vector<std::string>& TableNames();
    // These return values that all calls share, so they must not be changed. Make a `DeepClone()` to change one.

    /// Refuses the call when there is no such table.
    static const Value& Table(const std::string& name);
    /// Refuses the call when the table has no such row.
    static const Value& RequireRow(const std::string& table, int id);
    /// A file of `data/server/`, or the merged content of all files in a folder there. Clients do not get these as
    /// tables.
    static const Value& Setting(const std::string& name);

    /// Increases whenever the tables have changed since the server last used them with this save.
    static int Version(State& state);
};

} // namespace LocalServer
