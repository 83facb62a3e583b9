#pragma once

#include "runtime/fields.h"

#include <filesystem>
#include <typeindex>
#include <unordered_map>

namespace Engine {

/// A component or settings asset that data can name.
struct TypeInfo {
    /// Where the fields of `object`, which is of this type, begin.
    static void* RecordOf(const Object& object) { return dynamic_cast<void*>(const_cast<Object*>(&object)); }

    std::string name;
    const std::type_info* type = nullptr;
    Ref<Object> (*create)() = nullptr;
    const FieldTable& (*fields)() = nullptr;
    bool isComponent = false;
};

/// A method that data can bind to an event.
struct MethodInfo {
    bool (*isOwner)(const Object&);
    std::function<void(Object& target, const ValueList& arguments)> call;
};

class Component;

/// What data may name: components and settings assets with their fields, bindable methods, and the
/// kinds of asset file. It is filled in no particular order, and adding something twice is harmless.
class TypeRegistry {
public:
    using AssetLoader = std::function<Ref<Object>(const std::string& source)>;

    /// Holds the engine's own types and every `Registration` from the start.
    static TypeRegistry& Instance();

    /// Under its class's name unless another is given.
    template <Described T>
    TypeRegistry& Add(std::string name = ShortTypeName(typeid(T))) {
        AddType({std::move(name), &typeid(T), []() -> Ref<Object> { return New<T>(); }, &FieldsOf<T>,
                 std::is_base_of_v<Component, T>});
        return *this;
    }

    /// Also serves the subclasses, which add none of that name. Arguments that the method doesn't take are ignored.
    template <class T, class R, class... Args>
    TypeRegistry& Method(std::string_view name, R (T::*method)(Args...)) {
        AddMethod(name, typeid(T),
                  {WantedType::Of<T>().matches, [method](Object& target, const ValueList& arguments) {
                       [&]<size_t... index>(std::index_sequence<index...>) {
                           (dynamic_cast<T&>(target).*method)(Convert<std::decay_t<Args>>(arguments.Get(index))...);
                       }(std::index_sequence_for<Args...>());
                   }});
        return *this;
    }

    /// The usual wiring of `T` and its subclasses, which data then need not spell out. It runs on
    /// every new instance, loaded or cloned: after all fields are set and the instance is in its
    /// place (though still inactive), before any creation hook. A base's may run after its subclass's.
    template <class T>
    TypeRegistry& Wire(void (*wire)(T&)) {
        wirings.Set(typeid(T),
                    {WantedType::Of<T>().matches, [wire](Object& object) { wire(dynamic_cast<T&>(object)); }});
        wiringsOfTypes.clear();
        return *this;
    }

    /// Makes a `T` from a file with that extension, such as ".svg". The loader throws when it cannot.
    template <class T>
    TypeRegistry& FileType(std::string_view extension, Ref<T> (*load)(const std::filesystem::path&)) {
        loaders[extension].Set(typeid(T), [load](const std::string& path) -> Ref<Object> { return load(path); });
        return *this;
    }

    /// Makes a `T` from an address that begins with `scheme`, such as "emoji:". The loader gets the rest.
    template <class T>
    TypeRegistry& Scheme(std::string_view scheme, Ref<T> (*load)(const std::string&)) {
        loaders[scheme].Set(typeid(T), [load](const std::string& rest) -> Ref<Object> { return load(rest); });
        return *this;
    }

    const TypeInfo* Find(std::string_view name) const;
    const TypeInfo* Find(const std::type_info& type) const;
    const MethodInfo* FindMethod(const Object& target, std::string_view name) const;
    const AssetLoader* FindLoader(std::string_view extensionOrScheme, const std::type_info& type) const;
    void RunWirings(Object& object) const;

private:
    /// An event hands over real values; data spells enumerations and small structs as texts.
    template <class T>
    static T Convert(const Value& argument) {
        if constexpr (std::is_enum_v<T> || std::is_arithmetic_v<T> || (Described<T> && Detail::SmallStruct<T>))
            return argument.Is<T>() ? argument.As<T>() : FromValue<T>(argument);
        else
            return argument.As<T>();
    }

    struct Wiring {
        bool (*isFor)(const Object&);
        std::function<void(Object&)> run;
    };

    void AddType(TypeInfo info);
    void AddMethod(std::string_view name, const std::type_info& owner, MethodInfo method);

    Dictionary<std::string, std::shared_ptr<const TypeInfo>> byName;
    Dictionary<std::type_index, std::shared_ptr<const TypeInfo>> byType;
    Dictionary<std::string, Dictionary<std::type_index, MethodInfo>> methods;
    Dictionary<std::type_index, Wiring> wirings;
    /// Those that serve each class, found at its first instance.
    mutable std::unordered_map<std::type_index, std::vector<std::function<void(Object&)>>> wiringsOfTypes;
    Dictionary<std::string, Dictionary<std::type_index, AssetLoader>> loaders;
};

/// A file's share of what data may name, which is there once the file is linked:
///
///     const Registration shopDoor([](TypeRegistry& types) {
///         types.Add<ShopDoor>().Method("Open", &ShopDoor::Open);
///     });
///
/// Only the game is linked whole. Elsewhere the linker may drop a file that nothing refers to.
class Registration {
public:
    using Share = void (*)(TypeRegistry&);

    explicit Registration(Share share) noexcept;
    Registration(const Registration&) = delete;

    static void AddAll(TypeRegistry& registry);

private:
    Share share;
    const Registration* next;
};

} // namespace Engine
