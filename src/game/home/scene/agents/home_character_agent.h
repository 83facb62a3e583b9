#pragma once

#include "game/common/characters/interior_character_agent.h"

namespace Pellory {

// The home's heroes move as those inside the city's buildings do.
using HomeCharacterAnimationType = InteriorCharacterAnimationType;
using HomeCharacterAgentTask = InteriorCharacterAgentTask;
using HomeCharacterAgent = InteriorCharacterAgent;

} // namespace Pellory
