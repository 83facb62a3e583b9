#include "ui/navigation/navigation_controller.h"

#include "foundation/logging/logging.h"
#include "ui/navigation/navigation_link.h"

namespace Nuvo {

void NavigationController::SetNavigationTarget(Ref<NavigationHint> newTarget) {
    if (newTarget == navigationTarget)
        return;
    navigationTarget = std::move(newTarget);
    OnTargetChanged();
}

void NavigationController::AddNavigationTargetParam(const std::string& key, const Value& value) {
    navigationTarget->AddTransientParam(key, value);
    OnTargetChanged();
}

void NavigationController::SetPointerHidden(bool isHidden) {
    isPointerHidden = isHidden;
    if (currentNavigationLink)
        currentNavigationLink->ShowOrHidePointer();
}

void NavigationController::RequestHighlight(NavigationLink& link, const Ref<NavigationHint>& hint) {
    if (currentNavigationLink == &link)
        return;
    // `hint` is a place to which the link leads. Without a name, it matches targets of any name, so it is ignored
    // while the current link has a hint with a name.
    const bool isCurrentHintNamed = currentNavigationHint && !currentNavigationHint->name.empty();
    if (isCurrentHintNamed && hint->name.empty())
        return;
    // The request is also stored for later, when the current link is revoked. While there is a current link, the hand
    // only moves to a more suitable one. Otherwise it would jump from one link to the next in a list of similar links.
    navigationLinkRequests.Set(&link, hint);
    if (!currentNavigationLink || IsBetter(link, hint, *currentNavigationLink, currentNavigationHint))
        HighlightLink(link, hint);
}

void NavigationController::RevokeHighlight(NavigationLink& link) {
    link.DeactivatePointer();
    navigationLinkRequests.Remove(&link);
    if (currentNavigationLink == &link) {
        ClearHighlight();
        navigationHighlightObservable.NotifyObserversSafe();
    }
    HighlightBestRequest();
}

// The player has clicked this link. Ends the guidance at the target, or if the hand seems to lead the player in a
// circle.
void NavigationController::CheckIsFollowing(NavigationLink& link) {
    const bool hasFollowedHand = currentNavigationLink == &link;
    if (!hasFollowedHand) {
        navigationLinkHistory.Clear();
    } else if (!navigationLinkHistory.Add(&link)) {
        // The hand has led the player to the same link again, so it may never reach the target.
        Logging::Log("Navigation loop detected: {0}, current target: {1}", *navigationTarget, *currentNavigationHint);
        return SetNavigationTarget(nullptr);
    }
    if (const Ref<NavigationHint> target = navigationTarget; link.Completes(target)) {
        Logging::Log("Navigation Completed: {0}", *target);
        navigationCompletionObservable.NotifyObserversSafe(target);
        SetNavigationTarget(nullptr);
    }
}

void NavigationController::OnTargetChanged() {
    ClearHighlight();
    navigationLinkRequests.Clear();
    navigationLinkHistory.Clear();
    navigationTargetObservable.NotifyObserversSafe();
}

void NavigationController::HighlightLink(NavigationLink& link, Ref<NavigationHint> hint) {
    if (currentNavigationLink == &link)
        return;
    ClearHighlight();
    currentNavigationLink = &link;
    currentNavigationHint = std::move(hint);
    link.ActivatePointer();
    navigationHighlightObservable.NotifyObserversSafe();
}

void NavigationController::HighlightBestRequest() {
    Handle<NavigationLink> best = currentNavigationLink;
    Ref<NavigationHint> bestHint = currentNavigationHint;
    for (const auto& [link, hint] : navigationLinkRequests) {
        if (!link)
            continue;
        // Here, a link on a node without a name never replaces another link. It is only chosen if there is none yet.
        const bool isNodeNamed = !link->Node().Name().empty();
        if (!best || (isNodeNamed && IsBetter(*link, hint, *best, bestHint))) {
            best = link;
            bestHint = hint;
        }
    }
    if (best)
        HighlightLink(*best, bestHint);
}

void NavigationController::ClearHighlight() {
    currentNavigationHint = nullptr;
    if (const Handle<NavigationLink> link = std::exchange(currentNavigationLink, nullptr))
        link->DeactivatePointer();
}

bool NavigationController::IsBetter(const NavigationLink& candidate, const Ref<NavigationHint>& candidateHint,
                                    const NavigationLink& current, const Ref<NavigationHint>& currentHint) const {
    const std::strong_ordering order = candidate.CompareTo(current);
    return order != 0 ? order > 0 : navigationTarget->GetCloserMatch(currentHint, candidateHint) != currentHint;
}

} // namespace Nuvo
