#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/render/renderer.h"
#include "engine/render/sprite.h"
#include "game/realm/records/march.h"
#include "game/realm/scene/actors/march_actor.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

/// Draws the hero of a march. The face comes from the widget data of the `MarchActor`. The body takes steps until the
/// march has arrived.
class MarchFigure final : public Renderer {
public:
    MarchFigure();
    ~MarchFigure() override;

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;
    std::optional<Bounds> LocalBounds() const override;

    static void Describe(Fields<MarchFigure>& fields);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Refresh();

    Handle<MarchActor> actor;
    Ref<Sprite> shadow;
    /// The pictures of the body, which are shown in turn while the hero walks.
    std::vector<Ref<Sprite>> steps;
    Color ownColor;
    Color othersColor;

    Ref<Sprite> face;
    std::string faceAddress;
    bool isOwn = false;
};

constexpr float stepsPerSecond = 5;
constexpr float hop = 0.5f;
constexpr Vector2 shadowSize{6, 2}, bodySize{4.8f, 4.8f}, faceSize{6.4f, 6};

} // namespace

MarchFigure::MarchFigure() = default;
MarchFigure::~MarchFigure() = default;

void MarchFigure::OnCreate() {
    actor->onWidgetDataUpdated.Add({this, &MarchFigure::Refresh});
}

void MarchFigure::OnDestroy() {
    AssetManager::ReleaseAssetsWithContext(this);
    Renderer::OnDestroy();
}

void MarchFigure::Refresh() {
    const ValueDictionary data = actor->GetData();
    isOwn = data.Get("is_my_march").AsOr<bool>();
    faceAddress = data.Get("razeze_half_address").ToString();
    const auto onLoaded = [this, address = faceAddress](Ref<Sprite> sprite) {
        if (!IsDestroyed() && address == faceAddress)
            ChangeVisibly(face, sprite);
    };
    AssetManager::LoadAssetWithContext<Sprite>(this, faceAddress, {this, onLoaded});
}

void MarchFigure::FillMesh(MeshBuilder& mesh, const Camera&) {
    const Ref<March>& march = actor->GetMarch();
    const bool isWalking = march && !march->AtDestinationXY();
    const double strides = isWalking ? Time::GameTime() * stepsPerSecond : 0;
    const float lift = hop * static_cast<float>(std::abs(std::sin(strides * std::numbers::pi)));
    const float side = march && march->Direction().x < 0 ? -1 : 1;
    const auto add = [&](const Ref<Sprite>& sprite, Vector2 size, float bottom, Color color) {
        if (!sprite)
            return;
        mesh.UseTexture(sprite->GetTexture());
        mesh.AddQuad({-size.x / 2 * side, bottom, size.x * side, size.y}, Color32::From(color));
    };
    add(shadow, shadowSize, -shadowSize.y / 2, Color::White());
    add(steps.at(static_cast<size_t>(strides) % steps.size()), bodySize, lift, isOwn ? ownColor : othersColor);
    add(face, faceSize, lift + bodySize.y * 0.72f, Color::White());
}

std::optional<Bounds> MarchFigure::LocalBounds() const {
    return Bounds::FromSize({0, 5, 0}, {8, 12, 0});
}

void MarchFigure::Describe(Fields<MarchFigure>& fields) {
    fields.Inherit<Renderer>()
        .Add("actor", &MarchFigure::actor)
        .Add("shadow", &MarchFigure::shadow)
        .Add("steps", &MarchFigure::steps)
        .Add("ownColor", &MarchFigure::ownColor)
        .Add("othersColor", &MarchFigure::othersColor);
}

const Registration marchFigure([](TypeRegistry& types) { types.Add<MarchFigure>(); });

} // namespace Pellory
