/*
 * Drives a dialog with three tabs that share one kind of storage: each `Tab` value picks a `Page`,
 * which holds that tab's widget data, its cells and a count of further pages loaded. The first tab
 * serves two purposes, since its contents also back the list that is handed to the player search.
 * The search in turn gets `RefreshFriends` as its callback. The selection is kept as user ids,
 * apart from the cells.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/friend_list_populator.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/player_search.h"
#include "game/common/ui/user_preview_cache.h"
#include "runtime/hash_set.h"

#include <array>

namespace Pellory {

class TabWidgetDataHelper;
struct OtherUser;
struct UserGroupInfo;

/// The player's friends, among whom other players can be sought by name and several unfriended at once, and the
/// requests for friendship that have come and gone.
class FriendsDialogPopulator final : public FriendListPopulator<TabMetricsViewPopulator> {
public:
    // The values index `pages`, so they must run from 0 without gaps and fit its size:
    // `OutgoingRequests` is 2, the last of 3 slots. With a fourth tab and the array unchanged,
    // `at` in `PageOf` would throw.
    enum class Tab { FriendsAndSearch, IncomingRequests, OutgoingRequests };

    static constexpr int RELATIONSHIPS_PER_PAGE = 100;

    static void Describe(Fields<FriendsDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    /// The cells by user id. A refresh writes to those that are there.
    using Cells = Dictionary<int, ValueDictionary>;

    /// One tab's relationships.
    struct Page {
        Ref<TabWidgetDataHelper> tab;
        ValueDictionary contents;
        const char* emptyKey = nullptr;
        int morePagesLoaded = 0;
        Cells cells;
    };

    Page& PageOf(Tab tab) { return pages.at(static_cast<size_t>(tab)); }
    void AddTab(Tab tab, const LocalizedString& title, const std::string& pageAddress, const char* listKey,
                const char* emptyKey);

    static const RelationshipStore::Relationships& RelationshipsOf(Tab tab);
    static bool IsListed(Tab tab, const Relationship& other);
    static std::vector<int> ListedUserIds(Tab tab);
    bool AreAllSelected() const;

    /// Returns how many there are, of whom the page shows only the first.
    int RefreshList(Tab tab);
    void PopulateItem(const ValueDictionary& cell, Tab tab, const Ref<Relationship>& other) const;
    void PopulateSearchItem(const ValueDictionary& cell, const Ref<OtherUser>& found) const;
    void PopulateSelection(const ValueDictionary& cell, int userId, bool isFriend) const;
    static void PopulateGroup(const ValueDictionary& cell, const Ref<UserGroupInfo>& group);

    void RefreshFriends();
    void RefreshSearch();
    void RefreshIncomingRequests();
    // The count that `RefreshList` returns is dropped, as this refresh has no use for it.
    void RefreshOutgoingRequests() { RefreshList(Tab::OutgoingRequests); }
    void WriteQuery();
    void WriteSelection();

    void OnLoadMore(Tab tab);
    void OnAcceptAll();
    void OnToggleSelectCancel();
    void OnToggleSelectDeselectAll();
    void OnToggleSelect(int userId, bool isSelected);
    void OnUnfriendAll();
    void Unfriend();
    void OnUsernameChanged(const std::string& text);
    void OnUsernameSubmit(const std::string& text);

    ViewLayerPair blockListView;
    std::string tabAddress;
    std::string friendListPageAddress;
    std::string requestPageAddress;
    std::string requestSentPageAddress;

    std::array<Page, 3> pages;
    Cells searchCells;
    Ref<UserPreviewCache> userPreviews = New<UserPreviewCache>();

    std::string usernameQuery;
    bool showSearchResults = false;
    // Members are initialised in the order of their declaration, and this initialiser already
    // calls `PageOf`, so `pages` must stay above it.
    AwaitedList friendsOrFound{*this, PageOf(Tab::FriendsAndSearch).contents};
    // Must stay below `friendsOrFound`, from which it is built. The callback is bound to `this`,
    // so it must not run once the dialog is gone.
    PlayerSearch search{friendsOrFound, {this, &FriendsDialogPopulator::RefreshFriends}};

    bool hasFriends = false;
    bool isSelectable = false;
    HashSet<int> selectedUserIds;
};

} // namespace Pellory
