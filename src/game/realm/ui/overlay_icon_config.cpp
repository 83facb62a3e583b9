/*
 * Chooses the overlay icon for an activity or a march from a set of configured icons. Activities
 * are chosen by type, and marches by intent, with the march type as a substitute if there is no
 * intent. Attacks on both paths go through `AttackIcon`, so a fight against the same target looks
 * alike in either form. An empty result means that no icon is assigned to that purpose.
 */
#include "game/realm/ui/overlay_icon_config.h"

#include "engine/data/type_registry.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"
#include "game/realm/records/world_pve.h"

namespace Pellory {
namespace {

using Icon = OverlayIconConfig::Icon;

// Returns a reference into `icons`, which must outlive its use; the callers below copy it into
// their optional result.
const Icon& AttackIcon(const OverlayIconConfig& icons, std::optional<SiteType> targetType, std::optional<int> pveId) {
    const Ref<WorldPve> pve =
        targetType == SiteType::WORLD_PVE && pveId ? TechTreeStore::Tables().pves[*pveId] : nullptr;
    // The collaborative icon needs a rival that was found in the tables and isn't adversarial.
    // Another target type, a missing id or an unknown id all give the drama icon.
    return pve && pve->conflictType != ConflictType::ADVERSARIAL ? icons.collabAttackOverlayIconReference
                                                                 : icons.dramaAttackOverlayIconReference;
}

std::optional<Icon> IconOfMarchType(const OverlayIconConfig& icons, MarchType type) {
    // A casting march is shown as a teleport, and a resource march as a gift.
    switch (type) {
    case MarchType::USER_SCOUTING: return icons.scoutOverlayIconReference;
    case MarchType::USER_CASTING: return icons.teleportOverlayIconReference;
    case MarchType::USER_RESOURCE: return icons.giftingOverlayIconReference;
    default: return std::nullopt;
    }
}

} // namespace

std::optional<Icon> OverlayIconConfig::GetActivityOverlayIconReference(const Activity& activity) const {
    using enum ActivityType;
    switch (activity.GetActivityType()) {
    case COMBAT:
        // A rally is recognised before the target is examined, so a rally against a collaborative
        // rival still gets the rally icon.
        return activity.IsRallyActivity() ? rallyOverlayIconReference
                                          : AttackIcon(*this, activity.TypeOfSite(), activity.TargetDefinitionId());
    case OFFENSIVE_REINFORCE:
    case WONDER_CAPTURING:
    case OFFENSIVE_REINFORCE_WONDER: return rallyOverlayIconReference;
    case DEFENSIVE_REINFORCE: return defendOverlayIconReference;
    case RESOURCE_GATHERING: return lootOverlayIconReference;
    case REWARD_DUMPING: return dumpingOverlayIconReference;
    default: return std::nullopt;
    }
}

std::optional<Icon> OverlayIconConfig::GetMarchOverlayIconReference(const March& march) const {
    using enum Intent;
    // The march type counts only if the intent is missing. An intent that the switch below doesn't
    // list gives no icon, even if the march type has one.
    if (!march.GetIntent())
        return IconOfMarchType(*this, march.GetMarchType());
    switch (*march.GetIntent()) {
    case SOLO_PVE:
    case SOLO_PVP:
    case IDLE_ATTACK: return AttackIcon(*this, march.TargetType(), march.TargetDefinitionId());
    case RALLY_PVE:
    case RALLY_PVP:
    case STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY:
    case OFFENSIVE_REINFORCE_PVP_RALLY:
    case OFFENSIVE_REINFORCE_PVE_RALLY:
    case OFFENSIVE_REINFORCE_WONDER_RALLY: return rallyOverlayIconReference;
    case IDLE: return idleOverlayIconReference;
    case GATHERING:
    case GATHERING_ATTACK: return lootOverlayIconReference;
    case DEFENSIVE_REINFORCE: return defendOverlayIconReference;
    case DUMPING: return dumpingOverlayIconReference;
    default: return std::nullopt;
    }
}

void OverlayIconConfig::Describe(Fields<OverlayIconConfig>& fields) {
    // Each name is the key under which the settings provide that icon. Renaming one means changing
    // the settings as well, and a new icon field needs its own entry here.
    fields.Add("collabAttack", &OverlayIconConfig::collabAttackOverlayIconReference)
        .Add("dramaAttack", &OverlayIconConfig::dramaAttackOverlayIconReference)
        .Add("scout", &OverlayIconConfig::scoutOverlayIconReference)
        .Add("teleport", &OverlayIconConfig::teleportOverlayIconReference)
        .Add("defend", &OverlayIconConfig::defendOverlayIconReference)
        .Add("gifting", &OverlayIconConfig::giftingOverlayIconReference)
        .Add("loot", &OverlayIconConfig::lootOverlayIconReference)
        .Add("idle", &OverlayIconConfig::idleOverlayIconReference)
        .Add("rally", &OverlayIconConfig::rallyOverlayIconReference)
        .Add("dumping", &OverlayIconConfig::dumpingOverlayIconReference);
}

// Nothing refers to this object by name. Constructing it is what hands the type to the registry.
const Registration overlayIconConfig([](TypeRegistry& types) { types.Add<OverlayIconConfig>(); });

} // namespace Pellory
