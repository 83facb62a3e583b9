#pragma once

namespace Engine {

class TypeRegistry;

/// Everything of the engine that data can name.
void RegisterEngineTypes(TypeRegistry& registry);

} // namespace Engine
