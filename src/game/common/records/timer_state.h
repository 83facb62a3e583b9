#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The state of a timer tracker. In `STATE_HELPABLE` and `STATE_VIDEO_WATCHABLE`, the timer is running, and the crew's
/// help or a video may shorten it. `STATE_FREE` is for running timers that can be finished without paying, but no timer
/// uses it at present. A tracker in `STATE_CLEANED` has been discarded by its manager.
NAMED_ENUM(TimerState, STATE_UNSTARTED, STATE_HELPABLE, STATE_INDEFINITE, STATE_RUNNING, STATE_FREE, STATE_FINISHED,
           STATE_CLEANED, STATE_VIDEO_WATCHABLE);

} // namespace Pellory
