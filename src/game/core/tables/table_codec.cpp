/*
 * Reads and writes the single records of the tables. The list and dictionary codecs in
 * `table_codec.h` walk down to a record and then call `TableCodec<table, Ref<T>>`, whose functions
 * are defined here, where the record headers are included. The block at the end instantiates them
 * for each table in `tech_tree_tables.def`.
 */
#include "game/core/tables/table_codec.h"

#include "game/common/records/reward_proxy.h"
#include "game/common/records/unfolding.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_attribute.h"
#include "game/equipment/records/equipment_product.h"
#include "game/equipment/records/equipment_sell_value.h"
#include "game/equipment/records/equipment_slot.h"
#include "game/equipment/records/equipment_style.h"
#include "game/equipment/records/equipment_upgrade.h"
#include "game/events/records/check_in.h"
#include "game/events/records/clan_chest.h"
#include "game/events/records/competition.h"
#include "game/groups/records/group_role.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_level_curve.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/pve_hero.h"
#include "game/heroes/records/skill.h"
#include "game/heroes/records/skill_attribute.h"
#include "game/home/records/building.h"
#include "game/home/records/land_detail.h"
#include "game/home/records/lobby.h"
#include "game/inventory/records/counter_unit.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/inventory_category.h"
#include "game/inventory/records/resource.h"
#include "game/inventory/records/reward_deep_link.h"
#include "game/realm/records/abstract_pve.h"
#include "game/realm/records/interior.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/world_pve.h"
#include "game/research/records/action_record.h"
#include "game/research/records/attribute.h"
#include "game/research/records/requirement.h"
#include "game/store/records/store_layout.h"
#include "game/store/records/subscription.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/tutorial_stage.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// The type of a table's innermost elements. For `Dictionary<K, std::vector<T>>`, this is `T`.
template <class Content>
struct RecordIn {
    using Type = Content;
};

template <class T>
struct RecordIn<std::vector<T>> : RecordIn<T> {};

// Drops the key type and continues with the value type, so a dictionary of dictionaries of lists
// takes three steps to reach its element type.
template <class K, class V>
struct RecordIn<Dictionary<K, V>> : RecordIn<V> {};

} // namespace

void ExpectNull(JsonReader& reader, std::string_view container, const ReadContext& context) {
    // The value has to be read even if it is null, because the callers return right after this and
    // the reader would otherwise stay in front of it.
    if (const Value found = reader.ReadValue(); !found.IsNull())
        context.FailExpected(container, found);
}

template <auto table, class T>
void TableCodec<table, Ref<T>>::Read(JsonReader& reader, Ref<T>& target, ReadContext& context) {
    Engine::Detail::ReadJson(reader, target, context);
}

template <auto table, class T>
Value TableCodec<table, Ref<T>>::Write(const Ref<T>& source, WriteContext& context) {
    return Codec<Ref<T>>::Write(source, context);
}

// Explicit instantiation gives other files something to link against, since they see only the
// declarations. A content type such as `Dictionary<K, V>` contains a comma, at which the
// preprocessor splits it, so the type is taken as `__VA_ARGS__`. Two tables with the same record
// type don't clash, because the member pointer is a template argument, too.
#define TABLE(member, key, code, name, rule, ...)                                                                      \
    template struct TableCodec<&TechTree::member, RecordIn<__VA_ARGS__>::Type>;
#include "game/core/tables/tech_tree_tables.def"

} // namespace Pellory
