#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "engine/process/FrameHost.h"

namespace engine {

class TypeRegistry;

// What a program tells about itself before it starts.
class ProcessSetup {
 public:
  using RegisterTypes = void (*)(TypeRegistry&);

  // The libraries' functions, called in this order: it decides which of two types keeps an id.
  void Types(std::initializer_list<RegisterTypes> functions) { _types.insert(_types.end(), functions); }
  // Called once before the first frame, in the order given. One that throws is logged at Fatal; the next are called all
  // the same, and whether the process goes on is the host's decision.
  void OnStart(std::string name, std::function<void()> hook) { _start.emplace_back(std::move(name), std::move(hook)); }
  // Called once after the last frame.
  void OnQuit(std::function<void()> callback) { _quit = std::move(callback); }

 private:
  friend class Process;

  std::vector<RegisterTypes> _types;
  std::vector<std::pair<std::string, std::function<void()>>> _start;
  std::function<void()> _quit;
};

// The start, the frames and the end of the program.
class Process {
 public:
  // Runs the program and gives its exit code. Once per process, on the main thread.
  static int Run(int argc, char** argv, const std::function<void(ProcessSetup&)>& setup);

  // The arguments of the command line, without the program's name.
  static const std::vector<std::string>& Arguments();

  // Only asks: the frame under way is finished. The first code other than 0 stays. Any thread; interrupt and terminate
  // signals ask for the same.
  static void RequestQuit(int code = 0);
  // True from the first request on.
  static bool IsQuitting();
};

}  // namespace engine
