/*
 * Serves a test's own texts in place of packaged files, and lets the test decide when a held read
 * happens and whether it fails. OpenFile wraps the packaged file in a File, which looks for an
 * added text only when its bytes are read. RunRead parks reads of held addresses in _waiting,
 * until FinishLoad or FailLoad runs them.
 */
#include "engine/scenetest/ScriptedAssetService.h"

#include "engine/base/Encoding.h"
#include "engine/base/Error.h"
#include "engine/files/Files.h"

namespace engine {

class ScriptedAssetService::File final : public AssetFile {
 public:
  File(ScriptedAssetService& service, const std::string& address, std::unique_ptr<AssetFile> packaged)
      : AssetFile(address), _service(service), _packaged(std::move(packaged)) {}

  std::vector<uint8_t> Bytes() override {
    // A failing read throws before it is counted.
    if (_service._failing.contains(Address())) throw std::runtime_error("there is no such file");
    ++_service._readCounts[Address()];
    const auto file = _service._files.find(std::string(Whole()));
    return file != _service._files.end() ? file->second : _packaged->Bytes();
  }
  // Reads the whole file, so it counts as a read too. Asking 16 bytes of a 4-byte file gives 4.
  std::vector<uint8_t> First(size_t count) override {
    std::vector<uint8_t> bytes = Bytes();
    bytes.resize(std::min(count, bytes.size()));
    return bytes;
  }

 private:
  ScriptedAssetService& _service;
  std::unique_ptr<AssetFile> _packaged;
};

ScriptedAssetService::ScriptedAssetService() : AssetService(Catalog::OfFolder(PackagedFolder())) {}

void ScriptedAssetService::AddFile(std::string address, std::string_view text) {
  const std::span<const uint8_t> bytes = BytesOf(text);
  _files[std::move(address)] = std::vector<uint8_t>(bytes.begin(), bytes.end());
}

void ScriptedAssetService::FinishLoad(const std::string& address) {
  _held.erase(address);
  // Empties _waiting first, because a read may start loads that append to it. With A, B, A
  // waiting, finishing A runs two reads and puts B back.
  for (const auto& [waiting, read] : std::exchange(_waiting, {})) {
    if (waiting == address) {
      read();
    } else {
      _waiting.emplace_back(waiting, read);
    }
  }
}

void ScriptedAssetService::FailLoad(const std::string& address) {
  _failing.insert(address);
  FinishLoad(address);
  _failing.erase(address);
}

int ScriptedAssetService::ReadCount(const std::string& address) const {
  const auto count = _readCounts.find(address);
  return count == _readCounts.end() ? 0 : count->second;
}

std::unique_ptr<AssetFile> ScriptedAssetService::OpenFile(const std::string& address) {
  return std::make_unique<File>(*this, address, AssetService::OpenFile(address));
}

void ScriptedAssetService::RunRead(const std::string& address, std::function<void()> read) {
  if (_held.contains(address)) {
    _waiting.emplace_back(address, std::move(read));
  } else {
    read();
  }
}

}  // namespace engine
