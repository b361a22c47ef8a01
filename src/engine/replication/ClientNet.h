#pragma once

#include <array>
#include <cstdint>

#include "engine/base/FunctionRef.h"
#include "engine/replication/ClientClock.h"
#include "engine/replication/Links.h"
#include "engine/replication/Prediction.h"
#include "engine/replication/ReplicaCopies.h"

namespace engine {

// The network side of a client: reads snapshots, updates the clock, sends commands and predicts.
class ClientNet final : public INetSide {
 public:
  ClientNet(World& world, LayoutRegistry& layouts, Replicas& replicas, Links& links);

  void OnGreeted(Entity) override {}  // the server sends the network id
  void OnLost(Entity connection) override;
  bool Read(Entity connection, PacketKind kind, BitReader& reader) override;

  // The steps of an update, in this order.
  void Advance();
  void SendCommands();
  void ListArrivals();
  void ShowCopies();
  void Predict(FunctionRef<void()> playTick);

  const ClientClock& Clock() const { return _clock; }
  const ReplicaCopies& Copies() const { return _copies; }
  const Prediction& Played() const { return _prediction; }
  uint32_t TakePredictionErrors() { return _prediction.TakeErrors(); }

 private:
  static constexpr uint32_t kStamps = 256;

  bool ReadWelcome(Entity connection, BitReader& reader);
  bool ReadTemplates(BitReader& reader);
  bool ReadSnapshot(Entity connection, BitReader& reader);

  World& _world;
  LayoutRegistry& _layouts;
  Links& _links;
  ClientClock _clock;
  ReplicaCopies _copies;
  Prediction _prediction;
  EntityQuery _connections;
  uint32_t _shownTick = 0;  // that of the last update, which the player still sees during the next one
  uint32_t _lastStamp = 0;
  std::array<double, kStamps> _stampTimes{};  // the times at which the last packets were sent
  BitWriter _writer;
};

}  // namespace engine
