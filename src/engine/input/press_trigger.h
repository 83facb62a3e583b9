#pragma once

#include "engine/input/handlers.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"

namespace Engine {

/// Offers the presses on its node as events, for buttons that act while they are held. A press ends
/// early when the node is hidden, or when its control may no longer be used; then it never begins either.
class PressTrigger : public Component, public IPressHandler {
public:
    bool IsPressed() const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override { Release(); }

    static void Describe(Fields<PressTrigger>& fields);

    SceneEvent<> onPress{this};
    SceneEvent<> onRelease{this};

protected:
    void OnUpdate() override;
    void OnDisable() override { Release(); }

private:
    void Release();

    bool isHeld = false;
};

} // namespace Engine
