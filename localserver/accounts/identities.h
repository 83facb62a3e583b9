#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// The accounts that are opened by a password or an Apple ID rather than by a device. Each has a "channel"
/// and a "name", and is linked once it has a "user_id". What cannot be done throws `Refusal`.
class Identities {
public:
    static constexpr int passwordChannel = 20;
    static constexpr int appleChannel = 39;

    explicit Identities(State& state) : state(state) {}

    ValueDictionary Register(const std::string& email, const std::string& password);
    ValueDictionary WithPassword(const std::string& email, const std::string& password) const;
    /// There is nobody to ask about the token, so one that is new to the server gets a new account.
    ValueDictionary OfAppleToken(const std::string& token);

    std::vector<ValueDictionary> LinkedTo(int userId) const;

private:
    State& state;
};

} // namespace LocalServer
