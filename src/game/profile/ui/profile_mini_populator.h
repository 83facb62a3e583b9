#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/records/user.h"
#include "game/profile/ui/profile_wall.h"
#include "game/realm/records/realm_coordinate.h"
#include "ui/views/view_hash.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct ChatMessage;
struct March;
struct OtherUser;

/// Shows the profile of a player, and the wall where other players write comments.
class ProfileMiniPopulator final : public ViewWidgetPopulator {
public:
    static constexpr const char* TABS_KEY = "tabs";
    static constexpr const char* TAB_CONTENT_KEY = "contents";
    static constexpr int TAB_CONTENT_USER_PROFILE_KEY = 0;
    static constexpr int TAB_CONTENT_USER_WALL_KEY = 1;

    static ListRef BuildArgs(int userId) { return {userId}; }
    static ListRef BuildArgs(const Ref<OtherUser>& otherUser);
    static ListRef BuildArgs(const Ref<User>& user) { return {user->userId, user}; }
    /// Returns arguments with which the view has a button that shows `coordinate` in the city.
    static ListRef BuildArgs(const Ref<User>& user, RealmCoordinate coordinate);
    // The next two functions return arguments that contain the player's name and avatar. The view shows them until it
    // has received the profile.

    /// Returns the arguments for the profile of the march's owner.
    static ListRef BuildArgs(const March& march);
    /// Returns the arguments for the profile of the message's sender or, if the message is an announcement, of the
    /// player whom it is about.
    static ListRef BuildArgs(const ChatMessage& message);

    static void Describe(Fields<ProfileMiniPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    /// Returns the widget data for the contents of the tab. Adds the tab if it is missing.
    DictionaryRef GetOrAddTabContents(int tab) const;
    DictionaryRef ProfileWidgetData() const { return GetOrAddTabContents(TAB_CONTENT_USER_PROFILE_KEY); }
    DictionaryRef WallWidgetData() const { return GetOrAddTabContents(TAB_CONTENT_USER_WALL_KEY); }

    void OnGameUserUpdate();
    void OnBlockedUpdate();
    void OnFollowedUpdate();
    void LoadFriendsCount();
    void OnUnfoldingsUpdate();

    void PopulateUser();
    void LoadFullProfile();
    void PopulateFullProfile();
    void LoadStatusMessage();
    void SetStatusMessage(const std::string& message);

    void OnAvatarClicked(const ListRef& args);
    void OnMessage();
    void OnViewGroup();
    void OnManage();
    void OnGoTo();
    void OnGift();
    /// Visits the home of the player whom the profile shows. Does nothing if `fullProfile` hasn't been received yet.
    void VisitHome(const Completion<>& onArrived);
    void OnEditAvatar();

    AwaitedList profileRequest{*this};
    ProfileWall wall;
    ViewLayerPair avatarSelectionView;
    ViewLayerPair nameEditPopupView;
    ViewLayerPair statusEditPopupView;
    ViewLayerPair groupView;
    ViewLayerPair privateChatView;
    ViewLayerPair manageMenuChildView;
    ViewLayerPair profileMiniView;
    ViewLayerPair chooseGiftView;

    bool isOwnUser = false;
    bool isFriend = false;
    std::string currentStatusMessage;
    int userId = 0;
    /// Null until the client has received the profile.
    Ref<OtherUser> fullProfile;
    Ref<User> user;
    RealmCoordinate realmCoordinate = RealmCoordinate::Empty();
    std::optional<ViewHash> manageChildViewHash;
};

} // namespace Pellory
