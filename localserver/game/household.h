#pragma once

#include "localserver/call.h"

namespace LocalServer {

/// One player's side of the game while a call is served. Its members are saved in the form that
/// answers carry them, so a handler changes them in place and `Changes` finds what to send.
class Household {
public:
    /// Refuses the call when there is no such player.
    Household(State& state, int userId);

    int Id() const { return id; }
    int64_t Now() const { return state.Now(); }
    const ValueDictionary& Saved() const { return saved; }

    /// A member that holds rows by id. A row that has ended stays as null, which is how the client is told.
    ValueDictionary Rows(std::string_view member) const { return DictionaryAt(saved, member); }
    /// Null when there is none.
    const Value& Row(std::string_view member, int64_t rowId) const;

    /// Dictionaries in the patch merge with what is there; anything else replaces it.
    void Patch(const ValueDictionary& patch) const;

    /// For a login packet.
    ValueDictionary GameState() const;
    /// The members that have changed since this was made. Changed rows get new versions, or the
    /// client would take them for stale.
    ValueDictionary Changes() const;

private:
    State& state;
    int id;
    ValueDictionary saved;
    Value before;
};

/// Adds a call whose answer also carries whatever it changed in the caller's household.
void AddGameCall(Routes& routes, std::string_view path, std::function<void(Call&, Household&)> handler);

} // namespace LocalServer
