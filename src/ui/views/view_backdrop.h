#pragma once

#include "engine/scene/component.h"
#include "ui/views/transition_action.h"

namespace Nuvo {

/// Fades the graphic on its node in when the view is shown, and out when the view is hidden. The view's own transition
/// then only needs to move the panel in front of this backdrop.
class ViewBackdrop final : public Component {
protected:
    void OnCreate() override;

private:
    void Fade(TransitionType transition);
};

} // namespace Nuvo
