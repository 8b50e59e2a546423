// What every test program begins with: each test runs in a sandbox of its own.
//
// With --entries SOURCE_FOLDER FILE it runs nothing, but writes an entry for each test into that file for the runner,
// named by folder, suite and test.
#include <fmt/format.h>
#include <gmock/gmock.h>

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
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int k = 0; k < suite.total_test_count(); ++k) {
            const testing::TestInfo& test = *suite.GetTestInfo(k);
            const Path folder = std::filesystem::relative(test.file(), sources).parent_path();
            entries += fmt::format(
                "add_test([[{0}/{1}.{2}]] [[{3}]] [[--gtest_filter={1}.{2}]])\n"
                "set_tests_properties([[{0}/{1}.{2}]] PROPERTIES WORKING_DIRECTORY [[{4}]]\n"
                "  SKIP_REGULAR_EXPRESSION [[ SKIPPED ]])\n",
                folder.string(), suite.name(), test.name(), program, sources.string());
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
