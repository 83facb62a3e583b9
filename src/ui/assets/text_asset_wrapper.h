#pragma once

#include "engine/assets/text_asset.h"
#include "ui/assets/asset_manager.h"

namespace Nuvo {

/// Base of a reader that works on the bytes of a loaded file, and holds the file until `Release`.
class TextAssetWrapper : public Object {
public:
    explicit TextAssetWrapper(Ref<TextAsset> textAsset) : textAsset(std::move(textAsset)) {}

    virtual void Release() { AssetManager::Release(std::exchange(textAsset, nullptr)); }

protected:
    Ref<TextAsset> textAsset;
};

} // namespace Nuvo
