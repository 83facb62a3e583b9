#pragma once

#include "engine/assets/asset.h"
#include "game/realm/records/realm_coordinate.h"
#include "runtime/fields_fwd.h"
#include "runtime/regex.h"

namespace Pellory {

struct MultiSite;
struct Site;

/// Where a link in a text leads.
struct RealmLinkTarget {
    bool operator==(const RealmLinkTarget&) const = default;

    RealmCoordinate tile = RealmCoordinate::Empty();
    /// The floor, or -1 for the whole tile.
    int z = -1;
};

/// Writes places of the realm into messages, and turns them into links again:
/// `data/settings/realm_link_message_parser.xml`.
class RealmLinkMessageParser : public Asset {
public:
    static constexpr std::string_view LINK_ID_PREFIX = "rl:";
    static constexpr std::string_view LINK_ID_JOIN = ",";

    std::string EncodeRealmObjectLink(const Site& site) const;
    std::string EncodeRealmObjectLink(const MultiSite& multiSite) const;
    std::string EncodeRealmObjectLink(RealmCoordinate tile) const;

    /// The result is rich text, so escape what a player wrote first.
    std::string ParseMessage(std::string_view message) const;
    /// Reads the id of a link that `ParseMessage` made.
    static std::optional<RealmLinkTarget> TryParseRealmLink(std::string_view link);

    static void Describe(Fields<RealmLinkMessageParser>& fields);

private:
    void Initialize();
    std::string EvaluateCoords(const RegexMatch& match) const;

    /// Its first two groups are x and y; with more, the last is the floor.
    std::string regexString;
    std::string siteEncoding;
    std::string multiSiteEncoding;
    std::string coordinatePlaceholder;
    std::optional<Regex> regex;
};

} // namespace Pellory
