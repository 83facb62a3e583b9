/*
 * Keeps the loaded scenes, an extra scene for nodes that outlive loads, and the active scene in
 * one shared record. `CreateScene` adds to the list, and `UnloadNow` takes a scene off it before
 * destroying its nodes. Searches go through the roots of the extra scene first, then those of the
 * loaded scenes in order of creation.
 */
#include "engine/scene/scene_manager.h"

#include "engine/frame/main_thread.h"

namespace Engine {
namespace {

struct Scenes {
    std::vector<Ref<Scene>> loaded;
    Ref<Scene> survivors;
    // Doesn't own the scene, so it becomes null once the scene has expired.
    Handle<Scene> active;
};

constinit Scenes scenes;

// Searches depth first, a parent before its children. An inactive node hides its whole subtree.
template <class Predicate>
Handle<SceneNode> FindActive(const std::vector<Ref<SceneNode>>& nodes, Predicate matches) {
    for (const Ref<SceneNode>& node : nodes) {
        if (!node->IsActiveSelf())
            continue;
        if (matches(*node))
            return node;
        if (const Handle<SceneNode> found = FindActive(node->Children(), matches))
            return found;
    }
    return nullptr;
}

} // namespace

Ref<Task> SceneManager::UnloadScene(Handle<Scene> scene) {
    const Ref<Task> task = New<Task>();
    // At the start of the next frame, none of the scene's components is in the middle of a call.
    MainThread::Post([task, scene] {
        // The scene may have been unloaded since the request. The task completes all the same.
        if (scene)
            UnloadNow(scene);
        task->Complete();
    });
    return task;
}

// Holds its own reference, which keeps the scene alive after the list has dropped it.
void SceneManager::UnloadNow(Ref<Scene> scene) {
    // Remove the scene from the list first. If `OnDestroy` creates nodes, they are then added to another scene.
    std::erase(scenes.loaded, scene);
    if (scenes.active == scene)
        scenes.active = nullptr;
    scene->DestroyAll();
}

Handle<Scene> SceneManager::CreateScene(std::string name, int index) {
    return scenes.loaded.emplace_back(New<Scene>(std::move(name), index));
}

std::vector<Handle<Scene>> SceneManager::LoadedScenes() {
    return {scenes.loaded.begin(), scenes.loaded.end()};
}

Handle<Scene> SceneManager::GetSceneByName(std::string_view name) {
    for (const Ref<Scene>& scene : scenes.loaded) {
        if (scene->Name() == name)
            return scene;
    }
    return nullptr;
}

Scene& SceneManager::ActiveScene() {
    // After the active scene was unloaded, the oldest loaded one takes its place. If none is left,
    // an empty scene is created, so callers always get one.
    if (!scenes.active)
        scenes.active = scenes.loaded.empty() ? CreateScene("Untitled") : Handle<Scene>(scenes.loaded.front());
    return *scenes.active;
}

void SceneManager::SetActiveScene(Scene& scene) {
    scenes.active = &scene;
}

Scene& SceneManager::SceneThatSurvivesLoads() {
    if (!scenes.survivors)
        scenes.survivors = New<Scene>("Survivors", -1);
    return *scenes.survivors;
}

Event<Handle<Scene>>& SceneManager::OnSceneLoaded() {
    static Event<Handle<Scene>> event;
    return event;
}

Handle<SceneNode> SceneManager::FindNode(std::string_view name) {
    return FindActive(AllRoots(Inactive::Skip), [&](const SceneNode& node) { return node.Name() == name; });
}

std::vector<Ref<SceneNode>> SceneManager::AllRoots(Inactive inactive) {
    std::vector<Ref<SceneNode>> roots = SceneThatSurvivesLoads().Roots();
    for (const Ref<Scene>& scene : scenes.loaded)
        roots.insert(roots.end(), scene->Roots().begin(), scene->Roots().end());
    if (inactive == Inactive::Skip)
        std::erase_if(roots, [](const Ref<SceneNode>& root) { return !root->IsActiveSelf(); });
    return roots;
}

void SceneManager::Reset() {
    // Checks again after each scene, because `OnDestroy` may create new ones, for example through
    // `ActiveScene`. The survivors go last, and their reference is cleared first so that the loop
    // can end.
    while (!scenes.loaded.empty() || scenes.survivors)
        UnloadNow(scenes.loaded.empty() ? std::exchange(scenes.survivors, nullptr) : scenes.loaded.back());
}

} // namespace Engine
