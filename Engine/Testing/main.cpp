// What every test program begins with: each test runs in a sandbox of its own.
//
// With --entries SOURCE_FOLDER FILE it runs nothing, but writes an entry for each test into that file for the runner,
// named by folder, suite and test. Suites whose names are the same up to the word "Together" get one entry for all
// their tests, so that they can share what takes long to set up.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "Engine/Data/Sandbox.h"

using namespace quenrel;

namespace {

class EachInASandbox : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { _sandbox.emplace(); }
    void OnTestEnd(const testing::TestInfo&) override { _sandbox.reset(); }

    std::optional<Sandbox> _sandbox;
};

std::string Entries(const Path& sources) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    std::string entries;
    std::set<std::string> filters;
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int k = 0; k < suite.total_test_count(); ++k) {
            const testing::TestInfo& test = *suite.GetTestInfo(k);
            const Path folder = std::filesystem::relative(test.file(), sources).parent_path();
            std::string filter = fmt::format("{}.{}", suite.name(), test.name());
            const size_t together = std::string_view(suite.name()).find("Together");
            if (together != std::string::npos) filter.replace(together, filter.size(), "Together*");
            if (!filters.insert(filter).second) continue;
            entries += fmt::format(
                "add_test([[{0}/{1}]] [[{2}]] [[--gtest_filter={1}]])\n"
                "set_tests_properties([[{0}/{1}]] PROPERTIES WORKING_DIRECTORY [[{3}]]\n"
                "  SKIP_REGULAR_EXPRESSION [[ SKIPPED ]])\n",
                folder.string(), filter, program, sources.string());
        }
    }
    return entries;
}

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    if (argc == 4 && std::string_view(argv[1]) == "--entries") {
        Files::WriteAtomically(argv[3], Entries(argv[2]));
        return 0;
    }
    testing::UnitTest::GetInstance()->listeners().Append(new EachInASandbox);
    return RUN_ALL_TESTS();
}
