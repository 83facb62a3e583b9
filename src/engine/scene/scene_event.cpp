#include "engine/scene/scene_event.h"

#include "engine/scene/component.h"

namespace Engine {

SceneEventBase::SceneEventBase(Component& owner) {
    owner.events.push_back(this);
}

} // namespace Engine
