#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// Helpable, free and video-watchable timers are running too. A cleaned one was discarded by its manager.
NAMED_ENUM(TimerState, STATE_UNSTARTED, STATE_HELPABLE, STATE_INDEFINITE, STATE_RUNNING, STATE_FREE, STATE_FINISHED,
           STATE_CLEANED, STATE_VIDEO_WATCHABLE);

} // namespace Pellory
