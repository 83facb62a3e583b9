#pragma once

#include "game/common/characters/character_agent.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// The animations of a character inside a building. The animator of the model has a bool parameter with each of these
/// names.
NAMED_ENUM(InteriorCharacterAnimationType, Idle, Walk, Drama, Collab, Gather, Dance);

struct InteriorCharacterAgentTask : CharacterAgentTask {
    /// The animation that the character plays after its arrival. The default is `Idle`.
    std::optional<InteriorCharacterAnimationType> targetAnimationType;
};

/// A character who walks about the player's home or another building in the city.
class InteriorCharacterAgent final : public CharacterAgent {
public:
    void SetAnimationType(InteriorCharacterAnimationType type);
    /// Changes the animation that the character plays while it stands. The change lasts until the next task.
    void SetTargetAnimationType(InteriorCharacterAnimationType type);

    static void Describe(Fields<InteriorCharacterAgent>& fields);

private:
    void OnUpdate() override;
    void FinishCharacterSetup() override;

    int characterRenderSortingOrder = 120;
    int shadowRenderSortingOrder = 110;
};

} // namespace Pellory
