#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/DamageData.h"

namespace battle {

// How a kind of interaction that takes time is shown, and what the player can do during it.
struct InteractionData {
  ENGINE_RECORD(InteractionData)
  int32_t Id = 0;  // an InteractionId
  std::string Alias;
  int32_t AnimationType = 0;
  bool HideInteractionView = false;
  bool ShowVisualDuringInteraction = false;  // shows an item in the character's hands
  bool UseFixedItemTemplate = false;         // FixedItemTemplateId; else the interaction's own item
  core::UniqueId FixedItemTemplateId;
  bool CanShowFullScreenViews = false;
  items::CharacterAbilities BlockedAbilities = items::CharacterAbilities::None;
  bool AllowRotation = false;
  std::optional<float> CameraAngleRestrictionDuringInteraction;  // degrees
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedProgressLabel;
  core::LocalizedReference LocalizedActionsBlockedNotification;

  int32_t GetId() const { return Id; }
};

class IInteractionDataRepository : public core::IMultiObjectDataRepository<InteractionData, int32_t> {
 public:
  // The row of the kind, or of InteractionId::Default if that is missing.
  virtual const InteractionData& GetDataOrDefault(items::InteractionId id) const = 0;
};

class InteractionDataRepository final
    : public core::MultiObjectDataRepository<InteractionData, int32_t, IInteractionDataRepository> {
 public:
  std::string_view FilePath() const override { return "interactions.json"; }
  const InteractionData& GetDataOrDefault(items::InteractionId id) const override;
};

}  // namespace battle
