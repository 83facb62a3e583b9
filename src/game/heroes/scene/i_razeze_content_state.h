#pragma once

#include "runtime/callback.h"

#include <string>

namespace Engine {
class Camera;
class Sprite;
} // namespace Engine

namespace Nuvo {
class ViewController;
}

namespace Pellory {

class ConversationCloseupActor;

/// Gives the cells of the heroes' carousel, and the 3D stages in them, access to the carousel. The carousel owns the
/// heroes' actors, and lends each actor to the stage that shows the hero.
class IRazezeContentState {
public:
    virtual ~IRazezeContentState() = default;

    virtual ViewController& GetMainViewController() = 0;

    /// Sets the hero for the next `JumpToRazezeCell`.
    virtual void SetHeroType(int heroType) = 0;
    /// Scrolls to the cell of the hero that `SetHeroType` has set.
    virtual void JumpToRazezeCell() = 0;

    // The next three control the background picture of the level-up view.

    virtual void SetupCanvas(const Handle<Camera>& camera) = 0;
    virtual void SetBackground(const Ref<Sprite>& sprite) = 0;
    virtual void SetBackgroundActive(bool active) = 0;

    /// Returns false for heroes whose cells only scroll past during a jump.
    virtual bool CanCreateCharacter(int heroType) const = 0;
    /// Returns true from the moment when the actor begins to load.
    virtual bool IsCharacterCreated(int heroType) const = 0;
    /// Null until it has loaded.
    virtual Handle<ConversationCloseupActor> GetActorCharacter(int heroType) const = 0;
    /// Pass null while the actor is loading.
    virtual void AddActorCharacter(int heroType, const Handle<ConversationCloseupActor>& actor) = 0;
    /// `handler` runs after each jump and whenever an actor has loaded, so that a stage without an actor can try again.
    /// Adding the same handler twice has no effect.
    virtual void AddCharacterHandler(const Callback<>& handler) = 0;

    virtual void ShowNavigationButtons() = 0;
    virtual void HideNavigationButtons() = 0;
};

} // namespace Pellory
