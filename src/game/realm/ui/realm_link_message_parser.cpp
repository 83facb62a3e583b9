/*
 * Writes places into messages as plain text and later turns that text into rich-text links. The
 * encode functions fill formats that come from data. `ParseMessage` finds the encoded places with
 * the regular expression and gives each link an id, which `TryParseRealmLink` reads back into a
 * target. The expression must therefore match what the formats produce.
 */
#include "game/realm/ui/realm_link_message_parser.h"

#include "engine/data/type_registry.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/records/site.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Pellory {

std::string RealmLinkMessageParser::EncodeRealmObjectLink(const Site& site) const {
    return Format(siteEncoding, site.x, site.y, site.z);
}

// Only the tile is passed on, so the encoded text has no floor.
std::string RealmLinkMessageParser::EncodeRealmObjectLink(const MultiSite& multiSite) const {
    return EncodeRealmObjectLink(multiSite.xyCoordinate);
}

std::string RealmLinkMessageParser::EncodeRealmObjectLink(RealmCoordinate tile) const {
    return Format(multiSiteEncoding, tile.x, tile.y);
}

std::string RealmLinkMessageParser::ParseMessage(std::string_view message) const {
    return regex.value().Replace(message, [this](const RegexMatch& match) { return EvaluateCoords(match); });
}

std::optional<RealmLinkTarget> RealmLinkMessageParser::TryParseRealmLink(std::string_view link) {
    if (!link.starts_with(LINK_ID_PREFIX))
        return std::nullopt;
    const std::vector<std::string> parts = Split(link.substr(LINK_ID_PREFIX.size()), LINK_ID_JOIN);
    if (parts.size() != 3)
        return std::nullopt;
    const std::optional<int> x = TryParse<int>(parts[0]);
    const std::optional<int> y = TryParse<int>(parts[1]);
    const std::optional<int> z = TryParse<int>(parts[2]);
    // One part that isn't a number makes the whole result null, so a link never leads to a
    // half-parsed place.
    return x && y && z ? std::optional(RealmLinkTarget{{*x, *y}, *z}) : std::nullopt;
}

void RealmLinkMessageParser::Describe(Fields<RealmLinkMessageParser>& fields) {
    fields.Add("pattern", &RealmLinkMessageParser::regexString)
        .Add("siteEncoding", &RealmLinkMessageParser::siteEncoding)
        .Add("multiSiteEncoding", &RealmLinkMessageParser::multiSiteEncoding)
        .Add("coordinatePlaceholder", &RealmLinkMessageParser::linkTextPattern)
        .AfterRead(&RealmLinkMessageParser::Initialize);
}

// Must run before `ParseMessage`, because `regex.value()` throws while the optional is empty.
void RealmLinkMessageParser::Initialize() {
    regex.emplace(regexString, RegexOptions{.ignoreCase = true});
}

std::string RealmLinkMessageParser::EvaluateCoords(const RegexMatch& match) const {
    const std::string x = match.Group(1);
    const std::string y = match.Group(2);
    // The first group is the whole match, and the next two are x and y. If there are more groups, the last one is the
    // floor.
    constexpr const char* wholeTile = "-1";
    // An optional floor group can exist without having matched. It then counts as the whole tile,
    // too.
    const std::string z = match.groups.size() > 3 ? match.groups.back().value_or(wholeTile) : wholeTile;
    // For x 12 and y 34 without a floor, the id is "rl:12,34,-1". The floor is always written,
    // because `TryParseRealmLink` requires three parts.
    const std::string id = Format("{0}{1}{2}{3}{4}{5}", LINK_ID_PREFIX, x, LINK_ID_JOIN, y, LINK_ID_JOIN, z);
    return Format("<link=\"{0}\">{1}</link>", id, Format(linkTextPattern, x, y));
}

const Registration realmLinkMessageParser([](TypeRegistry& types) { types.Add<RealmLinkMessageParser>(); });

} // namespace Pellory
