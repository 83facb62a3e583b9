#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/sprite.h"
#include "engine/scene/component.h"
#include "engine/tween/tweens.h"
#include "runtime/date_time.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows the story that a new player reads while the game loads. All instances share the current page and its timing,
/// so the loading screen continues where the splash screen has stopped. To add this component to a scene:
///
///     <Include address="Startup/NarrativeIntro"/>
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

    /// `easing` is the duration of a fade, and `autoScrollDelay` is the time between two pages. Both are in seconds.
    float easing = 0.5f;
    float autoScrollDelay = 5;
    int totalPages = 1;
    std::vector<Handle<CanvasGroup>> backgrounds;
    std::vector<Handle<Image>> pagination;
    Ref<Sprite> activePaginationSprite;
    Ref<Sprite> inactivePaginationSprite;
};

int currentPage = 0;
std::optional<DateTime> lastAutoScroll;

void Rewind() {
    currentPage = 0;
    lastAutoScroll.reset();
}

[[maybe_unused]] const bool rewindsAtShutdown = FrameLoop::OnShutdown().Add(Rewind);

} // namespace

void NarrativeIntroController::Describe(Fields<NarrativeIntroController>& fields) {
    fields.Add("easing", &NarrativeIntroController::easing)
        .Add("autoScrollDelay", &NarrativeIntroController::autoScrollDelay)
        .Add("totalPages", &NarrativeIntroController::totalPages)
        .Add("backgrounds", &NarrativeIntroController::backgrounds)
        .Add("pagination", &NarrativeIntroController::pagination)
        .Add("activePaginationSprite", &NarrativeIntroController::activePaginationSprite)
        .Add("inactivePaginationSprite", &NarrativeIntroController::inactivePaginationSprite);
}

void NarrativeIntroController::OnStart() {
    SetPage(currentPage, /*instant=*/true);
    // If the clock was set back, the difference is negative. It is raised to 0, because otherwise the page would stay
    // too long.
    const double elapsed = lastAutoScroll ? std::max((DateTime::UtcNow() - *lastAutoScroll).TotalSeconds(), 0.0) : 0;
    StartRoutine(StartAutoScrolling(autoScrollDelay - elapsed, autoScrollDelay));
}

void NarrativeIntroController::SetPage(int newPage, bool instant) {
    ShowPage(currentPage, /*isShown=*/false, instant);
    ShowPage(newPage, /*isShown=*/true, instant);
    currentPage = newPage;
}

void NarrativeIntroController::ShowPage(int page, bool isShown, bool instant) {
    pagination.at(page)->SetSprite(isShown ? activePaginationSprite : inactivePaginationSprite);
    CanvasGroup& background = *backgrounds.at(page);
    const float alpha = isShown ? 1 : 0;
    if (instant)
        background.SetAlpha(alpha);
    else
        Tweens::Fade(background, alpha, easing);
}

Routine NarrativeIntroController::StartAutoScrolling(double initialWait, double waitDuration) {
    co_await Seconds(initialWait);
    co_await AutoScroll(waitDuration);
}

Routine NarrativeIntroController::AutoScroll(double waitDuration) {
    while (true) {
        lastAutoScroll = DateTime::UtcNow();
        SetPage((currentPage + 1) % std::max(totalPages, 1), /*instant=*/false);
        co_await Seconds(waitDuration);
    }
}

const Registration narrativeIntroController([](TypeRegistry& types) { types.Add<NarrativeIntroController>(); });

} // namespace Pellory
