/*
 * Describes marches for list cells in two forms. A visitor row covers one march in detail and
 * takes its state text and icon from `DisplayOf`, while a multisite row condenses several marches
 * into one sentence about a single hero, built with `VerbForActivityOf`. Both forms rely on
 * `HasArrived`, so they use the same rule for telling a moving march from one that has arrived.
 * The remaining functions order marches, or group the player's own by the march they target.
 */
#include "game/realm/ui/march/visitor_list_utility.h"

#include "foundation/localization/localized_string.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/user_hero.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/march_widget_data.h"
#include "runtime/sort.h"
#include "ui/views/view_layer_pair.h"

#include <algorithm>

namespace Pellory {
namespace {

struct MarchStateDisplay {
    std::string text = {};
    const char* icon = "";
};

// Goes from the march to its destination site and on to the rival there. If either is missing the
// answer is false, so `DisplayOf` then shows the collaborative text.
bool IsInDrama(const March& march) {
    const Ref<Site> site = march.DestinationSite();
    const Ref<WorldPve> pve = site ? site->Pve() : nullptr;
    return pve && pve->conflictType == ConflictType::ADVERSARIAL;
}

/// Whether the march has arrived. The client's estimate of the server's time can be a little late, so this also checks
/// whether the march is stationed.
bool HasArrived(const March& march) {
    return march.IsStationing() || MarchExtension::IsAtDestination(march);
}

MarchStateDisplay DisplayOf(const March& march) {
    // This test must come first, because the cases below describe an activity at the destination
    // and would otherwise be shown while the march is still travelling.
    if (!HasArrived(march))
        return {LocalizedString("Moving"), VisitorListUtility::MARCH_ICON_ADDRESS};
    // The server may not have sent yet what the hero does after the arrival.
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

std::string VerbAtRival(const Site& site) {
    const Ref<WorldPve> pve = site.Pve();
    const std::string verbFromTables = pve ? WorldPveExtension::GetActionVerb(*pve) : "";
    // A verb from the tables takes precedence over the conflict type. Without one, only a
    // collaborative rival gives "collabing"; a missing rival gives "in drama".
    if (!verbFromTables.empty())
        return LocalizedString(verbFromTables);
    return pve && pve->conflictType == ConflictType::COLLABORATIVE ? LocalizedString("collabing")
                                                                   : LocalizedString("in drama");
}

/// Returns a word for what the hero is doing at the destination, such as "collecting". Empty if there is no word for
/// it.
std::string VerbForActivityOf(const March& march) {
    const Ref<Site> site = RealmService::GetSiteAt(march.destinationX, march.destinationY, march.destinationZ);
    if (!site)
        return "";
    switch (site->GetSiteType()) {
    case SiteType::WORLD_PVE: return VerbAtRival(*site);
    case SiteType::RESOURCE_NODE: return LocalizedString("collecting");
    // In a lobby, only a march sent against another march has a verb. For the others the empty
    // text makes the multisite row say that the hero is here.
    case SiteType::LOBBY: return march.TargetMarchId() ? LocalizedString("in drama").ToString() : "";
    default: return "";
    }
}

} // namespace

int VisitorListUtility::MarchCompare(const March& first, const March& second) {
    // Ownership is decided before time. For example, the player's march arriving at 500 sorts
    // before another player's arriving at 100, while two marches of the same kind are ordered by
    // arrival alone.
    if (first.OwnedByMe() != second.OwnedByMe())
        return first.OwnedByMe() ? -1 : 1;
    return Compare(first.arrivalTime, second.arrivalTime);
}

void VisitorListUtility::SortVisitors(Marches& visitors) {
    Sort(visitors, [](const Ref<March>& first, const Ref<March>& second) { return MarchCompare(*first, *second); });
}

int VisitorListUtility::CompareMarchBySourceTime(const March& first, const March& second) {
    // Equal times give 1 whichever march is passed first, so callers should only test for a result
    // below 0. That test is a strict ordering, as `min_element` requires.
    return first.sourceTime < second.sourceTime ? -1 : 1;
}

Dictionary<int64_t, VisitorListUtility::Marches> VisitorListUtility::GetUserMarchesTargetingLobbyMarches(int x, int y) {
    Dictionary<int64_t, Marches> marchesByTarget;
    for (const Ref<March>& march : RealmService::GetMyMarches()) {
        const std::optional<int64_t> targetMarchId = march->TargetMarchId();
        // The id is tested first because it is dereferenced as the key below. A target id alone is
        // not enough: the march must also be bound for a lobby, at exactly these coordinates.
        if (targetMarchId && march->TargetType() == SiteType::LOBBY &&
            MarchExtension::GetDestinationCoordinate(*march) == RealmCoordinate(x, y))
            marchesByTarget[*targetMarchId].push_back(march);
    }
    return marchesByTarget;
}

DictionaryRef VisitorListUtility::GetVisitorWidgetFromMarch(const Ref<March>& march,
                                                            const ViewLayerPair& visitorPreviewView) {
    // The primary hero is read from the march itself, so the picture doesn't depend on who owns
    // the march. `hero` is null if the hero isn't the player's, and both health values are then 0.
    const Ref<Hero> heroRow = MarchExtension::GetPrimaryHero(*march);
    // The view only shows the health of the player's own heroes.
    const Ref<UserHero> hero = MarchExtension::GetMyHero(*march);
    const DictionaryRef row{
        {"cell_identifier", VISITOR},
        {"is_my_march", march->OwnedByMe()},
        {"razeze_img", heroRow ? HeroExtension::GetAvatar(*heroRow) : ""},
        {"player_name", march->ownerUsername},
        {"razeze_hp_progress", hero ? UserHeroExtension::GetHealthPercentage(*hero) : 0.0F},
        {"razeze_hp_number", hero ? static_cast<float>(hero->health) : 0.0F},
        {"can_recall", MarchExtension::Recallable(*march)},
        {"recall_params", ListRef{march}},
        {"approach_params", ListRef{visitorPreviewView.viewAddress, visitorPreviewView.layerName, march}},
        {"is_lobby", MarchExtension::IsAtLobby(*march)},
        {"avatar", MarchWidgetData::Avatar(march->InitiatorAvatarInfo())}};
    // `row` is a shared handle, so the state keys written here end up in the dictionary that is
    // returned.
    PopulateMarchStateData(*march, row);
    return row;
}

void VisitorListUtility::PopulateMultisiteRowDataWithMarchData(const DictionaryRef& row, const Marches& marches) {
    // The defaults are written before the early return, so a row that is filled again doesn't keep
    // the text or flags of a march that has gone.
    for (const char* key : {"is_razeze_here", "is_razeze_coming", "is_razeze_coming_or_here"})
        row[key] = false;
    for (const char* key : {"razeze_thumbnail_address", "razeze_action_text"})
        row[key] = "";
    // Also protects `min_element` below, whose result can't be dereferenced for an empty list.
    if (marches.empty())
        return;
    const auto setOutEarlier = [](const Ref<March>& first, const Ref<March>& second) {
        return CompareMarchBySourceTime(*first, *second) < 0;
    };
    // The row only has space for one of these heroes.
    const Ref<March> march = *std::ranges::min_element(marches, setOutEarlier);
    const bool isHere = HasArrived(*march);
    const Ref<Hero> hero = MarchExtension::GetPrimaryHero(*march);
    const std::string name = hero ? HeroExtension::GetName(*hero) : "";
    const std::string verb = VerbForActivityOf(*march);
    row["is_razeze_coming_or_here"] = true;
    row["is_razeze_here"] = isHere;
    row["is_razeze_coming"] = !isHere;
    row["razeze_thumbnail_address"] = march->PrimaryHeroTierAvatarAsset();
    // The verb is used only after the arrival. With the name "Ada" and the verb "collecting", the
    // text is "Ada is collecting!"; with an empty verb it is "Ada is here!".
    const LocalizedString pattern = !isHere ? "{0} is on the way!" : verb.empty() ? "{0} is here!" : "{0} is {1}!";
    row["razeze_action_text"] = Format(pattern, name, verb);
    row["go_see_params"] = ListRef{march};
}

void VisitorListUtility::PopulateMarchStateData(const March& march, const DictionaryRef& row) {
    const MarchStateDisplay display = DisplayOf(march);
    row["razeze_state_text"] = display.text;
    row["razeze_state_icon_address"] = display.icon;
}

} // namespace Pellory
