/*
 * Offers the requirements as a list of strings from which a cheat's argument is filled in. The
 * constructor ties the argument type to `ChooseResearch`, which shows the strings built by
 * `SearchOptions` and leaves the choice to the callback from `FillInWhenChosen`.
 */
#include "game/research/ui/requirement_cheat_provider.h"

#include "engine/data/type_registry.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "runtime/format.h"
#include "runtime/sort.h"

namespace Pellory {

RequirementCheatProvider::RequirementCheatProvider() {
    argumentHandlers.Add("ChooseResearch", {this, &RequirementCheatProvider::ChooseResearch});
}

void RequirementCheatProvider::ChooseResearch(const std::string& command, const std::string& argument,
                                              OnCommandUpdated onUpdated) {
    // Without a `uiManager` no list is shown, and the command stays as it is.
    if (uiManager)
        uiManager->ShowStringListSelection("Choose a Research!", SearchOptions(),
                                           FillInWhenChosen(command, argument, onUpdated),
                                           /*shouldSplit=*/true, /*shouldSort=*/false);
}

std::vector<std::string> RequirementCheatProvider::SearchOptions() {
    const auto& table = TechTreeStore::Tables().requirementCategories;
    // The references are copied into a vector, so that sorting leaves the shared table alone.
    std::vector<Ref<RequirementCategory>> categories(table.begin(), table.end());
    Sort(categories, [](const auto& a, const auto& b) { return a->CompareTo(*b); });

    std::vector<std::string> options;
    for (const Ref<RequirementCategory>& category : categories) {
        auto requirements = RequirementTechTreeUtils::GetRequirementsByCategory(category->category).Values();
        // Pairs compare the row first and then the column, so (1,5) comes before (2,0).
        // `ChooseResearch` turns off the list's own sorting to keep this order.
        SortBy(requirements, [](const Ref<Requirement>& each) { return std::pair(each->row, each->column); });
        for (const Ref<Requirement>& each : requirements)
            options.push_back(
                IdOption(Format("{0}/{1} ({2},{3})", category->name, each->name, each->row, each->column), each->id));
    }
    return options;
}

const Registration requirementCheatProvider([](TypeRegistry& types) { types.Add<RequirementCheatProvider>(); });

} // namespace Pellory
