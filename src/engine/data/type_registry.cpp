#include "engine/data/type_registry.h"

#include "engine/engine_registration.h"

namespace Engine {

TypeRegistry& TypeRegistry::Instance() {
    static TypeRegistry registry = [] {
        TypeRegistry fresh;
        RegisterEngineTypes(fresh);
        return fresh;
    }();
    return registry;
}

void TypeRegistry::AddType(TypeInfo info) {
    const auto shared = std::make_shared<const TypeInfo>(std::move(info));
    if (!byName.TryAdd(shared->name, shared) && *byName.At(shared->name)->type != *shared->type)
        throw ArgumentError("Two types are registered as " + shared->name);
    byType.TryAdd(*shared->type, shared);
}

void TypeRegistry::AddMethod(std::string_view name, const std::type_info& owner, MethodInfo method) {
    methods[name].TryAdd(owner, std::move(method));
}

const TypeInfo* TypeRegistry::Find(std::string_view name) const {
    return byName.Get(name).get();
}

const TypeInfo* TypeRegistry::Find(const std::type_info& type) const {
    return byType.Get(type).get();
}

const MethodInfo* TypeRegistry::FindMethod(const Object& target, std::string_view name) const {
    // Subclasses register after their bases, so the last match is the most specific.
    const MethodInfo* found = nullptr;
    if (const auto* candidates = methods.Find(name)) {
        for (const auto& [owner, method] : *candidates)
            found = method.isOwner(target) ? &method : found;
    }
    return found;
}

const TypeRegistry::AssetLoader* TypeRegistry::FindLoader(std::string_view extensionOrScheme,
                                                          const std::type_info& type) const {
    const auto* candidates = loaders.Find(extensionOrScheme);
    return candidates ? candidates->Find(type) : nullptr;
}

void TypeRegistry::RunWirings(Object& object) const {
    const auto [known, isNew] = wiringsOfTypes.try_emplace(typeid(object));
    for (const auto& [type, wiring] : wirings) {
        if (isNew && wiring.isFor(object))
            known->second.push_back(wiring.run);
    }
    // A wiring may wire others, which moves no entry.
    for (const std::function<void(Object&)>& run : known->second)
        run(object);
}

} // namespace Engine
