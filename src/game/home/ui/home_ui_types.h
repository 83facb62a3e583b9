/*
 * Declares the call that registers the home screens' populators.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterHomeUiTypes(Engine::TypeRegistry& registry);

} // namespace Pellory
