/*
 * Shows one character at a time and swaps it by asset address, with loading in the background.
 * `targetAddress` is what should be visible, and `character` is what has loaded.
 * `SetCharacterAddress` changes the first and starts a load, and `OnCharacterLoaded` accepts the
 * result only if it still matches.
 */
#include "game/realm/scene/actors/realm_site_visitor.h"

#include "engine/animation/animator.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "runtime/random.h"
#include "ui/assets/asset_manager.h"
#include "ui/utility/alpha_material_controller.h"

namespace Pellory {

void RealmSiteVisitor::SetCharacterAddress(const std::string& characterAddress) {
    if (characterAddress == targetAddress)
        return;
    DestroyCharacter(/*animate=*/true);
    // Has to be set before the load starts, because the callback compares its own address with it.
    targetAddress = characterAddress;
    if (characterAddress.empty())
        return;
    const auto onLoaded = [this, characterAddress](Handle<SceneNode> loaded) {
        OnCharacterLoaded(characterAddress, loaded);
    };
    AssetManager::Instantiate(characterAddress, /*releaseOnDestroy=*/true, InstanceCallback<>(this, onLoaded), &Node());
}

// If A and then B are requested, a late A no longer matches and is destroyed. After A, B, A, both
// loads of A match, and the second to arrive is destroyed because `character` is already set.
void RealmSiteVisitor::OnCharacterLoaded(const std::string& address, const Handle<SceneNode>& loaded) {
    // Drops this character if it is no longer wanted, or if another request has already loaded it.
    if (IsDestroyed() || address != targetAddress || character) {
        if (loaded)
            loaded->Destroy();
        return;
    }
    if (!loaded)
        return Logging::LogError("[RealmSiteVisitor] Cannot load character with address " + address + ".");
    character = loaded;
    anim = loaded->GetComponent<Animator>();
    alphaMaterialGroup = loaded->GetComponent<AlphaMaterialGroup>();
    if (anim)
        anim->SetFloat("AnimOffset", Random::Shared().Range(0.0f, 1.0f));
    SetAnimationType(RealmSiteVisitorAnimationType::Idle);
    loaded->SetLocalEulerAngles({0, Random::Shared().Range(0.0f, 360.0f), 0});
    if (alphaMaterialGroup)
        Tweens::Between(0, 1, FADE_IN_DURATION, {alphaMaterialGroup, &AlphaMaterialGroup::SetAlpha});
}

void RealmSiteVisitor::SetAnimationType(RealmSiteVisitorAnimationType type) {
    if (anim)
        anim->SetBool("Idle", type == RealmSiteVisitorAnimationType::Idle);
}

// Empties the fields before the fade, so that a new character can load while the old one fades
// out. `targetAddress` is left to the callers.
void RealmSiteVisitor::DestroyCharacter(bool animate) {
    const Handle<SceneNode> oldCharacter = std::exchange(character, nullptr);
    const Handle<AlphaMaterialGroup> group = std::exchange(alphaMaterialGroup, nullptr);
    anim = nullptr;
    if (!oldCharacter)
        return;
    if (!animate || !group)
        return oldCharacter->Destroy();
    const auto destroy = [oldCharacter] { oldCharacter->Destroy(); };
    Tweens::Between(1, 0, FADE_OUT_DURATION, {group, &AlphaMaterialGroup::SetAlpha})
        .OnComplete({oldCharacter, destroy});
}

void RealmSiteVisitor::OnDestroy() {
    // Removes the character at once, without a fade.
    DestroyCharacter(/*animate=*/false);
    targetAddress.clear();
}

void RealmSiteVisitor::Describe(Fields<RealmSiteVisitor>&) {}

const Registration realmSiteVisitor([](TypeRegistry& types) { types.Add<RealmSiteVisitor>(); });

} // namespace Pellory
