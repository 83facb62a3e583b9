#pragma once

#include "engine/controls/selectable.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class Button : public Selectable, public IClickHandler {
public:
    void OnPointerClick(const PointerEvent& event) override;
    /// The enter key counts as a click, so a subclass needs to override only `OnPointerClick`.
    void OnSubmit() override { OnPointerClick({}); }

    static void Describe(Fields<Button>& fields);

    SceneEvent<> onClick{this};
};

} // namespace Engine
