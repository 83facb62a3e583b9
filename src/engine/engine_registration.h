#pragma once

namespace Engine {

class TypeRegistry;

/// Registers the engine's components with their methods, and the file types that the engine can load, so that data
/// files can use them.
void RegisterEngineTypes(TypeRegistry& registry);

} // namespace Engine
