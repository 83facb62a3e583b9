#pragma once

#include "runtime/value.h"

#include <filesystem>

namespace LocalServer {
using namespace Engine;

/// The dictionary under a key, which is added when missing.
ValueDictionary DictionaryAt(const ValueDictionary& parent, std::string_view key);
/// The list under a key, which is added when missing.
ValueList ListAt(const ValueDictionary& parent, std::string_view key);

/// All that the server remembers, as one JSON tree in one file.
class State {
public:
    /// Starts empty without the file. A damaged one throws `DataError` and is left as it is.
    explicit State(std::filesystem::path file);

    const ValueDictionary& Root() const { return root; }
    ValueDictionary Table(std::string_view name) const { return DictionaryAt(root, name); }

    /// 1, 2, 3 and so on, separately for each kind of thing.
    int NextId(std::string_view kind);

    /// The server's time in Unix seconds.
    int64_t Now() const;
    void AdvanceClock(int64_t seconds);

    /// Runs `change` and saves what it did. When it throws, nothing has happened.
    void Transact(const std::function<void()>& change);

private:
    std::filesystem::path file;
    ValueDictionary root;
    Value saved;
};

} // namespace LocalServer
