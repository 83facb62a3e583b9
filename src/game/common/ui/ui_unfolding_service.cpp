/*
 * Connects the unfolding rows of the tech tree to the views that explain unmet prerequisites. A
 * key and a level select the rows, and each row supplies its prerequisites and its name.
 */
#include "game/common/ui/ui_unfolding_service.h"

#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/tables/tech_tree_store.h"

namespace Pellory {

namespace {

// Filters a copy, so the shared table keeps its rows for other levels.
std::vector<Ref<Unfolding>> RowsOfLevel(const std::string& key, int level) {
    std::vector<Ref<Unfolding>> rows = TechTreeStore::Tables().unfoldings[key];
    std::erase_if(rows, [level](const Ref<Unfolding>& row) { return row->level != level; });
    return rows;
}

} // namespace

bool UIUnfoldingService::DisplayViewIfNotUnfolded(const std::string& key, int level, bool isUnfoldedIfKeyMissing) {
    if (UnfoldingService::IsUnfolded(key, level, /*respectOverrides=*/true, isUnfoldedIfKeyMissing))
        return false;
    DisplayUnfoldingPrereqView(key, level);
    return true;
}

void UIUnfoldingService::DisplayUnfoldingPrereqView(const std::string& key, int level) {
    // Each row is checked separately, so a level with several rows can lead to several calls.
    for (const Ref<Unfolding>& row : RowsOfLevel(key, level))
        UIPrerequisiteService::DisplayViewIfUnmet(row->Prerequisites(), row->name);
}

std::optional<ListRef> UIUnfoldingService::GetUnfoldingPrereqViewParams(const std::string& key, int level) {
    const std::vector<Ref<Unfolding>> rows = RowsOfLevel(key, level);
    if (rows.empty())
        return std::nullopt;
    // Only the first row of the level is described. Without rows, the result is empty.
    return UIPrerequisiteService::GetPrerequisiteNotMetErrorParams(rows.front()->Prerequisites(), rows.front()->name);
}

} // namespace Pellory
