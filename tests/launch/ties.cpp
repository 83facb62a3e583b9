/*
 * Describes one player's ties to others as a set of sentences, once from the client's stores and
 * once from the server's saved state. Both sides feed the same class, which owns the wording, so
 * equal facts become equal strings and a plain comparison of the sets shows what differs. Nothing
 * here changes the game's state. Whoever adds a kind of tie on one side has to add it on the other
 * too, under the same conditions.
 */
#include "tests/launch/ties.h"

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

// Both sides list at most this many of the latest messages in a channel, so that histories of
// different lengths can still be compared.
constexpr size_t comparedMessages = 5;

// Collects the sentences. Most parameters are a `Value`, which takes a typed field of the client
// as well as a saved JSON value, so that both pass through the same formatting.
class Ties {
public:
    void AddSelf(const Value& name, int64_t gifts, int64_t unreadMessages) {
        lines.insert(Format("Is called {0}, has {1} gifts and {2} unread messages", name, gifts, unreadMessages));
    }
    void AddPerson(const char* tie, const Value& id, const Value& name) {
        lines.insert(Format("{0} {1}, {2}", tie, id, name));
    }
    void AddCrew(const Value& id, const Value& name, const Value& role) {
        lines.insert(Format("Is of crew {0}, {1}, as {2}", id, name, role));
    }
    void AddCrewmate(const Value& id, const Value& name, const Value& role) {
        lines.insert(Format("Has crewmate {0}, {1}, as {2}", id, name, role));
    }
    void AddHome(const Value& x, const Value& y) { lines.insert(Format("Lives at {0}, {1}", x, y)); }
    void AddMarch(const Value& id) { lines.insert(Format("Has march {0}", id)); }
    void AddVisitor(const Value& id) { lines.insert(Format("Expects march {0}", id)); }
    void AddMessage(const char* place, const Value& id, const Value& message) {
        lines.insert(Format("Hears {0} in the {1}: {2}", id, place, message));
    }
    void AddLastWord(const Value& otherId, const Value& message) {
        lines.insert(Format("Last word with {0}: {1}", otherId, message));
    }

    // A set, because the client and the server may go through their rows in different orders.
    // Equal sentences count once.
    std::set<std::string> lines;
};

/// Adds the latest messages of a channel, as the client shows them.
void AddShownMessages(Ties& ties, const char* place, const ChatChannel& channel) {
    const std::vector<Ref<ChatMessage>> messages = channel.Messages();
    // The subtraction is unsigned, so the minimum keeps it from wrapping around. With 8 messages
    // the loop runs from 3 to 7, with 3 messages it starts at 0, and with none it doesn't run.
    for (size_t i = messages.size() - std::min(messages.size(), comparedMessages); i < messages.size(); ++i)
        ties.AddMessage(place, messages[i]->id, messages[i]->message);
}

void AddSavedMessages(Ties& ties, const char* place, LocalServer::State& state, const std::string& chat,
                      const char* key) {
    // A chat that has no document yet counts as one without messages, and adds no sentences.
    const auto found = state.Find("chats", chat);
    const std::vector<Value> messages = found ? found->Get(key).AsOrDefault<ListRef>().Items() : std::vector<Value>();
    for (size_t i = messages.size() - std::min(messages.size(), comparedMessages); i < messages.size(); ++i)
        ties.AddMessage(place, messages[i].Get("id"), messages[i].Get("message"));
}

// Applicants have a crew in `groupInfo` too, but with a role that says they are still waiting to
// be let in.
bool IsApplicant(const Ref<UserGroupInfo>& crew) {
    return crew->role == static_cast<int>(LocalServer::CrewRole::Applicant);
}

} // namespace

