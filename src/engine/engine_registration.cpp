/*
 * Fills a registry with what the engine itself offers to data files: node and component methods
 * and text files from here, the rest from one function per subsystem. `TypeRegistry::Instance`
 * runs this before the `Registration` objects.
 */
#include "engine/engine_registration.h"

#include "engine/animation/animation_registration.h"
#include "engine/assets/text_asset.h"
#include "engine/canvas/canvas_registration.h"
#include "engine/controls/control_registration.h"
#include "engine/data/type_registry.h"
#include "engine/render/render_registration.h"
#include "engine/scene/component.h"
#include "engine/sound/sound_registration.h"
#include "engine/text/text_registration.h"

namespace Engine {
namespace {

void RegisterSceneTypes(TypeRegistry& registry) {
    registry.Method("SetActive", &SceneNode::SetActive)
        .Method("Destroy", &SceneNode::Destroy)
        .Method("SetEnabled", &Component::SetEnabled);
    for (const char* extension : {".bin", ".csv", ".json", ".txt"})
        registry.FileType(extension, &TextAsset::Load);
}

} // namespace

void RegisterEngineTypes(TypeRegistry& registry) {
    // These functions must use the `registry` they are given. Calling `TypeRegistry::Instance`
    // here would re-enter the initialization of its static variable.
    RegisterSceneTypes(registry);
    RegisterAnimationTypes(registry);
    RegisterSoundTypes(registry);
    RegisterRenderTypes(registry);
    RegisterCanvasTypes(registry);
    RegisterTextTypes(registry);
    RegisterControlTypes(registry);
}

} // namespace Engine
