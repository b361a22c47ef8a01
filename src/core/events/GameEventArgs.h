#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace core {

// The base of every game event: a plain object that tells what has happened, made by the publisher and read by all
// handlers. Its class needs ENGINE_TYPE, and names its base in Describe: handlers of the bases hear of it, too.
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

// The events that data (quest stages, scripts, screens) can raise and wait for, and that a battle server passes on to
// clients.
class ScriptingGameEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(ScriptingGameEventArgs)
  ~ScriptingGameEventArgs() override = 0;
};

// An event that can be compared with one that data describes.
class IEquitableGameEventArgs {
 public:
  ENGINE_INTERFACE(IEquitableGameEventArgs)
  // Whether the other one fulfils this.
  virtual bool IsMatched(const GameEventArgs& other) const = 0;
};

// An event that some player caused.
class IPlayerIdProvider {
 public:
  ENGINE_INTERFACE(IPlayerIdProvider)
  virtual int32_t GetPlayerId() const = 0;
};

// The mark of events that a client passes on to the meta side when they have moved a quest on.
class ITrustedGameEventArgs {
 public:
  ENGINE_INTERFACE(ITrustedGameEventArgs)
};

}  // namespace core
