// Every test begins from left to right, whatever the test before it has left.
#include <gtest/gtest.h>

#include "Engine/UI/Rectangle.h"

namespace quenrel {
namespace {

struct LeftToRight : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Rectangle::SetMirrored(false); }
};

[[maybe_unused]] const bool kListens = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new LeftToRight);
    return true;
}();

}  // namespace
}  // namespace quenrel
