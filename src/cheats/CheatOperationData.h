#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace cheats {

using CheatOperationPtr = std::shared_ptr<items::AbstractCheatOperation>;

// A cheat in the catalogue, which makes an operation.
class ICheat {
 public:
  ENGINE_INTERFACE(ICheat)
  // `localizedName` is the name of the cheat, also used in letters that the cheat sends.
  virtual CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const = 0;
};

// An entry in the catalogue of cheats for testers.
struct CheatOperationData {
  ENGINE_RECORD(CheatOperationData)
  core::UniqueId Id;
  std::string Alias;  // for designers
  core::LocalizedReference LocalizedName;
  int32_t Order = 0;    // the highest comes first
  int32_t UiStyle = 0;  // the button's style: default, green, yellow, red, white
  std::shared_ptr<const ICheat> Cheat;

  const core::UniqueId& GetId() const { return Id; }
  CheatOperationPtr CreateCheatOperation() const { return Cheat->CreateCheatOperation(LocalizedName); }
};

using ICheatOperationDataRepository = core::IMultiObjectDataRepository<CheatOperationData, core::UniqueId>;

class CheatOperationDataRepository final : public core::MultiObjectDataRepository<CheatOperationData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "cheat_operations.json"; }
};

}  // namespace cheats
