#include "game/core/records/user.h"

#include "foundation/ui/color_extension.h"
#include "game/core/records/player_text.h"
#include "game/core/stores/config_store.h"
#include "game/groups/model/group_service.h"
#include "runtime/fields.h"
#include "runtime/unicode.h"

namespace Pellory {
namespace {

std::string Colored(const std::string& playerText, const Color& color) {
    return "<color=#" + ColorExtension::ToHex(color) + ">" + PlayerText::Escape(playerText) + "</color>";
}

} // namespace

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

std::string UserExtension::FormatUsernameWithColorTag(const std::string& username, std::optional<int> groupId,
                                                      const std::string& groupTag, const Color& sameGroupColor,
                                                      const Color& otherGroupColor) {
    if (groupTag.empty())
        return PlayerText::Escape(username);
    const Color& color = GroupService::IsMyGroup(groupId) ? sameGroupColor : otherGroupColor;
    return Colored("[" + groupTag + "]", color) + " " + PlayerText::Escape(username);
}

std::string UserExtension::GetFormattedUsernameWithColorTag(const User& user, const Color& sameGroupColor,
                                                            const Color& otherGroupColor) {
    return FormatUsernameWithColorTag(user.username, user.groupId, user.groupTag, sameGroupColor, otherGroupColor);
}

std::string UserExtension::FormatUsernameWithColor(const std::string& username, std::optional<int> groupId,
                                                   const std::string& groupTag, const Color& sameGroupColor,
                                                   const Color& otherGroupColor) {
    return Colored(FormatUsername(username, groupTag),
                   GroupService::IsMyGroup(groupId) ? sameGroupColor : otherGroupColor);
}

std::string UserExtension::GetFormattedUsernameWithColor(const User& user, const Color& sameGroupColor,
                                                         const Color& otherGroupColor) {
    return FormatUsernameWithColor(user.username, user.groupId, user.groupTag, sameGroupColor, otherGroupColor);
}

std::string UserExtension::FormatTagWithColor(const std::string& groupTag, const Color& sameGroupColor,
                                              const Color& otherGroupColor) {
    return Colored(groupTag, GroupService::IsMyGroupTag(groupTag) ? sameGroupColor : otherGroupColor);
}

char32_t UserExtension::ValidateUsernameCharacters(char32_t addedChar) {
    std::string typed;
    AppendUtf8(typed, addedChar);
    const std::optional<Regex>& allowed = ConfigStore::Instance().UsernameAllowedCharRegex();
    return !allowed || allowed->IsMatch(typed) ? addedChar : 0;
}

char32_t UserExtension::ValidateTagCharacters(char32_t addedChar) {
    std::string typed;
    AppendUtf8(typed, addedChar);
    const std::string upper = ToUpper(typed);
    size_t position = 0;
    const char32_t first = NextCodePoint(upper, position);
    // A letter whose capital is several letters stays as it is.
    return position == upper.size() ? first : addedChar;
}

void UsersPacket::Describe(Fields<UsersPacket>& fields) {
    fields.Add("users", &UsersPacket::users);
}

} // namespace Pellory
