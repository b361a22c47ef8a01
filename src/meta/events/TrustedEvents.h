#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/events/NotificationData.h"
#include "core/values/UniqueId.h"
#include "meta/state/ShelterTabId.h"

// Actions of the player on screens that quests wait for. The client reports only these events to the meta server, by
// SendTrustedGameEventArgsOperation. The data of a quest contains such an event as a pattern; IsMatched of the pattern
// tells whether an event fulfils it.
namespace meta {

class LetterInfoSelectedEventArgs final : public core::GameEventArgs,
                                          public core::IEquitableGameEventArgs,
                                          public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(LetterInfoSelectedEventArgs)
  LetterInfoSelectedEventArgs() = default;
  explicit LetterInfoSelectedEventArgs(const core::UniqueId& originId) : OriginId(originId) {}
  core::UniqueId OriginId;

  bool IsMatched(const core::GameEventArgs& other) const override;
};

class QuestInfoSelectedEventArgs final : public core::GameEventArgs,
                                         public core::IEquitableGameEventArgs,
                                         public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(QuestInfoSelectedEventArgs)
  QuestInfoSelectedEventArgs() = default;
  explicit QuestInfoSelectedEventArgs(const core::UniqueId& questDataId) : QuestDataId(questDataId) {}
  core::UniqueId QuestDataId;

  bool IsMatched(const core::GameEventArgs& other) const override;
};

// The player has selected a module in a list.
class ShelterModuleInfoSelectedEventArgs final : public core::GameEventArgs,
                                                 public core::IEquitableGameEventArgs,
                                                 public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleInfoSelectedEventArgs)
  ShelterModuleInfoSelectedEventArgs() = default;
  explicit ShelterModuleInfoSelectedEventArgs(const core::UniqueId& shelterModuleId, int32_t level = -1)
      : ShelterModuleId(shelterModuleId), Level(level) {}
  core::UniqueId ShelterModuleId;
  int32_t Level = -1;  // -1 for screens without levels

  bool IsMatched(const core::GameEventArgs& other) const override;
};

// The player has opened the screen of a module.
class ShelterModuleOpenedEventArgs final : public core::GameEventArgs,
                                           public core::IEquitableGameEventArgs,
                                           public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleOpenedEventArgs)
  ShelterModuleOpenedEventArgs() = default;
  ShelterModuleOpenedEventArgs(ShelterTabId shelterTabName, std::optional<std::vector<core::UniqueId>> moduleUniqueIds,
                               std::optional<ShelterTabId> originShelterTabName = {});
  ShelterTabId ShelterTabName = ShelterTabId::Inventory;
  std::optional<std::vector<core::UniqueId>> ModuleUniqueIds;
  std::optional<std::vector<ShelterTabId>> OriginShelterTabNames;  // the tabs from which it was opened

  // `other` has to contain all modules of the pattern, and one of its origins. A pattern without a list accepts any.
  bool IsMatched(const core::GameEventArgs& other) const override;
};

enum class UiWindowInteractionType : uint8_t { Open = 0, Close = 1 };
void Describe(engine::TypeBuilder<UiWindowInteractionType>& t);

class UiWindowInteractEventArgs final : public core::GameEventArgs,
                                        public core::IEquitableGameEventArgs,
                                        public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(UiWindowInteractEventArgs)
  UiWindowInteractEventArgs() = default;
  UiWindowInteractEventArgs(int32_t windowId, UiWindowInteractionType interactionType)
      : WindowId(windowId), InteractionType(interactionType) {}
  int32_t WindowId = 0;
  UiWindowInteractionType InteractionType = UiWindowInteractionType::Open;

  bool IsMatched(const core::GameEventArgs& other) const override;
};

enum class UiControlInteractionType : uint8_t { ButtonPressed = 0 };
void Describe(engine::TypeBuilder<UiControlInteractionType>& t);

class UiControlInteractEventArgs final : public core::ScriptingGameEventArgs,
                                         public core::IEquitableGameEventArgs,
                                         public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(UiControlInteractEventArgs)
  UiControlInteractEventArgs() = default;
  UiControlInteractEventArgs(int32_t controlId, UiControlInteractionType interactionType)
      : ControlId(controlId), InteractionType(interactionType) {}
  int32_t ControlId = 0;
  UiControlInteractionType InteractionType = UiControlInteractionType::ButtonPressed;

  bool IsMatched(const core::GameEventArgs& other) const override;
};

// The player has closed the screen that moves items to the inventory after a raid.
class MoveItemsToInventoryAfterSessionControllerClosedEventArgs final : public core::GameEventArgs,
                                                                        public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(MoveItemsToInventoryAfterSessionControllerClosedEventArgs)
};

// The screen that moves items to the inventory after a raid wasn't shown.
class MoveItemsToInventoryAfterSessionDeclinedEventArgs final : public core::ScriptingGameEventArgs,
                                                                public core::IEquitableGameEventArgs,
                                                                public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(MoveItemsToInventoryAfterSessionDeclinedEventArgs)
  enum class Reasons : int32_t { NothingToShow = 0, BlockedByRequirements = 1 };

  MoveItemsToInventoryAfterSessionDeclinedEventArgs() = default;
  explicit MoveItemsToInventoryAfterSessionDeclinedEventArgs(Reasons reason) : Reason(reason) {}
  Reasons Reason = Reasons::NothingToShow;

  bool IsMatched(const core::GameEventArgs& other) const override;
};
void Describe(engine::TypeBuilder<MoveItemsToInventoryAfterSessionDeclinedEventArgs::Reasons>& t);

// The player has read a notification.
class ReactOnNotificationEventArgs final : public core::GameEventArgs, public core::ITrustedGameEventArgs {
 public:
  ENGINE_TYPE(ReactOnNotificationEventArgs)
  ReactOnNotificationEventArgs() = default;
  explicit ReactOnNotificationEventArgs(std::shared_ptr<const core::INotificationData> notificationData)
      : NotificationData(std::move(notificationData)) {}
  std::shared_ptr<const core::INotificationData> NotificationData;
};

}  // namespace meta
