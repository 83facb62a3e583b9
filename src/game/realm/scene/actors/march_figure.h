#pragma once

#include "engine/render/renderer.h"

namespace Engine {
class Sprite;
}

namespace Pellory {

class MarchActor;

/// The hero of a march on foot: the face from the march's widget data, on a body that takes steps as it moves.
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
    /// The bodies of a step to either side.
    std::vector<Ref<Sprite>> steps;
    Color ownColor;
    Color othersColor;

    Ref<Sprite> face;
    std::string faceAddress;
    bool isOwn = false;
};

} // namespace Pellory
