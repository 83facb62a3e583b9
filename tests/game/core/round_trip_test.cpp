#include "game/core/records/game_state.h"
#include "game/core/tables/tech_tree_table.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields.h"
#include "runtime/files.h"
#include "tests/game/core/sample_world.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::IsEmpty;

/// Whether both values contain the same prerequisites. `source` may have them in a short form, but they are always
/// written in the long form.
bool AreSameRules(const Value& source, const Value& written) {
    try {
        return Json::Parse(ToJson(FromValue<Ref<PrerequisiteSet>>(source))) == written;
    } catch (const Error&) {
        return false;
    }
}

/// Adds the path of each value in `source` that is missing or different in `written` to `losses`. Prerequisites and
/// enumeration names may be written in another form.
void FindLosses(const Value& source, const Value& written, const std::string& path, std::vector<std::string>& losses) {
    if (source.IsDictionary() && written.IsDictionary()) {
        if (AreSameRules(source, written))
            return;
        for (const auto& [key, member] : source.AsDictionary()) {
            if (const Value* counterpart = written.AsDictionary().Find(key))
                FindLosses(member, *counterpart, path + "." + key, losses);
            else
                losses.push_back(path + "." + key);
        }
    } else if (source.IsList() && written.IsList() && source.AsList().Count() == written.AsList().Count()) {
        for (int index = 0; index < source.AsList().Count(); ++index)
            FindLosses(source.AsList()[index], written.AsList()[index], path + "." + std::to_string(index), losses);
    } else if (source != written) {
        const bool isEnumerationName = source.IsText() && written.IsInteger();
        if (!isEnumerationName)
            losses.push_back(path);
    }
}

/// Checks that nothing is lost when records are read and written. `rewrite` parses JSON into new records, and returns
/// them as JSON again.
void ExpectRoundTrip(const std::string& name, const std::string& source,
                     const std::function<std::string(const std::string&, ReadContext&)>& rewrite) {
    SCOPED_TRACE(name);
    StrictReadContext context(name);
    const std::string written = rewrite(source, context);
    EXPECT_EQ(rewrite(written, context), written);
    EXPECT_THAT(context.unknownMembers, IsEmpty());
    std::vector<std::string> losses;
    FindLosses(Json::Parse(source), Json::Parse(written), name, losses);
    EXPECT_THAT(losses, IsEmpty());
}

TEST(RoundTrip, EveryTableOfTheSampleWorld) {
    for (const TechTreeTable& table : TechTreeTable::All()) {
        ExpectRoundTrip(table.Name(), ReadFile(SampleWorldFile(table)),
                        [&](const std::string& text, ReadContext& context) {
                            TechTree tables;
                            table.ReadJson(text, tables, context);
                            EXPECT_GT(table.Count(tables), 0);
                            return table.WriteJson(tables);
                        });
    }
    const std::filesystem::directory_iterator files(ShippedDataFolder() / "world");
    EXPECT_EQ(std::distance(begin(files), end(files)), std::ssize(TechTreeTable::All())) << "a file is no table";
}

TEST(RoundTrip, AGameStateWithEveryMember) {
    const DictionaryRef state;
    for (const auto& file : std::filesystem::directory_iterator(ShippedDataFolder() / "../tests/game/fixtures")) {
        if (!file.path().filename().string().starts_with("game_state_"))
            continue;
        for (const auto& [key, member] : Json::Parse(ReadFile(file)).AsDictionary())
            state.Add(key, member);
    }
    for (const Field& field : FieldsOf<GameState>().All())
        EXPECT_FALSE(state.Get(field.Key()).IsNull()) << field.Key();
    ExpectRoundTrip("game_state", Json::Write(state), [](const std::string& text, ReadContext& context) {
        return ToJson(FromJson<Ref<GameState>>(text, context));
    });
}

} // namespace
} // namespace Pellory
