#include "game/realm/ui/march/visitor_list_utility.h"

#include "foundation/localization/localized_string.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"

namespace Pellory {
namespace {

struct MarchStateDisplay {
    std::string text = {};
    const char* icon = "";
};

bool IsInDrama(const March& march) {
    const Ref<Site> site = march.DestinationSite();
    const Ref<WorldPve> pve = site ? site->Pve() : nullptr;
    return pve && pve->conflictType == ConflictType::ADVERSARIAL;
}

MarchStateDisplay DisplayOf(const March& march) {
    if (!MarchExtension::IsAtDestination(march))
        return {LocalizedString("Moving"), VisitorListUtility::MARCH_ICON_ADDRESS};
    if (!march.InSite() && !march.InActivity())
        return {};
    switch (march.TargetType().value_or(SiteType())) {
    case SiteType::LOBBY: return {LocalizedString("At lobby"), VisitorListUtility::IDLE_ICON_ADDRESS};
    case SiteType::WORLD_PVE:
        return IsInDrama(march)
                   ? MarchStateDisplay{LocalizedString("In drama"), VisitorListUtility::DRAMA_ICON_ADDRESS}
                   : MarchStateDisplay{LocalizedString("Collabing"), VisitorListUtility::COLLAB_ICON_ADDRESS};
    case SiteType::RESOURCE_NODE: return {LocalizedString("Collecting"), VisitorListUtility::GATHER_ICON_ADDRESS};
    default: return {};
    }
}

} // namespace

int VisitorListUtility::MarchCompare(const March& first, const March& second) {
    if (first.OwnedByMe() != second.OwnedByMe())
        return first.OwnedByMe() ? -1 : 1;
    return (first.arrivalTime > second.arrivalTime) - (first.arrivalTime < second.arrivalTime);
}

void VisitorListUtility::PopulateMarchStateData(const March& march, const ValueDictionary& row) {
    const MarchStateDisplay display = DisplayOf(march);
    row["razeze_state_text"] = display.text;
    row["razeze_state_icon_address"] = display.icon;
}

} // namespace Pellory
