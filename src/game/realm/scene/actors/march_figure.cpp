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
constexpr float maximumHop = 0.5f;
constexpr Vector2 shadowSize{6, 2}, bodySize{4.8f, 4.8f}, faceSize{6.4f, 6};
/// The height above the feet at which the face begins.
constexpr float neckHeight = bodySize.y * 0.72f;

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
    const DictionaryRef data = actor->GetData();
    isOwn = data.Get("is_my_march").AsOrDefault<bool>();
    // Under this key, `MarchActor` stores the address of the hero's pin, which is a small picture of the hero.
    faceAddress = data.Get("razeze_half_address").ToString();
    const auto onLoaded = [this, address = faceAddress](Ref<Sprite> sprite) {
        if (!IsDestroyed() && address == faceAddress)
            SetAndRedraw(face, sprite);
    };
    AssetManager::LoadAssetWithContext<Sprite>(this, faceAddress, {this, onLoaded});
}

void MarchFigure::FillMesh(MeshBuilder& mesh, const Camera&) {
    const Ref<March>& march = actor->GetMarch();
    const bool isWalking = march && !march->AtDestinationXY();
    const double stepCount = isWalking ? Time::GameTime() * stepsPerSecond : 0;
    const float hopHeight = maximumHop * static_cast<float>(std::abs(std::sin(stepCount * std::numbers::pi)));
    // -1 mirrors the pictures if the march goes to the left.
    const float mirror = march && march->Direction().x < 0 ? -1 : 1;
    const auto addPicture = [&](const Ref<Sprite>& sprite, Vector2 size, float bottom, Color color) {
        if (!sprite)
            return;
        mesh.UseTexture(sprite->GetTexture());
        mesh.AddQuad({-size.x / 2 * mirror, bottom, size.x * mirror, size.y}, Color32::From(color));
    };
    addPicture(shadow, shadowSize, -shadowSize.y / 2, Color::White());
    const Ref<Sprite>& body = steps.at(static_cast<size_t>(stepCount) % steps.size());
    addPicture(body, bodySize, hopHeight, isOwn ? ownColor : othersColor);
    addPicture(face, faceSize, hopHeight + neckHeight, Color::White());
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
