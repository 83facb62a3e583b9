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

/// The direction in which the guidance's hand points.
NAMED_ENUM(NavigationPointerDirection, UP, DOWN, LEFT, RIGHT);

/// Identifies a link, so that a screen can find out which of its links is highlighted.
using NavigationLinkId = ViewHash;

/// Marks a place on the screen, such as a button, to which the player can be guided. The guidance doesn't point at the
/// link until `FormatTargets` is called for the first time.
///
///     <NavigationLink targets="shop item_id, gifts" pointer="NavigationPointerAddress"/>
class NavigationLink : public Component {
public:
    /// Lets the guidance use this link from now on. `args` has the values for the parameters of the `targets`, such as
    /// the id of the item that a button shows. It can also contain the `linkId`, under the key "navigation_link_id". If
    /// `args` is null, the parameters and the id stay as they are.
    void FormatTargets(const std::optional<DictionaryRef>& args);
    void OnLinkClicked();
    /// Whether any of the `targets` has parameters.
    bool TakesParameters() const;
    bool Completes(const Ref<NavigationHint>& target) const;

    void ActivatePointer();
    void DeactivatePointer();
    /// Shows the guidance's hand at this link if the link is highlighted and `NavigationController` doesn't hide the
    /// hand. Otherwise hides it.
    void ShowOrHidePointer() const;

    /// Compares the links' canvases. A link with an enabled canvas is greater than one with a disabled canvas. If this
    /// is equal, the sorting orders decide, so the link that is drawn in front is usually the greater one.
    std::strong_ordering CompareTo(const NavigationLink& other) const;
    bool RenderEnabled() const;
    /// The sorting order of the nearest canvas that overrides sorting, or else of the root canvas.
    int RenderOrder() const;
    int SortingOrder() const;

    static void Describe(Fields<NavigationLink>& fields);
    static void Wire(NavigationLink& link);

    std::vector<Ref<NavigationHint>> targets;
    /// A node with other links that the player can reach through this link, such as the menu that a button opens. This
    /// link then also leads towards the targets of those links.
    Handle<SceneNode> nodeBehind;
    NavigationLinkId linkId;
    ObservableObject<bool> highlighted;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void StartObserving();
    void OnNavigationTargetUpdate();
    bool CanBeHighlighted() const;
    Ref<NavigationHint> BestHintFor(const Ref<NavigationHint>& wanted) const;
    void OnPointerLoaded(Handle<SceneNode> instance);
    void PlacePointer() const;
    Handle<Canvas> ParentCanvas() const;

    std::vector<Ref<NavigationHint>> targetsBehind;
    Ref<AddressReferenceAsset> navigationPointerAssetReference;
    NavigationPointerDirection pointerDirection = NavigationPointerDirection::UP;
    float pointerScale = 0.8f;
    int pointerOffset = 150;
    bool disableOnBlockingLayers = false;
    /// A canvas group above the link. If it is completely transparent when the guidance looks for links, this link is
    /// ignored.
    Handle<CanvasGroup> parentCanvasGroup;

    bool initialized = false;
    Handle<SceneNode> pointer;
};

} // namespace Nuvo
