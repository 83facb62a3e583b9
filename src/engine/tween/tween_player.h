#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Engine {

class Timeline;

/// Owns the tweens that are not steps of a sequence, and advances them each frame, oldest first.
class TweenPlayer {
public:
    static void Add(Ref<Timeline> timeline);
    /// A copy, so callbacks may add more. Test each with `IsPlayable` when its turn comes.
    static std::vector<Ref<Timeline>> All();
    static bool IsPlayable(const Timeline& timeline);
    static void Clear();

private:
    static void Advance();
};

} // namespace Engine
