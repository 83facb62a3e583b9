#pragma once

#include "engine/input/handlers.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"

namespace Engine {

/// Invokes `onPress` and `onRelease` for presses on its node, so that a button can do something while it is held. If
/// the button is disabled or hidden during a press, `onRelease` is invoked early.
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
