/*
 * Adds dealings with another player to random play. One roll of the dice in DealWith decides
 * whether to open a view about that player, send a call straight to the server, dispatch a march,
 * tap a known button or fall back to the ordinary random action. The choices come from the shared
 * `dice`, so adding or reordering a draw changes everything that a given seed plays afterwards.
 * Notes are printed before the riskier steps and again at the end, so the output shows how far a
 * run came.
 */
#include "tests/launch/random_dealings.h"

#include "game/boot/pellory_application.h"
#include "game/chat/model/relationship_store.h"
#include "game/common/player_facing_errors.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/gift_request.h"
#include "game/groups/records/group.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "net/remote_client.h"
#include "runtime/format.h"
#include "runtime/text.h"
#include "ui/views/view_manager.h"

#include <iostream>

namespace Pellory {
namespace {

/// The labels of buttons that may affect other players.
const HashSet<std::string> dealings{"Accept",   "Accept All", "Add",      "Add Friend",  "Apply",
                                    "Block",    "Buy",        "Cancel",   "Chat",        "Cause Drama",
                                    "Claim",    "Collect",    "Continue", "Create",      "Create a Crew",
                                    "Disband",  "Gift",       "Go",       "Group Drama", "Go Inside",
                                    "Help",     "Help All",   "Hire",     "Help Defend", "Invite",
                                    "Join",     "Leave",      "Manage",   "Members",     "Move Here",
                                    "OK",       "Open",       "Owner",    "Private",     "Rank",
                                    "Recall",   "Reject",     "Save",     "Send",        "Unblock",
                                    "Unfriend", "Use",        "Visit",    "Withdraw",    "Withdraw Request"};

/// Whether this player is a friend. Private messages are only sent to friends, because the client hides conversations
/// with anybody else.
bool IsFriend(int userId) {
    // A player who isn't in `followed` gives null here and counts as no friend.
    const Ref<Relationship> other = RelationshipStore::Instance().followed.Get(userId);
    return other && RelationshipExtension::IsFriend(*other);
}

// Tells whether a march with this intent can aim at the site. Every intent other than IDLE and
// GATHERING is matched with WORLD_PVE, so SendSomebody checks for its three suitable intents
// before it calls this.
bool IsSite(const Site& site, Intent intent) {
    return site.GetSiteType() == (intent == Intent::IDLE        ? SiteType::LOBBY
                                  : intent == Intent::GATHERING ? SiteType::RESOURCE_NODE
                                                                : SiteType::WORLD_PVE);
}

} // namespace

void RandomDealings::DealWith(int other, const Value& home) {
    // During loading or before a login there may be no user and no scene. The other branches need
    // both, so only the ordinary random action is played then, without a note.
    if (!IsAnywhere() || !UserStore::TryInstance() || !UserStore::Instance().UserId())
        return Act();
    // The upper bound is exclusive, so the roll is 0 to 99. The shares are 5% for Approach, 10%
    // for AskForAnything, 5% for SendSomebody, 25% for TapADealing and 55% for Act. A roll of 17,
    // for example, sends somebody.
    const int roll = dice.Range(0, 100);
    if (roll < 5)
        Approach(other, home);
    else if (roll < 15)
        AskForAnything(other);
    else if (roll < 20)
        SendSomebody(other, home);
    else if (roll < 45)
        TapADealing();
    else
        Act();
    // Shows the screen after the action. The notes inside the actions show it before.
    Note("...");
}

void RandomDealings::Note(const std::string& deed) {
    // Long screens are cut to 160 bytes to keep each note on a short line. `std::endl` flushes at
    // once, so the last note is still printed if the game crashes right after it.
    std::cout << Format("{0:F2} {1}: ", clock.Monotonic().TotalSeconds(), deed)
              << Join(player.ShownTexts(), " | ").substr(0, 160) << std::endl;
}

void RandomDealings::Approach(int other, const Value& home) {
    const auto present = [&](const char* view, const char* layer, const ListRef& arguments) {
        Note(view);
        ViewManager::Instance().PresentView({view, layer}, arguments);
    };
    // Draws 0 to 4. Both 3 and 4 reach the default, so the profile opens in two of five cases.
    // Case 0 does nothing unless the other player is a friend.
    switch (dice.Range(0, 5)) {
    case 0:
        if (IsFriend(other))
            present("Social/PrivateChatDialog", "dialog", {other});
        return;
    case 1: return present("Social/FriendsDialog", "dialog", {});
    case 2:
        Note("goes to them");
        return RealmService::OpenMenuForRealmLocation(home.Get("x").As<int>(), home.Get("y").As<int>());
    default: return present("Hud/ProfileMiniPopup", "sub_dialog", {other});
    }
}

void RandomDealings::TapADealing() {
    std::vector<std::string> offered = player.ShownTexts();
    // Keeps duplicates, so a label that is shown three times is three times as likely to be drawn
    // as one that is shown once.
    std::erase_if(offered, [](const std::string& text) { return !dealings.Contains(text); });
    // While the question "Leave Game?" is open, Act presses the back key. Without this check, a
    // listed label such as "Cancel" could be drawn instead.
    if (offered.empty() || player.Sees("Leave Game?"))
        return Act();
    const std::string& chosen = offered[static_cast<size_t>(dice.Range(0, static_cast<int>(offered.size())))];
    // A listed label may be shown but covered, or may be plain text. Such a draw isn't repeated;
    // an ordinary random action takes its place.
    if (!player.CanTap(chosen))
        return Act();
    Note(chosen);
    player.input.Tap(player.Find(chosen));
    // Plays for 0, 0.1 or 0.2 seconds, so the next action may come while the screen is still
    // reacting to this tap.
    PlayInLongFrames(dice.Range(0, 3) * 0.1);
}

void RandomDealings::AskForAnything(int other) {
    const Ref<UserGroupInfo> membership = GroupStore::Instance().groupInfo.Val();
    // Without a crew, group 1 is used, so that the group calls are also sent by somebody who isn't
    // a member.
    const int crew = membership ? membership->groupId : 1;
    const std::string word = Format("w{0}", dice.Range(0, 9));
    // One toss is shared by all the parameters below. If it is true, for instance, the friendship
    // is bidirectional, the role is 2 and the other crew is 1, 2 or 3; otherwise the role is 3 and
    // the crew is 101 to 108.
    const bool coin = dice.Range(0, 2) == 0;
    const DictionaryRef friendship{{"other_user_id", other}, {"bidirectional", coin}};
    const DictionaryRef member{{"group_id", crew}, {"member_id", other}, {"role", coin ? 2 : 3}};
    const DictionaryRef gift{
        {"to_user_id", other}, {"reward_type", 3}, {"reward_id", 101}, {"amount", 1}, {"message", word}};
    const DictionaryRef founding{
        {"name", word},      {"tag", word},        {"use_points", true},      {"language", "en"},
        {"description", ""}, {"allow_join", true}, {"auto_accept_join", coin}};
    const int otherCrew = coin ? dice.Range(1, 4) : dice.Range(101, 109);
    // A call that is listed twice is drawn twice as often. The whole table is built each time, so
    // the dice inside its entries are rolled even if another call is chosen.
    const std::pair<const char*, DictionaryRef> calls[] = {
        {"relationship/add_relationship/", friendship},
        {"relationship/add_relationship/", friendship},
        {"relationship/break_relationship/", friendship},
        {"message/v2/set_blocked_user/", {{"blocked_user_id", other}, {"blocked", dice.Range(0, 4) == 0}}},
        {"message/v2/send_global_message/", {{"message", word}}},
        {"message/v2/send_group_chat/", {{"group_id", crew}, {"message", word}}},
        {"message/post_user_comment/", {{"to_user_id", other}, {"comment", word}}},
        {"private_message/send_private_message/", {{"to_user_id", other}, {"message", word}}},
        {"private_message/send_private_message/", {{"to_user_id", other}, {"message", word}}},
        {"group/create_group/", founding},
        {"group/request_join/", {{"group_id", otherCrew}}},
        {"group/request_join/", {{"group_id", otherCrew}}},
        {"group/leave_group/", {{"group_id", crew}}},
        {"group/accept_join/", member},
        {"group/accept_join/", member},
        {"group/drop_member/", member},
        {"group/set_member_role/", member},
        {"group/change_group_owner/", {{"group_id", crew}, {"new_owner_id", other}}},
        {"group/edit_group/", {{"group_id", crew}, {"description", word}, {"auto_accept_join", coin}}},
        {"group/delete_group/", {{"group_id", crew}}},
        {"group/send_invite/", {{"group_id", crew}, {"to_user_id", other}}},
        {"gift/send_gift_request/", gift},
        {"gift/send_gift_request/", gift},
        {"gift/accept_gifts/", {{"gift_ids", GiftStateStore::Instance().pendingGifts.Keys()}}},
        {"gift/reject_all_from_user/", {{"from_user_id", other}}},
        {"user/consume_rename_token/", {{"item_id", 601}, {"new_name", word}}},
        {"timer/send_timer_helps/", {}},
        {"world/apply_instant_spell", {{"spell_id", 502}, {"target_x", 32}, {"target_y", dice.Range(29, 32)}}},
        // The last two calls of this list move the player to another city, and delete the player's account. When one of
        // them has succeeded, the game must restart.
        {"shard/transfer_user/", {{"counter_unit_id", 504}, {"target_shard_id", dice.Range(1, 4)}}},
        {"account_deletion/request_user_account_deletion/", {}},
    };
    const int drawn = dice.Range(0, static_cast<int>(std::size(calls)));
    const auto& [path, parameters] = calls[drawn];
    // With 30 entries, `drawn` is 0 to 29, and 28 and 29 count as ends. New calls must be inserted
    // before those two, or the wrong calls will restart the game.
    const bool isEnd = drawn + 2 >= std::ssize(calls);
    // Two of three drawn ends are skipped, so a run isn't cut short too often: together they are
    // sent in about one of 45 draws. Private messages are dropped unless the other player is a
    // friend.
    if ((isEnd && dice.Range(0, 3) > 0) || (Contains(path, "private") && !IsFriend(other)))
        return;
    Note(path + Value(parameters).ToString());
    // `isEnd` is captured by value because the answer may arrive after this method has returned. A
    // failed call doesn't restart the game.
    const auto onSuccess = [isEnd](const Value&) {
        if (isEnd)
            PelloryApplication::Restart();
    };
    PelloryApplication::Instance().GetRemoteClient().PerformRemoteCall(Format("game/{0}", path), parameters, onSuccess,
                                                                       GetPlayerFacingFailureCallback(),
                                                                       {.retry = true, .useExistingConnection = true});
    // Waits before the next call. The server may serve two simultaneous calls in any order, and a player can't make two
    // of these calls so quickly.
    PlayInLongFrames(0.1);
}

void RandomDealings::SendSomebody(int other, const Value& home) {
    // SOLO_PVP is listed twice and so has two chances in ten; the other intents have one each.
    const Intent intents[] = {
        Intent::SOLO_PVP,  Intent::SOLO_PVP,         Intent::RALLY_PVP, Intent::DEFENSIVE_REINFORCE,
        Intent::IDLE,      Intent::IDLE_ATTACK,      Intent::SOLO_PVE,  Intent::OFFENSIVE_REINFORCE_PVP_RALLY,
        Intent::GATHERING, Intent::GATHERING_ATTACK,
    };
    const Intent intent = intents[dice.Range(0, static_cast<int>(std::size(intents)))];
    const RealmStore& realm = RealmStore::Instance();
    // The other player's home is the default target. It remains if the loops below find nothing
    // better for this intent.
    MarchOrder order{.targetType = static_cast<int>(SiteType::USER_CITY),
                     .targetId = other,
                     .targetX = home.Get("x").As<int>(),
                     .targetY = home.Get("y").As<int>(),
                     .intent = intent};
    // Replaces the target but leaves the intent and `targetMarchId` as they are.
    const auto aimAt = [&](const Site& site) {
        order.targetType = site.objectType;
        order.targetId = site.objectId;
        order.targetX = site.x;
        order.targetY = site.y;
        order.targetZ = site.z;
    };
    for (const auto& [key, march] : realm.marches) {
        if (march->ownerUserId != other)
            continue;
        // Set for every intent. If the other player has several marches, the last one visited
        // wins.
        order.targetMarchId = march->objectId;
        // There may be no known site at the destination. The two attack intents then keep the
        // target that they had.
        const Ref<Site> site = RealmService::GetSiteAt(march->destinationX, march->destinationY, march->destinationZ);
        if (site && (intent == Intent::IDLE_ATTACK || intent == Intent::GATHERING_ATTACK))
            aimAt(*site);
    }
    // Each suitable site replaces the previous choice with a chance of one in two, so later sites
    // are favoured. With three suitable sites, the last is chosen in 1/2 of the cases, the second
    // in 1/4 and the first in 1/8; in the remaining 1/8 the home stays the target.
    for (const auto& [key, site] : realm.sites) {
        if ((intent == Intent::IDLE || intent == Intent::GATHERING || intent == Intent::SOLO_PVE) &&
            IsSite(*site, intent) && dice.Range(0, 2) == 0)
            aimAt(*site);
    }
    Note(Format("sends somebody for {0}", intent));
    // Only a rally is given a duration; the other intents pass none.
    const auto duration = intent == Intent::RALLY_PVP ? std::optional<uint64_t>(60) : std::nullopt;
    // The resulting march isn't needed here, so the success callback is empty. Failures go to the
    // same handler as in AskForAnything.
    WorldService::SendUserReusableMarch(
        {dice.Range(1, 3)}, order, duration, [](const Ref<UserMarchPacket>&) {}, GetPlayerFacingFailureCallback());
}

} // namespace Pellory
