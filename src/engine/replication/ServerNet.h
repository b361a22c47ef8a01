#pragma once

#include <cstdint>
#include <vector>

#include "engine/replication/Links.h"
#include "engine/replication/Relevancy.h"
#include "engine/replication/SnapshotSender.h"

namespace engine {

// The network side of a server: numbers its clients, receives their commands and sends them snapshots.
class ServerNet final : public INetSide {
 public:
  ServerNet(World& world, LayoutRegistry& layouts, Replicas& replicas, Links& links);

  void OnGreeted(Entity connection) override;
  void OnLost(Entity connection) override;
  bool Read(Entity connection, PacketKind kind, BitReader& reader) override;

  // The steps of an update. The entity of a lost connection is destroyed after a whole initialization group has run.
  void DestroyLost();
  void SeeLost();
  void AdoptReplicas();
  void SendSnapshots();

  SnapshotSender& Sender() { return _sender; }
  Relevancy& GetRelevancy() { return _relevancy; }
  bool IsSettled(Entity connection) const;

 private:
  struct Client;  // exists for each connection entity
  struct Lost {
    Entity connection;
    bool wasSeen = false;
  };

  void SendTemplates(Entity connection);
  uint32_t LongestDelay(const Client& client) const;

  World& _world;
  LayoutRegistry& _layouts;
  Replicas& _replicas;
  Links& _links;
  SnapshotSender _sender;
  Relevancy _relevancy;
  EntityQuery _inGame;
  std::vector<Lost> _lost;
  int32_t _lastNetworkId = 0;
  BitWriter _writer;
};

}  // namespace engine
