/*
 * Converts rewards from and to records; `Read` and `Write` must agree on the keys, or written
 * rewards can't be read back.
 */
#include "localserver/core/reward.h"

namespace LocalServer {

Reward Reward::Read(const Value& record) {
    return {record.Get("reward_type").As<RewardType>(), record.Get("reward_id").As<int>(),
            record.Get("amount").As<int64_t>()};
}

DictionaryRef Reward::Write() const {
    return {{"reward_type", type}, {"reward_id", id}, {"amount", amount}};
}

} // namespace LocalServer
