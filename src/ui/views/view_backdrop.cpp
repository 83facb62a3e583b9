#include "ui/views/view_backdrop.h"

#include "engine/canvas/graphic.h"
#include "ui/views/view_controller.h"

namespace Nuvo {
namespace {

/// Must not exceed the duration of the transitions that dismiss a view with a backdrop. Otherwise the backdrop would
/// vanish before it has faded out.
constexpr float fadeSeconds = 0.14f;

} // namespace

void ViewBackdrop::OnCreate() {
    GetComponent<Graphic>()->CrossFadeAlpha(/*alpha=*/0, /*seconds=*/0);
    GetComponentInParent<ViewController>()->AddWillTransitionEventListener({this, &ViewBackdrop::Fade});
}

void ViewBackdrop::Fade(TransitionType transition) {
    GetComponent<Graphic>()->CrossFadeAlpha(IsShowTransition(transition) ? 1 : 0, fadeSeconds);
}

} // namespace Nuvo
