#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/dictionary.h"
#include "ui/assets/text_asset_wrapper.h"

namespace Pellory {

class SegmentActorM3;

/// Reads a bespoke grid file, which describes one block of scenery. The file contains the tiles of the buildings in the
/// block, and the address of the block's scene template. Several grid cells can show the same block.
class BespokeGridWrapper final : public TextAssetWrapper {
public:
    /// Throws `DataError` if the file is damaged.
    explicit BespokeGridWrapper(Ref<TextAsset> textAsset);

    /// Loads the scene template. If it is already loaded, this runs `callback` immediately and returns null.
    Ref<AssetOperation> Initialize(Completion<> callback);
    bool Initialized() const { return bespokeGridTemplate != nullptr; }
    /// The loaded scene template. Null until `Initialize` has finished, and if loading has failed.
    const Ref<SegmentActorM3>& BespokeGridTemplate() const { return bespokeGridTemplate; }

    /// Maps tiles to the interior types of the buildings on them. The coordinates of the tiles are relative to the
    /// bottom left tile of the block.
    const Dictionary<RealmCoordinate, int>& RelativeCoordsMap() const { return interiorTypesByTile; }

    void Release() override;

private:
    void OnTemplateLoaded(const Ref<SceneNode>& node, const Completion<>& callback);

    std::string templateReference;
    Dictionary<RealmCoordinate, int> interiorTypesByTile;
    Ref<SceneNode> templateNode;
    Ref<SegmentActorM3> bespokeGridTemplate;
};

/// The tile and the type of a building in a block of scenery. The coordinates are relative to the bottom left tile of
/// the block.
struct CoordAssignable {
    int x = 0;
    int y = 0;
    int interiorType = 0;
};

class BespokeGridExtensions {
public:
    static constexpr int MIN_BESPOKE_GRID_SIZE_IN_BYTES = 32;

    /// Loads a bespoke grid file, which describes one block of scenery. Passes null to `callback` if the file can't be
    /// read.
    static Ref<AssetOperation> LoadBespokeGridAsset(const std::string& address,
                                                    Completion<void(Ref<BespokeGridWrapper>)> callback);
    static Ref<BespokeGridWrapper> GetBespokeGridWrapperFromTextAsset(const Ref<TextAsset>& asset);

    /// Creates the content of a bespoke grid file, which describes one block of scenery: the address of the block's
    /// scene template, and its buildings.
    static std::vector<uint8_t> GetBespokeGridBytes(const std::string& templateAddress,
                                                    const std::vector<CoordAssignable>& buildings);
};

} // namespace Pellory
