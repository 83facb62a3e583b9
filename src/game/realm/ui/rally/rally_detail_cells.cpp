/*
 * `PopulateView` rebuilds the complete list of cells from members that were refreshed just before:
 * the rally's activities, the site to join and the participating marches. The top cell shows the
 * enemy leader for an incoming rally, and the target for one of ours. While building, the code
 * also raises or clears the reasons against joining in `joinButtonState`, which the button
 * callbacks read later to choose an error message. It must therefore run after
 * `UpdateRealmObjects` and `UpdateParticipants`, or the cells and the join state would describe
 * the previous situation.
 */
#include "foundation/logging/logging.h"
#include "game/common/ui/cell_list.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/records/hero_stats.h"
#include "game/heroes/records/hero_tier.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/march_widget_data.h"
#include "game/realm/ui/rally/rally_detail_view_populator.h"

// This file builds the data that the view of a rally shows.

namespace Pellory {

void RallyDetailViewPopulator::PopulateView() {
    widgetData["is_our_rally"] = initiatorMarch->OwnedByMeOrMyClanMember();
    SetNotJoinableState(NotJoinableState::ALREADY_JOINED, /*isRaised=*/std::ranges::any_of(marches, &March::OwnedByMe));
    // At most one of the two buttons is enabled, because one condition requires `weAreAttacking`
    // and the other requires its opposite.
    widgetData["enable_join_button"] = CanJoinAttack();
    widgetData["enable_join_defense_button"] = CanJoinDefence();

    const CellList cells;
    cells.Add(GetTopSectionWidgetData());
    cells.Add(HEADER_CELL_IDENTIFIER, {{"section_title", summaryCellSectionTitle.ToString()}});
    cells.Add(SUMMARY_CELL_IDENTIFIER, UpdateSummary()); // Also updates `CAPACITY_EXCEEDED`.
    cells.Add(FOOTER_CELL_IDENTIFIER);
    cells.Add(HEADER_CELL_IDENTIFIER, {{"section_title", participantsCellSectionTitle.ToString()}});
    for (const Ref<March>& march : marches)
        cells.Add(PARTICIPANT_CELL_IDENTIFIER, GetParticipantWidgetData(march));
    cells.Add(FOOTER_CELL_IDENTIFIER);
    widgetData["content"] = cells;
}

void RallyDetailViewPopulator::SetNotJoinableState(NotJoinableState state, bool isRaised) {
    // Written again on each call. `PopulateView` changes two reasons in turn, and the view gets
    // the value from the later call, made in `UpdateSummary`.
    widgetData["join_button_actionable"] = joinButtonState.SetNotActionableState(state, isRaised);
}

bool RallyDetailViewPopulator::CanJoinAttack() const {
    if (!weAreAttacking)
        return false;
    // While a rally gathers, its assembly activity alone decides, and the activity's owner can't
    // join it. At a wonder already held, `assemblyActivity` is null, so the last line decides.
    if (assemblyActivity)
        return assemblyActivity->AllowJoin() && !assemblyActivity->OwnedByMe();
    return initiatorMarch->TargetsWonder() && initiatorMarch->IsStationing();
}

bool RallyDetailViewPopulator::CanJoinDefence() const {
    // The owner of the attacked city has no need to join its defence. Sites other than user
    // cities, wonders included, don't enable this button.
    return !weAreAttacking && joinSite && !joinSite->OwnedByMe() && joinSite->GetSiteType() == SiteType::USER_CITY;
}

DictionaryRef RallyDetailViewPopulator::GetTopSectionWidgetData() const {
    const March& rally = *initiatorMarch;
    if (!rally.OwnedByMeOrMyClanMember()) {
        // `GetReinforcementSize` returns how many heroes have joined the attack.
        const DictionaryRef cell{{"cell_identifier", INCOMING_RALLY_INITIATOR_CELL_IDENTIFIER},
                                 {"avatar", MarchWidgetData::Avatar(rally.InitiatorAvatarInfo(), initiatorMarch)},
                                 {"group_tag", rally.OwnerGroupTag()},
                                 {"username", MarchExtension::GetLeaderName(rally)},
                                 {"reinforcer_count", rally.GetReinforcementSize(/*offensive=*/true)}};
        MarchWidgetData::PopulateTimer(cell, MarchExtension::GetActivityOrMarchTimerTracker(rally));
        return cell;
    }
    // A button moves the camera to the rally's target, where its activity is, or otherwise to the leader.
    const Value objectToLocate = rallyActivity ? Value(rallyActivity) : initiatorMarch;
    const DictionaryRef cell{
        {"realm_object_params", ListRef{objectToLocate}},
        {"avatar", MarchWidgetData::Avatar(rally.TargetAvatarInfo(), /*tapArgument=*/initiatorMarch)}};
    const Intent noIntent{};
    switch (rally.GetIntent().value_or(noIntent)) {
    case Intent::RALLY_PVE: {
        const std::optional<int> pveId = rally.TargetDefinitionId();
        // If the rival isn't in the tables, the cell shows level 0 and no picture. The name still
        // appears, because it comes from the march.
        const Ref<WorldPve> pve = pveId ? TechTreeStore::Tables().pves[*pveId] : nullptr;
        cell["cell_identifier"] = OUTGOING_PVE_RALLY_TARGET_CELL_IDENTIFIER;
        cell["pve_level"] = pve ? pve->level : 0;
        cell["pve_avatar_address"] = pve ? pve->displayedAsset : "";
        cell["pve_name"] = rally.TargetName();
        return cell;
    }
    case Intent::RALLY_PVP:
        cell["cell_identifier"] = OUTGOING_PVP_RALLY_TARGET_CELL_IDENTIFIER;
        cell["group_tag"] = rally.TargetGroupTag();
        cell["username"] = rally.TargetName();
        return cell;
    default:
        Logging::LogError("RallyDetailViewPopulator - GetTopSectionWidgetData - this {0} is not supported.",
                          rally.GetIntent());
        // The cell begun above is dropped, because it has no `cell_identifier` yet.
        return {};
    }
}

DictionaryRef RallyDetailViewPopulator::UpdateSummary() {
    const March& rally = *initiatorMarch;
    const DictionaryRef cell;
    uint64_t maxCount = 0, currentCount = 0;
    std::string status;
    Ref<AbstractTimerTracker> timer;
    // `IsOffensive` is also true if an enemy attacks a wonder, so that case takes this branch even
    // though our side defends.
    if (IsOffensive()) {
        cell["avatar"] = MarchWidgetData::Avatar(rally.InitiatorAvatarInfo(), initiatorMarch);
        cell["username"] = rally.ownerUsername;
        cell["group_tag"] = rally.OwnerGroupTag();
        // The cap and the size leave out the march that leads our side. If the crew attacks, this march is `rally`.
        const uint64_t ourLeaderSize = ourSideInitiatorMarch ? ourSideInitiatorMarch->Size() : 0;
        // The leader is added to both numbers so that the count matches the people shown. With a
        // cap of 4, 3 reinforcements and a leader of size 1, the cell shows 4 of 5.
        maxCount = rally.GetReinforcementCap(/*offensive=*/true) + ourLeaderSize;
        currentCount = rally.GetReinforcementSize(/*offensive=*/true) + ourLeaderSize;
        status = MarchExtension::GetMarchShortDescription(rally);
        timer = MarchExtension::GetActivityOrMarchTimerTracker(rally);
    } else if (joinSite) {
        cell["avatar"] = MarchWidgetData::Avatar(joinSite->OwnerAvatarInfo(), joinSite);
        cell["username"] = joinSite->ownerUsername;
        cell["group_tag"] = joinSite->OwnerGroupTag();
        maxCount = joinSite->GetReinforcementCap(/*offensive=*/false);
        currentCount = joinSite->GetReinforcementSize(/*offensive=*/false);
    } else {
        // Shows the name and the avatar that the march contains, because the store doesn't have the attacked site. Both
        // counts stay 0, so the player can't join.
        cell["avatar"] = MarchWidgetData::Avatar(rally.TargetAvatarInfo(), initiatorMarch);
        cell["username"] = rally.TargetName();
        cell["group_tag"] = rally.TargetGroupTag();
    }
    // Set on every refresh, so the reason disappears again when a place becomes free: 5 of 5
    // raises it and 4 of 5 clears it. The comparison includes equality, which is also why 0 of 0
    // counts as full.
    SetNotJoinableState(NotJoinableState::CAPACITY_EXCEEDED, currentCount >= maxCount);

    cell["is_offensive"] = IsOffensive();
    // Here this means that the viewing player leads the rally. In a participant's cell, the same
    // key says whether that march is the initiator.
    cell["is_initiator"] = rally.OwnedByMe();
    cell["enable_cancel_button"] = IsCancellable();
    cell["max_participants_count"] = maxCount;
    cell["current_participants_count"] = currentCount;
    cell["total_influence_power"] = GetTotalInfluence();
    // Only the offensive branch sets a status and a timer. For the other two, the status is hidden
    // and `timer` is still null.
    cell["enable_rally_status"] = !status.empty();
    cell["rally_status"] = status;
    MarchWidgetData::PopulateTimer(cell, timer);
    return cell;
}

bool RallyDetailViewPopulator::IsCancellable() const {
    const bool isBeforeFight = rallyActivity && !rallyActivity->IsStarted();
    // The leader can cancel a march to a wonder at any stage, but another rally only until its
    // activity starts. Without a `rallyActivity`, such a rally can't be cancelled.
    return initiatorMarch->OwnedByMe() && (initiatorMarch->TargetsWonder() || isBeforeFight);
}

uint64_t RallyDetailViewPopulator::GetTotalInfluence() const {
    uint64_t total = 0;
    for (const Ref<March>& march : marches) {
        // A march without a hero tier adds nothing. If two marches contribute 120 and 80 and a
        // third has no tier, the total is 200.
        if (const Ref<HeroTier> tier = march->PrimaryHeroTier()) {
            // A missing level counts as 1, and a level too large for `int` is clamped instead of
            // wrapping round.
            const int level = SaturatingCast<int>(MarchExtension::GetPrimaryHeroComponent(*march)->level.value_or(1));
            total += static_cast<uint64_t>(UserHeroStats::GetTotalInfluenceStat(tier->heroType, tier->heroTier, level));
        }
    }
    return total;
}

DictionaryRef RallyDetailViewPopulator::GetParticipantWidgetData(const Ref<March>& march) const {
    // Starts from the common participant row, and then sets the keys that this view needs on the
    // same dictionary.
    const DictionaryRef cell = MarchWidgetData::ParticipantRow(march);
    cell["data_identifier"] = march->objectId;
    cell["razeze_avatar_address"] = march->PrimaryHeroTierDisplayedAsset();
    cell["username"] = march->ownerUsername;
    cell["is_my_razeze"] = march->OwnedByMe();
    // Uses only the stationing state, so a hero whose arrival time has passed isn't shown as
    // arrived until the march itself is stationing.
    cell["is_razeze_arrived"] = march->IsStationing();
    cell["enable_speedup"] = false; // The present design of this view has no button for it.
    cell["is_initiator"] = march->IsInitiator();
    return cell;
}

} // namespace Pellory
