/*
 * Fills the three tabs of the friends dialog from `RelationshipStore`. Changes of relationships,
 * blocked users or user previews refresh the tabs they concern, and the buttons change either the
 * server's data or local state such as the search and the selection. The tab with the friends has
 * two modes, and `RefreshFriends` is the one place that chooses between them and then updates what
 * depends on the choice. Lists that come from the store share `RefreshList`, which shows them in
 * pages. Cells are kept by user id and filled again on each refresh.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/relationship_api.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/friend_list_populator.h"
#include "game/chat/ui/friends/relationship_widget_data_factory.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/player_search.h"
#include "game/common/ui/user_preview_cache.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/core/records/user_preview.h"
#include "game/groups/records/group.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "runtime/fields.h"
#include "runtime/hash_set.h"
#include "ui/views/view_manager.h"

#include <array>

namespace Pellory {
namespace {

/// Lists the player's friends on one tab, and the incoming and outgoing friend requests on two others. On the tab with
/// the friends, the player can also search for other players by name, and unfriend several friends at once.
class FriendsDialogPopulator final : public FriendListPopulator<TabMetricsViewPopulator> {
public:
    // The values are indexes into `pages`, so a new tab needs a larger array and its own call of
    // `AddTab`, in the same order.
    enum class Tab { FriendsAndSearch, IncomingRequests, OutgoingRequests };

    // Also the step by which "load more" extends a list, so 0, 1 and 2 clicks allow 100, 200 and
    // 300 entries.
    static constexpr int RELATIONSHIPS_PER_PAGE = 100;

    static void Describe(Fields<FriendsDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    /// Maps user ids to the widget data of their cells, which is reused when the list is refreshed.
    using Cells = Dictionary<int, DictionaryRef>;

    /// The state of one tab.
    struct Page {
        // Null until `AddTab` has run, so no list can be refreshed before that.
        Ref<TabWidgetDataHelper> tabHelper;
        // Shared with `tabHelper`, so values written here reach the tab.
        DictionaryRef contents;
        // The key in `contents` that tells whether the whole list is empty.
        const char* isEmptyKey = nullptr;
        // Is never reset, so a refresh keeps the list as long as the player has made it.
        int timesLoadedMore = 0;
        Cells cells;
    };

    Page& PageOf(Tab tab) { return pages.at(static_cast<size_t>(tab)); }
    // Must run once for each tab before populating starts, because it creates the helper that the
    // refreshes use.
    void AddTab(Tab tab, const LocalizedString& title, const std::string& pageAddress, const char* listKey,
                const char* isEmptyKey);

    static const RelationshipStore::Relationships& RelationshipsOf(Tab tab);
    static bool IsListed(Tab tab, const Relationship& relationship);
    static std::vector<int> ListedUserIds(Tab tab);
    // Whether all friends are selected, including those beyond the loaded pages.
    bool AreAllSelected() const;

    int RefreshList(Tab tab);
    void PopulateItem(const DictionaryRef& cell, Tab tab, const Ref<Relationship>& relationship) const;
    void PopulateSearchItem(const DictionaryRef& cell, const Ref<OtherUser>& found) const;
    void PopulateSelection(const DictionaryRef& cell, int userId, bool isFriend) const;
    static void PopulateGroup(const DictionaryRef& cell, const Ref<UserGroupInfo>& group);

    void RefreshFriends();
    /// Lists the results of the search. Returns whether any of them is a friend.
    bool RefreshSearch();
    void RefreshIncomingRequests();
    void RefreshOutgoingRequests() { RefreshList(Tab::OutgoingRequests); }
    void PopulateSearchField();
    void PopulateSelectionButtons();

    void OnLoadMore(Tab tab);
    void OnAcceptAll();
    void OnToggleSelectionMode();
    void OnToggleAllFriends();
    void OnToggleFriend(int userId, bool isSelected);
    void OnUnfriendSelected();
    void UnfriendSelected();
    void OnUsernameChanged(const std::string& text);
    void OnUsernameSubmit(const std::string& text);

    ViewLayerPair blockListView;
    std::string tabAddress;
    std::string friendListPageAddress;
    std::string requestPageAddress;
    std::string requestSentPageAddress;

    // Must stay declared before `friendListStatus`, whose initializer takes the contents of the
    // first page.
    std::array<Page, 3> pages;
    // Separate from the cells of the pages, because `PopulateSearchItem` and `PopulateItem` write
    // different keys, and a shared cell would keep values from the other mode.
    Cells searchCells;
    // Supplies the groups for cells made from relationships. Search results bring their own.
    Ref<UserPreviewCache> previewCache = New<UserPreviewCache>();

    // The text in the search field, which may not have been submitted yet.
    std::string usernameQuery;
    // True from the submission of a name until an empty one is submitted. Typing alone doesn't
    // change it.
    bool showSearchResults = false;
    AwaitedList friendListStatus{*this, PageOf(Tab::FriendsAndSearch).contents};
    // Must stay declared after `friendListStatus`, which its initializer passes on. It calls
    // `RefreshFriends` when its results change.
    PlayerSearch search{friendListStatus, {this, &FriendsDialogPopulator::RefreshFriends}};

    // Whether the list, in its current mode, contains a friend. Decides if the buttons for
    // unfriending several friends are shown.
    bool areFriendsListed = false;
    bool isSelecting = false;
    // Can include friends who aren't in the current search results or loaded pages.
    // `RefreshFriends` removes those who are no longer friends.
    HashSet<int> selectedUserIds;
};

} // namespace

void FriendsDialogPopulator::Describe(Fields<FriendsDialogPopulator>& fields) {
    using Self = FriendsDialogPopulator;
    fields.Inherit<FriendListPopulator<TabMetricsViewPopulator>>()
        .Add("blockListView", &Self::blockListView)
        .Add("tabAddress", &Self::tabAddress)
        .Add("friendListPageAddress", &Self::friendListPageAddress)
        .Add("requestPageAddress", &Self::requestPageAddress)
        .Add("requestSentPageAddress", &Self::requestSentPageAddress);
}

void FriendsDialogPopulator::RuntimeInitialize() {
    using Self = FriendsDialogPopulator;
    // The base class registers the buttons that all lists of friends share, such as `on_accept`
    // and `on_chat`.
    FriendListPopulator::RuntimeInitialize();
    AddCallback("on_load_more", &Self::OnLoadMore);
    AddCallback("on_block_list", [this] { ViewManager::Instance().PresentView(blockListView); });
    AddCallback("on_accept_all", &Self::OnAcceptAll);
    AddCallback("on_reject", [](int userId) {
        RelationshipAPI::RejectRelationship(userId, /*success=*/{}, GetPlayerFacingFailureCallback(), /*retry=*/true);
    });
    AddCallback("on_toggle_select_cancel", &Self::OnToggleSelectionMode);
    AddCallback("on_toggle_select_deselect_all", &Self::OnToggleAllFriends);
    AddCallback("on_toggle_select", &Self::OnToggleFriend);
    AddCallback("on_unfriend_all", &Self::OnUnfriendSelected);
    // Clearing the field counts as submitting an empty name, which also ends a search.
    AddCallback("on_username_clear", [this] { OnUsernameSubmit(""); });
    AddCallback("on_username_changed", &Self::OnUsernameChanged);
    AddCallback("on_username_submit", &Self::OnUsernameSubmit);

    AddTab(Tab::FriendsAndSearch, "Friends", friendListPageAddress, "friend_list", "has_no_friend");
    AddTab(Tab::IncomingRequests, "Requests", requestPageAddress, "request_list", "has_no_request");
    AddTab(Tab::OutgoingRequests, "Requests Sent", requestSentPageAddress, "pending_request_list",
           "has_no_pending_request");
    // The order of `pages` becomes the order of the tabs, and must agree with `Tab`, because
    // `starting_tab` is one of its values.
    const ListRef tabs;
    for (const Page& page : pages)
        tabs.Add(page.tabHelper->GetWidgetData());
    SetTabs(tabs);
    // Opens the dialog on the incoming requests if there are any, because the badge and the toast that lead here are
    // about these requests.
    widgetData["starting_tab"] =
        ListedUserIds(Tab::IncomingRequests).empty() ? Tab::FriendsAndSearch : Tab::IncomingRequests;
}

