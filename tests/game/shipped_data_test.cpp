/*
 * Checks the data that ships with the game: its files must load without a complaint, and the views
 * that catalogue entries lead to must exist.
 */
#include "engine/assets/assets.h"
#include "engine/assets/catalogue.h"
#include "engine/data/type_registry.h"
#include "game/boot/game_registration.h"
#include "tests/engine/engine_fixture.h"

namespace Pellory {
namespace {

class ShippedDataTest : public EngineTest {
protected:
    // Runs before each test body, so the checks find the game's types already in the registry.
    ShippedDataTest() { RegisterGameTypes(TypeRegistry::Instance()); }
};

TEST_F(ShippedDataTest, EveryFileLoads) {
    EXPECT_THAT(Assets::CheckAll(), testing::IsEmpty());
}

void ExpectKnownViews(const XmlElement& element) {
    const Catalogue& catalogue = Catalogue::Current();
    // An element without a view is passed over, but its children are still searched. The address
    // goes through ReplacementFor first, so a replaced view is looked up under the address that
    // takes its place.
    if (const std::string* address = element.attributes.Find("view"); address)
        EXPECT_FALSE(catalogue.Find(catalogue.ReplacementFor(*address)).empty()) << element.place << ": " << *address;
    for (const XmlElement& child : element.children)
        ExpectKnownViews(child);
}

TEST_F(ShippedDataTest, EveryViewThatDataLeadsToExists) {
    for (const CatalogueEntry& entry : Catalogue::Current().Entries()) {
        // Definitions are skipped, so an address that appears only inside one is not checked here.
        if (entry.kind != EntryKind::Definitions)
            ExpectKnownViews(entry.root);
    }
}

} // namespace
} // namespace Pellory
