#pragma once

#include "runtime/enum_names.h"
#include "runtime/format.h"

namespace Pellory {

NAMED_ENUM(NotificationType, Generic, HeroHealingComplete, ConstructionComplete, ResearchComplete, MarchArrived,
           EnergyFull, ResourcesToCollectIsFull, DurationQuestComplete, LoginNudge, ResourceGatheringComplete,
           CooldownPromoAvailable, CrisisQuestExpiring, NextCheckIn);

/// Creates the ids of local notifications. They must never change, because the game also uses them to cancel
/// notifications that an earlier build has scheduled. So don't rename a `NotificationType`.
class NotificationProducerHelper {
public:
    template <class UnitId>
    static int GetId(NotificationType notificationType, const UnitId& unitId) {
        return IdOf(Format("{0}_{1}", notificationType, unitId));
    }

    template <class UnitType, class UnitId>
    static int GetId(NotificationType notificationType, const UnitType& unitType, const UnitId& unitId) {
        return IdOf(Format("{0}_{1}_{2}", notificationType, unitType, unitId));
    }

    static int IdOf(std::string_view text);
};

} // namespace Pellory
