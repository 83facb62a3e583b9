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

/// A place in front of a building, where one of the heroes from inside is shown. Characters fade in and out.
class RealmSiteVisitor final : public Component {
public:
    static constexpr float FADE_IN_DURATION = 1;
    static constexpr float FADE_OUT_DURATION = 1;

    /// Shows the character with this asset address. An empty address removes the current character.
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
