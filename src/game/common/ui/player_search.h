#pragma once

#include "runtime/callback.h"

#include <vector>

namespace Pellory {

class AwaitedList;
struct OtherUser;

/// Looks players up by name, for a list that shows them. Only the last search counts: an answer to an earlier one, or
/// one that comes after `Clear`, is dropped.
class PlayerSearch {
public:
    /// `onChange` refills the list.
    PlayerSearch(AwaitedList& list, Callback<> onChange) : list(list), onChange(std::move(onChange)) {}

    /// The server may know somebody also for an empty name; but that it does not says nothing.
    void Search(const std::string& name);
    /// That nobody was found says nothing of the name that is being typed.
    void OnNameChanged();
    void Clear();

    /// By name. Each has a `user`, who knows their crew's tag.
    const std::vector<Ref<OtherUser>>& Found() const { return found; }

private:
    AwaitedList& list;
    Callback<> onChange;
    std::vector<Ref<OtherUser>> found;
};

} // namespace Pellory
