#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

struct TechTree;

/// The tables that have arrived in answers since `TechTreeStore` last applied an update.
struct TechTreeUpdate {
    TechTreeUpdate();

    /// Tables that have not arrived are absent. Only `strings` always exists.
    Ref<TechTree> tables;
    /// The names of the tables that could not be read when they last arrived.
    HashSet<std::string> unreadTables;

    /// Remembers in `unreadTables` whether the table could be read. Logs the error if there is one.
    void NoteOutcome(const std::string& table, const std::optional<std::string>& error);
};

} // namespace Pellory
