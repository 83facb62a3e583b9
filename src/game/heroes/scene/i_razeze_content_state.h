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

/// What the cells of the heroes' carousel and their close-up stages ask of it. The actors belong to the carousel, which
/// lends each to the stage that shows its hero.
class IRazezeContentState {
public:
    virtual ~IRazezeContentState() = default;

    virtual ViewController& GetMainViewController() = 0;

    /// Where the next jump leads.
    virtual void SetHeroType(int heroType) = 0;
    /// To the hero's cell, at once.
    virtual void JumpToRazezeCell() = 0;
    // The picture that lies behind a focused hero.

    virtual void SetupCanvas(const Handle<Camera>& camera) = 0;
    virtual void SetBackground(const Ref<Sprite>& sprite) = 0;
    virtual void SetBackgroundActive(bool active) = 0;

    /// False for the cells that a jump only passes.
    virtual bool CanCreateCharacter(int heroType) const = 0;
    /// Also while it is being loaded.
    virtual bool IsCharacterCreated(int heroType) const = 0;
    /// Null until it has loaded.
    virtual Handle<ConversationCloseupActor> GetActorCharacter(int heroType) const = 0;
    /// Null reserves the place.
    virtual void AddActorCharacter(int heroType, const Handle<ConversationCloseupActor>& actor) = 0;
    /// Hears when a stage without an actor may try again: after a jump, and when an actor has loaded. Adding it again
    /// changes nothing.
    virtual void AddCharacterHandler(const Callback<>& handler) = 0;

    virtual void ShowNavigationButtons() = 0;
    virtual void HideNavigationButtons() = 0;
};

} // namespace Pellory