void FriendsDialogPopulator::AddTab(Tab tab, const LocalizedString& title, const std::string& pageAddress,
                                    const char* listKey, const char* isEmptyKey) {
    Page& page = PageOf(tab);
    page.isEmptyKey = isEmptyKey;
    // The helper gets the dictionary of the page itself, so the refreshes can later write further
    // keys, such as `request_amount_number`, straight into `contents`.
    page.tabHelper = New<TabWidgetDataHelper>(title, TabOptions{.pageAddress = pageAddress,
                                                                .tabAddress = tabAddress,
                                                                .listKey = listKey,
                                                                .badgeKey = "amount",
                                                                .contents = page.contents});
}

void FriendsDialogPopulator::StartRuntimePopulating() {
    using Self = FriendsDialogPopulator;
    FriendListPopulator::StartRuntimePopulating();
    PageOf(Tab::FriendsAndSearch).contents["is_gifting_visible"] = GiftService::IsGiftingVisible();
    RelationshipStore& relationships = RelationshipStore::Instance();
    auto& blockedUsers = BlockStore::Instance().blockedUsers;
    // Each list is filled at once, and again when one of the named collections changes. The
    // previews are among them because they arrive later than the relationships and bring the names
    // of the groups.
    CallNowAndOnChange(&Self::RefreshIncomingRequests, relationships.followers, blockedUsers,
                       previewCache->userPreviews);
    // `blockedUsers` matters here for the search results, whose cells show whether a player is
    // blocked.
    CallNowAndOnChange(&Self::RefreshFriends, relationships.followed, relationships.onlineFriendIds, blockedUsers,
                       previewCache->userPreviews);
    CallNowAndOnChange(&Self::RefreshOutgoingRequests, relationships.followed, previewCache->userPreviews);
}

