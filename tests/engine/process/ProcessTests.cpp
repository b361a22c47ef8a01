/*
 * Runs a whole process inside the test, from its start steps through three frames to the quit
 * handler, and then reads the log. Exceptions in a start step or in frame work are logged and do
 * not stop the rest.
 */
#include <stdexcept>

#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/process/Process.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/Workers.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"

namespace engine {

TEST(Process, RunsFramesUntilAskedToQuit) {
  TemporaryFolder folder;
  LogCapture log;
  int frames = 0, quits = 0;
  std::vector<Subscription> work;
  char name[] = "test";
  char* arguments[] = {name, nullptr};

  const int code = Process::Run(1, arguments, [&](ProcessSetup& p) {
    p.OnStart("broken", [] { throw std::runtime_error("no content"); });
    p.OnStart("game", [&] {
      FrameHost& host = *FrameHost::Current();
      work.push_back(host.Attach(FrameStep::Host, "ghosts", [] { throw std::runtime_error("boo"); }));
      work.push_back(host.Attach(FrameStep::Host, "count", [&] {
        if (++frames < 3) return;
        // The first request decides the exit code, so Run returns 3 and not 4.
        Process::RequestQuit(3);
        Process::RequestQuit(4);
      }));
      RunOnWorker([] { return Delay(1e6); });  // lasts until the process ends, which waits for its workers
    });
    p.OnQuit([&] {
      ++quits;
      EXPECT_TRUE(Process::IsQuitting());
      Logger::Get("Game").Info("The last line");
    });
  });

  EXPECT_EQ(code, 3);
  EXPECT_EQ(frames, 3);
  EXPECT_EQ(quits, 1);
  EXPECT_EQ(log.Count(LogLevel::Fatal, "broken"), 1) << log.Text();
  // The throwing subscription stays attached and is logged again in each of the three frames. The
  // next check, without a text, shows that there were no other errors.
  EXPECT_EQ(log.Count(LogLevel::Error, "ghosts"), 3) << log.Text();
  EXPECT_EQ(log.Count(LogLevel::Error), 3) << log.Text();
  EXPECT_EQ(log.Count(LogLevel::Info, "The last line"), 1) << log.Text();
}

}  // namespace engine
