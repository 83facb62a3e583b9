#pragma once

#include "engine/scene/scene_node.h"
#include "runtime/codec.h"

namespace Engine {

/// Loads assets immediately, and keeps them in a cache. For a `SceneNode` or a component, the result is a template for
/// `Engine::Instantiate`. Invalid data causes a `DataError`. Code that can wait for an asset should use `Addressables`.
class Assets {
public:
    /// Returns the `T` at this address, or null if there is none.
    template <class T>
    static Ref<T> Find(std::string_view address) {
        return Find(address, WantedType::Of<T>()).template As<T>();
    }

    /// Returns the `T` at this address. If there is none, returns the first fallback that the `<Addresses>` files
    /// define for the address, and logs a warning the first time. Throws `KeyNotFoundError` if there is no fallback.
    template <class T>
    static Ref<T> Get(std::string_view address) {
        return Get(address, WantedType::Of<T>()).template As<T>();
    }

    /// Loads all settings assets of type `T` or of a subclass. They are in the order of their files.
    template <class T>
    static std::vector<Ref<T>> AllSettings() {
        return Narrow<T>(AllSettings(WantedType::Of<T>()));
    }

    /// Returns all assets of type `T` that are in the cache.
    template <class T>
    static std::vector<Ref<T>> AllLoaded() {
        return Narrow<T>(AllLoaded());
    }

    /// Creates the view or other node at this address, and places it under `parent`. Without a parent, the node is
    /// placed in the active scene.
    static Handle<SceneNode> Instantiate(std::string_view address, Handle<SceneNode> parent = nullptr,
                                         Keep keptTransform = Keep::Local);

    /// A function that places the prepared node under `parent`, or in the active scene if there is no parent. It
    /// returns the node.
    using Prepared = std::function<Handle<SceneNode>(Handle<SceneNode> parent, Keep keptTransform)>;
    /// Reads the data for `Instantiate`. The returned function then places the node, which can happen in a later frame.
    /// Call it only once.
    static Prepared Prepare(std::string_view address);

    static Ref<Object> Find(std::string_view address, const WantedType& wanted);
    static Ref<Object> Get(std::string_view address, const WantedType& wanted);

    /// Returns all assets of the wanted type that match all keys. Each key is an address or a label.
    static std::vector<Ref<Object>> FindAll(const std::vector<std::string>& keys, const WantedType& wanted);

    /// Removes an asset from the cache, so that the next request loads it again. Existing references remain valid.
    static void Forget(const Object& asset);

    /// Checks all XML files of the data folders by loading them, and returns the error messages.
    static std::vector<std::string> CheckAll();

private:
    static std::vector<Ref<Object>> AllSettings(const WantedType& wanted);
    static std::vector<Ref<Object>> AllLoaded();

    template <class T>
    static std::vector<Ref<T>> Narrow(const std::vector<Ref<Object>>& objects) {
        std::vector<Ref<T>> result;
        for (const Ref<Object>& object : objects) {
            if (Ref<T> match = object.As<T>())
                result.push_back(std::move(match));
        }
        return result;
    }
};

} // namespace Engine
