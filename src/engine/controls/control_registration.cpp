#include "engine/controls/control_registration.h"

#include "engine/controls/button.h"
#include "engine/controls/dropdown.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/controls/scroll_view.h"
#include "engine/controls/scrollbar.h"
#include "engine/controls/slider.h"
#include "engine/controls/toggle.h"
#include "engine/data/type_registry.h"
#include "engine/input/press_trigger.h"
#include "engine/physics/collider.h"

namespace Engine {
namespace {

void JoinGroup(Toggle& toggle) {
    toggle.SetGroup(toggle.Group() ? toggle.Group() : toggle.GetComponentInParent<ToggleGroup>(Inactive::Include));
}

void FindContent(ScrollView& view) {
    // Uses the first child as the content if the view's XML doesn't set one. The children of a recycling scroller are
    // the templates of its cells, and it creates its content itself.
    if (!view.Content() && view.Node().ChildCount() > 0 && !view.GetComponent<RecyclingScroller>())
        view.SetContent(RectTransform::Of(view.Node().Child(0)));
}

} // namespace

void RegisterControlTypes(TypeRegistry& registry) {
    registry.Add<BoxCollider>().Add<BoxCollider2D>().Add<PressTrigger>();
    registry.Add<Selectable>().Method("SetInteractable", &Selectable::SetInteractable).Add<Dropdown>();
    registry.Add<Button>().Method("OnSubmit", &Button::OnSubmit);
    registry.Add<Toggle>().Method("SetIsOn", &Toggle::SetIsOn).Wire(&JoinGroup).Add<ToggleGroup>();
    registry.Add<Slider>().Method("SetValue", &Slider::SetValue).Add<Scrollbar>();
    registry.Add<ScrollView>().Wire(&FindContent).Add<RecyclingScroller>().Add<ScrollerCell>();
}

} // namespace Engine
