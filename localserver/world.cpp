#include "localserver/world.h"

#include "localserver/call.h"
#include "localserver/tokens.h"
#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <map>

namespace LocalServer {
namespace {

struct Files {
    Files() {
        for (const auto& file : std::filesystem::directory_iterator(ShippedDataFolder() / "world")) {
            if (file.path().extension() == ".json")
                texts[file.path().stem()] = ReadFile(file.path());
        }
        std::string everything;
        for (const auto& [name, text] : texts) {
            names.push_back(name);
            everything += name + text;
        }
        digest = DigestOf(everything);
    }

    std::map<std::string, std::string> texts;
    std::vector<std::string> names;
    std::string digest;
};

const Files& TheFiles() {
    static const Files files;
    return files;
}

} // namespace

const std::vector<std::string>& World::TableNames() {
    return TheFiles().names;
}

Value World::Table(const std::string& name) {
    const auto found = TheFiles().texts.find(name);
    if (found == TheFiles().texts.end())
        throw Refusal(Format("The local server has no table {0}", name), 404);
    return Json::Parse(found->second, name);
}

Value World::Row(const std::string& table, int id) {
    const Value row = Table(table).Get(std::to_string(id));
    if (row.IsNull())
        throw Refusal(Format("The table {0} has no row {1}.", table, id), 404);
    return row;
}

Value World::Setting(const std::string& name) {
    return Json::Parse(ReadFile(ShippedDataFolder() / "server" / (name + ".json")), name);
}

int World::Version(State& state) {
    const ValueDictionary seen = state.Table("tables");
    if (seen.Get("digest").ToString() != TheFiles().digest) {
        seen["digest"] = TheFiles().digest;
        seen["version"] = state.NextId("tables");
    }
    return seen.At("version").As<int>();
}

} // namespace LocalServer
