#pragma once

#include "engine/frame/task.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_node.h"
#include "runtime/event.h"

namespace Engine {

struct CatalogueEntry;

/// `Single` replaces the loaded scenes, and `Additive` keeps them.
enum class LoadSceneMode { Single, Additive };

/// The task of loading a scene.
class SceneLoad : public Task {
public:
    /// The loaded scene. Null until the task has succeeded, and again after the scene was unloaded.
    Handle<Scene> scene;
};

/// Loads, unloads and searches scenes. Loading and unloading only happen at the start of the next frame. If a scene
/// can't be loaded, the task fails and an error is logged.
class SceneManager {
public:
    /// Loads a scene by its address, or by the `index` in its data file.
    static Ref<SceneLoad> LoadScene(std::string name, LoadSceneMode mode = LoadSceneMode::Single);
    static Ref<SceneLoad> LoadScene(int index, LoadSceneMode mode = LoadSceneMode::Single);
    static Ref<Task> UnloadScene(Handle<Scene> scene);

    /// Creates an empty scene immediately.
    static Handle<Scene> CreateScene(std::string name, int index = -1);

    /// Returns the scenes in the order of loading. The scene with the nodes that survive scene loads is not included.
    static std::vector<Handle<Scene>> LoadedScenes();
    static Handle<Scene> GetSceneByName(std::string_view name);

    /// Returns the scene to which new nodes are added. If no scene is loaded, creates an empty one.
    static Scene& ActiveScene();
    static void SetActiveScene(Scene& scene);
    static Scene& SceneThatSurvivesLoads();

    /// Raised when a scene was loaded. `OnCreate` has already run on its active nodes, but `OnStart` hasn't.
    static Event<Handle<Scene>>& OnSceneLoaded();

    /// This and the next function search all scenes. Inactive nodes are skipped, unless `inactive` is
    /// `Inactive::Include`. The components are found in the order of the scene tree, a parent before its children.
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

    /// Returns the first active node with that name, or null.
    static Handle<SceneNode> FindNode(std::string_view name);

private:
    friend class FrameLoop;

    static std::vector<Ref<SceneNode>> AllRoots(Inactive inactive);
    static Ref<SceneLoad> StartLoad(std::function<const CatalogueEntry*()> findEntry, LoadSceneMode mode);
    static Handle<Scene> LoadNow(const CatalogueEntry& entry, LoadSceneMode mode);
    static void UnloadNow(Ref<Scene> scene);
    static void Reset();
};

} // namespace Engine
