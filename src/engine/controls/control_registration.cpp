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
    registry.Add<Dropdown>().Add<ToggleGroup>().Add<Scrollbar>().Add<RecyclingScroller>().Add<ScrollerCell>();
    registry.Add<Selectable>().Method("SetInteractable", &Selectable::SetInteractable);
    registry.Add<Button>().Method("OnSubmit", &Button::OnSubmit);
    registry.Add<Slider>().Method("SetValue", &Slider::SetValue);
    // A function that is added with `Wire` runs for each object of its type that comes into a scene from a data file or
    // as a part of a copied node, before the object's `OnCreate`.
    registry.Add<Toggle>().Method("SetIsOn", &Toggle::SetIsOn).Wire(&JoinGroup);
    registry.Add<ScrollView>().Wire(&FindContent);
}

} // namespace Engine
