/*
 * Declares the one function that adds the widget types to a registry.
 */
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterGameWidgetTypes(Engine::TypeRegistry& registry);

} // namespace Pellory
