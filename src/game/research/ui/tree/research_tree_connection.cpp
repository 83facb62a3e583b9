#include "game/research/ui/tree/research_tree_connection.h"

#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "runtime/fields.h"

namespace Pellory {

void ResearchTreeConnection::SetupPosition(Vector2 start, Vector2 end) {
    // The line is filled from its end, which is on the side of the prerequisite.
    const Vector2 endToStart = start - end;
    const bool isHorizontal = std::abs(endToStart.x) > std::abs(endToStart.y);
    const Vector2 lineVector = isHorizontal ? Vector2{endToStart.x, 0} : Vector2{0, endToStart.y};
    const Vector2 size = lineThickness + Vector2{std::abs(lineVector.x), std::abs(lineVector.y)};
    lineTransform->SetSizeDelta(size);
    const Vector2 centre = (start + end) / 2;
    const Vector2 centreToTopLeft = Vector2{-size.x, size.y} / 2;
    // The pivot is at the top left.
    lineTransform->SetAnchoredPosition(centre + centreToTopLeft);
    animationDirection = lineVector.Normalized();
}

bool ResearchTreeConnection::Fill(const Callback<>& onFilled, bool skipAnimation) {
    const bool isFirstCall = !std::exchange(activated, true);
    if (isFirstCall) {
        fillTransform->Node().SetActive(true);
        animationStart = Time::GameTime();
        // The size is the length in one direction, plus the thickness in both.
        const float pieceLength = (lineTransform->Size() - lineThickness).Magnitude();
        animationDuration = skipAnimation ? 0 : pieceLength / animationSpeed;
        SetEnabled(true);
        // Without an animation, this already completes the piece, and disables this component.
        OnUpdate();
    }
    const bool isStillFilling = IsEnabled();
    if (isStillFilling)
        animationCompleteCallbacks.push_back(onFilled);
    else
        onFilled();
    return isFirstCall;
}

bool ResearchTreeConnection::Despawn() {
    animationCompleteCallbacks.clear();
    return PoolableObject::Despawn();
}

void ResearchTreeConnection::Describe(Fields<ResearchTreeConnection>& fields) {
    fields.Inherit<PoolableObject>()
        .Add("whole", &ResearchTreeConnection::lineTransform)
        .Add("fill", &ResearchTreeConnection::fillTransform)
        .Add("thickness", &ResearchTreeConnection::lineThickness)
        .Add("speed", &ResearchTreeConnection::animationSpeed);
}

void ResearchTreeConnection::Setup() {
    activated = false;
    SetEnabled(false);
    fillTransform->Node().SetActive(false);
    PoolableObject::Setup();
}

void ResearchTreeConnection::OnUpdate() {
    const auto elapsed = static_cast<float>(Time::GameTime() - animationStart);
    if (elapsed >= animationDuration)
        return CompleteAnimation();

    const Vector2 size = lineTransform->Size();
    // The filled part begins as a square that is as thick as the line, and only grows along the line.
    const Vector2 sizeAtStart = lineThickness;
    const Vector2 filledSize = sizeAtStart + (size - sizeAtStart) * (elapsed / animationDuration);
    const Vector2 filledShare{filledSize.x / size.x, filledSize.y / size.y};
    // The colour spreads from the right or the top if the direction is negative, and otherwise from the left or bottom.
    if (animationDirection.x < 0 || animationDirection.y < 0)
        fillTransform->SetAnchors(Vector2::One() - filledShare, Vector2::One());
    else
        fillTransform->SetAnchors({}, filledShare);
}

void ResearchTreeConnection::CompleteAnimation() {
    fillTransform->SetAnchors({}, Vector2::One());
    SetEnabled(false);
    for (const Callback<>& callback : std::exchange(animationCompleteCallbacks, {}))
        callback();
}

const Registration researchTreeConnection([](TypeRegistry& types) { types.Add<ResearchTreeConnection>(); });

} // namespace Pellory
