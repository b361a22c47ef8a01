#pragma once

#include "core/serial/Serializer.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/World.h"
#include "net/rpc/RpcTransport.h"

namespace net {

// Sends operations over the connections of a world, while a battle or the shelter runs there. The owner has to update
// the processor once a frame.
class OperationChannel {
 public:
  explicit OperationChannel(engine::World& world)
      : _transport(world),
        _serializer(world.IsServer() ? core::MessagePackSerializer::Source::Clients
                                     : core::MessagePackSerializer::Source::Anybody) {}

  core::OperationProcessor& Processor() { return _processor; }
  void Update() { _processor.Update(); }

 private:
  RpcTransport _transport;
  const core::MessagePackSerializer _serializer;
  core::OperationProcessor _processor{_transport, _serializer};
};

}  // namespace net
