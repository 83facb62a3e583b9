#pragma once

#include "engine/scene/component.h"
#include "observation/observable_object.h"
#include "runtime/enum_names.h"
#include "ui/navigation/navigation_hint.h"
#include "ui/views/view_hash.h"

namespace Engine {
class Canvas;
class CanvasGroup;
} // namespace Engine

namespace Nuvo {

struct AddressReferenceAsset;

/// The way in which the pointer points.
NAMED_ENUM(NavigationPointerDirection, UP, DOWN, LEFT, RIGHT);

/// Lets a screen tell which of its links is highlighted.
using NavigationLinkId = ViewHash;

/// A control that the guidance may point at, from its first `FormatTargets` on:
/// `<NavigationLink targets="shop item_id, gifts" pointer="NavigationPointerAddress"/>`.
/// It hears the clicks of the button or toggle on its node, or else of the first one beneath it.
class NavigationLink : public Component {
public:
    /// Gives the hints their parameters and takes "navigation_link_id". Without `args` they keep theirs.
    void FormatTargets(const std::optional<ValueDictionary>& args);
    void OnLinkClicked();
    /// Whether any hint does.
    bool TakesParameters() const;
    bool Completes(const Ref<NavigationHint>& target) const;

    void ActivatePointer();
    void DeactivatePointer();
    /// Shows it if the link is highlighted and the pointer isn't hidden.
    void RefreshPointer() const;

    /// The greater is drawn on top.
    std::strong_ordering CompareTo(const NavigationLink& other) const;
    bool RenderEnabled() const;
    /// That of the canvas which sorts its own: the nearest that overrides sorting, or the root.
    int RenderOrder() const;
    int SortingOrder() const;

    static void Describe(Fields<NavigationLink>& fields);
    static void Wire(NavigationLink& link);

    std::vector<Ref<NavigationHint>> targets;
    /// The link is also on the way to whatever those beneath this node lead to, as the button of a menu is.
    Handle<SceneNode> targetsBehind;
    NavigationLinkId linkId;
    ObservableObject<bool> highlighted;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void StartObserving();
    void OnNavigationTargetUpdate();
    bool Competes() const;
    Ref<NavigationHint> BestHintFor(const Ref<NavigationHint>& target) const;
    void OnPointerLoaded(Handle<SceneNode> instance);
    void PlacePointer() const;
    Handle<Canvas> ParentCanvas() const;

    std::vector<Ref<NavigationHint>> hintsBehind;
    Ref<AddressReferenceAsset> navigationPointerAssetReference;
    NavigationPointerDirection pointerDirection = NavigationPointerDirection::UP;
    float pointerScale = 0.8f;
    int pointerOffset = 150;
    bool disableOnBlockingLayers = false;
    /// It stands down while this is faded out.
    Handle<CanvasGroup> parentCanvasGroup;

    bool initialized = false;
    Handle<SceneNode> pointer;
};

} // namespace Nuvo
