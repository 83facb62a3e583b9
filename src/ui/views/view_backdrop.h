#pragma once

#include "engine/scene/component.h"
#include "ui/views/transition_action.h"

namespace Nuvo {

/// Fades the graphic on its node in and out with its view, whose transition then need move only the panel in front.
class ViewBackdrop final : public Component {
protected:
    void OnCreate() override;

private:
    void Fade(TransitionType transition);
};

} // namespace Nuvo
