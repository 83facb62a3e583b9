#include "game/common/ui/widgets/scroll_to_start_grid_widget_populator.h"

#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "runtime/fields.h"

namespace Pellory {

void ScrollToStartGridWidgetPopulator::StartPopulating() {
    ChildWidgetPopulator::StartPopulating();
    scroller->View().onValueChanged.Add({this, &ScrollToStartGridWidgetPopulator::OnScrolled});
    // Inside the grid, it stands in front of the rows.
    Node().SetAsLastSibling();
    OnScrolled({});
}

void ScrollToStartGridWidgetPopulator::StopPopulating() {
    if (scroller)
        scroller->View().onValueChanged.Remove({this, &ScrollToStartGridWidgetPopulator::OnScrolled});
    ChildWidgetPopulator::StopPopulating();
}

void ScrollToStartGridWidgetPopulator::Describe(Fields<ScrollToStartGridWidgetPopulator>& fields) {
    using Self = ScrollToStartGridWidgetPopulator;
    fields.Inherit<ChildWidgetPopulator>()
        .Add("threshold", &Self::awayFromStartThreshold)
        .Add("ease", &Self::scrollTweenType)
        .Add("seconds", &Self::scrollTweenTime)
        .Add("scroller", &Self::scroller)
        .Add("button", &Self::scrollToStartButton);
}

void ScrollToStartGridWidgetPopulator::RegisterCallbacks() {
    AddCallback("on_scroll_to_start", &ScrollToStartGridWidgetPopulator::OnScrollToStart);
}

void ScrollToStartGridWidgetPopulator::RuntimeInitialize() {
    AddCallback("on_after_reload", &ScrollToStartGridWidgetPopulator::OnAfterGridWidgetReload);
}

void ScrollToStartGridWidgetPopulator::OnScrolled(Vector2) {
    scrollToStartMode = scroller->ScrollPosition() <= awayFromStartThreshold;
    scrollToStartButton->Node().SetActive(!scrollToStartMode);
}

void ScrollToStartGridWidgetPopulator::OnScrollToStart() {
    scroller->JumpTo(0, {.useSpacing = true, .ease = scrollTweenType, .seconds = scrollTweenTime});
}

void ScrollToStartGridWidgetPopulator::OnAfterGridWidgetReload() {
    if (scrollToStartMode)
        OnScrollToStart();
}

} // namespace Pellory
