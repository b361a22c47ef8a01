#pragma once

#include <cstdint>
#include <string>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"

namespace meta {

// A character who speaks to the player: a merchant, a sender of letters, a giver of quests. Messages, shops and letters
// refer to the character by the id.
struct NpcBioData {
  ENGINE_RECORD(NpcBioData)
  core::UniqueId Id;
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;  // for shops
  bool ShownAsQuestGiver = false;
  core::LocalizedReference QuestGiverDescription;
  bool ShowOnMainScreen = false;  // the first character with true is shown beside the shelter's quest timer
  int32_t Order = 0;
  std::string AtlasName;  // of the portrait
  std::string AvatarName;
  core::UniqueId BotPresetId;  // the bot that plays the character in a raid
  core::UniqueId SpawnPointId;

  const core::UniqueId& GetId() const { return Id; }
};
using INpcBioDataRepository = core::IMultiObjectDataRepository<NpcBioData, core::UniqueId>;

class NpcBioDataRepository final : public core::MultiObjectDataRepository<NpcBioData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "npc_bios.json"; }
};

}  // namespace meta