// `relationship` is one of `RelationshipsOf(tab)`. For the incoming requests, these are the player's followers.
bool FriendsDialogPopulator::IsListed(Tab tab, const Relationship& relationship) {
    switch (tab) {
    case Tab::FriendsAndSearch: return RelationshipExtension::IsFriend(relationship);
    case Tab::IncomingRequests:
        // A follower whom the player has also befriended is a friend and no longer a request.
        // Blocked followers are left out, so "accept all" doesn't add them either.
        return !RelationshipExtension::IsFriend(relationship) && !RelationshipExtension::IsBlocked(relationship);
    case Tab::OutgoingRequests: return RelationshipExtension::HasOutgoingFriendRequest(relationship);
    }
    // Reached only by a value that isn't one of the enumerators.
    return false;
}

// Incoming requests come from those who follow the player. Friends and outgoing requests both come
// from those whom the player follows, and `IsListed` tells the two apart.
const RelationshipStore::Relationships& FriendsDialogPopulator::RelationshipsOf(Tab tab) {
    const RelationshipStore& store = RelationshipStore::Instance();
    return tab == Tab::IncomingRequests ? store.followers : store.followed;
}

// Returns the ids of all pages, in the order in which the store's dictionary yields them. It reads
// only the store, so `RuntimeInitialize` can call it before a list has been filled.
std::vector<int> FriendsDialogPopulator::ListedUserIds(Tab tab) {
    std::vector<int> userIds;
    for (const auto& [userId, relationship] : RelationshipsOf(tab)) {
        if (IsListed(tab, *relationship))
            userIds.push_back(userId);
    }
    return userIds;
}

