/*
 * Checks how values are kept under keys: when a default steps in, how the keys of two users stay
 * apart, and how a preference store starts from defaults and writes changes through. The tests
 * also read the plain preferences, which shows the form and the key under which a value is kept.
 * Singletons are cleared after each test, so no storage or store lives on into the next.
 */
#include "app/storage/base_user_key_value_storage.h"
#include "app/stores/base_preference_store.h"
#include "foundation/singletons/derived_singleton.h"
#include "tests/engine/engine_fixture.h"

namespace Nuvo {
namespace {

using Slots = Dictionary<std::string, int>;

class KeyValueStorage : public EngineTest {
protected:
    ~KeyValueStorage() override { SingletonUtility::ClearSingletonInstances(); }

    PreferencesKeyValueStorage preferences;
};

TEST_F(KeyValueStorage, OnlyAnAbsentKeyGivesTheDefaultOrFails) {
    EXPECT_EQ(preferences.GetString("name", "nobody"), "nobody");
    EXPECT_THAT([&] { preferences.GetString("name"); },
                testing::ThrowsMessage<KeyNotFoundError>(testing::HasSubstr("name")));
    EXPECT_EQ(preferences.GetList<int>("seen", {1}), std::vector{1});

    // An empty list is a stored value, so the default {1} no longer steps in.
    preferences.SetList<int>("seen", {});
    EXPECT_THAT(preferences.GetList<int>("seen", {1}), testing::IsEmpty());
    preferences.SetDict("slots", Slots{{"firstSlot", 7}});
    EXPECT_EQ(preferences.GetString("slots"), R"({"firstSlot":7})");
    EXPECT_EQ(preferences.GetDict("slots", Slots()), (Slots{{"firstSlot", 7}}));
    EXPECT_THROW(preferences.GetList<int>("slots"), DataError);
}

TEST_F(KeyValueStorage, EachUserHasKeysOfTheirOwn) {
    New<BaseUserKeyValueStorage>("live", 7)->SetInt("seen", 1);
    // The newest storage becomes the instance, so user 7's "seen" is out of its sight, though
    // still kept under "live:7:seen".
    New<BaseUserKeyValueStorage>("live", 8);
    EXPECT_FALSE(BaseUserKeyValueStorage::Instance().HasKey("seen"));
    EXPECT_EQ(preferences.GetInt("live:7:seen"), 1);
}

struct Settings : DerivedSingleton<Settings, BasePreferenceStore> {
    Settings() {
        InitializeBoolCache("music", true);
        InitializeFloatCache("volume", 1);
        InitializeStringCache("name", "nobody");
        InitializeDictCache<std::string, int>("slots");
    }

    using BasePreferenceStore::GetBool, BasePreferenceStore::GetDict, BasePreferenceStore::GetFloat,
        BasePreferenceStore::GetString, BasePreferenceStore::UpdateBool, BasePreferenceStore::UpdateDict,
        BasePreferenceStore::UpdateFloat;
};

TEST_F(KeyValueStorage, PreferencesStartFromTheirDefaultsAndAreWrittenThrough) {
    const auto first = New<Settings>();
    EXPECT_TRUE(first->GetBool("music"));
    EXPECT_EQ(first->GetString("name"), "nobody");
    EXPECT_FALSE((first->GetDict<std::string, int>("slots") || first->Locale() || first->GetBool("unknown")));
    first->UpdateBool("music", false);
    first->UpdateFloat("volume", 0.25f);
    first->UpdateDict("slots", Slots{{"a", 1}});
    // Written past the first store, so the second can know it only from the preferences.
    preferences.SetString("locale", "fr");

    const auto second = New<Settings>();
    EXPECT_FALSE(second->GetBool("music"));
    EXPECT_EQ(second->GetFloat("volume"), 0.25f);
    EXPECT_EQ((second->GetDict<std::string, int>("slots")), (Slots{{"a", 1}}));
    EXPECT_FALSE((second->GetDict<std::string, std::string>("slots")));
    EXPECT_EQ(Settings::Instance().Locale(), "fr");

    // A plain store takes over as the instance. It is no Settings, so the lookup by that type
    // gives null.
    New<BasePreferenceStore>();
    EXPECT_EQ(Settings::TryInstance(), nullptr);
}

} // namespace
} // namespace Nuvo
