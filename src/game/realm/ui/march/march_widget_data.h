#pragma once

#include "runtime/value.h"

namespace Pellory {

class AbstractTimerTracker;
struct AvatarInfo;
struct March;

/// What the lists of marches have in common, whether they are outings, rallies or reinforcements.
class MarchWidgetData {
public:
    /// A player's. `context` is what a tap on it is about.
    static ValueDictionary Avatar(const std::optional<AvatarInfo>& avatar, const Value& context = {});
    /// Writes "timer", and "enable_timer": whether there is one.
    static void PopulateTimer(const ValueDictionary& row, const Ref<AbstractTimerTracker>& timer);
    /// The row of somebody who helps another: whose it is, what they are doing and until when.
    static ValueDictionary HelperRow(const Ref<March>& march);
};

} // namespace Pellory
