/*
 * Keeps `unreadTables` in step with the latest answer: a failed table is listed and logged, and a
 * later readable one clears its entry.
 */
#include "game/core/tables/tech_tree_update.h"

#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree.h"

namespace Pellory {

TechTreeUpdate::TechTreeUpdate() : tables(New<TechTree>()) {}

void TechTreeUpdate::NoteOutcome(const std::string& table, const std::optional<std::string>& error) {
    if (!error) {
        unreadTables.Remove(table);
        return;
    }
    unreadTables.Add(table);
    Logging::LogError("Could not read the table {0}: {1}", table, *error);
}

} // namespace Pellory
