#include "game/core/records/user.h"

#include "game/core/stores/config_store.h"
#include "runtime/fields.h"
#include "runtime/unicode.h"

namespace Pellory {

void User::Describe(Fields<User>& fields) {
    fields.Inherit<GameUser>()
        .Add("power", &User::power)
        .Add("troop_kills", &User::troopKills)
        .Add("group_tag", &User::groupTag)
        .Add("group_id", &User::groupId)
        .Add("townhall_level", &User::townhallLevel)
        .Add("home_world_id", &User::homeWorldId)
        .Add("last_shard_transfer", &User::lastShardTransfer);
}

// The functions of `UserExtension` for coloured names are in `groups/model/user_colors.cpp`, because the colour depends
// on the player's crew.

std::string UserExtension::FormatUsername(const std::string& username, const std::string& groupTag) {
    return groupTag.empty() ? username : "[" + groupTag + "] " + username;
}

UserExtension::TagAndUsername UserExtension::SplitTagAndUsername(const std::string& tagAndUsername) {
    const size_t open = tagAndUsername.find('[');
    const size_t close = tagAndUsername.find(']');
    if (close == std::string::npos || open > close)
        return {std::nullopt, tagAndUsername};
    return {tagAndUsername.substr(open + 1, close - open - 1), tagAndUsername.substr(close + 1)};
}

char32_t UserExtension::ValidateUsernameCharacters(char32_t addedChar) {
    std::string typed;
    AppendUtf8(typed, addedChar);
    const std::optional<Regex>& allowed = ConfigStore::Instance().UsernameAllowedCharRegex();
    return !allowed || allowed->IsMatch(typed) ? addedChar : 0;
}

// Returns the capital form of the typed character, because the tags of crews are written in capitals.
char32_t UserExtension::ValidateTagCharacters(char32_t addedChar) {
    std::string typed;
    AppendUtf8(typed, addedChar);
    const std::string upper = ToUpper(typed);
    size_t position = 0;
    const char32_t capital = ReadAndAdvance(upper, position);
    // Returns the letter unchanged if its capital form consists of several letters, as that of "ß" does.
    return position == upper.size() ? capital : addedChar;
}

void UsersPacket::Describe(Fields<UsersPacket>& fields) {
    fields.Add("users", &UsersPacket::users);
}

} // namespace Pellory
