/*
 * Builds two sets of plain sentences about one player, one from the client's stores and one from
 * the test server's save, so that a test can compare them and read each difference as text. Both
 * functions feed the same collector, which owns the wording, so equal facts give equal lines.
 * ShownTies reads the singleton stores as they stand at the call, so the game user must be loaded
 * and the client must have caught up with the server for the sets to match. SavedTies reads inside
 * a WithState callback and takes nothing but formatted strings out of it.
 */
#include "tests/client/ties.h"

#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/records/chat_message.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/group_role.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/realm/model/realm_store.h"
#include "localserver/groups/crews.h"
#include "localserver/players/profiles.h"
#include "localserver/realm/marches.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

// Both sides take this many messages from the end of their lists, so they stay comparable when it
// changes.
constexpr size_t comparedMessages = 5;

// Lines are compared as formatted text, so a number on one side matches a string on the other if
// both print alike. The set forgets the order of insertion and keeps a repeated line once, so
// neither side has to sort its rows.
class Ties {
public:
    // One line holds all three facts, so a difference in one of them makes the whole line differ.
    void AddSelf(const Value& name, int64_t gifts, int64_t unreadMessages) {
        lines.insert(Format("Is called {0}, has {1} gifts and {2} unread messages", name, gifts, unreadMessages));
    }
    void AddPerson(const char* tie, const Value& id, const Value& name) {
        lines.insert(Format("{0} {1}, {2}", tie, id, name));
    }
    void AddCrew(const Value& id, const Value& name, const Value& role) {
        lines.insert(Format("Is of crew {0}, {1}, as {2}", id, name, role));
    }
    void AddCrewCard(const Value& description, const Value& members) {
        lines.insert(Format("Of a crew of {0} that says: {1}", members, description));
    }
    void AddCrewmate(const Value& id, const Value& name, const Value& role) {
        lines.insert(Format("Has crewmate {0}, {1}, as {2}", id, name, role));
    }
    void AddHome(const Value& x, const Value& y) { lines.insert(Format("Lives at {0}, {1}", x, y)); }
    void AddMarch(const Value& id) { lines.insert(Format("Has march {0}", id)); }
    void AddVisitor(const Value& id) { lines.insert(Format("Expects march {0}", id)); }
    void AddMessage(const Value& id, const Value& message) {
        lines.insert(Format("Hears {0} in the city: {1}", id, message));
    }

    std::set<std::string> lines;
};

// The client holds the role as a plain number, hence the cast of the server's enum value.
bool IsApplicant(const Ref<UserGroupInfo>& crew) {
    return crew->role == static_cast<int>(LocalServer::CrewRole::Applicant);
}

} // namespace

