#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Shows a particle effect while a condition is true. The effect is added below this node.
class InterfaceParticleWidget : public Widget {
public:
    /// Plays the `InterfaceParticles` of its node whenever it is enabled.
    class PlayParticlesOnEnable final : public Component {
        void OnEnable() override;
    };

    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<InterfaceParticleWidget>& fields);

private:
    bool IsConditionMet() const { return TestCondition(/*nameInLog=*/"ConditionalPrefabWidget", conditionDataKey); }
    void OnConditionalUpdated();
    void OnInstantiated(Handle<SceneNode> effect);
    void RemoveInstance();

    WidgetConditionDataKey conditionDataKey;
    std::string assetAddress;
    bool playOnEnable = false;
    bool isLoading = false;
    Handle<SceneNode> effectInstance;
};

} // namespace Nuvo
