#include "Engine/Async/Prepared.h"

#include <gmock/gmock.h>

namespace quenrel {
namespace {

TEST(Prepared, IsMadeOnceAndWaitedFor) {
    std::atomic<int> made = 0;
    std::vector<std::shared_ptr<Prepared<int>>> all;
    for (int i = 0; i < 200; ++i) {
        all.push_back(Prepared<int>::Begin([&made, i] {
            ++made;
            return i;
        }));
        EXPECT_EQ(all.back()->Get(), i);  // sometimes before a worker comes to it, sometimes after
        EXPECT_TRUE(all.back()->IsReady());
    }
    FinishBackgroundWork();
    EXPECT_EQ(made, 200);
}

}  // namespace
}  // namespace quenrel
