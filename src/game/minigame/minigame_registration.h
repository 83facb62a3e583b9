/*
 * Declares the function that adds the minigame's types to a registry.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterMinigameTypes(Engine::TypeRegistry& registry);

} // namespace Pellory
