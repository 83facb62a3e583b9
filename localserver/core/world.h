#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// The configuration tables in `data/world/`, and the settings in `data/server/`. The name of a table is also its key
/// in answers.
class World {
public:
    /// Returns the names in alphabetical order.
    static const std::vector<std::string>& TableNames();
    // The next three functions return values that all calls share, so they must not be changed. To change one, make a
    // `DeepClone()` first.

    /// Refuses the call if there is no such table.
    static const Value& Table(const std::string& name);
    /// Refuses the call if the table has no such row.
    static const Value& RequireRow(const std::string& table, int id);
    /// Returns the content of the file with this name in `data/server/`, or the merged content of all files in the
    /// folder with this name.
    static const Value& Setting(const std::string& name);

    /// Returns the version of the tables, and saves it. It increases if the tables have changed since the previous call
    /// with this save.
    static int UpdateVersion(State& state);
};

} // namespace LocalServer