std::set<std::string> ShownTies() {
    Ties ties;
    // Numbers come first as in `SavedTies`: pending gifts, then unread messages.
    ties.AddSelf(UserStore::Instance().GetGameUser()->username, GiftStateStore::Instance().numPendingGifts.Val(),
                 PrivateChatStore::Instance().totalUnreadCount.Val());
    for (const auto& [id, other] : RelationshipStore::Instance().followed) {
        ties.AddPerson("Follows", id, other->username);
        const Ref<PrivateMessage> lastWord = PrivateChatStore::Instance().previewsByUser.Get(id);
        // A preview may exist for somebody who is followed but is no friend. It is left out, as
        // `SavedTies` leaves out conversations with people who don't follow back.
        if (lastWord && RelationshipExtension::IsFriend(*other))
            ties.AddLastWord(id, lastWord->message);
    }
    for (const auto& [id, other] : RelationshipStore::Instance().followers)
        ties.AddPerson("Is followed by", id, other->username);
    for (const auto& [id, other] : BlockStore::Instance().blockedUsers)
        ties.AddPerson("Blocks", id, other->username);

    const GroupStore& crews = GroupStore::Instance();
    if (const Ref<UserGroupInfo>& crew = crews.groupInfo.Val()) {
        ties.AddCrew(crew->groupId, crew->groupName, crew->role);
        // The roster may be null, in which case only the crew itself is listed. The same goes for
        // an applicant, who gets a sentence about the crew but none about crewmates.
        if (const Ref<GroupMemberInfo>& roster = crews.groupMemberInfo.Val(); roster && !IsApplicant(crew)) {
            for (const Ref<PelloryGroupMember>& member : roster->members)
                ties.AddCrewmate(member->userId, member->username, member->role);
        }
    }

    const RealmStore& realm = RealmStore::Instance();
    if (const Ref<Site> home = realm.UserCitySite())
        ties.AddHome(home->x, home->y);
    for (const auto& [key, march] : realm.marches) {
        // The player's own marches are sorted out first, so that one on its way to the player's
        // own city isn't also listed as a visitor.
        if (march->OwnedByMe())
            ties.AddMarch(march->objectId);
        else if (march->destinationSiteObjectType == static_cast<int>(SiteType::USER_CITY) &&
                 march->destinationSiteObjectId == UserStore::Instance().UserId())
            ties.AddVisitor(march->objectId);
    }

    AddShownMessages(ties, "city", ChatStore::Instance().globalMessages);
    AddShownMessages(ties, "crew", ChatStore::Instance().groupChats);
    // A member of a local variable isn't moved by a plain return, so without `std::move` the whole
    // set would be copied.
    return std::move(ties.lines);
}

std::set<std::string> SavedTies(LocalServer::TestServer& server, int userId) {
    Ties ties;
    // The saved state is read within a single action, so that all the sentences describe the same
    // moment.
    server.WithState([&](LocalServer::State& state) {
        using namespace LocalServer;
        const Player player(state, userId);
        const DictionaryRef& saved = player.Saved();
        // Counters that have not been saved yet count as 0, which is the number the sentence
        // needs.
        ties.AddSelf(saved.Get("user").Get("username"), saved.Get("num_pending_gifts").AsOr(0),
                     saved.Get("private_message_unread_count").AsOr(0));
        // These words must match those in `ShownTies` letter for letter, because they become part
        // of the compared sentences.
        for (const auto& [key, tie] : {std::pair("followed", "Follows"), std::pair("followers", "Is followed by"),
                                       std::pair("blocked_users", "Blocks")}) {
            for (const auto& [id, other] : RowsWithUsers(state, player.Rows(key)).AsDictionary()) {
                // A row whose user can't be found is null here and is passed over.
                if (!other.IsNull())
                    ties.AddPerson(tie, id, other.Get("username"));
            }
        }
        if (const Value& crew = saved.Get("group_info"); !crew.IsNull())
            ties.AddCrew(crew.Get("group_id"), crew.Get("group_name"), crew.Get("role"));
        if (const auto crewId = CrewIdOf(player)) {
            for (const Player& member : MembersOf(state, *crewId))
                ties.AddCrewmate(member.Id(), member["user"].Get("username"), RoleOf(member));
        }
        // There may be no home: the server removes it soon after its owner has deleted their account, while the client
        // may still be waiting for the answer.
        const auto home = FindObject(state, sitesKind, {LocalServer::SiteType::Home, userId});
        if (home)
            ties.AddHome(home->At("x"), home->At("y"));
        for (const DictionaryRef& march : AllObjects(state, marchesKind)) {
            // Takes the cases in the same order as `ShownTies`: own marches first, then those that
            // are heading for the home. Without a home there are no visitors, and `home` has to be
            // tested before it is dereferenced.
            if (march.At("owner_user_id") == Value(userId))
                ties.AddMarch(march.At("object_id"));
            else if (home && DestinationOf(march) == ObjectKey(*home) && march.At("world_id") == home->At("world_id"))
                ties.AddVisitor(march.At("object_id"));
        }
        // The city's chat belongs to a world, so a player in world 1 reads the document "city-1".
        AddSavedMessages(ties, "city", state, Format("city-{0}", WorldIdOf(player)), "global_messages");
        if (const auto crewId = CrewIdOf(player))
            AddSavedMessages(ties, "crew", state, Format("crew-{0}", *crewId), "group_chat");
        // Conversations are looked up by their owner, and each names the other person.
        for (const std::string& id : state.IdsWhere("conversations", "user_id", userId)) {
            const DictionaryRef conversation = state.Document("conversations", id);
            const int other = conversation.At("other_user_id").As<int>();
            // Only somebody who is followed and follows back is a friend. For friends, the list of
            // messages must hold at least one, because `back()` needs an element.
            if (player.Row("followed", other).Get("is_follower") == Value(true))
                ties.AddLastWord(other, conversation.At("messages").AsList().Items().back().Get("message"));
        }
    });
    return std::move(ties.lines);
}

} // namespace Pellory
