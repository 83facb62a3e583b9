/*
 * Answers requests for sprite atlases whose tag starts with the core prefix. Until the asset
 * system is ready, it queues them with their callbacks; after that, they go straight to
 * `AssetManager`.
 */
#include "ui/utility/sprite_atlas_loader.h"

#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Nuvo {

void SpriteAtlasLoader::RequestAtlas(const std::string& tag, const SpriteAtlas::Delivery& callback) {
    // This loader only answers requests for core atlases.
    if (!tag.starts_with(coreAtlasPrefix))
        return;
    if (assetSystemInitialized)
        AssetManager::LoadAsset<SpriteAtlas>("CoreSpriteAtlas/" + tag, callback);
    else
        delayedAtlasRequests.emplace_back(tag, callback);
}

void SpriteAtlasLoader::OnAssetSystemInitialized() {
    // Must be set before the loop, or `RequestAtlas` would put each request back into the queue.
    assetSystemInitialized = true;
    for (const auto& [tag, callback] : std::exchange(delayedAtlasRequests, {}))
        RequestAtlas(tag, callback);
}

void SpriteAtlasLoader::ResetLoader() {
    StopListening();
    delayedAtlasRequests.clear();
    assetSystemInitialized = false;
}

void SpriteAtlasLoader::Describe(Fields<SpriteAtlasLoader>& fields) {
    fields.Add("coreAtlasPrefix", &SpriteAtlasLoader::coreAtlasPrefix);
}

} // namespace Nuvo
