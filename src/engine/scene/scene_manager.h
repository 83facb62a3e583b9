#pragma once

#include "engine/frame/task.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_node.h"
#include "runtime/event.h"

namespace Engine {

struct CatalogueEntry;

/// Single replaces the loaded scenes; additive joins them.
enum class LoadSceneMode { Single, Additive };

/// The loading of a scene.
class SceneLoad : public Task {
public:
    /// Null until it has succeeded, and again once the scene is unloaded.
    Handle<Scene> scene;
};

/// The loaded scenes. A load or unload never happens inside the call that asks for it, but at the
/// start of the next frame; one that cannot be done fails its task and is logged.
class SceneManager {
public:
    /// By address, or by its `index` in the data.
    static Ref<SceneLoad> LoadScene(std::string name, LoadSceneMode mode = LoadSceneMode::Single);
    static Ref<SceneLoad> LoadScene(int index, LoadSceneMode mode = LoadSceneMode::Single);
    static Ref<Task> UnloadScene(Handle<Scene> scene);

    /// An empty one, loaded at once.
    static Handle<Scene> CreateScene(std::string name, int index = -1);

    /// In the order of loading; without the scene of the nodes that survive loads.
    static std::vector<Handle<Scene>> LoadedScenes();
    static Handle<Scene> GetSceneByName(std::string_view name);

    /// Where new nodes go. When no scene is loaded, an empty one is made.
    static Scene& ActiveScene();
    static void SetActiveScene(Scene& scene);
    static Scene& SurvivorScene();

    /// After the scene's creation hooks, before its start hooks.
    static Event<Handle<Scene>>& OnSceneLoaded();

    /// Searches of all scenes, in the order of their trees.
    template <class T>
    static Handle<T> FindComponent(Inactive inactive = Inactive::Skip) {
        for (const Ref<SceneNode>& root : AllRoots(inactive)) {
            if (const Handle<T> found = root->GetComponentInChildren<T>(inactive))
                return found;
        }
        return nullptr;
    }

    template <class T>
    static std::vector<Handle<T>> FindComponents(Inactive inactive = Inactive::Skip) {
        std::vector<Handle<T>> all;
        for (const Ref<SceneNode>& root : AllRoots(inactive)) {
            for (Handle<T>& found : root->GetComponentsInChildren<T>(inactive))
                all.push_back(std::move(found));
        }
        return all;
    }

    /// The first active node with that name, or null.
    static Handle<SceneNode> FindNode(std::string_view name);

private:
    friend class FrameLoop;

    static std::vector<Ref<SceneNode>> AllRoots(Inactive inactive);
    static Ref<SceneLoad> StartLoad(std::function<const CatalogueEntry*()> find, LoadSceneMode mode);
    static Handle<Scene> LoadNow(const CatalogueEntry& entry, LoadSceneMode mode);
    static void UnloadNow(Ref<Scene> scene);
    static void Reset();
};

} // namespace Engine
