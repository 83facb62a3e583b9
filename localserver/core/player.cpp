/*
 * Gives handlers access to one player's document in the `State`. A `Player` holds a reference to
 * the saved dictionary, not a copy of its contents, so const methods can change it and copies of a
 * `Player` see the same changes. Lists of players are made from ids, and each construction looks
 * up the document and refuses the call if it is missing.
 */
#include "localserver/core/player.h"

#include "localserver/core/refusal.h"

namespace LocalServer {
namespace {

constexpr const char* playersKind = "players";

DictionaryRef RequireSaved(State& state, int id) {
    const auto player = state.Find(playersKind, id);
    if (!player)
        throw Refusal("This player doesn't exist.", 404);
    return *player;
}

std::vector<Player> ToPlayers(State& state, const std::vector<std::string>& ids) {
    std::vector<Player> players;
    for (const std::string& id : ids)
        players.emplace_back(state, std::stoi(id));
    return players;
}

// Merging `{"a":{"y":2}}` into `{"a":{"x":1}}` gives `{"a":{"x":1,"y":2}}`. An empty dictionary in
// the patch therefore clears nothing, and a null is stored as a value. Clones keep the patch
// independent of the target.
void Merge(const DictionaryRef& target, const DictionaryRef& patch) {
    for (const auto& [key, value] : patch) {
        if (value.IsDictionary())
            Merge(DictionaryAt(target, key), value.AsDictionary());
        else
            target.Set(key, value.DeepClone());
    }
}

} // namespace

Player::Player(State& state, int id) : state(state), id(id), saved(RequireSaved(state, id)) {}

// Written by hand because the reference `state` can't be rebound. It keeps its old target.
Player& Player::operator=(const Player& other) {
    id = other.id;
    saved = other.saved;
    return *this;
}

std::vector<Player> Player::Playing(State& state) {
    std::vector<Player> players;
    for (const int id : state.PlayingUsers())
        players.emplace_back(state, id);
    return players;
}

std::vector<Player> Player::Where(State& state, const std::string& path, const Value& value) {
    return ToPlayers(state, state.IdsWhere(playersKind, path, value));
}

const Value& Player::Row(std::string_view member, const DocumentId& rowId) const {
    return saved.Get(member).Get(rowId.text);
}

DictionaryRef Player::RequireRow(std::string_view member, const DocumentId& rowId, const char* refusal) const {
    const Value& row = Row(member, rowId);
    // This also refuses a removed row, which `RemoveRow` leaves in place as null.
    if (!row.IsDictionary())
        throw Refusal(refusal);
    return row.AsDictionary();
}

void Player::RemoveRow(std::string_view member, const DocumentId& rowId) const {
    Rows(member)[rowId.text] = nullptr;
}

void Player::Patch(const DictionaryRef& patch) const {
    Merge(saved, patch);
}

void Player::Schedule(int64_t due, std::string_view event, const DictionaryRef& arguments) const {
    // The clone keeps the player's id out of the caller's dictionary. An existing "user_id" is
    // overwritten.
    const DictionaryRef completeArguments = arguments.Clone();
    completeArguments["user_id"] = id;
    state.Schedule(due, event, completeArguments);
}

void Player::Postpone(std::string_view event, int64_t seconds) const {
    // The ids are collected before the loop, so the events scheduled inside it aren't postponed
    // again.
    for (const std::string& eventId : state.IdsWhere("events", "event", std::string(event))) {
        const DictionaryRef scheduledEvent = state.Document("events", eventId);
        const DictionaryRef arguments = scheduledEvent.At("arguments").AsDictionary();
        if (arguments.Get("user_id") != Value(id))
            continue;
        // The event can't simply get a later date, because its id contains the date.
        state.Schedule(scheduledEvent.At("due").As<int64_t>() + seconds, event, arguments);
        state.Remove("events", eventId);
    }
}

} // namespace LocalServer
