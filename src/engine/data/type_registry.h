#pragma once

#include "runtime/fields.h"

#include <filesystem>
#include <typeindex>
#include <unordered_map>

namespace Engine {

/// A type that data files can name. It is a component or a settings asset.
struct TypeInfo {
    /// Returns the address that a `FieldTable` needs to read or write the object's fields. The table must be that of
    /// the object's own class, and not of a base class.
    static void* AddressOfMostDerivedObject(const Object& object) {
        return dynamic_cast<void*>(const_cast<Object*>(&object));
    }

    std::string name;
    const std::type_info* type = nullptr;
    Ref<Object> (*create)() = nullptr;
    const FieldTable& (*fields)() = nullptr;
    bool isComponent = false;
};

/// A method that data files can bind to an event.
struct MethodInfo {
    bool (*isOwner)(const Object&);
    std::function<void(Object& target, const ListRef& arguments)> call;
};

class Component;

/// Everything that data files can name: components and settings assets with their fields, methods for events, file
/// types and schemes of addresses. It can be filled in any order, and adding the same thing twice is harmless.
class TypeRegistry {
public:
    using AssetLoader = std::function<Ref<Object>(const std::string& source)>;

    /// Returns the registry. It already contains the engine's own types and everything that a `Registration` adds.
    static TypeRegistry& Instance();

    /// Adds a type. In data files, it has the name of its class, unless `name` says otherwise.
    template <Described T>
    TypeRegistry& Add(std::string name = ShortTypeName(typeid(T))) {
        AddType({std::move(name), &typeid(T), []() -> Ref<Object> { return New<T>(); }, &FieldsOf<T>,
                 std::is_base_of_v<Component, T>});
        return *this;
    }

    /// Adds a method that data files can bind to events. It can also be used for objects of subclasses, which must not
    /// add a method with the same name. If an event has more arguments than the method, the method only gets the first
    /// ones.
    template <class T, class R, class... Args>
    TypeRegistry& Method(std::string_view name, R (T::*method)(Args...)) {
        AddMethod(name, typeid(T),
                  {WantedType::Of<T>().matches, [method](Object& target, const ListRef& arguments) {
                       [&]<size_t... index>(std::index_sequence<index...>) {
                           (dynamic_cast<T&>(target).*method)(Convert<std::decay_t<Args>>(arguments.Get(index))...);
                       }(std::index_sequence_for<Args...>());
                   }});
        return *this;
    }

    /// Adds a function that connects each new `T` with other objects, so that data files needn't do this. The function
    /// runs for each `T`, or instance of a subclass, that comes into a scene from a data file or as a part of a copied
    /// node.
    ///
    /// When it runs, all fields are set and the instance is in its place in the tree, but is still inactive and its
    /// `OnCreate` has not run. The function for a base class may run after the function for a subclass.
    template <class T>
    TypeRegistry& Wire(void (*wire)(T&)) {
        wirings.Set(typeid(T),
                    {WantedType::Of<T>().matches, [wire](Object& object) { wire(dynamic_cast<T&>(object)); }});
        wiringsOfTypes.clear();
        return *this;
    }

    /// Adds a loader for files with this extension, such as ".svg". The loader must throw if it can't load a file.
    template <class T>
    TypeRegistry& FileType(std::string_view extension, Ref<T> (*load)(const std::filesystem::path&)) {
        loaders[extension].Set(typeid(T), [load](const std::string& path) -> Ref<Object> { return load(path); });
        return *this;
    }

    /// Adds a loader for addresses that begin with `scheme`, such as "emoji:". The loader gets the rest of the address.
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
    /// Converts an event's argument to the type of the method's parameter. This is necessary for arguments from data
    /// files, where enumerations and small structs are written as texts.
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
    /// Caches which functions run for each new object of a class. These are the functions that were added with `Wire`
    /// for the class or for one of its base classes.
    mutable std::unordered_map<std::type_index, std::vector<std::function<void(Object&)>>> wiringsOfTypes;
    Dictionary<std::string, Dictionary<std::type_index, AssetLoader>> loaders;
};

/// Adds types and methods to the `TypeRegistry`. It is enough to define a `Registration` in a source file, and no other
/// file needs to know about it:
///
///     const Registration shopDoor([](TypeRegistry& types) {
///         types.Add<ShopDoor>().Method("Open", &ShopDoor::Open);
///     });
///
/// This works in `src/game/`. In other layers, the linker may leave out a file to which no other file refers.
class Registration {
public:
    using RegisterTypes = void (*)(TypeRegistry&);

    explicit Registration(RegisterTypes registerTypes) noexcept;
    Registration(const Registration&) = delete;

    static void AddAll(TypeRegistry& registry);

private:
    RegisterTypes registerTypes;
    const Registration* next;
};

} // namespace Engine
