#pragma once

#include "tests/client/random_play.h"

namespace Pellory {

/// Somebody who has dealings with another player, besides pressing anything. A finger that goes anywhere seldom gets to
/// them.
class RandomDealings : public RandomPlay {
protected:
    using RandomPlay::RandomPlay;

    /// `home` has the tile of the other player's, where that was a while ago.
    void DealWith(int other, const Value& home);

    /// Prints it with the texts on the screen, for whoever looks into a failure.
    void Note(const std::string& deed);

private:
    /// As toasts and links lead there.
    void Approach(int other, const Value& home);
    /// One of the buttons that concern people.
    void TapADealing();
    /// What the buttons of some screen ask for, whether it still makes sense or not.
    void AskForAnything(int other);
    void SendSomebody(int other, const Value& home);
};

} // namespace Pellory
