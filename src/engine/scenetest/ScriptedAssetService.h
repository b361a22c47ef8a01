#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/AssetService.h"

namespace engine {

// Loads the packaged content and files that the test writes itself, one frame after they are asked for: no thread, no
// waiting. A held address is loaded when the test says so.
class ScriptedAssetService final : public AssetService {
 public:
  ScriptedAssetService();

  // Takes the place of the packaged file of that address.
  void AddFile(std::string address, std::string_view text);
  void Hold(std::string address) { _held.insert(std::move(address)); }
  // Each ends all held loads of the address, and holds no further ones.
  void FinishLoad(const std::string& address);
  void FailLoad(const std::string& address);

  // How often the file of an address was read.
  int ReadCount(const std::string& address) const;

 protected:
  std::unique_ptr<AssetFile> OpenFile(const std::string& address) override;
  void RunRead(const std::string& address, std::function<void()> read) override;
  void Hurry(const std::string& address) override { FinishLoad(address); }

 private:
  class File;

  std::map<std::string, std::vector<uint8_t>> _files;
  std::set<std::string> _held;
  std::set<std::string> _failing;
  std::vector<std::pair<std::string, std::function<void()>>> _waiting;
  std::map<std::string, int> _readCounts;
};

}  // namespace engine
