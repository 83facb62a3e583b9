#pragma once

#include "game/common/characters/character_agent.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// Each is a bool of the model's animator, under the same name.
NAMED_ENUM(HomeCharacterAnimationType, Idle, Walk, Drama, Collab, Gather, Dance);

struct HomeCharacterAgentTask : CharacterAgentTask {
    /// Played on arrival.
    std::optional<HomeCharacterAnimationType> targetAnimationType;
};

/// A hero who walks about the home.
class HomeCharacterAgent final : public CharacterAgent {
public:
    void SetAnimationType(HomeCharacterAnimationType type);
    /// Plays it now, and whenever the present task leaves the character standing.
    void SetTargetAnimationType(HomeCharacterAnimationType type);

    static void Describe(Fields<HomeCharacterAgent>& fields);

private:
    void OnUpdate() override;
    void FinishCharacterSetup() override;

    int characterRenderSortingOrder = 120;
    int shadowRenderSortingOrder = 110;
};

} // namespace Pellory
