#pragma once

#include "game/common/characters/character_agent.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// Each is a bool of the model's animator, under the same name.
NAMED_ENUM(InteriorCharacterAnimationType, Idle, Walk, Drama, Collab, Gather, Dance);

struct InteriorCharacterAgentTask : CharacterAgentTask {
    /// Played on arrival.
    std::optional<InteriorCharacterAnimationType> targetAnimationType;
};

/// A character who walks about the home, or inside one of the city's buildings.
class InteriorCharacterAgent final : public CharacterAgent {
public:
    void SetAnimationType(InteriorCharacterAnimationType type);
    /// Plays it now, and whenever the present task leaves the character standing.
    void SetTargetAnimationType(InteriorCharacterAnimationType type);

    static void Describe(Fields<InteriorCharacterAgent>& fields);

private:
    void OnUpdate() override;
    void FinishCharacterSetup() override;

    int characterRenderSortingOrder = 120;
    int shadowRenderSortingOrder = 110;
};

} // namespace Pellory
