#pragma once

#include "engine/scene/scene_node.h"
#include "runtime/codec.h"

namespace Engine {

/// The shipped assets, loaded at once. Each is loaded once and shared. Asking for a `SceneNode` or a
/// component gives a template to instantiate. Faulty data throws `DataError` with the file and line.
/// Game code loads through `Addressables` instead, which never blocks a call.
class Assets {
public:
    /// Null when the address leads to no `T`.
    template <class T>
    static Ref<T> Find(std::string_view address) {
        return Find(address, WantedType::Of<T>()).template As<T>();
    }

    /// Like `Find`, but then tries the fallbacks of the address tables, with one warning for each
    /// address, and throws `KeyNotFoundError` when none serves.
    template <class T>
    static Ref<T> Get(std::string_view address) {
        return Get(address, WantedType::Of<T>()).template As<T>();
    }

    /// Every settings asset that is a `T`, in the order of the files.
    template <class T>
    static std::vector<Ref<T>> AllSettings() {
        return Narrow<T>(AllSettings(WantedType::Of<T>()));
    }

    /// Every `T` that is loaded now.
    template <class T>
    static std::vector<Ref<T>> AllLoaded() {
        return Narrow<T>(AllLoaded());
    }

    /// A new instance of the view or other node at an address; see `Launch`.
    static Handle<SceneNode> Instantiate(std::string_view address, Handle<SceneNode> parent = nullptr,
                                         Keep keep = Keep::Local);

    /// Puts an instance in its place.
    using Prepared = std::function<Handle<SceneNode>(Handle<SceneNode> parent, Keep keep)>;
    /// The first half of `Instantiate`, which reads and builds.
    static Prepared Prepare(std::string_view address);

    static Ref<Object> Find(std::string_view address, const WantedType& wanted);
    static Ref<Object> Get(std::string_view address, const WantedType& wanted);

    /// The wanted assets that answer to every key, each an address or a label.
    static std::vector<Ref<Object>> FindAll(const std::vector<std::string>& keys, const WantedType& wanted);

    /// Lets go of an asset. Those who hold it keep it; the next request reads it again.
    static void Forget(const Object& asset);

    /// Reads every XML file and builds what it describes, in no scene. Returns the faults.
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
