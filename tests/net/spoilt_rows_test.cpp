/*
 * Checks that reading an answer drops the rows that can't be converted and keeps their neighbours,
 * and that an error outside such rows still throws and leaves the data unchanged.
 */
#include "net/base_api.h"
#include "net/spoilt_rows.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

struct Offer : Object {
    static void Describe(Fields<Offer>& fields) {
        fields.Add("id", &Offer::id).Add("costs", &Offer::costs).Add("steps", &Offer::steps);
    }

    int id = 0;
    std::vector<Ref<Offer>> costs;
    Dictionary<int, int> steps;
};

struct Shop : Object {
    static void Describe(Fields<Shop>& fields) {
        fields.Add("best", &Shop::best).Add("listed", &Shop::listed).Add("by_id", &Shop::byId);
    }

    Ref<Offer> best;
    std::vector<Ref<Offer>> listed;
    Dictionary<std::string, Ref<Offer>> byId;
};

TEST(SpoiltRows, CostOnlyThemselvesAndGoWhole) {
    // A fault deep inside a row removes the outermost row: a bad cost takes the whole offer 1 with
    // it. Keys with dots or brackets, such as "7.a", must still be found as one key.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"listed": [{"id": 1}, {"id": {}}, 5, {"id": 3}, {"id": "x"}]})", R"({"listed":[{"id":1},{"id":3}]})"},
        {R"({"by_id": {"7.a": {"id": []}, "8": null, "9": {"id": 9}}})", R"({"by_id":{"8":null,"9":{"id":9}}})"},
        {R"-({"by_id": {"(2, 7)": {"id": []}, "(2, 8)": {"id": 8}}})-", R"-({"by_id":{"(2, 8)":{"id":8}}})-"},
        {R"({"listed": [{"id": 1, "costs": [{"id": 2}, {"id": {}}]}, {"id": 4}]})", R"({"listed":[{"id":4}]})"},
        {R"({"listed": [{"id": 1, "steps": {"60": {}}}, {"id": 4}]})", R"({"listed":[{"id":4}]})"},
    };
    LogCapture log;
    for (const auto& [text, whatIsLeft] : cases) {
        // The path only tells where the data came from. The data itself isn't nested, and the
        // result must be the same.
        for (const char* path : {"", "tree.shop"}) {
            const Value data = Json::Parse(text);
            ReadRemovingSpoiltRows(data, path, [&] { return FromValue<Ref<Shop>>(data, path); });
            EXPECT_EQ(Json::Write(data), whatIsLeft);
        }
    }
    // The cases hold 3, 1, 1, 1 and 1 spoilt rows, and each case is read under two paths.
    EXPECT_EQ(log.TakeErrors().size(), 2 * 7);

    // `best` is no row, so nothing can be dropped for it. A list whose only row is spoilt throws
    // as well.
    for (const char* text : {R"({"best": {"id": {}}})", R"({"best": {"steps": {"60": "x", "90": 1}}})",
                             R"({"listed": 5})", R"({"listed": [5]})", "[]"}) {
        const Value data = Json::Parse(text);
        EXPECT_THROW(ReadRemovingSpoiltRows(data, "", [&] { return FromValue<Ref<Shop>>(data); }), DataError) << text;
        EXPECT_EQ(data, Json::Parse(text)) << "in no row";
    }
}

} // namespace
} // namespace Nuvo
