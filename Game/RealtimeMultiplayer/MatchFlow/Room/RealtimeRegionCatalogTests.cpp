/*
 * Checks how the region list is stored, read back and offered, with the stored text itself in
 * view.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/RealtimeRegionCatalog.h"

#include "Game/Testing/NewPlayer.h"

namespace quenrel {
namespace {

using Catalog = RealtimeRegionCatalog;
using RegionCatalog = NewPlayer;
using testing::ElementsAre;

TEST_F(RegionCatalog, OffersTheServersLastRegionsOrElseTheFallback) {
    EXPECT_EQ(Catalog::GetDisplayRegions().size(), 18u);
    Catalog::SaveCachedRegions({" JP/East ", "jp", "", "AUTO", "kr"});
    Catalog::SaveCachedRegions({});
    Catalog::SaveCachedRegions({" ", "/2"});
    // The two saves without a usable code left the first list alone. "AUTO" is stored, yet isn't
    // offered twice below.
    EXPECT_EQ(Preferences::GetText("rt.cached_regions_v1"), "jp,auto,kr");
    EXPECT_THAT(Catalog::GetDisplayRegions(), ElementsAre("Auto", "jp", "kr"));
}

TEST_F(RegionCatalog, ReadsAnUntidyList) {
    Preferences::SetText("rt.cached_regions_v1", ",eu,,EU, auto,/,us,");
    EXPECT_THAT(Catalog::LoadCachedRegions(), ElementsAre("eu", "us"));
}

}  // namespace
}  // namespace quenrel
