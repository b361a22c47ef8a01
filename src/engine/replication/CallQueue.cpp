/*
 * Queues remote calls as one run of bytes and cuts it into packets at the borders between calls.
 * `_sent` marks how far Send has come; the calls behind it wait for a later tick.
 */
#include "engine/replication/CallQueue.h"

#include "engine/base/Error.h"

namespace engine {
namespace {

// The type and the payload's length, 2 bytes each, lowest byte first.
constexpr size_t kHead = 4;

}  // namespace

void CallQueue::Add(uint16_t type, std::span<const uint8_t> payload) {
  if (payload.size() > kMostPayload) throw OutOfRange("payload", "a remote call holds at most 1200 bytes");
  const auto size = static_cast<uint16_t>(payload.size());
  for (uint16_t number : {type, size}) {
    _bytes.push_back(static_cast<uint8_t>(number));
    _bytes.push_back(static_cast<uint8_t>(number >> 8));
  }
  _bytes.insert(_bytes.end(), payload.begin(), payload.end());
}

void CallQueue::Send(uint8_t kind, FunctionRef<void(std::span<const uint8_t>)> send) {
  _packet.assign(1, kind);
  const auto flush = [&] {
    if (_packet.size() > 1) send(_packet);
    _packet.resize(1);
  };
  for (size_t left = kBytesPerTick; _sent < _bytes.size();) {
    const auto call = _bytes.begin() + static_cast<ptrdiff_t>(_sent);
    const size_t size = kHead + call[2] + call[3] * size_t{256};
    // The largest call has 1204 bytes, so a full budget fits at least one. Of four such calls,
    // three are sent (3612 bytes) and the last waits, as only 1188 are left.
    if (size > left) break;
    // `call` points into _bytes while this sends, so `send` must not add to the same queue.
    if (_packet.size() + size > kMostPayload + kHead + 1) flush();
    _packet.insert(_packet.end(), call, call + static_cast<ptrdiff_t>(size));
    _sent += size;
    left -= size;
  }
  flush();
  if (_sent == _bytes.size()) {
    _bytes.clear();
    _sent = 0;
  } else if (_sent > _bytes.size() / 2) {
    _bytes.erase(_bytes.begin(), _bytes.begin() + static_cast<ptrdiff_t>(_sent));
    _sent = 0;
  }
}

}  // namespace engine
