#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// A player's saved state, for use during one call or event. Handlers change its members in place. The player's client
/// receives the changes of all members that were added with `Game::AddMember`.
class Player {
public:
    /// Refuses the call if there is no such player.
    Player(State& state, int id);
    Player(const Player&) = default;
    /// Needed to sort and filter lists of players. Both players must belong to the same `State`.
    Player& operator=(const Player& other);

    /// Returns the connected players who have done something recently. To search all players, use `State::Cards`.
    static std::vector<Player> Playing(State& state);
    /// Returns the players whose member at a dotted path, such as "group_info.group_id", has this number or text.
    static std::vector<Player> Where(State& state, const std::string& path, const Value& value);

    int Id() const { return id; }
    int64_t Now() const { return state.Now(); }

    const DictionaryRef& Saved() const { return saved; }
    /// Returns a member that can be changed. Adds it if it is missing.
    Value& operator[](std::string_view member) const { return saved[member]; }
    /// Returns a dictionary from the player's saved state, such as the rows of "user_heroes". Adds it if it is missing.
    DictionaryRef Rows(std::string_view member) const { return DictionaryAt(saved, member); }
    /// Returns the record with the player's name and picture.
    DictionaryRef User() const { return Rows("user"); }
    /// Returns null if there is no such row.
    const Value& Row(std::string_view member, const DocumentId& rowId) const;
    /// Returns a row that can be changed. Refuses the call if there is no such row.
    DictionaryRef RequireRow(std::string_view member, const DocumentId& rowId,
                             const char* refusal = "You don't have this.") const;

    /// Sets a row to null, which tells the client that the row is gone.
    void RemoveRow(std::string_view member, const DocumentId& rowId) const;

    /// Merges the patch into the saved state. Dictionaries are merged at every depth. Any other value replaces the old
    /// one.
    void Patch(const DictionaryRef& patch) const;

    /// Schedules an event whose handler receives this player.
    void Schedule(int64_t due, std::string_view event, const DictionaryRef& arguments = {}) const;
    /// Postpones all scheduled events with this name that concern this player.
    void Postpone(std::string_view event, int64_t seconds) const;

    State& state;

private:
    int id;
    DictionaryRef saved;
};

} // namespace LocalServer
