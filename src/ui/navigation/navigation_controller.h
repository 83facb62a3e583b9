#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "observation/simple_observable.h"
#include "ui/navigation/navigation_hint.h"

namespace Nuvo {

class NavigationLink;

/// Guides the player to a target in the interface, with a hand that points at a `NavigationLink` that leads there. If
/// there are several on different canvases, the hand usually points at the link that is drawn in front.
class NavigationController : public SingletonBehaviour<NavigationController> {
public:
    const Ref<NavigationHint>& NavigationTarget() const { return navigationTarget; }
    /// Guides the player to a new target from now on. Null ends the guidance.
    void SetNavigationTarget(Ref<NavigationHint> newTarget);
    /// Adds a parameter to the current target, such as the id of a site. Links that have another value for this
    /// parameter then don't lead to the target any more. There must be a current target.
    void AddNavigationTargetParam(const std::string& key, const Value& value);

    /// Hides the hand that points at the highlighted `NavigationLink`, or shows it again. The link stays highlighted.
    void SetPointerHidden(bool isHidden);
    bool IsPointerHidden() const { return isPointerHidden; }

    /// The `NavigationLink` to which the player is guided now, and the place to which this link leads. Both are null if
    /// no link is highlighted.
    const Handle<NavigationLink>& CurrentNavigationLink() const { return currentNavigationLink; }
    const Ref<NavigationHint>& CurrentNavigationHint() const { return currentNavigationHint; }

    // The next three functions are called by the links.

    void RequestHighlight(NavigationLink& link, const Ref<NavigationHint>& hint);
    void RevokeHighlight(NavigationLink& link);
    /// Handles the player's click on a link. Ends the guidance if this link leads directly to the target, or if the
    /// guidance seems to lead the player in a circle.
    void CheckIsFollowing(NavigationLink& link);

    SimpleObservable<> navigationTargetObservable;
    SimpleObservable<> navigationHighlightObservable;
    SimpleObservable<Ref<NavigationHint>> navigationCompletionObservable;

private:
    void OnTargetChanged();
    void HighlightLink(NavigationLink& link, Ref<NavigationHint> hint);
    void HighlightBestRequest();
    void ClearHighlight();
    /// Whether the link `candidate` is more suitable for the hand than the link `current`.
    bool IsBetter(const NavigationLink& candidate, const Ref<NavigationHint>& candidateHint,
                  const NavigationLink& current, const Ref<NavigationHint>& currentHint) const;

    Ref<NavigationHint> navigationTarget;
    Dictionary<Handle<NavigationLink>, Ref<NavigationHint>> navigationLinkRequests;
    Handle<NavigationLink> currentNavigationLink;
    Ref<NavigationHint> currentNavigationHint;
    bool isPointerHidden = false;
    /// The highlighted links that the player has clicked on the way to the current target. A click on a link that isn't
    /// highlighted empties this set.
    HashSet<Handle<NavigationLink>> navigationLinkHistory;
};

} // namespace Nuvo
