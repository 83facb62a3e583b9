#pragma once

#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_store.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {

/// Takes the place of the city's scene. `steps` records what the game asks of the scene, such as going to a tile, and
/// each step is completed immediately.
struct RecordingRealmScene : Object, IRealmScene {
    RecordingRealmScene() { current = this; }

    bool IsRealmSceneRunning() const override { return isRunning; }
    Ref<MultiSite> ActiveInterior() const override { return interior; }
    bool ShowsActivity(RealmKey activityKey) const override { return shownActivity == activityKey; }
    RealmCoordinate CameraCenter() const override { return pollRange.BottomLeft(); }
    bool IsCameraFollowingOrStoppingWithin(float distance) const override { return glide <= distance; }
    RealmRange GetPollRange() const override { return pollRange; }
    void FocusOnRealmObject(const Ref<RealmObject>& target) override;
    void FetchBuildingName(RealmCoordinate tile, Completion<void(std::string)> onName) override;
    void FetchInteriorTypeAndZone(RealmCoordinate, Completion<void(int, int)> onTypeAndZone) override;
    void TransitionToRealm(Completion<> onVisible) override;
    void GoToRealmLocation(RealmCoordinate tile, Completion<> onDidMove) override;
    void EnterMultiSite(int interiorType, const Ref<MultiSite>&, int zone, const Ref<SiteConfig>&, Callback<>,
                        Completion<> onEnter) override;
    void TrackMarch(const Ref<March>& march) override;

    bool isRunning = true;
    float glide = 0;
    RealmRange pollRange = RealmRange::Invalid();
    Ref<MultiSite> interior;
    std::optional<RealmKey> shownActivity;
    std::vector<std::string> steps;
};

/// The player is in a crew, and the world is empty at first. It has 100 by 100 tiles, in segments of 10 by 10 tiles.
class RealmTest : public GameTest {
protected:
    static constexpr int groupId = 5;
    static constexpr int mateId = 2;
    static constexpr int strangerId = 9;

    void SetUp() override;

    static RealmStore& Store() { return RealmStore::Instance(); }

    // The type in a `RealmKey` is a number: 100 to 113 are sites (`SiteType`), 201 to 258 are marches (`MarchType`),
    // and 300 to 307 are activities (`ActivityType`).

    /// Returns a site, march or activity in the form in which the server sends it. Its version is 1 unless `members`
    /// has another one.
    static DictionaryRef Record(RealmKey key, const DictionaryRef& members = {});
    static DictionaryRef Owned(int ownerId, RealmKey key, const DictionaryRef& members = {});
    /// `description` contains these values, separated by commas: the target's name, the id of its crew and the crew's
    /// tag, the target activity's id, initiator and type, the type of the target site, the targeted user, the intent
    /// and the targeted march. For a rival, the rival's id in the tables takes the place of the crew's id.
    static DictionaryRef MarchTo(RealmKey site, int ownerId, RealmKey key, const std::string& description,
                                 const DictionaryRef& members = {});
    /// Returns a record that tells the client that an object was deleted. Pass it to `Send` like any other record.
    static DictionaryRef Deletion(RealmKey key, uint64_t version = 1);

    static DictionaryRef Packet(const std::vector<DictionaryRef>& records);
    void Send(const std::vector<DictionaryRef>& records, int segment = -1);
    void SendGameState(const std::vector<DictionaryRef>& records);

    /// Returns the object ids of these records.
    template <class Records>
    static std::vector<int64_t> Ids(const Records& records) {
        std::vector<int64_t> ids;
        for (const auto& record : records)
            ids.push_back(record->objectId);
        return ids;
    }
    using IdList = std::vector<int64_t>;
};

} // namespace Pellory
