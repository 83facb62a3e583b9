#include "engine/controls/button.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/controls/scroll_view.h"
#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {
namespace {

/// Shows a button that scrolls back to the start of a grid, once the player has scrolled away from it. The callback
/// "on_after_reload" also scrolls to the start if the grid is near it.
class ScrollToStartGridWidgetPopulator : public ChildWidgetPopulator {
public:
    void StartPopulating() override;
    void StopPopulating() override;

    static void Describe(Fields<ScrollToStartGridWidgetPopulator>& fields);

protected:
    void RegisterCallbacks() override;
    void RuntimeInitialize() override;

private:
    void OnScrolled(Vector2);
    void OnScrollToStart();
    void OnAfterGridWidgetReload();

    float awayFromStartThreshold = 300;
    Ease scrollTweenType = Ease::Linear;
    float scrollTweenTime = 0.25f;
    Handle<RecyclingScroller> scroller;
    Handle<Button> scrollToStartButton;
    bool isNearStart = true;
};

} // namespace

void ScrollToStartGridWidgetPopulator::StartPopulating() {
    ChildWidgetPopulator::StartPopulating();
    scroller->View().onValueChanged.Add({this, &ScrollToStartGridWidgetPopulator::OnScrolled});
    // Draws this node in front of the grid's cells, in case it is inside the grid.
    Node().SetAsLastSibling();
    // Shows or hides the button according to the current position.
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
    isNearStart = scroller->ScrollPosition() <= awayFromStartThreshold;
    scrollToStartButton->Node().SetActive(!isNearStart);
}

void ScrollToStartGridWidgetPopulator::OnScrollToStart() {
    scroller->JumpTo(0, {.useSpacing = true, .ease = scrollTweenType, .seconds = scrollTweenTime});
}

void ScrollToStartGridWidgetPopulator::OnAfterGridWidgetReload() {
    // The new content may have moved the start away from the player.
    if (isNearStart)
        OnScrollToStart();
}

const Registration scrollToStartGridWidgetPopulator([](TypeRegistry& types) {
    types.Add<ScrollToStartGridWidgetPopulator>();
});

} // namespace Pellory
