#pragma once

#include "engine/controls/selectable.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class Button : public Selectable, public IClickHandler {
public:
    void OnPointerClick(const PointerEvent& event) override;
    /// Counts as a click, so that a subclass need only override that.
    void OnSubmit() override { OnPointerClick({}); }

    static void Describe(Fields<Button>& fields);

    SceneEvent<> onClick{this};
};

} // namespace Engine
