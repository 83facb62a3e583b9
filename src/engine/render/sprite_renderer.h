#pragma once

#include "engine/render/renderer.h"

namespace Engine {

class Sprite;

/// A sprite in its node's xy plane, with the sprite's pivot at the origin.
class SpriteRenderer : public Renderer {
public:
    SpriteRenderer();
    ~SpriteRenderer() override;

    const Ref<Sprite>& GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value);
    Color GetColor() const { return color; }
    void SetColor(Color value) { ChangeVisibly(color, value); }
    /// In world units; the sprite's own unless one was set. A sprite with borders is sliced to it.
    Vector2 Size() const;
    void SetSize(Vector2 value) { ChangeVisibly(size, value); }

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;
    std::optional<Bounds> LocalBounds() const override;

    static void Describe(Fields<SpriteRenderer>& fields);

private:
    Rect LocalRect() const;

    Ref<Sprite> sprite;
    Color color = Color::White();
    std::optional<Vector2> size;
    /// In place of the sprite's.
    std::optional<Vector2> pivot;
};

} // namespace Engine
