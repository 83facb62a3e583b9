#pragma once

#include "runtime/callback.h"

#include <vector>

namespace Pellory {

class AwaitedList;
struct OtherUser;

/// Searches for players by name, to fill a list. Each search replaces the previous one, whose answer is then
/// ignored. `Clear` also cancels the current search.
class PlayerSearch {
public:
    /// `onChange` runs whenever the results change. It must then fill the list with `Found`.
    PlayerSearch(AwaitedList& list, Callback<> onChange) : listStatus(list), onChange(std::move(onChange)) {}

    /// Searches for players with this name. If the name is blank, the server may suggest players.
    void Search(const std::string& name);
    /// Removes the message that nobody was found, because it was about the previous name. Call this whenever the player
    /// edits the name.
    void OnNameChanged();
    void Clear();

    /// The players that were found, sorted by name. Every entry has a `user`, whose `groupTag` is set if the user is in
    /// a crew.
    const std::vector<Ref<OtherUser>>& Found() const { return found; }

private:
    AwaitedList& listStatus;
    Callback<> onChange;
    std::vector<Ref<OtherUser>> found;
};

} // namespace Pellory
