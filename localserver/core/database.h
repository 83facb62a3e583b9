#pragma once

#include "runtime/value.h"

#include <filesystem>
#include <map>

struct sqlite3;
struct sqlite3_stmt;

namespace LocalServer {
using namespace Engine;

/// Thrown if the save can't be read or written at the moment, for example because the disk is full.
struct DatabaseUnavailableError : IoError {
    using IoError::IoError;
};

/// Saves JSON documents in one SQLite file, which only the user who runs the server may read. Each document has a kind,
/// and an id that is unique within this kind.
class Database {
public:
    enum class Loss { None, SinceLastStart, Everything };

    /// Opens the file, or creates it. A file that is damaged, has lost its content or is of another version is renamed
    /// and kept. It is replaced by the latest copy, usually from the last start, or by a new file if there is no usable
    /// copy.
    explicit Database(std::filesystem::path file);

    /// How much saved data was lost at this start because the file could not be read.
    Loss GetLoss() const { return loss; }

    /// Returns the JSON text of a document. Empty if there is no such document.
    std::string Read(std::string_view kind, std::string_view id);
    /// Returns the ids of all documents of a kind. Numbers are in numerical order.
    std::vector<std::string> Ids(std::string_view kind);
    /// Returns the ids of the documents in which the member at `path`, such as "group_info.group_id", has this value.
    /// The first search for a kind and a path creates an index. Both become part of the SQL, so they must be names from
    /// the program, never text from a client.
    std::vector<std::string> IdsWhere(const std::string& kind, const std::string& path, const Value& value);
    /// Returns the first id in alphabetical order, or an empty text if there are no documents of this kind.
    std::string FirstId(std::string_view kind);

    struct Change {
        std::string kind;
        std::string id;
        /// The JSON text of the document. Empty if the document was removed.
        std::string content;
    };

    /// Saves all the changes. If this throws, none of them is saved.
    void Save(const std::vector<Change>& changes);

private:
    struct Release {
        void operator()(sqlite3* handle) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    class Query;

    void Open();
    void Close();
    bool HasNoTables();
    bool IsSound();
    void Recover();
    void MakeCopy();
    void Execute(const char* sql);

    std::filesystem::path file;
    std::filesystem::path copy;
    Loss loss = Loss::None;
    std::unique_ptr<sqlite3, Release> connection;
    /// Prepared statements. The keys are their SQL texts.
    std::map<std::string, std::unique_ptr<sqlite3_stmt, Release>, std::less<>> statements;
};

/// Renames a save that the server can't read, and logs a warning.
void SetAside(const std::filesystem::path& file);

} // namespace LocalServer
