#include "engine/data/type_registry.h"
#include "engine/render/renderer.h"
#include "engine/render/sprite.h"
#include "game/home/records/lobby.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/records/interior.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

/// Draws what stands on a plot: a home, a building, a rival or another site. A free plot shows a small decoration.
class SitePicture final : public Renderer {
public:
    SitePicture();
    ~SitePicture() override;

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;
    std::optional<Bounds> LocalBounds() const override;

    static void Describe(Fields<SitePicture>& fields);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    struct Layer {
        Ref<Sprite> sprite;
        Color color;
    };

    void Refresh();
    void ShowBuilding();
    void ShowHome(const Site& home);
    /// Loads the pictures, and shows them on top of each other when all of them have loaded.
    void Show(std::vector<std::pair<std::string, Color>> pictures);

    Handle<RealmPositionActor> plot;
    /// The addresses of the pictures for homes, from the smallest home to the largest. The roof is a picture of its
    /// own, whose address has "Roof" at the end. It is drawn in one of the `roofColors`.
    std::vector<std::string> homes;
    std::vector<Color> roofColors;
    /// The address of the flag in front of the player's own home.
    std::string ownFlag;
    std::vector<std::string> freePlots;
    /// The size of one sprite unit in the world. A sprite unit has `Sprite::pixelsPerUnit` pixels.
    float scale = 5;

    std::vector<Layer> layers;
    /// The number of the latest call of `Show`. Pictures that an earlier call has requested are ignored.
    int latestRequest = 0;
};

/// The number of living room levels after which a home gets the next picture.
constexpr int levelsPerPicture = 2;

/// Returns one of the choices. The same `number` gives the same choice each time.
template <class T>
const T& Pick(const std::vector<T>& choices, int64_t number) {
    return choices.at(static_cast<uint64_t>(number) % choices.size());
}

std::string AddressOf(const Site& site) {
    if (const Ref<WorldPve> pve = site.Pve())
        return pve->displayedAsset;
    if (const Ref<ResourceNode> node = site.GetResourceNode())
        return node->displayedAsset;
    if (const Ref<RewardDump> dump = site.GetRewardDump())
        return dump->displayedAsset;
    const Ref<Lobby> lobby = site.GetLobby();
    return lobby ? lobby->displayedAsset : "";
}

} // namespace

SitePicture::SitePicture() = default;
SitePicture::~SitePicture() = default;

void SitePicture::OnCreate() {
    plot->onSiteChanged.Add({this, &SitePicture::Refresh});
    plot->ProcessAndObserveZoneData({this, &SitePicture::Refresh});
}

void SitePicture::OnDestroy() {
    AssetManager::ReleaseAssetsWithContext(this);
    Renderer::OnDestroy();
}

void SitePicture::Refresh() {
    if (plot->GetInteriorType() != 0)
        return ShowBuilding();
    const Color unchanged = Color::White();
    const Ref<MultiSite>& sites = plot->GetMultiSite();
    if (!sites || sites->sitesByZCoordinate.IsEmpty()) {
        // Depends on the tile, so that neighbouring free plots usually look different.
        const RealmCoordinate tile = plot->RelativeCoordinate();
        return Show({{Pick(freePlots, tile.x * 5 + tile.y * 3), unchanged}});
    }
    const Ref<Site> site = sites->sitesByZCoordinate.Values().front();
    if (site->GetSiteType() == SiteType::USER_CITY)
        ShowHome(*site);
    else
        Show({{AddressOf(*site), unchanged}});
}

void SitePicture::ShowBuilding() {
    // The picture depends on the zone. If the zone isn't known yet, `Refresh` runs again later.
    const std::optional<int> zone = plot->GetZone();
    const Ref<InteriorMapping> mapping =
        zone ? InteriorMappingUtils::GetInteriorMapping(plot->GetInteriorType(), *zone) : nullptr;
    if (mapping)
        Show({{InteriorMappingExtension::GetBuildingAddress(*mapping), Color::White()}});
}

void SitePicture::ShowHome(const Site& home) {
    const int lastPicture = static_cast<int>(homes.size()) - 1;
    const int pictureIndex = std::clamp((home.SiteTypeLevel() - 1) / levelsPerPicture, 0, lastPicture);
    const std::string& address = homes.at(pictureIndex);
    std::vector<std::pair<std::string, Color>> pictures{{address, Color::White()},
                                                        {address + "Roof", Pick(roofColors, home.objectId)}};
    if (home.OwnedByMe())
        pictures.emplace_back(ownFlag, Color::White());
    Show(std::move(pictures));
}

void SitePicture::Show(std::vector<std::pair<std::string, Color>> pictures) {
    const int thisRequest = ++latestRequest;
    const auto newLayers = std::make_shared<std::vector<Layer>>(pictures.size());
    const auto missingCount = std::make_shared<size_t>(pictures.size());
    for (size_t i = 0; i < pictures.size(); ++i) {
        const auto onLoaded = [=, this, color = pictures[i].second](Ref<Sprite> sprite) {
            newLayers->at(i) = {sprite, color};
            --*missingCount;
            if (*missingCount > 0 || thisRequest != latestRequest || IsDestroyed())
                return;
            layers = *newLayers;
            InvalidatePicture();
        };
        AssetManager::LoadAssetWithContext<Sprite>(this, pictures[i].first, {this, onLoaded});
    }
}

void SitePicture::FillMesh(MeshBuilder& mesh, const Camera&) {
    for (const Layer& layer : layers) {
        if (!layer.sprite)
            continue;
        const Vector2 size = layer.sprite->Size() / layer.sprite->pixelsPerUnit * scale;
        mesh.UseTexture(layer.sprite->GetTexture());
        mesh.AddQuad({-size.x / 2, 0, size.x, size.y}, Color32::From(layer.color));
    }
}

std::optional<Bounds> SitePicture::LocalBounds() const {
    constexpr float largestSize = 20;
    return Bounds::FromSize({0, largestSize / 2, 0}, {largestSize, largestSize, 0});
}

void SitePicture::Describe(Fields<SitePicture>& fields) {
    fields.Inherit<Renderer>()
        .Add("plot", &SitePicture::plot)
        .Add("homes", &SitePicture::homes)
        .Add("ownFlag", &SitePicture::ownFlag)
        .Add("roofColors", &SitePicture::roofColors)
        .Add("freePlots", &SitePicture::freePlots)
        .Add("scale", &SitePicture::scale);
}

const Registration sitePicture([](TypeRegistry& types) { types.Add<SitePicture>(); });

} // namespace Pellory
