// For tests of a whole tool, started as ./tools starts it.
#pragma once

#include <gmock/gmock.h>

#include "Engine/Base/Log.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Game/Tools/Program/Tools.h"

namespace quenrel {

class RunningTool : public testing::Test {
protected:
    using Words = std::vector<std::string>;

    // Gives the exit code.
    int Run(const Words& words) {
        testing::internal::CaptureStdout();
        testing::internal::CaptureStderr();
        const int code = RunTools(words);
        complaints = testing::internal::GetCapturedStderr();
        printed = testing::internal::GetCapturedStdout();
        return code;
    }
    // A tool with a window, played by the robot. Its pictures go to build/shots.
    void Play(Words words, const std::string& script) {
        const Path shots = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "shots";
        words.insert(words.end(), {"--script", Write("script", script), "--shots", shots});
        EXPECT_EQ(Run(words), 0) << complaints;
    }
    Path Write(const Path& name, std::string_view content) {
        Files::WriteAtomically(folder / name, content, Survives::Kill);
        return folder / name;
    }

    const TemporaryFolder scratch;
    const Path folder = scratch;
    const LogCapture log;
    std::string printed, complaints;  // by the last run
};

}  // namespace quenrel
