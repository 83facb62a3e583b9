#pragma once

#include "engine/tween/sequence.h"

namespace Nuvo {

/// Says at the call that a tween may be missing. A sequence leaves such a one out by itself.
class TweenSafetyExtensions {
public:
    static Sequence AppendNullSafe(const Sequence& sequence, const Tween& tween) { return sequence.Append(tween); }
    static Sequence JoinNullSafe(const Sequence& sequence, const Tween& tween) { return sequence.Join(tween); }
};

} // namespace Nuvo
