#pragma once

#include "tests/game/harness/answers.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {

/// Adds functions with which a test sets what the player owns.
template <class Fixture>
class WithPossessions : public Fixture {
protected:
    static constexpr int coins = 1;
    static constexpr int snacks = 2;
    static constexpr int timber = 3;

    void ReceiveItem(int id, int64_t count, int lastModified = 1) {
        ReceiveRow("user_items", id, {{"counter_unit_id", id}, {"count", count}, {"last_modified", lastModified}});
    }

    void ReceiveResource(int type, double amount, const DictionaryRef& more = {}) {
        more.Set("resource_type", type);
        more.Set("amount", amount);
        ReceiveRow("resources", type, more);
    }

    /// Sets the player's energy. From now on, it refills by one every five minutes.
    void ReceiveEnergy(double amount, int rowVersion, int type = 1) {
        ReceiveRow("user_energy", type,
                   {{"energy_type", type},
                    {"rate", 1},
                    {"cap", 20},
                    {"rate_interval", 300},
                    {"last_update_amount", amount},
                    {"last_update_time", Fixture::Now()},
                    {"row_version", rowVersion}});
    }

    /// Sets the level of the Living Room, which the code calls the townhall. At level 1, energy refills up to 50.
    void ReceiveTownhall(int level) { Fixture::Receive(Answers::Land(1, level)); }

    void ReceiveRow(const std::string& key, int id, const DictionaryRef& row) {
        Fixture::Receive(DictionaryRef{{key, DictionaryRef{{std::to_string(id), row}}}});
    }
};

using InventoryTest = WithPossessions<GameTest>;

} // namespace Pellory
