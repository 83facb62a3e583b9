#pragma once

#include "foundation/pools/poolable_object.h"

namespace Engine {
class RectTransform;
}

namespace Pellory {

/// A straight piece of a line between two researches in the research tree. This component is only enabled while an
/// animation fills the piece with colour.
class ResearchTreeConnection : public PoolableObject {
public:
    /// Places this piece between two points of the line. `start` is nearer to the research, and `end` is nearer to its
    /// prerequisite. The animation of `Fill` runs from `end` to `start`.
    void SetupPosition(Vector2 start, Vector2 end);
    /// Starts the animation that fills this piece with colour. Returns false if it was already started, because several
    /// lines can share the piece. In both cases, `onFilled` runs as soon as the piece is full.
    bool Fill(const Callback<>& onFilled, bool skipAnimation);
    bool Despawn() override;

    static void Describe(Fields<ResearchTreeConnection>& fields);

protected:
    void Setup() override;

private:
    void OnUpdate() override;
    void CompleteAnimation();

    /// The whole piece, including the part that isn't filled. Its pivot is at the top left.
    Handle<RectTransform> lineTransform;
    Handle<RectTransform> fillTransform;
    /// `x` is the thickness of vertical pieces, and `y` that of horizontal ones.
    Vector2 lineThickness;
    /// In units a second.
    float animationSpeed = 100;

    bool activated = false;
    Vector2 animationDirection;
    std::vector<Callback<>> animationCompleteCallbacks;
    double animationStart = 0;
    float animationDuration = 0;
};

} // namespace Pellory
