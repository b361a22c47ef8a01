#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/types/TypeInfo.h"

namespace core {

// A list of numbers with names, such as calibers or body parts. Each list has its own class. The rules of the game only
// use the numbers.
class NamedIds : public engine::Asset {
 public:
  ENGINE_TYPE(NamedIds)

  struct Entry {
    ENGINE_RECORD(Entry)
    int32_t Id = 0;
    std::string Name;
  };

  const std::vector<Entry>& Entries() const { return _entries; }

 protected:
  void Read(engine::AssetFile& file) override;

 private:
  std::vector<Entry> _entries;
};

// A list of named ids as a row of design data.
struct NamedIdsScope {
  ENGINE_RECORD(NamedIdsScope)

  struct NamedId {
    ENGINE_RECORD(NamedId)
    int32_t Id = 0;
    std::string Name;
  };

  int32_t Id = 0;
  std::vector<NamedId> NamedIds;

  int32_t GetId() const { return Id; }
};

}  // namespace core
