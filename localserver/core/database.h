#pragma once

#include "runtime/value.h"

#include <filesystem>
#include <map>

struct sqlite3;
struct sqlite3_stmt;

namespace LocalServer {
using namespace Engine;

/// The save cannot be read or written at the moment, for example because the disk is full.
struct SaveOutOfReachError : IoError {
    using IoError::IoError;
};

/// JSON documents by kind and id, in one SQLite file that only its owner may read.
class Database {
public:
    enum class Loss { None, SinceLastStart, Everything };

    /// Opens the file, or creates it. A file that is damaged, has lost its content or is of another version is renamed
    /// and kept. It is replaced by the copy that was made at the last start, or by a new file if there is no usable
    /// copy.
    explicit Database(std::filesystem::path file);

    /// How much saved data was lost at this start because the file could not be read.
    Loss GetLoss() const { return loss; }

    /// Empty when there is no such document.
    std::string Read(std::string_view kind, std::string_view id);
    /// The ids of all documents of a kind. Numbers are in numerical order.
    std::vector<std::string> Ids(std::string_view kind);
    /// The ids of the documents whose member at a dotted path has that value. Each kind and path gets an index. Both
    /// become part of the SQL, so they must be names from the program, never text from a client.
    std::vector<std::string> IdsWhere(const std::string& kind, const std::string& path, const Value& value);
    /// The first id in alphabetical order, or an empty text when there are no documents of that kind.
    std::string FirstId(std::string_view kind);

    struct Change {
        std::string kind;
        std::string id;
        /// Empty for a document that is removed.
        std::string content;
    };

    /// Saves all the changes. When this throws, none of them is saved.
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
    /// Prepared statements by their SQL.
    std::map<std::string, std::unique_ptr<sqlite3_stmt, Release>, std::less<>> statements;
};

/// Renames a save that the server cannot read, and logs a warning.
void SetAside(const std::filesystem::path& file);

} // namespace LocalServer
