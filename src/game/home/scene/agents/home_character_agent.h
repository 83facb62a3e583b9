#pragma once

#include "game/common/characters/interior_character_agent.h"

namespace Pellory {

// The characters in the home use the same classes as the characters inside the city's buildings.
using HomeCharacterAnimationType = InteriorCharacterAnimationType;
using HomeCharacterAgentTask = InteriorCharacterAgentTask;
using HomeCharacterAgent = InteriorCharacterAgent;

} // namespace Pellory
