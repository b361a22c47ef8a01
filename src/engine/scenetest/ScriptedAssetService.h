#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/AssetService.h"

namespace engine {

// An asset service for tests: loads packaged files and files that the test has added, one frame after the request and
// without threads. Held addresses are only loaded when the test says so.
class ScriptedAssetService final : public AssetService {
 public:
  ScriptedAssetService();

  // Replaces the packaged file of that address.
  void AddFile(std::string address, std::string_view text);
  void Hold(std::string address) { _held.insert(std::move(address)); }
  // Each function ends all held loads of the address. Later loads aren't held any more.
  void FinishLoad(const std::string& address);
  void FailLoad(const std::string& address);

  // How often the address's file was read.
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
