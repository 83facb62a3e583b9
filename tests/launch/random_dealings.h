#pragma once

#include "tests/launch/random_play.h"

namespace Pellory {

/// Plays at random like `RandomPlay`, and also does things that concern another player, such as writing to them or
/// visiting them. Random taps alone seldom do that.
class RandomDealings : public RandomPlay {
protected:
    using RandomPlay::RandomPlay;

    /// Does one random thing. Often this affects another player: `other` is that player's id, and `home` contains the
    /// tile of their home. The tile may be outdated, because they may have moved.
    void DealWith(int other, const Value& home);

    /// Prints what the player does, and the texts on the screen. This helps to find the cause of a failure.
    void Note(const std::string& deed);

private:
    /// Opens a view that has to do with the other player, such as their profile or the list of friends.
    void Approach(int other, const Value& home);
    /// Taps a random button among those that may affect other players, such as "Invite" or "Help".
    void TapADealing();
    /// Makes a random call that some screen can make, even if it makes no sense at the moment.
    void AskForAnything(int other);
    void SendSomebody(int other, const Value& home);
};

} // namespace Pellory
