#pragma once

#include "game/common/toasts/toast_type.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

struct EncounterReport;
struct March;

/// The type and the arguments of a toast. The view `Core/Toasts` has the texts for the types. In these texts, the
/// arguments replace {1}, {2} and {3}.
struct RealmToast {
    ToastType type;
    ListRef arguments;
};

/// Decides which toast is shown for an event in the city. The functions return null if there is none.
class RealmToastRules {
public:
    /// Returns the toast for a march that has changed. `previousRecord` is the march before the change, or null if the
    /// march is new to the store.
    static std::optional<RealmToast> ForMarch(const March& march, const Ref<March>& previousRecord);
    static std::optional<RealmToast> ForIncomingAttack(const March& enemy);
    static std::optional<RealmToast> ForCompletedEncounter(const EncounterReport& report);
};

} // namespace Pellory
