#pragma once

#include "engine/render/renderer.h"

namespace Engine {

class Sprite;

/// Draws a sprite in the xy plane of its node. The pivot is at the node's position.
class SpriteRenderer : public Renderer {
public:
    SpriteRenderer();
    ~SpriteRenderer() override;

    const Ref<Sprite>& GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value);
    Color GetColor() const { return color; }
    void SetColor(Color value) { SetAndRedraw(color, value); }
    /// Returns the size in the space of the node. By default, this is the sprite's own size.
    Vector2 Size() const;
    void SetSize(Vector2 value) { SetAndRedraw(size, value); }

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;
    std::optional<Bounds> LocalBounds() const override;

    static void Describe(Fields<SpriteRenderer>& fields);

private:
    Rect LocalRect() const;

    Ref<Sprite> sprite;
    Color color = Color::White();
    std::optional<Vector2> size;
    /// The pivot to use in place of the sprite's own pivot, or null.
    std::optional<Vector2> pivot;
};

} // namespace Engine
