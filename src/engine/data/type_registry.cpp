#include "engine/data/type_registry.h"

#include "engine/engine_registration.h"

namespace Engine {
namespace {

constinit const Registration* lastRegistration = nullptr;

} // namespace

Registration::Registration(RegisterTypes registerTypes) noexcept
    : registerTypes(registerTypes), next(std::exchange(lastRegistration, this)) {}

void Registration::AddAll(TypeRegistry& registry) {
    for (const Registration* each = lastRegistration; each; each = each->next)
        each->registerTypes(registry);
}

TypeRegistry& TypeRegistry::Instance() {
    static TypeRegistry registry = [] {
        TypeRegistry fresh;
        RegisterEngineTypes(fresh);
        Registration::AddAll(fresh);
        return fresh;
    }();
    return registry;
}

void TypeRegistry::AddType(TypeInfo info) {
    const auto shared = std::make_shared<const TypeInfo>(std::move(info));
    // Adding the same class twice is harmless, but another class with the same name is refused. Compares the `create`
    // functions, because the `std::type_info` of two classes can be equal if both are in unnamed namespaces.
    if (!byName.TryAdd(shared->name, shared) && byName.At(shared->name)->create != shared->create)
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
    if (const auto* candidates = methods.Find(name)) {
        for (const auto& [owner, method] : *candidates) {
            // The owner is the class that has the method. `isOwner` also accepts objects of its subclasses.
            if (method.isOwner(target))
                return &method;
        }
    }
    return nullptr;
}

const TypeRegistry::AssetLoader* TypeRegistry::FindLoader(std::string_view extensionOrScheme,
                                                          const std::type_info& type) const {
    const auto* candidates = loaders.Find(extensionOrScheme);
    return candidates ? candidates->Find(type) : nullptr;
}

/// Runs the functions that `Wire` has added for the object's class and its base classes, such as one that adds a toggle
/// to its group.
void TypeRegistry::RunWirings(Object& object) const {
    const auto [cached, isNew] = wiringsOfTypes.try_emplace(typeid(object));
    if (isNew) {
        for (const auto& [type, wiring] : wirings) {
            if (wiring.isFor(object))
                cached->second.push_back(wiring.run);
        }
    }
    // These functions may call `RunWirings` for other objects. This can add entries to `wiringsOfTypes`, but the list
    // in this loop stays valid.
    for (const std::function<void(Object&)>& run : cached->second)
        run(object);
}

} // namespace Engine
