/*
 * Declares the carousel as both a view and the state object that its pages use through
 * `IRazezeContentState`. The public overrides give access to the shared models, background and
 * navigation buttons, while the protected ones follow the view from initialization to destruction.
 * The target hero and the jump flag link the two sides, because together they decide which models
 * may be created.
 */
#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/scene/i_razeze_content_state.h"
#include "observation/simple_observable.h"

namespace Engine {
class CanvasGroup;
}

namespace Nuvo {
class EnhancedGridWidget;
}

namespace Pellory {

class CanvasRazezeBackgroundController;
struct RazezeDetailData;

/// The heroes' carousel: a page for each hero of the catalogue. It opens at one of them, and takes the same arguments
/// as `RazezeDetailPopulator`.
class RazezeDetailListPopulator final : public ViewWidgetPopulator, public IRazezeContentState {
public:
    ViewController& GetMainViewController() override { return *GetViewController(); }

    // Takes effect on screen only with the next `JumpToRazezeCell`.
    void SetHeroType(int value) override { heroType = value; }
    void JumpToRazezeCell() override;

    void SetupCanvas(const Handle<Camera>& camera) override;
    void SetBackground(const Ref<Sprite>& sprite) override;
    void SetBackgroundActive(bool active) override;

    // Outside a jump, the answer is true for any type, even one without a page.
    bool CanCreateCharacter(int type) const override { return !isJumping || type == heroType; }
    // Tests for the key and not for a model, so a null entry counts too.
    bool IsCharacterCreated(int type) const override { return actorCharacters.Contains(type); }
    Handle<ConversationCloseupActor> GetActorCharacter(int type) const override { return actorCharacters.Get(type); }
    void AddActorCharacter(int type, const Handle<ConversationCloseupActor>& actor) override;
    void AddCharacterHandler(const Callback<>& handler) override { characterHandlers.Observe(handler); }

    void ShowNavigationButtons() override { ShowNavigationButtons(true); }
    void HideNavigationButtons() override { ShowNavigationButtons(false); }

    static void Describe(Fields<RazezeDetailListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void OnDestroy() override;

private:
    Routine JumpToRazezeCellWait();
    void OnJumpComplete();
    void ShowNavigationButtons(bool shown);

    Ref<RazezeDetailData> detail;
    Ref<CanvasRazezeBackgroundController> backgroundTemplate;
    Handle<EnhancedGridWidget> grid;
    Handle<CanvasGroup> navigationButtonsCanvasGroup;

    Handle<CanvasRazezeBackgroundController> background;
    // Set from the arguments or by `SetHeroType`, and updated to the page in sight when populating
    // stops.
    int heroType = 0;
    /// By cell.
    std::vector<int> heroTypes;
    /// Null while one is being loaded.
    Dictionary<int, Handle<ConversationCloseupActor>> actorCharacters;
    // Must be cleared at the end of each jump, or the other heroes would stay without models.
    bool isJumping = false;
    SimpleObservable<> characterHandlers;
};

} // namespace Pellory
