#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

struct TechTree;

/// What the answers have said about the tables since an update was last completed.
struct TechTreeUpdate {
    TechTreeUpdate();

    /// A table that no answer carried is absent.
    Ref<TechTree> tables;
    /// The tables whose last copy could not be read.
    HashSet<std::string> unreadTables;

    /// For each table that arrives. An error is logged.
    void NoteOutcome(const std::string& table, const std::optional<std::string>& error);
};

} // namespace Pellory
