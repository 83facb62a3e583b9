#include "engine/assets/catalogue.h"
#include "engine/data/builder.h"
#include "engine/data/instantiate.h"
#include "engine/frame/main_thread.h"
#include "engine/scene/scene_manager.h"

namespace Engine {
namespace {

const CatalogueEntry& RequireScene(const CatalogueEntry* entry, const std::string& name) {
    if (!entry)
        throw KeyNotFoundError("There is no scene '" + name + "'");
    return *entry;
}

} // namespace

Ref<SceneLoad> SceneManager::LoadScene(std::string name, LoadSceneMode mode) {
    return StartLoad([name] { return &RequireScene(Catalogue::Current().FindOfKind(name, EntryKind::Scene), name); },
                     mode);
}

Ref<SceneLoad> SceneManager::LoadScene(int index, LoadSceneMode mode) {
    return StartLoad([index] { return &RequireScene(Catalogue::Current().FindScene(index), std::to_string(index)); },
                     mode);
}

Ref<SceneLoad> SceneManager::StartLoad(std::function<const CatalogueEntry*()> findEntry, LoadSceneMode mode) {
    const Ref<SceneLoad> load = New<SceneLoad>();
    MainThread::Post([=] { load->EndWith([&] { load->scene = LoadNow(*findEntry(), mode); }); });
    return load;
}

Handle<Scene> SceneManager::LoadNow(const CatalogueEntry& entry, LoadSceneMode mode) {
    // The new nodes are built before anything else changes. If their data is invalid, the loaded scenes stay as they
    // are.
    Builder builder;
    const Ref<SceneNode> holder = builder.Create(Catalogue::Current().BlueprintOf(entry));
    builder.SetFields();

    const std::vector<Handle<Scene>> previousScenes = LoadedScenes();
    const Handle<Scene> scene = CreateScene(holder->Name(), entry.sceneIndex);
    if (mode == LoadSceneMode::Single) {
        SetActiveScene(*scene);
        for (const Handle<Scene>& previous : previousScenes)
            UnloadNow(previous);
    }

    // All root nodes are moved to the scene while they are inactive, and activated together afterwards. So the first
    // `OnCreate` already finds the whole scene.
    std::vector<Handle<SceneNode>> toActivate;
    for (const Ref<SceneNode>& root : std::vector(holder->Children())) {
        if (root->IsActiveSelf())
            toActivate.push_back(root);
        root->SetActive(false);
        root->MoveToScene(*scene);
    }
    for (const Ref<SceneNode>& root : scene->Roots())
        Detail::WireTree(*root);
    SceneNode::ActivateTogether(toActivate);
    OnSceneLoaded().InvokeAndLogErrors(scene);
    return scene;
}

} // namespace Engine
