#pragma once

#include "engine/assets/text_asset.h"
#include "ui/assets/asset_manager.h"

namespace Nuvo {

/// Base of the classes that read the bytes of a loaded file. It keeps the file loaded until `Release`.
class TextAssetWrapper : public Object {
public:
    explicit TextAssetWrapper(Ref<TextAsset> textAsset) : textAsset(std::move(textAsset)) {}

    virtual void Release() { AssetManager::Release(std::exchange(textAsset, nullptr)); }

protected:
    Ref<TextAsset> textAsset;
};

} // namespace Nuvo
