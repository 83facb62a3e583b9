#pragma once

#include "engine/render/renderer.h"

namespace Engine {
class Sprite;
}

namespace Pellory {

class RealmPositionActor;
struct Site;

/// Draws what stands on a plot: somebody's home, a rival's place, a building. On a free one it is some small thing.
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
    /// Pictures are shown together, once all are there.
    void Show(std::vector<std::pair<std::string, Color>> pictures);

    Handle<RealmPositionActor> plot;
    /// From the smallest. A home's roof has its own picture and colour.
    std::vector<std::string> homes;
    std::vector<Color> roofColors;
    /// Stands before the player's own.
    std::string ownFlag;
    std::vector<std::string> freePlots;
    /// World units to a unit of a sprite.
    float scale = 5;

    std::vector<Layer> layers;
    /// Tells what was asked for last from what comes late.
    int request = 0;
};

} // namespace Pellory
