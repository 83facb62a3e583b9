#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "observation/simple_observable.h"
#include "ui/navigation/navigation_hint.h"

namespace Nuvo {

class NavigationLink;

/// Guides the player to a target. Of the links that lead towards it, the one in front shows a pointer.
class NavigationController : public SingletonBehaviour<NavigationController> {
public:
    const Ref<NavigationHint>& NavigationTarget() const { return navigationTarget; }
    /// Null ends the guidance.
    void SetNavigationTarget(Ref<NavigationHint> newTarget);
    /// There must be a target.
    void AddNavigationTargetParam(const std::string& key, const Value& value);

    /// While something else has the player's attention. What is highlighted stays so.
    void SetPointerHidden(bool isHidden);
    bool IsPointerHidden() const { return isPointerHidden; }

    /// The link that shows the pointer and the hint that it matched with, or null.
    const Handle<NavigationLink>& CurrentNavigationLink() const { return currentNavigationLink; }
    const Ref<NavigationHint>& CurrentNavigationHint() const { return currentNavigationHint; }

    // For the links.

    void RequestHighlight(NavigationLink& link, const Ref<NavigationHint>& hint);
    void RevokeHighlight(NavigationLink& link);
    /// After a click, which may complete the target or show that the guidance goes round in circles.
    void CheckIsFollowing(NavigationLink& link);

    SimpleObservable<> navigationTargetObservable;
    SimpleObservable<> navigationHighlightObservable;
    SimpleObservable<Ref<NavigationHint>> navigationCompletionObservable;

private:
    void OnTargetChanged();
    void HighlightLink(NavigationLink& link, Ref<NavigationHint> hint);
    void HighlightBestRequest();
    void ClearHighlight();
    /// A full tie goes to the first.
    bool IsPreferred(const NavigationLink& link, const Ref<NavigationHint>& hint, const NavigationLink& other,
                     const Ref<NavigationHint>& otherHint) const;

    Ref<NavigationHint> navigationTarget;
    Dictionary<Handle<NavigationLink>, Ref<NavigationHint>> navigationLinkRequests;
    Handle<NavigationLink> currentNavigationLink;
    Ref<NavigationHint> currentNavigationHint;
    bool isPointerHidden = false;
    /// The highlighted links that were clicked in a row.
    HashSet<Handle<NavigationLink>> navigationLinkHistory;
};

} // namespace Nuvo
