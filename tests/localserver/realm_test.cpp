#include "localserver/core/world.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

class LocalServerRealm : public LocalServerGame {
protected:
    Value Poll(int segment) {
        return Post("nonessential/poll_segments_realm_state",
                    {{"segment_ids", segment}, {"include_server_determined_segments", "False"}})
            .Get("world_state");
    }
    std::string Home() { return Format("(100, {0})", player.userId); }
};

TEST_F(LocalServerRealm, TheCastThePlayerAndEverySampleSiteStandOnPlots) {
    std::vector<std::string> plots;
    for (const Value& plot : World::Setting("plots").AsList())
        plots.push_back(Format("{0} {1}", plot.Get("x"), plot.Get("y")));
    int homes = 0;
    HashSet<std::string> kinds;
    for (int segment = 0; segment < 16; ++segment) {
        for (const auto& [key, site] : Poll(segment).Get("sites").AsDictionary()) {
            EXPECT_THAT(plots, testing::Contains(Format("{0} {1}", site.Get("x"), site.Get("y")))) << key;
            if (site.Get("object_type") == Value(100))
                ++homes;
            else
                kinds.Add(Format("{0}.{1}", site.Get("object_type"), site.Get("level")));
        }
    }
    EXPECT_EQ(homes, 13);
    EXPECT_EQ(kinds.Count(), 7) << "three rivals, two jobs, a fund and a lobby";
    EXPECT_EQ(Post("world/get_user_city", {}).Get("user_city").Get("site_object_id"), player.userId);
}

TEST_F(LocalServerRealm, PinsAreForPlacesInTheCityAndRunOut) {
    const auto pin = [&](int x) {
        return Post("world/create_bookmark", {{"x", x}, {"y", 2}, {"name", "Café"}, {"bookmark_type", 0}});
    };
    EXPECT_EQ(pin(1).Get("bookmarks").Get("1").Get("name"), "Café");
    EXPECT_THAT(pin(64).ToString(), HasSubstr("outside"));
    EXPECT_TRUE(Post("world/delete_bookmark", {{"bookmark_id", 1}}).Get("bookmarks").AsDictionary().At("1").IsNull());
    EXPECT_THAT(Post("world/delete_bookmark", {{"bookmark_id", 1}}).ToString(), HasSubstr("no such pin"));
    for (int count = 0; count < 20; ++count)
        EXPECT_FALSE(pin(count).Get("bookmarks").IsNull());
    EXPECT_THAT(pin(1).ToString(), HasSubstr("no pins left"));
}

} // namespace
} // namespace LocalServer
