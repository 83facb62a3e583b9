/*
 * Turns the circumstances of an encounter into text keys and values in a context dictionary that
 * the caller owns. `GetEncounterContext` writes what holds for the whole fight as seen from one
 * side, and `UpdateContextWithHeroes` adds what depends on the two heroes who meet. Both hand the
 * work to small setters, which can also be called alone and keep no state between calls. The
 * setters write different keys, so their order doesn't matter.
 */
#include "game/reports/model/encounter_utility.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/realm/records/interior.h"
#include "runtime/format.h"

namespace Pellory {

DictionaryRef EncounterUtility::GetEncounterContext(const DictionaryRef& context, const EncounterCircumstances& fight) {
    // All copies of a `DictionaryRef` share their entries, so this adds the facts to the caller's dictionary.
    if (fight.conflictType)
        UpdateContextWithConflictType(*fight.conflictType, context);
    // The site type is used twice: as a fact of its own here, and to derive "is_in_city" below.
    UpdateContextWithSiteType(fight.siteType, context);
    UpdateContextWithIsRally(fight.isRally, context);
    UpdateContextWithIsInCity(fight.siteType, context);
    UpdateContextWithIsPvp(fight.attackerType, fight.defenderType, context);
    UpdateContextWithInteriorId(fight.interiorId, context);
    UpdateContextWithConflictSide(fight.actingSide, context);
    // These two flags are relative to `actingSide`, while `attackerType` and `defenderType` are
    // not. To describe the same fight for the other side, flip `actingSide` and swap the two
    // flags, but leave the types as they are.
    UpdateContextWithHasAllies(fight.selfHasMultipleParticipants, fight.opponentHasMultipleParticipants, context);
    return context;
}

DictionaryRef EncounterUtility::UpdateContextWithHeroes(const DictionaryRef& context, const Tags& actingHeroTags,
                                                        const Tags& targetHeroTags,
                                                        std::optional<EncounterParticipantType> targetParticipantType,
                                                        bool isActingParticipantMain) {
    // The acting hero is the one whose attributes or skills depend on this context, also if this hero defends.
    UpdateContextWithHeroTags(actingHeroTags, /*isActing=*/true, context);
    UpdateContextWithHeroTags(targetHeroTags, /*isActing=*/false, context);
    // Without a target there is no type, and the key is not written. A value that the dictionary
    // already had for it would stay.
    if (targetParticipantType)
        UpdateContextWithOpponentParticipantType(*targetParticipantType, context);
    UpdateContextWithIsMainParticipant(isActingParticipantMain, context);
    return context;
}

void EncounterUtility::UpdateContextWithConflictType(ConflictType conflictType, const DictionaryRef& context) {
    // Any type other than `COLLABORATIVE` counts as adversarial. `GetEncounterContext` skips this
    // call for a fight without a type, so the key is then not written at all.
    const bool isCollaborative = conflictType == ConflictType::COLLABORATIVE;
    context.Set(CONFLICT_TYPE_CONTEXT_KEY, isCollaborative ? COLLABORATIVE_CONTEXT_VALUE : ADVERSARIAL_CONTEXT_VALUE);
}

void EncounterUtility::UpdateContextWithSiteType(SiteType siteType, const DictionaryRef& context) {
    context.Set(SITE_TYPE_CONTEXT_KEY, siteType);
}

void EncounterUtility::UpdateContextWithIsRally(bool isRally, const DictionaryRef& context) {
    context.Set(IS_RALLY_CONTEXT_KEY, isRally);
}

void EncounterUtility::UpdateContextWithIsInCity(SiteType siteType, const DictionaryRef& context) {
    context.Set(IS_IN_CITY_CONTEXT_KEY, siteType != SiteType::USER_CITY);
}

void EncounterUtility::UpdateContextWithIsPvp(EncounterParticipantType attackerType,
                                              EncounterParticipantType defenderType, const DictionaryRef& context) {
    // Both sides must be users. The first comparison is needed because two PVE sides would also be
    // equal to each other.
    context.Set(IS_PVP_CONTEXT_KEY, attackerType == EncounterParticipantType::User && defenderType == attackerType);
}

void EncounterUtility::UpdateContextWithInteriorId(int interiorId, const DictionaryRef& context) {
    // Writes one key for each tag, so the tag "quiet" sets "location_tag_quiet" to true. Tags that
    // the interior lacks are not set to false; their keys are just not written.
    for (const Ref<InteriorTag>& tag : TechTreeStore::Tables().interiorTags[interiorId])
        context.Set(Format(INTERIOR_TAG_CONTEXT_FORMAT, tag->tag), true);
}

void EncounterUtility::UpdateContextWithConflictSide(EncounterParticipantSide conflictSide,
                                                     const DictionaryRef& context) {
    // A side other than `Defending` is written as "attacking".
    const bool isDefending = conflictSide == EncounterParticipantSide::Defending;
    context.Set(CONFLICT_SIDE_CONTEXT_KEY, isDefending ? DEFENDING_CONTEXT_VALUE : ATTACKING_CONTEXT_VALUE);
}

void EncounterUtility::UpdateContextWithHasAllies(bool selfHasAllies, bool opponentHasAllies,
                                                  const DictionaryRef& context) {
    context.Set(SELF_HAS_ALLIES_CONTEXT_KEY, selfHasAllies);
    context.Set(OPPONENT_HAS_ALLIES_CONTEXT_KEY, opponentHasAllies);
}

void EncounterUtility::UpdateContextWithHeroTags(const Tags& tags, bool isActing, const DictionaryRef& context) {
    // A tag that occurs twice sets the same key to true again, which changes nothing.
    for (const std::string& tag : tags)
        context.Set(FormatEncounterTag(tag, isActing), true);
}

void EncounterUtility::UpdateContextWithOpponentParticipantType(EncounterParticipantType participantType,
                                                                const DictionaryRef& context) {
    const bool isPve = participantType == EncounterParticipantType::PVE;
    context.Set(OPPONENT_PARTICIPANT_TYPE_CONTEXT_KEY,
                isPve ? PVE_PARTICIPANT_CONTEXT_VALUE : USER_PARTICIPANT_CONTEXT_VALUE);
}

void EncounterUtility::UpdateContextWithIsMainParticipant(bool isMainParticipant, const DictionaryRef& context) {
    context.Set(IS_MAIN_PARTICIPANT_CONTEXT_KEY, isMainParticipant);
}

std::string EncounterUtility::FormatEncounterTag(const std::string& tag, bool isActing) {
    // The prefix keeps the two heroes apart in one dictionary. If both have the tag "loud", the
    // context gets "self_tag_loud" and "opponent_tag_loud".
    return Format(isActing ? "self_tag_{0}" : "opponent_tag_{0}", tag);
}

} // namespace Pellory
