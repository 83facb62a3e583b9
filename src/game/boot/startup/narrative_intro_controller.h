#pragma once

#include "engine/scene/component.h"
#include "runtime/date_time.h"

namespace Engine {
class CanvasGroup;
class Image;
class Sprite;
} // namespace Engine

namespace Pellory {

/// The story that a new player reads while the game loads: `<Include address="Startup/NarrativeIntro"/>`.
/// All instances share the page and its timing, so the loading screen goes on where the splash left off.
class NarrativeIntroController : public Component {
public:
    void SetPage(int newPage, bool instant);

    static void Describe(Fields<NarrativeIntroController>& fields);

protected:
    void OnStart() override;

private:
    Routine StartAutoScrolling(double initialWait, double waitDuration);
    Routine AutoScroll(double waitDuration);
    void ShowPage(int page, bool isShown, bool instant);

    /// Seconds: of a fade, and between turns.
    float easing = 0.5f;
    float autoScrollDelay = 5;
    int totalPages = 1;
    std::vector<Handle<CanvasGroup>> backgrounds;
    std::vector<Handle<Image>> pagination;
    Ref<Sprite> activePaginationSprite;
    Ref<Sprite> inactivePaginationSprite;
};

} // namespace Pellory
