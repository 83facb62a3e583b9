#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Animator;
class Graphic;
class Material;
} // namespace Engine

namespace Pellory {

/// A card that turns from its back to its front. It is part of the user interface, so a `Graphic` draws it.
class RewardFlippingCardController final : public Component {
public:
    RewardFlippingCardController();
    ~RewardFlippingCardController() override;

    void Flip();
    void Reset();
    /// Sets the alpha of the card's back.
    void SetAlpha(float alpha);

    static void Describe(Fields<RewardFlippingCardController>& fields);
    static void Wire(RewardFlippingCardController& card);

private:
    Handle<Animator> animator;
    Handle<Graphic> materialRenderer;
    Ref<Material> alphaMaterialPropertyBlock;
};

} // namespace Pellory
