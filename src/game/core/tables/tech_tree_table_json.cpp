#include "game/core/tables/table_codec.h"
#include "game/core/tables/tech_tree_table.h"
#include "runtime/json.h"

namespace Pellory {
namespace {

template <auto table>
void Read(std::string_view text, TechTree& tables, ReadContext& context) {
    using Content = std::remove_reference_t<decltype(*(tables.*table))>;
    JsonReader reader(text, context.Path());
    const bool isNull = !reader.IsAtContainer() && Json::Parse(text, context.Path()).IsNull();
    std::shared_ptr<Content> content;
    if (!isNull) {
        content = std::make_shared<Content>();
        TableCodec<table, Content>::Read(reader, *content, context);
        reader.ExpectEnd();
    }
    tables.*table = content;
}

template <auto table>
Value Write(const TechTree& tables) {
    using Content = std::remove_reference_t<decltype(*(tables.*table))>;
    WriteContext context;
    return tables.*table ? TableCodec<table, Content>::Write(*(tables.*table), context) : Value();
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
