#pragma once

#include "engine/render/sprite_atlas.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace Nuvo {

/// Answers requests for the core sprite atlases, holding them back until assets can be loaded.
class SpriteAtlasLoader final : public SingletonBehaviour<SpriteAtlasLoader> {
public:
    void RequestAtlas(const std::string& tag, const SpriteAtlas::Delivery& callback);
    /// Serves the requests that have waited, in their order.
    void OnAssetSystemInitialized();
    /// Stops listening, and forgets them.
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
