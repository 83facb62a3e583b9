#pragma once

#include "foundation/pools/poolable_object.h"

namespace Engine {
class RectTransform;
}

namespace Pellory {

/// A straight segment of a line in the research tree. It is only enabled while it is being filled.
class ResearchTreeConnection : public PoolableObject {
public:
    /// The segment is later filled from `end` to `start`. `end` is on the side of the prerequisite.
    void SetupPosition(Vector2 start, Vector2 end);
    /// Starts to fill the segment, unless another line has already done so. Returns whether this call started it.
    /// `onFilled` runs in both cases, as soon as the segment is full.
    bool Fill(const Callback<>& onFilled, bool skipAnimation);
    bool Despawn() override;

    static void Describe(Fields<ResearchTreeConnection>& fields);

protected:
    void Setup() override;

private:
    void OnUpdate() override;
    void CompleteAnimation();

    /// The whole segment. Its pivot is at the top left.
    Handle<RectTransform> topTransform;
    Handle<RectTransform> fillTransform;
    /// `x` is the thickness of vertical segments, and `y` that of horizontal ones.
    Vector2 baseDimensions;
    /// In units a second.
    float animationSpeed = 100;

    bool activated = false;
    Vector2 animationDirection;
    std::vector<Callback<>> animationCompleteCallbacks;
    double animationStart = 0;
    float animationDuration = 0;
};

} // namespace Pellory
