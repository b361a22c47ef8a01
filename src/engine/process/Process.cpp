/*
 * Takes the program from its start to its exit code: prepares the process, makes the frame host,
 * registers the types, calls the start hooks, runs frames until somebody asks to quit, and then
 * shuts down in a fixed order. The request to quit lives in two atomics, shared by signal
 * handlers, other threads and the frame loop.
 */
#include "engine/process/Process.h"

#include <algorithm>
#include <atomic>
#include <csignal>

#include "engine/base/Memory.h"
#include "engine/base/Numeric.h"
#include "engine/files/Files.h"
#include "engine/files/KeyValues.h"
#include "engine/io/HttpClient.h"
#include "engine/log/Log.h"
#include "engine/log/LogTarget.h"
#include "engine/tasks/TaskHost.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

namespace {

constexpr double kSecondsForWorkers = 5;

const Logger kLog = Logger::Get("Process");

std::vector<std::string> arguments;
std::atomic<bool> isQuitting = false;
std::atomic<int> exitCode = 0;

// The first signal asks the program to end; a second one ends it the hard way. The exit code tells of an interruption,
// else a shell that starts one server after the other would go on.
void QuitOnSignals() {
  struct sigaction action = {};
  action.sa_handler = [](int signal) { Process::RequestQuit(signal == SIGINT ? 128 + SIGINT : 0); };
  // Restores the default action after the first delivery, separately for each signal: a SIGTERM
  // after a SIGINT still reaches the handler.
  action.sa_flags = static_cast<int>(SA_RESETHAND);
  for (int signal : {SIGINT, SIGTERM}) sigaction(signal, &action, nullptr);
}

void UseDataFolder() {
  const auto option = std::find(arguments.begin(), arguments.end(), "--data-dir");
  // The first occurrence counts; without a value after it, the option is ignored.
  if (option != arguments.end() && option + 1 != arguments.end()) SetPersistentFolder(*(option + 1));
}

void Call(LogLevel level, const std::string& name, const std::function<void()>& f) {
  try {
    f();
  } catch (...) {
    kLog.Write(level, std::current_exception(), "{Name} failed", name);
  }
}

}  // namespace

int Process::Run(int argc, char** argv, const std::function<void(ProcessSetup&)>& describe) {
  KeepFreedMemory();
  arguments.assign(argv + 1, argv + argc);
  QuitOnSignals();
  if (!RestoreFloatMode()) kLog.Error("The process began with inexact floats; they are exact again");
  // Comes before the setup and the start hooks, so that they already find the chosen folder.
  UseDataFolder();
  FrameHost host;

  ProcessSetup setup;
  describe(setup);
  TypeRegistry& types = TypeRegistry::Shared();
  for (auto registerTypes : setup._types) registerTypes(types);
  types.Freeze();
  for (const auto& [name, hook] : setup._start) Call(LogLevel::Fatal, name, hook);

  host.Run(IsQuitting);

  if (setup._quit) Call(LogLevel::Error, "The quit callback", setup._quit);
  HttpClient::CancelAll();
  tasks::CancelDelays();
  for (const std::string& name : tasks::EndWorkers(kSecondsForWorkers))
    kLog.Error("{Name} is still at work and is left behind", name);
  // Saved after the wait for the workers, to include values they set while finishing. The log is
  // flushed last, so that the messages of the shutdown are in it.
  KeyValues::Shared().Save();
  FlushLog();
  return exitCode;
}

const std::vector<std::string>& Process::Arguments() {
  return arguments;
}

// Signal handlers call this function, too: nothing but atomics here.
void Process::RequestQuit(int code) {
  int none = 0;
  // Replaces the code only while it is 0: requests with 0, 3 and 4 leave 3. The code is set before
  // the flag, so whoever sees the flag also finds the code.
  exitCode.compare_exchange_strong(none, code);
  isQuitting = true;
}

bool Process::IsQuitting() {
  return isQuitting;
}

}  // namespace engine
