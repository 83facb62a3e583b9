#include "localserver/core/database.h"

#include "runtime/console.h"
#include "runtime/files.h"
#include "runtime/format.h"

#include <sqlite3.h>

namespace LocalServer {
namespace {

/// The version of the save's format. Raise it if a change to the server makes older saves unreadable.
constexpr int saveVersion = 3;
/// Sorts ids that are numbers in numerical order.
constexpr const char* orderByIdClause = "ORDER BY length(id), id";

/// Thrown if a statement fails because the file is damaged, or isn't a save of this server. If the file may be fine,
/// `DatabaseUnavailableError` is thrown instead.
struct DamagedError : IoError {
    using IoError::IoError;
};

} // namespace

void Database::Release::operator()(sqlite3* handle) const {
    sqlite3_close(handle);
}

void Database::Release::operator()(sqlite3_stmt* statement) const {
    sqlite3_finalize(statement);
}

/// One use of a prepared statement.
class Database::Query {
public:
    Query(Database& database, std::string_view sql) : connection(database.connection.get()) {
        auto found = database.statements.find(sql);
        if (found == database.statements.end()) {
            sqlite3_stmt* prepared = nullptr;
            Check(connection,
                  sqlite3_prepare_v2(connection, sql.data(), static_cast<int>(sql.size()), &prepared, nullptr));
            found = database.statements.emplace(sql, prepared).first;
        }
        statement = found->second.get();
    }

    ~Query() {
        sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
    }

    Query(const Query&) = delete;
    Query& operator=(const Query&) = delete;

    /// The text must live until the query has run.
    Query& Bind(std::string_view text) {
        Check(connection,
              sqlite3_bind_text64(statement, ++boundCount, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8));
        return *this;
    }

    Query& Bind(int64_t number) {
        Check(connection, sqlite3_bind_int64(statement, ++boundCount, number));
        return *this;
    }

    /// Moves to the next row of the result. Returns false if there is none.
    bool NextRow() {
        const int result = sqlite3_step(statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE)
            Check(connection, result);
        return result == SQLITE_ROW;
    }

    /// Runs a statement that has no result.
    void Run() { NextRow(); }

    std::string Text() const {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, 0));
        return text ? std::string(text, sqlite3_column_bytes(statement, 0)) : std::string();
    }

    std::vector<std::string> AllTexts() {
        std::vector<std::string> texts;
        while (NextRow())
            texts.push_back(Text());
        return texts;
    }

    static void Check(sqlite3* connection, int result) {
        if (result == SQLITE_OK)
            return;
        const std::string message = Format("The server's save: {0}", sqlite3_errmsg(connection));
        if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT || result == SQLITE_ERROR)
            throw DamagedError(message);
        throw DatabaseUnavailableError(message);
    }

private:
    sqlite3* connection;
    sqlite3_stmt* statement = nullptr;
    int boundCount = 0;
};

Database::Database(std::filesystem::path path) : file(std::move(path)), copy(file.string() + "-copy") {
    Open();
    // Recovers a damaged file, and also a file without tables if a copy exists. Such a file isn't new, but has lost its
    // content.
    if (!IsSound() || (HasNoTables() && std::filesystem::exists(copy)))
        Recover();
    else if (!HasNoTables())
        MakeCopy();
    // The write-ahead log survives when the process is killed, so no change is lost that a client has been told about.
    Execute("PRAGMA journal_mode = WAL");
    Execute("PRAGMA synchronous = NORMAL");
    // The version is written before the table, since a save that has a table but no version would be rejected.
    Execute(Format("PRAGMA user_version = {0}", saveVersion).c_str());
    Execute("CREATE TABLE IF NOT EXISTS documents (kind TEXT NOT NULL, id TEXT NOT NULL, content TEXT NOT NULL, "
            "PRIMARY KEY (kind, id)) WITHOUT ROWID");
}

void Database::Open() {
    // Creates the file so that only the owner can read it. SQLite would make it readable by everyone. SQLite's log gets
    // the same permissions as the file.
    if (!std::filesystem::exists(file))
        WriteFileAtomically(file, /*content=*/{}, FileAccess::OwnerOnly);
    sqlite3* handle = nullptr;
    const int result = sqlite3_open_v2(file.c_str(), &handle, SQLITE_OPEN_READWRITE, nullptr);
    connection.reset(handle); // SQLite's handle must be closed even if opening has failed.
    Query::Check(handle, result);
    Execute("PRAGMA locking_mode = EXCLUSIVE");
}

void Database::Close() {
    statements.clear();
    connection.reset();
}

void Database::Recover() {
    Close();
    SetAside(file);
    if (std::filesystem::exists(copy))
        WriteFileAtomically(file, ReadFile(copy), FileAccess::OwnerOnly);
    Open();
    const bool isRestored = IsSound() && !HasNoTables();
    loss = isRestored ? Loss::SinceLastStart : Loss::Everything;
    if (isRestored)
        return;
    Close();
    // This file is empty, or a duplicate of the copy that can't be used. The copy itself is kept.
    std::filesystem::remove(file);
    if (std::filesystem::exists(copy))
        SetAside(copy);
    Open();
}

