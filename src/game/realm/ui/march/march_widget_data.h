#pragma once

#include "runtime/value.h"

namespace Pellory {

class AbstractTimerTracker;
struct AvatarInfo;
struct March;

/// Builds widget data for the lists of marches, rallies and reinforcements.
class MarchWidgetData {
public:
    /// Builds the data of a player's avatar. When the player taps the avatar, its callback receives the avatar's id and
    /// `tapArgument`.
    static DictionaryRef Avatar(const std::optional<AvatarInfo>& avatar, const Value& tapArgument = {});
    /// Writes the timer under "timer", and whether there is one under "enable_timer".
    static void PopulateTimer(const DictionaryRef& row, const Ref<AbstractTimerTracker>& timer);
    /// Builds the cell of a march that takes part in a rally or defends a site. The cell shows the march's owner, what
    /// the march is doing, and its timer.
    static DictionaryRef ParticipantRow(const Ref<March>& march);
};

} // namespace Pellory
