#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "engine/process/FrameHost.h"

namespace engine {

class TypeRegistry;

// The settings of a program, made before it starts.
class ProcessSetup {
 public:
  using RegisterTypes = void (*)(TypeRegistry&);

  // Adds the libraries' functions. Their order decides which of two types with the same id keeps it.
  void Types(std::initializer_list<RegisterTypes> functions) { _types.insert(_types.end(), functions); }
  // Adds a function that is called once before the first frame, in the order of addition. An exception is logged as
  // fatal, and the next function is called; the host decides whether the process continues.
  void OnStart(std::string name, std::function<void()> hook) { _start.emplace_back(std::move(name), std::move(hook)); }
  // Sets a function that is called once after the last frame.
  void OnQuit(std::function<void()> callback) { _quit = std::move(callback); }

 private:
  friend class Process;

  std::vector<RegisterTypes> _types;
  std::vector<std::pair<std::string, std::function<void()>>> _start;
  std::function<void()> _quit;
};

// Runs the program, from its start to its end.
class Process {
 public:
  // Runs the program and returns its exit code. Call it once per process, on the main thread.
  static int Run(int argc, char** argv, const std::function<void(ProcessSetup&)>& setup);

  // The command line's arguments, without the program's name.
  static const std::vector<std::string>& Arguments();

  // Asks the program to end after the current frame. The first code other than 0 is kept. Usable on any thread. A
  // terminate signal has the same effect; so has an interrupt, with code 130.
  static void RequestQuit(int code = 0);
  // Whether RequestQuit was called.
  static bool IsQuitting();
};

}  // namespace engine
