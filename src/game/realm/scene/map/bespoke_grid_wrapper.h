#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/dictionary.h"
#include "ui/assets/text_asset_wrapper.h"

namespace Pellory {

class SegmentActorM3;

/// A block of scenery, which may stand on several grid cells: where its buildings are, and its scene template.
class BespokeGridWrapper final : public TextAssetWrapper {
public:
    /// Throws `DataError` for a damaged file.
    explicit BespokeGridWrapper(Ref<TextAsset> textAsset);

    /// Loads the scene template, unless it is there already; then it calls back at once and returns null.
    Ref<AssetOperation> Initialize(Completion<> callback);
    bool Initialized() const { return bespokeGridTemplate != nullptr; }
    /// Null until it is initialized, and after a load that failed.
    const Ref<SegmentActorM3>& BespokeGridTemplate() const { return bespokeGridTemplate; }

    /// The interior type of each building, by its tile in the cell.
    const Dictionary<RealmCoordinate, int>& RelativeCoordsMap() const { return relativeCoordsMap; }

    void Release() override;

private:
    void OnTemplateLoaded(const Ref<SceneNode>& node, const Completion<>& callback);

    std::string templateReference;
    Dictionary<RealmCoordinate, int> relativeCoordsMap;
    Ref<SceneNode> templateNode;
    Ref<SegmentActorM3> bespokeGridTemplate;
};

/// A building for `GetBespokeGridBytes`.
struct CoordAssignable {
    int x = 0;
    int y = 0;
    int interiorType = 0;
};

class BespokeGridExtensions {
public:
    static constexpr int MIN_BESPOKE_GRID_SIZE_IN_BYTES = 32;

    /// Calls back with null when the file cannot be read.
    static Ref<AssetOperation> LoadBespokeGridAsset(const std::string& address,
                                                    Completion<void(Ref<BespokeGridWrapper>)> callback);
    static Ref<BespokeGridWrapper> GetBespokeGridWrapperFromTextAsset(const Ref<TextAsset>& asset);

    /// Writes a bespoke grid file.
    static std::vector<uint8_t> GetBespokeGridBytes(const std::string& templateAddress,
                                                    const std::vector<CoordAssignable>& relativeCoords);
};

} // namespace Pellory
