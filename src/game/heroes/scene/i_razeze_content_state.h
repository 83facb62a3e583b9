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

    // The next three functions control the background picture of the level-up view.

    virtual void SetupCanvas(const Handle<Camera>& camera) = 0;
    virtual void SetBackground(const Ref<Sprite>& sprite) = 0;
    virtual void SetBackgroundActive(bool active) = 0;

    /// Whether a stage may load this hero's actor. Returns false if the hero's cell only scrolls past on the way to
    /// another cell.
    virtual bool CanCreateCharacter(int heroType) const = 0;
    /// Returns true as soon as the actor has begun to load.
    virtual bool IsCharacterCreated(int heroType) const = 0;
    /// Returns null until the actor has loaded.
    virtual Handle<ConversationCloseupActor> GetActorCharacter(int heroType) const = 0;
    /// Must be called with null when the actor begins to load, and with the actor when it has loaded.
    virtual void AddActorCharacter(int heroType, const Handle<ConversationCloseupActor>& actor) = 0;
    /// `handler` runs after each jump and whenever an actor has loaded, so that a stage without an actor can try again.
    /// Adding the same handler twice has no effect.
    virtual void AddCharacterHandler(const Callback<>& handler) = 0;

    virtual void ShowNavigationButtons() = 0;
    virtual void HideNavigationButtons() = 0;
};

} // namespace Pellory
