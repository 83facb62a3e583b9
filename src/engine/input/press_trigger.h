#pragma once

#include "engine/input/handlers.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"

namespace Engine {

/// Offers the presses on its node as events, for buttons that act while they are held.
class PressTrigger final : public Component, public IPressHandler {
public:
    void OnPointerDown(const PointerEvent&) override { onPress.Invoke(); }
    void OnPointerUp(const PointerEvent&) override { onRelease.Invoke(); }

    static void Describe(Fields<PressTrigger>& fields);

    SceneEvent<> onPress{this};
    SceneEvent<> onRelease{this};
};

} // namespace Engine
