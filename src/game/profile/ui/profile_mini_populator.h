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

/// A player's profile, and the wall there that others write on.
class ProfileMiniPopulator final : public ViewWidgetPopulator {
public:
    static constexpr const char* TABS_KEY = "tabs";
    static constexpr const char* TAB_CONTENT_KEY = "contents";
    static constexpr int TAB_CONTENT_USER_PROFILE_KEY = 0;
    static constexpr int TAB_CONTENT_USER_WALL_KEY = 1;

    static ValueList BuildArgs(int userId) { return {userId}; }
    static ValueList BuildArgs(const Ref<OtherUser>& otherUser);
    static ValueList BuildArgs(const Ref<User>& user) { return {user->userId, user}; }
    /// Offers the way to a place in the city, too.
    static ValueList BuildArgs(const Ref<User>& user, RealmCoordinate coordinate);
    // These two say enough about the player to begin with.
    /// Of the march's owner.
    static ValueList BuildArgs(const March& march);
    /// Of the sender, or of whom an announcement concerns.
    static ValueList BuildArgs(const ChatMessage& message);

    static void Describe(Fields<ProfileMiniPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    /// What a tab's page reads. The tab is added when missing.
    ValueDictionary ContentsOf(int tab) const;
    ValueDictionary Profile() const { return ContentsOf(TAB_CONTENT_USER_PROFILE_KEY); }

    void OnGameUserUpdate();
    void OnBlockedUpdate();
    void OnFollowedUpdate();
    void LoadFriendsCount();
    void OnUnfoldingsUpdate();

    void PopulateUser();
    void LoadOtherUser();
    void PopulateOtherUser();
    void SetStatus(const std::string& message);

    void OnAvatarClicked(const ValueList& args);
    void OnMessage();
    void OnViewGroup();
    void OnManage();
    void OnGoTo();
    void OnGift();
    /// Goes to the player's home, once their record is known.
    void Visit(const Completion<>& onArrived);
    void OnEditAvatar();

    AwaitedList record{*this};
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
    /// Null until they are known.
    Ref<OtherUser> otherUser;
    Ref<User> user;
    RealmCoordinate realmCoordinate = RealmCoordinate::Empty();
    std::optional<ViewHash> manageChildViewHash;
};

} // namespace Pellory
