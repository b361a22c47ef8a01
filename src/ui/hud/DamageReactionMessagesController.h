#pragma once

#include <string>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "engine/assets/Asset.h"
#include "engine/scene/TemplateReader.h"
#include "ui/hud/IDamageEventProcessor.h"

namespace ui {

class NpcMessageController;

enum class DamageReactionType : int32_t { Headshot = 0, Dismember = 1 };
void Describe(engine::TypeBuilder<DamageReactionType>& t);

// What somebody may say when the player has killed in a special way.
class DamageReactionSettingsContainerAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(DamageReactionSettingsContainerAsset)

  struct DamageReactionSetting {
    ENGINE_RECORD(DamageReactionSetting)
    core::LocalizedReference Message;
    float Duration = 0;  // seconds
  };
  struct DamageReactionEntry {
    ENGINE_RECORD(DamageReactionEntry)
    DamageReactionType Type = DamageReactionType::Headshot;
    std::vector<DamageReactionSetting> Settings;
  };

  // The first entry of that type with texts; null if there is none.
  const DamageReactionEntry* Find(DamageReactionType type) const;

  float ReactionChance = 0;  // 0 to 1
  std::string AtlasName;     // AtlasName and IconName name the speaker's picture
  std::string IconName;
  float Cooldown = 0;  // seconds

 private:
  std::vector<DamageReactionEntry> _reactions;
};

// Comments on some of the player's kills.
class DamageReactionMessagesController final : public IDamageEventProcessor {
 public:
  ENGINE_RECORD(DamageReactionMessagesController)

  void InjectFrom(NpcMessageController& npcMessageController) { _npcMessageController = &npcMessageController; }

  void AddRegisteredHit(const battle::RemoteDamageEvent&) override {}
  void AddRegisteredKill(const battle::IsDeadEvent& registeredKill) override;

 private:
  void ShowReaction(DamageReactionType type);

  engine::AssetRef<DamageReactionSettingsContainerAsset> _reactionSettings;
  NpcMessageController* _npcMessageController = nullptr;
  double _lastTimePlayed = 0;  // in seconds since the scene was loaded
};

}  // namespace ui
