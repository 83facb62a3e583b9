#pragma once

#include "tests/localserver/game_fixture.h"

namespace LocalServer {

/// Fixture for tests of the city. It has functions that send the player's heroes to sites, and that poll the map.
class LocalServerRealm : public LocalServerGame {
protected:
    Value Poll(int segment) {
        return Post("nonessential/poll_segments_realm_state",
                    {{"segment_ids", segment}, {"include_server_determined_segments", "False"}})
            .Get("world_state");
    }

    /// Returns a site of this type and level, or null if there is none.
    Value Site(int type, int level = 1) {
        for (int segment = 0; segment < 16; ++segment) {
            for (const auto& [key, site] : Poll(segment).Get("sites").AsDictionary()) {
                if (site.Get("object_type") == Value(type) && site.Get("level") == Value(level))
                    return site;
            }
        }
        return {};
    }

    DictionaryRef Order(const Value& site, int intent) {
        return {{"target_type", site.Get("object_type")},
                {"target_id", site.Get("object_id")},
                {"target_x", site.Get("x")},
                {"target_y", site.Get("y")},
                {"target_z", site.Get("z")},
                {"intent", intent},
                {"costs", R"({"2": {"1": 100}})"}};
    }
    Value Send(const Value& site, int intent, const char* heroes = "[1]", const DictionaryRef& more = {}) {
        const DictionaryRef order = Order(site, intent);
        order["heroes"] = heroes;
        for (const auto& [key, value] : more)
            order[key] = value;
        return Post("world/send_user_reusable_march", order);
    }
    Value Command(const char* name, int march = 1) { return Post(name, {{"march_type", 220}, {"march_id", march}}); }
    Value March(int march = 1) {
        const std::string key = Format("(220, {0})", march);
        return Command("nonessential/get_user_march", march).Get("world_state").Get("marches").Get(key);
    }
    /// Waits until the march has arrived, either at its site or at home.
    void Follow(int march = 1) {
        server.AdvanceClock(TimeSpan::FromSeconds(March(march).Get("arrival_time").As<double>() - Now()));
    }
    double Now() { return Post("nonessential/ping/", {}).Get("server_time").As<double>(); }
    int64_t Coins() { return server.Saved("resources.1.amount").As<int64_t>(); }
};

} // namespace LocalServer
