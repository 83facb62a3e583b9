#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

/// Affects the graphics and controls on its node and below. It can make them transparent, prevent the player from using
/// them, and let pointers pass through them.
class CanvasGroup final : public UIComponent {
public:
    /// Whether the enabled canvas groups on `node` and above it allow the player to use the controls of `node`.
    static bool AllowsInteraction(const SceneNode& node);

    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool value) { ChangeFlag(interactable, value); }
    bool BlocksRaycasts() const { return blocksRaycasts; }
    void SetBlocksRaycasts(bool value) { ChangeFlag(blocksRaycasts, value); }
    bool IgnoresParentGroups() const { return ignoreParentGroups; }
    void SetIgnoreParentGroups(bool value) { ChangeFlag(ignoreParentGroups, value); }

    static void Describe(Fields<CanvasGroup>& fields);

protected:
    void OnEnable() override { AnnounceChange(); }
    void OnDisable() override { AnnounceChange(); }

private:
    void ChangeFlag(bool& flag, bool value);
    void AnnounceChange();

    float alpha = 1;
    bool interactable = true;
    bool blocksRaycasts = true;
    bool ignoreParentGroups = false;
};

} // namespace Engine