// Returns the total number of entries, of which the list may show only the first ones.
int FriendsDialogPopulator::RefreshList(Tab tab) {
    Page& page = PageOf(tab);
    std::vector<int> userIds = ListedUserIds(tab);
    // Taken before the list is cut, so that the badge and the return value count all entries.
    const auto count = std::ssize(userIds);
    // With 250 entries, the first refresh shows 100 and a `load_more` cell. After one click the
    // limit is 200 and the cell stays; after two it is 300, so all 250 appear without it.
    const int limit = (page.timesLoadedMore + 1) * RELATIONSHIPS_PER_PAGE;
    if (count > limit)
        userIds.resize(static_cast<size_t>(limit));

    page.tabHelper->ClearContentList();
    for (const int userId : userIds) {
        // Creates the cell when the user is listed for the first time, and returns the same
        // dictionary on later refreshes.
        const DictionaryRef cell = page.cells[userId];
        PopulateItem(cell, tab, RelationshipsOf(tab).At(userId));
        page.tabHelper->AddContentListItem(cell);
    }
    // `count` is the length before the cut. `userIds` can't be used here, because it no longer
    // exceeds the limit.
    if (count > limit)
        page.tabHelper->AddContentListItem(
            DictionaryRef{{"cell_identifier", "load_more"}, {"load_more_params", ListRef{tab}}});
    page.tabHelper->SetTabBadgeCount(static_cast<int>(count));
    page.contents[page.isEmptyKey] = count == 0;
    // Asks only for the users that are shown, since `userIds` has been cut. Previews that arrive
    // change `userPreviews`, which `StartRuntimePopulating` observes, so the list is then filled
    // again.
    previewCache->FetchOtherUsersIfNeeded(userIds);
    return static_cast<int>(count);
}

void FriendsDialogPopulator::PopulateItem(const DictionaryRef& cell, Tab tab,
                                          const Ref<Relationship>& relationship) const {
    const int userId = relationship->userId;
    if (tab == Tab::FriendsAndSearch) {
        RelationshipWidgetDataFactory::PopulateFriendWidgetData(cell, relationship);
        cell["is_online"] = RelationshipExtension::IsOnline(*relationship);
        PopulateSelection(cell, userId, /*isFriend=*/true);
    } else {
        RelationshipWidgetDataFactory::PopulateBaseRelationshipWidgetData(cell, relationship);
        // Both tabs with requests get all three parameters, and each button uses the one that
        // belongs to it.
        for (const char* key : {"on_accept_params", "on_reject_params", "on_cancel_params"})
            cell[key] = ListRef{userId};
    }
    // The preview may not have arrived yet. The cell then shows no group until the next refresh.
    const Ref<UserPreview> preview = previewCache->userPreviews.Get(userId);
    PopulateGroup(cell, preview ? preview->groupInfo : nullptr);
}

