#include "game/core/tables/table_codec.h"
#include "game/core/tables/tech_tree_table.h"
#include "runtime/json.h"

namespace Pellory {
namespace {

/// Reads one table into the member `tableMember` of `tables`, such as `&TechTree::items`.
template <auto tableMember>
void Read(std::string_view text, TechTree& tables, ReadContext& context) {
    // The member is a pointer to the table, and `Content` is the type of the table.
    using Content = std::remove_reference_t<decltype(*(tables.*tableMember))>;
    JsonReader reader(text, context.Path());
    // A text that begins with a bracket can't be null. Any other text is usually short, so it can be parsed twice.
    const bool isNull = !reader.IsAtContainer() && Json::Parse(text, context.Path()).IsNull();
    std::shared_ptr<Content> content;
    if (!isNull) {
        content = std::make_shared<Content>();
        TableCodec<tableMember, Content>::Read(reader, *content, context);
        reader.ExpectEnd();
    }
    tables.*tableMember = content;
}

template <auto tableMember>
Value Write(const TechTree& tables) {
    using Content = std::remove_reference_t<decltype(*(tables.*tableMember))>;
    WriteContext context;
    return tables.*tableMember ? TableCodec<tableMember, Content>::Write(*(tables.*tableMember), context) : Value();
}

} // namespace

void TechTreeTable::ReadJson(std::string_view text, TechTree& tables, ReadContext& context) const {
    switch (member) {
#define TABLE(member, ...)                                                                                             \
    case Member::member: return Read<&TechTree::member>(text, tables, context);
#include "game/core/tables/tech_tree_tables.def"
    }
}

std::string TechTreeTable::WriteJson(const TechTree& tables) const {
    switch (member) {
#define TABLE(member, ...)                                                                                             \
    case Member::member: return Json::Write(Write<&TechTree::member>(tables));
#include "game/core/tables/tech_tree_tables.def"
    }
}

} // namespace Pellory
