#pragma once

#include "engine/render/sprite_atlas.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace Nuvo {

/// Loads the core sprite atlases when they are requested. If assets can't be loaded yet, the requests wait.
class SpriteAtlasLoader final : public SingletonBehaviour<SpriteAtlasLoader> {
public:
    void RequestAtlas(const std::string& tag, const SpriteAtlas::Delivery& callback);
    /// Must be called as soon as assets can be loaded. Carries out the waiting requests in their order.
    void OnAssetSystemInitialized();
    /// Ignores new requests from now on, and drops the waiting ones.
    void ResetLoader();

    static void Describe(Fields<SpriteAtlasLoader>& fields);

protected:
    void OnEnable() override { SpriteAtlas::OnRequested().Add({this, &SpriteAtlasLoader::RequestAtlas}); }
    void OnDisable() override { StopListening(); }
    void DropReferences() override { delayedAtlasRequests.clear(); }

private:
    void StopListening() { SpriteAtlas::OnRequested().Remove({this, &SpriteAtlasLoader::RequestAtlas}); }

    std::string coreAtlasPrefix = "Core_";
    std::vector<std::pair<std::string, SpriteAtlas::Delivery>> delayedAtlasRequests;
    bool assetSystemInitialized = false;
};

} // namespace Nuvo
