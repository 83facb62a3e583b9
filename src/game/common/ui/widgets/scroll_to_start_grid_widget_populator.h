#pragma once

#include "engine/controls/recycling_scroller.h"
#include "ui/widgets/child_widget_populator.h"

namespace Engine {
class Button;
}

namespace Pellory {

/// Shows a button that leads back to a grid's start once the player has scrolled away. A grid that is near
/// its start, and calls "on_after_reload", returns there by itself.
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
    bool scrollToStartMode = true;
};

} // namespace Pellory
