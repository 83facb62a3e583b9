#pragma once

#include "runtime/value.h"

#include <filesystem>
#include <map>

struct sqlite3;
struct sqlite3_stmt;

namespace LocalServer {
using namespace Engine;

/// The save can be neither read nor written for now, as when the disk is full.
struct SaveOutOfReachError : IoError {
    using IoError::IoError;
};

/// JSON documents by kind and id, in one SQLite file that only its owner may read.
class Database {
public:
    enum class Loss { None, SinceLastStart, Everything };

    /// A file that is damaged, emptied, or of another version, is renamed and kept. In its place comes the copy that
    /// was made of it at the last start, or else a new one.
    explicit Database(std::filesystem::path file);

    /// What such a file has cost.
    Loss GetLoss() const { return loss; }

    /// Empty when there is no such document.
    std::string Read(std::string_view kind, std::string_view id);
    /// Numbers in their order.
    std::vector<std::string> Ids(std::string_view kind);
    /// Those whose member at a dotted path has that value. Each kind and path gets an index; both are
    /// the program's own names, never a player's.
    std::vector<std::string> IdsWhere(const std::string& kind, const std::string& path, const Value& value);
    /// The first in alphabetical order, or nothing.
    std::string FirstId(std::string_view kind);

    struct Change {
        std::string kind;
        std::string id;
        /// Empty for a document that is removed.
        std::string content;
    };

    /// All of them, or when it throws none.
    void Save(const std::vector<Change>& changes);

private:
    struct Release {
        void operator()(sqlite3* handle) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    class Query;

    void Open();
    void Close();
    bool IsNew();
    bool IsSound();
    void Recover();
    void KeepCopy();
    void Execute(const char* sql);

    std::filesystem::path file;
    std::filesystem::path copy;
    Loss loss = Loss::None;
    std::unique_ptr<sqlite3, Release> connection;
    /// By their SQL.
    std::map<std::string, std::unique_ptr<sqlite3_stmt, Release>, std::less<>> statements;
};

/// Renames a file that this server cannot read, and says so.
void SetAside(const std::filesystem::path& file);

} // namespace LocalServer
