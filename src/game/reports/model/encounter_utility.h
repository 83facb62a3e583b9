#pragma once

#include "game/realm/records/site_type.h"
#include "game/realm/records/world_pve.h"
#include "game/reports/model/encounter_participant.h"
#include "runtime/value.h"

namespace Pellory {

/// The facts about an encounter, as seen by one side.
struct EncounterCircumstances {
    std::optional<ConflictType> conflictType = {};
    SiteType siteType{};
    bool isRally = false;
    EncounterParticipantType attackerType = EncounterParticipantType::User;
    EncounterParticipantType defenderType = EncounterParticipantType::PVE;
    EncounterParticipantSide actingSide = EncounterParticipantSide::Attacking;
    int interiorId = 0;
    bool selfHasMultipleParticipants = false;
    bool opponentHasMultipleParticipants = false;
};

/// Fills a `context` with facts about an encounter and its heroes. Attributes and skills can then be looked up for this
/// context. The functions never remove keys, so pass a new `Clone` of the context for each hero.
class EncounterUtility {
public:
    using Tags = std::vector<std::string>;

    static constexpr const char* CONFLICT_TYPE_CONTEXT_KEY = "conflict_type";
    static constexpr const char* SITE_TYPE_CONTEXT_KEY = "site_type";
    static constexpr const char* IS_RALLY_CONTEXT_KEY = "is_rally";
    static constexpr const char* IS_IN_CITY_CONTEXT_KEY = "is_in_city";
    static constexpr const char* IS_PVP_CONTEXT_KEY = "is_pvp";
    static constexpr const char* INTERIOR_TAG_CONTEXT_FORMAT = "location_tag_{0}";
    static constexpr const char* CONFLICT_SIDE_CONTEXT_KEY = "conflict_side";
    static constexpr const char* SELF_HAS_ALLIES_CONTEXT_KEY = "self_has_allies";
    static constexpr const char* OPPONENT_HAS_ALLIES_CONTEXT_KEY = "opponent_has_allies";
    static constexpr const char* OPPONENT_PARTICIPANT_TYPE_CONTEXT_KEY = "opponent_participant_type";
    static constexpr const char* IS_MAIN_PARTICIPANT_CONTEXT_KEY = "is_main_participant";

    static constexpr const char* COLLABORATIVE_CONTEXT_VALUE = "collaborative";
    static constexpr const char* ADVERSARIAL_CONTEXT_VALUE = "adversarial";
    static constexpr const char* DEFENDING_CONTEXT_VALUE = "defending";
    static constexpr const char* ATTACKING_CONTEXT_VALUE = "attacking";
    static constexpr const char* PVE_PARTICIPANT_CONTEXT_VALUE = "pve";
    static constexpr const char* USER_PARTICIPANT_CONTEXT_VALUE = "user";

    /// This and the next function add several facts about the encounter or its heroes to `context`, and return the same
    /// dictionary.
    static DictionaryRef GetEncounterContext(const DictionaryRef& context, const EncounterCircumstances& fight);
    static DictionaryRef UpdateContextWithHeroes(const DictionaryRef& context, const Tags& actingHeroTags,
                                                 const Tags& targetHeroTags,
                                                 std::optional<EncounterParticipantType> targetParticipantType,
                                                 bool isActingParticipantMain);

    static void UpdateContextWithConflictType(ConflictType conflictType, const DictionaryRef& context);
    static void UpdateContextWithSiteType(SiteType siteType, const DictionaryRef& context);
    static void UpdateContextWithIsRally(bool isRally, const DictionaryRef& context);
    /// Sets "is_in_city" to false if the site is a player's home, and otherwise to true.
    static void UpdateContextWithIsInCity(SiteType siteType, const DictionaryRef& context);
    static void UpdateContextWithIsPvp(EncounterParticipantType attackerType, EncounterParticipantType defenderType,
                                       const DictionaryRef& context);
    static void UpdateContextWithInteriorId(int interiorId, const DictionaryRef& context);
    static void UpdateContextWithConflictSide(EncounterParticipantSide conflictSide, const DictionaryRef& context);
    static void UpdateContextWithHasAllies(bool selfHasAllies, bool opponentHasAllies, const DictionaryRef& context);
    static void UpdateContextWithHeroTags(const Tags& tags, bool isActing, const DictionaryRef& context);
    static void UpdateContextWithOpponentParticipantType(EncounterParticipantType participantType,
                                                         const DictionaryRef& context);
    static void UpdateContextWithIsMainParticipant(bool isMainParticipant, const DictionaryRef& context);

    static std::string FormatEncounterTag(const std::string& tag, bool isActing);
};

} // namespace Pellory
