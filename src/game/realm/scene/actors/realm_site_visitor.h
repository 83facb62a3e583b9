#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Animator;
}

namespace Nuvo {
class AlphaMaterialGroup;
}

namespace Pellory {

enum class RealmSiteVisitorAnimationType { Idle };

/// A place before a building for one of the heroes who are in it. They fade in and out.
class RealmSiteVisitor final : public Component {
public:
    static constexpr float FADE_IN_DURATION = 1;
    static constexpr float FADE_OUT_DURATION = 1;

    /// Empty for nobody.
    void SetCharacterAddress(const std::string& characterAddress);
    void DestroyCharacter(bool animate);
    void SetAnimationType(RealmSiteVisitorAnimationType type);

    static void Describe(Fields<RealmSiteVisitor>& fields);

protected:
    void OnDestroy() override;

private:
    void OnCharacterLoaded(const std::string& address, const Handle<SceneNode>& loaded);

    std::string targetAddress;
    Handle<SceneNode> character;
    Handle<Animator> anim;
    Handle<AlphaMaterialGroup> alphaMaterialGroup;
};

} // namespace Pellory
