/*
 * Runs the delivery service against a store that plays back scripted states, one for each look,
 * with the last one staying in force. The tests set the script for "sea" first, then await a call
 * and compare its result with the downloads, cancellations and log entries that it caused.
 */
#include "Engine/Testing/ScriptedAssetPacks.h"
#include "Game/DrawingLibrary/Packs/AndroidAssetPackDeliveryService.h"
#include "Game/DrawingLibrary/Packs/AssetPackLocalStatusCache.h"
#include "Game/Testing/NewPlayer.h"

namespace quenrel {
namespace {

using enum AssetPackStatus;

class AssetPackDelivery : public NewPlayer {
protected:
    ScriptedAssetPacks store;
    // Declared after the store, whose address it takes and which must therefore outlive it.
    AndroidAssetPackDeliveryService delivery{&store};
    const DrawingContentRef whale{
        .GroupId = "Sea", .AssetPackName = "sea", .DeliveryMode = DrawingDeliveryMode::PadOnDemand};
};

TEST_F(AssetPackDelivery, WaitsUntilThePackIsThereOrCannotCome) {
    struct Case {
        const char* name;
        std::vector<AssetPackStatus> states;
        bool arrives;
        int downloads;
    };
    // Each row gives the states in the order the service sees them, whether the pack arrives, and
    // how many downloads that takes. The six Unknown are exactly the service's limit; with five,
    // Completed would come before it asked for a download.
    const Case cases[] = {
        {"there already", {Completed}, true, 0},
        {"fetched", {NotInstalled, Pending, Downloading, Transferring, Completed}, true, 1},
        {"failed before, comes at the second try", {Failed, Downloading, Completed}, true, 1},
        {"fails twice", {NotInstalled, Downloading, Failed}, false, 1},
        {"wakes up when it is asked for", {Unknown, Unknown, Unknown, Unknown, Unknown, Unknown, Completed}, true, 1},
        {"over mobile data", {WaitingForWifi, Downloading, Completed}, true, 1},
        {"unheard of", {}, false, 0},
    };
    const LogCapture log;
    for (const Case& c : cases) {
        store.scripts["sea"] = c.states;
        // The store is shared by all cases, so its count starts afresh for each.
        store.downloads = 0;
        EXPECT_EQ(Await(delivery.EnsureAvailableAsync(whale, {})), c.arrives) << c.name;
        EXPECT_EQ(store.downloads, c.downloads) << c.name;
        if (c.arrives) EXPECT_TRUE(AssetPackLocalStatusCache::IsAvailable("sea")) << c.name;
    }
    store.allowsMobileData = false;
    store.scripts["sea"] = {WaitingForWifi};
    EXPECT_FALSE(Await(delivery.EnsureAvailableAsync(whale, {})));
    EXPECT_EQ(log.Count("User did not grant confirmation"), 1);
}

TEST_F(AssetPackDelivery, EndsAtOnceWhenThePlayerLeaves) {
    store.scripts["sea"] = {NotInstalled, Downloading};
    const CancelSource leaving;
    const Task<bool> delivered = delivery.EnsureAvailableAsync(whale, leaving.Token());
    // Far longer than the service's patience with an unknown status, which must not apply to a
    // running download.
    loop.StepFor(60);
    EXPECT_FALSE(delivered.IsDone()) << "packs may take as long as they need";
    EXPECT_FALSE(AssetPackLocalStatusCache::IsAvailable("sea"));
    leaving.Cancel();
    // One frame is enough for the waiting coroutine to notice and finish.
    loop.Step();
    ASSERT_TRUE(delivered.IsDone());
    EXPECT_FALSE(delivered.Result());
    EXPECT_EQ(store.cancels, 1);
}

TEST_F(AssetPackDelivery, AsksTheStoreOnlyForPacks) {
    // A failing script, so that the last status shows the store was asked, while content without a
    // pack gets its answers regardless of it.
    store.scripts["sea"] = {Failed};
    DrawingContentRef content = whale;
    content.DeliveryMode = DrawingDeliveryMode::LocalCatalogue;
    EXPECT_TRUE(Await(delivery.EnsureAvailableAsync(content, {})));
    EXPECT_EQ(Await(delivery.GetStatusAsync(content, {})), AssetPackAvailabilityStatus::NotRequired);
    EXPECT_EQ(Await(delivery.GetStatusAsync(whale, {})), AssetPackAvailabilityStatus::Unavailable);

    const LogCapture log;
    content = whale;
    content.AssetPackName.clear();
    EXPECT_FALSE(Await(delivery.EnsureAvailableAsync(content, {})));
    EXPECT_EQ(log.Count("AssetPackName is empty"), 1);
}

}  // namespace
}  // namespace quenrel
