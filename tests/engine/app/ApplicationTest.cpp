#include "engine/app/Application.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/core/Files.h"

TEST(Application, ASecondGameOnOneDataFolderEndsButOneThatWasKilledHoldsNoLock) {
    const TemporaryFolder data;
    const auto run = [&data] {
        const char* arguments[] = {"knight", "--headless", "--script", "/dev/null", "--data", data.Path().c_str()};
        return Application{.name = "knight", .title = "Knight"}.Run(6, const_cast<char**>(arguments));
    };
    const pid_t first = fork();
    if (first == 0) {
        const FolderLock lock(data.Path());
        std::raise(SIGSTOP);
        _exit(0);
    }
    waitpid(first, nullptr, WUNTRACED);

    testing::internal::CaptureStderr();
    EXPECT_EQ(run(), 1);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("Knight is already running"));

    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    EXPECT_EQ(run(), 0);
}
