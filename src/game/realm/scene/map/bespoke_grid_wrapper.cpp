#include "game/realm/scene/map/bespoke_grid_wrapper.h"

#include "game/realm/scene/map/map_file.h"
#include "game/realm/scene/map/segment_actor_m3.h"

#include <ranges>

namespace Pellory {

BespokeGridWrapper::BespokeGridWrapper(Ref<TextAsset> textAsset) : TextAssetWrapper(std::move(textAsset)) {
    // A bespoke grid is one block of scenery. The file lists the tiles with buildings.
    const auto& bespokeGrid = ReadMapFile<MapTables::BespokeGrid>(*this->textAsset);
    if (const auto* reference = bespokeGrid.BespokeGridTemplateReference())
        templateReference = reference->str();
    if (const auto* coords = bespokeGrid.RelativeCoords()) {
        for (const MapTables::Coord* coord : *coords)
            interiorTypesByTile.Set({coord->X(), coord->Y()}, coord->InteriorType());
    }
}

Ref<AssetOperation> BespokeGridWrapper::Initialize(Completion<> callback) {
    if (Initialized()) {
        callback();
        return nullptr;
    }
    return AssetManager::LoadAsset<SceneNode>(
        templateReference, {this, [this, callback](Ref<SceneNode> node) { OnTemplateLoaded(node, callback); }});
}

void BespokeGridWrapper::OnTemplateLoaded(const Ref<SceneNode>& node, const Completion<>& callback) {
    // If two callers have requested the scene template before it was loaded, this function runs twice. Releases the
    // template from the first time.
    AssetManager::Release(std::exchange(templateNode, node));
    if (node) {
        // A bespoke grid is one block of scenery, which has this component.
        bespokeGridTemplate = node->GetComponent<SegmentActorM3>();
        if (!bespokeGridTemplate)
            Logging::LogError("A block of the map has no SegmentActorM3: " + templateReference);
    }
    callback();
}

void BespokeGridWrapper::Release() {
    TextAssetWrapper::Release();
    AssetManager::Release(std::exchange(templateNode, nullptr));
    bespokeGridTemplate = nullptr;
}

Ref<AssetOperation> BespokeGridExtensions::LoadBespokeGridAsset(const std::string& address,
                                                                Completion<void(Ref<BespokeGridWrapper>)> callback) {
    return AssetManager::LoadAsset<TextAsset>(
        address, [=](Ref<TextAsset> asset) { callback(GetBespokeGridWrapperFromTextAsset(asset)); });
}

Ref<BespokeGridWrapper> BespokeGridExtensions::GetBespokeGridWrapperFromTextAsset(const Ref<TextAsset>& asset) {
    return WrapMapFile<BespokeGridWrapper>(asset);
}

std::vector<uint8_t> BespokeGridExtensions::GetBespokeGridBytes(const std::string& templateAddress,
                                                                const std::vector<CoordAssignable>& buildings) {
    auto builder = FlatBufferUtility::CreateFlatBufferBuilder(MIN_BESPOKE_GRID_SIZE_IN_BYTES);
    // If two buildings have the same tile, the first one in `buildings` counts. So the file lists them in reverse,
    // because its reader keeps the last one.
    std::vector<MapTables::Coord> coords;
    for (const CoordAssignable& building : buildings | std::views::reverse)
        coords.emplace_back(building.x, building.y, building.interiorType);
    const auto templateOffset = builder.CreateString(templateAddress);
    const auto coordsOffset = builder.CreateVectorOfStructs(coords);
    const auto grid = MapTables::CreateBespokeGrid(builder, templateOffset, coordsOffset);
    return FlatBufferUtility::FinishAndBuild(builder, grid);
}

} // namespace Pellory
