#pragma once

#include "foundation/pools/poolable_object.h"

namespace Engine {
class RectTransform;
}

namespace Pellory {

/// One straight step of a line in the research tree. It is enabled only while it fills.
class ResearchTreeConnection : public PoolableObject {
public:
    /// It will fill from `end`, which lies towards the prerequisite, to `start`.
    void SetupPosition(Vector2 start, Vector2 end);
    /// True when this call lit it. `onFilled` runs once it is full, whoever lit it.
    bool Fill(const Callback<>& onFilled, bool skipAnimation);
    bool Despawn() override;

    static void Describe(Fields<ResearchTreeConnection>& fields);

protected:
    void Setup() override;

private:
    void OnUpdate() override;
    void CompleteAnimation();

    /// The whole, with its pivot at the top left.
    Handle<RectTransform> topTransform;
    Handle<RectTransform> fillTransform;
    /// The thickness of an upright line and of a level one.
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
