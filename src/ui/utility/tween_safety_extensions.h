#pragma once

#include "engine/tween/sequence.h"

namespace Nuvo {

/// Adds a tween that may be null to a sequence. `Sequence` ignores null in any case, so these functions only make this
/// clear in the calling code.
class TweenSafetyExtensions {
public:
    static Sequence AppendNullSafe(const Sequence& sequence, const Tween& tween) { return sequence.Append(tween); }
    static Sequence JoinNullSafe(const Sequence& sequence, const Tween& tween) { return sequence.Join(tween); }
};

} // namespace Nuvo
