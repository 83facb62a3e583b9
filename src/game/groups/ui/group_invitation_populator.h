/*
 * Declares a dialog with one tab for sent invitations and one for a player search. Each tab has a
 * dictionary of its own with an `AwaitedList` built on it, and `search` is given the list of
 * players and `ShowFound` as its callback.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/player_search.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct User;

/// The invitations that the player's group has sent, and a search for more players to invite.
class GroupInvitationPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<GroupInvitationPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void OnTabChanged(int selectedIndex) override;

private:
    // Tab indices, starting at 0. `currentTabIndex` begins with the first of them.
    enum GroupInvitationTabs { INVITES, SEARCH };

    void LoadSentInvitations();
    void OnCancelInvite(const Ref<User>& user);

    void OnUsernameChanged(const std::string& name);
    void OnUsernameEndEdit(const std::string& name);
    void OnUsernameClear();
    void ShowFound();

    void OnSendGroupInvite(const Ref<User>& user);
    void OnViewProfile(int avatarId, const Ref<User>& user);

    ViewLayerPair profileMiniView;
    LocalizedString groupInviteSentSuccessMessage = "Your invitation is on its way!";
    LocalizedString groupInviteUnavailableMessage = "You need a crew to invite somebody to.";

    const ValueDictionary sentInvitationContents;
    const ValueDictionary searchContents;
    // Initialization follows the order of declaration, so the dictionaries must stay above these
    // lists, and `players` above `search`.
    AwaitedList sentInvitations{*this, sentInvitationContents};
    AwaitedList players{*this, searchContents};
    PlayerSearch search{players, {this, &GroupInvitationPopulator::ShowFound}};
    int currentTabIndex = INVITES;
};

} // namespace Pellory
