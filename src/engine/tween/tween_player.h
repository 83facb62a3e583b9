#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Engine {

class Timeline;

/// Owns the tweens that are not steps of a sequence. Plays them in each frame, the oldest first.
class TweenPlayer {
public:
    static void Add(Ref<Timeline> timeline);
    /// Returns all tweens. The list is a copy, because callbacks may add tweens while the caller loops over it. They
    /// may also end tweens, so check each one with `IsPlayable` before you use it.
    static std::vector<Ref<Timeline>> All();
    static bool IsPlayable(const Timeline& timeline);
    static void Clear();

private:
    static void Advance();
};

} // namespace Engine
