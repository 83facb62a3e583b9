#include "game/common/ui/prerequisites/prerequisite_widget_data_factory.h"

#include "foundation/localization/localized_string.h"
#include "observation/prerequisites/base_prerequisite_extension.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "observation/prerequisites/set_prerequisite.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Whether players can be shown the conditions of this prerequisite group. Groups that this client doesn't know have no
/// names to show, and conditions that compare texts, such as the client's language, aren't meant for players.
bool CanDescribe(std::string_view group) {
    return BasePrerequisiteExtension::IsGroupTypeSupported(group) && !PrerequisiteGroupType::HasStringOperand(group);
}

bool IsAll(const SetPrerequisite& set) {
    return set.type == PrerequisiteType::ALL;
}

/// Returns the prerequisite as a `SetPrerequisite` if it combines others with `ALL` or `ANY`. Otherwise returns null.
const SetPrerequisite* AsSet(const BasePrerequisite* prerequisite) {
    const auto* set = dynamic_cast<const SetPrerequisite*>(prerequisite);
    return set && (set->type == PrerequisiteType::ALL || set->type == PrerequisiteType::ANY) ? set : nullptr;
}

/// Returns the prerequisite as a comparison. Returns null if it isn't one, or if one of its sides is missing.
const BasicPrerequisite* AsComparison(const BasePrerequisite* prerequisite) {
    const auto* comparison = dynamic_cast<const BasicPrerequisite*>(prerequisite);
    const bool hasComparisonType =
        comparison && comparison->type >= PrerequisiteType::EQUAL && comparison->type <= PrerequisiteType::NOT_EQUAL;
    if (!hasComparisonType)
        return nullptr;
    // `prerequisiteId` is the id of what is compared, such as a hero.
    const bool hasLeftSide = comparison->prerequisiteId.has_value() || !comparison->prerequisiteIdString.empty();
    const bool hasRightSide = comparison->operand.has_value() || !comparison->operandString.value_or("").empty();
    return hasLeftSide && hasRightSide ? comparison : nullptr;
}

LocalizedString NestedHeading(const SetPrerequisite& parent, const SetPrerequisite& set) {
    if (IsAll(parent))
        return IsAll(set) ? "And all of the following" : "And any ONE of the following";
    return IsAll(set) ? "Or all of the following" : "Or any ONE of the following";
}

/// Returns the prerequisites within the set in the order in which they are shown. Sorts a copy, because the set itself
/// belongs to the tables.
std::vector<Ref<BasePrerequisite>> SortedChildren(const SetPrerequisite& set) {
    std::vector<Ref<BasePrerequisite>> children = set.prerequisites;
    std::erase(children, nullptr);
    Sort(children, [](const auto& a, const auto& b) { return a->CompareTo(*b); });
    return children;
}

/// Writes the cells for one prerequisite group. Leaves out the types of cells that `cellTypes` doesn't contain.
struct GroupWriter {
    using enum PrerequisiteWidgetDataFactory::PrerequisiteCellType;

    void PopulatePrerequisiteGroup(const BasePrerequisite* root) const {
        if (const BasicPrerequisite* comparison = AsComparison(root)) {
            PopulateBasicPrerequisite(*comparison);
        } else if (const SetPrerequisite* set = AsSet(root)) {
            PopulateTextPrerequisite(
                LocalizedString(IsAll(*set) ? "All of the following" : "Any ONE of the following"));
            PopulateChildren(*set, /*addSeparators=*/false);
        }
    }

    /// Writes the cells for the prerequisites within a set. If `addSeparators` is true, also writes a separator cell
    /// before each set that is nested in this one. `addSeparators` alternates from one level of nesting to the next.
    void PopulateChildren(const SetPrerequisite& set, bool addSeparators) const {
        for (const Ref<BasePrerequisite>& child : SortedChildren(set)) {
            const SetPrerequisite* nested = AsSet(child.Get());
            if (const BasicPrerequisite* comparison = AsComparison(child.Get())) {
                PopulateBasicPrerequisite(*comparison);
            } else if (nested && addSeparators) {
                PopulateSetPrerequisite(*nested);
            } else if (nested) {
                PopulateTextPrerequisite(NestedHeading(set, *nested));
                PopulateChildren(*nested, /*addSeparators=*/true);
            }
        }
    }

    void PopulateSetPrerequisite(const SetPrerequisite& set) const {
        if (cellTypes.Contains(SET_PREREQUISITE))
            cells.Add(DictionaryRef{{"cell_identifier", "prerequisite_set"}});
        const LocalizedString heading = IsAll(set) ? "{0} all of the following" : "{0} any ONE of the following";
        const LocalizedString conjunction = IsAll(set) ? "And" : "Or";
        PopulateTextPrerequisite(Format(heading, conjunction.ToString()));
        PopulateChildren(set, /*addSeparators=*/false);
    }

    void PopulateTextPrerequisite(const std::string& content) const {
        if (cellTypes.Contains(TEXT_PREREQUISITE))
            cells.Add(DictionaryRef{{"cell_identifier", "prerequisite_text"}, {"content", content}});
    }

    void PopulateBasicPrerequisite(const BasicPrerequisite& comparison) const {
        if (!cellTypes.Contains(BASIC_PREREQUISITE))
            return;
        const bool isMet = comparison.IsMetBy(BasicPrerequisiteExtension::GetPrerequisiteValue(comparison, group));
        const DictionaryRef cell{
            {"cell_identifier", CellIdentifier(comparison)},
            {"overall_met", overallMet},
            {"prerequisite_name", BasicPrerequisiteExtension::GetPrerequisiteName(comparison, group)},
            {"prerequisite_met", isMet}};
        if (std::string asset = BasicPrerequisiteExtension::GetPrerequisiteAssetName(comparison, group); !asset.empty())
            cell["prerequisite_asset"] = std::move(asset);

        // The parameters of a view that helps the player to meet the prerequisite, if there is one.
        const auto helpfulViewParams =
            isMet ? std::nullopt : BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(comparison, group);
        cell["prerequisite_not_met_action_enable"] = helpfulViewParams && !helpfulViewParams->IsEmpty();
        if (!isMet)
            cell["prerequisite_not_met_present_view_params"] = helpfulViewParams;
        cell["prerequisite_name_color"] = isMet ? "#545555" : "#DD6C36";
        cells.Add(cell);
    }

    std::string CellIdentifier(const BasicPrerequisite& comparison) const {
        std::string kind =
            useUniversalCell ? "all" : BasicPrerequisiteExtension::GetPrerequisiteGroupName(comparison, group);
        std::ranges::replace(kind, ' ', '_');
        return "prerequisite_basic_" + kind;
    }

    const ListRef& cells;
    const PrerequisiteWidgetDataFactory::CellTypes& cellTypes;
    bool useUniversalCell;
    std::string_view group;
    bool overallMet;
};

} // namespace

ListRef PrerequisiteWidgetDataFactory::Populate(const ListRef& cells, const Ref<PrerequisiteSet>& prerequisites,
                                                const CellTypes& cellTypes,
                                                bool useUniversalCellForBasicPrerequisites) {
    if (!prerequisites)
        return cells;
    for (const auto& [group, root] : prerequisites->prerequisites) {
        if (!CanDescribe(group))
            continue;
        const bool overallMet = BasePrerequisiteExtension::EvalPrerequisite(root, group).met;
        const GroupWriter writer{cells, cellTypes, useUniversalCellForBasicPrerequisites, group, overallMet};
        writer.PopulatePrerequisiteGroup(root.Get());
    }
    return cells;
}

} // namespace Pellory
