/*
 * Sets up a scene and tears it down.
 */
#include "engine/scene/scene.h"

#include "engine/scene/scene_node.h"

namespace Engine {

Scene::Scene(std::string name, int index) : name(std::move(name)), index(index) {}

Scene::~Scene() = default;

void Scene::DestroyAll() {
    // Looks up the first root anew each time, because `OnDestroy` may change the list.
    while (!roots.empty())
        Ref(roots.front())->DestroyImmediately();
    Expire();
}

} // namespace Engine
