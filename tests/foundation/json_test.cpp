#include "foundation/json/interned_string_converters.h"
#include "foundation/json/json_object_utils.h"
#include "foundation/json/json_serializer_utility.h"
#include "tests/support/temp_folder.h"

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

namespace Nuvo {
namespace {

struct Tagged : Object {
    std::optional<InternedString> name;
    std::optional<HashSet<InternedString>> tags;
    std::optional<Dictionary<InternedString, int>> costs;

    static void Describe(Fields<Tagged>& fields) {
        fields.Add<InternedStringConverter>("name", &Tagged::name)
            .Alias<InternedStringConverter>("title", &Tagged::name)
            .Add<InternedStringHashSetConverter>("tags", &Tagged::tags)
            .Add<InternedStringKeyedDictionaryConverter>("costs", &Tagged::costs);
    }
};

TEST(JsonObjectUtils, ListsKeepLessThanDictionaries) {
    const DictionaryRef plain{{"a", "old"}, {"d", "kept"}};
    const Value json = Json::Parse(R"({"a": 1, "b": 2.5, "c": true, "d": null, "e": [1, 2.5, true, null, ["x"]]})");
    JsonObjectUtils::PopulateDictionaryWithJson(json.AsDictionary(), plain);
    EXPECT_EQ(Json::Write(plain), R"({"a":1,"d":"kept","b":2.5,"c":true,"e":[1,["x"]]})");
    EXPECT_EQ(plain.At("b").Kind(), ValueKind::Float);
    EXPECT_THROW(JsonObjectUtils::PopulateListWithJson({int64_t{1} << 31}, {}), OverflowError);
}

TEST(JsonObjectUtils, WritesOtherKindsAsNull) {
    const DictionaryRef json;
    JsonObjectUtils::PopulateJsonWithDictionary({{"a", ListRef{1, int64_t{1}, 0.5f, 0.5, true}}}, json);
    EXPECT_EQ(Json::Write(json), R"({"a":[1,null,0.5,null,true]})");
    EXPECT_THROW(JsonObjectUtils::PopulateJsonWithDictionary({{"a", 1}}, json), ArgumentError);
}

TEST(JsonSerializerUtility, RoundTripsThroughAFileAndReportsBadStreams) {
    using Table = Dictionary<int, std::string>;
    const TempFolder folder;
    const auto path = folder.Path() / "table.json", nowhere = folder.Path() / "missing/table.json";
    const Table table{{1, std::string(40'000, 'x')}, {2, "é"}};

    JsonSerializerUtility::Serialize(table, std::ofstream(path));
    EXPECT_EQ(JsonSerializerUtility::Deserialize<Table>(std::ifstream(path)), table);
    EXPECT_EQ(JsonSerializerUtility::DeserializeNonGeneric(std::ifstream(path), JsonType::Of<Table>()).As<Table>(),
              table);
    EXPECT_THROW(JsonSerializerUtility::Serialize(table, std::ofstream(nowhere)), IoError);
    EXPECT_THROW(JsonSerializerUtility::Deserialize<Table>(std::ifstream(nowhere)), IoError);
}

TEST(JsonSerializerUtility, GenericWriteJsonWritesOnlyFlatRecords) {
    std::ostringstream writer;
    JsonSerializerUtility::GenericWriteJson(writer, Ref<Tagged>());
    JsonSerializerUtility::GenericWriteJson(writer, FromJson<Ref<Tagged>>(R"({"title": "a"})"));
    EXPECT_EQ(writer.str(), R"({"name":"a","tags":null,"costs":null})");
    EXPECT_THROW(JsonSerializerUtility::GenericWriteJson(writer, FromJson<Ref<Tagged>>(R"({"tags": []})")), DataError);
}

TEST(InternedStringConverters, ShareTextsBetweenDocuments) {
    const auto first = FromJson<Ref<Tagged>>(R"({"name": 5, "tags": ["a", "a", "b"], "costs": {"a": 2}})");
    const auto second = FromJson<Ref<Tagged>>(R"({"name": "5", "tags": null})");
    EXPECT_EQ(&first->name->ToString(), &second->name->ToString());
    EXPECT_FALSE(second->tags);
    EXPECT_EQ(ToJson(first), R"({"name":"5","tags":["a","b"],"costs":{"a":2}})");
    EXPECT_THROW(FromJson<Ref<Tagged>>(R"({"tags": "a"})"), DataError);
    EXPECT_THROW(FromJson<Ref<Tagged>>(R"({"costs": [1]})"), DataError);
}

} // namespace
} // namespace Nuvo