/// Copies the save. If this fails, for example because the disk is full, the server runs without a new copy.
void Database::MakeCopy() {
    const std::string unfinished = copy.string() + halfWrittenExtension;
    try {
        // Creates an empty file first, which only the owner can read. SQLite would make the copy readable by everyone.
        WriteFileAtomically(unfinished, /*content=*/{}, FileAccess::OwnerOnly);
        Query(*this, "VACUUM INTO ?").Bind(unfinished).Run();
        std::filesystem::rename(unfinished, copy);
    } catch (const std::exception& error) {
        Console::LogWarning(Format("There is no new copy of the save. {0}", error));
    }
}

bool Database::HasNoTables() {
    return Query(*this, "SELECT name FROM sqlite_schema").AllTexts().empty();
}

bool Database::IsSound() {
    try {
        if (Query(*this, "PRAGMA quick_check(1)").AllTexts() != std::vector<std::string>{"ok"})
            return false;
        if (HasNoTables())
            return true;
        const bool isOfThisVersion = Query(*this, "PRAGMA user_version").AllTexts().front() == ToText(saveVersion);
        // `quick_check` doesn't check whether the texts in the table are valid JSON.
        return isOfThisVersion &&
               Query(*this, "SELECT id FROM documents WHERE NOT json_valid(content) LIMIT 1").AllTexts().empty();
    } catch (const DamagedError&) {
        return false;
    }
}

void Database::Execute(const char* sql) {
    Query::Check(connection.get(), sqlite3_exec(connection.get(), sql, nullptr, nullptr, nullptr));
}

std::string Database::Read(std::string_view kind, std::string_view id) {
    Query query(*this, "SELECT content FROM documents WHERE kind = ? AND id = ?");
    return query.Bind(kind).Bind(id).NextRow() ? query.Text() : std::string();
}

std::vector<std::string> Database::Ids(std::string_view kind) {
    return Query(*this, Format("SELECT id FROM documents WHERE kind = ? {0}", orderByIdClause)).Bind(kind).AllTexts();
}

std::vector<std::string> Database::IdsWhere(const std::string& kind, const std::string& path, const Value& value) {
    // The path isn't bound, but part of the SQL text, as it is in the index. Otherwise, SQLite wouldn't use the index.
    const std::string indexedValue = Format("json_extract(content, '$.{0}')", path);
    const std::string sql =
        Format("SELECT id FROM documents WHERE kind = '{0}' AND {1} = ? {2}", kind, indexedValue, orderByIdClause);
    const bool isFirstSearch = !statements.contains(sql);
    if (isFirstSearch)
        Execute(Format("CREATE INDEX IF NOT EXISTS \"{0}.{1}\" ON documents ({2}) WHERE kind = '{0}'", kind, path,
                       indexedValue)
                    .c_str());
    Query query(*this, sql);
    if (value.IsText())
        return query.Bind(value.AsText()).AllTexts();
    return query.Bind(value.As<int64_t>()).AllTexts();
}

std::string Database::FirstId(std::string_view kind) {
    Query query(*this, "SELECT id FROM documents WHERE kind = ? ORDER BY id LIMIT 1");
    return query.Bind(kind).NextRow() ? query.Text() : std::string();
}

void Database::Save(const std::vector<Change>& changes) {
    if (changes.empty())
        return;
    Execute("BEGIN IMMEDIATE");
    try {
        for (const auto& [kind, id, content] : changes) {
            if (content.empty())
                Query(*this, "DELETE FROM documents WHERE kind = ? AND id = ?").Bind(kind).Bind(id).Run();
            else
                Query(*this, "REPLACE INTO documents VALUES (?, ?, ?)").Bind(kind).Bind(id).Bind(content).Run();
        }
        Execute("COMMIT");
    } catch (...) {
        // Doesn't use `Execute`, which would replace the first error if this failed, too.
        sqlite3_exec(connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

void SetAside(const std::filesystem::path& file) {
    const auto nameFor = [&](int number) {
        return file.parent_path() /
               Format("{0}-unreadable-{1}{2}", file.stem().string(), number, file.extension().string());
    };
    int number = 1;
    while (std::filesystem::exists(nameFor(number)))
        ++number;
    std::filesystem::rename(file, nameFor(number));
    // SQLite's write-ahead log must keep the same name as the database file. It may contain changes that SQLite hasn't
    // moved into the file yet.
    if (const std::filesystem::path log = file.string() + "-wal"; std::filesystem::exists(log))
        std::filesystem::rename(log, nameFor(number).string() + "-wal");
    Console::LogWarning(
        Format("The local server cannot read its save, which is kept as {0}", nameFor(number).string()));
}

} // namespace LocalServer
