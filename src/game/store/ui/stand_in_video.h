#pragma once

#include "engine/scene/component.h"
#include "runtime/fields_fwd.h"

namespace Engine {
class Text;
}

namespace Pellory {

/// Shows something while a rewarded video runs, since the stand-in for the advertising service has no screen.
class StandInVideo final : public Component {
public:
    static void Describe(Fields<StandInVideo>& fields);

private:
    void OnUpdate() override;

    Handle<SceneNode> screen;
    Handle<Text> countdown;
};

} // namespace Pellory
