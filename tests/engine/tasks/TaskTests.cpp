#include <memory>
#include <stdexcept>
#include <string>

#include <gtest/gtest.h>

#include "engine/base/Error.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/Semaphore.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskHost.h"
#include "engine/tasks/TaskOwner.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

class Tasks : public testing::Test {
 protected:
  void Frame() {
    tasks::BeginFrame({++_frame, _frame * 0.1, _frame * 0.1});
    tasks::ResumeFrameWaits();
    tasks::ResumeEndOfFrame();
  }
  ~Tasks() override { tasks::EndFrames(); }

  uint64_t _frame = 0;
  std::string _log;
};

// Tells when a coroutine's locals go.
struct Local {
  std::string& log;
  std::string text;
  ~Local() { log += text; }
};

class Shop : public TaskOwner {
 public:
  Shop(Semaphore& gate, std::string& log) : _gate(gate), _log(log) {}
  ~Shop() { EndTasks(); }

  Task<int> Refresh(Task<int> answer) {
    auto lock = co_await _gate.Acquire();
    Local local{_log, "~"};
    _log += "w";
    int shops = co_await answer;
    _log += "!";
    co_return shops;
  }

 private:
  Semaphore& _gate;
  std::string& _log;
};

Task<std::string> Outcome(Task<int> task) {
  try {
    co_return std::to_string(co_await task);
  } catch (const TaskCancelled&) {
    co_return "cancelled";
  } catch (const std::exception& e) {
    co_return e.what();
  }
}

}  // namespace

TEST_F(Tasks, OwnersEndTakesItsCoroutinesAlong) {
  Semaphore gate;
  TaskSource<int> answer;
  auto shop = std::make_unique<Shop>(gate, _log);
  auto other = Outcome(shop->Refresh(answer.GetTask()));
  EXPECT_EQ(_log, "w");
  EXPECT_FALSE(gate.TryAcquire());

  shop.reset();
  EXPECT_EQ(_log, "w~");
  EXPECT_TRUE(gate.TryAcquire());
  answer.Set(5);
  Frame();
  EXPECT_EQ(_log, "w~");
  EXPECT_EQ(other.Result(), "cancelled");
}

TEST_F(Tasks, PostedFunctionsWaitForTheNextFrame) {
  PostToMain([&] {
    _log += "1";
    for (char c : {'a', 'b', 'c'}) PostToMain([&, c] { _log += c; });
  });
  Frame();
  EXPECT_EQ(_log, "1");
  Frame();
  EXPECT_EQ(_log, "1abc");
}

}  // namespace engine