void FriendsDialogPopulator::PopulateSearchItem(const DictionaryRef& cell, const Ref<OtherUser>& found) const {
    const User& user = *found->user;
    // Null if the player doesn't follow the user. Friendship, a sent request and the online state
    // then all read as false.
    const Ref<Relationship> relationship = RelationshipStore::Instance().followed.Get(user.userId);
    const bool isFriend = relationship && RelationshipExtension::IsFriend(*relationship);
    cell["data_identifier"] = user.userId;
    // The context is the whole `OtherUser`, one of the two types that
    // `FriendListPopulator::OnAvatarClicked` accepts.
    cell["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(user.avatarId, /*context=*/found);
    cell["name_text"] = user.username;
    cell["is_sent_request"] = relationship && RelationshipExtension::HasOutgoingFriendRequest(*relationship);
    cell["is_friend"] = isFriend;
    cell["is_online"] = relationship && RelationshipExtension::IsOnline(*relationship);
    cell["is_blocked"] = BlockStoreUtils::IsBlockedUser(user.userId);
    RelationshipWidgetDataFactory::PopulateFriendParams(cell, user.userId);
    PopulateSelection(cell, user.userId, isFriend);
    PopulateGroup(cell, found->groupInfo);
}

// Writes both keys even without a group, because the cell may still hold the group from an earlier
// refresh.
void FriendsDialogPopulator::PopulateGroup(const DictionaryRef& cell, const Ref<UserGroupInfo>& group) {
    cell["has_group"] = group != nullptr;
    cell["group_text"] = group ? group->groupName : "";
}

void FriendsDialogPopulator::PopulateSelection(const DictionaryRef& cell, int userId, bool isFriend) const {
    // Only friends can be selected, so other players among the search results get no checkbox,
    // even in selection mode.
    cell["is_selectable"] = isFriend && isSelecting;
    cell["is_selected"] = isFriend && selectedUserIds.Contains(userId);
    // Holds only the id. The second argument of `OnToggleFriend`, the new state, has to come from
    // the widget.
    cell["on_toggle_select_params"] = ListRef{userId};
}

// Refreshes the first tab in its current mode. The order matters: the selection is cleaned up
// before the cells read it, and `areFriendsListed` is set before `PopulateSelectionButtons` uses
// it.
void FriendsDialogPopulator::RefreshFriends() {
    // Deselects players who are no longer friends, because they can't be unfriended.
    selectedUserIds.RemoveWhere([](int userId) {
        const Ref<Relationship> relationship = RelationshipStore::Instance().followed.Get(userId);
        return !relationship || !RelationshipExtension::IsFriend(*relationship);
    });
    if (showSearchResults) {
        const bool hasFoundFriend = RefreshSearch();
        areFriendsListed = hasFoundFriend;
        // In this mode, empty means that the search has found nobody, however many friends the
        // player has.
        friendListStatus.SetIsEmpty(search.Found().empty());
    } else {
        const int friendCount = RefreshList(Tab::FriendsAndSearch);
        areFriendsListed = friendCount > 0;
        friendListStatus.SetIsEmpty(friendCount == 0);
    }
    PopulateSearchField();
    PopulateSelectionButtons();
    SetDirty();
}

// Shows all results at once, without the paging of `RefreshList`.
bool FriendsDialogPopulator::RefreshSearch() {
    const Page& page = PageOf(Tab::FriendsAndSearch);
    page.tabHelper->ClearContentList();
    bool hasFoundFriend = false;
    for (const Ref<OtherUser>& found : search.Found()) {
        const DictionaryRef cell = searchCells[found->user->userId];
        PopulateSearchItem(cell, found);
        // Reads back what `PopulateSearchItem` has just written, so it must come after that call.
        // One friend among the results is enough for a true result.
        hasFoundFriend |= cell["is_friend"].As<bool>();
        page.tabHelper->AddContentListItem(cell);
    }
    // The badge only counts while the tab lists the player's friends.
    page.tabHelper->SetTabBadgeCount(0);
    // This key is true if the player's list of friends is empty, but not if a search finds nobody.
    page.contents[page.isEmptyKey] = false;
    return hasFoundFriend;
}

void FriendsDialogPopulator::RefreshIncomingRequests() {
    // The number in the tab's contents is the total, like the badge, and not the number of rows
    // shown.
    PageOf(Tab::IncomingRequests).contents["request_amount_number"] = RefreshList(Tab::IncomingRequests);
}

void FriendsDialogPopulator::PopulateSearchField() {
    const DictionaryRef& contents = PageOf(Tab::FriendsAndSearch).contents;
    // Writes the stored query back, so a refresh of the list doesn't lose text that the player has
    // typed but not submitted.
    contents["current_username"] = usernameQuery;
    contents["has_username"] = !usernameQuery.empty();
    SetDirty();
}

// Must run after each change of the selection, the mode or the listed friends. The handlers don't
// call it directly, but through `RefreshFriends`.
void FriendsDialogPopulator::PopulateSelectionButtons() {
    const DictionaryRef& contents = PageOf(Tab::FriendsAndSearch).contents;
    const int count = selectedUserIds.Count();
    contents["show_mass_delete_friends"] = areFriendsListed;
    contents["show_mass_select_buttons"] = isSelecting;
    contents["select_cancel_text"] = LocalizedString(isSelecting ? "Cancel" : "Select");
    // Without friends, 0 selected equals 0 listed and counts as all selected, but then
    // `areFriendsListed` is false as well.
    contents["select_deselect_all_text"] = LocalizedString(AreAllSelected() ? "Deselect All" : "Select All");
    contents["selected_count"] = count;
    // Three selected friends give "Unfriend (3)" in English.
    contents["unfriend_text"] = Format(LocalizedString("Unfriend ({0})"), count);
}

bool FriendsDialogPopulator::AreAllSelected() const {
    // Comparing the numbers is enough, because `RefreshFriends` keeps only friends in the
    // selection. With 150 friends, the 100 on the first page aren't all of them.
    return selectedUserIds.Count() == std::ssize(ListedUserIds(Tab::FriendsAndSearch));
}

// `tab` comes from the `load_more_params` of the clicked cell.
void FriendsDialogPopulator::OnLoadMore(Tab tab) {
    ++PageOf(tab).timesLoadedMore;
    // The first tab goes through `RefreshFriends`, so that the current mode is respected. For the
    // requests `RefreshList` is enough, since loading more doesn't change their total.
    if (tab == Tab::FriendsAndSearch)
        RefreshFriends();
    else
        RefreshList(tab);
    SetDirty();
}

void FriendsDialogPopulator::OnAcceptAll() {
    // Accepts every request, also those beyond the loaded pages: with 130 requests, all 130 ids
    // are sent in one call. Nothing is sent if there are none.
    if (const std::vector<int> userIds = ListedUserIds(Tab::IncomingRequests); !userIds.empty())
        RelationshipAPI::AddRelationships(userIds, /*success=*/{}, GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void FriendsDialogPopulator::OnToggleSelectionMode() {
    isSelecting = !isSelecting;
    // Leaving the mode drops the selection, so the next one starts with nobody selected.
    if (!isSelecting)
        selectedUserIds.Clear();
    RefreshFriends();
}

// Works on all friends, even if the list shows only the first page or the results of a search. If
// just some are selected, it selects the rest.
void FriendsDialogPopulator::OnToggleAllFriends() {
    if (AreAllSelected())
        selectedUserIds.Clear();
    else
        selectedUserIds.AddAll(ListedUserIds(Tab::FriendsAndSearch));
    RefreshFriends();
}

void FriendsDialogPopulator::OnToggleFriend(int userId, bool isSelected) {
    // `Add` and `Remove` tell whether the set has changed. A toggle that reports the state it
    // already has therefore doesn't rebuild the list.
    const bool hasChanged = isSelected ? selectedUserIds.Add(userId) : selectedUserIds.Remove(userId);
    if (hasChanged)
        RefreshFriends();
}

void FriendsDialogPopulator::OnUnfriendSelected() {
    const int count = selectedUserIds.Count();
    if (count == 0)
        return;
    // The singular and the plural are two separate texts to localize, and `Format` puts the count
    // into either.
    const LocalizedString question =
        count == 1 ? "Are you sure you want to unfriend {0} friend?" : "Are you sure you want to unfriend {0} friends?";
    // Nothing is sent unless the player confirms, and `isDestructive` marks the question as one
    // about a loss.
    ConfirmationPopupController::Instance().Show(
        LocalizedString("Are you sure?"), Format(question, count), {this, &FriendsDialogPopulator::UnfriendSelected},
        LocalizedString("Yes"), LocalizedString("No"), {.isDestructive = true});
}

// Reads the selection when the player confirms, so someone who stopped being a friend while the
// popup was open may already be gone from it.
void FriendsDialogPopulator::UnfriendSelected() {
    const auto onSuccess = [this](const Value&) {
        // Clears the selection only after a success. If the call fails, the same friends stay
        // selected and the player can try again.
        selectedUserIds.Clear();
        RefreshFriends();
    };
    RelationshipAPI::BreakRelationships(selectedUserIds.ToVector(), /*bidirectional=*/true, {this, onSuccess},
                                        GetPlayerFacingFailureCallback(), /*retry=*/true);
}

// Typing only stores the text and, while results are shown, notifies the search. The first search
// has to be submitted.
void FriendsDialogPopulator::OnUsernameChanged(const std::string& text) {
    usernameQuery = text;
    if (showSearchResults)
        search.OnNameChanged();
    PopulateSearchField();
}

void FriendsDialogPopulator::OnUsernameSubmit(const std::string& text) {
    // Runs while `showSearchResults` still has its old value, so the search is notified only if
    // results were already shown.
    OnUsernameChanged(text);
    // Must be set before `Clear`, whose refresh chooses between friends and results by this flag.
    const bool wasSearching = std::exchange(showSearchResults, !text.empty());
    // When the player begins or ends searching, `Clear` refreshes the list at once. But if one search follows another,
    // the old results stay until the new ones arrive.
    const bool isNextSearch = wasSearching && showSearchResults;
    // From no search to "ann", the list is cleared and then searched. From "ann" to "bob" it is
    // only searched. From "bob" to an empty name it is only cleared, which brings back the
    // friends.
    if (!isNextSearch)
        search.Clear();
    if (showSearchResults)
        search.Search(text);
}

const Registration friendsDialogPopulator([](TypeRegistry& types) { types.Add<FriendsDialogPopulator>(); });

} // namespace Pellory
