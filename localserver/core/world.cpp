/*
 * Reads the shipped JSON files on first use and keeps them in memory until the process ends, so
 * later edits to the files take effect only after a restart. Lookups return references into this
 * shared data. A digest over all tables shows whether they differ from those that a save has last
 * seen, and only then does the save get a new version number.
 */
#include "localserver/core/world.h"

#include "localserver/accounts/tokens.h"
#include "localserver/core/refusal.h"
#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <map>

namespace LocalServer {
namespace {

using Texts = std::map<std::string, std::string>;

/// Returns the texts of all JSON files in a folder. The keys are the file names without their extension.
Texts ReadFolder(const std::filesystem::path& folder) {
    // A directory iterator yields files in no fixed order, but this map sorts them by name. The
    // alphabetical table names and a digest that stays the same from one start to the next depend
    // on this.
    Texts texts;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.path().extension() == ".json")
            texts[file.path().stem()] = ReadFile(file.path());
    }
    return texts;
}

struct Tables {
    Tables() {
        std::string allTexts;
        for (const auto& [name, text] : ReadFolder(ShippedDataFolder() / "world")) {
            names.push_back(name);
            byName.Set(name, Json::Parse(text, name));
            // The name counts too, so that renaming a table changes the digest even if its text
            // stays the same.
            allTexts += name + text;
        }
        digest = DigestOf(allTexts);
    }

    Dictionary<std::string, Value> byName;
    std::vector<std::string> names;
    std::string digest;
};

const Tables& LoadedTables() {
    // The first call builds the tables. If that throws, the next call tries again.
    static const Tables tables;
    return tables;
}

Dictionary<std::string, Value> ReadSettings() {
    Dictionary<std::string, Value> settings;
    const std::filesystem::path folder = ShippedDataFolder() / "server";
    for (const auto& [name, text] : ReadFolder(folder))
        settings.Set(name, Json::Parse(text, name));
    // Each subfolder is one setting, too. Its files contain the members of this setting.
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        // The loop above has already read the files at this level.
        if (!entry.is_directory())
            continue;
        const DictionaryRef merged;
        for (const auto& [name, text] : ReadFolder(entry.path())) {
            for (const auto& [key, value] : Json::Parse(text, name).AsDictionary())
                merged.Add(key, value);
        }
        settings.Set(entry.path().filename().string(), merged);
    }
    return settings;
}

} // namespace

const std::vector<std::string>& World::TableNames() {
    return LoadedTables().names;
}

const Value& World::Table(const std::string& name) {
    const Value* table = LoadedTables().byName.Find(name);
    if (!table)
        throw Refusal(
            Format("Something went wrong in the game. Please restart it and try again. (Error: missing data table {0})",
                   name),
            404);
    return *table;
}

const Value& World::RequireRow(const std::string& table, int id) {
    // Rows are keyed by text, so ID 7 is looked up as "7".
    const Value& row = Table(table).Get(std::to_string(id));
    if (row.IsNull())
        throw Refusal(
            Format("What you chose isn't in the game any more. Please restart the game. (Error: no ID {1} in {0})",
                   table, id),
            404);
    return row;
}

const Value& World::Setting(const std::string& name) {
    static const Dictionary<std::string, Value> settings = ReadSettings();
    return settings.At(name);
}

int World::UpdateVersion(State& state) {
    const DictionaryRef latestTables = state.Document("global", "tables");
    if (latestTables.Get("digest").ToString() != LoadedTables().digest) {
        latestTables["digest"] = LoadedTables().digest;
        // Only the latest digest is kept, so going back to earlier tables also takes a new number,
        // not the old one.
        latestTables["version"] = state.NextNumber("tables");
    }
    return latestTables.At("version").As<int>();
}

} // namespace LocalServer
