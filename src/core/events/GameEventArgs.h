#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace core {

// The base of every game event: a plain object that describes what has happened, for all handlers to read. Its class
// needs ENGINE_TYPE, and names its base in Describe: events also reach the handlers of base classes.
//
//   class OutOfFuelInGeneratorEventArgs : public core::GameEventArgs {
//    public:
//     ENGINE_TYPE(OutOfFuelInGeneratorEventArgs)
//   };
class GameEventArgs {
 public:
  ENGINE_TYPE(GameEventArgs)
  virtual ~GameEventArgs() = 0;
};

// Events that design data (quest stages, scripts, screens) can raise and wait for, and that a battle server sends to
// clients.
class ScriptingGameEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(ScriptingGameEventArgs)
  ~ScriptingGameEventArgs() override = 0;
};

// An event that can be compared with an expected event in design data.
class IEquitableGameEventArgs {
 public:
  ENGINE_INTERFACE(IEquitableGameEventArgs)
  // Whether the other event meets the expectation of this one.
  virtual bool IsMatched(const GameEventArgs& other) const = 0;
};

// An event that a player has caused.
class IPlayerIdProvider {
 public:
  ENGINE_INTERFACE(IPlayerIdProvider)
  virtual int32_t GetPlayerId() const = 0;
};

// Marks events that a client sends to the meta server when they have advanced a quest.
class ITrustedGameEventArgs {
 public:
  ENGINE_INTERFACE(ITrustedGameEventArgs)
};

}  // namespace core
