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

/// The interface of the heroes' carousel for its pages, each of which shows one hero. The carousel owns the heroes' 3D
/// models, and lends each model to the page that shows the hero.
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

    /// Whether a page may load this hero's model. Returns false for heroes whose pages only pass by while the carousel
    /// scrolls to another hero.
    virtual bool CanCreateCharacter(int heroType) const = 0;
    /// Returns true as soon as the hero's model has begun to load.
    virtual bool IsCharacterCreated(int heroType) const = 0;
    /// Returns null until the hero's model has loaded.
    virtual Handle<ConversationCloseupActor> GetActorCharacter(int heroType) const = 0;
    /// Must be called with null when the hero's model begins to load, and with the model when it has loaded.
    virtual void AddActorCharacter(int heroType, const Handle<ConversationCloseupActor>& actor) = 0;
    /// Adds a handler that runs after each `JumpToRazezeCell`, and whenever the 3D model of a hero has loaded. A page
    /// that couldn't show its hero's model before can then try again. Adding the same handler twice has no effect.
    virtual void AddModelAvailableHandler(const Callback<>& handler) = 0;

    virtual void ShowNavigationButtons() = 0;
    virtual void HideNavigationButtons() = 0;
};

} // namespace Pellory
