#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// One player's saved state, for as long as a call or an event lasts. Its members are saved in the form that
/// answers carry them, so a handler changes them in place, and the player is sent whatever has changed.
class Player {
public:
    /// Refuses the call when there is no such player.
    Player(State& state, int id);
    Player(const Player&) = default;
    /// For lists, which hold players of one state.
    Player& operator=(const Player& other);

    /// Those who play just now. For all players there are only `State::Cards`.
    static std::vector<Player> Playing(State& state);
    /// Those whose member at a dotted path has that number or text.
    static std::vector<Player> Where(State& state, const std::string& path, const Value& value);

    int Id() const { return id; }
    int64_t Now() const { return state.Now(); }

    const ValueDictionary& Saved() const { return saved; }
    /// For writing: adds the member when absent.
    Value& operator[](std::string_view member) const { return saved[member]; }
    /// A member that holds rows by id. A row that has ended stays as null, which is how the client is told.
    ValueDictionary Rows(std::string_view member) const { return DictionaryAt(saved, member); }
    /// Null when there is none.
    const Value& Row(std::string_view member, const DocumentId& rowId) const;
    /// For changing a row. Refuses the call when there is none.
    ValueDictionary RequireRow(std::string_view member, const DocumentId& rowId,
                               const char* refusal = "You have no such thing.") const;

    /// Dictionaries in the patch merge with what is there; anything else replaces it.
    void Patch(const ValueDictionary& patch) const;

    /// Plans an event that concerns this player.
    void Schedule(int64_t due, std::string_view event, const ValueDictionary& arguments = {}) const;
    /// Has those that are planned happen so much later.
    void PutOff(std::string_view event, int64_t seconds) const;

    State& state;

private:
    int id;
    ValueDictionary saved;
};

} // namespace LocalServer
