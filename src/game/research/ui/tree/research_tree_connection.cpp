#include "game/research/ui/tree/research_tree_connection.h"

#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "runtime/fields.h"

namespace Pellory {

void ResearchTreeConnection::SetupPosition(Vector2 start, Vector2 end) {
    const Vector2 span = start - end;
    const bool isHorizontal = std::abs(span.x) > std::abs(span.y);
    const Vector2 along = isHorizontal ? Vector2{span.x, 0} : Vector2{0, span.y};
    const Vector2 size = baseDimensions + Vector2{std::abs(along.x), std::abs(along.y)};
    topTransform->SetSizeDelta(size);
    topTransform->SetAnchoredPosition((start + end + Vector2{-size.x, size.y}) / 2);
    animationDirection = along.Normalized();
}

bool ResearchTreeConnection::Fill(const Callback<>& onFilled, bool skipAnimation) {
    const bool wasDark = !std::exchange(activated, true);
    if (wasDark) {
        fillTransform->Node().SetActive(true);
        animationStart = Time::GameTime();
        animationDuration = skipAnimation ? 0 : (topTransform->Size() - baseDimensions).Magnitude() / animationSpeed;
        SetEnabled(true);
        OnUpdate();
    }
    if (IsEnabled())
        animationCompleteCallbacks.push_back(onFilled);
    else
        onFilled();
    return wasDark;
}

bool ResearchTreeConnection::Despawn() {
    animationCompleteCallbacks.clear();
    return PoolableObject::Despawn();
}

void ResearchTreeConnection::Describe(Fields<ResearchTreeConnection>& fields) {
    fields.Inherit<PoolableObject>()
        .Add("whole", &ResearchTreeConnection::topTransform)
        .Add("fill", &ResearchTreeConnection::fillTransform)
        .Add("thickness", &ResearchTreeConnection::baseDimensions)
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

    const Vector2 size = topTransform->Size();
    const Vector2 grown = baseDimensions + (size - baseDimensions) * (elapsed / animationDuration);
    const Vector2 share{grown.x / size.x, grown.y / size.y};
    if (animationDirection.x < 0 || animationDirection.y < 0)
        fillTransform->SetAnchors(Vector2::One() - share, Vector2::One());
    else
        fillTransform->SetAnchors({}, share);
}

void ResearchTreeConnection::CompleteAnimation() {
    fillTransform->SetAnchors({}, Vector2::One());
    SetEnabled(false);
    for (const Callback<>& callback : std::exchange(animationCompleteCallbacks, {}))
        callback();
}

const Registration researchTreeConnection([](TypeRegistry& types) { types.Add<ResearchTreeConnection>(); });

} // namespace Pellory
