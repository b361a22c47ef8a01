/*
 * Fills packets and defines their form on the wire. Writer and reader must handle the fields in
 * the same order and widths, as nothing in the data names them.
 */
#include "net/rpc/RpcPacket.h"

#include <algorithm>

#include "engine/replication/LayoutRegistry.h"

namespace net {

void RpcPacket::SetData(std::span<const uint8_t> data) {
  // The data must fit into Bytes, at most kPacketCapacity.
  std::ranges::copy(data, Bytes.begin());
  Length = static_cast<uint16_t>(data.size());
}

void RpcPacket::RegisterLayout(engine::LayoutRegistry& layouts) {
  layouts.Call<RpcPacket>("RpcPacket", engine::Direction::Both)
      .Through(
          [](engine::BitWriter& writer, const RpcPacket& packet) {
            writer.U32(packet.PacketId);
            writer.U16(packet.SequenceLength);
            writer.U16(packet.SequenceId);
            writer.U16(packet.Length);
            writer.Bytes(packet.Data());
          },
          [](engine::BitReader& reader, RpcPacket& packet) {
            packet.PacketId = reader.U32();
            packet.SequenceLength = reader.U16();
            packet.SequenceId = reader.U16();
            packet.Length = reader.U16();
            // Checked before the bytes are read, since the length comes from the peer and has to
            // fit into Bytes. A length equal to the capacity passes.
            if (packet.Length > kPacketCapacity) return reader.Fail();
            reader.Bytes({packet.Bytes.data(), packet.Length});
          });
}

}  // namespace net
