#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// A row of small hero cards that slides in over the heroes' carousel. A tap on a card scrolls the carousel to that
/// hero. The row stays open.
class RazezeInventoryScrollbarPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Callback<void(int)>& onUpdateHeroType, const Callback<>& onJumpToRazeze) {
        return {onUpdateHeroType, onJumpToRazeze};
    }

    static void Describe(Fields<RazezeInventoryScrollbarPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, onUpdateHeroType, onJumpToRazeze); }
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnHeroItemSelected(int heroType);
    void SlideTo(Vector2 position, const Callback<>& onComplete = {});

    Handle<RectTransform> scrollBarRectTransform;
    Vector2 scrollBarStartPosition;
    Vector2 scrollBarFinalPosition;
    float scrollBarMoveDuration = 0.3f;

    Callback<void(int)> onUpdateHeroType;
    Callback<> onJumpToRazeze;
};

} // namespace Pellory
