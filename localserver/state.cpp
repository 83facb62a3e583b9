/*
 * Keeps the state as a tree in memory beside a deep copy of what was last loaded or saved. Callers
 * change the tree through shared handles. `Transact` compares the two, then writes the file, or
 * restores the tree from the copy on an exception. A change made outside it stays unsaved until a
 * later `Transact` writes or discards it.
 */
#include "localserver/state.h"

#include "runtime/date_time.h"
#include "runtime/files.h"
#include "runtime/json.h"

namespace LocalServer {
namespace {

template <class Container>
Container ContainerAt(const ValueDictionary& parent, std::string_view key) {
    // A key that holds an explicit null counts as missing.
    if (parent.Get(key).IsNull())
        parent.Set(key, Container());
    return parent.Get(key).As<Container>();
}

ValueDictionary Load(const std::filesystem::path& file) {
    if (!std::filesystem::exists(file))
        return {};
    const Value content = Json::Parse(ReadFile(file), file.string());
    if (!content.IsDictionary())
        throw DataError(file.string() + ": expected an object");
    return content.AsDictionary();
}

} // namespace

ValueDictionary DictionaryAt(const ValueDictionary& parent, std::string_view key) {
    return ContainerAt<ValueDictionary>(parent, key);
}

ValueList ListAt(const ValueDictionary& parent, std::string_view key) {
    return ContainerAt<ValueList>(parent, key);
}

State::State(std::filesystem::path file) : file(std::move(file)), root(Load(this->file)) {
    saved = Value(root).DeepClone();
}

int State::NextId(std::string_view kind) {
    // A new kind starts from 0, so its first id is 1.
    Value& last = Table("last_ids")[kind];
    last = last.AsOr(0) + 1;
    return last.As<int>();
}

int64_t State::Now() const {
    return static_cast<int64_t>(DateTime::UtcNow().ToUnixSeconds()) + root.Get("clock_offset").AsOr<int64_t>();
}

void State::AdvanceClock(int64_t seconds) {
    // Advances add up: 60 and then 30 give an offset of 90.
    root.Set("clock_offset", root.Get("clock_offset").AsOr<int64_t>() + seconds);
}

void State::Transact(const std::function<void()>& change) {
    try {
        change();
        if (saved == Value(root))
            return;
        // Must come before `saved` is updated, so that a failed write can still be rolled back.
        WriteFileAtomically(file, Json::Write(root, {.indented = true}), FileAccess::OwnerOnly);
        saved = Value(root).DeepClone();
    } catch (...) {
        // Cloned so that later changes to `root` don't reach `saved`. Handles taken earlier still
        // refer to the discarded tree.
        root = saved.DeepClone().AsDictionary();
        throw;
    }
}

} // namespace LocalServer