std::set<std::string> ShownTies() {
    Ties ties;
    ties.AddSelf(UserStore::Instance().GetGameUser()->username, GiftStateStore::Instance().numPendingGifts.Val(),
                 PrivateChatStore::Instance().totalUnreadCount.Val());
    for (const auto& [id, other] : RelationshipStore::Instance().followed)
        ties.AddPerson("Follows", id, other->username);
    for (const auto& [id, other] : RelationshipStore::Instance().followers)
        ties.AddPerson("Is followed by", id, other->username);
    for (const auto& [id, other] : BlockStore::Instance().blockedUsers)
        ties.AddPerson("Blocks", id, other->username);

    const GroupStore& crews = GroupStore::Instance();
    if (const Ref<UserGroupInfo>& crew = crews.groupInfo.Val()) {
        ties.AddCrew(crew->groupId, crew->groupName, crew->role);
        // An applicant gets the crew line above, but no roster or card lines even if the stores
        // hold both.
        if (const Ref<GroupMemberInfo>& roster = crews.groupMemberInfo.Val(); roster && !IsApplicant(crew)) {
            for (const Ref<PelloryGroupMember>& member : roster->members)
                ties.AddCrewmate(member->userId, member->username, member->role);
        }
        if (const Ref<Group>& card = crews.group.Val(); card && !IsApplicant(crew))
            ties.AddCrewCard(card->description, card->memberCount);
    }

    const RealmStore& realm = RealmStore::Instance();
    // Without a city site no home line is added. SavedTies adds one unconditionally, so the sets
    // differ until the client knows its city.
    if (const Ref<Site> home = realm.UserCitySite())
        ties.AddHome(home->x, home->y);
    for (const auto& [key, march] : realm.marches) {
        // Ownership is tested first, so the player's own march towards the own city is listed
        // once, as a march and not also as a visitor. SavedTies branches in the same order.
        if (march->OwnedByMe())
            ties.AddMarch(march->objectId);
        else if (march->destinationSiteObjectType == static_cast<int>(SiteType::USER_CITY) &&
                 march->destinationSiteObjectId == UserStore::Instance().UserId())
            ties.AddVisitor(march->objectId);
    }

    const std::vector<Ref<ChatMessage>> messages = ChatStore::Instance().globalMessages.Messages();
    // Subtracting the smaller of size and limit keeps the unsigned index from wrapping: 7 messages
    // start at index 2, while 3 messages start at 0 and are all added.
    for (size_t i = messages.size() - std::min(messages.size(), comparedMessages); i < messages.size(); ++i)
        ties.AddMessage(messages[i]->id, messages[i]->message);
    // A member of a local variable is not moved implicitly on return; without the move the whole
    // set would be copied.
    return std::move(ties.lines);
}

std::set<std::string> SavedTies(LocalServer::TestServer& server, int userId) {
    Ties ties;
    server.WithState([&](LocalServer::State& state) {
        using namespace LocalServer;
        const Player player(state, userId);
        const ValueDictionary& saved = player.Saved();
        ties.AddSelf(saved.Get("user").Get("username"), saved.Get("num_pending_gifts").AsOr(0),
                     saved.Get("private_message_unread_count").AsOr(0));
        // std::pair turns the literals into const char*, so the entries share one type despite
        // their different lengths, as the braced list needs. The tie words must equal those in
        // ShownTies.
        for (const auto& [key, tie] : {std::pair("followed", "Follows"), std::pair("followers", "Is followed by"),
                                       std::pair("blocked_users", "Blocks")}) {
            for (const auto& [id, other] : WithUsers(state, player.Rows(key)).AsDictionary()) {
                // A row whose user comes back null has no name to show and is left out.
                if (!other.IsNull())
                    ties.AddPerson(tie, id, other.Get("username"));
            }
        }
        if (const Value& crew = saved.Get("group_info"); !crew.IsNull())
            ties.AddCrew(crew.Get("group_id"), crew.Get("group_name"), crew.Get("role"));
        // Roster and card depend on CrewIdOf and not on group_info, so the crew line above can
        // stand without them, as it does for an applicant in ShownTies.
        if (const auto crewId = CrewIdOf(player)) {
            for (const Player& member : MembersOf(state, *crewId))
                ties.AddCrewmate(member.Id(), member["user"].Get("username"), RoleOf(member));
            const ValueDictionary card = CrewCard(state, *crewId);
            ties.AddCrewCard(card.Get("description"), card.Get("member_count"));
        }
        const ValueDictionary home = HomeOf(player);
        ties.AddHome(home.At("x"), home.At("y"));
        for (const ValueDictionary& march : AllObjects(state, marchesKind)) {
            if (march.At("owner_user_id") == Value(userId))
                ties.AddMarch(march.At("object_id"));
            else if (DestinationOf(march) == ObjectKey(home))
                ties.AddVisitor(march.At("object_id"));
        }
        const std::vector<Value>& messages =
            ListAt(state.Document("chats", "global_messages"), "global_messages").Items();
        for (size_t i = messages.size() - std::min(messages.size(), comparedMessages); i < messages.size(); ++i)
            ties.AddMessage(messages[i].Get("id"), messages[i].Get("message"));
    });
    return std::move(ties.lines);
}

} // namespace Pellory
