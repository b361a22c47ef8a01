#pragma once

#include <memory>

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/SystemGroup.h"

namespace engine {

// A system that plays recorded changes whenever its group runs. For another point, derive a class with its own place.
class CommandPoint : public System {
 public:
  ENGINE_TYPE(CommandPoint)

  // Always returns the same buffer. Available from OnCreate on, also outside of updates.
  CommandBuffer& Commands();
  // Plays the commands at once, between updates.
  void Play() { Commands().Play(); }

 protected:
  void OnUpdate() override { Play(); }

 private:
  std::unique_ptr<CommandBuffer> _commands;
};

// The points that every world has. World::Commands returns their buffers.

class BeginInitializationPoint final : public CommandPoint {
 public:
  ENGINE_TYPE(BeginInitializationPoint)
  static void Place(SystemPlace& p) { p.In("InitializationGroup").First(); }
};
class EndInitializationPoint final : public CommandPoint {
 public:
  ENGINE_TYPE(EndInitializationPoint)
  static void Place(SystemPlace& p) { p.In("InitializationGroup").Last(); }
};
class BeginSimulationPoint final : public CommandPoint {
 public:
  ENGINE_TYPE(BeginSimulationPoint)
  static void Place(SystemPlace& p) { p.In("SimulationGroup").First(); }
};
// Runs after the systems for relevancy and snapshots, and before the one that sends remote calls: they are Last, too.
class EndSimulationPoint final : public CommandPoint {
 public:
  ENGINE_TYPE(EndSimulationPoint)
  static void Place(SystemPlace& p) { p.In("SimulationGroup").Last(); }
};
class EndFixedStepPoint final : public CommandPoint {
 public:
  ENGINE_TYPE(EndFixedStepPoint)
  static void Place(SystemPlace& p) { p.In("FixedStepGroup").Last(); }
};
class BeginPresentationPoint final : public CommandPoint {
 public:
  ENGINE_TYPE(BeginPresentationPoint)
  static void Place(SystemPlace& p) { p.In("PresentationGroup").First(); }
};

}  // namespace engine
