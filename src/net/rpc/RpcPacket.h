#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

namespace engine {
class LayoutRegistry;
}

namespace net {

// The remote call that carries a message of RpcTransport, or a part of it.
struct RpcPacket {
  static constexpr uint16_t kEmptySequenceId = 65535;
  static constexpr uint16_t kMaxSequenceLength = 65534;
  static constexpr size_t kPacketCapacity = 510;   // bytes of data
  static constexpr size_t kPacketMaxSize = 520;    // with the header
  static constexpr size_t kMaxSendRpcSize = 1200;  // bytes of data for one connection in one update

  uint32_t PacketId = 0;        // the same for all packets of a message
  uint16_t SequenceLength = 0;  // the number of packets in the message
  uint16_t SequenceId = 0;      // kEmptySequenceId for a whole message; otherwise counts down to 0
  uint16_t Length = 0;
  std::array<uint8_t, kPacketCapacity> Bytes;

  std::span<const uint8_t> Data() const { return {Bytes.data(), Length}; }
  void SetData(std::span<const uint8_t> data);

  static void RegisterLayout(engine::LayoutRegistry& layouts);
};

}  // namespace net
