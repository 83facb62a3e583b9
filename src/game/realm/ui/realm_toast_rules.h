#pragma once

#include "game/common/toasts/toast_type.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

struct EncounterReport;
struct March;

/// A toast whose text is in `Core/Toasts`, where its arguments are {1}, {2} and {3}.
struct RealmToast {
    ToastType type;
    ValueList arguments;
};

/// Says which toast, if any, an event in the realm deserves.
class RealmToastRules {
public:
    /// `previous` is null for a march that has just become known.
    static std::optional<RealmToast> ForMarch(const March& march, const Ref<March>& previous);
    static std::optional<RealmToast> ForIncomingAttack(const March& enemy);
    static std::optional<RealmToast> ForCompletedEncounter(const EncounterReport& report);
};

} // namespace Pellory
